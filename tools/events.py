#!/usr/bin/env python3
"""Checks that each event of the game (src/game/core/events/) is raised somewhere, and that each event listened to exists."""
import pathlib, re, sys

source = pathlib.Path(__file__).resolve().parent.parent / 'src' / 'game'
code = '\n'.join(path.read_text() for path in sorted(source.rglob('*.*')) if path.suffix in ('.h', '.cpp'))
named = lambda pattern: set(re.findall(pattern, code, re.M))
declared = named(r'^struct (S?E_\w+) \{')
faults = [f'{event} is never raised' for event in declared - named(r'(?:Trigger|Queue)Event\(\s*(S?E_\w+)')]
faults += [f'{event} is not declared' for event in named(r'(?:AddListener(?:Once)?<|\(const )(S?E_\w+)') - declared]
for fault in sorted(faults):
    print(fault)
sys.exit(bool(faults))
