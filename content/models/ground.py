"""Makes the hunting ground "Hunt": Pellory Vale, with its three lights.

One stand, one picture: everything is planned from the hunter's eye. The ground is triangulated in polar coordinates
around it, so that triangles look equally big everywhere, and nothing may grow between it and an animal's route.
Inside this script x is to the right, y ahead, z up, in metres; the stand is at the origin. Directions are degrees from
straight ahead, positive to the right.

Materials say how the game draws: ground (lit, throws shadows), grass (lit, both sides, no shadow), water, sky, Zone
(never drawn). Nodes by group:
    land     ground_a..h, water: what animals walk on and bullets hit
    far      ridges and the pines on them
    props    pine_001, rock_001 ...: copies of few small meshes
    thin     grass, heather, reeds
    scope    what only the scope shows
    solid    the shapes of all props near enough to stop a bullet
    sky_<mood>, light_<mood>   one pair for each light
"""
import math

import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree
from mathutils.geometry import delaunay_2d_cdt

from glb import Glb
from looks import LIGHTS, ramp, rgb
from routes import ROUTES, smooth_line

# ------------------------------------------------------------------ what makes this ground: change it for another

SEED = 23
EYE = 1.7                    # above the stand
VALLEY = -9.0                # height of the valley floor; the stand is at 0
HILLS = ((-58, 46), (84, 40))   # left and right of the stream: where they begin, how high they get
SECTOR = 38                  # animals stay within this direction: fine ground here
FAN = 100                    # no ground at all beyond this direction
RAIL = 19                    # the rail of the stand hides what is nearer ahead

# x, y, half width. The bends lead the eye from the right to the gap below the sun.
STREAM = [(82, -45, 3), (80, -10, 3), (73, 24, 2.5), (57, 48, 3), (28, 62, 2.2), (4, 82, 4), (-2, 106, 9),
          (16, 132, 7), (34, 160, 3.5), (14, 196, 4.5), (-24, 228, 6), (-70, 252, 5), (-130, 268, 5)]

# Pale strips of dry grass where most routes lie. The first passes in front of the water: a dark animal on a bright ground.
TRACKS = [[(-42, 66), (-22, 62), (-4, 67), (12, 58), (25, 49), (38, 45)],
          [(-62, 112), (-40, 122), (-18, 132), (2, 148), (12, 170), (-8, 190), (-40, 204)],
          [(34, 76), (40, 98), (58, 114), (62, 140), (54, 166), (68, 190)]]

# Near to far: distance, colour, peaks as (direction, height in degrees, half width in degrees).
RIDGES = [
    (520, "wood", [(-64, 14, 28), (-38, 8.5, 20), (-16, 2.6, 9), (24, 3, 10), (42, 7.5, 18), (70, 12, 30)]),
    (950, "wood", [(-48, 10.5, 20), (-25, 5, 12), (6, 1.5, 14), (34, 8.5, 17), (62, 9, 18)]),
    (1900, "rock", [(-66, 12, 16), (-40, 9, 14), (15, 15.5, 14), (24, 10, 15), (38, 8, 12), (62, 12, 16)]),
    (3800, "rock", [(-52, 9, 15), (-34, 8, 12), (-25, 10.5, 12), (-8, 5.5, 12), (4, 8.5, 11), (49, 10, 13),
                    (75, 9, 15)]),
]

# Direction, height, half width, half thickness, all in degrees.
CLOUDS = [(-58, 22, 16, 1.5), (-38, 15, 15, 1.3), (-20, 18.5, 11, .9), (8, 21, 18, 1.4), (33, 17, 13, 1.1),
          (52, 22, 15, 1.4)]

# Placed by hand, as (x, y, height): dark pines frame the picture, golden trees and a boulder hold the right third.
FRAME_PINES = [(-24, 18, 18), (-25, 25, 14), (-40, 31, 19), (-48, 12, 16), (33, 33, 9), (34, 26, 17), (43, 31, 20),
               (52, 8, 17)]
BOULDERS = [(16, 26, 2.6), (18.8, 26.5, 1.7), (-11, 25, 1.4), (70, 100, 5), (74, 96, 3), (-12, 146, 2.5)]
LOGS = [(-19.5, 53.8, .55), (-8, 56.8, .5), (29, 57.2, .35)]
GOLDEN_TREES = [(45.5, 78, 9), (55, 84, 7), (30, 118, 8), (-34, 150, 9)]
GREEN_TREES = [(-44, 92, 9), (72, 128, 9)]

# ------------------------------------------------------------------ small tools

glb = Glb()
standing = []                # (name, triangles) of all that a bullet or a look may hit


def throw(salt):
    """New dice for each part of the ground, so that more grass moves no mountain."""
    global rng
    rng = np.random.default_rng((SEED, salt))


def mix(a, b, t):
    return a + (b - a) * t


def step(low, high, x):
    return ramp(x, low, high)


def noise(x, y, size, salt=0):
    """Smooth noise from -1 to 1 with hills of about `size` metres."""
    x, y = np.asarray(x, float) / size + 100, np.asarray(y, float) / size + 100
    i, j = np.floor(x), np.floor(y)

    def corner(a, b):
        s = np.sin(a * 127.1 + b * 311.7 + salt * 74.7 + SEED) * 43758.5453
        return (s - np.floor(s)) * 2 - 1
    u, v = step(0, 1, x - i), step(0, 1, y - j)
    return mix(mix(corner(i, j), corner(i + 1, j), u), mix(corner(i, j + 1), corner(i + 1, j + 1), u), v)


def polar(direction, distance):
    a = np.radians(direction)
    return np.sin(a) * distance, np.cos(a) * distance


SWAY = math.radians(14)      # how far what faces the stand may be turned away from it


class Facets:
    """Triangles with a colour for each corner. They share no vertices, so that light breaks at every edge."""

    def __init__(self):
        self.points, self.colours, self.faces_stand = [], [], False

    def add(self, points, *colours):
        self.points += list(points)
        self.colours += [np.append(c, 1)[:4] for c in (colours if len(colours) == 3 else colours * 3)]

    def normals(self):
        corners = np.reshape(self.points, (-1, 3, 3))
        flat = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
        return flat / np.maximum(np.linalg.norm(flat, axis=1, keepdims=True), 1e-12)

    def lifted(self):
        """Normals half turned to the sky: leaves let light through, and a dark bush would pass for an animal."""
        return np.repeat(self.normals() * .5 + (0, 0, .5), 3, axis=0)

    def front(self):
        """Drops what can't be seen from the front or from a little above: nobody ever walks round a tree."""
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
        self.name, self.number = name, glb.mesh(name, axes(self.points), colours, material, normals, double_sided=material == "grass")
        return self


def axes(points):
    """To the file's axes: x left, y up, z forwards."""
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


# ------------------------------------------------------------------ the land as functions of x and y

stream = smooth_line(STREAM, 6)
tracks = np.vstack([smooth_line(points, 8) for points in TRACKS])
routes = {name: smooth_line(route["line"], 8) for name, route in ROUTES.items()}
route_points = np.vstack(list(routes.values()))


def valley_floor(y):
    return VALLEY + 0.042 * np.maximum(0, y - 110)


def nearest(x, y, line):
    """Distance to the nearest point of a line, and that point's index."""
    d = np.hypot(np.asarray(x, float)[..., None] - line[:, 0], np.asarray(y, float)[..., None] - line[:, 1])
    return d.min(-1), d.argmin(-1)


def from_shore(x, y):
    """Metres to the shore, negative in the water."""
    away, i = nearest(x, y, stream)
    return away - stream[i, 2]


def from_track(x, y):
    return nearest(x, y, tracks)[0]


def from_route(x, y):
    return nearest(x, y, route_points)[0]


def height(x, y):
    x, y = np.asarray(x, float), np.asarray(y, float)
    middle = -8 - 0.10 * np.maximum(0, y - 150)
    left, right = np.maximum(0, middle + HILLS[0][0] - x), np.maximum(0, x - middle - HILLS[1][0])
    land = valley_floor(y) + HILLS[0][1] * (1 - np.exp(-left / 130)) + HILLS[1][1] * (1 - np.exp(-right / 130))
    rough = 1.1 * noise(x, y, 34) + 0.35 * noise(x, y, 11, 1) + step(0, 60, left + right) * 5 * noise(x, y, 48, 2)
    r = np.hypot(x, y)
    land = land + rough * step(6, 40, r)
    bed = valley_floor(stream[nearest(x, y, stream)[1], 1]) - 1.0
    land = mix(bed, land, step(0, 16, from_shore(x, y)))
    return land * (1 - 1 / (1 + (r / 12) ** 2.2))     # the stand's own hill, hollow enough to see over its edge


def forest(x, y):
    """0 open, 1 dense. The forest comes down on both sides and closes the valley behind the last route."""
    edge = 14 * noise(x, y, 40, 5)
    left, right = step(0, 26, HILLS[0][0] - 4 - x + edge), step(0, 30, x - HILLS[1][0] - 8 + edge)
    back = step(0, 40, y - 215 + edge) * step(10, 30, np.abs(x + 30 + edge))
    return np.maximum(np.maximum(left, right), back) * step(50, 80, np.hypot(x, y))


def ground_colour(x, y, slope):
    colour = np.tile(rgb("meadow"), (len(x), 1))

    def blend(name, amount):
        colour[:] = mix(colour, rgb(name), np.clip(amount, 0, 1)[:, None])
    blend("dry", 0.5 + 0.9 * noise(x, y, 26, 3))
    blend("dry", 0.7 * step(14, 3, from_track(x, y)))       # pale, so that brown animals stand out
    blend("moist", 0.9 * step(16, 2, from_shore(x, y)))
    blend("wood", forest(x, y))
    blend("soil", 0.8 * step(0.42, 0.6, slope))
    blend("moist", 0.8 * step(.05, .5, noise(x, y, 45, 9)) * step(4, 12, from_track(x, y)))
    blend("wood", 0.8 * step(48, 10, np.hypot(x, y)))       # a dark foreground frames the bright meadow
    return colour


# ------------------------------------------------------------------ ground and water

FACET = 0.55                 # 1: every triangle has its own plane, 0: smooth hills
STRETCH = 0.42               # across / along the view: flat ground is foreshortened, so triangles may be long
PIECES = 8                   # cut like a cake: the scope draws one piece or two


def fineness(radius):
    """Degrees from point to point: fine where animals walk, coarse behind the rail and in the haze."""
    return 9 if radius < RAIL else 2.6 if radius < 42 else 2.0 if radius < 165 else 2.8 if radius < 235 else 4.5


def ground_points():
    """Direction and log of distance: in this plane, equal triangles look equally big from the stand."""
    points, radius, row = [], 1.2, 0
    while radius < 340:
        fine = fineness(radius)
        a = -FAN + (row % 2) * fine / 2
        while a <= FAN:
            s = fine if abs(a) < SECTOR else max(fine, 7 if abs(a) < 60 else 10)
            along = radius * (1 + rng.uniform(-.3, .3) * math.radians(s) / STRETCH)
            points.append((a + rng.uniform(-.3, .3) * s, math.log(along)))
            a += s
        radius *= 1 + 0.95 * math.radians(fine) / STRETCH
        row += 1
    points = np.array(points)
    x, y = polar(points[:, 0], np.exp(points[:, 1]))
    return points[from_shore(x, y) > 1.2 + 0.012 * np.hypot(x, y)]


def banks():
    across = np.gradient(stream[:, :2], axis=0)
    across = np.stack([-across[:, 1], across[:, 0]], 1) / np.linalg.norm(across, axis=1)[:, None]
    wide = stream[:, 2:3] * rng.uniform(.85, 1.15, (2, len(stream), 1))
    return stream[:, :2] - across * wide[0], stream[:, :2] + across * wide[1]


def inside(x, y, polygon):
    hit = np.zeros(len(x), bool)
    for (ax, ay), (bx, by) in zip(polygon, np.roll(polygon, -1, 0)):
        if ay != by:
            hit ^= ((ay > y) != (by > y)) & (x < (bx - ax) * (y - ay) / (by - ay) + ax)
    return hit


def build_ground():
    """Places ground and water; returns their surface, on which everything else stands."""
    points, edges = ground_points(), []
    left, right = banks()
    for bank in (left, right):          # as edges of the mesh the banks give a crisp shore for no extra triangles
        edges += [(len(points) + k, len(points) + k + 1) for k in range(len(bank) - 1)]
        points = np.vstack([points, np.stack([np.degrees(np.arctan2(*bank.T)), np.log(np.hypot(*bank.T))], 1)])
    scale = np.array([math.radians(1) / STRETCH, 1])
    points, _, faces, *_ = delaunay_2d_cdt([Vector(p) for p in points * scale], edges, [], 0, 1e-5)
    points, faces = np.array([tuple(p) for p in points]) / scale, np.array(faces)
    faces = faces[np.ptp(points[faces, 0], axis=1) < 20]       # the triangulation also bridges the far edge

    x, y = polar(points[:, 0], np.exp(points[:, 1]))
    z = height(x, y)
    wet = inside(x[faces].mean(1), y[faces].mean(1), np.vstack([left, right[::-1]]))
    shore = np.unique(faces[wet])
    z[shore] = valley_floor(stream[nearest(x[shore], y[shore], stream)[1], 1]) - 0.75
    p = np.stack([x, y, z], 1)

    soft = np.stack([height(x - 1, y) - height(x + 1, y), height(x, y - 1) - height(x, y + 1), np.full(len(x), 2.0)], 1)
    soft /= np.linalg.norm(soft, axis=1)[:, None]
    colour = ground_colour(x, y, np.hypot(soft[:, 0], soft[:, 1]))
    water, pieces = Facets(), [(Facets(), []) for _ in range(PIECES)]
    for f, is_wet in zip(faces, wet):
        middle = p[f].mean(0)
        if is_wet:                      # far water mirrors the bright horizon, near water the darker sky above
            tone = mix(rgb("water_near"), rgb("water"), step(50, 190, math.hypot(*middle[:2])))
            water.add(p[f], tone * rng.uniform(.88, 1))
            continue
        share = (math.degrees(math.atan2(*middle[:2])) + FAN) / (2 * FAN)
        land, normals = pieces[int(np.clip(share * PIECES, 0, PIECES - 1))]
        land.add(p[f], *(mix(colour[f], colour[f].mean(0), 0.6) * rng.uniform(.97, 1.03)))
        flat = np.cross(p[f[1]] - p[f[0]], p[f[2]] - p[f[0]])
        bent = mix(soft[f], flat / np.linalg.norm(flat), FACET)
        normals += list(bent / np.linalg.norm(bent, axis=1)[:, None])
    for k, (land, normals) in enumerate(pieces):
        place(f"ground_{'abcdefgh'[k]}", "land", land.mesh(f"ground_{'abcdefgh'[k]}", "ground", normals))
    place("water", "land", water.mesh("water", "water"))
    return BVHTree.FromPolygons(p.tolist(), faces.tolist())


def surface(x, y):
    """Height of the triangles, which is not quite that of the formula."""
    hit = land.ray_cast(Vector((x, y, 500)), Vector((0, 0, -1)))[0]
    return hit.z if hit else float(height(x, y))


# ------------------------------------------------------------------ far ridges

def in_sight(point):
    """Does it rise above the land in front of it (or nearly)?"""
    far = math.hypot(point[0], point[1])
    d = np.linspace(40, 330, 40)
    horizon = ((height(point[0] / far * d, point[1] / far * d) - EYE) / d).max()
    return (point[2] - EYE) / far > horizon - 0.017


def ridge_rows(distance, peaks, spacing):
    """Four lines from crest to foot. Spurs and gullies alternate, so that the sun paints every second facet."""
    a = np.arange(-FAN - 5, FAN + 5, spacing)
    a = np.sort(np.append(a + rng.uniform(-.28, .28, len(a)) * spacing, [p[0] for p in peaks]))
    a = a[np.append(True, np.diff(a) > spacing * 0.4)]
    top = np.max([h * np.maximum(0, 1 - np.abs(a - d) / w) ** 1.1 for d, h, w in peaks], axis=0)
    top = np.maximum(top + rng.uniform(-.5, .5, len(a)) * (0.3 + top * 0.11), 0.4)
    rows = []
    for share, back, fold, shift in ((1, 1, .02, 0), (.62, .90, .06, .5), (.27, .80, .07, 0), (None, .70, 0, 0)):
        spur = np.where(np.arange(len(a)) % 2, 1, -1) * fold * rng.uniform(.3, 1.4, len(a))
        r = distance * (back + spur + rng.uniform(-.02, .02, len(a)))
        up = np.full(len(a), -2.5) if share is None else top * (share + rng.uniform(-.1, .1, len(a)) * (share < 1))
        x, y = polar(a + (shift + rng.uniform(-.2, .2, len(a)) * (share != 1)) * spacing, r)
        rows.append(np.stack([x, y, EYE + np.tan(np.radians(up)) * r], 1))
    return rows, top


def build_ridges():
    ridges, pines = Facets(), Facets()
    for number, (distance, colour, peaks) in enumerate(RIDGES):
        rows, top = ridge_rows(distance, peaks, 5.0 - 0.4 * number)
        for level, (upper, lower) in enumerate(zip(rows, rows[1:])):
            for k in range(len(top) - 1):
                quad = np.array([lower[k], lower[k + 1], upper[k + 1], upper[k]])
                for corners in ((0, 1, 2), (0, 2, 3)) if level == 1 else ((0, 1, 3), (1, 2, 3)):
                    tone = rgb("wood") if colour == "wood" else mix(rgb("rock"), rgb("rock_dark"), rng.uniform())
                    if colour == "rock" and level == 0 and top[k] > 7:
                        tone = mix(tone, rgb("snow"), 0.45)
                    if any(in_sight(quad[c]) for c in corners):
                        ridges.add(quad[list(corners)], tone * rng.uniform(.94, 1.06))
        if number == 0:
            plant_ridge(pines, rows, 120)
    keep_seen(ridges)
    place("ridges", "far", ridges.mesh("ridges", "ground"))
    place("far_pines", "far", pines.mesh("far_pines", "ground"))


def keep_seen(ridges):
    """Drops what the land or a nearer ridge hides from the hunter."""
    corners, eye = np.reshape(ridges.points, (-1, 3, 3)), Vector((0, 0, EYE))
    tree = BVHTree.FromPolygons(corners.reshape(-1, 3).tolist(), np.arange(corners.size // 3).reshape(-1, 3).tolist())

    def seen(spot):
        way = Vector(spot) - eye
        return not any(t.ray_cast(eye, way.normalized(), way.length * .998)[0] for t in (land, tree))
    shares = [(a + .04, b + .04, .92 - a - b) for a in np.linspace(0, .88, 6) for b in np.linspace(0, .88, 6) if a + b <= .89]
    keep = np.repeat([any(seen(spot) for spot in (np.array(shares) @ t).tolist()) for t in corners], 3)
    ridges.points = [p for p, k in zip(ridges.points, keep) if k]
    ridges.colours = [c for c, k in zip(ridges.colours, keep) if k]


def plant_ridge(out, rows, wanted):
    """Half pines: two tiers of two triangles, as nobody ever sees their backs."""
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
        for low, high, wide in ((-.06, .68, .17), (.38, 1, .115)):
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
    low, high = ring(3, radius, -0.6), ring(3, radius * 0.6, z)
    for k in range(3):
        n = (k + 1) % 3
        out.add((low[k], low[n], high[n]), tone)
        out.add((low[k], high[n], high[k]), tone)


def pine(tiers, wide, sides=6, stem=True):
    """Long and short corners of the skirts give the ragged outline."""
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
            out.add((skirt[k], skirt[(k + 1) % sides], tip), tone * .92, tone * .92, mix(tone, rgb("pine_tip"), .35))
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
    """A rough ball, tumbled so that no two show the same corner on top."""
    turn, _ = np.linalg.qr(rng.normal(size=(3, 3)))
    ball = BALL @ (turn * np.linalg.det(turn)) * rng.uniform(1 - rough, 1 + rough, (12, 1))
    for f in BALL_FACES:
        up = ball[f, 2].mean()
        if up > -.45 or not on_ground:
            out.add(ball[f] * size + at, mix(low, high, np.clip(up * .6 + .5, 0, 1)) * rng.uniform(.95, 1.05))


def leafy(name):
    out, leaf = Facets(), rgb(name)
    trunk(out, 0.03, 0.5, rgb("birch"))
    for x, y, z, size in ((.02, .02, .78, .20), (-.13, .06, .53, .20), (.13, -.05, .55, .21)):
        blob(out, (x, y, z), (size, size, size * 1.12), leaf * (.64 + .28 * z), leaf * (.85 + .2 * z), .16)
    return out


def bush(leaves, wide):
    """Broad leaves that all spring from one foot, the outer ones leaning; a smooth shape would be a boulder."""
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


def rock(tall):
    out = Facets()
    blob(out, (0, 0, .15), (.6, .5, tall), rgb("rock_dark"), rgb("rock"), .24, True)
    return out


def log():
    """A fallen trunk, one metre thick for its `tall`, six long."""
    out, ends = Facets(), []
    for x, radius in ((-3, .5), (-.4, .47), (3, .38)):
        a = np.arange(6) * math.pi / 3 + .3
        ends.append(np.stack([np.full(6, x), np.cos(a) * radius, np.sin(a) * radius + .42], 1) + rng.uniform(-.04, .04, (6, 3)))
    for one, two in zip(ends, ends[1:]):
        for k in range(6):
            n, tone = (k + 1) % 6, rgb("trunk") * rng.uniform(.9, 1.25)
            out.add((one[k], two[n], two[k]), tone)
            out.add((one[k], one[n], two[n]), tone)
    for end, turn in ((ends[0], 1), (ends[-1], -1)):
        for k in range(1, 5):
            out.add((end[0], end[k + 1], end[k])[::turn], rgb("birch") * rng.uniform(.95, 1.05))
    return out


def blades(count, spread, tall, wide, root, tip):
    out = Facets()
    for k in range(count):
        a, b = rng.uniform(0, 2 * math.pi, 2)
        away, side = np.array([math.cos(b), math.sin(b), 0]), np.array([math.cos(a), math.sin(a), 0]) * wide
        foot = away * spread * math.sqrt((k + .5) / count) - [0, 0, .05]
        top = foot + away * tall * rng.uniform(.05, .4) + [0, 0, tall * rng.uniform(.6, 1.1)]
        out.add((foot - side, foot + side, top), rgb(root), rgb(root), rgb(tip) * rng.uniform(.85, 1.1))
    return out


def build_kinds():
    solid = {
        "pine": [pine(5, .17), pine(4, .20), pine(4, .15)],
        "farpine": [pine(3, .19, 6, stem=False), pine(3, .16, 5, stem=False), pine(3, .175, 6, stem=False)],
        "leafy": [leafy("leaf"), leafy("leaf_gold")],
        "bush": [bush(24, .62), bush(16, .5), bush(20, .7)],
        "log": [log()],
        "rock": [rock(.38), rock(.6), rock(.45)],
    }
    thin = {
        "reeds": [blades(7, .5, 1.5, .05, "moist", "reed")],
        "grass": [blades(8, .6, .60, .07, "grass", "grass_tip"), blades(7, .7, .48, .08, "grass", "dry")],
        "heather": [blades(8, .6, .42, .12, "heather", "heather_tip")],
    }
    # Those that frame the picture are whole: their shadows lie right before the hunter.
    made = {"tallpine": [pine(9, .17, sides=8).mesh("tallpine_a", "ground")]}
    for kind, variants in solid.items():
        made[kind] = [v.front().mesh(f"{kind}_{'abc'[n]}", "ground", v.lifted() if kind == "bush" else None)
                      for n, v in enumerate(variants)]
    for kind, variants in thin.items():     # normals point up: blades take the light of the ground they stand on
        made[kind] = [v.mesh(f"{kind}_{'abc'[n]}", "grass", [(0, 0, 1)] * len(v.points))
                      for n, v in enumerate(variants)]
    return made


# ------------------------------------------------------------------ where things stand

SINK = {"rock": .22, "bush": .28, "farpine": .14}       # share of the height that is below the ground
counts = {}


def hides_route(x, y, top, radius):
    """Would it stand between the eye and an animal's body, anywhere on a route?"""
    far = np.hypot(route_points[:, 0], route_points[:, 1])
    way = route_points / far[:, None]
    along, beside = x * way[:, 0] + y * way[:, 1], np.abs(x * way[:, 1] - y * way[:, 0])
    sight = mix(EYE, height(route_points[:, 0], route_points[:, 1]) + 0.4, along / far)
    return bool(np.any((along > 0) & (along < far + 1) & (beside < radius + 0.8) & (sight < top)))


def put(kind, x, y, tall, variant=None, prefix=""):
    """Plants one, unless it would stand in the water, on a route or in the line of sight."""
    radius = tall * {"pine": .2, "tallpine": .2, "farpine": .2, "leafy": .3}.get(kind, .7)
    z = surface(x, y)
    if kind != "reeds" and from_shore(x, y) < 1.2:
        return False
    if kind not in ("grass", "heather") and (from_route(x, y) < radius + 1.5 or hides_route(x, y, z + tall, radius)):
        return False
    mesh = kinds[kind][rng.integers(len(kinds[kind])) if variant is None else variant]
    wide = tall * rng.uniform(.85, 1.15)
    counts[prefix + kind] = counts.get(prefix + kind, 0) + 1
    turn = rng.uniform(-1, 1)
    if mesh.faces_stand:
        turn = turn * SWAY - math.atan2(x, y)
    else:
        turn *= math.pi
    group = "scope" if prefix else "thin" if kind in ("grass", "heather", "reeds") else "props"
    place(f"{prefix}{kind}_{counts[prefix + kind]:03}", group, mesh, (x, y, z - SINK.get(kind, 0) * tall),
          turn, (wide, wide, tall))
    return True


def scatter(kind, wanted, near, far, sector, low, high, likely, variant=None):
    """Evenly over the picture, not over the land: as many between 50 and 100 m as between 100 and 200 m."""
    for _ in range(wanted * 60):
        x, y = polar(rng.uniform(-sector, sector), math.exp(rng.uniform(math.log(near), math.log(far))))
        if rng.uniform() < likely(x, y) and put(kind, x, y, rng.uniform(low, high), variant):
            wanted -= 1
        if not wanted:
            break


def build_plants():
    for kind, variant, places in (("tallpine", 0, FRAME_PINES), ("rock", None, BOULDERS),
                                  ("log", 0, LOGS), ("leafy", 1, GOLDEN_TREES), ("leafy", 0, GREEN_TREES)):
        for x, y, tall in places:
            put(kind, x, y, tall, variant)
    edge = lambda x, y: .05 < forest(x, y) < .65
    scatter("pine", 68, 60, 170, 84, 8, 15, forest)
    scatter("farpine", 180, 150, 320, 84, 9, 16, forest)
    scatter("leafy", 10, 70, 220, 50, 6, 9, edge, variant=0)
    scatter("bush", 18, 45, 230, 48, 1.2, 2.4, edge)
    scatter("rock", 16, 30, 220, 45, .5, 2, lambda x, y: noise(x, y, 30, 8) > .1)
    scatter("reeds", 30, 40, 200, 45, .8, 1.2, lambda x, y: -.5 < from_shore(x, y) < 1.2)
    scatter("grass", 85, RAIL, 44, 48, .8, 1.5, lambda x, y: step(40, RAIL, y) * (y > RAIL))
    scatter("heather", 50, RAIL, 90, 50, .8, 1.5, lambda x, y: noise(x, y, 16, 4) > .25)
    for x, y in route_points[::10]:      # something to look at behind every stretch of a route
        away = 1 + rng.uniform(5, 15) / math.hypot(x, y)
        for kind, tall in (("bush", 1.5), ("rock", .9), (rng.choice(["pine", "bush", "rock"]), 2.6)):
            put(kind, x * away + rng.normal(0, 2), y * away + rng.normal(0, 2), tall * rng.uniform(.6, 1.2))


def build_scope_details():
    """The scope sees a twentieth of the land at a time, so there it may be twenty times as rich."""
    for _ in range(330):
        middle = route_points[rng.integers(len(route_points))] + rng.normal(0, 6, 2)
        kind = "grass" if rng.uniform() < .85 else "heather"
        for x, y in middle + rng.normal(0, 1, (rng.integers(3, 8), 2)):
            put(kind, x, y, rng.uniform(.6, 1.15), prefix="scope_")
    glints = Facets()
    for x, y, half in stream[rng.integers(len(stream), size=150)]:
        x, y, wide = x + rng.uniform(-.7, .7) * half, y + rng.uniform(-2, 2), rng.uniform(.5, 2.2)
        if from_shore(x, y) < -wide:
            middle, deep = np.array([x, y, surface(x, y) + .03]), np.array([0, rng.uniform(.1, .35), 0])
            across = np.array([y, -x, 0]) / math.hypot(x, y) * wide
            glints.add((middle - across, middle - deep, middle + across), rgb("water"))
            glints.add((middle - across, middle + across, middle + deep), rgb("water"))
    place("scope_glints", "scope", glints.mesh("scope_glints", "water"))


# ------------------------------------------------------------------ sky

def on_dome(direction, up):
    """Heights shrink to the sides: this keeps bands and clouds level in a wide picture."""
    up = math.atan(math.tan(math.radians(min(up, 89.9))) * max(.45, math.cos(math.radians(direction))))
    x, y = polar(direction, 1000 * math.cos(up))
    return np.array([x, y, 1000 * math.sin(up)])


def build_sky(mood, light):
    """Flat bands with slanting edges, then halo, disc, clouds and stars; later ones are painted over earlier ones."""
    out, chance = Facets(), np.random.default_rng(SEED)      # its own dice: all moods get the same shapes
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

    direction, up, size, disc, halo = light["disc"]
    for scale, colour, alpha in ((3.2, halo, .16), (2.0, halo, .22), (1, disc, 1)):
        rim = [on_dome(direction + math.cos(t) * size * scale, up + math.sin(t) * size * scale)
               for t in np.arange(20) * 2 * math.pi / 20]
        for b, c in zip(rim[1:], rim[2:]):
            out.add((rim[0], b, c), np.append(rgb(colour), alpha))

    for direction, up, wide, thick in CLOUDS:
        top, middle, bottom = [
            [on_dome(direction + x * wide, up + thick * (1 - x * x) * chance.uniform(low, high))
             for x in np.linspace(-1, 1, 7)]
            for low, high in ((.5, 1.2), (-.1, .1), (-.54, -.18))]
        for low, high, colour in ((middle, top, light["cloud"]), (bottom, middle, light["cloud_low"])):
            for k in range(6):
                tone = np.append(rgb(colour) * chance.uniform(.97, 1.03), .8)
                out.add((low[k], high[k], high[k + 1]), tone)
                out.add((low[k], high[k + 1], low[k + 1]), tone)
    for _ in range(light["stars"]):
        a, up, size = chance.uniform(-90, 90), 13 + 45 * chance.uniform() ** 1.3, chance.uniform(.05, .14)
        star = (on_dome(a - size, up), on_dome(a, up + size * 1.6), on_dome(a + size, up))
        out.add(star, np.append(rgb("#DCE8F8"), chance.uniform(.35, 1)))
    return out.mesh(f"sky_{mood}", "sky")


# ------------------------------------------------------------------ all together

def check_routes():
    """Looks from the eye at an animal's back, all along the routes, and names what is in the way."""
    owners = np.repeat(np.arange(len(standing)), [len(t) for _, t in standing])
    corners = np.concatenate([t for _, t in standing])
    tree = BVHTree.FromPolygons(corners.reshape(-1, 3).tolist(), np.arange(len(corners) * 3).reshape(-1, 3).tolist())
    eye = Vector((0, 0, EYE))
    for name, line in routes.items():
        for x, y in line:
            way = Vector((x, y, surface(x, y) + 0.5)) - eye
            hit = tree.ray_cast(eye, way.normalized(), way.length - 0.3)
            if hit[0]:
                print(f"hidden: route {name} at {x:.0f}, {y:.0f} behind {standing[owners[hit[2]]][0]}")


def build_solid():
    """One mesh of all props within a bullet's reach, for colliders."""
    near = [t for name, t in standing if not name.startswith(("ground", "water", "bush")) and np.hypot(*t[0, 0, :2]) < 240]
    points, tris = np.unique(np.concatenate(near).reshape(-1, 3).round(2), axis=0, return_inverse=True)
    glb.node("solid", mesh=glb.hull("solid", axes(points), tris.reshape(-1, 3)))


def make_ground(name, path):
    global land, kinds
    throw(1)
    land = build_ground()
    throw(11)                # of all that were tried, these made the finest mountain
    build_ridges()
    throw(3)
    kinds = build_kinds()
    throw(4)
    build_plants()
    throw(5)
    build_scope_details()
    check_routes()
    build_solid()
    for mood, light in LIGHTS.items():
        glb.node(f"sky_{mood}", mesh=build_sky(mood, light).number)
        numbers = {key: value for key, value in light.items() if not isinstance(value, (list, tuple))}
        glb.node(f"light_{mood}", extras={"mist_base": VALLEY, **numbers})
    glb.write(path)
    return f"{glb.triangles()} triangles in the file, {sum(len(t) for _, t in standing)} placed, {len(glb.nodes)} nodes"
