"""A picnic on the first warm Sunday: a checked blanket, honey and bees."""

from camera import MODELS, model, moving
from garlands import *


def bee(x, y, z, size=1.0, turn=-2.2, wing=0.5):
    """A bee that flies towards x; its body is a fifth of a unit long."""
    rows, columns = 61, 36
    t, a = np.linspace(0, math.pi, rows)[:, None], np.linspace(0, 2 * math.pi, columns)[None]
    points = np.dstack([-0.11 * np.cos(t) + 0 * a, 0.08 * np.sin(t) * np.cos(a), 0.078 * np.sin(t) * np.sin(a)]).reshape(-1, 3)
    dark = np.any([np.abs(points[:, 0] - at) < wide for at, wide in ((0.035, 0.014), (-0.022, 0.014), (-0.078, 0.013))], 0)[
        :, None
    ]
    with place(x, y, z, turn, size=size):
        add(
            points,
            points / (0.11, 0.08, 0.078),
            [grid_faces(rows, columns)],
            'ground',
            np.where(dark, (0.03, 0.025, 0.03), (1.0, 0.60, 0.03)),
            False,
        )
        ball(0.11, 0, 0.015, 0.062, 'night', sides=32)
        for side in (-1, 1):
            ball(0.148, side * 0.032, 0.034, 0.024, 'white', sides=20)
            ball(0.166, side * 0.034, 0.038, 0.012, 'night', sides=14)
            ball(0.152, side * 0.045, -0.008, 0.012, 'pink', sides=12)
            ball(-0.01, side * 0.075, 0.098, 0.072, 'foam', 0.12, 28, tilt=side * wing, stretch=0.8)
            tube(
                smooth([(0.12, side * 0.018, 0.06), (0.135, side * 0.03, 0.10), (0.165, side * 0.035, 0.12)], 4),
                0.006,
                'night',
                6,
            )
            ball(0.165, side * 0.035, 0.12, 0.011, 'night', sides=12)


def checks(u, v, colour=(0.82, 0.03, 0.03)):
    """Tints of a checked cloth; u and v count its squares."""
    dark = (np.floor(u) % 2 + np.floor(v) % 2)[..., None] / 2
    return (np.array((1.0, 0.98, 0.94)) * (1 - dark) + np.array(colour) * dark * (1.35 - 0.35 * dark)).reshape(-1, 3)


def cloth_of(points, u, v):
    """A checked cloth through a grid of points, seen from above or in front."""
    flat = points.reshape(-1, 3)
    faces = grid_faces(*points.shape[:2])
    normals = kit._soft_normals(flat, faces)
    normals[normals @ np.array((0, -0.5, 1.0)) < 0] *= -1
    add(flat, normals, [faces], 'ground', checks(u + 0 * v, v + 0 * u), False)


def blanket(width, depth, squares=12):
    x, y = np.meshgrid(np.linspace(-0.5, 0.5, squares * 6 + 1), np.linspace(-0.5, 0.5, squares * 6 + 1), indexing='ij')
    z = 0.03 + 0.012 * np.sin(x * 17 + 1) * np.sin(y * 13)
    cloth_of(np.dstack([x * width, y * depth, z]), (x + 0.5) * squares, (y + 0.5) * squares)


def honey_glass(label=True):
    """A honey jar, one unit high with the cloth over its lid."""
    lathe(0, 0, 0, [(0, 0), (0.29, 0), (0.34, 0.06), (0.35, 0.52), (0.28, 0.66), (0.28, 0.74), (0, 0.74)], 'honey', 0.04, 48)
    rows, columns = 26, 145
    t, a = np.linspace(0, 1, rows)[:, None], np.linspace(0, 2 * math.pi, columns)[None]
    reach = np.where(t < 0.45, 0.305 * (t / 0.45) ** 0.6, 0.305 + 0.12 * ((t - 0.45) / 0.55))
    high = 1.0 - 0.14 * np.clip(t / 0.45, 0, 1) ** 2.5 - 0.22 * np.clip((t - 0.45) / 0.55, 0, 1)
    wave = 1 + 0.07 * np.clip((t - 0.5) * 2, 0, 1) * np.sin(a * 11)
    cap = np.dstack([reach * wave * np.cos(a), reach * wave * np.sin(a), high + 0 * a])
    cloth_of(cap, cap[..., 0] * 11 + 20.5, cap[..., 1] * 11 + cap[..., 2] * 9 + 20)
    tube([(0.315 * math.cos(b), 0.315 * math.sin(b), 0.83) for b in np.linspace(0, 2 * math.pi, 49)], 0.025, 'yellow', 8)
    if label:
        b = np.linspace(-0.62, 0.62, 19)[None] - math.pi / 2
        z = np.linspace(0.13, 0.49, 4)[:, None]
        paper = np.dstack([0.357 * np.cos(b) + 0 * z, 0.357 * np.sin(b) + 0 * z, z + 0 * b]).reshape(-1, 3)
        add(paper, paper * (1, 1, 0), [grid_faces(4, 19)], 'cream', np.ones((len(paper), 3)), False)
        with place(0.01, -0.40, 0.31):
            bee(0, 0, 0, 1.35, math.pi + 0.5)


def dipper(long=1.0):
    """A honey dipper that stands on its grooved head."""
    for i in range(6):
        ball(0, 0, 0.05 + 0.045 * i, 0.10 - 0.012 * abs(i - 2.5), 'plank', 0.26, 20)
    ball(0, 0, 0.15, 0.085, 'honey', 1.5, 20)
    tube([(0, 0, 0.15), (0, 0, long)], [0.032, 0.04], 'plank*1.1', 10)
    ball(0, 0, long, 0.055, 'plank*1.1')


def wicker(cloth=True):
    """A basket one unit wide, its rim at 0.6, its handle above."""
    rows, columns = 55, 145
    t, a = np.linspace(0, 1, rows)[:, None], np.linspace(0, 2 * math.pi, columns)[None]
    weave = np.sin(t * math.pi * 9) * np.sin(a * 18)
    reach = (0.40 + 0.10 * t**0.7) * (1 + 0.025 * weave)
    points = np.dstack([reach * np.cos(a), 0.74 * reach * np.sin(a), 0.6 * t + 0 * a]).reshape(-1, 3)
    shade = (0.86 + 0.32 * weave * np.abs(np.sin(t * math.pi * 9))).reshape(-1, 1) * np.ones(3)
    add(points, points * (1, 1, 0), [grid_faces(rows, columns)], 'plank', shade, False)
    post(0, 0, 0.5, 0.34, 0.02, 'dark')
    for turn, z, r in ((0, 0.6, 0.045), (math.pi, 0.02, 0.035)):
        wide = 0.50 if z > 0.3 else 0.40
        tube(
            [
                (wide * math.cos(b), 0.74 * wide * math.sin(b), z + 0.012 * math.sin(b * 22))
                for b in np.linspace(0, 2 * math.pi, 97)
            ],
            r,
            'plank*1.1',
            8,
        )
    tube([(0.48 * math.cos(b), 0, 0.6 + 0.56 * math.sin(b)) for b in np.linspace(0, math.pi, 33)], 0.036, 'plank*1.1', 10)
    if cloth:  # it hangs over the rim
        u, v = np.linspace(-1, 1, 61)[None], np.linspace(0, 1, 31)[:, None]
        b = -math.pi / 2 + 0.62 * u
        drop = 0.42 * v * (1 - 0.85 * np.abs(u))
        out = 0.535 + 0.02 * np.sin(u * 9) * v
        cloth_of(
            np.dstack([out * np.cos(b) + 0 * v, 0.76 * out * np.sin(b) - 0.01 * v, 0.655 - drop]),
            u * 4 + 10,
            v * (1 - 0.85 * np.abs(u)) * 3.4 + 10,
        )


def loaf(x, y, z, long=0.4, turn=0.3, tilt=0.0):
    with place(x, y, z, turn, 0, tilt):
        ball(0, 0, 0, long * 0.3, 'crust*1.15', 0.9, 24, stretch=1.7)
        for i in (-1, 0, 1):
            tube(
                [(i * long * 0.2 - 0.03, -0.05 * long, long * 0.262), (i * long * 0.2 + 0.03, 0.06 * long, long * 0.262)],
                long * 0.03,
                'cream',
                8,
            )


def skep(size=1.0):
    """A hive of plaited straw, one unit in radius, its door looks to -y."""
    with place(size=size):
        rows = 13
        for i in range(rows):
            t = i / (rows - 0.4)
            r, z = math.cos(t * math.pi / 2) ** 0.62, 0.09 + 1.75 * math.sin(t * math.pi / 2) ** 1.15
            for k in range(2):
                points = [
                    ((r - 0.04 * k) * math.cos(a), (r - 0.04 * k) * math.sin(a), z - 0.07 * k)
                    for a in np.linspace(0, 2 * math.pi, 61)
                ]
                tube(points, 0.105, 'straw*%.2f' % (1.08 - 0.2 * (i % 2)), 10)
        ball(0, 0, 1.86, 0.13, 'straw', sides=16)
        with facing(0, -1.04, 0.10, lean=0.12):
            a = np.linspace(0, math.pi, 15)
            slab(
                np.column_stack([0.27 * np.cos(a), 0.10 + 0.36 * np.sin(a)]).tolist() + [(-0.27, 0), (0.27, 0)],
                0.06,
                'dark*0.8',
                0.01,
            )
        tube(
            [(0.31 * math.cos(a), -1.10 + 0.05 * math.sin(a), 0.14 + 0.42 * math.sin(a)) for a in np.linspace(0, math.pi, 17)],
            0.055,
            'straw*1.1',
            8,
        )


def daisy(x, y, z, size=0.16, spin=0.0, lean=0.2):
    with facing(x, y, z, spin, lean):
        for i in range(11):
            with place(0, 0, 0.01 * (i % 2), i * 2 * math.pi / 11):
                leaf(PLAIN, 'snow', size, 0.3, -0.1, 1.0, False)
        ball(0, 0, size * 0.1, size * 0.32, 'yellow', 0.6, 16)


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.0)
def picnic_blanket():
    blanket(0.94, 0.94, 9)
    with place(0.02, 0.16, 0.04, VIEWER, size=0.62):
        loaf(-0.12, 0.05, 0.68, 0.5, 0.4, -0.5)
        loaf(0.16, 0.02, 0.68, 0.5, -0.5, 0.5)
        wicker()
    with place(0.24, -0.20, 0.04, VIEWER, size=0.36):
        honey_glass()
    for x, y in ((-0.30, -0.12), (-0.16, -0.32)):
        post(x, y, 0.04, 0.10, 0.015, 'white', 0.12)
        ball(x, y, 0.08, 0.05, 'apple', 0.9)


def hive_table():
    with place(0, 0, 0, VIEWER):
        for a in (0.7, 2.4, 3.9, 5.5):
            post(0.5 * math.cos(a), 0.5 * math.sin(a), 0, 0.07, 0.30, 'wood*1.3')
        post(0, 0, 0.28, 0.74, 0.08, 'plank', sides=44)
        with place(0, 0, 0.35):
            skep(0.56)
        for x, y, size in ((-0.55, -0.62, 0.40), (0.62, -0.52, 0.46)):
            with place(x, y, 0, size=size):
                honey_glass()
        for i in range(9):
            a = -2.75 + i * 0.29
            daisy(0.98 * math.cos(a), 0.98 * math.sin(a), 0.13 + 0.05 * (i % 2), 0.09, i, 0.5)
            tuft(0.98 * math.cos(a), 0.98 * math.sin(a), 0.7)


def swarm(phase):
    """Bees that fly around the hive."""
    with place(0, 0, 0, VIEWER):
        for ring, (r, z, n, way) in enumerate(((0.80, 0.82, 4, 1), (0.62, 1.42, 4, -1))):
            for i in range(n):
                a = way * (i + phase) * 2 * math.pi / n + ring * 0.6
                if math.sin(a) < 0.45:  # those behind the hive are hidden
                    x, y = r * math.cos(a), r * math.sin(a)
                    bee(x, y, z + 0.08 * math.sin(2 * a), 1.05, a + way * math.pi / 2, 0.2 + 0.5 * (round(phase * 4) % 2))


moving('straw_hive', 2, 2, 1.9, hive_table, bees=(lambda: swarm(0), (0, 0, 1)))
for _step in (2, 3, 4):
    model(2, 2, 1.9, f'straw_hive.bees{_step}', shadow=False)(lambda phase=(_step - 1) / 4: swarm(phase))


# ---- the windows ---------------------------------------------------------------------------------


def flowering(x0, x1, seed, rise):
    lawn(x0, x1, seed, rise)
    n = round((x1 - x0) * 2.6)
    for i in range(n):
        daisy(x0 + 0.25 + (x1 - x0 - 0.5) * (i + 0.5) / n, -0.4, -0.24 + 0.10 * (i % 2), 0.13 + 0.03 * (i % 3), i)


@picture('hp_left', (-1.2, -0.95, 3.2, 3.3))
def hp_left():
    with place(-0.10, 0.35, -0.38, size=2.25):
        honey_glass()
    with place(0.70, -0.2, -0.16, pitch=0.06, size=1.15):
        dipper(1.25)
    flowering(-1.15, 2.9, 5, -2.2)
    bee(-0.62, 0.9, 1.98, 3.4, math.pi + 0.9)
    bee(0.28, 0.9, 2.44, 2.4, -0.6)


@picture('hp_right', (-3.2, -0.95, 1.2, 3.3))
def hp_right():
    with place(0.12, 0.35, -0.36, size=1.62):
        with place(-0.12, 0, 0.34, pitch=-0.12, size=0.72):
            honey_glass(False)
        loaf(0.24, 0.0, 0.74, 0.55, 0.2, -0.9)
        wicker()
    flowering(-2.9, 1.15, 6, 2.2)
    bee(0.62, -0.5, 2.20, 3.2, math.pi + 0.7)


def comb(x, y, z, size, cells):
    """Cells of a honeycomb, counted from its middle."""
    for u, v, full in cells:
        with facing(x + size * 1.76 * (u + 0.5 * (v % 2)), y, z + size * 1.53 * v):
            hexagon = lambda r: [(r * math.sin(-k * math.pi / 3), r * math.cos(k * math.pi / 3)) for k in range(6)]
            slab(hexagon(size), 0.10, 'gilt', 0.02)
            with place(0, 0, 0.085):
                slab(hexagon(size * 0.78), 0.03, 'honey' if full else 'crust*0.8', 0.012)


def runny(x0, x1, seed):
    """Honey that runs over the frame's upper edge."""
    snow_roll(x0, x1, 0.20, 0.12, seed, 0.3, colour='honey', y=-0.2)
    dice = random.Random(seed)
    n = round((x1 - x0) * 3.6)
    for i in range(n):
        x, long = x0 + 0.16 + (x1 - x0 - 0.32) * (i + 0.5) / n, dice.choice((0.22, 0.34, 0.5, 0.28))
        tube([(x, -0.28, 0.2), (x, -0.33, 0.2 - long * 0.6), (x, -0.33, 0.2 - long)], [0.12, 0.06, 0.07], 'honey', 14)
        ball(x, -0.33, 0.2 - long, 0.078, 'honey', 1.15, 16)


@picture('hp_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def hp_top():
    for side, flip in both:
        runny(*sorted((flip(0.2), flip(3.7))), 4 + side)
        comb(
            flip(0.02),
            -0.42,
            0.05,
            0.27,
            [(-1, 0, 1), (0, 0, 1), (-1, 1, 0), (0, 1, 1), (-1, -1, 1), (0, -1, 0), (1, 0, 0), (0, -2, 1)],
        )
        for x, z, size in ((-0.42, 0.36, 0.26), (0.42, -0.24, 0.24), (-0.30, -0.52, 0.2)):
            daisy(flip(x), -0.85, z, size, x * 4)
    bee(1.55, -0.8, 0.34, 2.6, math.pi + 0.7)
    bee(10.3, -0.8, 0.36, 2.6, -0.7)


@picture('hp_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def hp_crest():
    for side in (-1, 1):
        daisy(side * 2.58, -1.3, -0.42, 0.30, 0.2)
        daisy(side * 3.12, -1.3, -0.40, 0.24, 0.9)
        bee(side * 2.92, -0.6, 0.10, 4.5, -math.pi / 2 - side * 0.9)


@picture('hp_sign', (-0.85, -0.85, 0.85, 0.85), lift=8)
def hp_sign():
    with place(-0.06, 0, -0.64, size=1.14):
        with place(-0.10, 0, 0.36, pitch=-0.10, size=0.70):
            honey_glass(False)
        loaf(0.24, 0.0, 0.72, 0.5, 0.2, -0.9)
        wicker()
    bee(0.46, -0.9, 0.46, 3.0, math.pi + 0.7)
