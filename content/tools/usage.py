"""What the content tools are called with."""
import argparse


def arguments(description, *names):
    """The values of these arguments. For "--help" it prints the description instead, and ends the program."""
    parser = argparse.ArgumentParser(description=description, formatter_class=argparse.RawDescriptionHelpFormatter)
    for name in names:
        parser.add_argument(name)
    return vars(parser.parse_args()).values()
