"""The loading picture and the pictures of the opening story, built from the map's own models.

    blender -b -noaudio -t 2 -P tools/art/stories.py -- [--quick] [--to FOLDER] [NAME ...]
"""
import importlib, math, os, random, sys
here = os.path.dirname(os.path.abspath(__file__)); sys.path.insert(0, here); sys.dont_write_bytecode = True
import bpy
import numpy as np
from mathutils import Vector
from PIL import Image, ImageDraw, ImageFilter
import camera
from camera import MODELS
from parts import *
from people import person

for theme in sorted(os.listdir(os.path.join(here, 'models'))):
    if theme.endswith('.py'): importlib.import_module('models.' + theme[:-3])

SCENES = {}


def scene(width, height, eye, look, lens=50, sky=('#4aa8e0', '#bfe6f5', '#fff0c8'), haze=0.5, sun=None, clouds=5, tone=None,
        low=0.065):
    """Declares a picture; sky: colours from the zenith to the horizon, sun: where its glow stands (0..1, 0..1),
    low: room left free below, where the story's text lies."""
    def keep(build):
        SCENES[build.__name__] = dict(build=build, size=(width, height), eye=eye, look=look, lens=lens, sky=sky, haze=haze,
            sun=sun, clouds=clouds, tone=tone, low=low)
        return build
    return keep


def model(name, x, y, z=0, turn=0, size=1.0):
    """A model of the map, with all its moving parts."""
    with place(x, y, z, turn, size=size):
        for part in MODELS.get('../shop/' + name, {}).get('joined', [name]):
            whole = MODELS[part]; MODELS[whole.get('copy', part)]['build']()


HILLS = []


def hill(x, y, radius, height, colour='grass', tint=1.0):
    HILLS.append((x, y, radius, height))
    ball(x, y, -0.1 * height, radius, colour, height / radius, 64, tint=tint)

def lie(x, y):
    return max([0.0] + [h * (math.sqrt(max(0, 1 - ((x - a) ** 2 + (y - b) ** 2) / r ** 2)) - 0.1) for a, b, r, h in HILLS])


def trees(places, leaf=0.13):
    for i, (x, y, z, size, colour) in enumerate(places):
        with place(x, y, z, size=size):
            post(0, 0, 0, 0.13, 0.9, 'dark', 0.09)
            if colour == 'pine':
                for h, r in ((0.7, 0.52), (1.15, 0.42), (1.55, 0.3), (1.9, 0.18)): foliage([(0, 0, h, r)], 'pine', leaf, 0.8)
            else:
                foliage([(0, 0, 1.45, 0.55)] + [(0.42 * math.cos(a + i), 0.42 * math.sin(a + i), 1.15, 0.4)
                    for a in np.arange(4) * 1.57] + [(0.1, 0, 1.9, 0.36)], colour, leaf, 0.85)


def woods(n, x0, x1, y0, y1, on=None, sizes=(1.0, 1.5)):
    trees([(x, y, (on or lie)(x, y), random.uniform(*sizes), random.choice(('leaf', 'young', 'deep leaf', 'pine')))
        for x, y in ((random.uniform(x0, x1), random.uniform(y0, y1)) for _ in range(n))], 0.2)


def meadow(radius=200, colour='grass'):
    slab([(radius * math.cos(a), radius * math.sin(a)) for a in np.linspace(0, 2 * math.pi, 40)[:-1]], 0.02, colour, 0.001)


def lawn(n, width, depth, x=0, y=0, height=0.14): blades(scatter(n, width, depth, 0.01, x, y), height, 'young', 0.03, 0.7, 0.3)


@scene(1600, 900, (15.5, -20, 5.0), (-0.6, 1.5, 1.8), 44, sun=(0.2, 0.24), low=0)
def loading():
    meadow(); ground(2.0, 14, 'path', 0.03, 0.12, 4.0, -3.5); ground(9, 1.7, 'path', 0.032, 0.1, 0, -1.3)
    model('main_house', -1.6, 2.6)
    model('barn', 7.2, 4.6)
    model('silo', 11.0, 7.2)
    model('mill', -8.2, 1.6)
    model('hen_house', -5.6, -4.4)
    for i, crop in enumerate(('wheat3', 'wheat3', 'corn3', 'carrot3', 'wheat3')):
        for j in range(4):
            if 'field.' + crop in MODELS: model('field.' + crop, 7.4 + j, -6.5 + i)
    for x, y in ((-0.5, -5.2), (1.0, -5.0), (-0.3, -7.0), (1.3, -6.8)): model('apple_tree', x, y, size=1.15)
    for what, x, y, t in (('cow.stand', -3.4, -7.6, 0.5), ('sheep.stand', -2.0, -8.6, -0.4), ('sheep.stand', -4.8, -8.8, 0.9),
            ('hen.stand', 2.9, -5.6, 0.3), ('hen.stand', 3.6, -6.4, -0.8), ('scarecrow', 9.2, -2.4, 0), ('haystack', 11.6, 0.4, 0)):
        model(what, x, y, turn=t, size=1.15)
    for x, y, t in ((2.6, -2.6, 0.6), (5.5, -1.2, 0.4)): person('alfred' if x < 3 else 'lucas', x, y, 0.03, t, 1.15)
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
    lawn(5200, 17, 13, 4, -7); fence(12.2, -8.4, 2.9, -8.4, 'white', 0.5)
    for x, y, _ in scatter(90, 16, 12, 0, 4, -9):
        flower(x, y, 0, random.uniform(0.16, 0.26), random.choice(('white', 'yellow', 'pink', 'apple', 'sky')), size=0.06)


def tower(x, y, width, depth, height, colour, lit=0.25):
    box(x, y, 0, width, depth, height, colour, 0.05); box(x, y, height, width + 0.12, depth + 0.12, 0.12, 'dark stone', 0.03)
    for turn, wide, out in ((LEFT, width, depth / 2), (RIGHT, depth, width / 2)):
        with place(x, y, 0, turn):
            n = max(2, int(wide / 0.5)); rows = int((height - 0.9) / 0.62)
            for i in range(n):
                for k in range(rows):
                    box((i + 0.5) * wide / n - wide / 2, -out - 0.005, 0.8 + k * 0.62, wide / n * 0.56, 0.05, 0.38,
                        'lamp' if random.random() < lit else 'iron*1.9', 0.01)
    if random.random() < 0.7:
        post(x + width * 0.2, y, height + 0.1, 0.2, 0.5, 'grey wood')
        post(x - width * 0.2, y + 0.2, height + 0.1, 0.025, 1.1, 'iron')


@scene(1280, 720, (9.5, -13.0, 2.6), (-0.4, 0, 3.4), 30, sky=('#77828e', '#9aa3ab', '#b9bcbc'), haze=0.75, clouds=12,
    tone=('#8c98a6', 0.42))

def story_1():
    """Grey streets, grey offices, grey mornings."""
    meadow(200, 'dark stone')
    box(2.6, -4.0, 0, 60, 3.2, 0.05, 'iron*2.2', 0.01)
    box(2.6, -1.9, 0, 60, 0.9, 0.12, 'stone', 0.03)
    box(5.9, 9.7, 0.0, 2.8, 22, 0.05, 'iron*2.2', 0.01)
    for i in range(14): box(-9 + i * 1.7, -4.0, 0.05, 0.8, 0.1, 0.01, 'white', 0.002)
    for x, y, w, d, h, c in ((-1.2, 1.4, 3.0, 3.0, 6.6, 'stone*0.85'), (2.6, 0.9, 2.6, 2.4, 4.4, 'grey wood*0.9'),
            (-5.2, 1.6, 3.2, 3.0, 5.2, 'pale stone*0.7'), (9.2, 1.4, 3.2, 3.0, 5.6, 'stone*0.8'),
            (-9.4, 1.4, 3.2, 3.0, 7.4, 'stone*0.75'), (2.4, 5.6, 3.2, 3.2, 8.6, 'stone*0.9'),
            (-2.6, 7, 3.4, 3.2, 9.8, 'pale stone*0.65'), (9.4, 6.4, 3.2, 3.4, 8.2, 'grey wood*0.8'),
            (-7.6, 7.4, 3.6, 3.4, 8.8, 'stone*0.8'), (-13.5, 4, 4, 4, 9, 'stone*0.7')):
        tower(x, y, w, d, h, c)
    for x, colour, y, turn in ((-3.2, 'iron*2.6', -3.3, 0), (0.4, 'stone*1.1', -4.7, 0), (4.4, 'slate*0.9', -3.3, 0),
            (-7.5, 'stone*0.9', -4.7, 0)):
        with place(x, y, 0.05, turn):
            box(0, 0, 0.12, 1.35, 0.66, 0.28, colour, 0.1); box(-0.05, 0, 0.38, 0.75, 0.58, 0.24, 'glass*0.6', 0.1)
            for a in (-0.42, 0.42):
                with place(a, -0.3, 0.14, tilt=math.pi / 2): post(0, 0, 0, 0.13, 0.08, 'black')
            for s in (-0.2, 0.2): ball(0.66, s, 0.28, 0.06, 'lamp')
    for x in (-6, -1.6, 6.6): post(x, -2.15, 0.1, 0.04, 2.0, 'iron'); ball(x, -2.15, 2.15, 0.12, 'lamp')
    for x, who, hood in ((1.4, 'lara', 'black'), (-2.9, 'tom', 'slate'), (-0.6, 'ava', 'rose'), (3.4, 'duby', 'black')):
        person(who, x, -1.95, 0.12, 0.3, 0.95)
        post(x + 0.16, -2.0, 0.55, 0.012, 0.75, 'iron')
        lathe(x + 0.1, -2.0, 1.2, [(0.42, 0), (0.3, 0.12), (0.12, 0.19), (0, 0.21)], hood, 0.02)


@scene(1280, 720, (2.1, -3.9, 3.5), (0.1, 0.05, 0.12), 45, sky=('#f6d9a0', '#f6d9a0', '#f6d9a0'), haze=0, clouds=0,
    tone=('#ffca7a', 0.16))

def story_2():
    """A letter with a stamp from the country and the smell of hay."""
    for i in range(14): box(0, -3.4 + i * 0.5, -0.08, 12, 0.485, 0.08, 'wood', 0.02, tint=random.uniform(0.95, 1.35))
    with place(0.15, 0.1, 0.0, turn=0.16):                                  # the letter, once folded in three
        for k, tone in ((-1, 0.80), (0, 0.86), (1, 0.78)):
            box(0, k * 0.53, 0.012, 1.65, 0.525, 0.014, 'cream', 0.004, tint=tone)
        for i in range(11):
            width = random.uniform(0.85, 1.3) if i not in (0, 10) else 0.5
            box(-0.68 + width / 2, 0.64 - i * 0.125, 0.024, width, 0.026, 0.006, 'wood', 0.002)
        ball(0.55, -0.62, 0.05, 0.12, 'rose', 0.35, 24); ball(0.55, -0.62, 0.085, 0.07, 'rose*0.8', 0.3, 24)
    with place(-1.35, 0.62, 0.0, turn=-0.3):                                # the envelope with its stamp
        box(0, 0, 0, 1.35, 0.9, 0.025, 'pale straw', 0.008)
        box(0.44, 0.24, 0.024, 0.26, 0.3, 0.01, 'white', 0.003)
        box(0.44, 0.24, 0.03, 0.2, 0.24, 0.012, 'young', 0.003)
        ball(0.44, 0.28, 0.045, 0.05, 'yellow', 0.3)
        for i in range(3): box(-0.2, -0.06 - i * 0.1, 0.024, 0.6 - 0.12 * i, 0.025, 0.008, 'dark', 0.002)
        for r in (0.13, 0.17):
            tube([(0.2 + r * math.cos(a), 0.2 + r * math.sin(a), 0.033) for a in np.linspace(0, 6.3, 24)], 0.006, 'slate')
    for i in range(9):                                                      # ears of wheat, tied with a ribbon
        with place(1.25 + i * 0.035, -0.5 + i * 0.02, 0.05 + (i % 3) * 0.04, turn=1.0 + (i - 4) * 0.055):
            tube([(-0.75, 0, 0), (0.1, 0, 0.02), (0.55, 0, 0.03)], 0.012, 'straw')
            for k in range(9):
                ball(0.5 + k * 0.05, 0.034 * (-1) ** k, 0.035, 0.036, 'straw', 0.8, 10, stretch=1.7, turn=0.5 * (-1) ** k)
    tube([(1.02 + 0.1 * math.cos(a), -0.82 + 0.16 * math.sin(a), 0.12 + 0.05 * math.sin(a * 2))
        for a in np.linspace(0, 6.3, 20)], 0.022, 'red')
    with place(-1.15, -0.65, 0.05, turn=0.5):                               # an old key
        tube([(0.16 * math.cos(a), 0.16 * math.sin(a), 0) for a in np.linspace(0, 6.3, 24)], 0.035, 'gold')
        tube([(0.16, 0, 0), (0.85, 0, 0)], 0.035, 'gold')
        for x in (0.66, 0.8): box(x, -0.09, -0.03, 0.06, 0.16, 0.05, 'gold', 0.01)
    with place(1.55, 0.95, 0):
        lathe(0, 0, 0, [(0, 0), (0.26, 0), (0.3, 0.5), (0.27, 0.5), (0.26, 0.42), (0, 0.42)], 'sky', 0.03)
        post(0, 0, 0.4, 0.26, 0.02, 'dark')
        tube([(0.28, 0, 0.1), (0.46, 0, 0.16), (0.46, 0, 0.34), (0.29, 0, 0.4)], 0.035, 'sky')
    for x, y, _ in scatter(16, 3.4, 2.0): box(x, y, 0.0, 0.16, 0.012, 0.01, 'pale straw', 0.002, turn=random.uniform(0, 3))


@scene(1280, 720, (11.5, -15.0, 3.9), (0.2, 1.2, 2.9), 36, sky=('#7d86a8', '#d9a98c', '#f3c9a0'), haze=0.55, sun=(0.78, 0.2),
    tone=('#c9965e', 0.30))

def story_3():
    """Once the largest farm of the valley, taken field by field."""
    meadow(200, 'dry leaf')
    ground(2.0, 16, 'path', 0.03, 0.12, 4.4, -3.5)
    model('barn_repair', 0.2, 4.2)
    model('silo_repair', -4.8, 4.6)
    for i in range(3):
        for j in range(4): model('field', -3.4 + j, -4.6 + i)
    blades(scatter(900, 4, 3, 0.03, -1.9, -3.6), 0.26, 'dry leaf', 0.03, 0.9)
    for x, y in ((7.4, 2.2), (-6.6, -1.6), (8.8, -3.4)): model('apple_tree.dry', x, y, size=1.5)
    for x0, x1 in ((-6, -3.4), (-2.2, 0.4), (1.0, 3.0)):
        with worn(): fence(x0, -6.3, x1, -6.3, 'grey wood', 0.5)
    for x, y, tall, turn in ((2.4, -5.6, 1.5, -0.05), (6.4, -1.4, 1.3, 0.08),
        (-5.0, -4.4, 1.2, -0.08)):   # boards of those who bought it
        with place(x, y, 0, turn=math.pi / 5, pitch=turn):
            post(0, 0, 0, 0.055, tall, 'wood')
            box(0, -0.06, tall - 0.55, 1.15, 0.07, 0.56, 'white', 0.03)
            box(0, -0.1, tall - 0.48, 0.95, 0.02, 0.16, 'rose', 0.01)
            box(0, -0.1, tall - 0.24, 0.7, 0.02, 0.05, 'iron', 0.005)
            box(0, -0.1, tall - 0.14, 0.5, 0.02, 0.04, 'iron', 0.005)
    person('grandpa', 3.9, -2.6, 0.03, 2.3, 1.15); box(3.5, -2.9, 0.03, 0.42, 0.2, 0.3, 'wood', 0.05)
    hill(-26, 34, 26, 3, 'dry leaf', 1.1)
    hill(8, 52, 36, 4.4, 'dry leaf', 1.2)
    hill(40, 50, 28, 3, 'dry leaf', 1.15)
    hill(-40, 95, 60, 9, 'dry leaf', 1.3)
    lawn(1800, 15, 10, 3, -6, 0.2)
    trees([(x, y, lie(x, y), random.uniform(1, 1.5), random.choice(('dry leaf', 'leaf', 'deep leaf')))
        for x, y, _ in scatter(30, 34, 6, 0, -2, 14)], 0.2)


@scene(1280, 720, (11.5, -14.5, 3.9), (0.0, 0.8, 2.9), 36, sky=('#5cb2e4', '#ffe3b4', '#ffd28a'), haze=0.5, sun=(0.25, 0.2),
    tone=('#ffd890', 0.12))

def story_4():
    """One small plot by the river was left."""
    meadow(); ground(1.5, 12, 'path', 0.03, 0.12, 2.6, -5.2); model('main_house_repair', -0.6, 2.2)
    river = [(-30, -8.2), (-12, -6.2), (-7.5, -4.6), (-6.2, -1.5), (-7.2, 3), (-9.5, 8), (-9, 14), (-12, 30), (-15.5, 30),
        (-12.6, 14), (-13, 8), (-10.8, 3), (-9.6, -0.5), (-11.5, -2.4), (-30, -4)]
    slab(kit_smooth(river), 0.05, 'water', 0.01)
    for x, y in river[1:14]: rock(x, y, 0, random.uniform(0.2, 0.42), 'stone')
    for x, y in ((-4.6, -2.6), (5.6, 2.0)): model('apple_tree', x, y, size=1.2)
    model('field', 5.2, -3.2)
    model('field', 6.2, -3.2)
    model('small_stone_1', -2.6, -4.2)
    model('bush_1', 4.6, -0.4)
    model('bush_1', -4.4, 0.6)
    with worn(): fence(-4.6, -5.4, 1.7, -5.4, 'white', 0.5); fence(3.6, -5.4, 8.6, -5.4, 'white', 0.5)
    person('ava', 2.5, -4.0, 0.03, 2.45, 1.25)
    box(2.95, -4.1, 0.03, 0.44, 0.2, 0.32, 'rust', 0.06)
    person('alfred', 1.9, -0.9, 0.03, 0.45, 1.2, wave=True)
    hill(-26, 34, 26, 3.4, 'grass', 1.0)
    hill(8, 52, 36, 4.6, 'grass', 1.08)
    hill(40, 50, 28, 3.2, 'grass', 1.06)
    hill(-40, 95, 60, 10, 'young', 1.2)
    woods(34, -6, 20, 11, 18)
    woods(40, -30, 30, 30, 50, sizes=(1.3, 2))
    lawn(5200, 14, 11, 2, -5.5)
    for x, y, _ in scatter(70, 13, 10, 0, 2, -6.5):
        flower(x, y, 0, random.uniform(0.16, 0.26), random.choice(('white', 'yellow', 'pink', 'sky')), size=0.055)


def kit_smooth(points):
    import kit
    return [tuple(p[:2]) for p in kit.smooth([(x, y, 0) for x, y in points], 5, True)]


# ---- the photograph ------------------------------------------------------------------------

def rgb(colour): return np.array([int(colour[i:i + 2], 16) for i in (1, 3, 5)], np.float32)


def heaven(spec, size, horizon):
    """The painted sky, its sun and its clouds."""
    w, h = size
    ys, xs = np.mgrid[0:h, 0:w].astype(np.float32)
    t = np.clip(ys / (horizon * h), 0, 1)[..., None] ** 1.2
    top, middle, low = (rgb(c) for c in spec['sky'])
    sky = np.where(t < 0.6, top + (middle - top) * t / 0.6, middle + (low - middle) * (t - 0.6) / 0.4)
    if spec['sun']:
        far = np.hypot(xs / w - spec['sun'][0], (ys / h - spec['sun'][1]) * h / w)[..., None]
        sky += (np.array((255, 250, 225)) - sky) * np.clip(np.exp(-(far / 0.15) ** 2) * 0.85 + (far < 0.034), 0, 1)
    picture = Image.fromarray(np.clip(sky, 0, 255).astype(np.uint8))
    dice = random.Random(3)
    grey = '#c9ced2' if spec['clouds'] > 8 else '#ffffff'
    for i in range(spec['clouds']):
        x, y, size_ = w * ((i + 0.5) / spec['clouds'] + dice.uniform(-0.06, 0.06)), h * horizon * dice.uniform(0.12,
            0.62), w * dice.uniform(0.05, 0.085)
        cloud = Image.new('L', (w, h))
        draw = ImageDraw.Draw(cloud)
        for k in range(7):
            a, r = dice.uniform(-1.2, 1.2) * size_, size_ * dice.uniform(0.22, 0.45)
            draw.ellipse((x + a - r, y - r * (1.1 - abs(a) / size_ * 0.5), x + a + r, y + r * 0.5), fill=255)
        draw.rectangle((0, y + size_ * 0.12, w, h), fill=0)
        picture.paste(Image.new('RGB', (w, h), grey), (0, 0),
            cloud.filter(ImageFilter.GaussianBlur(w * 0.003)).point(lambda v: int(v * 0.85)))
    return picture


def photograph(name, folder, quick):
    spec = SCENES[name]
    HILLS.clear()
    stage, plane = camera._stage()
    plane.hide_render = True
    random.seed(name)
    spec['build']()
    camera.kit.assemble()
    lens = bpy.data.cameras.new('eye')
    lens.lens = spec['lens']
    lens.clip_end = 1000
    lens.shift_y = -spec['low']
    eye = bpy.data.objects.new('eye', lens)
    stage.collection.objects.link(eye)
    stage.camera = eye
    eye.location = spec['eye']
    way = Vector(spec['look']) - Vector(spec['eye'])
    eye.rotation_euler = way.to_track_quat('-Z', 'Y').to_euler()
    size = tuple(round(n * (0.5 if quick else 1)) for n in spec['size'])
    shot = camera._grade(camera._render(stage, size, 16 if quick else 44))
    pitch = math.atan2(way.z, math.hypot(way.x, way.y))
    horizon = 0.5 + math.tan(pitch) * spec['lens'] / 36 * size[0] / size[1] - spec['low'] * size[0] / size[1]
    horizon = min(1.0, max(0.1, horizon))
    picture = heaven(spec, size, horizon).convert('RGBA')
    picture.alpha_composite(shot)
    data = np.asarray(picture.convert('RGB')).astype(np.float32)
    h, w = data.shape[:2]
    near = np.exp(-np.clip((np.arange(h) / h - horizon) / 0.11, -2, 9) ** 2)[:, None,
        None] * (np.arange(h)[:, None, None] > (horizon - 0.2) * h)
    data += (rgb(spec['sky'][2]) - data) * near * spec['haze']
    if spec['tone']:
        tone, share = spec['tone']
        grey = data @ np.array([0.3, 0.59, 0.11], np.float32)
        data += (grey[..., None] / 140 * rgb(tone) - data) * share
    corner = np.hypot(*np.meshgrid(np.linspace(-1, 1, w), np.linspace(-1, 1, h)))[..., None]
    data *= 1 - 0.16 * np.clip(corner - 0.75, 0, 1)
    path = os.path.join(folder, name + '.png')
    os.makedirs(folder, exist_ok=True)
    Image.fromarray(np.clip(data, 0, 255).astype(np.uint8)).save(path, optimize=True)
    print('picture', name, flush=True)
    if camera.shutil.which('pngquant'):
        camera.subprocess.run(['pngquant', '--force', '--speed', '1', '--output', path, '256', path])


arguments = sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else []
folder = os.path.join(here, '..', '..', 'content', 'sprites', 'story')
if '--to' in arguments: i = arguments.index('--to'); folder = arguments[i + 1]; del arguments[i:i + 2]
quick = '--quick' in arguments
for name in [a for a in arguments if a != '--quick'] or SCENES: photograph(name, folder, quick)
