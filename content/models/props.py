"""Props that break or turn, for battles other than the hunt. The windmill also stands behind the main screen.

The game shows the node `broken` instead of `whole` once a prop breaks. `sails` and `wheels`
turn around their origins.
"""
import math

import numpy as np

from shapes import pot, prism, static_model, sweep, tube

WOOD_COLOURS = dict(board="#8A6A4C", board_low="#6E523C", board_top="#A88560", iron="#4A5358", iron_low="#333B40")


def board(f, x, z, colour="board"):
    """Returns a board. f, x, z: where it begins and ends along each axis."""
    return prism([(f[0], z[0]), (f[1], z[0]), (f[1], z[1]), (f[0], z[1])], *x, colour)


def place_part(part, f=0, x=0, z=0, yaw=0, pitch=0, roll=0):
    return part.moved(turn=roll, axis=(1, 0, 0)).moved(turn=pitch, axis=(0, 1, 0)).moved(f, x, z, turn=yaw)


# ---- A crate ----
def cargo_box():
    half_size, rows = .40, [(.02, .25), (.27, .52), (.54, .78)]
    parts = [board((-half_size + .03, half_size - .03), (-half_size + .03, half_size - .03), (.03, .76), "board_low")]
    for i, z in enumerate(rows):
        tone = ("board", "board_top", "board")[i]
        parts += [board((sign * half_size - .02, sign * half_size + .02), (-half_size, half_size), z, tone) for sign in (1, -1)]
        parts += [board((-half_size, half_size), (sign * half_size - .02, sign * half_size + .02), z, tone) for sign in (1, -1)]
    parts += [board((f * (half_size + .012) - .045, f * (half_size + .012) + .045),
                    (x * (half_size + .012) - .045, x * (half_size + .012) + .045), (0, .80), "board_low")
              for f in (1, -1) for x in (1, -1)]
    parts += [board((i * .27 - .12, i * .27 + .12), (-half_size, half_size), (.77, .80),
                    ("board_top", "board", "board_top")[i + 1]) for i in (-1, 0, 1)]
    rng = np.random.default_rng(5)
    pieces = []
    for i in range(11):
        length, half_width = .25 + .5 * rng.random(), .08 + .05 * rng.random()
        piece = board((-length / 2, length / 2), (-half_width, half_width), (-.015, .015), ("board", "board_top", "board_low")[i % 3])
        angle, distance = rng.random() * 2 * math.pi, .12 + .55 * rng.random()
        pieces.append(place_part(piece, distance * math.cos(angle), distance * math.sin(angle),
                                 .03 + .05 * rng.random(), 360 * rng.random(), 12 * rng.random(), 10 * rng.random()))
    return ([p.with_node("whole") for p in parts] + [p.with_node("broken") for p in pieces],
            {"CargoBox": (None, (0, 0, 0)), "whole": ("CargoBox", (0, 0, 0)), "broken": ("CargoBox", (0, 0, 0))})


# ---- A lantern on a post. Only its glass breaks ----
def lamp():
    post = [sweep([(0, 0, 0, .10, .10), (0, 0, .35, .085, .085), (0, 0, 2.75, .06, .06)], "board", cut=.3, width_axis=(0, 1, 0), ends=("board_low", "board_top")),
            board((-.06, .72), (-.035, .035), (2.50, 2.58), "board_top"),
            place_part(board((-.36, .36), (-.025, .025), (-.03, .03), "board_low"), .26, 0, 2.28, 0, -48),
            board((.60, .62), (-.01, .01), (2.36, 2.50), "iron")]
    lantern_position = np.array((.61, 0, 2.04))
    cage = [pot([(.20, .155), (.23, .165), (.32, .02)], "iron", sides=6), pot([(-.05, .12), (-.01, .12)], "iron_low", sides=6)]
    cage += [place_part(board((-.008, .008), (-.008, .008), (0, .22), "iron"), .125 * math.cos(a), .125 * math.sin(a), -.01) for a in np.arange(6) * math.pi / 3 + math.pi / 6]
    glass = pot([(-.01, .10), (.08, .115), (.20, .12)], "flame", sides=6, ends=("flame", "flame"))
    shards = [place_part(prism([(-.04, 0), (.05, 0), (.01, .07 + .03 * (i % 2))], -.003, .003, "shard"), .10 * math.cos(a), .10 * math.sin(a), -.01, math.degrees(a) + 90)
              for i, a in enumerate(np.arange(4) * math.pi / 2 + .5)]
    to_lantern = lambda parts: [p.moved(*lantern_position) for p in parts]
    return (post + to_lantern(cage) + [p.with_node("whole") for p in to_lantern([glass])] + [p.with_node("broken") for p in to_lantern(shards)],
            {"Lamp": (None, (0, 0, 0)), "whole": ("Lamp", lantern_position), "broken": ("Lamp", lantern_position)})


# ---- A mill ----
def windmill():
    parts = [pot([(0, 2.05), (.5, 1.95), (.52, 1.88), (3.2, 1.45), (3.22, 1.42), (5.6, 1.12)], "wall", sides=8, bands={0: "stone", 1: "stone", 2: "wall", 3: "wall_low"}),
             pot([(5.55, 1.38), (5.68, 1.40), (6.5, .75), (7.0, .06)], "roof", sides=8, bands={0: "roof_low"}),
             board((1.60, 1.99), (-.42, .42), (0, 1.75), "door"), board((1.30, 1.55), (-.24, .24), (3.5, 4.05), "pane"),
             tube([(.9, .16), (1.75, .16), (1.78, .24), (1.98, .24), (2.1, .10)], "iron", z=5.95, sides=8)]
    hub, sails = np.array((1.88, 0, 5.95)), []
    for angle in range(0, 360, 90):
        arm = [board((-.045, .045), (-.045, .045), (.1, 3.5), "board")]
        arm += [board((-.02, .0), (.05, .80), (.75 + .68 * i, .80 + .68 * i), "board_low") for i in range(5)]
        arm += [board((-.03, -.015), (.08 + .0, .78), (.80 + .68 * i, 1.42 + .68 * i), ("cloth", "cloth_low")[i % 2]) for i in range(4)]
        sails += [p.moved(turn=9, axis=(0, 0, 1)).moved(turn=angle, axis=(1, 0, 0)).moved(*hub).with_node("sails") for p in arm]
    return parts + sails, {"Windmill": (None, (0, 0, 0)), "sails": ("Windmill", hub)}


# ---- A cart with its load ----
def wheel(x):
    rim = tube([(-.04, .47), (.04, .47), (.04, .39), (-.04, .39), (-.04, .47)], "board_low", sides=14, ends=(None, None), bands={0: "iron"})
    parts = [rim, tube([(-.09, .08), (.09, .08)], "iron", sides=8)]
    parts += [place_part(board((-.02, .02), (-.03, .03), (-.42, .42), "board"), roll=a) for a in (0, 45, 90, 135)]
    return [p.moved(turn=90).moved(0, x, 0) for p in parts]


def cart():
    floor_height, wall_height = .62, .34
    parts = [board((-.95 + .38 * i, -.60 + .38 * i), (-.55, .55), (floor_height, floor_height + .05),
                   ("board", "board_top")[i % 2]) for i in range(5)]
    for side in (1, -1):
        parts += [board((-.98, .95), (side * .57 - .02, side * .57 + .02),
                        (floor_height + .06 + i * .14, floor_height + .18 + i * .14), ("board_top", "board")[i]) for i in (0, 1)]
        parts += [board((f - .03, f + .03), (side * .60 - .02, side * .60 + .02),
                        (floor_height - .05, floor_height + wall_height + .04), "board_low") for f in (-.9, 0, .87)]
        parts += [place_part(board((0, 2.5), (-.03, .03), (-.035, .035), "board_low"), .85, side * .53, floor_height - .02, 0, -7)]
    parts += [board((-1.0, -.96), (-.57, .57), (floor_height + .06, floor_height + wall_height), "board"),
              board((.93, .97), (-.57, .57), (floor_height + .06, floor_height + .22), "board"),
              tube([(-.68, .04), (.68, .04)], "iron", sides=6).moved(turn=90).moved(-.05, 0, .47)]
    wheels = [p.moved(-.05, 0, .47).with_node("wheels") for sign in (1, -1) for p in wheel(sign * .70)]
    return parts + wheels, {"Cart": (None, (0, 0, 0)), "wheels": ("Cart", (-.05, 0, .47))}


# ---- Ore: grey rock with golden crystals ----
def lump(rng, size, colour):
    """A stone with flat sides."""
    rings = [(0, 0, z * size, r * size * (.85 + .3 * rng.random()), r * size * (.85 + .3 * rng.random())) for z, r in ((-.1, .62), (.25, 1), (.62, .82), (.9, .35))]
    return sweep(rings, colour, sides=6, width_axis=(0, 1, 0), strips=[colour, colour + "_low", colour], ends=(colour + "_low", colour)).moved(turn=360 * rng.random())


def ore():
    rng = np.random.default_rng(11)
    parts = [lump(rng, .42, "stone"), lump(rng, .27, "stone").moved(.36, .16, 0), lump(rng, .22, "stone").moved(-.26, -.33, 0), lump(rng, .16, "stone").moved(.18, -.38, 0)]
    for f, x, z, yaw, pitch, size in ((.10, .06, .34, 10, 20, 1), (-.08, .12, .30, 150, 34, .8), (.02, -.16, .28, 260, 38, .85), (.34, .20, .17, 40, 30, .7), (-.27, -.34, .13, 200, 24, .6)):
        parts.append(place_part(pot([(0, .055 * size), (.17 * size, .062 * size), (.27 * size, .006)], "vein", sides=5, bands={1: "vein_top"}), f, x, z, yaw, pitch))
    return parts, {"Ore": (None, (0, 0, 0))}


# ---- A tin, which is dented after a hit ----
def can():
    def tin(squeeze=0):
        return [pot([(0, .030), (.004, .034), (.012, .034), (.014, .033), (.060, .033 - squeeze), (.106, .033), (.108, .034), (.116, .034), (.120, .030)], "tint",
                    sides=12, bands={0: "tin", 1: "tin", 2: "tin_low", 5: "tin_low", 6: "tin", 7: "tin"}, ends=("tin_low", "tin"))]
    dented = [place_part(p, 0, 0, .034, 25, 90) for p in tin(.010)]
    return ([p.with_node("whole") for p in tin()] + [p.with_node("broken") for p in dented],
            {"Can": (None, (0, 0, 0)), "whole": ("Can", (0, 0, 0)), "broken": ("Can", (0, 0, 0))})


COLOURS = dict(WOOD_COLOURS, flame="#FFE3A0", shard="#CFE6EA", wall="#CFC4AE", wall_low="#B9AC96", stone="#8F8A8E", stone_low="#747079", roof="#8A4F3E", roof_low="#6A3C32", door="#54606A",
               pane="#3E5566", cloth="#E8DEC6", cloth_low="#D6C9AC", vein="#E2A93C", vein_top="#FFDD86", tint="#C4513F", tin="#A9B4B8", tin_low="#7E8A90")
PROPS = {"CargoBox": (cargo_box, .25), "Lamp": (lamp, .3), "Windmill": (windmill, 1.2), "Cart": (cart, .35), "Ore": (ore, .25), "Can": (can, .03)}


def make_prop(name, path):
    make_parts, shadow_distance = PROPS[name]
    parts, nodes = make_parts()
    glb = static_model(parts, COLOURS, nodes, shadow_distance)
    glb.write(path)
    return f"{glb.triangle_count()} triangles"
