"""What makes a farm pretty: garden pieces, fences, flags and giant vegetables."""

from PIL import Image, ImageDraw, ImageFont
from camera import model, moving
from parts import *


# ---- garden ----------------------------------------------------------------------------------


@model(1, 1, 0.7)
def flower_bed():
    for i in range(14):
        around = i * 0.449
        rock(0.4 * math.cos(around), 0.4 * math.sin(around), 0, 0.09, ('pale stone', 'stone')[i % 2])
    lathe(0, 0, 0, [(0, 0), (0.38, 0), (0.3, 0.1), (0, 0.13)], 'soil', 0.04)
    blades([(random.gauss(0, 0.16), random.gauss(0, 0.16), 0.1) for _ in range(70)], 0.16, 'young', 0.04, 0.8)
    for i in range(17):
        around, r = i * 2.4, 0.076 * math.sqrt(i)
        flower(
            r * math.cos(around),
            r * math.sin(around),
            0.1,
            0.2 + 0.04 * (i % 2),
            ('apple', 'pink', 'yellow', 'white', 'purple*1.4')[i % 5],
            'yellow' if i % 5 != 2 else 'orange',
            0.055,
        )


@model(1, 1, 0.8)
def bench():
    with place(0, 0, 0, 0):
        for side in (-0.34, 0.34):
            tube(smooth([(side, -0.16, 0), (side, -0.14, 0.22), (side, 0.1, 0.24), (side, 0.18, 0.56)]), 0.028, 'iron', 8)
            tube([(side, 0.14, 0), (side, 0.1, 0.24)], 0.025, 'iron', 8)
            tube(smooth([(side, -0.16, 0.2), (side, -0.17, 0.36), (side, 0.12, 0.38)]), 0.02, 'iron', 8)
        for i in range(4):
            box(0, -0.15 + i * 0.082, 0.235, 0.86, 0.07, 0.035, 'plank', 0.012, tint=random.uniform(0.88, 1.1))
        for i in range(3):
            box(
                0,
                0.115 + i * 0.025,
                0.3 + i * 0.095,
                0.86,
                0.03,
                0.08,
                'plank',
                0.012,
                tilt=-0.22,
                tint=random.uniform(0.88, 1.1),
            )
    tuft(0.4, -0.3, 0.8)
    tuft(-0.42, -0.2, 0.8)
    ball(-0.2, 0, 0.31, 0.05, 'apple')


@model(1, 1, 1.5)
def well():
    for row in range(4):
        for i in range(11):
            around = (i + 0.5 * (row % 2)) * 2 * math.pi / 11
            box(
                0.33 * math.cos(around),
                0.33 * math.sin(around),
                row * 0.105,
                0.14,
                0.185,
                0.1,
                'stone',
                0.03,
                turn=around,
                tint=random.uniform(0.84, 1.12),
            )
    post(0, 0, 0, 0.29, 0.36, 'water')
    lathe(0, 0, 0.42, [(0.26, 0), (0.42, 0), (0.42, 0.05), (0.26, 0.05), (0.26, 0)], 'pale stone', 0.015, 26)
    for side in (-0.35, 0.35):
        box(side, 0, 0.4, 0.07, 0.07, 0.6, 'wood', 0.015)
    tube([(-0.42, 0, 0.82), (0.46, 0, 0.82)], 0.035, 'plank')
    tube([(0.46, 0, 0.82), (0.46, -0.1, 0.82), (0.53, -0.1, 0.82)], 0.018, 'iron')
    tube([(0, -0.03, 0.82), (0, -0.03, 0.62)], 0.01, 'cream', 6)
    lathe(0, -0.03, 0.5, [(0, 0), (0.06, 0), (0.08, 0.12), (0, 0.11)], 'plank', 0.01)
    gable(0, 0, 0.98, 0.86, 0.62, 0.32, 'wood', 'tile', rows=4, over=0.07, tile=0.14, trim='wood')
    tuft(0.35, -0.36)
    tuft(-0.4, -0.25)
    flower(0.2, -0.45, 0, 0.14, 'pink', size=0.04)


@model(1, 1, 1.5, 'lantern')
def lantern_():
    post(0, 0, 0, 0.13, 0.07, 'iron', 0.1)
    post(0, 0, 0.05, 0.04, 1.0, 'iron', 0.03)
    post(0, 0, 0.3, 0.055, 0.05, 'iron')
    for side in (-1, 1):
        tube(smooth([(0, 0, 0.85), (side * 0.1, side * 0.1, 0.98), (side * 0.16, side * 0.16, 0.95)]), 0.016, 'iron', 8)
    with place(0, 0, 1.04, size=1.9):
        lamp(0, 0, 0)
    flower_row(0, 0, 0.04, 0.3, 0.3, ('apple', 'pink'), 9)


@model(1, 1, 1.4)
def scarecrow():
    post(0, 0, 0, 0.03, 0.9, 'wood')
    with_turn = math.pi / 4
    with place(0, 0, 0, with_turn, tilt=-0.08):
        tube([(-0.42, 0, 0.72), (0.42, 0, 0.72)], 0.028, 'wood')
        lathe(0, 0, 0.36, [(0, 0), (0.16, 0), (0.13, 0.36), (0.06, 0.42), (0, 0.42)], 'red', 0.04)
        for side in (-1, 1):
            tube([(side * 0.08, 0, 0.72), (side * 0.33, 0, 0.71)], [0.065, 0.055], 'red')
            blades([(side * 0.34, 0, 0.7)] * 12, 0.12, 'straw', 0.014, 2)
            box(side * 0.07, 0, 0.12, 0.12, 0.14, 0.28, 'blue', 0.05)
            blades([(side * 0.07, 0, 0.1)] * 8, 0.08, 'straw', 0.014, 2.0)
        box(0.05, -0.13, 0.48, 0.09, 0.03, 0.09, 'yellow', 0.01, pitch=0.2)
        ball(0, 0, 0.9, 0.145, 'burlap', 0.95, 22)
        for side in (-1, 1):
            ball(side * 0.05, -0.13, 0.92, 0.02, 'night', sides=8)
            ball(side * 0.085, -0.11, 0.875, 0.025, 'pink', 0.6, 8)
        lathe(0, -0.14, 0.89, [(0.022, 0), (0, 0.09)], 'orange', 0.004, 10, tilt=1.75)
        tube(smooth([(-0.05, -0.135, 0.855), (0, -0.142, 0.835), (0.05, -0.135, 0.855)], 4), 0.008, 'night', 5)
        lathe(0, 0.02, 0.97, [(0.27, -0.02), (0.15, 0.02), (0.12, 0.15), (0, 0.2)], 'straw', 0.03)
        lathe(0, 0.02, 0.99, [(0.152, 0), (0.142, 0.04)], 'blue', 0.002)
        blades([(0.12 * math.cos(a), 0.1 * math.sin(a), 0.9) for a in np.arange(14) * 0.45], 0.1, 'straw', 0.016, 1.5)
    tuft(0.15, -0.15)
    tuft(-0.2, 0)


@model(1, 1, 1.0)
def haystack():
    lathe(0, 0, 0, [(0, 0), (0.4, 0), (0.43, 0.12), (0.36, 0.4), (0.2, 0.64), (0, 0.74)], 'straw', 0.1)
    n = 420
    t = np.random.default_rng(3).uniform(0, 1, n) ** 0.8
    around = np.arange(n) * 2.4
    r = 0.43 * np.sqrt(1 - t * 0.98)
    points = np.stack([r * np.cos(around), r * np.sin(around), 0.02 + t * 0.7], 1)
    outs = np.stack([np.cos(around) * 0.8, np.sin(around) * 0.8, 0.35 + t * 0.6], 1)
    outs /= np.linalg.norm(outs, axis=1, keepdims=True)
    leaves(points, outs, 0.1, 'straw', np.random.default_rng(4).uniform(0.8, 1.25, (n, 1)) * np.ones(3), 1.5)
    blades(scatter(50, 0.95, 0.95, 0.0), 0.08, 'pale straw', 0.014, 2)
    tube([(0.28, -0.3, 0), (0.1, -0.12, 0.95)], 0.018, 'wood', 8)
    [tube([(0.1 + a, -0.12 + a, 0.93), (0.08 + a, -0.1 + a, 1.1)], 0.01, 'metal', 6) for a in (-0.035, 0, 0.035)]
    tube([(0.05, -0.17, 0.94), (0.15, -0.07, 0.94)], 0.012, 'metal', 6)


def fountain():
    for i in range(16):
        around = i * math.pi / 8
        box(
            0.82 * math.cos(around),
            0.82 * math.sin(around),
            0,
            0.16,
            0.335,
            0.24,
            'pale stone',
            0.035,
            turn=around,
            tint=random.uniform(0.9, 1.08),
        )
    post(0, 0, 0, 0.78, 0.16, 'water', sides=32)
    lathe(
        0,
        0,
        0.1,
        [(0, 0), (0.2, 0), (0.1, 0.12), (0.09, 0.42), (0.42, 0.56), (0.45, 0.62), (0.38, 0.62), (0, 0.58)],
        'pale stone',
        0.03,
        32,
    )
    post(0, 0, 0.66, 0.38, 0.04, 'water', sides=28)
    lathe(0, 0, 0.66, [(0.08, 0), (0.06, 0.3), (0.22, 0.4), (0.24, 0.45), (0.0, 0.42)], 'pale stone', 0.02, 26)
    post(0, 0, 1.07, 0.19, 0.035, 'water')
    ball(0, 0, 1.2, 0.08, 'gold')
    for i in range(8):
        around = i * 0.785 + 0.4
        flower(0.96 * math.cos(around), 0.96 * math.sin(around), 0, 0.14, ('pink', 'white')[i % 2], size=0.045)
        tuft(0.95 * math.cos(around + 0.25), 0.95 * math.sin(around + 0.25), 0.7)


def jets(phase=0):
    """Water from bowl to bowl, with drops that run down it in three steps."""
    for ring, (r0, z0, r1, n) in enumerate(((0.4, 0.72, 0.62, 10), (0.2, 1.1, 0.33, 8))):
        for i in range(n):
            around = i * 2 * math.pi / n + ring * 0.3
            fall = lambda t: (
                (r0 + (r1 - r0) * t) * math.cos(around),
                (r0 + (r1 - r0) * t) * math.sin(around),
                z0 + 0.1 * t - (z0 + 0.1 - (0.16, 0.7)[ring]) * t * t,
            )
            tube([fall(t) for t in np.linspace(0, 1, 9)], 0.017, 'foam', 7)
            [ball(*fall(((k + phase / 3 + 0.13 * i) % 3) / 3), 0.032, 'snow', sides=8) for k in range(3)]
            ball(*fall(1), 0.045 + 0.012 * ((i + phase) % 3), 'foam', 0.4, 10)


moving('fountain', 2, 2, 1.8, fountain, water=(jets, (0, 0, 0)))
for _phase in (1, 2):
    model(2, 2, 1.8, f'fountain.water{_phase + 1}', shadow=False)(lambda phase=_phase: jets(phase))


@model(1, 1, 1.0)
def flower_cart():
    with place(0, 0, 0):
        crate(0.02, 0, 0.24, 0.68, 0.46, 0.2, 'sky')
        for side in (-0.27, 0.27):
            wheel(0.14, side, 0.2, 0.2, 'wood', spokes=8, width=0.05)
        for side in (-0.17, 0.17):
            tube(smooth([(-0.3, side, 0.3), (-0.42, side, 0.34), (-0.52, side, 0.38)]), 0.022, 'wood')
            tube([(-0.28, side, 0.26), (-0.3, side, 0)], 0.022, 'wood')
        blades(scatter(80, 0.6, 0.38, 0.4), 0.16, 'young', 0.04, 0.9)
        for i in range(20):
            flower(
                -0.24 + (i % 5) * 0.13,
                -0.15 + (i // 5) * 0.1,
                0.4,
                random.uniform(0.14, 0.22),
                ('apple', 'yellow', 'pink', 'white', 'purple*1.4')[(i * 3) % 5],
                'yellow',
                0.052,
            )


def pond():
    line = [
        (0.82 * math.cos(a) * (1 + 0.08 * math.sin(3 * a)), 0.78 * math.sin(a) * (1 + 0.07 * math.cos(2 * a)))
        for a in np.linspace(0, 2 * math.pi, 49)[:-1]
    ]
    slab(line, 0.05, 'water', 0.02)
    [
        rock(x * 1.04, y * 1.04, 0, random.uniform(0.09, 0.15), ('stone', 'pale stone')[i % 2], 0.7)
        for i, (x, y) in enumerate(line[::2])
    ]
    for x, y, r in ((0.25, -0.3, 0.14), (0.45, -0.05, 0.11), (0.02, -0.45, 0.1), (-0.4, 0.2, 0.13)):
        slab([(x + r * math.cos(a), y + r * math.sin(a)) for a in np.linspace(0.3, 6.0, 16)] + [(x, y)], 0.062, 'young', 0.008)
    for x, y in ((0.25, -0.3), (-0.4, 0.2)):
        [ball(x + 0.05 * math.cos(a), y + 0.05 * math.sin(a), 0.1, 0.04, 'pink', 1.3, 10) for a in np.arange(5) * 1.257]
        ball(x, y, 0.12, 0.035, 'yellow')
    for x, y in ((-0.55, 0.45), (-0.35, 0.6), (0.6, 0.4)):
        blades(scatter(12, 0.14, 0.14, 0.03, x, y), 0.5, 'young', 0.035, 0.3)
        [
            tube([(x + d, y, 0), (x + d, y, 0.5 + d)], 0.009, 'leaf', 5) or ball(x + d, y, 0.54 + d, 0.026, 'wood', 2.4, 10)
            for d in (-0.05, 0.04)
        ]


def duck(x, y, size=1.0):
    with place(x, y, 0.05, -0.6, size=size):
        ball(0, 0, 0.06, 0.12, 'yellow', 0.75, 18, stretch=1.35)
        ball(-0.16, 0, 0.1, 0.05, 'yellow', 0.9)
        ball(0.11, 0, 0.19, 0.075, 'yellow')
        ball(0.19, 0, 0.175, 0.035, 'orange', 0.5, 10, stretch=1.3)
        [ball(0.15, s * 0.05, 0.21, 0.012, 'night', sides=8) for s in (-1, 1)]


moving('pond', 2, 2, 0.9, pond, duck=(lambda: duck(-0.12, -0.12), (-0.12, -0.12, 0.05)))


@model(2, 2, 2.3)
def gazebo():
    n = 8
    ring = [(0.82 * math.cos(a), 0.82 * math.sin(a)) for a in np.arange(n) * math.pi / 4 + math.pi / 8]
    slab([(x * 1.12, y * 1.12) for x, y in ring], 0.14, 'pale stone', 0.03)
    slab([(x * 1.02, y * 1.02) for x, y in ring], 0.17, 'plank', 0.02)
    for i, (x, y) in enumerate(ring):
        post(x, y, 0.15, 0.045, 1.1, 'white')
        ball(x, y, 0.28, 0.06, 'white')
        nx, ny = ring[(i + 1) % n]
        if i not in (6,):
            [tube([(x, y, z), (nx, ny, z)], 0.022, 'white', 8) for z in (0.3, 0.5)]
            [
                tube([(x + (nx - x) * t, y + (ny - y) * t, 0.2), (x + (nx - x) * t, y + (ny - y) * t, 0.5)], 0.014, 'white', 6)
                for t in (0.25, 0.5, 0.75)
            ]
        tube([(x, y, 1.22), (nx, ny, 1.22)], 0.045, 'white', 8)
    cone_roof(0, 0, 1.25, 1.02, 0.72, 'teal', 6, 0.2)
    post(0, 0, 0.17, 0.2, 0.04, 'white')
    post(0, 0, 0.17, 0.035, 0.26, 'white')
    post(0, 0, 0.42, 0.23, 0.035, 'white')
    for i, a in enumerate((-2.0, -1.25, 0.35, -0.3)):
        bush(0.98 * math.cos(a), 0.98 * math.sin(a), 0.17, 'young', 0, ('pink', 'white')[i % 2], 8, 0.06)


@model(1, 1, 1.6)
def swing():
    for side in (-0.4, 0.4):
        tube([(side, -0.28, 0), (side * 0.95, 0, 1.15)], 0.035, 'red')
        tube([(side, 0.28, 0), (side * 0.95, 0, 1.15)], 0.035, 'red')
        tube([(side, -0.16, 0.5), (side, 0.16, 0.5)], 0.022, 'red')
    tube([(-0.46, 0, 1.15), (0.46, 0, 1.15)], 0.042, 'yellow')
    [ball(s * 0.46, 0, 1.15, 0.06, 'yellow') for s in (-1, 1)]
    for side in (-0.16, 0.16):
        tube([(side, 0, 1.13), (side, -0.1, 0.33)], 0.012, 'cream', 6)
    box(0, -0.1, 0.3, 0.42, 0.19, 0.04, 'blue', 0.015)
    tuft(0.42, -0.36, 0.8)
    tuft(-0.44, -0.3, 0.8)
    flower(0.2, -0.38, 0, 0.13, 'yellow', 'orange', 0.04)


@model(1, 1, 1.6)
def birdhouse():
    post(0, 0, 0, 0.045, 0.8, 'wood')
    ivy(0, -0.04, 0.05, 0.2, 0.5)
    with place(0, 0, 0.78):
        box(0, 0, 0, 0.46, 0.4, 0.05, 'plank')
        boards(0, 0, 0.04, 0.36, 0.32, 0.3, 'yellow', 0.1)
        gable(0, 0, 0.34, 0.36, 0.32, 0.22, 'yellow', 'red', rows=3, over=0.07, tile=0.1)
        post(0.18, 0, 0.2, 0.065, 0.03, 'night', pitch=math.pi / 2)
        tube([(0.18, 0, 0.1), (0.28, 0, 0.1)], 0.012, 'wood')
        window(0, -0.165, 0.1, 0.12, 0.12)
    with place(0.3, -0.02, 0.93, 0.5):
        bird()


def bird(colour='sky'):
    ball(0, 0, 0, 0.055, colour, 0.95, stretch=1.2)
    ball(0, -0.035, 0.055, 0.042, colour)
    ball(0, -0.025, -0.008, 0.045, 'white', 0.9)
    lathe(0, -0.07, 0.055, [(0.012, 0), (0, 0.035)], 'orange', 0.002, 8, tilt=1.6)
    [ball(s * 0.03, -0.06, 0.065, 0.008, 'night', sides=6) for s in (-1, 1)]
    box(0, 0.08, -0.02, 0.05, 0.1, 0.015, colour, 0.005, tilt=0.4)


# ---- fences: a post, and what joins it to the next one upwards to the left (-x) and to the right (+y) ----------


def repeatable(kind, stand, join):
    """join(length) builds the piece from the post along x."""

    def left():
        with place(turn=math.pi):
            join()

    def right():
        with place(turn=math.pi / 2):
            join()

    def alone():
        with place(-0.0, 0, 0):
            stand()
        with place(-0.5, 0, 0):
            join()
        for x in (-0.5, 0.5):
            with place(x, 0, 0):
                stand()

    model(1, 1, 0.9, kind, room=0.6)(stand)
    model(1, 1, 0.9, kind + '.left', room=1.2)(left)
    model(1, 1, 0.9, kind + '.right', room=1.2)(right)
    model(2, 1, 0.9, '../shop/' + kind, room=0.5, shadow=False)(alone)


def white_post():
    box(0, 0, 0, 0.13, 0.13, 0.5, 'white', 0.02)
    box(0, 0, 0.49, 0.17, 0.17, 0.04, 'white', 0.015)
    ball(0, 0, 0.57, 0.06, 'white')


def white_join():
    for z in (0.12, 0.33):
        box(0.5, 0, z, 0.88, 0.045, 0.07, 'white', 0.012)
    for i in range(5):
        box(0.18 + i * 0.16, -0.0, 0.03, 0.085, 0.075, 0.4, 'white', 0.015)
        box(0.18 + i * 0.16, 0, 0.42, 0.08, 0.07, 0.07, 'white', 0.015, taper=0.3)


def wooden_post():
    post(0, 0, 0, 0.075, 0.5, 'wood')
    post(0, 0, 0.48, 0.085, 0.05, 'plank')


def wooden_join():
    [tube([(0.05, 0, z), (0.5, 0, z - 0.015), (0.94, 0, z)], 0.045, 'plank', 10, tint=t) for z, t in ((0.16, 0.95), (0.36, 1.08))]


def hedge_post():
    foliage([(0, 0, 0.2, 0.2), (0, 0, 0.38, 0.19)], 'leaf', 0.07, ground=0.01)
    ball(0, 0, 0.6, 0.09, 'pink', 0.8)
    studs(0, 0, 0.3, 0.2, 0.03, 'pink', 6)


def hedge_join():
    foliage([(0.1 + i * 0.16, 0, z, 0.17) for i in range(6) for z in (0.16, 0.32)], 'leaf', 0.07, ground=0.01)


def stone_post():
    masonry(0, 0, 0, 0.3, 0.3, 0.5, 'stone', 0.125, 0.18)
    box(0, 0, 0.5, 0.36, 0.36, 0.06, 'pale stone', 0.02)
    box(0, 0, 0.55, 0.26, 0.26, 0.07, 'pale stone', 0.02, taper=0.4)


def stone_join():
    for row in range(3):
        for i in range(4):
            box(0.5 + (i - 1.5) * 0.2, 0, row * 0.12, 0.192, 0.18, 0.115, 'stone', 0.03, tint=random.uniform(0.84, 1.12))
    box(0.5, 0, 0.36, 0.8, 0.22, 0.05, 'pale stone', 0.02)


for _kind, _stand, _join in (
    ('white_fence', white_post, white_join),
    ('wooden_fence', wooden_post, wooden_join),
    ('hedge', hedge_post, hedge_join),
    ('stone_wall', stone_post, stone_join),
):
    repeatable(_kind, _stand, _join)


# ---- flags: u runs from the pole, v from the top -------------------------------------------------------


def _skull(u, v):
    x, y = (u - 0.5) * 1.5, v - 0.42
    if math.hypot(x / 0.25, (y + 0.04) / 0.22) < 1 or (abs(x) < 0.13 and 0 < y < 0.26):
        return 'black' if math.hypot(abs(x) - 0.1, y + 0.02) < 0.062 or (abs(x) < 0.02 and 0.05 < y < 0.1) else 'white'
    return (
        'white'
        if 0.2 < y < 0.52 and abs(x) < 0.42 and min(abs(y - 0.36 - 0.32 * x), abs(y - 0.36 + 0.32 * x)) < 0.045
        else 'black'
    )


def _peace(u, v):
    x, y = (u - 0.5) * 1.5, v - 0.5
    r = math.hypot(x, y)
    return 'white' if 0.29 < r < 0.39 or r < 0.36 and (abs(x) < 0.04 or y > 0 and abs(abs(x) - y) < 0.055) else 'sky'


def _dollar(u, v):
    x, y = (u - 0.5) * 1.5, v - 0.5
    r = math.hypot(x, y)
    if r > 0.36:
        return 'green'
    bow = min(
        abs(math.hypot(x, y + 0.085) - 0.085) + (x > 0.02 and y > -0.085),
        abs(math.hypot(x, y - 0.085) - 0.085) + (x < -0.02 and y < 0.085),
    )
    return 'green' if bow < 0.03 or abs(x) < 0.017 and abs(y) < 0.24 else 'yellow'


def _ying_yang(u, v):
    x, y = (u - 0.5) * 1.5, v - 0.5
    if math.hypot(x, y) > 0.36:
        return 'teal'
    upper, lower = math.hypot(x, y + 0.18), math.hypot(x, y - 0.18)
    if min(upper, lower) < 0.055:
        return 'black' if upper < lower else 'white'
    return 'white' if upper < 0.18 or x < 0 and lower > 0.18 else 'black'


FLAGS = {
    'peace': _peace,
    'pirate': _skull,
    'rainbow': lambda u, v: ('red', 'orange', 'yellow', 'green', 'blue', 'purple')[min(5, int(v * 6))],
    'france': lambda u, v: ('blue*0.8', 'white', 'red')[min(2, int(u * 3))],
    'germany': lambda u, v: ('black', 'red', 'yellow')[min(2, int(v * 3))],
    'spain': lambda u, v: 'yellow' if 0.25 < v < 0.75 else 'red',
    'japan': lambda u, v: 'red' if math.hypot((u - 0.5) * 1.5, v - 0.5) < 0.3 else 'white',
    'england': lambda u, v: 'red' if abs(v - 0.5) < 0.1 or abs(u - 0.5) < 0.067 else 'white',
    'dollar': _dollar,
    'ying_yang': _ying_yang,
}
COUNTRIES = dict(
    zip(
        """antarctica argentina australia belarus belgium brazil canada china congo croatia cyprus czech denmark egypt finnland
    greece hungary india indonesia ireland italy izrael korea kyrgyzstan latvia malaysia mexica netherlands new_zeland norway poland
    portugese qatar russia slovenia sweden switzerland thailand turkey ukraine usa""".split(),
        'AQ AR AU BY BE BR CA CN CG HR CY CZ DK EG FI GR HU IN ID IE IT IL KR KG LV MY MX NL NZ NO PL PT QA RU SI SE CH TH TR UA US'.split(),
    )
)


def printed(country):
    """The country's flag from the glyph font, pulled straight: its colours by v and u."""
    face = ImageFont.truetype('/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf', 109)
    image = Image.new('RGBA', (136, 128))
    ImageDraw.Draw(image).text((0, 0), ''.join(chr(0x1F1E6 + ord(c) - 65) for c in country), font=face, embedded_color=True)
    pixels = np.asarray(image, float)
    covered = pixels[..., 3] > 200
    columns = np.nonzero(covered.sum(0) > 50)[0][4:-4]  # without its rim
    straight = []
    for x in columns:
        rows = np.nonzero(covered[:, x])[0]
        at = np.linspace(rows[0] + 4, rows[-1] - 4, 84)
        straight.append([np.interp(at, np.arange(128), pixels[:, x, i]) for i in range(3)])
    cloth = np.array(straight).transpose(2, 0, 1) / 255
    room = max(0, (118 - len(columns)) // 2)
    cloth = np.pad(cloth, ((0, 0), (room, room), (0, 0)), 'edge')
    return np.where(cloth > 0.04, ((cloth + 0.055) / 1.055) ** 2.4, cloth / 12.9)


def pole():
    lathe(0, 0, 0, [(0, 0), (0.17, 0), (0.11, 0.09), (0, 0.1)], 'pale stone')
    post(0, 0, 0.08, 0.026, 1.5, 'white')
    ball(0, 0, 1.62, 0.05, 'gold')
    tuft(0.15, -0.15, 0.7)
    tuft(-0.15, -0.1, 0.6)


def banner(paint_at, phase=0.0):
    """Flies to the right of its pole; phase 0 to 1 moves the wave along."""
    columns, rows, width, height = 132, 88, 0.78, 0.52
    if not callable(paint_at):
        colours = printed(paint_at)
    u, v = np.meshgrid(np.linspace(0, 1, columns + 1), np.linspace(0, 1, rows + 1))
    sway = 2 * math.pi * (1.15 * u - phase)
    points = np.stack(
        [u * width * 0.96, 0.075 * u**0.7 * np.sin(sway), -v * height - 0.03 * u * np.cos(sway) - 0.05 * u * u], -1
    ).reshape(-1, 3)
    slope = (0.075 * 7.2 * u**0.7 * np.cos(sway) / width).ravel()
    normals = np.stack([slope, -np.ones(len(points)), 0.1 * np.ones(len(points))], 1)
    faces = grid_faces(rows + 1, columns + 1)
    shade = np.ones((len(points), 3)) * (0.92 + 0.22 * np.sin(sway).reshape(-1, 1))
    if not callable(paint_at):
        at = [np.linspace(0, size - 1, steps + 1).astype(int) for size, steps in zip(colours.shape, (rows, columns))]
        with place(0, 0, 1.54, math.pi / 4):
            return add(points, normals, [faces], 'white', shade * colours[np.ix_(*at)].reshape(-1, 3), False)
    colours = np.array([paint_at((i % columns + 0.5) / columns, (i // columns + 0.5) / rows) for i in range(len(faces))])
    with place(0, 0, 1.54, math.pi / 4):
        for colour in sorted(set(colours)):
            add(points, normals, [faces[colours == colour]], colour, shade, False)


for _name, _paint in {**FLAGS, **COUNTRIES}.items():
    moving(
        'flag_' + _name,
        1,
        1,
        1.8,
        pole if _name == 'peace' else 'flag_peace',
        cloth=(lambda paint_at=_paint: banner(paint_at), (0, 0, 1.54)),
    )
    for _frame in (2, 3, 4):
        model(1, 1, 1.8, f'flag_{_name}.cloth{_frame}', shadow=False)(
            lambda paint_at=_paint, phase=(_frame - 1) / 4: banner(paint_at, phase)
        )


# ---- giant vegetables as trophies -----------------------------------------


def giant(kind):
    size = 0.85
    if kind == 'giant_pumpkin':
        pumpkin(0, 0, 0, size * 0.78, 'orange', 12)
        top = size * 1.25
    elif kind == 'giant_tomato':
        for i in range(6):
            a = i * math.pi / 3
            ball(math.cos(a) * size * 0.24, math.sin(a) * size * 0.24, size * 0.62, size * 0.62, 'apple', 0.95, 26)
        top = size * 1.17
        leaves(
            np.array([(0.22 * size * math.cos(a), 0.22 * size * math.sin(a), top) for a in np.arange(7) * 0.9]),
            np.tile((0, 0, 1.0), (7, 1)),
            size * 0.5,
            'leaf',
            np.ones((7, 3)),
            0.1,
        )
        tube([(0, 0, top - 0.05), (0.03, 0, top + 0.15 * size)], size * 0.07, 'leaf', 8)
    else:
        lathe(
            0,
            0,
            0,
            [
                (0, 0),
                (size * 0.3, 0),
                (size * 0.46, size * 0.6),
                (size * 0.55, size * 1.2),
                (size * 0.42, size * 1.45),
                (0, size * 1.52),
            ],
            'orange',
            size * 0.22,
            32,
        )
        top = size * 1.45
        for z, around in ((0.22, -1.5), (0.5, -0.5), (0.62, -1.3), (1.2, -0.1), (1.28, -1.6)):
            r = 0.3 + 0.25 * min(1, z / 1.2)
            tube(
                [
                    (size * r * math.cos(a), size * r * math.sin(a), size * z)
                    for a in np.linspace(around - 0.35, around + 0.35, 7)
                ],
                0.013,
                'orange*0.7',
                6,
            )
        blades(
            [(random.gauss(0, 0.06) * size, random.gauss(0, 0.06) * size, top) for _ in range(46)],
            size * 0.85,
            'young',
            0.1 * size,
            0.6,
        )
    with place(0, 0, 0, math.pi / 4):  # a proud face
        z, out = (size * 0.66, -size * 0.86) if kind != 'giant_carrot' else (size * 0.88, -size * 0.5)
        for s in (-1, 1):
            ball(s * size * 0.17, out, z, size * 0.055, 'night', 1.4, 12)
            ball(s * size * 0.16, out - size * 0.045, z + size * 0.03, size * 0.018, 'white', sides=8)
            ball(s * size * 0.3, out + size * 0.07, z - size * 0.12, size * 0.07, 'pink', 0.6, 12)
        tube(
            smooth(
                [
                    (-0.09 * size, out - 0.01, z - size * 0.1),
                    (0, out - 0.02, z - size * 0.17),
                    (0.09 * size, out - 0.01, z - size * 0.1),
                ]
            ),
            size * 0.02,
            'night',
            6,
        )


def pedestal():
    lathe(0, 0, 0, [(0, 0), (0.44, 0), (0.44, 0.1), (0, 0.1)], 'plank', 0.02, 28)
    lathe(0, 0, 0.1, [(0, 0), (0.38, 0), (0.38, 0.03), (0, 0.03)], 'red', 0.01, 28)


def trophy(kind):
    with place(0, 0, 0.13, size=0.5):
        giant(kind)


for _kind in ('giant_pumpkin', 'giant_carrot', 'giant_tomato'):
    moving('decor_' + _kind, 1, 1, 1.3, pedestal, trophy=(lambda kind=_kind: trophy(kind), (0, 0, 0.13)))
