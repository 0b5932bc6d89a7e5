"""A tablet with the book, and the account service that it speaks to."""
import json
import os
import pathlib
import signal
import subprocess
import sys
import time

ROOT = pathlib.Path(__file__).resolve().parents[2]
sys.path.append(str(ROOT / "server"))

from package import link_package
from story import joined

HANG_SECONDS = 300
# A time zone in which it is about noon, since midnight would renew the play time.
NOON = f"NOON{time.gmtime().tm_hour - 12:+d}"
# What the account service does to a request. A late reply comes after the request has taken effect.
TROUBLES = {
    "busy": {"status": 503},
    "overrun": {"status": 429},
    "slow": {"delay": 1.5},
    "late": {"delay": 7},
    "deaf": {"drop": True},
    "without children": {"path": "/api/child", "hold": True},
}


class Service:
    """The account service, and a package that names it. The content service stays silent, so that the book doesn't
    ask for downloads."""

    def __init__(self, source, package):
        self.process = subprocess.Popen([ROOT / "server/serve", source, "--control"], stdin=subprocess.PIPE,
                                        stdout=subprocess.PIPE, text=True)
        link_package(source, package)
        self.ask("pointAt", str(package))
        self.behave(None)

    def ask(self, command, argument=None):
        print(json.dumps([command, argument]), file=self.process.stdin, flush=True)
        return json.loads(self.process.stdout.readline())["result"]

    def behave(self, trouble):
        """One of the `TROUBLES`, "down" or None. What is open is broken off, as by a restart."""
        self.ask("stop")
        self.ask("clearRules")
        self.ask("rule", {"path": "/asset/", "drop": True})
        if trouble in TROUBLES:
            self.ask("rule", {"path": "/api/", **TROUBLES[trouble]})
        if trouble != "down":
            self.ask("start")

    def end(self):
        self.process.stdin.close()
        self.process.wait()


def await_step(process, picture=None):
    """Until the program has made the picture, or has ended."""
    until = time.monotonic() + HANG_SECONDS
    while process.poll() is None and not (picture and picture.exists()):
        if time.monotonic() > until:
            raise TimeoutError("The program hangs")
        time.sleep(0.02)


class Run:
    """One run of the program. Its recorded input can wait for a deed of ours, which gets the process."""

    def __init__(self, folder, *arguments):
        self.folder, self.arguments = folder, arguments
        self.lines, self.deeds = [], []

    def then(self, deed):
        name = f"{self.folder.name}-deed-{len(self.deeds) + 1}"
        self.deeds.append((name, deed))
        self.lines += [f"+0.1 picture {name}", f"+0 await file {name}"]

    def play(self, program, package, writable):
        """Returns the exit code, the lines on stderr and the seconds that it took."""
        began = time.monotonic()
        self.folder.mkdir(parents=True)
        recording = self.folder / "input.txt"
        recording.write_text(joined(self.lines, "en"), encoding="utf-8")
        command = [program, "--package", package, *self.arguments, "--headless", "--rate", "20", "--size", "456x256",
                   "--dpi", "53", "--language", "en", "--writable", writable, "--input", recording, "--to", self.folder]
        with open(self.folder / "stderr.txt", "w+", encoding="utf-8", errors="replace") as errors:
            with subprocess.Popen(command, stdout=subprocess.DEVNULL, stderr=errors, start_new_session=True,
                                  env={**os.environ, "LP_NUM_THREADS": "0", "TZ": NOON}) as process:
                try:
                    for name, deed in self.deeds:
                        await_step(process, self.folder / f"{name}.png")
                        deed(process)
                        (writable / name).touch()
                    await_step(process)
                finally:
                    if process.poll() is None:
                        os.killpg(process.pid, signal.SIGKILL)
            errors.seek(0)
            return process.returncode, errors.read().splitlines(), time.monotonic() - began
