"""The switches with which tests make the server misbehave.

A rule is a JSON object. The first rule that matches a request is applied to it. Bodies are counted in bytes.
"""
import threading

SWITCHES = {
    # Which requests
    "path": "those whose target, with its query, contains this text; all by default",
    "method": "those of this method",
    "skip": "not the first so many of them",
    "times": "only so many of them",
    # Another reply. The service does not see the request.
    "status": "this status; 200 by default",
    "body": "this text",
    "bodyFile": "the bytes of this file",
    "fill": "so many bytes",
    "raw": "this text in place of status line, headers and body; then the connection is closed",
    "drop": "no reply: the connection is closed",
    # How the reply is sent, after the request has taken effect
    "delay": "after so many seconds",
    "hold": "after the command `release`",
    "holdAfter": "so many bytes of the body, the rest after the command `release`",
    "cut": "so many bytes of the body; then the connection is closed",
    "length": "with this Content-Length, whatever the body's size; then the connection is closed",
    "chunked": "in chunks",
    "endless": "in chunks, and the body is followed by bytes without end",
    "trickle": "a byte at a time",
    "rate": "at so many bytes a second",
    "closeIdle": "then the connection is closed, although the reply promised to keep it",
    # File lists
    "build": "with this currentBuildNumber",
    "extraFiles": "with these entries added, as they are",
    "manyFiles": "with so many entries added, whose content does not exist",
    "upperCaseList": "with digests in upper case",
    # The multi-file stream
    "total": "announcing this total",
    "count": "announcing so many entries",
    "reverse": "in reverse order",
    "upperCase": "with digests in upper case",
    "extraEntries": "beginning with so many sound entries that nobody asked for",
    "leaveOut": "without the last entry",
    "wrongDigest": "with the last entry's data changed",
    "entryDigest": "with these 40 characters as the last entry's digest",
    "entrySize": "announcing this size for the last entry",
    "endlessEntry": "with a last entry that announces 2^63 bytes, or entrySize, and never ends",
}


class Rules:
    def __init__(self):
        self.lock = threading.Lock()
        self.rules = []
        self.released = threading.Event()

    def add(self, rule):
        unknown = rule.keys() - SWITCHES.keys()
        if unknown:
            raise ValueError(f"unknown switches: {sorted(unknown)}")
        with self.lock:
            self.rules.append(dict(rule))

    def clear(self):
        with self.lock:
            self.rules = []

    def release(self):
        """Lets go what is held for the requests so far."""
        with self.lock:
            self.released.set()
            self.released = threading.Event()

    def take(self, method, target):
        """The rule for this request, and the event that ends its holding."""
        with self.lock:
            for rule in self.rules:
                if rule.get("path", "") not in target or rule.get("method", method) != method or rule.get("times") == 0:
                    continue
                if rule.get("skip"):
                    rule["skip"] -= 1
                    continue
                if "times" in rule:
                    rule["times"] -= 1
                return rule, self.released
            return {}, self.released
