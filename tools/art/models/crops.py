"""The field and what grows on it, one cell each."""

from camera import model
from parts import *
from parts import pumpkin as pumpkin_fruit

ROWS = [-0.33 + row * 0.22 for row in range(4)]


def bed(soil='soil'):
    """Dug earth in four lumpy ridges."""
    box(0, 0, -0.02, 0.97, 0.97, 0.06, soil + '*0.55', 0.03, tint=1)
    for y in ROWS:
        for i in range(17):
            ball(
                -0.43 + i * 0.054,
                y + random.uniform(-0.014, 0.014),
                0.03,
                random.uniform(0.055, 0.072),
                soil,
                0.95,
                10,
                tint=random.uniform(0.92, 1.14),
            )
    for x, y, _ in scatter(30, 0.88, 0.88):
        ball(x, y, 0.055, random.uniform(0.012, 0.026), soil, sides=6, tint=random.uniform(0.8, 1.4))


@model(1, 1, 0.4, room=0.5)
def field():
    bed()


@model(1, 1, 0.4, room=0.5)
def field__sown():
    bed('wet soil')
    for y in ROWS:
        for i in range(7):
            blades([(-0.36 + i * 0.12, y, 0.09)] * 3, 0.07, 'lime', 0.03, 1.2)


def crop(name, height):
    """Declares the three growth pictures of a crop; its function draws one stage."""

    def keep(build):
        for stage in (1, 2, 3):

            def grown(stage=stage):
                bed()
                build(stage)

            model(1, 1, height, f'field.{name}{stage}', room=0.6)(grown)
        return build

    return keep


@crop('wheat', 0.9)
def wheat(stage):
    height, colour = ((0.2, 'lime'), (0.4, 'young'), (0.52, 'straw'))[stage - 1]
    for y in ROWS:
        places = [(-0.42 + i * 0.035 + random.uniform(-0.012, 0.012), y + random.uniform(-0.045, 0.045), 0.07) for i in range(25)]
        blades(places, height * 0.85, colour, 0.03, 0.3)
        if stage == 1:
            continue
        for x, at, z in places[:: 1 if stage == 3 else 2]:
            tall = height * random.uniform(0.86, 1.1)
            lean = random.uniform(-0.05, 0.07)
            tube([(x, at, z), (x + lean * 0.3, at, z + tall * 0.6), (x + lean, at, z + tall)], 0.008, colour, 5)
            ear = random.choice(('straw*1.12', 'straw*1.12', 'pale straw*0.95')) if stage == 3 else 'lime'
            ball(x + lean * 1.15, at, z + tall + 0.05, 0.027, ear, 2.9, 8, tint=random.uniform(0.85, 1.1))
            if stage == 3:
                blades([(x + lean * 1.2, at, z + tall + 0.08)] * 3, 0.1, ear, 0.008, 0.6)


def sprouts(gap, height, colour='young', width=0.05, leaves_each=4):
    for y in ROWS:
        blades([(x, y, 0.08) for x in np.arange(-0.38, 0.4, gap) for _ in range(leaves_each)], height, colour, width, 1.1)


def plants(gap, offset=0.0, rows=ROWS):
    """Returns the places of larger plants, row by row."""
    return [
        (x + random.uniform(-0.015, 0.015), y + random.uniform(-0.015, 0.015))
        for y in rows
        for x in np.arange(-0.36 + offset, 0.38, gap)
    ]


def leafy(x, y, size, height, colour='leaf', leaf=0.055):
    foliage(
        [
            (x, y, 0.07 + height * 0.6, size),
            (x + size * 0.5, y - size * 0.3, 0.07 + height * 0.4, size * 0.75),
            (x - size * 0.5, y - size * 0.2, 0.07 + height * 0.42, size * 0.75),
        ],
        colour,
        leaf,
        0.9,
        ground=0.06,
    )


@crop('corn', 1.3)
def corn(stage):
    if stage == 1:
        return sprouts(0.12, 0.2)
    tall = (0, 0, 0.5, 0.86)[stage]
    for x, y in plants(0.145, rows=ROWS):
        top = tall * random.uniform(0.9, 1.08)
        tube([(x, y, 0.05), (x, y, top)], [0.02, 0.012], 'young', 7)
        blades([(x, y, 0.07 + top * t) for t in (0.1, 0.25, 0.4, 0.55, 0.7) for _ in range(2)], top * 0.42, 'young', 0.06, 1.5)
        if stage == 3:
            blades([(x, y, top)] * 7, 0.15, 'pale straw', 0.016, 0.9)
            around = random.uniform(-1.9, 0.3)
            with place(x + 0.035 * math.cos(around), y + 0.035 * math.sin(around), top * 0.62, around, pitch=0.3):
                ball(0, 0, 0, 0.042, 'yellow', 2.3, 10)
                blades([(0, 0, -0.08)] * 4, 0.14, 'lime', 0.045, 0.3)


@crop('carrot', 0.7)
def carrot(stage):
    if stage == 1:
        return sprouts(0.11, 0.1, 'young', 0.028, 3)
    for x, y in plants(0.125):
        blades(
            [(x, y, 0.08)] * (9 if stage == 2 else 13),
            0.2 if stage == 2 else 0.3,
            'young' if stage == 2 else 'leaf',
            0.035,
            0.75,
            0.25,
        )
        if stage == 3:
            lathe(x, y, 0.03, [(0, 0), (0.045, 0), (0.05, 0.07), (0.025, 0.1), (0, 0.1)], 'orange', 0.02, 12)


@crop('soy', 0.7)
def soy(stage):
    if stage == 1:
        return sprouts(0.13, 0.1, 'young', 0.06)
    for x, y in plants(0.18, 0.03):
        leafy(x, y, 0.085 if stage == 2 else 0.1, 0.16 if stage == 2 else 0.27, 'young')
        if stage == 3:
            for i in range(6):
                around = -math.pi / 4 + random.uniform(-1.4, 1.4)
                ball(
                    x + 0.11 * math.cos(around),
                    y + 0.11 * math.sin(around),
                    0.12 + 0.045 * i,
                    0.02,
                    'pale straw',
                    2.4,
                    8,
                    tilt=random.uniform(-0.4, 0.4),
                )


@crop('sugarcane', 1.5)
def sugarcane(stage):
    if stage == 1:
        return sprouts(0.14, 0.22, 'young', 0.045, 5)
    tall = (0, 0, 0.5, 0.95)[stage]
    for x, y in plants(0.12):
        top = tall * random.uniform(0.85, 1.1)
        lean = random.uniform(-0.05, 0.05)
        joints = max(3, round(top / 0.13))
        for i in range(joints):
            tube(
                [(x + lean * (i + t) / joints, y, 0.05 + top * (i + t) / joints) for t in (0.03, 0.1, 0.5, 0.9, 0.97)],
                [0.027, 0.021, 0.02, 0.021, 0.027],
                'lime' if stage == 2 else 'cane' if i < joints * 0.55 else 'lime',
                8,
            )
        blades([(x + lean, y, top)] * 7, 0.34 if stage == 3 else 0.26, 'young', 0.045, 1.1)


@crop('cotton', 0.8)
def cotton(stage):
    if stage == 1:
        return sprouts(0.14, 0.1, 'leaf', 0.06)
    for x, y in plants(0.19, 0.03):
        leafy(x, y, 0.085 if stage == 2 else 0.1, 0.18 if stage == 2 else 0.32, 'leaf')
        if stage == 2:
            studs(x, y, 0.16, 0.11, 0.02, 'yellow', 4, sides=8)
        else:
            for i in range(9):
                around, up = -math.pi / 4 + random.uniform(-1.7, 1.7), random.uniform(-0.3, 1.3)
                px, py, pz = (
                    x + 0.115 * math.cos(around) * math.cos(up),
                    y + 0.115 * math.sin(around) * math.cos(up),
                    0.26 + 0.14 * math.sin(up),
                )
                for _ in range(3):
                    ball(
                        px + random.uniform(-0.014, 0.014),
                        py + random.uniform(-0.014, 0.014),
                        pz + random.uniform(-0.012, 0.012),
                        0.028,
                        'white',
                        0.9,
                        8,
                    )


@crop('pumpkin', 0.6)
def pumpkin(stage):
    if stage == 1:
        return sprouts(0.22, 0.1, 'young', 0.08, 4)
    if stage == 3:
        for i, (x, y) in enumerate(
            ((-0.25, 0.22), (0.1, 0.27), (0.33, 0.08), (-0.05, -0.03), (-0.33, -0.12), (0.2, -0.24), (-0.12, -0.32))
        ):
            pumpkin_fruit(x, y, 0.04, random.uniform(0.105, 0.135))
    for x, y in plants(0.2, 0.02):
        _pumpkin_leaves(x, y, 5 if stage == 2 else 3)
    if stage == 2:
        for x, y, _ in scatter(7, 0.7, 0.7):
            ball(x, y, 0.2, 0.04, 'yellow', 0.7, 8)


def _pumpkin_leaves(x, y, n):
    points = np.array(scatter(n, 0.16, 0.16, 0.13, x, y)) + np.random.default_rng(random.randrange(9999)).uniform(
        0, 0.06, (n, 3)
    ) * (0, 0, 1)
    outs = np.tile((0.2, -0.3, 0.9), (n, 1))
    leaves(points, outs, 0.13, 'leaf', np.random.default_rng(n).uniform(0.9, 1.35, (n, 1)) * np.ones(3), 0.2)


@crop('strawberry', 0.6)
def strawberry(stage):
    if stage == 1:
        return sprouts(0.14, 0.08, 'young', 0.06)
    for x, y in plants(0.16, 0.02):
        leafy(x, y, 0.08, 0.1, 'young', 0.06)
        if stage == 2:
            studs(x, y, 0.13, 0.09, 0.02, 'white', 5, 0.7, 0.1, 8)
        else:
            for i in range(5):
                around = -math.pi / 4 + (i - 2) * 0.62
                px, py = x + 0.1 * math.cos(around), y + 0.1 * math.sin(around)
                ball(px, py, 0.12 + 0.03 * (i % 2), 0.034, 'apple', 1.25, 10)
                ball(px, py, 0.16 + 0.03 * (i % 2), 0.018, 'lime', 0.5, 6)


@crop('tomato', 1.0)
def tomato(stage):
    if stage == 1:
        return sprouts(0.16, 0.12, 'young', 0.05)
    tall = (0, 0, 0.34, 0.56)[stage]
    for x, y in plants(0.24, 0.03):
        post(x, y, 0.04, 0.014, tall + 0.14, 'plank', sides=8)
        foliage([(x, y, 0.12 + tall * t, 0.085 + 0.02 * (t < 0.5)) for t in (0.1, 0.45, 0.8)], 'leaf', 0.06, 0.8)
        if stage == 2:
            studs(x, y, 0.12 + tall * 0.5, 0.1, 0.018, 'yellow', 5, 1.5, sides=8)
        else:
            for i in range(8):
                around = -math.pi / 4 + random.uniform(-1.3, 1.3)
                ball(
                    x + 0.105 * math.cos(around),
                    y + 0.105 * math.sin(around),
                    0.13 + tall * i / 9,
                    0.043,
                    'apple' if i % 5 else 'orange',
                    0.9,
                    12,
                )


@crop('lavender', 0.8)
def lavender(stage):
    if stage == 1:
        return sprouts(0.11, 0.1, 'leaf', 0.022, 5)
    tall = (0, 0, 0.17, 0.27)[stage]
    for x, y in plants(0.145, 0.02):
        blades([(x, y, 0.07)] * 14, tall, 'leaf', 0.024, 0.7)
        for i in range(4 if stage == 2 else 8):
            around, lean = i * 2.4, 0.03 + 0.05 * (i % 3) / 2
            top = tall * random.uniform(0.85, 1.15)
            px, py = x + lean * math.cos(around), y + lean * math.sin(around)
            tube([(x, y, 0.07), (px, py, 0.07 + top)], 0.006, 'young', 5)
            ball(
                px,
                py,
                0.1 + top,
                0.018 if stage == 2 else 0.026,
                'lime' if stage == 2 else 'purple*1.6',
                2.4,
                8,
                tint=random.uniform(0.85, 1.25),
            )
