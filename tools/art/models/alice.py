"""A tea party in a garden maze: the cups are too large and the doors too small."""

from camera import MODELS, model, moving
from garlands import *

kit.PAINTS['china'] = (1, 1, 1, 0.01, 6, 'gloss')
GLAZES = {'plum': (0.62, 0.08, 0.30), 'teal': (0.02, 0.36, 0.38), 'apricot': (0.98, 0.42, 0.12), 'blue': (0.10, 0.24, 0.70)}


def china(profile, glaze, stripes=9):
    """A round body of (radius, height) from below: striped, with a dotted band and a golden line below its rim."""
    line = smooth([(r, 0, z) for r, z in profile], 30)
    n = stripes * 16
    around = (np.arange(n) * 2 * math.pi / n)[None]
    t = np.linspace(0, 1, len(line))[:, None]
    points = np.stack([line[:, :1] * np.cos(around), line[:, :1] * np.sin(around), line[:, 2:] + 0 * around], -1).reshape(-1, 3)
    faces = grid_faces(len(line), n, True)
    normals = kit._soft_normals(points, faces)
    normals[(normals * (points * (1, 1, 0))).sum(1) < 0] *= -1
    petal = np.abs(np.sin(around * stripes / 2)) ** 0.7
    dot = np.hypot((t - 0.83) / 0.055, (((around * stripes / math.pi) % 1) - 0.5) * 2.6) < 0.75
    coloured = np.where(t < 0.7, t < 0.30 + 0.38 * petal, (t > 0.74) & (t < 0.92) & ~dot)
    tint = np.where(coloured[..., None], np.array(GLAZES[glaze]), np.array((1.0, 0.95, 0.86)))
    tint = np.where((np.abs(t - 0.72) < 0.012)[..., None], (1.0, 0.56, 0.08), tint)
    add(points, normals, [faces], 'china', tint.reshape(-1, 3), False)


def cup(x, y, z, size=0.5, glaze='plum', turn=0.0, saucer=True, lean=0.0):
    """Size is half its width, its handle points to x; it stands on z."""
    with place(x, y, z, turn, pitch=lean, size=size):
        if saucer:
            lathe(0, 0, 0, [(0, 0), (0.6, 0), (1.32, 0.16), (1.34, 0.2), (0.6, 0.08), (0, 0.08)], 'china*0.95', 0.03, 60)
            tube([(1.34 * math.cos(a), 1.34 * math.sin(a), 0.19) for a in np.linspace(0, 2 * math.pi, 61)], 0.03, 'gold', 8)
        with place(0, 0, 0.08 * saucer):
            china([(0.44, 0), (0.42, 0.08), (0.66, 0.24), (0.86, 0.58), (0.93, 0.92), (1.0, 1.14)], glaze)
            lathe(0, 0, 0, [(0, 0.3), (0.6, 0.4), (0.84, 0.75), (0.97, 1.14)], 'cream', 0.02, 48)
            post(0, 0, 0.88, 0.9, 0.05, 'honey*0.62', sides=48)
            tube([(math.cos(a), math.sin(a), 1.14) for a in np.linspace(0, 2 * math.pi, 61)], 0.04, 'gold', 10)
            ear_ = smooth([(0.9, 0, 0.9), (1.18, 0, 1.02), (1.42, 0, 0.80), (1.3, 0, 0.46), (0.78, 0, 0.36)], 8)
            tube(ear_, 0.085, 'china', 14)


def teapot(x, y, z, size=0.5, glaze='teal', turn=0.0, lean=0.0):
    """A teapot. Its spout points to x, and down when the pot leans."""
    with place(x, y, z, turn, pitch=lean, size=size):
        china([(0.5, 0), (0.52, 0.06), (0.92, 0.40), (1.0, 0.78), (0.80, 1.18), (0.46, 1.36)], glaze)
        lathe(0, 0, 1.30, [(0, 0), (0.50, 0), (0.46, 0.1), (0.2, 0.26), (0, 0.28)], 'china', 0.05, 40)
        tube([(0.48 * math.cos(a), 0.48 * math.sin(a), 1.34) for a in np.linspace(0, 2 * math.pi, 41)], 0.04, 'gold', 8)
        ball(0, 0, 1.68, 0.13, 'gold')
        spout = smooth([(0.82, 0, 0.45), (1.16, 0, 0.62), (1.28, 0, 1.0), (1.52, 0, 1.24)], 8)
        tube(spout, np.linspace(0.22, 0.10, len(spout)), 'china', 18)
        handle = smooth([(-0.84, 0, 1.02), (-1.30, 0, 1.18), (-1.50, 0, 0.78), (-1.26, 0, 0.40), (-0.88, 0, 0.40)], 8)
        tube(handle, 0.085, 'china', 14)


def key(x, y, z, size=0.5, spin=0.0):
    """A golden key, `size` long; its bow is at the top."""
    with facing(x, y, z, spin), place(size=size):
        for k in range(3):
            a = math.pi / 2 + (k - 1) * 1.9
            u, v = 0.13 * math.cos(a), 0.33 + 0.13 * math.sin(a)
            tube([(u + 0.11 * math.cos(b), v + 0.11 * math.sin(b), 0) for b in np.linspace(0, 2 * math.pi, 21)], 0.04, 'gold', 10)
        tube([(0, 0.26, 0), (0, -0.5, 0)], 0.045, 'gold', 12)
        for v, long in ((-0.44, 0.2), (-0.3, 0.15)):
            box(long / 2, v, -0.035, long, 0.07, 0.07, 'gold', 0.015)


def hedge(x, y, z, wide, deep, high, fine=0.09):
    """A hedge, clipped straight."""
    box(x, y, z, wide, deep, high, 'deep leaf*0.9', 0.04)
    dice = np.random.default_rng(random.randrange(1 << 30))
    low, size = np.array((x - wide / 2, y - deep / 2, z)), np.array((wide, deep, high))
    for axis, side in ((1, 0), (2, 1), (0, 0), (0, 1)):
        others = np.delete(size, axis)
        points = dice.random((int(2.6 * others.prod() / fine**2), 3))
        points[:, axis] = side
        points = low + points * size
        outs = np.zeros_like(points)
        outs[:, axis] = 2 * side - 1
        tint = dice.uniform(0.8, 1.15, (len(points), 1)) * (0.75 + 0.4 * (points[:, 2:] - z) / high) * np.ones(3)
        leaves(points, outs, fine, 'leaf', tint)


def small_door(x, y, z, size=1.0, turn=0.0, colour='purple'):
    with place(x, y, z, turn, size=size):
        door(0, 0, 0, 0.42, 0.74, colour=colour, frame='plank', arched=True)
        ball(0, -0.1, 0.56, 0.075, 'lamp', sides=14)
        box(0, -0.16, -0.05, 0.66, 0.26, 0.06, 'pale stone', 0.02)


def sugar(x, y, z, size=0.14, turn=0.3):
    box(x, y, z, size, size, size * 0.9, 'snow', size * 0.14, turn=turn)


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.45)
def tiny_door():
    hedge(0, 0, 0, 0.84, 0.42, 0.78, 0.075)
    for x in (-0.28, 0.28):
        foliage([(x, 0, 0.94, 0.17)], 'leaf', 0.06)
    foliage([(0, 0, 0.98, 0.24), (0, 0, 1.24, 0.13)], 'leaf', 0.06)
    for i in range(6):
        a = -2.4 + i * 0.5
        ball(0.23 * math.cos(a), 0.23 * math.sin(a), 0.94 + 0.06 * (i % 2), 0.04, ('pink', 'white')[i % 2], sides=12)
    small_door(0, -0.21, 0.03, 0.62)
    for i, (x, y) in enumerate(((0.02, -0.36), (-0.03, -0.46))):
        box(x, y, 0, 0.2, 0.09, 0.025, 'pale stone', 0.01, turn=0.1 * i)
    for x in (-0.33, 0.32):
        flower(x, -0.32, 0, 0.2, 'pink', 'yellow', 0.05)
        tuft(x * 0.8, -0.3, 0.7)


def waiting_cup():
    with place(0, 0, 0, VIEWER):
        cup(0.16, 0, 0, 0.60, 'plum')
        teapot(-0.64, 0, 1.56, 0.42, 'teal', lean=0.6)
        for i, (x, y, size) in enumerate(((-0.72, -0.34, 0.2), (-0.50, -0.58, 0.17), (0.92, -0.50, 0.18))):
            sugar(x, y, 0, size, 0.4 * i)
        small_door(0.16, -0.56, 0.10, 0.42)
    for x, y in ((-0.8, -0.2), (0.3, -0.85), (0.85, 0.2)):
        tuft(x, y, 0.9)


def pouring(beat):
    """The stream of tea; `beat` is the number of the picture."""
    with place(0, 0, 0, VIEWER):
        t = np.linspace(0, 1, 25)
        wobble = 0.012 * np.sin(t * 16 - beat * 2.1)
        stream = [(0.14 + 0.05 * math.sin(k * 1.5) + w, 0, 1.67 - 1.0 * k**1.4) for k, w in zip(t, wobble)]
        tube(stream, 0.045 + 0.01 * np.sin(t * 20 - beat * 2.1), 'honey*0.8', 12)
        for k in range(3):
            r = 0.09 + 0.12 * ((k + beat / 3) % 3)
            tube(
                [(0.18 + r * math.cos(a), r * math.sin(a), 0.63) for a in np.linspace(0, 2 * math.pi, 33)], 0.012, 'honey*1.1', 6
            )
        for k in range(5):
            a = k * 1.3 + beat
            ball(0.18 + 0.16 * math.cos(a), 0.12 * math.sin(a), 0.70 + 0.05 * ((k + beat) % 3), 0.022, 'honey', sides=10)


moving('tea_fountain', 2, 2, 2.4, waiting_cup, tea=(lambda: pouring(0), (0, 0, 0.1)))
for _beat in (2, 3):
    model(2, 2, 2.4, f'tea_fountain.tea{_beat}', shadow=False)(lambda beat=_beat - 1: pouring(beat))


# ---- the windows ---------------------------------------------------------------------------------


def tiles(x0, x1):
    """A chequered edge of the garden's path."""
    n = round((x1 - x0) / 0.29)
    for i in range(n):
        x = x0 + (i + 0.5) * (x1 - x0) / n
        box(x, -0.1, -0.56, 0.28, 0.5, 0.16, ('cream', 'teal')[i % 2], 0.03)


@picture('alice_left', (-1.2, -0.95, 3.2, 3.3))
def alice_left():
    cup(-0.12, 0, -0.40, 0.66, 'plum', math.pi)
    cup(-0.06, 0, 0.36, 0.52, 'teal', 0.2, False, 0.08)
    cup(-0.14, 0, 0.92, 0.42, 'apricot', math.pi - 0.3, False, 0.06)
    teapot(-0.10, 0, 1.38, 0.36, 'blue', 0.25, 0.05)
    for i, (x, z, size) in enumerate(((0.94, -0.40, 0.26), (1.26, -0.40, 0.2), (1.0, -0.17, 0.2))):
        sugar(x, -0.6, z, size, 0.3 + 0.5 * i)
    tiles(-1.1, 2.8)


@picture('alice_right', (-3.2, -0.95, 1.2, 3.3))
def alice_right():
    hedge(0.20, 0.4, -0.42, 1.62, 0.6, 1.5, 0.15)
    post(0.2, 0.4, 1.0, 0.05, 0.5, 'wood')
    foliage([(0.2, 0.4, 1.62, 0.46), (0.2, 0.4, 2.26, 0.26)], 'leaf', 0.12)
    small_door(0.2, 0.06, -0.38, 1.36)
    for i, (x, z) in enumerate(((-0.40, 0.88), (-0.12, 1.0), (0.76, 0.8), (0.5, 0.98), (-0.05, 1.7), (0.42, 1.5), (0.2, 2.24))):
        blossom(x, -0.2, z, 0.14, ('pink', 'petal white')[i % 2], 'yellow', i)
    key(-0.84, -0.5, 0.0, 0.72, 0.5)
    tiles(-2.8, 1.1)


@picture('alice_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def alice_top():
    green = ((PLAIN, 'leaf'), (PLAIN, 'vine'), (PLAIN, 'young'))
    for side, flip in both:
        leaf_swag(
            [(flip(x), z) for x, z in ((-0.3, 0.05), (0.8, 0.1), (2.0, 0.04), (3.5, 0.1))], 190, 0.24, 0.13, green, 4 + side
        )
        hung = ((0.02, -0.92, 0.36, 'plum'), (1.02, -0.66, 0.24, 'teal'), (2.0, -0.56, 0.2, 'apricot'))
        for i, (x, z, size, glaze) in enumerate(hung):
            tube([(flip(x), -0.3, 0), (flip(x), -0.3, z + size * 1.1)], 0.016, 'pink', 6)
            cup(flip(x), -0.5, z, size, glaze, math.pi * side, False, (0.16, -0.16)[side])
        for x, size in ((0.56, 0.56), (1.54, 0.44), (2.5, 0.4)):
            tube([(flip(x), -0.3, 0), (flip(x), -0.3, -0.24)], 0.014, 'pink', 6)
            key(flip(x), -0.4, -0.24 - size * 0.45, size, 0.1)
        for i, x in enumerate((-0.2, 0.42, 1.28, 1.8, 2.72, 3.2)):
            blossom(flip(x), -0.5, 0.08 + 0.05 * (-1) ** i, 0.15, ('pink', 'petal white')[i % 2], 'yellow', i)


@picture('alice_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def alice_crest():
    for side in (-1, 1):
        with place(side * 2.72, 0, -0.38, tilt=0.22):
            cup(0, 0, 0, 0.42, ('plum', 'apricot')[side > 0], math.pi * (side < 0))
        blossom(side * 2.36, -0.8, -0.36, 0.2, 'pink', 'yellow', 0.4)
        sugar(side * 3.06, -0.8, -0.44, 0.2, 0.5)


@picture('alice_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def alice_sign():
    with place(-0.06, 0, -0.66, tilt=0.2):
        cup(0, 0, 0, 0.55, 'plum')
        small_door(0, -0.46, 0.13, 0.60, colour='teal')
        cup(0.04, 0, 0.56, 0.42, 'teal', math.pi, False, -0.12)
        sugar(0.10, -0.1, 1.06, 0.2, 0.5)
    key(0.54, -0.9, -0.34, 0.6, -0.35)


@room
def maze():
    """Under the open sky: hedges around a chequered court, with a tea set for giants."""
    for i in range(-7, 8):
        for k in range(12):
            box(i * 1.7, -3 + k * 1.7, -0.2, 1.68, 1.68, 0.2, ('cream', 'teal*1.5')[(i + k) % 2], 0.03)
    for side in (-1, 1):
        hedge(side * 7.0, 14.5, 0, 8.4, 1.2, 3.9, 0.3)
        hedge(side * 9.2, 9.0, 0, 1.6, 9, 2.9, 0.26)
        hedge(side * 5.4, 11.0, 0, 3.4, 1.2, 2.2, 0.22)
        small_door(side * 5.0, 10.3, 0.1, 1.5, colour=('purple', 'teal')[side > 0])
        for x, low in ((side * 3.0, 3.9), (side * 9.6, 3.9)):
            foliage([(x, 14.5, low + 0.5, 0.9), (x, 14.5, low + 1.7, 0.55)], 'leaf', 0.22)
        for x, y, size in ((side * 4.2, 22, 1.5), (side * 9.5, 24, 1.9), (side * 14, 26, 2.0)):
            foliage([(x, y, 4.4, size), (x + 1.2, y, 4.0, size * 0.8), (x - 1.1, y, 3.9, size * 0.8)], 'young', 0.35)
        for i in range(7):
            blossom(
                side * (3.9 + i * 0.5), 10.2, 1.9 + 0.2 * math.sin(i * 2.4), 0.22, ('pink', 'petal white')[i % 2], 'yellow', i
            )
    hedge(0, 19, 0, 9, 1.2, 4.0, 0.34)
    small_door(0, 18.3, 0, 2.0)
    cup(-6.0, 11.0, 2.2, 1.45, 'plum', math.pi)
    teapot(6.0, 11.0, 2.2, 1.3, 'apricot', math.pi)
