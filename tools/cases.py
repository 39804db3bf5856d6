#!/usr/bin/env python3
"""Lists the cases of src/game/services/ResourceCases.cpp that no feature reports yet: what players get or spend unseen."""
import pathlib, re

game = pathlib.Path(__file__).resolve().parent.parent / 'src' / 'game'
table = (game / 'services' / 'ResourceCases.cpp').read_text()
sources = {folder.name: '\n'.join(file.read_text() for file in folder.glob('*.*')) for folder in game.iterdir() if folder.is_dir()}
groups_of = dict(re.findall(r'AnyOf<G> (k\w+) = (\{[^}]*\})', table))

unseen = set()
for way, row in re.findall(r'^ *\{k(Gain|Spend), (.*)', table, re.M):
    groups, names, feature = re.match(r'(\{[^}]*\}|[\w:]+), (\{[^}]*\}|[\w:]+), "[GDSTB*]+", "(\w+)"', row).groups()
    groups, names = (re.findall(r'[GN]::(\w+)', groups_of.get(part, part)) for part in (groups, names))
    code = sources.get(feature, '')
    told = lambda kind, some: not some or any(f'Action{kind}::{one}' in code for one in some)
    if not told('Group', groups) or not (told('Name', names) or ('add_res' in names and 'ReportBought' in code)):
        unseen.add(f"{feature}: {way.lower()} {'/'.join(groups)} {'/'.join(names) or 'any'}")
print('\n'.join(sorted(unseen)))
