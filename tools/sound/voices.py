"""Voices of animals: vocal cords, breath, and a mouth that opens and closes."""

from synth import *

BLOCK = RATE // 250  # the mouth moves in steps of 4 ms


def curve(points, length):
    """[(share of the time, value), ...] as one value a sample, smoothly."""
    at, values = zip(*points)
    n = int(length * RATE)
    line = np.interp(np.linspace(0, 1, n), at, values)
    soft = np.hanning(int(0.03 * RATE))
    return np.convolve(np.pad(line, len(soft) // 2, 'edge'), soft / soft.sum(), 'same')[len(soft) // 2 :][:n]


def drift(n, speed):
    """Smooth random values that change so many times a second."""
    made = band(dice.standard_normal(n + RATE // 2), None, speed)[RATE // 2 :]
    return made / made.std()


def folds(pitch, rough):
    """Simulates vocal folds, which open slowly and close suddenly. Returns their buzz, and how far they are open."""
    n = len(pitch)
    turns = np.cumsum(pitch * (1 + 0.012 * drift(n, 12) + 0.006 * drift(n, 70))) / RATE
    at = turns % 1
    opened = np.where(at < 0.62, np.sin(np.pi * np.clip(at / 0.62, 0, 1) ** 2.6), 0)
    every_other = 1 - rough * (np.floor(turns) % 2)  # every other vibration is weaker, which sounds hoarse
    buzz = np.diff(opened * every_other, prepend=0) * RATE / pitch / 12
    return buzz, opened


def mouth(sound, shapes, length):
    """shapes: for each resonance [(share, hertz), ...], its width in hertz and how loud it is beside the others."""
    total = np.zeros(len(sound))
    for way, width, volume in shapes:
        hertz_ = curve(way, length)
        state = np.zeros(2)
        r = np.exp(-np.pi * width / RATE)
        for start in range(0, len(sound), BLOCK):
            f = hertz_[start]
            a = [1, -2 * r * np.cos(2 * np.pi * f / RATE), r * r]
            part, state = signal.lfilter(
                [(1 - r) * np.sqrt(1 - 2 * r * np.cos(4 * np.pi * f / RATE) + r * r)], a, sound[start : start + BLOCK], zi=state
            )
            total[start : start + BLOCK] += part * volume
    return total


def call(length, pitch, shapes, loud, breath=0.15, rough=0.0, shake=(0, 0, 0)):
    """A single cry. `shake` is a tremble: (times a second, share of the pitch, share of the loudness)."""
    speed, bend, tremble = shake
    t = seconds(length)
    wave = np.sin(2 * np.pi * np.cumsum(speed * (1 + 0.08 * drift(len(t), 3))) / RATE) if speed else 0
    rough_ = curve(rough, length) if np.ndim(rough) else rough
    buzz, opened = folds(curve(pitch, length) * (1 + bend * wave), rough_)
    air = band(noise(length), 400, 7000)[: len(t)] * (0.25 + opened) * breath
    made = mouth(buzz + air, shapes, length) * curve(loud, length) * (1 - tremble * (0.5 - 0.5 * wave))
    return fade(made / np.abs(made).max(), 0.006, 0.03)


def moo(low=1.0):
    """Begins behind closed lips, opens, and sinks."""
    return call(
        1.55,
        [(0, 88 * low), (0.22, 112 * low), (0.5, 142 * low), (0.75, 128 * low), (1, 84 * low)],
        (
            ([(0, 210), (0.22, 240), (0.42, 640), (0.75, 580), (1, 330)], 80, 0.8),
            ([(0, 720), (0.25, 760), (0.45, 980), (1, 780)], 110, 0.9),
            ([(0, 1900), (0.45, 2250), (1, 2000)], 190, 0.8),
            ([(0, 3100), (1, 3000)], 300, 0.6),
            ([(0, 4300), (1, 4200)], 400, 0.4),
        ),
        [(0, 0), (0.06, 0.35), (0.24, 0.5), (0.42, 1), (0.72, 0.85), (0.9, 0.4), (1, 0)],
        0.10,
        [(0, 0), (0.45, 0.05), (0.8, 0.3), (1, 0.45)],
    )


def baa():
    return call(
        0.95,
        [(0, 225), (0.15, 262), (0.6, 244), (1, 205)],
        (
            ([(0, 330), (0.12, 720), (0.8, 690), (1, 560)], 130, 0.6),
            ([(0, 1150), (0.14, 1700), (1, 1500)], 170, 1.5),
            ([(0, 2500), (1, 2620)], 230, 0.9),
            ([(0, 3600), (1, 3500)], 320, 0.5),
        ),
        [(0, 0), (0.05, 0.5), (0.14, 1), (0.7, 0.8), (0.92, 0.35), (1, 0)],
        0.35,
        0.08,
        (8.2, 0.045, 0.62),
    )


def cluck(high=1.0):
    return call(
        0.085,
        [(0, 300 * high), (0.3, 430 * high), (1, 270 * high)],
        (([(0, 800), (0.4, 1080), (1, 850)], 200, 1.0), ([(0, 1900), (1, 2100)], 260, 0.6), ([(0, 3200), (1, 3300)], 380, 0.35)),
        [(0, 0), (0.12, 1), (0.5, 0.7), (1, 0)],
        0.55,
        0.25,
    )


def cackle():
    """The last, long cluck after laying an egg."""
    return call(
        0.42,
        [(0, 360), (0.16, 480), (0.4, 720), (0.7, 660), (1, 430)],
        (
            ([(0, 850), (0.35, 1420), (0.75, 1300), (1, 950)], 220, 1.0),
            ([(0, 2000), (0.4, 2500), (1, 2200)], 280, 0.65),
            ([(0, 3300), (1, 3500)], 380, 0.35),
        ),
        [(0, 0), (0.06, 0.7), (0.2, 0.55), (0.4, 1), (0.75, 0.7), (1, 0)],
        0.45,
        0.18,
        (24, 0.02, 0.25),
    )
