"""Sand, shells and palm leaves."""

from camera import model
from garlands import *
from models.decor import repeatable


# ---- the farm ----------------------------------------------------------------------------------


@model(1, 1, 1)
def sand_castle():
    lathe(0, 0, 0, [(0, 0), (0.47, 0), (0.40, 0.05), (0, 0.08)], 'beach', 0.03)
    with place(-0.04, 0.05, 0.25, VIEWER, size=0.5):
        castle()
    with place(0, 0, 0, VIEWER):
        lathe(-0.3, -0.3, 0.04, [(0, 0), (0.06, 0), (0.085, 0.14), (0.095, 0.14), (0.08, 0.16), (0, 0.13)], 'sky*0.9', 0.01)
        tube(
            [(-0.3 + math.cos(a) * 0.088, -0.3, 0.15 + math.sin(a) * 0.08) for a in np.linspace(0, math.pi, 9)], 0.007, 'white', 6
        )
        starfish(0.12, -0.42, 0.1, 0.1, 'rose', 0.2, 0.5)
        scallop(0.34, -0.34, 0.08, 0.09, 'petal white', 0.2, 0.3)


@model(1, 1, 1.3)
def parasol():
    lathe(0, 0, 0, [(0, 0), (0.46, 0), (0.36, 0.04), (0, 0.06)], 'beach', 0.03)
    with place(0.03, 0.12, 0.03, pitch=0.1, size=0.47):
        sunshade()
    with place(-0.08, -0.16, 0.05, 0.12):
        for i in range(7):
            box((i - 3) * 0.075, 0, 0, 0.075, 0.24, 0.018, ('teal*1.3', 'white')[i % 2], 0.004)
    with place(0.3, -0.22, 0.13, 0.5, 0.5, 0.5, 0.085):
        beach_ball()


def shell_post():
    post(0, 0, 0, 0.065, 0.42, 'pale stone*1.3', 0.055)
    lathe(0, 0, 0.33, [(0.06, 0), (0.085, 0.015), (0.085, 0.05), (0.06, 0.065)], 'burlap', 0.01)
    with place(0, 0, 0.43, VIEWER):
        scallop(0, -0.03, 0.0, 0.13, 'petal')


def shell_join():
    tube(smooth([(0.03, 0, 0.36), (0.27, 0, 0.27), (0.5, 0, 0.245), (0.73, 0, 0.27), (0.97, 0, 0.36)], 5), 0.022, 'burlap', 8)
    for i, colour in enumerate(('petal white', 'cream', 'petal', 'cream', 'petal white')):
        for turn in (0, math.pi):  # it is seen from both sides
            with place(0.18 + i * 0.16, 0, 0, turn):
                scallop(0, -0.015, 0.0, 0.135 + 0.035 * (i % 2), colour, lean=0.12)


repeatable('shell_fence', shell_post, shell_join)


@model(1, 1, 1.1)
def ice_cart():
    for side in (-0.24, 0.24):
        wheel(0.16, side, 0.17, 0.17, 'white', spokes=8, width=0.04)
    tube([(-0.26, 0, 0.3), (-0.28, 0, 0)], 0.025, 'metal')
    box(0, 0, 0.2, 0.64, 0.4, 0.3, 'mint', 0.03)
    box(0, 0, 0.3, 0.655, 0.415, 0.06, 'white', 0.01)
    box(0, 0, 0.5, 0.7, 0.46, 0.035, 'white', 0.012)
    for x, colour in ((-0.19, 'pink'), (0, 'cream'), (0.19, 'chocolate*2')):
        lathe(x, 0.02, 0.53, [(0, 0), (0.085, 0), (0.085, 0.05), (0.07, 0.05), (0, 0.04)], 'silver', 0.008)
        ball(x, 0.02, 0.58, 0.07, colour, 0.8)
    for x in (-0.31, 0.31):
        for y in (-0.19, 0.19):
            post(x, y, 0.53, 0.014, 0.36, 'white', sides=8)
    for i in range(8):
        for side in (-1, 1):
            with place((i - 3.5) * 0.098, 0, 0.98, 0, side * 0.42):
                box(0, side * -0.13, 0, 0.098, 0.28, 0.02, ('red*1.1', 'white')[i % 2], 0.004)
    with place(0.34, -0.02, 0.32, math.pi / 2):  # a cone on the front
        lathe(0, -0.05, -0.03, [(0, 0), (0.065, 0.16), (0, 0.16)], 'crust', 0.005)
        ball(0, -0.05, 0.17, 0.075, 'pink')
        ball(0.01, -0.05, 0.25, 0.055, 'white')


# ---- the windows ---------------------------------------------------------------------------------


@picture('summer_left', (-1.2, -0.95, 3.2, 3.3))
def summer_left():
    bank(-1.15, 3.0, -0.40, 0.13, 5, -2.2, 'beach')
    with place(-0.22, 0.5, -0.4, pitch=-0.10, size=0.84):
        sunshade()
    with place(0.42, -0.5, 0.0, 0.5, 0.5, 0.5, 0.32):
        beach_ball()
    starfish(1.2, -0.7, -0.22, 0.24, 'orange', 0.4, 0.5)
    scallop(1.65, -0.7, -0.34, 0.2, 'petal', 0.2, 0.3)
    scallop(-0.95, -0.9, -0.5, 0.24, 'petal white', -0.2, 0.3)
    scallop(2.1, -0.7, -0.34, 0.14, 'cream', -0.3, 0.3)


@picture('summer_right', (-3.2, -0.95, 1.2, 3.3))
def summer_right():
    bank(-3.0, 1.15, -0.40, 0.13, 6, 2.2, 'beach')
    with place(0.16, 0, 0, size=0.94):
        castle()
    # bucket and spade
    with place(-0.72, -0.5, -0.40, 0, 0, 0.12, size=0.9):
        lathe(
            0,
            0,
            0,
            [(0, 0), (0.17, 0), (0.24, 0.4), (0.26, 0.4), (0.26, 0.44), (0.22, 0.44), (0.2, 0.36), (0, 0.36)],
            'sky*0.9',
            0.01,
        )
        tube([(math.cos(a) * 0.25, -0.02, 0.42 + math.sin(a) * 0.24) for a in np.linspace(0, math.pi, 13)], 0.015, 'white', 6)
    starfish(-1.5, -0.7, -0.3, 0.2, 'rose', 0.1, 0.5)
    scallop(-1.9, -0.7, -0.36, 0.17, 'petal white', 0.2, 0.3)
    scallop(0.95, -0.8, -0.45, 0.2, 'petal', -0.2, 0.3)


@picture('summer_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def summer_top():
    for side, flip in both:
        for i, (x, z, bend) in enumerate(
            ((2.0, 0.2, 0.35), (1.5, 0.75, 0.3), (1.7, -0.45, 0.3), (-0.55, 0.6, 0.1), (-0.55, -0.9, -0.1), (0.25, -1.35, 0.1))
        ):
            frond(
                [(flip(0.05), 0.1 - 0.05 * i, 0.0), (flip(0.05 + x * 0.55), 0, z * 0.6 + bend * 0.5), (flip(0.05 + x), -0.1, z)],
                0.5 if i < 3 else 0.42,
                22,
            )
        pennants([(flip(x), z) for x, z in ((0.9, 0.05), (2.4, -0.22), (3.9, 0.0))], ('red*1.1', 'white', 'sky', 'yellow'), 8)
        for k, (x, z, colour) in enumerate(((0.05, 0.0, 'rose'), (0.42, -0.2, 'orange'), (-0.1, -0.34, 'petal white'))):
            blossom(flip(x), -0.6, z, 0.26 - 0.03 * k, colour, 'yellow', k)


@picture('summer_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def summer_crest():
    for side in (-1, 1):
        for a, long in ((0.9, 0.9), (0.3, 0.8), (-0.5, 0.7)):
            frond(
                [
                    (side * 2.5, 0.1, -0.3),
                    (side * (2.5 + math.cos(a) * long * 0.5), 0, -0.3 + math.sin(a) * long * 0.5 + 0.05),
                    (side * (2.5 + math.cos(a) * long), 0, -0.3 + math.sin(a) * long),
                ],
                0.3,
                14,
            )
        starfish(side * 2.7, -0.6, -0.22, 0.33, 'orange', 0.3 * side)
        scallop(side * 2.32, -0.62, -0.52, 0.2, 'petal', -0.3 * side)
        scallop(side * 2.98, -0.62, -0.5, 0.16, 'cream', 0.4 * side)


@picture('summer_decor', (-1.4, -2.5, 1.4, 0.7), lift=0)
def summer_decor():
    """Sunflowers, wheat and leaves on a string."""
    green = ((PLAIN, 'leaf'), (PLAIN, 'young'), (PLAIN, 'lime*0.8'))
    leaf_swag([(-0.9, 0), (0, 0.06), (0.9, 0)], 40, 0.36, 0.14, green, 2)
    leaf_swag([(0, -0.2), (0, -1.4)], 26, 0.3, 0.12, green, 3)
    for x, z, size in ((0, 0.0, 0.34), (-0.55, -0.08, 0.25), (0.55, -0.08, 0.25), (0.05, -0.7, 0.25), (-0.05, -1.2, 0.2)):
        sunflower(x, -0.6, z, size)
    for s in (-1, 0, 1):
        ear([(0, 0, -1.35), (s * 0.07, 0, -1.5), (s * 0.16, 0, -1.66)], 0.7)


@picture('summer_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def summer_sign():
    scallop(0, 0.1, -0.42, 0.82, 'petal')
    scallop(-0.48, -0.3, -0.62, 0.26, 'cream', 0.35)
    scallop(0.5, -0.3, -0.62, 0.24, 'petal white', -0.4)
    starfish(0.02, -0.9, -0.1, 0.42, 'orange', 0.3)
