"""Things that people hold, wear and fly with.

Positions are (f, x, z) as in shapes.py. The origin is where a hand or a back holds the thing.
"""
import math

from shapes import Part, box, peg, pot, prism, rod, slab, static_model, stud, tube

COLOURS = dict(
    steel="#3A474E", dark="#222C32", bright="#8D9BA0", wood="#8A5F3C", wood_low="#6B4629", strap="#57422F", strap_low="#3E3129", rubber="#2B2F30",
    olive="#5F6E52", olive_low="#48563F", brass="#D29A45", canvas="#C96B3C", canvas_low="#A8522B", canvas_pale="#E6C98A", line="#4A4039", shell="#5D7480", shell_low="#465A66",
    glass="#9FD6EA", burnt="#2E2A28", burnt_low="#1F1C1B", glow="#E8843A")


def automatic():
    """A short rifle with a curved magazine."""
    return [box(-.16, .20, -.018, .048, .019, "steel", bands={}), box(-.10, .14, .046, .066, .014, "dark"),
            slab([(-.44, -.075, .036, .017), (-.40, -.078, .040, .019), (-.17, -.020, .040, .016)], "wood", cut=.3, ends=("wood_low", "wood_low")),
            slab([(.20, -.016, .050, .021), (.34, -.008, .052, .019), (.42, .002, .046, .016)], "wood", cut=.35, bands={1: "wood_low"}),
            tube([(.40, .011), (.62, .010), (.625, .014), (.665, .013)], "dark", z=.028, sides=7),
            stud(.60, 0, .034, .068, .006, "dark", sides=5), box(.13, .16, .060, .080, .010, "dark"),
            rod([(.075, 0, -.015, .026, .014), (.090, 0, -.085, .026, .014), (.122, 0, -.150, .025, .014), (.165, 0, -.200, .024, .014)], "dark", sides=6, cut=.25),
            rod([(-.035, 0, -.015, .022, .015), (-.062, 0, -.105, .021, .015)], "wood_low", sides=6, cut=.3)]


def pistol():
    return [box(-.065, .115, .020, .052, .014, "steel", ends=("dark", "dark")), box(-.035, .100, .004, .022, .012, "dark"),
            rod([(-.030, 0, .012, .024, .013), (-.052, 0, -.085, .023, .014)], "wood_low", cut=.3), stud(.105, 0, .050, .060, .003, "dark", sides=5),
            rod([(.030, 0, .004, .004, .004), (.022, 0, -.022, .004, .004), (-.014, 0, -.026, .004, .004)], "dark", sides=5)]


def long_rifle():
    """A sniper rifle with a scope."""
    return [slab([(-.46, -.095, .020, .018), (-.40, -.098, .026, .021), (-.16, -.034, .020, .017), (.10, -.022, .022, .020), (.40, -.004, .022, .015)], "olive", cut=.35, bands={0: "rubber", 3: "olive_low"}),
            tube([(-.14, .019), (.12, .018), (.14, .013), (.78, .010), (.785, .017), (.86, .017)], "dark", z=.036, sides=8),
            tube([(-.13, .021), (-.07, .021), (-.05, .014), (.10, .014), (.13, .025), (.20, .025)], "steel", z=.094, sides=8, ends=("glass", "glass")),
            box(-.03, -.01, .045, .090, .008, "dark"), box(.07, .09, .045, .090, .008, "dark"), peg(-.08, -.018, -.062, .030, .007, "bright", sides=6),
            rod([(-.060, 0, -.020, .022, .016), (-.092, 0, -.110, .021, .016)], "olive_low", cut=.3), box(.03, .10, -.085, -.018, .013, "dark")]


def bat():
    """A truncheon that points forwards from the hand."""
    return [tube([(-.07, .017), (-.06, .021), (.08, .019), (.10, .016), (.46, .022), (.50, .019)], "rubber", sides=8, bands={0: "strap", 1: "strap", 2: "strap_low"}),
            peg(.105, .012, .120, 0, .015, "rubber", sides=7)]


def grenade():
    return [pot([(-.050, .020), (-.035, .032), (.020, .034), (.042, .022)], "olive", sides=8, bands={1: "olive_low"}), stud(0, 0, .040, .066, .012, "bright", sides=6),
            rod([(.006, 0, .066, .004, .009), (.034, 0, .056, .004, .009), (.040, 0, -.010, .003, .008)], "bright", sides=4), peg(-.018, -.010, .016, .060, .009, "brass", sides=6)]


def rotor(x):
    """A level ring with rotor blades, beside the back."""
    ring = [(.26 * math.cos(a), x + .26 * math.sin(a), .30, .028, .012) for a in (i * math.pi / 6 for i in range(13))]
    blades = [prism([(-.245, -.004), (.245, -.004), (.245, .004), (-.245, .004)], -.026, .026, "bright").moved(x=x, z=.30, turn=turn) for turn in (20, 110)]
    return [rod(ring, "shell", width_axis=(0, 0, 1), sides=6), stud(0, x, .24, .33, .030, "dark", sides=7), *blades,
            rod([(0, x * .22, .14, .016, .016), (0, x * .62, .25, .014, .014), (0, x, .262, .014, .014)], "shell_low", sides=6)]


def flying_device():
    """A backpack with two rotors. All of it is behind the origin, as people wear it on the back."""
    pack = [slab([(-.16, -.20, .20, .13), (-.06, -.24, .24, .16), (.0, -.22, .22, .15)], "shell", cut=.35, bands={0: "shell_low"}, ends=("shell_low", "shell_low")),
            pot([(-.30, .030), (-.24, .045), (-.10, .045)], "dark", sides=7).moved(f=-.08, x=.08), pot([(-.30, .030), (-.24, .045), (-.10, .045)], "dark", sides=7).moved(f=-.08, x=-.08)]
    return pack + [p.moved(f=-.10) for x in (.52, -.52) for p in rotor(x)]


def canopy():
    """The wing of a paraglider: cells that curve down at the tips, 3.4 metres above the harness."""
    parts, cell_count = [], 12
    edge_position = lambda angle: (4.2 * math.sin(angle), 3.4 - 3.0 * (1 - math.cos(angle)))
    for i in range(cell_count):
        start, end = ((j / cell_count - .5) * 1.7 for j in (i, i + 1))
        (xa, za), (xb, zb) = edge_position(start), edge_position(end)
        chord = lambda angle: .92 - .38 * abs(angle / .85) ** 2
        outline = lambda angle, x, z: [(chord(angle) * f, x, z + t * chord(angle))
                                       for f, t in ((.62, .02), (.42, .13), (-.10, .12), (-.95, .01), (-.10, -.02), (.50, -.03))]
        first_outline, second_outline = outline(start, xa, za), outline(end, xb, zb)
        tris = [t for k in range(6) for t in ((k, (k + 1) % 6, 6 + (k + 1) % 6), (k, 6 + (k + 1) % 6, 6 + k))]
        tris += [(0, k, k + 1) for k in range(1, 5)] + [(6, 7 + k, 6 + k) for k in range(1, 5)]
        colour = "canvas_pale" if i in (0, cell_count - 1) else ("canvas", "canvas_low")[i % 2]
        parts.append(Part(first_outline + second_outline, tris, [colour] * len(tris)))
    for angle in (-.62, -.24, .24, .62):
        x, z = edge_position(angle)
        side = math.copysign(.17, angle)
        for f in (.35, -.45):
            parts.append(rod([(0, side, .12, .004, .004), (f * .9, x, z, .004, .004)], "line", width_axis=(1, 0, 0), sides=3))
    return parts


def harness():
    """The seat and straps of a paraglider. The pilot keeps them on when the wing flies away."""
    return [slab([(-.14, -.46, .14, .15), (-.05, -.50, .18, .17), (.0, -.48, .16, .16)], "strap", cut=.3, ends=("strap_low", "strap_low")),
            slab([(-.05, -.60, -.48, .17), (.22, -.60, -.52, .17)], "strap_low", cut=.3)]


def camera():
    return [box(-.03, .02, -.035, .035, .055, "dark"), tube([(.02, .026), (.060, .028)], "steel", sides=8, ends=(None, "glass")), box(-.015, .005, .034, .046, .018, "steel")]


def cigarette():
    return [tube([(0, .004), (.028, .004)], "canvas_pale", sides=5), tube([(.028, .004), (.072, .004)], "shell", sides=5), tube([(.072, .0043), (.078, .0036)], "glow", sides=5)]


# ---------------------------------------------------------------------------------------------
# A helicopter, intact and as a wreck
# ---------------------------------------------------------------------------------------------
def hull(paint, low_paint, glass, roof=0.0):
    return [rod([(1.72, 0, .78, .10, .12), (1.45, 0, .86, .40, .46), (.95, 0, 1.02, .66, .66), (.25, 0, 1.10, .74, .72), (-.55, 0, 1.12, .66, .62), (-1.05, 0, 1.22, .34, .32), (-1.35, 0, 1.28, .17, .17)],
                paint, sides=10, bands={0: glass, 1: glass}, strips=[paint] * 6 + [low_paint] * 4),
            rod([(-1.20, 0, 1.28, .17, .17), (-3.60, 0, 1.42, .08, .08)], paint, sides=7, ends=(None, low_paint))]


def skids(colour):
    parts = []
    for x in (.78, -.78):
        parts.append(rod([(1.45, x, .20, .030, .030), (1.25, x, .05, .032, .032), (-1.00, x, .05, .032, .032)], colour, sides=6))
        parts += [rod([(f, x, .05, .024, .024), (f, x * .5, .52, .028, .028)], colour, width_axis=(1, 0, 0), sides=5) for f in (.75, -.55)]
    return parts


def blades(colour, count, length, z, width, length_factor=1.0):
    return [prism([(.10, 0), (length * (length_factor if i else 1), 0), (length * (length_factor if i else 1), .03), (.10, .03)],
                  -width, width, colour).moved(f=-.10, z=z, turn=i * 360 / count + 25) for i in range(count)]


def helicopter():
    tail = [prism([(-3.70, 1.30), (-3.30, 1.38), (-3.62, 2.02), (-3.92, 2.02)], -.03, .03, "shell_low"), prism([(-3.45, 1.38), (-3.20, 1.38), (-3.20, 1.42), (-3.45, 1.42)], -.55, .55, "shell_low")]
    return [*hull("shell", "shell_low", "glass"), *skids("dark"), *tail, box(-.62, .42, 1.74, 1.96, .30, "shell_low", cut=.35), stud(-.10, 0, 1.94, 2.26, .06, "dark")] + \
           [p.with_node("Rotor") for p in [*blades("dark", 3, 3.9, 2.22, .11), stud(-.10, 0, 2.18, 2.32, .13, "steel")]]


def wreck():
    """Returns a burnt helicopter. Its tail has broken off, and pieces of the rotor lie around it."""
    front = [p.moved(z=-.34, turn=16, axis=(1, 0, 0)) for p in hull("burnt", "burnt_low", "burnt_low")[:1]]
    boom = rod([(-1.50, .30, .40, .17, .17), (-2.70, .85, .22, .12, .12), (-3.70, 1.25, .10, .08, .08)], "burnt", sides=7, ends=("burnt_low", "burnt_low"))
    fin = prism([(-3.90, .02), (-3.45, .06), (-3.70, .70), (-4.00, .66)], -.03, .03, "shell_low").moved(x=1.30, turn=-12, axis=(1, 0, 0))
    loose_blades = [prism([(.2, .02), (2.9, .02), (2.9, .05), (.2, .05)], -.11, .11, "dark").moved(f=.4, x=-1.2, z=.02, turn=-48), prism([(0, 0), (1.3, 0), (1.3, .03), (0, .03)], -.11, .11, "dark").moved(f=-.2, x=.2, z=1.46, turn=70)]
    loose_skid = [rod([(1.20, .95, .06, .03, .03), (-.80, 1.15, .05, .03, .03)], "dark", sides=6)]
    return [*front, boom, fin, *loose_blades, *loose_skid]


# By name: the function that returns the parts, and the empty nodes that the game looks up.
ITEMS = {
    "Automatic": (automatic, {"muzzle": (.67, 0, .028)}), "Pistol": (pistol, {"muzzle": (.118, 0, .038)}), "LongRifle": (long_rifle, {"muzzle": (.865, 0, .036)}), "PoliceBat": (bat, {"muzzle": (.50, 0, 0)}),
    "Grenade": (grenade, {}), "FlyingDevice": (flying_device, {}), "Paraglider": (canopy, {}), "Harness": (harness, {}), "Camera": (camera, {}), "Cigarette": (cigarette, {}),
    "Helicopter": (helicopter, {"Rotor": (-.10, 0, 2.2)}), "HelicopterWreck": (wreck, {}),
}


def make_belonging(name, path):
    make_parts, positions = ITEMS[name]
    parts = make_parts()
    nodes = {name: (None, (0, 0, 0)), **{node_name: (name, position) for node_name, position in positions.items()}}
    glb = static_model(parts, COLOURS, nodes, .3 if name.startswith("Heli") or name == "Paraglider" else .06)
    glb.write(path)
    return f"{glb.triangle_count()} triangles"
