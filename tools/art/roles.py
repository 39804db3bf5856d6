"""The characters of the opening story: the player and the grey men of the city, with their expressions."""

import math
import numpy as np
import kit
from kit import box, lathe
from cast import *

EYES.update(
    arriving=dict(up=52, low=16, look=(-1.18, 0.06), brows=(0.03, 0.0, 0.08)),
    weary=dict(up=20, low=24, brows=(0.05, -0.05, -0.02)),
    longing=dict(up=50, low=26, look=(-0.34, 0.06), brows=(0.09, -0.02, 0.05)),
    dreaming=dict(up=-20, low=20, brows=(0.03, 0.0, 0.05)),
    grieving=dict(up=54, low=20, look=(0.26, -0.30), brows=(0.17, -0.12, 0.02)),
)
MOUTHS.update(flat=dict(wide=0.20, smile=-0.03), wistful=dict(wide=0.20, smile=0.045), blissful=dict(wide=0.30, smile=0.14))


def hero(name, arms, carry=None, nod=(0, -0.03, 0), body={}):
    """The player, who wears a yellow jersey in the whole story."""

    def dress(body, head, on_head):
        body.legs('denim', 0.30, 1.05, over=0.04)
        body.shoes('chocolate', 'linen', 1.1)
        body.coat('sunny')
        collar(body, 'linen')
        for s in (-1, 1):
            body.cuff(s, 'sunny*0.9', 1.06, 0.13, 1.0)
        if carry:
            carry(body)
        else:
            hands(body, 0.5)
        with on_head():
            short_hair(head, 1, 1.15)

    CAST[name] = dict(
        turn=0,
        head=0.97,
        nod=nod,
        look=BUSTS['user_ava']['look'],
        dress=dress,
        body=dict(hip=1.95, neck=3.40, feet=0.30, leg=0.25, step=0.12, arms=arms) | body,
    )


def clerk(body, head, on_head):
    """A grey man of the city: coat, bowler hat, case and umbrella."""
    n, h = body.neck, body.hip
    body.legs('pinstripe', 0.2, 0.95)
    body.shoes('polish', 'lash', 1.1)
    long = loft(
        [
            (h - 0.95, body.hips * 1.30, 0.62),
            (h - 0.3, body.hips * 1.22, 0.58),
            (h + 0.3, body.hips * 1.08, 0.52),
            (h + 0.7, body.waist, 0.50),
        ]
    )
    coat = join(0.10, grown(body.trunk, 0.04), long)
    body.coat('office', shape=coat)
    tube([body.on(0.02, z, 0.0, coat) for z in np.linspace(h - 0.9, n - 0.6, 9)], 0.014, 'umbrella', 8)
    for i in range(4):
        ball(*body.on(0.12, h - 0.1 + i * 0.34, 0.02, coat), 0.05, 'umbrella', sides=12)
    for s in (-1, 1):
        sculpt(
            patch(coat, [(s * 0.05, n + 0.02), (s * 0.40, n + 0.02), (s * 0.50, n - 0.36), (s * 0.06, n - 0.72)], 0.05),
            'office*1.25',
            0.026,
            None,
            1.0,
            (0, -0.2, n - 0.4),
        )
    collar(body, 'linen', 0.38, 0.18, 0.04)
    hands(body, 1.35, 'umbrella')
    (a, b, c), (x, y, z) = body.wrists()
    tube([(a, b - 0.10, c - 0.25), (a, b - 0.12, n + 3.1)], 0.035, 'umbrella', 10)
    with place(a + 0.25, b + 0.25, n + 2.15):
        lathe(0, 0, 0, [(1.75, 0), (1.66, 0.26), (1.30, 0.58), (0.70, 0.84), (0.05, 0.95)], 'umbrella', 0.12, 8)
        lathe(0, 0, -0.015, [(0.05, 0.93), (0.70, 0.82), (1.30, 0.56), (1.66, 0.24), (1.75, 0)], 'umbrella*0.6', 0.12, 8)
        for k in range(8):
            ball(1.74 * math.cos(k * math.pi / 4 + 0.1), 1.74 * math.sin(k * math.pi / 4 + 0.1), 0, 0.04, 'silver', sides=8)
    with place(x, y, z - 1.05):
        box(0, 0, 0, 0.30, 1.10, 0.74, 'umbrella*1.6', 0.06)
        box(0, 0, 0.34, 0.32, 1.12, 0.05, 'umbrella', 0.01)
        tube(smooth([(0, -0.2, 0.72), (0, -0.16, 0.92), (0, 0.16, 0.92), (0, 0.2, 0.72)], 4), 0.035, 'umbrella', 8)
    with on_head():
        scalp(head, 0.62)
        for s in (-1, 1):
            for a, low in ((74, -2), (106, -18), (126, -22), (150, -24), (172, -24)):
                strand(head, [(s * a, 34), (s * (a + 2), 14), (s * (a + 3), low)], 0.15, 0.07, 0.02, 0.05)
        moustache(head, 0.9, -0.06, 0.02)
        with place(0, 0.06, 0.56, tilt=-0.10):
            lathe(
                0,
                0,
                0,
                [(0.9, -0.02), (1.28, 0.0), (1.36, 0.10), (1.26, 0.07), (0.96, 0.05), (0.94, 0.42), (0.74, 0.74), (0, 0.86)],
                'umbrella*1.5',
                0.08,
                40,
            )
            lathe(0, 0, 0.08, [(0.965, 0), (0.955, 0.16)], 'office', 0.002, 40)


CAST['clerk'] = dict(
    turn=0,
    head=0.98,
    nod=(0, 0.06, 0),
    dress=clerk,
    look=dict(
        hair='silver hair',
        long=1.10,
        wide=0.94,
        jaw=0.95,
        nose=1.2,
        nose_long=1.15,
        lids=4,
        eye=0.88,
        iris='slate',
        old=1,
        skin='pale flesh',
        blush=0.35,
    ),
    body=dict(
        hip=2.05,
        neck=3.75,
        shoulders=0.84,
        chest=0.68,
        waist=0.60,
        hips=0.60,
        deep=0.44,
        sleeve=0.22,
        feet=0.26,
        leg=0.24,
        step=0.30,
        arms=(((-1.10, -0.05, 2.66), (-0.92, -0.72, 3.10)), ((1.16, 0.05, 2.60), (1.22, 0.0, 1.90))),
    ),
)


def longing(body):
    """One hand rises towards the poster, the other holds the office's case."""
    far, near = body.wrists()
    hand(far + (0.02, -0.06, 0.05), (0.15, -0.75, 0.65), (0.2, -0.6, -0.8), 1, 0.22, 0.10)
    hand(near + (0, -0.02, -0.06), (0, -0.1, -1), (-1, 0.2, 0), -1, 1.2, 0.03)
    x, y, z = near
    with place(x, y - 0.05, z - 1.08):
        box(0, 0, 0, 0.28, 1.05, 0.70, 'umbrella*1.6', 0.06)
        tube(smooth([(0, -0.2, 0.68), (0, -0.16, 0.90), (0, 0.16, 0.90), (0, 0.2, 0.68)], 4), 0.035, 'umbrella', 8)


hero(
    'hero_city', (((-1.02, -0.40, 2.50), (-0.66, -1.16, 2.82)), ((1.06, 0.10, 2.40), (1.06, -0.12, 1.68))), longing, (0, -0.08, 0)
)


def treasure(body):
    """The letter on his heart, and the hay that came with it under his nose."""
    near, far = body.wrists()
    with place(0.16, -0.84, 2.46, turn=0.10, tilt=0.14, pitch=0.12):
        letter(1.30, 1.16)
    hand(far + (-0.06, -0.10, 0.02), (-0.95, -0.12, 0.22), (0.1, 1, 0), -1, 0.12, 0.10)
    hand(near + (0.02, -0.04, 0.06), (0.35, -0.55, 0.75), (0.9, 0.1, -0.3), 1, 1.25, 0.02)
    root, tip = near + (0.10, -0.32, -0.25), np.array([-0.46, -1.34, 3.84])
    for i in range(11):
        ear(
            root + (0.05 * math.sin(i * 2.4), 0.04 * math.cos(i * 2.4), 0),
            tip + (0.20 * math.sin(i * 2.4) * (0.4 + i / 11), 0.10 * math.cos(i * 2.4), 0.10 * math.cos(i * 1.7)),
        )
    middle = root + (tip - root) * 0.42
    tube([middle + (0, 0, -0.03), middle + (0, 0, 0.05)], 0.115, 'vest red', 16)


def ear(root, tip, colour='straw', size=1.0):
    """An ear of wheat on its stalk."""
    root, tip = np.array(root, float), np.array(tip, float)
    way = (tip - root) / np.linalg.norm(tip - root)
    side = np.cross(way, (0.2, -1, 0.1))
    side /= np.linalg.norm(side)
    out = np.cross(side, way)
    start = tip - way * 0.52 * size
    tube(smooth([root, (root + start) / 2 + side * 0.03, start, tip - way * 0.05], 4), 0.016 * size, colour + '*0.9', 6)
    for k in range(8):
        for s in (-1, 0, 1):
            at = start + way * (0.03 + k * 0.062) * size
            lean = side * s * 0.9 + out * (0.5 if s == 0 else 0.0)
            lock(
                [at, at + (lean * 0.055 + way * 0.05) * size, at + (lean * 0.05 + way * 0.13) * size],
                0.034 * size,
                0.030 * size,
                colour,
                -out,
                1,
                8,
            )
            if k > 2 and s:
                tube(
                    [at + (lean * 0.05 + way * 0.12) * size, at + (lean * 0.10 + way * 0.34) * size],
                    0.005 * size,
                    'pale straw',
                    4,
                )


def letter(width, height, lines=9):
    """A sheet that was folded in three, written by hand; it stands on its lower edge and looks towards -y."""
    xs, zs = np.linspace(-0.5, 0.5, 13), np.linspace(0, 1, 25)
    across, up = np.meshgrid(xs, zs, indexing='xy')
    bend = lambda x, z: 0.05 * np.abs(((z * 3) % 1) - 0.5) * 1.2 - 0.10 * x * x
    points = np.stack([across * width, bend(across, up), up * height], -1).reshape(-1, 3)
    faces = kit.grid_faces(25, 13)
    normals = np.tile((0, -1.0, 0), (len(points), 1))
    normals[:, 2] = 0.25 * np.sign(((up.ravel() * 3) % 1) - 0.5)
    add(points, normals, [faces], 'paper', np.ones((len(points), 3)), False)
    add(points + (0, 0.012, 0), -normals, [faces], 'paper', np.ones((len(points), 3)), False)
    for i in range(lines):
        start, end = (
            (-0.40, 0.0),
            (-0.40, 0.40),
            (-0.40, 0.37),
            (-0.40, 0.40),
            (-0.40, 0.34),
            (-0.40, 0.39),
            (-0.40, 0.10),
            (0.02, 0.40),
            (0.1, 0.4),
        )[i]
        for xs, zs in script(start * width, end * width, (0.87 - i * 0.10) * height, 0.062):
            tube(np.column_stack([xs, bend(xs / width, zs / height) - 0.008, zs]), 0.0075, 'ink', 5)


def script(start, end, z, high):
    """Words in a running hand, as lines of x and z."""
    while start < end - high:
        letters = min(random.randint(2, 7), max(2, int((end - start) / high / 0.62)))
        tall = [random.choice((0.5, 0.5, 0.55, 0.6, 1.15, 0.5, -0.5)) for _ in range(letters)]
        t = np.linspace(0, letters - 0.02, letters * 14)
        k = t.astype(int)
        a = (t - k) * 2 * math.pi
        up = np.array(tall)[k]
        yield start + high * (t * 0.62 + 0.20 * np.sin(a)), z + high * np.where(
            up > 0, up * 0.5 * (1 - np.cos(a)), up * np.sin(a) * (a > math.pi) * -1 - 0.2 * np.sin(a / 2)
        )
        start += high * (letters * 0.62 + 0.55)


kit.PAINTS.update({'paper': (0.93, 0.84, 0.66, 0.03, 3), 'ink': (0.10, 0.09, 0.22, 0, 5)})
hero(
    'hero_home',
    (((-1.20, -0.45, 2.52), (-0.80, -1.20, 2.92)), ((1.12, -0.20, 2.30), (0.62, -0.92, 2.72))),
    treasure,
    (-0.22, 0.10, -0.10),
)


def baggage(body):
    """A rucksack with a rolled blanket, and one hand up in greeting."""
    n, h = body.neck, body.hip
    near, far = body.wrists()
    hand(near + (-0.02, 0, 0.08), (-0.15, -0.1, 1), (0, -1, 0), 1, 0.10, 0.28)
    hand(far + (0, -0.02, -0.06), (0, -0.3, -1), (-1, 0.2, 0), -1, 0.6, 0.05)
    with place(0, 0.86, h + 0.12):
        box(0, 0, 0, 1.30, 0.72, 1.30, 'case', 0.22)
        box(0, 0.10, 0.86, 1.34, 0.74, 0.52, 'case*1.25', 0.20)
        box(0, 0.42, 0.12, 0.86, 0.28, 0.56, 'case*1.15', 0.12)
        for s in (-1, 1):
            box(s * 0.34, 0.48, 0.30, 0.12, 0.06, 0.92, 'chocolate', 0.02)
            box(s * 0.34, 0.52, 0.76, 0.17, 0.05, 0.15, 'gold', 0.03)
        with place(-0.86, 0.02, 1.50, pitch=math.pi / 2):
            lathe(
                0,
                0,
                0,
                [(0, 0.03), (0.10, 0), (0.27, 0), (0.28, 0.05), (0.28, 1.67), (0.27, 1.72), (0.10, 1.72), (0, 1.69)],
                'vest red',
                0.04,
                32,
            )
            for at in (0.42, 1.22):
                lathe(0, 0, at, [(0.285, 0), (0.30, 0.01), (0.30, 0.09), (0.285, 0.10)], 'chocolate', 0.01, 32)
    with place(-0.62, 0.92, h + 1.88, turn=-0.9, size=0.62):
        robin()
    for s in (-1, 1):
        tube(
            smooth(
                [
                    (s * 0.46, 0.55, h + 1.25),
                    (s * 0.50, 0.15, n + 0.02),
                    (s * 0.52, -0.40, n - 0.45),
                    (s * 0.62, -0.42, h + 0.75),
                    (s * 0.66, 0.25, h + 0.35),
                ],
                5,
            ),
            0.075,
            'chocolate',
            10,
        )


kit.PAINTS.update({'case': (0.46, 0.20, 0.07, 0.12, 6)})
hero(
    'hero_farm',
    (((-1.42, -0.20, 3.20), (-1.72, -0.55, 4.16)), ((1.08, 0.10, 2.40), (1.10, -0.20, 1.70))),
    baggage,
    (-0.80, -0.08, 0.05),
)


def robin():
    """Flies through the whole story; it looks towards -y."""

    def paint(p):
        red = np.clip(0.5 + (0.30 - np.hypot(p[:, 0] * 0.9, (p[:, 2] - 0.60) * 0.72)) / 0.05, 0, 1) * (p[:, 1] < -0.08)
        pale = np.clip((0.34 - p[:, 2]) / 0.06, 0, 1)
        shade = np.ones((len(p), 3))
        shade += pale[:, None] * (np.array([2.6, 3.0, 3.6]) - shade)
        return shade + red[:, None] * (np.array([2.9, 0.75, 0.25]) - shade)

    sculpt(
        join(
            0.22,
            egg(0, 0.02, 0.42, 0.33, 0.42, 0.34),
            egg(0, -0.16, 0.80, 0.27, 0.27, 0.25),
            limb([(0, 0.3, 0.42), (0, 0.92, 0.60)], [0.13, 0.06]),
        ),
        'feather',
        0.025,
        paint,
        1.2,
        (0, 0.2, 0.5),
    )
    for s in (-1, 1):
        lock(
            [(s * 0.28, -0.20, 0.56), (s * 0.36, 0.12, 0.46), (s * 0.20, 0.62, 0.42)],
            0.20 * np.array([0.5, 1, 1, 0.7, 0.2]),
            0.06,
            'feather*0.7',
            (s, 0, 0.1),
            3,
        )
        ball(s * 0.17, -0.34, 0.86, 0.045, 'night', sides=14)
        ball(s * 0.17 + 0.01, -0.375, 0.88, 0.014, 'spark', sides=8)
        tube([(s * 0.10, 0.0, 0.16), (s * 0.11, -0.04, 0.0)], 0.022, 'dark', 6)
    lathe(0, -0.38, 0.83, [(0.05, 0), (0.0, 0.17)], 'oar*0.8', 0.01, 12, tilt=math.pi / 2)


kit.PAINTS.update({'feather': (0.26, 0.17, 0.10, 0.05, 6)})
CAST['uncle'] = CAST['grandpa'] | dict(  # without his hat, in front of the fields that he has lost
    turn=0,
    nod=(0.20, 0.15, 0.07),
    lean=0.0,
    ahead=-0.18,
    dress=lambda body, head, on_head: grandpa(body, head, on_head, hat=False),
    body=CAST['grandpa']['body'] | dict(arms=(((-1.24, -0.10, 2.34), (-0.84, -0.92, 2.24)), CAST['grandpa']['body']['arms'][1])),
)
