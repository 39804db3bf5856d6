"""Piers, boats and bridges. The sea lies to the upper right: a pier's front stands on the beach, its boats float behind."""

from camera import model, moving
from parts import *


def ripples(x, y, radius=0.14):
    shell(
        x,
        y,
        0,
        [(math.cos(a), math.sin(a)) for a in np.linspace(0, 2 * math.pi, 25)[:-1]],
        [(radius, 0.004), (radius * 0.6, 0.008)],
        'foam',
    )


def deck(x, y, width, depth, height=0.3, colour='plank', along=False, shore=-0.5):
    """Planks on piles, which stand in the water beyond the shore; along lays the planks along x."""
    n = max(2, round((depth if along else width) / 0.16))
    for i in range(n):
        if lost(0.22):
            continue
        at = (i + 0.5) / n - 0.5
        a, b = (width, depth / n * 0.94) if along else (width / n * 0.94, depth)
        box(
            x + (0 if along else at * width),
            y + (at * depth if along else 0),
            height,
            a,
            b,
            0.06,
            colour,
            0.015,
            tint=random.uniform(0.85, 1.12),
            turn=askew(0.05),
            tilt=askew(0.04),
        )
    for side in (-1, 1):
        box(x, y + side * (depth / 2 - 0.06), height - 0.08, width, 0.07, 0.09, 'wood', 0.015)
        box(x + side * (width / 2 - 0.06), y, height - 0.08, 0.07, depth, 0.09, 'wood', 0.015)
    for i in range(max(2, round(width / 0.9)) + 1):
        for j in range(max(1, round(depth / 0.9)) + 1):
            px, py = x - width / 2 + 0.06 + (width - 0.12) * i / max(2, round(width / 0.9)), y - depth / 2 + 0.06 + (
                depth - 0.12
            ) * j / max(1, round(depth / 0.9))
            edge = py < y - depth / 2 + 0.1 or px > x + width / 2 - 0.1
            if edge and py > shore:
                ripples(px, py)
            if edge:
                post(px, py, 0, 0.06, height + (0.16 if not lost(0.3) else 0), 'wood', sides=12, tilt=askew(0.06))


# ---- the pier and its customers' boats --------------------------------------------------------

RACKS = {'pier': (0.16, -1.45), 'submarine_pier': (0.35, -1.35)}  # where they stand on their decks


def rack(x, y, roof='blue', columns=3, rows=2):
    """Shelves for the crates of the orders, towards the lower left. `slots` tells where the crates stand."""
    with place(x, y, 0.36):
        wide, tall = columns * 0.40 + 0.06, rows * 0.36 + 0.05
        box(0, 0.13, 0.16, wide, 0.04, tall, 'wood', 0.01)
        for i in range(columns + 1):
            box(
                -wide / 2 + 0.03 + i * 0.40,
                0,
                0.16 if 0 < i < columns else 0,
                0.06,
                0.3,
                tall + (0 if 0 < i < columns else 0.16),
                'plank',
                0.012,
                tint=0.86,
            )
        for i in range(rows + 1):
            box(0, 0, 0.14 + i * 0.36, wide + 0.04, 0.32, 0.045, 'plank', 0.012, tint=random.uniform(0.95, 1.1))
        box(0, 0.12, 0.16 + tall, wide - 0.04, 0.05, 0.09, 'wood', 0.01)
        gable(0, 0.03, 0.25 + tall, wide, 0.26, 0.12, 'wood', roof, rows=2, over=0.04)


def slots(name, width, depth, columns=3, rows=2):
    """Pixels from the building's front corner to each place on its rack, from the upper left."""
    x, y = RACKS[name]
    return [
        tuple(round(n, 1) for n in ((dx + dy) * 64, (dy - dx) * 32 + (0.36 + 0.185 + row * 0.36) * 78.4))
        for row in reversed(range(rows))
        for column in range(columns)
        for dx, dy in [(x + (column - (columns - 1) / 2) * 0.40 - width / 2, y - 0.02 + depth / 2)]
    ]


def pier():
    deck(0, -1.35, 4.7, 1.1)
    deck(1.75, 0.5, 1.0, 2.6, along=True)
    with place(-1.65, -1.3, 0.36):
        boards(0, 0, 0, 1.15, 0.85, 0.75, 'blue', 0.15)
        gable(0, 0, 0.75, 1.15, 0.85, 0.5, 'blue', 'tile', rows=5, over=0.12, tile=0.17)
        door(0.28, -0.44, 0, 0.36, 0.6, colour='white')
        window(-0.28, -0.44, 0.25, 0.3, 0.28, flowers=True)
        with place(0.6, 0, 0.4, RIGHT, math.pi / 2):
            lathe(0, 0, 0, [(0.12, 0), (0.2, 0), (0.2, 0.06), (0.12, 0.06), (0.12, 0)], 'white', 0.03)
    rack(*RACKS['pier'])
    for x, y, goods in ((1.1, -1.2, 'orange'), (1.45, -1.05, 'apple')):
        crate(x, y, 0.36, 0.36, 0.3, 0.2, goods=goods)
    barrel(2.0, -1.15, 0.36, 0.17, filling='silver')
    lantern(2.15, -1.75, 0.36, 0.65)
    lantern(2.1, 1.65, 0.36)
    for y in (0.2, 1.2):
        post(1.38, y, 0.36, 0.05, 0.16, 'iron')
        post(1.38, y, 0.5, 0.075, 0.03, 'iron')
    for i in range(4):
        lathe(1.85, 0.75, 0.36 + i * 0.03, [(0.06, 0), (0.15, 0), (0.15, 0.035), (0.06, 0.035)], 'cream', 0.012)


def parked(colour):
    """A crate as it stands on the board; the white one may be given any colour."""
    box(0, 0, 0, 0.30, 0.2, 0.24, colour, 0.012)
    for z in (0.0, 0.082, 0.164):
        box(0, -0.102, z, 0.30, 0.014, 0.07, colour, 0.008, tint=random.uniform(0.94, 1.04))
    for x in (-0.135, 0.135):
        box(x, -0.108, -0.004, 0.045, 0.026, 0.252, colour, 0.01, tint=0.88)
    for x in (-0.1, 0.0, 0.1):
        box(x, 0, 0.238, 0.09, 0.2, 0.012, colour, 0.005, tint=0.96)


def waiting():
    """A card with a clock, in the place of an order that comes later."""
    box(0, -0.06, 0.03, 0.27, 0.014, 0.22, 'white', 0.008, pitch=0.05)
    with place(0, -0.072, 0.14, tilt=math.pi / 2):
        lathe(0, 0, 0, [(0.062, 0), (0.08, 0), (0.08, 0.012), (0.062, 0.012), (0.062, 0)], 'dark', 0.003)
        box(0, 0.022, 0.004, 0.016, 0.05, 0.01, 'dark', 0.003)
        box(0.016, 0, 0.004, 0.042, 0.016, 0.01, 'dark', 0.003)


def tick():
    with place(0.0, -0.15, 0.0, tilt=math.pi / 2):
        for colour, wide, near in (('white', 0.052, 0.0), ('green*1.6', 0.034, 0.05)):
            tube([(-0.08, 0.14, near), (-0.015, 0.07, near), (0.14, 0.26, near)], wide, colour)


for _name, _build in (
    ('pier.crate', lambda: parked('white')),
    ('submarine_pier.crate', lambda: parked('plank')),
    ('pier.place', waiting),
    ('pier.tick', tick),
):
    model(1, 1, 0.5, _name, shadow=False, figure=True, samples=128)(_build)
moving('pier', 5, 4, 2.4, pier, visitor=('boat.gustav_open_home', (0.15, 0.9)))


# ---- submarine ------------------------------------------------------------------------------------


def crane():
    with place(1.5, 1.45, 0.36):
        post(0, 0, 0, 0.14, 0.12, 'iron')
        box(0, 0, 0.1, 0.12, 0.12, 1.15, 'yellow')
        tube([(0, 0, 1.2), (-0.8, 0.1, 1.5)], 0.045, 'yellow')
        tube([(0, 0, 0.75), (-0.42, 0.05, 1.35)], 0.022, 'yellow')
        tube([(-0.8, 0.1, 1.5), (-0.8, 0.1, 0.9)], 0.01, 'iron')
        tube(smooth([(-0.8, 0.1, 0.92), (-0.75, 0.1, 0.85), (-0.8, 0.1, 0.8), (-0.85, 0.1, 0.85)]), 0.016, 'iron')


def submarine_pier():
    deck(0, -1.3, 3.7, 1.15)
    deck(1.5, 0.5, 0.75, 2.5, along=True)
    with place(-1.15, -1.25, 0.36):
        masonry(0, 0, 0, 1.1, 0.8, 0.62, 'pale stone', 0.12)
        hip(0, 0, 0.62, 1.1, 0.8, 0.35, 'teal', rows=4, over=0.1, tile=0.16)
        door(0.25, -0.41, 0, 0.32, 0.5, colour='yellow', arched=True)
        window(-0.25, -0.41, 0.18, 0.26, 0.24)
    crane()
    rack(*RACKS['submarine_pier'], roof='teal')
    barrel(1.6, -1.0, 0.36, 0.15, 'sky', None)
    lantern(-1.75, -1.75, 0.36, 0.6)
    lantern(1.7, -1.75, 0.36, 0.6)


model(4, 4, 2.4, 'submarine_pier.crane', shadow=False)(crane)  # once more, to stand in front of the submarine
moving('submarine_pier', 4, 4, 2.4, submarine_pier, visitor=('boat.submarine_home', (0.0, 1.3)))


def raft(cells):
    """Lies on the water beyond the submarine's pier, for the crates and chests that it brings. They stand as low as it does."""
    wide, deep = cells + 0.12, 1.14
    for y in (-0.4, 0.4):
        box(0, y, 0, wide + 0.1, 0.13, 0.02, 'wood', 0.01)
    n = cells * 6
    for i in range(n):
        box(
            (i + 0.5) / n * wide - wide / 2,
            0,
            0.015,
            wide / n * 0.92,
            deep + random.uniform(-0.06, 0.04),
            0.035,
            'plank',
            0.012,
            tint=random.uniform(0.85, 1.12),
            turn=askew(0.03),
        )
    for x in (-wide / 2, wide / 2):
        for y in (-deep / 2, deep / 2):
            ripples(x, y, 0.2)
            post(x, y, 0, 0.07, 0.2, 'wood', sides=12, tilt=askew(0.06))
            hoop(x, y)


def hoop(x, y):
    shell(
        x,
        y,
        0.08,
        [(math.cos(a), math.sin(a)) for a in np.linspace(0, 2 * math.pi, 13)[:-1]],
        [(0.085, 0), (0.085, 0.05)],
        'straw',
    )


model(4, 1, 0.3, 'submarine_pier.raft_near', shadow=False)(lambda: raft(4))
model(3, 1, 0.3, 'submarine_pier.raft_far', shadow=False)(lambda: raft(3))


# ---- the delivery boat ---------------------------------------------------------------------------------


def delivery():
    deck(0, -0.9, 3.7, 0.95, shore=0.1)
    with place(-1.25, -0.85, 0.36):
        for x in (-0.42, 0.42):
            post(x, -0.3, 0, 0.04, 0.85, 'white')
            post(x, 0.3, 0, 0.04, 0.85, 'white')
        hip(0, 0, 0.85, 0.95, 0.75, 0.35, 'red', rows=3, over=0.1, tile=0.17)
        box(0, 0.05, 0, 0.8, 0.4, 0.36, 'plank')
        ball(0, 0, 0.4, 0.07, 'gold')
    for x, y, z in ((0.4, -0.85, 0.36), (0.8, -0.8, 0.36), (0.6, -0.83, 0.62)):
        parcel(x, y, z)
    lantern(1.7, -1.25, 0.36, 0.6)


moving('delivery', 4, 3, 2.3, delivery, visitor=('boat.delivery_home', (0.3, 1.55)))


# ---- visitors in small boats ---------------------------------------------------------------------------


def mooring():
    """A pile at the end of the jetty."""
    ripples(-0.75, -0.55, 0.17)
    post(-0.75, -0.55, 0, 0.08, 0.62, 'wood')
    post(-0.75, -0.55, 0.6, 0.09, 0.05, 'plank')
    lamp(-0.75, -0.55, 0.65, 1.3)
    lathe(
        -0.71, -0.62, 0.33, [(0.075, 0), (0.135, 0), (0.135, 0.05), (0.075, 0.05), (0.075, 0)], 'red', 0.018, tilt=1.2, turn=0.6
    )
    tube(smooth([(-0.7, -0.5, 0.3), (-0.55, -0.3, 0.05), (-0.4, -0.15, 0.02)]), 0.014, 'cream', 6)


for _name in ('lucas', 'irma'):
    moving(_name, 2, 2, 1.6, mooring, visitor=(f'boat.{_name}_home', (0.1, 0.15)))


# ---- lighthouse -------------------------------------------------------------------------------------------


@model(3, 3, 5.4)
def lighthouse():
    for x, y, r in (
        (-0.75, -0.35, 0.5),
        (0.65, -0.75, 0.42),
        (0.9, 0.3, 0.5),
        (-0.25, -0.95, 0.36),
        (-0.8, 0.6, 0.45),
        (0.2, -1.15, 0.24),
        (1.2, -0.45, 0.25),
    ):
        rock(x, y, 0, r, 'stone', 0.6)
    masonry(0, 0.1, 0, 1.6, 1.5, 0.4, 'pale stone', 0.13)
    n = 5
    r = lambda t: 0.68 - 0.25 * t
    for i in range(n):
        lathe(
            0,
            0.1,
            0.4 + i * 0.55,
            [(0, 0), (r(i / n), 0), (r((i + 1) / n), 0.552), (0, 0.552)],
            ('white', 'red')[i % 2],
            0.004,
            36,
        )
    lathe(0, 0.1, 3.12, [(0, 0), (0.5, 0), (0.62, 0.1), (0.62, 0.17), (0, 0.17)], 'white', 0.02, 32)
    for i in range(16):
        around = i * math.pi / 8
        post(0.58 * math.cos(around), 0.1 + 0.58 * math.sin(around), 3.28, 0.014, 0.2, 'iron', sides=6)
    tube([(0.58 * math.cos(a), 0.1 + 0.58 * math.sin(a), 3.48) for a in np.linspace(0, 2 * math.pi, 33)], 0.018, 'iron', 6)
    post(0, 0.1, 3.28, 0.3, 0.45, 'lamp', sides=24)
    [
        box(0.31 * math.cos(a), 0.1 + 0.31 * math.sin(a), 3.28, 0.035, 0.035, 0.45, 'iron', 0.005, turn=a)
        for a in np.arange(8) * math.pi / 4
    ]
    cone_roof(0, 0.1, 3.72, 0.44, 0.42, 'red', 4, 0.15)
    door(0.1, -0.62, 0.4, 0.4, 0.66, 0.15, 'blue', arched=True)
    box(0.12, -0.82, 0.0, 0.6, 0.3, 0.26, 'pale stone')
    box(0.12, -1.0, 0.0, 0.6, 0.25, 0.13, 'pale stone')
    for z, around in ((1.75, -1.3), (2.65, -1.3), (1.3, -0.2), (2.3, -0.2)):
        out = r((z - 0.3) / 2.75)
        with place(out * math.cos(around), 0.1 + out * math.sin(around), z, around + RIGHT):
            window(0, 0.03, 0, 0.18, 0.24, frame='white')


# ---- bridges: along y, from bank to bank --------------------------------------------------------------------


def arch(length, t):
    return 0.32 * (1 - (2 * t / length) ** 2)


@model(2, 4, 1.5)
def wooden_bridge():
    n = 24
    length = 3.9
    for i in range(n):
        y = -length / 2 + (i + 0.5) * length / n
        if not lost(0.3):
            box(
                0,
                y,
                0.1 + arch(length, y),
                1.5,
                length / n * 0.9,
                0.07,
                'plank',
                0.018,
                tint=random.uniform(0.84, 1.12),
                tilt=-0.64 * y / length + askew(0.05),
                turn=askew(0.06),
            )
    for side in (-0.74, 0.74):
        line = [(side, y, 0.08 + arch(length, y)) for y in np.linspace(-length / 2, length / 2, 17)]
        tube(line, 0.06, 'wood')
        if not lost(0.6):
            tube([(x, y, z + 0.5) for x, y, z in line], 0.042, 'wood')
        for x, y, z in line[::4]:
            if lost(0.25):
                continue
            box(x, y, 0, 0.11, 0.11, z + 0.58, 'wood', 0.02, tilt=askew(0.08))
            ball(x, y, z + 0.6, 0.07, 'plank')


def _stone_arch(length, width, colour):
    """Side walls of wedge stones with an opening for the water, and a paved way."""
    n = round(length / 0.24)
    top = lambda y: 0.34 + 0.9 * arch(length, y)
    for i in range(n):
        y = -length / 2 + (i + 0.5) * length / n
        for x in (-width / 2, width / 2):
            opening = math.sqrt(max(0, 1 - (y / (length * 0.26)) ** 2)) * 0.42
            z = opening
            while z < top(y) + 0.17:
                tall = min(random.uniform(0.13, 0.19), top(y) + 0.2 - z)
                box(x, y, z, 0.2, length / n * 0.97, tall * 0.96, colour, 0.03, tint=random.uniform(0.83, 1.12))
                z += tall
        for k in range(5):
            if not lost(0.15):
                box(
                    (k - 2) * (width - 0.2) / 5,
                    y,
                    top(y) - 0.1,
                    (width - 0.2) / 5 * 0.95,
                    length / n * 0.94,
                    0.1,
                    'stone',
                    0.025,
                    tint=random.uniform(0.85, 1.1),
                    tilt=-0.5 * y / length,
                )
        for x in (-width / 2, width / 2):
            if not lost(0.3):
                box(x, y, top(y) + 0.19, 0.26, length / n * 0.97, 0.08, 'pale stone', 0.02, tilt=-0.5 * y / length)


@model(2, 5, 1.7)
def stone_bridge():
    _stone_arch(4.9, 1.6, 'stone')
    for x in (-0.8, 0.8):
        for y in (-2.35, 2.35):
            masonry(x, y, 0, 0.34, 0.34, 0.75, 'pale stone', 0.15)
            box(x, y, 0.75, 0.46, 0.46, 0.09, 'pale stone', 0.025)
            box(x, y, 0.84, 0.4, 0.4, 0.13, 'stone', 0.02, taper=0.25)
    for x in (-0.8, 0.8):
        lamp(x, -2.35, 0.94, 1.4)


@model(2, 3, 1.9)
def stone_stairs():
    for i in range(8):
        y = -1.3 + i * 0.33
        z = 0.09 + i * 0.115
        for k in range(4):
            box(
                (k - 1.5) * 0.34,
                y + 0.05,
                0,
                0.335,
                0.42,
                z,
                'pale stone',
                0.03,
                tint=random.uniform(0.86, 1.1),
                turn=askew(0.06),
                tilt=askew(0.05),
            )
    for side in (-0.8, 0.8):
        for i in range(6):
            rock(side, -1.15 + i * 0.46, 0, 0.2 + 0.035 * i, 'stone', 0.9 + 0.12 * i)
    for x, y in ((-0.85, -1.35), (0.88, -1.1), (0.9, 0.1)):
        tuft(x, y, 1.2)
    if not is_worn():
        flower_row(0.85, 0.6, 0.45, 0.2, 0.6)
        lantern(-0.8, -1.4, 0, 0.7)


@model(2, 5, 2.2)
def metal_bridge():
    length = 4.8
    n = 20
    for i in range(n):
        if not lost(0.25):
            box(
                0,
                -length / 2 + (i + 0.5) * length / n,
                0.26,
                1.45,
                length / n * 0.93,
                0.06,
                'plank',
                0.015,
                tint=random.uniform(0.85, 1.1),
                turn=askew(0.05),
            )
    for side in (-0.78, 0.78):
        box(side, 0, 0.2, 0.12, length, 0.14, 'red', 0.02)
        at = lambda t: 0.34 + 0.95 * (1 - (2 * t) ** 2)
        if not lost(0.5):
            tube([(side, t * length, at(t)) for t in np.linspace(-0.49, 0.49, 21)], 0.06, 'red', 10)
        for i in range(1, 8):
            t = -0.5 + i / 8
            if not lost(0.3):
                box(side, t * length, 0.3, 0.06, 0.06, at(t) - 0.3, 'red', 0.01)
            if i < 7 and not lost(0.3):
                tube([(side, t * length, 0.32), (side, (t + 0.125) * length, at(t + 0.125))], 0.022, 'red*0.85', 6)
        for y in (-2.3, 2.3):
            masonry(side, y, 0, 0.36, 0.4, 0.55, 'stone', 0.14)
            ball(side, y, 0.6, 0.09, 'gold' if not is_worn() else 'rust')
