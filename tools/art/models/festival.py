"""What the seasons bring to the farm. The last of each season can only be won."""
import garlands as g
from camera import MODELS, model
from models.decor import repeatable
from parts import *

VIEWER = math.pi / 4  # turns a front (towards -y) to the viewer


# ---- summer ----------------------------------------------------------------------------------


@model(1, 1, 1)
def sand_castle():
    lathe(0, 0, 0, [(0, 0), (0.47, 0), (0.40, 0.05), (0, 0.08)], 'beach', 0.03)
    with place(-0.04, 0.05, 0.25, VIEWER, size=0.5):
        g.castle()
    with place(0, 0, 0, VIEWER):
        lathe(-0.3, -0.3, 0.04, [(0, 0), (0.06, 0), (0.085, 0.14), (0.095, 0.14), (0.08, 0.16), (0, 0.13)], 'sky*0.9', 0.01)
        tube(
            [(-0.3 + math.cos(a) * 0.088, -0.3, 0.15 + math.sin(a) * 0.08) for a in np.linspace(0, math.pi, 9)], 0.007, 'white', 6
        )
        g.starfish(0.12, -0.42, 0.1, 0.1, 'rose', 0.2, 0.5)
        g.scallop(0.34, -0.34, 0.08, 0.09, 'petal white', 0.2, 0.3)


@model(1, 1, 1.3)
def parasol():
    lathe(0, 0, 0, [(0, 0), (0.46, 0), (0.36, 0.04), (0, 0.06)], 'beach', 0.03)
    with place(0.03, 0.12, 0.03, pitch=0.1, size=0.47):
        g.sunshade()
    with place(-0.08, -0.16, 0.05, 0.12):
        for i in range(7):
            box((i - 3) * 0.075, 0, 0, 0.075, 0.24, 0.018, ('teal*1.3', 'white')[i % 2], 0.004)
    with place(0.3, -0.22, 0.13, 0.5, 0.5, 0.5, 0.085):
        g.beach_ball()


def shell_post():
    post(0, 0, 0, 0.065, 0.42, 'pale stone*1.3', 0.055)
    lathe(0, 0, 0.33, [(0.06, 0), (0.085, 0.015), (0.085, 0.05), (0.06, 0.065)], 'burlap', 0.01)
    with place(0, 0, 0.43, VIEWER):
        g.scallop(0, -0.03, 0.0, 0.13, 'petal')


def shell_join():
    tube(smooth([(0.03, 0, 0.36), (0.27, 0, 0.27), (0.5, 0, 0.245), (0.73, 0, 0.27), (0.97, 0, 0.36)], 5), 0.022, 'burlap', 8)
    for i, colour in enumerate(('petal white', 'cream', 'petal', 'cream', 'petal white')):
        for turn in (0, math.pi):  # it is seen from both sides
            with place(0.18 + i * 0.16, 0, 0, turn):
                g.scallop(0, -0.015, 0.0, 0.135 + 0.035 * (i % 2), colour, lean=0.12)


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


# ---- autumn ----------------------------------------------------------------------------------


@model(1, 1, 0.9)
def harvest_cart():
    crate(0.02, 0, 0.22, 0.72, 0.48, 0.2, 'plank')
    for side in (-0.28, 0.28):
        wheel(0.14, side, 0.2, 0.2, 'wood', spokes=8, width=0.05)
    for side in (-0.17, 0.17):
        tube(smooth([(-0.32, side, 0.3), (-0.44, side, 0.34), (-0.54, side, 0.38)]), 0.022, 'wood')
        tube([(-0.3, side, 0.26), (-0.32, side, 0)], 0.022, 'wood')
    box(0.02, 0, 0.3, 0.64, 0.4, 0.08, 'straw', 0.02)
    g.gourd(0.2, -0.06, 0.36, 0.17, 'squash', 9, 0.8, 0.4)
    g.gourd(-0.04, -0.13, 0.37, 0.115, 'cream squash', 9, 0.8, 1)
    g.gourd(0.02, 0.12, 0.37, 0.13, 'squash', 9, 0.8, 2)
    g.gourd(0.3, 0.15, 0.37, 0.09, 'green squash', 8, 0.8)
    with place(-0.2, 0.06, 0.3, VIEWER, size=0.3):
        g.sheaf(0, 0, 0, 1.8, 30)
    [ball(0.1 + 0.07 * i, -0.2, 0.4, 0.042, 'apple', 0.9, 14) for i in range(3)]
    g.gourd(0.36, -0.4, 0, 0.1, 'squash', 9, 0.8)


def foliage_of(points, n, size, seed):
    """Leaves in autumn's colours, thick along a line."""
    dice = random.Random(seed)
    line = smooth(points, 10)
    kinds = [(g.MAPLE, 'maple'), (g.MAPLE, 'amber'), (g.MAPLE, 'gilt'), (g.OAK, 'oak*1.3'), (g.OAK, 'amber')]
    for _ in range(n):
        x, y, z = line[dice.randrange(len(line))]
        a, r = dice.uniform(0, 6.28), dice.uniform(0.02, 0.085)
        with place(
            x + math.cos(a) * r,
            y - dice.uniform(0, 0.09),
            z + math.sin(a) * r,
            dice.uniform(-0.6, 0.6),
            1.2 + dice.uniform(-0.5, 0.4),
        ), place(turn=dice.uniform(0, 6.28)):
            outline, colour = dice.choice(kinds)
            g.leaf(outline, colour, size * dice.uniform(0.75, 1.15), tint=dice.uniform(0.85, 1.12), stalk=False)


@model(1, 1, 1.35)
def leaf_arch():
    with place(0, 0, 0, VIEWER):
        arch = [
            (-0.42, 0, 0),
            (-0.42, 0, 0.5),
            (-0.4, 0, 0.82),
            (-0.24, 0, 1.08),
            (0, 0, 1.16),
            (0.24, 0, 1.08),
            (0.4, 0, 0.82),
            (0.42, 0, 0.5),
            (0.42, 0, 0),
        ]
        for y in (-0.07, 0.09):
            tube(smooth([(x, y, z) for x, _, z in arch], 6), 0.026, 'wood', 8)
        for side in (-1, 1):
            [box(side * 0.42, 0.01, 0.12 + i * 0.14, 0.03, 0.2, 0.025, 'plank', 0.005) for i in range(5)]
        foliage_of([(x, -0.04, z) for x, _, z in arch], 210, 0.15, 3)
        for x, z in ((-0.3, 0.98), (0.05, 1.12), (0.36, 0.86)):
            g.berries(x, z, 6, 0.028, seed=3, y=-0.2)
        g.gourd(-0.36, -0.2, 0, 0.13, 'squash', 9, 0.8)
        g.gourd(0.38, -0.2, 0, 0.11, 'cream squash', 9, 0.8, 1)
        g.gourd(0.2, -0.28, 0, 0.07, 'green squash', 8, 0.8)


@model(2, 2, 1.8)
def pumpkin_coach():
    for x in (-0.52, 0.5):
        for y in (-0.5, 0.5):
            wheel(x, y, 0.27 if x < 0 else 0.22, 0.27 if x < 0 else 0.22, 'gold', spokes=10, width=0.05)
        tube([(x, -0.5, 0.26), (x, 0.5, 0.26)], 0.03, 'gold')
    tube(smooth([(-0.75, 0, 0.5), (-0.5, 0, 0.3), (0, 0, 0.24), (0.5, 0, 0.3), (0.82, 0, 0.55)], 6), 0.045, 'gold')
    g.gourd(-0.02, 0, 0.28, 0.62, 'squash', 12, 0.86, 0.13)
    for turn, x, y in ((0, -0.02, -0.62), (math.pi / 2, 0.6, 0)):
        with place(x, y, 0.5, turn):
            slab_door = [(-0.15, 0), (0.15, 0), (0.15, 0.34), (0.1, 0.45), (0, 0.5), (-0.1, 0.45), (-0.15, 0.34)]
            with plane_of((0, 0, 0), (1, 0, 0), (0, 0, 1)):
                slab([(u * 1.18, v * 1.07 - 0.02) for u, v in slab_door], 0.05, 'gold', 0.01)
                slab(slab_door, 0.065, 'lamp', 0.006)
                for u in (-0.005, 0.005):
                    box(u, 0.24, 0.06, 0.018, 0.44, 0.02, 'gold', 0.004)
                box(0, 0.2, 0.06, 0.28, 0.018, 0.02, 'gold', 0.004)
    for side in (-1, 1):  # tendrils
        tube(
            smooth(
                [
                    (side * 0.1, -0.1, 1.32),
                    (side * 0.4, -0.25, 1.38),
                    (side * 0.62, -0.3, 1.2),
                    (side * 0.56, -0.34, 1.05),
                    (side * 0.48, -0.34, 1.12),
                ],
                6,
            ),
            0.022,
            'vine',
            8,
        )
        with place(side * 0.3, -0.2, 1.36, side, 0.5):
            g.leaf(g.VINE, 'vine', 0.3)
    box(0.86, 0, 0.5, 0.26, 0.42, 0.06, 'maple', 0.02)
    box(0.76, 0, 0.55, 0.06, 0.42, 0.2, 'maple', 0.02)
    for y in (-0.26, 0.26):
        tube([(0.74, y, 0.5), (0.74, y, 0.86)], 0.012, 'gold')
        lamp(0.74, y, 0.88, 0.6)


# ---- winter and spring --------------------------------------------------------------------------


@model(1, 1, 1.8)
def winter_tree():
    with place(size=0.72):
        MODELS['small_tree_2.1']['build']()
    with place(0, 0, 0, VIEWER):
        for i in range(30):
            t = i / 29
            a = -2.95 + (i * 1.13) % 2.76
            r = 0.37 * (1 - t) + 0.05
            ball(
                math.cos(a) * r,
                math.sin(a) * r,
                0.40 + 1.08 * t,
                0.036 if i % 2 else 0.045,
                ('lamp*1.2', 'bauble', 'lamp*1.2', 'ball gold')[i % 4],
                sides=12,
            )
        g.starfish(0, -0.03, 1.62, 0.13, 'ball gold', math.pi / 10)
        with place(0.26, -0.24, size=0.36):
            present(0, 0, 0, 0.6, 0.52, 'bauble*0.9', 'ball gold')
        with place(-0.24, -0.27, size=0.3):
            present(0, 0, 0, 0.58, 0.44, 'sky', 'white')


@model(1, 1, 1.3)
def tulip_mill():
    with place(size=1.3):
        _mill()
    for i, (a, r) in enumerate((i * 0.5236 + r, r) for r in (0.46, 0.39) for i in range(12)):
        with place(r * math.cos(a), r * math.sin(a), 0, VIEWER, size=0.3):
            g.tulip(0, 0, 0, 0.62 + 0.1 * (i % 3), ('rose', 'yellow', 'pink', 'orange', 'white')[i % 5])


def _mill():
    lathe(0, 0.03, 0, [(0, 0), (0.25, 0), (0.25, 0.07), (0, 0.07)], 'brick', 0.01)
    lathe(0, 0.03, 0.07, [(0, 0), (0.22, 0), (0.145, 0.56), (0, 0.56)], 'white', 0.01)
    cone_roof(0, 0.03, 0.62, 0.2, 0.24, 'tile', 4, 0.1)
    with place(0, 0.03, 0, VIEWER):
        door(0, -0.21, 0.07, 0.13, 0.24, colour='teal', frame='white')
        with place(0, -0.2, 0.66):
            ball(0, -0.03, 0, 0.035, 'gold')
            for i in range(4):
                with place(0, 0, 0, pitch=math.pi / 4 + i * math.pi / 2):
                    box(0, 0, 0.02, 0.022, 0.02, 0.44, 'wood', 0.004)
                    for k in range(5):
                        box(0.045, 0, 0.1 + k * 0.075, 0.09, 0.014, 0.014, 'wood', 0.003)
                    box(0.045, 0.004, 0.1, 0.085, 0.008, 0.32, 'sky*1.1', 0.002)
