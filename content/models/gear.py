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
from rifles import BORE_Z, RIFLES, SIGHT_Z, rifle
from shapes import Part, boards, box, offset_outline, jointed_model, pot, prism, rod, static_model, tube

# Position of the rifle's origin relative to the eye.
READY_POSE = dict(at=(.480, -.135, -.185), yaw=5, pitch=3, roll=-5)
EYE_POSE = dict(at=(.150, 0, -SIGHT_Z), yaw=0, pitch=0, roll=0)
LOW_POSE = dict(at=(.460, -.060, -.265), yaw=34, pitch=-17, roll=-12)


def finger(line, joint, hand, radius):
    """Returns a bent finger along (f, x, z) points. Its first cross-section moves with the hand."""
    radii = np.interp(np.arange(len(line)), [0, len(line) - 2, len(line) - 1], [radius * 1.08, radius, radius * .62])
    joints = [{hand: 1}, {hand: .5, joint: .5}] + [{joint: 1}] * (len(line) - 2)
    return rod([(*point, ring_radius, ring_radius) for point, ring_radius in zip(line, radii)],
               "glove", (.2, .1, .97) if joint.endswith("_r") else (1, 0, 0), sides=6, joints=joints)


def sleeve(wrist, elbow, side):
    """Returns a sleeve from the wrist towards the elbow: glove cuff, reflective band, jacket."""
    wrist, elbow = np.array(wrist), np.array(elbow)
    direction = (elbow - wrist) / np.linalg.norm(elbow - wrist)
    rings = [(-.012, .0290), (.016, .0310), (.018, .0385), (.030, .0400), (.032, .0415), (.042, .0420), (.052, .0425), (.062, .0430), (.064, .0415),
             (.120, .0450), (.200, .0500), (.330, .0580)]
    hand, arm = "hand_" + side, "arm_" + side
    return rod([(*(wrist + direction * distance), radius, radius * 1.04) for distance, radius in rings], "jacket", (0, 0, 1), sides=9,
               bands={0: "glove_low", 1: "jacket_low", 2: "jacket_low", 4: "tape", 5: "shine", 6: "tape", 7: "jacket_low"}, ends=("glove_low", "jacket_low"),
               joints=[{hand: .7, arm: .3}, {hand: .2, arm: .8}] + [{arm: 1}] * 10)


HANDS = dict(
    colours=dict(glove="#b8966b", glove_low="#8c6d48", jacket="#3f6150", jacket_low="#2f4a3e", tape="#ddf247", shine="#f6eedc"),
    wrist_r=(-.158, -.046, -.050), elbow_r=(-.340, -.195, -.235), wrist_l=(.206, .066, -.062), elbow_l=(-.150, .330, -.290),
    knuckle_r=(-.056, -.036, -.040), index_r=(-.050, -.036, -.006), thumb_r=(-.122, -.036, .004),
    knuckle_l=(.268, -.020, .004), thumb_l=(.236, .044, -.016),
)


def hand_parts(spec):
    parts = [sleeve(spec["wrist_r"], spec["elbow_r"], "r"), sleeve(spec["wrist_l"], spec["elbow_l"], "l")]
    # right hand: palm on the right of the grip, three fingers round its front, one on the trigger, thumb
    # forwards along the stock
    parts.append(rod([(-.172, -.056, -.060, .0230, .0260), (-.146, -.044, -.046, .0220, .0290), (-.118, -.037, -.036, .0190, .0370),
                      (-.088, -.036, -.030, .0160, .0430), (-.062, -.037, -.030, .0130, .0430), (-.044, -.035, -.030, .0095, .0410)],
                     "glove", (.37, 0, .93), cut=.45, joints=[{"hand_r": 1}] * 6))
    for z, radius in ((-.030, .0108), (-.051, .0106), (-.071, .0098)):
        centre = -.0625 + (z + .04) * .37
        parts.append(finger([(centre - .012, -.036, z), (centre + .014, -.034, z), (centre + .031, -.014, z),
                             (centre + .031, .012, z), (centre + .014, .0275, z), (centre - .010, .0285, z)],
                            "fingers_r", "hand_r", radius))
    parts.append(finger([(-.060, -.037, -.008), (-.034, -.034, -.003), (-.010, -.024, .000), (.006, -.010, .000), (.010, .008, -.001)], "index_r", "hand_r",
        .0100))
    parts.append(finger([(-.138, -.040, -.016), (-.120, -.0405, .012), (-.098, -.0385, .028), (-.075, -.0345, .035), (-.052, -.0320, .034)],
                        "thumb_r", "hand_r", .0122))
    # left hand: palm below the fore-end, fingers up its right side, thumb up its left
    parts.append(rod([(.192, .078, -.074, .0230, .0260), (.214, .060, -.054, .0220, .0300), (.240, .042, -.030, .0200, .0370),
                      (.260, .022, -.008, .0170, .0420), (.268, .000, .001, .0140, .0420), (.268, -.020, .002, .0110, .0410)],
                     "glove", (1, .2, .2), cut=.45, joints=[{"hand_l": 1}] * 6))
    for f, radius in ((.238, .0104), (.259, .0108), (.280, .0106), (.300, .0098)):
        parts.append(finger([(f, -.008, .002), (f, -.026, .003), (f, -.0345, .016), (f, -.0335, .034), (f, -.0290, .050)],
                            "fingers_l", "hand_l", radius))
    parts.append(finger([(.232, .044, -.024), (.242, .044, -.002), (.258, .0375, .018), (.276, .0335, .034), (.290, .0310, .044)], "thumb_l", "hand_l", .0125))
    return parts


def rotation_matrix(yaw=0, pitch=0, roll=0):
    """Returns a rotation in (f, x, z) by degrees: yaw to the left, pitch up, roll to the right."""
    rotations = [Matrix.Rotation(math.radians(a), 4, axis) for a, axis in ((yaw, (0, 0, 1)), (-pitch, (0, 1, 0)), (roll, (1, 0, 0)))]
    return rotations[0] @ rotations[1] @ rotations[2]


def pose_matrix(pose):
    return Matrix.Translation(pose["at"]) @ rotation_matrix(pose["yaw"], pose["pitch"], pose["roll"])


def mix(start, end, t):
    return {k: tuple(np.array(start[k]) * (1 - t) + np.array(end[k]) * t) if k == "at" else start[k] * (1 - t) + end[k] * t for k in start}


def nudge(pose, offset=(0, 0, 0), **angles):
    return {**{k: v + angles.get(k, 0) for k, v in pose.items() if k != "at"}, "at": tuple(np.add(pose["at"], offset))}


def breathe(pose, t, strength=1.0):
    # sin(phase) and `delayed` are 0 in the first and last frame, so that clips follow each other without a jump.
    phase, delayed = 2 * math.pi * t, math.sin(2 * math.pi * t - .6) + math.sin(.6)
    return nudge(pose, (0, .0012 * strength * math.sin(phase), .0028 * strength * delayed), pitch=.22 * strength * math.sin(phase),
                 yaw=.10 * strength * math.sin(2 * phase), roll=.15 * strength * delayed)


def raise_to_eye(t):
    pose = mix(READY_POSE, EYE_POSE, ease(t, 0, .85))
    return nudge(pose, (-.012 * math.sin(math.pi * t), 0, .020 * math.sin(math.pi * t) + .004 * math.sin(math.pi * ease(t, .6, 1))),
                 pitch=5 * math.sin(math.pi * t) * (1 - t), roll=-6 * math.sin(math.pi * t))


def take_up(t):
    """Moves from the lowered rifle of Hunt_IdleFight to the ready rifle of FP_Idle and settles there."""
    return nudge(mix(LOW_POSE, READY_POSE, ease(t, 0, .75)), (0, 0, .010 * math.sin(math.pi * ease(t, .5, 1))),
                 pitch=2.2 * math.sin(math.pi * ease(t, .55, 1)))


def fire(t):
    kick = ease(t, 0, .10) * (1 - ease(t, .10, 1)) ** 1.5
    shake = math.sin(t * 22) * (1 - t) ** 3 * ease(t, .05, .15)
    return dict(rifle_pose=nudge(EYE_POSE, (-.034 * kick, -.003 * shake, .010 * kick), pitch=4.5 * kick + .5 * shake, roll=-2.5 * kick, yaw=-.8 * kick),
                trigger_pull=ease(t, 0, .04) * (1 - ease(t, .3, .6)))


def work_bolt(t):
    """The hand moves to the knob, lifts the bolt, pulls it back, pushes it forward, turns it down
    and returns to the grip."""
    hand_reach = ease(t, .02, .20) * (1 - ease(t, .80, .98))
    bolt_lift = ease(t, .22, .32) * (1 - ease(t, .66, .76))
    bolt_pull = ease(t, .32, .46) * (1 - ease(t, .52, .66))
    tilt = ease(t, 0, .25) * (1 - ease(t, .75, 1))
    jolt = math.sin(math.pi * ease(t, .42, .52)) - math.sin(math.pi * ease(t, .62, .72))
    return dict(rifle_pose=nudge(READY_POSE, (-.015 * tilt - .006 * jolt, .020 * tilt, .022 * tilt), roll=-16 * tilt, pitch=5 * tilt + 1.2 * jolt, yaw=4 * tilt),
                hand_reach=hand_reach, bolt_lift=bolt_lift, bolt_pull=bolt_pull,
                finger_spread=math.sin(math.pi * ease(t, .02, .20)) + math.sin(math.pi * ease(t, .80, .98)))


def work_lever(t):
    """The fingers stay in the lever's loop and swing it down, forward and back."""
    lever_swing = ease(t, .16, .42) * (1 - ease(t, .50, .78))
    tilt = ease(t, 0, .25) * (1 - ease(t, .75, 1))
    jolt = math.sin(math.pi * ease(t, .34, .46)) - math.sin(math.pi * ease(t, .70, .82))
    return dict(rifle_pose=nudge(READY_POSE, (-.010 * tilt - .006 * jolt, .012 * tilt, .026 * tilt), roll=-14 * tilt, pitch=7 * tilt + 1.4 * jolt, yaw=3 * tilt),
                lever_swing=lever_swing)


HAND_CLIPS = {    # name: (frames, time from 0 to 1 -> arguments of hand_pose)
    "FP_Open": (15, lambda t: dict(rifle_pose=raise_to_eye(t))),
    "FP_Close": (15, lambda t: dict(rifle_pose=raise_to_eye(1 - t))),
    "FP_Idle": (90, lambda t: dict(rifle_pose=breathe(READY_POSE, t))),
    "FP_Idle_Up": (90, lambda t: dict(rifle_pose=breathe(nudge(READY_POSE, (0, 0, .012), pitch=3.4), t))),
    "FP_Idle_Down": (90, lambda t: dict(rifle_pose=breathe(nudge(READY_POSE, (0, 0, -.012), pitch=-3.4), t))),
    "FP_Idle_Left": (90, lambda t: dict(rifle_pose=breathe(nudge(READY_POSE, (0, .014, 0), yaw=3.6, roll=-4), t))),
    "FP_Idle_Right": (90, lambda t: dict(rifle_pose=breathe(nudge(READY_POSE, (0, -.014, 0), yaw=-3.6, roll=4), t))),
    "Hunt_Idle": (30, lambda t: dict(rifle_pose=take_up(t))),
    "Hunt_IdleFight": (120, lambda t: dict(rifle_pose=breathe(LOW_POSE, t, 1.3))),
    "Fire": (18, fire),
    "Bolt": (36, work_bolt),
    "Lever": (30, work_lever),
}
BOLT_DEGREES, BOLT_TRAVEL = 62, .085
LEVER_DEGREES, LEVER_HINGE = 46, (.050, 0, .006)


def hand_pose(spec, rifle_pose, hand_reach=0, bolt_lift=0, bolt_pull=0, finger_spread=0, trigger_pull=0, lever_swing=0):
    """Returns for each joint the transform from the rest pose, in eye coordinates. All other arguments go from 0
    to 1. hand_reach: the right hand goes from the grip to the bolt's knob. finger_spread: its fingers open."""
    ready_matrix, rifle_matrix = Matrix.Translation(READY_POSE["at"]), pose_matrix(rifle_pose)
    to_rest_pose = ready_matrix.inverted()

    def rotation_about(point, *angles):
        pivot = Vector(point)
        return Matrix.Translation(pivot) @ rotation_matrix(*angles) @ Matrix.Translation(-pivot)

    lever_matrix = rotation_about(LEVER_HINGE, 0, LEVER_DEGREES * lever_swing, 0)
    bolt_matrix = lever_matrix @ Matrix.Translation((-BOLT_TRAVEL * bolt_pull, 0, 0)) @ rotation_about((0, 0, BORE_Z), 0, 0, -BOLT_DEGREES * bolt_lift)
    fist, knob = Vector((-.050, -.008, -.030)), Vector((-.043, -.060, .024))
    knob_position = bolt_matrix @ knob
    right_hand = (lever_matrix @ Matrix.Translation((knob_position - fist) * hand_reach)
                  @ rotation_about(fist, 6 * hand_reach, 4 * hand_reach, (-62 + 20 * bolt_lift) * hand_reach))
    transforms = {"weapon": rifle_matrix @ to_rest_pose, "bolt": rifle_matrix @ bolt_matrix @ to_rest_pose,
                  "hand_r": rifle_matrix @ right_hand @ to_rest_pose, "hand_l": rifle_matrix @ to_rest_pose}
    for joint, hand, angles in (("fingers_r", "hand_r", (-28 * finger_spread, 0, 0)),
                                ("index_r", "hand_r", (13 * trigger_pull - 10 * finger_spread + 26 * hand_reach, -30 * hand_reach, 0)),
                                ("thumb_r", "hand_r", (10 * hand_reach, -24 * hand_reach - 10 * finger_spread, 0)), ("fingers_l", "hand_l", (0, 0, 0)),
                                ("thumb_l", "hand_l", (0, 0, 0))):
        knuckle = spec[{"fingers_r": "knuckle_r", "fingers_l": "knuckle_l"}.get(joint, joint)]
        transforms[joint] = (rifle_matrix @ (right_hand if hand == "hand_r" else Matrix()) @ rotation_about(knuckle, *angles)) @ to_rest_pose
    for side in "rl":
        transforms["arm_" + side] = forearm(spec, side, transforms["hand_" + side])
    return transforms


def forearm(spec, side, hand_matrix):
    """Returns the transform of a forearm. Its elbow follows the hand only a little."""
    ready_matrix = Matrix.Translation(READY_POSE["at"])
    wrist, elbow = ready_matrix @ Vector(spec["wrist_" + side]), ready_matrix @ Vector(spec["elbow_" + side])
    moved_wrist = hand_matrix @ wrist
    moved_elbow = elbow + (moved_wrist - wrist) * .35
    return (Matrix.Translation(moved_wrist)
            @ (elbow - wrist).rotation_difference(moved_elbow - moved_wrist).to_matrix().to_4x4() @ Matrix.Translation(-wrist))


def hand_joints(spec):
    """Returns the joints. They aren't rotated, so their axes are those of the model."""
    ready_position = Vector(READY_POSE["at"])
    heads = {"root": (None, -ready_position), "weapon": ("root", (0, 0, 0)), "bolt": ("weapon", (0, 0, BORE_Z))}
    for side in "rl":
        heads["arm_" + side], heads["hand_" + side] = ("root", spec["wrist_" + side]), ("root", spec["wrist_" + side])
        heads["fingers_" + side], heads["thumb_" + side] = ("hand_" + side, spec["knuckle_" + side]), ("hand_" + side, spec["thumb_" + side])
    heads["index_r"] = ("hand_r", spec["index_r"])
    return {joint: (parent, Vector(position) + ready_position) for joint, (parent, position) in heads.items()}


def hands(spec):
    """Returns the hands. In the rest pose, the rifle is at its ready position, but not rotated."""
    parts = hand_parts(spec)
    for part in parts:
        part.points = part.points + np.array(Vector(READY_POSE["at"]))
    return jointed_model("Hands", parts, spec["colours"], hand_joints(spec),
                         {name: (frames, lambda t, arguments_at=arguments_at: hand_pose(spec, **arguments_at(t)))
                          for name, (frames, arguments_at) in HAND_CLIPS.items()}, shadow_distance=.035)


# ---------------------------------------------------------------------------------------------
# Small things
# ---------------------------------------------------------------------------------------------
CASE_RINGS = [(-.0255, .0052), (-.0255, .0060), (-.0240, .0060), (-.0236, .0050), (-.0226, .0050), (-.0220, .0060), (.0140, .0056), (.0185, .0043), (.0255, .0042)]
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
BULLET_THICKNESS = 1.45          # bullets are thicker than real ones, so that small pictures are recognisable


def bullet(spec):
    """Returns a round that points forwards. The game hides `case` in flight."""
    thickened = lambda rings: [(f, radius * BULLET_THICKNESS) for f, radius in rings]
    case = tube(thickened(CASE_RINGS), "brass", sides=10, bands={2: "brass_low", 3: "brass_low", 4: "brass_low", 6: "brass_low"}, ends=("brass_low", "brass_low"))
    primer = tube([(-.0259, .0030), (-.0250, .0030)], "bright", sides=8)
    tip = tube(thickened(spec["tip"]), "tip", sides=10, bands=spec["bands"], ends=("tip", spec["bands"].get(7, "tip")))
    return static_model([tip.with_node("projectile"), case.with_node("case"), primer.with_node("case")], spec["colours"],
           {"Round": (None, (0, 0, 0)), "projectile": ("Round", (.030, 0, 0)), "case": ("Round", (0, 0, 0))}, shadow_distance=.006)


CRATE_COLOURS = dict(wood="#b58a55", wood_low="#946d40", wood_in="#5a4129", rope="#d9c9a6")


def crate(palette):
    """Returns an open box. pictures.json puts a few bullets of one kind into it."""
    half_width, height, thickness, parts = .038, .050, .005, []
    for z in (0, .0255):
        for side in (1, -1):
            parts += [box(side * half_width - thickness / 2, side * half_width + thickness / 2,
                          z, z + .0235, half_width + thickness / 2, "wood", cut=.06)]
            parts += [box(-half_width + thickness / 2, half_width - thickness / 2, z,
                          z + .0235, thickness / 2, "wood_low", x=side * half_width, cut=.06)]
    parts += [box(f * half_width - .0045, f * half_width + .0045, 0, height + .001, .0045, "wood_low", x=x * half_width, cut=.1)
              for f in (1, -1) for x in (1, -1)]
    parts += [box(-half_width, half_width, .002, .012, half_width, "wood_in", cut=.02)]
    return static_model(parts, palette, {"Crate": (None, (0, 0, 0))}, shadow_distance=.03)


def empty_case(spec):
    return static_model([tube([(f, radius * BULLET_THICKNESS) for f, radius in CASE_RINGS + [(.0255, .0036), (.0190, .0036)]], "brass", sides=10,
        bands={2: "brass_low", 3: "brass_low", 4: "brass_low", 6: "brass_low", 7: "soot", 9: "soot"}, ends=("brass_low", "soot")),
            tube([(-.0259, .0022), (-.0250, .0022)], "soot", sides=6)], {}, {"Body": (None, (0, 0, 0))}, shadow_distance=.006)


DIE = dict(edge=.05, round=.17, pip=.165, depth=.07, colours=dict(tint="#ffffff", tint_edge="#ffffff", pip="#10222a"))
PIPS = {1: [(0, 0)], 2: [(-1, -1), (1, 1)], 3: [(-1, -1), (0, 0), (1, 1)], 4: [(-1, -1), (1, 1), (-1, 1), (1, -1)],
        5: [(-1, -1), (1, 1), (-1, 1), (1, -1), (0, 0)], 6: [(-1, -1), (1, 1), (-1, 1), (1, -1), (-1, 0), (1, 0)]}
DIE_FACES = {1: ((0, 0, 1), (1, 0, 0)), 6: ((0, 0, -1), (1, 0, 0)), 2: ((1, 0, 0), (0, 1, 0)), 5: ((-1, 0, 0), (0, 1, 0)),
             3: ((0, 1, 0), (0, 0, 1)), 4: ((0, -1, 0), (0, 0, 1))}  # face: normal and one edge, as (f, x, z)
SQRT_HALF = math.sqrt(.5)
# Quaternions x, y, z, w that turn each face up.
FACE_UP = {1: (0, 0, 0, 1), 2: (-SQRT_HALF, 0, 0, SQRT_HALF), 3: (0, 0, SQRT_HALF, SQRT_HALF),
           4: (0, 0, -SQRT_HALF, SQRT_HALF), 5: (SQRT_HALF, 0, 0, SQRT_HALF), 6: (1, 0, 0, 0)}


def die(spec):
    """Returns a die. The pips are cut into its faces, as separate shapes on them would flicker."""
    flat_half, points, tris, colours = 1 - spec["round"], [], [], []

    def add_face(corners, colour, normal, u, v):
        first_index = len(points)
        for a, b, depth in corners:
            point = normal * 1. + u * a + v * b
            core = np.clip(point, -flat_half, flat_half)
            points.append(core + (point - core) / max(np.linalg.norm(point - core), 1e-9) * spec["round"] - normal * depth)
        tris.extend([(first_index, first_index + k, first_index + k + 1) for k in range(1, len(corners) - 1)])
        colours.extend([colour] * (len(corners) - 2))

    for face, (normal, u) in DIE_FACES.items():
        normal, u = np.array(normal, float), np.array(u, float)
        v = np.cross(normal, u)
        grid_lines = (-1, -flat_half, flat_half, 1)
        for i in range(3):
            for j in range(3):
                if (i, j) != (1, 1):
                    add_face([(grid_lines[i + a], grid_lines[j + b], 0) for a, b in ((0, 0), (1, 0), (1, 1), (0, 1))], "tint_edge", normal, u, v)
        pip_centres = np.array(PIPS[face]) * .47
        face_points, edges = ([(-flat_half, -flat_half), (flat_half, -flat_half), (flat_half, flat_half), (-flat_half, flat_half)],
                              [(0, 1), (1, 2), (2, 3), (3, 0)])
        for centre in pip_centres:
            first_index = len(face_points)
            face_points += [tuple(centre + spec["pip"] * np.array((math.cos(a), math.sin(a)))) for a in np.arange(10) * math.pi / 5] + [tuple(centre)]
            edges += [(first_index + k, first_index + (k + 1) % 10) for k in range(10)]
        verts, _, faces, *_ = delaunay_2d_cdt([Vector(p) for p in face_points], edges, [], 0, 1e-6)
        for triangle in faces:
            triangle_centre = sum((np.array(verts[i]) for i in triangle)) / len(triangle)
            is_in_pip = np.linalg.norm(pip_centres - triangle_centre, axis=1).min() < spec["pip"]
            add_face([(*verts[i], spec["depth"] * (np.linalg.norm(pip_centres - np.array(verts[i]), axis=1).min() < 1e-4)) for i in triangle],
                     "pip" if is_in_pip else "tint", normal, u, v)
    glb = static_model([Part(np.array(points) * spec["edge"] / 2, tris, colours)], spec["colours"], {"Die": (None, (0, 0, 0))}, shadow_distance=.004)
    for face, up in FACE_UP.items():
        positions, rotations = zip(*(throw(t / THROW_FRAMES, spec["edge"] / 2, Quaternion((up[3], *up[:3])), face) for t in range(THROW_FRAMES + 1)))
        glb.clip(str(face), {("Die", "translation"): positions, ("Die", "rotation"): rotations})
    return glb


THROW_FRAMES = 48                # frames from the cup until the die rests
# For each bounce: start and end as shares of THROW_FRAMES, height in metres.
BOUNCES = ((0, .34, .30), (.34, .60, .11), (.60, .78, .035), (.78, .88, .010))


def throw(t, half_size, final_rotation, face):
    """Returns the die's position and rotation at time t of a throw, from 0 to 1, in the axes of glTF. The die
    tumbles in from the left and ends with `final_rotation`."""
    rest_height = half_size
    height = next((h * 4 * (t - a) / (b - a) * (1 - (t - a) / (b - a)) for a, b, h in BOUNCES if a <= t < b), 0)
    if t < .34:
        height = .26 * (1 - (t / .34) ** 2)
    remaining = (1 - min(t / .92, 1)) ** 1.8
    spin = Quaternion((.25 - .05 * face, 0, 1), math.radians(360 * 3 + 90) * remaining)
    yaw = Quaternion((0, 1, 0), math.radians(25 + 40 * face) * (1 + .6 * remaining))
    rotation = yaw @ spin @ final_rotation
    # Raises a die that stands on an edge or a corner, so that it doesn't sink into the cloth.
    half_height = max(abs((rotation @ Vector(corner)).y) for corner in ((1, 1, 1), (1, 1, -1), (1, -1, 1), (-1, 1, 1))) * half_size
    return (.30 * remaining, height + max(half_height * .93, rest_height), .05 * remaining), (rotation.x, rotation.y, rotation.z, rotation.w)


TABLE_COLOURS = dict(bark="#6b5342", bark_low="#57422f", wood="#c9a473", wood_low="#a98457",
                     cloth="#24444f", leather="#8a5a38", leather_low="#6a4228")


def dice_table(palette):
    """Returns a slice of a tree stump with a cloth-lined hollow, and the dice cup."""
    stump = pot([(-.045, .215), (-.040, .225), (-.006, .232), (.022, .226), (.026, .218), (.026, .190), (.022, .184), (.000, .180)], "bark", sides=16,
                strips=["bark", "bark_low", "bark"], bands={3: "wood", 4: "wood", 5: "wood_low", 6: "wood_low"}, ends=("bark_low", "cloth"))
    rings = [pot([(.0262, radius), (.0268, radius), (.0268, radius - .004), (.0262, radius - .004)],
                 "wood_low", sides=16, ends=(None, None)) for radius in (.212, .201)]
    cup = pot([(.000, .034), (.003, .037), (.012, .0375), (.014, .0355), (.070, .0420), (.072, .0445), (.080, .0450), (.082, .0430),
               (.082, .0385), (.010, .0320)], "leather", sides=10,
              bands={1: "leather_low", 5: "leather_low", 6: "leather_low", 8: "leather_low"}, ends=("leather_low", "leather_low"))
    return static_model([stump, *rings, cup.moved(.10, .305, -.045).with_node("Cup")], palette,
                        {"Table": (None, (0, 0, 0)), "Cup": ("Table", (.10, .305, -.045))}, shadow_distance=.06)


# ---------------------------------------------------------------------------------------------
# Chest
# ---------------------------------------------------------------------------------------------
CHEST = dict(
    half=.33, deep=.21, high=.33, wall=.030, hinge=(-.21, 0, .335), opened=112,
    colours=dict(tint="#f4f4f4", tint_top="#ffffff", tint_low="#a8a8a8", tint_in="#6c6c6c", tint_pale="#c8c8c8",
                 ink="#10222a", bone="#f6eedc", gold="#ffc93c", gold_top="#ffe9a0", gold_low="#e09a1e"))


def taper(part, height, amount=.10):
    """Makes the body slightly narrower at the bottom."""
    part.points[:, :2] *= 1 - amount * np.clip(1 - part.points[:, 2:3] / height, 0, 1)
    return part


def chest(spec):
    side, front, top, wall = spec["half"], spec["deep"], spec["high"], spec["wall"]
    body = [
        prism([(front - wall, 0), (front, 0), (front, top), (front - wall, top)], -side, side, "tint"),
        prism([(-front, 0), (-front + wall, 0), (-front + wall, top), (-front, top)], -side, side, "tint"),
        *[prism([(-front + wall, 0), (front - wall, 0), (front - wall, top), (-front + wall, top)], x, x + wall, "tint")
          for x in (-side, side - wall)],
        prism([(-front + wall, .0), (front - wall, .0), (front - wall, .03), (-front + wall, .03)], -side + wall, side - wall, "tint_in")]
    # Rim and belt.
    for z0, z1, overhang, colour in ((top - .045, top, .008, "tint_top"), (.055, .095, .006, "tint_low")):
        body += [prism([(front - .01, z0), (front + overhang, z0), (front + overhang, z1), (front - .01, z1)],
                       -side - overhang, side + overhang, colour),
                 prism([(-front - overhang, z0), (-front + .01, z0), (-front + .01, z1), (-front - overhang, z1)],
                       -side - overhang, side + overhang, colour),
                 *[prism([(-front, z0), (front, z0), (front, z1), (-front, z1)], *x, colour)
                   for x in ((-side - overhang, -side + .01), (side - .01, side + overhang))]]
    for x in (-.205, .205):                                                                       # straps
        body += [prism([(front - .01, 0), (front + .013, 0), (front + .013, top), (front - .01, top)], x - .032, x + .032, "tint_low"),
                 prism([(-front - .013, 0), (-front + .01, 0), (-front + .01, top), (-front - .013, top)], x - .032, x + .032, "tint_low")]
    body += [box(front, front + .024, .155, top - .002, .068, "ink", cut=.12), box(front + .020, front + .030, .205, .285, .036, "bone", cut=.12),
             box(front + .026, front + .033, .226, .264, .013, "ink", cut=.2)]
    rng, heap, rows, columns = np.random.default_rng(3), [], 9, 7  # gold, and coins on it
    heap_height = lambda f, x: top - .105 + .115 * max(0, 1 - (x / .34) ** 2 - (f / .23) ** 2) ** .7
    f, x = np.meshgrid(np.linspace(-front + wall, front - wall, columns), np.linspace(-side + wall, side - wall, rows))
    f[:, 1:-1] += rng.uniform(-.018, .018, (rows, columns - 2))
    x[1:-1] += rng.uniform(-.022, .022, (rows - 2, columns))
    points = [(a, b, heap_height(a, b) + rng.uniform(-.010, .010)) for a, b in zip(f.ravel(), x.ravel())]
    tris = [q for i in range(rows - 1) for j in range(columns - 1) for k in [i * columns + j]
            for q in ((k, k + 1, k + columns + 1), (k, k + columns + 1, k + columns))]
    heap.append(Part(points, tris, rng.choice(["gold", "gold", "gold_top", "gold_low"], len(tris))))
    for _ in range(14):
        x, f = rng.uniform(-.22, .22), rng.uniform(-.10, .13)
        coin = pot([(0, .027), (.008, .027)], "gold_low", sides=8, ends=("gold_low", "gold_top"))
        heap.append(coin.moved(turn=rng.uniform(-22, 22), axis=(.6, .8, 0)).moved(f, x, heap_height(f, x) + .004))
    parts = [taper(part, top) for part in body] + heap
    for part in parts:
        part.joints = [{"box": 1}] * len(part.points)
    # the lid is made of boards between an outer and an inner outline
    outer = [(-front, top + .003), (-front, top + .075), (-front + .085, top + .165),
             (front - .085, top + .165), (front, top + .075), (front, top + .003)]
    inner = [(-front + wall, top + .003), (-front + wall, top + .065), (-front + .095, top + .135),
             (front - .095, top + .135), (front - wall, top + .065), (front - wall, top + .003)]
    lid = boards(outer, inner, -side, side, ["tint", "tint", "tint_top", "tint_top", "tint"])
    lid += [prism(outer, x, x + wall, "tint") for x in (-side, side - wall)]
    lid += boards([(f * 1.002, z) for f, z in inner], [(f * .97, z - .004) for f, z in inner], -side + wall, side - wall,
                  ["tint_pale", "tint_in", "tint_in", "tint_in", "tint_pale"])
    for x in (-.205, .205):
        lid += boards(offset_outline(outer, .012), outer, x - .032, x + .032, ["tint_low"] * 5)
        lid += boards([(f * .96, z - .006) for f, z in inner], [(f * .92, z - .014) for f, z in inner], x - .028, x + .028, ["tint_low"] * 5)
    z0, z1 = top + .003, top + .040
    lid += [prism([(front - .01, z0), (front + .008, z0), (front + .008, z1), (front - .01, z1)], -side - .008, side + .008, "tint_top"),
            *[prism([(-front, z0), (front, z0), (front, z1), (-front, z1)], *x, "tint_top")
              for x in ((-side - .008, -side + .01), (side - .01, side + .008))]]
    lid += [box(front, front + .026, top + .004, top + .070, .050, "ink", cut=.15)]
    for part in lid:
        part.joints = [{"gaizi": 1}] * len(part.points)
    hinge = spec["hinge"]

    def chest_pose(turn=0, lean=0, hop=0, squash=0, lid=0):
        squash_matrix = Matrix.Diagonal((1 + squash * .5, 1 + squash * .5, 1 - squash, 1))
        box_matrix = Matrix.Translation((0, 0, hop)) @ rotation_matrix(turn, 0, lean) @ squash_matrix
        return {"box": box_matrix, "gaizi": box_matrix @ Matrix.Translation(hinge) @ rotation_matrix(0, lid) @ Matrix.Translation(-Vector(hinge))}

    def shiver(t):
        strength = math.sin(math.pi * ease(t, .45, .95)) if t > .45 else 0
        beat = math.sin(t * 2 * math.pi * 12)
        return chest_pose(lean=2.6 * strength * beat, turn=1.8 * strength * math.sin(t * 2 * math.pi * 9),
                          hop=.014 * strength * abs(beat), lid=7 * strength * abs(math.sin(t * 2 * math.pi * 6)))

    def open_up(t):
        crouch, leap = math.sin(math.pi * ease(t, 0, .36)), math.sin(math.pi * ease(t, .30, .62))
        swing_time = max(t - .52, 0)  # the lid swings past its place and settles
        overshoot = .13 * math.exp(-7 * swing_time) * math.cos(26 * swing_time) * ease(t, .42, .52) * (1 - ease(t, .8, 1))
        return chest_pose(squash=.13 * crouch - .09 * leap, hop=.045 * leap, lid=spec["opened"] * ease(t, .30, .52) * (1 + overshoot))

    def reopen(t):
        drop = ease(t, 0, .32) * (1 - ease(t, .36, .68))
        return chest_pose(squash=.10 * math.sin(math.pi * ease(t, .08, .50)) - .06 * math.sin(math.pi * ease(t, .42, .85)),
                          lid=spec["opened"] * (1 - .62 * drop) + 9 * math.sin(math.pi * ease(t, .62, 1)))

    return jointed_model("Chest", parts + lid, spec["colours"], {"root": (None, (0, 0, 0)), "box": ("root", (0, 0, 0)), "gaizi": ("box", hinge)},
            {"scroll": (120, lambda t: chest_pose(turn=360 * (t - .10 * math.sin(2 * math.pi * t)))), "DaiJi": (60, shiver), "BoxOpen": (36, open_up),
             "ZaiCiDakai": (18, reopen)}, shadow_distance=.16)


# ---------------------------------------------------------------------------------------------
# The light of an open chest: flat rays that widen from its opening, all in one upright plane. And the chest's
# shadow. The game sets their colours.
# ---------------------------------------------------------------------------------------------
CHEST_LIGHT = dict(
    wide=((-72, 5), (-49, 8), (-24, 6), (-4, 8), (22, 7), (45, 6), (70, 7)), narrow=((-60, 3), (-36, 3), (-12, 4), (9, 3), (34, 4), (58, 3)),
    far=4.5, depth=.085, shadow=(.47, .36))


def chest_light(spec):
    glb = Glb()
    glb.node("ChestLight")

    def ray(centre_angle, half_angle):
        start, end = [], []
        for a in (math.radians(centre_angle - half_angle), math.radians(centre_angle + half_angle)):
            start.append((math.tan(a) * spec["depth"], 0, 0))
            end.append((math.sin(a) * spec["far"], math.cos(a) * spec["far"], 0))
        return [(start[0], start[1], end[1]), (start[0], end[1], end[0])]

    def add_flat_mesh(name, corners):
        glb.node(name, "ChestLight", mesh=glb.mesh(name, corners, np.ones((len(corners), 3)), "tint"))

    for name in ("wide", "narrow"):
        add_flat_mesh(name.capitalize(), [t for ray_angles in spec[name] for t in ray(*ray_angles)])
    rim = [(math.cos(a) * spec["shadow"][0], 0, math.sin(a) * spec["shadow"][1]) for a in (np.arange(10) + .5) * math.pi / 5]
    add_flat_mesh("Shadow", [(rim[0], rim[k], rim[k + 1]) for k in range(1, 9)])
    return glb


# ---------------------------------------------------------------------------------------------
# The hunter's stand: a log rail round the eye
# ---------------------------------------------------------------------------------------------
STAND = dict(at=1.06, high=-.565, colours=dict(bark="#5c4a3c", bark_low="#46382e", bark_top="#6e5a48", cut="#b08f66", rope="#b5a47e",
                                               canvas="#3f5148", canvas_low="#2f3f38"))


def log(start, end, radius, ring_count=7, seed=1):
    """Returns a slightly crooked trunk between two points."""
    start, end, rng = np.array(start, float), np.array(end, float), np.random.default_rng(seed)
    rings = []
    for t in np.linspace(0, 1, ring_count):
        ring_radius = radius * (1 + rng.uniform(-.07, .07))
        rings.append((*(start + (end - start) * t + rng.uniform(-.10, .10, 3) * radius * (0 < t < 1)), ring_radius, ring_radius))
    return rod(rings, "bark", (0, 0, 1) if abs((end - start)[2]) < np.linalg.norm(end - start) * .7 else (1, 0, 0), sides=9,
               strips=["bark", "bark_top", "bark", "bark_low", "bark_low", "bark", "bark_low", "bark", "bark_top"], ends=("cut", "cut"))


def lashing(f, x, z, radius, count):
    return [tube([(i * .019 - .009, radius), (i * .019 - .004, radius + .008), (i * .019 + .004, radius + .008), (i * .019 + .009, radius)], "rope",
        sides=9).moved(turn=90).moved(f, x, z) for i in range(count)]


def stand(spec):
    f, z = spec["at"], spec["high"]
    parts = [log((f, 1.42, z), (f, -1.42, z + .01), .062, 12, 2)]
    for side in (1, -1):
        parts += [log((f + .16, 1.24 * side, z - .10), (-.35, 1.52 * side, z - .08), .054, 8, 5 + side),
            log((f + .02, 1.12 * side, z + .10), (f - .02, 1.16 * side, z - 1.1), .050, 5, 8 + side)]
        parts += lashing(f, 1.045 * side, z, .064, 3)
    parts += [log((f + .05, 1.3, z - .34), (f + .05, -1.3, z - .42), .045, 7, 12)]
    pad = rod([(f + .01, x, z + .050 + lift, half_height, .094 + extra_width) for x, lift, half_height, extra_width in
               ((.25, -.014, .020, -.030), (.235, -.004, .036, -.006), (.12, .002, .044, .002), (.0, -.006, .036, .006), (-.12, .002, .045, .002),
                   (-.235, -.004, .036, -.006), (-.25, -.014, .020, -.030))],
              "canvas", (1, 0, 0), sides=10, bands={0: "canvas_low", 5: "canvas_low"})
    parts += [pad] + [p for x in (-.17, .17) for p in lashing(f, x, z + .018, .078, 1)]
    for part in parts:       # removes triangles that can't be seen from the hunter's eye, which never moves
        corners = part.points[part.tris]
        normals = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
        is_visible = np.einsum("ij,ij->i", normals, corners[:, 0]) < .12 * np.linalg.norm(normals, axis=1)
        part.tris, part.colours = part.tris[is_visible], [colour for colour, keep in zip(part.colours, is_visible) if keep]
    return static_model(parts, spec["colours"], {"Stand": (None, (0, 0, 0))}, shadow_distance=.20)


ITEMS = {name: (rifle, spec) for name, spec in RIFLES.items()}
ITEMS.update({name: (bullet, spec) for name, spec in BULLETS.items()})
ITEMS.update(Hands=(hands, HANDS), Case=(empty_case, None), Crate=(crate, CRATE_COLOURS), Die=(die, DIE),
             DiceTable=(dice_table, TABLE_COLOURS), Chest=(chest, CHEST), ChestLight=(chest_light, CHEST_LIGHT),
             Stand=(stand, STAND))


def make_gear(name, path):
    build, spec = ITEMS[name]
    glb = build(spec)
    glb.write(path)
    return f"{glb.triangle_count()} triangles"
