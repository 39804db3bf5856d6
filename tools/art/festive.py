"""Photographs for windows with a season: landscapes behind the cards, and what hangs on or leans at the frame.

    blender -b -noaudio -t 2 -P tools/art/festive.py -- [--quick] FOLDER [NAME or PATTERN ...]

seasons.py makes the windows' pictures of what then lies in FOLDER.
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
from parts import *
from themes import SEASONS

for theme in sorted(os.listdir(os.path.join(here, 'models'))):
    if theme.endswith('.py'):
        importlib.import_module('models.' + theme[:-3])
from garlands import GLOWS, PICTURES, ROOMS, frond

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


def hill(x, y):
    near, far = np.clip(y / 16, 0.1, 1.4), np.clip(y / 30, 0, 1)
    ridge = 2.6 * np.clip((y - 34) / 22, 0, 1) * (1 + 0.6 * np.sin(x * 0.13 + 2))
    return 0.035 * y + 0.5 * np.sin(x * 0.16 + 1.2 + y * 0.05) * near + 0.9 * np.sin(y * 0.21 + x * 0.07) * far + ridge


LAND = [hill]  # the ground of the picture that is being built


def height(x, y):
    return float(LAND[0](np.array(x, float), np.array(y, float)))


def fields(colours, seed=2):
    """Hills covered with fields; the far ones are larger."""
    dice = np.random.default_rng(seed)
    ys, xs = np.meshgrid(np.linspace(0, 1, 260) ** 1.7 * 66 - 5, np.linspace(-1, 1, 300), indexing='ij')
    xs = xs * (9 + np.clip(ys, 0, 99) * 0.62)
    points = np.stack([xs, ys, hill(xs, ys)], -1).reshape(-1, 3)
    n = 70
    seeds = np.column_stack([dice.uniform(-40, 40, n), dice.uniform(-4, 62, n)])
    kind = dice.integers(0, len(colours), n)
    slant = dice.uniform(0, 3.1, n)
    wobble = np.column_stack([points[:, 0] + 0.8 * np.sin(points[:, 1] * 0.5), points[:, 1] * 1.25])
    away = np.linalg.norm(wobble[:, None] - seeds[None], axis=2)
    order = np.argsort(away, 1)[:, :2]
    nearest = order[:, 0]
    gap = np.take_along_axis(away, order, 1)
    edge = np.clip((gap[:, 1] - gap[:, 0]) / 0.5, 0, 1)
    s = slant[nearest]
    rows = np.sin((points[:, 0] * np.cos(s) + points[:, 1] * np.sin(s)) * 5.5)
    tint = np.array(colours, float)[kind[nearest]] * (1 + 0.07 * rows * edge)[:, None] * (0.86 + 0.14 * edge)[:, None]
    faces = kit.grid_faces(*xs.shape)
    normals = kit._soft_normals(points, faces)
    normals[normals[:, 2] < 0] *= -1
    kit.add(points, normals, [faces], 'ground', tint, False)


def beach(x, y):
    sand = np.maximum(0.9 - 0.06 * (y + 5) - 0.10 * np.clip(y - 9, 0, 5) + 0.06 * np.sin(x * 0.8 + y * 0.5), -0.6)
    capes = 3.4 * np.exp(-(((np.abs(x) - 19) / 7.5) ** 2) - ((y - 36) / 6) ** 2)
    return sand + capes + 1.7 * np.exp(-(((x - 4) / 7) ** 2) - ((y - 60) / 5) ** 2)


def shore(colours):
    """Sand that runs into the sea, and headlands far away."""
    sand, wet, near, far, green = (np.array(c, float) for c in colours)
    ys, xs = np.meshgrid(np.linspace(0, 1, 240) ** 1.6 * 72 - 5, np.linspace(-1, 1, 260), indexing='ij')
    xs = xs * (9 + np.clip(ys, 0, 99) * 0.62)
    points = np.stack([xs, ys, beach(xs, ys)], -1).reshape(-1, 3)
    faces = kit.grid_faces(*xs.shape)
    normals = kit._soft_normals(points, faces)
    normals[normals[:, 2] < 0] *= -1
    damp = np.clip(0.16 - points[:, 2:], 0, 0.12) / 0.12
    tint = sand * (1 - damp) + wet * damp
    hills = np.clip(points[:, 1:2] - 20, 0, 1) * np.clip((points[:, 2:] - 0.3) * 2, 0, 1)
    tint = tint * (1 - hills) + green * hills
    kit.add(points, normals, [faces], 'ground', tint, False)
    depth = np.clip(-beach(xs, ys) / 0.6, 0, 1).reshape(-1, 1)
    t = np.clip((points[:, 1:2] - 10) / 34, 0, 1)
    tint = (near * (1 - t) + far * t) * (1 + 0.05 * np.sin(points[:, 1:2] * 5 + np.sin(points[:, :1] * 1.3) * 1.5))
    foam = np.clip(1 - np.abs(depth - 0.03) / 0.05, 0, 1) + 0.5 * np.clip(
        1 - np.abs(depth - 0.22 - 0.05 * np.sin(points[:, :1] * 1.1)) / 0.04, 0, 1
    ) * (points[:, 1:2] < 20)
    tint = tint * (1 - np.clip(foam, 0, 1)) + np.clip(foam, 0, 1) * 1.0
    water = points.copy()
    water[:, 2] = 0.015 * np.sin(points[:, 1] * 4)
    kit.add(water, np.tile((0, 0, 1.0), (len(water), 1)), [faces], 'ground', tint, False)


def grove(colours, n=90, seed=5, firs=0.0):
    """Trees along the fields, thick at both sides, few in the middle."""
    dice = random.Random(seed)
    for i in range(n):
        y = 5 + 44 * dice.random() ** 0.9
        wide = 3 + y * 0.5
        x = dice.choice((-1, 1)) * wide * dice.random() ** 0.5 * 1.15
        if y < 12 and abs(x) < 4.6:
            continue
        size = dice.uniform(0.8, 1.35)
        colour = dice.choice(colours)
        fine = 0.13 if y < 16 else 0.22
        if height(x, y) < 0.2:
            continue
        with place(x, y, height(x, y) - 0.05, dice.uniform(0, 6), size=size):
            if dice.random() < firs:
                camera.MODELS[dice.choice(('small_tree_2.1', 'small_tree_2.2'))]['build']()
            else:
                post(0, 0, 0, 0.07, 0.9, 'wood')
                foliage(
                    [
                        (0, 0, 1.2, 0.5),
                        (0.34, -0.1, 1.0, 0.36),
                        (-0.34, 0.06, 1.02, 0.36),
                        (0, -0.3, 1.0, 0.34),
                        (0.04, 0, 1.6, 0.34),
                    ],
                    colour,
                    fine,
                    0.9,
                )


def palm(x, y, size=1.0, lean=0.5):
    with place(x, y, height(x, y) - 0.05, size=size):
        top = np.array((lean, 0, 3.0))
        tube(smooth([(0, 0, 0), (lean * 0.25, 0, 1.1), (lean * 0.6, 0, 2.1), top], 6), np.linspace(0.17, 0.09, 19), 'wood*1.5', 9)
        for i in range(9):
            a = i * 2 * math.pi / 9 + 0.2
            out = np.array((math.cos(a), math.sin(a) * 0.6, 0))
            frond([top, top + out * 0.8 + (0, 0, 0.5), top + out * 1.6 + (0, 0, 0.05 - 0.5 * (i % 2))], 0.62, 16)
        for i in range(3):
            ball(top[0] + 0.12 * math.cos(i * 2), -0.14, 2.9 + 0.05 * math.sin(i * 2), 0.1, 'wood', sides=10)


def peak(x, y, wide, high):
    """A mountain behind the hills, with snow on it."""
    t, around = np.linspace(0, 1, 70)[:, None], np.linspace(0, 2 * math.pi, 181)[None, :-1]
    ridges = 0.5 * np.sin(around * 7 + 1) + 0.3 * np.sin(around * 17) + 0.2 * np.sin(around * 29 + t * 5)
    reach = wide * (t + 0.07) * (1 + 0.03 * ridges * t)
    up = high * ((1 - t) ** 1.9 + 0.012 * ridges * np.sin(t * math.pi))
    points = np.stack([x + reach * np.cos(around), y + reach * np.sin(around), up], -1).reshape(-1, 3)
    snow = np.clip((0.26 + 0.07 * ridges - t) * 30, 0, 1)[..., None]
    tint = (np.array((0.93, 0.96, 1.0)) * snow + np.array((0.03, 0.07, 0.26)) * (1 - snow)).reshape(-1, 3)
    faces = kit.grid_faces(*t.shape[:1], around.shape[1], True)
    normals = kit._soft_normals(points, faces)
    normals[normals[:, 2] < 0] *= -1
    kit.add(points, normals, [faces], 'ground', tint, False)


def lamp_of(scene, at, colour, watts):
    lamp_ = bpy.data.lights.new('lamp', 'POINT')
    lamp_.energy, lamp_.color, lamp_.shadow_soft_size = watts, colour, 0.5
    thing = bpy.data.objects.new('lamp', lamp_)
    thing.location = at
    scene.collection.objects.link(thing)


def standing(name, x, y, size=1.0, turn=-math.pi / 4):
    """A building or decoration of the map, seen from the front."""
    with place(x, y, height(x, y) - 0.04, turn, size=size):
        camera.MODELS[name]['build']()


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
    """Small, as it lies behind cards; seasons.py enlarges it and paints the sky."""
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
    samples = (8 if quick else 20) * (4 if 'lamps' in theme else 1)
    return photographed(scene, (826, 418), samples, theme, (0, -7, 3.3), (0, 12, 2.0))


def house(name, theme, quick):
    """The greenhouse from inside; what is behind its panes stays empty."""
    scene, plane = camera._stage()
    plane.hide_render = True
    random.seed('house')
    glasshouse(theme)
    kit.assemble()
    return photographed(scene, (1220, 640), 8 if quick else 36, theme | dict(power=2.1, skylight=0.72), (0, -7, 2.4), (0, 8, 1.5))


def glasshouse(theme):
    """The greenhouse from inside: a white frame with glass, a bed for the giant, pots along the walls."""
    floor = 0.5
    back_ = 4.6
    box(0, 0, floor - 0.12, 14, 9.4, 0.1, 'soil', 0.01)
    for j in range(11):  # flagstones
        for i in range(-7, 8):
            box(
                i * 0.92 + 0.46 * (j % 2),
                4.2 - j * 0.62,
                floor - 0.05,
                0.88,
                0.58,
                0.06,
                'pale stone*0.95',
                0.03,
                tint=random.uniform(0.88, 1.08),
            )
    masonry(0, back_, floor, 12, 0.24, 0.52, 'brick', 0.13, 0.3)
    box(0, back_ - 0.04, floor + 0.52, 12, 0.36, 0.08, 'white', 0.02)
    for i in range(-5, 6):
        x = i * 1.12
        box(x, back_, floor + 0.55, 0.085, 0.085, 2.9, 'white', 0.015)
        tube([(x, back_, floor + 3.4), (x * 1.0, -3, floor + 5.6)], 0.05, 'white', 8)
    for z in (1.75, 3.42):
        box(0, back_, floor + z, 12, 0.07, 0.07 + 0.05 * (z > 3), 'white', 0.015)
    for t in (0.25, 0.5):
        tube([(-6.5, back_ - 7.6 * t, floor + 3.4 + 2.2 * t), (6.5, back_ - 7.6 * t, floor + 3.4 + 2.2 * t)], 0.04, 'white', 8)
    # The bed.
    with place(0, 1.9, floor):
        for y in (-1.25, 1.1):
            for k in range(2):
                box(0, y, k * 0.17, 4.9, 0.1, 0.16, 'wood*1.5', 0.02, tint=(1.05, 0.92)[k])
            for x in (-2.42, -0.8, 0.8, 2.42):
                box(x, y - 0.07, 0, 0.14, 0.08, 0.4, 'wood*1.25', 0.02)
        for x in (-2.42, 2.42):
            box(x, -0.07, 0, 0.1, 2.4, 0.33, 'wood*1.4', 0.02)
        box(0, -0.07, 0, 4.7, 2.3, 0.24, 'soil', 0.04)
        for i in range(140):
            ball(
                random.uniform(-2.25, 2.25),
                random.uniform(-1.1, 1),
                0.23,
                random.uniform(0.04, 0.1),
                'soil*%.2f' % random.uniform(0.8, 1.4),
                0.7,
                8,
            )
        for i in range(7):
            for side in (-1, 1):
                tuft(side * (1.55 + 0.12 * (i % 5)), -0.9 + i * 0.25, 0.9, 'young', 9)
    # Shelves with pots.
    for side in (-1, 1):
        box(side * 4.0, back_ - 0.42, floor + 0.62, 2.6, 0.6, 0.07, 'plank', 0.015)
        for x in (-1.1, 1.1):
            box(side * 4.0 + x, back_ - 0.42, floor, 0.09, 0.5, 0.62, 'wood', 0.015)
        for i, colour in enumerate(theme.get('pots', ('young', 'amber', 'leaf', 'gilt'))):
            x = side * 4.0 - 0.95 + i * 0.63
            post(x, back_ - 0.45, floor + 0.69, 0.13, 0.24, 'tile', 0.18)
            foliage([(x, back_ - 0.45, floor + 1.08, 0.2), (x + 0.05, back_ - 0.5, floor + 1.25, 0.13)], colour, 0.09)


def mist(scene, colour):
    """What is far takes the colour of the sky."""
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
    """From the front, a little from above; rendered at twice the size."""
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
