"""The book's music. The settings silence it and bring it back."""
import kavo


class MusicManager(object):
    def __init__(self):
        self.path = None

    def play(self, path):
        """Goes on when it is playing already, so that neighbouring pages share one piece."""
        if path == self.path:
            return
        self.path = path
        if path:
            kavo.audio.playMusic(path, True)
        else:
            kavo.audio.stopMusic()

    def mute(self):
        kavo.audio.setTemporaryMusicVolume(0)

    def unmute(self):
        kavo.audio.setTemporaryMusicVolume(kavo.audio.musicVolume)


musicManager = MusicManager()
