"""Renders pictures that only windows show: the guide's hand, the mine's stones and its field.

Usage: blender -b -noaudio -P tools/art/windows.py -- [--to FOLDER] [--quick] [NAME or PATTERN ...]
"""

import json, os, sys

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
sys.dont_write_bytecode = True
from scipy.ndimage import gaussian_filter
from toys import *
import draw
from PIL import Image
from draw import Picture
from closeup import GOODS, develop
from kit import blades, box, post, rock

GOODS.clear()  # only this file's pictures
FRONTS = {'../ui/hand': (20, 12), **{f'../mine/stone{i}': (43, 82) for i in (1, 2, 3, 4)}}  # their front pixels


# ---- the hand that shows how --------------------------------------------------------------------------


@good('../ui/hand', (112, 118), size=(128, 128))
def hand(skin='#ffc08a', sleeve=BLUE):
    """A fist with one finger out, which points to the upper left."""
    paint = dye(skin, 'wax', 0.01)
    with place(pitch=-0.62):
        block(0, 0, 0, 1.26, 0.86, 1.12, paint, 0.36, 0.03)
        stalk([(-0.40, 0.0, 0.75), (-0.41, -0.04, 1.40), (-0.38, -0.08, 2.12)], (0.27, 0.24, 0.20), paint)
        ball(-0.38, -0.08, 2.13, 0.20, paint, 1, 18)
        ball(-0.38, -0.235, 2.20, 0.11, dye('#ffe0c4', 'wax', 0), 1, 14, stretch=0.9)
        for i, x in enumerate((-0.02, 0.30, 0.58)):
            stalk(
                [(x, 0.10, 0.96), (x, -0.20, 1.26 - i * 0.05), (x, -0.50, 1.06 - i * 0.05), (x, -0.52, 0.74)],
                (0.18, 0.19, 0.18, 0.15),
                paint,
            )
        stalk(
            [(-0.62, -0.18, 0.34), (-0.66, -0.46, 0.66), (-0.30, -0.62, 0.84), (0.02, -0.66, 0.80)],
            (0.24, 0.21, 0.19, 0.17),
            paint,
        )
        ball(0.02, -0.66, 0.80, 0.17, paint, 1, 16)
        kit.post(0, 0, -0.22, 0.58, 0.26, dye('#ffffff', 'soft', 0.01), sides=40, edge=0.08)
        kit.post(0, 0, -0.80, 0.66, 0.64, dye(sleeve, 'soft', 0.02), sides=40, edge=0.08)


# ---- the mine: a field of 6 x 6 stones in a rock wall, and what flies when one bursts -------------------

STONES = {  # x, y, size, tone: from the back to the front
    'stone1': (
        (-0.46, 0.78, 0.62, 0),
        (0.50, 0.80, 0.60, 1),
        (0.66, -0.10, 0.52, 0),
        (-0.68, -0.06, 0.50, 2),
        (0.44, -0.72, 0.54, 1),
        (-0.40, -0.74, 0.58, 0),
        (0.02, 0.02, 0.70, 2),
    ),
    'stone2': (
        (0.02, 0.86, 0.64, 1),
        (-0.66, 0.52, 0.50, 2),
        (0.68, 0.50, 0.52, 0),
        (-0.56, -0.30, 0.60, 1),
        (0.62, -0.74, 0.48, 2),
        (-0.16, -0.84, 0.54, 0),
        (0.30, -0.10, 0.66, 2),
    ),
    'stone3': (
        (0.10, 0.30, 1.05, 3),
        (-0.74, 0.50, 0.42, 1),
        (-0.62, -0.62, 0.50, 4),
        (0.66, -0.70, 0.46, 0),
        (0.04, -0.92, 0.36, 2),
    ),
    'stone4': (
        (-0.44, 0.62, 0.72, 4),
        (0.56, 0.66, 0.62, 3),
        (0.42, -0.42, 0.82, 1),
        (-0.58, -0.40, 0.62, 0),
        (-0.18, -0.94, 0.38, 3),
    ),
}
TONES = '#8c9096', '#9a948c', '#a6a6a4', '#968c82', '#7e8894'
DEEP = '#67626e', '#736a64', '#5f6570'  # of the rock around them


def boulder(x, y, z, size, colour, seed, squash=0.8):
    rock(x, y, z, size, dye(colour, 'soft', 0.16, 5), squash, 14, 16, seed)


for _name, _heap in STONES.items():

    @good('../mine/' + _name, (82, 80), math.radians(48), (86, 84))
    def stones(heap=_heap, name=_name):
        """A heap that fills a cell."""
        for i, (x, y, size, tone) in enumerate(heap):
            boulder(x, y, 0, size, TONES[tone], i * 7 + len(heap) + ord(name[-1]))


for _i, (_tone, _seed) in enumerate(zip(TONES, (5, 8, 12)), 1):
    good(f'../mine/shard{_i}', 36, math.radians(40), (40, 40))(lambda t=_tone, s=_seed: boulder(0, 0, 0, 1, t, s, 0.9))


CELLS, DOWN = 6, math.radians(62)  # the field, and how far one looks down on it


@good('../mine/wall', (634.4, 630.4), DOWN, (640, 636), rim=False)
def wall():
    """The field's earth, a hollow for each stone, among the rocks. Each of the 6 x 6 cells measures 80 pixels; the first
    begins at (81, 89)."""
    deep = CELLS / math.sin(DOWN)
    half = np.array([CELLS, deep]) / 2
    x, y = np.meshgrid(np.linspace(-half[0] - 0.3, half[0] + 0.3, 331), np.linspace(-half[1] - 0.3, half[1] + 0.3, 361))
    u, v = (x / CELLS + 0.5) * CELLS % 1 - 0.5, (y / deep + 0.5) * CELLS % 1 - 0.5
    hollow = step(0.50, 0.30, (np.abs(u) ** 3.4 + np.abs(v) ** 3.4) ** (1 / 3.4))
    dice = np.random.default_rng(4)
    rough = sum(gaussian_filter(dice.standard_normal(x.shape), size) * size for size in (1.5, 4, 11))
    sheet(
        np.stack([x, y, 0.03 * rough - 0.16 * hollow], -1),
        dye('#ffffff', 'soft', 0.18, 4),
        blend('#7d5a3c', '#3f2a1c', hollow * 0.85 + 0.12 * rough),
    )
    for _ in range(60):
        px, py = dice.uniform(-half, half)
        boulder(px, py, -0.04, dice.uniform(0.03, 0.075), TONES[dice.integers(3)], dice.integers(99), 0.7)
    for far, size, step_ in ((0.40, 0.44, 0.54), (0.20, 0.25, 0.40)):
        for side in (-1, 1):
            for at in np.arange(-half[1] - far, half[1] + far, step_):
                boulder(
                    side * (half[0] + far) + dice.uniform(-0.06, 0.06),
                    at,
                    0,
                    size * dice.uniform(0.85, 1.15),
                    DEEP[dice.integers(3)],
                    dice.integers(999),
                    0.8,
                )
            for at in np.arange(-half[0] - far, half[0] + far, step_):
                boulder(
                    at,
                    side * (half[1] + far * 1.1) + dice.uniform(-0.06, 0.06),
                    0,
                    size * dice.uniform(0.85, 1.15),
                    DEEP[dice.integers(3)],
                    dice.integers(999),
                    0.8,
                )


# ---- inside the cave ---------------------------------------------------------------------------------------


def crystal(r, high, tones, n=6):
    """A crystal that grows upwards from z = 0."""
    at = lambda size, z, i: (size * r * math.cos(i * 2 * math.pi / n), size * r * math.sin(i * 2 * math.pi / n), z)
    sides = [
        side
        for i in range(n)
        for side in (
            [at(0.8, 0, i), at(0.8, 0, i + 1), at(1, high * 0.72, i + 1), at(1, high * 0.72, i)],
            [at(1, high * 0.72, i), at(1, high * 0.72, i + 1), (0, 0, high)],
        )
    ]
    dark, main, light = tones
    lit = [-0.7 * np.mean(c, 0)[0] / r for c in sides]
    facets(
        sides,
        dye('#ffffff', 'gem', 0),
        [blend(blend(dark, main, np.array(0.6 + l)), light, np.array(0.3 * (k % 2) + 0.6 * l - 0.1)) for k, l in enumerate(lit)],
    )


RUBY, MOON = ('#8a0a2a', '#f0205a', '#ffb0c8'), ('#3a4ac0', '#6aa8ff', '#e4f4ff')


def cluster(x, y, size, tones, seed):
    dice = np.random.default_rng(seed)
    with place(x, y, 0, size=size):
        for i in range(7):
            a = i * 0.9 + dice.uniform(0, 0.4)
            far = 0 if not i else dice.uniform(0.3, 0.62)
            with place(far * math.cos(a), far * math.sin(a) * 0.7, -0.1, pitch=far * math.cos(a) * 0.75, tilt=-0.2 * far):
                crystal(dice.uniform(0.17, 0.24) * (1.3 if not i else 1), 1.7 if not i else dice.uniform(0.7, 1.25), tones)


@good('../cave/inside', (752, 392), math.radians(14), (760, 400), rim=False)
def cave():
    """A wide look through a gap in the rock: crystals, rubies and the miners' lamps."""
    dice = np.random.default_rng(8)
    night = '#3a3050', '#453a5c', '#332a48'
    for z in np.arange(0, 2.3, 0.56):
        for x in np.arange(-3.6, 3.7, 0.8):
            boulder(
                x + dice.uniform(-0.2, 0.2),
                2.6 + 0.25 * math.sin(x * 2 + z),
                z - 0.4,
                dice.uniform(0.62, 0.8),
                night[dice.integers(3)],
                dice.integers(999),
                0.9,
            )
    kit.box(0, 2.7, 0, 7.2, 0.1, 2.95, dye(night[0], 'soft', 0.1))
    block(0, 0.9, -0.3, 7.9, 3.6, 0.3, dye('#5c4c5e', 'soft', 0.2, 3), 0.1)
    for x, y, size, tones, seed in (
        (-2.5, 1.5, 1.25, RUBY, 1),
        (2.6, 1.5, 1.35, MOON, 2),
        (-0.9, 2.0, 0.95, MOON, 3),
        (1.0, 2.0, 1.0, RUBY, 4),
        (-3.3, 0.5, 0.7, MOON, 5),
        (3.4, 0.5, 0.72, RUBY, 6),
    ):
        cluster(x, y, size, tones, seed)
    with place(0, 0.6, 0, size=1.05):
        many_rubies(1.2, 0.62, 26, 0.40)
    for side in (-1, 1):  # a prop with its lamp
        with place(side * 1.95, 0.7, 0):
            kit.box(0, 0, 0, 0.24, 0.24, 3.1, wood('#a8703a'), 0.04)
            kit.box(side * -0.26, 0, 2.2, 0.5, 0.10, 0.10, wood('#a8703a'), 0.02)
            ball(side * -0.46, -0.02, 1.86, 0.20, dye('#ffe27a', 'flame', 0), 1.25, 18)
            kit.post(side * -0.46, -0.02, 2.04, 0.14, 0.07, dye('#5a4632', 'steel', 0))
            kit.post(side * -0.46, -0.02, 1.58, 0.14, 0.06, dye('#5a4632', 'steel', 0))
    kit.box(0, 0.7, 2.96, 4.6, 0.26, 0.26, wood('#b87a40'), 0.04)
    rim = [(-4.3 + 8.6 * t, 3.75 + 0.25 * math.sin(t * 9), 0.62) for t in np.linspace(0, 1, 15)]
    rim += [(side * (4.15 + 0.18 * math.sin(z * 3)), z, 0.66) for side in (-1, 1) for z in np.arange(-0.2, 3.9, 0.62)]
    rim += [(x, -0.55, 0.48) for x in np.arange(-3.7, 3.8, 0.68)]
    for x, z, size in rim:
        boulder(
            x + dice.uniform(-0.1, 0.1),
            -0.7,
            z - size * 0.6,
            size * dice.uniform(0.88, 1.12),
            TONES[dice.integers(3)],
            dice.integers(999),
            0.95,
        )


# ---- the bottom of the sea -----------------------------------------------------------------------------------


def coral(colour, seed):
    """Branches that fork three times."""
    dice = np.random.default_rng(seed)
    paint = dye(colour, 'wax', 0.05)

    def grow(start, way, long, thick, left):
        end = start + way * long
        middle = (start + end) / 2 + dice.normal(0, 0.03, 3)
        stalk([tuple(start), tuple(middle), tuple(end)], (thick, thick * 0.78), paint)
        ball(*end, thick * 0.8, paint, 1, 12)
        for side in (-1, 1) if left else ():
            turned = way + np.array([side * dice.uniform(0.45, 0.7), dice.uniform(-0.2, 0.2), 0.1])
            grow(end, turned / np.linalg.norm(turned), long * 0.74, thick * 0.76, left - 1)

    grow(np.array([0, 0, -0.1]), np.array([0, 0, 1.0]), 0.46, 0.13, 3)


def kelp(high, colour, seed):
    dice = np.random.default_rng(seed)
    for i in range(4):
        x = dice.uniform(-0.2, 0.2)
        far = high * dice.uniform(0.7, 1.05)
        sway = dice.uniform(0.14, 0.24) * (1, -1)[i % 2]
        leaf(
            [(x, 0, -0.1), (x + sway, 0, far * 0.3), (x - sway, 0, far * 0.62), (x + sway * 0.6, 0, far)],
            0.26,
            colour,
            (0, -1, 0.1),
            0.15,
            7,
            0,
            0.8,
        )


@good('../submarine/seabed', (756, 170), math.radians(16), (760, 176), rim=False)
def seabed():
    dice = np.random.default_rng(6)
    x, y = np.meshgrid(np.linspace(-5.6, 5.6, 260), np.linspace(-0.9, 2.4, 90))
    high = 0.16 * np.sin(x * 0.9 + 1) + 0.10 * np.sin(x * 2.1 + y) + 0.03 * np.sin(x * 11 + 4 * np.sin(y * 3)) + 0.12 * y
    sheet(np.stack([x, y, high], -1), dye('#ffffff', 'soft', 0.10, 4), blend('#e8c888', '#fff0c4', 0.5 + 2 * high))
    for at, size in ((-4.6, 0.62), (-3.9, 0.36), (4.5, 0.66), (3.7, 0.34), (0.9, 0.26), (-1.3, 0.20)):
        boulder(at, 1.0 + 0.3 * math.sin(at * 5), 0.1, size, TONES[dice.integers(3)], dice.integers(99))
    for at, high, tone, seed in (
        (-5.0, 1.75, '#2f9a5a', 1),
        (-3.2, 1.15, '#4ab45a', 2),
        (3.0, 1.25, '#2f9a5a', 3),
        (5.0, 1.6, '#4ab45a', 4),
        (-0.2, 0.75, '#4ab45a', 5),
    ):
        with place(at, 1.2, 0.1):
            kelp(high, tone, seed)
    for at, size, tone, seed in (
        (-2.3, 0.66, '#ff7a8a', 1),
        (1.9, 0.72, '#ff9a4a', 2),
        (4.0, 0.50, '#c87af0', 3),
        (-4.2, 0.5, '#ffb83a', 4),
    ):
        with place(at, 0.6, 0.1, size=size):
            coral(tone, seed)
    for at, turn, tone in ((-0.9, 0.2, '#ff6a3a'), (2.9, 0.7, '#ffa83a')):
        with place(at, -0.3, 0.16, turn, size=0.26):
            cookie(soft_star(1.0, 0.42), 0.26, dye(tone, 'soft', 0.1), 0.1, 0.12)


def fish(body, stripe, fins, high=0.62):
    """A fish that swims to the right; its stripes run round its body."""
    tone = lambda points, around, t: np.where((np.sin(t * 15 + 0.6) > 0.55)[..., None], (1.0, 1.0, 1.0), np.array(rgb(body)))
    for up in (1, -1):
        leaf([(-0.95, 0, 0), (-1.35, 0, 0.22 * up), (-1.72, 0, 0.60 * up)], 0.52, fins, (0, -1, 0), 0.1, 0, 0.9)
    leaf([(-0.45, 0.02, 0.34), (-0.25, 0.02, 0.78), (-0.55, 0.02, 1.02)], 0.85, fins, (0, -1, 0), 0.1, 0, 0.8)
    leaf([(-0.05, 0.02, -0.34), (-0.25, 0.02, -0.66), (-0.50, 0.02, -0.82)], 0.5, fins, (0, -1, 0), 0.1, 0, 0.8)
    with place(pitch=math.pi / 2):
        spun(
            [(0.0, -1.05), (0.16, -0.95), (0.42, -0.45), (high, 0.15), (0.52, 0.62), (0.26, 0.96), (0.0, 1.05)],
            dye('#ffffff', 'wax', 0.01),
            form=lambda points, around, t: points * (1, 0.55, 1),
            tone=tone,
        )
    leaf([(0.15, -0.36, -0.08), (-0.10, -0.52, -0.18), (-0.36, -0.50, -0.30)], 0.34, fins, (0, -1, 0.3), 0.1, 0, 0.8)
    ball(0.62, -0.24, 0.14, 0.17, dye('#ffffff', 'wax', 0), 1, 18)
    ball(0.67, -0.38, 0.15, 0.09, dye('#1a1a2a', 'wax', 0), 1, 14)


for _name, _colours in {
    'fish1': ('#ff7a1a', '#ffffff', '#ff9a3a'),
    'fish2': ('#3a6ae8', '#ffffff', '#ffd23a'),
    'fish3': ('#f06a9a', '#ffffff', '#f8a8c8'),
}.items():
    good('../submarine/' + _name, (82, 58), size=(88, 64), rim=False)(lambda colours=_colours: fish(*colours))


# What passes near the submarine; its colours are those of things under water.
@good('../submarine/reef1', (150, 138), math.radians(8), (156, 144), rim=False)
def reef1():
    boulder(-0.5, 0.2, 0.1, 0.62, '#5f7f98', 3)
    boulder(0.45, 0.0, 0.0, 0.42, '#56748c', 8)
    with place(0.15, 0.5, 0):
        kelp(1.7, '#1f8a6a', 6)
    with place(0.75, -0.3, -0.1, size=0.6):
        coral('#d06a94', 5)


@good('../submarine/reef2', (168, 118), math.radians(8), (174, 124), rim=False)
def reef2():
    boulder(0.6, 0.2, 0.0, 0.5, '#5f7f98', 5)
    with place(-0.5, 0.2, -0.1, size=0.95):
        coral('#d08a5a', 7)
    with place(0.15, 0.3, -0.1, size=0.7):
        coral('#8a6ad0', 9)
    with place(1.05, 0.3, 0):
        kelp(1.0, '#2a9a6a', 8)


def sea():
    """The bed under water that grows lighter towards the top, with rays of the sun; for the submarine's window."""
    p = Picture(760, 420)
    t = np.clip(p.ys / 420, 0, 1)[..., None]
    tones = [draw.rgb(c) for c in ('#7fe0f0', '#2fa4dc', '#12568e')]
    water = np.where(t < 0.45, tones[0] + (tones[1] - tones[0]) * t / 0.45, tones[1] + (tones[2] - tones[1]) * (t - 0.45) / 0.55)
    for at, wide, strong in ((90, 46, 0.34), (210, 26, 0.22), (330, 60, 0.30), (470, 30, 0.20), (600, 52, 0.26)):
        off = np.abs(p.xs - at - p.ys * 0.34) / (wide * (0.5 + p.ys / 420))
        ray = np.clip(1 - off, 0, 1) ** 1.5 * strong * np.clip(1 - p.ys / 330, 0, 1)
        water = water + (1 - water) * ray[..., None]
    p.colour, p.alpha = water.astype(np.float32), np.ones_like(p.alpha)
    page = p.image().convert('RGBA')
    bed = Image.open(os.path.join(folder, '..', 'submarine', 'seabed.png')).convert('RGBA')
    bed = bed.crop(bed.getbbox())
    bed = bed.resize((810, round(bed.height * 810 / bed.width)), Image.LANCZOS)
    blue = np.asarray(bed).astype(np.float32)
    blue[..., :3] = blue[..., :3] * (0.62, 0.86, 0.96) * 0.86 + np.array((18, 86, 142)) * 0.14
    page.paste(near := Image.fromarray(np.clip(blue, 0, 255).astype(np.uint8)), (-25, 420 - bed.height + 38), near)
    draw.framed(page, '#0e4a7a').save(os.path.join(folder, '..', 'submarine', 'sea.png'), optimize=True)
    os.remove(os.path.join(folder, '..', 'submarine', 'seabed.png'))


arguments = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
folder = os.path.join(here, '..', '..', 'content', 'sprites', 'icons')
if '--to' in arguments:
    at = arguments.index('--to')
    folder = arguments[at + 1]
    del arguments[at : at + 2]
develop(folder, [a for a in arguments if a != '--quick'], '--quick' in arguments)
for name, front in FRONTS.items():
    path = os.path.normpath(os.path.join(folder, name))
    if os.path.exists(path + '.png'):
        with open(path + '.json', 'w') as file:
            file.write(json.dumps({'front': front}) + '\n')
if os.path.exists(os.path.join(folder, '..', 'submarine', 'seabed.png')):
    sea()
