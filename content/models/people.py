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
from shapes import Part, box, jointed, prism, rod, slab, still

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
def body(slim, coat, coat_low, trousers, collar, hem):
    """Returns the parts that both bodies share. slim: width of trunk and limbs. hem: height
    of the coat's lower edge."""
    s, parts = slim, []
    parts.append(rod([(0, 0, hem, .140 * s, .212 * s), (0, 0, .97, .114 * s, .178 * s), (0, 0, 1.005, .104 * s, .152 * s), (0, 0, 1.10, .100 * s, .148 * s),
                      (.006, 0, 1.25, .116 * s, .176 * s), (.004, 0, 1.38, .112 * s, .190 * s), (0, 0, 1.455, .080, .120 * s), (0, 0, 1.50, .060, .066)],
                     coat, sides=8, bands={0: coat_low, 1: "belt", 6: collar}, ends=(coat_low, collar),
                     joints=[{PELVIS: 1}, {PELVIS: 1}, {PELVIS: .6, "spine": .4}, {"spine": 1}, {"chest": 1}, {"chest": 1}, {"chest": 1}, {"chest": 1}]))
    for side, x in (("l", 1), ("r", -1)):
        arm, fore, hand, thigh, shin, foot = (f"{joint}_{side}" for joint in ("arm", "forearm", "hand", "thigh", "shin", "foot"))
        place = lambda rings: [(f, px * x, z, a * s, b * s) for f, px, z, a, b in rings]
        parts.append(rod(place([(0, .150, 1.425, .056, .050), (0, .196, 1.385, .058, .054), (-.004, .213, 1.26, .050, .047), (-.008, .222, 1.14, .046, .043),
                                (.010, .230, .99, .040, .038), (.016, .233, .905, .037, .035)]), coat, sides=6, bands={4: coat_low}, ends=(None, coat_low),
                         joints=[{"chest": .5, arm: .5}, {arm: 1}, {arm: 1}, {arm: .5, fore: .5}, {fore: 1}, {fore: 1}]))
        parts.append(rod(place([(.017, .233, .910, .026, .020), (.024, .235, .855, .040, .021), (.032, .232, .790, .032, .016)]), "skin", sides=6,
                         joints=[{hand: 1}] * 3))
        parts.append(rod(place([(0, .080, .95, .085, .074), (.006, .094, .79, .082, .076), (.012, .105, .50, .061, .058), (-.004, .109, .26, .052, .050)]), trousers, sides=6,
                         bands={2: trousers + "_low"}, ends=(None, None), joints=[{PELVIS: .6, thigh: .4}, {thigh: 1}, {thigh: .5, shin: .5}, {shin: 1}]))
        parts.append(rod(place([(-.004, .110, .285, .064, .060), (-.010, .110, .08, .052, .050)]), "boot", sides=6, ends=("boot_low", None), joints=[{shin: 1}, {shin: .3, foot: .7}]))
        parts.append(slab([(-.068, 0, .075, .034), (.010, 0, .108, .046), (.165, 0, .045, .032)], "boot", x=.112 * x, cut=.35, joints=[{foot: 1}] * 3))
    return parts


def head(hair, low, long):
    """low: height at which the hair ends at the back. The face looks forwards."""
    on = {"skull": 1}
    sides = [hair, hair, hair, "skin", "skin", "skin", "skin", "skin"]
    parts = [rod([(0, 0, 1.47, .046, .048), (.010, 0, 1.56, .046, .048)], "skin_low", sides=6, ends=(None, None), joints=[{"chest": 1}, on]),
             rod([(.030, 0, 1.535, .050, .040), (.020, 0, 1.585, .082, .066), (.014, 0, 1.660, .097, .077), (.006, 0, 1.735, .092, .074), (0, 0, 1.790, .050, .044)],
                 "skin", sides=8, strips=sides, bands={3: hair}, ends=("skin_low", hair), joints=[on] * 5),
             prism([(.106, 1.672), (.134, 1.632), (.104, 1.622)], -.012, .012, "skin_low")]
    parts += [box(.098, .108, 1.672, 1.688, .009, "eye", x=.034 * x, cut=.3) for x in (1, -1)]
    if long:
        parts.append(rod([(-.080, 0, low, .020, .034), (-.090, 0, low + .06, .038, .056), (-.072, 0, 1.70, .040, .066), (-.040, 0, 1.77, .030, .050)], hair, sides=6, joints=[on] * 4))
    for part in parts[2:]:
        part.joints = [on] * len(part.points)
    return parts


def worn(parts, joint):
    for part in parts:
        part.joints = [{joint: 1}] * len(part.points)
    return parts


def man():
    cap = [rod([(.002, 0, 1.720, .104, .086), (-.004, 0, 1.775, .110, .094), (-.006, 0, 1.812, .070, .060)], "cap", sides=8, bands={0: "cap_low"}),
           slab([(.060, 1.722, 1.734, .068), (.165, 1.708, 1.716, .046)], "cap_low", cut=.3)]
    return body(1, "coat", "coat_low", "trousers", "collar", .80) + head("hair", 1.56, False) + worn(cap, "skull")


def woman():
    scarf = [rod([(.004, 0, 1.440, .088, .104), (.008, 0, 1.478, .086, .090), (.006, 0, 1.520, .066, .066)], "scarf", sides=8, ends=(None, None)),
             rod([(.098, .040, 1.46, .012, .026), (.122, .050, 1.30, .010, .030)], "scarf", sides=6)]
    return body(.90, "wool", "wool_low", "skirt", "wool_low", .72) + head("fair", 1.46, True) + worn(scarf, "chest")


# ---------------------------------------------------------------------------------------------
# Their clips
# ---------------------------------------------------------------------------------------------
def wave(t, turns=1, at=0.0):
    return math.sin(2 * math.pi * (turns * t - at))


def pulse(t, a, b, c, d):
    return float(ramp(t, a, b) - ramp(t, c, d))


def both(joint, pitch=0.0, out=0.0, yaw=0.0):
    """Returns the same pose for the left and the right limb. out: degrees away from the body."""
    return {joint + "_l": (pitch, out, yaw), joint + "_r": (pitch, -out, -yaw)}


def plus(pose, more, share=1.0):
    found = dict(pose)
    for joint, turn in more.items():
        found[joint] = tuple(np.add(found.get(joint, (0, 0, 0)), np.multiply(turn, share)))
    return found


def between(a, b, k):
    return plus({joint: tuple(np.multiply(turn, 1 - k)) for joint, turn in a.items()}, b, k)


RELAXED = {**both("arm", 2, 3), **both("forearm", -12)}
AIMING = {"chest": (4, 0, -24), "skull": (8, 6, 22), "arm_r": (-27, -46, 53), "forearm_r": (-94, 0, 0), "hand_r": (-20, 0, 0), "arm_l": (-65, 10, -9), "forearm_l": (-47, 0, 0),
          "thigh_l": (-14, 3, 0), "shin_l": (12, 0, 0), "thigh_r": (10, -5, 0), "shin_r": (6, 0, 0)}
SQUAT = {"spine": (14, 0, 0), "chest": (8, 0, 0), "skull": (-16, 0, 0), "thigh_l": (-96, 6, 0), "shin_l": (104, 0, 0), "foot_l": (-8, 0, 0), "thigh_r": (-28, -6, 0), "shin_r": (122, 0, 0),
         "foot_r": (40, 0, 0), **both("arm", -28, 4), **both("forearm", -46)}
SITTING = {"spine": (-10, 0, 0), "chest": (6, 0, 0), **both("thigh", -84, 5), **both("shin", 66), **both("arm", 24, 10), **both("forearm", -20), "foot_l": (12, 0, 0), "foot_r": (12, 0, 0)}


def stand(t):
    a = wave(t)
    return plus(RELAXED, {"chest": (-1.2 * a, 0, 0), "skull": (1 * a, 0, 5 * wave(t, 1, .2)), **both("arm", 0, .8 * a), "spine": (0, .8 * wave(t, 1, .1), 0)})


def look_around(t):
    turn = float(ramp(t, .08, .22) - 2 * ramp(t, .40, .58) + ramp(t, .80, .94))
    return plus(stand(t), {"skull": (0, 0, 48 * turn), "chest": (0, 0, 14 * turn)})


def gait(t, swing, knee, arms, elbow, bow):
    """The legs step in turn. A knee bends while its leg swings forwards."""
    pose = {PELVIS: (0, 0, .16 * swing * wave(t)), "spine": (bow, 0, 0), "chest": (.4 * bow, 0, -.3 * swing * wave(t)), "skull": (-1.2 * bow, 0, .14 * swing * wave(t))}
    for side, at, out in (("l", 0, 1), ("r", .5, -1)):
        leg, bent = wave(t, 1, at), max(0, math.cos(2 * math.pi * (t - at)))         # forwards at t = .25
        pose[f"thigh_{side}"] = (-swing * leg - .22 * knee * bent, 1.5 * out, 0)
        pose[f"shin_{side}"] = (6 + knee * bent, 0, 0)
        pose[f"foot_{side}"] = (.5 * swing * max(0, -leg) - .3 * swing * max(0, leg), 0, 0)
        pose[f"arm_{side}"] = (arms * leg, 5 * out, 0)
        pose[f"forearm_{side}"] = (-elbow + .3 * arms * leg, 0, 0)
    return pose


def walk(t):
    return gait(t, 25, 46, 22, 16, 2)


def run(t):
    return {**gait(t, 42, 88, 42, 84, 13), "lift": .05 * abs(wave(t, 1, .25)) ** .5}


def flee(t):
    """Runs bent low, with the hands over the head."""
    return plus(gait(t, 40, 84, 0, 0, 24), {**both("arm", -118, 26), **both("forearm", -104, 0, 20)})


def greet(t):
    up = pulse(t, .04, .22, .76, .96)
    return plus(stand(t), {"arm_r": (-34, -104, 0), "forearm_r": (4, -34 + 20 * wave(t, 4), 0), "skull": (6 * math.sin(math.pi * t), 4, 0)}, up)


def listen(t):
    """Flinches, then looks around for the source of a sound."""
    start = pulse(t, 0, .08, .16, .40)
    return plus(look_around(t), {"spine": (12 * start, 0, 0), "skull": (8 * start, 0, 0), **both("arm", -26 * start, 14 * start), **both("forearm", -50 * start),
                                 **both("thigh", -16 * start), **both("shin", 30 * start)})


def aim(t):
    return plus(AIMING, {"chest": (.7 * wave(t), 0, .5 * wave(t, 1, .2))})


def fire(t):
    kick = float(ramp(t, 0, .12) - ramp(t, .14, .9))
    return plus(AIMING, {"chest": (-7, 0, -5), "arm_r": (10, 0, 0), "arm_l": (-6, 0, 0), "skull": (4, 0, 0)}, kick)


def reload(t):
    down, work = pulse(t, 0, .18, .82, 1), pulse(t, .2, .32, .66, .78)
    return plus(between(AIMING, plus(RELAXED, {"arm_r": (-26, -12, 0), "forearm_r": (-70, 0, 20), "arm_l": (-44, -4, 0), "forearm_l": (-58, 0, -30), "skull": (24, 0, 6)}), down),
                {"arm_l": (26 + 8 * wave(t, 3), 0, 0), "forearm_l": (-24, 0, 0)}, work)


def squat(t):
    return plus(SQUAT, {"chest": (1.2 * wave(t), 0, 0), "skull": (0, 0, 8 * wave(t, 1, .3))})


def sit(t):
    return plus(SITTING, {"chest": (1.2 * wave(t), 0, 0), "skull": (0, 0, 14 * wave(t, 1, .3))})


def step_down(t):
    """Hops down from a cart or a car and straightens up."""
    fold = float(ramp(t, .30, .45) - ramp(t, .5, 1))
    return {**plus(stand(0), {**both("thigh", -48), **both("shin", 84), **both("foot", -30), "spine": (24, 0, 0), **both("arm", -30, 16)}, fold),
            "lift": .45 * (1 - float(ramp(t, .05, .36))), "shift": (.5 * float(ramp(t, 0, .4)), 0, 0)}


LOW_READY = {"arm_r": (-8, -26, 30), "forearm_r": (-78, 0, 0), "hand_r": (-20, 0, 0), "arm_l": (-34, 2, -14), "forearm_l": (-62, 0, -34), "chest": (2, 0, -12), "skull": (0, 0, 12)}


def carry(t):
    """Holds the gun low in front of the body."""
    return plus(LOW_READY, {"chest": (-1.2 * wave(t), 0, 0), "skull": (0, 0, 8 * wave(t, 1, .2))})


def run_armed(t):
    legs = {joint: turn for joint, turn in run(t).items() if "arm" not in joint}
    return {**plus(legs, LOW_READY), "lift": legs["lift"]}


def hover(t):
    """Flies with a rotor on each side of the body, and holds the levers of both."""
    a = wave(t)
    return {"spine": (6, 2 * a, 0), "skull": (4, 0, 10 * wave(t, 1, .2)), **both("arm", -22 + 2 * a, 12), **both("forearm", -62), **both("thigh", -16 + 3 * a, 5), **both("shin", 34 - 4 * a), **both("foot", 24)}


def bat_up(t):
    """Holds a truncheon, ready to strike."""
    return plus(stand(t), {"arm_r": (-58, -64, 20), "forearm_r": (-104, 0, 0), "hand_r": (40, 0, 0), "arm_l": (-34, 8, 0), "forearm_l": (-58, 0, -16), "thigh_l": (-16, 4, 0), "shin_l": (16, 0, 0),
                           "thigh_r": (10, -4, 0), "shin_r": (8, 0, 0), "spine": (6, 0, 0), "chest": (0, 0, -14), "skull": (-4, 0, 12)})


def strike(t):
    back, down = pulse(t, 0, .24, .30, .42), pulse(t, .30, .46, .60, 1)
    return plus(plus(bat_up(0), {"arm_r": (-30, -10, 0), "chest": (-12, 0, -16)}, back), {"arm_r": (16, 52, -10), "forearm_r": (74, 0, 0), "hand_r": (-30, 0, 0), "spine": (16, 0, 0), "chest": (10, 0, 34)}, down)


def throw(t):
    """Throws with the left arm. The hand lets go at t = .45."""
    back, over = pulse(t, 0, .26, .32, .50), pulse(t, .32, .50, .62, 1)
    rest = {**RELAXED, **{joint: turn for joint, turn in LOW_READY.items() if joint.endswith("_r")}}
    return plus(plus(rest, {"arm_l": (50, 60, 0), "forearm_l": (-96, 0, 0), "spine": (-10, 0, 0), "chest": (-8, 0, 34), "thigh_l": (16, 4, 0), "thigh_r": (-22, -4, 0),
                               "shin_r": (18, 0, 0)}, back),
                {"arm_l": (-104, 24, 0), "forearm_l": (-10, 0, 0), "spine": (22, 0, 0), "chest": (12, 0, -30), "thigh_l": (-18, 4, 0), "shin_l": (22, 0, 0), "thigh_r": (18, -4, 0)}, over)


def glide(t):
    """Hangs below a paraglider or a pair of rotors, sits in the straps and holds on to them."""
    a = wave(t)
    return {"spine": (-8, 1.5 * a, 0), "skull": (10, 0, 10 * wave(t, 1, .2)), **both("arm", -128, 14 + a), **both("forearm", -44), **both("thigh", -58 + 2 * a, 4), **both("shin", 44 - 4 * a), **both("foot", 18)}


# The game plays this share of `topple`, moves the person out and down by these metres, and plays `plunge`.
TOPPLED, OUT, DROP = .5, 1.4186, 2.0609


def topple(t):
    """Falls over a railing, head first."""
    over = float(ramp(t, .05, .75))
    return {PELVIS: (104 * over, 0, 0), **both("arm", -60 * over, 26 * over), **both("forearm", -40 * over), **both("thigh", -18 * over), **both("shin", 40 * over), "skull": (-24 * over, 0, 0),
            "shift": (.62 * over, 0, 0), "lift": .42 * over}


def plunge(t):
    """Continues the fall, turning, until the person lies on the back."""
    first, k = topple(TOPPLED), float(ramp(t, 0, .96))
    limbs = plus({joint: turn for joint, turn in first.items() if joint not in (PELVIS, "shift", "lift")}, {**both("arm", -50, 30), "thigh_l": (-30, 8, 0), "shin_l": (40, 0, 0)}, math.sin(math.pi * k))
    return {**limbs, PELVIS: (first[PELVIS][0] + (266 - first[PELVIS][0]) * k, 0, 0), "shift": ((first["shift"][0] - OUT) * (1 - k), 0, 0), "lift": (first["lift"] + DROP) * (1 - k)}


def crash(t):
    last = {joint: turn for joint, turn in plunge(1).items() if joint not in ("shift", "lift")}
    return between(last, {**last, **both("arm", -10, 60), **both("forearm", -16), **both("thigh", -4, 10), **both("shin", 12)}, float(ramp(t, 0, .7)))


HURT = {      # part that was hit: pose right after the hit
    "Arm": {"chest": (6, -8, 26), "arm_l": (-20, -6, 0), "forearm_l": (-70, 0, -50), "arm_r": (-30, -10, 0), "forearm_r": (-80, 0, 60), "skull": (12, 0, 10)},
    "Leg": {"spine": (20, 10, 0), "thigh_l": (-38, 6, 0), "shin_l": (70, 0, 0), "thigh_r": (-12, 0, 0), "shin_r": (20, 0, 0), **both("arm", -34, 12), **both("forearm", -40)},
    "Chest": {"spine": (26, 0, 0), "chest": (18, 0, 0), "skull": (10, 0, 0), **both("arm", -40, -4), **both("forearm", -84, 0, 30), **both("thigh", -12), **both("shin", 22)},
    "Head": {"spine": (-10, 0, 0), "chest": (-10, 0, 8), "skull": (-34, 10, 14), **both("arm", -16, 22), **both("forearm", -50)},
}
LYING = {     # part that was hit: final pitch of the body (on the back or on the face), pose of the limbs
    "Arm": (-88, {"arm_l": (-20, 46, 0), "forearm_l": (-40, 0, 0), "arm_r": (10, -30, 0), "thigh_l": (-22, 8, 0), "shin_l": (40, 0, 0), "skull": (0, 0, 30)}),
    "Leg": (86, {**both("arm", -120, 20), **both("forearm", -60), "thigh_r": (-10, -12, 0), "shin_r": (34, 0, 0), "skull": (-10, 0, 50)}),
    "Chest": (-89, {**both("arm", -8, 54), **both("forearm", -30), "thigh_r": (-26, -8, 0), "shin_r": (50, 0, 0), "skull": (-6, 0, -26)}),
    "Head": (-90, {**both("arm", 0, 70), **both("forearm", -16), **both("thigh", 0, 9), "skull": (-14, 0, 38)}),
}


def hurt(where, rest=RELAXED):
    return lambda t: plus(rest, HURT[where], pulse(t, 0, .16, .34, 1))


def death(where):
    def at(t):
        turn, limbs = LYING[where]
        buckle, fall = pulse(t, 0, .18, .40, .75), float(ramp(t, .14, .78)) ** 1.6
        knees = {**both("thigh", -40), **both("shin", 84)} if where in ("Leg", "Chest") else {**both("thigh", -14), **both("shin", 30)}
        bounce = 3 * math.sin(math.pi * float(ramp(t, .78, .95)))
        return plus(plus(plus(between(RELAXED, limbs, fall), HURT[where], buckle), knees, buckle), {PELVIS: (turn * fall - math.copysign(bounce, turn), 0, 0)})
    return at


LOOPS = {"Idle_Stand": (90, stand), "Idle_Look": (180, look_around), "Walk": (30, walk), "Run": (20, run), "Run_Flee": (20, flee), "Idle_Aim": (60, aim), "Woman_Run": (20, run), "IdleMan_SquatAim": (90, squat),
         "SitWoman_Beach02": (120, sit), "Idle_Bat": (60, bat_up), "Glide": (90, glide), "Hover": (60, hover), "Idle_Gun": (90, carry),
         "Run_Gun": (20, run_armed)}
CLIPS = {**LOOPS, "AIEventSayHello": (60, greet), "Listen": (75, listen), "Fire": (15, fire), "Reload": (60, reload), "Man_xiache": (36, step_down), "Strike": (27, strike), "Throw": (36, throw),
         "Fulangan_Siwang_1": (18, topple), "Fulangan_Siwang_2": (30, plunge), "Fulangan_Siwang_3": (12, crash),
         "Hit_Squat_Man": (18, hurt("Head", SQUAT)), **{f"Hit_{where}": (21, hurt(where)) for where in HURT},
         **{f"Death_{where}_{who}": (39, death(where)) for where in HURT for who in ("Man", "Women")}}


# ---------------------------------------------------------------------------------------------
# Writing to the file
# ---------------------------------------------------------------------------------------------
def moves(pose):
    """Returns for each joint the transform from the rest pose."""
    found = {}
    for joint, (parent, place) in JOINTS.items():
        pitch, roll, yaw = (math.radians(a) for a in pose.get(joint, (0, 0, 0)))
        turn = Matrix.Rotation(yaw, 4, "Z") @ Matrix.Rotation(roll, 4, "X") @ Matrix.Rotation(pitch, 4, "Y")
        own = Matrix.Translation(place) @ turn @ Matrix.Translation(-Vector(place))
        found[joint] = found[parent] @ own if parent else own
    return found


def grounded(parts):
    """Returns a function that turns a pose into transforms, with the lowest point of the body on the ground."""
    points, owners = np.vstack([p.points for p in parts]), [max(j, key=j.get) for p in parts for j in p.joints]
    mine = {joint: np.array([owner == joint for owner in owners]) for joint in JOINTS}

    def stands(pose):
        found = moves(pose)
        low = min((np.array(m)[2, :3] @ points[mine[joint]].T + m[2][3]).min() for joint, m in found.items() if mine[joint].any())
        shift = Matrix.Translation(Vector(pose.get("shift", (0, 0, 0))) + Vector((0, 0, pose.get("lift", 0) - low)))
        return {joint: shift @ m for joint, m in found.items()}
    return stands


def speed(at, frames):
    """Returns the speed at which the feet don't slide, in metres per second: how far a foot
    moves back while it stands."""
    ankle = Vector(JOINTS["foot_l"][1])
    way = [(moves(at(i / 60))["foot_l"] @ ankle).x for i in range(60)]
    return round(2 * (max(way) - min(way)) / frames * 30, 2)


def make_people(name, path):
    bodies = {"Man": man(), "Woman": woman()}
    stands = grounded(bodies["Man"])
    speeds = {"walk_speed": speed(walk, 30), "run_speed": speed(run, 20)}
    glb = jointed(name, bodies, COLOURS, JOINTS, {clip: (frames, lambda t, at=at: stands(at(t))) for clip, (frames, at) in CLIPS.items()}, .12, speeds)
    glb.write(path)
    return f"{' and '.join(str(sum(len(p.tris) for p in parts)) for parts in bodies.values())} triangles, {len(CLIPS)} clips, {speeds}"


def make_puddle(name, path):
    """Makes the blood on the ground below a dead person: flat, and dark enough to show on grass and stone."""
    def spot(x, y, size, sides, rough):
        edge = [(x + size * math.cos(a) * (1 + rough * math.sin(3 * a + 1) + rough * math.sin(7 * a)), y + .87 * size * math.sin(a) * (1 + rough * math.cos(5 * a)), .004)
                for a in np.arange(sides) * 2 * math.pi / sides]
        return Part([(x, y, .012), *edge], [(0, i + 1, (i + 1) % sides + 1) for i in range(sides)], ["blood"] * sides)
    drops = [(.50, .17, .05), (.39, .36, .035), (-.47, .27, .055), (-.55, -.10, .03), (.30, -.42, .045), (-.22, -.46, .03), (.59, -.12, .025)]
    glb = still([spot(0, 0, .33, 26, .17), *(spot(x, y, size, 6, .05) for x, y, size in drops)], dict(blood="#5C1F1E"), {name: (None, (0, 0, 0))}, reach=.01)
    glb.write(path)
    return f"{glb.triangles()} triangles"
