"""Renders the icons of products for high levels.

Usage: blender -b -noaudio -P tools/art/treats.py -- [--to FOLDER] [--quick] [NAME or PATTERN ...]
"""

import os, sys

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
sys.dont_write_bytecode = True
from pantry import *
from goods import blossom, small

GOODS.clear()  # only this file's pictures


@good('sandwich', 112, math.radians(30))
def sandwich():
    corners = [(-1.25, -0.62), (1.25, -0.62), (0, 0.95)]
    cut = lambda size: [
        p[:2]
        for p in smooth(
            [
                (x * size, y * size, 0)
                for a, b in zip(corners, corners[1:] + corners[:1])
                for x, y in (
                    (a[0] * 0.9 + b[0] * 0.1, a[1] * 0.9 + b[1] * 0.1),
                    (a[0] * 0.5 + b[0] * 0.5, a[1] * 0.5 + b[1] * 0.5),
                    (a[0] * 0.1 + b[0] * 0.9, a[1] * 0.1 + b[1] * 0.9),
                )
            ],
            6,
            True,
        )
    ]
    toast = lambda p: blend('#fff0d0', '#d8822a', step(0.24, 0.30, np.abs(p[:, 2] - 0.15) + 0.16 * (p[:, 1] < -0.55)) * 0.9)
    z = 0
    for height, colour, size, tone in (
        (0.30, WHITE, 1, toast),
        (0.10, '#6cc02e', 1.08, None),
        (0.14, '#ffc21e', 1.03, None),
        (0.13, '#e8301e', 1.0, None),
        (0.08, '#7ccf3a', 1.07, None),
        (0.30, WHITE, 1, toast),
    ):
        with place(0, 0, z):
            cookie(cut(size), height, dye(colour, 'crust' if tone else 'wax', 0.06), height * 0.4, 0.05 if tone else 0, tone)
        z += height
    with place(0.05, 0.05, z):
        stalk([(0, 0, -0.1), (0.02, 0, 0.62)], 0.05, dye('#f2c070', 'crust'))
        ball(0.02, 0, 0.66, 0.17, dye('#5aa026', 'wax'), 1, 20)


@good('pear_juice')
def pear_juice():
    with place(-0.25):
        glass(1.7, '#c8d83a', '#eef4a0')
    small(pear_fruit, size=0.56, tilt=0.1)


@good('mittens', 112)
def mittens():
    half = [
        (-0.46, -0.75),
        (0.46, -0.75),
        (0.52, -0.2),
        (0.62, -0.12),
        (0.92, 0.16),
        (1.02, 0.42),
        (0.86, 0.56),
        (0.64, 0.42),
        (0.55, 0.3),
        (0.56, 0.62),
        (0.36, 0.98),
        (0, 1.08),
        (-0.38, 0.96),
        (-0.56, 0.6),
        (-0.54, 0),
    ]
    hand = [p[:2] for p in smooth([(x, y, 0) for x, y in half], 5, True)]
    knit = lambda p: blend(
        '#3f8fe0',
        '#fff6ea',
        ((np.abs(p[:, 1] - 0.12 - 0.12 * np.abs((p[:, 0] * 3.4) % 1 - 0.5) * 4) < 0.09) | (np.abs(p[:, 1] + 0.34) < 0.05)) * 1.0,
    )
    for x, lean, turn, flip in ((0.62, 0.20, -0.28, 1), (-0.45, 0.0, 0.22, -1)):
        with place(x, 0.25 if flip > 0 else -0.25, 0.9, tilt=math.pi / 2 - 0.12), place(turn=turn):
            line = [(u * flip, v) for u, v in hand]
            cookie(line if flip > 0 else line[::-1], 0.46, dye(WHITE, 'soft', 0.07, 20), 0.2, 0.07, knit)
            block(0, -0.88, -0.04, 1.12, 0.36, 0.54, dye('#fff2dc', 'soft', 0.08, 20), 0.16)


@good('orange_jam', 112)
def orange_jam():
    with place(-0.15):
        jar('#ff8a0a', '#2f86e0')
    small(orange_fruit, 0.72, -0.85, 0.52, tilt=0.15)


def muffin(top='#e8a04a', cherry=True):
    spun(
        [(0, 0), (0.52, 0.0), (0.58, 0.05), (0.80, 0.62), (0.74, 0.66), (0, 0.6)],
        dye(WHITE, 'soft', 0.02),
        lambda p, a, t: wider(p, 1 + 0.035 * np.sin(26 * a)),
        sides=208,
        tone=lambda p, a, t: blend('#ff8ab0', '#fff2ea', (np.sin(26 * a + 1) > 0) * 1.0 + 0 * t),
    )
    spun(
        [(0.70, 0.56), (0.93, 0.66), (0.96, 0.84), (0.78, 1.10), (0.4, 1.26), (0, 1.3)],
        dye(top, 'crust', 0.14, 6),
        lambda p, a, t: wider(p, 1 + 0.03 * np.sin(5 * a + 1)),
    )
    swirl(0, 0, 1.12, 0.56, '#fff4ea' if cherry else '#ffb4cc')
    if cherry:
        ball(0.02, -0.04, 2.06, 0.24, dye('#e0142a', 'wax', 0), 1, 24)


@good('muffins', 112)
def muffins():
    with place(0.62, 0.7, 0, size=0.9):
        muffin('#8a4a24', False)
    with place(-0.42, -0.3):
        muffin()


@good('strawberry_shake')
def strawberry_shake():
    with place(-0.2):
        glass(1.7, '#ff96b4', '#ffd4e0')
        swirl(-0.12, -0.05, 1.6, 0.46)
    small(strawberry_fruit, 0.66, -0.7, 0.56, tilt=0.2, pitch=0.1)


@good('blanket', 112, math.radians(34))
def blanket():
    with place(turn=0.32):
        for z, colour in ((0, '#d8342a'), (0.44, '#fff0d8')):
            folded(z, colour, 2.06, 1.36, 0.46)
        for i in range(4):  # patches, sewn side by side
            for j in range(3):
                block(
                    (i - 1.5) * 0.515,
                    (j - 1) * 0.45,
                    0.88,
                    0.52,
                    0.46,
                    0.16,
                    dye(('#e8402e', '#ffd88a', '#fff4e4')[(i + j * 2) % 3], 'soft', 0.05),
                    0.06,
                )


@good('fruit_cake', look=math.radians(32))
def fruit_cake():
    wedge(
        layers([(0, '#d8923c'), (0.30, '#ffe6a8'), (0.42, '#e0a048'), (0.72, '#ff9aac'), (0.82, '#e0a048')], '#fffaf0', 0.15),
        '#e8a850',
    )
    with place(0.62, 0.22, 1.16, size=0.42, tilt=0.2):
        cherries()
    with place(-0.12, 0.0, 1.18, size=0.40, turn=0.4, tilt=0.5):
        citrus_slice()


@good('tomato_soup', 112, math.radians(38))
def tomato_soup():
    bowl('#f4e4c4', '#e8402e')
    spun([(0.93, 0.74), (0.5, 0.76), (0, 0.77)], dye('#ee3a14', 'sweet', 0.04), sides=80)
    curl = [(0.50 * (1 - t) * math.cos(t * 9), 0.50 * (1 - t) * math.sin(t * 9) - 0.05, 0.78) for t in np.linspace(0, 0.9, 40)]
    tube(curl, np.linspace(0.07, 0.03, 40), dye('#fff6e4', 'sweet', 0), 10)
    for a in (0.4, 1.5):
        leaf(
            [
                (0.36, -0.12, 0.82),
                (0.36 + 0.16 * math.cos(a), -0.12 + 0.16 * math.sin(a), 0.94),
                (0.36 + 0.40 * math.cos(a), -0.12 + 0.40 * math.sin(a), 0.88),
            ],
            0.26,
            '#4aa81e',
        )
    small(tomato_fruit, 0.95, -0.95, 0.42, tilt=0.2)


@good('wedding_cake', 112, math.radians(24))
def wedding_cake():
    kit.post(0, 0, -0.08, 1.28, 0.08, dye('#ffe08a', 'golden', 0.01), sides=64)
    for radius, low, high, seed in ((1.05, 0, 0.62, 3), (0.74, 0.62, 1.18, 5), (0.44, 1.18, 1.68, 7)):
        spun(
            [(0, low), (radius * 0.96, low), (radius, low + 0.06), (radius, high - 0.08), (radius * 0.94, high), (0, high)],
            dye('#fff8f0', 'wax', 0.02),
            sides=90,
        )
        poured(radius, high, '#ffa8c4', None, 0.22, round(9 * radius) + 3, 0.05, seed)
        n = round(radius * 11)
        for i in range(n):
            a = i * 2 * math.pi / n + 0.2
            ball(radius * 1.03 * math.cos(a), radius * 1.03 * math.sin(a), low + 0.06, 0.075, dye('#fff2c8', 'wax', 0), 1, 14)
    with place(0, -0.02, 1.72, size=0.30):  # a heart on top
        line = [
            (0.9 * math.sin(t) ** 3, 0.72 * math.cos(t) - 0.28 * math.cos(2 * t) - 0.1 * math.cos(3 * t) + 0.95)
            for t in np.linspace(0, -2 * math.pi, 61)[:-1]
        ]
        with place(0, 0.2, 0, tilt=math.pi / 2):
            cookie(line, 0.42, dye('#e8142e', 'wax', 0), 0.18, 0.08)


if __name__ == '__main__':
    arguments = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
    folder = os.path.join(here, '..', '..', 'content', 'sprites', 'icons')
    if '--to' in arguments:
        at = arguments.index('--to')
        folder = arguments[at + 1]
        del arguments[at : at + 2]
    develop(folder, [a for a in arguments if a != '--quick'], '--quick' in arguments)
