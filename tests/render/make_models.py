"""Makes the two small models for the picture tests: python3 tests/render/make_models.py

A meadow with pines, water, a sky and its light; a hound made of boxes, with a skeleton and a clip. The tests don't use
the game's own models, so those can change without new reference pictures.
"""
import json
import math
import os
import struct

HERE = os.path.dirname(os.path.abspath(__file__))


class Glb:
    def __init__(self):
        self.data = b""
        self.file = {"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": []}], "nodes": [], "meshes": [],
                     "materials": [], "accessors": [], "bufferViews": []}

    def numbers(self, rows, kind, code="f"):
        width = {"SCALAR": 1, "VEC3": 3, "VEC4": 4, "MAT4": 16}[kind]
        flat = [x for row in rows for x in (row if width > 1 else [row])]
        packed = struct.pack(f"<{len(flat)}{code}", *flat)
        self.file["bufferViews"].append({"buffer": 0, "byteOffset": len(self.data), "byteLength": len(packed)})
        self.data += packed + b"\0" * (-len(packed) % 4)
        self.file["accessors"].append({"bufferView": len(self.file["bufferViews"]) - 1, "count": len(rows), "type": kind,
                                       "componentType": {"f": 5126, "B": 5121}[code]})
        return len(self.file["accessors"]) - 1

    def mesh(self, triangles, material, joints=None):
        """triangles: (three corners, linear colour); every triangle has its own corners."""
        corners, normals, colours = [], [], []
        for (a, b, c), colour in triangles:
            u, v = [[q - p for p, q in zip(a, end)] for end in (b, c)]
            out = [u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0]]
            length = math.sqrt(sum(x * x for x in out)) or 1
            corners += [a, b, c]
            normals += [[x / length for x in out]] * 3
            colours += [list(colour) + [1] * (4 - len(colour))] * 3
        names = [m["name"] for m in self.file["materials"]]
        if material not in names:
            self.file["materials"].append({"name": material})
            names.append(material)
        part = {"material": names.index(material), "attributes": {
            "POSITION": self.numbers(corners, "VEC3"), "NORMAL": self.numbers(normals, "VEC3"),
            "COLOR_0": self.numbers(colours, "VEC4")}}
        if joints:
            part["attributes"]["JOINTS_0"] = self.numbers([[j, 0, 0, 0] for j in joints for _ in range(3)], "VEC4", "B")
            part["attributes"]["WEIGHTS_0"] = self.numbers([[1, 0, 0, 0]] * len(corners), "VEC4")
        self.file["meshes"].append({"primitives": [part]})
        return len(self.file["meshes"]) - 1

    def node(self, name, parent=None, **rest):
        self.file["nodes"].append({"name": name, **rest})
        index = len(self.file["nodes"]) - 1
        (self.file["scenes"][0]["nodes"] if parent is None else
         self.file["nodes"][parent].setdefault("children", [])).append(index)
        return index

    def save(self, name):
        self.file["buffers"] = [{"byteLength": len(self.data)}]
        text = json.dumps(self.file, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        with open(os.path.join(HERE, name), "wb") as out:
            out.write(struct.pack("<III", 0x46546C67, 2, 28 + len(text) + len(self.data)))
            out.write(struct.pack("<II", len(text), 0x4E4F534A) + text)
            out.write(struct.pack("<II", len(self.data), 0x004E4942) + self.data)


def box(low, high, colour):
    x, y, z = zip(low, high)
    faces = [((0, 0, 0), (0, 0, 1), (0, 1, 1), (0, 1, 0)), ((1, 0, 0), (1, 1, 0), (1, 1, 1), (1, 0, 1)),
             ((0, 0, 0), (1, 0, 0), (1, 0, 1), (0, 0, 1)), ((0, 1, 0), (0, 1, 1), (1, 1, 1), (1, 1, 0)),
             ((0, 0, 0), (0, 1, 0), (1, 1, 0), (1, 0, 0)), ((0, 0, 1), (1, 0, 1), (1, 1, 1), (0, 1, 1))]
    for face in faces:
        a, b, c, d = [[x[i], y[j], z[k]] for i, j, k in face]
        yield (a, b, c), colour
        yield (a, c, d), colour


def meadow():
    glb = Glb()
    height = lambda x, z: 2 * math.sin(x * .11) * math.cos(z * .07) + max(z - 90, 0) * .5
    land = []
    for i in range(-12, 12):
        for j in range(0, 18):
            a, b, c, d = [[x * 8, height(x * 8, z * 8) - 4, z * 8] for x, z in ((i, j), (i + 1, j), (i + 1, j + 1), (i, j + 1))]
            green = (.13, .22 + .03 * ((i * 7 + j * 5) % 3), .12)
            land += [((a, c, b), green), ((a, d, c), green)]
    glb.node("land", mesh=glb.mesh(land, "ground"))
    glb.node("water", mesh=glb.mesh([(([-40, -3.4, 40], [40, -3.4, 52], [40, -3.4, 40]), (.3, .4, .5))], "water"))
    pine = []
    for k in range(6):
        a, b = k * math.pi / 3, (k + 1) * math.pi / 3
        pine.append((([math.sin(a), 0, math.cos(a)], [math.sin(b), 0, math.cos(b)], [0, 3.4, 0]), (.05, .13, .09)))
    shape = glb.mesh(pine, "ground")
    for k in range(24):
        x, z = (k * 37 % 90) - 45, 22 + k * 53 % 80
        glb.node(f"pine_{k:03}", mesh=shape, translation=[x, height(x, z) - 4, z], scale=[2, 2 + k % 3, 2])
    sky = []
    for k in range(12):
        a, b = [[1000 * math.sin(t), 0, 1000 * math.cos(t)] for t in (k * math.pi / 6, (k + 1) * math.pi / 6)]
        for low, high, colour in ((-50, 90, (.75, .35, .2)), (90, 900, (.2, .1, .2))):
            p, q, r, s = [[v[0], h, v[2]] for v, h in ((a, low), (b, low), (b, high), (a, high))]
            sky += [((p, q, r), colour), ((p, r, s), colour)]
    glb.node("sky_dusk", mesh=glb.mesh(sky, "sky"))
    glb.node("light_dusk", extras=dict(
        sun_azimuth=-78, sun_height=21, sun="#FFA880", sun_strength=1.2, sky="#5C6C94", earth="#3A4460", fog_near="#5C668A",
        fog_middle="#8A6C90", fog_far="#C88C8C", fog_start=60, fog_density=.002, mist=5, mist_height=8, mist_base=-4))
    glb.save("Meadow.glb")


def hound():
    glb, parts, joints = Glb(), [], []
    brown, dark = (.32, .17, .08), (.05, .03, .02)
    places = {"back": (0, 1, 0), "head": (0, 1.25, .65), "leg_l": (.17, .75, .45), "leg_r": (-.17, .75, .45),
              "hind_l": (.17, .75, -.45), "hind_r": (-.17, .75, -.45)}
    boxes = [box((-.22, .7, -.6), (.22, 1.15, .6), brown), box((-.15, 1.1, .5), (.15, 1.45, 1.05), brown)]
    boxes += [box((x - .07, 0, z - .08), (x + .07, .78, z + .08), dark) for x, _, z in list(places.values())[2:]]
    for joint, faces in enumerate(boxes):
        for face in faces:
            parts.append(face)
            joints.append(joint)
    rig = glb.node("Rig", extras={"walk_speed": .7})
    nodes = []
    for name, place in places.items():
        over = (0, 0, 0) if name == "back" else places["back"]
        nodes.append(glb.node(name, rig if name == "back" else nodes[0], translation=[p - q for p, q in zip(place, over)]))
    still = [[1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -x, -y, -z, 1] for x, y, z in places.values()]
    glb.file["skins"] = [{"joints": nodes, "inverseBindMatrices": glb.numbers(still, "MAT4")}]
    glb.node("Body", rig, mesh=glb.mesh(parts, "fur", joints), skin=0)

    times, samplers, channels = glb.numbers([0, .5, 1], "SCALAR"), [], []
    for name, angle in (("leg_l", 30), ("leg_r", -30), ("hind_l", -30), ("hind_r", 30), ("head", 25)):
        turns = [[math.sin(math.radians(a) / 2), 0, 0, math.cos(math.radians(a) / 2)] for a in (0, angle, 0)]
        channels.append({"sampler": len(samplers), "target": {"node": nodes[list(places).index(name)], "path": "rotation"}})
        samplers.append({"input": times, "output": glb.numbers(turns, "VEC4")})
    glb.file["animations"] = [{"name": "Walk", "samplers": samplers, "channels": channels}]
    glb.save("Hound.glb")


meadow()
hound()
