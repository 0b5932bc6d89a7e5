# The first line is a comment.
owner = "shelf"

text = """
# kept
"""

import __main__

def which():
    return "shelf"

def file_which():
    return which()

__main__.note(which() if text == "\n# kept\n" else text)