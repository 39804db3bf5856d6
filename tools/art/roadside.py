"""Renders the pictures of the lighthouse's window: the coast road, the truck, and its trailer with no to three crates. Also the
delivery boat at sea for its window. Writes content/sprites/lighthouse/ and custom/.

    blender -b -noaudio -t 2 -P tools/art/roadside.py -- [--quick] [--to FOLDER] [NAME ...]
"""

import math, os, random, sys

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
sys.dont_write_bytecode = True
import bpy
import numpy as np
from mathutils import Vector
from PIL import Image, ImageDraw
import camera, draw, kit
from kit import box, place, rock
from models import sea, vehicles
from parts import bush, flower, tuft
from people import person
from seasons import heaven

arguments = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
folder = os.path.join(here, '..', '..', 'content', 'sprites')
if '--to' in arguments:
    at = arguments.index('--to')
    folder = arguments[at + 1]
    del arguments[at : at + 2]
quick = '--quick' in arguments
wanted = [a for a in arguments if a != '--quick']

PIXELS, LIFT = 156, math.radians(14)  # of a cell; how steeply one looks down
UP = Vector((0, math.sin(LIFT), math.cos(LIFT)))


def shoot(build, size=(330, 260), low=0.25, samples=96):
    """Renders an object as seen from the side of the road. `low`: how far below the wheels the picture begins, in cells."""
    scene, plane = camera._stage()
    plane.hide_render = True
    random.seed(7)
    build()
    kit.assemble()
    lens = bpy.data.cameras.new('eye')
    lens.type = 'ORTHO'
    lens.ortho_scale = size[0] / PIXELS
    lens.sensor_fit = 'HORIZONTAL'
    eye = bpy.data.objects.new('eye', lens)
    scene.collection.objects.link(eye)
    scene.camera = eye
    eye.location = UP * (size[1] / PIXELS / 2 - low) + Vector((0, -math.cos(LIFT), math.sin(LIFT))) * 40
    eye.rotation_euler = (math.pi / 2 - LIFT, 0, 0)
    for thing in scene.objects:
        if thing.name == 'sun':
            thing.rotation_euler = Vector((0.45, 0.62, -0.8)).to_track_quat('-Z', 'Y').to_euler()
            thing.data.energy = 2.7
    scene.world.node_tree.nodes['Background'].inputs[1].default_value = 0.66
    return camera._grade(camera._render(scene, size, 16 if quick else samples))


def shaded(photo):
    """Returns the photo with the object's shadow on the road."""
    p = draw.Picture(*photo.size, 1)
    left, _, right, foot = photo.getbbox()
    p.fill(p.blurred(p.oval((left + right) / 2 + 8, foot - 4, (right - left) * 0.46, 10), 5), '#2a1a08', 0.42)
    page = p.image().convert('RGBA')
    page.alpha_composite(photo)
    return page


def keep(image, name):
    path = os.path.join(folder, name + '.png')
    os.makedirs(os.path.dirname(path), exist_ok=True)
    image.save(path, optimize=True)
    print('picture ' + name, flush=True)


def driving(build):
    """A vehicle on its way to the right, turned a little towards the viewer."""

    def built():
        with place(0, 0, 0, turn=-0.16):
            build()

    return built


def loaded(crates):
    def built():
        vehicles.trailer()
        for x, z, size, turn in ((-0.27, 0.38, 0.42, 0.03), (0.19, 0.38, 0.42, -0.04), (-0.04, 0.72, 0.38, 0.12))[:crates]:
            with place(x, 0, z, turn):
                vehicles.wooden_box(size, size * 1.15, size * 0.8)

    return built


def coast():
    """The road, behind it a meadow, the sea, and the lighthouse on its cape."""
    box(0, -2.2, -0.2, 12, 2.5, 0.2, 'grass', 0.02)
    box(0, -0.17, -0.22, 12, 1.6, 0.2, 'path', 0.02)
    box(0, 1.28, -0.2, 12, 1.4, 0.2, 'grass', 0.02)
    box(0, 2.1, -0.26, 12, 0.5, 0.2, 'sand', 0.02)
    box(0, 3.2, -0.3, 12, 2.1, 0.2, 'glass*0.9', 0.01)
    for i in range(70):  # little waves
        x, y = random.uniform(-4, 4), random.uniform(2.5, 4.1)
        box(x, y, -0.1, random.uniform(0.08, 0.3), 0.03, 0.004, 'sky*0.95', 0.001)
    for x in np.arange(-4, 4.1, 0.31):
        box(x, 2.34 + 0.03 * math.sin(x * 5), -0.1, 0.33, 0.035, 0.006, 'foam', 0.002)
    for x, r in ((-2.95, 0.24), (-2.66, 0.19), (-3.24, 0.21), (-2.43, 0.11), (-3.5, 0.14)):
        rock(x, 2.75, -0.12, r, 'stone', 0.6)
    with place(-2.95, 2.7, 0.02, turn=-0.5, size=0.172):
        sea.lighthouse()
    islands((2.0, 1.2, 0.09), (2.9, 1.5, 0.17), (3.6, 1.0, 0.11))
    sails((0.1, 0.16), (1.4, 0.11))
    for x in np.arange(-3.4, 3.6, 0.68):  # the road's posts
        with place(x, 0.74, 0):
            box(0, 0, 0, 0.065, 0.065, 0.24, 'white', 0.015)
            box(0, 0, 0.15, 0.07, 0.07, 0.05, 'red', 0.01)
    for i in range(150):
        y = random.choice((random.uniform(0.72, 1.9), random.uniform(-2.2, -1.05)))
        tuft(random.uniform(-3.9, 3.9), y, random.uniform(0.5, 0.95), random.choice(('young', 'grass', 'lime')), 8)
    for i in range(26):
        flower(
            random.uniform(-3.7, 3.7),
            random.choice((random.uniform(0.95, 1.7), -1.12)),
            0,
            0.12,
            random.choice(('white', 'yellow', 'pink', 'apple')),
            size=0.035,
        )
    for x, y, size in ((3.35, 1.35, 0.30), (2.95, 1.6, 0.22), (-1.75, 1.7, 0.2), (0.62, 1.75, 0.17)):
        bush(x, y, size, random.choice(('leaf', 'young')), flowers=None)


def islands(*them, y=4.2):
    """Distant islands, each (x, width, height)."""
    for x, wide, high in them:
        kit.ball(x, y, -0.12, wide / 2, 'mint*0.6', high / wide * 2, 28)


def sails(*them):
    """Ships in front of the islands, each (x, size)."""
    for x, size in them:
        with place(x, 3.7, -0.08, size=size):
            box(0, 0, 0, 1.1, 0.3, 0.22, 'wood*1.4', 0.05)
            kit.slab([(-0.08, -0.02), (0.62, -0.02), (-0.08, 0.02)], 0.001, 'white')
            for k in range(12):
                box(-0.02 + (1 - k / 12) * 0.27, 0, 0.3 + k * 0.1, (1 - k / 12) * 0.55, 0.02, 0.1, 'white', 0)


def bay():
    """Nothing but water, up to the islands."""
    box(0, 0.6, -0.3, 8, 7.3, 0.2, 'water*1.5', 0.01)
    islands((0.95, 1.3, 0.14), (-1.0, 0.9, 0.09), y=4.7)
    sails((-0.35, 0.12))


def ripples(page, horizon, count=70):
    """Bright strokes on the water, longer and further apart towards the viewer."""
    w, h = page.size
    sheet = Image.new('RGBA', (w * 4, h * 4), '#e6f8ff00')
    pen = ImageDraw.Draw(sheet)
    for _ in range(count):
        near = random.random()
        x, y, half = random.uniform(0, w), horizon + (h - horizon) * near**1.4, random.uniform(3, 9) * (0.6 + 1.6 * near)
        thick = 0.5 + 1.1 * near
        pen.ellipse([4 * v for v in (x - half, y - thick, x + half, y + thick)], fill=(230, 248, 255, random.randint(70, 190)))
    page.alpha_composite(sheet.resize((w, h), Image.LANCZOS))


def skipper():
    """The delivery boat on its way to the right, its captain in front of the cabin."""
    with place(0, 0, 0, turn=-0.42, size=0.66):
        vehicles.delivery(False)
        person('nicolas', 0.3, -0.05, 0.16, 0.55, 1.15, wave=True)


if not wanted or 'truck' in wanted:
    photo = shaded(shoot(driving(vehicles.truck)))
    keep(photo.crop(photo.getbbox()), 'lighthouse/truck')
if not wanted or 'trailer' in wanted:
    photos = [shaded(shoot(driving(loaded(crates)))) for crates in range(4)]
    frame = photos[3].getbbox()
    for crates, photo in enumerate(photos):
        keep(photo.crop(frame), f'lighthouse/trailer_{crates}')
if not wanted or 'coast' in wanted:
    size = (1062, 290)
    view = shoot(coast, size, 0.36, 64)
    sky = dict(sky=('#58b4ee', '#e8f7fb'), sun=(0.62, 0.1, '#fff6cc'), cloud='#ffffff')
    page = heaven(*size, sky, 9, 0.5)
    page.alpha_composite(view)
    keep(draw.framed(page, '#7a4a22'), 'lighthouse/coast')
if not wanted or 'bay' in wanted:
    size = (372, 344)
    page = heaven(*size, dict(sky=('#58b4ee', '#e8f7fb'), sun=(0.3, 0.12, '#fff6cc'), cloud='#ffffff'), 5, 0.4)
    page.alpha_composite(shoot(bay, size, 0.5, 64))
    ripples(page, 126)
    p = draw.Picture(*size, 1)  # where the boat lies: foam, and its shade within
    p.fill(p.blurred(p.oval(188, 296, 158, 17), 3), '#f2fcff', 0.8)
    p.fill(p.blurred(p.oval(190, 298, 148, 12), 4), '#1c7ea6', 0.6)
    page.alpha_composite(p.image().convert('RGBA'))
    keep(draw.framed(page, '#7a4a22'), 'custom/bay')
if not wanted or 'skipper' in wanted:
    photo = shoot(skipper, (372, 330))
    keep(photo.crop(photo.getbbox()), 'custom/skipper')
