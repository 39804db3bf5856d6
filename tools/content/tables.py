"""The game's tables and texts as check.py reads them, and the faults that it finds there."""

import json
import re
import sys
from collections import Counter
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
CONTENT = ROOT / "content"

faults = []


def in_code(pattern, files="**/*.cpp"):
    """Everything that the pattern's group matches in the source files, not counting comments."""
    found = set()
    for path in (ROOT / "src").glob(files):
        found.update(re.findall(pattern, re.sub(r"^\s*//.*$", "", path.read_text("utf-8"), flags=re.M), flags=re.M))
    if not found:
        fault(files, f"{pattern} finds nothing")
    return sorted(found)


def fault(where, what):
    if (line := f"{where}: {what}") not in faults:
        faults.append(line)


def expect(holds, where, what):
    if not holds:
        fault(where, what)


class Row(dict):
    """A record, or a table by ids. Ends the check with a plain line if it lacks something that the checks need."""

    def __missing__(self, key):
        sys.exit("\n".join([*faults, f"{key} is missing in {json.dumps(self, ensure_ascii=False)[:120]}"]))


def load(path):
    def unique(pairs):
        for key, count in Counter(k for k, _ in pairs).items():
            expect(count == 1, path.name, f"{key} appears {count} times in one object")
        return Row(pairs)

    text = path.read_text("utf-8")
    try:
        return json.loads(text, object_pairs_hook=unique)
    except json.JSONDecodeError as error:  # otherwise all rows of this table would be reported as missing
        before = text[: error.pos].rstrip().splitlines() or [""]  # a missing comma belongs at the end of the previous line
        sys.exit(f"{path.name}, line {len(before)}: {error.msg} behind {before[-1][-40:]}")


GROUPS = CONTENT / "config" / "groups"
group = sys.argv[sys.argv.index("--group") + 1] if "--group" in sys.argv else ""
config = {path.stem: load(path) for path in [*sorted((CONTENT / "config").glob("*.json")), *(GROUPS / group).glob("*.json")]}
starts = {f"starts/{path.stem}": load(path) for path in sorted((CONTENT / "starts").glob("*.json"))}
texts = {}
for path in sorted((CONTENT / "texts").glob("*.json")):
    for key, row in load(path).items():
        # Texts of the configuration may replace those of the game itself (internal.json).
        expect(key not in texts or path.name == "internal.json", path.name, f"{key} exists in another file too")
        texts.setdefault(key, row)


def table(name, key="id"):
    """The rows of a table by ID. Several rows may have the same ID only if they are for different levels."""
    rows = Row()
    for row in config[name]:
        old = rows.setdefault(row[key], row)
        if old is not row:
            apart = "fromLevel" in row and (row["fromLevel"] >= old["toLevel"] or old["fromLevel"] >= row["toLevel"])
            expect(apart, name, f"{row[key]} has two rows for the same level")
    return rows


products, kinds, regions, tasks = (table(t) for t in ("productDatas", "buildDatas", "regionDatas", "taskDatas"))
constants = Row((row["key"], row["value"]) for row in config["constDatas"])
levels = {row["level"]: row for row in config["levelDatas"]}
cap = constants["capLevel"]


def text(where, *keys):
    for key in keys:
        expect(key in texts, where, f"no text {key}")


def amounts(where, rows, also=()):
    for row in rows or []:
        known = row["type"] in (kinds if row.get("decor") else products) or row["type"] in also
        expect(known, where, f"{row['type']} is neither a product, nor a building marked with decor")
        least = row.get("min", row.get("amount", 0))
        expect(0 <= least <= row.get("max", least), where, f"{row['type']}: its amount is below 0, or its min above its max")
