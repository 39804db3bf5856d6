"""Presents, chests, locks of the land, and small things that appear and vanish."""

from camera import model, moving
from parts import *


@model(1, 1, 1.0)
def my_gift_box():
    present(0, 0, 0, 0.58, 0.42, 'red', 'yellow')


@model(1, 1, 1.0)
def gift_box_1():
    present(0, 0, 0, 0.54, 0.44, 'purple*1.3', 'pink')


# ---- chests --------------------------------------------------------------------------------------

CHESTS = {
    'bronze': ('wood', 'bronze', 'bronze'),
    'silver': ('blue*0.8', 'silver', 'silver'),
    'golden': ('rose*0.9', 'gold', 'gold'),
}
HINGE = (0, 0.24, 0.32)


def chest(wood, bands):
    """The body of a chest that looks to the lower left."""
    box(0, 0, 0, 0.72, 0.46, 0.3, wood, 0.03)
    for i in range(4):
        box(0, -0.235, 0.01 + i * 0.073, 0.7, 0.02, 0.066, wood, 0.01, tint=random.uniform(0.85, 1.1))
        box(0.365, 0, 0.01 + i * 0.073, 0.02, 0.44, 0.066, wood, 0.01, tint=random.uniform(0.85, 1.1))
    for x in (-0.3, 0.3):
        box(x, 0, 0, 0.09, 0.5, 0.305, bands, 0.015)
    for x in (-0.36, 0.36):
        for y in (-0.23, 0.23):
            box(x, y, 0, 0.09, 0.09, 0.31, bands, 0.02)
    box(0, 0, 0.28, 0.76, 0.5, 0.04, bands, 0.012)


def lid(wood, bands, lock, open_=0.0):
    """A chest's lid, open by an angle. Under an open lid, the treasure is visible."""
    if open_:
        box(0, 0, 0.29, 0.66, 0.4, 0.035, 'night', 0.005)
        [
            lathe(
                random.uniform(-0.27, 0.27),
                random.uniform(-0.15, 0.15),
                0.3 + random.uniform(0, 0.07),
                [(0, 0), (0.055, 0), (0.055, 0.018), (0, 0.018)],
                'gold',
                0.004,
                14,
                tilt=random.uniform(-0.5, 0.5),
                pitch=random.uniform(-0.5, 0.5),
            )
            for _ in range(44)
        ]
        for x, c in ((-0.18, 'ruby'), (0.05, 'magic'), (0.2, 'purple*1.4')):
            lathe(x, -0.06, 0.38, [(0, 0), (0.045, 0.04), (0.03, 0.07), (0, 0.07)], c, 0.003, 8)
    with place(*HINGE, tilt=-open_):
        half = [(0.24 * math.cos(a), 0.2 * math.sin(a)) for a in np.linspace(0, math.pi, 13)]
        for x, wide, colour, grow in (
            (0, 0.72, wood, 1.0),
            (-0.3, 0.09, bands, 1.06),
            (0.3, 0.09, bands, 1.06),
            (-0.365, 0.05, bands, 1.08),
            (0.365, 0.05, bands, 1.08),
        ):
            with place(x - wide / 2, -0.24, 0, RIGHT, math.pi / 2):
                slab([(a * grow, b * grow) for a, b in half], wide, colour, 0.01)
        box(0, -0.49, -0.07, 0.15, 0.04, 0.17, lock, 0.02)
        box(0, -0.515, -0.03, 0.03, 0.02, 0.07, 'night', 0.005)


def seabed(build):
    """The same chest half buried in sand among sea plants."""

    def sunken():
        with place(0.0, 0.02, 0.07, 0.15, 0.06, 0.1):
            build()

    return sunken


def sand():
    lathe(0, 0, -0.02, [(0, 0), (0.5, 0), (0.38, 0.09), (0, 0.12)], 'sand', 0.05)
    blades([(-0.4, -0.1, 0.03)] * 7 + [(0.38, 0.2, 0.03)] * 8 + [(-0.3, 0.3, 0.03)] * 8, 0.4, 'teal', 0.05, 0.5)
    slab(
        [
            (0.3 + 0.1 * r * math.cos(a), -0.33 + 0.1 * r * math.sin(a))
            for a, r in ((i * math.pi / 5, (1, 0.4)[i % 2]) for i in range(10))
        ],
        0.085,
        'orange',
        0.02,
    )
    for x, y, c in ((-0.3, -0.35, 'pink'), (-0.12, -0.4, 'white')):
        lathe(x, y, 0.05, [(0, 0), (0.055, 0.01), (0.03, 0.05), (0, 0.06)], c, 0.01, 9)


for _metal, (_wood, _bands, _lock) in CHESTS.items():
    _body, _shut, _open = (
        (lambda w=_wood, b=_bands: chest(w, b)),
        (lambda w=_wood, b=_bands, k=_lock: lid(w, b, k)),
        (lambda w=_wood, b=_bands, k=_lock: lid(w, b, k, 1.15)),
    )
    moving(_metal + '_chest', 1, 1, 1.2, _body, lid=(_shut, HINGE))
    model(1, 1, 1.2, _metal + '_chest.lid_open', shadow=False, pivot=HINGE)(_open)
    moving(f'sink_{_metal}_chest', 1, 1, 1.2, lambda body=_body: (sand(), seabed(body)()), lid=(seabed(_shut), HINGE))
    model(1, 1, 1.2, f'sink_{_metal}_chest.lid_open', shadow=False, pivot=HINGE)(seabed(_open))


def box_chest():
    crate(0, 0, 0, 0.62, 0.62, 0.5, 'plank')
    tuft(-0.35, -0.3, 0.7)
    for turn in (LEFT, RIGHT):
        with place(0, 0, 0, turn):
            box(0, -0.325, 0.2, 0.66, 0.03, 0.08, 'wood', 0.01, pitch=0.6)
            ball(0, -0.34, 0.24, 0.07, 'gold', 1, 16)


def box_lid():
    [box(0, (i - 1.5) * 0.155, 0.5, 0.64, 0.148, 0.045, 'plank', 0.012, tint=random.uniform(0.86, 1.1)) for i in range(4)]
    [box(x, 0, 0.54, 0.08, 0.64, 0.03, 'wood', 0.01) for x in (-0.22, 0.22)]


def box_open():
    box(0.42, -0.2, 0.02, 0.6, 0.6, 0.05, 'plank', 0.015, pitch=-0.75)
    [ball((i % 5 - 2) * 0.11, (i // 5 - 2) * 0.11, 0.47, 0.07, ('gold', 'apple', 'sky')[i % 3], sides=12) for i in range(25)]


moving('box_chest', 1, 1, 1.0, box_chest, lid=(box_lid, (0, 0, 0.5)))
model(1, 1, 1.0, 'box_chest.lid_open', shadow=False, pivot=(0, 0, 0.5))(box_open)


# ---- locks of the land -----------------------------------------------------------------------------


@model(1, 1, 1.3)
def sell_plate():
    """The sign on land that is for sale."""
    with place(0, 0, 0, math.pi / 4):
        for x in (-0.28, 0.28):
            box(x, 0.03, 0, 0.07, 0.07, 0.95, 'wood', 0.015)
        sign(0, 0, 0.42, 0.82, 0.5, 'cream', frame='plank')
        post(0, -0.055, 0.67, 0.17, 0.03, 'gold', tilt=math.pi / 2, sides=30)
        post(0, -0.08, 0.67, 0.13, 0.02, 'orange', tilt=math.pi / 2, sides=30)
        with place(0, -0.1, 0.67, tilt=math.pi / 2):
            slab(
                [
                    (0.1 * r * math.cos(a), 0.1 * r * math.sin(a))
                    for a, r in ((math.pi / 2 + i * math.pi / 5, (1, 0.45)[i % 2]) for i in range(10))
                ],
                0.025,
                'gold',
                0.005,
            )
        gable(0, 0, 0.93, 0.86, 0.16, 0.12, 'red', 'red', rows=2, over=0.05, tile=0.14, trim='white')
    tuft(0.1, -0.3)
    tuft(-0.28, -0.2)
    tuft(0.3, 0.1, 0.8)
    flower(-0.05, -0.35, 0, 0.14, 'yellow', 'orange', 0.04)


@model(1, 1, 1.1)
def lock():
    """Boards nailed over the way in, and a large padlock."""
    with place(0, 0, 0, math.pi / 4):
        for x in (-0.36, 0.36):
            post(x, 0.03, 0, 0.055, 0.84, 'wood', sides=10)
        for z, pitch in ((0.16, 0.07), (0.6, -0.06)):
            box(0, -0.04, z, 0.98, 0.05, 0.13, 'plank*0.9', 0.015, pitch=pitch)
        box(0, -0.075, 0.38, 1.0, 0.04, 0.12, 'plank', 0.015, pitch=0.5)
        with place(0, -0.16, 0.2):
            tube(
                smooth([(-0.11, 0, 0.26), (-0.11, 0, 0.42), (0, 0, 0.52), (0.11, 0, 0.42), (0.11, 0, 0.26)], 5),
                0.036,
                'silver',
                12,
            )
            box(0, 0, 0, 0.38, 0.15, 0.32, 'gold', 0.05)
            post(0, -0.085, 0.19, 0.042, 0.02, 'night', tilt=math.pi / 2)
            box(0, -0.085, 0.07, 0.036, 0.02, 0.11, 'night', 0.005, taper=0.7)
    tuft(0.1, -0.32)
    tuft(-0.3, -0.12)


def barrier():
    """Weathered posts, a rail and a rope with pennants, from one side of the cell to the other: neighbours join."""
    for x in (-0.5, 0.5):
        post(x, 0, 0, 0.05, 0.7, 'wood', sides=10)
    box(0, -0.03, 0.14, 1.0, 0.045, 0.11, 'plank*0.9', 0.015, pitch=0.05)
    rope = [(x, -0.05, 0.54 + 0.32 * x * x) for x in np.linspace(-0.5, 0.5, 9)]
    tube(rope, 0.016, 'straw', 6)
    for i, colour in enumerate(('red', 'white', 'red', 'white')):
        x = i * 0.24 - 0.36
        with place(x, -0.06, 0.55 + 0.32 * x * x, tilt=math.pi / 2, pitch=0):
            slab([(-0.105, 0), (0, -0.25), (0.105, 0)], 0.02, colour, 0.004)
    tuft(-0.42, -0.1, 0.8)
    tuft(0.2, 0.05, 0.7)


@model(1, 1, 0.9)
def steel_enclosure():
    """A steel barrier along x."""
    barrier()


@model(1, 1, 0.9)
def ribbon_enclosure():
    """The same along y."""
    with place(turn=math.pi / 2):
        barrier()


# ---- small things ------------------------------------------------------------------------------------


@model(1, 1, 1.8, shadow=False, figure=True)
def balloons():
    for i, (x, z, c) in enumerate(
        ((-0.22, 1.1, 'red'), (0.05, 1.3, 'yellow'), (0.28, 1.05, 'sky'), (0.02, 0.95, 'lime'), (-0.1, 1.45, 'pink'))
    ):
        with place(0, 0, 0, math.pi / 4):
            ball(x, -0.04 * (i % 3), z, 0.16, c, 1.2, 22)
            lathe(x, -0.04 * (i % 3), z - 0.235, [(0.035, 0), (0, 0.05)], c, 0.003, 8)
            tube(smooth([(x, -0.04 * (i % 3), z - 0.2), (x * 0.5, 0, z * 0.5), (0, 0, 0.1)]), 0.006, 'white', 5)
            ball(x - 0.055, -0.14 - 0.04 * (i % 3), z + 0.07, 0.03, 'white', 1.4, 8)


for _puff in (1, 2, 3):

    @model(1, 1, 0.8, 'smoke' if _puff == 1 else f'smoke.{_puff}', shadow=False, figure=True)
    def smoke(puff=_puff):
        for i in range(7):
            a = i * 0.9 + puff
            ball(
                0.13 * math.cos(a),
                0.13 * math.sin(a),
                0.07 * math.sin(2.3 * i + puff),
                0.11 + 0.03 * ((i + puff) % 3),
                'snow',
                0.95,
                18,
            )


@model(1, 1, 0.4, 'field.fertilized', shadow=False, room=0.5)
def fertilized_field():
    for y in (-0.44, -0.22, 0.0, 0.22, 0.44):
        [
            ball(
                x,
                y + random.uniform(-0.03, 0.03),
                0.06,
                random.uniform(0.014, 0.022),
                ('sky', 'purple*1.5', 'white')[k % 3],
                sides=8,
            )
            for k, x in enumerate(np.arange(-0.42, 0.44, 0.07))
        ]


@model(1, 1, 0.4, 'tree.fertilized', shadow=False, room=0.5)
def fertilized_tree():
    for i in range(46):
        a, r = i * 2.4, random.uniform(0.16, 0.36)
        ball(
            r * math.cos(a), r * math.sin(a), 0.015, random.uniform(0.015, 0.026), ('sky', 'purple*1.5', 'white')[i % 3], sides=8
        )
