"""The model of the yard, the scene of the proving mission: a walled yard with two houses above Pellory Vale.

Positions are (x, y, z): to the right, ahead, up, in metres. The hunter stands on a roof at the origin and
looks down on the yard, whose floor is at FLOOR. make_yard.py shows what each node is for.
"""
import math

import numpy as np
from mathutils import Vector
from mathutils.geometry import delaunay_2d_cdt

import looks
from bake import bake
from glb import Glb
from land import inside, mix, smooth_line, step

FLOOR = -7.4
LEFT, RIGHT, NEAR, FAR = -30, 30, -6, 54
PALETTE = {
    "plaster": "#E2D3B4", "plaster_low": "#C9B593", "stone": "#BCB0A2", "stone_low": "#A0968E", "coping": "#D2C7B5", "slate": "#56656E",
    "tile": "#A8634A", "beam": "#6A4F3E", "board": "#8C6B50", "board_pale": "#B08D66", "shutter": "#3F7B74", "shutter_red": "#9C4B3C",
    "frame": "#F2E8D2", "pane": "#5E7F8A", "paving": "#C6BAA2", "paving_low": "#B3A68F", "grass": "#7E9A6A", "grass_dry": "#A3A370", "moss": "#66865F",
    "earth": "#94806A", "hay": "#D9B65C", "iron": "#3E464A", "bulb": "#FFD98A", "rope": "#4A443E", "flower": "#D9694F", "flower_pale": "#F0C35A",
    "water_still": "#8FB4BE",
}
chance = np.random.default_rng(11)


def rgb(colour):
    return looks.rgb(colour, PALETTE)


class Faces:
    """Collects flat polygons: the node that they belong to, corners, colour."""

    def __init__(self):
        self.all = []

    def add(self, node, corners, colour, grain=.035):
        self.all.append((node, np.array(corners, float), rgb(colour) * chance.uniform(1 - grain, 1 + grain)))


faces = Faces()


class Spot:
    """Builds in local coordinates: x along a front, -y towards the viewer, z up from the floor."""

    def __init__(self, node, x=0, y=0, z=FLOOR, turn=0):
        self.node, self.at, a = node, np.array([x, y, z], float), math.radians(turn)
        self.across, self.back = np.array([math.cos(a), math.sin(a), 0]), np.array([-math.sin(a), math.cos(a), 0])

    def place(self, points):
        p = np.asarray(points, float)
        return self.at + p[..., :1] * self.across + p[..., 1:2] * self.back + p[..., 2:] * (0, 0, 1)

    def on(self, node):
        other = Spot(node)
        other.at, other.across, other.back = self.at, self.across, self.back
        return other

    def spot(self, x, y, z=0, turn=0):
        other, a = Spot(self.node), math.radians(turn)
        other.at = self.place((x, y, z))
        other.across, other.back = self.across * math.cos(a) + self.back * math.sin(a), self.back * math.cos(a) - self.across * math.sin(a)
        return other

    def face(self, corners, colour, grain=.035):
        faces.add(self.node, self.place(corners), colour, grain)

    def box(self, x0, x1, y0, y1, z0, z1, colour, top=None, skip="B", lean=0):
        """lean: how much narrower the top is, on each side. skip: letters of the sides that are never seen:
        Front, bacK, Left, Right, Top, Bottom."""
        a, b, c, d = ((x0, y0), (x1, y0), (x1, y1), (x0, y1))
        up = [(x0 + lean, y0 + lean), (x1 - lean, y0 + lean), (x1 - lean, y1 - lean), (x0 + lean, y1 - lean)]
        low, high = [(*p, z0) for p in (a, b, c, d)], [(*p, z1) for p in up]
        for side, (i, j) in {"F": (0, 1), "R": (1, 2), "K": (2, 3), "L": (3, 0)}.items():
            if side not in skip:
                self.face((low[i], low[j], high[j], high[i]), colour)
        if "T" not in skip:
            self.face(high, top or colour)
        if "B" not in skip:
            self.face(low[::-1], colour)

    def turned(self, rings, colour, sides=8, top=None, bands={}):
        """Adds a round thing that stands upright. rings: (height, radius) from the bottom up."""
        a = (np.arange(sides) + .5) * 2 * math.pi / sides
        circle = np.column_stack([np.cos(a), np.sin(a)])
        points = [np.column_stack([circle * r, np.full(sides, z)]) for z, r in rings]
        for n, (low, high) in enumerate(zip(points, points[1:])):
            for k in range(sides):
                j = (k + 1) % sides
                self.face((low[k], low[j], high[j], high[k]), bands.get(n, colour))
        if top:
            self.face(points[-1], top)

    def lump(self, size, colour, tip=None, rough=.16):
        """Adds an irregular lump of twenty triangles, for a tree's crown or a heap of hay."""
        corners, sides = icosahedron()
        corners = corners * (1 + chance.uniform(-rough, rough, (12, 1))) * size
        for side in sides:
            high = corners[side][:, 2].mean() / size[2]
            tone = mix(rgb(colour), rgb(tip or colour), step(-.2, .9, high))
            faces.all.append((self.node, self.place(corners[side]), tone * chance.uniform(.95, 1.05)))


def icosahedron():
    g = (1 + 5 ** .5) / 2
    corners = np.array([(-1, g, 0), (1, g, 0), (-1, -g, 0), (1, -g, 0), (0, -1, g), (0, 1, g), (0, -1, -g), (0, 1, -g), (g, 0, -1), (g, 0, 1), (-g, 0, -1), (-g, 0, 1)])
    sides = [(0, 11, 5), (0, 5, 1), (0, 1, 7), (0, 7, 10), (0, 10, 11), (1, 5, 9), (5, 11, 4), (11, 10, 2), (10, 7, 6), (7, 1, 8),
             (3, 9, 4), (3, 4, 2), (3, 2, 6), (3, 6, 8), (3, 8, 9), (4, 9, 5), (2, 4, 11), (6, 2, 10), (8, 6, 7), (9, 8, 1)]
    return corners / np.linalg.norm(corners[0]), [list(s) for s in sides]


# ------------------------------------------------------------------ the ground

HUNTERS = (-10, 12, NEAR, 1.2)          # the hunter's house: left, right, back, front
RAMP = (-28.4, -10, NEAR + .6, -1.4)    # rises to the right, up to the hunter's roof
INN, FORGE = (-19, -3, 48), (10, 31, -24)     # INN: left, right, front; FORGE: near, far, front
GATE = (9.5, 14.5)
WELL, TREE = (6.5, 21), (19, 27)
PATHS = [([(-27, 3.5), (-18, 6), (-8, 13), (2, 20)], 1.9), ([(4, 1), (5, 10), (6, 20)], 1.6), ([(2, 24), (-5, 36), (-11, 48)], 1.9),
         ([(8, 24), (12, 38), (12, 55)], 2.2), ([(0, 22), (-12, 21), (-25, 20)], 1.7)]


def path_outline(points, half):
    line = smooth_line([(*p, 0) for p in points], 3)[:, :2]
    way = np.gradient(line, axis=0)
    side = np.stack([-way[:, 1], way[:, 0]], 1) / np.linalg.norm(way, axis=1)[:, None]
    wide = half * chance.uniform(.85, 1.15, (2, len(line), 1))
    return np.vstack([line - side * wide[0], (line + side * wide[1])[::-1]])


def build_floor():
    a = np.arange(14) * 2 * math.pi / 14
    square = np.column_stack([np.cos(a) * 8.2, np.sin(a) * 6.6]) * chance.uniform(.9, 1.1, (14, 1)) + (4, 22)
    paved = [square] + [path_outline(*path) for path in PATHS]
    border = np.array([(LEFT, NEAR), (RIGHT, NEAR), (RIGHT, FAR), (GATE[1], FAR), (GATE[1], FAR + 2.5), (GATE[0], FAR + 2.5), (GATE[0], FAR), (LEFT, FAR)], float)
    points, edges = [], []
    for outline in [border] + paved:
        first = len(points)
        points += list(outline)
        edges += [(first + k, first + (k + 1) % len(outline)) for k in range(len(outline))]
    for x in np.arange(LEFT + 2.7, RIGHT, 5.4):
        for y in np.arange(NEAR + 2.7, FAR, 5.4):
            points.append((x, y) + chance.uniform(-1.5, 1.5, 2))
    points, _, triangles, *_ = delaunay_2d_cdt([Vector(p) for p in points], edges, [], 0, .05)
    points = np.array([tuple(p) for p in points])
    for t in triangles:
        x, y = points[t].mean(0)
        hidden = HUNTERS[0] < x < HUNTERS[1] and y < HUNTERS[3] - 1 or y > INN[2] + 1 and INN[0] < x < INN[1] or x < FORGE[2] - 1 and FORGE[0] < y < FORGE[1]
        if hidden or not inside(x, y, border):
            continue
        if any(inside(x, y, outline) for outline in paved):
            tone = mix(rgb("paving"), rgb("paving_low"), chance.uniform())
        else:
            from_wall = min(x - LEFT, RIGHT - x, y - NEAR, FAR - y)
            tone = mix(rgb("grass"), rgb("grass_dry"), chance.uniform(0, .55))
            tone = mix(tone, rgb("moss"), .8 * step(9, 2, from_wall))
            tone = mix(tone, rgb("earth"), .6 * step(6, 2, math.hypot(x - TREE[0], y - TREE[1])))
        faces.all.append(("floor", np.column_stack([points[t], np.full(3, FLOOR)]), tone * chance.uniform(.97, 1.03)))


# ------------------------------------------------------------------ walls

def build_walls():
    """Builds the walls from segments, each slightly higher or lower than the next. Outside, they
    reach down to the meadow."""
    runs = [((LEFT, NEAR), (LEFT, FAR)), ((LEFT, FAR), (GATE[0], FAR)), ((GATE[1], FAR), (RIGHT, FAR)), ((RIGHT, FAR), (RIGHT, NEAR)), ((RIGHT, NEAR), (HUNTERS[1], NEAR))]
    for a, b in runs:
        a, b = np.array(a, float), np.array(b, float)
        length, turn = np.linalg.norm(b - a), math.degrees(math.atan2(*(b - a)[::-1]))
        run = Spot("walls", *a, FLOOR, turn)             # the yard is on its -y side
        steps = np.linspace(0, length, round(length / 4.8) + 1)
        for x0, x1 in zip(steps, steps[1:]):
            high = 2.7 + chance.uniform(-.14, .14)
            run.box(x0, x1, 0, .6, -.1, high, "stone", skip="BTLRK")
            run.face([(x1, .6, -5.5), (x0, .6, -5.5), (x0, .6, high), (x1, .6, high)], "stone_low")
            run.box(x0 - .04, x1 + .04, -.1, .7, high, high + .22, "coping", skip="BLK")
            sx, sz = chance.uniform(x0 + .2, x1 - 1.6), chance.uniform(.2, high - .6)     # a single larger stone
            w, h = chance.uniform(.8, 1.3), chance.uniform(.28, .42)
            run.face([(sx, -.02, sz), (sx + w, -.02, sz), (sx + w - .05, -.02, sz + h), (sx + .04, -.02, sz + h)], "stone_low")
    gate = Spot("walls", (GATE[0] + GATE[1]) / 2, FAR)
    half = (GATE[1] - GATE[0]) / 2
    for side in (-1, 1):
        x = side * (half + .45)
        gate.box(x - .55, x + .55, -.35, .95, -.1, 4.3, "stone")
        gate.box(x - .68, x + .68, -.48, 1.08, 4.3, 4.55, "coping")
        leaf = gate.spot(side * half, .2, 0, 62 * side)       # open, into the yard
        x0, x1 = (-2.4, 0) if side > 0 else (0, 2.4)
        for k in range(3):
            w = 2.4 / 3
            leaf.box(x0 + k * w + .02, x0 + (k + 1) * w - .02, -.05, .05, .12, 2.5 + .12 * math.sin(math.pi * (k + .5) / 3), "board" if k % 2 else "board_pale")
        leaf.box(x0, x1, -.1, -.05, .5, .68, "beam", skip="BK")
        leaf.box(x0, x1, -.1, -.05, 1.8, 1.98, "beam", skip="BK")
    gate.box(-half - .9, half + .9, .05, .55, 4.0, 4.35, "beam", skip="")


def build_hunters_house():
    """Builds the house whose flat roof is the hunter's stand, and the ramp up to it."""
    x0, x1, y0, y1 = HUNTERS
    # `front` faces the yard: its x axis points to the hunter's left.
    up, front = Spot("walls"), Spot("walls", (x0 + x1) / 2, y1, FLOOR, 180)
    half, high = (x1 - x0) / 2, -FLOOR
    up.box(x0, x1, y0, y1, -5, high, "plaster", skip="BTF")
    front.box(-half - .1, half + .1, -.12, .1, -.1, 1.0, "stone", "coping", skip="BK")
    for x in (-half, half):
        front.box(x - .35, x + .35, -.22, .2, 0, high - .1, "stone", skip="BKT")
    for k in range(6):                                                        # flagstones, in two rows
        a, b = (x0 + (x1 - x0) * i / 6 for i in (k, k + 1))
        middle = mix(y0, y1, chance.uniform(.4, .6))
        up.on("roof").face([(a, y0, high), (b, y0, high), (b, middle, high), (a, middle, high)], "paving", .05)
        up.on("roof").face([(a, middle, high), (b, middle, high), (b, y1, high), (a, y1, high)], "paving_low", .05)
    rail = Spot("walls", 0, 0, 0)
    rail.box(x0, x1, y1 - .32, y1 + .12, 0, .5, "plaster", skip="BT")
    # Right in front of the hunter's feet: single stones, worn and mossy.
    slabs = np.linspace(x0 - .05, x1 + .05, 17)
    rail.face([(x0, y1 - .34, .5), (x1, y1 - .34, .5), (x1, y1 + .14, .5), (x0, y1 + .14, .5)], "stone_low")
    for a, b in zip(slabs, slabs[1:]):
        near, far, top = y1 - .4 - chance.uniform(0, .05), y1 + .2 + chance.uniform(0, .05), .62 + chance.uniform(0, .05)
        stone = rail.on("walls")
        stone.box(a + .02, b - .02, near, far, .5, top, "coping", chance.choice(["coping", "stone", "paving"]), lean=.025)
        if chance.uniform() < .8:
            x, size = chance.uniform(a + .3, b - .3), chance.uniform(.12, .24)
            stone.face([(x - size * 1.4, far - .04, top + .004), (x - size * .5, far - .04 - size, top + .004), (x + size, far - .04 - size * .7, top + .004),
                        (x + size * 1.5, far - .04, top + .004)], "moss")
    rail.box(x1 - .4, x1 + .05, y0, y1 - .4, 0, .8, "plaster", "coping")
    rail.box(x0, x1, y0, y0 + .35, 0, .8, "plaster", "coping")
    rail.box(x0 - .05, x0 + .4, RAMP[3], y1 - .4, 0, .8, "plaster", "coping")
    window(front.spot(-6.5, 0), 0, 4.6, "shutter"), window(front.spot(-2.5, 0), 0, 4.6, "shutter"), window(front.spot(6.5, 0), 0, 4.6, "shutter")
    window(front.spot(-6.5, 0), 0, 1.7, "shutter"), window(front.spot(6.5, 0), 0, 1.7, "shutter")
    door(front.spot(2, 0), "shutter", 1.7)
    lantern(front.spot(.6, 0), 0, 2.5)
    for x, colour in ((-8.4, "flower"), (9.6, "flower_pale")):
        pot(Spot("things", x, .1, 0), colour)

    a, b, near, far = RAMP
    slope = Spot("roof", 0, 0, FLOOR)
    steps = 6
    for k in range(steps):
        l, r = (a + (b - a) * i / steps for i in (k, k + 1))
        bottom, top = (high * i / steps for i in (k, k + 1))
        slope.face([(l, near, bottom), (r, near, top), (r, far, top), (l, far, bottom)], "paving" if k % 2 else "paving_low", .05)
        side = slope.on("walls")
        side.face([(r, far, -.1), (l, far, -.1), (l, far, bottom + .35), (r, far, top + .35)], "stone")
        side.face([(r, far - .3, top), (r, far - .3, top + .35), (l, far - .3, bottom + .35), (l, far - .3, bottom)], "stone")
        side.face([(l, far - .3, bottom + .35), (r, far - .3, top + .35), (r, far + .06, top + .35), (l, far + .06, bottom + .35)], "coping")
        side.face([(l, near, -4), (r, near, -4), (r, near, top + .8), (l, near, bottom + .8)], "stone_low")
        side.face([(r, near + .02, top), (l, near + .02, bottom), (l, near + .02, bottom + .8), (r, near + .02, top + .8)], "stone")


# ------------------------------------------------------------------ houses

def window(wall, x, z, shutter, wide=1.0, high=1.35, box=False):
    w = wide / 2
    wall.box(x - w - .14, x + w + .14, -.08, 0, z - .12, z + high + .14, "frame", skip="BK")
    glass = wall.on("NY_PD_D")
    for a, b in ((x - w, x - .04), (x + .04, x + w)):
        glass.face([(a, -.1, z), (b, -.1, z), (b, -.1, z + high), (a, -.1, z + high)], "pane", .1)
    for side in (-1, 1):
        a, b = sorted((x + side * (w + .16), x + side * (w + .68)))
        wall.box(a, b, -.1, -.02, z - .08, z + high + .08, shutter, skip="BKT" + ("L" if side > 0 else "R"))
    if box:
        wall.box(x - w - .1, x + w + .1, -.4, -.08, z - .34, z - .08, "beam", skip="K")
        for k in range(4):
            flower = wall.spot(x - w + .12 + k * (wide - .24) / 3, -.26, z - .02)
            flower.on("things").face([(-.16, 0, -.06), (.16, -.04, -.06), (0, -.05, .26)], "flower" if k % 2 else "flower_pale", .08)


def door(wall, colour, wide=1.4, high=2.3):
    w = wide / 2
    wall.box(-w - .2, w + .2, -.1, 0, 0, high + .2, "frame", skip="BK")
    for a, b in ((-w, -.02), (.02, w)):
        wall.face([(a, -.12, .1), (b, -.12, .1), (b, -.12, high), (a, -.12, high)], colour)
    wall.box(-w - .5, w + .5, -.75, 0, -.05, .14, "coping", skip="BK")


LAMPS = []                   # lights at dusk and night: position, brightness


def lantern(wall, x, z):
    wall.box(x - .03, x + .03, -.42, 0, z + .34, z + .4, "iron", skip="K")
    wall.box(x - .17, x + .17, -.58, -.24, z + .28, z + .36, "iron", skip="")
    wall.on("NY_PD_D").box(x - .12, x + .12, -.53, -.29, z, z + .28, "bulb", skip="T")
    LAMPS.append((wall.place((x, -.75, z + .05)), 1.5))


def shingles(roof, a, b, c, d, colour, rows=4, columns=4):
    """Adds a roof slope from the eaves (a, b) to the ridge (d, c), in rows of tiles with different tones."""
    a, b, c, d = (np.array(p, float) for p in (a, b, c, d))
    for i in range(rows):
        for k in range(columns):
            at = lambda u, v: mix(mix(a, b, u), mix(d, c, u), v)
            roof.face([at(k / columns, i / rows), at((k + 1) / columns, i / rows), at((k + 1) / columns, (i + 1) / rows), at(k / columns, (i + 1) / rows)], colour, .08)


def build_inn():
    """Builds the inn. Its gable faces the yard, and people can stand on the flat roof of its porch."""
    left, right, front = INN
    middle, half, deep, eaves, ridge = (left + right) / 2, (right - left) / 2, 6.0, 5.8, 11.4
    house = Spot("inn", middle, front)
    house.box(-half, half, 0, deep, -4, eaves, "plaster", skip="BTK")
    house.face([(half, deep, -4), (-half, deep, -4), (-half, deep, eaves), (half, deep, eaves)], "plaster_low")
    house.box(-half - .08, half + .08, -.08, .2, -.1, 1.05, "stone", "coping", skip="BK")
    house.face([(-half, 0, eaves), (half, 0, eaves), (0, 0, ridge)], "board")
    house.face([(half, deep, eaves), (-half, deep, eaves), (0, deep, ridge)], "board")
    slope = (ridge - eaves) / half
    for x in np.linspace(-half + 1.1, half - 1.1, 10):                        # boards of the gable
        top = ridge - slope * (abs(x) + .1)
        house.box(x - .07, x + .07, -.06, 0, eaves + .1, top, "beam", skip="BKT")
    house.box(-half - .02, half + .02, -.16, 0, eaves - .16, eaves + .16, "beam", skip="K")
    over, drop = .9, .9 * slope
    for side in (-1, 1):
        low, high = side * (half + over), (eaves - drop, ridge + .22)
        corners = [(low, -1.1, high[0]), (low, deep + .4, high[0]), (0, deep + .4, high[1]), (0, -1.1, high[1])]
        corners = corners if side < 0 else [corners[1], corners[0], corners[3], corners[2]]
        if side < 0:
            corners = [corners[1], corners[0], corners[3], corners[2]]
            shingles(house, corners[0], corners[1], corners[2], corners[3], "tile", 5, 3)
        else:
            shingles(house, corners[1], corners[0], corners[3], corners[2], "tile", 5, 3)
        under = [(low, -1.1, high[0] - .22), (0, -1.1, high[1] - .22), (0, deep + .4, high[1] - .22), (low, deep + .4, high[0] - .22)]
        house.face(under if side > 0 else under[::-1], "beam")
        edge = [(low, -1.1, high[0] - .22), (0, -1.1, high[1] - .22), (0, -1.1, high[1]), (low, -1.1, high[0])]
        house.face(edge if side < 0 else edge[::-1], "board_pale")
    for x in (-5.7, 5.7):
        window(house, x, 1.6, "shutter_red", box=True)
    for x in (-5.7, -2, 2, 5.7):
        window(house, x, 4.0 - .1, "shutter_red", high=1.25)
    window(house, 0, 7.0, "shutter_red", 1.2, 1.4, box=True)
    door(house.spot(0, 0), "shutter_red", 1.7, 2.35)
    porch = house.spot(0, 0)
    porch.on("roof").box(-4.4, 4.4, -2.7, 0, 3.0, 3.28, "board_pale", "board", skip="K")
    for x in (-4.1, 4.1):
        porch.box(x - .12, x + .12, -2.55, -2.31, 0, 3.0, "beam", skip="BT")
        porch.box(x - .14, x + .14, -2.6, -2.32, 3.28, 4.1, "beam", skip="B")
    lantern(house.spot(-1.7, 0), 0, 2.2)
    lantern(house.spot(1.7, 0), 0, 2.2)
    house.box(3.4, 4.6, 3.2, 4.4, 7.6, 11.2, "stone", "stone_low")             # a chimney
    house.box(3.25, 4.75, 3.05, 4.55, 11.2, 11.5, "coping")


def build_forge():
    """Builds the forge: a long house on the left, low enough to look over."""
    near, far, front = FORGE
    half, deep, eaves, ridge = (far - near) / 2, 6.0, 4.0, 7.6
    house = Spot("forge", front, (near + far) / 2, FLOOR, 90)
    house.box(-half, half, 0, deep, -4, eaves, "stone", skip="BTK")
    house.face([(half, deep, -4), (-half, deep, -4), (-half, deep, ridge), (half, deep, ridge)], "stone_low")
    for side in (-1, 1):
        gable = [(side * half, 0, eaves), (side * half, deep, eaves), (side * half, deep, ridge)]
        house.face(gable if side > 0 else gable[::-1], "board")
    shingles(house, (-half - .5, -.9, eaves - .54), (half + .5, -.9, eaves - .54), (half + .5, deep, ridge + .2), (-half - .5, deep, ridge + .2), "slate", 4, 7)
    house.box(-half - .5, half + .5, -.9, -.72, eaves - .8, eaves - .54, "beam", skip="T")
    for x in (-half + .2, -3.4, 3.4, half - .2):
        house.box(x - .16, x + .16, -.2, 0, 0, eaves, "beam", skip="BKT")
    big = house.spot(0, 0)
    big.box(-2.5, 2.5, -.1, 0, 0, 3.3, "beam", skip="BK")
    for k, x in enumerate((-2.3, -1.15, 0, 1.15)):
        big.face([(x, -.12, .08), (x + 1.1, -.12, .08), (x + 1.1, -.12, 3.1), (x, -.12, 3.1)], "board" if k % 2 else "board_pale")
    for x in (-7.6, -5.2, 5.6):
        window(house, x, 1.4, "shutter")
    lantern(house.spot(3, 0), 0, 2.6)
    dormer = house.spot(-5, 1.2, eaves + .5)
    dormer.box(-1, 1, 0, 3.5, 0, 1.5, "board_pale", skip="BTK")
    window(dormer, 0, .3, "shutter", .8, .9)
    dormer.face([(-1.3, -.4, 1.35), (0, -.4, 2.3), (0, 3.4, 2.3), (-1.3, 3.4, 1.35)][::-1], "slate")
    dormer.face([(1.3, -.4, 1.35), (0, -.4, 2.3), (0, 3.4, 2.3), (1.3, 3.4, 1.35)], "slate")
    dormer.face([(-1, 0, 1.5), (1, 0, 1.5), (0, 0, 2.2)], "board")
    for row in range(3):                                                       # firewood below the eaves
        for k in range(7 - row):
            wood = house.spot(5 + (k + row / 2) * .44 + 1.9, -.62, .2 + row * .38)
            a = np.arange(6) * math.pi / 3
            wood.on("things").face(np.column_stack([np.cos(a) * .21, np.zeros(6), np.sin(a) * .21]), "board_pale", .12)
    house.on("things").box(6.6, 9.9, -.6, 0, 0, 1.1, "board", skip="BK")


# ------------------------------------------------------------------ what stands about

def pot(at, colour):
    at.turned([(0, .22), (.42, .3)], "tile", 6, "earth")
    for k in range(5):
        a = k * 1.26
        x, y = math.cos(a) * .16, math.sin(a) * .16
        at.face([(x - .14, y, .4), (x + .14, y + .05, .4), (x * 1.8, y * 1.8, .85)], colour if k % 2 else "moss", .08)


def barrel(x, y):
    Spot("things", x, y).turned([(0, .3), (.5, .38), (1, .3)], "board", 7, "board_pale")


def crate(x, y, size, turn=0, z=0):
    Spot("things", x, y, FLOOR + z, turn).box(-size, size, -size, size, 0, size * 1.8, "board_pale", "board")


def build_things():
    well = Spot("things", *WELL)
    well.turned([(0, 1.25), (.95, 1.15)], "stone", 8)
    a = (np.arange(8) + .5) * math.pi / 4
    for k in range(8):
        i, j = a[k], a[(k + 1) % 8]
        ring = lambda t, r, z: (math.cos(t) * r, math.sin(t) * r, z)
        well.face([ring(i, 1.25, .95), ring(j, 1.25, .95), ring(j, .8, .95), ring(i, .8, .95)], "coping")
        well.face([ring(j, .8, .3), ring(i, .8, .3), ring(i, .8, .95), ring(j, .8, .95)], "stone_low")
    well.face([ring(t, .8, .3) for t in a], "water_still")
    for x in (-1.05, 1.05):
        well.box(x - .09, x + .09, -.09, .09, .9, 2.6, "beam", skip="BT")
    for side in (-1, 1):
        slope = [(-1.5, side * 1.25, 2.3), (1.5, side * 1.25, 2.3), (1.5, 0, 3.2), (-1.5, 0, 3.2)]
        well.face(slope if side < 0 else slope[::-1], "tile")
        well.face([(x, y, z - .05) for x, y, z in (slope[::-1] if side < 0 else slope)], "beam")

    tree = Spot("things", *TREE)
    tree.turned([(0, .5), (1.2, .3), (3.4, .22)], "trunk", 6)
    tree.turned([(0, 1.7), (.45, 1.7)], "board", 8, "board_pale")             # a bench all round
    for x, y, z, size in ((0, 0, 5.2, 2.7), (1.7, .7, 4.3, 1.9), (-1.6, -.5, 4.5, 2.0), (.2, -1.3, 6.6, 1.7)):
        tree.on("leaves").spot(x, y, z).lump((size, size, size * .82), "leaf_gold", "#EBC05E")

    cart = Spot("things", -15, 15.5, FLOOR, 24)
    cart.box(-1.6, 1.6, -.85, .85, .75, 1.25, "board", "hay")
    cart.box(1.6, 3.4, -.5, -.38, .75, .87, "beam", skip="L")
    cart.box(1.6, 3.4, .38, .5, .75, .87, "beam", skip="L")
    cart.spot(-.1, 0, 1.35).lump((1.5, .8, .65), "hay", "#EBD07E")
    a = np.arange(10) * math.pi / 5
    for side in (-1, 1):
        rim = np.column_stack([np.cos(a) * .68, np.full(10, side * .98), np.sin(a) * .68 + .68])
        cart.face(rim if side < 0 else rim[::-1], "beam")
        hub = np.column_stack([np.cos(a[::2]) * .46, np.full(5, side * 1.0), np.sin(a[::2]) * .46 + .68])
        cart.face(hub if side < 0 else hub[::-1], "board_pale")
    for x, y in ((-20.6, 46.4), (-21.6, 46.9), (-1.7, 47), (13.2, 2.6), (14.2, 2.2)):
        barrel(x, y)
    for x, y, size, turn, z in ((24, 8, .6, 10, 0), (25.5, 8.4, .6, -14, 0), (24.8, 8.2, .5, 30, 1.08), (26.4, 33, .7, 5, 0), (-1, 45.3, .45, 20, 0)):
        crate(x, y, size, turn, z)

    shed = Spot("things", RIGHT, 40, FLOOR, -90)                                # a roof against the wall
    for x in (-4.5, 0, 4.5):
        shed.box(x - .13, x + .13, -3.1, -2.84, 0, 2.5, "beam", skip="BT")
    shingles(shed, (-5, -3.5, 2.4), (5, -3.5, 2.4), (5, .1, 3.5), (-5, .1, 3.5), "slate", 2, 5)
    shed.face([(-5, .1, 3.44), (5, .1, 3.44), (5, -3.5, 2.34), (-5, -3.5, 2.34)], "beam")
    for x, y, z in ((-3.4, -1.2, .5), (-2.1, -1.3, .5), (-2.8, -1.2, 1.45), (3, -1.2, .5)):
        shed.spot(x, y, z).box(-.6, .6, -.5, .5, -.5, .45, "hay", "#EBD07E")
    trough = Spot("things", -22.5, 5.2, FLOOR, 90)
    trough.box(-1.5, 1.5, -.45, .45, 0, .7, "stone", "water_still")

    for _ in range(40):                                                        # grass at the foot of the walls
        along, off = chance.uniform(0, 1), chance.uniform(.25, 1.1)
        x, y = [(mix(LEFT, RIGHT, along), FAR - off), (RIGHT - off, mix(NEAR, FAR, along)), (LEFT + off, mix(32, FAR, along)), (mix(13, 29, along), NEAR + off)][chance.integers(4)]
        if GATE[0] - 1 < x < GATE[1] + 1 and y > 50 or INN[0] - 1 < x < INN[1] + 1 and y > 47:
            continue
        tuft = Spot("tufts", x, y, FLOOR, chance.uniform(0, 360))
        for k in range(3):
            side, tall = (k - 1) * .17, chance.uniform(.35, .8)
            points = tuft.place([(side - .07, 0, 0), (side + .07, 0, 0), (side * 2, .05, tall)])
            faces.all.append(("tufts", points, np.array([rgb("grass"), rgb("grass"), rgb("grass_tip")])))


def build_strings():
    """Adds the strings of lights over the yard, for the night."""
    for a, b in (((-4, 47, 4.6), (17.5, 28, 4.4)), ((-17, 47, 4.8), (-23.2, 28, 3.4)), ((17, 25.5, 4.4), (11.6, 1.5, 6.6))):
        line = [mix(np.array(a), np.array(b), t) - (0, 0, 1.5 * (1 - (2 * t - 1) ** 2)) for t in np.linspace(0, 1, 9)]
        rope = Spot("NewYork_dengdai")
        for p, q in zip(line, line[1:]):
            rope.face([p - (0, 0, .02), q - (0, 0, .02), q + (0, 0, .02), p + (0, 0, .02)], "rope")
        for p in line[1:-1]:
            for way in ((.12, 0, 0), (0, .12, 0)):
                rope.face([p - (0, 0, .34), p - (0, 0, .2) + way, p - (0, 0, .05), p - (0, 0, .2) - way], "bulb")
        LAMPS.extend((rope.place(p - (0, 0, .5)), .9) for p in line[1:-1:2])


def build_sky():
    """Adds what a level can show above the yard: clouds, and the glare of the sun by day and at dusk."""
    for node, colour, size in (("sun_day", "#FFF0CC", 120), ("sun_dusk", "#FFC890", 150)):
        a = np.arange(24) * math.pi / 12
        rim = np.column_stack([np.cos(a), np.zeros(24), np.sin(a)]) * size
        # The glare fades out, so that neither its edge nor the ridge below the sun shows as a line.
        rings = [(0, .15), (.3, .095), (.6, .03), (1, 0)]
        for (near, bright), (far, faint) in zip(rings, rings[1:]):
            for k in range(24):
                p, q = rim[k], rim[(k + 1) % 24]
                corners, tones = [p * near, p * far, q * far, q * near], [bright, faint, faint, bright]
                faces.all.append((node, np.array(corners if near else corners[:3]), np.array([rgb(colour) * tone for tone in (tones if near else tones[:3])])))
    for x, y, z, wide in ((-150, 420, 92, 34), (40, 460, 124, 46), (330, 330, 104, 30)):
        low, middle, high = ([(x + u * wide, y, z + wide * (1 - u * u) * chance.uniform(a, b)) for u in np.linspace(-1, 1, 7)]
                             for a, b in ((-.07, -.03), (-.01, .01), (.09, .2)))
        for under, over, colour in ((low, middle, "#D5D6D2"), (middle, high, "#F4EEDF")):
            for k in range(6):
                faces.add("clouds", [under[k], under[k + 1], over[k + 1], over[k]], colour)


# ------------------------------------------------------------------ into the file

MATERIALS = {"leaves": "leaves", "tufts": "grass", "NY_PD_D": "glass", "NewYork_dengdai": "bulbs", "sun_day": "glare", "sun_dusk": "glare", "clouds": "clouds"}
MAPPED = ("floor", "roof", "walls", "inn", "forge", "things")


def axes(points):
    """Converts to the file's axes: x left, y up, z forwards."""
    return np.asarray(points, float)[..., [0, 2, 1]] * (-1, 1, 1)


def make_yard(name, path):
    for build in (build_floor, build_walls, build_hunters_house, build_inn, build_forge, build_things, build_strings, build_sky):
        build()
    solid = [(corners, tone, node) for node, corners, tone in faces.all if node in MAPPED or node == "leaves"]
    places = iter(bake(solid, [node in MAPPED for _, _, node in solid], FLOOR, LAMPS, path))
    glb, parts = Glb(), {}
    for node, corners, tone in faces.all:
        light = next(places) if node in MAPPED or node == "leaves" else None
        tones = np.reshape(np.broadcast_to(tone, (len(corners), 3)) if np.ndim(tone) == 1 else tone, (-1, 3))
        for k in range(1, len(corners) - 1):
            mine = [0, k, k + 1]
            parts.setdefault(node, []).append((corners[mine], tones[mine], None if light is None else light[mine]))
    for node, triangles in parts.items():
        corners, tones, lights = zip(*triangles)
        mesh = glb.mesh(node, axes(corners), np.array(tones), MATERIALS.get(node, "yard"), double_sided=node in ("tufts", "NewYork_dengdai"),
                        normals=np.tile((0, 1.0, 0), (len(corners), 3, 1)) if node == "clouds" else None, light=np.array(lights) if node in MAPPED else None)
        glb.node(node, mesh=mesh)
    glb.write(path)
    return f"{glb.triangles()} triangles, {', '.join(f'{node} {len(t)}' for node, t in parts.items())}"
