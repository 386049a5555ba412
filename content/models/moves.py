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

HIDDEN = .001    # joint scale that hides the open wings of a standing bird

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
TRUNK = ("spine", "chest", "pelvis")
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
        self.pads = {leg: tubes[leg][[2, 4], 3] for leg in LEGS if leg in tubes}
        self.joints = {leg: tubes[leg][[0, 2, 4, 6, 7], 1:3] * (-1, 1) for leg in LEGS if leg in tubes}   # (forward, up)
        self.height = tubes["torso"][5, 2] + tubes["torso"][5, 3]
        self.worst_slip = 0.0
        self.eat_depth = None
        self.rests, self.corpses = {}, {}

    def turn(self, pose, bone):
        p, r, y = (math.radians(a) for a in pose.get(bone, (0, 0, 0)))
        return Matrix.Rotation(y, 4, "Z") @ Matrix.Rotation(r, 4, "Y") @ Matrix.Rotation(p, 4, "X")

    def matrices(self, pose):
        """Returns a 4x4 matrix for each bone, which moves the skin from its rest pose."""
        out = {}
        for name, (parent, head, _) in self.bones.items():
            shift = Vector(head) + (Vector(pose.get("shift", (0, 0, 0))) if parent is None else Vector((0, 0, pose.get("blades", {}).get(name, 0))))
            size = pose.get("wings", HIDDEN) if name in ("wing_l_1", "wing_r_1") else 1
            m = Matrix.Translation(shift) @ self.turn(pose, name) @ Matrix.Scale(size, 4) @ Matrix.Translation(-Vector(head))
            out[name] = out[parent] @ m if parent else m
        return out

    def plant(self, pose, feet):
        """Turns the leg joints so that the ball of each foot reaches its place. feet: {leg:
        (forward, up, cannon, toe)}: metres from the rest pose, then the pitch of the cannon bone,
        which is above the ball, and of the toe, in degrees."""
        moved = self.matrices(pose)
        for leg, (forward, up, cannon, toe) in feet.items():
            j = self.joints[leg]
            m = moved["chest" if leg.startswith("fore") else "pelvis"]
            hip = m @ Vector((0, -j[0][0], j[0][1] + pose.get("blades", {}).get(leg + "_1", 0)))
            hip = np.array((-hip.y, hip.z))
            ahead = m.to_3x3() @ Vector((0, -1, 0))
            lean = pitch_of((-ahead.y, ahead.z))
            cannon, toe = math.radians(cannon), math.radians(toe)
            c, s = math.cos(cannon), math.sin(cannon)
            low = j[3] - j[2]
            ball = j[3] + (forward, up)
            hock = ball - (low[0] * c + low[1] * s, -low[0] * s + low[1] * c)
            a, b = np.linalg.norm(j[1] - j[0]), np.linalg.norm(j[2] - j[1])
            way = hock - hip
            far = np.linalg.norm(way)
            near = min(max(far, abs(a - b) + 1e-4), (a + b) * .999)
            self.worst_slip = max(self.worst_slip, abs(far - near))
            bend = math.acos(max(-1, min(1, (a * a + near * near - b * b) / (2 * a * near))))
            rest = pitch_of(j[1] - j[0]) - pitch_of(j[2] - j[0])
            upper = pitch_of(way) + math.copysign(bend, math.remainder(rest, 2 * math.pi))
            knee = hip + a * np.array((math.cos(upper), -math.sin(upper)))
            lower = pitch_of(hip + way / far * near - knee)
            turns = [upper - pitch_of(j[1] - j[0]), lower - pitch_of(j[2] - j[1]), cannon, toe]
            for i, (now, before) in enumerate(zip(turns, [lean] + turns)):
                pose[f"{leg}_{i + 1}"] = (math.degrees(math.remainder(now - before, 2 * math.pi)), 0, 0)
        for _ in range(2) if self.sways(pose) else ():       # the feet stay in place while the body sways
            moved = self.matrices(pose)
            for leg in feet:
                top, ball = (Vector(self.bones[f"{leg}_{i}"][1]) for i in (1, 4))
                now, (p, r, y) = moved[leg + "_3"] @ ball, pose[leg + "_1"]
                drop = max((moved[leg + "_1"] @ top).z - now.z, .5 * top.z)
                pose[leg + "_1"] = (p, r + math.degrees((now.x - ball.x) / drop), y)
        return pose

    @staticmethod
    def sways(pose):
        return pose.get("shift", (0,))[0] or any(any(pose.get(bone, (0, 0, 0))[1:]) for bone in ("body", "pelvis", "spine", "chest"))

    def stand(self, pose):
        return self.plant(pose, {leg: (0, 0, 0, 0) for leg in self.joints})

    def heights(self, pose):
        """Returns the heights of all vertices of the skin."""
        m = self.matrices(pose)
        rows = np.array([np.array(m[b])[2] for b in self.bones])
        return ((self.weights @ rows) * np.column_stack([self.verts, np.ones(len(self.verts))])).sum(1)

    def lowest(self, pose, bones=None):
        """Returns the height of the lowest vertex, of all or only of those that follow the given bones."""
        z = self.heights(pose)
        if bones:
            follows = self.weights[:, [list(self.bones).index(b) for b in bones]].sum(1)
            z = z[follows > .6 * follows.max()]
        return z.min()

    # --- the clips; t runs from 0 to 1 ---------------------------------------------------------
    def gait(self, t, kind, move):
        return self.plant(*self.stride(t, kind, move))

    def stride(self, t, kind, move):
        """Returns the pose without its legs, and the feet as `plant` takes them."""
        g, reach, lift = GAITS[kind], move["reach"], move["lift"]
        wave = lambda turns, at=0: math.sin(2 * math.pi * (turns * t - at))
        leaps = kind in ("gallop", "sprint")
        if leaps:
            h, bend = self.height, move.get("bend", 1)
            pose = {"shift": (0, 0, -.065 * h + .03 * h * wave(1, .50)), "body": (5 * wave(1, .30), 0, 0),
                    "pelvis": (-13 * bend * wave(1, .62), 0, 0), "chest": (8 * bend * wave(1, .62), 0, 0),
                    "neck_1": (8 - 8 * wave(1, .40), 0, 0), "skull": (-8, 0, 0),
                    "tail_1": ((24 + 8 * wave(1)) * self.spec.get("tail_up", 1), 0, 0), "tail_2": (10, 0, 0)}
        else:
            low, roll = move.get("head", 6), move.get("roll", 1.2)
            pose = {"shift": (0, 0, (-.035 + .006 * wave(2, .1)) * self.height), "spine": (0, 0, 2 * wave(1)),
                    "pelvis": (0, roll * wave(1, .30), 0), "chest": (0, -roll * wave(1, .05), 0),
                    "neck_1": (low + 2.5 * wave(2, .15), roll * wave(1, .05), -2 * wave(1)), "skull": (2 - low, 0, 0),
                    "tail_1": (0, 0, 7 * wave(1)), "tail_2": (0, 0, 6 * wave(1, .1))}
        if kind == "stalk":  # low, with a still head; the shoulder blades rise in turn
            x, y, z = pose["shift"]
            pose.update(shift=(x, y, z - .07 * self.height), neck_1=(low, roll * wave(1, .05), 0), skull=(-.8 * low, 0, 0), tail_3=(0, 0, 9 * wave(1, .25)),
                        blades={leg + "_1": .045 * self.height * (1 + math.cos(2 * math.pi * (t - g[leg] - .45 * g["duty"]))) for leg in self.joints if leg.startswith("fore")})
        feet = {}
        for leg in self.joints:
            p, duty = (t - g[leg]) % 1, g["duty"]
            fore = leg.startswith("fore")
            fold = (70 if fore else 45) * (1.15 if leaps else .8)
            if p < duty:                                     # on the ground: moves back as fast as the animal walks
                s = p / duty
                feet[leg] = (reach * (.5 - s), 0, -14 + 40 * s * s, 22 * ramp(s, .7, 1))
            else:                                            # in the air: folded, then reaching forward
                s = (p - duty) / (1 - duty)
                ease = float(ramp(s, 0, 1))
                cannon = 26 + (fold - 26) * float(ramp(s, 0, .35)) - (fold + 14) * float(ramp(s, .4, 1))
                hump = math.sin(math.pi * s)
                feet[leg] = (reach * (ease - .5), lift * max(hump, 0) ** 1.2, cannon, cannon * .9 * (1 - s) + 8 * hump)
        return self.ears(pose, t, back=.5 if leaps else 0), feet

    def fly(self, t, move):
        """For birds: the body is level, the legs trail, the wings beat. The route sets the height."""
        beat, tilt = math.sin(2 * math.pi * t), self.spec["wings"]["tilt"]
        rise = math.cos(2 * math.pi * t)  # speed of the wings: 1 = up, -1 = down; they only bend on the way up
        low, middle, head = move["neck"]
        pose = {"wings": 1, "shift": (0, 0, -.03 * self.height * beat), "body": (tilt, 0, 0),
                "neck_1": (low, 0, 0), "neck_2": (middle, 0, 0), "skull": (head, 0, 0), "tail_1": (move.get("tail", 0) + 4 * beat, 0, 0)}
        for side, sign in (("l", -1), ("r", 1)):
            bend = max(rise, 0) * .45 * move["flap"]
            pose[f"wing_{side}_1"] = (-7 * rise, sign * (10 + move["flap"] * beat), 0)
            pose[f"wing_{side}_2"] = (-9 * rise, sign * (.45 * move["flap"] * math.sin(2 * math.pi * t - 1.1) - bend), -sign * .7 * bend)
            for i, a in enumerate((30, 40, 10, 30)):
                pose[f"hindleg_{side}_{i + 1}"] = (a, 0, 0)
        return pose

    def idle(self, t):
        """Eight seconds of standing: the animal listens, shifts its weight with a step, nibbles at its flank and
        shakes itself."""
        breath, sway = math.sin(6 * math.pi * t), pulse(t, .20, .27, .40, .48)
        nibble, shake = pulse(t, .50, .56, .66, .72), pulse(t, .77, .80, .86, .92)
        busy = math.sin(2 * math.pi * 34 * t)
        bird = "wings" in self.spec
        pose = {"shift": (.035 * self.height * sway, 0, -.004 * self.height * (1 + breath) - .01 * self.height * shake),
                "chest": (.8 * breath, 0, 0), "body": (0, 4.5 * shake * busy, 0),
                "neck_1": (-1.5 * breath + (4 if bird else 12) * nibble, 0, 30 * nibble + 5 * sway),
                "neck_2": (0, -7 * shake * busy, 34 * nibble),
                "skull": (1.2 * breath + (28 if bird else 14) * nibble + 3 * nibble * math.sin(2 * math.pi * 26 * t), -15 * shake * busy,
                          40 * nibble - 14 * pulse(t, .06, .09, .16, .20)),
                "tail_1": (6 * shake, 0, 7 * math.sin(4 * math.pi * t) + 16 * shake * busy), "tail_2": (0, 0, 9 * math.sin(4 * math.pi * t - .8))}
        if bird:
            pose["tail_1"] = (0, 0, 22 * shake * busy)
        self.ears(pose, t, alert=pulse(t, .04, .07, .17, .22), flap=24 * shake * busy, flicks=(.13, .35, .62))
        return self.step(pose, t, "foreleg_l", .27, .35, "hindleg_l", .31, .39)

    def ears(self, pose, t, alert=0.0, back=0.0, flap=0.0, flicks=()):
        """Sets the ears. alert: both turn forwards. back: both are laid back. flap: degrees by which both
        swing. flicks: times at which the left and the right one twitch in turn."""
        if "ear_l_1" not in self.bones:
            return pose
        for sign, which in ((1, "l"), (-1, "r")):
            twitch = sum(math.sin(math.pi * min(1, max(0, (t - at) / .022))) for i, at in enumerate(flicks) if (i % 2 == 0) == (sign > 0))
            pose[f"ear_{which}_1"] = (9 * alert - 48 * back - 26 * twitch, flap + sign * 22 * twitch, sign * (-10 * alert + 14 * back))
        return pose

    def step(self, pose, t, *steps):
        """Stands, but lifts the given feet for a moment. steps: leg, start, end, next leg, start, end ..."""
        feet = {leg: (0, 0, 0, 0) for leg in self.joints}
        for leg, start, end in zip(steps[::3], steps[1::3], steps[2::3]):
            if leg in feet and start < t < end:
                up = math.sin(math.pi * (t - start) / (end - start))
                feet[leg] = (.06 * self.spec["walk"]["reach"] * up, .8 * self.spec["walk"]["lift"] * up, 34 * up, 30 * up)
        return self.plant(pose, feet)

    def look_around(self, t):
        """First the ears turn forwards, then the head looks left and right. Hoofed animals
        stamp, the others sniff."""
        turn = float(ramp(t, .06, .16) - 2 * ramp(t, .42, .54) + ramp(t, .86, .97))
        up, hoofed = pulse(t, .02, .10, .84, .96), self.spec.get("hoofed")
        scent = 0 if hoofed else pulse(t, .20, .26, .36, .40) + pulse(t, .60, .66, .76, .80)
        pose = {"shift": (.018 * self.height * turn, 0, .004 * self.height * math.sin(4 * math.pi * t)),
                "neck_1": (-9 * up - 3 * scent, 0, 20 * turn), "neck_2": (0, 0, 20 * turn),
                "skull": (4 * up - 7 * scent + 2.2 * scent * math.sin(2 * math.pi * 13 * t), 3 * turn, 24 * turn),
                "tail_1": (12 * pulse(t, .28, .30, .34, .40), 0, 14 * math.sin(2 * math.pi * 5 * t) * pulse(t, .26, .30, .42, .48)), "tail_2": (0, 0, 6 * math.sin(4 * math.pi * t))}
        self.ears(pose, t, alert=up, flicks=(.33, .70, .78))
        return self.step(pose, t, *(("foreleg_r", .61, .67, "foreleg_r", .71, .76) if hoofed else ()))

    def grazing(self, depth):
        """Returns the pose with the head down. The shoulders sink, too, or a short neck
        would curl under the chest."""
        return self.stand({"shift": (0, 0, -.09 * self.height * depth), "body": (9 * depth, 0, 0), "chest": (10 * depth, 0, 0),
                           "neck_1": (42 * depth, 0, 0), "neck_2": (16 * depth, 0, 0), "skull": (-14 * depth, 0, 0)})

    def eat(self, t):
        if self.eat_depth is None:  # find the depth at which the nose is at the ground
            lo, hi, wanted = 0.0, 1.6, self.spec.get("eat_height", .015)
            for _ in range(14):
                mid = (lo + hi) / 2
                lo, hi = (mid, hi) if self.lowest(self.grazing(mid), ["skull"]) > wanted else (lo, mid)
            self.eat_depth = lo
        pose = self.grazing(self.eat_depth * float(ramp(t, 0, .2) - ramp(t, .82, 1)))
        chew = math.sin(2 * math.pi * 8 * t) * float(ramp(t, .2, .25) - ramp(t, .75, .8))
        search = math.sin(4 * math.pi * t) * float(ramp(t, .2, .3) - ramp(t, .7, .8))
        pose["skull"] = (pose["skull"][0] - 2.5 * float(ramp(t, 0, .2) - ramp(t, .82, 1)) - 2.5 * chew, 0, 5 * search)
        pose["neck_1"] = (*pose["neck_1"][:2], 7 * search)
        pose["tail_1"] = (0, 0, 16 * math.sin(2 * math.pi * 6 * t) * (pulse(t, .22, .27, .36, .42) + pulse(t, .60, .64, .70, .76)))
        return self.ears(pose, t, flicks=(.28, .45, .52, .71))

    # --- hits that don't kill; s: seconds since the hit. Clips start abruptly, as the game fades them in ---
    def hit_standing(self, s):
        """The animal flinches and staggers, then stands tense: head up, ears back, one foot off the ground."""
        h, start, stagger, tense = self.height, float(1 - ramp(s, .12, .40)), pulse(s, .08, .25, .60, 1.0), pulse(s, .45, .85, 4.0, 4.6)
        rock, breath, look = math.sin(2 * math.pi * 1.5 * s), math.sin(2 * math.pi * 2.2 * s), pulse(s, 2.6, 2.8, 3.4, 3.8)
        pose = {"shift": (.05 * h * stagger * rock, .06 * h * start, -.09 * h * start - .035 * h * stagger - (.05 - .004 * breath) * h * tense),
                "body": (5 * stagger - 6 * start + 3 * tense, 5 * stagger * rock + .5 * tense * math.sin(2 * math.pi * 9 * s), 0),
                "pelvis": (-9 * tense, 0, 0), "chest": ((1.2 * breath - 3) * tense, 0, 0),
                "neck_1": (-22 * start + 10 * stagger - 13 * tense, 0, 14 * start - 12 * look), "neck_2": (-6 * start, 0, 10 * start - 12 * look),
                "skull": (16 * start + 4 * stagger + 7 * tense, 8 * start - 5 * stagger * rock, 12 * start - 14 * look), "tail_1": (-8 * max(start, tense), 0, 0)}
        feet = {}
        # Each foot makes a quick step to keep the balance, and one back.
        for i, leg in enumerate(self.joints):
            out, back = np.clip(((s - .10 - .05 * i) / .16, (s - .56 - .05 * i) / .16), 0, 1)
            up = math.sin(math.pi * out) + math.sin(math.pi * back)
            feet[leg] = (.3 * self.spec["walk"]["reach"] * (-1) ** i * float(ramp(out) - ramp(back)), .7 * self.spec["walk"]["lift"] * up, 24 * up, 22 * up)
        return self.hurt(pose, start, tense, feet)

    def hit_walking(self, s):
        """The animal flinches, then walks on with three legs."""
        h, walk, start, lame = self.height, self.spec["walk"], float(1 - ramp(s, .12, .40)), pulse(s, .25, .55, 5, 5.5)
        t = s * FPS / walk["frames"]
        pose, feet = self.stride(t % 1, walk.get("style", "walk"), walk)
        nod = math.sin(2 * math.pi * (t - .1))
        pose.update(shift=(0, 0, pose["shift"][2] - .09 * h * start - .02 * h * lame), body=(-6 * start + (2 + 3 * nod) * lame, 0, 0),
                    neck_1=(pose["neck_1"][0] - 20 * start - (10 + 7 * nod) * lame, 0, 12 * start), tail_1=(-8 * max(start, lame), 0, 0))
        return self.hurt(pose, start, lame, feet)

    def hit_running(self, s):
        """The animal stumbles over its forelegs, then runs on."""
        reach, dip = self.spec["walk"]["reach"], float(1 - ramp(s, .25, .67))
        pose = {"shift": (0, 0, -.2 * self.height * dip), "body": (13 * dip, 6 * dip, 0), "neck_1": (14 - 34 * dip, 0, 14 * dip), "skull": (12 * dip, 8 * dip, 8 * dip)}
        feet = {leg: (reach * ahead, 0, 0, 0) for leg, ahead in zip(self.joints, (.2, .5, .4, -.2))}
        return self.hurt(pose, dip, .7 * dip, feet)

    def hurt(self, pose, start, lame, feet=()):
        """Adds to a pose what all hits share: ears, tail and wings, and a foreleg that bears no weight."""
        if "wings" in self.spec:
            pose.update(wings=HIDDEN + .8 * start, wing_l_1=(0, -42 * start, 0), wing_r_1=(0, 42 * start, 0))
        elif lame and feet:
            f, up, cannon, toe = feet["foreleg_l"]
            feet["foreleg_l"] = (f * (1 - lame) + .1 * self.spec["walk"]["reach"] * lame, up * (1 - lame) + 1.7 * self.spec["walk"]["lift"] * lame,
                                 cannon * (1 - lame) + 58 * lame, toe * (1 - lame) + 44 * lame)
        self.clear(pose, "tail_1", (1, 0, 0), ["tail_2", "tail_3"])
        self.clear(pose, "neck_1", (-1, 0, 0), ["skull"])
        self.ears(pose, 0, back=max(start, lame))
        return self.plant(pose, feet) if feet else pose

    # --- sitting and lying: a rest is (pose, feet), feet as `plant` takes them ------------------
    def fold(self, pose, leg, kneel):
        """Returns the place of a folded foot, as `plant` takes it, for a body that lies
        or sits in the given pose."""
        j, (thick, pad) = self.joints[leg], self.pads[leg]
        m = self.matrices(pose)["chest" if leg.startswith("fore") else "pelvis"]
        top = m @ Vector((0, -j[0][0], j[0][1]))
        top, (a, b) = np.array((-top.y, top.z)), (np.linalg.norm(j[1] - j[0]), np.linalg.norm(j[2] - j[1]))
        if leg.startswith("fore"):  # elbow on the ground, forearm ahead; hoofed animals kneel
            drop = min(max(top[1] - .8 * thick, 0), .98 * a)
            knee = top + (-math.sqrt(a * a - drop * drop), -drop)
            low = knee + (math.sqrt(max(b * b - (knee[1] - pad) ** 2, 0)), pad - knee[1])
            flat = 174 if kneel else 4
        else:                                                # knee ahead, hock beside the rump, foot ahead
            up = math.radians(28 if pose.get("body", (0,))[0] < -20 else 4)
            knee = top + a * np.array((math.cos(up), math.sin(up)))
            low = knee + (-math.sqrt(max(b * b - (knee[1] - pad) ** 2, 0)), pad - knee[1])
            flat = 4
        cannon = math.radians(flat) - pitch_of(j[3] - j[2])
        c, s, (f, z) = math.cos(cannon), math.sin(cannon), j[3] - j[2]
        ball = low + (f * c + z * s, -f * s + z * c)
        cannon = math.degrees(cannon)
        return (*(ball - j[3]), cannon, cannon * (.8 if kneel else 0))

    def rest(self, how):
        """Returns a rest: "Stand", "Sit" or "Lie". Animals that don't sit on their haunches sit like a deer:
        on the chest, with the head up."""
        if how not in self.rests:
            if how == "Stand":
                self.rests[how] = {}, {leg: (0, 0, 0, 0) for leg in self.joints}
            else:
                haunches = how == "Sit" and self.spec.get("sits")
                # Raises the body until its thighs don't sink into the ground.
                for floor in np.arange(0, .12, .015) * self.height:
                    pose = self.on_haunches(floor) if haunches else self.on_chest(floor, how == "Lie" and not self.spec.get("cat"))
                    feet = {leg: (0, 0, 0, 0) if haunches and leg.startswith("fore") else self.fold(pose, leg, self.spec.get("hoofed"))
                            for leg in self.joints}
                    if self.lowest(self.plant(dict(pose), feet), [leg + "_1" for leg in feet if leg.startswith("hind")]) > -.02 * self.height:
                        break
                self.rests[how] = pose, feet
        return self.rests[how]

    def on_haunches(self, floor):
        """Returns the pose that leans back around the shoulders until the rump touches the ground."""
        at = Vector((0, *(self.joints["foreleg_l"][0] * (-1, 1))))

        def lean(angle):
            pose = {"body": (-angle, 0, 0), "pelvis": (-14, 0, 0), "neck_1": (.30 * angle, 0, 0), "neck_2": (.25 * angle, 0, 0),
                    "skull": (.40 * angle, 0, 0)}
            shift = at - self.matrices(pose)["chest"] @ at
            return {**pose, "shift": (0, shift.y + .06 * self.height, shift.z - .01 * self.height)}

        lo, hi = 10.0, 75.0
        for _ in range(12):
            mid = (lo + hi) / 2
            lo, hi = (mid, hi) if self.lowest(lean(mid), ["pelvis"]) > floor else (lo, mid)
        return self.lay_tail(lean(lo))

    def on_chest(self, floor, asleep):
        """Returns the pose with chest and belly on the ground. asleep: the chin is on the ground, too."""
        pose, lo, hi = {}, -25.0, 45.0
        for _ in range(12):
            pose = {"body": ((lo + hi) / 2, 0, 0)}
            lo, hi = (lo, pose["body"][0]) if self.lowest(pose, ["chest"]) < self.lowest(pose, ["pelvis"]) else (pose["body"][0], hi)
        pose["shift"] = (0, 0, floor - self.lowest(pose, TRUNK) - .015 * self.height)
        self.lay_tail(pose)
        if asleep:
            lo, hi = 0.0, 1.0
            for _ in range(12):
                mid = (lo + hi) / 2
                pose.update(neck_1=(62 * mid, 0, 14 * mid), neck_2=(10 * mid, 0, 12 * mid), skull=(-52 * mid, 0, 0))
                lo, hi = (mid, hi) if self.lowest(pose, ["skull"]) > .01 * self.height else (lo, mid)
        else:
            # Keeps a beard off the ground.
            self.clear(pose, "neck_1", (-1, 0, 0), ["skull"], .02 * self.height, 40)
        return pose

    def lay_tail(self, pose):
        """Raises the tail out of the ground. A cat's tail lies on the ground and curves to the left."""
        if self.spec.get("cat"):
            for bone, away in (("tail_1", 10), ("tail_2", 42), ("tail_3", 100)):
                parent, top, end = self.bones[bone]
                moved = self.matrices(pose)[parent]
                turned, way = moved.to_3x3(), Vector(end) - Vector(top)
                drop = min(max(((moved @ Vector(top)).z - .05 * self.height) / way.length, -.5), .98)
                flat, away = math.sqrt(1 - drop * drop), math.radians(away)
                turn = (turned @ way).rotation_difference(Vector((flat * math.sin(away), flat * math.cos(away), -drop))).to_matrix()
                self.swing(pose, bone, parent, turn)
        return self.clear(pose, "tail_1", (1, 0, 0), ["tail_2", "tail_3"])

    def swing(self, pose, bone, parent, turn):
        """Turns a bone in the model's coordinates, whatever the rotation of its parent."""
        lies = self.matrices(pose)[parent].to_3x3().normalized()
        pose[bone] = tuple(math.degrees(a) for a in (lies.inverted() @ turn @ lies).to_euler("XYZ"))

    def clear(self, pose, bone, way, followers, floor=0.0, most=170):
        """Turns a bone in one direction, no farther than needed, until the bones that
        follow it are above the floor."""
        start = pose.get(bone, (0, 0, 0))

        def turn(angle):
            pose[bone] = tuple(np.add(start, np.multiply(way, angle)))
            return self.lowest(pose, followers) >= floor

        if not turn(0):
            lo, hi = 0.0, next((a for a in range(8, most, 8) if turn(a)), most)
            for _ in range(7):
                mid = (lo + hi) / 2
                lo, hi = (lo, mid) if turn(mid) else (mid, hi)
            turn(hi)
        return pose

    def between(self, here, there, k, tip=0.0):
        """Returns a pose between two rests. k: 0 to 1. tip: degrees by which the chest
        goes down before the rump."""
        (a, feet_a), (b, feet_b) = self.rest(here), self.rest(there)
        mix = lambda p, q: tuple(x + (y - x) * k for x, y in zip(p, q))
        still = (0, 0, 0)
        pose = {bone: mix(a.get(bone, still), b.get(bone, still)) for bone in {**a, **b}}
        pose["body"] = (pose.get("body", still)[0] + tip * math.sin(math.pi * k), 0, 0)
        self.clear(pose, "tail_1", (1, 0, 0), ["tail_2", "tail_3"])
        return self.plant(pose, {leg: mix(feet_a[leg], feet_b[leg]) for leg in self.joints})

    def change(self, here, there):
        """Returns the clip from one rest to another. Hoofed animals lie down chest first and get up rump
        first; the others the other way round."""
        tip = 9 if self.spec.get("hoofed") else -9
        return lambda t: self.between(here, there, float(ramp(t, .04, .96)), tip if "Stand" in (here, there) else 0)

    def idle_at(self, how):
        def at(t):
            a, awake = math.sin(4 * math.pi * t), .35 if how == "Lie" else 1
            turn = awake * float(ramp(t, .10, .22) - 2 * ramp(t, .42, .58) + ramp(t, .80, .92))
            pose = self.between(how, how, 0)
            for bone, more in dict(chest=(.8 * a, 0, 0), neck_1=(-1.2 * a, 0, 16 * turn), neck_2=(0, 0, 14 * turn), skull=(.6 * a, 0, 16 * turn)).items():
                pose[bone] = tuple(np.add(pose.get(bone, (0, 0, 0)), more))
            return self.ears(pose, t, alert=abs(turn), flicks=(.06, .30, .34, .66, .88))
        return at

    def howl(self, t):
        up, breath = pulse(t, .03, .14, .62, .76), math.sin(2 * math.pi * 9 * t)
        pose = self.between("Sit", "Sit", 0)
        for bone, more in dict(chest=(-4, 0, 0), neck_1=(-20, 0, 0), neck_2=(-16, 0, 0), skull=(-26 + .8 * breath, 0, 0)).items():
            pose[bone] = tuple(np.add(pose.get(bone, (0, 0, 0)), np.multiply(more, up)))
        return self.ears(pose, t, back=.8 * up, flicks=(.85, .93))

    def hit_resting(self, how):
        def at(s):
            start, tense, breath = float(1 - ramp(s, .12, .45)), pulse(s, .30, .60, 4.0, 4.6), math.sin(2 * math.pi * 2.2 * s)
            pose = self.between(how, how, 0)
            for bone, more in dict(chest=(1.2 * breath * tense, 0, 0), neck_1=(-22 * start - 14 * tense, 0, 14 * start), neck_2=(-10 * start - 6 * tense, 0, 10 * start),
                                   skull=(14 * start + 12 * tense, 8 * start, 12 * start)).items():
                pose[bone] = tuple(np.add(pose.get(bone, (0, 0, 0)), more))
            return self.hurt(pose, start, tense)
        return at

    # --- death -------------------------------------------------------------------------------
    def corpse(self, side):
        """Returns the pose of a dead animal on its side, with legs, head and tail on the ground.
        side: 1 = left, -1 = right."""
        if "wings" in self.spec:
            return self.fallen_bird(side)
        rise = math.degrees(-pitch_of(np.subtract(self.bones["skull"][1], self.bones["neck_1"][1])[1:] * (-1, 1)))
        pose = {"body": (0, 80 * side, 0), "neck_1": (max(0, rise - 6), 0, 0), "skull": (-14, 0, 0)}
        for leg in self.joints:
            fore, under = leg.startswith("fore"), leg.endswith("l" if side > 0 else "r")
            for i, a in enumerate(((-58, 6, 16, 20) if under else (-24, -10, 40, 24)) if fore else ((42, 6, -10, 20) if under else (12, 16, 6, 16))):
                pose[f"{leg}_{i + 1}"] = (a, 0, 0)
        pose["shift"] = (0, 0, -self.lowest(pose, TRUNK) - .02 * self.height)
        for leg in self.joints:
            self.lay(pose, leg + "_1", (0, side, 0), [f"{leg}_{i}" for i in (2, 3, 4)])
        self.lay(pose, "tail_1", (0, 0, side), ["tail_2", "tail_3"])
        for angle in range(0, 80, 4):  # turns the head until it is low, as horns and antlers can hold it up
            pose["neck_2"], pose["skull"] = (0, -.4 * side * angle, 0), (-14, -.6 * side * angle, 0)
            self.lay(pose, "neck_1", (0, 0, -side), ["neck_2", "skull"])
            if self.lowest(pose, ["skull"]) < .04 * self.height:
                break
        return pose

    def lay(self, pose, bone, way, followers):
        """Turns a bone in one direction, or back, until the bones that follow it lie on the ground."""
        start, lo, hi = pose.get(bone, (0, 0, 0)), -40.0, 80.0
        for _ in range(12):
            mid = (lo + hi) / 2
            pose[bone] = tuple(np.add(start, np.multiply(way, mid)))
            lowest = self.lowest(pose, followers)
            if "skull" in followers and len(self.horns):
                m = np.array(self.matrices(pose)["skull"])
                lowest = min(lowest, (self.horns @ m[2, :3] + m[2, 3]).min() + .02 * self.height)
            lo, hi = (mid, hi) if lowest < -.01 * self.height else (lo, mid)

    def fallen_bird(self, side):
        """Returns the pose of a dead bird on its breast. Its limp wings hang from the shoulders to the
        ground and lie along it."""
        low, middle, head = self.spec["run"]["neck"]
        tilt = self.spec["wings"]["tilt"]
        pose = {"body": (tilt, 10 * side, 14 * side), "neck_1": (low, 0, 0), "neck_2": (middle, 0, 14 * side),
                "skull": (head + 14, 0, 10 * side), "wings": .85}
        for leg in self.joints:
            for i, a in enumerate((44 - .9 * tilt, 40, 10, 30)):
                pose[f"{leg}_{i + 1}"] = (a, 0, 0)
        pose["shift"] = (0, 0, -self.lowest(pose, TRUNK) - .01 * self.height)
        self.lay(pose, "neck_1", (-1, 0, 0), ["skull"])
        for which, sign in (("l", 1), ("r", -1)):
            root = self.matrices(pose)["chest"] @ Vector(self.bones[f"wing_{which}_1"][1])
            fall = math.degrees(math.asin(min(.9, max(0, root.z / self.spec["wings"]["wrist"]))))
            down, along = (self.turn({"wing": (0, roll - 10 * side, sign * back)}, "wing").to_3x3() for roll, back in ((sign * fall, 20), (0, 40)))
            self.swing(pose, f"wing_{which}_1", "chest", down)
            self.swing(pose, f"wing_{which}_2", f"wing_{which}_1", along @ down.inverted())
        return pose

    def fall_seconds(self, here):
        """Returns the seconds from the hit until the trunk is on the ground, in free fall."""
        return max(.28, .06 + math.sqrt(2 * (.5 if here == "Stand" else .3) * self.height / 9.81))

    def death(self, s, side, at_tail, here):
        """Returns the pose s seconds after the deadly hit. The animal flinches, the legs give way
        (at_tail: the hind legs first), the trunk drops and rolls onto its side, and legs and head
        follow. Then nothing moves."""
        if side not in self.corpses:
            self.corpses[side] = self.corpse(side)
        end, land, still, h = self.corpses[side], self.fall_seconds(here), (0, 0, 0), self.height
        k = min(1, s / land)
        start = float(1 - ramp(s, .06, .20))
        tumble = max(0, (k - .30) / .70) ** 2
        limp = min(1, max(0, (s - .45 * land) / (.55 * land + .06))) ** 2  # the legs follow the trunk
        held = k ** 2 * (1 - min(1, max(0, s - .8 * land) / (.2 * land + .10)) ** 2)  # the head falls last
        if here == "Stand":
            down = self.between(here, "Lie", min(1, .12 + 1.1 * k ** 2), -14 if at_tail else 16)
            down.update(dict.fromkeys(("neck_1", "neck_2", "skull"), still))
        else:
            down = self.between(here, here, 0)
        down.update(dict.fromkeys(("tail_1", "tail_2", "tail_3"), still))
        mix = lambda bone, part: tuple(a + (e - a) * part for a, e in zip(down.get(bone, still), end.get(bone, still)))
        pose = {bone: mix(bone, limp if "leg" in bone else tumble) for bone in self.bones}
        pose["neck_1"] = tuple(np.add(pose["neck_1"], (-20 * start, 0, -side * (10 * start + 34 * held))))
        pose["skull"] = tuple(np.add(pose["skull"], (12 * start, 0, -side * 16 * held)))
        if "wings" in self.spec:
            pose["wings"] = end["wings"]
        pose["shift"] = np.subtract(mix("shift", tumble), (0, .10 * h * k, 0))
        pose["shift"] = tuple(pose["shift"] + (0, 0, max(0, -.02 * h - self.lowest(pose, TRUNK))))
        for leg in self.joints if tumble else ():
            self.clear(pose, leg + "_1", (0, side, 0), [f"{leg}_{i}" for i in (2, 3, 4)], -.015 * h, 90)
        roll = math.radians(pose["body"][1])
        # Axis that raises the tail; the neck needs the opposite one.
        up = np.array((math.cos(roll), 0, math.sin(roll)))
        self.clear(pose, "tail_1", up, ["tail_2", "tail_3"], -.02 * h)
        self.clear(pose, "neck_1", -up, ["skull"], -.012 * h, 100)
        return self.ears(pose, 0, back=.6)

    def clips(self):
        """Returns name: (frames, function that returns the pose at t, from 0 to 1). Hits,
        deaths and changes such as StandToSit don't loop."""
        walk, run = self.spec["walk"], self.spec["run"]
        trot = trot_of(self.spec)

        def clip(seconds, at):
            frames = math.ceil(seconds * FPS)
            return frames, lambda t: at(t * frames / FPS)

        return {
            "Idle": (240, self.idle),
            "Walk": (walk["frames"], lambda t: self.gait(t, walk.get("style", "walk"), walk)),
            **({"Trot": (trot["frames"], lambda t: self.gait(t, "trot", trot))} if trot else {}),
            "Run": (run["frames"], lambda t: self.fly(t, run) if run["style"] == "fly" else self.gait(t, run["style"], run)),
            "Eat": (150, self.eat),
            "LookAround": (120, self.look_around),
            **({"Howl": (150, self.howl)} if self.spec.get("howls") else {}),
            "HitStand": clip(4.6, self.hit_standing), "HitWalk": clip(5.5, self.hit_walking), "HitRun": clip(.67, self.hit_running),
            **{"Hit" + how: clip(4.6, self.hit_resting(how)) for how in ("Sit", "Lie")},
            **{"Death" + how + away: clip(self.fall_seconds(here) + .2, lambda s, how=how, here=here, side=side: self.death(s, side, how == "Tail", here))
               for how, here in (("Head", "Stand"), ("Tail", "Stand"), ("Sit", "Sit"), ("Lie", "Lie")) for away, side in (("", 1), ("Right", -1))},
            **{f"{a}To{b}": (36, self.change(a, b)) for a in ("Stand", "Sit", "Lie") for b in ("Stand", "Sit", "Lie") if a != b},
            **{how + "Idle": (150, self.idle_at(how)) for how in ("Sit", "Lie")},
        }
