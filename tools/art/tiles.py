#!/usr/bin/python3
"""Pictures for the map's ground. Writes content/sprites/ground/.

tools/art/tiles.py                the small flat pictures: cell markers, moving water
tools/art/tiles.py VALLEY.png     cuts the picture rendered by ground.py into pages
"""
import subprocess, sys
from draw import *
import valley

TILES = {}


def tile(name, width, height):
    def keep(paint):
        TILES[name] = (paint, width, height)
        return paint

    return keep


def diamond(p, inset):
    """The mask of one cell, 128 x 64."""
    return np.clip((1 - np.abs(p.xs - 64) / (64 - inset * 2) - np.abs(p.ys - 32) / (32 - inset)) * 28 * p.fine / 4, 0, 1)


def mark(p, colour, strength):
    whole, inner = diamond(p, 1.2), diamond(p, 4.2)
    p.fill(whole, colour, strength)
    p.fill(np.clip(whole - inner, 0, 1), mix(colour, '#ffffff', 0.55), 0.8)


for _name, _colour, _strength in (
    ('free', '#8be03a', 0.42),
    ('taken', '#f0442c', 0.48),
    ('chosen', '#ffffff', 0.30),
    ('locked', '#4a3a2a', 0.35),
):
    tile('cell_' + _name, 128, 64)(lambda p, c=_colour, s=_strength: mark(p, c, s))


def stroke(p, line, width, alpha):
    """A line that thins out towards its ends; `line` gives y and the share of the way (0 to 1) for each x."""
    y, t = line
    thick = width * np.clip(np.sin(np.pi * np.clip(t, 0, 1)), 0, 1) ** 0.7
    p.fill(np.clip((thick - np.abs(p.ys - y)) * p.fine / 2 + 0.5, 0, 1) * (thick > 0.05), '#ffffff', alpha)


@tile('wave', 240, 136)
def wave(p):
    """Foam along the beach, which falls to the lower right; glides towards the land and fades."""
    t = (p.xs - 8) / 224
    base = 12 + p.xs * 0.5
    stroke(p, (base + 4 * np.sin(p.xs * 0.06), t), 4.2, 0.85)
    stroke(p, (base - 9 + 5 * np.sin(p.xs * 0.05 + 2), t * 1.3 - 0.12), 1.9, 0.5)
    for x, size in ((52, 3), (96, 2.2), (131, 3.2), (170, 2.4), (196, 2)):
        p.fill(p.oval(x, 12 + x * 0.5 + 8 + 3 * np.sin(x), size * 1.7, size), '#ffffff', 0.5)


for _i, (_length, _bend) in enumerate(((64, 0.10), (46, 0.16), (84, 0.075))):

    @tile('glint_%d' % (_i + 1), 96, 24)
    def glint(p, length=_length, bend=_bend):
        t = (p.xs - 48 + length / 2) / length
        stroke(p, (10 + 2.6 * np.sin(p.xs * bend * 1.6), t), 1.9, 0.75)
        stroke(p, (17 + 2 * np.sin(p.xs * bend * 1.6 + 1.4), t * 1.7 - 0.5), 1.3, 0.5)


@tile('ripple', 112, 64)
def ripple(p):
    """Runs down the river with the stream."""
    t = (p.xs - 6) / 100
    stroke(p, (7 + p.xs * 0.5 + 1.6 * np.sin(p.xs * 0.1), t), 1.8, 0.7)
    stroke(p, (-2 + p.xs * 0.5 + 1.4 * np.sin(p.xs * 0.12 + 2), t * 1.8 - 0.55), 1.2, 0.5)


def cut(photograph):
    """Pages ground/valley_COLUMN_ROW, each with its own 256 colours."""
    size = round(valley.WIDE * valley.CELL_PIXELS / 2), round(valley.TALL * valley.CELL_PIXELS / 4)
    whole = Image.open(photograph).convert('RGB')
    if whole.size != size:
        whole = whole.resize(size, Image.LANCZOS)
    for row in range(size[1] // valley.PAGE):
        for column in range(size[0] // valley.PAGE):
            x, y = column * valley.PAGE, row * valley.PAGE
            name = 'ground/valley_%d_%d' % (column, row)
            save(whole.crop((x, y, x + valley.PAGE, y + valley.PAGE)), name)
            path = os.path.join(CONTENT, 'sprites', name + '.png')
            subprocess.run(['pngquant', '--force', '--speed', '1', '--output', path, '256', path], check=True)


def main():
    if sys.argv[1:]:
        return cut(sys.argv[1])
    for name, (paint, width, height) in TILES.items():
        p = Picture(width, height)
        paint(p)
        p.save('ground/' + name)


if __name__ == '__main__':
    main()
