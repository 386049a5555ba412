"""The hunter's rifles as numbers, and what they share, so that every rifle fits the hands and the eye:

trigger at the origin, bore at BORE, scope axis at SIGHT with its rear rim at f = -0.045, the grip's place, and a fore-end
0.020 to 0.0255 half wide under the left hand at f = 0.27. Silhouette tells them apart, colour comes second.
"""
from shapes import box, peg, rod, slab, still, stud, tube

BORE, SIGHT = .058, .112


def grip(colour, depth=.021, width=.0165, low=-.086, **options):
    return rod([(-.046, 0, .014, depth + .002, width + .001), (-.052, 0, -.004, depth, width), (-.066, 0, -.040, depth, width),
                (-.080, 0, low + .006, depth + .001, width + .001), (-.083, 0, low, depth - .004, width - .004)], colour, sides=8, **options)


def trigger():
    return [
        rod([(.006, 0, .018, .0040, .0045), (.001, 0, .004, .0038, .0045), (.002, 0, -.008, .0033, .0043), (.008, 0, -.016, .0022, .0040)], "bright", sides=4),
        rod([(.050, 0, .016, .0028, .0078), (.046, 0, -.014, .0028, .0078), (.032, 0, -.024, .0028, .0078), (-.004, 0, -.026, .0028, .0078),
             (-.024, 0, -.020, .0028, .0078), (-.032, 0, .010, .0028, .0078)], "dark", sides=4)]


def handle(c):
    """What the right hand draws back."""
    return [
        rod([(-.030, -.010, .060, .0050, .0060), (-.031, -.030, .056, .0042, .0050), (-.036, -.046, .044, .0038, .0045), (-.040, -.054, .034, .0040, .0045)],
            "bright", (1, 0, 0), sides=6),
        rod([(-.039, -.051, .038, .0050, .0050), (-.041, -.056, .031, .0095, .0095), (-.043, -.061, .023, .0100, .0100), (-.044, -.065, .017, .0055, .0055)],
            c.get("knob", "dark"), (1, 0, 0), sides=8)]


def action(c):
    """Receiver, trigger and guard; the bolt is a node of its own."""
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
        tube([(-.070, .0088), (.050, .0088)], "bright", BORE, sides=6),
        tube([(-.094, .0070), (-.090, .0105), (-.068, .0125), (-.060, .0125)], c.get("shroud", "bright"), BORE, sides=10),
        *handle(c)]
    return parts + [p.on("bolt") for p in bolt]


def scope(front=.285, bell=.0255, body=.0145, turret=.012, rings=(.035, .165), band=None, glass="glass"):
    """Rear rim and axis are the same on every rifle. The two lenses are recessed end caps."""
    tubes = [
        tube([(-.036, .0170), (-.045, .0180), (-.045, .0212), (-.018, .0212), (-.014, .0195), (-.006, .0195), (-.002, .0212), (.008, .0205), (.022, body),
              (front - .085, body), (front - .050, bell - .002), (front - .008, bell), (front, bell), (front, bell - .003), (front - .010, bell - .0045)],
             "dark", SIGHT, sides=12, ends=(glass, "lens"), bands={4: band or "steel", 5: band or "steel", 10: band or "dark"}),
        box(.078, .122, SIGHT - .0175, SIGHT + .0175, .0175, "dark", cut=.45),
        stud(.100, 0, SIGHT + .015, SIGHT + .034, turret, "steel"),
        peg(.100, -.015, -.034, SIGHT, turret, "steel"),
        peg(.100, .015, .026, SIGHT, turret * .9, "steel")]
    for f in rings:
        tubes += [tube([(f - .008, body), (f - .007, body + .0035), (f + .007, body + .0035), (f + .008, body)], "steel", SIGHT, sides=8),
                  box(f - .008, f + .008, .074, SIGHT - body, .0085, "steel")]
    return [p.on("scope") for p in tubes] + [tube([(-.0385, .0172), (-.0370, .0172)], glass, SIGHT, ends=(glass, None)).on("lens")]


def magazine(low=-.020, colour="dark", lean=.006, f=.105, half=.034):
    slope = lean / (.030 - low)
    return [rod([(f + slope * (.030 - z), 0, z, half, w) for z, w in ((.030, .0130), (low + .009, .0130), (low + .0089, .0148), (low, .0148))],
                colour, cut=.25, bands={2: "steel"}).on("magazine")]


def barrel(end, r0=.0125, r1=.0090, colour="steel", sides=10, **options):
    return tube([(.170, r0 + .003), (.215, r0 + .002), (.245, r0), (end, r1), (end, .0045)],
                colour, BORE, sides=sides, ends=(colour, "pad"), **options)


def brake(f, long=.075, r=.0150, colour="dark", groove="steel", cuts=3):
    """Muzzle piece with grooves."""
    rings, step = [(f, .009), (f + .002, r)], (long - .016) / cuts
    for i in range(cuts):
        a = f + .010 + i * step
        rings += [(a, r), (a, r * .74), (a + step * .45, r * .74), (a + step * .45, r)]
    rings += [(f + long - .002, r), (f + long, r - .002), (f + long, .0055), (f + long - .02, .005)]
    return tube(rings, colour, BORE, sides=8, ends=(colour, "pad"), bands={3 + 4 * i: groove for i in range(cuts)})


WALNUT = ["wood", "wood", "wood", "grain", "wood_low", "wood_low", "grain", "wood_low", "wood_low", "grain"]

RIFLES = {
    "OldFaithful": dict(
        title="Old Faithful", grade=1, muzzle=.765,
        colours=dict(wood="#8f8270", grain="#7f7260", wood_low="#6c6050", steel="#46525a", leather="#5b3d2b", lace="#d9c9a6"),
        parts=lambda c: [
            slab([(-.335, -.082, .026, .0190), (-.270, -.070, .030, .0195), (-.185, -.046, .032, .0185), (-.120, -.024, .030, .0165),
                  (-.085, -.010, .031, .0165), (-.045, .008, .044, .0190), (.0, .014, .050, .0215), (.165, .015, .050, .0220),
                  (.280, .022, .050, .0200), (.395, .031, .050, .0165), (.430, .030, .051, .0175), (.440, .034, .049, .0140)], "wood", strips=WALNUT),
            slab([(-.347, -.084, .026, .0185), (-.333, -.084, .027, .0200)], "pad", sides=10),
            rod([(-.046, 0, .014, .022, .0165), (-.060, 0, -.012, .022, .0165), (-.080, 0, -.046, .0200, .0155), (-.090, 0, -.066, .0130, .0120)],
                "wood_low", sides=8),
            slab([(-.262, -.071, .0325, .0215), (-.168, -.044, .0345, .0205)], "leather", sides=10, ends=("leather", "leather")),
            *[peg(f, .0185, .0230, z, .0030, "lace", 5) for f in (-.247, -.215, -.183) for z in (-.024, .004)],
            barrel(.765, .0115, .0080),
            box(.735, .752, BORE + .007, BORE + .021, .0022, "dark"),
            slab([(.050, .002, .020, .0125), (.150, .004, .020, .0125)], "dark", cut=.3).on("magazine"),
            stud(.360, 0, .014, .028, .0050, "bright", 6), stud(-.285, 0, -.086, -.070, .0050, "bright", 6),
            *scope(front=.245, bell=.0185, turret=.0095)]),
    "MoorKeeper": dict(
        title="Moor Keeper", grade=2, muzzle=.765,
        colours=dict(poly="#76834c", poly_low="#59663a", poly_top="#8b985c", steel="#39443f", knob="#76834c"),
        parts=lambda c: [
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
            tube([(.735, .0095), (.737, .0125), (.763, .0125), (.765, .0110), (.765, .0050), (.755, .0045)], "dark", BORE, sides=8, ends=("dark", "pad")),
            *magazine(-.022), *scope(front=.270, bell=.0225)]),
    "Ridgeline7": dict(
        title="Ridgeline 7", grade=3, muzzle=.820,
        colours=dict(wood="#8f5c38", grain="#7d4e2e", wood_low="#653f25", steel="#3a474e"),
        parts=lambda c: [
            slab([(-.335, -.102, .028, .0205), (-.275, -.092, .034, .0215), (-.200, -.070, .037, .0205), (-.140, -.046, .035, .0185),
                  (-.098, -.022, .030, .0170), (-.065, -.004, .034, .0175), (-.035, .010, .046, .0200), (.0, .014, .051, .0225),
                  (.170, .014, .051, .0235), (.300, .020, .051, .0220), (.385, .029, .050, .0185), (.402, .036, .047, .0140)], "wood", strips=WALNUT, bands={10: "dark"}),
            slab([(-.350, -.106, .028, .0195), (-.333, -.105, .030, .0215)], "pad", sides=10),
            slab([(-.262, -.010, .042, .0140), (-.235, -.014, .048, .0170), (-.165, -.010, .047, .0170), (-.140, .002, .038, .0120)], "wood", x=.009, sides=8),
            grip("wood_low", low=-.080), rod([(-.081, 0, -.076, .0200, .0165), (-.084, 0, -.084, .0200, .0165)], "dark", sides=8),
            barrel(.750), brake(.745),
            *magazine(-.030), stud(.350, 0, .012, .026, .0050, "bright", 6), stud(-.270, 0, -.106, -.088, .0050, "bright", 6),
            *scope()]),
    "Frostwhisper": dict(
        title="Frostwhisper", grade=4, muzzle=.930,
        colours=dict(ice="#98abb3", ice_low="#74899a", ice_top="#aebfc5", steel="#4a5c68", dark="#2b3841", frost="#6fb6d6", lens="#6fc3e8"),
        parts=lambda c: [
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
                  (.930, .0165), (.930, .0060), (.910, .0055)], "dark", BORE, sides=12, ends=("dark", "pad"), bands={4: "frost", 3: "frost", 5: "frost"}),
            *magazine(-.038, lean=.010), *scope(front=.315, bell=.0285, turret=.0135, band="frost")]),
    "Emberfall": dict(
        title="Emberfall", grade=5, muzzle=.800,
        colours=dict(red="#a3382c", red_low="#6f211f", glow="#ff8440", steel="#3c3638", dark="#251f22", bright="#d09a5a", lens="#ffb066", knob="#ff8440"),
        parts=lambda c: [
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
            barrel(.735, .0145, .0125, sides=8), tube([(.440, .0142), (.442, .0165), (.456, .0165), (.458, .0142)], "glow", BORE, sides=8),
            brake(.728, .072, .0175, "dark", "glow", 2),
            *magazine(-.034, "dark", .012), box(-.040, .160, .0505, .0545, .0200, "bright", cut=.3),
            *scope(front=.295, bell=.0270, turret=.0130, band="bright")]),
    "Nightjar": dict(
        title="Nightjar", grade=5, muzzle=.905,
        colours=dict(night="#3f3a58", night_low="#29263d", night_top="#5a5480", plume="#c9a37a", steel="#34343f", dark="#1d1d27", bright="#9a93b4",
                     lens="#b98cff", glass="#c7b2f2", amber="#ffb347"),
        parts=lambda c: [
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
            barrel(.850, .0130, .0105, "dark"), tube([(.560, .0122), (.562, .0145), (.572, .0145), (.574, .0122)], "amber", BORE, sides=6),
            brake(.840, .065, .0160, "dark", "plume", 3),
            *magazine(-.042, "night_low", .014), *scope(front=.325, bell=.0290, turret=.0135, band="plume", glass="glass")]),
}


def rifle(spec):
    parts = spec["parts"](spec["colours"]) + spec.get("action", action)(spec["colours"])
    nodes = {                                          # name: (parent, place); the game finds these by name
        "Body": (None, (0, 0, 0)), "bolt": ("Body", (0, 0, BORE)), "magazine": ("Body", (.105, 0, .030)),
        "scope": ("Body", (.100, 0, SIGHT)), "lens": ("scope", (-.0385, 0, SIGHT)),
        # The game clears these mounts before it puts another part there.
        "qiangKouRoot": ("Body", (spec["muzzle"], 0, BORE)), "miaoJingRoot": ("Body", (.100, 0, SIGHT)), "danJiaRoot": ("Body", (.105, 0, .030))}
    return still(parts, spec["colours"], nodes, reach=.07, extras={"title": spec["title"], "grade": spec["grade"]})
