"""The models of the hunter's hands, bullets, die, dice table and chest, and of the stand.

The rifles are in rifles.py. Positions are (f, x, z): forwards, to the left, up. The origin of the hands and of the
stand is the hunter's eye.
"""
import math

import numpy as np
from mathutils import Matrix, Quaternion, Vector
from mathutils.geometry import delaunay_2d_cdt

from glb import Glb
from looks import ramp as ease
from rifles import BORE, RIFLES, SIGHT, rifle
from shapes import Part, boards, box, grown, jointed, pot, prism, rod, still, tube

# Position of the rifle's origin relative to the eye.
READY = dict(at=(.480, -.135, -.185), yaw=5, pitch=3, roll=-5)
EYE = dict(at=(.150, 0, -SIGHT), yaw=0, pitch=0, roll=0)
LOW = dict(at=(.460, -.060, -.265), yaw=34, pitch=-17, roll=-12)


def finger(way, joint, hand, r):
    """Returns a bent finger along (f, x, z) points. Its first cross-section moves with the hand."""
    size = np.interp(np.arange(len(way)), [0, len(way) - 2, len(way) - 1], [r * 1.08, r, r * .62])
    joints = [{hand: 1}, {hand: .5, joint: .5}] + [{joint: 1}] * (len(way) - 2)
    return rod([(*p, s, s) for p, s in zip(way, size)], "glove", (.2, .1, .97) if joint.endswith("_r") else (1, 0, 0), sides=6, joints=joints)


def sleeve(wrist, elbow, side):
    """Returns a sleeve from the wrist towards the elbow: glove cuff, reflective band, jacket."""
    wrist, elbow = np.array(wrist), np.array(elbow)
    way = (elbow - wrist) / np.linalg.norm(elbow - wrist)
    rings = [(-.012, .0290), (.016, .0310), (.018, .0385), (.030, .0400), (.032, .0415), (.042, .0420), (.052, .0425), (.062, .0430), (.064, .0415),
             (.120, .0450), (.200, .0500), (.330, .0580)]
    hand, arm = "hand_" + side, "arm_" + side
    return rod([(*(wrist + way * d), r, r * 1.04) for d, r in rings], "jacket", (0, 0, 1), sides=9,
               bands={0: "glove_low", 1: "jacket_low", 2: "jacket_low", 4: "tape", 5: "shine", 6: "tape", 7: "jacket_low"}, ends=("glove_low", "jacket_low"),
               joints=[{hand: .7, arm: .3}, {hand: .2, arm: .8}] + [{arm: 1}] * 10)


HANDS = dict(
    colours=dict(glove="#b8966b", glove_low="#8c6d48", jacket="#3f6150", jacket_low="#2f4a3e", tape="#ddf247", shine="#f6eedc"),
    wrist_r=(-.158, -.046, -.050), elbow_r=(-.340, -.195, -.235), wrist_l=(.206, .066, -.062), elbow_l=(-.150, .330, -.290),
    knuckle_r=(-.056, -.036, -.040), index_r=(-.050, -.036, -.006), thumb_r=(-.122, -.036, .004),
    knuckle_l=(.268, -.020, .004), thumb_l=(.236, .044, -.016),
)


def hand_parts(h):
    parts = [sleeve(h["wrist_r"], h["elbow_r"], "r"), sleeve(h["wrist_l"], h["elbow_l"], "l")]
    # right hand: palm on the right of the grip, three fingers round its front, one on the trigger, thumb
    # forwards along the stock
    parts.append(rod([(-.172, -.056, -.060, .0230, .0260), (-.146, -.044, -.046, .0220, .0290), (-.118, -.037, -.036, .0190, .0370),
                      (-.088, -.036, -.030, .0160, .0430), (-.062, -.037, -.030, .0130, .0430), (-.044, -.035, -.030, .0095, .0410)],
                     "glove", (.37, 0, .93), cut=.45, joints=[{"hand_r": 1}] * 6))
    for z, r in ((-.030, .0108), (-.051, .0106), (-.071, .0098)):
        c = -.0625 + (z + .04) * .37
        parts.append(finger([(c - .012, -.036, z), (c + .014, -.034, z), (c + .031, -.014, z), (c + .031, .012, z), (c + .014, .0275, z), (c - .010, .0285, z)],
                            "fingers_r", "hand_r", r))
    parts.append(finger([(-.060, -.037, -.008), (-.034, -.034, -.003), (-.010, -.024, .000), (.006, -.010, .000), (.010, .008, -.001)], "index_r", "hand_r",
        .0100))
    parts.append(finger([(-.138, -.040, -.016), (-.120, -.0405, .012), (-.098, -.0385, .028), (-.075, -.0345, .035), (-.052, -.0320, .034)],
                        "thumb_r", "hand_r", .0122))
    # left hand: palm below the fore-end, fingers up its right side, thumb up its left
    parts.append(rod([(.192, .078, -.074, .0230, .0260), (.214, .060, -.054, .0220, .0300), (.240, .042, -.030, .0200, .0370),
                      (.260, .022, -.008, .0170, .0420), (.268, .000, .001, .0140, .0420), (.268, -.020, .002, .0110, .0410)],
                     "glove", (1, .2, .2), cut=.45, joints=[{"hand_l": 1}] * 6))
    for f, r in ((.238, .0104), (.259, .0108), (.280, .0106), (.300, .0098)):
        parts.append(finger([(f, -.008, .002), (f, -.026, .003), (f, -.0345, .016), (f, -.0335, .034), (f, -.0290, .050)], "fingers_l", "hand_l", r))
    parts.append(finger([(.232, .044, -.024), (.242, .044, -.002), (.258, .0375, .018), (.276, .0335, .034), (.290, .0310, .044)], "thumb_l", "hand_l", .0125))
    return parts


def turned(yaw=0, pitch=0, roll=0):
    """Returns a rotation in (f, x, z) by degrees: yaw to the left, pitch up, roll to the right."""
    r = [Matrix.Rotation(math.radians(a), 4, axis) for a, axis in ((yaw, (0, 0, 1)), (-pitch, (0, 1, 0)), (roll, (1, 0, 0)))]
    return r[0] @ r[1] @ r[2]


def place(p):
    return Matrix.Translation(p["at"]) @ turned(p["yaw"], p["pitch"], p["roll"])


def mix(p, q, t):
    return {k: tuple(np.array(p[k]) * (1 - t) + np.array(q[k]) * t) if k == "at" else p[k] * (1 - t) + q[k] * t for k in p}


def nudge(p, at=(0, 0, 0), **turns):
    return {**{k: v + turns.get(k, 0) for k, v in p.items() if k != "at"}, "at": tuple(np.add(p["at"], at))}


def breathe(p, t, size=1.0):
    # sin(a) and `late` are 0 in the first and the last frame, so that clips follow each other without a jump.
    a, late = 2 * math.pi * t, math.sin(2 * math.pi * t - .6) + math.sin(.6)
    return nudge(p, (0, .0012 * size * math.sin(a), .0028 * size * late), pitch=.22 * size * math.sin(a), yaw=.10 * size * math.sin(2 * a),
        roll=.15 * size * late)


def raise_to_eye(t):
    p = mix(READY, EYE, ease(t, 0, .85))
    return nudge(p, (-.012 * math.sin(math.pi * t), 0, .020 * math.sin(math.pi * t) + .004 * math.sin(math.pi * ease(t, .6, 1))),
                 pitch=5 * math.sin(math.pi * t) * (1 - t), roll=-6 * math.sin(math.pi * t))


def take_up(t):
    """Moves from the lowered rifle of Hunt_IdleFight to the ready rifle of FP_Idle and settles there."""
    return nudge(mix(LOW, READY, ease(t, 0, .75)), (0, 0, .010 * math.sin(math.pi * ease(t, .5, 1))), pitch=2.2 * math.sin(math.pi * ease(t, .55, 1)))


def fire(t):
    kick = ease(t, 0, .10) * (1 - ease(t, .10, 1)) ** 1.5
    shake = math.sin(t * 22) * (1 - t) ** 3 * ease(t, .05, .15)
    return dict(rifle=nudge(EYE, (-.034 * kick, -.003 * shake, .010 * kick), pitch=4.5 * kick + .5 * shake, roll=-2.5 * kick, yaw=-.8 * kick),
                squeeze=ease(t, 0, .04) * (1 - ease(t, .3, .6)))


def work_bolt(t):
    """The hand moves to the knob, lifts the bolt, pulls it back, pushes it forward, turns it down
    and returns to the grip."""
    reach = ease(t, .02, .20) * (1 - ease(t, .80, .98))
    lift = ease(t, .22, .32) * (1 - ease(t, .66, .76))
    back = ease(t, .32, .46) * (1 - ease(t, .52, .66))
    tilt = ease(t, 0, .25) * (1 - ease(t, .75, 1))
    jolt = math.sin(math.pi * ease(t, .42, .52)) - math.sin(math.pi * ease(t, .62, .72))
    return dict(rifle=nudge(READY, (-.015 * tilt - .006 * jolt, .020 * tilt, .022 * tilt), roll=-16 * tilt, pitch=5 * tilt + 1.2 * jolt, yaw=4 * tilt),
                reach=reach, lift=lift, back=back, open=math.sin(math.pi * ease(t, .02, .20)) + math.sin(math.pi * ease(t, .80, .98)))


def work_lever(t):
    """The fingers stay in the lever's loop and swing it down, forward and back."""
    lever = ease(t, .16, .42) * (1 - ease(t, .50, .78))
    tilt = ease(t, 0, .25) * (1 - ease(t, .75, 1))
    jolt = math.sin(math.pi * ease(t, .34, .46)) - math.sin(math.pi * ease(t, .70, .82))
    return dict(rifle=nudge(READY, (-.010 * tilt - .006 * jolt, .012 * tilt, .026 * tilt), roll=-14 * tilt, pitch=7 * tilt + 1.4 * jolt, yaw=3 * tilt),
                lever=lever)


HAND_CLIPS = {    # name: (frames, time from 0 to 1 -> arguments of hand_pose)
    "FP_Open": (15, lambda t: dict(rifle=raise_to_eye(t))),
    "FP_Close": (15, lambda t: dict(rifle=raise_to_eye(1 - t))),
    "FP_Idle": (90, lambda t: dict(rifle=breathe(READY, t))),
    "FP_Idle_Up": (90, lambda t: dict(rifle=breathe(nudge(READY, (0, 0, .012), pitch=3.4), t))),
    "FP_Idle_Down": (90, lambda t: dict(rifle=breathe(nudge(READY, (0, 0, -.012), pitch=-3.4), t))),
    "FP_Idle_Left": (90, lambda t: dict(rifle=breathe(nudge(READY, (0, .014, 0), yaw=3.6, roll=-4), t))),
    "FP_Idle_Right": (90, lambda t: dict(rifle=breathe(nudge(READY, (0, -.014, 0), yaw=-3.6, roll=4), t))),
    "Hunt_Idle": (30, lambda t: dict(rifle=take_up(t))),
    "Hunt_IdleFight": (120, lambda t: dict(rifle=breathe(LOW, t, 1.3))),
    "Fire": (18, fire),
    "Bolt": (36, work_bolt),
    "Lever": (30, work_lever),
}
BOLT_TURN, BOLT_BACK = 62, .085
LEVER_TURN, LEVER_HINGE = 46, (.050, 0, .006)


def hand_pose(h, rifle, reach=0, lift=0, back=0, open=0, squeeze=0, lever=0):
    """Returns for each joint the transform from the rest pose, in eye coordinates."""
    start, at = Matrix.Translation(READY["at"]), place(rifle)
    rest = start.inverted()

    def about(point, *turn):
        p = Vector(point)
        return Matrix.Translation(p) @ turned(*turn) @ Matrix.Translation(-p)

    swing = about(LEVER_HINGE, 0, LEVER_TURN * lever, 0)
    bolt = swing @ Matrix.Translation((-BOLT_BACK * back, 0, 0)) @ about((0, 0, BORE), 0, 0, -BOLT_TURN * lift)
    fist, knob = Vector((-.050, -.008, -.030)), Vector((-.043, -.060, .024))
    held = bolt @ knob
    right = swing @ Matrix.Translation((held - fist) * reach) @ about(fist, 6 * reach, 4 * reach, (-62 + 20 * lift) * reach)
    move = {"weapon": at @ rest, "bolt": at @ bolt @ rest, "hand_r": at @ right @ rest, "hand_l": at @ rest}
    for joint, hand, turn in (("fingers_r", "hand_r", (-28 * open, 0, 0)), ("index_r", "hand_r", (13 * squeeze - 10 * open + 26 * reach, -30 * reach, 0)),
                              ("thumb_r", "hand_r", (10 * reach, -24 * reach - 10 * open, 0)), ("fingers_l", "hand_l", (0, 0, 0)),
                                  ("thumb_l", "hand_l", (0, 0, 0))):
        knuckle = h[{"fingers_r": "knuckle_r", "fingers_l": "knuckle_l"}.get(joint, joint)]
        move[joint] = (at @ (right if hand == "hand_r" else Matrix()) @ about(knuckle, *turn)) @ rest
    for side in "rl":
        move["arm_" + side] = forearm(h, side, move["hand_" + side])
    return move


def forearm(h, side, hand):
    """Returns the transform of a forearm. Its elbow follows the hand only a little."""
    start = Matrix.Translation(READY["at"])
    wrist, elbow = start @ Vector(h["wrist_" + side]), start @ Vector(h["elbow_" + side])
    now = hand @ wrist
    to = elbow + (now - wrist) * .35
    return Matrix.Translation(now) @ (elbow - wrist).rotation_difference(to - now).to_matrix().to_4x4() @ Matrix.Translation(-wrist)


def hand_joints(h):
    """Returns the joints. They aren't rotated, so their axes are those of the model."""
    start = Vector(READY["at"])
    heads = {"root": (None, -start), "weapon": ("root", (0, 0, 0)), "bolt": ("weapon", (0, 0, BORE))}
    for side in "rl":
        heads["arm_" + side], heads["hand_" + side] = ("root", h["wrist_" + side]), ("root", h["wrist_" + side])
        heads["fingers_" + side], heads["thumb_" + side] = ("hand_" + side, h["knuckle_" + side]), ("hand_" + side, h["thumb_" + side])
    heads["index_r"] = ("hand_r", h["index_r"])
    return {b: (parent, Vector(p) + start) for b, (parent, p) in heads.items()}


def hands(h):
    """Returns the hands. In the rest pose, the rifle is at its ready position, but not rotated."""
    parts = hand_parts(h)
    for p in parts:
        p.points = p.points + np.array(Vector(READY["at"]))
    return jointed("Hands", parts, h["colours"], hand_joints(h),
            {name: (frames, lambda t, at=at: hand_pose(h, **at(t))) for name, (frames, at) in HAND_CLIPS.items()}, reach=.035)


# ---------------------------------------------------------------------------------------------
# Small things
# ---------------------------------------------------------------------------------------------
CASE = [(-.0255, .0052), (-.0255, .0060), (-.0240, .0060), (-.0236, .0050), (-.0226, .0050), (-.0220, .0060), (.0140, .0056), (.0185, .0043), (.0255, .0042)]
BULLETS = {      # tip: (f, radius) from the case's mouth forwards
    "PlainRound": dict(title="Plain Round", tip=[(.0200, .0039), (.0285, .0039), (.0360, .0034), (.0420, .0023), (.0460, .0008)], bands={},
        colours=dict(tip="#c07a45")),
    "HollowPoint": dict(title="Hollow Point", tip=[(.0200, .0040), (.0300, .0040), (.0302, .0037), (.0312, .0037), (.0314, .0040), (.0370, .0036),
        (.0415, .0027), (.0415, .0016), (.0385, .0010)],
                        bands={1: "dark", 2: "dark", 3: "dark", 6: "bright", 7: "dark"}, colours=dict(tip="#cf8a3c")),
    "Reed": dict(title="Reed", tip=[(.0200, .0039), (.0285, .0039), (.0300, .0035), (.0400, .0030), (.0500, .0018), (.0530, .0006)],
                 bands={1: "leaf", 3: "tip_top"}, colours=dict(tip="#7f8f4a", tip_top="#a3b068", leaf="#4fcb87")),
    "LongTip": dict(title="Long Tip", tip=[(.0200, .0040), (.0300, .0040), (.0400, .0038), (.0500, .0030), (.0590, .0017), (.0625, .0006)],
                    bands={1: "ring", 3: "tip_top", 4: "tip_top"}, colours=dict(tip="#a5562f", tip_top="#c8764a", ring="#3590f0")),
    "FrostCap": dict(title="Frost Cap", tip=[(.0200, .0040), (.0290, .0040), (.0292, .0036), (.0302, .0036), (.0304, .0041), (.0390, .0036), (.0440, .0022), (.0465, .0007)],
                     bands={1: "steel", 2: "steel", 3: "steel", 4: "frost", 5: "frost_top", 6: "frost_top"},
                     colours=dict(tip="#b98a5a", frost="#9cc6da", frost_top="#d6ecf4")),
    "NightNeedle": dict(title="Night Needle", tip=[(.0200, .0039), (.0290, .0039), (.0300, .0035), (.0380, .0032), (.0480, .0020), (.0560, .0006)],
                        bands={1: "plume", 3: "tip_top"}, colours=dict(tip="#5a5480", tip_top="#7d74b0", plume="#c792ff", brass="#8d9ba0",
                            brass_low="#66757b")),
}
THICK = 1.45                     # bullets are thicker than real ones, so that small pictures are recognisable


def bullet(spec):
    """Returns a round that points forwards. The game hides `case` in flight."""
    thick = lambda rings: [(f, r * THICK) for f, r in rings]
    shell = tube(thick(CASE), "brass", sides=10, bands={2: "brass_low", 3: "brass_low", 4: "brass_low", 6: "brass_low"}, ends=("brass_low", "brass_low"))
    primer = tube([(-.0259, .0030), (-.0250, .0030)], "bright", sides=8)
    tip = tube(thick(spec["tip"]), "tip", sides=10, bands=spec["bands"], ends=("tip", spec["bands"].get(7, "tip")))
    return still([tip.on("projectile"), shell.on("case"), primer.on("case")], spec["colours"],
           {"Round": (None, (0, 0, 0)), "projectile": ("Round", (.030, 0, 0)), "case": ("Round", (0, 0, 0))}, reach=.006)


CRATE = dict(wood="#b58a55", wood_low="#946d40", wood_in="#5a4129", rope="#d9c9a6")


def crate(c):
    """Returns an open box. pictures.json puts a few bullets of one kind into it."""
    w, h, t, parts = .038, .050, .005, []
    for z in (0, .0255):
        for side in (1, -1):
            parts += [box(side * w - t / 2, side * w + t / 2, z, z + .0235, w + t / 2, "wood", cut=.06)]
            parts += [box(-w + t / 2, w - t / 2, z, z + .0235, t / 2, "wood_low", x=side * w, cut=.06)]
    parts += [box(f * w - .0045, f * w + .0045, 0, h + .001, .0045, "wood_low", x=x * w, cut=.1) for f in (1, -1) for x in (1, -1)]
    parts += [box(-w, w, .002, .012, w, "wood_in", cut=.02)]
    return still(parts, c, {"Crate": (None, (0, 0, 0))}, reach=.03)


def empty_case(spec):
    return still([tube([(f, r * THICK) for f, r in CASE + [(.0255, .0036), (.0190, .0036)]], "brass", sides=10,
        bands={2: "brass_low", 3: "brass_low", 4: "brass_low", 6: "brass_low", 7: "soot", 9: "soot"}, ends=("brass_low", "soot")),
            tube([(-.0259, .0022), (-.0250, .0022)], "soot", sides=6)], {}, {"Body": (None, (0, 0, 0))}, reach=.006)


DIE = dict(edge=.05, round=.17, pip=.165, depth=.07, colours=dict(tint="#ffffff", tint_edge="#ffffff", pip="#10222a"))
PIPS = {1: [(0, 0)], 2: [(-1, -1), (1, 1)], 3: [(-1, -1), (0, 0), (1, 1)], 4: [(-1, -1), (1, 1), (-1, 1), (1, -1)],
        5: [(-1, -1), (1, 1), (-1, 1), (1, -1), (0, 0)], 6: [(-1, -1), (1, 1), (-1, 1), (1, -1), (-1, 0), (1, 0)]}
SIDES = {1: ((0, 0, 1), (1, 0, 0)), 6: ((0, 0, -1), (1, 0, 0)), 2: ((1, 0, 0), (0, 1, 0)), 5: ((-1, 0, 0), (0, 1, 0)),
         3: ((0, 1, 0), (0, 0, 1)), 4: ((0, -1, 0), (0, 0, 1))}  # face: normal and one edge, as (f, x, z)
H = math.sqrt(.5)
# Quaternions x, y, z, w that turn each face up.
FACE_UP = {1: (0, 0, 0, 1), 2: (-H, 0, 0, H), 3: (0, 0, H, H), 4: (0, 0, -H, H), 5: (H, 0, 0, H), 6: (1, 0, 0, 0)}


def die(spec):
    """Returns a die. The pips are cut into its faces, as separate shapes on them would flicker."""
    flat, points, tris, colours = 1 - spec["round"], [], [], []

    def add(corners, colour, normal, u, v):
        n = len(points)
        for a, b, deep in corners:
            p = normal * 1. + u * a + v * b
            core = np.clip(p, -flat, flat)
            points.append(core + (p - core) / max(np.linalg.norm(p - core), 1e-9) * spec["round"] - normal * deep)
        tris.extend([(n, n + k, n + k + 1) for k in range(1, len(corners) - 1)])
        colours.extend([colour] * (len(corners) - 2))

    for face, (normal, u) in SIDES.items():
        normal, u = np.array(normal, float), np.array(u, float)
        v = np.cross(normal, u)
        lines = (-1, -flat, flat, 1)
        for i in range(3):
            for j in range(3):
                if (i, j) != (1, 1):
                    add([(lines[i + a], lines[j + b], 0) for a, b in ((0, 0), (1, 0), (1, 1), (0, 1))], "tint_edge", normal, u, v)
        centres = np.array(PIPS[face]) * .47
        flatland, edges = [(-flat, -flat), (flat, -flat), (flat, flat), (-flat, flat)], [(0, 1), (1, 2), (2, 3), (3, 0)]
        for c in centres:
            n = len(flatland)
            flatland += [tuple(c + spec["pip"] * np.array((math.cos(a), math.sin(a)))) for a in np.arange(10) * math.pi / 5] + [tuple(c)]
            edges += [(n + k, n + (k + 1) % 10) for k in range(10)]
        verts, _, faces, *_ = delaunay_2d_cdt([Vector(p) for p in flatland], edges, [], 0, 1e-6)
        for f in faces:
            middle = sum((np.array(verts[i]) for i in f)) / len(f)
            inside = np.linalg.norm(centres - middle, axis=1).min() < spec["pip"]
            add([(*verts[i], spec["depth"] * (np.linalg.norm(centres - np.array(verts[i]), axis=1).min() < 1e-4)) for i in f],
                "pip" if inside else "tint", normal, u, v)
    glb = still([Part(np.array(points) * spec["edge"] / 2, tris, colours)], spec["colours"], {"Die": (None, (0, 0, 0))}, reach=.004)
    for face, up in FACE_UP.items():
        places, turns = zip(*(throw(t / THROW, spec["edge"] / 2, Quaternion((up[3], *up[:3])), face) for t in range(THROW + 1)))
        glb.clip(str(face), {("Die", "translation"): places, ("Die", "rotation"): turns})
    return glb


THROW = 48                       # frames from the cup until the die rests
# For each bounce: start and end as shares of THROW, height in metres.
BOUNCES = ((0, .34, .30), (.34, .60, .11), (.60, .78, .035), (.78, .88, .010))


def throw(t, half, up, face):
    """Returns the die's position and rotation at time t of a throw, from 0 to 1, in the axes of glTF. The die
    tumbles in from the left and ends with the rotation `up`."""
    rest = half
    high = next((h * 4 * (t - a) / (b - a) * (1 - (t - a) / (b - a)) for a, b, h in BOUNCES if a <= t < b), 0)
    if t < .34:
        high = .26 * (1 - (t / .34) ** 2)
    left = (1 - min(t / .92, 1)) ** 1.8
    spin = Quaternion((.25 - .05 * face, 0, 1), math.radians(360 * 3 + 90) * left)
    yaw = Quaternion((0, 1, 0), math.radians(25 + 40 * face) * (1 + .6 * left))
    turn = yaw @ spin @ up
    # Raises a die that stands on an edge or a corner, so that it doesn't sink into the cloth.
    tall = max(abs((turn @ Vector(corner)).y) for corner in ((1, 1, 1), (1, 1, -1), (1, -1, 1), (-1, 1, 1))) * half
    return (.30 * left, high + max(tall * .93, rest), .05 * left), (turn.x, turn.y, turn.z, turn.w)


TABLE = dict(bark="#6b5342", bark_low="#57422f", wood="#c9a473", wood_low="#a98457", cloth="#24444f", leather="#8a5a38", leather_low="#6a4228")


def dice_table(spec):
    """Returns a slice of a tree stump with a cloth-lined hollow, and the dice cup."""
    stump = pot([(-.045, .215), (-.040, .225), (-.006, .232), (.022, .226), (.026, .218), (.026, .190), (.022, .184), (.000, .180)], "bark", sides=16,
                strips=["bark", "bark_low", "bark"], bands={3: "wood", 4: "wood", 5: "wood_low", 6: "wood_low"}, ends=("bark_low", "cloth"))
    rings = [pot([(.0262, r), (.0268, r), (.0268, r - .004), (.0262, r - .004)], "wood_low", sides=16, ends=(None, None)) for r in (.212, .201)]
    cup = pot([(.000, .034), (.003, .037), (.012, .0375), (.014, .0355), (.070, .0420), (.072, .0445), (.080, .0450), (.082, .0430),
               (.082, .0385), (.010, .0320)], "leather", sides=10,
              bands={1: "leather_low", 5: "leather_low", 6: "leather_low", 8: "leather_low"}, ends=("leather_low", "leather_low"))
    return still([stump, *rings, cup.moved(.10, .305, -.045).on("Cup")], spec, {"Table": (None, (0, 0, 0)), "Cup": ("Table", (.10, .305, -.045))}, reach=.06)


# ---------------------------------------------------------------------------------------------
# Chest
# ---------------------------------------------------------------------------------------------
CHEST = dict(
    half=.33, deep=.21, high=.33, wall=.030, hinge=(-.21, 0, .335), opened=112,
    colours=dict(tint="#f4f4f4", tint_top="#ffffff", tint_low="#a8a8a8", tint_in="#6c6c6c", tint_pale="#c8c8c8",
                 ink="#10222a", bone="#f6eedc", gold="#ffc93c", gold_top="#ffe9a0", gold_low="#e09a1e"))


def lean_in(part, high, by=.10):
    """Makes the body slightly narrower at the bottom."""
    part.points[:, :2] *= 1 - by * np.clip(1 - part.points[:, 2:3] / high, 0, 1)
    return part


def chest(c):
    w, d, h, t = c["half"], c["deep"], c["high"], c["wall"]
    body = [
        prism([(d - t, 0), (d, 0), (d, h), (d - t, h)], -w, w, "tint"), prism([(-d, 0), (-d + t, 0), (-d + t, h), (-d, h)], -w, w, "tint"),
        *[prism([(-d + t, 0), (d - t, 0), (d - t, h), (-d + t, h)], x, x + t, "tint") for x in (-w, w - t)],
        prism([(-d + t, .0), (d - t, .0), (d - t, .03), (-d + t, .03)], -w + t, w - t, "tint_in")]
    # Rim and belt.
    for z0, z1, out, colour in ((h - .045, h, .008, "tint_top"), (.055, .095, .006, "tint_low")):
        body += [prism([(d - .01, z0), (d + out, z0), (d + out, z1), (d - .01, z1)], -w - out, w + out, colour),
                 prism([(-d - out, z0), (-d + .01, z0), (-d + .01, z1), (-d - out, z1)], -w - out, w + out, colour),
                 *[prism([(-d, z0), (d, z0), (d, z1), (-d, z1)], *x, colour) for x in ((-w - out, -w + .01), (w - .01, w + out))]]
    for x in (-.205, .205):                                                                       # straps
        body += [prism([(d - .01, 0), (d + .013, 0), (d + .013, h), (d - .01, h)], x - .032, x + .032, "tint_low"),
                 prism([(-d - .013, 0), (-d + .01, 0), (-d + .01, h), (-d - .013, h)], x - .032, x + .032, "tint_low")]
    body += [box(d, d + .024, .155, h - .002, .068, "ink", cut=.12), box(d + .020, d + .030, .205, .285, .036, "bone", cut=.12),
             box(d + .026, d + .033, .226, .264, .013, "ink", cut=.2)]
    rng, heap, n, m = np.random.default_rng(3), [], 9, 7  # gold, and coins on it
    rise = lambda f, x: h - .105 + .115 * max(0, 1 - (x / .34) ** 2 - (f / .23) ** 2) ** .7
    f, x = np.meshgrid(np.linspace(-d + t, d - t, m), np.linspace(-w + t, w - t, n))
    f[:, 1:-1] += rng.uniform(-.018, .018, (n, m - 2))
    x[1:-1] += rng.uniform(-.022, .022, (n - 2, m))
    points = [(a, b, rise(a, b) + rng.uniform(-.010, .010)) for a, b in zip(f.ravel(), x.ravel())]
    tris = [q for i in range(n - 1) for j in range(m - 1) for k in [i * m + j] for q in ((k, k + 1, k + m + 1), (k, k + m + 1, k + m))]
    heap.append(Part(points, tris, rng.choice(["gold", "gold", "gold_top", "gold_low"], len(tris))))
    for _ in range(14):
        x, f = rng.uniform(-.22, .22), rng.uniform(-.10, .13)
        coin = pot([(0, .027), (.008, .027)], "gold_low", sides=8, ends=("gold_low", "gold_top"))
        heap.append(coin.moved(turn=rng.uniform(-22, 22), axis=(.6, .8, 0)).moved(f, x, rise(f, x) + .004))
    parts = [lean_in(p, h) for p in body] + heap
    for p in parts:
        p.joints = [{"box": 1}] * len(p.points)
    # the lid is made of boards between an outer and an inner outline
    outer = [(-d, h + .003), (-d, h + .075), (-d + .085, h + .165), (d - .085, h + .165), (d, h + .075), (d, h + .003)]
    inner = [(-d + t, h + .003), (-d + t, h + .065), (-d + .095, h + .135), (d - .095, h + .135), (d - t, h + .065), (d - t, h + .003)]
    lid = boards(outer, inner, -w, w, ["tint", "tint", "tint_top", "tint_top", "tint"])
    lid += [prism(outer, x, x + t, "tint") for x in (-w, w - t)]
    lid += boards([(f * 1.002, z) for f, z in inner], [(f * .97, z - .004) for f, z in inner], -w + t, w - t,
                  ["tint_pale", "tint_in", "tint_in", "tint_in", "tint_pale"])
    for x in (-.205, .205):
        lid += boards(grown(outer, .012), outer, x - .032, x + .032, ["tint_low"] * 5)
        lid += boards([(f * .96, z - .006) for f, z in inner], [(f * .92, z - .014) for f, z in inner], x - .028, x + .028, ["tint_low"] * 5)
    z0, z1 = h + .003, h + .040
    lid += [prism([(d - .01, z0), (d + .008, z0), (d + .008, z1), (d - .01, z1)], -w - .008, w + .008, "tint_top"),
            *[prism([(-d, z0), (d, z0), (d, z1), (-d, z1)], *x, "tint_top") for x in ((-w - .008, -w + .01), (w - .01, w + .008))]]
    lid += [box(d, d + .026, h + .004, h + .070, .050, "ink", cut=.15)]
    for p in lid:
        p.joints = [{"gaizi": 1}] * len(p.points)
    hinge = c["hinge"]

    def pose(turn=0, lean=0, hop=0, squash=0, lid=0):
        grow = Matrix.Diagonal((1 + squash * .5, 1 + squash * .5, 1 - squash, 1))
        whole = Matrix.Translation((0, 0, hop)) @ turned(turn, 0, lean) @ grow
        return {"box": whole, "gaizi": whole @ Matrix.Translation(hinge) @ turned(0, lid) @ Matrix.Translation(-Vector(hinge))}

    def shiver(t):
        k = math.sin(math.pi * ease(t, .45, .95)) if t > .45 else 0
        beat = math.sin(t * 2 * math.pi * 12)
        return pose(lean=2.6 * k * beat, turn=1.8 * k * math.sin(t * 2 * math.pi * 9), hop=.014 * k * abs(beat), lid=7 * k * abs(math.sin(t * 2 * math.pi * 6)))

    def open_up(t):
        crouch, leap = math.sin(math.pi * ease(t, 0, .36)), math.sin(math.pi * ease(t, .30, .62))
        after = max(t - .52, 0)  # the lid swings past its place and settles
        over = .13 * math.exp(-7 * after) * math.cos(26 * after) * ease(t, .42, .52) * (1 - ease(t, .8, 1))
        return pose(squash=.13 * crouch - .09 * leap, hop=.045 * leap, lid=c["opened"] * ease(t, .30, .52) * (1 + over))

    def again(t):
        drop = ease(t, 0, .32) * (1 - ease(t, .36, .68))
        return pose(squash=.10 * math.sin(math.pi * ease(t, .08, .50)) - .06 * math.sin(math.pi * ease(t, .42, .85)),
                    lid=c["opened"] * (1 - .62 * drop) + 9 * math.sin(math.pi * ease(t, .62, 1)))

    return jointed("Chest", parts + lid, c["colours"], {"root": (None, (0, 0, 0)), "box": ("root", (0, 0, 0)), "gaizi": ("box", hinge)},
            {"scroll": (120, lambda t: pose(turn=360 * (t - .10 * math.sin(2 * math.pi * t)))), "DaiJi": (60, shiver), "BoxOpen": (36, open_up),
             "ZaiCiDakai": (18, again)}, reach=.16)


# ---------------------------------------------------------------------------------------------
# The light of an open chest: flat rays that widen from its opening, all in one upright plane. And the chest's
# shadow. The game sets their colours.
# ---------------------------------------------------------------------------------------------
CHEST_LIGHT = dict(
    wide=((-72, 5), (-49, 8), (-24, 6), (-4, 8), (22, 7), (45, 6), (70, 7)), narrow=((-60, 3), (-36, 3), (-12, 4), (9, 3), (34, 4), (58, 3)),
    far=4.5, depth=.085, shadow=(.47, .36))


def chest_light(c):
    glb = Glb()
    glb.node("ChestLight")

    def ray(middle, half):
        foot, end = [], []
        for a in (math.radians(middle - half), math.radians(middle + half)):
            foot.append((math.tan(a) * c["depth"], 0, 0))
            end.append((math.sin(a) * c["far"], math.cos(a) * c["far"], 0))
        return [(foot[0], foot[1], end[1]), (foot[0], end[1], end[0])]

    def flat(name, corners):
        glb.node(name, "ChestLight", mesh=glb.mesh(name, corners, np.ones((len(corners), 3)), "tint"))

    for name in ("wide", "narrow"):
        flat(name.capitalize(), [t for each in c[name] for t in ray(*each)])
    rim = [(math.cos(a) * c["shadow"][0], 0, math.sin(a) * c["shadow"][1]) for a in (np.arange(10) + .5) * math.pi / 5]
    flat("Shadow", [(rim[0], rim[k], rim[k + 1]) for k in range(1, 9)])
    return glb


# ---------------------------------------------------------------------------------------------
# The hunter's stand: a log rail round the eye
# ---------------------------------------------------------------------------------------------
STAND = dict(at=1.06, high=-.565, colours=dict(bark="#5c4a3c", bark_low="#46382e", bark_top="#6e5a48", cut="#b08f66", rope="#b5a47e",
                                               canvas="#3f5148", canvas_low="#2f3f38"))


def log(a, b, r, knots=7, seed=1):
    """Returns a slightly crooked trunk between two points."""
    a, b, rng = np.array(a, float), np.array(b, float), np.random.default_rng(seed)
    rings = []
    for t in np.linspace(0, 1, knots):
        s = r * (1 + rng.uniform(-.07, .07))
        rings.append((*(a + (b - a) * t + rng.uniform(-.10, .10, 3) * r * (0 < t < 1)), s, s))
    return rod(rings, "bark", (0, 0, 1) if abs((b - a)[2]) < np.linalg.norm(b - a) * .7 else (1, 0, 0), sides=9,
               strips=["bark", "bark_top", "bark", "bark_low", "bark_low", "bark", "bark_low", "bark", "bark_top"], ends=("cut", "cut"))


def lashing(f, x, z, r, count):
    return [tube([(i * .019 - .009, r), (i * .019 - .004, r + .008), (i * .019 + .004, r + .008), (i * .019 + .009, r)], "rope",
        sides=9).moved(turn=90).moved(f, x, z) for i in range(count)]


def stand(c):
    f, z = c["at"], c["high"]
    parts = [log((f, 1.42, z), (f, -1.42, z + .01), .062, 12, 2)]
    for s in (1, -1):
        parts += [log((f + .16, 1.24 * s, z - .10), (-.35, 1.52 * s, z - .08), .054, 8, 5 + s),
            log((f + .02, 1.12 * s, z + .10), (f - .02, 1.16 * s, z - 1.1), .050, 5, 8 + s)]
        parts += lashing(f, 1.045 * s, z, .064, 3)
    parts += [log((f + .05, 1.3, z - .34), (f + .05, -1.3, z - .42), .045, 7, 12)]
    pad = rod([(f + .01, x, z + .050 + up, high, .094 + wide) for x, up, high, wide in
               ((.25, -.014, .020, -.030), (.235, -.004, .036, -.006), (.12, .002, .044, .002), (.0, -.006, .036, .006), (-.12, .002, .045, .002),
                   (-.235, -.004, .036, -.006), (-.25, -.014, .020, -.030))],
              "canvas", (1, 0, 0), sides=10, bands={0: "canvas_low", 5: "canvas_low"})
    parts += [pad] + [p for x in (-.17, .17) for p in lashing(f, x, z + .018, .078, 1)]
    for part in parts:       # removes triangles that can't be seen from the hunter's eye, which never moves
        corners = part.points[part.tris]
        away = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
        seen = np.einsum("ij,ij->i", away, corners[:, 0]) < .12 * np.linalg.norm(away, axis=1)
        part.tris, part.colours = part.tris[seen], [colour for colour, keep in zip(part.colours, seen) if keep]
    return still(parts, c["colours"], {"Stand": (None, (0, 0, 0))}, reach=.20)


ITEMS = {name: (rifle, spec) for name, spec in RIFLES.items()}
ITEMS.update({name: (bullet, spec) for name, spec in BULLETS.items()})
ITEMS.update(Hands=(hands, HANDS), Case=(empty_case, None), Crate=(crate, CRATE), Die=(die, DIE), DiceTable=(dice_table, TABLE), Chest=(chest, CHEST), ChestLight=(chest_light, CHEST_LIGHT),
             Stand=(stand, STAND))


def make_gear(name, path):
    build, spec = ITEMS[name]
    glb = build(spec)
    glb.write(path)
    return f"{glb.triangles()} triangles"
