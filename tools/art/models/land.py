"""Places beyond the fields: mine, cave and tunnel, radio, shops and guests."""

from camera import model, moving, same
from parts import *
from people import person
from models.farm import basket


# ---- underground ------------------------------------------------------------------------------


def portal(x, y, z, width, height, turn=0, sign_paint='plank'):
    """Timbers around a dark opening."""
    with place(x, y, z, turn):
        with place(0, 0.1, 0, tilt=math.pi / 2):
            slab([(-width / 2, 0), (width / 2, 0), (width / 2, height), (-width / 2, height)], 0.12, 'night', 0.01)
        for side in (-1, 1):
            box(side * width / 2, -0.08, 0, 0.18, 0.2, height, 'plank', 0.03, pitch=side * 0.05 + askew(0.05))
            box(side * width * 0.36, -0.1, height - 0.26, 0.09, 0.1, 0.36, 'wood', 0.02, pitch=-side * 0.75)
        box(0, -0.08, height - 0.02, width + 0.5, 0.24, 0.2, 'plank', 0.03, pitch=askew(0.08))
        if sign_paint:
            sign(0, -0.2, height + 0.1, width * 0.7, 0.3, sign_paint)


def rails(x, y, length, turn=0):
    with place(x, y, 0, turn):
        for i in range(round(length / 0.22)):
            box(0, -0.1 - i * 0.22, 0.01, 0.62, 0.1, 0.04, 'wood', 0.012, turn=askew(0.1))
        for side in (-0.2, 0.2):
            box(side, -length / 2, 0.045, 0.045, length, 0.05, 'metal', 0.01)


def mine_cart(x, y, turn=0, goods=('gold', 'ruby', 'magic')):
    with place(x, y, 0.09, turn):
        for side in (-1, 1):
            [wheel(side * 0.2, at, 0.08, 0.085, 'iron', RIGHT, 4, 0.04) for at in (-0.16, 0.16)]
        box(0, 0, 0.09, 0.46, 0.56, 0.3, 'grey wood', 0.03, taper=1.18)
        [box(0, at, 0.09, 0.5, 0.04, 0.3, 'iron', 0.01, taper=1.18) for at in (-0.2, 0.2)]
        box(0, 0, 0.36, 0.57, 0.69, 0.05, 'iron', 0.015)
        box(0, 0, 0.34, 0.47, 0.58, 0.075, 'dark', 0.01)
        for i in range(9):
            crystal((i % 3 - 1) * 0.14, (i // 3 - 1) * 0.17, 0.38, 0.1, goods[i % len(goods)])


def crystal(x, y, z, size, colour, tilt=None):
    lean = random.uniform(-0.5, 0.5) if tilt is None else tilt
    lathe(
        x,
        y,
        z - size * 0.4,
        [(0, 0), (size * 0.55, size * 0.2), (size * 0.5, size * 1.3), (0, size * 2.0)],
        colour,
        0.005,
        6,
        tilt=lean,
        pitch=lean * 0.7,
    )


def mountain(rocks, green=()):
    for x, y, r, tall in rocks:
        rock(x, y, 0, r, 'stone', tall, 34, 26)
    for x, y, z, r in green:
        foliage(
            [(x, y, z, r), (x + r * 0.9, y - r * 0.3, z - r * 0.2, r * 0.7), (x - r * 0.8, y - r * 0.2, z - r * 0.15, r * 0.7)],
            'young',
            0.09,
        )


@model(4, 4, 3.2)
def mine():
    ground(3.85, 3.85, 'path')
    mountain(
        (
            (-0.85, 0.75, 1.05, 1.25),
            (0.55, 1.0, 0.95, 1.05),
            (-1.35, -0.25, 0.6, 0.95),
            (1.35, 0.75, 0.6, 0.8),
            (0.0, 0.95, 0.9, 1.75),
        ),
        ((-0.7, 0.55, 1.75, 0.24), (0.75, 0.75, 1.45, 0.22), (-1.35, -0.3, 0.85, 0.16)),
    )
    portal(0.05, -0.1, 0, 1.0, 1.15)
    rails(0.05, -0.15, 1.7)
    mine_cart(0.05, -1.15)
    with place(0.05, -0.33, 1.37):
        [tube([(s * 0.14, 0, -0.09), (-s * 0.12, -0.01, 0.12)], 0.018, 'wood', 6) for s in (-1, 1)]
        [
            tube(smooth([(s * -0.22, -0.02, 0.06), (s * -0.12, -0.02, 0.13), (s * 0.02, -0.02, 0.13)]), 0.02, 'metal', 6)
            for s in (-1, 1)
        ]
    for x, y, colour in ((0.95, -0.6, 'magic'), (1.15, -0.45, 'ruby'), (-0.8, -0.75, 'gold'), (1.05, -0.35, 'purple*1.5')):
        crystal(x, y, 0.08, 0.17, colour)
    barrel(-0.85, -1.25, 0, 0.17, filling=None)
    barrel(-1.2, -1.1, 0, 0.17, filling=None)
    lamp(-0.62, -0.35, 0.85, 1.5)
    lamp(0.72, -0.35, 0.85, 1.5)
    crate(1.25, -1.2, 0, 0.45, 0.36, 0.25, goods='stone')


def cave():
    ground(2.85, 2.85, 'grass', 0.03)
    mountain(
        (
            (-0.75, 0.45, 0.75, 1.25),
            (0.75, 0.75, 0.7, 1.15),
            (0.0, 0.95, 0.8, 1.5),
            (-1.05, -0.3, 0.4, 0.9),
            (1.1, 0.05, 0.4, 0.8),
        ),
        ((-0.6, 0.3, 1.3, 0.2), (0.7, 0.6, 1.15, 0.2), (0.05, 0.75, 1.72, 0.22)),
    )
    with place(0.02, 0.12, 0, 0.2, tilt=math.pi / 2):
        slab([(-0.62, 0), (0.6, 0), (0.58, 0.5), (0.36, 0.95), (0.0, 1.08), (-0.4, 0.92), (-0.62, 0.45)], 0.3, 'night', 0.02)
    for i in range(11):
        a = math.pi * i / 10
        rock(0.02 + 0.72 * math.cos(a), -0.05, 1.02 * math.sin(a), 0.17, 'stone*0.95')
    for x, y, r in ((0.95, -0.85, 0.14), (-0.95, -0.8, 0.17), (0.2, -1.05, 0.1)):
        rock(x, y, 0, r, 'stone')
    for i, (x, y) in enumerate(((0.35, -0.8), (0.48, -0.9), (0.28, -0.95))):
        post(x, y, 0, 0.03, 0.12 + 0.03 * i, 'cream')
        ball(x, y, 0.13 + 0.03 * i, 0.085, 'apple', 0.7)
        [ball(x + a, y - 0.05, 0.17 + 0.03 * i, 0.016, 'white', sides=6) for a in (-0.03, 0.03)]
    for x, y in ((-1.2, -0.95), (1.2, -0.6), (-0.3, -1.2)):
        tuft(x, y, 1.2)


def rubies():
    """Rubies in front of the cave, shown when they can be collected."""
    for x, y, c, s in (
        (-0.42, -0.4, 'magic', 0.24),
        (-0.2, -0.5, 'ruby', 0.18),
        (0.6, -0.45, 'magic', 0.2),
        (0.78, -0.3, 'pink', 0.17),
        (-0.62, -0.25, 'ruby', 0.2),
        (0.12, -0.45, 'ruby', 0.14),
    ):
        crystal(x, y, 0.08, s, c)


moving('cave', 3, 3, 2.6, cave, rubies=(rubies, (0, -0.4, 0)))


def hill(far=0):
    """The tunnel's mouth. As a picture of its own it is in front of the vehicles that drive in; the dark and the far half of the
    arch, which are behind them, are then put out of sight."""
    foliage(
        [
            (-1.6, -0.1, 1.45, 0.75),
            (-1.75, 0.7, 1.35, 0.65),
            (-1.8, -0.85, 1.1, 0.6),
            (-1.15, 0.5, 1.5, 0.5),
            (-1.15, -0.6, 1.35, 0.45),
            (-1.2, 1.2, 1.15, 0.45),
        ],
        'young',
        0.13,
    )
    with place(-0.72, -0.15, 0, RIGHT):
        arch = [(-0.72, 0), (0.72, 0)] + [(0.72 * math.cos(a), 0.55 + 0.72 * math.sin(a)) for a in np.linspace(0, math.pi, 15)]
        with place(0, 0.06, far, tilt=math.pi / 2):
            slab(arch, 0.1, 'night', 0.01)
        for i in range(15):
            a = math.pi * i / 14
            box(
                0.86 * math.cos(a),
                -0.05,
                0.55 + 0.86 * math.sin(a) - 0.14 + far * (i < 7),
                0.19,
                0.3,
                0.28,
                'pale stone',
                0.03,
                pitch=math.pi / 2 - a,
                tint=random.uniform(0.85, 1.1),
            )
        for side in (-1, 1):
            [
                box(
                    side * 0.86,
                    -0.05,
                    0.02 + i * 0.19 + far * (side > 0),
                    0.28,
                    0.3,
                    0.18,
                    'pale stone',
                    0.03,
                    tint=random.uniform(0.85, 1.1),
                )
                for i in range(3)
            ]


def tunnel_road():
    """A road that runs out of the hill towards the lower right."""
    slab([(-2.4, -0.85), (2.45, -0.85), (2.45, 0.55), (-2.4, 0.55)], 0.045, 'dark stone*1.5', 0.02)
    for y in (-0.92, 0.62):
        [box(-2.25 + i * 0.33, y, 0, 0.31, 0.13, 0.09, 'pale stone', 0.025, tint=random.uniform(0.88, 1.08)) for i in range(15)]
    for i in range(5):
        box(0.15 + i * 0.5, -0.15, 0.04, 0.28, 0.06, 0.012, 'white', 0.004)
    mountain(((-1.55, 1.25, 0.85, 1.2), (-0.5, 1.35, 0.6, 1.0), (-1.9, -1.35, 0.55, 0.9), (-1.2, -1.4, 0.42, 0.85)), ())
    hill()
    with place(1.1, 1.2, 0):
        post(0, 0, 0, 0.04, 1.05, 'wood')
        [
            box(s * 0.14, -0.05, z, 0.62, 0.05, 0.17, c, 0.02, pitch=s * 0.05)
            for s, z, c in ((1, 0.8, 'green'), (-1, 0.58, 'blue'))
        ]
    for x, c in ((-0.1, 'pink'), (0.45, 'yellow'), (1.8, 'white')):
        bush(x, 1.2, 0.25, 'leaf', 0, c)
    fence(0.2, 0.85, 2.35, 0.85, 'white', 0.36)


moving('tunnel_road', 5, 4, 3.0, tunnel_road, visitor=('road.car_home', (0.85, -0.2)))
model(5, 4, 3.0, 'tunnel_road.hill', shadow=False)(lambda: hill(-20))


# ---- the radio, shops and guests ---------------------------------------------------------------------


def radio():
    ground(1.85, 1.85, 'path')
    boards(-0.15, 0.2, 0, 1.1, 0.95, 0.8, 'teal', 0.15)
    [box(x, y, 0, 0.08, 0.08, 0.82, 'cream', 0.015) for x, y in ((-0.7, -0.28), (0.4, -0.28), (0.4, 0.68))]
    gable(-0.15, 0.2, 0.8, 1.1, 0.95, 0.45, 'teal', 'tile', rows=5, over=0.11, tile=0.16)
    door(-0.42, -0.29, 0, 0.3, 0.56, colour='orange')
    window(0.08, -0.29, 0.28, 0.34, 0.28, flowers=True)
    window(0.42, 0.2, 0.28, 0.34, 0.28, RIGHT)
    top = (0.62, 0.45, 2.6)
    for x, y in ((0.42, 0.25), (0.82, 0.25), (0.82, 0.65), (0.42, 0.65)):
        tube([(x, y, 0), (0.62 + (x - 0.62) * 0.15, 0.45 + (y - 0.45) * 0.15, 2.2)], 0.026, 'red', 8)
    for i in range(7):
        t, u = i / 7.5, (i + 1) / 7.5
        at = lambda x, y, t: (0.62 + x * 0.2 * (1 - 0.85 * t), 0.45 + y * 0.2 * (1 - 0.85 * t), 2.2 * t)
        for (a, b), (c, d) in (((-1, -1), (1, -1)), ((1, -1), (1, 1))):
            tube([at(a, b, t), at(c, d, u)], 0.013, 'white', 6)
            tube([at(c, d, t), at(a, b, u)], 0.013, 'white', 6)
            tube([at(a, b, u), at(c, d, u)], 0.015, 'red', 6)
    tube([(0.62, 0.45, 2.15), top], 0.02, 'iron')
    ball(*top, 0.06, 'apple')
    with place(0.55, 0.33, 1.55, 0.6, 0.6):
        lathe(0, 0, 0, [(0, 0), (0.14, 0.03), (0.22, 0.11)], 'white', 0.01)
        post(0, 0, 0, 0.012, 0.16, 'iron')
        ball(0, 0, 0.17, 0.028, 'red')
    note(-0.62, -0.68, 0.0)
    bush(0.3, -0.72, 0.2, 'young', 0, 'yellow', 8)


def note(x, y, z, size=1.0):
    """A large pair of notes on the lawn."""
    with place(x, y, z, size=size):
        [ball(a, 0, 0.1, 0.09, 'purple', 0.75, 14, stretch=1.15) for a in (-0.1, 0.2)]
        [tube([(a + 0.075, 0, 0.1), (a + 0.075, 0, 0.5)], 0.022, 'purple') for a in (-0.1, 0.2)]
        box(0.125, 0, 0.46, 0.36, 0.06, 0.09, 'purple', 0.02, pitch=-0.1)


def waves():
    for i in (1, 2, 3):
        tube(
            [
                (0.62 + 0.17 * i * math.cos(a) * HALF_, 0.45 + 0.17 * i * math.cos(a) * HALF_, 2.6 + 0.17 * i * math.sin(a))
                for a in np.linspace(-0.6, 0.6, 9)
            ],
            0.022,
            'yellow',
        )
        tube(
            [
                (0.62 - 0.17 * i * math.cos(a) * HALF_, 0.45 - 0.17 * i * math.cos(a) * HALF_, 2.6 + 0.17 * i * math.sin(a))
                for a in np.linspace(-0.6, 0.6, 9)
            ],
            0.022,
            'yellow',
        )


HALF_ = math.sqrt(0.5)
moving('radio', 2, 2, 3.2, radio, waves=(waves, (0.62, 0.45, 2.6)))


@model(3, 3, 3.0)
def bot_store():
    """The shop that a robot keeps."""
    ground(2.85, 2.85, 'path')
    masonry(0, 0.35, 0, 2.2, 1.6, 0.2, 'pale stone', 0.1)
    boards(0, 0.35, 0.2, 2.1, 1.5, 1.05, 'sky', 0.2, flat=True)
    [box(x, y, 0.2, 0.12, 0.12, 1.08, 'white', 0.02) for x, y in ((-1.05, -0.4), (1.05, -0.4), (1.05, 1.1))]
    box(0, 0.35, 1.25, 2.4, 1.8, 0.14, 'white', 0.05)
    box(0, 0.35, 1.36, 2.1, 1.5, 0.08, 'teal', 0.03)
    with place(0, -0.42, 0):
        window(-0.45, 0, 0.42, 0.85, 0.52, bars=False)
        [box(-0.75 + i * 0.2, -0.07, 0.48, 0.13, 0.08, 0.16, c, 0.02) for i, c in enumerate(('red', 'yellow', 'lime', 'purple'))]
        awning(-0.45, -0.03, 1.05, 1.1, 0.42, ('teal', 'white'))
        door(0.6, 0, 0.2, 0.44, 0.8, colour='orange', pane=True)
    for y in (0.0, 0.75):
        window(1.07, y, 0.5, 0.36, 0.44, RIGHT)
    with place(0.0, 0.3, 1.44, math.pi / 4, size=1.55):
        robot_head()
    with place(1.0, -0.95, 0, math.pi / 4):
        robot()
    for x, y, c in ((-1.05, -0.95, 'apple'), (-0.65, -1.05, 'orange')):
        crate(x, y, 0, 0.36, 0.3, 0.22, goods=c)


def robot_head():
    box(0, 0, 0, 0.42, 0.32, 0.32, 'silver', 0.08)
    box(0, -0.15, 0.07, 0.33, 0.04, 0.2, 'blue*0.4', 0.02)
    for s in (-1, 1):
        ball(s * 0.075, -0.17, 0.19, 0.038, 'magic', sides=14)
        post(s * 0.2, 0, 0.15, 0.05, 0.05, 'orange', pitch=s * math.pi / 2)
    tube(smooth([(-0.06, -0.172, 0.12), (0, -0.172, 0.1), (0.06, -0.172, 0.12)], 4), 0.01, 'magic', 6)
    post(0, 0, 0.31, 0.014, 0.12, 'iron')
    ball(0, 0, 0.45, 0.042, 'apple')


def robot():
    for s in (-1, 1):
        box(s * 0.08, 0, 0, 0.1, 0.16, 0.07, 'iron', 0.03)
        post(s * 0.08, 0, 0.05, 0.03, 0.1, 'metal')
        tube(smooth([(s * 0.16, 0, 0.38), (s * 0.25, -0.02, 0.32), (s * 0.24, -0.14, 0.34)]), 0.026, 'metal')
        ball(s * 0.24, -0.16, 0.34, 0.04, 'orange')
    box(0, 0, 0.14, 0.3, 0.24, 0.3, 'silver', 0.07)
    ball(0, -0.12, 0.3, 0.04, 'apple')
    parcel(0, -0.23, 0.35, 0.16)
    with place(0, 0, 0.47, size=0.8):
        robot_head()


@model(2, 1, 2.2)
def billboard():
    """The board of the day's best farmers; its texts are written by the game, so it looks straight at the viewer."""
    with place(0, 0, 0, math.pi / 4):
        for x in (-0.52, 0.52):
            box(x, 0.06, 0, 0.09, 0.09, 1.3, 'wood', 0.02)
        box(0, 0, 0.36, 1.36, 0.1, 1.2, 'plank', 0.04)
        box(0, -0.05, 0.42, 1.24, 0.05, 0.72, 'cream', 0.02)
        box(0, -0.05, 1.16, 1.24, 0.05, 0.35, 'red', 0.02)
        for i, metal in enumerate(('gold', 'silver', 'bronze')):
            post(-0.5, -0.09, 1.0 - i * 0.235, 0.08, 0.03, metal, tilt=math.pi / 2, sides=24)
            box(-0.5, -0.075, 1.07 - i * 0.235, 0.05, 0.02, 0.05, 'red', 0.005)
            box(0.08, -0.08, 0.885 - i * 0.235, 0.98, 0.01, 0.012, 'plank', 0.002)
        gable(0, 0, 1.56, 1.36, 0.2, 0.16, 'wood', 'green', rows=2, over=0.08, tile=0.16, trim='white')
        with place(0, -0.06, 1.79, tilt=math.pi / 2):
            slab(
                [
                    (0.16 * r * math.cos(a), 0.16 * r * math.sin(a))
                    for a, r in ((math.pi / 2 + i * math.pi / 5, (1, 0.45)[i % 2]) for i in range(10))
                ],
                0.07,
                'gold',
                0.012,
            )
    tuft(-0.35, -0.35)
    tuft(0.5, 0.2)
    tuft(0.12, -0.2, 0.8)
    flower(-0.15, -0.35, 0, 0.15, 'pink', size=0.04)


def ad_theater():
    """The open-air picture house."""
    ground(3.85, 3.85, 'path')
    with place(-0.1, 1.1, 0):
        box(0, 0, 0, 3.0, 0.7, 0.35, 'wood', 0.03)
        box(0, 0.1, 0.3, 2.7, 0.3, 1.75, 'purple*0.8', 0.04)
        box(0, -0.08, 0.55, 2.1, 0.05, 1.25, 'white', 0.02)
        for s in (-1, 1):
            [
                tube(
                    [(s * (1.0 + 0.09 * i), -0.16, 0.35), (s * (1.0 + 0.09 * i), -0.16, 1.95)],
                    0.065,
                    'red',
                    10,
                    tint=0.85 + 0.12 * (i % 2),
                )
                for i in range(5)
            ]
        for i in range(15):
            ball(-1.3 + i * 0.186, -0.16, 1.92 - 0.1 * abs(math.sin(i * 0.68)), 0.13, 'red', 0.9, 12)
        box(0, -0.05, 2.0, 2.95, 0.42, 0.18, 'gold', 0.04)
        [ball(-1.35 + i * 0.3, -0.28, 2.09, 0.05, 'lamp', sides=12) for i in range(10)]
        with place(0, -0.1, 2.45, tilt=math.pi / 2):
            slab(
                [
                    (0.36 * r * math.cos(a), 0.36 * r * math.sin(a))
                    for a, r in ((math.pi / 2 + i * math.pi / 5, (1, 0.45)[i % 2]) for i in range(10))
                ],
                0.12,
                'gold',
                0.02,
            )
        with place(0, -0.13, 1.18, tilt=math.pi / 2):
            post(0, 0, 0, 0.36, 0.03, 'sky', sides=30)
            slab([(-0.12, -0.19), (0.22, 0), (-0.12, 0.19)], 0.05, 'white', 0.01)
    for row in range(2):
        for i in range(4):
            _seat(-1.05 + i * 0.68 + row * 0.0, -0.25 - row * 0.75)
    with place(1.45, -1.2, 0):
        box(0, 0, 0, 0.4, 0.4, 0.5, 'red', 0.03)
        box(0, 0, 0.5, 0.42, 0.42, 0.05, 'gold', 0.015)
        [box(a, b, 0.54, 0.035, 0.035, 0.4, 'gold', 0.01) for a in (-0.17, 0.17) for b in (-0.17, 0.17)]
        [
            ball(
                random.uniform(-0.13, 0.13),
                random.uniform(-0.13, 0.13),
                0.58 + random.uniform(0, 0.16),
                0.045,
                'pale straw',
                sides=8,
            )
            for _ in range(40)
        ]
        hip(0, 0, 0.93, 0.4, 0.4, 0.2, 'red', rows=2, over=0.07, tile=0.15)
    lantern(-1.7, -1.5, 0, 0.9)


def star():
    """The theatre's singer."""
    person('star', 0.55, 0.62, 0.36, math.pi / 4, 1.2, wave=True)
    tube([(0.35, 0.45, 0.35), (0.35, 0.45, 0.95)], 0.015, 'iron', 8)
    ball(0.35, 0.45, 0.99, 0.05, 'silver')
    post(0.35, 0.45, 0.35, 0.09, 0.02, 'iron')


moving('ad_theater', 4, 4, 3.4, ad_theater, singer=(star, (0.55, 0.62, 0.36)))


def _seat(x, y):
    with place(x, y, 0, math.pi):
        box(0, 0, 0.16, 0.42, 0.36, 0.1, 'red', 0.04)
        box(0, 0.17, 0.2, 0.42, 0.09, 0.38, 'red', 0.04)
        [box(s * 0.22, 0, 0, 0.05, 0.34, 0.33, 'wood', 0.015) for s in (-1, 1)]


def guest_house():
    ground(2.85, 2.85, 'path')
    logs(-0.1, 0.45, 0.1, 1.9, 1.35, 0.95, 'plank', 0.19)
    masonry(-0.1, 0.45, 0, 2.1, 1.55, 0.12, 'stone', 0.12)
    gable(-0.1, 0.45, 1.07, 1.9, 1.35, 0.9, 'plank', 'green', rows=7, trim='white', over=0.2)
    chimney(-0.55, 0.75, 1.45, 0.8, 0.3, 'stone')
    window(-0.6, -0.32, 0.42, 0.4, 0.4, shutters='red', flowers=True)
    door(0.3, -0.32, 0.12, 0.42, 0.78, colour='red', arched=False)
    window(0.98, 0.45, 0.42, 0.42, 0.42, RIGHT, shutters='red', flowers=True)
    window(0.88, 0.45, 1.3, 0.3, 0.32, RIGHT)
    box(-0.1, -0.62, 0, 2.1, 0.5, 0.14, 'plank', 0.02)
    [post(x, -0.82, 0.14, 0.045, 0.85, 'white') for x in (-1.08, 0.88)]
    a, b, c, d = (-1.3, -1.0, 0.95), (1.1, -1.0, 0.95), (1.1, -0.35, 1.2), (-1.3, -0.35, 1.2)
    underlay(a, b, c, d, 'green')
    shingles(a, b, d, c, 'green', 3, 0.2)
    with place(1.12, -0.75, 0):
        post(0, 0, 0, 0.035, 0.75, 'wood')
        sign(0, -0.03, 0.45, 0.5, 0.26, 'cream')
        [ball(0.1 * i, -0.1, 0.58, 0.03, 'gold', sides=10) for i in (-1, 0, 1)]
    for x, c in ((-1.2, 'pink'), (-0.85, 'yellow'), (-0.45, 'white')):
        bush(x, -1.15, 0.2, 'young', 0, c, 8, 0.06)


def chair():
    """Grandpa's rocking chair on the lawn."""
    with place(0.45, -1.08, 0, 0.35):
        for s in (-0.13, 0.13):
            tube(smooth([(s, -0.28, 0.09), (s, -0.1, 0.025), (s, 0.12, 0.025), (s, 0.3, 0.1)]), 0.02, 'wood', 8)
            [tube([(s, y, 0.04), (s, y, 0.23)], 0.018, 'wood', 8) for y in (-0.13, 0.13)]
            tube([(s, 0.13, 0.2), (s, 0.24, 0.66)], 0.02, 'wood', 8)
        box(0, 0, 0.22, 0.34, 0.32, 0.05, 'red', 0.02)
        [box((i - 2) * 0.06, 0.19, 0.25, 0.04, 0.02, 0.36, 'plank', 0.01, tilt=-0.24) for i in range(5)]


def napper():
    chair()
    with place(0.45, -1.08, 0.08, 0.35):
        person('grandpa', 0, 0.03, 0.04, 0, 1.0, seated=True)


moving('guest_house', 3, 3, 2.8, guest_house, chair=(chair, (0.45, -1.08, 0)))
model(3, 3, 2.8, 'guest_house.guest', shadow=False, pivot=(0.45, -1.08, 0))(napper)
