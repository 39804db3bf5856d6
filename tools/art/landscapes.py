"""The backgrounds of seasonal windows: hills with fields, a beach, trees, a mountain, and the greenhouse from inside.

x points to the right, y away from the viewer, z up.
"""

import math, random
import numpy as np
import camera, kit
from garlands import frond
from parts import *


def hill(x, y):
    near, far = np.clip(y / 16, 0.1, 1.4), np.clip(y / 30, 0, 1)
    ridge = 2.6 * np.clip((y - 34) / 22, 0, 1) * (1 + 0.6 * np.sin(x * 0.13 + 2))
    return 0.035 * y + 0.5 * np.sin(x * 0.16 + 1.2 + y * 0.05) * near + 0.9 * np.sin(y * 0.21 + x * 0.07) * far + ridge


LAND = [hill]  # the ground of the picture that is being built


def height(x, y):
    return float(LAND[0](np.array(x, float), np.array(y, float)))


def fields(colours, seed=2):
    """Hills covered with fields; the far ones are larger."""
    dice = np.random.default_rng(seed)
    ys, xs = np.meshgrid(np.linspace(0, 1, 260) ** 1.7 * 66 - 5, np.linspace(-1, 1, 300), indexing='ij')
    xs = xs * (9 + np.clip(ys, 0, 99) * 0.62)
    points = np.stack([xs, ys, hill(xs, ys)], -1).reshape(-1, 3)
    n = 70
    seeds = np.column_stack([dice.uniform(-40, 40, n), dice.uniform(-4, 62, n)])
    kind = dice.integers(0, len(colours), n)
    slant = dice.uniform(0, 3.1, n)
    wobble = np.column_stack([points[:, 0] + 0.8 * np.sin(points[:, 1] * 0.5), points[:, 1] * 1.25])
    away = np.linalg.norm(wobble[:, None] - seeds[None], axis=2)
    order = np.argsort(away, 1)[:, :2]
    nearest = order[:, 0]
    gap = np.take_along_axis(away, order, 1)
    edge = np.clip((gap[:, 1] - gap[:, 0]) / 0.5, 0, 1)
    s = slant[nearest]
    rows = np.sin((points[:, 0] * np.cos(s) + points[:, 1] * np.sin(s)) * 5.5)
    tint = np.array(colours, float)[kind[nearest]] * (1 + 0.07 * rows * edge)[:, None] * (0.86 + 0.14 * edge)[:, None]
    faces = kit.grid_faces(*xs.shape)
    normals = kit._soft_normals(points, faces)
    normals[normals[:, 2] < 0] *= -1
    kit.add(points, normals, [faces], 'ground', tint, False)


def beach(x, y):
    sand = np.maximum(0.9 - 0.06 * (y + 5) - 0.10 * np.clip(y - 9, 0, 5) + 0.06 * np.sin(x * 0.8 + y * 0.5), -0.6)
    capes = 3.4 * np.exp(-(((np.abs(x) - 19) / 7.5) ** 2) - ((y - 36) / 6) ** 2)
    return sand + capes + 1.7 * np.exp(-(((x - 4) / 7) ** 2) - ((y - 60) / 5) ** 2)


def shore(colours):
    """Sand that runs into the sea, and headlands far away."""
    sand, wet, near, far, green = (np.array(c, float) for c in colours)
    ys, xs = np.meshgrid(np.linspace(0, 1, 240) ** 1.6 * 72 - 5, np.linspace(-1, 1, 260), indexing='ij')
    xs = xs * (9 + np.clip(ys, 0, 99) * 0.62)
    points = np.stack([xs, ys, beach(xs, ys)], -1).reshape(-1, 3)
    faces = kit.grid_faces(*xs.shape)
    normals = kit._soft_normals(points, faces)
    normals[normals[:, 2] < 0] *= -1
    damp = np.clip(0.16 - points[:, 2:], 0, 0.12) / 0.12
    tint = sand * (1 - damp) + wet * damp
    hills = np.clip(points[:, 1:2] - 20, 0, 1) * np.clip((points[:, 2:] - 0.3) * 2, 0, 1)
    tint = tint * (1 - hills) + green * hills
    kit.add(points, normals, [faces], 'ground', tint, False)
    depth = np.clip(-beach(xs, ys) / 0.6, 0, 1).reshape(-1, 1)
    t = np.clip((points[:, 1:2] - 10) / 34, 0, 1)
    tint = (near * (1 - t) + far * t) * (1 + 0.05 * np.sin(points[:, 1:2] * 5 + np.sin(points[:, :1] * 1.3) * 1.5))
    foam = np.clip(1 - np.abs(depth - 0.03) / 0.05, 0, 1) + 0.5 * np.clip(
        1 - np.abs(depth - 0.22 - 0.05 * np.sin(points[:, :1] * 1.1)) / 0.04, 0, 1
    ) * (points[:, 1:2] < 20)
    tint = tint * (1 - np.clip(foam, 0, 1)) + np.clip(foam, 0, 1) * 1.0
    water = points.copy()
    water[:, 2] = 0.015 * np.sin(points[:, 1] * 4)
    kit.add(water, np.tile((0, 0, 1.0), (len(water), 1)), [faces], 'ground', tint, False)


def grove(colours, n=90, seed=5, firs=0.0):
    """Trees along the fields, thick at both sides, few in the middle."""
    dice = random.Random(seed)
    for i in range(n):
        y = 5 + 44 * dice.random() ** 0.9
        wide = 3 + y * 0.5
        x = dice.choice((-1, 1)) * wide * dice.random() ** 0.5 * 1.15
        if y < 12 and abs(x) < 4.6:
            continue
        size = dice.uniform(0.8, 1.35)
        colour = dice.choice(colours)
        fine = 0.13 if y < 16 else 0.22
        if height(x, y) < 0.2:
            continue
        with place(x, y, height(x, y) - 0.05, dice.uniform(0, 6), size=size):
            if dice.random() < firs:
                camera.MODELS[dice.choice(('small_tree_2.1', 'small_tree_2.2'))]['build']()
            else:
                post(0, 0, 0, 0.07, 0.9, 'wood')
                foliage(
                    [
                        (0, 0, 1.2, 0.5),
                        (0.34, -0.1, 1.0, 0.36),
                        (-0.34, 0.06, 1.02, 0.36),
                        (0, -0.3, 1.0, 0.34),
                        (0.04, 0, 1.6, 0.34),
                    ],
                    colour,
                    fine,
                    0.9,
                )


def palm(x, y, size=1.0, lean=0.5):
    with place(x, y, height(x, y) - 0.05, size=size):
        top = np.array((lean, 0, 3.0))
        tube(smooth([(0, 0, 0), (lean * 0.25, 0, 1.1), (lean * 0.6, 0, 2.1), top], 6), np.linspace(0.17, 0.09, 19), 'wood*1.5', 9)
        for i in range(9):
            a = i * 2 * math.pi / 9 + 0.2
            out = np.array((math.cos(a), math.sin(a) * 0.6, 0))
            frond([top, top + out * 0.8 + (0, 0, 0.5), top + out * 1.6 + (0, 0, 0.05 - 0.5 * (i % 2))], 0.62, 16)
        for i in range(3):
            ball(top[0] + 0.12 * math.cos(i * 2), -0.14, 2.9 + 0.05 * math.sin(i * 2), 0.1, 'wood', sides=10)


def peak(x, y, wide, high):
    """A mountain behind the hills, with snow on it."""
    t, around = np.linspace(0, 1, 70)[:, None], np.linspace(0, 2 * math.pi, 181)[None, :-1]
    ridges = 0.5 * np.sin(around * 7 + 1) + 0.3 * np.sin(around * 17) + 0.2 * np.sin(around * 29 + t * 5)
    reach = wide * (t + 0.07) * (1 + 0.03 * ridges * t)
    up = high * ((1 - t) ** 1.9 + 0.012 * ridges * np.sin(t * math.pi))
    points = np.stack([x + reach * np.cos(around), y + reach * np.sin(around), up], -1).reshape(-1, 3)
    snow = np.clip((0.26 + 0.07 * ridges - t) * 30, 0, 1)[..., None]
    tint = (np.array((0.93, 0.96, 1.0)) * snow + np.array((0.03, 0.07, 0.26)) * (1 - snow)).reshape(-1, 3)
    faces = kit.grid_faces(*t.shape[:1], around.shape[1], True)
    normals = kit._soft_normals(points, faces)
    normals[normals[:, 2] < 0] *= -1
    kit.add(points, normals, [faces], 'ground', tint, False)


def standing(name, x, y, size=1.0, turn=-math.pi / 4):
    """A building or decoration of the map, seen from the front."""
    with place(x, y, height(x, y) - 0.04, turn, size=size):
        camera.MODELS[name]['build']()


def glasshouse(theme):
    """The greenhouse from inside: a white frame with glass, a bed for the giant, pots along the walls."""
    floor = 0.5
    back_ = 4.6
    box(0, 0, floor - 0.12, 14, 9.4, 0.1, 'soil', 0.01)
    for j in range(11):  # flagstones
        for i in range(-7, 8):
            box(
                i * 0.92 + 0.46 * (j % 2),
                4.2 - j * 0.62,
                floor - 0.05,
                0.88,
                0.58,
                0.06,
                'pale stone*0.95',
                0.03,
                tint=random.uniform(0.88, 1.08),
            )
    masonry(0, back_, floor, 12, 0.24, 0.52, 'brick', 0.13, 0.3)
    box(0, back_ - 0.04, floor + 0.52, 12, 0.36, 0.08, 'white', 0.02)
    for i in range(-5, 6):
        x = i * 1.12
        box(x, back_, floor + 0.55, 0.085, 0.085, 2.9, 'white', 0.015)
        tube([(x, back_, floor + 3.4), (x * 1.0, -3, floor + 5.6)], 0.05, 'white', 8)
    for z in (1.75, 3.42):
        box(0, back_, floor + z, 12, 0.07, 0.07 + 0.05 * (z > 3), 'white', 0.015)
    for t in (0.25, 0.5):
        tube([(-6.5, back_ - 7.6 * t, floor + 3.4 + 2.2 * t), (6.5, back_ - 7.6 * t, floor + 3.4 + 2.2 * t)], 0.04, 'white', 8)
    # The bed.
    with place(0, 1.9, floor):
        for y in (-1.25, 1.1):
            for k in range(2):
                box(0, y, k * 0.17, 4.9, 0.1, 0.16, 'wood*1.5', 0.02, tint=(1.05, 0.92)[k])
            for x in (-2.42, -0.8, 0.8, 2.42):
                box(x, y - 0.07, 0, 0.14, 0.08, 0.4, 'wood*1.25', 0.02)
        for x in (-2.42, 2.42):
            box(x, -0.07, 0, 0.1, 2.4, 0.33, 'wood*1.4', 0.02)
        box(0, -0.07, 0, 4.7, 2.3, 0.24, 'soil', 0.04)
        for i in range(140):
            ball(
                random.uniform(-2.25, 2.25),
                random.uniform(-1.1, 1),
                0.23,
                random.uniform(0.04, 0.1),
                'soil*%.2f' % random.uniform(0.8, 1.4),
                0.7,
                8,
            )
        for i in range(7):
            for side in (-1, 1):
                tuft(side * (1.55 + 0.12 * (i % 5)), -0.9 + i * 0.25, 0.9, 'young', 9)
    # Shelves with pots.
    for side in (-1, 1):
        box(side * 4.0, back_ - 0.42, floor + 0.62, 2.6, 0.6, 0.07, 'plank', 0.015)
        for x in (-1.1, 1.1):
            box(side * 4.0 + x, back_ - 0.42, floor, 0.09, 0.5, 0.62, 'wood', 0.015)
        for i, colour in enumerate(theme.get('pots', ('young', 'amber', 'leaf', 'gilt'))):
            x = side * 4.0 - 0.95 + i * 0.63
            post(x, back_ - 0.45, floor + 0.69, 0.13, 0.24, 'tile', 0.18)
            foliage([(x, back_ - 0.45, floor + 1.08, 0.2), (x + 0.05, back_ - 0.5, floor + 1.25, 0.13)], colour, 0.09)
