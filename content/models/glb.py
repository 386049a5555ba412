"""Writes binary glTF files. All model scripts use it.

Input uses glTF's own axes: x to the model's left, y up, z forwards, in metres. Triangles are arrays of
corners (count, 3, 3) without shared vertices, so that every edge looks sharp. Colours are sRGB.
"""
import json
import struct

import numpy as np

FPS = 30
FLOAT, USHORT, SHORT, UBYTE, UINT = 5126, 5123, 5122, 5121, 5125


def linear(colour):
    """Converts sRGB colours to linear ones, as glTF requires. The game converts them back while loading."""
    c = np.asarray(colour, float)
    return np.where(c <= .04045, c / 12.92, ((np.maximum(c, 0) + .055) / 1.055) ** 2.4)


def plain(value):
    """Rounds numbers, so that the file is readable and the same on every machine."""
    if isinstance(value, (list, tuple, np.ndarray)):
        return [plain(v) for v in value]
    if isinstance(value, (float, np.floating)):
        return round(float(value), 5) + 0.0
    return int(value) if isinstance(value, np.integer) else value


class Glb:
    def __init__(self):
        self.data, self.known = bytearray(), {}
        self.file = {"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": []}]}
        self.nodes, self.places = {}, {}

    def add(self, kind, entry):
        entries = self.file.setdefault(kind, [])
        entries.append(entry)
        return len(entries) - 1

    def accessor(self, values, shape, component=FLOAT, normalized=False, bounds=False, target=None):
        """Adds an array to the file. Equal arrays are stored once."""
        dtype = {FLOAT: "<f4", USHORT: "<u2", SHORT: "<i2", UBYTE: "u1", UINT: "<u4"}[component]
        values = np.ascontiguousarray(values, dtype)
        key = (values.tobytes(), shape, component)
        if key in self.known:
            return self.known[key]
        view = {"buffer": 0, "byteOffset": len(self.data), "byteLength": values.nbytes}
        if target:
            view["target"] = target
        self.data += values.tobytes()
        self.data += bytes(-len(self.data) % 4)
        entry = {"bufferView": self.add("bufferViews", view), "componentType": component, "count": len(values), "type": shape}
        if normalized:
            entry["normalized"] = True
        if bounds:
            flat = values.reshape(len(values), -1)
            entry["min"], entry["max"] = [float(v) for v in flat.min(0)], [float(v) for v in flat.max(0)]
        self.known[key] = self.add("accessors", entry)
        return self.known[key]

    def material(self, name, double_sided=False, blended=False):
        for index, material in enumerate(self.file.get("materials", [])):
            if material["name"] == name:
                return index
        return self.add("materials", {"name": name, "doubleSided": double_sided, **({"alphaMode": "BLEND"} if blended else {}),
                                      "pbrMetallicRoughness": {"metallicFactor": 0, "roughnessFactor": 1}})

    def mesh(self, name, corners, colours, materials="plain", normals=None, joints=None, double_sided=False, blended=False, light=None):
        """colours: one per triangle or one per corner, RGB or RGBA. materials: one name, or one per triangle.
        joints: (numbers, weights) of each corner, four of each. light: light-map coordinates of each corner."""
        corners = np.asarray(corners, float)
        count = len(corners)
        colours = np.asarray(colours, float)
        if colours.ndim == 2:
            colours = np.repeat(colours[:, None], 3, 1)
        if colours.shape[-1] == 3:
            colours = np.concatenate([colours, np.ones((count, 3, 1))], 2)
        colours = np.concatenate([linear(np.clip(colours[..., :3], 0, 1)), colours[..., 3:]], 2)
        if normals is None:
            flat = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
            flat /= np.maximum(np.linalg.norm(flat, axis=1, keepdims=True), 1e-12)
            normals = np.repeat(flat[:, None], 3, 1)
        names = np.array([materials] * count if isinstance(materials, str) else materials)
        parts = []
        for material in sorted(set(names)):
            mine = names == material
            attributes = {
                "POSITION": self.accessor(corners[mine].reshape(-1, 3), "VEC3", bounds=True, target=34962),
                "NORMAL": self.accessor(np.reshape(normals, (count, 3, 3))[mine].reshape(-1, 3), "VEC3", target=34962),
                "COLOR_0": self.accessor(np.rint(colours[mine].reshape(-1, 4) * 65535), "VEC4", USHORT, True, target=34962)}
            if light is not None:
                attributes["TEXCOORD_0"] = self.accessor(np.asarray(light, float)[mine].reshape(-1, 2), "VEC2", target=34962)
            if joints is not None:
                numbers, weights = (np.reshape(a, (count, 3, 4))[mine].reshape(-1, 4) for a in joints)
                bytes_ = np.rint(weights * 255)
                bytes_[np.arange(len(bytes_)), bytes_.argmax(1)] += 255 - bytes_.sum(1)
                attributes["JOINTS_0"] = self.accessor(np.where(bytes_ > 0, numbers, 0), "VEC4", UBYTE, target=34962)
                attributes["WEIGHTS_0"] = self.accessor(bytes_, "VEC4", UBYTE, True, target=34962)
            size = int(mine.sum()) * 3
            indices = self.accessor(np.arange(size), "SCALAR", USHORT if size < 65535 else UINT, target=34963)
            parts.append({"attributes": attributes, "indices": indices, "material": self.material(str(material), double_sided, blended)})
        return self.add("meshes", {"name": name, "primitives": parts})

    def hull(self, name, points, tris):
        """Adds a collision shape, which is never drawn. It only has positions."""
        part = {"attributes": {"POSITION": self.accessor(points, "VEC3", bounds=True, target=34962)}, "material": self.material("Zone"),
                "indices": self.accessor(np.ravel(tris), "SCALAR", USHORT if len(points) < 65535 else UINT, target=34963)}
        return self.add("meshes", {"name": name, "primitives": [part]})

    def node(self, name, parent=None, at=(0, 0, 0), turn=None, size=None, mesh=None, extras=None):
        """at: position in the whole model. The parent must not be rotated. turn: quaternion x, y, z, w."""
        entry = {"name": name}
        local = np.subtract(at, self.places[parent] if parent else (0, 0, 0))
        if np.abs(local).max() > 1e-9:
            entry["translation"] = plain(local)
        if turn is not None:
            entry["rotation"] = plain(turn)
        if size is not None:
            entry["scale"] = plain(size)
        if mesh is not None:
            entry["mesh"] = mesh
        if extras:
            entry["extras"] = {key: plain(value) for key, value in extras.items()}
        index = self.add("nodes", entry)
        assert name not in self.nodes, f"two nodes {name}"
        self.nodes[name], self.places[name] = index, np.array(at, float)
        if parent:
            self.file["nodes"][self.nodes[parent]].setdefault("children", []).append(index)
        else:
            self.file["scenes"][0]["nodes"].append(index)
        return index

    def skin(self, node, joints):
        """Lets the node's mesh follow the joints. The mesh refers to them by their index in the list."""
        binds = np.tile(np.eye(4), (len(joints), 1, 1))
        binds[:, 3, :3] = [-self.places[j] for j in joints]      # glTF stores matrices by column
        skin = {"joints": [self.nodes[j] for j in joints], "skeleton": self.nodes[joints[0]],
                "inverseBindMatrices": self.accessor(binds.reshape(-1, 16), "MAT4")}
        self.file["nodes"][self.nodes[node]]["skin"] = self.add("skins", skin)

    def clip(self, name, tracks):
        """tracks: (node, "translation"|"rotation"|"scale"): one value per frame. Tracks that never leave
        the rest pose are omitted."""
        samplers, channels = [], []
        for (node, path), values in tracks.items():
            values, entry = np.array(values, float), self.file["nodes"][self.nodes[node]]
            rest = entry.get(path, {"translation": (0, 0, 0), "rotation": (0, 0, 0, 1), "scale": (1, 1, 1)}[path])
            if path == "rotation":
                for i in range(1, len(values)):
                    if values[i] @ values[i - 1] < 0:
                        values[i] *= -1
            if np.abs(values - rest).max() < 1e-5:
                continue
            frames = np.arange(len(values)) / FPS
            if np.ptp(values, axis=0).max() < 1e-6:
                values, frames = values[:1], frames[:1]
            if path == "rotation":
                output = self.accessor(np.rint(values * 32767), "VEC4", SHORT, True)
            else:
                output = self.accessor(values, "VEC3")
            samplers.append({"input": self.accessor(frames, "SCALAR", bounds=True), "output": output, "interpolation": "LINEAR"})
            channels.append({"sampler": len(samplers) - 1, "target": {"node": self.nodes[node], "path": path}})
        self.add("animations", {"name": name, "samplers": samplers, "channels": channels})

    def write(self, path):
        self.file["buffers"] = [{"byteLength": len(self.data)}]
        text = json.dumps(self.file, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        body = struct.pack("<II", len(text), 0x4E4F534A) + text + struct.pack("<II", len(self.data), 0x004E4942) + bytes(self.data)
        with open(path, "wb") as file:
            file.write(struct.pack("<4sII", b"glTF", 2, 12 + len(body)) + body)

    def triangles(self):
        return sum(self.file["accessors"][part["indices"]]["count"] // 3 for mesh in self.file["meshes"] for part in mesh["primitives"])


# ---- Reads files that this module wrote ----
def read(path):
    with open(path, "rb") as file:
        data = file.read()
    size = struct.unpack_from("<I", data, 12)[0]
    return json.loads(data[20:20 + size]), data[28 + size:]


def read_extras(path, node):
    return next(n.get("extras", {}) for n in read(path)[0]["nodes"] if n["name"] == node)


def read_triangles(path, wanted):
    """Returns the corners of all triangles in the nodes whose names `wanted` accepts. These nodes must be at
    the origin."""
    file, data = read(path)
    found = []
    for node in file["nodes"]:
        if "mesh" in node and wanted(node["name"]):
            for part in file["meshes"][node["mesh"]]["primitives"]:
                accessor = file["accessors"][part["attributes"]["POSITION"]]
                start = file["bufferViews"][accessor["bufferView"]]["byteOffset"]
                found.append(np.frombuffer(data, "<f4", accessor["count"] * 3, start).reshape(-1, 3, 3))
    return np.concatenate(found).astype(float)
