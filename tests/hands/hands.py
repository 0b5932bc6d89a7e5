"""Random input: what a child's fingers do to the book, in the format of desktop/InputFile.h."""
from story import BACK, CENTRE, DOWN, LEFT, RIGHT, UP

ENTER = 164
PICTURE_SECONDS = 5
TEXTS = ["a", "Mei", "family@lanterns.example", "lantern", " ", "灯笼", "فانوس", "<b>&%s\\", "🦊", "w" * 70]


class Hands:
    """Writes random input. Gestures overlap, and each takes a finger that is free.

    Favourites are targets that it aims at more often. For the first seconds it can keep to the elements of the page,
    which it would otherwise leave too soon.
    """

    def __init__(self, chance, favourites, seconds_on_page=0):
        self.chance, self.favourites, self.seconds_on_page = chance, favourites, seconds_on_page
        self.events = []
        self.lifted_at = dict.fromkeys(range(1, 7), 0)
        self.now = 0

    def add(self, delay, text):
        self.events.append((round(self.now + delay, 2), text))

    def touch(self, target=None, seconds=None, reach=0):
        """A finger lands on the target, which may be a point, or anywhere, then wanders within its reach, and lifts."""
        chance = self.chance
        finger = min(self.lifted_at, key=self.lifted_at.get)
        seconds = seconds or chance.choice([0, 0.05, 0.1, 0.1, 0.1, 0.2, 0.4, 1.5])
        self.lifted_at[finger] = self.now + seconds
        is_named = isinstance(target, str)
        x, y = (0, 0) if is_named else target or (chance.randint(0, 1366), chance.randint(0, 768))
        self.add(0, f"down-on {finger} {target}" if is_named else f"down {finger} {x} {y}")
        steps = chance.randint(1, 8) if reach else 0
        for step in range(1, steps + 1):
            x, y = x + chance.randint(-reach, reach), y + chance.randint(-reach, reach)
            self.add(seconds * step / steps, f"move {finger} {x} {y}")
        self.add(seconds, f"{'cancel' if chance.random() < 0.04 else 'up'} {finger} {x} {y}")

    def anything(self):
        """Mostly what lies on top."""
        if self.now < self.seconds_on_page:
            return f"#*{self.chance.randrange(1000)}"
        if self.favourites and self.chance.random() < 0.4:
            return self.chance.choice(self.favourites)
        return f"*{self.chance.randrange(self.chance.choice([4, 12, 60]))}"

    def tap(self):
        self.touch(self.anything())

    def drag(self):
        self.touch(self.chance.choice([None, self.anything()]), self.chance.uniform(0.1, 1.5),
                   self.chance.choice([5, 60, 300]))

    def drum(self):
        target = self.anything()
        for _ in range(self.chance.randint(2, 5)):
            self.touch(target, 0.05)
            self.now += self.chance.choice([0, 0.05, 0.1])

    def slap(self):
        """Several fingers land and lift in the same frame."""
        for _ in range(self.chance.randint(2, 5)):
            self.touch(self.chance.choice([None, self.anything(), self.anything()]), 0.2)

    def grip(self):
        """Fingers that lift one after the other press buttons behind whatever the first one has opened."""
        for _ in range(self.chance.randint(2, 3)):
            self.touch(self.anything(), self.chance.choice([0.1, 0.2, 0.5, 1, 2]))

    def pass_gate(self):
        """Watching the parents has taught the child that the other fingers must rest meanwhile."""
        gated = ["settings", "settings", "LABEL_BUTTON_FOR_PARENTS", "postpone", self.anything()]
        self.touch(self.chance.choice(gated), 0.1)
        self.now += 0.3
        self.touch("gate-picture-1", 1.3)
        self.now += self.chance.choice([0, 1.3, 1.3])

    def turn_page(self):
        self.touch(self.chance.choice(["next", "next", "previous", "contents"]))

    def keys(self):
        for _ in range(self.chance.randint(1, 4)):
            key = self.chance.choice([LEFT, RIGHT, UP, DOWN, CENTRE, ENTER, self.chance.randint(7, 170)])
            self.add(0, f"press {key}")
            self.add(self.chance.choice([0, 0, 0.3]), f"release {key}")
            self.now += self.chance.choice([0, 0.1])

    def back(self):
        for _ in range(self.chance.choice([1, 1, 1, 2])):
            self.add(0, f"key {BACK}")

    def write(self):
        self.touch(self.anything(), 0.05)
        for step in range(1, self.chance.randint(2, 5)):
            typing = f"type {self.chance.choice(TEXTS)}"
            self.add(0.1 * step, self.chance.choice([typing, typing, "erase", "erase", "keyboard 100", "keyboard 0"]))

    def leave(self):
        """Fingers that are down stay down: a host need not cancel them. Some lift meanwhile, and nobody tells."""
        self.add(0, "background")
        if self.chance.random() < 0.5:
            self.lift_unseen()
        if self.chance.random() < 0.4:
            self.add(0, "renew")
        self.now += self.chance.choice([0, 0.1, 0.3])
        self.add(0, "foreground")

    def lift_unseen(self):
        held = {finger for finger, at in self.lifted_at.items() if at > self.now}

        def is_unseen(at, text):
            words = text.split()
            return at > self.now and words[0] in ("move", "up", "cancel") and int(words[1]) in held

        self.events = [event for event in self.events if not is_unseen(*event)]
        self.lifted_at.update(dict.fromkeys(held, self.now))

    def lose_context(self):
        self.add(0, "renew")

    def let_time_pass(self):
        self.add(0, f"clock {self.chance.choice([60, 900, 7200])}")

    def watch(self):
        self.now += self.chance.uniform(0.5, 2)

    WEIGHTS = {tap: 30, touch: 8, drag: 14, drum: 6, slap: 6, grip: 8, pass_gate: 2, turn_page: 2, keys: 8, back: 1.5,
               write: 4, leave: 2, lose_context: 0.5, let_time_pass: 1, watch: 2}

    def lines(self, seconds):
        # Each child has its own habits and pace.
        weights = [weight * self.chance.choice([0.3, 1, 1, 2]) for weight in self.WEIGHTS.values()]
        pause = self.chance.choice([0.08, 0.15, 0.3])
        while self.now < seconds:
            gesture = self.chance.choices(list(self.WEIGHTS), weights)[0]
            if self.now < self.seconds_on_page and gesture in (Hands.turn_page, Hands.back, Hands.keys):
                continue
            gesture(self)
            self.now += self.chance.expovariate(1 / pause)
        self.events += [(at, f"picture at-{at:03}") for at in range(0, seconds + 1, PICTURE_SECONDS)]
        self.events.sort(key=lambda event: event[0])
        times = [0] + [at for at, _ in self.events]
        return [f"+{at - before:.2f} {text}" for before, (at, text) in zip(times, self.events)]
