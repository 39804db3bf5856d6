"""Renders the whole valley from above: land, water, cliffs, and the forest outside the regions.

    blender -b -noaudio -t 2 -P tools/art/ground.py -- [--part U V WIDE TALL] [--scale S] [--samples N] OUT.png
    blender -b -noaudio -t 2 -P tools/art/ground.py -- --wild [--samples N] [REGION ...]

valley.py defines the size of the picture in half cells. --part renders only a piece of it, also in half cells. --wild renders the
same land overgrown, one picture for each region; the game shows it until the player buys the region.
"""

import math, os, random, sys

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
sys.dont_write_bytecode = True
import json
import bpy
import numpy as np
from PIL import Image
from scipy import ndimage
from mathutils import Vector
import camera, kit, valley
from highgrass import soften
from kit import ball, blades, box, foliage, post, rock, scatter, tube
from parts import flower, tuft

X0, Y0, SPAN = -6, -66, 120  # the square of land that is built: x from X0, y from Y0
COARSE, FINE = 8, 32  # samples a cell: of the land's shape, of its colours
TERRACE, WATER, SEA = 1.55, -0.30, -0.14  # heights: the high meadow, the river, the sea
PER_HEIGHT = 1.2247  # cells by which something of height 1 moves up in the flat map
random.seed(7)
dice = np.random.default_rng(7)


def field(resolution):
    n = SPAN * resolution
    line = (np.arange(n) + 0.5) / resolution
    return np.meshgrid(X0 + line, Y0 + line)


def noise(size, resolution, seed, octaves=3):
    """Soft noise around 0, its spots about `size` cells wide; about -1 .. 1."""
    total = np.zeros((SPAN * resolution,) * 2, np.float32)
    grains = np.random.default_rng(seed)
    for octave in range(octaves):
        cells = int(SPAN / size * 2**octave) + 4
        small = grains.standard_normal((cells, cells)).astype(np.float32)
        step = size / 2**octave * resolution
        at = (np.arange(SPAN * resolution) / step + 1).astype(np.float32)
        total += ndimage.map_coordinates(small, np.meshgrid(at, at, indexing='ij'), order=2, mode='mirror') * 0.55**octave
    return total / total.std() * 0.5


smooth = valley.smooth
cx, cy = field(COARSE)


# ---- the shape of the land -------------------------------------------------------------------------

shore = cy - valley.coast(cx)  # above 0: sea
stream = valley.river(cx, cy)  # below 0: river
road = valley.road(cx, cy)
free = valley.clear(cx, cy)  # distance to what stays clear
rough = noise(5, COARSE, 11, 4)
high = valley.terrace_edge(cx - TERRACE * PER_HEIGHT, cy + TERRACE * PER_HEIGHT)
left_edge = cx + cy  # half cells from the picture's left side
peaks = smooth(9, -9, left_edge + 3 * rough + smooth(-34, -14, cy) * 3 - 3) * smooth(-40, -18, cy)
ridge = 1 - np.abs(noise(9, COARSE, 5, 4))
ridge = np.clip(ridge, 0, 1.2)
mountain = peaks * (1.5 + 6.5 * ridge) * smooth(1.2, 5, free + 2)
terrace = TERRACE * smooth(-0.16, 0.22, high + 0.25 * rough) * (shore < 3)
wild = smooth(0.8, 4, free)
hills = wild * smooth(-1, -8, shore) * smooth(1, 4, stream) * (0.35 + 0.45 * noise(12, COARSE, 21, 2))
height = np.maximum(terrace + np.clip(hills, 0, 2) * 0.8 * (high < -2), mountain + terrace * 0.4)
beach = smooth(-3.2, 0.1, shore)
steep_coast = (cx < 37.5) | ((cx > 73.5) & (cx < 88.5) & (cy > 11))  # rocks instead of a beach
height = np.where(
    steep_coast,
    height * smooth(0.5, -0.1, shore) + np.minimum(SEA, 0) * smooth(-0.3, 0.3, shore),
    height * smooth(0.6, -1.2, shore) + SEA * beach,
)
height = np.where(stream < 0.55, height * smooth(0.1, 0.55, stream) + WATER * smooth(0.30, -0.05, stream + 0.06 * rough), height)
water = np.maximum(smooth(-0.02, 0.04, shore), smooth(0.03, -0.06, stream + 0.06 * rough))
slope = np.hypot(*np.gradient(ndimage.gaussian_filter(height, 1), 1 / COARSE))


def upscaled(values):
    return ndimage.zoom(values.astype(np.float32), FINE // COARSE, order=1)


def colours(wild=False):
    """The land's colour seen from above (linear light)."""
    mix = lambda below, above, cover: below + (np.asarray(above, np.float32) - below) * np.clip(cover, 0, 1)[..., None]
    wide, middle, small, grain = noise(14, FINE, 1, 2), noise(3.2, FINE, 2, 3), noise(0.9, FINE, 3, 3), noise(0.22, FINE, 4, 2)
    ground = np.empty(wide.shape + (3,), np.float32)
    ground[:] = (0.190, 0.375, 0.055)
    ground = mix(ground, (0.265, 0.445, 0.070), smooth(-0.5, 0.9, wide + 0.55 * middle))
    ground = mix(ground, (0.135, 0.315, 0.050), smooth(0.15, 1.2, -wide + 0.8 * middle) * 0.6)
    ground = mix(ground, (0.36, 0.50, 0.10), smooth(0.5, 1.1, small + 0.3 * middle) * 0.28)
    if wild:
        ground = mix(ground, (0.095, 0.245, 0.035), upscaled(smooth(-0.1, 0.35, inside(cx, cy, ALL_LOCKED) + 0.12 * rough)))
    far = upscaled(free)
    ground = mix(ground, (0.10, 0.24, 0.035), smooth(0.7, 3.0, far + 0.8 * middle) * 0.75)
    ground = mix(ground, (0.23, 0.17, 0.07), smooth(0.3, 1.2, small) * smooth(1.5, 3.0, far) * 0.5)
    steep, tall = upscaled(slope), upscaled(height)
    stone = np.empty_like(ground)
    stone[:] = (0.40, 0.37, 0.33)
    stone *= (1 + 0.22 * np.sin(tall * 7 + middle * 2.5) + 0.12 * small)[..., None]
    ground = mix(ground, (0.33, 0.31, 0.27), 0 * far)
    cover = smooth(0.75, 1.35, steep + 0.25 * small)
    ground = ground + (stone - ground) * cover[..., None]
    ground = mix(ground, (0.62, 0.62, 0.60), smooth(5.6, 7.2, tall + 0.6 * middle) * 0.7)
    way = upscaled(road)
    edge = way + 0.15 * small + 0.07 * grain + 0.12 * middle
    ground = mix(ground, (0.36, 0.42, 0.10), smooth(0.5, 0.0, edge) * 0.55)
    dirt = np.empty_like(ground)
    dirt[:] = (0.50, 0.345, 0.180)
    dirt *= (1 + 0.07 * small + 0.05 * grain + 0.05 * middle)[..., None]
    ground += (dirt - ground) * smooth(0.10, -0.04, edge)[..., None]
    ground = mix(ground, (0.61, 0.45, 0.26), smooth(-0.14, -0.36, edge) * 0.6)
    sea = upscaled(shore)
    rocky = upscaled(ndimage.gaussian_filter(steep_coast.astype(np.float32), 9))
    sand = np.empty_like(ground)
    sand[:] = (0.83, 0.65, 0.38)
    sand *= (1 + 0.05 * small + 0.045 * grain)[..., None]
    ground += (sand - ground) * (
        smooth(-2.5, -1.7, sea + 0.28 * middle + 0.12 * small) * (1 - smooth(0.3, 0.7, rocky)) * (1 - smooth(0.6, 0.0, steep) * 0)
    )[..., None]
    ground = mix(ground, (0.52, 0.37, 0.20), smooth(-0.55, -0.1, sea + 0.08 * small) * 0.8)  # wet sand
    bank = upscaled(stream)
    ground = mix(
        ground,
        (0.34, 0.21, 0.09),
        smooth(0.62, 0.30, bank + 0.08 * small) * smooth(-3, -2, sea * -1 - 99) * 0 + smooth(0.42, 0.25, bank + 0.06 * small),
    )
    # the sea from the shallows to the deep, then the river
    depth = smooth(0, 11, sea + 0.5 * wide)
    sea_tone = np.empty_like(ground)
    sea_tone[:] = (0.19, 0.58, 0.56)
    sea_tone = mix(sea_tone, (0.07, 0.40, 0.53), smooth(0.0, 0.42, depth))
    sea_tone = mix(sea_tone, (0.030, 0.235, 0.43), smooth(0.3, 1.0, depth))
    sea_tone *= (1 + 0.035 * middle + 0.02 * small)[..., None]
    for at, width, strength in ((0.20, 0.16, 0.95), (0.95, 0.10, 0.5), (1.9, 0.07, 0.28)):  # lines of foam
        sea_tone = mix(
            sea_tone,
            (0.86, 0.95, 0.95),
            smooth(width, width * 0.3, np.abs(sea - at + 0.16 * small + 0.10 * middle))
            * strength
            * (at < 0.5 or 1)
            * smooth(-1.1, 0.1, grain * 0 + small + (at < 0.5) * 2),
        )
    ground += (sea_tone - ground) * smooth(-0.02, 0.05, sea + 0.06 * small)[..., None]
    river_tone = np.empty_like(ground)
    river_tone[:] = (0.08, 0.39, 0.50)
    river_tone = mix(river_tone, (0.05, 0.31, 0.46), smooth(-0.5, -1.3, bank))
    x, y = field(FINE)
    flow = ndimage.gaussian_filter(dice.standard_normal(bank.shape).astype(np.float32), (1.6, 26))
    flow /= flow.std()
    river_tone = mix(river_tone, (0.42, 0.78, 0.84), smooth(1.2, 2.2, flow) * 0.55)
    river_tone = mix(river_tone, (0.80, 0.93, 0.94), smooth(0.10, 0.02, np.abs(bank + 0.09 + 0.04 * small)) * 0.7)
    ground += (river_tone - ground) * (smooth(0.03, -0.06, bank + 0.06 * upscaled(rough)) * (sea < 0))[..., None]
    return np.clip(ground, 0, 1)


def material(picture, size):
    image = bpy.data.images.new('land', size, size, float_buffer=True, is_data=True)
    rgba = np.ones((size, size, 4), np.float32)
    rgba[..., :3] = picture
    image.pixels.foreach_set(rgba.ravel())
    made = bpy.data.materials.new('land')
    made.use_nodes = True
    nodes, links = made.node_tree.nodes, made.node_tree.links
    surface = nodes['Principled BSDF']
    surface.inputs['Roughness'].default_value = 0.9
    surface.inputs['Specular'].default_value = 0.1
    place, move, texture = nodes.new('ShaderNodeNewGeometry'), nodes.new('ShaderNodeVectorMath'), nodes.new('ShaderNodeTexImage')
    texture.image = image
    texture.interpolation = 'Cubic'
    move.operation = 'MULTIPLY_ADD'
    move.inputs[1].default_value = (1 / SPAN, 1 / SPAN, 0)
    move.inputs[2].default_value = (-X0 / SPAN, -Y0 / SPAN, 0)
    links.new(place.outputs['Position'], move.inputs[0])
    links.new(move.outputs[0], texture.inputs['Vector'])
    links.new(texture.outputs['Color'], surface.inputs['Base Color'])
    return made


def land(wild):
    n = SPAN * COARSE
    mesh = bpy.data.meshes.new('land')
    vertices = np.stack([cx, cy, height], -1).reshape(-1, 3).astype(np.float32)
    faces = kit.grid_faces(n, n).astype(np.int32)
    mesh.vertices.add(len(vertices))
    mesh.vertices.foreach_set('co', vertices.ravel())
    mesh.loops.add(faces.size)
    mesh.loops.foreach_set('vertex_index', faces.ravel())
    mesh.polygons.add(len(faces))
    mesh.polygons.foreach_set('loop_start', np.arange(len(faces), dtype=np.int32) * 4)
    mesh.polygons.foreach_set('loop_total', np.full(len(faces), 4, np.int32))
    mesh.polygons.foreach_set('use_smooth', np.ones(len(faces), bool))
    mesh.update(calc_edges=True)
    mesh.materials.append(material(colours(wild), SPAN * FINE))
    bpy.context.scene.collection.objects.link(bpy.data.objects.new('land', mesh))


# ---- what stands on it -----------------------------------------------------------------------------


def at(values, x, y):
    return ndimage.map_coordinates(
        values, [(np.asarray(y) - Y0) * COARSE - 0.5, (np.asarray(x) - X0) * COARSE - 0.5], order=1, mode='nearest'
    )


def strew(build, places, name):
    """Many copies of a thing at (x, y, size); `build` draws it around the origin."""
    if not len(places):
        return
    x, y, size = np.array(places, float).T
    before = set(bpy.data.objects)
    build()
    kit.assemble()
    made = [o for o in bpy.data.objects if o not in before]
    z, around = at(height, x, y), np.random.default_rng(len(name)).uniform(0, 2 * math.pi, len(x))
    corners = []
    for k in range(4):
        a = around + k * math.pi / 2
        corners.append(np.stack([x + np.cos(a) * size * HALF, y + np.sin(a) * size * HALF, z - 0.02], 1))
    mesh = bpy.data.meshes.new(name)
    mesh.from_pydata(np.stack(corners, 1).reshape(-1, 3).tolist(), [], np.arange(len(x) * 4).reshape(-1, 4).tolist())
    host = bpy.data.objects.new(name, mesh)
    bpy.context.scene.collection.objects.link(host)
    host.instance_type = 'FACES'
    host.use_instance_faces_scale = True
    host.show_instancer_for_render = False
    for thing in made:
        thing.parent = host


HALF = math.sqrt(0.5)


def jittered(step):
    """Returns one random place in each square of `step` cells."""
    n = int(SPAN / step)
    i, j = np.meshgrid(np.arange(n), np.arange(n))
    shake = dice.uniform(0.05, 0.95, (2, n, n))
    return (X0 + (i + shake[0]) * step).ravel(), (Y0 + (j + shake[1]) * step).ravel()


def hides_nothing(x, y, tall, room=0.5):
    """Whether an object of this height leaves the places behind it visible that must stay clear."""
    ok = np.ones(len(x), bool)
    for part in np.linspace(0, 1, 6):
        reach = part * tall * PER_HEIGHT
        ok &= at(free, x - reach, y + reach) > room + 0.35 * (part > 0)
    return ok


def oak(seed, colour):
    def build():
        random.seed(seed)
        post(0, 0, 0, 0.13, 0.9, 'dark', 0.09)
        crown = (
            [(0, 0, 1.45, 0.55)]
            + [
                (0.42 * math.cos(a + seed), 0.42 * math.sin(a + seed), 1.15 + 0.16 * math.sin(a * 2 + seed), 0.4)
                for a in np.arange(5) * 1.2566
            ]
            + [(0.1, -0.05, 1.9, 0.36)]
        )
        foliage(crown, colour, 0.12, 0.85)

    return build


def pine(seed):
    def build():
        random.seed(seed)
        post(0, 0, 0, 0.1, 0.5, 'dark')
        for z, r in ((0.62, 0.56), (1.02, 0.46), (1.4, 0.35), (1.74, 0.24), (2.02, 0.13)):
            foliage([(0, 0, z, r)], 'pine', 0.12, 0.8)

    return build


def forest():
    x, y = jittered(0.92)
    deep = at(free, x, y)
    patch = at(noise(7, COARSE, 31, 2), x, y)
    dry = (at(shore, x, y) < -2.6) & (at(stream, x, y) > 0.9) & (at(slope, x, y) < 1.0) & (at(height, x, y) < 4.6)
    many = dice.random(len(x)) < smooth(0.9, 3.4, deep + 0.9 * patch) * 0.93
    size = dice.uniform(0.78, 1.22, len(x)) * (0.8 + 0.25 * smooth(1, 5, deep))
    sure = dry & many & hides_nothing(x, y, 2.1 * size)
    conifer = (at(noise(11, COARSE, 32, 2), x, y) + 0.9 * smooth(14, -2, x + y) + 0.25 * dice.standard_normal(len(x))) > 0.35
    kind = dice.integers(0, 3, len(x))
    pick = lambda mask: np.stack([x[mask], y[mask], size[mask]], 1)
    for i, colour in enumerate(('leaf', 'young', 'deep leaf')):
        strew(oak(i + 1, colour), pick(sure & ~conifer & (kind == i)), 'oak%d' % i)
    for i in range(2):
        strew(pine(i + 1), pick(sure & conifer & (kind % 2 == i)), 'pine%d' % i)
    print('trees', int(sure.sum()), flush=True)


def shrubs():
    x, y = jittered(0.8)
    deep = at(free, x, y)
    dry = (at(shore, x, y) < -2.4) & (at(stream, x, y) > 0.55) & (at(slope, x, y) < 0.8)
    size = dice.uniform(0.6, 1.15, len(x))
    sure = (
        dry & (dice.random(len(x)) < 0.30 * smooth(0.3, 1.2, deep) * smooth(6, 2, deep)) & hides_nothing(x, y, 0.55 * size, 0.25)
    )
    kind = dice.integers(0, 4, len(x))
    pick = lambda i: np.stack([x, y, size], 1)[sure & (kind == i)]
    for i, colour in enumerate(('leaf', 'young', 'deep leaf')):
        strew(
            lambda c=colour, s=i: (
                random.seed(s),
                foliage([(0, 0, 0.2, 0.3), (0.22, -0.08, 0.15, 0.22), (-0.2, 0.1, 0.14, 0.21)], c, 0.085, ground=0),
            ),
            pick(i),
            'bush%d' % i,
        )
    strew(lambda: (rock(0, 0, 0, 0.26, 'stone', seed=4), rock(0.26, -0.14, 0, 0.13, 'pale stone', seed=6)), pick(3), 'stones')


def cliffs():
    """Boulders that make up the rock faces, and stones along the rocky coast."""
    x, y = jittered(0.25)
    steep = at(slope, x, y)
    z = at(height, x, y)
    face = (
        (steep > 0.8)
        & (at(stream, x, y) > 0.5)
        & (dice.random(len(x)) < np.where(x > 10, 0.62, 0.4))
        & (at(free, x, y) > -1.6)
        & (at(road, x, y) > 0.1)
    )
    size = (0.55 + 0.5 * dice.random(len(x)) + 1.1 * dice.random(len(x)) ** 6) * (1 + 0.6 * smooth(2, 5, z))
    kind = dice.integers(0, 4, len(x))
    x2, y2 = jittered(0.75)
    coast = at(shore, x2, y2)
    rocky = (
        (at(steep_coast.astype(float), x2, y2) > 0.5)
        & (np.abs(coast - 0.1) < 0.75)
        & (dice.random(len(x2)) < 0.8)
        & (at(free, x2, y2) > 0.4)
    )
    size2 = dice.uniform(0.6, 1.7, len(x2))
    kind2 = dice.integers(0, 4, len(x2))
    for i, colour in enumerate(('stone*0.88', 'stone', 'pale stone*0.78', 'stone*0.72')):
        strew(
            lambda c=colour, s=i: rock(0, 0, -0.22, 0.36, c, 0.95, seed=s + 20),
            np.concatenate([np.stack([x, y, size], 1)[face & (kind == i)], np.stack([x2, y2, size2], 1)[rocky & (kind2 == i)]]),
            'cliff%d' % i,
        )


def meadow():
    """Tufts and little flowers, thin where one builds."""
    x, y = jittered(0.36)
    dry = (at(shore, x, y) < -2.2) & (at(stream, x, y) > 0.5) & (at(road, x, y) > 0.12) & (at(slope, x, y) < 0.6)
    patch = at(noise(2.6, COARSE, 41, 2), x, y)
    size = dice.uniform(0.6, 1.2, len(x))
    chance = dice.random(len(x))
    thick = dry & (chance < 0.05 + 0.30 * smooth(0.3, 1.0, patch)) & (at(free, x, y) < 3)
    kind = dice.integers(0, 3, len(x))
    pick = lambda mask: np.stack([x, y, size], 1)[mask]
    for i, colour in enumerate(('young', 'lime', 'young')):
        strew(
            lambda c=colour, s=i: (random.seed(s), blades(scatter(15, 0.2, 0.2), 0.12, c, 0.026, 0.9)),
            pick(thick & (kind == i)),
            'tuft%d' % i,
        )
    bloom = dry & (chance > 0.955) & (patch > 0.25) & (at(free, x, y) < 2.5)
    kind = (at(noise(6, COARSE, 42, 1), x, y) * 2.5 + dice.uniform(0, 1, len(x))).astype(int) % 4
    for i, colour in enumerate(('white', 'yellow', 'pink', 'sky')):
        strew(
            lambda c=colour, s=i: (
                random.seed(s),
                [ball(px, py, 0.07, 0.032, c, 0.6, 8) for px, py, _ in scatter(5, 0.34, 0.34)],
                blades(scatter(8, 0.3, 0.3), 0.08, 'young', 0.02),
            ),
            pick(bloom & (kind == i)),
            'bloom%d' % i,
        )


def waterside():
    x, y = jittered(0.5)
    bank = at(stream, x, y)
    bridge = np.min([np.abs(x - b) for b in (44, 62, 77)], 0) > 1.8
    reeds = (bank > -0.28) & (bank < 0.12) & bridge & (at(noise(3, COARSE, 51, 1), x, y) > 0.15) & (dice.random(len(x)) < 0.75)
    strew(
        lambda: (
            blades(scatter(16, 0.26, 0.26), 0.5, 'young', 0.035, 0.35),
            [
                (post(px, py, 0, 0.008, 0.5, 'young'), post(px, py, 0.42, 0.024, 0.13, 'wood'))
                for px, py, _ in scatter(4, 0.2, 0.2)
            ],
        ),
        np.stack([x, y, dice.uniform(0.7, 1.1, len(x))], 1)[reeds],
        'reeds',
    )
    pads = (bank < -0.25) & (bank > -0.9) & bridge & (at(noise(4, COARSE, 52, 1), x, y) > 0.95)
    strew(
        lambda: (
            [post(px, py, 0.02, r, 0.015, 'young') for px, py, r in ((0, 0, 0.13), (0.22, 0.1, 0.1), (-0.1, 0.2, 0.08))],
            ball(0.02, 0.0, 0.06, 0.05, 'pink', 0.8, 10),
        ),
        np.stack([x, y, dice.uniform(0.8, 1.2, len(x))], 1)[pads],
        'lilies',
    )
    stones = (bank < 0.0) & (bank > -1.2) & bridge & (dice.random(len(x)) < 0.07)
    strew(
        lambda: rock(0, 0, -0.05, 0.17, 'pale stone', seed=9),
        np.stack([x, y, dice.uniform(0.7, 1.5, len(x))], 1)[stones],
        'river stones',
    )
    x3, y3 = jittered(0.4)
    verge = np.abs(at(road, x3, y3) - 0.03) < 0.16
    strew(
        lambda: rock(0, 0, -0.02, 0.06, 'stone', 0.7, seed=12),
        np.stack([x3, y3, dice.uniform(0.5, 1.5, len(x3))], 1)[
            verge & (dice.random(len(x3)) < 0.32) & (at(stream, x3, y3) > 0.3)
        ],
        'pebbles',
    )
    shells = (
        (at(shore, x, y) > -1.7)
        & (at(shore, x, y) < -0.4)
        & (at(steep_coast.astype(float), x, y) < 0.1)
        & (dice.random(len(x)) < 0.05)
    )
    strew(
        lambda: (rock(0, 0, 0, 0.09, 'pale stone', seed=2), ball(0.2, 0.1, 0.02, 0.035, 'pink', 0.6, 8)),
        np.stack([x, y, dice.uniform(0.8, 1.6, len(x))], 1)[shells],
        'shells',
    )


def jetty(x, y0, y1):
    """A small landing stage from the beach into the water."""
    for i in range(int((y1 - y0) / 0.19)):
        box(x, y0 + i * 0.19, 0.06, 0.95, 0.17, 0.05, 'plank', 0.015, turn=random.uniform(-0.03, 0.03))
    for y in np.arange(y0 + 0.5, y1, 0.9):
        for side in (-0.46, 0.46):
            post(x + side, y, -0.5, 0.055, 0.78, 'wood')


def forest_edge():
    """Fallen trunks and stumps."""
    x, y = jittered(2.2)
    deep = at(free, x, y)
    place = (
        (deep > 0.6)
        & (deep < 2.6)
        & (at(shore, x, y) < -3)
        & (at(stream, x, y) > 0.8)
        & (at(slope, x, y) < 0.5)
        & (dice.random(len(x)) < 0.22)
    )
    kind = dice.integers(0, 2, len(x))
    pick = lambda i: np.stack([x, y, dice.uniform(0.8, 1.2, len(x))], 1)[place & (kind == i)]
    strew(
        lambda: (
            post(0, 0, 0, 0.17, 0.2, 'wood', 0.14),
            post(0, 0, 0.19, 0.125, 0.02, 'pale straw'),
            [tuft(px, py) for px, py in ((0.2, 0.05), (-0.15, -0.15))],
        ),
        pick(0),
        'stumps',
    )
    strew(
        lambda: (
            tube([(-0.5, 0, 0.1), (0.1, 0.02, 0.11), (0.5, -0.02, 0.1)], 0.11, 'wood', 12),
            tube([(0.05, 0, 0.14), (0.15, 0.12, 0.3)], 0.04, 'wood', 8),
            foliage([(-0.2, 0, 0.17, 0.1)], 'young', 0.05, ground=0.1),
            tuft(0.3, -0.16),
        ),
        pick(1),
        'logs',
    )


def islets():
    for x, y, size in ((66, 26, 1.5), (84, 30, 1.1), (48, 24, 1.2), (58, 38, 1.6), (97, 24, 1.3)):
        for i in range(9):
            a = i * 0.7
            rock(
                x + math.cos(a) * size * 0.75,
                y + math.sin(a) * size * 0.75,
                -0.35,
                size * random.uniform(0.3, 0.5),
                'stone',
                0.8,
                seed=i,
            )
        ball(x, y, -0.35, size * 0.95, 'grass', 0.55)
        for px, py, _ in scatter(3, size * 0.9, size * 0.9, 0, x, y):
            with kit.place(px, py, size * 0.15, size=random.uniform(0.75, 1)):
                pine(3)()


# ---- land that is not bought yet ---------------------------------------------------------------------


def inside(x, y, areas):
    """How far a place lies inside the areas, in cells; negative outside."""
    return np.max([np.minimum(np.minimum(x - a, a + w - x), np.minimum(y - b, b + h - y)) for a, b, w, h in areas], axis=0)


LOCKED = {id: areas for id, (_, _, areas) in valley.REGIONS.items() if id != '_0'}
ALL_LOCKED = [area for areas in LOCKED.values() for area in areas]


def overgrowth():
    """High grass in drifts, ferns and thistles between it."""
    x, y = jittered(0.27)
    depth = inside(x, y, ALL_LOCKED)
    drift = at(noise(3.4, COARSE, 61, 3), x, y)
    patch = at(noise(1.6, COARSE, 62, 2), x, y)
    chance = dice.random(len(x))
    grows = depth > 0.02 + 0.22 * chance**3
    size = (0.62 + 0.55 * smooth(-0.6, 0.9, drift) + 0.2 * chance) * (0.72 + 0.28 * smooth(0, 0.8, depth))
    kind = np.where(patch + 0.35 * dice.standard_normal(len(x)) > 0.5, 1, 0)
    pick = lambda mask: np.stack([x, y, size], 1)[mask]
    for i in range(6):
        colour = ('leaf*1.4', 'young*0.92')[i % 2]
        strew(
            lambda c=colour, s=i: (random.seed(s + 70), blades(scatter(58, 0.42, 0.42), 0.24, c, 0.036, 0.8, 0.16)),
            pick(grows & (kind == i % 2) & (dice.integers(0, 3, len(x)) == i // 2)),
            'high grass %d' % i,
        )
    x, y = jittered(0.9)
    depth = inside(x, y, ALL_LOCKED)
    patch = at(noise(5, COARSE, 63, 2), x, y)
    chance = dice.random(len(x))
    size = dice.uniform(0.8, 1.25, len(x))
    deep = depth > 0.35

    def fern():
        random.seed(81)
        for i in range(9):
            a = i * 0.698 + random.uniform(-0.2, 0.2)
            line = [(math.cos(a) * r, math.sin(a) * r, 0.1 + 0.42 * r - 0.9 * r * r) for r in np.linspace(0.02, 0.42, 7)]
            tube(line, 0.008, 'leaf', 5)
            for k, (px, py, pz) in enumerate(line[1:]):
                for side in (-1, 1):
                    ball(
                        px - side * math.sin(a) * 0.035,
                        py + side * math.cos(a) * 0.035,
                        pz,
                        0.05 - k * 0.005,
                        'leaf*1.2',
                        0.16,
                        8,
                        turn=a + side * 1.1,
                        stretch=1.5,
                    )

    strew(fern, np.stack([x, y, size], 1)[deep & (patch > 0.5) & (chance < 0.42)], 'ferns')
    for i, colour in enumerate(('white', 'yellow', 'purple', 'pink')):
        strew(
            lambda c=colour, s=i: (
                random.seed(s + 90),
                [flower(px, py, 0, random.uniform(0.24, 0.34), c, size=0.042) for px, py, _ in scatter(5, 0.6, 0.6)],
            ),
            np.stack([x, y, size], 1)[
                deep & (patch < -0.1) & (chance > 0.80) & ((at(noise(8, COARSE, 64, 1), x, y) * 3 + 9).astype(int) % 4 == i)
            ],
            'wild flowers %d' % i,
        )


def wild_picture(id, shot, u, v):
    """Cuts a region out of the overgrown land. Around it both pictures are alike, so its edge may fade there."""
    k = valley.CELL_PIXELS / 2
    px, py = np.meshgrid(np.arange(shot.width) + 0.5, np.arange(shot.height) + 0.5)
    a, b = px / k + u, py / k * 2 + v
    x, y = (a + b) / 2, (a - b) / 2
    areas = LOCKED[id]
    depth = np.maximum(inside(x, y, areas), inside(x + 0.35, y - 0.35, areas))
    alpha = smooth(-0.42, -0.18, depth)
    data = np.dstack([soften(np.asarray(shot.convert('RGB')) / 255, alpha) * 255, alpha * 255]).astype(np.uint8)
    x0, y0, w, h = areas[0]
    path = os.path.join(here, '..', '..', 'content', 'sprites', 'ground', 'wild%s.png' % id)
    Image.fromarray(data, 'RGBA').save(path)
    camera.subprocess.run(['pngquant', '--force', '--speed', '1', '--output', path, '256', path])
    with open(path[:-4] + '.json', 'w') as file:
        file.write(json.dumps({'front': [round((x0 + w + y0 - u) * k, 1), round((x0 + w - y0 - v) * k / 2, 1)]}) + '\n')


def shoot(scene, part, scale, samples):
    """Renders a part of the valley: (left, top, width, height) in half cells."""
    u, v, wide, tall = part
    pixels = valley.CELL_PIXELS / 2 * scale
    if not scene.camera:
        lens = bpy.data.cameras.new('eye')
        lens.type = 'ORTHO'
        lens.sensor_fit = 'HORIZONTAL'
        lens.clip_end = 2000
        scene.camera = bpy.data.objects.new('eye', lens)
        scene.collection.objects.link(scene.camera)
    eye = scene.camera
    eye.data.ortho_scale = wide * HALF
    eye.rotation_euler = (math.radians(60), 0, math.radians(45))
    middle_u, middle_v = u + wide / 2, v + tall / 2
    right, up = Vector((HALF, HALF, 0)), Vector((-HALF / 2, HALF / 2, camera.UP))
    eye.location = Vector(((middle_u + middle_v) / 2, (middle_u - middle_v) / 2, 0)) + right.cross(up) * 200
    size = round(wide * pixels), round(tall * pixels / 2)
    print('render', size, flush=True)
    scene.cycles.adaptive_threshold = 0.04
    scene.cycles.adaptive_min_samples = 12
    scene.render.film_transparent = False
    return camera._grade(camera._render(scene, size, samples))


def main(arguments):
    part, values = [valley.LEFT, valley.TOP, valley.WIDE, valley.TALL], {'--scale': 1.0, '--samples': 20}
    wild = '--wild' in arguments
    if '--part' in arguments:
        i = arguments.index('--part')
        part = [float(a) for a in arguments[i + 1 : i + 5]]
        del arguments[i : i + 5]
    for name in values:
        if name in arguments:
            i = arguments.index(name)
            values[name] = float(arguments[i + 1])
            del arguments[i : i + 2]
    arguments = [a for a in arguments if a != '--wild']
    scene, plane = camera._stage()
    plane.hide_render = True
    kit.assemble()
    land(wild)
    forest()
    shrubs()
    cliffs()
    meadow()
    waterside()
    forest_edge()
    for x in (51.6, 68.6):
        jetty(x, 3.4, 6.3)
    islets()
    kit.assemble()
    if wild:
        overgrowth()
    if not wild or arguments and arguments[0].endswith('.png'):
        return shoot(scene, part, values['--scale'], int(values['--samples'])).convert('RGB').save(arguments[0])
    for id in arguments or LOCKED:
        corners = [(x, y) for a, b, w, h in LOCKED[id] for x in (a, a + w) for y in (b, b + h)]
        us, vs = [x + y for x, y in corners], [x - y for x, y in corners]
        u, v = min(us) - 1, min(vs) - 2
        wild_picture(
            id,
            shoot(scene, (u, v, max(us) + 1 - u, max(vs) + 1 - v + (max(vs) + 1 - v) % 2), 1.0, int(values['--samples'])),
            u,
            v,
        )


main(sys.argv[sys.argv.index('--') + 1 :])
