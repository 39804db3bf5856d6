#!/usr/bin/env python3
"""Brings the farms of a server that has ended into a PostgreSQL in which nobody has one yet:

    to_postgres.py server-data/farms.db postgresql://farm@10.0.0.2/plowmere

A server has to have been there before, for it makes the tables.
"""
import pathlib, signal, sqlite3, subprocess, sys

ESCAPED = str.maketrans({'\\': r'\\', '\t': r'\t', '\n': r'\n', '\r': r'\r'})

if len(sys.argv) != 3:
    sys.exit(__doc__)
file, database = sys.argv[1:]
try:
    # mode=rw: fails if the file doesn't exist, instead of creating it.
    farms = sqlite3.connect(pathlib.Path(file).absolute().as_uri() + '?mode=rw', uri=True)
    farms.execute('SELECT 1 FROM player')
except sqlite3.Error as error:  # for example because its server still runs
    sys.exit(f'{file}: {error}')
signal.signal(signal.SIGPIPE, signal.SIG_DFL)  # psql has already printed its error
psql = subprocess.Popen(
    ['psql', '-qX', '-v', 'ON_ERROR_STOP=1', '-v', 'VERBOSITY=terse', database], stdin=subprocess.PIPE, encoding='utf-8'
)
tell = psql.stdin.write
tell(
    '''BEGIN;
DO $$ BEGIN
  IF to_regclass('player') IS NULL THEN RAISE 'start a server there once, for it makes the tables'; END IF;
  IF EXISTS (SELECT 1 FROM player WHERE neighbour = 0) THEN RAISE 'players have farms there already, and would lose them'; END IF;
END $$;
'''
)
for (table,) in farms.execute("SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'").fetchall():
    rows = farms.execute(f'SELECT * FROM {table}')
    tell(f"TRUNCATE {table};\nCOPY {table} ({', '.join(column[0] for column in rows.description)}) FROM STDIN;\n")
    for row in rows:
        tell('\t'.join(r'\N' if value is None else str(value).translate(ESCAPED) for value in row) + '\n')
    tell('\\.\n')
for table in 'letter', 'news':  # these tables number their rows
    tell(f"SELECT setval('{table}_id_seq', (SELECT coalesce(max(id), 0) + 1 FROM {table})) \\g /dev/null\n")
tell('COMMIT;\n')
psql.stdin.close()
sys.exit(psql.wait())
