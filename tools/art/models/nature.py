"""Trees, bushes, stones and grass."""

from camera import model, same
from parts import *


def trunk(height=0.75, radius=0.11, colour='wood', x=0, y=0, branches=3):
    lathe(
        x,
        y,
        0,
        [
            (0, 0),
            (radius * 1.7, 0),
            (radius * 1.15, height * 0.14),
            (radius * 0.9, height * 0.5),
            (radius * 0.8, height),
            (0, height),
        ],
        colour,
        0.06,
        14,
    )
    for i in range(4):
        around = i * 1.6 + 0.5
        tube(
            [
                (x + math.cos(around) * radius * r, y + math.sin(around) * radius * r, z)
                for r, z in ((0.6, 0.16), (1.3, 0.05), (2.1, 0.0))
            ],
            [radius * 0.5, radius * 0.4, radius * 0.2],
            colour,
            8,
        )
    for i in range(branches):
        around = i * 2 * math.pi / max(1, branches) - 0.6
        tube(
            [
                (x, y, height * 0.72),
                (x + math.cos(around) * 0.14, y + math.sin(around) * 0.14, height * 0.98),
                (x + math.cos(around) * 0.26, y + math.sin(around) * 0.26, height * 1.3),
            ],
            [radius * 0.6, radius * 0.45, radius * 0.3],
            colour,
            8,
        )


CROWN = (
    (0, 0, 1.22, 0.42),
    (0.3, -0.08, 1.02, 0.31),
    (-0.3, 0.04, 1.04, 0.31),
    (-0.03, -0.31, 0.99, 0.31),
    (0.03, 0.3, 1.1, 0.33),
    (0.06, -0.04, 1.52, 0.28),
)


# Common plants have several pictures, and each plant uses one of them.


@model(1, 1, 2.6, 'small_tree_1.1')
def oak():
    trunk(0.8, 0.15, 'dark')
    foliage(
        [
            (0, 0, 1.5, 0.52),
            (0.42, -0.1, 1.2, 0.4),
            (-0.4, 0.05, 1.25, 0.4),
            (-0.05, -0.42, 1.12, 0.38),
            (0.05, 0.4, 1.35, 0.4),
            (0.12, -0.05, 1.92, 0.34),
            (-0.26, -0.2, 1.72, 0.3),
        ],
        'leaf',
        0.12,
    )


@model(1, 1, 2.6, 'small_tree_1.2')
def lime_tree():
    trunk(0.7, 0.12, 'wood')
    foliage(
        [
            (0, 0, 1.3, 0.46),
            (0.3, -0.12, 1.12, 0.36),
            (-0.3, 0.06, 1.1, 0.36),
            (-0.05, -0.32, 1.05, 0.35),
            (0.05, 0.3, 1.2, 0.36),
            (0.04, -0.02, 1.72, 0.36),
            (0.02, 0, 2.02, 0.22),
        ],
        'young*0.88',
        0.115,
    )


@model(1, 1, 2.6, 'small_tree_1.3')
def broad_oak():
    trunk(0.72, 0.16, 'dark')
    foliage(
        [
            (0, 0, 1.32, 0.48),
            (0.5, -0.14, 1.16, 0.38),
            (-0.5, 0.1, 1.14, 0.37),
            (0.02, -0.44, 1.04, 0.37),
            (-0.06, 0.42, 1.24, 0.38),
            (0.26, 0.06, 1.62, 0.34),
            (-0.24, -0.06, 1.58, 0.33),
        ],
        'leaf*1.12',
        0.12,
    )


@model(1, 1, 0.9, 'small_stone_1.1')
def stones_1():
    rock(-0.02, 0.06, 0, 0.36, 'stone', 0.8, seed=3)
    rock(0.27, -0.2, 0, 0.17, 'stone*1.1', seed=5)
    rock(-0.24, -0.25, 0, 0.12, 'pale stone', seed=8)
    for x, y in ((0.05, -0.34), (-0.38, -0.05), (0.38, 0.05)):
        tuft(x, y, 0.8)


@model(1, 1, 0.9, 'small_stone_1.2')
def stones_2():
    rock(0.1, 0.04, 0, 0.3, 'stone*1.05', 0.95, seed=14)
    rock(-0.22, 0.02, 0, 0.24, 'stone*0.94', 0.75, seed=21)
    rock(-0.02, -0.28, 0, 0.13, 'pale stone', seed=2)
    for x, y in ((-0.3, -0.25), (0.22, -0.3), (0.4, 0.1)):
        tuft(x, y, 0.8)


@model(1, 1, 0.9, 'small_stone_1.3')
def stones_3():
    rock(0.0, 0.02, 0, 0.4, 'stone*0.97', 0.62, seed=17)
    rock(-0.3, -0.2, 0, 0.14, 'stone*1.1', seed=6)
    foliage([(0.05, 0.04, 0.4, 0.1), (0.17, 0.1, 0.36, 0.08)], 'young', 0.06, 0.8)
    for x, y in ((0.25, -0.3), (-0.38, 0.05), (0.02, -0.4)):
        tuft(x, y, 0.8)


@model(1, 1, 0.6, room=0.4)
def autoGrass():
    """The part that all three kinds of wild grass have in common."""
    blades(scatter(110, 0.92, 0.92), 0.12, 'young', 0.034, 1.0, 0.25)


def wild(n, flowers=()):
    blades(scatter(n, 0.9, 0.9), 0.2, 'young', 0.034, 0.9, 0.25)
    blades(scatter(n // 3, 0.8, 0.8), 0.27, 'lime', 0.03, 0.8, 0.2)
    for i, colour in enumerate(flowers):
        flower(*((-0.25, -0.2), (0.22, 0.1), (0.05, -0.32), (-0.1, 0.25), (0.32, -0.2))[i], 0, 0.22, colour, size=0.045)


@model(1, 1, 0.6, 'autoGrass.1', room=0.4)
def grass_1():
    wild(150, ('white', 'white', 'yellow'))


@model(1, 1, 0.6, 'autoGrass.2', room=0.4)
def grass_2():
    wild(190)


@model(1, 1, 0.6, 'autoGrass.3', room=0.4)
def grass_3():
    wild(140, ('pink', 'sky', 'pink', 'sky'))


# ---- fruit trees and their seasons ------------------------------------------------------------

TALL = (
    (0, 0, 1.1, 0.4),
    (0.2, -0.1, 0.95, 0.32),
    (-0.2, 0.06, 0.97, 0.32),
    (-0.02, -0.22, 0.93, 0.32),
    (0.02, 0.2, 1.0, 0.33),
    (0, 0, 1.45, 0.33),
    (0.02, 0, 1.75, 0.22),
)
ROUND = ((0, 0, 1.12, 0.5), (0.2, -0.12, 1.02, 0.42), (-0.2, 0.1, 1.05, 0.42), (-0.1, -0.2, 1.0, 0.42), (0.05, 0, 1.35, 0.38))
WIDE = (
    (0, 0, 1.2, 0.38),
    (0.36, -0.06, 1.08, 0.32),
    (-0.36, 0.02, 1.1, 0.32),
    (-0.04, -0.36, 1.02, 0.32),
    (0.04, 0.36, 1.14, 0.32),
    (0.14, -0.1, 1.42, 0.27),
    (-0.18, 0.06, 1.4, 0.26),
)
FRUIT_TREES = {  # crown, its leaves, height and radius of the fruits around the middle, their size and paint, blossoms
    'apple_tree': (CROWN, 'young', 1.16, 0.6, 0.066, 'apple', ('white', 'pink')),
    'cherry_tree': (WIDE, 'leaf', 1.16, 0.6, 0.045, 'rose', ('pink', 'pink')),
    'pear_tree': (TALL, 'young', 1.18, 0.5, 0.055, 'pear', ('white', 'white')),
    'orange_tree': (ROUND, 'deep leaf*1.25', 1.12, 0.58, 0.07, 'orange', ('white', 'cream')),
}


def fruit_tree(kind, state):
    crown, leaf, middle, radius, size, fruit, blossoms = FRUIT_TREES[kind]
    if state == 'dry':
        return withered()
    trunk()
    foliage(crown, leaf, 0.1)
    squash = 1.35 if kind == 'pear_tree' else 0.95
    if state == 'flowers':
        for colour in blossoms:
            studs(0, 0, middle, radius, 0.04, colour, 36, squash, -0.6, 8)
    if state == 'fruits':
        if kind == 'cherry_tree':
            for dx in (-0.04, 0.04):
                with place(dx, dx, 0):
                    studs(0, 0, middle, radius, size, fruit, 20, squash)
        elif kind != 'pear_tree':
            studs(0, 0, middle, radius, size, fruit, 17, squash)
        else:
            for up, part in ((0, 1), (0.055, 0.68)):  # belly and neck of each pear
                random.seed(kind)
                with place(0, 0, up):
                    studs(0, 0, middle, radius, size * part, fruit, 17, squash)


def withered(colour='grey wood', height=0.8, leaf='dry leaf'):
    trunk(height, 0.11, colour, branches=0)
    dice = random.Random(5)
    for i in range(7):
        around, out = i * 2.4, dice.uniform(0.28, 0.48)
        x, y, z = math.cos(around) * out, math.sin(around) * out, height + dice.uniform(0.3, 0.75)
        tube(
            smooth(
                [
                    (0, 0, height * 0.75),
                    (x * 0.35, y * 0.35, height + 0.12),
                    (x * 0.7, y * 0.7, (height + z) / 2 + 0.08),
                    (x, y, z),
                ],
                4,
            ),
            np.linspace(0.065, 0.015, 13),
            colour,
            8,
        )
        tube([(x * 0.6, y * 0.6, (height + z) / 2), (x * 0.5 + 0.12, y * 0.9 - 0.08, z * 0.95)], [0.025, 0.01], colour, 6)
        if leaf:
            n = 7
            leaves(
                np.array([(x, y, z)]) + np.random.default_rng(i).normal(0, 0.07, (n, 3)),
                np.tile((0.3, -0.4, 0.85), (n, 1)),
                0.09,
                leaf,
                np.full((n, 3), dice.uniform(0.8, 1.3)),
            )
    if leaf:
        n = 26
        leaves(np.array(scatter(n, 0.8, 0.8, 0.02)), np.tile((0.05, -0.05, 1), (n, 1)), 0.08, leaf, np.full((n, 3), 1.0), 0)


for _kind in FRUIT_TREES:
    for _state in ('fruits', 'empty', 'flowers', 'dry'):
        model(1, 1, 2.2, _kind if _state == 'fruits' else f'{_kind}.{_state}')(
            lambda kind=_kind, state=_state: fruit_tree(kind, state)
        )
    same(_kind + '.fruits', _kind)


@model(2, 2, 3.4)
def golden_tree():
    trunk(1.0, 0.22, 'wood', branches=5)
    foliage(
        [
            (0, 0, 1.75, 0.62),
            (0.55, -0.15, 1.45, 0.48),
            (-0.55, 0.1, 1.5, 0.48),
            (-0.1, -0.55, 1.35, 0.46),
            (0.1, 0.5, 1.6, 0.48),
            (0.12, -0.05, 2.3, 0.42),
            (-0.3, -0.3, 2.0, 0.38),
        ],
        'gold',
        0.14,
        light=0.22,
    )
    studs(0, 0, 1.72, 0.92, 0.07, 'ruby', 12, 0.95)
    for i in range(9):
        around = i * 0.7
        lathe(
            math.cos(around) * 0.65,
            math.sin(around) * 0.65,
            0.03,
            [(0, 0), (0.08, 0), (0.08, 0.03), (0, 0.03)],
            'gold',
            0.01,
            tilt=0.2,
        )
    for i in range(10):
        around = i * 0.63
        rock(math.cos(around) * 0.8, math.sin(around) * 0.8, 0, 0.09, 'pale stone')


# ---- bushes --------------------------------------------------------------------------------------


def bee(x, y, z, size=1.0, turn=-2.2, wing=0.5, full=False):
    with place(x, y, z, turn, size=size):
        ball(0, 0, 0, 0.075, 'yellow', 0.95, 16, stretch=1.35)
        for at in (-0.045, 0.015):
            lathe(
                at - 0.014,
                0,
                0,
                [(0.055, 0), (0.0775, 0), (0.0775, 0.026), (0.055, 0.026)],
                'black',
                0.008,
                20,
                pitch=math.pi / 2,
            )
        ball(0.105, 0, 0.012, 0.05, 'black', sides=12)
        for side in (-1, 1):
            ball(0.14, side * 0.026, 0.028, 0.015, 'white', sides=8)
            ball(-0.01, side * 0.075, 0.085, 0.06, 'foam', 0.14, 12, tilt=side * wing, stretch=0.8)
            tube([(0.12, side * 0.015, 0.05), (0.16, side * 0.03, 0.09)], 0.006, 'black', 5)
        if full:
            ball(0, 0, -0.085, 0.045, 'honey', 1.1, 12)


PERCHES = ((-0.24, -0.26, 0.5), (0.08, -0.3, 0.62), (0.32, 0.02, 0.55))


def honey_bush(bees=()):
    bush(0, 0, 0.47, 'young', leaf=0.085)
    for i in range(19):
        around, up = -math.pi / 4 + (((i * 0.618) % 1) - 0.5) * 4, -0.15 + 1.5 * i / 19
        x, y, z = 0.46 * math.cos(around) * math.cos(up), 0.46 * math.sin(around) * math.cos(up), 0.3 + 0.36 * math.sin(up)
        with place(x, y, z, around + RIGHT, up - 1.1):
            for k in range(5):
                ball(0.038 * math.cos(k * 1.257), 0.038 * math.sin(k * 1.257), 0.01, 0.032, ('purple*1.5', 'pink')[i % 2], 0.5, 8)
            ball(0, 0, 0.02, 0.022, 'yellow', sides=8)
    for place_ in bees:
        bee(*PERCHES[place_ - 1], 0.95)


for _bees in ((), (1,), (2,), (3,), (1, 2), (1, 3), (2, 3), (1, 2, 3)):
    model(1, 1, 1.0, 'honey_bush' + ('.bee_' + '.'.join(map(str, _bees)) if _bees else ''))(lambda bees=_bees: honey_bush(bees))
same('honey_bush.empty', 'honey_bush')


@model(1, 1, 1.0)
def honey_bush__dead():
    bush(0, 0, 0.4, 'dry leaf', leaf=0.085)
    for i in range(9):
        around = i * 0.7
        tube(
            [
                (0, 0, 0.1),
                (0.3 * math.cos(around), 0.3 * math.sin(around), 0.45),
                (0.42 * math.cos(around), 0.42 * math.sin(around), 0.62),
            ],
            [0.025, 0.015, 0.008],
            'grey wood',
            6,
        )


for _frame, _wing in ((1, 0.7), (2, -0.25)):
    model(1, 1, 1.2, f'bee.{_frame}', shadow=False, figure=True)(lambda wing=_wing: bee(0, 0, 0, 1.15, 0.15, wing))
    model(1, 1, 1.2, f'bee.full{_frame}', shadow=False, figure=True)(lambda wing=_wing: bee(0, 0, 0, 1.15, 0.15, wing, True))


for _look, _blossom in enumerate(('sky', 'pink', 'white'), 1):
    model(1, 1, 0.9, f'bush_1.{_look}')(
        lambda look=_look, blossom=_blossom: (
            bush(0, 0, (0.44, 0.4, 0.42)[look - 1], ('leaf', 'leaf*1.15', 'young*0.85')[look - 1], leaf=0.09),
            studs(0, 0, 0.28, 0.4, 0.036, blossom, 14, 0.75, 0, 8),
        )
    )


def bramble(leaf, canes, berries, turn):
    with place(turn=turn):
        foliage([(0.05, 0.05, 0.22, 0.3), (-0.2, -0.1, 0.16, 0.2), (0.25, -0.2, 0.15, 0.18)], leaf, 0.085, ground=0.01)
        for i in range(11):
            around, r = i * 2.4, random.uniform(0.25, 0.42)
            x, y = math.cos(around) * r, math.sin(around) * r
            tube(
                smooth([(x * 0.2, y * 0.2, 0.1), (x * 0.6, y * 0.6, 0.5), (x, y, 0.42), (x * 1.15, y * 1.15, 0.12)], 4),
                np.linspace(0.02, 0.01, 13),
                canes,
                6,
            )
            foliage([(x, y, 0.4, 0.07)], 'leaf', 0.07, ground=0)
    for berry, size, n in berries:
        studs(0, 0, 0.22, 0.37, size, berry, n, 0.8, 0, 8)


model(1, 1, 0.9, 'bush_2.1')(lambda: bramble('deep leaf', 'young*0.8', (('purple*0.7', 0.042, 17), ('rose', 0.04, 7)), 0))
model(1, 1, 0.9, 'bush_2.2')(lambda: bramble('leaf*0.95', 'lime*0.8', (('rose', 0.042, 16), ('white', 0.036, 8)), 2.2))


# ---- wild trees -------------------------------------------------------------------------------------


def pine(tiers):
    trunk(0.6, 0.11, 'wood', branches=0)
    for i, (z, r) in enumerate(tiers):
        post(0, 0, z + 0.04, r * 0.86, 0.62 - i * 0.05, 'pine*0.7', 0.02, 20)
        n = round(34 - i * 4)
        for ring, (out, up) in enumerate(((1.0, 0.0), (0.78, 0.15), (0.55, 0.3), (0.3, 0.46))):
            k = max(8, round(n * out))
            around = np.arange(k) * 2 * math.pi / k + ring * 0.3 + i
            outs = np.stack([np.cos(around) * 0.8, np.sin(around) * 0.8, 0.6 + 0 * around], 1)
            points = np.stack(
                [np.cos(around) * r * out * 0.92, np.sin(around) * r * out * 0.92, z + up * (0.95 - i * 0.08) + 0 * around], 1
            )
            leaves(
                points,
                outs,
                0.16 - 0.012 * i,
                'pine',
                (0.75 + 0.13 * i + 0.12 * ring) * np.random.default_rng(i).uniform(0.85, 1.2, (k, 1)) * np.array([[1.1, 1, 0.9]]),
                1.6,
            )


for _look, _tiers in enumerate(
    (
        ((0.42, 0.56), (0.78, 0.49), (1.12, 0.4), (1.44, 0.31), (1.74, 0.21)),
        ((0.36, 0.5), (0.68, 0.43), (0.98, 0.34), (1.26, 0.23)),
    ),
    1,
):
    model(1, 1, 2.8, f'small_tree_2.{_look}')(lambda tiers=_tiers: pine(tiers))


@model(1, 1, 1.9)
def small_tree_3():
    withered('grey wood*1.05', 0.85, None)
    rock(0.3, -0.2, 0, 0.11)
    tuft(-0.2, -0.2)
    tuft(0.1, -0.3, 0.8)
    lathe(0.13, -0.1, 0.5, [(0, 0), (0.05, 0), (0.055, 0.03), (0, 0.03)], 'dark', 0.01, turn=0.9, tilt=1.4)


@model(2, 2, 1.6, 'stone_big.1')
def boulder_1():
    rock(-0.1, 0.15, 0, 0.78, 'stone', 0.85, seed=12)
    rock(0.5, -0.35, 0, 0.4, 'stone*1.08', 0.8, seed=7)
    rock(-0.55, -0.45, 0, 0.3, 'stone*0.95', seed=9)
    rock(0.05, -0.68, 0, 0.16, 'pale stone', seed=4)
    foliage([(-0.25, 0.0, 0.98, 0.16), (-0.05, 0.12, 1.02, 0.18), (0.15, 0.15, 0.96, 0.13)], 'young', 0.07, 0.8)
    for x, y in ((0.75, 0.25), (-0.8, 0.0), (0.3, -0.72), (-0.3, -0.7)):
        tuft(x, y, 1.1)


@model(2, 2, 1.6, 'stone_big.2')
def boulder_2():
    rock(0.2, 0.1, 0, 0.68, 'stone*1.03', 0.9, seed=31)
    rock(-0.48, 0.12, 0, 0.48, 'stone*0.96', 0.8, seed=15)
    rock(0.46, -0.46, 0, 0.3, 'stone*1.1', 0.85, seed=9)
    rock(-0.4, -0.5, 0, 0.15, 'pale stone', seed=4)
    foliage([(0.1, 0.1, 0.98, 0.12), (0.26, 0.16, 0.95, 0.1)], 'young', 0.07, 0.8)
    for x, y in ((0.8, -0.1), (-0.85, -0.2), (0.42, -0.62), (0.58, -0.48), (0.68, -0.3), (-0.2, -0.7)):
        tuft(x, y, 1.1)


for _kind in ('small_tree_1', 'small_tree_2', 'small_stone_1', 'stone_big', 'bush_1', 'bush_2'):
    same('../shop/' + _kind, _kind + '.1')


@model(1, 1, 0.8)
def old_fence():
    with worn():
        fence(-0.46, 0.12, 0.46, 0.12, 'plank', 0.45, gap=0.2)
        box(0.05, -0.2, 0.01, 0.6, 0.09, 0.06, 'plank', 0.02, turn=0.5)
    for x, y in ((-0.35, -0.02), (0.1, 0.0), (0.38, -0.03), (-0.1, -0.3)):
        tuft(x, y, 1.2)


# ---- grass ----------------------------------------------------------------------------------------


@model(1, 1, 0.7, room=0.4)
def sprinkleGrass():
    blades(scatter(260, 0.92, 0.92), 0.24, 'lime', 0.036, 0.8, 0.25)
    blades(scatter(90, 0.85, 0.85), 0.33, 'young', 0.032, 0.7, 0.2)
    for x, y, _ in scatter(12, 0.8, 0.8):
        ball(x, y, random.uniform(0.16, 0.28), 0.016, 'foam', sides=8)
    for i in range(4):
        flower(*((-0.25, -0.2), (0.22, 0.1), (0.05, -0.32), (-0.1, 0.25))[i], 0, 0.26, ('sky', 'white')[i % 2], size=0.045)


def meadow(variant):
    """Lush grass for land that is not bought yet: it covers its cell and a little more, so that cells melt together.
    Few cells have something of their own, or the eye would see the grid."""
    random.seed(variant)
    box(0, 0, -0.05, 1.06, 1.06, 0.06, 'leaf*1.15', 0.03, tint=1)
    blades(scatter(430, 1.1, 1.1), 0.2, 'leaf', 0.055, 1.1, 0.1)
    blades(scatter(300, 1.1, 1.1), 0.2, 'young*0.85', 0.05, 1.1, 0.1)
    if variant == 6:
        [flower(x, y, 0.03, 0.19, 'white', size=0.035) for x, y, _ in scatter(3, 0.7, 0.7)]
    if variant == 7:
        blades(scatter(26, 0.5, 0.5, 0, 0.1, -0.1), 0.34, 'young', 0.05, 0.7)
    if variant == 8:
        [flower(x, y, 0.03, 0.19, 'yellow', 'orange', 0.03) for x, y, _ in scatter(2, 0.7, 0.7)]


for _i in range(1, 9):
    model(1, 1, 0.6, f'wild_grass.{_i}', shadow=False, room=0.4)(lambda variant=_i: meadow(variant))
