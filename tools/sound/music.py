#!/usr/bin/env python3
"""The farm's music: five minutes for a small band, as a seamless loop."""
from concurrent.futures import ThreadPoolExecutor
from itertools import combinations
from players import *

SWING = 0.53  # where in a beat its second half begins
# The guitar's chords, from the lowest string to the highest; the strings take their notes from them too.
CHORDS = {
    name: [pitch(note) for note in notes.split()]
    for name, notes in {
        'G': 'G2 D3 G3 B3 G4',
        'G/B': 'B2 D3 G3 B3 G4',
        'G/D': 'D3 G3 B3 G4',
        'G7': 'G2 D3 G3 B3 F4',
        'C': 'C3 E3 G3 C4 E4',
        'Cadd9': 'C3 E3 G3 D4 G4',
        'Cmaj7': 'C3 E3 G3 B3 E4',
        'C7': 'C3 E3 A#3 C4 E4',
        'C/E': 'E2 C3 G3 C4 E4',
        'C/G': 'G2 E3 G3 C4 E4',
        'Cm6': 'C3 Eb3 A3 C4 G4',
        'Am': 'A2 E3 A3 C4 E4',
        'Am7': 'A2 E3 G3 C4 E4',
        'A7': 'A2 E3 G3 C#4 E4',
        'Bm7': 'B2 F#3 A3 D4 F#4',
        'B7': 'B2 D#3 A3 B3 F#4',
        'D': 'D3 A3 D4 F#4',
        'Dsus': 'D3 A3 D4 G4',
        'D7': 'D3 A3 C4 F#4',
        'D7/F#': 'F#2 D3 A3 C4 D4',
        'Dm': 'D3 A3 D4 F4',
        'Dm7': 'D3 A3 C4 F4',
        'Em': 'E2 B2 G3 B3 E4',
        'Em7': 'E2 B2 G3 D4 E4',
        'E7/G#': 'G#2 E3 B3 D4 E4',
        'F': 'F2 C3 A3 C4 F4',
    }.items()
}
# Which strings are plucked when, counted from the lowest (0) or the highest (-1).
ROLL = ((0, 0), (0.5, -3), (1, -2), (1.5, -1), (2, 1), (2.5, -3), (3, -1), (3.5, -2))
TRAVIS = ((0, 0), (0, -1), (1, 1), (1.5, -2), (2, 0), (2.5, -1), (3, 1), (3.5, -2))
SPARSE = ((0, 0), (0.5, -3), (1, -2), (2, -1), (3, -2), (3.5, -3))
WALTZ = ((0, 0), (1, -3), (1, -2), (1, -1), (2, -3), (2, -2), (2, -1))
# For each player: loudness (LUFS, while playing), place (-1 left to 1 right), amount of reverberation,
# and by how much frequencies around 2000 Hz are lowered, which are tiring in the long run.
MIX = {
    'guitar': (-28, -0.35, 0.22, -0.8),
    'bass': (-29.5, 0.0, 0.08, 0),
    'flute': (-24.5, 0.25, 0.42, 0.6),
    'clarinet': (-25.5, -0.2, 0.38, 0.7),
    'accordion': (-26.5, 0.35, 0.32, 0.5),
    'violins': (-24.5, -0.1, 0.46, 0.6),
    'strings': (-31, 0.0, 0.5, 0.4),
    'cello': (-25.5, 0.2, 0.4, 0),
    'pizzicato': (-30, 0.15, 0.4, 0),
    'harp': (-30, 0.5, 0.44, 0),
    'celesta': (-34, 0.5, 0.5, 0),
    'kalimba': (-31.5, 0.4, 0.38, 0),
    'recorder': (-24.5, -0.15, 0.42, 0.2),
    'whistle': (-28, 0.15, 0.7, 0),
    'brushes': (-38, -0.45, 0.2, 0.2),
}
BREATH = {'flute', 'recorder', 'whistle', 'clarinet', 'accordion', 'violins', 'strings', 'cello'}  # can get louder on a note


class Score:
    """Notes (beat, beats, pitch, strength) for each player, and the tempo."""

    def __init__(self):
        self.parts = {}
        self.end = 0.0
        self.tempo = []

    def section(self, bars, meter, bpm, last=None):
        """Begins the next bars. In the last of them, the tempo changes to `last`."""
        self.begin, self.meter, self.bars = self.end, meter, bars
        self.end += bars * meter
        self.tempo += [(self.begin, bpm), (self.end - meter, bpm), (self.end - 0.001, last or bpm)]

    def add(self, player, at, beats, note, strength):
        if player == 'bass' and note >= pitch('E2'):
            note -= 12  # guitar music is written an octave higher than it sounds
        self.parts.setdefault(player, []).append((self.begin + at, beats, note, strength))

    def line(self, player, text, loud=0.6, to=None, bar=0, shift=0, touch=0.97):
        """'B4:1.5 A4:.5 -:1 | …': notes and rests; a length is valid until the next one. 'A4>B4' is a short A4 before B4.
        The loudness changes steadily from `loud` to `to`."""
        at, beats, notes = bar * self.meter, 1.0, []
        for i, part in enumerate(text.split('|')):
            assert abs(at - (bar + i) * self.meter) < 1e-6, f'bar {i} of {text}'
            for word in part.split():
                name, _, length = word.partition(':')
                beats = float(length or beats)
                *slip, name = name.split('>')
                late = 0.1 if slip else 0
                for grace in slip:
                    notes.append((at, late, pitch(grace) + shift))
                if name != '-':
                    notes.append((at + late, beats - late, pitch(name) + shift))
                at += beats
        middle = np.mean([note for _, _, note in notes])
        first, last = notes[0][0], notes[-1][0] + 0.01
        for at, beats, note in notes:  # a phrase of four bars is an arch; what is high or on the beat sounds a little stronger
            shape = 1 + 0.07 * np.sin(np.pi * (at / self.meter % 4) / 4) + 0.008 * np.clip(note - middle, -7, 7)
            shape += 0.02 if at % self.meter == 0 else -0.03 if at % 1 == 0 else -0.08
            self.add(player, at, beats * touch, note, (loud + ((to or loud) - loud) * (at - first) / (last - first)) * shape)

    def chords(self, text):
        """'G | C G/B': (beat, beats, name) of each chord."""
        for i, part in enumerate(text.split('|')):
            names = part.split()
            for k, name in enumerate(names):
                yield i * self.meter + k * self.meter / len(names), self.meter / len(names), name

    def pick(self, text, pattern, loud=0.55, to=None):
        """The guitar: a string rings until it is plucked again or the chord changes."""
        for at, beats, name in self.chords(text):
            strings = CHORDS[name]
            plucks = [(when, strings[which]) for when, which in pattern if when < beats]
            for i, (when, note) in enumerate(plucks):
                until = next((later for later, other in plucks[i + 1 :] if other == note), beats)
                strength = loud + ((to or loud) - loud) * at / (self.bars * self.meter)
                strength *= (1.12 if when == 0 else 0.94 if when % 1 else 1) * (0.9 if note > 60 else 1)
                self.add('guitar', at + when, until - when + 0.1, note, strength)

    def pad(self, player, text, loud=0.5, to=None, bar=0, low='G3', high='E5'):
        """Long chords whose voices move as little as they can."""
        last = None
        for at, beats, name in self.chords(text):
            tones = {note % 12 for note in CHORDS[name]}
            ways = combinations(range(pitch(low), pitch(high) + 1), 3)
            ways = [way for way in ways if len({note % 12 for note in way} & tones) == 3]
            moved = lambda way: sum(abs(a - b) for a, b in zip(way, last or ways[len(ways) // 2])) + 2 * (min(np.diff(way)) < 3)
            last = min(ways, key=moved)
            strength = loud + ((to or loud) - loud) * at / (self.bars * self.meter)
            for note in last:
                self.add(player, bar * self.meter + at, beats * 0.99, note, strength)

    def beat(self, bars, pattern, loud=0.5, bar=0):
        """Brushes: (beat, sound of the kit, strength) in every bar."""
        for i in range(bars):
            for at, note, strength in pattern:
                self.add('brushes', (bar + i) * self.meter + at, 0.2, note, loud * strength)

    def clock(self):
        """Returns a function that converts beats into seconds."""
        beats = np.arange(0, self.end + 12, 1 / 64)
        bpm = np.interp(beats, *zip(*self.tempo))
        passed = np.concatenate([[0], np.cumsum(60 / bpm / 64)])[:-1]

        def seconds_of(beat):
            whole, part = divmod(beat, 1)
            return float(np.interp(whole + (part * 2 * SWING if part < 0.5 else 1 - (1 - part) * 2 * (1 - SWING)), beats, passed))

        return seconds_of


# ---- the notes ---------------------------------------------------------------------------------

THEME = '''B4:1.5 A4:.5 G4:1 D5 | E5:1.5 D5:.5 B4:2 | C5:1.5 B4:.5 A4:1 E5 | D5:3 D5:.5 C5 |
B4:1.5 A4:.5 G4:1 D5 | G5:1.5 F#5:.5 E5:2 |'''
OPEN = THEME + 'D5:1.5 B4:.5 C#5:1 E5 | D5:3 D5:.5 C5'
CLOSED = THEME + 'D5:1 B4 C5:.5 B4 A4:1 | G4:3 -:1'
GRACED = CLOSED.replace('E5:1.5 D5:.5 B4:2', 'D5>E5:1.5 D5:.5 A4>B4:2').replace('G5:1.5 F#5', 'F#5>G5:1.5 F#5')
OPEN_CHORDS = 'G | C G/B | Am7 | Dsus D | G Em | C | Em7 A7 | Dsus D'
CLOSED_CHORDS = 'G | C G/B | Am7 | Dsus D | G Em | C | G/D D7 | G'
SECOND = '''E5:1.5 D5:.5 C5:1 G5 | F#5:1 G5:.5 D5:2.5 | C5:1.5 B4:.5 A4:1 E5 | D5:3 B4:1'''
SECOND_END = '''E5:1 G5 A5 G5 | Eb5:2 G5:1 A5:.5 G5 | D5:1.5 E5:.5 D5:1 B4 | A4:2 -:1 D5:.5 C5'''
SECOND_CHORDS = 'C | Bm7 G/B | Am7 | Bm7 | C | Cm6 | G/D | Dsus D7'
UNDER = '''D4:2 B3:1 G4 | G4:2 D4:1 E4:.5 F#4 | E4:2 C4:1 G4 | G4:1.5 A4:.5 F#4:1 B4:.5 A4 |
G4:1.5 F#4:.5 E4:1 B4 | E5:1.5 D5:.5 C5:1 G4 |'''
UNDER_OPEN = UNDER + 'B4:1.5 G4:.5 A4:1 G4 | G4:1.5 E4:.5 F#4:1 B4:.5 A4'
UNDER_CLOSED = UNDER + 'B4:1 G4 A4:.5 G4 F#4:1 | D4:1.5 C4:.5 B3:2'
OVER = '''G5:2 D5:1 B5 | C6:2 G5:1 A5:.5 B5 | A5:2 C6:1 G5 | A5:1 G5 F#5:1.5 E5:.5 |
G5:2 E5:1 G5 | C6:2 G5:1 C6 | B5:1 G5 A5:.5 G5 F#5:1 | G5:3 -:1'''
LOW = '''G2:2 D3:1 B2 | C3:2 B2 | A2:2 E3:1 C3 | D3:2 A2:1 F#2 | G2:2 E2 | C3:2 G2:1 C3 |'''
LOW_OPEN, LOW_CLOSED = LOW + 'E2:2 A2 | D3:2 D2:1 F#2', LOW + 'D3:2 D2 | G2:2 D3:1 D2'
SHAKER = tuple((i / 2, 70, (1.0, 0.55, 0.8, 0.6)[i % 4]) for i in range(8))
LIGHT = SHAKER + ((1, 38, 0.55), (3, 38, 0.6))
FULL = LIGHT + ((0, 36, 0.75), (2, 36, 0.6), (2.5, 36, 0.45), (3.5, 54, 0.4))


def compose():
    s = Score()

    s.section(8, 4, 84)  # morning: the guitar alone, drops of celesta
    s.pick('G | Cadd9 | G/B | Cadd9 | G | Cadd9 | Am7 | Dsus D', ROLL, 0.5, 0.6)
    s.line('celesta', 'D6:1 B5:1 -:2 | -:4 | -:2 E6:.5 D6 B5:1 | -:4 | -:3 D6:1 | B5:4 | -:4', 0.52, bar=1)
    s.line('clarinet', 'E4:4 | D4:3 -:1', 0.45, 0.5, bar=6)
    s.line('flute', 'D5:.5 C5', 0.55, bar=7.75)

    s.section(16, 4, 88, 85)  # the theme: the flute, then the clarinet under it
    s.pick(OPEN_CHORDS + '|' + CLOSED_CHORDS, ROLL, 0.55, 0.62)
    s.line('flute', OPEN + '|' + GRACED, 0.6, 0.68)
    s.line('bass', LOW_OPEN + '|' + LOW_CLOSED, 0.55, 0.65)
    s.line('clarinet', UNDER_CLOSED, 0.5, 0.58, bar=8)
    s.beat(8, SHAKER, 0.45, bar=8)

    s.section(8, 4, 88, 84)  # its second half: the clarinet asks, the flute answers
    s.pick(SECOND_CHORDS, ROLL, 0.55, 0.6)
    s.pad('strings', SECOND_CHORDS, 0.45, 0.6)
    s.line('clarinet', SECOND, 0.62, shift=-12)
    s.line('flute', SECOND_END, 0.64, bar=4)
    s.line('clarinet', 'G4:2 A4 | C5:3 A4:1 | B4:2 G4 | G4:2 F#4', 0.5, bar=4)
    s.line('bass', 'C3:3 G2:1 | B2:3 G2:1 | A2:3 E2:1 | B2:2 F#2 | C3:2 E3:1 G2 | C3:2 Eb3:1 C3 | D3:2 B2:1 G2 | D3:2 D2', 0.58)
    s.beat(8, SHAKER, 0.45)

    s.section(8, 4, 88, 80)  # the theme again on a recorder, with the flute above
    s.pick(CLOSED_CHORDS, TRAVIS, 0.58)
    s.pad('strings', CLOSED_CHORDS, 0.5, 0.55)
    s.line('recorder', CLOSED, 0.66)
    s.line('flute', OVER, 0.48, 0.55)
    s.line('bass', LOW_CLOSED, 0.62)
    s.beat(7, LIGHT, 0.5)

    s.section(12, 4, 80, 78)  # fields: nobody sings
    quiet = 'Cmaj7 | G/B | Am7 | Em7 | Cmaj7 | G/B | Am7 | Em7 | Cmaj7 | G/B | Dm7 | G7'
    s.pick(quiet, SPARSE, 0.48)
    s.pad('strings', quiet.replace('Cmaj7', 'Em'), 0.42, 0.5, low='D4', high='B5')
    drops = 'G4:.5 B4 D5 -:1 E5:.5 D5 -:.5 | -:.5 B4 A4 -:.5 G4:1 - | E4:.5 G4 B4 -:1 D5:.5 B4 -:.5 | -:1 A4:.5 B4 D5:1 -'
    s.line('kalimba', drops + '|' + drops, 0.5, bar=2)
    s.line('bass', 'C3:4 | B2 | A2 | E2 | C3 | B2 | A2 | E2 | C3 | B2 | D3 | G2', 0.5)
    s.line('celesta', 'B5:1 D6 -:2 | -:4 | -:4 | -:2 E6:.5 D6 B5:1', 0.5, bar=3)

    s.section(32, 3, 134, 104)  # the theme dances: a waltz in C
    first = 'C | C | Am | Em | Dm | Dm7 | G | G7'
    then = 'C | C7 | F | D7/F# | C/G | G7'
    turn = 'Am | E7/G# | C/G | D7/F# | F | C/E | Dm7 | G7'
    s.pick('|'.join((first, then, 'C | C', turn, then, 'Am | B7')), WALTZ, 0.5)
    dance = 'E4:1.5 D4:.5 C4:1 | F4>G4:3 | G4>A4:2 G4:1 | E4:3 | F4:1.5 E4:.5 D4:1 | G4>A4:3 | G4:3 | -:1 G4 F4'
    dance_end = 'E4:1.5 D4:.5 C4:1 | G4:3 | C5:1.5 B4:.5 A4:1 | A4:3 | G4:2 E4:1 | F4:1.5 E4:.5 D4:1'
    s.line('accordion', dance + '|' + dance_end + '| C4:3 | -:3', 0.6)
    s.line(
        'clarinet',
        'E5:2 C5:1 | D5:2 B4:1 | C5:2 G4:1 | A4:3 | C5:1.5 B4:.5 A4:1 | G4:2 C5:1 | A4 D5 F5 | D5:2 -:1',
        0.62,
        bar=16,
        shift=-12,
    )
    s.line('accordion', 'G4:1 F4', 0.6, bar=23 + 1 / 3)
    s.line('accordion', dance_end + '| C4:3 | B3:3', 0.64, bar=24)
    s.line('flute', dance_end + '| C4:3 | -:3', 0.6, bar=24, shift=12)
    s.line('clarinet', 'G4:3 | A#4:2 G4:1 | A4:2 F4:1 | F#4:2 A4:1 | E4:2 G4:1 | B3:2 F4:1 | E4:3 | D#4:3', 0.5, bar=24)
    low = 'C3:2 G2:1 | C3:2 E3:1 | F3:2 C3:1 | F#3:2 D3:1 | G3:2 C3:1 | G2:2 B2:1'
    s.line(
        'bass',
        'C3:2 G2:1 | C3:2 B2:1 | A2:2 E3:1 | E2:3 | D3:2 A2:1 | D3:2 F2:1 | G2:2 D3:1 | G2:3 |'
        + low
        + '''| C3:2 G2:1 |
        C3:3 | A2:2 E3:1 | G#2:2 E2:1 | G2:2 C3:1 | F#2:2 A2:1 | F2:2 A2:1 | E2:2 G2:1 | D2:2 F2:1 | G2:2 B2:1 |'''
        + low
        + '| A2:3 | B2:3',
        0.6,
        touch=0.8,
    )
    s.line(
        'pizzicato',
        '''-:1 E4 A4 | -:1 D4 G#4 | -:1 E4 G4 | -:1 D4 F#4 | -:1 F4 A4 | -:1 E4 G4 | -:1 F4 A4 | -:1 F4 B4''',
        0.6,
        bar=16,
        touch=0.5,
    )
    s.beat(23, ((0, 36, 0.5), (1, 70, 0.8), (2, 70, 0.7)), 0.5, bar=8)

    s.section(12, 4, 74, 70)  # evening: the cello turns the theme upside down
    dusk = 'Em | Cmaj7 | Am7 | Bm7 | Em | C | Am7 | Dsus D | Cmaj7 | G/B | Am7 | Dsus D7'
    s.pick(dusk, SPARSE, 0.48, 0.6)
    s.line(
        'cello',
        '''B3:1.5 C4:.5 D4:1 G3 | E4:3 D4:1 | C4:1.5 D4:.5 E4:1 A3 | F#4:3 -:1 | G4:1.5 F#4:.5 E4:1 B3 |
        C4:1.5 D4:.5 E4:2 | C4:1.5 B3:.5 A3:1 G3 | A3:3 -:1 | E3:2 G3:2 | D3:2 G3:2 | C4:2 A3:2 | D3:4''',
        0.6,
        0.66,
    )
    s.pad('strings', 'Bm7 | Em | C | Am7 | Dsus D | Em | G/B | Am7 | Dsus D7', 0.38, 0.75, bar=3)
    s.line('bass', 'E2:4 | C3 | A2 | D3:2 D2 | C3:4 | B2 | A2 | D3:2 D2', 0.5, 0.62, bar=4)
    s.line('flute', '-:2 D5:1 B4 | C5:1.5 D5:.5 E5:1 G5 | A5:2 -:1 D5:.5 C5', 0.5, 0.66, bar=9)
    s.line('harp', '-:2 D4:.25 G4 A4 D5 G5 A5 D6 G6', 0.5, 0.7, bar=11)

    s.section(24, 4, 90, 84)  # harvest: everybody
    whole = '|'.join((OPEN_CHORDS, SECOND_CHORDS, CLOSED_CHORDS))
    s.pick(whole, TRAVIS, 0.62)
    s.line('violins', '|'.join((OPEN, SECOND, SECOND_END, CLOSED)), 0.66, 0.72)
    s.line('flute', OPEN + '|' + SECOND + '|' + SECOND_END, 0.58, 0.62)
    s.line('flute', OVER, 0.54, 0.6, bar=16)
    s.line('clarinet', UNDER_OPEN, 0.54)
    s.line('clarinet', UNDER_CLOSED, 0.56, bar=16)
    s.line('cello', 'G3:2 C4 | B3 G3 | A3 C4 | F#3 A3 | G3:1.5 A3:.5 G3:1 E3 | C4:2 Eb4 | D4 B3 | D4 C4', 0.62, bar=8)
    s.pad('accordion', whole, 0.34, low='B3', high='D5')
    steps = '''G2:1.5 D3:.5 G2:1 B2 | C3:1.5 G2:.5 B2:1 G2 | A2:1.5 E3:.5 A2:1 C3 | D3:1.5 A2:.5 D3:1 F#2 |
        G2:1.5 D3:.5 E3:1 E2 | C3:1.5 G2:.5 C3:1 D3 |'''
    s.line(
        'bass',
        steps
        + '''E3:1 E2 A2 C#3 | D3:2 D2:1 D3 | C3:1.5 G2:.5 C3:1 E3 | B2:1.5 F#2:.5 B2:1 D3 | A2:1.5 E3:.5 A2:1 C3 |
        B2:1.5 F#2:.5 B2:1 D3 | C3:1.5 G2:.5 C3:1 E3 | C3:1.5 G2:.5 Eb3:1 C3 | D3:1.5 B2:.5 G2:1 B2 | D3:2 D2:1 F#2 |'''
        + steps
        + 'D3:2 D2 | G2:4',
        0.66,
    )
    s.line('celesta', '-:3 D6:1 | -:4 | -:3 E6:1 | D6:1 -:3 | -:3 D6:1 | G6 -:3 | -:4 | D6:1 A5 -:2', 0.55, bar=16)
    s.beat(23, FULL, 0.55)

    s.section(8, 4, 82, 74)  # home: somebody whistles it on the way
    s.pick('G | Cm6 | G | Cm6 | G/B | Cadd9 | Am7 | Dsus D7', SPARSE, 0.55, 0.48)
    s.pad('strings', 'G | Cm6 | G | Cm6 | G/B | Cadd9 | Am7 | Dsus D7', 0.48, 0.42)
    s.line('whistle', 'B5:1.5 A5:.5 G5:2 | Eb5:3 -:1 | B5:1.5 A5:.5 G5:1 D6 | C6:3 -:1 | D6:1 B5 G5:2', 0.6, 0.5)
    s.line('celesta', '-:2 G5:1 D6 | -:4 | -:2 G5:1 A5 | B5:4', 0.5, bar=1)
    s.line('bass', 'G2:4 | G2 | G2 | G2 | B2 | C3 | A2 | D2', 0.52, 0.45)
    return s


# ---- playing them ------------------------------------------------------------------------------


def play(score, player, seconds_of):
    """Makes the notes less exact, as a person plays: around the beat, with rolled chords, and louder on long notes."""
    hand = np.random.default_rng(sum(map(ord, player)))
    drift, last = 0.0, -1.0
    notes, swells, sounding = [], [], {}
    for beat, beats, note, strength in sorted(score.parts[player]):
        if beat != last:
            drift, roll = 0.7 * drift + hand.normal(0, 0.005), 0.0
        else:
            roll += hand.uniform(0.006, 0.014) if player in ('guitar', 'harp') else 0
        last = beat
        at = seconds_of(beat) + drift + roll + 0.02
        length = max(0.05, seconds_of(beat + beats) + 0.02 - at)
        notes.append([at, length, note, strength * hand.uniform(0.95, 1.05)])
        if note in sounding:
            sounding[note][1] = min(sounding[note][1], at - sounding[note][0] - 0.01)
        sounding[note] = notes[-1]
        if player in BREATH:
            long = np.clip((length - 0.4) / 1.5, 0, 1)
            for t in np.arange(0, 1, min(1, 0.04 / length)):
                swells.append((at + t * length, 0.86 + long * (0.2 * np.sin(np.pi * t**0.8) - 0.16)))
    return perform(player, notes, swells)


def main():
    score = compose()
    seconds_of = score.clock()
    size = int(seconds_of(score.end) * RATE)
    with ThreadPoolExecutor(3) as pool:
        played = dict(zip(MIX, pool.map(lambda player: play(score, player, seconds_of), MIX)))
    track, far = Track(size / RATE, loop=True), Track(size / RATE, loop=True)
    for player, (level, side, room, dim) in MIX.items():
        sound = played[player] - dim * band(played[player], 1000, 3600, 1)
        sound *= 10 ** ((level - loudness_of(sound)) / 20)
        track.put(sound, -0.02, 1, side)
        far.put(sound, -0.02, room, side * 0.6)
    track.sides += far.hall().sides
    track.ride()
    track.save('music_farm', -20, 5)


if __name__ == '__main__':
    main()
