"""The hunter's rifles as numbers, and the parts that they share.

All have the same measures, so that every rifle fits the hands and the eye: the trigger is at the origin, the
bore at the height BORE_Z, the scope's axis at SIGHT_Z with its rear rim at f = -0.045, the grip is always in the
same place, and the fore-end is 0.040 to 0.051 wide where the left hand holds it, at f = 0.27. The silhouette
distinguishes the rifles; colour comes second.
"""
from shapes import box, peg, prism, rod, slab, static_model, stud, tube

BORE_Z, SIGHT_Z = .058, .112


def grip(colour, depth=.021, width=.0165, bottom=-.086, **options):
    return rod([(-.046, 0, .014, depth + .002, width + .001), (-.052, 0, -.004, depth, width), (-.066, 0, -.040, depth, width),
                (-.080, 0, bottom + .006, depth + .001, width + .001), (-.083, 0, bottom, depth - .004, width - .004)], colour, sides=8, **options)


def trigger_blade():
    return rod([(.006, 0, .018, .0040, .0045), (.001, 0, .004, .0038, .0045), (.002, 0, -.008, .0033, .0043), (.008, 0, -.016, .0022, .0040)], "bright", sides=4)


def trigger():
    return [
        trigger_blade(),
        rod([(.050, 0, .016, .0028, .0078), (.046, 0, -.014, .0028, .0078), (.032, 0, -.024, .0028, .0078), (-.004, 0, -.026, .0028, .0078),
             (-.024, 0, -.020, .0028, .0078), (-.032, 0, .010, .0028, .0078)], "dark", sides=4)]


def bolt_handle(palette):
    """Returns the bolt handle, which the right hand pulls back."""
    return [
        rod([(-.030, -.010, .060, .0050, .0060), (-.031, -.030, .056, .0042, .0050), (-.036, -.046, .044, .0038, .0045), (-.040, -.054, .034, .0040, .0045)],
            "bright", (1, 0, 0), sides=6),
        rod([(-.039, -.051, .038, .0050, .0050), (-.041, -.056, .031, .0095, .0095), (-.043, -.061, .023, .0100, .0100), (-.044, -.065, .017, .0055, .0055)],
            palette.get("knob", "dark"), (1, 0, 0), sides=8)]


def action(palette):
    """Returns receiver, trigger and guard. The bolt is a node of its own."""
    parts = [
        slab([(-.062, .040, .072, .0130), (-.054, .034, .078, .0175), (.040, .032, .079, .0185), (.046, .032, .076, .0175),
              (.118, .032, .076, .0175), (.124, .032, .079, .0185), (.176, .034, .079, .0185), (.184, .040, .075, .0150)],
             "steel", cut=.38),
        # a rail with slots, right under the eye
        slab([(-.046, .0770, .0822, .0086), (.172, .0770, .0822, .0086)], "dark", cut=.3),
        *[box(f, f + .0085, .0815, .0858, .0100, "steel", cut=.3) for f in (-.043, -.026, -.009, .008, .052, .069, .128, .145)],
        box(-.058, -.051, .060, .0800, .0125, "dark", cut=.4),
        box(.050, .114, .056, .072, .003, "dark", x=-.0160, cut=.1),
        box(.056, .108, .059, .068, .003, "bright", x=-.0172, cut=.3),
        *trigger()]
    bolt = [
        tube([(-.070, .0088), (.050, .0088)], "bright", BORE_Z, sides=6),
        tube([(-.094, .0070), (-.090, .0105), (-.068, .0125), (-.060, .0125)], palette.get("shroud", "bright"), BORE_Z, sides=10),
        *bolt_handle(palette)]
    return parts + [p.with_node("bolt") for p in bolt]


def lever_action(palette):
    """Returns a tall receiver with flat sides, and the loading lever: a loop around the fingers."""
    loop = [(.052, .014), (.050, -.012), (.036, -.025), (.006, -.028), (-.010, -.036), (-.020, -.062), (-.030, -.090), (-.052, -.105), (-.086, -.104),
            (-.103, -.090), (-.101, -.066), (-.092, -.046)]
    return [
        slab([(-.064, .016, .062, .0150), (-.054, .010, .075, .0185), (.030, .006, .079, .0190), (.150, .006, .079, .0190), (.168, .016, .077, .0175)],
             "frame", cut=.30),
        slab([(-.030, .0770, .0822, .0070), (.156, .0770, .0822, .0070)], "dark", cut=.3),
        box(.030, .108, .050, .070, .003, "dark", x=-.0170, cut=.1), box(.036, .102, .053, .066, .003, "bright", x=-.0182, cut=.3),
        # Loading gate.
        rod([(.040, -.0165, .030, .0085, .0040), (.112, -.0165, .032, .0085, .0040)], "bright", cut=.45),
        *[peg(f, -.0170, -.0215, z, .0042, "dark", 6) for f, z in ((-.020, .030), (.134, .022))],
        trigger_blade(), rod([(f, 0, z, .0048, .0085) for f, z in loop], "frame_low", sides=4).with_node("bolt"),
        tube([(-.078, .0060), (-.074, .0090), (-.058, .0105), (-.040, .0105)], "bright", BORE_Z, sides=8),
        rod([(-.058, 0, .066, .0050, .0055), (-.070, 0, .078, .0045, .0055), (-.082, 0, .082, .0035, .0065)], "dark", cut=.3)]


def falling_block(palette):
    """Returns a short, high frame. The block is behind the barrel, and a lever below the guard lowers it."""
    spur = [(.052, .014), (.050, -.014), (.034, -.026), (.004, -.029), (-.010, -.038), (-.019, -.062), (-.024, -.086), (-.016, -.104), (.002, -.106), (.008, -.092)]
    return [
        slab([(-.066, .022, .050, .0145), (-.052, .010, .066, .0190), (-.020, .002, .078, .0205), (.062, .000, .080, .0210), (.082, .010, .078, .0200)],
             "brass", cut=.28),
        box(-.034, .054, .020, .060, .003, "brass_low", x=-.0200, cut=.25), box(-.026, .046, .025, .055, .003, "gold", x=-.0210, cut=.25),
        peg(.010, -.0220, -.0262, .040, .0075, "brass_low", 8), peg(.038, -.0220, -.0250, .034, .0040, "dark", 6),
        *trigger()[:1], rod([(f, 0, z, .0048, .0080) for f, z in spur], "brass", sides=4).with_node("bolt"),
        slab([(-.046, .050, .0740, .0110), (-.036, .050, .0830, .0120), (.044, .050, .0830, .0120), (.054, .050, .0780, .0110)], "bright", cut=.3),
        box(-.012, .052, .0800, .0838, .0060, "dark", cut=.1)]


def scope(front=.285, bell_radius=.0255, tube_radius=.0145, turret_radius=.012, ring_positions=(.035, .165), band_colour=None, glass_colour="glass"):
    """Returns a scope. Its rear rim and its axis are the same on every rifle. The two
    lenses are recessed end caps."""
    tubes = [
        tube([(-.036, .0170), (-.045, .0180), (-.045, .0212), (-.018, .0212), (-.014, .0195), (-.006, .0195), (-.002, .0212), (.008, .0205), (.022, tube_radius),
              (front - .085, tube_radius), (front - .050, bell_radius - .002), (front - .008, bell_radius),
              (front, bell_radius), (front, bell_radius - .003), (front - .010, bell_radius - .0045)],
             "dark", SIGHT_Z, sides=12, ends=(glass_colour, "lens"),
             bands={4: band_colour or "steel", 5: band_colour or "steel", 10: band_colour or "dark"}),
        box(.078, .122, SIGHT_Z - .0175, SIGHT_Z + .0175, .0175, "dark", cut=.45),
        stud(.100, 0, SIGHT_Z + .015, SIGHT_Z + .034, turret_radius, "steel"),
        peg(.100, -.015, -.034, SIGHT_Z, turret_radius, "steel"),
        peg(.100, .015, .026, SIGHT_Z, turret_radius * .9, "steel")]
    for f in ring_positions:
        tubes += [tube([(f - .008, tube_radius), (f - .007, tube_radius + .0035),
                        (f + .007, tube_radius + .0035), (f + .008, tube_radius)], "steel", SIGHT_Z, sides=8),
                  box(f - .008, f + .008, .074, SIGHT_Z - tube_radius, .0085, "steel")]
    return ([part.with_node("scope") for part in tubes]
            + [tube([(-.0385, .0172), (-.0370, .0172)], glass_colour, SIGHT_Z, ends=(glass_colour, None)).with_node("lens")])


def long_scope(front=.500, tube_radius=.0110, ring_positions=(.020, .420)):
    """Returns an old-fashioned scope: thin, nearly as long as the barrel, mounted at both ends."""
    tubes = [
        tube([(-.036, .0170), (-.045, .0180), (-.045, .0212), (-.022, .0212), (-.016, .0170), (-.004, tube_radius + .002),
              (.006, tube_radius), (front - .070, tube_radius), (front - .060, tube_radius + .004),
              (front, tube_radius + .005), (front, tube_radius + .002), (front - .010, tube_radius + .001)],
             "dark", SIGHT_Z, sides=10, ends=("glass", "lens"), bands={3: "brass", 4: "brass_low", 7: "brass", 8: "brass", 9: "brass_low"})]
    for f in ring_positions:
        tubes += [box(f - .011, f + .011, SIGHT_Z - .0185, SIGHT_Z + .0155, .0165, "brass", cut=.4), box(f - .009, f + .009, .070, SIGHT_Z - .016, .0075, "brass_low"),
                  stud(f, 0, SIGHT_Z + .014, SIGHT_Z + .029, .0075, "brass", 8), peg(f, -.0145, -.0290, SIGHT_Z, .0075, "brass", 8)]
    return ([part.with_node("scope") for part in tubes]
            + [tube([(-.0385, .0172), (-.0370, .0172)], "glass", SIGHT_Z, ends=("glass", None)).with_node("lens")])


def magazine(bottom=-.020, colour="dark", lean=.006, f=.105, half_length=.034):
    slope = lean / (.030 - bottom)
    return [rod([(f + slope * (.030 - z), 0, z, half_length, w)
                 for z, w in ((.030, .0130), (bottom + .009, .0130), (bottom + .0089, .0148), (bottom, .0148))],
                colour, cut=.25, bands={2: "steel"}).with_node("magazine")]


def barrel(muzzle, rear_radius=.0125, front_radius=.0090, colour="steel", sides=10, **options):
    return tube([(.170, rear_radius + .003), (.215, rear_radius + .002), (.245, rear_radius), (muzzle, front_radius), (muzzle, .0045)],
                colour, BORE_Z, sides=sides, ends=(colour, "pad"), **options)


def muzzle_brake(f, length=.075, radius=.0150, colour="dark", groove_colour="steel", groove_count=3):
    """Returns a muzzle brake with grooves."""
    rings, groove_step = [(f, .009), (f + .002, radius)], (length - .016) / groove_count
    for i in range(groove_count):
        groove_start = f + .010 + i * groove_step
        rings += [(groove_start, radius), (groove_start, radius * .74),
                  (groove_start + groove_step * .45, radius * .74), (groove_start + groove_step * .45, radius)]
    rings += [(f + length - .002, radius), (f + length, radius - .002), (f + length, .0055), (f + length - .02, .005)]
    return tube(rings, colour, BORE_Z, sides=8, ends=(colour, "pad"), bands={3 + 4 * i: groove_colour for i in range(groove_count)})


WALNUT_STRIPS = ["wood", "wood", "wood", "grain", "wood_low", "wood_low", "grain", "wood_low", "wood_low", "grain"]

RIFLES = {
    "OldFaithful": dict(
        title="Old Faithful", grade=1, muzzle=.765,
        colours=dict(wood="#8f8270", grain="#7f7260", wood_low="#6c6050", steel="#46525a", leather="#5b3d2b", lace="#d9c9a6"),
        parts=lambda palette: [
            slab([(-.335, -.082, .026, .0190), (-.270, -.070, .030, .0195), (-.185, -.046, .032, .0185), (-.120, -.024, .030, .0165),
                  (-.085, -.010, .031, .0165), (-.045, .008, .044, .0190), (.0, .014, .050, .0215), (.165, .015, .050, .0220),
                  (.280, .022, .050, .0200), (.395, .031, .050, .0165), (.430, .030, .051, .0175), (.440, .034, .049, .0140)],
                 "wood", strips=WALNUT_STRIPS),
            slab([(-.347, -.084, .026, .0185), (-.333, -.084, .027, .0200)], "pad", sides=10),
            rod([(-.046, 0, .014, .022, .0165), (-.060, 0, -.012, .022, .0165), (-.080, 0, -.046, .0200, .0155), (-.090, 0, -.066, .0130, .0120)],
                "wood_low", sides=8),
            slab([(-.262, -.071, .0325, .0215), (-.168, -.044, .0345, .0205)], "leather", sides=10, ends=("leather", "leather")),
            *[peg(f, .0185, .0230, z, .0030, "lace", 5) for f in (-.247, -.215, -.183) for z in (-.024, .004)],
            barrel(.765, .0115, .0080),
            box(.735, .752, BORE_Z + .007, BORE_Z + .021, .0022, "dark"),
            slab([(.050, .002, .020, .0125), (.150, .004, .020, .0125)], "dark", cut=.3).with_node("magazine"),
            stud(.360, 0, .014, .028, .0050, "bright", 6), stud(-.285, 0, -.086, -.070, .0050, "bright", 6),
            *scope(front=.245, bell_radius=.0185, turret_radius=.0095)]),
    "MoorKeeper": dict(
        title="Moor Keeper", grade=2, muzzle=.765,
        colours=dict(poly="#76834c", poly_low="#59663a", poly_top="#8b985c", steel="#39443f", knob="#76834c"),
        parts=lambda palette: [
            slab([(-.325, .004, .034, .0170), (-.200, .004, .036, .0180), (-.100, .006, .034, .0170), (-.045, .008, .046, .0190), (.0, .014, .051, .0225),
                  (.170, .014, .051, .0235), (.190, .010, .051, .0245), (.330, .016, .051, .0235), (.400, .024, .050, .0200), (.412, .032, .047, .0150)],
                 "poly", strips=["poly", "poly_top", "poly_top", "poly_top", "poly", "poly_low", "poly_low", "poly_low", "poly_low", "poly_low"]),
            rod([(-.318, 0, .020, .020, .0165), (-.318, 0, -.085, .021, .0165)], "poly_low", cut=.3),
            rod([(-.320, 0, -.080, .0130, .0150), (-.215, 0, -.056, .0120, .0145), (-.135, 0, -.052, .0110, .0140), (-.078, 0, -.066, .0110, .0145)],
                "poly_low", cut=.35),
            slab([(-.352, -.098, .036, .0170), (-.337, -.100, .038, .0185)], "pad", cut=.3),
            slab([(-.245, .028, .049, .0140), (-.235, .028, .053, .0150), (-.135, .028, .052, .0150), (-.125, .028, .047, .0140)], "dark", cut=.4),
            grip("poly_low"),
            *[box(f, f + .012, .022, .032, .0252, "dark", cut=.1) for f in (.335, .305, .205)],
            barrel(.745, .0125, .0095),
            tube([(.735, .0095), (.737, .0125), (.763, .0125), (.765, .0110), (.765, .0050), (.755, .0045)], "dark", BORE_Z, sides=8, ends=("dark", "pad")),
            *magazine(-.022), *scope(front=.270, bell_radius=.0225)]),
    "Ridgeline7": dict(
        title="Ridgeline 7", grade=3, muzzle=.820,
        colours=dict(wood="#8f5c38", grain="#7d4e2e", wood_low="#653f25", steel="#3a474e"),
        parts=lambda palette: [
            slab([(-.335, -.102, .028, .0205), (-.275, -.092, .034, .0215), (-.200, -.070, .037, .0205), (-.140, -.046, .035, .0185),
                  (-.098, -.022, .030, .0170), (-.065, -.004, .034, .0175), (-.035, .010, .046, .0200), (.0, .014, .051, .0225),
                  (.170, .014, .051, .0235), (.300, .020, .051, .0220), (.385, .029, .050, .0185), (.402, .036, .047, .0140)], "wood", strips=WALNUT_STRIPS, bands={10: "dark"}),
            slab([(-.350, -.106, .028, .0195), (-.333, -.105, .030, .0215)], "pad", sides=10),
            slab([(-.262, -.010, .042, .0140), (-.235, -.014, .048, .0170), (-.165, -.010, .047, .0170), (-.140, .002, .038, .0120)], "wood", x=.009, sides=8),
            grip("wood_low", bottom=-.080), rod([(-.081, 0, -.076, .0200, .0165), (-.084, 0, -.084, .0200, .0165)], "dark", sides=8),
            barrel(.750), muzzle_brake(.745),
            *magazine(-.030), stud(.350, 0, .012, .026, .0050, "bright", 6), stud(-.270, 0, -.106, -.088, .0050, "bright", 6),
            *scope()]),
    "Frostwhisper": dict(
        title="Frostwhisper", grade=4, muzzle=.930,
        colours=dict(ice="#98abb3", ice_low="#74899a", ice_top="#aebfc5", steel="#4a5c68", dark="#2b3841", frost="#6fb6d6", lens="#6fc3e8"),
        parts=lambda palette: [
            slab([(-.325, -.020, .030, .0180), (-.210, -.014, .032, .0185), (-.110, -.004, .031, .0175), (-.045, .006, .046, .0200), (.0, .013, .052, .0235),
                  (.180, .013, .052, .0240), (.200, .006, .052, .0250), (.400, .012, .052, .0240), (.440, .026, .050, .0190)],
                 "ice", cut=.42, strips=["ice", "ice_top", "ice_top", "ice_top", "ice", "ice_low", "ice_low", "ice_low"]),
            rod([(-.316, 0, .010, .0220, .0170), (-.312, 0, -.060, .0240, .0170), (-.306, 0, -.104, .0160, .0150)], "ice_low", cut=.35),
            rod([(-.300, 0, -.060, .0140, .0120), (-.230, 0, -.026, .0120, .0120), (-.180, 0, -.008, .0100, .0120)], "ice_low", cut=.35),
            slab([(-.356, -.112, .034, .0170), (-.336, -.114, .036, .0190)], "pad", cut=.3),
            slab([(-.255, .040, .056, .0150), (-.245, .038, .062, .0180), (-.130, .038, .061, .0180), (-.115, .040, .052, .0140)], "ice_top", cut=.45),
            *[stud(f, 0, .026, .042, .0055, "bright", 6) for f in (-.215, -.160)],
            grip("dark"),
            *[box(f, f + .020, .024, .034, .0256, "frost", cut=.3) for f in (.360, .326, .292)],
            barrel(.720, .0140, .0115, sides=12, strips=["steel", "dark"]),
            tube([(.700, .0120), (.703, .0200), (.716, .0215), (.755, .0215), (.757, .0195), (.763, .0195), (.765, .0215), (.915, .0215), (.928, .0185),
                  (.930, .0165), (.930, .0060), (.910, .0055)], "dark", BORE_Z, sides=12, ends=("dark", "pad"), bands={4: "frost", 3: "frost", 5: "frost"}),
            *magazine(-.038, lean=.010), *scope(front=.315, bell_radius=.0285, turret_radius=.0135, band_colour="frost")]),
    "Emberfall": dict(
        title="Emberfall", grade=5, muzzle=.800,
        colours=dict(red="#a3382c", red_low="#6f211f", glow="#ff8440", steel="#3c3638", dark="#251f22", bright="#d09a5a", lens="#ffb066", knob="#ff8440"),
        parts=lambda palette: [
            slab([(-.330, .000, .040, .0200), (-.250, .004, .045, .0215), (-.160, .008, .042, .0205), (-.095, .010, .034, .0180), (-.045, .008, .046, .0200),
                  (.0, .013, .052, .0235), (.170, .012, .052, .0245), (.240, .008, .052, .0250), (.350, .018, .052, .0220), (.420, .034, .051, .0160),
                  (.440, .042, .050, .0110)],
                 "red", sides=12, strips=["red_low", "glow", "red", "red", "glow", "red_low", "red_low", "glow", "red_low", "red_low", "glow", "red_low"]),
            rod([(-.318, 0, .012, .0240, .0190), (-.308, 0, -.050, .0300, .0190), (-.300, 0, -.098, .0340, .0175), (-.302, 0, -.110, .0280, .0140)], "red",
                cut=.35, bands={1: "red_low"}),
            rod([(-.290, 0, -.092, .0130, .0150), (-.200, 0, -.076, .0115, .0150), (-.130, 0, -.072, .0110, .0150), (-.076, 0, -.078, .0100, .0150)],
                "red_low", cut=.4),
            slab([(-.356, -.116, .040, .0180), (-.336, -.118, .044, .0205)], "pad", cut=.3),
            slab([(-.336, -.116, .042, .0208), (-.331, -.115, .041, .0208)], "glow", cut=.3),
            grip("red"),
            barrel(.735, .0145, .0125, sides=8), tube([(.440, .0142), (.442, .0165), (.456, .0165), (.458, .0142)], "glow", BORE_Z, sides=8),
            muzzle_brake(.728, .072, .0175, "dark", "glow", 2),
            *magazine(-.034, "dark", .012), box(-.040, .160, .0505, .0545, .0200, "bright", cut=.3),
            *scope(front=.295, bell_radius=.0270, turret_radius=.0130, band_colour="bright")]),
    "Nightjar": dict(
        title="Nightjar", grade=5, muzzle=.905,
        colours=dict(night="#3f3a58", night_low="#29263d", night_top="#5a5480", plume="#c9a37a", steel="#34343f", dark="#1d1d27", bright="#9a93b4",
                     lens="#b98cff", glass="#c7b2f2", amber="#ffb347"),
        parts=lambda palette: [
            slab([(-.330, -.006, .036, .0170), (-.250, .002, .046, .0200), (-.130, .006, .038, .0190), (-.045, .006, .046, .0200), (.0, .012, .053, .0240),
                  (.180, .010, .053, .0245)],
                 "night", cut=.5, strips=["night", "night_top", "night_top", "night_top", "night", "night_low", "night_low", "night_low"]),
            rod([(-.322, 0, .010, .0200, .0165), (-.290, 0, -.048, .0230, .0165), (-.300, 0, -.112, .0170, .0140)], "night", cut=.45),
            rod([(-.290, 0, -.070, .0120, .0120), (-.190, 0, -.030, .0110, .0130), (-.110, 0, .006, .0110, .0140)], "night_low", cut=.45),
            slab([(-.352, -.118, .030, .0160), (-.332, -.120, .034, .0180)], "pad", cut=.3),
            *[slab([(f, .012, .034, w), (f + .014, .015, .031, w)], "plume", cut=.4) for f, w in ((-.238, .0208), (-.210, .0206), (-.182, .0203))],
            grip("night_low", width=.0160),
            slab([(.176, .006, .082, .0230), (.195, .002, .086, .0255), (.380, .010, .083, .0240), (.500, .026, .078, .0190), (.515, .036, .072, .0140)],
                 "night", cut=.55, strips=["night", "night_top", "night_top", "night_top", "night", "night_low", "night_low", "night_low"]),
            *[box(f, f + .030, .040, .050, w, "dark", cut=.2) for f, w in ((.215, .0259), (.262, .0256), (.309, .0252))],
            barrel(.850, .0130, .0105, "dark"), tube([(.560, .0122), (.562, .0145), (.572, .0145), (.574, .0122)], "amber", BORE_Z, sides=6),
            muzzle_brake(.840, .065, .0160, "dark", "plume", 3),
            *magazine(-.042, "night_low", .014),
            *scope(front=.325, bell_radius=.0290, turret_radius=.0135, band_colour="plume", glass_colour="glass")]),
    "Quickthorn": dict(
        title="Quickthorn", grade=2, muzzle=.585, action=lever_action,
        colours=dict(wood="#a3743e", grain="#8f6333", wood_low="#744f2a", frame="#8e9c97", frame_low="#6f7e7b", steel="#3c4a48", leather="#4d3527", tip="#b87048"),
        parts=lambda palette: [
            slab([(-.296, -.094, .022, .0185), (-.240, -.078, .027, .0205), (-.180, -.054, .029, .0195), (-.125, -.028, .029, .0170),
                  (-.090, -.010, .032, .0165), (-.056, .010, .052, .0170)], "wood", strips=WALNUT_STRIPS),
            rod([(-.306, 0, .030, .0080, .0185), (-.294, 0, -.008, .0080, .0190), (-.292, 0, -.050, .0080, .0190), (-.308, 0, -.104, .0080, .0180)],
                "frame_low", cut=.3),
            grip("wood_low", .0185, .0160, -.076),
            slab([(-.262, -.086, .0275, .0220), (-.166, -.050, .0305, .0210)], "leather", sides=10, ends=("leather", "leather")),
            *[rod([(f, -.0235, -.036 + up, .0052, .0052), (f, -.0235, .004 + up, .0052, .0052), (f, -.0235, .014 + up, .0030, .0030)], "brass",
                  (1, 0, 0), sides=6, bands={1: "tip"}) for f, up in ((-.250, -.010), (-.234, -.007), (-.218, -.004), (-.202, -.001), (-.186, .002))],
            slab([(.166, .006, .056, .0200), (.190, .006, .058, .0235), (.300, .010, .057, .0235), (.372, .014, .055, .0205), (.380, .018, .053, .0190)],
                 "wood", strips=WALNUT_STRIPS),
            slab([(.374, .013, .074, .0215), (.392, .013, .074, .0215)], "frame_low", cut=.45),
            tube([(.160, .0135), (.585, .0105), (.585, .0050)], "steel", BORE_Z, sides=8, ends=("steel", "pad")),
            tube([(.380, .0098), (.548, .0098), (.556, .0070)], "dark", .0300, sides=8).with_node("magazine"),
            slab([(.520, .018, .071, .0130), (.534, .018, .071, .0130)], "frame_low", cut=.45),
            prism([(.556, .066), (.578, .066), (.576, .086), (.570, .086)], -.0022, .0022, "brass"),
            *scope(front=.205, bell_radius=.0170, tube_radius=.0140, turret_radius=.0090, ring_positions=(.032, .150))]),
    "Swallowtail": dict(
        title="Swallowtail", grade=3, muzzle=.880,
        colours=dict(back="#2f68ad", back_low="#234c83", back_top="#4683c6", belly="#cdbf9f", throat="#b04c2c", steel="#33424f", knob="#b04c2c", lens="#7fb2e8"),
        parts=lambda palette: [
            slab([(-.176, .002, .034, .0125), (-.120, -.004, .033, .0160), (-.080, .002, .034, .0170), (-.045, .008, .046, .0190), (.0, .016, .051, .0215),
                  (.180, .018, .051, .0225), (.300, .024, .051, .0210), (.400, .034, .051, .0150), (.450, .042, .050, .0090)],
                 "back", sides=10, strips=["back", "back_top", "back_top", "back_top", "back", "back_low", "belly", "belly", "belly", "back_low"]),
            # the stock ends in two prongs
            rod([(-.150, 0, .022, .0110, .0125), (-.230, 0, .034, .0125, .0120), (-.310, 0, .045, .0125, .0120), (-.346, 0, .051, .0110, .0115)], "back", cut=.4),
            rod([(-.140, 0, .006, .0130, .0130), (-.200, 0, -.020, .0150, .0125), (-.280, 0, -.066, .0140, .0120), (-.352, 0, -.112, .0115, .0115)], "back_low", cut=.4),
            rod([(-.302, 0, .0437, .0136, .0130), (-.318, 0, .0463, .0132, .0128)], "throat", cut=.4),
            rod([(-.284, 0, -.0685, .0150, .0130), (-.300, 0, -.0788, .0144, .0128)], "throat", cut=.4),
            rod([(-.344, 0, .0507, .0140, .0140), (-.358, 0, .0530, .0150, .0130)], "pad", cut=.3),
            rod([(-.349, 0, -.1100, .0140, .0140), (-.364, 0, -.1198, .0150, .0130)], "pad", cut=.3),
            grip("back_low", .0195, .0155, -.082), rod([(-.080, 0, -.074, .0205, .0160), (-.084, 0, -.086, .0190, .0155)], "throat", sides=8),
            slab([(.404, .0320, .0525, .0160), (.428, .0365, .0525, .0130)], "throat", sides=10),
            tube([(.170, .0135), (.230, .0110), (.300, .0085), (.850, .0066), (.852, .0085), (.880, .0112), (.880, .0050)], "steel", BORE_Z, sides=10,
                 ends=("steel", "pad"), strips=["steel", "dark"], bands={4: "throat"}),
            *magazine(.004), *scope(front=.255, bell_radius=.0215, tube_radius=.0130, turret_radius=.0100, band_colour="throat")]),
    "LastWord": dict(
        title="Last Word", grade=4, muzzle=.800, action=falling_block,
        colours=dict(wood="#6f3f26", grain="#5d331f", wood_low="#472718", steel="#39414a", brass="#c08f42", brass_low="#956a2c", gold="#d8ab58", lens="#e0b871"),
        parts=lambda palette: [
            slab([(-.322, -.104, .040, .0205), (-.280, -.104, .046, .0225), (-.225, -.094, .049, .0230), (-.170, -.066, .042, .0205), (-.125, -.032, .032, .0175),
                  (-.092, -.010, .031, .0165), (-.056, .010, .046, .0170)], "wood", strips=WALNUT_STRIPS),
            slab([(-.286, -.034, .050, .0120), (-.255, -.040, .056, .0165), (-.190, -.030, .052, .0155), (-.160, -.010, .040, .0110)], "grain", x=.009, sides=8),
            # the butt plate, with two horns that hold on to the shoulder
            rod([(-.352, 0, .072, .0050, .0130), (-.338, 0, .052, .0075, .0190), (-.326, 0, .010, .0085, .0205), (-.328, 0, -.050, .0085, .0205), (-.344, 0, -.098, .0080, .0190),
                 (-.384, 0, -.122, .0060, .0130), (-.404, 0, -.118, .0035, .0100)], "brass", cut=.3),
            grip("wood_low", .0185, .0160, -.078), rod([(-.079, 0, -.074, .0195, .0165), (-.083, 0, -.083, .0185, .0160)], "brass", sides=8),
            slab([(.078, .010, .054, .0205), (.110, .010, .056, .0235), (.290, .014, .055, .0230), (.345, .022, .054, .0195), (.372, .016, .053, .0205), (.384, .024, .051, .0150)],
                 "wood", strips=WALNUT_STRIPS, bands={4: "dark"}),
            peg(.215, -.0225, -.0250, .032, .0050, "brass", 6),
            tube([(.070, .0185), (.120, .0175), (.790, .0150), (.800, .0130), (.800, .0050)], "steel", BORE_Z, sides=8, ends=("steel", "pad"), bands={0: "brass_low", 2: "brass"}),
            *[tube([(f, r), (f + .007, r)], "brass", BORE_Z, sides=8) for f, r in ((.398, .0178), (.770, .0164))],
            box(.752, .766, BORE_Z + .012, BORE_Z + .028, .0024, "brass"),
            *long_scope()]),
    "GreyHeron": dict(
        title="Grey Heron", grade=5, muzzle=.935,
        colours=dict(grey="#66747d", grey_low="#48545d", grey_top="#86949b", crest="#1f272d", down="#c3c6c0", bill="#e08a2e", bill_low="#b5641f", steel="#3a434a",
                     lens="#ffc070", knob="#e08a2e"),
        parts=lambda palette: [
            slab([(-.336, .010, .050, .0185), (-.180, .010, .052, .0195), (-.110, .008, .044, .0180), (-.045, .006, .046, .0200), (.0, .008, .053, .0240), (.180, .004, .054, .0250),
                  (.380, .008, .054, .0245), (.520, .014, .054, .0225), (.540, .024, .050, .0180)],
                 "grey", cut=.42, strips=["grey", "grey_top", "grey_top", "grey_top", "grey", "grey_low", "grey_low", "grey_low"]),
            slab([(-.336, -.070, .016, .0170), (-.230, -.060, .016, .0165), (-.190, -.012, .016, .0150)], "grey_low", cut=.4),
            slab([(-.358, -.096, .056, .0180), (-.338, -.098, .060, .0200)], "pad", cut=.3),
            slab([(-.290, .048, .062, .0140), (-.278, .048, .069, .0175), (-.165, .048, .068, .0175), (-.140, .044, .056, .0130)], "down", cut=.45),
            slab([(-.180, .022, .034, .0200), (-.330, .022, .034, .0200)], "crest", cut=.3),
            grip("crest"),
            *[box(f, f + .030, .026, .036, w, "crest", cut=.3) for f, w in ((.330, .0256), (.376, .0254), (.422, .0248), (.468, .0242))],
            tube([(.170, .0185), (.245, .0175), (.825, .0150), (.825, .0050)], "steel", BORE_Z, sides=10, strips=["steel", "crest"]),
            muzzle_brake(.820, .115, .0235, "bill", "crest", 2),
            # the bipod
            box(.452, .500, -.004, .016, .0160, "crest", cut=.3),
            *[p for side, leg_offset in ((1, .034), (-1, -.020)) for p in (
                rod([(.477, .014 * side, .004, .0090, .0090), (.477 + leg_offset, .034 * side, -.060, .0085, .0085)], "crest", (1, 0, 0), sides=6),
                rod([(.477 + leg_offset * .9, .033 * side, -.056, .0060, .0060),
                     (.477 + leg_offset * 2.1, .056 * side, -.130, .0060, .0060)], "bill", (1, 0, 0), sides=6),
                rod([(.466 + leg_offset * 2.1, .056 * side, -.132, .0055, .0085),
                     (.498 + leg_offset * 2.1, .057 * side, -.136, .0055, .0085)], "bill_low", sides=6))],
            *magazine(-.052, "crest", .010, half_length=.038),
            *scope(front=.375, bell_radius=.0320, tube_radius=.0165, turret_radius=.0150, ring_positions=(.035, .175), band_colour="bill")]),
}


def rifle(spec):
    parts = spec["parts"](spec["colours"]) + spec.get("action", action)(spec["colours"])
    nodes = {                                          # name: (parent, place); the game finds these by name
        "Body": (None, (0, 0, 0)), "bolt": ("Body", (0, 0, BORE_Z)), "magazine": ("Body", (.105, 0, .030)),
        "scope": ("Body", (.100, 0, SIGHT_Z)), "lens": ("scope", (-.0385, 0, SIGHT_Z)),
        # The game clears these mounts before it puts another part there.
        "qiangKouRoot": ("Body", (spec["muzzle"], 0, BORE_Z)), "miaoJingRoot": ("Body", (.100, 0, SIGHT_Z)), "danJiaRoot": ("Body", (.105, 0, .030))}
    return static_model(parts, spec["colours"], nodes, shadow_distance=.07, extras={"title": spec["title"], "grade": spec["grade"]})
