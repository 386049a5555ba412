#!/usr/bin/env python3
"""Renders the sounds that only the proving mission uses into proving/package/Audio/: short noises and knocks.

Needs nothing but `oggenc`.
"""
import math
import os
import random
import subprocess
import tempfile
import wave

SAMPLE_RATE = 44100
HERE = os.path.dirname(os.path.abspath(__file__))

# Each sound is a list of knocks: second, loudness, pitch of the ringing in Hz (0 = none), its decay in
# seconds, brightness of the noise from 0 to 1.
SOUNDS = {
    'xiandankeluodi': [(0, .8, 1900, .02, .35), (.11, .5, 2100, .018, .35), (.18, .3, 2250, .015, .35),
                       (.22, .18, 2300, .012, .35)],                       # a spent shell on the ground
    'run1': [(i * .29, .55 + .1 * (i % 2), 95, .03, .06) for i in range(7)],   # the hunter's steps
    'Jump': [(0, .35, 0, 0, .05), (.42, .95, 80, .06, .05), (.5, .4, 130, .03, .08)],
    'Cable_drop': [(i * .035, .16 + .1 * math.sin(i / 9), 0, 0, .3) for i in range(36)] + [(1.3, .8, 85, .05, .05)],
    'Cart_roll': [(i * .25 + .02 * (i * 7 % 3), .3 + .1 * (i * 5 % 4), (0, 210, 0, 255, 0, 190)[i % 6], .035, .05)
                  for i in range(15)],                                     # turning wheels
    'Light_Broken': [(0, .9, 3100, .03, .9), (.02, .6, 4300, .05, .9), (.07, .4, 5200, .04, .8), (.13, .35, 3700, .06, .8),
                     (.2, .25, 4800, .05, .8), (.31, .2, 5600, .04, .8), (.44, .12, 4100, .05, .8)],   # a lantern's glass
    'Break_wooden_box': [(0, 1, 110, .05, .25), (.03, .8, 340, .02, .5), (.07, .5, 520, .015, .5), (.15, .6, 180, .03, .2),
                         (.24, .35, 290, .02, .3), (.36, .25, 230, .02, .2)],
    # Guns of people, explosions, and people who fall.
    'AK47_sound': [(0, 1, 140, .05, .5), (.015, .8, 70, .09, .12), (.07, .3, 0, 0, .06), (.16, .14, 0, 0, .04)],
    'Pistol_sound': [(0, 1, 230, .03, .6), (.012, .6, 110, .05, .15), (.08, .2, 0, 0, .05)],
    'AWM_sound': [(0, 1, 90, .08, .45), (.02, .9, 55, .14, .10), (.10, .5, 0, 0, .05), (.24, .3, 0, 0, .035), (.42, .16, 0, 0, .03)],
    'Gatling_start': [(i * (.09 - i * .0035), .12 + .02 * i, 300 + 30 * i, .02, .2) for i in range(14)],
    'Gatling_loop': [(i * .05, .8, 130, .03, .4) for i in range(20)],
    'Gatling_end': [(i * (.045 + i * .005), .5 - .03 * i, 520 - 26 * i, .02, .2) for i in range(14)],
    'grenade': [(0, 1, 48, .20, .5), (.03, .9, 38, .26, .08), (.12, .6, 0, 0, .05), (.26, .4, 0, 0, .04), (.46, .25, 0, 0, .03), (.7, .12, 0, 0, .03)],
    'shuaisi': [(0, .15, 0, 0, .04), (.18, .2, 0, 0, .04), (1.3, 1, 62, .09, .07), (1.42, .4, 80, .05, .06)],
    # The hunter dies: glass breaks, a groan, and the gun drops.
    'boliposui': [(0, 1, 2600, .04, .9), (.015, .8, 3900, .06, .9), (.05, .6, 4700, .07, .8), (.11, .5, 3300, .08, .8), (.19, .4, 5100, .07, .8),
                  (.28, .3, 4200, .09, .8), (.42, .2, 5600, .06, .8), (.6, .12, 4600, .07, .8)],
    'nansi1': [(0, .5, 172, .07, .10), (.05, .7, 156, .09, .08), (.12, .6, 139, .11, .07), (.21, .35, 121, .12, .06), (.62, .8, 70, .08, .10), (.74, .3, 310, .03, .2)],
    # A drone, a target lock, a car, a tin, and a helicopter that crashes.
    'zhenchaji': [(i * .031, .25 + .25 * min(1, i / 30), 310 + 2.4 * min(i, 40) + 9 * (i % 3), .05, .2) for i in range(62)],
    'suodingmubiao': [(0, .5, 1480, .03, .05), (.09, .5, 1480, .03, .05), (.2, .8, 1976, .09, .05)],
    'Car_move': [(i * .05, .55 + .12 * (i % 2), 62 + 5 * (i % 4), .05, .06) for i in range(40)],
    'can': [(0, .9, 640, .12, .4), (.06, .6, 930, .09, .4), (.15, .3, 710, .07, .3)],
    'zhishengjizhuilou': [(i * .075, .5 + .012 * i, 160 - 2.4 * i, .06, .10) for i in range(34)],
    'zhishengjibaozha': [(0, 1, 42, .28, .5), (.04, 1, 34, .34, .07), (.16, .7, 0, 0, .05), (.34, .5, 0, 0, .04), (.6, .3, 520, .10, .2), (.8, .2, 690, .08, .2)],
}


def knock(rng, loudness, pitch, decay, brightness):
    filtered_noise, samples = 0.0, []
    for i in range(int(SAMPLE_RATE * .25)):
        t = i / SAMPLE_RATE
        filtered_noise += brightness * (rng.uniform(-1, 1) - filtered_noise)
        tone = math.sin(2 * math.pi * pitch * t) * math.exp(-t / decay) if pitch else 0
        samples.append(loudness * min(1, t / .001) * (filtered_noise * math.exp(-t / .03) + .6 * tone))
    return samples


def main():
    folder = os.path.join(HERE, '../proving/package/Audio')
    os.makedirs(folder, exist_ok=True)
    for name, knocks in SOUNDS.items():
        rng = random.Random(name)
        samples = [0.0] * int(SAMPLE_RATE * (max(knock_fields[0] for knock_fields in knocks) + .3))
        for start, *fields in knocks:
            for i, sample in enumerate(knock(rng, *fields), int(SAMPLE_RATE * start)):
                samples[i] += sample
        peak = max(map(abs, samples)) / .6
        with tempfile.NamedTemporaryFile(suffix='.wav') as wav_file:
            with wave.open(wav_file.name, 'wb') as wav:
                wav.setparams((1, 2, SAMPLE_RATE, len(samples), 'NONE', ''))
                wav.writeframes(b''.join(int(32767 * sample / peak).to_bytes(2, 'little', signed=True) for sample in samples))
            subprocess.run(['oggenc', '-Q', '-q', '3', '--serial', '1', '-o', os.path.join(folder, name + '.ogg'),
                            wav_file.name], check=True)


main()
