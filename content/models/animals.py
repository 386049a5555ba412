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
from moves import GAITS, HIDDEN, LEGS, Mover, trot_of
from shade import vertex_light
from species import SPECIES

FAR_TRIANGLES = 420        # triangles of the distant model's skin


# ---------------------------------------------------------------------------------------------
# Surface: smooth union of elliptical tubes on a grid, surface nets, decimation
# ---------------------------------------------------------------------------------------------
def to_xyz(nodes):
    return np.array([(x, -f, z, h, w) for f, x, z, h, w in nodes], float)


def mirrored(nodes):
    return [(f, -x, *rest) for f, x, *rest in nodes]


def tubes_of(spec):
    """Returns all tubes by name. Legs, cheek ruffs and folded wings get a left and a right one."""
    tubes = {k: to_xyz(spec[k]) for k in ("torso", "neck", "head", "tail", "mane", "beard") if k in spec}
    for pair in ("foreleg", "hindleg", "ruff", "fold"):
        if pair in spec:
            tubes[pair + "_l"], tubes[pair + "_r"] = to_xyz(spec[pair]), to_xyz(mirrored(spec[pair]))
    return tubes


def refine(nodes, steps=5):
    """Returns points on a Catmull-Rom curve through the nodes. The last column is the
    position along the tube, 0 to 1."""
    n = np.column_stack([nodes, np.linspace(0, 1, len(nodes))])
    p = np.vstack([2 * n[0] - n[1], n, 2 * n[-1] - n[-2]])
    out = []
    for a, b, c, d in zip(p, p[1:], p[2:], p[3:]):
        for s in np.arange(steps) / steps:
            out.append(.5 * (2 * b + (c - a) * s + (2 * a - 5 * b + 4 * c - d) * s**2 + (3 * b - a - 3 * c + d) * s**3))
    return np.array(out + [n[-1]])


def piece_distance(points, a, b):
    """Returns the distance from each point to a straight piece with elliptical ends, and the
    position along the tube."""
    axis = b[:3] - a[:3]
    length = np.linalg.norm(axis)
    axis = axis / length
    side = np.array((1.0, 0, 0)) - axis * axis[0]
    side /= np.linalg.norm(side)
    up = np.cross(axis, side)
    rel = points - a[:3]
    t = np.clip(rel @ axis / length, 0, 1)[..., None]
    rel = rel - t * (b[:3] - a[:3])
    mix = a[3:] + (b[3:] - a[3:]) * t
    deep, wide = mix[..., 0], mix[..., 1]
    radii = np.stack([wide, deep, np.minimum(wide, deep)], -1)
    local = np.stack([rel @ side, rel @ up, rel @ axis], -1) / radii
    k0 = np.linalg.norm(local, axis=-1)
    k1 = np.linalg.norm(local / radii, axis=-1)
    return np.where(k0 < .2, -.8 * radii.min(-1), k0 * (k0 - 1) / np.maximum(k1, 1e-6)), mix[..., 2]


def tube_distance(points, nodes):
    """Returns the distance from each point to the tube, and the nearest position along it."""
    fine = refine(nodes)
    found = [piece_distance(points, a, b) for a, b in zip(fine, fine[1:])]
    d, along = np.array([f[0] for f in found]), np.array([f[1] for f in found])
    best = d.argmin(0)
    pick = np.arange(len(points))
    return d[best, pick], along[best, pick]


def smooth_union(a, b, k):
    h = np.clip(.5 + .5 * (b - a) / k, 0, 1)
    return b + (a - b) * h - k * h * (1 - h)


def body_field(tubes, axes, blend):
    """Returns the signed distance to the body on the grid. Each tube only changes the cells near it."""
    shape = tuple(len(a) for a in axes)
    step = axes[0][1] - axes[0][0]

    def on_grid(nodes):
        field = np.full(shape, 1.0, np.float32)
        fine = refine(nodes)
        for a, b in zip(fine, fine[1:]):
            reach = max(a[3:5].max(), b[3:5].max()) + blend + 2 * step
            lo, hi = np.minimum(a[:3], b[:3]) - reach, np.maximum(a[:3], b[:3]) + reach
            cut = tuple(slice(*np.searchsorted(ax, (l, h))) for ax, l, h in zip(axes, lo, hi))
            cells = np.stack(np.meshgrid(*(ax[c] for ax, c in zip(axes, cut)), indexing="ij"), -1)
            if cells.size:
                field[cut] = np.minimum(field[cut], piece_distance(cells, a, b)[0])
        return field

    core = on_grid(tubes["torso"])
    core = smooth_union(core, on_grid(tubes["neck"]), blend)
    core = smooth_union(core, on_grid(tubes["head"]), blend / 2)
    whole = core
    for name, nodes in tubes.items():        # limbs blend into the body, but not into each other
        if name not in ("torso", "neck", "head"):
            whole = np.minimum(whole, smooth_union(core, on_grid(nodes), blend))
    return whole


def surface_nets(field, origin, step):
    """Returns vertices and quads of the zero level: one vertex per crossed cell, one
    quad per crossed grid edge."""
    inside, n = field < 0, field.shape
    total = np.zeros(tuple(m - 1 for m in n) + (3,), np.float32)
    count = np.zeros(total.shape[:3], np.float32)
    for corner in np.ndindex(2, 2, 2):
        for ax in range(3):
            if corner[ax]:
                continue
            other = tuple(1 if i == ax else c for i, c in enumerate(corner))
            a, b = (field[tuple(slice(o, m - 1 + o) for o, m in zip(c, n))] for c in (corner, other))
            crossed = (a < 0) != (b < 0)
            t = np.where(crossed, a / np.where(crossed, a - b, 1), 0)
            for i in range(3):
                total[..., i] += crossed * (corner[i] + (t if i == ax else 0))
            count += crossed
    used = count > 0
    index = np.full(used.shape, -1)
    index[used] = np.arange(used.sum())
    verts = (np.argwhere(used) + total[used] / count[used][:, None]) * step + origin
    quads = []
    for ax in range(3):
        u, v = (ax + 1) % 3, (ax + 2) % 3
        near = [slice(1, m - 1) for m in n]
        far = list(near)
        near[ax], far[ax] = slice(0, n[ax] - 1), slice(1, n[ax])
        a, b = inside[tuple(near)], inside[tuple(far)]
        edge = np.argwhere(a != b) + [0 if i == ax else 1 for i in range(3)]

        def cell(du, dv):
            c = edge.copy()
            c[:, u] -= du
            c[:, v] -= dv
            return index[tuple(c.T)]

        quad = np.column_stack([cell(1, 1), cell(0, 1), cell(0, 0), cell(1, 0)])
        outward = a[a != b]
        quad[~outward] = quad[~outward][:, ::-1]
        quads.append(quad)
    return verts, np.vstack(quads)


def build_skin(spec, tubes, counts):
    """Builds the closed body surface once for each triangle count. Returns arrays of vertices and triangles."""
    step = spec["voxel"]
    every = np.vstack(list(tubes.values()))
    size = every[:, 3:].max(1)[:, None]
    lo, hi = (every[:, :3] - size).min(0) - 3 * step, (every[:, :3] + size).max(0) + 3 * step
    lo[0] = -math.ceil(hi[0] / step) * step          # grid symmetric in x, so the mesh is too
    hi[0] = -lo[0]
    axes = [np.arange(l, h + step / 2, step) for l, h in zip(lo, hi)]
    verts, quads = surface_nets(body_field(tubes, axes, spec["blend"]), lo, step)
    mesh = bpy.data.meshes.new("Skin")
    mesh.from_pydata(verts.tolist(), [], quads.tolist())
    ob = bpy.data.objects.new("Skin", mesh)
    bpy.context.scene.collection.objects.link(ob)

    # The vertex group limits the decimation: strongly on the head, because players look at it through the scope,
    # and a little everywhere, so that triangles stay even instead of long and thin.
    share, _ = tube_shares(verts, tubes, step)
    keep = .06 + sum(share[k] * v for k, v in {"head": .6, **spec.get("detail", {})}.items())
    group = ob.vertex_groups.new(name="coarse")
    for level in np.unique(keep.round(2)):
        group.add(np.flatnonzero(keep.round(2) == level).tolist(), 1 - min(level, .9), "REPLACE")
    mod = ob.modifiers.new("Decimate", "DECIMATE")
    mod.vertex_group, mod.vertex_group_factor = "coarse", .03
    mod.use_collapse_triangulate = True              # use_symmetry stays off, because it folds triangles over
    skins = []
    for count in counts:
        mod.ratio = count / (2 * len(quads))
        low = ob.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
        skins.append((np.array([v.co for v in low.vertices]), np.array([p.vertices[:] for p in low.polygons])))
    bpy.data.objects.remove(ob)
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
        n = (s + 1) % sides
        tris.append((0, 1 + n, 1 + s))
        for r in range(rings - 2):
            a, b = 1 + r * sides, 1 + (r + 1) * sides
            tris += [(a + s, a + n, b + n), (a + s, b + n, b + s)]
        last = 1 + (rings - 2) * sides
        tris.append((last + s, last + n, len(verts) - 1))
    f, x, z = centre
    verts = np.array(verts) * (size[1], size[0], size[2]) + (x, -f, z)
    return verts, np.array(tris), [rgb(colour)] * len(tris)


def ear(at, tip, width, back, inside):
    """Returns an ear: a cupped leaf with a ridge behind and a hollow in front."""
    base, end = np.array((at[1], -at[0], at[2])), np.array((tip[1], -tip[0], tip[2]))
    up = end - base
    forward = np.array((.35, -1.0, 0))
    forward -= up * (forward @ up) / (up @ up)
    forward /= np.linalg.norm(forward)
    side = np.cross(up / np.linalg.norm(up), forward)
    verts, sides = [], 5
    for t, w in ((-.15, .85), (.35, 1.0), (.72, .62)):
        c = base + up * t
        verts += [c + side * w * width, c - forward * .2 * width, c - side * w * width,
                  c - side * w * .45 * width - forward * .75 * width, c + side * w * .45 * width - forward * .75 * width]
    verts.append(end)
    tris, colours = [], []
    for r in range(3):
        for s in range(sides):
            n, a, b = (s + 1) % sides, r * sides, (r + 1) * sides
            new = [(a + s, b + s, b + n), (a + s, b + n, a + n)] if r < 2 else [(a + s, len(verts) - 1, a + n)]
            tris += new
            colours += [rgb(inside if s < 2 else back)] * len(new)
    return np.array(verts), np.array(tris), colours


def tube(nodes, colour, sides=5):
    """Returns a round part such as a horn. nodes: (f, x, z, radius)."""
    p = np.array([(x, -f, z) for f, x, z, _ in nodes])
    verts = []
    for i, node in enumerate(nodes):
        axis = p[min(i + 1, len(p) - 1)] - p[max(i - 1, 0)]
        axis /= np.linalg.norm(axis)
        u = np.cross(axis, (0.3, 1, 0.2))
        u /= np.linalg.norm(u)
        v = np.cross(axis, u)
        verts += [p[i] + node[3] * (u * math.cos(a) + v * math.sin(a)) for a in np.arange(sides) * 2 * math.pi / sides]
    return along_rings(verts, sides, colour)


def along_rings(verts, sides, colour):
    """Connects rings of vertices with triangles and closes the last ring."""
    tris, last = [], len(verts) - sides
    for a in range(0, last, sides):
        for s in range(sides):
            n, b = (s + 1) % sides, a + sides
            tris += [(a + s, a + n, b + n), (a + s, b + n, b + s)]
    tris += [(last, last + s, last + s + 1) for s in range(1, sides - 1)]
    return np.array(verts), np.array(tris), [rgb(colour)] * len(tris)


def curl(at, radius, turn, out, thick, colours, rings=17, sides=6):
    """Returns a ram's horn that curls around `at`, a point beside the head. radius, turn, out and thick are
    pairs of values for its root and its tip. turn: angle around `at` in degrees, 0 = in front, 90 = above.
    out: distance to the side. colours: for one ring after the other, repeated."""
    t = np.linspace(0, 1, rings)
    mix = lambda ends, share=t: ends[0] + (ends[1] - ends[0]) * share
    # The horn moves out early, so that it stays clear of the neck.
    a, r, x = np.radians(mix(turn)), mix(radius), mix(out, t ** .4)
    spoke = np.column_stack([0 * t, -np.cos(a), np.sin(a)])
    p = (0, -at[0], at[1]) + spoke * r[:, None] + np.column_stack([x, 0 * t, 0 * t])
    axis = np.gradient(p, axis=0)
    axis /= np.linalg.norm(axis, axis=1, keepdims=True)
    side = np.cross(axis, spoke)
    size = mix(thick, t ** 1.8) * np.where(np.arange(rings) % 2, .94, 1.04)
    size[0] *= .5                                            # hides the open end in the skull
    verts = [p[i] + size[i] * (spoke[i] * math.cos(b) + .86 * side[i] * math.sin(b))
             for i in range(rings) for b in (np.arange(sides) + .5) * 2 * math.pi / sides]
    verts, tris, _ = along_rings(verts, sides, colours[0])
    return verts, tris, [rgb(colours[i // (2 * sides) % len(colours)]) for i in range(len(tris))]


def plate(outline, colour, thick=.02):
    """Returns a flat piece such as a moose's palm. outline: (f, x, z) around its edge,
    which must be star-shaped."""
    p = np.array([(x, -f, z) for f, x, z in outline])
    n = len(p)
    normal = sum(np.cross(p[i] - p.mean(0), p[(i + 1) % n] - p.mean(0)) for i in range(n))
    normal *= thick / np.linalg.norm(normal)
    verts = np.vstack([p, p.mean(0) + normal, p.mean(0) - normal])
    tris = [t for i in range(n) for t in ((i, (i + 1) % n, n), ((i + 1) % n, i, n + 1))]
    return verts, np.array(tris), [rgb(colour)] * len(tris)


def wing(at, wrist, tilt, chord, length, fingers, arm, hand, rows, far=False):
    """Returns the open left wing as pairs (joint, part): an arched arm and hand, and a fan of feathers below
    them. tilt: degrees by which the standing body leans. chord: depth at the shoulder. length: of the longest
    hand feather. fingers: how far the hand feathers are spread. arm, hand: colours of the upper side. rows:
    colours of the feathers, inner ones first. far: a simpler wing for the distant model."""
    c, s = math.cos(math.radians(tilt)), math.sin(math.radians(tilt))
    # Converts (forwards, outwards, up) to (f, x, z).
    place = lambda a, out, up: (at[0] + a * c - up * s, at[1] + out, at[2] + a * s + up * c)

    def shell(sections, colour):
        verts = []
        for out, lead, trail, up, thick in sections:
            ring = [(lead, up), (lead + .12 * (trail - lead), up - .5 * thick), (trail, up - .2 * thick), (lead + .35 * (trail - lead), up + thick)]
            verts += [(x, -f, z) for f, x, z in (place(a, out, h) for a, h in ring)]
        return along_rings(verts, 4, colour)

    def feather(root, tip, wide, colour):
        (a, out, up), (to_a, to_out, to_up) = root, tip
        way = np.array((to_a - a, to_out - out))
        side = np.array((way[1], -way[0])) / np.linalg.norm(way) * wide / 2
        edge = [(.0, -.7), (.55, -1.), (.9, -.75), (1., 0), (.9, .6), (.55, .9), (.0, .7)]
        return plate([place(a + way[0] * t + side[0] * w, out + way[1] * t + side[1] * w, up + (to_up - up) * t * t) for t, w in edge],
                     colour, .035 * wide)

    lift = .10 * chord
    parts = [(1, shell([(-.12 * chord, .10 * chord, -.75 * chord, 0, .13 * chord), (.5 * wrist, .20 * chord, -.42 * chord, lift, .11 * chord),
                        (1.02 * wrist, .30 * chord, -.24 * chord, lift, .08 * chord)], arm)),
             (2, shell([(.96 * wrist, .30 * chord, -.26 * chord, lift, .08 * chord), (wrist + .30 * length, .24 * chord, -.10 * chord, lift, .05 * chord),
                        (wrist + .52 * length, .12 * chord, .04 * chord, lift, .02 * chord)], hand))]
    inner = 0 if far else 7
    for i in range(inner):                                   # overlap like tiles, outer ones below
        out = wrist * (i + .3) / (inner - .4)
        parts.append((1, feather((-.12 * chord, out, lift * min(1, 2 * i / inner) - .004 * i * chord), (-chord * (1.02 - .05 * abs(i - 3)), out + .05 * wrist, -.02 * chord),
                                 1.35 * wrist / inner, rows[min(i * len(rows[:-1]) // inner, len(rows) - 2)])))
    if far:
        edge = [(.10, -.05), (.24, 1), (.05, 1.7), (-.35, 1.75), (-.8, 1.2), (-1, .9), (-1, -.05)]
        return [(1 if i < 0 else 2, part) for i, part in
                [(-1, plate([place(chord * a, wrist * min(out, 1), lift) for a, out in edge if out <= 1], arm, .03 * chord)),
                 (1, plate([place(chord * a, wrist + (out - .9) * 1.1 * length, lift) for a, out in edge if out >= .9], rows[-1], .03 * chord))]]
    outer = 8
    for i in range(outer):                                   # from the trailing edge round to the wing's tip
        turn = math.radians(86 - 84 * (i / (outer - 1)) ** .85)
        long = length * (.52 + .48 * math.sin(math.pi * (.16 + .62 * i / (outer - 1))))
        root = (.02 * chord - .06 * chord * (1 - i / outer), wrist + .30 * length * (i / outer) ** 1.3, lift - .02 * chord - .004 * i * chord)
        parts.append((2, feather(root, (root[0] - long * math.sin(turn), root[1] + long * math.cos(turn), root[2] + .16 * long * fingers * i / outer),
                                 length * (.24 - .10 * fingers), rows[-1])))
    return parts


def flipped(part):
    """Returns the part mirrored to the other side of the body."""
    verts, tris, colours = part
    return verts * (-1, 1, 1), tris[:, ::-1], colours


def headgear(spec, sides=5):
    """Returns the horns, antlers and tusks of the left side."""
    return [*(tube(nodes, colour, sides) for colour, nodes in spec.get("spikes", [])), *(plate(outline, colour) for colour, outline in spec.get("plates", [])),
            *(curl(**each, **({"rings": 9, "sides": 4} if sides < 5 else {})) for each in spec.get("curls", []))]


def loose_parts(spec, skin, far=False):
    """Returns all parts that aren't skin as pairs (bone, part). Ray casts find the surface for eyes, mouth
    and nose. far: only parts that change the outline."""
    def side(f, z, depth=0.0):
        return skin.ray_cast(Vector((1, -f, z)), Vector((-1, 0, 0)))[0].x - depth

    eyes = spec["eyes"]
    f, z = eyes["at"]
    s = eyes["size"]
    x = side(f, z, .35 * s)
    left = [("skull", part) for part in headgear(spec, 3 if far else 5)]
    if not far:
        left += [("skull", blob((f, x, z), (s * 1.3, s * .8, s), eyes["ring"])),
                 ("skull", blob((f + s * .2, x + s * .35, z), (s * .7, s * .65, s * .75), eyes["colour"]))]
    if "ears" in spec:
        left.append(("ear_l_1", ear(**spec["ears"])))
    if "mouth" in spec and not far:
        left.append(("skull", tube([(f, side(f, z, .08 * s), z, .3 * s) for f, z in spec["mouth"]], "#2a211c", 3)))
    if "wings" in spec:
        left += [(f"wing_l_{i}", part) for i, part in wing(**spec["wings"], far=far)]
    if "crest" in spec and not far:                          # bristles along the neck and the back
        colour, places, long = spec["crest"]
        for f in places:
            z = skin.ray_cast(Vector((0, -f, 9)), Vector((0, 0, -1)))[0].z
            joint = "neck_1" if f > spec["neck"][0][0] + .05 else "chest" if f > spec["torso"][5][0] else "spine"
            high = long * (.30 + .24 * math.sin(37 * f) ** 2)
            left.append((joint, tube([(f + .4 * long, 0, z - .25 * long, .36 * long), (f - .7 * long, 0, z + high, .02 * long)], colour, 3)))
    for leg in ("foreleg", "hindleg") if "claws" in spec and not far else ():
        f, x, z, high, wide = spec[leg][7]                   # four toes across the foot's end
        for toe in (-.66, -.24, .24, .66):
            start, long = f + high * (1.02 - .55 * abs(toe)), wide * .62
            left.append((leg + "_l_4", tube([(start - long * .5, x + toe * wide, z + high * .05, long * .24),
                                             (start + long * .55, x + toe * wide * 1.06, z - high * .55, long * .05)], spec["claws"], 3)))
    right = [(bone.replace("_l_", "_r_"), flipped(part)) for bone, part in left if abs(part[0][:, 0].mean()) > 1e-6]
    if "nose" in spec and not far:
        nose = spec["nose"]
        tip = skin.ray_cast(Vector((0, -9, nose["at"])), Vector((0, 1, 0)))[0]
        left.append(("skull", blob((-tip.y - .3 * nose["size"][0], 0, nose["at"]), nose["size"], nose["colour"])))
    return left + right


# ---------------------------------------------------------------------------------------------
# Skeleton and weights
# ---------------------------------------------------------------------------------------------
def skeleton(spec, tubes):
    """Returns the bones as name: (parent, head, tail), parents first. 'body' turns the whole animal."""
    t, n, h, tail = (tubes[k][:, :3] for k in ("torso", "neck", "head", "tail"))
    bones = {"body": (None, t[4], t[4] + (0, 0, .1)),
             "pelvis": ("body", t[3], t[1]), "spine": ("body", t[3], t[5]), "chest": ("spine", t[5], t[6]),
             "neck_1": ("chest", n[0], n[1]), "neck_2": ("neck_1", n[1], n[3]), "skull": ("neck_2", n[3], h[-1]),
             "tail_1": ("pelvis", tail[0], tail[1]), "tail_2": ("tail_1", tail[1], tail[2]),
             "tail_3": ("tail_2", tail[2], tail[4])}
    for leg in (leg for leg in LEGS if leg in tubes):
        j = tubes[leg][[0, 2, 4, 6, 7], :3]
        parent = "chest" if leg.startswith("fore") else "pelvis"
        for i in range(4):
            bones[f"{leg}_{i + 1}"] = (parent, j[i], j[i + 1])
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


def tube_shares(points, tubes, softness):
    """Returns each point's share of each tube (they sum to 1), and its position along each tube."""
    found = {k: tube_distance(points, v) for k, v in tubes.items()}
    d = np.array([f[0] for f in found.values()])
    share = np.exp(-(d - d.min(0)) / softness)
    return dict(zip(found, share / share.sum(0))), {k: f[1] for k, f in found.items()}


def bone_weights(verts, tris, tubes, bones, softness):
    """Returns bone weights, at most 4 per vertex: the tube's share times the nearness to its
    bones, smoothed over the mesh."""
    names = list(bones)
    share, _ = tube_shares(verts, tubes, softness)
    weights = np.zeros((len(verts), len(names)))
    for part in share:
        part_bones, d = BONES_OF[part], []
        for b in part_bones:
            _, a, e = bones[b]
            t = np.clip((verts - a) @ (e - a) / ((e - a) @ (e - a)), 0, 1)[:, None]
            d.append(np.linalg.norm(verts - a - t * (e - a), axis=1))
        near = np.exp(-(np.array(d) - np.min(d, 0)) / softness)
        for b, w in zip(part_bones, near / near.sum(0)):
            weights[:, names.index(b)] += share[part] * w
    edges = np.vstack([tris[:, [0, 1]], tris[:, [1, 2]], tris[:, [2, 0]]])
    for _ in range(3):
        around, count = np.zeros_like(weights), np.zeros((len(verts), 1))
        np.add.at(around, edges[:, 0], weights[edges[:, 1]])
        np.add.at(count, edges[:, 0], 1)
        weights = .5 * weights + .5 * around / np.maximum(count, 1)
    weights[weights < np.sort(weights, 1)[:, -4:-3]] = 0
    weights[weights < .02] = 0
    return weights / weights.sum(1, keepdims=True)


# ---------------------------------------------------------------------------------------------
# Colour, painted per face
# ---------------------------------------------------------------------------------------------
def surface_info(spec, tubes, centre, normal):
    """Returns the argument `s` for the functions in species.py, where its fields are explained."""
    share, along = tube_shares(centre, tubes, spec["blend"] / 4)
    none = np.zeros(len(centre))
    share, along = ({**dict.fromkeys(BONES_OF, none), **d} for d in (share, along))
    legs = np.array([share[leg] for leg in LEGS])
    limb = np.choose(legs.argmax(0), [along[leg] for leg in LEGS])
    return SimpleNamespace(
        f=-centre[:, 1], x=centre[:, 0], z=centre[:, 2], up=normal[:, 2],
        along=np.where(share["tail"] > .5, along["tail"], limb),
        torso=share["torso"], neck=share["neck"] + share["mane"], mane=share["mane"], tail=share["tail"],
        head=share["head"] + share["ruff_l"] + share["ruff_r"] + share["beard"], beard=share["beard"],
        foreleg=legs[:2].sum(0), hindleg=legs[2:].sum(0), fold=share["fold_l"] + share["fold_r"])


def with_tufts(spec, tubes, verts, tris):
    """Moves the skin's vertices outwards for tufts of long fur, each by a random share
    of the length from `shag`."""
    if "shag" not in spec:
        return verts
    normals = np.zeros_like(verts)
    for i in range(3):
        np.add.at(normals, tris[:, i], facing(verts[tris]))
    normals /= np.maximum(np.linalg.norm(normals, axis=1, keepdims=True), 1e-12)
    length = spec["shag"](surface_info(spec, tubes, verts, normals)) * np.random.default_rng(5).uniform(-.35, 1, len(verts))
    return verts + (normals + (0, .35, -.45)) * length[:, None]          # the fur hangs down and back


def facing(corners):
    normal = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
    return normal / np.maximum(np.linalg.norm(normal, axis=1, keepdims=True), 1e-12)


def paint(spec, tubes, verts, tris):
    """Returns one colour per triangle: the fur, then the layers of `paint`, then a little random variation."""
    s = surface_info(spec, tubes, verts[tris].mean(1), facing(verts[tris]))
    colour = np.tile(rgb(spec["fur"]), (len(tris), 1))
    for tint, amount in spec["paint"]:
        a = np.clip(amount(s), 0, 1)[:, None]
        colour = colour * (1 - a) + rgb(tint) * a
    return colour * np.random.default_rng(7).uniform(.972, 1.028, (len(tris), 1))


# ---------------------------------------------------------------------------------------------
# Bones, seen when the body dissolves around a bullet
# ---------------------------------------------------------------------------------------------
def join(parts):
    verts, tris, colours = [], [], []
    for v, t, c in parts:
        tris += (np.asarray(t) + sum(map(len, verts))).tolist()
        verts.append(np.asarray(v))
        colours += list(c)
    return np.vstack(verts), np.array(tris), colours


def backbone(spec, tubes):
    """Returns the spine and the upper parts of the ribs. The lower parts would hide the heart and the lungs."""
    thick = .011 * tubes["torso"][5, 2] + .002
    torso = refine(tubes["torso"])[:, :5]
    at = lambda t: np.array([np.interp(t * (len(torso) - 1), range(len(torso)), torso[:, i]) for i in range(5)])

    def inner(t, angle, share=.80):              # a point inside the skin; the angle counts from straight up
        x, y, z, deep, wide = at(t)
        return -y, x + wide * share * math.sin(angle), z + deep * share * math.cos(angle)

    ribs = [[(*inner(t - .035 * k / 5, side * (.15 + 2.5 * k / 5)), thick * (1.1 - .09 * k)) for k in range(3)]
            for t in np.linspace(.50, .84, 7) for side in (1, -1)]
    return join([tube([(*inner(t, 0, .70), thick * 1.7) for t in np.linspace(.42, .87, 7)], "#c9bb9c", 4), *(tube(rib, "#ece3cc", 3) for rib in ribs)])


# ---------------------------------------------------------------------------------------------
# Putting it together
# ---------------------------------------------------------------------------------------------
def upright(points):
    """Converts to the file's axes: x left, y up, z forwards."""
    return np.asarray(points, float)[..., [0, 2, 1]] * (1, 1, -1)


def bake(glb, mover):
    """Adds all clips to the file, with one pose per frame."""
    for name, (frames, at) in mover.clips().items():
        poses = [at(f / frames) for f in range(frames + 1)]
        if mover.worst_slip > .01 and name in ("Walk", "Trot", "Run"):
            print(f"{name}: a foot misses its place by {mover.worst_slip * 1000:.0f} mm; shorten its reach")
        mover.worst_slip, tracks = 0, {}
        for joint, (parent, head, _) in mover.bones.items():
            turns = np.array([mover.turn(pose, joint).to_quaternion() for pose in poses])
            tracks[joint, "rotation"] = np.column_stack([upright(turns[:, 1:]), turns[:, 0]])
        shift = np.array([pose.get("shift", (0, 0, 0)) for pose in poses])
        tracks["body", "translation"] = upright(np.array(mover.bones["body"][1]) + shift)
        for leg in ("foreleg_l_1", "foreleg_r_1"):
            if leg in mover.bones:
                parent, top, _ = mover.bones[leg]
                rise = np.array([pose.get("blades", {}).get(leg, 0) for pose in poses])[:, None] * (0, 0, 1)
                tracks[leg, "translation"] = upright(np.subtract(top, mover.bones[parent][1]) + rise)
        for joint in ("wing_l_1", "wing_r_1"):
            if joint in mover.bones:
                tracks[joint, "scale"] = np.repeat([[pose.get("wings", HIDDEN)] for pose in poses], 3, 1)
        glb.clip(name, tracks)


def make_animal(name, path):
    spec = SPECIES[name]
    tubes = tubes_of(spec)
    bones = skeleton(spec, tubes)
    names = list(bones)
    skins = {node: (with_tufts(spec, tubes, *skin), skin[1], bone_weights(*skin, tubes, bones, spec["blend"] * .45))
             for node, skin in zip(("Body", "Far"), build_skin(spec, tubes, (spec["triangles"], FAR_TRIANGLES)))}
    skin, _, skin_weights = skins["Body"]

    def joints_of(weights, tris):
        order = np.argsort(-weights, 1)[:, :4]
        return order[tris], np.take_along_axis(weights, order, 1)[tris]

    def assemble(verts, tris, weights, far):
        """Returns positions, colours and joints for the triangle corners of the skin and of all parts on it."""
        colours = paint(spec, tubes, verts, tris)
        for bone, (part_verts, part_tris, part_colours) in loose_parts(spec, BVHTree.FromPolygons(verts.tolist(), tris.tolist()), far):
            tris = np.vstack([tris, part_tris + len(verts)])
            verts = np.vstack([verts, part_verts])
            rigid = np.zeros((len(part_verts), len(names)))
            rigid[:, names.index(bone)] = 1
            weights = np.vstack([weights, rigid])
            colours = np.vstack([colours, part_colours])
        light = vertex_light(verts, tris, reach=.3 * verts[:, 2].max())
        return upright(verts[tris]), colours * light[tris].mean(1, keepdims=True), joints_of(weights, tris)

    glb = Glb()
    speeds = {}                                              # metres per second at which the feet don't slide
    for clip, move in (("walk", spec["walk"]), ("trot", trot_of(spec) or {}), ("run", spec["run"])):
        if "reach" in move:
            duty = GAITS[move.get("style", clip)]["duty"]
            speeds[clip + "_speed"] = round(move["reach"] / duty / move["frames"] * FPS, 3)
    glb.node("Rig", extras=speeds)
    for joint, (parent, head, _) in bones.items():
        hidden = [HIDDEN] * 3 if joint in ("wing_l_1", "wing_r_1") else None
        glb.node(joint, parent or "Rig", upright(head), size=hidden)
    # At this distance the animal is about 40 pixels high, and the coarse skin is good enough.
    change, counts = round(24 * max(node[2] + node[3] for node in spec["torso"])), []
    for node, parts in skins.items():
        places, colours, joints = assemble(*parts, far=node == "Far")
        glb.node(node, "Rig", mesh=glb.mesh(node, places, colours, "fur", joints=joints),
                 extras={"seen_up_to": change} if node == "Body" else {"seen_from": .98 * change})
        glb.skin(node, names)
        counts.append(len(places))

    for organ, (bone, centre, size) in spec["organs"].items():
        v, t, _ = blob((0, 0, 0), size, "#ffffff", rings=6, sides=10)
        mesh = glb.mesh(organ, upright(v[t]), [ORGANS[organ]] * len(t), "Organ")
        glb.node(organ, bone, (centre[1], centre[2], centre[0]), mesh=mesh)
    v, t, colour = backbone(spec, tubes)                     # bends with the skin
    follows = bone_weights(v, t, {"torso": tubes["torso"]}, bones, spec["blend"] * .45)
    glb.node("Backbone", "Rig", mesh=glb.mesh("Backbone", upright(v[t]), colour, "plain", joints=joints_of(follows, t)))
    glb.skin("Backbone", names)
    # The hit zone for the head: the convex hull of the head's skin and of the brain. The game never draws it.
    _, brain, size = spec["organs"]["Brain"]
    v, t = convex_hull(np.vstack([skin[tube_distance(skin, tubes["head"])[0] < spec["blend"] * .2], blob(brain, np.multiply(size, 1.12), "#ffffff")[0]]))
    middle = v.mean(0)
    glb.node("Head", "skull", upright(middle), mesh=glb.hull("Head", upright(v - middle), t))

    horns = [part[0] for part in headgear(spec)]
    horns = np.vstack([p * side for p in horns for side in ((1, 1, 1), (-1, 1, 1))]) if horns else np.zeros((0, 3))
    bake(glb, Mover(spec, tubes, bones, skin, skin_weights, horns))
    glb.write(path)
    return f"{counts[0]} triangles, {counts[1]} from afar, {glb.triangles() - sum(counts)} inside, {len(bones)} joints"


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
