"""Parts of the decorations for windows with a seasonal look. The pictures made from them are in models/.

One unit is 100 pixels of the window; x points to the right, z up, -y to the viewer. festive.py renders the PICTURES.
"""

import math, random
import numpy as np
import camera, kit
from parts import *

kit.PAINTS.update(
    {
        'ground': (1, 1, 1, 0.05, 3),
        'maple': (0.80, 0.07, 0.02, 0.10, 6),
        'amber': (1.0, 0.30, 0.02, 0.10, 6),
        'gilt': (1.0, 0.60, 0.05, 0.10, 6),
        'oak': (0.52, 0.19, 0.05, 0.14, 6),
        'needle': (0.05, 0.26, 0.09, 0.12, 6),
        'old needle': (0.03, 0.17, 0.08, 0.12, 6),
        'squash': (0.95, 0.215, 0.008, 0.07, 5),
        'cream squash': (0.95, 0.75, 0.42, 0.06, 5),
        'green squash': (0.16, 0.30, 0.06, 0.14, 5),
        'bauble': (0.80, 0.02, 0.03, 0.03, 5, 'gloss'),
        'ball gold': (1.0, 0.52, 0.07, 0.03, 5, 'gloss'),
        'flame': (1.0, 0.62, 0.16, 0.0, 4, 'glow'),
        'ice': (0.66, 0.86, 1.0, 0.02, 5, 'gloss'),
        'beach': (0.93, 0.72, 0.42, 0.07, 16),
        'vine': (0.13, 0.36, 0.04, 0.05, 4),
        'petal': (1.0, 0.66, 0.74, 0.04, 6),
        'petal white': (1.0, 0.93, 0.92, 0.03, 6),
        'lacquer': (0.60, 0.03, 0.02, 0.06, 6, 'gloss'),
        'paper red': (0.92, 0.055, 0.02, 0.03, 8, 'paper'),
        'paper white': (1.0, 0.86, 0.62, 0.03, 8, 'paper'),
        'mirror': (0.86, 0.90, 1.0, 0.0, 5, 'mirror'),
        'violet dark': (0.10, 0.05, 0.20, 0.04, 6),
        'vinyl': (0.02, 0.018, 0.03, 0.0, 5, 'gloss'),
        'pink light': (1.0, 0.10, 0.42, 0.0, 4, 'neon'),
        'yellow light': (1.0, 0.52, 0.05, 0.0, 4, 'neon'),
        'blue light': (0.06, 0.50, 1.0, 0.0, 4, 'neon'),
        'green light': (0.20, 0.95, 0.22, 0.0, 4, 'neon'),
        'violet light': (0.48, 0.13, 1.0, 0.0, 4, 'neon'),
    }
)
kit.FINISHES |= {'paper': (0.8, 0.2, 0.14), 'mirror': (0.18, 0.9, 0.22), 'neon': (0.4, 0.4, 0.35)}  # a light shines through paper


PICTURES = {}
ROOMS = {}  # what a look's record may name in place of a landscape: its function builds it around (0, 0, 0)


both = ((0, lambda x: x), (1, lambda x: 12 - x))  # the left half of a frame and its mirror image


def picture(name, box, lift=14, **more):
    """box: left, bottom, right, top in units around the origin that the window's template places.

    SEASON_left and _right: the origin is the frame's lower outer corner. _top: its upper left corner, the frame is 12
    wide. _crest: the header's middle. _decor hangs at both corners of the greenhouse, _sign is the season's emblem.
    """

    def keep(build):
        PICTURES[name] = dict(build=build, box=box, lift=lift, **more)
        return build

    return keep


def room(build):
    ROOMS[build.__name__] = build
    return build


# ---- what grows, lies and hangs -----------------------------------------------------------------


MAPLE = [
    (0, 0),
    (0.09, 0.1),
    (0.34, 0.02),
    (0.3, 0.16),
    (0.62, 0.28),
    (0.5, 0.38),
    (0.56, 0.62),
    (0.36, 0.56),
    (0.2, 0.52),
    (0.24, 0.78),
    (0.12, 0.76),
    (0, 1.04),
]


OAK = [
    (0, 0),
    (0.05, 0.12),
    (0.2, 0.16),
    (0.26, 0.28),
    (0.16, 0.36),
    (0.32, 0.46),
    (0.34, 0.6),
    (0.2, 0.64),
    (0.28, 0.78),
    (0.22, 0.9),
    (0.1, 0.94),
    (0, 1.02),
]


PLAIN = [(0, 0), (0.12, 0.1), (0.25, 0.28), (0.3, 0.46), (0.25, 0.66), (0.13, 0.86), (0, 1.04)]


def leaf(outline, colour, size=0.4, fold=0.25, curl=0.35, tint=1.0, stalk=True):
    """A single large leaf that lies at z = 0, its stalk at the origin, its tip towards y; bent like a dry one."""
    half = np.array(outline, float)
    line = np.concatenate([half, half[-2:0:-1] * (-1, 1)])
    n = len(line)
    heart = np.array([0, 0.42])
    rings = [heart + (line - heart) * t for t in (0.004, 0.55, 1)]
    flat = np.concatenate(rings)
    z = fold * np.abs(flat[:, 0]) ** 1.2 - curl * (flat[:, 1] - 0.4) ** 2 - 0.25 * np.repeat((0, 0, 1), n) * np.abs(flat[:, 0])
    points = np.column_stack([flat, z])
    # lighter towards the tips of the lobes
    reach = np.linalg.norm(line - heart, axis=1)
    tips = (reach - reach.min()) / np.ptp(reach)
    shade = np.concatenate([np.full(n, 1.12), 0.86 + 0.3 * tips, 0.80 + 0.34 * tips]) * tint
    faces = kit.grid_faces(3, n, True)
    normals = kit._soft_normals(points, faces)
    normals[normals[:, 2] < 0] *= -1
    colours = shade[:, None] * np.array([1, 0.98, 0.95])
    with place(size=size):
        kit.add(points, normals, [faces], colour, colours, False)
        if size > 0.6 and len(outline) > 8:  # large ones show their veins
            for x, y in [(0, 1)] + [(s * a, b) for a, b in half[2:-1] if math.hypot(a, b - 0.42) > 0.42 for s in (-1, 1)]:
                tube(
                    [
                        (
                            x * t,
                            0.06 + (y - 0.06) * t,
                            fold * abs(x * t) ** 1.2 - curl * (0.06 + (y - 0.06) * t - 0.4) ** 2 - 0.10 * t * abs(x * t) + 0.012,
                        )
                        for t in np.linspace(0.04, 0.86, 7)
                    ],
                    np.linspace(0.014, 0.004, 7),
                    colour + '*1.45',
                    5,
                )
        if stalk:
            tube([(0, -0.26, 0.02), (0.02, -0.1, 0.03), (0, 0.05, 0.02)], 0.018, colour + '*0.7', 6)


def facing(x, y, z, spin=0, lean=0.0, side=0.0):
    """The frame of something flat that looks at the viewer: y is its up, spin turns it in the picture."""
    return kit._inside(
        kit._matrix(x, y, z)
        @ kit._matrix(0, 0, 0, side)
        @ kit._matrix(0, 0, 0, 0, math.pi / 2 - lean)
        @ kit._matrix(0, 0, 0, spin)
    )


AUTUMN = (
    (MAPLE, 'maple'),
    (MAPLE, 'amber'),
    (MAPLE, 'gilt'),
    (OAK, 'oak'),
    (OAK, 'amber'),
    (PLAIN, 'gilt'),
    (MAPLE, 'amber'),
    (PLAIN, 'lime*0.7'),
)


def leaf_swag(points, n=60, size=0.40, thick=0.2, kinds=AUTUMN, seed=1, ends=0.0):
    """Leaves along a line of (x, z): dark ones behind, light ones in front; ends thins it out towards its last point."""
    line = smooth([(x, 0, z) for x, z in points], 12)
    dice = random.Random(seed)
    far = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(line, axis=0), axis=1))])
    for i in range(n):
        deep = (i + dice.random()) / n
        along = dice.random() ** (1 + ends)
        t = np.interp(along * far[-1], far, np.arange(len(far)))
        t = min(t, len(line) - 1.001)
        a, b = line[int(t)], line[int(t) + 1]
        at = a + (b - a) * (t % 1)
        way = math.atan2(b[2] - a[2], b[0] - a[0])
        outline, colour = dice.choice(kinds)
        loose = 1 - 0.55 * ends * along
        with facing(
            at[0],
            0.1 - deep * 0.42,
            at[2] + dice.uniform(-thick, thick) * loose * (1.15 - 0.5 * deep),
            way - math.pi / 2 + dice.choice((-1, 1)) * dice.uniform(0.2, 1.9),
            dice.uniform(-0.4, 0.55),
            dice.uniform(-0.55, 0.55),
        ):
            leaf(
                outline,
                colour,
                size * dice.uniform(0.7, 1.12) * (0.75 + 0.25 * loose),
                dice.uniform(0.05, 0.4),
                dice.uniform(0.1, 0.5),
                0.62 + 0.44 * deep,
            )


def berries(x, z, n=7, size=0.055, colour='bauble', seed=1, y=-0.42):
    """A small bunch that hangs in a garland."""
    dice = random.Random(seed)
    for i in range(n):
        a, r = i * 2.4, 0.035 * math.sqrt(i) * 1.9
        ball(
            x + math.cos(a) * r,
            y + dice.uniform(-0.04, 0.04),
            z + math.sin(a) * r,
            size * dice.uniform(0.85, 1.1),
            colour,
            sides=16,
        )


def gourd(x, y, z, size, colour='squash', ribs=10, squash=0.78, turn=0.0, stem=True):
    """A pumpkin in one piece: deep furrows, darker in them, lighter on the ribs."""
    rows, columns = 28, ribs * 10
    up = np.linspace(-math.pi / 2, math.pi / 2, rows)[:, None]
    around = (np.arange(columns) * 2 * math.pi / columns)[None]
    rib = np.abs(np.cos(around * ribs / 2)) ** 0.55
    flat = np.cos(up) ** 0.72 * (0.80 + 0.2 * rib)
    high = np.sin(up) * squash * (0.93 + 0.07 * rib) - 0.26 * np.exp(-((flat / 0.26) ** 2)) * np.sign(np.sin(up)) * squash
    points = np.stack([flat * np.cos(around), flat * np.sin(around), high + 0 * around], -1).reshape(-1, 3)
    faces = kit.grid_faces(rows, columns, True)
    normals = kit._soft_normals(points, faces)
    normals[(normals * points).sum(1) < 0] *= -1
    shade = (0.62 + 0.42 * rib + 0.08 * np.sin(up)).reshape(-1, 1) * np.array([[1, 1, 1]])
    shade[:, 1] *= (0.74 + 0.3 * rib + 0 * up).reshape(-1)
    with place(x, y, z + size * squash * 0.9, turn, size=size):
        kit.add(points, normals, [faces], colour, shade, False)
        if stem:
            tube(
                smooth(
                    [
                        (0, 0, 0.42 * squash),
                        (0.02, -0.02, 0.78 * squash),
                        (0.1, -0.04, squash * 1.05),
                        (0.27, -0.06, squash * 1.2),
                    ],
                    4,
                ),
                np.linspace(0.15, 0.075, 13),
                'young*0.62',
                9,
            )
            for i in range(5):
                a = i * 2 * math.pi / 5
                tube(
                    [
                        (0, 0, 0.7 * squash),
                        (math.cos(a) * 0.16, math.sin(a) * 0.16, 0.7 * squash),
                        (math.cos(a) * 0.26, math.sin(a) * 0.26, 0.62 * squash),
                    ],
                    [0.08, 0.06, 0.03],
                    'young*0.62',
                    7,
                )


def ear(points, size=1.0, colour='straw'):
    """A stalk with an ear of wheat at its end."""
    line = smooth(points, 6)
    tube(line, 0.014 * size, 'pale straw*0.9', 6)
    tip, way = line[-1], line[-1] - line[-4]
    way = way / np.linalg.norm(way)
    side = np.cross(way, (0, -1, 0))
    side /= np.linalg.norm(side)
    for i in range(15):
        at = tip + way * (i // 2) * 0.062 * size
        out = side * (0.042 if i % 2 else -0.042) * size
        turn = math.atan2(way[2], way[0])
        end = at + way * 0.085 * size + out * 1.5
        tube([at, (at + end) / 2 + out * 0.35, end], [0.02 * size, 0.034 * size, 0.006 * size], colour, 7)
        tube([end, end + way * 0.26 * size + out * 1.4], [0.006 * size, 0.002 * size], 'pale straw', 4)


def sheaf(x, y, z, height=1.9, n=52, ribbon='maple'):
    """Wheat tied in the middle."""
    dice = random.Random(4)
    for i in range(n):
        a = dice.uniform(0, 2 * math.pi)
        r = math.sqrt(dice.random())
        out = (math.cos(a) * r, math.sin(a) * r * 0.7)
        ear(
            [
                (x + out[0] * 0.42, y + out[1] * 0.42, z),
                (x + out[0] * 0.13, y + out[1] * 0.13, z + height * 0.4),
                (x + out[0] * 0.24, y + out[1] * 0.3, z + height * 0.7),
                (x + out[0] * 0.5, y + out[1] * 0.45, z + height * dice.uniform(0.86, 1.06) - r * 0.16),
            ],
            height * 0.5,
        )
    lathe(x, y, z + height * 0.36, [(0.15, 0), (0.19, 0.02), (0.19, 0.13), (0.15, 0.15)], ribbon, 0.02)
    with place(x, y - 0.2, z + height * 0.36 + 0.04, -math.pi / 4):
        bow(0, 0, 0, 0.42, ribbon)


GLOWS = []  # (place, size, colour)


def glow(x, y, z, size, colour='flame'):
    """Light around something that shines; photograph() lays it over the picture."""
    at = kit._frames[-1] @ np.array([x, y, z, 1])
    GLOWS.append((at[:3], size * float(np.linalg.norm(kit._frames[-1][:3, 0])), kit.PAINTS[colour][:3]))


def bulb(x, y, z, size=0.045, colour='flame'):
    ball(x, y, z, size, colour, 1.15, 12)
    glow(x, y, z, 0.17 + size * 2.2, colour)


def hand_lantern(x, y, z, height=1.0, colour='dark'):
    """A lantern of wood and glass with a burning candle."""
    w = height * 0.5
    with place(x, y, z):
        box(0, 0, 0, w * 1.12, w * 1.12, height * 0.09, colour, 0.02)
        for a in (-1, 1):
            for b in (-1, 1):
                box(a * w * 0.46, b * w * 0.46, height * 0.08, w * 0.11, w * 0.11, height * 0.62, colour, 0.01)
        box(0, 0, height * 0.68, w * 1.16, w * 1.16, height * 0.07, colour, 0.02)
        box(0, 0, height * 0.75, w * 0.98, w * 0.98, height * 0.16, colour + '*1.2', 0.02, taper=0.4)
        post(0, 0, height * 0.08, w * 0.19, height * 0.28, 'cream')
        ball(0, 0, height * 0.46, w * 0.11, 'flame', 1.9, 12)
        glow(0, -w / 2, height * 0.42, height * 0.55)
        box(0, w * 0.36, height * 0.08, w * 0.84, 0.02, height * 0.6, 'flame*0.75', 0.002)
        ring = [(math.cos(t) * w * 0.26, 0, height * 0.98 + math.sin(t) * w * 0.26) for t in np.linspace(0, 2 * math.pi, 19)]
        tube(ring, 0.022 * height, 'iron', 8)


def twig(points, length=0.24, colour='needle', n=150, snow=0.0):
    """A fir twig: needles on both sides of a bent stalk, snow on some of them."""
    line = smooth(points, 8)
    tube(line, np.linspace(0.024, 0.008, len(line)), 'wood*0.8', 6)
    dice = np.random.default_rng(random.randrange(1 << 30))
    t = np.sort(dice.uniform(0, len(line) - 1.01, n))
    i = t.astype(int)
    at = line[i] + (line[i + 1] - line[i]) * (t % 1)[:, None]
    way = line[i + 1] - line[i]
    way /= np.linalg.norm(way, axis=1, keepdims=True)
    around = dice.uniform(0, 2 * math.pi, n)
    side = np.cross(way, (0, -1, 0))
    side /= np.linalg.norm(side, axis=1, keepdims=True)
    other = np.cross(way, side)
    out = side * np.cos(around)[:, None] + other * 0.75 * np.sin(around)[:, None]
    long = length * (1 - 0.45 * t / len(line))[:, None] * dice.uniform(0.8, 1.15, (n, 1))
    tip = at + (way * 0.75 + out * 0.72) * long
    across = np.cross(tip - at, (0, -1, 0.2))
    across /= np.maximum(np.linalg.norm(across, axis=1, keepdims=True), 1e-6)
    w = 0.017
    points = np.stack(
        [at - across * w * 0.6, at + across * w * 0.6, (at + tip) / 2 + across * w, tip, (at + tip) / 2 - across * w], 1
    ).reshape(-1, 3)
    normals = np.repeat(out * 0.7 + np.array([-0.2, -0.8, 0.5]), 5, 0)
    shade = np.repeat(dice.uniform(0.7, 1.35, (n, 1)), 5, 0) * np.tile([0.7, 0.7, 1, 1.45, 1], n)[:, None] * np.ones(3)
    faces = np.arange(n)[:, None] * 5 + np.arange(5)[None]
    white = dice.random(n) < snow
    for some, paint in ((~white, colour), (white, 'snow')):
        if some.any():
            kit.add(points, normals, [faces[some]], paint, shade if paint != 'snow' else np.ones_like(shade), False)


def fir_swag(points, n=60, size=0.5, snow=0.05, thick=0.1, seed=1, ends=0.0):
    """Fir twigs along a line of (x, z), most of them along its way."""
    line = smooth([(x, 0, z) for x, z in points], 12)
    dice = random.Random(seed)
    far = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(line, axis=0), axis=1))])
    for i in range(n):
        deep = (i + dice.random()) / n
        along = dice.random() ** (1 + ends)
        t = min(np.interp(along * far[-1], far, np.arange(len(far))), len(line) - 1.001)
        a, b = line[int(t)], line[int(t) + 1]
        at = a + (b - a) * (t % 1)
        up = dice.choice((-1, 1))
        long = size * dice.uniform(0.8, 1.2) * (1 - 0.3 * ends * along)
        way = math.atan2(b[2] - a[2], b[0] - a[0]) + up * dice.uniform(0.1, 0.85) + (math.pi if dice.random() < 0.3 else 0)
        p = [np.array((at[0], 0.14 - deep * 0.3, at[2] + dice.uniform(-thick, thick)))]
        for k in (0.5, 1):
            p.append(p[0] + (math.cos(way) * long * k, -0.1 * k, math.sin(way) * long * k - 0.12 * k * k * long))
        twig(p, 0.21, ('old needle', 'needle', 'needle')[min(2, int(deep * 3))], 230, snow)


def bauble(x, y, z, size=0.13, colour='bauble'):
    ball(x, y, z, size, colour, sides=28)
    post(x, y, z + size * 0.93, size * 0.26, size * 0.24, 'gold')
    ball(x, y, z + size * 1.28, size * 0.13, 'gold', sides=10)


def snow_roll(x0, x1, z, thick=0.13, seed=1, ends=0.5, rise=0.0, colour='snow', y=0.0, flat=1.0):
    """Snow that lies on an edge: a soft lumpy roll that hangs over it here and there; rise heaps it up to one side."""
    dice = np.random.default_rng(seed)
    n = max(16, int((x1 - x0) / 0.05))
    t = np.linspace(0, 1, n)
    lump = sum(np.sin(t * (x1 - x0) * f + dice.uniform(0, 6.3)) * a for f, a in ((2.1, 0.3), (4.3, 0.22), (8.7, 0.1)))
    radius = (
        thick
        * (1 + lump)
        * np.clip(np.minimum(t, 1 - t) * (x1 - x0) / ends, 0.02, 1) ** 0.5
        * (1 + abs(rise) * (t if rise > 0 else 1 - t) ** 2)
    )
    around = np.linspace(0, 2 * math.pi, 25)[:-1]
    hang = np.clip(np.sin(t * (x1 - x0) * 3.1 + dice.uniform(0, 6)) + 0.4 * np.sin(t * (x1 - x0) * 7.9), -0.2, 1)[:, None]
    up = np.sin(around)[None]
    z_ = np.where(up > 0, up * radius[:, None] * 0.95, up * radius[:, None] * (0.75 + 0.75 * hang) * flat)
    points = np.stack(
        [np.repeat((x0 + (x1 - x0) * t)[:, None], 24, 1), y + np.cos(around)[None] * radius[:, None] * 1.2, z + z_], -1
    ).reshape(-1, 3)
    faces = kit.grid_faces(n, 24, True)
    normals = kit._soft_normals(points, faces)
    middle = np.column_stack([points[:, 0], np.full(len(points), y), np.full(len(points), z)])
    normals[(normals * (points - middle)).sum(1) < 0] *= -1
    kit.add(points, normals, [faces], colour, np.ones((len(points), 3)), False)


PETAL = [(0, 0), (0.16, 0.14), (0.36, 0.42), (0.4, 0.68), (0.26, 0.9), (0.1, 0.92), (0, 0.84)]


LONG = [(0, 0), (0.06, 0.1), (0.085, 0.3), (0.075, 0.6), (0.04, 0.85), (0, 1.05)]


def blossom(x, y, z, size=0.16, colour='petal', heart='rose', spin=0.0, lean=0.0, side=0.0, petals=5):
    with facing(x, y, z, spin, lean, side):
        for i in range(petals):
            with place(0, 0, 0, i * 2 * math.pi / petals):
                leaf(PETAL, colour, size, 0.5, -0.35, 1.02, False)
        ball(0, 0, size * 0.1, size * 0.17, heart, 0.7, 12)
        for i in range(7):
            a = i * 0.9
            ball(math.cos(a) * size * 0.26, math.sin(a) * size * 0.26, size * 0.2, size * 0.05, 'yellow', sides=8)


def bough(points, n=20, seed=1, size=0.15, colours=('petal', 'petal white', 'petal'), wood='wood', ends=0.0, thick=0.16):
    """A branch in blossom with young leaves."""
    line = smooth([(x, 0.1, z) for x, z in points], 10)
    dice = random.Random(seed)
    tube(line, np.linspace(0.06, 0.02, len(line)), wood, 8)
    for i in range(n):
        along = dice.random() ** (1 + ends)
        at = line[int(along * (len(line) - 1))]
        up = dice.choice((-1, 1))
        far = dice.uniform(0.05, 1) * thick * 1.8
        x, z = at[0] + dice.uniform(-0.12, 0.12), at[2] + up * far
        tube([at, ((at[0] + x) / 2, 0, (at[2] + z) / 2 + 0.03), (x, -0.1, z)], 0.014, wood, 6)
        for k in range(dice.choice((1, 2))):
            with facing(x, -0.05, z, dice.uniform(0, 6.3), dice.uniform(-0.4, 0.5), dice.uniform(-0.6, 0.6)):
                leaf(PLAIN, dice.choice(('young', 'lime*0.8', 'leaf')), dice.uniform(0.2, 0.3), 0.3, 0.3, 1.05)
        blossom(
            x,
            -0.2 - 0.15 * i / n,
            z,
            size * dice.uniform(0.8, 1.2),
            dice.choice(colours),
            'rose',
            dice.uniform(0, 6),
            dice.uniform(-0.4, 0.5),
            dice.uniform(-0.5, 0.5),
        )


WING = [(0, 0), (0.2, 0.42), (0.5, 0.72), (0.82, 0.74), (0.9, 0.5), (0.76, 0.2), (0.46, 0.02)]


TAIL = [(0, 0), (0.42, -0.04), (0.66, -0.22), (0.62, -0.5), (0.4, -0.66), (0.18, -0.46)]


def butterfly(x, y, z, size=0.3, colour='orange', spots='yellow', spin=0.0, fold=0.45):
    with facing(x, y, z, spin, 0.25):
        for side in (-1, 1):
            with kit._inside(kit._matrix(0, 0, 0, 0, 0, -side * fold)):
                for shape in (WING, TAIL):
                    line = smooth([(a * side, b, 0) for a, b in shape], 4, True)[:, :2] * size
                    line = line[::-1] if (side > 0) == (shape is WING) else line
                    middle = line.mean(0)
                    slab(line, 0.02 * size, 'night', 0.002)
                    with place(0, 0, 0.015 * size):
                        slab(middle + (line - middle) * 0.8, 0.02 * size, colour, 0.002)
                    with place(middle[0] * 1.15, middle[1] * 1.15, 0.03 * size):
                        ball(0, 0, 0, size * 0.1, spots, 0.3, 12)
        ball(0, size * 0.06, size * 0.06, size * 0.07, 'dark', 1, 12)
        tube([(0, -size * 0.32, 0.03 * size), (0, size * 0.1, 0.06 * size)], size * 0.05, 'dark', 8)
        for side in (-1, 1):
            tube(
                [
                    (0, size * 0.1, 0.05 * size),
                    (side * size * 0.1, size * 0.36, 0.05 * size),
                    (side * size * 0.2, size * 0.42, 0.05 * size),
                ],
                size * 0.014,
                'dark',
                5,
            )


def tulip(x, y, z, height=0.8, colour='rose', lean=0.0):
    top = (x + lean, y, z + height)
    tube(smooth([(x, y, z), (x + lean * 0.3, y, z + height * 0.5), top], 5), 0.024, 'young', 7)
    for s in (-1, 1):
        with facing(x, y - 0.03 * s, z, s * 0.24, 0.1, s * 0.5):
            leaf(LONG, 'young*0.9', height * 0.85, 0.4, 0.2, 1.0, False)
    with place(*top):
        lathe(0, 0, -0.02, [(0, 0), (0.07, 0.02), (0.115, 0.1), (0.10, 0.22)], colour + '*0.85', 0.03, 16)
    for i in range(6):
        a = i * math.pi / 3 + 0.3
        with place(top[0] + math.cos(a) * 0.075, top[1] + math.sin(a) * 0.075, top[2] + 0.02):
            ball(0, 0, 0.1, 0.075, colour, 1.9, 12, tint=0.85 + 0.3 * (i % 2))


def scallop(x, y, z, size=0.3, colour='petal', spin=0.0, lean=0.0, ribs=9):
    """A shell seen from its round side."""
    t, r = np.meshgrid(np.linspace(-1.25, 1.25, ribs * 10 + 1), np.linspace(0.03, 1, 16), indexing='xy')
    wave = np.cos(t / 1.25 * ribs * math.pi)
    reach = r * (0.93 + 0.05 * wave * r + 0.1 * np.cos(t))
    points = np.stack(
        [
            np.sin(t) * reach,
            np.cos(t) * reach,
            0.46 * np.sqrt(np.clip(1 - (r * 0.9) ** 2 * 0.95, 0, 1)) * np.clip(r * 5, 0.4, 1) * (0.6 + 0.4 * np.cos(t))
            + 0.035 * wave * r,
        ],
        -1,
    ).reshape(-1, 3)
    faces = kit.grid_faces(16, ribs * 10 + 1)
    normals = kit._soft_normals(points, faces)
    normals[normals[:, 2] < 0] *= -1
    shade = (0.90 + 0.12 * wave + 0.08 * np.cos(r * 22)).reshape(-1, 1) * np.ones(3)
    with facing(x, y, z, spin, lean), place(size=size):
        kit.add(points, normals, [faces], colour, shade, False)
        for s in (-1, 1):
            box(s * 0.14, 0.02, 0.02, 0.24, 0.16, 0.14, colour + '*0.95', 0.05)


def starfish(x, y, z, size=0.3, colour='orange', spin=0.0, lean=0.0):
    t, r = np.meshgrid(np.linspace(0, 2 * math.pi, 101)[:-1], np.linspace(0.01, 1, 14), indexing='xy')
    arm = np.abs(np.cos(t * 2.5)) ** 1.5
    reach = 0.36 + 0.64 * arm
    high = 0.26 * np.sqrt(np.clip(1 - r**2, 0, 1)) * (1 - 0.45 * r * arm)
    points = np.stack([np.cos(t) * r * reach, np.sin(t) * r * reach, high], -1).reshape(-1, 3)
    faces = kit.grid_faces(14, 100, True)
    normals = kit._soft_normals(points, faces)
    normals[normals[:, 2] < 0] *= -1
    with facing(x, y, z, spin, lean), place(size=size):
        kit.add(points, normals, [faces], colour, np.repeat((0.85 + 0.25 * arm).reshape(-1, 1), 3, 1), False)
        for i in range(5):
            a = i * 2 * math.pi / 5
            for k in range(1, 6):
                ball(
                    math.cos(a) * k * 0.155,
                    math.sin(a) * k * 0.155,
                    0.25 * math.sqrt(1 - (k * 0.155) ** 2) * (1 - 0.07 * k) + 0.015,
                    0.045 - 0.005 * k,
                    'cream',
                    0.7,
                    8,
                )


def frond(points, long=0.7, n=26, colour='leaf'):
    """A palm leaf: long leaflets on both sides of a bent rib."""
    line = smooth(points, 10)
    tube(line, np.linspace(0.035, 0.01, len(line)), 'young*0.8', 7)
    dice = random.Random(n + int(10 * points[-1][0]))
    for i in range(n):
        t = 0.08 + 0.92 * i / n
        k = min(int(t * (len(line) - 1)), len(line) - 2)
        at = line[k]
        way = math.atan2(line[k + 1][2] - at[2], line[k + 1][0] - at[0])
        for side in (-1, 1):
            with facing(
                at[0],
                at[1] - 0.02 * side,
                at[2],
                way - math.pi / 2 + side * (1.0 - 0.45 * t),
                dice.uniform(-0.1, 0.3),
                dice.uniform(-0.3, 0.3),
            ):
                leaf(
                    LONG,
                    dice.choice((colour, colour, 'young*0.9')),
                    long * (0.35 + 0.75 * math.sin(math.pi * min(1, 0.2 + t * 0.75))),
                    0.6,
                    0.25,
                    dice.uniform(0.8, 1.12),
                    False,
                )


def pennants(points, colours, n=8, size=0.34):
    line = smooth([(x, -0.12, z) for x, z in sorted(points)], 12)  # from the left to the right they hang down
    tube(line, 0.014, 'cream', 6)
    for i in range(n):
        k = int((i + 0.5) / n * (len(line) - 1))
        at = line[k]
        way = math.atan2(line[k + 1][2] - at[2], line[k + 1][0] - at[0]) if k + 1 < len(line) else 0
        with facing(at[0], at[1], at[2], way, 0.08, 0.2 * math.sin(i * 2.1)):
            slab([(-size * 0.42, 0), (0, -size * 1.05), (size * 0.42, 0)], 0.02, colours[i % len(colours)], 0.006)


def bank(x0, x1, z, thick, seed, rise, colour, y=0.0):
    """Snow, sand or earth heaped up at a corner of the frame."""
    snow_roll(x0, x1, z, thick, seed, 0.45, rise, colour, y, 0.55)


def ribbon_bow(x, y, z, size, colour='bauble'):
    """A flat bow that looks at the viewer."""
    for side in (-1, 1):
        tube(
            smooth(
                [
                    (x, y, z),
                    (x + side * 0.3 * size, y - 0.05, z + 0.28 * size),
                    (x + side * 0.58 * size, y, z + 0.12 * size),
                    (x + side * 0.34 * size, y - 0.06, z - 0.08 * size),
                    (x, y, z),
                ],
                6,
            ),
            0.07 * size + 0.01,
            colour,
            10,
        )
        tube(
            smooth([(x, y, z), (x + side * 0.16 * size, y, z - 0.36 * size), (x + side * 0.34 * size, y, z - 0.66 * size)], 6),
            0.06 * size + 0.01,
            colour,
            10,
        )
    ball(x, y - 0.05, z, 0.13 * size, colour)


def face(size, z, out):
    """Eyes, cheeks and a smile, as on the map."""
    for s in (-1, 1):
        ball(s * size * 0.2, out, z, size * 0.062, 'night', 1.4, 20)
        ball(s * size * 0.185, out - size * 0.05, z + size * 0.035, size * 0.02, 'white', sides=12)
        ball(s * size * 0.37, out + size * 0.085, z - size * 0.13, size * 0.085, 'pink', 0.6, 20)
    tube(
        [
            (math.sin(a) * size * 0.12, out - 0.02 + 0.03 * abs(math.sin(a)), z - size * (0.1 + 0.1 * math.cos(a)))
            for a in np.linspace(-1.35, 1.35, 15)
        ],
        size * 0.021,
        'night',
        8,
    )


VINE = [
    (0, 0),
    (0.2, -0.08),
    (0.46, 0.04),
    (0.52, 0.26),
    (0.44, 0.36),
    (0.5, 0.56),
    (0.34, 0.72),
    (0.22, 0.7),
    (0.12, 0.9),
    (0, 0.98),
]


def lawn(x0, x1, seed, rise):
    """A grassy bank that lies on the frame's lower edge."""
    bank(x0, x1, -0.42, 0.08, seed, rise, 'young*0.8')
    dice = random.Random(seed)
    n = 420
    points = []
    for _ in range(n):
        t = dice.random()
        high = 0.08 * (1 + abs(rise) * (t if rise > 0 else 1 - t) ** 2)
        points.append((x0 + 0.06 + (x1 - x0 - 0.12) * t, dice.uniform(-0.3, 0.05), -0.42 + high * dice.uniform(-0.9, 0.7)))
    blades(points, 0.24, 'young', 0.05, 0.9)
    blades(points[::4], 0.3, 'lime*0.9', 0.045, 0.9)


def sunshade():
    post(0, 0, 0, 0.035, 2.5, 'white')
    for i in range(12):
        a, b = i * math.pi / 6, (i + 1) * math.pi / 6
        rim = lambda t, r, z: (math.cos(t) * r, math.sin(t) * r, z)
        points = np.array([rim(t, r * 0.95, 2.55 - 0.62 * r**1.8) for r in np.linspace(0, 1, 7) for t in np.linspace(a, b, 4)])
        faces = kit.grid_faces(7, 4)
        normals = kit._soft_normals(points, faces)
        normals[normals[:, 2] < 0] *= -1
        kit.add(points, normals, [faces], ('bauble', 'white')[i % 2], np.ones((28, 3)), False)
    ball(0, 0, 2.58, 0.06, 'gold')


def beach_ball():
    for i, colour in enumerate(('bauble', 'white', 'sky', 'white', 'yellow', 'white')):
        t, u = np.meshgrid(np.linspace(i, i + 1, 9) * math.pi / 3, np.linspace(-1.571, 1.571, 17))
        points = np.stack([np.cos(u) * np.cos(t), np.cos(u) * np.sin(t), np.sin(u)], -1).reshape(-1, 3)
        kit.add(points, points, [kit.grid_faces(17, 9)], colour, np.ones((153, 3)), False)


def castle():
    """A sandcastle with a flag."""
    for x, y, r, h in ((0.1, 0.2, 0.34, 1.1), (0.72, 0.1, 0.27, 0.85), (-0.45, 0.1, 0.25, 0.75), (0.35, -0.3, 0.2, 0.5)):
        post(x, y, -0.35, r, h, 'beach', r * 0.86, 28)
        for k in range(8):
            a = k * math.pi / 4
            box(
                x + math.cos(a) * r * 0.76,
                y + math.sin(a) * r * 0.76,
                h - 0.37,
                r * 0.3,
                r * 0.3,
                0.1,
                'beach*1.04',
                0.02,
                turn=a,
            )
    box(0.15, 0.0, -0.35, 1.2, 0.3, 0.55, 'beach*0.97', 0.03)
    with place(0.1, 0.2, 0.72):
        tube([(0, 0, 0), (0, 0, 0.62)], 0.018, 'wood', 6)
    with facing(0.1, 0.18, 1.32):
        slab([(0, 0), (0, -0.24), (0.36, -0.12)], 0.02, 'bauble', 0.005)
    with facing(0.12, -0.22, -0.32):
        slab([(-0.1, 0), (0.1, 0), (0.1, 0.2), (0.05, 0.27), (-0.05, 0.27), (-0.1, 0.2)], 0.05, 'dark*1.2', 0.005)


def sunflower(x, y, z, size):
    with facing(x, y, z, x * 3, 0.1):
        for ring, n in ((1.0, 15), (0.86, 13)):
            for i in range(n):
                with place(0, 0, 0.04 * (1 - ring), (i + ring) * 2 * math.pi / n):
                    leaf(PLAIN, 'gilt', size * ring, 0.3, 0.1, 1.05, False)
        ball(0, 0, 0.02, size * 0.42, 'chocolate', 0.35, 24)
        for i in range(40):
            a, r = i * 2.4, size * 0.4 * math.sqrt(i / 40)
            ball(
                math.cos(a) * r,
                math.sin(a) * r,
                0.02 + size * 0.14 * math.sqrt(1 - (r / size / 0.42) ** 2),
                size * 0.035,
                'wood*1.4' if i % 2 else 'chocolate',
                sides=6,
            )


@picture('giant_pumpkin', (-2.4, -0.7, 2.4, 3.7), lift=10, rests=(0, -0.2, 1.75, 0.34))
def giant_pumpkin():
    gourd(0, 0, -0.25, 1.85, 'squash', 13, 0.80, -math.pi / 2)
    face(1.95, 1.0, -1.83)
    for i, (x, z, spin, size) in enumerate(
        (
            (-1.5, -0.1, 1.1, 0.9),
            (1.55, -0.05, -1.0, 0.95),
            (-1.05, -0.22, 1.7, 0.7),
            (1.05, -0.25, -1.9, 0.7),
            (0.75, 2.75, -1.0, 0.75),
            (-0.6, 2.7, 1.2, 0.6),
        )
    ):
        with facing(x, -1.2 if z < 1 else -0.2, z, spin, 0.35):
            leaf(VINE, 'vine', size, 0.3, 0.5, 1.0)
    tube(
        smooth([(0.2, 0, 2.6), (0.9, -0.3, 2.95), (1.3, -0.4, 2.7), (1.45, -0.4, 2.85), (1.35, -0.4, 2.95)], 8), 0.03, 'young', 8
    )
