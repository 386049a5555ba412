"""Pellory Vale, the scene "Hunt": hills that reach into a valley from both sides, a stream that winds between them."""
import numpy as np

from land import GET_UP, GRAZE, HOWL, LISTEN, SIT, SIT_DOWN, Land, nearest, polar, step


class Valley(Land):
    seed, mountain_seed = 23, 11
    hills = ((-58, 46), (84, 40))       # left and right of the stream: where they begin, how high they get

    # The bends lead the eye from the right to the gap below the sun.
    stream = [(82, -45, 3), (80, -10, 3), (73, 24, 2.5), (57, 48, 3), (28, 62, 2.2), (4, 82, 4), (-2, 106, 9), (16, 132, 7),
              (34, 160, 3.5), (14, 196, 4.5), (-24, 228, 6), (-70, 252, 5), (-130, 268, 5)]

    # A spur from the left that runs out at the stream, a knoll on the right, and one behind the bend.
    crests = [([(-86, 73, 9), (-64, 71, 4.5), (-46, 69, 2.2), (-33, 67, .4), (-21, 65, -1.6), (-9, 62.5, -4.7), (3, 60.5, -8)],
               34, 24),
              ([(13, 110, -8), (21, 107.8, -5.3), (29, 105.8, -2.4), (37, 104, .4), (45, 102.3, 2.2), (56, 100, 3.4), (72, 95, 5)], 38, 26),
              ([(-78, 136, 5), (-64, 134, 3.6), (-48, 132, 3.8), (-38, 130.4, 2.2), (-29, 129.4, -.2), (-20, 128.6, -3.2), (-11, 128.2, -6.4)],
               34, 26)]
    tracks = [[(-46, 69), (-21, 65), (-4, 62), (12, 58), (25, 49), (38, 45)],
              [(-62, 133), (-40, 130), (-18, 130), (2, 148), (12, 170), (-8, 190), (-40, 204)],
              [(34, 76), (29, 92), (36, 104), (56, 100), (72, 95)]]

    ridges = [
        (520, "wood", [(-64, 14, 28), (-38, 8.5, 20), (-17, 2.2, 9), (14, 1.1, 7), (25, 1.7, 8), (42, 7.5, 15), (70, 12, 30)]),
        (950, "wood", [(-48, 10.5, 20), (-25, 4.4, 10), (6, 1.5, 10), (21, 2.9, 8), (36, 8, 13), (62, 9, 18)]),
        (1900, "rock", [(-66, 12, 16), (-40, 9, 14), (15, 15.5, 14), (25, 9, 14), (38, 8, 12), (62, 12, 16)]),
        (3800, "rock", [(-52, 9, 15), (-34, 8, 12), (-25, 10.5, 12), (-8, 5.5, 12), (4, 8.5, 11), (49, 10, 13),
                        (75, 9, 15)])]
    clouds = [(-58, 22, 16, 1.5), (-38, 15, 15, 1.3), (-20, 18.5, 11, .9), (8, 21, 18, 1.4), (33, 17, 13, 1.1), (52, 22, 15, 1.4)]

    # line: (x, y) of a route. acts: a state of the animal and how much of it: metres for what moves (None: to the end of
    # the line), whole rounds of its clip for what stands or rests. Each route lasts 40 to 60 s.
    routes = {
        # steps out of the heather on the spur, stops, listens, goes on
        1280001: dict(line=[(-43, 68.3), (-33, 66.7), (-21, 64.7), (-9, 62), (4, 60), (17, 54), (28, 47)],
                      acts=[("Walk", 7), (LISTEN, 2), ("Walk", 8), (GRAZE, 1), ("Walk", 6), (LISTEN, 1), ("Trot", 24),
                            ("Run", None), (LISTEN, 1)]),
        # rests in the grass, gets up, grazes towards the stream
        1230001: dict(line=[(-25, 65.4), (-16, 63.6), (-7, 61.8), (1, 61), (7, 64.5)],
                      acts=[(SIT, 1), (GET_UP, 1), (GRAZE, 1), ("Walk", 7), (GRAZE, 1), ("Walk", 8), (LISTEN, 1), (GRAZE, 1),
                            ("Trot", None), (GRAZE, 1)]),
        # turns over stones by the water
        1360001: dict(line=[(38, 50), (32, 54), (26, 57), (20, 61), (15, 65)],
                      acts=[(GRAZE, 2), ("Walk", 4), (GRAZE, 1), ("Walk", 5), (LISTEN, 1), (GRAZE, 1), ("Trot", None), (GRAZE, 1)]),
        # walks over the knoll, lifts its head
        1230002: dict(line=[(35, 103.8), (42, 102.6), (49, 101.3), (56, 99.6), (66, 96.5), (73, 94)],
                      acts=[("Walk", 12), (LISTEN, 1), ("Walk", 7), (GRAZE, 2), (LISTEN, 1), ("Walk", 6), (LISTEN, 1),
                            ("Trot", None)]),
        # digs, runs three steps, digs
        1350001: dict(line=[(-20, 64.4), (-9, 62), (1, 60.3), (9, 61)],
                      acts=[(GRAZE, 2), ("Run", 4), (GRAZE, 2), ("Run", 5), (GRAZE, 1), (LISTEN, 1), ("Trot", 6), (GRAZE, 2),
                            ("Run", None)]),
        # feeds among the reeds, trots up the knoll, roots for acorns
        1260001: dict(line=[(11, 90), (19, 93), (28, 97), (36, 100), (44, 100.5)],
                      acts=[(GRAZE, 2), ("Trot", 21), (GRAZE, 2), ("Walk", 5), (LISTEN, 1), (GRAZE, 1), ("Walk", None)]),
        # trots down to the stream, sniffs along the bank, looks back before it climbs the knoll
        1280002: dict(line=[(38, 74), (25, 84), (12.5, 93.5), (12, 101), (20, 101), (32, 102.5), (44, 102)],
                      acts=[("Trot", 9), (LISTEN, 1), ("Trot", 17), (GRAZE, 2), ("Trot", 18), (LISTEN, 2), ("Trot", None),
                            (LISTEN, 1)]),
        # crosses the far knoll at a trot, howls on its crest
        1280003: dict(line=[(-62, 133.4), (-48, 131.6), (-35, 129.6), (-23, 128.2), (-12, 131), (-3, 142), (1, 153)],
                      acts=[("Trot", 9), (LISTEN, 1), ("Trot", 15), (SIT_DOWN, 1), (HOWL, 1), (SIT, 1), (GET_UP, 1), ("Walk", 5), (GRAZE, 1),
                            ("Trot", None)]),
        # hurries from stone to stone
        1360002: dict(line=[(-3, 55), (7, 54.5), (17, 51.5), (26, 47), (32, 43)],
                      acts=[(GRAZE, 1), ("Trot", 9), (GRAZE, 2), ("Run", 10), (GRAZE, 2), ("Trot", 10), (LISTEN, 1), (GRAZE, 1),
                            ("Run", None)]),
        # follows a scent down the spur
        1350002: dict(line=[(-52, 69.3), (-43, 68.3), (-33, 66.7), (-21, 64.7), (-10, 62.2)],
                      acts=[("Walk", 6), (GRAZE, 1), ("Walk", 7), (GRAZE, 1), ("Trot", 9), (LISTEN, 1), ("Walk", 6), (GRAZE, 1),
                            ("Trot", None)]),
        # trots from thicket to thicket
        1260002: dict(line=[(72, 94.4), (56, 99.6), (42, 102.6), (34, 104.3), (28, 105.6)],
                      acts=[("Trot", 15), (GRAZE, 2), ("Trot", 12), (LISTEN, 1), (GRAZE, 2), ("Trot", None), (GRAZE, 1)]),
        # comes down from the far knoll, drinks
        1230003: dict(line=[(-50, 132), (-35, 129.6), (-23, 128.2), (-10, 127), (2, 124)],
                      acts=[("Walk", 6), (LISTEN, 2), ("Trot", 22), (LISTEN, 1), ("Trot", None), (GRAZE, 3)]),
    }

    def rise(self, y):
        return self.floor + 0.042 * np.maximum(0, y - 110)

    def sides(self, x, y):
        """Metres up the left and the right hillside."""
        wider = 0.4 * np.maximum(0, y - 140)           # so that far ridges stand behind the knolls
        return np.maximum(0, self.hills[0][0] - 8 - wider - x), np.maximum(0, x + 8 - self.hills[1][0] - wider)

    def relief(self, x, y):
        left, right = self.sides(x, y)
        return (self.rise(y) + self.hills[0][1] * (1 - np.exp(-left / 130)) + self.hills[1][1] * (1 - np.exp(-right / 130))
                + step(0, 60, left + right) * 5 * self.noise(x, y, 48, 2))

    def water_height(self, x, y):
        return self.rise(nearest(x, y, self.middle)[1][..., 1]) - .75

    def forest(self, x, y):
        """It comes down on both sides and closes the valley behind the last route."""
        edge = 14 * self.noise(x, y, 40, 5)
        left, right = step(0, 26, self.hills[0][0] - 4 - x + edge), step(0, 30, x - self.hills[1][0] - 8 + edge)
        back = step(0, 40, y - 215 + edge) * step(10, 30, np.abs(x + 30 + edge))
        return np.maximum(np.maximum(left, right), back) * step(50, 80, np.hypot(x, y))

    def plants(self, put, scatter):
        edge = lambda x, y: .05 < self.forest(x, y) < .65
        # Dark pines frame the picture, golden trees and a boulder hold the right third.
        for x, y, tall in ((-24, 18, 18), (-25, 25, 14), (-40, 31, 19), (-48, 12, 16), (33, 32, 10), (37, 27, 17), (43, 31, 20),
                           (52, 8, 17)):
            put("tallpine", x, y, tall)
        for x, y, tall in ((16, 26, 2.6), (18.8, 26.5, 1.7), (-11, 25, 1.4), (67, 106, 4.5), (72, 103, 3), (-12, 146, 2.5),
                           (-33, 49, 2.2), (-30.5, 48, 1.3)):
            put("rock", x, y, tall)
        for x, y, tall, colour in ((19, 84, 8, 1), (13.5, 80, 6, 1), (52, 106.5, 9, 1), (60, 104.5, 7, 1), (-41, 137, 9, 1),
                                   (-49, 73.5, 7, 1), (72, 128, 9, 0), (50, 81, 7, 1), (55.5, 78, 5.5, 1)):
            put("leafy", x, y, tall, colour)
        # Thickets on the knolls: animals pass behind the leaves, and none stops there.
        for direction, away, tall in ((26.6, 110.5, 1.4), (27.3, 110.8, 1), (33, 113.6, 1.5), (-12, 129.2, 1.5), (-12.7, 130, 1)):
            put("bush", *polar(direction, away), tall, anywhere=True)
        scatter("pine", 68, 60, 170, 84, 8, 15, self.forest)
        scatter("pine", 12, 98, 124, 32, 3, 5, lambda x, y: x < 0)       # between the spur and the far knoll
        scatter("farpine", 180, 150, 320, 84, 9, 16, self.forest)
        scatter("leafy", 10, 70, 220, 50, 6, 9, edge, variant=0)
        scatter("bush", 18, 45, 230, 48, 1.2, 2.4, edge)
        scatter("rock", 16, 30, 220, 45, .5, 2, lambda x, y: self.noise(x, y, 30, 8) > .1)
        scatter("reeds", 30, 40, 200, 45, .8, 1.2, lambda x, y: -.5 < self.from_shore(x, y) < 1.2)
        scatter("grass", 85, self.rail, 44, 48, .8, 1.5, lambda x, y: step(40, self.rail, y) * (y > self.rail))
        scatter("grass", 40, 44, 75, 46, .6, 1.1, lambda x, y: self.noise(x, y, 12, 6) > .2)
        scatter("heather", 80, self.rail, 90, 50, .7, 1.3, lambda x, y: self.noise(x, y, 16, 4) > .25)
