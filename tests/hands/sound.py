"""Listens to a session's recording, whose last steps are `ways.SWITCHES_MUSIC`."""
import array
import re

# Of the recording: 48 kHz, stereo, four bytes a sample.
BYTES_A_SECOND = 48000 * 2 * 4
# Between silence and the quietest music, which has pauses of almost a second.
FAINT = 0.003


def is_heard(recording, begin, end):
    """Between two times, counted in seconds from the end."""
    size = recording.stat().st_size
    with open(recording, "rb") as file:
        file.seek(size - int(begin * BYTES_A_SECOND) // 8 * 8)
        samples = array.array("f", file.read(int((begin - end) * BYTES_A_SECOND) // 8 * 8))
    return max(map(abs, samples), default=0) > FAINT


def faults_of_mute_button(recording, log):
    """The button in the contents shows whether music is heard, before it is tapped and after it."""
    shown = re.findall(r"setMusicPlaying:(\d)", log.read_text(encoding="utf-8", errors="replace"))[-1] == "1"
    for when, shows, times in (("before", not shown, (3.9, 2.3)), ("after", shown, (1.6, 0))):
        if is_heard(recording, *times) != shows:
            yield f"The music button shows {'on' if shows else 'off'} {when} its tap, and the opposite is heard"
