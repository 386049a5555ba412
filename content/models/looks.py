"""The colours and lights of Pellory Vale, as displayed. What only one model wears stands in that model's table."""
import numpy as np

PALETTE = {
    # land and plants
    "meadow": "#7E9A6A", "dry": "#B0AC78", "moist": "#5A8364", "wood": "#496B5A", "soil": "#7D6A58",
    "rock": "#948E92", "rock_dark": "#76727C", "snow": "#DCDCE2", "water": "#FFFFFF", "water_near": "#8494B6",
    "pine": "#3E6B5C", "pine_dark": "#2C5049", "pine_tip": "#5C8A6A", "trunk": "#6B5246",
    "leaf": "#8C9A4E", "leaf_gold": "#D2A04C", "birch": "#B8AEA2", "bush": "#5E7F55", "bush_tip": "#8BA468", "reed": "#A89A62",
    "grass": "#6F8A58", "grass_tip": "#B5B878", "heather": "#6C7468", "heather_tip": "#B8829A",
    "cover": "#7C9A5E", "twig": "#7A5E60",
    # gear
    "steel": "#3A474E", "dark": "#222C32", "bright": "#8D9BA0", "glass": "#9FD6EA", "lens": "#5D93B0", "pad": "#20282C",
    "brass": "#D29A45", "brass_low": "#A87530", "soot": "#3B3128",
    "ink": "#10222A", "bone": "#F6EEDC", "gold": "#FFC93C", "gold_top": "#FFE9A0", "gold_low": "#E09A1E",
}

# The light of a ground at each time of day; engine/render/Environment.h says what the numbers do.
# bands: the sky from the horizon up, as (height in degrees, colour).
# disc: direction, height, radius, colour, halo. It may stand elsewhere than the light comes from.
LIGHTS = {
    "morning": dict(
        sun_azimuth=72, sun_height=30, sun="#FFE2B4", sun_strength=0.95, sky="#9AA5AE", earth="#6A675E",
        fog_near="#BACBC8", fog_middle="#C6D2CC", fog_far="#DDD9C8",
        fog_start=150, fog_density=0.0009, mist=18.0, mist_height=9, water="#D5E2DE",
        bands=[(-6, "#E6DFCB"), (3, "#EADFC6"), (6, "#E2DCCB"), (9, "#D3D8D0"), (13, "#C0CFD0"), (18, "#ABC2CA"),
               (25, "#98B4C2"), (35, "#86A5B8"), (55, "#7596AD")],
        disc=(12, 11, 2.6, "#FFF6DC", "#FFF0CC"), cloud="#F4EEDF", cloud_low="#D5D6D2", stars=0),
    "dusk": dict(
        sun_azimuth=-78, sun_height=21, sun="#FFA880", sun_strength=1.2, sky="#5C6C94", earth="#3A4460",
        fog_near="#5C668A", fog_middle="#8A6C90", fog_far="#C88C8C",
        fog_start=110, fog_density=0.0006, mist=5.0, mist_height=8, water="#E2A8A2",
        bands=[(-6, "#E0A07E"), (3, "#D88C78"), (6, "#C27676"), (9, "#A56775"), (13, "#875D78"), (18, "#6B5475"),
               (25, "#524C70"), (35, "#3E4668"), (55, "#2B3C5A")],
        disc=(-13, 7.5, 3.2, "#FFE2A8", "#FFD9A0"), cloud="#8A6480", cloud_low="#E09A86", stars=0),
    "night": dict(
        sun_azimuth=-50, sun_height=38, sun="#9CC0F0", sun_strength=0.65, sky="#385580", earth="#1E2C44",
        fog_near="#22385A", fog_middle="#2C4468", fog_far="#456084",
        fog_start=110, fog_density=0.0006, mist=5.0, mist_height=8, water="#7FA3CC",
        bands=[(-6, "#56749A"), (3, "#4C6A92"), (6, "#425E86"), (9, "#385278"), (13, "#2E466C"), (18, "#263B60"),
               (25, "#1F3254"), (35, "#192A48"), (55, "#13223C")],
        disc=(-16, 15, 1.9, "#F2F0DC", "#C8D8F0"), cloud="#2C4264", cloud_low="#5A7BA4", stars=150),
}


def rgb(colour, own=()):
    """A name of the given table or the palette, or #RRGGBB, as three values from 0 to 1."""
    text = dict(own).get(colour) or PALETTE.get(colour, colour)
    return np.array([int(text[i:i + 2], 16) / 255 for i in (1, 3, 5)])


def ramp(value, a=0, b=1):
    """0 at a, 1 at b, smooth between; a may be above b."""
    t = np.clip((value - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)
