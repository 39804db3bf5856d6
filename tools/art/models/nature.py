"""Trees, bushes, stones and grass."""
from camera import model
from parts import *


def trunk(height=0.75, radius=0.11, colour='wood', x=0, y=0, branches=3):
    lathe(x, y, 0, [(0, 0), (radius * 1.7, 0), (radius * 1.15, height * 0.14), (radius * 0.9, height * 0.5), (radius * 0.8, height), (0, height)], colour, 0.06, 14)
    for i in range(4): around = i * 1.6 + 0.5; tube([(x + math.cos(around) * radius * r, y + math.sin(around) * radius * r, z) for r, z in ((0.6, 0.16), (1.3, 0.05), (2.1, 0.0))], [radius * 0.5, radius * 0.4, radius * 0.2], colour, 8)
    for i in range(branches): around = i * 2 * math.pi / max(1, branches) - 0.6; tube([(x, y, height * 0.72), (x + math.cos(around) * 0.14, y + math.sin(around) * 0.14, height * 0.98), (x + math.cos(around) * 0.26, y + math.sin(around) * 0.26, height * 1.3)], [radius * 0.6, radius * 0.45, radius * 0.3], colour, 8)


CROWN = ((0, 0, 1.22, 0.42), (0.3, -0.08, 1.02, 0.31), (-0.3, 0.04, 1.04, 0.31), (-0.03, -0.31, 0.99, 0.31), (0.03, 0.3, 1.1, 0.33), (0.06, -0.04, 1.52, 0.28))


def fruit_tree(fruit=None, leaf='young', size=0.062, blossoms=None):
    trunk(); foliage(CROWN, leaf, 0.1)
    if fruit: studs(0, 0, 1.16, 0.58, size, fruit, 17, 0.95)
    if blossoms: studs(0, 0, 1.16, 0.6, 0.045, blossoms, 60, 0.98, -0.5, 8)


@model(1, 1, 2.1)
def apple_tree(): fruit_tree('apple')


@model(1, 1, 2.6)
def wild_oak():
    trunk(0.8, 0.15, 'dark')
    foliage([(0, 0, 1.5, 0.52), (0.42, -0.1, 1.2, 0.4), (-0.4, 0.05, 1.25, 0.4), (-0.05, -0.42, 1.12, 0.38), (0.05, 0.4, 1.35, 0.4), (0.12, -0.05, 1.92, 0.34), (-0.26, -0.2, 1.72, 0.3)], 'leaf', 0.12)


@model(1, 1, 0.9)
def stone_small():
    rock(-0.02, 0.06, 0, 0.36, 'stone', 0.8, seed=3); rock(0.27, -0.2, 0, 0.17, 'stone*1.1', seed=5); rock(-0.24, -0.25, 0, 0.12, 'pale stone', seed=8)
    for x, y in ((0.05, -0.34), (-0.38, -0.05), (0.38, 0.05)): tuft(x, y, 0.8)


def wild(n, flowers=()):
    blades(scatter(n, 0.9, 0.9), 0.2, 'young', 0.034, 0.9, 0.25); blades(scatter(n // 3, 0.8, 0.8), 0.27, 'lime', 0.03, 0.8, 0.2)
    for i, colour in enumerate(flowers): flower(*((-0.25, -0.2), (0.22, 0.1), (0.05, -0.32), (-0.1, 0.25), (0.32, -0.2))[i], 0, 0.22, colour, size=0.045)


@model(1, 1, 0.6, 'autoGrass.1', room=0.4)
def grass_1(): wild(150, ('white', 'white', 'yellow'))
@model(1, 1, 0.6, 'autoGrass.2', room=0.4)
def grass_2(): wild(190)
@model(1, 1, 0.6, 'autoGrass.3', room=0.4)
def grass_3(): wild(140, ('pink', 'sky', 'pink', 'sky'))
