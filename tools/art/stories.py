"""Renders the loading picture and the frames of the opening story, built from the models of the map.

Usage: blender -b -noaudio -t 2 -P tools/art/stories.py -- [--quick] [--full] [--to FOLDER] [NAME ...]
"""

import importlib, math, os, random, sys

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
sys.dont_write_bytecode = True
import bpy
import numpy as np
from PIL import Image, ImageDraw
from camera import MODELS
from parts import *
import film, kit, roles
from film import act, again, enter, made, shine

for theme in sorted(os.listdir(os.path.join(here, 'models'))):
    if theme.endswith('.py'):
        importlib.import_module('models.' + theme[:-3])

SCENES = {}


def scene(**look):
    """Declares a picture: the parameters of film.py, and a function that builds it. The story's text covers its lower part."""

    def keep(build):
        SCENES[build.__name__] = dict(build=build, look=look)
        return build

    return keep


def model(name, x, y, z=0, turn=0, size=1.0):
    """A model of the map, with all its moving parts."""
    with place(x, y, z, turn, size=size):
        for part in MODELS.get('../shop/' + name, {}).get('joined', [name]):
            whole = MODELS[part]
            MODELS[whole.get('copy', part)]['build']()


HILLS = []


def hill(x, y, radius, height, colour='grass', tint=1.0):
    HILLS.append((x, y, radius, height))
    ball(x, y, -0.1 * height, radius, colour, height / radius, 64, tint=tint)


def lie(x, y):
    return max([0.0] + [h * (math.sqrt(max(0, 1 - ((x - a) ** 2 + (y - b) ** 2) / r**2)) - 0.1) for a, b, r, h in HILLS])


def trees(places, leaf=0.13):
    for i, (x, y, z, size, colour) in enumerate(places):
        with place(x, y, z, size=size):
            post(0, 0, 0, 0.13, 0.9, 'dark', 0.09)
            if colour == 'pine':
                for h, r in ((0.7, 0.52), (1.15, 0.42), (1.55, 0.3), (1.9, 0.18)):
                    foliage([(0, 0, h, r)], 'pine', leaf, 0.8)
            else:
                foliage(
                    [(0, 0, 1.45, 0.55)]
                    + [(0.42 * math.cos(a + i), 0.42 * math.sin(a + i), 1.15, 0.4) for a in np.arange(4) * 1.57]
                    + [(0.1, 0, 1.9, 0.36)],
                    colour,
                    leaf,
                    0.85,
                )


def woods(n, x0, x1, y0, y1, on=None, sizes=(1.0, 1.5)):
    trees(
        [
            (x, y, (on or lie)(x, y), random.uniform(*sizes), random.choice(('leaf', 'young', 'deep leaf', 'pine')))
            for x, y in ((random.uniform(x0, x1), random.uniform(y0, y1)) for _ in range(n))
        ],
        0.2,
    )


def meadow(radius=200, colour='grass'):
    slab([(radius * math.cos(a), radius * math.sin(a)) for a in np.linspace(0, 2 * math.pi, 40)[:-1]], 0.02, colour, 0.001)


def lawn(n, width, depth, x=0, y=0, height=0.14):
    blades(scatter(n, width, depth, 0.01, x, y), height, 'young', 0.03, 0.7, 0.3)


@scene(
    size=(1600, 900),
    eye=(15.5, -20, 5.0),
    way=(-16.1, 21.5),
    lens=44,
    shift=(0, -0.146),
    suns=((4.4, (1, 0.80, 0.50), (0.75, 0.35, -0.55), 0.06), (0.8, (1, 0.86, 0.70), (-0.6, 0.9, -0.5), 0.5)),
    air=((0.36, 0.36, 0.14), (0.90, 0.86, 0.70), (0.50, 0.72, 1.0), 0.72),
    haze=(30, 150, 0.75, '#bfdcd8', '#ffe9b8'),
    sun=(-1.35, 1, 0.20),
    sky=('#4aa4de', '#8ecbe8', '#d9ecdf', '#ffeec4'),
    clouds=('heaps', 0.45, '#ffffff', '#c3d2e6'),
    seed=14,
    glow='#fff3c8',
    grade=('#7c8480', '#94886c'),
)
def loading():
    meadow()
    ground(2.0, 14, 'path', 0.03, 0.12, 4.0, -3.5)
    ground(9, 1.7, 'path', 0.032, 0.1, 0, -1.3)
    model('main_house', -1.6, 2.6)
    model('barn', 7.2, 4.6)
    model('silo', 11.0, 7.2)
    model('mill', -8.2, 1.6)
    model('hen_house', -5.6, -4.4)
    for i, crop in enumerate(('wheat3', 'wheat3', 'corn3', 'carrot3', 'wheat3')):
        for j in range(4):
            if 'field.' + crop in MODELS:
                model('field.' + crop, 7.4 + j, -6.5 + i)
    for x, y in ((-0.5, -5.2), (1.0, -5.0), (-0.3, -7.0), (1.3, -6.8)):
        model('apple_tree', x, y, size=1.15)
    for what, x, y, t in (
        ('cow.stand', -3.4, -7.6, 0.5),
        ('sheep.stand', -2.0, -8.6, -0.4),
        ('sheep.stand', -4.8, -8.8, 0.9),
        ('hen.stand', 2.9, -5.6, 0.3),
        ('hen.stand', 3.6, -6.4, -0.8),
        ('scarecrow', 9.2, -2.4, 0),
        ('haystack', 11.6, 0.4, 0),
    ):
        model(what, x, y, turn=t, size=1.15)
    enter('alfred', 2.6, -2.6, 0.03, 0.45, 'happy', 'happy', 0.24)
    enter('lucas', 5.5, -1.2, 0.03, 0.35, 'happy', 'happy', 0.24)
    hill(-26, 30, 24, 3.4, 'grass', 1.0)
    hill(6, 50, 34, 4.6, 'grass', 1.08)
    hill(-58, 34, 30, 6.0, 'grass', 1.06)
    hill(40, 56, 28, 3.6, 'grass', 1.06)
    hill(-40, 90, 60, 11, 'young', 1.2)
    hill(20, 120, 70, 12, 'young', 1.3)
    woods(46, -16, 22, 12, 26)
    woods(30, -42, -14, 8, 40)
    woods(16, 14, 26, 9, 15)
    woods(46, -40, 20, 40, 62, sizes=(1.4, 2.2))
    lawn(5200, 17, 13, 4, -7)
    fence(12.2, -8.4, 2.9, -8.4, 'white', 0.5)
    for x, y, _ in scatter(90, 16, 12, 0, 4, -9):
        flower(x, y, 0, random.uniform(0.16, 0.26), random.choice(('white', 'yellow', 'pink', 'apple', 'sky')), size=0.06)


# ---- the opening story ---------------------------------------------------------------------

kit.PAINTS.update(
    {
        'office': (0.20, 0.215, 0.245, 0.05, 5),
        'umbrella': (0.045, 0.05, 0.065, 0.04, 5, 'gloss'),
        'wet street': (0.10, 0.11, 0.13, 0.10, 3, 'wet'),
        'wet stone': (0.17, 0.185, 0.21, 0.10, 4, 'wet'),
        'wallpaper': (0.30, 0.38, 0.40, 0.04, 3),
        'china': (0.16, 0.40, 0.56, 0.0, 4, 'gloss'),
        'curtain': (0.50, 0.30, 0.16, 0.04, 4),
        'shade': (1.0, 0.72, 0.36, 0.0, 4, 'shining'),
        'concrete': (0.34, 0.36, 0.39, 0.06, 3),
        'dull glass': (0.13, 0.17, 0.22, 0.05, 2, 'gloss'),
        'shining white': (0.95, 0.90, 0.78, 0.0, 4, 'shining'),
    }
)
kit.FINISHES['shining'] = 0.5, 0.2, 0.55


def house_front(length, height, colour, lit=0.10):
    """A grey front towards -y: storeys of windows that all look the same."""
    box(0, 1.5, 0, length, 3.0, height, colour, 0.03)
    n, rows = max(2, round(length / 0.52)), int((height - 1.2) / 0.62)
    box(0, 0, 0.98, length + 0.02, 0.16, 0.09, colour + '*1.15', 0.02)
    box(0, 0, height, length + 0.1, 0.30, 0.14, colour + '*1.15', 0.03)
    for k in range(rows):
        z = 1.22 + k * 0.62
        box(0, -0.01, z - 0.12, length, 0.07, 0.05, colour + '*1.1', 0.01)
        for i in range(n):
            x = (i + 0.5) * length / n - length / 2
            wide = length / n * 0.58
            box(x, -0.005, z - 0.02, wide + 0.07, 0.05, 0.46, colour + '*1.22', 0.01)
            box(x, -0.02, z, wide, 0.05, 0.41, 'lamp*0.8' if random.random() < lit else 'dull glass', 0.006)
            box(x, -0.05, z, 0.022, 0.02, 0.41, colour + '*1.22', 0.004)
            box(x, -0.05, z + 0.24, wide, 0.02, 0.022, colour + '*1.22', 0.004)
    for i in range(n):
        x = (i + 0.5) * length / n - length / 2
        box(x, -0.02, 0.12, length / n * 0.72, 0.06, 0.72, 'dull glass' if i % 3 else 'umbrella', 0.01)


def saloon(colour):
    """A car of the long traffic jam; it drives towards +x."""
    box(0, 0, 0.14, 1.46, 0.66, 0.22, colour, 0.09)
    box(0.02, 0, 0.30, 1.34, 0.62, 0.10, colour, 0.05, taper=0.92)
    box(-0.08, 0, 0.38, 0.80, 0.56, 0.24, 'dull glass', 0.05, taper=0.80)
    box(-0.08, 0, 0.60, 0.62, 0.46, 0.045, colour, 0.03)
    for x in (-0.44, 0.44):
        for side in (-0.33, 0.33):
            with place(x, side, 0.15, tilt=math.pi / 2):
                lathe(0, 0, -0.045, [(0, 0), (0.15, 0), (0.15, 0.09), (0, 0.09)], 'umbrella', 0.03, 24)
    for side in (-0.22, 0.22):
        ball(0.72, side, 0.27, 0.075, 'shining white', 0.9)
    box(0.73, 0, 0.15, 0.05, 0.62, 0.055, 'silver', 0.02)


def rain(page):
    """Thin streaks, the near ones longer."""
    h, w = page.shape[:2]
    dice = random.Random(8)
    drops = Image.new('L', (w * 2, h * 2))
    draw = ImageDraw.Draw(drops)
    for _ in range(330):
        x, y, near = dice.uniform(0, 2.2 * w), dice.uniform(-40, 2 * h), dice.random() ** 2
        long = h * (0.04 + 0.10 * near)
        draw.line((x, y, x - long * 0.16, y + long), fill=int(26 + 50 * near), width=1 + round(near * w / 640))
    drops = np.asarray(drops.resize((w, h), Image.LANCZOS), np.float32)[..., None] / 255
    return page + (np.array((0.86, 0.91, 0.97)) - page) * drops


@scene(
    eye=(0, -2.9, 1.0),
    way=(0, 1),
    lens=35,
    shift=(-0.12, -0.036),
    suns=((0.5, (0.85, 0.92, 1.0), (0.3, 0.6, -1), 0.9),),
    air=((0.20, 0.22, 0.26), (0.50, 0.57, 0.68), (0.62, 0.74, 0.92), 1.15),
    haze=(5, 36, 0.94, '#a9b4c1', '#c6ccd2'),
    sky=('#7d8a9a', '#9fabb8', '#b9c2ca'),
    clouds=('cover', 0.35, '#c4ccd3', '#8a96a4'),
    glow='#e8e6dc',
    skin=0.25,
    grade=('#6f7f96', '#84868a'),
    after=rain,
)
def story_1():
    """Grey streets, grey offices, grey mornings: somebody stops in front of a poster."""
    meadow(200, 'wet street')
    box(-2.0, 20, 0, 6.2, 50, 0.10, 'wet stone', 0.03)
    for i in range(26):
        box(-2.0, -3.4 + i * 0.9, 0.09, 6.1, 0.012, 0.012, 'umbrella', 0.002)
    for x in (-2.2, -1.3, -0.4, 0.5):
        box(x, 8, 0.09, 0.012, 24, 0.012, 'umbrella', 0.002)
    for y, long, high, colour in (
        (0.5, 4.4, 6.6, 'concrete*0.9'),
        (4.6, 3.6, 8.8, 'concrete'),
        (8.6, 4.2, 7.0, 'concrete*0.85'),
        (13, 4.4, 10, 'concrete*0.95'),
        (18, 5, 8, 'concrete'),
        (24, 6, 12, 'concrete*0.9'),
    ):
        with place(-4.2, y, 0, turn=RIGHT):
            house_front(long, high, colour)
        with place(6.4, y + 1.2, 0, turn=-RIGHT):
            house_front(long, high * 1.15, colour)
    for x, y, w, h in ((-1.5, 36, 4, 13), (3, 38, 4, 17), (8, 36, 5, 12)):
        with place(x, y):
            house_front(w, h, 'concrete')
    grey = made(act, 'clerk', 'weary', 'flat')
    again(
        grey,
        *(
            (x, y, 0.10, t, 0, 0, film.TALL)
            for x, y, t in (
                (0.42, 0.95, 0.05),
                (0.98, 2.0, 0),
                (0.28, 2.7, 0.04),
                (-0.75, 3.2, 0.0),
                (0.95, 4.0, 0),
                (-0.1, 4.6, 0),
                (-1.5, 4.9, 0),
                (0.6, 6.0, 0),
                (-0.8, 6.6, 0),
                (0.1, 8.2, 0),
                (0.9, 8.4, 0),
                (-1.4, 8.8, 0),
            )
        )
    )
    for i in range(7):
        with place(2.3, 5.2 + i * 2.6, 0.0, turn=-RIGHT, size=1.1):
            saloon(('concrete*0.8', 'umbrella*2', 'concrete*1.3')[i % 3])
    for y in (5.6, 17.0):
        post(1.08, y, 0.1, 0.035, 2.5, 'umbrella')
        ball(1.08, y, 2.68, 0.13, 'shining white')
    with place(-2.52, 3.6, 0.10, turn=0.36, size=1.82):  # the poster: the only colours in town
        box(0, 0.04, 0, 0.98, 0.14, 1.44, 'umbrella*1.8', 0.04)
        with place(0, -0.036, 0.05):
            picture_of_the_farm(0.86, 1.32, 0.33, 0.0, 0.62)
    shine(-0.80, -0.28, 1.0, 16, (1, 0.78, 0.42), 0.25)
    with place(0.27, 0.84, 1.455, turn=-0.5, size=0.12):
        roles.robin()
    enter('hero_city', -0.34, 0.0, 0.10, -0.85, 'longing', 'wistful')


def picture_of_the_farm(width, height, left, top, share):
    """A print of the loading picture, on a wall that looks towards -y: what the city dreams of."""
    image = bpy.data.images.load(
        os.path.join(here, '..', '..', 'content', 'sprites', 'story', 'loading.png'), check_existing=True
    )
    material = bpy.data.materials.new('print')
    material.use_nodes = True
    nodes, links = material.node_tree.nodes, material.node_tree.links
    surface = nodes['Principled BSDF']
    texture = nodes.new('ShaderNodeTexImage')
    texture.image = image
    surface.inputs['Roughness'].default_value = 0.6
    links.new(texture.outputs['Color'], surface.inputs['Base Color'])
    links.new(texture.outputs['Color'], surface.inputs['Emission'])
    surface.inputs['Emission Strength'].default_value = share
    w, tall = width / 2, height
    frame = kit._frames[-1]
    mesh = bpy.data.meshes.new('print')
    corners = np.array([(-w, 0, 0, 1), (w, 0, 0, 1), (w, 0, tall, 1), (-w, 0, tall, 1)]) @ frame.T
    mesh.from_pydata([tuple(c[:3]) for c in corners], [], [(0, 1, 2, 3)])
    area = mesh.uv_layers.new()
    high = 0.98 - top
    wide = high * width / height * 900 / 1600
    for i, (u, v) in enumerate(((0, 0), (1, 0), (1, 1), (0, 1))):
        area.data[i].uv = left + u * wide, 0.02 + v * high
    mesh.materials.append(material)
    bpy.context.scene.collection.objects.link(bpy.data.objects.new('print', mesh))


def envelope(width, height):
    """Stamped in the country: the farm in small, and a postmark. Leans back and looks towards -y."""
    box(0, 0.02, 0, width, 0.05, height, 'paper*0.82', 0.015)
    for i in range(17):
        x = (i + 0.5) * width / 17 - width / 2
        for z in (0.0, height - 0.07):
            box(x, -0.008, z, width / 17 * 0.56, 0.012, 0.07, ('vest red', 'denim')[i % 2], 0.003)
    w, h = 0.78, 0.92
    ring = lambda x, z, r: tube(
        [(x + r * math.cos(a), -0.040, z + r * math.sin(a)) for a in np.linspace(0, 6.3, 44)], 0.012, 'ink', 6
    )
    with place(width / 2 - 0.54, -0.012, height - h - 0.16):
        box(0, 0, 0, w, 0.02, h, 'linen', 0.004)
        for k in range(10):
            for x, z in ((-w / 2, k * h / 9), (w / 2, k * h / 9), (k * w / 9 - w / 2, 0), (k * w / 9 - w / 2, h)):
                lathe(x, -0.008, z, [(0.024, 0), (0.024, 0.004), (0, 0.004)], 'paper*0.82', 0.001, 14, tilt=math.pi / 2)
        with place(0, -0.016, 0.085):
            picture_of_the_farm(w - 0.17, h - 0.17, 0.315, 0.22, 0.25)
    x, z = width / 2 - 1.06, height - 0.62
    ring(x, z, 0.29)
    ring(x, z, 0.20)
    for k in range(3):
        tube([(x + 0.30 + 0.05 * i, -0.042, z - 0.10 + k * 0.10 + 0.022 * math.sin(i * 1.5)) for i in range(8)], 0.010, 'ink', 6)
    for k, long in enumerate((0.95, 0.78, 0.88)):
        for xs, zs in roles.script(-width / 2 + 0.2, -width / 2 + 0.2 + long, height * 0.50 - k * 0.21, 0.13):
            tube(np.column_stack([xs, 0 * xs - 0.012, zs]), 0.012, 'ink', 6)


def steam(page):
    """Adds the steam above the cup."""
    h, w = page.shape[:2]
    ys, xs = np.mgrid[0:h, 0:w].astype(np.float32)
    up = (0.600 - ys / h) / 0.26
    x = xs / w
    cloud = 0
    for k, (at, wide) in enumerate(((0.296, 0.010), (0.318, 0.008))):
        line = at + 0.012 * np.sin(up * 7 + k * 2.1) * np.clip(up, 0, 1)
        thick = wide * (0.6 + 1.3 * np.clip(up, 0, 1))
        cloud = cloud + np.exp(-(((x - line) / thick) ** 2)) * np.clip(up * 6, 0, 1) * np.clip(1 - up, 0, 1) ** 1.3
    return page + (np.array((1, 0.95, 0.88)) - page) * np.clip(cloud, 0, 1)[..., None] * 0.30


@scene(
    eye=(0, -14.8, 5.2),
    way=(0, 1),
    lens=45,
    shift=(-0.05, -0.132),
    suns=((1.7, (1, 0.76, 0.48), (-0.75, 0.85, -0.55), 0.25),),
    air=((0.30, 0.20, 0.13), (0.34, 0.36, 0.46), (0.40, 0.52, 0.78), 0.50),
    haze=(26, 50, 0.9, '#8c9bb0', '#a9b4c1'),
    sky=('#76869b', '#93a1b2', '#aab5c0'),
    clouds=('cover', 0.3, '#b9c4ce', '#8a96a4'),
    glow='#ffe3a8',
    grade=('#70707c', '#94866e'),
    after=steam,
    samples=32,
)
def story_2():
    """A letter with a stamp from the country and the smell of hay."""
    wall = 'wallpaper'
    for x, z, w, h in ((-8.9, 0, 6.2, 12), (5.4, 0, 13.2, 12), (-3.5, 0, 4.8, 3.3), (-3.5, 7.2, 4.8, 5)):
        box(x, 5.2 + 0.02 * (w < 5), z, w, 0.4, h, wall, 0.001, tint=1)
    for x in np.arange(-1.0, 9, 0.62):
        box(x, 4.99, 0, 0.10, 0.02, 12, wall + '*1.18', 0.002)
    for x, z, w, h in (
        (-5.75, 3.3, 0.22, 3.9),
        (-1.25, 3.3, 0.22, 3.9),
        (-3.5, 3.3, 0.14, 3.9),
        (-3.5, 7.1, 4.7, 0.22),
        (-3.5, 5.3, 4.5, 0.12),
    ):
        box(x, 4.9 + 0.02 * (w > 1), z, w, 0.26, h, 'linen', 0.04)
    box(-3.5, 4.6, 3.12, 5.1, 0.8, 0.20, 'linen', 0.05)
    for x, y, w, h in ((-14, 40, 7, 20), (-6.5, 46, 7, 15), (-20, 50, 8, 26), (0, 52, 7, 24), (-11, 60, 7, 32)):
        with place(x, y, -6, size=1.6):
            house_front(w / 1.6, h / 1.6, 'concrete', 0.14)
    for i in range(24):
        box(0, -9.2 + i * 0.36, 2.2, 18, 0.35, 0.14, 'wood', 0.02, tint=random.uniform(0.9, 1.25))
    box(-3.5, 5.9, 3.1, 4.6, 0.9, 0.2, 'concrete', 0.03)
    with place(-4.5, 5.75, 3.32, turn=0.7, size=0.85):
        roles.robin()
    enter('hero_home', 0, 0, -1.22, -0.06, 'dreaming', 'blissful', 1.28)
    with place(2.30, -2.7, 2.34, turn=-0.14, tilt=-0.20):
        envelope(2.3, 1.5)
    with place(3.55, -0.95, 2.34):  # the lamp that warms it all
        lathe(
            0,
            0,
            0,
            [(0, 0), (0.52, 0), (0.50, 0.10), (0.12, 0.22), (0.10, 0.9), (0.16, 1.0), (0.06, 1.12), (0.06, 1.7), (0, 1.7)],
            'bronze',
            0.05,
            36,
        )
        lathe(0, 0, 1.45, [(0.98, 0), (0.56, 1.05)], 'shade', 0.01, 48)
        lathe(0, 0, 1.45, [(0.54, 1.05), (0.96, 0)], 'shade', 0.01, 48)
    shine(3.55, -0.95, 4.2, 900, (1, 0.62, 0.28), 0.35)
    shine(-3.5, 3.2, 5.4, 160, (0.5, 0.68, 1), 1.0)
    shine(1.2, -7.5, 5.0, 190, (1, 0.80, 0.55), 1.2)
    with place(-2.5, -2.2, 2.34):
        lathe(0, 0, 0, [(0, 0), (0.42, 0), (0.50, 0.10), (0.52, 0.92), (0.47, 0.92), (0.46, 0.76), (0, 0.76)], 'china', 0.04, 44)
        lathe(0, 0, 0.76, [(0.46, 0), (0, 0.002)], 'chocolate', 0.001, 36)
        tube(
            [(-0.50 - 0.28 * math.sin(a), 0, 0.48 - 0.26 * math.cos(a)) for a in np.linspace(0, math.pi, 18)], 0.065, 'china', 12
        )
    for s in (-1, 1):  # curtains, and a plant that misses the sun
        for k in range(5):
            tube(
                [
                    (-3.5 + s * (2.55 - 0.20 * k), 4.5, 7.4),
                    (-3.5 + s * (2.52 - 0.17 * k), 4.46, 5.0),
                    (-3.5 + s * (2.62 - 0.15 * k), 4.5, 3.1),
                ],
                0.15,
                'curtain',
                12,
            )
    with place(-7.1, 4.9, 4.2):  # the player has such a hat and umbrella, too
        box(0, 0, 1.30, 1.5, 0.10, 0.24, 'wood', 0.04)
        for s in (-0.4, 0.4):
            tube(smooth([(s, 0, 1.42), (s, -0.28, 1.38), (s, -0.34, 1.52)], 4), 0.04, 'bronze', 10)
        lathe(
            0.4,
            -0.36,
            1.22,
            [(0.62, 0.02), (0.66, 0.09), (0.46, 0.05), (0.45, 0.26), (0.36, 0.42), (0, 0.48)],
            'umbrella*1.6',
            0.05,
            36,
            tilt=0.25,
        )
        lathe(
            -0.4,
            -0.30,
            -0.65,
            [(0, 0), (0.03, 0.12), (0.05, 0.22), (0.17, 0.5), (0.13, 1.5), (0.05, 1.62), (0, 1.62)],
            'umbrella*1.6',
            0.05,
            14,
        )
        tube(smooth([(-0.4, -0.30, 0.9), (-0.4, -0.30, 1.42), (-0.4, -0.38, 1.60), (-0.4, -0.50, 1.50)], 4), 0.045, 'wood', 10)
    with place(-2.3, 4.45, 3.3):
        lathe(0, 0, 0, [(0, 0), (0.30, 0), (0.40, 0.52), (0.44, 0.52), (0.44, 0.64), (0.36, 0.64), (0, 0.56)], 'tile', 0.02, 32)
        for k in range(7):
            a = k * 0.9
            tube(
                smooth(
                    [
                        (0, 0, 0.55),
                        (0.18 * math.cos(a), 0.12 * math.sin(a), 1.15),
                        (0.52 * math.cos(a), 0.2 * math.sin(a), 1.25 - 0.1 * (k % 3)),
                        (0.66 * math.cos(a), 0.22 * math.sin(a), 0.95),
                    ],
                    5,
                ),
                0.022,
                'leaf',
                6,
            )
            foliage(
                [(0.62 * math.cos(a), 0.2 * math.sin(a), 1.0, 0.13), (0.36 * math.cos(a), 0.15 * math.sin(a), 1.22, 0.12)],
                'leaf',
                0.16,
                0.7,
            )
    for i in range(16):
        x, y, a = random.uniform(-1.6, 3.6), random.uniform(-4.2, -2.4), random.uniform(0, 3)
        tube(
            [
                (x, y, 2.36),
                (x + 0.3 * math.cos(a), y + 0.3 * math.sin(a), 2.37),
                (x + 0.55 * math.cos(a + 0.2), y + 0.55 * math.sin(a + 0.2), 2.38),
            ],
            0.014,
            'straw',
            6,
        )
    with place(2.9, 4.9, 4.45, size=0.85):  # a calendar: every day is crossed out
        box(0, 0, 0, 1.9, 0.08, 2.1, 'linen', 0.02)
        box(0, -0.05, 1.62, 1.9, 0.04, 0.48, 'office*1.4', 0.02)
        for i in range(28):
            x, z = -0.75 + (i % 7) * 0.25, 1.38 - (i // 7) * 0.36
            if i < 23:
                for s in (-1, 1):
                    tube([(x - 0.08, -0.06, z - 0.1 * s), (x + 0.08, -0.06, z + 0.1 * s)], 0.014, 'office', 5)
            else:
                box(x, -0.05, z - 0.08, 0.14, 0.02, 0.16, 'linen*0.8', 0.004)


def priced(x, y, z=0, turn=0.0, size=1.0, lean=0.0):
    """A board like a price tag: this field has been sold."""
    tag = lambda grow: [
        (-0.58 - grow, -0.30 - grow),
        (0.34 + grow * 0.5, -0.30 - grow),
        (0.66 + grow * 1.3, 0),
        (0.34 + grow * 0.5, 0.30 + grow),
        (-0.58 - grow, 0.30 + grow),
    ]
    with place(x, y, z, turn, pitch=lean, size=size):
        post(0, 0.06, -0.2, 0.055, 1.45, 'wood')
        with place(0, 0, 0.98, tilt=math.pi / 2):
            slab(tag(0.05), 0.06, 'linen', 0.02)
            slab(tag(0), 0.085, 'vest red', 0.012)
            lathe(-0.16, 0, 0.085, [(0, 0), (0.20, 0), (0.20, 0.035), (0.155, 0.035), (0.145, 0.02), (0, 0.02)], 'gold', 0.01, 32)
            box(-0.16, 0, 0.10, 0.05, 0.17, 0.025, 'gold', 0.01)
            lathe(0.42, 0, 0.085, [(0.075, 0), (0.075, 0.02), (0.045, 0.02), (0.04, 0)], 'gold', 0.004, 24)
            lathe(0.42, 0, 0.084, [(0.045, 0.002), (0, 0.002)], 'night', 0.001, 20)
        tube(smooth([(0.42, -0.10, 0.98), (0.62, -0.12, 1.22), (0.30, -0.02, 1.34), (0.0, 0.06, 1.24)], 5), 0.014, 'burlap', 6)


def field(width, depth, kind):
    """Land under the plough, seen from afar: its rows and its fence."""
    soil, green, tall = dict(
        wheat=('straw*0.72', 'straw', 0.42),
        green=('leaf*0.8', 'young', 0.26),
        bare=('soil*1.3', 'dry leaf', 0.10),
        rape=('young', 'yellow', 0.32),
    )[kind]
    box(0, 0, 0, width, depth, 0.06, soil, 0.02)
    n = round(depth / 0.5)
    for i in range(n):
        y = (i + 0.5) * depth / n - depth / 2
        box(0, y, 0.02, width - 0.2, 0.20, 0.10, soil + '*0.85', 0.05)
        blades(
            [(random.uniform(-0.5, 0.5) * (width - 0.2), y + random.gauss(0, 0.07), 0.05) for _ in range(int(width * 34))],
            tall,
            green,
            0.07,
            0.35,
        )
    w, d = width / 2 + 0.25, depth / 2 + 0.25
    for a, b in (((-w, -d), (w, -d)), ((-w, -d), (-w, d)), ((w, -d), (w, d))):
        fence(*a, *b, 'white*0.9', 0.5, gap=0.6)


@scene(
    eye=(0, -3.6, 0.98),
    way=(0, 1),
    lens=38,
    shift=(0, -0.058),
    suns=((8.0, (1, 0.48, 0.18), (-0.50, -1, -0.24), 0.05), (1.0, (1, 0.66, 0.58), (0.75, 0.9, -0.45), 0.5)),
    air=((0.34, 0.20, 0.14), (0.88, 0.52, 0.36), (0.46, 0.44, 0.66), 0.62),
    haze=(14, 120, 0.72, '#a9808e', '#f6a860'),
    sun=(0.16, 1, 0.045),
    sky=('#5d6590', '#a07d9a', '#e29a80', '#ffc98a'),
    clouds=('streaks', 0.55, '#ffb27a', '#7d6a90'),
    glow='#ffdf9e',
    grade=('#80687c', '#9a8668'),
)
def story_3():
    """Once the largest farm of the valley, taken field by field."""
    low = -2.6
    ball(-1, -1.5, low, 8.5, 'grass*0.8', -low / 8.5, 96)
    with place(0, 0, low):
        meadow(260, 'grass*0.85')
        kinds = ('wheat', 'green', 'wheat', 'bare', 'rape', 'wheat', 'green', 'bare')
        for row in range(4):
            for k in range(-3 - row, 4 + row):
                y, x = 20 + row * 8.4, k * 7.6 + 3.0 * (row % 2) + 1.5
                if abs(x) > 10 + row * 5.5 or row == 3 and abs(x - 4) < 12:
                    continue
                with place(x, y, 0.0, turn=0.04 * k):
                    field(6.6, 6.6, kinds[(k * 3 + row * 5) % 8])
                priced(x + 1.8, y - 3.9, 0, 0, 1.7, 0.06 * (-1) ** k)
        for name, x, y, size in (
            ('barn', 3, 50, 1.9),
            ('silo', 9, 52, 1.9),
            ('silo', 12.5, 53, 1.9),
            ('main_house', -5, 53, 1.7),
            ('mill', 18, 55, 1.7),
            ('cow_house', -13, 55, 1.6),
        ):
            model(name, x, y, size=size)
        hill(-60, 120, 60, 9, 'grass*0.9')
        hill(20, 150, 80, 12, 'grass*0.9')
        hill(90, 130, 60, 10, 'grass*0.9')
        woods(60, -50, 60, 62, 90, sizes=(1.8, 2.8))
        again(
            made(act, 'clerk', 'weary', 'flat'),
            (-0.35, 15.2, 0, 0.3, 0, 0, 0.34),
            (8.0, 15.8, 0, -0.5, 0, 0, 0.34),
            (-7.05, 16.0, 0, 0.3, 0, 0, 0.34),
        )
    priced(0.86, 0.5, -0.12, -0.20, 0.74, 0.06)
    fence(-3.2, 0.55, 0.5, 0.75, 'grey wood', 0.52)
    blades(
        [
            (x, y, low - low * math.sqrt(max(0, 1 - ((x + 1) ** 2 + (y + 1.5) ** 2) / 72.25)) - 0.02)
            for x, y, _ in scatter(16000, 9, 6.5, 0, 0, 1)
        ],
        0.15,
        'young*0.8',
        0.022,
        0.7,
        0.3,
    )
    with place(0.125, 0.73, 0.55, turn=-0.75, size=0.13):
        roles.robin()
    enter('uncle', -0.62, 0.0, 0.02, 0.50, 'grieving', 'flat')


@scene(
    eye=(0, -3.6, 1.15),
    way=(0, 1),
    lens=38,
    shift=(0, -0.050),
    suns=((8.5, (1, 0.60, 0.22), (0.46, -1, -0.30), 0.05), (1.1, (1, 0.76, 0.50), (0.5, 0.9, -0.55), 0.5)),
    air=((0.40, 0.32, 0.12), (1.0, 0.76, 0.44), (0.50, 0.66, 0.90), 0.66),
    haze=(9, 90, 0.80, '#d8cf9c', '#ffd488'),
    sun=(-0.18, 1, 0.135),
    sky=('#62a8d4', '#a6cdd2', '#f4dca2', '#ffcd7c'),
    clouds=('heaps', 0.42, '#fff2d8', '#c9bfc8'),
    seed=8,
    glow='#ffebb0',
    grade=('#887a68', '#a88c5c'),
    tone=0.5,
)
def story_4():
    """Alfred, Lara and Lucas welcome the player to the last small plot by the river."""
    dry = lambda x, y, z: x > 0.3 + np.interp(y, (4.4, 5.0, 6.6, 9, 12.5), (-40, -5, -1.9, -0.9, -1.6))
    meadow()
    hill(-26, 44, 26, 4.4)
    hill(12, 62, 36, 6.6)
    hill(50, 50, 28, 5.2)
    hill(-40, 95, 60, 12, 'young')
    river = [
        (-40, 4.6),
        (-12, 4.8),
        (-5, 5.2),
        (-1.9, 6.6),
        (-0.9, 9.0),
        (-1.6, 12.5),
        (-3.0, 17),
        (-2.2, 23),
        (4, 28),
        (16, 31),
        (40, 33),
        (40, 38),
        (12, 36),
        (-3, 32),
        (-11, 24),
        (-12, 17),
        (-14, 13.5),
        (-40, 13),
    ]
    slab(kit_smooth(river), 0.05, 'water', 0.01)
    for x, y in river[2:8]:
        rock(x + random.uniform(-0.3, 0.3), y - 0.1, 0, random.uniform(0.2, 0.42), 'stone')
        for k in range(3):
            tuft(x + random.uniform(-0.9, 0.9), y - 0.1, random.uniform(1.8, 3.0), 'leaf')
    hull = [
        (0.95 * math.copysign(abs(math.cos(a)) ** 0.8, math.cos(a)), 0.40 * math.sin(a))
        for a in np.linspace(0, 2 * math.pi, 40)[:-1]
    ]
    with place(-3.3, 7.6, 0.0, turn=-0.28, size=0.85):  # a boat, tied to a pole
        shell(0, 0, 0, hull, [(0.62, 0), (0.90, 0.18), (1.0, 0.36)], 'vest red', sheer=0.16)
        shell(0, 0, 0, hull, [(1.03, 0.33), (1.03, 0.39), (0.93, 0.39), (0.80, 0.12), (0, 0.10)], 'linen', sheer=0.16)
        for x in (-0.35, 0.3):
            box(x, 0, 0.27, 0.2, 0.70, 0.04, 'plank', 0.012)
        post(1.2, 0.1, -0.1, 0.05, 0.75, 'wood')
        tube(smooth([(0.9, 0, 0.5), (1.05, 0.05, 0.40), (1.2, 0.1, 0.52)], 5), 0.015, 'burlap', 6)
    for x, y in ((-13, 27), (-7.0, 30), (11.5, 31), (18, 27), (-20, 33)):  # all else is sold
        priced(x, y, lie(x, y) - 0.1, 0, 1.7, 0.05)
    with place(0.55, 5.6, 0, turn=-0.025):
        ground(1.1, 18, 'path', 0.03, 0.12)
    model('main_house_repair', 0.1, 17, size=1.15)
    for x, y, s in ((7.0, 14, 1.7), (4.2, 18.5, 1.5)):
        model('apple_tree', x, y, size=s)
    fence(-1.0, 4.0, 0.0, 4.0, 'white', 0.5)
    fence(1.2, 4.0, 6.4, 4.0, 'white', 0.5)
    enter('alfred', 0.72, 3.1, 0.03, -0.55, 'happy', 'happy')
    enter('lara', 1.75, 4.5, 0.03, -0.1, 'happy', 'happy')
    enter('lucas', 2.55, 4.35, 0.03, -0.55, 'happy', 'happy', 0.19)
    enter('hero_farm', -0.82, 0.0, 0.03, 2.15, 'arriving', 'happy')
    woods(40, -6, 26, 36, 44)
    woods(30, 8, 26, 13, 24)
    woods(16, -26, -12, 12, 30)
    blades(
        [p for p in scatter(17000, 13, 12, 0.01, 0, 4.5) if abs(p[0] - 0.55) > 0.5 and dry(*p)], 0.11, 'young', 0.022, 0.7, 0.3
    )
    for x, y, _ in filter(lambda p: dry(*p) and abs(p[0] - 0.55) > 0.6, scatter(120, 11, 8, 0, 0, 3)):
        flower(x, y, 0, random.uniform(0.14, 0.24), random.choice(('white', 'yellow', 'pink', 'sky')), size=0.05)


def kit_smooth(points):
    return [tuple(p[:2]) for p in kit.smooth([(x, y, 0) for x, y in points], 5, True)]


arguments = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
folder = os.path.join(here, '..', '..', 'content', 'sprites', 'story')
if '--to' in arguments:
    i = arguments.index('--to')
    folder = arguments[i + 1]
    del arguments[i : i + 2]
for name in [a for a in arguments if not a.startswith('--')] or SCENES:
    HILLS.clear()
    film.photograph(name, **SCENES[name], folder=folder, quick='--quick' in arguments, full='--full' in arguments)
