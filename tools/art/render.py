"""Renders the map's pictures:
    blender -b -noaudio -P tools/art/render.py -- [--to FOLDER] [--quick] [--new] [NAME or PATTERN ...]
Without names, or with --new, it renders only pictures that are missing.
"""

import os, sys

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
sys.dont_write_bytecode = True
import importlib
import camera

for theme in sorted(os.listdir(os.path.join(here, 'models'))):
    if theme.endswith('.py'):
        importlib.import_module('models.' + theme[:-3])

arguments = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
folder = os.path.join(here, '..', '..', 'content', 'sprites', 'map')
if '--to' in arguments:
    at = arguments.index('--to')
    folder = arguments[at + 1]
    del arguments[at : at + 2]
flags = {a for a in arguments if a in ('--quick', '--new')}
camera.develop(folder, [a for a in arguments if a not in flags], '--quick' in flags, '--new' in flags)
