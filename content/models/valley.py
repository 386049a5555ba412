"""Pellory Vale, the scene "Hunt": a valley between hills, with a stream that winds through it."""
import numpy as np

from land import GET_UP, GRAZE, HOWL, LISTEN, SIT, SIT_DOWN, Land, nearest_on_line, polar, smoothstep


class Valley(Land):
    seed, mountain_seed = 23, 11
    hills = ((-58, 46), (84, 40))       # left and right of the stream: where they begin, how high they rise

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

    # line: (x, y) points of a route; for birds with a height.
    # acts: states of the animal, each with an amount: metres if it moves (None: to the end of the line), or
    #     how often its clip plays. A route lasts 45 to 60 s; HuntingPath.csv may set another minimum.
    # begins: metres to skip at the beginning of the line, where the animal can't be seen from the stand.
    # across: degrees by which an animal that walks straight away from the stand turns aside at each stop.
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
        1230003: dict(line=[(-50, 132), (-35, 129.6), (-23, 128.2), (-10, 127), (-.4, 124.7), (2, 124, -.25)],
                      acts=[("Walk", 6), (LISTEN, 2), ("Trot", 22), (LISTEN, 1), ("Trot", None), (GRAZE, 3)]),

        # ---- noon, on the slope of the right knoll ----
        # leads its young along the slope, roots between golden trees
        1260003: dict(line=[(72, 90), (62, 91), (51, 92), (40, 93), (30, 94), (21, 94)],
                      acts=[(GRAZE, 2), ("Trot", 22), (LISTEN, 1), (GRAZE, 1), ("Trot", 9), (GRAZE, 1), ("Walk", 5),
                            (LISTEN, 1), ("Trot", None)]),
        # climbs from the stream to the shade on the crest
        1260004: dict(line=[(22, 79), (30, 86), (40, 93), (49, 98.5), (59, 98.6), (70, 95.3)], across=(40, 30, 30),
                      acts=[(GRAZE, 1), ("Trot", 14), (GRAZE, 2), ("Walk", 6), (LISTEN, 1), ("Trot", 16), (GRAZE, 2),
                            ("Trot", None)]),
        # hurries after its mother, stops at everything
        1350003: dict(line=[(53, 58), (45, 60.5), (37, 64), (29, 69), (21, 75)],
                      acts=[(GRAZE, 2), ("Run", 7), (GRAZE, 2), ("Run", 8), (LISTEN, 1), ("Trot", 5), (GRAZE, 2), ("Run", 7),
                            (GRAZE, 1), ("Trot", None), (GRAZE, 1)]),
        # races up and down the slope
        1350004: dict(line=[(20, 76), (27, 72), (35, 67), (43, 63.5), (51, 62)],
                      acts=[("Run", 6), (GRAZE, 2), (LISTEN, 1), ("Run", 8), (GRAZE, 2), ("Trot", 6), (LISTEN, 1),
                            ("Walk", 3), (GRAZE, 2), ("Run", None), (GRAZE, 1)]),
        # rests on the crest, comes down to drink
        1230004: dict(line=[(56, 99.8), (49, 100.5), (42, 97), (38, 89), (33, 81), (26, 76)],
                      acts=[(SIT, 1), (GET_UP, 1), (LISTEN, 1), ("Walk", 7), (GRAZE, 1), ("Walk", 7), (LISTEN, 1),
                            ("Trot", 15), (GRAZE, 1), ("Trot", None), (GRAZE, 1)]),
        # leaves the stream, looks back from the slope, goes over the crest
        1230005: dict(line=[(24, 74), (31, 78), (39, 83), (46, 91), (43, 99), (34, 104.3)],
                      acts=[(GRAZE, 1), (LISTEN, 1), ("Walk", 8), (GRAZE, 1), ("Trot", 12), (LISTEN, 1), (GRAZE, 1),
                            ("Walk", 6), (LISTEN, 1), ("Trot", None), (LISTEN, 1)]),

        # ---- dawn, along the crests ----
        # climbs the spur against the pale valley
        1230006: dict(line=[(-7, 61.8), (-18, 64), (-30, 66.3), (-42, 68.2), (-55, 69.8)],
                      acts=[(LISTEN, 1), ("Walk", 8), (GRAZE, 1), (LISTEN, 1), ("Walk", 9), (LISTEN, 1), ("Trot", 12),
                            (GRAZE, 1), ("Walk", 5), (LISTEN, 1), ("Trot", None)]),
        # comes over the top of the spur, stops where it ends
        1230007: dict(line=[(-58, 72), (-47, 69), (-36, 67.5), (-26, 65.8), (-15, 63.6)],
                      acts=[("Trot", 10), (LISTEN, 2), ("Walk", 9), (GRAZE, 2), ("Walk", 6), (LISTEN, 1), ("Trot", None),
                            (GRAZE, 1), (LISTEN, 1)]),
        # follows the far knoll up to its wood
        1230008: dict(line=[(-21, 128.7), (-27, 129), (-38, 130.4), (-49, 131.8), (-60, 133.2)],
                      acts=[(GRAZE, 1), ("Walk", 9), (LISTEN, 1), ("Trot", 10), (GRAZE, 2), ("Walk", 8), (LISTEN, 2),
                            ("Trot", None)]),
        # sneaks along the far knoll, sits down and howls into the mist
        1280004: dict(line=[(-14, 127.8), (-25, 128.8), (-36, 130.2), (-47, 131.6), (-61, 133.3)],
                      acts=[("Walk", 5), (LISTEN, 1), ("Trot", 12), (SIT_DOWN, 1), (HOWL, 2), (GET_UP, 1), ("Walk", 8),
                            (GRAZE, 1), (LISTEN, 1), ("Trot", None)]),
        # steps over the spur towards the stand, looks up, turns away
        1280005: dict(line=[(-34, 69.5), (-26, 65.5), (-16, 61), (-11, 55), (-17, 49), (-27, 46)],
                      acts=[("Walk", 6), (LISTEN, 1), ("Walk", 6), (GRAZE, 1), ("Trot", 12), (LISTEN, 2), ("Walk", 5),
                            (LISTEN, 1), ("Trot", 6), (LISTEN, 1), ("Run", None)]),

        # ---- rain, in and by the water ----
        # swims down the near stream
        1310001: dict(line=[(45, 54.2, -0.05), (37, 58.4, -0.05), (28, 62, -0.05), (20, 67.6, -0.05), (15, 71.8, -0.05)],
                      acts=[("Swim", 9), (SIT, 1), ("Swim", 12), (SIT, 1), ("Swim", None), (SIT, 1)]),
        # crosses the pool, rests on the water
        1310002: dict(line=[(4, 81, -0.05), (9.5, 76.5, -0.05), (17, 70, -0.05), (26, 63.3, -0.05), (33, 60.3, -0.05)],
                      acts=[(SIT, 1), ("Swim", 10), (SIT, 1), ("Swim", 11), (SIT, 1), ("Swim", None)]),
        # washes its food at the bank, walks up the stream
        1360003: dict(line=[(12, 67), (18, 61), (25, 56), (33, 51.5), (40, 48)],
                      acts=[(GRAZE, 2), ("Trot", 9), (GRAZE, 2), ("Walk", 3), (LISTEN, 1), ("Trot", 10), (GRAZE, 1),
                            ("Trot", None)]),
        # feels for crayfish between the stones before the spur
        1360004: dict(line=[(-14, 50), (-6, 47), (3, 45.5), (12, 45), (21, 43)],
                      acts=[(GRAZE, 1), ("Trot", 8), (GRAZE, 2), ("Trot", 9), (LISTEN, 1), (GRAZE, 1), ("Run", 8),
                            (GRAZE, 1), ("Trot", None), (GRAZE, 1)]),
        # comes along the pool, feeds in the reeds
        1260005: dict(line=[(19, 117), (15, 109), (12.5, 101), (14, 92), (21, 85), (29, 80)],
                      acts=[("Trot", 10), (GRAZE, 1), (LISTEN, 1), ("Trot", 9), (GRAZE, 2), ("Walk", 5), (LISTEN, 1),
                            ("Trot", 8), (GRAZE, 2), ("Trot", None)]),
        # drinks on the far side, leaves along the water
        1260006: dict(line=[(-26, 114), (-18, 116), (-11, 119), (-9, 128), (-12, 136), (-14, 142)],
                      acts=[("Trot", 13), (GRAZE, 3), ("Walk", 5), (LISTEN, 1), ("Walk", 4), (GRAZE, 2), ("Trot", None)]),

        # ---- dusk, one after another ----
        # flees over the far knoll, listens at the water, goes on
        1230009: dict(line=[(-64, 133.8), (-50, 132), (-37, 130.2), (-24, 128.4), (-12, 125.4), (-7, 133), (-2, 146),
                            (4, 158)],
                      acts=[("Run", 22), (LISTEN, 2), ("Trot", 9), (LISTEN, 1), (GRAZE, 1), ("Walk", 6), (LISTEN, 1),
                            ("Trot", 5), (LISTEN, 1), ("Run", None), (LISTEN, 1), (GRAZE, 1)]),
        # comes over the right knoll, waits until it is quiet, goes down to the stream
        1230010: dict(line=[(72, 94.6), (60, 98.3), (48, 101.4), (37, 101.5), (28, 95), (21, 88), (16, 80)],
                      acts=[("Run", 20), (LISTEN, 2), ("Walk", 5), (LISTEN, 1), ("Trot", 12), (GRAZE, 1), (LISTEN, 1),
                            ("Walk", 6), (LISTEN, 1), ("Trot", None), (GRAZE, 1)]),
        # follows the fleeing deer a step beside its route, because a deer that was shot lies on the route
        1280006: dict(line=[(-70, 134.5), (-56, 132.8), (-43, 132), (-30, 130.5), (-20, 128.5), (-15, 118.5)],
                      acts=[(GRAZE, 1), ("Trot", 14), (GRAZE, 1), (LISTEN, 1), ("Trot", 13), (GRAZE, 1), ("Walk", 5),
                            (LISTEN, 1), ("Trot", 13), (GRAZE, 1), ("Trot", None)]),
        # waits above on the right knoll, then blocks the deer's way
        1280007: dict(line=[(75, 90), (66, 92), (56, 93), (45, 93), (35, 89), (30, 80), (37, 71)],
                      acts=[("Walk", 4), (LISTEN, 1), ("Trot", 20), (SIT_DOWN, 1), (SIT, 1), (GET_UP, 1), ("Trot", 7),
                            (LISTEN, 1), ("Walk", 5), (GRAZE, 1), (LISTEN, 1), ("Trot", None)]),
        # the pack comes back over the spur
        1280008: dict(line=[(-9, 61.2), (-20, 63.6), (-31, 65.7), (-43, 67.4), (-56, 69.4)],
                      acts=[("Trot", 9), (LISTEN, 1), ("Trot", 10), (SIT_DOWN, 1), (HOWL, 1), (SIT, 1), (GET_UP, 1),
                            ("Walk", 6), (LISTEN, 1), (GRAZE, 1), ("Trot", 10), (LISTEN, 1), ("Trot", None)]),

        # ---- night, close to the stand ----
        # sniffs from boulder to boulder
        1360005: dict(line=[(36, 42), (28, 43), (20, 46), (12, 50), (4, 51)],
                      acts=[(GRAZE, 1), ("Run", 8), (GRAZE, 2), ("Trot", 8), (GRAZE, 2), ("Walk", 3), (LISTEN, 1),
                            ("Trot", 7), (GRAZE, 1), ("Run", None)]),
        # comes down the slope before the spur
        1360006: dict(line=[(-27, 50.5), (-20, 49), (-13, 46), (-7, 42), (1, 40)],
                      acts=[("Trot", 6), (GRAZE, 2), ("Run", 8), (GRAZE, 2), ("Trot", 6), (LISTEN, 1), (GRAZE, 1),
                            ("Trot", None), (GRAZE, 2)]),
        # crosses the near meadow in the moonlight and howls there
        1280009: dict(line=[(-34, 57), (-23, 54), (-12, 53), (-1, 53), (10, 54), (22, 50), (35, 45)],
                      acts=[("Trot", 11), (LISTEN, 1), ("Trot", 13), (SIT_DOWN, 1), (HOWL, 2), (GET_UP, 1), ("Walk", 6),
                            (LISTEN, 1), ("Trot", 14), (GRAZE, 1), (LISTEN, 1), ("Run", None)]),
        # comes up from the stream, circles before the stand
        1280010: dict(line=[(42, 50), (33, 53), (23, 53), (15, 48), (18, 41), (28, 39)],
                      acts=[("Walk", 6), (GRAZE, 1), ("Trot", 11), (LISTEN, 2), ("Trot", 8), (LISTEN, 1), ("Walk", 6),
                            (SIT_DOWN, 1), (SIT, 1), (GET_UP, 1), ("Trot", None), (LISTEN, 1)]),

        # ---- morning, on the far meadow ----
        # grazes on the far meadow
        1230011: dict(line=[(-8, 178), (0, 174), (8, 169), (15, 161), (19, 151)],
                      acts=[(GRAZE, 1), ("Walk", 6), (LISTEN, 1), ("Trot", 10), (GRAZE, 2), ("Walk", 7), (LISTEN, 1),
                            (GRAZE, 1), ("Trot", None), (GRAZE, 1)]),
        # comes from the wood behind the meadow down to the bend
        1230012: dict(line=[(8, 205, -.25), (4.8, 199.7), (2, 195), (-5, 186), (-7, 176), (-1, 166), (8, 158)],
                      acts=[("Trot", 14), (LISTEN, 1), (GRAZE, 1), ("Trot", 12), (GRAZE, 2), ("Walk", 5), (LISTEN, 1),
                            ("Trot", None), (GRAZE, 1)]),
        # trots across the far meadow
        1260007: dict(line=[(22, 152), (13, 157), (3, 160), (-6, 164), (-12, 171)],
                      acts=[(GRAZE, 1), ("Trot", 12), (GRAZE, 2), ("Walk", 5), (LISTEN, 1), ("Trot", 9), (GRAZE, 1),
                            ("Trot", None), (LISTEN, 1), (GRAZE, 1)]),
        # crosses the far meadow against the light, comes to the water
        1280011: dict(line=[(-9, 176), (-3, 166), (5, 157), (6, 147), (-1, 138), (-8, 129)],
                      acts=[("Trot", 11), (LISTEN, 1), ("Trot", 12), (GRAZE, 1), (LISTEN, 1), ("Walk", 5), (SIT_DOWN, 1),
                            (SIT, 1), (GET_UP, 1), ("Trot", 12), (LISTEN, 1), ("Walk", 4), (LISTEN, 1), ("Trot", None)]),

        # ---- after the rain, out of the woods ----
        # steps out of the wood on the left, roots below the spur's top
        1260008: dict(line=[(-62, 77.5), (-55, 73), (-49, 69), (-42, 64), (-33, 60), (-24, 58)], begins=7,
                      acts=[("Trot", 5), (LISTEN, 1), ("Trot", 6), (GRAZE, 2), ("Walk", 5), (GRAZE, 1), ("Trot", 9),
                            (LISTEN, 1), (GRAZE, 1), ("Trot", None)]),
        # breaks out of the trees behind the right knoll, stands on its crest
        1260009: dict(line=[(79, 98), (71, 95.4), (62, 97.8), (52, 100.6), (44, 102), (36, 104)],
                      acts=[("Run", 10), (LISTEN, 1), (GRAZE, 1), ("Trot", 9), (GRAZE, 2), ("Walk", 6), (LISTEN, 1),
                            ("Trot", 8), (GRAZE, 2), ("Trot", None)]),
        # looks out of the wood, crosses the slope below the spur
        1230013: dict(line=[(-64, 76), (-55, 72.5), (-46, 67), (-37, 61), (-27, 57), (-16, 55)], begins=9,
                      acts=[("Walk", 2), (LISTEN, 2), ("Walk", 6), (GRAZE, 1), ("Trot", 13), (LISTEN, 1), (GRAZE, 1),
                            ("Walk", 5), (LISTEN, 1), ("Trot", None)]),
    }

    def floor_at(self, y):
        return self.floor_height + 0.042 * np.maximum(0, y - 110)

    def hillside_distances(self, x, y):
        """Returns how far a point is up the left and up the right hillside, in metres; 0 between them."""
        widening = 0.4 * np.maximum(0, y - 140)        # shows the far ridges behind the knolls
        return np.maximum(0, self.hills[0][0] - 8 - widening - x), np.maximum(0, x + 8 - self.hills[1][0] - widening)

    def relief(self, x, y):
        left, right = self.hillside_distances(x, y)
        return (self.floor_at(y) + self.hills[0][1] * (1 - np.exp(-left / 130)) + self.hills[1][1] * (1 - np.exp(-right / 130))
                + smoothstep(0, 60, left + right) * 5 * self.noise(x, y, 48, 2))

    def water_height(self, x, y):
        return self.floor_at(nearest_on_line(x, y, self.stream_line)[1][..., 1]) - .75

    def forest_density(self, x, y):
        """The forest covers both hillsides and closes the valley behind the last route."""
        edge_noise = 14 * self.noise(x, y, 40, 5)
        left, right = smoothstep(0, 26, self.hills[0][0] - 4 - x + edge_noise), smoothstep(0, 30, x - self.hills[1][0] - 8 + edge_noise)
        back = smoothstep(0, 40, y - 215 + edge_noise) * smoothstep(10, 30, np.abs(x + 30 + edge_noise))
        return np.maximum(np.maximum(left, right), back) * smoothstep(50, 80, np.hypot(x, y))

    def add_plants(self, plant, scatter):
        is_forest_edge = lambda x, y: .05 < self.forest_density(x, y) < .65
        # Dark pines frame the picture; golden trees and a boulder fill its right third.
        for x, y, height in ((-24, 18, 18), (-25, 25, 14), (-40, 31, 19), (-48, 12, 16), (33, 32, 10), (37, 27, 17), (43, 31, 20),
                             (52, 8, 17)):
            plant("tallpine", x, y, height, anywhere=True)
        for x, y, height in ((16, 26, 2.6), (18.8, 26.5, 1.7), (-11, 25, 1.4), (67, 106, 4.5), (72, 103, 3), (-12, 146, 2.5),
                             (-33, 49, 2.2), (-30.5, 48, 1.3)):
            plant("rock", x, y, height)
        for x, y, height, variant in ((19, 84, 8, 1), (13.5, 80, 6, 1), (52, 106.5, 9, 1), (60, 104.5, 7, 1), (-41, 137, 9, 1),
                                      (-49, 73.5, 7, 1), (72, 128, 9, 0)):
            plant("leafy", x, y, height, variant)
        # Trees that stand lower than all routes, so that no crown fills the scope.
        for x, y, height in ((50, 81, 5), (55.5, 78, 5.5)):
            plant("leafy", x, y, height, 1, anywhere=True)
        for x, y, height in ((62, 86.5, 1), (48, 88, .9), (40, 87, .8), (31, 90, .8), (66, 94, 1.2), (35, 96.5, 1), (-22, 52.5, 1), (-9, 48.5, .7),
                             (6, 47.5, .8), (17, 50, .9), (-18, 125, 1.2), (22, 96, 1)):
            plant("rock", x, y, height)
            plant("bush", x + 2.5, y + 1.5, height)
        # Thickets on the knolls: animals pass behind the leaves, and none stops there.
        for direction, distance, height in ((26.6, 110.5, 1.4), (27.3, 110.8, 1), (33, 113.6, 1.5), (-12, 129.2, 1.5), (-12.7, 130, 1)):
            plant("bush", *polar(direction, distance), height, anywhere=True)
        scatter("pine", 68, 60, 170, 84, 8, 15, self.forest_density)
        scatter("pine", 12, 98, 124, 32, 3, 5, lambda x, y: x < 0)       # between the spur and the far knoll
        scatter("farpine", 180, 150, 320, 84, 9, 16, self.forest_density)
        scatter("leafy", 10, 70, 220, 50, 6, 9, is_forest_edge, variant=0)
        scatter("bush", 18, 45, 230, 48, 1.2, 2.4, is_forest_edge)
        scatter("rock", 16, 30, 220, 45, .5, 2, lambda x, y: self.noise(x, y, 30, 8) > .1)
        scatter("reeds", 30, 40, 200, 45, .8, 1.2, lambda x, y: -.5 < self.shore_distance(x, y) < 1.2)
        scatter("grass", 85, self.rail_distance, 44, 48, .8, 1.5, lambda x, y: smoothstep(40, self.rail_distance, y) * (y > self.rail_distance))
        scatter("grass", 40, 44, 75, 46, .6, 1.1, lambda x, y: self.noise(x, y, 12, 6) > .2)
        scatter("heather", 80, self.rail_distance, 90, 50, .7, 1.3, lambda x, y: self.noise(x, y, 16, 4) > .25)
