"""The lake plain, the scene "Hunt02": wide water with reeds, birches on low headlands, and many birds."""
import numpy as np

from land import GET_UP, GRAZE, HOWL, LISTEN, SIT, SIT_DOWN, Land, nearest_on_line, polar, smoothstep
from looks import LIGHTS


class Lake(Land):
    seed, mountain_seed = 7, 3
    floor_height, bank_width, reflectivity = -4.5, 7, .74
    wind = 60, .3
    hill_radius, rail_distance = 8, 10
    ridge_pine_count = 170
    ridge_tree_tiers = ((.1, .62, .2), (.35, 1, .17))

    # One shore all around, then the islands: a gravel bar, an islet with birches.
    lakes = [[(-76, 46), (-60, 37), (-42, 34), (-26, 30), (-14, 22), (-3, 17.5), (9, 17), (20, 21), (32, 30), (48, 35), (64, 42),
              (78, 54), (84, 72), (76, 86), (60, 92), (42, 98), (30, 108), (24, 120), (34, 131), (56, 129), (80, 124), (120, 118),
              (220, 116), (345, 130), (345, 250), (230, 246), (130, 240), (60, 226), (20, 204), (-4, 180), (-20, 164), (-44, 156),
              (-76, 152), (-110, 146), (-200, 140), (-345, 140), (-345, 112), (-200, 104), (-130, 96), (-90, 94), (-62, 98),
              (-40, 99), (-26, 96), (-20, 89), (-28, 76), (-46, 66), (-66, 58)],
             [(15, 53), (22, 50), (31, 51), (37, 55), (30, 59), (20, 58)],
             [(0, 139), (6, 136), (14, 137), (19, 141), (11, 145), (3, 144)]]

    # Two low headlands, as high as the hunter's eye.
    crests = [([(-110, 66, 4), (-86, 72, 3), (-66, 78, 2.4), (-50, 82, 1.6), (-42, 84, 0), (-34, 86, -2.2), (-26, 88, -4.3)], 20, 15),
              ([(120, 92, 4), (96, 100, 3), (76, 106, 2.6), (58, 111, 2.2), (46, 114.4, 1), (36, 117.4, -1.4), (26, 120.4, -4.4)],
               22, 15)]
    tracks = [[(-86, 72), (-50, 82), (-28, 87)], [(96, 100), (58, 111), (27, 120)], [(-60, 164), (-20, 172), (10, 200)],
              [(16, 54), (36, 55)]]

    ridges = [
        (480, "wood", [(-70, 2.6, 22), (-44, 1.9, 14), (-20, 1.2, 12), (2, .9, 12), (24, 1.3, 12), (46, 2, 16), (72, 2.8, 22)]),
        (980, "wood", [(-54, 2.6, 16), (-30, 2.9, 12), (-8, 1.7, 12), (14, 2.1, 10), (34, 2.9, 13), (60, 3, 18)]),
        (2600, "rock", [(-60, 4, 14), (-38, 3.4, 10), (-18, 2.6, 10), (22, 3.5, 9), (31, 4.6, 9), (44, 3.6, 10), (66, 4.4, 16)]),
        (5200, "rock", [(-46, 4.8, 12), (-27, 4.2, 10), (10, 3, 10), (38, 5.6, 9), (56, 5, 12)])]
    clouds = [(-52, 13, 15, 2.6), (-33, 9, 11, 1.3), (-14, 24, 20, 2.6), (17, 15.5, 13, 2.4), (27, 10, 12, 1.2), (44, 21, 17, 3),
              (-40, 30, 16, 1.6)]

    palette = {"meadow": "#8A9A62", "dry": "#C4B078", "moist": "#5E8468", "wood": "#566F50", "leaf": "#A9A24C",
               "leaf_gold": "#E2A63C", "birch": "#E4DED2", "reed": "#CDA660", "grass_tip": "#CDB876", "heather_tip": "#D9B45E",
               "heather": "#7C7A4C", "water": "#8FA6BC", "water_near": "#33506E"}

    lights = {
        "morning": {**LIGHTS["morning"], "sun_azimuth": 66, "fog_start": 170, "fog_near": "#C3CFCC", "fog_middle": "#D6D4CA",
                    "fog_far": "#EAD9C4",
                    "bands": [(-6, "#F6E0C0"), (2, "#F7DBBB"), (4.5, "#EFD3BF"), (7.5, "#DCD0CA"), (12, "#C2CDD2"), (18, "#A9C4D0"),
                              (26, "#92B6C9"), (36, "#7EA6BF"), (55, "#6B96B3")], "disc": (-8, 7, 2.3, "#FFF8E0", "#FFEFC8"),
                    "cloud": "#FBF3E4", "cloud_low": "#DCCFCB"},
        "dusk": {**LIGHTS["dusk"], "sun_azimuth": 74, "sun": "#FFB070", "fog_near": "#66708A", "fog_middle": "#A07E86",
                 "fog_far": "#DE9E7C",
                 "bands": [(-6, "#F8C47A"), (2, "#F4B070"), (4.5, "#E5926A"), (7.5, "#C6786C"), (12, "#986272"), (18, "#6E5A78"),
                           (26, "#4E5278"), (36, "#38486A"), (55, "#263A58")], "disc": (7, 5.2, 3.4, "#FFE9B0", "#FFD890"),
                 "cloud": "#8C6680", "cloud_low": "#F2A27C"},
        "night": {**LIGHTS["night"], "sun_azimuth": 52, "fog_near": "#24405A", "fog_middle": "#34566E", "fog_far": "#50788A",
                  "bands": [(-6, "#5E8C98"), (2, "#528090"), (4.5, "#467084"), (7.5, "#3A6078"), (12, "#2E4F6A"), (18, "#25425E"),
                            (26, "#1D3550"), (36, "#172A44"), (55, "#112038")], "disc": (10, 9, 3, "#F6F0D4", "#CFE0E8"),
                  "stars": 220},
        "noon": {**LIGHTS["noon"], "sun_azimuth": 66}, "mist": {**LIGHTS["mist"], "mist": 7}, "rain": LIGHTS["rain"], "clearing": LIGHTS["clearing"]}

    routes = {
        # swims along the near shore
        1310101: dict(line=[(-18, 43, -.05), (-8, 47, -.05), (4, 46, -.05), (12, 44, -.05)],
                      acts=[("Swim", 8), (SIT, 1), ("Swim", None), (SIT, 1)]),
        # walks on the gravel, takes to the water
        1310102: dict(line=[(21, 54.6), (19, 54.2), (15, 52.6, -.04), (11, 52, -.05), (4, 54, -.05)],
                      acts=[("Walk", 1.5), (GRAZE, 1), ("Walk", 1.5), (LISTEN, 1), ("Swim", 6), (SIT, 1), ("Swim", None)]),
        # drinks, listens, grazes
        1230101: dict(line=[(-27.5, 86), (-33, 85), (-42, 83), (-52, 80.8), (-62, 78.4)],
                      acts=[(GRAZE, 1), ("Walk", 6), (LISTEN, 1), ("Trot", 8), (GRAZE, 1), ("Walk", 7), (LISTEN, 1), ("Walk", 9),
                            (GRAZE, 1), ("Trot", None)]),
        # wades through the shallows
        1240101: dict(line=[(70, 84, -.5), (58, 88, -.6), (46, 92, -.6), (34, 98, -.7), (24, 108, -.8)],
                      acts=[("Walk", 12), (GRAZE, 1), ("Walk", 12), (LISTEN, 1), ("Walk", 10), (GRAZE, 1), (LISTEN, 1),
                            ("Walk", None)]),
        # rolls in the mud
        1260101: dict(line=[(-23, 87.5), (-30, 84), (-37, 81), (-45, 79), (-56, 76.5)],
                      acts=[(GRAZE, 1), ("Walk", 7), (SIT, 1), (GET_UP, 1), ("Walk", 6), (GRAZE, 1), ("Trot", 12), (LISTEN, 1),
                            ("Walk", None)]),
        # lands, swims, leaves
        1310103: dict(line=[(60, 150, 16), (34, 116, 9), (16, 92, 2.5), (8, 83, -.05), (2, 80, -.05), (-4, 79, -.05),
                            (-10, 79, -.05), (-22, 86, 5), (-50, 110, 16)],
                      acts=[("Fly", 85), ("Swim", 6), (SIT, 2), ("Swim", 5), (SIT, 2), ("Fly", None)]),
        # trots through the reeds, two metres nearer to the hunter than the next route
        1260102: dict(line=[(85.3, 100.8), (75.5, 103.5), (57.5, 108.5), (43.4, 112.3), (33.5, 115.3)],
                      acts=[("Trot", 12), (GRAZE, 1), ("Trot", 12), (LISTEN, 1), ("Walk", 7), (GRAZE, 1), ("Trot", None), (LISTEN, 1)]),
        # runs along the shore, stops
        1230102: dict(line=[(28, 119), (36, 117), (46, 114), (58, 110.7), (76, 105.7), (90, 101)],
                      acts=[("Run", 12), (LISTEN, 1), ("Walk", 7), (LISTEN, 1), ("Run", 10), (GRAZE, 1), ("Walk", 7), (LISTEN, 1),
                            ("Trot", 10), (LISTEN, 1), ("Run", None), (LISTEN, 1)]),
        # sits on a dead tree, flies a round over the water, comes back, and is off again to the other side
        1340101: dict(line=[(13, 66, 6.5), (5, 63, 7.4), (-8, 66, 9.5), (-9, 78, 10.5), (3, 84, 9.5), (14, 79, 8), (13, 66, 6.5),
                            (19, 62, 7.6), (30, 66, 9.8), (32, 78, 10.5), (22, 84, 9), (14, 77, 7.4), (13, 66, 6.5)],
                      acts=[(LISTEN, 3), ("Fly", 74.5), (LISTEN, 3), ("Fly", None), (LISTEN, 2)]),
        # walks the far shore
        1240102: dict(line=[(-52, 161), (-36, 163), (-22, 169), (-10, 180), (4, 196)],
                      acts=[("Walk", 10), (LISTEN, 2), ("Walk", 10), (GRAZE, 1), ("Trot", 14), (LISTEN, 1), ("Trot", None),
                            (LISTEN, 1)]),
        # glides over the lake, lands on a stone, goes on to the dead tree
        1340102: dict(line=[(-46, 240, 32), (-22, 165, 17), (-6, 125, 8), (0, 107, 3), (-5, 99, 1.2), (-10, 91, 4), (-4, 79, 8),
                            (7, 71, 7.8), (13, 66, 6.5)],
                      acts=[("Fly", 150.7), (LISTEN, 3), ("Fly", None), (LISTEN, 3)]),
        # trots out of the birches
        1240103: dict(line=[(-58, 176), (-44, 168), (-30, 165.5), (-18, 172), (-8, 184)],
                      acts=[("Trot", 16), (LISTEN, 2), ("Walk", 10), (GRAZE, 2), ("Trot", None), (LISTEN, 1)]),
        # comes down from the top of the headland to its point and drinks
        1230103: dict(line=[(-67, 77), (-58, 79.4), (-48, 81.6), (-38, 84), (-29, 85.8)],
                      acts=[("Walk", 5), (LISTEN, 1), ("Walk", 7), (GRAZE, 1), ("Trot", 9), (LISTEN, 1), ("Walk", 7), (GRAZE, 1), ("Walk", None),
                            (LISTEN, 1)]),
        # drinks its way along the left shore, towards the hunter at first
        1230104: dict(line=[(-54, 76), (-50, 70), (-44, 67.6), (-36, 72.2), (-28.6, 77.6)], across=(-45, 0, 0, 0, 0),
                      acts=[("Walk", 7), (LISTEN, 1), ("Walk", 4), (GRAZE, 2), ("Trot", 7), (LISTEN, 1), ("Walk", 5), (GRAZE, 1), ("Trot", None),
                            (LISTEN, 2)]),
        # grazes alone on the islet
        1230105: dict(line=[(17.4, 140.2), (13, 138.6), (8, 137.6), (3.4, 138.6), (1.4, 139.4)],
                      acts=[(GRAZE, 1), ("Walk", 4), (LISTEN, 2), ("Walk", 3.5), (GRAZE, 2), ("Walk", 4), (LISTEN, 2), ("Walk", None), (GRAZE, 1),
                            (LISTEN, 1)]),
        # steps over the right headland and down to the water
        1230106: dict(line=[(66, 112), (60, 107), (53, 102), (46, 98.6), (38, 102.2), (32, 107.6)],
                      acts=[("Walk", 7), (LISTEN, 2), ("Trot", 6), (LISTEN, 1), ("Trot", 15.5), (GRAZE, 2), ("Walk", 6), (LISTEN, 1), ("Trot", None),
                            (GRAZE, 1)]),
        # crosses the open water from headland to headland
        1240104: dict(line=[(-19, 92, -.6), (-8, 94.5, -.85), (4, 98, -.85), (15, 103, -.8), (26, 108.4, -.6)],
                      acts=[("Walk", 9), (LISTEN, 1), ("Walk", 14), (GRAZE, 1), ("Walk", 9), (LISTEN, 1), ("Walk", None), (LISTEN, 1)]),
        # stands against the sky on the right headland
        1240105: dict(line=[(88, 101.6), (76, 105.7), (62, 109.6), (50, 112.8), (40, 115.8), (30, 118.6)],
                      acts=[("Walk", 11), (LISTEN, 1), ("Trot", 16), ("Walk", 13), (LISTEN, 1), ("Walk", 7), (GRAZE, 1), ("Walk", None), (LISTEN, 1)]),
        # walks along the gravel, closer to the hunter than any other moose, and wades away
        1240106: dict(line=[(35, 55.4), (30, 54.4), (24, 53.6), (18, 53.2), (14.4, 53.4, -.05), (10, 55, -.6), (0, 60, -.8), (-8, 66, -.8)],
                      acts=[(LISTEN, 1), ("Walk", 7), (GRAZE, 1), ("Walk", 8), (LISTEN, 1), ("Walk", 13), (GRAZE, 1), ("Walk", None), (LISTEN, 1)]),
        # turns over the mud of the right shore
        1260103: dict(line=[(29.5, 110), (34, 105.2), (41, 100), (50, 96.8), (60, 93.6)],
                      acts=[("Walk", 4), (GRAZE, 1), ("Trot", 8), (LISTEN, 1), ("Walk", 3), (GRAZE, 1), ("Trot", 9), (SIT, 1), (GET_UP, 1),
                            ("Walk", None), (LISTEN, 1)]),
        # follows the left shore away from the headland's point
        1260104: dict(line=[(-28.4, 78), (-34, 73.8), (-41, 69.6), (-47, 68), (-53, 70), (-58, 76)],
                      acts=[("Trot", 6), (GRAZE, 1), ("Walk", 5), (LISTEN, 1), ("Walk", 5), (GRAZE, 2), ("Trot", 8), (LISTEN, 1), ("Walk", None),
                            (GRAZE, 1)]),
        # runs up and down the gravel
        1350101: dict(line=[(17, 54.4), (22, 53.4), (28, 53.2), (34, 55), (30, 57), (23, 56.6)],
                      acts=[("Trot", 3), (GRAZE, 1), ("Run", 5), (LISTEN, 1), ("Trot", 3), (GRAZE, 2), ("Walk", 2), (LISTEN, 1), ("Run", 4), (GRAZE, 2),
                            ("Trot", None), (LISTEN, 2)]),
        # stays where the water is shallow
        1350102: dict(line=[(-31, 80), (-38, 75.6), (-44, 72.8), (-51, 73.6)],
                      acts=[(GRAZE, 1), ("Trot", 6), (LISTEN, 1), ("Run", 6), (GRAZE, 2), ("Walk", 3), (LISTEN, 1), ("Trot", None), (GRAZE, 2),
                            (LISTEN, 1)]),
        # comes out of the reeds right before the hunter
        1310104: dict(line=[(15, 35, -.05), (8, 33, -.05), (0, 33.4, -.05), (-8, 36, -.05), (-16, 41, -.05)],
                      acts=[("Swim", 5), (SIT, 1), ("Swim", 8), (SIT, 1), ("Swim", None), (SIT, 1)]),
        # swims round the bay behind the gravel
        1310105: dict(line=[(22, 72, -.05), (32, 70, -.05), (42, 73, -.05), (47, 79, -.05)],
                      acts=[(SIT, 1), ("Swim", 9), (SIT, 1), ("Swim", 7), (SIT, 1), ("Swim", None), (SIT, 1)]),
        # takes off in front of the headland and lands nearer
        1310106: dict(line=[(-22, 70, -.05), (-16, 68, -.05), (-4, 72, 4), (16, 84, 8), (30, 76, 6), (22, 64, 1.6), (12, 58.5, -.05), (5, 57, -.05),
                            (0, 57.5, -.05)],
                      acts=[("Swim", 5), (SIT, 1), ("Swim", 1.5), ("Fly", 79.5), ("Swim", 4), (SIT, 1), ("Swim", None), (SIT, 1)]),
        # hunts over the right bay from a stone in it
        1340103: dict(line=[(26, 86, 1.2), (34, 82, 4), (46, 84, 8), (50, 96, 11), (36, 104, 12), (16, 98, 9), (12, 84, 4), (19, 81, 2), (26, 86, 1.2),
                            (20, 92, 3.4), (2, 100, 7), (-16, 92, 9), (-14, 76, 8.4), (4, 66, 7.4), (13, 66, 6.5)],
                      acts=[(LISTEN, 3), ("Fly", 105.0), (LISTEN, 3), ("Fly", None), (LISTEN, 3)]),
        # slips along the left shore, nose to the ground
        1280101: dict(line=[(-28.6, 78), (-38, 71), (-47, 68.4), (-54, 72), (-60, 78)],
                      acts=[("Trot", 8), (LISTEN, 2), ("Trot", 7), (GRAZE, 1), ("Walk", 5), (LISTEN, 1), (SIT_DOWN, 1), (SIT, 1), (GET_UP, 1),
                            ("Trot", None), (LISTEN, 2)]),
        # howls against the sky on the right headland
        1280102: dict(line=[(30, 118.4), (40, 115.8), (50, 112.8), (62, 109.6), (76, 105.7)],
                      acts=[("Trot", 11), (LISTEN, 1), ("Trot", 10), (SIT_DOWN, 1), (HOWL, 2), (GET_UP, 1), ("Walk", 6), (GRAZE, 1), ("Trot", None),
                            (LISTEN, 2)]),
        # runs over the left headland to its point, against the sky
        1280103: dict(line=[(-66, 77.2), (-54, 80.4), (-44, 82.6), (-34, 85), (-26.6, 86.6)],
                      acts=[("Trot", 8), (LISTEN, 1), ("Run", 9), (LISTEN, 2), ("Walk", 5), (SIT_DOWN, 1), (HOWL, 1), (GET_UP, 1), ("Trot", 9),
                            (LISTEN, 1), ("Walk", None), (GRAZE, 1), (LISTEN, 1)]),
        # comes ashore behind the gravel's stones, goes round them
        1360103: dict(line=[(16.6, 54.2), (20, 56.2), (26, 57.4), (31.5, 56.6), (34.4, 54.6)],
                      acts=[(GRAZE, 1), ("Trot", 3.2), (GRAZE, 2), ("Walk", 2.6), (LISTEN, 1), ("Trot", 3.2), (SIT, 1), (GET_UP, 1), ("Walk", 2.8), (GRAZE, 1),
                            ("Trot", None), (LISTEN, 1)]),
        # washes what it finds on the gravel
        1360101: dict(line=[(34, 56), (30.5, 53.4), (26, 52.4), (21, 52.2), (17.2, 53.4)],
                      acts=[(GRAZE, 1), ("Trot", 3.4), (LISTEN, 1), ("Walk", 2.5), (GRAZE, 2), ("Run", 3.6), (SIT, 1), (GET_UP, 1), ("Walk", 3), (GRAZE, 2),
                            ("Trot", None), (LISTEN, 1)]),
        # looks into every hole of the left shore
        1360102: dict(line=[(-29, 78), (-34, 74.4), (-40, 70.8), (-46, 68.4)],
                      acts=[("Trot", 4), (GRAZE, 1), ("Run", 4), (LISTEN, 1), ("Walk", 2), (GRAZE, 2), ("Trot", 3), (SIT, 1), (GET_UP, 1), ("Run", 4),
                            (GRAZE, 2), ("Walk", None), (LISTEN, 2)]),
        # catches fish in the shallows
        1270101: dict(line=[(64, 89, -.1), (58, 91, -.12), (48, 94.4, -.12), (40, 97.6, -.12), (33.5, 102.4, -.1)],
                      acts=[("Walk", 4), (GRAZE, 1), ("Walk", 11.5), (LISTEN, 1), ("Trot", 10.5), (GRAZE, 1), (LISTEN, 1), ("Walk", None), (GRAZE, 1)]),
        # comes over the left headland
        1270102: dict(line=[(-66, 77.2), (-54, 80.4), (-44, 82.6), (-34, 85), (-26.6, 86.6)],
                      acts=[("Walk", 8), (LISTEN, 1), ("Walk", 9), (GRAZE, 1), ("Walk", 9), (LISTEN, 1), ("Trot", None), (GRAZE, 1), (LISTEN, 1)]),
    }

    def relief(self, x, y):
        distance = np.hypot(x, y)
        return self.floor_height + 4.5 * smoothstep(170, 330, distance) + 3 * smoothstep(60, 180, np.abs(x)) * smoothstep(0, 60, y)

    def roughness(self, x, y):
        return .5 * self.noise(x, y, 30) + .25 * self.noise(x, y, 11, 1)

    def forest_density(self, x, y):
        edge_noise = 12 * self.noise(x, y, 40, 5)
        far_density = smoothstep(0, 24, np.hypot(x - 20, y) - 178 + edge_noise)
        return np.maximum(far_density, smoothstep(0, 30, np.abs(x - 4) - 84 + edge_noise)) * smoothstep(40, 70, np.hypot(x, y))

    def paint(self, blend, x, y, slope):
        super().paint(blend, x, y, slope)
        blend("soil", .8 * smoothstep(7, 2, nearest_on_line(x, y, self.route_lines[1260101])[0]))  # where the boar rolls

    def add_plants(self, plant, scatter):
        # Birches with crowns so high that the hunter can look through below them.
        for x, y, height, variant in ((-21, 21.5, 16, 0), (24.5, 23, 16, 1)):
            plant("tallbirch", x, y, height, variant, anywhere=True)
        plant("snag", 13, 66, 6.5, anywhere=True)
        plant("stone", -5, 99, 2, anywhere=True)
        plant("stone", 26, 86, 2, anywhere=True)
        for x, y, height, variant in ((-58, 85, 10, 0), (-70, 82, 11, 1), (-63, 88, 9, 2), (-45, 88, 8, 1), (66, 114, 10, 0),
                                      (72, 112, 8, 1), (52, 117, 9, 1),
                                      (6, 140, 9, 0), (9, 142, 7, 1), (13, 140, 8, 1), (3, 141, 5, 2)):
            plant("birch", x, y, height, variant)
        for x, y, height in ((-30, 90, 1.6), (30, 121, 2), (27, 53, .8), (17, 139, 1.5), (-13, 26, 1.6)):
            plant("rock", x, y, height)
        plant("rock", -14, 62, 1.2, anywhere=True)
        reed_density = lambda x, y: (-3 < self.shore_distance(x, y) < .8) * smoothstep(-.2, .3, self.noise(x, y, 14, 6))
        for x, y in ((-14.5, 46.6), (-13.6, 47.2), (-12.9, 46.9), (-5.4, 49.2), (-4.2, 49), (2.6, 48.2), (3.4, 48.6), (10.2, 46.6), (11, 46.3)):
            plant("reeds", x, y, .8, anywhere=True)   # reeds behind the nearest ducks
        # Animals pass behind birches on the headland and behind reeds in the shallows, and none stops there.
        for direction, distance, height in ((32, 124.6, 8), (32.8, 125.4, 9), (24.4, 121, 8.5)):
            plant("birch", *polar(direction, distance), height, anywhere=True)
        for direction in (29.6, 30, 30.3, 30.8, 31.1, 24, 24.5, 24.9):
            plant("reeds", *polar(direction, 100.5 + direction % 1), 2.2, anywhere=True)
        scatter("reeds", 90, 15, 60, 48, 1.3, 2.3, reed_density)
        scatter("reeds", 60, 60, 190, 46, 1.3, 2.2, reed_density)
        scatter("farbirch", 45, 168, 235, 40, 8, 13, lambda x, y: self.shore_distance(x, y) > 5)
        scatter("farbirch", 90, 150, 300, 84, 9, 14, self.forest_density)
        scatter("birch", 22, 60, 150, 70, 8, 13, self.forest_density)
        scatter("bush", 16, 45, 200, 48, 1, 2.2, lambda x, y: self.noise(x, y, 30, 7) > 0)
        scatter("rock", 14, 26, 200, 45, .5, 1.6, lambda x, y: abs(self.shore_distance(x, y)) < 4)
        scatter("grass", 50, self.rail_distance, 36, 50, .6, 1.1, lambda x, y: y > self.rail_distance)
        scatter("heather", 30, self.rail_distance, 90, 50, .7, 1.2, lambda x, y: self.noise(x, y, 16, 4) > .25)
