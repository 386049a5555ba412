"""The common colours and the lights of Pellory Vale. Colours of a single model are in that model's table."""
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

# The light of a ground for each time of day and weather. engine/render/Environment.h explains the numbers.
# A ground selects lights in its `lights` and may override their values. make_templates.py defines their
# sounds and precipitation.
# bands: the sky from the horizon up, as (height in degrees, colour).
# disc: sun or moon as (direction, height, radius, colour, halo). It needn't be where the light comes from.
#       None: hidden by clouds.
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
    # The sun is high and behind the hunter: clear colours, short shadows, hills blue with distance.
    "noon": dict(
        sun_azimuth=112, sun_height=52, sun="#FFF3D8", sun_strength=0.85, sky="#98ABBC", earth="#706E5C", cloud_shade=.5,
        fog_near="#AFC8D2", fog_middle="#B4CCDA", fog_far="#C6DAE4",
        fog_start=190, fog_density=0.0007, mist=5.0, mist_height=9, water="#CFE0E6",
        bands=[(-6, "#D8E6E6"), (3, "#CDE0E6"), (6, "#BCD6E2"), (9, "#A8CADD"), (13, "#93BCD6"), (18, "#7FADCD"),
               (25, "#6C9EC4"), (35, "#5B8FB9"), (55, "#4C80AC")],
        disc=(38, 52, 2.2, "#FFFDF0", "#FFF8DC"), cloud="#FCFAF2", cloud_low="#D2DCE2", stars=0),
    # Dawn. Fog fills the valley, and near things are dark against it.
    "mist": dict(
        sun_azimuth=70, sun_height=17, sun="#FFD9AE", sun_strength=0.75, sky="#9B9EA6", earth="#6C6866",
        fog_near="#C4C6C2", fog_middle="#D8CFC0", fog_far="#EBD8BC",
        fog_start=42, fog_density=0.0011, mist=24.0, mist_height=15, water="#DAD8D0",
        bands=[(-6, "#ECDABE"), (3, "#EBD8BC"), (6, "#E6D3BC"), (9, "#DCCDBE"), (13, "#CFC7C0"), (18, "#BFC0C2"),
               (25, "#AEB7C0"), (35, "#9DADBB"), (55, "#8EA2B4")],
        disc=(-14, 8, 3.0, "#FFF4D6", "#FFE8BE"), cloud="#DCD2C6", cloud_low="#C8C2BE", stars=0),
    # Low clouds. Most light is ambient; a little comes from the side.
    "rain": dict(
        sun_azimuth=78, sun_height=40, sun="#E4EAEC", sun_strength=0.34, sky="#98A6AC", earth="#5E6662", cloud_shade=.2,
        fog_near="#8E9EA4", fog_middle="#9CAAB0", fog_far="#AEB9BC",
        fog_start=95, fog_density=0.0011, mist=9.0, mist_height=16, water="#A9BAC0",
        bands=[(-6, "#BEC6C4"), (3, "#B6C0C0"), (6, "#A9B5B8"), (9, "#9BA9AF"), (13, "#8D9CA4"), (18, "#80909A"),
               (25, "#758690"), (35, "#6B7C87"), (55, "#62737F")],
        disc=None, cloud="#8A99A1", cloud_low="#71828C", stars=0),
    # After the rain. A low sun shines below dark clouds, and the wet land is brighter than the sky.
    "clearing": dict(
        sun_azimuth=-104, sun_height=20, sun="#FFD08A", sun_strength=1.15, sky="#62707E", earth="#4C4E4E", cloud_shade=.55,
        fog_near="#7E8C90", fog_middle="#8A9498", fog_far="#A8A69C",
        fog_start=130, fog_density=0.0007, mist=9.0, mist_height=9, water="#A8B4B8",
        bands=[(-6, "#F0D08E"), (3, "#E8C68C"), (6, "#C8B08C"), (9, "#9A9890"), (13, "#768088"), (18, "#5E6C7A"),
               (25, "#4E5D6D"), (35, "#435262"), (55, "#3A4858")],
        disc=None, cloud="#5A6874", cloud_low="#8E8C88", stars=0),
    "snowfall": dict(
        sun_azimuth=110, sun_height=36, sun="#EEF2F8", sun_strength=0.24, sky="#A4AEBC", earth="#868E9C", cloud_shade=0,
        fog_near="#B0BCCA", fog_middle="#BCC6D1", fog_far="#CAD1D9",
        fog_start=95, fog_density=0.0012, mist=9.0, mist_height=22, water="#CCD8E4",
        bands=[(-6, "#D0D6DC"), (3, "#CAD1D9"), (6, "#C1CAD3"), (9, "#B8C2CD"), (13, "#AEB9C6"), (18, "#A4B1BF"),
               (25, "#9BA8B8"), (35, "#919FB0"), (55, "#8896A8")],
        disc=None, cloud="#B2BCC8", cloud_low="#98A5B4", stars=0),
}


def rgb(colour, overrides=()):
    """Returns a colour as three values from 0 to 1. colour: #RRGGBB, or a name in `overrides` or the palette."""
    hex_code = dict(overrides).get(colour) or PALETTE.get(colour, colour)
    return np.array([int(hex_code[i:i + 2], 16) / 255 for i in (1, 3, 5)])


def ramp(value, a=0, b=1):
    """Returns 0 at a and 1 at b, with a smooth curve between them. a may be greater than b."""
    t = np.clip((value - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)
