"""Simple synthesised instruments, and the track on which sounds are mixed."""

import os, subprocess, wave
import numpy as np
from scipy import signal

RATE = 44100
OUT = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', 'content', 'sounds')
dice = np.random.default_rng(1)
EAR = (
    (1.530841, -2.65098, 1.169079, 1, -1.663655, 0.7125954),
    (1, -2, 1, 1, -1.98917, 0.989199),
)  # filters for perceived loudness: ITU-R BS.1770, at 44100 Hz


def seconds(length):
    return np.arange(int(length * RATE)) / RATE


def noise(length):
    return dice.standard_normal(int(length * RATE))


def hertz(note):
    return 440 * 2 ** ((note - 69) / 12)


def pitch(name):
    """'C4' is 60, 'F#5' 78."""
    return (
        {'C': 0, 'D': 2, 'E': 4, 'F': 5, 'G': 7, 'A': 9, 'B': 11}[name[0]]
        + name.count('#')
        - name.count('b')
        + 12 * (int(name[-1]) + 1)
    )


def band(sound, low, high, order=2):
    """Keeps the frequencies between low and high; either may be None."""
    if low and high:
        kind, at = 'band', (low, high)
    elif low:
        kind, at = 'high', low
    else:
        kind, at = 'low', high
    return signal.sosfilt(signal.butter(order, at, kind, fs=RATE, output='sos'), sound)


def fade(sound, start=0.004, end=0.02):
    """Fades both ends, so that they don't click."""
    sound = np.array(sound, float)
    a, b = int(start * RATE), int(end * RATE)
    if a:
        sound[:a] *= np.linspace(0, 1, a)
    if b:
        sound[-b:] *= np.linspace(1, 0, b)
    return sound


def glide(start, end, length, curve=1.0):
    """A sine whose pitch moves from start to end."""
    t = np.linspace(0, 1, int(length * RATE)) ** curve
    return np.sin(2 * np.pi * np.cumsum(start * (end / start) ** t) / RATE)


def bell(note, length=1.4):
    """A note of a music box."""
    t, f = seconds(length), hertz(note)
    parts = (1, 1, 3.2), (3.01, 0.28, 7), (5.4, 0.12, 13)
    return fade(sum(a * np.exp(-t * d) * np.sin(2 * np.pi * f * k * t) for k, a, d in parts), 0.002, 0.05)


def loudness_of(sides, mean=True):
    """The loudness in LUFS: the mean of the audible parts, or the loudest 0.4 seconds."""
    heard = signal.sosfilt(EAR, np.pad(sides, ((0, 0), (0, int(0.5 * RATE)))))
    step = int(0.1 * RATE)
    power = np.cumsum((heard**2).sum(0))[::step]
    power = (power[4:] - power[:-4]) / (4 * step)
    if mean:
        power = power[power > 1e-7]
        power = power[power > power.mean() / 10].mean()
    return -0.691 + 10 * np.log10(np.max(power))


class Track:
    """A stereo track. In a loop, sounds that ring past the end continue at the beginning."""

    def __init__(self, length, loop=False):
        self.size = int(length * RATE)
        self.loop = loop
        self.sides = np.zeros((2, self.size + (0 if loop else RATE * 2)))

    def lay(self, i, sound, start=0):
        """Adds sound to one side."""
        if self.loop:
            start %= self.size
            whole = np.pad(sound, (start, -(start + len(sound)) % self.size))
            self.sides[i] += whole.reshape(-1, self.size).sum(0)
        else:
            end = min(self.sides.shape[1], start + len(sound))
            self.sides[i, start:end] += sound[: end - start]

    def put(self, sound, at=0.0, volume=1.0, side=0.0):
        """Adds a sound with one or two channels. side: from -1 (left) to 1 (right)."""
        gains = np.cos((side + 1) * np.pi / 4) * 1.2, np.sin((side + 1) * np.pi / 4) * 1.2
        for i, part in enumerate(np.broadcast_to(sound, (2, np.shape(sound)[-1]))):
            self.lay(i, part * volume * gains[i], int(at * RATE))
        return self

    def room(self, length=1.2, wet=0.2, tone=4500):
        """Adds the reverb of a warm room."""
        t = seconds(length)
        for i in (0, 1):
            tail = band(noise(length), 200, tone) * np.exp(-t * 5.5 / length) * np.minimum(1, t / 0.012)
            self.lay(i, signal.oaconvolve(self.sides[i], tail / np.sqrt((tail**2).sum())) * wet)
        return self

    def hall(self):
        """Replaces the sound by its reverb in a wooden hall, in which high frequencies fade first."""
        t = seconds(2.4)
        walls = np.random.default_rng(7)
        for i in (0, 1):
            tail = sum(
                band(walls.standard_normal(len(t)), low, high) * np.exp(-6.9 * t / last)
                for low, high, last in ((180, 700, 2.0), (700, 2800, 1.7), (2800, 8000, 0.9))
            ) * np.clip((t - 0.015) / 0.02, 0, 1)
            back = signal.oaconvolve(self.sides[i], tail / np.sqrt((tail**2).sum()))
            self.sides[i] = 0
            self.lay(i, back)
        return self

    def ride(self, amount=0.4, over=3.0):
        """Evens out the loudness of a loop: slowly raises quiet passages and lowers loud ones."""
        step = RATE // 10
        power = (self.sides**2).sum(0)[: self.size // step * step].reshape(-1, step).mean(1)
        n = len(power)
        away = np.minimum(np.arange(n), n - np.arange(n)) / 10
        hand = np.exp(-((away / over) ** 2) / 2)
        power = np.fft.irfft(np.fft.rfft(power) * np.fft.rfft(hand), n)
        gains = (power / power.mean()) ** (-amount / 2)
        self.sides *= np.interp(np.arange(self.size) / step, np.arange(n) + 0.5, gains, period=self.size / step)
        return self

    def save(self, name, loudness, quality=4):
        """loudness: in LUFS, for short sounds at their loudest moment. High peaks are softly limited."""
        sides = self.sides
        if not self.loop:  # cut the silence at both ends, without a click
            level = np.abs(sides).max(0) / np.abs(sides).max()
            start, end = int(0.001 * RATE), int(0.03 * RATE)
            sides = sides[:, max(0, np.argmax(level > 0.07) - start) : np.nonzero(level > 0.002)[0][-1] + 1]
            sides[:, :start] *= np.linspace(0, 1, start)
            sides[:, -end:] *= np.linspace(1, 0, end)
        sides = sides * 10 ** ((loudness - loudness_of(sides, self.loop)) / 20)
        high = np.abs(sides) > 0.5
        sides[high] = np.sign(sides[high]) * (0.5 + 0.35 * np.tanh((np.abs(sides[high]) - 0.5) / 0.35))
        os.makedirs(OUT, exist_ok=True)
        path = os.path.join(OUT, name)
        with wave.open(path + '.wav', 'wb') as file:
            file.setnchannels(2)
            file.setsampwidth(2)
            file.setframerate(RATE)
            file.writeframes((np.clip(sides.T, -1, 1) * 32767).astype('<i2').tobytes())
        subprocess.run(['oggenc', '-Q', '-q', str(quality), '-s', '1', '-o', path + '.ogg', path + '.wav'], check=True)
        os.remove(path + '.wav')
