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
PLAYBACK_SPEEDS = {"Walk": 1.35, "Trot": 1.25, "Run": 1.3}
# Moves without steps, for birds: the state to show, metres per second.
STEPLESS_MOVES = {"Swim": (SIT, .8), "Fly": ("Run", 9)}
HASTE = {"Raccoon": 1.5, "WildBoar_Y": 1.4}          # small animals take quicker steps
MAX_PLAYBACK_SPEED = 2.1    # highest playback speed; faster legs would only blur
CLIP_SECONDS = {GRAZE: 150 / FPS, LISTEN: 120 / FPS, SIT: 150 / FPS, HOWL: 150 / FPS, SIT_DOWN: 36 / FPS, GET_UP: 36 / FPS}
SITTING_STATES = (SIT_DOWN, SIT, HOWL)
# Half the distance between fore and hind feet, in metres. For other animals, it follows from species.py.
HALF_LENGTH = {"Wolf": .36, "Deer": .4, "WildBoar_M": .35, "WildBoar_Y": .15, "Raccoon": .13, "Moose_M": .6, "Bear": .45, "Buffalo": .6,
               "Chamois_M": .33, "Mallard": .05, "BaldEagle": .08,
               "Bighorn": .37, "Pronghorn": .34, "Puma": .34}
MAX_LEAN = 16               # degrees; on steeper slopes, bodies lean less than the ground
MAX_SINK = .14               # metres by which an animal's middle may sink into a hump between its feet
TURN_DISTANCE = 2.5                 # metres before a stop at which an animal begins to turn aside
KEY_INTERVAL = .25          # seconds between two keys of a moving animal
# An animal changes its speed from EASE_SECONDS before its next act until EASE_SECONDS after the act has
# begun. This takes longer if it would exceed MAX_ACCELERATION, in m/s².
EASE_SECONDS, MAX_ACCELERATION = .2, 24
# Shortest and longest route in seconds. A route has to last for the hunter's whole turn, for which
# HuntingPath.csv can set another length.
MIN_SECONDS, MAX_SECONDS = 45, 60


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
        is_inside = (u >= -1e-6) & (v >= -1e-6) & (u + v <= 1 + 1e-6)
        return float((u * ay + v * by + (1 - u - v) * cy)[is_inside].max())


def distances_along(line):
    return np.append(0, np.cumsum(np.hypot(*np.diff(line[:, :2], axis=0).T)))


def stops_of(route, line_length):
    """Returns the distances along the line at which the animal stops, in metres."""
    stops, distance = [], route.get("begins", 0.0)
    for act, amount in route["acts"]:
        if act in PLAYBACK_SPEEDS or act in STEPLESS_MOVES:
            distance = line_length if amount is None else distance + amount
        elif distance not in stops:
            stops.append(distance)
    return stops


def land_below(line, route, ground):
    """Returns a smoothed height of the land below a flying bird. The higher the bird flies, the
    less it follows the land."""
    distances = distances_along(line)
    land_heights = np.array([ground.height(x, z) for x, z in line[:, :2]])
    stop_distances = np.min([np.abs(distances - stop) for stop in stops_of(route, distances[-1])], axis=0)
    averaging_radii = np.clip(np.minimum(line[:, 2], stop_distances), .1, None)[:, None]
    weights = np.clip(1 - np.abs(distances - distances[:, None]) / averaging_radii, 0, None)
    return weights @ land_heights / weights.sum(1)


def bend_at_stops(line, route):
    """Returns the line with a bend at each stop, by the degrees in the route's `across`. An animal that walks
    straight away from the hunter then shows its shoulder while it stops."""
    distances = distances_along(line)
    fine_distances = np.linspace(0, distances[-1], round(distances[-1] / .2))
    x, z, heights = (np.interp(fine_distances, distances, line[:, i]) for i in (0, 1, 2))
    stops = stops_of(route, distances[-1])
    turn_aside = sum(degrees * np.cos(np.clip((fine_distances - stop) / TURN_DISTANCE, -1, 1) * np.pi / 2) ** 2
                     for stop, degrees in zip(stops, route["across"]))
    heading = np.arctan2(np.gradient(x), np.gradient(z)) + np.radians(turn_aside)
    step_lengths = np.diff(fine_distances, prepend=0)
    return np.stack([x[0] + np.cumsum(np.sin(heading) * step_lengths), z[0] + np.cumsum(np.cos(heading) * step_lengths), heights], 1)


def timeline(route, prey, model, ground, max_lean=MAX_LEAN):
    """Returns a route's timeline, its length in seconds, and how far the animal gets along the line, in
    metres. max_lean: see MAX_LEAN."""
    speeds = read_extras(MODELS / f"{model}.glb", "Rig")
    line = walked_line(route, 24)
    if "across" in route:
        line = bend_at_stops(line, route)
    distances = distances_along(line)
    smoothed_land = land_below(line, route, ground) if line[:, 2].max() > 1 else None
    half_length = HALF_LENGTH.get(model) or (SPECIES[model]["foreleg"][6][0] - SPECIES[model]["hindleg"][6][0]) / 2

    def land_height(distance, x, z):
        return ground.height(x, z) if smoothed_land is None else np.interp(distance, distances, smoothed_land)

    def keyframe(time, distance, state=None):
        x, z, flight_height = (np.interp(distance, distances, line[:, i]) for i in (0, 1, 2))
        nearby = np.clip((distance - .6, distance + .6), 0, distances[-1])
        dx, dz, rise = (np.diff(np.interp(nearby, distances, line[:, i]))[0] for i in (0, 1, 2))
        climb = rise / np.hypot(dx, dz)
        dx, dz = np.array((dx, dz)) / np.hypot(dx, dz)
        fore_height, hind_height = (land_height(distance + sign * half_length, x + sign * half_length * dx,
                                                z + sign * half_length * dz) + sign * half_length * climb for sign in (1, -1))
        slope = np.arctan2(hind_height - fore_height, 2 * half_length)
        lean = np.clip(slope, -np.radians(max_lean), np.radians(max_lean))
        lean += (slope - lean) * .4
        # A foot in the grass looks better than one in the air.
        sink_depth = half_length * abs(np.tan(slope) - np.tan(lean)) * .5
        rotation = [np.degrees(lean), np.degrees(np.arctan2(dx, dz)), 0]
        height = max((fore_height + hind_height) / 2 - sink_depth, land_height(distance, x, z) - MAX_SINK) + flight_height
        if state in SITTING_STATES:
            # Puts the rump of a sitting animal on the ground, wherever its forefeet are.
            height = hind_height - half_length * np.tan(lean) + flight_height
        return time, [round(float(v), 3) for v in (x, height, z)], [round(float(v), 1) for v in rotation]

    time, distance, previous_speed = 0.0, route.get("begins", 0.0), None
    moments, speed_changes, signals, sounds = [(0, distance, None)], [], [], []
    for act, amount in route["acts"]:
        # A bird may only rest where its line has a point: on a tree, a stone or the water.
        flight_height = np.interp(distance, distances, line[:, 2])
        if act != "Fly" and flight_height > .1 and min(abs(flight_height - (*point, 0)[2]) for point in route["line"]) > .05:
            raise ValueError(f"after {distance:.1f} m, {act} begins {flight_height:.1f} m above the ground")
        state, fixed_speed = STEPLESS_MOVES.get(act, (act, None))
        playback_speed = round(min(PLAYBACK_SPEEDS[state] * HASTE.get(model, 1), MAX_PLAYBACK_SPEED), 2) if state in PLAYBACK_SPEEDS else 1
        speed = fixed_speed or (speeds[state.lower() + "_speed"] * playback_speed if state in PLAYBACK_SPEEDS else 0)
        ease = 0
        if previous_speed not in (None, speed):
            ease = max(EASE_SECONDS, abs(speed - previous_speed) / MAX_ACCELERATION / 2)
            speed_changes.append((time, speed - previous_speed, ease))
        previous_speed = speed
        signals.append({"time": round(time - ease, 2), "node": "SignalReceiver", "method": "PlayAnim", "text": f"{prey}|{playback_speed:g}|{state}"})
        if state == HOWL and SPECIES[model].get("howls"):
            sounds += [{"time": round(time + repetition * CLIP_SECONDS[HOWL] + .4, 2), "node": "Move", "sound": f"Assets/HotRes/Audio/{model}_01"}
                       for repetition in range(amount)]
        if speed:
            end = distances[-1] if amount is None else distance + amount
            if end > distances[-1] + 1e-6:
                raise ValueError(f"its acts go {end - distances[-1]:.1f} m past the end of the line")
            steps = max(1, round((end - distance) / speed / KEY_INTERVAL))
            start, seconds = distance, (end - distance) / speed
            for i in range(1, steps + 1):
                moments.append((time + seconds * i / steps, start + (end - start) * i / steps, None))
            time, distance = time + seconds, end
        else:
            time += amount * CLIP_SECONDS[state]
            moments.append((time, distance, state))
    keys = [keyframe(*moment) for moment in ease_speed_changes(moments, speed_changes)]
    position_keys, rotation_keys = ([{"time": round(time, 3), "to": values[i]} for time, *values in keys] for i in (0, 1))
    position_keys, rotation_keys = simplify_keys(position_keys, .01), simplify_keys(rotation_keys, .3)
    return {"type": "Timeline", "length": round(time, 2), "signals": signals, **({"sounds": sounds} if sounds else {}),
            "paths": [{"node": "Move", "places": position_keys, "turns": rotation_keys}]}, time, distance


def ease_speed_changes(moments, speed_changes):
    """Yields the same moments with smooth changes of speed. Distance and duration stay the same."""
    times, distances, _ = zip(*moments)
    states = {change_time + ease * offset: None for change_time, _, ease in speed_changes
              for offset in (-1, -.5, 0, .5, 1)} | {time: state for time, _, state in moments}
    for time, state in sorted(states.items()):
        correction = sum(change * max(0, ease - abs(time - change_time)) ** 2 / (4 * ease) for change_time, change, ease in speed_changes)
        yield time, np.interp(time, times, distances) + correction, state


def simplify_keys(keys, tolerance):
    """Returns the keys without those that lie on a straight line between others. This saves loading time, as
    a ground loads all its routes before a hunt."""
    times, values = np.array([key["time"] for key in keys]), np.array([key["to"] for key in keys])
    kept_indices = [0]
    for i in range(2, len(keys)):
        skipped_keys = slice(kept_indices[-1] + 1, i)
        fractions = (times[skipped_keys] - times[kept_indices[-1]]) / max(times[i] - times[kept_indices[-1]], 1e-6)
        interpolated_values = values[kept_indices[-1]] + fractions[:, None] * (values[i] - values[kept_indices[-1]])
        if np.abs(interpolated_values - values[skipped_keys]).max() > tolerance:
            kept_indices.append(i - 1)
    return [keys[i] for i in (*kept_indices, len(keys) - 1)]


def write(path, data):
    path.parent.mkdir(parents=True, exist_ok=True)
    text = json.dumps(data, separators=(",", ":"))
    for word in ('"signals"', '"sounds"', '"paths"', '"places"', '"turns"', '{"time"'):  # one item per line
        text = text.replace(word, "\n" + word)
    path.write_text(text + "\n", encoding="utf-8")


def main():
    seconds_by_route = {int(row["ID"]): float(row["PathTime"]) for row in rows("tables/HuntingPath")}
    errors = []
    for scene, land in GROUNDS.items():
        ground, folder = Ground(MODELS / f"{scene}.glb"), SCENES / scene / "Routes"
        for file in folder.glob("*.json"):
            if int(file.stem) not in land.routes:
                file.unlink()
        for route_id, route in land.routes.items():
            prey = route_id // 10000
            model = animals()[prey]
            try:
                timeline_data, seconds, distance = timeline(route, prey, model, ground, land.max_lean or MAX_LEAN)
            except ValueError as error:
                errors.append(f"{route_id}: {error}")
                continue
            x, _, z = timeline_data["paths"][0]["places"][0]["to"]
            print(f"{route_id} {model:11} {seconds:5.1f} s, {distance:5.1f} m, {np.hypot(x, z):4.0f} m away at first")
            min_duration = seconds_by_route.get(route_id, MIN_SECONDS)
            if not min_duration <= seconds <= MAX_SECONDS:
                errors.append(f"{route_id}: lasts {seconds:.1f} s, must last {min_duration:g} to {MAX_SECONDS}")
            write(folder / f"{route_id}.json", timeline_data)
    if errors:
        print("", *errors, sep="\n")
    return errors


if __name__ == "__main__":
    sys.exit(bool(main()))
