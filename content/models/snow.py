"""Snow country, the scene "Hunt02_Winter": a frozen lake below steep peaks, and a rock face with ledges."""
import numpy as np

from land import GET_UP, GRAZE, HOWL, LISTEN, SIT, SIT_DOWN, Land, mix, nearest_on_line, polar, smoothstep
from looks import LIGHTS


def ledge(direction, fraction=.5):
    """Returns a point on the middle ledge of the rock face. fraction: 0 = at its edge, 1 = at its back."""
    return (*polar(direction, 132 + 5 * fraction),)


class Snow(Land):
    seed, mountain_seed = 5, 4
    floor_height, bank_width, reflectivity, is_frozen = -8.7, 18, .5, True
    ground_type = "Snow"
    bare_normal_z, snow_rows, snow_whiteness, branch_whiteness = .62, 1, .8, .8
    ridge_pine_count = 150
    wind = 60, .85
    max_lean = 7                         # animals lean less than elsewhere, as snow hides their feet
    hills = -92, 60                      # the snow slope on the left: where it begins, how high it gets

    lakes = [[(-40, 42), (-26, 32), (-8, 27), (12, 27), (32, 33), (46, 44), (52, 60), (46, 76), (32, 88), (22, 98), (19, 112),
              (26, 130), (35, 146), (41, 166), (34, 188), (12, 202), (-20, 204), (-50, 195), (-64, 176), (-58, 154), (-44, 138),
              (-28, 124), (-18, 108), (-18, 92), (-30, 80), (-44, 68), (-48, 54)]]
    # Wind-blown ridges on both sides of the ice.
    crests = [([(-82, 72, 9), (-66, 82, 4.6), (-53, 87.7, 2.8), (-43, 91, 1.4), (-34, 93.4, -1.4), (-24, 95, -6)], 26, 18),
              ([(20, 110, -8), (29, 107.5, -5.4), (38, 103.5, -1.4), (47, 98.8, 1.6), (57, 91.5, 2.4), (66, 82, 0), (73, 73, -4)],
               26, 8),
              ([(-112, 98, 17), (-99, 114, 12.5), (-85, 126, 8.5), (-72, 135, 5.8), (-61, 141, 2), (-53, 144, -4)], 34, 24)]
    tracks = [[(-66, 82), (-40, 92), (-26, 95)], [(30, 107), (52, 95), (66, 84)], [(-94, 108), (-72, 124)]]

    ridges = [
        (400, "wood", [(-66, 19, 26), (-40, 11, 17), (-16, 2.2, 9), (6, 2.4, 10), (28, 8, 14), (56, 17, 26)]),
        (820, "rock", [(-52, 18, 16), (-33, 13, 11), (-3, 4.5, 9), (18, 9, 10), (42, 18, 16), (70, 20, 18)]),
        (1700, "rock", [(-9, 21, 12), (-19, 14.5, 8), (2, 13, 9), (27, 15, 11), (-42, 19, 12), (54, 20, 14)]),
        (3600, "rock", [(-27, 16, 9), (13, 15, 8), (38, 17, 12), (-56, 17, 14)])]
    clouds = [(-40, 24, 14, 1), (-2, 17, 10, .7), (22, 22, 16, 1.2), (48, 26, 15, 1.4)]

    palette = {"meadow": "#CFDAE6", "dry": "#E8EAEE", "moist": "#B2C4D6", "wood": "#A9BAC9", "soil": "#9AA0AE", "rock": "#8C8A98",
               "rock_dark": "#6C6C7E", "snow": "#F4F5F8", "water": "#B4CADF", "water_near": "#7C9CC0", "cover": "#DCE6F0",
               "pine": "#41645F", "pine_dark": "#2E4C4C", "pine_tip": "#EDF2F6", "bush": "#8FA3A8", "bush_tip": "#DDE6EC",
               "birch": "#CFC8C6", "twig": "#6E5460", "grass": "#B8C2C6", "grass_tip": "#B89C74", "heather": "#A8A0A8",
               "heather_tip": "#8C6C78", "reed": "#A88C6C"}

    lights = {
        "morning": {**LIGHTS["morning"], "sun_azimuth": 136, "sun_height": 24, "sun": "#FFD6BC", "sun_strength": .44,
                    "sky": "#9CACC2", "earth": "#8890A4", "fog_near": "#B9CBDA", "fog_middle": "#C6D4DF", "fog_far": "#DCDFE2",
                    "fog_start": 170, "fog_density": .0007, "mist": 14, "water": "#E4EEF6",
                    "bands": [(-6, "#F2DCCB"), (3, "#F0D8CA"), (6, "#E4D5CF"), (9, "#D0D2D6"), (13, "#B8C9D8"), (18, "#A0BAD1"),
                              (25, "#8AAACA"), (35, "#769ABF"), (55, "#648AB2")], "disc": (16, 10.5, 2.2, "#FFF8EA", "#FFEEDC"),
                    "cloud": "#FAF4F0", "cloud_low": "#D8DAE2"},
        "dusk": {**LIGHTS["dusk"], "sun_azimuth": -72, "sun": "#FF9E94", "sun_strength": .85, "sky": "#6C78A8", "earth": "#565E88",
                 "fog_near": "#7680AC", "fog_middle": "#9C84AE", "fog_far": "#D09AA8", "fog_start": 105, "water": "#C8B4D0",
                 "bands": [(-6, "#F0A89A"), (3, "#E6989A"), (6, "#D0869C"), (9, "#B0769C"), (13, "#8E6A9A"), (18, "#6E6094"),
                           (25, "#545688"), (35, "#404A78"), (55, "#2E3C64")], "disc": (17, 7.5, 2.8, "#FFE0C4", "#FFC8B8"),
                 "cloud": "#8C709C", "cloud_low": "#F0A0A0"},
        "night": {**LIGHTS["night"], "sun_azimuth": -56, "sun_strength": 1.0, "sky": "#40608E", "earth": "#2C3C60", "fill": .45,
                  "fog_near": "#2C466C", "fog_middle": "#36527A", "fog_far": "#4A6C90", "fog_start": 105,
                  "bands": [(-6, "#4E7C94"), (3, "#44708C"), (6, "#3A6282"), (9, "#315476"), (13, "#284668"), (18, "#203A5A"),
                            (25, "#1A304E"), (35, "#152742"), (55, "#101F38")], "disc": (19, 17, 1.5, "#F2F0DC", "#C8D8F0"),
                  "stars": 260, "aurora": [(-26, 15, 26, 15), (2, 19, 22, 13), (-8, 25, 30, 14)]},
        "noon": {**LIGHTS["noon"], "sun_azimuth": 128, "sun_strength": .42, "sky": "#9CB0C8", "earth": "#8A94A8"},
        "snowfall": LIGHTS["snowfall"],
        # It has snowed all night: clear blue air, a low warm sun, long blue shadows.
        "clearing": {**LIGHTS["clearing"], "sun_azimuth": -98, "sun_height": 21, "sun": "#FFCE96", "sun_strength": .84, "sky": "#7C98C4", "earth": "#6C7CA0",
                     "cloud_shade": .2, "fog_near": "#A4BAD6", "fog_middle": "#BCCCE0", "fog_far": "#F2D8C0", "fog_start": 140, "water": "#D4E4F2",
                     "bands": [(-6, "#FFE6C0"), (3, "#FFE2BE"), (6, "#F6DCC6"), (9, "#D6DEE0"), (13, "#A4C8DE"), (18, "#78ACD0"), (25, "#5892C0"),
                               (35, "#447CAE"), (55, "#366A9A")], "cloud": "#F4DCCC", "cloud_low": "#E8B8A0"}}

    routes = {
        # climbs from ledge to ledge
        1330201: dict(line=[ledge(26), ledge(29), ledge(33), ledge(37), ledge(41)],
                      acts=[("Trot", 8), (LISTEN, 1), ("Trot", 8), (GRAZE, 1), ("Walk", 5), (LISTEN, 4), ("Walk", 4), (GRAZE, 1),
                            ("Run", None), (LISTEN, 1)]),
        # pushes snow aside with its head
        1320201: dict(line=[(44.6, 99.9), (51, 95.8), (59, 89.2), (67, 80.5), (69, 77.8)],
                      acts=[(GRAZE, 1), ("Walk", 7), (GRAZE, 3), ("Walk", 14), (LISTEN, 2), ("Trot", None)]),
        # crosses the snow field
        1330202: dict(line=[(-67, 137.2), (-74, 133.4), (-85, 125.6), (-99, 113.6)],
                      acts=[("Trot", 9), (LISTEN, 3), ("Trot", 11), (GRAZE, 2), ("Trot", None), (LISTEN, 2)]),
        # strips bark from a birch
        1240201: dict(line=[(-39, 91.9), (-44, 90.2), (-53, 87.2), (-67, 80.8)],
                      acts=[("Walk", 9), (GRAZE, 3), ("Walk", 14), (LISTEN, 1), (GRAZE, 1), ("Walk", None), (LISTEN, 1)]),
        # trots, stops, howls
        1280201: dict(line=[(35, 104.5), (41, 101.6), (48, 97.8), (57, 91.2), (66, 81.6), (69, 77.8)],
                      acts=[("Trot", 9), (LISTEN, 1), ("Trot", 7), (GRAZE, 1), ("Walk", 4), (SIT_DOWN, 1), (HOWL, 1), (SIT, 1), (HOWL, 1), (GET_UP, 1),
                            ("Trot", None), (LISTEN, 1)]),
        # runs out on the ice, sniffs at it, looks round
        1280202: dict(line=[(-36, 77), (-24, 83), (-10, 88), (3, 92), (15, 94)],
                      acts=[("Run", 13), (GRAZE, 1), ("Trot", 13), (LISTEN, 2), ("Walk", 6), (GRAZE, 2), ("Trot", None), (LISTEN, 1)]),
        # stops, looks round, walks on
        1270201: dict(line=[(67, 80.5), (57, 91.2), (48, 97.8), (43, 100.7), (39, 102.6)],
                      acts=[("Walk", 6), (LISTEN, 3), ("Walk", 17), (GRAZE, 2), ("Walk", 6), ("Trot", None)]),
        # stands on the ridge, runs
        1330203: dict(line=[polar(25, 181), polar(27.5, 181), polar(30.5, 181), polar(34, 181)],
                      acts=[("Walk", 9), (LISTEN, 4), ("Trot", 7), (LISTEN, 3), ("Run", None), (LISTEN, 1)]),
        # crosses the snow field to the right
        1320202: dict(line=[(-96, 114.6), (-85, 124.4), (-72, 133.4), (-68, 135.4)],
                      acts=[("Walk", 7), (GRAZE, 3), ("Walk", 9), (LISTEN, 2), ("Trot", None), (GRAZE, 1)]),
        # ambles over the ice
        1270202: dict(line=[(-26, 138), (-10, 146), (8, 149), (26, 150)],
                      acts=[("Walk", 6), (LISTEN, 1), ("Walk", 7), (GRAZE, 2), ("Walk", 5), (LISTEN, 2), ("Trot", None)]),
        # walks out on the ice, turns back
        1240202: dict(line=[(-38, 176), (-24, 172), (-12, 170), (-6, 176), (-16, 184), (-34, 190)],
                      acts=[("Walk", 14), (LISTEN, 2), ("Walk", 12), (LISTEN, 1), ("Walk", 8), ("Trot", None), (LISTEN, 1)]),
        # trots along the frozen shore
        1320203: dict(line=[(38, 190), (14, 205), (-20, 207), (-50, 198)],
                      acts=[("Trot", 14), (LISTEN, 1), ("Trot", 18), (GRAZE, 2), (LISTEN, 1), ("Trot", None)]),
        # crosses the near ice, above its own reflection
        1240203: dict(line=[(38, 74), (26, 70), (12, 67), (-4, 66), (-18, 69), (-30, 76)],
                      acts=[("Walk", 12), (LISTEN, 1), ("Walk", 16), (GRAZE, 1), ("Walk", 13), (LISTEN, 1), ("Trot", None), (LISTEN, 1)]),
        # comes down the right ridge to the ice
        1240204: dict(line=[(67, 80), (57, 90.9), (48, 97.6), (39, 102.4), (31, 106), (24, 107)],
                      acts=[("Walk", 10), (LISTEN, 1), ("Walk", 12), (GRAZE, 1), ("Walk", 16), (LISTEN, 1), ("Walk", None), (LISTEN, 1)]),
        # follows the near shore of the ice, close to the stand
        1270203: dict(line=[(33, 62), (22, 55), (10, 50), (-3, 49), (-16, 52), (-26, 59)],
                      acts=[("Walk", 9), ("Trot", 12), (LISTEN, 1), ("Walk", 12), (GRAZE, 1), ("Trot", None), (LISTEN, 1)]),
        # leaves the ice by the left ridge
        1270204: dict(line=[(-17.5, 96.5), (-29, 93.9), (-37, 92.3), (-46, 89.7), (-57, 85.5), (-68, 80.3)],
                      acts=[("Walk", 3), (GRAZE, 1), ("Trot", 27), (LISTEN, 1), ("Walk", 12), (GRAZE, 1), ("Walk", None), (LISTEN, 1)]),
        # leads the pack along the left ridge
        1280203: dict(line=[(-68, 80), (-57, 85.2), (-46, 89.4), (-37, 92), (-27, 93.8), (-16, 97)],
                      acts=[("Trot", 8), (LISTEN, 2), ("Trot", 13), (GRAZE, 1), ("Run", 8), (LISTEN, 2), ("Trot", 6), (SIT_DOWN, 1), (SIT, 1),
                            (GET_UP, 1), ("Trot", None), (LISTEN, 2)]),
        # follows the leader of the pack over the ice
        1280204: dict(line=[(-40, 70), (-28, 76), (-14, 78), (0, 80), (14, 84), (24, 90)],
                      acts=[(LISTEN, 1), ("Trot", 12), (GRAZE, 1), ("Run", 13), (LISTEN, 2), ("Trot", 10), (GRAZE, 1), ("Walk", 5), (LISTEN, 1),
                            ("Run", None), (LISTEN, 3)]),
        # howls high above the others
        1280205: dict(line=[(-66.5, 136.6), (-74, 133), (-85, 125), (-94, 117)],
                      acts=[("Trot", 8), (LISTEN, 1), ("Walk", 4), (SIT_DOWN, 1), (HOWL, 2), (SIT, 1), (HOWL, 1), (GET_UP, 1), ("Trot", 10), (LISTEN, 1),
                            ("Walk", None), (LISTEN, 1)]),
        # ploughs along the left ridge
        1320204: dict(line=[(-44, 89.9), (-51, 87.5), (-59, 84), (-68, 79.6)],
                      acts=[("Walk", 3), (GRAZE, 2), ("Walk", 4), (LISTEN, 2), ("Walk", 12.5), (GRAZE, 1), ("Walk", None), (LISTEN, 1)]),
        # crosses the ice between the ridges, one foot after the other
        1320205: dict(line=[(16, 105), (4, 106), (-10, 104), (-22, 100)],
                      acts=[("Walk", 3), (LISTEN, 1), ("Walk", 16), (GRAZE, 1), ("Walk", 8), (LISTEN, 1), ("Walk", None), (GRAZE, 1)]),
        # comes down the ledges
        1330204: dict(line=[ledge(41), ledge(37), ledge(33), ledge(29), ledge(26)],
                      acts=[("Trot", 7), (LISTEN, 2), ("Run", 8), (GRAZE, 1), ("Trot", 6), (LISTEN, 2), ("Walk", 6), (GRAZE, 2), ("Trot", None),
                            (LISTEN, 2)]),
        # stands on the wind-blown ridge
        1330205: dict(line=[(38, 103), (45, 99.4), (52, 94.8), (59, 89.2), (66, 81.6)],
                      acts=[("Run", 7), (LISTEN, 3), ("Walk", 5), (GRAZE, 1), ("Trot", 11), (LISTEN, 2), ("Run", 6), (GRAZE, 1), ("Trot", None), (LISTEN, 2)]),
        # paws for grass on the right ridge
        1230201: dict(line=[(38, 103), (45, 99.4), (52, 94.8), (59, 89.2), (66, 81.6)],
                      acts=[(GRAZE, 1), ("Walk", 7), (LISTEN, 1), ("Walk", 6), (GRAZE, 2), ("Trot", 10), (LISTEN, 1), ("Walk", 6), (GRAZE, 1),
                            ("Trot", None), (LISTEN, 1)]),
        # flees over the ice, and stops where it feels safe
        1230202: dict(line=[(26, 88), (14, 82), (0, 78), (-14, 74), (-28, 74), (-40, 72)],
                      acts=[("Run", 14), (LISTEN, 1), ("Trot", 12), (LISTEN, 1), ("Walk", 6), (GRAZE, 1), ("Run", 14), (LISTEN, 1), ("Trot", None),
                            (GRAZE, 1)]),
        # comes out of the firs on the left ridge
        1230203: dict(line=[(-70, 78.6), (-60, 83.6), (-49, 88.2), (-39, 91.4), (-30, 93.2)],
                      acts=[("Walk", 10), (LISTEN, 1), ("Walk", 10), (GRAZE, 1), ("Trot", 9), (LISTEN, 2), ("Walk", 6), (GRAZE, 1), ("Trot", None),
                            (LISTEN, 1)]),
        # watches the ice from a dead tree in it
        1340201: dict(line=[(6, 84, 5.5), (-4, 82, 6.6), (-18, 88, 9), (-20, 102, 10.5), (-4, 110, 9.5), (8, 100, 7), (6, 84, 5.5), (14, 78, 6.6),
                            (28, 82, 9), (32, 98, 10.5), (18, 106, 9), (8, 98, 6.6), (6, 84, 5.5)],
                      acts=[(LISTEN, 3), ("Fly", 91.7), (LISTEN, 3), ("Fly", None), (LISTEN, 2)]),
        # comes down from the peaks, feeds on the ice, flies to the dead tree
        1340202: dict(line=[(70, 190, 40), (44, 150, 26), (20, 112, 12), (2, 86, 3), (-6, 74, .05), (-9, 72, .05), (-16, 74, 4), (-14, 90, 9),
                            (0, 94, 8), (6, 84, 5.5)],
                      acts=[("Fly", 142.6), (GRAZE, 2), (LISTEN, 1), ("Fly", None), (LISTEN, 4)]),
        # digs for roots in the snow
        1260201: dict(line=[(-44, 89.9), (-51, 87.5), (-59, 84), (-67, 80)],
                      acts=[(GRAZE, 1), ("Trot", 6), (GRAZE, 1), ("Walk", 3), (LISTEN, 1), ("Trot", 8), (GRAZE, 2), ("Walk", 4), (LISTEN, 1),
                            ("Trot", None), (GRAZE, 1), (LISTEN, 1)]),
        # trots over the top of the right ridge and down its other end
        1260202: dict(line=[(65, 82.8), (57, 90.8), (49, 96.8), (41, 101.4), (34, 104.8)],
                      acts=[("Trot", 9), (GRAZE, 1), ("Trot", 10), (LISTEN, 1), ("Walk", 5), (GRAZE, 2), ("Trot", 10), (LISTEN, 1), ("Walk", None),
                            (GRAZE, 1)]),
        # comes straight towards the hunter, over all of the ice
        1280206: dict(line=[(5, 136), (0, 126), (-4, 112), (-8, 95), (-2, 78), (4, 62), (12, 54)],
                      acts=[("Trot", 12), (LISTEN, 1), ("Run", 16), (LISTEN, 1), ("Trot", 18), (GRAZE, 1), ("Walk", 5), (LISTEN, 1), ("Run", 18),
                            (LISTEN, 1), ("Trot", None), (LISTEN, 1)]),
        # leaves the near shore and walks away over the ice, until it is small
        1240205: dict(line=[(-34, 54), (-22, 60), (-11, 72), (-8, 90), (-3, 108), (4, 126)],
                      acts=[(GRAZE, 1), ("Walk", 11), (LISTEN, 1), ("Walk", 13), (LISTEN, 1), ("Trot", 26), (LISTEN, 1), ("Trot", None), (LISTEN, 1)]),
        # walks away between the ridges, and looks round at times
        1270205: dict(line=[(26, 68), (12, 71), (-2, 82), (-8, 98), (-9, 117)],
                      acts=[("Walk", 8), (GRAZE, 1), ("Walk", 9), (LISTEN, 1), ("Trot", 20), (LISTEN, 1), ("Trot", None), (LISTEN, 1)]),
        # passes behind the boulders on the near ice, steps out, comes closer
        1230204: dict(line=[(-33, 66), (-20, 63.5), (-8, 61), (4, 57), (16, 51), (28, 46)],
                      acts=[(LISTEN, 1), ("Walk", 8), (LISTEN, 1), ("Trot", 21), (LISTEN, 2), ("Walk", 7), (GRAZE, 1), ("Trot", 10), (LISTEN, 1),
                            ("Run", None), (LISTEN, 1)]),
        # stands on the brink of the rock face
        1330206: dict(line=[polar(30.4, 147), polar(29, 147), polar(27.4, 147), polar(25.8, 147)],
                      acts=[(LISTEN, 1), ("Trot", 3), (LISTEN, 2), ("Walk", 2.5), (GRAZE, 1), ("Trot", 3), (LISTEN, 3), ("Walk", None), (GRAZE, 2),
                            (LISTEN, 1)]),
    }

    def build_cliffs(self, rng):
        """Returns the rock face on the right, from its foot over two ledges to its top.
        Ledges and top get higher towards the right."""
        directions = np.arange(15, 92, 2.6)
        low_ledge = self.floor_height + 9 * smoothstep(14, 42, directions)
        middle_ledge = low_ledge + 9 * smoothstep(15, 25, directions)
        top_heights = middle_ledge + 8 * smoothstep(17, 32, directions) + 13 * smoothstep(31, 48, directions)
        # Level, because an animal stands there.
        brink_heights = np.where((directions > 25) & (directions < 31), top_heights[np.abs(directions - 28).argmin()] - .4, top_heights)
        rows = [(119, self.floor_height, 1), (122, mix(self.floor_height, low_ledge, .6), 1), (124, low_ledge, .5), (128, low_ledge + .3, .4),
                (130, mix(low_ledge, middle_ledge, .55), 1), (132.5, middle_ledge, .2),
                (137, middle_ledge + .3, .2), (140, mix(middle_ledge, top_heights, .45), 1.2),
                (145, brink_heights, .25), (183, top_heights + 6.5 * smoothstep(15, 25, directions), .2)]
        lines = []
        for distance, height, roughness in rows:
            jitter = rng.uniform(-1, 1, (3, len(directions))) * roughness * ((.9,), (1.3,), (.9,))
            # The rock face merges into the slope.
            height = mix(self.floor_height, height + jitter[2] * smoothstep(15, 22, directions), smoothstep(90, 56, directions))
            lines.append(np.stack([*polar(directions + jitter[0], distance + jitter[1]), height], 1))
        return [lines]

    def relief(self, x, y):
        slope_distance = np.maximum(0, self.hills[0] - x)
        distance = np.hypot(x, y)
        return (self.floor_height + self.hills[1] * (1 - np.exp(-slope_distance / 75))
                + 8 * smoothstep(205, 330, distance) + 12 * smoothstep(60, 130, x))

    def forest_density(self, x, y):
        edge_noise = 14 * self.noise(x, y, 36, 5)
        left = smoothstep(0, 24, -62 - x + edge_noise) * smoothstep(-.1, .5, self.noise(x, y, 30, 7))
        back = smoothstep(0, 20, np.hypot(x, y) - 212 + edge_noise)
        return np.maximum(left, back) * smoothstep(50, 80, np.hypot(x, y)) * ~self.is_on_cliff(x, y)

    def water_cover(self, x, y):
        """Returns where snow drifts cover the ice."""
        return .85 * smoothstep(.1, .45, self.noise(x, y, 22, 12))

    def scope_plant(self, x, y, dice):
        return "drift" if self.is_wet(x, y) else "" if self.is_on_cliff(x, y) or dice < .55 else "grass"

    def paint(self, blend, x, y, slope):
        blend("dry", .5 + .9 * self.noise(x, y, 26, 3))
        blend("moist", .7 * smoothstep(.1, .6, self.noise(x, y, 40, 9)))
        blend("wood", .6 * self.forest_density(x, y))
        blend("moist", .8 * smoothstep(1.5, .5, nearest_on_line(x, y, self.route_lines[1320202])[0]))
        blend("wood", .7 * smoothstep(40, 10, np.hypot(x, y)))

    def add_plants(self, plant, scatter):
        plant("snag", 6, 84, 5.5, anywhere=True)
        for x, y, height in ((-9.5, 56, 2.8), (-6.8, 55, 1.9), (-11.8, 57.2, 1.5)):
            # Frozen into the ice; animals that cross it pass behind them.
            plant("rock", x, y, height, anywhere=True)
        for x, y, height in ((-22, 19, 15), (-27, 26, 12), (-36, 27, 18), (31, 27, 13), (36, 24, 17), (46, 32, 16)):
            plant("tallpine", x, y, height)
        for x, y, height in ((-43, 96, 8), (-49, 93, 7), (-60, 89, 9), (-36, 98, 6), (37, 109, 8), (47, 104, 7), (57, 98, 8),
                             (-30, 30, 7)):
            plant("barebirch", x, y, height)
        for x, y, height in ((-56, 93, 9), (-70, 86, 11), (-66, 92, 8), (41, 108, 8), (64, 92, 10), (-78, 80, 12)):
            plant("pine", x, y, height)
        for x, y, height in ((18, 24, 2), (21, 25, 1.2), (-14, 25, 1.6), (-34, 82, 2.4), (24, 97, 2), (-47, 84, 1.6), (44, 106, 2)):
            plant("rock", x, y, height)
        # Cover: animals pass behind it and come out on the other side. None stops there.
        for direction, distance, height in ((22, 107.6, 3.2), (30.8, 106.2, 3.4), (31.1, 133.2, 3), (28.8, 179, 3.4), (-31.4, 149.5, 3.4)):
            plant("rock", *polar(direction, distance), height, anywhere=True)
        for direction, distance, height in ((-35.6, 149, 6.5), (-33, 98.5, 6)):
            plant("pine", *polar(direction, distance), height, anywhere=True)
        scatter("pine", 50, 60, 170, 84, 8, 15, self.forest_density)
        scatter("farpine", 150, 150, 320, 84, 9, 16, self.forest_density)
        scatter("rock", 26, 26, 220, 46, .5, 2.4, lambda x, y: self.noise(x, y, 30, 8) > 0)
        scatter("barebirch", 12, 50, 200, 46, 5, 9, lambda x, y: self.shore_distance(x, y) < 14)
        scatter("grass", 40, 12, 44, 48, .5, .9, lambda x, y: y > self.rail_distance)
