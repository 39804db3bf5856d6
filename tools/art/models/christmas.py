"""The parlour at Christmas: stockings, gingerbread and a fire."""

from camera import MODELS, model, moving
from garlands import *
from models.winter import candy_cane

SWEETS = ('pink light', 'yellow light', 'green light', 'blue light')


def stocking(x, y, z, size=1.0, colour='bauble', patch='green', spin=0.0):
    """Hangs from z, with its toe to the right."""
    with place(x, y, z, pitch=spin, size=size):
        leg = smooth([(0, 0, 0), (0, 0, -0.45), (0.03, 0, -0.74), (0.22, 0, -0.93), (0.5, 0, -0.95)], 8)
        tube(leg, np.interp(np.linspace(0, 1, len(leg)), (0, 0.5, 0.75, 1), (0.22, 0.2, 0.2, 0.165)), colour, 24)
        ball(0.52, -0.01, -0.95, 0.175, patch, sides=24)
        ball(-0.01, -0.015, -0.83, 0.185, patch, sides=24)
        for low in (-0.30, -0.44, -0.58):
            lathe(0.005, 0, low, [(0.19, 0), (0.232, 0.01), (0.232, 0.06), (0.19, 0.07)], 'snow', 0.012)
        for i in range(16):  # a fluffy cuff
            a = i * math.pi / 8
            for k in (0, 1):
                ball(0.2 * math.cos(a + k * 0.2), 0.2 * math.sin(a + k * 0.2), -0.07 + k * 0.1, 0.085, 'snow', sides=12)


def gingerbread(x, y, z, size=0.5, spin=0.0):
    """A man of gingerbread, size high, his middle at the origin."""
    half = [
        (0, 0.5),
        (0.13, 0.47),
        (0.19, 0.33),
        (0.13, 0.2),
        (0.2, 0.13),
        (0.4, 0.17),
        (0.45, 0.06),
        (0.36, -0.02),
        (0.2, -0.03),
    ]
    half += [(0.19, -0.16), (0.3, -0.38), (0.24, -0.49), (0.12, -0.47), (0, -0.24)]
    line = smooth([(u, v, 0) for u, v in half + [(-u, v) for u, v in half[-2:0:-1]]], 4, True)[::-1, :2]
    with facing(x, y, z, spin), place(size=size):
        slab(line, 0.11, 'crust', 0.035)
        ice = lambda points: tube([(u, v, 0.115) for u, v in points], 0.016, 'snow', 6)
        for s in (-1, 1):
            ball(s * 0.065, 0.37, 0.11, 0.026, 'chocolate', sides=10)
            ice([(s * 0.34, 0.15), (s * 0.31, 0.08), (s * 0.33, 0.0)])
            ice([(s * 0.14, -0.33), (s * 0.21, -0.31), (s * 0.27, -0.36)])
        ice([(0.08 * math.sin(a), 0.32 - 0.055 * math.cos(a)) for a in np.linspace(-1.3, 1.3, 9)])
        for v, colour in ((0.1, 'bauble'), (-0.02, 'green'), (-0.14, 'bauble')):
            ball(0, v, 0.115, 0.035, colour, 0.7, 12)


def star_biscuit(x, y, z, size=0.3, spin=0.0):
    points = [(math.sin(i * math.pi / 5) * r, math.cos(i * math.pi / 5) * r) for i, r in enumerate((1, 0.52) * 5)]
    with facing(x, y, z, spin), place(size=size):
        slab(points[::-1], 0.2, 'crust', 0.06)
        tube([(u * 0.72, v * 0.72, 0.21) for u, v in points + points[:1]], 0.045, 'snow', 6)
        ball(0, 0, 0.2, 0.12, 'bauble', 0.6, 14)


def holly(x, y, z, size=0.3, spin=0.0):
    """Two leaves and three berries."""
    shape = [(0, 0), (0.07, 0.1), (0.26, 0.14), (0.13, 0.3), (0.3, 0.45), (0.13, 0.58), (0.2, 0.78), (0.06, 0.84), (0, 1.04)]
    for way in (-1.25, 1.25):
        with facing(x, y, z, spin + way, 0.15):
            leaf(shape, 'pine*1.3', size, 0.4, 0.3, 1.1)
    berries(x, z, 3, size * 0.17, y=y - 0.06)


def cane(x, y, z, size, spin=0.0):
    with place(x, y, z, pitch=spin, size=size):
        candy_cane(0, 0.72, 0.06)


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.15)
def gift_sledge():
    with place(0, 0, 0, VIEWER, size=1.04):
        for y in (-0.2, 0.2):
            tube(
                smooth([(0.5, y, 0.03), (0, y, 0.03), (-0.44, y, 0.04), (-0.62, y, 0.18), (-0.52, y, 0.33)], 8), 0.026, 'gold', 10
            )
            for x in (-0.34, 0.04, 0.38):
                post(x, y, 0.03, 0.022, 0.22, 'wood', sides=10)
        for i in range(4):
            box(0, (i - 1.5) * 0.135, 0.24, 0.98, 0.12, 0.04, 'red*1.2', 0.015)
        with place(0.24, 0.0, 0.28, 0.1):
            present(0, 0, 0, 0.4, 0.36, 'green*1.3', 'ball gold')
        with place(-0.2, -0.02, 0.28, -0.12):
            present(0, 0, 0, 0.34, 0.25, 'bauble', 'white')
        with place(-0.06, -0.19, 0.29):
            gingerbread(0.02, -0.06, 0.2, 0.42, 0.12)
        tube(smooth([(-0.52, -0.2, 0.33), (-0.68, -0.24, 0.1), (-0.56, -0.4, 0.02), (-0.3, -0.46, 0.02)], 6), 0.013, 'burlap', 6)


def gingerbread_walls():
    box(0, 0, 0, 1.84, 1.84, 0.07, 'snow', 0.05)
    box(0, 0, 0.06, 1.16, 1.16, 0.66, 'crust', 0.03)
    gable(0, 0, 0.70, 1.16, 1.16, 0.74, 'crust', 'crust*0.72', rows=5, over=0.16, tile=0.24, trim='snow')
    for side in (-1, 1):  # icing runs down from the roof
        line = [(-0.74 + 0.07 * i, side * 0.735, 0.53 - 0.05 * (i % 2)) for i in range(22)]
        tube(smooth(line, 3), 0.045, 'snow', 8)
    tube([(-0.76, 0, 1.5), (0.76, 0, 1.5)], 0.07, 'snow', 12)
    for turn in (LEFT, RIGHT):
        with place(0, 0, 0.06, turn):
            for x in (-0.56, 0.56):
                tube([(x, -0.59, 0), (x, -0.59, 0.64)], 0.04, 'snow', 10)
            tube(smooth([(-0.56 + 0.08 * i, -0.6, 0.06 + 0.04 * (i % 2)) for i in range(15)], 3), 0.022, 'snow', 8)
    with place(0.0, 0, 0.06, RIGHT):
        door(0, -0.6, 0, 0.34, 0.56, colour='chocolate*1.8', frame='snow', arched=True, knob='yellow light')
        ball(0, -0.62, 0.94, 0.1, 'lamp', 1.0, 20)
    for x in (-0.28, 0.28):
        window(x, -0.6, 0.26, 0.24, 0.24, frame='snow')
    box(-0.3, 0.26, 1.1, 0.2, 0.2, 0.5, 'crust*0.8', 0.02)
    box(-0.3, 0.26, 1.56, 0.26, 0.26, 0.08, 'snow', 0.035)
    for x, y in ((0.82, -0.38), (0.82, 0.38), (-0.6, -0.84)):
        with place(x, y, 0.04, VIEWER):
            candy_cane(0, 0.46, 0.045)
    for i, (x, y) in enumerate(((0.2, -0.84), (-0.1, -0.84), (0.82, -0.78))):
        ball(x, y, 0.13, 0.085, ('pink', 'lime', 'sky')[i], sides=16)


def gumdrops(beat):
    """Sweets on the roof that light up in turn."""
    for row, t in enumerate((0.12, 0.42, 0.72)):
        for i in range(5 - row % 2):
            x = (i - (4 - row % 2) / 2) * 0.29
            lit = (i + row + beat) % 2 == 0
            ball(x, -0.76 * (1 - t), 0.62 + 0.90 * t, 0.068, SWEETS[(i + row) % 4] + ('' if lit else '*0.45'), 0.9, 14)


moving('gingerbread_house', 2, 2, 2.0, gingerbread_walls, sweets=(lambda: gumdrops(0), (0, 0, 0.1)))
model(2, 2, 2.0, 'gingerbread_house.sweets2', shadow=False)(lambda: gumdrops(1))


# ---- the windows ---------------------------------------------------------------------------------


def icing(x0, x1, seed, rise):
    """Gingerbread along the frame's lower edge, with icing and sweets."""
    bank(x0, x1, -0.46, 0.09, seed, rise, 'crust')
    snow_roll(x0 + 0.04, x1 - 0.04, -0.36, 0.055, seed + 1, 0.4, rise, y=-0.1)
    dice = random.Random(seed)
    for i in range(int((x1 - x0) / 0.3)):
        colour = ('bauble', 'green*1.4', 'ball gold', 'white')[i % 4]
        ball(x0 + 0.2 + i * 0.3, -0.28, -0.36 + dice.uniform(-0.03, 0.04), 0.062, colour, 0.85, 14)


@picture('christmas_left', (-1.2, -0.95, 3.2, 3.3))
def christmas_left():
    with place(-0.16, 0.3, -0.36, -0.15):
        present(0, 0, 0, 1.06, 0.8, 'green*1.3', 'ball gold')
    with place(-0.3, 0.2, 0.74, 0.2):
        present(0, 0, 0, 0.72, 0.5, 'bauble', 'white')
    gingerbread(0.44, -0.7, 0.16, 1.0, -0.12)
    cane(-0.92, -0.4, -0.3, 1.15, -0.12)
    holly(1.32, -0.5, -0.2, 0.3)
    icing(-1.15, 2.9, 5, -0.8)


@picture('christmas_right', (-3.2, -0.95, 1.2, 3.3))
def christmas_right():
    with place(0.12, 0.9, -0.44, -math.pi / 4 - 0.2, size=0.84):
        gingerbread_walls()
        gumdrops(0)
    cane(-0.78, -0.5, -0.34, 0.8, 0.1)
    holly(-1.5, -0.5, -0.2, 0.3)
    icing(-2.9, 1.15, 6, 0.8)


@picture('christmas_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def christmas_top():
    for side, flip in both:
        cord = smooth([(flip(x), -0.2, z) for x, z in ((-0.25, 0.2), (0.9, -0.06), (2.2, -0.1), (3.4, 0.08))], 10)
        tube(cord, 0.05, 'bauble', 10)
        stocking(flip(0.02) - 0.1, -0.5, 0.06, 0.96, 'bauble', 'green', 0.06)
        stocking(flip(1.08) - 0.05, -0.5, -0.04, 0.62, 'green*1.2', 'bauble', -0.06)
        gingerbread(flip(1.74), -0.5, -0.32, 0.56, 0.1)
        star_biscuit(flip(2.34), -0.5, -0.34, 0.24, 0.1)
        bauble(flip(2.82), -0.4, -0.2, 0.13, 'bauble')
        for x, z in ((-0.25, 0.26), (0.66, 0.06), (1.42, -0.04), (2.05, -0.06), (2.58, -0.02), (3.3, 0.1)):
            holly(flip(x), -0.55, z, 0.3, 0.3 * math.sin(x * 3))


@picture('christmas_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def christmas_crest():
    for side in (-1, 1):
        gingerbread(side * 2.76, -0.4, -0.02, 1.0, side * -0.16)
        holly(side * 2.4, -0.7, -0.42, 0.34, side * 0.2)


@picture('christmas_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def christmas_sign():
    gingerbread(-0.08, 0.06, 0.44, 0.72, 0.12)
    cane(-0.44, 0.1, 0.14, 0.62, -0.22)
    stocking(-0.20, -0.3, 0.29, 0.91)
    holly(-0.18, -0.78, 0.27, 0.27)


@room
def parlour():
    """In the evening: a fire with stockings, a tree, and snow behind the window."""
    box(0, 5, -0.3, 22, 22, 0.2, 'dark', 0.01)
    for i in range(-9, 10):
        for k in range(5):
            box(i * 1.05, -3 + k * 4, -0.1, 1.03, 3.96, 0.1, 'plank*0.8', 0.02, tint=random.uniform(0.85, 1.1))
    for i in range(-24, 25):  # striped paper above white boards, around the window
        x = i * 0.42
        paper = ('pine*1.9', 'pine*2.5')[i % 2]
        for low, high in ((0, 2.3), (5.6, 9)) if abs(x) < 3.1 else ((0, 9),):
            box(x, 13, low, 0.42, 0.12, high - low, paper, 0.002, tint=1)
        box(x, 12.9, 0, 0.40, 0.12, 1.7, 'cream', 0.02)
    box(0, 12.8, 1.7, 22, 0.2, 0.14, 'cream', 0.03)
    box(0, 12.7, 2.2, 6.8, 0.5, 0.16, 'white', 0.04)
    for x in (-3.2, -1.1, 1.1, 3.2):
        box(x, 12.9, 2.3, 0.16, 0.16, 3.4, 'white', 0.03)
    for z in (3.9, 5.6):
        box(0, 12.9, z, 6.4, 0.16, 0.14, 'white', 0.03)
    for side in (-1, 1):
        cloth(side * 3.35, 12.5, 6.1, 1.5, 4.3, 'bauble', folds=26)
    box(0, 30, -0.4, 60, 30, 0.6, 'snow', 0.1)
    for x, y, size in ((-3.4, 20, 2.2), (2.8, 22, 2.6), (0.2, 27, 2.4)):
        with place(x, y, 0, size=size):
            MODELS['small_tree_2.1']['build']()
    with place(-6.3, 12.1, 0):
        for x in (-1.55, 1.55):
            masonry(x, 0, 0, 0.7, 1.3, 3.2, 'brick', 0.26, 0.5)
        masonry(0, 0, 2.3, 2.6, 1.28, 0.9, 'brick', 0.26, 0.5)
        masonry(0, 0.2, 3.2, 2.5, 1.0, 5, 'brick', 0.26, 0.5)
        box(0, 0.4, 0, 2.6, 0.2, 2.4, 'black', 0.01)
        box(0, -0.1, 3.2, 4.2, 1.7, 0.24, 'plank', 0.05)
        for x, z, colour in (
            (-0.5, 1.2, 'orange'),
            (0.1, 1.7, 'orange'),
            (0.6, 1.1, 'orange'),
            (-0.3, 0.8, 'flame'),
            (0.25, 1.0, 'flame'),
        ):
            wide = 0.42 if colour == 'orange' else 0.26
            tongue = smooth([(x, 0, 0.2), (x - 0.1, 0, z * 0.35), (x + 0.06, 0, z * 0.7), (x - 0.04, 0, z)], 8)
            with place(0, -0.1 if colour == 'orange' else -0.5, 0.1):
                tube(tongue, wide * np.sin(np.linspace(0.9, 3.1, len(tongue))), colour, 16)
        for i in range(3):
            tube([(-0.9 + 0.2 * i, -0.3, 0.2 + 0.1 * i), (0.9 - 0.2 * i, -0.3, 0.22 + 0.1 * i)], 0.15, 'dark', 10)
        for i, colour in enumerate(('bauble', 'green*1.3', 'bauble', 'ball gold')):
            stocking(-1.5 + i * 0.98, -1.0, 3.2, 1.05, colour, 'snow')
        fir_swag([(-2.1, 3.5), (-1, 3.45), (0, 3.55), (1, 3.45), (2.1, 3.5)], 44, 0.6, 0)
        for x in (-1.6, 1.6):
            post(x, -0.2, 3.44, 0.12, 0.8, 'cream')
            ball(x, -0.2, 4.36, 0.1, 'flame', 1.8, 12)
        with place(0, -0.7, 4.95):
            ring_ = [(0.72 * math.cos(a), 0.72 * math.sin(a)) for a in np.linspace(0, 2 * math.pi, 13)]
            fir_swag(ring_, 70, 0.42, 0, 0.06)
            for u, v in ring_[::2]:
                ball(u, -0.4, v, 0.13, 'ball gold', sides=14)
            ribbon_bow(0, -0.5, -0.66, 0.8)
    with place(6.3, 11.2, 0):
        with place(size=3.2):
            MODELS['small_tree_2.1']['build']()
        for i in range(60):
            t = i / 59
            a, r = -2.95 + (i * 1.13) % 2.76, 1.75 * (1 - t) + 0.2
            ball(
                math.cos(a) * r, math.sin(a) * r, 1.5 + 5.0 * t, 0.15, ('flame', 'bauble', 'flame', 'ball gold')[i % 4], sides=12
            )
        starfish(0, -0.2, 7.0, 0.55, 'ball gold', math.pi / 10)
        for x, y, size, colour in ((-1.7, -1.0, 1.1, 'bauble'), (-0.4, -1.9, 0.9, 'sky'), (1.2, -1.6, 1.2, 'ball gold')):
            with place(x, y, 0, 0.2 * x):
                present(0, 0, 0, size, size * 0.8, colour, 'white')
