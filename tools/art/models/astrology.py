"""A clear night on the hill: a telescope, the moon and stars."""

from camera import MODELS, model, moving
from garlands import *

kit.PAINTS.update({'velvet': (0.035, 0.085, 0.34, 0.05, 6), 'moon': (1.0, 0.74, 0.22, 0.03, 5)})


def star(x, y, z, size, colour='moon', spin=0.0, lean=0.0):
    with facing(x, y, z, spin, lean):
        line = [
            (math.sin(-i * math.pi / 5) * r * size, math.cos(i * math.pi / 5) * r * size) for i, r in enumerate((1, 0.52) * 5)
        ]
        slab(line, 0.2 * size, colour, 0.07 * size)


def crescent(x, y, z, size, spin=0.0, colour='moon'):
    """A crescent moon that opens to the right."""
    n = 60
    a = np.linspace(0.75, 2 * math.pi - 0.75, n)
    outer = np.column_stack([np.cos(a), np.sin(a)])
    heart = 0.42
    wide = math.atan2(outer[0, 1], outer[0, 0] - heart)
    b = np.linspace(wide, 2 * math.pi - wide, n)
    inner = np.column_stack([heart + np.cos(b) * (far := math.hypot(*(outer[0] - (heart, 0)))), np.sin(b) * far])
    across = np.linspace(0, 1, 13)[:, None, None]
    flat = outer * (1 - across) + inner * across
    high = 0.32 * np.sin(across[..., 0] * math.pi) ** 0.7 * np.linalg.norm(outer - inner, axis=1) + 0.02
    points = np.dstack([flat, high]).reshape(-1, 3)
    faces = grid_faces(13, n)
    normals = kit._soft_normals(points, faces)
    normals[normals[:, 2] < 0] *= -1
    with facing(x, y, z, spin), place(size=size):
        add(points, normals, [faces], colour, np.ones((len(points), 3)), False)


def spyglass():
    """A telescope, one unit long, along z; the eyepiece is at the bottom."""
    lathe(0, 0, 0, [(0, 0), (0.065, 0), (0.065, 0.05), (0.042, 0.07), (0.042, 0.16), (0, 0.16)], 'gold', 0.01)
    post(0, 0, 0.15, 0.075, 0.30, 'velvet*1.5')
    post(0, 0, 0.43, 0.095, 0.05, 'gold')
    post(0, 0, 0.47, 0.100, 0.34, 'velvet*1.5')
    lathe(0, 0, 0.80, [(0, 0), (0.125, 0), (0.14, 0.17), (0.155, 0.2), (0.13, 0.2), (0.12, 0.16), (0, 0.16)], 'gold', 0.01)
    ball(0, 0, 0.955, 0.12, 'glass*1.3', 0.3)


def tripod(high):
    """A tripod; its head is at the origin."""
    for a in (-2.4, -0.75, 1.57):
        foot = (0.42 * high * math.cos(a), 0.42 * high * math.sin(a), -high)
        tube([(0, 0, 0), foot], 0.035 * high + 0.01, 'plank', 10)
        tube([(0.55 * foot[0], 0.55 * foot[1], 0.55 * foot[2]), (0, 0, -0.55 * high)], 0.014 * high, 'gold', 6)
    ball(0, 0, 0, 0.065 * high + 0.02, 'gold')


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.5)
def telescope():
    with place(0, 0, 0.72, VIEWER):
        tripod(0.72)
        with place(-0.42, 0.1, -0.18, pitch=0.95, size=1.05):
            spyglass()
    with place(0.1, -0.34, 0, VIEWER):
        post(0, 0, 0, 0.11, 0.17, 'wood', 0.12)
        post(0, 0, 0.17, 0.16, 0.05, 'velvet*1.6')
    tuft(-0.34, -0.1, 0.8)
    tuft(0.36, 0.14, 0.7)


def tower():
    """The observatory's tower, without its dome."""
    masonry(0, 0, 0, 1.72, 1.72, 0.12, 'pale stone', 0.09, 0.26)
    with place(0, 0, 0.12, VIEWER):
        lathe(0, 0, 0, [(0, 0), (0.80, 0), (0.76, 0.08), (0.74, 0.78), (0.84, 0.84), (0.84, 0.92), (0, 0.92)], 'cream', 0.02, 48)
        for i in range(12):
            a = -math.pi / 2 + (i + 0.5) * math.pi / 6
            with place(0.75 * math.cos(a), 0.75 * math.sin(a), 0.06, a):
                box(0, 0, 0, 0.06, 0.1, 0.74, 'white', 0.015)
        door(0, -0.78, 0, 0.34, 0.56, colour='velvet*1.8', arched=True)
        for a in (-2.35, -0.8):
            with place(0.76 * math.cos(a), 0.76 * math.sin(a), 0.46, a + math.pi / 2, math.pi / 2):
                post(0, 0, 0, 0.11, 0.03, 'gold')
                post(0, 0, 0.01, 0.085, 0.035, 'lamp*1.2')
        box(0, -0.96, -0.12, 0.46, 0.26, 0.08, 'pale stone', 0.02)


def dome(turn):
    """Night blue with golden stars, open where its telescope looks out."""
    rows, columns, gap = 30, 61, 0.17
    up = np.linspace(0, math.acos(gap * 1.02), rows)[:, None]
    half = np.arcsin(np.clip(gap / np.cos(up), 0, 1)) * np.clip(up * 40 - 6, 0, 1)
    around = half + (2 * math.pi - 2 * half) * np.linspace(0, 1, columns)[None]
    points = np.stack([np.cos(up) * np.cos(around), np.cos(up) * np.sin(around), np.sin(up) + 0 * around], -1)
    with place(0, 0, 1.04, VIEWER - math.pi / 2 + turn, size=0.78):
        flat = points.reshape(-1, 3)
        add(flat, flat, [grid_faces(rows, columns)], 'velvet*1.7', np.ones((len(flat), 3)), False)
        lathe(0, 0, 0, [(0.93 * math.cos(a), 0.93 * math.sin(a)) for a in np.linspace(0, math.pi / 2, 12)], 'lamp*0.8', 0.01, 32)
        for edge in (points[6:, 0], points[6:, -1]):
            tube(edge * 1.01, 0.035, 'gold', 8)
        tube([(math.cos(a), math.sin(a), 0) for a in np.linspace(0, 2 * math.pi, 61)], 0.05, 'gold', 8)
        for i, (a, b) in enumerate(
            ((0.55, 0.35), (0.95, 0.75), (1.35, 0.3), (-0.6, 0.5), (-1.0, 0.22), (-1.15, 0.8), (2.0, 0.7), (-1.7, 0.5))
        ):
            out = np.array((math.cos(b) * math.cos(a), math.cos(b) * math.sin(a), math.sin(b)))
            with plane_of(
                out * 0.995, (-math.sin(a), math.cos(a), 0), (-math.sin(b) * math.cos(a), -math.sin(b) * math.sin(a), math.cos(b))
            ):
                r = (0.10, 0.075)[i % 2]
                slab(
                    [(math.sin(-k * math.pi / 5) * q * r, math.cos(k * math.pi / 5) * q * r) for k, q in enumerate((1, 0.5) * 5)],
                    0.02,
                    'moon',
                    0.004,
                )
        with place(0.35, 0, 0.32, pitch=0.85, size=1.15):
            spyglass()


TURNS = (-0.42, -0.14, 0.14, 0.42)
moving('observatory', 2, 2, 2.1, tower, dome=(lambda: dome(TURNS[0]), (0, 0, 1)))
for _step in (2, 3, 4):
    model(2, 2, 2.1, f'observatory.dome{_step}', shadow=False)(lambda turn=TURNS[_step - 1]: dome(turn))


# ---- the windows ---------------------------------------------------------------------------------


def night_lawn(x0, x1, seed, rise):
    """Grass by moonlight, with small flowers that shine."""
    bank(x0, x1, -0.42, 0.08, seed, rise, 'teal*0.5')
    dice = random.Random(seed)
    points = [
        (dice.uniform(x0 + 0.06, x1 - 0.06), dice.uniform(-0.3, 0.05), -0.42 + 0.06 * dice.uniform(-0.9, 1)) for _ in range(520)
    ]
    blades(points, 0.24, 'teal*0.75', 0.05, 0.9)
    blades(points[::3], 0.3, 'mint*0.6', 0.045, 0.9)
    for i in range(7):
        x = x0 + 0.25 + (x1 - x0 - 0.5) * (i + 0.5) / 7
        star(x, -0.45, -0.22 + 0.08 * (i % 2), 0.09, 'flame', i)
        glow(x, -0.45, -0.22 + 0.08 * (i % 2), 0.26)


@picture('astrology_left', (-1.2, -0.95, 3.2, 3.3))
def astrology_left():
    with place(0.05, 0.3, 1.32):
        tripod(1.72)
        with place(0.72, -0.12, -0.42, pitch=-0.86, tilt=0.2, size=2.0):
            spyglass()
    night_lawn(-1.15, 2.9, 5, -2.2)


@picture('astrology_right', (-3.2, -0.95, 1.2, 3.3))
def astrology_right():
    with place(0.22, 0.2, -0.4):  # the sky as a globe
        lathe(
            0,
            0,
            0,
            [(0, 0), (0.52, 0), (0.50, 0.08), (0.16, 0.16), (0.09, 0.34), (0.13, 0.52), (0.08, 0.62), (0, 0.62)],
            'wood*1.5',
            0.02,
        )
        with place(0, 0, 1.42, 0, 0, 0.38):
            ball(0, 0, 0, 0.70, 'velvet*1.4', sides=48)
            tube([(0.80 * math.cos(a), 0, 0.80 * math.sin(a)) for a in np.linspace(0, 2 * math.pi, 61)], 0.05, 'gold', 10)
            tube([(0.72 * math.cos(a), 0.72 * math.sin(a), 0) for a in np.linspace(0, 2 * math.pi, 61)], 0.02, 'gold', 6)
            post(0, 0, 0.68, 0.05, 0.2, 'gold')
            post(0, 0, -0.88, 0.05, 0.2, 'gold')
        line = [(-0.38, 1.72), (-0.15, 1.90), (0.12, 1.78), (0.36, 1.52), (0.26, 1.22), (-0.05, 1.16), (-0.30, 1.34)]
        spots = [(x, -math.sqrt(0.73**2 - x * x - (z - 1.42) ** 2), z) for x, z in line]
        for a, b in zip(spots, spots[1:]):
            tube([a, np.add(a, b) / 2 - (0, 0.025, 0), b], 0.01, 'white', 5)
        for i, spot in enumerate(spots):
            star(*spot, (0.12, 0.085)[i % 2], spin=i)
    night_lawn(-2.9, 1.15, 6, 2.2)


@picture('astrology_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def astrology_top():
    for side, flip in both:
        line = smooth([(flip(x), -0.2, z) for x, z in ((-0.35, 0.3), (0.7, 0.02), (1.7, 0.14), (2.7, -0.04), (3.9, 0.12))], 12)
        tube(line, 0.026, 'gold', 6)
        for i in range(9):
            x, y, z = line[3 + int(i * 5.2)]
            drop = (0.72, 0.30, 0.16, 0.34, 0.14, 0.32, 0.18, 0.30, 0.14)[i]
            tube([(x, y, z), (x, y, z - drop)], 0.010, 'gold', 5)
            if i in (3, 7):
                crescent(x, -0.35, z - drop - 0.14, 0.17, 0.3)
            elif i:
                star(x, -0.35, z - drop - 0.1, (0.19, 0.13)[i % 2], ('moon', 'white')[i % 3 == 2], 0.2 * math.sin(i))
            glow(x, -0.35, z - drop - 0.1, 0.36)
        if side:
            star(flip(0.0), -0.6, -0.42, 0.52, spin=0.2)
        else:
            crescent(flip(0.0), -0.6, -0.42, 0.50, 0.35)
        glow(flip(0.0), -0.6, -0.42, 0.9)


@picture('astrology_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def astrology_crest():
    crescent(-2.76, -0.3, 0.0, 0.52, 0.3)
    star(-2.52, -0.5, 0.12, 0.2)
    star(2.76, -0.3, 0.0, 0.56, spin=-0.15)
    star(2.34, -0.5, -0.42, 0.2, 'white', 0.2)
    star(-2.28, -0.5, -0.44, 0.17, 'white', 0.3)


def moonlit():
    crescent(-0.10, 0, 0.08, 0.66, 0.42)
    with place(-0.60, -0.6, -0.56, pitch=0.80, tilt=0.25, size=1.42):
        spyglass()


@picture('astrology_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def astrology_sign():
    moonlit()
    star(0.20, -0.4, 0.55, 0.2, 'white', 0.2)
    star(0.42, -0.6, -0.42, 0.24, 'moon', -0.2)
