"""Guns for battles other than the hunt, and clips of the hunter's arrival: running, climbing,
crawling or on a rope.

The guns have the measures of rifles.py, so that the same hands can hold them. Even the pistol has a
fore-end for the left hand.
"""
import math

from mathutils import Matrix, Vector

from gear import HANDS, LOW, READY, breathe, ease, forearm, hand_joints, hand_pose, mix, nudge, turned
from rifles import BORE, WALNUT, barrel, brake, grip, handle, magazine, rifle, scope, trigger
from shapes import box, move, rod, skeleton, slab, still, stud, tube


def receiver(c, back=-.062, front=.176, low=.030, high=.080):
    """Returns a closed receiver with a port on the right. Its loading handle is the node "bolt"."""
    return [slab([(back, low + .010, high - .008, .0130), (back + .010, low, high, .0180), (front - .012, low, high, .0190), (front, low + .006, high - .006, .0160)],
                 c.get("box", "steel"), cut=.3),
            box(.040, .100, .052, .070, .003, "dark", x=-.0172, cut=.1),
            slab([(-.040, .012, low + .004, .0110), (.056, .012, low + .004, .0110)], c.get("box", "steel"), cut=.3), *trigger(),
            *[p.on("bolt") for p in [tube([(-.050, .0070), (.060, .0070)], "bright", BORE, sides=6), *handle(c)]]]


def sights(front, z):
    return [box(-.030, -.018, z, z + .014, .0100, "dark", cut=.3), box(front, front + .008, BORE, z + .010, .0026, "dark", cut=.2)]


ARMS = {
    "FieldSniper": dict(
        title="Field sniper", grade=1, muzzle=.905,
        colours=dict(stock="#7A8072", stock_top="#8F9586", stock_low="#585E52", steel="#39443F"),
        parts=lambda c: [
            slab([(-.320, -.004, .036, .0165), (-.210, .002, .038, .0180), (-.100, .006, .034, .0170), (-.045, .008, .046, .0190), (.0, .014, .051, .0225),
                  (.170, .014, .051, .0235), (.330, .016, .051, .0230), (.440, .026, .050, .0190), (.455, .034, .047, .0140)],
                 "stock", cut=.42, strips=["stock", "stock_top", "stock_top", "stock_top", "stock", "stock_low", "stock_low", "stock_low"]),
            rod([(-.314, 0, .012, .0200, .0160), (-.312, 0, -.060, .0220, .0160), (-.308, 0, -.098, .0150, .0140)], "stock_low", cut=.35),
            rod([(-.300, 0, -.078, .0120, .0135), (-.200, 0, -.052, .0110, .0130), (-.078, 0, -.066, .0105, .0140)], "stock_low", cut=.35),
            slab([(-.348, -.106, .036, .0165), (-.334, -.108, .038, .0180)], "pad", cut=.3), grip("stock_low"),
            *[rod([(.420, x, .022, .0050, .0050), (.440, x * 1.2, .014, .0050, .0050), (.640, x * 1.5, .020, .0040, .0040)], "steel", sides=5) for x in (.010, -.010)],
            barrel(.830, .0140, .0110), brake(.820, .085, .0170, cuts=3), *magazine(-.030), *scope(front=.320, bell=.0280, turret=.0130)]),
    "FieldRifle": dict(
        title="Field rifle", grade=1, muzzle=.610, action=receiver,
        colours=dict(stock="#B08D5E", stock_low="#8A6A42", box="#46525A", steel="#3A474E"),
        parts=lambda c: [
            slab([(-.290, -.048, .040, .0170), (-.200, -.026, .048, .0175), (-.090, .012, .062, .0170), (-.055, .026, .066, .0165)], "stock", cut=.38,
                 strips=["stock", "stock", "stock", "stock", "stock", "stock_low", "stock_low", "stock_low"]),
            slab([(-.306, -.052, .041, .0165), (-.288, -.052, .043, .0180)], "pad", cut=.3), grip("stock_low", low=-.080),
            slab([(.172, .012, .072, .0225), (.190, .008, .076, .0240), (.350, .014, .074, .0230), (.380, .024, .068, .0170)], "stock", cut=.45,
                 strips=["stock", "stock", "stock", "stock", "stock", "stock_low", "stock_low", "stock_low"]),
            *[box(f, f + .022, .056, .064, .0250, "dark", cut=.2) for f in (.215, .255, .295)],
            # the curved magazine
            rod([(.100, 0, .034, .0300, .0120), (.104, 0, -.020, .0300, .0120), (.116, 0, -.066, .0290, .0120), (.134, 0, -.104, .0280, .0120)], "dark", cut=.25,
                bands={2: "steel"}).on("magazine"),
            barrel(.565, .0115, .0090), brake(.560, .050, .0135, cuts=2), tube([(.380, .0080), (.470, .0080)], "steel", BORE + .022, sides=6),
            box(.468, .482, BORE - .012, BORE + .032, .0100, "dark", cut=.3), *sights(.471, .076)]),
    "FieldShotgun": dict(
        title="Field shotgun", grade=1, muzzle=.700, action=receiver,
        colours=dict(wood="#96603A", grain="#82502F", wood_low="#694226", box="#8D9BA0", steel="#3A474E"),
        parts=lambda c: [
            slab([(-.335, -.088, .022, .0195), (-.250, -.068, .028, .0200), (-.170, -.040, .032, .0180), (-.105, -.010, .042, .0165), (-.055, .022, .066, .0165)],
                 "wood", strips=WALNUT),
            slab([(-.350, -.091, .021, .0190), (-.333, -.091, .024, .0205)], "pad", sides=10),
            rod([(-.056, 0, .018, .0200, .0155), (-.070, 0, -.014, .0200, .0155), (-.090, 0, -.050, .0185, .0150), (-.100, 0, -.068, .0120, .0120)], "wood_low", sides=8),
            tube([(.150, .0150), (.700, .0135), (.700, .0100), (.680, .0095)], "steel", BORE + .008, sides=10, ends=("steel", "pad")),
            tube([(.150, .0125), (.520, .0125), (.530, .0095)], "steel", .030, sides=8),
            # the fore-end that slides
            slab([(.195, .008, .049, .0215), (.205, .005, .051, .0240), (.345, .005, .051, .0240), (.355, .008, .049, .0215)], "wood", strips=WALNUT),
            *[box(f, f + .006, .010, .046, .0246, "wood_low", cut=.3) for f in (.215, .325, .338)],
            box(.505, .520, .020, BORE + .024, .0160, "dark", cut=.35), stud(.685, 0, BORE + .020, BORE + .030, .0035, "gold", 6),
            box(-.045, .060, .0800, .0840, .0060, "dark", cut=.3)]),
    "FieldPistol": dict(
        title="Field pistol", grade=1, muzzle=.470, action=lambda c: receiver(c, back=-.052, front=.128, low=.032, high=.078),
        colours=dict(wood="#7D4E2E", grain="#6C4227", wood_low="#583420", box="#4A5A62", steel="#39464D"),
        parts=lambda c: [
            rod([(-.040, 0, .030, .0210, .0165), (-.052, 0, -.004, .0215, .0170), (-.068, 0, -.046, .0220, .0175), (-.084, 0, -.086, .0240, .0175), (-.088, 0, -.098, .0200, .0150)],
                "wood", sides=8, bands={3: "wood_low"}),
            # the magazine is in front of the trigger
            box(.062, .124, -.050, .034, .0135, "box", cut=.25).on("magazine"), box(.060, .126, -.060, -.050, .0150, "dark", cut=.3).on("magazine"),
            slab([(.126, .020, .050, .0170), (.150, .012, .051, .0215), (.320, .016, .050, .0210), (.345, .028, .047, .0140)], "wood", strips=WALNUT),
            tube([(.120, .0135), (.180, .0125), (.200, .0105), (.450, .0080)], "steel", BORE, sides=10), tube([(.444, .0085), (.447, .0120), (.468, .0120), (.470, .0100), (.470, .0050)], "dark", BORE, sides=8, ends=("dark", "pad")),
            rod([(-.052, 0, .066, .0060, .0050), (-.066, 0, .080, .0055, .0050), (-.072, 0, .092, .0040, .0055)], "bright", sides=6), *sights(.430, .074)]),
}


# ---------------------------------------------------------------------------------------------
# The rope that the hunter slides down. Its knots show the movement
# ---------------------------------------------------------------------------------------------
ROPE = dict(colours=dict(rope="#C9B184", rope_low="#A58C60", knot="#8C7248"), up=2.5, down=6.2, knots=.85)


def rope(spec):
    """Returns the rope. The origin is the eye; the rope hangs where the hands of the clip "Rope" hold it."""
    at, size = GRIPPED, .0125
    line = [(at[0], at[1], z, size, size) for z in (-spec["down"], spec["up"])]
    parts = [rod(line, "rope", sides=6, strips=["rope", "rope_low"], ends=("rope_low", None))]
    z = -spec["down"] + .2
    while z < spec["up"]:
        parts.append(rod([(at[0], at[1], z + d, r, r) for d, r in ((-.022, .012), (-.010, .024), (.010, .024), (.022, .012))], "knot", sides=6))
        z += spec["knots"]
    return still(parts, spec["colours"], {"SlideRope": (None, (0, 0, 0))}, reach=.03)


# ---------------------------------------------------------------------------------------------
# The hunter's arrivals: each clip ends where FP_Idle begins
# ---------------------------------------------------------------------------------------------
GRIPPED = (.440, -.010)  # place of the rope: metres ahead, to the left
# Pose of a gun that the hunter has put away, as if on the back: below the eye, out of sight.
ON_BACK = dict(at=(.300, -.160, -.640), yaw=30, pitch=-40, roll=-20)


def between(a, b, t):
    """Interpolates between two transforms of a joint."""
    (p, q, _), (r, s, _) = a.decompose(), b.decompose()
    return Matrix.Translation(p.lerp(r, t)) @ q.slerp(s, t).to_matrix().to_4x4()


def pose(gun, left=None, right=None, free=0):
    """Returns the pose of the joints. left, right: given for a hand that lets go of the gun: the position of
    its wrist relative to the eye, and the rotation of its fist. free: 0 = both hands hold the gun, 1 = the
    hands given as left and right have let go."""
    moves = hand_pose(HANDS, gun)
    for side, hand in (("l", left), ("r", right)):
        if not hand or free <= 0:
            continue
        at, turn = hand
        wrist = Vector(READY["at"]) + Vector(HANDS["wrist_" + side])
        alone = Matrix.Translation(Vector(at)) @ turned(*turn) @ Matrix.Translation(-wrist)
        moves["hand_" + side] = between(moves["hand_" + side], alone, free)
        moves["arm_" + side] = forearm(HANDS, side, moves["hand_" + side])
        # Without moves of their own, the fingers stay closed, as in the rest pose.
        for finger in ("fingers_", "thumb_", "index_"):
            moves.pop(finger + side, None)
    return moves


def up_to_ready(gun, t, start):
    """The last part of every arrival: brings the gun to the ready position."""
    return mix(gun, breathe(READY, 0), ease(t, start, 1))


def run(t):
    """Six steps, with the gun across the chest."""
    step, fast = 6 * math.pi * t, 1 - ease(t, .68, .95)
    gun = nudge(LOW, (0, .020 * fast * math.sin(step), .026 * fast * abs(math.sin(step)) - .012), roll=5 * fast * math.sin(step), pitch=3 * fast * math.cos(2 * step))
    return pose(up_to_ready(gun, t, .70))


def jump(t):
    crouch, flight, landing = math.sin(math.pi * ease(t, 0, .22)), math.sin(math.pi * ease(t, .16, .62)), math.sin(math.pi * ease(t, .56, .86))
    gun = nudge(mix(READY, LOW, .5 * (1 - ease(t, .5, .9))), (0, .030 * flight, -.045 * crouch + .085 * flight - .075 * landing),
                pitch=-5 * crouch + 13 * flight - 9 * landing, roll=-14 * flight)
    return pose(up_to_ready(gun, t, .74))


def climb_wall(t):
    """The hands grip the edge of a wall and pull the hunter up, then push down on it."""
    reach, rise = ease(t, 0, .18), ease(t, .26, .56)
    edge = .120 - .400 * rise + .012 * math.sin(9 * math.pi * t) * (1 - rise)
    hands = {side: ((.400 - .05 * rise, x, edge), (0, 30 - 70 * rise, 0)) for side, x in (("left", .150), ("right", -.170))}
    return pose(up_to_ready(ON_BACK, t, .62), free=reach * (1 - ease(t, .58, .76)), **hands)


def crawl(t):
    """Crawls on the elbows, with the gun across them."""
    pull, low = math.sin(6 * math.pi * t), 1 - ease(t, .68, .92)
    gun = dict(at=(.400 + .030 * low * abs(pull), -.060 + .030 * low * pull, -.235 + .018 * low * abs(pull)), yaw=46 + 9 * low * pull, pitch=-6, roll=-24 - 7 * low * pull)
    return pose(up_to_ready(gun, t, .70))


def slide(t):
    """Slides down the rope, hand above hand, and lands with bent knees."""
    landing, swing = math.sin(math.pi * ease(t, .60, .80)), math.sin(5 * math.pi * t) * (1 - ease(t, .4, .62))
    f, x = GRIPPED
    hands = dict(left=((f - .066, x + .092 + .004 * swing, -.010 - .060 * landing), (90, 90, 0)), right=((f - .096, x - .043 + .004 * swing, -.175 - .060 * landing), (0, 20, 0)))
    # Metres by which the rope has moved up past the hunter: first because the hunter slides down, then because
    # the rope is pulled up.
    passes = 4.6 * ease(t, 0, .64) + 3 * ease(t, .84, 1)
    return pose(up_to_ready(ON_BACK, t, .74), free=1 - ease(t, .66, .84), **hands) | {"sheng_zi": Matrix.Translation((0, 0, passes))}


ENTRIES = {"Run": (54, run), "Jump": (36, jump), "WallEnter": (60, climb_wall), "Rope": (66, slide), "CrawlEnter": (66, crawl)}


def kick(t):
    """A shot from the hip."""
    back = ease(t, 0, .12) * (1 - ease(t, .12, 1)) ** 1.5
    return pose(nudge(breathe(READY, 0), (-.038 * back, 0, .012 * back), pitch=4.2 * back, roll=-2 * back))


# ---------------------------------------------------------------------------------------------
# A phone, which the left hand holds as it holds a fore-end
# ---------------------------------------------------------------------------------------------
PHONE = dict(shell="#2C353B", glass="#BFDCD6", bar="#33525A", land="#8DB27A", water="#6FA9BE", mark="#E0603C")
# Position of the left wrist and rotation of the fist that holds the phone.
PHONE_HAND = ((.400, .106, -.112), (8, 76, 4))


def phone(c):
    """Returns a phone that shows a map with a mark. Its origin is the wrist."""
    f, z, wide = .198, .0145, .0325
    parts = [box(f, f + .148, z, z + .008, wide, "shell", cut=.12), box(f + .008, f + .140, z + .0075, z + .0085, wide - .004, "glass", cut=.02),
             box(f + .126, f + .140, z + .0080, z + .0090, wide - .004, "bar", cut=.02), box(f + .012, f + .074, z + .0080, z + .0090, .012, "land", x=.014, cut=.4),
             box(f + .060, f + .118, z + .0080, z + .0090, .010, "water", x=-.016, cut=.4), stud(f + .084, .006, z + .0085, z + .0100, .0045, "mark", 8)]
    f, x, z = HANDS["wrist_l"]
    return still([part.moved(-f, -x, -z) for part in parts], c, {"Phone": (None, (0, 0, 0))}, reach=.01)


def take_phone(t):
    """Moves the gun out of sight, then raises the left hand with the phone."""
    return pose(mix(breathe(READY, 0), ON_BACK, ease(t, 0, .45)), left=PHONE_HAND, free=ease(t, .45, .95))


def clips_only(clips):
    """Returns a file that only contains clips, for the joints of Hands.glb and for the rope."""
    joints = hand_joints(HANDS) | {"sheng_zi": (None, (0, 0, 0))}
    glb = skeleton(joints)
    move(glb, joints, clips)
    return glb


def muffler(_):
    """Returns a silencer that replaces the muzzle brake of FieldSniper."""
    shell = [(.815, .0120), (.818, .0205), (.850, .0205), (.853, .0190), (1.000, .0190), (1.006, .0165), (1.006, .0060), (.985, .0055)]
    return still([tube(shell, "dark", BORE, ends=("dark", "pad"), bands={2: "steel"})], {}, {"Muffler": (None, (0, 0, 0))}, reach=.03)


ITEMS = {name: (rifle, spec) for name, spec in ARMS.items()} | {"SlideRope": (rope, ROPE), "Muffler": (muffler, None), "Entries": (clips_only, ENTRIES),
         "FieldHands": (clips_only, {"FP_IdleFire": (9, kick), "TakePhone": (36, take_phone), "PutDownPhone": (36, lambda t: take_phone(1 - t))}),
         "Phone": (phone, PHONE)}


def make_arms(name, path):
    build, spec = ITEMS[name]
    glb = build(spec)
    if name in ARMS:             # a loading clip for guns that are shown without hands
        glb.clip("GunReload", {("bolt", "translation"): [(0, BORE, -.070 * (ease(t, 6, 12) - ease(t, 15, 20))) for t in range(25)]})
    glb.write(path)
    return f"{glb.triangles()} triangles" if "meshes" in glb.file else f"{len(spec)} clips"
