#!/usr/bin/python3
"""Writes the animated figures of the map, content/animations/, from the pictures made by render.py.

Each part keeps the position at which it was rendered: its front pixel is that of the building. Parts that turn have a joint, and
parts without a picture are at the place that the rendered picture's file gives as `at`.
"""
import json, os, re

CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', 'content')


def note(sprite):
    with open(os.path.join(CONTENT, 'sprites', 'map', sprite + '.json')) as file:
        return json.load(file)


def joint(sprite):
    return {'at': note(sprite)['at']}


def part(sprite, **more):
    return {'sprite': 'map/' + sprite, **more}


def frames(sprites, seconds):
    return [[round(i * seconds, 3), 'map/' + name] for i, name in enumerate(sprites)]


def movement(length, loop=True, **tracks):
    return {'length': length, **({} if loop else {'loop': False}), 'tracks': tracks}


def figure(name, parts, animations, skins=None):
    """Returns the figure's JSON text, with one line for each part, skin and track."""

    def lines(table, depth):
        pad = '  ' * depth
        return '{\n' + ',\n'.join(f'{pad}{json.dumps(key)}: {value}' for key, value in table.items()) + '\n' + pad[2:] + '}'

    text = {'parts': lines({key: json.dumps(value) for key, value in parts.items()}, 2)}
    if skins:
        text['skins'] = lines(
            {
                key: json.dumps(
                    {part_: sprite if '/' in sprite or not sprite else 'map/' + sprite for part_, sprite in skin.items()}
                )
                for key, skin in skins.items()
            },
            2,
        )
    text['animations'] = lines({key: json.dumps(value) for key, value in animations.items()}, 2)
    with open(os.path.join(CONTENT, 'animations', name + '.json'), 'w') as file:
        file.write(lines(text, 1) + '\n')


# ---- parts of buildings that always move ---------------------------------------------------------

for cloth in sorted(
    name[:-5] for name in os.listdir(os.path.join(CONTENT, 'sprites', 'map')) if re.fullmatch(r'\w+\.cloth\.json', name)
):
    figure(
        cloth[:-6],
        {'cloth': part(cloth)},
        {'idle': movement(0.8, cloth={'sprite': frames([cloth, cloth + '2', cloth + '3', cloth + '4'], 0.2)})},
    )
figure(
    'circus_tent',
    {'lights': part('circus_tent.lights')},
    {
        'idle': movement(
            1.2, lights={'sprite': frames(['circus_tent.lights'] + [f'circus_tent.lights{i}' for i in (2, 3, 4)], 0.3)}
        )
    },
)
figure(
    'dance_floor',
    {'lights': part('dance_floor.lights')},
    {'idle': movement(2, lights={'sprite': frames(['dance_floor.lights'] + [f'dance_floor.lights{i}' for i in (2, 3, 4)], 0.5)})},
)
figure(  # it looks to one side, rests, and turns to the other
    'observatory',
    {'dome': part('observatory.dome')},
    {
        'idle': movement(
            6,
            dome={
                'sprite': [
                    [at, 'map/observatory.dome' + step]
                    for at, step in ((0, ''), (2.8, '2'), (2.95, '3'), (3.1, '4'), (5.7, '3'), (5.85, '2'))
                ]
            },
        )
    },
)
figure(  # it swings
    'palm_pavilion',
    {'parrot': part('palm_pavilion.parrot')},
    {
        'idle': movement(
            1.8,
            parrot={'sprite': frames(['palm_pavilion.parrot' + step for step in ('', '2', '3', '4', '4', '3', '2', '')], 0.225)},
        )
    },
)
figure(
    'straw_hive',
    {'bees': part('straw_hive.bees')},
    {'idle': movement(0.8, bees={'sprite': frames(['straw_hive.bees' + step for step in ('', '2', '3', '4')], 0.2)})},
)
figure(
    'gingerbread_house',
    {'sweets': part('gingerbread_house.sweets')},
    {'idle': movement(1.6, sweets={'sprite': frames(['gingerbread_house.sweets', 'gingerbread_house.sweets2'], 0.8)})},
)
figure(
    'cheese_race',
    {'cheese': part('cheese_race.cheese')},
    {
        'idle': movement(
            1.2, cheese={'sprite': frames(['cheese_race.cheese'] + [f'cheese_race.cheese{i}' for i in (2, 3, 4)], 0.3)}
        )
    },
)
figure(
    'flower_float',
    {'peacock': part('flower_float.peacock')},
    {
        'idle': movement(
            2, peacock={'sprite': frames(['flower_float.peacock'] + [f'flower_float.peacock{i}' for i in (2, 3, 4)], 0.5)}
        )
    },
)
figure(
    'kitten_basket',
    {'kittens': part('kitten_basket.kittens')},
    {
        'idle': movement(
            2, kittens={'sprite': frames(['kitten_basket.kittens'] + [f'kitten_basket.kittens{i}' for i in (2, 3, 4)], 0.5)}
        )
    },
)
figure(
    'mosaic_fountain',
    {'water': part('mosaic_fountain.water')},
    {
        'idle': movement(
            0.6, water={'sprite': frames(['mosaic_fountain.water'] + [f'mosaic_fountain.water{i}' for i in (2, 3, 4)], 0.15)}
        )
    },
)
figure(
    'mill_wheel',
    {'wheel': part('mill.wheel')},
    {'idle': movement(0.9, wheel={'sprite': frames(['mill.wheel'] + [f'mill.wheel{i}' for i in range(6, 1, -1)], 0.15)})},
)
figure(
    'radio',
    {'waves': part('radio.waves')},
    {'idle': movement(2.4, waves={'alpha': [[0, 0], [0.5, 1], [1.1, 1], [1.7, 0], [2.4, 0]]})},
)
figure(
    'surprise_egg',
    {'chick': part('surprise_egg.chick')},
    {
        'idle': movement(
            7,
            chick={
                'sprite': [
                    [second, 'map/surprise_egg.chick' + step]
                    for second, step in ((0, ''), (3, '2'), (3.12, '3'), (3.24, '4'), (6.5, '3'), (6.62, '2'), (6.74, ''))
                ]
            },
        )
    },
)
figure(
    'swan_pond',
    {'lights': part('swan_pond.lights'), 'swans': part('swan_pond.swans')},
    {
        'idle': movement(
            6,
            lights={'sprite': frames(['swan_pond.lights', 'swan_pond.lights2'] * 3, 1)},
            swans={'move': [[0, 0, 0], [3, 0, 2], [6, 0, 0]]},
        )
    },
)
figure(
    'tea_fountain',
    {'tea': part('tea_fountain.tea')},
    {'idle': movement(0.45, tea={'sprite': frames(['tea_fountain.tea', 'tea_fountain.tea2', 'tea_fountain.tea3'], 0.15)})},
)
figure(
    'sprinkle',
    {'water': part('sprinkle.water1')},
    {'idle': movement(0.36, water={'sprite': frames(['sprinkle.water1', 'sprinkle.water2', 'sprinkle.water3'], 0.12)})},
)

figure(
    'fountain',
    {'water': part('fountain.water')},
    {'idle': movement(0.45, water={'sprite': frames(['fountain.water', 'fountain.water2', 'fountain.water3'], 0.15)})},
)
figure(
    'pond',
    {'joint': joint('pond.duck'), 'duck': part('pond.duck', parent='joint')},
    {
        'idle': movement(
            16,
            joint={
                'move': [[0, 0, 0], [5, 34, 8], [8, 34, 8], [13, -26, -4], [14.5, -26, -4], [16, 0, 0]],
                'size': [[0, 1, 1], [7.4, 1, 1], [7.6, -1, 1], [13.9, -1, 1], [14.1, 1, 1], [16, 1, 1]],
            },
        )
    },
)

# ---- chests: the lid rattles when touched, hops when there is something to fetch ------------------------

for chest in (
    'bronze_chest',
    'silver_chest',
    'golden_chest',
    'sink_bronze_chest',
    'sink_silver_chest',
    'sink_golden_chest',
    'box_chest',
):
    lid, opened = chest + '.lid', [[0, f'map/{chest}.lid_open']]
    rattle = {
        'turn': [[0, 0], [0.06, 4], [0.16, -4], [0.26, 3], [0.36, -2], [0.46, 0]],
        'move': [[0, 0, 0], [0.1, 0, 5], [0.25, 0, 2], [0.46, 0, 0]],
    }
    hop = {
        'move': [[0, 0, 0], [0.12, 0, 9], [0.26, 0, 0], [0.36, 0, 5], [0.48, 0, 0], [1.6, 0, 0]],
        'turn': [[0, 0], [0.12, 3], [0.26, 0], [0.36, -2], [0.48, 0], [1.6, 0]],
    }
    spring = {
        'move': [[0, 0, 0], [0.14, 0, 7], [0.3, 0, 0]],
        'size': [[0, 1, 1], [0.05, 1.06, 0.75], [0.15, 0.94, 1.25], [0.27, 1.03, 0.93], [0.45, 1, 1]],
    }
    figure(
        chest + '_lid',
        {'joint': joint(lid), 'lid': part(lid, parent='joint')},
        {
            'stand': movement(1, lid={}),
            'stand_unlocked': movement(1, lid={}),
            'over': movement(0.46, False, joint=rattle),
            'wait': movement(1.6, joint=hop),
            'open': movement(0.45, False, joint=spring, lid={'sprite': [[0.05, opened[0][1]]]}),
            'stand_opened': movement(1, lid={'sprite': opened}),
            'show': movement(0.4, False, joint={'size': [[0, 0.2, 0.2], [0.28, 1.12, 1.12], [0.4, 1, 1]]}),
        },
    )

# ---- animals and people ---------------------------------------------------------------------------------------

for animal in ('hen', 'cow', 'sheep'):
    pose = lambda *names: frames([f'{animal}.{name}' for name in names], 0.16 if animal == 'hen' else 0.25)
    nod = {'move': [[0, 0, 0], [0.3, 0, -2], [0.6, 0, 0], [2.4, 0, 0]]}
    above = round(note(animal + '.stand')['front'][1]) + 27
    middle = {'pivot': [0.5, 0.5]}
    figure(
        animal,
        {
            'body': part(animal + '.stand'),
            'wish': {'at': [0, above], 'order': 1, **middle},
            'feed': {'at': [0, above + 3], 'order': 2, 'parent': 'wish', **middle},
        },
        {
            'hungry': movement(
                2.4,
                body={'sprite': [[0, f'map/{animal}.stand'], [1.5, f'map/{animal}.eat'], [1.8, f'map/{animal}.stand']]},
                wish={'sprite': [[0, 'ui/bubble']], 'size': [[0, 0.5, 0.5]]},
                feed={'sprite': [[0, f'icons/feed_{"chicken" if animal == "hen" else animal}']], 'size': [[0, 0.6, 0.6]]},
            ),
            'walk_down': movement(
                len(pose('walk1', 'walk2')) * (0.16 if animal == 'hen' else 0.25), body={'sprite': pose('walk1', 'walk2')}
            ),
            'walk_up': movement(
                len(pose('walk1', 'walk2')) * (0.16 if animal == 'hen' else 0.25), body={'sprite': pose('up.walk1', 'up.walk2')}
            ),
            'ready': movement(2.4, body={'sprite': [[0, f'map/{animal}.sleep']], **nod}),
            'ready_proud': movement(
                1.2,
                body={
                    'sprite': [[0, f'map/{animal}.stand']],
                    'move': [[0, 0, 0], [0.15, 0, 7], [0.3, 0, 0], [0.45, 0, 5], [0.6, 0, 0], [1.2, 0, 0]],
                },
            ),
            'eat': movement(
                1.6,
                body=(
                    {'sprite': [[i * 0.2, f'map/{animal}.' + ('eat' if i % 4 else 'stand')] for i in range(8)]}
                    if animal == 'hen'
                    else {
                        'sprite': [[0, f'map/{animal}.eat']],
                        'move': [[0, 0, 0], [0.4, 0, -2], [0.8, 0, 0], [1.2, 0, -2], [1.6, 0, 0]],
                    }
                ),
            ),
            'rest': movement(2.4, body={'sprite': [[0, f'map/{animal}.stand']], **nod}),
            'idle': movement(2.4, body=nod),
        },
    )
for name in ('alfred', 'lara'):
    pose = lambda way: frames([f'person.{name}{way}.walk1', f'person.{name}{way}.walk2'], 0.24)
    hop = {'move': [[0, 0, 0], [0.12, 0, 2], [0.24, 0, 0], [0.36, 0, 2], [0.48, 0, 0]]}
    figure(
        'person_' + name,
        {'body': part('person.' + name)},
        {
            'idle': movement(2.6, body={'move': [[0, 0, 0], [0.4, 0, -1], [0.8, 0, 0], [2.6, 0, 0]]}),
            'walk_down': movement(0.48, body={'sprite': pose(''), **hop}),
            'walk_up': movement(0.48, body={'sprite': pose('.up'), **hop}),
        },
    )
figure(
    'duby_works',
    {'body': part('person.duby.work2')},
    {
        'idle': movement(
            3.1,
            body={
                'sprite': [
                    [round(at + i * 0.5, 2), f'map/person.duby.work{pose}'] for i in range(4) for at, pose in ((0, 2), (0.3, 1))
                ]
                + [[2, 'map/person.duby.work1']]
            },
        )
    },
)
flight = {'move': [[0, 0, 0], [0.35, 2, 5], [0.7, 0, 0], [1.05, -2, 4], [1.4, 0, 0]]}
wings = lambda kind: {'sprite': [[round(i * 0.05, 2), f'map/bee.{kind}{i % 2 + 1}'] for i in range(28)]}
figure(
    'bee',
    {'bee': part('bee.1')},
    {
        'idle': movement(1.4, bee={**flight, **wings('')}),
        'empty': movement(1.4, bee={**flight, **wings('')}),
        'full': movement(1.4, bee={**flight, **wings('full')}),
    },
)
figure(
    'empty_chair',
    {'joint': joint('guest_house.chair'), 'chair': part('guest_house.chair', parent='joint')},
    {'idle': movement(9, joint={'turn': [[0, 0], [1, -2], [2, 1.8], [3, -1.2], [4, 0.7], [5, 0], [9, 0]]})},
)
figure(
    'guest_chair',
    {'joint': joint('guest_house.guest'), 'guest': part('guest_house.guest', parent='joint')},
    {'idle': movement(2.6, joint={'turn': [[0, -3.5], [1.3, 3.5], [2.6, -3.5]]})},
)
figure(
    'balloons',
    {'joint': {'at': [0, 0]}, 'balloons': part('balloons', parent='joint')},
    {
        'idle': movement(3.2, joint={'turn': [[0, -3], [1.6, 3], [3.2, -3]]}),
        'fly': movement(
            1.6, False, joint={'move': [[0, 0, 0], [0.4, 6, 30], [1.6, 60, 420]], 'alpha': [[0, 1], [1.1, 1], [1.6, 0]]}
        ),
    },
)
# The singer of the theatre; on other days another figure replaces her.
away = {'move': [[0, 0, 0], [0.5, 0, 0], [4.2, 150, -75], [5, 175, -88]], 'alpha': [[0, 1], [4.2, 1], [5, 0]]}
back = {'move': [[0, 175, -88], [0.8, 150, -75], [4.5, 0, 0], [5, 0, 0]], 'alpha': [[0, 0], [0.8, 1], [5, 1]]}
hops = {'move': [[0, 0, 0], [0.3, 0, 4], [0.6, 0, 0], [0.9, 0, 4], [1.2, 0, 0]]}
figure(
    'ad_theater',
    {'star': part('ad_theater.singer'), 'guest': {'at': [74.9, 162.5]}},
    {
        'idle': movement(1.2, star=hops, guest=hops),
        'start': movement(5, False, star=away, guest=away),
        'arrive': movement(5, False, star=back, guest=back),
    },
    {
        'star': {},
        **{name: {'star': '', 'guest': f'person.{name}'} for name in ('lucas', 'irma', 'nicolas', 'gustav', 'maggy', 'tom')},
    },
)
# Places 1 to 3 are for insects, in shares of the picture, so that they fit every size.
spots = {name: {'parent': 'body', 'on': on} for name, on in (('1', [0.3, 0.42]), ('2', [0.7, 0.5]), ('3', [0.5, 0.72]))}
stages = {
    f'{kind}_{i}': {'body': f'vegetable/{kind}_{i}', 'lids': f'vegetable/{kind}_{i}.shut' if i > 2 else ''}
    for kind in ('giant_pumpkin', 'giant_carrot', 'giant_tomato')
    for i in range(1, 6)
}
blink = [[0, 0], [3.1, 0], [3.13, 1], [3.27, 1], [3.3, 0], [4.8, 0]]
figure(
    'vegetable',
    {'body': {'sprite': 'vegetable/giant_pumpkin_5'}, 'lids': {'parent': 'body', 'order': 1}, **spots},
    {
        'idle': movement(
            4.8,
            body={'size': [[0, 1, 1], [1.2, 1.015, 0.98], [2.4, 1, 1], [3.6, 1.015, 0.98], [4.8, 1, 1]]},
            lids={'alpha': blink},
        )
    },
    stages,
)
