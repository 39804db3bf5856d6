"""A glass house full of palms and hibiscus, with a parrot and fruits that do not grow outside."""

from camera import MODELS, model, moving
from garlands import *
from landscapes import palm

MONSTERA = [
    (0, 0),
    (0.22, -0.12),
    (0.42, -0.02),
    (0.50, 0.10),
    (0.25, 0.30),
    (0.54, 0.26),
    (0.57, 0.44),
    (0.27, 0.47),
    (0.52, 0.59),
    (0.43, 0.72),
    (0.20, 0.60),
    (0.33, 0.82),
    (0.20, 0.95),
    (0, 1.08),
]


def hibiscus(x, y, z, size=0.3, colour='rose', spin=0.0, lean=0.0):
    blossom(x, y, z, size, colour, 'lacquer', spin, lean)
    with facing(x, y, z, spin + 0.5, lean), place(size=size):
        tube(smooth([(0, 0, 0.05), (0.05, 0.25, 0.34), (0.02, 0.56, 0.5)], 5), [0.05] * 10 + [0.035], 'cream', 8)
        for i in range(8):
            a = i * 0.785
            ball(0.03 + 0.08 * math.cos(a), 0.5 + 0.03 * (i % 3), 0.48 + 0.08 * math.sin(a), 0.045, 'yellow', sides=8)


def parrot():
    """A parrot that faces left: one unit from its feet to its crown, and a long tail below the feet."""
    with place(0, 0, 0.48, pitch=0.30):
        ball(0, 0, 0, 0.20, 'apple', 1.5, 32)
        for i, (colour, high, long) in enumerate((('blue*1.3', -0.02, 0.50), ('yellow', 0.08, 0.34), ('apple*0.92', 0.17, 0.2))):
            for side in (-1, 1):
                with place(0.07, side * (0.13 + 0.02 * i), high, tilt=side * 0.1, pitch=0.12):
                    lathe(
                        0,
                        0,
                        -long,
                        [(0, 0), (0.07, 0.07), (0.13 - 0.005 * i, long * 0.75), (0.10, long + 0.03), (0, long + 0.07)],
                        colour,
                        0.05,
                        20,
                    )
    for y, colour, tip in ((0, 'apple', -0.40), (-0.05, 'blue*1.3', -0.30), (0.05, 'blue*1.3', -0.30)):
        tube([(0.10, y, 0.28), (0.20, y, -0.1), (0.27, y, tip)], [0.07, 0.06, 0.018], colour, 10)
    ball(-0.09, 0, 0.83, 0.165, 'apple', 1.03, 32)
    for side in (-1, 1):
        ball(-0.145, side * 0.075, 0.825, 0.098, 'white', 0.95, 24)
        ball(-0.165, side * 0.158, 0.85, 0.030, 'night', sides=16)
        ball(-0.175, side * 0.183, 0.86, 0.010, 'white', sides=8)
        tube([(-0.04, side * 0.07, 0.22), (-0.08, side * 0.07, 0.04), (-0.16, side * 0.07, 0.0)], 0.026, 'dark stone', 8)
    tube(
        smooth([(-0.20, 0, 0.89), (-0.31, 0, 0.85), (-0.345, 0, 0.76), (-0.32, 0, 0.70)], 5),
        np.linspace(0.085, 0.012, 16),
        'pale straw',
        14,
    )
    tube([(-0.19, 0, 0.77), (-0.27, 0, 0.74)], [0.055, 0.02], 'night', 10)


def swinging(turn):
    """The parrot on its ring, which hangs from the origin."""
    with place(pitch=turn):
        tube([(0, 0, 0), (0, 0, -0.32)], 0.018, 'gold', 8)
        ring = [(0.62 * math.sin(a), 0, -0.94 + 0.62 * math.cos(a)) for a in np.linspace(0, 2 * math.pi, 61)]
        tube(ring, 0.035, 'gold', 10)
        with place(0.03, 0, -1.50, size=0.95):
            parrot()


def pineapple(x, y, z, size=0.5):
    """A pineapple that stands on z; size is half its width."""
    rows, columns = 61, 84
    up = np.linspace(-math.pi / 2, math.pi / 2, rows)[:, None]
    around = (np.arange(columns) * 2 * math.pi / columns)[None]
    a, b = (np.abs(np.sin(around * 3.5 + side * up * 3.6)) for side in (-1, 1))
    scale = np.minimum(a, b) ** 0.6
    reach = np.cos(up) ** 0.62 * (0.94 + 0.10 * scale)
    points = np.stack([reach * np.cos(around), reach * np.sin(around), 1.34 * np.sin(up) + 0 * around], -1).reshape(-1, 3)
    faces = grid_faces(rows, columns, True)
    normals = kit._soft_normals(points, faces)
    normals[(normals * points).sum(1) < 0] *= -1
    shade = ((0.42 + 0.68 * scale) * (1 + 0 * up)).reshape(-1, 1) * np.array((1, 0.92, 0.8))
    with place(x, y, z + 1.3 * size, size=size):
        add(points, normals, [faces], 'gilt', shade, False)
        for ring, (n, long, lean) in enumerate(((9, 0.95, 0.95), (8, 1.15, 0.6), (6, 1.3, 0.28))):
            for i in range(n):
                with facing(0, -0.12 + 0.04 * ring, 1.16, (i - (n - 1) / 2) / n * 2.4 * lean, 0.0, 0.2 * math.sin(i * 2.2)):
                    leaf(
                        LONG,
                        ('young*0.8', 'leaf*1.1', 'young')[ring],
                        long * (1 - 0.12 * abs(i - (n - 1) / 2) / n),
                        0.9,
                        0.35,
                        1.0,
                        False,
                    )


def bananas(x, y, z, size=0.4, spin=0.0):
    with facing(x, y, z, spin), place(size=size):
        for i in range(4):
            a = -0.5 + 0.32 * i
            line = smooth(
                [
                    (0, 0.8, 0.05 * i),
                    (0.24 * a - 0.25, 0.3, 0.1 + 0.1 * i),
                    (0.55 * a - 0.1, -0.35, 0.12 + 0.1 * i),
                    (0.9 * a + 0.35, -0.8, 0.1),
                ],
                7,
            )
            thick = np.interp(np.linspace(0, 1, len(line)), (0, 0.12, 0.3, 0.8, 0.95, 1), (0.05, 0.07, 0.17, 0.17, 0.08, 0.03))
            tube(line, thick, 'yellow*%.2f' % (0.92 + 0.05 * i), 12)
        ball(0, 0.82, 0.08, 0.1, 'wood', sides=12)


def palm_tree(high=1.0, leaves=9, long=0.55, seed=0):
    """A palm tree for the map, with leaves on all sides."""
    top = np.array((0.05, 0, high))
    tube(smooth([(0, 0, 0), (-0.03, 0, high * 0.5), top], 6), np.linspace(0.075, 0.045, 13), 'wood*1.4', 10)
    for i in range(leaves):
        a = i * 2 * math.pi / leaves + seed
        with place(*top, a):
            frond(
                [(0, 0, 0), (long * 0.5, 0, long * 0.36), (long, 0, long * (0.05 - 0.35 * (i % 2)))],
                long * 0.42,
                13,
                ('young', 'leaf')[i % 2],
            )


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.7)
def potted_palm():
    with place(0, 0, 0, VIEWER):
        lathe(
            0,
            0,
            0,
            [(0, 0), (0.20, 0), (0.29, 0.30), (0.32, 0.31), (0.32, 0.38), (0.26, 0.38), (0.25, 0.33), (0, 0.33)],
            'sky*0.85',
            0.02,
            36,
        )
        for i in range(12):
            a = i * math.pi / 6
            ball(0.262 * math.cos(a), 0.262 * math.sin(a), 0.18, 0.03, 'white', sides=10)
        with place(0, 0, 0.32):
            palm_tree(0.78, 9, 0.62)
        foliage([(-0.12, -0.12, 0.42, 0.13), (0.13, -0.13, 0.41, 0.12)], 'young', 0.07)
        for x, z, colour in ((-0.17, 0.46, 'rose'), (0.02, 0.40, 'pink'), (0.19, 0.47, 'rose')):
            hibiscus(x, -0.28, z, 0.11, colour, x * 5, 0.4)
        pineapple(0.36, -0.20, 0, 0.095)


def pavilion():
    """White iron and glass over a bed of palms, open to the viewer."""
    masonry(0, 0, 0, 1.76, 1.76, 0.10, 'pale stone', 0.09, 0.26)
    with place(0, 0, 0.10, VIEWER):
        post(0, 0, 0, 0.74, 0.07, 'soil', sides=40)
        for x, y, high, seed in ((-0.38, 0.25, 0.82, 0.2), (0.40, 0.22, 0.72, 0.7), (0.02, 0.48, 1.05, 0.4)):
            with place(x, y, 0.05):
                palm_tree(high, 8, 0.44, seed)
        foliage(
            [(-0.46, -0.28, 0.17, 0.17), (0.48, -0.26, 0.16, 0.17), (0.0, 0.1, 0.16, 0.18), (-0.2, -0.1, 0.12, 0.14)],
            'young',
            0.075,
        )
        for i, (x, y, z) in enumerate(
            ((-0.56, -0.46, 0.24), (-0.40, -0.48, 0.14), (0.44, -0.46, 0.26), (0.60, -0.42, 0.15), (-0.14, -0.26, 0.2))
        ):
            hibiscus(x, y, z, 0.10, ('rose', 'pink', 'orange')[i % 3], i, 0.4)
        n, eave = 10, 0.96
        rim = [(0.80 * math.cos(a), 0.80 * math.sin(a)) for a in -math.pi / 2 + (np.arange(n + 1) + 0.5) * 2 * math.pi / n]
        for i, ((x, y), (u, v)) in enumerate(zip(rim, rim[1:])):
            box(x, y, 0, 0.055, 0.055, eave, 'white', 0.012, turn=math.atan2(y, x))
            tube([(x, y, eave), (u, v, eave)], 0.035, 'white', 8)
            if i != n - 1:  # all but the front have glass
                tube([(x, y, 0.05), (u, v, 0.05)], 0.04, 'white', 8)
                pane = np.array([(x, y, 0.06), (u, v, 0.06), (u, v, eave), (x, y, eave)])
                add(pane, np.tile((x + u, y + v, 0), (4, 1)), [np.arange(4)[None]], 'pane', np.ones((4, 3)), False)
            t = np.linspace(0, math.pi / 2 * 0.93, 12)
            rib = np.column_stack([x * np.cos(t), y * np.cos(t), eave + 0.62 * np.sin(t)])
            tube(rib, 0.026, 'white', 8)
            next_ = np.column_stack([u * np.cos(t), v * np.cos(t), eave + 0.62 * np.sin(t)])
            points = np.concatenate([rib, next_])
            add(points, points - (0, 0, eave - 0.1), [grid_faces(2, 12)], 'pane', np.ones((24, 3)), False)
        tube([(x * 0.62, y * 0.62, eave + 0.485) for x, y in rim], 0.022, 'white', 8)
        lathe(0, 0, eave + 0.60, [(0.13, 0), (0.13, 0.1), (0.17, 0.11), (0.0, 0.26)], 'white', 0.01, 20)
        ball(0, 0, eave + 0.90, 0.045, 'gold')


def perched(turn):
    with place(0, 0, 0.10, VIEWER), place(0.0, -0.80, 0.98, size=0.46):
        swinging(turn)


SWING = (-0.30, -0.11, 0.11, 0.30)
moving('palm_pavilion', 2, 2, 2.0, pavilion, parrot=(lambda: perched(SWING[0]), (0, 0, 1)))
for _step in (2, 3, 4):
    model(2, 2, 2.0, f'palm_pavilion.parrot{_step}', shadow=False)(lambda turn=SWING[_step - 1]: perched(turn))


# ---- the windows ---------------------------------------------------------------------------------


def jungle(x0, x1, seed):
    """Large leaves and blossoms along the frame's lower edge."""
    dice = random.Random(seed)
    n = round((x1 - x0) * 6)
    for i in range(n):
        x = x0 + 0.35 + (x1 - x0 - 0.7) * (i + 0.5) / n
        with facing(
            x,
            -0.1 - 0.25 * (i % 3) / 2,
            -0.46 + 0.05 * (i % 2),
            dice.uniform(-1.0, 1.0),
            dice.uniform(0, 0.5),
            dice.uniform(-0.4, 0.4),
        ):
            leaf(
                (MONSTERA, PLAIN)[i % 2],
                dice.choice(('leaf', 'young', 'deep leaf*1.5', 'young*0.8')),
                dice.uniform(0.36, 0.48),
                0.3,
                0.4,
                dice.uniform(0.85, 1.1),
                False,
            )


def blooms(spots, size=0.2, y=-0.75):
    for i, (x, z) in enumerate(spots):
        hibiscus(x, y, z, size * (1 + 0.12 * math.sin(i * 2.1)), ('rose', 'pink', 'orange')[i % 3], i * 1.3, 0.15)


@picture('tropical_left', (-1.2, -0.95, 3.2, 3.3))
def tropical_left():
    tube(smooth([(-0.35, 0.35, -0.4), (-0.28, 0.35, 0.5), (-0.4, 0.3, 1.2)], 6), 0.075, 'wood*1.5', 12)
    tube(smooth([(-0.95, 0.1, 1.12), (-0.3, 0.1, 1.18), (0.62, 0.1, 1.08)], 6), 0.065, 'wood*1.5', 12)
    with place(-0.12, 0.02, 1.20, math.pi - 0.35, size=1.62):
        parrot()
    jungle(-1.1, 2.9, 3)
    blooms([(-0.85, -0.28), (-0.38, -0.40), (0.3, -0.34), (0.95, -0.42), (1.7, -0.42), (2.4, -0.44)])


@picture('tropical_right', (-3.2, -0.95, 1.2, 3.3))
def tropical_right():
    pineapple(0.28, 0.25, -0.42, 0.66)
    bananas(-0.32, -0.5, 0.12, 0.56, 0.5)
    with place(0.76, -0.6, -0.02, tilt=math.pi / 2 - 0.7):  # half a coconut
        lathe(0, 0, 0, [(0.34 * math.cos(a), 0.34 * math.sin(a)) for a in np.linspace(-math.pi / 2, 0, 9)], 'wood*0.8', 0.01, 36)
        post(0, 0, -0.04, 0.335, 0.04, 'wood*1.1', sides=36)
        post(0, 0, -0.03, 0.285, 0.045, 'white', sides=36)
        post(0, 0, 0.0, 0.19, 0.022, 'cream*0.8', sides=32)
    jungle(-2.9, 1.1, 6)
    blooms([(0.5, -0.42), (-0.72, -0.40), (-1.5, -0.42), (-2.2, -0.44)])


def liana(x, z, long, seed):
    """Hangs down with leaves in pairs and a blossom at its end."""
    dice = random.Random(seed)
    sway = lambda t: x + 0.07 * math.sin(t * 5 + seed)
    tube(smooth([(sway(t), -0.1, z - t * long) for t in np.linspace(0, 1, 6)], 4), 0.022, 'vine', 8)
    for i in range(round(long / 0.17)):
        t = (i + 0.6) * 0.17 / long
        for side in (-1, 1):
            with facing(sway(t), -0.14, z - t * long, side * dice.uniform(1.5, 2.1), dice.uniform(0.0, 0.3)):
                leaf(PLAIN, ('young', 'leaf')[i % 2], dice.uniform(0.17, 0.22), 0.3, 0.4, dice.uniform(0.9, 1.1), False)
    hibiscus(sway(1), -0.35, z - long, 0.16, ('orange', 'pink', 'rose')[seed % 3], seed)


@picture('tropical_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def tropical_top():
    for side, flip in both:
        for i, (x, long) in enumerate(((0.05, 1.3), (0.62, 0.9), (1.75, 0.62), (2.75, 0.72))):
            liana(flip(x), -0.05, long, i + 4 * side)
        for i, x in enumerate(np.linspace(-0.2, 3.9, 15)):  # large leaves in two rows, smaller towards the header
            size = 0.74 - 0.08 * x
            for low in (0, 1):
                spin = (math.pi - 0.5 + 1.0 * (i % 2)) if low else (-0.9 + 0.6 * (i % 4))
                with facing(
                    flip(x + 0.12 * low), -0.04 * (i % 3) - 0.05 * low, 0.0, -spin if side else spin, 0.15 + 0.1 * (i % 2)
                ):
                    leaf(
                        (MONSTERA, MONSTERA, PLAIN)[(i + low) % 3],
                        ('leaf', 'young', 'deep leaf*1.6', 'young*0.8')[(i + low) % 4],
                        size * (0.72 if low else 0.9),
                        0.3,
                        0.4,
                        1.0,
                        False,
                    )
        blooms(
            [(flip(x), z) for x, z in ((-0.12, 0.1), (0.42, 0.16), (0.30, -0.2), (1.35, 0.04), (2.35, 0.06), (3.3, 0.02))], 0.27
        )


@picture('tropical_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def tropical_crest():
    for side in (-1, 1):
        for k, spin in enumerate((0.9, 0.2, 1.7, 2.5)):
            with facing(side * 2.78, 0.1, 0, -side * spin, 0.1):
                leaf(MONSTERA, ('leaf', 'young', 'young*0.8', 'leaf')[k], 0.66, 0.3, 0.3, 1.0, False)
        hibiscus(side * 2.72, -0.4, -0.02, 0.42, ('rose', 'pink')[side > 0], 0.3 * side)
        hibiscus(side * 2.40, -0.5, -0.42, 0.22, 'orange', 1 + side)


@picture('tropical_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def tropical_sign():
    for k, spin in enumerate((-1.2, 1.2, -0.5, 0.5)):
        with facing(0, 0.4, -0.24, spin, 0.1):
            leaf(MONSTERA, ('leaf', 'leaf', 'young', 'young')[k], 0.72, 0.3, 0.3, 1.0, False)
    with place(0.02, -0.2, -0.34, 0.3, size=1.08):
        parrot()
    hibiscus(-0.34, -0.9, -0.42, 0.32, 'pink', 0.2)
    hibiscus(0.42, -0.9, -0.46, 0.25, 'orange', 1.0)


@room
def palm_house():
    """White iron and glass; the sky shows through."""
    box(0, 5, -0.3, 26, 22, 0.2, 'soil', 0.01)
    for i in range(-7, 8):  # the path
        for k in range(9):
            box(
                i * 0.84 + 0.42 * (k % 2),
                -3 + k * 1.8,
                -0.12,
                0.80,
                1.74,
                0.14,
                'pale stone',
                0.03,
                tint=random.uniform(0.86, 1.1),
            )
    arch = lambda y: [(9.4 * math.cos(a), y, 1.3 + 5.2 * math.sin(a)) for a in np.linspace(0, math.pi, 49)]
    for y, thick in ((13, 0.12), (10, 0.10), (7, 0.10), (4, 0.09)):
        tube(arch(y), thick, 'white', 8)
    for k in range(4, 46, 5):
        x, _, z = arch(0)[k]
        tube([(x, 13, z), (x, 2, z)], 0.05, 'white', 6)
    for i in range(-8, 9):
        x = i * 1.1
        box(x, 13, 0.9, 0.09, 0.09, 0.4 + 5.2 * math.sqrt(1 - (x / 9.4) ** 2), 'white', 0.01)
    for z in (1.3, 2.9, 4.5):
        wide = 9.4 * math.sqrt(1 - ((z - 1.3) / 5.2) ** 2)
        box(0, 13, z, 2 * wide, 0.08, 0.1, 'white', 0.01)
    masonry(0, 13, 0, 20, 0.4, 0.9, 'brick', 0.2, 0.5)
    for side in (-1, 1):
        masonry(side * 4.1, 7, 0, 0.3, 12, 0.35, 'pale stone', 0.18, 0.4)
        for x, y, size, lean in ((5.6, 11.4, 1.35, -0.5), (7.6, 10.0, 1.15, 0.3), (3.6, 12.2, 1.1, 0.4), (6.6, 7.6, 0.9, -0.5)):
            palm(side * x, y, size, side * lean)
        for i in range(9):
            x, y = 4.7 + (i % 3) * 1.2, 4.5 + i * 0.85
            with place(side * x, y, 0):
                bush(0, 0, 0.62 + 0.12 * (i % 3), ('young', 'leaf', 'lime*0.8')[i % 3], leaf=0.17)
            for k in range(3):
                a = k * 2.1 + i
                hibiscus(
                    side * x + 0.5 * math.cos(a),
                    y - 0.62,
                    0.75 + 0.32 * math.sin(a),
                    0.24,
                    ('rose', 'pink', 'orange')[(i + k) % 3],
                    a,
                )
