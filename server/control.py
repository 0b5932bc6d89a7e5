"""Lets a test steer the server: one JSON list [COMMAND, ARGUMENT] a line on standard input, one JSON object a line in
answer, with "result" or "error". The server ends with the input, so it cannot outlive the test."""
import json
import sys

from package import point_at


def obey(server, accounts, content, source_package):
    def start(_):
        if not server.listeners:
            server.listen()
            server.accept()

    server.requests = []
    commands = {
        "origin": server.origin,
        "pointAt": lambda package: point_at(server, source_package, package),
        "rule": server.rules.add,
        "clearRules": lambda _: server.rules.clear(),
        "release": lambda _: server.rules.release(),
        "requests": lambda part: [request for request in list(server.requests) if part in request["target"]],
        "clearRequests": lambda _: server.requests.clear(),
        "stop": lambda _: server.stop(),
        "start": start,
        "closeConnections": lambda _: server.close_connections(),
        "certificate": server.use_certificate,
        "families": accounts.load,
        "achievements": lambda profile: accounts.earned.get(profile, []),
        "packs": lambda folder: setattr(content, "packs", folder),
        "version": lambda version: setattr(content, "version", version),
    }
    for line in sys.stdin:
        try:
            command, argument = json.loads(line)
            answer = {"result": commands[command](argument)}
        except (OSError, ValueError, KeyError, TypeError) as error:
            answer = {"error": repr(error)}
        print(json.dumps(answer), flush=True)
