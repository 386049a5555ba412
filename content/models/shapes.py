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

    def with_node(self, node):
        self.node = node
        return self

    def moved(self, f=0, x=0, z=0, turn=0, axis=(0, 0, 1)):
        rotation = np.array(Matrix.Rotation(math.radians(turn), 3, Vector(axis)))
        points = self.points @ rotation.T + (f, x, z)
        return Part(points, self.tris, self.colours, self.joints, self.node)


def outline(sides, cut):
    """Returns a cross-section of radius 1: a regular polygon, or a box with cut corners if `cut` is given."""
    if cut is not None:
        k = 1 - cut
        return np.array([(1, -k), (1, k), (k, 1), (-k, 1), (-1, k), (-1, -k), (-k, -1), (k, -1)])
    a = (np.arange(sides) + .5) * 2 * math.pi / sides
    return np.column_stack([np.cos(a), np.sin(a)])


def sweep(rings, colour, sides=10, cut=None, width_axis=None, ends=None, bands={}, strips=None, joints=None):
    """Connects cross-sections along a line. rings: (f, x, z, half height, half width) of each. They are
    upright. If `width_axis` gives the direction of their width, they are perpendicular to the line instead.
    bands: colours between two rings, by index. strips: colours by side. ends: colours of the first and the last
    face, None = no face. joints: one dict per ring."""
    rings, section = np.array(rings, float), outline(sides, cut)
    ring_count, side_count = len(rings), len(section)
    centres = rings[:, :3]
    if width_axis is None:
        width_axes, height_axes = np.tile((0., 1, 0), (ring_count, 1)), np.tile((0., 0, 1), (ring_count, 1))
    else:
        tangents = np.gradient(centres, axis=0)
        tangents /= np.linalg.norm(tangents, axis=1, keepdims=True)
        width_axes = width_axis - tangents * (tangents @ np.array(width_axis, float))[:, None]
        width_axes /= np.linalg.norm(width_axes, axis=1, keepdims=True)
        height_axes = np.cross(tangents, width_axes)
    points = (centres[:, None] + width_axes[:, None] * (section[:, 0] * rings[:, 4:5])[..., None]
              + height_axes[:, None] * (section[:, 1] * rings[:, 3:4])[..., None]).reshape(-1, 3)
    tris, colours = [], []
    for i in range(ring_count - 1):
        for k in range(side_count):
            a, b = i * side_count + k, i * side_count + (k + 1) % side_count
            tris += [(a, b, b + side_count), (a, b + side_count, a + side_count)]
            colours += [bands.get(i, strips[k % len(strips)] if strips else colour)] * 2
    ends = ends or (colour, colour)
    for first_index, end_colour, winding in ((0, ends[0], -1), ((ring_count - 1) * side_count, ends[1], 1)):
        if end_colour:
            tris += [(first_index, first_index + k, first_index + k + 1)[::winding] for k in range(1, side_count - 1)]
            colours += [end_colour] * (side_count - 2)
    return Part(points, tris, colours, [dict(j) for j in joints for _ in range(side_count)] if joints else None)


def tube(rings, colour, z=0, x=0, sides=12, **options):
    """Round part along f. rings: (f, radius) of each. f may decrease, which makes rims and bores."""
    return sweep([(f, x, z, r, r) for f, r in rings], colour, sides, **options)


def slab(rings, colour, x=0, **options):
    """Upright part such as a stock. rings: (f, bottom, top, half width) of each."""
    return sweep([(f, x, (b + t) / 2, (t - b) / 2, w) for f, b, t, w in rings], colour, **options)


def rod(rings, colour, width_axis=(0, 1, 0), **options):
    """Bent part, with rings perpendicular to its line. rings: (f, x, z, half height, half width) of each."""
    return sweep(rings, colour, width_axis=width_axis, **options)


def box(f0, f1, bottom, top, half_width, colour, x=0, cut=.2, **options):
    return slab([(f0, bottom, top, half_width), (f1, bottom, top, half_width)], colour, x, cut=cut, **options)


def peg(f, x0, x1, z, radius, colour, sides=8, tip_ratio=.8):
    """Short round part across the rifle, such as a turret or a screw."""
    return rod([(f, x0, z, radius, radius), (f, x1 * .8 + x0 * .2, z, radius, radius),
                (f, x1, z, radius * tip_ratio, radius * tip_ratio)], colour, (1, 0, 0), sides=sides)


def stud(f, x, z0, z1, radius, colour, sides=8, tip_ratio=.8):
    """Short round part that stands upright."""
    return rod([(f, x, z0, radius, radius), (f, x, z1 * .8 + z0 * .2, radius, radius),
                (f, x, z1, radius * tip_ratio, radius * tip_ratio)], colour, (1, 0, 0), sides=sides)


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


def offset_outline(profile, distance):
    """Returns the outline moved outwards, for straps."""
    p = np.array(profile, float)
    tangents = np.gradient(p, axis=0)
    normals = np.column_stack([-tangents[:, 1], tangents[:, 0]]) / np.linalg.norm(tangents, axis=1, keepdims=True)
    return [tuple(q) for q in p + normals * distance]


# ---------------------------------------------------------------------------------------------
# Writing to the file
# ---------------------------------------------------------------------------------------------
def to_gltf_axes(points):
    """Converts to the file's axes: x left, y up, z forwards."""
    return np.asarray(points, float)[..., [1, 2, 0]]


def add_mesh(glb, name, parts, lights, palette, origin=(0, 0, 0), joints=None):
    """Colours named tint* get the material "tint", which the game multiplies by the
    colour of a class or player."""
    corners = np.concatenate([p.points[p.tris] for p in parts]) - origin
    colour_names = [c for p in parts for c in p.colours]
    rgb_by_name = {c: rgb(c, palette) for c in set(colour_names)}
    colours = np.array([rgb_by_name[c] for c in colour_names]) * np.concatenate(lights)[:, None]
    return glb.mesh(name, to_gltf_axes(corners), colours, ["tint" if c.startswith("tint") else "plain" for c in colour_names], joints=joints)


def static_model(parts, palette, nodes, shadow_distance, extras=None):
    """Returns a model without clips. nodes: name: (parent, position). Parts without a node belong to the
    first one, which also gets the extras."""
    glb, lights, first_node = Glb(), face_light([p.points[p.tris] for p in parts], shadow_distance), next(iter(nodes))
    for name, (parent, position) in nodes.items():
        node_parts = [(p, light) for p, light in zip(parts, lights) if (p.node or first_node) == name]
        mesh = add_mesh(glb, name, *zip(*node_parts), palette, position) if node_parts else None
        glb.node(name, parent, to_gltf_axes(position), mesh=mesh, extras=extras if name == first_node else None)
    return glb


def jointed_model(name, parts, palette, joints, clips, shadow_distance, extras=None):
    """Returns a model with joints and one mesh, or several if parts is {name: parts}. joints: name:
    (parent, position). clips: name: (frames, time from 0 to 1 -> {joint: transform from the rest
    pose}). The node "Rig" gets the extras."""
    glb, joint_names = skeleton(joints, extras), list(joints)
    for mesh_name, mesh_parts in (parts if isinstance(parts, dict) else {name: parts}).items():
        joint_indices, weights = np.zeros((0, 4)), np.zeros((0, 4))
        for part in mesh_parts:
            influences = [sorted(((w, joint_names.index(j)) for j, w in point_joints.items()), reverse=True) + [(0, 0)] * 4
                          for point_joints in part.joints]
            influences = np.array([row[:4] for row in influences], float)[part.tris.ravel()]
            joint_indices, weights = np.vstack([joint_indices, influences[..., 1]]), np.vstack([weights, influences[..., 0]])
        lights = face_light([p.points[p.tris] for p in mesh_parts], shadow_distance)
        glb.node(mesh_name, "Rig", mesh=add_mesh(glb, mesh_name, mesh_parts, lights, palette, joints=(joint_indices, weights)))
        glb.skin(mesh_name, joint_names)
    add_clips(glb, joints, clips)
    return glb


def skeleton(joints, extras=None):
    glb = Glb()
    glb.node("Rig", extras=extras)
    for joint, (parent, position) in joints.items():
        glb.node(joint, parent or "Rig", to_gltf_axes(position))
    return glb


def add_clips(glb, joints, clips):
    rest_matrices = {joint: Matrix.Translation(Vector(position)) for joint, (_, position) in joints.items()}
    for clip, (frame_count, pose_at) in clips.items():
        tracks = {(joint, path): [] for joint in joints for path in ("translation", "rotation", "scale")}
        for i in range(frame_count + 1):
            transforms, posed_matrices = pose_at(i / frame_count), {}
            for joint, (parent, _) in joints.items():
                parent_matrix = posed_matrices[parent] if parent else Matrix()
                if joint in transforms:
                    posed_matrices[joint] = transforms[joint] @ rest_matrices[joint]
                else:
                    posed_matrices[joint] = parent_matrix @ (rest_matrices[parent].inverted() if parent else Matrix()) @ rest_matrices[joint]
                position, rotation, scale = (parent_matrix.inverted() @ posed_matrices[joint]).decompose()
                tracks[joint, "translation"].append(to_gltf_axes(position))
                tracks[joint, "rotation"].append((*to_gltf_axes(rotation[1:]), rotation[0]))
                tracks[joint, "scale"].append(to_gltf_axes(scale))
        glb.clip(clip, tracks)
