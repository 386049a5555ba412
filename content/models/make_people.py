#!/usr/bin/python3
"""Puts People.glb to use: a template for each body with all that can be hit of it and how it falls, the table that tells
where a clip lies, and the puddle. Run it after make_models.py.
"""
import json
from pathlib import Path

from glb import read

PROVING = Path(__file__).resolve().parent.parent / "proving" / "package"
ASSETS = "Assets/HotRes"
MODEL = f"{ASSETS}/Models/People.glb"
PELVIS = "Bip001 Pelvis"


def capsule(radius, height, at):
    return {"type": "CapsuleCollider", "radius": radius, "height": height, "center": at}


def box(size, at):
    return {"type": "BoxCollider", "size": size, "center": at}


UP, DOWN = [0, 1, 0], [0, -1, 0]
# joint: what is hit, kilograms, shape, and how it hangs on the next one. Elbows bend forwards, knees backwards.
BODY = {
    PELVIS: ("Body", 14, box([.31, .20, .20], [0, .02, 0]), None),
    "chest": ("Body", 22, box([.34, .36, .22], [0, .08, 0]), dict(axis=UP, swing=35, twist=25)),
    "skull": ("Head", 5, capsule(.10, .29, [0, .12, .015]), dict(axis=UP, swing=40, twist=45)),
    **{f"arm_{side}": (f"Arm{side.upper()}", 3, capsule(.055, .32, [0, -.14, 0]), dict(axis=DOWN, swing=85, twist=40)) for side in "lr"},
    **{f"forearm_{side}": (f"Arm{side.upper()}", 2.5, capsule(.045, .40, [0, -.17, .02]), dict(kind="Hinge", axis=[-1, 0, 0], swing=140)) for side in "lr"},
    **{f"thigh_{side}": (f"Leg{side.upper()}", 9, capsule(.080, .44, [0, -.20, 0]), dict(axis=DOWN, swing=80, twist=20)) for side in "lr"},
    **{f"shin_{side}": (f"Leg{side.upper()}", 5, capsule(.058, .44, [0, -.20, 0]), dict(kind="Hinge", axis=[1, 0, 0], swing=140)) for side in "lr"},
}
# Feet belong to the shins that carry them.
FEET = {f"foot_{side}": (f"Leg{side.upper()}", box([.09, .08, .24], [0, -.045, .055])) for side in "lr"}
POINTS = {"skull": {"HeadPoint": [0, .14, 0], "FacePoint": [0, .13, .11], "EyePoint": [0, .16, .10]}, "chest": {"BackPoint": [0, .08, -.12],
          "RealBackPoint": [0, .08, -.14]}, "spine": {"BodyPoint": [0, 0, 0]}, PELVIS: {"Waist": [0, .06, 0]},
          "hand_r": {"RightHandPoint": [0, -.07, .02], "WeaponPoint": [0, -.07, .02]}, "hand_l": {"LeftHandPoint": [0, -.07, .02]}}


def person(which, other):
    changes = {other: None}
    for joint, (part, mass, shape, tie) in BODY.items():
        changes[joint] = {"layer": "NPC", "components": [
            shape, {"type": "Rigidbody", "enabled": False, "mass": mass, "drag": .05, "angularDrag": .6},
            *([{"type": "Joint", **tie}] if tie else []), {"type": "HumanParticalBase", "Part": part}]}
    for joint, (part, shape) in FEET.items():
        changes[joint] = {"layer": "NPC", "components": [shape, {"type": "HumanParticalBase", "Part": part}]}
    for joint, points in POINTS.items():
        changes.setdefault(joint, {})["children"] = [{"name": name, "position": at} for name, at in points.items()]
    view = {"type": "HumanView", "AiTransformType": "Man" if which == "Man" else "Lady", "Render": f"Rig/{which}", "ChestPoint": "chest", "PartRoot": "Anim", "Puppet": "."}
    return {"components": [view, {"type": "NavAgent", "enabled": False}, {"type": "Puppet", "muscles": list(BODY)}],
            "children": [{"name": "Anim", "model": MODEL, "with": changes}]}


def clips():
    names = [clip["name"] for clip in read(PROVING / "Models/People.glb")[0]["animations"]]
    return [{"ID": i, "Animation": name, "AnimationName": name, "AnimationBelong": "", "AnimationType": "", "AnimationSexuality": "", "AnimationRoute": "Models/People.glb"}
            for i, name in enumerate(names, 1)]


def looks():
    """Two villagers, and one who is either."""
    of = lambda ID, name, sex: {"ID": ID, "CombinationName": name, "Head": "", "Hair": "", "Clothes": "", "Pants": "", "Sexuality": sex}
    return [of(1, "Man", "男"), of(2, "Woman", "女")], [{"ID": ID, "Model": model, "ModelName": name} for ID, model, name in ((1, "1", "Man"), (2, "2", "Woman"), (3, "1_2", "Anybody"))]


def puddle():
    grows = {"type": "TweenComponent", "property": "scale", "from": [.2, 1, .2], "to": [1, 1, 1], "seconds": 6}
    return {"components": [{"type": "EffectBase"}], "children": [
        {"name": "particle", "components": [{"type": "ParticleSystem", "burst": 0, "seconds": .1}]},
        {"name": "puddle", "model": f"{ASSETS}/Models/Puddle.glb", "components": [grows]}]}


def stain(size):
    """On a wall behind somebody who was shot; it looks into the wall."""
    return {"components": [{"type": "EffectBase"}], "children": [
        {"name": "particle", "components": [{"type": "ParticleSystem", "burst": 0, "seconds": 8}]},
        {"name": "stain", "model": f"{ASSETS}/Models/Puddle.glb", "position": [0, 0, -.01], "rotation": [-90, 0, 0], "scale": [size, 1, size]}]}


def write(location, content):
    path = PROVING / f"{location}.json"
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(json.dumps(content, indent=1, ensure_ascii=False) + "\n", encoding="utf-8")


if __name__ == "__main__":
    write("Chapter1/Ai_Man", person("Man", "Woman"))
    write("Chapter1/Ai_Woman", person("Woman", "Man"))
    write("Effect/SiWang_Xue", puddle())
    for number, size in enumerate((.25, .35, .45, .3), 1):
        write(f"Effect/BuildBlood{number}", stain(size))
    combinations, models = looks()
    for table, rows in (("tbcombinationdata", combinations), ("tbaimodeldata", models), ("tbanimationdata", clips())):
        write(f"GenerateDatas/json/{table}", rows)
