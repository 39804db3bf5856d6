"""Ruins: what the player finds and repairs. Each stands where the finished building will stand."""

from camera import model, MODELS
from parts import *
from models import farm, land, sea


def ruin(kind, build, dress=None):
    spec = MODELS[kind]
    width, depth, height = spec['width'], spec['depth'], spec['height']

    def neglected():
        with worn():
            build()
        if dress:
            dress()
        else:
            overgrown(width, depth)

    model(width, depth, height, kind + '_repair', room=spec['room'])(neglected)


def tools(x, y):
    """Planks, bricks and a saw-horse: here is work to do."""
    for i in range(4):
        box(x + 0.02 * i, y, 0.01 + 0.05 * i, 0.85, 0.13, 0.045, 'plank', 0.012, turn=0.15 - 0.08 * i)


def weeds(*places):
    for x, y in places:
        tuft(x, y, random.uniform(1, 1.5))


def creeping(*vines):
    def dress():
        for vine in vines:
            ivy(*vine)

    return dress


def ruined_house():
    overgrown(5, 5)
    ivy(-1.3, -1.24, 0.1, 0.7, 1.5)
    ivy(1.68, 1.2, 0.1, 0.8, 1.3, RIGHT)
    tools(0.2, -2.05)


def ruined_barn():
    overgrown(4, 4)
    ivy(-1.2, -1.06, 0.1, 0.9, 1.1)
    ivy(1.66, 1.0, 0.1, 0.6, 1.4, RIGHT)
    tools(0.8, -1.62)


def ruined_silo():
    overgrown(3, 3)
    ivy(-0.35, -0.78, 0.1, 0.7, 1.7)


def blocked(x, y, width, depth):
    """Fallen rocks and crossed planks bar the way in."""

    def dress():
        overgrown(width, depth)
        for dx, z, r in (
            (-0.32, 0, 0.3),
            (0.28, 0, 0.32),
            (0.0, 0, 0.24),
            (-0.05, 0.36, 0.27),
            (0.2, 0.4, 0.2),
            (-0.25, 0.42, 0.18),
        ):
            rock(x + dx, y + 0.1, z, r, 'stone')
        for lean in (0.4, -0.35):
            box(x, y - 0.22, 0.45, 1.25, 0.05, 0.14, 'plank', 0.02, pitch=lean)

    return dress


def at_sea(*green):
    """Returns the function that adds drifting planks and reeds to a ruin in the water."""

    def dress():
        for x, y in green:
            blades(scatter(14, 0.2, 0.2, 0, x, y), 0.4, 'leaf', 0.035, 0.3)
            box(x + 0.25, y - 0.1, 0.0, 0.6, 0.12, 0.035, 'grey wood', 0.012, turn=random.uniform(0, 3))

    return dress


ruin('main_house', farm.main_house, ruined_house)
ruin('barn', farm.barn, ruined_barn)
ruin('silo', farm.silo, ruined_silo)
ruin('pier', sea.pier, at_sea((-1.9, 0.6), (0.4, 1.2), (-0.6, 0.3)))
ruin('submarine_pier', sea.submarine_pier, at_sea((-1.2, 0.3), (0.4, 1.0)))
ruin('lighthouse', sea.lighthouse, creeping((0.0, -0.62, 0.3, 0.7, 1.6)))
ruin('radio', land.radio)
ruin('mine', land.mine, blocked(0.05, -0.55, 4, 4))
ruin('cave', land.cave, blocked(0, -0.4, 3, 3))
ruin('tunnel_road', land.tunnel_road, blocked(-0.45, -0.25, 5, 4))
ruin('bot_store', land.bot_store)
ruin('wooden_bridge', sea.wooden_bridge, lambda: weeds((-0.85, -1.8), (0.9, -1.7), (0.85, 1.6)))
ruin('stone_bridge', sea.stone_bridge, lambda: (ivy(-0.8, -1.6, 0.1, 0.6, 0.7), weeds((0.95, -2.1), (0.95, 1.7), (-0.9, -2.45))))
ruin(
    'stone_stairs',
    sea.stone_stairs,
    lambda: weeds(*[(random.uniform(-0.6, 0.6), -1.3 + i * 0.35) for i in range(7)], (0.9, -1.2), (-0.9, -1.35)),
)
ruin('metal_bridge', sea.metal_bridge, lambda: (ivy(0.85, -1.5, 0.1, 0.7, 0.6, RIGHT), weeds((0.95, -2.2), (0.9, 2.0))))
