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
from land import EYE, mix, polar, smoothstep
from species import SPECIES
from tables import animals

MAX_DIRECTION = 100                    # degrees from straight ahead; there is no ground beyond

# ------------------------------------------------------------------ small tools

# `make_ground` sets more globals: `land` is the ground that is made, `surface_tree` its triangles, for ray
# casts, and `lines_of_sight` lead from the hunter's eye to the routes.
glb = Glb()
obstacles = []               # (name, triangles) of everything that can stop a bullet or block the view


def reseed(salt):
    """Restarts the random numbers for one part of the ground, so that adding grass
    doesn't change the mountains."""
    global rng
    rng = np.random.default_rng((land.seed, salt))


def rgb(colour):
    return looks.rgb(colour, land.palette)


MAX_TURN = math.radians(14)  # largest random turn of things that face the stand


class Facets:
    """Triangles with a colour for each corner. They share no vertices, so that every edge looks sharp."""

    def __init__(self):
        self.points, self.colours, self.is_facing_stand = [], [], False
        self.crowns = []           # of a tree: centre, half size and leaf colour of each crown

    def add(self, points, *colours):
        self.points += list(points)
        self.colours += [np.append(c, 1)[:4] for c in (colours if len(colours) == 3 else colours * 3)]

    def normals(self):
        corners = np.reshape(self.points, (-1, 3, 3))
        face_normals = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
        return face_normals / np.maximum(np.linalg.norm(face_normals, axis=1, keepdims=True), 1e-12)

    def soft_normals(self):
        """Returns normals that are bent towards the sky. Leaves let light through, and a dark bush or crown
        could be mistaken for an animal."""
        return np.repeat(self.normals() * .45 + (0, 0, .55), 3, axis=0)

    def remove_back(self):
        """Removes triangles that can't be seen from the front or slightly above, as the hunter
        never walks around a tree."""
        x, y, z = self.normals().T
        is_visible = np.repeat(np.abs(x) * math.sin(MAX_TURN) + np.maximum(z, 0) * .4 > y, 3)
        self.points = [p for p, keep in zip(self.points, is_visible) if keep]
        self.colours = [c for c, keep in zip(self.colours, is_visible) if keep]
        self.is_facing_stand = True
        return self

    def build_mesh(self, name, material, normals=None):
        self.points = np.reshape(self.points, (-1, 3, 3))
        colours = np.reshape(self.colours, (-1, 3, 4))
        if normals is not None:
            normals = to_gltf_axes(np.reshape(normals, (-1, 3, 3)))
        is_transparent = material in ("water", "ice") and land.reflectivity > 0
        self.name = name
        self.mesh_index = glb.mesh(name, to_gltf_axes(self.points), colours, material, normals,
                                   double_sided=material == "grass", blended=is_transparent)
        return self


def to_gltf_axes(points):
    """Converts to the file's axes: x left, y up, z forwards."""
    return np.asarray(points, float)[..., [0, 2, 1]] * (-1, 1, 1)


def place_node(name, group, facets=None, position=(0, 0, 0), angle=0.0, size=(1, 1, 1), extras=None):
    if group not in glb.nodes:
        glb.node(group)
    quaternion = (0, math.sin(angle / 2), 0, math.cos(angle / 2)) if angle else None
    scale = (size[0], size[2], size[1]) if tuple(size) != (1, 1, 1) else None
    glb.node(name, group, to_gltf_axes(position), quaternion, scale, facets and facets.mesh_index, extras)
    if group in ("land", "props"):
        c, s = math.cos(angle), math.sin(angle)
        obstacles.append((name, facets.points * size @ np.array([(c, s, 0), (-s, c, 0), (0, 0, 1)]) + position))


# ------------------------------------------------------------------ ground and water

FLATNESS = 0.55              # 1 = flat-shaded triangles, 0 = smooth hills
STEEP_WALL = .82             # a cliff is bare rock where the z of its normal is lower
STRETCH = 0.42               # width / length of a triangle; long ones are fine on foreshortened ground
SECTOR_COUNT = 8              # meshes, one for each sector, so that the scope only draws one or two


def point_spacing(radius):
    """Returns the degrees between points: few where animals walk, more near the stand and in the haze."""
    return 9 if radius < land.rail_distance else 2.6 if radius < 42 else 2.0 if radius < 165 else 2.8 if radius < 235 else 4.5


def ground_points():
    """Returns points as (direction, log of distance). Triangles of equal size in this plane look
    equally big from the stand."""
    points, radius, row = [], 1.2, 0
    while radius < 340:
        row_spacing = point_spacing(radius)
        direction = -MAX_DIRECTION + (row % 2) * row_spacing / 2
        while direction <= MAX_DIRECTION:
            spacing = row_spacing if abs(direction) < land.route_sector else max(row_spacing, 7 if abs(direction) < 60 else 10)
            distance = radius * (1 + rng.uniform(-.3, .3) * math.radians(spacing) / STRETCH)
            points.append((direction + rng.uniform(-.3, .3) * spacing, math.log(distance)))
            direction += spacing
        radius *= 1 + 0.95 * math.radians(row_spacing) / STRETCH
        row += 1
    points = np.array(points)
    x, y = polar(points[:, 0], np.exp(points[:, 1]))
    shore_distances, min_distances = land.shore_distance(x, y), 1.2 + 0.012 * np.hypot(x, y)
    return points[((shore_distances > min_distances) | (shore_distances < -4 * min_distances - 5)) & ~land.is_on_cliff(x, y)]


def forced_edges():
    """Yields lines that become edges of the mesh, so that shores and crests are sharp
    without extra triangles."""
    for shore in land.shores:
        yield np.vstack([shore, shore[:1]])
    for line, *_ in land.crest_lines:
        yield line[:, :2]
    for cliff in land.cliffs:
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
    z = land.height(x, y)
    is_water = land.is_wet(x[faces].mean(1), y[faces].mean(1))
    water_vertices = np.unique(faces[is_water])
    z[water_vertices] = land.water_height(x[water_vertices], y[water_vertices])
    positions = np.stack([x, y, z], 1)

    smooth_normals = np.stack([land.height(x - 1, y) - land.height(x + 1, y), land.height(x, y - 1) - land.height(x, y + 1), np.full(len(x), 2.0)], 1)
    smooth_normals /= np.linalg.norm(smooth_normals, axis=1)[:, None]
    colours = land.colour(x, y, np.hypot(smooth_normals[:, 0], smooth_normals[:, 1]))
    water, sectors = Facets(), [(Facets(), []) for _ in range(SECTOR_COUNT)]
    cliff_normals = wall_normals(positions[faces]) if land.pillar_shading < 1 else {}
    for face_index, (face, is_water_face) in enumerate(zip(faces, is_water)):
        centre = positions[face].mean(0)
        if is_water_face:  # far water reflects the bright horizon, near water the darker sky above
            distances = np.hypot(*positions[face, :2].T) if land.reflectivity else np.full(3, math.hypot(*centre[:2]))
            tones = [mix(rgb("water_near"), rgb("water"), smoothstep(50, 190, distance)) for distance in distances]
            if land.is_frozen:          # snow drifts have sharp edges
                coverage = float(land.water_cover(*centre[:2]))
                water.add(positions[face], np.append(mix(tones[0], rgb("cover"), coverage) * rng.uniform(.96, 1.03),
                                                     mix(1 - land.reflectivity, 1, coverage)))
            elif land.reflectivity:     # the flatter the viewing angle, the more of the sky is reflected
                coverage = land.water_cover(*positions[face, :2].T)
                water.add(positions[face], *(np.append(mix(tone, rgb("cover"), corner_coverage),
                                                       mix(1 - land.reflectivity * smoothstep(-10, 90, distance), 1, corner_coverage))
                                             for tone, distance, corner_coverage in zip(tones, distances, coverage)))
            else:
                water.add(positions[face], tones[0] * rng.uniform(.88, 1))
            continue
        sector_fraction = (math.degrees(math.atan2(*centre[:2])) + MAX_DIRECTION) / (2 * MAX_DIRECTION)
        facets, normals = sectors[int(np.clip(sector_fraction * SECTOR_COUNT, 0, SECTOR_COUNT - 1))]
        face_normal = np.cross(positions[face[1]] - positions[face[0]], positions[face[2]] - positions[face[0]])
        face_normal /= np.linalg.norm(face_normal)
        is_steep = face_normal[2] < (STEEP_WALL if land.is_on_cliff(*centre[:2])
                                     else land.bare_normal_z if np.hypot(*centre[:2]) > 45 else min(land.bare_normal_z, .8))
        corner_normals = mix(smooth_normals[face], cliff_normals.get(face_index, face_normal), 1 if is_steep else FLATNESS)
        normals += list(corner_normals / np.linalg.norm(corner_normals, axis=1)[:, None])
        if is_steep and land.layers:
            rock_pieces = list(split_by_layer(positions[face]))
            normals += normals[-3:] * (len(rock_pieces) - 1)
            # Sand covers rock that is less steep.
            rock_fraction = 1 if land.is_on_cliff(*centre[:2]) else smoothstep(land.bare_normal_z, land.bare_normal_z - .12, face_normal[2])
            for corners, tone in rock_pieces:
                facets.add(corners, mix(colours[face].mean(0), tone, rock_fraction))
        elif is_steep:
            is_dusted = land.is_frozen and rng.uniform() < .16
            facets.add(positions[face], mix(mix(rgb("rock"), rgb("rock_dark"), rng.uniform()), rgb("snow"), .5 * is_dusted))
        else:
            facets.add(positions[face], *(mix(colours[face], colours[face].mean(0), 0.6) * rng.uniform(.97, 1.03)))
    for sector, (facets, normals) in enumerate(sectors):
        place_node(f"ground_{'abcdefgh'[sector]}", "land", facets.build_mesh(f"ground_{'abcdefgh'[sector]}", "ground", normals))
    place_node("water", "land", water.build_mesh("water", "ice" if land.is_frozen else "water"))
    if land.reflectivity:
        add_reflection("mirror_land", np.concatenate([np.reshape(facets.points, (-1, 3, 3)) for facets, _ in sectors]),
                       np.concatenate([np.reshape(facets.colours, (-1, 3, 4)) for facets, _ in sectors]))
    return BVHTree.FromPolygons(positions.tolist(), faces.tolist())


def wall_normals(corners):
    """Returns shading normals for the triangles of rock faces, by triangle number. Each is blended with
    the average normal of the wall around it. Otherwise a low sun would light every other pillar, and the
    wall would look chequered."""
    centres, area_normals = corners.mean(1), np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
    face_normals = area_normals / np.linalg.norm(area_normals, axis=1)[:, None]
    is_cliff = (face_normals[:, 2] < STEEP_WALL) & land.is_on_cliff(*centres[:, :2].T)
    normals_by_face = {}
    for face_index in np.flatnonzero(is_cliff):
        # Only triangles that face a similar direction.
        wall_normal = area_normals[is_cliff & (np.linalg.norm(centres - centres[face_index], axis=1) < 14)
                                   & (face_normals @ face_normals[face_index] > .6)].sum(0)
        normals_by_face[face_index] = mix(wall_normal / np.linalg.norm(wall_normal), face_normals[face_index], land.pillar_shading)
    return normals_by_face


def split_by_layer(triangle):
    """Cuts a triangle of bare rock at the boundaries between layers. Yields the pieces with their colours."""
    pieces, layer_bottom, brightness = [np.asarray(triangle)], -np.inf, rng.uniform(.94, 1.05)
    for layer_top, colour in land.layers:
        if layer_bottom < np.max(triangle, 0)[2] and layer_top > np.min(triangle, 0)[2]:
            remaining = []
            for corners in pieces:
                pieces_below, pieces_above = cut_at_height(corners, layer_top)
                for piece in pieces_below:
                    yield piece, rgb(colour) * brightness
                remaining += pieces_above
            pieces = remaining
        layer_bottom = layer_top


def cut_at_height(corners, height):
    """Returns the parts of a triangle below and above a height, as two lists of
    triangles with the same winding."""
    points_below, points_above = [], []
    for a, b in zip(corners, np.roll(corners, -1, 0)):
        (points_below if a[2] <= height else points_above).append(a)
        if (a[2] <= height) != (b[2] <= height):
            crossing = mix(a, b, (height - a[2]) / (b[2] - a[2]))
            points_below.append(crossing)
            points_above.append(crossing)
    return [[np.array((polygon[0], b, c)) for b, c in zip(polygon[1:], polygon[2:])] for polygon in (points_below, points_above)]


def mirrored_points(points):
    return np.asarray(points) * (1, 1, -1) + (0, 0, 2 * land.water_height(0, 0))


def is_seen_in_water(points):
    """Returns for each mirrored point whether the line of sight to it passes through water."""
    x, y, z = np.asarray(points).T
    water_level = land.water_height(0, 0)
    fraction = np.where(z < water_level, (EYE - water_level) / (EYE - z), 2)
    return (fraction < .995) & land.is_wet(x * fraction, y * fraction)


# Grass isn't reflected. Instead, reflected banks are raised by this many metres, so that they hide the feet of
# reflected animals.
GRASS_HEIGHT = .5
# Samples all over a triangle, because often only a strip of a bank is reflected.
SAMPLES = np.array([(a, b, 8 - a - b) for a in range(9) for b in range(9 - a)]) / 8


def add_reflection(name, corners, colours):
    """Adds the reflection of these triangles, as far as the water can show it. They
    are lit like the originals."""
    water_level, reflection, normals = land.water_height(0, 0), Facets(), []
    for points, tones in zip(corners, colours):
        mirrored_triangle = mirrored_points(points + np.outer(points[:, 2] > water_level + .01, (0, 0, GRASS_HEIGHT)))
        if points[:, 2].max() > water_level + .2 and is_seen_in_water(SAMPLES @ mirrored_triangle).any():
            normal = np.cross(points[1] - points[0], points[2] - points[0])
            reflection.add(mirrored_triangle[::-1], *tones[::-1, :3] * .93)
            normals += [normal / max(np.linalg.norm(normal), 1e-9)] * 3
    place_node(name, "mirror", reflection.build_mesh(name, "ground" if land.is_frozen else "image", normals))


def surface_height(x, y):
    """Returns the height of the ground's triangles, which differs slightly from `land.height`."""
    hit = surface_tree.ray_cast(Vector((x, y, 500)), Vector((0, 0, -1)))[0]
    return hit.z if hit else float(land.height(x, y))


# ------------------------------------------------------------------ far ridges

def is_in_sight(point):
    """Returns whether the point is visible, or nearly so, above the land in front of it."""
    distance = math.hypot(point[0], point[1])
    distances = np.linspace(40, 330, 40)
    horizon_slope = ((land.height(point[0] / distance * distances, point[1] / distance * distances) - EYE) / distances).max()
    return (point[2] - EYE) / distance > horizon_slope - 0.017


def ridge_rows(distance, peaks, spacing):
    """Returns four lines from a ridge's crest to its foot, and the crest's height in degrees. Spurs and
    gullies alternate, so that the sun lights every other facet."""
    directions = np.arange(-MAX_DIRECTION - 5, MAX_DIRECTION + 5, spacing)
    directions = np.sort(np.append(directions + rng.uniform(-.28, .28, len(directions)) * spacing, [p[0] for p in peaks]))
    directions = directions[np.append(True, np.diff(directions) > spacing * 0.4)]
    crest_heights = np.max([h * np.maximum(0, 1 - np.abs(directions - d) / w) ** 1.1 for d, h, w in peaks], axis=0)
    crest_heights = np.maximum(crest_heights + rng.uniform(-.5, .5, len(directions)) * (0.3 + crest_heights * 0.11), 0.4)
    rows = []
    for height_fraction, distance_factor, fold_depth, direction_shift in ((1, 1, .02, 0), (.62, .90, .06, .5), (.27, .80, .07, 0), (None, .70, 0, 0)):
        spurs = np.where(np.arange(len(directions)) % 2, 1, -1) * fold_depth * rng.uniform(.3, 1.4, len(directions))
        spurs *= np.clip(crest_heights / 6, .12, 1)  # a low hill has shallow spurs, or its facets would overhang
        distances = distance * (distance_factor + spurs + rng.uniform(-.02, .02, len(directions)))
        elevations = (np.full(len(directions), -2.5) if height_fraction is None
                      else crest_heights * (height_fraction + rng.uniform(-.1, .1, len(directions)) * (height_fraction < 1)))
        x, y = polar(directions + (direction_shift + rng.uniform(-.2, .2, len(directions)) * (height_fraction != 1)) * spacing, distances)
        z = EYE + np.tan(np.radians(elevations)) * distances
        rows.append(np.stack([x, y, np.maximum(z, land.water_height(0, 0)) if land.reflectivity else z], 1))
    return rows, crest_heights


def build_ridges():
    ridges, pines = Facets(), Facets()
    for index, (distance, colour, peaks) in enumerate(land.ridges):
        reseed((land.mountain_seed, index))
        rows, crest_heights = ridge_rows(distance, peaks, 5.0 - 0.4 * index)
        for row, (upper, lower) in enumerate(zip(rows, rows[1:])):
            for k in range(len(crest_heights) - 1):
                quad = np.array([lower[k], lower[k + 1], upper[k + 1], upper[k]])
                for corners in ((0, 1, 2), (0, 2, 3)) if row == 1 else ((0, 1, 3), (1, 2, 3)):
                    tone = rgb("wood") if colour == "wood" else mix(rgb("rock"), rgb("rock_dark"), rng.uniform())
                    if colour == "rock" and row <= land.snow_rows and crest_heights[k] > 7:
                        tone = mix(tone, rgb("snow"), land.snow_whiteness * rng.uniform(.8, 1.1))
                    if any(is_in_sight(quad[c]) for c in corners):
                        ridges.add(quad[list(corners)], tone * rng.uniform(.94, 1.06))
        if index == 0:
            plant_ridge_pines(pines, rows, land.ridge_pine_count)
    if land.mesas:
        build_plain(ridges)
    for index, mesa in enumerate(land.mesas):
        reseed((land.mountain_seed, index, 1))
        build_mesa(ridges, *mesa)
    remove_hidden(ridges)
    place_node("ridges", "far", ridges.build_mesh("ridges", "ground"))
    place_node("far_pines", "far", pines.build_mesh("far_pines", "ground"))
    if land.reflectivity:
        add_reflection("mirror_ridges", ridges.points, np.reshape(ridges.colours, (-1, 3, 4)))


def build_plain(facets):
    """Adds flat land from the end of the ground to the horizon."""
    directions = np.arange(-MAX_DIRECTION, MAX_DIRECTION + 1, 8)
    for near, far in zip(PLAIN_DISTANCES, PLAIN_DISTANCES[1:]):
        for a, b in zip(directions, directions[1:]):
            quad = np.array([(*polar(direction, r), land.floor_height) for direction, r in ((a, near), (b, near), (b, far), (a, far))])
            tone = mix(rgb("meadow"), rgb("dry"), rng.uniform())
            facets.add(quad[[0, 1, 2]], tone * rng.uniform(.97, 1.03))
            facets.add(quad[[0, 2, 3]], tone * rng.uniform(.97, 1.03))


PLAIN_DISTANCES = 325, 430, 600, 850, 1250, 1900, 3000, 5500
# From the foot up: share of the height, distance from the middle (1 = half the width),
# colour of the part above.
MESA_ROWS = (0, 1.5, "soil"), (.34, 1.05, "deep"), (.42, 1, "rust"), (.66, .97, "coral"), (.86, .94, "cream"), (1, .9, "")


def build_mesa(facets, distance, direction, half_degrees, height):
    """Adds the front of a table mountain: walls of pillars and clefts on a slope of rubble."""
    half_width, height = distance * math.tan(math.radians(half_degrees)), distance * math.tan(math.radians(height)) + EYE - land.floor_height
    count = int(np.clip(2 + half_degrees * 1.5, 5, 12)) * 2 + 1
    angles = np.linspace(0, math.pi, count) + rng.uniform(-.3, .3, count) * math.pi / count
    folds = 1 + np.where(np.arange(count) % 2, 1, -1) * rng.uniform(.02, .09, count)
    centre, (ahead, right) = np.array(polar(direction, distance)), (np.array(polar(direction + a, 1)) for a in (0, 90))
    edge_heights = 1 + np.repeat(rng.uniform(-.05, .03, count // 3 + 1), 3)[:count]  # the upper edge has steps
    rows = []
    for height_fraction, width_factor, _ in MESA_ROWS:
        half_widths = (half_width * (1 + (width_factor - 1) * min(1, height / half_width))
                       * (1 + (folds - 1) * (1 if height_fraction > .3 else .5)))[:, None]
        plan_points = centre + right * -np.cos(angles)[:, None] * half_widths - ahead * np.sin(angles)[:, None] * half_widths * .55
        rows.append(np.column_stack([plan_points, land.floor_height
                                     + height * height_fraction * (edge_heights if height_fraction > .8 else np.ones(count))]))
    for (_, _, colour), lower_row, upper_row in zip(MESA_ROWS, rows, rows[1:]):
        for k in range(count - 1):
            for corners in ((lower_row[k], lower_row[k + 1], upper_row[k + 1]), (lower_row[k], upper_row[k + 1], upper_row[k])):
                facets.add(corners, rgb(colour) * rng.uniform(.95, 1.04))


def remove_hidden(ridges):
    """Removes triangles that the land or a nearer ridge hides from the hunter and from the menu's camera,
    which stands higher and sees more of a plain."""
    corners, eyes = np.reshape(ridges.points, (-1, 3, 3)), [Vector((0, 0, EYE)), *([Vector((0, -2, EYE + 3))] if land.mesas else [])]
    tree = BVHTree.FromPolygons(corners.reshape(-1, 3).tolist(), np.arange(corners.size // 3).reshape(-1, 3).tolist())

    def is_visible(point):
        return any(not any(blocker.ray_cast(eye, (Vector(point) - eye).normalized(), (Vector(point) - eye).length * .998)[0]
                           for blocker in (surface_tree, tree))
                   for eye in eyes)
    samples = [(a + .04, b + .04, .92 - a - b) for a in np.linspace(0, .88, 6) for b in np.linspace(0, .88, 6) if a + b <= .89]
    keep = np.repeat([any(is_visible(point) for point in (np.array(samples) @ triangle).tolist()) for triangle in corners], 3)
    ridges.points = [p for p, k in zip(ridges.points, keep) if k]
    ridges.colours = [c for c, k in zip(ridges.colours, keep) if k]


def plant_ridge_pines(facets, rows, count):
    """Adds pines to a ridge: two tiers of two triangles each. They have no backs, which are never seen."""
    while count:
        k, row = rng.integers(len(rows[0]) - 1), rng.choice([0, 1, 1])
        u, v = rng.uniform(size=2)
        foot = mix(mix(rows[row][k], rows[row][k + 1], u), mix(rows[row + 1][k], rows[row + 1][k + 1], u), v)
        height = rng.uniform(11, 19)
        if not is_in_sight(foot + [0, 0, height * .3]):
            continue
        count -= 1
        front = -np.array([foot[0], foot[1], 0]) / np.hypot(foot[0], foot[1])
        right = np.array([-front[1], front[0], 0])
        tone = mix(rgb("pine_dark"), rgb("pine"), rng.uniform())
        if land.ridge_tree_tiers[0][0] > 0:  # otherwise the lowest branches touch the ground and hide the trunk
            trunk_bottom, trunk_top = (foot + [0, 0, height * (land.ridge_tree_tiers[0][0] + z)] for z in (-.16, .06))
            half_thickness = right * height * .022
            facets.add((trunk_bottom + half_thickness, trunk_top + half_thickness, trunk_top - half_thickness), rgb("trunk"))
            facets.add((trunk_bottom + half_thickness, trunk_top - half_thickness, trunk_bottom - half_thickness), rgb("trunk"))
        for low, high, half_width in land.ridge_tree_tiers:
            tip, nose = foot + [0, 0, height * high], foot + front * height * half_width + [0, 0, height * low]
            for side in (-1, 1):
                end = foot + right * side * height * half_width * rng.uniform(.85, 1.15) + [0, 0, height * (low + .03)]
                facets.add((nose, end, tip) if side > 0 else (end, nose, tip), tone)


# ------------------------------------------------------------------ plants and rocks, one metre tall

def ring(count, radius, z, start_angle=0.0, raggedness=0.0):
    k = np.arange(count)
    angles, zigzag = k * 2 * math.pi / count + start_angle, raggedness * np.where(k % 2, 1, -1)
    radii = radius * (1 + zigzag + rng.uniform(-.08, .08, count))
    return np.stack([np.cos(angles) * radii, np.sin(angles) * radii, z - zigzag * radii / 4], 1)


def trunk(facets, radius, height, tone):
    low, high = ring(3, radius, -0.06), ring(3, radius * 0.6, height)
    for k in range(3):
        next_k = (k + 1) % 3
        facets.add((low[k], low[next_k], high[next_k]), tone)
        facets.add((low[k], high[next_k], high[k]), tone)


def pine(tiers, radius, sides=6, has_stem=True):
    """Returns a pine. Long and short corners alternate in each tier, for a ragged outline."""
    facets = Facets()
    if has_stem:
        trunk(facets, 0.022, 0.2, rgb("trunk"))
    for tier in range(tiers):
        fraction = tier / tiers
        bottom = 0.10 + 0.80 * fraction ** 0.92
        tip = np.array([0, 0, 1 if tier == tiers - 1 else min(1, bottom + 1.4 / tiers)])
        skirt = ring(sides, radius * (1 - fraction) ** 0.85 + 0.02, bottom, rng.uniform(0, 6), 0.2)
        for k in range(sides):
            tone = mix(rgb("pine_dark"), rgb("pine"), fraction) * rng.uniform(.93, 1.07)
            facets.add((skirt[k], skirt[(k + 1) % sides], tip), tone * .92, tone * .92, mix(tone, rgb("pine_tip"), land.branch_whiteness))
    return facets


def icosahedron():
    a = np.arange(5) * 2 * math.pi / 5
    belt = lambda angle, z: np.stack([np.cos(a + angle) * .894, np.sin(a + angle) * .894, np.full(5, z)], 1)
    points = np.vstack([[0, 0, 1], belt(0, .447), belt(math.pi / 5, -.447), [0, 0, -1]])
    faces = []
    for k in range(5):
        next_k = (k + 1) % 5
        faces += [(0, 1 + k, 1 + next_k), (1 + k, 6 + k, 1 + next_k), (1 + next_k, 6 + k, 6 + next_k), (11, 6 + next_k, 6 + k)]
    return points, np.array(faces)


BALL, BALL_FACES = icosahedron()


def blob(facets, centre, size, bottom_colour, top_colour, roughness, is_on_ground=False):
    """Adds a rough ball with a random rotation, so that no two look alike."""
    rotation, _ = np.linalg.qr(rng.normal(size=(3, 3)))
    ball = BALL @ (rotation * np.linalg.det(rotation)) * rng.uniform(1 - roughness, 1 + roughness, (12, 1))
    for face in BALL_FACES:
        height = ball[face, 2].mean()
        if height > -.45 or not is_on_ground:
            facets.add(ball[face] * size + centre, mix(bottom_colour, top_colour, np.clip(height * .6 + .5, 0, 1)) * rng.uniform(.95, 1.05))


def crown(facets, centre, size, leaf_colour, bottom_colour, top_colour):
    blob(facets, centre, size, bottom_colour, top_colour, .2)
    facets.crowns.append((np.array(centre), np.array(size), leaf_colour))


def leafy_tree(leaf_name):
    facets, leaf_colour = Facets(), rgb(leaf_name)
    trunk(facets, 0.03, 0.5, rgb("birch"))
    for x, y, z, size in ((.02, .02, .85, .14), (-.11, .06, .71, .15), (.12, 0, .73, .14), (-.17, .03, .50, .15), (.02, -.07, .53, .18),
                          (.19, .05, .52, .14)):
        crown(facets, (x, y, z), (size, size, size * 1.05), leaf_colour, leaf_colour * (.64 + .28 * z), leaf_colour * (.85 + .2 * z))
    return facets


def bush(leaf_count, radius):
    """Returns a bush of broad leaves that grow from one point, the outer ones leaning. A smooth shape
    would look like a boulder."""
    facets = Facets()
    for k in range(leaf_count):
        fraction, angle = math.sqrt((k + .5) / leaf_count), k * 2.4 + rng.uniform(-.3, .3)
        outward, side = np.array([math.cos(angle), math.sin(angle), 0]), np.array([-math.sin(angle), math.cos(angle), 0])
        foot = outward * radius * .5 * fraction - [0, 0, .1]
        tip = outward * radius * fraction + [0, 0, rng.uniform(.9, 1.05) * (1 - .6 * fraction ** 2)]
        middle, half_width = mix(foot, tip, .4) - outward * .07, side * rng.uniform(.17, .24)
        tone = mix(rgb("bush"), rgb("bush_tip"), rng.uniform(.15, .5))
        bright_tone = mix(tone, rgb("bush_tip"), .8)
        facets.add((foot, middle + half_width, tip), tone * .7, tone, bright_tone)
        facets.add((foot, tip, middle - half_width), tone * .7, bright_tone, tone)
    return facets


def stone():
    """Returns a rock whose flat top, at .6 of its height, is a perch for a bird."""
    facets = rock(1)
    facets.points = [np.minimum(p, (9, 9, .6)) for p in facets.points]
    return facets


def birch(leaf_name, crown_count=6, lowest_crown=.46):
    """Returns a birch whose slender white stem shows between the leaves."""
    facets, leaf_colour, lean = Facets(), rgb(leaf_name), rng.uniform(-.05, .05)
    trunk(facets, 0.02, 0.8, rgb("birch"))
    for k in range(crown_count // 3):              # dark marks on the bark
        z = .06 + .8 * k / crown_count + rng.uniform(0, .03)
        facets.add(([-.021 * (k % 2) - .004, -.024, z], [.021 - .021 * (k % 2), -.024, z + .004], [0, -.024, z + .014]), rgb("trunk"))
    for k in range(crown_count):
        fraction = (k + .5) / crown_count          # from the top down, turning around the stem
        z, distance, size = mix(.88, lowest_crown, fraction), .11 * math.sqrt(fraction), .37 / crown_count ** .65 * rng.uniform(.9, 1.1)
        centre = (math.cos(k * 2.4) * distance + lean * z, math.sin(k * 2.4) * distance * .6, z)
        crown(facets, centre, (size, size, size * 1.35), leaf_colour, leaf_colour * (.68 + .25 * z), leaf_colour * (.85 + .2 * z))
    return facets


def distant_birch(leaf_name):
    """Returns a birch of few triangles, for distant woods."""
    facets, leaf_colour = Facets(), rgb(leaf_name)
    facets.add(([-.018, -.06, -.1], [.018, -.06, -.1], [0, -.06, .5]), rgb("birch"))
    width_factor, angle = rng.uniform(.85, 1.15), rng.uniform(0, 6)
    lower, upper = ring(6, .14 * width_factor, rng.uniform(.4, .46), angle, .2), ring(6, .15 * width_factor, rng.uniform(.66, .74), angle + .4, .18)
    foot, top = np.array([rng.uniform(-.05, .05), 0, .25]), np.array([rng.uniform(-.05, .05), 0, 1])
    for k in range(6):
        next_k, tone = (k + 1) % 6, leaf_colour * rng.uniform(.85, 1.05)
        facets.add((lower[next_k], lower[k], foot), tone * .8, tone * .8, tone * .7)
        facets.add((lower[k], lower[next_k], upper[next_k]), tone * .88, tone * .88, tone)
        facets.add((lower[k], upper[next_k], upper[k]), tone * .88, tone, tone)
        facets.add((upper[k], upper[next_k], top), tone, tone, leaf_colour * 1.12)
    facets.crowns = [(np.array([0, 0, z]), np.array([half_width * width_factor, .08, half_height]), leaf_colour)
                     for z, half_width, half_height in ((.33, .07, .07), (.45, .125, .08), (.62, .14, .12), (.84, .07, .12))]
    return facets


def snag():
    """Returns a dead tree on whose top an eagle sits, exactly at the tree's height. The branches point away
    from the stand, because an eagle that is shot falls towards it."""
    facets = Facets()
    for foot, tip, radius in (((-.03, 0, -.1), (0, 0, 1), .035), ((0, .01, .88), (.09, .08, .97), .012),
                              ((0, .01, .49), (-.22, .23, .8), .026), ((0, .01, .65), (.2, .21, .88), .022),
                              ((-.01, .01, .35), (.17, .18, .52), .02), ((-.12, .13, .66), (-.17, .24, .87), .014)):
        foot, tip = np.array(foot), np.array(tip)
        low, high = ring(4, radius, 0), ring(4, radius * .3, 0)
        for k in range(4):
            next_k, tone = (k + 1) % 4, rgb("birch") * rng.uniform(.72, .95)
            facets.add((foot + low[k], foot + low[next_k], tip + high[next_k]), tone)
            facets.add((foot + low[k], tip + high[next_k], tip + high[k]), tone)
    return facets


def rock(height):
    facets = Facets()
    blob(facets, (0, 0, .15), (.6, .5, height), rgb("rock_dark"), rgb("rock"), .24, True)
    return facets


# A rock arch, one metre tall: its outline and that of its opening, from foot to foot.
ARCH = (((-1.1, -.16), (-.9, .2), (-.84, .5), (-.7, .78), (-.42, .95), (-.05, 1), (.34, .96), (.62, .86), (.8, .62), (1.02, .42), (1.2, .16), (1.62, -.16)),
        ((-.52, -.16), (-.5, .16), (-.46, .4), (-.36, .6), (-.2, .72), (.02, .76), (.24, .73), (.4, .62), (.48, .46), (.53, .28), (.58, .08), (.64, -.16)))


def arch():
    """Returns the arch without its back. Its layers match those of the canyon, where it is 21 m tall."""
    facets, rings = Facets(), []
    for outer, inner in zip(*ARCH):
        outer, inner = np.array([outer[0], 0, outer[1]]), np.array([inner[0], 0, inner[1]])
        depth = np.linalg.norm(outer - inner) * .32 + .05
        rings.append([mix(outer, inner, fraction + rng.uniform(-.06, .06) * (0 < fraction < 1)) + np.array([0, depth * y * rng.uniform(.8, 1.15), 0])
                      for fraction, y in ((0, .8), (0, -.2), (.22, -.8), (.66, -1), (1, -.35), (1, .8))])
    for low, high in zip(rings, rings[1:]):
        for k in range(5):
            for corners in ((low[k], high[k + 1], high[k]), (low[k], low[k + 1], high[k + 1])):
                for piece, tone in split_by_layer(np.array(corners) * 21 + (0, 0, 1.5)):
                    facets.add((piece - (0, 0, 1.5)) / 21, tone)
    facets.is_facing_stand = True
    return facets


def juniper(crown_count=5):
    """Returns a short, twisted juniper whose limbs show between dense tufts."""
    facets, bend = Facets(), rng.uniform(-.12, .12)
    joints = np.array([(0, 0, -.06), (bend, 0, .2), (-bend * .4, 0, .42), (bend * .6, 0, .7)])
    limbs = [(*pair, .06 - .014 * k) for k, pair in enumerate(zip(joints, joints[1:]))]
    crown_centres = []
    for k in range(crown_count):
        fraction = (k + .5) / crown_count
        x = .34 * math.sin(math.pi * (.25 + .7 * fraction)) * (1 if k % 2 else -1) * rng.uniform(.6, 1.1)
        crown_centres.append(np.array([x, rng.uniform(-.12, .06), .36 + .52 * fraction]))
        if k % 3 == 0:
            limbs.append((joints[1] * (1 - fraction) + joints[2] * fraction, crown_centres[-1], .026))
    for foot, tip, radius in limbs:
        low, high = ring(3, radius, 0), ring(3, radius * .7, 0)
        for k in range(3):
            next_k, tone = (k + 1) % 3, rgb("trunk") * rng.uniform(.85, 1.1)
            facets.add((foot + low[k], foot + low[next_k], tip + high[next_k]), tone)
            facets.add((foot + low[k], tip + high[next_k], tip + high[k]), tone)
    for centre in crown_centres:
        size, tone = .46 / crown_count ** .5 * rng.uniform(.85, 1.15), rng.uniform(.9, 1.1)
        crown(facets, centre, (size * 1.15, size, size * .85), rgb("juniper_tip") * .9, rgb("juniper") * .85 * tone, rgb("juniper_tip") * tone)
    return facets


def cottonwood(leaf_name):
    """Returns a tree with a broad crown on a forked trunk."""
    facets, leaf_colour = Facets(), rgb(leaf_name)
    trunk(facets, .045, .42, rgb("birch"))
    for side in (-1, 1):
        foot, tip, half_width = np.array([0, 0, .2]), np.array([.22 * side, .02, .6]), np.array([.026, 0, 0])
        facets.add((foot - half_width, foot + half_width, tip), rgb("birch"))
    for x, y, z, size in ((-.3, .04, .48, .17), (.31, .05, .5, .16), (-.17, -.05, .6, .22), (.17, -.04, .62, .22), (-.08, .03, .8, .19), (.13, .05, .82, .17),
                          (0, -.12, .52, .17)):
        crown(facets, (x + rng.uniform(-.03, .03), y, z + rng.uniform(-.03, .03)), (size * 1.1, size, size * .9),
              leaf_colour, leaf_colour * (.62 + .3 * z), leaf_colour * (.86 + .22 * z))
    return facets


def cactus(arms):
    """Returns a ribbed column with arms that turn upwards."""
    facets = Facets()

    def column(points, radius):
        rings = [ring(8, radius * width, 0, .2, .14) * (1, 1, 0) + centre for centre, width in points]
        for low, high in zip(rings, rings[1:]):
            for k in range(8):
                next_k, tone = (k + 1) % 8, mix(rgb("cactus"), rgb("cactus_tip"), .7 * (k % 2))
                facets.add((low[k], low[next_k], high[next_k]), tone)
                facets.add((low[k], high[next_k], high[k]), tone)
    column([(np.array([0, 0, z]), width) for z, width in ((-.05, .8), (.3, 1), (.9, .95), (.97, .6), (1, .05))], .07)
    for side, low, high in arms:
        column([(np.array([x * side, 0, z]), width) for x, z, width in ((.03, low, .8), (.15, low + .03, .9), (.2, low + .1, 1), (.2, high, .95), (.2, high + .05, .1))], .048)
    return facets


def pebbles():
    """Returns small stones, each with a lit and a shaded side."""
    facets = Facets()
    for _ in range(5):
        x, y, width, height = *rng.uniform(-.8, .8, 2), rng.uniform(.14, .42), rng.uniform(.1, .24)
        tone = mix(rgb("rock_dark"), rgb("cream"), rng.uniform(0, .7))
        left, right, top, nose = (np.array([x + a * width, y + b, c * height]) for a, b, c in ((-1, 0, -.2), (1, 0, -.2), (rng.uniform(-.5, .1), .05, 1), (.2, -.1, -.2)))
        facets.add((left, nose, top), tone)
        facets.add((nose, right, top), tone * .74)
    facets.is_facing_stand = True
    return facets


BURIED_FRACTION = .18        # share of a blade's height that is below the ground


def tuft(count, root_name, tip_name, lean=.5, width=.11, widest_at=0):
    """Returns blades of different heights that lean outwards. Their lower ends are below the ground."""
    facets = Facets()
    for k in range(count):
        side = (k + .5) / count * 2 - 1           # from left to right as seen from the stand
        height, half_width = rng.uniform(.55, 1) * (1 - .35 * abs(side)), width * rng.uniform(.75, 1.2)
        foot = np.array([side * .34 + rng.uniform(-.06, .06), rng.uniform(-.12, .12), -BURIED_FRACTION])
        top = foot + [lean * (side * .6 + rng.uniform(-.4, .4)), rng.uniform(-.1, .1), height + BURIED_FRACTION]
        tip_colour = rgb(tip_name) * rng.uniform(.85, 1.1)
        if widest_at:                              # broad leaves have a pointed foot
            left, right = mix(foot, top, widest_at) - [half_width, 0, 0], mix(foot, top, widest_at) + [half_width, 0, .05]
            facets.add((foot, right, top), rgb(root_name), mix(rgb(root_name), tip_colour, .7), tip_colour)
            facets.add((foot, top, left), rgb(root_name), tip_colour, mix(rgb(root_name), tip_colour, .5))
        else:
            facets.add((foot - [half_width, 0, 0], foot + [half_width, 0, 0], top), rgb(root_name) * .92, rgb(root_name), tip_colour)
    facets.is_facing_stand = True
    return facets


def bare_birch():
    """A white stem and many thin twigs that reach up."""
    facets = Facets()
    trunk(facets, .018, .9, rgb("birch"))
    for k in range(13):
        fraction, angle = (k + .5) / 13, k * 2.4
        foot = np.array([0, 0, .3 + .6 * fraction])
        outward = np.array([math.cos(angle), math.sin(angle) * .4, 0]) * (.26 - .16 * fraction) * rng.uniform(.8, 1.2)
        tip, side = foot + outward + [0, 0, .22 - .08 * fraction], np.array([0, 0, .012])
        facets.add((foot - side, foot + side, tip), rgb("birch"), rgb("birch"), rgb("twig"))
        facets.add((foot + side, foot - side, tip), rgb("birch"), rgb("birch"), rgb("twig"))
        twig = mix(foot, tip, .5)
        facets.add((twig - side * .6, twig + side * .6, twig + outward * .2 + [0, 0, .15]), rgb("twig"))
    return facets


def lily():
    """Round leaves on the water, and a flower."""
    facets = Facets()
    for k in range(4):
        angle, distance, radius = k * 2.4, .42 * math.sqrt(k), rng.uniform(.16, .26)
        middle, rotation = np.array([math.cos(angle) * distance, math.sin(angle) * distance, .03]), rng.uniform(0, 6)
        rim = [middle + np.array([math.cos(rotation + t), math.sin(rotation + t), 0]) * radius for t in (0, 1.4, 2.8, 4.2, 5.5)]
        tone = mix(rgb("moist"), rgb("grass_tip"), rng.uniform(.1, .5))
        for b, c in zip(rim[1:], rim[2:]):
            facets.add((rim[0], b, c), tone)
    # An open ring of petals, and a few that stand up within it.
    flower_centre = np.array([.05, 0, .03])
    for petals, length, height, half_width, tone in ((7, .17, .08, .06, .88), (4, .09, .13, .05, 1)):
        for rotation in np.arange(petals) * 2 * math.pi / petals + .3:
            outward, side = np.array([math.cos(rotation), math.sin(rotation), 0]), np.array([-math.sin(rotation), math.cos(rotation), 0]) * half_width
            middle, tip = flower_centre + outward * length * .65 + [0, 0, height * .5], flower_centre + outward * length + [0, 0, height]
            facets.add((flower_centre, middle + side, tip), rgb("bone") * tone)
            facets.add((flower_centre, tip, middle - side), rgb("bone") * tone * .93)
    return facets


def drift():
    """Blown snow on the ice."""
    facets = Facets()
    for k in range(3):
        middle, length = np.array([rng.uniform(-1.5, 1.5), rng.uniform(-3, 3), .02]), rng.uniform(1.2, 3)
        rim = [middle + (x * length, y * length * .5, 0) for x, y in ((-1, .1), (-.3, -.35), (.5, -.2), (1, .1), (.2, .4))]
        for b, c in zip(rim[1:], rim[2:]):
            facets.add((rim[0], b, c), rgb("dry") * rng.uniform(.97, 1))
    return facets


KIND_MAKERS = {
    # Stands beside the hunter. Keeps the triangles of its back, because its shadow is visible.
    "tallpine": lambda: [pine(9, .17, sides=8)],
    "pine": lambda: [pine(5, .17), pine(4, .20), pine(4, .15)],
    "farpine": lambda: [pine(3, .19, 6, has_stem=False), pine(3, .16, 5, has_stem=False), pine(3, .175, 6, has_stem=False)],
    "leafy": lambda: [leafy_tree("leaf"), leafy_tree("leaf_gold")],
    "tallbirch": lambda: [birch("leaf_gold", 14, .6), birch("leaf", 14, .6)],
    "birch": lambda: [birch("leaf_gold"), birch("leaf_gold"), birch("leaf")],
    "farbirch": lambda: [distant_birch("leaf_gold"), distant_birch("leaf_gold"), distant_birch("leaf")],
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
    # The kinds in THIN_KINDS, which are lit like the ground and cast no shadow.
    "pebbles": lambda: [pebbles(), pebbles(), pebbles()],
    "reeds": lambda: [tuft(7, "moist", "reed", .3, .045), tuft(6, "moist", "reed", .45, .05)],
    "grass": lambda: [tuft(8, "meadow", "grass_tip"), tuft(7, "meadow", "dry", .7), tuft(9, "grass", "bush", .55)],
    "lily": lambda: [lily(), lily()],
    "drift": lambda: [drift(), drift()],
    "heather": lambda: [tuft(6, "heather", "heather_tip", .8, .1, widest_at=.6), tuft(5, "heather", "heather_tip", .9, .11, widest_at=.55)],
}
FLOATING_KINDS = ("lily", "drift")
LEAFY_KINDS = ("leafy", "cottonwood", "juniper", "tallJuniper", "tallbirch", "birch", "farbirch", "bush")
THIN_KINDS = ("grass", "heather", "reeds", "pebbles", *FLOATING_KINDS)
STIFF_KINDS = ("rock", "stone", "snag", "arch", "cactus")    # these don't sway in the wind
mesh_cache = {}


def meshes_of(kind):
    """Returns the meshes of a kind; makes them on the first call. Each kind has its own random numbers."""
    global rng
    if kind not in mesh_cache:
        outer_rng = rng
        reseed(sum(map(ord, kind)))
        variants = KIND_MAKERS[kind]()
        if kind in THIN_KINDS:  # normals point up, so that blades are lit like the ground below them
            mesh_cache[kind] = [v.build_mesh(f"{kind}_{'abc'[n]}", "grass", [(0, 0, 1)] * len(v.points)) for n, v in enumerate(variants)]
        else:
            variants = variants if kind in ("tallpine", "arch") else [v.remove_back() for v in variants]
            material = "ground" if kind in STIFF_KINDS else "leaves"
            mesh_cache[kind] = [v.build_mesh(f"{kind}_{'abc'[n]}", material, v.soft_normals() if kind in LEAFY_KINDS else None)
                                for n, v in enumerate(variants)]
        rng = outer_rng
    return mesh_cache[kind]


STROKE_HEIGHT = .036         # height of one stroke in a tree's reflection, as a share of the tree's height


def twigs_of(mesh):
    """Returns single leaves around a tree's crowns. Without them, a crown would look like a dark lump behind
    an animal in the scope. Elsewhere, they aren't drawn."""
    if not hasattr(mesh, "twigs"):
        mesh_rng, mesh.twigs = np.random.default_rng(len(mesh.points)), Facets()
        for centre, size, leaf_colour in mesh.crowns:
            leaf_count, length = (20, size[0]) if len(mesh.crowns) > 4 else (14, .13)
            for k in range(leaf_count * 2):
                angle, distance = (k + mesh_rng.uniform(-.4, .4)) * 2 * math.pi / leaf_count, .96 if k < leaf_count else mesh_rng.uniform(.3, .8)
                direction = np.array([math.cos(angle), 0, math.sin(angle)])
                foot = centre + size * direction * distance * .8 - (0, size[1] * math.sqrt(max(0, 1 - distance * distance)) + .01, 0)
                tip = foot + length * (direction * .32 + [mesh_rng.uniform(-.2, .2), -.04, -.12])
                side = np.cross(tip - foot, (0, 1, 0))
                side *= length * mesh_rng.uniform(.08, .15) / np.linalg.norm(side)
                tone = leaf_colour * mesh_rng.uniform(.78, 1.12)
                mesh.twigs.add((foot + side, foot - side, tip), tone * .86, tone * .86, tone * 1.08)
        mesh.twigs.build_mesh(mesh.name + "_twigs", "leaves", mesh.twigs.soft_normals())
    return mesh.twigs


def stroke_reflection(mesh):
    """Returns the mesh's reflection in still water, drawn as horizontal strokes."""
    if not hasattr(mesh, "image"):
        mesh_rng, mesh.image = np.random.default_rng(len(mesh.points)), Facets()
        edges, tones = mesh.points[:, [[0, 1], [1, 2], [2, 0]]], np.reshape(mesh.colours, (-1, 3, 4))[..., :3].mean(1)
        for k, z in enumerate(np.arange(.01, .99, STROKE_HEIGHT)):
            low, high = edges[:, :, 0, 2], edges[:, :, 1, 2]
            is_cut = (low < z) != (high < z)
            if not is_cut.any():
                continue
            fraction = (z - low[is_cut]) / (high[is_cut] - low[is_cut])
            x = mix(edges[:, :, 0, 0][is_cut], edges[:, :, 1, 0][is_cut], fraction)
            tone = mix(tones[is_cut.any(1)].mean(0) * mesh_rng.uniform(.85, 1), rgb("water"), .42)
            # Long and short strokes alternate, or the edge would look like a saw.
            raggedness = np.ptp(x) * (.12, .3)[k % 2] + .01
            left, right = x.min() + mesh_rng.uniform(-.5, 1) * raggedness, x.max() - mesh_rng.uniform(-.5, 1) * raggedness
            middle, y = mix(left, right, mesh_rng.uniform(.15, .85)), .004 * (k % 2)
            tips = [[left, y, -z], [middle, y, -z - .8 * STROKE_HEIGHT], [right, y, -z], [middle, y, -z + .8 * STROKE_HEIGHT]]
            mesh.image.add((tips[0], tips[1], tips[2]), tone)
            mesh.image.add((tips[0], tips[2], tips[3]), tone)
        mesh.image.build_mesh("image_" + mesh.name, "image", [(0, -.3, .7)] * len(mesh.image.points))
    return mesh.image


def exact_reflection(mesh):
    """Returns the mesh's exact reflection. For things that are too thin or too low for strokes."""
    if not hasattr(mesh, "image"):
        corners, tones = mesh.points * (1, 1, -1), np.reshape(mesh.colours, (-1, 3, 4))[..., :3]
        mesh.image = Facets()
        for (a, b, c), (tone_a, tone_b, tone_c) in zip(corners, mix(tones, rgb("water"), .35)):
            mesh.image.add((a, c, b), tone_a, tone_c, tone_b)
        mesh.image.build_mesh("image_" + mesh.name, "image", [(0, -.3, .7)] * len(mesh.image.points))
    return mesh.image


def above_water(mesh, sunk_fraction):
    """Returns the part of a rock above the water. In clear water, the open underside would be visible."""
    if not hasattr(mesh, "above"):
        mesh.above = Facets()
        for corners, tones in zip(mesh.points, np.reshape(mesh.colours, (-1, 3, 4))):
            for piece in cut_at_height(corners, sunk_fraction)[1]:
                mesh.above.add(piece - (0, 0, sunk_fraction), tones[0])
        mesh.above.build_mesh(mesh.name + "_wet", "ground")
    return mesh.above


# ------------------------------------------------------------------ where things stand

# The land in front of these trees may hide at most this share of their height.
MAX_HIDDEN_STEM = {"leafy": .36, "birch": .34, "farbirch": .2}
# Attempts to plant tufts on a land with one route. Several routes follow the same crest, so the attempts only
# grow with the square root of the number of routes.
SCOPE_TUFT_ATTEMPTS = 1000
SMALL_HEIGHT = .4            # metres; grass could hide animals whose backs are lower
SUNK_FRACTION = {"rock": .22, "bush": .28, "farpine": .14}  # share of the height that is below the ground
plant_counts = {}


def hides_route(x, y, top_height, radius):
    """Returns whether a thing there would stand between the hunter's eye and an animal on any route."""
    distances, directions, sight_heights = lines_of_sight
    forward_distances, side_distances = x * directions[:, 0] + y * directions[:, 1], np.abs(x * directions[:, 1] - y * directions[:, 0])
    return bool(np.any((forward_distances > 0) & (forward_distances < distances + 1) & (side_distances < radius + 0.8)
                       & (mix(EYE, sight_heights, forward_distances / distances) < top_height)))


def plant(kind, x, y, height, variant=None, prefix="", anywhere=False):
    """Plants one thing of this kind and returns true. Returns false if it would stand in the water, on a route
    or in the line of sight; `anywhere` skips these checks."""
    radius = height * (.2 if kind.endswith(("pine", "birch", "cactus")) else .3 if kind == "leafy" else .42 if kind in ("cottonwood", "juniper", "tallJuniper") else .7)
    z = surface_height(x, y)
    if kind not in ("reeds", *FLOATING_KINDS) and land.shore_distance(x, y) < 1.2 and not anywhere:
        return False
    is_thin = kind in THIN_KINDS
    min_distance = .4 if is_thin else radius + 1.5
    if not anywhere and (land.route_distance(x, y) < min_distance or hides_route(x, y, z + height, .2 if is_thin else radius)):
        return False
    if kind in MAX_HIDDEN_STEM:         # a crown without its stem looks like a boulder
        sight_line = Vector((x, y, z + height * MAX_HIDDEN_STEM[kind] - EYE))
        if surface_tree.ray_cast(Vector((0, 0, EYE)), sight_line.normalized(), sight_line.length * .99)[0]:
            return False
    variant = rng.integers(len(meshes_of(kind))) if variant is None else variant
    mesh = meshes_of(kind)[variant]
    width = height * rng.uniform(.85, 1.15)
    plant_counts[prefix + kind] = plant_counts.get(prefix + kind, 0) + 1
    angle = rng.uniform(-1, 1)
    if mesh.is_facing_stand:
        angle = angle * MAX_TURN - math.atan2(x, y)
    else:
        angle *= math.pi
    group = "scope" if prefix else "thin" if is_thin else "props"
    position = np.array([x, y, z - SUNK_FRACTION.get(kind, 0) * height])
    is_reflecting, reflection = land.reflectivity and not land.is_frozen, None
    if is_reflecting and land.is_wet(x, y) and kind in ("reeds", "rock", "stone"):
        if kind == "reeds":
            position[2] += BURIED_FRACTION * height
        else:
            position[2], mesh = z, above_water(mesh, SUNK_FRACTION.get(kind, 0))
        reflection = exact_reflection(mesh)
    elif is_reflecting and not is_thin and height > 3 and is_seen_in_water(mirrored_points(position + [0, 0, height * .6])):
        reflection = stroke_reflection(mesh)
    place_node(f"{prefix}{kind}_{plant_counts[prefix + kind]:03}", group, mesh, position, angle, (width, width, height))
    # The two tall kinds stand beside the hunter, never behind an animal.
    if mesh.crowns and kind not in ("tallbirch", "tallJuniper"):
        place_node(f"scope_{kind}_twigs_{plant_counts[kind]:03}", "scope", twigs_of(mesh), position, angle, (width, width, height))
    if reflection:
        place_node(f"image_{kind}_{plant_counts[kind]:03}", "mirror", reflection, mirrored_points(position), angle, (width, width, height))
    return True


def scatter(kind, count, min_distance, max_distance, max_direction, min_height, max_height, chance_at, variant=None):
    """Plants many, spread evenly over the picture instead of the land: as many between 50 and 100 m
    as between 100 and 200 m. count: their number. min_distance, max_distance: from the stand. max_direction:
    degrees from straight ahead. chance_at(x, y): chance to grow there, 0 to 1."""
    for _ in range(count * 60):
        x, y = polar(rng.uniform(-max_direction, max_direction), math.exp(rng.uniform(math.log(min_distance), math.log(max_distance))))
        if rng.uniform() < chance_at(x, y) and plant(kind, x, y, rng.uniform(min_height, max_height), variant):
            count -= 1
        if not count:
            break


def build_plants():
    land.add_plants(plant, scatter)
    # Bushes, rocks and trees behind every part of a route, so that no animal walks in front of bare land.
    for x, y in land.route_points[::max(10, len(land.route_points) // 52)]:
        distance_factor = 1 + rng.uniform(5, 15) / math.hypot(x, y)
        for kind, height in (("bush", 1.5), ("rock", .9), (rng.choice([land.backdrop_tree, "bush", "rock"]), 3)):
            plant(kind, x * distance_factor + rng.normal(0, 2), y * distance_factor + rng.normal(0, 2), height * rng.uniform(.6, 1.2))


def build_scope_details():
    """Plants tufts along the routes, which only the scope shows. It shows a twentieth of the land at a time,
    so there can be twenty times as much detail."""
    points = land.route_points
    for _ in range(round(SCOPE_TUFT_ATTEMPTS * len(land.routes) ** .5 / 5)):
        centre = points[rng.integers(len(points))]
        centre = centre * (1 + rng.normal(0, rng.choice([2, 9])) / np.hypot(*centre)) + rng.normal(0, 1.5, 2)
        kind = land.scope_plant(*centre, rng.uniform())
        if not kind:
            continue
        for x, y in centre + rng.normal(0, .9, (5, 2)):
            height = rng.uniform(.25, .65)
            if (kind in FLOATING_KINDS) == bool(land.is_wet(x, y)) and land.route_distance(x, y) > rng.uniform(.3, 2):
                plant(kind, x, y, height, prefix="scope_")


# ------------------------------------------------------------------ sky

def on_dome(direction, elevation):
    """Returns a point on the sky. Heights shrink towards the sides, which keeps bands and clouds
    level in a wide picture."""
    elevation = math.atan(math.tan(math.radians(min(elevation, 89.9))) * max(.45, math.cos(math.radians(direction))))
    x, y = polar(direction, 1000 * math.cos(elevation))
    return np.array([x, y, 1000 * math.sin(elevation)])


def build_sky(mood, light):
    """Builds a sky: bands of colour, then halo, disc, clouds, aurora and stars. Later
    ones cover earlier ones.

    Everything with an alpha between .5 and 1 drifts with the clouds.
    """
    # The same seed for each mood, so that all have the same shapes.
    facets, sky_rng = Facets(), np.random.default_rng(land.seed)
    bands, directions = light["bands"], np.arange(-180, 181, 15)
    band_edges = []
    for (elevation, _), (next_elevation, _) in zip(bands, bands[1:] + [(90, "")]):
        wave = sky_rng.uniform(-.3, .3, len(directions)) * min(next_elevation - elevation, 6) * (elevation > 0)
        wave[-1] = wave[0]
        band_edges.append(elevation + wave)
    band_edges.append(np.full(len(directions), 90.0))
    for (_, colour), low, high in zip(bands, band_edges, band_edges[1:]):
        for k in range(len(directions) - 1):
            star_direction, b = on_dome(directions[k], low[k]), on_dome(directions[k + 1], low[k + 1])
            c, d = on_dome(directions[k + 1], high[k + 1]), on_dome(directions[k], high[k])
            facets.add((star_direction, c, b), rgb(colour))
            facets.add((star_direction, d, c), rgb(colour))

    direction, elevation, size, disc, halo = light["disc"] or [None] * 5
    disc_range = [len(facets.points)]
    for scale, colour, alpha in ((3.2, halo, .16), (2.0, halo, .22), (1, disc, 1)) if disc else ():
        rim = [on_dome(direction + math.cos(t) * size * scale, elevation + math.sin(t) * size * scale)
               for t in np.arange(20) * 2 * math.pi / 20]
        for b, c in zip(rim[1:], rim[2:]):
            facets.add((rim[0], b, c), np.append(rgb(colour), alpha))
    disc_range.append(len(facets.points))

    for direction, elevation, half_width, half_thickness in land.clouds:
        top, middle, bottom = [
            [on_dome(direction + x * half_width, elevation + half_thickness * (1 - x * x) * sky_rng.uniform(low, high))
             for x in np.linspace(-1, 1, 7)]
            for low, high in ((.5, 1.2), (-.1, .1), (-.54, -.18))]
        for low, high, colour in ((middle, top, light["cloud"]), (bottom, middle, light["cloud_low"])):
            for k in range(6):
                tone = np.append(rgb(colour) * sky_rng.uniform(.97, 1.03), .8)
                if k > 0:            # at a cloud's tips, its lower and upper line meet
                    facets.add((low[k], high[k], high[k + 1]), tone)
                if k < 5:
                    facets.add((low[k], high[k + 1], low[k + 1]), tone)
    for direction, elevation, half_width, height in light.get("aurora", ()):
        positions, ray_heights = np.linspace(-1, 1, 13), sky_rng.uniform(.5, 1, 13)
        low = [on_dome(direction + x * half_width, elevation + 2.2 * math.sin(x * 3 + direction)) for x in positions]
        high = [on_dome(direction + x * half_width + 2, elevation + 2.2 * math.sin(x * 3 + direction) + height * r)
                for x, r in zip(positions, ray_heights)]
        for k in range(12):
            bright_colour, dim_colour = (np.append(rgb(colour), alpha * (1 - positions[k] ** 2))
                                         for colour, alpha in (("#7CE0B0", .48), ("#6C8CE0", 0)))
            facets.add((low[k], high[k], high[k + 1]), bright_colour, dim_colour, dim_colour)
            facets.add((low[k], high[k + 1], low[k + 1]), bright_colour, dim_colour, bright_colour)
    for _ in range(light["stars"]):
        star_direction, elevation, size = sky_rng.uniform(-90, 90), 13 + 45 * sky_rng.uniform() ** 1.3, sky_rng.uniform(.05, .14)
        star = (on_dome(star_direction - size, elevation), on_dome(star_direction, elevation + size * 1.6), on_dome(star_direction + size, elevation))
        facets.add(star, np.append(rgb("#DCE8F8"), sky_rng.choice((.3, .4, .48, 1))))
    if land.reflectivity:    # the reflected sky lies below the water, which is half transparent
        sky_triangles = np.reshape(facets.points, (-1, 3, 3)), np.reshape(facets.colours, (-1, 3, 4))
        if not land.is_frozen:   # sun and moon are reflected as strokes; a whole disc would look like a plate
            sky_triangles = [np.delete(each, np.arange(*disc_range) // 3, 0) for each in sky_triangles]
        for points, tones in zip(*sky_triangles):
            if 0 < points[:, 2].max() and points[:, 2].min() < 600:
                facets.add(np.minimum(points * (1, 1, -1), (2000, 2000, 0)), *tones * (.94, .95, .97, 1))
        direction, elevation, size, disc, _ = light["disc"] or [None] * 5
        for k in range(56 if disc and elevation < 30 and not land.is_frozen else 0):
            y = (k + .5) / 28 - 1
            half_width = size * math.sqrt(1 - y * y)
            stroke_direction, half_width = direction + half_width * sky_rng.uniform(-.6, .6), half_width * sky_rng.uniform(.25, .6)
            left, top, right, bottom = (on_dome(stroke_direction + x * half_width, elevation + size * (1.7 * y + z)) * (1, 1, -1)
                                        for x, z in ((-1, 0), (.2, .03), (1, 0), (-.2, -.03)))
            facets.add((left, top, right), rgb(disc))
            facets.add((left, right, bottom), rgb(disc))
    return facets.build_mesh(f"sky_{mood}", "sky")


# ------------------------------------------------------------------ all together

def check_routes():
    """Casts rays from the hunter's eye to half a metre above the routes, and prints what blocks them."""
    obstacle_indices = np.repeat(np.arange(len(obstacles)), [len(t) for _, t in obstacles])
    corners = np.concatenate([t for _, t in obstacles])
    tree = BVHTree.FromPolygons(corners.reshape(-1, 3).tolist(), np.arange(len(corners) * 3).reshape(-1, 3).tolist())
    eye = Vector((0, 0, EYE))
    for (name, line), flight_heights in zip(land.route_lines.items(), land.route_heights):
        for (x, y), flight_height in zip(line, flight_heights):
            sight_line = Vector((x, y, surface_height(x, y) + max(flight_height, 0) + 0.5)) - eye
            hit = tree.ray_cast(eye, sight_line.normalized(), sight_line.length - 0.3)
            if hit[0]:
                print(f"hidden: route {name} at {x:.0f}, {y:.0f} behind {obstacles[obstacle_indices[hit[2]]][0]}")


def build_solid():
    """Adds one mesh of all props within a bullet's reach, except bushes, for colliders."""
    triangles = [t for name, t in obstacles if not name.startswith(("ground", "water", "bush")) and np.hypot(*t[0, 0, :2]) < 240]
    points, tris = np.unique(np.concatenate(triangles).reshape(-1, 3).round(2), axis=0, return_inverse=True)
    glb.node("solid", mesh=glb.collision_mesh("solid", to_gltf_axes(points), tris.reshape(-1, 3)))


def make_ground(name, path):
    global land, surface_tree, lines_of_sight
    land = GROUNDS[name]
    reseed(1)
    surface_tree = build_ground()
    build_ridges()
    reseed(4)
    distances = np.hypot(*land.route_points.T)
    back_heights = {prey: max(height for _, _, height, *_ in SPECIES[model]["torso"]) for prey, model in animals().items()}
    clearances = np.concatenate([np.full(len(line), .15 if back_heights[route // 10000] < SMALL_HEIGHT else .4)
                                 for route, line in land.route_lines.items()])
    lines_of_sight = distances, land.route_points / distances[:, None], land.height(*land.route_points.T) + land.route_point_heights + clearances
    build_plants()
    reseed(5)
    build_scope_details()
    check_routes()
    build_solid()
    for mood, light in land.lights.items():
        glb.node(f"sky_{mood}", mesh=build_sky(mood, light).mesh_index)
        light_values = {key: value for key, value in light.items() if not isinstance(value, (list, tuple))}
        glb.node(f"light_{mood}",
                 extras={"mist_base": land.floor_height, "wind_azimuth": land.wind[0], "wind_strength": land.wind[1], **light_values})
    glb.write(path)
    return f"{glb.triangle_count()} triangles in the file, {sum(len(t) for _, t in obstacles)} placed, {len(glb.nodes)} nodes"
