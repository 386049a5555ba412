"""Ambient occlusion: soft shadows in folds and corners, stored in the colours of a model.

Multiply sRGB colours by the returned values.
"""
import math

import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree


def sphere(rays):
    """Returns directions that are evenly distributed over the sphere."""
    i = np.arange(rays) + .5
    z, a = 1 - 2 * i / rays, i * math.pi * (3 - math.sqrt(5))
    return np.column_stack([np.cos(a) * np.sqrt(1 - z * z), np.sin(a) * np.sqrt(1 - z * z), z])


def hemisphere(normal, directions):
    """Returns directions in the hemisphere above a surface, most of them near the normal."""
    way = directions + normal * 1.02
    return way / np.linalg.norm(way, axis=1, keepdims=True)


def vertex_light(verts, tris, reach, rays=48, strength=.65):
    """For closed meshes such as an animal's skin. Returns a value per vertex: 1 = no shadow, less in folds."""
    tree = BVHTree.FromPolygons(verts.tolist(), tris.tolist())
    normals = np.zeros_like(verts)
    face = np.cross(verts[tris[:, 1]] - verts[tris[:, 0]], verts[tris[:, 2]] - verts[tris[:, 0]])
    for i in range(3):
        np.add.at(normals, tris[:, i], face)
    normals /= np.maximum(np.linalg.norm(normals, axis=1, keepdims=True), 1e-12)
    directions, light = sphere(rays), np.ones(len(verts))
    for v, (p, n) in enumerate(zip(verts, normals)):
        start = Vector(p + n * reach * .012)
        light[v] = 1 - strength * sum(tree.ray_cast(start, Vector(w), reach)[0] is not None for w in hemisphere(n, directions)) / rays
    return light ** .45


def face_light(groups, reach, strength=.6, rays=40):
    """For parts built from shapes. groups: triangles (count, 3, 3), which all shade each other. Returns one
    value per triangle for each group.

    Triangles in the same plane get one value, or a large face would show its diagonal. Samples that lie
    inside another shape don't count.
    """
    corners = np.concatenate(groups)
    tree = BVHTree.FromPolygons(corners.reshape(-1, 3).tolist(), np.arange(len(corners) * 3).reshape(-1, 3).tolist())
    directions, faces, keys = sphere(rays), {}, []
    owners = np.repeat(np.arange(len(groups)), [len(g) for g in groups])
    for t, owner in zip(corners, owners):
        n = np.cross(t[1] - t[0], t[2] - t[0])
        area = np.linalg.norm(n)
        n /= max(area, 1e-12)
        keys.append((owner, *np.round(n, 2), round(float(n @ t[0]), 3)))
        way = hemisphere(n, directions)
        for spot in (t.mean(0), *(t * .6 + t.mean(0) * .4)):
            hits = [(tree.ray_cast(Vector(spot + n * reach * .01), Vector(w), reach)[1], Vector(w)) for w in way]
            if sum(h is not None and h.dot(w) > 0 for h, w in hits) < rays * .4:
                faces.setdefault(keys[-1], []).append((area, sum(h is not None for h, _ in hits) / rays))
    rng, light = np.random.default_rng(7), {}
    for key in dict.fromkeys(keys):
        area, blocked = np.array(faces.get(key, [(1, .5)])).T
        light[key] = (1 - strength * np.average(blocked, weights=area + 1e-12)) ** .72 * (1 + .022 * (rng.random() - .5))
    return np.split(np.array([light[k] for k in keys]), np.cumsum([len(g) for g in groups])[:-1])
