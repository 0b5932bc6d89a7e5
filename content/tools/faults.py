"""Names what is wrong in an author's file, in place of a traceback."""
import contextlib
import subprocess
import sys
from xml.etree import ElementTree


@contextlib.contextmanager
def named(where):
    try:
        yield
    except KeyError as key:
        sys.exit("%s: there is no %s" % (where, key))
    except OSError as error:
        sys.exit("%s: %s: %s" % (where, error.filename, error.strerror))
    except ElementTree.ParseError as error:
        sys.exit("%s: the drawing is no XML: %s" % (where, error))
    except (ValueError, subprocess.CalledProcessError) as error:
        sys.exit("%s: %s" % (where, error))
    except (TypeError, IndexError) as error:
        sys.exit("%s: a value has the wrong form: %s" % (where, error))
