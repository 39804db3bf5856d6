"""The farm's own buildings."""

from camera import model, moving, same
from parts import *
import people


@model(5, 5, 4.2)
def main_house():
    ground(4.7, 4.6, 'path')
    masonry(0, 0.25, 0, 3.5, 2.7, 0.22, 'stone', 0.11)
    boards(0, 0.25, 0.22, 3.3, 2.5, 1.45, 'cream', 0.16, flat=True)
    for x, y in ((-1.66, -1.01), (1.66, -1.01), (1.66, 1.5)):
        box(x, y, 0.2, 0.12, 0.12, 1.5, 'white', 0.02)
    gable(0, 0.25, 1.67, 3.3, 2.5, 1.35, 'cream', 'tile', rows=9)
    with place(-0.75, -0.75, 0.22):  # the gabled front with its round window
        boards(0, 0, 0, 1.25, 0.9, 1.75, 'cream', 0.16, flat=True)
        gable(0, 0, 1.75, 0.9, 1.25, 0.8, 'cream', 'tile', RIGHT + math.pi, 6, 0.13)
        for x in (-0.6, 0.6):
            box(x, -0.45, 0, 0.1, 0.1, 1.75, 'white', 0.02)
        with place(0, -0.48, 1.95, tilt=math.pi / 2):
            post(0, 0, 0, 0.2, 0.08, 'white')
            post(0, 0, 0.02, 0.14, 0.09, 'lamp')
        window(0, -0.47, 1.05, 0.42, 0.48, shutters='teal', flowers=True)
        window(0, -0.47, 0.18, 0.5, 0.5, shutters='teal')
    with place(0.85, -1.35, 0):  # porch
        box(0, 0, 0, 1.6, 0.8, 0.2, 'plank', 0.03)
        box(0, -0.5, 0, 0.8, 0.25, 0.1, 'plank', 0.03)
        for x in (-0.72, 0.72):
            post(x, -0.32, 0.2, 0.055, 1.0, 'white')
            box(x, -0.32, 0.2, 0.15, 0.15, 0.1, 'white', 0.02)
        _shed_roof(0, 0.02, 1.2, 1.8, 0.95, 0.42, 'teal')
        for side in (-1, 1):
            fence(side * 0.72, -0.34, side * 0.36, -0.34, 'white', 0.5, gap=0.12)
        door(0, 0.37, 0.2, 0.46, 0.85, colour='teal', pane=True)
        ball(0.5, -0.2, 0.36, 0.12, 'tile')
        bush(0.5, -0.2, 0.17, 'young', 0.42, 'pink', 8, 0.05)
    for y in (-0.35, 0.85):
        window(1.66, y, 0.75, 0.42, 0.55, RIGHT, shutters='teal', flowers=True)
    window(1.66, 0.25, 2.0, 0.42, 0.45, RIGHT, shutters='teal')
    chimney(0.9, 0.75, 2.2, 1.05, 0.36)
    for x in (-1.75, -1.35, -0.2):
        bush(x, -1.6 if x < -0.3 else -1.45, 0.26, 'leaf', 0, 'pink' if x > -1.5 else 'white')
    for y in (-0.6, 0.2, 1.0):
        bush(2.0, y, 0.24, 'young', 0, 'yellow')
    for i in range(5):
        box(
            0.85 + random.uniform(-0.04, 0.04),
            -1.98 - i * 0.1 + 0.05,
            0.01,
            0.5,
            0.09,
            0.04,
            'pale stone',
            0.02,
            tint=random.uniform(0.9, 1.1),
        )


def _shed_roof(x, y, z, width, depth, height, colour, rows=4):
    """A lean-to that falls towards the lower left."""
    with place(x, y, z):
        a, b, c, d = (
            (-width / 2, -depth / 2, 0),
            (width / 2, -depth / 2, 0),
            (width / 2, depth / 2, height),
            (-width / 2, depth / 2, height),
        )
        shingles(a, b, d, c, colour, rows, 0.2)
        box(0, -depth / 2 + 0.08, -0.08, width - 0.1, 0.07, 0.09, 'white', 0.015)
        with place(width / 2 - 0.06, 0, 0, RIGHT, math.pi / 2):
            slab([(-depth / 2, -0.02), (depth / 2, -0.02), (depth / 2, height)], 0.05, 'white', 0.01)


@model(4, 4, 3.4)
def barn():
    ground(3.85, 3.7, 'path')
    masonry(0, 0.15, 0, 3.35, 2.5, 0.2, 'stone', 0.1)
    boards(0, 0.15, 0.2, 3.2, 2.35, 1.25, 'red', 0.17)
    for x, y in ((-1.6, -1.03), (1.6, -1.03), (1.6, 1.33)):
        box(x, y, 0.2, 0.13, 0.13, 1.28, 'white', 0.02)
    with place(0, 0.15, 1.45):
        _barn_roof(3.2, 2.35, 1.35, 'slate')
    for x in (-1.05, 0, 1.05):
        window(x, -1.05, 0.68, 0.4, 0.42)
    gate(1.63, 0.15, 0.2, 1.15, 1.08, RIGHT)
    window(1.63, 0.15, 1.68, 0.42, 0.4, RIGHT, pane='straw', bars=False)
    box(1.78, 0.15, 2.42, 0.42, 0.09, 0.09, 'wood', 0.02)
    tube([(1.94, 0.15, 2.45), (1.94, 0.15, 2.05)], 0.012, 'cream')
    bale(1.94, 0.15, 1.86, RIGHT, 0.6)
    with place(0, 0.15, 2.78):
        box(0, 0, 0, 0.42, 0.42, 0.32, 'white')
        box(0, -0.2, 0.08, 0.24, 0.05, 0.17, 'dark', 0.01)
        box(0.2, 0, 0.08, 0.05, 0.24, 0.17, 'dark', 0.01)
        hip(0, 0, 0.32, 0.42, 0.42, 0.28, 'slate', rows=3, over=0.08)
        tube([(0, 0, 0.55), (0, 0, 0.95)], 0.015, 'iron')
        _rooster(0, 0, 0.92)
    for x, y, z, turn in ((-0.35, -1.42, 0, 0.05), (0.2, -1.4, 0, -0.06), (-0.08, -1.4, 0.27, 0.1)):
        bale(x, y, z, turn)
    barrel(1.25, -1.35, 0, 0.17)
    sack(1.72, -0.85, 0, 0.17)
    sack(1.75, -1.2, 0, 0.15, filling='apple')
    for x, y in ((-1.75, -1.5), (1.8, 1.4), (-1.3, -1.6), (1.85, -1.75)):
        tuft(x, y)


def _barn_roof(width, depth, height, colour, wall='red'):
    """A barn's roof with a bend in each slope: steep below, flatter above."""
    w, d = width / 2, depth / 2
    line = [(-d, 0), (d, 0), (d * 0.66, height * 0.62), (0, height), (-d * 0.66, height * 0.62)]
    for x in (-w, w - 0.03):
        with place(x, 0, 0, RIGHT, math.pi / 2):
            slab(line, 0.05, wall, 0.01)
    n = 13
    size = depth / n
    for i in range(n):
        at = -d + (i + 0.5) * size
        out = (abs(at) + size / 2) / d
        tall = height * ((1 - out) / 0.34 * 0.62 if out > 0.66 else 0.62 + (0.66 - out) / 0.66 * 0.38)
        if tall > 0.05:
            box(w + 0.01, at, 0, 0.05, size * 0.96, tall, wall, 0.012, tint=random.uniform(0.92, 1.07))
    over = 0.16
    bend = [(d + 0.1, -0.16), (d * 0.66 + 0.02, height * 0.62), (0, height + 0.01)]
    for side in (-1, 1):
        for (y0, z0), (y1, z1) in zip(bend, bend[1:]):
            ends, tops = ((-w - over, side * y0, z0), (w + over, side * y0, z0)), (
                (-w - over, side * y1, z1),
                (w + over, side * y1, z1),
            )
            if side > 0:
                ends, tops = ends[::-1], tops[::-1]
            underlay(*ends, *tops[::-1], colour)
            shingles(*ends, *tops, colour, 4, 0.24)
            for end in (-1, 1):
                box(
                    end * (w + over),
                    side * (y0 + y1) / 2,
                    (z0 + z1) / 2 - 0.08,
                    0.05,
                    math.hypot(y1 - y0, z1 - z0) + 0.05,
                    0.12,
                    'white',
                    0.015,
                    tilt=-side * math.atan2(z1 - z0, y0 - y1),
                )
    box(0, 0, height + 0.03, width + 2 * over, 0.14, 0.09, colour + '*0.9', 0.03)


def _rooster(x, y, z):
    with place(x, y, z, turn=math.pi / 4, tilt=math.pi / 2, size=0.36):
        slab(
            [
                (-0.5, 0.1),
                (-0.2, -0.15),
                (0.2, -0.15),
                (0.4, 0.15),
                (0.42, 0.4),
                (0.6, 0.42),
                (0.45, 0.55),
                (0.3, 0.62),
                (0.2, 0.3),
                (-0.1, 0.2),
                (-0.35, 0.5),
                (-0.6, 0.5),
            ],
            0.08,
            'gold',
            0.02,
        )


@model(3, 3, 4.3)
def silo():
    ground(2.8, 2.8, 'path')
    masonry(0, 0.1, 0, 2.0, 2.0, 0.16, 'stone', 0.16)
    n = 22
    for i in range(n):  # staves
        around = i * 2 * math.pi / n
        with place(0, 0.1, 0.16, around):
            box(0.86, 0, 0, 0.08, 0.245, 2.35, 'cream', 0.02, tint=random.uniform(0.88, 1.06))
    post(0, 0.1, 0.16, 0.85, 2.3, 'cream', sides=32)
    for z in (0.35, 0.95, 1.55, 2.15):
        lathe(0, 0.1, z, [(0.86, 0), (0.925, 0), (0.925, 0.08), (0.86, 0.08)], 'red', 0.02, 40)
    cone_roof(0, 0.1, 2.48, 1.08, 0.95, 'red', 7)
    with place(0.85 * math.cos(-0.35), 0.1 + 0.85 * math.sin(-0.35), 0, -0.35 + RIGHT):  # ladder
        for side in (-1, 1):
            box(side * 0.15, -0.12, 0.1, 0.05, 0.05, 2.3, 'wood', 0.015)
        for i in range(11):
            box(0, -0.12, 0.25 + i * 0.2, 0.3, 0.04, 0.04, 'plank', 0.01)
    with place(0.9 * math.cos(-1.35), 0.1 + 0.9 * math.sin(-1.35), 0.16, -1.35 + RIGHT):
        door(0, 0.03, 0, 0.5, 0.62, arched=True)
        window(0, 0.02, 1.35, 0.3, 0.3, pane='straw', bars=False)
        box(0, -0.14, 1.1, 0.34, 0.3, 0.05, 'wood', 0.015, tilt=0.7)
    lathe(-0.25, -1.05, 0, [(0, 0), (0.42, 0), (0.3, 0.13), (0.1, 0.24), (0, 0.26)], 'straw', 0.05)
    blades(scatter(60, 0.5, 0.4, 0.05, -0.25, -1.05), 0.1, 'pale straw', 0.02, 1.5)
    sack(0.95, -1.05, 0, 0.2)
    sack(1.15, -0.7, 0, 0.18)
    sack(0.62, -1.2, 0, 0.16, filling=None)
    tuft(-1.2, -1.2)
    tuft(1.25, 0.9)


# ---- yards: the animals are pictures of their own ---------------------------------------------


def yard(size, colour='white'):
    half = size / 2 - 0.1
    ground(size - 0.08, size - 0.08, 'grass', 0.04, 0.02)
    fence(-half, half, half, half, colour, joined=True)
    fence(-half, -half, -half, half, colour, joined=True)
    for _ in range(size * size):
        tuft(random.uniform(-half, half) * 0.85, random.uniform(-half, half) * 0.85, 0.55, 'grass', 8)
    return half


@model(3, 3, 2.2)
def hen_house():
    """Objects on the lawn leave room for the hens, which walk in front of the house and beside the stairs."""
    half = yard(3)
    with place(-0.6, 0.68, 0):
        for x in (-0.55, 0.55):
            for y in (-0.45, 0.45):
                post(x, y, 0, 0.06, 0.4, 'wood')
        box(0, 0, 0.36, 1.36, 1.16, 0.07, 'plank')
        boards(0, 0, 0.42, 1.25, 1.05, 0.62, 'blue', 0.16)
        for x, y in ((-0.62, -0.52), (0.62, -0.52), (0.62, 0.52)):
            box(x, y, 0.42, 0.08, 0.08, 0.62, 'white', 0.02)
        gable(0, 0, 1.04, 1.25, 1.05, 0.58, 'blue', 'tile', rows=6, over=0.14, tile=0.17)
        door(0.64, 0, 0.45, 0.3, 0.46, RIGHT, 'dark', arched=True)
        window(-0.02, -0.54, 0.62, 0.34, 0.28, flowers=True)
        with place(0.64, 0, 1.28, RIGHT, math.pi / 2):
            post(0, 0, 0, 0.1, 0.05, 'white')
            post(0, 0, 0.02, 0.07, 0.05, 'dark')
        with place(1.0, 0, 0.22, pitch=0.52):
            box(0, 0, 0, 0.86, 0.28, 0.04, 'plank', 0.01)
            [box(-0.34 + i * 0.14, 0, 0.04, 0.03, 0.26, 0.025, 'wood', 0.005) for i in range(6)]
    box(-0.8, -1.14, 0.03, 0.8, 0.28, 0.13, 'plank')
    box(-0.8, -1.14, 0.1, 0.7, 0.2, 0.08, 'straw', 0.03)
    lathe(-1.08, -0.42, 0.03, [(0, 0), (0.17, 0), (0.2, 0.09), (0.16, 0.09), (0.14, 0.05), (0, 0.05)], 'sky')
    post(-1.08, -0.42, 0.08, 0.15, 0.02, 'water')
    for x, y in ((0.86, 1.16), (1.18, 1.0)):
        _nest(x, y)
    hen_house__fence()


@model(3, 3, 2.2, shadow=False)
def hen_house__fence():
    """The fence as a picture of its own, which is drawn in front of the hens."""
    half = 1.4
    fence(-half, -half, half, -half)
    fence(half, -half, half, half - 0.85, joined=True)
    fence(half, half - 0.25, half, half)


def _nest(x, y):
    lathe(x, y, 0.02, [(0, 0), (0.15, 0), (0.18, 0.08), (0.12, 0.1), (0.09, 0.05), (0, 0.05)], 'straw', 0.03)
    for i in range(3):
        ball(x + 0.05 * math.cos(i * 2.1), y + 0.05 * math.sin(i * 2.1), 0.1, 0.045, 'white', 1.2, 10)


@model(4, 4, 2.8)
def cow_house():
    half = yard(4)
    with place(-0.5, 1.0, 0):
        masonry(0, 0, 0, 2.5, 1.5, 0.2, 'stone', 0.1)
        boards(0, 0, 0.2, 2.4, 1.4, 0.85, 'red', 0.17)
        for x, y in ((-1.2, -0.7), (1.2, -0.7), (1.2, 0.7)):
            box(x, y, 0.2, 0.1, 0.1, 0.87, 'white', 0.02)
        gable(0, 0, 1.05, 2.4, 1.4, 0.8, 'red', 'plank*0.8', rows=7)
        gate(1.22, 0, 0.1, 0.75, 0.85, RIGHT)
        for x in (-0.75, 0.05, 0.85):
            window(x, -0.72, 0.55, 0.36, 0.3)
        with place(1.25, 0, 1.3, RIGHT):
            _cow_sign()
    with place(-1.6, -1.1, 0.02, RIGHT):  # trough
        for x in (-0.45, 0.45):
            box(x, 0, 0, 0.08, 0.36, 0.16, 'wood')
        box(0, 0, 0.1, 1.15, 0.36, 0.18, 'plank')
        box(0, 0, 0.24, 1.03, 0.25, 0.06, 'water', 0.01)
    bale(-1.55, -0.1, 0, 0.1)
    for x, y in ((1.15, 1.62), (1.4, 1.45)):
        milk_can(x, y)
    cow_house__fence()


@model(4, 4, 2.8, shadow=False)
def cow_house__fence():
    """The fence as a picture of its own, which is drawn in front of the cows."""
    half = 1.9
    fence(-half, -half, half, -half, height=0.46)
    fence(half, -half, half, half - 1.1, height=0.46, joined=True)
    fence(half, half - 0.3, half, half, height=0.46)


def _cow_sign():
    post(0, 0, 0, 0.2, 0.05, 'white', tilt=math.pi / 2)
    ball(0, -0.07, 0, 0.11, 'white', 1.1, stretch=0.9)
    ball(0, -0.14, -0.05, 0.075, 'pink', 0.75)
    for side in (-1, 1):
        ball(side * 0.13, -0.06, 0.04, 0.05, 'black', 0.6)
        ball(side * 0.04, -0.17, 0.04, 0.018, 'black', sides=8)


def milk_can(x, y, z=0, size=1.0):
    with place(x, y, z, size=size):
        lathe(
            0,
            0,
            0,
            [(0, 0), (0.1, 0), (0.11, 0.22), (0.06, 0.3), (0.06, 0.35), (0.08, 0.36), (0.08, 0.4), (0, 0.4)],
            'silver',
            0.02,
        )
        tube([(0.11, 0, 0.17), (0.15, 0, 0.22), (0.11, 0, 0.28)], 0.012, 'metal', 6)


@model(4, 4, 2.7)
def sheep_house():
    half = yard(4, 'plank')
    with place(-0.5, 1.0, 0):
        masonry(0, 0, 0, 2.2, 1.5, 0.75, 'pale stone', 0.15)
        timbers(0, 0, 0.75, 2.15, 1.45, 0.3, 'white')
        gable(0, 0, 1.05, 2.15, 1.45, 0.85, 'white', 'green', rows=7, trim='wood')
        door(1.1, 0, 0.02, 0.6, 0.85, RIGHT, 'wood', 'plank', arched=True)
        window(1.08, 0, 1.28, 0.28, 0.28, RIGHT, 'wood')
        for x in (-0.6, 0.4):
            window(x, -0.75, 0.35, 0.36, 0.34, frame='wood', flowers=True)
    for x, y in ((1.12, 1.64), (1.45, 1.52)):
        basket(x, y, 0, 0.17, 'white')
    with place(-1.6, -0.75, 0.02, RIGHT):  # hay rack
        for x in (-0.5, 0.5):
            tube([(x, -0.2, 0), (x, 0.14, 0.42)], 0.03, 'wood')
            tube([(x, 0.2, 0), (x, -0.14, 0.42)], 0.03, 'wood')
        box(0, 0, 0.17, 1.05, 0.2, 0.2, 'straw', 0.06)
        blades(scatter(90, 1.0, 0.24, 0.32), 0.1, 'pale straw', 0.018, 1.4)
        for i in range(9):
            tube([(-0.48 + i * 0.12, -0.05, 0.12), (-0.48 + i * 0.12, -0.17, 0.42)], 0.013, 'plank', 6)
    sheep_house__fence()


@model(4, 4, 2.7, shadow=False)
def sheep_house__fence():
    """The fence as a picture of its own, which is drawn in front of the sheep."""
    half = 1.9
    fence(-half, -half, half, -half, 'plank', 0.46)
    fence(half, -half, half, half - 1.1, 'plank', 0.46, joined=True)
    fence(half, half - 0.3, half, half, 'plank', 0.46)


def basket(x, y, z=0, size=0.17, goods=None):
    for i in range(5):
        lathe(
            x,
            y,
            z + i * size * 0.22,
            [(size * (0.72 + 0.06 * i), 0), (size * (0.78 + 0.06 * i), size * 0.1), (size * (0.74 + 0.06 * i), size * 0.2)],
            'plank',
            0.02,
            tint=(1.05, 0.85)[i % 2],
        )
    post(x, y, z, size * 0.75, size * 0.8, 'dark')
    if goods:
        for i in range(7):
            around = i * 2.4
            ball(
                x + math.cos(around) * size * 0.45 * (i > 0),
                y + math.sin(around) * size * 0.45 * (i > 0),
                z + size * (1.05 + 0.3 * (i == 0)),
                size * 0.42,
                goods,
                0.9,
                12,
            )


def hive(stage):
    """Three storeys of a white hive under a blue roof; honey shows as it fills."""
    for x in (-0.2, 0.2):
        for y in (-0.16, 0.16):
            box(x, y, 0, 0.07, 0.07, 0.16, 'wood', 0.01)
    for i, colour in enumerate(('yellow', 'white', 'yellow')):
        box(0, 0, 0.14 + i * 0.22, 0.58, 0.5, 0.215, colour, 0.025)
        box(0, -0.26, 0.23 + i * 0.22, 0.16, 0.03, 0.04, 'wood', 0.01)
        box(0.3, 0, 0.23 + i * 0.22, 0.03, 0.16, 0.04, 'wood', 0.01)
    box(0, -0.3, 0.13, 0.42, 0.12, 0.03, 'plank', 0.01)
    box(0, -0.252, 0.155, 0.28, 0.02, 0.04, 'night', 0.01)
    hip(0, 0, 0.82, 0.56, 0.48, 0.2, 'blue', rows=3, over=0.07, tile=0.14)
    tuft(0.36, -0.3, 0.8)
    tuft(-0.38, 0.1, 0.8)
    for k in range(stage - 1):  # drops run down, jars stand ready
        for x, drop in ((-0.2, 0.14), (-0.08, 0.22), (0.1, 0.16), (0.2, 0.1)):
            ball(x, -0.26, 0.8 - k * 0.2 - drop / 2, 0.035, 'honey', 1 + drop * 9, 10)
        for y, drop in ((-0.15, 0.12), (0.0, 0.2), (0.14, 0.13)):
            ball(0.3, y, 0.8 - k * 0.2 - drop / 2, 0.035, 'honey', 1 + drop * 9, 10)
        honey_jar((0.38, 0.2)[k], (-0.06, -0.42)[k])


def honey_jar(x, y, z=0, size=1.0):
    with place(x, y, z, size=size):
        lathe(0, 0, 0, [(0, 0), (0.08, 0), (0.09, 0.03), (0.09, 0.13), (0.07, 0.16), (0, 0.16)], 'honey', 0.02)
        lathe(0, 0, 0.16, [(0, 0), (0.08, 0), (0.08, 0.045), (0, 0.045)], 'cream', 0.01)


for _stage in (1, 2, 3):
    model(1, 1, 1.3, f'hive.st{_stage}')(lambda stage=_stage: hive(stage))
same('hive', 'hive.st1')


# ---- building sites: trodden ground, on it the work or the surprise -----------------------------------


def plot(size):
    ground(size - 0.12, size - 0.12, 'path', 0.03)


def surprise(size):
    present(0, 0, 0.02, size * 0.69, 0.35 + 0.32 * size, 'sky', 'red')


def work(size):
    w, tall = size * 0.32, 0.35 + 0.32 * size
    masonry(0, 0, 0, w * 2.1, w * 2.1, 0.12, 'stone', 0.12)
    for x in (-w, 0, w):
        for y in (-w, w):
            box(x, y, 0.1, 0.09, 0.09, tall, 'plank', 0.015)
        box(x, 0, 0.1 + tall, 0.08, w * 2.2, 0.08, 'plank', 0.015)
    for y in (-w, w):
        box(0, y, 0.06 + tall, w * 2.3, 0.09, 0.09, 'plank', 0.015)
    for i in range(max(1, size)):
        box(-w * 0.4, -w - 0.03, 0.14 + i * 0.17, w * 1.15, 0.05, 0.15, 'plank', 0.015, tint=random.uniform(0.85, 1.1))
        box(w + 0.03, w * 0.35, 0.14 + i * 0.17, 0.05, w * 1.25, 0.15, 'plank', 0.015, tint=random.uniform(0.85, 1.1))
    if size == 1:
        return
    box(w * 0.72, -w * 1.42, 0.02, 0.7, 0.14, 0.09, 'plank', 0.015, turn=0.2)
    box(w * 0.7, -w * 1.4, 0.1, 0.7, 0.14, 0.07, 'plank', 0.015, turn=-0.1)
    for i in range(5):
        box(
            -w * 1.1 + (i % 2) * 0.22,
            -w * 1.35 + (i // 4) * 0.03,
            0.02 + (i // 2) * 0.09,
            0.2,
            0.12,
            0.08,
            'brick',
            0.015,
            turn=random.uniform(-0.1, 0.1),
        )
    with place(w * 1.35, w * 0.1, 0, pitch=-0.2):
        for side in (-0.14, 0.14):
            box(0, side, 0, 0.045, 0.045, tall + 0.35, 'wood', 0.01)
        for i in range(int((tall + 0.2) / 0.17)):
            box(0, 0, 0.12 + i * 0.17, 0.035, 0.3, 0.035, 'plank', 0.01)
    for i in range(4):  # a barrier with a lamp in front of the corner
        box(w * 1.3, -w * 1.38 + (i - 1.5) * 0.14, 0.24, 0.05, 0.135, 0.14, ('red', 'white')[i % 2], 0.01)
    for y in (-0.25, 0.25):
        box(w * 1.3, -w * 1.38 + y, 0, 0.07, 0.06, 0.42, 'plank', 0.015)
    lamp(w * 1.3, -w * 1.38, 0.38)


for _size in (1, 2, 3, 4):
    moving(
        f'buildsite_{_size}',
        _size,
        _size,
        0.9 + 0.75 * _size,
        lambda size=_size: plot(size),
        work=(lambda size=_size: work(size), (0, 0, 0)),
        shaded=True,
    )
    model(_size, _size, 0.9 + 0.75 * _size, f'buildsite_{_size}.ready')(lambda size=_size: surprise(size))
