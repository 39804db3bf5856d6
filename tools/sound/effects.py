#!/usr/bin/env python3
"""The short sounds and the ambient loops. Writes content/sounds/.

    tools/sound/effects.py [NAME ...]
"""
import sys
from synth import *

SOUNDS = {}
def sound(paint): SOUNDS[paint.__name__] = paint; return paint
def knock(f, length=0.12, hard=0.3):
    t = seconds(length)
    return np.sin(2 * np.pi * f * t * (1 + 0.3 * np.exp(-t * 60))) * np.exp(-t * 38) + hard * band(noise(length), 800,
        5000) * np.exp(-t * 220)

def rustle(length, low=1800, high=8000, grains=40, sharp=120):
    """Many small dry noises: leaves, grass, straw."""
    total = np.zeros(int((length + 0.1) * RATE))
    for _ in range(grains):
        piece = noise(0.05) * np.exp(-seconds(0.05) * sharp)
        at = int(dice.beta(1.6, 2.2) * length * RATE)
        total[at:at + len(piece)] += piece * dice.uniform(0.2, 1)
    return band(total, low, high)
def arpeggio(notes, step, track, at=0.0, volume=1.0, voice=bell, **more):
    for i, note in enumerate(notes):
        track.put(voice(pitch(note), **more), at + i * step, volume, (i / max(1, len(notes) - 1) - 0.5) * 0.6)
    return track


@sound
def ui_click(): Track(0.2).put(knock(620, 0.09, 0.22)).put(knock(1240, 0.06, 0), 0, 0.3).save('ui_click', 0.42)
@sound
def popup():
    (Track(0.6)
        .put(fade(glide(300, 620, 0.13, 0.6) * np.exp(-seconds(0.13) * 8)), 0, 0.7)
        .put(bell(pitch('G5'), 0.5, 1), 0.07, 0.5)
        .put(bell(pitch('D6'), 0.5, 1), 0.12, 0.4)
        .room(0.5, 0.15)
        .save('popup', 0.45))

@sound
def popup_close():
    (Track(0.4)
        .put(fade(glide(560, 300, 0.12) * np.exp(-seconds(0.12) * 10)), 0, 0.8)
        .put(knock(330, 0.1, 0.2), 0.04, 0.5)
        .save('popup_close', 0.36))


def clink(f):
    t = seconds(0.5)
    return sum(a * np.exp(-t * d) * np.sin(2 * np.pi * f * k * t)
        for k, a, d in ((1, 1, 14), (1.51, 0.7, 18), (2.32, 0.5, 24), (3.9, 0.25, 40)))

@sound
def coins():
    track = Track(1)
    for i, f in enumerate((2450, 3100, 2750, 3500, 2900, 3900)):
        track.put(clink(f), i * 0.062 + dice.uniform(0, 0.012), 0.9 - i * 0.08, dice.uniform(-0.5, 0.5))
    track.room(0.5, 0.12).save('coins', 0.42)
@sound
def gain(): arpeggio(('G5', 'B5', 'D6'), 0.055, Track(1), length=0.7).room(0.6, 0.18).save('gain', 0.45)
# What lands on a counter soon after another climbs the scale.
SCALE = (0, 2, 4, 7, 9, 12)
@sound
def coin():
    for i, step in enumerate(SCALE):
        (Track(0.45)
            .put(clink(2500 * 2 ** (step / 24))[:int(0.3 * RATE)], 0, 0.55)
            .put(bell(pitch('C6') + step, 0.4), 0.004, 0.5)
            .room(0.3, 0.08)
            .save(f'coin_{i + 1}', 0.3))
@sound
def xp():
    for i, step in enumerate(SCALE):
        (Track(0.5)
            .put(bell(pitch('G5') + step, 0.45, 1), 0, 0.8)
            .put(bell(pitch('G6') + step, 0.3), 0.03, 0.25)
            .room(0.35, 0.12)
            .save(f'xp_{i + 1}', 0.3))
@sound
def ruby():
    (Track(0.8)
        .put(bell(pitch('E6'), 0.6), 0, 0.7, -0.2)
        .put(bell(pitch('B6'), 0.7), 0.07, 0.6, 0.2)
        .put(clink(4200), 0.02, 0.2)
        .room(0.6, 0.2)
        .save('ruby', 0.36))

@sound
def spend():
    Track(0.7).put(clink(2300), 0, 0.8).put(clink(1900), 0.07, 0.7).put(knock(260, 0.14, 0.3), 0.03, 0.6).save('spend', 0.38)

@sound
def seed(): Track(0.7).put(rustle(0.28, 2500, 9000, 26, 260), 0, 1).put(knock(190, 0.15, 0.1), 0.16, 0.18).save('seed', 0.4)
@sound
def sickle():
    t = seconds(0.22)
    swish = band(noise(0.22), 2500, 9000) * np.sin(np.pi * t / 0.22) ** 3
    Track(0.7).put(swish, 0, 0.6, -0.3).put(rustle(0.22, 1500, 7000, 45), 0.07, 1, 0.2).save('sickle', 0.5)
@sound
def field():
    (Track(0.8)
        .put(band(noise(0.2) * np.exp(-seconds(0.2) * 20), 120, 1100), 0, 1.6)
        .put(rustle(0.25, 700, 3500, 30, 90), 0.05, 0.7)
        .put(knock(110, 0.2, 0), 0, 0.5)
        .save('field', 0.5))

@sound
def tree_bush():
    (Track(0.9)
        .put(rustle(0.5, 2200, 8500, 90, 80), 0, 1, -0.2)
        .put(knock(420, 0.1, 0.1), 0.2, 0.35)
        .put(knock(520, 0.1, 0.1), 0.29, 0.3)
        .save('tree_bush', 0.45))

@sound
def feed():
    track = Track(1).put(rustle(0.45, 1200, 6000, 110, 160), 0, 0.8)
    for i in range(4): track.put(knock(dice.uniform(700, 1000), 0.05, 0.5), 0.3 + i * 0.085, 0.25, 0.2)
    track.save('feed', 0.42)


def cluck(f, length, bend=1.25):
    """A hen's throat: a buzz through two moving vowels."""
    t = seconds(length)
    pitch_ = f * (1 + (bend - 1) * np.sin(np.pi * t / length))
    buzz = signal.sawtooth(2 * np.pi * np.cumsum(pitch_) / RATE)
    return (band(buzz, 700, 1500) + 0.7 * band(buzz, 2000, 3200)) * np.sin(np.pi * np.clip(t / length, 0, 1)) ** 0.7
@sound
def chicken_ingathering():
    track = Track(1.2)
    for at, f, length, volume in ((0, 380, 0.07, 0.6), (0.15, 390, 0.07, 0.6), (0.30, 400, 0.08, 0.7), (0.45, 470, 0.26, 1)):
        track.put(cluck(f, length, 1.5 if length > 0.2 else 1.2), at, volume)
    track.room(0.4, 0.12).save('chicken_ingathering', 0.42)
@sound
def cow_ingathering():
    length = 1.15
    t = seconds(length)
    f = 118 + 34 * np.sin(np.pi * (t / length) ** 0.8) - 12 * t
    buzz = signal.sawtooth(2 * np.pi * np.cumsum(f * (1 + 0.008 * np.sin(2 * np.pi * 6 * t))) / RATE)
    open_ = np.clip(t / 0.35, 0, 1)
    moo = band(buzz, 150, 420) * 1.2 + band(buzz, 500, 900) * open_ + 0.25 * band(buzz, 1900, 2600) * open_
    (Track(1.6)
        .put(moo * np.minimum(1, t / 0.12) * np.clip((length - t) / 0.35, 0, 1))
        .room(0.7, 0.2)
        .save('cow_ingathering', 0.45))
@sound
def sheep():
    length = 0.8
    t = seconds(length)
    f = 330 - 50 * t
    buzz = signal.sawtooth(2 * np.pi * np.cumsum(f * (1 + 0.03 * np.sin(2 * np.pi * 9 * t))) / RATE)
    shake = 0.65 + 0.35 * np.sin(2 * np.pi * 9 * t)
    (Track(1.2)
        .put((band(buzz, 600, 1200) + 0.6 * band(buzz, 1700, 2600)) * shake * np.minimum(1,
            t / 0.05) * np.clip((length - t) / 0.2, 0, 1))
        .room(0.5, 0.15)
        .save('sheep', 0.4))


def hammer(f=520): return knock(f, 0.16, 0.8) + 0.35 * np.pad(clink(1850), (0, 0))[:int(0.16 * RATE)]
@sound
def build():
    track = Track(1.2)
    for i, at in enumerate((0, 0.19, 0.38)): track.put(hammer(480 + i * 35), at, 0.8 + i * 0.1, -0.2 + i * 0.2)
    (track.put(bell(pitch('G5'), 0.7, 1), 0.55, 0.5)
        .put(bell(pitch('D6'), 0.7, 1), 0.62, 0.45)
        .room(0.5, 0.15)
        .save('build', 0.5))
@sound
def put():
    (Track(0.5)
        .put(knock(150, 0.24, 0.25), 0, 1)
        .put(knock(310, 0.12, 0.3), 0.015, 0.5)
        .put(rustle(0.12, 900, 4000, 12), 0.02, 0.25)
        .save('put', 0.55))

@sound
def stone():
    track = Track(1.1).put(clink(1500), 0, 0.5).put(knock(300, 0.1, 1.2), 0, 0.8)
    for i in range(9):
        track.put(knock(dice.uniform(160, 420), 0.13, 0.8), 0.11 + i * 0.045 + dice.uniform(0, 0.02), 0.75 - i * 0.06,
            dice.uniform(-0.5, 0.5))
    track.room(0.5, 0.15).save('stone', 0.52)
@sound
def remove_tree():
    track = Track(1.6)
    for at in (0, 0.2): track.put(knock(240, 0.16, 1.0), at, 0.9)
    creak = band(signal.square(2 * np.pi * np.cumsum(np.linspace(60, 170, int(0.4 * RATE))) / RATE), 500,
        1600) * np.sin(np.pi * seconds(0.4) / 0.4)
    (track.put(creak, 0.36, 0.22)
        .put(rustle(0.45, 1200, 7000, 120, 70), 0.6, 0.9)
        .put(knock(85, 0.4, 0.2), 0.86, 1.1)
        .room(0.6, 0.15)
        .save('remove_tree', 0.55))
@sound
def remove_grass():
    (Track(0.5)
        .put(rustle(0.16, 2000, 9000, 34), 0, 1, -0.2)
        .put(rustle(0.16, 2000, 9000, 34), 0.13, 0.9, 0.2)
        .save('remove_grass', 0.42))


@sound
def levelup():
    track = Track(2.6); arpeggio(('G4', 'B4', 'D5', 'G5', 'B5', 'D6'), 0.085, track, 0, 0.6, length=1.2)
    for note in ('G4', 'B4', 'D5', 'G5'): track.put(pluck(pitch(note), 1.8, 0.8), 0.56, 0.7)
    for note, at in (('G5', 0.56), ('B5', 0.56), ('D6', 0.56), ('G6', 0.72)): track.put(bell(pitch(note), 1.8), at, 0.45)
    track.room(1.3, 0.3).save('levelup', 0.6)
@sound
def reward():
    track = arpeggio(('C5', 'E5', 'G5', 'C6'), 0.07, Track(2), 0, 0.7, length=1.0)
    (track.put(bell(pitch('E6'), 1.2), 0.34, 0.6, 0.3)
        .put(bell(pitch('G6'), 1.2), 0.42, 0.45, -0.3)
        .room(1.0, 0.28)
        .save('reward', 0.52))

@sound
def error():
    (Track(0.6)
        .put(pluck(pitch('E3'), 0.4, 0.5), 0, 1)
        .put(pluck(pitch('C3'), 0.5, 0.5), 0.12, 1)
        .put(knock(150, 0.1, 0.1), 0.12, 0.4)
        .save('error', 0.45))

@sound
def chest():
    t = seconds(0.35)
    creak = band(signal.sawtooth(2 * np.pi * np.cumsum(80 + 120 * t / 0.35 + 14 * np.sin(2 * np.pi * 19 * t)) / RATE), 500,
        1800) * np.sin(np.pi * t / 0.35)
    track = Track(2.2).put(knock(200, 0.14, 0.5), 0, 0.8).put(creak, 0.06, 0.3)
    arpeggio(('E5', 'G#5', 'B5', 'E6', 'G#6'), 0.06, track, 0.36, 0.55, length=1.1).room(1.1, 0.3).save('chest', 0.5)
@sound
def mill():
    track = Track(1.8)
    for i in range(6):
        track.put(knock(150 + 20 * (i % 2), 0.14, 0.25), i * 0.24, 0.5, 0.3 * (-1) ** i).put(rustle(0.2, 500, 2500, 26, 60),
            i * 0.24 + 0.05, 0.35)
    track.save('mill', 0.42)
@sound
def water():
    track = Track(1.2).put(band(noise(0.7), 500, 3500) * np.sin(np.pi * seconds(0.7) / 0.7) ** 1.5, 0, 0.18)
    for _ in range(16):
        f = dice.uniform(500, 1500)
        track.put(fade(glide(f, f * 1.9, 0.06) * np.exp(-seconds(0.06) * 25)), dice.uniform(0, 0.65), dice.uniform(0.2, 0.6),
            dice.uniform(-0.6, 0.6))
    track.room(0.5, 0.15).save('water', 0.42)
@sound
def splash():
    t = seconds(0.8)
    (Track(1.4)
        .put(band(noise(0.8), 400, 6000) * np.minimum(1, t / 0.02) * np.exp(-t * 6), 0, 0.7)
        .put(fade(glide(420, 130, 0.2) * np.exp(-seconds(0.2) * 12)), 0, 0.6)
        .room(0.6, 0.2)
        .save('splash', 0.45))

@sound
def whistle():
    track = Track(2)
    for at, length in ((0, 0.28), (0.36, 0.75)):
        t = seconds(length)
        shape = np.minimum(1, t / 0.04) * np.clip((length - t) / 0.12, 0, 1)
        tone = sum(np.sin(2 * np.pi * f * t * (1 + 0.002 * np.sin(40 * t))) for f in (392, 494, 587, 784))
        track.put((tone * 0.3 + 0.12 * band(noise(length), 1500, 5000)) * shape, at)
    track.room(1.0, 0.3).save('whistle', 0.42)
@sound
def whoosh(): t = seconds(0.3); Track(0.5).put(band(noise(0.3), 500, 3800) * np.sin(np.pi * t / 0.3) ** 2).save('whoosh', 0.28)
@sound
def explosion():
    t = seconds(1.1)
    (Track(1.8)
        .put(band(noise(1.1), None, 900) * np.exp(-t * 5), 0, 1.4)
        .put(fade(glide(120, 38, 0.6) * np.exp(-seconds(0.6) * 6)), 0, 1.2)
        .put(rustle(0.7, 600, 4000, 60, 70), 0.15, 0.4)
        .room(0.9, 0.25)
        .save('explosion', 0.6))
@sound
def bees():
    t = seconds(1.4); track = Track(1.8)
    for f, side in ((215, -0.5), (238, 0.4), (262, 0)):
        track.put(band(signal.sawtooth(2 * np.pi * np.cumsum(f * (1 + 0.06 * np.sin(2 * np.pi * dice.uniform(1,
            3) * t + side))) / RATE), 250, 2400) * np.sin(np.pi * t / 1.4), 0, 0.5, side)
    track.save('bees', 0.3)


@sound
def honey():
    (Track(1.2)
        .put(fade(glide(260, 520, 0.16) * np.exp(-seconds(0.16) * 9)), 0, 0.8)
        .put(fade(glide(330, 640, 0.14) * np.exp(-seconds(0.14) * 9)), 0.13, 0.7)
        .put(bell(pitch('A5'), 0.7, 1), 0.26, 0.5)
        .room(0.5, 0.15)
        .save('honey', 0.42))

@sound
def touch(): Track(0.2).put(knock(420, 0.08, 0.12)).save('touch', 0.32)
@sound
def boat_1():
    """Oars: wood knocks, water runs off."""
    track = Track(2)
    for at in (0, 0.7):
        track.put(knock(210, 0.12, 0.2), at, 0.4, -0.3).put(band(noise(0.45), 500,
            4200) * np.sin(np.pi * seconds(0.45) / 0.45) ** 2, at + 0.08, 0.25, 0.2)
    track.room(0.6, 0.2).save('boat_1', 0.4)
@sound
def boat_2():
    """A ship's horn from the bay."""
    length = 1.3
    t = seconds(length)
    horn = sum(signal.sawtooth(2 * np.pi * f * t) for f in (138, 174.5, 207))
    (Track(2.4)
        .put(band(horn, 90, 900) * np.minimum(1, t / 0.12) * np.clip((length - t) / 0.3, 0, 1), 0, 0.5)
        .room(1.8, 0.45, 2500)
        .save('boat_2', 0.42))
@sound
def car():
    """Two hoots, and an old engine purrs."""
    length = 2.6; t = seconds(length); turns = np.cumsum(15 + 5 * np.sin(np.pi * t / length)) / RATE % 1
    purr = (np.sin(2 * np.pi * 84 * t) + 0.6 * band(noise(length), 150, 1400)) * np.exp(-turns * 5)
    track = Track(3).put(purr * np.sin(np.pi * t / length) ** 0.7, 0.1, 0.42)
    for at, long in ((0, 0.13), (0.2, 0.2)):
        t = seconds(long); hoot = sum(signal.sawtooth(2 * np.pi * f * t) for f in (349, 440))
        track.put(band(hoot, 250, 1800) * np.minimum(1, t / 0.015) * np.clip((long - t) / 0.04, 0, 1), at, 0.3)
    track.room(0.7, 0.2).save('car', 0.4)


# ---- loops -------------------------------------------------------------------------------------

def round_noise(length, shape):
    """Noise without a seam: its spectrum is drawn, not its samples."""
    n = int(length * RATE)
    f = np.fft.rfftfreq(n, 1 / RATE)
    spectrum = shape(np.maximum(f, 1)) * np.exp(2j * np.pi * dice.random(len(f)))
    made = np.fft.irfft(spectrum, n)
    return made / made.std()

def swell(length, waves, seed=0):
    t = seconds(length) / length
    grains = np.random.default_rng(seed)
    return sum(np.sin(2 * np.pi * (k * t + grains.random())) / k ** 0.5 for k in waves)


def chirps(kind):
    """A bird's phrase."""
    parts = {'tit': [(3900, 3300, 0.13), (0, 0, 0.06), (3000, 2900, 0.15), (0, 0, 0.05), (3900, 3300, 0.13), (0, 0, 0.06),
        (3000, 2900, 0.15)], 'finch': [(2600 + 260 * i, 3500 + 200 * (i % 3), 0.055) for i in range(9)] + [(4800, 2300, 0.16)],
             'robin': [(dice.uniform(2400, 4300), dice.uniform(2600, 5200), dice.uniform(0.05, 0.14)) for _ in range(8)],
             'cuckoo': [(705, 690, 0.2), (0, 0, 0.16), (560, 555, 0.3)], 'sparrow': [(4300, 3600, 0.06), (0, 0, 0.1)] * 3}[kind]
    pieces = []
    for a, b, length in parts:
        if not a: pieces.append(np.zeros(int(length * RATE))); continue
        t = seconds(length); pieces.append(fade(glide(a, b, length)[:len(t)] * np.sin(np.pi * t / length) ** 0.7, 0.006, 0.01))
    return np.concatenate(pieces)


@sound
def ambient_forest():
    length = 36; track = Track(length, True)
    for side in (-1, 1):
        track.put(round_noise(length, lambda f: 1 / (1 + (f / 380) ** 1.5) * (f > 70)) * (0.55 + 0.16 * swell(length, (2, 3, 5),
            side + 2)), 0, 0.22, side * 0.8).put(round_noise(length,
            lambda f: np.exp(-((f - 4200) / 1900) ** 2)) * np.clip(0.3 + 0.3 * swell(length, (3, 4, 7), side + 5), 0, 1) ** 1.5,
            0, 0.07, side * 0.7)
    for at, kind, side, volume in ((1.2, 'tit', -0.6, 0.20), (4.6, 'robin', 0.5, 0.15), (7.9, 'sparrow', 0.1, 0.13),
            (10.4, 'finch', -0.3, 0.16), (13.7, 'cuckoo', 0.8, 0.13), (15.2, 'cuckoo', 0.8, 0.13), (18.3, 'robin', -0.7, 0.13),
            (21.0, 'tit', 0.4, 0.15), (24.6, 'finch', 0.7, 0.12), (27.5, 'sparrow', -0.4, 0.13), (29.8, 'robin', 0.2, 0.16),
            (33.4, 'tit', -0.8, 0.10)):
        track.put(chirps(kind), at, volume, side)
    track.room(1.8, 0.35, 7000).save('ambient_forest', loudness=-31, quality=3)
@sound
def ambient_ocean():
    length = 32; track = Track(length, True)
    for side in (-1, 1):
        rise = np.clip(0.45 + 0.4 * np.sin(2 * np.pi * (4 * seconds(length) / length + 0.04 * side)) + 0.12 * swell(length,
            (3, 7), 3 + side), 0.05, 2) ** 2
        track.put(round_noise(length, lambda f: 1 / (1 + (f / 300) ** 1.3) * (f > 50)) * (0.3 + rise), 0, 0.5,
            side * 0.75).put(round_noise(length, lambda f: (f > 700) / (1 + (f / 3500) ** 2)) * np.roll(rise,
            int(0.9 * RATE)) ** 1.4, 0, 0.16, side * 0.75)
    for at, side in ((6.5, 0.5), (7.3, 0.55), (20.4, -0.6), (21.1, -0.55), (21.8, -0.5)):
        t = seconds(0.42)
        cry = signal.sawtooth(2 * np.pi * np.cumsum(1150 + 420 * np.sin(np.pi * (t / 0.42) ** 0.6)) / RATE)
        track.put(band(cry, 1000, 3200) * np.sin(np.pi * t / 0.42), at, 0.06, side)
    track.room(1.6, 0.25, 6000).save('ambient_ocean', loudness=-29, quality=3)
@sound
def submarine():
    """The hatch falls shut, air escapes, a ping wanders off."""
    track = Track(3.4)
    track.put(knock(150, 0.3, 0.5), 0, 0.8).put(knock(95, 0.35, 0.3), 0.07, 0.7)
    air = noise(1.5) * np.minimum(1, seconds(1.5) * 5) * np.exp(-seconds(1.5) * 2.2)
    track.put(fade(band(air, 500, 2600)), 0.3, 0.34, -0.3)
    for i in range(34):
        f = dice.uniform(260, 820); at = 0.4 + 2.0 * dice.beta(1.3, 2.2)
        track.put(fade(glide(f, f * 1.9, 0.08) * np.exp(-seconds(0.08) * 18)), at, dice.uniform(0.12, 0.3), dice.uniform(-0.7, 0.7))
    for at, volume, side in ((0.75, 0.42, 0.0), (1.35, 0.16, 0.5), (1.95, 0.06, -0.5)): track.put(bell(pitch('B5'), 1.3), at, volume, side)
    track.room(1.6, 0.35, 3500).save('submarine', 0.45)
@sound
def ambient_submarine():
    length = 24; track = Track(length, True); t = seconds(length)
    for f, volume in ((55, 0.5), (82.5, 0.25), (110, 0.18)):
        whole = round(f * length) / length
        track.put(np.sin(2 * np.pi * whole * t) * (0.8 + 0.2 * np.sin(2 * np.pi * 6 * t / length)), 0, volume * 0.5)
    for side in (-1, 1):
        track.put(round_noise(length, lambda f: (f > 40) / (1 + (f / 160) ** 2)) * (0.8 + 0.2 * swell(length, (2, 3),
            side + 9)), 0, 0.3, side * 0.7)
    for at in (2, 14): track.put(bell(pitch('B5'), 2.2), at, 0.16, 0.2).put(bell(pitch('B5'), 2.2), at + 0.7, 0.06, -0.6)
    for _ in range(90):
        f = dice.uniform(300, 900)
        at = dice.choice([5, 9, 17, 21]) + dice.uniform(0, 1.6)
        track.put(fade(glide(f, f * 1.8, 0.07) * np.exp(-seconds(0.07) * 20)), at, dice.uniform(0.05, 0.14),
            dice.uniform(-0.8, 0.8))
    track.room(2.4, 0.5, 3000).save('ambient_submarine', loudness=-27, quality=3)


if __name__ == '__main__':
    for name in sys.argv[1:] or SOUNDS: SOUNDS[name]()
