"""Ambient occlusion: soft shadows in folds and corners, stored in the colours of a model.

Multiply sRGB colours by the returned values.
"""
import math

import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree


def sphere_directions(count):
    """Returns directions that are evenly distributed over the sphere."""
    i = np.arange(count) + .5
    z, a = 1 - 2 * i / count, i * math.pi * (3 - math.sqrt(5))
    return np.column_stack([np.cos(a) * np.sqrt(1 - z * z), np.sin(a) * np.sqrt(1 - z * z), z])


def hemisphere_directions(normal, directions):
    """Returns directions in the hemisphere above a surface, most of them near the normal."""
    shifted_directions = directions + normal * 1.02
    return shifted_directions / np.linalg.norm(shifted_directions, axis=1, keepdims=True)


def vertex_light(verts, tris, shadow_distance, ray_count=48, strength=.65):
    """For closed meshes such as an animal's skin. Returns a value per vertex: 1 = no shadow, less in folds."""
    tree = BVHTree.FromPolygons(verts.tolist(), tris.tolist())
    normals = np.zeros_like(verts)
    face_normals = np.cross(verts[tris[:, 1]] - verts[tris[:, 0]], verts[tris[:, 2]] - verts[tris[:, 0]])
    for i in range(3):
        np.add.at(normals, tris[:, i], face_normals)
    normals /= np.maximum(np.linalg.norm(normals, axis=1, keepdims=True), 1e-12)
    directions, light = sphere_directions(ray_count), np.ones(len(verts))
    for vertex, (position, normal) in enumerate(zip(verts, normals)):
        start = Vector(position + normal * shadow_distance * .012)
        light[vertex] = 1 - strength * sum(tree.ray_cast(start, Vector(direction), shadow_distance)[0] is not None
                                           for direction in hemisphere_directions(normal, directions)) / ray_count
    return light ** .45


def face_light(groups, shadow_distance, strength=.6, ray_count=40):
    """For parts built from shapes. groups: triangles (count, 3, 3), which all shade each other. Returns one
    value per triangle for each group.

    Triangles in the same plane get one value, or a large face would show its diagonal. Samples that lie
    inside another shape don't count.
    """
    corners = np.concatenate(groups)
    tree = BVHTree.FromPolygons(corners.reshape(-1, 3).tolist(), np.arange(len(corners) * 3).reshape(-1, 3).tolist())
    directions, samples, keys = sphere_directions(ray_count), {}, []
    group_indices = np.repeat(np.arange(len(groups)), [len(g) for g in groups])
    for triangle, group_index in zip(corners, group_indices):
        normal = np.cross(triangle[1] - triangle[0], triangle[2] - triangle[0])
        area = np.linalg.norm(normal)
        normal /= max(area, 1e-12)
        keys.append((group_index, *np.round(normal, 2), round(float(normal @ triangle[0]), 3)))
        ray_directions = hemisphere_directions(normal, directions)
        for point in (triangle.mean(0), *(triangle * .6 + triangle.mean(0) * .4)):
            hits = [(tree.ray_cast(Vector(point + normal * shadow_distance * .01), Vector(direction), shadow_distance)[1],
                     Vector(direction)) for direction in ray_directions]
            if sum(hit_normal is not None and hit_normal.dot(direction) > 0 for hit_normal, direction in hits) < ray_count * .4:
                samples.setdefault(keys[-1], []).append((area, sum(hit_normal is not None for hit_normal, _ in hits) / ray_count))
    rng, light = np.random.default_rng(7), {}
    for key in dict.fromkeys(keys):
        area, blocked_fractions = np.array(samples.get(key, [(1, .5)])).T
        light[key] = (1 - strength * np.average(blocked_fractions, weights=area + 1e-12)) ** .72 * (1 + .022 * (rng.random() - .5))
    return np.split(np.array([light[k] for k in keys]), np.cumsum([len(g) for g in groups])[:-1])
