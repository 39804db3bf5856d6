"""Sealed letters, roses, and two swans in front of a heart of lights."""

from camera import MODELS, model, moving
from garlands import *

kit.PAINTS['letter'] = (1.0, 0.90, 0.76, 0.04, 6)
_turn = np.linspace(0, 2 * math.pi, 49)[:-1]
HEART = np.stack(  # two units wide, counter-clockwise
    [-np.sin(_turn) ** 3, (13 * np.cos(_turn) - 5 * np.cos(2 * _turn) - 2 * np.cos(3 * _turn) - np.cos(4 * _turn)) / 16 + 0.12],
    -1,
)


def heart(x, y, z, size=0.3, colour='bauble', spin=0.0, lean=0.0):
    """A plump heart; size is half its width."""
    with facing(x, y, z, spin, lean), place(size=size):
        rings = np.linspace(0, 1, 14)
        points = np.concatenate([np.column_stack([HEART * r, np.full(48, 0.42 * math.sqrt(1 - r**2.4))]) for r in rings])
        faces = grid_faces(14, 48, True)
        normals = kit._soft_normals(points, faces)
        normals[normals[:, 2] < 0] *= -1
        shade = np.repeat(1.08 - 0.3 * rings**3, 48)[:, None] * np.ones(3)
        add(points, normals, [faces], colour, shade, False)
        slab(HEART, 0.05, colour + '*0.8', 0.01)


def letter(x, y, z, size=1.0, spin=0.0, lean=0.0):
    """A letter, `size` wide, sealed with a heart of wax."""
    with facing(x, y, z, spin, lean), place(size=size):
        box(0, 0, 0, 1, 0.7, 0.045, 'letter*0.82', 0.015)
        slab([(-0.49, -0.34), (0.49, -0.34), (0, 0.06)], 0.055, 'letter*0.94', 0.01)
        slab([(-0.49, 0.34), (0, -0.1), (0.49, 0.34)], 0.072, 'letter*1.04', 0.012)
        tube([(-0.48, 0.33, 0.068), (0, -0.1, 0.072), (0.48, 0.33, 0.068)], 0.012, 'letter*0.6', 6)
    with facing(x, y, z, spin, lean), place(0, -0.06 * size, 0.07 * size, tilt=-math.pi / 2):
        heart(0, 0, 0, 0.2 * size)


ROUND = smooth([(0, 0, 0), (0.24, 0.08, 0), (0.48, 0.36, 0), (0.53, 0.66, 0), (0.38, 0.91, 0), (0, 0.98, 0)], 3)[:, :2]


def rose(x, y, z, size=0.3, colour='bauble', spin=0.0, lean=0.0, side=0.0):
    """A rose whose blossom faces the viewer; size is half its width."""
    with facing(x, y, z, spin, lean, side), place(size=size * 2):
        for ring, (n, up, long, tint) in enumerate(
            ((6, 0.1, 0.52, 1.12), (6, 0.32, 0.44, 1.0), (5, 0.54, 0.34, 0.9), (4, 0.76, 0.22, 0.8))
        ):
            for i in range(n):
                with place(0, 0, 0.045 * ring, (i + ring * 0.5) * 2 * math.pi / n, up):
                    leaf(ROUND, colour, long, 0.3, -0.25, tint + 0.05 * (i % 2), False)
        ball(0, 0, 0.2, 0.07, colour, 1.2, 14, tint=0.8)


def rose_leaves(x, y, z, size=0.3, spin=0.0):
    for way in (-0.9, 0.0, 0.9):
        with facing(x, y, z, spin + way, 0.15):
            leaf(PLAIN, ('vine', 'leaf')[way == 0], size, 0.3, 0.3, 1.05)


def rose_swag(points, n=9, seed=1, size=0.2, ends=0.4):
    """Roses with their leaves along a line of (x, z), the smaller ones at its end."""
    line = smooth([(x, 0, z) for x, z in points], 12)
    dice = random.Random(seed)
    for i in range(n * 4):
        x, _, z = line[int((i + 0.5) / (n * 4) * (len(line) - 1))]
        with facing(x, 0.05, z + dice.uniform(-0.05, 0.05), dice.uniform(0, 6.3), dice.uniform(-0.2, 0.4)):
            leaf(PLAIN, dice.choice(('vine', 'leaf', 'young')), dice.uniform(0.24, 0.36), 0.3, 0.3, 0.95)
    for i in range(n):
        t = (i + 0.4) / n
        x, _, z = line[int(t * (len(line) - 1))]
        colour = ('bauble', 'petal', 'bauble', 'petal white')[i % 4]
        rose(x, -0.3, z + 0.06 * (-1) ** i, size * (1 - ends * t), colour, i * 1.1, 0.15, 0.2 * math.sin(i * 2))


def swan(x, y, z, size=1.0, turn=0.0):
    """A swan that swims towards x, one unit long."""
    with place(x, y, z, turn, size=size):
        ball(0, 0, 0.15, 0.25, 'white', 0.75, 28, stretch=1.6)
        for side in (-1, 1):
            for i in range(7):  # its wings
                with place(0.20 - 0.03 * i, side * (0.2 - 0.006 * i), 0.16 + 0.018 * i, pitch=-0.25 - 0.06 * i):
                    ball(-0.24, 0, 0.04, 0.24 - 0.012 * i, 'white', 0.26, 16, stretch=1.15, tint=0.92 + 0.03 * (i % 3))
        ball(-0.42, 0, 0.26, 0.12, 'white', 0.6, 16, stretch=1.6, pitch=0.6)
        neck = smooth([(0.28, 0, 0.18), (0.46, 0, 0.36), (0.34, 0, 0.60), (0.36, 0, 0.78), (0.50, 0, 0.80)], 8)
        tube(neck, np.linspace(0.105, 0.06, len(neck)), 'white', 16)
        ball(0.50, 0, 0.79, 0.085, 'white', 0.9, 20, stretch=1.15)
        lathe(0.56, 0, 0.78, [(0, 0), (0.05, 0), (0.03, 0.12), (0, 0.15)], 'orange', 0.02, 14, pitch=math.pi / 2 + 0.25)
        ball(0.575, 0, 0.80, 0.04, 'night', 0.9, 12)
        for side in (-1, 1):
            ball(0.53, side * 0.07, 0.82, 0.016, 'night', sides=10)


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.5)
def love_letterbox():
    post(0, 0, 0, 0.055, 0.72, 'white', sides=14)
    lathe(0, 0, 0, [(0, 0), (0.2, 0), (0.14, 0.07), (0, 0.09)], 'pale stone')
    with place(0, 0, 0.70, LEFT):
        box(0, 0, 0, 0.62, 0.42, 0.27, 'bauble', 0.02)
        with place(0, 0, 0.25, pitch=math.pi / 2):
            post(0, 0, -0.33, 0.21, 0.66, 'bauble', sides=40, edge=0.02)
        box(0.34, -0.1, 0.14, 0.03, 0.05, 0.42, 'gold', 0.01)
        box(0.34, -0.2, 0.44, 0.03, 0.2, 0.13, 'gold', 0.01)
        box(0, -0.215, 0.22, 0.44, 0.03, 0.05, 'night', 0.01)
        heart(0, -0.215, 0.105, 0.1, 'petal white')
        for x, z, spin in ((-0.1, 0.31, 0.3), (0.09, 0.34, -0.22)):
            letter(x, -0.26, z, 0.32, spin, 0.2)
    with place(0, 0, 0, VIEWER):
        for x, z, spin in ((-0.26, 0.12, 0.4), (0.28, 0.11, -0.3), (0.02, 0.09, 0.08)):
            letter(x, -0.34, z, 0.3, spin, 0.5)
        for i in range(9):  # roses climb its post
            t = i / 8
            x, z = 0.12 * math.sin(i * 2.2), 0.16 + 0.62 * t
            rose_leaves(x, -0.1, z, 0.13, i)
            rose(x, -0.16, z, 0.085, ('bauble', 'petal')[i % 2], i)


def heart_line(size, low):
    return [(u * size, 0, low + (v + 1.0) * size) for u, v in np.concatenate([HEART, HEART[:1]])]


def pond_with_heart():
    lathe(0, 0, 0, [(0, 0), (0.96, 0), (0.96, 0.05), (0, 0.05)], 'grass', 0.02, 40)
    post(0, 0, 0.02, 0.84, 0.045, 'water', sides=48)
    for i in range(22):
        a = i * 2 * math.pi / 22
        rock(0.86 * math.cos(a), 0.86 * math.sin(a), 0.02, 0.105 + 0.02 * (i % 3), 'pale stone', seed=i)
    with place(-0.5, 0.5, 0, VIEWER):
        tube(heart_line(0.80, 0.16), 0.032, 'white', 10)
        for side in (-1, 1):
            tube([(side * 0.16, 0, 0.02), (side * 0.16, 0, 0.34)], 0.03, 'white', 10)
    with place(0, 0, 0, VIEWER):
        for i, (x, y) in enumerate(((-0.95, -0.1), (-0.72, -0.55), (0.95, -0.08), (0.7, -0.58), (-0.2, -0.92), (0.25, -0.92))):
            rose_leaves(x, y - 0.04, 0.12, 0.15, i)
            rose(x, y - 0.1, 0.16, 0.105, ('bauble', 'petal', 'petal white')[i % 3], i, 0.5)


def lit_heart(beat):
    with place(-0.5, 0.5, 0, VIEWER):
        line = np.array(heart_line(0.80, 0.16))
        far = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(line, axis=0), axis=1))])
        for i in range(22):
            x, y, z = (np.interp((i + 0.5) / 22 * far[-1], far, line[:, axis]) for axis in range(3))
            ball(x, y - 0.04, z, 0.072, ('pink light', 'flame')[i % 2] + ('' if (i + beat) % 2 else '*0.7'), sides=14)


def couple():
    with place(0.1, -0.1, 0.06, VIEWER):
        for side in (-1, 1):
            swan(side * 0.44, 0, 0, 0.72, math.pi if side > 0 else 0)


moving('swan_pond', 2, 2, 2.2, pond_with_heart, lights=(lambda: lit_heart(0), (0, 0, 0.1)), swans=(couple, (0, 0, 0.1)))
model(2, 2, 2.2, 'swan_pond.lights2', shadow=False)(lambda: lit_heart(1))


# ---- the windows ---------------------------------------------------------------------------------


def lace(x0, x1, seed):
    """A ribbon with lace and petals along the frame's lower edge."""
    n = int((x1 - x0) / 0.15)
    for i in range(n):
        x = x0 + 0.1 + i * (x1 - x0 - 0.2) / (n - 1)
        ball(x, -0.1, -0.52, 0.1, 'petal white', 0.9, 14)
        ball(x, -0.2, -0.54, 0.035, 'petal', sides=8)
    tube([(x0 + 0.05, -0.15, -0.41), (x1 - 0.05, -0.15, -0.41)], 0.075, 'bauble', 14)
    dice = random.Random(seed)
    for i in range(int((x1 - x0) * 3)):
        with facing(dice.uniform(x0 + 0.2, x1 - 0.2), -0.4, dice.uniform(-0.46, -0.3), dice.uniform(0, 6), 0.6):
            leaf(ROUND, ('bauble', 'petal')[i % 2], 0.15, 0.5, -0.4, 1.0, False)


@picture('valentine_left', (-1.2, -0.95, 3.2, 3.3))
def valentine_left():
    with place(-0.16, 0.4, -0.42, -0.42, size=2.0):
        MODELS['love_letterbox']['build']()
    letter(0.74, -0.6, -0.08, 0.66, 0.2, 0.15)
    rose_leaves(1.25, -0.5, -0.26, 0.3, 0.4)
    rose(1.28, -0.7, -0.22, 0.17, 'bauble', 0.5)
    lace(-1.15, 2.9, 5)


@picture('valentine_right', (-3.2, -0.95, 1.2, 3.3))
def valentine_right():
    spots = [
        (0.12, 1.55, 0.36),
        (0.62, 1.42, 0.32),
        (-0.38, 1.36, 0.32),
        (0.40, 1.96, 0.32),
        (-0.12, 2.02, 0.31),
        (0.14, 1.1, 0.3),
    ]
    spots += [(-0.48, 1.84, 0.24), (0.76, 1.88, 0.22), (0.14, 2.38, 0.25), (-0.32, 1.0, 0.24), (0.58, 1.0, 0.25)]
    for i, (x, z, size) in enumerate(spots):
        rose_leaves(x, 0.1, z, 0.38, 0.9 * (0.15 - x))
        rose(x, -0.2 - 0.2 * size, z, size, ('bauble', 'petal', 'bauble', 'petal white')[i % 4], i * 1.3, 0.1, 0.3 * (x - 0.15))
    lathe(0.14, 0, -0.42, [(0, 0), (0.34, 0), (0.46, 0.5), (0.36, 0.98), (0.44, 1.22), (0.36, 1.22)], 'petal white', 0.1, 40)
    ribbon_bow(0.14, -0.52, 0.48, 0.75)
    heart(-0.46, -0.7, 0.0, 0.34, 'bauble', 0.15)
    letter(-1.02, -0.5, -0.16, 0.5, -0.15, 0.2)
    lace(-2.9, 1.15, 6)


@picture('valentine_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def valentine_top():
    for side, flip in both:
        rose_swag([(flip(x), z) for x, z in ((-0.1, 0.0), (0.8, 0.12), (1.8, -0.04), (3.3, 0.1))], 9, 3 + side, 0.31)
        heart(flip(0.0), -0.6, -0.74, 0.40, spin=0.1)
        tube([(flip(0.0), -0.55, -0.1), (flip(0.0), -0.55, -0.5)], 0.02, 'white', 6)
        for x, z, size, spin in ((0.84, -0.50, 0.56, 0.12), (2.16, -0.40, 0.42, -0.1)):
            tube([(flip(x), -0.3, 0.0), (flip(x), -0.3, z + size * 0.3)], 0.014, 'white', 6)
            letter(flip(x), -0.4, z, size, spin)
        for x, size in ((1.52, 0.17), (2.74, 0.13)):
            tube([(flip(x), -0.3, 0.0), (flip(x), -0.3, -0.3)], 0.014, 'white', 6)
            heart(flip(x), -0.4, -0.44, size, 'petal')


@picture('valentine_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def valentine_crest():
    for side in (-1, 1):
        for way in range(5):
            with facing(side * 2.76, 0, -0.05, side * -0.4 + (way - 2) * 1.1, 0.1):
                leaf(PLAIN, 'vine', 0.68, 0.3, 0.3, 1.05)
        rose(side * 2.78, -0.3, 0.06, 0.40, 'bauble', 0.2)
        rose(side * 2.40, -0.5, -0.32, 0.25, 'petal', 1.0)
        rose(side * 3.08, -0.5, -0.36, 0.22, 'petal white', 2.0)


@picture('valentine_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def valentine_sign():
    letter(0, 0.1, 0.02, 1.42, 0.12)
    heart(0.02, -0.5, -0.02, 0.42, 'bauble', 0.12)
    for x, z, size, colour in ((-0.46, -0.42, 0.25, 'bauble'), (-0.10, -0.55, 0.19, 'petal')):
        rose_leaves(x, -0.5, z, 0.36, -0.8 + x)
        rose(x, -0.8, z, size, colour, x * 5)
