# An error on line 4.

lamps = []
lamps[1].light()
