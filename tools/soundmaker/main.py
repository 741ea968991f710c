"""Makes sounds of data/sounds: tools/sounds calls it."""
import subprocess
import sys
import tempfile
import wave

import numpy as np
from scipy import signal

RATE = 48000


def time(seconds):
    return np.arange(int(seconds * RATE)) / RATE


def knock(seconds, modes):
    """Something hard is struck. Each mode: Hz, loudness, seconds until it is 60 dB down."""
    t = time(seconds)
    return sum(loudness * np.sin(2 * np.pi * hertz * t) * 10 ** (-3 * t / fall) for hertz, loudness, fall in modes)


def hiss(seconds, low, high, fall):
    t = time(seconds)
    chance = np.random.default_rng([low, high])  # the same each time
    noise = signal.sosfilt(signal.butter(2, [low, high], 'bp', fs=RATE, output='sos'), chance.standard_normal(len(t)))
    return noise / np.abs(noise).max() * 10 ** (-3 * t / fall)


def horn(hertz, seconds, rise=.04, fall=.5):
    """Partials up to 4 kHz, softer and softer: a phone's speaker plays those alone."""
    t = time(seconds)
    tone = sum(np.sin(2 * np.pi * hertz * k * t + k) / k ** 1.3 for k in range(1, int(4000 / hertz)))
    return tone * np.minimum(t / rise, 1) * np.minimum((seconds - t) / fall, 1)


def together(seconds, *parts):
    """Each part: when it begins, and its samples."""
    whole = np.zeros(int(seconds * RATE))
    for start, samples in parts:
        first = int(start * RATE)
        samples = samples[:len(whole) - first]
        whole[first:first + len(samples)] += samples
    return whole


RECIPES = {
    'ballista': lambda: together(
        .45, (0, .9 * hiss(.05, 1200, 6000, .03)),
        (0, knock(.45, [(95, .6, .2), (392, .7, .25), (588, .5, .2), (1180, .35, .12), (1770, .2, .08)])),
        (.01, .35 * hiss(.3, 700, 2500, .22))),
    'boss': lambda: together(
        2.6, (0, .5 * horn(110, 1.1, .05, .4)), (0, .7 * horn(220, 1.1, .05, .4)), (0, .7 * horn(329.6, 1.1, .05, .4)),
        (.9, .5 * horn(98, 1.7, .05, 1.2)), (.9, .7 * horn(196, 1.7, .05, 1.2)), (.9, .7 * horn(293.7, 1.7, .05, 1.2)),
        (.9, .3 * hiss(.2, 300, 1500, .15))),
    'coin': lambda: together(
        .3, (0, knock(.3, [(2093, .7, .22), (3140, .5, .16), (5270, .3, .1), (7400, .12, .06)]))),
    'boulder-lands': lambda: together(
        .7, (0, knock(.7, [(70, .7, .45), (160, .9, .35), (340, .8, .25), (610, .5, .15), (980, .3, .1)])),
        (0, .7 * hiss(.3, 300, 2500, .2)), (.05, .3 * hiss(.6, 800, 4000, .5))),
    'hero-joins': lambda: together(
        .6, (0, horn(392, .3, .02, .2)), (.14, horn(587.3, .45, .02, .35))),
    'hit': lambda: together(
        .14, (0, knock(.14, [(310, .5, .08), (620, .8, .07), (1150, .5, .05), (1900, .3, .03)])),
        (0, .6 * hiss(.05, 2000, 7000, .025))),
    'lose': lambda: together(
        4.2, (0, horn(440, .6)), (.45, horn(349.2, .6)), (.9, horn(293.7, .7)),
        (1.5, .8 * horn(220, 2.5, .08, 1.8)), (1.5, .7 * horn(293.7, 2.5, .08, 1.8)),
        (1.5, .6 * horn(349.2, 2.5, .08, 1.8))),
    'trap-laid': lambda: together(
        .3, (0, knock(.2, [(210, .8, .12), (480, .7, .09), (900, .4, .06)])),
        (.09, knock(.2, [(260, .8, .1), (560, .7, .08), (1080, .4, .05)])), (.09, .4 * hiss(.1, 1200, 5000, .05))),
    'wall-hit': lambda: together(
        .35, (0, knock(.35, [(150, .5, .18), (430, .8, .13), (760, .6, .1), (1240, .4, .07), (2100, .2, .04)])),
        (0, .5 * hiss(.1, 1500, 5000, .05)), (.03, .2 * hiss(.25, 900, 3500, .2))),
}


def lift(samples, rate, drive=6, share=.8, cut=.7):
    """Distorts what lies below 350 Hz, which adds partials above it: right for drums and stones, not for music."""
    def band(kind, hertz, order=2):
        return signal.sosfilt(signal.butter(order, hertz, kind, fs=rate, output='sos'), samples)
    low = band('lp', 350)
    top = abs(low).max()
    partials = signal.butter(2, [400, 2600], 'bp', fs=rate, output='sos')
    return samples - cut * band('lp', 180, 1) + share * signal.sosfilt(partials, np.tanh(drive * low / top + .35)) * top


def brighten(samples, rate):
    """6 dB more of what lies above 400 Hz, without distortion."""
    return samples + signal.sosfilt(signal.butter(1, 400, 'hp', fs=rate, output='sos'), samples)


def write(name, samples, rate, peak=.7):
    samples = samples * (peak / np.abs(samples).max())
    end = min(200, len(samples))
    samples[-end:] *= np.linspace(1, 0, end)
    with tempfile.NamedTemporaryFile(suffix='.wav') as recording:
        with wave.open(recording.name, 'wb') as file:
            file.setparams((1, 2, rate, 0, 'NONE', ''))
            file.writeframes((samples * 32767).astype('<i2').tobytes())
        subprocess.run(['oggenc', '--quiet', '--serial', '1', '-q', '4', '-o', f'data/sounds/{name}.ogg', recording.name],
                       check=True)


def read(name):
    with tempfile.NamedTemporaryFile(suffix='.wav') as recording:
        subprocess.run(['oggdec', '--quiet', '-o', recording.name, f'data/sounds/{name}.ogg'], check=True)
        with wave.open(recording.name) as file:
            samples = np.frombuffer(file.readframes(file.getnframes()), '<i2') / 32768
            return samples.reshape(-1, file.getnchannels()).mean(axis=1), file.getframerate()


if __name__ == '__main__':
    what, *names = sys.argv[1:]
    if what == 'make':
        for sound in RECIPES if names == ['all'] else names:
            if sound not in RECIPES:
                sys.exit(f'There is no recipe for {sound}: there are {", ".join(RECIPES)}')
            write(sound, RECIPES[sound](), RATE)
    else:
        change, peak = {'lift': (lift, .7), 'brighten': (brighten, .8)}[what]  # music has few peaks
        for sound in names:
            recorded, its_rate = read(sound)
            write(sound, change(recorded, its_rate), its_rate, peak)
