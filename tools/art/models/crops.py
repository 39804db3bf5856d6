"""The field and what grows on it, one cell each."""
from camera import model
from parts import *

ROWS = [-0.33 + row * 0.22 for row in range(4)]


def bed(soil='soil'):
    box(0, 0, -0.02, 0.96, 0.96, 0.07, soil, 0.03)
    for y in ROWS: tube([(-0.42 + i * 0.07, y + random.uniform(-0.008, 0.008), 0.045) for i in range(13)], [0.055 + random.uniform(0, 0.012) for _ in range(13)], soil, 8, tint=1.18)
    for x, y, _ in scatter(26, 0.88, 0.88): ball(x, y, 0.055, random.uniform(0.012, 0.024), soil, sides=6, tint=random.uniform(0.9, 1.35))


@model(1, 1, 0.4, room=0.5)
def field(): bed()


@model(1, 1, 0.4, room=0.5)
def field__sown():
    bed('wet soil')
    for y in ROWS:
        for i in range(7): blades([(-0.36 + i * 0.12, y, 0.09)] * 3, 0.07, 'lime', 0.03, 1.2)


def crop(name, height):
    """Declares the three growth pictures of a crop; its function draws one stage."""
    def keep(build):
        for stage in (1, 2, 3):
            def grown(stage=stage): bed(); build(stage)
            model(1, 1, height, f'field.{name}{stage}', room=0.6)(grown)
        return build
    return keep


@crop('wheat', 0.9)
def wheat(stage):
    height, colour = ((0.2, 'lime'), (0.4, 'young'), (0.52, 'straw'))[stage - 1]
    for y in ROWS:
        places = [(-0.42 + i * 0.035 + random.uniform(-0.012, 0.012), y + random.uniform(-0.045, 0.045), 0.07) for i in range(25)]
        blades(places, height * 0.85, colour, 0.03, 0.3)
        if stage == 1: continue
        for x, at, z in places[::1 if stage == 3 else 2]:
            tall = height * random.uniform(0.86, 1.1); lean = random.uniform(-0.05, 0.07); tube([(x, at, z), (x + lean * 0.3, at, z + tall * 0.6), (x + lean, at, z + tall)], 0.008, colour, 5)
            ear = 'pale straw' if stage == 3 else 'lime'
            ball(x + lean * 1.15, at, z + tall + 0.05, 0.027, ear, 2.9, 8, tint=random.uniform(0.85, 1.1)); 
            if stage == 3: blades([(x + lean * 1.2, at, z + tall + 0.08)] * 3, 0.1, ear, 0.008, 0.6)
