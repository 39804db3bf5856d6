"""Carts of blossom, a peacock of flowers and tulips as far as one sees."""

from camera import model, moving
from garlands import *

BRIGHT = ('rose', 'yellow', 'violet bloom', 'white', 'orange', 'pink')
kit.PAINTS['violet bloom'] = (0.42, 0.10, 0.78, 0.06, 7)
ROWS = {  # of petals, from the outermost: how many, how far they reach, how steep they stand, how wide they are
    'daisy': ((13, 1.0, 0.10, 0.20), (13, 0.90, 0.22, 0.18)),
    'dahlia': (
        (14, 1.0, 0.05, 0.24),
        (13, 0.84, 0.28, 0.22),
        (11, 0.66, 0.52, 0.20),
        (9, 0.46, 0.72, 0.17),
        (6, 0.28, 0.84, 0.13),
    ),
    'rose': ((7, 1.0, 0.12, 0.48), (6, 0.84, 0.38, 0.46), (5, 0.64, 0.62, 0.42), (4, 0.42, 0.80, 0.34), (3, 0.22, 0.92, 0.24)),
}


def petals(kind):
    """All petals of a flower in one body: its points, their normals, faces and shades."""
    across, along = np.meshgrid(np.linspace(-1, 1, 5), np.linspace(0, 1, 7))
    points, normals, faces, shades = [], [], [], []
    for row, (n, reach, steep, wide) in enumerate(ROWS[kind]):
        shape = np.sin(np.pi * np.clip(along * 0.86 + 0.06, 0, 1) ** 1.25) ** 0.7
        petal = np.stack(
            [
                across * wide * shape,
                along * reach * (1 - 0.07 * across**2),
                steep * along**0.8 - 0.18 * along**3 + 0.10 * across**2,
            ],
            -1,
        ).reshape(-1, 3)
        shade = (0.66 + 0.44 * along - 0.10 * (1 - np.abs(across)) * (along < 0.9)).reshape(-1)
        flat = grid_faces(7, 5)
        up = kit._soft_normals(petal, flat)
        up[up[:, 2] < 0] *= -1
        for i in range(n):
            a = 2 * math.pi * (i + 0.5 * (row % 2)) / n
            spin = np.array([[math.cos(a), math.sin(a), 0], [-math.sin(a), math.cos(a), 0], [0, 0, 1]])
            faces.append(flat + 35 * len(points))
            points.append(petal @ spin + (0, 0, 0.015 * (i % 2)))
            normals.append(up @ spin)
            shades.append(shade * (1.05 - 0.05 * (i % 3)))
    return np.concatenate(points), np.concatenate(normals), np.concatenate(faces), np.concatenate(shades)[:, None] * np.ones(3)


FLOWERS = {kind: petals(kind) for kind in ROWS}


def bloom(size, colour, kind='dahlia'):
    """A large flower that lies at z = 0 and looks up."""
    points, normals, faces, shades = FLOWERS[kind]
    with place(size=size):
        add(points, normals, [faces], colour, shades, False)
        if kind == 'daisy':
            ball(0, 0, 0.16, 0.30, 'chocolate' if colour == 'yellow' else 'yellow', 0.6, 18)


def blooms(spots, size, colours=BRIGHT, y=-0.4):
    """Flowers at places (x, z) that look at the viewer."""
    for i, (x, z, *own) in enumerate(spots):
        kind = ('dahlia', 'daisy', 'rose')[i % 3]
        with facing(x, y - 0.03 * i, z, i * 1.3, 0.15 * math.sin(i * 2.1), 0.2 * math.sin(i * 1.7)):
            bloom(size * (own[0] if own else 1 + 0.14 * math.sin(i * 2.6)), colours[i % len(colours)], kind)


def greenery(spots, size=0.4, y=-0.1, seed=1):
    dice = random.Random(seed)
    for x, z, *_ in spots:
        for _ in range(3):
            with facing(x, y, z, dice.uniform(0, 6.3), 0.1, dice.uniform(-0.4, 0.4)):
                leaf(PLAIN, dice.choice(('young', 'leaf', 'lime*0.8')), size * dice.uniform(0.8, 1.3), 0.3, 0.3, 1.0, False)


def studded(points, outs, size, colours, kind='dahlia'):
    """Covers a body with flowers. The colours take turns."""
    for i, (at, out) in enumerate(zip(points, outs)):
        side = np.cross((0.1, 0.05, 1), out)
        with plane_of(at, side, np.cross(out, side)):
            bloom(size * (0.92 + 0.16 * (i % 2)), colours[i % len(colours)], kind)


def over_ball(n, x, y, z, rx, ry, rz, low=-0.3):
    """Returns n points spread evenly over the upper part of a ball, and the outward direction at each of them."""
    k = np.arange(n) + 0.5
    up = 1 - (1 - low) * k / n
    around = k * 2.39996
    flat = np.sqrt(1 - up**2)
    out = np.stack([flat * np.cos(around), flat * np.sin(around), up], 1)
    return out * (rx, ry, rz) + (x, y, z), out / (rx, ry, rz)


def peacock(sway=0.0):
    """A peacock of flowers that faces -y. `sway` tilts its open tail."""
    rings = (('violet bloom', 1.16, 17), ('pink', 0.95, 14), ('yellow', 0.75, 11), ('white', 0.56, 8), ('rose', 0.38, 5))
    with place(0, 0.16, 0.55, pitch=sway, tilt=-0.12):
        for colour, r, n in rings:
            for i in range(n):
                a = -0.32 + (math.pi + 0.64) * i / (n - 1)
                with facing(r * math.cos(a), 0.10 - 0.10 * (1.2 - r), r * math.sin(a), a):
                    bloom(0.155 if r < 1 else 0.165, colour, 'dahlia' if r < 1 else 'daisy')
        fan = [(1.12 * math.cos(a), 1.12 * math.sin(a)) for a in np.linspace(-0.32, math.pi + 0.32, 33)]
        with facing(0, 0.13, 0):
            slab([(0, -0.3), *fan], 0.03, 'leaf', 0.01)
    ball(0, -0.12, 0.50, 0.32, 'blue', 0.95, 24)
    studded(*over_ball(46, 0, -0.12, 0.50, 0.33, 0.34, 0.32, -0.7), 0.085, ('blue*1.5', 'sky', 'blue*1.2'), 'rose')
    neck = smooth([(0, -0.30, 0.62), (0, -0.42, 0.88), (0, -0.36, 1.12), (0, -0.42, 1.28)], 8)
    tube(neck, np.linspace(0.17, 0.10, len(neck)), 'blue*1.3', 16)
    for i in range(3, len(neck) - 3, 3):
        for k in range(5):
            a = math.pi + (k + 0.5 * (i % 2)) * math.pi / 4
            out = np.array((math.cos(a), math.sin(a), 0.1))
            studded([neck[i] + out * (0.165 - 0.002 * i)], [out], 0.068, (('sky', 'blue*1.5')[k % 2],), 'rose')
    ball(0, -0.46, 1.30, 0.135, 'blue*1.5', 1, 22)
    post(0, -0.57, 1.28, 0.045, 0.13, 'yellow', 0.004, tilt=1.75)
    for s in (-1, 1):
        ball(s * 0.075, -0.565, 1.33, 0.034, 'white', 1.1, 14)
        ball(s * 0.075, -0.592, 1.33, 0.021, 'night', 1.1, 12)
    for a in (-0.45, 0, 0.45):
        tip = (0.17 * math.sin(a), -0.44, 1.42 + 0.17 * math.cos(a))
        tube([(0, -0.44, 1.40), tip], 0.010, 'young', 5)
        ball(*tip, 0.036, 'yellow', sides=12)


def barrow():
    """A two-wheeled cart, 1.5 wide, heaped with flowers; it is seen from its side."""
    box(0, 0, 0.52, 1.42, 0.62, 0.36, 'violet bloom*1.1', 0.04)
    for z in (0.50, 0.84):
        box(0, 0, z, 1.54, 0.72, 0.08, 'white', 0.03)
    for i in range(6):
        box(-0.60 + 0.24 * i, -0.33, 0.55, 0.035, 0.02, 0.29, 'yellow', 0.008)
    wheel(0.0, -0.44, 0.40, 0.38, 'yellow', spokes=10, width=0.085)
    tube(smooth([(0.66, -0.2, 0.60), (0.80, -0.2, 0.70), (0.84, -0.2, 0.94)], 6), 0.045, 'white', 10)
    spots, outs = over_ball(60, 0, 0, 0.86, 0.70, 0.42, 0.89, 0.02)
    ball(0, 0, 0.86, 0.38, 'leaf', 2.19, 24, stretch=1.72)
    studded(spots, outs, 0.185, BRIGHT, 'dahlia')


# ---- the farm ----------------------------------------------------------------------------------


def hoop(radius, thick, colour):
    tube([(radius * math.cos(a), 0, radius * math.sin(a)) for a in np.linspace(0, 2 * math.pi, 41)], thick, colour, 10)


@model(1, 1, 1.25)
def flower_bicycle():
    with place(0, 0, 0, VIEWER - 0.35, size=1.06):
        for x in (-0.36, 0.36):
            with place(x, 0, 0.25):
                hoop(0.235, 0.026, 'white')
                for k in range(6):
                    a = k * math.pi / 6
                    tube(
                        [(-0.23 * math.cos(a), 0, -0.23 * math.sin(a)), (0.23 * math.cos(a), 0, 0.23 * math.sin(a))],
                        0.006,
                        'silver',
                        5,
                    )
                ball(0, 0, 0, 0.04, 'gold')
        for line in (
            [(-0.36, 0, 0.25), (-0.14, 0, 0.60), (0.24, 0, 0.66), (0.36, 0, 0.25)],
            [(-0.36, 0, 0.25), (-0.02, 0, 0.24), (0.24, 0, 0.62)],
            [(-0.02, 0, 0.24), (-0.16, 0, 0.70)],
            [(0.26, 0, 0.58), (0.21, 0, 0.84)],
            [(0.16, -0.18, 0.88), (0.21, 0, 0.84), (0.16, 0.18, 0.88)],
        ):
            tube(line, 0.028, 'violet bloom*1.2', 10)
        ball(-0.17, 0, 0.72, 0.10, 'wood*1.4', 0.45, 18, stretch=1.3)
        for x, z, size in ((0.44, 0.62, 0.20), (-0.42, 0.52, 0.18)):
            lathe(x, 0, z - 0.10, [(0, 0), (size * 0.75, 0), (size, 0.20), (size * 0.9, 0.20)], 'plank*1.1', 0.02)
            ball(x, 0, z + 0.10, size, 'leaf', 0.8)
            studded(*over_ball(20, x, 0, z + 0.10, size * 1.1, size * 1.1, size, 0), 0.085, BRIGHT)
        tube([(0.02, 0.04, 0.24), (0.06, 0.20, 0.0)], 0.016, 'silver', 6)


def wagon():
    box(0, 0, 0.30, 1.62, 1.62, 0.16, 'leaf', 0.04)
    for turn in (LEFT, RIGHT):
        with place(0, 0, 0, turn):
            for x in (-0.5, 0.5):
                wheel(x, -0.83, 0.22, 0.21, 'yellow', spokes=8, width=0.06)
            for i in range(10):
                for k in range(2):
                    with facing(-0.76 + 0.169 * i, -0.84, 0.34 + 0.12 * k, i):
                        bloom(0.10, ('white', 'rose')[k], 'dahlia')
    for i in range(9):
        for k in range(9):
            if max(abs(i - 4), abs(k - 4)) > 1:
                with place(-0.72 + 0.18 * i, -0.72 + 0.18 * k, 0.47):
                    bloom(0.115, ('yellow', 'orange')[(i + k) % 2], 'dahlia')


def proud(sway):
    with place(0, 0, 0.44, VIEWER, size=0.94):
        peacock(sway)


moving('flower_float', 2, 2, 2.2, wagon, peacock=(lambda: proud(0), (0, 0, 0.5)))
for _frame, _sway in ((2, 0.05), (3, 0), (4, -0.05)):
    model(2, 2, 2.2, f'flower_float.peacock{_frame}', shadow=False)(lambda sway=_sway: proud(sway))


# ---- the windows ---------------------------------------------------------------------------------


def hedge_of_flowers(x0, x1, seed):
    """A hedge along the frame's lower edge that gets lower towards the middle."""
    lawn(x0, x1, seed, -2.2 if x0 < -2 * abs(x1) or abs(x0) < abs(x1) else 2.2)
    dice = random.Random(seed)
    corner = x0 if abs(x0) < abs(x1) else x1
    spots = [(x, -0.28 + 0.10 * dice.random()) for x in np.arange(x0 + 0.22, x1 - 0.15, 0.25)]
    blooms([(x, z, 1.25 - 0.20 * abs(x - corner)) for x, z in spots], 0.20, BRIGHT, -0.5)


@picture('flowers_left', (-1.2, -0.95, 3.2, 3.3))
def flowers_left():
    with place(-0.24, 0.3, -0.40, 0.06, size=1.12):
        barrow()
    for x, high in ((-0.78, 2.52), (-0.24, 2.80), (0.30, 2.04)):  # sunflowers behind the heap
        tube(smooth([(x * 0.7, 0.45, 1.0), (x * 0.9, 0.45, 1.9), (x, 0.4, high)], 6), 0.04, 'young', 8)
        greenery([(x * 0.9, high - 0.5)], 0.42, 0.35, int(high * 10))
        with facing(x, 0.25, high, x):
            bloom(0.36, 'yellow', 'daisy')
    hedge_of_flowers(-1.15, 2.9, 5)


@picture('flowers_right', (-3.2, -0.95, 1.2, 3.3))
def flowers_right():
    for z, wide, colours in ((-0.45, 1.6, ('rose', 'white')), (0.12, 1.3, ('yellow', 'orange'))):  # the steps of its float
        box(0.14, 0.4, z, wide, 0.9, 0.58, 'leaf', 0.05)
        n = round(wide / 0.26)
        blooms([(0.14 + (i + 0.5 - n / 2) * 0.26, z + 0.15 + 0.24 * k) for k in range(3) for i in range(n)], 0.16, colours, -0.1)
    with place(0.14, 0.5, 0.66, -0.06, size=0.70):
        peacock()
    hedge_of_flowers(-2.9, 1.15, 6)


def swag(points, n, seed, size=0.2, ends=1.0, colours=BRIGHT):
    """Flowers and leaves along a line of (x, z), largest at its beginning."""
    line = smooth([(x, 0, z) for x, z in points], 12)
    dice = random.Random(seed)
    spots = []
    for i in range(n):
        t = i / (n - 1)
        x, _, z = line[int(t * (len(line) - 1))]
        spots.append((x, z + dice.uniform(-0.12, 0.12) * (1 - 0.6 * t * ends), 1.35 - 0.6 * t * ends))
    greenery(spots, 0.36, 0.0, seed)
    blooms(spots, size, colours)


@picture('flowers_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def flowers_top():
    for side, flip in both:
        swag(
            [(flip(x), z) for x, z in ((-0.22, -1.10), (-0.16, -0.3), (0.1, 0.12), (1.0, 0.02), (2.0, 0.10), (3.3, 0.02))],
            27,
            5 + side,
            0.23,
        )
        for i, x in enumerate((0.75, 1.45, 2.15)):  # ribbons with a flower at their end
            low = -0.66 + 0.10 * i
            tube(smooth([(flip(x), -0.1, 0), (flip(x + 0.05), -0.1, low / 2), (flip(x), -0.1, low)], 6), 0.020, 'white', 6)
            with facing(flip(x), -0.3, low + 0.02, i):
                bloom(0.20 - 0.02 * i, BRIGHT[(i * 2 + side) % 6], 'daisy')


@picture('flowers_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def flowers_crest():
    for side in (-1, 1):
        spots = [
            (side * x, z, s)
            for x, z, s in ((2.42, -0.30, 0.8), (3.12, -0.28, 0.9), (2.50, 0.30, 0.8), (3.08, 0.34, 0.8), (2.78, 0.02, 1.5))
        ]
        greenery(spots, 0.42, 0.0, 3 + side)
        blooms(
            spots,
            0.34,
            (('yellow', 'violet bloom', 'white', 'orange', 'rose'), ('white', 'orange', 'yellow', 'rose', 'violet bloom'))[
                side > 0
            ],
        )


@picture('flowers_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def flowers_sign():
    box(-0.02, 0, -0.36, 1.06, 0.4, 0.30, 'violet bloom*1.1', 0.05)
    for z in (-0.38, -0.10):
        box(-0.02, 0, z, 1.18, 0.46, 0.07, 'white', 0.03)
    for x in (-0.32, 0.30):
        wheel(x, -0.32, -0.46, 0.22, 'yellow', spokes=8, width=0.075)
    tube(smooth([(0.5, -0.2, -0.24), (0.66, -0.2, -0.16), (0.74, -0.2, 0.04)], 6), 0.04, 'white', 10)
    spots = [(-0.42, 0.03), (0.40, 0.03), (0.0, 0.0), (-0.26, 0.32), (0.27, 0.32), (0.0, 0.48, 0.95)]
    greenery(spots, 0.36, -0.1, 4)
    blooms(spots, 0.30, ('yellow', 'white', 'rose', 'violet bloom', 'orange', 'pink'), -0.5)


@room
def tulip_fields():
    """Rows of tulips that run to the horizon."""
    xs, ys = np.meshgrid(np.linspace(-60, 60, 1201), np.linspace(-5, 75, 40))
    band = np.floor(xs / 2.1).astype(int)
    inside = np.abs(xs / 2.1 % 1 - 0.5)
    tones = np.array(
        [(0.86, 0.03, 0.07), (1.0, 0.66, 0.04), (0.44, 0.09, 0.70), (1.0, 0.92, 0.86), (1.0, 0.27, 0.02), (0.95, 0.28, 0.44)]
    )
    tint = tones[band % 6] * (0.84 + 0.22 * np.abs(np.sin(xs * 2 * math.pi / 0.7)))[..., None]
    tint = np.where((inside > 0.42)[..., None], np.array((0.20, 0.42, 0.05)), tint).reshape(-1, 3)
    points = np.stack([xs, ys, 0.10 * np.abs(np.sin(xs * math.pi / 0.35)) * (ys < 30)], -1).reshape(-1, 3)
    add(points, np.tile((0, 0, 1.0), (len(points), 1)), [grid_faces(*xs.shape)], 'ground', tint, False)
    dice = random.Random(2)
    for i in range(-40, 41):
        if abs((i * 0.35 / 2.1) % 1 - 0.5) < 0.42:
            for k in range(46):
                colour = ('rose', 'yellow', 'violet bloom', 'white', 'orange', 'pink')[math.floor(i * 0.35 / 2.1) % 6]
                ball(i * 0.35 + dice.uniform(-0.05, 0.05), 1 + k * 0.36 + dice.uniform(-0.1, 0.1), 0.28, 0.11, colour, 1.4, 8)
    for i in range(-13, 14):  # poplars along the road
        x, y = i * 3.4 + dice.uniform(-0.6, 0.6), 52 + dice.uniform(-3, 3)
        foliage([(x, y, 1.2, 1.1), (x, y, 2.5, 1.0), (x, y, 3.8, 0.75), (x, y, 4.8, 0.45)], 'young', 0.5, 0.8)
