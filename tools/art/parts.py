"""Parts of buildings, made from the kit's solids. Parts for walls face -y; turn=RIGHT puts them on a wall that faces the lower
right.
"""

from kit import *


# ---- walls ---------------------------------------------------------------------------------


def boards(x, y, z, width, depth, height, colour, board=0.2, flat=False):
    """A house of upright boards (flat: lying ones), each with its own shade."""
    box(x, y, z, width - 0.04, depth - 0.04, height, 'night' if is_worn() else colour, 0.01)
    for turn, length, out in ((LEFT, width, depth / 2), (RIGHT, depth, width / 2)):
        with place(x, y, z, turn):
            n = max(1, round((height if flat else length) / board))
            size = (height if flat else length) / n
            for i in range(n):
                if lost(0.1):
                    continue
                tint = random.uniform(0.9, 1.08)
                if flat:
                    box(0, -out + 0.005, i * size, length, 0.05, size * 0.98, colour, 0.014, tint=tint)
                else:
                    box(
                        -length / 2 + (i + 0.5) * size,
                        -out + 0.005,
                        0,
                        size * 0.97,
                        0.05,
                        height * (1 - abs(askew(0.15))),
                        colour,
                        0.014,
                        tint=tint,
                        pitch=askew(0.03),
                    )


def masonry(x, y, z, width, depth, height, colour='stone', course=0.16, length=0.3, mortar='pale stone*0.75'):
    """Walls of stones or bricks, laid in courses."""
    box(x, y, z, width - 0.05, depth - 0.05, height, mortar, 0.01)
    rows = max(1, round(height / course))
    tall = height / rows
    for turn, wide, out in ((LEFT, width, depth / 2), (RIGHT, depth, width / 2)):
        with place(x, y, z, turn):
            for row in range(rows):
                at = -wide / 2
                while at < wide / 2 - 0.02:
                    size = min(wide / 2 - at, length * random.uniform(0.75, 1.3) * (0.55 if row % 2 and at == -wide / 2 else 1))
                    if wide / 2 - at - size < length * 0.4:
                        size = wide / 2 - at
                    box(
                        at + size / 2,
                        -out + 0.02,
                        row * tall + tall * 0.04,
                        size - 0.016,
                        0.08,
                        tall * 0.92,
                        colour,
                        0.025,
                        tint=random.uniform(0.82, 1.14),
                    )
                    at += size


def timbers(x, y, z, width, depth, height, wall='cream', beam='wood'):
    """Plaster between dark beams."""
    box(x, y, z, width, depth, height, wall, 0.02)
    for turn, wide, out in ((LEFT, width, depth / 2), (RIGHT, depth, width / 2)):
        with place(x, y, z, turn):
            for at in (-wide / 2 + 0.05, wide / 2 - 0.05):
                box(at, -out, 0, 0.12, 0.07, height, beam, 0.015)
            for at in (0, height - 0.1):
                box(0, -out - 0.005, at, wide, 0.07, 0.1, beam, 0.015)


def logs(x, y, z, width, depth, height, colour='plank', thick=0.2):
    rows = max(1, round(height / thick))
    thick = height / rows
    for row in range(rows):
        for turn, wide, out in ((LEFT, width, depth / 2), (RIGHT, depth, width / 2)):
            with place(x, y, z, turn):
                for side in (-1, 1):
                    post(
                        -wide / 2 - 0.12,
                        side * out,
                        (row + 0.5 + (0.0 if turn == LEFT else 0.02)) * thick,
                        thick * 0.52,
                        wide + 0.24,
                        colour,
                        pitch=math.pi / 2,
                        sides=14,
                        tint=random.uniform(0.88, 1.08),
                    )
    box(x, y, z, width, depth, height, 'dark', 0.01)


# ---- openings --------------------------------------------------------------------------------


def window(x, y, z, width=0.42, height=0.46, turn=0, frame='white', shutters=None, flowers=False, pane='lamp', bars=True):
    with place(x, y, z, turn):
        box(0, 0, 0, width + 0.12, 0.08, height + 0.1, frame, 0.015)
        box(0, -0.03, 0.05, width, 0.05, height, pane, 0.01)
        if bars:
            box(0, -0.06, 0.05, 0.035, 0.03, height, frame, 0.005)
            box(0, -0.06, 0.03 + height * 0.55, width, 0.03, 0.035, frame, 0.005)
        box(0, -0.04, -0.04, width + 0.2, 0.14, 0.05, frame, 0.015)
        if shutters:
            for side in (-1, 1):
                box(side * (width * 0.75 + 0.08), -0.02, 0.02, width * 0.46, 0.05, height + 0.06, shutters, 0.015)
                for k in range(4):
                    box(
                        side * (width * 0.75 + 0.08),
                        -0.05,
                        0.07 + k * (height - 0.04) / 4,
                        width * 0.34,
                        0.02,
                        height * 0.13,
                        shutters + '*1.2',
                        0.005,
                    )
        if is_worn():
            for k, lean in enumerate((0.35, -0.25)[: random.randint(1, 2)]):
                box(
                    0,
                    -0.09 - 0.02 * k,
                    height * (0.3 + 0.3 * k),
                    width + 0.25,
                    0.035,
                    0.1,
                    'plank',
                    0.01,
                    pitch=lean + askew(0.1),
                )
        elif flowers:
            box(0, -0.13, -0.11, width + 0.14, 0.15, 0.12, 'wood', 0.02)
            flower_row(0, -0.14, 0.0, width + 0.06, 0.1)


def flower_row(x, y, z, width, depth, colours=('apple', 'yellow', 'pink', 'white'), n=None):
    n = n or max(4, round(width / 0.055))
    blades(scatter(n * 3, width, depth, z, x, y), 0.1, 'young', 0.035)
    for px, py, _ in scatter(n, width, depth, 0, x, y):
        ball(px, py, z + random.uniform(0.07, 0.12), 0.036, random.choice(colours), 0.8, 10)


def door(x, y, z, width=0.44, height=0.8, turn=0, colour='wood', frame='white', arched=False, knob='gold', pane=False):
    with place(x, y, z, turn):
        if arched:
            arch = lambda w, h: [(-w / 2, 0), (w / 2, 0)] + [
                (w / 2 * math.cos(a), h - w / 2 + w / 2 * math.sin(a)) for a in np.linspace(0, math.pi, 9)
            ]
            with place(0, 0.03, 0, tilt=math.pi / 2):
                slab(arch(width + 0.14, height + 0.07), 0.08, frame, 0.015)
            with place(0, 0, 0, tilt=math.pi / 2):
                slab(arch(width, height), 0.07, colour, 0.012)
            planks = [(i - 1) * width / 3 for i in range(3)]
            top = height - width / 2
        else:
            box(0, 0, 0, width + 0.13, 0.08, height + 0.07, frame, 0.015)
            planks = [(i - 1) * width / 3 for i in range(3)]
            top = height
        for at in planks:
            box(
                at,
                -0.05 if not arched else -0.06,
                0.01,
                width / 3 - 0.012,
                0.05,
                top,
                colour,
                0.012,
                tint=random.uniform(0.88, 1.1),
            )
        if pane:
            box(0, -0.08, height * 0.55, width * 0.55, 0.03, height * 0.28, 'lamp', 0.01)
        if is_worn():
            for lean in (0.5, -0.45):
                box(0, -0.11, height * 0.45, width + 0.25, 0.035, 0.1, 'plank', 0.01, pitch=lean)
        else:
            ball(width * 0.33, -0.1, height * 0.45, 0.028, knob, sides=10)


def gate(x, y, z, width, height, turn=0, colour='wood', frame='white'):
    """The double gate of a barn with its crossed beams."""
    with place(x, y, z, turn):
        box(0, 0, 0, width + 0.18, 0.08, height + 0.1, frame, 0.015)
        for side in (-1, 1):
            mid, wide = side * width / 4, width / 2 - 0.02
            n = 4
            for i in range(n):
                box(
                    mid + (i - (n - 1) / 2) * wide / n,
                    -0.045,
                    0.02,
                    wide / n - 0.008,
                    0.05,
                    height - 0.02,
                    colour,
                    0.01,
                    tint=random.uniform(0.88, 1.1),
                )
            for at in (0.03, height - 0.1):
                box(mid, -0.08, at, wide, 0.035, 0.08, frame, 0.01)
            for at in (-1, 1):
                box(mid + at * (wide / 2 - 0.035), -0.08, 0.03, 0.07, 0.035, height - 0.05, frame, 0.01)
            slant = math.atan2(wide - 0.1, height - 0.2)
            for cross in (-1, 1):
                box(mid, -0.078, 0.07, 0.06, 0.03, math.hypot(wide - 0.1, height - 0.2), frame, 0.01, pitch=cross * slant)


# ---- roofs --------------------------------------------------------------------------------


def shingles(a, b, top_a, top_b, colour, rows=7, tile=0.22, thick=0.05, lift=0.03):
    """Covers a sloping plane with rows of shingles: a to b is its eave, top_a and top_b the ends of its upper edge."""
    a, b, top_a, top_b = (np.array(p, float) for p in (a, b, top_a, top_b))
    along = (b - a) / np.linalg.norm(b - a)
    up = top_a - a
    up = up - along * up.dot(along)
    rise = np.linalg.norm(up)
    step = rise / rows
    long = np.linalg.norm(b - a)
    holes = (
        [
            (random.uniform(0.1, 0.9) * long, random.uniform(0.1, 0.9) * rise, random.uniform(0.16, 0.3))
            for _ in range(round(long * rise * 0.45))
        ]
        if is_worn()
        else ()
    )
    with plane_of(a, along, up):
        for row in range(rows):
            t = row / rows
            left, right = (top_a - a).dot(along) * t, np.linalg.norm(b - a) + (top_b - b).dot(along) * t
            t = (row + 1) / rows
            left, right = min(left, (top_a - a).dot(along) * t), max(right, np.linalg.norm(b - a) + (top_b - b).dot(along) * t)
            if right - left < 0.04:
                continue
            n = max(1, round((right - left) / tile))
            size = (right - left) / n
            at = left - (size / 2 if row % 2 and n > 2 else 0)
            while at < right - 0.01:
                begin, end = max(at, left), min(at + size, right)
                if (
                    end - begin > 0.02
                    and not lost(0.1)
                    and not any(math.hypot((begin + end) / 2 - hx, (row + 0.5) * step - hy) < hr for hx, hy, hr in holes)
                ):
                    box(
                        (begin + end) / 2,
                        (row + 0.45) * step,
                        lift + random.uniform(0, 0.012),
                        end - begin - 0.008,
                        step * 1.3,
                        thick,
                        colour,
                        0.02,
                        tilt=-0.07,
                        turn=askew(0.12),
                        tint=random.uniform(0.84, 1.12),
                    )
                at += size


def gable(x, y, z, width, depth, height, wall, colour, turn=0, rows=7, over=0.16, tile=0.22, trim='white', beams=True):
    """A roof with its ridge along x and boarded gables; turn=RIGHT lets a gable look to the lower left."""
    with place(x, y, z, turn):
        w, d = width / 2, depth / 2
        slope = height / d
        low = over * slope * 0.85
        reach = over * 0.85
        with place(w - 0.02, 0, 0, RIGHT, math.pi / 2):
            slab([(-d, 0), (d, 0), (0, height)], 0.04, wall, 0.005)
        with place(-w, 0, 0, RIGHT, math.pi / 2):
            slab([(-d, 0), (d, 0), (0, height)], 0.04, wall, 0.005)
        if turn == LEFT or True:
            _gable_boards(w, d, height, wall)
        for side in (-1, 1):
            ends = (-w - over, side * (d + reach), -low), (w + over, side * (d + reach), -low)
            tops = (-w - over, 0, height), (w + over, 0, height)
            if side > 0:
                ends, tops = ends[::-1], tops[::-1]
            underlay(*ends, *tops[::-1], colour)
            shingles(*ends, *tops, colour, rows, tile)
        box(0, 0, height + 0.015, width + 2 * over, 0.13, 0.09, colour + '*0.9', 0.03)
        if beams:  # boards along the gable's edge
            length = math.hypot(d + reach, height + low)
            for end in (-1, 1):
                for side in (-1, 1):
                    box(
                        end * (w + over - 0.01),
                        side * (d + reach) / 2,
                        (height - low) / 2 - 0.09,
                        0.05,
                        length,
                        0.11,
                        trim,
                        0.015,
                        tilt=-side * math.atan(slope),
                    )


def _gable_boards(w, d, height, wall):
    n = max(2, round(2 * d / 0.2))
    size = 2 * d / n
    for i in range(n):
        at = -d + (i + 0.5) * size
        tall = height * (1 - (abs(at) + size / 2) / d)
        if tall > 0.04:
            box(w + 0.005, at, 0, 0.05, size * 0.97, tall, wall, 0.012, tint=random.uniform(0.92, 1.07))


def underlay(a, b, c, d, colour):
    """A thin dark plane below the shingles, so that nothing shines through."""
    points = np.array([a, b, c, d], float)
    normal = np.cross(points[1] - points[0], points[2] - points[0])
    add(points, np.tile(normal, (4, 1)), [np.array([[0, 1, 2, 3]])], 'night' if is_worn() else colour + '*0.6')


def hip(x, y, z, width, depth, height, colour, ridge=None, over=0.15, rows=6, tile=0.2, turn=0):
    """A roof with four slopes; ridge is the length of its upper edge along x, 0 for a pyramid."""
    ridge = max(0.0, width - depth) if ridge is None else ridge
    w, d, r = width / 2 + over, depth / 2 + over, ridge / 2
    with place(x, y, z, turn):
        a, b, c, e = (-w, -d, 0), (w, -d, 0), (w, d, 0), (-w, d, 0)
        left, right = (-r, 0, height), (r, 0, height)
        for slope in ((a, b, left, right), (b, c, right, right), (c, e, right, left), (e, a, left, left)):
            underlay(slope[0], slope[1], slope[3], slope[2], colour)
            shingles(*slope, colour, rows, tile)
        for corner, end in ((a, left), (b, right), (c, right), (e, left)):
            tube([np.array(corner) + (0, 0, 0.04), np.array(end) + (0, 0, 0.06)], 0.045, colour + '*0.85', 8)
        if r:
            tube([np.array(left) + (0, 0, 0.05), np.array(right) + (0, 0, 0.05)], 0.055, colour + '*0.85', 8)
        box(0, 0, -0.06, width + over * 1.6, depth + over * 1.6, 0.07, 'white', 0.02)


def cone_roof(x, y, z, radius, height, colour, rows=6, tile=0.2, tip='gold'):
    """A round pointed roof of shingles."""
    post(x, y, z, radius, height, 'night' if is_worn() else colour + '*0.9', 0.01, 24)
    slant = math.atan2(radius, height)
    for row in range(rows):
        t = (row + 0.5) / rows
        r = radius * (1 - t)
        n = max(9, round(2 * math.pi * r / tile))
        long = math.hypot(radius, height) / rows * 1.3
        for i in range(n):
            if lost(0.2):
                continue
            around = (i + 0.5 * (row % 2)) * 2 * math.pi / n
            with place(x, y, z + height * t, around):
                box(
                    r + 0.02,
                    0,
                    -long / 2,
                    0.05,
                    2 * math.pi * r / n * 1.12,
                    long,
                    colour,
                    0.018,
                    pitch=-slant - 0.05,
                    tint=random.uniform(0.85, 1.1),
                )
    if tip:
        ball(x, y, z + height + 0.03, 0.06, tip)


def chimney(x, y, z, height=0.6, size=0.28, colour='brick'):
    masonry(x, y, z, size, size, height, colour, 0.08, 0.13)
    box(x, y, z + height, size + 0.08, size + 0.08, 0.07, 'pale stone', 0.02)
    box(x, y, z + height + 0.05, size * 0.6, size * 0.6, 0.03, 'night', 0)


# ---- around the house ----------------------------------------------------------------------


def fence(x0, y0, x1, y1, colour='white', height=0.42, joined=False, gap=0.36):
    """Pointed pales with two rails; joined leaves out the last pale, where the next row begins."""
    length, turn = math.hypot(x1 - x0, y1 - y0), math.atan2(y1 - y0, x1 - x0)
    n = max(1, round(length / gap))
    with place(x0, y0, 0, turn):
        for i in range(n + (not joined)):
            if lost(0.3):
                continue
            with place(i * length / n, 0, 0, pitch=askew(0.2), tilt=askew(0.2)):
                box(0, 0, 0, 0.085, 0.07, height, colour, 0.02)
                box(0, 0, height - 0.03, 0.075, 0.06, 0.07, colour, 0.02, taper=0.35)
        for rail in (0.12, 0.27):
            box(length / 2, 0.01, rail, length, 0.045, 0.065, colour, 0.012, pitch=askew(0.12 / max(length, 0.4)))


def barrel(x, y, z=0, size=0.2, colour='plank', filling='water'):
    """Staves and hoops; size is its radius."""
    n = 14
    for i in range(n):
        around = i * 2 * math.pi / n
        points = [
            (x + math.cos(around) * r * size, y + math.sin(around) * r * size, z + t * size * 2.4)
            for r, t in ((0.82, 0), (0.96, 0.25), (1, 0.5), (0.96, 0.75), (0.84, 1))
        ]
        tube(points, size * 0.235, colour, 8, tint=random.uniform(0.85, 1.1))
    for t, r in ((0.2, 1.16), (0.78, 1.16)):
        lathe(
            x,
            y,
            z + t * size * 2.4,
            [(r * size * 0.9, 0), (r * size * 1.02, 0), (r * size * 1.02, size * 0.22), (r * size * 0.9, size * 0.22)],
            'iron',
            0.01,
        )
    if filling:
        post(x, y, z, size * 0.86, size * 2.22, filling)


def crate(x, y, z=0, width=0.4, depth=0.3, height=0.22, colour='plank', goods=None, turn=0):
    """An open crate, filled with round goods of a colour."""
    with place(x, y, z, turn):
        box(0, 0, 0.01, width - 0.04, depth - 0.04, height * 0.6, 'dark', 0.01)
        rows = max(2, round(height / 0.09))
        for row in range(rows):
            for side in (-1, 1):
                box(
                    0,
                    side * (depth / 2 - 0.01),
                    row * height / rows,
                    width,
                    0.03,
                    height / rows * 0.85,
                    colour,
                    0.01,
                    tint=random.uniform(0.88, 1.1),
                )
                box(
                    side * (width / 2 - 0.01),
                    0,
                    row * height / rows,
                    0.03,
                    depth,
                    height / rows * 0.85,
                    colour,
                    0.01,
                    tint=random.uniform(0.88, 1.1),
                )
        for a in (-1, 1):
            for b in (-1, 1):
                box(a * (width / 2 - 0.01), b * (depth / 2 - 0.01), 0, 0.055, 0.055, height + 0.015, colour + '*0.85', 0.012)
        if goods:
            size = min(0.065, height * 0.4)
            nx, ny = max(2, int(width / size / 1.9)), max(2, int(depth / size / 1.9))
            for i in range(nx):
                for j in range(ny):
                    ball(
                        (i - (nx - 1) / 2) * (width - 0.08) / nx,
                        (j - (ny - 1) / 2) * (depth - 0.08) / ny,
                        height * 0.85 + random.uniform(0, 0.03),
                        size * random.uniform(0.9, 1.1),
                        goods,
                        sides=12,
                    )


def sack(x, y, z=0, size=0.2, colour='burlap', filling='straw', turn=0):
    lathe(
        x,
        y,
        z,
        [
            (0, 0),
            (size * 0.8, 0),
            (size * 1.02, size * 0.5),
            (size * 0.95, size * 1.1),
            (size * 0.72, size * 1.45),
            (size * 0.8, size * 1.62),
            (size * 0.6, size * 1.6),
            (size * 0.55, size * 1.5),
            (0, size * 1.5),
        ],
        colour,
        size * 0.3,
        turn=turn,
    )
    if filling:
        ball(x, y, z + size * 1.48, size * 0.62, filling, 0.5)


def bale(x, y, z=0, turn=0, size=1):
    """A bale of straw with its two strings."""
    with place(x, y, z, turn, size=size):
        box(0, 0, 0, 0.46, 0.3, 0.27, 'straw', 0.05)
        for side in (-1, 1):
            box(side * 0.11, 0, -0.003, 0.025, 0.31, 0.277, 'tile', 0.05)
        blades(scatter(30, 0.44, 0.3, 0.25), 0.06, 'pale straw', 0.014, 1.5)


def tuft(x, y, size=1.0, colour='young', n=16, spread=0.07):
    blades(scatter(n, spread * 2 * size, spread * 2 * size, 0, x, y), 0.17 * size, colour, 0.032 * size, 0.8)


def flower(x, y, z=0, height=0.2, colour='apple', heart='yellow', size=0.05, petals=6):
    """A flower that looks up to the viewer."""
    tube([(x, y, z), (x + 0.01, y, z + height)], 0.009, 'leaf', 6)
    blades([(x, y, z)] * 3, height * 0.6, 'leaf', 0.035, 1)
    with place(x, y, z + height, turn=math.pi / 4, tilt=0.55):
        for i in range(petals):
            around = i * 2 * math.pi / petals
            ball(math.cos(around) * size * 0.75, math.sin(around) * size * 0.75, 0, size * 0.52, colour, 0.45, 10)
        ball(0, 0, size * 0.15, size * 0.42, heart, 0.7, 10)


def bush(x, y, size=0.3, colour='leaf', z=0, flowers=None, n=14, leaf=0.07):
    """A round shrub, with balls of a colour on it if wished."""
    around = [
        (0, 0, 0.62, 0.62),
        (0.5, -0.15, 0.48, 0.48),
        (-0.48, -0.2, 0.46, 0.48),
        (0.05, -0.5, 0.42, 0.44),
        (0.0, 0.45, 0.5, 0.5),
    ]
    foliage([(x + a * size, y + b * size, z + c * size, r * size) for a, b, c, r in around], colour, leaf, ground=z + 0.01)
    if flowers:
        studs(x, y, z + 0.6 * size, size * 0.95, 0.045, flowers, n, 0.7)


def studs(x, y, z, radius, size, colour, n, squash=1.0, low=-0.35, sides=12):
    """Fruits or blossoms on the visible half of a crown."""
    for i in range(n):
        around = -math.pi / 4 + (((i * 0.618) % 1) - 0.5) * 3.6 + random.uniform(-0.12, 0.12)
        up = low + (1.15 - low) * (i + 0.5) / n
        ball(
            x + radius * math.cos(around) * math.cos(up),
            y + radius * math.sin(around) * math.cos(up),
            z + radius * squash * math.sin(up),
            size,
            colour,
            sides=sides,
        )


def wheel(x, y, z, radius, colour='wood', turn=0, spokes=8, width=0.07):
    """A cart's wheel that looks towards -y; z is its axle."""
    with place(x, y, z, turn, math.pi / 2):
        ring = [(math.cos(a) * radius, math.sin(a) * radius, 0) for a in np.linspace(0, 2 * math.pi, 25)]
        tube(ring, width * 0.6, colour, 8)
        for i in range(spokes):
            around = i * 2 * math.pi / spokes
            tube([(0, 0, 0), (math.cos(around) * radius, math.sin(around) * radius, 0)], width * 0.32, colour + '*1.2', 6)
        post(0, 0, -width, radius * 0.2, width * 2, colour)


def pumpkin(x, y, z, size, colour='orange', ribs=10):
    for i in range(ribs):
        around = i * 2 * math.pi / ribs
        ball(
            x + math.cos(around) * size * 0.45,
            y + math.sin(around) * size * 0.45,
            z + size * 0.72,
            size * 0.58,
            colour,
            1.22,
            14,
            tint=random.uniform(0.92, 1.05),
        )
    tube(
        [(x, y, z + size * 1.3), (x + size * 0.05, y, z + size * 1.6), (x + size * 0.25, y, z + size * 1.75)],
        [size * 0.14, size * 0.1, size * 0.08],
        'young*0.7',
        8,
    )


def sign(x, y, z, width=0.7, height=0.3, colour='plank', turn=0, frame='wood'):
    """A board to paint or hang something on."""
    with place(x, y, z, turn):
        box(0, 0, 0, width, 0.06, height, frame, 0.025)
        box(0, -0.025, 0.035, width - 0.07, 0.05, height - 0.07, colour, 0.015)


def ground(width, depth, colour='path', height=0.03, rough=0.05, x=0, y=0):
    """A patch of trodden earth or sand with an uneven edge."""
    w, d = width / 2, depth / 2
    line = []
    for a, b in (((-w, -d), (w, -d)), ((w, -d), (w, d)), ((w, d), (-w, d)), ((-w, d), (-w, -d))):
        n = max(3, round(math.dist(a, b) / 0.22))
        for i in range(n):
            t = i / n
            corner = 0.13 if i == 0 else 0
            px, py = a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t
            line.append(
                (
                    x + px * (1 - corner / w) + random.uniform(-rough, 0) * np.sign(px) * (abs(px) > w * 0.99),
                    y + py * (1 - corner / d) + random.uniform(-rough, 0) * np.sign(py) * (abs(py) > d * 0.99),
                )
            )
    slab(line, height, colour, 0.02)
    if colour == 'path':
        for i in range(round((width + depth) * 1.6)):
            px, py, *_ = random.choice(line)
            tuft(px * 0.98 + (x * 0.02), py * 0.98 + (y * 0.02), random.uniform(0.4, 0.7), 'young', 9)


def overgrown(width, depth):
    """Weeds, stones and fallen planks in front of a forgotten building."""
    w, d = width / 2 - 0.25, depth / 2 - 0.25
    for i in range(round(width + depth) * 2):
        x, y = (
            (random.uniform(-w, w), -d + random.uniform(-0.1, 0.15))
            if i % 2
            else (w + random.uniform(-0.15, 0.1), random.uniform(-d, d))
        )
        kind = random.random()
        if kind < 0.16:
            bush(x, y, random.uniform(0.16, 0.26), random.choice(('leaf', 'deep leaf')))
        elif kind < 0.28:
            rock(x, y, 0, random.uniform(0.1, 0.17), 'stone')
        elif kind < 0.42:
            box(
                x,
                y,
                0.02,
                random.uniform(0.5, 0.8),
                0.11,
                0.05,
                'grey wood',
                0.015,
                turn=random.uniform(0, 3),
                pitch=random.uniform(-0.06, 0.06),
            )
        else:
            tuft(x, y, random.uniform(0.9, 1.7), random.choice(('young', 'leaf')), 22)


def ivy(x, y, z, width, height, turn=0):
    """Leaves that climb a wall from below."""
    with place(x, y, z, turn):
        foliage(
            [
                (random.uniform(-0.5, 0.5) * width * (1 - t * 0.6), 0.02, t * height, 0.12 * (1.3 - t))
                for t in np.linspace(0, 1, max(4, round(height / 0.13)))
            ],
            'leaf',
            0.085,
        )


def cloth(x, y, z, width, height, colour, turn=0, folds=16):
    """A cloth that hangs from z, with soft folds."""
    columns, rows = np.linspace(-0.5, 0.5, 13), np.linspace(0, 1, 7)
    across, down = np.meshgrid(columns, rows, indexing='xy')
    fold = 0.018 * np.sin(across * folds) * (0.3 + down)
    points = np.stack([across * width, fold - 0.02 * down, -down * height], -1).reshape(-1, 3)
    slope = np.cos(across * folds).reshape(-1) * 0.5
    normals = np.stack([-slope * 0.5, -np.ones(len(points)), 0.15 * np.ones(len(points))], 1)
    faces = grid_faces(7, 13)
    with place(x, y, z, turn):
        add(points, normals, [faces], colour)
        add(points + (0, 0.006, 0), -normals, [faces], colour)


def lantern(x, y, z=0, height=0.75):
    post(x, y, z, 0.028, height, 'iron')
    tube(
        smooth([(x, y, z + height - 0.05), (x + 0.05, y - 0.05, z + height + 0.05), (x + 0.1, y - 0.1, z + height)]),
        0.014,
        'iron',
    )
    lamp(x + 0.1, y - 0.1, z + height - 0.17)


def lamp(x, y, z, size=1.0):
    with place(x, y, z, size=size):
        post(0, 0, 0.02, 0.05, 0.1, 'lamp', 0.06)
        post(0, 0, 0, 0.06, 0.025, 'iron')
        post(0, 0, 0.12, 0.08, 0.06, 'iron', 0.01)


def parcel(x, y, z, size=0.3, colour='burlap', ribbon='red'):
    box(x, y, z, size, size * 0.9, size * 0.8, colour, 0.015)
    box(x, y, z, 0.05, size * 0.92, size * 0.81, ribbon, 0.01)
    box(x, y, z, size * 1.02, 0.05, size * 0.81, ribbon, 0.01)


def bow(x, y, z, size, colour='red'):
    """A ribbon's bow, seen from all sides."""
    with place(x, y, z, math.pi / 4, size=size):
        for side in (-1, 1):
            for lean in (-0.45, 0.45):
                tube(
                    smooth(
                        [
                            (0, 0, 0.02),
                            (side * 0.3, lean * 0.4, 0.26),
                            (side * 0.52, lean * 0.7, 0.2),
                            (side * 0.46, lean * 0.8, 0.06),
                            (0, 0, 0.02),
                        ],
                        6,
                    ),
                    0.06,
                    colour,
                    10,
                )
        ball(0, 0, 0.08, 0.12, colour, 0.9, 16)


def present(x, y, z, width, height, colour='sky', ribbon='red'):
    with place(x, y, z):
        lid = 0.16 * height + 0.03
        box(0, 0, 0, width, width, height, colour, 0.04)
        box(0, 0, height - lid * 0.3, width * 1.07, width * 1.07, lid, colour + '*1.1', 0.04)
        band = 0.1 + 0.07 * width
        for turn in (LEFT, RIGHT):
            with place(0, 0, 0, turn):
                box(0, 0, 0, band, width * 1.012, height, ribbon, 0.02)
                box(0, 0, height - lid * 0.3, band, width * 1.085, lid * 1.05, ribbon, 0.025)
            with place(0, 0, 0, turn):  # dots, more of them on a larger box
                across, rows = max(2, round(width / 0.28)), max(2, round(height / 0.3))
                for i in range(across):
                    at = ((i + 0.5) / across - 0.5) * width * 0.9
                    if abs(at) > band * 0.75:
                        [
                            ball(
                                at,
                                -width / 2,
                                height * (0.1 + 0.66 * (k + 0.5 * (i % 2)) / rows),
                                0.028 + 0.01 * width,
                                'white',
                                sides=10,
                            )
                            for k in range(rows)
                        ]
        bow(0, 0, height + lid * 0.72, 0.35 + 0.42 * width, ribbon)


def awning(x, y, z, width, depth, colours=('red', 'white')):
    """Striped cloth over a shop window."""
    n = max(4, round(width / 0.13))
    size = width / n
    for i in range(n):
        with place(x - width / 2 + (i + 0.5) * size, y - depth / 2, z, tilt=0.5):
            box(0, 0, 0, size, depth * 1.1, 0.035, colours[i % 2], 0.012)
            box(0, -depth * 0.54, -0.075, size * 0.98, 0.03, 0.1, colours[i % 2], 0.014)
