# -*- coding: utf-8 -*-
"""What all pages do: they show and read their words, let things move, and lead to their neighbours.

A page makes one `Page` in the script of its head, and tells it the rest:

    page = Page(globals(), 1, music='sounds/music/evening.ogg')
    page.start = lambda: page.fade('lights', 0, 3)

The keys reach every visible element that has an "onclick". In the mode autoplay the page clicks them itself, one after
the other, or calls `page.play` where it has one.

It keeps the page's names, not what they stand for: "document" and "node" become None when the page ends, and the end of
a sound may come after that.
"""
import kavo
import words
from lanterns import lanterns
from musicmanager import musicManager

LAST = 10
# Where the book does not simply turn a leaf.
WAYS = {(4, 5): kavo.TRANSITION_UP, (5, 4): kavo.TRANSITION_DOWN, (5, 6): kavo.TRANSITION_DOWN,
        (6, 5): kavo.TRANSITION_UP, (8, 9): kavo.TRANSITION_RIGHT, (9, 8): kavo.TRANSITION_LEFT}
FRAMES_A_SECOND = 60.0
STAGE_HEIGHT = 768
# The part of the stage above the words.
HEADROOM = 76
LISTEN, AUTOPLAY, READ = 1, 2, 3
# The page that is open, for the contents.
current = 1


def path(number):
    return 'rml/page%d.rml' % number


def exists(number):
    """Some pages come only with a download."""
    return kavo.getAsset(path(number)) is not None


def awaits_download(number):
    """The last page has a richer form, which comes with the language's download."""
    return number == LAST and not kavo.langReady(kavo.getLang())


def mode():
    return {'2': AUTOPLAY, '3': READ}.get(lanterns.get('mode'), LISTEN)


def set_mode(number):
    lanterns.set('mode', str(number))


def clickable(element):
    """The visible elements below this one that answer a click."""
    for child in element.child_nodes:
        if child.tag_name != '#text' and child.style.visibility != 'hidden' and child.style.display != 'none':
            if child.HasAttribute('onclick'):
                yield child
            for inner in clickable(child):
                yield inner


class Page(object):
    def __init__(self, names, number, music=None):
        self.names = names
        self.name = 'p%d' % number
        self.number = number
        self.music = music
        self.start = lambda: None
        self.play = self.click_next
        self.finished = False
        self.started = False
        self.mode = None
        self.clicks = 0
        self.points = []
        self.moves = {}
        self.later = []
        self.next_step = None
        self.voice = None
        self.reading = None
        self.cut_off = None
        self.document.class_name = words.language()
        for event, answer in (('load', self.show_words), ('startPage', self.begin), ('update', self.step),
                              ('nextpage', lambda: self.turn(1)), ('prevpage', lambda: self.turn(-1)),
                              ('pause', self.interrupt), ('onExit', self.hush), ('resume', self.resume),
                              ('contentview', lambda: self.scene.showContentView()),
                              ('backkey', lambda: self.node.replaceScene('', kavo.TRANSITION_LEFT))):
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

    def write(self, name, text):
        """As text and never as markup, which could carry code."""
        self[name].inner_rml = ''
        self[name].AppendChild(self.document.CreateTextNode(text.replace('&', '&amp;')))

    # --- From the first frame to the last

    def begin(self):
        global current
        current = self.number
        self.started = True
        kavo.screenFlow(self.name)
        kavo.logPageMaxVisited(self.number)
        musicManager.play(self.music)
        if self.neighbour(-1):
            self.scene.showPrevArrow()
        else:
            self.scene.hidePrevArrow()
        self.scene.hideNextArrow()
        self.resume()
        self.start()
        self.offer()
        kavo.log('Page %d has started', self.number)

    def resume(self):
        """Also after the contents, where the mode may have changed."""
        if not self.started:
            return
        if self.cut_off:
            self.go_on_with(0.4, self.cut_off)
            self.cut_off = None
        # Autoplay that has nothing left to do could not open the next page.
        if self.mode != mode() or (self.mode == AUTOPLAY and self.next_step not in self.later):
            self.mode = mode()
            self.scene.setPlayingMode(self.mode)
            self.drop_next_step()
            if self.mode != READ:
                self.go_on_with(1, self.read_all)

    def done(self):
        """The child has found what there is to do."""
        if self.finished:
            return
        self.finished = True
        kavo.setMaxPageCompleted(self.number)
        self.scene.showNextArrow()
        kavo.log('Page %d is done', self.number)

    def neighbour(self, step):
        """The next page in that direction."""
        number = self.number + step
        while 1 <= number <= LAST:
            if exists(number):
                return number
            number += step

    def turn(self, step):
        number = self.neighbour(step)
        leaf = kavo.TRANSITION_NEXT_PAGE if step > 0 else kavo.TRANSITION_PREV_PAGE
        if awaits_download(number):
            # The scene turns the page afterwards, with the download or without it. Only the back key resumes this one.
            self.interrupt()
            self.scene.updaterInvocationFromPage(True)
        elif number:
            self.node.replaceScene(path(number), WAYS.get((self.number, number), leaf))
        else:
            self.node.replaceScene('menu', kavo.TRANSITION_LEFT)

    # --- Keys and autoplay

    def targets(self):
        """What can be clicked within the screen, with its middle as the scene counts: y up."""
        width, height = self.document.client_width, self.document.client_height
        for element in clickable(self.document):
            x = int(element.absolute_left + element.offset_width / 2)
            y = int(element.absolute_top + element.offset_height / 2)
            if 0 < x < width and 0 < y < height:
                yield element, (x, int(height) - y)

    def offer(self):
        """Keeps the scene's list of targets up to date."""
        points = [point for _, point in self.targets()]
        if points != self.points:
            for point in self.points:
                self.scene.removeAnimPos(*point)
            for x, y in points:
                self.scene.sendAnimsPos(x, y, 0)
            self.points = points
        self.after(0.3, self.offer)

    def click_next(self):
        elements = [element for element, _ in self.targets()]
        if elements:
            elements[self.clicks % len(elements)].Click()
            self.clicks += 1

    def go_on(self):
        """Autoplay, once the words are read: a step of the game, or the next page. It ends on the river."""
        if self.mode != AUTOPLAY:
            return
        if not self.finished:
            self.play()
            self.go_on_with(3 if self.finished else 1, self.go_on)
        elif self.number < LAST - 1:
            self.turn(1)
        else:
            set_mode(LISTEN)
            self.mode = LISTEN
            self.scene.setPlayingMode(LISTEN)
            kavo.log('Autoplay has ended')

    def go_on_with(self, seconds, step):
        """What the story does next by itself. There is one such step at most: a line that the child taps takes its
        place, and so does a new mode."""
        self.drop_next_step()
        self.next_step = self.after(seconds, step)

    def drop_next_step(self):
        if self.next_step in self.later:
            self.later.remove(self.next_step)

    # --- Words

    def place_words(self):
        """The widest screens cut more off the stage than its headroom. There the words move down, and closer together."""
        cut = (STAGE_HEIGHT - self.document.client_height) / 2
        if cut - HEADROOM > 1:
            self.document.class_name += ' wide'
            self['story'].style.margin_top = '%dpx' % (cut - HEADROOM - STAGE_HEIGHT / 2)

    def show_words(self):
        self.place_words()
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
            return self.go_on_with(0.5, self.go_on)
        self.drop_next_step()
        self.cut_off = None
        self.read_again = lambda: self.read(number, alone)
        kavo.log('Page %d reads line %d', self.number, number)
        self.reading = lines[number - 1]
        self.reading.SetPseudoClass('spoken', True)

        def ended():
            if not self.document:
                return
            self.voice = None
            self.hush()
            if not alone or self.mode == AUTOPLAY:
                self.go_on_with(0.4, lambda: self.read(number + 1))

        self.voice = kavo.audio.playEffect(words.voice(self.name, number), ended)

    def read_all(self):
        self.read(1)

    def interrupt(self):
        """The line that this cuts off is read again when the page resumes."""
        if self.voice is not None:
            self.cut_off = self.read_again
        self.hush()

    def hush(self):
        if self.voice is not None:
            kavo.audio.stopEffect(self.voice)
        if self.reading:
            self.reading.SetPseudoClass('spoken', False)
        self.voice = self.reading = None

    # --- Time

    def after(self, seconds, action):
        waiting = [int(seconds * FRAMES_A_SECOND), action]
        self.later.append(waiting)
        return waiting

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
            if waiting[0] < 0 and waiting in self.later:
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
