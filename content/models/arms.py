"""Guns for battles other than the hunt, and clips of the hunter's arrival: running, climbing,
crawling or on a rope.

The guns have the measures of rifles.py, so that the same hands can hold them. Even the pistol has a
fore-end for the left hand.
"""
import math

from mathutils import Matrix, Vector

from gear import HANDS, LOW_POSE, READY_POSE, breathe, ease, forearm, hand_joints, hand_pose, mix, nudge, rotation_matrix
from rifles import BORE_Z, WALNUT_STRIPS, barrel, muzzle_brake, grip, bolt_handle, magazine, rifle, scope, trigger
from shapes import box, add_clips, rod, skeleton, slab, static_model, stud, tube


def receiver(palette, rear=-.062, front=.176, bottom=.030, top=.080):
    """Returns a closed receiver with a port on the right. Its loading handle is the node "bolt"."""
    return [slab([(rear, bottom + .010, top - .008, .0130), (rear + .010, bottom, top, .0180), (front - .012, bottom, top, .0190), (front, bottom + .006, top - .006, .0160)],
                 palette.get("box", "steel"), cut=.3),
            box(.040, .100, .052, .070, .003, "dark", x=-.0172, cut=.1),
            slab([(-.040, .012, bottom + .004, .0110), (.056, .012, bottom + .004, .0110)], palette.get("box", "steel"), cut=.3), *trigger(),
            *[p.with_node("bolt") for p in [tube([(-.050, .0070), (.060, .0070)], "bright", BORE_Z, sides=6), *bolt_handle(palette)]]]


def sights(front, z):
    return [box(-.030, -.018, z, z + .014, .0100, "dark", cut=.3), box(front, front + .008, BORE_Z, z + .010, .0026, "dark", cut=.2)]


GUNS = {
    "FieldSniper": dict(
        title="Field sniper", grade=1, muzzle=.905,
        colours=dict(stock="#7A8072", stock_top="#8F9586", stock_low="#585E52", steel="#39443F"),
        parts=lambda palette: [
            slab([(-.320, -.004, .036, .0165), (-.210, .002, .038, .0180), (-.100, .006, .034, .0170), (-.045, .008, .046, .0190), (.0, .014, .051, .0225),
                  (.170, .014, .051, .0235), (.330, .016, .051, .0230), (.440, .026, .050, .0190), (.455, .034, .047, .0140)],
                 "stock", cut=.42, strips=["stock", "stock_top", "stock_top", "stock_top", "stock", "stock_low", "stock_low", "stock_low"]),
            rod([(-.314, 0, .012, .0200, .0160), (-.312, 0, -.060, .0220, .0160), (-.308, 0, -.098, .0150, .0140)], "stock_low", cut=.35),
            rod([(-.300, 0, -.078, .0120, .0135), (-.200, 0, -.052, .0110, .0130), (-.078, 0, -.066, .0105, .0140)], "stock_low", cut=.35),
            slab([(-.348, -.106, .036, .0165), (-.334, -.108, .038, .0180)], "pad", cut=.3), grip("stock_low"),
            *[rod([(.420, x, .022, .0050, .0050), (.440, x * 1.2, .014, .0050, .0050), (.640, x * 1.5, .020, .0040, .0040)], "steel", sides=5) for x in (.010, -.010)],
            barrel(.830, .0140, .0110), muzzle_brake(.820, .085, .0170, groove_count=3), *magazine(-.030),
            *scope(front=.320, bell_radius=.0280, turret_radius=.0130)]),
    "FieldRifle": dict(
        title="Field rifle", grade=1, muzzle=.610, action=receiver,
        colours=dict(stock="#B08D5E", stock_low="#8A6A42", box="#46525A", steel="#3A474E"),
        parts=lambda palette: [
            slab([(-.290, -.048, .040, .0170), (-.200, -.026, .048, .0175), (-.090, .012, .062, .0170), (-.055, .026, .066, .0165)], "stock", cut=.38,
                 strips=["stock", "stock", "stock", "stock", "stock", "stock_low", "stock_low", "stock_low"]),
            slab([(-.306, -.052, .041, .0165), (-.288, -.052, .043, .0180)], "pad", cut=.3), grip("stock_low", bottom=-.080),
            slab([(.172, .012, .072, .0225), (.190, .008, .076, .0240), (.350, .014, .074, .0230), (.380, .024, .068, .0170)], "stock", cut=.45,
                 strips=["stock", "stock", "stock", "stock", "stock", "stock_low", "stock_low", "stock_low"]),
            *[box(f, f + .022, .056, .064, .0250, "dark", cut=.2) for f in (.215, .255, .295)],
            # the curved magazine
            rod([(.100, 0, .034, .0300, .0120), (.104, 0, -.020, .0300, .0120), (.116, 0, -.066, .0290, .0120), (.134, 0, -.104, .0280, .0120)], "dark", cut=.25,
                bands={2: "steel"}).with_node("magazine"),
            barrel(.565, .0115, .0090), muzzle_brake(.560, .050, .0135, groove_count=2),
            tube([(.380, .0080), (.470, .0080)], "steel", BORE_Z + .022, sides=6),
            box(.468, .482, BORE_Z - .012, BORE_Z + .032, .0100, "dark", cut=.3), *sights(.471, .076)]),
    "FieldShotgun": dict(
        title="Field shotgun", grade=1, muzzle=.700, action=receiver,
        colours=dict(wood="#96603A", grain="#82502F", wood_low="#694226", box="#8D9BA0", steel="#3A474E"),
        parts=lambda palette: [
            slab([(-.335, -.088, .022, .0195), (-.250, -.068, .028, .0200), (-.170, -.040, .032, .0180), (-.105, -.010, .042, .0165), (-.055, .022, .066, .0165)],
                 "wood", strips=WALNUT_STRIPS),
            slab([(-.350, -.091, .021, .0190), (-.333, -.091, .024, .0205)], "pad", sides=10),
            rod([(-.056, 0, .018, .0200, .0155), (-.070, 0, -.014, .0200, .0155), (-.090, 0, -.050, .0185, .0150), (-.100, 0, -.068, .0120, .0120)], "wood_low", sides=8),
            tube([(.150, .0150), (.700, .0135), (.700, .0100), (.680, .0095)], "steel", BORE_Z + .008, sides=10, ends=("steel", "pad")),
            tube([(.150, .0125), (.520, .0125), (.530, .0095)], "steel", .030, sides=8),
            # the fore-end that slides
            slab([(.195, .008, .049, .0215), (.205, .005, .051, .0240), (.345, .005, .051, .0240), (.355, .008, .049, .0215)],
                 "wood", strips=WALNUT_STRIPS),
            *[box(f, f + .006, .010, .046, .0246, "wood_low", cut=.3) for f in (.215, .325, .338)],
            box(.505, .520, .020, BORE_Z + .024, .0160, "dark", cut=.35), stud(.685, 0, BORE_Z + .020, BORE_Z + .030, .0035, "gold", 6),
            box(-.045, .060, .0800, .0840, .0060, "dark", cut=.3)]),
    "FieldPistol": dict(
        title="Field pistol", grade=1, muzzle=.470, action=lambda palette: receiver(palette, rear=-.052, front=.128, bottom=.032, top=.078),
        colours=dict(wood="#7D4E2E", grain="#6C4227", wood_low="#583420", box="#4A5A62", steel="#39464D"),
        parts=lambda palette: [
            rod([(-.040, 0, .030, .0210, .0165), (-.052, 0, -.004, .0215, .0170), (-.068, 0, -.046, .0220, .0175), (-.084, 0, -.086, .0240, .0175), (-.088, 0, -.098, .0200, .0150)],
                "wood", sides=8, bands={3: "wood_low"}),
            # the magazine is in front of the trigger
            box(.062, .124, -.050, .034, .0135, "box", cut=.25).with_node("magazine"),
            box(.060, .126, -.060, -.050, .0150, "dark", cut=.3).with_node("magazine"),
            slab([(.126, .020, .050, .0170), (.150, .012, .051, .0215), (.320, .016, .050, .0210), (.345, .028, .047, .0140)],
                 "wood", strips=WALNUT_STRIPS),
            tube([(.120, .0135), (.180, .0125), (.200, .0105), (.450, .0080)], "steel", BORE_Z, sides=10),
            tube([(.444, .0085), (.447, .0120), (.468, .0120), (.470, .0100), (.470, .0050)], "dark", BORE_Z, sides=8, ends=("dark", "pad")),
            rod([(-.052, 0, .066, .0060, .0050), (-.066, 0, .080, .0055, .0050), (-.072, 0, .092, .0040, .0055)], "bright", sides=6), *sights(.430, .074)]),
}


# ---------------------------------------------------------------------------------------------
# The rope that the hunter slides down. Its knots show the movement
# ---------------------------------------------------------------------------------------------
ROPE = dict(colours=dict(rope="#C9B184", rope_low="#A58C60", knot="#8C7248"), up=2.5, down=6.2, knots=.85)


def rope(spec):
    """Returns the rope. The origin is the eye; the rope hangs where the hands of the clip "Rope" hold it."""
    hands_position, radius = ROPE_POSITION, .0125
    line = [(hands_position[0], hands_position[1], z, radius, radius) for z in (-spec["down"], spec["up"])]
    parts = [rod(line, "rope", sides=6, strips=["rope", "rope_low"], ends=("rope_low", None))]
    z = -spec["down"] + .2
    while z < spec["up"]:
        parts.append(rod([(hands_position[0], hands_position[1], z + offset, knot_radius, knot_radius)
                          for offset, knot_radius in ((-.022, .012), (-.010, .024), (.010, .024), (.022, .012))], "knot", sides=6))
        z += spec["knots"]
    return static_model(parts, spec["colours"], {"SlideRope": (None, (0, 0, 0))}, shadow_distance=.03)


# ---------------------------------------------------------------------------------------------
# The hunter's arrivals: each clip ends where FP_Idle begins
# ---------------------------------------------------------------------------------------------
ROPE_POSITION = (.440, -.010)  # place of the rope: metres ahead, to the left
# Pose of a gun that the hunter has put away, as if on the back: below the eye, out of sight.
BACK_POSE = dict(at=(.300, -.160, -.640), yaw=30, pitch=-40, roll=-20)


def mix_transforms(a, b, t):
    """Interpolates between two transforms of a joint."""
    (p, q, _), (r, s, _) = a.decompose(), b.decompose()
    return Matrix.Translation(p.lerp(r, t)) @ q.slerp(s, t).to_matrix().to_4x4()


def pose(gun_pose, left=None, right=None, release=0):
    """Returns the pose of the joints. left, right: given for a hand that lets go of the gun: the position of
    its wrist relative to the eye, and the rotation of its fist. release: 0 = both hands hold the gun, 1 = the
    hands given as left and right have let go."""
    transforms = hand_pose(HANDS, gun_pose)
    for side, hand in (("l", left), ("r", right)):
        if not hand or release <= 0:
            continue
        position, angles = hand
        wrist = Vector(READY_POSE["at"]) + Vector(HANDS["wrist_" + side])
        free_hand = Matrix.Translation(Vector(position)) @ rotation_matrix(*angles) @ Matrix.Translation(-wrist)
        transforms["hand_" + side] = mix_transforms(transforms["hand_" + side], free_hand, release)
        transforms["arm_" + side] = forearm(HANDS, side, transforms["hand_" + side])
        # Without moves of their own, the fingers stay closed, as in the rest pose.
        for finger in ("fingers_", "thumb_", "index_"):
            transforms.pop(finger + side, None)
    return transforms


def settle_to_ready(gun_pose, t, start):
    """The last part of every arrival: brings the gun to the ready position."""
    return mix(gun_pose, breathe(READY_POSE, 0), ease(t, start, 1))


def run(t):
    """Six steps, with the gun across the chest."""
    phase, run_strength = 6 * math.pi * t, 1 - ease(t, .68, .95)
    gun_pose = nudge(LOW_POSE, (0, .020 * run_strength * math.sin(phase), .026 * run_strength * abs(math.sin(phase)) - .012),
                     roll=5 * run_strength * math.sin(phase), pitch=3 * run_strength * math.cos(2 * phase))
    return pose(settle_to_ready(gun_pose, t, .70))


def jump(t):
    crouch, flight, landing = math.sin(math.pi * ease(t, 0, .22)), math.sin(math.pi * ease(t, .16, .62)), math.sin(math.pi * ease(t, .56, .86))
    gun_pose = nudge(mix(READY_POSE, LOW_POSE, .5 * (1 - ease(t, .5, .9))), (0, .030 * flight, -.045 * crouch + .085 * flight - .075 * landing),
                     pitch=-5 * crouch + 13 * flight - 9 * landing, roll=-14 * flight)
    return pose(settle_to_ready(gun_pose, t, .74))


def climb_wall(t):
    """The hands grip the edge of a wall and pull the hunter up, then push down on it."""
    reach, rise = ease(t, 0, .18), ease(t, .26, .56)
    edge_height = .120 - .400 * rise + .012 * math.sin(9 * math.pi * t) * (1 - rise)
    hands = {side: ((.400 - .05 * rise, x, edge_height), (0, 30 - 70 * rise, 0)) for side, x in (("left", .150), ("right", -.170))}
    return pose(settle_to_ready(BACK_POSE, t, .62), release=reach * (1 - ease(t, .58, .76)), **hands)


def crawl(t):
    """Crawls on the elbows, with the gun across them."""
    pull, crawl_strength = math.sin(6 * math.pi * t), 1 - ease(t, .68, .92)
    gun_pose = dict(at=(.400 + .030 * crawl_strength * abs(pull), -.060 + .030 * crawl_strength * pull,
                        -.235 + .018 * crawl_strength * abs(pull)),
                    yaw=46 + 9 * crawl_strength * pull, pitch=-6, roll=-24 - 7 * crawl_strength * pull)
    return pose(settle_to_ready(gun_pose, t, .70))


def slide(t):
    """Slides down the rope, hand above hand, and lands with bent knees."""
    landing, swing = math.sin(math.pi * ease(t, .60, .80)), math.sin(5 * math.pi * t) * (1 - ease(t, .4, .62))
    f, x = ROPE_POSITION
    hands = dict(left=((f - .066, x + .092 + .004 * swing, -.010 - .060 * landing), (90, 90, 0)), right=((f - .096, x - .043 + .004 * swing, -.175 - .060 * landing), (0, 20, 0)))
    # Metres by which the rope has moved up past the hunter: first because the hunter slides down, then because
    # the rope is pulled up.
    rope_shift = 4.6 * ease(t, 0, .64) + 3 * ease(t, .84, 1)
    return pose(settle_to_ready(BACK_POSE, t, .74), release=1 - ease(t, .66, .84), **hands) | {"sheng_zi": Matrix.Translation((0, 0, rope_shift))}


ENTRY_CLIPS = {"Run": (54, run), "Jump": (36, jump), "WallEnter": (60, climb_wall), "Rope": (66, slide), "CrawlEnter": (66, crawl)}


def kick(t):
    """A shot from the hip."""
    recoil = ease(t, 0, .12) * (1 - ease(t, .12, 1)) ** 1.5
    return pose(nudge(breathe(READY_POSE, 0), (-.038 * recoil, 0, .012 * recoil), pitch=4.2 * recoil, roll=-2 * recoil))


# ---------------------------------------------------------------------------------------------
# A phone, which the left hand holds as it holds a fore-end
# ---------------------------------------------------------------------------------------------
PHONE_COLOURS = dict(shell="#2C353B", glass="#BFDCD6", bar="#33525A", land="#8DB27A", water="#6FA9BE", mark="#E0603C")
# Position of the left wrist and rotation of the fist that holds the phone.
PHONE_HAND = ((.400, .106, -.112), (8, 76, 4))


def phone(palette):
    """Returns a phone that shows a map with a mark. Its origin is the wrist."""
    f, z, half_width = .198, .0145, .0325
    parts = [box(f, f + .148, z, z + .008, half_width, "shell", cut=.12),
             box(f + .008, f + .140, z + .0075, z + .0085, half_width - .004, "glass", cut=.02),
             box(f + .126, f + .140, z + .0080, z + .0090, half_width - .004, "bar", cut=.02), box(f + .012, f + .074, z + .0080, z + .0090, .012, "land", x=.014, cut=.4),
             box(f + .060, f + .118, z + .0080, z + .0090, .010, "water", x=-.016, cut=.4), stud(f + .084, .006, z + .0085, z + .0100, .0045, "mark", 8)]
    f, x, z = HANDS["wrist_l"]
    return static_model([part.moved(-f, -x, -z) for part in parts], palette, {"Phone": (None, (0, 0, 0))}, shadow_distance=.01)


def take_phone(t):
    """Moves the gun out of sight, then raises the left hand with the phone."""
    return pose(mix(breathe(READY_POSE, 0), BACK_POSE, ease(t, 0, .45)), left=PHONE_HAND, release=ease(t, .45, .95))


def clips_only(clips):
    """Returns a file that only contains clips, for the joints of Hands.glb and for the rope."""
    joints = hand_joints(HANDS) | {"sheng_zi": (None, (0, 0, 0))}
    glb = skeleton(joints)
    add_clips(glb, joints, clips)
    return glb


def muffler(_):
    """Returns a silencer that replaces the muzzle brake of FieldSniper."""
    shell = [(.815, .0120), (.818, .0205), (.850, .0205), (.853, .0190), (1.000, .0190), (1.006, .0165), (1.006, .0060), (.985, .0055)]
    return static_model([tube(shell, "dark", BORE_Z, ends=("dark", "pad"), bands={2: "steel"})],
                        {}, {"Muffler": (None, (0, 0, 0))}, shadow_distance=.03)


ITEMS = {name: (rifle, spec) for name, spec in GUNS.items()} | {"SlideRope": (rope, ROPE), "Muffler": (muffler, None), "Entries": (clips_only, ENTRY_CLIPS),
         "FieldHands": (clips_only, {"FP_IdleFire": (9, kick), "TakePhone": (36, take_phone), "PutDownPhone": (36, lambda t: take_phone(1 - t))}),
         "Phone": (phone, PHONE_COLOURS)}


def make_arms(name, path):
    build, spec = ITEMS[name]
    glb = build(spec)
    if name in GUNS:             # a loading clip for guns that are shown without hands
        glb.clip("GunReload", {("bolt", "translation"): [(0, BORE_Z, -.070 * (ease(t, 6, 12) - ease(t, 15, 20))) for t in range(25)]})
    glb.write(path)
    return f"{glb.triangle_count()} triangles" if "meshes" in glb.gltf else f"{len(spec)} clips"
