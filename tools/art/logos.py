#!/usr/bin/python3
"""The game's title and the studio's logo. Needs the fonts Leckerli One, Comfortaa and Kaushan Script."""
import sys
from draw import *
from icons import put, glyph

HAND = '/usr/share/fonts/truetype/leckerli-one/LeckerliOne-Regular.ttf'
ROUND = '/usr/share/fonts/truetype/comfortaa/Comfortaa-Bold.ttf'  # the only one of them with Cyrillic letters
BRUSH = '/usr/share/fonts/opentype/kaushanscript/KaushanScript-Regular.otf'


def curved(p, text, x, y, size, font, rise, lean=0.0):
    """Letters on a gentle arch; returns a mask for each letter."""
    face = ImageFont.truetype(font, int(size * p.fine))
    widths = [face.getlength(text[: i + 1]) for i in range(len(text))]
    total = widths[-1]
    masks = []
    for i, letter in enumerate(text):
        start = widths[i - 1] if i else 0
        middle = (start + widths[i]) / 2 - total / 2
        along = middle / total * 2
        box = int(size * p.fine * 2)
        tile = Image.new('L', (box, box))
        ImageDraw.Draw(tile).text((box / 2, box * 0.66), letter, font=face, fill=255, anchor='ms')
        tile = tile.rotate(-along * rise / total * p.fine * 105, Image.BICUBIC, center=(box / 2, box * 0.66))
        page = Image.new('L', (p.wide, p.tall))
        page.paste(tile, (int(x * p.fine + middle - box / 2), int(y * p.fine + rise * p.fine * along * along - box * 0.66)))
        masks.append(np.asarray(page, np.float32) / 255)
    return masks


def title(p, text='Plowmere', size=143, font=HAND, bolder=0, flower=560):
    letters = [p.grown(letter, bolder) if bolder else letter for letter in curved(p, text, 384, 172, size, font, 24)]
    word = np.maximum.reduce(letters)
    wide, wider = p.grown(word, 7), p.grown(word, 15)
    for side in (-1, 1):  # sheaves lean out from behind
        for turn, reach, size in ((-8, 288, 160), (-36, 296, 130), (24, 268, 136)):
            put(p, '🌾', 384 + side * reach, 112 + abs(turn) * 0.9, size, turn=-side * turn, flip=side < 0, rim=3)
    p.shadow(wider, 0, 9, 7, 0.5)
    for drop in range(10, -1, -1):
        p.fill(p.moved(wider, 0, drop), mix('#4a2008', '#6b3412', 1 - drop / 10))
    p.fill(wide, ('#fff6d8', '#ffe2a0'))
    p.fill(p.moved(p.grown(word, 3.4), 0, 1.6), '#7a3c10')
    grain = p.grain('x', 8, 2.2, 70, 0.07)
    for i, letter in enumerate(letters):
        t = np.clip((p.ys - 70) / 120, 0, 1)[..., None]
        tone = (rgb('#ffd584') * (1 - t) + rgb('#ea8e36') * t) * np.roll(grain, i * 97, 0)[..., None]
        p.fill(letter, np.clip(tone, 0, 1))
        rings = p.inside(np.abs((p.ys + 3 * np.sin(p.xs * 0.05 + i)) % 21 - 10) - 0.7)
        p.fill(letter * rings, '#a8541a', 0.30)
    p.light(word, 7, 0.85, '#fff6cf', '#6a2404')
    shine = word * p.moved(1 - word, 0, 3.5)
    p.fill(p.blurred(shine, 0.5) * word, '#fffbe2', 0.85)
    put(p, '🐝', 560, 52, 50, turn=-8, rim=2.5)
    put(p, '🌸', 192, 190, 42, rim=2.5)
    put(p, '🌼', flower, 186, 38, rim=2.5)


def tarnwick(p):
    """A ploughed hill under a rising sun."""
    cx, cy, r = 320, 150, 128
    disc = p.oval(cx, cy, r)
    p.shadow(disc, 0, 5, 5, 0.3)
    p.fill(p.grown(disc, 7), '#6b3a14')
    p.fill(p.grown(disc, 5), '#ffe9b8')
    t = np.clip((p.ys - cy + r) / (1.3 * r), 0, 1)[..., None]
    p.fill(disc, rgb('#ffd98a') * t + rgb('#7cc8ee') * (1 - t))
    around = np.arctan2(p.ys - 172, p.xs - cx)
    p.fill(
        disc * np.clip(np.cos(around * 18) * 3, 0, 1) * np.clip(1.25 - np.hypot(p.xs - cx, p.ys - 172) / 150, 0, 1),
        '#fff4c0',
        0.55,
    )
    p.solid(disc * p.oval(cx, 172, 50), ('#fff0a0', '#ffb02e'), 6, 0.4, 0)
    hill = lambda x, y, a, b: np.clip((p.ys - (y - b * np.clip(1 - ((p.xs - x) / a) ** 2, -3, 1))) * p.fine, 0, 1) * disc
    back = hill(390, 218, 190, 42)
    p.fill(back, ('#a9d45a', '#6fae2f'))
    front = hill(270, 262, 200, 84)
    p.fill(front, ('#8a4f20', '#5f3010'))
    for i in range(-9, 10):  # furrows run together at the hilltop
        furrow = p.line([(270 + i * 5.5, 178 + i * i * 0.22), (270 + i * 17, 220 + i * i * 0.2), (270 + i * 40, 300)], 5.2)
        p.fill(furrow * front, '#b06c30' if i % 2 == 0 else '#754016')
    p.fill(front * p.moved(1 - front, 0, 3), '#d69a58', 0.8)
    put(p, '🌾', 402, 206, 84, rim=3)
    put(p, '🌳', 238, 158, 50, rim=2)
    word = p.text(320, 350, 'Tarnwick', 104, BRUSH)
    p.fill(p.moved(word, 0, 3), '#c08a4a', 0.55)
    p.fill(word, ('#7a4418', '#4a240a'))


def main():
    p = Picture(768, 256, 3)
    title(p)
    p.save('logos/title')
    p = Picture(768, 256, 3)
    title(p, 'Плоумер', 124, ROUND, 4, 503)
    p.save('logos/title.ru')
    p = Picture(640, 420, 3)
    tarnwick(p)
    p.save('logos/tarnwick')


if __name__ == '__main__':
    main()
