"""A family and its tablet: random sequences of logins, children, lanterns, troubles of the account service, restarts
and `kill -9`.

A sequence is several runs of the real program on one writable folder, beside one account service. `Truth` follows what
the child has earned, and for whom. In the end the service works and everything that waited is sent. Then the book on
the screen, its files and the service must all hold what `Truth` holds: nothing is lost, and nothing counts twice.

The sample book has no place to log in, so the gallery's entry "family" does that.
"""
import collections
import json
import pathlib
import plistlib
import random
import shutil
import signal
import time

from story import BACK, LANTERNS, MENU_IS_OPEN, lit_lanterns, played, reading, started
from tablet import TROUBLES, Run, Service
from ways import GATE, to_page

ROOT = pathlib.Path(__file__).resolve().parents[2]
NOBODY = ""
FAMILIES = json.loads((ROOT / "server/families.json").read_text(encoding="utf-8"))
ACHIEVEMENTS = plistlib.loads((ROOT / "content/package/zulists/Achievements.plist").read_bytes())
CHILDREN = {child["uuid"]: child["name"] for family in FAMILIES.values() for child in family["children"]}
KEYS = {"levels": "sharedNumberOfFinishedLevel", "points": "numberOfPoints"}
FAMILY_WITH_CHILDREN = next(email for email, family in FAMILIES.items() if family["children"])
# The last two pages need a download.
PAGES = range(1, 9)
RUNS = 8
# Of play time, let pass after a page. A killed program may give the last minute back, and slow frames some seconds.
READING = reading(60)
READING_SECONDS = 4 * len(READING)
LOST_BY_KILLING, LOST_BY_SLOW_FRAMES = 60, 40
# With these a login succeeds.
WORKING = [None, "slow"]
# What the book may say about them.
COMPLAINTS = ["Connection error: ", "error code: ", "error sending ", "Updater error: "]
MOST_SECONDS_TO_SEND = 60


def points_of(achievements):
    return sum(ACHIEVEMENTS["points"][each] for each in achievements)


def achievements_of(level):
    """Those that come with it."""
    yield ACHIEVEMENTS["levels"][level - 1]
    if str(level) in ACHIEVEMENTS["extra"]:
        yield ACHIEVEMENTS["extra"][str(level)]
    if level == len(ACHIEVEMENTS["levels"]):
        yield ACHIEVEMENTS["final"]


class Truth:
    """What was earned so far. A profile is a child's UUID, the e-mail address of a family without children, or
    `NOBODY`."""

    def __init__(self):
        self.login = NOBODY
        self.chosen = {}
        self.lit = set()
        self.levels = collections.Counter()
        self.earned = collections.defaultdict(set)

    @property
    def reader(self):
        return self.chosen.get(self.login, self.login)

    def log_in(self, email):
        self.login = email
        self.earned[email].add(ACHIEVEMENTS["family"])
        if children := FAMILIES[email]["children"]:
            self.chosen.setdefault(email, children[0]["uuid"])

    def log_out(self):
        self.login = NOBODY
        self.levels[NOBODY] = 0
        self.earned[NOBODY].clear()

    def finish_level(self):
        self.levels[self.reader] += 1
        self.earned[self.reader].update(achievements_of(self.levels[self.reader]))

    def start_over(self):
        self.lit.clear()
        self.levels[self.reader] = 0

    def light(self, lantern):
        if lantern not in self.lit:
            self.lit.add(lantern)
            self.levels[self.reader] += 1
            self.earned[self.reader].update(achievements_of(lantern))


class FamilySession:
    """Has the interface of play's own sessions."""

    seconds_played = 0

    def __init__(self, name, options):
        self.name, self.options = name, options
        self.folder = options.output / name
        self.writable = self.folder / "writable"
        self.chance = random.Random(f"{options.seed} {name}")
        self.truth, self.faults = Truth(), []
        self.runs = 0
        self.trouble = None
        self.pages = self.chance.sample(PAGES, len(PAGES))

    def play(self):
        """What went wrong, or nothing."""
        shutil.rmtree(self.folder, ignore_errors=True)
        self.folder.mkdir(parents=True)
        self.service = Service(self.options.package, self.folder / "package")
        try:
            self.begin()
            evenings = [self.read_in_book] * 3 + [self.meet_family] * 3 + [self.start_over]
            for _ in range(RUNS):
                self.chance.choice(evenings)()
            self.agree()
        except Exception as error:
            # After a hang or a crash there may be nothing to go on with.
            self.faults.append(f"run-{self.runs}: {type(error).__name__}: {error}")
        finally:
            self.service.end()
        return "\n".join(self.faults)

    # --- What happens

    def run(self, run, is_killed=False):
        if is_killed:
            # The files are written in the background, which takes a moment.
            pause = self.chance.choice([0.5, 1, 3])
            run.then(lambda process: (time.sleep(pause), process.kill()))
        code, lines, seconds = run.play(self.options.program, self.folder / "package", self.writable)
        if code != (-signal.SIGKILL if is_killed else 0):
            self.faults.append(f"{run.folder.name} ended with {code}")
        self.faults += [f"{run.folder.name}: {line}" for line in lines
                        if not any(complaint in line for complaint in COMPLAINTS)]
        return seconds

    def settings(self):
        return plistlib.loads((self.writable / "defaults.plist").read_bytes())

    def new_run(self, *arguments):
        self.runs += 1
        return Run(self.folder / f"run-{self.runs}", *arguments)

    def begin(self):
        """The first start opens the book by itself. A parent limits the play time."""
        run = self.new_run()
        run.lines += [started(1), f"+1.7 key {BACK}", MENU_IS_OPEN, "+1.7 tap-on settings", *GATE, "+0.2 tap-on timer",
                      "+0.2 tap-on BUTTON_START", "+0.5 picture limited"]
        self.run(run)

    def read_in_book(self):
        """A page, whose lanterns are lit."""
        if not self.pages:
            return
        page = self.pages.pop()
        run = self.new_run()
        run.lines += [MENU_IS_OPEN, "+1.7 tap-on #door", started(1)]
        self.change_service(run)
        # The contents need a moment to slide away.
        run.lines += [*(to_page(page) if page > 1 else []), "+1.7 picture page", *played(page)]
        for lantern in LANTERNS[page]:
            self.truth.light(lantern)
        self.let_time_pass(run, self.chance.random() < 0.4)

    def let_time_pass(self, run, is_killed):
        before = self.play_time_left()
        passing = before > 2 * READING_SECONDS and READING_SECONDS
        run.lines += READING if passing else []
        seconds = self.run(run, is_killed)
        gone = before - self.play_time_left()
        if not passing - LOST_BY_SLOW_FRAMES - is_killed * LOST_BY_KILLING <= gone <= passing + seconds:
            self.faults.append(f"{run.folder.name}: {gone:.0f} seconds of play time are gone, and not {passing}")

    def play_time_left(self):
        """In seconds."""
        return int(self.settings()["gameplayTimerCurrentVaule"]) / 1000

    def start_over(self):
        """In the settings, which offer it only to somebody who has finished a level."""
        if not self.truth.levels[self.truth.reader]:
            return
        run = self.new_run()
        run.lines += [MENU_IS_OPEN, "+1.7 tap-on settings", *GATE, "+0.2 tap-on LABEL_SETTINGS_CLEARALLLEVELS",
                      "+0.2 tap-on LABEL_LOGOUT_YES", MENU_IS_OPEN, "+1.7 tap-on #door", started(1)]
        self.truth.start_over()
        self.pages = self.chance.sample(PAGES, len(PAGES))
        self.run(run)

    def meet_family(self):
        run = self.new_run("--gallery", "family")
        run.lines += ["2.2 await node Finish a level"]
        self.change_service(run)
        if not self.truth.login:
            self.log_in(run, self.chance.choice([*FAMILIES, FAMILY_WITH_CHILDREN]))
            if self.truth.login and self.trouble == "without children":
                # The next run begins with them.
                self.give_trouble(run, None)
                return self.run(run, self.chance.random() < 0.4)
        elif self.truth.reader in CHILDREN and self.chance.random() < 0.7:
            self.choose_child(run)
        for _ in range(self.chance.randint(0, 2)):
            run.lines += ["+0.5 tap-on Finish a level"]
            self.truth.finish_level()
            self.change_service(run)
        if self.truth.login and self.chance.random() < 0.2:
            run.lines += ["+0.5 tap-on Sign out", "+1.5 await node account"]
            self.truth.log_out()
        return self.run(run, self.chance.random() < 0.4)

    def log_in(self, run, email):
        """May fail. Or the parent closes the dialog before the list of children has come, and is logged in all the
        same."""
        if self.trouble not in WORKING and self.chance.random() < 0.7:
            self.give_trouble(run, self.chance.choice([*WORKING, "without children"]))
        run.lines += ["+0.5 tap-on account", "+0.3 hold-on 1.5 gate-picture-1", "+1.8 tap-on email",
                      f"+0.3 type {email}", "+0.1 tap-on password", f"+0.3 type {FAMILIES[email]['password']}",
                      "+0.1 tap-on FP2_LOGIN"]
        if self.trouble in WORKING:
            self.truth.log_in(email)
            run.lines += ["+0.2 await gone email", "+1.5 await node Finish a level"]
        elif self.trouble == "without children":
            self.truth.log_in(email)
            run.lines += ["+0 await log send family achievement", f"+0.5 key {BACK}", "+0.2 await gone email"]
        else:
            run.lines += ["+0.2 await log error code", f"+0.5 key {BACK}", "+0.2 await gone email"]

    def choose_child(self, run):
        """The stack opens at a tap on the child that is chosen."""
        child = self.chance.choice([child["uuid"] for child in FAMILIES[self.truth.login]["children"]])
        run.lines += [f"+1 tap-on child-{CHILDREN[self.truth.reader]}", f"+1 tap-on child-{CHILDREN[child]}",
                      f"+0.2 await log The book runs for {CHILDREN[child]}"]
        self.truth.chosen[self.truth.login] = child

    def change_service(self, run):
        if self.chance.random() < 0.5:
            self.give_trouble(run, self.chance.choice([*WORKING, *WORKING, "down", *TROUBLES]))

    def give_trouble(self, run, trouble):
        self.trouble = trouble
        run.then(lambda _: self.service.behave(trouble))

    # --- What must hold then

    def agree(self):
        """Everybody speaks, and then the numbers are compared."""
        self.service.behave(None)
        self.trouble = None
        self.expect("Lit lanterns", lit_lanterns(self.writable), self.truth.lit)
        self.compare(NOBODY)
        for email in [email for email in FAMILIES if email in self.truth.earned]:
            run = self.new_run("--gallery", "family")
            run.lines += ["2.2 await node Finish a level"]
            if self.truth.login and self.truth.login != email:
                run.lines += ["+0.5 tap-on Sign out", "+1.5 await node account"]
                self.truth.log_out()
            if not self.truth.login:
                self.log_in(run, email)
            run.then(lambda _, email=email: self.await_sending(email))
            self.run(run)

            run = self.new_run("--gallery", "family")
            profiles = [child["uuid"] for child in FAMILIES[email]["children"]] or [email]
            run.lines += ["2.2 await node Finish a level"]
            # The stack opens, and shows everybody's points.
            if self.truth.reader in CHILDREN:
                run.lines += [f"+1 tap-on child-{CHILDREN[self.truth.reader]}"]
            run.lines += ["+1.5 picture family"]
            run.lines += [f"+0 await node {self.points_at_service(profile)}" for profile in profiles]
            self.run(run)
            for profile in profiles:
                self.compare(profile)

    def await_sending(self, email):
        queue = self.writable / "achievements.dat"
        until = time.monotonic() + MOST_SECONDS_TO_SEND
        while queue.exists() and email in queue.read_text(encoding="utf-8"):
            if time.monotonic() > until:
                return self.faults.append(f"The achievements of {email} are not sent: {queue.read_text()}")
            time.sleep(0.1)

    def points_at_service(self, profile):
        families = [{"uuid": email, **family} for email, family in FAMILIES.items()]
        children = [child for family in families for child in family["children"]]
        at_first = next(each["points"] for each in families + children if each["uuid"] == profile)
        return (at_first or 0) + points_of(self.service.ask("achievements", profile))

    def compare(self, profile):
        settings = self.settings()
        name = CHILDREN.get(profile, profile or "nobody")
        kept = {what: int(settings.get(profile + key, 0)) for what, key in KEYS.items()}
        self.expect(f"Levels of {name}", kept["levels"], self.truth.levels[profile])
        if not profile:
            return self.expect(f"Points of {name}", kept["points"], points_of(self.truth.earned[profile]))
        self.expect(f"Points of {name}", kept["points"], self.points_at_service(profile))
        self.expect(f"Achievements of {name} at the service", set(self.service.ask("achievements", profile)),
                    self.truth.earned[profile])

    def expect(self, what, found, expected):
        if found != expected:
            if isinstance(found, set):
                found = f"{sorted(found - expected)} too many, {sorted(expected - found)} missing"
                self.faults.append(f"{what}: {found}")
            else:
                self.faults.append(f"{what}: {found} in place of {expected}")
