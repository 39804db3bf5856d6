"""Recorded instruments: fluidsynth plays the soundfont MuseScore General, without reverb."""

import struct, tempfile
from synth import *

FONT = '/usr/share/sounds/sf2/MuseScore_General_Full.sf2'
# Bank and program in the soundfont, and how many seconds early notes begin, because the instrument responds slowly.
PLAYERS = {
    'guitar': (0, 24, 0),
    'bass': (0, 32, 0),
    'flute': (0, 73, 0.02),
    'clarinet': (0, 71, 0.03),
    'accordion': (8, 21, 0.03),
    'violins': (25, 48, 0.07),
    'strings': (0, 49, 0.2),
    'cello': (0, 42, 0.08),
    'pizzicato': (0, 45, 0.02),
    'harp': (0, 46, 0),
    'glockenspiel': (0, 9, 0),
    'celesta': (0, 8, 0),
    'marimba': (0, 12, 0),
    'kalimba': (0, 108, 0),
    'recorder': (0, 74, 0.02),
    'whistle': (0, 78, 0.04),
    'horn': (0, 60, 0.05),
    'trumpet': (0, 56, 0.01),
    'brushes': (128, 40, 0),
}


def midi(events):
    """A MIDI file with the events (second, bytes); one tick is a millisecond."""
    track = b'\x00\xff\x51\x03\x0f\x42\x40'
    now = 0
    for at, what in sorted(events, key=lambda event: event[0]):
        wait = max(0, round(at * 1000) - now)
        now += wait
        track += bytes([wait >> 21 & 127 | 128, wait >> 14 & 127 | 128, wait >> 7 & 127 | 128, wait & 127]) + what
    return b'MThd' + struct.pack('>IHHH', 6, 0, 1, 1000) + b'MTrk' + struct.pack('>I', len(track)) + track


def perform(player, notes, swells=(), ring=4.0):
    """Plays notes (second, seconds, pitch, strength) and changes of the loudness (second, strength). Returns two channels."""
    bank, program, early = PLAYERS[player]
    channel = 9 if bank == 128 else 0
    byte = lambda strength: int(np.clip(strength * 127, 1, 127))
    events = [(0, bytes([0xB0 | channel, 0, bank & 127])), (0, bytes([0xC0 | channel, program]))]
    for at, length, note, strength in notes:
        at = max(0.001, at - early)
        events += [(at, bytes([0x90 | channel, note, byte(strength)])), (at + length, bytes([0x80 | channel, note, 0]))]
    events += [(max(0, at - early), bytes([0xB0 | channel, 11, byte(strength)])) for at, strength in swells]
    events.append((max(at for at, _ in events) + ring, b'\xff\x2f\x00'))
    with tempfile.TemporaryDirectory() as folder:
        with open(folder + '/notes.mid', 'wb') as file:
            file.write(midi(events))
        subprocess.run(
            [
                'fluidsynth',
                '-niq',
                '-R0',
                '-C0',
                '-g1',
                '-r',
                str(RATE),
                '-o',
                'synth.dynamic-sample-loading=1',
                '-O',
                'float',
                '-T',
                'raw',
                '-F',
                folder + '/sound',
                FONT,
                folder + '/notes.mid',
            ],
            check=True,
            capture_output=True,
        )
        return np.fromfile(folder + '/sound', '<f4').reshape(-1, 2).T.astype(float)
