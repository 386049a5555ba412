#!/usr/bin/python3
"""Turns the routes of each ground into timelines that move the animals:
package/Scene/{scene}/Routes/{route}.json.

Run it after a ground or an animal's gait has changed: the animals walk on the ground's triangles, and their
speed follows from their gait. When an animal changes its state, the timeline sends the signal "prey|speed of
the clip|state" to the route in the scene.
"""
import json
import sys

import numpy as np

from glb import FPS, read_extras, read_triangles
from grounds import GROUNDS
from land import GET_UP, GRAZE, HOWL, LISTEN, SIT, SIT_DOWN, walked_line
from species import SPECIES
from tables import CONTENT, animals, rows

MODELS, SCENES = CONTENT / "package" / "Models", CONTENT / "package" / "Scene"

# Playback speed of each gait. The animal's speed changes with it, so that its feet don't slide.
PACE = {"Walk": 1.35, "Trot": 1.25, "Run": 1.3}
# Moves without steps, for birds: the state to show, metres per second.
STEPLESS = {"Swim": (SIT, .8), "Fly": ("Run", 9)}
HASTE = {"Raccoon": 1.5, "WildBoar_Y": 1.4}          # small animals take quicker steps
FASTEST = 2.1               # highest playback speed; faster legs would only blur
CLIP_SECONDS = {GRAZE: 150 / FPS, LISTEN: 120 / FPS, SIT: 150 / FPS, HOWL: 150 / FPS, SIT_DOWN: 36 / FPS, GET_UP: 36 / FPS}
SITS = (SIT_DOWN, SIT, HOWL)
# Half the distance between fore and hind feet, in metres. For other animals, it follows from species.py.
HALF_LENGTH = {"Wolf": .36, "Deer": .4, "WildBoar_M": .35, "WildBoar_Y": .15, "Raccoon": .13, "Moose_M": .6, "Bear": .45, "Buffalo": .6,
               "Chamois_M": .33, "Mallard": .05, "BaldEagle": .08,
               "Bighorn": .37, "Pronghorn": .34, "Puma": .34}
LEAN = 16                   # degrees; on steeper slopes, bodies lean less than the ground
MAX_SINK = .14               # metres by which an animal's middle may sink into a hump between its feet
TURN_DISTANCE = 2.5                 # metres before a stop at which an animal begins to turn aside
STEP = .25                  # seconds between two keys of a moving animal
# An animal changes its speed from EASE seconds before its next act until EASE seconds after the act has
# begun. This takes longer if it would exceed MAX_ACCELERATION, in m/s².
EASE, MAX_ACCELERATION = .2, 24
# Shortest and longest route in seconds. A route has to last for the hunter's whole turn, for which
# HuntingPath.csv can set another length.
SHORTEST, LONGEST = 45, 60


class Ground:
    """The triangles of a land, which give its height. In the game's axes: x right, y up, z ahead."""

    def __init__(self, path):
        triangles = read_triangles(path, lambda name: name.startswith("ground_") or name == "water") * (-1, 1, 1)
        self.a, self.b, self.c = triangles.transpose(1, 0, 2)

    def height(self, x, z):
        (ax, ay, az), (bx, by, bz), (cx, cy, cz) = self.a.T, self.b.T, self.c.T
        area = (bx - ax) * (cz - az) - (cx - ax) * (bz - az)
        with np.errstate(divide="ignore", invalid="ignore"):
            u = ((bx - x) * (cz - z) - (cx - x) * (bz - z)) / area
            v = ((cx - x) * (az - z) - (ax - x) * (cz - z)) / area
        hit = (u >= -1e-6) & (v >= -1e-6) & (u + v <= 1 + 1e-6)
        return float((u * ay + v * by + (1 - u - v) * cy)[hit].max())


def distances_along(line):
    return np.append(0, np.cumsum(np.hypot(*np.diff(line[:, :2], axis=0).T)))


def stops_of(plan, end):
    """Returns the distances along the line at which the animal stops, in metres."""
    stops, way = [], plan.get("begins", 0.0)
    for act, amount in plan["acts"]:
        if act in PACE or act in STEPLESS:
            way = end if amount is None else way + amount
        elif way not in stops:
            stops.append(way)
    return stops


def land_below(line, plan, ground):
    """Returns a smoothed height of the land below a flying bird. The higher the bird flies, the
    less it follows the land."""
    along = distances_along(line)
    land = np.array([ground.height(x, z) for x, z in line[:, :2]])
    to_stop = np.min([np.abs(along - stop) for stop in stops_of(plan, along[-1])], axis=0)
    reach = np.clip(np.minimum(line[:, 2], to_stop), .1, None)[:, None]
    near = np.clip(1 - np.abs(along - along[:, None]) / reach, 0, None)
    return near @ land / near.sum(1)


def across(line, plan):
    """Returns the line with a bend at each stop, by the degrees in the route's `across`. An animal that walks
    straight away from the hunter then shows its shoulder while it stops."""
    along = distances_along(line)
    ways = np.linspace(0, along[-1], round(along[-1] / .2))
    x, z, above = (np.interp(ways, along, line[:, i]) for i in (0, 1, 2))
    stops = stops_of(plan, along[-1])
    aside = sum(degrees * np.cos(np.clip((ways - stop) / TURN_DISTANCE, -1, 1) * np.pi / 2) ** 2 for stop, degrees in zip(stops, plan["across"]))
    heading = np.arctan2(np.gradient(x), np.gradient(z)) + np.radians(aside)
    steps = np.diff(ways, prepend=0)
    return np.stack([x[0] + np.cumsum(np.sin(heading) * steps), z[0] + np.cumsum(np.cos(heading) * steps), above], 1)


def timeline(plan, prey, model, ground, most=LEAN):
    """Returns a route's timeline, its length in seconds, and how far the animal gets along the line, in
    metres. most: see LEAN."""
    speeds = read_extras(MODELS / f"{model}.glb", "Rig")
    line = walked_line(plan, 24)
    if "across" in plan:
        line = across(line, plan)
    along = distances_along(line)
    below = land_below(line, plan, ground) if line[:, 2].max() > 1 else None
    half = HALF_LENGTH.get(model) or (SPECIES[model]["foreleg"][6][0] - SPECIES[model]["hindleg"][6][0]) / 2

    def land(way, x, z):
        return ground.height(x, z) if below is None else np.interp(way, along, below)

    def key(time, way, state=None):
        x, z, above = (np.interp(way, along, line[:, i]) for i in (0, 1, 2))
        near = np.clip((way - .6, way + .6), 0, along[-1])
        dx, dz, rise = (np.diff(np.interp(near, along, line[:, i]))[0] for i in (0, 1, 2))
        climb = rise / np.hypot(dx, dz)
        dx, dz = np.array((dx, dz)) / np.hypot(dx, dz)
        fore, hind = (land(way + s * half, x + s * half * dx, z + s * half * dz) + s * half * climb for s in (1, -1))
        slope = np.arctan2(hind - fore, 2 * half)
        lean = np.clip(slope, -np.radians(most), np.radians(most))
        lean += (slope - lean) * .4
        # A foot in the grass looks better than one in the air.
        sunk = half * abs(np.tan(slope) - np.tan(lean)) * .5
        turn = [np.degrees(lean), np.degrees(np.arctan2(dx, dz)), 0]
        height = max((fore + hind) / 2 - sunk, land(way, x, z) - MAX_SINK) + above
        if state in SITS:
            # Puts the rump of a sitting animal on the ground, wherever its forefeet are.
            height = hind - half * np.tan(lean) + above
        return time, [round(float(v), 3) for v in (x, height, z)], [round(float(v), 1) for v in turn]

    time, way, before = 0.0, plan.get("begins", 0.0), None
    moments, changes, signals, sounds = [(0, way, None)], [], [], []
    for act, amount in plan["acts"]:
        # A bird may only rest where its line has a point: on a tree, a stone or the water.
        above = np.interp(way, along, line[:, 2])
        if act != "Fly" and above > .1 and min(abs(above - (*point, 0)[2]) for point in plan["line"]) > .05:
            raise ValueError(f"after {way:.1f} m, {act} begins {above:.1f} m above the ground")
        state, free = STEPLESS.get(act, (act, None))
        pace = round(min(PACE[state] * HASTE.get(model, 1), FASTEST), 2) if state in PACE else 1
        speed = free or (speeds[state.lower() + "_speed"] * pace if state in PACE else 0)
        ease = 0
        if before not in (None, speed):
            ease = max(EASE, abs(speed - before) / MAX_ACCELERATION / 2)
            changes.append((time, speed - before, ease))
        before = speed
        signals.append({"time": round(time - ease, 2), "node": "SignalReceiver", "method": "PlayAnim", "text": f"{prey}|{pace:g}|{state}"})
        if state == HOWL and SPECIES[model].get("howls"):
            sounds += [{"time": round(time + each * CLIP_SECONDS[HOWL] + .4, 2), "node": "Move", "sound": f"Assets/HotRes/Audio/{model}_01"}
                       for each in range(amount)]
        if speed:
            end = along[-1] if amount is None else way + amount
            if end > along[-1] + 1e-6:
                raise ValueError(f"its acts go {end - along[-1]:.1f} m past the end of the line")
            steps = max(1, round((end - way) / speed / STEP))
            start, seconds = way, (end - way) / speed
            for i in range(1, steps + 1):
                moments.append((time + seconds * i / steps, start + (end - start) * i / steps, None))
            time, way = time + seconds, end
        else:
            time += amount * CLIP_SECONDS[state]
            moments.append((time, way, state))
    keys = [key(*moment) for moment in eased(moments, changes)]
    places, turns = ([{"time": round(at, 3), "to": values[i]} for at, *values in keys] for i in (0, 1))
    places, turns = simplified(places, .01), simplified(turns, .3)
    return {"type": "Timeline", "length": round(time, 2), "signals": signals, **({"sounds": sounds} if sounds else {}),
            "paths": [{"node": "Move", "places": places, "turns": turns}]}, time, way


def eased(moments, changes):
    """Yields the same moments with smooth changes of speed. Distance and duration stay the same."""
    times, ways, _ = zip(*moments)
    states = {at + ease * part: None for at, _, ease in changes for part in (-1, -.5, 0, .5, 1)} | {time: state for time, _, state in moments}
    for time, state in sorted(states.items()):
        behind = sum(change * max(0, ease - abs(time - at)) ** 2 / (4 * ease) for at, change, ease in changes)
        yield time, np.interp(time, times, ways) + behind, state


def simplified(keys, unseen):
    """Returns the keys without those that lie on a straight line between others. This saves loading time, as
    a ground loads all its routes before a hunt."""
    times, values = np.array([key["time"] for key in keys]), np.array([key["to"] for key in keys])
    kept = [0]
    for i in range(2, len(keys)):
        between = slice(kept[-1] + 1, i)
        share = (times[between] - times[kept[-1]]) / max(times[i] - times[kept[-1]], 1e-6)
        way = values[kept[-1]] + share[:, None] * (values[i] - values[kept[-1]])
        if np.abs(way - values[between]).max() > unseen:
            kept.append(i - 1)
    return [keys[i] for i in (*kept, len(keys) - 1)]


def write(path, data):
    path.parent.mkdir(parents=True, exist_ok=True)
    text = json.dumps(data, separators=(",", ":"))
    for word in ('"signals"', '"sounds"', '"paths"', '"places"', '"turns"', '{"time"'):  # one item per line
        text = text.replace(word, "\n" + word)
    path.write_text(text + "\n", encoding="utf-8")


def main():
    least = {int(row["ID"]): float(row["PathTime"]) for row in rows("tables/HuntingPath")}
    faults = []
    for scene, place in GROUNDS.items():
        ground, target = Ground(MODELS / f"{scene}.glb"), SCENES / scene / "Routes"
        for old in target.glob("*.json"):
            if int(old.stem) not in place.routes:
                old.unlink()
        for route, plan in place.routes.items():
            prey = route // 10000
            model = animals()[prey]
            try:
                data, seconds, way = timeline(plan, prey, model, ground, place.lean or LEAN)
            except ValueError as fault:
                faults.append(f"{route}: {fault}")
                continue
            x, _, z = data["paths"][0]["places"][0]["to"]
            print(f"{route} {model:11} {seconds:5.1f} s, {way:5.1f} m, {np.hypot(x, z):4.0f} m away at first")
            turn = least.get(route, SHORTEST)
            if not turn <= seconds <= LONGEST:
                faults.append(f"{route}: lasts {seconds:.1f} s, must last {turn:g} to {LONGEST}")
            write(target / f"{route}.json", data)
    if faults:
        print("", *faults, sep="\n")
    return faults


if __name__ == "__main__":
    sys.exit(bool(main()))
