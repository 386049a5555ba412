"""Makes the models of the animals in species.py: skin, joints, organs, the hit zone of the head, and clips.

The body is a smooth union of tapered tubes. The same tubes also define the joints, the bone weights and the
fur colours. In this script, x points to the animal's left, -y forwards and z up; the ground is at z = 0. Numbers
from species.py are (f, x, z) instead: forwards, to the left, up.
"""
import math
from types import SimpleNamespace

import bmesh
import bpy
import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree

from glb import FPS, Glb
from looks import rgb
from moves import GAITS, HIDDEN_SCALE, LEGS, Mover, trot_of
from shade import vertex_light
from species import SPECIES

FAR_TRIANGLES = 420        # triangles of the distant model's skin


# ---------------------------------------------------------------------------------------------
# Surface: smooth union of elliptical tubes on a grid, surface nets, decimation
# ---------------------------------------------------------------------------------------------
def to_xyz(nodes):
    return np.array([(x, -f, z, h, w) for f, x, z, h, w in nodes], float)


def mirrored_nodes(nodes):
    return [(f, -x, *rest) for f, x, *rest in nodes]


def tubes_of(spec):
    """Returns all tubes by name. Legs, cheek ruffs and folded wings get a left and a right one."""
    tubes = {k: to_xyz(spec[k]) for k in ("torso", "neck", "head", "tail", "mane", "beard") if k in spec}
    for name in ("foreleg", "hindleg", "ruff", "fold"):
        if name in spec:
            tubes[name + "_l"], tubes[name + "_r"] = to_xyz(spec[name]), to_xyz(mirrored_nodes(spec[name]))
    return tubes


def refine(nodes, steps=5):
    """Returns points on a Catmull-Rom curve through the nodes. The last column is the
    position along the tube, 0 to 1."""
    positioned_nodes = np.column_stack([nodes, np.linspace(0, 1, len(nodes))])
    controls = np.vstack([2 * positioned_nodes[0] - positioned_nodes[1], positioned_nodes, 2 * positioned_nodes[-1] - positioned_nodes[-2]])
    curve = []
    for a, b, c, d in zip(controls, controls[1:], controls[2:], controls[3:]):
        for s in np.arange(steps) / steps:
            curve.append(.5 * (2 * b + (c - a) * s + (2 * a - 5 * b + 4 * c - d) * s**2 + (3 * b - a - 3 * c + d) * s**3))
    return np.array(curve + [positioned_nodes[-1]])


def segment_distance(points, start, end):
    """Returns the distance from each point to a straight piece with elliptical ends, and the
    position along the tube."""
    axis = end[:3] - start[:3]
    length = np.linalg.norm(axis)
    axis = axis / length
    side = np.array((1.0, 0, 0)) - axis * axis[0]
    side /= np.linalg.norm(side)
    up = np.cross(axis, side)
    offsets = points - start[:3]
    t = np.clip(offsets @ axis / length, 0, 1)[..., None]
    offsets = offsets - t * (end[:3] - start[:3])
    tube_section = start[3:] + (end[3:] - start[3:]) * t
    half_depth, half_width = tube_section[..., 0], tube_section[..., 1]
    radii = np.stack([half_width, half_depth, np.minimum(half_width, half_depth)], -1)
    scaled_offsets = np.stack([offsets @ side, offsets @ up, offsets @ axis], -1) / radii
    scaled_length = np.linalg.norm(scaled_offsets, axis=-1)
    gradient_length = np.linalg.norm(scaled_offsets / radii, axis=-1)
    return (np.where(scaled_length < .2, -.8 * radii.min(-1), scaled_length * (scaled_length - 1) / np.maximum(gradient_length, 1e-6)),
            tube_section[..., 2])


def tube_distance(points, nodes):
    """Returns the distance from each point to the tube, and the nearest position along it."""
    curve = refine(nodes)
    results = [segment_distance(points, a, b) for a, b in zip(curve, curve[1:])]
    distances, positions = np.array([result[0] for result in results]), np.array([result[1] for result in results])
    nearest = distances.argmin(0)
    point_indices = np.arange(len(points))
    return distances[nearest, point_indices], positions[nearest, point_indices]


def smooth_union(a, b, blend):
    weight = np.clip(.5 + .5 * (b - a) / blend, 0, 1)
    return b + (a - b) * weight - blend * weight * (1 - weight)


def body_field(tubes, axes, blend):
    """Returns the signed distance to the body on the grid. Each tube only changes the cells near it."""
    grid_shape = tuple(len(a) for a in axes)
    cell_size = axes[0][1] - axes[0][0]

    def tube_field(nodes):
        field = np.full(grid_shape, 1.0, np.float32)
        curve = refine(nodes)
        for a, b in zip(curve, curve[1:]):
            margin = max(a[3:5].max(), b[3:5].max()) + blend + 2 * cell_size
            low, high = np.minimum(a[:3], b[:3]) - margin, np.maximum(a[:3], b[:3]) + margin
            box = tuple(slice(*np.searchsorted(ax, (l, h))) for ax, l, h in zip(axes, low, high))
            cells = np.stack(np.meshgrid(*(ax[c] for ax, c in zip(axes, box)), indexing="ij"), -1)
            if cells.size:
                field[box] = np.minimum(field[box], segment_distance(cells, a, b)[0])
        return field

    core = tube_field(tubes["torso"])
    core = smooth_union(core, tube_field(tubes["neck"]), blend)
    core = smooth_union(core, tube_field(tubes["head"]), blend / 2)
    body = core
    for name, nodes in tubes.items():        # limbs blend into the body, but not into each other
        if name not in ("torso", "neck", "head"):
            body = np.minimum(body, smooth_union(core, tube_field(nodes), blend))
    return body


def surface_nets(field, origin, cell_size):
    """Returns vertices and quads of the zero level: one vertex per crossed cell, one
    quad per crossed grid edge."""
    is_inside, grid_shape = field < 0, field.shape
    crossing_sum = np.zeros(tuple(m - 1 for m in grid_shape) + (3,), np.float32)
    crossing_count = np.zeros(crossing_sum.shape[:3], np.float32)
    for corner in np.ndindex(2, 2, 2):
        for axis in range(3):
            if corner[axis]:
                continue
            other_corner = tuple(1 if i == axis else c for i, c in enumerate(corner))
            a, b = (field[tuple(slice(o, m - 1 + o) for o, m in zip(c, grid_shape))] for c in (corner, other_corner))
            is_crossing = (a < 0) != (b < 0)
            t = np.where(is_crossing, a / np.where(is_crossing, a - b, 1), 0)
            for i in range(3):
                crossing_sum[..., i] += is_crossing * (corner[i] + (t if i == axis else 0))
            crossing_count += is_crossing
    has_vertex = crossing_count > 0
    vertex_indices = np.full(has_vertex.shape, -1)
    vertex_indices[has_vertex] = np.arange(has_vertex.sum())
    verts = (np.argwhere(has_vertex) + crossing_sum[has_vertex] / crossing_count[has_vertex][:, None]) * cell_size + origin
    quads = []
    for axis in range(3):
        u, v = (axis + 1) % 3, (axis + 2) % 3
        near_slices = [slice(1, m - 1) for m in grid_shape]
        far_slices = list(near_slices)
        near_slices[axis], far_slices[axis] = slice(0, grid_shape[axis] - 1), slice(1, grid_shape[axis])
        a, b = is_inside[tuple(near_slices)], is_inside[tuple(far_slices)]
        edges = np.argwhere(a != b) + [0 if i == axis else 1 for i in range(3)]

        def cell(du, dv):
            cells = edges.copy()
            cells[:, u] -= du
            cells[:, v] -= dv
            return vertex_indices[tuple(cells.T)]

        axis_quads = np.column_stack([cell(1, 1), cell(0, 1), cell(0, 0), cell(1, 0)])
        is_outward = a[a != b]
        axis_quads[~is_outward] = axis_quads[~is_outward][:, ::-1]
        quads.append(axis_quads)
    return verts, np.vstack(quads)


def build_skin(spec, tubes, triangle_counts):
    """Builds the closed body surface once for each triangle count. Returns arrays of vertices and triangles."""
    cell_size = spec["voxel"]
    all_nodes = np.vstack(list(tubes.values()))
    radii = all_nodes[:, 3:].max(1)[:, None]
    low, high = (all_nodes[:, :3] - radii).min(0) - 3 * cell_size, (all_nodes[:, :3] + radii).max(0) + 3 * cell_size
    low[0] = -math.ceil(high[0] / cell_size) * cell_size  # grid symmetric in x, so the mesh is too
    high[0] = -low[0]
    axes = [np.arange(l, h + cell_size / 2, cell_size) for l, h in zip(low, high)]
    verts, quads = surface_nets(body_field(tubes, axes, spec["blend"]), low, cell_size)
    mesh = bpy.data.meshes.new("Skin")
    mesh.from_pydata(verts.tolist(), [], quads.tolist())
    skin_object = bpy.data.objects.new("Skin", mesh)
    bpy.context.scene.collection.objects.link(skin_object)

    # The vertex group limits the decimation: strongly on the head, because players look at it through the scope,
    # and a little everywhere, so that triangles stay even instead of long and thin.
    fractions, _ = tube_fractions(verts, tubes, cell_size)
    detail = .06 + sum(fractions[k] * v for k, v in {"head": .6, **spec.get("detail", {})}.items())
    vertex_group = skin_object.vertex_groups.new(name="coarse")
    for level in np.unique(detail.round(2)):
        vertex_group.add(np.flatnonzero(detail.round(2) == level).tolist(), 1 - min(level, .9), "REPLACE")
    modifier = skin_object.modifiers.new("Decimate", "DECIMATE")
    modifier.vertex_group, modifier.vertex_group_factor = "coarse", .03
    modifier.use_collapse_triangulate = True         # use_symmetry stays off, because it folds triangles over
    skins = []
    for triangle_count in triangle_counts:
        modifier.ratio = triangle_count / (2 * len(quads))
        low_poly = skin_object.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
        skins.append((np.array([v.co for v in low_poly.vertices]), np.array([p.vertices[:] for p in low_poly.polygons])))
    bpy.data.objects.remove(skin_object)
    return skins


# ---------------------------------------------------------------------------------------------
# Small rigid parts: ears, eyes, nose, antlers
# ---------------------------------------------------------------------------------------------
def blob(centre, size, colour, rings=4, sides=8):
    """Ellipsoid; size is (forward, side, up)."""
    verts = [(0, 0, -1)]
    for r in range(1, rings):
        a = math.pi * r / rings
        verts += [(math.sin(a) * math.cos(b), math.sin(a) * math.sin(b), -math.cos(a))
                  for b in np.arange(sides) * 2 * math.pi / sides]
    verts.append((0, 0, 1))
    tris = []
    for s in range(sides):
        next_s = (s + 1) % sides
        tris.append((0, 1 + next_s, 1 + s))
        for r in range(rings - 2):
            a, b = 1 + r * sides, 1 + (r + 1) * sides
            tris += [(a + s, a + next_s, b + next_s), (a + s, b + next_s, b + s)]
        last_ring = 1 + (rings - 2) * sides
        tris.append((last_ring + s, last_ring + next_s, len(verts) - 1))
    f, x, z = centre
    verts = np.array(verts) * (size[1], size[0], size[2]) + (x, -f, z)
    return verts, np.array(tris), [rgb(colour)] * len(tris)


def ear(at, tip, width, back, inside):
    """Returns an ear: a cupped leaf with a ridge behind and a hollow in front. back, inside: their colours."""
    base, end = np.array((at[1], -at[0], at[2])), np.array((tip[1], -tip[0], tip[2]))
    up = end - base
    forward = np.array((.35, -1.0, 0))
    forward -= up * (forward @ up) / (up @ up)
    forward /= np.linalg.norm(forward)
    side = np.cross(up / np.linalg.norm(up), forward)
    verts, sides = [], 5
    for t, w in ((-.15, .85), (.35, 1.0), (.72, .62)):
        centre = base + up * t
        verts += [centre + side * w * width, centre - forward * .2 * width, centre - side * w * width,
                  centre - side * w * .45 * width - forward * .75 * width, centre + side * w * .45 * width - forward * .75 * width]
    verts.append(end)
    tris, colours = [], []
    for r in range(3):
        for s in range(sides):
            next_s, a, b = (s + 1) % sides, r * sides, (r + 1) * sides
            ring_tris = [(a + s, b + s, b + next_s), (a + s, b + next_s, a + next_s)] if r < 2 else [(a + s, len(verts) - 1, a + next_s)]
            tris += ring_tris
            colours += [rgb(inside if s < 2 else back)] * len(ring_tris)
    return np.array(verts), np.array(tris), colours


def tube(nodes, colour, sides=5):
    """Returns a round part such as a horn. nodes: (f, x, z, radius)."""
    centres = np.array([(x, -f, z) for f, x, z, _ in nodes])
    verts = []
    for i, node in enumerate(nodes):
        axis = centres[min(i + 1, len(centres) - 1)] - centres[max(i - 1, 0)]
        axis /= np.linalg.norm(axis)
        u = np.cross(axis, (0.3, 1, 0.2))
        u /= np.linalg.norm(u)
        v = np.cross(axis, u)
        verts += [centres[i] + node[3] * (u * math.cos(a) + v * math.sin(a)) for a in np.arange(sides) * 2 * math.pi / sides]
    return connect_rings(verts, sides, colour)


def connect_rings(verts, sides, colour):
    """Connects rings of vertices with triangles and closes the last ring."""
    tris, last_ring = [], len(verts) - sides
    for a in range(0, last_ring, sides):
        for s in range(sides):
            next_s, b = (s + 1) % sides, a + sides
            tris += [(a + s, a + next_s, b + next_s), (a + s, b + next_s, b + s)]
    tris += [(last_ring, last_ring + s, last_ring + s + 1) for s in range(1, sides - 1)]
    return np.array(verts), np.array(tris), [rgb(colour)] * len(tris)


def curl(at, radius, turn, out, thick, colours, rings=17, sides=6):
    """Returns a ram's horn that curls around `at`, a point beside the head. radius, turn, out and thick are
    pairs of values for its root and its tip. turn: angle around `at` in degrees, 0 = in front, 90 = above.
    out: distance to the side. colours: for one ring after the other, repeated."""
    t = np.linspace(0, 1, rings)
    mix = lambda root_and_tip, fraction=t: root_and_tip[0] + (root_and_tip[1] - root_and_tip[0]) * fraction
    # The horn moves out early, so that it stays clear of the neck.
    a, r, x = np.radians(mix(turn)), mix(radius), mix(out, t ** .4)
    spoke = np.column_stack([0 * t, -np.cos(a), np.sin(a)])
    centres = (0, -at[0], at[1]) + spoke * r[:, None] + np.column_stack([x, 0 * t, 0 * t])
    axis = np.gradient(centres, axis=0)
    axis /= np.linalg.norm(axis, axis=1, keepdims=True)
    side = np.cross(axis, spoke)
    radii = mix(thick, t ** 1.8) * np.where(np.arange(rings) % 2, .94, 1.04)
    radii[0] *= .5                                           # hides the open end in the skull
    verts = [centres[i] + radii[i] * (spoke[i] * math.cos(b) + .86 * side[i] * math.sin(b))
             for i in range(rings) for b in (np.arange(sides) + .5) * 2 * math.pi / sides]
    verts, tris, _ = connect_rings(verts, sides, colours[0])
    return verts, tris, [rgb(colours[i // (2 * sides) % len(colours)]) for i in range(len(tris))]


def plate(outline, colour, thickness=.02):
    """Returns a flat piece such as a moose's palm. outline: (f, x, z) around its edge,
    which must be star-shaped."""
    p = np.array([(x, -f, z) for f, x, z in outline])
    n = len(p)
    normal = sum(np.cross(p[i] - p.mean(0), p[(i + 1) % n] - p.mean(0)) for i in range(n))
    normal *= thickness / np.linalg.norm(normal)
    verts = np.vstack([p, p.mean(0) + normal, p.mean(0) - normal])
    tris = [t for i in range(n) for t in ((i, (i + 1) % n, n), ((i + 1) % n, i, n + 1))]
    return verts, np.array(tris), [rgb(colour)] * len(tris)


def wing(at, wrist, tilt, chord, length, fingers, arm, hand, rows, is_far=False):
    """Returns the open left wing as pairs (joint, part): an arched arm and hand, and a fan of feathers below
    them. tilt: degrees by which the standing body leans. chord: depth at the shoulder. length: of the longest
    hand feather. fingers: how far the hand feathers are spread. arm, hand: colours of the upper side. rows:
    colours of the feathers, inner ones first. is_far: a simpler wing for the distant model."""
    c, s = math.cos(math.radians(tilt)), math.sin(math.radians(tilt))
    # Converts (forwards, outwards, up) to (f, x, z).
    to_model = lambda ahead, out, up: (at[0] + ahead * c - up * s, at[1] + out, at[2] + ahead * s + up * c)

    def shell(sections, colour):
        verts = []
        for out, front, rear, up, thickness in sections:
            ring = [(front, up), (front + .12 * (rear - front), up - .5 * thickness),
                    (rear, up - .2 * thickness), (front + .35 * (rear - front), up + thickness)]
            verts += [(x, -f, z) for f, x, z in (to_model(ahead, out, h) for ahead, h in ring)]
        return connect_rings(verts, 4, colour)

    def feather(root, tip, width, colour):
        (ahead, out, up), (to_ahead, to_out, to_up) = root, tip
        direction = np.array((to_ahead - ahead, to_out - out))
        side = np.array((direction[1], -direction[0])) / np.linalg.norm(direction) * width / 2
        outline = [(.0, -.7), (.55, -1.), (.9, -.75), (1., 0), (.9, .6), (.55, .9), (.0, .7)]
        return plate([to_model(ahead + direction[0] * t + side[0] * w, out + direction[1] * t + side[1] * w,
                               up + (to_up - up) * t * t) for t, w in outline],
                     colour, .035 * width)

    wing_height = .10 * chord
    parts = [(1, shell([(-.12 * chord, .10 * chord, -.75 * chord, 0, .13 * chord), (.5 * wrist, .20 * chord, -.42 * chord, wing_height, .11 * chord),
                        (1.02 * wrist, .30 * chord, -.24 * chord, wing_height, .08 * chord)], arm)),
             (2, shell([(.96 * wrist, .30 * chord, -.26 * chord, wing_height, .08 * chord),
                        (wrist + .30 * length, .24 * chord, -.10 * chord, wing_height, .05 * chord),
                        (wrist + .52 * length, .12 * chord, .04 * chord, wing_height, .02 * chord)], hand))]
    inner_count = 0 if is_far else 7
    for i in range(inner_count):                             # overlap like tiles, outer ones below
        out = wrist * (i + .3) / (inner_count - .4)
        parts.append((1, feather((-.12 * chord, out, wing_height * min(1, 2 * i / inner_count) - .004 * i * chord),
                                 (-chord * (1.02 - .05 * abs(i - 3)), out + .05 * wrist, -.02 * chord),
                                 1.35 * wrist / inner_count, rows[min(i * len(rows[:-1]) // inner_count, len(rows) - 2)])))
    if is_far:
        outline = [(.10, -.05), (.24, 1), (.05, 1.7), (-.35, 1.75), (-.8, 1.2), (-1, .9), (-1, -.05)]
        return [(1 if segment < 0 else 2, part) for segment, part in
                [(-1, plate([to_model(chord * ahead, wrist * min(out, 1), wing_height) for ahead, out in outline if out <= 1], arm, .03 * chord)),
                 (1, plate([to_model(chord * ahead, wrist + (out - .9) * 1.1 * length, wing_height)
                            for ahead, out in outline if out >= .9], rows[-1], .03 * chord))]]
    outer_count = 8
    for i in range(outer_count):                             # from the trailing edge round to the wing's tip
        angle = math.radians(86 - 84 * (i / (outer_count - 1)) ** .85)
        feather_length = length * (.52 + .48 * math.sin(math.pi * (.16 + .62 * i / (outer_count - 1))))
        root = (.02 * chord - .06 * chord * (1 - i / outer_count),
                wrist + .30 * length * (i / outer_count) ** 1.3, wing_height - .02 * chord - .004 * i * chord)
        parts.append((2, feather(root, (root[0] - feather_length * math.sin(angle), root[1] + feather_length * math.cos(angle),
                                        root[2] + .16 * feather_length * fingers * i / outer_count),
                                 length * (.24 - .10 * fingers), rows[-1])))
    return parts


def mirrored_part(part):
    """Returns the part mirrored to the other side of the body."""
    verts, tris, colours = part
    return verts * (-1, 1, 1), tris[:, ::-1], colours


def headgear(spec, sides=5):
    """Returns the horns, antlers and tusks of the left side."""
    return [*(tube(nodes, colour, sides) for colour, nodes in spec.get("spikes", [])), *(plate(outline, colour) for colour, outline in spec.get("plates", [])),
            *(curl(**curl_spec, **({"rings": 9, "sides": 4} if sides < 5 else {})) for curl_spec in spec.get("curls", []))]


def loose_parts(spec, skin, is_far=False):
    """Returns all parts that aren't skin as pairs (bone, part). Ray casts find the surface for eyes, mouth
    and nose. is_far: only parts that change the outline."""
    def surface_x(f, z, depth=0.0):
        return skin.ray_cast(Vector((1, -f, z)), Vector((-1, 0, 0)))[0].x - depth

    eyes = spec["eyes"]
    f, z = eyes["at"]
    eye_size = eyes["size"]
    x = surface_x(f, z, .35 * eye_size)
    left_parts = [("skull", part) for part in headgear(spec, 3 if is_far else 5)]
    if not is_far:
        left_parts += [("skull", blob((f, x, z), (eye_size * 1.3, eye_size * .8, eye_size), eyes["ring"])),
                       ("skull", blob((f + eye_size * .2, x + eye_size * .35, z), (eye_size * .7, eye_size * .65, eye_size * .75), eyes["colour"]))]
    if "ears" in spec:
        left_parts.append(("ear_l_1", ear(**spec["ears"])))
    if "mouth" in spec and not is_far:
        left_parts.append(("skull", tube([(f, surface_x(f, z, .08 * eye_size), z, .3 * eye_size) for f, z in spec["mouth"]], "#2a211c", 3)))
    if "wings" in spec:
        left_parts += [(f"wing_l_{i}", part) for i, part in wing(**spec["wings"], is_far=is_far)]
    if "crest" in spec and not is_far:                       # bristles along the neck and the back
        colour, positions, length = spec["crest"]
        for f in positions:
            z = skin.ray_cast(Vector((0, -f, 9)), Vector((0, 0, -1)))[0].z
            joint = "neck_1" if f > spec["neck"][0][0] + .05 else "chest" if f > spec["torso"][5][0] else "spine"
            height = length * (.30 + .24 * math.sin(37 * f) ** 2)
            left_parts.append((joint, tube([(f + .4 * length, 0, z - .25 * length, .36 * length),
                                            (f - .7 * length, 0, z + height, .02 * length)], colour, 3)))
    for leg in ("foreleg", "hindleg") if "claws" in spec and not is_far else ():
        f, x, z, half_depth, half_width = spec[leg][7]       # four toes across the foot's end
        for toe_offset in (-.66, -.24, .24, .66):
            start, length = f + half_depth * (1.02 - .55 * abs(toe_offset)), half_width * .62
            left_parts.append((leg + "_l_4", tube([(start - length * .5, x + toe_offset * half_width, z + half_depth * .05, length * .24),
                                                   (start + length * .55, x + toe_offset * half_width * 1.06,
                                                    z - half_depth * .55, length * .05)], spec["claws"], 3)))
    right_parts = [(bone.replace("_l_", "_r_"), mirrored_part(part)) for bone, part in left_parts if abs(part[0][:, 0].mean()) > 1e-6]
    if "nose" in spec and not is_far:
        nose = spec["nose"]
        tip = skin.ray_cast(Vector((0, -9, nose["at"])), Vector((0, 1, 0)))[0]
        left_parts.append(("skull", blob((-tip.y - .3 * nose["size"][0], 0, nose["at"]), nose["size"], nose["colour"])))
    return left_parts + right_parts


# ---------------------------------------------------------------------------------------------
# Skeleton and weights
# ---------------------------------------------------------------------------------------------
def skeleton(spec, tubes):
    """Returns the bones as name: (parent, head, tail), parents first. 'body' turns the whole animal."""
    torso, neck, head, tail = (tubes[k][:, :3] for k in ("torso", "neck", "head", "tail"))
    bones = {"body": (None, torso[4], torso[4] + (0, 0, .1)),
             "pelvis": ("body", torso[3], torso[1]), "spine": ("body", torso[3], torso[5]), "chest": ("spine", torso[5], torso[6]),
             "neck_1": ("chest", neck[0], neck[1]), "neck_2": ("neck_1", neck[1], neck[3]), "skull": ("neck_2", neck[3], head[-1]),
             "tail_1": ("pelvis", tail[0], tail[1]), "tail_2": ("tail_1", tail[1], tail[2]),
             "tail_3": ("tail_2", tail[2], tail[4])}
    for leg in (leg for leg in LEGS if leg in tubes):
        joints = tubes[leg][[0, 2, 4, 6, 7], :3]
        parent = "chest" if leg.startswith("fore") else "pelvis"
        for i in range(4):
            bones[f"{leg}_{i + 1}"] = (parent, joints[i], joints[i + 1])
            parent = f"{leg}_{i + 1}"
    if "ears" in spec:
        (f, x, z), (to_f, to_x, to_z) = spec["ears"]["at"], spec["ears"]["tip"]
        for side, sign in (("l", 1), ("r", -1)):
            bones[f"ear_{side}_1"] = ("skull", np.array((x * sign, -f, z)), np.array((to_x * sign, -to_f, to_z)))
    if "wings" in spec:
        (f, x, z), wrist = spec["wings"]["at"], spec["wings"]["wrist"]
        for side, sign in (("l", 1), ("r", -1)):
            a, b = np.array((x * sign, -f, z)), np.array(((x + wrist) * sign, -f, z))
            bones[f"wing_{side}_1"], bones[f"wing_{side}_2"] = ("chest", a, b), (f"wing_{side}_1", b, b + (b - a))
    return bones


# The bones that may move the skin of each tube.
BONES_OF = {"torso": ("pelvis", "spine", "chest"), "neck": ("chest", "neck_1", "neck_2"), "head": ("neck_2", "skull"),
            "tail": ("tail_1", "tail_2", "tail_3"), **{leg: tuple(f"{leg}_{i}" for i in (1, 2, 3, 4)) for leg in LEGS},
            "mane": ("chest", "neck_1", "neck_2"), "beard": ("skull",), "ruff_l": ("skull",), "ruff_r": ("skull",), "fold_l": ("chest",), "fold_r": ("chest",)}


def tube_fractions(points, tubes, softness):
    """Returns each point's share of each tube (they sum to 1), and its position along each tube."""
    results = {k: tube_distance(points, v) for k, v in tubes.items()}
    distances = np.array([result[0] for result in results.values()])
    fractions = np.exp(-(distances - distances.min(0)) / softness)
    return dict(zip(results, fractions / fractions.sum(0))), {k: result[1] for k, result in results.items()}


def bone_weights(verts, tris, tubes, bones, softness):
    """Returns bone weights, at most 4 per vertex: the tube's share times the nearness to its
    bones, smoothed over the mesh."""
    bone_names = list(bones)
    fractions, _ = tube_fractions(verts, tubes, softness)
    weights = np.zeros((len(verts), len(bone_names)))
    for tube_name in fractions:
        tube_bones, distances = BONES_OF[tube_name], []
        for bone in tube_bones:
            _, head, tail = bones[bone]
            t = np.clip((verts - head) @ (tail - head) / ((tail - head) @ (tail - head)), 0, 1)[:, None]
            distances.append(np.linalg.norm(verts - head - t * (tail - head), axis=1))
        nearness = np.exp(-(np.array(distances) - np.min(distances, 0)) / softness)
        for bone, weight in zip(tube_bones, nearness / nearness.sum(0)):
            weights[:, bone_names.index(bone)] += fractions[tube_name] * weight
    edges = np.vstack([tris[:, [0, 1]], tris[:, [1, 2]], tris[:, [2, 0]]])
    for _ in range(3):
        neighbour_sum, neighbour_count = np.zeros_like(weights), np.zeros((len(verts), 1))
        np.add.at(neighbour_sum, edges[:, 0], weights[edges[:, 1]])
        np.add.at(neighbour_count, edges[:, 0], 1)
        weights = .5 * weights + .5 * neighbour_sum / np.maximum(neighbour_count, 1)
    weights[weights < np.sort(weights, 1)[:, -4:-3]] = 0
    weights[weights < .02] = 0
    return weights / weights.sum(1, keepdims=True)


# ---------------------------------------------------------------------------------------------
# Colour, painted per face
# ---------------------------------------------------------------------------------------------
def surface_info(spec, tubes, centres, normals):
    """Returns the argument `s` for the functions in species.py, where its fields are explained."""
    fractions, positions = tube_fractions(centres, tubes, spec["blend"] / 4)
    zeros = np.zeros(len(centres))
    fractions, positions = ({**dict.fromkeys(BONES_OF, zeros), **d} for d in (fractions, positions))
    legs = np.array([fractions[leg] for leg in LEGS])
    leg_position = np.choose(legs.argmax(0), [positions[leg] for leg in LEGS])
    return SimpleNamespace(
        f=-centres[:, 1], x=centres[:, 0], z=centres[:, 2], up=normals[:, 2],
        along=np.where(fractions["tail"] > .5, positions["tail"], leg_position),
        torso=fractions["torso"], neck=fractions["neck"] + fractions["mane"], mane=fractions["mane"], tail=fractions["tail"],
        head=fractions["head"] + fractions["ruff_l"] + fractions["ruff_r"] + fractions["beard"], beard=fractions["beard"],
        foreleg=legs[:2].sum(0), hindleg=legs[2:].sum(0), fold=fractions["fold_l"] + fractions["fold_r"])


def with_tufts(spec, tubes, verts, tris):
    """Moves the skin's vertices outwards for tufts of long fur, each by a random share
    of the length from `shag`."""
    if "shag" not in spec:
        return verts
    normals = np.zeros_like(verts)
    for i in range(3):
        np.add.at(normals, tris[:, i], face_normals(verts[tris]))
    normals /= np.maximum(np.linalg.norm(normals, axis=1, keepdims=True), 1e-12)
    tuft_lengths = spec["shag"](surface_info(spec, tubes, verts, normals)) * np.random.default_rng(5).uniform(-.35, 1, len(verts))
    return verts + (normals + (0, .35, -.45)) * tuft_lengths[:, None]    # the fur hangs down and back


def face_normals(corners):
    normal = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
    return normal / np.maximum(np.linalg.norm(normal, axis=1, keepdims=True), 1e-12)


def paint(spec, tubes, verts, tris):
    """Returns one colour per triangle: the fur, then the layers of `paint`, then a little random variation."""
    s = surface_info(spec, tubes, verts[tris].mean(1), face_normals(verts[tris]))
    colour = np.tile(rgb(spec["fur"]), (len(tris), 1))
    for paint_colour, opacity_at in spec["paint"]:
        opacity = np.clip(opacity_at(s), 0, 1)[:, None]
        colour = colour * (1 - opacity) + rgb(paint_colour) * opacity
    return colour * np.random.default_rng(7).uniform(.972, 1.028, (len(tris), 1))


# ---------------------------------------------------------------------------------------------
# Bones, seen when the body dissolves around a bullet
# ---------------------------------------------------------------------------------------------
def join_parts(parts):
    verts, tris, colours = [], [], []
    for v, t, c in parts:
        tris += (np.asarray(t) + sum(map(len, verts))).tolist()
        verts.append(np.asarray(v))
        colours += list(c)
    return np.vstack(verts), np.array(tris), colours


def backbone(spec, tubes):
    """Returns the spine and the upper parts of the ribs. The lower parts would hide the heart and the lungs."""
    thickness = .011 * tubes["torso"][5, 2] + .002
    torso = refine(tubes["torso"])[:, :5]
    node_at = lambda t: np.array([np.interp(t * (len(torso) - 1), range(len(torso)), torso[:, i]) for i in range(5)])

    def inner_point(t, angle, fraction=.80):     # a point inside the skin; the angle counts from straight up
        x, y, z, half_depth, half_width = node_at(t)
        return -y, x + half_width * fraction * math.sin(angle), z + half_depth * fraction * math.cos(angle)

    ribs = [[(*inner_point(t - .035 * k / 5, side * (.15 + 2.5 * k / 5)), thickness * (1.1 - .09 * k)) for k in range(3)]
            for t in np.linspace(.50, .84, 7) for side in (1, -1)]
    return join_parts([tube([(*inner_point(t, 0, .70), thickness * 1.7) for t in np.linspace(.42, .87, 7)], "#c9bb9c", 4),
                       *(tube(rib, "#ece3cc", 3) for rib in ribs)])


# ---------------------------------------------------------------------------------------------
# Putting it together
# ---------------------------------------------------------------------------------------------
def to_gltf_axes(points):
    """Converts to the file's axes: x left, y up, z forwards."""
    return np.asarray(points, float)[..., [0, 2, 1]] * (1, 1, -1)


def add_clips(glb, mover):
    """Adds all clips to the file, with one pose per frame."""
    for name, (frame_count, pose_at) in mover.clips().items():
        poses = [pose_at(f / frame_count) for f in range(frame_count + 1)]
        if mover.worst_slip > .01 and name in ("Walk", "Trot", "Run"):
            print(f"{name}: a foot misses its place by {mover.worst_slip * 1000:.0f} mm; shorten its reach")
        mover.worst_slip, tracks = 0, {}
        for joint, (parent, head, _) in mover.bones.items():
            rotations = np.array([mover.rotation(pose, joint).to_quaternion() for pose in poses])
            tracks[joint, "rotation"] = np.column_stack([to_gltf_axes(rotations[:, 1:]), rotations[:, 0]])
        shifts = np.array([pose.get("shift", (0, 0, 0)) for pose in poses])
        tracks["body", "translation"] = to_gltf_axes(np.array(mover.bones["body"][1]) + shifts)
        for leg in ("foreleg_l_1", "foreleg_r_1"):
            if leg in mover.bones:
                parent, leg_top, _ = mover.bones[leg]
                blade_heights = np.array([pose.get("blades", {}).get(leg, 0) for pose in poses])[:, None] * (0, 0, 1)
                tracks[leg, "translation"] = to_gltf_axes(np.subtract(leg_top, mover.bones[parent][1]) + blade_heights)
        for joint in ("wing_l_1", "wing_r_1"):
            if joint in mover.bones:
                tracks[joint, "scale"] = np.repeat([[pose.get("wings", HIDDEN_SCALE)] for pose in poses], 3, 1)
        glb.clip(name, tracks)


def make_animal(name, path):
    spec = SPECIES[name]
    tubes = tubes_of(spec)
    bones = skeleton(spec, tubes)
    bone_names = list(bones)
    skins = {node_name: (with_tufts(spec, tubes, *skin), skin[1], bone_weights(*skin, tubes, bones, spec["blend"] * .45))
             for node_name, skin in zip(("Body", "Far"), build_skin(spec, tubes, (spec["triangles"], FAR_TRIANGLES)))}
    skin, _, skin_weights = skins["Body"]

    def corner_joints(weights, tris):
        strongest_bones = np.argsort(-weights, 1)[:, :4]
        return strongest_bones[tris], np.take_along_axis(weights, strongest_bones, 1)[tris]

    def assemble_mesh(verts, tris, weights, is_far):
        """Returns positions, colours and joints for the triangle corners of the skin and of all parts on it."""
        colours = paint(spec, tubes, verts, tris)
        for bone, (part_verts, part_tris, part_colours) in loose_parts(spec, BVHTree.FromPolygons(verts.tolist(), tris.tolist()), is_far):
            tris = np.vstack([tris, part_tris + len(verts)])
            verts = np.vstack([verts, part_verts])
            part_weights = np.zeros((len(part_verts), len(bone_names)))
            part_weights[:, bone_names.index(bone)] = 1
            weights = np.vstack([weights, part_weights])
            colours = np.vstack([colours, part_colours])
        brightness = vertex_light(verts, tris, shadow_distance=.3 * verts[:, 2].max())
        return to_gltf_axes(verts[tris]), colours * brightness[tris].mean(1, keepdims=True), corner_joints(weights, tris)

    glb = Glb()
    speeds = {}                                              # metres per second at which the feet don't slide
    for gait_name, gait in (("walk", spec["walk"]), ("trot", trot_of(spec) or {}), ("run", spec["run"])):
        if "reach" in gait:
            duty = GAITS[gait.get("style", gait_name)]["duty"]
            speeds[gait_name + "_speed"] = round(gait["reach"] / duty / gait["frames"] * FPS, 3)
    glb.node("Rig", extras=speeds)
    for joint, (parent, head, _) in bones.items():
        hidden_scale = [HIDDEN_SCALE] * 3 if joint in ("wing_l_1", "wing_r_1") else None
        glb.node(joint, parent or "Rig", to_gltf_axes(head), scale=hidden_scale)
    # At this distance the animal is about 40 pixels high, and the coarse skin is good enough.
    switch_distance, triangle_counts = round(24 * max(node[2] + node[3] for node in spec["torso"])), []
    for node_name, skin_data in skins.items():
        positions, colours, joints = assemble_mesh(*skin_data, is_far=node_name == "Far")
        glb.node(node_name, "Rig", mesh=glb.mesh(node_name, positions, colours, "fur", joints=joints),
                 extras={"seen_up_to": switch_distance} if node_name == "Body" else {"seen_from": .98 * switch_distance})
        glb.skin(node_name, bone_names)
        triangle_counts.append(len(positions))

    for organ, (bone, centre, size) in spec["organs"].items():
        verts, tris, _ = blob((0, 0, 0), size, "#ffffff", rings=6, sides=10)
        mesh = glb.mesh(organ, to_gltf_axes(verts[tris]), [ORGANS[organ]] * len(tris), "Organ")
        glb.node(organ, bone, (centre[1], centre[2], centre[0]), mesh=mesh)
    verts, tris, colour = backbone(spec, tubes)              # bends with the skin
    backbone_weights = bone_weights(verts, tris, {"torso": tubes["torso"]}, bones, spec["blend"] * .45)
    glb.node("Backbone", "Rig", mesh=glb.mesh("Backbone", to_gltf_axes(verts[tris]), colour, "plain", joints=corner_joints(backbone_weights, tris)))
    glb.skin("Backbone", bone_names)
    # The hit zone for the head: the convex hull of the head's skin and of the brain. The game never draws it.
    _, brain_centre, size = spec["organs"]["Brain"]
    verts, tris = convex_hull(np.vstack([skin[tube_distance(skin, tubes["head"])[0] < spec["blend"] * .2],
                                         blob(brain_centre, np.multiply(size, 1.12), "#ffffff")[0]]))
    head_centre = verts.mean(0)
    glb.node("Head", "skull", to_gltf_axes(head_centre), mesh=glb.collision_mesh("Head", to_gltf_axes(verts - head_centre), tris))

    horns = [part[0] for part in headgear(spec)]
    horns = np.vstack([p * mirror for p in horns for mirror in ((1, 1, 1), (-1, 1, 1))]) if horns else np.zeros((0, 3))
    add_clips(glb, Mover(spec, tubes, bones, skin, skin_weights, horns))
    glb.write(path)
    return f"{triangle_counts[0]} triangles, {triangle_counts[1]} from afar, {glb.triangle_count() - sum(triangle_counts)} inside, {len(bones)} joints"


ORGANS = {"Brain": (.84, .47, .40), "Heart": (.74, .17, .15), "Lung": (.86, .44, .30)}


def convex_hull(points):
    hull = bmesh.new()
    for p in points:
        hull.verts.new(p)
    bmesh.ops.convex_hull(hull, input=hull.verts)
    bmesh.ops.delete(hull, geom=[v for v in hull.verts if not v.link_faces], context="VERTS")
    bmesh.ops.triangulate(hull, faces=hull.faces)
    hull.verts.index_update()
    verts, tris = np.array([v.co for v in hull.verts]), np.array([[v.index for v in f.verts] for f in hull.faces])
    hull.free()
    return verts, tris
