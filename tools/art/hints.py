#!/usr/bin/python3
"""Writes the figures of the guide's hints and of the mine's cells, content/animations/, and the meadow on which hints are shown.

A hint is shown on `guide/meadow`, 600 x 340; the figure's front is the middle of its lower edge. A hand takes a tool or a product
from its tile and drags it over the things that it is for.
"""
import json, math, os, random
from PIL import Image
from draw import Picture, framed, np
from figures import CONTENT, figure, movement, part
import valley

WIDE, TALL = 600, 340


def meadow(x, y):
    """A piece of the valley's own grass around a cell, with round corners."""
    cut = valley.CELL_PIXELS / 128
    w, h = round(WIDE * cut), round(TALL * cut)
    k = valley.CELL_PIXELS / 2
    left, top = round((x + y - valley.LEFT) * k - w / 2), round((x - y - valley.TOP) * k / 2 - h / 2)
    ground = Image.new('RGB', (w, h))
    for column in range(left // valley.PAGE, (left + w) // valley.PAGE + 1):
        for row in range(top // valley.PAGE, (top + h) // valley.PAGE + 1):
            page = Image.open(os.path.join(CONTENT, 'sprites', 'ground', f'valley_{column}_{row}.png')).convert('RGB')
            ground.paste(page, (column * valley.PAGE - left, row * valley.PAGE - top))
    page = framed(ground.resize((WIDE, TALL), Image.LANCZOS))
    os.makedirs(os.path.join(CONTENT, 'sprites', 'guide'), exist_ok=True)
    path = os.path.join(CONTENT, 'sprites', 'guide', 'meadow')
    page.save(path + '.png', optimize=True)
    with open(path + '.json', 'w') as file:
        file.write(json.dumps({'front': [WIDE / 2, TALL]}) + '\n')


def dust():
    """A puff of dust for the mine."""
    p = Picture(72, 72)
    puffs = np.maximum.reduce(
        [p.oval(x, y, r) for x, y, r in ((36, 40, 20), (22, 44, 13), (50, 45, 14), (30, 28, 13), (45, 27, 11))]
    )
    p.fill(p.blurred(puffs, 4), '#e6d2b4', 0.95)
    p.fill(p.blurred(p.oval(32, 30, 14), 6), '#fff6e2', 0.6)
    p.save('mine/dust')


def gunpowder():
    """The gunpowder that marks a cell of the mine beside a bomb: a black heap and its grains."""
    p = Picture(80, 80)
    soot = np.maximum.reduce([p.oval(x, y, rx, ry) for x, y, rx, ry in ((40, 47, 30, 17), (25, 42, 14, 9), (55, 41, 14, 10))])
    p.fill(p.blurred(soot, 4), '#0c0706', 0.85)
    heap = p.polygon([(15, 57), (28, 50), (37, 34), (43, 33), (53, 48), (66, 56), (54, 62), (27, 62)], 3)
    p.fill(p.grown(heap, 1.2), '#050303').fill(heap, ('#4a4144', '#0e090a'))
    dice = random.Random(7)
    for _ in range(46):
        a, far = dice.uniform(0, 2 * math.pi), dice.uniform(0.2, 1.25)
        x, y = 40 + 26 * far * math.cos(a), 47 + 14 * far * math.sin(a)
        p.fill(p.oval(x, y, dice.uniform(0.9, 1.9)), dice.choice(('#050303', '#120d0e', '#564c50')), 0.95)
    p.save('mine/gunpowder')


def growing():
    """The stages of a field, which the guide shows instead of words."""
    load = lambda name: Image.open(os.path.join(CONTENT, 'sprites', name + '.png')).convert('RGBA')
    page = Image.new('RGBA', (500, 130))
    x = 0
    for i, name in enumerate(('sown', 'wheat2', 'wheat3')):
        if i:
            arrow = load('ui/arrow_right')
            page.alpha_composite(arrow.resize((40, 40 * arrow.height // arrow.width), Image.LANCZOS), (x + 6, 76))
            x += 50
        field = load('map/field.' + name)
        page.alpha_composite(field, (x, 126 - field.height))
        x += 128
    page.crop(page.getbbox()).save(os.path.join(CONTENT, 'sprites', 'guide', 'seed.png'), optimize=True)


# ---- parts of a hint ----------------------------------------------------------------------------------

GROUND = {'meadow': {'sprite': 'guide/meadow', 'order': -1000}}
TILE = (-222, 262)  # where the tool waits


def tile(icon):
    """The tool on its tile, and the hand that comes for it; both hang on `grip`, where the finger is."""
    return {
        'tile': {'sprite': 'ui/cell', 'at': TILE, 'pivot': [0.5, 0.5], 'order': 50},
        'grip': {'at': TILE},
        'tool': {'sprite': 'icons/' + icon, 'at': (TILE[0], TILE[1] + 6), 'pivot': [0.5, 0.5], 'parent': 'grip', 'order': 60},
        'hand': {'sprite': 'ui/hand', 'at': (TILE[0] + 8, TILE[1] - 8), 'parent': 'grip', 'order': 61},
    }


def way(stops):
    """Returns the tracks of the tool and the hand for stops (second, x, y). The hand presses the tool's tile before it drags."""
    first, last = stops[0][0], stops[-1][0]
    moves = [[0, 0, 0], [first - 0.3, 0, 0]] + [[round(t, 2), round(x - TILE[0]), round(y - TILE[1])] for t, x, y in stops]
    return {
        'grip': {'move': moves + [[last + 0.4, *moves[-1][1:]]]},
        'hand': {
            'move': [[0, 60, -70], [0.5, 0, 0]],
            'size': [[0, 1, 1], [0.55, 1, 1], [0.7, 0.88, 0.88]],
            'alpha': [[0, 0], [0.3, 1], [last + 0.2, 1], [last + 0.45, 0]],
        },
        'tool': {
            'size': [[0, 0.56, 0.56], [0.6, 0.56, 0.56], [0.75, 0.66, 0.66]],
            'alpha': [[0, 1], [last + 0.2, 1], [last + 0.45, 0]],
        },
    }


def at(sprite, x, y, order=0, **more):
    return {'sprite': sprite, 'at': [round(x), round(y)], 'order': order, **more}


def gain(time):
    """A good that hops up and fades."""
    return {
        'alpha': [[0, 0], [time, 0], [time + 0.08, 1], [time + 0.55, 1], [time + 0.8, 0]],
        'size': [[0, 0.5, 0.5]],
        'move': [[0, 0, 0], [time, 0, 0], [time + 0.25, 0, 46], [time + 0.8, 0, 62]],
    }


PACE = 0.45  # short, because the player can go on only at the end


def hint(name, parts, tracks, length):
    faster = {
        part: {what: [[round(t * PACE, 2), *to] for t, *to in keys] for what, keys in track.items()}
        for part, track in tracks.items()
    }
    figure(name, {**GROUND, **parts}, {'show': movement(round(length * PACE, 2), **faster)})


# ---- six fields, in the order in which the hand reaches them ---------------------------------------------------

FIELDS = [(-96 + 64 * i + 64 * j, 150 - 32 * i + 32 * j) for j, row in enumerate(((0, 1, 2), (2, 1, 0))) for i in row]
MIDDLE = [(x, y + 34) for x, y in FIELDS]
TIMES = [1.35 + 0.42 * i for i in range(6)]
across = [(t, x, y) for t, (x, y) in zip(TIMES, MIDDLE)]
for name, icon, before, after in (('harvest', 'sickle', 'field.wheat3', 'field'), ('seed', 'wheat', 'field', 'field.sown')):
    rows = {f'field{i}': at('map/' + before, x, y, -round(y)) for i, (x, y) in enumerate(FIELDS)}
    tracks = {f'field{i}': {'sprite': [[round(t, 2), 'map/' + after]]} for i, t in enumerate(TIMES)}
    if name == 'harvest':
        rows |= {f'gain{i}': at('icons/wheat', x, y + 10, 30, pivot=[0.5, 0.5]) for i, (x, y) in enumerate(MIDDLE)}
        tracks |= {f'gain{i}': gain(round(t, 2)) for i, t in enumerate(TIMES)}
    hint(name, rows | tile(icon), tracks | way(across), 5.0)

# ---- the hens' yard ----------------------------------------------------------------------------------------------

YARD = (70, 22)
HENS = [(-92, 92), (-34, 60), (26, 74)]
house = {'house': at('map/hen_house', *YARD, -90), 'fence': at('map/hen_house.fence', *YARD, 20)}
hens = {f'hen{i}': at('map/hen.stand', YARD[0] + x, YARD[1] + y, -round(y) + 5) for i, (x, y) in enumerate(HENS)}
spot = lambda i: (YARD[0] + HENS[i][0], YARD[1] + HENS[i][1] + 26)

hint(
    'buyChicken',
    house | hens | tile('chicken'),
    way([(1.0, TILE[0], TILE[1]), (1.9, *spot(1))])
    | {
        'hen1': {
            'alpha': [[0, 0], [2.1, 0], [2.2, 1]],
            'size': [[0, 0.3, 0.3], [2.1, 0.3, 0.3], [2.4, 1.15, 1.15], [2.55, 1, 1]],
        },
        'hen0': {'sprite': [[0, 'map/hen.stand'], [1.2, 'map/hen.eat'], [1.7, 'map/hen.stand']]},
    },
    4.0,
)
hint(
    'feedChicken',
    house | hens | tile('feed_chicken'),
    way([(1.0, TILE[0], TILE[1])] + [(1.7 + 0.5 * i, *spot(i)) for i in range(3)])
    | {
        f'hen{i}': {
            'sprite': [[0, 'map/hen.stand']]
            + [[round(1.75 + 0.5 * i + k * 0.3, 2), 'map/hen.' + ('stand' if k % 3 == 2 else 'eat')] for k in range(7)]
        }
        for i in range(3)
    },
    4.6,
)

# ---- a chest that is held, then dragged to another place -------------------------------------------------------------

FROM, TO = (-112, 150), (92, 100)
chest = {
    'from': at('ground/cell_free', *FROM, -50, pivot=[0.5, 0]),
    'to': at('ground/cell_free', *TO, -50, pivot=[0.5, 0]),
    'grip': {'at': FROM},
    'chest': at('map/bronze_chest', *FROM, 0, parent='grip'),
    'lid': at('map/bronze_chest.lid', *FROM, 1, parent='grip'),
    'hand': at('ui/hand', FROM[0] + 12, FROM[1] + 70, 61, parent='grip'),
    'ring': at('ui/ring_fill', FROM[0] + 12, FROM[1] + 70, 60, pivot=[0.5, 0.5]),
}
lifted = [
    [0, 0, 0],
    [1.5, 0, 0],
    [1.7, 0, 14],
    [2.7, TO[0] - FROM[0], TO[1] - FROM[1] + 14],
    [2.9, TO[0] - FROM[0], TO[1] - FROM[1]],
]
large = {'size': [[0, 1.6, 1.6]]}
hint(
    'chest',
    chest,
    {
        'chest': large,
        'lid': large,
        'grip': {'move': lifted + [[4.2, *lifted[-1][1:]]]},
        'hand': {
            'move': [[0, 60, -70], [0.5, 0, 0]],
            'size': [[0, 1, 1], [0.55, 1, 1], [0.7, 0.88, 0.88], [2.9, 0.88, 0.88], [3.05, 1, 1]],
            'alpha': [[0, 0], [0.3, 1], [3.2, 1], [3.5, 0]],
        },
        'ring': {
            'size': [[0, 0.3, 0.3], [0.7, 0.3, 0.3], [1.5, 0.9, 0.9]],
            'alpha': [[0, 0], [0.7, 0], [0.8, 0.9], [1.4, 0.9], [1.55, 0]],
        },
        'from': {**large, 'alpha': [[0, 0], [1.5, 0], [1.6, 1], [2.6, 1], [2.8, 0]]},
        'to': {**large, 'alpha': [[0, 0], [1.9, 0], [2.2, 1], [3.0, 1], [3.3, 0]]},
    },
    4.2,
)

# ---- a cell of the mine: 80 x 80, its front in the middle of the lower edge ---------------------------------------------

stone = {
    'stone': {'sprite': 'mine/stone1'},
    **{f'dust{i}': {'at': [x, y], 'order': 2} for i, (x, y) in enumerate(((-20, 30), (22, 36), (0, 52)))},
    **{f'shard{i}': {'at': [0, 38], 'order': 3} for i in range(7)},
}
burst = {'stone': {'size': [[0, 1, 1], [0.08, 1.10, 0.92], [0.16, 1.16, 1.16]], 'alpha': [[0, 1], [0.14, 1], [0.2, 0]]}}
for i in range(3):
    burst[f'dust{i}'] = {
        'sprite': [[0, 'mine/dust']],
        'size': [[0, 0.3, 0.3], [0.12, 0.3, 0.3], [0.7, 1.7, 1.7]],
        'alpha': [[0, 0], [0.1, 0], [0.18, 0.9], [0.7, 0]],
        'move': [[0, 0, 0], [0.12, 0, 0], [0.7, (-16, 16, 0)[i], 20]],
    }
random.seed(3)
for i in range(7):
    a = math.radians(10 + 160 * i / 6 + random.uniform(-12, 12))
    far = random.uniform(0.55, 1.25)
    size = (0.62, 0.9, 0.5, 0.74)[i % 4]
    x, y = 70 * far * math.cos(a), 26 + 50 * far * math.sin(a)
    burst[f'shard{i}'] = {
        'sprite': [[0, f'mine/shard{i % 3 + 1}']],
        'size': [[0, size, size]],
        'turn': [[0.12, 0], [0.7, (i - 3) * 70]],
        'alpha': [[0, 0], [0.11, 0], [0.13, 1], [0.55, 1], [0.7, 0]],
        'move': [[0.12, 0, 0], [0.34, round(x * 0.55), round(y)], [0.7, round(x), round(y - 70)]],
    }
figure(
    'mine_cell',
    stone,
    {
        'stand': movement(0.1, False, stone={}),
        'blow': movement(0.7, False, **burst),
        'shake': movement(0.45, False, stone={'turn': [[0, 0], [0.06, 5], [0.16, -5], [0.26, 4], [0.36, -2], [0.45, 0]]}),
    },
    {name: {'stone': 'mine/' + name} for name in ('stone1', 'stone2', 'stone3', 'stone4')},
)

if __name__ == '__main__':
    meadow(69.5, -14.5)
    dust()
    gunpowder()
    growing()
