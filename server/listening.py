"""The server's two ports on the loopback interface, one for HTTP and one for HTTP over TLS."""
import contextlib
import itertools
import os
import socket
import ssl
import threading

from exchange import Exchange
from rules import Rules

HOST = "127.0.0.1"


def bound_socket(port):
    bound = socket.socket()
    bound.setsockopt(socket.SOL_SOCKET, socket.SO_REUSEADDR, 1)
    bound.bind((HOST, port))
    return bound


def in_background(function, *arguments):
    threading.Thread(target=function, args=arguments, daemon=True).start()


class Server:
    def __init__(self, services, certificates, ports):
        """`ports` maps "http" and "https" to a port, or to 0 for any free one."""
        self.services, self.certificates = services, certificates
        self.rules = Rules()
        self.requests = None
        self.use_certificate("server")
        # These never listen. They keep the ports from being given to others while the server plays dead.
        self.reserved = {scheme: bound_socket(port) for scheme, port in ports.items()}
        self.ports = {scheme: bound.getsockname()[1] for scheme, bound in self.reserved.items()}
        self.listeners = {}
        self.connections = set()
        self.numbers = itertools.count(1)

    def origin(self, scheme):
        return f"{scheme}://{HOST}:{self.ports[scheme]}"

    def use_certificate(self, name):
        context = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
        context.load_cert_chain(os.path.join(self.certificates, name + ".pem"))
        context.load_verify_locations(os.path.join(self.certificates, "cacert.pem"))
        context.verify_mode = ssl.CERT_REQUIRED
        self.context = context

    def remember(self, request):
        if self.requests is not None:
            self.requests.append(request)

    def listen(self):
        """From now on connections wait for `accept`, and are not refused."""
        for scheme, port in self.ports.items():
            self.listeners[scheme] = bound_socket(port)
            self.listeners[scheme].listen(128)

    def accept(self):
        for scheme, listener in self.listeners.items():
            in_background(self.accept_on, listener, scheme)

    def stop(self):
        """Refuses new connections and breaks off the open ones."""
        for listener in self.listeners.values():
            listener.shutdown(socket.SHUT_RDWR)
        self.listeners = {}
        self.close_connections()

    def close_connections(self):
        for connection in list(self.connections):
            with contextlib.suppress(OSError):
                connection.shutdown(socket.SHUT_RDWR)

    def accept_on(self, listener, scheme):
        with listener, contextlib.suppress(OSError):
            while True:
                connection = listener.accept()[0]
                self.connections.add(connection)
                in_background(self.serve, connection, next(self.numbers), scheme)

    def serve(self, connection, number, scheme):
        # A client that goes away, or speaks no HTTP, ends only its own connection.
        with connection, contextlib.suppress(OSError, ValueError):
            if scheme == "http":
                Exchange(connection, (number, scheme), self)
            else:
                with self.context.wrap_socket(connection.dup(), server_side=True) as secured:
                    Exchange(secured, (number, scheme), self)
        self.connections.discard(connection)
