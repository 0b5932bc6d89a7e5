"""The content service: file lists and the multi-file stream, below /asset/application.

The packs are plain folders: LIST/VERSION/all/... and LIST/VERSION/LANGUAGE/..., where VERSION is a number. Each version
is complete in itself. LIST/VERSION/build.txt may hold the "currentBuildNumber". What has no folder is an empty list.

The stream, with unsigned 64-bit little-endian numbers: total data bytes, count of entries, and for each entry the
SHA-1 in 40 hexadecimal digits, the size and the data.
"""
import collections
import hashlib
import os
import struct

from messages import BLOCK, Reply, error_reply, filler, json_reply

BASE = "/asset/application/"
File = collections.namedtuple("File", "path sha1 size")


def folders(parent):
    return {entry.name: entry.path for entry in os.scandir(parent) if entry.is_dir()} if os.path.isdir(parent) else {}


def blocks(path):
    with open(path, "rb", buffering=0) as file:
        yield from iter(lambda: file.read(BLOCK), b"")


class Content:
    def __init__(self, packs, version):
        self.packs, self.version = packs, version
        self.known = {}
        self.by_digest = {}

    def answer(self, request, rule):
        """None for a request that is not for this service."""
        if not request.path.startswith(BASE):
            return None
        names = request.path[len(BASE):].split("/")
        if request.method == "POST" and names == ["file", "multiget"]:
            return self.stream([str(digest).lower() for digest in request.json()["files"]], rule)
        if request.method == "GET" and len(names) >= 3:
            return self.file_list(names[0], names[1], rule)
        return None

    def offered_folder(self, list_name):
        """That of the newest version that is not beyond the chosen one."""
        versions = folders(folders(self.packs).get(list_name, ""))
        offered = [name for name in versions if name.isdigit() and (not self.version or int(name) <= self.version)]
        return versions[max(offered, key=int)] if offered else ""

    def describe(self, path):
        facts = os.stat(path)
        key = (path, facts.st_mtime_ns, facts.st_size)
        if key not in self.known:
            digest = hashlib.sha1()
            for block in blocks(path):
                digest.update(block)
            self.known[key] = File(path, digest.hexdigest(), facts.st_size)
        file = self.known[key]
        self.by_digest[file.sha1] = file
        return file

    def scan(self, top):
        paths = (os.path.join(folder, name) for folder, _, names in os.walk(top, followlinks=True) for name in names)
        return [self.describe(path) for path in sorted(paths)]

    def file_list(self, list_name, part, rule):
        version = self.offered_folder(list_name)
        top = folders(version).get(part, "")
        files = [{"filename": os.path.relpath(file.path, top), "sha1": file.sha1, "size": file.size}
                 for file in self.scan(top)]
        files += rule.get("extraFiles", [])
        files += ({"filename": f"many/{n}", "sha1": f"{n:040x}", "size": 1} for n in range(rule.get("manyFiles", 0)))
        if rule.get("upperCaseList"):
            files = [{**file, "sha1": file["sha1"].upper()} for file in files]

        reply = {"files": files}
        build_file = os.path.join(version, "build.txt")
        if "build" in rule:
            reply["currentBuildNumber"] = rule["build"]
        elif version and os.path.exists(build_file):
            with open(build_file, encoding="ascii") as file:
                reply["currentBuildNumber"] = int(file.read())
        return json_reply(200, reply)

    def stream(self, digests, rule):
        if not self.by_digest.keys() >= set(digests):
            self.scan(self.packs)
        if not self.by_digest.keys() >= set(digests):
            return error_reply(404, "unknown digest")
        files = [self.by_digest[digest] for digest in digests]
        if rule.get("leaveOut"):
            del files[-1:]
        if rule.get("reverse"):
            files.reverse()

        total = sum(file.size for file in files)
        strangers = rule.get("extraEntries", 0)

        def pieces():
            yield struct.pack("<QQ", rule.get("total", total), rule.get("count", len(files) + strangers))
            for n in range(strangers):
                data = b"%08d" % n
                yield hashlib.sha1(data).hexdigest().encode() + struct.pack("<Q", len(data)) + data
            for file in files:
                yield from self.entry(file, rule if file is files[-1] else {}, rule.get("upperCase"))

        length = 16 + 48 * len(files) + total + 56 * strangers
        return Reply(200, pieces(), None if rule.get("endlessEntry") else length)

    @staticmethod
    def entry(file, faults, upper_case):
        digest = faults.get("entryDigest", file.sha1.upper() if upper_case else file.sha1)
        size = faults.get("entrySize", 2**63 if faults.get("endlessEntry") else file.size)
        yield digest.encode() + struct.pack("<Q", size)
        for block in blocks(file.path):
            yield bytes([block[0] ^ 1]) + block[1:] if faults.get("wrongDigest") else block
        if faults.get("endlessEntry"):
            yield from filler()
