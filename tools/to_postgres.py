#!/usr/bin/env python3
"""Copies the farms of a stopped server into a PostgreSQL database where nobody has a farm yet:

    to_postgres.py server-data/farms.db postgresql://farm@10.0.0.2/plowmere

First start a server once with the new database, so that it creates the tables.
"""
import pathlib, signal, sqlite3, subprocess, sys

ESCAPED = str.maketrans({'\\': r'\\', '\t': r'\t', '\n': r'\n', '\r': r'\r'})
VERSION = "SELECT value FROM entry WHERE kind = 'setting' AND key = 'tables'"

if len(sys.argv) != 3:
    sys.exit(__doc__)
file, database = sys.argv[1:]
try:
    # mode=rw: fails if the file doesn't exist, instead of creating it.
    farms = sqlite3.connect(pathlib.Path(file).absolute().as_uri() + '?mode=rw', uri=True)
    (version,) = farms.execute(VERSION).fetchone()
except sqlite3.Error as error:  # for example because its server is still running
    sys.exit(f'{file}: {error}')
signal.signal(signal.SIGPIPE, signal.SIG_DFL)  # psql has already printed its error
psql = subprocess.Popen(
    ['psql', '-qX', '-v', 'ON_ERROR_STOP=1', '-v', 'VERBOSITY=terse', database], stdin=subprocess.PIPE, encoding='utf-8'
)
write = psql.stdin.write
write(
    f'''BEGIN;
DO $$ BEGIN
  IF to_regclass('player') IS NULL THEN RAISE 'start a server once with this database: it creates the tables'; END IF;
  IF EXISTS (SELECT 1 FROM player WHERE neighbour = 0) THEN RAISE 'players already have farms there, and would lose them'; END IF;
  IF ({VERSION}) <> '{int(version)}' THEN
    RAISE 'the farms are from another version: start the server once with --data instead of --store, and stop it again';
  END IF;
END $$;
'''
)
for (table,) in farms.execute("SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'").fetchall():
    rows = farms.execute(f'SELECT * FROM {table}')
    write(f"TRUNCATE {table};\nCOPY {table} ({', '.join(column[0] for column in rows.description)}) FROM STDIN;\n")
    for row in rows:
        write('\t'.join(r'\N' if value is None else str(value).translate(ESCAPED) for value in row) + '\n')
    write('\\.\n')
for table, last in farms.execute('SELECT name, seq FROM sqlite_sequence').fetchall():  # the tables that number their rows
    write(f"SELECT setval('{table}_id_seq', {last + 1}) \\g /dev/null\n")
write('COMMIT;\n')
psql.stdin.close()
sys.exit(psql.wait())
