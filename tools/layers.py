#!/usr/bin/env python3
"""Checks that includes in src/ follow the layers of docs/architecture.md, and that a class is implemented beside its header."""
import collections, pathlib, re, sys

MAY_INCLUDE = {
    'base': '',
    'records': 'base',
    'rules': 'records base',
    'server': 'rules records base',
    'content': 'base',
    'web': 'server content',
    'engine': 'content base',
    'platform': 'engine records base',
    'game': 'platform engine content rules records base',
}
# Folders of the game: each may include those before it, but only the public headers of a feature.
ORDER = (
    'core net ui map '
    'services account adverts shop production building land progress orders sea mine seasons bank friends market greenhouse guide '
    'farm'
).split()

# A class or namespace of the game, as its header declares it, and where a source file writes one of its functions.
DECLARED = re.compile(r'^(?:class|struct|namespace) (\w+)[^;]*\{', re.M)
WRITTEN = re.compile(r'^[A-Za-z][^\n(]*?\b(\w+)::~?\w+\(', re.M)

source = pathlib.Path(__file__).resolve().parent.parent / 'src'
faults = 0
homes = collections.defaultdict(set)
for path in source.glob('game/*/**/*.h'):
    for name in DECLARED.findall(path.read_text()):
        homes[name].add(path.relative_to(source).parts[1])
for path in sorted(source.glob('game/*/**/*.cpp')):
    text, here = path.read_text(), path.relative_to(source).parts[1]
    for name in sorted(set(WRITTEN.findall(text)) - set(DECLARED.findall(text))):
        if name in homes and here not in homes[name]:
            print(f"{path.relative_to(source)} implements {name}, whose header is in game/{' '.join(homes[name])}")
            faults += 1
for path in sorted(source.rglob('*.*')):
    here = path.relative_to(source).parts
    if here[0] not in MAY_INCLUDE or path.suffix not in ('.h', '.cpp'):
        continue
    for included in re.findall(r'^#include "([^"]+)"', path.read_text(), re.M):
        there = included.split('/')
        wrong = there[0] != here[0] and there[0] not in MAY_INCLUDE[here[0]].split()
        if here[0] == there[0] == 'game':
            wrong = there[1] not in ORDER[: ORDER.index(here[1]) + 1]
        if wrong:
            print(f"{'/'.join(here)} may not include {included}")
            faults += 1
sys.exit(faults > 0)
