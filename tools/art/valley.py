#!/usr/bin/python3
"""The plan of the valley: coast, river, roads, regions, and the positions of all fixed buildings.

    tools/art/valley.py [PREVIEW.png]     writes content/map/valley.json, and a preview of the plan

All lengths are cells: x points to the lower right on the screen, y to the upper right. The same functions define the type of each
cell and the shape of the land that ground.py renders.
"""
import json, os, sys
import numpy as np

CELLS, LOW_Y = 110, -54  # x 0..109, y -54..55
LEFT, TOP, WIDE, TALL = -8, 4, 112, 112  # the picture in half cells: x + y from LEFT, x - y from TOP
CELL_PIXELS, PAGE = 96, 1344  # width of a cell in the ground pictures, and side of a page

REGIONS = {  # id: name, what it is like, areas (x, y, width, height)
    '_0': ('Home yard', 'owned from the start', [(44, -22, 17, 15)]),
    '_1': ('Old orchard', 'mossy fruit trees behind a fallen fence', [(30, -22, 13, 13)]),
    '_2': ('Miller\'s meadow', 'flat, wide, best for big buildings', [(63, -22, 13, 15)]),
    '_3': ('Sand bay', 'between the road and the beach', [(43, -6, 13, 8)]),
    '_4': ('Harbour green', 'beside the boats', [(58, -6, 13, 8)]),
    '_5': ('Sunflower field', 'behind the eastern road', [(78, -20, 9, 12)]),
    '_6': ('Bee glade', 'a quiet clearing over the wooden bridge, with hives and honey bushes', [(38, -36, 11, 8)]),
    '_7': ('Far pasture', 'over the stone bridge, room for herds', [(51, -41, 12, 13)]),
    '_8': ('Eagle terrace', 'high above the quarry, reached by the stone stairs', [(22, -1, 13, 9)]),
    '_9': ('Dune garden', 'warm and sheltered', [(74, -6, 12, 9)]),
    '_10': ('Hidden hollow', 'over the metal bridge, deep in the forest', [(65, -37, 9, 9)]),
    '_11': ('Lighthouse cape', 'sea on three sides', [(74, 5, 11, 6)]),
    '_12': ('Miners\' clearing', 'at the mouth of the tunnel', [(20, -20, 9, 10)]),
}

# Cells of the regions that are hidden behind rocks in the picture: no grass grows there.
HIDDEN = [(x, -20) for x in range(20, 25)] + [(20, -19), (21, -19)] + [(34, y) for y in (-1, 0, 3, 4, 5, 6, 7)]

BUILDINGS = [  # kind, x, y, width, height: the buildings of a new farm
    ('main_house_repair', 45, -13, 5, 5),
    ('barn_repair', 52, -12, 4, 4),
    ('silo_repair', 57, -12, 3, 3),
    ('guest_house', 45, -18, 3, 3),
    ('billboard', 58, -8, 2, 1),
    ('field', 52, -16, 1, 1),
    ('field', 53, -16, 1, 1),
    ('field', 54, -16, 1, 1),
    ('field', 52, -17, 1, 1),
    ('field', 53, -17, 1, 1),
    ('field', 54, -17, 1, 1),
    ('pier_repair', 46, 3, 5, 4),
    ('submarine_pier_repair', 56, 3, 4, 4),
    ('delivery', 63, 3, 4, 3),
    ('lucas', 52, 6, 2, 2),
    ('irma', 69, 6, 2, 2),
    ('lighthouse_repair', 78, 12, 3, 3),
    ('radio_repair', 38, -6, 2, 2),
    ('ad_theater', 37, -2, 4, 4),
    ('bot_store_repair', 71, -6, 3, 3),
    ('mine_repair', 23, -8, 4, 4),
    ('cave_repair', 29, -7, 3, 3),
    ('tunnel_road_repair', 15, -9, 5, 4),
    ('stone_stairs_repair', 33, -6, 2, 3),
    ('wooden_bridge_repair', 43, -28, 2, 4),
    ('stone_bridge_repair', 61, -28, 2, 5),
    ('metal_bridge_repair', 76, -28, 2, 5),
]
DROP_TILES = [(56, 8), (57, 8), (58, 8), (59, 8), (56, 12), (57, 12), (58, 12)]

ROADS = [  # width, points
    (
        1.3,
        [
            (18.6, -7.0),
            (20, -7.2),
            (22, -9.2),
            (30, -9),
            (34, -7.6),
            (42, -6.6),
            (60, -6.6),
            (76, -6.8),
            (88, -6.8),
            (92, -4),
            (97, -1),
            (106, 2),
            (116, 4),
        ],
    ),
    (0.9, [(43.4, -7), (43.6, -15), (43.8, -22), (43.9, -30)]),
    (0.9, [(61.9, -7), (62, -30)]),
    (0.9, [(76.8, -7), (77, -18), (77, -30)]),
    (1.0, [(56.8, -7), (57, -1), (57.2, 4)]),
    (0.7, [(57, 2.6), (49, 2.9)]),
    (0.7, [(57, 2.6), (65, 2.9)]),
    (0.7, [(34, -7.6), (34, -2)]),
    (0.7, [(72.6, -6.6), (72.8, 3), (74.2, 4), (87, 4)]),
    (0.6, [(39.5, -6.8), (39, -2.5)]),
    (2.2, [(87, -6.8), (87, 7)]),
    (2.7, [(87, 7), (87, 7.2)]),
    (0.8, [(86.6, 7.8), (85.9, 10), (84.2, 11.4), (81.4, 12.1)]),
]


def smooth(edge0, edge1, value):
    t = np.clip((value - edge0) / (edge1 - edge0), 0, 1)
    return t * t * (3 - 2 * t)


def coast(x):
    """The y at which the sea begins."""
    points = [
        (-20, 14),
        (8, 14),
        (18, 13),
        (26, 12.4),
        (34, 10.5),
        (38, 6.5),
        (42, 4.8),
        (46, 4.4),
        (56, 4.4),
        (66, 4.6),
        (71, 5.6),
        (73.5, 11),
        (76, 15.2),
        (80, 16.6),
        (84, 15),
        (87, 10),
        (90, 7),
        (96, 6),
        (130, 8),
    ]
    xs, ys = zip(*points)
    at = np.interp(x, xs, ys)
    return at + 0.22 * np.sin(x * 0.9) + 0.16 * np.sin(x * 1.7 + 1)


def river_bed(x):
    """Middle and half width of the river."""
    bridges = np.maximum.reduce([np.exp(-(((x - b) / 3.0) ** 2)) for b in (44, 62, 77)])
    middle = np.interp(x, [0, 24, 34, 48, 56, 130], [-20, -24, -26, -26, -25.5, -25.5]) + (1 - bridges) * 0.45 * np.sin(x * 0.42)
    return middle, np.interp(x, [0, 30, 48, 56, 130], [0.7, 0.9, 1.0, 1.5, 1.6])


def river(x, y):
    """Distance to the river's edge, negative in the water."""
    middle, half = river_bed(x)
    return np.abs(y - middle) - half


def road(x, y):
    """Distance to the nearest road's edge, negative on the road."""
    best = np.full(np.broadcast(x, y).shape, 99.0)
    for width, points in ROADS:
        for (x0, y0), (x1, y1) in zip(points, points[1:]):
            dx, dy = x1 - x0, y1 - y0
            t = np.clip(((x - x0) * dx + (y - y0) * dy) / (dx * dx + dy * dy), 0, 1)
            best = np.minimum(best, np.hypot(x - x0 - t * dx, y - y0 - t * dy) - width / 2)
    return best


def clear(x, y, kinds='rbd'):
    """Distance to what must stay free of trees and rocks: regions, buildings, roads."""
    best = np.full(np.broadcast(x, y).shape, 99.0)
    boxes = [a for _, _, areas in REGIONS.values() for a in areas] + [b[1:] for b in BUILDINGS]
    for x0, y0, w, h in boxes:
        dx, dy = np.maximum(x0 - x, x - x0 - w), np.maximum(y0 - y, y - y0 - h)
        best = np.minimum(best, np.hypot(np.maximum(dx, 0), np.maximum(dy, 0)) + np.minimum(np.maximum(dx, dy), 0))
    return np.minimum(best, road(x, y))


def terrace_edge(x, y):
    """Positive on the high ground of the terrace, in cells from its edge; seen on the flat map, so
    the rock face lies below it on screen."""
    front = -2.4 + 0.25 * np.sin(x * 1.1)
    left, right = 12.0, 35.3
    return np.minimum(y - front, right - x + 0.4 * np.sin(y * 0.9))


def kinds():
    """Returns a letter for each cell: g grass, p path, s sand, w sea, r river, c rock, f forest."""
    x, y = np.meshgrid(np.arange(CELLS) + 0.5, np.arange(CELLS) + LOW_Y + 0.5)
    grid = np.full(x.shape, 'f')
    free = clear(x, y)
    grid[free < 1.2] = 'g'
    rock = (terrace_edge(x, y) < 0) & (terrace_edge(x, y) > -1.6) & (y > -7) & (x < 38) & (free > 0)
    grid[rock] = 'c'
    grid[(x + y < 8 + 2 * np.sin(y)) & (y > -14) & (free > 0.5)] = 'c'
    shore = y - coast(x)
    grid[(shore > -2.6) & (x > 38) & (free > -9)] = 's'
    grid[road(x, y) < 0] = 'p'
    grid[river(x, y) < 0.1] = 'r'
    grid[shore > 0] = 'w'
    return grid


def origin():
    """World position of the grid, so that the middle of the picture is the middle of the world. The front
    corner (x + 1, y) of cell (x, y) lies at world (1.1 (x + y), 0.55 (y - x)) from the grid's origin."""
    return [round(-1.1 * (LEFT + WIDE / 2 - 1), 3), round(0.55 * (TOP + TALL / 2 - 1), 3)]


def glitter():
    """Places of the moving water: foam that runs up the beach, glints on the open sea, ripples on the river."""
    dice = np.random.default_rng(3)
    waves = [
        [round(float(x), 1), round(float(coast(x)) + 0.9, 1)] for x in np.arange(39.5, 72, 2.4) + dice.uniform(-0.4, 0.4, 14)
    ]
    x, y = dice.uniform(0, 110, 9000), dice.uniform(-54, 56, 9000)
    u, v = x + y - LEFT, x - y - TOP
    seen = (u > 1) & (u < WIDE - 1) & (v > 1) & (v < TALL - 1)
    glints = []
    for a, b in zip(x[seen & (y - coast(x) > 2.5)], y[seen & (y - coast(x) > 2.5)]):
        if all((a - c) ** 2 + (b - d) ** 2 > 9 for c, d in glints):
            glints.append([round(float(a), 1), round(float(b), 1)])
    ripples = [[round(float(x), 1), round(float(river_bed(x)[0] + dice.uniform(-0.45, 0.45)), 1)] for x in np.arange(24, 83, 1.9)]
    return {'waves': waves, 'glints': glints, 'ripples': ripples}


def write():
    grid = kinds()
    folder = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', 'content', 'map')
    os.makedirs(folder, exist_ok=True)
    lines = [
        '{',
        ' "origin": %s,' % json.dumps(origin()),
        ' "picture": %s,'
        % json.dumps({'left': LEFT, 'top': TOP, 'width': WIDE, 'height': TALL, 'cellPixels': CELL_PIXELS, 'page': PAGE}),
        ' "kinds": {"g": "grass", "p": "path", "s": "sand", "w": "sea", "r": "river", "c": "rock", "f": "forest"},',
        ' "regions": [',
    ]
    lines += [
        ',\n'.join(
            '  '
            + json.dumps(
                {'id': id, 'name': name, 'about': about, 'areas': [dict(zip(('x', 'y', 'width', 'height'), a)) for a in areas]}
            )
            for id, (name, about, areas) in REGIONS.items()
        )
    ]
    lines += [
        ' ],',
        ' "buildings": [',
        ',\n'.join('  ' + json.dumps({'type': k, 'x': x, 'y': y, 'width': w, 'height': h}) for k, x, y, w, h in BUILDINGS),
        ' ],',
        ' "hidden": %s,' % json.dumps(HIDDEN),
        ' "water": %s,' % json.dumps(glitter()),
        ' "firstRow": %d,' % LOW_Y,
        ' "cells": [',
        ',\n'.join('  "%s"' % ''.join(row) for row in grid),
        ' ]',
        '}',
    ]
    with open(os.path.join(folder, 'valley.json'), 'w') as f:
        f.write('\n'.join(lines) + '\n')
    return grid


def check(grid):
    """No two places may overlap, drop tiles lie in the open sea, regions on dry land."""
    taken = {}
    for id, (_, _, areas) in REGIONS.items():
        for x0, y0, w, h in areas:
            for x in range(x0, x0 + w):
                for y in range(y0, y0 + h):
                    assert (x, y) not in taken, (id, taken[x, y], x, y)
                    taken[x, y] = id
                    assert grid[y - LOW_Y, x] in 'gps', (id, x, y, grid[y - LOW_Y, x])
    stands = {}
    for kind, x0, y0, w, h in BUILDINGS:
        for x in range(x0, x0 + w):
            for y in range(y0, y0 + h):
                assert (x, y) not in stands, (kind, stands[x, y])
                stands[x, y] = kind
                assert taken.get((x, y), '_0') == '_0', (kind, taken[x, y])
    for x, y in DROP_TILES:
        assert grid[y - LOW_Y, x] == 'w' and (x, y) not in taken and (x, y) not in stands, (x, y)


def preview(grid, path):
    from PIL import Image, ImageDraw, ImageFont

    tones = {'g': '#8fc24a', 'p': '#d9b779', 's': '#f3deb0', 'w': '#58b4d8', 'r': '#6cc6e6', 'c': '#9a948a', 'f': '#4f8a35'}
    k = 12
    page = Image.new('RGB', (WIDE * k, TALL * k // 2))
    draw = ImageDraw.Draw(page)
    at = lambda x, y: ((x + y - LEFT) * k, (x - y - TOP) * k / 2)

    def box(x, y, w, h, **look):
        draw.polygon([at(x, y), at(x + w, y), at(x + w, y + h), at(x, y + h)], **look)

    for j in range(CELLS):
        for i in range(CELLS):
            box(i, j + LOW_Y, 1, 1, fill=tones[grid[j, i]])
    font = os.path.join(os.path.dirname(__file__), '../../content/fonts/NotoSans-Bold.ttf')
    face, small = ImageFont.truetype(font, 15), ImageFont.truetype(font, 10)
    for id, (name, _, areas) in REGIONS.items():
        for a in areas:
            box(*a, outline='#ffffff')
            draw.text(
                at(a[0] + a[2] / 2, a[1] + a[3] / 2),
                id + ' ' + name,
                font=face,
                fill='white',
                anchor='mm',
                stroke_width=2,
                stroke_fill='#000',
            )
    for kind, *b in BUILDINGS:
        box(*b, fill='#c0603a', outline='#5a2410')
        draw.text(
            at(b[0] + b[2] / 2, b[1] + b[3] / 2), kind, font=small, fill='white', anchor='mm', stroke_width=1, stroke_fill='#000'
        )
    for x, y in DROP_TILES:
        box(x, y, 1, 1, fill='#2255aa')
    page.save(path)


if __name__ == '__main__':
    grid = write()
    if len(sys.argv) > 1:
        preview(grid, sys.argv[1])
    check(grid)
