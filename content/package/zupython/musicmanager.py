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
        kavo.audio.musicPlaying = False

    def unmute(self):
        kavo.audio.musicPlaying = True


musicManager = MusicManager()
