"""Snow, fir twigs and lights."""

from camera import MODELS, model
from garlands import *
from models.decor import repeatable


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.3)
def snowman():
    lathe(0, 0, 0, [(0, 0), (0.42, 0), (0.3, 0.05), (0, 0.08)], 'snow', 0.03)
    with place(0, 0, 0, math.pi / 4):
        ball(0, 0, 0.26, 0.27, 'snow')
        ball(0, 0, 0.6, 0.2, 'snow')
        ball(0, 0, 0.87, 0.15, 'snow')
        lathe(0, 0, 0.71, [(0.13, 0), (0.165, 0.01), (0.165, 0.06), (0.13, 0.07)], 'red', 0.015)
        box(0.09, -0.16, 0.52, 0.08, 0.04, 0.22, 'red', 0.015, pitch=-0.15)
        for z in (0.5, 0.62):
            ball(0, -0.19, z, 0.022, 'night', sides=8)
        for s in (-1, 1):
            ball(s * 0.05, -0.135, 0.9, 0.019, 'night', sides=8)
            tube([(s * 0.17, 0, 0.64), (s * 0.36, -0.03, 0.78), (s * 0.42, -0.02, 0.88)], 0.014, 'wood', 6)
            tube([(s * 0.36, -0.03, 0.78), (s * 0.44, -0.05, 0.78)], 0.01, 'wood', 6)
        lathe(0, -0.14, 0.865, [(0.024, 0), (0, 0.13)], 'orange', 0.004, 10, tilt=1.7)
        [ball(x, -0.14 + abs(x) * 0.15, 0.815 + abs(x) * 0.25, 0.009, 'night', sides=6) for x in (-0.05, -0.025, 0, 0.025, 0.05)]
        lathe(0, 0.01, 0.98, [(0, 0), (0.19, 0), (0.19, 0.025), (0.12, 0.025), (0.125, 0.2), (0, 0.2)], 'black', 0.01)
        lathe(0, 0.01, 1.005, [(0.125, 0), (0.126, 0.045)], 'red', 0.002)


def candy_cane(x=0, tall=0.42, r=0.035):
    line = smooth(
        [
            (x, 0, 0),
            (x, 0, tall * 0.5),
            (x, 0, tall),
            (x + 0.04, 0, tall + 0.1),
            (x + 0.11, 0, tall + 0.1),
            (x + 0.14, 0, tall + 0.01),
        ],
        5,
    )
    for i in range(0, len(line) - 2, 2):
        tube(line[i : i + 3], r, ('white', 'red')[i // 2 % 2], 10)


def candy_post():
    candy_cane(0, 0.5, 0.055)
    ball(0, -0.06, 0.3, 0.05, 'green')


def candy_join():
    for i in range(3):
        candy_cane(0.22 + i * 0.25, 0.3)
    for z in (0.14,):
        [tube([(0.05 + 0.09 * i, 0, z), (0.14 + 0.09 * i, 0, z)], 0.028, ('red', 'white')[i % 2], 8) for i in range(10)]


repeatable('candy_fence', candy_post, candy_join)


@model(1, 1, 1.8)
def winter_tree():
    with place(size=0.72):
        MODELS['small_tree_2.1']['build']()
    with place(0, 0, 0, VIEWER):
        for i in range(30):
            t = i / 29
            a = -2.95 + (i * 1.13) % 2.76
            r = 0.37 * (1 - t) + 0.05
            ball(
                math.cos(a) * r,
                math.sin(a) * r,
                0.40 + 1.08 * t,
                0.036 if i % 2 else 0.045,
                ('lamp*1.2', 'bauble', 'lamp*1.2', 'ball gold')[i % 4],
                sides=12,
            )
        starfish(0, -0.03, 1.62, 0.13, 'ball gold', math.pi / 10)
        with place(0.26, -0.24, size=0.36):
            present(0, 0, 0, 0.6, 0.52, 'bauble*0.9', 'ball gold')
        with place(-0.24, -0.27, size=0.3):
            present(0, 0, 0, 0.58, 0.44, 'sky', 'white')


# ---- the windows ---------------------------------------------------------------------------------


@picture('winter_left', (-1.2, -0.95, 3.2, 3.3), snow=(0.62, 0.9))
def winter_left():
    with place(-0.46, 2.2, -0.95, size=1.1):
        camera.MODELS['small_tree_2.1']['build']()
    with place(-0.18, 0.9, -0.78, -math.pi / 4, size=1.95):
        camera.MODELS['snowman']['build']()
    bank(-1.15, 3.0, -0.28, 0.12, 5, -2.1, 'snow', -0.95)


@picture('winter_right', (-3.2, -0.95, 1.2, 3.3), snow=(0.8, 0.97))
def winter_right():
    with place(0.42, 0.9, -0.55, size=1.25):
        camera.MODELS['small_tree_2.1']['build']()
    for i in range(15):  # a spiral of lights
        t = i / 14
        a = -2.9 + (i * 1.13) % 2.7
        r = 0.6 * (1 - t) + 0.06
        bulb(0.42 + math.cos(a) * r, 0.9 + math.sin(a) * r - 0.15, 0.2 + 1.85 * t, 0.045)
    starfish(0.42, 0.85, 2.2, 0.2, 'ball gold', math.pi / 10)
    with place(0.22, 0.1, -0.36, -math.pi / 4 + 0.2):
        present(0, 0, 0, 0.66, 0.58, 'bauble*0.9', 'ball gold')
    with place(-0.32, -0.5, -0.24, -math.pi / 4 - 0.2):
        present(0, 0, 0, 0.40, 0.34, 'sky', 'white')
    with place(0.78, -0.4, -0.28):
        hand_lantern(0, 0, 0, 0.8)
    bank(-3.0, 1.15, -0.28, 0.11, 6, 1.6, 'snow', -0.95)


@picture('winter_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def winter_top():
    snow_roll(-0.12, 12.12, 0.1, 0.13, 3)
    for side, flip in both:
        fir_swag(
            [(flip(x), z) for x, z in ((0.0, -0.1), (0.9, -0.14), (2.2, -0.2), (4.6, -0.12))], 80, 0.46, seed=3 + side, ends=0.6
        )
        fir_swag([(flip(x), z) for x, z in ((0.06, -0.02), (0.02, -0.5), (0.05, -0.9))], 16, 0.38, seed=13 + side, ends=0.9)
        for i, (x, z) in enumerate(((0.08, -0.2), (0.5, -0.34), (1.5, -0.3), (2.05, -0.2), (2.6, -0.34))):
            bauble(flip(x), -0.42, z, 0.155 - 0.01 * i, ('bauble', 'ball gold')[i % 2])
        for i in range(9):
            x = 0.3 + i * 0.36
            bulb(flip(x), -0.45, -0.12 - 0.14 * math.sin(i * 1.9), 0.04)
        ribbon_bow(flip(1.0), -0.5, -0.02, 0.5)


@picture('winter_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def winter_crest():
    snow_roll(-2.86, 2.86, 0.45, 0.12, 8)
    for side in (-1, 1):
        fir_swag([(side * 3.0, 0.0), (side * 2.72, -0.28), (side * 2.0, -0.42)], 22, 0.36, 0.05, 0.06, seed=21 + side, ends=0.5)
        bauble(side * 2.72, -0.5, -0.3, 0.14)
        bauble(side * 2.4, -0.5, -0.42, 0.1, 'ball gold')


@picture('winter_decor', (-1.4, -2.5, 1.4, 0.7), lift=0)
def winter_decor():
    fir_swag([(-0.85, -0.05), (0, 0.06), (0.85, -0.05)], 26, 0.4, 0.05, seed=2)
    snow_roll(-0.8, 0.8, 0.22, 0.09, 4, 0.4)
    fir_swag([(0, 0), (0, -0.6), (0, -1.25)], 22, 0.34, 0.05, seed=5)
    ribbon_bow(0, -0.6, 0.0, 0.62)
    [
        bauble(x, -0.5, z, r, c)
        for x, z, r, c in (
            (-0.1, -0.62, 0.14, 'bauble'),
            (0.14, -0.95, 0.12, 'ball gold'),
            (-0.04, -1.3, 0.1, 'bauble'),
            (-0.6, -0.2, 0.12, 'ball gold'),
            (0.6, -0.2, 0.12, 'ball gold'),
        )
    ]
    for i in range(8):
        bulb(0.2 * math.sin(i * 2.2), -0.55, -0.3 - i * 0.15, 0.035)


@picture('winter_sign', (-0.85, -0.85, 0.85, 0.85), lift=4)
def winter_sign():
    for i in range(8):
        a = i * math.pi / 4 + 0.2
        twig(
            [(0, 0.3, 0), (math.cos(a) * 0.35, 0.28, math.sin(a) * 0.35), (math.cos(a) * 0.66, 0.25, math.sin(a) * 0.66)],
            0.2,
            'needle',
            170,
        )
    for i in range(6):
        a = i * math.pi / 3 + math.pi / 6
        at = lambda r, b=0.0: (math.cos(a + b) * r, -0.1, math.sin(a + b) * r)
        tube([at(0), at(0.62)], 0.062, 'ice', 10)
        ball(*at(0.62), 0.064, 'ice', sides=12)
        for s in (-1, 1):
            for r, far in ((0.27, 0.44), (0.43, 0.58)):
                end = at(far, s * 0.38 * (0.44 / far) ** 0.6)
                tube([at(r), end], 0.045, 'ice', 8)
                ball(*end, 0.046, 'ice', sides=10)
    ball(0, -0.14, 0, 0.12, 'bauble')
