"""Building blocks for models made of parts: cross-sections along a line, and boards.

Positions are (f, x, z): forward, to the left, up, in metres. Each function returns a part: points, triangles,
one colour name per triangle and, if the part moves, the joints of each point.
"""
import math

import numpy as np
from mathutils import Matrix, Vector

from glb import Glb
from looks import rgb
from shade import face_light


class Part:
    def __init__(self, points, tris, colours, joints=None, node=None):
        self.points, self.tris, self.colours = np.asarray(points, float), np.asarray(tris, int), list(colours)
        self.joints = joints or [{}] * len(self.points)
        self.node = node
        a, b, c = self.points[self.tris].transpose(1, 0, 2)
        if np.einsum("ij,ij->", np.cross(a - self.points.mean(0), b - self.points.mean(0)), c - self.points.mean(0)) < 0:
            self.tris = self.tris[:, ::-1]             # a closed shape that was inside out

    def on(self, node):
        self.node = node
        return self

    def moved(self, f=0, x=0, z=0, turn=0, axis=(0, 0, 1)):
        m = np.array(Matrix.Rotation(math.radians(turn), 3, Vector(axis)))
        points = self.points @ m.T + (f, x, z)
        return Part(points, self.tris, self.colours, self.joints, self.node)


def outline(sides, cut):
    """Returns a cross-section of radius 1: a regular polygon, or a box with cut corners if `cut` is given."""
    if cut is not None:
        k = 1 - cut
        return np.array([(1, -k), (1, k), (k, 1), (-k, 1), (-1, k), (-1, -k), (-k, -1), (k, -1)])
    a = (np.arange(sides) + .5) * 2 * math.pi / sides
    return np.column_stack([np.cos(a), np.sin(a)])


def sweep(rings, colour, sides=10, cut=None, along=None, ends=None, bands={}, strips=None, joints=None):
    """Connects cross-sections along a line. rings: (f, x, z, half height, half width) of each. They are
    upright. If `along` gives the direction of their width, they are perpendicular to the line instead. bands:
    colours between two rings, by index. strips: colours by side. joints: one dict per ring."""
    rings, shape = np.array(rings, float), outline(sides, cut)
    n, m = len(rings), len(shape)
    centre = rings[:, :3]
    if along is None:
        wide, high = np.tile((0., 1, 0), (n, 1)), np.tile((0., 0, 1), (n, 1))
    else:
        way = np.gradient(centre, axis=0)
        way /= np.linalg.norm(way, axis=1, keepdims=True)
        wide = along - way * (way @ np.array(along, float))[:, None]
        wide /= np.linalg.norm(wide, axis=1, keepdims=True)
        high = np.cross(way, wide)
    points = (centre[:, None] + wide[:, None] * (shape[:, 0] * rings[:, 4:5])[..., None]
              + high[:, None] * (shape[:, 1] * rings[:, 3:4])[..., None]).reshape(-1, 3)
    tris, colours = [], []
    for i in range(n - 1):
        for k in range(m):
            a, b = i * m + k, i * m + (k + 1) % m
            tris += [(a, b, b + m), (a, b + m, a + m)]
            colours += [bands.get(i, strips[k % len(strips)] if strips else colour)] * 2
    ends = ends or (colour, colour)
    for first, end, turn in ((0, ends[0], -1), ((n - 1) * m, ends[1], 1)):
        if end:
            tris += [(first, first + k, first + k + 1)[::turn] for k in range(1, m - 1)]
            colours += [end] * (m - 2)
    return Part(points, tris, colours, [dict(j) for j in joints for _ in range(m)] if joints else None)


def tube(rings, colour, z=0, x=0, sides=12, **options):
    """Round part along f. rings: (f, radius) of each. f may decrease, which makes rims and bores."""
    return sweep([(f, x, z, r, r) for f, r in rings], colour, sides, **options)


def slab(rings, colour, x=0, **options):
    """Upright part such as a stock. rings: (f, bottom, top, half width) of each."""
    return sweep([(f, x, (b + t) / 2, (t - b) / 2, w) for f, b, t, w in rings], colour, **options)


def rod(rings, colour, along=(0, 1, 0), **options):
    """Bent part, with rings perpendicular to its line. rings: (f, x, z, half height, half width) of each."""
    return sweep(rings, colour, along=along, **options)


def box(f0, f1, b, t, w, colour, x=0, cut=.2, **options):
    return slab([(f0, b, t, w), (f1, b, t, w)], colour, x, cut=cut, **options)


def peg(f, x0, x1, z, r, colour, sides=8, tip=.8):
    """Short round part across the rifle, such as a turret or a screw."""
    return rod([(f, x0, z, r, r), (f, x1 * .8 + x0 * .2, z, r, r), (f, x1, z, r * tip, r * tip)], colour, (1, 0, 0), sides=sides)


def stud(f, x, z0, z1, r, colour, sides=8, tip=.8):
    """Short round part that stands upright."""
    return rod([(f, x, z0, r, r), (f, x, z1 * .8 + z0 * .2, r, r), (f, x, z1, r * tip, r * tip)], colour, (1, 0, 0), sides=sides)


def pot(rings, colour, sides=12, **options):
    """Round part that stands upright. rings: (height, radius) of each."""
    return tube(rings, colour, sides=sides, **options).moved(turn=-90, axis=(0, 1, 0))


def prism(profile, x0, x1, colour):
    """Extrudes a convex (f, z) outline from x0 to x1."""
    n = len(profile)
    points = [(f, x, z) for x in (x0, x1) for f, z in profile]
    tris = [(0, k, k + 1) for k in range(1, n - 1)] + [(n, n + k + 1, n + k) for k in range(1, n - 1)]
    for k in range(n):
        a, b = k, (k + 1) % n
        tris += [(a, a + n, b + n), (a, b + n, b)]
    return Part(points, tris, [colour] * len(tris))


def boards(outer, inner, x0, x1, colours):
    return [prism([outer[i], outer[i + 1], inner[i + 1], inner[i]], x0, x1, c) for i, c in enumerate(colours)]


def grown(profile, by):
    """Returns the outline moved outwards by `by`, for straps."""
    p = np.array(profile, float)
    way = np.gradient(p, axis=0)
    out = np.column_stack([-way[:, 1], way[:, 0]]) / np.linalg.norm(way, axis=1, keepdims=True)
    return [tuple(q) for q in p + out * by]


# ---------------------------------------------------------------------------------------------
# Writing to the file
# ---------------------------------------------------------------------------------------------
def axes(points):
    """Converts to the file's axes: x left, y up, z forwards."""
    return np.asarray(points, float)[..., [1, 2, 0]]


def add_mesh(glb, name, parts, lights, palette, origin=(0, 0, 0), joints=None):
    """Colours named tint* get the material "tint", which the game multiplies by the
    colour of a class or player."""
    corners = np.concatenate([p.points[p.tris] for p in parts]) - origin
    names = [c for p in parts for c in p.colours]
    table = {c: rgb(c, palette) for c in set(names)}
    colours = np.array([table[c] for c in names]) * np.concatenate(lights)[:, None]
    return glb.mesh(name, axes(corners), colours, ["tint" if c.startswith("tint") else "plain" for c in names], joints=joints)


def still(parts, palette, nodes, reach, extras=None):
    """Returns a model without clips. nodes: name: (parent, position). Parts without a node belong to the
    first one, which also gets the extras."""
    glb, lights, first = Glb(), face_light([p.points[p.tris] for p in parts], reach), next(iter(nodes))
    for name, (parent, place) in nodes.items():
        mine = [(p, light) for p, light in zip(parts, lights) if (p.node or first) == name]
        mesh = add_mesh(glb, name, *zip(*mine), palette, place) if mine else None
        glb.node(name, parent, axes(place), mesh=mesh, extras=extras if name == first else None)
    return glb


def jointed(name, parts, palette, joints, clips, reach, extras=None):
    """Returns a model with joints and one mesh, or several if parts is {name: parts}. joints: name:
    (parent, position). clips: name: (frames, time from 0 to 1 -> {joint: transform from the rest
    pose}). The node "Rig" gets the extras."""
    glb, order = skeleton(joints, extras), list(joints)
    for body, own_parts in (parts if isinstance(parts, dict) else {name: parts}).items():
        numbers, weights = np.zeros((0, 4)), np.zeros((0, 4))
        for part in own_parts:
            table = [sorted(((w, order.index(j)) for j, w in own.items()), reverse=True) + [(0, 0)] * 4 for own in part.joints]
            table = np.array([row[:4] for row in table], float)[part.tris.ravel()]
            numbers, weights = np.vstack([numbers, table[..., 1]]), np.vstack([weights, table[..., 0]])
        lights = face_light([p.points[p.tris] for p in own_parts], reach)
        glb.node(body, "Rig", mesh=add_mesh(glb, body, own_parts, lights, palette, joints=(numbers, weights)))
        glb.skin(body, order)
    move(glb, joints, clips)
    return glb


def skeleton(joints, extras=None):
    glb = Glb()
    glb.node("Rig", extras=extras)
    for joint, (parent, place) in joints.items():
        glb.node(joint, parent or "Rig", axes(place))
    return glb


def move(glb, joints, clips):
    rest = {joint: Matrix.Translation(Vector(place)) for joint, (_, place) in joints.items()}
    for clip, (frames, at) in clips.items():
        tracks = {(joint, path): [] for joint in joints for path in ("translation", "rotation", "scale")}
        for i in range(frames + 1):
            moves, posed = at(i / frames), {}
            for joint, (parent, _) in joints.items():
                above = posed[parent] if parent else Matrix()
                if joint in moves:
                    posed[joint] = moves[joint] @ rest[joint]
                else:
                    posed[joint] = above @ (rest[parent].inverted() if parent else Matrix()) @ rest[joint]
                spot, turn, size = (above.inverted() @ posed[joint]).decompose()
                tracks[joint, "translation"].append(axes(spot))
                tracks[joint, "rotation"].append((*axes(turn[1:]), turn[0]))
                tracks[joint, "scale"].append(axes(size))
        glb.clip(clip, tracks)
