#!/usr/bin/python3
"""Renders the sounds of Pellory Vale into the package's folder "Audio".

    make_sounds.py [NAME ...]              all clips, or only the named ones

Needs numpy and oggenc (vorbis-tools). Each clip's random seed comes from its name, so its file is always the
same, whether it is rendered alone or with others.

Order of the file: tools, spaces, instruments, interface, rifles, impacts, animals, ambience, tension, music,
and last the list of clips.
"""
import os
import subprocess
import sys
import wave
import zlib
from concurrent.futures import ProcessPoolExecutor
from functools import lru_cache

import numpy as np

SAMPLE_RATE = 44100
TAU = 2 * np.pi
WORKERS = 3
AUDIO_FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', 'package', 'Audio')

# --------------------------------------------------------------------- tools


def hz(note):
    """Returns the frequency of a note such as D4 or Bb3. Numbers are returned unchanged."""
    if not isinstance(note, str):
        return float(note)
    semitone = {'C': -9, 'D': -7, 'E': -5, 'F': -4, 'G': -2, 'A': 0, 'B': 2}[note[0]]
    semitone += note.count('#') - note.count('b')
    return 440 * 2 ** (semitone / 12 + int(note[-1]) - 4)


def seeded_rng(name):
    """Returns a random generator that only depends on the name."""
    return np.random.default_rng(zlib.crc32(name.encode()))


def sample_count(seconds):
    """Returns the number of samples for a duration."""
    return int(round(seconds * SAMPLE_RATE))


def sample_times(seconds):
    return np.arange(sample_count(seconds)) / SAMPLE_RATE


def curve(points, t, rounding=0.02):
    """Returns a line through the points (time, value), with its corners rounded over `rounding` seconds."""
    values = np.interp(t, *zip(*points))
    window = np.hanning(max(3, sample_count(rounding)))
    padding = len(window) // 2
    return np.convolve(np.pad(values, padding, mode='edge'), window / window.sum(), 'same')[padding:padding + len(t)]


def band_gain(low, high, steepness=2):
    """Returns the gain curve of a band pass. steepness: 1 = 6 dB per octave."""
    return lambda f: (1 + (low / np.maximum(f, 1)) ** (2 * steepness)) ** -.5 \
        * (1 + (f / high) ** (2 * steepness)) ** -.5


def filter_signal(signal, gain, is_loop=False):
    """Returns the signal with its spectrum multiplied by gain(f). A loop still loops without a click."""
    size = signal.shape[-1]
    fft_size = size if is_loop else size + SAMPLE_RATE // 4
    f = np.fft.rfftfreq(fft_size, 1 / SAMPLE_RATE)
    return np.fft.irfft(np.fft.rfft(signal, fft_size) * gain(f), fft_size)[..., :size]


def noise(rng, size, gain):
    """Returns noise with the given spectrum and an RMS of 1. It is periodic, so it can be looped."""
    frequencies = np.fft.rfftfreq(size, 1 / SAMPLE_RATE)
    spectrum = gain(frequencies) * np.exp(1j * TAU * rng.random(len(frequencies)))
    spectrum[0] = 0
    signal = np.fft.irfft(spectrum, size)
    return signal / signal.std()


def grains(rng, size, rate, gain):
    """Returns noise made of single clicks, `rate` per second, many weak and few strong, for
    gravel, leaves and water."""
    signal = np.zeros(size)
    click_indices = rng.integers(0, size, max(1, int(rate * size / SAMPLE_RATE)))
    np.add.at(signal, click_indices, rng.standard_normal(len(click_indices)) * rng.random(len(click_indices)))
    signal = filter_signal(signal, gain, is_loop=True)
    return signal / signal.std()


def drift(rng, size, max_rate):
    """Returns slow random movement, about -1 to 1, with changes up to `max_rate` Hz. It is periodic, so it can
    be looped."""
    coarse_length = min(size, max(32, int(16 * max_rate * size / SAMPLE_RATE)))
    frequencies = np.arange(coarse_length // 2 + 1) * SAMPLE_RATE / size
    spectrum = np.exp(-(frequencies / max_rate) ** 2 + 1j * TAU * rng.random(len(frequencies)))
    spectrum[0] = 0
    values = np.fft.irfft(spectrum, coarse_length)
    return np.interp(np.arange(size) * (coarse_length / size), np.arange(coarse_length + 1), np.append(values, values[0])) / (2 * values.std())


def compress(signal, drive):
    """Compresses the peaks, as a recorder does. drive: the level of the loudest 30 ms."""
    power = np.diff(np.cumsum(signal ** 2)[::sample_count(.03)]) / sample_count(.03)
    return np.tanh(signal * drive / np.sqrt(power.max()))


def convolve(signal, impulse_response, is_loop=False):
    """Returns the signal with the reverb of an impulse response. In a loop, the reverb of the end continues at
    the start."""
    fft_size = signal.shape[-1] if is_loop else signal.shape[-1] + impulse_response.shape[-1] - 1
    fft_size = fft_size if is_loop else 1 << (fft_size - 1).bit_length()
    return np.fft.irfft(np.fft.rfft(signal, fft_size) * np.fft.rfft(impulse_response, fft_size), fft_size)


def mix_in(buffer, sound, second, gain=1.0, pan=0.0, is_loop=False):
    """Adds a sound to a mono or stereo buffer at the given second. In a loop, it continues at the start."""
    if buffer.ndim == 2:
        sound = sound * np.array([[np.cos((pan + 1) * np.pi / 4)], [np.sin((pan + 1) * np.pi / 4)]])
    size, start = buffer.shape[-1], sample_count(second)
    if is_loop:
        start %= size
    while sound.shape[-1] and start < size:
        section = sound[..., :size - start]
        buffer[..., start:start + section.shape[-1]] += gain * section
        sound, start = sound[..., size - start:], 0
        if not is_loop:
            break


# -------------------------------------------------------------------- spaces

# Echoes of each ground: its slopes as (distance in metres, level, depth in seconds), then the lowest and the
# highest frequency. Farther slopes answer later, duller and longer. Irregular distances keep the echo from
# sounding rhythmical. Woods absorb high frequencies, snow absorbs most of them.
ECHOES = {
    'Valley': ([(6, .25, .02), (17, .25, .05), (38, .25, .09), (71, .32, .12), (104, .18, .16), (158, .20, .20),
                (221, .11, .28), (305, .09, .34), (402, .05, .42)], 110, 6000),
    # No slopes near by, but several distant shores, each with a distinct echo.
    'Lake': ([(196, .30, .05), (287, .09, .07), (418, .26, .09), (655, .14, .16), (790, .06, .30)], 90, 5000),
    # A short, dull sound at once, then a long rumble from the mountains.
    'Snow': ([(24, .10, .08), (90, .16, .16), (170, .24, .30), (290, .24, .45), (430, .20, .60), (610, .12, .75)], 45, 900),
    # A sharp echo from the near wall, then the shot runs from wall to wall down the canyon,
    # softer and longer each time.
    'Canyon': ([(108, .34, .05), (126, .16, .08), (238, .32, .08), (262, .12, .12), (371, .27, .11), (509, .22, .15), (640, .17, .20),
                (778, .13, .26), (905, .09, .34)], 80, 4200),
}


def air_gain(metres):
    """Returns the gain curve of the air over a distance. Air absorbs high frequencies first."""
    return lambda f: 10 ** (-metres * .0003 * (f / 1000) ** 1.4)


@lru_cache(None)
def echo_response(land, seconds):
    """Returns the mono impulse response of a hunting ground, without the direct sound."""
    rng, size, t = seeded_rng(land.lower()), sample_count(seconds), sample_times(seconds)
    impulse_response = np.zeros(size)
    slopes, low, high = ECHOES[land]
    for metres, level, depth in slopes:
        time_since_arrival = np.maximum(t - 2 * metres / 343, 0) / depth
        burst = grains(rng, size, 1800, lambda f: band_gain(low, high, 1)(f) * air_gain(2 * metres)(f))
        burst *= np.minimum(1, time_since_arrival * 5) * np.exp(-time_since_arrival * 1.8)
        impulse_response += level * burst / np.sqrt((burst ** 2).sum())
    return impulse_response * np.minimum(1, (seconds - t) / .8)


def valley_response():
    return echo_response('Valley', 4.2)


@lru_cache(None)
def hall_response(seconds, brightness):
    """Returns the stereo impulse response of a wooden hall, where high frequencies fade first. The gain
    is 1 from 200 to 2000 Hz."""
    size, t = sample_count(seconds), sample_times(seconds)
    impulse_response = np.zeros((2, size))
    for side in (0, 1):
        rng = seeded_rng('room%d' % side)
        for low, high, duration_factor, gain in ((90, 500, 1, 1), (500, 2200, .8, .8),
                                                 (2200, 7000, .45, .6 * brightness)):
            impulse_response[side] += gain * noise(rng, size, band_gain(low, high)) * np.exp(-6.9 * t / (seconds * duration_factor))
    impulse_response *= np.clip((t - .014) / .01, 0, 1)
    middle_spectrum = np.abs(np.fft.rfft(impulse_response))[:, int(200 * seconds):int(2000 * seconds)]
    return impulse_response / np.sqrt((middle_spectrum ** 2).mean())


# --------------------------------------------------------------- instruments
# Each takes a frequency and returns a single note or contact. The interface, the mechanisms of the rifles and
# the music share them, so that all sounds belong together.


def struck_sound(frequency, modes, seconds, attack=.0008):
    """Returns the sound of a body that is struck. modes: (ratio to the frequency, level, decay in seconds)."""
    t = sample_times(seconds)
    signal = sum(level * np.sin(TAU * frequency * ratio * t) * np.exp(-t / decay) for ratio, level, decay in modes if frequency * ratio < 16000)
    return signal * np.minimum(1, t / attack)


def contact_noise(frequency, low, high, decay, seconds=.06):
    """Returns the short noise of the contact itself."""
    rng = seeded_rng('tap%d' % frequency)
    t = sample_times(seconds)
    return noise(rng, len(t), band_gain(low, high)) * np.exp(-t / decay) * np.minimum(1, t / .0006)


@lru_cache(None)
def wood(frequency):
    decay = .05 * (440 / frequency) ** .6
    signal = struck_sound(frequency, [(1, 1, decay), (2.57, .45, decay * .45), (4.95, .2, decay * .22)], decay * 8)
    signal[:sample_count(.03)] += .28 * contact_noise(frequency, 700, 5000, .003, .03)[:len(signal)]
    return signal


@lru_cache(None)
def metal(frequency):
    return struck_sound(frequency, [(1, 1, .16), (2.756, .4, .09), (5.404, .22, .045), (8.93, .1, .02)], 1.1)


@lru_cache(None)
def coin(frequency):
    signal = struck_sound(frequency, [(1, .8, .17), (1.006, .5, .14), (2.31, .6, .09), (3.9, .35, .05)], .9)
    signal[:sample_count(.03)] += .3 * contact_noise(frequency, 3000, 12000, .0025, .03)
    return signal


@lru_cache(None)
def latch(frequency):
    """Two small steel parts that click into each other. frequency: that of the ringing."""
    signal = np.zeros(sample_count(.12))
    for start, level in ((0, .55), (.011, 1)):
        mix_in(signal, contact_noise(frequency + start, 1200, 9000, .0022), start, .5 * level)
        mix_in(signal, struck_sound(frequency, [(1, .6, .020), (2.9, .5, .014), (4.7, .35, .009)], .1), start, level)
    return signal


@lru_cache(None)
def steel(frequency):
    """Rifle parts that hit each other: a hard tick and many short modes from `frequency` up, none in tune."""
    rng, t = seeded_rng('steel%d' % frequency), sample_times(.3)
    signal = 1.6 * noise(rng, len(t), band_gain(frequency, 15000, 1)) * np.exp(-t / .003)
    for mode_frequency in np.geomspace(frequency, 15000, 26) * rng.uniform(.92, 1.08, 26):
        signal += rng.uniform(.2, .7) * np.sin(TAU * (mode_frequency * t + rng.random())) * np.exp(-t / (.002 + .02 * rng.random() ** 4))
    return signal * np.minimum(1, t / .0002)


@lru_cache(None)
def slide(frequency, seconds):
    """Steel that slides on steel, faster and faster. frequency: its lowest one."""
    rng, t = seeded_rng('slide%d' % frequency), sample_times(seconds)
    signal = grains(rng, len(t), 9000, band_gain(frequency, 13000, 1)) * (1 + .8 * drift(rng, len(t), 70))
    return .5 * signal * np.sin(np.pi * (t / seconds) ** 1.5) ** .8


@lru_cache(None)
def stock(frequency):
    """The wooden stock of a rifle that takes a blow: a dull knock without a note."""
    rng, t = seeded_rng('stock%d' % frequency), sample_times(.15)
    return noise(rng, len(t), band_gain(frequency, 2.5 * frequency, 1.5)) * np.exp(-t / .016) * np.minimum(1, t / .001)


@lru_cache(None)
def cloth(frequency, seconds):
    """Canvas brushed once. frequency: the middle of its band."""
    rng, t = seeded_rng('cloth%d' % frequency), sample_times(seconds)
    weave = 1 + .7 * drift(rng, len(t), 90)
    return .5 * noise(rng, len(t), band_gain(frequency * .5, frequency * 2.2, 1.6)) * weave * np.sin(np.pi * t / seconds) ** 1.6


@lru_cache(None)
def drum(frequency):
    """Frame drum: the pitch sinks a little after the stroke."""
    t = sample_times(1.4)
    phase = TAU * frequency * np.cumsum(1 + .22 * np.exp(-t / .035)) / SAMPLE_RATE
    signal = sum(level * np.sin(phase * ratio) * np.exp(-t / decay)
                 for ratio, level, decay in ((1, 1, .28), (1.59, .55, .17), (2.14, .42, .12), (2.65, .28, .08), (3.6, .16, .05)))
    signal *= np.minimum(1, t / .002)
    signal[:sample_count(.06)] += .35 * contact_noise(frequency, 150, 1800, .009)
    return signal


@lru_cache(None)
def brush(frequency):
    t = sample_times(.16)
    return noise(seeded_rng('brush%d' % frequency), len(t), band_gain(frequency, frequency * 2.5)) * .3 * np.sin(np.pi * (t / .16) ** .5) ** 2


@lru_cache(None)
def string(frequency, brightness=2600, plucking_point=.16, ring_seconds=2.2):
    """Plucked string: partials by plucking point, slightly stretched, two-stage decay,
    coloured by the resonances of a small wooden body."""
    t = sample_times(min(4.5, ring_seconds * 1.9))
    signal = np.zeros(len(t))
    for partial in range(1, 1 + min(34, int(11000 / frequency))):
        partial_frequency = partial * frequency * np.sqrt(1 + 6e-5 * partial * partial)
        body_gain = .55 + sum(gain / (1 + ((partial_frequency - resonance) / width) ** 2) for resonance, width, gain in
                              ((112, 40, .4), (215, 60, .4), (430, 130, .3), (1150, 500, .35)))
        level = np.sin(np.pi * partial * plucking_point) / partial * np.exp(-partial_frequency / brightness) * body_gain
        decay = ring_seconds / (1 + (partial_frequency / 900) ** 1.1) * (220 / frequency) ** .25
        signal += level * np.sin(TAU * partial_frequency * t) * (.72 * np.exp(-t / (decay * .35)) + .28 * np.exp(-t / decay))
    signal *= np.minimum(1, t / .0015) * np.minimum(1, (t[-1] - t) / .8)
    signal[:sample_count(.03)] += .035 * contact_noise(frequency, 900, 5000, .004, .03)
    return signal * .2 / signal[:sample_count(.25)].std()  # equally loud, whatever the pitch


def lute(frequency):
    return string(frequency, 4600, .13, 1.9)


def guitar(frequency):
    return string(frequency, 2400, .22, 2.4)


def bass(frequency):
    return string(frequency, 1100, .28, 2.6)


@lru_cache(None)
def mallet(frequency):
    """Soft mallet on a tuned wooden bar over a resonator."""
    decay = .62 * (330 / frequency) ** .55
    signal = struck_sound(frequency, [(1, 1, decay), (3.95, .2, decay * .25), (9.6, .06, decay * .09)], min(3, decay * 7), .004)
    signal[:sample_count(.03)] += .06 * contact_noise(frequency, 250, 1800, .006, .03)
    return signal


@lru_cache(None)
def fiddle(frequency):
    """A held, softly bowed string; the vibrato comes late."""
    t, rng = sample_times(5), seeded_rng('fiddle%d' % frequency)
    pitch_bend = 1 + .0035 * np.clip((t - .5) / .9, 0, 1) * np.sin(TAU * 5.1 * t) + .0008 * drift(rng, len(t), 4)
    phase = TAU * np.cumsum(frequency * pitch_bend) / SAMPLE_RATE
    signal = .012 * noise(rng, len(t), band_gain(900, 4500))
    for partial in range(1, int(6500 / frequency)):
        body_gain = .5 + sum(gain / (1 + ((partial * frequency - resonance) / width) ** 2)
                             for resonance, width, gain in ((290, 60, .6), (470, 90, .6), (2300, 900, .5)))
        signal += body_gain / partial * np.exp(-partial * frequency / 2300) * np.sin(partial * phase + partial * partial)
    return .25 * signal / signal.std() * np.minimum(1, t / .22) ** 1.5 * (1 + .12 * drift(rng, len(t), 3))


INSTRUMENTS = {'cloth': cloth, 'wood': wood, 'metal': metal, 'coin': coin, 'latch': latch, 'drum': drum, 'brush': brush,
               'lute': lute, 'fiddle': fiddle, 'guitar': guitar, 'bass': bass, 'mallet': mallet,
               'steel': steel, 'slide': slide, 'stock': stock}

# ----------------------------------------------------------------- interface
# All notes are D, E, G, A or B. They fit both pieces of music, in any order.
# (second, instrument, note, level[, seconds for cloth and slide])

INTERFACE = {
    # taps and windows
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
    # results, in the notes of the theme: a clean kill plays its beginning, a loss ends with two low notes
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
    # these two follow wins as well as losses, so they sound neutral: a panel lands, points are counted
    'JS_bigwin':           [(0, 'cloth', 'D5', .7, .12), (.08, 'drum', 'D2', .9), (.08, 'wood', 'D4', .9),
                            (.10, 'lute', 'D4', .5), (.12, 'lute', 'A4', .5), (.16, 'wood', 'A4', .3)],
    'Reward1':             [(.075 * i, 'wood', 'A4' if i % 2 else 'D5', .4 + .02 * i) for i in range(13)]
                            + [(.99, 'mallet', 'D4', .8), (.99, 'wood', 'D4', .5)],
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
    # a chest shivers while it waits to be opened
    'Chest_Shiver':        [(.083 * i, 'latch' if i % 3 == 1 else 'wood', 'DAD'[i % 3] + '4', .2 + .2 * min(i, 11 - i))
                            for i in range(12)],
    # the lid flies up: a bright chord, and coins that leap out
    'Chest_Burst':         [(0, 'drum', 'D2', .9), (0, 'bass', 'D2', .6), (0, 'cloth', 'D5', .6, .3),
                            (.01, 'mallet', 'D5', .6), (.03, 'mallet', 'A5', .6), (.05, 'mallet', 'D6', .6),
                            (.05, 'metal', 'D6', .14)] +
                           [(.12 + .055 * i, 'coin', 'DEABGDEA'[i] + '6', .4 - .035 * i) for i in range(8)],
    # something rare: a rattle behind the lid, then the first notes of the theme when the card appears
    'Rare_Rattle':         [(.0, 'latch', 'D5', .7), (.02, 'wood', 'D4', .8), (.05, 'drum', 'D2', .5)] +
                           [(.14 + .075 * i, 'wood', 'DADBDADBDA'[i] + '4', .3 + .06 * i) for i in range(10)] +
                           [(.14 + .15 * i, 'drum', 'D2', .25 + .1 * i) for i in range(5)] +
                           [(.20, 'cloth', 'A4', .7, .7), (.62, 'metal', 'A5', .10), (.80, 'metal', 'D6', .16)],
    'Rare_Card':           [(0, 'drum', 'D2', .9), (0, 'bass', 'D2', .8), (0, 'latch', 'D6', .7),
                            (.0, 'lute', 'D4', .7), (.09, 'lute', 'A4', .8), (.18, 'lute', 'B4', .8),
                            (.27, 'lute', 'D5', 1), (.27, 'mallet', 'A5', .6), (.27, 'metal', 'D6', .22),
                            (.42, 'mallet', 'D5', .5), (.54, 'mallet', 'G5', .5), (.66, 'metal', 'A5', .14)],
    # the rifle's bolt: handle up, back, stop, case out; forward, closed, handle down
    'Rifle_Bolt':          [(0, 'steel', 1900, .5), (.03, 'slide', 2400, .35, .12), (.15, 'steel', 700, 1),
                            (.15, 'stock', 190, .3), (.20, 'steel', 3600, .16), (.30, 'slide', 2000, .4, .12),
                            (.42, 'steel', 900, .8), (.50, 'steel', 1300, 1), (.50, 'stock', 230, .3)],
    # a lever thrown down and up again: two blows, close together
    'Rifle_Lever':         [(0, 'steel', 1500, .4), (.02, 'slide', 1700, .4, .09), (.11, 'steel', 620, 1), (.11, 'stock', 210, .35),
                            (.15, 'steel', 3300, .16), (.19, 'slide', 1500, .45, .08), (.27, 'steel', 820, 1), (.28, 'steel', 1700, .5),
                            (.28, 'stock', 250, .35)],
    # a heavy block sinks, one round slides in, the block rises
    'Rifle_Block':         [(0, 'steel', 2300, .35), (.02, 'slide', 1200, .3, .14), (.17, 'steel', 480, .9), (.17, 'stock', 170, .4),
                            (.30, 'steel', 3900, .14), (.36, 'slide', 2900, .3, .10), (.60, 'slide', 1100, .3, .10),
                            (.71, 'steel', 560, 1), (.71, 'stock', 190, .4)],
    'Rifle_Reload':        [(0, 'steel', 1700, .6), (.05, 'slide', 1800, .25, .14), (.24, 'cloth', 900, .35, .26),
                            (.56, 'steel', 1200, .5), (.60, 'slide', 1500, .3, .07), (.67, 'steel', 650, 1),
                            (.67, 'stock', 170, .8), (.95, 'steel', 1900, .5), (.98, 'slide', 2400, .35, .11),
                            (1.09, 'steel', 700, .9), (1.24, 'slide', 2000, .4, .11), (1.35, 'steel', 900, .8),
                            (1.43, 'steel', 1300, 1), (1.43, 'stock', 230, .5)],
    'taiqiwuqi':           [(0, 'cloth', 900, 1, .28), (.16, 'cloth', 2200, .3, .12), (.24, 'stock', 180, 1),
                            (.25, 'steel', 1500, .3)],
}
OUTDOOR_SOUNDS = ('Rifle_Bolt', 'Rifle_Lever', 'Rifle_Block', 'Rifle_Reload')


def interface(name):
    """Renders a row of the table above with the reverb of a wooden desk. Sounds of rifles get less of
    it, as they are outdoors."""
    events = INTERFACE[name]
    signal = np.zeros(sample_count(max(event[0] for event in events) + 3))
    for start, instrument, note, level, *seconds in events:
        frequency = hz(note)
        mix_in(signal, INSTRUMENTS[instrument](frequency, *seconds), start, level)
    signal += (.1 if name in OUTDOOR_SOUNDS else .3) * convolve(signal, hall_response(.35, 1)[0])[:len(signal)]
    signal = compress(signal, .5) if name in OUTDOOR_SOUNDS else signal
    time_after_last = np.arange(len(signal)) / SAMPLE_RATE - max(event[0] for event in events)
    # Fades the reverb early, so that it doesn't blur the next sounds.
    return signal * np.clip((1.7 - time_after_last) / 1.4, 0, 1) ** 1.5


def dice(name):
    """Two wooden dice thrown on a board: the knocks get quicker and softer, and end on D."""
    rng, signal = seeded_rng(name), np.zeros(sample_count(1.9))
    mix_in(signal, cloth(hz('A4'), .25), 0, .5)
    for first_knock in (.18, .23):
        time, gap, level = first_knock, .19, 1
        while gap > .016:
            mix_in(signal, wood(hz(rng.choice(['D5', 'E5', 'G5', 'A5', 'B5']))), time, level * rng.uniform(.6, 1))
            time, gap, level = time + gap * rng.uniform(.7, 1.1), gap * .80, level * .86
    mix_in(signal, wood(hz('A4')), 1.20, .6)
    mix_in(signal, wood(hz('D5')), 1.34, .8)
    return signal + .3 * convolve(signal, hall_response(.35, 1)[0])[:len(signal)]


def search_loop(name):
    """A loop for the search for a rival: a calm wooden clock over four beats."""
    signal = np.zeros(4 * 31500)
    for eighth, note, level in zip(range(8), 'D5 A4 E5 A4 G5 A4 E5 B4'.split(), (1, .4, .6, .3, .8, .4, .5, .3)):
        mix_in(signal, wood(hz(note)), eighth * .3571, level, is_loop=True)
    mix_in(signal, cloth(hz('D5'), .5), 1.05, .2, is_loop=True)
    mix_in(signal, cloth(hz('A4'), .5), 2.45, .2, is_loop=True)
    return signal + .35 * convolve(signal, hall_response(.6, 1)[0], is_loop=True)


# -------------------------------------------------------------------- rifles

# Six classes from light to heavy, then rifles with a sound of their own. Values: length of the muzzle blast
# in ms, its weight (low frequencies), level of the gas, level of the bullet's supersonic crack.
RIFLES = {
    'Rifle_Fire_1': (.60, .55, .55, .30),
    'Rifle_Fire_2': (.75, .70, .60, .30),
    'Rifle_Fire_3': (.95, .85, .65, .32),
    'Rifle_Fire_4': (1.2, 1.0, .70, .32),
    'Rifle_Fire_5': (1.5, 1.2, .75, .34),
    'Rifle_Fire_6': (2.0, 1.5, .80, .34),
    'Rifle_Fire_Carbine': (.85, .55, 1.1, .16),                # a short barrel: much gas, little crack
    'Rifle_Fire_Light': (.42, .40, .35, .62),                  # weak blast, loud bullet
    'Rifle_Fire_Target': (1.7, 1.6, .25, .20),                 # a single, dark blow
    'Rifle_Fire_Far': (2.4, 1.7, .95, .50),
    'Rifle_Fire_Silenced': (.35, .28, .50, 0),                 # slow bullet, no crack
}


def blast(name):
    """The sound of a shot: muzzle blast, its reflection off the ground, gas, and the bullet's crack from
    the trees that it passes."""
    blast_ms, weight, gas_level, crack_level = RIFLES[name]
    rng, t = seeded_rng(name), sample_times(1.3)
    size = len(t)
    scaled_time = t / (blast_ms / 1000)
    pressure_wave = (1 - scaled_time) * np.exp(-scaled_time) * (4 if crack_level else .8)  # pressure first, then suction
    signal = pressure_wave.copy()
    mix_in(signal, filter_signal(pressure_wave, band_gain(20, 3500, 1)), .0064, .6)
    mix_in(signal, filter_signal(pressure_wave, band_gain(20, 1800, 1)), .0171, .35)
    signal += 1.6 * gas_level * noise(rng, size, band_gain(480, 2000, 1.2)) * np.exp(-t / .020) * np.minimum(1, t / .004)
    signal += .8 * weight * noise(rng, size, band_gain(90, 700)) * np.exp(-t / .060) * np.minimum(1, t / .006)
    signal = np.tanh(1.3 * signal)                              # compresses the peaks, as a recorder does
    signal += crack_level * grains(rng, size, 3500, band_gain(600, 2300, 1.2)) * np.exp(-t / .09) * np.minimum(1, t / .012)
    mix_in(signal, steel(1300), .004, .05 if crack_level else .14)
    return signal


def shot(name):
    """Renders a shot without an echo. The echoes of the grounds are clips of their own."""
    return compress(blast(name), .55 + .35 * RIFLES[name][1])


def echo(name):
    """Renders a ground's echo of a heavy shot."""
    seconds = 5.8
    return compress(convolve(blast('Rifle_Fire_5'), echo_response(name.split('_')[1], seconds))[:sample_count(seconds)], .6)


# ------------------------------------------------------------------- impacts


def ricochet(name):
    """A hard hit on rock, wood or iron, then the hum of the ricochet, whose pitch falls."""
    rng, t = seeded_rng(name), sample_times(1.1)
    size = len(t)
    signal = 2.0 * noise(rng, size, band_gain(500, 4000, 1)) * np.exp(-t / .005)
    signal += .7 * grains(rng, size, 5000, band_gain(900, 3500, 1)) * np.exp(-t / .03)
    signal += .8 * noise(rng, size, band_gain(180, 700)) * np.exp(-t / .018)
    frequencies = curve([(0, 3300), (.2, 2500), (.5, 1750), (1.1, 1150)], t) * (1 + .012 * drift(rng, size, 90))
    tumble_phase = TAU * np.cumsum(curve([(0, 95), (1.1, 42)], t)) / SAMPLE_RATE
    hum = np.sin(TAU * np.cumsum(frequencies) / SAMPLE_RATE + 1.1 * np.sin(tumble_phase)) * (1 + .6 * np.sin(tumble_phase))
    hum += .35 * noise(rng, size, band_gain(1300, 3200))
    return with_valley_echo(compress(signal, .7) + .14 * hum * curve([(0, 0), (.03, 0), (.10, 1), (.45, .45), (1.1, 0)], t), .18, 1.6)


def stone(name):
    """Dry crack, a dull knock and a spray of crumbs."""
    rng, t = seeded_rng(name), sample_times(.9)
    size = len(t)
    signal = 2.0 * noise(rng, size, band_gain(700, 3500, 1)) * np.exp(-t / .006)
    signal += .8 * noise(rng, size, band_gain(200, 900)) * np.exp(-t / .020)
    signal += .5 * grains(rng, size, 2500, band_gain(1000, 3500, 1)) * np.exp(-t / .045)
    signal += .22 * grains(rng, size, 90, band_gain(1500, 4500, 1)) * np.exp(-t / .22) * np.minimum(1, t / .08)
    return with_valley_echo(compress(signal, .7), .18, 1.4)


def thud(name):
    """A hit on prey: a slap on hide over a dull body, nothing wet. The second clip is softer."""
    rng, t = seeded_rng(name), sample_times(.4)
    size = len(t)
    body_frequency, slap_level = {'penxue1': (90, 1), 'penxue2': (75, .6)}[name]
    signal = .7 * noise(rng, size, band_gain(body_frequency, 3 * body_frequency)) * np.exp(-t / .035)
    signal += 1.5 * noise(rng, size, band_gain(350, 1200)) * np.exp(-t / .030)
    signal += 2.4 * slap_level * noise(rng, size, band_gain(1200, 3500)) * np.exp(-t / .016)
    return with_valley_echo(compress(signal * np.minimum(1, t / .0015), .8), .1, 1)


def soil(name):
    """A bullet that hits the ground or water a hundred metres away: a dull blow, then falling crumbs."""
    rng, t = seeded_rng(name), sample_times(.8)
    size = len(t)
    body_frequency, crumb_level, low, high = {'zidan_Grass': (85, .5, 500, 2400), 'zidan_Snow': (70, .35, 400, 2000),
                                              'zidan_Ice': (150, .6, 900, 4200), 'zidan_Sand': (95, .8, 900, 4600),
                                              'zidan_Water': (110, .9, 500, 3000)}[name]
    signal = 1.3 * noise(rng, size, band_gain(body_frequency, 2.6 * body_frequency)) * np.exp(-t / .045)
    signal += 1.1 * noise(rng, size, band_gain(low, high / 2, 1)) * np.exp(-t / (.05 if name == 'zidan_Water' else .014))
    signal += crumb_level * .5 * grains(rng, size, 700, band_gain(low, high, 1)) * np.exp(-t / .16) * np.minimum(1, t / .06)
    return with_valley_echo(compress(signal * np.minimum(1, t / .002), .6), .2, 1.2)


def boot_step(name):
    """A boot on grass and gravel: the heel sinks in, then the sole rolls over stalks and stones."""
    rng, signal = seeded_rng(name), np.zeros(sample_count(.5))
    for start, length, level, lowest_frequency, rate in ((0, .12, 1, 300, 1500), (.07, .30, .8, 700, 700)):
        t = sample_times(length)
        crunch = grains(rng, len(t), rate * rng.uniform(.7, 1.3), band_gain(lowest_frequency, 3000, 1))
        mix_in(signal, crunch * np.sin(np.pi * (t / length) ** .5) ** 2, start * rng.uniform(.8, 1.3), level)
    t = sample_times(.1)
    mix_in(signal, noise(rng, len(t), band_gain(80, 260)) * np.exp(-t / .022) * np.minimum(1, t / .004), 0, .9)
    return compress(signal, .45)


# Steps by the animal's weight: lowest frequency of the thud in Hz, its decay in seconds, seconds in which the
# foot sinks or slides, level of the thud, level of the ground's noise.
STEP_WEIGHTS = {'Light': (330, .010, .07, .25, .7), 'Middle': (125, .022, .12, .8, .9), 'Heavy': (48, .060, .21, 2.4, 1)}


def animal_step(name):
    """A single step of an animal: the noise of the ground under the foot, and the
    thud of the animal's weight."""
    _, ground, weight, _ = name.split('_')
    lowest_frequency, thud_decay, press_seconds, thud_level, ground_level = STEP_WEIGHTS[weight]
    rng, size = seeded_rng(name), sample_count(.9)
    t = sample_times(.9)
    press_progress = t / press_seconds
    pressure = np.sin(np.pi * np.clip(press_progress, 0, 1) ** .6) ** 1.5
    signal = (thud_level * noise(rng, size, band_gain(lowest_frequency, 2.6 * lowest_frequency, 1.5))
              * np.exp(-t / thud_decay) * np.minimum(1, t / .004))
    if ground == 'Grass':                                       # stalks bend, a few stones turn
        signal += ground_level * (.55 * grains(rng, size, 2600, band_gain(700, 3800, 1))
                                  + .35 * grains(rng, size, 300, band_gain(1400, 5000, 1))) * pressure
    elif ground == 'Snow':                                      # snow is pressed together and cracks
        crunches = .5 + .5 * np.abs(np.sin(TAU * np.cumsum(curve([(0, 46), (press_seconds, 23), (.9, 23)], t)) / SAMPLE_RATE))
        slow_pressure = np.sin(np.pi * np.clip(press_progress / 1.6, 0, 1) ** .7) ** 1.2
        signal = .5 * signal + 1.1 * ground_level * grains(rng, size, 5200, band_gain(380, 3600, 1)) * crunches * slow_pressure
    elif ground == 'Sand':                                      # grains slide, a pebble turns on the rock below
        signal += ground_level * .5 * grains(rng, size, 7000, band_gain(1100, 5200, 1)) * pressure
        signal += (ground_level * .7 * grains(rng, size, 60, band_gain(1500, 4200, 1))
                   * np.clip(press_progress, 0, 1) * np.exp(-t / (.45 * press_seconds)))
    elif ground == 'Ice':                                       # a knock, then a falling tone from the ice
        signal += 1.6 * ground_level * noise(rng, size, band_gain(900, 6000, 1)) * np.exp(-t / .004)
        for frequency_factor, level, decay in ((5.1, .5, .020), (8.3, .45, .014), (13.7, .3, .010)):
            signal += ground_level * level * np.sin(TAU * frequency_factor * lowest_frequency ** .5 * 18 * t) * np.exp(-t / decay)
        falling_pitch = curve([(0, 1500), (.05, 640), (.3, 300), (.9, 260)], t, .01)
        signal += .10 * thud_level * np.sin(TAU * np.cumsum(falling_pitch) / SAMPLE_RATE) * np.exp(-t / .10) * np.minimum(1, t / .012)
    else:  # water: a splash, drops around it, then bubbles
        signal += ground_level * .9 * noise(rng, size, band_gain(420, 3200, 1)) * np.exp(-t / (.7 * press_seconds)) * np.minimum(1, t / .018)
        signal += (ground_level * .5 * grains(rng, size, 420, band_gain(1500, 6000, 1))
                   * np.clip(press_progress, 0, 1) * np.exp(-t / (1.4 * press_seconds)))
        for start in rng.uniform(.02, 2.2 * press_seconds, 9):
            bubble_times, frequency = sample_times(.05), rng.uniform(420, 1300) * (lowest_frequency / 125) ** -.3
            mix_in(signal, np.sin(TAU * frequency * (bubble_times + 5 * bubble_times * bubble_times)) * np.exp(-bubble_times / .012),
                   start, .8 * ground_level * rng.random())
    return compress(signal, .5)


def with_valley_echo(signal, echo_level, seconds):
    """Returns the sound with a soft echo of the valley."""
    echo = echo_level * convolve(signal, valley_response())[:len(signal) + sample_count(seconds)]
    echo *= np.minimum(1, np.arange(len(echo))[::-1] / sample_count(.7))
    mix_in(echo, signal, 0)
    return echo


# ------------------------------------------------------------------- animals
# A voice consists of pulses from the throat, breath, and the resonances of throat and mouth.
# pitch in Hz and loudness from 0 to 1: as (share of the length, value)
# mouth: resonances as (Hz, width, level)
# brightness: frequency in Hz where the pulses' harmonics fade
# roughness: irregularity of the pulses, 0 = a whistle, 1 = a roar
# breathiness: share of noise
# gape: how the size of the mouth changes
# pulse_difference: how much stronger every second pulse is

ARC_LOUDNESS = [(0, 0), (.15, .8), (.5, 1), (.8, .6), (1, 0)]
BARK_LOUDNESS = [(0, 0), (.18, 1), (.55, .7), (1, 0)]
CHEWING_GAPE = [(0, .85), (.4, 1.05), (1, .88)]


def call(at, seconds, pitch, loudness=ARC_LOUDNESS, mouth=((500, 300, 1),), brightness=1500, roughness=.1, breathiness=.1,
         gape=CHEWING_GAPE, pulse_difference=0, level=1.0):
    return locals()


STAG_MOUTH = ((215, 80, .5), (430, 110, .2), (790, 90, 1), (1120, 110, .6), (1370, 110, .8), (2150, 170, .4),
              (2600, 170, .6), (3500, 250, .35))
WOLF_MOUTH = ((540, 320, 1), (1130, 350, .5), (1690, 300, .6))
MOOSE_MOUTH = ((600, 200, .8), (1000, 260, .9), (1750, 320, 1), (2200, 400, .7), (3500, 800, .15))
GRUNT_MOUTH = ((190, 110, .4), (740, 200, .5), (1150, 260, 1), (1470, 300, .6), (1880, 320, .9), (2480, 700, .3), (4200, 1800, .25))
PUFF_MOUTH = ((640, 400, 1), (1050, 500, .6), (1900, 900, .6), (2850, 1200, .6), (4300, 1800, .6))
SQUEAL_MOUTH = ((1180, 400, .6), (1570, 400, .7), (2000, 400, 1), (3270, 700, .7), (4600, 900, .25))
BEAR_MOUTH = ((260, 120, .35), (570, 170, 1), (830, 190, .65), (1120, 230, .5), (1700, 400, .2), (2300, 700, .2))
BISON_MOUTH = ((215, 110, 1), (640, 250, .25), (1270, 350, .6), (1900, 500, .4))
DUCK_MOUTH = ((300, 160, .4), (560, 220, .6), (950, 300, .5), (1420, 320, 1), (1850, 400, .7), (2500, 600, .3))
COON_MOUTH = ((860, 400, .1), (1530, 450, .5), (2150, 450, 1), (2950, 700, .3), (4100, 900, .25))
BLEAT_MOUTH = ((310, 130, .6), (720, 180, 1), (1180, 240, .8), (1900, 350, .45), (2700, 600, .3))
PUMA_MOUTH = ((480, 220, .7), (960, 260, 1), (1500, 320, .8), (2300, 500, .45), (3600, 1100, .25))
FLUTE_MOUTH = ((3000, 4000, 1),)

ANIMALS = {
    # a stag's roar: the larynx sinks, and the resonances with it; then a shorter one
    'Deer_01': [call(0, 1.25, [(0, 92), (.15, 122), (.6, 114), (1, 84)], ARC_LOUDNESS, STAG_MOUTH, 3000, .2, .3,
                     [(0, 1.45), (.18, 1.3), (.38, 1.02), (1, .96)], .15),
                call(1.55, .55, [(0, 90), (.3, 112), (1, 82)], BARK_LOUDNESS, STAG_MOUTH, 2600, .3, .4,
                     [(0, 1.25), (.4, 1), (1, .95)], .2, .6)],
    # a howl that climbs, holds, breaks and sinks
    'Wolf_01': [call(0, 3.1, [(0, 300), (.05, 420), (.13, 545), (.2, 562), (.5, 548), (.7, 530),
                              (.72, 420), (.85, 398), (1, 335)],
                     [(0, 0), (.05, .5), (.16, .9), (.4, 1), (.69, .7), (.73, .5), (.9, .3), (1, 0)],
                     WOLF_MOUTH, 560, .03, .04, [(0, .85), (.2, 1), (.7, 1), (1, .85)])],
    # a wail that breaks into half its pitch
    'Moose_M_01': [call(0, .85, [(0, 290), (.2, 372), (1, 330)], [(0, 0), (.2, .8), (.7, 1), (1, .8)],
                        MOOSE_MOUTH, 2600, .1, .2, [(0, .9), (.3, 1), (1, 1)]),
                   call(.80, .75, [(0, 170), (.5, 158), (1, 118)], [(0, .7), (.2, .9), (.6, .6), (1, 0)],
                        MOOSE_MOUTH, 2200, .3, .45, [(0, 1), (1, .85)], .3, .9)],
    # three grunts, each with a puff through the nose
    'WildBoar_M_01': [part for at, level in ((0, .8), (.52, 1), (.98, .7)) for part in (
        call(at, .19, [(0, 78), (.4, 98), (1, 70)], BARK_LOUDNESS, GRUNT_MOUTH, 3000, .35, .6, pulse_difference=.4, level=level),
        call(at + .17, .26, [(0, 60), (1, 60)], ARC_LOUDNESS, PUFF_MOUTH, 900, 1, 6, level=.16 * level))],
    'WildBoar_Y_01': [call(0, .30, [(0, 820), (.3, 1090), (1, 900)], BARK_LOUDNESS, SQUEAL_MOUTH, 3500, .45, .7, pulse_difference=.4, level=.8),
                      call(.38, .62, [(0, 900), (.2, 1180), (.7, 1060), (1, 680)], ARC_LOUDNESS, SQUEAL_MOUTH, 3500, .55, .8, pulse_difference=.5)],
    # a roar in two swells that ends in a grumble
    'Bear_01': [call(0, 2.5, [(0, 120), (.12, 205), (.3, 180), (.5, 240), (.75, 185), (1, 95)],
                     [(0, 0), (.1, .7), (.3, .55), (.5, 1), (.75, .6), (1, 0)], BEAR_MOUTH, 2400, .4, .6,
                     [(0, .85), (.15, 1.05), (.3, .95), (.5, 1.12), (1, .8)], .45)],
    'Mallard_01': [call(at, duration, [(0, pitch * .84), (.4, pitch), (1, pitch * .8)],
                        BARK_LOUDNESS, DUCK_MOUTH, 2600, .12, .18, pulse_difference=.15, level=level)
                   for at, duration, pitch, level in ((0, .20, 296, 1), (.30, .18, 290, .95), (.58, .17, 280, .8),
                                                      (.84, .16, 270, .6), (1.09, .14, 262, .4))],
    'Buffalo_01': [call(0, 1.15, [(0, 54), (.3, 76), (.7, 72), (1, 50)], ARC_LOUDNESS, BISON_MOUTH, 1500, .25, .3, pulse_difference=.2),
                   call(1.45, .60, [(0, 52), (.3, 68), (1, 48)], ARC_LOUDNESS, BISON_MOUTH, 1400, .3, .35, pulse_difference=.2, level=.55)],
    # a nasal whistle, hoarse and falling
    'Chamois_M_01': [call(0, .42, [(0, 2200), (.10, 2950), (.6, 2600), (1, 2050)], BARK_LOUDNESS, FLUTE_MOUTH, 900, .12, .5),
                     call(.66, .30, [(0, 2150), (.12, 2750), (1, 1980)], BARK_LOUDNESS, FLUTE_MOUTH, 900, .14, .6, level=.5)],
    # thin piping that runs up, then tumbles down
    'BaldEagle_01': [call(at, duration, [(0, pitch * .74), (.25, pitch), (.6, pitch * .93), (1, pitch * .72)],
                          BARK_LOUDNESS, FLUTE_MOUTH, 1300, .12, .2, level=level)
                     for at, duration, pitch, level in ((0, .17, 2500, .6), (.21, .16, 2780, .7), (.42, .24, 3380, 1), (.69, .13, 3170, .9),
                                                        (.84, .11, 2990, .8), (.97, .11, 2840, .65), (1.10, .10, 2630, .55),
                                                        (1.23, .13, 2380, .4))],
    # chitter: two runs of quick small yaps, each slower towards its end
    'Raccoon_01': [call(start + .066 * i + .0022 * i * i, .055 + .006 * (i % 3),
                        [(0, pitch * .7), (.4, pitch * (1 + .07 * (i * 5 % 4))), (1, pitch * .62)],
                        BARK_LOUDNESS, COON_MOUTH, 3200, .3, .45, pulse_difference=.3, level=level * (1 - .05 * (i * 3 % 5)))
                   for start, yaps, pitch, level in ((0, 9, 760, 1), (.98, 6, 690, .75)) for i in range(yaps)],
    # a hoarse bleat that trembles, and a blow through the nose
    'Bighorn_01': [call(0, .95, [(0, 150), (.12, 196), (.7, 178), (1, 128)],
                        [(0, 0), (.08, .9), *((.1 + .058 * i, (.55, 1)[i % 2] * (1 - .03 * i)) for i in range(14)), (1, 0)],
                        BLEAT_MOUTH, 2400, .25, .35, [(0, .82), (.2, 1.06), (.8, 1), (1, .86)], .2),
                   call(1.12, .30, [(0, 70), (1, 60)], BARK_LOUDNESS, PUFF_MOUTH, 900, 1, 6, level=.24)],
    # a sharp blow that breaks up into wheezing coughs, quicker and softer
    'Pronghorn_01': [call(at, duration, [(0, pitch * 1.1), (.3, pitch), (1, pitch * .7)],
                          BARK_LOUDNESS, PUFF_MOUTH, 1500, .6, 1.6, [(0, 1.15), (1, .85)], level=level)
                     for at, duration, pitch, level in ((0, .34, 430, 1), (.46, .15, 380, .7), (.65, .13, 355, .6),
                                                        (.81, .12, 335, .48), (.95, .11, 315, .36), (1.07, .10, 300, .25))],
    # a scream that tears, and sinks into a growl
    'Puma_01': [call(0, 1.35, [(0, 310), (.14, 560), (.45, 610), (.7, 470), (1, 230)], [(0, 0), (.1, .7), (.4, 1), (.75, .7), (1, 0)],
                     PUMA_MOUTH, 2600, .42, .55, [(0, .85), (.25, 1.12), (.6, 1.05), (1, .82)], .35),
                call(1.28, .85, [(0, 92), (.4, 80), (1, 58)], ARC_LOUDNESS, BEAR_MOUTH, 1500, .5, .7, pulse_difference=.5, level=.42)],
    # the last sound of deer, wolf and bear: short, and the breath goes out
    'Death_Deer': [call(0, .70, [(0, 300), (.12, 430), (.5, 350), (1, 190)], BARK_LOUDNESS, STAG_MOUTH, 2600, .3, .45,
                        [(0, 1.45), (.5, 1.1), (1, .95)], .3),
                   call(.66, .45, [(0, 90), (1, 70)], ARC_LOUDNESS, PUFF_MOUTH, 900, .8, 5, level=.13)],
    'Death_Wolf': [call(0, .22, [(0, 620), (.3, 980), (1, 560)], BARK_LOUDNESS, WOLF_MOUTH, 900, .12, .15),
                   call(.27, 1.15, [(0, 520), (.15, 640), (.6, 500), (1, 300)], BARK_LOUDNESS, WOLF_MOUTH, 600, .08, .12, level=.7)],
    'Death_Beer': [call(0, 1.25, [(0, 150), (.15, 225), (.6, 160), (1, 76)], BARK_LOUDNESS, BEAR_MOUTH, 1800, .5, .6,
                        [(0, 1.1), (1, .78)], .45),
                   call(1.15, .65, [(0, 70), (1, 60)], ARC_LOUDNESS, PUFF_MOUTH, 900, .8, 5, level=.12)],
}


def throat_gain(mouth, mouth_size):
    """Returns the complex gain of the resonances, which ring on after each pulse."""
    return lambda f: .02 + sum(
        level * (-1) ** i / (1 + 1j * resonance * mouth_size / width * (f / (resonance * mouth_size) - resonance * mouth_size / np.maximum(f, 1)))
        for i, (resonance, width, level) in enumerate(mouth))


def voice(rng, at, seconds, pitch, loudness, mouth, brightness, roughness, breathiness, gape, pulse_difference, level):
    t = sample_times(seconds)
    size, progress, rounding = len(t), t / seconds, min(.05, seconds / 8)
    pitches = curve(pitch, progress, rounding) * (1 + .012 * drift(rng, size, 7))
    mean_pitch = pitches.mean()
    phase = TAU * np.cumsum(pitches) / SAMPLE_RATE + 1.6 * roughness * drift(rng, size, mean_pitch / 2)
    loudness = np.clip(np.minimum(curve(loudness, progress, rounding), np.minimum(t, seconds - t) / .005), 0, 1)
    harmonic_falloff = np.exp(-pitches / (brightness * (.5 + .5 * loudness)))  # a louder voice is a brighter one
    pulses = (((1 - harmonic_falloff ** 2) / (1 - 2 * harmonic_falloff * np.cos(phase) + harmonic_falloff ** 2) - 1)
              / (harmonic_falloff * np.sqrt(2 / (1 - harmonic_falloff ** 2))))
    pulses *= (1 + pulse_difference * np.cos(phase / 2)) * (1 + roughness * drift(rng, size, mean_pitch / 3))
    breathy_pulses = pulses + breathiness * noise(rng, size, band_gain(150, 9000, 1)) * (.7 + .5 * np.cos(phase))
    gape, resonated_signal = curve(gape, progress, rounding), np.zeros(size)
    for mouth_size in np.arange(.7, 1.55, .06):                 # the mouth moves from one size to the next
        progress = np.clip(1 - np.abs(gape - mouth_size) / .06, 0, 1)
        if progress.any():
            resonated_signal += progress * filter_signal(breathy_pulses, throat_gain(mouth, mouth_size))
    return level * resonated_signal * loudness / (resonated_signal * loudness).std()


def animal(name):
    rng, calls = seeded_rng(name), ANIMALS[name]
    end = max(call['at'] + call['seconds'] for call in calls)
    signal = np.zeros(sample_count(end))
    for call in calls:
        mix_in(signal, voice(rng, **call), call['at'])
    return with_valley_echo(compress(signal, .35), .12, 1.3)


# ------------------------------------------------------------------ ambience

AMBIENCE_SECONDS = 60
# For each ground and time of day: levels of wind, leaves, stream and crickets; animals that sing, as (singer,
# songs per loop, level, left to right from -1 to 1, metres away); and optionally the level of rain. No sound
# is prominent, and no song is repeated exactly.
AMBIENCE = {
    'Valley_Day': (.10, .020, .13, 0, [
        ('finch', 7, .75, -.6, 150), ('tit', 9, .60, .5, 120), ('warbler', 6, .65, .1, 200),
        ('pipit', 8, .45, -.2, 250), ('thrush', 4, .35, .7, 350)]),
    'Valley_Dusk': (.10, .015, .13, .05, [
        ('thrush', 10, .75, .4, 150), ('thrush', 6, .40, -.6, 350), ('tit', 5, .35, .7, 200), ('pipit', 4, .30, -.3, 300)]),
    'Valley_Night': (.09, .011, .12, .13, [('owl', 4, .42, -.4, 250), ('owlet', 3, .20, .6, 400)]),
    # Reeds rustle, small waves, water birds.
    'Lake_Day': (.09, .034, .035, 0, [
        ('reedling', 9, .60, -.5, 90), ('reedling', 6, .45, .6, 150), ('coot', 6, .50, .2, 120), ('pipit', 5, .35, -.2, 250),
        ('diver', 1, .40, .5, 400)]),
    'Lake_Dusk': (.08, .028, .035, .04, [
        ('diver', 4, .35, -.3, 300), ('reedling', 6, .45, .5, 110), ('coot', 5, .45, .1, 150), ('thrush', 3, .25, .7, 350)]),
    'Lake_Night': (.07, .020, .040, .11, [('diver', 3, .50, .3, 350), ('coot', 2, .25, -.4, 200), ('owl', 2, .25, .8, 400)]),
    # Dry wind with grains of snow. The ice cracks, most often in the cold evening and at night.
    'Snow_Day': (.17, .022, 0, 0, [('ice', 3, 1.0, .1, 250), ('tit', 4, .40, -.6, 150), ('pipit', 2, .25, .6, 300)]),
    'Snow_Dusk': (.15, .018, 0, 0, [('ice', 6, 1.3, -.1, 200), ('groan', 3, .20, .2, 250), ('tit', 2, .25, .6, 250)]),
    'Snow_Night': (.15, .014, 0, 0, [('ice', 7, 1.3, .1, 200), ('groan', 4, .22, -.2, 250), ('owl', 2, .30, -.7, 400)]),
    # Dry wind along the walls and few leaves. The song of a wren falls in pitch.
    'Canyon_Day': (.15, .010, .012, .025, [('wren', 6, .60, -.5, 130), ('wren', 3, .30, .6, 300), ('raven', 3, .35, .2, 350), ('tit', 3, .25, .7, 250)]),
    'Canyon_Dusk': (.12, .009, .012, .09, [('wren', 4, .45, -.4, 200), ('poorwill', 7, .35, .5, 180), ('raven', 2, .30, -.1, 400)]),
    'Canyon_Night': (.10, .007, .012, .16, [('poorwill', 10, .35, -.5, 160), ('coyote', 2, .40, .4, 700), ('owl', 2, .28, .7, 400)]),
    # Rain on leaves and grass, for all grounds. Few birds sing.
    'Rain': (.11, .012, .05, 0, [('thrush', 3, .22, .5, 300), ('tit', 2, .15, -.5, 250)], .09),
}
# A song is a list of (repetitions, notes). A note is (seconds to the next one, length, pitches in Hz from its
# start to its end, level).
SINGERS = {
    'finch': [(8, [(.11, .075, (5600, 4300, 3800), .6)]),
              (1, [(.14, .12, (2700, 4500, 4200), 1), (.2, .17, (4200, 2700, 2500), .9)])],
    'tit': [(4, [(.19, .13, (5600, 4350, 4250), 1), (.24, .15, (3500, 3350, 3300), .8)])],
    'warbler': [(5, [(.15, .12, (2300, 3300, 2500), .6), (.13, .11, (3400, 2200, 3000), 1),
                     (.16, .14, (2900, 3900, 2400), .8)])],
    'pipit': [(6, [(.30, .24, (2650, 2900, 3250), 1)])],
    'thrush': [(1, [(.27, .22, (1980, 2050, 2000), .8), (.20, .17, (2350, 2560, 2300), 1),
                    (.50, .34, (1800, 1880, 1740), .9)]),
               (2, [(.16, .12, (2950, 2200, 2500), .6), (.33, .27, (2050, 2500, 2650), .8)]),
               (3, [(.09, .07, (4200, 5200, 4600), .2)])],
    'owl': [(1, [(2.4, .80, (570, 625, 600), 1), (.25, .16, (585, 600, 590), .4)]),
            (3, [(.17, .13, (590, 610, 600), .5)]), (1, [(1, 1.0, (600, 640, 585), 1)])],
    'owlet': [(2, [(.14, .12, (1150, 1600, 1650), .7), (.9, .22, (1600, 1400, 1250), 1)])],
    'reedling': [(6, [(.13, .08, (2900, 3300, 3000), .7), (.12, .07, (2500, 2300, 2400), .9)]),
                 (5, [(.10, .06, (4300, 3900, 4100), .6), (.16, .10, (2700, 3500, 2600), 1)])],
    'coot': [(2, [(.42, .07, (900, 1350, 1150), 1)])],
    'diver': [(1, [(1.0, .95, (610, 640, 900, 930, 900), .8), (1.3, 1.2, (900, 1180, 1200, 1150, 860), 1)])],
    'wren': [(9, [(.19, .15, (5200, 4300, 3900), .8)]), (4, [(.27, .21, (3300, 2700, 2400), 1)]), (2, [(.36, .28, (2300, 1950, 1800), .7)])],
    'raven': [(2, [(.42, .20, (640, 700, 610), 1)])],
    'poorwill': [(4, [(.16, .13, (1500, 1900, 1700), .7), (.75, .24, (1650, 1950, 1350), 1)])],
    'coyote': [(3, [(.26, .16, (700, 1000, 820), .6)]), (1, [(1.7, 1.6, (640, 980, 1120, 1090, 1000, 700), 1)]), (4, [(.21, .15, (900, 1250, 950), .5)])],
    # A crack runs through the whole ice, and its high frequencies arrive first.
    'ice': [(1, [(.40, .45, (2900, 1100, 600, 400, 320, 280, 260), .8)]), (2, [(.22, .25, (1700, 700, 450, 360), .4)])],
    'groan': [(1, [(1.4, 1.7, (150, 190, 165, 205, 140), 1)])],
}


def song(rng, name):
    """Returns one song. Its key, its pace and the number of its notes differ each time."""
    signal, time, pitch_factor, gap_factor = np.zeros(sample_count(9)), 0, rng.normal(1, .03), rng.normal(1, .06)
    for repetitions, phrase in SINGERS[name]:
        for _ in range(max(1, repetitions + rng.integers(-2, 3) * (repetitions > 2))):
            for gap, length, pitches, level in phrase:
                t = sample_times(length)
                frequencies = curve(list(zip(np.linspace(0, length, len(pitches)), pitches)), t, .015) * pitch_factor * rng.normal(1, .008)
                phase = TAU * np.cumsum(frequencies * (1 + .004 * drift(rng, len(t), 60))) / SAMPLE_RATE
                note = (np.sin(phase) + .08 * np.sin(2 * phase)) * np.sin(np.pi * (t / length) ** .7) ** 1.3
                mix_in(signal, note, time, level * rng.uniform(.75, 1))
                time += gap * gap_factor * rng.uniform(.93, 1.07)
    return signal[:sample_count(time + .3)]


def cricket(rng, size, level):
    """Returns one cricket in the grass: groups of three or four chirps, with a pause now and then."""
    signal, pulse_times, time = np.zeros(size), sample_times(.026), rng.random()
    chirp_pulse = np.sin(TAU * rng.uniform(4050, 5100) * (pulse_times - .8 * pulse_times ** 2)) * np.sin(np.pi * (pulse_times / .026) ** .7) ** 2
    chirp_interval, pulses_per_chirp = rng.uniform(.30, .46), rng.integers(3, 5)
    while time < size / SAMPLE_RATE - 1:
        for i in range(pulses_per_chirp):
            mix_in(signal, chirp_pulse, time + .036 * i, level * (.6 + .13 * i))
        time += chirp_interval * rng.uniform(.97, 1.03) + (rng.random() < .04) * rng.uniform(1, 4)
    return signal


def ambience(name):
    """Renders a loop: gusts of wind, leaves that rustle with them, a stream, and the animals that sing."""
    wind_level, leaves_level, stream_level, cricket_level, singers, *rain_levels = AMBIENCE[name]
    rng, size = seeded_rng(name), sample_count(AMBIENCE_SECONDS)
    signal = np.zeros((2, size))
    gusts = np.exp(.42 * np.tanh(1.5 * drift(rng, size, .13)) + .2 * drift(rng, size, .7))
    for side in (0, 1):
        side_gusts = np.roll(gusts, side * sample_count(.8)) * (1 + .15 * drift(rng, size, 2))
        signal[side] += wind_level * (.8 * side_gusts * noise(rng, size, band_gain(130, 420))
                                      + .5 * side_gusts ** 2 * noise(rng, size, band_gain(420, 1000, 1.5)))
        signal[side] += leaves_level * side_gusts ** 2 * grains(rng, size, 12000, band_gain(1300, 3800, 1.5))
        signal[side] += stream_level * (.30 * noise(rng, size, band_gain(450, 1800, 1.5)) + .26 * grains(rng, size, 700, band_gain(1100, 3200, 2)))
        for level in rain_levels:                  # a soft hiss far off, drops on leaves near by
            signal[side] += level * (.55 * (.8 + .2 * side_gusts) * grains(rng, size, 20000, band_gain(900, 5200, 1.2))
                                     + .5 * grains(rng, size, 320, band_gain(700, 2400, 2)))
    bubbles = []                                   # the pitch of each bubble rises
    for frequency in np.exp(rng.normal(np.log(1100), .45, 160)):
        bubble_times = sample_times(.05 * (800 / frequency) ** .5)
        bubbles.append(np.sin(TAU * frequency * (bubble_times + 4 * bubble_times * bubble_times))
                       * np.exp(-bubble_times * frequency / 11) * np.minimum(1, bubble_times / .001))
    for start in rng.uniform(0, AMBIENCE_SECONDS, 60 * AMBIENCE_SECONDS):
        mix_in(signal, bubbles[rng.integers(160)], start, .9 * stream_level * rng.random() ** 3, rng.uniform(-.2, .8), is_loop=True)
    for _ in range(12 if cricket_level else 0):
        mix_in(signal, cricket(rng, size, cricket_level * rng.uniform(.3, .8)),
               AMBIENCE_SECONDS * rng.random(), 1, rng.uniform(-.9, .9), is_loop=True)
    birds = np.zeros((2, size))
    for singer, song_count, level, pan, metres in singers:
        for i in range(song_count):
            start = (i + rng.uniform(.05, .95)) * AMBIENCE_SECONDS / song_count
            mix_in(birds, filter_signal(song(rng, singer), air_gain(metres)), start,
                   level * rng.uniform(.35, 1), pan + rng.normal(0, .1), is_loop=True)
    return signal + birds + .5 * convolve(birds, np.stack([valley_response(), np.roll(valley_response(), 700)]), is_loop=True)


# ------------------------------------------------------------------- tension


def heartbeat(name):
    """A loop for the open scope: eight calm heartbeats, two breaths, one long note of a string."""
    rng, beat_count, beat_seconds = seeded_rng(name), 8, 1.08
    size = sample_count(beat_count * beat_seconds)
    t, signal = np.arange(size) / SAMPLE_RATE, np.zeros(size)
    for i in range(beat_count):
        for offset, frequency, level in ((0, 58, 1), (.31, 72, .62)):
            local_times = sample_times(.3)
            thump = np.sin(TAU * np.cumsum(frequency * (1 + .7 * np.exp(-local_times / .02))) / SAMPLE_RATE) * np.exp(-local_times / .06)
            thump += .4 * np.sin(TAU * frequency * 2.6 * local_times) * np.exp(-local_times / .035)
            thump += .2 * np.sin(TAU * frequency * 5.2 * local_times) * np.exp(-local_times / .018)  # overtone for small loudspeakers
            mix_in(signal, thump * np.minimum(1, local_times / .006), .25 + i * beat_seconds + offset + rng.normal(0, .006), level, is_loop=True)
    for start, length, low, high, level in ((.3, 1.5, 900, 3600, .10), (2.1, 2.0, 350, 1500, .13)):
        for start_of_half in (0, beat_count * beat_seconds / 2):
            local_times = sample_times(length)
            breath = noise(rng, len(local_times), band_gain(low, high)) * np.sin(np.pi * (local_times / length) ** .7) ** 2
            mix_in(signal, breath, start + start_of_half, level, is_loop=True)
    for frequency, level in ((146.83, .045), (220, .03), (293.66, .012)):  # whole cycles, so that they loop
        frequency = round(frequency * size / SAMPLE_RATE) * SAMPLE_RATE / size
        signal += level * np.sin(TAU * frequency * t) * (1 + .5 * np.sin(TAU * t * SAMPLE_RATE / size))
    return signal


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
TWO_LOW_NOTES = "- 4 | - 4 | - 4 | - 4 | - 4 | - 4 | - 4 | - 2.5  A2 .5  D2 1 |"  # eight bars: silence, then two low notes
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
CHORD_PATTERNS = {  # beat, place in the chord, loudness
    'low':    [(0, 0, 1)],
    'walk':   [(0, 0, 1), (2, 1, .7), (3.5, 1, .4)],
    'rolled': [(0, 2, .9), (.5, 3, .6), (1, 4, .8), (1.5, 3, .5), (2, 2, .7), (2.5, 3, .6), (3, 4, .8), (3.5, 3, .5)],
    'sparse': [(1, 2, .7), (1.5, 3, .6), (2, 4, .8)],
}
RHYTHMS = {  # a character for each half beat: loudness 1 to 9, or . for silence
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

# 84 beats a minute, 40 bars, 114 s. `beat` is in samples, so that each bar begins exactly on a sample.
# A part is (first bar, bars, instrument, notes or (chords, pattern), level, pan), or, with a name from
# RHYTHMS, (first bar, bars, rhythm, level, pan).
MENU_MUSIC = dict(
    beat=31500, bars=40, swing=.06, loose=.007, room=(2.2, .8), wet=.42, air=1.0,
    drone=(('D2', .6), ('A2', .5), ('D3', .35)),
    parts=[
        (0, 4, 'mallet', BELL, .22, .35), (0, 4, 'bass', ('D5 G D5 C', 'low'), .45, 0),
        (4, 8, 'lute', THEME, .74, -.15), (4, 8, 'bass', (THEME_CHORDS, 'low'), .5, 0),
        (4, 8, 'guitar', (THEME_CHORDS, 'sparse'), .22, .4), (4, 8, 'bass', TWO_LOW_NOTES, .55, 0),
        (12, 8, 'lute', THEME_AGAIN, .74, -.15), (12, 8, 'bass', (THEME_CHORDS, 'walk'), .5, 0),
        (12, 8, 'guitar', (THEME_CHORDS, 'rolled'), .24, .4), (12, 8, 'brush', .14, .2), (12, 8, 'tok', .3, -.5),
        (12, 8, 'bass', TWO_LOW_NOTES, .55, 0),
        (20, 8, 'mallet', MIDDLE, .27, .15), (20, 8, 'lute', ANSWER, .38, -.4),
        (20, 8, 'bass', (MIDDLE_CHORDS, 'walk'), .5, 0), (20, 8, 'guitar', (MIDDLE_CHORDS, 'rolled'), .26, .45),
        (20, 8, 'fiddle', HELD_MIDDLE, .17, -.25), (20, 8, 'heel', .35, 0), (20, 8, 'brush', .14, .2),
        (28, 8, 'lute', THEME_AGAIN, .74, -.15), (28, 8, 'mallet', SECOND_VOICE, .17, .35),
        (28, 8, 'bass', (THEME_CHORDS, 'walk'), .52, 0), (28, 8, 'guitar', (THEME_CHORDS, 'rolled'), .24, .45),
        (28, 8, 'fiddle', HELD_THEME, .15, -.3),
        (28, 8, 'walk', .35, 0), (28, 8, 'brush', .14, .2), (28, 8, 'tok', .3, -.5), (28, 8, 'bass', TWO_LOW_NOTES, .6, 0),
        (36, 4, 'mallet', BELL, .20, .35), (36, 4, 'bass', ('D5 G D5 Asus', 'low'), .45, 0),
        (36, 4, 'guitar', ('D5 G D5 Asus', 'sparse'), .2, .4),
    ])

# Parts of the same theme, with long pauses.
CALL_1 = "- 4 | - 4 | D4 2  A4 2 | - 4 | - 4 | - 4 | B4 1.5  A4 .5  G4 2 | - 4 |"
CALL_2 = "- 4 | - 4 | D4 1  A4 1.5  G4 .5  A4 1 | B4 3 - 1 | - 4 | - 4 | F4 1  A4 1.5  G4 .5  F4 1 | E4 3 - 1 |"
CALL_3 = "- 4 | A4 1  C5 1.5  B4 .5  A4 1 | B4 1  D5 3 | - 4 | - 4 | C5 .5  B4 .5  A4 1  G4 1  E4 1 | D4 4 | - 4 |"
FAR_LINE = "- 4 | - 4 | - 4 | - 4 | A4 4 | - 4 | - 4 | D4 2 E4 2 |"
ECHO = "- 4 | - 4 | - 4 | - 1 D5 1 A5 2 | - 4 | - 4 | - 4 | - 2 D5 2 |"
LOW_1 = "D2 4 | - 4 | - 2.5 A2 .5 D2 1 | - 4 | D2 4 | - 4 | G2 3 A2 1 | D2 4 |"
LOW_2 = "D2 3 D2 1 | - 4 | D2 3 A2 1 | G2 4 | D2 3 D2 1 | - 4 | F2 3 G2 1 | C2 3 C3 1 |"
LOW_3 = "D2 3 D2 1 | F2 4 | G2 3 D3 1 | G2 4 | A2 3 A2 1 | A2 4 | - 2.5 A2 .5 D2 1 | - 4 |"

# 63 beats a minute, 24 bars, 91 s.
HUNT_MUSIC = dict(
    beat=42000, bars=24, swing=.03, loose=.012, room=(3.4, .6), wet=.70, air=1.6,
    drone=(('D2', .55), ('A2', .45), ('D3', .25), ('A3', .1)),
    parts=[
        (0, 24, 'wait', .36, 0), (0, 24, 'far', .36, .3), (0, 24, 'leaf', .18, -.4), (4, 20, 'clock', .28, .5),
        (0, 24, 'knock', .40, -.5),
        (0, 8, 'bass', LOW_1, .6, 0), (8, 8, 'bass', LOW_2, .6, 0), (16, 8, 'bass', LOW_3, .6, 0),
        (0, 8, 'mallet', CALL_1, .17, .2), (8, 8, 'lute', CALL_2, .50, -.2), (8, 8, 'mallet', ECHO, .16, .5),
        (16, 8, 'mallet', CALL_3, .17, .2), (16, 8, 'lute', ECHO, .22, -.4),
        (0, 24, 'fiddle', FAR_LINE * 3, .07, -.5),
    ])


def notes_of(score, bars):
    """Yields (beat, note, beats until it ends, loudness) for a melody, a chord pattern or a rhythm."""
    if isinstance(score, tuple):
        names, pattern = score
        for bar in range(bars):
            chord = CHORDS[names.split()[bar % len(names.split())]].split()
            for beat, chord_index, loudness in CHORD_PATTERNS[pattern]:
                yield 4 * bar + beat, chord[chord_index], 4 - beat, loudness  # ends when the chord changes
        return
    for bar, bar_text in enumerate(score.strip().strip('|').split('|')):
        words, beat = bar_text.split(), 0.0
        for note, length in zip(words[::2], map(float, words[1::2])):
            if note != '-':
                yield 4 * bar + beat, note, length, 1 if beat == 0 else .88 if length > .5 else .74
            beat += length
        assert beat == 4, 'bar %d of a melody lasts %g beats' % (bar + 1, beat)


def drone(size, voices):
    """Returns held strings: few harmonics, which swell and fade, each with whole cycles in the loop."""
    t, signal = np.arange(size) / SAMPLE_RATE, np.zeros((2, size))
    rng = seeded_rng('drone')
    for note, level in voices:
        for harmonic in range(1, 8):
            for side in (0, 1):
                frequency = round((hz(note) * harmonic + rng.uniform(-.25, .25)) * size / SAMPLE_RATE) * SAMPLE_RATE / size
                swell = 1 + .6 * np.sin(TAU * (rng.integers(4, 14) * t * SAMPLE_RATE / size + rng.random()))
                signal[side] += level * harmonic ** -1.35 * swell * np.sin(TAU * (frequency * t + rng.random()))
    return signal


def music(name):
    piece = {'UI_BGM': MENU_MUSIC, 'BGM_Battle2': HUNT_MUSIC}[name]
    rng, beat_seconds = seeded_rng(name), piece['beat'] / SAMPLE_RATE
    size = piece['bars'] * 4 * piece['beat']
    dry = np.zeros((2, size))

    def play(instrument, beat, note, length_in_beats, loudness, level, pan):
        delay = piece['swing'] * (beat % 1 == .5) * beat_seconds + rng.normal(0, piece['loose'])
        if not isinstance(note, str):                            # a brush: varies each stroke
            note *= rng.choice((.9, .97, 1.04, 1.1))
        sound = INSTRUMENTS[instrument](hz(note))
        held_samples = sample_count(length_in_beats * beat_seconds + .04)
        release = {'lute': .3, 'guitar': .2, 'bass': .15, 'fiddle': .4}.get(instrument)
        if release and held_samples < len(sound):                # the hand leaves the string
            sound = sound[:held_samples + sample_count(release)].copy()
            sound[held_samples:] *= np.linspace(1, 0, len(sound) - held_samples) ** 2
        mix_in(dry, sound, beat * beat_seconds + delay, loudness * level * rng.uniform(.86, 1.06), pan, is_loop=True)

    for first_bar, bars, instrument, *fields in piece['parts']:
        if instrument in RHYTHMS and len(fields) == 2:
            rhythm_instrument, note, pattern = RHYTHMS[instrument]
            for half_beat in range(bars * 8):
                sign = pattern[half_beat % len(pattern)]
                if sign != '.':
                    play(rhythm_instrument, first_bar * 4 + half_beat / 2, note, 2, int(sign) / 9, *fields)
        else:
            score, level, pan = fields
            for beat, note, length_in_beats, loudness in notes_of(score, bars):
                play(instrument, first_bar * 4 + beat, note, length_in_beats, loudness, level, pan)
    wet = convolve(dry, hall_response(*piece['room']), is_loop=True)
    signal = dry + piece['wet'] * wet + .04 * drone(size, piece['drone'])
    brightness_gain = lambda f: 1 + piece['air'] * f * f / (f * f + 1100 ** 2)
    return filter_signal(signal, lambda f: brightness_gain(f) * (1 - .3 / (1 + (f / 110) ** 4)), is_loop=True)


# --------------------------------------------------------------------- clips

# kind: (peak in dBFS or None, loudness in LUFS or None, loop, Vorbis quality)
# Loops are measured as a whole, an animal's call by its loudest 0.4 seconds.
CLIP_KINDS = {
    'interface': (-12, None, False, 4), 'interface loop': (-10, None, True, 4), 'steel': (-6, None, False, 5),
    'shot': (-3, None, False, 7), 'silenced': (-9, None, False, 6), 'echo': (-8, None, False, 5), 'impact': (-8, None, False, 4),
    'murmur': (-24, None, False, 4),
    # Steps of animals.
    'Light': (-10, None, False, 3), 'Middle': (-5, None, False, 3), 'Heavy': (-5, None, False, 3),
    'animal': (None, -18, False, 5), 'ambience': (None, -28, True, 3), 'tension': (None, -30, True, 4), 'music': (None, -20, True, 4),
}
CLIPS = {name: (interface, 'interface') for name in INTERFACE}
CLIPS.update({name: (interface, 'steel') for name in OUTDOOR_SOUNDS})
CLIPS.update({'Chest_Shiver': (interface, 'murmur'), 'Chest_Burst': (interface, 'impact')})
CLIPS.update({'touzi': (dice, 'interface'), 'matching1': (search_loop, 'interface loop')})
CLIPS.update({name: (shot, 'silenced' if 'Silenced' in name else 'shot') for name in RIFLES})
CLIPS.update({'zidan_Iron': (ricochet, 'impact'), 'zidan_Concrete': (stone, 'impact'),
              **{'zidan_' + ground: (soil, 'impact') for ground in ('Grass', 'Snow', 'Ice', 'Water', 'Sand')},
              'penxue1': (thud, 'impact'), 'penxue2': (thud, 'impact')})
CLIPS.update({'Echo_' + land: (echo, 'echo') for land in ECHOES})
CLIPS.update({'Play_move_%d' % i: (boot_step, 'interface') for i in (1, 2, 3)})
CLIPS.update({f'Step_{ground}_{weight}_{take}': (animal_step, weight)
              for ground in ('Grass', 'Snow', 'Ice', 'Water', 'Sand') for weight in STEP_WEIGHTS for take in (1, 2)})
CLIPS.update({name: (animal, 'animal') for name in ANIMALS})
CLIPS.update({name: (ambience, 'ambience') for name in AMBIENCE})
CLIPS.update({'Player_Injured': (heartbeat, 'tension'), 'UI_BGM': (music, 'music'), 'BGM_Battle2': (music, 'music')})


def loudness(signal, is_integrated=True):
    """Loudness in LUFS (ITU-R BS.1770): integrated with gates, or the loudest 0.4 seconds."""
    signal = np.atleast_2d(signal)
    z = np.exp(-1j * TAU * np.fft.rfftfreq(signal.shape[1], 1 / SAMPLE_RATE) / SAMPLE_RATE)
    k, q, high_gain = np.tan(np.pi * 1681.97445 / SAMPLE_RATE), .70717524, 10 ** (3.99984385 / 20)
    mid_gain = high_gain ** .499666774
    shelf = (high_gain + mid_gain * k / q + k * k + 2 * (k * k - high_gain) * z + (high_gain - mid_gain * k / q + k * k) * z * z) \
        / (1 + k / q + k * k + 2 * (k * k - 1) * z + (1 - k / q + k * k) * z * z)
    k, q = np.tan(np.pi * 38.1354709 / SAMPLE_RATE), .50032704
    low_cut = (1 - 2 * z + z * z) / (1 + 2 * (k * k - 1) / (1 + k / q + k * k) * z
                                     + (1 - k / q + k * k) / (1 + k / q + k * k) * z * z)
    power = (np.fft.irfft(np.fft.rfft(signal) * shelf * low_cut, signal.shape[1]) ** 2).sum(0)
    cumulative_power = np.concatenate([[0], np.cumsum(power)])
    starts = np.arange(0, max(1, signal.shape[1] - SAMPLE_RATE * 2 // 5), SAMPLE_RATE // 10)
    block_powers = (cumulative_power[np.minimum(starts + SAMPLE_RATE * 2 // 5, signal.shape[1])] - cumulative_power[starts]) / (SAMPLE_RATE * 2 / 5)
    if not is_integrated:
        return -.691 + 10 * np.log10(block_powers.max())
    block_powers = block_powers[block_powers > 10 ** ((-70 + .691) / 10)]
    block_powers = block_powers[block_powers > block_powers.mean() / 10]
    return -.691 + 10 * np.log10(block_powers.mean())


def finish(signal, kind):
    """Removes rumble and DC, cuts the silence, fades the edges and sets the level."""
    peak, target_loudness, is_loop, _ = CLIP_KINDS[kind]
    signal = filter_signal(signal, band_gain(32, 1e9, 3), is_loop)
    if is_loop:  # starts a little before the beat, where the signal is near zero
        amplitude = np.abs(np.atleast_2d(signal)).sum(0)[-SAMPLE_RATE // 20:]
        signal = np.roll(signal, len(amplitude) - int((amplitude[1:] + np.abs(np.diff(amplitude))).argmin()) - 1, -1)
    else:
        signal = signal[:np.flatnonzero(np.abs(signal) > np.abs(signal).max() * 10 ** (-54 / 20))[-1] + 1]
        fade_in, fade_out = sample_count(.0003), min(len(signal) // 4, sample_count(.06))
        signal[:fade_in] *= np.linspace(0, 1, fade_in)
        signal[-fade_out:] *= np.cos(np.linspace(0, np.pi / 2, fade_out)) ** 2
    if target_loudness is None:
        return signal * 10 ** (peak / 20) / np.abs(signal).max()
    signal = signal * 10 ** ((target_loudness - loudness(signal, is_loop)) / 20)
    is_too_loud = np.abs(signal) > .4  # compresses rare peaks, so that several sounds can play together
    return np.where(is_too_loud, np.sign(signal) * (.4 + .3 * np.tanh((np.abs(signal) - .4) / .3)), signal)


def render(name):
    make_sound, kind = CLIPS[name]
    signal = np.atleast_2d(finish(make_sound(name), kind))
    path = os.path.join(AUDIO_FOLDER, name)
    with wave.open(path + '.wav', 'wb') as file:
        file.setnchannels(len(signal))
        file.setsampwidth(2)
        file.setframerate(SAMPLE_RATE)
        file.writeframes((signal.T * 32767).round().astype('<i2').tobytes())
    subprocess.run(['oggenc', '-Q', '-q', str(CLIP_KINDS[kind][3]), '-s', '1', '-o', path + '.ogg', path + '.wav'], check=True)
    os.remove(path + '.wav')
    return '%-22s %-14s %7.2f s  peak %6.1f dBFS  %6.1f LUFS' % (
        name, kind, signal.shape[1] / SAMPLE_RATE, 20 * np.log10(np.abs(signal).max()), loudness(signal))


def main():
    names = sys.argv[1:] or list(CLIPS)
    unknown_names = [name for name in names if name not in CLIPS]
    if unknown_names:
        sys.exit('no such clip: ' + ', '.join(unknown_names))
    os.makedirs(AUDIO_FOLDER, exist_ok=True)
    names.sort(key=lambda name: CLIPS[name][1] not in ('music', 'ambience'))      # the long ones first
    with ProcessPoolExecutor(WORKERS) as pool:
        for line in pool.map(render, names):
            print(line, flush=True)


if __name__ == '__main__':
    main()
