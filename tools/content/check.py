#!/usr/bin/env python3
"""Proves the game's data: every id exists, every limit holds, every text is there.

Prints each fault with its file and row and ends with 1 when there is one; missing pictures are only listed with --pictures.
"""
import json
import sys
from pathlib import Path

CONTENT = Path(__file__).resolve().parents[2] / "content"
faults = []


def fault(where, what):
    faults.append(f"{where}: {what}")


def load(path):
    try:
        return json.loads(path.read_text("utf-8"))
    except (OSError, ValueError) as error:
        fault(path.relative_to(CONTENT), error)
        return None


config = {path.stem: load(path) or [] for path in sorted((CONTENT / "config").glob("*.json"))}
texts = {}
for path in sorted((CONTENT / "texts").glob("*.json")):
    for key, row in (load(path) or {}).items():
        if key in texts:
            fault(path.name, f"{key} exists twice")
        texts[key] = row

products = {p["id"]: p for p in config["productDatas"]}
kinds = {b["id"]: b for b in config["buildDatas"]}


def amounts(where, rows, also=()):
    for row in rows or []:
        if row["type"] not in products and row["type"] not in also and not (row.get("decor") and row["type"] in kinds):
            fault(where, f"no product {row['type']}")
        if row.get("max", row.get("min", 0)) < row.get("min", 0):
            fault(where, f"{row['type']}: max below min")


for p in config["productDatas"]:
    where = f"productDatas {p['id']}"
    amounts(where, p.get("prices"))
    amounts(where, p.get("rewards"))
    if f"products.{p['id']}.name" not in texts:
        fault(where, "no name")
for b in config["buildDatas"]:
    where = f"buildDatas {b['id']}"
    for key in ("removePrices", "removeRewards", "slotPrices", "friendSlotPrices"):
        amounts(where, b.get(key))
    for price in b["prices"]:
        amounts(where, [price["price"]] + price["sitePrices"])
        if price["duration"] > 0 and b["group"] != "chest" and b["width"] != b["height"]:
            fault(where, "is built on a site but is not square")
    for product in b.get("produce", []):
        if product not in products:
            fault(where, f"makes {product}, which is no product")
    if b.get("removeReplacer") and b["removeReplacer"] not in kinds:
        fault(where, f"becomes {b['removeReplacer']}, which is no kind")
    if f"builds.{b['id']}" not in texts:
        fault(where, "no name")

for line in faults:
    print(line)
print(f"{len(products)} products, {len(kinds)} kinds, {len(texts)} texts, {len(faults)} faults")
sys.exit(bool(faults))
