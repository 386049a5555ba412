#!/usr/bin/python3
"""Writes the templates of people, of the things that they hold, wear and fly with, and of the effects of shots
and explosions. Also writes the tables that list people, clips and things. Run it after make_models.py.
"""
import json
from pathlib import Path

from glb import read

CONTENT = Path(__file__).resolve().parent.parent
PROVING_PACKAGE = CONTENT / "proving" / "package"
ASSETS = "Assets/HotRes"
MODEL = f"{ASSETS}/Models/People.glb"
PELVIS = "Bip001 Pelvis"


def capsule(radius, height, centre):
    return {"type": "CapsuleCollider", "radius": radius, "height": height, "center": centre}


def box(size, centre):
    return {"type": "BoxCollider", "size": size, "center": centre}


UP, DOWN = [0, 1, 0], [0, -1, 0]
# joint: part that is hit, mass in kilograms, shape, and its connection to the joint above. Elbows bend
# forwards, knees backwards.
BODY_PARTS = {
    PELVIS: ("Body", 14, box([.31, .20, .20], [0, .02, 0]), None),
    "chest": ("Body", 22, box([.34, .36, .22], [0, .08, 0]), dict(axis=UP, swing=35, twist=25)),
    "skull": ("Head", 5, capsule(.10, .29, [0, .12, .015]), dict(axis=UP, swing=40, twist=45)),
    **{f"arm_{side}": (f"Arm{side.upper()}", 3, capsule(.055, .32, [0, -.14, 0]), dict(axis=DOWN, swing=85, twist=40)) for side in "lr"},
    **{f"forearm_{side}": (f"Arm{side.upper()}", 2.5, capsule(.045, .40, [0, -.17, .02]), dict(kind="Hinge", axis=[-1, 0, 0], swing=140)) for side in "lr"},
    **{f"thigh_{side}": (f"Leg{side.upper()}", 9, capsule(.080, .44, [0, -.20, 0]), dict(axis=DOWN, swing=80, twist=20)) for side in "lr"},
    **{f"shin_{side}": (f"Leg{side.upper()}", 5, capsule(.058, .44, [0, -.20, 0]), dict(kind="Hinge", axis=[1, 0, 0], swing=140)) for side in "lr"},
}
# Feet have no mass of their own and move with the shins.
FOOT_PARTS = {f"foot_{side}": (f"Leg{side.upper()}", box([.09, .08, .24], [0, -.045, .055])) for side in "lr"}
# Rotation of the right hand's attachment points, so that a rifle points ahead while the person aims.
AIM_ROTATION = [18.3, 156.3, 124.9]
ATTACHMENT_POINTS = {"skull": {"HeadPoint": [0, .14, 0], "FacePoint": [0, .13, .11], "EyePoint": [0, .16, .10]},
                     "chest": {"BackPoint": [0, .08, -.12], "RealBackPoint": [0, .08, -.14]},
                     "spine": {"BodyPoint": [0, 0, 0]}, PELVIS: {"Waist": [0, .06, 0]},
                     "hand_r": {"RightHandPoint": [0, -.07, .02, *AIM_ROTATION], "WeaponPoint": [0, -.07, .02, *AIM_ROTATION]},
                     "hand_l": {"LeftHandPoint": [0, -.07, .02]}}


def person(body_name, other_body):
    changes = {other_body: None}
    for joint, (part, mass, shape, connection) in BODY_PARTS.items():
        changes[joint] = {"layer": "NPC", "components": [
            shape, {"type": "Rigidbody", "enabled": False, "mass": mass, "drag": .05, "angularDrag": .6},
            *([{"type": "Joint", **connection}] if connection else []), {"type": "HumanParticalBase", "Part": part}]}
    for joint, (part, shape) in FOOT_PARTS.items():
        changes[joint] = {"layer": "NPC", "components": [shape, {"type": "HumanParticalBase", "Part": part}]}
    for joint, points in ATTACHMENT_POINTS.items():
        changes.setdefault(joint, {})["children"] = [
            {"name": name, "position": position[:3], **({"rotation": position[3:]} if position[3:] else {})}
            for name, position in points.items()]
    view = {"type": "HumanView", "AiTransformType": "Man" if body_name == "Man" else "Lady", "Render": f"Rig/{body_name}", "ChestPoint": "chest", "PartRoot": "Anim", "Puppet": ".", "DecalMaterial": f"{ASSETS}/Materials/BloodMark"}
    changes[body_name] = {"components": [{"type": "DecalSet"}]}
    return {"components": [view, {"type": "NavAgent", "enabled": False}, {"type": "Puppet", "muscles": list(BODY_PARTS)}],
            "children": [{"name": "Anim", "model": MODEL, "with": changes}]}


def clip_rows():
    names = [clip["name"] for clip in read(PROVING_PACKAGE / "Models/People.glb")[0]["animations"]]
    return [{"ID": i, "Animation": name, "AnimationName": name, "AnimationBelong": "", "AnimationType": "", "AnimationSexuality": "", "AnimationRoute": "Models/People.glb"}
            for i, name in enumerate(names, 1)]


def look_rows():
    """Returns the rows of two tables: how each person looks, and the models that a level can choose.
    The model "1_2" is the man or the woman, at random."""
    combination_row = lambda ID, name, sex: {"ID": ID, "CombinationName": name, "Head": "", "Hair": "", "Clothes": "", "Pants": "", "Sexuality": sex}
    return ([combination_row(1, "Man", "男"), combination_row(2, "Woman", "女")],
            [{"ID": ID, "Model": model, "ModelName": name}
             for ID, model, name in ((1, "1", "Man"), (2, "2", "Woman"), (3, "1_2", "Anybody"))])


def held_thing(name, component, size=None, mass=1, centre=(0, 0, 0), children=(), **fields):
    """Returns the template of a thing in a person's hands. Its collider and mass are inactive
    until the person drops it."""
    physics = [{**box(size, list(centre)), "enabled": False}, {"type": "Rigidbody", "enabled": False, "mass": mass}] if size else []
    return {"model": f"{ASSETS}/Models/{name}.glb", "components": [*physics, component], "children": list(children), **fields}


def weapons():
    gun_component = lambda weapon_type, **fields: {"type": "AIWeapon", "Type": weapon_type, "gunPos": "muzzle", "rigidbody": ".", **fields}
    beam = {"name": "beam", "position": [0, .05, .5], "components": [{"type": "LineRenderer", "enabled": False, "materials": [f"{ASSETS}/Materials/Puff"], "startWidth": .008, "endWidth": .02,
                                                                      "startColor": "#FF6A4A40", "endColor": "#FF4A32C0"}]}
    return {"AK47": held_thing("Automatic", gun_component("AK47"), [.05, .16, 1.1], 3.5, (0, .0, .1)),
            "Pistol": held_thing("Pistol", gun_component("Pistol"), [.03, .14, .18], .9),
            "SniperGun01": held_thing("LongRifle", gun_component("SniperGun01", type="AISniperWeapon", lineRenderer="beam"),
                                      [.05, .18, 1.3], 5, (0, 0, .2), [beam]),
            "PoliceBat": held_thing("PoliceBat", {"type": "AIPoliceBat", "Type": "PoliceBat", "rigidbody": "."}, [.05, .05, .57], .6, (0, 0, .2))}


def paraglider():
    """Returns the paraglider. Its y axis points forwards and its z axis to the left, because the game rotates
    it like this when it flies on without the pilot."""
    undo_rotation = {"rotation": [-90, 0, 90]}
    return {"rotation": [0, -90, -90], "components": [{"type": "HuaXiangSan", "StayItem": "StayItem"}], "children": [
        {"name": "Wing", "model": f"{ASSETS}/Models/Paraglider.glb", **undo_rotation},
        {"name": "StayItem", "model": f"{ASSETS}/Models/Harness.glb", **undo_rotation}]}


def goods():
    grenade = held_thing("Grenade", {"type": "Grenade"}, [.07, .10, .07], .5)
    grenade["components"][1]["angularDrag"] = 8                        # stops soon after it lands
    return {"Grenade": grenade, "FlyingDevice": held_thing("FlyingDevice", {"type": "FeiXingQi"}),
            "Paraglider": paraglider(), "Camera": held_thing("Camera", {"type": "AICamera"}),
            "Cigarette": held_thing("Cigarette", {"type": "Butt"})}


def goods_table():
    return [{"ID": i, "Model": name, "ModelName": name, "ModelType": "", "ModelRoute": "AIGoods"} for i, name in enumerate(goods(), 1)]


def helicopter():
    spin = {"type": "TweenComponent", "property": "rotation", "from": [0, 0, 0], "to": [0, 360, 0], "seconds": .5, "loops": -1, "ease": "Linear"}
    collider = {"type": "CapsuleCollider", "radius": .8, "height": 3.4, "center": [0, .9, 0], "axis": 2}
    return {"components": [collider, {"type": "HelicopterCrash"}], "children": [
        {"name": "intact", "model": f"{ASSETS}/Models/Helicopter.glb", "with": {"Rotor": {"components": [spin]}}},
        {"name": "debris", "active": False, "model": f"{ASSETS}/Models/HelicopterWreck.glb"}]}


def marked_animal(animal):
    """Returns an animal that knows where it was hit and falls accordingly."""
    marked_joint = lambda joint, part: {joint: {"children": [{"name": f"{part}Mark", "components": [{"type": "HuntHitPart", "Part": part}]}]}}
    return {"use": f"{ASSETS}/Animal/{animal}", "with": {**marked_joint("neck_1", "Head"), **marked_joint("pelvis", "Body")}}


def animals_table():
    """Returns the row for the template "Animal/MarkedDeer". tools/pack adds the rows of the hunt's animals."""
    return [{"ID": 101, "CarAndSpecialModel": "MarkedDeer", "CarAndSpecialModelName": "Marked deer", "CarAndSpecialModelRoute": "Animal",
             "CarAndSpecialModelColor": []}]


def particle_effect(*systems):
    """Returns an effect, which ends when the particles of all these systems have ended."""
    particles = lambda colours, **fields: {"components": [{"type": "ParticleSystem", "materials": [f"{ASSETS}/Materials/Puff"], "throwsShadow": False, "color": colours[0], "colorB": colours[1], "seconds": .1,
                                                           "turn": [-60, 60], **fields}]}
    return {"components": [{"type": "EffectBase"}], "children": [{"name": "particle", **particles(*systems[0][:1], **systems[0][1]), "children": [
        {"name": "drops", **particles(colours, **fields)} for colours, fields in systems[1:]]}]}


FLAME_COLOURS, SMOKE_COLOURS, DARK_COLOURS = ["#FFE7A8F0", "#FF9A3CE0"], ["#B9B4AA70", "#8F8B8450"], ["#5A544ED0", "#2E2B2AB0"]


def explosion(size, smoke_colours=DARK_COLOURS):
    return particle_effect((smoke_colours, dict(burst=16, lifetime=[1.2, 2.6], speed=[size * .6, size * 1.8],
                                                size=[size * .30, size * .6], angle=80, drag=2.4, sizeOverLife="0 0.5, 1 2")),
                           (FLAME_COLOURS, dict(burst=14, lifetime=[.18, .42], speed=[size, size * 3.4],
                                                size=[size * .22, size * .5], angle=90, drag=4, sizeOverLife="0 1, 1 0.2")),
                           (["#3E3833FF", "#5A5048FF"], dict(burst=18, lifetime=[.6, 1.3], speed=[size * 2, size * 5], size=[size * .02, size * .06], angle=70, gravity=1)))


def effects():
    flash = lambda count, size: (FLAME_COLOURS, dict(seconds=.05, burst=count, lifetime=[.03, .07], speed=[2, 6],
                                                     size=[size * .5, size], angle=16, stretch=.01))
    puff = lambda count: (SMOKE_COLOURS, dict(seconds=.05, burst=count, lifetime=[.4, .9], speed=[.3, 1.2],
                                              size=[.05, .12], angle=14, drag=3, sizeOverLife="0 0.4, 1 1.8"))
    trail = (["#FFF1C8E0", "#FFC878E0"], dict(seconds=3, rate=120, burst=1, lifetime=[.03, .07], speed=[.1, .4], size=[.03, .05], angle=2, stretch=.05))
    fire = [(FLAME_COLOURS, dict(seconds=4, rate=26, lifetime=[.4, .8], speed=[1, 2.4], size=[.3, .7], angle=25, sizeOverLife="0 0.6, 1 0.1")),
            (DARK_COLOURS, dict(seconds=4, rate=16, lifetime=[1.4, 2.6], speed=[1.4, 2.6], size=[.5, 1], angle=18, sizeOverLife="0 0.5, 1 2.4"))]
    return {"AiShotSmoke": particle_effect(puff(8), flash(5, .08)), "Muzzle_NPC_AK": particle_effect(puff(6), flash(10, .14)),
            "Muzzle_NPC_Pistol": particle_effect(puff(4), flash(6, .09)), "Zidan_NPC": particle_effect(trail),
            "Explosion002": explosion(1.2), "Exp_ZSJ_tian": explosion(2, SMOKE_COLOURS),
            "Exp_ZSJ_dimian": explosion(3), "ZhiShengJi_Huo": particle_effect(*fire)}


def puddle():
    growth = {"type": "TweenComponent", "property": "scale", "from": [.2, 1, .2], "to": [1, 1, 1], "seconds": 6}
    return {"components": [{"type": "EffectBase"}], "children": [
        {"name": "particle", "components": [{"type": "ParticleSystem", "burst": 0, "seconds": .1}]},
        {"name": "puddle", "model": f"{ASSETS}/Models/Puddle.glb", "components": [growth]}]}


def stain(size):
    """Returns a blood stain for the wall behind a person who was shot. Its z axis points into the wall."""
    return {"components": [{"type": "EffectBase"}], "children": [
        {"name": "particle", "components": [{"type": "ParticleSystem", "burst": 0, "seconds": 8}]},
        {"name": "stain", "model": f"{ASSETS}/Models/Puddle.glb", "position": [0, 0, -.01], "rotation": [-90, 0, 0], "scale": [size, 1, size]}]}


def write(location, content):
    path = PROVING_PACKAGE / f"{location}.json"
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(json.dumps(content, indent=1, ensure_ascii=False) + "\n", encoding="utf-8")


if __name__ == "__main__":
    write("Chapter1/Ai_Man", person("Man", "Woman"))
    write("Chapter1/Ai_Woman", person("Woman", "Man"))
    write("Effect/SiWang_Xue", puddle())
    for number, size in enumerate((.25, .35, .45, .3), 1):
        write(f"Effect/BuildBlood{number}", stain(size))
    for name, effect in effects().items():
        write(f"Effect/{name}", effect)
    for folder, things in (("AIWeapon", weapons()), ("AIGoods", goods())):
        for name, thing in things.items():
            write(f"{folder}/{name}", thing)
    write("Vehicle/Helicopter", helicopter())
    write("Animal/MarkedDeer", marked_animal("Deer"))
    combinations, models = look_rows()
    for table, rows in (("tbcombinationdata", combinations), ("tbaimodeldata", models), ("tbanimationdata", clip_rows()), ("tbaigoodsdata", goods_table()), ("tbcarandspecialdata", animals_table())):
        write(f"GenerateDatas/json/{table}", rows)
