"""Recorded steps that lead to a place in the book, or show that it still works."""
import re

from story import BACK, CENTRE, LANTERNS, LEFT, MENU_IS_OPEN, RIGHT, UP, keys, reading, started

TO_MENU = [f"+1.7 key {BACK}", MENU_IS_OPEN]
FREE_MENU = [*TO_MENU, "updater: +0 tap-on close"]
GATE = ["+0.3 hold-on 1.5 gate-picture-1", "+1.6 await gone gate-instruction"]
CONTENTS = ["+1.7 tap-on contents", "+0 await log The contents are open"]
SETTINGS = [*FREE_MENU, "+1 tap-on settings", *GATE]
BACK_TO_MENU = [f"+0.5 key-until {BACK} LABEL_DIALOG_EXIT", "+0 tap-on LABEL_LOGOUT_NO"]
# Each tap works at once, also after a finger has lifted while the book was away.
OPENS_GATE = ["+0.2 down-on 5 settings", "+0.1 background", "+0.1 foreground", "+0.1 tap-on settings",
              "+0 await node gate-instruction"]
LOOK_INTO_CONTENTS = ["+0.3 tap-on contents", "+0 await log The contents are open", "+0.5 tap-on #cancel"]
READS = "+0 await log Page 1 reads line 1"
# The middle one of the three modes reads aloud. A line that was cut off is read again.
READS_ON = [*LOOK_INTO_CONTENTS[:-1], "+0.5 tap-on LISTEN_AND_PLAY_LABEL", LOOK_INTO_CONTENTS[-1], READS,
            *LOOK_INTO_CONTENTS, READS]
# Page 2 has no wind, so only its music is heard in the contents, for a while before the mute button is tapped and after
# it. See `sound.faults_of_mute_button`.
SWITCHES_MUSIC = [*LOOK_INTO_CONTENTS[:-1], "+0.5 tap-on #thumb2", started(2), "+1 tap-on contents",
                  "+0 await log The contents are open", "+4 tap-on #mute", "+2 picture switched"]
# After the random input. A finger that was held may have opened a dialog above the menu's question, which then is
# visible but out of reach; so the back key comes first. The next day brings new play time.
STILL_WORKS = [*[f"+0.5 key {BACK}"] * 3, *BACK_TO_MENU, *OPENS_GATE, *BACK_TO_MENU, "+0 clock 86400",
               "+0 forget", "+0.2 tap-on #door", started(1), *READS_ON, *SWITCHES_MUSIC]
SETTINGS_TARGETS = ["minus", "version", "timer", "timer-help", "more-time", "BUTTON_START", "flag-zh", "flag-ar",
                    "flag-en_GB", "LABEL_SETTINGS_LANGUAGES", "LABEL_SETTINGS_CLEARALLLEVELS"]


def targets_in(recording):
    points = [(int(x), int(y)) for x, y in re.findall(r"(?:tap|down \d+) (\d+) (\d+)", recording)]
    return re.findall(r"tap-on (.*)", recording) + points


def to_page(number):
    return [*CONTENTS, *[f"+0.7 key {UP}"] * 2, *keys(*["{%d|%d}" % (RIGHT, LEFT)] * (number - 1), CENTRE),
            started(number)]


# The ways there from page 1, which the first start opens by itself. A line with a tag is only for such a session.
PLACES = {
    **{f"page{number}": to_page(number) if number > 1 else [] for number in LANTERNS},
    "contents": CONTENTS,
    "menu": TO_MENU,
    "settings": SETTINGS,
    "languages": [*SETTINGS, "phone: +0.2 tap-on LABEL_SETTINGS_LANGUAGES", "+0.2 tap-on flag-ar",
                  "+0.2 tap-on LABEL_LOGOUT_YES"],
    "parents": [*FREE_MENU, "+1 tap-on LABEL_BUTTON_FOR_PARENTS", *GATE, "+0 await log action => shown"],
    "download": [*TO_MENU, "+0 tap-on UPDATER_DOWNLOAD"],
    "last-page": to_page(10)[:-1],
    "time-is-up": [*SETTINGS, "+0.2 tap-on timer", "+0.2 tap-on BUTTON_START", f"+0.3 key {BACK}", "+0.5 tap-on #door",
                   started(1), *reading(1000), "+0 await node postpone"],
}
# These start with nothing downloaded.
DOWNLOADING = {"languages", "download", "last-page"}
LANGUAGES = {"languages": ["en", "zh"], "download": ["en", "ar"]}
