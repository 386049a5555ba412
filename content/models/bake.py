"""Bakes ambient light and lamp light into light maps, one for each time of day.

Each flat piece gets a patch of the light map. Where the map has the value .5, the piece keeps its own colour;
lamps can make it brighter. Sunlight isn't baked, because its shadows move.
"""
import struct
import zlib
from pathlib import Path

import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree

import looks
from shade import hemisphere_directions, sphere_directions

MAP_SIZE, PIXELS_PER_METRE = 256, 1.75  # pixels per side of a light map, and pixels per metre
RAY_COUNT, MAX_RAY_DISTANCE = 96, 30
# Name, light from looks.py, brightness of the lamps.
HOURS = {"Morn": ("morning", 0), "Dusk": ("dusk", .8), "Night": ("night", 1.15)}
LAMP_COLOUR = looks.rgb("#FFC27A")
MAX_LAMP_DISTANCE = 13


class Patch:
    """The part of the light map for one piece, or for several in the same plane."""

    def __init__(self, outlines):
        points = np.concatenate(outlines)
        first_outline = outlines[0]
        self.normal = np.cross(first_outline[1] - first_outline[0], first_outline[-1] - first_outline[0])
        self.normal /= max(np.linalg.norm(self.normal), 1e-12)
        self.u_axis = first_outline[1] - first_outline[0] if len(outlines) == 1 else np.array([1.0, 0, 0])
        self.u_axis = self.u_axis / max(np.linalg.norm(self.u_axis), 1e-12)
        self.v_axis = np.cross(self.normal, self.u_axis)
        coordinates = np.column_stack([points @ self.u_axis, points @ self.v_axis])
        self.origin, self.size = coordinates.min(0), np.ptp(coordinates, axis=0)
        self.depth, self.outlines = float(points[0] @ self.normal), outlines
        self.pixel_size = [1 if side < .45 else max(2, int(np.ceil(side * PIXELS_PER_METRE)) + 1) for side in self.size]

    def pixel_positions(self):
        """Returns the position of each pixel. If the patch has only one piece, pixels outside it get the
        nearest point on it."""
        width, height = self.pixel_size
        u, v = np.meshgrid(*(np.linspace(0, 1, n) if n > 1 else [.5] for n in (width, height)))
        coordinates = self.origin + np.column_stack([u.ravel(), v.ravel()]) * self.size
        if len(self.outlines) == 1:
            corners = np.column_stack([self.outlines[0] @ self.u_axis, self.outlines[0] @ self.v_axis])
            coordinates = clamp_to_outline(coordinates, corners)
            coordinates += (corners.mean(0) - coordinates) * .03
        return coordinates[:, :1] * self.u_axis + coordinates[:, 1:] * self.v_axis + self.normal * self.depth

    def texture_coordinates(self, corners):
        """Returns the texture coordinates of a piece, from the centre of the first pixel to that of the last."""
        fractions = (np.column_stack([corners @ self.u_axis, corners @ self.v_axis]) - self.origin) / np.maximum(self.size, 1e-9)
        pixels = np.array(self.pixel_size)
        return (self.map_position + .5 + np.where(pixels > 1, fractions, 0) * (pixels - 1)) / MAP_SIZE


def clamp_to_outline(points, corners):
    """Moves points outside a convex outline to its edge."""
    nearest, nearest_distances = points.copy(), np.full(len(points), np.inf)
    is_outside = np.zeros(len(points), bool)
    for a, b in zip(corners, np.roll(corners, -1, 0)):
        edge = b - a
        is_outside |= edge[0] * (points[:, 1] - a[1]) - edge[1] * (points[:, 0] - a[0]) < -1e-9
        t = np.clip((points - a) @ edge / max(edge @ edge, 1e-12), 0, 1)
        candidates = a + t[:, None] * edge
        distances = np.linalg.norm(points - candidates, axis=1)
        nearest[distances < nearest_distances], nearest_distances = (candidates[distances < nearest_distances],
                                                                     np.minimum(distances, nearest_distances))
    return np.where(is_outside[:, None], nearest, points)


def pack(patches):
    """Places the patches in rows, the highest first."""
    x = y = row_height = 0
    for patch in sorted(patches, key=lambda p: (-p.pixel_size[1], -p.pixel_size[0])):
        width, height = patch.pixel_size
        if x + width > MAP_SIZE:
            x, y, row_height = 0, y + row_height, 0
        patch.map_position, row_height = np.array([x, y]), max(row_height, height)
        x += width
        assert y + height <= MAP_SIZE, f"the light map is full: {sum(p.pixel_size[0] * p.pixel_size[1] for p in patches)} pixels"


def triangle_fan(corners):
    return [(0, k, k + 1) for k in range(1, len(corners) - 1)]


def bake(pieces, has_patch, floor, lamps, path):
    """Writes a light map for each time of day, beside `path`. pieces: (corners, colour, node). has_patch:
    whether each piece gets a patch; the others only block and reflect light. Returns the texture coordinates
    of each piece, or None for pieces without a patch."""
    points, triangles, piece_indices = [], [], []
    for index, (corners, *_) in enumerate(pieces):
        triangles += [tuple(len(points) + i for i in t) for t in triangle_fan(corners)]
        piece_indices += [index] * (len(corners) - 2)
        points += corners.tolist()
    tree = BVHTree.FromPolygons(points, triangles)
    normals = np.array([np.cross(c[1] - c[0], c[2] - c[0]) for c, *_ in pieces])
    normals /= np.maximum(np.linalg.norm(normals, axis=1)[:, None], 1e-12)
    tones = np.array([np.mean(np.atleast_2d(tone), 0) for _, tone, _ in pieces])

    ground_pieces = [n for n, (_, _, node) in enumerate(pieces) if node == "floor"]
    patches = {n: Patch([corners]) for n, (corners, _, node) in enumerate(pieces) if has_patch[n] and node != "floor"}
    ground_patch = Patch([pieces[n][0] for n in ground_pieces])
    patches.update(dict.fromkeys(ground_pieces, ground_patch))
    all_patches = list(dict.fromkeys(patches.values()))
    pack(all_patches)

    lights = {hour: (looks.LIGHTS[light], lamp_power) for hour, (light, lamp_power) in HOURS.items()}
    light_maps = {hour: np.zeros((MAP_SIZE, MAP_SIZE, 3)) for hour in HOURS}
    directions = sphere_directions(RAY_COUNT)
    for patch in all_patches:
        directions_above = hemisphere_directions(patch.normal, directions)
        rays = [Vector(direction) for direction in directions_above]
        colours_by_hour, is_hidden = {hour: [] for hour in HOURS}, []
        for position in patch.pixel_positions() + patch.normal * .03:
            start = Vector(position)
            hits = [tree.ray_cast(start, ray, MAX_RAY_DISTANCE)[2] for ray in rays]
            is_free = np.array([hit is None for hit in hits])
            hit_pieces = np.array([piece_indices[hit] for hit in hits if hit is not None], int)
            is_back_face = (normals[hit_pieces] * directions_above[~is_free]).sum(1) > .02 if len(hit_pieces) else np.zeros(0, bool)
            is_hidden.append(is_back_face.sum() > RAY_COUNT * .3)
            lamp_brightness = lamp_light(tree, position, patch.normal, lamps)
            for hour, (light, lamp_power) in lights.items():
                sky, earth, sun = (looks.rgb(light[key]) for key in ("sky", "earth", "sun"))
                sky_light = earth + (sky - earth) * (directions_above[is_free][:, 2:] * .75 + .5)
                to_sun = sun_direction(light)
                sunlight = np.maximum(normals[hit_pieces] @ to_sun, 0)[:, None] * sun * light["sun_strength"] * .45
                bounced_light = tones[hit_pieces] * ((sky + earth) * .32 + sunlight) * ~is_back_face[:, None]
                colours_by_hour[hour].append((sky_light.sum(0) + bounced_light.sum(0)) / RAY_COUNT + LAMP_COLOUR * lamp_brightness * lamp_power)
        is_hidden = np.array(is_hidden)
        width, height = patch.pixel_size
        x, y = patch.map_position
        for hour, colours in colours_by_hour.items():
            light_maps[hour][y:y + height, x:x + width] = fill_hidden(np.reshape(colours, (height, width, 3)), is_hidden.reshape(height, width))
    for hour, light in light_maps.items():
        write_png(Path(path).with_name(f"{Path(path).stem}_{hour}.png"), np.clip(light * 127.5, 0, 255).round().astype(np.uint8))
    return [patches[n].texture_coordinates(corners) if n in patches else None for n, (corners, *_) in enumerate(pieces)]


def sun_direction(light):
    azimuth, elevation = np.radians(light["sun_azimuth"]), np.radians(light["sun_height"])
    return np.array([np.sin(azimuth) * np.cos(elevation), np.cos(azimuth) * np.cos(elevation), np.sin(elevation)])


def lamp_light(tree, position, normal, lamps):
    brightness = 0.0
    for lamp_position, lamp_power in lamps:
        to_lamp = lamp_position - position
        distance = np.linalg.norm(to_lamp)
        incidence_cosine = to_lamp @ normal / max(distance, 1e-6)
        if incidence_cosine > 0 and distance < MAX_LAMP_DISTANCE and tree.ray_cast(Vector(position), Vector(to_lamp / distance), distance)[0] is None:
            brightness += lamp_power * incidence_cosine / (1 + (distance / 1.5) ** 2) * (1 - distance / MAX_LAMP_DISTANCE)
    return brightness


def fill_hidden(light, is_hidden):
    """Gives pixels that lie inside another shape the light of their neighbours. Otherwise they
    would show as dark edges."""
    light, is_known = light.copy(), ~is_hidden
    while is_known.any() and not is_known.all():
        padded_light, padded_known = np.pad(light * is_known[..., None], ((1, 1), (1, 1), (0, 0))), np.pad(is_known, 1)
        neighbours = [(slice(1 + dy, 1 + dy + light.shape[0]), slice(1 + dx, 1 + dx + light.shape[1])) for dx, dy in ((0, 1), (1, 0), (0, -1), (-1, 0))]
        count = sum(padded_known[neighbour].astype(int) for neighbour in neighbours)
        is_new = ~is_known & (count > 0)
        light[is_new] = (sum(padded_light[neighbour] for neighbour in neighbours) / np.maximum(count, 1)[..., None])[is_new]
        is_known = is_known | is_new
    return light


def write_png(path, rows):
    """rows: from top to bottom."""
    chunk = lambda chunk_type, data: struct.pack(">I", len(data)) + chunk_type + data + struct.pack(">I", zlib.crc32(chunk_type + data))
    pixel_data = b"".join(b"\0" + row.tobytes() for row in rows)
    header = struct.pack(">IIBBBBB", rows.shape[1], rows.shape[0], 8, 2, 0, 0, 0)
    path.write_bytes(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", header) + chunk(b"IDAT", zlib.compress(pixel_data, 9)) + chunk(b"IEND", b""))
