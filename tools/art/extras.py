#!/usr/bin/env python3
"""Pictures made of other icons: bank and season cards, stickers, greenhouse signs, further goods.

    tools/art/extras.py [PATTERN ...]     for example custom/* ; without patterns all
Run icons.py first. Each entry's name is its sprite id below content/sprites/.
"""
import fnmatch, sys
from multiprocessing import Pool
from draw import *
from icons import boost, coin, finish, glass, put, ruby, sack, tinted, glyph
from ui import star_points

PICTURES = {}


def picture(name, width=128, height=128, rim=True):
    def keep(paint): PICTURES[name] = (paint, width, height, rim); return paint
    return keep


def icon(name): return Image.open(os.path.join(CONTENT, 'sprites', 'icons', name + '.png')).convert('RGBA')
def lay(p, name, x, y, size, turn=0): image = icon(name); put(p, image.crop(image.getbbox()), x, y, size, turn=turn)


# ---- further goods ---------------------------------------------------------------------------------

GOODS = {'birthday_cake': '🎂', 'croissant': '🥐', 'donuts': '🍩', 'pancakes': '🥞', 'pizza': '🍕', 'popcorn': '🍿', 'ice_cream': '🍨',
    'scarf': '🧣', 'sun_hat': '👒', 'mole': '🐹', 'professor': '🧐', 'recipe': '📜', 'ticket': '🎟'}
for _name, _text in GOODS.items(): picture('icons/' + _name)(lambda p, t=_text: put(p, t))
@picture('icons/honey_candy')
def honey_candy(p): put(p, '🍬', 58, 60, 104, tint=('#f7a82e', 0.85)); put(p, '🐝', 96, 94, 46, rim=1.6)
@picture('icons/tomato_juice')
def tomato_juice(p): glass(p, '#e2412e', '🍅')


for _veg, _text, _tone in (('carrot', '🥕', '#f58a26'), ('pumpkin', None, '#f29a2e'), ('tomato', '🍅', '#e2412e')):
    @picture('icons/giant_' + _veg)
    def giant(p, veg=_veg):
        lay(p, veg, 64, 72, 108); put(p, '👑', 64, 17, 42, rim=1.6)
    @picture('icons/seed_giant_' + _veg)
    def seeds(p, veg=_veg, tone=_tone):
        """A paper bag of seeds."""
        bag = p.rounded(24, 16, 104, 118, 6)
        p.solid(bag, ('#fff8e4', '#f2dcae'), 4, 0.4, 0)
        p.fill(p.rounded(24, 16, 104, 34, 5), tone)
        p.fill(p.rounded(24, 100, 104, 118, 5), tone)
        for x in range(28, 104, 8): p.fill(p.line([(x, 18), (x, 32)], 2), '#ffffff', 0.45)
        p.fill(p.oval(64, 67, 30), mix(tone, '#ffffff', 0.7)); lay(p, veg, 64, 67, 56)


def bottle(p, tone, emblem):
    body = p.smooth(np.maximum(p.rounded(30, 48, 98, 118, 18), p.rounded(48, 24, 80, 60, 5)), 4)
    p.solid(body, (mix(tone, '#ffffff', 0.45), tone), 6, 0.5, 0)
    p.solid(p.rounded(42, 10, 86, 30, 6), ('#ffffff', '#d8dee6'), 3, 0.4, 1)
    p.solid(p.oval(64, 86, 26), ('#fffdf4', '#f4e3bc'), 2, 0.3, 1)
    put(p, emblem, 64, 86, 38)
    p.fill(p.blurred(p.rounded(36, 62, 41, 106, 2.5), 0.8), '#ffffff', 0.7)


for _name, _tone, _emblem in (('corruption_remover_booster', '#6ab83a', '🐛'), ('growPercentOffline_booster', '#5a6ad0', '🌙'),
        ('growPercentOnline_booster', '#f7a82e', '🌞'), ('weight_booster', '#e86a4a', '⚖')):
    picture('icons/' + _name)(lambda p, t=_tone, e=_emblem: bottle(p, t, e))
for _name, _tone in (('bronze', '#c8783a'), ('silver', '#b4c2d0'), ('golden', '#f7bf3a')):
    picture('icons/unlock_' + _name)(lambda p, t=_tone: put(p, '🗝', tint=(t, 0.95)))


def forbidden(p, x, y, r):
    """The sign for: no more of it."""
    p.solid(np.clip(p.oval(x, y, r) - p.oval(x, y, r * 0.78), 0, 1), ('#ff6a4a', '#d42a18'), 3, 0.4, 1.2, '#6a1408')
    p.solid(p.line([(x - r * 0.6, y - r * 0.6), (x + r * 0.6, y + r * 0.6)], r * 0.24), '#e2402a', 3, 0.4, 0)


@picture('icons/noads_offer_30')
def noads(p): lay(p, 'advert', 64, 64, 92); forbidden(p, 64, 64, 52)


# ---- cards of the bank: 240 x 180 ------------------------------------------------------------------

def heap(p, what, rows, x, y, size, step=0.62):
    """A pyramid: `rows` tells how many lie in each layer, from the ground up."""
    small = icon(what); small = small.crop(small.getbbox())
    for layer, n in enumerate(rows):
        for i in sorted(range(n), key=lambda i: abs(i - (n - 1) / 2), reverse=True):
            put(p, small, x + (i - (n - 1) / 2) * size * 0.72, y - layer * size * step - (i % 2) * 3, size,
                turn=(i * 37 + layer * 53) % 30 - 15)


def crate(p, x, y, width, height, full):
    """Planks before what lies inside."""
    full(); p.solid(p.rounded(x - width / 2, y - height, x + width / 2, y, 5), ('#e2ab62', '#b5752f'), 5, 0.5, 1.4)
    for k in range(1, 3):
        p.fill(p.line([(x - width / 2 + 3, y - height * k / 3), (x + width / 2 - 3, y - height * k / 3)], 2.4), '#7a4518', 0.8)
    for side in (-1, 1):
        p.solid(p.rounded(x + side * width / 2 - 7, y - height - 3, x + side * width / 2 + 7, y + 2, 4), ('#c98a48', '#8a5424'),
            3, 0.5, 1)


def chest(p, x, y, width, full):
    lid = p.smooth(p.polygon([(x - width / 2, y - 62), (x - width * 0.42, y - 108), (x + width * 0.42, y - 108),
        (x + width / 2, y - 62)]), 5)
    p.solid(lid, ('#b9692e', '#8a4318'), 5, 0.5, 1.6)
    p.fill(p.rounded(x - width * 0.44, y - 82, x + width * 0.44, y - 50, 5), '#4a200a')
    full(); p.solid(p.rounded(x - width / 2, y - 56, x + width / 2, y, 8), ('#d68a44', '#9a5220'), 6, 0.5, 1.6)
    for at in (-0.36, 0.36):
        p.solid(p.rounded(x + at * width - 7, y - 57, x + at * width + 7, y + 1, 3), ('#ffe08a', '#e09a22'), 3, 0.5, 1)
    p.solid(p.rounded(x - 13, y - 56, x + 13, y - 28, 5), ('#ffe79a', '#e8a02a'), 3, 0.5, 1)
    p.fill(p.oval(x, y - 44, 4), '#6a3606')


for _what, _label in (('coins', 'coins'), ('ruby', 'ruby')):
    for _n, _rows in ((1, (2,)), (2, (3, 2)), (3, (4, 3, 2))):
        picture('custom/%s_%d' % (_label, _n), 240, 180)(lambda p, w=_what, r=_rows: heap(p, w, r, 120, 140 - (len(r) < 2) * 20,
            74 if len(r) < 3 else 62, 0.55))
    picture('custom/%s_4' % _label, 240, 180)(lambda p, w=_what: crate(p, 120, 166, 164, 62,
        lambda: heap(p, w, (4, 3, 2), 120, 98, 54, 0.5)))
    picture('custom/%s_5' % _label, 240, 180)(lambda p, w=_what: chest(p, 120, 168, 176,
        lambda: heap(p, w, (5, 4), 120, 106, 48, 0.5)))
    @picture('custom/%s_6' % _label, 240, 180)
    def hoard(p, what=_what):
        heap(p, what, (6, 5), 120, 132, 46, 0.5)
        chest(p, 120, 144, 150, lambda: heap(p, what, (5, 4, 2), 120, 86, 42, 0.45))
        heap(p, what, (7,), 120, 148, 38)


def pack(p, money, *goods):
    lay(p, money, 92, 74, 128); places = ((176, 62, 92), (52, 132, 78), (132, 138, 78), (200, 140, 70))
    for name, (x, y, size) in zip(goods, places): lay(p, name, x, y, size)


for _name, _goods in {'pack_ruby_builder': ('ruby', 'hammer', 'plank', 'brick', 'paint'),
    'pack_ruby_settler': ('ruby', 'map_piece', 'stake', 'deed', 'hammer'),
    'pack_ruby_magnate': ('ruby', 'coins_bag', 'golden_key', 'deed', 'lucky_coin'),
                      'pack_coins_gardener': ('coins', 'fertilizer_crop', 'sickle', 'shovel', 'seedling'),
                      'pack_coins_storeman': ('coins', 'plank', 'nail', 'bolt', 'brick'),
                      'pack_coins_pioneer': ('coins', 'axe', 'saw', 'dynamite_barrel', 'pickaxe'),
                      'season': ('season', 'gift', 'star', 'seasonExp'),
                      'season_pass_levels': ('season', 'crown', 'seasonExp', 'upgrade'),
                      'season_levels': ('seasonExp', 'upgrade', 'star', 'star'),
                      'season_to_friend': ('gift', 'season', 'heart', 'friends'),
                      'cave': ('ny_axel', 'pickaxe', 'compass', 'ruby')}.items(): picture('custom/' + _name, 240,
                      180)(lambda p, g=_goods: pack(p, *g))
for _name, _more in (('noads_1', ()), ('noads_2', ('crown',))):
    @picture('custom/' + _name, 240, 180)
    def noads_card(p, more=_more):
        lay(p, 'advert', 120, 88, 138)
        forbidden(p, 120, 90, 74)
        [lay(p, name, 196, 44, 70, -12) for name in more]

@picture('custom/pig_small', 240, 180)
def pig(p): put(p, '🐖', 118, 100, 164, tint=('#ff9ab4', 0.25)); coin(p, 112, 30, 24)


# ---- sales --------------------------------------------------------------------------------------------

@picture('icons/sale_basic')
def sale_basic(p):
    lay(p, 'basket', 60, 72, 104)
    lay(p, 'ruby', 42, 44, 42)
    lay(p, 'coins', 74, 40, 44)
    lay(p, 'sale', 98, 92, 56)

@picture('icons/sale_golden_tree')
def sale_tree(p): put(p, '🌳', 62, 62, 108, tint=('#ffb000', 1.0)); lay(p, 'sale', 98, 94, 54)


# ---- stickers of the chat ----------------------------------------------------------------------------

for _i, _text in enumerate('👋😀😂😍👍💛🌻🎁🙏😢😴🎉🐔🐮🐑🍎'):
    @picture('stickers/sticker_%d' % (_i + 1), 160, 160, rim=False)
    def sticker(p, text=_text):
        put(p, text, 80, 76, 122)
        shape = p.alpha.copy()
        p.under(p.grown(shape, 7), '#ffffff')
        p.under(p.blurred(p.moved(p.grown(shape, 7), 0, 3), 3), '#2a1204', 0.4)


# ---- the greenhouse ------------------------------------------------------------------------------------

for _name, _text in {'aphid': '🐛', 'snail': '🐌', 'vegetable.weight': '⚖', 'vegetable.weightPercent': '⚖',
    'vegetable.growPercentOnline': '🌞', 'vegetable.growPercentOffline': '🌙', 'vegetable.corruption': '🥀',
    'vegetable.corruptionGrowPercent': '🥀',
                     'event.groupProb': '🎲', 'event.typeProb': '🎲', 'event.allReq': '💰', 'event.specificReq': '💰',
                     'event.allCurrencyReq': '💰', 'event.specificCurrencyReq': '💰', 'booster.price': '🏷', 'booster.effect': '🧪',
                     'energy.current': '⚡', 'energy.max': '🔋', 'energy.regen': '🔄',
                     'worker.price': '👷', 'worker.events': '👷', 'consumable.add': '🎁', 'finish.production': '🏁', 'pests': '🐛',
                     'weather': '⛅', 'visitors': '🚶', 'fun': '🎉', 'rain': '🌧', 'wind': '💨', 'humidity': '💦', 'temperature': '🌡',
                     'cloudiness': '☁'}.items(): picture('vegetables/' + _name)(lambda p, t=_text: put(p, t))


def make(name):
    paint, width, height, rim = PICTURES[name]; p = Picture(width, height); paint(p)
    if rim: finish(p)
    p.save(name)


if __name__ == '__main__':
    wanted = [n for n in PICTURES if not sys.argv[1:] or any(fnmatch.fnmatch(n, a) for a in sys.argv[1:])]
    first = [n for n in wanted if n.startswith('icons/')]
    with Pool(3) as pool: pool.map(make, first); pool.map(make, [n for n in wanted if n not in first])
