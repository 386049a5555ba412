"""How the animals of species.py move: each clip is a function that returns the pose at a time.

A pose is {bone: (pitch, roll, yaw)}: degrees around the model's own x, y and z axes. Positive pitch lowers
the nose or moves a foot back, positive yaw looks left, and a roll of +90 lies on the left side. "shift" moves
the body, in metres. "blades" raises the upper bones of the forelegs, as shoulder blades do, in metres.
"""
import math

import numpy as np
from mathutils import Matrix, Vector

from glb import FPS
from looks import ramp

HIDDEN_SCALE = .001  # joint scale that hides the open wings of a standing bird

# For each foot: when it lands, as a share of the cycle. duty: the share of the cycle
# during which a foot stands.
GAITS = {
    "walk":   dict(duty=.62, hindleg_l=.00, foreleg_l=.25, hindleg_r=.50, foreleg_r=.75),
    "stalk":  dict(duty=.68, hindleg_l=.00, foreleg_l=.25, hindleg_r=.50, foreleg_r=.75),
    "trot":   dict(duty=.45, hindleg_l=.00, foreleg_l=.50, hindleg_r=.50, foreleg_r=.00),
    "fast_trot": dict(duty=.32, hindleg_l=.00, foreleg_l=.50, hindleg_r=.50, foreleg_r=.00),
    "gallop": dict(duty=.20, hindleg_l=.00, foreleg_l=.42, hindleg_r=.10, foreleg_r=.54),
    "sprint": dict(duty=.15, hindleg_l=.00, foreleg_l=.46, hindleg_r=.08, foreleg_r=.56),
}
TRUNK_BONES = ("spine", "chest", "pelvis")
LEGS = ("foreleg_l", "foreleg_r", "hindleg_l", "hindleg_r")


def pulse(t, a, b, c, d):
    """Returns a pulse that rises to 1 from a to b and falls to 0 from c to d."""
    return float(ramp(t, a, b) - ramp(t, c, d))


def pitch_of(v):
    """Returns the pitch of a (forward, up) direction, in radians."""
    return math.atan2(-v[1], v[0])


def trot_of(spec):
    """Returns the trot, which follows from the walk: slightly longer and much quicker steps. None for birds."""
    walk = spec["walk"]
    return dict(walk, style="trot", frames=round(.54 * walk["frames"]), reach=1.04 * walk["reach"], lift=1.25 * walk["lift"], head=.6 * walk.get("head", 6)) if "foreleg" in spec else None


class Mover:
    """Poses one animal. verts, weights: its skin. horns: vertices of horns and antlers, which
    mustn't sink into the ground."""

    def __init__(self, spec, tubes, bones, verts, weights, horns):
        self.spec, self.bones, self.verts, self.weights, self.horns = spec, bones, verts, weights, horns
        # Half the thickness of elbow or knee, and of wrist or hock.
        self.joint_radii = {leg: tubes[leg][[2, 4], 3] for leg in LEGS if leg in tubes}
        self.leg_joints = {leg: tubes[leg][[0, 2, 4, 6, 7], 1:3] * (-1, 1) for leg in LEGS if leg in tubes}  # (forward, up)
        self.height = tubes["torso"][5, 2] + tubes["torso"][5, 3]
        self.worst_slip = 0.0
        self.grazing_depth = None
        self.rest_poses, self.corpse_poses = {}, {}

    def rotation(self, pose, bone):
        pitch, roll, yaw = (math.radians(a) for a in pose.get(bone, (0, 0, 0)))
        return Matrix.Rotation(yaw, 4, "Z") @ Matrix.Rotation(roll, 4, "Y") @ Matrix.Rotation(pitch, 4, "X")

    def matrices(self, pose):
        """Returns a 4x4 matrix for each bone, which moves the skin from its rest pose."""
        matrices = {}
        for name, (parent, head, _) in self.bones.items():
            shift = Vector(head) + (Vector(pose.get("shift", (0, 0, 0))) if parent is None else Vector((0, 0, pose.get("blades", {}).get(name, 0))))
            scale = pose.get("wings", HIDDEN_SCALE) if name in ("wing_l_1", "wing_r_1") else 1
            matrix = Matrix.Translation(shift) @ self.rotation(pose, name) @ Matrix.Scale(scale, 4) @ Matrix.Translation(-Vector(head))
            matrices[name] = matrices[parent] @ matrix if parent else matrix
        return matrices

    def place_feet(self, pose, feet):
        """Turns the leg joints so that the ball of each foot reaches its place. feet: {leg:
        (forward, up, cannon_pitch, toe_pitch)}: metres from the rest pose, then the pitch of the cannon bone,
        which is above the ball, and of the toe, in degrees."""
        matrices = self.matrices(pose)
        for leg, (forward, up, cannon_pitch, toe_pitch) in feet.items():
            joints = self.leg_joints[leg]
            parent_matrix = matrices["chest" if leg.startswith("fore") else "pelvis"]
            hip = parent_matrix @ Vector((0, -joints[0][0], joints[0][1] + pose.get("blades", {}).get(leg + "_1", 0)))
            hip = np.array((-hip.y, hip.z))
            heading = parent_matrix.to_3x3() @ Vector((0, -1, 0))
            body_pitch = pitch_of((-heading.y, heading.z))
            cannon_pitch, toe_pitch = math.radians(cannon_pitch), math.radians(toe_pitch)
            c, s = math.cos(cannon_pitch), math.sin(cannon_pitch)
            cannon_vector = joints[3] - joints[2]
            ball = joints[3] + (forward, up)
            hock = ball - (cannon_vector[0] * c + cannon_vector[1] * s, -cannon_vector[0] * s + cannon_vector[1] * c)
            upper_length, lower_length = np.linalg.norm(joints[1] - joints[0]), np.linalg.norm(joints[2] - joints[1])
            hip_to_hock = hock - hip
            distance = np.linalg.norm(hip_to_hock)
            reachable_distance = min(max(distance, abs(upper_length - lower_length) + 1e-4), (upper_length + lower_length) * .999)
            self.worst_slip = max(self.worst_slip, abs(distance - reachable_distance))
            hip_angle = math.acos(max(-1, min(1, (upper_length * upper_length + reachable_distance * reachable_distance
                                                  - lower_length * lower_length) / (2 * upper_length * reachable_distance))))
            rest_angle = pitch_of(joints[1] - joints[0]) - pitch_of(joints[2] - joints[0])
            upper_pitch = pitch_of(hip_to_hock) + math.copysign(hip_angle, math.remainder(rest_angle, 2 * math.pi))
            knee = hip + upper_length * np.array((math.cos(upper_pitch), -math.sin(upper_pitch)))
            lower_pitch = pitch_of(hip + hip_to_hock / distance * reachable_distance - knee)
            pitches = [upper_pitch - pitch_of(joints[1] - joints[0]), lower_pitch - pitch_of(joints[2] - joints[1]), cannon_pitch, toe_pitch]
            for i, (pitch, parent_pitch) in enumerate(zip(pitches, [body_pitch] + pitches)):
                pose[f"{leg}_{i + 1}"] = (math.degrees(math.remainder(pitch - parent_pitch, 2 * math.pi)), 0, 0)
        for _ in range(2) if self.is_swaying(pose) else ():  # the feet stay in place while the body sways
            matrices = self.matrices(pose)
            for leg in feet:
                leg_top, ball = (Vector(self.bones[f"{leg}_{i}"][1]) for i in (1, 4))
                moved_ball, (pitch, roll, yaw) = matrices[leg + "_3"] @ ball, pose[leg + "_1"]
                leg_height = max((matrices[leg + "_1"] @ leg_top).z - moved_ball.z, .5 * leg_top.z)
                pose[leg + "_1"] = (pitch, roll + math.degrees((moved_ball.x - ball.x) / leg_height), yaw)
        return pose

    @staticmethod
    def is_swaying(pose):
        return pose.get("shift", (0,))[0] or any(any(pose.get(bone, (0, 0, 0))[1:]) for bone in ("body", "pelvis", "spine", "chest"))

    def stand(self, pose):
        return self.place_feet(pose, {leg: (0, 0, 0, 0) for leg in self.leg_joints})

    def vertex_heights(self, pose):
        """Returns the heights of all vertices of the skin."""
        matrices = self.matrices(pose)
        height_rows = np.array([np.array(matrices[b])[2] for b in self.bones])
        return ((self.weights @ height_rows) * np.column_stack([self.verts, np.ones(len(self.verts))])).sum(1)

    def lowest_height(self, pose, bones=None):
        """Returns the height of the lowest vertex, of all or only of those that follow the given bones."""
        heights = self.vertex_heights(pose)
        if bones:
            influence = self.weights[:, [list(self.bones).index(b) for b in bones]].sum(1)
            heights = heights[influence > .6 * influence.max()]
        return heights.min()

    # --- the clips; t runs from 0 to 1 ---------------------------------------------------------
    def gait(self, t, gait_name, gait):
        return self.place_feet(*self.stride(t, gait_name, gait))

    def stride(self, t, gait_name, gait):
        """Returns the pose without its legs, and the feet as `place_feet` takes them."""
        timing, reach, lift = GAITS[gait_name], gait["reach"], gait["lift"]
        wave = lambda cycles, phase=0: math.sin(2 * math.pi * (cycles * t - phase))
        is_leaping = gait_name in ("gallop", "sprint")
        if is_leaping:
            height, bend = self.height, gait.get("bend", 1)
            pose = {"shift": (0, 0, -.065 * height + .03 * height * wave(1, .50)), "body": (5 * wave(1, .30), 0, 0),
                    "pelvis": (-13 * bend * wave(1, .62), 0, 0), "chest": (8 * bend * wave(1, .62), 0, 0),
                    "neck_1": (8 - 8 * wave(1, .40), 0, 0), "skull": (-8, 0, 0),
                    "tail_1": ((24 + 8 * wave(1)) * self.spec.get("tail_up", 1), 0, 0), "tail_2": (10, 0, 0)}
        else:
            head_pitch, roll = gait.get("head", 6), gait.get("roll", 1.2)
            pose = {"shift": (0, 0, (-.035 + .006 * wave(2, .1)) * self.height), "spine": (0, 0, 2 * wave(1)),
                    "pelvis": (0, roll * wave(1, .30), 0), "chest": (0, -roll * wave(1, .05), 0),
                    "neck_1": (head_pitch + 2.5 * wave(2, .15), roll * wave(1, .05), -2 * wave(1)), "skull": (2 - head_pitch, 0, 0),
                    "tail_1": (0, 0, 7 * wave(1)), "tail_2": (0, 0, 6 * wave(1, .1))}
        if gait_name == "stalk":  # low, with a still head; the shoulder blades rise in turn
            x, y, z = pose["shift"]
            pose.update(shift=(x, y, z - .07 * self.height), neck_1=(head_pitch, roll * wave(1, .05), 0),
                        skull=(-.8 * head_pitch, 0, 0), tail_3=(0, 0, 9 * wave(1, .25)),
                        blades={leg + "_1": .045 * self.height * (1 + math.cos(2 * math.pi * (t - timing[leg] - .45 * timing["duty"])))
                                for leg in self.leg_joints if leg.startswith("fore")})
        feet = {}
        for leg in self.leg_joints:
            progress, duty = (t - timing[leg]) % 1, timing["duty"]
            is_foreleg = leg.startswith("fore")
            fold_pitch = (70 if is_foreleg else 45) * (1.15 if is_leaping else .8)
            if progress < duty:                              # on the ground: moves back as fast as the animal walks
                fraction = progress / duty
                feet[leg] = (reach * (.5 - fraction), 0, -14 + 40 * fraction * fraction, 22 * ramp(fraction, .7, 1))
            else:                                            # in the air: folded, then reaching forward
                fraction = (progress - duty) / (1 - duty)
                forward_fraction = float(ramp(fraction, 0, 1))
                cannon_pitch = 26 + (fold_pitch - 26) * float(ramp(fraction, 0, .35)) - (fold_pitch + 14) * float(ramp(fraction, .4, 1))
                arc = math.sin(math.pi * fraction)
                feet[leg] = (reach * (forward_fraction - .5), lift * max(arc, 0) ** 1.2, cannon_pitch, cannon_pitch * .9 * (1 - fraction) + 8 * arc)
        return self.set_ears(pose, t, back=.5 if is_leaping else 0), feet

    def fly(self, t, gait):
        """For birds: the body is level, the legs trail, the wings beat. The route sets the height."""
        beat, tilt = math.sin(2 * math.pi * t), self.spec["wings"]["tilt"]
        wing_speed = math.cos(2 * math.pi * t)  # speed of the wings: 1 = up, -1 = down; they only bend on the way up
        lower_neck, upper_neck, skull = gait["neck"]
        pose = {"wings": 1, "shift": (0, 0, -.03 * self.height * beat), "body": (tilt, 0, 0),
                "neck_1": (lower_neck, 0, 0), "neck_2": (upper_neck, 0, 0), "skull": (skull, 0, 0), "tail_1": (gait.get("tail", 0) + 4 * beat, 0, 0)}
        for side, sign in (("l", -1), ("r", 1)):
            bend = max(wing_speed, 0) * .45 * gait["flap"]
            pose[f"wing_{side}_1"] = (-7 * wing_speed, sign * (10 + gait["flap"] * beat), 0)
            pose[f"wing_{side}_2"] = (-9 * wing_speed, sign * (.45 * gait["flap"] * math.sin(2 * math.pi * t - 1.1) - bend), -sign * .7 * bend)
            for i, pitch in enumerate((30, 40, 10, 30)):
                pose[f"hindleg_{side}_{i + 1}"] = (pitch, 0, 0)
        return pose

    def idle(self, t):
        """Eight seconds of standing: the animal listens, shifts its weight with a step, nibbles at its flank and
        shakes itself."""
        breath, sway = math.sin(6 * math.pi * t), pulse(t, .20, .27, .40, .48)
        nibble, shake = pulse(t, .50, .56, .66, .72), pulse(t, .77, .80, .86, .92)
        jitter = math.sin(2 * math.pi * 34 * t)
        is_bird = "wings" in self.spec
        pose = {"shift": (.035 * self.height * sway, 0, -.004 * self.height * (1 + breath) - .01 * self.height * shake),
                "chest": (.8 * breath, 0, 0), "body": (0, 4.5 * shake * jitter, 0),
                "neck_1": (-1.5 * breath + (4 if is_bird else 12) * nibble, 0, 30 * nibble + 5 * sway),
                "neck_2": (0, -7 * shake * jitter, 34 * nibble),
                "skull": (1.2 * breath + (28 if is_bird else 14) * nibble + 3 * nibble * math.sin(2 * math.pi * 26 * t), -15 * shake * jitter,
                          40 * nibble - 14 * pulse(t, .06, .09, .16, .20)),
                "tail_1": (6 * shake, 0, 7 * math.sin(4 * math.pi * t) + 16 * shake * jitter), "tail_2": (0, 0, 9 * math.sin(4 * math.pi * t - .8))}
        if is_bird:
            pose["tail_1"] = (0, 0, 22 * shake * jitter)
        self.set_ears(pose, t, alert=pulse(t, .04, .07, .17, .22), flap=24 * shake * jitter, flicks=(.13, .35, .62))
        return self.lift_feet(pose, t, "foreleg_l", .27, .35, "hindleg_l", .31, .39)

    def set_ears(self, pose, t, alert=0.0, back=0.0, flap=0.0, flicks=()):
        """Sets the ears. alert: both turn forwards. back: both are laid back. flap: degrees by which both
        swing. flicks: times at which the left and the right one twitch in turn."""
        if "ear_l_1" not in self.bones:
            return pose
        for sign, side in ((1, "l"), (-1, "r")):
            twitch = sum(math.sin(math.pi * min(1, max(0, (t - time) / .022))) for i, time in enumerate(flicks) if (i % 2 == 0) == (sign > 0))
            pose[f"ear_{side}_1"] = (9 * alert - 48 * back - 26 * twitch, flap + sign * 22 * twitch, sign * (-10 * alert + 14 * back))
        return pose

    def lift_feet(self, pose, t, *steps):
        """Stands, but lifts the given feet for a moment. steps: leg, start, end, next leg, start, end ..."""
        feet = {leg: (0, 0, 0, 0) for leg in self.leg_joints}
        for leg, start, end in zip(steps[::3], steps[1::3], steps[2::3]):
            if leg in feet and start < t < end:
                lift = math.sin(math.pi * (t - start) / (end - start))
                feet[leg] = (.06 * self.spec["walk"]["reach"] * lift, .8 * self.spec["walk"]["lift"] * lift, 34 * lift, 30 * lift)
        return self.place_feet(pose, feet)

    def look_around(self, t):
        """First the ears turn forwards, then the head looks left and right. Hoofed animals
        stamp, the others sniff."""
        head_turn = float(ramp(t, .06, .16) - 2 * ramp(t, .42, .54) + ramp(t, .86, .97))
        alertness, is_hoofed = pulse(t, .02, .10, .84, .96), self.spec.get("hoofed")
        sniffing = 0 if is_hoofed else pulse(t, .20, .26, .36, .40) + pulse(t, .60, .66, .76, .80)
        pose = {"shift": (.018 * self.height * head_turn, 0, .004 * self.height * math.sin(4 * math.pi * t)),
                "neck_1": (-9 * alertness - 3 * sniffing, 0, 20 * head_turn), "neck_2": (0, 0, 20 * head_turn),
                "skull": (4 * alertness - 7 * sniffing + 2.2 * sniffing * math.sin(2 * math.pi * 13 * t), 3 * head_turn, 24 * head_turn),
                "tail_1": (12 * pulse(t, .28, .30, .34, .40), 0, 14 * math.sin(2 * math.pi * 5 * t) * pulse(t, .26, .30, .42, .48)), "tail_2": (0, 0, 6 * math.sin(4 * math.pi * t))}
        self.set_ears(pose, t, alert=alertness, flicks=(.33, .70, .78))
        return self.lift_feet(pose, t, *(("foreleg_r", .61, .67, "foreleg_r", .71, .76) if is_hoofed else ()))

    def grazing_pose(self, depth):
        """Returns the pose with the head down. The shoulders sink, too, or a short neck
        would curl under the chest."""
        return self.stand({"shift": (0, 0, -.09 * self.height * depth), "body": (9 * depth, 0, 0), "chest": (10 * depth, 0, 0),
                           "neck_1": (42 * depth, 0, 0), "neck_2": (16 * depth, 0, 0), "skull": (-14 * depth, 0, 0)})

    def eat(self, t):
        if self.grazing_depth is None:  # find the depth at which the nose is at the ground
            low, high, nose_height = 0.0, 1.6, self.spec.get("eat_height", .015)
            for _ in range(14):
                middle = (low + high) / 2
                low, high = (middle, high) if self.lowest_height(self.grazing_pose(middle), ["skull"]) > nose_height else (low, middle)
            self.grazing_depth = low
        pose = self.grazing_pose(self.grazing_depth * float(ramp(t, 0, .2) - ramp(t, .82, 1)))
        chew = math.sin(2 * math.pi * 8 * t) * float(ramp(t, .2, .25) - ramp(t, .75, .8))
        sideways = math.sin(4 * math.pi * t) * float(ramp(t, .2, .3) - ramp(t, .7, .8))
        pose["skull"] = (pose["skull"][0] - 2.5 * float(ramp(t, 0, .2) - ramp(t, .82, 1)) - 2.5 * chew, 0, 5 * sideways)
        pose["neck_1"] = (*pose["neck_1"][:2], 7 * sideways)
        pose["tail_1"] = (0, 0, 16 * math.sin(2 * math.pi * 6 * t) * (pulse(t, .22, .27, .36, .42) + pulse(t, .60, .64, .70, .76)))
        return self.set_ears(pose, t, flicks=(.28, .45, .52, .71))

    # --- hits that don't kill; s: seconds since the hit. Clips start abruptly, as the game fades them in ---
    def hit_standing(self, s):
        """The animal flinches and staggers, then stands tense: head up, ears back, one foot off the ground."""
        height, flinch, stagger, tension = self.height, float(1 - ramp(s, .12, .40)), pulse(s, .08, .25, .60, 1.0), pulse(s, .45, .85, 4.0, 4.6)
        rocking, breath, glance = math.sin(2 * math.pi * 1.5 * s), math.sin(2 * math.pi * 2.2 * s), pulse(s, 2.6, 2.8, 3.4, 3.8)
        pose = {"shift": (.05 * height * stagger * rocking, .06 * height * flinch,
                          -.09 * height * flinch - .035 * height * stagger - (.05 - .004 * breath) * height * tension),
                "body": (5 * stagger - 6 * flinch + 3 * tension, 5 * stagger * rocking + .5 * tension * math.sin(2 * math.pi * 9 * s), 0),
                "pelvis": (-9 * tension, 0, 0), "chest": ((1.2 * breath - 3) * tension, 0, 0),
                "neck_1": (-22 * flinch + 10 * stagger - 13 * tension, 0, 14 * flinch - 12 * glance),
                "neck_2": (-6 * flinch, 0, 10 * flinch - 12 * glance),
                "skull": (16 * flinch + 4 * stagger + 7 * tension, 8 * flinch - 5 * stagger * rocking,
                          12 * flinch - 14 * glance), "tail_1": (-8 * max(flinch, tension), 0, 0)}
        feet = {}
        # Each foot makes a quick step to keep the balance, and one back.
        for i, leg in enumerate(self.leg_joints):
            step_out, step_back = np.clip(((s - .10 - .05 * i) / .16, (s - .56 - .05 * i) / .16), 0, 1)
            lift = math.sin(math.pi * step_out) + math.sin(math.pi * step_back)
            feet[leg] = (.3 * self.spec["walk"]["reach"] * (-1) ** i * float(ramp(step_out) - ramp(step_back)),
                         .7 * self.spec["walk"]["lift"] * lift, 24 * lift, 22 * lift)
        return self.add_injury(pose, flinch, tension, feet)

    def hit_walking(self, s):
        """The animal flinches, then walks on with three legs."""
        height, walk, flinch, limp = self.height, self.spec["walk"], float(1 - ramp(s, .12, .40)), pulse(s, .25, .55, 5, 5.5)
        t = s * FPS / walk["frames"]
        pose, feet = self.stride(t % 1, walk.get("style", "walk"), walk)
        nod = math.sin(2 * math.pi * (t - .1))
        pose.update(shift=(0, 0, pose["shift"][2] - .09 * height * flinch - .02 * height * limp), body=(-6 * flinch + (2 + 3 * nod) * limp, 0, 0),
                    neck_1=(pose["neck_1"][0] - 20 * flinch - (10 + 7 * nod) * limp, 0, 12 * flinch), tail_1=(-8 * max(flinch, limp), 0, 0))
        return self.add_injury(pose, flinch, limp, feet)

    def hit_running(self, s):
        """The animal stumbles over its forelegs, then runs on."""
        reach, stumble = self.spec["walk"]["reach"], float(1 - ramp(s, .25, .67))
        pose = {"shift": (0, 0, -.2 * self.height * stumble), "body": (13 * stumble, 6 * stumble, 0),
                "neck_1": (14 - 34 * stumble, 0, 14 * stumble), "skull": (12 * stumble, 8 * stumble, 8 * stumble)}
        feet = {leg: (reach * fraction, 0, 0, 0) for leg, fraction in zip(self.leg_joints, (.2, .5, .4, -.2))}
        return self.add_injury(pose, stumble, .7 * stumble, feet)

    def add_injury(self, pose, flinch, limp, feet=()):
        """Adds to a pose what all hits share: ears, tail and wings, and a foreleg that bears no weight."""
        if "wings" in self.spec:
            pose.update(wings=HIDDEN_SCALE + .8 * flinch, wing_l_1=(0, -42 * flinch, 0), wing_r_1=(0, 42 * flinch, 0))
        elif limp and feet:
            forward, up, cannon_pitch, toe_pitch = feet["foreleg_l"]
            feet["foreleg_l"] = (forward * (1 - limp) + .1 * self.spec["walk"]["reach"] * limp,
                                 up * (1 - limp) + 1.7 * self.spec["walk"]["lift"] * limp,
                                 cannon_pitch * (1 - limp) + 58 * limp, toe_pitch * (1 - limp) + 44 * limp)
        self.raise_from_floor(pose, "tail_1", (1, 0, 0), ["tail_2", "tail_3"])
        self.raise_from_floor(pose, "neck_1", (-1, 0, 0), ["skull"])
        self.set_ears(pose, 0, back=max(flinch, limp))
        return self.place_feet(pose, feet) if feet else pose

    # --- sitting and lying: a rest is (pose, feet), feet as `place_feet` takes them -------------
    def folded_foot(self, pose, leg, is_kneeling):
        """Returns the place of a folded foot, as `place_feet` takes it, for a body that lies
        or sits in the given pose."""
        joints, (knee_radius, hock_radius) = self.leg_joints[leg], self.joint_radii[leg]
        parent_matrix = self.matrices(pose)["chest" if leg.startswith("fore") else "pelvis"]
        hip = parent_matrix @ Vector((0, -joints[0][0], joints[0][1]))
        hip, (upper_length, lower_length) = np.array((-hip.y, hip.z)), (np.linalg.norm(joints[1] - joints[0]), np.linalg.norm(joints[2] - joints[1]))
        if leg.startswith("fore"):  # elbow on the ground, forearm ahead; hoofed animals kneel
            drop = min(max(hip[1] - .8 * knee_radius, 0), .98 * upper_length)
            knee = hip + (-math.sqrt(upper_length * upper_length - drop * drop), -drop)
            hock = knee + (math.sqrt(max(lower_length * lower_length - (knee[1] - hock_radius) ** 2, 0)), hock_radius - knee[1])
            cannon_pitch = 174 if is_kneeling else 4
        else:                                                # knee ahead, hock beside the rump, foot ahead
            thigh_pitch = math.radians(28 if pose.get("body", (0,))[0] < -20 else 4)
            knee = hip + upper_length * np.array((math.cos(thigh_pitch), math.sin(thigh_pitch)))
            hock = knee + (-math.sqrt(max(lower_length * lower_length - (knee[1] - hock_radius) ** 2, 0)), hock_radius - knee[1])
            cannon_pitch = 4
        cannon_turn = math.radians(cannon_pitch) - pitch_of(joints[3] - joints[2])
        c, s, (f, z) = math.cos(cannon_turn), math.sin(cannon_turn), joints[3] - joints[2]
        ball = hock + (f * c + z * s, -f * s + z * c)
        cannon_turn = math.degrees(cannon_turn)
        return (*(ball - joints[3]), cannon_turn, cannon_turn * (.8 if is_kneeling else 0))

    def rest_pose(self, posture):
        """Returns a rest: "Stand", "Sit" or "Lie". Animals that don't sit on their haunches sit like a deer:
        on the chest, with the head up."""
        if posture not in self.rest_poses:
            if posture == "Stand":
                self.rest_poses[posture] = {}, {leg: (0, 0, 0, 0) for leg in self.leg_joints}
            else:
                is_on_haunches = posture == "Sit" and self.spec.get("sits")
                # Raises the body until its thighs don't sink into the ground.
                for floor_height in np.arange(0, .12, .015) * self.height:
                    pose = (self.haunches_pose(floor_height) if is_on_haunches
                            else self.chest_pose(floor_height, posture == "Lie" and not self.spec.get("cat")))
                    feet = {leg: (0, 0, 0, 0) if is_on_haunches and leg.startswith("fore") else self.folded_foot(pose, leg, self.spec.get("hoofed"))
                            for leg in self.leg_joints}
                    if self.lowest_height(self.place_feet(dict(pose), feet),
                                          [leg + "_1" for leg in feet if leg.startswith("hind")]) > -.02 * self.height:
                        break
                self.rest_poses[posture] = pose, feet
        return self.rest_poses[posture]

    def haunches_pose(self, floor_height):
        """Returns the pose that leans back around the shoulders until the rump touches the ground."""
        shoulder = Vector((0, *(self.leg_joints["foreleg_l"][0] * (-1, 1))))

        def leaning_pose(angle):
            pose = {"body": (-angle, 0, 0), "pelvis": (-14, 0, 0), "neck_1": (.30 * angle, 0, 0), "neck_2": (.25 * angle, 0, 0),
                    "skull": (.40 * angle, 0, 0)}
            shift = shoulder - self.matrices(pose)["chest"] @ shoulder
            return {**pose, "shift": (0, shift.y + .06 * self.height, shift.z - .01 * self.height)}

        low, high = 10.0, 75.0
        for _ in range(12):
            middle = (low + high) / 2
            low, high = (middle, high) if self.lowest_height(leaning_pose(middle), ["pelvis"]) > floor_height else (low, middle)
        return self.lay_tail(leaning_pose(low))

    def chest_pose(self, floor_height, is_asleep):
        """Returns the pose with chest and belly on the ground. is_asleep: the chin is on the ground, too."""
        pose, low, high = {}, -25.0, 45.0
        for _ in range(12):
            pose = {"body": ((low + high) / 2, 0, 0)}
            low, high = ((low, pose["body"][0]) if self.lowest_height(pose, ["chest"]) < self.lowest_height(pose, ["pelvis"])
                         else (pose["body"][0], high))
        pose["shift"] = (0, 0, floor_height - self.lowest_height(pose, TRUNK_BONES) - .015 * self.height)
        self.lay_tail(pose)
        if is_asleep:
            low, high = 0.0, 1.0
            for _ in range(12):
                middle = (low + high) / 2
                pose.update(neck_1=(62 * middle, 0, 14 * middle), neck_2=(10 * middle, 0, 12 * middle), skull=(-52 * middle, 0, 0))
                low, high = (middle, high) if self.lowest_height(pose, ["skull"]) > .01 * self.height else (low, middle)
        else:
            # Keeps a beard off the ground.
            self.raise_from_floor(pose, "neck_1", (-1, 0, 0), ["skull"], .02 * self.height, 40)
        return pose

    def lay_tail(self, pose):
        """Raises the tail out of the ground. A cat's tail lies on the ground and curves to the left."""
        if self.spec.get("cat"):
            for bone, yaw in (("tail_1", 10), ("tail_2", 42), ("tail_3", 100)):
                parent, start, end = self.bones[bone]
                parent_matrix = self.matrices(pose)[parent]
                parent_rotation, bone_vector = parent_matrix.to_3x3(), Vector(end) - Vector(start)
                drop = min(max(((parent_matrix @ Vector(start)).z - .05 * self.height) / bone_vector.length, -.5), .98)
                level_length, yaw = math.sqrt(1 - drop * drop), math.radians(yaw)
                rotation = (parent_rotation @ bone_vector).rotation_difference(
                    Vector((level_length * math.sin(yaw), level_length * math.cos(yaw), -drop))).to_matrix()
                self.rotate_bone(pose, bone, parent, rotation)
        return self.raise_from_floor(pose, "tail_1", (1, 0, 0), ["tail_2", "tail_3"])

    def rotate_bone(self, pose, bone, parent, rotation):
        """Turns a bone in the model's coordinates, whatever the rotation of its parent."""
        parent_rotation = self.matrices(pose)[parent].to_3x3().normalized()
        pose[bone] = tuple(math.degrees(a) for a in (parent_rotation.inverted() @ rotation @ parent_rotation).to_euler("XYZ"))

    def raise_from_floor(self, pose, bone, axis, followers, floor=0.0, max_angle=170):
        """Turns a bone in one direction, no farther than needed, until the bones that
        follow it are above the floor."""
        start_angles = pose.get(bone, (0, 0, 0))

        def is_clear_at(angle):
            pose[bone] = tuple(np.add(start_angles, np.multiply(axis, angle)))
            return self.lowest_height(pose, followers) >= floor

        if not is_clear_at(0):
            low, high = 0.0, next((a for a in range(8, max_angle, 8) if is_clear_at(a)), max_angle)
            for _ in range(7):
                middle = (low + high) / 2
                low, high = (low, middle) if is_clear_at(middle) else (middle, high)
            is_clear_at(high)
        return pose

    def blended_rest(self, start, end, fraction, chest_pitch=0.0):
        """Returns a pose between two rests. fraction: 0 to 1. chest_pitch: degrees by which the chest
        goes down before the rump."""
        (a, feet_a), (b, feet_b) = self.rest_pose(start), self.rest_pose(end)
        mix = lambda p, q: tuple(x + (y - x) * fraction for x, y in zip(p, q))
        no_turn = (0, 0, 0)
        pose = {bone: mix(a.get(bone, no_turn), b.get(bone, no_turn)) for bone in {**a, **b}}
        pose["body"] = (pose.get("body", no_turn)[0] + chest_pitch * math.sin(math.pi * fraction), 0, 0)
        self.raise_from_floor(pose, "tail_1", (1, 0, 0), ["tail_2", "tail_3"])
        return self.place_feet(pose, {leg: mix(feet_a[leg], feet_b[leg]) for leg in self.leg_joints})

    def transition(self, start, end):
        """Returns the clip from one rest to another. Hoofed animals lie down chest first and get up rump
        first; the others the other way round."""
        chest_pitch = 9 if self.spec.get("hoofed") else -9
        return lambda t: self.blended_rest(start, end, float(ramp(t, .04, .96)), chest_pitch if "Stand" in (start, end) else 0)

    def resting_idle(self, posture):
        def pose_at(t):
            breath, liveliness = math.sin(4 * math.pi * t), .35 if posture == "Lie" else 1
            head_turn = liveliness * float(ramp(t, .10, .22) - 2 * ramp(t, .42, .58) + ramp(t, .80, .92))
            pose = self.blended_rest(posture, posture, 0)
            for bone, extra in dict(chest=(.8 * breath, 0, 0), neck_1=(-1.2 * breath, 0, 16 * head_turn),
                                    neck_2=(0, 0, 14 * head_turn), skull=(.6 * breath, 0, 16 * head_turn)).items():
                pose[bone] = tuple(np.add(pose.get(bone, (0, 0, 0)), extra))
            return self.set_ears(pose, t, alert=abs(head_turn), flicks=(.06, .30, .34, .66, .88))
        return pose_at

    def howl(self, t):
        head_lift, breath = pulse(t, .03, .14, .62, .76), math.sin(2 * math.pi * 9 * t)
        pose = self.blended_rest("Sit", "Sit", 0)
        for bone, extra in dict(chest=(-4, 0, 0), neck_1=(-20, 0, 0), neck_2=(-16, 0, 0), skull=(-26 + .8 * breath, 0, 0)).items():
            pose[bone] = tuple(np.add(pose.get(bone, (0, 0, 0)), np.multiply(extra, head_lift)))
        return self.set_ears(pose, t, back=.8 * head_lift, flicks=(.85, .93))

    def hit_resting(self, posture):
        def pose_at(s):
            flinch, tension, breath = float(1 - ramp(s, .12, .45)), pulse(s, .30, .60, 4.0, 4.6), math.sin(2 * math.pi * 2.2 * s)
            pose = self.blended_rest(posture, posture, 0)
            for bone, extra in dict(chest=(1.2 * breath * tension, 0, 0), neck_1=(-22 * flinch - 14 * tension, 0, 14 * flinch), neck_2=(-10 * flinch - 6 * tension, 0, 10 * flinch),
                                    skull=(14 * flinch + 12 * tension, 8 * flinch, 12 * flinch)).items():
                pose[bone] = tuple(np.add(pose.get(bone, (0, 0, 0)), extra))
            return self.add_injury(pose, flinch, tension)
        return pose_at

    # --- death -------------------------------------------------------------------------------
    def corpse_pose(self, side):
        """Returns the pose of a dead animal on its side, with legs, head and tail on the ground.
        side: 1 = left, -1 = right."""
        if "wings" in self.spec:
            return self.fallen_bird(side)
        neck_rise = math.degrees(-pitch_of(np.subtract(self.bones["skull"][1], self.bones["neck_1"][1])[1:] * (-1, 1)))
        pose = {"body": (0, 80 * side, 0), "neck_1": (max(0, neck_rise - 6), 0, 0), "skull": (-14, 0, 0)}
        for leg in self.leg_joints:
            is_foreleg, is_below = leg.startswith("fore"), leg.endswith("l" if side > 0 else "r")
            for i, pitch in enumerate(((-58, 6, 16, 20) if is_below else (-24, -10, 40, 24)) if is_foreleg
                                      else ((42, 6, -10, 20) if is_below else (12, 16, 6, 16))):
                pose[f"{leg}_{i + 1}"] = (pitch, 0, 0)
        pose["shift"] = (0, 0, -self.lowest_height(pose, TRUNK_BONES) - .02 * self.height)
        for leg in self.leg_joints:
            self.lay_on_floor(pose, leg + "_1", (0, side, 0), [f"{leg}_{i}" for i in (2, 3, 4)])
        self.lay_on_floor(pose, "tail_1", (0, 0, side), ["tail_2", "tail_3"])
        for angle in range(0, 80, 4):  # turns the head until it is low, as horns and antlers can hold it up
            pose["neck_2"], pose["skull"] = (0, -.4 * side * angle, 0), (-14, -.6 * side * angle, 0)
            self.lay_on_floor(pose, "neck_1", (0, 0, -side), ["neck_2", "skull"])
            if self.lowest_height(pose, ["skull"]) < .04 * self.height:
                break
        return pose

    def lay_on_floor(self, pose, bone, axis, followers):
        """Turns a bone in one direction, or back, until the bones that follow it lie on the ground."""
        start_angles, low, high = pose.get(bone, (0, 0, 0)), -40.0, 80.0
        for _ in range(12):
            middle = (low + high) / 2
            pose[bone] = tuple(np.add(start_angles, np.multiply(axis, middle)))
            lowest = self.lowest_height(pose, followers)
            if "skull" in followers and len(self.horns):
                skull_matrix = np.array(self.matrices(pose)["skull"])
                lowest = min(lowest, (self.horns @ skull_matrix[2, :3] + skull_matrix[2, 3]).min() + .02 * self.height)
            low, high = (middle, high) if lowest < -.01 * self.height else (low, middle)

    def fallen_bird(self, side):
        """Returns the pose of a dead bird on its breast. Its limp wings hang from the shoulders to the
        ground and lie along it."""
        lower_neck, upper_neck, skull = self.spec["run"]["neck"]
        tilt = self.spec["wings"]["tilt"]
        pose = {"body": (tilt, 10 * side, 14 * side), "neck_1": (lower_neck, 0, 0), "neck_2": (upper_neck, 0, 14 * side),
                "skull": (skull + 14, 0, 10 * side), "wings": .85}
        for leg in self.leg_joints:
            for i, pitch in enumerate((44 - .9 * tilt, 40, 10, 30)):
                pose[f"{leg}_{i + 1}"] = (pitch, 0, 0)
        pose["shift"] = (0, 0, -self.lowest_height(pose, TRUNK_BONES) - .01 * self.height)
        self.lay_on_floor(pose, "neck_1", (-1, 0, 0), ["skull"])
        for wing_side, sign in (("l", 1), ("r", -1)):
            root = self.matrices(pose)["chest"] @ Vector(self.bones[f"wing_{wing_side}_1"][1])
            hang_angle = math.degrees(math.asin(min(.9, max(0, root.z / self.spec["wings"]["wrist"]))))
            hang_rotation, lie_rotation = (self.rotation({"wing": (0, roll - 10 * side, sign * yaw)}, "wing").to_3x3()
                                           for roll, yaw in ((sign * hang_angle, 20), (0, 40)))
            self.rotate_bone(pose, f"wing_{wing_side}_1", "chest", hang_rotation)
            self.rotate_bone(pose, f"wing_{wing_side}_2", f"wing_{wing_side}_1", lie_rotation @ hang_rotation.inverted())
        return pose

    def fall_seconds(self, posture):
        """Returns the seconds from the hit until the trunk is on the ground, in free fall."""
        return max(.28, .06 + math.sqrt(2 * (.5 if posture == "Stand" else .3) * self.height / 9.81))

    def death(self, s, side, is_hind_first, posture):
        """Returns the pose s seconds after the deadly hit. The animal flinches, the legs give way
        (is_hind_first: the hind legs first), the trunk drops and rolls onto its side, and legs and head
        follow. Then nothing moves."""
        if side not in self.corpse_poses:
            self.corpse_poses[side] = self.corpse_pose(side)
        final_pose, fall_time, no_turn, height = self.corpse_poses[side], self.fall_seconds(posture), (0, 0, 0), self.height
        progress = min(1, s / fall_time)
        flinch = float(1 - ramp(s, .06, .20))
        roll_fraction = max(0, (progress - .30) / .70) ** 2
        leg_fraction = min(1, max(0, (s - .45 * fall_time) / (.55 * fall_time + .06))) ** 2  # the legs follow the trunk
        head_lift = progress ** 2 * (1 - min(1, max(0, s - .8 * fall_time) / (.2 * fall_time + .10)) ** 2)  # the head falls last
        if posture == "Stand":
            falling_pose = self.blended_rest(posture, "Lie", min(1, .12 + 1.1 * progress ** 2), -14 if is_hind_first else 16)
            falling_pose.update(dict.fromkeys(("neck_1", "neck_2", "skull"), no_turn))
        else:
            falling_pose = self.blended_rest(posture, posture, 0)
        falling_pose.update(dict.fromkeys(("tail_1", "tail_2", "tail_3"), no_turn))
        mix = lambda bone, fraction: tuple(start + (end - start) * fraction
                                           for start, end in zip(falling_pose.get(bone, no_turn), final_pose.get(bone, no_turn)))
        pose = {bone: mix(bone, leg_fraction if "leg" in bone else roll_fraction) for bone in self.bones}
        pose["neck_1"] = tuple(np.add(pose["neck_1"], (-20 * flinch, 0, -side * (10 * flinch + 34 * head_lift))))
        pose["skull"] = tuple(np.add(pose["skull"], (12 * flinch, 0, -side * 16 * head_lift)))
        if "wings" in self.spec:
            pose["wings"] = final_pose["wings"]
        pose["shift"] = np.subtract(mix("shift", roll_fraction), (0, .10 * height * progress, 0))
        pose["shift"] = tuple(pose["shift"] + (0, 0, max(0, -.02 * height - self.lowest_height(pose, TRUNK_BONES))))
        for leg in self.leg_joints if roll_fraction else ():
            self.raise_from_floor(pose, leg + "_1", (0, side, 0), [f"{leg}_{i}" for i in (2, 3, 4)], -.015 * height, 90)
        roll = math.radians(pose["body"][1])
        # Axis that raises the tail; the neck needs the opposite one.
        tail_axis = np.array((math.cos(roll), 0, math.sin(roll)))
        self.raise_from_floor(pose, "tail_1", tail_axis, ["tail_2", "tail_3"], -.02 * height)
        self.raise_from_floor(pose, "neck_1", -tail_axis, ["skull"], -.012 * height, 100)
        return self.set_ears(pose, 0, back=.6)

    def clips(self):
        """Returns name: (frames, function that returns the pose at t, from 0 to 1). Hits,
        deaths and changes such as StandToSit don't loop."""
        walk, run = self.spec["walk"], self.spec["run"]
        trot = trot_of(self.spec)

        def timed_clip(seconds, pose_at):
            frames = math.ceil(seconds * FPS)
            return frames, lambda t: pose_at(t * frames / FPS)

        return {
            "Idle": (240, self.idle),
            "Walk": (walk["frames"], lambda t: self.gait(t, walk.get("style", "walk"), walk)),
            **({"Trot": (trot["frames"], lambda t: self.gait(t, "trot", trot))} if trot else {}),
            "Run": (run["frames"], lambda t: self.fly(t, run) if run["style"] == "fly" else self.gait(t, run["style"], run)),
            "Eat": (150, self.eat),
            "LookAround": (120, self.look_around),
            **({"Howl": (150, self.howl)} if self.spec.get("howls") else {}),
            "HitStand": timed_clip(4.6, self.hit_standing), "HitWalk": timed_clip(5.5, self.hit_walking), "HitRun": timed_clip(.67, self.hit_running),
            **{"Hit" + name: timed_clip(4.6, self.hit_resting(name)) for name in ("Sit", "Lie")},
            **{"Death" + name + suffix: timed_clip(self.fall_seconds(posture) + .2, lambda s, name=name, posture=posture,
                                                   side=side: self.death(s, side, name == "Tail", posture))
               for name, posture in (("Head", "Stand"), ("Tail", "Stand"), ("Sit", "Sit"), ("Lie", "Lie"))
               for suffix, side in (("", 1), ("Right", -1))},
            **{f"{a}To{b}": (36, self.transition(a, b)) for a in ("Stand", "Sit", "Lie") for b in ("Stand", "Sit", "Lie") if a != b},
            **{name + "Idle": (150, self.resting_idle(name)) for name in ("Sit", "Lie")},
        }
