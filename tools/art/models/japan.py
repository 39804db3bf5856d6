"""Cherry blossom, paper lanterns and carp of cloth."""

from camera import MODELS, model, moving
from garlands import *


def paper_lantern(x, y, z, size=0.3, colour='paper red', cord=0.0):
    """Hangs from z, size wide and nearly twice as high with its tassel; its light shines through."""
    rows, columns = 57, 40
    up = np.linspace(-1.28, 1.28, rows)[:, None]
    around = (np.arange(columns) * 2 * math.pi / columns)[None]
    rib = np.abs(np.sin(np.linspace(0, math.pi * 8, rows)))[:, None] ** 0.6
    reach = np.cos(up) ** 0.55 * (0.93 + 0.07 * rib)
    points = np.stack([reach * np.cos(around), reach * np.sin(around), np.sin(up) * 1.12 + 0 * around], -1).reshape(-1, 3) * 0.5
    faces = grid_faces(rows, columns, True)
    normals = kit._soft_normals(points, faces)
    normals[(normals * points).sum(1) < 0] *= -1
    warm = ((0.66 + 0.34 * rib) * (0.66 + 0.46 * np.cos(up + 0.35)) + 0 * around).reshape(-1, 1) * np.ones(3)
    with place(x, y, z - size * (0.66 + cord), size=size):
        add(points, normals, [faces], colour, warm, False)
        for low in (-0.60, 0.50):
            lathe(0, 0, low, [(0, 0), (0.25, 0), (0.25, 0.09), (0, 0.09)], 'black', 0.02, 24)
        tube([(0, 0, 0.58), (0, 0, 0.66 + cord)], 0.022, 'black', 6)
        tube([(0, 0, -0.58), (0, 0, -0.74)], 0.02, 'gold', 6)
        lathe(0, 0, -1.0, [(0, 0), (0.075, 0.02), (0.045, 0.26), (0, 0.27)], 'gold', 0.01, 12)


def cloth_carp(long=1.0, colour=(0.80, 0.05, 0.03), phase=0.0):
    """A carp of cloth that flies from its mouth (the origin) towards x; phase 0 to 1 lets the wind run through it."""
    rows, columns = 61, 40
    t = np.linspace(0, 1, rows)[:, None]
    around = (np.arange(columns) * 2 * math.pi / columns)[None]
    high = np.interp(t, (0, 0.05, 0.25, 0.6, 0.82, 1), (0.115, 0.13, 0.155, 0.115, 0.055, 0.19))
    deep = np.interp(t, (0, 0.25, 0.6, 0.82, 1), (0.09, 0.10, 0.06, 0.03, 0.006))
    fork = 1 - 0.13 * np.clip((t - 0.86) / 0.14, 0, 1) * (1 - np.abs(np.sin(around)))
    sway = 2 * math.pi * (1.05 * t - phase)
    points = np.stack(
        [
            t * fork + 0 * around,
            deep * np.cos(around) + 0.05 * t * np.sin(sway),
            high * np.sin(around) - 0.14 * t**2 + 0.035 * t * np.cos(sway),
        ],
        -1,
    ).reshape(-1, 3)
    # the belly is white, scales lie on the back, the head and the fins are plain
    scale = (t * 15 + 0.5 * np.cos(around * 9)) % 1
    body = (t > 0.2) & (t < 0.84)
    shade = np.where(body, 0.62 + 0.65 * scale, np.where(t < 0.2, 1.0, 0.75 + 0.4 * np.abs(np.sin(around * 7))))[..., None]
    belly = np.clip(0.5 - (np.sin(around) + 0.45) * 5, 0, 1)[..., None] * np.clip((0.9 - t) * 8, 0, 1)[..., None]
    tint = np.array(colour) * shade * (1 - belly) + np.array((1.0, 0.95, 0.88)) * belly
    tint = np.where((np.abs(t - 0.2) < 0.012)[..., None], np.array((1.0, 0.72, 0.18)), tint).reshape(-1, 3)
    faces = grid_faces(rows, columns, True)
    normals = kit._soft_normals(points, faces)
    middle = points.reshape(rows, columns, 3).mean(1, keepdims=True).repeat(columns, 1).reshape(-1, 3)
    normals[(normals * (points - middle)).sum(1) < 0] *= -1
    with place(size=long):
        add(points, normals, [faces], 'ground', tint, False)
        ring = [(0, 0.095 * math.cos(a), 0.12 * math.sin(a)) for a in np.linspace(0, 2 * math.pi, 25)]
        tube(ring, 0.016, 'white', 6)
        for side in (-1, 1):
            with place(0.1, side * 0.088, 0.035, tilt=-side * math.pi / 2):
                post(0, 0, 0, 0.052, 0.014, 'white', sides=24, edge=0.004)
                post(0, 0, 0.012, 0.03, 0.01, 'night', sides=20, edge=0.003)
            with plane_of((0.3, side * 0.095, -0.05), (1, 0, 0), (0, side * 0.45, -1)):
                slab([(0, 0), (0.10, 0), (0.17, 0.13), (0.06, 0.1)], 0.01, 'white', 0.003)


CARP = ((0.03, 0.035, 0.06), (0.80, 0.045, 0.03), (0.03, 0.20, 0.62))  # father, mother, child


def carp(top, gap, long, phase=0.0):
    """The family, one below the other."""
    for i, colour in enumerate(CARP):
        with place(0, 0, top - gap * i):
            tube([(-0.02 * long, 0, 0.1 * long), (0, 0, 0.1 * long)], 0.01, 'white', 5)
            cloth_carp(long * (1 - 0.16 * i), colour, phase + 0.3 * i)


def blossoms(spots, size=0.17, y=-0.6):
    for i, (x, z) in enumerate(spots):
        colour = ('petal', 'petal white')[i % 2]
        blossom(x, y, z, size * (1 + 0.18 * math.sin(i * 2.1)), colour, 'rose', i * 1.3, 0.2, 0.3 * math.sin(i))


def flowering_lantern():
    paper_lantern(0, 0, 0, 1.2)
    blossoms([(-0.46, -1.32), (0.44, -1.38)], 0.42, -0.55)


# ---- the farm ----------------------------------------------------------------------------------


def pole():
    lathe(0, 0, 0, [(0, 0), (0.2, 0), (0.15, 0.1), (0, 0.12)], 'pale stone')
    post(0, 0, 0.08, 0.03, 2.02, 'lacquer', sides=14)
    ball(0, 0, 2.14, 0.065, 'gold')
    with place(0, 0, 2.02, VIEWER):  # a wheel for the wind
        for i in range(8):
            with place(0, -0.05, 0, pitch=i * math.pi / 4):
                slab_ = [(0, 0), (0.035, 0.02), (0.03, 0.15), (-0.01, 0.15)]
                with plane_of((0, 0, 0), (1, 0, 0), (0, 0, 1)):
                    slab(slab_, 0.008, ('yellow', 'white')[i % 2], 0.002)
        ball(0, -0.06, 0, 0.03, 'lacquer')
    for x, y, size in ((0.2, -0.14, 0.2), (-0.16, -0.22, 0.15)):
        rock(x, y, size * 0.3, size * 0.6, 'pale stone', seed=3)
    tuft(0.1, -0.25, 0.8)
    tuft(-0.2, 0.05, 0.7)


def flying(phase):
    with place(0.02, 0, 0, VIEWER):
        carp(1.72, 0.42, 0.98, phase)


moving('carp_pole', 1, 1, 2.3, pole, cloth=(lambda: flying(0), (0, 0, 1.7)))
for _frame in (2, 3, 4):
    model(1, 1, 2.3, f'carp_pole.cloth{_frame}', shadow=False)(lambda phase=(_frame - 1) / 4: flying(phase))


def swept_roof(z, width, high, top=0.12, lift=0.16, colour='slate'):
    """Four sides that grow steeper towards the top, with corners that look up."""
    rows, long = 17, 41
    s = np.linspace(-1, 1, long)[None]
    t = np.linspace(0, 1, rows)[:, None]
    half = width / 2 * (1 - t) + top * t
    rise = high * t**1.45 + lift * np.abs(s) ** 5 * (1 - t) ** 2.2
    tile = np.abs(np.sin(s * half / width * 2 * math.pi * 9))
    for turn in range(4):
        points = np.stack([s * half, -half + 0 * s, rise + 0.012 * tile], -1).reshape(-1, 3)
        faces = grid_faces(rows, long)
        normals = kit._soft_normals(points, faces)
        normals[normals[:, 2] < 0] *= -1
        shade = ((0.70 + 0.42 * tile) * (0.9 + 0.1 * np.cos(t * 46))).reshape(-1, 1) * np.ones(3)
        with place(0, 0, z, turn * math.pi / 2):
            add(points, normals, [faces], colour, shade, False)
            under = points[:long] * (1, 1, 1)
            edge = np.concatenate([under, under - (0, 0, 0.05)])
            add(edge, np.tile((0, -1.0, 0), (2 * long, 1)), [grid_faces(2, long)], 'lacquer', np.ones((2 * long, 3)), False)
            tube([points[k * long] + (0, 0, 0.015) for k in range(rows)], 0.032, colour + '*0.8', 8)
    ball(0, 0, z + high + 0.02, 0.06, 'gold', 1.3)


@model(2, 2, 2.5)
def tea_house():
    masonry(0, 0, 0, 1.62, 1.62, 0.16, 'pale stone', 0.09, 0.26)
    box(0, 0, 0.16, 1.56, 1.56, 0.05, 'plank', 0.015)
    for z, wide, tall in ((0.21, 1.1, 0.72), (1.23, 0.62, 0.34)):
        box(0, 0, z, wide, wide, tall, 'cream', 0.01)
        for turn in (LEFT, RIGHT):
            with place(0, 0, z, turn):
                n = 4 if wide > 1 else 2
                size = (wide - 0.1) / n
                for i in range(n):  # paper behind a lattice
                    at = (i - (n - 1) / 2) * size
                    box(at, -wide / 2 - 0.005, 0.05, size - 0.05, 0.02, tall - 0.12, 'lamp*1.05', 0.004)
                    for k in (0.33, 0.66):
                        box(at, -wide / 2 - 0.02, 0.05 + (tall - 0.12) * k, size - 0.05, 0.014, 0.014, 'dark', 0.002)
                    box(at, -wide / 2 - 0.02, 0.05, 0.014, 0.014, tall - 0.12, 'dark', 0.002)
                for i in range(n + 1):
                    box((i - n / 2) * size, -wide / 2 - 0.01, 0, 0.05, 0.05, tall, 'lacquer', 0.008)
                for k in (0, tall - 0.07):
                    box(0, -wide / 2 - 0.015, k, wide + 0.05, 0.05, 0.06, 'lacquer', 0.008)
    for x in (-0.7, 0.7):
        for y in (-0.7, 0.7):
            post(x, y, 0.2, 0.045, 0.75, 'lacquer', sides=14)
    swept_roof(0.93, 1.92, 0.46, 0.3)
    swept_roof(1.55, 1.22, 0.52, 0.05, 0.12)
    for x, y in ((-0.7, -0.82), (0.82, 0.7), (0.82, -0.82)):
        paper_lantern(x, y, 0.90, 0.2)
    for x, y in ((-0.25, -0.9), (0.12, -0.9)):
        box(x + 0.06, y, 0, 0.3, 0.2, 0.08, 'pale stone', 0.03)
    for side in (-1, 1):
        with place(side * 0.42 if side < 0 else 0.93, -0.93 if side < 0 else 0.25, 0):
            post(0, 0, 0, 0.09, 0.12, 'sky*0.7', 0.12)
            foliage([(0, 0, 0.24, 0.12), (0.06, -0.03, 0.33, 0.08)], 'petal', 0.05)


# ---- the windows ---------------------------------------------------------------------------------


@picture('japan_left', (-1.2, -0.95, 3.2, 3.3))
def japan_left():
    with place(0.42, 0.4, -0.35):
        post(0, 0, 0, 0.05, 3.42, 'lacquer', sides=16)
        ball(0, 0, 3.5, 0.11, 'gold')
        with place(-0.03, -0.05, 0, math.pi):
            carp(2.98, 0.72, 1.52, 0.1)
    lawn(-1.15, 2.9, 5, -2.2)
    for x, size in ((-0.72, 0.30), (-0.25, 0.2), (0.95, 0.17)):
        rock(x, -0.35, -0.42 + size * 0.4, size, 'pale stone', seed=int(size * 100))
    blossoms([(0.72 + i * 0.27, -0.26 + 0.07 * (i % 2)) for i in range(8)], 0.12)
    blossoms([(-0.95, -0.28), (-0.46, -0.3)], 0.15)


@picture('japan_right', (-3.2, -0.95, 1.2, 3.3))
def japan_right():
    tube([(0.90, 0.3, -0.4), (0.90, 0.3, 2.95)], 0.055, 'lacquer', 14)
    tube(smooth([(1.04, 0.3, 2.72), (0.6, 0.2, 2.78), (0.05, 0.1, 2.92)], 6), 0.045, 'lacquer', 12)
    ball(0.90, 0.3, 3.0, 0.09, 'gold')
    bough([(0.90, 2.45), (0.80, 2.8), (0.5, 2.85), (0.12, 2.95)], 15, 4, 0.15, thick=0.08)
    paper_lantern(0.42, 0, 2.72, 0.98, cord=0.08)
    with place(0.34, 0.1, -0.40, math.pi / 6, size=1.15):
        stone_lantern()
    lawn(-2.9, 1.15, 6, 2.2)
    blossoms([(-0.62 - i * 0.26, -0.26 + 0.07 * (i % 2)) for i in range(8)], 0.12)
    blossoms([(0.78, -0.2), (-0.2, -0.28)], 0.16)


def stone_lantern():
    for low, profile, colour in (
        (0, [(0, 0), (0.30, 0), (0.28, 0.08), (0.13, 0.13), (0.11, 0.42), (0.25, 0.50), (0.25, 0.56), (0, 0.56)], 'pale stone'),
        (0.56, [(0, 0), (0.15, 0), (0.15, 0.2), (0, 0.2)], 'lamp'),
        (0.76, [(0, 0), (0.36, -0.03), (0.38, 0.03), (0.16, 0.13), (0.07, 0.22), (0, 0.22)], 'pale stone'),
    ):
        lathe(0, 0, low, profile, colour, 0.012, 6)
    for i in range(6):
        a = i * math.pi / 3
        post(0.16 * math.cos(a), 0.16 * math.sin(a), 0.56, 0.026, 0.2, 'pale stone', sides=8)
    ball(0, 0, 1.03, 0.07, 'pale stone', 1.2)


@picture('japan_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def japan_top():
    for side, flip in both:
        bough([(flip(x), z) for x, z in ((-0.3, -0.35), (0.3, 0.0), (1.2, 0.08), (2.2, -0.02))], 34, 5 + side, ends=0.9)
        line = smooth([(flip(x), -0.3, z) for x, z in ((0.1, 0.1), (1.3, -0.16), (2.4, -0.16), (3.3, 0.05))], 8)
        tube(line, 0.02, 'lacquer', 6)
        for i, (x, z) in enumerate(((0.1, -0.02), (0.95, -0.1), (1.72, -0.17), (2.42, -0.15))):
            paper_lantern(flip(x), -0.5, z, (0.74, 0.52, 0.46, 0.42)[i], ('paper red', 'paper white')[i % 2], 0.06)


@picture('japan_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def japan_crest():
    for side in (-1, 1):
        fan(side * 2.78, 0, -0.34, 0.76, side * -0.5)
        blossoms([(side * 2.72, -0.36), (side * 2.42, -0.46), (side * 3.04, -0.44)], 0.22)


def fan(x, y, z, size, spin=0.0, colours=('lacquer', 'white')):
    """An open fan of pleated paper."""
    n = 14
    with facing(x, y, z, spin):
        for i in range(n):
            a = -1.25 + 2.5 * (i + 0.5) / n
            with place(0, 0, 0, -a, 0, 0.35 * (-1) ** i):
                half = 2.5 / n / 2 * 1.06
                for r0, r1, colour in ((0.34, 0.62, colours[1]), (0.62, 0.92, colours[0]), (0.92, 1.0, 'gold')):
                    quad = [(-r0 * half, r0), (r0 * half, r0), (r1 * half, r1), (-r1 * half, r1)]
                    slab([(u * size, v * size) for u, v in quad], 0.02 * size, colour, 0.003)
                box(0, 0.18 * size, -0.01, 0.03 * size, 0.36 * size, 0.02, 'gold', 0.004)
        ball(0, 0, 0.02, 0.05 * size, 'gold')


@picture('japan_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def japan_sign():
    fan(0, 0.3, -0.28, 0.84, colours=('blue*0.9', 'white'))
    paper_lantern(0, -0.3, 0.76, 0.70)
    blossoms([(-0.50, -0.30), (0.50, -0.28), (-0.24, -0.50), (0.25, -0.49)], 0.23, -0.95)
