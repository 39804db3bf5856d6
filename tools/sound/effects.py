#!/usr/bin/env python3
"""All sounds of the game: short ones, ambient loops and the music. Writes content/sounds/.

    tools/sound/effects.py [NAME ...]

Needs Debian's python3-numpy, python3-scipy, vorbis-tools, fluidsynth and musescore-general-soundfont-lossless.

Sounds with a pitch use G major, the key of the music, without C and F#, so that they fit every chord.
"""
import sys
import music, voices
from players import *

SOUNDS = {}


def sound(paint):
    SOUNDS[paint.__name__] = paint
    return paint


def knock(f, length=0.12, hard=0.3):
    t = seconds(length)
    return np.sin(2 * np.pi * f * t * (1 + 0.3 * np.exp(-t * 60))) * np.exp(-t * 38) + hard * band(
        noise(length), 800, 5000
    ) * np.exp(-t * 220)


def rustle(length, low=1800, high=8000, grains=40, sharp=120):
    """Many small dry noises: leaves, grass, straw."""
    total = np.zeros(int((length + 0.1) * RATE))
    for _ in range(grains):
        piece = noise(0.05) * np.exp(-seconds(0.05) * sharp)
        at = int(dice.beta(1.6, 2.2) * length * RATE)
        total[at : at + len(piece)] += piece * dice.uniform(0.2, 1)
    return band(total, low, high)


def tune(player, text, beat=0.07, length=1.2, hold=0.5, loud=0.7):
    """'G4:2 B4+D5': notes and chords, one after another, that ring for at least `hold` seconds. Its loudest sample is 1."""
    at, beats, notes = 0.0, 1.0, []
    for word in text.split():
        names, _, much = word.partition(':')
        beats = float(much or beats)
        notes += [(at, max(hold, beats * beat), pitch(name), loud) for name in names.split('+')]
        at += beats * beat
    made = perform(player, notes, ring=length)[:, : int(length * RATE)]
    return made / np.abs(made).max() * np.clip((length - seconds(length)) / (length * 0.4), 0, 1)


@sound
def ui_click():
    Track(0.2).put(tune('marimba', 'D5', length=0.11)).put(knock(620, 0.09, 0.22), 0, 0.35).save('ui_click', -26)


@sound
def popup():
    (
        Track(0.8)
        .put(tune('harp', 'G4 D5 G5', 0.035, 0.7))
        .put(fade(glide(300, 620, 0.13, 0.6) * np.exp(-seconds(0.13) * 8)), 0, 0.3)
        .room(0.5, 0.12)
        .save('popup', -23)
    )


def clink(f):
    t = seconds(0.5)
    return sum(
        a * np.exp(-t * d) * np.sin(2 * np.pi * f * k * t)
        for k, a, d in ((1, 1, 14), (1.51, 0.7, 18), (2.32, 0.5, 24), (3.9, 0.25, 40))
    )


@sound
def gain():
    (
        Track(0.8)
        .put(tune('marimba', 'G4 B4 D5', 0.055, 0.5))
        .put(tune('kalimba', 'G4 B4 D5', 0.055, 0.6), 0, 0.5)
        .room(0.5, 0.12)
        .save('gain', -23)
    )


# Goods that reach a counter in quick succession sound higher and higher.
HIGH, LOW = 'G5 A5 B5 D6 E6 G6'.split(), 'D5 E5 G5 A5 B5 D6'.split()


@sound
def coin():
    for i, note in enumerate(HIGH):
        (
            Track(0.5)
            .put(tune('celesta', note, length=0.45))
            .put(clink(2500 * 2 ** (i / 12))[: int(0.3 * RATE)], 0, 0.3)
            .room(0.3, 0.08)
            .save(f'coin_{i + 1}', -22.5)
        )


@sound
def xp():
    for i, note in enumerate(LOW):
        (
            Track(0.5)
            .put(tune('marimba', note, length=0.4))
            .put(tune('celesta', note, length=0.5), 0.002, 0.5)
            .room(0.35, 0.12)
            .save(f'xp_{i + 1}', -22)
        )


@sound
def ruby():
    (Track(0.9).put(tune('celesta', 'D6 G6 B6', 0.055, 0.8)).put(clink(4200), 0.02, 0.15).room(0.6, 0.2).save('ruby', -19))


@sound
def spend():
    (Track(0.7).put(tune('marimba', 'D5 G4', 0.08, 0.4)).put(clink(2300), 0, 0.5).put(clink(1900), 0.08, 0.4).save('spend', -20))


@sound
def seed():
    Track(0.7).put(rustle(0.28, 2500, 9000, 26, 260), 0, 1).put(knock(190, 0.15, 0.1), 0.16, 0.18).save('seed', -22.5)


@sound
def sickle():
    t = seconds(0.22)
    swish = band(noise(0.22), 2500, 9000) * np.sin(np.pi * t / 0.22) ** 1.5
    Track(0.7).put(swish, 0, 0.6, -0.3).put(rustle(0.22, 1500, 7000, 45), 0.07, 1, 0.2).save('sickle', -20.5)


@sound
def field():
    (
        Track(0.8)
        .put(band(noise(0.2) * np.exp(-seconds(0.2) * 20), 120, 1100), 0, 1.6)
        .put(rustle(0.25, 700, 3500, 30, 90), 0.05, 0.7)
        .put(knock(110, 0.2, 0), 0, 0.5)
        .save('field', -21)
    )


@sound
def tree_bush():
    (
        Track(0.9)
        .put(rustle(0.5, 2200, 8500, 90, 80), 0, 1, -0.2)
        .put(knock(420, 0.1, 0.1), 0.2, 0.35)
        .put(knock(520, 0.1, 0.1), 0.29, 0.3)
        .save('tree_bush', -20)
    )


@sound
def feed():
    track = Track(1).put(rustle(0.45, 1200, 6000, 110, 160), 0, 0.8)
    for i in range(4):
        track.put(knock(dice.uniform(700, 1000), 0.05, 0.5), 0.3 + i * 0.085, 0.25, 0.2)
    track.save('feed', -20.5)


@sound
def chicken_ingathering():
    track = Track(1.3)
    for i, at in enumerate((0, 0.17, 0.33)):
        track.put(voices.cluck(1 + 0.05 * i), at, 0.6 + 0.08 * i)
    track.put(voices.cackle(), 0.5).room(0.4, 0.12).save('chicken_ingathering', -20)


@sound
def cow_ingathering():
    Track(1.9).put(voices.moo()).room(0.7, 0.2).save('cow_ingathering', -19)


@sound
def sheep():
    Track(1.3).put(voices.baa()).room(0.5, 0.15).save('sheep', -20)


@sound
def bees():
    """Some fly by, each with its own wings."""
    length = 1.5
    t = seconds(length)
    track = Track(2)
    for i, (passes, f) in enumerate(((0.35, 208), (0.7, 236), (1.05, 221), (0.8, 252))):
        near = np.exp(-(((t - passes) / 0.22) ** 2))
        heard = f * (1 - 0.035 * np.tanh((t - passes) / 0.12)) * (1 + 0.01 * voices.drift(len(t), 9))
        wings = signal.sawtooth(2 * np.pi * np.cumsum(heard) / RATE, 0.7)
        track.put(band(wings, 180, 3200) * near * (0.8 + 0.2 * voices.drift(len(t), 25)), 0, 0.4, -0.8 + 0.5 * i)
    track.save('bees', -24)


@sound
def water():
    """Water from a watering can that falls onto leaves."""
    length = 1.1
    t = seconds(length)
    pour = np.minimum(1, t / 0.12) * np.clip((length - t) / 0.35, 0, 1)
    track = Track(1.6).put(band(noise(length), 1400, 7500) * pour, 0, 0.22)
    for _ in range(70):
        f = dice.uniform(700, 2600)
        drop = fade(glide(f, f * 1.5, 0.035) * np.exp(-seconds(0.035) * 70), 0.001, 0.005)
        track.put(drop, 0.05 + 1.1 * dice.beta(2, 2), dice.uniform(0.1, 0.5), dice.uniform(-0.6, 0.6))
    track.room(0.4, 0.1).save('water', -22)


@sound
def tree_fall():
    """Wood creaks, breaks, and the crown comes down."""
    t = seconds(0.5)
    creak = band(signal.sawtooth(2 * np.pi * np.cumsum(48 + 60 * t + 18 * voices.drift(len(t), 14)) / RATE), 350, 1600)
    track = Track(2).put(creak * np.sin(np.pi * t / 0.5) ** 0.6, 0, 0.4)
    for at, f, volume in ((0.44, 420, 0.8), (0.5, 300, 1), (0.55, 520, 0.5)):
        track.put(knock(f, 0.1, 1.6), at, volume)
    air = band(noise(0.45), 400, 3000) * np.sin(np.pi * seconds(0.45) / 0.45) ** 3
    (
        track.put(air, 0.55, 0.25, -0.2)
        .put(rustle(0.55, 1500, 8000, 150, 70), 0.82, 1, 0.2)
        .put(knock(85, 0.4, 0.2), 0.95, 1.1)
        .put(knock(140, 0.2, 0.4), 1.08, 0.5)
        .room(0.6, 0.15)
        .save('tree_fall', -18.5)
    )


def hammer(f=520):
    return knock(f, 0.16, 0.8) + 0.35 * np.pad(clink(1850), (0, 0))[: int(0.16 * RATE)]


@sound
def build():
    track = Track(1.2)
    for i, at in enumerate((0, 0.19, 0.38)):
        track.put(hammer(480 + i * 35), at, 0.8 + i * 0.1, -0.2 + i * 0.2)
    (
        track.put(tune('harp', 'G4 B4 D5 G5', 0.03, 0.9), 0.56, 0.7)
        .put(tune('celesta', 'G5+D6', 0.03, 0.9), 0.65, 0.35)
        .room(0.5, 0.15)
        .save('build', -19)
    )


@sound
def put():
    (
        Track(0.5)
        .put(knock(150, 0.24, 0.25), 0, 1)
        .put(knock(310, 0.12, 0.3), 0.015, 0.5)
        .put(rustle(0.12, 900, 4000, 12), 0.02, 0.25)
        .save('put', -21.5)
    )


@sound
def stone():
    track = Track(1.1).put(clink(1500), 0, 0.5).put(knock(300, 0.1, 1.2), 0, 0.8)
    for i in range(9):
        track.put(
            knock(dice.uniform(160, 420), 0.13, 0.8),
            0.11 + i * 0.045 + dice.uniform(0, 0.02),
            0.75 - i * 0.06,
            dice.uniform(-0.5, 0.5),
        )
    track.room(0.5, 0.15).save('stone', -19.5)


@sound
def remove_grass():
    (
        Track(0.5)
        .put(rustle(0.16, 2000, 9000, 34), 0, 1, -0.2)
        .put(rustle(0.16, 2000, 9000, 34), 0.13, 0.9, 0.2)
        .save('remove_grass', -21)
    )


@sound
def levelup():
    """A fanfare on the first notes of the farm's theme."""
    (
        Track(3.2)
        .put(tune('trumpet', 'B4:1.5 A4:.5 G4:1 D5 G5:7', 0.2, 2.4, 0), 0, 0.6, 0.15)
        .put(tune('trumpet', 'G4:1.5 F#4:.5 D4:1 B4 D5:7', 0.2, 2.4, 0), 0, 0.4, -0.25)
        .put(tune('horn', 'G3+D4:3 G3+B3:1 G3+B3+D4+G4:7', 0.2, 2.5, 0), 0, 0.6, -0.1)
        .put(tune('pizzicato', 'G2:3 D3:1 G2', 0.2, 1.6), 0, 0.5)
        .put(tune('harp', 'G4 B4 D5 G5 B5 D6 G6', 0.035, 2, 1.5), 0.62, 0.4, 0.4)
        .put(tune('glockenspiel', 'G6+B6 D7', 0.1, 2), 0.8, 0.25, 0.4)
        .room(1.3, 0.3)
        .save('levelup', -14)
    )


@sound
def reward():
    (
        Track(2)
        .put(tune('harp', 'G4 B4 D5 G5 B5 D6', 0.07, 1.8, 1.2))
        .put(tune('celesta', 'G5 B5 D6 G6', 0.09, 1.6, 1), 0.28, 0.45, 0.3)
        .put(tune('pizzicato', 'G3 D4', 0.14, 1), 0, 0.4, -0.3)
        .room(1.0, 0.28)
        .save('reward', -16)
    )


@sound
def error():
    (Track(0.6).put(tune('pizzicato', 'B3 E3', 0.12, 0.55)).put(tune('marimba', 'B3 E3', 0.12, 0.5), 0, 0.5).save('error', -19))


@sound
def key():
    """Slides into the lock, turns past three pins, and the bolt gives way."""

    def tick(f, length=0.09):
        t = seconds(length)
        ring = sum(np.sin(2 * np.pi * f * part * t) / part for part in (1, 1.47, 2.09)) * np.exp(-t * 70)
        return ring * 0.5 + band(noise(length), 2500, 9000) * np.exp(-t * 260)

    track = Track(0.7).put(rustle(0.1, 2500, 8000, 14, 160), 0, 0.35)
    for i, f in enumerate((1480, 1760, 1975)):
        track.put(tick(f), 0.14 + 0.07 * i, 0.3 + 0.1 * i)
    track.put(knock(240, 0.14, 0.6), 0.37, 0.9).put(tick(1175, 0.16), 0.37, 0.4).room(0.4, 0.15).save('key', -20)


@sound
def chest():
    t = seconds(0.35)
    creak = band(
        signal.sawtooth(2 * np.pi * np.cumsum(80 + 120 * t / 0.35 + 14 * np.sin(2 * np.pi * 19 * t)) / RATE), 500, 1800
    ) * np.sin(np.pi * t / 0.35)
    track = Track(2.2).put(knock(200, 0.14, 0.5), 0, 0.8).put(creak, 0.06, 0.3)
    (
        track.put(tune('harp', 'G4 A4 B4 D5 E5 G5 A5 B5 D6', 0.045, 1.7, 1), 0.34, 0.8)
        .put(tune('celesta', 'D6 G6', 0.08, 1.3), 0.76, 0.35, 0.3)
        .room(1.1, 0.3)
        .save('chest', -16.5)
    )


@sound
def mill():
    track = Track(1.8)
    for i in range(6):
        track.put(knock(150 + 20 * (i % 2), 0.14, 0.25), i * 0.24, 0.5, 0.3 * (-1) ** i).put(
            rustle(0.2, 500, 2500, 26, 60), i * 0.24 + 0.05, 0.35
        )
    track.save('mill', -21)


@sound
def whoosh():
    t = seconds(0.3)
    Track(0.5).put(band(noise(0.3), 500, 3800) * np.sin(np.pi * t / 0.3) ** 2).save('whoosh', -23)


@sound
def explosion():
    t = seconds(1.1)
    (
        Track(1.8)
        .put(band(noise(1.1), None, 900) * np.exp(-t * 5), 0, 1.4)
        .put(fade(glide(120, 38, 0.6) * np.exp(-seconds(0.6) * 6)), 0, 1.2)
        .put(rustle(0.7, 600, 4000, 60, 70), 0.15, 0.4)
        .room(0.9, 0.25)
        .save('explosion', -17)
    )


@sound
def honey():
    (
        Track(1.2)
        .put(fade(glide(260, 520, 0.16) * np.exp(-seconds(0.16) * 9)), 0, 0.8)
        .put(fade(glide(330, 640, 0.14) * np.exp(-seconds(0.14) * 9)), 0.13, 0.7)
        .put(tune('kalimba', 'D5 G5', 0.08, 0.7), 0.24, 0.6)
        .room(0.5, 0.15)
        .save('honey', -19)
    )


@sound
def touch():
    Track(0.2).put(tune('marimba', 'G4', length=0.1)).put(knock(420, 0.08, 0.12), 0, 0.4).save('touch', -27)


@sound
def boat_1():
    """Oars: wood knocks, water runs off."""
    track = Track(2)
    for at in (0, 0.7):
        track.put(knock(210, 0.12, 0.2), at, 0.4, -0.3).put(
            band(noise(0.45), 500, 4200) * np.sin(np.pi * seconds(0.45) / 0.45) ** 2, at + 0.08, 0.25, 0.2
        )
    track.room(0.6, 0.2).save('boat_1', -21)


@sound
def boat_2():
    """A ship's horn from the bay."""
    length = 1.3
    t = seconds(length)
    horn = sum(signal.sawtooth(2 * np.pi * f * t) for f in (123.5, 146.8, 196))
    (
        Track(2.4)
        .put(band(horn, 90, 900) * np.minimum(1, t / 0.12) * np.clip((length - t) / 0.3, 0, 1), 0, 0.5)
        .room(1.8, 0.45, 2500)
        .save('boat_2', -20)
    )


@sound
def car():
    """Two hoots, and an old engine purrs."""
    length = 2.6
    t = seconds(length)
    turns = np.cumsum(15 + 5 * np.sin(np.pi * t / length)) / RATE % 1
    purr = (np.sin(2 * np.pi * 84 * t) + 0.6 * band(noise(length), 150, 1400)) * np.exp(-turns * 5)
    track = Track(3).put(purr * np.sin(np.pi * t / length) ** 0.7, 0.1, 0.42)
    for at, long in ((0, 0.13), (0.2, 0.2)):
        t = seconds(long)
        hoot = sum(signal.sawtooth(2 * np.pi * f * t) for f in (392, 494))
        track.put(band(hoot, 250, 1800) * np.minimum(1, t / 0.015) * np.clip((long - t) / 0.04, 0, 1), at, 0.3)
    track.room(0.7, 0.2).save('car', -20)


# ---- loops -------------------------------------------------------------------------------------


def round_noise(length, shape):
    """Noise that loops without a seam, because it is made from a random spectrum instead of random samples."""
    n = int(length * RATE)
    f = np.fft.rfftfreq(n, 1 / RATE)
    spectrum = shape(np.maximum(f, 1)) * np.exp(2j * np.pi * dice.random(len(f)))
    made = np.fft.irfft(spectrum, n)
    return made / made.std()


def swell(length, waves, seed=0):
    t = seconds(length) / length
    grains = np.random.default_rng(seed)
    return sum(np.sin(2 * np.pi * (k * t + grains.random())) / k**0.5 for k in waves)


def chirps(kind):
    """A bird's phrase."""
    parts = {
        'tit': [
            (3900, 3300, 0.13),
            (0, 0, 0.06),
            (3000, 2900, 0.15),
            (0, 0, 0.05),
            (3900, 3300, 0.13),
            (0, 0, 0.06),
            (3000, 2900, 0.15),
        ],
        'finch': [(2600 + 260 * i, 3500 + 200 * (i % 3), 0.055) for i in range(9)] + [(4800, 2300, 0.16)],
        'robin': [(dice.uniform(2400, 4300), dice.uniform(2600, 5200), dice.uniform(0.05, 0.14)) for _ in range(8)],
        'cuckoo': [(705, 690, 0.2), (0, 0, 0.16), (560, 555, 0.3)],
        'sparrow': [(4300, 3600, 0.06), (0, 0, 0.1)] * 3,
    }[kind]
    pieces = []
    for a, b, length in parts:
        if not a:
            pieces.append(np.zeros(int(length * RATE)))
            continue
        t = seconds(length)
        pieces.append(fade(glide(a, b, length)[: len(t)] * np.sin(np.pi * t / length) ** 0.7, 0.006, 0.01))
    return np.concatenate(pieces)


@sound
def ambient_forest():
    length = 36
    track = Track(length, True)
    for side in (-1, 1):
        track.put(
            round_noise(length, lambda f: 1 / (1 + (f / 380) ** 1.5) * (f > 70))
            * (0.55 + 0.16 * swell(length, (2, 3, 5), side + 2)),
            0,
            0.22,
            side * 0.8,
        ).put(
            round_noise(length, lambda f: np.exp(-(((f - 4200) / 1900) ** 2)))
            * np.clip(0.3 + 0.3 * swell(length, (3, 4, 7), side + 5), 0, 1) ** 1.5,
            0,
            0.07,
            side * 0.7,
        )
    for at, kind, side, volume in (
        (1.2, 'tit', -0.6, 0.20),
        (4.6, 'robin', 0.5, 0.15),
        (7.9, 'sparrow', 0.1, 0.13),
        (10.4, 'finch', -0.3, 0.16),
        (13.7, 'cuckoo', 0.8, 0.13),
        (15.2, 'cuckoo', 0.8, 0.13),
        (18.3, 'robin', -0.7, 0.13),
        (21.0, 'tit', 0.4, 0.15),
        (24.6, 'finch', 0.7, 0.12),
        (27.5, 'sparrow', -0.4, 0.13),
        (29.8, 'robin', 0.2, 0.16),
        (33.4, 'tit', -0.8, 0.10),
    ):
        track.put(chirps(kind), at, volume, side)
    track.room(1.8, 0.35, 7000).save('ambient_forest', loudness=-31, quality=3)


@sound
def ambient_ocean():
    length = 32
    track = Track(length, True)
    for side in (-1, 1):
        rise = (
            np.clip(
                0.45
                + 0.4 * np.sin(2 * np.pi * (4 * seconds(length) / length + 0.04 * side))
                + 0.12 * swell(length, (3, 7), 3 + side),
                0.05,
                2,
            )
            ** 2
        )
        track.put(round_noise(length, lambda f: 1 / (1 + (f / 300) ** 1.3) * (f > 50)) * (0.3 + rise), 0, 0.5, side * 0.75).put(
            round_noise(length, lambda f: (f > 700) / (1 + (f / 3500) ** 2)) * np.roll(rise, int(0.9 * RATE)) ** 1.4,
            0,
            0.16,
            side * 0.75,
        )
    for at, side in ((6.5, 0.5), (7.3, 0.55), (20.4, -0.6), (21.1, -0.55), (21.8, -0.5)):
        t = seconds(0.42)
        cry = signal.sawtooth(2 * np.pi * np.cumsum(1150 + 420 * np.sin(np.pi * (t / 0.42) ** 0.6)) / RATE)
        track.put(band(cry, 1000, 3200) * np.sin(np.pi * t / 0.42), at, 0.06, side)
    track.room(1.6, 0.25, 6000).save('ambient_ocean', -26.7, 3)


@sound
def submarine():
    """The hatch falls shut, the sea closes over it, air escapes, a ping wanders off."""
    track = Track(3.4)
    splash = np.minimum(1, seconds(0.9) / 0.03) * np.exp(-seconds(0.9) * 5)
    for side in (-0.7, 0.7):
        track.put(band(noise(0.9), 300, 5500) * splash, 0.26 + 0.05 * (side > 0), 0.5, side)
    track.put(knock(150, 0.3, 0.5), 0, 0.8).put(knock(95, 0.35, 0.3), 0.07, 0.7)
    air = noise(1.5) * np.minimum(1, seconds(1.5) * 5) * np.exp(-seconds(1.5) * 2.2)
    track.put(fade(band(air, 500, 2600)), 0.3, 0.34, -0.3)
    for i in range(34):
        f = dice.uniform(260, 820)
        at = 0.4 + 2.0 * dice.beta(1.3, 2.2)
        track.put(
            fade(glide(f, f * 1.9, 0.08) * np.exp(-seconds(0.08) * 18)), at, dice.uniform(0.12, 0.3), dice.uniform(-0.7, 0.7)
        )
    for at, volume, side in ((0.75, 0.42, 0.0), (1.35, 0.16, 0.5), (1.95, 0.06, -0.5)):
        track.put(bell(pitch('B5'), 1.3), at, volume, side)
    track.room(1.6, 0.35, 3500).save('submarine', -19)


@sound
def ambient_submarine():
    length = 24
    track = Track(length, True)
    t = seconds(length)
    for f, volume in ((55, 0.5), (82.5, 0.25), (110, 0.18)):
        whole = round(f * length) / length
        track.put(np.sin(2 * np.pi * whole * t) * (0.8 + 0.2 * np.sin(2 * np.pi * 6 * t / length)), 0, volume * 0.5)
    for side in (-1, 1):
        track.put(
            round_noise(length, lambda f: (f > 40) / (1 + (f / 160) ** 2)) * (0.8 + 0.2 * swell(length, (2, 3), side + 9)),
            0,
            0.3,
            side * 0.7,
        )
    for at in (2, 14):
        track.put(bell(pitch('B5'), 2.2), at, 0.16, 0.2).put(bell(pitch('B5'), 2.2), at + 0.7, 0.06, -0.6)
    for _ in range(90):
        f = dice.uniform(300, 900)
        at = dice.choice([5, 9, 17, 21]) + dice.uniform(0, 1.6)
        track.put(
            fade(glide(f, f * 1.8, 0.07) * np.exp(-seconds(0.07) * 20)), at, dice.uniform(0.05, 0.14), dice.uniform(-0.8, 0.8)
        )
    track.room(2.4, 0.5, 3000).save('ambient_submarine', -26, 3)


@sound
def music_farm():
    music.main()


if __name__ == '__main__':
    fresh = dice.bit_generator.state
    for name in sys.argv[1:] or SOUNDS:
        dice.bit_generator.state = fresh
        SOUNDS[name]()
