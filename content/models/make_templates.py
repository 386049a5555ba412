#!/usr/bin/python3
"""Writes the templates that use the models: animals, rifles, bullets, the hunter, effects,
and each ground as a scene.

Each kind has a table at the top. Nodes that the game looks up are named like the field that refers to them,
so most references needn't be written. Components that the program doesn't have yet are left out and printed
at the end; run the script again once they exist.
"""
import json
import math
import re

from glb import read, read_extras, read_triangles
from grounds import GROUNDS
from land import EYE, HOWL
from species import SPECIES
from tables import CONTENT, animals, rows

PACKAGE = CONTENT / "package"
ASSETS = "Assets/HotRes"

MATERIALS = f"{ASSETS}/Materials"

# The game's components, by the kind of node that gets them. `game_components()` replaces the names in braces:
#     {part}   the part of an animal that can be hit; {seen}: its renderer, if it is visible
#     {shot}   a rifle's sound; {echo}: how loud the land echoes it; {bolt}: the sound of loading it
#     {arms}   the clips of the hands
#     {focus}  how far a scope zooms in on a hit animal, by its distance
#     {tread}  weight class of an animal's steps, see TREAD_HEIGHTS; {feet}: the joints of its feet
COMPONENTS = {
    "animal": [              # root of an animal
        {"type": "HuntAITransform", "Render": "Rig/Body", "Renders": ["Far"], "HitEffectParent": "Wounds",
         "HitFocusCurve": "{focus}", "DecalMaterial": f"{MATERIALS}/BloodMark", "Openings": "{openings}", "BattleEndPurtenance": [None, "Backbone"]},
        {"type": "HuntPreyAnim", "clips": True}],  # gets a field for each state of an animal, see STATE_CLIPS
    "steps": [{"type": "Footsteps", "tread": "{tread}", "feet": "{feet}"}, {"type": "Footing", "feet": "{feet}"}],
    "part": [                # each part of an animal that can be hit
        {"type": "HuntAnimalPart", "PartType": "{part}", "Render": "{seen}", "RongjieArr": ["{seen}"],
         "RongjieMat": [f"{MATERIALS}/Dissolve"]}],
    "skin": [{"type": "DecalSet"}],
    "rifle": [
        {"type": "GunView", "bulletFirePoint": "qiangKouRoot", "firstGunAnim": "{arms}", "FireAudio": "{shot}", "SilencerFireAudio": "{shot}",
         "EchoVolume": "{echo}", "DrawboltAudio": "{bolt}"}],
    "bullet": [{"type": "HuntBullet"}],
    "hunter": [{"type": "Role"}],                            # root of the hunter
    "camera": [              # the hunter's camera rig
        {"type": "PlayerCameraCtrl"}],
    "playerCamera": [{"type": "PlayerCamera", "camera": "."}],
    "environCamera": [{"type": "EnvironCamera", "camera": "."}],
    "route": [{"type": "PlayPreyAnim"}],                     # the node "SignalReceiver" of a route
    "landSounds": [{"type": "GroundSounds", "land": "{land}", "water": "{water}", "echo": "{echo}"}],
    "waters": [              # on the land: the materials of water and ice for each quality level
        {"type": "HuntGameQualitySwitch", "WaterPath": {"Low": f"{MATERIALS}/shui_low", "Middle": f"{MATERIALS}/shui", "High": f"{MATERIALS}/shui_high"},
         "IcePath": {"Low": f"{MATERIALS}/bing_low", "High": f"{MATERIALS}/bing_high"}}],
    "upside down": [{"type": "QualityObj", "qualities": ["Medium", "High", "VeryHigh", "Unknow"]}],
    "lighting": [{"type": "ChangeSceneLighting"}],
    "shows": [{"type": "HuntGameShow3D", "_HitShow3DModel": "HuntHitShow3DModel", "_ShaiZi3D": "HuntShowShaiZi"}],
    "killShow": [{"type": "HuntHitShow3D", "_TrailRenderer": "trail", "SpeedInside": 0.08, "_AnimConfig": "{cameras}", "Around": "{around}"}],
    "diceShow": [{"type": "HuntShowShaiZi", "ShaoziAnim": "Shaizi"}],
    "effect": [{"type": "EffectBase"}],
    "flight": [{"type": "CameraMove", "config": f"{ASSETS}/Scene/Menu/Views"}],     # moves the menu's camera
}

REST_NAMES = {"Stand": "Stand", "Sitting": "Sit", "Lying": "Lie"}
STATE_CLIPS = {              # the clip for each state of an animal
    "Run": "Run", "Trot": "Trot", "Walk": "Walk", "WalkSlow": "Walk", "Stand_Idle": "Eat", "Stand_Breathing": "LookAround",
    **{f"{pose}_{action}": rest + "Idle" for pose, rest in (("Sitting", "Sit"), ("Lying", "Lie")) for action in ("Idle", "Breathing")},
    **{f"Trans_{a}_to_{b}": f"{REST_NAMES[a]}To{REST_NAMES[b]}" for a in REST_NAMES for b in REST_NAMES if a != b},
    "Death_Move_Head": "DeathHead", "Death_Move_Tail": "DeathTail", "Death_Stand": "DeathHead", "Death_Sitting": "DeathSit", "Death_Lying": "DeathLie",
    "Hit_Move_Head": "HitWalk", "Hit_Move_Tail": "HitRun",   # hit while walking; while trotting or running
    "Hit_Stand": "HitStand", "Hit_Sitting": "HitSit", "Hit_Lying": "HitLie",
}
# Weight class of an animal's steps, by its greatest height in metres.
TREAD_HEIGHTS = {"Light": .45, "Middle": 1.1, "Heavy": 9}
# By the rifle's name in the tables, which is a text key: model, sound of the shot, volume of its echo, and
# the sound of loading if it isn't Rifle_Bolt.
RIFLES = {
    "rifle_619901_name": ("OldFaithful", "Rifle_Fire_1", .32), "rifle_629901_name": ("MoorKeeper", "Rifle_Fire_2", .4),
    "rifle_639901_name": ("Ridgeline7", "Rifle_Fire_4", .7), "rifle_649901_name": ("Frostwhisper", "Rifle_Fire_Silenced", .06),
    "rifle_659901_name": ("Emberfall", "Rifle_Fire_5", .75), "rifle_659902_name": ("Nightjar", "Rifle_Fire_6", 1),
    "rifle_629902_name": ("Quickthorn", "Rifle_Fire_Carbine", .36, "Rifle_Lever"),
    "rifle_639902_name": ("Swallowtail", "Rifle_Fire_Light", .55),
    "rifle_649902_name": ("LastWord", "Rifle_Fire_Target", .8, "Rifle_Block"),
    "rifle_659903_name": ("GreyHeron", "Rifle_Fire_Far", 1),
}
HAND_CLIPS = {"FP_Open": "FP_Open", "FP_Close": "FP_Close", "FP_Reload": "Bolt", "FP_Take": "Hunt_Idle", "Hunt_Idle": "Hunt_Idle",
              "Hunt_IdleFight": "Hunt_IdleFight", **{"FP_Idle" + suffix: "FP_Idle" + suffix for suffix in ("", "_Up", "_Down", "_Left", "_Right")}}
BULLETS = {"Bullet_01": "PlainRound", "Bullet_02": "HollowPoint", "Bullet_03": "Reed", "Bullet_04": "LongTip",
           "Bullet_05": "FrostCap", "Bullet_06": "NightNeedle"}
# The land behind the main screen, by scene: direction of the camera in degrees, and routes on which animals
# pass the gaps between the cards. Default: 0 degrees, and the land's first three routes.
MENU_VIEWS = {
    "Hunt": (7.0, [1230001, 1280001, 1350001]),
    "Hunt02": (38.0, [1230102, 1240101, 1260102]),
    "Hunt02_Winter": (6.4, [1280201, 1320201, 1270201]),
    "Hunt03": (9.0, [1380303, 1390302, 1370303]),
}
# Where the scope opens: metres above and ahead of the heart, for an animal with one metre from hips to heart.
SCOPE_OPENINGS = [(-.42, -.75), (.78, -.5), (-.5, .66), (-.1, 1.0), (-.66, -.2), (.74, -1.0)]
# A windmill that is visible between the main screen's cards: scene, position, direction in degrees.
WINDMILL = ("Hunt", [-13.3, -6.6, 168], 172)
BIRDS_POSITION = [-42, 30, 150]  # centre of their circle, between the ridge and the clouds
# For each light of looks.py: its name in the game, the node that is active in this light, and the ambient
# sound, in which {} stands for the ground's class. The Chinese names mean "on by day, the others off", and
# the same for dusk and night.
TIMES = {
    "morning": ("Morn", "白天打开，其余关闭", "{}_Day"), "dusk": ("Dusk", "黄昏打开，其余关闭", "{}_Dusk"),
    "night": ("Night", "晚上打开，其余关闭", "{}_Night"),
    "noon": ("Noon", "Noon", "{}_Day"), "mist": ("Mist", "Mist", "{}_Dusk"), "rain": ("Rain", "Rain", "Rain"),
    "snowfall": ("Snowfall", "Snowfall", "{}_Dusk"), "clearing": ("Clearing", "Clearing", "{}_Day"),
}
BASIC_TIMES = ("morning", "dusk", "night")       # the only ones behind the menu
PRECIPITATION = {            # precipitation
    "rain": {"drops": 170},
    "snowfall": {"drops": 240, "color": "#FFFFFFC8", "speed": .16, "length": .0055, "width": .0055, "sway": .05, "slant": .35},
}

AROUND_COLOURS = {           # daytime colours of around.svg, in the order of AROUND_NAMES
    "Hunt": "4F86B0 7FB0CC B4D2DC DCE6DC F2EBD2 A9B8C4 8496A8 9DB0A8 5E8A68 44705A 507C62 A2B46E 86A25E 6A8C54 4C7050 3C6248 D9B062 C0CC84",
    "Hunt02": "4A84A8 7CB0C4 B2D0D4 E0E2D0 F4E6C8 9FB2BA 7E94A0 A8BCBC B08A48 8C7444 9C7E46 A8C4C4 A8AE6C 84945A 5C7850 4A6A54 E0B45C C8D08C",
    "Hunt02_Winter": "6E94B8 9CBCD4 C4D6E2 DFE6EA EEF0EC E4ECF2 9DB0C8 B9C9D6 5A7C84 3F6270 4C6E78 EEF3F6 DCE6EE C2D2E0 A2B8CC 86A0BC DCE2EA FFFFFF",
    "Hunt03": "4A7EA8 82AECB B9D2DA E6E0CC F4E4C4 D08A5E A05A44 C89878 9C6A4C 7E5040 8C5C46 E2AC7C D08E60 B87450 8E5440 7A4638 F0C888 E8B88C",
}
AROUND_NAMES = ("air0 air1 air2 air3 air4 peak peak_low haze tree tree_low tree_middle land0 land1 land2 land3 fleck_low fleck_gold fleck").split()


def model(name, part=""):
    return f"{ASSETS}/Models/{name}.glb" + (f"#{part}" if part else "")


KNOWN_COMPONENTS = {name for path in [*CONTENT.parent.glob("game/**/*.cpp"), *CONTENT.parent.glob("engine/**/*.cpp")]
                    for name in re.findall(r"REGISTER_COMPONENT\((?:\w+::)*(\w+)\)", path.read_text(encoding="utf-8"))}
unknown_components = set()


def game_components(kind, **placeholders):
    """Returns the components for a kind of node. A value that is just {name} is replaced by that argument,
    which needn't be a string."""
    def fill_placeholders(value):
        if isinstance(value, dict):
            return {key: fill_placeholders(item) for key, item in value.items()}
        if isinstance(value, list):
            return [fill_placeholders(item) for item in value if item is None or fill_placeholders(item) is not None]
        return placeholders.get(value[1:-1], value) if isinstance(value, str) and value[:1] == "{" else value

    unknown_components.update(component["type"] for component in COMPONENTS[kind] if component["type"] not in KNOWN_COMPONENTS)
    return [fill_placeholders(component) for component in COMPONENTS[kind] if component["type"] in KNOWN_COMPONENTS]


def node(name=None, components=(), children=(), **fields):
    template = {"name": name} if name else {}
    template.update(fields)
    if components:
        template["components"] = list(components)
    if children:
        template["children"] = list(children)
    return template


def animal_height(model_name):
    return read_extras(PACKAGE / "Models" / f"{model_name}.glb", "Body")["seen_up_to"] / 24


def animal(name):
    """Returns an animal's template: a root with the model below it. The parts that can be hit
    are the model's own nodes."""
    def hit_part(part_name, is_visible=True, extra_components=()):
        collider = {"type": "MeshCollider", **({"mesh": model(name, part_name)} if part_name != "Body" else {})}
        return {"layer": "NPC",
                "components": [collider, *game_components("part", part=part_name, seen="." if is_visible else None), *extra_components]}

    points = {"skull": ("HeadPoint", "EyePoint"), "chest": ("ChestPoint", "DeadAimPointTrans")}
    changes = {"Head": hit_part("Head", is_visible=False), **{part_name: hit_part(part_name) for part_name in ("Brain", "Heart", "Lung")},
               "Rig/Body": hit_part("Body", extra_components=game_components("skin"))}
    changes["Backbone"] = {"active": False}                  # shown when the body dissolves
    for joint, names in points.items():
        changes[joint] = {"children": [node(point_name) for point_name in names]}
    changes["Heart"]["children"] = [node("AimPointTrans"), *aim_points(name)]
    height = animal_height(name)
    # The scope zooms in until a hit animal fills a third of the picture, at any distance. The curve `focus`
    # returns the magnification. Animals with a long tail are shown smaller, to leave room for the damage number.
    tail_length = -read_triangles(PACKAGE / "Models" / f"{name}.glb", lambda node_name: node_name == "Body")[:, :, 2].min()
    size = max(height, .8 * tail_length)
    # Birds don't trot, and their steps are silent.
    has_trot = "trot_speed" in read_extras(PACKAGE / "Models" / f"{name}.glb", "Rig")
    near_distance, slope = 2.9 * size, .35 / size
    components = game_components("animal", openings=openings(name),
                                 focus=f"0 1 0 0, {near_distance:.1f} 1 0 {slope:.3f}, 300 {1 + (300 - near_distance) * slope:.1f} {slope:.3f} 0")
    for component in components:
        if component.pop("clips", None):
            component.update({state: model(name, "Walk" if clip == "Trot" and not has_trot else clip) for state, clip in STATE_CLIPS.items()})
            if SPECIES[name].get("howls"):
                component[HOWL] = model(name, "Howl")
    if has_trot:
        components += game_components("steps", tread=next(tread for tread, max_height in TREAD_HEIGHTS.items() if height < max_height),
                                      feet=[f"{leg}leg_{side}_4" for leg in ("fore", "hind") for side in "lr"])
    wounds = node("Wounds", scale=[round(min(max(height / .8, .3), 1), 2)] * 3)  # small animals bleed less
    return node(components=components, children=[node("Anim", model=model(name), children=[wounds], **{"with": changes})])


def openings(name):
    """Returns positions at which a scope can open, relative to the heart: beside, below, above or in front of
    the body. So the player always has to aim, but the heart is never far away. Route, animal and mission decide
    which position the game uses."""
    if name == "BaldEagle":
        # The eagle sits upright, with its tail behind the perch.
        return [[0, -.36, .06], [0, .3, -.3], [0, -.05, .38], [0, -.1, -.42]]
    model_nodes = read(PACKAGE / "Models" / f"{name}.glb")[0]["nodes"]
    # from the hips to the heart
    heart_distance = sum(model_node["translation"][2] for model_node in model_nodes if model_node["name"] in ("chest", "Heart"))
    return [[0, round(up * heart_distance, 3), round(ahead * heart_distance, 3)] for up, ahead in SCOPE_OPENINGS]


def aim_points(model_name):
    """Yields the points at which a rival without a recorded turn aims. The names say how many rings a hit
    there is worth: 9 or 10 at AimPoint910. Each name has two points, both towards the tail from the heart: one
    at the heart's height, one higher."""
    prey_row = next(row for row in rows("tables/HuntingPrey") if row["Mode"] == model_name)
    ring_width, min_distance, height_factor = (float(prey_row[column]) for column in ("HeartScore", "HeartFloor", "ky"))
    for rings, ring in (("910", 9.5), ("78", 7.5), ("56", 5.5), ("34", 3.5), ("12", 1.5)):
        distance = min_distance + (10 - ring) * ring_width
        for number, rise in enumerate((0, .35)):
            position = [0, round(rise * distance / height_factor, 3), round(-math.sqrt(1 - rise * rise) * distance, 3)]
            yield node(f"AimPoint{rings}[{number}]", position=position)


def rifle(name, shot, echo, bolt="Rifle_Bolt"):
    lever_clips = {} if bolt == "Rifle_Bolt" else {"FP_Reload": "Lever"}
    return node(model=model(name), components=game_components(
        "rifle", shot=f"{ASSETS}/Audio/{shot}", echo=echo, bolt=f"{ASSETS}/Audio/{bolt}",
        arms={field: model("Hands", clip) for field, clip in {**HAND_CLIPS, **lever_clips}.items()}))


def hunter():
    """Returns the hunter's template. Its origin is the eye, so that turning the hunter turns the view. One
    camera draws the world, then another one the hands and the rifle."""
    # Undoes the 90 degrees by which the game rotates every rifle.
    weapon_changes = {"weapon": {"children": [node("gunRoot", rotation=[-90, 0, 0])]}}
    cameras = [
        node("playerCamera", [{"type": "Camera", "fieldOfView": 60, "nearPlane": 0.02, "farPlane": 20, "depth": 1, "clear": "Depth",
                               "layerMask": 1 << LAYERS["Player"]}, *game_components("playerCamera")]),
        node("environCamera", [{"type": "Camera", "fieldOfView": 60, "nearPlane": 0.3, "farPlane": 6000, "depth": 0, "clear": "Sky",
                                "layerMask": 0xFFFFFFFF & ~(1 << LAYERS["Player"] | 1 << LAYERS["UI"])}, *game_components("environCamera"),
                              {"type": "SoundListener"}]),
    ]
    return node(components=game_components("hunter"), children=[
        node("viewMode", model=model("Hands"), layer="Player", **{"with": weapon_changes}),
        node("camera", game_components("camera"), cameras), node("headPoint"), node("chestPoint", position=[0, -0.35, 0])])


LAYERS = {"UI": 5, "3DUI": 9, "Player": 14}


def kill_camera(name):
    """Returns the camera settings of the kill replay: from the bullet's side, and closer for small animals."""
    height = animal_height(name)

    def camera_settings(distance):
        flight_distance = round(.34 * distance, 2)  # metres before the wound, flown in one second
        return {"BulletOffset": flight_distance, "BulletSpeed": flight_distance,
                "CameraOffset": round(distance, 2), "FovStart": 62, "FovEnd": 30, "CameraOffsetAngle": 52}
    return {"Animal": name, "Param": camera_settings(.55 + 2 * height), "Head": camera_settings(.45 + 1.1 * height)}


def write_kill_background(scene):
    """Writes the background of the kill replay: the ground's land, far away."""
    colours = dict(zip(AROUND_NAMES, AROUND_COLOURS[scene].split()))
    svg = (CONTENT / "models/around.svg").read_text(encoding="utf-8")
    (PACKAGE / f"Scene/{scene}/Around_{scene}.svg").write_text(re.sub(r"{(\w+)}", lambda name: "#" + colours[name[1]], svg), encoding="utf-8")
    write(f"Scene/{scene}/Around", {"type": "Material", "shader": "Sky", "_MainTex": f"{ASSETS}/Scene/{scene}/Around_{scene}"})


def show_scenes(scene="Hunt"):
    """Returns the small scenes of the kill replay and of the dice, far below the land. Their cameras only
    draw when the game asks."""
    def camera(name, light, position, rotation, fov, **camera_fields):
        camera_component = {"type": "Camera", "enabled": False, "fieldOfView": fov, "nearPlane": 0.02,
                            "farPlane": 60, "environment": f"{ASSETS}/Scene/Hunt/{light}", **camera_fields}
        return node(name, [camera_component], position=position, rotation=rotation)

    spin = {"type": "TweenComponent", "property": "rotation", "from": [0, 0, 0], "to": [0, 0, -360], "seconds": 0.5, "ease": "Linear", "loops": -1}
    kill = node("HuntHitShow3DModel", game_components("killShow", around=f"{ASSETS}/Scene/{scene}/Around", cameras=[kill_camera(name) for name in animals().values()]), [
        camera("showCamera", "KillLight", [3, 1, 0], [0, -90, 0], 60, layerMask=1 << LAYERS["3DUI"]),
        node("TransAnimalPoint"), node("_AnimalPoint"),
        node("BulletOperateObj", children=[node("BulletHungObj", [spin], scale=[2.5] * 3), node("trail", [{"type": "TrailRenderer", "enabled": False}])])])
    states = [{"name": "reng", "clip": "1", "speed": 0}] + [{"name": str(n), "clip": str(n)} for n in range(1, 7)]
    transitions = [{"trigger": str(n), "to": str(n), "fade": 0} for n in range(1, 7)]
    dice = node("HuntShowShaiZi", game_components("diceShow"), [
        camera("diceCamera", "DiceLight", [0, 0.62, -0.34], [61, 0, 0], 41, clear="Solid", background="#00000000", layerMask=1 << LAYERS["3DUI"]),
        node("table", model=model("DiceTable"), layer="3DUI", **{"with": {"Cup": {"active": False}}}),
        node("Shaizi", [{"type": "StateMachine", "states": states, "transitions": transitions}],
             model=model("Die"), layer="3DUI")], position=[0, 0, 100])
    return node("HuntHitShow3D", game_components("shows"), [kill, dice], position=[0, -3000, 0])


def atmosphere(scene, mood):
    """Returns the fog for a time of day, which the game looks up when the time changes. Light and sky
    are in the ground's model."""
    light = GROUNDS[scene].lights[mood]
    scene_info = {"sceneName": scene, "Atmosphere": TIMES[mood][0], "fogMode": "Valley", "fogColor": light["fog_near"],
                  "fogStartDistance": light["fog_start"], "fogDensity": light["fog_density"]}
    return node(components=[{"type": "SceneInfoConfig", "sceneInfo": scene_info}])


def scope_plants(scene):
    """Returns the kinds of plants that only the scope shows. A kind is repeated for each of its meshes,
    because each mesh needs a renderer, which draws all of the mesh's copies."""
    plant_meshes = {(model_node["name"].rsplit("_", 1)[0], model_node.get("mesh"))
                    for model_node in read(PACKAGE / "Models" / f"{scene}.glb")[0]["nodes"] if re.fullmatch(r"scope_\w+_\d+", model_node["name"])}
    return [kind for kind, _ in sorted(plant_meshes)]


def water_changes(scene, layer=None, components=()):
    """Returns the changes to the land's water and to its reflection, which lies below the water."""
    renderer = {"type": "MeshRenderer", "materials": [f"{MATERIALS}/{'bing_high' if GROUNDS[scene].is_frozen else 'shui'}"]}
    extra_components = [{"type": name} for name, is_needed in (("WaterRings", not GROUNDS[scene].is_frozen),
                                                               ("StillWater", GROUNDS[scene].reflectivity)) if is_needed]
    changes = {"water": {**({"layer": layer} if layer else {}), "components": [*components, renderer, *extra_components]}}
    if GROUNDS[scene].is_frozen:  # the reflection must not cast shadows: they would show on it as stripes
        changes |= {part_name: {"components": [{"type": "MeshRenderer", "throwsShadow": False}]} for part_name in ("mirror_land", "mirror_ridges")}
    return changes | {"mirror": {"components": game_components("upside down")}} if GROUNDS[scene].reflectivity else changes


def moving_node(scene, route, *passers):
    """Returns the node that a route moves. An animal's howl comes from this node, except behind the
    menu, where it is muted."""
    is_howling = any(act == HOWL for act, _ in GROUNDS[scene].routes[route]["acts"])
    sound_components = [{"type": "SoundSource", "mute": True}] if passers else [
        {"type": "SoundSource", "placed": True, "greatestDistance": 420}, {"type": "EffectevoCtrl"}]
    return node("Move", sound_components if is_howling else (), passers)


def ambient_sound(sound):
    return [{"type": "SoundSource", "clip": f"{ASSETS}/Audio/{sound}", "loop": True, "playOnEnabled": True, "background": True}, {"type": "EffectevoCtrl"}]


def ground(scene):
    """Returns a ground's scene: the nodes that the battle looks up by name, the land with its colliders, and
    a light for each time of day."""
    def route_nodes():
        for route in GROUNDS[scene].routes:
            player = {"type": "TimelinePlayer", "timeline": f"{ASSETS}/Scene/{scene}/Routes/{route}"}
            yield node(str(route), [player], [moving_node(scene, route), node("SignalReceiver", game_components("route"))])

    battle = node("BattleController", children=[
        node("Role", [{"type": "TimelinePlayer"}], [node("StartRig", [{"type": "ClipPlayer"}])]),
        *(node(name) for name in ("AICreator", "EffectPool", "Props", "Animator")),
        node("HuntPreyTime", children=route_nodes())])
    with_collider = lambda mesh, layer: {"layer": layer, "components": [{"type": "MeshCollider", "mesh": model(scene, mesh)}]}
    land_changes = {**{f"ground_{i}": with_collider(f"ground_{i}", "Ground") for i in "abcdefgh"},
                    **water_changes(scene, **with_collider("water", "Ground" if GROUNDS[scene].is_frozen else "Water")),
                    "solid": with_collider("solid", "Default")}
    for kind in scope_plants(scene):
        land_changes.setdefault(kind, {"components": []})["components"].append(
            {"type": "InstancedMeshRenderer", "seenUpTo": 16, "throwsShadow": False})
    times_of_day = [node(switch, [{"type": "TimeOfDay", "place": "Land", "light": mood}, *ambient_sound(sound.format(type(GROUNDS[scene]).__name__)),
                                  *([{"type": "Precipitation", **PRECIPITATION[mood]}] if mood in PRECIPITATION else [])],
                         active=mood == "morning") for mood, (_, switch, sound) in TIMES.items() if mood in GROUNDS[scene].lights]
    land_components = (game_components("waters")
                       + game_components("landSounds", land=GROUNDS[scene].ground_type,
                                         water="Ice" if GROUNDS[scene].is_frozen else "Water",
                                         echo=f"{ASSETS}/Audio/Echo_{type(GROUNDS[scene]).__name__}"))
    main_node = node("Main", children=[node("Land", land_components, model=model(scene), **{"with": land_changes}),
                                       node("Stand", model=model("Stand"), position=[0, EYE, 0]),
                                       node("Birds", [{"type": "Flock"}], position=BIRDS_POSITION),
                                       node("Wisps", [{"type": "Wisps"}]), *wind_particles(scene)])
    return node(children=[battle, show_scenes(scene), main_node, node("氛围开关", children=times_of_day),
                          node("ChangeSceneLighting", game_components("lighting"))])


def wind_particles(scene):
    """Yields snow that is blown off the crests, or dust from a dry river bed. It shows the
    wind where no plants grow."""
    if GROUNDS[scene].ground_type == "Sand":
        for x, z in GROUNDS[scene].dust_positions:
            dust = particles(["#F0C89838", "#E0A87828"], loops=True, rate=9, most=60, lifetime=[3, 5.5], speed=[2.5, 5], size=[.5, 1.3],
                             shape="Box", extent=[10, .5, 5], gravity=-.02, sizeOverLife="0 0.3, 0.4 1, 1 1.8", seconds=1)
            yield node("BlownDust", [dust], position=[x, GROUNDS[scene].floor_height + 1.4, z], rotation=[-3, GROUNDS[scene].wind[0], 0])
    if GROUNDS[scene].is_frozen:
        for points, *_ in GROUNDS[scene].crests:
            for x, z, y in points[1:-1]:
                dust = particles(["#FFFFFFD0", "#E8F0FF90"], loops=True, rate=70, most=110, lifetime=[.9, 1.6], speed=[4, 8], size=[.02, .05],
                                 materials=[f"{MATERIALS}/BlownSnow"],
                                 shape="Box", extent=[6, .45, 6], gravity=.3, stretch=.09, seconds=1)
                yield node("BlownSnow", [dust], position=[x, y + .3, z], rotation=[-4, GROUNDS[scene].wind[0], 0])


def menu_scene(scene):
    """Returns the land behind the main screen, without a battle, and the flight of its camera.
    Animals cross it now and then."""
    times_of_day = [node(TIMES[mood][0], [{"type": "TimeOfDay", "place": "Land", "light": mood}], active=False) for mood in BASIC_TIMES]
    direction, routes = MENU_VIEWS.get(scene) or (0.0, list(GROUNDS[scene].routes)[:3])
    eye_node = node("Eye", [{"type": "Camera", "enabled": False, "fieldOfView": MENU_FIELD_OF_VIEW}, *game_components("flight")],
                    position=[0, EYE + 3, -2], rotation=[2, direction, 0])

    def crossing(route):
        player = {"type": "TimelinePlayer", "timeline": f"{ASSETS}/Scene/{scene}/Routes/{route}"}
        passer = node("Passer", use=f"{ASSETS}/Animal/{animals()[route // 10000]}")
        return node(str(route), [player], [moving_node(scene, route, passer), node("SignalReceiver", game_components("route"))], active=False)
    land_changes = {**{kind: {"active": False} for kind in scope_plants(scene)}, **water_changes(scene)}
    windmill = [node("Mill", model=model("Windmill"), position=WINDMILL[1], rotation=[0, WINDMILL[2], 0], scale=[1.6] * 3,
                     **{"with": {"sails": {"components": [{"type": "MeshRenderer", "throwsShadow": False}, {"type": "FengChe", "dir": [0, 0, -1.4]}]}}})] if scene == WINDMILL[0] else []
    scene_node = node(children=[*windmill, node("Land", game_components("waters"), model=model(scene), **{"with": land_changes}),
                                node("Birds", [{"type": "Flock"}], position=BIRDS_POSITION), *times_of_day, eye_node, *map(crossing, routes)])
    return scene_node, menu_flight(direction)


MENU_FIELD_OF_VIEW = 34      # field of view of the menu's camera, in degrees
CAMERA_STOPS = [  # stops of the menu's camera: metres to the right, up, ahead; degrees down, to the right
    (-1.2, -.1, -.2, .4, -4.5), (1.1, .2, .2, -.3, 4.5), (.2, .9, -.6, 1.1, .5)]
SECONDS_PER_STOP = 28        # from one stop to the next


def menu_flight(direction):
    """Returns the flight of the menu's camera along CAMERA_STOPS and back to the first stop. direction: the
    camera's, in degrees."""
    def camera_pose(stop):
        right, up, ahead, pitch, yaw = CAMERA_STOPS[stop % len(CAMERA_STOPS)]
        return [right, round(EYE + 3 + up, 2), round(-2 + ahead, 2)], [round(2 + pitch, 2), round(direction + yaw, 2), 0]
    flights = [(*camera_pose(i), *camera_pose(i + 1)) for i in range(len(CAMERA_STOPS))]
    return [{"positionFrom": a, "rotationFrom": b, "positionTo": c, "rotationTo": d,
             "moveTime": SECONDS_PER_STOP, "cameraView": MENU_FIELD_OF_VIEW} for a, b, c, d in flights]


# Effects of a hit: short and muted. Sizes and speeds are real; the kill replay scales them with the animal.
DUST_COLOURS, DROP_COLOURS = ["#9A5A4E98", "#7C403888"], ["#7A2C28F0", "#5C1F1EF0"]
def miss_particles(dust, debris, length):
    """Returns the particles of a miss. They are large enough to be seen in a scope from a hundred metres, and
    nearly keep their speed while the game is in slow motion."""
    return [dict(slowest=.7, burst=16, colors=dust, lifetime=[.7, 1.2], speed=[.8, 3.4], size=[.16, .34], angle=32, drag=3.5, sizeOverLife="0 0.4, 0.3 1, 1 1.7"),
            dict(slowest=.7, burst=22, colors=debris, lifetime=[.45, .9], speed=[2, 5.5], size=[.02, .05], angle=36, gravity=8, stretch=length / 5)]


EFFECTS = {
    "PenXue02": [  # a hit during the hunt; in slow motion, it runs at .35 of real time at least
        dict(slowest=.35, burst=12, colors=DUST_COLOURS, lifetime=[.35, .7], speed=[.5, 2.6], size=[.05, .12], angle=38, drag=5, sizeOverLife="0 0.5, 0.3 1, 1 1.2"),
        dict(slowest=.35, burst=14, colors=DROP_COLOURS, lifetime=[.3, .6], speed=[1.5, 4.5], size=[.012, .03], angle=30, gravity=7, stretch=.012)],
    "PenXue05": [            # kill replay: where the bullet enters
        dict(burst=10, colors=DUST_COLOURS, lifetime=[.4, .8], speed=[1.4, 5.5],
             size=[.13, .3], angle=50, drag=4, sizeOverLife="0 0.4, 0.3 1, 1 1.6"),
        dict(burst=10, colors=DROP_COLOURS, lifetime=[.4, .7], speed=[3, 10], size=[.035, .08], angle=40, gravity=2, stretch=.015)],
    "PenXue03_Loop": [       # kill replay: where the bullet stops
        dict(rate=9, loops=True, colors=DUST_COLOURS, lifetime=[.6, 1], speed=[.3, 1.4], size=[.09, .2], angle=60, drag=2, sizeOverLife="0 0.4, 0.3 1, 1 1.8")],
    # A bullet that hits no animal.
    "Hit_Grass": miss_particles(["#D8C49C78", "#BCA67C68"], ["#94A850FF", "#D8C070FF"], .3),
    "Hit_Snow": miss_particles(["#F6FAFED8", "#D4E2F0C0"], ["#FFFFFFFF", "#DCE8F4FF"], .06),
    "Hit_Sand": miss_particles(["#E0A27CB8", "#C88460A0"], ["#B8684CFF", "#E8B890FF"], .04),
    "Hit_Shui": miss_particles(["#E4F0F480", "#C4D8E070"], ["#F4FAFCE8", "#CFE2EAD8"], .12),
    "Hit_Concrete": miss_particles(["#A09A90B0", "#7C766CA0"], ["#8E887CFF", "#66615AFF"], .03),
    "ClothBlood": [
        dict(burst=8, colors=DUST_COLOURS, lifetime=[.25, .5], speed=[.3, 1.4], size=[.04, .09], angle=40, drag=5)],
}


def particles(colors, material="Puff", **fields):
    return {"type": "ParticleSystem", "materials": [f"{MATERIALS}/{material}"], "throwsShadow": False, "color": colors[0], "colorB": colors[1],
            "seconds": .1, "turn": [-60, 60], **fields}


def flying_bullet(name):
    """Returns a glowing dot, which replaces the bullet in flight. The game enlarges flying bullets fifteen times,
    so a near one would hide the animal in the scope. The dot only appears once it is far enough away to look
    small."""
    glow = {"type": "MeshRenderer", "materials": [f"{MATERIALS}/Tracer"], "throwsShadow": False, "seenFrom": 1.8}
    return node("FlightObj", model=model(name), active=False, scale=[.3] * 3,
                **{"with": {"case": {"active": False}, "projectile": {"components": [glow]}}})


def bullet(name):
    """Returns a bullet's template, with the thin trail of air that the kill replay shows."""
    air_trail = particles(["#E4EEF070", "#C8D8DC40"], rate=90, loops=True, lifetime=[.2, .4], speed=[0, .01], size=[.0025, .005], sizeOverLife="0 0.6, 1 2.2")
    return node(model=model(name), components=game_components("bullet"), **{"with": {"case": {"active": False}}}, children=[flying_bullet(name), node("EffectObj", [air_trail], active=False)])


def effect(systems, material):
    """Returns an effect, which ends when the particles of all systems have ended. The first system is the
    parent of the others."""
    first_system, *other_systems = (dict(system, material=material) for system in systems)
    return node(components=game_components("effect"), children=[
        node("particle", [particles(**first_system)], [node("drops", [particles(**system)]) for system in other_systems])])


def write(location, template):
    path = PACKAGE / f"{location}.json"
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(json.dumps(template, indent=1, ensure_ascii=False) + "\n", encoding="utf-8")


def chosen_grounds():
    """Yields (name of the picture, scene) for each ground that a player can choose. Two grounds may share a
    scene."""
    names = dict(re.findall(r"(\w+) = (\d+)", (CONTENT.parent / "game/core/SceneName.h").read_text(encoding="utf-8")))
    scenes = {number: name for name, number in names.items()}
    for row in rows("tables/HuntingGround"):
        mission = row["ConnectLevel"].split("|")[0]
        yield row["Pic"], next(scenes[level["scene"]] for level in rows("levels/levels") if level["mission"] == mission)


def main():
    for name in animals().values():
        write(f"Animal/{name}", animal(name))
    for rifle_name, (name, *sounds) in RIFLES.items():
        write(f"Gun/{rifle_name}/{rifle_name}", rifle(name, *sounds))
    for name, model_name in BULLETS.items():
        write(f"Bullet/{name}.prefab", bullet(model_name))
    write("Hunt/HuntBullet", bullet("PlainRound"))
    for name, systems in EFFECTS.items():
        write(f"Effect/{name}", effect(systems, "Blood" if "Xue" in name or "Blood" in name else "Puff"))
    write("Role/DefaultRole", hunter())
    menu_flights = []
    for scene in GROUNDS:
        for mood in GROUNDS[scene].lights:
            write(f"SceneLightConfig/{scene}/{scene}_{TIMES[mood][0]}", atmosphere(scene, mood))
        write(f"Scene/{scene}/{scene}", ground(scene))
        write_kill_background(scene)
    for picture, scene in chosen_grounds():
        scene_node, camera_flight = menu_scene(scene)
        write(f"Scene/Menu/{picture}", scene_node)
        menu_flights.append({"sceneName": picture, "cameraInfo": camera_flight})
    write("Scene/Menu/Views", {"type": "CameraMoveConfig", "sceneInfo": menu_flights})
    if unknown_components:
        print("left out, because the game does not have these components yet:", ", ".join(sorted(unknown_components)))


if __name__ == "__main__":
    main()
