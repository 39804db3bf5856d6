"""Carpets, mosaic and pomegranates, by the light of evening lamps."""

from camera import model, moving
from garlands import *

kit.PAINTS |= {
    'brass': (0.96, 0.50, 0.10, 0.05, 6, 'gloss'),
    'turquoise': (0.02, 0.42, 0.46, 0.07, 6, 'gloss'),
    'lapis': (0.03, 0.10, 0.42, 0.06, 6, 'gloss'),
    'pomegranate': (0.72, 0.035, 0.045, 0.10, 4, 'gloss'),
    'clay': (0.86, 0.52, 0.28, 0.08, 5),
    'dusk light': (1.0, 0.50, 0.10, 0.0, 4, 'glow'),
    'lit glass': (1.0, 1.0, 1.0, 0.02, 5, 'paper'),
}
RED, BLUE, SAND, TEAL = (0.60, 0.02, 0.035), (0.02, 0.07, 0.30), (1.0, 0.80, 0.50), (0.02, 0.38, 0.40)
WEAVES = (
    (RED, BLUE, SAND, TEAL),
    (BLUE, RED, SAND, (0.9, 0.35, 0.04)),
    (TEAL, RED, SAND, BLUE),
    ((0.86, 0.36, 0.05), BLUE, SAND, RED),
)


def woven(u, v, shape, weave):
    """The carpet's colour at u, v from 0 to 1; shape is its height for a width of one."""
    field, border, line, heart = (np.array(c) for c in weave)
    x, y = (u - 0.5) * 2, (v - 0.5) * 2 * shape
    rim = np.minimum(1 - np.abs(x), shape - np.abs(y))
    far = np.abs(x) / 0.62 + np.abs(y) / (0.70 * shape)
    leaves_ = (np.cos(x * 13) * np.cos(y * 13) > 0.55) & (far > 1.06)
    tint = np.where(leaves_[..., None], line, field)
    for limit, colour in ((1.0, line), (0.92, border), (0.66, line), (0.58, heart), (0.30, line), (0.20, field)):
        tint = np.where((far < limit + 0.035 * np.cos(np.arctan2(y, x) * 12))[..., None], colour, tint)
    beads = (np.abs(rim - 0.14) < 0.055) & (np.sin((x + y) * 18) * np.sin((x - y) * 18) > 0.1)
    tint = np.where((rim < 0.27)[..., None], line, tint)
    tint = np.where((rim < 0.24)[..., None], border, tint)
    tint = np.where(beads[..., None], line, tint)
    return np.where((rim < 0.035)[..., None], line, tint)


def carpet(width, height, weave=0, bend=None, fine=130, fringe=True):
    """A carpet that hangs from z = 0 and faces -y. bend(points) gives it another shape."""
    rows = max(12, round(fine * height / width))
    u, v = np.meshgrid(np.linspace(0, 1, fine), np.linspace(0, 1, rows))
    points = np.stack([(u - 0.5) * width, 0.018 * width * np.sin(u * 11) * v, -v * height], -1)
    bend = bend or (lambda p: p)
    points = bend(points).reshape(-1, 3)
    faces = grid_faces(rows, fine)
    normals = kit._soft_normals(points, faces)
    normals[normals[:, 1] > 0] *= -1
    grain = 0.93 + 0.09 * np.sin(v * rows * 2.1)[..., None]
    add(points, normals, [faces], 'ground', (woven(u, v, height / width, WEAVES[weave % 4]) * grain).reshape(-1, 3), False)
    if fringe:
        for end in (0, 1):
            for k in range(int(width / 0.055)):
                t = (k + 0.5) / int(width / 0.055)
                a, b = (
                    bend(np.array([[[(t - 0.5) * width, -0.01, -end * height + way * (end * 2 - 1)]]]))[0, 0]
                    for way in (0, -0.09)
                )
                tube([a, b], 0.012, 'cream', 5)


def roll(radius, high, weave=0, lean=0.0, x=0, y=0, z=0):
    """A rolled carpet that stands."""
    with place(x, y, z, pitch=lean):
        around = lambda p: np.stack(
            [radius * np.sin(p[..., 0] / radius), -radius * np.cos(p[..., 0] / radius), p[..., 2] + high], -1
        )
        carpet(2 * math.pi * radius, high, weave, around, 90, False)
        line = [
            (0.97 * radius * (1 - t * 0.85) * math.sin(t * 19), -0.97 * radius * (1 - t * 0.85) * math.cos(t * 19), high)
            for t in np.linspace(0, 1, 90)
        ]
        post(0, 0, high - 0.03, radius * 0.97, 0.02, 'rose*0.7', sides=40, edge=0.004)
        tube(line, radius * 0.075, 'cream', 6)
        for at in (0.25, 0.75):
            lathe(0, 0, high * at, [(radius, 0), (radius * 1.06, 0.01), (radius * 1.06, 0.05), (radius, 0.06)], 'brass', 0.01, 30)


def pomegranate(x, y, z, size, spin=0.0, opened=False):
    """A pomegranate. If it is `opened`, the viewer sees its seeds."""
    with place(x, y, z, pitch=spin, size=size):
        ball(0, 0, 0, 0.5, 'pomegranate', 0.94, 36)
        for i in range(6):
            a = i * math.pi / 3
            tube(
                [
                    (0.09 * math.cos(a), 0.09 * math.sin(a), 0.42),
                    (0.11 * math.cos(a), 0.11 * math.sin(a), 0.56),
                    (0.19 * math.cos(a), 0.19 * math.sin(a), 0.68),
                ],
                [0.06, 0.05, 0.012],
                'pomegranate*1.25',
                8,
            )
        if opened:
            with place(0, -0.20, -0.02, tilt=math.pi / 2):
                post(0, 0, 0.06, 0.41, 0.20, 'cream', 0.40, sides=40, edge=0.03)
                for i in range(44):
                    a, r = i * 2.4, 0.36 * math.sqrt((i + 0.5) / 44)
                    ball(r * math.cos(a), r * math.sin(a), 0.275, 0.052, 'ruby', 1.1, 12)


def mosaic_lamp(x, y, z, size=0.5, hue=0, cord=0.0):
    """A drop of coloured glass in brass; it hangs from z."""
    tones = np.array([(0.85, 0.03, 0.03), (0.0, 0.40, 0.46), (1.0, 0.48, 0.03), (0.03, 0.07, 0.60), (1.0, 0.78, 0.36)])
    rows, columns = 15, 24
    corners, outs, tints = [], [], []
    reach = lambda t: math.sin(math.pi * (0.07 + 0.86 * t)) ** 0.75 * (1.08 - 0.28 * t)
    spot = lambda t, a: (reach(t) * math.cos(a), reach(t) * math.sin(a), (t - 0.5) * 2.1)
    for i in range(rows):
        for k in range(columns):
            a, b = ((k + e + 0.5 * (i % 2)) * 2 * math.pi / columns for e in (0.06, 0.94))
            low, high = ((i + e) / rows for e in (0.06, 0.94))
            quad = [spot(low, a), spot(low, b), spot(high, b), spot(high, a)]
            middle = np.mean(quad, 0)
            corners += quad
            outs += [middle * (1, 1, 0.6)] * 4
            star = (abs((k + (i % 2) / 2) % 8 - 4) + abs(i - 7)) // 2
            tints += [tones[int(star + hue) % 5] * (0.95 + 0.25 * math.sin(i * 7 + k * 5))] * 4
    with place(x, y, z - size * (1.32 + cord), size=size):
        lathe(0, 0, -1.05, [(reach(t) * 0.97, t * 2.1) for t in np.linspace(0, 1, 14)], 'brass*0.6', 0.01, 40)
        add(corners, outs, [np.arange(len(corners)).reshape(-1, 4)], 'lit glass', np.array(tints), False)
        lathe(0, 0, 0.92, [(0.40, 0), (0.42, 0.05), (0.20, 0.22), (0.07, 0.34), (0, 0.36)], 'brass', 0.02, 30)
        lathe(0, 0, -1.34, [(0, 0), (0.07, 0.04), (0.05, 0.10), (0.22, 0.26), (0.24, 0.34), (0, 0.34)], 'brass', 0.02, 30)
        tube([(0, 0, 1.26), (0, 0, 1.34 + cord)], 0.035, 'brass', 8)


def tassel(x, y, z, size, colour='brass'):
    with place(x, y, z, size=size):
        ball(0, 0, -0.10, 0.13, colour, sides=14)
        lathe(0, 0, -0.72, [(0, 0), (0.20, 0.0), (0.10, 0.50), (0, 0.52)], colour, 0.02, 18)


def star(size, colour, high=0.03, points=8):
    line = [(math.cos(i * math.pi / points) * r, math.sin(i * math.pi / points) * r) for i, r in enumerate((1, 0.76) * points)]
    slab([(u * size, v * size) for u, v in line], high, colour, 0.006)


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.5)
def carpet_stand():
    with place(0, 0, 0, VIEWER):
        for x in (-0.50, 0.50):
            post(x, 0.12, 0, 0.04, 1.30, 'wood*1.3', sides=12)
            ball(x, 0.12, 1.33, 0.06, 'brass')
        tube([(-0.54, 0.12, 1.22), (0.54, 0.12, 1.22)], 0.035, 'wood*1.3', 10)
        with place(0, 0.08, 1.25):
            carpet(0.84, 1.08, 0, lambda p: p + np.stack([0 * p[..., 0], 0.22 * p[..., 2] ** 2 * -0.8, 0 * p[..., 0]], -1))
        roll(0.10, 0.70, 2, -0.12, 0.44, -0.16)
        roll(0.09, 0.52, 3, 0.10, -0.46, -0.18)
        with place(0.08, -0.36, 0.10):
            pomegranate(0, 0, 0, 0.21, 0.2)
            pomegranate(-0.18, -0.03, -0.01, 0.19, -0.3, True)


def basin():
    with place(turn=math.pi / 8):
        post(0, 0, 0, 0.98, 0.06, 'clay', sides=8)
        lathe(
            0, 0, 0.06, [(0.88, 0), (0.90, 0.30), (0.96, 0.32), (0.96, 0.40), (0.76, 0.40), (0.74, 0.20)], 'turquoise', 0.015, 8
        )
    for i in range(8):
        a = i * math.pi / 4 - math.pi / 8
        with place(0.845 * math.cos(a), 0.845 * math.sin(a), 0.21, a + math.pi / 2, math.pi / 2):
            for x in (-0.2, 0, 0.2):
                with place(x, 0, 0):
                    star(0.088, ('lapis', 'white', 'lapis')[round(x * 5) + 1], 0.02)
                    star(0.040, 'brass', 0.03)
    post(0, 0, 0.06, 0.76, 0.20, 'water', sides=40)


def water(beat):
    """A bowl that runs over; its jets and rings go on from picture to picture."""
    for k in range(3):
        r = 0.24 + (k + beat / 4) * 0.17
        tube([(r * math.cos(a), r * math.sin(a), 0.272) for a in np.linspace(0, 2 * math.pi, 41)], 0.008, 'foam', 6)
    lathe(
        0,
        0,
        0.24,
        [(0.16, 0), (0.10, 0.10), (0.08, 0.36), (0.14, 0.44), (0.44, 0.56), (0.46, 0.62), (0.40, 0.62), (0, 0.54)],
        'turquoise',
        0.03,
        32,
    )
    for i in range(16):
        a = i * math.pi / 8
        ball(0.455 * math.cos(a), 0.455 * math.sin(a), 0.83, 0.034, ('brass', 'lapis')[i % 2], sides=12)
    post(0, 0, 0.80, 0.39, 0.035, 'water', sides=32)
    lathe(0, 0, 0.80, [(0.09, 0), (0.05, 0.10), (0.05, 0.26), (0.10, 0.32), (0, 0.36)], 'brass', 0.02, 20)
    for i in range(8):
        a = i * math.pi / 4 + math.pi / 8
        for k in range(9):
            t = (k + beat / 4) / 9
            r, z = 0.05 + 0.62 * t, 1.15 + 1.05 * t - 1.90 * t * t
            ball(r * math.cos(a), r * math.sin(a), z, 0.036 - 0.010 * t, 'foam', 1.2, 10)


moving('mosaic_fountain', 2, 2, 1.7, basin, water=(lambda: water(0), (0, 0, 0.3)))
for _beat in (1, 2, 3):
    model(2, 2, 1.7, f'mosaic_fountain.water{_beat + 1}', shadow=False)(lambda beat=_beat: water(beat))


# ---- the windows ---------------------------------------------------------------------------------


def spread(x0, x1, weave):
    """A carpet that lies on the frame's lower edge and hangs over it."""
    with place((x0 + x1) / 2, -0.25, -0.12):
        carpet(
            x1 - x0,
            0.62,
            weave,
            lambda p: p + np.stack([0 * p[..., 0], 0 * p[..., 0], 0.03 * np.sin(p[..., 0] * 4)], -1),
            260,
            False,
        )
        tube([(x0 - (x0 + x1) / 2, 0, 0.01), (x1 - (x0 + x1) / 2, 0, 0.01)], 0.03, 'brass', 8)
    for i in range(int((x1 - x0) / 0.2)):
        tassel(x0 + 0.1 + i * 0.2, -0.3, -0.70, 0.16)


@picture('persia_left', (-1.2, -0.95, 3.2, 3.3))
def persia_left():
    roll(0.30, 3.15, 0, -0.03, -0.68, 0.5, -0.35)
    roll(0.27, 2.70, 1, 0.03, -0.05, 0.45, -0.35)
    roll(0.26, 2.15, 3, 0.07, 0.46, 0.35, -0.35)
    spread(-1.12, 2.9, 2)
    pomegranate(-0.62, -0.8, 0.16, 0.60, 0.25)
    pomegranate(0.02, -0.95, 0.12, 0.58, -0.1, True)
    pomegranate(0.56, -0.75, 0.06, 0.46, -0.3)


@picture('persia_right', (-3.2, -0.95, 1.2, 3.3))
def persia_right():
    tube(
        smooth([(0.98, 0.3, -0.3), (0.98, 0.3, 2.4), (0.88, 0.3, 2.95), (0.50, 0.2, 3.05), (0.33, 0.2, 2.82)], 8),
        0.045,
        'brass',
        12,
    )
    mosaic_lamp(0.34, 0, 2.86, 0.46, 0)
    mosaic_lamp(0.82, -0.3, 2.02, 0.31, 2)
    with place(0.22, 0.2, -0.30):  # a jug
        lathe(
            0,
            0,
            0,
            [(0, 0), (0.30, 0), (0.24, 0.08), (0.42, 0.42), (0.36, 0.72), (0.13, 0.98), (0.12, 1.22), (0.22, 1.34), (0, 1.3)],
            'lapis',
            0.05,
            44,
        )
        lathe(0, 0, 0.40, [(0.43, 0), (0.44, 0.03), (0.435, 0.10), (0.42, 0.12)], 'brass', 0.01, 44)
        tube(smooth([(0.12, 0, 1.16), (0.50, 0, 1.10), (0.52, 0, 0.80), (0.38, 0, 0.62)], 8), 0.042, 'brass', 10)
    spread(-2.9, 1.12, 0)
    pomegranate(-0.45, -0.8, 0.10, 0.50, 0.2)
    pomegranate(0.72, -0.8, 0.12, 0.52, -0.2)


@picture('persia_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def persia_top():
    for side, flip in both:
        n = 5
        for i in range(n):  # a valance
            x = 0.02 + 0.68 * i
            with place(flip(x), -0.05, 0.20):
                rows, columns = 40, 44
                u, v = np.meshgrid(np.linspace(-1, 1, columns), np.linspace(0, 1, rows))
                low = 0.28 + 0.30 * np.cos(u * math.pi / 2) ** 0.8
                points = np.stack([u * 0.34, -0.10 * np.sin(v * 2) + 0 * u, -v * low], -1).reshape(-1, 3)
                tint = np.array(((RED, BLUE, TEAL)[(i + side) % 3])) * np.ones((rows, columns, 1))
                tint = np.where((v > 0.84)[..., None], np.array(SAND), tint)
                tint = np.where((np.abs(np.abs(u) * 1.6 + np.abs(v - 0.42) * 3 - 0.72) < 0.16)[..., None], np.array(SAND), tint)
                tint = np.where((np.abs(u) * 1.6 + np.abs(v - 0.42) * 3 < 0.30)[..., None], np.array((0.9, 0.35, 0.04)), tint)
                add(
                    points,
                    np.tile((0, -1, 0.2), (len(points), 1)),
                    [grid_faces(rows, columns)],
                    'ground',
                    tint.reshape(-1, 3),
                    False,
                )
            tassel(flip(x), -0.2, -0.36, 0.26)
        tube([(flip(-0.34), -0.1, 0.20), (flip(3.2), -0.1, 0.20)], 0.055, 'brass', 12)
        ball(flip(-0.38), -0.1, 0.20, 0.11, 'brass')
        mosaic_lamp(flip(-0.42), -0.6, 0.10, 0.36, 1 + side)


@picture('persia_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def persia_crest():
    for side in (-1, 1):
        for spin in (0.9, -0.8, 2.3, -2.3):
            with facing(side * 2.82, 0, 0.04, side * spin):
                leaf(PLAIN, 'leaf', 0.72, 0.3, 0.2, 1.0, False)
        pomegranate(side * 2.86, -0.2, 0.06, 0.86, side * 0.22)
        pomegranate(side * 2.46, -0.8, -0.22, 0.58, side * -0.3, True)


@picture('persia_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def persia_sign():
    with place(-0.08, 0.2, 0.68, pitch=-0.12):
        carpet(1.16, 1.26, 1)
    pomegranate(0.40, -0.8, -0.40, 0.62, 0.16, True)


@room
def bazaar():
    """A court at dusk: arches with carpets between them, domes behind, lamps everywhere."""
    xs, ys = np.meshgrid(np.linspace(-40, 40, 801), np.linspace(-5, 40, 600))
    a, b = xs / 1.5 % 1 - 0.5, ys / 1.5 % 1 - 0.5
    far = np.minimum(np.maximum(np.abs(a), np.abs(b)), (np.abs(a) + np.abs(b)) * 0.72)
    tint = np.where((far < 0.34)[..., None], np.array((0.02, 0.30, 0.38)), np.array((0.86, 0.52, 0.28)))
    for limit, colour in ((0.22, (0.98, 0.74, 0.42)), (0.13, (0.04, 0.08, 0.36))):
        tint = np.where((far < limit)[..., None], np.array(colour), tint)
    points = np.stack([xs, ys, 0 * xs], -1).reshape(-1, 3)
    add(points, np.tile((0, 0, 1.0), (len(points), 1)), [grid_faces(*xs.shape)], 'ground', tint.reshape(-1, 3), False)
    turns = np.linspace(0, math.pi, 25)
    arch = [(1.8 * math.copysign(abs(math.cos(t)) ** 0.8, math.cos(t)), 2.0 + 1.7 * math.sin(t) ** 1.25) for t in turns]
    for i in range(-4, 5):  # the arcade
        x = i * 4.6
        box(x, 21, 0, 1.0, 1.6, 4.3, 'clay', 0.05)
        box(x, 20.15, 0, 1.2, 0.3, 0.8, 'turquoise', 0.03)
        with facing(x, 20.2, 3.5):
            star(0.42, 'lapis', 0.05)
            star(0.20, 'brass', 0.09)
        with facing(x + 2.3, 20.9, 0):
            slab([*arch, (-1.9, 4.3), (1.9, 4.3)], 0.6, 'clay', 0.01)
        tube([(x + 2.3 + u, 20.2, v) for u, v in arch], 0.13, 'turquoise', 8)
        if i not in (-1, 0):
            with place(x + 2.3, 20.6, 3.1):
                carpet(2.6, 2.9, i, fine=70, fringe=False)
        ball(x + 2.3, 19.4, 3.3, 0.28, 'dusk light', 1.3, 16)
        tube([(x + 2.3, 19.4, 3.5), (x + 2.3, 19.4, 4.3)], 0.03, 'brass', 6)
    box(0, 21, 4.3, 46, 1.7, 0.45, 'clay*1.1', 0.05)
    for i in range(-28, 29):
        with facing(i * 0.8, 20.1, 4.52):
            star(0.25, ('turquoise', 'lapis')[i % 2], 0.04)
    for x, y, r, z in ((-11.5, 31, 2.5, 4.3), (-5.0, 35, 1.7, 5.0), (4.8, 34, 1.8, 4.6), (11.0, 30, 2.4, 4.5)):
        post(x, y, 0, r * 0.94, z, 'clay', sides=40)
        onion = [
            (0.94, 0),
            (1.04, 0.22),
            (1.06, 0.48),
            (0.94, 0.80),
            (0.70, 1.10),
            (0.40, 1.34),
            (0.14, 1.54),
            (0.03, 1.72),
            (0, 1.74),
        ]
        lathe(x, y, z, [(r * u, r * v) for u, v in onion], 'turquoise*1.3', 0.3, 56)
        ball(x, y, z + r * 1.80, 0.22, 'brass', 1.5)
        for k in range(16):
            t = k * math.pi / 8
            with place(x, y, z - 1.2, t):
                box(0, -r * 0.94, 0, r * 0.22, 0.2, 0.9, ('lapis', 'dusk light')[k % 2], 0.04)
    for side in (-1, 1):
        for k, (x, y) in enumerate(((5.6, 12), (8.2, 15), (6.6, 9))):
            for n in range(4 + k):
                roll(0.26, 2.4 - 0.25 * n, n + k, 0, side * x + (n - 2) * 0.56, y + 0.1 * n)
