"""People: one skeleton, two bodies that use it, and the clips that they share.

Positions are (f, x, z) as in shapes.py. A pose is {joint: (pitch, roll, yaw)}: degrees around the
model's own axes. Positive pitch bows the trunk and swings a limb back, positive roll raises the left
side, positive yaw looks left. "shift" moves the whole body. "lift" is the height of its lowest point
above the ground, 0 by default.
"""
import math

import numpy as np
from mathutils import Matrix, Vector

from looks import ramp
from shapes import Part, box, jointed_model, prism, rod, slab, static_model

PELVIS = "Bip001 Pelvis"
JOINTS = {PELVIS: (None, (0, 0, .95)), "spine": (PELVIS, (0, 0, 1.07)), "chest": ("spine", (0, 0, 1.24)), "skull": ("chest", (.005, 0, 1.52))}
for _side, _x in (("l", 1), ("r", -1)):
    JOINTS |= {f"arm_{_side}": ("chest", (0, .185 * _x, 1.42)), f"forearm_{_side}": (f"arm_{_side}", (-.008, .222 * _x, 1.14)),
               f"hand_{_side}": (f"forearm_{_side}", (.017, .233 * _x, .90)), f"thigh_{_side}": (PELVIS, (.005, .095 * _x, .91)),
               f"shin_{_side}": (f"thigh_{_side}", (.012, .105 * _x, .50)), f"foot_{_side}": (f"shin_{_side}", (-.010, .110 * _x, .09))}

COLOURS = dict(
    skin="#D9AE8C", skin_low="#B98A6C", eye="#241C18", hair="#4A3628", fair="#B98A4E",
    coat="#5F6E52", coat_low="#48563F", collar="#8C6D48", belt="#57422F", trousers="#5C5148", trousers_low="#4A4039", boot="#3E3129", boot_low="#2B221D",
    cap="#7A6A4C", cap_low="#5E5039", wool="#9C5F4A", wool_low="#7D4838", scarf="#E0C27A", skirt="#4E5A66", skirt_low="#3D4853", glove="#8C6D48")


# ---------------------------------------------------------------------------------------------
# The bodies
# ---------------------------------------------------------------------------------------------
def body(width_factor, coat, coat_low, trousers, collar, hem):
    """Returns the parts that both bodies share. width_factor: of trunk and limbs. hem: height
    of the coat's lower edge."""
    width, parts = width_factor, []
    parts.append(rod([(0, 0, hem, .140 * width, .212 * width), (0, 0, .97, .114 * width, .178 * width),
                      (0, 0, 1.005, .104 * width, .152 * width), (0, 0, 1.10, .100 * width, .148 * width),
                      (.006, 0, 1.25, .116 * width, .176 * width), (.004, 0, 1.38, .112 * width, .190 * width),
                      (0, 0, 1.455, .080, .120 * width), (0, 0, 1.50, .060, .066)],
                     coat, sides=8, bands={0: coat_low, 1: "belt", 6: collar}, ends=(coat_low, collar),
                     joints=[{PELVIS: 1}, {PELVIS: 1}, {PELVIS: .6, "spine": .4}, {"spine": 1}, {"chest": 1}, {"chest": 1}, {"chest": 1}, {"chest": 1}]))
    for side, x in (("l", 1), ("r", -1)):
        arm, forearm, hand, thigh, shin, foot = (f"{joint}_{side}" for joint in ("arm", "forearm", "hand", "thigh", "shin", "foot"))
        to_side = lambda rings: [(f, px * x, z, a * width, b * width) for f, px, z, a, b in rings]
        parts.append(rod(to_side([(0, .150, 1.425, .056, .050), (0, .196, 1.385, .058, .054), (-.004, .213, 1.26, .050, .047), (-.008, .222, 1.14, .046, .043),
                                  (.010, .230, .99, .040, .038), (.016, .233, .905, .037, .035)]), coat, sides=6, bands={4: coat_low}, ends=(None, coat_low),
                         joints=[{"chest": .5, arm: .5}, {arm: 1}, {arm: 1}, {arm: .5, forearm: .5}, {forearm: 1}, {forearm: 1}]))
        parts.append(rod(to_side([(.017, .233, .910, .026, .020), (.024, .235, .855, .040, .021), (.032, .232, .790, .032, .016)]), "skin", sides=6,
                         joints=[{hand: 1}] * 3))
        parts.append(rod(to_side([(0, .080, .95, .085, .074), (.006, .094, .79, .082, .076), (.012, .105, .50, .061, .058), (-.004, .109, .26, .052, .050)]), trousers, sides=6,
                         bands={2: trousers + "_low"}, ends=(None, None), joints=[{PELVIS: .6, thigh: .4}, {thigh: 1}, {thigh: .5, shin: .5}, {shin: 1}]))
        parts.append(rod(to_side([(-.004, .110, .285, .064, .060), (-.010, .110, .08, .052, .050)]), "boot", sides=6, ends=("boot_low", None), joints=[{shin: 1}, {shin: .3, foot: .7}]))
        parts.append(slab([(-.068, 0, .075, .034), (.010, 0, .108, .046), (.165, 0, .045, .032)], "boot", x=.112 * x, cut=.35, joints=[{foot: 1}] * 3))
    return parts


def head(hair, hair_bottom, has_long_hair):
    """hair_bottom: height at which the hair ends at the back. The face looks forwards."""
    skull_weight = {"skull": 1}
    face_strips = [hair, hair, hair, "skin", "skin", "skin", "skin", "skin"]
    parts = [rod([(0, 0, 1.47, .046, .048), (.010, 0, 1.56, .046, .048)], "skin_low",
                 sides=6, ends=(None, None), joints=[{"chest": 1}, skull_weight]),
             rod([(.030, 0, 1.535, .050, .040), (.020, 0, 1.585, .082, .066), (.014, 0, 1.660, .097, .077), (.006, 0, 1.735, .092, .074), (0, 0, 1.790, .050, .044)],
                 "skin", sides=8, strips=face_strips, bands={3: hair}, ends=("skin_low", hair), joints=[skull_weight] * 5),
             prism([(.106, 1.672), (.134, 1.632), (.104, 1.622)], -.012, .012, "skin_low")]
    parts += [box(.098, .108, 1.672, 1.688, .009, "eye", x=.034 * x, cut=.3) for x in (1, -1)]
    if has_long_hair:
        parts.append(rod([(-.080, 0, hair_bottom, .020, .034), (-.090, 0, hair_bottom + .06, .038, .056),
                          (-.072, 0, 1.70, .040, .066), (-.040, 0, 1.77, .030, .050)], hair, sides=6, joints=[skull_weight] * 4))
    for part in parts[2:]:
        part.joints = [skull_weight] * len(part.points)
    return parts


def attach_to_joint(parts, joint):
    for part in parts:
        part.joints = [{joint: 1}] * len(part.points)
    return parts


def man():
    cap = [rod([(.002, 0, 1.720, .104, .086), (-.004, 0, 1.775, .110, .094), (-.006, 0, 1.812, .070, .060)], "cap", sides=8, bands={0: "cap_low"}),
           slab([(.060, 1.722, 1.734, .068), (.165, 1.708, 1.716, .046)], "cap_low", cut=.3)]
    return body(1, "coat", "coat_low", "trousers", "collar", .80) + head("hair", 1.56, False) + attach_to_joint(cap, "skull")


def woman():
    scarf = [rod([(.004, 0, 1.440, .088, .104), (.008, 0, 1.478, .086, .090), (.006, 0, 1.520, .066, .066)], "scarf", sides=8, ends=(None, None)),
             rod([(.098, .040, 1.46, .012, .026), (.122, .050, 1.30, .010, .030)], "scarf", sides=6)]
    return body(.90, "wool", "wool_low", "skirt", "wool_low", .72) + head("fair", 1.46, True) + attach_to_joint(scarf, "chest")


# ---------------------------------------------------------------------------------------------
# Their clips
# ---------------------------------------------------------------------------------------------
def wave(t, cycles=1, phase=0.0):
    return math.sin(2 * math.pi * (cycles * t - phase))


def pulse(t, a, b, c, d):
    return float(ramp(t, a, b) - ramp(t, c, d))


def both_sides(joint, pitch=0.0, out=0.0, yaw=0.0):
    """Returns the same pose for the left and the right limb. out: degrees away from the body."""
    return {joint + "_l": (pitch, out, yaw), joint + "_r": (pitch, -out, -yaw)}


def add_pose(pose, extra, fraction=1.0):
    result = dict(pose)
    for joint, angles in extra.items():
        result[joint] = tuple(np.add(result.get(joint, (0, 0, 0)), np.multiply(angles, fraction)))
    return result


def mix_poses(start, end, fraction):
    return add_pose({joint: tuple(np.multiply(angles, 1 - fraction)) for joint, angles in start.items()}, end, fraction)


RELAXED_POSE = {**both_sides("arm", 2, 3), **both_sides("forearm", -12)}
AIMING_POSE = {"chest": (4, 0, -24), "skull": (8, 6, 22), "arm_r": (-27, -46, 53), "forearm_r": (-94, 0, 0), "hand_r": (-20, 0, 0), "arm_l": (-65, 10, -9), "forearm_l": (-47, 0, 0),
               "thigh_l": (-14, 3, 0), "shin_l": (12, 0, 0), "thigh_r": (10, -5, 0), "shin_r": (6, 0, 0)}
SQUAT_POSE = {"spine": (14, 0, 0), "chest": (8, 0, 0), "skull": (-16, 0, 0), "thigh_l": (-96, 6, 0), "shin_l": (104, 0, 0), "foot_l": (-8, 0, 0), "thigh_r": (-28, -6, 0), "shin_r": (122, 0, 0),
              "foot_r": (40, 0, 0), **both_sides("arm", -28, 4), **both_sides("forearm", -46)}
SITTING_POSE = {"spine": (-10, 0, 0), "chest": (6, 0, 0), **both_sides("thigh", -84, 5), **both_sides("shin", 66),
                **both_sides("arm", 24, 10), **both_sides("forearm", -20), "foot_l": (12, 0, 0), "foot_r": (12, 0, 0)}


def stand(t):
    breath = wave(t)
    return add_pose(RELAXED_POSE, {"chest": (-1.2 * breath, 0, 0), "skull": (1 * breath, 0, 5 * wave(t, 1, .2)),
                                   **both_sides("arm", 0, .8 * breath), "spine": (0, .8 * wave(t, 1, .1), 0)})


def look_around(t):
    head_turn = float(ramp(t, .08, .22) - 2 * ramp(t, .40, .58) + ramp(t, .80, .94))
    return add_pose(stand(t), {"skull": (0, 0, 48 * head_turn), "chest": (0, 0, 14 * head_turn)})


def gait(t, swing, knee, arms, elbow, bow):
    """The legs step in turn. A knee bends while its leg swings forwards."""
    pose = {PELVIS: (0, 0, .16 * swing * wave(t)), "spine": (bow, 0, 0), "chest": (.4 * bow, 0, -.3 * swing * wave(t)), "skull": (-1.2 * bow, 0, .14 * swing * wave(t))}
    for side, phase, sign in (("l", 0, 1), ("r", .5, -1)):
        leg_swing, knee_bend = wave(t, 1, phase), max(0, math.cos(2 * math.pi * (t - phase)))  # forwards at t = .25
        pose[f"thigh_{side}"] = (-swing * leg_swing - .22 * knee * knee_bend, 1.5 * sign, 0)
        pose[f"shin_{side}"] = (6 + knee * knee_bend, 0, 0)
        pose[f"foot_{side}"] = (.5 * swing * max(0, -leg_swing) - .3 * swing * max(0, leg_swing), 0, 0)
        pose[f"arm_{side}"] = (arms * leg_swing, 5 * sign, 0)
        pose[f"forearm_{side}"] = (-elbow + .3 * arms * leg_swing, 0, 0)
    return pose


def walk(t):
    return gait(t, 25, 46, 22, 16, 2)


def run(t):
    return {**gait(t, 42, 88, 42, 84, 13), "lift": .05 * abs(wave(t, 1, .25)) ** .5}


def flee(t):
    """Runs bent low, with the hands over the head."""
    return add_pose(gait(t, 40, 84, 0, 0, 24), {**both_sides("arm", -118, 26), **both_sides("forearm", -104, 0, 20)})


def greet(t):
    arm_lift = pulse(t, .04, .22, .76, .96)
    return add_pose(stand(t), {"arm_r": (-34, -104, 0), "forearm_r": (4, -34 + 20 * wave(t, 4), 0),
                               "skull": (6 * math.sin(math.pi * t), 4, 0)}, arm_lift)


def listen(t):
    """Flinches, then looks around for the source of a sound."""
    flinch = pulse(t, 0, .08, .16, .40)
    return add_pose(look_around(t), {"spine": (12 * flinch, 0, 0), "skull": (8 * flinch, 0, 0),
                                     **both_sides("arm", -26 * flinch, 14 * flinch), **both_sides("forearm", -50 * flinch),
                                     **both_sides("thigh", -16 * flinch), **both_sides("shin", 30 * flinch)})


def aim(t):
    return add_pose(AIMING_POSE, {"chest": (.7 * wave(t), 0, .5 * wave(t, 1, .2))})


def fire(t):
    kick = float(ramp(t, 0, .12) - ramp(t, .14, .9))
    return add_pose(AIMING_POSE, {"chest": (-7, 0, -5), "arm_r": (10, 0, 0), "arm_l": (-6, 0, 0), "skull": (4, 0, 0)}, kick)


def reload(t):
    lowering, loading = pulse(t, 0, .18, .82, 1), pulse(t, .2, .32, .66, .78)
    return add_pose(mix_poses(AIMING_POSE,
                              add_pose(RELAXED_POSE, {"arm_r": (-26, -12, 0), "forearm_r": (-70, 0, 20), "arm_l": (-44, -4, 0),
                                                      "forearm_l": (-58, 0, -30), "skull": (24, 0, 6)}), lowering),
                    {"arm_l": (26 + 8 * wave(t, 3), 0, 0), "forearm_l": (-24, 0, 0)}, loading)


def squat(t):
    return add_pose(SQUAT_POSE, {"chest": (1.2 * wave(t), 0, 0), "skull": (0, 0, 8 * wave(t, 1, .3))})


def sit(t):
    return add_pose(SITTING_POSE, {"chest": (1.2 * wave(t), 0, 0), "skull": (0, 0, 14 * wave(t, 1, .3))})


def step_down(t):
    """Hops down from a cart or a car and straightens up."""
    knee_bend = float(ramp(t, .30, .45) - ramp(t, .5, 1))
    return {**add_pose(stand(0), {**both_sides("thigh", -48), **both_sides("shin", 84), **both_sides("foot", -30),
                                  "spine": (24, 0, 0), **both_sides("arm", -30, 16)}, knee_bend),
            "lift": .45 * (1 - float(ramp(t, .05, .36))), "shift": (.5 * float(ramp(t, 0, .4)), 0, 0)}


LOW_READY_POSE = {"arm_r": (-8, -26, 30), "forearm_r": (-78, 0, 0), "hand_r": (-20, 0, 0), "arm_l": (-34, 2, -14), "forearm_l": (-62, 0, -34), "chest": (2, 0, -12), "skull": (0, 0, 12)}


def carry(t):
    """Holds the gun low in front of the body."""
    return add_pose(LOW_READY_POSE, {"chest": (-1.2 * wave(t), 0, 0), "skull": (0, 0, 8 * wave(t, 1, .2))})


def run_armed(t):
    legs = {joint: angles for joint, angles in run(t).items() if "arm" not in joint}
    return {**add_pose(legs, LOW_READY_POSE), "lift": legs["lift"]}


def hover(t):
    """Flies with a rotor on each side of the body, and holds the levers of both."""
    sway = wave(t)
    return {"spine": (6, 2 * sway, 0), "skull": (4, 0, 10 * wave(t, 1, .2)), **both_sides("arm", -22 + 2 * sway, 12),
            **both_sides("forearm", -62), **both_sides("thigh", -16 + 3 * sway, 5), **both_sides("shin", 34 - 4 * sway), **both_sides("foot", 24)}


def bat_up(t):
    """Holds a truncheon, ready to strike."""
    return add_pose(stand(t), {"arm_r": (-58, -64, 20), "forearm_r": (-104, 0, 0), "hand_r": (40, 0, 0), "arm_l": (-34, 8, 0), "forearm_l": (-58, 0, -16), "thigh_l": (-16, 4, 0), "shin_l": (16, 0, 0),
                               "thigh_r": (10, -4, 0), "shin_r": (8, 0, 0), "spine": (6, 0, 0), "chest": (0, 0, -14), "skull": (-4, 0, 12)})


def strike(t):
    backswing, blow = pulse(t, 0, .24, .30, .42), pulse(t, .30, .46, .60, 1)
    return add_pose(add_pose(bat_up(0), {"arm_r": (-30, -10, 0), "chest": (-12, 0, -16)}, backswing),
                    {"arm_r": (16, 52, -10), "forearm_r": (74, 0, 0), "hand_r": (-30, 0, 0), "spine": (16, 0, 0), "chest": (10, 0, 34)}, blow)


def throw(t):
    """Throws with the left arm. The hand lets go at t = .45."""
    backswing, release = pulse(t, 0, .26, .32, .50), pulse(t, .32, .50, .62, 1)
    rest = {**RELAXED_POSE, **{joint: angles for joint, angles in LOW_READY_POSE.items() if joint.endswith("_r")}}
    return add_pose(add_pose(rest, {"arm_l": (50, 60, 0), "forearm_l": (-96, 0, 0), "spine": (-10, 0, 0), "chest": (-8, 0, 34), "thigh_l": (16, 4, 0), "thigh_r": (-22, -4, 0),
                               "shin_r": (18, 0, 0)}, backswing),
                    {"arm_l": (-104, 24, 0), "forearm_l": (-10, 0, 0), "spine": (22, 0, 0), "chest": (12, 0, -30), "thigh_l": (-18, 4, 0), "shin_l": (22, 0, 0), "thigh_r": (18, -4, 0)}, release)


def glide(t):
    """Hangs below a paraglider or a pair of rotors, sits in the straps and holds on to them."""
    sway = wave(t)
    return {"spine": (-8, 1.5 * sway, 0), "skull": (10, 0, 10 * wave(t, 1, .2)), **both_sides("arm", -128, 14 + sway),
            **both_sides("forearm", -44), **both_sides("thigh", -58 + 2 * sway, 4), **both_sides("shin", 44 - 4 * sway), **both_sides("foot", 18)}


# The game plays this share of `topple`, moves the person out and down by these metres, and plays `plunge`.
TOPPLED_FRACTION, FALL_OUT, FALL_DOWN = .5, 1.4186, 2.0609


def topple(t):
    """Falls over a railing, head first."""
    fall = float(ramp(t, .05, .75))
    return {PELVIS: (104 * fall, 0, 0), **both_sides("arm", -60 * fall, 26 * fall), **both_sides("forearm", -40 * fall),
            **both_sides("thigh", -18 * fall), **both_sides("shin", 40 * fall), "skull": (-24 * fall, 0, 0),
            "shift": (.62 * fall, 0, 0), "lift": .42 * fall}


def plunge(t):
    """Continues the fall, turning, until the person lies on the back."""
    start_pose, progress = topple(TOPPLED_FRACTION), float(ramp(t, 0, .96))
    limbs = add_pose({joint: angles for joint, angles in start_pose.items() if joint not in (PELVIS, "shift", "lift")},
                     {**both_sides("arm", -50, 30), "thigh_l": (-30, 8, 0), "shin_l": (40, 0, 0)}, math.sin(math.pi * progress))
    return {**limbs, PELVIS: (start_pose[PELVIS][0] + (266 - start_pose[PELVIS][0]) * progress, 0, 0),
            "shift": ((start_pose["shift"][0] - FALL_OUT) * (1 - progress), 0, 0), "lift": (start_pose["lift"] + FALL_DOWN) * (1 - progress)}


def crash(t):
    lying_pose = {joint: angles for joint, angles in plunge(1).items() if joint not in ("shift", "lift")}
    return mix_poses(lying_pose, {**lying_pose, **both_sides("arm", -10, 60), **both_sides("forearm", -16),
                                  **both_sides("thigh", -4, 10), **both_sides("shin", 12)}, float(ramp(t, 0, .7)))


HIT_POSES = {  # part that was hit: pose right after the hit
    "Arm": {"chest": (6, -8, 26), "arm_l": (-20, -6, 0), "forearm_l": (-70, 0, -50), "arm_r": (-30, -10, 0), "forearm_r": (-80, 0, 60), "skull": (12, 0, 10)},
    "Leg": {"spine": (20, 10, 0), "thigh_l": (-38, 6, 0), "shin_l": (70, 0, 0), "thigh_r": (-12, 0, 0),
            "shin_r": (20, 0, 0), **both_sides("arm", -34, 12), **both_sides("forearm", -40)},
    "Chest": {"spine": (26, 0, 0), "chest": (18, 0, 0), "skull": (10, 0, 0), **both_sides("arm", -40, -4),
              **both_sides("forearm", -84, 0, 30), **both_sides("thigh", -12), **both_sides("shin", 22)},
    "Head": {"spine": (-10, 0, 0), "chest": (-10, 0, 8), "skull": (-34, 10, 14), **both_sides("arm", -16, 22), **both_sides("forearm", -50)},
}
LYING_POSES = {  # part that was hit: final pitch of the body (on the back or on the face), pose of the limbs
    "Arm": (-88, {"arm_l": (-20, 46, 0), "forearm_l": (-40, 0, 0), "arm_r": (10, -30, 0), "thigh_l": (-22, 8, 0), "shin_l": (40, 0, 0), "skull": (0, 0, 30)}),
    "Leg": (86, {**both_sides("arm", -120, 20), **both_sides("forearm", -60), "thigh_r": (-10, -12, 0), "shin_r": (34, 0, 0), "skull": (-10, 0, 50)}),
    "Chest": (-89, {**both_sides("arm", -8, 54), **both_sides("forearm", -30), "thigh_r": (-26, -8, 0), "shin_r": (50, 0, 0), "skull": (-6, 0, -26)}),
    "Head": (-90, {**both_sides("arm", 0, 70), **both_sides("forearm", -16), **both_sides("thigh", 0, 9), "skull": (-14, 0, 38)}),
}


def hit_clip(part, rest_pose=RELAXED_POSE):
    return lambda t: add_pose(rest_pose, HIT_POSES[part], pulse(t, 0, .16, .34, 1))


def death_clip(part):
    def pose_at(t):
        final_pitch, limbs = LYING_POSES[part]
        buckle, fall = pulse(t, 0, .18, .40, .75), float(ramp(t, .14, .78)) ** 1.6
        knee_pose = ({**both_sides("thigh", -40), **both_sides("shin", 84)} if part in ("Leg", "Chest")
                     else {**both_sides("thigh", -14), **both_sides("shin", 30)})
        bounce = 3 * math.sin(math.pi * float(ramp(t, .78, .95)))
        return add_pose(add_pose(add_pose(mix_poses(RELAXED_POSE, limbs, fall), HIT_POSES[part], buckle), knee_pose, buckle),
                        {PELVIS: (final_pitch * fall - math.copysign(bounce, final_pitch), 0, 0)})
    return pose_at


LOOP_CLIPS = {"Idle_Stand": (90, stand), "Idle_Look": (180, look_around), "Walk": (30, walk), "Run": (20, run), "Run_Flee": (20, flee), "Idle_Aim": (60, aim), "Woman_Run": (20, run), "IdleMan_SquatAim": (90, squat),
              "SitWoman_Beach02": (120, sit), "Idle_Bat": (60, bat_up), "Glide": (90, glide), "Hover": (60, hover), "Idle_Gun": (90, carry),
              "Run_Gun": (20, run_armed)}
CLIPS = {**LOOP_CLIPS, "AIEventSayHello": (60, greet), "Listen": (75, listen), "Fire": (15, fire), "Reload": (60, reload), "Man_xiache": (36, step_down), "Strike": (27, strike), "Throw": (36, throw),
         "Fulangan_Siwang_1": (18, topple), "Fulangan_Siwang_2": (30, plunge), "Fulangan_Siwang_3": (12, crash),
         "Hit_Squat_Man": (18, hit_clip("Head", SQUAT_POSE)), **{f"Hit_{part}": (21, hit_clip(part)) for part in HIT_POSES},
         **{f"Death_{part}_{body_name}": (39, death_clip(part)) for part in HIT_POSES for body_name in ("Man", "Women")}}


# ---------------------------------------------------------------------------------------------
# Writing to the file
# ---------------------------------------------------------------------------------------------
def joint_transforms(pose):
    """Returns for each joint the transform from the rest pose."""
    transforms = {}
    for joint, (parent, position) in JOINTS.items():
        pitch, roll, yaw = (math.radians(a) for a in pose.get(joint, (0, 0, 0)))
        rotation = Matrix.Rotation(yaw, 4, "Z") @ Matrix.Rotation(roll, 4, "X") @ Matrix.Rotation(pitch, 4, "Y")
        joint_matrix = Matrix.Translation(position) @ rotation @ Matrix.Translation(-Vector(position))
        transforms[joint] = transforms[parent] @ joint_matrix if parent else joint_matrix
    return transforms


def pose_grounder(parts):
    """Returns a function that turns a pose into transforms, with the lowest point of the body on the ground."""
    points, point_joints = np.vstack([p.points for p in parts]), [max(j, key=j.get) for p in parts for j in p.joints]
    point_masks = {joint: np.array([owner == joint for owner in point_joints]) for joint in JOINTS}

    def grounded_pose(pose):
        transforms = joint_transforms(pose)
        lowest_height = min((np.array(matrix)[2, :3] @ points[point_masks[joint]].T + matrix[2][3]).min()
                            for joint, matrix in transforms.items() if point_masks[joint].any())
        shift = Matrix.Translation(Vector(pose.get("shift", (0, 0, 0))) + Vector((0, 0, pose.get("lift", 0) - lowest_height)))
        return {joint: shift @ matrix for joint, matrix in transforms.items()}
    return grounded_pose


def ground_speed(pose_at, frame_count):
    """Returns the speed at which the feet don't slide, in metres per second: how far a foot
    moves back while it stands."""
    ankle = Vector(JOINTS["foot_l"][1])
    foot_positions = [(joint_transforms(pose_at(i / 60))["foot_l"] @ ankle).x for i in range(60)]
    return round(2 * (max(foot_positions) - min(foot_positions)) / frame_count * 30, 2)


def make_people(name, path):
    bodies = {"Man": man(), "Woman": woman()}
    grounded_pose = pose_grounder(bodies["Man"])
    speeds = {"walk_speed": ground_speed(walk, 30), "run_speed": ground_speed(run, 20)}
    glb = jointed_model(name, bodies, COLOURS, JOINTS,
                        {clip: (frames, lambda t, pose_at=pose_at: grounded_pose(pose_at(t))) for clip, (frames, pose_at) in CLIPS.items()},
                        .12, speeds)
    glb.write(path)
    return f"{' and '.join(str(sum(len(p.tris) for p in parts)) for parts in bodies.values())} triangles, {len(CLIPS)} clips, {speeds}"


def make_puddle(name, path):
    """Makes the blood on the ground below a dead person: flat, and dark enough to show on grass and stone."""
    def blot(x, y, size, sides, roughness):
        edge = [(x + size * math.cos(a) * (1 + roughness * math.sin(3 * a + 1) + roughness * math.sin(7 * a)),
                 y + .87 * size * math.sin(a) * (1 + roughness * math.cos(5 * a)), .004)
                for a in np.arange(sides) * 2 * math.pi / sides]
        return Part([(x, y, .012), *edge], [(0, i + 1, (i + 1) % sides + 1) for i in range(sides)], ["blood"] * sides)
    drops = [(.50, .17, .05), (.39, .36, .035), (-.47, .27, .055), (-.55, -.10, .03), (.30, -.42, .045), (-.22, -.46, .03), (.59, -.12, .025)]
    glb = static_model([blot(0, 0, .33, 26, .17), *(blot(x, y, size, 6, .05) for x, y, size in drops)],
                       dict(blood="#5C1F1E"), {name: (None, (0, 0, 0))}, shadow_distance=.01)
    glb.write(path)
    return f"{glb.triangle_count()} triangles"
