"""Portraits of the people and of the players' avatars, 256 x 256. Writes content/sprites/people/.

    blender -b -noaudio -t 2 -P tools/art/portraits.py -- [--quick] [--to FOLDER] [NAME ...]
"""
import math, os, random, sys
here = os.path.dirname(os.path.abspath(__file__)); sys.path.insert(0, here); sys.dont_write_bytecode = True
import bpy
import numpy as np
from mathutils import Vector
from PIL import Image, ImageDraw, ImageFilter
import camera, kit
from people import PEOPLE, cow, hen, person, sheep

SIZE = 256
PEOPLE.update({
    'avatar_1': dict(hair='dark', coat='green', hat='straw', more=('braces',)),
    'avatar_2': dict(hair='orange', style='long', coat='sky', dress='sky', more=('lashes', 'freckles')),
    'avatar_3': dict(hair='wood', coat='orange', hat='cap', hat_colour='blue', more=('glasses',)),
    'avatar_4': dict(hair='black', style='bun', coat='rose', dress='rose', more=('lashes',)),
    'avatar_5': dict(hair='silver', style='long', coat='purple', dress='purple', more=('lashes', 'glasses')),
})
PEOPLE.setdefault('captain', dict(hair='white', coat='blue*0.5', legs='white', hat='captain', more=('beard', 'buttons')))
ANIMALS = {'avatar_6': (hen, (0, -0.12, 0.36), 0.52), 'avatar_7': (cow, (0, -0.36, 0.52), 0.74),
    'avatar_8': (sheep, (0, -0.28, 0.42), 0.60)}
BACKS = {'alfred': '#b9cfe6', 'lucas': '#a8dcf2', 'irma': '#fbc6d6', 'gustav': '#b4d8c4', 'nicolas': '#f4d9a8',
    'captain': '#9fd0ea', 'grandpa': '#cfe6a4', 'maggy': '#f6cfa8', 'paggy_and_duby': '#ffdf9a', 'lara': '#d6eeb0',
    'tom': '#c6def4', 'ads': '#f2b8a0'}


CUSTOMERS = ('alfred', 'gustav', 'irma', 'lucas', 'maggy', 'nicolas', 'paggy_and_duby')     # also seen whole, waving


def both(wave=False):
    with kit.place(-0.17, 0.04, 0): person('paggy', turn=0.12)
    with kit.place(0.17, -0.06, -0.04): person('duby', turn=-0.1, wave=wave)


def photograph(name, build, look, wide, turn, quick):
    scene, plane = camera._stage(); plane.hide_render = True; random.seed(name); build(); kit.assemble()
    lens = bpy.data.cameras.new('eye')
    lens.lens = 85
    eye = bpy.data.objects.new('eye', lens)
    scene.collection.objects.link(eye)
    scene.camera = eye
    far = wide * 85 / 36
    up = math.radians(9)
    eye.location = Vector(look) + Vector((math.sin(turn) * math.cos(up), -math.cos(turn) * math.cos(up), math.sin(up))) * far
    eye.rotation_euler = (Vector(look) - eye.location).to_track_quat('-Z', 'Y').to_euler()
    for light in [o for o in scene.objects if o.type == 'LIGHT' and o.name == 'sun']:
        light.rotation_euler = Vector((0.42, 0.75, -0.62)).to_track_quat('-Z', 'Y').to_euler()
    return camera._grade(camera._render(scene, (SIZE, SIZE), 20 if quick else 128))


def rimmed(picture):
    """The dark rim of the icon family; the lower edge fades under the frame."""
    alpha = np.asarray(picture)[..., 3] / 255
    wide = np.asarray(Image.fromarray((alpha * 255).astype(np.uint8)).filter(ImageFilter.MaxFilter(7)).filter(ImageFilter.GaussianBlur(1.0)))
    rim = np.zeros((SIZE, SIZE, 4), np.uint8)
    rim[..., :3] = (74, 36, 16)
    rim[..., 3] = (wide * 0.92).astype(np.uint8)
    page = Image.fromarray(rim)
    page.alpha_composite(picture)
    return page


def back(colour):
    """What stands behind a customer: his colour, lighter in the middle."""
    tone = np.array([int(colour[i:i + 2], 16) for i in (1, 3, 5)], np.float32)
    xs, ys = np.meshgrid(np.linspace(-1, 1, 128), np.linspace(-1, 1, 128))
    light = np.clip(1.1 - np.hypot(xs, ys + 0.2), 0, 1)[..., None]
    beams = np.clip(np.cos(np.arctan2(ys + 0.2, xs) * 12) * 2, 0, 1)[..., None]
    page = tone + (255 - tone) * (0.45 * light + 0.12 * beams)
    return Image.fromarray(np.clip(page, 0, 255).astype(np.uint8))


arguments = sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else []
folder = os.path.join(here, '..', '..', 'content', 'sprites', 'people'); quick = '--quick' in arguments
if '--to' in arguments: i = arguments.index('--to'); folder = arguments[i + 1]; del arguments[i:i + 2]
os.makedirs(folder, exist_ok=True); wanted = [a for a in arguments if a != '--quick']
def keep(picture, name):
    rimmed(picture).save(os.path.join(folder, name + '.png'), optimize=True)
    print('portrait', name, flush=True)


for name in wanted or [*PEOPLE, *ANIMALS, 'paggy_and_duby']:
    if name in ANIMALS:
        build, look, wide = ANIMALS[name]
        keep(photograph(name, lambda: build('stand'), look, wide, -0.5, quick), name)
        continue
    if name == 'paggy_and_duby': figure, look, wide, whole = both, (0, 0, 0.6), 0.82, lambda: both(True)
    else:
        figure, whole = (lambda: person(name, turn=0)), (lambda: person(name, turn=0, wave=True))
        tall = 0.035 if PEOPLE[name].get('hat') or PEOPLE[name].get('style') == 'bun' else 0.0
        look, wide = (0, 0, 0.615 + tall), 0.56 + tall * 1.6
    keep(photograph(name, figure, look, wide, -0.22, quick),
        'user_ava' if name == 'ava' else name if name.startswith('avatar') else 'icon_' + name)
    if name in CUSTOMERS: keep(photograph(name, whole, (0, 0, 0.50), 1.06, -0.25, quick), name)
if not wanted:
    for name, colour in BACKS.items(): back(colour).save(os.path.join(folder, 'back_%s.png' % name), optimize=True)
