#!/usr/bin/env python3
"""Icons of products, tools, currencies and the interface, 128 x 128. Writes content/sprites/icons/.

    tools/art/icons.py [NAME ...]     all icons, or those named

Most are glyphs of Noto Color Emoji with the family's rim and shadow; the rest are painted here.
"""
import json, sys
from functools import lru_cache
from multiprocessing import Pool
from draw import *
from ui import star_points

EMOJI = '/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf'
SIZE, ROOM = 128, 108                          # the picture, and the box its content fills


@lru_cache(None)
def glyph(text):
    """A glyph cut to its content."""
    image = Image.new('RGBA', (160, 140)); face = ImageFont.truetype(EMOJI, 109)
    ImageDraw.Draw(image).text((4, 4), text, font=face, embedded_color=True)
    return image.crop(image.getbbox())


def tinted(image, colour, strength=1.0):
    """The glyph in another colour: its lightness keeps, its hue changes."""
    data = np.asarray(image.convert('RGBA'), np.float32) / 255; light = data[..., :3] @ np.array([0.3, 0.59, 0.11], np.float32)
    target = np.where(light[..., None] < 0.5, rgb(colour) * light[..., None] * 2,
        1 - (1 - rgb(colour)) * (1 - light[..., None]) * 2)
    data[..., :3] = data[..., :3] * (1 - strength) + target * strength
    return Image.fromarray((np.clip(data, 0, 1) * 255).astype(np.uint8), 'RGBA')


def put(p, what, x=64, y=64, size=ROOM, turn=0, tint=None, flip=False, rim=0.0):
    """Draws a glyph centred at x, y; its longer side measures `size`."""
    image = glyph(what) if isinstance(what, str) else what
    if tint: image = tinted(image, *tint) if isinstance(tint, tuple) else tinted(image, tint)
    if flip: image = image.transpose(Image.FLIP_LEFT_RIGHT)
    if turn: image = image.rotate(turn, Image.BICUBIC, expand=True); image = image.crop(image.getbbox())
    scale = size / max(image.size); w, h = image.width * scale, image.height * scale
    if rim:
        layer = Picture(p.width, p.height, p.fine); layer.paste(image, x - w / 2, y - h / 2, w, h)
        mask = p.grown(layer.alpha, rim); p.fill(mask, '#4a2410', 0.9)
    p.paste(image, x - w / 2, y - h / 2, w, h)


ICONS = {}


def icon(name):
    def keep(paint): ICONS[name] = paint; return paint
    return keep


def finish(p):
    """Volume, rim and shadow: what makes one family of all icons."""
    shape = p.alpha.copy(); solid = p.grown(shape, -0.5)
    p.light(solid, 5, 0.22, '#fffbe8', '#5a2408')
    return p.rimmed(2.6, '#4a2410', 0.92, 2.6)


# ---- glyphs: name -> (glyph, options) ----------------------------------------------------------

GLYPHS = {
    'wheat': '🌾', 'corn': '🌽', 'carrot': '🥕', 'soy': '🫛', 'strawberry': '🍓', 'tomato': '🍅', 'egg': '🥚', 'honey': '🍯',
    'apple': '🍎', 'cherry': '🍒',
    'pear': '🍐', 'orange': '🍊', 'bread': '🍞', 'cookies': '🍪', 'butter': '🧈', 'cheese': '🧀', 'axe': '🪓', 'saw': '🪚',
    'pickaxe': '⛏', 'dynamite_barrel': '🧨',
    'golden_key': '🔑', 'hammer': '🔨', 'bolt': '🔩', 'map_piece': '🗺', 'deed': '📜', 'weed': '🌿', 'battery': '🔋',
    'settings': '⚙', 'friends': '👥', 'mail': '✉', 'tasks': '📋', 'bank': '🏦', 'sound': '🔊', 'music': '🎵', 'vibration': '📳',
    'language': '🌐', 'basket': '🧺',
    'box': '📦', 'unlock': '🔓', 'lock': '🔒', 'clock': '⏰', 'chat': '💬', 'pencil': '✏', 'chicken': '🐔', 'cow': '🐮', 'sheep': '🐑',
    'rating': '🏆',
    'piggy': '🐷', 'gift': '🎁', 'heart': '❤', 'bell': '🔔', 'search': '🔍', 'house': '🏠', 'exit': '🚪', 'boat': '⛵', 'energy': '⚡',
    'water': '💧', 'bee': '🐝', 'trash': '🗑',
    'repair': '🛠', 'like': '👍', 'book': '📖', 'anchor': '⚓', 'camera': '📷', 'sun': '🌞', 'rain': '🌧', 'snow': '❄', 'flower': '🌸',
    'seedling': '🌱',
    'radio': '📻', 'shell': '🐚', 'crab': '🦀', 'fish': '🐟', 'pearl': '🦪', 'trident': '🔱', 'rocket': '🚀', 'magnet': '🧲',
    'flask': '🧪', 'bulb': '💡', 'compass': '🧭',
    'brush': '🖌', 'broom': '🧹', 'wrench': '🔧', 'bomb': '💣', 'star': '⭐', 'cactus': '🌵', 'medal': '🏅', 'crown': '👑',
    'phone': '📱', 'thermometer': '🌡', 'wind': '🌬', 'cloud': '☁',
    'worm': '🐛', 'bug': '🐞', 'snail': '🐌', 'rainbow': '🌈', 'storm': '⛈', 'calendar': '📅', 'ship': '🚢',
}
TINTS = {'settings': ('#c8925a', 0.75), 'friends': ('#4a9ae0', 0.3), 'music': ('#8a5ad0', 0.9), 'vibration': None}


def from_glyph(name, text): icon(name)(lambda p: put(p, text, tint=TINTS.get(name)))
for _name, _text in GLYPHS.items(): from_glyph(_name, _text)


# ---- currencies --------------------------------------------------------------------------------

def coin(p, x, y, r, squash=1.0, mark='★'):
    p.fill(p.oval(x, y + r * 0.13, r, r * squash), '#b06a10'); face = p.oval(x, y, r, r * squash)
    p.solid(face, ('#ffe168', '#f5a81e'), r * 0.12, 0.6, 0); inner = p.oval(x, y, r * 0.76, r * 0.76 * squash)
    p.fill(np.clip(p.oval(x, y, r * 0.8, r * 0.8 * squash) - inner, 0, 1), '#c47a12', 0.9)
    p.fill(inner, ('#ffc93c', '#ffdf70'))
    if mark == '★':
        star = p.polygon([(a, y + (b - y) * squash) for a, b in star_points(x, y + r * 0.03, r * 0.5, r * 0.25)], r * 0.05)
        p.fill(p.moved(star, 0, r * 0.04), '#c47a12')
        p.fill(star, ('#fff3b4', '#ffe070'))
    p.fill(p.blurred(p.oval(x - r * 0.38, y - r * 0.5 * squash, r * 0.3, r * 0.13 * squash, -38), 0.8), '#ffffff', 0.7)


@icon('coins')
def coins(p): coin(p, 64, 61, 50)


@icon('coins_pile')
def coins_pile(p):
    for x, y, n in ((38, 100, 3), (88, 100, 4), (63, 108, 5)):
        for i in range(n): coin(p, x + (i % 2) * 2 - 1, y - i * 12, 29, 0.5, '')
    coin(p, 84, 34, 20); 


@icon('coins_bag')
def coins_bag(p): put(p, '💰')


@icon('ruby')
def ruby(p):
    top, bottom = 26, 116; corners = [(36, top), (92, top), (116, 54), (64, bottom), (12, 54)]
    p.fill(p.polygon(corners, 2), '#e0234a')
    facets = [([(36, top), (92, top), (82, 54), (46, 54)], '#ff8fa6'), ([(36, top), (46, 54), (12, 54)], '#ffb4c2'),
        ([(92, top), (116, 54), (82, 54)], '#f04a6c'),
              ([(12, 54), (46, 54), (64, bottom)], '#f2375e'), ([(46, 54), (82, 54), (64, bottom)], '#d61b42'),
              ([(82, 54), (116, 54), (64, bottom)], '#a80f30')]
    inside = p.polygon(corners, 2)
    for points, colour in facets: p.fill(p.polygon(points) * inside, colour)
    for a, b in (((46, 54), (64, bottom)), ((82, 54), (64, bottom)), ((12, 54), (116, 54)), ((36, top), (46, 54)),
            ((92, top), (82, 54))):
        p.fill(p.line([a, b], 1.1) * inside, '#ffd4dc', 0.55)
    p.fill(p.blurred(p.oval(42, 40, 9, 4, -30), 0.8), '#ffffff', 0.9)


@icon('xp')
def xp(p):
    mask = p.polygon(star_points(64, 67, 57, 31), 5); p.solid(mask, ('#7fd8ff', '#1f8fe0'), 8, 0.6, 0)
    letters = p.text(64, 70, 'XP', 34, '/usr/share/fonts/truetype/noto/NotoSans-Bold.ttf')
    p.fill(p.grown(letters, 2.4), '#0f5596')
    p.fill(letters, ('#ffffff', '#dff3ff'))


@icon('seasonExp')
def season_exp(p):
    mask = p.polygon(star_points(64, 67, 57, 31), 5); p.solid(mask, ('#ffb2e0', '#d9489c'), 8, 0.6, 0); put(p, '🌸', 64, 69, 48)


@icon('lucky_coin')
def lucky_coin(p): coin(p, 64, 61, 50, mark=''); put(p, '🍀', 64, 61, 60, rim=1.6)


@icon('nectar')
def nectar(p):
    drop = p.smooth(np.maximum(p.oval(64, 78, 38), p.polygon([(64, 8), (96, 60), (32, 60)])), 6)
    p.solid(drop, ('#ffe08a', '#f58a1e'), 9, 0.6, 0)
    p.fill(p.blurred(p.oval(48, 72, 6, 16, 18), 1.2), '#ffffff', 0.65); put(p, '🌸', 74, 86, 38)


@icon('ny_axel')
def moonstone(p):
    for points, top, bottom in (([(30, 112), (18, 70), (34, 40), (50, 66), (52, 112)], '#9fd6ff', '#4a7fd8'),
            ([(78, 112), (82, 62), (98, 44), (112, 72), (100, 112)], '#b8a6ff', '#6a4cd0'),
            ([(40, 114), (42, 44), (64, 10), (86, 44), (88, 114)], '#dff2ff', '#7a8cf0')):
        mask = p.polygon(points, 1.4); p.solid(mask, (top, bottom), 5, 0.5, 1, '#34348a')
    p.fill(p.polygon([(46, 110), (48, 46), (64, 14), (62, 110)], 1), '#ffffff', 0.35)
    for x, y in ((28, 30), (104, 26)): p.fill(p.polygon(star_points(x, y, 11, 3, tips=4), 0.4), '#ffffff')


# ---- crops and animal goods --------------------------------------------------------------------

def leaf(p, x, y, length, width, turn, colour='#6fae2f'):
    c, s = np.cos(np.radians(turn)), np.sin(np.radians(turn)); points = []
    for t in np.linspace(0, 1, 14): points.append((t * length, -width / 2 * np.sin(np.pi * t ** 0.8)))
    for t in np.linspace(1, 0, 14): points.append((t * length, width / 2 * np.sin(np.pi * t ** 0.8)))
    p.solid(p.polygon([(x + a * c - b * s, y + a * s + b * c) for a, b in points], 0.6),
        (mix(colour, '#ffffff', 0.2), mix(colour, '#103a00', 0.15)), 3, 0.4, 0.9)
    p.fill(p.line([(x + length * 0.1 * c, y + length * 0.1 * s), (x + length * 0.85 * c, y + length * 0.85 * s)], 1.4),
        mix(colour, '#103a00', 0.4), 0.7)


@icon('leaf')
def green_leaf(p):
    p.fill(p.line([(18, 112), (40, 88)], 8), '#5f7a14')
    leaf(p, 30, 98, 112, 62, -45, '#7cc03a')
    for t in (0.3, 0.48, 0.66):
        x, y = 30 + 79 * t, 98 - 79 * t
        for dx, dy in ((22, 2), (-2, -22)):
            p.fill(p.line([(x, y), (x + dx * (1.1 - t * 0.6), y + dy * (1.1 - t * 0.6))], 2.6), '#3f7a1c', 0.55)


@icon('sugarcane')
def sugarcane(p):
    for x0, x1, tone in ((34, 50, '#b8d84a'), (92, 78, '#a4c83c'), (64, 64, '#cfe66a')):
        for i in range(5):
            a, b = i / 5, (i + 1) / 5 - 0.015; at = lambda t: (x0 + (x1 - x0) * t * 0.8, 114 - 88 * t)
            shade = '#b8566a' if i < 3 else tone          # ripe from the ground up, like the field
            p.solid(p.line([at(a), at(b)], 13.5), (mix(shade, '#ffffff', 0.25),
                mix(shade, '#4a1a20' if i < 3 else '#4a6a00', 0.25)), 4, 0.45, 1, '#6a3a2a' if i < 3 else '#5f7a14')
    for turn, length in ((-150, 46), (-30, 46), (-118, 30), (-62, 30), (-172, 34), (-8, 34)): leaf(p, 64, 36, length, 13, turn)


@icon('cotton')
def cotton(p):
    p.fill(p.line([(64, 118), (66, 84)], 8), '#7a5a2a')
    for turn in (150, 30, 100, -160, -20): leaf(p, 64, 78, 46, 22, turn, '#8a6a3a' if turn in (100,) else '#6f9a34')
    puffs = np.maximum.reduce([p.oval(x, y, r) for x, y, r in ((46, 52, 25), (82, 52, 25), (64, 34, 25), (64, 62, 27))])
    p.solid(puffs, ('#ffffff', '#e6ecf4'), 10, 0.4, 1.2, '#8b98ac')
    for x, y, r in ((46, 52, 20), (82, 52, 20), (64, 34, 19)): p.light(p.oval(x, y, r), 8, 0.28, '#ffffff', '#6a7a98')


@icon('pumpkin')
def pumpkin(p): pumpkin_body(p, 64, 70, 1.0)


def pumpkin_body(p, x, y, k):
    for dx, rx in ((-34, 20), (34, 20), (-19, 23), (19, 23), (0, 22)):
        p.solid(p.oval(x + dx * k, y, rx * k, 40 * k), ('#ffb03a', '#e8700f'), 8 * k, 0.5, 0.9, '#a84a06')
    p.solid(p.line([(x, y - 36 * k), (x + 2 * k, y - 48 * k), (x + 12 * k, y - 56 * k)], 9 * k), ('#8fae3c', '#5a7a1c'), 3, 0.5,
        1)


@icon('milk')
def milk(p):
    bottle = p.smooth(np.maximum.reduce([p.rounded(34, 50, 94, 118, 14), p.polygon([(50, 26), (78, 26), (94, 62), (34, 62)])]),
        5)
    p.solid(bottle, ('#f2f8ff', '#d4e4f4'), 6, 0.4, 0)
    p.fill(p.grown(bottle, -5) * p.inside(56 - p.ys), ('#ffffff', '#f3f0e6'))
    cap = p.rounded(46, 10, 82, 30, 6)
    p.solid(cap, ('#6ab8f0', '#2f7ec8'), 3, 0.5, 1)
    p.solid(p.rounded(42, 74, 86, 104, 7), ('#7fc4f4', '#4a9ae0'), 2, 0.3, 0.6)
    put(p, '🐮', 64, 89, 27)
    p.fill(p.blurred(p.rounded(41, 56, 46, 110, 2.5), 0.8), '#ffffff', 0.8)


@icon('wool')
def wool(p):
    spots = [(34, 66, 24), (94, 66, 24), (48, 44, 24), (80, 44, 24), (64, 68, 32), (46, 88, 22), (82, 88, 22), (64, 36, 20),
        (64, 96, 20)]
    p.solid(np.maximum.reduce([p.oval(*s) for s in spots]), ('#fffdf6', '#e9dfca'), 8, 0.35, 0)
    for x, y, r in spots:
        for k in (0.82, 0.45):
            p.fill(p.inside(np.abs(np.hypot(p.xs - x, p.ys - y) - r * k) - 1.1) * (p.ys > y - r * 0.2) * p.oval(x, y, r),
                '#c9b892', 0.65)


def sack(p, emblem, band, tone='#d9b27a', tilt=0):
    body = p.smooth(np.maximum(p.polygon([(26, 114), (18, 76), (36, 38), (92, 38), (110, 76), (102, 114)]),
        p.oval(64, 84, 46, 34)), 6)
    p.solid(body, (mix(tone, '#ffffff', 0.2), mix(tone, '#6a3a10', 0.25)), 9, 0.5, 0)
    weave = 1 + 0.06 * np.sign(np.sin(p.xs * 1.6)) * np.sign(np.sin(p.ys * 1.6))
    p.colour *= np.where(body > 0.5, weave, 1)[..., None]
    p.solid(p.smooth(p.polygon([(40, 34), (28, 12), (48, 18), (64, 10), (80, 18), (100, 12), (88, 34)]), 3),
        (mix(tone, '#ffffff', 0.3), tone), 4, 0.5, 0.8)
    p.solid(p.rounded(36, 30, 92, 42, 6), band, 3, 0.5, 1)
    if emblem: p.solid(p.oval(64, 80, 30), ('#fff8e4', '#f4dfb2'), 3, 0.3, 1, '#8a5a28'); put(p, emblem, 64, 80, 44)


for _name, _emblem, _band in (('feed_chicken', '🐔', '#e8553b'), ('feed_cow', '🐮', '#4aa3dd'), ('feed_sheep', '🐑', '#7cc03a')):
    icon(_name)(lambda p, e=_emblem, b=_band: sack(p, e, b))
@icon('fertilizer_crop')
def fertilizer_crop(p): sack(p, '🌾', '#f7b92f', '#8fae5a')
@icon('fertilizer_tree')
def fertilizer_tree(p): sack(p, '🌳', '#8a5ad0', '#7a9ac4')


# ---- kitchen -----------------------------------------------------------------------------------

@icon('sugar')
def sugar(p):
    for x, y in ((38, 78), (84, 82), (62, 42)):
        top = p.polygon([(x, y - 30), (x + 32, y - 16), (x, y - 1), (x - 32, y - 16)], 1.5)
        left = p.polygon([(x - 32, y - 16), (x, y - 1), (x, y + 34), (x - 32, y + 18)], 1.5)
        right = p.polygon([(x + 32, y - 16), (x, y - 1), (x, y + 34), (x + 32, y + 18)], 1.5)
        p.fill(p.grown(np.maximum.reduce([top, left, right]), 1.2), '#8ea0b8')
        for mask, tone in ((top, '#ffffff'), (left, '#e9eff8'), (right, '#c8d4e6')): p.fill(mask, tone)
    noise = np.random.default_rng(4).random((p.tall // 8, p.wide // 8))
    speck = np.kron(noise, np.ones((8, 8)))
    p.colour *= np.where(speck > 0.9, 0.93, 1)[..., None]


def glass(p, colour, fruit, fruit_size=48):
    cup = p.polygon([(26, 26), (90, 26), (82, 116), (34, 116)], 4)
    p.fill(p.line([(62, 60), (74, 12), (98, 4)], 7), '#ffffff')
    p.fill(p.line([(62, 60), (74, 12), (98, 4)], 7) * (np.sin((p.ys - p.xs * 0.3) * 0.55) > 0), '#ef5a44')
    p.solid(cup, ('#eef8ff', '#cfe4f2'), 5, 0.4, 0)
    p.fill(p.polygon([(31, 42), (85, 42), (78, 111), (38, 111)], 3), (mix(colour, '#ffffff', 0.25), colour))
    p.fill(p.oval(58, 42, 27, 6), mix(colour, '#ffffff', 0.5))
    p.fill(p.blurred(p.polygon([(36, 48), (43, 48), (46, 106), (42, 106)], 1), 1), '#ffffff', 0.6)
    put(p, fruit, 88, 90, fruit_size, rim=2)


for _name, _colour, _fruit in (('apple_juice', '#e8c040', '🍎'), ('carrot_juice', '#f58a26', '🥕'),
        ('cherry_juice', '#c8203c', '🍒'), ('orange_juice', '#ffa51e', '🍊')):
    icon(_name)(lambda p, c=_colour, f=_fruit: glass(p, c, f))


def jar(p, colour, fruit, cloth='#e8553b', label=True):
    body = p.rounded(22, 38, 106, 118, 18)
    p.solid(body, ('#eef6fa', '#c8dce6'), 5, 0.4, 0)
    p.fill(p.rounded(27, 46, 101, 113, 14), (mix(colour, '#ffffff', 0.2), mix(colour, '#3a0010', 0.12)))
    lid = p.smooth(np.maximum(p.polygon([(30, 14), (98, 14), (110, 42), (100, 38), (90, 46), (78, 39), (64, 47), (50, 39),
        (38, 46), (28, 38), (18, 42)]), p.oval(64, 18, 34, 10)), 2.5)
    p.solid(lid, (mix(cloth, '#ffffff', 0.2), cloth), 5, 0.45, 1)
    checks = (np.sin(p.xs * 0.55) > 0) ^ (np.sin(p.ys * 0.55) > 0)
    p.fill(lid * checks, '#ffffff', 0.35)
    p.fill(p.line([(29, 30), (99, 30)], 3.2) * lid, '#fff3d0')
    if label: p.solid(p.rounded(38, 60, 90, 104, 9), ('#fffaec', '#f6e3ba'), 2, 0.3, 0.9, '#9a6a30'); put(p, fruit, 64, 82, 38)
    p.fill(p.blurred(p.rounded(30, 54, 35, 104, 2.5), 0.8), '#ffffff', 0.7)


for _name, _colour, _fruit, _cloth in (('cherry_jam', '#b81834', '🍒', '#e8553b'), ('strawberry_jam', '#ea3a4a', '🍓', '#4a9ae0'),
        ('pear_jam', '#c9c24a', '🍐', '#7cb83a')):
    icon(_name)(lambda p, c=_colour, f=_fruit, k=_cloth: jar(p, c, f, k))


def pie(p, tint, fruit, size=52):
    put(p, '🥧', 60, 66, 104, tint=tint); put(p, fruit, 94, 92, size, rim=2)


@icon('carrot_pie')
def carrot_pie(p): pie(p, ('#f08a3a', 0.35), '🥕')


def tart(p, filling, fruit, spots):
    """An open tart seen from above."""
    crust = np.maximum.reduce([p.oval(64 + 46 * np.cos(a), 74 + 28 * np.sin(a), 12, 10)
        for a in np.linspace(0, 2 * np.pi, 19)] + [p.oval(64, 74, 48, 30)])
    p.fill(p.moved(p.oval(64, 78, 52, 34), 0, 9), '#a8682a')
    p.solid(crust, ('#f4c078', '#d08a3c'), 4, 0.5, 0.8, '#8a4f16')
    p.solid(p.oval(64, 74, 42, 25), filling, 3, 0.4, 0.8, '#9a5a18')
    for x, y, s in spots: put(p, fruit, x, y, s, rim=1)


@icon('apple_tart')
def apple_tart(p):
    tart(p, ('#ffe39a', '#f2bd4e'), '🍎', ())
    for i in range(7):
        a = i * 2 * np.pi / 7; x, y = 64 + 26 * np.cos(a), 73 + 14 * np.sin(a); slice_ = p.oval(x, y, 14, 7, np.degrees(a) + 60)
        p.solid(slice_, ('#fff6cc', '#ffe08a'), 2, 0.3, 1.3, '#d8402c')
    put(p, '🍎', 64, 52, 46, rim=1.8)


def wedge(p, cake, layers, top):
    """A piece of cake."""
    p.fill(p.polygon([(10, 58), (104, 38), (118, 62), (118, 106), (104, 112), (10, 94)], 3), mix(cake, '#5a2400', 0.2))
    side = p.polygon([(10, 60), (118, 64), (118, 108), (10, 96)], 3)
    p.solid(side, (mix(cake, '#ffffff', 0.15), cake), 3, 0.3, 0)
    for y0, y1, tone in layers: p.fill(p.polygon([(10, y0), (118, y0 + 5), (118, y1 + 9), (10, y1)]) * side, tone)
    p.solid(p.polygon([(8, 58), (96, 26), (120, 60), (119, 68), (10, 64)], 4), (mix(top, '#ffffff', 0.3), top), 4, 0.4, 0.8)


@icon('pumpkin_pie')
def pumpkin_pie(p):
    wedge(p, '#ee8a2a', ((90, 100, '#c98a48'),), '#f59a3a')
    p.solid(np.maximum.reduce([p.oval(74, 44, 20, 11), p.oval(76, 34, 13, 9), p.oval(77, 25, 7, 7)]), ('#ffffff', '#f2e8dc'), 4,
        0.4, 1, '#a88f78')
    pumpkin_body(p, 26, 88, 0.42)


@icon('cheesecake')
def cheesecake(p): wedge(p, '#ffe9a8', ((88, 100, '#c98a48'),), '#fff1c4'); put(p, '🍓', 74, 34, 44, rim=1.5)


@icon('honey_cake')
def honey_cake(p):
    wedge(p, '#d08a3a', ((66, 70, '#fff0cc'), (77, 81, '#fff0cc'), (88, 92, '#fff0cc')), '#f6b53a')
    p.solid(np.maximum.reduce([p.rounded(34, 56, 44, 82, 5), p.rounded(58, 58, 67, 76, 4.5), p.rounded(88, 58, 98, 88, 5)]),
        '#f6b53a', 3, 0.4, 0)
    put(p, '🍯', 76, 36, 44, rim=1.5)


@icon('corn_bread')
def corn_bread(p): put(p, '🍞', 58, 60, 100, tint=('#f2b92e', 0.55)); put(p, '🌽', 92, 88, 58, rim=2)


@icon('cream')
def cream(p):
    bowl = p.oval(64, 72, 52, 42) * (p.ys > 70)
    swirl = [p.oval(64, 66, 46, 16), p.oval(62, 54, 34, 13), p.oval(66, 42, 23, 11), p.oval(64, 30, 12, 10),
        p.oval(69, 22, 5, 6)]
    for mask in swirl: p.solid(mask, ('#ffffff', '#f0e6d4'), 5, 0.45, 0.9, '#b8a68c')
    p.solid(p.smooth(bowl, 2), ('#7cc4f2', '#3a86c8'), 6, 0.5, 1, '#1f4f80')
    p.fill(p.inside(np.abs(p.ys - 84) - 2) * bowl, '#ffffff', 0.8)


@icon('yoghurt')
def yoghurt(p):
    cup = p.polygon([(24, 40), (104, 40), (94, 118), (34, 118)], 4)
    p.solid(cup, ('#ffffff', '#dfe8f2'), 6, 0.4, 0)
    p.fill(p.polygon([(27, 62), (101, 62), (97, 98), (31, 98)]) * cup, ('#ff9ab8', '#f0628e'))
    put(p, '🍓', 64, 80, 36, rim=1.2)
    p.solid(p.oval(64, 38, 44, 13), ('#ffe2ec', '#ffc6d8'), 3, 0.4, 1, '#a86a80')
    p.solid(p.smooth(np.maximum(p.oval(58, 34, 24, 9), p.oval(64, 27, 12, 7)), 2), ('#ffffff', '#ffeaf1'), 3, 0.4, 0)
    p.solid(p.line([(84, 34), (104, 6)], 7), ('#f2f5f8', '#aab6c4'), 2, 0.5, 1)


# ---- cloth -------------------------------------------------------------------------------------

@icon('cotton_cloth')
def cotton_cloth(p):
    for i, tone in enumerate(('#6ab4ea', '#fff6e6', '#f4879c')):
        y = 94 - i * 27
        fold = p.rounded(14 + i * 3, y - 18, 112 - i * 3, y + 14, 14)
        p.solid(fold, (mix(tone, '#ffffff', 0.2), mix(tone, '#3a2040', 0.14)), 7, 0.5, 1)
        p.fill(p.line([(30 + i * 3, y + 1), (112 - i * 3, y + 1)], 2), mix(tone, '#3a2040', 0.35), 0.6)
        if i != 1: p.fill(p.inside(np.abs((p.xs % 16) - 8) - 1.4) * fold, '#ffffff', 0.35)


@icon('wool_yarn')
def wool_yarn(p): put(p, '🧶', tint=('#f2a23a', 0.5))


@icon('sweater')
def sweater(p):
    tone = '#e8553b'
    for flip in (1, -1):
        at = lambda x, y: (64 + flip * (x - 64), y)
        p.solid(p.polygon([at(42, 22), at(14, 52), at(6, 96), at(28, 102), at(40, 62)], 4),
            (mix(tone, '#ffffff', 0.12), mix(tone, '#3a0010', 0.12)), 6, 0.5, 1)
        p.solid(p.polygon([at(6, 94), at(29, 100), at(27, 110), at(4, 104)], 2), '#fff1d6', 2, 0.3, 0.8)
    body = p.polygon([(40, 20), (88, 20), (94, 48), (94, 108), (34, 108), (34, 48)], 4)
    p.solid(body, (mix(tone, '#ffffff', 0.15), tone), 7, 0.45, 1)
    for y in (60, 76):
        p.fill(p.line([(x, y + (5 if i % 2 else -5)) for i, x in enumerate(range(30, 106, 8))], 4) * body, '#fff1d6')
    p.solid(p.rounded(33, 102, 95, 114, 5), '#fff1d6', 3, 0.4, 0.9)
    p.solid(p.oval(64, 20, 21, 11), '#fff1d6', 3, 0.4, 0.9)
    p.fill(p.oval(64, 18, 14, 6), '#8a2a18')


# ---- tools and materials -----------------------------------------------------------------------

def handle(p, a, b, width=9): p.solid(p.line([a, b], width), ('#d69a58', '#a8692e'), 4, 0.5, 1)


@icon('shovel')
def shovel(p):
    handle(p, (30, 24), (76, 74)); p.solid(p.line([(20, 34), (40, 14)], 10), ('#e2563e', '#b8341e'), 4, 0.5, 1)
    p.solid(p.polygon([(66, 84), (88, 62), (112, 84), (116, 116), (86, 112)], 5), ('#dfe7ee', '#8f9dac'), 7, 0.6, 1)
    p.fill(p.line([(84, 82), (104, 104)], 3), '#6a7886', 0.6)


@icon('sickle')
def sickle(p):
    blade = p.oval(62, 56, 50) * (1 - p.oval(50, 61, 38)) * (1 - p.polygon([(0, 0), (34, 0), (20, 70), (60, 140), (0, 140)]))
    p.solid(p.smooth(blade, 1.5), ('#f2f6fa', '#9aa8b8'), 4, 0.6, 0.8)
    handle(p, (64, 98), (36, 114), 15); p.solid(p.line([(70, 94), (78, 89)], 12), '#f2c14e', 3, 0.5, 0.8)


@icon('jackhammer')
def jackhammer(p):
    p.solid(p.polygon([(58, 84), (70, 84), (67, 122), (61, 122)], 1), ('#dfe7ee', '#8f9dac'), 3, 0.5, 1)
    p.solid(p.rounded(18, 14, 110, 30, 8), ('#5a6470', '#343c46'), 4, 0.5, 1)
    p.solid(p.rounded(42, 24, 86, 72, 10), ('#ffd24a', '#f09a1c'), 6, 0.5, 1)
    p.solid(p.rounded(50, 68, 78, 90, 5), ('#8b97a4', '#5a6672'), 4, 0.5, 1)
    p.fill(p.polygon([(44, 56), (58, 42), (66, 42), (44, 64)]), '#4a3a20', 0.8)
    p.fill(p.polygon([(62, 62), (82, 42), (85, 47), (70, 62)]), '#4a3a20', 0.8)


@icon('nail')
def nail(p):
    for dx, dy in ((-22, 8), (20, -6)):
        at = lambda x, y: (x + dx, y + dy)
        p.solid(p.polygon([at(50, 32), at(60, 26), at(90, 92), at(94, 110), at(82, 98)], 1.2), ('#eef2f6', '#94a2b2'), 4, 0.6,
            1)
        p.solid(p.line([at(40, 38), at(68, 22)], 13), ('#f4f7fa', '#a4b1c0'), 4, 0.6, 1)


@icon('plank')
def plank(p):
    for i, (x, y, turn) in enumerate(((64, 88, 8), (62, 64, -7), (66, 40, 3))):
        c, s = np.cos(np.radians(turn)), np.sin(np.radians(turn)); at = lambda a, b: (x + a * c - b * s, y + a * s + b * c)
        board = p.polygon([at(-54, -12), at(54, -12), at(54, 12), at(-54, 12)], 2.5)
        p.solid(board, ('#edbd7c', '#c98a48'), 5, 0.5, 1.1)
        for b in (-4, 4): p.fill(p.line([at(-48, b), at(-10, b + 1.5), at(48, b - 1)], 1.6) * board, '#9a5f28', 0.6)
        for a in (-46, 46): p.solid(p.oval(*at(a, 0), 3), '#cfd6de', 1.5, 0.5, 0.8)


@icon('brick')
def brick(p):
    for x, y in ((36, 92), (92, 92), (64, 62), (64, 32)):
        if y == 32: continue
        block(p, x, y)
    block(p, 64, 36)


def block(p, x, y):
    front = p.rounded(x - 27, y - 8, x + 27, y + 18, 3)
    top = p.polygon([(x - 27, y - 6), (x - 19, y - 18), (x + 31, y - 18), (x + 27, y - 6)], 1.4)
    p.solid(top, ('#ff9a72', '#f07c54'), 2, 0.4, 1)
    p.solid(front, ('#e8653e', '#c2431f'), 4, 0.5, 1)
    for dx, dy in ((-14, 6), (8, 2), (16, 11), (-4, 12)): p.fill(p.oval(x + dx, y + dy, 2.2, 1.5), '#9a2f12', 0.55)


@icon('paint')
def paint(p):
    bow = p.inside(np.abs(np.hypot((p.xs - 64) * 0.92, p.ys - 42) - 35) - 2) * (p.ys < 43)
    p.fill(p.grown(bow, 1), '#4a5460')
    p.fill(bow, '#cfd8e2')
    can = p.polygon([(24, 42), (104, 42), (98, 118), (30, 118)], 4)
    p.solid(can, ('#eef3f8', '#a9b7c6'), 7, 0.5, 0)
    p.solid(p.oval(64, 42, 41, 13), ('#f4f7fa', '#b4c0cc'), 2, 0.4, 1)
    p.fill(p.oval(64, 43, 34, 9.5), ('#2f8fe0', '#5ab4f4'))
    p.solid(p.smooth(np.maximum.reduce([p.polygon([(32, 46), (96, 46), (96, 62), (32, 62)]), p.rounded(34, 46, 46, 88, 6),
        p.rounded(50, 46, 62, 74, 6), p.rounded(68, 46, 82, 98, 7), p.rounded(84, 46, 95, 70, 5)]), 2.5),
        ('#5ab4f4', '#2a86d8'), 4, 0.5, 0)


@icon('stake')
def stake(p):
    for x, y, k in ((40, 62, 1), (86, 70, 1)):
        p.solid(p.polygon([(x - 12, y - 42), (x + 12, y - 42), (x + 12, y + 26), (x, y + 50), (x - 12, y + 26)], 2),
            ('#e2ab68', '#b07236'), 5, 0.5, 1)
        p.fill(p.line([(x - 3, y - 34), (x - 2, y + 26)], 1.6), '#8a5424', 0.6)
        p.fill(p.oval(x, y - 42, 12, 4), '#f6d29c')
    p.solid(p.line([(30, 44), (52, 44)], 8), '#ef5a44', 3, 0.5, 0.9)
    p.solid(p.line([(52, 44), (66, 52), (76, 50)], 4), '#ef5a44', 2, 0.4, 0.9)
    p.solid(p.line([(76, 52), (97, 52)], 8), '#ef5a44', 3, 0.5, 0.9)


@icon('helmet')
def helmet(p):
    dome = p.smooth(p.oval(64, 78, 46, 56) * (p.ys < 82), 3)
    p.solid(dome, ('#ffe066', '#f5a81e'), 8, 0.55, 0)
    p.solid(p.rounded(54, 18, 74, 82, 9), ('#fff0a0', '#f7b92f'), 4, 0.5, 0.9)
    p.solid(p.rounded(8, 78, 120, 96, 9), ('#ffd24a', '#e8951a'), 4, 0.5, 0.9)


# ---- tickets and boosts ------------------------------------------------------------------------

def ticket(p, colour, emblem):
    shape = Picture(128, 128)
    mask = shape.rounded(8, 30, 120, 98, 9) * (1 - np.maximum(shape.oval(8, 64, 10), shape.oval(120, 64, 10)))
    shape.solid(mask, (mix(colour, '#ffffff', 0.25), mix(colour, '#3a1000', 0.06)), 4, 0.45, 0)
    inner = np.abs(shape.rounded_distance(16, 37, 112, 91, 5)) < 0.9
    shape.fill(inner * (np.sin((shape.xs + shape.ys) * 0.9) > -0.2) * mask, '#ffffff', 0.8)
    shape.fill(shape.oval(64, 64, 25), ('#fffdf4', '#fbeac4'))
    put(shape, emblem, 64, 64, 38)
    put(p, shape.image(), 64, 64, 118, turn=14)


for _name, _colour, _emblem in (('produce_speedup_ticket', '#f7a62f', '⏰'), ('season_task_ticket', '#e86aa8', '📋'),
    ('submarine_box_ticket', '#3f9ad8', '🔱'), ('season_pass_gift_ticket', '#8a6ae0', '🎁'),
                                ('chat_request_ticket', '#5ab83a', '💬'), ('delivery_boat_ticket', '#2fb0a8', '⛵'),
                                ('lighthouse_box_ticket', '#e8553b', '💡'),
                                ('gustav_shop_ticket', '#b8783a', '🏷')): icon(_name)(lambda p, c=_colour, e=_emblem: ticket(p,
                                c, e))


def boost(p, colour, emblem):
    """A round medal with an emblem: what lasts for some time."""
    p.solid(p.oval(64, 64, 56), ('#ffe79a', '#e8a02a'), 6, 0.55, 0)
    p.solid(p.oval(64, 64, 46), (mix(colour, '#ffffff', 0.3), colour), 4, 0.4, 1, '#8a5010')
    put(p, emblem, 64, 64, 62, rim=1.6)


for _name, _colour, _emblem in (('buff_quick_hands', '#4aa3dd', '🧤'), ('buff_season_harvest', '#e86aa8', '🌸'),
        ('buff_big_barn', '#7cc03a', '🏠'), ('buff_no_ads', '#e8553b', '📺'), ('catalyst', '#8a6ae0', '🧪')):
    icon(_name)(lambda p, c=_colour, e=_emblem: boost(p, c, e))


# ---- interface ---------------------------------------------------------------------------------

def sign(p, mask, top='#ffffff', bottom='#ffe9c4'): p.solid(mask, (top, bottom), 5, 0.45, 0)


@icon('plus')
def plus(p): sign(p, np.maximum(p.rounded(50, 16, 78, 112, 9), p.rounded(16, 50, 112, 78, 9)), '#b4ec62', '#63ab20')
@icon('minus')
def minus(p): sign(p, p.rounded(16, 50, 112, 78, 9), '#ffb07a', '#e8553b')
@icon('back')
def back(p):
    sign(p, np.maximum(p.line([(58, 26), (22, 64), (58, 102)], 20), p.line([(26, 64), (108, 64)], 20)), '#ffe08a', '#f0a028')

@icon('next')
def forward(p):
    sign(p, np.maximum(p.line([(70, 26), (106, 64), (70, 102)], 20), p.line([(102, 64), (20, 64)], 20)), '#ffe08a', '#f0a028')

@icon('move')
def move(p):
    arrows = [p.line([(64, 24), (64, 104)], 15), p.line([(24, 64), (104, 64)], 15)]
    for x, y in ((0, -1), (0, 1), (-1, 0), (1, 0)):
        arrows.append(p.polygon([(64 + x * 54, 64 + y * 54), (64 + x * 30 + y * 22, 64 + y * 30 + x * 22),
            (64 + x * 30 - y * 22, 64 + y * 30 - x * 22)], 2))
    sign(p, np.maximum.reduce(arrows), '#9fdcff', '#2f8fd8')
@icon('cross')
def cross_mark(p): sign(p, np.maximum(p.line([(30, 30), (98, 98)], 24), p.line([(30, 98), (98, 30)], 24)), '#ff9a7a', '#dc3a22')
@icon('check')
def check(p): sign(p, p.line([(22, 66), (50, 96), (106, 30)], 24), '#b4ec62', '#5da51e')
@icon('upgrade')
def upgrade(p):
    for y, k in ((40, 1), (82, 1)): sign(p, p.line([(24, y + 24), (64, y - 12), (104, y + 24)], 22), '#b4ec62', '#5da51e')
@icon('refresh')
def refresh(p):
    ring = p.inside(np.abs(np.hypot(p.xs - 64, p.ys - 64) - 38) - 9)
    a = np.degrees(np.arctan2(p.ys - 64, p.xs - 64))
    ring = ring * ~((a > -60) & (a < -5)) * ~((a > 120) & (a < 175))
    mask = np.maximum.reduce([ring, p.polygon([(82, 8), (118, 34), (78, 52)], 2),
        p.polygon([(46, 120), (10, 94), (50, 76)], 2)])
    sign(p, mask, '#9fdcff', '#2f8fd8')


def magnifier(p, plus_sign):
    handle(p, (82, 82), (110, 110), 17)
    p.solid(p.oval(54, 54, 44), ('#ffe08a', '#e8952a'), 5, 0.55, 0)
    p.fill(p.oval(54, 54, 34), ('#e4f6ff', '#b4e0f6'))
    p.fill(p.rounded(36, 48, 72, 60, 4), '#4a7a9a')
    if plus_sign: p.fill(p.rounded(48, 36, 60, 72, 4), '#4a7a9a')
    p.fill(p.blurred(p.oval(40, 34, 10, 5, -35), 1), '#ffffff', 0.9)


@icon('zoom_in')
def zoom_in(p): magnifier(p, True)
@icon('zoom_out')
def zoom_out(p): magnifier(p, False)


@icon('info')
def info(p):
    p.solid(p.oval(64, 64, 54), ('#7fd0ff', '#2f8fd8'), 7, 0.5, 0)
    p.fill(np.maximum.reduce([p.oval(65, 36, 10), p.rounded(55, 52, 75, 100, 5), p.rounded(46, 52, 70, 64, 4),
        p.rounded(44, 90, 86, 102, 4)]), ('#ffffff', '#e8f6ff'))

@icon('question')
def question(p):
    p.solid(p.oval(64, 64, 54), ('#ffd66a', '#f0982a'), 7, 0.5, 0)
    p.fill(p.text(64, 63, '?', 84, '/usr/share/fonts/truetype/noto/NotoSans-Bold.ttf'), '#ffffff')
@icon('attent')
def attent(p):
    p.solid(p.polygon([(64, 8), (122, 112), (6, 112)], 7), ('#ffe566', '#f7a81e'), 7, 0.55, 0)
    mark = np.maximum(p.polygon([(55, 42), (73, 42), (69, 82), (59, 82)], 2.5), p.oval(64, 95, 7.5))
    p.fill(mark, '#6a2c08')


@icon('shop')
def shop(p):
    p.solid(p.rounded(20, 52, 108, 114, 6), ('#ffeec8', '#eccb90'), 5, 0.4, 0)
    p.solid(p.rounded(60, 72, 94, 114, 4), ('#b8753a', '#8a5224'), 3, 0.4, 0.9)
    p.solid(p.rounded(28, 70, 52, 94, 4), ('#c4ecff', '#7cc4ec'), 3, 0.4, 1.2, '#8a5224')
    for i in range(6):
        x = 12 + i * 17.4
        tone = '#ef5a44' if i % 2 == 0 else '#fff6e4'
        p.solid(np.maximum(p.polygon([(x + (64 - x) * 0.14, 14), (x + 17.4 + (64 - x - 17.4) * 0.14, 14), (x + 17.4, 48),
            (x, 48)]), p.oval(x + 8.7, 48, 8.7, 11)), tone, 3, 0.4, 0.5)


@icon('advert')
def advert(p):
    p.solid(p.rounded(8, 26, 120, 104, 14), ('#5a6a80', '#34404f'), 6, 0.5, 0)
    p.fill(p.rounded(17, 35, 111, 95, 8), ('#8adcff', '#3f9ad8'))
    p.solid(p.polygon([(50, 44), (50, 86), (88, 65)], 4), ('#ffffff', '#ffeec8'), 3, 0.4, 1.4, '#1f5a8a')
    for x in (40, 88): p.fill(p.line([(64, 26), (x, 8)], 5), '#34404f')


@icon('sale')
def sale(p):
    p.solid(p.polygon(star_points(64, 64, 60, 48, tips=12), 3), ('#ff8a5a', '#dc2f1c'), 5, 0.5, 0)
    p.fill(p.text(64, 64, '%', 66, '/usr/share/fonts/truetype/noto/NotoSans-Bold.ttf'), ('#ffffff', '#ffeeb0'))


@icon('egg_basket')
def egg_basket(p):
    for x, y, t in ((36, 50, 16), (92, 50, -16), (64, 40, 0)): put(p, '🥚', x, y, 62, turn=t, tint=('#fff0d8', 0.55), rim=1.6)
    basket(p)


def basket(p):
    body = p.polygon([(12, 64), (116, 64), (102, 116), (26, 116)], 6); p.solid(body, ('#e2ab62', '#b5752f'), 6, 0.5, 0)
    p.fill(body * (((p.xs // 9 + p.ys // 9) % 2) > 0), '#8a5424', 0.32)
    p.solid(p.rounded(8, 58, 120, 72, 7), ('#efbf7a', '#c48640'), 4, 0.5, 1)


@icon('milk_bucket')
def milk_bucket(p):
    bow = p.inside(np.abs(np.hypot((p.xs - 64) * 0.88, p.ys - 46) - 37) - 2.5) * (p.ys < 47)
    p.fill(p.grown(bow, 1), '#4a5460')
    p.fill(bow, '#cfd8e2')
    p.solid(p.polygon([(18, 46), (110, 46), (98, 118), (30, 118)], 5), ('#e4ebf2', '#98a8ba'), 7, 0.5, 0)
    p.solid(p.oval(64, 46, 47, 15), ('#f2f6fa', '#b4c2d0'), 2, 0.4, 1)
    p.fill(p.oval(64, 47, 40, 11), ('#f4efe2', '#ffffff'))
    p.fill(p.line([(27, 92), (101, 92)], 4), '#7a8a9c', 0.6)


@icon('season')
def season(p):
    for i, tone in enumerate(('#ff9ac8', '#ffd24a', '#f0823a', '#7cc8f4')):
        a = np.radians(i * 90 - 45)
        p.solid(p.oval(64 + 27 * np.cos(a), 64 + 27 * np.sin(a), 33), (mix(tone, '#ffffff', 0.25), tone), 6, 0.45, 0.8)
    for i, g in enumerate('🌸🌞🍁❄'): a = np.radians(i * 90 - 45); put(p, g, 64 + 27 * np.cos(a), 64 + 27 * np.sin(a), 38)


@icon('trailer')
def trailer(p): cart(p, False)
@icon('trailer_full')
def trailer_full(p): cart(p, True)


def cart(p, full):
    if full:
        for x, g in ((34, '🍎'), (58, '🥕'), (82, '🍞'), (46, '🧀'), (72, '🌽')):
            put(p, g, x, 42 if g not in '🧀🌽' else 30, 40, rim=1)
    p.solid(p.line([(100, 78), (122, 62)], 8), '#9a6a3a', 3, 0.4, 0.9)
    p.solid(p.polygon([(8, 50), (108, 50), (100, 88), (16, 88)], 4), ('#e2ab62', '#b5752f'), 5, 0.5, 0)
    for y in (63, 76): p.fill(p.line([(12, y), (104, y)], 2), '#8a5424', 0.7)
    p.solid(p.oval(56, 94, 23), ('#a8692e', '#7a4518'), 4, 0.5, 1)
    p.solid(p.oval(56, 94, 14), ('#edbd7c', '#c98a48'), 3, 0.4, 0.8)
    p.solid(p.oval(56, 94, 5), '#7a4518', 1.5, 0.4, 0)


def pin(p, emblem, colour='#fff4da'):
    """Marks at the screen's edge that point to something outside the view."""
    p.solid(p.oval(64, 64, 56), ('#d69a58', '#a8692e'), 6, 0.55, 0)
    p.solid(p.oval(64, 64, 45), (colour, mix(colour, '#c98a48', 0.25)), 3, 0.3, 1)
    put(p, emblem, 64, 64, 62, rim=1.2)


for _name, _emblem in {'default': '❗', 'tree': '🍎', 'chest': '🎁', 'cave': '💎', 'cinema': '🎬', 'achieves': '🏅',
        'daily_rating': '🏆', 'boat': '🚢', 'tunnel': '🚂', 'lighthouse': '💡', 'submarine': '🔱'}.items():
    icon('indicator_' + _name)(lambda p, e=_emblem: pin(p, e))
for _name, _emblem in {'boat': '🚢', 'paddler': '🛶', 'tunnel': '🚂', 'lighthouse': '💡', 'submarine': '🔱'}.items():
    icon('indicator_%s_free' % _name)(lambda p, e=_emblem: pin(p, e, '#c4ec8a'))


def flag(p, paint_on):
    shape = Picture(128, 128)
    mask = shape.rounded(10, 26, 118, 102, 14)
    paint_on(shape, mask)
    shape.light(mask, 5, 0.35)
    put(p, shape.image(), 64, 64, 112)


def stripes(*tones, upright=False):
    def paint_on(s, mask):
        at = (s.xs - 10) / 108 if upright else (s.ys - 26) / 76; edges = np.cumsum([0] + [w for _, w in tones])
        for (tone, _), a, b in zip(tones, edges, edges[1:]): s.fill(mask * (at >= a - (a == 0)) * (at < b + (b > 0.999)), tone)
    return paint_on


def british(s, mask):
    s.fill(mask, '#20418a')
    for width, tone in ((17, '#ffffff'), (6, '#d8283a')):
        s.fill(np.maximum(s.line([(10, 26), (118, 102)], width), s.line([(10, 102), (118, 26)], width)) * mask, tone)
    for width, tone in ((26, '#ffffff'), (15, '#d8283a')):
        s.fill(np.maximum(s.line([(64, 20), (64, 110)], width), s.line([(0, 64), (128, 64)], width)) * mask, tone)


def japanese(s, mask): s.fill(mask, '#ffffff'); s.fill(s.oval(64, 64, 22), '#d8283a')


for _name, _paint in {'ru': stripes(('#ffffff', 1 / 3), ('#2f62c8', 1 / 3), ('#d8283a', 1 / 3)), 'en': british,
    'fr': stripes(('#2f55b8', 1 / 3), ('#ffffff', 1 / 3), ('#e03a44', 1 / 3), upright=True),
                      'jp': japanese, 'de': stripes(('#2a2a2a', 1 / 3), ('#d8283a', 1 / 3), ('#ffce3a', 1 / 3)),
                      'es': stripes(('#d0283a', 0.25), ('#ffc83a', 0.5), ('#d0283a', 0.25))}.items():
    icon('language_' + _name)(lambda p, f=_paint: flag(p, f))


def bucket_of_water(p, barrel):
    if barrel:
        p.solid(p.smooth(np.maximum(p.rounded(24, 14, 104, 116, 14), p.oval(64, 65, 48, 44)), 3), ('#d69a58', '#9a6028'), 9,
            0.5, 0)
        for y in (36, 94): p.solid(p.rounded(19, y - 6, 109, y + 6, 5), ('#c8d2dc', '#7a8896'), 3, 0.5, 0.8)
        p.solid(p.oval(64, 18, 36, 9), ('#9fe0ff', '#4ab0ec'), 2, 0.4, 1.4)
    else: put(p, '🪣')
    put(p, '💧', 92 if barrel else 96, 84, 52, rim=1.8)


@icon('bucket_water')
def bucket_water(p): bucket_of_water(p, False)
@icon('barrel_water')
def barrel_water(p): bucket_of_water(p, True)


def make(name): p = Picture(SIZE, SIZE); ICONS[name](p); finish(p); p.save('icons/' + name)


def main(names):
    with Pool(4) as pool: pool.map(make, names or list(ICONS))
    with open(os.path.join(CONTENT, 'config', 'productDatas.json')) as f: products = [row['id'] for row in json.load(f)]
    missing = [id for id in products if id not in ICONS]
    if missing: print('no icon for', *missing)


if __name__ == '__main__': main(sys.argv[1:])
