"""The barn at night: a ball of mirrors, coloured lights and music."""

from camera import MODELS, model, moving
from garlands import *

LIGHTS = ('pink light', 'yellow light', 'blue light', 'green light', 'violet light')


def mirror_ball(x, y, z, size=0.5, cord=0.0, seed=1, rows=13):
    """A ball of small mirrors that reflect the room's lights."""
    dice = np.random.default_rng(seed)
    corners, outs, tints = [], [], []
    colours = np.array([(1.15, 0.25, 0.62), (0.3, 0.72, 1.2), (1.2, 0.86, 0.3), (0.62, 0.34, 1.2), (0.35, 1.0, 0.55)])
    for i in range(rows):
        low, high = (math.pi * ((i + e) / rows - 0.5) for e in (0.05, 0.95))
        n = max(4, round(2 * rows * math.cos((low + high) / 2)))
        for k in range(n):
            a, b = (2 * math.pi * (k + e) / n for e in (0.05, 0.95))
            quad = [
                (math.cos(u) * math.cos(v), math.cos(u) * math.sin(v), math.sin(u))
                for u, v in ((low, a), (low, b), (high, b), (high, a))
            ]
            corners += quad
            middle = np.mean(quad, 0)
            outs += [middle / np.linalg.norm(middle) + dice.normal(0, 0.10, 3)] * 4
            # Mirrors that face the light at the upper left are bright. Some show a colour of the floor.
            lit = 0.52 + 0.5 * np.clip(middle @ np.array((-0.45, -0.5, 0.75)), -0.6, 1) + dice.normal(0, 0.13)
            tint = np.full(3, lit) if dice.random() < 0.62 else colours[dice.integers(5)] * (0.45 + 0.65 * max(0.2, lit))
            tints += [np.clip(tint, 0.1, 1.25)] * 4
    with place(x, y, z, size=size):
        ball(0, 0, 0, 0.975, 'vinyl', sides=32)
        add(corners, outs, [np.arange(len(corners)).reshape(-1, 4)], 'mirror', np.array(tints), False)
        post(0, 0, 0.95, 0.2, 0.14, 'silver')
        if cord:
            tube([(0, 0, 1.05), (0, 0, 1.05 + cord / size)], 0.055, 'silver', 8)


def sparkle(x, y, z, size=0.2, colour='white'):
    """Light that flashes on a mirror."""
    with facing(x, y, z):
        line = [(math.sin(i * math.pi / 4) * r, math.cos(i * math.pi / 4) * r) for i, r in enumerate((1, 0.17) * 4)]
        slab([(u * size, v * size) for u, v in line][::-1], 0.01, colour, 0.002)


def record(size=0.4, label='pink light'):
    """A record that lies at z = 0."""
    rings = np.linspace(0.3, 1, 30)
    around = np.linspace(0, 2 * math.pi, 61)[:-1]
    post(0, 0, 0, size, size * 0.05, 'vinyl', sides=60, edge=0.004)
    points = np.stack([np.outer(rings, np.cos(around)), np.outer(rings, np.sin(around)), np.full((30, 60), 0.056)], -1) * size
    shine = 1 + 9 * np.clip(np.cos(2 * (around - 0.9)), 0, 1)[None] ** 8 * (0.7 + 0.3 * np.cos(rings * 90))[:, None]
    add(
        points.reshape(-1, 3),
        np.tile((0, 0, 1.0), (1800, 1)),
        [grid_faces(30, 60, True)],
        'vinyl',
        shine.reshape(-1, 1) * np.ones(3),
        False,
    )
    post(0, 0, size * 0.05, size * 0.34, size * 0.03, label, sides=40, edge=0.003)
    post(0, 0, size * 0.08, size * 0.05, size * 0.01, 'black', sides=16, edge=0.002)


def record_player():
    """A box with a horn, one unit wide; its front looks to -y."""
    box(0, 0, 0, 1.0, 0.86, 0.09, 'wood', 0.03)
    box(0, 0, 0.09, 0.9, 0.76, 0.27, 'plank*0.95', 0.03)
    box(0, 0, 0.36, 1.0, 0.86, 0.06, 'wood', 0.025)
    for i, colour in enumerate(LIGHTS[:3]):
        ball(-0.2 + 0.2 * i, -0.385, 0.23, 0.045, colour, 0.9, 14)
    with place(-0.04, -0.03, 0.42):
        record(0.37, 'pink light')
    tube(
        smooth([(0.38, 0.30, 0.42), (0.38, 0.32, 0.72), (0.36, 0.2, 0.86), (0.28, 0.08, 0.86)], 8),
        np.linspace(0.045, 0.07, 25),
        'gold',
        14,
    )
    tube([(0.40, 0.1, 0.50), (0.2, -0.12, 0.50)], 0.022, 'silver', 8)
    with place(0.30, 0.10, 0.86, -0.42, 1.12):  # the horn opens to the viewer
        rows, around = 28, np.linspace(0, 2 * math.pi, 73)[:-1]
        t = np.linspace(0, 1, rows)[:, None]
        petal = 1 + 0.07 * np.cos(around * 8)[None] * t**3
        reach = (0.065 + 0.50 * t**2.6) * petal
        points = np.stack([reach * np.cos(around), reach * np.sin(around), 0.72 * t + 0 * around], -1).reshape(-1, 3)
        faces = grid_faces(rows, 72, True)
        normals = kit._soft_normals(points, faces)
        inwards = -np.sign((normals * (points * (1, 1, 0))).sum(1, keepdims=True)) * normals
        shade = ((0.62 + 0.42 * t) * (0.86 + 0.2 * np.abs(np.cos(around * 4)))[None]).reshape(-1, 1) * np.ones(3)
        add(points, inwards, [faces], 'gold', shade, False)
        add(points * (1.015, 1.015, 1) - (0, 0, 0.012), -inwards, [faces], 'gold', shade * 0.8, False)
        tube([(*p,) for p in np.concatenate([points[-72:], points[-72:-71]])], 0.02, 'gold', 8)


def speaker(width=0.6, height=1.0, lights=True):
    """A loudspeaker; its front faces -y."""
    box(0, 0, 0, width, width * 0.8, height, 'violet dark', 0.05)
    for z, r in ((height * 0.34, width * 0.36), (height * 0.75, width * 0.22)):
        with place(0, -width * 0.4, z, tilt=math.pi / 2):
            post(0, 0, -0.01, r * 1.14, 0.035, 'silver', sides=40, edge=0.01)
            lathe(0, 0, 0.012, [(r, 0.02), (r * 0.94, 0.026), (r * 0.5, -0.004), (0, -0.004)], 'iron', 0.004, 40)
            ball(0, 0, 0.012, r * 0.36, 'silver', 0.6, 24)
    if lights:
        for i in range(4):
            ball((i - 1.5) * width * 0.21, -width * 0.41, height * 0.955, width * 0.055, LIGHTS[i], sides=12)


def notes(x, y, z, size=0.4, colour='pink light', spin=0.0):
    """Two quavers under one beam."""
    with facing(x, y, z, spin), place(size=size):
        for side in (-1, 1):
            ball(side * 0.32 - 0.12, -0.36 + 0.08 * side, 0.03, 0.17, colour, 0.5, 20)
            tube(
                [(side * 0.32 + 0.03, -0.34 + 0.08 * side, 0.03), (side * 0.32 + 0.03, 0.42 + 0.08 * side, 0.03)],
                0.04,
                colour,
                10,
            )
        slab([(-0.33, 0.22), (0.39, 0.38), (0.39, 0.56), (-0.33, 0.40)], 0.08, colour, 0.02)


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.35)
def gramophone():
    bale(0, 0, 0, 0, 1.0)
    with place(0.0, 0.02, 0.36, VIEWER, size=0.66):
        record_player()
    for x, y, label, lean in ((-0.30, -0.42, 'blue light', 0.25), (0.0, -0.5, 'yellow light', 0.3)):
        with place(x, y, 0.17, VIEWER, math.pi / 2 - lean):
            record(0.17, label)


def floor_():
    box(0, 0, 0, 1.86, 1.86, 0.10, 'dark', 0.02)
    box(0, 0, 0.08, 1.80, 1.80, 0.03, 'silver', 0.01)
    for x, y in ((-0.86, -0.86), (0.86, 0.86)):
        post(x, y, 0.08, 0.05, 1.66, 'plank', sides=12)
        ball(x, y, 1.78, 0.065, 'gold')
    arch = smooth([(-0.86, -0.86, 1.7), (-0.45, -0.45, 1.98), (0, 0, 2.06), (0.45, 0.45, 1.98), (0.86, 0.86, 1.7)], 8)
    tube(arch, 0.045, 'plank', 10)
    for k in range(2, 31, 4):
        ball(*(arch[k] - (0, 0, 0.08)), 0.05, LIGHTS[k // 4 % 5], sides=12)


def tiles(beat):
    """Fields that change their light, and the ball that flashes above them."""
    for i in range(5):
        for j in range(5):
            colour = LIGHTS[(i * 2 + j + beat * 2) % 5]
            dim = 1.0 if (i + j + beat) % 3 else 0.55
            box((i - 2) * 0.345, (j - 2) * 0.345, 0.10, 0.325, 0.325, 0.035, f'{colour}*{dim}', 0.012)
    for x, y in ((-0.7, 0.0), (0.0, 0.7)):
        with place(x, y, 0.13, VIEWER):
            speaker(0.32, 0.5)
    mirror_ball(0, 0, 1.62, 0.27, 0.12, seed=beat + 3, rows=11)
    with place(0, 0, 1.62, VIEWER):
        for k in range(2):
            a = beat * 2.1 + k * 2.6
            sparkle(0.19 * math.cos(a), -0.32, 0.17 * math.sin(a), 0.13)


moving('dance_floor', 2, 2, 2.3, floor_, lights=(lambda: tiles(0), (0, 0, 0.1)))
for _beat in (2, 3, 4):
    model(2, 2, 2.3, f'dance_floor.lights{_beat}', shadow=False)(lambda beat=_beat - 1: tiles(beat))


# ---- the windows ---------------------------------------------------------------------------------


def straw(x0, x1, seed):
    """Hay along the frame's lower edge."""
    bank(x0, x1, -0.44, 0.09, seed, 0, 'straw*0.85')
    dice = random.Random(seed)
    for i in range(240):
        x, z, a, long = (
            dice.uniform(x0 + 0.1, x1 - 0.1),
            dice.uniform(-0.52, -0.33),
            dice.uniform(-0.6, 0.6),
            dice.uniform(0.1, 0.2),
        )
        y = dice.uniform(-0.3, -0.1)
        tube(
            [(x - long * math.cos(a), y, z - long * math.sin(a)), (x + long * math.cos(a), y - 0.03, z + long * math.sin(a))],
            0.010,
            ('straw', 'pale straw')[i % 2],
            4,
        )


@picture('disco_left', (-1.2, -0.95, 3.2, 3.3))
def disco_left():
    with place(-0.16, 0.5, -0.42, -0.12, size=2.35):
        bale(0, 0)
    with place(-0.14, 0.35, 0.42, 0.12, size=1.28):
        record_player()
    for x, label, lean in ((0.72, 'blue light', 0.2), (1.16, 'yellow light', 0.32)):
        with place(x, -0.45, -0.08, 0, math.pi / 2 - lean):
            record(0.36, label)
    straw(-1.05, 2.9, 4)
    notes(0.55, -0.4, 2.55, 0.5, 'pink light', 0.15)
    notes(-0.85, -0.4, 2.25, 0.38, 'blue light', -0.2)


@picture('disco_right', (-3.2, -0.95, 1.2, 3.3))
def disco_right():
    with place(0.36, 0.4, -0.42, -0.14):
        speaker(1.12, 1.75)
    with place(0.36, 0.3, 1.33, -0.9, size=1.9):
        MODELS['hen.stand']['build']()
    for i, x in enumerate((-0.72, -1.3, -1.82, -2.3)):
        bulb(x, -0.5, -0.14, 0.13 - 0.01 * i, LIGHTS[i])
    straw(-3.0, 1.05, 7)


def string_of_lights(points, n, size=0.12, start=0):
    line = smooth([(x, -0.2, z) for x, z in points], 12)
    tube(line, 0.022, 'dark', 6)
    for i in range(n):
        x, y, z = line[int((i + 0.5) / n * (len(line) - 1))]
        post(x, y, z - 0.09, size * 0.45, 0.09, 'dark', sides=12)
        bulb(x, y, z - 0.09 - size * 0.8, size, LIGHTS[(i + start) % 5])


@picture('disco_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def disco_top():
    for side, flip in both:
        string_of_lights(
            [(flip(x), z) for x, z in ((-0.35, 0.35), (0.6, 0.02), (1.5, 0.14), (2.6, -0.1), (4.3, 0.14))], 11, 0.125, side
        )
        mirror_ball(flip(0.02), -0.5, -0.55, 0.46, 0.5, 3 + side)
        sparkle(flip(-0.14), -1.1, -0.36, 0.26)
        sparkle(flip(0.26), -1.1, -0.78, 0.16)


@picture('disco_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def disco_crest():
    for side in (-1, 1):
        with place(side * 2.72, -0.3, -0.02, 0, math.pi / 2 - 0.05):
            record(0.56, ('blue light', 'pink light')[side > 0])
        starfish(side * 2.36, -0.7, -0.42, 0.24, 'ball gold', 0.3 * side)
        notes(side * 3.05, -0.7, 0.42, 0.42, ('pink light', 'green light')[side > 0], 0.2 * side)


@picture('disco_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def disco_sign():
    mirror_ball(0, 0, 0.10, 0.58, 0.2, 5, 11)
    notes(0.50, -0.8, -0.36, 0.56, 'pink light', -0.1)
    notes(-0.52, -0.8, -0.42, 0.44, 'blue light', 0.15)
    starfish(-0.52, -0.7, 0.52, 0.22, 'ball gold', 0.3)
    sparkle(-0.2, -0.9, 0.32, 0.32)
    sparkle(0.32, -0.9, 0.46, 0.18)


@room
def barn():
    """The inside of a barn at night: boards, lofts full of hay, and an open gate."""
    box(0, 5, -0.3, 22, 22, 0.2, 'dark', 0.01)
    for i in range(-9, 10):  # the floor
        for k in range(5):
            box(i * 1.05, -3 + k * 4, -0.1, 1.03, 3.96, 0.1, 'grey wood*1.1', 0.02, tint=random.uniform(0.8, 1.12))
    for i in range(-24, 25):  # the back wall, around the gate
        x = i * 0.42
        low = 4.1 - 0.05 * x * x if abs(x) < 2.8 else 0
        box(x, 13, low, 0.405, 0.12, 8 - low, 'grey wood*1.1', 0.02, tint=random.uniform(0.82, 1.12))
    gate_ = smooth(
        [
            (-2.9, 12.85, 0),
            (-2.9, 12.85, 3.4),
            (-1.5, 12.85, 4.05),
            (0, 12.85, 4.2),
            (1.5, 12.85, 4.05),
            (2.9, 12.85, 3.4),
            (2.9, 12.85, 0),
        ],
        6,
    )
    tube(gate_, 0.13, 'white', 8)
    for side in (-1, 1):
        with place(side * 3.05, 12.6, 0, side * 0.35):
            gate(side * 1.3, 0, 0, 2.5, 3.5, colour='red*1.3')
        for x, y in ((4.6, 11.9), (8.6, 11.9), (8.8, 6)):
            box(side * x, y, 0, 0.36, 0.36, 8, 'wood*1.2', 0.04)
            for lean in (-1, 1):
                tube([(side * x, y, 2.5), (side * x + lean * 0.9, y, 3.3)], 0.11, 'wood*1.2', 8)
        box(side * 6.9, 11.6, 3.3, 5.0, 2.4, 0.2, 'plank', 0.03)  # the loft
        for i in range(5):
            bale(side * (5.1 + i * 0.95), 11.4, 3.5, 0, 1.35)
            if i in (1, 2, 3):
                bale(side * (5.1 + i * 0.95), 11.5, 3.87, 0, 1.35)
        for i in range(4):
            bale(side * (5.6 + i * 1.1), 10.6 - 0.5 * i, 0, 0.2 * side, 1.7)
        line = smooth([(side * x, 10.6, z) for x, z in ((0.3, 5.6), (3, 4.9), (5.6, 5.5), (9.6, 4.9))], 10)
        tube(line, 0.025, 'dark', 6)
        for i in range(12):
            ball(*line[1 + int(i * 2.4)] - (0, 0, 0.14), 0.13, LIGHTS[i % 5], sides=14)
        mirror_ball(side * 3.7, 9, 4.1, 0.62, 3, 4 + side)
