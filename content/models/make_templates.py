#!/usr/bin/python3
"""Writes the templates that put models to use: animals, rifles, bullets, the hunter, the valley as a scene.

One table a kind stands at the top; a node that the game looks up has the name of the field that takes it, so most
references fill themselves. Add a class of the game to what already stands: one line in GAME.
"""
import csv
import json
from pathlib import Path

from routes import ROUTES
from looks import LIGHTS

CONTENT = Path(__file__).resolve().parent.parent
PACKAGE = CONTENT / "package"
ASSETS = "Assets/HotRes"

# Components of the game, by the place where they stand. {name} is the model, {part} what can be hit of an animal,
# {shot} a rifle's sound. A component with "clips" gets a field for each state of an animal: the clip below.
GAME = {
    "animal": [],            # root of an animal
    "part": [],              # each of its parts that can be hit
    "rifle": [],
    "bullet": [],
    "hunter": [],            # root of the role
    "camera": [],            # the hunter's camera rig
    "playerCamera": [], "environCamera": [],
    "route": [],             # the node "SignalReceiver" of a route
    "shows": [], "killShow": [], "diceShow": [],
}

RESTS = {"Stand": "Stand", "Sitting": "Sit", "Lying": "Lie"}
CLIPS = {                    # what an animal does in each of its states
    "Run": "Run", "Trot": "Trot", "Walk": "Walk", "WalkSlow": "Walk", "Stand_Idle": "Eat", "Stand_Breathing": "LookAround",
    **{f"{pose}_{what}": how + "Idle" for pose, how in (("Sitting", "Sit"), ("Lying", "Lie")) for what in ("Idle", "Breathing")},
    **{f"Trans_{a}_to_{b}": f"{RESTS[a]}To{RESTS[b]}" for a in RESTS for b in RESTS if a != b},
    **{f"{event}_{how}": event + clip for event in ("Death", "Hit")
       for how, clip in (("Move_Head", "Head"), ("Move_Tail", "Tail"), ("Stand", "Head"), ("Sitting", "Sit"), ("Lying", "Lie"))},
}
BIRDS = ("Mallard", "BaldEagle")          # they don't trot
RIFLES = {                   # text key, which is the rifle's name in the tables: model, its shot
    "rifle_619901_name": ("OldFaithful", "Rifle_Fire_1"), "rifle_629901_name": ("MoorKeeper", "Rifle_Fire_2"),
    "rifle_639901_name": ("Ridgeline7", "Rifle_Fire_4"), "rifle_649901_name": ("Frostwhisper", "Rifle_Fire_Silenced"),
    "rifle_659901_name": ("Emberfall", "Rifle_Fire_5"), "rifle_659902_name": ("Nightjar", "Rifle_Fire_6"),
}
BULLETS = {"Bullet_01": "PlainRound", "Bullet_02": "HollowPoint", "Bullet_03": "Reed", "Bullet_04": "LongTip",
           "Bullet_05": "FrostCap", "Bullet_06": "NightNeedle"}
EYE = 1.7                    # of the hunter above the stand
TIMES = {                    # the lights of looks.py: the game's name, the group that is active then, what is heard
    "morning": ("Morn", "白天打开，其余关闭", "Valley_Day"), "dusk": ("Dusk", "黄昏打开，其余关闭", "Valley_Dusk"),
    "night": ("Night", "晚上打开，其余关闭", "Valley_Night"),
}


def model(name, part=""):
    return f"{ASSETS}/Models/{name}.glb" + (f"#{part}" if part else "")


def game(place, **names):
    text = json.dumps(GAME[place])
    for name, value in names.items():
        text = text.replace("{%s}" % name, value)
    return json.loads(text)


def node(name=None, components=(), children=(), **more):
    entry = {"name": name} if name else {}
    entry.update(more)
    if components:
        entry["components"] = list(components)
    if children:
        entry["children"] = list(children)
    return entry


def animal(name):
    """Root, then the model with its clip player; what is hit stands on the model's own nodes."""
    def part(which, mesh=True):
        shape = {"type": "MeshCollider", **({"mesh": model(name, which)} if mesh else {})}
        return {"layer": "NPC", "components": [shape, *game("part", name=name, part=which)]}

    points = {"skull": ("HeadPoint", "EyePoint"), "chest": ("ChestPoint", "AimPointTrans", "DeadAimPointTrans")}
    changes = {**{which: part(which) for which in ("Head", "Brain", "Heart", "Lung")}, "Rig/Body": part("Body", mesh=False)}
    changes.update({bone: {"active": False} for bone in ("Ribs", "Skull", "Jaw")})       # shown when the body dissolves
    for joint, names in points.items():
        changes[joint] = {"children": [node(each) for each in names]}
    components = game("animal", name=name)
    for each in components:
        if each.pop("clips", None):
            each.update({state: model(name, "Walk" if clip == "Trot" and name in BIRDS else clip) for state, clip in CLIPS.items()})
    return node(components=components, children=[node("Anim", model=model(name), **{"with": changes})])


def rifle(name, shot):
    return node(model=model(name), components=game("rifle", name=name, shot=f"{ASSETS}/Audio/{shot}"))


def hunter():
    """The origin is the eye, so that turning the role turns the view. The world is drawn first, then hands and rifle."""
    arms = {"weapon": {"children": [node("gunRoot")]}}
    cameras = [
        node("playerCamera", [{"type": "Camera", "fieldOfView": 60, "nearPlane": 0.02, "farPlane": 20, "depth": 1, "clear": "Depth",
                               "layerMask": 1 << LAYERS["Player"]}, *game("playerCamera")]),
        node("environCamera", [{"type": "Camera", "fieldOfView": 60, "nearPlane": 0.3, "farPlane": 6000, "depth": 0, "clear": "Sky",
                                "layerMask": 0xFFFFFFFF & ~(1 << LAYERS["Player"] | 1 << LAYERS["UI"])}, *game("environCamera")]),
    ]
    return node(components=game("hunter"), children=[
        node("viewMode", model=model("Hands"), layer="Player", **{"with": arms}),
        node("camera", game("camera"), cameras), node("headPoint"), node("chestPoint", position=[0, -0.35, 0])])


LAYERS = {"UI": 5, "3DUI": 9, "Player": 14}


def shows():
    """Far below the valley: where a kill is seen again, and where the dice fall. Their cameras draw when the game asks."""
    def camera(name, light, position, rotation, fov, **more):
        lens = {"type": "Camera", "enabled": False, "fieldOfView": fov, "nearPlane": 0.02, "farPlane": 60, "clear": "Solid",
                "background": "#16303A", "environment": f"{ASSETS}/Scene/Hunt/{light}", **more}
        return node(name, [lens], position=position, rotation=rotation)

    kill = node("HuntHitShow3DModel", game("killShow"), [
        camera("showCamera", "KillLight", [3, 1, 0], [0, -90, 0], 60, layerMask=1 << LAYERS["3DUI"]),
        node("TransAnimalPoint"), node("_AnimalPoint"),
        node("BulletOperateObj", children=[node("BulletHungObj"), node("trail", [{"type": "TrailRenderer", "enabled": False}])])])
    states = [{"name": "reng", "clip": "1", "speed": 0}] + [{"name": str(n), "clip": str(n)} for n in range(1, 7)]
    falls = [{"trigger": str(n), "to": str(n), "fade": 0} for n in range(1, 7)]
    dice = node("HuntShowShaiZi", game("diceShow"), [
        camera("diceCamera", "DiceLight", [0, 0.62, -0.34], [61, 0, 0], 30), node("table", model=model("DiceTable")),
        node("Shaizi", [{"type": "StateMachine", "states": states, "transitions": falls}], model=model("Die"))], position=[0, 0, 100])
    return node("HuntHitShow3D", game("shows"), [kill, dice], position=[0, -3000, 0])


def hour(mood):
    """What the game looks up when it changes the time of day. The valley's model has light and sky; this is its air."""
    air = LIGHTS[mood]
    info = {"sceneName": "Hunt", "Atmosphere": TIMES[mood][0], "fogMode": "Valley", "fogColor": air["fog_near"],
            "fogStartDistance": air["fog_start"], "fogDensity": air["fog_density"]}
    return node(components=[{"type": "SceneInfoConfig", "sceneInfo": info}])


def valley():
    """The scene "Hunt": what the battle looks up by name, the land with its colliders, and a light for each time of day."""
    def routes():
        for route in ROUTES:
            player = {"type": "TimelinePlayer", "timeline": f"{ASSETS}/Scene/Hunt/Routes/{route}"}
            yield node(str(route), [player], [node("Move"), node("SignalReceiver", game("route"))])

    battle = node("BattleController", children=[
        node("Role", [{"type": "TimelinePlayer"}], [node("StartRig", [{"type": "ClipPlayer"}])]),
        *(node(name) for name in ("AICreator", "EffectPool", "Props", "Animator")),
        node("HuntPreyTime", children=routes())])
    stops = lambda mesh, layer: {"layer": layer, "components": [{"type": "MeshCollider", "mesh": model("Hunt", mesh)}]}
    land = {**{f"ground_{i}": stops(f"ground_{i}", "Ground") for i in "abcdefgh"}, "water": stops("water", "Water"),
            "solid": stops("solid", "Default"),
            # Grass along the routes: hundreds of blades that only a scope can show.
            "scope_grass": {"components": [{"type": "InstancedMeshRenderer", "seenUpTo": 16}] * 2},
            "scope_heather": {"components": [{"type": "InstancedMeshRenderer", "seenUpTo": 16}]}}
    hours = [node(switch, [{"type": "TimeOfDay", "place": "Land", "light": mood},
                           {"type": "SoundSource", "clip": f"{ASSETS}/Audio/{sound}", "loop": True, "playOnEnabled": True}],
                  active=mood == "morning") for mood, (_, switch, sound) in TIMES.items()]
    place = node("Main", children=[node("Land", model=model("Hunt"), **{"with": land}),
                                   node("Stand", model=model("Stand"), position=[0, EYE, 0])])
    return node(children=[battle, shows(), place, node("氛围开关", children=hours), node("ChangeSceneLighting")])


def write(location, template):
    path = PACKAGE / f"{location}.json"
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(json.dumps(template, indent=1, ensure_ascii=False) + "\n", encoding="utf-8")


def main():
    table = PACKAGE / "GenerateDatas/json/tbcarandspecialdata.json"
    for row in json.loads(table.read_text(encoding="utf-8")):
        write(f"{row['CarAndSpecialModelRoute']}/{row['CarAndSpecialModel']}", animal(row["CarAndSpecialModel"]))
    for key, (name, shot) in RIFLES.items():
        write(f"Gun/{key}/{key}", rifle(name, shot))
    for name, round_ in BULLETS.items():
        write(f"Bullet/{name}.prefab", node(model=model(round_), components=game("bullet", name=name)))
    write("Hunt/HuntBullet", node(model=model("PlainRound"), components=game("bullet", name="HuntBullet")))
    write("Role/DefaultRole", hunter())
    for mood, (name, *_) in TIMES.items():
        write(f"SceneLightConfig/Hunt/Hunt_{name}", hour(mood))
    write("Scene/Hunt/Hunt", valley())


if __name__ == "__main__":
    main()
