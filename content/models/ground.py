"""Makes the model and the lights of a hunting ground from valley.py, lake.py, snow.py or canyon.py.

The hunter never moves, so everything is planned for that one point of view. The ground is triangulated in
polar coordinates around the stand, so that all triangles look equally big, and nothing may grow between the
hunter and an animal's route.

Each material says how the game draws a mesh: ground (lit, casts shadows), leaves
(the same, but sways in the wind), grass (sways too, two-sided, casts no shadow), water, ice, image (a
reflection), sky, Zone (never drawn). Nodes by group:
    land     ground_a..h, water: what animals walk on and bullets hit
    far      ridges and the pines on them
    props    pine_001, rock_001 ...: copies of a few small meshes
    thin     grass, heather, reeds
    mirror   reflections, which lie below the half-transparent surface of still water
    scope    things that only the scope shows
    solid    the shapes of all props near enough to stop a bullet
    sky_<mood>, light_<mood>   one pair for each light
"""
import math

import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree
from mathutils.geometry import delaunay_2d_cdt

import looks
from glb import Glb
from grounds import GROUNDS
from land import EYE, mix, polar, step
from species import SPECIES
from tables import animals

MAX_DIRECTION = 100                    # degrees from straight ahead; there is no ground beyond

# ------------------------------------------------------------------ small tools

# `make_ground` sets more globals: `here` is the ground that is made, `land` the surface of its mesh, for ray
# casts, and `lines_of_sight` lead from the hunter's eye to the routes.
glb = Glb()
standing = []                # (name, triangles) of everything that can stop a bullet or block the view


def reseed(salt):
    """Restarts the random numbers for one part of the ground, so that adding grass
    doesn't change the mountains."""
    global rng
    rng = np.random.default_rng((here.seed, salt))


def rgb(colour):
    return looks.rgb(colour, here.palette)


SWAY = math.radians(14)      # largest random turn of things that face the stand


class Facets:
    """Triangles with a colour for each corner. They share no vertices, so that every edge looks sharp."""

    def __init__(self):
        self.points, self.colours, self.faces_stand = [], [], False
        self.crowns = []           # of a tree: centre, half size and leaf colour of each crown

    def add(self, points, *colours):
        self.points += list(points)
        self.colours += [np.append(c, 1)[:4] for c in (colours if len(colours) == 3 else colours * 3)]

    def normals(self):
        corners = np.reshape(self.points, (-1, 3, 3))
        flat = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
        return flat / np.maximum(np.linalg.norm(flat, axis=1, keepdims=True), 1e-12)

    def soft_normals(self):
        """Returns normals that are bent towards the sky. Leaves let light through, and a dark bush or crown
        could be mistaken for an animal."""
        return np.repeat(self.normals() * .45 + (0, 0, .55), 3, axis=0)

    def drop_back(self):
        """Removes triangles that can't be seen from the front or slightly above, as the hunter
        never walks around a tree."""
        x, y, z = self.normals().T
        seen = np.repeat(np.abs(x) * math.sin(SWAY) + np.maximum(z, 0) * .4 > y, 3)
        self.points = [p for p, keep in zip(self.points, seen) if keep]
        self.colours = [c for c, keep in zip(self.colours, seen) if keep]
        self.faces_stand = True
        return self

    def mesh(self, name, material, normals=None):
        self.points = np.reshape(self.points, (-1, 3, 3))
        colours = np.reshape(self.colours, (-1, 3, 4))
        if normals is not None:
            normals = axes(np.reshape(normals, (-1, 3, 3)))
        clear = material in ("water", "ice") and here.mirror > 0
        self.name = name
        self.number = glb.mesh(name, axes(self.points), colours, material, normals, double_sided=material == "grass", blended=clear)
        return self


def axes(points):
    """Converts to the file's axes: x left, y up, z forwards."""
    return np.asarray(points, float)[..., [0, 2, 1]] * (-1, 1, 1)


def place(name, group, shape=None, at=(0, 0, 0), turn=0.0, size=(1, 1, 1), extras=None):
    if group not in glb.nodes:
        glb.node(group)
    quaternion = (0, math.sin(turn / 2), 0, math.cos(turn / 2)) if turn else None
    scale = (size[0], size[2], size[1]) if tuple(size) != (1, 1, 1) else None
    glb.node(name, group, axes(at), quaternion, scale, shape and shape.number, extras)
    if group in ("land", "props"):
        c, s = math.cos(turn), math.sin(turn)
        standing.append((name, shape.points * size @ np.array([(c, s, 0), (-s, c, 0), (0, 0, 1)]) + at))


# ------------------------------------------------------------------ ground and water

FACET = 0.55                 # 1 = flat-shaded triangles, 0 = smooth hills
STEEP_WALL = .82             # a cliff is bare rock where the z of its normal is lower
STRETCH = 0.42               # width / length of a triangle; long ones are fine on foreshortened ground
SECTORS = 8                   # meshes, one for each sector, so that the scope only draws one or two


def fineness(radius):
    """Returns the degrees between points: few where animals walk, more near the stand and in the haze."""
    return 9 if radius < here.rail else 2.6 if radius < 42 else 2.0 if radius < 165 else 2.8 if radius < 235 else 4.5


def ground_points():
    """Returns points as (direction, log of distance). Triangles of equal size in this plane look
    equally big from the stand."""
    points, radius, row = [], 1.2, 0
    while radius < 340:
        fine = fineness(radius)
        a = -MAX_DIRECTION + (row % 2) * fine / 2
        while a <= MAX_DIRECTION:
            s = fine if abs(a) < here.sector else max(fine, 7 if abs(a) < 60 else 10)
            along = radius * (1 + rng.uniform(-.3, .3) * math.radians(s) / STRETCH)
            points.append((a + rng.uniform(-.3, .3) * s, math.log(along)))
            a += s
        radius *= 1 + 0.95 * math.radians(fine) / STRETCH
        row += 1
    points = np.array(points)
    x, y = polar(points[:, 0], np.exp(points[:, 1]))
    away, least = here.from_shore(x, y), 1.2 + 0.012 * np.hypot(x, y)
    return points[((away > least) | (away < -4 * least - 5)) & ~here.on_cliff(x, y)]


def forced_edges():
    """Yields lines that become edges of the mesh, so that shores and crests are sharp
    without extra triangles."""
    for shore in here.shores:
        yield np.vstack([shore, shore[:1]])
    for line, *_ in here.crest_lines:
        yield line[:, :2]
    for cliff in here.cliffs:
        for line in cliff:
            yield line[:, :2]


def build_ground():
    """Adds the ground and the water. Returns their surface, on which everything else is placed."""
    points, edges = ground_points(), []
    for line in forced_edges():
        edges += [(len(points) + k, len(points) + k + 1) for k in range(len(line) - 1)]
        points = np.vstack([points, np.stack([np.degrees(np.arctan2(*line.T)), np.log(np.hypot(*line.T))], 1)])
    scale = np.array([math.radians(1) / STRETCH, 1])
    points, _, faces, *_ = delaunay_2d_cdt([Vector(p) for p in points * scale], edges, [], 0, 1e-5)
    points, faces = np.array([tuple(p) for p in points]) / scale, np.array(faces)
    # Removes the long triangles between the ground's near or far edge and the convex hull, which the
    # triangulation fills.
    faces = faces[np.ptp(points[faces, 0], axis=1) < 20]

    x, y = polar(points[:, 0], np.exp(points[:, 1]))
    z = here.height(x, y)
    wet = here.wet(x[faces].mean(1), y[faces].mean(1))
    shore = np.unique(faces[wet])
    z[shore] = here.water_height(x[shore], y[shore])
    p = np.stack([x, y, z], 1)

    soft = np.stack([here.height(x - 1, y) - here.height(x + 1, y), here.height(x, y - 1) - here.height(x, y + 1), np.full(len(x), 2.0)], 1)
    soft /= np.linalg.norm(soft, axis=1)[:, None]
    colour = here.colour(x, y, np.hypot(soft[:, 0], soft[:, 1]))
    water, pieces = Facets(), [(Facets(), []) for _ in range(SECTORS)]
    walls = wall_normals(p[faces]) if here.pillars < 1 else {}
    for number, (f, is_wet) in enumerate(zip(faces, wet)):
        middle = p[f].mean(0)
        if is_wet:  # far water reflects the bright horizon, near water the darker sky above
            far = np.hypot(*p[f, :2].T) if here.mirror else np.full(3, math.hypot(*middle[:2]))
            tones = [mix(rgb("water_near"), rgb("water"), step(50, 190, r)) for r in far]
            if here.frozen:             # snow drifts have sharp edges
                cover = float(here.water_plants(*middle[:2]))
                water.add(p[f], np.append(mix(tones[0], rgb("cover"), cover) * rng.uniform(.96, 1.03), mix(1 - here.mirror, 1, cover)))
            elif here.mirror:           # the flatter the viewing angle, the more of the sky is reflected
                cover = here.water_plants(*p[f, :2].T)
                water.add(p[f], *(np.append(mix(tone, rgb("cover"), c), mix(1 - here.mirror * step(-10, 90, r), 1, c))
                                  for tone, r, c in zip(tones, far, cover)))
            else:
                water.add(p[f], tones[0] * rng.uniform(.88, 1))
            continue
        share = (math.degrees(math.atan2(*middle[:2])) + MAX_DIRECTION) / (2 * MAX_DIRECTION)
        land, normals = pieces[int(np.clip(share * SECTORS, 0, SECTORS - 1))]
        flat = np.cross(p[f[1]] - p[f[0]], p[f[2]] - p[f[0]])
        flat /= np.linalg.norm(flat)
        steep = flat[2] < (STEEP_WALL if here.on_cliff(*middle[:2]) else here.bare if np.hypot(*middle[:2]) > 45 else min(here.bare, .8))
        bent = mix(soft[f], walls.get(number, flat), 1 if steep else FACET)
        normals += list(bent / np.linalg.norm(bent, axis=1)[:, None])
        if steep and here.layers:
            pieces_of_it = list(layered(p[f]))
            normals += normals[-3:] * (len(pieces_of_it) - 1)
            # Sand covers rock that is less steep.
            share = 1 if here.on_cliff(*middle[:2]) else step(here.bare, here.bare - .12, flat[2])
            for corners, tone in pieces_of_it:
                land.add(corners, mix(colour[f].mean(0), tone, share))
        elif steep:
            dusted = here.frozen and rng.uniform() < .16
            land.add(p[f], mix(mix(rgb("rock"), rgb("rock_dark"), rng.uniform()), rgb("snow"), .5 * dusted))
        else:
            land.add(p[f], *(mix(colour[f], colour[f].mean(0), 0.6) * rng.uniform(.97, 1.03)))
    for k, (land, normals) in enumerate(pieces):
        place(f"ground_{'abcdefgh'[k]}", "land", land.mesh(f"ground_{'abcdefgh'[k]}", "ground", normals))
    place("water", "land", water.mesh("water", "ice" if here.frozen else "water"))
    if here.mirror:
        mirror("mirror_land", np.concatenate([np.reshape(one.points, (-1, 3, 3)) for one, _ in pieces]),
               np.concatenate([np.reshape(one.colours, (-1, 3, 4)) for one, _ in pieces]))
    return BVHTree.FromPolygons(p.tolist(), faces.tolist())


def wall_normals(corners):
    """Returns shading normals for the triangles of rock faces, by triangle number. Each is blended with
    the average normal of the wall around it. Otherwise a low sun would light every other pillar, and the
    wall would look chequered."""
    middles, large = corners.mean(1), np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
    flat = large / np.linalg.norm(large, axis=1)[:, None]
    cliff = (flat[:, 2] < STEEP_WALL) & here.on_cliff(*middles[:, :2].T)
    out = {}
    for i in np.flatnonzero(cliff):
        # Only triangles that face a similar direction.
        wall = large[cliff & (np.linalg.norm(middles - middles[i], axis=1) < 14) & (flat @ flat[i] > .6)].sum(0)
        out[i] = mix(wall / np.linalg.norm(wall), flat[i], here.pillars)
    return out


def layered(triangle):
    """Cuts a triangle of bare rock at the boundaries between layers. Yields the pieces with their colours."""
    pieces, lowest, bright = [np.asarray(triangle)], -np.inf, rng.uniform(.94, 1.05)
    for top, colour in here.layers:
        if lowest < np.max(triangle, 0)[2] and top > np.min(triangle, 0)[2]:
            below = []
            for corners in pieces:
                under, over = cut(corners, top)
                for piece in under:
                    yield piece, rgb(colour) * bright
                below += over
            pieces = below
        lowest = top


def cut(corners, height):
    """Returns the parts of a triangle below and above a height, as two lists of
    triangles with the same winding."""
    under, over = [], []
    for a, b in zip(corners, np.roll(corners, -1, 0)):
        (under if a[2] <= height else over).append(a)
        if (a[2] <= height) != (b[2] <= height):
            edge = mix(a, b, (height - a[2]) / (b[2] - a[2]))
            under.append(edge)
            over.append(edge)
    return [[np.array((part[0], b, c)) for b, c in zip(part[1:], part[2:])] for part in (under, over)]


def mirrored(points):
    return np.asarray(points) * (1, 1, -1) + (0, 0, 2 * here.water_height(0, 0))


def in_water(points):
    """Returns for each mirrored point whether the line of sight to it passes through water."""
    x, y, z = np.asarray(points).T
    level = here.water_height(0, 0)
    share = np.where(z < level, (EYE - level) / (EYE - z), 2)
    return (share < .995) & here.wet(x * share, y * share)


# Grass isn't reflected. Instead, reflected banks are raised by this many metres, so that they hide the feet of
# reflected animals.
GRASS_HEIGHT = .5
# Samples all over a triangle, because often only a strip of a bank is reflected.
SAMPLES = np.array([(a, b, 8 - a - b) for a in range(9) for b in range(9 - a)]) / 8


def mirror(name, corners, colours):
    """Adds the reflection of these triangles, as far as the water can show it. They
    are lit like the originals."""
    level, out, normals = here.water_height(0, 0), Facets(), []
    for points, tones in zip(corners, colours):
        image = mirrored(points + np.outer(points[:, 2] > level + .01, (0, 0, GRASS_HEIGHT)))
        if points[:, 2].max() > level + .2 and in_water(SAMPLES @ image).any():
            up = np.cross(points[1] - points[0], points[2] - points[0])
            out.add(image[::-1], *tones[::-1, :3] * .93)
            normals += [up / max(np.linalg.norm(up), 1e-9)] * 3
    place(name, "mirror", out.mesh(name, "ground" if here.frozen else "image", normals))


def surface(x, y):
    """Returns the height of the ground's triangles, which differs slightly from `here.height`."""
    hit = land.ray_cast(Vector((x, y, 500)), Vector((0, 0, -1)))[0]
    return hit.z if hit else float(here.height(x, y))


# ------------------------------------------------------------------ far ridges

def in_sight(point):
    """Returns whether the point is visible, or nearly so, above the land in front of it."""
    far = math.hypot(point[0], point[1])
    d = np.linspace(40, 330, 40)
    horizon = ((here.height(point[0] / far * d, point[1] / far * d) - EYE) / d).max()
    return (point[2] - EYE) / far > horizon - 0.017


def ridge_rows(distance, peaks, spacing):
    """Returns four lines from a ridge's crest to its foot, and the crest's height in degrees. Spurs and
    gullies alternate, so that the sun lights every other facet."""
    a = np.arange(-MAX_DIRECTION - 5, MAX_DIRECTION + 5, spacing)
    a = np.sort(np.append(a + rng.uniform(-.28, .28, len(a)) * spacing, [p[0] for p in peaks]))
    a = a[np.append(True, np.diff(a) > spacing * 0.4)]
    top = np.max([h * np.maximum(0, 1 - np.abs(a - d) / w) ** 1.1 for d, h, w in peaks], axis=0)
    top = np.maximum(top + rng.uniform(-.5, .5, len(a)) * (0.3 + top * 0.11), 0.4)
    rows = []
    for share, back, fold, shift in ((1, 1, .02, 0), (.62, .90, .06, .5), (.27, .80, .07, 0), (None, .70, 0, 0)):
        spur = np.where(np.arange(len(a)) % 2, 1, -1) * fold * rng.uniform(.3, 1.4, len(a))
        spur *= np.clip(top / 6, .12, 1)         # a low hill has shallow spurs, or its facets would overhang
        r = distance * (back + spur + rng.uniform(-.02, .02, len(a)))
        up = np.full(len(a), -2.5) if share is None else top * (share + rng.uniform(-.1, .1, len(a)) * (share < 1))
        x, y = polar(a + (shift + rng.uniform(-.2, .2, len(a)) * (share != 1)) * spacing, r)
        z = EYE + np.tan(np.radians(up)) * r
        rows.append(np.stack([x, y, np.maximum(z, here.water_height(0, 0)) if here.mirror else z], 1))
    return rows, top


def build_ridges():
    ridges, pines = Facets(), Facets()
    for number, (distance, colour, peaks) in enumerate(here.ridges):
        reseed((here.mountain_seed, number))
        rows, top = ridge_rows(distance, peaks, 5.0 - 0.4 * number)
        for level, (upper, lower) in enumerate(zip(rows, rows[1:])):
            for k in range(len(top) - 1):
                quad = np.array([lower[k], lower[k + 1], upper[k + 1], upper[k]])
                for corners in ((0, 1, 2), (0, 2, 3)) if level == 1 else ((0, 1, 3), (1, 2, 3)):
                    tone = rgb("wood") if colour == "wood" else mix(rgb("rock"), rgb("rock_dark"), rng.uniform())
                    if colour == "rock" and level <= here.snow_down and top[k] > 7:
                        tone = mix(tone, rgb("snow"), here.snowy * rng.uniform(.8, 1.1))
                    if any(in_sight(quad[c]) for c in corners):
                        ridges.add(quad[list(corners)], tone * rng.uniform(.94, 1.06))
        if number == 0:
            plant_ridge(pines, rows, here.ridge_pines)
    if here.mesas:
        build_plain(ridges)
    for number, mesa in enumerate(here.mesas):
        reseed((here.mountain_seed, number, 1))
        build_mesa(ridges, *mesa)
    remove_hidden(ridges)
    place("ridges", "far", ridges.mesh("ridges", "ground"))
    place("far_pines", "far", pines.mesh("far_pines", "ground"))
    if here.mirror:
        mirror("mirror_ridges", ridges.points, np.reshape(ridges.colours, (-1, 3, 4)))


def build_plain(out):
    """Adds flat land from the end of the ground to the horizon."""
    columns = np.arange(-MAX_DIRECTION, MAX_DIRECTION + 1, 8)
    for near, far in zip(PLAIN, PLAIN[1:]):
        for a, b in zip(columns, columns[1:]):
            quad = np.array([(*polar(way, r), here.floor) for way, r in ((a, near), (b, near), (b, far), (a, far))])
            tone = mix(rgb("meadow"), rgb("dry"), rng.uniform())
            out.add(quad[[0, 1, 2]], tone * rng.uniform(.97, 1.03))
            out.add(quad[[0, 2, 3]], tone * rng.uniform(.97, 1.03))


PLAIN = 325, 430, 600, 850, 1250, 1900, 3000, 5500
# From the foot up: share of the height, distance from the middle (1 = half the width),
# colour of the part above.
MESA = (0, 1.5, "soil"), (.34, 1.05, "deep"), (.42, 1, "rust"), (.66, .97, "coral"), (.86, .94, "cream"), (1, .9, "")


def build_mesa(out, distance, direction, half, tall):
    """Adds the front of a table mountain: walls of pillars and clefts on a slope of rubble."""
    wide, tall = distance * math.tan(math.radians(half)), distance * math.tan(math.radians(tall)) + EYE - here.floor
    count = int(np.clip(2 + half * 1.5, 5, 12)) * 2 + 1
    turn = np.linspace(0, math.pi, count) + rng.uniform(-.3, .3, count) * math.pi / count
    fold = 1 + np.where(np.arange(count) % 2, 1, -1) * rng.uniform(.02, .09, count)
    middle, (ahead, right) = np.array(polar(direction, distance)), (np.array(polar(direction + a, 1)) for a in (0, 90))
    top = 1 + np.repeat(rng.uniform(-.05, .03, count // 3 + 1), 3)[:count]      # the upper edge has steps
    rows = []
    for share, out_by, _ in MESA:
        reach = (wide * (1 + (out_by - 1) * min(1, tall / wide)) * (1 + (fold - 1) * (1 if share > .3 else .5)))[:, None]
        plan = middle + right * -np.cos(turn)[:, None] * reach - ahead * np.sin(turn)[:, None] * reach * .55
        rows.append(np.column_stack([plan, here.floor + tall * share * (top if share > .8 else np.ones(count))]))
    for (_, _, colour), low, high in zip(MESA, rows, rows[1:]):
        for k in range(count - 1):
            for corners in ((low[k], low[k + 1], high[k + 1]), (low[k], high[k + 1], high[k])):
                out.add(corners, rgb(colour) * rng.uniform(.95, 1.04))


def remove_hidden(ridges):
    """Removes triangles that the land or a nearer ridge hides from the hunter and from the menu's camera,
    which stands higher and sees more of a plain."""
    corners, eyes = np.reshape(ridges.points, (-1, 3, 3)), [Vector((0, 0, EYE)), *([Vector((0, -2, EYE + 3))] if here.mesas else [])]
    tree = BVHTree.FromPolygons(corners.reshape(-1, 3).tolist(), np.arange(corners.size // 3).reshape(-1, 3).tolist())

    def seen(spot):
        return any(not any(t.ray_cast(eye, (Vector(spot) - eye).normalized(), (Vector(spot) - eye).length * .998)[0] for t in (land, tree))
                   for eye in eyes)
    shares = [(a + .04, b + .04, .92 - a - b) for a in np.linspace(0, .88, 6) for b in np.linspace(0, .88, 6) if a + b <= .89]
    keep = np.repeat([any(seen(spot) for spot in (np.array(shares) @ t).tolist()) for t in corners], 3)
    ridges.points = [p for p, k in zip(ridges.points, keep) if k]
    ridges.colours = [c for c, k in zip(ridges.colours, keep) if k]


def plant_ridge(out, rows, wanted):
    """Adds pines to a ridge: two tiers of two triangles each. They have no backs, which are never seen."""
    while wanted:
        k, row = rng.integers(len(rows[0]) - 1), rng.choice([0, 1, 1])
        u, v = rng.uniform(size=2)
        foot = mix(mix(rows[row][k], rows[row][k + 1], u), mix(rows[row + 1][k], rows[row + 1][k + 1], u), v)
        tall = rng.uniform(11, 19)
        if not in_sight(foot + [0, 0, tall * .3]):
            continue
        wanted -= 1
        front = -np.array([foot[0], foot[1], 0]) / np.hypot(foot[0], foot[1])
        right = np.array([-front[1], front[0], 0])
        tone = mix(rgb("pine_dark"), rgb("pine"), rng.uniform())
        if here.ridge_tree[0][0] > 0:  # otherwise the lowest branches touch the ground and hide the trunk
            low, high = (foot + [0, 0, tall * (here.ridge_tree[0][0] + z)] for z in (-.16, .06))
            thick = right * tall * .022
            out.add((low + thick, high + thick, high - thick), rgb("trunk"))
            out.add((low + thick, high - thick, low - thick), rgb("trunk"))
        for low, high, wide in here.ridge_tree:
            tip, nose = foot + [0, 0, tall * high], foot + front * tall * wide + [0, 0, tall * low]
            for side in (-1, 1):
                end = foot + right * side * tall * wide * rng.uniform(.85, 1.15) + [0, 0, tall * (low + .03)]
                out.add((nose, end, tip) if side > 0 else (end, nose, tip), tone)


# ------------------------------------------------------------------ plants and rocks, one metre tall

def ring(count, radius, z, turn=0.0, ragged=0.0):
    k = np.arange(count)
    a, zigzag = k * 2 * math.pi / count + turn, ragged * np.where(k % 2, 1, -1)
    r = radius * (1 + zigzag + rng.uniform(-.08, .08, count))
    return np.stack([np.cos(a) * r, np.sin(a) * r, z - zigzag * r / 4], 1)


def trunk(out, radius, z, tone):
    low, high = ring(3, radius, -0.06), ring(3, radius * 0.6, z)
    for k in range(3):
        n = (k + 1) % 3
        out.add((low[k], low[n], high[n]), tone)
        out.add((low[k], high[n], high[k]), tone)


def pine(tiers, wide, sides=6, stem=True):
    """Returns a pine. Long and short corners alternate in each tier, for a ragged outline."""
    out = Facets()
    if stem:
        trunk(out, 0.022, 0.2, rgb("trunk"))
    for t in range(tiers):
        share = t / tiers
        low = 0.10 + 0.80 * share ** 0.92
        tip = np.array([0, 0, 1 if t == tiers - 1 else min(1, low + 1.4 / tiers)])
        skirt = ring(sides, wide * (1 - share) ** 0.85 + 0.02, low, rng.uniform(0, 6), 0.2)
        for k in range(sides):
            tone = mix(rgb("pine_dark"), rgb("pine"), share) * rng.uniform(.93, 1.07)
            out.add((skirt[k], skirt[(k + 1) % sides], tip), tone * .92, tone * .92, mix(tone, rgb("pine_tip"), here.laden))
    return out


def icosahedron():
    a = np.arange(5) * 2 * math.pi / 5
    belt = lambda turn, z: np.stack([np.cos(a + turn) * .894, np.sin(a + turn) * .894, np.full(5, z)], 1)
    points = np.vstack([[0, 0, 1], belt(0, .447), belt(math.pi / 5, -.447), [0, 0, -1]])
    faces = []
    for k in range(5):
        n = (k + 1) % 5
        faces += [(0, 1 + k, 1 + n), (1 + k, 6 + k, 1 + n), (1 + n, 6 + k, 6 + n), (11, 6 + n, 6 + k)]
    return points, np.array(faces)


BALL, BALL_FACES = icosahedron()


def blob(out, at, size, low, high, rough, on_ground=False):
    """Adds a rough ball with a random rotation, so that no two look alike."""
    turn, _ = np.linalg.qr(rng.normal(size=(3, 3)))
    ball = BALL @ (turn * np.linalg.det(turn)) * rng.uniform(1 - rough, 1 + rough, (12, 1))
    for f in BALL_FACES:
        up = ball[f, 2].mean()
        if up > -.45 or not on_ground:
            out.add(ball[f] * size + at, mix(low, high, np.clip(up * .6 + .5, 0, 1)) * rng.uniform(.95, 1.05))


def crown(out, at, size, leaf, low, high):
    blob(out, at, size, low, high, .2)
    out.crowns.append((np.array(at), np.array(size), leaf))


def leafy(name):
    out, leaf = Facets(), rgb(name)
    trunk(out, 0.03, 0.5, rgb("birch"))
    for x, y, z, size in ((.02, .02, .85, .14), (-.11, .06, .71, .15), (.12, 0, .73, .14), (-.17, .03, .50, .15), (.02, -.07, .53, .18),
                          (.19, .05, .52, .14)):
        crown(out, (x, y, z), (size, size, size * 1.05), leaf, leaf * (.64 + .28 * z), leaf * (.85 + .2 * z))
    return out


def bush(leaves, wide):
    """Returns a bush of broad leaves that grow from one point, the outer ones leaning. A smooth shape
    would look like a boulder."""
    out = Facets()
    for k in range(leaves):
        share, a = math.sqrt((k + .5) / leaves), k * 2.4 + rng.uniform(-.3, .3)
        away, side = np.array([math.cos(a), math.sin(a), 0]), np.array([-math.sin(a), math.cos(a), 0])
        foot = away * wide * .5 * share - [0, 0, .1]
        tip = away * wide * share + [0, 0, rng.uniform(.9, 1.05) * (1 - .6 * share ** 2)]
        middle, half = mix(foot, tip, .4) - away * .07, side * rng.uniform(.17, .24)
        tone = mix(rgb("bush"), rgb("bush_tip"), rng.uniform(.15, .5))
        bright = mix(tone, rgb("bush_tip"), .8)
        out.add((foot, middle + half, tip), tone * .7, tone, bright)
        out.add((foot, tip, middle - half), tone * .7, bright, tone)
    return out


def stone():
    """Returns a rock whose flat top, at .6 of its height, is a perch for a bird."""
    out = rock(1)
    out.points = [np.minimum(p, (9, 9, .6)) for p in out.points]
    return out


def birch(name, crowns=6, lowest=.46):
    """Returns a birch whose slender white stem shows between the leaves."""
    out, leaf, lean = Facets(), rgb(name), rng.uniform(-.05, .05)
    trunk(out, 0.02, 0.8, rgb("birch"))
    for k in range(crowns // 3):                   # dark marks on the bark
        z = .06 + .8 * k / crowns + rng.uniform(0, .03)
        out.add(([-.021 * (k % 2) - .004, -.024, z], [.021 - .021 * (k % 2), -.024, z + .004], [0, -.024, z + .014]), rgb("trunk"))
    for k in range(crowns):
        share = (k + .5) / crowns                  # from the top down, turning around the stem
        z, away, size = mix(.88, lowest, share), .11 * math.sqrt(share), .37 / crowns ** .65 * rng.uniform(.9, 1.1)
        at = (math.cos(k * 2.4) * away + lean * z, math.sin(k * 2.4) * away * .6, z)
        crown(out, at, (size, size, size * 1.35), leaf, leaf * (.68 + .25 * z), leaf * (.85 + .2 * z))
    return out


def farbirch(name):
    """Returns a birch of few triangles, for distant woods."""
    out, leaf = Facets(), rgb(name)
    out.add(([-.018, -.06, -.1], [.018, -.06, -.1], [0, -.06, .5]), rgb("birch"))
    wide, turn = rng.uniform(.85, 1.15), rng.uniform(0, 6)
    lower, upper = ring(6, .14 * wide, rng.uniform(.4, .46), turn, .2), ring(6, .15 * wide, rng.uniform(.66, .74), turn + .4, .18)
    foot, top = np.array([rng.uniform(-.05, .05), 0, .25]), np.array([rng.uniform(-.05, .05), 0, 1])
    for k in range(6):
        n, tone = (k + 1) % 6, leaf * rng.uniform(.85, 1.05)
        out.add((lower[n], lower[k], foot), tone * .8, tone * .8, tone * .7)
        out.add((lower[k], lower[n], upper[n]), tone * .88, tone * .88, tone)
        out.add((lower[k], upper[n], upper[k]), tone * .88, tone, tone)
        out.add((upper[k], upper[n], top), tone, tone, leaf * 1.12)
    out.crowns = [(np.array([0, 0, z]), np.array([half * wide, .08, high]), leaf)
                  for z, half, high in ((.33, .07, .07), (.45, .125, .08), (.62, .14, .12), (.84, .07, .12))]
    return out


def snag():
    """Returns a dead tree on whose top an eagle sits, exactly at the tree's height. The branches point away
    from the stand, because an eagle that is shot falls towards it."""
    out = Facets()
    for foot, tip, thick in (((-.03, 0, -.1), (0, 0, 1), .035), ((0, .01, .88), (.09, .08, .97), .012),
                             ((0, .01, .49), (-.22, .23, .8), .026), ((0, .01, .65), (.2, .21, .88), .022),
                             ((-.01, .01, .35), (.17, .18, .52), .02), ((-.12, .13, .66), (-.17, .24, .87), .014)):
        foot, tip = np.array(foot), np.array(tip)
        low, high = ring(4, thick, 0), ring(4, thick * .3, 0)
        for k in range(4):
            n, tone = (k + 1) % 4, rgb("birch") * rng.uniform(.72, .95)
            out.add((foot + low[k], foot + low[n], tip + high[n]), tone)
            out.add((foot + low[k], tip + high[n], tip + high[k]), tone)
    return out


def rock(tall):
    out = Facets()
    blob(out, (0, 0, .15), (.6, .5, tall), rgb("rock_dark"), rgb("rock"), .24, True)
    return out


# A rock arch, one metre tall: its outline and that of its opening, from foot to foot.
ARCH = (((-1.1, -.16), (-.9, .2), (-.84, .5), (-.7, .78), (-.42, .95), (-.05, 1), (.34, .96), (.62, .86), (.8, .62), (1.02, .42), (1.2, .16), (1.62, -.16)),
        ((-.52, -.16), (-.5, .16), (-.46, .4), (-.36, .6), (-.2, .72), (.02, .76), (.24, .73), (.4, .62), (.48, .46), (.53, .28), (.58, .08), (.64, -.16)))


def arch():
    """Returns the arch without its back. Its layers match those of the canyon, where it is 21 m tall."""
    out, rings = Facets(), []
    for outer, inner in zip(*ARCH):
        outer, inner = np.array([outer[0], 0, outer[1]]), np.array([inner[0], 0, inner[1]])
        deep = np.linalg.norm(outer - inner) * .32 + .05
        rings.append([mix(outer, inner, share + rng.uniform(-.06, .06) * (0 < share < 1)) + np.array([0, deep * y * rng.uniform(.8, 1.15), 0])
                      for share, y in ((0, .8), (0, -.2), (.22, -.8), (.66, -1), (1, -.35), (1, .8))])
    for low, high in zip(rings, rings[1:]):
        for k in range(5):
            for corners in ((low[k], high[k + 1], high[k]), (low[k], low[k + 1], high[k + 1])):
                for piece, tone in layered(np.array(corners) * 21 + (0, 0, 1.5)):
                    out.add((piece - (0, 0, 1.5)) / 21, tone)
    out.faces_stand = True
    return out


def juniper(crowns=5):
    """Returns a short, twisted juniper whose limbs show between dense tufts."""
    out, bend = Facets(), rng.uniform(-.12, .12)
    joints = np.array([(0, 0, -.06), (bend, 0, .2), (-bend * .4, 0, .42), (bend * .6, 0, .7)])
    limbs = [(*pair, .06 - .014 * k) for k, pair in enumerate(zip(joints, joints[1:]))]
    at = []
    for k in range(crowns):
        share = (k + .5) / crowns
        away = .34 * math.sin(math.pi * (.25 + .7 * share)) * (1 if k % 2 else -1) * rng.uniform(.6, 1.1)
        at.append(np.array([away, rng.uniform(-.12, .06), .36 + .52 * share]))
        if k % 3 == 0:
            limbs.append((joints[1] * (1 - share) + joints[2] * share, at[-1], .026))
    for foot, tip, thick in limbs:
        low, high = ring(3, thick, 0), ring(3, thick * .7, 0)
        for k in range(3):
            n, tone = (k + 1) % 3, rgb("trunk") * rng.uniform(.85, 1.1)
            out.add((foot + low[k], foot + low[n], tip + high[n]), tone)
            out.add((foot + low[k], tip + high[n], tip + high[k]), tone)
    for place_ in at:
        size, tone = .46 / crowns ** .5 * rng.uniform(.85, 1.15), rng.uniform(.9, 1.1)
        crown(out, place_, (size * 1.15, size, size * .85), rgb("juniper_tip") * .9, rgb("juniper") * .85 * tone, rgb("juniper_tip") * tone)
    return out


def cottonwood(name):
    """Returns a tree with a broad crown on a forked trunk."""
    out, leaf = Facets(), rgb(name)
    trunk(out, .045, .42, rgb("birch"))
    for side in (-1, 1):
        foot, tip, wide = np.array([0, 0, .2]), np.array([.22 * side, .02, .6]), np.array([.026, 0, 0])
        out.add((foot - wide, foot + wide, tip), rgb("birch"))
    for x, y, z, size in ((-.3, .04, .48, .17), (.31, .05, .5, .16), (-.17, -.05, .6, .22), (.17, -.04, .62, .22), (-.08, .03, .8, .19), (.13, .05, .82, .17),
                          (0, -.12, .52, .17)):
        crown(out, (x + rng.uniform(-.03, .03), y, z + rng.uniform(-.03, .03)), (size * 1.1, size, size * .9), leaf, leaf * (.62 + .3 * z), leaf * (.86 + .22 * z))
    return out


def cactus(arms):
    """Returns a ribbed column with arms that turn upwards."""
    out = Facets()

    def column(points, thick):
        rings = [ring(8, thick * w, 0, .2, .14) * (1, 1, 0) + at for at, w in points]
        for low, high in zip(rings, rings[1:]):
            for k in range(8):
                n, tone = (k + 1) % 8, mix(rgb("cactus"), rgb("cactus_tip"), .7 * (k % 2))
                out.add((low[k], low[n], high[n]), tone)
                out.add((low[k], high[n], high[k]), tone)
    column([(np.array([0, 0, z]), w) for z, w in ((-.05, .8), (.3, 1), (.9, .95), (.97, .6), (1, .05))], .07)
    for side, low, high in arms:
        column([(np.array([x * side, 0, z]), w) for x, z, w in ((.03, low, .8), (.15, low + .03, .9), (.2, low + .1, 1), (.2, high, .95), (.2, high + .05, .1))], .048)
    return out


def pebbles():
    """Returns small stones, each with a lit and a shaded side."""
    out = Facets()
    for _ in range(5):
        x, y, wide, tall = *rng.uniform(-.8, .8, 2), rng.uniform(.14, .42), rng.uniform(.1, .24)
        tone = mix(rgb("rock_dark"), rgb("cream"), rng.uniform(0, .7))
        left, right, top, nose = (np.array([x + a * wide, y + b, c * tall]) for a, b, c in ((-1, 0, -.2), (1, 0, -.2), (rng.uniform(-.5, .1), .05, 1), (.2, -.1, -.2)))
        out.add((left, nose, top), tone)
        out.add((nose, right, top), tone * .74)
    out.faces_stand = True
    return out


BURIED = .18                 # share of a blade's height that is below the ground


def tuft(count, root, tip, lean=.5, wide=.11, waist=0):
    """Returns blades of different heights that lean outwards. Their lower ends are below the ground."""
    out = Facets()
    for k in range(count):
        share = (k + .5) / count * 2 - 1          # from left to right as seen from the stand
        tall, half = rng.uniform(.55, 1) * (1 - .35 * abs(share)), wide * rng.uniform(.75, 1.2)
        foot = np.array([share * .34 + rng.uniform(-.06, .06), rng.uniform(-.12, .12), -BURIED])
        top = foot + [lean * (share * .6 + rng.uniform(-.4, .4)), rng.uniform(-.1, .1), tall + BURIED]
        bright = rgb(tip) * rng.uniform(.85, 1.1)
        if waist:                                  # broad leaves have a pointed foot
            left, right = mix(foot, top, waist) - [half, 0, 0], mix(foot, top, waist) + [half, 0, .05]
            out.add((foot, right, top), rgb(root), mix(rgb(root), bright, .7), bright)
            out.add((foot, top, left), rgb(root), bright, mix(rgb(root), bright, .5))
        else:
            out.add((foot - [half, 0, 0], foot + [half, 0, 0], top), rgb(root) * .92, rgb(root), bright)
    out.faces_stand = True
    return out


def bare_birch():
    """A white stem and many thin twigs that reach up."""
    out = Facets()
    trunk(out, .018, .9, rgb("birch"))
    for k in range(13):
        share, a = (k + .5) / 13, k * 2.4
        foot = np.array([0, 0, .3 + .6 * share])
        away = np.array([math.cos(a), math.sin(a) * .4, 0]) * (.26 - .16 * share) * rng.uniform(.8, 1.2)
        tip, side = foot + away + [0, 0, .22 - .08 * share], np.array([0, 0, .012])
        out.add((foot - side, foot + side, tip), rgb("birch"), rgb("birch"), rgb("twig"))
        out.add((foot + side, foot - side, tip), rgb("birch"), rgb("birch"), rgb("twig"))
        twig = mix(foot, tip, .5)
        out.add((twig - side * .6, twig + side * .6, twig + away * .2 + [0, 0, .15]), rgb("twig"))
    return out


def lily():
    """Round leaves on the water, and a flower."""
    out = Facets()
    for k in range(4):
        a, away, wide = k * 2.4, .42 * math.sqrt(k), rng.uniform(.16, .26)
        middle, turn = np.array([math.cos(a) * away, math.sin(a) * away, .03]), rng.uniform(0, 6)
        rim = [middle + np.array([math.cos(turn + t), math.sin(turn + t), 0]) * wide for t in (0, 1.4, 2.8, 4.2, 5.5)]
        tone = mix(rgb("moist"), rgb("grass_tip"), rng.uniform(.1, .5))
        for b, c in zip(rim[1:], rim[2:]):
            out.add((rim[0], b, c), tone)
    # An open ring of petals, and a few that stand up within it.
    heart = np.array([.05, 0, .03])
    for petals, reach, tall, half, tone in ((7, .17, .08, .06, .88), (4, .09, .13, .05, 1)):
        for turn in np.arange(petals) * 2 * math.pi / petals + .3:
            away, side = np.array([math.cos(turn), math.sin(turn), 0]), np.array([-math.sin(turn), math.cos(turn), 0]) * half
            middle, tip = heart + away * reach * .65 + [0, 0, tall * .5], heart + away * reach + [0, 0, tall]
            out.add((heart, middle + side, tip), rgb("bone") * tone)
            out.add((heart, tip, middle - side), rgb("bone") * tone * .93)
    return out


def drift():
    """Blown snow on the ice."""
    out = Facets()
    for k in range(3):
        middle, long = np.array([rng.uniform(-1.5, 1.5), rng.uniform(-3, 3), .02]), rng.uniform(1.2, 3)
        rim = [middle + (x * long, y * long * .5, 0) for x, y in ((-1, .1), (-.3, -.35), (.5, -.2), (1, .1), (.2, .4))]
        for b, c in zip(rim[1:], rim[2:]):
            out.add((rim[0], b, c), rgb("dry") * rng.uniform(.97, 1))
    return out


KINDS = {
    # Stands beside the hunter. Keeps the triangles of its back, because its shadow is visible.
    "tallpine": lambda: [pine(9, .17, sides=8)],
    "pine": lambda: [pine(5, .17), pine(4, .20), pine(4, .15)],
    "farpine": lambda: [pine(3, .19, 6, stem=False), pine(3, .16, 5, stem=False), pine(3, .175, 6, stem=False)],
    "leafy": lambda: [leafy("leaf"), leafy("leaf_gold")],
    "tallbirch": lambda: [birch("leaf_gold", 14, .6), birch("leaf", 14, .6)],
    "birch": lambda: [birch("leaf_gold"), birch("leaf_gold"), birch("leaf")],
    "farbirch": lambda: [farbirch("leaf_gold"), farbirch("leaf_gold"), farbirch("leaf")],
    "barebirch": lambda: [bare_birch(), bare_birch()],
    "snag": lambda: [snag()],
    "bush": lambda: [bush(16, .62), bush(11, .5), bush(14, .7)],
    "stone": lambda: [stone()],
    "rock": lambda: [rock(.38), rock(.6), rock(.45)],
    "arch": lambda: [arch()],
    "tallJuniper": lambda: [juniper(17)],
    "juniper": lambda: [juniper(), juniper(), juniper()],
    "cottonwood": lambda: [cottonwood("leaf_gold"), cottonwood("leaf_gold"), cottonwood("leaf")],
    "cactus": lambda: [cactus(((-1, .34, .62), (1, .46, .8))), cactus(((1, .3, .66),))],
    # The kinds in THIN, which are lit like the ground and cast no shadow.
    "pebbles": lambda: [pebbles(), pebbles(), pebbles()],
    "reeds": lambda: [tuft(7, "moist", "reed", .3, .045), tuft(6, "moist", "reed", .45, .05)],
    "grass": lambda: [tuft(8, "meadow", "grass_tip"), tuft(7, "meadow", "dry", .7), tuft(9, "grass", "bush", .55)],
    "lily": lambda: [lily(), lily()],
    "drift": lambda: [drift(), drift()],
    "heather": lambda: [tuft(6, "heather", "heather_tip", .8, .1, waist=.6), tuft(5, "heather", "heather_tip", .9, .11, waist=.55)],
}
FLOATING = ("lily", "drift")
LEAVED = ("leafy", "cottonwood", "juniper", "tallJuniper", "tallbirch", "birch", "farbirch", "bush")
THIN = ("grass", "heather", "reeds", "pebbles", *FLOATING)
STIFF = ("rock", "stone", "snag", "arch", "cactus")          # these don't sway in the wind
kinds = {}


def shapes(kind):
    """Returns the meshes of a kind; makes them on the first call. Each kind has its own random numbers."""
    global rng
    if kind not in kinds:
        held = rng
        reseed(sum(map(ord, kind)))
        variants = KINDS[kind]()
        if kind in THIN:     # normals point up, so that blades are lit like the ground below them
            kinds[kind] = [v.mesh(f"{kind}_{'abc'[n]}", "grass", [(0, 0, 1)] * len(v.points)) for n, v in enumerate(variants)]
        else:
            variants = variants if kind in ("tallpine", "arch") else [v.drop_back() for v in variants]
            material = "ground" if kind in STIFF else "leaves"
            kinds[kind] = [v.mesh(f"{kind}_{'abc'[n]}", material, v.soft_normals() if kind in LEAVED else None) for n, v in enumerate(variants)]
        rng = held
    return kinds[kind]


STROKE = .036                # height of one stroke in a tree's reflection, as a share of the tree's height


def twigs_of(mesh):
    """Returns single leaves around a tree's crowns. Without them, a crown would look like a dark lump behind
    an animal in the scope. Elsewhere, they aren't drawn."""
    if not hasattr(mesh, "twigs"):
        chance, mesh.twigs = np.random.default_rng(len(mesh.points)), Facets()
        for at, size, leaf in mesh.crowns:
            many, long = (20, size[0]) if len(mesh.crowns) > 4 else (14, .13)
            for k in range(many * 2):
                a, out = (k + chance.uniform(-.4, .4)) * 2 * math.pi / many, .96 if k < many else chance.uniform(.3, .8)
                way = np.array([math.cos(a), 0, math.sin(a)])
                foot = at + size * way * out * .8 - (0, size[1] * math.sqrt(max(0, 1 - out * out)) + .01, 0)
                tip = foot + long * (way * .32 + [chance.uniform(-.2, .2), -.04, -.12])
                side = np.cross(tip - foot, (0, 1, 0))
                side *= long * chance.uniform(.08, .15) / np.linalg.norm(side)
                tone = leaf * chance.uniform(.78, 1.12)
                mesh.twigs.add((foot + side, foot - side, tip), tone * .86, tone * .86, tone * 1.08)
        mesh.twigs.mesh(mesh.name + "_twigs", "leaves", mesh.twigs.soft_normals())
    return mesh.twigs


def image_of(mesh):
    """Returns the mesh's reflection in still water, drawn as horizontal strokes."""
    if not hasattr(mesh, "image"):
        chance, mesh.image = np.random.default_rng(len(mesh.points)), Facets()
        edges, tones = mesh.points[:, [[0, 1], [1, 2], [2, 0]]], np.reshape(mesh.colours, (-1, 3, 4))[..., :3].mean(1)
        for k, z in enumerate(np.arange(.01, .99, STROKE)):
            low, high = edges[:, :, 0, 2], edges[:, :, 1, 2]
            cut = (low < z) != (high < z)
            if not cut.any():
                continue
            share = (z - low[cut]) / (high[cut] - low[cut])
            x = mix(edges[:, :, 0, 0][cut], edges[:, :, 1, 0][cut], share)
            tone = mix(tones[cut.any(1)].mean(0) * chance.uniform(.85, 1), rgb("water"), .42)
            # Long and short strokes alternate, or the edge would look like a saw.
            ragged = np.ptp(x) * (.12, .3)[k % 2] + .01
            left, right = x.min() + chance.uniform(-.5, 1) * ragged, x.max() - chance.uniform(-.5, 1) * ragged
            middle, away = mix(left, right, chance.uniform(.15, .85)), .004 * (k % 2)
            tips = [[left, away, -z], [middle, away, -z - .8 * STROKE], [right, away, -z], [middle, away, -z + .8 * STROKE]]
            mesh.image.add((tips[0], tips[1], tips[2]), tone)
            mesh.image.add((tips[0], tips[2], tips[3]), tone)
        mesh.image.mesh("image_" + mesh.name, "image", [(0, -.3, .7)] * len(mesh.image.points))
    return mesh.image


def upside_down(mesh):
    """Returns the mesh's exact reflection. For things that are too thin or too low for strokes."""
    if not hasattr(mesh, "image"):
        corners, tones = mesh.points * (1, 1, -1), np.reshape(mesh.colours, (-1, 3, 4))[..., :3]
        mesh.image = Facets()
        for (a, b, c), (one, two, three) in zip(corners, mix(tones, rgb("water"), .35)):
            mesh.image.add((a, c, b), one, three, two)
        mesh.image.mesh("image_" + mesh.name, "image", [(0, -.3, .7)] * len(mesh.image.points))
    return mesh.image


def above_water(mesh, sunk):
    """Returns the part of a rock above the water. In clear water, the open underside would be visible."""
    if not hasattr(mesh, "above"):
        mesh.above = Facets()
        for corners, tones in zip(mesh.points, np.reshape(mesh.colours, (-1, 3, 4))):
            for piece in cut(corners, sunk)[1]:
                mesh.above.add(piece - (0, 0, sunk), tones[0])
        mesh.above.mesh(mesh.name + "_wet", "ground")
    return mesh.above


# ------------------------------------------------------------------ where things stand

# The land in front of these trees may hide at most this share of their height.
STEM = {"leafy": .36, "birch": .34, "farbirch": .2}
# Attempts to plant tufts on a land with one route. Several routes follow the same crest, so the attempts only
# grow with the square root of the number of routes.
SCOPE_TUFTS = 1000
SMALL = .4                   # metres; grass could hide animals whose backs are lower
SINK = {"rock": .22, "bush": .28, "farpine": .14}       # share of the height that is below the ground
counts = {}


def hides_route(x, y, top, radius):
    """Returns whether a thing there would stand between the hunter's eye and an animal on any route."""
    far, way, sight = lines_of_sight
    along, beside = x * way[:, 0] + y * way[:, 1], np.abs(x * way[:, 1] - y * way[:, 0])
    return bool(np.any((along > 0) & (along < far + 1) & (beside < radius + 0.8) & (mix(EYE, sight, along / far) < top)))


def put(kind, x, y, tall, variant=None, prefix="", anywhere=False):
    """Plants one thing of this kind and returns true. Returns false if it would stand in the water, on a route
    or in the line of sight; `anywhere` skips these checks."""
    radius = tall * (.2 if kind.endswith(("pine", "birch", "cactus")) else .3 if kind == "leafy" else .42 if kind in ("cottonwood", "juniper", "tallJuniper") else .7)
    z = surface(x, y)
    if kind not in ("reeds", *FLOATING) and here.from_shore(x, y) < 1.2 and not anywhere:
        return False
    thin = kind in THIN
    near = .4 if thin else radius + 1.5
    if not anywhere and (here.from_route(x, y) < near or hides_route(x, y, z + tall, .2 if thin else radius)):
        return False
    if kind in STEM:                    # a crown without its stem looks like a boulder
        way = Vector((x, y, z + tall * STEM[kind] - EYE))
        if land.ray_cast(Vector((0, 0, EYE)), way.normalized(), way.length * .99)[0]:
            return False
    variant = rng.integers(len(shapes(kind))) if variant is None else variant
    mesh = shapes(kind)[variant]
    wide = tall * rng.uniform(.85, 1.15)
    counts[prefix + kind] = counts.get(prefix + kind, 0) + 1
    turn = rng.uniform(-1, 1)
    if mesh.faces_stand:
        turn = turn * SWAY - math.atan2(x, y)
    else:
        turn *= math.pi
    group = "scope" if prefix else "thin" if thin else "props"
    foot = np.array([x, y, z - SINK.get(kind, 0) * tall])
    still, image = here.mirror and not here.frozen, None
    if still and here.wet(x, y) and kind in ("reeds", "rock", "stone"):
        if kind == "reeds":
            foot[2] += BURIED * tall
        else:
            foot[2], mesh = z, above_water(mesh, SINK.get(kind, 0))
        image = upside_down(mesh)
    elif still and not thin and tall > 3 and in_water(mirrored(foot + [0, 0, tall * .6])):
        image = image_of(mesh)
    place(f"{prefix}{kind}_{counts[prefix + kind]:03}", group, mesh, foot, turn, (wide, wide, tall))
    # The two tall kinds stand beside the hunter, never behind an animal.
    if mesh.crowns and kind not in ("tallbirch", "tallJuniper"):
        place(f"scope_{kind}_twigs_{counts[kind]:03}", "scope", twigs_of(mesh), foot, turn, (wide, wide, tall))
    if image:
        place(f"image_{kind}_{counts[kind]:03}", "mirror", image, mirrored(foot), turn, (wide, wide, tall))
    return True


def scatter(kind, wanted, near, far, sector, low, high, likely, variant=None):
    """Plants many, spread evenly over the picture instead of the land: as many between 50 and 100 m
    as between 100 and 200 m. wanted: their number. near, far: distance from the stand. sector: degrees from
    straight ahead. low, high: their height. likely(x, y): chance to grow there, 0 to 1."""
    for _ in range(wanted * 60):
        x, y = polar(rng.uniform(-sector, sector), math.exp(rng.uniform(math.log(near), math.log(far))))
        if rng.uniform() < likely(x, y) and put(kind, x, y, rng.uniform(low, high), variant):
            wanted -= 1
        if not wanted:
            break


def build_plants():
    here.plants(put, scatter)
    # Bushes, rocks and trees behind every part of a route, so that no animal walks in front of bare land.
    for x, y in here.route_points[::max(10, len(here.route_points) // 52)]:
        away = 1 + rng.uniform(5, 15) / math.hypot(x, y)
        for kind, tall in (("bush", 1.5), ("rock", .9), (rng.choice([here.backdrop, "bush", "rock"]), 3)):
            put(kind, x * away + rng.normal(0, 2), y * away + rng.normal(0, 2), tall * rng.uniform(.6, 1.2))


def build_scope_details():
    """Plants tufts along the routes, which only the scope shows. It shows a twentieth of the land at a time,
    so there can be twenty times as much detail."""
    points = here.route_points
    for _ in range(round(SCOPE_TUFTS * len(here.routes) ** .5 / 5)):
        middle = points[rng.integers(len(points))]
        middle = middle * (1 + rng.normal(0, rng.choice([2, 9])) / np.hypot(*middle)) + rng.normal(0, 1.5, 2)
        kind = here.scope_plant(*middle, rng.uniform())
        if not kind:
            continue
        for x, y in middle + rng.normal(0, .9, (5, 2)):
            tall = rng.uniform(.25, .65)
            if (kind in FLOATING) == bool(here.wet(x, y)) and here.from_route(x, y) > rng.uniform(.3, 2):
                put(kind, x, y, tall, prefix="scope_")


# ------------------------------------------------------------------ sky

def on_dome(direction, up):
    """Returns a point on the sky. Heights shrink towards the sides, which keeps bands and clouds
    level in a wide picture."""
    up = math.atan(math.tan(math.radians(min(up, 89.9))) * max(.45, math.cos(math.radians(direction))))
    x, y = polar(direction, 1000 * math.cos(up))
    return np.array([x, y, 1000 * math.sin(up)])


def build_sky(mood, light):
    """Builds a sky: bands of colour, then halo, disc, clouds, aurora and stars. Later
    ones cover earlier ones.

    Everything with an alpha between .5 and 1 drifts with the clouds.
    """
    # The same seed for each mood, so that all have the same shapes.
    out, chance = Facets(), np.random.default_rng(here.seed)
    bands, columns = light["bands"], np.arange(-180, 181, 15)
    edges = []
    for (up, _), (above, _) in zip(bands, bands[1:] + [(90, "")]):
        wave = chance.uniform(-.3, .3, len(columns)) * min(above - up, 6) * (up > 0)
        wave[-1] = wave[0]
        edges.append(up + wave)
    edges.append(np.full(len(columns), 90.0))
    for (_, colour), low, high in zip(bands, edges, edges[1:]):
        for k in range(len(columns) - 1):
            a, b = on_dome(columns[k], low[k]), on_dome(columns[k + 1], low[k + 1])
            c, d = on_dome(columns[k + 1], high[k + 1]), on_dome(columns[k], high[k])
            out.add((a, c, b), rgb(colour))
            out.add((a, d, c), rgb(colour))

    direction, up, size, disc, halo = light["disc"] or [None] * 5
    shining = [len(out.points)]
    for scale, colour, alpha in ((3.2, halo, .16), (2.0, halo, .22), (1, disc, 1)) if disc else ():
        rim = [on_dome(direction + math.cos(t) * size * scale, up + math.sin(t) * size * scale)
               for t in np.arange(20) * 2 * math.pi / 20]
        for b, c in zip(rim[1:], rim[2:]):
            out.add((rim[0], b, c), np.append(rgb(colour), alpha))
    shining.append(len(out.points))

    for direction, up, wide, thick in here.clouds:
        top, middle, bottom = [
            [on_dome(direction + x * wide, up + thick * (1 - x * x) * chance.uniform(low, high))
             for x in np.linspace(-1, 1, 7)]
            for low, high in ((.5, 1.2), (-.1, .1), (-.54, -.18))]
        for low, high, colour in ((middle, top, light["cloud"]), (bottom, middle, light["cloud_low"])):
            for k in range(6):
                tone = np.append(rgb(colour) * chance.uniform(.97, 1.03), .8)
                if k > 0:            # at a cloud's tips, its lower and upper line meet
                    out.add((low[k], high[k], high[k + 1]), tone)
                if k < 5:
                    out.add((low[k], high[k + 1], low[k + 1]), tone)
    for direction, up, wide, tall in light.get("aurora", ()):
        places, reach = np.linspace(-1, 1, 13), chance.uniform(.5, 1, 13)
        low = [on_dome(direction + x * wide, up + 2.2 * math.sin(x * 3 + direction)) for x in places]
        high = [on_dome(direction + x * wide + 2, up + 2.2 * math.sin(x * 3 + direction) + tall * r) for x, r in zip(places, reach)]
        for k in range(12):
            bright, dim = (np.append(rgb(colour), alpha * (1 - places[k] ** 2)) for colour, alpha in (("#7CE0B0", .48), ("#6C8CE0", 0)))
            out.add((low[k], high[k], high[k + 1]), bright, dim, dim)
            out.add((low[k], high[k + 1], low[k + 1]), bright, dim, bright)
    for _ in range(light["stars"]):
        a, up, size = chance.uniform(-90, 90), 13 + 45 * chance.uniform() ** 1.3, chance.uniform(.05, .14)
        star = (on_dome(a - size, up), on_dome(a, up + size * 1.6), on_dome(a + size, up))
        out.add(star, np.append(rgb("#DCE8F8"), chance.choice((.3, .4, .48, 1))))
    if here.mirror:          # the reflected sky lies below the water, which is half transparent
        upper = np.reshape(out.points, (-1, 3, 3)), np.reshape(out.colours, (-1, 3, 4))
        if not here.frozen:      # sun and moon are reflected as strokes; a whole disc would look like a plate
            upper = [np.delete(each, np.arange(*shining) // 3, 0) for each in upper]
        for points, tones in zip(*upper):
            if 0 < points[:, 2].max() and points[:, 2].min() < 600:
                out.add(np.minimum(points * (1, 1, -1), (2000, 2000, 0)), *tones * (.94, .95, .97, 1))
        direction, up, size, disc, _ = light["disc"] or [None] * 5
        for k in range(56 if disc and up < 30 and not here.frozen else 0):
            down = (k + .5) / 28 - 1
            wide = size * math.sqrt(1 - down * down)
            at, wide = direction + wide * chance.uniform(-.6, .6), wide * chance.uniform(.25, .6)
            left, top, right, bottom = (on_dome(at + x * wide, up + size * (1.7 * down + z)) * (1, 1, -1)
                                        for x, z in ((-1, 0), (.2, .03), (1, 0), (-.2, -.03)))
            out.add((left, top, right), rgb(disc))
            out.add((left, right, bottom), rgb(disc))
    return out.mesh(f"sky_{mood}", "sky")


# ------------------------------------------------------------------ all together

def check_routes():
    """Casts rays from the hunter's eye to half a metre above the routes, and prints what blocks them."""
    owners = np.repeat(np.arange(len(standing)), [len(t) for _, t in standing])
    corners = np.concatenate([t for _, t in standing])
    tree = BVHTree.FromPolygons(corners.reshape(-1, 3).tolist(), np.arange(len(corners) * 3).reshape(-1, 3).tolist())
    eye = Vector((0, 0, EYE))
    for (name, line), above in zip(here.route_lines.items(), here.route_heights):
        for (x, y), up in zip(line, above):
            way = Vector((x, y, surface(x, y) + max(up, 0) + 0.5)) - eye
            hit = tree.ray_cast(eye, way.normalized(), way.length - 0.3)
            if hit[0]:
                print(f"hidden: route {name} at {x:.0f}, {y:.0f} behind {standing[owners[hit[2]]][0]}")


def build_solid():
    """Adds one mesh of all props within a bullet's reach, except bushes, for colliders."""
    near = [t for name, t in standing if not name.startswith(("ground", "water", "bush")) and np.hypot(*t[0, 0, :2]) < 240]
    points, tris = np.unique(np.concatenate(near).reshape(-1, 3).round(2), axis=0, return_inverse=True)
    glb.node("solid", mesh=glb.hull("solid", axes(points), tris.reshape(-1, 3)))


def make_ground(name, path):
    global here, land, lines_of_sight
    here = GROUNDS[name]
    reseed(1)
    land = build_ground()
    build_ridges()
    reseed(4)
    far = np.hypot(*here.route_points.T)
    backs = {prey: max(up for _, _, up, *_ in SPECIES[model]["torso"]) for prey, model in animals().items()}
    least = np.concatenate([np.full(len(line), .15 if backs[route // 10000] < SMALL else .4) for route, line in here.route_lines.items()])
    lines_of_sight = far, here.route_points / far[:, None], here.height(*here.route_points.T) + here.route_lift + least
    build_plants()
    reseed(5)
    build_scope_details()
    check_routes()
    build_solid()
    for mood, light in here.lights.items():
        glb.node(f"sky_{mood}", mesh=build_sky(mood, light).number)
        numbers = {key: value for key, value in light.items() if not isinstance(value, (list, tuple))}
        glb.node(f"light_{mood}", extras={"mist_base": here.floor, "wind_azimuth": here.wind[0], "wind_strength": here.wind[1], **numbers})
    glb.write(path)
    return f"{glb.triangles()} triangles in the file, {sum(len(t) for _, t in standing)} placed, {len(glb.nodes)} nodes"
