"""Cats on fence and roof, and balls of wool."""

from camera import model, moving
from garlands import *
from models.production import yarn

# the colours of the fur, of its stripes, and of its light parts
GINGER = ((1.0, 0.40, 0.06), (0.62, 0.16, 0.015), (1.0, 0.90, 0.76))
GREY = ((0.30, 0.37, 0.48), (0.13, 0.17, 0.26), (0.93, 0.95, 1.0))
BLACK = ((0.045, 0.042, 0.06), (0.03, 0.028, 0.04), (1.0, 0.96, 0.92))
CREAM = ((1.0, 0.84, 0.62), (0.84, 0.48, 0.22), (1.0, 0.96, 0.90))
COATS = (GINGER, GREY, CREAM, BLACK)
WOOL = ('rose', 'sky', 'yellow', 'mint', 'purple')


def fur(x, y, z, size, coat, stripes=None, white=None, **turned):
    """A soft body, (width, depth, height) wide; stripes and white tell how much of them a place of the ball has."""
    rows, columns = 41, 72
    up = np.linspace(-math.pi / 2, math.pi / 2, rows)[:, None]
    around = (np.arange(columns) * 2 * math.pi / columns)[None]
    p = np.stack([np.cos(up) * np.cos(around), np.cos(up) * np.sin(around), np.sin(up) + 0 * around], -1).reshape(-1, 3)
    tint = np.tile(coat[0], (len(p), 1)) * (0.86 + 0.2 * p[:, 2:])
    for much, colour in ((stripes, coat[1]), (white, coat[2])):
        if much:
            part = np.clip(much(*p.T), 0, 1)[:, None]
            tint = tint * (1 - part) + np.array(colour) * part
    with place(x, y, z, **turned):
        add(p * size, p / size, [grid_faces(rows, columns, True)], 'ground', tint, False)


def bands(at, fine=9.0):
    """Stripes across one direction."""
    return np.clip(np.cos(at * fine) * 4 - 1.6, 0, 1)


def limb(points, radius, coat, striped=False):
    line = smooth(points, 8)
    tube(line, np.interp(np.linspace(0, 1, len(line)), np.linspace(0, 1, len(radius)), radius), 'ground', 14, tint=coat[0])
    if striped:
        for i in range(6, len(line) - 6, 7):
            tube(
                line[i : i + 3],
                np.interp(i / len(line), np.linspace(0, 1, len(radius)), radius) * 1.05,
                'ground',
                14,
                tint=coat[1],
            )
    ball(*line[-1], radius[-1], 'ground', sides=16, tint=coat[2] if striped else coat[0])


def head(x, y, z, size, coat, iris='lime*1.1', asleep=False, **turned):
    """A cat's head that faces -y, one unit wide."""
    with place(x, y, z, size=size, **turned):
        fur(
            0,
            0,
            0,
            (0.50, 0.42, 0.41),
            coat,
            lambda x, y, z: np.where(z > 0.42, bands(x, 17) * (y < 0.5), bands(z + 0.25, 12) * (np.abs(x) > 0.72)),
            lambda x, y, z: np.clip((0.40 - np.abs(x) - 0.45 * z) * 7, 0, 1) * (y < 0) * np.clip((0.30 - z) * 7, 0, 1),
        )
        for s in (-1, 1):
            with facing(s * 0.31, 0.0, 0.20, -s * 0.30):
                for wide, high, thick, tone in ((0.20, 0.42, 0.13, coat[0]), (0.115, 0.27, 0.17, (1.0, 0.42, 0.42))):
                    line = smooth(
                        [
                            (-wide, 0, 0),
                            (wide, 0, 0),
                            (wide * 0.72, high * 0.55, 0),
                            (0, high, 0),
                            (-wide * 0.72, high * 0.55, 0),
                        ],
                        5,
                        True,
                    )
                    slab(line[:, :2], thick, 'ground', 0.03, tint=tone)
            ball(s * 0.10, -0.375, -0.15, 0.125, 'ground', 0.82, 24, tint=coat[2])
            if asleep:
                lid = [
                    (s * 0.20 + 0.10 * math.cos(a), -0.405, 0.05 - 0.07 * math.sin(a))
                    for a in np.linspace(0.1, math.pi - 0.1, 13)
                ]
                tube(lid, 0.020, 'night', 8)
            else:
                ball(s * 0.195, -0.350, 0.05, 0.114, 'night', 1.12, 24)
                ball(s * 0.195, -0.366, 0.05, 0.107, iris, 1.12, 24)
                ball(s * 0.190, -0.405, 0.05, 0.082, 'night', 1.15, 20)
                ball(s * 0.190 - 0.035, -0.475, 0.095, 0.030, 'white', sides=12)
            for k in (-1, 1):
                tube(
                    [(s * 0.16, -0.48, -0.15), (s * 0.40, -0.46, -0.13 + 0.05 * k), (s * 0.62, -0.38, -0.15 + 0.11 * k)],
                    0.009,
                    'white',
                    5,
                )
            mouth = [(s * (0.065 - 0.065 * math.cos(a)), -0.498, -0.165 - 0.05 * math.sin(a)) for a in np.linspace(0, 2.8, 11)]
            tube(mouth, 0.013, 'night', 6)
        ball(0, -0.49, -0.085, 0.050, 'pink', 0.75, 16)


def sitting(coat, tail=1, iris='lime*1.1', tilt=0.0):
    """A cat 1.7 high that looks to the viewer; its tail lies at one side."""
    limb(
        [(tail * 0.1, 0.34, 0.12), (tail * 0.55, 0.25, 0.10), (tail * 0.72, -0.1, 0.10), (tail * 0.52, -0.42, 0.10)],
        (0.09, 0.10, 0.10, 0.085),
        coat,
        True,
    )
    stripes = lambda x, y, z: bands(z, 12) * (np.abs(x) > 0.55)
    chest = lambda x, y, z: np.clip((0.42 - np.abs(x)) * 7, 0, 1) * (y < 0)
    fur(0, 0.05, 0.52, (0.40, 0.38, 0.54), coat, stripes, chest)
    for s in (-1, 1):
        fur(s * 0.27, 0.0, 0.24, (0.21, 0.33, 0.25), coat, lambda x, y, z: bands(y, 9) * (z > 0))
        limb([(s * 0.10, -0.12, 0.80), (s * 0.14, -0.29, 0.48), (s * 0.145, -0.34, 0.08)], (0.10, 0.12, 0.095), coat)
        fur(s * 0.15, -0.40, 0.075, (0.115, 0.15, 0.085), (coat[2], coat[2], coat[2]))
    head(0, -0.12, 1.20, 0.98, coat, iris, pitch=tilt)


def lying(coat, side=1, asleep=True):
    """A cat on an edge, 1.5 long; its tail and a paw hang down in front of it."""
    limb(
        [(-side * 0.62, -0.05, 0.22), (-side * 0.86, -0.2, 0.12), (-side * 0.86, -0.3, -0.25), (-side * 0.72, -0.3, -0.52)],
        (0.09, 0.09, 0.085, 0.075),
        coat,
        True,
    )
    fur(0, 0, 0.30, (0.72, 0.33, 0.31), coat, lambda x, y, z: bands(x, 13) * (z > -0.1))
    fur(-side * 0.42, -0.12, 0.22, (0.26, 0.26, 0.24), coat, lambda x, y, z: bands(x, 9) * (z > 0))
    limb([(side * 0.24, -0.18, 0.28), (side * 0.32, -0.36, 0.10), (side * 0.33, -0.40, -0.12)], (0.15, 0.13, 0.10), coat)
    fur(side * 0.33, -0.42, -0.16, (0.12, 0.12, 0.10), (coat[2],) * 3)
    head(side * 0.66, -0.22, 0.50, 0.74, coat, asleep=asleep, pitch=side * 0.12)


def fish(x, y, z, size, colour, spin=0.0):
    """A felt fish."""
    with facing(x, y, z, spin), place(size=size):
        body = [(0.5 * math.cos(a), 0.26 * math.sin(a) * (1 + 0.25 * math.cos(a))) for a in np.linspace(0, 2 * math.pi, 33)[:-1]]
        slab([(-0.34, 0), (-0.72, 0.26), (-0.62, 0), (-0.72, -0.26)][::-1], 0.08, colour + '*0.8', 0.02)
        slab(body, 0.12, colour, 0.05)
        ball(0.27, 0.06, 0.12, 0.05, 'night', sides=12)
        tube([(0.10, 0.16, 0.12), (0.05, 0, 0.13), (0.10, -0.16, 0.12)], 0.018, 'white', 6)


def wicker(size=1.0, colour='plank*1.15'):
    """An oval basket, one unit wide and half as high, with a cushion in it."""
    with place(size=size):
        oval = [(math.cos(a), 0.78 * math.sin(a)) for a in np.linspace(0, 2 * math.pi, 49)[:-1]]
        for i in range(6):
            reach = 0.40 + 0.018 * i
            for k in range(24):
                a, b = 2 * math.pi * (k + 0.5 * (i % 2)) / 24, 2 * math.pi / 24 * 1.12
                line = [
                    (
                        reach * (1 + 0.05 * math.sin(t * math.pi)) * math.cos(a + b * t),
                        reach * 0.78 * (1 + 0.05 * math.sin(t * math.pi)) * math.sin(a + b * t),
                        0.04 + 0.07 * i,
                    )
                    for t in (0, 0.25, 0.5, 0.75, 1)
                ]
                tube(line, 0.040, colour, 7, tint=random.uniform(0.82, 1.12))
        rim = [(x * 0.53, y * 0.53, 0.45 + 0.02 * math.cos(9 * i)) for i, (x, y) in enumerate(oval)]
        tube(rim + rim[:1], 0.052, 'wood*1.5', 10)
        shell(0, 0, 0.0, oval, [(0.40, 0), (0.44, 0.36), (0.001, 0.40)], 'rose*0.9')


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 2.1)
def cat_tree():
    with place(turn=VIEWER):
        box(0, 0, 0, 0.74, 0.62, 0.09, 'mint', 0.04)
        for x, low, high in ((-0.2, 0.09, 0.72), (0.17, 0.09, 1.22)):
            post(x, 0.05, low, 0.075, high - low, 'cream')
            for i in range(int((high - low) / 0.05)):
                lathe(
                    x,
                    0.05,
                    low + 0.05 * i,
                    [(0.08, 0), (0.092, 0.025), (0.08, 0.05)],
                    'burlap',
                    0.01,
                    16,
                    tint=(0.92, 1.1)[i % 2],
                )
        box(-0.2, 0, 0.72, 0.44, 0.46, 0.07, 'mint', 0.03)
        box(0.17, 0, 1.22, 0.56, 0.50, 0.07, 'mint', 0.03)
        with place(0.15, 0.0, 1.29, size=0.40):
            lying(GINGER, -1)
        with place(-0.22, 0.02, 0.79, size=0.30):
            sitting(GREY, -1)
        tube([(0.36, -0.2, 1.22), (0.36, -0.22, 0.95)], 0.010, 'cream', 5)
        yarn(0.36, -0.22, 0.87, 0.085, 'rose')
        yarn(0.28, -0.32, 0.10, 0.10, 'sky')


def rug():
    with place(turn=VIEWER):
        for r, colour in ((0.98, 'rose'), (0.86, 'cream'), (0.74, 'mint')):
            post(0, 0, 0, r, 0.03 + 0.012 * (1 - r) * 9, colour, sides=48, edge=0.01)
        yarn(-0.64, -0.36, 0.19, 0.16, 'yellow')
        tube(smooth([(-0.60, -0.5, 0.06), (-0.40, -0.72, 0.06), (-0.1, -0.66, 0.06), (0.1, -0.80, 0.06)], 6), 0.016, 'yellow', 6)
        yarn(0.68, -0.30, 0.15, 0.12, 'sky')


def nap(beat):
    """Three kittens who look out in turn, and the basket rocks."""
    a = beat * math.pi / 2
    with place(0, 0, 0.06, VIEWER, pitch=0.035 * math.sin(a)):
        wicker(1.42)
        for i, (x, coat) in enumerate(((-0.36, GREY), (0.0, GINGER), (0.36, CREAM))):
            up = 0.10 * math.cos(a - i * 2.1)
            y = 0.10 if x else -0.04
            fur(x, y, 0.52 + up, (0.19, 0.19, 0.30), coat, white=lambda x, y, z: (np.abs(x) < 0.4) * (y < 0) * 1.0)
            head(x, y - 0.10, 0.93 + up, 0.50, coat, ('sky', 'lime*1.1', 'sky')[i], pitch=0.12 * math.sin(a + i))
            for s in (-1, 1):
                fur(x + s * 0.09, -0.54 if not x else -0.42, 0.70, (0.055, 0.075, 0.05), (coat[2],) * 3)


moving('kitten_basket', 2, 2, 1.6, rug, kittens=(lambda: nap(0), (0, 0, 0.1)))
for _beat in (1, 2, 3):
    model(2, 2, 1.6, f'kitten_basket.kittens{_beat + 1}', shadow=False)(lambda beat=_beat: nap(beat))


# ---- the windows ---------------------------------------------------------------------------------


def pales(x0, x1, y=0.25, high=0.95):
    """A fence of pointed boards."""
    n = round((x1 - x0) / 0.30)
    for rail in (-0.12, 0.28):
        box((x0 + x1) / 2, y + 0.05, rail, x1 - x0 + 0.1, 0.06, 0.10, 'white*0.9', 0.015)
    for i in range(n):
        with facing(x0 + (i + 0.5) * (x1 - x0) / n, y, -0.42):
            top = high - 0.04 * (i % 2)
            slab([(-0.115, 0), (0.115, 0), (0.115, top - 0.12), (0, top), (-0.115, top - 0.12)], 0.06, 'white', 0.02)


@picture('kitten_left', (-1.2, -0.95, 3.2, 3.3))
def kitten_left():
    pales(-1.1, 0.7, high=1.15)
    with place(-0.48, 0.1, 0.68, size=1.12):
        sitting(GINGER, 1, tilt=0.08)
    lawn(-1.15, 2.9, 5, -2.2)
    yarn(0.92, -0.55, -0.12, 0.32, 'rose')
    tube(
        smooth([(1.1, -0.7, -0.36), (1.5, -0.75, -0.30), (1.9, -0.7, -0.40), (2.3, -0.75, -0.30), (2.7, -0.7, -0.38)], 8),
        0.026,
        'rose',
        8,
    )
    yarn(-0.82, -0.55, -0.20, 0.22, 'sky')


@picture('kitten_right', (-3.2, -0.95, 1.2, 3.3))
def kitten_right():
    pales(-0.7, 1.1, high=1.15)
    with place(0.42, 0.15, 0.68, size=1.12):
        sitting(BLACK, -1, 'yellow', tilt=-0.08)
    lawn(-2.9, 1.15, 6, 2.2)
    with place(0.12, -0.75, -0.42):
        wicker(1.25)
        for i, (x, coat) in enumerate(((-0.24, CREAM), (0.25, GREY))):
            head(x, -0.15, 0.68 + 0.04 * i, 0.52, coat, 'sky', pitch=0.15 - 0.3 * i)
            fur(x - 0.05, -0.50, 0.50, (0.055, 0.07, 0.05), (coat[2],) * 3)
    yarn(-0.98, -0.5, -0.18, 0.24, 'yellow')
    yarn(-1.5, -0.5, -0.26, 0.16, 'mint')


@picture('kitten_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def kitten_top():
    for side, flip in both:
        line = smooth([(flip(x), -0.25, z) for x, z in ((-0.3, 0.25), (0.5, -0.02), (1.5, 0.06), (2.5, -0.08), (3.4, 0.08))], 10)
        tube(line, 0.022, 'cream', 6)
        for i in range(5):
            x, y, z = line[3 + 7 * i if i else 2]
            if i % 2:
                yarn(x, -0.35, z - 0.32, 0.19, WOOL[(i + side) % 5])
                tube([(x, -0.3, z), (x, -0.35, z - 0.2)], 0.014, 'cream', 5)
            else:
                fish(x, -0.35, z - 0.34, 0.46, WOOL[(i + 2 * side + 1) % 5], 1.57)
        with place(flip(1.25), -0.35, 0.06, size=0.92):
            lying((GREY, GINGER)[side], 1 - 2 * side, asleep=side == 0)


@picture('kitten_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def kitten_crest():
    for side, coat in ((-1, GINGER), (1, CREAM)):
        head(side * 2.72, 0, 0.08, 1.0, coat, ('lime*1.1', 'sky')[side > 0], pitch=side * 0.14)
        for s in (-1, 1):
            fur(side * 2.72 + s * 0.34, -0.3, -0.40, (0.13, 0.13, 0.11), (coat[2],) * 3)


@picture('kitten_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def kitten_sign():
    head(-0.06, 0, 0.10, 1.12, GINGER, pitch=-0.07)
    yarn(0.38, -0.9, -0.42, 0.31, 'sky')
    fur(0.10, -1.15, -0.30, (0.12, 0.12, 0.11), (GINGER[2],) * 3)
    tube(smooth([(0.2, -1.1, -0.66), (-0.1, -1.1, -0.74), (-0.4, -1.1, -0.62), (-0.62, -1.1, -0.72)], 8), 0.032, 'sky', 8)


@room
def rooftops():
    """A village from above its gutters, with a cat on every ridge."""
    box(0, 30, -3, 90, 80, 0.2, 'leaf', 0.01)
    dice = random.Random(3)
    for y, low, wide in ((9, -0.4, 4.6), (15, 0.1, 5.4), (22, 0.6, 6.2), (31, 1.2, 7.4), (42, 1.8, 9.0)):
        n = round((14 + y * 1.1) / wide)
        for i in range(n):
            x = (i - (n - 1) / 2) * wide + dice.uniform(-0.4, 0.4)
            z = low + dice.uniform(-0.3, 0.5) + 0.035 * abs(x)
            wall = dice.choice(('cream', 'white', 'pink*0.95', 'sky*0.95', 'mint'))
            box(x, y, z - 3, wide * 0.80, 3.0, 3.0, wall, 0.02)
            gable(x, y, z, wide * 0.82, 3.2, 1.5, wall, dice.choice(('slate', 'slate*1.2', 'slate*0.85')), 0, 8, 0.16, 0.3)
            chimney(x + dice.choice((-1, 1)) * wide * 0.24, y + 0.1, z + 0.9, 1.1, 0.5)
            if y < 23:
                with place(x + dice.uniform(-0.6, 0.6), y, z + 1.5, size=0.85 + 0.015 * y):
                    sitting(COATS[(i + int(y)) % 4], dice.choice((-1, 1)))
