# -*- coding: utf-8 -*-
"""The words of the story in the child's language.

Each language has a file of entries, which the voices are made from as well: a name, and behind it one line a breath.
A download may bring a second file, whose entries replace those of the first.
"""
import kavo


def language():
    """The code without its country: "en" for "en_GB"."""
    return kavo.getLang().split('_')[0]


def read(file):
    entries, lines = {}, []
    for line in (kavo.getAsset(file) or '').splitlines():
        if not line.strip() or line.startswith('#'):
            continue
        if line[0].isspace():
            lines.append(line.strip())
            continue
        name, first = (line.strip().split(None, 1) + [''])[:2]
        lines = entries[name] = [first]
    return entries


def lines(name):
    return read('lang/%s.more.res' % language()).get(name) or read('lang/%s.res' % language()).get(name, [])


def voice(name, number):
    """The sound file of a line, counted from 1."""
    return 'sounds/voice/%s/%s-%d.mp3' % (language(), name, number)
