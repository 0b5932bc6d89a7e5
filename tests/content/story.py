"""What the tests that read the sample book know of it. Its functions give lines of recorded input."""
import pathlib
import re

HERE = pathlib.Path(__file__).parent
LANTERNS = {1: [1], 2: [2, 3], 3: [4, 5, 6], 4: [7, 8, 9], 5: range(10, 16), 6: [16, 17, 18], 7: [19], 8: [20],
            9: range(21, 29), 10: [29]}
BACK, LEFT, RIGHT, UP, DOWN, CENTRE = 6, 159, 160, 161, 162, 163
MENU_IS_OPEN = "+0 await log The menu is open"


def started(page):
    return f"+0 await log Page {page} has started"


def keys(*codes):
    return [f"+0.3 key {code}" for code in codes]


def played(page):
    """The fingers of each page stand in pages/pageN.txt."""
    return [(HERE / f"pages/page{page}.txt").read_text(encoding="utf-8"), f"+0 await log Page {page} is done",
            f"+1.5 picture page{page}"]


def reading(seconds):
    """So much play time passes. A longer jump of the clock would count as sleep. Slow frames may cost a few."""
    return ["+0.06 clock 4"] * (seconds // 4 + 10)


def joined(lines, language):
    """{a|b} is a for left-to-right and b for right-to-left."""
    return re.sub(r"\{(\w+)\|(\w+)\}", r"\2" if language == "ar" else r"\1", "\n".join(lines)) + "\n"


def lit_lanterns(writable):
    kept = (writable / "lanterns.txt").read_text(encoding="utf-8")
    return {int(number) for number in re.findall(r"^lantern(\d+) lit$", kept, re.M)}
