"""server_test.py SERVER-FILES: the local server as `run` starts it, asked by Python's own HTTP client."""
import contextlib
import hashlib
import json
import os
import pathlib
import plistlib
import signal
import ssl
import struct
import subprocess
import sys
import tempfile
import time
import unittest
import urllib.request

TOP = pathlib.Path(__file__).resolve().parents[2]
SERVER_FILES = sys.argv.pop(1)
LOGIN = "?email=family%40lanterns.example&password=lantern"


class Book:
    """A stand-in for the program, with the server beside it."""

    def __init__(self, folder, *options):
        self.process = subprocess.Popen(
            [TOP / "server/serve", folder / "package", *options, "--beside", folder / "book"], stdout=subprocess.PIPE)
        self.package = pathlib.Path(self.process.stdout.readline().decode().strip())
        self.addresses = plistlib.loads((self.package / "zuother/addresses.plist").read_bytes())
        self.context = ssl.create_default_context(cafile=self.package / "cacert.pem")

    def open(self, url, body=None, method=None):
        self.context.load_cert_chain(self.package / "client.pem")
        opener = urllib.request.build_opener(urllib.request.ProxyHandler({}),
                                             urllib.request.HTTPSHandler(context=self.context))
        with opener.open(urllib.request.Request(url, body and json.dumps(body).encode(), method=method)) as reply:
            return reply.read()

    def children(self):
        return json.loads(self.open(self.addresses["accounts"] + "/child" + LOGIN))["children"]

    def close(self):
        self.process.kill()
        self.process.communicate()


class ServerTest(unittest.TestCase):
    def setUp(self):
        self.folder = pathlib.Path(self.enterContext(tempfile.TemporaryDirectory()))
        (self.folder / "package").symlink_to(TOP / "content/package")
        (self.folder / "package.server").symlink_to(SERVER_FILES)
        self.write("book", '#!/bin/sh\necho "$2"\nexec sleep 600\n').chmod(0o755)

    def write(self, name, text):
        path = self.folder / name
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(text)
        return path

    def start(self, *options):
        return self.enterContext(contextlib.closing(Book(self.folder, *options)))

    def test_each_book_has_its_own_server_which_ends_with_it(self):
        books = {end: self.start() for end in (signal.SIGKILL, signal.SIGTERM)}
        for end, book in books.items():
            self.assertEqual(len(book.children()), 3)
            book.process.send_signal(end)
            self.assertEqual(book.process.wait(), -end)
            deadline = time.monotonic() + 90
            while os.path.exists(book.package):
                self.assertLess(time.monotonic(), deadline)
                time.sleep(0.01)

    def test_an_achievement_counts_once_and_outlives_the_server(self):
        achievements = plistlib.loads((TOP / "content/package/zulists/Achievements.plist").read_bytes())
        book = self.start("--state", self.folder / "state")
        child = book.children()[0]
        self.assertTrue(book.open(child["avatar"]["instances"]["280x280"]["url"]).startswith(b"\x89PNG"))
        for _ in range(2):
            book.open(book.addresses["accounts"] + "/achievement" + LOGIN,
                      {"achievement": achievements["final"], "child": child["uuid"]}, "PUT")
        self.assertEqual(self.start("--state", self.folder / "state").children()[0]["points"], child["points"] + 50)
        with self.assertRaisesRegex(OSError, "403"):
            book.open(book.addresses["accounts"] + "/child" + LOGIN + "x")

    def test_the_chosen_version_of_a_pack_is_listed_and_streamed(self):
        for version in (1, 2, 10):
            self.write(f"package.packs/book/{version}/ar/voices/a.txt", f"version {version}")
            self.write(f"package.packs/book/{version}/build.txt", f"{version}\n")
        for options, version in (((), 10), (("--pack-version", "3"), 2)):
            book, data = self.start(*options), b"version %d" % version
            base, sha1 = book.addresses["updates"], hashlib.sha1(data).hexdigest()
            self.assertEqual(book.open(base + "/file/multiget", {"files": [sha1]}),
                             struct.pack("<QQ40sQ", len(data), 1, sha1.encode(), len(data)) + data)
            self.assertEqual(json.loads(book.open(base + "/book/ar/android?packages[0]")),
                             {"currentBuildNumber": version,
                              "files": [{"filename": "voices/a.txt", "sha1": sha1, "size": len(data)}]})
            self.assertEqual(json.loads(book.open(base + "/book/all/android"))["files"], [])


unittest.main()
