#!/usr/bin/env python3
"""Generates the farms of the twenty neighbours: writes config/neighbours.json.

Each neighbour prefers certain fences, trees and buildings, and builds what a player of the same level could own, on the land that
this level opens. The same tables always give the same farms.
"""
import argparse
import json
import random
from pathlib import Path

argparse.ArgumentParser(description=__doc__).parse_args()  # knows only --help

CONTENT = Path(__file__).resolve().parents[2] / "content"


def table(name):
    return json.loads((CONTENT / f"config/{name}.json").read_text())


kinds = {b["id"]: b for b in table("buildDatas")}
products = {p["id"]: p for p in table("productDatas")}
regions = {r["id"]: r for r in table("regionDatas")}
start = table("newPlayer")

# name, level, fence, favourite decoration, flag. The names are known in all languages. AvatarOf in src/game/ui/UIUtils.cpp has a
# face for each position in this list: change both together.
FARMERS = [
    ("Jacques", 7, "white_fence", "flower_bed", "flag_france"),
    ("Matilda", 4, "wooden_fence", "flower_bed", "flag_rainbow"),
    ("Pete", 5, "wooden_fence", "haystack", "flag_pirate"),
    ("Yuki", 6, "white_fence", "lantern", "flag_japan"),
    ("Beatriz", 8, "hedge", "flower_bed", "flag_spain"),
    ("Finn", 9, "wooden_fence", "scarecrow", "flag_peace"),
    ("Greta", 10, "white_fence", "flower_cart", "flag_germany"),
    ("Winston", 11, "hedge", "bench", "flag_england"),
    ("Olga", 12, "white_fence", "lantern", "flag_rainbow"),
    ("Ruby", 13, "stone_wall", "lantern", "flag_pirate"),
    ("Igor", 19, "stone_wall", "haystack", "flag_peace"),
    ("Isabel", 17, "white_fence", "flower_cart", "flag_spain"),
    ("Tom", 15, "wooden_fence", "birdhouse", "flag_england"),
    ("Hana", 14, "hedge", "flower_bed", "flag_japan"),
    ("Clementine", 21, "hedge", "flower_bed", "flag_france"),
    ("Otto", 23, "white_fence", "well", "flag_germany"),
    ("Rosalind", 26, "hedge", "flower_bed", "flag_rainbow"),
    ("Barnaby", 29, "stone_wall", "lantern", "flag_england"),
    ("Sakura", 33, "white_fence", "flower_bed", "flag_japan"),
    ("Ludmila", 38, "hedge", "flower_cart", "flag_peace"),
]
# The possible uses of each region, of which a neighbour picks one. The buildings are built in the given order.
TREES = ["apple_tree", "cherry_tree", "pear_tree", "orange_tree"]
USE = {
    "_1": [("orchard", TREES), ("orchard", TREES[::-1]), ("fields", [])],
    "_3": [("street", ["market", "juice_press", "dairy"]), ("street", ["dairy", "market", "juice_press"])],
    "_2": [
        ("street", ["cow_house", "pastry_shop", "weaving_mill", "sheep_house", "jam_kitchen"]),
        ("street", ["pastry_shop", "cow_house", "jam_kitchen", "weaving_mill", "sheep_house"]),
    ],
    "_4": [("garden", ["pond", "gazebo"]), ("fields", []), ("orchard", TREES[1:])],
    "_5": [("fields", []), ("orchard", TREES[::-1]), ("garden", ["fountain", "pond", "swing"])],
    "_6": [("bees", [])],
    "_12": [("street", ["catalyst", "mill", "bakery"]), ("street", ["bakery", "catalyst", "mill"])],
    "_9": [("street", ["greenhouse", "dairy"]), ("street", ["greenhouse", "hen_house"])],
    "_7": [("street", ["cow_house", "hen_house", "sheep_house"]), ("orchard", TREES), ("fields", [])],
    "_11": [("garden", ["fountain", "swing"]), ("orchard", TREES[::-1])],
    "_8": [("garden", ["fountain", "gazebo"]), ("orchard", TREES)],
    "_10": [("garden", ["pond", "golden_tree"]), ("bees", [])],
}
# Three ways to use the first yard: where the hen house, the mill and the bakery stand, the blocks of fields (x, y, width,
# height), and flowers.
YARDS = [
    (
        ((57, -21), (57, -17), (50, -22)),
        ((50, -18, 3, 2), (53, -18, 3, 2), (50, -16, 6, 1), (53, -22, 3, 3)),
        ((45, -8), (47, -8), (49, -8), (50, -14), (55, -14)),
    ),
    (
        ((45, -22), (53, -22), (49, -22)),
        ((50, -18, 5, 2), (56, -18, 5, 2), (50, -16, 5, 1), (56, -16, 5, 1), (57, -22, 3, 3)),
        ((44, -14), (46, -14), (48, -14), (50, -14), (52, -8)),
    ),
    (
        ((49, -22), (57, -22), (53, -22)),
        ((50, -18, 6, 1), (50, -17, 6, 1), (50, -16, 6, 1), (50, -15, 6, 1)),
        ((57, -18), (59, -18), (58, -17), (57, -16), (59, -16), (45, -8), (49, -8)),
    ),
]


class Farm:
    def __init__(self, farmer, dice):
        self.name, self.level, self.fence, self.favourite, self.flag = farmer
        self.dice = dice
        self.builds = []
        self.taken = set()
        self.count = {}
        self.later = []
        self.crops = [p for p in kinds["field"]["produce"] if products[p]["needLevel"] <= self.level][-5:]

    def room(self, kind):
        """How many more of a kind the level allows."""
        rows = [p for p in kinds[kind]["prices"] if p["level"] <= self.level]
        return 0 if not rows else 1000 if rows[-1]["limit"] < 0 else rows[-1]["limit"] - self.count.get(kind, 0)

    def may(self, kind, x, y):
        return self.room(kind) > 0 and not self.cells(kind, x, y) & self.taken

    @staticmethod
    def cells(kind, x, y):
        return {(x + c, y + r) for c in range(kinds[kind]["width"]) for r in range(kinds[kind]["height"])}

    def put(self, kind, x, y, **more):
        if not self.may(kind, x, y):
            return False
        self.taken |= self.cells(kind, x, y)
        self.count[kind] = self.count.get(kind, 0) + 1
        self.builds.append({"x": x, "y": y, "type": kind, **more})
        return True

    def sow(self, x, y, w, h, crop=None):
        """A block of fields that were sown together, so they are ripe at the same time."""
        crop = crop or self.dice.choice(self.crops)
        left = int(products[crop]["duration"] * self.dice.choice((0, 0, 0.3, 0.7)))
        for r in range(h):
            for c in range(w):
                self.put("field", x + c, y + r, produce=crop, secondsLeft=left)

    def line(self, kind, x, y, dx, dy, length, gaps=()):
        for i in range(length):
            if i not in gaps:
                self.put(kind, x + i * dx, y + i * dy)

    def surround(self, kind, x, y, w, h, gate):
        self.line(kind, x, y, 1, 0, w)
        self.line(kind, x, y + h - 1, 1, 0, w, gate)
        self.line(kind, x, y + 1, 0, 1, h - 2)
        self.line(kind, x + w - 1, y + 1, 0, 1, h - 2)

    def workshop(self, kind, x, y):
        goods = [p for p in kinds[kind].get("produce", []) if products[p]["needLevel"] <= self.level]
        more = {"slots": 2 + min(3, self.level // 4)} if kinds[kind]["group"] in ("produce", "yard") else {}
        if goods and self.dice.random() < 0.6:
            more.update(produce=goods[-1], secondsLeft=self.dice.choice((0, products[goods[-1]]["duration"] // 2)))
        return self.put(kind, x, y, **more)


def home(farm):
    """The land on which every farm begins, with one of the YARDS."""
    repaired = {b["removeReplacer"]: b["prices"][0]["level"] for b in kinds.values() if b["group"] == "repair"}
    for b in start["builds"]:
        kind = b["type"]
        if (
            kinds[kind]["group"] == "repair"
            and repaired[kinds[kind]["removeReplacer"]] < farm.level
            and kind != "main_house_repair"
        ):
            kind = kinds[kind]["removeReplacer"]
        if kinds[kind]["group"] not in ("produce", "decor_tree", "decor_bush", "decor_fence", "stone", "chest", "grass", "decor"):
            farm.taken |= farm.cells(kind, b["x"], b["y"])
            farm.builds.append({"x": b["x"], "y": b["y"], "type": kind})
    shops, blocks, flowers = YARDS[farm.dice.randrange(len(YARDS))]
    for kind, at in zip(("hen_house", "mill", "bakery"), shops):
        farm.workshop(kind, *at)
    for block in blocks:
        farm.sow(*block)
    for at in flowers:
        farm.put("flower_bed", *at)
    farm.line(farm.fence, 44, -22, 0, 1, 9, (4, 5))
    farm.put(farm.flag, 48, -15)
    farm.put("bench", 45, -19)
    farm.put(farm.favourite, 47, -19)
    farm.put("well", 53, -14)
    farm.put("lantern", 56, -13)
    farm.put("lantern", 51, -9)


def fields(farm, x, y, w, h, _):
    if farm.room("field") < 12:
        return garden(farm, x, y, w, h, ["pond", "gazebo", "fountain", "swing"])
    farm.surround(farm.fence, x, y, w, h, (w // 2, w // 2 + 1))
    for by in range(y + 1, y + h - 3, 4):
        for bx in range(x + 1, x + w - 3, 4):
            farm.sow(bx, by, 3, 3)
            farm.put("scarecrow" if farm.dice.random() < 0.3 else "lantern", bx + 3, by + 3)


def orchard(farm, x, y, w, h, trees):
    """Rows of trees, each with one kind of fruit."""
    grown = [t for t in trees if kinds[t]["prices"][0]["level"] <= farm.level]
    for i, ty in enumerate(range(y + 1, y + h - 1, 2)):
        for tx in range(x + 1, x + w - 4, 2):
            farm.put(grown[i // 2 % len(grown)], tx, ty)
    farm.surround(farm.fence, x, y, w - 3, h, (3, 4))
    for ty, kind in zip(range(y + 1, y + h, 3), ("bench", "birdhouse", "flower_cart", "bench", "swing")):
        farm.put(kind, x + w - 2, ty)
        farm.put("flower_bed", x + w - 2, ty + 1)


def street(farm, x, y, w, h, shops):
    """Workshops side by side; the rest of the land becomes fields."""
    cx, cy, high = x + 1, y + 1, 0
    for kind in shops:
        bw, bh = kinds[kind]["width"], kinds[kind]["height"]
        if cx + bw > x + w:
            cx, cy, high = x + 1, cy + high + 2, 0
        if cy + bh <= y + h and farm.workshop(kind, cx, cy):
            farm.put("lantern" if farm.dice.random() < 0.5 else farm.favourite, cx + bw, cy + bh - 1)
            farm.put("flower_bed", cx + 1, cy + bh)
            cx, high = cx + bw + 1, max(high, bh)
    rest = cy + high + 2
    if rest + 2 <= y + h:
        farm.later += [(bx, rest, 3, min(3, y + h - rest)) for bx in range(x + 1, x + w - 2, 4)]
    farm.line(farm.fence, x, y, 1, 0, w)


def garden(farm, x, y, w, h, middle):
    mx, my = x + w // 2 - 1, y + h // 2 - 1
    for kind in (*middle, "flower_cart", "well", "haystack"):
        if farm.put(kind, mx, my):
            break
    for dx, dy in ((-1, -1), (2, -1), (-1, 2), (2, 2)):
        farm.put("flower_bed", mx + dx, my + dy)
    for dx, dy, kind in ((-2, 0, "bench"), (3, 1, "bench"), (0, -2, "lantern"), (1, 3, "lantern")):
        farm.put(kind, mx + dx, my + dy)
    farm.surround("hedge" if farm.level > 5 else farm.fence, x, y, w, h, (w // 2 - 1, w // 2))
    for side in (x + 1, x + w - 2):
        for ty in range(y + 1, y + h - 1, 2):
            farm.put(farm.dice.choice(("flower_bed", "flower_bed", farm.favourite)), side, ty)
    trees = [t for t in ("orange_tree", "pear_tree", "cherry_tree", "apple_tree") if kinds[t]["prices"][0]["level"] <= farm.level]
    for tx in (x + 3, x + w - 4):
        for ty in (y + 1, y + h - 2):
            farm.put(trees[0], tx, ty)


def bees(farm, x, y, w, h, _):
    for i, bx in enumerate(range(x + 1, x + w - 1, 2)):
        farm.put("hive", bx, y + 1 + i % 2)
        farm.put("honey_bush", bx, y + 4 - i % 2)
        farm.put("flower_bed", bx + 1, y + 3)
    farm.line(farm.fence, x, y, 1, 0, w)


def stall(farm):
    """Random goods, tools and materials at 0.9 to 1.5 times their value."""
    wares = [p for p in products.values() if p.get("delivery") and p["needLevel"] <= farm.level]
    tools = [products[t] for t in ("axe", "saw", "pickaxe", "nail", "plank", "brick", "bolt", "map_piece", "stake", "deed")]
    offers = []
    for p in farm.dice.sample(wares, 3 + farm.level // 8) + farm.dice.sample(tools, 1 + farm.level // 15):
        amount = farm.dice.randint(1, 10 if p["coinsPrice"] < 30 else 4) if p in wares else 1
        offers.append(
            {"type": p["id"], "amount": amount, "price": max(1, round(p["coinsPrice"] * amount * farm.dice.uniform(0.9, 1.5)))}
        )
    return offers


def build(farmer):
    farm = Farm(farmer, random.Random(farmer[0]))
    home(farm)
    owned = list(start["regions"])
    for id, ideas in USE.items():
        region = regions[id]
        use, what = farm.dice.choice(ideas)
        if region["needLevel"] < farm.level and region["needRid"] in ("", *owned):
            area = region["areas"][0]
            owned.append(id)
            globals()[use](farm, area["x"], area["y"], area["width"], area["height"], what)
    for block in farm.later:
        farm.sow(*block)
    return {"name": farm.name, "level": farm.level, "regions": owned, "market": stall(farm), "builds": farm.builds}


def row(n):
    parts = [f'{json.dumps(k)}: {json.dumps(v, ensure_ascii=False)}' for k, v in n.items() if k != "builds"]
    lines = [", ".join(json.dumps(b) for b in n["builds"][i : i + 4]) for i in range(0, len(n["builds"]), 4)]
    return " {" + ", ".join(parts) + ', "builds": [\n   ' + ",\n   ".join(lines) + "]}"


neighbours = [build(f) for f in FARMERS]
(CONTENT / "config/neighbours.json").write_text("[\n" + ",\n".join(map(row, neighbours)) + "\n]\n", "utf-8")
print(", ".join(f"{n['name']} {len(n['builds'])}" for n in neighbours))
