"""Shapes of a drawing as triangles.

A shape is flattened into closed contours; a transformation is the six numbers of SVG's matrix(a b c d e f). Contours
become one triangle strip of whole numbers: the plane is cut into bands between all heights at which something happens,
and what lies inside the shape is a row of trapezoids, chained downwards. Holes, islands and crossing lines need no
special care.
"""
import math
import re
from xml.etree import ElementTree

SVG = "{http://www.w3.org/2000/svg}"
IDENTITY = (1, 0, 0, 1, 0, 0)
NUMBER = r"[-+]?(?:\d*\.\d+|\d+\.?)(?:[eE][-+]?\d+)?"


def numbers(text):
    return [float(number) for number in re.findall(NUMBER, text)]


def multiply(m, n):
    """First n, then m."""
    return (m[0] * n[0] + m[2] * n[1], m[1] * n[0] + m[3] * n[1], m[0] * n[2] + m[2] * n[3], m[1] * n[2] + m[3] * n[3],
            m[0] * n[4] + m[2] * n[5] + m[4], m[1] * n[4] + m[3] * n[5] + m[5])


def inverse(m):
    det = m[0] * m[3] - m[1] * m[2]
    a, b, c, d = m[3] / det, -m[1] / det, -m[2] / det, m[0] / det
    return (a, b, c, d, -a * m[4] - c * m[5], -b * m[4] - d * m[5])


def apply(m, point):
    x, y = point
    return (m[0] * x + m[2] * y + m[4], m[1] * x + m[3] * y + m[5])


def turned(degrees):
    angle = math.radians(degrees)
    return (math.cos(angle), math.sin(angle), -math.sin(angle), math.cos(angle), 0, 0)


def transformation(text):
    """An SVG transform attribute as one matrix."""
    result = IDENTITY
    for kind, values in re.findall(r"(\w+)\s*\(([^)]*)\)", text or ""):
        n = numbers(values)
        if kind == "matrix":
            step = tuple(n)
        elif kind == "translate":
            step = (1, 0, 0, 1, n[0], n[1] if len(n) > 1 else 0)
        elif kind == "scale":
            step = (n[0], 0, 0, n[-1], 0, 0)
        elif kind == "rotate":
            x, y = n[1:3] if len(n) > 2 else (0, 0)
            step = multiply(multiply((1, 0, 0, 1, x, y), turned(n[0])), (1, 0, 0, 1, -x, -y))
        else:
            raise SystemExit("outlines cannot be transformed by " + kind)
        result = multiply(result, step)
    return result


def box(points):
    """Left, top, right, bottom."""
    xs, ys = [p[0] for p in points], [p[1] for p in points]
    return min(xs), min(ys), max(xs), max(ys)


def pieces(length, tolerance):
    """How many lines stand in for a curve that bends by about a right angle."""
    return max(3, math.ceil(math.sqrt(length / (5 * tolerance))))


class Path:
    """Reads the "d" of a path into contours."""

    def __init__(self, text, tolerance):
        self.tokens = re.findall("[A-Za-z]|" + NUMBER, text)
        self.tolerance = tolerance
        self.contours = []
        self.here = self.start = self.handle = (0, 0)

    def number(self):
        return float(self.tokens.pop(0))

    def point(self, relative):
        x, y = self.number(), self.number()
        return (self.here[0] + x, self.here[1] + y) if relative else (x, y)

    def line(self, to):
        self.contours[-1].append(to)
        self.here = to

    def curve(self, first, second, to):
        a, length = self.here, sum(math.dist(p, q) for p, q in ((self.here, first), (first, second), (second, to)))
        steps = pieces(length, self.tolerance)
        for i in range(1, steps + 1):
            t, u = i / steps, 1 - i / steps
            self.contours[-1].append(tuple(u ** 3 * a[k] + 3 * u * u * t * first[k] + 3 * u * t * t * second[k] +
                                           t ** 3 * to[k] for k in (0, 1)))
        self.here, self.handle = to, second

    def mirrored(self):
        return (2 * self.here[0] - self.handle[0], 2 * self.here[1] - self.handle[1])

    def read(self):
        command, before = "", ""
        while self.tokens:
            if self.tokens[0].isalpha():
                command = self.tokens.pop(0)
            relative, kind = command.islower(), command.upper()
            if kind not in "MZ" and not self.contours:
                raise SystemExit("a path has to begin with M")
            if kind == "M":
                self.here = self.start = self.point(relative)
                self.contours.append([self.here])
                # Further pairs are lines.
                command = "l" if relative else "L"
            elif kind == "Z":
                self.here = self.start
                self.contours.append([self.here])
            elif kind == "L":
                self.line(self.point(relative))
            elif kind == "H":
                self.line((self.number() + relative * self.here[0], self.here[1]))
            elif kind == "V":
                self.line((self.here[0], self.number() + relative * self.here[1]))
            elif kind in "CS":
                first = self.point(relative) if kind == "C" else self.mirrored() if before in "CS" else self.here
                second = self.point(relative)
                self.curve(first, second, self.point(relative))
            elif kind in "QT":
                bend = self.point(relative) if kind == "Q" else self.mirrored() if before in "QT" else self.here
                a, to = self.here, self.point(relative)
                self.curve(*(tuple(p[k] + (bend[k] - p[k]) * 2 / 3 for k in (0, 1)) for p in (a, to)), to)
                self.handle = bend
            else:
                raise SystemExit("outlines know no path command " + command)
            before = kind
        return [contour for contour in self.contours if len(contour) > 2]


def contours(shape, tolerance=0.05):
    """What the shape fills, in its own coordinates. Lines keep this close to the curves that they stand for."""
    def size(name, default=0):
        return float(shape.get(name, default))

    kind = shape.tag.replace(SVG, "")
    if kind == "path":
        return Path(shape.get("d"), tolerance).read()
    if kind in ("polygon", "polyline"):
        n = numbers(shape.get("points"))
        return [list(zip(n[::2], n[1::2]))]
    if kind in ("circle", "ellipse"):
        rx, ry = size("rx", size("r")), size("ry", size("r"))
        steps = 4 * pieces(math.pi / 2 * max(rx, ry), tolerance)
        angles = [2 * math.pi * i / steps for i in range(steps)]
        return [[(size("cx") + rx * math.cos(angle), size("cy") + ry * math.sin(angle)) for angle in angles]]
    if kind == "rect":
        x, y, right, bottom = size("x"), size("y"), size("x") + size("width"), size("y") + size("height")
        r = min(size("rx", size("ry")), size("width") / 2, size("height") / 2)
        if not r:
            return [[(x, y), (right, y), (right, bottom), (x, bottom)]]
        steps = pieces(r * math.pi / 2, tolerance)
        corners = ((right - r, bottom - r, 0), (x + r, bottom - r, 90), (x + r, y + r, 180), (right - r, y + r, 270))
        points = [(cx, cy, math.radians(turn + 90 * i / steps)) for cx, cy, turn in corners for i in range(steps + 1)]
        return [[(cx + r * math.cos(angle), cy + r * math.sin(angle)) for cx, cy, angle in points]]
    raise SystemExit("a %s has no outline" % kind)


def _edges(rings):
    """Those that go up or down, from top to bottom, with their direction."""
    for ring in rings:
        for (x1, y1), (x2, y2) in zip(ring, ring[1:] + ring[:1]):
            if y1 < y2:
                yield x1, y1, x2, y2, 1
            elif y1 > y2:
                yield x2, y2, x1, y1, -1


def _at(edge, y):
    x1, y1, x2, y2, _ = edge
    return x1 + (x2 - x1) * (y - y1) / (y2 - y1)


def _crossings(edges):
    """Whole heights around each place where two edges cross."""
    for i, a in enumerate(edges):
        for b in edges[:i]:
            top, bottom = max(a[1], b[1]), min(a[3], b[3])
            if top >= bottom:
                continue
            above, below = _at(a, top) - _at(b, top), _at(a, bottom) - _at(b, bottom)
            if above * below < 0:
                y = top + (bottom - top) * above / (above - below)
                yield from (math.floor(y), math.ceil(y))


def strip(rings):
    """One triangle strip that fills the contours, in whole numbers. Separate parts are joined by flat triangles."""
    rings = [[(round(x), round(y)) for x, y in ring] for ring in rings]
    edges = list(_edges(rings))
    levels = sorted({y for edge in edges for y in (edge[1], edge[3])} | set(_crossings(edges)))

    finished, open_chains = [], {}
    for top, bottom in zip(levels, levels[1:]):
        middle = (top + bottom) / 2
        active = sorted((edge for edge in edges if edge[1] <= top and edge[3] >= bottom), key=lambda e: _at(e, middle))
        winding, left, chains = 0, None, {}
        for edge in active:
            if winding == 0:
                left = edge
            winding += edge[4]
            if winding:
                continue
            above = (round(_at(left, top)), round(_at(edge, top)))
            below = (round(_at(left, bottom)), round(_at(edge, bottom)))
            chain = open_chains.pop(above, None) or [(above[0], top), (above[1], top)]
            chain += [(below[0], bottom), (below[1], bottom)]
            chains[below] = chain
        finished += open_chains.values()
        open_chains = chains
    finished += open_chains.values()

    joined = []
    for chain in finished:
        joined += (joined[-1:] + chain[:1] if joined else []) + chain
    return joined


def triangles(points):
    """The triangles of a strip that have an area, three points each."""
    result = []
    for a, b, c in zip(points, points[1:], points[2:]):
        if (b[0] - a[0]) * (c[1] - a[1]) != (c[0] - a[0]) * (b[1] - a[1]):
            result += [a, b, c]
    return result


class Drawing:
    """One SVG file, whose shapes are found by id and lie in the frame of their group."""

    def __init__(self, path):
        self.path = path
        self.root = ElementTree.parse(path).getroot()
        self.parents = {child: parent for parent in self.root.iter() for child in parent}

    def find(self, wanted):
        """The shape of this id, or all that a group of this id fills, from back to front."""
        found = next((one for one in self.root.iter() if one.get("id") == wanted), None)
        if found is None:
            raise SystemExit("%s has no shape %s" % (self.path, wanted))
        if found.tag != SVG + "g":
            return [found]
        return [one for one in found.iter() if one.tag != SVG + "g" and one.get("fill") != "none"]

    def placed(self, shape):
        """From the shape's own coordinates to those of its frame, and the frame's size."""
        matrix = transformation(shape.get("transform"))
        group = self.parents[shape]
        while group is not self.root:
            frame = group.find(SVG + "rect")
            if frame is not None and frame.get("class") == "frame":
                x, y, width, height = (float(frame.get(side, 0)) for side in ("x", "y", "width", "height"))
                return multiply((1, 0, 0, 1, -x, -y), matrix), (width, height)
            matrix = multiply(transformation(group.get("transform")), matrix)
            group = self.parents[group]
        raise SystemExit("%s: %s lies in no frame" % (self.path, shape.get("id")))
