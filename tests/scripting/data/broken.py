# An error on line 2.
if lamps
