"""Makes an animal of species.py: a closed skin on joints, its organs and head zone, and its clips.

The body is a smooth union of tapered tubes; the same tubes give joints, bone weights and fur colours. Inside this
script x is to the animal's left, -y forwards, z up, the ground at z = 0.
"""
import math
from types import SimpleNamespace

import bmesh
import bpy
import numpy as np
from mathutils import Matrix, Vector
from mathutils.bvhtree import BVHTree

from glb import FPS, Glb
from looks import ramp, rgb
from shade import vertex_light
from species import SPECIES

FAR = 420        # triangles of the skin as seen from afar
HIDDEN = .001    # joint scale that makes the open wings of a standing bird vanish

# Landing moment of each foot as a fraction of the cycle, and the share of the cycle it stands.
GAITS = {
    "walk":   dict(duty=.62, hindleg_l=.00, foreleg_l=.25, hindleg_r=.50, foreleg_r=.75),
    "trot":   dict(duty=.45, hindleg_l=.00, foreleg_l=.50, hindleg_r=.50, foreleg_r=.00),
    "fast_trot": dict(duty=.32, hindleg_l=.00, foreleg_l=.50, hindleg_r=.50, foreleg_r=.00),
    "gallop": dict(duty=.20, hindleg_l=.00, foreleg_l=.42, hindleg_r=.10, foreleg_r=.54),
}
LEGS = ("foreleg_l", "foreleg_r", "hindleg_l", "hindleg_r")


# ---------------------------------------------------------------------------------------------
# Surface: smooth union of elliptical tubes on a grid, surface nets, decimation
# ---------------------------------------------------------------------------------------------
def to_xyz(nodes):
    return np.array([(x, -f, z, h, w) for f, x, z, h, w in nodes], float)


def mirrored(nodes):
    return [(f, -x, *rest) for f, x, *rest in nodes]


def tubes_of(spec):
    """Every tube by name; legs, cheek ruffs and folded wings twice."""
    tubes = {k: to_xyz(spec[k]) for k in ("torso", "neck", "head", "tail")}
    for pair in ("foreleg", "hindleg", "ruff", "fold"):
        if pair in spec:
            tubes[pair + "_l"], tubes[pair + "_r"] = to_xyz(spec[pair]), to_xyz(mirrored(spec[pair]))
    return tubes


def refine(nodes, steps=5):
    """Catmull-Rom through the nodes; last column is the position along the tube, 0 to 1."""
    n = np.column_stack([nodes, np.linspace(0, 1, len(nodes))])
    p = np.vstack([2 * n[0] - n[1], n, 2 * n[-1] - n[-2]])
    out = []
    for a, b, c, d in zip(p, p[1:], p[2:], p[3:]):
        for s in np.arange(steps) / steps:
            out.append(.5 * (2 * b + (c - a) * s + (2 * a - 5 * b + 4 * c - d) * s**2 + (3 * b - a - 3 * c + d) * s**3))
    return np.array(out + [n[-1]])


def piece_distance(points, a, b):
    """Distance of points to one straight piece with elliptical ends, and the position along the tube."""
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
    """For loose points: distance to the tube and position along it."""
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
    """Signed distance on the grid; each tube only touches the cells near it."""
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
    for name, nodes in tubes.items():        # limbs melt into the body, never into each other
        if name not in ("torso", "neck", "head"):
            whole = np.minimum(whole, smooth_union(core, on_grid(nodes), blend))
    return whole


def surface_nets(field, origin, step):
    """Quads around the zero level: one vertex per crossed cell, one quad per crossed grid edge."""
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
    """The closed body surface once for each count of triangles: arrays of vertices and triangles."""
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

    # The group holds the collapse back: strongly on the head, where the scope looks, and a little
    # everywhere, which keeps triangles even instead of long and thin.
    share, _ = tube_shares(verts, tubes, step)
    keep = .06 + sum(share[k] * v for k, v in {"head": .6, **spec.get("detail", {})}.items())
    group = ob.vertex_groups.new(name="coarse")
    for level in np.unique(keep.round(2)):
        group.add(np.flatnonzero(keep.round(2) == level).tolist(), 1 - min(level, .9), "REPLACE")
    mod = ob.modifiers.new("Decimate", "DECIMATE")
    mod.vertex_group, mod.vertex_group_factor = "coarse", .03
    mod.use_collapse_triangulate = True              # use_symmetry stays off: it folds triangles over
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
    """A cupped leaf: ridge behind, hollow in front."""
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
    """Antler or horn piece: nodes are (f, x, z, radius)."""
    p = np.array([(x, -f, z) for f, x, z, _ in nodes])
    verts, tris = [], []
    for i, node in enumerate(nodes):
        axis = p[min(i + 1, len(p) - 1)] - p[max(i - 1, 0)]
        axis /= np.linalg.norm(axis)
        u = np.cross(axis, (0.3, 1, 0.2))
        u /= np.linalg.norm(u)
        v = np.cross(axis, u)
        verts += [p[i] + node[3] * (u * math.cos(a) + v * math.sin(a)) for a in np.arange(sides) * 2 * math.pi / sides]
    for r in range(len(nodes) - 1):
        for s in range(sides):
            n, a, b = (s + 1) % sides, r * sides, (r + 1) * sides
            tris += [(a + s, a + n, b + n), (a + s, b + n, b + s)]
    last = (len(nodes) - 1) * sides
    tris += [(last, last + s, last + s + 1) for s in range(1, sides - 1)]
    return np.array(verts), np.array(tris), [rgb(colour)] * len(tris)


def plate(outline, colour, thick=.02):
    """Flat star-shaped piece, such as a moose's palm: (f, x, z) around its edge."""
    p = np.array([(x, -f, z) for f, x, z in outline])
    n = len(p)
    normal = sum(np.cross(p[i] - p.mean(0), p[(i + 1) % n] - p.mean(0)) for i in range(n))
    normal *= thick / np.linalg.norm(normal)
    verts = np.vstack([p, p.mean(0) + normal, p.mean(0) - normal])
    tris = [t for i in range(n) for t in ((i, (i + 1) % n, n), ((i + 1) % n, i, n + 1))]
    return verts, np.array(tris), [rgb(colour)] * len(tris)


def flipped(part):
    """The same part on the other side of the body."""
    verts, tris, colours = part
    return verts * (-1, 1, 1), tris[:, ::-1], colours


def headgear(spec, sides=5):
    """Horns, antlers, tusks and beards of the left side."""
    return [tube(nodes, colour, sides) for colour, nodes in spec.get("spikes", [])] + [plate(outline, colour) for colour, outline in spec.get("plates", [])]


def loose_parts(spec, skin, far=False):
    """Everything that is not skin, as (bone, part); eyes, mouth and nose are set on the surface by a ray.
    far: only what makes the outline."""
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
        left.append(("skull", ear(**spec["ears"])))
    if "mouth" in spec and not far:
        left.append(("skull", tube([(f, side(f, z, .08 * s), z, .3 * s) for f, z in spec["mouth"]], "#2a211c", 3)))
    if "wings" in spec:
        w = spec["wings"]
        (f, x, z), c, s = w["at"], math.cos(math.radians(w["tilt"])), math.sin(math.radians(w["tilt"]))
        left += [(f"wing_l_{i}", plate([(f + a * c, x + out, z + a * s) for a, out in outline], colour, w["thick"]))
                 for i, colour, outline in w["feathers"]]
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
    """Bones as name: (parent, head, tail); order is parents first. 'body' turns the whole animal."""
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
    if "wings" in spec:
        (f, x, z), wrist = spec["wings"]["at"], spec["wings"]["wrist"]
        for side, sign in (("l", 1), ("r", -1)):
            a, b = np.array((x * sign, -f, z)), np.array(((x + wrist) * sign, -f, z))
            bones[f"wing_{side}_1"], bones[f"wing_{side}_2"] = ("chest", a, b), (f"wing_{side}_1", b, b + (b - a))
    return bones


# The bones that may move the skin of each tube.
BONES_OF = {"torso": ("pelvis", "spine", "chest"), "neck": ("chest", "neck_1", "neck_2"), "head": ("neck_2", "skull"),
            "tail": ("tail_1", "tail_2", "tail_3"), **{leg: tuple(f"{leg}_{i}" for i in (1, 2, 3, 4)) for leg in LEGS},
            "ruff_l": ("skull",), "ruff_r": ("skull",), "fold_l": ("chest",), "fold_r": ("chest",)}


def tube_shares(points, tubes, softness):
    """How much each point belongs to each tube (sums to 1), and its position along each."""
    found = {k: tube_distance(points, v) for k, v in tubes.items()}
    d = np.array([f[0] for f in found.values()])
    share = np.exp(-(d - d.min(0)) / softness)
    return dict(zip(found, share / share.sum(0))), {k: f[1] for k, f in found.items()}


def bone_weights(verts, tris, tubes, bones, softness):
    """Share of the tube times nearness to the tube's bones, evened out over the mesh; 4 bones a vertex."""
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
def paint(spec, tubes, verts, tris):
    """One colour a triangle: the fur, then the layers of the table, then a little variation."""
    corners = verts[tris]
    centre = corners.mean(1)
    normal = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
    normal /= np.maximum(np.linalg.norm(normal, axis=1, keepdims=True), 1e-12)
    share, along = tube_shares(centre, tubes, spec["blend"] / 4)
    none = np.zeros(len(tris))
    share, along = ({**dict.fromkeys(BONES_OF, none), **d} for d in (share, along))
    legs = np.array([share[leg] for leg in LEGS])
    limb = np.choose(legs.argmax(0), [along[leg] for leg in LEGS])
    s = SimpleNamespace(
        f=-centre[:, 1], x=centre[:, 0], z=centre[:, 2], up=normal[:, 2],
        along=np.where(share["tail"] > .5, along["tail"], limb),
        torso=share["torso"], neck=share["neck"], tail=share["tail"], head=share["head"] + share["ruff_l"] + share["ruff_r"],
        foreleg=legs[:2].sum(0), hindleg=legs[2:].sum(0), fold=share["fold_l"] + share["fold_r"])
    colour = np.tile(rgb(spec["fur"]), (len(tris), 1))
    for tint, amount in spec["paint"]:
        a = np.clip(amount(s), 0, 1)[:, None]
        colour = colour * (1 - a) + rgb(tint) * a
    return colour * np.random.default_rng(7).uniform(.972, 1.028, (len(tris), 1))


# ---------------------------------------------------------------------------------------------
# Motion: a pose is {bone: (pitch, roll, yaw) in degrees}, turns about the model's own x, y, z axes.
# Positive pitch puts the nose down and a foot back; positive yaw looks left; +90 roll lies on the left side.
# ---------------------------------------------------------------------------------------------
def pitch_of(v):
    """Angle of a (forward, up) direction, growing with positive pitch."""
    return math.atan2(-v[1], v[0])


def trot_of(spec):
    """Four-legged animals trot with steps a little longer and much quicker than their walk."""
    walk = spec["walk"]
    return dict(frames=round(.54 * walk["frames"]), reach=1.04 * walk["reach"], lift=1.25 * walk["lift"]) if "foreleg" in spec else None


class Mover:
    """verts, weights: the skin; horns: corners of what stands off the head, which may not sink into the ground."""

    def __init__(self, spec, tubes, bones, verts, weights, horns):
        self.spec, self.bones, self.verts, self.weights, self.horns = spec, bones, verts, weights, horns
        self.pads = {leg: tubes[leg][[2, 4], 3] for leg in LEGS if leg in tubes}                 # half as thick as elbow|knee, wrist|hock
        self.joints = {leg: tubes[leg][[0, 2, 4, 6, 7], 1:3] * (-1, 1) for leg in LEGS if leg in tubes}   # (forward, up)
        self.height = tubes["torso"][5, 2] + tubes["torso"][5, 3]
        self.worst_slip = 0.0
        self.eat_depth = None
        self.rests, self.corpses = {}, {}

    def turn(self, pose, bone):
        p, r, y = (math.radians(a) for a in pose.get(bone, (0, 0, 0)))
        return Matrix.Rotation(y, 4, "Z") @ Matrix.Rotation(r, 4, "Y") @ Matrix.Rotation(p, 4, "X")

    def matrices(self, pose):
        """How each bone moves the skin, as 4x4 matrices."""
        out = {}
        for name, (parent, head, _) in self.bones.items():
            shift = Vector(head) + (Vector(pose.get("shift", (0, 0, 0))) if parent is None else Vector())
            size = pose.get("wings", HIDDEN) if name in ("wing_l_1", "wing_r_1") else 1
            m = Matrix.Translation(shift) @ self.turn(pose, name) @ Matrix.Scale(size, 4) @ Matrix.Translation(-Vector(head))
            out[name] = out[parent] @ m if parent else m
        return out

    def plant(self, pose, feet):
        """Turns the leg joints so that each ball of the foot lands at its (forward, up) place."""
        moved = self.matrices(pose)
        for leg, (forward, up, cannon, toe) in feet.items():
            j = self.joints[leg]
            m = moved["chest" if leg.startswith("fore") else "pelvis"]
            hip = m @ Vector((0, -j[0][0], j[0][1]))
            hip = np.array((-hip.y, hip.z))
            ahead = m.to_3x3() @ Vector((0, -1, 0))
            lean = pitch_of((-ahead.y, ahead.z))
            cannon, toe = math.radians(cannon), math.radians(toe)
            c, s = math.cos(cannon), math.sin(cannon)
            low = j[3] - j[2]
            ball = j[3] + (forward, up)
            hock = ball - (low[0] * c + low[1] * s, -low[0] * s + low[1] * c)
            a, b = np.linalg.norm(j[1] - j[0]), np.linalg.norm(j[2] - j[1])
            way = hock - hip
            far = np.linalg.norm(way)
            near = min(max(far, abs(a - b) + 1e-4), (a + b) * .999)
            self.worst_slip = max(self.worst_slip, abs(far - near))
            bend = math.acos(max(-1, min(1, (a * a + near * near - b * b) / (2 * a * near))))
            rest = pitch_of(j[1] - j[0]) - pitch_of(j[2] - j[0])
            upper = pitch_of(way) + math.copysign(bend, math.remainder(rest, 2 * math.pi))
            knee = hip + a * np.array((math.cos(upper), -math.sin(upper)))
            lower = pitch_of(hip + way / far * near - knee)
            turns = [upper - pitch_of(j[1] - j[0]), lower - pitch_of(j[2] - j[1]), cannon, toe]
            for i, (now, before) in enumerate(zip(turns, [lean] + turns)):
                pose[f"{leg}_{i + 1}"] = (math.degrees(math.remainder(now - before, 2 * math.pi)), 0, 0)
        return pose

    def stand(self, pose):
        return self.plant(pose, {leg: (0, 0, 0, 0) for leg in self.joints})

    def lowest(self, pose, bones=None):
        """Lowest skinned vertex, of all or of those that follow the given bones."""
        m = self.matrices(pose)
        rows = np.array([np.array(m[b])[2] for b in self.bones])
        z = ((self.weights @ rows) * np.column_stack([self.verts, np.ones(len(self.verts))])).sum(1)
        if bones:
            follows = self.weights[:, [list(self.bones).index(b) for b in bones]].sum(1)
            z = z[follows > .6 * follows.max()]
        return z.min()

    # --- the clips; t runs from 0 to 1 ---------------------------------------------------------
    def gait(self, t, kind, move):
        g, reach, lift = GAITS[kind], move["reach"], move["lift"]
        wave = lambda turns, at=0: math.sin(2 * math.pi * (turns * t - at))
        if kind == "gallop":
            h = self.height
            pose = {"shift": (0, 0, -.065 * h + .03 * h * wave(1, .50)), "body": (5 * wave(1, .30), 0, 0),
                    "pelvis": (-13 * wave(1, .62), 0, 0), "chest": (8 * wave(1, .62), 0, 0),
                    "neck_1": (8 - 8 * wave(1, .40), 0, 0), "skull": (-8, 0, 0),
                    "tail_1": ((24 + 8 * wave(1)) * self.spec.get("tail_up", 1), 0, 0), "tail_2": (10, 0, 0)}
        else:
            pose = {"shift": (0, 0, (-.035 + .006 * wave(2, .1)) * self.height), "spine": (0, 0, 2 * wave(1)),
                    "neck_1": (6 + 2.5 * wave(2, .15), 0, -2 * wave(1)), "skull": (-4, 0, 0),
                    "tail_1": (0, 0, 7 * wave(1)), "tail_2": (0, 0, 6 * wave(1, .1))}
        feet = {}
        for leg in self.joints:
            p, duty = (t - g[leg]) % 1, g["duty"]
            fore = leg.startswith("fore")
            fold = (70 if fore else 45) * (1.15 if kind == "gallop" else .8)
            if p < duty:                                     # standing: straight back at ground speed
                s = p / duty
                feet[leg] = (reach * (.5 - s), 0, -14 + 40 * s * s, 22 * ramp(s, .7, 1))
            else:                                            # swinging: folded, then reaching forward
                s = (p - duty) / (1 - duty)
                ease = float(ramp(s, 0, 1))
                cannon = 26 + (fold - 26) * float(ramp(s, 0, .35)) - (fold + 14) * float(ramp(s, .4, 1))
                hump = math.sin(math.pi * s)
                feet[leg] = (reach * (ease - .5), lift * max(hump, 0) ** 1.2, cannon, cannon * .9 * (1 - s) + 8 * hump)
        return self.plant(pose, feet)

    def fly(self, t, move):
        """Birds only: body level, legs trailing, wings beating; the path gives the height."""
        beat, tilt = math.sin(2 * math.pi * t), self.spec["wings"]["tilt"]
        pose = {"wings": 1, "shift": (0, 0, -.03 * self.height * beat), "body": (tilt, 0, 0),
                "neck_1": (.2 * tilt, 0, 0), "neck_2": (-.5 * tilt, 0, 0), "skull": (-.7 * tilt, 0, 0)}
        for side, sign in (("l", -1), ("r", 1)):
            pose[f"wing_{side}_1"] = (0, sign * (8 + move["flap"] * beat), 0)
            pose[f"wing_{side}_2"] = (0, sign * .7 * move["flap"] * math.sin(2 * math.pi * t - 1.1), 0)
            for i, a in enumerate((30, 40, 10, 30)):
                pose[f"hindleg_{side}_{i + 1}"] = (a, 0, 0)
        return pose

    def idle(self, t):
        a = math.sin(2 * math.pi * t)
        return self.stand({"shift": (0, 0, -.004 * self.height * (1 + a)), "chest": (.8 * a, 0, 0), "neck_1": (-1.5 * a, 0, 0),
                           "skull": (1.2 * a, 0, 3 * math.sin(4 * math.pi * t)),
                           "tail_1": (0, 0, 5 * a), "tail_2": (0, 0, 6 * math.sin(2 * math.pi * t - .8))})

    def look_around(self, t):
        turn = float(ramp(t, .05, .2) - 2 * ramp(t, .4, .6) + ramp(t, .85, .97))
        return self.stand({"neck_1": (-5 * abs(turn), 0, 22 * turn), "neck_2": (0, 0, 22 * turn),
                           "skull": (-3 * abs(turn), 0, 24 * turn)})

    def grazing(self, depth):
        """Head down; the shoulders sink too, or a short neck would curl under the chest."""
        return self.stand({"shift": (0, 0, -.09 * self.height * depth), "body": (9 * depth, 0, 0), "chest": (10 * depth, 0, 0),
                           "neck_1": (42 * depth, 0, 0), "neck_2": (16 * depth, 0, 0), "skull": (-14 * depth, 0, 0)})

    def eat(self, t):
        if self.eat_depth is None:                           # how far down brings the nose to the ground
            lo, hi, wanted = 0.0, 1.6, self.spec.get("eat_height", .015)
            for _ in range(14):
                mid = (lo + hi) / 2
                lo, hi = (mid, hi) if self.lowest(self.grazing(mid), ["skull"]) > wanted else (lo, mid)
            self.eat_depth = lo
        pose = self.grazing(self.eat_depth * float(ramp(t, 0, .2) - ramp(t, .82, 1)))
        chew = math.sin(2 * math.pi * 8 * t) * float(ramp(t, .2, .25) - ramp(t, .75, .8))
        search = math.sin(4 * math.pi * t) * float(ramp(t, .2, .3) - ramp(t, .7, .8))
        pose["skull"] = (pose["skull"][0] - 2.5 * float(ramp(t, 0, .2) - ramp(t, .82, 1)) - 2.5 * chew, 0, 5 * search)
        return pose

    def flinch(self, t, at_head):
        k = float(ramp(t, 0, .18) - ramp(t, .3, 1))
        h = k * self.height
        if at_head:
            pose = {"shift": (0, .05 * h, -.05 * h), "neck_1": (-22 * k, 0, 14 * k), "neck_2": (-10 * k, 0, 10 * k),
                    "skull": (16 * k, 8 * k, 12 * k)}
        else:
            pose = {"shift": (0, -.04 * h, -.10 * h), "body": (-7 * k, 0, 0), "pelvis": (-10 * k, 0, 8 * k),
                    "neck_1": (-14 * k, 0, -10 * k), "tail_1": (-20 * k, 0, 0)}
            self.clear(pose, "tail_1", 0, 1, ["tail_2", "tail_3"])
        return self.stand(pose)

    # --- sitting and lying: a rest is (pose, feet), feet as `plant` takes them ------------------
    def fold(self, pose, leg, kneel):
        """The leg as it lies on the ground under a body that stands as in the pose."""
        j, (thick, pad) = self.joints[leg], self.pads[leg]
        m = self.matrices(pose)["chest" if leg.startswith("fore") else "pelvis"]
        top = m @ Vector((0, -j[0][0], j[0][1]))
        top, (a, b) = np.array((-top.y, top.z)), (np.linalg.norm(j[1] - j[0]), np.linalg.norm(j[2] - j[1]))
        if leg.startswith("fore"):                           # elbow on the ground, forearm ahead; hoofed animals kneel
            drop = min(max(top[1] - .8 * thick, 0), .98 * a)
            knee = top + (-math.sqrt(a * a - drop * drop), -drop)
            low = knee + (math.sqrt(max(b * b - (knee[1] - pad) ** 2, 0)), pad - knee[1])
            flat = 174 if kneel else 4
        else:                                                # knee ahead, hock beside the rump, foot ahead
            up = math.radians(28 if pose.get("body", (0,))[0] < -20 else 4)
            knee = top + a * np.array((math.cos(up), math.sin(up)))
            low = knee + (-math.sqrt(max(b * b - (knee[1] - pad) ** 2, 0)), pad - knee[1])
            flat = 4
        cannon = math.radians(flat) - pitch_of(j[3] - j[2])
        c, s, (f, z) = math.cos(cannon), math.sin(cannon), j[3] - j[2]
        ball = low + (f * c + z * s, -f * s + z * c)
        cannon = math.degrees(cannon)
        return (*(ball - j[3]), cannon, cannon * (.8 if kneel else 0))

    def rest(self, how):
        """"Stand", "Sit" or "Lie". What doesn't sit on its haunches sits like a deer: on its chest, with the head up."""
        if how not in self.rests:
            if how == "Stand":
                self.rests[how] = {}, {leg: (0, 0, 0, 0) for leg in self.joints}
            else:
                haunches = how == "Sit" and self.spec.get("sits")
                for floor in np.arange(0, .12, .015) * self.height:                     # thick thighs hold the body up
                    pose = self.on_haunches(floor) if haunches else self.on_chest(floor, how == "Lie")
                    feet = {leg: (0, 0, 0, 0) if haunches and leg.startswith("fore") else self.fold(pose, leg, self.spec.get("hoofed"))
                            for leg in self.joints}
                    if self.lowest(self.plant(dict(pose), feet), [leg + "_1" for leg in feet if leg.startswith("hind")]) > -.02 * self.height:
                        break
                self.rests[how] = pose, feet
        return self.rests[how]

    def on_haunches(self, floor):
        """Leans back about the shoulders until the rump touches the ground."""
        at = Vector((0, *(self.joints["foreleg_l"][0] * (-1, 1))))

        def lean(angle):
            pose = {"body": (-angle, 0, 0), "pelvis": (-14, 0, 0), "neck_1": (.30 * angle, 0, 0), "neck_2": (.25 * angle, 0, 0),
                    "skull": (.40 * angle, 0, 0)}
            shift = at - self.matrices(pose)["chest"] @ at
            return {**pose, "shift": (0, shift.y + .06 * self.height, shift.z - .01 * self.height)}

        lo, hi = 10.0, 75.0
        for _ in range(12):
            mid = (lo + hi) / 2
            lo, hi = (mid, hi) if self.lowest(lean(mid), ["pelvis"]) > floor else (lo, mid)
        return self.clear(lean(lo), "tail_1", 0, 1, ["tail_2", "tail_3"])

    def on_chest(self, floor, asleep):
        """Chest and belly on the ground; asleep: with the chin there, too."""
        pose, lo, hi = {}, -25.0, 45.0
        for _ in range(12):
            pose = {"body": ((lo + hi) / 2, 0, 0)}
            lo, hi = (lo, pose["body"][0]) if self.lowest(pose, ["chest"]) < self.lowest(pose, ["pelvis"]) else (pose["body"][0], hi)
        pose["shift"] = (0, 0, floor - self.lowest(pose, ["pelvis", "spine", "chest"]) - .015 * self.height)
        self.clear(pose, "tail_1", 0, 1, ["tail_2", "tail_3"])
        if asleep:
            lo, hi = 0.0, 1.0
            for _ in range(12):
                mid = (lo + hi) / 2
                pose.update(neck_1=(62 * mid, 0, 14 * mid), neck_2=(10 * mid, 0, 12 * mid), skull=(-52 * mid, 0, 0))
                lo, hi = (mid, hi) if self.lowest(pose, ["skull"]) > .01 * self.height else (lo, mid)
        elif len(self.horns):                                # a beard hangs clear of the ground
            for angle in range(0, 40, 4):
                pose["neck_1"] = (-angle, 0, 0)
                m = np.array(self.matrices(pose)["skull"])
                if (self.horns @ m[2, :3] + m[2, 3]).min() > 0:
                    break
        return pose

    def clear(self, pose, bone, axis, sign, followers, floor=0.0, most=170):
        """Turns a bone about one axis, only as far as it must, until what follows it is above the floor."""
        start = pose.get(bone, (0, 0, 0))

        def turn(angle):
            pose[bone] = tuple(a + (sign * angle if i == axis else 0) for i, a in enumerate(start))
            return self.lowest(pose, followers) >= floor

        if not turn(0):
            lo, hi = 0.0, next((a for a in range(8, most, 8) if turn(a)), most)
            for _ in range(7):
                mid = (lo + hi) / 2
                lo, hi = (lo, mid) if turn(mid) else (mid, hi)
            turn(hi)
        return pose

    def between(self, here, there, k, tip=0.0):
        """On the way from one rest to another; tip: degrees that the chest goes down before the rump."""
        (a, feet_a), (b, feet_b) = self.rest(here), self.rest(there)
        mix = lambda p, q: tuple(x + (y - x) * k for x, y in zip(p, q))
        still = (0, 0, 0)
        pose = {bone: mix(a.get(bone, still), b.get(bone, still)) for bone in {**a, **b}}
        pose["body"] = (pose.get("body", still)[0] + tip * math.sin(math.pi * k), 0, 0)
        self.clear(pose, "tail_1", 0, 1, ["tail_2", "tail_3"])
        return self.plant(pose, {leg: mix(feet_a[leg], feet_b[leg]) for leg in self.joints})

    def change(self, here, there):
        """Hoofed animals go down on their knees first and get up with the rump first; others sit on the way."""
        tip = 9 if self.spec.get("hoofed") else -9
        return lambda t: self.between(here, there, float(ramp(t, .04, .96)), tip if "Stand" in (here, there) else 0)

    def idle_at(self, how):
        def at(t):
            a, awake = math.sin(4 * math.pi * t), .35 if how == "Lie" else 1
            turn = awake * float(ramp(t, .10, .22) - 2 * ramp(t, .42, .58) + ramp(t, .80, .92))
            pose = self.between(how, how, 0)
            for bone, more in dict(chest=(.8 * a, 0, 0), neck_1=(-1.2 * a, 0, 16 * turn), neck_2=(0, 0, 14 * turn), skull=(.6 * a, 0, 16 * turn)).items():
                pose[bone] = tuple(np.add(pose.get(bone, (0, 0, 0)), more))
            return pose
        return at

    def flinch_at(self, how):
        def at(t):
            k = float(ramp(t, 0, .18) - ramp(t, .3, 1))
            pose = self.between(how, how, 0)
            for bone, more in dict(neck_1=(-20 * k, 0, 14 * k), neck_2=(-10 * k, 0, 10 * k), skull=(14 * k, 8 * k, 12 * k)).items():
                pose[bone] = tuple(np.add(pose.get(bone, (0, 0, 0)), more))
            return pose
        return at

    # --- death -------------------------------------------------------------------------------
    def corpse(self, side):
        """Flat on one side (1 left, -1 right), each limb lowered until it touches the ground."""
        up = "r" if side > 0 else "l"
        pose = {"body": (0, 90 * side, 0), "tail_1": (-15, 0, 0), "skull": (12, 0, 0), "neck_1": (10, 0, 0)}
        for leg in self.joints:
            for i, a in enumerate((14, -18, 30) if leg.startswith("fore") else (-8, 14, 10)):
                pose[f"{leg}_{i + 1}"] = (a, 0, 0)
        floor = self.lowest(pose, ["spine", "chest", "pelvis"])
        drops = [("neck_1", 2, ["skull", "neck_2"], side), ("tail_1", 2, ["tail_2", "tail_3"], -side)]
        drops += [(leg + "_1", 1, [leg + "_3", leg + "_4"], -side) for leg in self.joints if leg.endswith(up)]
        for bone, axis, followers, sign in drops:
            lo, hi = -15.0, 50.0
            start = pose.get(bone, (0, 0, 0))
            for _ in range(12):
                mid = (lo + hi) / 2
                pose[bone] = tuple(start[i] + (sign * mid if i == axis else 0) for i in range(3))
                lo, hi = (mid, hi) if self.lowest(pose, followers) > floor else (lo, mid)
        pose["shift"] = (0, 0, -self.lowest(pose, [b for b in self.bones if not b.startswith("tail")]))
        return self.prop(pose, side)

    def prop(self, pose, side):
        """Horns and antlers hold the head up: it turns until they lie on the ground."""
        if len(self.horns):
            start = {bone: pose.get(bone, (0, 0, 0)) for bone in ("neck_1", "neck_2", "skull")}
            for angle in range(0, 32, 2):
                for bone, (p, r, y) in start.items():
                    pose[bone] = (p, r - side * angle, y)
                m = np.array(self.matrices(pose)["skull"])
                if (self.horns @ m[2, :3] + m[2, 3]).min() > -.02 * self.height:
                    break
        return pose

    def death(self, t, at_head, here="Stand"):
        """The legs fold (at_head: all at once, otherwise the hind legs first), then the body rolls onto its side."""
        side = 1 if at_head else -1
        if side not in self.corpses:
            self.corpses[side] = self.corpse(side)
        end = self.corpses[side]
        buckle, fall = (ramp(t, 0, .34), ramp(t, .12, .56)) if at_head else (ramp(t, .03, .45), ramp(t, .30, .72))
        if here != "Stand":
            buckle, fall = 0, ramp(t, .05, .60)
        buckle, fall = float(buckle), float(fall) ** 1.4
        down = self.between(here, "Lie" if here == "Stand" else here, .8 * buckle, 14 if at_head else -16)
        still = (0, 0, 0)
        pose = {b: tuple(a + (e - a) * fall for a, e in zip(down.get(b, still), end.get(b, still))) for b in self.bones}
        bounce = math.sin(math.pi * min(1, max(0, (t - .56) / .2)))
        pose["body"] = (pose["body"][0], pose["body"][1] - 2.5 * side * bounce, 0)
        height = down.get("shift", still)[2] * (1 - fall) + end["shift"][2] * fall
        pose["shift"] = (0, down.get("shift", still)[1] * (1 - fall), max(height, -self.lowest(pose, ["pelvis", "spine", "chest"])))
        for leg in self.joints:                              # legs slide out from under the body
            self.clear(pose, leg + "_1", 1, side, [f"{leg}_{i}" for i in (2, 3, 4)], -.01 * self.height)
        self.clear(pose, "tail_1", 0, 1, ["tail_2", "tail_3"], -.02 * self.height)
        tilt = math.pi / 2 * fall
        for _ in range(100):                                 # hold the head above the ground
            if self.lowest(pose, ["skull"]) > -.004 * self.height:
                break
            p, r, y = pose["neck_1"]
            pose["neck_1"] = (p - math.cos(tilt), r, y - side * math.sin(tilt))
        return pose

    def clips(self):
        """name: (frames, pose at time t). All but the Hit and Death clips loop."""
        walk, run = self.spec["walk"], self.spec["run"]
        trot = trot_of(self.spec)
        return {
            "Idle": (90, self.idle),
            "Walk": (walk["frames"], lambda t: self.gait(t, "walk", walk)),
            **({"Trot": (trot["frames"], lambda t: self.gait(t, "trot", trot))} if trot else {}),
            "Run": (run["frames"], lambda t: self.fly(t, run) if run["style"] == "fly" else self.gait(t, run["style"], run)),
            "Eat": (150, self.eat),
            "LookAround": (120, self.look_around),
            "HitHead": (18, lambda t: self.flinch(t, True)),
            "HitTail": (18, lambda t: self.flinch(t, False)),
            "DeathHead": (48, lambda t: self.death(t, True)),
            "DeathTail": (66, lambda t: self.death(t, False)),
            **{f"{a}To{b}": (36, self.change(a, b)) for a in ("Stand", "Sit", "Lie") for b in ("Stand", "Sit", "Lie") if a != b},
            **{how + "Idle": (150, self.idle_at(how)) for how in ("Sit", "Lie")},
            **{"Hit" + how: (18, self.flinch_at(how)) for how in ("Sit", "Lie")},
            **{"Death" + how: (42, lambda t, how=how: self.death(t, True, how)) for how in ("Sit", "Lie")},
        }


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


def bones_inside(spec, tubes):
    """name: (joint, part): ribs with the spine, skull, jaw."""
    bone, shade, thick = "#ece3cc", "#c9bb9c", .011 * tubes["torso"][5, 2] + .002
    torso = refine(tubes["torso"])[:, :5]
    at = lambda t: np.array([np.interp(t * (len(torso) - 1), range(len(torso)), torso[:, i]) for i in range(5)])

    def inner(t, angle, share=.80):              # a place inside the skin; angle from straight up
        x, y, z, deep, wide = at(t)
        return -y, x + wide * share * math.sin(angle), z + deep * share * math.cos(angle)

    parts = [tube([(*inner(t, 0), thick * 1.7) for t in np.linspace(.10, .93, 9)], shade, 4)]
    for t in np.linspace(.50, .90, 7):
        for side in (1, -1):
            rib = [(*inner(t - .035 * k / 5, side * (.15 + 2.5 * k / 5)), thick * (1.1 - .09 * k)) for k in range(6)]
            parts.append(tube(rib, bone, 3))
    found = {"Ribs": ("chest", join(parts))}
    head = tubes["head"]
    f, z, deep, wide = -head[:, 1], head[:, 2], head[:, 3], head[:, 4]
    _, brain, size = spec["organs"]["Brain"]
    cranium = blob(brain, np.array(size) * (1.28, 1.28, 1.22), bone, rings=6, sides=8)
    snout = tube([(f[i], 0, z[i] + .18 * deep[i], .62 * min(deep[i], wide[i])) for i in range(1, 6)], bone, 6)
    eye_f, eye_z = spec["eyes"]["at"]
    sockets = [blob((eye_f, side * wide[1] * .62, eye_z), [wide[1] * .20] * 3, "#3a3128") for side in (1, -1)]
    found["Skull"] = ("skull", join([cranium, snout, *sockets]))
    found["Jaw"] = ("skull", join([tube([(f[i], side * wide[i] * .42, z[i] - .72 * deep[i], .20 * deep[i]) for i in range(1, 5)], shade, 4) for side in (1, -1)]))
    return found


# ---------------------------------------------------------------------------------------------
# Putting it together
# ---------------------------------------------------------------------------------------------
def upright(points):
    """To the file's axes: x left, y up, z forwards."""
    return np.asarray(points, float)[..., [0, 2, 1]] * (1, 1, -1)


def bake(glb, mover):
    """Each clip as one pose a frame."""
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
        for joint in ("wing_l_1", "wing_r_1"):
            if joint in mover.bones:
                tracks[joint, "scale"] = np.repeat([[pose.get("wings", HIDDEN)] for pose in poses], 3, 1)
        glb.clip(name, tracks)


def make_animal(name, path):
    spec = SPECIES[name]
    tubes = tubes_of(spec)
    bones = skeleton(spec, tubes)
    names = list(bones)
    skins = {node: (*skin, bone_weights(*skin, tubes, bones, spec["blend"] * .45))
             for node, skin in zip(("Body", "Far"), build_skin(spec, tubes, (spec["triangles"], FAR)))}
    skin, _, skin_weights = skins["Body"]

    def dress(verts, tris, weights, far):
        """The skin with all that stands on it: places, colours and joints of its triangles' corners."""
        colours = paint(spec, tubes, verts, tris)
        for bone, (part_verts, part_tris, part_colours) in loose_parts(spec, BVHTree.FromPolygons(verts.tolist(), tris.tolist()), far):
            tris = np.vstack([tris, part_tris + len(verts)])
            verts = np.vstack([verts, part_verts])
            rigid = np.zeros((len(part_verts), len(names)))
            rigid[:, names.index(bone)] = 1
            weights = np.vstack([weights, rigid])
            colours = np.vstack([colours, part_colours])
        light = vertex_light(verts, tris, reach=.3 * verts[:, 2].max())
        order = np.argsort(-weights, 1)[:, :4]
        joints = order[tris], np.take_along_axis(weights, order, 1)[tris]
        return upright(verts[tris]), colours * light[tris].mean(1, keepdims=True), joints

    glb = Glb()
    speeds = {}                                              # metres a second at which the feet do not slide
    for clip, move in (("walk", spec["walk"]), ("trot", trot_of(spec) or {}), ("run", spec["run"])):
        if "reach" in move:
            duty = GAITS[move.get("style", clip)]["duty"]
            speeds[clip + "_speed"] = round(move["reach"] / duty / move["frames"] * FPS, 3)
    glb.node("Rig", extras=speeds)
    for joint, (parent, head, _) in bones.items():
        hidden = [HIDDEN] * 3 if joint in ("wing_l_1", "wing_r_1") else None
        glb.node(joint, parent or "Rig", upright(head), size=hidden)
    # From where a metre is 40 pixels high, the coarse skin does.
    change, counts = round(24 * max(node[2] + node[3] for node in spec["torso"])), []
    for node, parts in skins.items():
        places, colours, joints = dress(*parts, far=node == "Far")
        glb.node(node, "Rig", mesh=glb.mesh(node, places, colours, "fur", joints=joints),
                 extras={"seen_up_to": change} if node == "Body" else {"seen_from": .98 * change})
        glb.skin(node, names)
        counts.append(len(places))

    for organ, (bone, centre, size) in spec["organs"].items():
        v, t, _ = blob((0, 0, 0), size, "#ffffff", rings=6, sides=10)
        mesh = glb.mesh(organ, upright(v[t]), [ORGAN] * len(t), "Organ")
        glb.node(organ, bone, (centre[1], centre[2], centre[0]), mesh=mesh)
    for piece, (bone, (v, t, colour)) in bones_inside(spec, tubes).items():
        middle = (v.min(0) + v.max(0)) / 2
        glb.node(piece, bone, upright(middle), mesh=glb.mesh(piece, upright((v - middle)[t]), colour, "plain"))
    # Head zone, for shots only: the hull of the skin around the head. The game never draws it.
    v, t = convex_hull(skin[tube_distance(skin, tubes["head"])[0] < spec["blend"] * .2])
    middle = v.mean(0)
    glb.node("Head", "skull", upright(middle), mesh=glb.hull("Head", upright(v - middle), t))

    horns = [part[0] for part in headgear(spec)]
    horns = np.vstack([p * side for p in horns for side in ((1, 1, 1), (-1, 1, 1))]) if horns else np.zeros((0, 3))
    bake(glb, Mover(spec, tubes, bones, skin, skin_weights, horns))
    glb.write(path)
    return f"{counts[0]} triangles, {counts[1]} from afar, {glb.triangles() - sum(counts)} inside, {len(bones)} joints"


ORGAN = (.77, .26, .22)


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
