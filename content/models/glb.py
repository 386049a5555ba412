"""Writes binary glTF files. All model scripts use it.

Input uses glTF's own axes: x to the model's left, y up, z forwards, in metres. Triangles are arrays of
corners (count, 3, 3) without shared vertices, so that every edge looks sharp. Colours are sRGB.
"""
import json
import struct

import numpy as np

FPS = 30
FLOAT, USHORT, SHORT, UBYTE, UINT = 5126, 5123, 5122, 5121, 5125


def linear_colour(colour):
    """Converts sRGB colours to linear ones, as glTF requires. The game converts them back while loading."""
    c = np.asarray(colour, float)
    return np.where(c <= .04045, c / 12.92, ((np.maximum(c, 0) + .055) / 1.055) ** 2.4)


def rounded(value):
    """Rounds numbers, so that the file is readable and the same on every machine."""
    if isinstance(value, (list, tuple, np.ndarray)):
        return [rounded(v) for v in value]
    if isinstance(value, (float, np.floating)):
        return round(float(value), 5) + 0.0
    return int(value) if isinstance(value, np.integer) else value


class Glb:
    def __init__(self):
        self.data, self.accessor_cache = bytearray(), {}
        self.gltf = {"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": []}]}
        self.nodes, self.positions = {}, {}

    def append(self, list_name, entry):
        entries = self.gltf.setdefault(list_name, [])
        entries.append(entry)
        return len(entries) - 1

    def accessor(self, values, element_type, component_type=FLOAT, normalized=False, bounds=False, target=None):
        """Adds an array to the file. Equal arrays are stored once."""
        dtype = {FLOAT: "<f4", USHORT: "<u2", SHORT: "<i2", UBYTE: "u1", UINT: "<u4"}[component_type]
        values = np.ascontiguousarray(values, dtype)
        key = (values.tobytes(), element_type, component_type)
        if key in self.accessor_cache:
            return self.accessor_cache[key]
        buffer_view = {"buffer": 0, "byteOffset": len(self.data), "byteLength": values.nbytes}
        if target:
            buffer_view["target"] = target
        self.data += values.tobytes()
        self.data += bytes(-len(self.data) % 4)
        entry = {"bufferView": self.append("bufferViews", buffer_view), "componentType": component_type, "count": len(values), "type": element_type}
        if normalized:
            entry["normalized"] = True
        if bounds:
            rows = values.reshape(len(values), -1)
            entry["min"], entry["max"] = [float(v) for v in rows.min(0)], [float(v) for v in rows.max(0)]
        self.accessor_cache[key] = self.append("accessors", entry)
        return self.accessor_cache[key]

    def material(self, name, double_sided=False, blended=False):
        for index, material in enumerate(self.gltf.get("materials", [])):
            if material["name"] == name:
                return index
        return self.append("materials", {"name": name, "doubleSided": double_sided, **({"alphaMode": "BLEND"} if blended else {}),
                                         "pbrMetallicRoughness": {"metallicFactor": 0, "roughnessFactor": 1}})

    def mesh(self, name, corners, colours, materials="plain", normals=None, joints=None, double_sided=False, blended=False, light_uvs=None):
        """colours: one per triangle or one per corner, RGB or RGBA. materials: one name, or one per triangle.
        joints: (indices, weights) of each corner, four of each. light_uvs: of each corner, on the light map."""
        corners = np.asarray(corners, float)
        count = len(corners)
        colours = np.asarray(colours, float)
        if colours.ndim == 2:
            colours = np.repeat(colours[:, None], 3, 1)
        if colours.shape[-1] == 3:
            colours = np.concatenate([colours, np.ones((count, 3, 1))], 2)
        colours = np.concatenate([linear_colour(np.clip(colours[..., :3], 0, 1)), colours[..., 3:]], 2)
        if normals is None:
            face_normals = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
            face_normals /= np.maximum(np.linalg.norm(face_normals, axis=1, keepdims=True), 1e-12)
            normals = np.repeat(face_normals[:, None], 3, 1)
        material_names = np.array([materials] * count if isinstance(materials, str) else materials)
        primitives = []
        for material in sorted(set(material_names)):
            mask = material_names == material
            attributes = {
                "POSITION": self.accessor(corners[mask].reshape(-1, 3), "VEC3", bounds=True, target=34962),
                "NORMAL": self.accessor(np.reshape(normals, (count, 3, 3))[mask].reshape(-1, 3), "VEC3", target=34962),
                "COLOR_0": self.accessor(np.rint(colours[mask].reshape(-1, 4) * 65535), "VEC4", USHORT, True, target=34962)}
            if light_uvs is not None:
                attributes["TEXCOORD_0"] = self.accessor(np.asarray(light_uvs, float)[mask].reshape(-1, 2), "VEC2", target=34962)
            if joints is not None:
                joint_indices, weights = (np.reshape(a, (count, 3, 4))[mask].reshape(-1, 4) for a in joints)
                weight_bytes = np.rint(weights * 255)
                weight_bytes[np.arange(len(weight_bytes)), weight_bytes.argmax(1)] += 255 - weight_bytes.sum(1)
                attributes["JOINTS_0"] = self.accessor(np.where(weight_bytes > 0, joint_indices, 0), "VEC4", UBYTE, target=34962)
                attributes["WEIGHTS_0"] = self.accessor(weight_bytes, "VEC4", UBYTE, True, target=34962)
            corner_count = int(mask.sum()) * 3
            indices = self.accessor(np.arange(corner_count), "SCALAR", USHORT if corner_count < 65535 else UINT, target=34963)
            primitives.append({"attributes": attributes, "indices": indices, "material": self.material(str(material), double_sided, blended)})
        return self.append("meshes", {"name": name, "primitives": primitives})

    def collision_mesh(self, name, points, tris):
        """Adds a collision shape, which is never drawn. It only has positions."""
        primitive = {"attributes": {"POSITION": self.accessor(points, "VEC3", bounds=True, target=34962)}, "material": self.material("Zone"),
                     "indices": self.accessor(np.ravel(tris), "SCALAR", USHORT if len(points) < 65535 else UINT, target=34963)}
        return self.append("meshes", {"name": name, "primitives": [primitive]})

    def node(self, name, parent=None, position=(0, 0, 0), rotation=None, scale=None, mesh=None, extras=None):
        """position: in the whole model. The parent must not be rotated. rotation: quaternion x, y, z, w."""
        node = {"name": name}
        translation = np.subtract(position, self.positions[parent] if parent else (0, 0, 0))
        if np.abs(translation).max() > 1e-9:
            node["translation"] = rounded(translation)
        if rotation is not None:
            node["rotation"] = rounded(rotation)
        if scale is not None:
            node["scale"] = rounded(scale)
        if mesh is not None:
            node["mesh"] = mesh
        if extras:
            node["extras"] = {key: rounded(value) for key, value in extras.items()}
        index = self.append("nodes", node)
        assert name not in self.nodes, f"two nodes {name}"
        self.nodes[name], self.positions[name] = index, np.array(position, float)
        if parent:
            self.gltf["nodes"][self.nodes[parent]].setdefault("children", []).append(index)
        else:
            self.gltf["scenes"][0]["nodes"].append(index)
        return index

    def skin(self, node, joints):
        """Lets the node's mesh follow the joints. The mesh refers to them by their index in the list."""
        inverse_binds = np.tile(np.eye(4), (len(joints), 1, 1))
        inverse_binds[:, 3, :3] = [-self.positions[j] for j in joints]  # glTF stores matrices by column
        skin = {"joints": [self.nodes[j] for j in joints], "skeleton": self.nodes[joints[0]],
                "inverseBindMatrices": self.accessor(inverse_binds.reshape(-1, 16), "MAT4")}
        self.gltf["nodes"][self.nodes[node]]["skin"] = self.append("skins", skin)

    def clip(self, name, tracks):
        """tracks: (node, "translation"|"rotation"|"scale"): one value per frame. Tracks that never leave
        the rest pose are omitted."""
        samplers, channels = [], []
        for (node_name, path), values in tracks.items():
            values, node = np.array(values, float), self.gltf["nodes"][self.nodes[node_name]]
            rest_value = node.get(path, {"translation": (0, 0, 0), "rotation": (0, 0, 0, 1), "scale": (1, 1, 1)}[path])
            if path == "rotation":
                for i in range(1, len(values)):
                    if values[i] @ values[i - 1] < 0:
                        values[i] *= -1
            if np.abs(values - rest_value).max() < 1e-5:
                continue
            times = np.arange(len(values)) / FPS
            if np.ptp(values, axis=0).max() < 1e-6:
                values, times = values[:1], times[:1]
            if path == "rotation":
                output_accessor = self.accessor(np.rint(values * 32767), "VEC4", SHORT, True)
            else:
                output_accessor = self.accessor(values, "VEC3")
            samplers.append({"input": self.accessor(times, "SCALAR", bounds=True), "output": output_accessor, "interpolation": "LINEAR"})
            channels.append({"sampler": len(samplers) - 1, "target": {"node": self.nodes[node_name], "path": path}})
        self.append("animations", {"name": name, "samplers": samplers, "channels": channels})

    def write(self, path):
        self.gltf["buffers"] = [{"byteLength": len(self.data)}]
        json_text = json.dumps(self.gltf, separators=(",", ":")).encode()
        json_text += b" " * (-len(json_text) % 4)
        chunks = struct.pack("<II", len(json_text), 0x4E4F534A) + json_text + struct.pack("<II", len(self.data), 0x004E4942) + bytes(self.data)
        with open(path, "wb") as file:
            file.write(struct.pack("<4sII", b"glTF", 2, 12 + len(chunks)) + chunks)

    def triangle_count(self):
        return sum(self.gltf["accessors"][primitive["indices"]]["count"] // 3 for mesh in self.gltf["meshes"] for primitive in mesh["primitives"])


# ---- Reads files that this module wrote ----
def read(path):
    with open(path, "rb") as file:
        data = file.read()
    json_size = struct.unpack_from("<I", data, 12)[0]
    return json.loads(data[20:20 + json_size]), data[28 + json_size:]


def read_extras(path, node_name):
    return next(node.get("extras", {}) for node in read(path)[0]["nodes"] if node["name"] == node_name)


def read_triangles(path, accepts_name):
    """Returns the corners of all triangles in the nodes whose names `accepts_name` accepts. These nodes must be
    at the origin."""
    gltf, data = read(path)
    triangles = []
    for node in gltf["nodes"]:
        if "mesh" in node and accepts_name(node["name"]):
            for primitive in gltf["meshes"][node["mesh"]]["primitives"]:
                accessor = gltf["accessors"][primitive["attributes"]["POSITION"]]
                offset = gltf["bufferViews"][accessor["bufferView"]]["byteOffset"]
                triangles.append(np.frombuffer(data, "<f4", accessor["count"] * 3, offset).reshape(-1, 3, 3))
    return np.concatenate(triangles).astype(float)
