"""Where the animals of Pellory Vale walk, and what they do on the way. ground.py keeps these lines clear and in sight of
the stand; make_routes.py turns them into the timelines that move the animals.

line: (x, y) as the hunter sees the valley, x to the right, y ahead, in metres.
acts: a state of the animal and how much of it: metres for what moves (None: to the end of the line), whole rounds of its
clip for what stands or rests. Stand_Idle puts the head down to feed, Stand_Breathing looks about. Each route lasts 40 to 60 s.
"""
import numpy as np

GRAZE, LISTEN = "Stand_Idle", "Stand_Breathing"
SIT_DOWN, SIT, GET_UP = "Trans_Stand_to_Sitting", "Sitting_Idle", "Trans_Sitting_to_Stand"

ROUTES = {
    # steps out of the heather, stops, listens, goes on
    1280001: dict(line=[(-37, 57), (-24, 60), (-10, 62), (4, 60), (17, 54), (28, 47)],
                  acts=[("Walk", 9), (LISTEN, 1), ("Walk", 8), (GRAZE, 1), ("Walk", 6), (LISTEN, 1), ("Trot", 22), ("Run", None)]),
    # rests in the grass, gets up, grazes towards the stream
    1230001: dict(line=[(-27, 62), (-19, 65), (-12, 69), (-5, 72), (0, 74)],
                  acts=[(SIT, 1), (GET_UP, 1), (GRAZE, 1), ("Walk", 7), (GRAZE, 1), ("Walk", 8), (LISTEN, 1), (GRAZE, 1), ("Trot", None), (GRAZE, 1)]),
    # turns over stones by the water
    1360001: dict(line=[(38, 50), (32, 54), (26, 57), (20, 61), (15, 65)],
                  acts=[(GRAZE, 2), ("Walk", 4), (GRAZE, 1), ("Walk", 5), (LISTEN, 1), (GRAZE, 1), ("Trot", None), (GRAZE, 1)]),
    # walks along the forest edge, lifts its head
    1230002: dict(line=[(-55, 73), (-48, 80), (-40, 85), (-30, 90), (-19, 92)],
                  acts=[("Walk", 12), (LISTEN, 1), ("Walk", 7), (GRAZE, 2), (LISTEN, 1), ("Walk", 6), (LISTEN, 1), ("Trot", None)]),
    # digs, runs three steps, digs
    1350001: dict(line=[(-17, 55), (-9, 58), (0, 59), (9, 61)],
                  acts=[(GRAZE, 2), ("Run", 4), (GRAZE, 2), ("Run", 5), (GRAZE, 1), (LISTEN, 1), ("Trot", 6), (GRAZE, 2), ("Run", None)]),
    # walks out of the reeds, roots for acorns
    1260001: dict(line=[(-9, 91), (-17, 89), (-27, 86), (-36, 82)],
                  acts=[("Walk", 7), (LISTEN, 1), ("Walk", 5), (GRAZE, 3), ("Walk", 5), (GRAZE, 2), ("Trot", None), (LISTEN, 1)]),
    # trots along the stream, looks back twice
    1280002: dict(line=[(50, 64), (42, 70), (33, 79), (24, 88), (17, 100), (19, 113), (29, 124)],
                  acts=[("Trot", 17), (LISTEN, 1), ("Trot", 17), (LISTEN, 1), ("Walk", 8), (GRAZE, 1), ("Trot", None), (LISTEN, 1)]),
    # crosses the meadow at a trot, sits down to look back
    1280003: dict(line=[(-47, 109), (-32, 114), (-18, 120), (-7, 130), (1, 142), (0, 157)],
                  acts=[("Trot", 26), (LISTEN, 1), ("Trot", 14), (GRAZE, 1), ("Walk", 5), ("Trot", None), (SIT_DOWN, 1), (SIT, 1)]),
    # hurries from log to log
    1360002: dict(line=[(-29, 47), (-20, 51), (-9, 54), (2, 55), (12, 53)],
                  acts=[(GRAZE, 1), ("Trot", 9), (GRAZE, 2), ("Run", 10), (GRAZE, 2), ("Trot", 10), (LISTEN, 1), (GRAZE, 1), ("Run", None)]),
    # follows a scent across the meadow
    1350002: dict(line=[(-46, 64), (-35, 71), (-24, 75), (-13, 78), (-5, 79)],
                  acts=[("Walk", 6), (GRAZE, 1), ("Walk", 7), (GRAZE, 1), ("Trot", 9), (LISTEN, 1), ("Walk", 6), (GRAZE, 1), ("Trot", None)]),
    # trots from thicket to thicket
    1260002: dict(line=[(51, 108), (42, 112), (33, 117), (26, 121), (27, 129), (36, 133)],
                  acts=[("Trot", 15), (GRAZE, 2), ("Trot", 12), (LISTEN, 1), (GRAZE, 2), ("Trot", None), (GRAZE, 1)]),
    # comes down the slope, drinks
    1230003: dict(line=[(-46, 122), (-32, 126), (-18, 129), (-6, 131), (4, 132)],
                  acts=[("Walk", 16), (LISTEN, 1), ("Trot", 18), (LISTEN, 1), ("Walk", None), (GRAZE, 2)]),
}


def smooth_line(points, pieces):
    """Catmull-Rom through the points."""
    p = np.array(points, float)
    p = np.vstack([2 * p[0] - p[1], p, 2 * p[-1] - p[-2]])
    t = np.arange(pieces)[:, None] / pieces
    parts = [0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t ** 2 + (3 * b - a - 3 * c + d) * t ** 3)
             for a, b, c, d in zip(p, p[1:], p[2:], p[3:])]
    return np.vstack(parts + [p[-2:-1]])
