#!/usr/bin/env python3
"""The farm's music: strings, flute and music box in G, 32 bars that close into a loop."""
from synth import *

BEAT = 60 / 92
CHORDS = {'G': 'G2 D3 G3 B3 D4', 'D/F#': 'F#2 D3 A3 D4 F#4', 'Em': 'E2 B2 G3 B3 E4', 'C': 'C3 G3 C4 E4 G4',
    'G/B': 'B2 G3 B3 D4 G4', 'Am7': 'A2 E3 G3 C4 E4', 'D': 'D3 A3 D4 F#4 A4', 'D7': 'D3 A3 C4 F#4 A4', 'Bm': 'B2 F#3 B3 D4 F#4',
    'Cadd9': 'C3 G3 D4 E4 G4', 'Em7': 'E2 B2 G3 D4 E4', 'Dsus': 'D3 A3 D4 G4 A4'}
VERSE = ['G', 'D/F#', 'Em', 'C', 'G/B', 'Cadd9', 'Am7 D7', 'G']
TURN = ['G', 'D/F#', 'Em7', 'Cadd9', 'G/B', 'C', 'Am7 D7', 'G']
BRIDGE = ['Em', 'Bm', 'C', 'G/B', 'Am7', 'Em7', 'C', 'Dsus D7']

SONG = '''B4:1 D5:1 G5:1.5 F#5:.5 | E5:.5 D5:.5 A4:1 D5:2 | B4:1 E5:1 G5:1.5 F#5:.5 | E5:.5 D5:.5 C5:1 E5:2 |
D5:1 G5:1 B5:1.5 A5:.5 | G5:.5 E5:.5 G5:1 E5:1 D5:1 | C5:.5 D5:.5 E5:1 F#5:.5 E5:.5 D5:.5 C5:.5 | B4:1.5 A4:.5 G4:2'''
ANSWER = '''-:1 G5:.5 A5:.5 B5:1 D5:1 | -:1 F#5:.5 G5:.5 A5:1 D5:1 | -:1 E5:.5 F#5:.5 G5:1 B4:1 | -:.5 C5:.5 D5:.5 E5:.5 G5:2 |
-:1 B5:.5 A5:.5 G5:1 D5:1 | -:1 E5:.5 G5:.5 C6:1 B5:1 | A5:1 G5:.5 E5:.5 F#5:1 A5:1 | G5:3 -:1'''
BRIDGE_SONG = '''G5:1.5 F#5:.5 E5:1 B4:1 | D5:1.5 E5:.5 F#5:2 | E5:1.5 D5:.5 C5:1 E5:1 | D5:3 -:1 |
C5:1 E5:1 A5:1.5 G5:.5 | G5:1 E5:1 B4:2 | C5:1 D5:1 E5:1 G5:1 | G5:1.5 F#5:.5 F#5:1 D5:1'''
LAST = SONG.rsplit('|', 1)[0] + '| G4:1 B4:1 G4:1 -:1'


def melody(track, text, bar, voice, volume, side=0.0, shift=0, lag=0.0):
    at = bar * 4.0
    for word in text.replace('|', ' ').split():
        name, beats = word.split(':'); beats = float(beats)
        if name != '-':
            track.put(voice(pitch(name) + shift, beats * BEAT), at * BEAT + lag + dice.normal(0, 0.004),
                volume * dice.uniform(0.92, 1.05), side)
        at += beats


def strum(track, names, bar, lively):
    """Bass on one and three, the other strings run up and down between."""
    chords = names.split()
    for half in (0, 1):
        low, *rest = [pitch(n) for n in CHORDS[chords[half % len(chords)]].split()]; beat = bar * 4 + half * 2
        order = (rest[0], rest[2], rest[1]) if half == 0 else (rest[1], rest[3], rest[2])
        track.put(pluck(low, 2.2, 0.45, 0.8), beat * BEAT, 0.42 if half == 0 else 0.31, -0.12)
        for i, note in enumerate(order):
            track.put(pluck(note, 1.7, 0.8), (beat + 0.5 * (i + 1)) * BEAT + dice.normal(0, 0.005), dice.uniform(0.24, 0.31),
                -0.42)
        if lively:
            track.put(pluck(rest[3], 1.3, 0.8), (beat + 1.0) * BEAT, 0.14, 0.45).put(pluck(rest[2], 1.3, 0.8),
                (beat + 1.75) * BEAT, 0.10, 0.45)


def shaker(track, bar):
    for i in range(8):
        t = seconds(0.07)
        track.put(band(noise(0.07), 5000, 11000) * np.sin(np.pi * t / 0.07) ** 2, (bar * 4 + i * 0.5) * BEAT,
            0.030 if i % 2 else 0.014, 0.35)


def main():
    track = Track(32 * 4 * BEAT, loop=True)
    box = lambda note, length: bell(note, 1.6)
    wood = lambda note, length: bell(note, 0.9, 1)
    for bar, names in enumerate(VERSE + TURN + BRIDGE + VERSE):
        strum(track, names, bar, bar >= 8)
        chord = [pitch(n) for n in CHORDS[names.split()[0]].split()]
        track.put(pad(chord[1:4], 4 * BEAT), bar * 4 * BEAT, 0.10 if bar < 16 else 0.15, 0.2)
        if bar >= 8: shaker(track, bar)
    melody(track, SONG, 0, flute, 0.20, 0.12)
    melody(track, ANSWER, 8, box, 0.17, 0.38); melody(track, ANSWER, 8, wood, 0.14, 0.30, -12)
    melody(track, BRIDGE_SONG, 16, flute, 0.20, 0.12); melody(track, BRIDGE_SONG, 16, wood, 0.08, -0.35, -12, 0.01)
    melody(track, LAST, 24, flute, 0.17, 0.12); melody(track, LAST, 24, box, 0.09, 0.4, 0, 0.008)
    track.room(1.7, 0.30, 4200).save('music_farm', loudness=-20, quality=5)


if __name__ == '__main__': main()
