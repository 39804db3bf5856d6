"""The camera and the light for all models on the map, so that their pictures fit together on the 2:1 isometric grid.

A model becomes NAME.png, cropped to its content, and NAME.json: `front` is the pixel of its footprint's front corner, and
`outline` a simple outline of the area that can be touched, without the shadow.
"""

import fnmatch, json, math, os, random, shutil, subprocess, sys, tempfile, traceback
import bpy
import numpy as np
from mathutils import Vector
from PIL import Image, ImageFilter
import kit

TILE_PIXELS = 128  # width of one cell in the pictures
SHADOW_ROOM = 0.9  # the least space for the shadow around the footprint, in cells
SHADOW = (14, 34, 30)  # its colour
OUTLINE_POINTS = 24
HALF = math.sqrt(0.5)
UP = math.cos(math.radians(30))
MODELS = {}


def model(width, depth, height, name=None, shadow=True, pivot=None, samples=None, room=None, figure=False):
    """Declares a model that stands on width x depth cells around the origin. Two underscores in the function's name become a dot
    in the picture's name: barn__broken makes barn.broken. Moving parts are models of the same size as their building; their pivot
    (x, y, z) is saved as `at`, in pixels from the front corner, y up. For a figure that walks around, the front pixel is where it
    stands."""

    def keep(build):
        MODELS[name or build.__name__.replace('__', '.')] = dict(
            build=build,
            width=width,
            depth=depth,
            height=height,
            shadow=shadow,
            pivot=pivot,
            samples=samples,
            figure=figure,
            room=room or max(SHADOW_ROOM, 0.58 * height),
        )
        return build

    return keep


def moving(name, width, depth, height, still, room=None, shaded=False, visitor=None, **parts):
    """Declares a building with moving parts, each given as (function, pivot). It makes the pictures NAME (without these parts),
    NAME.PART (a single part) and shop/NAME (everything); the last one also defines where the building can be touched. `still` is
    a function, or the name of another building with the same picture. `shaded` gives the parts a shadow. `visitor` is the picture
    of a figure that is only there at times, and its position."""
    same(name, still) if isinstance(still, str) else model(width, depth, height, name, room=room)(still)
    joined = {name: (0, 0), **{f'{name}.{part}': (0, 0) for part in parts}}
    if visitor:
        joined[visitor[0]] = from_corner(width, depth, *visitor[1])
    MODELS['../shop/' + name] = dict(joined=joined)
    for part, (build, pivot) in parts.items():
        model(width, depth, height, f'{name}.{part}', shadow=shaded, pivot=pivot, room=room)(build)


def from_corner(width, depth, x, y):
    """Pixels to the right and up from the front corner of a footprint to a point on it. (0, 0) is the middle of the footprint."""
    x, y = x - width / 2, y + depth / 2
    return round((x + y) * TILE_PIXELS / 2, 1), round((y - x) * TILE_PIXELS / 4, 1)


def same(name, other):
    """Gives a model's picture a second name."""
    MODELS[name] = dict(copy=other)


def _sun(name, energy, colour, towards, softness):
    light = bpy.data.lights.new(name, 'SUN')
    light.energy = energy
    light.angle = softness
    light.color = colour
    sun = bpy.data.objects.new(name, light)
    sun.rotation_euler = Vector(towards).to_track_quat('-Z', 'Y').to_euler()
    bpy.context.scene.collection.objects.link(sun)
    return sun


def _stage():
    bpy.ops.wm.read_factory_settings(use_empty=True)
    scene = bpy.context.scene
    scene.render.engine = 'CYCLES'
    scene.cycles.use_denoising = False
    scene.cycles.max_bounces = 3
    scene.cycles.filter_width = 1.25
    scene.cycles.use_adaptive_sampling = True
    scene.cycles.adaptive_threshold = 0.03
    scene.cycles.adaptive_min_samples = 16
    scene.cycles.sample_clamp_indirect = 3
    scene.render.film_transparent = True
    scene.view_settings.view_transform = 'Standard'
    sky = bpy.data.worlds.new('sky')
    scene.world = sky
    sky.use_nodes = True
    sky.node_tree.nodes['Background'].inputs[0].default_value = (0.70, 0.82, 1, 1)
    sky.node_tree.nodes['Background'].inputs[1].default_value = 0.80
    _sun('sun', 3.3, (1, 0.90, 0.72), (0.50, 0.42, -0.92), 0.2)
    fill = _sun('fill', 0.75, (1, 0.88, 0.78), (-0.9, 0.35, -0.55), 0.6)
    fill.data.cycles.cast_shadow = False
    bpy.ops.mesh.primitive_plane_add(size=60)
    ground = bpy.context.object
    ground.name = 'ground'
    ground.visible_camera = False
    kit.add([(0, 0, -9)] * 3, [(0, 0, 1)] * 3, [np.array([[0, 1, 2]])], 'grass')
    ground.data.materials.append(_plain('meadow', (0.30, 0.37, 0.12)))
    return scene, ground


def _plain(name, colour):
    material = bpy.data.materials.new(name)
    material.use_nodes = True
    material.node_tree.nodes['Principled BSDF'].inputs['Base Color'].default_value = (*colour, 1)
    return material


def _render(scene, size, samples):
    scene.render.resolution_x, scene.render.resolution_y = size
    scene.cycles.samples = samples
    with tempfile.TemporaryDirectory() as folder:
        scene.render.filepath = os.path.join(folder, 'shot.png')
        bpy.ops.render.render(write_still=True)
        return Image.open(scene.render.filepath).convert('RGBA')


def photograph(name, folder, quick=False):
    spec = MODELS[name]
    if 'joined' in spec:
        return _join(name, folder, spec['joined'])
    if 'copy' in spec:
        for ending in ('.png', '.json'):
            shutil.copyfile(os.path.join(folder, spec['copy'] + ending), os.path.join(folder, name + ending))
        return
    width, depth, height, room = (spec[key] for key in ('width', 'depth', 'height', 'room'))
    scene, ground = _stage()
    random.seed(os.path.basename(name).split('.')[0])
    spec['build']()
    kit.assemble()
    span = (width + depth) * HALF + 2 * room
    tall = span / 2 + height * UP
    lens = bpy.data.cameras.new('eye')
    lens.type = 'ORTHO'
    lens.ortho_scale = max(span, tall)
    lens.sensor_fit = 'HORIZONTAL' if span >= tall else 'VERTICAL'
    eye = bpy.data.objects.new('eye', lens)
    scene.collection.objects.link(eye)
    scene.camera = eye
    eye.rotation_euler = (math.radians(60), 0, math.radians(45))
    right, up = Vector((HALF, HALF, 0)), Vector((-HALF / 2, HALF / 2, UP))  # the picture's axes
    lift = tall / 2 - span / 4
    eye.location = right.cross(up) * 60 + up * lift
    pixels = TILE_PIXELS * HALF  # a cell is sqrt(2) units wide on screen
    size = round(span * pixels), round(tall * pixels)
    spot = lambda point: (size[0] / 2 + Vector(point).dot(right) * pixels, size[1] / 2 - (Vector(point).dot(up) - lift) * pixels)

    picture = _grade(_render(scene, size, 24 if quick else spec['samples'] or 44))
    solid = np.asarray(picture)[..., 3]
    if spec['shadow']:
        for thing in scene.objects:
            thing.visible_camera = thing is ground
        ground.data.materials[0] = _plain('paper', (0.16, 0.16, 0.16))
        scene.cycles.max_bounces = 0
        light = np.asarray(_render(scene, (size[0] // 2, size[1] // 2), 32).convert('RGB').getchannel('G'), np.float32)
        light = ((light / 255 + 0.055) / 1.055) ** 2.4
        dark = (
            Image.fromarray(np.clip(255 - 255 * light / np.percentile(light, 98), 0, 255).astype(np.uint8))
            .filter(ImageFilter.GaussianBlur(1.2))
            .resize(size, Image.BICUBIC)
        )
        strength = np.clip((np.asarray(dark) / 255 - 0.17) * 0.78, 0, 0.46)  # long shadows fade before the picture ends
        edge = np.minimum.outer(*(np.minimum(np.arange(n), np.arange(n)[::-1]) for n in strength.shape))
        strength = strength * np.clip(edge / 14, 0, 1)
        shade = np.zeros((size[1], size[0], 4), np.uint8)
        shade[..., :3] = SHADOW
        shade[..., 3] = strength * 255
        picture = Image.alpha_composite(Image.fromarray(shade), picture)
    alpha = np.asarray(picture)[..., 3]
    ys, xs = np.nonzero(alpha > 3)
    x0, y0, x1, y1 = int(xs.min()), int(ys.min()), int(xs.max()) + 1, int(ys.max()) + 1
    path = os.path.join(folder, name + '.png')
    os.makedirs(os.path.dirname(path), exist_ok=True)
    picture.crop((x0, y0, x1, y1)).save(path, optimize=True)
    if shutil.which('pngquant'):
        subprocess.run(['pngquant', '--force', '--skip-if-larger', '--speed', '3', '--quality', '88-100', '--output', path, path])

    corner = spot((0, 0, 0) if spec['figure'] else (width / 2, -depth / 2, 0))
    data = {'front': [round(corner[0] - x0, 1), round(corner[1] - y0, 1)]}
    if spec['pivot']:
        at = spot(spec['pivot'])
        data['at'] = [round(at[0] - corner[0], 1), round(corner[1] - at[1], 1)]
        data['pivot'] = [round((at[0] - x0) / (x1 - x0), 3), round((y1 - at[1]) / (y1 - y0), 3)]
    data['outline'] = outlines(solid[y0:y1, x0:x1] > 110)
    _write(folder, name, data)


def _join(name, folder, parts):
    """Draws parts over their building, each moved to the right and up by some pixels; all of them can be touched."""
    notes, pictures = [], []
    for part, (right, up) in parts.items():
        with open(os.path.join(folder, part + '.json')) as file:
            notes.append(json.load(file))
        x, y = notes[-1]['front']
        notes[-1]['front'] = [x - right, y + up]
        pictures.append(Image.open(os.path.join(folder, part + '.png')).convert('RGBA'))
    corners = [[round(c) for c in note['front']] for note in notes]
    left, up = (max(corner[i] for corner in corners) for i in (0, 1))
    whole = Image.new(
        'RGBA',
        tuple(max(picture.size[i] - corner[i] for picture, corner in zip(pictures, corners)) + (left, up)[i] for i in (0, 1)),
    )
    for picture, corner in zip(pictures, corners):
        whole.alpha_composite(picture, (left - corner[0], up - corner[1]))
    path = os.path.join(folder, name + '.png')
    os.makedirs(os.path.dirname(path), exist_ok=True)
    whole.save(path, optimize=True)
    _write(folder, name, {'front': [left, up]})
    touched = outlines(np.asarray(whole)[..., 3] > 135)
    notes[0]['outline'] = [[[x + corners[0][0] - left, y + corners[0][1] - up] for x, y in line] for line in touched]
    _write(folder, next(iter(parts)), notes[0])


def _write(folder, name, data):
    with open(os.path.join(folder, name + '.json'), 'w') as file:
        file.write(json.dumps(data) + '\n')


def _calm(colour, reach=2, similar=16.0):
    """Smooths away the grain of the rendering, which is weaker than any edge of the picture."""
    total, weights = colour.copy(), np.ones(colour.shape[:2] + (1,), np.float32)
    h, w = colour.shape[:2]
    wide = np.pad(colour, ((reach, reach), (reach, reach), (0, 0)), 'edge')
    for dy in range(-reach, reach + 1):
        for dx in range(-reach, reach + 1):
            if not dx and not dy:
                continue
            near = wide[reach + dy : reach + dy + h, reach + dx : reach + dx + w]
            weight = np.exp(-((near - colour) ** 2).sum(2, keepdims=True) / (2 * similar * similar) - (dx * dx + dy * dy) / 4.5)
            total += near * weight
            weights += weight
    return total / weights


def _grade(picture):
    """Less grain, a little more colour and crispness, as on a printed postcard."""
    pixels = np.asarray(picture).astype(np.float32)
    alpha = pixels[..., 3:]
    calm = _calm(np.concatenate([pixels[..., :3] * alpha / 255, alpha], 2))
    colour, alpha = calm[..., :3] * 255 / np.maximum(calm[..., 3:], 1), np.where(
        (alpha > 250) | (alpha < 5), alpha, calm[..., 3:]
    )
    grey = colour @ np.array([0.3, 0.59, 0.11], np.float32)
    colour = grey[..., None] + (colour - grey[..., None]) * 1.12
    graded = Image.fromarray(np.clip(colour, 0, 255).astype(np.uint8)).filter(ImageFilter.UnsharpMask(1.0, 45, 2))
    graded.putalpha(Image.fromarray(alpha[..., 0].astype(np.uint8)))
    return graded


# ---- outlines ----------------------------------------------------------------------------------


def outlines(mask):
    """Polygons around the larger pieces of the mask, in its pixels."""
    scale = 3
    h, w = mask.shape
    pad = 4
    small = Image.fromarray((mask * 255).astype(np.uint8)).resize((max(1, -(-w // scale)), max(1, -(-h // scale))), Image.BOX)
    grown = Image.new('L', (small.width + 2 * pad, small.height + 2 * pad))
    grown.paste(small, (pad, pad))
    closed = (
        np.asarray(grown.point(lambda v: 255 * (v > 60)).filter(ImageFilter.MaxFilter(5)).filter(ImageFilter.MinFilter(5))) > 0
    )
    pieces = sorted(_pieces(closed), key=len, reverse=True)
    polygons = []
    for piece in pieces[:4]:
        if polygons and len(piece) < 0.06 * len(pieces[0]):
            break
        line = _edge(set(piece))
        slack = 0.6
        while len(short := _simplified(line, slack)) > OUTLINE_POINTS:
            slack *= 1.2
        polygons.append(
            [[min(w, max(0, round((x - pad + 0.5) * scale))), min(h, max(0, round((y - pad + 0.5) * scale)))] for x, y in short]
        )
    return polygons


def _pieces(mask):
    left = {(int(x), int(y)) for y, x in zip(*np.nonzero(mask))}
    while left:
        start = left.pop()
        piece, todo = [start], [start]
        while todo:
            x, y = todo.pop()
            for near in ((x + 1, y), (x - 1, y), (x, y + 1), (x, y - 1)):
                if near in left:
                    left.remove(near)
                    piece.append(near)
                    todo.append(near)
        yield piece


def _edge(piece):
    """The points along the edge of the piece, which is to their right."""
    ring = ((1, 0), (1, 1), (0, 1), (-1, 1), (-1, 0), (-1, -1), (0, -1), (1, -1))
    start = min(piece, key=lambda p: (p[1], p[0]))
    here, way, line = start, 0, []
    for _ in range(8 * len(piece) + 8):
        line.append(here)
        for turn in range(8):
            look = (way + 5 + turn) % 8
            there = (here[0] + ring[look][0], here[1] + ring[look][1])
            if there in piece:
                here, way = there, look
                break
        else:
            break
        if here == start:
            break
    return line


def _simplified(line, slack):
    """Leaves out points of a closed line if they are closer than `slack` to the line through the remaining ones."""

    def walk(first, last):
        if last - first < 2:
            return []
        a, b = np.array(line[first], float), np.array(line[last % len(line)], float)
        way = b - a
        length = np.hypot(*way)
        points = np.array(line[first + 1 : last], float) - a
        away = np.abs(points[:, 0] * way[1] - points[:, 1] * way[0]) / length if length else np.hypot(*points.T)
        far = int(away.argmax())
        return walk(first, first + 1 + far) + [line[first + 1 + far]] + walk(first + 1 + far, last) if away[far] > slack else []

    opposite = int(np.argmax([math.dist(line[0], p) for p in line]))
    return [line[0], *walk(0, opposite), line[opposite], *walk(opposite, len(line))] if opposite else line


def develop(folder, wanted, quick=False, new=False):
    """Renders the models whose names match. With `new` or without names, renders only those that have no picture yet."""
    os.makedirs(folder, exist_ok=True)
    names = [name for name in MODELS if any(fnmatch.fnmatch(name, pattern) for pattern in wanted or ['*'])]
    if new or not wanted:
        names = [name for name in names if not os.path.exists(os.path.join(folder, name + '.png'))]
    names += [
        name for name, spec in MODELS.items() if name not in names and set(spec.get('joined', [spec.get('copy')])) & set(names)
    ]
    failed = []
    for name in sorted(names, key=lambda name: 'build' not in MODELS[name]):
        try:
            photograph(name, folder, quick)
            print('picture', name, flush=True)
        except Exception:
            traceback.print_exc()
            failed.append(name)
            kit.forget()
    if failed:
        sys.exit('not drawn: ' + ', '.join(failed))
