#!/usr/bin/python3
"""Paints the panels of seasonal windows, as described by the records in themes.py.

    blender -b -noaudio -t 2 -P tools/art/festive.py -- FOLDER     first: renders landscapes and decorations
    tools/art/seasons.py FOLDER [SEASON ...]                       then: writes sprites/seasons/ and sprites/greenhouse/

Pictures that need a file that isn't in FOLDER are left unchanged.
"""
import functools, shutil, subprocess, sys
import numpy as np
from draw import *
from themes import SEASONS
from PIL import ImageFilter


def clear(face, ground, least=5.0):
    """The colour, darkened until it can be read on the ground without effort."""

    def bright(c):
        c = rgb(c)
        return float((np.where(c <= 0.04, c / 12.92, ((c + 0.055) / 1.055) ** 2.4) * (0.2126, 0.7152, 0.0722)).sum())

    for step in np.linspace(0, 0.9, 46):
        tone = mix(face, '#000000', step)
        if (bright(ground) + 0.05) / (bright(tone) + 0.05) >= least:
            break
    return '#%02x%02x%02x' % tuple(int(v * 255) for v in tone)


def record(season):
    """The season's record with text colours that fit its darkest card."""
    s = dict(SEASONS[season])
    ground = mix(s['card'][1], s['card'][2], 0.13)
    s['text'], s['soft'] = clear(s['text'], ground, 7), clear(s['soft'], ground, 4.6)
    return s


# ---- paint -------------------------------------------------------------------------------------------


CONSTELLATIONS = {  # lines of stars in a square, x to the right, y down
    'hen': [
        [
            (0.02, 0.30),
            (0.13, 0.17),
            (0.27, 0.25),
            (0.45, 0.46),
            (0.72, 0.36),
            (0.93, 0.12),
            (0.90, 0.52),
            (0.66, 0.78),
            (0.36, 0.78),
        ],
        [(0.36, 0.78), (0.17, 0.52), (0.02, 0.30)],
        [(0.13, 0.17), (0.16, 0.02), (0.27, 0.25)],
        [(0.50, 0.78), (0.50, 1.0), (0.38, 1.0)],
    ],
    'cow': [
        [(0.0, 0.40), (0.09, 0.20), (0.22, 0.22), (0.36, 0.30), (0.90, 0.28), (0.88, 0.60), (0.90, 0.98)],
        [(0.88, 0.60), (0.42, 0.64), (0.42, 0.98)],
        [(0.42, 0.64), (0.20, 0.46), (0.0, 0.40)],
        [(0.09, 0.20), (0.05, 0.05)],
        [(0.22, 0.22), (0.27, 0.06)],
        [(0.90, 0.28), (1.02, 0.40), (1.0, 0.62)],
    ],
}


def starry(page, s):
    """Draws the record's constellations: (name, middle x and y, size), in parts of the sky's height."""
    fine = 3
    layer = Image.new('RGBA', (page.width * fine, page.height * fine), (190, 214, 255, 0))
    draw = ImageDraw.Draw(layer)
    for name, x, y, size in s.get('constellations', ()):
        lines = [
            [((x + (u - 0.5) * size) * page.height * fine, (y + (v - 0.5) * size) * page.height * fine) for u, v in line]
            for line in CONSTELLATIONS[name]
        ]
        for line in lines:
            draw.line(line, (190, 214, 255, 120), 5)
        for u, v in {spot for line in lines for spot in line}:
            for r, strength in ((16, 50), (11, 100), (7, 255)):
                draw.ellipse([u - r, v - r, u + r, v + r], (255, 250, 226, strength))
    page.alpha_composite(layer.resize(page.size, Image.BOX))
    return page


def heaven(width, height, s, seed=4, low=0.42):
    """Sky that grows lighter towards the land, the sun's glow and soft clouds."""
    ys, xs = np.mgrid[0:height, 0:width].astype(np.float32)
    t = np.clip(ys / (height * low), 0, 1)[..., None]
    page = rgb(s['sky'][0]) * (1 - t) + rgb(s['sky'][1]) * t
    sx, sy, glow = s['sun']
    far = np.hypot(xs - sx * width, (ys - sy * height) * 1.3) / width
    page = page + (rgb(glow) - page) * (0.85 * np.exp(-((far / 0.16) ** 2)) + 0.25 * np.exp(-((far / 0.4) ** 2)))[..., None]
    dice = np.random.default_rng(seed)
    for _ in range(s.get('stars', 0)):
        x, y, size = dice.uniform(0, width), dice.uniform(0, height * 0.6), dice.uniform(0.5, 1.5)
        top, left = max(0, int(y) - 4), max(0, int(x) - 4)
        some = np.s_[top : top + 9, left : left + 9]
        page[some] += (1.2 * np.exp(-((xs[some] - x) ** 2 + (ys[some] - y) ** 2) / size**2))[..., None]
    # clouds: heaps of balls, lit from the upper left
    for i in range(6):
        cx, base, size = (i + dice.uniform(0.1, 0.9)) * width / 6, dice.uniform(0.06, 0.2) * height, dice.uniform(26, 50)
        body = np.zeros((height, width), np.float32)
        for k in np.repeat(np.linspace(-1, 1, 11), 2):
            r = size * (0.16 + 0.3 * (1 - k * k)) * dice.uniform(0.8, 1.2)
            x, y = cx + k * size * 1.5 + dice.uniform(-4, 4), base - r * 0.5 - dice.uniform(0, 0.5) * size * (1 - k * k)
            body = np.maximum(body, np.sqrt(np.clip(r * r - (xs - x) ** 2 - (ys - y) ** 2, 0, None)))
        cover = ndimage.gaussian_filter(np.clip(body / 7, 0, 1), 2) * np.clip(1 - (ys - base) / 9, 0, 1)
        dy, dx = np.gradient(ndimage.gaussian_filter(body, 4.5))
        lit = np.clip(0.62 + 0.5 * (dx * 0.45 + dy), 0, 1)[..., None]
        page = page + (mix(s['cloud'], s['sky'][0], 0.3) * (1 - lit) + rgb(s['cloud']) * lit - page) * (cover * 0.78)[..., None]
    return starry(Image.fromarray((np.clip(page, 0, 1) * 255).astype(np.uint8)).convert('RGBA'), s)


def keep(image, sprite):
    """Saves a large picture with fewer colours, except pictures with sky, in which dots would be visible."""
    save(image, sprite)
    path = os.path.join(CONTENT, 'sprites', sprite + '.png')
    if shutil.which('pngquant') and not sprite.endswith(('back', 'BgBack', 'BgNews')):
        subprocess.run(['pngquant', '--force', '--skip-if-larger', '--speed', '3', '--quality', '88-100', '--output', path, path])


def develop(pictures):
    """Saves pictures, each given as (sprite, function that makes it). Those that need a file that isn't in FOLDER are left
    unchanged."""
    for sprite, make in pictures:
        try:
            keep(make(), sprite)
        except FileNotFoundError as missing:
            print(sprite, 'stays: no', os.path.basename(missing.filename))


SHOTS = ['']  # festive.py's folder


def part(name):
    return Image.open(os.path.join(SHOTS[0], name + '.png')).convert('RGBA')


def land(name):
    """A landscape in the window's size; its edge towards the sky is moved inwards a little, so that no bright seam is visible."""
    view = part(name).resize((1180, 596), Image.LANCZOS)
    view.putalpha(view.getchannel('A').point(lambda v: max(0, v - 110) * 255 // 145))
    return view


def air(page, s):
    """Adds the snow, petals or leaves that float in front of the landscape. s['air'] is (colours, number, width, height)."""
    if 'air' not in s:
        return page
    tones, n, wide, tall = s['air']
    dice = np.random.default_rng(3)
    layer = Image.new('RGBA', (page.width * 3, page.height * 3))
    draw = ImageDraw.Draw(layer)
    for i in range(n):
        x, y, k, a = dice.uniform(0, page.width), dice.uniform(0, page.height), dice.uniform(0.5, 1.4), dice.uniform(0, 3.1)
        t = np.linspace(0, 6.283, 15)[:-1]
        px, py = np.cos(t) * wide * k, np.sin(t) * tall * k * (0.5 + 0.5 * abs(np.cos(a * 3)))
        draw.polygon(
            [((x + u * np.cos(a) - v * np.sin(a)) * 3, (y + u * np.sin(a) + v * np.cos(a)) * 3) for u, v in zip(px, py)],
            fill=tones[i % len(tones)] + '%02x' % int(110 + 120 * dice.random()),
        )
    page.alpha_composite(layer.resize(page.size, Image.BOX))
    return page


def back(season, s):
    """The landscape inside the frame, softer towards the lower edge, where the cards lie."""
    view = land(season + '_land')
    page = heaven(*view.size, s, len(season) * 7 + ord(season[1]))
    page.alpha_composite(view)
    page = air(page, s)
    data = np.asarray(page.convert('RGB'), np.float32) / 255
    h, w = data.shape[:2]
    soft = ndimage.gaussian_filter(data, (1.6, 1.6, 0))
    t = np.clip((np.arange(h) / h - 0.3) / 0.3, 0, 1)[:, None, None]
    data = data * (1 - t) + soft * t
    p = Picture(w, h, 1)
    mask = p.rounded(0, 0, w, h, 26)
    return Image.fromarray((np.dstack([data, mask]) * 255 + 0.5).astype(np.uint8), 'RGBA')


def frame(p, s):
    """The window's frame without its paper; its shade falls on the landscape."""
    hollow = p.rounded(20, 18, 180, 180, 18)
    p.fill(hollow * p.moved(p.blurred(1 - hollow, 5), 1, 5), '#2a1204', 0.55)
    outline = p.rounded(6, 4, 194, 190, 32)
    p.fill(p.blurred(p.moved(outline, 0, 3), 3) * (1 - outline), '#3a1d08', 0.4)
    frame_ = wood(p, 6, 4, 194, 190, 32, thick=19, tone=s['wood'], drop=False)
    p.fill(p.inside(np.abs(p.rounded_distance(15.5, 13.5, 184.5, 180.5, 24)) - 0.8) * frame_, s['line'], 0.45)


def title(p, s):
    """The header's board: the season's colour in a wooden border."""
    wood(p, 6, 6, 254, 84, 26, tone=s['wood'], seed=5)
    face = p.rounded(15, 14, 245, 74, 19)
    p.fill(p.grown(face, 1.2), mix(s['wood'], '#2a1002', 0.6))
    tone = rgb(s['title']) * p.bands(np.maximum(p.rounded_distance(15, 14, 245, 74, 19), -20), 8, depth=0.035)[..., None]
    p.fill(face, np.clip(tone * (1.14 - 0.3 * ((p.ys - 14) / 60)[..., None]), 0, 1))
    pressed_edge(p, face, 4, 0.6, '#1e0c02')
    p.fill(p.inside(np.abs(p.rounded_distance(21, 20, 239, 68, 14)) - 0.7), s['line'], 0.7)


def card(p, colours, glow=None):
    top, bottom, rim = colours
    outline = p.rounded(9, 8, 111, 108, 18)
    if glow:
        p.fill(p.blurred(p.grown(outline, 4), 3), glow, 0.9)
    p.shadow(outline, 0, 3, 2.6, 0.42)
    p.fill(p.grown(outline, 2.4 if glow else 1.5), rim)
    p.fill(outline, (top, bottom))
    p.light(outline, 3, 0.4, '#ffffff', rim)
    if glow:
        p.fill(p.inside(np.abs(p.rounded_distance(13, 12, 107, 104, 14)) - 0.6), rim, 0.4)


def slot(p, tone, rim):
    mask = p.rounded(6, 5, 90, 89, 17)
    p.shadow(mask, 0, 1.6, 1.4, 0.25, rim)
    p.fill(p.grown(mask, 1.5), rim)
    p.fill(mask, (mix(tone, '#ffffff', 0.55), tone))
    p.light(mask, 3, 0.4, '#ffffff', rim)
    p.fill(p.blurred(p.oval(48, 47, 30), 7), '#ffffff', 0.55)


def medal(p, tone, rim):
    """The background of the stage's number."""
    ring_ = p.oval(32, 30, 25)
    p.shadow(ring_, 0, 2.5, 2, 0.4)
    p.solid(ring_, mix(tone, '#ffffff', 0.35), 4, 0.5, 1.6, rim)
    p.fill(p.oval(32, 30, 20), rim)
    p.fill(p.oval(32, 30.6, 19), (mix(tone, '#ffffff', 0.12), mix(tone, '#3a1000', 0.12)))


def pill(p, s):
    body = p.rounded(4, 3, 124, 47, 22)
    p.shadow(body, 0, 2.4, 2, 0.36)
    p.fill(p.grown(body, 1.4), mix(s['pill'], '#000000', 0.4))
    p.fill(body, (mix(s['pill'], '#ffffff', 0.1), s['pill']))
    p.fill(p.inside(np.abs(p.rounded_distance(7, 6, 121, 44, 19)) - 0.6), s['line'], 0.5)


PIECES = {  # name: width, height, border, painter
    'frame': (200, 196, [60, 60, 60, 60], frame),
    'title': (260, 94, [70, 40, 70, 44], title),
    'stage': (120, 120, [36, 36, 36, 40], lambda p, s: card(p, s['card'])),
    'stage_later': (120, 120, [36, 36, 36, 40], lambda p, s: card(p, [mix(c, s['card'][2], 0.13) for c in s['card']])),
    'stage_now': (120, 120, [36, 36, 36, 40], lambda p, s: card(p, s['now'], '#fff2b0')),
    'slot': (96, 96, [28, 28, 28, 30], lambda p, s: slot(p, s['card'][1], s['card'][2])),
    'slot_pass': (96, 96, [28, 28, 28, 30], lambda p, s: slot(p, '#ffcf57', '#a8660e')),
    'medal': (64, 62, None, lambda p, s: medal(p, s['band'], mix(s['band'], '#2a0c00', 0.6))),
    'medal_grey': (64, 62, None, lambda p, s: medal(p, mix(s['card'][2], '#d8d2c8', 0.55), mix(s['card'][2], '#201008', 0.45))),
    'pill': (128, 52, [30, 24, 30, 26], pill),
}


# ---- the greenhouse ------------------------------------------------------------------------------------


def glass(season, s):
    """The greenhouse from inside: sky behind the rendered picture, light on the panes."""
    house = part(season + '_house')
    w, h = house.size
    page = heaven(w, h, s, 9, 0.5)
    view = land(season + ('_valley' if 'valley' in s else '_land')).resize((1320, 667), Image.LANCZOS)
    page.alpha_composite(view.crop((50, 0, 50 + w, h - 60)), (0, 60))
    page = air(page, s).filter(ImageFilter.GaussianBlur(1.8))
    page.alpha_composite(house)
    data = np.asarray(page.convert('RGB'), np.float32) / 255
    ys, xs = np.mgrid[0:h, 0:w].astype(np.float32)
    streak = (np.sin((xs + ys * 0.75) / 58) > 0.72) * 0.6 + (np.sin((xs + ys * 0.75) / 58 + 0.7) > 0.93) * 0.5
    streak = ndimage.gaussian_filter(streak.astype(np.float32), 1.2) * np.clip((h * 0.60 - ys) / 60, 0, 1) * 0.16
    data = data + (1 - data) * streak[..., None]
    p = Picture(w, h, 1)
    return Image.fromarray((np.dstack([data, p.rounded(0, 0, w, h, 26)]) * 255 + 0.5).astype(np.uint8), 'RGBA')


def header(season, s, width, size):
    """The board with the season's decoration at both ends, in one picture; the text keeps 110 pixels away from the ends."""
    from mockup import nine

    p = Picture(260, 94)
    title(p, s)
    crest = part(season + '_crest')
    crest = crest.resize((round(crest.width * size), round(crest.height * size)), Image.LANCZOS)
    page = Image.new('RGBA', (width + 140, 190))
    page.alpha_composite(nine(p.image(), [70, 40, 70, 44], width, 96), (70, 44))
    page.alpha_composite(crest, ((page.width - crest.width) // 2, 90 - crest.height // 2))
    return page


def bordered(p, s):
    """A window with the season's wood around paper."""
    sheet_of_paper(p, 12, 10, 148, 144, 20, sunk=9, tone=s['card'][0])
    frame_ = wood(p, 6, 4, 154, 150, 30, thick=17, tone=s['wood'])
    p.fill(p.inside(np.abs(p.rounded_distance(14.5, 12.5, 145.5, 141.5, 23)) - 0.7) * frame_, s['line'], 0.5)


def weather_panel(p, s):
    """A calm sheet on the glass, with a thin wooden edge."""
    outline = p.rounded(6, 5, 106, 104, 20)
    p.shadow(outline, 0, 3, 3, 0.4)
    wood(p, 6, 5, 106, 104, 20, thick=7, tone=s['wood'], drop=False)
    inner = p.rounded(12.5, 11.5, 99.5, 97.5, 14)
    p.fill(inner, s['card'][:2], 0.97)
    p.fill(inner * p.moved(p.blurred(1 - inner, 2), 0, 2), s['card'][2], 0.5)


def sunk(p, s):
    mask = p.rounded(2, 2, 78, 78, 15)
    p.fill(mask, mix(s['card'][1], s['card'][2], 0.13))
    pressed_edge(p, mask, 3.5, 0.4, s['card'][2])


def worker_card(p, s):
    """A card with a coloured head for the name."""
    card(p, s['card'])
    outline = p.rounded(9, 8, 111, 108, 18)
    head = outline * p.inside(p.ys - 38)
    p.fill(head, (mix(s['band'], '#ffffff', 0.18), s['band']))
    p.light(outline, 3, 0.3)
    p.fill(outline * p.inside(np.abs(p.ys - 38.5) - 0.8), s['card'][2], 0.7)


def halo(p, s):
    far = np.hypot(p.xs - 128, p.ys - 128) / 126
    around = np.arctan2(p.ys - 128, p.xs - 128)
    p.fill(
        np.clip(1 - far, 0, 1) ** 1.8 * (0.8 + 0.2 * np.clip(np.cos(around * 14) * 3, -1, 1)), mix(s['now'][1], s['band'], 0.25)
    )


def news(season, s):
    """Paper whose upper part shows the season's land, fading."""
    view = back(season, s).crop((190, 20, 990, 300)).resize((640, 224), Image.LANCZOS)
    data = np.asarray(view.convert('RGB'), np.float32) / 255
    page = np.ones((420, 640, 3), np.float32) * rgb(s['card'][0])
    t = np.clip((np.arange(224) - 90) / 130, 0, 1)[:, None, None]
    page[:224] = (data * 0.78 + rgb(s['card'][0]) * 0.22) * (1 - t) + rgb(s['card'][0]) * t
    mask = Picture(640, 420, 1).rounded(0, 0, 640, 420, 18)
    return Image.fromarray((np.dstack([page, mask]) * 255 + 0.5).astype(np.uint8), 'RGBA')


LOOK = {  # name: width, height, border, painter
    'BgBorder': (160, 160, [44, 44, 44, 48], bordered),
    'BgPanel': (120, 120, [36, 36, 36, 40], lambda p, s: card(p, [mix(c, s['card'][2], 0.08) for c in s['card']])),
    'BgPanelWeather': (112, 110, [32, 32, 32, 34], weather_panel),
    'BgPanelWeatherItem': (80, 80, [24, 24, 24, 24], sunk),
    'BgElement': (120, 120, [36, 36, 36, 40], lambda p, s: card(p, s['card'])),
    'BgItem': (96, 96, [28, 28, 28, 30], lambda p, s: slot(p, s['card'][1], s['card'][2])),
    'BgItemGlow': (120, 120, [36, 36, 36, 40], lambda p, s: card(p, s['now'], '#fff2b0')),
    'BgWorkerItem': (120, 120, [36, 44, 36, 40], worker_card),
    'Glow': (256, 256, None, halo),
}


def colours(s):
    """The text colours that fit the surfaces: face, line around it and shadow. The keys are the set's names in the greenhouse and
    in the season's windows."""
    ground = mix(s['card'][1], s['card'][2], 0.13)
    lined = lambda face, line: dict(face=face, underline=line, shadow=line + '80')
    return {
        ('HeaderMat', 'head'): lined(*s['head']),
        ('DescriptionMat', 'countdown'): lined(s['head'][0], s['pill']),
        ('TextMat', 'text'): dict(face=s['text']),
        ('WeatherDescriptionMat', 'soft'): dict(face=s['soft']),
        ('GreenMat', 'good'): dict(face=clear('#3f7d16', ground)),
        ('RedMat', 'bad'): dict(face=clear('#c0321c', ground)),
        ('EnergyMat', 'energy'): lined('#ffe36e', '#6b3c05'),
    }


def write_colours():
    """Colour sets have the names of the pictures beside which they are used: only the beginning changes with the season."""
    rows = ['<!-- Text colours of the seasons, written by tools/art/seasons.py. -->']
    for place in (0, 1):
        for season in sorted(SEASONS):
            s = record(season)
            if place == 0 and 'look' not in s:
                continue
            prefix = 'seasons/%s_' % s['design'] if place else 'greenhouse/%s/' % s['look']
            rows += [
                '<Colors name="%s%s" %s/>' % (prefix, names[place], ' '.join('%s="%s"' % pair for pair in tones.items()))
                for names, tones in colours(s).items()
            ]
    with open(os.path.join(CONTENT, 'templates', 'themes.xml'), 'w') as file:
        file.write('\n'.join(rows) + '\n')


def paint_look(season):
    s = record(season)
    name = 'greenhouse/%s/' % s['look']
    develop(
        (
            (name + 'BgBack', lambda: glass(season, s)),
            (name + 'BgPlant', lambda: framed(glass(season, s).crop((310, 330, 910, 610)).resize((792, 280), Image.LANCZOS))),
            (name + 'Header', lambda: header(season, s, 580, 1.0)),
            (name + 'Header2', lambda: header(season, s, 430, 0.74)),
            (name + 'Decor', lambda: part(season + '_decor')),
            (name + 'BgNews', lambda: news(season, s)),
        )
    )
    for piece, (width, height, border, painter) in LOOK.items():
        p = Picture(width, height)
        painter(p, s)
        p.save(name + piece, **({'border': border} if border else {}))


def rimmed_sign(season):
    sign = part(season + '_sign')
    p = Picture(170, 170, 2)
    p.paste(sign, 0, 0, 170, 170)
    p.rimmed(2.2, drop=0)
    return p.image()


def paint(season):
    s = record(season)
    name = 'seasons/%s_' % s['design']
    develop([(name + 'back', lambda: back(season, s)), (name + 'sign', lambda: rimmed_sign(season))])
    develop((name + piece, functools.partial(part, f'{season}_{piece}')) for piece in ('left', 'right', 'top', 'crest'))
    for piece, (width, height, border, painter) in PIECES.items():
        p = Picture(width, height)
        painter(p, s)
        p.save(name + piece, **({'border': border} if border else {}))


# ---- signs outside its windows, made of the finished pictures -------------------------------------------


def finished(sprite):
    return Image.open(os.path.join(CONTENT, 'sprites', sprite + '.png')).convert('RGBA')


def view(p, s, mask, x, y, width, height, at):
    """The season's land inside the mask; `at` is the corner that shows, in parts of the landscape."""
    land_ = finished('seasons/%s_back' % s['design'])
    w, h = land_.size
    tall = 330
    wide = tall * width / height
    left, top = at[0] * (w - wide), at[1] * (h - tall)
    picture = land_.crop((round(left), round(top), round(left + wide), round(top + tall))).resize(
        (round(width * p.fine), round(height * p.fine)), Image.LANCZOS
    )
    full = Image.new('RGB', (p.wide, p.tall))
    full.paste(picture.convert('RGB'), (round(x * p.fine), round(y * p.fine)))
    p.fill(mask, np.asarray(full, np.float32) / 255)


def emblem(p, s):
    """The season's sign in front of its landscape, in a golden ring."""
    ring_ = p.oval(140, 112, 96)
    p.shadow(ring_, 0, 4, 3.5, 0.45)
    p.solid(ring_, ('#ffd866', '#e09a1e'), 6, 0.5, 2, '#7a3d05')
    inner = p.oval(140, 112, 84)
    p.fill(p.grown(inner, 1.6), '#8a4a08')
    view(p, s, inner, 56, 28, 168, 168, (0.04, 0.1))
    p.fill(inner * p.moved(p.blurred(1 - inner, 4), 1, 4), '#2a1204', 0.35)
    p.paste(finished('seasons/%s_sign' % s['design']), 62, 52, 156, 156)


def bank_card(p, s):
    """The sign of the season pass: the season's land, its sign and the ticket."""
    plate = p.rounded(14, 14, 226, 158, 22)
    p.shadow(plate, 0, 3, 3, 0.4)
    p.fill(p.grown(plate, 5), ('#ffd866', '#e09a1e'))
    p.fill(p.grown(plate, 1.4), '#8a4a08')
    view(p, s, plate, 14, 14, 212, 144, (0.04, 0.1))
    p.fill(plate * p.moved(p.blurred(1 - plate, 4), 1, 4), '#2a1204', 0.35)
    p.paste(finished('seasons/%s_sign' % s['design']), 62, 34, 128, 128)
    p.paste(finished('icons/season_pass_gift_ticket'), 150, 96, 82, 82)


def signs(season):
    s = record(season)
    name = 'seasons/' + s['design']
    for sprite, width, height, painter in ((name, 280, 240, emblem), (name + '_bank', 240, 180, bank_card)):
        p = Picture(width, height)
        painter(p, s)
        keep(p.image(), sprite)


if __name__ == '__main__':
    from ui import wood, pressed_edge, sheet_of_paper

    SHOTS[0], *seasons = sys.argv[1:]
    write_colours()
    for season in seasons or SEASONS:
        paint(season)
        signs(season)
        print('season', season, flush=True)
        if 'look' in SEASONS[season]:
            paint_look(season)
            print('look', season, flush=True)
