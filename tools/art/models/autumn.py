"""Pumpkins, sheaves and leaves in every colour."""

from camera import model
from garlands import *


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 0.9)
def pumpkin_lantern():
    pumpkin(0, 0, 0, 0.33)
    with place(0, 0, 0.25, math.pi / 4):
        for s in (-1, 1):
            with place(s * 0.11, -0.325, 0.04, tilt=math.pi / 2 - 0.15):
                slab([(-0.075, -0.05), (0.075, -0.05), (0.0, 0.09)], 0.03, 'dark', 0.004)
                slab([(-0.05, -0.035), (0.05, -0.035), (0.0, 0.055)], 0.04, 'lamp', 0.004)
        mouth = [
            (-0.2, 0.08),
            (-0.12, 0.0),
            (0.12, 0.0),
            (0.2, 0.08),
            (0.1, 0.06),
            (0.06, 0.1),
            (0.02, 0.06),
            (-0.03, 0.06),
            (-0.07, 0.1),
            (-0.11, 0.06),
        ]
        with place(0, -0.345, -0.1, tilt=math.pi / 2):
            slab([(x * 1.12, (y - 0.045) * 1.5 + 0.045) for x, y in mouth], 0.03, 'dark', 0.003)
            slab(mouth, 0.042, 'lamp', 0.003)
    pumpkin(0.34, -0.22, 0, 0.11)
    tuft(-0.32, -0.25)
    tuft(0.05, -0.4, 0.7)


@model(1, 1, 0.9)
def harvest_cart():
    crate(0.02, 0, 0.22, 0.72, 0.48, 0.2, 'plank')
    for side in (-0.28, 0.28):
        wheel(0.14, side, 0.2, 0.2, 'wood', spokes=8, width=0.05)
    for side in (-0.17, 0.17):
        tube(smooth([(-0.32, side, 0.3), (-0.44, side, 0.34), (-0.54, side, 0.38)]), 0.022, 'wood')
        tube([(-0.3, side, 0.26), (-0.32, side, 0)], 0.022, 'wood')
    box(0.02, 0, 0.3, 0.64, 0.4, 0.08, 'straw', 0.02)
    gourd(0.2, -0.06, 0.36, 0.17, 'squash', 9, 0.8, 0.4)
    gourd(-0.04, -0.13, 0.37, 0.115, 'cream squash', 9, 0.8, 1)
    gourd(0.02, 0.12, 0.37, 0.13, 'squash', 9, 0.8, 2)
    gourd(0.3, 0.15, 0.37, 0.09, 'green squash', 8, 0.8)
    with place(-0.2, 0.06, 0.3, VIEWER, size=0.3):
        sheaf(0, 0, 0, 1.8, 30)
    [ball(0.1 + 0.07 * i, -0.2, 0.4, 0.042, 'apple', 0.9, 14) for i in range(3)]
    gourd(0.36, -0.4, 0, 0.1, 'squash', 9, 0.8)


def foliage_of(points, n, size, seed):
    """Leaves in autumn's colours, thick along a line."""
    dice = random.Random(seed)
    line = smooth(points, 10)
    kinds = [(MAPLE, 'maple'), (MAPLE, 'amber'), (MAPLE, 'gilt'), (OAK, 'oak*1.3'), (OAK, 'amber')]
    for _ in range(n):
        x, y, z = line[dice.randrange(len(line))]
        a, r = dice.uniform(0, 6.28), dice.uniform(0.02, 0.085)
        with place(
            x + math.cos(a) * r,
            y - dice.uniform(0, 0.09),
            z + math.sin(a) * r,
            dice.uniform(-0.6, 0.6),
            1.2 + dice.uniform(-0.5, 0.4),
        ), place(turn=dice.uniform(0, 6.28)):
            outline, colour = dice.choice(kinds)
            leaf(outline, colour, size * dice.uniform(0.75, 1.15), tint=dice.uniform(0.85, 1.12), stalk=False)


@model(1, 1, 1.35)
def leaf_arch():
    with place(0, 0, 0, VIEWER):
        arch = [
            (-0.42, 0, 0),
            (-0.42, 0, 0.5),
            (-0.4, 0, 0.82),
            (-0.24, 0, 1.08),
            (0, 0, 1.16),
            (0.24, 0, 1.08),
            (0.4, 0, 0.82),
            (0.42, 0, 0.5),
            (0.42, 0, 0),
        ]
        for y in (-0.07, 0.09):
            tube(smooth([(x, y, z) for x, _, z in arch], 6), 0.026, 'wood', 8)
        for side in (-1, 1):
            [box(side * 0.42, 0.01, 0.12 + i * 0.14, 0.03, 0.2, 0.025, 'plank', 0.005) for i in range(5)]
        foliage_of([(x, -0.04, z) for x, _, z in arch], 210, 0.15, 3)
        for x, z in ((-0.3, 0.98), (0.05, 1.12), (0.36, 0.86)):
            berries(x, z, 6, 0.028, seed=3, y=-0.2)
        gourd(-0.36, -0.2, 0, 0.13, 'squash', 9, 0.8)
        gourd(0.38, -0.2, 0, 0.11, 'cream squash', 9, 0.8, 1)
        gourd(0.2, -0.28, 0, 0.07, 'green squash', 8, 0.8)


@model(2, 2, 1.8)
def pumpkin_coach():
    for x in (-0.52, 0.5):
        for y in (-0.5, 0.5):
            wheel(x, y, 0.27 if x < 0 else 0.22, 0.27 if x < 0 else 0.22, 'gold', spokes=10, width=0.05)
        tube([(x, -0.5, 0.26), (x, 0.5, 0.26)], 0.03, 'gold')
    tube(smooth([(-0.75, 0, 0.5), (-0.5, 0, 0.3), (0, 0, 0.24), (0.5, 0, 0.3), (0.82, 0, 0.55)], 6), 0.045, 'gold')
    gourd(-0.02, 0, 0.28, 0.62, 'squash', 12, 0.86, 0.13)
    for turn, x, y in ((0, -0.02, -0.62), (math.pi / 2, 0.6, 0)):
        with place(x, y, 0.5, turn):
            slab_door = [(-0.15, 0), (0.15, 0), (0.15, 0.34), (0.1, 0.45), (0, 0.5), (-0.1, 0.45), (-0.15, 0.34)]
            with plane_of((0, 0, 0), (1, 0, 0), (0, 0, 1)):
                slab([(u * 1.18, v * 1.07 - 0.02) for u, v in slab_door], 0.05, 'gold', 0.01)
                slab(slab_door, 0.065, 'lamp', 0.006)
                for u in (-0.005, 0.005):
                    box(u, 0.24, 0.06, 0.018, 0.44, 0.02, 'gold', 0.004)
                box(0, 0.2, 0.06, 0.28, 0.018, 0.02, 'gold', 0.004)
    for side in (-1, 1):  # tendrils
        tube(
            smooth(
                [
                    (side * 0.1, -0.1, 1.32),
                    (side * 0.4, -0.25, 1.38),
                    (side * 0.62, -0.3, 1.2),
                    (side * 0.56, -0.34, 1.05),
                    (side * 0.48, -0.34, 1.12),
                ],
                6,
            ),
            0.022,
            'vine',
            8,
        )
        with place(side * 0.3, -0.2, 1.36, side, 0.5):
            leaf(VINE, 'vine', 0.3)
    box(0.86, 0, 0.5, 0.26, 0.42, 0.06, 'maple', 0.02)
    box(0.76, 0, 0.55, 0.06, 0.42, 0.2, 'maple', 0.02)
    for y in (-0.26, 0.26):
        tube([(0.74, y, 0.5), (0.74, y, 0.86)], 0.012, 'gold')
        lamp(0.74, y, 0.88, 0.6)


# ---- the windows ---------------------------------------------------------------------------------


@picture('autumn_left', (-1.2, -0.95, 3.2, 3.3))
def autumn_left():
    with place(0, 0.7, 0):
        sheaf(-0.14, 0.5, -0.45, 1.8)
    gourd(-0.28, 0.0, -0.62, 0.66, turn=0.3)
    gourd(0.55, -0.5, -0.5, 0.36, 'cream squash', 9, 0.7, 0.8)
    gourd(1.16, -0.45, -0.42, 0.25, 'squash', 9, 0.8, 0.8)
    gourd(-0.80, -0.95, -0.50, 0.27, 'green squash', 8, 0.72)
    leaf_swag([(-0.9, -0.5), (0.4, -0.4), (1.6, -0.25), (2.9, -0.12)], 46, 0.34, 0.1, seed=4, ends=0.8)
    berries(1.62, -0.2, 7, 0.05, seed=5)


@picture('autumn_right', (-3.2, -0.95, 1.2, 3.3))
def autumn_right():
    with place(0.30, 0.45, -0.6, -0.22, size=2.3):
        bale(0, 0)
    with place(0.36, 0.4, 0.02, 0.12):
        hand_lantern(0.05, 0, 0, 1.3)
    with place(-0.55, -0.45, -0.52, 0.22, size=2.0):
        crate(0, 0, 0, 0.40, 0.28, 0.19, goods='apple')
    gourd(0.55, -0.75, -0.55, 0.40, 'squash', 10, 0.8, 0.4)
    gourd(-1.3, -0.45, -0.40, 0.25, 'green squash', 9, 0.8, 0.8)
    leaf_swag([(0.9, -0.5), (-0.4, -0.4), (-1.6, -0.25), (-2.9, -0.12)], 46, 0.34, 0.1, seed=9, ends=0.8)
    berries(-1.75, -0.2, 7, 0.05, seed=6)


@picture('autumn_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def autumn_top():
    for side, flip in both:
        leaf_swag(
            [(flip(x), z) for x, z in ((0.05, -0.08), (0.9, -0.04), (2.2, -0.1), (4.6, -0.08))],
            150,
            0.37,
            seed=3 + side,
            ends=0.6,
        )
        leaf_swag([(flip(x), z) for x, z in ((0.06, 0.0), (0.04, -0.5), (0.08, -1.3))], 40, 0.34, 0.12, seed=13 + side, ends=0.9)
        for i, (x, z) in enumerate(((0.2, 0.05), (1.5, -0.16), (2.6, -0.02))):
            berries(flip(x), z, 8, seed=i)


@picture('autumn_crest', (-3.6, -0.9, 3.6, 0.9), lift=6)
def autumn_crest():
    for side in (-1, 1):
        for i in range(5):
            a = 0.5 + i * 0.26
            ear(
                [
                    (side * 2.45, 0.1, -0.3),
                    (side * (2.45 + 0.3 * math.cos(a)), 0.1, -0.3 + 0.4 * math.sin(a)),
                    (side * (2.45 + 0.62 * math.cos(a)), 0.05, -0.3 + 0.62 * math.sin(a)),
                ],
                0.8,
            )
        leaf_swag([(side * 3.0, -0.1), (side * 2.7, -0.33), (side * 2.1, -0.45)], 26, 0.32, 0.08, seed=21 + side, ends=0.6)
        gourd(side * 2.66, -0.75, -0.52, 0.25, 'squash', 9, 0.8, side)
        berries(side * 2.3, -0.36, 6, 0.05, seed=3, y=-0.6)


@picture('autumn_decor', (-1.4, -2.5, 1.4, 0.7), lift=0)
def autumn_decor():
    """Hangs at both upper corners."""
    leaf_swag([(-0.9, 0.0), (0, 0.08), (0.9, 0.0)], 46, 0.36, 0.14, seed=2)
    tube([(0, 0.1, 0), (0, 0.1, -1.6)], 0.03, 'burlap', 8)
    for k, (z, n, size) in enumerate(((-0.45, 24, 0.32), (-1.05, 16, 0.27))):
        leaf_swag([(-0.16, z), (0, z - 0.1), (0.16, z)], n, size, 0.14, seed=30 + k)
        gourd(0, -0.5, z - 0.2, 0.22 - 0.03 * k, ('squash', 'cream squash')[k], 9, 0.85, k)
    berries(0.35, -0.05, 8, 0.055, seed=2)
    berries(-0.4, -0.08, 7, 0.05, seed=4)
    for s in (-1, 0, 1):
        ear([(0, 0, -1.35), (s * 0.07, 0, -1.5), (s * 0.16, 0, -1.66)], 0.7)


@picture('autumn_sign', (-0.85, -0.85, 0.85, 0.85), lift=8)
def autumn_sign():
    for i, (outline, colour) in enumerate(
        ((MAPLE, 'maple'), (OAK, 'oak'), (MAPLE, 'gilt'), (MAPLE, 'amber'), (PLAIN, 'lime*0.7'))
    ):
        with facing(0, 0.3 - 0.03 * i, 0.05, (1.35, -1.45, 0.55, -0.5, 2.2)[i], 0.1):
            leaf(outline, colour, 0.82, 0.2, 0.3)
    gourd(0, -0.2, -0.6, 0.52, 'squash', 10, 0.8, -math.pi / 2)
    berries(0.42, -0.42, 7, 0.065, seed=3, y=-0.8)
