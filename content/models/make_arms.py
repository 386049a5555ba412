#!/usr/bin/python3
"""Writes the templates for the guns of arms.py with their sounds and hand clips, for the rope and the phone,
and for a sniper rifle with exchangeable parts and animators of its own. Run it after make_models.py.
"""
from make_people import ASSETS, write
from make_templates import HAND_CLIPS, model, node

PLAYER_LAYER = dict(layer="Player")
GUNS = {                     # folder: model, shot, echo volume, other sounds
    "weapon_130101_name": ("FieldSniper", "Rifle_Fire_4", .06, {"DrawboltAudio": "Rifle_Bolt"}), "field_rifle": ("FieldRifle", "Rifle_Fire_3", .32, {}),
    "field_shotgun": ("FieldShotgun", "Rifle_Fire_5", .75, {"DrawboltAudio": "Rifle_Bolt"}), "field_pistol": ("FieldPistol", "Rifle_Fire_1", .4, {}),
}
SNIPER = "weapon_130101_name"
SNIPER_STATES = {            # state: clip of the hands, clip of the sniper rifle, seconds
    "Idle": ("FP_Idle", None, 3), "TakeOutWeapon": ("Hunt_Idle", None, 1), "Shot": ("Fire", None, .6), "Reload": ("Bolt", "GunReload", 1.2), "DrawWait.0": ("FP_Idle", None, 3),
}


def gun(name, shot, echo, sounds):
    hand_clips = {field: model("Hands", clip) for field, clip in HAND_CLIPS.items()} | {"FP_IdleFire": model("FieldHands", "FP_IdleFire")}
    view = {"type": "GunView", "bulletFirePoint": "qiangKouRoot", "firstGunAnim": hand_clips, "gunAnim_man": {"GunReload": model(name, "GunReload")},
            **{field: f"{ASSETS}/Audio/{shot}" for field in ("FireAudio", "SilencerFireAudio")}, "EchoVolume": echo, "ReloadAudio": f"{ASSETS}/Audio/Rifle_Reload",
            **{field: f"{ASSETS}/Audio/{sound}" for field, sound in sounds.items()}}
    return node(model=model(name), components=[view])


def last_bullet(name, size, width):
    """Returns the bullet of a battle's last shot, which the camera follows: only its tip, enlarged, with a
    trail of air."""
    tip = node("Look", model=model(name), position=[0, 0, -.03 * size[2]], scale=size, **{"with": {"case": {"active": False}}})
    air = {"type": "TrailRenderer", "materials": [f"{ASSETS}/Materials/Light"], "seconds": .3, "step": .3, "startWidth": width, "endWidth": 2 * width, "startColor": "#F2F6F690", "endColor": "#E4EEF000"}
    return node(children=[tip, node("Air", [air])])


def animator(states, callbacks=()):
    """states: name: clip. The first one is the start, and all others return to it."""
    first_state, *other_states = states
    machine = {"type": "StateMachine", "states": [{"name": f"Base.{name}", "clip": clip.split("#")[1]} for name, clip in states.items()],
               "transitions": [{"from": f"Base.{name}", "to": f"Base.{first_state}", "fade": .15} for name in other_states]}
    callback_components = [{"type": "StateCallbacks", "states": list(callbacks)}] if callbacks else []
    return node(components=[{"type": "ClipPlayer", "clips": list(dict.fromkeys(states.values()))}, machine, *callback_components])


def state_durations(states):
    """Returns the duration of each state, by kind. "DrawWait.0" is the state "0" of the kind "DrawWait". A name
    without a dot is both the kind and its only state."""
    return {name.split(".")[0]: {"name": name.split(".")[0], "totalTime": seconds,
                                 "animStateList": {f"Base.{name}": {"name": name.split(".")[-1], "fullName": f"Base.{name}", "totalTime": seconds}}}
            for name, seconds in states.items()}


if __name__ == "__main__":
    for name, gun_fields in GUNS.items():
        write(f"Gun/{name}/{name}", gun(*gun_fields))
    write("LastBullet/LastBulletObj", last_bullet("PlainRound", [8, 8, 9], .03))
    write("LastBullet/LastBulletObj_Shut", last_bullet("PlainRound", [4, 4, 1.5], .01))
    write("Role/sheng_zi", node(model=model("SlideRope"), **PLAYER_LAYER))
    write("Role/phone", node(model=model("Phone"), **PLAYER_LAYER))

    folder = "Weapon/AC/CompositeArch"
    callbacks = [{"state": "Base.Idle", "callback": "OnPlayIdleAnim"}, {"state": "Base.Reload", "callback": "Hidder_fire_reload_4"}]
    write(f"{folder}/RoleAC.prefab", animator({name: model("Hands", clip) for name, (clip, _, _) in SNIPER_STATES.items()}, callbacks))
    write(f"{folder}/RoleAC", state_durations({name: seconds for name, (_, _, seconds) in SNIPER_STATES.items()}))
    gun_clips = {name: clip for name, (_, clip, _) in SNIPER_STATES.items() if clip}
    write(f"{folder}/WeaponAC/{SNIPER}/WeaponAC.prefab", animator({name: model("FieldSniper", clip) for name, clip in gun_clips.items()}))
    write(f"{folder}/WeaponAC", state_durations({name: SNIPER_STATES[name][2] for name in gun_clips}))
    write(f"Weapon/{SNIPER}/Prefab/Prefab.prefab", node(model=model("FieldSniper"), components=[{"type": "Weapon", "partPoints": ["Muffler"]}], **PLAYER_LAYER))
    write(f"Weapon/{SNIPER}/Prefab/Muffler.prefab", node(model=model("Muffler"), components=[{"type": "WeaponPartObj", "partName": "Muffler"}]))
    write("WeaponLoadConfig", {SNIPER: {"Muffler": {"isLoadArt": True, "isLoadUIArt": True, "isLoad3DUIArt": True}}})
