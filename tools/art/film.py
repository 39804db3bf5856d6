"""Story frames: the characters among the models of the map, with light for a time of day, haze that grows with the distance,
and a painted sky.
"""

import math, os, random, shutil, subprocess
import bpy
import numpy as np
from bpy_extras.object_utils import world_to_camera_view
from mathutils import Vector
from PIL import Image
from scipy import ndimage
import camera, kit, studio
from cast import Actor

SIZE = 1280, 720
TALL = 0.2  # the scale of people next to the map's houses


# ---- building --------------------------------------------------------------------------------------


def made(build, *about):
    """Returns the objects that a function builds, without adding them to the scene."""
    kept, kit._gathered = kit._gathered, {}
    kit._frames.append(np.eye(4))
    dice = random.getstate()
    try:
        build(*about)
        return kit._gathered
    finally:
        kit._frames.pop()
        kit._gathered = kept
        random.setstate(dice)


def again(shapes, *places):
    """Places the result of `made` at each place (x, y, z, turn, tilt, pitch, size)."""
    for at in places:
        with kit.place(*at):
            frame = kit._frames[-1]
        size = np.cbrt(np.linalg.det(frame[:3, :3]))
        for colour, some in shapes.items():
            kit._gathered.setdefault(colour, []).extend(
                (points @ frame[:3, :3].T + frame[:3, 3], normals @ frame[:3, :3].T / size, *rest)
                for points, normals, *rest in some
            )


def act(name, eyes, mouth):
    actor = Actor(name)
    actor.dress()
    actor.face(eyes, mouth)


def enter(name, x, y, z=0.0, turn=0.0, eyes='neutral', mouth='neutral', size=TALL):
    """Places a person from the cast; with turn 0, they look towards -y."""
    again(made(act, name, eyes, mouth), (x, y, z, turn, 0, 0, size))


def shine(x, y, z, power, colour=(1, 0.72, 0.36), size=0.2):
    """A light source that is itself invisible."""
    light = bpy.data.lights.new('lamp', 'POINT')
    light.energy, light.color, light.shadow_soft_size = power, colour, size
    lamp = bpy.data.objects.new('lamp', light)
    lamp.location = x, y, z
    bpy.context.scene.collection.objects.link(lamp)


# ---- sky ---------------------------------------------------------------------------------------------


def rgb(colour):
    return np.array([int(colour[i : i + 2], 16) for i in (1, 3, 5)], np.float32) / 255


def drift(size, cells, flat, seed):
    """Soft random shapes from 0 to 1, `flat` times wider than high."""
    w, h = size
    dice = np.random.default_rng(seed)
    total, weight = np.zeros((h, w), np.float32), 0
    for octave in range(5):
        n = cells * 2**octave
        grid = dice.random((max(3, round(n * flat * h / w) + 3), n + 3)).astype(np.float32)
        total += np.asarray(Image.fromarray(grid).resize((w, h), Image.BICUBIC)) * 0.5**octave
        weight += 0.5**octave
    total /= weight
    low, high = np.percentile(total, (1, 99))
    return np.clip((total - low) / (high - low), 0, 1)


def heaven(look, size, horizon, sun):
    """The sky from its zenith to the horizon, the sun's glow, and clouds that it lights from below or above."""
    w, h = size
    ys, xs = np.mgrid[0:h, 0:w].astype(np.float32)
    t = np.clip(ys / (horizon * h), 0, 1)[..., None]
    stops = [rgb(c) for c in look['sky']]
    at = t * (len(stops) - 1)
    sky = np.zeros((h, w, 3), np.float32)
    for i, stop in enumerate(stops):
        sky += stop * np.clip(1 - np.abs(at - i), 0, 1)
    glow = np.zeros((h, w, 1), np.float32)
    if sun:
        far = np.hypot(xs - sun[0] * w, ys - sun[1] * h)[..., None] / w
        glow = 0.55 * np.exp(-((far / 0.30) ** 1.2)) + 0.6 * np.exp(-((far / 0.075) ** 2))
    kind, share, lit, shade = look['clouds']
    body = drift(size, *dict(cover=(3, 3), streaks=(2, 7), heaps=(5, 2.4))[kind], look.get('seed', 5))[..., None]
    if kind == 'cover':
        sky = sky + (rgb(lit) - sky) * body * share
    else:
        edge = 1 - share * np.clip(np.sin(t * 2.9 + 0.1), 0, 1) ** 0.6
        cloud = np.clip((body - edge) / 0.22, 0, 1)
        cloud = cloud * cloud * (3 - 2 * cloud)
        dy, dx = np.gradient(ndimage.gaussian_filter(body[..., 0], w / 160))
        light = np.clip(0.55 + (dy[..., None] * (1 if kind == 'heaps' else -1)) * w * 0.13 + glow * 0.6, 0, 1)
        sky = sky + (rgb(shade) * (1 - light) + rgb(lit) * light - sky) * cloud * 0.9
    if sun:
        sky = sky + (rgb(look['glow']) - sky) * np.clip(glow, 0, 1)
    return sky


# ---- the photograph ------------------------------------------------------------------------------------


def lights(look):
    """A sun, a softer one from elsewhere, and the colours of ground, horizon and zenith."""
    stage, plane = camera._stage()
    plane.hide_render = True
    stage.cycles.max_bounces = 3
    stage.cycles.caustics_reflective = stage.cycles.caustics_refractive = False
    stage.cycles.sample_clamp_direct = 6
    for lamp in [o for o in stage.objects if o.type == 'LIGHT']:
        bpy.data.objects.remove(lamp)
    nodes, links = stage.world.node_tree.nodes, stage.world.node_tree.links
    place, split, ramp, span = (nodes.new('ShaderNode' + kind) for kind in ('TexCoord', 'SeparateXYZ', 'ValToRGB', 'MapRange'))
    span.inputs['From Min'].default_value = -1
    stops = ramp.color_ramp.elements
    below, middle, above, strength = look['air']
    stops[0].color, stops[1].color = (*below, 1), (*above, 1)
    stops.new(0.5).color = (*middle, 1)
    links.new(place.outputs['Generated'], split.inputs[0])
    links.new(split.outputs['Z'], span.inputs['Value'])
    links.new(span.outputs[0], ramp.inputs['Fac'])
    links.new(ramp.outputs['Color'], nodes['Background'].inputs[0])
    nodes['Background'].inputs[1].default_value = strength
    for i, (power, colour, towards, soft) in enumerate(look['suns']):
        camera._sun(f'sun {i}', power, colour, towards, soft)
    stage.view_layers[0].use_pass_mist = True
    mist = stage.world.mist_settings
    mist.falloff = 'LINEAR'
    mist.start, mist.depth = look['haze'][:2]
    return stage


def aim(stage, look):
    """The camera stands level, so that walls stay upright; the picture is shifted instead."""
    lens = bpy.data.cameras.new('eye')
    lens.lens = look['lens']
    lens.clip_end = 1000
    lens.shift_x, lens.shift_y = look['shift']
    eye = bpy.data.objects.new('eye', lens)
    stage.collection.objects.link(eye)
    stage.camera = eye
    eye.location = look['eye']
    eye.rotation_euler = Vector((*look['way'], 0)).to_track_quat('-Z', 'Y').to_euler()
    bpy.context.view_layer.update()


def spot(stage, way):
    """Returns where something infinitely far away appears in the picture, from 0 to 1, or None if it is behind the camera."""
    x, y, z = world_to_camera_view(stage, stage.camera, stage.camera.location + Vector(way) * 1e4)
    return (x, 1 - y) if z > 0 else None


def soft(layer, size):
    return ndimage.gaussian_filter(layer, (size, size, 0)[: layer.ndim], mode='nearest')


def rays(light, sun, steps=7):
    """Returns the rays of sunlight between the objects in front of the sun."""
    h, w = light.shape
    x, y = sun[0] * w, sun[1] * h
    for i in range(steps):
        k = 1 - 0.008 * 1.75**i
        near = Image.fromarray(light).transform((w, h), Image.AFFINE, (k, 0, x * (1 - k), 0, k, y * (1 - k)), Image.BILINEAR)
        light = (light + np.asarray(near)) / 2
    return light


def near(size, spot, reach):
    """Returns a mask: 1 at a spot of the picture, and less around it. `reach` is a share of the picture's width."""
    w, h = size
    ys, xs = np.mgrid[0:h, 0:w].astype(np.float32)
    return np.exp(-((xs - spot[0] * w) ** 2 + (ys - spot[1] * h) ** 2) / (reach * w) ** 2)[..., None]


def photograph(name, look, build, folder, quick=False, full=False):
    """Renders and saves a picture. `full` keeps all colours: the sky shows no grain, but the file is three times as large."""
    random.seed(name)
    stage = lights(look)
    aim(stage, look)
    build()
    kit.assemble()
    for thing in stage.objects:
        thing.visible_shadow = thing.name != 'shade'  # a lamp shines through it
    studio.finish(look['suns'][0][2], look.get('skin', 0.6))
    size = w, h = tuple(round(n * (0.5 if quick else 1)) for n in look.get('size', SIZE))
    picture, paints, ways, far = studio.expose(stage, size, 8 if quick else look.get('samples', 24), ('Mist',))
    picture = studio.calm(picture, paints, ways)
    sun = look.get('sun') and spot(stage, look['sun'])
    horizon = spot(stage, (*look['way'], 0))[1]

    share, air, warm = look['haze'][2:]  # air between near and far, warmer towards the sun
    close = near(picture.shape[1::-1], sun, 0.39) if sun else 0
    air = (rgb(air) * (1 - close) + rgb(warm) * close) ** 2.2
    picture[..., :3] += (air * picture[..., 3:] - picture[..., :3]) * np.clip(far[..., :1], 0, 1) ** 0.8 * share
    shot = np.asarray(studio.develop(picture)).astype(np.float32) / 255
    cover = shot[..., 3:]
    page = np.clip(heaven(look, size, horizon, sun) * (1 - cover) + shot[..., :3] * cover, 0, 1)

    if sun:
        shafts = soft(rays((soft(1 - cover, 1) * near(size, sun, 0.22))[..., 0], sun), w / 300)[..., None]
        page = 1 - (1 - page) * (1 - rgb(look['glow']) * np.clip(shafts * 0.5, 0, 0.8))
    bright = np.clip(page.max(2, keepdims=True) - 0.80, 0, 1) * page
    page = 1 - (1 - page) * (1 - np.clip((soft(bright, w / 160) + soft(bright, w / 36)) * 0.9, 0, 0.6))
    if 'after' in look:
        page = look['after'](page)
    deep, light = (rgb(c) - 0.5 for c in look['grade'])  # the tints of shadows and of light parts
    grey = (page @ np.array([0.3, 0.59, 0.11], np.float32))[..., None]
    page = page + (deep * (1 - grey) * grey * 4 + light * grey * grey) * look.get('tone', 0.3)
    corner = np.hypot(*np.meshgrid(np.linspace(-1, 1, w), np.linspace(-1, 1, h)))[..., None]
    page = page * (1 - 0.20 * np.clip(corner - 0.65, 0, 1) ** 1.3)
    path = os.path.join(folder, name + '.png')
    os.makedirs(folder, exist_ok=True)
    Image.fromarray((np.clip(page, 0, 1) * 255 + 0.5).astype(np.uint8)).save(path, optimize=True)
    if shutil.which('pngquant') and not full:
        subprocess.run(['pngquant', '--force', '--speed', '1', '--floyd=0.5', '--output', path, '256', path])
    print('picture', name, flush=True)
