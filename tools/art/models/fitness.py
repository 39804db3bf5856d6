"""The village's games: rolling cheese, a rope to pull and a podium of straw."""

from camera import model, moving
from garlands import *
from people import hen, sheep

kit.PAINTS |= {
    'cheese': (1.0, 0.60, 0.08, 0.05, 5),
    'wax': (0.78, 0.045, 0.03, 0.03, 5, 'gloss'),
    'chalk': (1.0, 0.98, 0.94, 0.02, 5),
}
HOLES = (  # of a cheese: how far from its middle, where around it, how large
    (0.50, 0.3, 0.15),
    (0.58, 1.5, 0.10),
    (0.34, 2.6, 0.12),
    (0.60, 3.5, 0.14),
    (0.42, 4.7, 0.10),
    (0.62, 5.4, 0.08),
    (0.08, 1.2, 0.10),
)
DIGITS = {  # strokes in a field one unit high
    1: [[(-0.16, 0.28), (0.04, 0.44), (0.04, -0.44)]],
    2: [[(-0.24, 0.24), (-0.14, 0.41), (0.08, 0.44), (0.24, 0.28), (0.16, 0.04), (-0.24, -0.42), (0.26, -0.42)]],
    3: [[(-0.22, 0.36), (0.06, 0.44), (0.22, 0.26), (0.02, 0.04), (0.24, -0.18), (0.06, -0.43), (-0.24, -0.34)]],
}


def digit(x, y, z, size, number, colour='chalk'):
    with facing(x, y, z), place(size=size):
        for line in DIGITS[number]:
            tube(smooth([(u, v, 0) for u, v in line], 6) if number > 1 else [(u, v, 0) for u, v in line], 0.085, colour, 10)
            for u, v in (line[0], line[-1], line[1]):
                ball(u, v, 0, 0.085, colour, sides=12)


def cheese(radius=0.5, thick=0.42, turn=0.0):
    """A wheel of cheese that stands on its edge, its middle at the origin; its face with holes looks to -y."""
    with place(0, 0, 0, 0, math.pi / 2, 0, radius):
        with place(turn=turn):
            half = thick / radius / 2
            lathe(
                0,
                0,
                -half,
                [(0, 0), (0.93, 0), (1.0, 0.08), (1.0, 2 * half - 0.08), (0.93, 2 * half), (0, 2 * half)],
                'wax',
                0.05,
                56,
            )
            post(0, 0, half - 0.01, 0.84, 0.035, 'cheese', sides=48, edge=0.02)
            for r, a, size in HOLES:
                ball(r * math.cos(a), r * math.sin(a), half + 0.022, size, 'cheese*0.55', 0.12, 20)


def barbell():
    """Two cheeses on a bar, 1.6 wide."""
    tube([(-0.62, 0, 0), (0.62, 0, 0)], 0.045, 'silver', 14)
    for side in (-1, 1):
        with place(side * 0.52, 0, 0, side * 0.50):
            cheese(0.29, 0.20)


def medal(x, y, z, size, colour='gold', number=1, ribbon=('wax', 'chalk')):
    """A medal on a ribbon; (x, y, z) is the upper end of the ribbon."""
    with place(x, y, z, size=size):
        for side in (-1, 1):
            with facing(0, 0.02 * side, 0):
                slab(
                    [(-side * 0.08, -0.72), (side * 0.12, -0.72), (side * 0.34, 0.0), (side * 0.14, 0.0)][::side],
                    0.03,
                    ribbon[side > 0],
                    0.006,
                )
        with place(0, -0.06, -0.95, tilt=math.pi / 2):
            post(0, 0, -0.04, 0.36, 0.10, colour, sides=40, edge=0.03)
            post(0, 0, 0.06, 0.28, 0.015, colour + '*0.82', sides=40, edge=0.004)
        digit(0, -0.16, -0.95, 0.36, number)


def rope(points, radius=0.07, colour='pale straw'):
    """A rope of three twisted strands."""
    line = smooth(points, 14)
    far = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(line, axis=0), axis=1))])
    t = np.linspace(0, far[-1], max(20, int(far[-1] / radius * 2.2)))
    line = np.stack([np.interp(t, far, line[:, i]) for i in range(3)], 1)
    ways = np.gradient(line, axis=0)
    ways /= np.linalg.norm(ways, axis=1, keepdims=True)
    side = np.cross(ways, (0, -1, 0.01))
    side /= np.linalg.norm(side, axis=1, keepdims=True)
    other = np.cross(ways, side)
    for k in range(3):
        a = (t / radius * 0.55 + k * 2 * math.pi / 3)[:, None]
        tube(line + (side * np.cos(a) + other * np.sin(a)) * radius * 0.55, radius * 0.62, colour, 8, tint=(0.9, 1.0, 1.1)[k])


def athlete(pose='stand', colour='wax'):
    """A hen with a headband."""
    hen(pose)
    with place(0, -0.12, 0.445):
        lathe(0, 0, 0, [(0.070, 0), (0.079, 0.004), (0.077, 0.026), (0.066, 0.030)], colour, 0.004, 30)


# ---- the farm ----------------------------------------------------------------------------------


def podium(steps=((0, 3, 1), (-1, 2, 2), (1, 1, 3)), wide=0.46):
    """A podium of straw bales. Each step is (place from left to right, number of bales, winner from 1 to 3)."""
    for at, high, number in steps:
        for k in range(high):
            bale(at * wide, 0, k * 0.265, 0, 1.0)
        with facing(at * wide, -0.15, high * 0.265 - 0.14):
            post(0, 0, 0, 0.115, 0.03, ('gold', 'silver', 'bronze')[number - 1], sides=30, edge=0.01)
        digit(at * wide, -0.20, high * 0.265 - 0.14, 0.15, number)


@model(1, 1, 1.5)
def straw_podium():
    with place(0, 0, 0, VIEWER, size=0.98):
        podium()
        with place(0, 0, 0.795, 0.1, size=0.95):
            athlete()
        with place(-0.46, 0, 0.72):
            cheese(0.19, 0.15)
        with place(0.46, 0, 0.265, 0.2, size=0.80):
            hen('sleep')


def lane():
    slab([(-0.94, -0.94), (0.94, -0.94), (0.94, 0.94), (-0.94, 0.94)], 0.05, 'grass*1.2', 0.02)
    for x in (-0.46, 0.46):
        box(x, 0, 0.045, 0.06, 1.84, 0.012, 'chalk', 0.004)
    for i in range(8):
        for k in range(2):
            box(-0.40 + 0.115 * i, 0.70 + 0.115 * k, 0.045, 0.112, 0.112, 0.014, ('chalk', 'night')[(i + k) % 2], 0.002)
    for x, y in ((-0.72, -0.3), (-0.72, 0.3)):
        bale(x, y, 0.05, RIGHT, 1.0)
    for x, y in ((-0.72, 0.82), (0.72, 0.82)):
        post(x, y, 0.05, 0.035, 1.55, 'chalk', sides=12)
        ball(x, y, 1.62, 0.06, 'gold')
    for i in range(9):
        with place(-0.64 + 0.16 * i, 0.80, 1.52 - 0.10 * math.sin((i + 0.5) / 9 * math.pi), tilt=math.pi / 2):
            slab([(-0.075, 0), (0, -0.22), (0.075, 0)], 0.02, ('wax', 'yellow', 'blue', 'chalk')[i % 4], 0.004)


def run(beat):
    """A hen runs on the rolling cheese, which turns once in four pictures."""
    with place(0, -0.25, 0.05, RIGHT):
        with place(0, 0, 0.52):
            cheese(0.52, 0.48, -beat * math.pi / 2)
        with place(0, 0, 1.03 + 0.04 * (beat % 2), RIGHT, size=1.15):
            athlete(('walk1', 'stand', 'walk2', 'stand')[beat])


moving('cheese_race', 2, 2, 1.9, lane, cheese=(lambda: run(0), (0, 0, 0.1)))
for _beat in (1, 2, 3):
    model(2, 2, 1.9, f'cheese_race.cheese{_beat + 1}', shadow=False)(lambda beat=_beat: run(beat))


# ---- the windows ---------------------------------------------------------------------------------


@picture('fitness_left', (-1.2, -0.95, 3.2, 3.3))
def fitness_left():
    with place(-0.14, 0.3, -0.42, size=1.42):
        podium(((0, 4, 1), (-1, 3, 2), (1, 2, 3)), 0.47)
        with place(0, 0, 1.06, 0.1, size=1.5):
            athlete()
            medal(0, -0.20, 0.36, 0.16)
        with place(-0.47, 0, 1.015):
            cheese(0.22, 0.18)
        with place(0.47, 0, 0.53, -0.3, size=0.9):
            hen('sleep')
    lawn(-1.15, 2.9, 5, -2.2)
    rope([(0.5, -0.4, -0.20), (1.2, -0.45, -0.30), (2.0, -0.45, -0.22), (2.95, -0.45, -0.30)], 0.075)
    ribbon_bow(2.2, -0.6, -0.2, 0.34, 'wax')


@picture('fitness_right', (-3.2, -0.95, 1.2, 3.3))
def fitness_right():
    post(0.0, 0.4, -0.4, 0.05, 3.35, 'chalk', sides=16)
    ball(0.0, 0.4, 3.02, 0.10, 'gold')
    rows, columns = 12, 30
    t, u = np.meshgrid(np.linspace(0, 1, columns), np.linspace(0, 1, rows))
    points = np.stack([0.04 + 1.08 * t, 0.35 - 0.16 * np.sin(t * 8) * t, 2.86 - 0.80 * u + 0.07 * np.sin(t * 7)], -1).reshape(
        -1, 3
    )
    field = (np.floor(t * 5.999) + np.floor(u * 3.999)).astype(int) % 2
    tint = np.where(field[..., None] == 0, np.array((0.85, 0.05, 0.04)), np.array((1.0, 0.97, 0.92))).reshape(-1, 3)
    add(
        points,
        np.stack([0.6 * np.cos(t * 8), -np.ones_like(t), 0 * t], -1).reshape(-1, 3),
        [grid_faces(rows, columns)],
        'ground',
        tint,
        False,
    )
    with place(0.22, 0.1, -0.42, 0.35, size=2.3):
        sheep('stand')
    lawn(-2.9, 1.15, 6, 2.2)
    rope([(0.32, -0.95, 0.55), (-0.4, -0.9, 0.2), (-1.1, -0.5, -0.18), (-2.0, -0.45, -0.24), (-2.95, -0.45, -0.28)], 0.075)


@picture('fitness_top', (-1.1, -1.8, 13.1, 1.1), lift=0)
def fitness_top():
    for side, flip in both:
        rope([(flip(x), -0.1, z) for x, z in ((-0.35, 0.28), (0.5, 0.0), (1.5, 0.12), (2.5, -0.02), (3.4, 0.1))], 0.085)
        for i, (x, z) in enumerate(((0.12, 0.08), (0.95, 0.03), (1.70, 0.08), (2.42, 0.0))):
            medal(
                flip(x),
                -0.4,
                z,
                (0.80, 0.62, 0.56, 0.5)[i],
                ('gold', 'silver', 'bronze', 'gold')[i],
                (1, 2, 3, 1)[i],
                (('wax', 'chalk'), ('blue', 'yellow'))[i % 2],
            )


@picture('fitness_crest', (-3.6, -0.9, 3.6, 0.9), lift=0)
def fitness_crest():
    """Weights of cheese at both ends of the window's header, which looks like the bar between them."""
    for side in (-1, 1):
        for at, r, wide in ((2.54, 0.74, 0.34), (2.88, 0.60, 0.28), (3.18, 0.42, 0.22)):
            with place(side * at, 0, 0, side * (math.pi / 2 - 0.42)):
                cheese(r, wide)
        tube([(side * 3.2, 0, 0), (side * 3.48, 0, 0)], 0.10, 'silver', 16)


@picture('fitness_sign', (-0.85, -0.85, 0.85, 0.85), lift=0)
def fitness_sign():
    """A hen that lifts two cheeses."""
    with place(0, 0, -0.80, size=2.3):
        athlete()
    for side in (-1, 1):
        tube(
            smooth([(side * 0.26, 0.0, -0.20), (side * 0.42, -0.15, 0.04), (side * 0.30, -0.35, 0.49)], 6),
            np.linspace(0.11, 0.07, 13),
            'cream',
            14,
        )
        ball(side * 0.30, -0.40, 0.51, 0.085, 'white')
    with place(0, -0.40, 0.51, pitch=0.05):
        barbell()


@room
def games():
    """A mown meadow with a track, and spectators on bales of straw."""
    xs, ys = np.meshgrid(np.linspace(-60, 60, 61), np.linspace(-5, 75, 321))
    mown = np.where(np.floor(ys / 2.0) % 2 == 0, 1.0, 0.78)[..., None]
    points = np.stack([xs, ys, 0 * xs], -1).reshape(-1, 3)
    tint = (np.array((0.28, 0.60, 0.06)) * mown).reshape(-1, 3)
    add(points, np.tile((0, 0, 1.0), (len(points), 1)), [grid_faces(*xs.shape)], 'ground', tint, False)
    a, r = np.meshgrid(np.linspace(0, 2 * math.pi, 181), (4.6, 8.2))
    oval = lambda r, a, z: np.stack([2.3 * r * np.cos(a), 10.5 + r * np.sin(a), z + 0 * a], -1)
    add(
        oval(r, a, 0.02).reshape(-1, 3),
        np.tile((0, 0, 1.0), (362, 1)),
        [grid_faces(2, 181)],
        'brick*1.5',
        np.ones((362, 3)),
        False,
    )
    for lane_ in np.linspace(4.6, 8.2, 5):
        tube(oval(lane_, np.linspace(0, 2 * math.pi, 181), 0.02), 0.055, 'chalk', 6)
    dice = random.Random(8)
    for row in range(3):  # the stands
        for i in range(-10, 11):
            x, y, z = i * 1.5, 21 + row * 1.6, 0.3 + row * 0.95
            box(x, y, 0, 1.5, 1.5, z + 0.05, 'plank', 0.02)
            bale(x, y, z, 0, 2.8)
            if dice.random() < 0.8:
                with place(x, y, z + 0.75, dice.uniform(-0.5, 0.5), size=2.6):
                    dice.choice((hen, hen, sheep))('stand')
    for i in range(-7, 8):
        x = i * 2.4
        post(x, 26, 0, 0.09, 7.2, 'chalk', sides=10)
        with facing(x + 0.1, 26, 7.1):
            slab([(0, 0), (0, -1.2), (1.9, -0.6)], 0.05, ('wax', 'yellow', 'blue', 'chalk')[i % 4], 0.01)
    for i in range(-12, 13):
        x, y = i * 3.6 + dice.uniform(-1, 1), 38 + dice.uniform(-3, 3)
        foliage([(x, y, 2.2, 2.3), (x + 1.2, y, 1.7, 1.6), (x - 1.2, y, 1.8, 1.7)], 'leaf', 0.7, 0.8)
