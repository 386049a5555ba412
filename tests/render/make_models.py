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

    def add_numbers(self, rows, element_type, format_code="f"):
        components = {"SCALAR": 1, "VEC3": 3, "VEC4": 4, "MAT4": 16}[element_type]
        values = [x for row in rows for x in (row if components > 1 else [row])]
        packed_values = struct.pack(f"<{len(values)}{format_code}", *values)
        self.file["bufferViews"].append({"buffer": 0, "byteOffset": len(self.data), "byteLength": len(packed_values)})
        self.data += packed_values + b"\0" * (-len(packed_values) % 4)
        self.file["accessors"].append({"bufferView": len(self.file["bufferViews"]) - 1, "count": len(rows),
                                       "type": element_type, "componentType": {"f": 5126, "B": 5121}[format_code]})
        return len(self.file["accessors"]) - 1

    def add_mesh(self, triangles, material, joints=None):
        """triangles: (three corners, linear colour); every triangle has its own corners."""
        corners, normals, colours = [], [], []
        for (a, b, c), colour in triangles:
            u, v = [[q - p for p, q in zip(a, end)] for end in (b, c)]
            normal = [u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0]]
            length = math.sqrt(sum(x * x for x in normal)) or 1
            corners += [a, b, c]
            normals += [[x / length for x in normal]] * 3
            colours += [list(colour) + [1] * (4 - len(colour))] * 3
        names = [m["name"] for m in self.file["materials"]]
        if material not in names:
            self.file["materials"].append({"name": material})
            names.append(material)
        primitive = {"material": names.index(material), "attributes": {
            "POSITION": self.add_numbers(corners, "VEC3"), "NORMAL": self.add_numbers(normals, "VEC3"),
            "COLOR_0": self.add_numbers(colours, "VEC4")}}
        if joints:
            primitive["attributes"].update(
                JOINTS_0=self.add_numbers([[j, 0, 0, 0] for j in joints for _ in range(3)], "VEC4", "B"),
                WEIGHTS_0=self.add_numbers([[1, 0, 0, 0]] * len(corners), "VEC4"))
        self.file["meshes"].append({"primitives": [primitive]})
        return len(self.file["meshes"]) - 1

    def add_node(self, name, parent=None, **properties):
        self.file["nodes"].append({"name": name, **properties})
        index = len(self.file["nodes"]) - 1
        (self.file["scenes"][0]["nodes"] if parent is None else
         self.file["nodes"][parent].setdefault("children", [])).append(index)
        return index

    def save(self, name):
        self.file["buffers"] = [{"byteLength": len(self.data)}]
        json_text = json.dumps(self.file, separators=(",", ":")).encode()
        json_text += b" " * (-len(json_text) % 4)
        with open(os.path.join(HERE, name), "wb") as file:
            file.write(struct.pack("<III", 0x46546C67, 2, 28 + len(json_text) + len(self.data)))
            file.write(struct.pack("<II", len(json_text), 0x4E4F534A) + json_text)
            file.write(struct.pack("<II", len(self.data), 0x004E4942) + self.data)


def box(min_corner, max_corner, colour):
    x, y, z = zip(min_corner, max_corner)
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
    land_triangles = []
    for i in range(-12, 12):
        for j in range(0, 18):
            a, b, c, d = [[x * 8, height(x * 8, z * 8) - 4, z * 8]
                          for x, z in ((i, j), (i + 1, j), (i + 1, j + 1), (i, j + 1))]
            green = (.13, .22 + .03 * ((i * 7 + j * 5) % 3), .12)
            land_triangles += [((a, c, b), green), ((a, d, c), green)]
    glb.add_node("land", mesh=glb.add_mesh(land_triangles, "ground"))
    water_triangle = ([-40, -3.4, 40], [40, -3.4, 52], [40, -3.4, 40]), (.3, .4, .5)
    glb.add_node("water", mesh=glb.add_mesh([water_triangle], "water"))
    pine_triangles = []
    for k in range(6):
        left, right = [[math.sin(angle), 0, math.cos(angle)] for angle in (k * math.pi / 3, (k + 1) * math.pi / 3)]
        pine_triangles.append(((left, right, [0, 3.4, 0]), (.05, .13, .09)))
    pine_mesh = glb.add_mesh(pine_triangles, "ground")
    for k in range(24):
        x, z = (k * 37 % 90) - 45, 22 + k * 53 % 80
        glb.add_node(f"pine_{k:03}", mesh=pine_mesh, translation=[x, height(x, z) - 4, z], scale=[2, 2 + k % 3, 2])
    sky_triangles = []
    for k in range(12):
        left, right = [[1000 * math.sin(angle), 0, 1000 * math.cos(angle)]
                       for angle in (k * math.pi / 6, (k + 1) * math.pi / 6)]
        for bottom, top, colour in ((-50, 90, (.75, .35, .2)), (90, 900, (.2, .1, .2))):
            p, q, r, s = [[v[0], h, v[2]] for v, h in ((left, bottom), (right, bottom), (right, top), (left, top))]
            sky_triangles += [((p, q, r), colour), ((p, r, s), colour)]
    glb.add_node("sky_dusk", mesh=glb.add_mesh(sky_triangles, "sky"))
    glb.add_node("light_dusk", extras=dict(
        sun_azimuth=-78, sun_height=21, sun="#FFA880", sun_strength=1.2, sky="#5C6C94", earth="#3A4460", fog_near="#5C668A",
        fog_middle="#8A6C90", fog_far="#C88C8C", fog_start=60, fog_density=.002, mist=5, mist_height=8, mist_base=-4))
    glb.save("Meadow.glb")


def hound():
    glb, triangles, triangle_joints = Glb(), [], []
    brown, dark = (.32, .17, .08), (.05, .03, .02)
    joint_positions = {"back": (0, 1, 0), "head": (0, 1.25, .65), "leg_l": (.17, .75, .45), "leg_r": (-.17, .75, .45),
                       "hind_l": (.17, .75, -.45), "hind_r": (-.17, .75, -.45)}
    boxes = [box((-.22, .7, -.6), (.22, 1.15, .6), brown), box((-.15, 1.1, .5), (.15, 1.45, 1.05), brown)]
    boxes += [box((x - .07, 0, z - .08), (x + .07, .78, z + .08), dark)
              for x, _, z in list(joint_positions.values())[2:]]
    for joint, faces in enumerate(boxes):
        for face in faces:
            triangles.append(face)
            triangle_joints.append(joint)
    rig = glb.add_node("Rig", extras={"walk_speed": .7})
    nodes = []
    for name, position in joint_positions.items():
        parent_position = (0, 0, 0) if name == "back" else joint_positions["back"]
        nodes.append(glb.add_node(name, rig if name == "back" else nodes[0],
                                  translation=[p - q for p, q in zip(position, parent_position)]))
    inverse_bind_matrices = [[1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -x, -y, -z, 1]
                             for x, y, z in joint_positions.values()]
    glb.file["skins"] = [{"joints": nodes, "inverseBindMatrices": glb.add_numbers(inverse_bind_matrices, "MAT4")}]
    glb.add_node("Body", rig, mesh=glb.add_mesh(triangles, "fur", triangle_joints), skin=0)

    times, samplers, channels = glb.add_numbers([0, .5, 1], "SCALAR"), [], []
    for name, angle in (("leg_l", 30), ("leg_r", -30), ("hind_l", -30), ("hind_r", 30), ("head", 25)):
        rotations = [[math.sin(math.radians(a) / 2), 0, 0, math.cos(math.radians(a) / 2)] for a in (0, angle, 0)]
        channels.append({"sampler": len(samplers),
                         "target": {"node": nodes[list(joint_positions).index(name)], "path": "rotation"}})
        samplers.append({"input": times, "output": glb.add_numbers(rotations, "VEC4")})
    glb.file["animations"] = [{"name": "Walk", "samplers": samplers, "channels": channels}]
    glb.save("Hound.glb")


meadow()
hound()
