"""Blossom, tulips and butterflies."""

from camera import MODELS, model
from garlands import *


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.4)
def butterfly_statue():
    masonry(0, 0, 0, 0.56, 0.56, 0.22, 'pale stone', 0.11, 0.2)
    box(0, 0, 0.22, 0.46, 0.46, 0.06, 'white', 0.02)
    post(0, 0, 0.28, 0.03, 0.2, 'gold')
    with place(0, 0, 0.75, math.pi / 4, tilt=-0.25):
        wing = [
            (0.03, -0.02),
            (0.16, -0.3),
            (0.3, -0.3),
            (0.34, -0.16),
            (0.24, -0.02),
            (0.42, 0.1),
            (0.46, 0.3),
            (0.3, 0.4),
            (0.12, 0.26),
            (0.03, 0.06),
        ]
        for s in (-1, 1):
            line = [(x * s, y) for x, y in smooth(wing, 4, True)]
            line = line if s > 0 else line[::-1]
            with place(0, 0, 0, turn=s * 0.3, tilt=math.pi / 2):
                slab(line, 0.04, 'orange', 0.012)
                slab([(0.2 * s + (x - 0.2 * s) * 0.62, 0.06 + (y - 0.06) * 0.72) for x, y in line], 0.055, 'yellow', 0.008)
                [
                    post(s * a, b, 0.05, r, 0.012, 'purple')
                    for a, b, r in ((0.31, 0.26, 0.05), (0.22, -0.17, 0.04), (0.2, 0.18, 0.03))
                ]
        ball(0, -0.03, 0.02, 0.042, 'purple', 4.4, 14)
        ball(0, -0.03, 0.22, 0.05, 'purple')
        [
            tube(smooth([(0, -0.03, 0.24), (s * 0.06, -0.03, 0.36), (s * 0.12, -0.03, 0.4)]), 0.009, 'purple', 6)
            or ball(s * 0.12, -0.03, 0.4, 0.018, 'gold', sides=8)
            for s in (-1, 1)
        ]
    flower_row(0.05, -0.36, 0, 0.6, 0.12, ('pink', 'yellow'), 7)


@model(1, 1, 2.3)
def maypole():
    lathe(0, 0, 0, [(0, 0), (0.2, 0), (0.14, 0.09), (0, 0.1)], 'pale stone')
    [tube([(0, 0, 0.08 + i * 0.12), (0, 0, 0.2 + i * 0.12)], 0.035, ('white', 'red')[i % 2], 12) for i in range(14)]
    colours = ('red', 'yellow', 'sky', 'pink', 'lime', 'purple', 'orange', 'white')
    for i, colour in enumerate(colours):
        a = i * math.pi / 4
        tube(
            smooth(
                [
                    (0, 0, 1.74),
                    (0.18 * math.cos(a), 0.18 * math.sin(a), 1.3),
                    (0.34 * math.cos(a), 0.34 * math.sin(a), 0.7),
                    (0.42 * math.cos(a), 0.42 * math.sin(a), 0.05),
                ]
            ),
            0.017,
            colour,
            6,
        )
    foliage([(0.17 * math.cos(a), 0.17 * math.sin(a), 1.74, 0.07) for a in np.arange(10) * 0.628], 'young', 0.05)
    [
        ball(0.2 * math.cos(a), 0.2 * math.sin(a), 1.8, 0.04, colours[i % 8], sides=10)
        for i, a in enumerate(np.arange(12) * 0.5236)
    ]
    ball(0, 0, 1.88, 0.08, 'gold')


@model(1, 1, 1.3)
def tulip_mill():
    with place(size=1.3):
        _mill()
    for i, (a, r) in enumerate((i * 0.5236 + r, r) for r in (0.46, 0.39) for i in range(12)):
        with place(r * math.cos(a), r * math.sin(a), 0, VIEWER, size=0.3):
            tulip(0, 0, 0, 0.62 + 0.1 * (i % 3), ('rose', 'yellow', 'pink', 'orange', 'white')[i % 5])


def _mill():
    lathe(0, 0.03, 0, [(0, 0), (0.25, 0), (0.25, 0.07), (0, 0.07)], 'brick', 0.01)
    lathe(0, 0.03, 0.07, [(0, 0), (0.22, 0), (0.145, 0.56), (0, 0.56)], 'white', 0.01)
    cone_roof(0, 0.03, 0.62, 0.2, 0.24, 'tile', 4, 0.1)
    with place(0, 0.03, 0, VIEWER):
        door(0, -0.21, 0.07, 0.13, 0.24, colour='teal', frame='white')
        with place(0, -0.2, 0.66):
            ball(0, -0.03, 0, 0.035, 'gold')
            for i in range(4):
                with place(0, 0, 0, pitch=math.pi / 4 + i * math.pi / 2):
                    box(0, 0, 0.02, 0.022, 0.02, 0.44, 'wood', 0.004)
                    for k in range(5):
                        box(0.045, 0, 0.1 + k * 0.075, 0.09, 0.014, 0.014, 'wood', 0.003)
                    box(0.045, 0.004, 0.1, 0.085, 0.008, 0.32, 'sky*1.1', 0.002)


# ---- the windows ---------------------------------------------------------------------------------


@picture('spring_left', (-1.2, -0.95, 3.2, 3.3))
def spring_left():
    with place(-0.42, 0.7, -0.45, -math.pi / 4, size=1.7):
        camera.MODELS['birdhouse']['build']()
    for i in range(9):
        tulip(
            -0.98 + i * 0.165,
            -0.1 - 0.1 * (i % 3),
            -0.42,
            0.82 + 0.24 * math.sin(i * 2.3) - i * 0.05,
            ('rose', 'yellow', 'pink', 'orange', 'white')[i % 5],
            0.05 * math.sin(i * 1.7),
        )
    lawn(-1.15, 2.9, 5, -2.4)
    for i in range(8):
        blossom(0.75 + i * 0.25, -0.65, -0.2 + 0.05 * (i % 2), 0.1, ('white', 'sky', 'white')[i % 3], 'yellow', i, 0.4)


@picture('spring_right', (-3.2, -0.95, 1.2, 3.3))
def spring_right():
    with place(0.26, 0.5, -0.38, -math.pi / 4, size=1.55):
        camera.MODELS['flower_cart']['build']()
    with place(-0.42, -0.5, -0.40, math.pi * 0.1, size=1.7):
        camera.MODELS['hen.stand']['build']()
    lawn(-2.9, 1.15, 6, 2.4)
    for i in range(8):
        blossom(-0.85 - i * 0.24, -0.65, -0.2 + 0.05 * (i % 2), 0.1, ('petal', 'yellow', 'white')[i % 3], 'yellow', i, 0.4)


@picture('spring_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def spring_top():
    for side, flip in both:
        bough(
            [(flip(x), z) for x, z in ((-0.25, -0.3), (0.5, 0.0), (1.6, -0.1), (2.9, 0.02), (4.3, -0.1))], 62, 3 + side, ends=0.5
        )
        bough([(flip(x), z) for x, z in ((0.1, 0.0), (-0.02, -0.5), (0.1, -1.15))], 16, 8 + side, 0.13, ends=0.6, thick=0.1)
    butterfly(1.35, -0.6, 0.3, 0.36, 'sky', 'white', -0.4)
    butterfly(10.2, -0.6, 0.32, 0.33, 'orange', 'yellow', 0.5)
    butterfly(0.12, -0.6, -1.2, 0.25, 'pink', 'white', 0.5)


@picture('spring_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def spring_crest():
    for side in (-1, 1):
        bough([(side * 3.05, 0.15), (side * 2.75, -0.25), (side * 2.1, -0.45)], 15, 5 + side, 0.15, ends=0.3, thick=0.08)
        blossom(side * 2.72, -0.6, -0.22, 0.24, 'petal', 'rose', side)
    butterfly(2.35, -0.7, 0.42, 0.34, 'purple', 'pink', -0.35)


@picture('spring_decor', (-1.4, -2.5, 1.4, 0.7), lift=0)
def spring_decor():
    bough([(-1.0, -0.1), (0, 0.05), (1.0, -0.1)], 30, 2, 0.15)
    bough([(0, 0), (0.08, -0.6), (-0.02, -1.5)], 20, 6, 0.12, ends=0.5, thick=0.1)
    butterfly(0.25, -0.8, -1.15, 0.3, 'sky', 'white', -0.4)
    blossom(0, -0.6, -0.02, 0.26)


@picture('spring_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def spring_sign():
    for i in range(7):
        with facing(0, 0.25, 0, i * 0.9, 0.1):
            leaf(PLAIN, ('young', 'lime*0.8')[i % 2], 0.72, 0.3, 0.2, 1, False)
    for x, z, size, colour in (
        (-0.4, -0.32, 0.26, 'petal'),
        (0.36, -0.4, 0.28, 'petal white'),
        (-0.1, -0.52, 0.22, 'petal'),
        (0.5, 0.1, 0.18, 'petal'),
    ):
        blossom(x, -0.1, z, size, colour, 'rose', x * 5)
    butterfly(0, -0.6, 0.12, 0.72, 'orange', 'yellow', 0.12, 0.25)
