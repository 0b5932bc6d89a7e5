"""HTTP/1.1 on one connection: reads requests, asks the services and sends their replies as the rules say."""
import http.server
import itertools
import time

from messages import Reply, Request, bytes_reply, error_reply, filler

SMALL = 64 * 1024


def joined(pieces):
    """Joins small pieces, which would each cost a system call and a TLS record."""
    waiting = bytearray()
    for piece in pieces:
        if len(piece) < SMALL:
            waiting += piece
        if waiting and max(len(piece), len(waiting)) >= SMALL:
            yield waiting
            waiting = bytearray()
        if len(piece) >= SMALL:
            yield piece
    if waiting:
        yield waiting


def split(pieces, size):
    return (piece[start:start + size] for piece in pieces for start in range(0, len(piece), size))


def stopping(pieces, count, go_on):
    """After so many bytes calls `go_on`, which says whether the rest follows."""
    pieces = iter(pieces)
    for piece in pieces:
        if len(piece) > count:
            yield piece[:count]
            if go_on():
                yield piece[count:]
                yield from pieces
            return
        count -= len(piece)
        yield piece


def paced(pieces, rate):
    for piece in split(pieces, max(1, rate // 50)):
        yield piece
        time.sleep(len(piece) / rate)


def replacement(rule):
    """The reply that a rule puts in place of the service's, or None."""
    status = rule.get("status", 200)
    if "fill" in rule:
        return Reply(status, filler(rule["fill"]), rule["fill"])
    if "bodyFile" in rule:
        with open(rule["bodyFile"], "rb") as file:
            return bytes_reply(status, file.read())
    if rule.keys() & {"status", "body", "raw", "drop"}:
        return bytes_reply(status, rule.get("body", "").encode())
    return None


class Exchange(http.server.BaseHTTPRequestHandler):
    """`self.server` is the `Server`; `self.client_address` is the connection's number and its scheme."""

    protocol_version = "HTTP/1.1"
    disable_nagle_algorithm = True
    trickles = False

    def log_message(self, *_):
        """Targets hold passwords, so requests are remembered only for tests, and only in memory."""

    def respond(self):
        number, scheme = self.client_address
        request = Request(self.command, self.path, self.read_body(), f"{scheme}://{self.headers['Host']}")
        rule, released = self.server.rules.take(self.command, self.path)
        reply = replacement(rule) or self.ask_services(request, rule)
        self.server.remember({"method": self.command, "target": self.path, "headers": dict(self.headers),
                              "body": request.body.decode(errors="replace"), "connection": number,
                              "secure": scheme == "https"})
        time.sleep(rule.get("delay", 0))
        if rule.get("hold"):
            released.wait()

        self.trickles = rule.get("trickle")
        if "raw" in rule:
            self.send(rule["raw"].encode("latin-1"))
        elif "drop" not in rule:
            self.send_reply(reply, rule, released)
        if rule.keys() & {"raw", "drop", "cut", "length", "closeIdle"}:
            self.close_connection = True

    do_GET = do_PUT = do_POST = do_DELETE = respond

    def read_body(self):
        if self.headers["Transfer-Encoding"] != "chunked":
            return self.rfile.read(int(self.headers["Content-Length"] or 0))
        body = bytearray()
        while size := int(self.rfile.readline(80).partition(b";")[0], 16):
            body += self.rfile.read(size)
            self.rfile.readline(2)
        self.rfile.readline(2)
        return bytes(body)

    def ask_services(self, request, rule):
        try:
            replies = (service.answer(request, rule) for service in self.server.services)
            return next(filter(None, replies), None) or error_reply(404, "not found")
        except (ValueError, KeyError, TypeError, AttributeError):
            return error_reply(400, "malformed request")

    def send_reply(self, reply, rule, released):
        chunked = rule.get("chunked") or rule.get("endless") or reply.length is None
        head = [f"HTTP/1.1 {reply.status} {self.responses.get(reply.status, ['Unknown'])[0]}",
                f"Content-Type: {reply.kind}",
                "Transfer-Encoding: chunked" if chunked else f"Content-Length: {rule.get('length', reply.length)}"]
        if self.headers["Connection"] == "keep-alive":
            head.append("Connection: keep-alive")
        self.send("\r\n".join(head + ["", ""]).encode())

        pieces = joined(itertools.chain(reply.pieces, filler() if rule.get("endless") else ()))
        if "holdAfter" in rule:
            pieces = stopping(pieces, rule["holdAfter"], released.wait)
        if "cut" in rule:
            pieces = stopping(pieces, rule["cut"], lambda: False)
        if "rate" in rule:
            pieces = paced(pieces, rule["rate"])
        for piece in filter(len, pieces):
            self.send(b"%x\r\n%b\r\n" % (len(piece), piece) if chunked else piece)
        if chunked and "cut" not in rule:
            self.send(b"0\r\n\r\n")

    def send(self, data):
        if not self.trickles:
            self.connection.sendall(data)
            return
        for byte in split([data], 1):
            self.connection.sendall(byte)
            time.sleep(0.001)
