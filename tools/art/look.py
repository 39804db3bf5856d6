#!/usr/bin/python3
"""Makes all pictures of a season's look, and a sheet that shows them as in the game.

    tools/art/look.py [--quick | --sheet] FARM.png FOLDER SEASON ...

FARM.png is a screenshot of the game. The rendered pictures and sheet.png are saved in FOLDER. --quick renders drafts, in one
minute instead of three for each look. --sheet renders nothing and only makes the sheet; use it with all seasons to see which look
alike.
"""
import json, os, subprocess, sys
from PIL import Image
import mockup
from themes import SEASONS

here = os.path.dirname(os.path.abspath(__file__))
CONTENT = os.path.join(here, '..', '..', 'content')


def decorations(season):
    """Returns the ids of the season's decorations for the farm."""
    tables = []
    for name in ('seasonDatas', 'buildDatas'):
        with open(os.path.join(CONTENT, 'config', name + '.json')) as file:
            tables.append(json.load(file))
    seasons = {row['id'] for row in tables[0] if row['designId'] == SEASONS[season]['design']}
    return [row['id'] for row in tables[1] if row.get('seasonId') in seasons]


def develop(folder, seasons, quick):
    kinds = [kind for season in seasons for kind in decorations(season)]
    views = [
        f'{season}_{part}' for season in seasons for part in ('left', 'right', 'top', 'crest', 'decor', 'sign', 'land', 'house')
    ]
    icons = [f"../seasons/{SEASONS[season]['design']}_shop" for season in seasons]
    blender = ['nice', 'blender', '-b', '-noaudio', '-t', '2', '--python-exit-code', '1', '-P']
    shots = [
        subprocess.Popen([*blender, os.path.join(here, script), '--', *quick, *wanted], stdout=subprocess.DEVNULL)
        for script, wanted in (
            ('festive.py', [folder, *views]),
            ('render.py', kinds + [kind + '.*' for kind in kinds]),
            ('emblems.py', icons),
        )
    ]
    if any([shot.wait() for shot in shots]):
        sys.exit('not all pictures were made')
    subprocess.run([sys.executable, os.path.join(here, 'seasons.py'), folder, *seasons], check=True)
    subprocess.run([sys.executable, os.path.join(here, 'figures.py')], check=True)


def sheet(farm, seasons):
    """A row for each: its sign, also as small as the game shows it, two windows and its decorations."""
    page = Image.new('RGB', (1600, 270 * len(seasons)), '#7aa060')
    for i, season in enumerate(seasons):
        own = os.path.join(mockup.SPRITES, 'seasons', SEASONS[season]['design'])
        for name, x, y, size in (('_sign', 5, 10, 150), ('_sign', 10, 190, 30), ('_shop', 50, 175, 64)):
            put(page, own + name, x, i * 270 + y, size)
        for k, window in enumerate((mockup.announcement, mockup.stages)):
            view = mockup.Page(farm)
            window(view, season)
            page.paste(view.image.convert('RGB').resize((470, 264), Image.LANCZOS), (165 + k * 475, i * 270 + 3))
        for k, kind in enumerate(decorations(season)):
            put(page, os.path.join(mockup.SPRITES, mockup.shown(kind)), 1120 + k % 3 * 158, i * 270 + 5 + k // 3 * 132, 150)
    return page


def put(page, path, x, y, size):
    picture = Image.open(path + '.png').convert('RGBA')
    picture.thumbnail((size, size), Image.LANCZOS)
    page.paste(picture, (x, y), picture)


if __name__ == '__main__':
    flags = {a for a in sys.argv[1:] if a.startswith('--')}
    farm, folder, *seasons = [a for a in sys.argv[1:] if a not in flags]
    if '--sheet' not in flags:
        develop(folder, seasons, sorted(flags))
    sheet(farm, seasons).save(os.path.join(folder, 'sheet.png'))
