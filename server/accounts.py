"""The account service: logins, children, achievements and avatars, below /api and /avatars.

The families come from a JSON file such as families.json. There a child's "avatar" is the name of a picture.
"""
import hmac
import json
import os
import threading

from messages import bytes_reply, error_reply, json_reply


class Accounts:
    def __init__(self, families_file, avatar_folder, points, state_file):
        self.avatar_folder, self.points, self.state_file = avatar_folder, points, state_file
        self.lock = threading.Lock()
        self.load(families_file)
        # The achievements of each profile, which is a family's e-mail address or a child's UUID.
        self.earned = {}
        if state_file and os.path.exists(state_file):
            with open(state_file, encoding="utf-8") as file:
                self.earned = json.load(file)

    def load(self, families_file):
        with open(families_file, encoding="utf-8") as file:
            self.families = json.load(file)

    def answer(self, request, _rule):
        """None for a request that is not for this service."""
        if request.method == "GET" and request.path.startswith("/avatars/"):
            return self.avatar(os.path.basename(request.path))
        action, needs_login = {
            ("GET", "/api/user/me"): (self.user, True),
            ("GET", "/api/child"): (self.children, True),
            ("PUT", "/api/achievement"): (self.achievement, True),
            ("POST", "/api/user/password/forgot"): (self.forgot_password, False),
            ("PUT", "/api/user"): (self.register, False),
        }.get((request.method, request.path), (None, False))
        if not action:
            return None
        email = request.query.get("email", "")
        with self.lock:
            if needs_login and not self.is_login(email, request.query.get("password", "")):
                return error_reply(403, "wrong login")
            return action(request, email)

    def is_login(self, email, password):
        family = self.families.get(email)
        return family is not None and hmac.compare_digest(family["password"].encode(), password.encode())

    def total(self, profile, at_first):
        earned = self.earned.get(profile)
        return (at_first or 0) + sum(self.points.get(each, 0) for each in earned) if earned else at_first

    def user(self, _request, email):
        return json_reply(200, {"email": email, "points": self.total(email, self.families[email].get("points", 0))})

    def children(self, request, email):
        def described(child):
            picture = child.get("avatar")
            avatar = picture and {"instances": {"280x280": {"url": f"{request.origin}/avatars/{picture}"}}}
            return {**child, "points": self.total(child["uuid"], child.get("points")), "avatar": avatar}

        return json_reply(200, {"children": [described(child) for child in self.families[email]["children"]]})

    def achievement(self, request, email):
        body = request.json()
        profile = body.get("child", email)
        if profile != email and all(child["uuid"] != profile for child in self.families[email]["children"]):
            return error_reply(404, "no such child")
        self.earned[profile] = sorted({*self.earned.get(profile, ()), str(body["achievement"])})
        self.save()
        return json_reply(200, {})

    def forgot_password(self, _request, email):
        return json_reply(200, {"sent": True}) if email in self.families else error_reply(404, "unknown address")

    def register(self, request, _email):
        body = request.json()
        if body["email"] in self.families:
            return error_reply(409, "address in use")
        self.families[body["email"]] = {"password": str(body["password"]), "children": []}
        return json_reply(200, {})

    def avatar(self, name):
        path = os.path.join(self.avatar_folder, name)
        if not os.path.isfile(path):
            return error_reply(404, "no such avatar")
        with open(path, "rb") as file:
            return bytes_reply(200, file.read(), "image/png")

    def save(self):
        if not self.state_file:
            return
        aside = f"{self.state_file}.{os.getpid()}"
        with open(aside, "w", encoding="utf-8") as file:
            json.dump(self.earned, file)
        os.replace(aside, self.state_file)
