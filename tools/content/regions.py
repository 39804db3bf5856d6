#!/usr/bin/env python3
"""Generates config/regionDatas.json, and the buildings in config/newPlayer.json.

The prices of the regions and the objects on them are in this script. The areas of the regions and the positions of the fixed
buildings come from map/valley.json. Run this script after changing either; the same input always gives the same result.
"""
import argparse
import json
import random
from pathlib import Path

argparse.ArgumentParser(description=__doc__).parse_args()  # knows only --help

CONTENT = Path(__file__).resolve().parents[2] / "content"
valley = json.loads((CONTENT / "map/valley.json").read_text())
kinds = {b["id"]: b for b in json.loads((CONTENT / "config/buildDatas.json").read_text())}

# id: coins, pieces of each land paper, level, region needed, building needed, sign, buildings there, obstacles by kind
LAND = {
    "_1": (
        400,
        1,
        4,
        "",
        "",
        (42, -16),
        [
            ("apple_tree", 33, -19),
            ("apple_tree", 35, -19),
            ("apple_tree", 37, -19),
            ("apple_tree", 34, -17),
            ("bronze_chest", 31, -11),
        ],
        {"bush_1": 7, "bush_2": 3, "small_tree_1": 5, "old_fence": 4, "small_stone_1": 3, "small_tree_3": 2},
    ),
    "_3": (
        600,
        2,
        4,
        "",
        "",
        (55, -6),
        [("apple_tree", 44, 0), ("bronze_chest", 54, 0)],
        {"bush_1": 5, "small_stone_1": 6, "small_tree_2": 3, "stone_big": 1},
    ),
    "_2": (
        1200,
        3,
        7,
        "_1",
        "",
        (63, -15),
        [("apple_tree", 74, -21), ("apple_tree", 72, -21), ("silver_chest", 74, -9)],
        {"bush_1": 6, "bush_2": 3, "small_tree_1": 5, "stone_big": 3, "old_fence": 5},
    ),
    "_4": (
        2000,
        4,
        8,
        "_3",
        "",
        (58, -2),
        [("cherry_tree", 69, -5), ("silver_chest", 59, 0)],
        {"bush_2": 5, "small_stone_1": 5, "small_tree_2": 4, "stone_big": 2},
    ),
    "_5": (
        3200,
        5,
        10,
        "_2",
        "",
        (78, -13),
        [("cherry_tree", 85, -19), ("silver_chest", 79, -19)],
        {"bush_2": 6, "small_tree_1": 4, "small_stone_1": 5, "small_tree_3": 2},
    ),
    "_6": (
        3200,
        5,
        10,
        "",
        "wooden_bridge",
        (43, -30),
        [("hive", 40, -34), ("hive", 46, -34), ("honey_bush", 41, -32), ("honey_bush", 45, -32), ("honey_bush", 43, -35)],
        {"bush_1": 4, "small_tree_1": 5, "small_tree_3": 2, "bush_2": 3},
    ),
    "_12": (
        4500,
        6,
        12,
        "_1",
        "",
        (28, -14),
        [("golden_chest", 21, -19)],
        {"small_stone_1": 9, "stone_big": 4, "small_tree_3": 3},
    ),
    "_9": (
        5500,
        7,
        13,
        "_4",
        "",
        (74, 1),
        [("pear_tree", 84, -5), ("pear_tree", 84, -3), ("silver_chest", 84, 1)],
        {"bush_1": 6, "small_tree_2": 5, "small_stone_1": 5, "stone_big": 2},
    ),
    "_7": (
        7500,
        8,
        14,
        "",
        "stone_bridge",
        (58, -29),
        [("pear_tree", 52, -40), ("pear_tree", 54, -40), ("golden_chest", 61, -40)],
        {"bush_2": 7, "small_tree_1": 7, "stone_big": 4, "old_fence": 5, "small_tree_3": 2},
    ),
    "_11": (
        10000,
        9,
        16,
        "_9",
        "",
        (76, 5),
        [("silver_chest", 83, 9), ("orange_tree", 82, 6)],
        {"small_stone_1": 6, "bush_1": 5, "stone_big": 2},
    ),
    "_8": (
        22000,
        14,
        22,
        "_12",
        "",
        (34, 0),
        [("golden_chest", 23, 6), ("cherry_tree", 24, 0), ("cherry_tree", 26, 0)],
        {"stone_big": 6, "small_stone_1": 8, "small_tree_2": 5},
    ),
    "_10": (
        40000,
        20,
        26,
        "_7",
        "",
        (73, -30),
        [("golden_chest", 66, -36), ("golden_chest", 72, -36), ("hive", 69, -33)],
        {"small_tree_3": 6, "stone_big": 4, "bush_2": 5, "small_tree_2": 4},
    ),
}
# The buildings of a new farm. The fields are ripe, so that players begin with a harvest.
YARD = [
    ("small_tree_1", 44, -22),
    ("small_tree_2", 47, -22),
    ("bush_1", 48, -22),
    ("bush_1", 44, -18),
    ("small_tree_1", 44, -20),
    ("small_stone_1", 47, -20),
    ("bush_1", 57, -22),
    ("pond", 49, -22),
    ("bush_2", 46, -22),
    ("small_stone_1", 55, -22),
    ("small_tree_2", 45, -22),
    ("old_fence", 48, -19),
    ("old_fence", 49, -19),
    ("old_fence", 50, -19),
    ("bush_1", 49, -15),
    ("small_stone_1", 56, -20),
    ("small_tree_3", 44, -8),
    ("bush_1", 51, -10),
    ("bush_2", 50, -8),
    ("bronze_chest", 60, -9),
    ("bronze_chest", 45, -21),
    ("haystack", 51, -12),
    ("scarecrow", 51, -17),
    ("well", 51, -14),
    ("bench", 47, -14),
    ("flower_bed", 48, -16),
    ("autoGrass", 48, -15),
    ("autoGrass", 52, -13),
    ("autoGrass", 56, -14),
    ("autoGrass", 46, -8),
]

taken = {}


def put(where, kind, x, y):
    cells = [(x + c, y + r) for r in range(kinds[kind]["height"]) for c in range(kinds[kind]["width"])]
    for cell in cells:
        if cell in taken:
            raise SystemExit(f"{kind} at {cell} stands on {taken[cell]}")
        taken[cell] = kind
    where.append({"x": x, "y": y, "type": kind})


def is_free(area, x, y, w=1, h=1):
    return (
        area["x"] <= x <= area["x"] + area["width"] - w
        and area["y"] <= y <= area["y"] + area["height"] - h
        and all(
            (x + c, y + r) not in taken and valley["cells"][y + r - valley["firstRow"]][x + c] == "g"
            for c in range(w)
            for r in range(h)
        )
    )


def scatter(where, area, obstacles, dice):
    """Places obstacles in loose groups: each kind near a random cell, with space around most of them. Fences form lines along x;
    all others avoid lines."""

    def fits(x, y, w, h):
        return is_free(area, x, y, w, h)

    def neighbours(x, y, w, h):
        return sum((x + c, y + r) in taken for c in range(-1, w + 1) for r in range(-1, h + 1))

    def in_line(kind, x, y):
        return kind != "old_fence" and any(
            b["type"] == kind
            and (
                b["x"] == x
                and abs(b["y"] - y) < 5
                or b["y"] == y
                and abs(b["x"] - x) < 5
                or abs(b["x"] - x) == abs(b["y"] - y) < 4
            )
            for b in where
        )

    for kind, count in sorted(obstacles.items(), key=lambda o: -kinds[o[0]]["width"]):
        w, h = kinds[kind]["width"], kinds[kind]["height"]
        free = [
            (x, y)
            for x in range(area["x"], area["x"] + area["width"])
            for y in range(area["y"], area["y"] + area["height"])
            if fits(x, y, w, h)
        ]
        cx, cy = dice.choice(free)
        free.sort(key=lambda c: (c[0] - cx) ** 2 + (c[1] - cy) ** 2 + dice.uniform(0, 45))
        for crowd in (0, 1, 2, 9):
            for x, y in free:
                run = min(count, dice.choice((2, 3))) if kind == "old_fence" else 1
                if (
                    count
                    and neighbours(x, y, w, h) <= crowd
                    and (crowd > 2 or not in_line(kind, x, y))
                    and all(fits(x + i, y, w, h) for i in range(run))
                ):
                    for i in range(run):
                        put(where, kind, x + i, y)
                    count -= run


def close(where, area, sign):
    """Places a lock and a row of barriers next to the sign, along the edge of the region."""
    x, y = sign
    upwards = x in (area["x"], area["x"] + area["width"] - 1)
    barrier = "ribbon_enclosure" if upwards else "steel_enclosure"  # the direction in which its picture runs
    for side, kinds in ((1, ["lock"] + [barrier] * 4), (-1, [barrier] * 4)):
        for i, kind in enumerate(kinds, 1):
            cell = (x, y + side * i) if upwards else (x + side * i, y)
            if is_free(area, *cell):
                put(where, kind, *cell)


def price(coins, papers):
    return {
        "price": {"type": "coins", "amount": coins},
        "priceProduct": [{"type": t, "amount": papers} for t in ("map_piece", "stake", "deed")] if papers else [],
    }


builds = []
for b in valley["buildings"]:
    put(builds, b["type"], b["x"], b["y"])
    if b["type"] == "field":
        builds[-1].update(produce="sugarcane", secondsLeft=0)
for kind, x, y in YARD:
    put(builds, kind, x, y)

regions = []
for region in valley["regions"]:
    id = region["id"]
    if id not in LAND:
        regions.append(
            {"id": id, **price(0, 0), "needLevel": 0, "needRid": "", "needBid": "", "areas": region["areas"], "builds": []}
        )
        continue
    coins, papers, level, rid, bid, sign, waiting, obstacles = LAND[id]
    stands = []
    put(stands, "sell_plate", *sign)
    for kind, x, y in waiting:
        put(stands, kind, x, y)
    close(stands, region["areas"][0], sign)
    # No obstacles in front of the sign, the chests and the hives, because they would hide them.
    clear = {
        (b["x"] + i, b["y"] - j): "sight"
        for b in stands
        if b["type"] in ("sell_plate", "hive") or b["type"].endswith("chest")
        for i in range(3)
        for j in range(3)
    }
    clear = {cell: sight for cell, sight in clear.items() if cell not in taken}
    taken |= clear
    scatter(stands, region["areas"][0], obstacles, random.Random(id))
    for cell in clear:
        del taken[cell]
    regions.append(
        {
            "id": id,
            **price(coins, papers),
            "needLevel": level,
            "needRid": rid,
            "needBid": bid,
            "areas": region["areas"],
            "builds": stands,
        }
    )

(CONTENT / "config/regionDatas.json").write_text(
    "[\n"
    + ",\n".join(
        " {"
        + ", ".join(f"{json.dumps(k)}: {json.dumps(v)}" for k, v in r.items() if k != "builds")
        + ', "builds": ['
        + ",".join("\n   " + json.dumps(b) for b in r["builds"])
        + "]}"
        for r in regions
    )
    + "\n]\n"
)

start = json.loads((CONTENT / "config/newPlayer.json").read_text())
start["builds"] = builds
(CONTENT / "config/newPlayer.json").write_text(
    "{\n"
    + ",\n".join(
        f" {json.dumps(k)}: " + ("[" + ",".join("\n  " + json.dumps(b) for b in v) + "\n ]" if k == "builds" else json.dumps(v))
        for k, v in start.items()
    )
    + "\n}\n"
)
