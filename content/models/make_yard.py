#!/usr/bin/python3
"""Writes the templates for Yard.glb: the scene "NewYork" with its times of day, sun and clouds, and the
routes of its deer. Run it after make_models.py.

The yard is in Pellory Vale, whose land, ridges and sky surround it. The scene's origin is the hunter's roof.
"""
import json
from pathlib import Path

from land import GRAZE, LISTEN
from looks import LIGHTS
from make_routes import timeline
from make_routes import write as write_route
from make_templates import MATERIALS, BASIC_TIMES, TIMES, game_components, ambient_sound, model, node, particles, show_scenes

PROVING_PACKAGE = Path(__file__).resolve().parent.parent / "proving" / "package"
ASSETS = "Assets/HotRes"
SCENE = "NewYork"
YARD = f"{ASSETS}/Models/Yard.glb"
FLOOR = -7.4
# The yard's position in the valley, as seen from the valley's stand: degrees from straight ahead, metres
# away, and how much lower the valley is.
VALLEY_TURN, VALLEY_DISTANCE, VALLEY_DROP = -6, 160, 2.4

ROUTES = {                   # two deer: right of the gate, and on the left in front of the inn
    1230001: dict(line=[(15.5, 30), (18, 35), (20.5, 40), (19.5, 45), (15, 49)],
                  acts=[(GRAZE, 2), ("Walk", 5), (GRAZE, 1), (LISTEN, 1), ("Walk", 5), (GRAZE, 1), (LISTEN, 1), ("Walk", None), (GRAZE, 1)]),
    1230002: dict(line=[(-21.5, 33), (-18, 38), (-19.5, 42), (-21, 44.5)],
                  acts=[(GRAZE, 2), (LISTEN, 1), ("Walk", 5), (GRAZE, 2), ("Walk", 4), (LISTEN, 1), (GRAZE, 2), ("Walk", None), (GRAZE, 1)]),
}


class FlatGround:
    @staticmethod
    def height(x, z):
        return FLOOR


def with_material(material, part=None):
    """Returns a renderer with a material. part: the mesh, for a node outside the yard's own model."""
    return {"components": [{"type": "MeshRenderer", "materials": [f"{ASSETS}/Materials/{material}"], **({"mesh": f"{YARD}#{part}"} if part else {})}]}


def with_collider(part, layer):
    return {"layer": layer, "components": [{"type": "MeshCollider", "mesh": f"{YARD}#{part}"}]}


def scene():
    def route(route_id):
        player = {"type": "TimelinePlayer", "timeline": f"{ASSETS}/Scene/{SCENE}/Routes/{route_id}"}
        return node(str(route_id), [player], [node("Move"), node("SignalReceiver", game_components("route"))])

    battle = node("BattleController", children=[
        node("Role", [{"type": "TimelinePlayer"}], [node("StartRig", [{"type": "ClipPlayer"}])]),
        *(node(name) for name in ("AICreator", "EffectPool", "Props", "Animator")),
        node("HuntPreyTime", children=[route(route_id) for route_id in ROUTES])])
    # The valley around the yard. Its ground stops bullets. Hides the small
    # plants, because no animal passes them here, and the leafy trees, because their missing backs would show.
    valley_changes = {kind: {"active": False} for kind in ("scope_grass", "scope_heather", "scope_leafy_twigs", "scope_lily", "thin", "leafy")}
    valley_changes |= {f"ground_{i}": {"layer": "Default",
                                       "components": [{"type": "MeshCollider", "mesh": model("Hunt", f"ground_{i}")}]} for i in "abcdefgh"}
    valley = node("Land", model=model("Hunt"), position=[0, -VALLEY_DROP, -VALLEY_DISTANCE],
                  rotation=[0, -VALLEY_TURN, 0], **{"with": valley_changes})
    yard_changes = {**{part: with_collider(part, "Ground") for part in ("floor", "roof")},
                    **{part: with_collider(part, "Building") for part in ("walls", "inn", "forge", "things")},
                    f"{SCENE}_dengdai": {"active": False, **with_material("Bulbs")},
                    "NY_PD_D": with_material("Windows"), "sun_day": None, "sun_dusk": None, "clouds": None}
    times_of_day = [node(TIMES[mood][1], [{"type": "TimeOfDay", "place": "Land", "light": mood, "shadowCentre": [0, FLOOR, 24], "shadowSize": 90},
                           *ambient_sound(TIMES[mood][2].format("Valley"))], active=mood == "morning") for mood in BASIC_TIMES]
    return node(children=[
        battle, show_scenes(), node("Main", game_components("landSounds", land="Grass", water="Water", echo=f"{ASSETS}/Audio/Echo_Valley"), [valley]),
        node("model", children=[node("Yard", model=YARD, **{"with": yard_changes})]),
        node("Clouds", [*with_material("Clouds", "clouds")["components"], {"type": "SkyCloud", "Atmosphere": "Night"}]),
        node("Weather", [{"type": "WeatherSystem", "weathers": [{"weather": "Rain01", "shown": "Rain01"}]}], [rain()]),
        node("Sign", [{"type": "TextMesh", "size": 1, "color": "#F2E8D2"}, {"type": "TextMeshLabel", "Key": "ground_1_name"}], position=[-11, FLOOR + 9.1, 47.86]),
        node("氛围开关", children=times_of_day), node("ChangeSceneLighting", game_components("lighting"))])


def rain():
    """Returns rain over the whole yard, denser in front of the hunter. It is inactive
    until the weather changes."""
    def rainfall(position, extent, rate, size):
        drops = particles(["#DCE6ECB0", "#B4C4D080"], loops=True, rate=rate, most=round(1.2 * rate), lifetime=[.9, 1.1], speed=[15, 18], size=size,
                          materials=[f"{MATERIALS}/BlownSnow"], shape="Box", extent=extent, turn=[0, 0], stretch=.05, seconds=1)
        return node("Fall", [drops], position=position, rotation=[84, 20, 0])
    return node("Rain01", active=False, children=[rainfall([0, 9, 8], [14, 10, .5], 900, [.008, .014]), rainfall([0, 8, 32], [30, 20, .5], 1100, [.016, .028])])


def sun_glare():
    """Returns the glare around the sun. The game moves it to the `sunPos` of the level's first node."""
    suns = {"NewYorkDay": "sun_day", "NewYorkDusk": "sun_dusk", "ChicagoDay": "sun_day", "ChicagoDusk": "sun_dusk"}
    return node(components=[{"type": "SceneSunObjCtrl"}], children=[node(name, with_material("Glare", part)["components"], active=False) for name, part in suns.items()])


def atmosphere(mood):
    """Returns the fog and the light maps for a time of day."""
    name, light = TIMES[mood][0], LIGHTS[mood]
    baked_meshes = [{"lightmapIndex": 0, "path": f"model/Yard/{part}"} for part in ("floor", "roof", "walls", "inn", "forge", "things")]
    scene_info = {"sceneName": SCENE, "Atmosphere": name, "Lightmaps": [f"{ASSETS}/Models/Yard_{name}"],
                  "fogMode": "Valley", "fogColor": light["fog_near"],
                  "fogStartDistance": light["fog_start"], "fogDensity": light["fog_density"], "MeshRendererLightmaps": baked_meshes}
    return node(components=[{"type": "SceneInfoConfig", "sceneInfo": scene_info}])


def flight():
    """Returns the camera flight of a menu with the yard in the background."""
    views = [((-9, -1.5, 4), (9, 2), (-4, -1, 6), (6, 14)), ((14, -3.5, 12), (4, -30), (8, -3, 14), (5, -14)), ((-16, -5, 22), (0, 30), (-10, -5.4, 24), (2, 52))]
    flights = [{"positionFrom": a, "rotationFrom": [*b, 0], "positionTo": c, "rotationTo": [*d, 0], "moveTime": 24, "cameraView": 50} for a, b, c, d in views]
    return {"type": "CameraMoveConfig", "sceneInfo": [{"sceneName": SCENE, "cameraInfo": flights}]}


def write(location, content):
    path = PROVING_PACKAGE / f"{location}.json"
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(json.dumps(content, indent=1, ensure_ascii=False) + "\n", encoding="utf-8")


if __name__ == "__main__":
    for route_id, route in ROUTES.items():
        timeline_data, seconds, distance = timeline(route, 123, "Deer", FlatGround())
        print(f"{route_id}: {seconds:.1f} s, {distance:.1f} m")
        write_route(PROVING_PACKAGE / f"Scene/{SCENE}/Routes/{route_id}.json", timeline_data)
    write(f"Scene/{SCENE}/{SCENE}", scene())
    write("OtherPrefab/SceneSunObjCtrl", sun_glare())
    write("OtherPrefab/ChangeSceneLighting", node(components=[{"type": "ChangeSceneLighting"}]))
    write("OtherPrefab/CameraMove", node(components=[{"type": "Camera", "fieldOfView": 50}, {"type": "CameraMove", "config": f"{ASSETS}/OtherPrefab/Flight"}]))
    write("OtherPrefab/Flight", flight())
    for mood in BASIC_TIMES:
        write(f"SceneLightConfig/{SCENE}/{SCENE}_{TIMES[mood][0]}", atmosphere(mood))
