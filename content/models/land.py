"""The base class of all hunting grounds, with the land as functions of x and y. Needs no Blender.

Each ground is a subclass in a file of its own: valley.py, lake.py, snow.py, canyon.py. It sets the values
below and overrides the functions at the end of `Land` where it differs. x is to the right, y ahead, z up, in
metres; the stand is at the origin. Directions are degrees from straight ahead, positive to the right.
"""
import numpy as np

from looks import LIGHTS, ramp, rgb

# States of an animal on its route. In GRAZE it puts its head down to feed, in LISTEN it looks around.
GRAZE, LISTEN = "Stand_Idle", "Stand_Breathing"
SIT_DOWN, SIT, GET_UP = "Trans_Stand_to_Sitting", "Sitting_Idle", "Trans_Sitting_to_Stand"
HOWL = "Sitting_Breathing"   # only animals with `howls` in species.py howl; the others just sit

EYE = 1.7                    # height of the hunter's eye above the stand


def mix(a, b, t):
    return a + (b - a) * t


def smoothstep(low, high, x):
    return ramp(x, low, high)


def polar(direction, distance):
    a = np.radians(direction)
    return np.sin(a) * distance, np.cos(a) * distance


def smooth_line(points, steps, closed=False):
    """Catmull-Rom through the points."""
    p = np.array(points, float)
    p = np.vstack([p[-1:], p, p[:2]] if closed else [2 * p[0] - p[1], p, 2 * p[-1] - p[-2]])
    t = np.arange(steps)[:, None] / steps
    segments = [0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t ** 2 + (3 * b - a - 3 * c + d) * t ** 3)
                for a, b, c, d in zip(p, p[1:], p[2:], p[3:])]
    return np.vstack(segments if closed else segments + [p[-2:-1]])


def walked_line(route, steps):
    """Returns a route as (x, y, metres above the ground). The height never falls below the lowest value in
    the route, or a landing bird would dip too low."""
    points = np.array([(*point, 0)[:3] for point in route["line"]], float)
    line = smooth_line(points, steps)
    return np.maximum(line, (-np.inf, -np.inf, points[:, 2].min()))


def nearest_on_line(x, y, line):
    """Returns the distance to a line of points, and the line's values at its nearest point."""
    x, y = np.asarray(x, float)[..., None], np.asarray(y, float)[..., None]
    starts, directions = line[:-1], np.diff(line, axis=0)
    t = np.clip(((x - starts[:, 0]) * directions[:, 0] + (y - starts[:, 1]) * directions[:, 1])
                / np.maximum((directions[:, :2] ** 2).sum(1), 1e-9), 0, 1)
    distances = np.hypot(x - starts[:, 0] - directions[:, 0] * t, y - starts[:, 1] - directions[:, 1] * t)
    nearest = distances.argmin(-1)[..., None]
    return (np.take_along_axis(distances, nearest, -1)[..., 0],
            starts[nearest[..., 0]] + directions[nearest[..., 0]] * np.take_along_axis(t, nearest, -1))


def is_inside(x, y, outline):
    mask = np.zeros(np.shape(x), bool)
    for (ax, ay), (bx, by) in zip(outline, np.roll(outline, -1, 0)):
        if ay != by:
            mask ^= ((ay > y) != (by > y)) & (x < (bx - ax) * (y - ay) / (by - ay) + ax)
    return mask


class Land:
    # ---- values of each ground ----
    seed = 1
    mountain_seed = 1        # seed of the far ridges; try several, as about one in eight looks good
    floor_height = -9.0      # height of the land in front of the hunter; the stand is at 0
    stream = []              # x, y, half width, along its centre
    lakes = []               # outlines as (x, y); one inside another is an island
    crests = []              # (points as (x, y, height), width of the front slope, width of the back slope)
    mesas = []               # table mountains: distance; direction, half width and height in degrees
    # Layers of bare rock, from the lowest up: height of the top, colour. If empty, bare rock has the colours
    # "rock" and "rock_dark".
    layers = ()
    ground_type = "Grass"    # selects the sound of steps and what a bullet throws up
    tracks = []              # lines of (x, y) points: pale strips, on which dark animals stand out
    ridges = []  # near to far: distance, colour, peaks as (direction, height, half width) in degrees
    clouds = []              # direction, height, half width, half thickness, all in degrees
    routes = {}              # where animals walk and what they do there, see valley.py
    palette = {}             # colours that differ from looks.py
    lights = {mood: LIGHTS[mood] for mood in ("morning", "dusk", "night", "noon", "mist", "rain", "clearing")}
    wind = 60, .5            # direction it blows to, and how many metres it bends the top of the tallest tree
    reflectivity = 0.0       # how much of the sky still water reflects, 0 to 1
    is_frozen = False
    # On slopes that are steeper than this many degrees, animals lean less than the ground. None = MAX_LEAN of
    # make_routes.py.
    max_lean = None
    bare_normal_z = 0.0      # land whose normal has a lower z is bare rock
    pillar_shading = 1       # shading of a cliff: 1 = each pillar for itself, 0 = like one smooth wall
    snow_rows, snow_whiteness = 0, .45  # far mountains: rows of snowy triangles from the top, and how white they are
    branch_whiteness = .35   # how white the branches of pines are
    ridge_pine_count = 120
    backdrop_tree = "pine"   # the tree that is planted here and there behind a route
    # Tiers of a pine on a ridge: lower end, upper end, half width.
    ridge_tree_tiers = ((-.06, .68, .17), (.38, 1, .115))
    bank_width = 16          # metres from the shore until the land reaches its own height

    # ---- how finely the ground is divided into triangles ----
    route_sector = 46        # degrees from straight ahead; animals stay inside, so the ground is finer there
    hill_radius = 12         # radius of the hill on which the stand is
    rail_distance = 19       # the stand's rail hides the ground up to this distance

    def __init__(self):
        rng = np.random.default_rng(self.seed)
        self.shores = [smooth_line(outline, 5, closed=True) for outline in self.lakes]
        if self.stream:
            self.stream_line = smooth_line(self.stream, 6)
            width_directions = np.gradient(self.stream_line[:, :2], axis=0)
            width_directions = np.stack([-width_directions[:, 1], width_directions[:, 0]], 1) / np.linalg.norm(width_directions, axis=1)[:, None]
            half_widths = self.stream_line[:, 2:] * rng.uniform(.85, 1.15, (2, len(width_directions), 1))
            self.shores.append(np.vstack([self.stream_line[:, :2] - width_directions * half_widths[0],
                                          (self.stream_line[:, :2] + width_directions * half_widths[1])[::-1]]))
        self.cliffs = self.build_cliffs(rng)
        self.crest_lines = [(smooth_line(points, 4), front, back) for points, front, back in self.crests]
        self.track_lines = [smooth_line(points, 6) for points in self.tracks]
        lines_3d = {name: walked_line(route, 8) for name, route in self.routes.items()}
        self.route_lines = {name: line[:, :2] for name, line in lines_3d.items()}
        self.route_heights = [line[:, 2] for line in lines_3d.values()]
        self.route_points, self.route_point_heights = np.vstack(list(self.route_lines.values())), np.concatenate(self.route_heights)

    def noise(self, x, y, size, salt=0):
        """Smooth noise from -1 to 1 with hills of about `size` metres."""
        x, y = np.asarray(x, float) / size + 100, np.asarray(y, float) / size + 100
        i, j = np.floor(x), np.floor(y)

        def corner(a, b):
            hash_value = np.sin(a * 127.1 + b * 311.7 + salt * 74.7 + self.seed) * 43758.5453
            return (hash_value - np.floor(hash_value)) * 2 - 1
        u, v = smoothstep(0, 1, x - i), smoothstep(0, 1, y - j)
        return mix(mix(corner(i, j), corner(i + 1, j), u), mix(corner(i, j + 1), corner(i + 1, j + 1), u), v)

    def is_wet(self, x, y):
        mask = np.zeros(np.shape(x), bool)
        for shore in self.shores:
            mask ^= is_inside(x, y, shore)
        return mask

    def shore_distance(self, x, y):
        """Returns the metres to the shore, negative in the water."""
        distances = np.min([nearest_on_line(x, y, np.vstack([shore, shore[:1]]))[0] for shore in self.shores], axis=0)
        return np.where(self.is_wet(x, y), -distances, distances)

    def is_on_cliff(self, x, y):
        mask = np.zeros(np.shape(x), bool)
        for cliff in self.cliffs:
            mask |= is_inside(x, y, np.vstack([cliff[0], cliff[-1][::-1]])[:, :2])
        return mask

    def track_distance(self, x, y):
        return np.min([nearest_on_line(x, y, line)[0] for line in self.track_lines], axis=0)

    def route_distance(self, x, y):
        return np.min([nearest_on_line(x, y, line)[0] for line in self.route_lines.values()], axis=0)

    def height(self, x, y):
        x, y = np.asarray(x, float), np.asarray(y, float)
        distance = np.hypot(x, y)
        heights = self.relief(x, y) + self.roughness(x, y) * smoothstep(6, 40, distance)
        for line, front_width, back_width in self.crest_lines:
            line_distances, nearest = nearest_on_line(x, y, line)
            towards_stand = (np.hypot(nearest[..., 0], nearest[..., 1]) - distance) / np.maximum(line_distances, 1)
            heights = (heights + np.maximum(nearest[..., 2] - heights, 0)
                       * smoothstep(1, 0, line_distances / mix(back_width, front_width, smoothstep(-.6, .6, towards_stand))))
        for cliff in self.cliffs:          # interpolates between the two nearest lines
            nearest_by_line = [nearest_on_line(x, y, line) for line in cliff]
            line_distances, tops = np.array([distance for distance, _ in nearest_by_line]), np.array([point[..., 2] for _, point in nearest_by_line])
            nearest_line, second_line = np.argsort(line_distances, axis=0)[:2]
            pick = lambda values, line_index: np.take_along_axis(values, line_index[None], 0)[0]
            fraction = pick(line_distances, nearest_line) / np.maximum(pick(line_distances, nearest_line) + pick(line_distances, second_line), 1e-6)
            is_between = is_inside(x, y, np.vstack([cliff[0], cliff[-1][::-1]])[:, :2]) | (pick(line_distances, nearest_line) < .05)
            heights = np.where(is_between, mix(pick(tops, nearest_line), pick(tops, second_line), fraction), heights)
        heights = mix(self.water_height(x, y) - (0 if self.reflectivity else .25), heights, smoothstep(0, self.bank_width, self.shore_distance(x, y)))
        # The hill of the stand is steep enough for the hunter to see the land below its edge.
        return heights * (1 - 1 / (1 + (distance / self.hill_radius) ** 2.2))

    # ---- functions that give a ground its character ----

    def build_cliffs(self, rng):
        """Returns the rock faces. Each is a list of lines (x, y, height) along its edges, from foot to top."""
        return []

    def relief(self, x, y):
        """Returns the height of the large landforms."""
        return np.full(np.shape(x), self.floor_height)

    def roughness(self, x, y):
        return 1.1 * self.noise(x, y, 34) + 0.35 * self.noise(x, y, 11, 1)

    def water_height(self, x, y):
        return self.floor_height - .75

    def water_cover(self, x, y):
        """Returns 1 where plants or snow drifts cover the water, so that it reflects nothing."""
        return np.zeros(np.shape(x))

    def scope_plant(self, x, y, dice):
        """Returns the kind of plant to put there along a route, for the scope only; "" for none."""
        if self.is_wet(x, y):
            return "lily" if dice < .3 else ""
        return "grass" if dice < .85 else "heather"

    def forest_density(self, x, y):
        """Returns the density of the forest: 0 = open, 1 = dense."""
        return np.zeros(np.shape(x))

    def colour(self, x, y, slope):
        colour = np.tile(rgb("meadow", self.palette), (len(x), 1))

        def blend(name, amount):
            colour[:] = mix(colour, rgb(name, self.palette), np.clip(amount, 0, 1)[:, None])
        self.paint(blend, x, y, slope)
        return colour

    def paint(self, blend, x, y, slope):
        blend("dry", 0.5 + 0.9 * self.noise(x, y, 26, 3))
        blend("dry", 0.7 * smoothstep(14, 3, self.track_distance(x, y)))  # pale, so that brown animals stand out
        blend("moist", 0.9 * smoothstep(16, 2, self.shore_distance(x, y)))
        blend("wood", self.forest_density(x, y))
        blend("soil", 0.8 * smoothstep(0.5, 0.7, slope))
        blend("moist", 0.8 * smoothstep(.05, .5, self.noise(x, y, 45, 9)) * smoothstep(4, 12, self.track_distance(x, y)))
        blend("wood", 0.8 * smoothstep(48, 10, np.hypot(x, y)))  # a dark foreground frames the bright meadow

    def add_plants(self, plant, scatter):
        """plant(kind, x, y, height, variant) plants one thing.
        scatter(kind, count, min_distance, max_distance, max_direction, min_height, max_height, chance_at) plants
        many. ground.py explains the arguments."""
