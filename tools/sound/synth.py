"""Small instruments made of sines and noise; everything the game plays is built from them."""
import os, subprocess, wave
import numpy as np
from scipy import signal

RATE = 44100
OUT = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', 'content', 'sounds')
dice = np.random.default_rng(1)


def seconds(length): return np.arange(int(length * RATE)) / RATE
def noise(length): return dice.standard_normal(int(length * RATE))
def hertz(note): return 440 * 2 ** ((note - 69) / 12)


def pitch(name):
    """'C4' is 60, 'F#5' 78."""
    return {'C': 0, 'D': 2, 'E': 4, 'F': 5, 'G': 7, 'A': 9,
        'B': 11}[name[0]] + name.count('#') - name.count('b') + 12 * (int(name[-1]) + 1)


def band(sound, low, high, order=2):
    """Keeps what lies between low and high; either may be None."""
    if low and high: kind, at = 'band', (low, high)
    elif low: kind, at = 'high', low
    else: kind, at = 'low', high
    return signal.sosfilt(signal.butter(order, at, kind, fs=RATE, output='sos'), sound)


def fade(sound, start=0.004, end=0.02):
    """Takes the clicks off both ends."""
    sound = np.array(sound, float); a, b = int(start * RATE), int(end * RATE)
    if a: sound[:a] *= np.linspace(0, 1, a)
    if b: sound[-b:] *= np.linspace(1, 0, b)
    return sound


def glide(start, end, length, curve=1.0):
    """A sine whose pitch moves from start to end."""
    t = np.linspace(0, 1, int(length * RATE)) ** curve; return np.sin(2 * np.pi * np.cumsum(start * (end / start) ** t) / RATE)


def pluck(note, length=1.6, bright=0.6, soft=1.0):
    """A nylon string."""
    t, f = seconds(length), hertz(note); total = np.zeros_like(t)
    for k in range(1, 15):
        if f * k > 12000: break
        total += np.sin(np.pi * k * 0.22) / k ** (2.1 - bright) * np.exp(-t * (1.6 + 0.35 * k ** 1.5) * soft * (f / 220) ** 0.4) * np.sin(2 * np.pi * f * k * np.sqrt(1 + 0.00012 * k * k) * t + k)
    return fade(total + 0.10 * band(noise(length), 300, 2500) * np.exp(-t * 90), 0.002, 0.05)


def flute(note, length, strength=1.0):
    t, f = seconds(length + 0.12), hertz(note)
    sway = 1 + 0.0035 * np.clip((t - 0.25) * 3, 0, 1) * np.sin(2 * np.pi * 5.1 * t)
    phase = 2 * np.pi * np.cumsum(f * sway) / RATE
    tone = np.sin(phase) + 0.22 * np.sin(2 * phase + 0.4) + 0.09 * np.sin(3 * phase) + 0.03 * np.sin(4 * phase)
    breath = band(noise(length + 0.12), f * 0.8, min(f * 3, 15000)) * 0.05
    shape = np.minimum(1, t / 0.07) * np.clip((length + 0.12 - t) / 0.13, 0, 1) * (0.85 + 0.15 * np.exp(-t * 3))
    return (tone + breath) * shape * strength


def bell(note, length=1.4, wood=0.0):
    """A music box; with wood a marimba."""
    t, f = seconds(length), hertz(note)
    parts = ((1, 1, 3.2), (3.01, 0.28, 7), (5.4, 0.12, 13)) if not wood else ((1, 1, 7), (3.93, 0.22, 22), (9.2, 0.06, 40))
    return fade(sum(a * np.exp(-t * d) * np.sin(2 * np.pi * f * k * t) for k, a, d in parts if f * k < 16000), 0.002, 0.05)


def pad(notes, length):
    """Far away strings."""
    t = seconds(length + 1.2); total = np.zeros_like(t)
    for note in notes:
        for drift in (-0.05, 0.0, 0.06): total += signal.sawtooth(2 * np.pi * hertz(note + drift) * t + dice.uniform(0, 6))
    return band(total, None, 900) * np.clip(t / 0.8, 0, 1) * np.clip((length + 1.2 - t) / 1.2, 0, 1) / len(notes) / 3


class Track:
    """A stereo line of time on which sounds are laid; a loop wraps what rings over its end."""
    def __init__(self, length, loop=False):
        self.size = int(length * RATE)
        self.loop = loop
        self.sides = np.zeros((2, self.size + (0 if loop else RATE * 2)))

    def put(self, sound, at=0.0, volume=1.0, side=0.0):
        """side: -1 left to 1 right."""
        start = int(at * RATE); gains = np.cos((side + 1) * np.pi / 4) * 1.2, np.sin((side + 1) * np.pi / 4) * 1.2
        if self.loop:
            where = (start + np.arange(len(sound))) % self.size
            for i in (0, 1): np.add.at(self.sides[i], where, sound * volume * gains[i])
        else:
            end = min(self.sides.shape[1], start + len(sound))
            for i in (0, 1): self.sides[i, start:end] += sound[:end - start] * volume * gains[i]
        return self

    def room(self, length=1.2, wet=0.2, tone=4500):
        """The sound of a warm room."""
        t = seconds(length)
        for i in (0, 1):
            tail = band(noise(length), 200, tone) * np.exp(-t * 5.5 / length) * np.minimum(1, t / 0.012)
            tail /= np.sqrt((tail ** 2).sum())
            if self.loop:
                back = np.fft.irfft(np.fft.rfft(self.sides[i]) * np.fft.rfft(np.pad(tail, (0, self.size - len(tail)))),
                    self.size)
            else: back = signal.fftconvolve(self.sides[i], tail)[:self.sides.shape[1]]
            self.sides[i] += back * wet
        return self

    def save(self, name, peak=0.7, loudness=None, quality=4):
        """peak: the highest sample; loudness: the mean level in dB instead, peaks softly limited."""
        sides = self.sides
        if not self.loop:
            heard = np.nonzero(np.abs(sides).max(0) > np.abs(sides).max() * 0.002)[0]
            sides = sides[:, :heard[-1] + 1]
            tail = min(sides.shape[1], int(0.03 * RATE))
            sides[:, -tail:] *= np.linspace(1, 0, tail)
        if loudness is not None:
            sides = sides * 10 ** (loudness / 20) / np.sqrt((sides ** 2).mean())
            sides = np.tanh(sides * 1.1) / 1.1
        else: sides = sides / np.abs(sides).max() * peak
        os.makedirs(OUT, exist_ok=True); path = os.path.join(OUT, name)
        with wave.open(path + '.wav', 'wb') as file:
            file.setnchannels(2)
            file.setsampwidth(2)
            file.setframerate(RATE)
            file.writeframes((np.clip(sides.T, -1, 1) * 32767).astype('<i2').tobytes())
        subprocess.run(['oggenc', '-Q', '-q', str(quality), '-s', '1', '-o', path + '.ogg', path + '.wav'], check=True)
        os.remove(path + '.wav')
