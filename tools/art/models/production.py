"""Where the harvest becomes food and cloth."""
from camera import model
from parts import *


@model(3, 3, 3.0)
def feed_mill():
    ground(2.85, 2.85, 'path')
    masonry(-0.1, 0.3, 0, 1.95, 1.6, 0.55, 'stone', 0.14)
    timbers(-0.1, 0.3, 0.55, 1.85, 1.5, 0.75); box(-0.4, -0.48, 0.6, 0.09, 0.05, 0.75, 'wood', 0.01, pitch=0.5); box(0.35, -0.48, 0.6, 0.09, 0.05, 0.75, 'wood', 0.01, pitch=-0.5)
    gable(-0.1, 0.3, 1.3, 1.85, 1.5, 0.95, 'plank', 'straw*0.85', rows=7, trim='wood')
    window(-0.03, -0.46, 0.75, 0.34, 0.36, frame='wood'); door(0.88, 0.3, 0.02, 0.46, 0.8, RIGHT, frame='plank', arched=True)
    window(0.84, 0.3, 1.45, 0.3, 0.32, RIGHT, frame='wood'); sign(0.9, 0.3, 1.02, 0.5, 0.26, 'cream', RIGHT); ball(0.97, 0.3, 1.15, 0.07, 'straw', 1.3)
    for x, y, filling in ((1.15, -0.5, 'straw'), (1.2, -0.9, 'lime'), (0.85, -0.85, 'orange')): sack(x, y, 0, 0.19, filling=filling)
    bale(0.35, -1.1, 0, 0.1); tuft(-1.25, 1.1); tuft(1.25, 1.1)
    mill_wheel()


def mill_wheel():
    with place(-0.55, -0.72, 0.72):
        for side in (-0.11, 0.11): wheel(0, side, 0, 0.62, 'wood', spokes=8, width=0.06)
        for i in range(12):
            with place(0, 0, 0, pitch=i * math.pi / 6): box(0.62, 0, -0.02, 0.2, 0.3, 0.035, 'plank', 0.01)
        with place(0, 0.3, 0, tilt=math.pi / 2): post(0, 0, 0, 0.07, 0.55, 'dark')


@model(3, 3, 3.0)
def bakery():
    ground(2.85, 2.85, 'path')
    masonry(0, 0.3, 0, 2.2, 1.7, 0.22, 'brick', 0.11, 0.2)
    boards(0, 0.3, 0.22, 2.1, 1.6, 1.0, 'cream', 0.2)
    for x, y in ((-1.05, -0.5), (1.05, -0.5), (1.05, 1.1)): box(x, y, 0.2, 0.11, 0.11, 1.04, 'wood', 0.02)
    gable(0, 0.3, 1.22, 2.1, 1.6, 0.95, 'cream', 'brick', rows=7, trim='wood')
    chimney(-0.55, 0.65, 1.6, 1.15, 0.4)
    with place(-0.35, -0.54, 0): window(0, 0, 0.42, 0.8, 0.5, frame='wood', bars=False); [ball(-0.27 + i * 0.18, -0.09, 0.53, 0.085, 'plank', 0.75, stretch=1.2, sides=12) for i in range(4)]; _awning(0, -0.03, 1.0, 1.05, 0.42)
    door(0.62, -0.52, 0.2, 0.42, 0.78, colour='brick', frame='wood', pane=True)
    with place(1.12, 0.3, 0.78, RIGHT, math.pi / 2): _pretzel()
    for y in (-0.15, 0.75): window(1.07, y, 0.5, 0.34, 0.42, RIGHT, frame='wood', flowers=True)
    with place(1.0, -0.95, 0): crate(0, 0, 0, 0.46, 0.34, 0.26, goods=None); [ball(-0.13 + 0.13 * i, 0.02 * (i % 2), 0.26, 0.085, 'plank', 0.8, stretch=1.5, turn=RIGHT, sides=12) for i in range(3)]
    sack(-0.95, -0.95, 0, 0.2, filling='white'); sack(-0.6, -1.08, 0, 0.17, filling='white'); tuft(1.2, 1.15)


def _awning(x, y, z, width, depth, colours=('red', 'white')):
    """Striped cloth over a shop window."""
    n = max(4, round(width / 0.13)); size = width / n
    for i in range(n):
        with place(x - width / 2 + (i + 0.5) * size, y - depth / 2, z, tilt=0.5): box(0, 0, 0, size, depth * 1.1, 0.035, colours[i % 2], 0.012); box(0, -depth * 0.54, -0.075, size * 0.98, 0.03, 0.1, colours[i % 2], 0.014)


def _pretzel():
    ring = [(0.2 * math.sin(2 * a) * 0.55 + 0.21 * math.sin(a), 0.19 * math.cos(a) + 0.05 * math.cos(2 * a), 0.04) for a in np.linspace(0, 2 * math.pi, 40)]; tube(ring, 0.042, 'tile', 8)
