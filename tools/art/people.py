"""The people and animals on the map, as solids that models can place. They face -y."""

from parts import *


# skin, hair, hair style, coat, trousers or skirt, hat, bib, more
PEOPLE = {
    'alfred': dict(hair='silver', style='bald', coat='black', legs='iron', more=('shirt', 'bow', 'moustache', 'tray')),
    'lucas': dict(hair='orange*0.7', coat='red', legs='blue', hat='cap', hat_colour='red', more=('freckles',)),
    'irma': dict(hair='silver', style='long', coat='purple', dress='purple', hat='straw', more=('lashes', 'glasses', 'vest')),
    'gustav': dict(hair='tile*0.7', coat='green', legs='dark', hat='beret', hat_colour='rose', bib='cream', more=('beard',)),
    'nicolas': dict(hair='wood', coat='blue*0.5', legs='white', hat='captain', more=('buttons', 'moustache')),
    'grandpa': dict(hair='white', style='bald', coat='green', legs='wood', hat='straw', more=('beard', 'braces')),
    'maggy': dict(hair='tile', coat='yellow', legs='teal', hat='scarf', hat_colour='rose', bib='teal', more=('lashes',)),
    'paggy': dict(hair='tile', coat='teal', legs='blue', hat='cap', hat_colour='yellow', more=('moustache',)),
    'duby': dict(hair='tile', coat='orange', legs='blue', hat='cap', hat_colour='green', more=('freckles',)),
    'star': dict(hair='yellow', style='long', coat='rose', dress='rose', more=('lashes',)),
    'lara': dict(hair='dark', style='long', coat='lime', dress='white', hat='scarf', hat_colour='red', more=('lashes', 'apron')),
    'tom': dict(hair='wood', coat='sky', legs='iron', more=('phones', 'glasses')),
}


def person(name, x=0, y=0, z=0, turn=math.pi / 4, size=1.0, seated=False, wave=False, step=0, hammer=None):
    """`step` is the left foot's way ahead, `hammer` how high the hammer is lifted, from 0 to 1."""
    who = dict(skin='skin', style='short', legs='blue', dress=None, hat=None, hat_colour='straw', bib=None, more=())
    who.update(PEOPLE[name])
    more = who['more']
    with place(x, y, z, turn, size=size):
        if who['dress']:
            lathe(0, 0, 0.08, [(0, 0), (0.17, 0.0), (0.19, 0.03), (0.11, 0.26), (0, 0.26)], who['dress'], 0.03)
        for side in (-1, 1):
            if seated:
                tube([(side * 0.06, 0, 0.2), (side * 0.07, -0.13, 0.21), (side * 0.07, -0.16, 0.05)], 0.05, who['legs'])
            elif not who['dress']:
                tube([(side * 0.06, side * step, 0.04), (side * 0.058, 0, 0.28)], [0.052, 0.062], who['legs'])
            else:
                tube([(side * 0.05, 0, 0.02), (side * 0.05, 0, 0.12)], 0.03, 'skin')
            ball(side * 0.065, side * step - 0.03, 0.03 + max(0, side * step) * 0.4, 0.05, 'dark', 0.7, 12)
        lathe(0, 0, 0.23, [(0, 0), (0.115, 0), (0.128, 0.08), (0.115, 0.22), (0.05, 0.29), (0, 0.29)], who['coat'], 0.04)
        for side in (-1, 1):
            hand = (side * 0.2, -0.07, 0.66) if wave and side > 0 else (side * 0.17, -0.11, 0.33)
            if step and 'tray' not in more:
                hand = (side * 0.17, side * step * -1.2 - 0.04, 0.32)
            if 'tray' in more and side > 0:
                hand = (0.2, -0.16, 0.46)
            if hammer is not None and side < 0:
                hand = (-0.19, -0.2 + 0.1 * hammer, 0.36 + 0.3 * hammer)
                head = (hand[0], hand[1] - 0.16 + 0.15 * hammer, hand[2] + 0.05 + 0.12 * hammer)
                tube([hand, head], 0.016, 'wood', 8)
                tube(
                    [
                        (head[0], head[1] + dy, head[2] + dz)
                        for dy, dz in ((-0.05 * hammer, -0.05 + 0.05 * hammer), (0.05 * hammer, 0.05 - 0.05 * hammer))
                    ],
                    0.035,
                    'iron',
                    10,
                )
            tube(smooth([(side * 0.1, 0, 0.46), (side * 0.175, -0.01, 0.4), hand], 4), [0.045] * 9, who['coat'], 10)
            ball(*hand, 0.038, 'skin', sides=12)
        if 'tray' in more:
            post(0.2, -0.2, 0.5, 0.1, 0.015, 'silver')
            lathe(0.2, -0.2, 0.515, [(0.07, 0), (0.06, 0.045), (0, 0.065)], 'silver', 0.03)
        if 'shirt' in more:
            ball(0, -0.075, 0.4, 0.062, 'white', 1.35, 14)
        if 'bow' in more:
            [ball(s * 0.028, -0.118, 0.487, 0.026, 'red', 0.8, 10) for s in (-1, 1)]
        if 'stripes' in more:
            [
                lathe(0, 0, 0.27 + i * 0.06, [(0.12, 0), (0.131, 0.0), (0.131, 0.025), (0.12, 0.025)], 'blue', 0.004)
                for i in range(3)
            ]
        if 'buttons' in more:
            [ball(s * 0.035, -0.122, 0.31 + i * 0.05, 0.012, 'gold', sides=8) for s in (-1, 1) for i in range(3)]
        if 'braces' in more:
            [tube([(s * 0.05, -0.122, 0.28), (s * 0.06, -0.108, 0.46)], 0.013, 'dark', 6) for s in (-1, 1)]
        if 'apron' in more:
            box(0, -0.125, 0.17, 0.15, 0.05, 0.23, 'white', 0.02, tilt=-0.14)
        if 'vest' in more:
            lathe(0, 0, 0.3, [(0.125, 0), (0.14, 0.02), (0.132, 0.13), (0.105, 0.17)], 'orange', 0.02)
            lathe(0, 0, 0.36, [(0.142, 0), (0.141, 0.03)], 'iron', 0.002)
        if who['bib']:
            lathe(0, 0, 0.2, [(0.118, 0), (0.134, 0.03), (0.134, 0.12)], who['bib'], 0.01)
            box(0, -0.118, 0.29, 0.15, 0.04, 0.13, who['bib'], 0.02, tilt=-0.14)
            [tube([(s * 0.06, -0.125, 0.4), (s * 0.075, -0.085, 0.48)], 0.016, who['bib'], 6) for s in (-1, 1)]
        _head(who, more)


def _head(who, more):
    with place(0, 0, 0.67, tilt=-0.32):  # looks up to the viewer
        ball(0, 0, 0, 0.165, who['skin'], 0.96, 24)
        for side in (-1, 1):
            ball(side * 0.16, 0.01, 0.0, 0.035, who['skin'], sides=10)
            ball(side * 0.058, -0.148, 0.012, 0.024, 'night', 1.35, 12)
            ball(side * 0.05, -0.168, 0.026, 0.008, 'white', sides=6)
            ball(side * 0.088, -0.128, -0.04, 0.026, 'pink', 0.7, 10)
            if 'lashes' in more:
                tube(
                    [(side * 0.045, -0.157, 0.045), (side * 0.07, -0.15, 0.046), (side * 0.088, -0.138, 0.038)], 0.006, 'night', 5
                )
            elif 'glasses' not in more:
                tube(
                    [(side * 0.038, -0.15, 0.068), (side * 0.06, -0.142, 0.076), (side * 0.082, -0.134, 0.07)],
                    0.007,
                    who['hair'] + '*0.8',
                    5,
                )
            if 'glasses' in more:
                tube(
                    [(side * 0.058 + 0.043 * math.cos(a), -0.162, 0.015 + 0.043 * math.sin(a)) for a in np.linspace(0, 6.28, 17)],
                    0.005,
                    'wood',
                    6,
                )
        ball(0, -0.168, -0.018, 0.022, who['skin'] + '*0.93', sides=10)
        if 'moustache' in more:
            [ball(s * 0.032, -0.16, -0.045, 0.03, who['hair'], 0.5, 10, stretch=1.4) for s in (-1, 1)]
        elif 'beard' not in more:
            tube(smooth([(-0.045, -0.149, -0.052), (0, -0.152, -0.078), (0.045, -0.149, -0.052)], 4), 0.008, 'rose*0.6', 5)
        if 'beard' in more:
            ball(0, -0.07, -0.09, 0.12, who['hair'], 0.85, 16)
            [ball(s * 0.1, -0.055, -0.06, 0.06, who['hair'], 1.2, 10) for s in (-1, 1)]
            [ball(s * 0.03, -0.158, -0.045, 0.03, who['hair'], 0.55, 10, stretch=1.3) for s in (-1, 1)]
        hair = who['hair']
        if who['style'] == 'bald':
            [ball(s * 0.13, 0.035, 0.02, 0.07, hair, 1.1, 12) for s in (-1, 1)]
            ball(0, 0.1, 0.0, 0.1, hair, sides=14)
        else:
            ball(0, 0.025, 0.035, 0.172, hair, 0.98, 22)
            low = 0.045 if who['hat'] else 0  # under a hat the fringe sits lower
            for i in range(5):
                ball(
                    -0.09 + i * 0.045,
                    -0.115 - 0.012 * (2 - abs(i - 2)) - low * 0.12,
                    0.115 - low,
                    0.045 - low * 0.3,
                    hair,
                    0.8,
                    12,
                )
            if who['style'] == 'long':
                [ball(s * 0.135, 0.04, -0.08, 0.07, hair, 1.8, 14) for s in (-1, 1)]
                ball(0, 0.1, -0.08, 0.12, hair, 1.3, 14)
            if who['style'] == 'bun' and not who['hat']:
                ball(0, 0.06, 0.2, 0.08, hair)
        hat, colour = who['hat'], who['hat_colour']
        if hat == 'straw':
            lathe(0, 0.02, 0.09, [(0.27, -0.02), (0.16, 0.02), (0.14, 0.1), (0, 0.13)], 'straw', 0.03)
            lathe(0, 0.02, 0.1, [(0.165, 0), (0.158, 0.035)], 'rose', 0.002)
        if hat == 'cap':
            lathe(0, 0.01, 0.07, [(0.178, 0), (0.172, 0.06), (0.1, 0.12), (0, 0.14)], colour, 0.04)
            ball(0, -0.15, 0.08, 0.12, colour, 0.18, 16)
        if hat == 'captain':
            lathe(0, 0.01, 0.08, [(0.175, 0), (0.175, 0.05), (0.21, 0.1), (0, 0.14)], 'white', 0.02)
            lathe(0, 0.01, 0.075, [(0.18, 0), (0.18, 0.045)], 'blue*0.4', 0.002)
            ball(0, -0.15, 0.08, 0.1, 'black', 0.18, 16)
            ball(0, -0.185, 0.125, 0.026, 'gold', sides=10)
        if hat == 'beret':
            ball(0.03, 0.02, 0.135, 0.17, colour, 0.38, 20)
            post(0.03, 0.02, 0.19, 0.012, 0.03, colour)
        if hat == 'scarf':
            ball(0, 0.03, 0.05, 0.178, colour, 0.95, 22)
            [
                ball(*p, 0.012, 'white', sides=6)
                for p in ((0.05, -0.1, 0.17), (-0.06, -0.08, 0.18), (0, -0.02, 0.22), (0.11, -0.02, 0.17))
            ]
        if 'phones' in more:
            tube([(0.175 * math.cos(a), 0.0, 0.02 + 0.19 * math.sin(a)) for a in np.linspace(0, math.pi, 13)], 0.016, 'iron', 8)
            [ball(s * 0.178, 0, 0.0, 0.055, 'red', sides=14) for s in (-1, 1)]


# ---- animals -------------------------------------------------------------------------------------


def hen(pose='stand'):
    step = {'walk1': 0.05, 'walk2': -0.05}.get(pose, 0)
    down = {'eat': 1, 'sleep': 0.35}.get(pose, 0)
    low = 0.09 if pose == 'sleep' else 0
    with place(0, 0, -low):
        if pose != 'sleep':
            for side in (-1, 1):
                tube([(side * 0.05, side * step, 0.015), (side * 0.045, 0.01, 0.13)], 0.013, 'orange', 6)
                [
                    tube([(side * 0.05, side * step, 0.012), (side * 0.05 + t, side * step - 0.05, 0.01)], 0.01, 'orange', 5)
                    for t in (-0.025, 0, 0.025)
                ]
        ball(0, 0.02, 0.22, 0.145, 'white', 0.95, 22)
        ball(0, 0.14, 0.28, 0.075, 'white', 1.2, 14, tilt=-0.5)
        [ball(0.03 * i, 0.18, 0.36 - 0.02 * abs(i), 0.035, 'white', 1.7, 10, tilt=-0.4) for i in (-1, 0, 1)]
        for side in (-1, 1):
            ball(side * 0.125, 0.03, 0.22, 0.085, 'cream', 0.75, 14, tilt=0.2, stretch=0.45)
        with place(0, -0.09, 0.3, tilt=down * 1.5):
            ball(0, -0.015, 0.05, 0.075, 'white', 1.25, 16)
            ball(0, -0.03, 0.13, 0.072, 'white', sides=16)
            lathe(0, -0.09, 0.125, [(0.026, 0), (0.0, 0.06)], 'orange', 0.005, 10, tilt=math.pi / 2)
            for i in range(3):
                ball(0, -0.055 + i * 0.032, 0.205 + 0.008 * (i == 1), 0.027, 'apple', 1.1, 10)
            ball(0, -0.095, 0.085, 0.022, 'apple', 1.3, 10)
            for side in (-1, 1):
                if pose == 'sleep':
                    tube([(side * 0.06, -0.065, 0.14), (side * 0.068, -0.045, 0.135)], 0.006, 'night', 5)
                else:
                    ball(side * 0.056, -0.065, 0.145, 0.013, 'night', sides=8)


def cow(pose='stand'):
    step = {'walk1': 0.07, 'walk2': -0.07}.get(pose, 0)
    lying = pose == 'sleep'
    low = 0.17 if lying else 0
    with place(0, 0, -low):
        if lying:
            [ball(side * 0.16, y, 0.22, 0.07, 'white', 0.7, 12, tilt=0.2, stretch=0.8) for side in (-1, 1) for y in (-0.22, 0.2)]
        else:
            for side in (-1, 1):
                for y in (-0.21, 0.22):
                    foot = y + step * side * (1 if y < 0 else -1)
                    tube([(side * 0.12, foot, 0.05), (side * 0.12, y, 0.32)], [0.05, 0.062], 'white', 12)
                    post(side * 0.12, foot, 0, 0.054, 0.07, 'dark')
        box(0, 0.02, 0.24, 0.4, 0.68, 0.34, 'white', 0.15)
        for x, y, z, r in (
            (0.19, -0.12, 0.45, 0.1),
            (0.195, 0.2, 0.38, 0.085),
            (-0.19, 0.05, 0.46, 0.11),
            (0.02, 0.13, 0.575, 0.12),
            (-0.08, -0.16, 0.57, 0.08),
            (-0.19, 0.27, 0.35, 0.07),
        ):
            side = abs(x) > 0.15
            ball(x, y, z, r, 'black', 1 if side else 0.16, 16, stretch=0.16 if side else 1)
        ball(0, 0.2, 0.25, 0.085, 'pink', 0.7, 14)
        tube(smooth([(0, 0.35, 0.5), (0.03, 0.42, 0.4), (0.02, 0.41, 0.26)]), 0.016, 'white', 8)
        ball(0.02, 0.41, 0.24, 0.035, 'black', 1.4, 10)
        with place(0, -0.33, 0.56, tilt=0.95 if pose == 'eat' else 0.15 if lying else 0):
            box(0, -0.08, -0.1, 0.25, 0.24, 0.24, 'white', 0.1)
            box(0, -0.19, -0.13, 0.22, 0.15, 0.15, 'pink', 0.07)
            ball(-0.08, -0.16, 0.06, 0.075, 'black', 0.9, 14)
            for side in (-1, 1):
                ball(side * 0.045, -0.268, -0.03, 0.016, 'rose*0.5', sides=8)
                ball(side * 0.17, -0.03, 0.06, 0.065, 'black' if side < 0 else 'white', 0.45, 12, pitch=side * 0.35)
                tube(
                    smooth([(side * 0.075, -0.02, 0.12), (side * 0.12, -0.03, 0.17), (side * 0.11, -0.04, 0.22)]),
                    np.linspace(0.026, 0.01, 13),
                    'cream',
                    8,
                )
                if lying:
                    tube([(side * 0.05, -0.2, 0.05), (side * 0.09, -0.19, 0.045)], 0.008, 'night', 5)
                else:
                    ball(side * 0.075, -0.19, 0.055, 0.022, 'night' if side > 0 else 'white', 1.2, 10)
                    ball(side * 0.075, -0.2, 0.055, 0.015, 'night', 1.2, 8)
            ball(0, -0.01, 0.135, 0.05, 'white', 0.7, 12)
        lathe(0, -0.3, 0.35, [(0, 0), (0.05, 0), (0.03, 0.06), (0, 0.07)], 'gold', 0.01)


def sheep(pose='stand'):
    step = {'walk1': 0.05, 'walk2': -0.05}.get(pose, 0)
    lying = pose == 'sleep'
    low = 0.13 if lying else 0
    with place(0, 0, -low):
        if not lying:
            for side in (-1, 1):
                for y in (-0.14, 0.16):
                    tube([(side * 0.09, y + step * side * (1 if y < 0 else -1), 0.0), (side * 0.09, y, 0.25)], 0.034, 'iron', 10)
        ball(0, 0.02, 0.32, 0.21, 'cream', 0.92, 20, stretch=0.9)
        n = 75
        k = np.arange(n) + 0.5
        up = 1 - 2 * k / n
        flat = np.sqrt(1 - up * up)
        around = k * 2.39996
        for a, b, c in zip(flat * np.cos(around), flat * np.sin(around), up):
            ball(a * 0.205, 0.02 + b * 0.27, 0.33 + c * 0.185, 0.062, 'white', 1, 10, tint=random.uniform(0.92, 1.05))
        ball(0, 0.3, 0.36, 0.055, 'white')
        with place(0, -0.26, 0.42, tilt=0.9 if pose == 'eat' else 0.1 if lying else 0):
            ball(0, -0.05, -0.01, 0.1, 'iron', 1.15, 18, tilt=0.5)
            [ball(math.cos(a) * 0.06, -0.015 + math.sin(a) * 0.05, 0.1, 0.055, 'white', 0.9, 10) for a in np.arange(5) * 1.257]
            for side in (-1, 1):
                ball(side * 0.125, -0.01, 0.03, 0.05, 'iron', 0.45, 12, pitch=side * 0.5)
                if lying:
                    tube([(side * 0.03, -0.145, 0.02), (side * 0.065, -0.135, 0.015)], 0.008, 'white', 5)
                else:
                    ball(side * 0.046, -0.128, 0.03, 0.024, 'white', sides=10)
                    ball(side * 0.046, -0.148, 0.028, 0.012, 'night', sides=8)
            ball(0, -0.13, -0.07, 0.02, 'pink', 0.7, 8)
