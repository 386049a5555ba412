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
from land import is_inside, mix, smooth_line, smoothstep

FLOOR = -7.4
LEFT, RIGHT, NEAR, FAR = -30, 30, -6, 54  # the walls around the yard
PALETTE = {
    "plaster": "#E2D3B4", "plaster_low": "#C9B593", "stone": "#BCB0A2", "stone_low": "#A0968E", "coping": "#D2C7B5", "slate": "#56656E",
    "tile": "#A8634A", "beam": "#6A4F3E", "board": "#8C6B50", "board_pale": "#B08D66", "shutter": "#3F7B74", "shutter_red": "#9C4B3C",
    "frame": "#F2E8D2", "pane": "#5E7F8A", "paving": "#C6BAA2", "paving_low": "#B3A68F", "grass": "#7E9A6A", "grass_dry": "#A3A370", "moss": "#66865F",
    "earth": "#94806A", "hay": "#D9B65C", "iron": "#3E464A", "bulb": "#FFD98A", "rope": "#4A443E", "flower": "#D9694F", "flower_pale": "#F0C35A",
    "water_still": "#8FB4BE",
}
rng = np.random.default_rng(11)


def rgb(colour):
    return looks.rgb(colour, PALETTE)


class Faces:
    """Collects flat polygons: the node that they belong to, corners, colour."""

    def __init__(self):
        self.items = []

    def add(self, node, corners, colour, variation=.035):
        self.items.append((node, np.array(corners, float), rgb(colour) * rng.uniform(1 - variation, 1 + variation)))


faces = Faces()


class Builder:
    """Builds in local coordinates: x along a front, -y towards the viewer, z up from the floor."""

    def __init__(self, node, x=0, y=0, z=FLOOR, degrees=0):
        self.node, self.position, angle = node, np.array([x, y, z], float), math.radians(degrees)
        self.x_axis, self.y_axis = np.array([math.cos(angle), math.sin(angle), 0]), np.array([-math.sin(angle), math.cos(angle), 0])

    def to_world(self, points):
        p = np.asarray(points, float)
        return self.position + p[..., :1] * self.x_axis + p[..., 1:2] * self.y_axis + p[..., 2:] * (0, 0, 1)

    def with_node(self, node):
        builder = Builder(node)
        builder.position, builder.x_axis, builder.y_axis = self.position, self.x_axis, self.y_axis
        return builder

    def offset(self, x, y, z=0, degrees=0):
        builder, angle = Builder(self.node), math.radians(degrees)
        builder.position = self.to_world((x, y, z))
        builder.x_axis, builder.y_axis = (self.x_axis * math.cos(angle) + self.y_axis * math.sin(angle),
                                          self.y_axis * math.cos(angle) - self.x_axis * math.sin(angle))
        return builder

    def face(self, corners, colour, variation=.035):
        faces.add(self.node, self.to_world(corners), colour, variation)

    def box(self, x0, x1, y0, y1, z0, z1, colour, top=None, skip="B", lean=0):
        """lean: how much narrower the top is, on each side. skip: letters of the sides that are never seen:
        Front, bacK, Left, Right, Top, Bottom."""
        front_left, front_right, back_right, back_left = ((x0, y0), (x1, y0), (x1, y1), (x0, y1))
        top_corners = [(x0 + lean, y0 + lean), (x1 - lean, y0 + lean), (x1 - lean, y1 - lean), (x0 + lean, y1 - lean)]
        bottom_face, top_face = ([(*corner, z0) for corner in (front_left, front_right, back_right, back_left)],
                                 [(*corner, z1) for corner in top_corners])
        for side, (i, j) in {"F": (0, 1), "R": (1, 2), "K": (2, 3), "L": (3, 0)}.items():
            if side not in skip:
                self.face((bottom_face[i], bottom_face[j], top_face[j], top_face[i]), colour)
        if "T" not in skip:
            self.face(top_face, top or colour)
        if "B" not in skip:
            self.face(bottom_face[::-1], colour)

    def round_shape(self, rings, colour, sides=8, top=None, bands={}):
        """Adds a round thing that stands upright. rings: (height, radius) from the bottom up."""
        angles = (np.arange(sides) + .5) * 2 * math.pi / sides
        circle = np.column_stack([np.cos(angles), np.sin(angles)])
        points = [np.column_stack([circle * r, np.full(sides, z)]) for z, r in rings]
        for ring_number, (low, high) in enumerate(zip(points, points[1:])):
            for k in range(sides):
                next_k = (k + 1) % sides
                self.face((low[k], low[next_k], high[next_k], high[k]), bands.get(ring_number, colour))
        if top:
            self.face(points[-1], top)

    def lump(self, size, colour, top_colour=None, roughness=.16):
        """Adds an irregular lump of twenty triangles, for a tree's crown or a heap of hay."""
        corners, triangles = icosahedron()
        corners = corners * (1 + rng.uniform(-roughness, roughness, (12, 1))) * size
        for triangle in triangles:
            height = corners[triangle][:, 2].mean() / size[2]
            tone = mix(rgb(colour), rgb(top_colour or colour), smoothstep(-.2, .9, height))
            faces.items.append((self.node, self.to_world(corners[triangle]), tone * rng.uniform(.95, 1.05)))


def icosahedron():
    phi = (1 + 5 ** .5) / 2
    corners = np.array([(-1, phi, 0), (1, phi, 0), (-1, -phi, 0), (1, -phi, 0), (0, -1, phi), (0, 1, phi),
                        (0, -1, -phi), (0, 1, -phi), (phi, 0, -1), (phi, 0, 1), (-phi, 0, -1), (-phi, 0, 1)])
    triangles = [(0, 11, 5), (0, 5, 1), (0, 1, 7), (0, 7, 10), (0, 10, 11), (1, 5, 9), (5, 11, 4), (11, 10, 2), (10, 7, 6), (7, 1, 8),
                 (3, 9, 4), (3, 4, 2), (3, 2, 6), (3, 6, 8), (3, 8, 9), (4, 9, 5), (2, 4, 11), (6, 2, 10), (8, 6, 7), (9, 8, 1)]
    return corners / np.linalg.norm(corners[0]), [list(s) for s in triangles]


# ------------------------------------------------------------------ the ground

HUNTERS_HOUSE = (-10, 12, NEAR, 1.2)    # the hunter's house: left, right, back, front
RAMP = (-28.4, -10, NEAR + .6, -1.4)    # rises to the right, up to the hunter's roof
INN, FORGE = (-19, -3, 48), (10, 31, -24)     # INN: left, right, front; FORGE: near, far, front
GATE = (9.5, 14.5)
WELL, TREE = (6.5, 21), (19, 27)
PATHS = [([(-27, 3.5), (-18, 6), (-8, 13), (2, 20)], 1.9), ([(4, 1), (5, 10), (6, 20)], 1.6), ([(2, 24), (-5, 36), (-11, 48)], 1.9),
         ([(8, 24), (12, 38), (12, 55)], 2.2), ([(0, 22), (-12, 21), (-25, 20)], 1.7)]


def path_outline(points, half_width):
    line = smooth_line([(*p, 0) for p in points], 3)[:, :2]
    tangents = np.gradient(line, axis=0)
    normals = np.stack([-tangents[:, 1], tangents[:, 0]], 1) / np.linalg.norm(tangents, axis=1)[:, None]
    half_widths = half_width * rng.uniform(.85, 1.15, (2, len(line), 1))
    return np.vstack([line - normals * half_widths[0], (line + normals * half_widths[1])[::-1]])


def build_floor():
    angles = np.arange(14) * 2 * math.pi / 14
    square = np.column_stack([np.cos(angles) * 8.2, np.sin(angles) * 6.6]) * rng.uniform(.9, 1.1, (14, 1)) + (4, 22)
    paved_outlines = [square] + [path_outline(*path) for path in PATHS]
    border = np.array([(LEFT, NEAR), (RIGHT, NEAR), (RIGHT, FAR), (GATE[1], FAR), (GATE[1], FAR + 2.5), (GATE[0], FAR + 2.5), (GATE[0], FAR), (LEFT, FAR)], float)
    points, edges = [], []
    for outline in [border] + paved_outlines:
        first = len(points)
        points += list(outline)
        edges += [(first + k, first + (k + 1) % len(outline)) for k in range(len(outline))]
    for x in np.arange(LEFT + 2.7, RIGHT, 5.4):
        for y in np.arange(NEAR + 2.7, FAR, 5.4):
            points.append((x, y) + rng.uniform(-1.5, 1.5, 2))
    points, _, triangles, *_ = delaunay_2d_cdt([Vector(p) for p in points], edges, [], 0, .05)
    points = np.array([tuple(p) for p in points])
    for triangle in triangles:
        x, y = points[triangle].mean(0)
        is_hidden = (HUNTERS_HOUSE[0] < x < HUNTERS_HOUSE[1] and y < HUNTERS_HOUSE[3] - 1
                     or y > INN[2] + 1 and INN[0] < x < INN[1] or x < FORGE[2] - 1 and FORGE[0] < y < FORGE[1])
        if is_hidden or not is_inside(x, y, border):
            continue
        if any(is_inside(x, y, outline) for outline in paved_outlines):
            tone = mix(rgb("paving"), rgb("paving_low"), rng.uniform())
        else:
            wall_distance = min(x - LEFT, RIGHT - x, y - NEAR, FAR - y)
            tone = mix(rgb("grass"), rgb("grass_dry"), rng.uniform(0, .55))
            tone = mix(tone, rgb("moss"), .8 * smoothstep(9, 2, wall_distance))
            tone = mix(tone, rgb("earth"), .6 * smoothstep(6, 2, math.hypot(x - TREE[0], y - TREE[1])))
        faces.items.append(("floor", np.column_stack([points[triangle], np.full(3, FLOOR)]), tone * rng.uniform(.97, 1.03)))


# ------------------------------------------------------------------ walls

def build_walls():
    """Builds the walls from segments, each slightly higher or lower than the next. Outside, they
    reach down to the meadow."""
    wall_lines = [((LEFT, NEAR), (LEFT, FAR)), ((LEFT, FAR), (GATE[0], FAR)), ((GATE[1], FAR), (RIGHT, FAR)),
                  ((RIGHT, FAR), (RIGHT, NEAR)), ((RIGHT, NEAR), (HUNTERS_HOUSE[1], NEAR))]
    for start, end in wall_lines:
        start, end = np.array(start, float), np.array(end, float)
        length, angle = np.linalg.norm(end - start), math.degrees(math.atan2(*(end - start)[::-1]))
        wall = Builder("walls", *start, FLOOR, angle)    # the yard is on its -y side
        segment_edges = np.linspace(0, length, round(length / 4.8) + 1)
        for x0, x1 in zip(segment_edges, segment_edges[1:]):
            height = 2.7 + rng.uniform(-.14, .14)
            wall.box(x0, x1, 0, .6, -.1, height, "stone", skip="BTLRK")
            wall.face([(x1, .6, -5.5), (x0, .6, -5.5), (x0, .6, height), (x1, .6, height)], "stone_low")
            wall.box(x0 - .04, x1 + .04, -.1, .7, height, height + .22, "coping", skip="BLK")
            stone_x, stone_z = rng.uniform(x0 + .2, x1 - 1.6), rng.uniform(.2, height - .6)  # a single larger stone
            width, stone_height = rng.uniform(.8, 1.3), rng.uniform(.28, .42)
            wall.face([(stone_x, -.02, stone_z), (stone_x + width, -.02, stone_z),
                       (stone_x + width - .05, -.02, stone_z + stone_height), (stone_x + .04, -.02, stone_z + stone_height)], "stone_low")
    gate = Builder("walls", (GATE[0] + GATE[1]) / 2, FAR)
    half_width = (GATE[1] - GATE[0]) / 2
    for side in (-1, 1):
        x = side * (half_width + .45)
        gate.box(x - .55, x + .55, -.35, .95, -.1, 4.3, "stone")
        gate.box(x - .68, x + .68, -.48, 1.08, 4.3, 4.55, "coping")
        door_leaf = gate.offset(side * half_width, .2, 0, 62 * side)  # open, into the yard
        x0, x1 = (-2.4, 0) if side > 0 else (0, 2.4)
        for k in range(3):
            width = 2.4 / 3
            door_leaf.box(x0 + k * width + .02, x0 + (k + 1) * width - .02, -.05, .05, .12,
                          2.5 + .12 * math.sin(math.pi * (k + .5) / 3), "board" if k % 2 else "board_pale")
        door_leaf.box(x0, x1, -.1, -.05, .5, .68, "beam", skip="BK")
        door_leaf.box(x0, x1, -.1, -.05, 1.8, 1.98, "beam", skip="BK")
    gate.box(-half_width - .9, half_width + .9, .05, .55, 4.0, 4.35, "beam", skip="")


def build_hunters_house():
    """Builds the house whose flat roof is the hunter's stand, and the ramp up to it."""
    x0, x1, y0, y1 = HUNTERS_HOUSE
    # `front` faces the yard: its x axis points to the hunter's left.
    house, front = Builder("walls"), Builder("walls", (x0 + x1) / 2, y1, FLOOR, 180)
    half_width, height = (x1 - x0) / 2, -FLOOR
    house.box(x0, x1, y0, y1, -5, height, "plaster", skip="BTF")
    front.box(-half_width - .1, half_width + .1, -.12, .1, -.1, 1.0, "stone", "coping", skip="BK")
    for x in (-half_width, half_width):
        front.box(x - .35, x + .35, -.22, .2, 0, height - .1, "stone", skip="BKT")
    for k in range(6):                                                        # flagstones, in two rows
        left, right = (x0 + (x1 - x0) * i / 6 for i in (k, k + 1))
        middle = mix(y0, y1, rng.uniform(.4, .6))
        house.with_node("roof").face([(left, y0, height), (right, y0, height), (right, middle, height), (left, middle, height)], "paving", .05)
        house.with_node("roof").face([(left, middle, height), (right, middle, height), (right, y1, height), (left, y1, height)], "paving_low", .05)
    rail = Builder("walls", 0, 0, 0)
    rail.box(x0, x1, y1 - .32, y1 + .12, 0, .5, "plaster", skip="BT")
    # Right in front of the hunter's feet: single stones, worn and mossy.
    slab_edges = np.linspace(x0 - .05, x1 + .05, 17)
    rail.face([(x0, y1 - .34, .5), (x1, y1 - .34, .5), (x1, y1 + .14, .5), (x0, y1 + .14, .5)], "stone_low")
    for left, right in zip(slab_edges, slab_edges[1:]):
        near, far, top = y1 - .4 - rng.uniform(0, .05), y1 + .2 + rng.uniform(0, .05), .62 + rng.uniform(0, .05)
        stone = rail.with_node("walls")
        stone.box(left + .02, right - .02, near, far, .5, top, "coping", rng.choice(["coping", "stone", "paving"]), lean=.025)
        if rng.uniform() < .8:
            x, size = rng.uniform(left + .3, right - .3), rng.uniform(.12, .24)
            stone.face([(x - size * 1.4, far - .04, top + .004), (x - size * .5, far - .04 - size, top + .004), (x + size, far - .04 - size * .7, top + .004),
                        (x + size * 1.5, far - .04, top + .004)], "moss")
    rail.box(x1 - .4, x1 + .05, y0, y1 - .4, 0, .8, "plaster", "coping")
    rail.box(x0, x1, y0, y0 + .35, 0, .8, "plaster", "coping")
    rail.box(x0 - .05, x0 + .4, RAMP[3], y1 - .4, 0, .8, "plaster", "coping")
    (window(front.offset(-6.5, 0), 0, 4.6, "shutter"), window(front.offset(-2.5, 0), 0, 4.6, "shutter"),
     window(front.offset(6.5, 0), 0, 4.6, "shutter"))
    window(front.offset(-6.5, 0), 0, 1.7, "shutter"), window(front.offset(6.5, 0), 0, 1.7, "shutter")
    door(front.offset(2, 0), "shutter", 1.7)
    lantern(front.offset(.6, 0), 0, 2.5)
    for x, colour in ((-8.4, "flower"), (9.6, "flower_pale")):
        pot(Builder("things", x, .1, 0), colour)

    left, right, near, far = RAMP
    ramp = Builder("roof", 0, 0, FLOOR)
    step_count = 6
    for k in range(step_count):
        step_left, step_right = (left + (right - left) * i / step_count for i in (k, k + 1))
        bottom, top = (height * i / step_count for i in (k, k + 1))
        ramp.face([(step_left, near, bottom), (step_right, near, top), (step_right, far, top), (step_left, far, bottom)],
                  "paving" if k % 2 else "paving_low", .05)
        ramp_wall = ramp.with_node("walls")
        ramp_wall.face([(step_right, far, -.1), (step_left, far, -.1), (step_left, far, bottom + .35), (step_right, far, top + .35)], "stone")
        ramp_wall.face([(step_right, far - .3, top), (step_right, far - .3, top + .35),
                        (step_left, far - .3, bottom + .35), (step_left, far - .3, bottom)], "stone")
        ramp_wall.face([(step_left, far - .3, bottom + .35), (step_right, far - .3, top + .35),
                        (step_right, far + .06, top + .35), (step_left, far + .06, bottom + .35)], "coping")
        ramp_wall.face([(step_left, near, -4), (step_right, near, -4), (step_right, near, top + .8), (step_left, near, bottom + .8)], "stone_low")
        ramp_wall.face([(step_right, near + .02, top), (step_left, near + .02, bottom),
                        (step_left, near + .02, bottom + .8), (step_right, near + .02, top + .8)], "stone")


# ------------------------------------------------------------------ houses

def window(wall, x, z, shutter, width=1.0, height=1.35, has_flower_box=False):
    half_width = width / 2
    wall.box(x - half_width - .14, x + half_width + .14, -.08, 0, z - .12, z + height + .14, "frame", skip="BK")
    glass = wall.with_node("NY_PD_D")
    for left, right in ((x - half_width, x - .04), (x + .04, x + half_width)):
        glass.face([(left, -.1, z), (right, -.1, z), (right, -.1, z + height), (left, -.1, z + height)], "pane", .1)
    for side in (-1, 1):
        left, right = sorted((x + side * (half_width + .16), x + side * (half_width + .68)))
        wall.box(left, right, -.1, -.02, z - .08, z + height + .08, shutter, skip="BKT" + ("L" if side > 0 else "R"))
    if has_flower_box:
        wall.box(x - half_width - .1, x + half_width + .1, -.4, -.08, z - .34, z - .08, "beam", skip="K")
        for k in range(4):
            flower = wall.offset(x - half_width + .12 + k * (width - .24) / 3, -.26, z - .02)
            flower.with_node("things").face([(-.16, 0, -.06), (.16, -.04, -.06), (0, -.05, .26)], "flower" if k % 2 else "flower_pale", .08)


def door(wall, colour, width=1.4, height=2.3):
    half_width = width / 2
    wall.box(-half_width - .2, half_width + .2, -.1, 0, 0, height + .2, "frame", skip="BK")
    for left, right in ((-half_width, -.02), (.02, half_width)):
        wall.face([(left, -.12, .1), (right, -.12, .1), (right, -.12, height), (left, -.12, height)], colour)
    wall.box(-half_width - .5, half_width + .5, -.75, 0, -.05, .14, "coping", skip="BK")


LAMPS = []                   # lights at dusk and night: position, brightness


def lantern(wall, x, z):
    wall.box(x - .03, x + .03, -.42, 0, z + .34, z + .4, "iron", skip="K")
    wall.box(x - .17, x + .17, -.58, -.24, z + .28, z + .36, "iron", skip="")
    wall.with_node("NY_PD_D").box(x - .12, x + .12, -.53, -.29, z, z + .28, "bulb", skip="T")
    LAMPS.append((wall.to_world((x, -.75, z + .05)), 1.5))


def shingles(roof, a, b, c, d, colour, rows=4, columns=4):
    """Adds a roof slope from the eaves (a, b) to the ridge (d, c), in rows of tiles with different tones."""
    a, b, c, d = (np.array(p, float) for p in (a, b, c, d))
    for i in range(rows):
        for k in range(columns):
            point_at = lambda u, v: mix(mix(a, b, u), mix(d, c, u), v)
            roof.face([point_at(k / columns, i / rows), point_at((k + 1) / columns, i / rows),
                       point_at((k + 1) / columns, (i + 1) / rows), point_at(k / columns, (i + 1) / rows)], colour, .08)


def build_inn():
    """Builds the inn. Its gable faces the yard, and people can stand on the flat roof of its porch."""
    left, right, front = INN
    centre, half_width, depth, eaves, ridge = (left + right) / 2, (right - left) / 2, 6.0, 5.8, 11.4
    house = Builder("inn", centre, front)
    house.box(-half_width, half_width, 0, depth, -4, eaves, "plaster", skip="BTK")
    house.face([(half_width, depth, -4), (-half_width, depth, -4), (-half_width, depth, eaves), (half_width, depth, eaves)], "plaster_low")
    house.box(-half_width - .08, half_width + .08, -.08, .2, -.1, 1.05, "stone", "coping", skip="BK")
    house.face([(-half_width, 0, eaves), (half_width, 0, eaves), (0, 0, ridge)], "board")
    house.face([(half_width, depth, eaves), (-half_width, depth, eaves), (0, depth, ridge)], "board")
    slope = (ridge - eaves) / half_width
    for x in np.linspace(-half_width + 1.1, half_width - 1.1, 10):            # boards of the gable
        top = ridge - slope * (abs(x) + .1)
        house.box(x - .07, x + .07, -.06, 0, eaves + .1, top, "beam", skip="BKT")
    house.box(-half_width - .02, half_width + .02, -.16, 0, eaves - .16, eaves + .16, "beam", skip="K")
    overhang, eaves_drop = .9, .9 * slope
    for side in (-1, 1):
        eaves_x, slope_heights = side * (half_width + overhang), (eaves - eaves_drop, ridge + .22)
        corners = [(eaves_x, -1.1, slope_heights[0]), (eaves_x, depth + .4, slope_heights[0]),
                   (0, depth + .4, slope_heights[1]), (0, -1.1, slope_heights[1])]
        corners = corners if side < 0 else [corners[1], corners[0], corners[3], corners[2]]
        if side < 0:
            corners = [corners[1], corners[0], corners[3], corners[2]]
            shingles(house, corners[0], corners[1], corners[2], corners[3], "tile", 5, 3)
        else:
            shingles(house, corners[1], corners[0], corners[3], corners[2], "tile", 5, 3)
        underside = [(eaves_x, -1.1, slope_heights[0] - .22), (0, -1.1, slope_heights[1] - .22),
                     (0, depth + .4, slope_heights[1] - .22), (eaves_x, depth + .4, slope_heights[0] - .22)]
        house.face(underside if side > 0 else underside[::-1], "beam")
        edge = [(eaves_x, -1.1, slope_heights[0] - .22), (0, -1.1, slope_heights[1] - .22),
                (0, -1.1, slope_heights[1]), (eaves_x, -1.1, slope_heights[0])]
        house.face(edge if side < 0 else edge[::-1], "board_pale")
    for x in (-5.7, 5.7):
        window(house, x, 1.6, "shutter_red", has_flower_box=True)
    for x in (-5.7, -2, 2, 5.7):
        window(house, x, 4.0 - .1, "shutter_red", height=1.25)
    window(house, 0, 7.0, "shutter_red", 1.2, 1.4, has_flower_box=True)
    door(house.offset(0, 0), "shutter_red", 1.7, 2.35)
    porch = house.offset(0, 0)
    porch.with_node("roof").box(-4.4, 4.4, -2.7, 0, 3.0, 3.28, "board_pale", "board", skip="K")
    for x in (-4.1, 4.1):
        porch.box(x - .12, x + .12, -2.55, -2.31, 0, 3.0, "beam", skip="BT")
        porch.box(x - .14, x + .14, -2.6, -2.32, 3.28, 4.1, "beam", skip="B")
    lantern(house.offset(-1.7, 0), 0, 2.2)
    lantern(house.offset(1.7, 0), 0, 2.2)
    house.box(3.4, 4.6, 3.2, 4.4, 7.6, 11.2, "stone", "stone_low")             # a chimney
    house.box(3.25, 4.75, 3.05, 4.55, 11.2, 11.5, "coping")


def build_forge():
    """Builds the forge: a long house on the left, low enough to look over."""
    near, far, front = FORGE
    half_width, depth, eaves, ridge = (far - near) / 2, 6.0, 4.0, 7.6
    house = Builder("forge", front, (near + far) / 2, FLOOR, 90)
    house.box(-half_width, half_width, 0, depth, -4, eaves, "stone", skip="BTK")
    house.face([(half_width, depth, -4), (-half_width, depth, -4), (-half_width, depth, ridge), (half_width, depth, ridge)], "stone_low")
    for side in (-1, 1):
        gable = [(side * half_width, 0, eaves), (side * half_width, depth, eaves), (side * half_width, depth, ridge)]
        house.face(gable if side > 0 else gable[::-1], "board")
    shingles(house, (-half_width - .5, -.9, eaves - .54), (half_width + .5, -.9, eaves - .54),
             (half_width + .5, depth, ridge + .2), (-half_width - .5, depth, ridge + .2), "slate", 4, 7)
    house.box(-half_width - .5, half_width + .5, -.9, -.72, eaves - .8, eaves - .54, "beam", skip="T")
    for x in (-half_width + .2, -3.4, 3.4, half_width - .2):
        house.box(x - .16, x + .16, -.2, 0, 0, eaves, "beam", skip="BKT")
    big_door = house.offset(0, 0)
    big_door.box(-2.5, 2.5, -.1, 0, 0, 3.3, "beam", skip="BK")
    for k, x in enumerate((-2.3, -1.15, 0, 1.15)):
        big_door.face([(x, -.12, .08), (x + 1.1, -.12, .08), (x + 1.1, -.12, 3.1), (x, -.12, 3.1)], "board" if k % 2 else "board_pale")
    for x in (-7.6, -5.2, 5.6):
        window(house, x, 1.4, "shutter")
    lantern(house.offset(3, 0), 0, 2.6)
    dormer = house.offset(-5, 1.2, eaves + .5)
    dormer.box(-1, 1, 0, 3.5, 0, 1.5, "board_pale", skip="BTK")
    window(dormer, 0, .3, "shutter", .8, .9)
    dormer.face([(-1.3, -.4, 1.35), (0, -.4, 2.3), (0, 3.4, 2.3), (-1.3, 3.4, 1.35)][::-1], "slate")
    dormer.face([(1.3, -.4, 1.35), (0, -.4, 2.3), (0, 3.4, 2.3), (1.3, 3.4, 1.35)], "slate")
    dormer.face([(-1, 0, 1.5), (1, 0, 1.5), (0, 0, 2.2)], "board")
    for row in range(3):                                                       # firewood below the eaves
        for k in range(7 - row):
            log = house.offset(5 + (k + row / 2) * .44 + 1.9, -.62, .2 + row * .38)
            angles = np.arange(6) * math.pi / 3
            log.with_node("things").face(np.column_stack([np.cos(angles) * .21, np.zeros(6), np.sin(angles) * .21]), "board_pale", .12)
    house.with_node("things").box(6.6, 9.9, -.6, 0, 0, 1.1, "board", skip="BK")


# ------------------------------------------------------------------ what stands about

def pot(builder, colour):
    builder.round_shape([(0, .22), (.42, .3)], "tile", 6, "earth")
    for k in range(5):
        angle = k * 1.26
        x, y = math.cos(angle) * .16, math.sin(angle) * .16
        builder.face([(x - .14, y, .4), (x + .14, y + .05, .4), (x * 1.8, y * 1.8, .85)], colour if k % 2 else "moss", .08)


def barrel(x, y):
    Builder("things", x, y).round_shape([(0, .3), (.5, .38), (1, .3)], "board", 7, "board_pale")


def crate(x, y, size, degrees=0, z=0):
    Builder("things", x, y, FLOOR + z, degrees).box(-size, size, -size, size, 0, size * 1.8, "board_pale", "board")


def build_things():
    well = Builder("things", *WELL)
    well.round_shape([(0, 1.25), (.95, 1.15)], "stone", 8)
    angles = (np.arange(8) + .5) * math.pi / 4
    for k in range(8):
        angle, next_angle = angles[k], angles[(k + 1) % 8]
        ring_point = lambda t, r, z: (math.cos(t) * r, math.sin(t) * r, z)
        well.face([ring_point(angle, 1.25, .95), ring_point(next_angle, 1.25, .95),
                   ring_point(next_angle, .8, .95), ring_point(angle, .8, .95)], "coping")
        well.face([ring_point(next_angle, .8, .3), ring_point(angle, .8, .3),
                   ring_point(angle, .8, .95), ring_point(next_angle, .8, .95)], "stone_low")
    well.face([ring_point(t, .8, .3) for t in angles], "water_still")
    for x in (-1.05, 1.05):
        well.box(x - .09, x + .09, -.09, .09, .9, 2.6, "beam", skip="BT")
    for side in (-1, 1):
        roof_slope = [(-1.5, side * 1.25, 2.3), (1.5, side * 1.25, 2.3), (1.5, 0, 3.2), (-1.5, 0, 3.2)]
        well.face(roof_slope if side < 0 else roof_slope[::-1], "tile")
        well.face([(x, y, z - .05) for x, y, z in (roof_slope[::-1] if side < 0 else roof_slope)], "beam")

    tree = Builder("things", *TREE)
    tree.round_shape([(0, .5), (1.2, .3), (3.4, .22)], "trunk", 6)
    tree.round_shape([(0, 1.7), (.45, 1.7)], "board", 8, "board_pale")        # a bench all round
    for x, y, z, size in ((0, 0, 5.2, 2.7), (1.7, .7, 4.3, 1.9), (-1.6, -.5, 4.5, 2.0), (.2, -1.3, 6.6, 1.7)):
        tree.with_node("leaves").offset(x, y, z).lump((size, size, size * .82), "leaf_gold", "#EBC05E")

    cart = Builder("things", -15, 15.5, FLOOR, 24)
    cart.box(-1.6, 1.6, -.85, .85, .75, 1.25, "board", "hay")
    cart.box(1.6, 3.4, -.5, -.38, .75, .87, "beam", skip="L")
    cart.box(1.6, 3.4, .38, .5, .75, .87, "beam", skip="L")
    cart.offset(-.1, 0, 1.35).lump((1.5, .8, .65), "hay", "#EBD07E")
    angles = np.arange(10) * math.pi / 5
    for side in (-1, 1):
        rim = np.column_stack([np.cos(angles) * .68, np.full(10, side * .98), np.sin(angles) * .68 + .68])
        cart.face(rim if side < 0 else rim[::-1], "beam")
        hub = np.column_stack([np.cos(angles[::2]) * .46, np.full(5, side * 1.0), np.sin(angles[::2]) * .46 + .68])
        cart.face(hub if side < 0 else hub[::-1], "board_pale")
    for x, y in ((-20.6, 46.4), (-21.6, 46.9), (-1.7, 47), (13.2, 2.6), (14.2, 2.2)):
        barrel(x, y)
    for x, y, size, degrees, z in ((24, 8, .6, 10, 0), (25.5, 8.4, .6, -14, 0), (24.8, 8.2, .5, 30, 1.08), (26.4, 33, .7, 5, 0), (-1, 45.3, .45, 20, 0)):
        crate(x, y, size, degrees, z)

    shed = Builder("things", RIGHT, 40, FLOOR, -90)                             # a roof against the wall
    for x in (-4.5, 0, 4.5):
        shed.box(x - .13, x + .13, -3.1, -2.84, 0, 2.5, "beam", skip="BT")
    shingles(shed, (-5, -3.5, 2.4), (5, -3.5, 2.4), (5, .1, 3.5), (-5, .1, 3.5), "slate", 2, 5)
    shed.face([(-5, .1, 3.44), (5, .1, 3.44), (5, -3.5, 2.34), (-5, -3.5, 2.34)], "beam")
    for x, y, z in ((-3.4, -1.2, .5), (-2.1, -1.3, .5), (-2.8, -1.2, 1.45), (3, -1.2, .5)):
        shed.offset(x, y, z).box(-.6, .6, -.5, .5, -.5, .45, "hay", "#EBD07E")
    trough = Builder("things", -22.5, 5.2, FLOOR, 90)
    trough.box(-1.5, 1.5, -.45, .45, 0, .7, "stone", "water_still")

    for _ in range(40):                                                        # grass at the foot of the walls
        fraction, wall_offset = rng.uniform(0, 1), rng.uniform(.25, 1.1)
        x, y = [(mix(LEFT, RIGHT, fraction), FAR - wall_offset), (RIGHT - wall_offset, mix(NEAR, FAR, fraction)),
                (LEFT + wall_offset, mix(32, FAR, fraction)), (mix(13, 29, fraction), NEAR + wall_offset)][rng.integers(4)]
        if GATE[0] - 1 < x < GATE[1] + 1 and y > 50 or INN[0] - 1 < x < INN[1] + 1 and y > 47:
            continue
        tuft = Builder("tufts", x, y, FLOOR, rng.uniform(0, 360))
        for k in range(3):
            side, height = (k - 1) * .17, rng.uniform(.35, .8)
            points = tuft.to_world([(side - .07, 0, 0), (side + .07, 0, 0), (side * 2, .05, height)])
            faces.items.append(("tufts", points, np.array([rgb("grass"), rgb("grass"), rgb("grass_tip")])))


def build_strings():
    """Adds the strings of lights over the yard, for the night."""
    for a, b in (((-4, 47, 4.6), (17.5, 28, 4.4)), ((-17, 47, 4.8), (-23.2, 28, 3.4)), ((17, 25.5, 4.4), (11.6, 1.5, 6.6))):
        line = [mix(np.array(a), np.array(b), t) - (0, 0, 1.5 * (1 - (2 * t - 1) ** 2)) for t in np.linspace(0, 1, 9)]
        rope = Builder("NewYork_dengdai")
        for point, next_point in zip(line, line[1:]):
            rope.face([point - (0, 0, .02), next_point - (0, 0, .02), next_point + (0, 0, .02), point + (0, 0, .02)], "rope")
        for point in line[1:-1]:
            for half_size in ((.12, 0, 0), (0, .12, 0)):
                rope.face([point - (0, 0, .34), point - (0, 0, .2) + half_size, point - (0, 0, .05), point - (0, 0, .2) - half_size], "bulb")
        LAMPS.extend((rope.to_world(p - (0, 0, .5)), .9) for p in line[1:-1:2])


def build_sky():
    """Adds what a level can show above the yard: clouds, and the glare of the sun by day and at dusk."""
    for node, colour, size in (("sun_day", "#FFF0CC", 120), ("sun_dusk", "#FFC890", 150)):
        angles = np.arange(24) * math.pi / 12
        rim = np.column_stack([np.cos(angles), np.zeros(24), np.sin(angles)]) * size
        # The glare fades out, so that neither its edge nor the ridge below the sun shows as a line.
        rings = [(0, .15), (.3, .095), (.6, .03), (1, 0)]
        for (near_radius, near_tone), (far_radius, far_tone) in zip(rings, rings[1:]):
            for k in range(24):
                rim_point, next_rim_point = rim[k], rim[(k + 1) % 24]
                corners, tones = ([rim_point * near_radius, rim_point * far_radius, next_rim_point * far_radius, next_rim_point * near_radius],
                                  [near_tone, far_tone, far_tone, near_tone])
                faces.items.append((node, np.array(corners if near_radius else corners[:3]),
                                    np.array([rgb(colour) * tone for tone in (tones if near_radius else tones[:3])])))
    for x, y, z, half_width in ((-150, 420, 92, 34), (40, 460, 124, 46), (330, 330, 104, 30)):
        bottom, middle, top = ([(x + u * half_width, y, z + half_width * (1 - u * u) * rng.uniform(a, b)) for u in np.linspace(-1, 1, 7)]
                               for a, b in ((-.07, -.03), (-.01, .01), (.09, .2)))
        for lower_line, upper_line, colour in ((bottom, middle, "#D5D6D2"), (middle, top, "#F4EEDF")):
            for k in range(6):
                faces.add("clouds", [lower_line[k], lower_line[k + 1], upper_line[k + 1], upper_line[k]], colour)


# ------------------------------------------------------------------ into the file

MATERIALS = {"leaves": "leaves", "tufts": "grass", "NY_PD_D": "glass", "NewYork_dengdai": "bulbs", "sun_day": "glare", "sun_dusk": "glare", "clouds": "clouds"}
MAPPED_NODES = ("floor", "roof", "walls", "inn", "forge", "things")


def to_gltf_axes(points):
    """Converts to the file's axes: x left, y up, z forwards."""
    return np.asarray(points, float)[..., [0, 2, 1]] * (-1, 1, 1)


def make_yard(name, path):
    for build_part in (build_floor, build_walls, build_hunters_house, build_inn, build_forge, build_things, build_strings, build_sky):
        build_part()
    solid_faces = [(corners, tone, node) for node, corners, tone in faces.items if node in MAPPED_NODES or node == "leaves"]
    uvs_by_face = iter(bake(solid_faces, [node in MAPPED_NODES for _, _, node in solid_faces], FLOOR, LAMPS, path))
    glb, triangles_by_node = Glb(), {}
    for node, corners, tone in faces.items:
        face_uvs = next(uvs_by_face) if node in MAPPED_NODES or node == "leaves" else None
        tones = np.reshape(np.broadcast_to(tone, (len(corners), 3)) if np.ndim(tone) == 1 else tone, (-1, 3))
        for k in range(1, len(corners) - 1):
            triangle = [0, k, k + 1]
            triangles_by_node.setdefault(node, []).append((corners[triangle], tones[triangle], None if face_uvs is None else face_uvs[triangle]))
    for node, triangles in triangles_by_node.items():
        corners, tones, lights = zip(*triangles)
        mesh = glb.mesh(node, to_gltf_axes(corners), np.array(tones), MATERIALS.get(node, "yard"), double_sided=node in ("tufts", "NewYork_dengdai"),
                        normals=np.tile((0, 1.0, 0), (len(corners), 3, 1)) if node == "clouds" else None, light_uvs=np.array(lights) if node in MAPPED_NODES else None)
        glb.node(node, mesh=mesh)
    glb.write(path)
    return f"{glb.triangle_count()} triangles, {', '.join(f'{node} {len(t)}' for node, t in triangles_by_node.items())}"
