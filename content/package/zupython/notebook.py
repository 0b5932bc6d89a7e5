"""The lantern-maker's notebook: the village's lanterns as tables for data grids and selects.

The source "notebook" has these tables:

    places          one row a place; its lanterns are the row's children
    at5             the lanterns of place 5
    at5_dark        those of them that are dark; also "at5_lit"
"""
from _foliocontrols import DataFormatter, DataSource

import words
from lanterns import lanterns

IN_THE_WINDOW = (16, 17, 18)
# In the order of the entry "places" of the story's words.
PLACES = (IN_THE_WINDOW, (1,), (2, 3), (4, 5, 6), (7, 8, 9), range(10, 16), (19,), (20,), range(21, 29), (29,))
WORDS = ('all_tab', 'find_tab', 'place', 'lanterns', 'light', 'lantern', 'lit', 'dark', 'any')


def word(name):
    return dict(zip(WORDS, words.lines('notebook')))[name]


def state(number):
    return 'lit' if lanterns.is_lit(number) else 'dark'


class Notebook(DataSource):
    def numbers(self, table):
        place, _, wanted = table[len('at'):].partition('_')
        return [number for number in PLACES[int(place)] if wanted in ('', state(number))]

    def GetNumRows(self, table):
        return len(PLACES if table == 'places' else self.numbers(table))

    def GetRow(self, table, index, columns):
        if table == 'places':
            row = {'table': 'at%d' % index, 'name': words.lines('places')[index],
                   self.COLUMN_CHILD_SOURCE: 'notebook.at%d' % index}
        else:
            number = self.numbers(table)[index]
            row = {'name': word('lantern'), 'number': number, 'state': state(number)}
        return [row.get(column, '') for column in columns]

    def light(self, number):
        """Tells whether the lantern was dark before."""
        if not lanterns.light(number):
            return False
        for place, numbers in enumerate(PLACES):
            if number in numbers:
                self.NotifyRowChange('at%d' % place, numbers.index(number), 1)
                self.NotifyRowChange('at%d_lit' % place)
                self.NotifyRowChange('at%d_dark' % place)
        return True


class Formatter(DataFormatter):
    """Formats a cell with a function of its fields."""

    def __init__(self, name, function):
        DataFormatter.__init__(self, name)
        self.function = function

    def FormatData(self, values):
        return self.function(*values)


def expander(children):
    return '<datagridexpand/>' if int(children) else ''


def title(name, number):
    return '<span class="name">%s</span><span class="latin">%s</span>' % (name, number) if number else name


def lamp(number, state, children='0'):
    """Of a lantern its light, and of a place how many lanterns it has."""
    if not number:
        return '<span class="latin count">%s</span>' % children
    picture = 'lantern' if state == 'lit' else 'lantern_dark'
    action = ' onclick="light(%s)"' % number if state == 'dark' and int(number) in IN_THE_WINDOW else ''
    return '<div id="row%s" class="lamp %s"%s><img src="/things/%s.png"/>%s</div>' % (
        number, state, action, picture, word(state))


# Documents find these by name for as long as the module keeps them.
notebook = Notebook('notebook')
formatters = [Formatter(function.__name__, function) for function in (expander, title, lamp)]
