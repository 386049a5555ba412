#!/usr/bin/python3
"""Renders the sounds of Pellory Vale into the package's folder "Audio".

    make_sounds.py [NAME ...]              all clips, or only the named ones

Needs numpy and oggenc (vorbis-tools). Every clip has its own random seed, made
from its name, so the files are the same each time and each alone.

Order of the file: tools, spaces, instruments, interface, rifles, impacts,
animals, ambience, tension, music, and last the list of clips.
"""
import os
import subprocess
import sys
import wave
import zlib
from concurrent.futures import ProcessPoolExecutor
from functools import lru_cache

import numpy as np

SR = 44100
TAU = 2 * np.pi
WORKERS = 3
FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', 'package', 'Audio')

# --------------------------------------------------------------------- tools


def hz(note):
    """Frequency of a note written like D4 or Bb3; a number passes through."""
    if not isinstance(note, str):
        return float(note)
    step = {'C': -9, 'D': -7, 'E': -5, 'F': -4, 'G': -2, 'A': 0, 'B': 2}[note[0]]
    step += note.count('#') - note.count('b')
    return 440 * 2 ** (step / 12 + int(note[-1]) - 4)


def seeded(name):
    """Random numbers that depend on the name alone."""
    return np.random.default_rng(zlib.crc32(name.encode()))


def count(seconds):
    """Seconds as a number of samples."""
    return int(round(seconds * SR))


def times(seconds):
    return np.arange(count(seconds)) / SR


def curve(points, t, soft=0.02):
    """Line through break points (time, value), corners rounded over `soft` seconds."""
    y = np.interp(t, *zip(*points))
    w = np.hanning(max(3, count(soft)))
    pad = len(w) // 2
    return np.convolve(np.pad(y, pad, mode='edge'), w / w.sum(), 'same')[pad:pad + len(t)]


def band(low, high, steep=2):
    """Gain curve of a band pass; steep 1 is 6 dB an octave."""
    return lambda f: (1 + (low / np.maximum(f, 1)) ** (2 * steep)) ** -.5 \
        * (1 + (f / high) ** (2 * steep)) ** -.5


def filtered(x, gain, loop=False):
    """x with its spectrum multiplied by gain(f); a loop stays a loop."""
    n = x.shape[-1]
    size = n if loop else n + SR // 4
    f = np.fft.rfftfreq(size, 1 / SR)
    return np.fft.irfft(np.fft.rfft(x, size) * gain(f), size)[..., :n]


def noise(r, n, gain):
    """Noise with a given spectrum, RMS 1. It is periodic: its end fits its start."""
    f = np.fft.rfftfreq(n, 1 / SR)
    z = gain(f) * np.exp(1j * TAU * r.random(len(f)))
    z[0] = 0
    x = np.fft.irfft(z, n)
    return x / x.std()


def drift(r, n, rate):
    """Slow random movement, about -1 to 1, with changes up to `rate` Hz."""
    return noise(r, n, lambda f: np.exp(-(f / rate) ** 2)) / 2


def convolve(x, ir, loop=False):
    """x in the space `ir`. In a loop the tail runs on into the beginning."""
    n = x.shape[-1] if loop else x.shape[-1] + ir.shape[-1] - 1
    n = n if loop else 1 << (n - 1).bit_length()
    return np.fft.irfft(np.fft.rfft(x, n) * np.fft.rfft(ir, n), n)


def put(buffer, x, second, gain=1.0, pan=0.0, loop=False):
    """Adds x to a buffer, mono or stereo; in a loop it wraps round the end."""
    if buffer.ndim == 2:
        x = x * np.array([[np.cos((pan + 1) * np.pi / 4)], [np.sin((pan + 1) * np.pi / 4)]])
    n, at = buffer.shape[-1], count(second)
    if loop:
        at %= n
    while x.shape[-1] and at < n:
        part = x[..., :n - at]
        buffer[..., at:at + part.shape[-1]] += gain * part
        x, at = x[..., n - at:], 0
        if not loop:
            break


# -------------------------------------------------------------------- spaces

# Echo of the valley: seconds after the shot, level, upper limit in Hz, length in seconds.
# Farther walls answer later, softer, duller and longer; uneven gaps keep it from galloping.
VALLEY = [(.036, .15, 5000, .02), (.095, .12, 4200, .03), (.37, .22, 2900, .05), (.49, .11, 2500, .07),
          (.83, .11, 1800, .09), (.97, .08, 1500, .12), (1.41, .07, 1050, .17), (1.78, .045, 800, .22),
          (2.32, .03, 560, .28)]


@lru_cache(None)
def valley(seconds=3.2):
    """Mono impulse response of a mountain valley, without the direct sound."""
    r, n, t = seeded('valley'), count(seconds), times(seconds)
    ir = np.zeros(n)
    for delay, level, limit, length in VALLEY:
        since = np.maximum(t - delay, 0) / length
        burst = noise(r, n, band(90, limit)) * np.minimum(1, since * 4) * np.exp(-since * 1.6)
        ir += level * burst / np.sqrt((burst ** 2).sum())
    scatter = noise(r, n, band(120, 1400, 1)) * np.exp(-t / .28) * np.minimum(1, t / .03)
    ir += .12 * scatter / np.sqrt((scatter ** 2).sum())
    return ir * np.minimum(1, (seconds - t) / .4)


@lru_cache(None)
def room(seconds, bright):
    """Stereo impulse response of a hall of wood: highs die first. Gain 1 from 200 to 2000 Hz."""
    n, t = count(seconds), times(seconds)
    ir = np.zeros((2, n))
    for side in (0, 1):
        r = seeded('room%d' % side)
        for low, high, share, gain in ((90, 500, 1, 1), (500, 2200, .8, .8),
                                       (2200, 7000, .45, .6 * bright)):
            ir[side] += gain * noise(r, n, band(low, high)) * np.exp(-6.9 * t / (seconds * share))
    ir *= np.clip((t - .014) / .01, 0, 1)
    middle = np.abs(np.fft.rfft(ir))[:, int(200 * seconds):int(2000 * seconds)]
    return ir / np.sqrt((middle ** 2).mean())


# --------------------------------------------------------------- instruments
# Each takes a frequency and returns one note or one touch. The interface, the
# rifle's mechanism and the music share them: that is what makes them one family.


def struck(f, modes, seconds, rise=.0008):
    """A struck body: modes are (ratio, level, decay in seconds)."""
    t = times(seconds)
    x = sum(a * np.sin(TAU * f * q * t) * np.exp(-t / d) for q, a, d in modes if f * q < 16000)
    return x * np.minimum(1, t / rise)


def tap(f, low, high, decay, seconds=.06):
    """The noise of the touch itself."""
    r = seeded('tap%d' % f)
    t = times(seconds)
    return noise(r, len(t), band(low, high)) * np.exp(-t / decay) * np.minimum(1, t / .0006)


@lru_cache(None)
def wood(f):
    d = .05 * (440 / f) ** .6
    x = struck(f, [(1, 1, d), (2.57, .45, d * .45), (4.95, .2, d * .22)], d * 8)
    x[:count(.03)] += .28 * tap(f, 700, 5000, .003, .03)[:len(x)]
    return x


@lru_cache(None)
def metal(f):
    return struck(f, [(1, 1, .16), (2.756, .4, .09), (5.404, .22, .045), (8.93, .1, .02)], 1.1)


@lru_cache(None)
def coin(f):
    x = struck(f, [(1, .8, .17), (1.006, .5, .14), (2.31, .6, .09), (3.9, .35, .05)], .9)
    x[:count(.03)] += .3 * tap(f, 3000, 12000, .0025, .03)
    return x


@lru_cache(None)
def latch(f):
    """Two small steel parts that meet; f only colours the ring."""
    x = np.zeros(count(.12))
    for at, level in ((0, .55), (.011, 1)):
        put(x, tap(f + at, 1200, 9000, .0022), at, .5 * level)
        put(x, struck(f, [(1, .6, .020), (2.9, .5, .014), (4.7, .35, .009)], .1), at, level)
    return x


@lru_cache(None)
def cloth(f, seconds):
    """Canvas brushed once; f is the middle of its band."""
    r, t = seeded('cloth%d' % f), times(seconds)
    weave = 1 + .7 * drift(r, len(t), 90)
    return .5 * noise(r, len(t), band(f * .5, f * 2.2, 1.6)) * weave * np.sin(np.pi * t / seconds) ** 1.6


@lru_cache(None)
def drum(f):
    """Frame drum: the pitch sinks a little after the stroke."""
    t = times(1.4)
    phase = TAU * f * np.cumsum(1 + .22 * np.exp(-t / .035)) / SR
    x = sum(a * np.sin(phase * q) * np.exp(-t / d)
            for q, a, d in ((1, 1, .28), (1.59, .55, .17), (2.14, .42, .12), (2.65, .28, .08), (3.6, .16, .05)))
    x *= np.minimum(1, t / .002)
    x[:count(.06)] += .35 * tap(f, 150, 1800, .009)
    return x


@lru_cache(None)
def brush(f):
    t = times(.16)
    return noise(seeded('brush%d' % f), len(t), band(f, f * 2.5)) * .3 * np.sin(np.pi * (t / .16) ** .5) ** 2


@lru_cache(None)
def string(f, bright=2600, spot=.16, ring=2.2):
    """Plucked string: partials by plucking point, slightly stretched, two-stage decay,
    coloured by the resonances of a small wooden body."""
    t = times(min(4.5, ring * 1.9))
    x = np.zeros(len(t))
    for k in range(1, 1 + min(34, int(11000 / f))):
        fk = k * f * np.sqrt(1 + 6e-5 * k * k)
        body = .55 + sum(g / (1 + ((fk - c) / w) ** 2) for c, w, g in
                         ((112, 40, .4), (215, 60, .4), (430, 130, .3), (1150, 500, .35)))
        level = np.sin(np.pi * k * spot) / k * np.exp(-fk / bright) * body
        decay = ring / (1 + (fk / 900) ** 1.1) * (220 / f) ** .25
        x += level * np.sin(TAU * fk * t) * (.72 * np.exp(-t / (decay * .35)) + .28 * np.exp(-t / decay))
    x *= np.minimum(1, t / .0015) * np.minimum(1, (t[-1] - t) / .8)
    x[:count(.03)] += .035 * tap(f, 900, 5000, .004, .03)
    return x * .2 / x[:count(.25)].std()            # equally loud, whatever the pitch


def lute(f):
    return string(f, 4600, .13, 1.9)


def guitar(f):
    return string(f, 2400, .22, 2.4)


def bass(f):
    return string(f, 1100, .28, 2.6)


@lru_cache(None)
def mallet(f):
    """Soft mallet on a tuned wooden bar over a resonator."""
    d = .62 * (330 / f) ** .55
    x = struck(f, [(1, 1, d), (3.95, .2, d * .25), (9.6, .06, d * .09)], min(3, d * 7), .004)
    x[:count(.03)] += .06 * tap(f, 250, 1800, .006, .03)
    return x


@lru_cache(None)
def fiddle(f):
    """A held, softly bowed string; the vibrato comes late."""
    t, r = times(5), seeded('fiddle%d' % f)
    bend = 1 + .0035 * np.clip((t - .5) / .9, 0, 1) * np.sin(TAU * 5.1 * t) + .0008 * drift(r, len(t), 4)
    phase = TAU * np.cumsum(f * bend) / SR
    x = .012 * noise(r, len(t), band(900, 4500))
    for k in range(1, int(6500 / f)):
        body = .5 + sum(g / (1 + ((k * f - c) / w) ** 2) for c, w, g in ((290, 60, .6), (470, 90, .6), (2300, 900, .5)))
        x += body / k * np.exp(-k * f / 2300) * np.sin(k * phase + k * k)
    return .25 * x / x.std() * np.minimum(1, t / .22) ** 1.5 * (1 + .12 * drift(r, len(t), 3))


PLAY = {'wood': wood, 'metal': metal, 'coin': coin, 'latch': latch, 'drum': drum, 'brush': brush,
        'lute': lute, 'fiddle': fiddle, 'guitar': guitar, 'bass': bass, 'mallet': mallet}

# ----------------------------------------------------------------- interface
# One key: D E G A B, five notes that fit under both pieces of music, in any order.
# (second, instrument, note, level[, seconds of the cloth])

INTERFACE = {
    # touches
    'tongyonganniu':       [(0, 'wood', 'D5', 1), (0, 'cloth', 'D6', .15, .05)],
    'tanchuangdakai':      [(0, 'cloth', 'A5', .6, .17), (.03, 'wood', 'A4', .6), (.10, 'wood', 'D5', .9)],
    'tanchuangguanbi':     [(0, 'wood', 'D5', .7), (.065, 'wood', 'A4', .9), (.02, 'cloth', 'A4', .55, .15)],
    'UI_PanelOpen':        [(0, 'cloth', 'E5', .9, .18), (.09, 'wood', 'G4', .6)],
    'Page_slide':          [(0, 'cloth', 'B5', 1, .20), (.16, 'wood', 'E5', .45)],
    'jinggao1':            [(0, 'wood', 'E4', 1), (.14, 'wood', 'D4', .9), (.14, 'cloth', 'D4', .3, .06)],
    'beijingtiaozheng':    [(0, 'latch', 'A6', .5), (0, 'wood', 'A5', .6)],
    # money
    'huodechaopiao':       [(0, 'coin', 'A5', .6), (.06, 'coin', 'D6', .8), (.13, 'coin', 'E6', 1)],
    'zhifuhuangjin':       [(0, 'coin', 'E6', .8), (.08, 'coin', 'A5', .8), (.11, 'cloth', 'D5', .7, .16),
                            (.21, 'wood', 'D4', .6)],
    'Diamond_Add':         [(0, 'metal', 'D6', .6), (.07, 'metal', 'A6', .8), (.14, 'metal', 'B6', .7)],
    'Diamond_Spend':       [(0, 'metal', 'B6', .7), (.08, 'metal', 'D6', .7), (.15, 'wood', 'D4', .6)],
    'Successful_Purchase': [(0, 'cloth', 'D5', .5, .14), (.08, 'wood', 'D4', .7), (.12, 'mallet', 'G4', .7),
                            (.22, 'mallet', 'A4', .7), (.36, 'mallet', 'D5', .9), (.36, 'coin', 'D6', .3)],
    'tilibuchong':         [(0, 'cloth', 'G4', .5, .2), (.05, 'mallet', 'D4', .7), (.14, 'mallet', 'G4', .8),
                            (.23, 'mallet', 'A4', .9)],
    # rifles and cards; the two equip sounds start together, so one is cloth and wood, the other steel
    'zhaungbeiwuqi':       [(0, 'cloth', 'G4', .8, .22), (.05, 'wood', 'D4', .9), (.24, 'wood', 'A4', .6)],
    'UI_EquipWeapon':      [(.09, 'latch', 'D6', .7), (.26, 'latch', 'A5', 1), (.26, 'metal', 'D6', .14)],
    'UI_WeaponPartLevelUp': [(0, 'latch', 'A5', .8), (.09, 'mallet', 'A4', .7), (.18, 'mallet', 'D5', .9)],
    'WJ_up':               [(0, 'latch', 'A5', .7), (.08, 'mallet', 'D4', .7), (.17, 'mallet', 'G4', .7),
                            (.26, 'mallet', 'A4', .8), (.38, 'mallet', 'D5', 1), (.38, 'metal', 'D6', .22),
                            (.38, 'lute', 'D4', .5)],
    # scope
    'kaijing':             [(0, 'cloth', 'D5', .45, .24), (.13, 'latch', 'A5', .5), (.20, 'latch', 'D6', 1),
                            (.20, 'metal', 'A5', .12)],
    'guanjing':            [(0, 'latch', 'D6', .8), (.06, 'latch', 'G5', .6), (.05, 'cloth', 'G4', .45, .24),
                            (.25, 'wood', 'D4', .4)],
    # before the hunt
    'matching2':           [(0, 'wood', 'A4', .7), (.09, 'wood', 'D5', .8), (.18, 'lute', 'D4', .7),
                            (.18, 'mallet', 'D5', .8), (.36, 'mallet', 'A5', .7), (.36, 'metal', 'A5', .14)],
    'BOSSqiehuan':         [(0, 'cloth', 'A4', 1, .42), (.30, 'drum', 'D2', 1), (.30, 'wood', 'D4', .6),
                            (.52, 'wood', 'A4', .35)],
    # verdicts: a hit opens the theme, a miss shrugs, both in the theme's own notes
    'BOSSjisha':           [(0, 'drum', 'D2', .5), (0, 'metal', 'D5', .4), (0, 'lute', 'D4', .6),
                            (.14, 'metal', 'A5', .5), (.14, 'lute', 'A4', .7), (.30, 'mallet', 'D6', .4)],
    'guanqshengli':        [(0, 'lute', 'D4', .8), (0, 'bass', 'D3', .5), (.24, 'lute', 'A4', .9),
                            (.60, 'lute', 'G4', .6), (.72, 'lute', 'A4', .8), (.96, 'lute', 'B4', 1),
                            (.96, 'mallet', 'B5', .4), (.96, 'bass', 'G2', .6)],
    'guanqshibai':         [(0, 'lute', 'B4', .8), (.24, 'lute', 'A4', .7), (.48, 'lute', 'G4', .7),
                            (1.05, 'bass', 'A2', .8), (1.05, 'wood', 'E4', .3), (1.30, 'bass', 'D2', .9),
                            (1.30, 'wood', 'D4', .4)],
    'BOSSjinru':           [(0, 'drum', 'D2', 1), (0, 'bass', 'D2', .8), (0, 'cloth', 'D4', .5, .5),
                            (.36, 'drum', 'A2', .5), (.54, 'drum', 'D2', .9), (.54, 'lute', 'D4', .5),
                            (.54, 'lute', 'A4', .5), (.54, 'metal', 'D5', .12)],
    'JS_bigwin':           [(0, 'lute', 'D4', .7), (0, 'bass', 'D2', .7), (0, 'drum', 'D2', .6),
                            (.30, 'lute', 'A4', .9), (.30, 'mallet', 'D5', .5), (.75, 'lute', 'G4', .6),
                            (.90, 'lute', 'A4', .8), (1.20, 'lute', 'B4', .9), (1.20, 'mallet', 'G5', .5),
                            (1.20, 'bass', 'G2', .7), (1.20, 'drum', 'D2', .5), (1.50, 'lute', 'A4', .7),
                            (1.65, 'lute', 'B4', .7), (1.80, 'lute', 'D5', 1), (1.80, 'mallet', 'A5', .6),
                            (1.80, 'mallet', 'D5', .5), (1.80, 'bass', 'D2', .8), (1.80, 'metal', 'D6', .12),
                            (2.40, 'wood', 'A4', .3), (2.55, 'wood', 'D5', .4)],
    'Reward1':             [(.075 * i, 'wood', 'DEGABDEGABD'[i] + '44444555556'[i], .45 + .04 * i)
                            for i in range(11)] + [(.85, 'mallet', 'D5', .8), (.85, 'metal', 'D6', .2)],
    # chests
    'baoxiangfeiru':       [(0, 'cloth', 'D5', 1, .5), (.48, 'drum', 'D2', 1), (.48, 'wood', 'D4', .9),
                            (.50, 'latch', 'G5', .5), (.62, 'latch', 'D5', .3), (.66, 'wood', 'G4', .3)],
    'oneOpenChest':        [(0, 'latch', 'D6', .9), (.07, 'latch', 'A5', .6), (.10, 'cloth', 'G4', .6, .2),
                            (.16, 'wood', 'D4', .8), (.24, 'mallet', 'A4', .5), (.32, 'mallet', 'D5', .6),
                            (.40, 'metal', 'A5', .2)],
    'getGold':             [(.0, 'coin', 'D6', .7), (.05, 'coin', 'A5', .6), (.09, 'coin', 'E6', .8),
                            (.15, 'coin', 'B5', .6), (.20, 'coin', 'G6', .6), (.27, 'coin', 'D6', .7),
                            (.37, 'coin', 'A5', .5), (.50, 'coin', 'D6', .35), (.10, 'mallet', 'D5', .6)],
    'getWeapon':           [(0, 'latch', 'G5', .8), (.10, 'latch', 'D6', 1), (.10, 'wood', 'D4', .7),
                            (.16, 'lute', 'D4', .7), (.20, 'lute', 'A4', .7), (.24, 'lute', 'D5', .8),
                            (.24, 'metal', 'D5', .18)],
    # the rifle in the hand; steel is not in key, it is only near it
    'Rifle_Bolt':          [(0, 'latch', 760, .9), (.05, 'cloth', 1900, .5, .13), (.17, 'latch', 540, 1),
                            (.17, 'wood', 210, .35), (.31, 'cloth', 2300, .5, .12), (.42, 'latch', 640, 1),
                            (.50, 'latch', 880, .8), (.50, 'wood', 240, .4)],
    'Rifle_Reload':        [(0, 'latch', 900, .7), (.06, 'cloth', 1500, .6, .18), (.30, 'cloth', 900, .4, .22),
                            (.58, 'latch', 520, .6), (.66, 'latch', 430, 1), (.66, 'wood', 170, .6),
                            (.92, 'latch', 760, .9), (.96, 'cloth', 2100, .5, .13), (1.08, 'latch', 540, .9),
                            (1.24, 'cloth', 2300, .5, .11), (1.34, 'latch', 640, 1), (1.34, 'wood', 240, .4)],
    'taiqiwuqi':           [(0, 'cloth', 700, 1, .3), (.22, 'wood', 190, .5), (.24, 'latch', 620, .35)],
}


def interface(name):
    """One row of the table above, on a wooden desk."""
    events = INTERFACE[name]
    x = np.zeros(count(max(e[0] for e in events) + 3))
    for at, what, note, level, *seconds in events:
        f = hz(note)
        put(x, cloth(f, *seconds) if what == 'cloth' else PLAY[what](f), at, level)
    x += .3 * convolve(x, room(.35, 1)[0])[:len(x)]
    after = np.arange(len(x)) / SR - max(e[0] for e in events)
    return x * np.clip((1.7 - after) / 1.4, 0, 1) ** 1.5        # no long tails over a busy screen


def dice(name):
    """Two wooden dice thrown on a board: knocks come closer, weaken, and stop on D."""
    r, x = seeded(name), np.zeros(count(1.9))
    put(x, cloth(hz('A4'), .25), 0, .5)
    for start in (.18, .23):
        at, gap, level = start, .19, 1
        while gap > .016:
            put(x, wood(hz(r.choice(['D5', 'E5', 'G5', 'A5', 'B5']))), at, level * r.uniform(.6, 1))
            at, gap, level = at + gap * r.uniform(.7, 1.1), gap * .80, level * .86
    put(x, wood(hz('A4')), 1.20, .6)
    put(x, wood(hz('D5')), 1.34, .8)
    return x + .3 * convolve(x, room(.35, 1)[0])[:len(x)]


def searching(name):
    """Loop while a rival is looked for: a patient wooden clock over four beats."""
    x = np.zeros(4 * 31500)
    for eighth, note, level in zip(range(8), 'D5 A4 E5 A4 G5 A4 E5 B4'.split(), (1, .4, .6, .3, .8, .4, .5, .3)):
        put(x, wood(hz(note)), eighth * .3571, level, loop=True)
    put(x, cloth(hz('D5'), .5), 1.05, .2, loop=True)
    put(x, cloth(hz('A4'), .5), 2.45, .2, loop=True)
    return x + .35 * convolve(x, room(.6, 1)[0], loop=True)


# -------------------------------------------------------------------- rifles

# Six classes, light to heavy: pitch of the body in Hz, its weight, length of the
# blast's pressure wave in ms, brightness of the crack, level of the valley.
RIFLES = {
    'Rifle_Fire_1': (210, .8, 1.1, 1.10, .42),
    'Rifle_Fire_2': (185, .9, 1.3, 1.10, .46),
    'Rifle_Fire_3': (165, 1.0, 1.5, 1.05, .50),
    'Rifle_Fire_4': (150, 1.1, 1.8, 1.00, .54),
    'Rifle_Fire_5': (132, 1.2, 2.1, 1.00, .58),
    'Rifle_Fire_6': (115, 1.35, 2.6, .95, .64),
    'Rifle_Fire_Silenced': (175, .45, .8, .22, .16),
}


def shot(name):
    """Muzzle blast (pressure wave), crack (bright noise), body, push, then the valley."""
    pitch, weight, wave_ms, crack, echo = RIFLES[name]
    r, t = seeded(name), times(.8)
    n = len(t)
    s = t / (wave_ms / 1000)
    blast = (1 - s) * np.exp(-s)                    # pressure, then suction
    sink = TAU * np.cumsum(pitch * (1 + 1.3 * np.exp(-t / .012))) / SR
    x = 3.0 * blast
    x += crack * (.50 * noise(r, n, band(1500, 14000, 1)) * np.exp(-t / .009)
                  + .38 * noise(r, n, band(400, 5000, 1)) * np.exp(-t / .055))
    x += weight * (.34 * np.sin(sink) * np.exp(-t / .05) + .55 * noise(r, n, band(70, 420)) * np.exp(-t / .11))
    x = np.tanh(x * np.minimum(1, t / .0012)) * (.72 + .28 * np.exp(-t / .006))
    put(x, latch(700), .03, .05 if crack > .5 else .35)
    far = convolve(x, valley())[:count(3.4)]
    y = np.zeros(len(far))
    put(y, x, 0)
    y += echo * far
    return np.tanh(1.7 * y / np.abs(y).max())       # denser, as from a good loudspeaker


# ------------------------------------------------------------------- impacts


def ricochet(name):
    """Hard hit on iron or rock, then a short whine that sinks as it flies off."""
    r, t = seeded(name), times(.9)
    x = struck(1, [(q, a, d) for q, a, d in ((870, .5, .05), (1630, .7, .09), (2440, .6, .12),
                                            (3910, .5, .07), (6100, .3, .03))], .9)
    x += 1.2 * noise(r, len(t), band(900, 9000)) * np.exp(-t / .006) * np.minimum(1, t / .0008)
    f = curve([(0, 2900), (.15, 2500), (.9, 1150)], t) * (1 + .01 * drift(r, len(t), 60))
    whine = np.sin(TAU * np.cumsum(f) / SR) * (1 + .5 * np.sin(TAU * 47 * t))
    x += .22 * whine * curve([(0, 0), (.05, 0), (.12, 1), (.9, 0)], t) ** 1.5
    return distant(x, .35, 1.6)


def stone(name):
    """Dry crack, a low knock and a handful of crumbs."""
    r, t = seeded(name), times(.8)
    x = 1.3 * noise(r, len(t), band(700, 6000)) * np.exp(-t / .011) * np.minimum(1, t / .001)
    x += .9 * np.sin(TAU * 150 * t) * np.exp(-t / .03)
    for _ in range(26):
        at = .04 + r.exponential(.13)
        put(x, tap(r.integers(1000), 1800, 8000, .002, .02), at, .35 * np.exp(-at / .2) * r.random())
    return distant(x, .3, 1.4)


def thud(name):
    """A hit on prey: dull and short, nothing wet. The second is softer."""
    r, t = seeded(name), times(.35)
    low, soft = {'penxue1': (105, 1), 'penxue2': (88, .7)}[name]
    phase = TAU * np.cumsum(low * (1 + .8 * np.exp(-t / .012))) / SR
    x = .7 * np.sin(phase) * np.exp(-t / .045)
    x += .45 * np.sin(phase * 2.7) * np.exp(-t / .03)                           # for small loudspeakers
    x += .8 * soft * noise(r, len(t), band(260, 1700)) * np.exp(-t / .024)
    return distant(x * np.minimum(1, t / .002), .2, 1)


def step(name):
    """Boots on grass and gravel: heel, then sole."""
    r, x = seeded(name), np.zeros(count(.4))
    for at, level, top in ((0, 1, 900), (.07, .7, 3200)):
        t = times(.16)
        put(x, noise(r, len(t), band(120, top, 1)) * np.exp(-t / .03) * np.minimum(1, t / .006), at, level)
    for _ in range(14):
        put(x, tap(r.integers(1000), 2200, 7000, .002, .02), .02 + .14 * r.random(), .3 * r.random())
    return x


def distant(x, wet, seconds):
    """Leaves a sound where it is and lets the valley answer softly."""
    y = wet * convolve(x, valley())[:len(x) + count(seconds)]
    y *= np.minimum(1, np.arange(len(y))[::-1] / count(.7))
    put(y, x, 0)
    return y


# ------------------------------------------------------------------- animals
# A voice is a pulse train with harmonics, shaped by formants, plus breath.
# pitch in Hz and loud 0..1 as (share of the length, value); mouth: formants as
# (Hz, width, level); tilt: fall of the harmonics; rough: wandering pitch;
# breath: share of noise; beat: (Hz, depth) of a flutter in the throat.

ARC = [(0, 0), (.08, 1), (.6, .8), (1, 0)]
BARK = [(0, 0), (.06, 1), (.35, .6), (1, 0)]


def call(at, seconds, pitch, loud=ARC, mouth=((500, 300, 1),), tilt=1.0, rough=.01, breath=.1,
         beat=(0, 0), level=1.0):
    return locals()


DEER = ((750, 350, 1), (1600, 500, .8), (2900, 700, .4))
WOLF = ((480, 350, 1), (1050, 400, .45), (2400, 700, .12))
MOOSE = ((330, 160, 1), (760, 260, .6), (1500, 500, .2))
BOAR = ((420, 220, 1), (1000, 350, .7), (2100, 700, .35))
SQUEAL = ((1300, 700, 1), (2700, 900, .8), (4200, 1200, .4))
BEAR = ((380, 220, 1), (850, 350, .7), (1700, 700, .3))
BISON = ((240, 150, 1), (600, 250, .6), (1250, 500, .25))
DUCK = ((1150, 350, 1), (2350, 600, .8), (3600, 900, .3))
COON = ((900, 400, 1), (2000, 700, .7), (3600, 1000, .4))
FLUTE = ((3000, 3000, 1),)

ANIMALS = {
    # a hoarse bark, then a shorter one
    'Deer_01': [call(0, .34, [(0, 420), (.15, 640), (1, 330)], BARK, DEER, .6, .03, .45),
                call(.52, .24, [(0, 400), (.2, 540), (1, 300)], BARK, DEER, .7, .04, .5, level=.55)],
    # a howl that climbs, holds and sinks
    'Wolf_01': [call(0, 2.5, [(0, 330), (.12, 470), (.3, 640), (.62, 610), (.85, 470), (1, 350)],
                     [(0, 0), (.12, .7), (.35, 1), (.7, .8), (1, 0)], WOLF, 1.1, .007, .05, (5.2, .10))],
    'Moose_M_01': [call(0, 1.25, [(0, 128), (.3, 172), (.7, 160), (1, 104)], ARC, MOOSE, .7, .03, .16, (23, .25))],
    'WildBoar_M_01': [call(0, .24, [(0, 96), (1, 70)], BARK, BOAR, .3, .12, .8, (43, .6)),
                      call(.31, .17, [(0, 104), (1, 80)], BARK, BOAR, .3, .12, .8, (47, .6), .7),
                      call(.52, .55, [(0, 620), (.25, 980), (1, 540)], ARC, SQUEAL, .6, .05, .3, (38, .4), .6)],
    'WildBoar_Y_01': [call(0, .26, [(0, 900), (.4, 1350), (1, 1050)], BARK, SQUEAL, .7, .03, .2, (29, .3)),
                      call(.33, .42, [(0, 1050), (.3, 1480), (1, 760)], ARC, SQUEAL, .7, .03, .2, (29, .3), .9)],
    # two huffs, then a low grumble
    'Bear_01': [call(0, .30, [(0, 110), (1, 85)], BARK, BEAR, .4, .08, 1.6),
                call(.40, .30, [(0, 105), (1, 80)], BARK, BEAR, .4, .08, 1.5, level=.8),
                call(.82, 1.10, [(0, 95), (.3, 128), (1, 70)], ARC, BEAR, .5, .09, .5, (52, .65), .9)],
    'Mallard_01': [call(.0, .20, [(0, 250), (.3, 285), (1, 225)], BARK, DUCK, .15, .015, .12, level=1),
                   call(.27, .17, [(0, 245), (.3, 270), (1, 215)], BARK, DUCK, .15, .015, .12, level=.85),
                   call(.50, .15, [(0, 235), (.3, 255), (1, 205)], BARK, DUCK, .2, .015, .12, level=.65),
                   call(.71, .13, [(0, 225), (.3, 240), (1, 195)], BARK, DUCK, .2, .015, .12, level=.4)],
    'Buffalo_01': [call(0, 1.5, [(0, 62), (.25, 96), (.65, 88), (1, 54)], ARC, BISON, .4, .05, .4, (19, .4))],
    # a nasal whistle, sharp and falling
    'Chamois_M_01': [call(0, .42, [(0, 2300), (.12, 3000), (1, 2050)], BARK, FLUTE, 1.8, .008, .35),
                     call(.62, .30, [(0, 2200), (.12, 2750), (1, 1950)], BARK, FLUTE, 1.8, .008, .4, level=.5)],
    # thin piping that runs up, then tumbles down
    'BaldEagle_01': [call(at, d, [(0, f * .86), (.35, f), (1, f * .78)], BARK, FLUTE, 1.5, .01, .08, level=g)
                     for at, d, f, g in ((0, .16, 2500, .6), (.20, .15, 2750, .7), (.40, .20, 3350, 1),
                                         (.63, .12, 3150, .9), (.77, .11, 2980, .8), (.90, .10, 2800, .7),
                                         (1.02, .10, 2600, .6), (1.14, .12, 2350, .45))],
    # chitter: two runs of quick small yaps, each slower towards its end
    'Raccoon_01': [call(start + .046 * i + .0016 * i * i, .04 + .006 * (i % 3), [(0, high * .76), (.4, high * (1 + .06 * (i % 4))),
                                                                                 (1, high * .68)],
                        BARK, COON, .6, .05, .4, level=level * (1 - .045 * i))
                   for start, yaps, high, level in ((0, 10, 860, 1), (.78, 6, 760, .75)) for i in range(yaps)],
}
ANIMALS['Death_Deer'] = ANIMALS['Deer_01'][:1]
ANIMALS['Death_Wolf'] = [call(0, 1.5, [(0, 420), (.2, 590), (.5, 540), (1, 310)], ARC, WOLF, 1, .01, .08, (5.6, .1))]
ANIMALS['Death_Beer'] = [dict(ANIMALS['Bear_01'][2], at=0)]


def voice(r, at, seconds, pitch, loud, mouth, tilt, rough, breath, beat, level):
    t = times(seconds)
    n, share = len(t), t / seconds
    soft = min(.15, seconds / 8)
    f0 = curve(pitch, share, soft) * (1 + rough * drift(r, n, 45))
    phase = TAU * np.cumsum(f0) / SR
    loud = np.clip(np.minimum(curve(loud, share, soft), np.minimum(t, seconds - t) / .004), 0, 1)
    opening = .84 + .2 * loud                       # a wider mouth lifts the formants

    def throat(f, size=1):
        return .02 + sum(g / (1 + ((f / size - c) / (w / 2)) ** 2) for c, w, g in mouth)

    tone = np.zeros(n)
    for k in range(1, 2 + min(70, int(10000 / f0.min()))):
        tone += k ** -tilt * throat(k * f0, opening) * np.clip(5 - k * f0 / 3000, 0, 1) * np.sin(k * phase + k * k * .37)
    air = noise(r, n, lambda f: throat(f) * band(120, 9000)(f)) * (.6 + .4 * np.cos(phase))
    x = tone / tone.std() + breath * air
    x *= 1 - beat[1] * (.5 + .5 * np.sin(TAU * beat[0] * t * (1 + .05 * drift(r, n, 8))))
    return level * x * loud


def animal(name):
    r, calls = seeded(name), ANIMALS[name]
    end = max(c['at'] + c['seconds'] for c in calls)
    x = np.zeros(count(end))
    for c in calls:
        put(x, voice(r, **c), c['at'])
    return distant(x, .22, 1.3)


# ------------------------------------------------------------------ ambience

AMBIENCE_SECONDS = 36
# Per time of day: level of wind, leaves, stream, crickets; then who sings
# (singer, seconds at which it starts, level, place left to right).
AMBIENCE = {
    'Valley_Day': (.6, .12, .9, 0, [
        ('finch', (2.1, 12.4, 25.3), .55, -.6), ('tit', (5.6, 8.9, 20.2, 30.6), .40, .5),
        ('warbler', (15.8, 33.0), .35, .2), ('cuckoo', (17.6, 19.1, 20.6), .42, -.2)]),
    'Valley_Dusk': (.55, .08, .9, .10, [
        ('thrush', (1.2, 7.9, 16.3, 26.8), .60, .4), ('finch', (12.2,), .20, -.7),
        ('tit', (22.5,), .20, .7)]),
    'Valley_Night': (.55, .05, .9, .30, [('owl', (6.0, 23.5), .85, -.4), ('owl2', (11.5,), .35, .6)]),
}
# (start, length, first Hz, last Hz, level)
SINGERS = {
    'finch': [(.11 * i, .07, 5200 - 260 * i, 3900 - 210 * i, .5 + .05 * i) for i in range(9)]
             + [(1.03, .10, 2700, 4300, 1), (1.15, .16, 4100, 2500, .9)],
    'tit': [(.34 * i + .17 * j, .13, 4700 - 1100 * j, 4600 - 1100 * j, 1 - .2 * j)
            for i in range(4) for j in range(2)],
    'warbler': [(.13 * i, .11, 5600 - 240 * i, 4300 - 200 * i, .4 + .6 * np.sin(np.pi * (i + 1) / 13))
                for i in range(12)],
    'cuckoo': [(0, .20, 590, 587, 1), (.36, .30, 496, 492, .9)],
    'thrush': [(0, .22, 1980, 2050, .8), (.26, .16, 2500, 2350, 1), (.46, .34, 1850, 1760, .9),
               (.95, .12, 2950, 2300, .6), (1.10, .28, 2100, 2640, .9), (1.45, .07, 4200, 5200, .3),
               (1.55, .07, 4300, 5000, .3)],
    'owl': [(0, .75, 760, 735, 1), (2.6, .14, 720, 745, .4), (2.85, .12, 740, 750, .5), (3.02, .12, 745, 750, .6),
            (3.19, 1.0, 790, 730, 1)],
    'owl2': [(0, .12, 1250, 1700, .8), (.14, .22, 1700, 1350, 1)],
}


def song(name):
    notes = SINGERS[name]
    x = np.zeros(count(max(at + d for at, d, *_ in notes) + .05))
    for at, d, first, last, level in notes:
        t = times(d)
        f = first + (last - first) * t / d
        phase = TAU * np.cumsum(f) / SR
        put(x, (np.sin(phase) + .07 * np.sin(2 * phase)) * np.sin(np.pi * (t / d) ** .8) ** 1.3, at, level)
    return x


def ambience(name):
    """Wind in gusts, leaves that follow it, a stream of bubbles, and whoever is awake."""
    wind, leaves, stream, crickets, singers = AMBIENCE[name]
    r, n = seeded(name), count(AMBIENCE_SECONDS)
    t = np.arange(n) / SR
    x = np.zeros((2, n))
    gust = np.clip(.55 + .45 * drift(r, n, .16) + .12 * drift(r, n, .9), .12, 1.5)
    for side in (0, 1):
        sway = gust * (1 + .15 * drift(r, n, .4))
        x[side] += wind * sway * (noise(r, n, band(90, 300, 1.5)) + .4 * sway * noise(r, n, band(300, 850)))
        x[side] += leaves * sway ** 2 * noise(r, n, band(1500, 4200)) * (1 + .3 * drift(r, n, 9))
        x[side] += .16 * stream * noise(r, n, band(450, 2400, 1.5)) * (1 + .2 * drift(r, n, 3))
    bubbles = []                                   # each rings up as it nears the surface
    for f in np.exp(r.normal(np.log(820), .42, 160)):
        b = times(.05 * (800 / f) ** .5)
        bubbles.append(np.sin(TAU * f * (b + 4 * b * b)) * np.exp(-b * f / 11) * np.minimum(1, b / .001))
    for at in r.uniform(0, AMBIENCE_SECONDS, 70 * AMBIENCE_SECONDS):
        put(x, bubbles[r.integers(160)], at, .5 * stream * r.random() ** 2, r.uniform(-.2, .8), loop=True)
    for f, rate, place in ((3650, 2.0, -.7), (4080, 2.5, .3), (4420, 1.75, .8)) if crickets else ():
        chirp = np.zeros(count(.12))
        for i in range(3):
            p = times(.019)
            put(chirp, np.sin(TAU * f * p) * np.sin(np.pi * p / .019) ** 2, .034 * i, .7 + .15 * i)
        for i in range(int(AMBIENCE_SECONDS * rate)):
            if np.sin(i / 9 + f) > -.75:           # now and then it rests
                put(x, chirp, i / rate + r.normal(0, .012), crickets * r.uniform(.7, 1), place, loop=True)
    birds = np.zeros((2, n))
    for who, starts, level, place in singers:
        for at in starts:
            put(birds, song(who), at, level * r.uniform(.8, 1), place, loop=True)
    return x + birds + .9 * convolve(birds, np.stack([valley(), np.roll(valley(), 700)]), loop=True)


# ------------------------------------------------------------------- tension


def heartbeat(name):
    """Loop while the scope is open: eight calm heartbeats, two breaths, one long string note."""
    r, beats, beat = seeded(name), 8, 1.08
    n = count(beats * beat)
    t, x = np.arange(n) / SR, np.zeros(n)
    for i in range(beats):
        for at, f, level in ((0, 58, 1), (.31, 72, .62)):
            b = times(.3)
            thump = np.sin(TAU * np.cumsum(f * (1 + .7 * np.exp(-b / .02))) / SR) * np.exp(-b / .06)
            thump += .4 * np.sin(TAU * f * 2.6 * b) * np.exp(-b / .035)
            thump += .2 * np.sin(TAU * f * 5.2 * b) * np.exp(-b / .018)          # for small loudspeakers
            put(x, thump * np.minimum(1, b / .006), .25 + i * beat + at + r.normal(0, .006), level, loop=True)
    for start, length, low, high, level in ((.3, 1.5, 900, 3600, .10), (2.1, 2.0, 350, 1500, .13)):
        for half in (0, beats * beat / 2):
            b = times(length)
            puff = noise(r, len(b), band(low, high)) * np.sin(np.pi * (b / length) ** .7) ** 2
            put(x, puff, start + half, level, loop=True)
    for f, level in ((146.83, .045), (220, .03), (293.66, .012)):      # whole cycles in the loop
        f = round(f * n / SR) * SR / n
        x += level * np.sin(TAU * f * t) * (1 + .5 * np.sin(TAU * t * SR / n))
    return x


# --------------------------------------------------------------------- music
# D dorian. A bar has four beats and is written as note, length, note, length;
# "-" rests. Bars end with "|".

THEME = """
    D4 1    A4 1.5  G4 .5  A4 1  |  B4 1.5  A4 .5  G4 1  - 1  |
    F4 1    A4 1.5  G4 .5  F4 1  |  E4 1.5  F4 .5  G4 1  - 1  |
    A4 1    C5 1.5  B4 .5  A4 1  |  B4 1    D5 2          - 1  |
    C5 .5   B4 .5   A4 1   G4 1   E4 1  |  D4 2.5  - 1.5  |"""
THEME_AGAIN = """
    D4 1    A4 1.5  G4 .5  A4 1  |  B4 1  C5 .25  B4 .25  A4 .5  G4 1  - 1  |
    F4 1    A4 1.5  G4 .5  F4 1  |  E4 1.5  F4 .5  G4 1  - 1  |
    A4 1    C5 1.5  B4 .5  A4 1  |  B4 1    D5 1.5  E5 .5  D5 1  |
    C5 .5   B4 .5   A4 1   G4 1   E4 1  |  D4 2.5  - 1.5  |"""
SHRUG = "- 4 | - 4 | - 4 | - 4 | - 4 | - 4 | - 4 | - 2.5  A2 .5  D2 1 |"       # the joke: late, low, dry
SECOND_VOICE = """
    D5 4  |  D5 2  B4 2  |  D5 2  C5 2  |  C5 3  - 1  |
    F5 2  E5 2  |  D5 2  G5 2  |  E5 2  C5 2  |  D5 3  - 1  |"""
MIDDLE = """
    C5 2    A4 1    C5 1   |  G4 3  - 1  |  B4 2  G4 1  B4 1  |  A4 3  - 1  |
    A4 1    C5 1    D5 1.5  C5 .5  |  E5 2  D5 1  C5 1  |
    B4 1.5  A4 .5   G4 1   B4 1  |  A4 3  - 1  |"""
ANSWER = """
    - 4  |  - 1  E4 .5  G4 .5  C5 1  - 1  |  - 4  |  - 1  F4 .5  A4 .5  D5 1  - 1  |
    - 4  |  - 4  |  - 4  |  - 1  D4 .5  E4 .5  A4 1  - 1  |"""
HELD_THEME = """
    A3 4  |  B3 4  |  A3 4  |  G3 4  |  A3 4  |  B3 2  D4 2  |  C4 4  |  A3 3  - 1  |"""
HELD_MIDDLE = """
    A3 4  |  G3 4  |  G3 2  B3 2  |  A3 4  |  C4 4  |  C4 2  E4 2  |  D4 2  B3 2  |  A3 4  |"""
BELL = "A4 1.5 D5 .5 E5 2 | - 1 B4 1 D5 2 | A4 1.5 D5 .5 E5 2 | - 1 G4 1 D5 2 |"

THEME_CHORDS = 'Dm G Dm C F G Am Dm'
MIDDLE_CHORDS = 'F C G Dm F C G Asus'
CHORDS = {  # bass note, its fifth, then the upper notes
    'Dm': 'D2 A2 D3 A3 F4', 'G': 'G2 D3 G3 B3 D4', 'C': 'C2 G2 G3 C4 E4', 'F': 'F2 C3 F3 A3 C4',
    'Am': 'A2 E2 A3 C4 E4', 'Asus': 'A2 E2 A3 D4 E4', 'D5': 'D2 A2 D3 A3 D4'}
PATTERNS = {  # beat, place in the chord, loudness
    'low':    [(0, 0, 1)],
    'walk':   [(0, 0, 1), (2, 1, .7), (3.5, 1, .4)],
    'rolled': [(0, 2, .9), (.5, 3, .6), (1, 4, .8), (1.5, 3, .5), (2, 2, .7), (2.5, 3, .6), (3, 4, .8), (3.5, 3, .5)],
    'sparse': [(1, 2, .7), (1.5, 3, .6), (2, 4, .8)],
}
RHYTHMS = {  # one sign a half beat, loudness 1 to 9
    'heel':  ('drum', 'D2', '7.......'),
    'walk':  ('drum', 'D2', '7....4..'),
    'brush': ('brush', 3400, '..5...6.'),
    'tok':   ('wood', 'A4', '.......4'),
    'clock': ('wood', 'D5', '3...2...'),
    'wait':  ('drum', 'D2', '8.......' + '.' * 8 + '......3.' + '5.......'),
    'far':   ('drum', 'A2', '.' * 8 + '....4..3' + '.' * 8 + '.' * 8),
    'leaf':  ('brush', 2600, '.' * 4 + '3...' + '.' * 4 + '4.3.'),
    'knock': ('wood', 'D4', '.' * 24 + '.....5.3'),
}

# 84 beats a minute, 40 bars, 114 s. A beat is given in samples, so bars fall on whole ones.
# part: (first bar, bars, instrument, notes | chords + pattern | rhythm, level, place)
MENU = dict(
    beat=31500, bars=40, swing=.06, loose=.007, room=(2.2, .8), wet=.42, air=1.0,
    drone=(('D2', .6), ('A2', .5), ('D3', .35)),
    parts=[
        (0, 4, 'mallet', BELL, .22, .35), (0, 4, 'bass', ('D5 G D5 C', 'low'), .45, 0),
        (4, 8, 'lute', THEME, .74, -.15), (4, 8, 'bass', (THEME_CHORDS, 'low'), .5, 0),
        (4, 8, 'guitar', (THEME_CHORDS, 'sparse'), .22, .4), (4, 8, 'bass', SHRUG, .55, 0),
        (12, 8, 'lute', THEME_AGAIN, .74, -.15), (12, 8, 'bass', (THEME_CHORDS, 'walk'), .5, 0),
        (12, 8, 'guitar', (THEME_CHORDS, 'rolled'), .24, .4), (12, 8, 'brush', .14, .2), (12, 8, 'tok', .3, -.5),
        (12, 8, 'bass', SHRUG, .55, 0),
        (20, 8, 'mallet', MIDDLE, .27, .15), (20, 8, 'lute', ANSWER, .38, -.4),
        (20, 8, 'bass', (MIDDLE_CHORDS, 'walk'), .5, 0), (20, 8, 'guitar', (MIDDLE_CHORDS, 'rolled'), .26, .45),
        (20, 8, 'fiddle', HELD_MIDDLE, .17, -.25), (20, 8, 'heel', .35, 0), (20, 8, 'brush', .14, .2),
        (28, 8, 'lute', THEME_AGAIN, .74, -.15), (28, 8, 'mallet', SECOND_VOICE, .17, .35),
        (28, 8, 'bass', (THEME_CHORDS, 'walk'), .52, 0), (28, 8, 'guitar', (THEME_CHORDS, 'rolled'), .24, .45),
        (28, 8, 'fiddle', HELD_THEME, .15, -.3),
        (28, 8, 'walk', .35, 0), (28, 8, 'brush', .14, .2), (28, 8, 'tok', .3, -.5), (28, 8, 'bass', SHRUG, .6, 0),
        (36, 4, 'mallet', BELL, .20, .35), (36, 4, 'bass', ('D5 G D5 Asus', 'low'), .45, 0),
        (36, 4, 'guitar', ('D5 G D5 Asus', 'sparse'), .2, .4),
    ])

# The same theme, taken apart, with long waits.
CALL_1 = "- 4 | - 4 | D4 2  A4 2 | - 4 | - 4 | - 4 | B4 1.5  A4 .5  G4 2 | - 4 |"
CALL_2 = "- 4 | - 4 | D4 1  A4 1.5  G4 .5  A4 1 | B4 3 - 1 | - 4 | - 4 | F4 1  A4 1.5  G4 .5  F4 1 | E4 3 - 1 |"
CALL_3 = "- 4 | A4 1  C5 1.5  B4 .5  A4 1 | B4 1  D5 3 | - 4 | - 4 | C5 .5  B4 .5  A4 1  G4 1  E4 1 | D4 4 | - 4 |"
FAR_LINE = "- 4 | - 4 | - 4 | - 4 | A4 4 | - 4 | - 4 | D4 2 E4 2 |"
ECHO = "- 4 | - 4 | - 4 | - 1 D5 1 A5 2 | - 4 | - 4 | - 4 | - 2 D5 2 |"
LOW_1 = "D2 4 | - 4 | - 2.5 A2 .5 D2 1 | - 4 | D2 4 | - 4 | G2 3 A2 1 | D2 4 |"
LOW_2 = "D2 3 D2 1 | - 4 | D2 3 A2 1 | G2 4 | D2 3 D2 1 | - 4 | F2 3 G2 1 | C2 3 C3 1 |"
LOW_3 = "D2 3 D2 1 | F2 4 | G2 3 D3 1 | G2 4 | A2 3 A2 1 | A2 4 | - 2.5 A2 .5 D2 1 | - 4 |"

# 63 beats a minute, 24 bars, 91 s.
HUNT = dict(
    beat=42000, bars=24, swing=.03, loose=.012, room=(3.4, .6), wet=.70, air=1.6,
    drone=(('D2', .55), ('A2', .45), ('D3', .25), ('A3', .1)),
    parts=[
        (0, 24, 'wait', .62, 0), (0, 24, 'far', .55, .3), (0, 24, 'leaf', .18, -.4), (4, 20, 'clock', .28, .5),
        (0, 24, 'knock', .40, -.5),
        (0, 8, 'bass', LOW_1, .7, 0), (8, 8, 'bass', LOW_2, .7, 0), (16, 8, 'bass', LOW_3, .7, 0),
        (0, 8, 'mallet', CALL_1, .27, .2), (8, 8, 'lute', CALL_2, .65, -.2), (8, 8, 'mallet', ECHO, .16, .5),
        (16, 8, 'mallet', CALL_3, .27, .2), (16, 8, 'lute', ECHO, .22, -.4),
        (0, 24, 'fiddle', FAR_LINE * 3, .07, -.5),
    ])


def notes(score, bars):
    """(beat, instrument's note, beats, loudness) of a melody, chord pattern or rhythm."""
    if isinstance(score, tuple):
        names, pattern = score
        for bar in range(bars):
            chord = CHORDS[names.split()[bar % len(names.split())]].split()
            for beat, place, loud in PATTERNS[pattern]:
                yield 4 * bar + beat, chord[place], 4 - beat, loud      # silent when the chord changes
        return
    for bar, text in enumerate(score.strip().strip('|').split('|')):
        words, beat = text.split(), 0.0
        for note, length in zip(words[::2], map(float, words[1::2])):
            if note != '-':
                yield 4 * bar + beat, note, length, 1 if beat == 0 else .88 if length > .5 else .74
            beat += length
        assert beat == 4, 'bar %d of a melody lasts %g beats' % (bar + 1, beat)


def drone(n, voices):
    """Held strings: few harmonics that come and go, each with whole cycles in the loop."""
    t, x = np.arange(n) / SR, np.zeros((2, n))
    r = seeded('drone')
    for note, level in voices:
        for k in range(1, 8):
            for side in (0, 1):
                f = round((hz(note) * k + r.uniform(-.25, .25)) * n / SR) * SR / n
                swell = 1 + .6 * np.sin(TAU * (r.integers(4, 14) * t * SR / n + r.random()))
                x[side] += level * k ** -1.35 * swell * np.sin(TAU * (f * t + r.random()))
    return x


def music(name):
    piece = {'UI_BGM': MENU, 'BGM_Battle2': HUNT}[name]
    r, beat = seeded(name), piece['beat'] / SR
    n = piece['bars'] * 4 * piece['beat']
    dry = np.zeros((2, n))

    def play(instrument, at, note, beats, loud, level, place):
        late = piece['swing'] * (at % 1 == .5) * beat + r.normal(0, piece['loose'])
        if not isinstance(note, str):                            # no two strokes of a brush are alike
            note *= r.choice((.9, .97, 1.04, 1.1))
        x = PLAY[instrument](hz(note))
        held = count(beats * beat + .04)
        release = {'lute': .3, 'guitar': .2, 'bass': .15, 'fiddle': .4}.get(instrument)
        if release and held < len(x):                            # the hand leaves the string
            x = x[:held + count(release)].copy()
            x[held:] *= np.linspace(1, 0, len(x) - held) ** 2
        put(dry, x, at * beat + late, loud * level * r.uniform(.86, 1.06), place, loop=True)

    for first, bars, instrument, *rest in piece['parts']:
        if instrument in RHYTHMS and len(rest) == 2:
            what, note, signs = RHYTHMS[instrument]
            for half in range(bars * 8):
                sign = signs[half % len(signs)]
                if sign != '.':
                    play(what, first * 4 + half / 2, note, 2, int(sign) / 9, *rest)
        else:
            score, level, place = rest
            for at, note, beats, loud in notes(score, bars):
                play(instrument, first * 4 + at, note, beats, loud, level, place)
    wet = convolve(dry, room(*piece['room']), loop=True)
    x = dry + piece['wet'] * wet + .04 * drone(n, piece['drone'])
    brighter = lambda f: 1 + piece['air'] * f * f / (f * f + 1100 ** 2)
    return filtered(x, lambda f: brighter(f) * (1 - .3 / (1 + (f / 110) ** 4)), loop=True)


# --------------------------------------------------------------------- clips

# kind: (peak in dBFS or None, loudness in LUFS or None, loop, Vorbis quality)
# Loops are measured as a whole, an animal's call by its loudest 0.4 seconds.
KINDS = {
    'interface': (-12, None, False, 4), 'interface loop': (-16, None, True, 4), 'steel': (-10, None, False, 4),
    'shot': (-3, None, False, 7), 'impact': (-8, None, False, 4), 'animal': (None, -18, False, 5),
    'ambience': (None, -28, True, 3), 'tension': (None, -30, True, 4), 'music': (None, -20, True, 4),
}
CLIPS = {name: (interface, 'interface') for name in INTERFACE}
CLIPS.update({name: (interface, 'steel') for name in ('Rifle_Bolt', 'Rifle_Reload', 'taiqiwuqi')})
CLIPS.update({'touzi': (dice, 'interface'), 'matching1': (searching, 'interface loop')})
CLIPS.update({name: (shot, 'shot') for name in RIFLES})
CLIPS.update({'zidan_Iron': (ricochet, 'impact'), 'zidan_Concrete': (stone, 'impact'),
              'penxue1': (thud, 'impact'), 'penxue2': (thud, 'impact')})
CLIPS.update({'Play_move_%d' % i: (step, 'interface') for i in (1, 2, 3)})
CLIPS.update({name: (animal, 'animal') for name in ANIMALS})
CLIPS.update({name: (ambience, 'ambience') for name in AMBIENCE})
CLIPS.update({'Player_Injured': (heartbeat, 'tension'), 'UI_BGM': (music, 'music'), 'BGM_Battle2': (music, 'music')})


def loudness(x, whole=True):
    """Loudness in LUFS (ITU-R BS.1770): integrated with gates, or the loudest 0.4 seconds."""
    x = np.atleast_2d(x)
    z = np.exp(-1j * TAU * np.fft.rfftfreq(x.shape[1], 1 / SR) / SR)
    k, q, high = np.tan(np.pi * 1681.97445 / SR), .70717524, 10 ** (3.99984385 / 20)
    mid = high ** .499666774
    shelf = (high + mid * k / q + k * k + 2 * (k * k - high) * z + (high - mid * k / q + k * k) * z * z) \
        / (1 + k / q + k * k + 2 * (k * k - 1) * z + (1 - k / q + k * k) * z * z)
    k, q = np.tan(np.pi * 38.1354709 / SR), .50032704
    cut = (1 - 2 * z + z * z) / (1 + 2 * (k * k - 1) / (1 + k / q + k * k) * z
                                 + (1 - k / q + k * k) / (1 + k / q + k * k) * z * z)
    power = (np.fft.irfft(np.fft.rfft(x) * shelf * cut, x.shape[1]) ** 2).sum(0)
    total = np.concatenate([[0], np.cumsum(power)])
    starts = np.arange(0, max(1, x.shape[1] - SR * 2 // 5), SR // 10)
    blocks = (total[np.minimum(starts + SR * 2 // 5, x.shape[1])] - total[starts]) / (SR * 2 / 5)
    if not whole:
        return -.691 + 10 * np.log10(blocks.max())
    blocks = blocks[blocks > 10 ** ((-70 + .691) / 10)]
    blocks = blocks[blocks > blocks.mean() / 10]
    return -.691 + 10 * np.log10(blocks.mean())


def finish(x, kind):
    """Takes out rumble and DC, cuts the silence, rounds the edges, sets the level."""
    peak, target, loop, _ = KINDS[kind]
    x = filtered(x, band(32, 1e9, 3), loop)
    if loop:                                        # start a little before the beat, near zero
        size = np.abs(np.atleast_2d(x)).sum(0)[-SR // 20:]
        x = np.roll(x, len(size) - int((size[1:] + np.abs(np.diff(size))).argmin()) - 1, -1)
    else:
        x = x[:np.flatnonzero(np.abs(x) > np.abs(x).max() * 10 ** (-54 / 20))[-1] + 1]
        start, tail = count(.002), min(len(x) // 4, count(.06))
        x[:start] *= np.linspace(0, 1, start)
        x[-tail:] *= np.cos(np.linspace(0, np.pi / 2, tail)) ** 2
    if target is None:
        return x * 10 ** (peak / 20) / np.abs(x).max()
    x = x * 10 ** ((target - loudness(x, loop)) / 20)
    over = np.abs(x) > .6                           # rare peaks bend instead of clipping
    return np.where(over, np.sign(x) * (.6 + .3 * np.tanh((np.abs(x) - .6) / .3)), x)


def render(name):
    make, kind = CLIPS[name]
    x = np.atleast_2d(finish(make(name), kind))
    path = os.path.join(FOLDER, name)
    with wave.open(path + '.wav', 'wb') as f:
        f.setnchannels(len(x))
        f.setsampwidth(2)
        f.setframerate(SR)
        f.writeframes((x.T * 32767).round().astype('<i2').tobytes())
    subprocess.run(['oggenc', '-Q', '-q', str(KINDS[kind][3]), '-s', '1', '-o', path + '.ogg', path + '.wav'], check=True)
    os.remove(path + '.wav')
    return '%-22s %-14s %7.2f s  peak %6.1f dBFS  %6.1f LUFS' % (
        name, kind, x.shape[1] / SR, 20 * np.log10(np.abs(x).max()), loudness(x))


def main():
    wanted = sys.argv[1:] or list(CLIPS)
    unknown = [name for name in wanted if name not in CLIPS]
    if unknown:
        sys.exit('no such clip: ' + ', '.join(unknown))
    os.makedirs(FOLDER, exist_ok=True)
    wanted.sort(key=lambda name: CLIPS[name][1] not in ('music', 'ambience'))     # the long ones first
    with ProcessPoolExecutor(WORKERS) as pool:
        for line in pool.map(render, wanted):
            print(line, flush=True)


if __name__ == '__main__':
    main()
