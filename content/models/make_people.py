#!/usr/bin/python3
"""Writes the templates of people, of the things that they hold, wear and fly with, and of the effects of shots
and explosions. Also writes the tables that list people, clips and things. Run it after make_models.py.
"""
import json
from pathlib import Path

from glb import read

CONTENT = Path(__file__).resolve().parent.parent
PROVING = CONTENT / "proving" / "package"
ASSETS = "Assets/HotRes"
MODEL = f"{ASSETS}/Models/People.glb"
PELVIS = "Bip001 Pelvis"


def capsule(radius, height, at):
    return {"type": "CapsuleCollider", "radius": radius, "height": height, "center": at}


def box(size, at):
    return {"type": "BoxCollider", "size": size, "center": at}


UP, DOWN = [0, 1, 0], [0, -1, 0]
# joint: part that is hit, mass in kilograms, shape, and its connection to the joint above. Elbows bend
# forwards, knees backwards.
BODY = {
    PELVIS: ("Body", 14, box([.31, .20, .20], [0, .02, 0]), None),
    "chest": ("Body", 22, box([.34, .36, .22], [0, .08, 0]), dict(axis=UP, swing=35, twist=25)),
    "skull": ("Head", 5, capsule(.10, .29, [0, .12, .015]), dict(axis=UP, swing=40, twist=45)),
    **{f"arm_{side}": (f"Arm{side.upper()}", 3, capsule(.055, .32, [0, -.14, 0]), dict(axis=DOWN, swing=85, twist=40)) for side in "lr"},
    **{f"forearm_{side}": (f"Arm{side.upper()}", 2.5, capsule(.045, .40, [0, -.17, .02]), dict(kind="Hinge", axis=[-1, 0, 0], swing=140)) for side in "lr"},
    **{f"thigh_{side}": (f"Leg{side.upper()}", 9, capsule(.080, .44, [0, -.20, 0]), dict(axis=DOWN, swing=80, twist=20)) for side in "lr"},
    **{f"shin_{side}": (f"Leg{side.upper()}", 5, capsule(.058, .44, [0, -.20, 0]), dict(kind="Hinge", axis=[1, 0, 0], swing=140)) for side in "lr"},
}
# Feet have no mass of their own and move with the shins.
FEET = {f"foot_{side}": (f"Leg{side.upper()}", box([.09, .08, .24], [0, -.045, .055])) for side in "lr"}
# Rotation of the right hand's attachment points, so that a rifle points ahead while the person aims.
AHEAD = [18.3, 156.3, 124.9]
POINTS = {"skull": {"HeadPoint": [0, .14, 0], "FacePoint": [0, .13, .11], "EyePoint": [0, .16, .10]}, "chest": {"BackPoint": [0, .08, -.12],
          "RealBackPoint": [0, .08, -.14]}, "spine": {"BodyPoint": [0, 0, 0]}, PELVIS: {"Waist": [0, .06, 0]},
          "hand_r": {"RightHandPoint": [0, -.07, .02, *AHEAD], "WeaponPoint": [0, -.07, .02, *AHEAD]}, "hand_l": {"LeftHandPoint": [0, -.07, .02]}}


def person(which, other):
    changes = {other: None}
    for joint, (part, mass, shape, tie) in BODY.items():
        changes[joint] = {"layer": "NPC", "components": [
            shape, {"type": "Rigidbody", "enabled": False, "mass": mass, "drag": .05, "angularDrag": .6},
            *([{"type": "Joint", **tie}] if tie else []), {"type": "HumanParticalBase", "Part": part}]}
    for joint, (part, shape) in FEET.items():
        changes[joint] = {"layer": "NPC", "components": [shape, {"type": "HumanParticalBase", "Part": part}]}
    for joint, points in POINTS.items():
        changes.setdefault(joint, {})["children"] = [{"name": name, "position": at[:3], **({"rotation": at[3:]} if at[3:] else {})} for name, at in points.items()]
    view = {"type": "HumanView", "AiTransformType": "Man" if which == "Man" else "Lady", "Render": f"Rig/{which}", "ChestPoint": "chest", "PartRoot": "Anim", "Puppet": ".", "DecalMaterial": f"{ASSETS}/Materials/BloodMark"}
    changes[which] = {"components": [{"type": "DecalSet"}]}
    return {"components": [view, {"type": "NavAgent", "enabled": False}, {"type": "Puppet", "muscles": list(BODY)}],
            "children": [{"name": "Anim", "model": MODEL, "with": changes}]}


def clips():
    names = [clip["name"] for clip in read(PROVING / "Models/People.glb")[0]["animations"]]
    return [{"ID": i, "Animation": name, "AnimationName": name, "AnimationBelong": "", "AnimationType": "", "AnimationSexuality": "", "AnimationRoute": "Models/People.glb"}
            for i, name in enumerate(names, 1)]


def looks():
    """Returns the rows of two tables: how each person looks, and the models that a level can choose.
    The model "1_2" is the man or the woman, at random."""
    of = lambda ID, name, sex: {"ID": ID, "CombinationName": name, "Head": "", "Hair": "", "Clothes": "", "Pants": "", "Sexuality": sex}
    return [of(1, "Man", "男"), of(2, "Woman", "女")], [{"ID": ID, "Model": model, "ModelName": name} for ID, model, name in ((1, "1", "Man"), (2, "2", "Woman"), (3, "1_2", "Anybody"))]


def held(name, component, size=None, mass=1, middle=(0, 0, 0), children=(), **more):
    """Returns the template of a thing in a person's hands. Its collider and mass are inactive
    until the person drops it."""
    body = [{**box(size, list(middle)), "enabled": False}, {"type": "Rigidbody", "enabled": False, "mass": mass}] if size else []
    return {"model": f"{ASSETS}/Models/{name}.glb", "components": [*body, component], "children": list(children), **more}


def weapons():
    gun = lambda kind, **more: {"type": "AIWeapon", "Type": kind, "gunPos": "muzzle", "rigidbody": ".", **more}
    beam = {"name": "beam", "position": [0, .05, .5], "components": [{"type": "LineRenderer", "enabled": False, "materials": [f"{ASSETS}/Materials/Puff"], "startWidth": .008, "endWidth": .02,
                                                                      "startColor": "#FF6A4A40", "endColor": "#FF4A32C0"}]}
    return {"AK47": held("Automatic", gun("AK47"), [.05, .16, 1.1], 3.5, (0, .0, .1)), "Pistol": held("Pistol", gun("Pistol"), [.03, .14, .18], .9),
            "SniperGun01": held("LongRifle", gun("SniperGun01", type="AISniperWeapon", lineRenderer="beam"), [.05, .18, 1.3], 5, (0, 0, .2), [beam]),
            "PoliceBat": held("PoliceBat", {"type": "AIPoliceBat", "Type": "PoliceBat", "rigidbody": "."}, [.05, .05, .57], .6, (0, 0, .2))}


def paraglider():
    """Returns the paraglider. Its y axis points forwards and its z axis to the left, because the game rotates
    it like this when it flies on without the pilot."""
    back = {"rotation": [-90, 0, 90]}
    return {"rotation": [0, -90, -90], "components": [{"type": "HuaXiangSan", "StayItem": "StayItem"}], "children": [
        {"name": "Wing", "model": f"{ASSETS}/Models/Paraglider.glb", **back}, {"name": "StayItem", "model": f"{ASSETS}/Models/Harness.glb", **back}]}


def goods():
    grenade = held("Grenade", {"type": "Grenade"}, [.07, .10, .07], .5)
    grenade["components"][1]["angularDrag"] = 8                        # stops soon after it lands
    return {"Grenade": grenade, "FlyingDevice": held("FlyingDevice", {"type": "FeiXingQi"}), "Paraglider": paraglider(), "Camera": held("Camera", {"type": "AICamera"}),
            "Cigarette": held("Cigarette", {"type": "Butt"})}


def goods_table():
    return [{"ID": i, "Model": name, "ModelName": name, "ModelType": "", "ModelRoute": "AIGoods"} for i, name in enumerate(goods(), 1)]


def helicopter():
    turns = {"type": "TweenComponent", "property": "rotation", "from": [0, 0, 0], "to": [0, 360, 0], "seconds": .5, "loops": -1, "ease": "Linear"}
    hull = {"type": "CapsuleCollider", "radius": .8, "height": 3.4, "center": [0, .9, 0], "axis": 2}
    return {"components": [hull, {"type": "HelicopterCrash"}], "children": [
        {"name": "intact", "model": f"{ASSETS}/Models/Helicopter.glb", "with": {"Rotor": {"components": [turns]}}},
        {"name": "debris", "active": False, "model": f"{ASSETS}/Models/HelicopterWreck.glb"}]}


def marked(animal):
    """Returns an animal that knows where it was hit and falls accordingly."""
    mark = lambda joint, part: {joint: {"children": [{"name": f"{part}Mark", "components": [{"type": "HuntHitPart", "Part": part}]}]}}
    return {"use": f"{ASSETS}/Animal/{animal}", "with": {**mark("neck_1", "Head"), **mark("pelvis", "Body")}}


def animals_table():
    """Returns the row for the template "Animal/MarkedDeer". tools/pack adds the rows of the hunt's animals."""
    return [{"ID": 101, "CarAndSpecialModel": "MarkedDeer", "CarAndSpecialModelName": "Marked deer", "CarAndSpecialModelRoute": "Animal",
             "CarAndSpecialModelColor": []}]


def burst(*systems):
    """Returns an effect, which ends when the particles of all these systems have ended."""
    particles = lambda colours, **values: {"components": [{"type": "ParticleSystem", "materials": [f"{ASSETS}/Materials/Puff"], "throwsShadow": False, "color": colours[0], "colorB": colours[1], "seconds": .1,
                                                           "turn": [-60, 60], **values}]}
    return {"components": [{"type": "EffectBase"}], "children": [{"name": "particle", **particles(*systems[0][:1], **systems[0][1]), "children": [
        {"name": "drops", **particles(colours, **values)} for colours, values in systems[1:]]}]}


FLAME, SMOKE, DARK = ["#FFE7A8F0", "#FF9A3CE0"], ["#B9B4AA70", "#8F8B8450"], ["#5A544ED0", "#2E2B2AB0"]


def explosion(size, smoke=DARK):
    return burst((smoke, dict(burst=16, lifetime=[1.2, 2.6], speed=[size * .6, size * 1.8], size=[size * .30, size * .6], angle=80, drag=2.4, sizeOverLife="0 0.5, 1 2")),
                 (FLAME, dict(burst=14, lifetime=[.18, .42], speed=[size, size * 3.4], size=[size * .22, size * .5], angle=90, drag=4, sizeOverLife="0 1, 1 0.2")),
                 (["#3E3833FF", "#5A5048FF"], dict(burst=18, lifetime=[.6, 1.3], speed=[size * 2, size * 5], size=[size * .02, size * .06], angle=70, gravity=1)))


def effects():
    flash = lambda n, size: (FLAME, dict(seconds=.05, burst=n, lifetime=[.03, .07], speed=[2, 6], size=[size * .5, size], angle=16, stretch=.01))
    puff = lambda n: (SMOKE, dict(seconds=.05, burst=n, lifetime=[.4, .9], speed=[.3, 1.2], size=[.05, .12], angle=14, drag=3, sizeOverLife="0 0.4, 1 1.8"))
    trail = (["#FFF1C8E0", "#FFC878E0"], dict(seconds=3, rate=120, burst=1, lifetime=[.03, .07], speed=[.1, .4], size=[.03, .05], angle=2, stretch=.05))
    fire = [(FLAME, dict(seconds=4, rate=26, lifetime=[.4, .8], speed=[1, 2.4], size=[.3, .7], angle=25, sizeOverLife="0 0.6, 1 0.1")),
            (DARK, dict(seconds=4, rate=16, lifetime=[1.4, 2.6], speed=[1.4, 2.6], size=[.5, 1], angle=18, sizeOverLife="0 0.5, 1 2.4"))]
    return {"AiShotSmoke": burst(puff(8), flash(5, .08)), "Muzzle_NPC_AK": burst(puff(6), flash(10, .14)), "Muzzle_NPC_Pistol": burst(puff(4), flash(6, .09)), "Zidan_NPC": burst(trail),
            "Explosion002": explosion(1.2), "Exp_ZSJ_tian": explosion(2, SMOKE), "Exp_ZSJ_dimian": explosion(3), "ZhiShengJi_Huo": burst(*fire)}


def puddle():
    grows = {"type": "TweenComponent", "property": "scale", "from": [.2, 1, .2], "to": [1, 1, 1], "seconds": 6}
    return {"components": [{"type": "EffectBase"}], "children": [
        {"name": "particle", "components": [{"type": "ParticleSystem", "burst": 0, "seconds": .1}]},
        {"name": "puddle", "model": f"{ASSETS}/Models/Puddle.glb", "components": [grows]}]}


def stain(size):
    """Returns a blood stain for the wall behind a person who was shot. Its z axis points into the wall."""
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
    for name, effect in effects().items():
        write(f"Effect/{name}", effect)
    for folder, things in (("AIWeapon", weapons()), ("AIGoods", goods())):
        for name, thing in things.items():
            write(f"{folder}/{name}", thing)
    write("Vehicle/Helicopter", helicopter())
    write("Animal/MarkedDeer", marked("Deer"))
    combinations, models = looks()
    for table, rows in (("tbcombinationdata", combinations), ("tbaimodeldata", models), ("tbanimationdata", clips()), ("tbaigoodsdata", goods_table()), ("tbcarandspecialdata", animals_table())):
        write(f"GenerateDatas/json/{table}", rows)
