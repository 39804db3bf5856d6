"""A striped tent on the meadow, popcorn and a wheel of lamps."""

from camera import MODELS, model, moving
from garlands import *

BRIGHT = ('bauble', 'sky', 'yellow', 'mint', 'orange')


def gores(profile, n=16, colours=('bauble', 'white'), belly=0.0, hem=0.0, turn=0.0):
    """Striped cloth around an upright axis; profile lists (radius, height), hem cuts its lower edge into scallops."""
    profile = np.array(profile, float)
    rows, columns = len(profile), 9
    f = np.linspace(0, 1, columns)
    for i in range(n):
        around = (i + f) * 2 * math.pi / n + turn
        fold = np.sin(f * math.pi)[None]
        reach = profile[:, :1] * (1 + belly * fold)
        low = np.linspace(1, 0, rows)[:, None]
        points = np.stack(
            [reach * np.cos(around), reach * np.sin(around), profile[:, 1:] - hem * fold**0.6 * low + 0 * reach], -1
        ).reshape(-1, 3)
        faces = grid_faces(rows, columns)
        normals = kit._soft_normals(points, faces)
        normals[(normals * (points * (1, 1, 0) + (0, 0, 0.3))).sum(1) < 0] *= -1
        shade = (0.80 + 0.24 * fold + 0 * reach).reshape(-1, 1) * np.ones(3)
        add(points, normals, [faces], colours[i % len(colours)], shade, False)


EAVE = 0.74


def tent(flag=True, lamps=True):
    """A round tent with a radius of one unit; its door faces -y."""
    turn = -math.pi / 2 - math.pi / 16
    t = np.linspace(0, 1, 22)
    gores([(1.0, 0), (1.0, EAVE)], belly=0.015, turn=turn)
    roof = np.column_stack([1.14 * (1 - t) + 0.05 * t, EAVE + 0.98 * t**1.45])
    gores(roof, belly=-0.02, turn=turn)
    gores([(1.16, EAVE - 0.07), (1.14, EAVE + 0.02)], colours=('yellow', 'bauble'), hem=0.11, turn=turn)
    # the door, its curtains drawn aside
    a = np.linspace(-0.34, 0.34, 15)
    high = 0.60 * np.sqrt(np.clip(1 - (a / 0.36) ** 4, 0, 1))
    line = np.column_stack([1.03 * np.sin(a), -1.03 * np.cos(a)])
    points = np.concatenate([np.column_stack([line, 0 * a]), np.column_stack([line, high])])
    add(points, np.concatenate([np.column_stack([line, 0 * a])] * 2), [grid_faces(2, 15)], 'lamp*0.55', np.ones((30, 3)), False)
    tube(np.column_stack([line * 1.01, high]), 0.03, 'gold', 8)
    for side in (-1, 1):
        tube([(side * 0.33, -1.02, 0.46), (side * 0.27, -1.05, 0.3), (side * 0.34, -1.02, 0)], [0.05, 0.035, 0.08], 'sky*0.8', 10)
    post(0, 0, EAVE + 0.9, 0.028, 0.52, 'gold', sides=12)
    ball(0, 0, EAVE + 1.44, 0.06, 'gold')
    if lamps:
        shining(0)
    if flag:
        waving(0)


def shining(beat):
    """Yellow and blue lamps along the eave, which take turns; the roof hides those behind it."""
    for i in range(16):
        a = -math.pi / 2 - math.pi / 16 + i * math.pi / 8
        if math.sin(a) < 0.3:
            ball(1.18 * math.cos(a), 1.18 * math.sin(a), EAVE + 0.02, 0.066, ('sky', 'flame*1.2')[(i + beat) % 2], sides=16)


def waving(phase, long=0.62):
    x, v = np.linspace(0, 1, 19)[None], np.linspace(-1, 1, 5)[:, None]
    points = np.stack(
        [
            x * long + 0 * v,
            0.07 * x * np.sin(2 * math.pi * (x - phase)) + 0 * v,
            EAVE + 1.25 + v * 0.15 * (1 - x) + 0.04 * x * np.sin(2 * math.pi * (x - phase) + 1),
        ],
        -1,
    ).reshape(-1, 3)
    shade = (1 + 0.2 * np.sin(2 * math.pi * (x - phase)) + 0 * v).reshape(-1, 1) * np.ones(3)
    add(points, np.tile((0, -1.0, 0.3), (len(points), 1)), [grid_faces(5, 19)], 'yellow', shade, False)


def popped(x, y, z, size=0.1, seed=0):
    """A piece of popcorn."""
    dice = random.Random(seed)
    with place(x, y, z, dice.uniform(0, 6), dice.uniform(-0.6, 0.6), size=size):
        for k in range(5):
            a = k * 1.257
            ball(0.52 * math.cos(a), 0.52 * math.sin(a), 0.12 * (k % 2), 0.5, ('snow', 'cream')[k % 3 == 2], 0.9, 12)
        ball(0, 0, 0.35, 0.45, 'snow', sides=12)
        ball(0.1, -0.3, 0.48, 0.2, 'gilt', 0.7, 8)


def heap(x, y, z, wide, high, size=0.1, n=70, seed=1):
    """A mound of popcorn."""
    ball(x, y, z, wide * 0.86, 'cream*0.8', high / wide * 0.9, 24)
    for i in range(n):
        t, a = math.sqrt((i + 0.5) / n), i * 2.39996
        popped(x + wide * t * math.cos(a), y + wide * t * math.sin(a), z + high * (1 - t * t), size, seed * 100 + i)


def bucket(wide=0.5, high=1.0):
    """Striped paper, full of popcorn."""
    gores([(wide * 0.74, 0), (wide, high)], 14, belly=0.02)
    tube([(wide * math.cos(a), wide * math.sin(a), high) for a in np.linspace(0, 2 * math.pi, 49)], wide * 0.045, 'white', 8)
    heap(0, 0, high * 0.98, wide * 0.95, wide * 0.62, wide * 0.17, 80)


def lamp_wheel(radius=1.0, cars=8, turn=0.0):
    """A big wheel in the picture's plane, around the origin; people would sit in its cars."""
    for y in (-0.09, 0.09):
        for r in (1.0, 0.62):
            tube(
                [(radius * r * math.cos(a), y, radius * r * math.sin(a)) for a in np.linspace(0, 2 * math.pi, 73)],
                0.026,
                'white',
                8,
            )
    for i in range(cars):
        a = turn + i * 2 * math.pi / cars
        x, z = radius * math.cos(a), radius * math.sin(a)
        tube([(0, -0.09, 0), (x, -0.09, z)], 0.022, 'white', 6)
        tube([(x, -0.1, z), (x, 0.1, z)], 0.03, 'gold', 8)
        with place(x, -0.05, z - 0.12, size=radius):
            lathe(0, 0, -0.17, [(0, 0), (0.10, 0.01), (0.135, 0.09), (0.12, 0.1), (0, 0.07)], BRIGHT[i % 5], 0.02, 20)
            lathe(0, 0, 0.0, [(0.15, 0), (0.0, 0.11)], BRIGHT[i % 5], 0.01, 20)
            for s in (-1, 1):
                tube([(s * 0.1, -0.03, -0.08), (s * 0.1, -0.03, 0.02)], 0.012, 'gold', 6)
        for k in (0.5, 1):
            b = a + k * 2 * math.pi / cars
            bulb(radius * math.cos(b), -0.17, radius * math.sin(b), 0.045 * radius + 0.01)
        bulb(0.62 * x, -0.17, 0.62 * z, 0.035 * radius + 0.01)
    ball(0, -0.1, 0, 0.13 * radius, 'gold')


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.5)
def popcorn_cart():
    with place(0, 0, 0, VIEWER):
        for x in (-0.24, 0.24):
            wheel(x, -0.24, 0.16, 0.16, 'gold')
        box(0, 0, 0.16, 0.74, 0.46, 0.30, 'bauble', 0.03)
        box(0, -0.235, 0.24, 0.56, 0.02, 0.13, 'yellow', 0.01)
        for i in range(5):
            ball(-0.22 + 0.11 * i, -0.25, 0.305, 0.026, 'lamp*1.2', sides=10)
        box(0, 0, 0.46, 0.80, 0.52, 0.05, 'gold', 0.02)
        heap(0, -0.02, 0.50, 0.29, 0.26, 0.052, 60)
        for x in (-0.34, 0.34):
            for y in (-0.2, 0.2):
                post(x, y, 0.5, 0.02, 0.5, 'gold', sides=10)
        with place(0, 0, 1.0):
            gores([(0.52, 0), (0.34, 0.13), (0.05, 0.3)], 12, turn=-math.pi / 12 - math.pi / 2)
            gores([(0.525, -0.05), (0.52, 0)], 12, ('yellow', 'bauble'), hem=0.05, turn=-math.pi / 12 - math.pi / 2)
            ball(0, 0, 0.32, 0.05, 'gold')
        with place(0.47, -0.22, 0, 0, 0, 0.0, 0.34):
            bucket(0.34, 0.75)


SIZE = 0.80  # of the tent, on two cells


def pitched():
    with place(0, 0, 0, VIEWER, size=SIZE):
        tent(False, False)
        for i in range(8):
            a = i * math.pi / 4 + math.pi / 8
            tube([(1.12 * math.cos(a), 1.12 * math.sin(a), EAVE), (1.3 * math.cos(a), 1.3 * math.sin(a), 0)], 0.012, 'straw', 5)
            post(1.3 * math.cos(a), 1.3 * math.sin(a), 0, 0.03, 0.1, 'wood', sides=8)


def show(beat):
    with place(0, 0, 0, VIEWER, size=SIZE):
        shining(beat)
        waving(beat / 4)


moving('circus_tent', 2, 2, 2.1, pitched, lights=(lambda: show(0), (0, 0, 1)))
for _beat in (2, 3, 4):
    model(2, 2, 2.1, f'circus_tent.lights{_beat}', shadow=False)(lambda beat=_beat - 1: show(beat))


# ---- the windows ---------------------------------------------------------------------------------


def star(x, y, z, size, colour='ball gold', spin=0.0):
    with facing(x, y, z, spin):
        line = [(math.sin(-i * math.pi / 5) * r * size, math.cos(i * math.pi / 5) * r * size) for i, r in enumerate((1, 0.5) * 5)]
        slab(line, 0.16 * size, colour, 0.05 * size)


@picture('circus_left', (-1.2, -0.95, 3.2, 3.3))
def circus_left():
    with place(-0.12, 0.35, -0.38):
        bucket(0.76, 1.62)
    star(-0.12, -0.52, 0.48, 0.40)
    lawn(-1.15, 2.9, 5, -2.2)
    for i, x in enumerate((0.62, 0.86, 1.2, 1.42, 1.85, 2.3)):
        popped(x, -0.4, -0.2 - 0.05 * (i % 2), 0.125, i)
    for x, z, i in ((-0.72, 2.62, 7), (0.42, 2.75, 8), (-0.1, 2.92, 9)):
        popped(x, -0.3, z, 0.125, i)


@picture('circus_right', (-3.2, -0.95, 1.2, 3.3))
def circus_right():
    for side in (-1, 1):
        for y in (0.0, 0.3):
            tube([(0.22, y, 1.62), (0.22 + side * 0.55, y, -0.4)], 0.05, 'sky*0.75', 10)
    with place(0.22, 0, 1.62):
        lamp_wheel(0.78, 8, 0.2)
    lawn(-2.9, 1.15, 6, 2.2)
    for i, x in enumerate((-0.9, -1.42, -1.9, -2.36)):
        with place(x, -0.35, -0.2 + 0.03 * (i % 2)):
            ball(0, 0, 0, 0.12, BRIGHT[i], sides=20)
            star(0, -0.12, 0, 0.07, 'white')


def valance(x0, x1, n, drop=0.5):
    """Striped cloth with a golden hem along the frame's upper edge."""
    wide = (x1 - x0) / n
    for i in range(n):
        f = np.linspace(0, 1, 13)
        fold = np.sin(f * math.pi)
        x = x0 + (i + f) * wide
        low = 0.10 - drop * (0.55 + 0.45 * fold**0.6)
        rows = np.stack([np.column_stack([x, -0.50 - 0.14 * fold, 0.22 * (1 - t) + low * t]) for t in np.linspace(0, 1, 6)])
        shade = np.tile(0.78 + 0.26 * fold, (6, 1)).reshape(-1, 1) * np.ones(3)
        normals = np.tile(np.column_stack([-0.5 * np.cos(f * math.pi), 0 * f - 1, 0 * f + 0.25]), (6, 1))
        add(rows.reshape(-1, 3), normals, [grid_faces(6, 13)], ('apple', 'white')[i % 2], shade, False)
        tube(rows[-1] - (0, 0.01, 0), 0.026, 'gold', 6)
        ball(x0 + (i + 0.5) * wide, -0.66, 0.04 - drop, 0.045, 'gold', sides=12)


@picture('circus_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def circus_top():
    for side, flip in both:
        ends = sorted((flip(-0.32), flip(3.6)))
        valance(*ends, 11)
        tube([(ends[0], -0.3, 0.24), (ends[1], -0.3, 0.24)], 0.05, 'gold', 10)
        for i in range(12):
            ball(ends[0] + (ends[1] - ends[0]) * i / 11, -0.25, 0.33, 0.075, 'lamp*0.8', sides=16)
        star(flip(-0.3), -0.7, 0.2, 0.46, spin=0.2 * (-1) ** side)


@picture('circus_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def circus_crest():
    for side in (-1, 1):
        with place(side * 2.86, 0, -0.52, pitch=side * 0.22):
            bucket(0.38, 0.72)
        star(side * 2.42, -0.6, -0.34, 0.25, spin=side * 0.3)


@picture('circus_sign', (-0.85, -0.85, 0.85, 0.85), lift=8)
def circus_sign():
    with place(0, 0, -0.62, size=0.62):
        tent(lamps=False)
    star(-0.54, -1, -0.42, 0.2, spin=0.2)
    star(0.54, -1, -0.42, 0.2, spin=-0.2)
