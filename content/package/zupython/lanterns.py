"""The village's 29 lanterns: which of them are lit, and what the child has told us.

They are kept in a file of the writable folder, one "key value" a line, which nobody else on the device may read.
"""
import os

import kavo

COUNT = 29


class Lanterns(object):
    def __init__(self):
        self.path = os.path.join(kavo.getWritablePath(), 'lanterns.txt')
        self.values = {}
        try:
            with open(self.path) as lines:
                self.values = dict(line.rstrip('\n').split(' ', 1) for line in lines if ' ' in line)
        except IOError:
            pass  # the first evening

    def get(self, key, missing=''):
        return self.values.get(key, missing)

    def set(self, key, value):
        self.values[key] = ' '.join(value.split())
        try:
            self.store()
        except EnvironmentError as error:
            # The story goes on, and only the next evening begins in the dark.
            kavo.log('The lanterns cannot be kept: %s', error)

    def store(self):
        aside = self.path + '.new'
        with os.fdopen(os.open(aside, os.O_WRONLY | os.O_CREAT | os.O_TRUNC, 0600), 'w') as lines:
            for item in sorted(self.values.items()):
                lines.write('%s %s\n' % item)
            lines.flush()
            # Without this a power cut could leave the name on an empty file.
            os.fsync(lines.fileno())
        os.rename(aside, self.path)

    def is_lit(self, number):
        return self.get('lantern%d' % number) == 'lit'

    def light(self, number):
        """Tells whether it was dark before."""
        if self.is_lit(number):
            return False
        kavo.sendPageAchievements(number)
        kavo.setFinishedLevels(min(COUNT, kavo.getFinishedLevels() + 1))
        # Last, so that a child whose tablet dies meanwhile can light it again and loses nothing.
        self.set('lantern%d' % number, 'lit')
        return True

    def follow_reset(self):
        """The lanterns belong to the device, whoever lit them. Only "Start over" in the settings puts them out, and not
        another child with fewer levels, or settings that were lost."""
        reset = kavo.getLastReset()
        if reset and reset != self.get('reset'):
            self.values.update(('lantern%d' % number, 'dark') for number in self.lit())
            self.set('reset', reset)
        kavo.offerReset(bool(self.lit()))

    def lit(self):
        return filter(self.is_lit, range(1, COUNT + 1))


lanterns = Lanterns()
