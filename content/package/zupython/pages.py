# -*- coding: utf-8 -*-
"""What all pages do: they show and read their words, let things move, and lead to their neighbours.

A page makes one `Page` in the script of its head, and tells it the rest:

    page = Page(globals(), 1, music='sounds/music/evening.ogg')
    page.start = lambda: page.fade('lights', 0, 3)

It keeps the page's names, not what they stand for: "document" and "node" become None when the page ends, and the end of
a sound may come after that.
"""
import kavo
import words
from musicmanager import musicManager

LAST = 10
# Where the book does not simply turn a leaf.
WAYS = {(4, 5): kavo.TRANSITION_UP, (5, 4): kavo.TRANSITION_DOWN, (5, 6): kavo.TRANSITION_DOWN,
        (6, 5): kavo.TRANSITION_UP, (8, 9): kavo.TRANSITION_RIGHT, (9, 8): kavo.TRANSITION_LEFT}
FRAMES_A_SECOND = 60.0


def path(number):
    return 'rml/page%d.rml' % number


class Page(object):
    def __init__(self, names, number, music=None):
        self.names = names
        self.name = 'p%d' % number
        self.number = number
        self.music = music
        self.start = lambda: None
        self.finished = False
        self.moves = {}
        self.later = []
        self.voice = None
        self.reading = None
        self.document.class_name = words.language()
        for event, answer in (('load', self.show_words), ('startPage', self.begin), ('update', self.step),
                              ('nextpage', lambda: self.turn(1)), ('prevpage', lambda: self.turn(-1)),
                              ('pause', self.hush), ('onExit', self.hush)):
            self.document.AddEventListener(event, answer)

    @property
    def document(self):
        return self.names['document']

    @property
    def node(self):
        return self.names['node']

    @property
    def scene(self):
        return self.node.getScene()

    def __getitem__(self, name):
        return self.document.GetElementById(name)

    # --- From the first frame to the last

    def begin(self):
        kavo.screenFlow(self.name)
        kavo.logPageMaxVisited(self.number)
        musicManager.play(self.music)
        if self.neighbour(-1):
            self.scene.showPrevArrow()
        else:
            self.scene.hidePrevArrow()
        self.scene.hideNextArrow()
        self.after(1, lambda: self.read_on(1))
        self.start()

    def done(self):
        """The child has found what there is to do."""
        self.finished = True
        kavo.setMaxPageCompleted(self.number)
        self.scene.showNextArrow()

    def neighbour(self, step):
        """The next page in that direction. Some come only with a download."""
        number = self.number + step
        while 1 <= number <= LAST:
            if kavo.getAsset(path(number)) is not None:
                return number
            number += step

    def turn(self, step):
        number = self.neighbour(step)
        leaf = kavo.TRANSITION_NEXT_PAGE if step > 0 else kavo.TRANSITION_PREV_PAGE
        if number:
            self.node.replaceScene(path(number), WAYS.get((self.number, number), leaf))
        else:
            self.node.replaceScene('menu', kavo.TRANSITION_LEFT)

    # --- Words

    def show_words(self):
        heading = words.lines('h%d' % self.number)
        if heading:
            self['heading'].AppendChild(self.document.CreateTextNode(heading[0]))
        for number, line in enumerate(words.lines(self.name), 1):
            element = self.document.CreateElement('p')
            element.AppendChild(self.document.CreateTextNode(line))
            element.AddEventListener('click', lambda number=number: self.read(number, True))
            self['text'].AppendChild(element)

    def read(self, number, alone=False):
        """Reads a line aloud and then, unless it is wanted alone, the others behind it."""
        self.hush()
        lines = self['text'].child_nodes
        if number > len(lines):
            return
        self.reading = lines[number - 1]
        self.reading.SetPseudoClass('spoken', True)

        def ended():
            if not self.document:
                return
            self.voice = None
            self.hush()
            if not alone:
                self.after(0.4, lambda: self.read_on(number + 1))

        self.voice = kavo.audio.playEffect(words.voice(self.name, number), ended)

    def read_on(self, number):
        """The child may have chosen another line in the pause."""
        if self.voice is None:
            self.read(number)

    def hush(self):
        if self.voice is not None:
            kavo.audio.stopEffect(self.voice)
        if self.reading:
            self.reading.SetPseudoClass('spoken', False)
        self.voice = self.reading = None

    # --- Time

    def after(self, seconds, action):
        self.later.append([int(seconds * FRAMES_A_SECOND), action])

    def move(self, name, begin, end, seconds, change, then=None):
        """Changes a number evenly, with a soft start and end. A new move of the same name takes the old one's place."""
        self.moves[name] = [0, max(1, int(seconds * FRAMES_A_SECOND)), begin, end, change, then]

    def fade(self, name, opacity, seconds, then=None):
        style = self[name].style

        def change(value):
            style.opacity = '%.3f' % value

        self.move(name, float(style.opacity or 1), opacity, seconds, change, then)

    def step(self):
        for waiting in self.later[:]:
            waiting[0] -= 1
            if waiting[0] < 0:
                self.later.remove(waiting)
                waiting[1]()
        for name, move in self.moves.items():
            move[0] += 1
            frame, frames, begin, end, change, then = move
            part = float(frame) / frames
            change(begin + (end - begin) * part * part * (3 - 2 * part))
            if frame >= frames and self.moves.get(name) is move:
                del self.moves[name]
                if then:
                    then()
