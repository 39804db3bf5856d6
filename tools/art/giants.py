"""Renders the greenhouse's giant vegetables in five stages, sprites/vegetable/, 340 x 360, and closed eyes to lay over them:
    blender -b -noaudio -P tools/art/giants.py -- [--to FOLDER] [--quick] [NAME or PATTERN ...]
Each stage fills its picture; the game scales them by weight.
"""

import fnmatch, json, os, sys

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
sys.dont_write_bytecode = True
from toys import *
from PIL import Image, ImageFilter
from closeup import GOODS, finish, photograph
from goods import crown
from kit import rock

GOODS.clear()  # only this file's pictures
SIZE = 340, 360
INK = '#3a1a10'


def face(z, y, size, mood, shut=False, cheeks=0.50):
    """Eyes and mouth on a body whose front lies at y; moods: asleep, shy, glad, proud."""
    ink = dye(INK, 'wax', 0)
    apart = 0.27 * size
    for side in (-1, 1):
        if shut or mood == 'asleep':
            bow = [(math.cos(a), math.sin(a)) for a in np.linspace(math.pi * 1.06, math.pi * 1.94, 9)]
            stalk(
                [(side * apart + 0.105 * size * u, y - 0.05 - 0.02 * v, z + 0.02 * size + 0.075 * size * v) for u, v in bow],
                0.024 * size,
                ink,
            )
        else:
            ball(side * apart, y, z, 0.105 * size, ink, 1.25, 20)
            ball(side * apart - 0.035 * size, y - 0.09 * size, z + 0.055 * size, 0.036 * size, dye('#ffffff', 'flame', 0), 1, 12)
            ball(side * apart + 0.035 * size, y - 0.092 * size, z - 0.04 * size, 0.018 * size, dye('#ffffff', 'flame', 0), 1, 10)
        ball(
            side * cheeks * size,
            y + (0.09 if cheeks > 0.45 else 0.05) * size,
            z - 0.14 * size,
            0.105 * size,
            dye('#ff6a6a', 'soft', 0),
            0.62,
            16,
        )
    wide, deep = dict(asleep=(0.05, 0.03), shy=(0.09, 0.055), glad=(0.14, 0.09), proud=(0.16, 0.10))[mood]
    low = z - 0.17 * size
    if mood in ('glad', 'proud'):
        with place(0, y - 0.035 * size, low, tilt=math.pi / 2):
            cookie(
                [
                    (wide * size * math.cos(a), min(0.012, deep * 1.5 * size * math.sin(a)))
                    for a in np.linspace(0, 2 * math.pi, 41)[:-1]
                ],
                0.05 * size,
                dye('#8a1a1a', 'wax', 0),
                0.02 * size,
            )
            with place(0, -deep * 0.9 * size, 0.035 * size):
                cookie(
                    [(0.07 * size * math.cos(a), 0.045 * size * math.sin(a)) for a in np.linspace(0, 2 * math.pi, 25)[:-1]],
                    0.025 * size,
                    dye('#ff7a7a', 'wax', 0),
                    0.01,
                )
    else:
        stalk([(-wide * size, y - 0.03, low), (0, y - 0.05, low - deep * size), (wide * size, y - 0.03, low)], 0.026 * size, ink)


def mound(wide=1.0):
    """The heap of earth in which a vegetable grows."""
    spun(
        [(0, 0.24), (0.34, 0.23), (0.72, 0.12), (1.0, 0.0), (0.98, -0.06), (0, -0.06)][::-1],
        dye('#7a4a26', 'soft', 0.30, 4),
        lambda p, a, t: wider(p, wide * (1 + 0.05 * np.sin(5 * a + 1) + 0.03 * np.sin(11 * a))),
        sides=90,
    )
    for x, y, r in ((-0.66, -0.42, 0.09), (0.52, -0.62, 0.07), (0.78, -0.2, 0.06)):
        rock(x * wide, y * wide, 0.02, r, dye('#a0764a', 'soft', 0.2), 0.8, 12, 14, 3)


def sprout(kind, fruit):
    """The first leaves. A carrot's top is already visible."""
    mound()
    if kind == 'giant_carrot':
        with place(0, -0.04, -1.00, size=0.78):
            spun([(0, 1.4), (0.50, 1.42), (0.53, 1.72), (0.37, 1.88), (0.14, 1.86), (0, 1.80)], dye('#ff8a12', 'wax', 0.04))
            return carrot_leaves()
    for side, long, tone in ((-1, 1.25, '#5cb524'), (1, 1.1, '#74c83a'), (-0.35, 1.5, '#4aa01e')):
        leaf(
            [
                (0.03 * side, 0, 0.18),
                (0.16 * side, -0.04, 0.18 + long * 0.5),
                (0.44 * side, -0.10, 0.2 + long * 0.78),
                (0.86 * side, -0.16, 0.10 + long * 0.74),
            ],
            0.50,
            tone,
            (0, -0.7, 0.6),
            0.22,
            0,
            5,
        )
    with place(0.06, -0.40, 0.14, size=0.36):
        fruit()


def pumpkin():
    pumpkin_fruit()
    stalk([(0, 0, 1.08), (0.02, 0, 1.42), (0.16, -0.02, 1.62)], (0.16, 0.11, 0.13), dye('#6f9a2e', 'soft', 0.12))
    leaf([(0.06, -0.04, 1.30), (0.34, -0.12, 1.52), (0.70, -0.22, 1.48), (0.98, -0.30, 1.24)], 0.56, '#58ac24', ragged=3)


KINDS = {  # fruit, height and front of its face, the face's size, where a crown sits; when it is young: a paler fruit
    'giant_carrot': (carrot_fruit, 1.40, -0.50, 0.86, (0, -0.16, 1.84, 0.42)),
    'giant_tomato': (tomato_fruit, 0.72, -0.99, 1.20, (0, -0.05, 1.30, 0.50)),
    'giant_pumpkin': (pumpkin, 0.80, -1.06, 1.20, (0, -0.05, 1.24, 0.50)),
}
MOODS = {2: 'asleep', 3: 'shy', 4: 'glad', 5: 'proud'}


def grown(kind, stage, shut=False):
    fruit, z, y, size, (cx, cy, cz, large) = KINDS[kind]
    if stage == 1:
        return sprout(kind, fruit)
    with place(pitch=0.10 if kind == 'giant_carrot' else 0):
        fruit()
        face(z, y, size, MOODS[stage], shut, 0.41 if kind == 'giant_carrot' else 0.50)
        if stage == 5:
            crown(cx, cy, cz, large)


for _kind in KINDS:
    for _stage in range(1, 6):
        for _shut in (False, True) if _stage > 2 else (False,):
            good(f'{_kind}_{_stage}' + '.shut' * _shut, (332, 350), size=SIZE, rim=False)(
                lambda k=_kind, s=_stage, e=_shut: grown(k, s, e)
            )


def lids(awake, asleep):
    """Returns the part of `asleep` that differs from `awake`, with a soft edge."""
    a, b = (np.asarray(p.convert('RGB'), np.float32) for p in (awake, asleep))
    off = Image.fromarray(((np.abs(a - b).max(2) > 26) * 255).astype(np.uint8)).filter(ImageFilter.MedianFilter(5))
    mask = off.filter(ImageFilter.MaxFilter(9)).filter(ImageFilter.GaussianBlur(1.5))
    page = asleep.copy()
    page.putalpha(Image.fromarray(np.minimum(np.asarray(mask), np.asarray(asleep.getchannel('A')))))
    return page


arguments = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
folder = os.path.join(here, '..', '..', 'content', 'sprites', 'vegetable')
if '--to' in arguments:
    at = arguments.index('--to')
    folder = arguments[at + 1]
    del arguments[at : at + 2]
wanted = [a for a in arguments if a != '--quick']
os.makedirs(folder, exist_ok=True)
take = lambda name: finish(photograph(name, '--quick' in arguments), SIZE, False)
for name in [n for n in GOODS if not n.endswith('.shut') and any(fnmatch.fnmatch(n, p) for p in wanted or ['*'])]:
    random.seed(name)
    picture = take(name)
    pages = {name: picture}
    if name + '.shut' in GOODS:
        pages[name + '.shut'] = lids(picture, take(name + '.shut'))
    bottom = picture.getchannel('A').point(lambda v: 255 * (v > 60)).getbbox()[3]
    for id, page in pages.items():
        path = os.path.join(folder, id)
        page.save(path + '.png', optimize=True)
        with open(path + '.json', 'w') as file:
            file.write(json.dumps({'front': [SIZE[0] / 2, bottom - 3]}) + '\n')
    print('picture', name, flush=True)
