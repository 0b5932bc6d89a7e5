"""Requests and replies, as the services see them."""
import json
import urllib.parse

BLOCK = 1 << 20


class Request:
    def __init__(self, method, target, body, origin):
        self.method, self.body, self.origin = method, body, origin
        path, _, query = target.partition("?")
        self.path = urllib.parse.unquote(path)
        self.query = dict(urllib.parse.parse_qsl(query, keep_blank_values=True))

    def json(self):
        return json.loads(self.body)


class Reply:
    """The body is a sequence of byte strings, made while it is sent. `length` is None when that is unknown."""

    def __init__(self, status, pieces, length, kind="application/octet-stream"):
        self.status, self.pieces, self.length, self.kind = status, pieces, length, kind


def bytes_reply(status, body, kind="application/octet-stream"):
    return Reply(status, [body], len(body), kind)


def json_reply(status, value):
    return bytes_reply(status, json.dumps(value, ensure_ascii=False).encode(), "application/json")


def error_reply(status, text):
    return json_reply(status, {"error": text})


def filler(count=None):
    """So many bytes, or bytes without end."""
    block = memoryview(b"x" * BLOCK)
    while count is None or count > 0:
        yield block[:count]
        count = None if count is None else count - BLOCK
