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


def step(low, high, x):
    return ramp(x, low, high)


def polar(direction, distance):
    a = np.radians(direction)
    return np.sin(a) * distance, np.cos(a) * distance


def smooth_line(points, pieces, closed=False):
    """Catmull-Rom through the points."""
    p = np.array(points, float)
    p = np.vstack([p[-1:], p, p[:2]] if closed else [2 * p[0] - p[1], p, 2 * p[-1] - p[-2]])
    t = np.arange(pieces)[:, None] / pieces
    parts = [0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t ** 2 + (3 * b - a - 3 * c + d) * t ** 3)
             for a, b, c, d in zip(p, p[1:], p[2:], p[3:])]
    return np.vstack(parts if closed else parts + [p[-2:-1]])


def walked_line(route, pieces):
    """Returns a route as (x, y, metres above the ground). The height never falls below the lowest value in
    the route, or a landing bird would dip too low."""
    points = np.array([(*point, 0)[:3] for point in route["line"]], float)
    line = smooth_line(points, pieces)
    return np.maximum(line, (-np.inf, -np.inf, points[:, 2].min()))


def nearest(x, y, line):
    """Returns the distance to a line of points, and the line's values at its nearest point."""
    x, y = np.asarray(x, float)[..., None], np.asarray(y, float)[..., None]
    a, way = line[:-1], np.diff(line, axis=0)
    t = np.clip(((x - a[:, 0]) * way[:, 0] + (y - a[:, 1]) * way[:, 1]) / np.maximum((way[:, :2] ** 2).sum(1), 1e-9), 0, 1)
    away = np.hypot(x - a[:, 0] - way[:, 0] * t, y - a[:, 1] - way[:, 1] * t)
    i = away.argmin(-1)[..., None]
    return np.take_along_axis(away, i, -1)[..., 0], a[i[..., 0]] + way[i[..., 0]] * np.take_along_axis(t, i, -1)


def inside(x, y, outline):
    hit = np.zeros(np.shape(x), bool)
    for (ax, ay), (bx, by) in zip(outline, np.roll(outline, -1, 0)):
        if ay != by:
            hit ^= ((ay > y) != (by > y)) & (x < (bx - ax) * (y - ay) / (by - ay) + ax)
    return hit


class Land:
    # ---- values of each ground ----
    seed = 1
    mountain_seed = 1        # seed of the far ridges; try several, as about one in eight looks good
    floor = -9.0             # height of the land in front of the hunter; the stand is at 0
    stream = []              # x, y, half width, along its centre
    lakes = []               # outlines as (x, y); one inside another is an island
    crests = []              # (points as (x, y, height), width of the front slope, width of the back slope)
    mesas = []               # table mountains: distance; direction, half width and height in degrees
    # Layers of bare rock, from the lowest up: height of the top, colour. If empty, bare rock has the colours
    # "rock" and "rock_dark".
    layers = ()
    underfoot = "Grass"      # selects the sound of steps and what a bullet throws up
    tracks = []              # lines of (x, y) points: pale strips, on which dark animals stand out
    ridges = []  # near to far: distance, colour, peaks as (direction, height, half width) in degrees
    clouds = []              # direction, height, half width, half thickness, all in degrees
    routes = {}              # where animals walk and what they do there, see valley.py
    palette = {}             # colours that differ from looks.py
    lights = {mood: LIGHTS[mood] for mood in ("morning", "dusk", "night", "noon", "mist", "rain", "clearing")}
    wind = 60, .5            # direction it blows to, and how many metres it bends the top of the tallest tree
    mirror = 0.0             # how much of the sky still water reflects, 0 to 1
    frozen = False
    # On slopes that are steeper than this many degrees, animals lean less than the ground. None = LEAN of
    # make_routes.py.
    lean = None
    bare = 0.0               # land whose normal has a lower z is bare rock
    pillars = 1              # shading of a cliff: 1 = each pillar for itself, 0 = like one smooth wall
    snow_down, snowy = 0, .45        # far mountains: rows of snowy triangles from the top, and how white they are
    laden = .35              # how white the branches of pines are
    ridge_pines = 120
    backdrop = "pine"        # the tree that is planted here and there behind a route
    # Tiers of a pine on a ridge: lower end, upper end, half width.
    ridge_tree = ((-.06, .68, .17), (.38, 1, .115))
    bank = 16                # metres from the shore until the land reaches its own height

    # ---- how finely the ground is divided into triangles ----
    sector = 46              # degrees from straight ahead; animals stay inside, so the ground is finer there
    hill = 12                # radius of the hill on which the stand is
    rail = 19                # the stand's rail hides the ground up to this distance

    def __init__(self):
        chance = np.random.default_rng(self.seed)
        self.shores = [smooth_line(outline, 5, closed=True) for outline in self.lakes]
        if self.stream:
            self.middle = smooth_line(self.stream, 6)
            across = np.gradient(self.middle[:, :2], axis=0)
            across = np.stack([-across[:, 1], across[:, 0]], 1) / np.linalg.norm(across, axis=1)[:, None]
            wide = self.middle[:, 2:] * chance.uniform(.85, 1.15, (2, len(across), 1))
            self.shores.append(np.vstack([self.middle[:, :2] - across * wide[0], (self.middle[:, :2] + across * wide[1])[::-1]]))
        self.cliffs = self.build_cliffs(chance)
        self.crest_lines = [(smooth_line(points, 4), front, back) for points, front, back in self.crests]
        self.track_lines = [smooth_line(points, 6) for points in self.tracks]
        ways = {name: walked_line(route, 8) for name, route in self.routes.items()}
        self.route_lines = {name: way[:, :2] for name, way in ways.items()}
        self.route_heights = [way[:, 2] for way in ways.values()]
        self.route_points, self.route_lift = np.vstack(list(self.route_lines.values())), np.concatenate(self.route_heights)

    def noise(self, x, y, size, salt=0):
        """Smooth noise from -1 to 1 with hills of about `size` metres."""
        x, y = np.asarray(x, float) / size + 100, np.asarray(y, float) / size + 100
        i, j = np.floor(x), np.floor(y)

        def corner(a, b):
            s = np.sin(a * 127.1 + b * 311.7 + salt * 74.7 + self.seed) * 43758.5453
            return (s - np.floor(s)) * 2 - 1
        u, v = step(0, 1, x - i), step(0, 1, y - j)
        return mix(mix(corner(i, j), corner(i + 1, j), u), mix(corner(i, j + 1), corner(i + 1, j + 1), u), v)

    def wet(self, x, y):
        hit = np.zeros(np.shape(x), bool)
        for shore in self.shores:
            hit ^= inside(x, y, shore)
        return hit

    def from_shore(self, x, y):
        """Returns the metres to the shore, negative in the water."""
        away = np.min([nearest(x, y, np.vstack([shore, shore[:1]]))[0] for shore in self.shores], axis=0)
        return np.where(self.wet(x, y), -away, away)

    def on_cliff(self, x, y):
        hit = np.zeros(np.shape(x), bool)
        for cliff in self.cliffs:
            hit |= inside(x, y, np.vstack([cliff[0], cliff[-1][::-1]])[:, :2])
        return hit

    def from_track(self, x, y):
        return np.min([nearest(x, y, line)[0] for line in self.track_lines], axis=0)

    def from_route(self, x, y):
        return np.min([nearest(x, y, line)[0] for line in self.route_lines.values()], axis=0)

    def height(self, x, y):
        x, y = np.asarray(x, float), np.asarray(y, float)
        r = np.hypot(x, y)
        land = self.relief(x, y) + self.roughness(x, y) * step(6, 40, r)
        for line, front, back in self.crest_lines:
            away, at = nearest(x, y, line)
            nearer = (np.hypot(at[..., 0], at[..., 1]) - r) / np.maximum(away, 1)
            land = land + np.maximum(at[..., 2] - land, 0) * step(1, 0, away / mix(back, front, step(-.6, .6, nearer)))
        for cliff in self.cliffs:          # interpolates between the two nearest lines
            found = [nearest(x, y, line) for line in cliff]
            away, tops = np.array([d for d, _ in found]), np.array([at[..., 2] for _, at in found])
            one, two = np.argsort(away, axis=0)[:2]
            pick = lambda values, which: np.take_along_axis(values, which[None], 0)[0]
            share = pick(away, one) / np.maximum(pick(away, one) + pick(away, two), 1e-6)
            between = inside(x, y, np.vstack([cliff[0], cliff[-1][::-1]])[:, :2]) | (pick(away, one) < .05)
            land = np.where(between, mix(pick(tops, one), pick(tops, two), share), land)
        land = mix(self.water_height(x, y) - (0 if self.mirror else .25), land, step(0, self.bank, self.from_shore(x, y)))
        # The hill of the stand is steep enough for the hunter to see the land below its edge.
        return land * (1 - 1 / (1 + (r / self.hill) ** 2.2))

    # ---- functions that give a ground its character ----

    def build_cliffs(self, chance):
        """Returns the rock faces. Each is a list of lines (x, y, height) along its edges, from foot to top."""
        return []

    def relief(self, x, y):
        """Returns the height of the large landforms."""
        return np.full(np.shape(x), self.floor)

    def roughness(self, x, y):
        return 1.1 * self.noise(x, y, 34) + 0.35 * self.noise(x, y, 11, 1)

    def water_height(self, x, y):
        return self.floor - .75

    def water_plants(self, x, y):
        """Returns 1 where plants or snow drifts cover the water, so that it reflects nothing."""
        return np.zeros(np.shape(x))

    def scope_plant(self, x, y, dice):
        """Returns the kind of plant to put there along a route, for the scope only; "" for none."""
        if self.wet(x, y):
            return "lily" if dice < .3 else ""
        return "grass" if dice < .85 else "heather"

    def forest(self, x, y):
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
        blend("dry", 0.7 * step(14, 3, self.from_track(x, y)))       # pale, so that brown animals stand out
        blend("moist", 0.9 * step(16, 2, self.from_shore(x, y)))
        blend("wood", self.forest(x, y))
        blend("soil", 0.8 * step(0.5, 0.7, slope))
        blend("moist", 0.8 * step(.05, .5, self.noise(x, y, 45, 9)) * step(4, 12, self.from_track(x, y)))
        blend("wood", 0.8 * step(48, 10, np.hypot(x, y)))       # a dark foreground frames the bright meadow

    def plants(self, put, scatter):
        """put(kind, x, y, height, variant) plants one thing.
        scatter(kind, wanted, near, far, sector, low, high, likely) plants many, evenly over the picture.
        ground.py explains the arguments."""
