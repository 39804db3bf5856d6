#!/usr/bin/python3
"""Pictures composed of font glyphs, with the icons' rim and shadow: the flags of the languages, 128 x 128.

tools/art/icons.py [NAME ...]     all flags, or only these
"""
import sys
from functools import lru_cache
from draw import *

EMOJI = '/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf'
SIZE, ROOM = 128, 108  # the picture, and the box its content fills


@lru_cache(None)
def glyph(text):
    """A glyph cut to its content."""
    image = Image.new('RGBA', (160, 140))
    face = ImageFont.truetype(EMOJI, 109)
    ImageDraw.Draw(image).text((4, 4), text, font=face, embedded_color=True)
    return image.crop(image.getbbox())


def tinted(image, colour, strength=1.0):
    """The glyph in another colour: only its hue changes, not its lightness."""
    data = np.asarray(image.convert('RGBA'), np.float32) / 255
    light = data[..., :3] @ np.array([0.3, 0.59, 0.11], np.float32)
    target = np.where(
        light[..., None] < 0.5, rgb(colour) * light[..., None] * 2, 1 - (1 - rgb(colour)) * (1 - light[..., None]) * 2
    )
    data[..., :3] = data[..., :3] * (1 - strength) + target * strength
    return Image.fromarray((np.clip(data, 0, 1) * 255).astype(np.uint8), 'RGBA')


def put(p, what, x=64, y=64, size=ROOM, turn=0, tint=None, flip=False, rim=0.0):
    """Draws a glyph centred at x, y; its longer side measures `size`."""
    image = glyph(what) if isinstance(what, str) else what
    if tint:
        image = tinted(image, *tint) if isinstance(tint, tuple) else tinted(image, tint)
    if flip:
        image = image.transpose(Image.FLIP_LEFT_RIGHT)
    if turn:
        image = image.rotate(turn, Image.BICUBIC, expand=True)
        image = image.crop(image.getbbox())
    scale = size / max(image.size)
    w, h = image.width * scale, image.height * scale
    if rim:
        layer = Picture(p.width, p.height, p.fine)
        layer.paste(image, x - w / 2, y - h / 2, w, h)
        mask = p.grown(layer.alpha, rim)
        p.fill(mask, '#4a2410', 0.9)
    p.paste(image, x - w / 2, y - h / 2, w, h)


ICONS = {}


def icon(name):
    def keep(paint):
        ICONS[name] = paint
        return paint

    return keep


def finish(p):
    """Adds the volume, rim and shadow that all icons have."""
    shape = p.alpha.copy()
    solid = p.grown(shape, -0.5)
    p.light(solid, 5, 0.22, '#fffbe8', '#5a2408')
    return p.rimmed(2.6, '#4a2410', 0.92, 2.6)


# ---- the languages' flags -----------------------------------------------------------------------


def flag(p, paint_on):
    shape = Picture(128, 128)
    mask = shape.rounded(10, 26, 118, 102, 14)
    paint_on(shape, mask)
    shape.light(mask, 5, 0.35)
    put(p, shape.image(), 64, 64, 112)


def stripes(*tones, upright=False):
    def paint_on(s, mask):
        at = (s.xs - 10) / 108 if upright else (s.ys - 26) / 76
        edges = np.cumsum([0] + [w for _, w in tones])
        for (tone, _), a, b in zip(tones, edges, edges[1:]):
            s.fill(mask * (at >= a - (a == 0)) * (at < b + (b > 0.999)), tone)

    return paint_on


def british(s, mask):
    s.fill(mask, '#20418a')
    for width, tone in ((17, '#ffffff'), (6, '#d8283a')):
        s.fill(np.maximum(s.line([(10, 26), (118, 102)], width), s.line([(10, 102), (118, 26)], width)) * mask, tone)
    for width, tone in ((26, '#ffffff'), (15, '#d8283a')):
        s.fill(np.maximum(s.line([(64, 20), (64, 110)], width), s.line([(0, 64), (128, 64)], width)) * mask, tone)


def japanese(s, mask):
    s.fill(mask, '#ffffff')
    s.fill(s.oval(64, 64, 22), '#d8283a')


for _name, _paint in {
    'ru': stripes(('#ffffff', 1 / 3), ('#2f62c8', 1 / 3), ('#d8283a', 1 / 3)),
    'en': british,
    'fr': stripes(('#2f55b8', 1 / 3), ('#ffffff', 1 / 3), ('#e03a44', 1 / 3), upright=True),
    'jp': japanese,
    'de': stripes(('#2a2a2a', 1 / 3), ('#d8283a', 1 / 3), ('#ffce3a', 1 / 3)),
    'es': stripes(('#d0283a', 0.25), ('#ffc83a', 0.5), ('#d0283a', 0.25)),
}.items():
    icon('language_' + _name)(lambda p, f=_paint: flag(p, f))


def make(name):
    p = Picture(SIZE, SIZE)
    ICONS[name](p)
    finish(p)
    p.save('icons/' + name)


if __name__ == '__main__':
    for name in sys.argv[1:] or ICONS:
        make(name)
