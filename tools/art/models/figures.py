"""People and animals, a picture each. Animals look to the lower left, .up away to the upper right; the game mirrors them."""

from camera import model
from parts import *
from people import *

for _name in ('alfred', 'gustav', 'irma', 'lara', 'lucas', 'maggy', 'nicolas', 'tom'):
    model(1, 1, 1.2, 'person.' + _name, figure=True)(lambda name=_name: person(name))

# People who walk about, and builders.
for _name in ('alfred', 'lara'):
    for _way, _turn in (('', 0.12), ('.up', math.pi - 0.12)):
        for _pose, _step in (('walk1', 0.07), ('walk2', -0.07)):
            model(1, 1, 1.2, f'person.{_name}{_way}.{_pose}', figure=True)(
                lambda name=_name, turn=_turn, step=_step: person(name, turn=turn, step=step)
            )
for _pose, _lift in (('work1', 0), ('work2', 1)):
    model(1, 1, 1.2, 'person.duby.' + _pose, figure=True)(lambda lift=_lift: person('duby', turn=-0.5, hammer=lift))

for _animal, _build in (('hen', hen), ('cow', cow), ('sheep', sheep)):
    for _way, _turn in (('', 0.12), ('.up', math.pi - 0.12)):
        for _pose in ('stand', 'walk1', 'walk2', 'eat', 'sleep') if not _way else ('walk1', 'walk2'):

            def _figure(build=_build, turn=_turn, pose=_pose):
                with place(turn=turn):
                    build(pose)

            model(1, 1, 0.9, f'{_animal}{_way}.{_pose}', room=0.5, figure=True)(_figure)


@model(1, 1, 0.4, 'hen.nest', room=0.5, figure=True)
def nest():
    """Shown beside an animal whose produce can be fetched."""
    lathe(0, 0, 0, [(0, 0), (0.16, 0), (0.2, 0.09), (0.14, 0.11), (0.1, 0.05), (0, 0.05)], 'straw', 0.03)
    blades([(0.17 * math.cos(a), 0.17 * math.sin(a), 0.05) for a in np.arange(24) * 0.262], 0.07, 'pale straw', 0.015, 1.8)
    for i in range(3):
        ball(0.055 * math.cos(i * 2.1), 0.055 * math.sin(i * 2.1), 0.11, 0.052, 'white', 1.25, 14)


@model(1, 1, 0.5, 'cow.pail', room=0.5, figure=True)
def pail():
    lathe(0, 0, 0, [(0, 0), (0.1, 0), (0.14, 0.2), (0.125, 0.2), (0.12, 0.17), (0, 0.17)], 'silver', 0.012)
    post(0, 0, 0.16, 0.122, 0.02, 'white')
    tube(smooth([(-0.13, 0, 0.19), (-0.08, -0.05, 0.3), (0.08, -0.05, 0.3), (0.13, 0, 0.19)]), 0.009, 'iron', 6)


@model(1, 1, 0.5, 'sheep.wool', room=0.5, figure=True)
def wool():
    for i in range(16):
        around = i * 2.4
        r = 0.03 * math.sqrt(i) * 1.2
        ball(r * math.cos(around), r * math.sin(around), 0.16 - r * 0.6, 0.07, 'white', 1, 12, tint=random.uniform(0.93, 1.05))
