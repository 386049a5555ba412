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
from shade import hemisphere, sphere

SIZE, GRAIN = 256, 1.75      # pixels per side of a light map, and pixels per metre
RAYS, REACH = 96, 30
# Name, light from looks.py, brightness of the lamps.
HOURS = {"Morn": ("morning", 0), "Dusk": ("dusk", .8), "Night": ("night", 1.15)}
LAMP = looks.rgb("#FFC27A")
LAMP_REACH = 13


class Patch:
    """The part of the light map for one piece, or for several in the same plane."""

    def __init__(self, outlines):
        points = np.concatenate(outlines)
        first = outlines[0]
        self.normal = np.cross(first[1] - first[0], first[-1] - first[0])
        self.normal /= max(np.linalg.norm(self.normal), 1e-12)
        self.across = first[1] - first[0] if len(outlines) == 1 else np.array([1.0, 0, 0])
        self.across = self.across / max(np.linalg.norm(self.across), 1e-12)
        self.up = np.cross(self.normal, self.across)
        flat = np.column_stack([points @ self.across, points @ self.up])
        self.low, self.size = flat.min(0), np.ptp(flat, axis=0)
        self.depth, self.outlines = float(points[0] @ self.normal), outlines
        self.pixels = [1 if side < .45 else max(2, int(np.ceil(side * GRAIN)) + 1) for side in self.size]

    def spots(self):
        """Returns the position of each pixel. If the patch has only one piece, pixels outside it get the
        nearest point on it."""
        w, h = self.pixels
        u, v = np.meshgrid(*(np.linspace(0, 1, n) if n > 1 else [.5] for n in (w, h)))
        flat = self.low + np.column_stack([u.ravel(), v.ravel()]) * self.size
        if len(self.outlines) == 1:
            corners = np.column_stack([self.outlines[0] @ self.across, self.outlines[0] @ self.up])
            flat = clamp_to(flat, corners)
            flat += (corners.mean(0) - flat) * .03
        return flat[:, :1] * self.across + flat[:, 1:] * self.up + self.normal * self.depth

    def points(self, corners):
        """Returns the texture coordinates of a piece, from the centre of the first pixel to that of the last."""
        flat = (np.column_stack([corners @ self.across, corners @ self.up]) - self.low) / np.maximum(self.size, 1e-9)
        pixels = np.array(self.pixels)
        return (self.at + .5 + np.where(pixels > 1, flat, 0) * (pixels - 1)) / SIZE


def clamp_to(points, corners):
    """Moves points outside a convex outline to its edge."""
    best, away = points.copy(), np.full(len(points), np.inf)
    out = np.zeros(len(points), bool)
    for a, b in zip(corners, np.roll(corners, -1, 0)):
        way = b - a
        out |= way[0] * (points[:, 1] - a[1]) - way[1] * (points[:, 0] - a[0]) < -1e-9
        t = np.clip((points - a) @ way / max(way @ way, 1e-12), 0, 1)
        spot = a + t[:, None] * way
        far = np.linalg.norm(points - spot, axis=1)
        best[far < away], away = spot[far < away], np.minimum(far, away)
    return np.where(out[:, None], best, points)


def pack(patches):
    """Places the patches in rows, the highest first."""
    x = y = row = 0
    for patch in sorted(patches, key=lambda p: (-p.pixels[1], -p.pixels[0])):
        w, h = patch.pixels
        if x + w > SIZE:
            x, y, row = 0, y + row, 0
        patch.at, row = np.array([x, y]), max(row, h)
        x += w
        assert y + h <= SIZE, f"the light map is full: {sum(p.pixels[0] * p.pixels[1] for p in patches)} pixels"


def triangles(corners):
    return [(0, k, k + 1) for k in range(1, len(corners) - 1)]


def bake(pieces, mapped, floor, lamps, path):
    """Writes a light map for each time of day, beside `path`. pieces: (corners, colour, node). mapped:
    whether each piece gets a patch; the others only block and reflect light. Returns the texture coordinates
    of each piece, or None for pieces without a patch."""
    points, sides, owners = [], [], []
    for number, (corners, *_) in enumerate(pieces):
        sides += [tuple(len(points) + i for i in t) for t in triangles(corners)]
        owners += [number] * (len(corners) - 2)
        points += corners.tolist()
    tree = BVHTree.FromPolygons(points, sides)
    normals = np.array([np.cross(c[1] - c[0], c[2] - c[0]) for c, *_ in pieces])
    normals /= np.maximum(np.linalg.norm(normals, axis=1)[:, None], 1e-12)
    tones = np.array([np.mean(np.atleast_2d(tone), 0) for _, tone, _ in pieces])

    ground = [n for n, (_, _, node) in enumerate(pieces) if node == "floor"]
    patches = {n: Patch([corners]) for n, (corners, _, node) in enumerate(pieces) if mapped[n] and node != "floor"}
    common = Patch([pieces[n][0] for n in ground])
    patches.update(dict.fromkeys(ground, common))
    every = list(dict.fromkeys(patches.values()))
    pack(every)

    moods = {hour: (looks.LIGHTS[light], power) for hour, (light, power) in HOURS.items()}
    maps = {hour: np.zeros((SIZE, SIZE, 3)) for hour in HOURS}
    directions = sphere(RAYS)
    for patch in every:
        ways = hemisphere(patch.normal, directions)
        rays = [Vector(w) for w in ways]
        values, hidden = {hour: [] for hour in HOURS}, []
        for spot in patch.spots() + patch.normal * .03:
            start = Vector(spot)
            hits = [tree.ray_cast(start, ray, REACH)[2] for ray in rays]
            free = np.array([hit is None for hit in hits])
            met = np.array([owners[hit] for hit in hits if hit is not None], int)
            behind = (normals[met] * ways[~free]).sum(1) > .02 if len(met) else np.zeros(0, bool)
            hidden.append(behind.sum() > RAYS * .3)
            shine = lamp_light(tree, spot, patch.normal, lamps)
            for hour, (light, power) in moods.items():
                sky, earth, sun = (looks.rgb(light[key]) for key in ("sky", "earth", "sun"))
                open_ = earth + (sky - earth) * (ways[free][:, 2:] * .75 + .5)
                to_sun = sunward(light)
                lit = np.maximum(normals[met] @ to_sun, 0)[:, None] * sun * light["sun_strength"] * .45
                back = tones[met] * ((sky + earth) * .32 + lit) * ~behind[:, None]
                values[hour].append((open_.sum(0) + back.sum(0)) / RAYS + LAMP * shine * power)
        hidden = np.array(hidden)
        w, h = patch.pixels
        x, y = patch.at
        for hour, found in values.items():
            maps[hour][y:y + h, x:x + w] = fill_hidden(np.reshape(found, (h, w, 3)), hidden.reshape(h, w))
    for hour, light in maps.items():
        write_png(Path(path).with_name(f"{Path(path).stem}_{hour}.png"), np.clip(light * 127.5, 0, 255).round().astype(np.uint8))
    return [patches[n].points(corners) if n in patches else None for n, (corners, *_) in enumerate(pieces)]


def sunward(light):
    a, h = np.radians(light["sun_azimuth"]), np.radians(light["sun_height"])
    return np.array([np.sin(a) * np.cos(h), np.cos(a) * np.cos(h), np.sin(h)])


def lamp_light(tree, spot, normal, lamps):
    sum_ = 0.0
    for place, power in lamps:
        way = place - spot
        far = np.linalg.norm(way)
        falls = way @ normal / max(far, 1e-6)
        if falls > 0 and far < LAMP_REACH and tree.ray_cast(Vector(spot), Vector(way / far), far)[0] is None:
            sum_ += power * falls / (1 + (far / 1.5) ** 2) * (1 - far / LAMP_REACH)
    return sum_


def fill_hidden(light, hidden):
    """Gives pixels that lie inside another shape the light of their neighbours. Otherwise they
    would show as dark edges."""
    light, known = light.copy(), ~hidden
    while known.any() and not known.all():
        padded, seen = np.pad(light * known[..., None], ((1, 1), (1, 1), (0, 0))), np.pad(known, 1)
        around = [(slice(1 + dy, 1 + dy + light.shape[0]), slice(1 + dx, 1 + dx + light.shape[1])) for dx, dy in ((0, 1), (1, 0), (0, -1), (-1, 0))]
        count = sum(seen[part].astype(int) for part in around)
        new = ~known & (count > 0)
        light[new] = (sum(padded[part] for part in around) / np.maximum(count, 1)[..., None])[new]
        known = known | new
    return light


def write_png(path, rows):
    """rows: from top to bottom."""
    chunk = lambda kind, data: struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    raw = b"".join(b"\0" + row.tobytes() for row in rows)
    head = struct.pack(">IIBBBBB", rows.shape[1], rows.shape[0], 8, 2, 0, 0, 0)
    path.write_bytes(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", head) + chunk(b"IDAT", zlib.compress(raw, 9)) + chunk(b"IEND", b""))
