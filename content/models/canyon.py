"""Sunfall Canyon, the scene "Hunt03": red rock in layers, with terraces on the left and an arch on the
right. A dry river bed with pools leads through the gap between them."""
import numpy as np

from land import GET_UP, GRAZE, LISTEN, SIT, SIT_DOWN, Land, mix, nearest_on_line, polar, smooth_line, smoothstep
from looks import LIGHTS

# Terraces, from the lowest up: distance of the edge from the stand, depth, height.
TERRACES = (106, 7, -3.4), (114.5, 7, 1.3), (124.5, 8, 8)

ARCH_POSITION = polar(18.5, 149)
EAGLE_PERCH = (*polar(18.5, 146.8), 20.9)  # where an eagle sits


def terrace(number, direction, fraction=.12):
    """Returns a point on a terrace. number: 0 = the lowest. fraction: 0 = at its edge, 1 = at its back."""
    edge, depth, _ = TERRACES[number]
    return (*polar(direction, edge + depth * fraction),)


class Canyon(Land):
    seed, mountain_seed = 9, 6
    floor_height, bank_width, reflectivity = -8.6, 9, .7
    bare_normal_z, pillar_shading = .91, .25
    wind = 75, .5
    ground_type = "Sand"
    ridge_pine_count = 0
    backdrop_tree = "juniper"

    # The pools that remain of the river, from the hunter to the gap.
    lakes = [[(3, 48), (9, 43), (19, 39.5), (31, 40), (40, 44), (42, 51), (34, 57), (23, 60), (14, 57.5), (7, 54)],
             [(-17, 76), (-11, 69), (-1, 66), (7, 69), (9, 76), (2, 83), (-7, 86), (-15, 83)],
             [(-20, 116), (-11, 107), (-2, 108), (3, 117), (-3, 128), (-14, 127)],
             [(-18, 168), (-4, 152), (10, 156), (12, 172), (-4, 182)]]
    river_points = [(70, 34), (46, 46), (22, 50), (-2, 70), (-14, 90), (-9, 114), (4, 136), (0, 162), (-18, 196), (-26, 250), (-30, 330)]

    crests = [([(8, 93, -7.4), (15, 94, -4.8), (23, 94, -1.6), (32, 92, .9), (42, 88.5, 1.8), (54, 82, 2.6), (70, 73, 6)], 20, 14),
              ([(14, 155, -6), (24, 152, -1.6), (34, 149.8, .9), (48.5, 145.5, 1.6), (62, 140.5, 3.4), (78, 133, 6), (98, 120, 12)], 28, 24)]
    tracks = [[(32, 92), (54, 82)], [(28, 151), (60, 142)]]

    ridges = [(700, "wood", [(-60, 1.2, 30), (-30, .7, 14), (-6, .35, 12), (16, .5, 14), (44, 1, 24), (70, 1.3, 24)])]
    dust_positions = (-8, 96), (16, 116), (-16, 140), (14, 176), (40, 60)  # where dust rises
    mesas = [(430, -52, 13, 15), (470, 47, 12, 11), (620, 36, 4.2, 9.5),
             (900, -13.5, 3, 8), (980, -6.4, 1.5, 6.6), (1300, 3.5, 3.6, 4.4), (1500, 30.5, 3.2, 5.6),
             (2100, -21, 8, 6), (2600, -1, 7, 3.1), (3400, 19, 9, 1.3), (3800, 42, 11, 4), (3900, -40, 14, 4.6)]
    clouds = [(-44, 27, 18, .9), (-18, 19, 15, .6), (6, 25, 22, .8), (30, 18, 15, .6), (50, 30, 20, 1), (-30, 12, 13, .4), (12, 12.5, 10, .35)]

    # Layers of rock, from the lowest up: height of the top, colour.
    layers = ((-7.2, "coral"), (-5.4, "deep"), (-4.8, "cream"), (-1.4, "rust"), (1.2, "deep"), (4.4, "rust"), (5.1, "cream"), (9.4, "coral"),
              (13, "rust"), (18, "coral"), (19, "cream"), (24, "sand"), (99, "cream"))

    palette = {"deep": "#964A3C", "red": "#A94E38", "rust": "#BF6241", "coral": "#D17C52", "sand": "#DFA272", "cream": "#EBC79C",
               "meadow": "#C98056", "dry": "#DDA272", "moist": "#A8694C", "wood": "#B0603F", "bed": "#F0D2A4", "soil": "#B5603F",
               "rock": "#BC6444", "rock_dark": "#9A4A38",
               "water": "#9FB8C4", "water_near": "#7C9EAC", "leaf": "#C9A83C", "leaf_gold": "#EDB137", "birch": "#8A7262", "trunk": "#6E4A3C",
               "juniper": "#54705A", "juniper_tip": "#86997A", "bush": "#7E8C78", "bush_tip": "#B4BCA0", "cactus": "#5E8460", "cactus_tip": "#9CB47C",
               "grass": "#B49A62", "grass_tip": "#E6CC8C", "heather": "#7C8670", "heather_tip": "#C4C8A8", "reed": "#D0B468"}

    lights = {
        "morning": {**LIGHTS["morning"], "sun_azimuth": -112, "sun_height": 27, "sun": "#FFE0B8", "sun_strength": .86,
                    "sky": "#8C9CB8", "earth": "#86685C", "fog_near": "#D9C3B2", "fog_middle": "#D8CCC4", "fog_far": "#CDD6DA",
                    "fog_start": 190, "fog_density": .0005, "mist": 5, "mist_height": 14, "water": "#DCEAEA",
                    "bands": [(-6, "#F4E2CC"), (2, "#EFE3D2"), (5, "#DDE3DA"), (8.5, "#C4DDDD"), (13, "#A6D0D8"), (19, "#88C0D0"),
                              (27, "#6CADC6"), (38, "#559ABA"), (55, "#4486AC")], "disc": (-27, 23, 1.5, "#E8F0EC", "#B8D8DE"),
                    "cloud": "#FBF3E6", "cloud_low": "#E8D2C2"},
        "dusk": {**LIGHTS["dusk"], "sun_azimuth": 82, "sun_height": 17, "sun": "#FF9058", "sun_strength": 1.15, "sky": "#7A6894", "earth": "#5E3C4C",
                 "fog_near": "#A06470", "fog_middle": "#CC7A66", "fog_far": "#F0A670", "fog_start": 170, "fog_density": .0006, "mist": 5,
                 "mist_height": 12, "water": "#FFDCC4",
                 "bands": [(-6, "#FFD694"), (2, "#FFC57E"), (4.5, "#FCA968"), (7.5, "#EE875C"), (11.5, "#D46A60"), (17, "#AC5570"),
                           (24, "#7E4C7C"), (34, "#56447A"), (52, "#3A3A6A")], "disc": (17.6, 3.6, 2.1, "#FFF4C8", "#FFE49C"),
                 "cloud": "#9C5478", "cloud_low": "#FF9C6C"},
        "night": {**LIGHTS["night"], "sun_azimuth": -64, "sun_height": 34, "sun": "#A0BEFF", "sun_strength": .85, "sky": "#3C5C9C", "earth": "#303258",
                  "fog_near": "#2C3A62", "fog_middle": "#364A74", "fog_far": "#4C6890", "fog_start": 150, "mist": 4,
                  "bands": [(-6, "#587CA0"), (2, "#4A6E98"), (5, "#3E5F8C"), (8.5, "#33517E"), (13, "#294470"), (19, "#213762"),
                            (27, "#1A2C54"), (38, "#142246"), (55, "#0E1A38")], "disc": (-3, 19, 1.7, "#F6F0DC", "#C8D8F0"),
                  "stars": 420},
        # Heat: hardly any shadows, and the distant mesas fade into white haze.
        "noon": {**LIGHTS["noon"], "sun_azimuth": -124, "sun_height": 58, "sun": "#FFF0D0", "sun_strength": .6, "sky": "#A4A8B0", "earth": "#9C7660",
                 "fog_near": "#E6D6C4", "fog_middle": "#E4DCD0", "fog_far": "#E2E4DE", "fog_start": 120, "fog_density": .0009, "mist": 8, "mist_height": 18,
                 "bands": [(-6, "#F2E8DA"), (2, "#EEE9DC"), (5, "#DFE6DE"), (8.5, "#C6DCDE"), (13, "#A8CEDA"), (19, "#8ABED4"), (27, "#70AECB"),
                           (38, "#5A9FC2"), (55, "#4A90B6")]},
        # A dust storm: distant things disappear, and the sun is a pale disc.
        "mist": {**LIGHTS["mist"], "sun_azimuth": 78, "sun_height": 26, "sun": "#FFD098", "sun_strength": .66, "sky": "#A88E78", "earth": "#80604E",
                 "fog_near": "#D2A077", "fog_middle": "#DCAE84", "fog_far": "#E8C296", "fog_start": 75, "fog_density": .0011, "mist": 9, "mist_height": 30,
                 "water": "#E8CCAA",
                 "bands": [(-6, "#E6BE92"), (2, "#E5BC90"), (5, "#E2B78A"), (8.5, "#DCB086"), (13, "#D2A780"), (19, "#C69E7C"), (27, "#B8967C"),
                           (38, "#A88E7E"), (55, "#988682")], "disc": (17.6, 9, 2, "#FFF2CC", "#F6D8A4"), "cloud": "#D8B48E", "cloud_low": "#C8A080"},
        # A thunderstorm above the mesas. The sky below it is still bright, and the wet rock glows.
        "rain": {**LIGHTS["rain"], "sun_azimuth": 82, "sun_height": 20, "sun": "#FFC89A", "sun_strength": .62, "sky": "#78809C", "earth": "#5E4C54",
                 "fog_near": "#7C7888", "fog_middle": "#9C8C90", "fog_far": "#D0AC94", "fog_start": 120, "fog_density": .0008, "mist": 6, "mist_height": 16,
                 "water": "#A8B0C0",
                 "bands": [(-6, "#F4CE9C"), (2, "#EEC398"), (4.2, "#CFA694"), (6.5, "#948A98"), (10, "#6C7088"), (16, "#5A607A"), (24, "#4E546E"),
                           (36, "#444A64"), (55, "#3C4058")], "cloud": "#565C76", "cloud_low": "#747088"},
        # After the storm: clear air, blue shadows and very red rock.
        "clearing": {**LIGHTS["clearing"], "sun_azimuth": 96, "sun_height": 23, "sun": "#FFD49A", "sun_strength": 1.12, "sky": "#6C86A8", "earth": "#6A504C",
                     "fog_near": "#A4B0B8", "fog_middle": "#B4C0C4", "fog_far": "#DCD8C8", "fog_start": 220, "fog_density": .0004, "mist": 4, "mist_height": 10,
                     "water": "#C8DCE4",
                     "bands": [(-6, "#FFEBC0"), (2, "#F6EAC6"), (5, "#CFE2D4"), (8.5, "#9CCBD2"), (13, "#6FAEC4"), (19, "#4F92B0"), (27, "#41789A"),
                               (38, "#3A6488"), (55, "#345476")], "cloud": "#6A7C96", "cloud_low": "#F0C8A0"}}

    routes = {
        # climbs along the highest terrace, stands above the drop
        1370301: dict(line=[terrace(2, -39.5), terrace(2, -35), terrace(2, -31), terrace(2, -27.6)],
                      acts=[("Walk", 6), (GRAZE, 1), ("Walk", 8), (LISTEN, 4), ("Trot", None), (LISTEN, 3)]),
        # trots along the middle terrace, away from the gap
        1370302: dict(line=[terrace(1, -22.5), terrace(1, -27), terrace(1, -33), terrace(1, -39.5)],
                      acts=[(LISTEN, 2), ("Trot", 9), (GRAZE, 2), ("Walk", 8), (LISTEN, 2), ("Trot", None), (LISTEN, 1)]),
        # passes behind the arch and stops in its window
        1370303: dict(line=[polar(13.2, 153.5), polar(16, 153.5), polar(19, 153.5), polar(22.2, 153.5)], begins=3,
                      acts=[("Walk", 6), (LISTEN, 3), ("Walk", 6), (GRAZE, 1), ("Walk", 4), (LISTEN, 2), ("Walk", None), (GRAZE, 1)]),
        # crosses the flats behind the last pool
        1380301: dict(line=[(19, 187), (2, 190), (-18, 188), (-24, 196), (-12, 206), (10, 210)],
                      acts=[(GRAZE, 1), ("Run", 11), (LISTEN, 2), ("Walk", 9), (GRAZE, 1), ("Run", 18), (LISTEN, 2), ("Trot", None)]),
        # comes down the dry bed towards the hunter
        1380302: dict(line=[(11, 142), (11.5, 126), (8, 108), (13, 92), (15, 77), (18, 64)], across=(50, -50, 50, -50),
                      acts=[("Trot", 22), (LISTEN, 2), ("Run", 26), (GRAZE, 1), ("Walk", 9), (LISTEN, 2), ("Trot", None), (LISTEN, 1)]),
        # runs along the near crest, stops, looks back
        1380303: dict(line=[(62, 77.4), (53, 82.4), (42, 88.3), (32, 91.8), (22, 93.8)],
                      acts=[(LISTEN, 1), ("Run", 13), (LISTEN, 2), ("Walk", 8), (GRAZE, 2), ("Run", 12), (LISTEN, 2), ("Trot", None)]),
        # slinks along the lowest terrace, sits down
        1390301: dict(line=[terrace(0, -36.5), terrace(0, -32), terrace(0, -25), terrace(0, -18.4)],
                      acts=[("Walk", 12), (LISTEN, 1), ("Walk", 9), (SIT_DOWN, 1), (SIT, 1), (GET_UP, 1), ("Trot", None), (LISTEN, 1)]),
        # steps out from behind a boulder on the near crest
        1390302: dict(line=[(24, 93.6), (32, 91.8), (42, 88.3), (53, 82.4), (60, 78.6)],
                      acts=[("Walk", 10), (LISTEN, 2), ("Walk", 7), (GRAZE, 1), ("Trot", 10), (LISTEN, 1), ("Trot", None)]),
        # comes to the near pool to drink, then runs away
        1390303: dict(line=[(46, 74), (39, 66), (31, 61), (22, 63), (14, 72)],
                      acts=[("Trot", 10), (LISTEN, 1), ("Walk", 9), (GRAZE, 3), ("Walk", 6), (LISTEN, 1), ("Run", None)]),
        # walks along the highest terrace, lies in wait
        1390304: dict(line=[terrace(2, -27.6), terrace(2, -31), terrace(2, -35), terrace(2, -39.5)],
                      acts=[("Walk", 7), (LISTEN, 1), (SIT_DOWN, 1), (SIT, 2), (GET_UP, 1), ("Walk", 8), (LISTEN, 1), ("Trot", None)]),
        # steps out of the cottonwoods and drinks
        1230301: dict(line=[(-30.5, 89.4), (-25, 90), (-20, 88.4), (-16.8, 83.8), (-22, 77), (-27, 66)],
                      acts=[(GRAZE, 1), ("Walk", 10), (LISTEN, 1), ("Walk", 6.5), (GRAZE, 2), ("Walk", 8), (LISTEN, 1), ("Trot", None)]),
        # grazes its way up the near crest
        1230302: dict(line=[(18, 94), (26, 93.3), (36, 90.8), (46, 86.4), (56, 80.8)],
                      acts=[("Walk", 8), (GRAZE, 1), ("Walk", 10), (LISTEN, 2), ("Walk", 9), (GRAZE, 1), ("Trot", None)]),
        # walks away up the bed
        1230303: dict(line=[(8, 63), (13, 72), (13, 88), (6, 100), (9, 118), (16, 138)], across=(55, 55, -40, -55),
                      acts=[(GRAZE, 1), ("Walk", 9), (LISTEN, 1), ("Trot", 26), (GRAZE, 1), ("Walk", 6), (LISTEN, 1), ("Run", None)]),
        # feels for crayfish along the near pool
        1360301: dict(line=[(45, 56), (37, 59.5), (25, 62), (15, 60), (8, 58)],
                      acts=[("Trot", 6), (GRAZE, 2), ("Walk", 5), (GRAZE, 1), ("Trot", 8), (LISTEN, 1), (GRAZE, 1), ("Trot", None)]),
        # goes from boulder to boulder
        1360302: dict(line=[(-30, 53), (-22, 55), (-14, 57), (-6, 60), (2, 61)],
                      acts=[("Walk", 5), (GRAZE, 2), ("Run", 9), (LISTEN, 1), ("Walk", 5), (GRAZE, 2), ("Trot", None)]),
        # climbs from the near pool to the near crest, and follows it
        1230304: dict(line=[(39, 60), (43, 67), (47, 73), (50, 79), (46, 85.6), (33, 91.3)], across=(55, -55, 55, -55),
                      acts=[(GRAZE, 1), ("Walk", 6), (LISTEN, 1), ("Trot", 7), (GRAZE, 1), ("Walk", 8), (LISTEN, 1), ("Walk", 6), (LISTEN, 1),
                            ("Trot", None), (LISTEN, 1)]),
        # follows the lowest terrace away from its end
        1370304: dict(line=[terrace(0, -18.4), terrace(0, -23), terrace(0, -29), terrace(0, -36)],
                      acts=[(LISTEN, 2), ("Walk", 8), (GRAZE, 1), ("Trot", 8), (LISTEN, 2), ("Walk", 6), (GRAZE, 1), ("Trot", None), (LISTEN, 1)]),
        # races down the far crest
        1380304: dict(line=[(94, 122.7), (88, 126.6), (81.5, 130.6), (75, 134.4)],
                      acts=[(LISTEN, 1), ("Run", 6), (LISTEN, 2), ("Walk", 3), (GRAZE, 1), ("Run", 6), (LISTEN, 2), ("Walk", 3), (GRAZE, 1), ("Trot", None),
                            (LISTEN, 3)]),
        # crosses all of the bed right before the hunter
        1380305: dict(line=[(-37, 54), (-26, 58), (-13, 61), (0, 61.8), (13, 63), (27, 65), (42, 62)],
                      acts=[(LISTEN, 1), ("Run", 16), (LISTEN, 2), ("Walk", 6), (GRAZE, 1), ("Run", 20), (LISTEN, 2), ("Trot", 9), (LISTEN, 1), ("Run", None),
                            (LISTEN, 2)]),
        # comes round the boulders below the stand, close to the stand
        1390305: dict(line=[(-40, 53), (-31, 51), (-22, 48), (-13, 45), (-4, 42), (4, 37)], begins=4,
                      acts=[("Trot", 12), (LISTEN, 2), ("Trot", 9), (SIT_DOWN, 1), (SIT, 1), (GET_UP, 1), ("Walk", 6), (GRAZE, 1), ("Trot", None),
                            (LISTEN, 1)]),
        # stands in the window of the arch
        1390306: dict(line=[polar(22.2, 153.5), polar(19, 153.5), polar(16.5, 153.5), polar(14.8, 153.5)],
                      acts=[(LISTEN, 1), ("Walk", 7), (SIT_DOWN, 1), (SIT, 2), (GET_UP, 1), ("Walk", 6), (LISTEN, 1), ("Trot", None), (GRAZE, 1)]),
        # goes round the second pool, from stone to stone
        1360303: dict(line=[(28, 63.4), (21, 66.5), (15.5, 71), (12, 77)],
                      acts=[("Trot", 4), (GRAZE, 2), ("Walk", 3), (LISTEN, 1), ("Run", 5), (GRAZE, 2), ("Walk", 2.5), (GRAZE, 1), ("Trot", None), (LISTEN, 2)]),
        # sits on top of the arch, flies a round through the canyon, comes back
        1340301: dict(line=[EAGLE_PERCH, (28, 126, 22), (10, 108, 16), (-3, 104, 10), (-8, 116, 10),
                            (-6, 132, 13), (6, 142, 18), (26, 144, 22), EAGLE_PERCH],
                      acts=[(LISTEN, 3), ("Fly", None), (LISTEN, 3)]),
        # sits on a dead tree by the second pool, flies a round, comes back
        1340302: dict(line=[(-3, 91, 6.5), (-13, 87, 7.8), (-29, 93, 9.5), (-29, 107, 10), (-13, 111, 9.5), (-1, 103, 8), (-3, 91, 6.5)],
                      acts=[(LISTEN, 4), ("Fly", None), (LISTEN, 4)]),
        # comes from the rim, lands on a stone in the bed
        1340303: dict(line=[(-92, 124, 36), (-60, 112, 24), (-40, 86, 11), (-32, 68, 4), (-20, 64, 1.2), (-12, 59, 4), (-2, 68, 8), (-3, 91, 6.5)],
                      acts=[("Fly", 100), (LISTEN, 4), ("Fly", None), (LISTEN, 2)]),
    }

    def __init__(self):
        self.bed_line = smooth_line(self.river_points, 6)
        super().__init__()

    def bed_distance(self, x, y):
        return nearest_on_line(x, y, self.bed_line)[0]

    def build_cliffs(self, rng):
        """Returns three terraces, which end one after another towards the gap, and the rim above them."""
        directions = np.append(np.arange(-92, -44, 7), np.arange(-42, -13.5, 2))
        (edge1, depth1, low_terrace), (edge2, depth2, middle_terrace), (edge3, depth3, high_terrace) = TERRACES
        low_terrace = mix(self.floor_height, low_terrace, smoothstep(-15.5, -17.5, directions))
        middle_terrace = mix(low_terrace + .2, middle_terrace, smoothstep(-19.5, -21.5, directions))
        high_terrace = mix(middle_terrace + .2, high_terrace, smoothstep(-24.5, -27, directions))
        rim_heights = mix(high_terrace + .2, 17 + 8 * smoothstep(-38, -70, directions), smoothstep(-33.5, -36, directions))
        rows = [(edge1 - 8, self.floor_height, 1), (edge1 - 1.6, mix(self.floor_height, low_terrace, .5), .7),
                (edge1, low_terrace, .15), (edge1 + depth1, low_terrace + .2, .1),
                (edge2, middle_terrace, .15), (edge2 + depth2, middle_terrace + .2, .1),
                (edge3 - .8, mix(middle_terrace, high_terrace, .6), .6), (edge3, high_terrace, .15),
                (edge3 + depth3, high_terrace + .2, .1), (edge3 + depth3 + 2, mix(high_terrace, rim_heights, .5), .7),
                (edge3 + depth3 + 3.5, rim_heights, .3), (172, rim_heights + .5, .3)]
        lines = []
        buttresses = rng.uniform(-1, 1, len(directions))   # buttresses run from foot to rim
        for distance, height, roughness in rows:
            jitter = rng.uniform(-1, 1, (3, len(directions))) * roughness * ((.2,), (.8,), (.6,))
            lines.append(np.stack([*polar(directions + jitter[0], distance + jitter[1] + buttresses * .9),
                                   height + jitter[2] * smoothstep(-15.5, -18, directions)], 1))
        return [lines]

    def relief(self, x, y):
        """The river bed is slightly lower than the flats beside it. Far behind the
        terraces, the land is high."""
        bank_height = 1.5 * smoothstep(6, 14, self.bed_distance(x, y) + 3 * self.noise(x, y, 17, 4))
        return self.floor_height + bank_height * smoothstep(400, 260, np.hypot(x, y)) + 22 * smoothstep(-76, -120, x) + 12 * smoothstep(90, 150, x)

    def roughness(self, x, y):
        return .35 * self.noise(x, y, 30) + .2 * self.noise(x, y, 11, 1)

    def paint(self, blend, x, y, slope):
        bed_distance = self.bed_distance(x, y)
        blend("dry", .35 + .9 * self.noise(x, y, 26, 3))
        blend("wood", .8 * smoothstep(.1, .6, self.noise(x, y, 38, 9)) * smoothstep(8, 14, bed_distance))
        blend("bed", .95 * smoothstep(13, 7, bed_distance + 4 * self.noise(x, y, 13, 2)) * smoothstep(34, 50, np.hypot(x, y)))
        blend("moist", .85 * smoothstep(5, .5, self.shore_distance(x, y)))
        blend("rock", .7 * smoothstep(.3, .5, slope))
        blend("wood", .85 * smoothstep(46, 12, np.hypot(x, y)))

    def scope_plant(self, x, y, dice):
        return "" if self.is_wet(x, y) else "pebbles" if dice < .55 or self.is_on_cliff(x, y) else "grass" if dice < .85 else "heather"

    def add_plants(self, plant, scatter):
        plant("arch", *ARCH_POSITION, 21, anywhere=True)
        plant("snag", -3, 91, 6.5, anywhere=True)
        plant("stone", -20, 64, 2, anywhere=True)
        plant("tallJuniper", -18.5, 20, 8, anywhere=True)
        for x, y, height in ((23, 26, 6.5), (-20, 30, 3.6), (62, 84, 7)):
            plant("cactus", x, y, height)
        for x, y, height in ((-22, 104, 10), (-25, 98, 8), (8, 124, 9), (12, 128, 11), (-17, 128, 10), (-21, 134, 12), (-11, 140, 9), (14, 170, 11),
                             (-20, 172, 11), (-14, 180, 12), (44, 54, 8), (50, 52, 9)):
            plant("cottonwood", x, y, height)
        for x, y, height in ((16, 25, 2.4), (19, 26, 1.4), (-13, 25, 1.6), (-33, 48, 2.6), (-30, 46, 1.5)):
            plant("rock", x, y, height)
        # Trees beside the routes: animals pass behind the trunks, below the crowns.
        for x, y, height in ((-17.5, 92, 9), (-23, 88, 8), (30, 63, 8)):
            plant("cottonwood", x, y, height, anywhere=True)
        scrub_density = lambda x, y: smoothstep(8, 13, self.bed_distance(x, y)) * ~self.is_on_cliff(x, y)
        scatter("farbirch", 16, 160, 300, 30, 9, 13, lambda x, y: 4 < self.bed_distance(x, y) < 18)
        scatter("juniper", 12, 50, 260, 60, 2.5, 5, lambda x, y: self.bed_distance(x, y) > 14)
        scatter("bush", 20, 24, 260, 50, .7, 1.5, scrub_density)
        scatter("rock", 34, 26, 240, 48, .5, 2.6, lambda x, y: self.noise(x, y, 30, 8) > -.1)
        scatter("reeds", 26, 40, 180, 46, .8, 1.5, lambda x, y: -.6 < self.shore_distance(x, y) < .8)
        scatter("grass", 60, self.rail_distance, 44, 48, .5, 1, lambda x, y: y > self.rail_distance)
        scatter("heather", 54, self.rail_distance, 110, 50, .6, 1.1, scrub_density)
