"""Renders the landscapes and decorations for windows with a seasonal look.

    blender -b -noaudio -t 2 -P tools/art/festive.py -- [--quick] FOLDER [NAME or PATTERN ...]

seasons.py then makes the windows' pictures from the files in FOLDER.
"""

import fnmatch, math, os, random, sys

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
sys.dont_write_bytecode = True
import importlib
import bpy
import numpy as np
from mathutils import Vector
from PIL import Image, ImageDraw, ImageFilter
import camera, kit
from themes import SEASONS

for theme in sorted(os.listdir(os.path.join(here, 'models'))):
    if theme.endswith('.py'):
        importlib.import_module('models.' + theme[:-3])
from garlands import GLOWS, PICTURES, ROOMS
from landscapes import *

kit.FINISHES['glow'] = (0.8, 0.2, 0.9)  # lamps shine more than on the map
SIZE = 100  # pixels a unit


def snowed(low=0.35, high=0.62, colour=(0.93, 0.96, 1.0)):
    """Lays snow on everything that looks upwards; to be called after kit.assemble()."""
    for material in bpy.data.materials:
        if material.name in ('snow', 'flame', 'lamp', 'pane', 'night') or not material.use_nodes:
            continue
        nodes, links = material.node_tree.nodes, material.node_tree.links
        surface = nodes.get('Principled BSDF')
        if not surface or not surface.inputs['Base Color'].links:
            continue
        before = surface.inputs['Base Color'].links[0].from_socket
        shape, parts_, ramp, mix = (
            nodes.new('ShaderNode' + kind) for kind in ('NewGeometry', 'SeparateXYZ', 'MapRange', 'MixRGB')
        )
        ramp.inputs['From Min'].default_value = low
        ramp.inputs['From Max'].default_value = high
        mix.inputs['Color2'].default_value = (*colour, 1)
        links.new(shape.outputs['Normal'], parts_.inputs[0])
        links.new(parts_.outputs['Z'], ramp.inputs['Value'])
        links.new(ramp.outputs['Result'], mix.inputs['Fac'])
        links.new(before, mix.inputs['Color1'])
        links.new(mix.outputs[0], surface.inputs['Base Color'])


def light(scene, towards, sun, sky, fill, colour=(1, 0.90, 0.74)):
    for thing in scene.objects:
        if thing.type != 'LIGHT':
            continue
        if thing.name == 'sun':
            thing.rotation_euler = Vector(towards).to_track_quat('-Z', 'Y').to_euler()
            thing.data.energy = sun
            thing.data.color = colour
        elif thing.name == 'fill':
            thing.data.energy = fill
    scene.world.node_tree.nodes['Background'].inputs[1].default_value = sky


# ---- landscapes -----------------------------------------------------------------------------------


def lamp_of(scene, at, colour, watts):
    lamp_ = bpy.data.lights.new('lamp', 'POINT')
    lamp_.energy, lamp_.color, lamp_.shadow_soft_size = watts, colour, 0.5
    thing = bpy.data.objects.new('lamp', lamp_)
    thing.location = at
    scene.collection.objects.link(thing)


def photographed(scene, size, samples, theme, at, look):
    lens = bpy.data.cameras.new('eye')
    lens.lens = 40
    eye = bpy.data.objects.new('eye', lens)
    scene.collection.objects.link(eye)
    scene.camera = eye
    eye.location = at
    eye.rotation_euler = (Vector(look) - eye.location).to_track_quat('-Z', 'Y').to_euler()
    light(
        scene,
        theme.get('rays', (0.75, 0.45, -0.55)),
        theme.get('power', 2.6),
        theme.get('skylight', 0.62),
        0.3,
        theme.get('sunlight', (1, 0.84, 0.60)),
    )
    shot = camera._render(scene, size, samples)
    page = Image.new('RGBA', size, tuple(int(c * 255) for c in theme['haze']))
    page.alpha_composite(shot)
    # no bright seams at the sky
    graded = camera._grade(page)
    graded.putalpha(shot.getchannel('A'))
    return graded


def landscape(name, theme, quick, sea=True):
    """Renders a landscape at a small size, because it is behind cards. seasons.py enlarges it and paints the sky."""
    scene, plane = camera._stage()
    plane.hide_render = True
    random.seed(name)
    sea = sea and 'shore' in theme
    if 'room' in theme:
        LAND[0] = lambda x, y: 0 * x
        ROOMS[theme['room']]()
    else:
        LAND[0] = beach if sea else hill
        shore(theme['shore']) if sea else fields(theme['fields'])
        grove(theme['trees'], firs=theme.get('firs', 0))
    for x, y, size, lean in theme.get('palms', ()) if sea else ():
        palm(x, y, size, lean)
    if 'peak' in theme:
        peak(*theme['peak'])
    for thing in theme['standing'] if sea or 'valley' not in theme else theme['valley']:
        standing(*thing)
    kit.assemble()
    for lamp_ in theme.get('lamps', ()):
        lamp_of(scene, *lamp_)
    if theme.get('snow'):
        snowed()
    mist(scene, theme['haze'])
    samples = 8 if quick else 20
    if 'lamps' in theme:  # pictures lit by lamps are grainier than those lit by the sun
        samples *= 8
        scene.cycles.adaptive_threshold = 0.008
    return photographed(scene, (826, 418), samples, theme, (0, -7, 3.3), (0, 12, 2.0))


def house(name, theme, quick):
    """Renders the greenhouse from inside, with transparent panes."""
    scene, plane = camera._stage()
    plane.hide_render = True
    random.seed('house')
    glasshouse(theme)
    kit.assemble()
    return photographed(scene, (1220, 640), 8 if quick else 36, theme | dict(power=2.1, skylight=0.72), (0, -7, 2.4), (0, 8, 1.5))


def mist(scene, colour):
    """Gives distant things the colour of the sky."""
    scene.view_layers[0].use_pass_mist = True
    scene.world.mist_settings.start = 15
    scene.world.mist_settings.depth = 62
    scene.world.mist_settings.falloff = 'LINEAR'
    scene.use_nodes = True
    nodes, links = scene.node_tree.nodes, scene.node_tree.links
    nodes.clear()
    shot, mix, keep, out = (nodes.new('CompositorNode' + kind) for kind in ('RLayers', 'MixRGB', 'SetAlpha', 'Composite'))
    mix.inputs[2].default_value = (*[c**2.2 for c in colour], 1)
    links.new(shot.outputs['Mist'], mix.inputs[0])
    links.new(shot.outputs['Image'], mix.inputs[1])
    links.new(mix.outputs[0], keep.inputs['Image'])
    links.new(shot.outputs['Alpha'], keep.inputs['Alpha'])
    links.new(keep.outputs[0], out.inputs[0])


# ---- photographs ------------------------------------------------------------------------------------


def photograph(name, quick):
    """Renders a picture from the front and a little from above, at twice its size."""
    spec = PICTURES[name]
    x0, z0, x1, z1 = spec['box']
    scene, plane = camera._stage()
    plane.hide_render = True
    random.seed(name)
    GLOWS.clear()
    scene.cycles.filter_width = 1.5
    spec['build']()
    kit.assemble()
    wide, tall = x1 - x0, z1 - z0
    lens = bpy.data.cameras.new('eye')
    lens.type = 'ORTHO'
    lens.ortho_scale = max(wide, tall)
    eye = bpy.data.objects.new('eye', lens)
    scene.collection.objects.link(eye)
    scene.camera = eye
    up = math.radians(spec['lift'])
    look = Vector(((x0 + x1) / 2, 0, 0)) + Vector((0, math.sin(up), math.cos(up))) * (z0 + z1) / 2
    eye.location = look + Vector((0, -math.cos(up), math.sin(up))) * 40
    eye.rotation_euler = (math.pi / 2 - up, 0, 0)
    light(scene, (0.50, 0.62, -0.78), 2.75, 0.58, 0.42)
    if spec.get('snow'):
        snowed(*spec['snow'])
    shot = camera._grade(camera._render(scene, (round(wide * SIZE * 2), round(tall * SIZE * 2)), 8 if quick else 16))
    # shrink without dark edges
    data = np.asarray(shot, np.float32) / 255
    data = np.dstack([data[..., :3] * data[..., 3:], data[..., 3]])
    h, w = data.shape[0] // 2, data.shape[1] // 2
    data = data[: h * 2, : w * 2].reshape(h, 2, w, 2, 4).mean((1, 3))
    alpha = data[..., 3:]
    if max(edge.max() for edge in (alpha[0], alpha[-1], alpha[:, 0], alpha[:, -1])) > 0.5:
        print(name, 'is cut off at the edge of its picture')
    thing = Image.fromarray(
        (np.clip(np.dstack([data[..., :3] / np.maximum(alpha, 1e-3), alpha]), 0, 1) * 255 + 0.5).astype(np.uint8), 'RGBA'
    )
    # it lies on the frame
    shade = Image.new('L', thing.size)
    shade.paste(thing.getchannel('A').point(lambda v: int(v * 0.5)), (3, 6))
    page = Image.new('RGBA', thing.size, (38, 18, 8, 0))
    page.putalpha(shade.filter(ImageFilter.GaussianBlur(5)))
    if 'rests' in spec:  # its shade on the earth
        x, z, rx, rz = spec['rests']
        below = Image.new('L', thing.size)
        draw = ImageDraw.Draw(below)
        draw.ellipse([(x - rx - x0) * SIZE, (z1 - z - rz) * SIZE, (x + rx - x0) * SIZE, (z1 - z + rz) * SIZE], fill=190)
        dark = Image.new('RGBA', thing.size, (30, 14, 6, 0))
        dark.putalpha(below.filter(ImageFilter.GaussianBlur(9)))
        page.alpha_composite(dark)
    page.alpha_composite(thing)
    ys, xs = np.mgrid[0:h, 0:w].astype(np.float32)
    for colour in {colour for *_, colour in GLOWS}:
        halo = np.zeros((h, w), np.float32)
        for (x, y, z), size, _ in [some for some in GLOWS if some[2] == colour]:
            px, py = (x - x0) * SIZE, (z1 - z * math.cos(up) - y * math.sin(up)) * SIZE
            halo = 1 - (1 - halo) * (1 - 0.75 * np.exp(-((xs - px) ** 2 + (ys - py) ** 2) / (size * SIZE * 0.55) ** 2))
        shine = Image.new('RGBA', thing.size, (*[int(255 * c ** (1 / 2.2)) for c in colour], 0))
        shine.putalpha(Image.fromarray((halo * 190).astype(np.uint8)))
        page.alpha_composite(shine)
    return page


arguments = sys.argv[sys.argv.index('--') + 1 :]
quick = '--quick' in arguments
folder, *wanted = [a for a in arguments if a != '--quick']
os.makedirs(folder, exist_ok=True)
VIEWS = {'land': landscape, 'valley': lambda *a: landscape(*a, sea=False), 'house': house}
NEEDS = {'land': 'design', 'valley': 'valley', 'house': 'look'}  # only records with this field have the view
views = [f'{season}_{view}' for season, theme in SEASONS.items() for view in VIEWS if NEEDS[view] in theme]
for name in [*PICTURES, *views]:
    if not any(fnmatch.fnmatch(name, pattern) for pattern in wanted or ['*']):
        continue
    season, view = name.split('_', 1)
    image = VIEWS[view](name, SEASONS[season], quick) if view in VIEWS else photograph(name, quick)
    image.save(os.path.join(folder, name + '.png'))
    print('picture', name, flush=True)
