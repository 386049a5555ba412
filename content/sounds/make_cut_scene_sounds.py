#!/usr/bin/python3
"""Renders the sounds of the cut scenes in battles other than the hunt into proving/package/Audio/.

    make_cut_scene_sounds.py [NAME ...]    all of them, or only the named ones

Each lasts a few seconds and uses the instruments of make_sounds.py. Needs numpy and oggenc, too.
"""
import os
import sys
from concurrent.futures import ProcessPoolExecutor

import numpy as np

import make_sounds as hunt_sounds

hunt_sounds.AUDIO_FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', 'proving', 'package', 'Audio')
NOTES = 'D E G A B'.split()

# Cut scenes by the function below that makes their sound. Scenes of the same kind get different tunes.
SCENES = {
    'arrives': 'Teach_enter BOSS_enter BOSS2_enter boss03_enter boss04_enter CJHR_8 RCDH9 Boss9RCDH haidaotoutou C10_BOSS_Enter C11_BOSS_Enter '
               'C12_BossEntrance C13BOSSEntrance',
    'leaves': 'Teach_leave',
    'drags': 'BOSS_pull BOSS2_pull',
    'strikes': 'BOSS_Execution BOSS_chujue_AXiLuo Timeline_AXLCJ_TaiDao boss8kill chujuehaidaotoutou C12_ExecuteBOSS',
    'unfolds': 'chapter05_01 chapter05_02 Timeline_Boss6 Timeline_Boss7 Satan_timeline Timeline_YBJJ7 codename9',
}


def note_name(step, octave):
    return NOTES[step % 5] + str(octave + step // 5)


# Each function yields its notes as in INTERFACE of make_sounds.py: second, instrument, note, level, and for
# cloth and slide the length in seconds.

def arrives(tune):
    """Drum beats that get louder, under a held string that rises."""
    yield from ((.42 * i, 'drum', 'D2', .35 + .16 * i) for i in range(5))
    yield from ((0, 'bass', 'D2', .7), (.1, 'fiddle', note_name(tune, 3), .22), (.94, 'fiddle', note_name(tune + 2, 3), .24))
    yield from ((1.68, 'bass', 'D2', 1), (1.68, 'fiddle', note_name(tune + 4, 3), .3), (1.68, 'metal', 'D5', .12))
    yield from ((1.9 + .12 * i, 'lute', note_name(tune + i, 4), .3 + .1 * i) for i in range(3))


def leaves(tune):
    yield from ((.26 * i, 'lute', note_name(tune + 5 - i, 4), .8 - .08 * i) for i in range(5))
    yield from ((1.3, 'mallet', 'D4', .8), (1.3, 'bass', 'D3', .6), (0, 'fiddle', 'A3', .14))


def drags(tune):
    """Something heavy is pulled nearer by a rope, in jerks."""
    for i in range(4):
        yield from ((.5 * i, 'cloth', 500 + 90 * tune, 1, .34), (.5 * i + .1, 'slide', 700, .25, .25), (.5 * i + .36, 'stock', 140 + 12 * i, .8))
    yield from ((2.05, 'drum', 'D2', 1.2), (2.05, 'bass', note_name(tune, 2), 1))


def strikes(tune):
    """A breath, a blade through the air, a heavy blow."""
    yield from ((0, 'fiddle', note_name(tune, 4), .16), (.55, 'cloth', 1500 + 160 * tune, 1, .2), (.62, 'slide', 1900, .3, .14))
    yield from ((.76, 'steel', 800 + 90 * tune, .9), (.78, 'drum', 'D2', 1.4), (.78, 'bass', 'D2', 1.1), (1.3, 'drum', 'A2', .5))
    yield from ((1.3, 'fiddle', note_name(tune, 3), .2), (1.3, 'mallet', note_name(tune + 1, 3), .4))


def unfolds(tune):
    """For longer scenes: a slow beat under a tune of eight notes, which ends on its first note."""
    yield from ((.8 * i, 'drum', ('D2', 'A2')[i % 2], .6 + .07 * i) for i in range(7))
    yield from ((1.6 * i, 'bass', ('D2', 'G2', 'A2', 'D2')[i], .8) for i in range(4))
    yield from ((.4 + .6 * i, 'lute', note_name((tune * 3 + step) % 7, 4), .5) for i, step in enumerate((0, 2, 1, 3, 4, 3, 2, 0)))
    yield from ((1.6 * i, 'fiddle', note_name((tune + step) % 6, 3), .18) for i, step in enumerate((0, 2, 3, 0)))


SCENE_TUNES = {name: (kind, tune) for kind, names in SCENES.items() for tune, name in enumerate(names.split())}


def phrase(name):
    kind, tune = SCENE_TUNES[name]
    events = list(globals()[kind](tune))
    end = max(start for start, *_ in events)
    signal = np.zeros(hunt_sounds.sample_count(end + 2.6))
    for start, instrument, pitch, level, *seconds in events:
        sound = hunt_sounds.INSTRUMENTS[instrument](hunt_sounds.hz(pitch), *seconds)
        if instrument == 'fiddle':                               # the bow leaves the string
            sound = sound[:hunt_sounds.sample_count(1.7)] * np.clip((1.7 - hunt_sounds.sample_times(1.7)) / .7, 0, 1)
        hunt_sounds.mix_in(signal, sound, start, level)
    signal += .35 * hunt_sounds.convolve(signal, hunt_sounds.hall_response(1.2, .6)[0])[:len(signal)]
    return signal * np.clip((end + 2.4 - np.arange(len(signal)) / hunt_sounds.SAMPLE_RATE) / 1.6, 0, 1)


hunt_sounds.CLIP_KINDS['scene'] = (None, -17, False, 4)          # all scenes are equally loud
hunt_sounds.CLIPS.update({name: (phrase, 'scene') for name in SCENE_TUNES})

if __name__ == '__main__':
    os.makedirs(hunt_sounds.AUDIO_FOLDER, exist_ok=True)
    with ProcessPoolExecutor(2) as pool:
        print(*pool.map(hunt_sounds.render, sys.argv[1:] or SCENE_TUNES), sep='\n')
