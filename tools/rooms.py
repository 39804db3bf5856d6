#!/usr/bin/env python3
"""Checks who includes whom in src/, by the rooms of docs/architecture.md."""
import pathlib, re, sys

MAY_INCLUDE = {'base': '', 'records': 'base', 'rules': 'records base', 'server': 'rules records base', 'engine': 'base',
               'platform': 'engine records base', 'game': 'platform engine rules records base'}
GROUND_FLOOR = ('core', 'net', 'data', 'ui', 'map')

source = pathlib.Path(__file__).resolve().parent.parent / 'src'
faults = 0
for path in sorted(source.rglob('*.*')):
    here = path.relative_to(source).parts
    if here[0] not in MAY_INCLUDE or path.suffix not in ('.h', '.cpp'): continue
    for included in re.findall(r'^#include "([^"]+)"', path.read_text(), re.M):
        there = included.split('/')
        wrong = there[0] != here[0] and there[0] not in MAY_INCLUDE[here[0]].split()
        if here[0] == there[0] == 'game':
            wrong = there[1] not in GROUND_FLOOR if here[1] in GROUND_FLOOR else there[1] == 'farm' != here[1]
        if wrong: print(f"{'/'.join(here)} may not include {included}"); faults += 1
sys.exit(faults > 0)
