#!/usr/bin/env python3
"""Checks that the features report what src/game/services/ResourceCases.cpp says they do, and lists what nobody reports yet."""
import pathlib, re, sys

game = pathlib.Path(__file__).resolve().parent.parent / 'src' / 'game'
table = (game / 'services' / 'ResourceCases.cpp').read_text()
sources = {folder.name: '\n'.join(file.read_text() for file in folder.glob('*.cpp')) for folder in game.iterdir() if folder.is_dir()}
groups_of = dict(re.findall(r'AnyOf<G> (k\w+) = (\{[^}]*\})', table))

waiting, faults = [], 0
for row in re.findall(r'^ *\{(kGain|kSpend), (.*)', table, re.M):
    groups, names, by = re.match(r'(\{[^}]*\}|[\w:]+), (\{[^}]*\}|[\w:]+), "[GDSTB*]+", "([^"]*)"', row[1]).groups()
    groups, names = (re.findall(r'[GN]::(\w+)', groups_of.get(part, part)) for part in (groups, names))
    case = f"{row[0][1:].lower()} {'/'.join(groups)} {'/'.join(names) or 'any'}"
    if by[0] == '(':
        waiting.append(f'{by[1:-1]}: {case}')
        continue
    code = sources.get(by, '')
    told = lambda kind, name: f'Action{kind}::{name}' in code or (name == 'add_res' and 'ReportBought(' in code)
    if not all(any(told(kind, name) for name in some) for kind, some in (('Group', groups), ('Name', names)) if some):
        print(f'{by} does not report: {case}')
        faults += 1
if '--waiting' in sys.argv: print('\n'.join(sorted(set(waiting))))
sys.exit(faults > 0)
