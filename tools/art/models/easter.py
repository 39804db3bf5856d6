"""Painted eggs in the grass, willow catkins and a proud hen."""

from camera import MODELS, model, moving
from garlands import *

kit.PAINTS |= {'painted': (1, 1, 1, 0.03, 6, 'gloss'), 'shell': (1.0, 0.90, 0.74, 0.0, 6, 'neon')}
DYES = {
    'rose': (0.94, 0.13, 0.30),
    'sky': (0.10, 0.50, 0.92),
    'sun': (1.0, 0.60, 0.03),
    'mint': (0.10, 0.66, 0.36),
    'lilac': (0.46, 0.20, 0.84),
    'white': (1.0, 0.96, 0.88),
}


def zigzag(up, around):
    """Designs of eggs return for each point: 0 for the ground colour, 1 for the pattern, 2 for fine lines."""
    wave = 0.13 * (np.abs((around * 7 / math.pi) % 2 - 1) * 2 - 1)
    band = np.abs(up - 0.02 + wave)
    return np.where(band < 0.13, 1, np.where((np.abs(np.abs(up) - 0.62) < 0.05) | (band < 0.05), 2, 0))


def dots(up, around):
    row = np.round(up / 0.36)
    far = np.hypot(up - row * 0.36, ((around * 5 / math.pi + row / 2 + 0.5) % 1 - 0.5) * 0.6 * np.cos(up))
    return np.where(far < 0.115, np.where(row % 2 == 0, 1, 2), 0)


def hoops(up, around):
    wave = up + 0.06 * np.sin(around * 6)
    return np.where(np.abs(wave) < 0.2, 1, np.where(np.abs(np.abs(wave) - 0.42) < 0.08, 2, np.where(np.abs(wave) > 0.95, 1, 0)))


def egg(x, y, z, size=0.3, ground='rose', pattern='sun', fine='white', design=zigzag, spin=0.0, lean=0.0, part=(-1.58, 1.58)):
    """A painted egg; size is half its width, (x, y, z) its middle. `part` limits it to latitudes in radians; cuts are jagged."""
    rows, columns = (90, 140) if size > 0.2 else (50, 70)
    up = np.linspace(*part, rows)[:, None] + np.zeros(columns)[None]
    around = (np.arange(columns) * 2 * math.pi / columns)[None] + 0 * up
    teeth = 0.10 * (np.abs((around * 6 / math.pi) % 2 - 1) * 2 - 1)
    for edge, inside in ((part[0], part[0] > -1.5), (part[1], part[1] < 1.5)):
        if inside:
            up = up + teeth * np.clip(1 - np.abs(up - edge) / 0.4, 0, 1)
    reach = np.cos(up) * (1 - 0.14 * np.sin(up))
    points = np.stack([reach * np.cos(around), reach * np.sin(around), 1.28 * np.sin(up)], -1).reshape(-1, 3)
    outs = np.stack([np.cos(up) * np.cos(around), np.cos(up) * np.sin(around), 0.8 * np.sin(up) + 0.12], -1).reshape(-1, 3)
    kinds = design(up, around).reshape(-1)
    tint = np.array([DYES[ground], DYES[pattern], DYES[fine]])[kinds] * (0.86 + 0.16 * np.sin(up)).reshape(-1, 1)
    with place(x, y, z, spin, pitch=lean, size=size):
        add(points, outs, [grid_faces(rows, columns, True)], 'painted', tint, False)
        if part != (-1.58, 1.58):  # the inside glows a little, because no sun reaches it
            add(points * 0.97, -outs, [grid_faces(rows, columns, True)], 'shell', np.ones((len(points), 3)), False)


EGGS = (
    ('rose', 'sun', 'white', zigzag),
    ('sky', 'white', 'sun', dots),
    ('sun', 'rose', 'white', hoops),
    ('lilac', 'sun', 'white', dots),
    ('mint', 'white', 'sun', zigzag),
)


def some_egg(i, x, y, z, size, lean=0.0, spin=0.0):
    ground, pattern, fine, design = EGGS[i % 5]
    egg(x, y, z, size, ground, pattern, fine, design, spin, lean)


def chick(x, y, z, size=0.3, look=0.0):
    """A chick that faces -y; size is half its width."""
    with place(x, y, z, look, size=size):
        ball(0, 0, 0, 1, 'yellow', 0.95, 28)
        ball(0, -0.06, 1.02, 0.74, 'yellow*1.05', sides=28)
        for s in (-1, 1):
            ball(s * 0.9, 0.02, 0.06, 0.5, 'yellow*0.9', 0.85, 16, pitch=s * 0.5, stretch=0.5)
            ball(s * 0.3, -0.68, 1.14, 0.11, 'night', 1.2, 14)
            ball(s * 0.28, -0.77, 1.19, 0.035, 'white', sides=8)
            ball(s * 0.47, -0.58, 0.95, 0.12, 'pink', 0.7, 12)
        lathe(0, -0.7, 0.96, [(0.14, 0), (0, 0.32)], 'orange', 0.02, 14, tilt=math.pi / 2)
        for i in (-1, 0, 1):
            tube(smooth([(0, 0, 1.7), (0.06 * i, 0, 1.88), (0.16 * i, -0.03, 1.98)], 4), 0.04, 'yellow', 6)


def nest(radius=0.5, high=0.22):
    """A straw nest around the origin."""
    dice = random.Random(3)
    for i in range(110):
        a, long = dice.uniform(0, 2 * math.pi), dice.uniform(0.5, 1.1)
        r, z = radius * dice.uniform(0.86, 1.08), high * dice.uniform(0, 1)
        line = [
            (r * math.cos(a + k * long), r * math.sin(a + k * long), z + dice.uniform(-0.03, 0.05)) for k in (0, 0.33, 0.66, 1)
        ]
        tube(line, radius * 0.045, ('straw', 'pale straw', 'straw*0.8')[i % 3], 5)
    post(0, 0, 0, radius * 0.94, high * 0.5, 'straw*0.7')


def daffodil(x, y, z, height=0.7, lean=0.0, size=0.17):
    top = (x + lean, y - 0.04, z + height)
    tube(smooth([(x, y, z), (x + lean * 0.3, y, z + height * 0.5), top], 5), 0.02, 'young', 7)
    for s in (-1, 1):
        with facing(x, y - 0.02 * s, z, s * 0.2, 0.1, s * 0.5):
            leaf(LONG, 'young*0.9', height * 0.85, 0.4, 0.2, 1.0, False)
    blossom(*top, size, 'yellow', 'orange', lean * 3, 0.1, -lean, 6)
    with facing(*top, 0, 0.1, -lean):
        lathe(0, 0, 0.02, [(size * 0.2, 0), (size * 0.27, size * 0.3), (size * 0.38, size * 0.5)], 'orange', 0.01, 20)


def catkins(points, n=16, seed=1, size=0.075):
    """A willow's branch along (x, z)."""
    line = smooth([(x, 0.0, z) for x, z in points], 10)
    tube(line, np.linspace(0.045, 0.018, len(line)), 'wood*1.3', 8)
    dice = random.Random(seed)
    for i in range(n):
        k = int((i + 0.6) / n * (len(line) - 2))
        way = math.atan2(line[k + 1][2] - line[k][2], line[k + 1][0] - line[k][0])
        a = way + (0.85, -0.85)[i % 2] + dice.uniform(-0.2, 0.2)
        x, y, z = line[k]
        far = dice.uniform(0.1, 0.17)
        end = (x + math.cos(a) * far, y - 0.1, z + math.sin(a) * far)
        tube([(x, y, z), end], 0.014, 'wood*1.3', 6)
        with place(*end, pitch=math.pi / 2 - a):
            ball(0, 0, size * 0.9, size, ('snow', 'petal white')[i % 2], 1.6, 14)
            post(0, 0, -0.02, size * 0.66, size * 0.5, 'wood', size * 0.8, 12)
        if i % 3 == 0:
            with facing(x, y - 0.05, z, a - math.pi / 2 + 0.5, 0.2):
                leaf(PLAIN, 'lime', dice.uniform(0.18, 0.26), 0.3, 0.3, 1.05)


def hung_egg(i, x, y, z, size, cord=0.2):
    """An egg that hangs on a ribbon; (x, y, z) is the upper end of the ribbon, `cord` its length."""
    tube([(x, y, z), (x, y, z - cord)], 0.016, 'white', 6)
    some_egg(i, x, y, z - cord - size * 1.28, size, spin=i)
    ribbon_bow(x, y - size * 0.3, z - cord, size * 0.95, ('rose', 'sky', 'yellow', 'purple', 'mint')[(i + 2) % 5])


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1.7)
def egg_tree():
    tube(smooth([(0, 0, 0), (0.03, 0, 0.35), (-0.02, 0, 0.75), (0, 0, 1.0)], 6), np.linspace(0.075, 0.05, 19), 'white', 12)
    for z in (0.16, 0.34, 0.5):
        box(0.05, -0.05, z, 0.07, 0.03, 0.02, 'dark', 0.005, turn=VIEWER)
    crown = [(0, 0, 1.1, 0.30), (0.24, -0.06, 1.0, 0.2), (-0.1, 0.24, 1.0, 0.2), (-0.16, -0.24, 0.98, 0.21), (0, 0, 1.38, 0.2)]
    foliage(crown, 'lime', 0.075, 0.75)
    with place(0, 0, 0, VIEWER):
        for i, (x, z) in enumerate(((-0.34, 0.86), (0.32, 0.86), (0, 0.76), (-0.2, 1.14), (0.2, 1.18), (0.0, 1.46))):
            tube([(x, -0.36, z + 0.12), (x, -0.36, z + 0.2)], 0.01, 'white', 5)
            some_egg(i, x, -0.36 + 0.1 * (z > 1.3), z, 0.078, spin=i)
        for i, x in enumerate((-0.26, 0.24)):
            some_egg(i + 2, x, -0.28, 0.09, 0.085, 0.5 - i)
    for x, y in ((0.3, -0.1), (-0.15, -0.35), (0.2, 0.25), (-0.32, 0.02)):
        tuft(x, y, 0.8)
        flower(x * 0.8, y * 0.9, 0, 0.17, 'yellow', 'orange', 0.04)


def egg_nest():
    nest(0.72, 0.3)
    egg(0, 0, 0.82, 0.58, part=(-1.58, 0.28), spin=VIEWER)
    with place(0, 0, 0, VIEWER):
        for i, (x, y) in enumerate(((-0.78, -0.34), (0.74, -0.42), (0.98, 0.0))):
            some_egg(i + 1, x, y, 0.15, 0.13, 0.4 - 0.4 * i, i)
        for x, y in ((-0.95, 0.0), (0.42, -0.85), (-0.3, -0.88)):
            daffodil(x, y, 0, 0.34, 0.04, 0.1)
            tuft(x + 0.08, y, 0.9)


def hatching(out):
    """The chick looks out and lifts the upper half of the egg."""
    if out:
        with place(0, 0, 0.72 + 0.38 * out, VIEWER):
            chick(0, 0, 0, 0.40)
    egg(0, 0, 0.82, 0.58, part=(-1.58, 0.28), spin=VIEWER)
    with place(0, 0, 0.82 + 0.75 * out, VIEWER, tilt=-0.55 * out):
        egg(0, 0, 0, 0.58, part=(0.28, 1.58))


moving('surprise_egg', 2, 2, 2.5, egg_nest, chick=(lambda: hatching(0), (0, 0, 0.1)))
for _step in (2, 3, 4):
    model(2, 2, 2.5, f'surprise_egg.chick{_step}', shadow=False)(lambda out=(_step - 1) / 3: hatching(out))


# ---- the windows ---------------------------------------------------------------------------------


@picture('easter_left', (-1.2, -0.95, 3.2, 3.3))
def easter_left():
    catkins([(-0.5, 0.5), (-0.72, 1.5), (-0.6, 2.5), (-0.3, 2.95)], 14, 3, 0.095)
    catkins([(-0.2, 0.5), (0.05, 1.4), (0.4, 2.05)], 9, 4, 0.085)
    with place(-0.14, 0.2, -0.4, size=1.35):
        nest(0.62, 0.3)
    with place(-0.1, 0.1, -0.12, -0.85, size=2.9):
        MODELS['hen.stand']['build']()
    for i, (x, z, size) in enumerate(((-0.68, 0.0, 0.24), (0.42, 0.02, 0.26), (0.88, -0.16, 0.18), (1.24, -0.22, 0.13))):
        some_egg(i, x, -0.75, z, size, 0.3 * math.sin(i * 2), i)
    lawn(-1.06, 2.9, 5, -1.6)
    for x in (1.75, 2.15):
        blossom(x, -0.6, -0.24, 0.13, 'yellow', 'orange', x, 0.3, petals=6)


@picture('easter_right', (-3.2, -0.95, 1.2, 3.3))
def easter_right():
    for x, tall, lean in ((0.62, 1.9, 0.0), (0.5, 2.35, -0.03), (0.08, 1.9, -0.12), (-0.36, 1.25, -0.12)):
        daffodil(x, 0.5, -0.35, tall, lean, 0.32)
    egg(0.42, 0, 0.42, 0.62, 'lilac', 'sun', 'white', zigzag, 0.2, 0.12)
    egg(-0.40, -0.4, 0.0, 0.32, 'sky', 'white', 'sun', dots, 0.4, -0.3)
    chick(-0.84, -0.9, -0.14, 0.21, 0.3)
    some_egg(2, -1.3, -0.5, -0.22, 0.15, 0.7)
    lawn(-2.9, 1.06, 6, 1.6)


@picture('easter_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def easter_top():
    for side, flip in both:
        catkins([(flip(x), z) for x, z in ((-0.4, 0.0), (0.5, 0.16), (1.6, 0.02), (2.6, 0.1), (3.5, -0.06))], 30, 5 + side)
        catkins([(flip(x), z) for x, z in ((-0.2, 0.3), (0.7, -0.08), (1.9, 0.2), (2.8, -0.04))], 20, 9 + side)
        for i, (x, size, cord) in enumerate(
            ((0.02, 0.31, 0.2), (0.78, 0.2, 0.16), (1.4, 0.17, 0.3), (2.0, 0.15, 0.14), (2.6, 0.13, 0.2))
        ):
            hung_egg(i + side, flip(x), -0.45, 0.0, size, cord)


@picture('easter_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def easter_crest():
    for side in (-1, 1):
        for k in range(7):
            with facing(side * 2.75 + (k - 3) * 0.08, 0.1, -0.5, (3 - k) * 0.19, 0.1):
                leaf(LONG, ('young', 'lime*0.8')[k % 2], 0.95, 0.4, 0.2, 1.0, False)
        egg(
            side * 2.82,
            -0.3,
            0.02,
            0.37,
            *(('rose', 'sun') if side < 0 else ('sky', 'white')),
            design=(zigzag, dots)[side > 0],
            lean=side * 0.2,
        )
        some_egg(2 + side, side * 2.36, -0.6, -0.28, 0.22, side * -0.5)
        blossom(side * 3.14, -0.8, -0.38, 0.22, 'yellow', 'orange', 0.3, 0.1, petals=6)


@picture('easter_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def easter_sign():
    for k in range(13):
        with facing((k - 6) * 0.07, 0.3, -0.62, (6 - k) * 0.055, 0.1):
            leaf(LONG, ('young', 'lime*0.8')[k % 2], 0.78 + 0.08 * (k % 3), 0.4, 0.2, 1.0, False)
    egg(0.02, -0.2, 0.14, 0.50, 'rose', 'sun', 'white', zigzag, lean=0.12)
    egg(-0.42, -0.7, -0.40, 0.25, 'sky', 'white', 'sun', dots, lean=-0.5)
    egg(0.42, -0.7, -0.42, 0.24, 'lilac', 'sun', 'white', hoops, lean=0.5)
    blossom(0.0, -1.0, -0.52, 0.22, 'yellow', 'orange', 0.2, 0.1, petals=6)
