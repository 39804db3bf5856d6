"""Where the harvest becomes food and cloth."""

from camera import model, moving
from parts import *
from models.farm import basket, milk_can


def mill():
    ground(2.85, 2.85, 'path')
    masonry(-0.1, 0.3, 0, 1.95, 1.6, 0.55, 'stone', 0.14)
    timbers(-0.1, 0.3, 0.55, 1.85, 1.5, 0.75)
    box(-0.4, -0.48, 0.6, 0.09, 0.05, 0.75, 'wood', 0.01, pitch=0.5)
    box(0.35, -0.48, 0.6, 0.09, 0.05, 0.75, 'wood', 0.01, pitch=-0.5)
    gable(-0.1, 0.3, 1.3, 1.85, 1.5, 0.95, 'plank', 'straw*0.85', rows=7, trim='wood')
    window(-0.03, -0.46, 0.75, 0.34, 0.36, frame='wood')
    door(0.88, 0.3, 0.02, 0.46, 0.8, RIGHT, frame='plank', arched=True)
    window(0.84, 0.3, 1.45, 0.3, 0.32, RIGHT, frame='wood')
    sign(0.9, 0.3, 1.02, 0.5, 0.26, 'cream', RIGHT)
    ball(0.97, 0.3, 1.15, 0.07, 'straw', 1.3)
    for x, y, filling in ((1.15, -0.5, 'straw'), (1.2, -0.9, 'lime'), (0.85, -0.85, 'orange')):
        sack(x, y, 0, 0.19, filling=filling)
    bale(0.35, -1.1, 0, 0.1)
    tuft(-1.25, 1.1)
    tuft(1.25, 1.1)


def mill_wheel(angle=0.0):
    with place(-0.55, -0.72, 0.72, pitch=angle):
        for side in (-0.11, 0.11):
            wheel(0, side, 0, 0.62, 'wood', spokes=6, width=0.06)
        for i in range(12):
            with place(0, 0, 0, pitch=i * math.pi / 6):
                box(0.62, 0, -0.02, 0.2, 0.3, 0.035, 'plank', 0.01)
        with place(0, 0.3, 0, tilt=math.pi / 2):
            post(0, 0, 0, 0.07, 0.55, 'dark')


moving('mill', 3, 3, 3.0, mill, wheel=(mill_wheel, (-0.55, -0.72, 0.72)))
for _frame in range(1, 6):  # a twelfth of a turn
    model(3, 3, 3.0, f'mill.wheel{_frame + 1}', shadow=False)(lambda angle=_frame * math.pi / 36: mill_wheel(angle))


@model(3, 3, 3.0)
def bakery():
    ground(2.85, 2.85, 'path')
    masonry(0, 0.3, 0, 2.2, 1.7, 0.22, 'brick', 0.11, 0.2)
    boards(0, 0.3, 0.22, 2.1, 1.6, 1.0, 'cream', 0.2)
    for x, y in ((-1.05, -0.5), (1.05, -0.5), (1.05, 1.1)):
        box(x, y, 0.2, 0.11, 0.11, 1.04, 'wood', 0.02)
    gable(0, 0.3, 1.22, 2.1, 1.6, 0.95, 'cream', 'brick', rows=7, trim='wood')
    chimney(-0.55, 0.65, 1.6, 1.15, 0.4)
    with place(-0.35, -0.54, 0):
        window(0, 0, 0.42, 0.8, 0.5, frame='wood', bars=False)
        [ball(-0.27 + i * 0.18, -0.09, 0.53, 0.085, 'plank', 0.75, stretch=1.2, sides=12) for i in range(4)]
        awning(0, -0.03, 1.0, 1.05, 0.42)
    door(0.62, -0.52, 0.2, 0.42, 0.78, colour='brick', frame='wood', pane=True)
    with place(1.1, 0.3, 1.56, RIGHT, math.pi / 2):
        post(0, 0, 0, 0.34, 0.05, 'wood', sides=28)
        post(0, 0, 0.02, 0.3, 0.05, 'cream', sides=28)
        _pretzel()
    for y in (-0.15, 0.75):
        window(1.07, y, 0.5, 0.34, 0.42, RIGHT, frame='wood', flowers=True)
    with place(1.0, -0.95, 0):
        crate(0, 0, 0, 0.46, 0.34, 0.26, goods=None)
        [ball(-0.13 + 0.13 * i, 0.02 * (i % 2), 0.26, 0.085, 'plank', 0.8, stretch=1.5, turn=RIGHT, sides=12) for i in range(3)]
    sack(-0.95, -0.95, 0, 0.2, filling='white')
    sack(-0.6, -1.08, 0, 0.17, filling='white')
    tuft(1.2, 1.15)


def _pretzel():
    half = [(0.14, -0.72), (-0.06, -0.12), (-0.36, 0.32), (-0.72, 0.52), (-0.98, 0.2), (-0.86, -0.32), (-0.44, -0.72)]
    line = half + [(0, -0.82)] + [(-x, y) for x, y in half[::-1]]
    n = len(line)
    tube(smooth([(x * 0.27, y * 0.27, 0.05 + 0.03 * (i in (1, n - 2))) for i, (x, y) in enumerate(line)], 6), 0.045, 'crust', 10)


@model(3, 3, 3.0)
def dairy():
    ground(2.85, 2.85, 'path')
    masonry(0, 0.3, 0, 2.2, 1.7, 0.24, 'pale stone', 0.12)
    boards(0, 0.3, 0.24, 2.1, 1.6, 0.95, 'white', 0.17)
    for x, y in ((-1.05, -0.5), (1.05, -0.5), (1.05, 1.1)):
        box(x, y, 0.2, 0.11, 0.11, 1.0, 'blue', 0.02)
    gable(0, 0.3, 1.19, 2.1, 1.6, 0.9, 'white', 'blue', rows=7)
    door(-0.5, -0.52, 0.22, 0.46, 0.76, colour='blue', pane=True)
    box(-0.5, -0.7, 0, 0.7, 0.3, 0.14, 'pale stone')
    window(0.35, -0.52, 0.5, 0.6, 0.44, shutters='blue', flowers=True)
    for y in (-0.1, 0.7):
        window(1.07, y, 0.5, 0.36, 0.42, RIGHT, shutters='blue')
    with place(1.09, 0.3, 1.5, RIGHT):
        post(0, 0, 0, 0.2, 0.06, 'blue', tilt=math.pi / 2, sides=28)
        milk_bottle(0, -0.07, -0.15, 0.75)
    with place(0.55, 0.3, 1.95):
        milk_bottle(0, 0, 0, 2.3)  # seen from afar
    with place(0.98, -0.98, 0):
        crate(0, 0, 0, 0.5, 0.36, 0.2)
        for i in range(6):
            milk_bottle(-0.15 + 0.15 * (i % 3), -0.08 + 0.16 * (i // 3), 0.05, 0.75)
    for x, y in ((0.25, -0.95), (0.48, -1.12), (0.1, -1.2)):
        milk_can(x, y, 0, 1.1)
    with place(-1.0, -0.95, 0):
        box(0, 0, 0, 0.55, 0.4, 0.28, 'plank')
        cheese(0.0, 0, 0.28)


def milk_bottle(x, y, z, size=1.0):
    with place(x, y, z, size=size):
        lathe(0, 0, 0, [(0, 0), (0.085, 0), (0.09, 0.2), (0.045, 0.29), (0.045, 0.35), (0, 0.35)], 'white', 0.03)
        lathe(0, 0, 0.34, [(0, 0), (0.055, 0), (0.055, 0.05), (0, 0.05)], 'blue', 0.015)


def cheese(x, y, z, size=1.0):
    """A wheel of cheese with a piece cut out."""
    with place(x, y, z, size=size):
        slab([(0, 0)] + [(0.2 * math.cos(a), 0.2 * math.sin(a)) for a in np.linspace(-0.35, 4.7, 26)], 0.14, 'yellow', 0.015)
        for px, py in ((-0.1, -0.05), (0.02, 0.1), (-0.05, 0.08)):
            post(px, py, 0.13, 0.025, 0.014, 'orange')


@model(2, 2, 2.4)
def juice_press():
    ground(1.85, 1.85, 'path')
    for x in (-0.62, 0.62):
        for y in (-0.42, 0.66):
            box(x, y, 0, 0.1, 0.1, 1.25, 'plank', 0.02)
    hip(0, 0.12, 1.25, 1.35, 1.2, 0.55, 'orange', rows=5, over=0.1, tile=0.17)
    ball(0, 0.12, 1.9, 0.15, 'orange', 0.92)
    blades([(0, 0.12, 2.02)] * 5, 0.13, 'leaf', 0.07, 1)
    with place(-0.1, 0.12, 0):
        box(0, 0, 0, 0.75, 0.62, 0.14, 'wood')
        barrel(0, 0, 0.14, 0.3, 'plank', None)
        post(0, 0, 0.14, 0.25, 0.6, 'apple')
        post(0, 0, 0.74, 0.24, 0.07, 'wood')
        post(0, 0, 0.8, 0.045, 0.4, 'metal')
        tube([(-0.28, 0, 1.08), (0.28, 0, 1.08)], 0.03, 'wood')
        [ball(s * 0.28, 0, 1.08, 0.05, 'red') for s in (-1, 1)]
        tube([(0.26, -0.12, 0.25), (0.42, -0.2, 0.24), (0.45, -0.22, 0.17)], 0.03, 'gold')
    basket(-0.68, -0.62, 0, 0.17, 'apple')
    basket(-0.32, -0.72, 0, 0.16, 'orange')
    box(0.42, -0.58, 0, 0.55, 0.34, 0.3, 'plank')
    for i, colour in enumerate(('orange', 'apple', 'lime')):
        juice_glass(0.25 + i * 0.17, -0.58, 0.3, colour)


def juice_glass(x, y, z, colour):
    lathe(x, y, z, [(0, 0), (0.045, 0), (0.062, 0.15), (0, 0.15)], colour, 0.01, 16)
    tube([(x, y, z + 0.13), (x + 0.03, y, z + 0.24)], 0.009, 'white', 6)


@model(3, 3, 3.0)
def jam_kitchen():
    ground(2.85, 2.85, 'path')
    masonry(0, 0.3, 0, 2.2, 1.7, 0.5, 'pale stone', 0.125)
    timbers(0, 0.3, 0.5, 2.1, 1.6, 0.72, 'white', 'purple*0.7')
    gable(0, 0.3, 1.22, 2.1, 1.6, 0.95, 'cream', 'purple', rows=7, trim='white')
    chimney(0.55, 0.75, 1.5, 1.1, 0.32)
    window(-0.45, -0.52, 0.6, 0.65, 0.42, frame='white', flowers=True)
    door(0.52, -0.54, 0.03, 0.46, 0.86, colour='rose', arched=True)
    for y in (-0.1, 0.7):
        window(1.06, y, 0.62, 0.34, 0.4, RIGHT, shutters='rose')
    window(1.07, 0.3, 1.45, 0.3, 0.32, RIGHT)
    with place(-0.75, -0.92, 0):
        jam_jar(0, 0, 0, 'rose', 3.0)
    with place(1.1, -0.85, 0):
        box(0, 0, 0, 0.62, 0.36, 0.26, 'plank')
        for i, colour in enumerate(('apple', 'purple', 'orange')):
            jam_jar(-0.2 + i * 0.2, 0, 0.26, colour)
    basket(0.35, -1.15, 0, 0.19, 'rose')
    basket(0.0, -1.2, 0, 0.15, 'purple')


def jam_jar(x, y, z, colour, size=1.0):
    """A jar under a checked cloth."""
    with place(x, y, z, size=size):
        lathe(0, 0, 0, [(0, 0), (0.08, 0), (0.09, 0.03), (0.09, 0.14), (0.065, 0.17), (0, 0.17)], colour, 0.025)
        lathe(0, 0, 0.165, [(0.105, -0.035), (0.075, 0.0), (0.07, 0.035), (0, 0.045)], 'white', 0.012)
        lathe(0, 0, 0.168, [(0.075, 0), (0.078, 0.008), (0.075, 0.016)], 'red', 0.002)
        with place(0, 0, 0.08, turn=math.pi / 4):
            box(0, -0.088, -0.035, 0.09, 0.012, 0.07, 'cream', 0.005)
            ball(0, -0.096, 0, 0.02, colour, sides=10)


@model(3, 3, 3.0)
def weaving_mill():
    ground(2.85, 2.85, 'path')
    boards(-0.1, 0.35, 0, 2.0, 1.6, 1.2, 'teal', 0.18)
    for x, y in ((-1.1, -0.45), (0.9, -0.45), (0.9, 1.15)):
        box(x, y, 0, 0.11, 0.11, 1.22, 'cream', 0.02)
    gable(-0.1, 0.35, 1.2, 2.0, 1.6, 0.95, 'teal', 'tile', rows=7, trim='cream')
    with place(-0.1, -0.48, 0.35):  # loom behind a wide window
        box(0, 0, 0, 1.15, 0.08, 0.72, 'cream', 0.02)
        box(0, -0.03, 0.07, 1.0, 0.06, 0.58, 'lamp', 0.01)
        for i in range(15):
            box(-0.45 + i * 0.064, -0.065, 0.07, 0.022, 0.02, 0.58, ('red', 'white', 'blue')[i // 2 % 3], 0)
        for z in (0.12, 0.42):
            box(0, -0.08, z, 1.05, 0.03, 0.05, 'wood', 0.01)
    door(0.93, 0.35, 0.02, 0.5, 0.86, RIGHT, 'wood', 'cream')
    window(0.93, 0.35, 1.4, 0.34, 0.34, RIGHT, 'cream')
    for x in (0.25, 1.3):
        post(x, -1.1, 0, 0.035, 0.8, 'wood')
    tube(smooth([(0.25, -1.1, 0.76), (0.78, -1.1, 0.7), (1.3, -1.1, 0.76)]), 0.01, 'cream', 6)
    for i, colour in enumerate(('red', 'yellow', 'sky', 'white')):
        cloth(0.4 + i * 0.25, -1.1, 0.71, 0.22, 0.46, colour)
    for x, y, colour in ((-1.05, -0.95, 'pink'), (-0.75, -1.1, 'yellow'), (-0.42, -1.0, 'sky')):
        yarn(x, y, 0.15, 0.15, colour)
    yarn(-0.78, -0.98, 0.38, 0.15, 'mint')


def yarn(x, y, z, radius, colour):
    ball(x, y, z, radius * 0.96, colour, tint=0.85)
    for i in range(11):
        with place(x, y, z, i * 1.1, 0.5 + i * 0.55):
            tube(
                [(math.cos(a) * radius, math.sin(a) * radius, 0.035 * ((i % 3) - 1)) for a in np.linspace(0, 2 * math.pi, 21)],
                radius * 0.11,
                colour,
                6,
                tint=random.uniform(0.92, 1.12),
            )


@model(3, 3, 3.0)
def pastry_shop():
    ground(2.85, 2.85, 'path')
    masonry(0, 0.3, 0, 2.2, 1.7, 0.2, 'pale stone', 0.1)
    boards(0, 0.3, 0.2, 2.1, 1.6, 1.0, 'pink*1.1', 0.17)
    for x, y in ((-1.05, -0.5), (1.05, -0.5), (1.05, 1.1)):
        box(x, y, 0.2, 0.11, 0.11, 1.04, 'white', 0.02)
    hip(0, 0.3, 1.24, 2.1, 1.6, 0.62, 'chocolate*1.8', 0.9, rows=5, over=0.16)
    for turn, wide, out in ((LEFT, 2.4, 1.0), (RIGHT, 1.9, 1.25)):  # icing runs down from the eaves
        with place(0, 0.3, 1.24, turn):
            n = round(wide / 0.17)
            for i in range(n):
                ball(-wide / 2 + (i + 0.5) * wide / n, -out + 0.04, -0.0, 0.1, 'white', 1.0 + 0.9 * ((i * 7) % 3) / 2, 12)
    cupcake(0.0, 0.3, 1.72, 2.6)
    with place(-0.42, -0.54, 0):
        window(0, 0, 0.42, 0.8, 0.5, bars=False)
        [cupcake(-0.27 + i * 0.18, -0.07, 0.46, 0.62, ('pink', 'mint', 'yellow', 'sky')[i]) for i in range(4)]
        awning(0, -0.03, 1.02, 1.05, 0.42, ('pink', 'white'))
    door(0.6, -0.52, 0.2, 0.42, 0.78, colour='mint', pane=True)
    for y in (-0.1, 0.7):
        window(1.07, y, 0.5, 0.34, 0.42, RIGHT, shutters='mint', flowers=True)
    with place(1.0, -1.0, 0):
        post(0, 0, 0, 0.035, 0.3, 'white')
        post(0, 0, 0.3, 0.25, 0.04, 'white')
        cupcake(-0.08, 0, 0.34, 0.8)
        cupcake(0.1, -0.05, 0.34, 0.8, 'sky')
        post(0.0, 0, 0, 0.14, 0.03, 'white')
    for x in (-1.1, -0.75):
        bush(x, -0.95, 0.2, 'young', 0, 'pink', 9, 0.06)


def cupcake(x, y, z, size=1.0, icing='pink'):
    with place(x, y, z, size=size):
        post(0, 0, 0, 0.075, 0.09, 'crust', 0.1)
        for i in range(14):
            around = i * 0.449
            tube(
                [
                    (math.cos(around) * 0.076, math.sin(around) * 0.076, 0),
                    (math.cos(around) * 0.101, math.sin(around) * 0.101, 0.09),
                ],
                0.01,
                'cream',
                6,
            )
        for i, (r, up) in enumerate(((0.105, 0.1), (0.085, 0.145), (0.06, 0.185), (0.034, 0.22))):
            lathe(0, 0, up - 0.025, [(0, 0), (r, 0.004), (r, 0.045), (0, 0.055)], icing, 0.022, 22)
        ball(0, 0, 0.265, 0.035, 'apple', sides=14)


@model(3, 3, 2.5)
def market():
    ground(2.85, 2.85, 'path')
    for x in (-1.1, 1.1):
        for y in (-0.5, 1.0):
            post(x, y, 0, 0.055, 1.45 if y > 0 else 1.15, 'white')
    box(0, 0.95, 0, 2.2, 0.08, 1.05, 'plank', 0.02)
    box(0, 0.1, 0, 2.25, 0.95, 0.42, 'plank', 0.03)
    for i in range(11):
        box(-1.02 + i * 0.204, -0.385, 0.02, 0.19, 0.04, 0.38, 'wood', 0.015, tint=random.uniform(0.95, 1.3))
    goods = ('apple', 'orange', 'lime', 'yellow', 'purple', 'rose')
    for i in range(6):
        with place(-0.9 + (i % 3) * 0.9, -0.1 + (i // 3) * 0.45, 0.42 + 0.13 * (i // 3), tilt=0.22):
            crate(0, 0, 0, 0.78, 0.4, 0.15, goods=goods[i])
    with place(0, 0.25, 0):
        _big_awning()
    for x, y, goods in ((-1.05, -0.95, 'orange'), (-0.65, -1.1, 'lime')):
        basket(x, y, 0, 0.2, goods)
    pumpkin(0.85, -0.9, 0, 0.2)
    pumpkin(1.15, -0.75, 0, 0.15)
    pumpkin(0.6, -1.12, 0, 0.13)
    with place(0, -0.95, 1.13):
        tube([(-0.3, 0.1, 0.05), (-0.3, 0, -0.12)], 0.01, 'iron', 6)
        tube([(0.3, 0.1, 0.05), (0.3, 0, -0.12)], 0.01, 'iron', 6)
        sign(0, 0, -0.32, 0.8, 0.24, 'cream')
        [
            lathe(x, -0.07, -0.2, [(0, 0), (0.065, 0), (0.065, 0.025), (0, 0.025)], 'gold', 0.01, tilt=math.pi / 2)
            for x in (-0.2, 0, 0.2)
        ]


def _big_awning():
    n, width = 12, 2.7
    size = width / n
    for i in range(n):
        colour = ('green', 'white')[i % 2]
        line = [(-1.12, 1.13), (-0.6, 1.33), (0.0, 1.52), (0.9, 1.6)]
        x = -width / 2 + (i + 0.5) * size
        for (y0, z0), (y1, z1) in zip(line, line[1:]):
            box(
                x,
                (y0 + y1) / 2,
                (z0 + z1) / 2,
                size,
                math.hypot(y1 - y0, z1 - z0) + 0.03,
                0.04,
                colour,
                0.015,
                tilt=math.atan2(z1 - z0, y1 - y0),
            )
        with place(x, -1.13, 1.16, tilt=math.pi / 2):
            slab(
                [(-size / 2, 0), (-size / 2, -0.09)]
                + [(size / 2 * math.cos(a), -0.09 + 0.08 * math.sin(a)) for a in np.linspace(-math.pi, 0, 7)][1:-1]
                + [(size / 2, -0.09), (size / 2, 0)],
                0.035,
                colour,
                0.008,
            )


GLASS_W, GLASS_D, GLASS_WALL, GLASS_TOP = 1.55, 1.3, 1.35, 2.35


def _bar(a, b, radius=0.035):
    tube([(a[0], a[1] + 0.2, a[2]), (b[0], b[1] + 0.2, b[2])], radius, 'white', 8)


def _pane(*corners):
    add(
        np.array(corners) + (0, 0.2, 0),
        np.tile(np.cross(np.subtract(corners[1], corners[0]), np.subtract(corners[2], corners[0])), (len(corners), 1)),
        [np.arange(len(corners))[None]],
        'pane',
    )


def greenhouse():
    """The bed and the two far walls; the contest vegetable stands between them and greenhouse_front."""
    w, d, wall, top = GLASS_W, GLASS_D, GLASS_WALL, GLASS_TOP
    ground(3.8, 3.8, 'path')
    masonry(0, 0.2, 0, 3.2, 2.7, 0.32, 'brick', 0.11, 0.2)
    box(0, 0.2, 0.1, 3.0, 2.5, 0.24, 'soil', 0.04)
    _pane((-w, d, 0.3), (w, d, 0.3), (w, d, wall), (-w, d, wall))
    _pane((-w, -d, 0.3), (-w, d, 0.3), (-w, d, wall), (-w, 0, top), (-w, -d, wall))
    for i in range(7):
        x = -w + i * w / 3
        _bar((x, d, 0.3), (x, d, wall))
        _bar((x, d, wall), (x, 0, top))
    for y in (-d, -d / 2, 0, d / 2, d):
        _bar((-w, y, 0.3), (-w, y, wall + (top - wall) * (1 - abs(y) / d)))
    for z, y, r in ((wall, d, 0.045), (top, 0, 0.045), (0.33, d, 0.045), ((wall + top) / 2, d / 2, 0.025)):
        _bar((-w, y, z), (w, y, z), r)
    for x in (-1.3, -0.8, 0.8, 1.3):
        bush(x, 1.15, 0.24, 'young', 0.33, 'apple' if x > 0 else 'yellow', 7, 0.06)
    for i, colour in enumerate(('pink', 'yellow', 'apple')):
        lathe(0.75 + i * 0.35, -1.5, 0, [(0, 0), (0.09, 0), (0.13, 0.2), (0.11, 0.2), (0, 0.18)], 'tile', 0.02)
        flower_row(0.75 + i * 0.35, -1.5, 0.18, 0.16, 0.16, (colour,), 5)
    with place(-1.1, -1.5, 0):
        lathe(0, 0, 0, [(0, 0), (0.15, 0), (0.14, 0.26), (0, 0.26)], 'metal', 0.02)
        tube(smooth([(0.12, -0.02, 0.08), (0.26, -0.05, 0.2), (0.36, -0.07, 0.34)]), 0.025, 'metal')
        tube(smooth([(-0.12, 0, 0.06), (-0.25, 0, 0.2), (-0.06, 0, 0.36), (0.06, 0, 0.26)]), 0.018, 'metal')


def greenhouse_front():
    w, d, wall, top = GLASS_W, GLASS_D, GLASS_WALL, GLASS_TOP
    for i in range(7):
        x = -w + i * w / 3
        _bar((x, -d, wall), (x, 0, top), 0.045 if i in (0, 6) else 0.025)
        _bar((x, -d, 0.3), (x, -d, wall), 0.045 if i in (0, 6) else 0.025)
    for y in (-d, -d / 2, d / 2, d):
        _bar((w, y, 0.3), (w, y, wall + (top - wall) * (1 - abs(y) / d)))
    for z, y, r in ((wall, -d, 0.045), (top, 0, 0.05), (0.33, -d, 0.045), ((wall + top) / 2, -d / 2, 0.022)):
        _bar((-w, y, z), (w, y, z), r)
    _bar((w, -d, wall), (w, d, wall))
    _bar((w, -d, 0.33), (w, d, 0.33))
    _bar((w, d, wall), (w, 0, top), 0.045)
    _pane((-w, 0, top), (w, 0, top), (w, -d, wall), (-w, -d, wall))
    _pane((w, -d, 0.33), (w, d, 0.33), (w, d, wall), (w, 0, top), (w, -d, wall))
    _pane((-w, -d, 0.33), (w, -d, 0.33), (w, -d, wall), (-w, -d, wall))
    door(1.6, 0.2, 0.02, 0.6, 1.1, RIGHT, 'green', 'white', pane=True)


moving('greenhouse', 4, 4, 3.0, greenhouse, front=(greenhouse_front, (0, 0.2, 0.34)))


@model(2, 2, 2.6)
def catalyst():
    """The alchemist's still that hurries the workshops."""
    masonry(0, 0.1, 0, 1.6, 1.5, 0.22, 'pale stone', 0.11)
    masonry(-0.25, 0.25, 0.22, 0.85, 0.85, 0.35, 'brick', 0.09, 0.16)
    box(-0.25, -0.19, 0.26, 0.42, 0.06, 0.24, 'night', 0.05)
    for i in range(5):
        ball(-0.4 + i * 0.075, -0.215, 0.3 + 0.03 * (i % 2), 0.045, ('orange', 'yellow')[i % 2], 1.6, 10)
    lathe(
        -0.25,
        0.25,
        0.57,
        [(0, 0), (0.3, 0), (0.42, 0.2), (0.4, 0.42), (0.2, 0.62), (0.1, 0.72), (0.1, 0.86), (0, 0.86)],
        'bronze',
        0.07,
        32,
    )
    for z, r in ((0.78, 0.43), (1.0, 0.4)):
        lathe(-0.25, 0.25, z, [(r - 0.02, 0), (r + 0.015, 0.01), (r + 0.015, 0.05), (r - 0.02, 0.06)], 'gold', 0.01, 32)
    tube(
        smooth([(-0.25, 0.25, 1.4), (-0.2, 0.2, 1.68), (0.1, 0.05, 1.72), (0.38, -0.05, 1.45), (0.5, -0.12, 1.12)], 6),
        0.05,
        'bronze',
        12,
    )
    post(0.5, -0.12, 0.22, 0.15, 0.28, 'plank')
    ball(0.5, -0.12, 0.74, 0.26, 'magic', 0.98, 24)
    lathe(0.5, -0.12, 0.95, [(0, 0), (0.075, 0), (0.07, 0.16), (0.09, 0.2), (0, 0.2)], 'sky', 0.02)
    for i in range(8):
        around = i * 0.8
        ball(
            0.5 + 0.3 * math.cos(around),
            -0.12 + 0.3 * math.sin(around),
            1.15 + 0.07 * i,
            0.022 + 0.006 * (i % 3),
            'magic',
            sides=10,
        )
    with place(-0.25, -0.1, 0.95, 0.3):
        post(0, -0.05, 0, 0.09, 0.05, 'white', tilt=math.pi / 2)
        tube([(0, -0.11, 0), (0.04, -0.11, 0.05)], 0.01, 'red', 6)
    for x, y, colour in ((-0.62, -0.5, 'purple'), (-0.38, -0.55, 'lime'), (0.3, -0.55, 'rose')):
        lathe(x, y, 0.22, [(0, 0), (0.085, 0), (0.1, 0.07), (0.035, 0.16), (0.035, 0.22), (0, 0.22)], colour, 0.03)
        post(x, y, 0.43, 0.03, 0.04, 'plank')


@model(1, 1, 1.0)
def sprinkle():
    for i in range(7):
        rock(0.25 * math.cos(i * 0.9), 0.25 * math.sin(i * 0.9), 0, 0.09, 'pale stone')
    post(0, 0, 0, 0.05, 0.42, 'metal')
    ball(0, 0, 0.47, 0.085, 'blue')
    post(0, 0, 0.52, 0.03, 0.07, 'gold')
    for i in range(3):
        around = i * 2.094 - 0.5
        tube(
            [
                (0, 0, 0.47),
                (math.cos(around) * 0.18, math.sin(around) * 0.18, 0.5),
                (math.cos(around) * 0.24, math.sin(around) * 0.24, 0.56),
            ],
            0.022,
            'metal',
            8,
        )
        ball(math.cos(around) * 0.25, math.sin(around) * 0.25, 0.57, 0.034, 'red')
    tube(smooth([(0, 0, 0.03), (0.28, -0.2, 0.03), (0.38, 0.1, 0.03), (0.46, 0.3, 0.03)]), 0.024, 'green', 8)
    tuft(-0.3, -0.2, 0.7)
    tuft(0.12, -0.34, 0.7)


for _phase in (1, 2, 3):

    @model(1, 1, 1.0, f'sprinkle.water{_phase}', shadow=False, pivot=(0, 0, 0.57))
    def sprinkled(phase=_phase):
        for arm in range(3):
            for i in range(11):
                t = (i + phase / 3) / 11
                around = arm * 2.094 - 0.5 + t * 0.9
                out = 0.25 + t * 0.42
                ball(
                    math.cos(around) * out,
                    math.sin(around) * out,
                    0.57 + 0.42 * t - 0.95 * t * t,
                    0.042 * (1 - 0.45 * t),
                    'foam',
                    sides=8,
                )
