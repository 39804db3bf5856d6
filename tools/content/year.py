#!/usr/bin/env python3
"""Generates the seasons that come every year, in config/seasonDatas.json.

SEASONS has a line for each of them; their decorations come from buildDatas. Run this script after changing either: the same input
always gives the same result. Seasons that come only once stay in the table as they are.
"""
import argparse
import functools
import json
import random
from datetime import UTC, datetime, timedelta
from pathlib import Path

CONFIG = Path(__file__).resolve().parents[2] / "content/config"
EVERY = 2000  # the server moves seasons of this year to the current one
WINDOWS = ((5, 9), (9, 18), (18, 1000))  # ranges of levels: the amounts below have a value for each

# id, look, first day, favourite tasks. There is one free day between two seasons.
SEASONS = (
    ("winter_fair", "winter", "01-01", ("weave_cloth", "make_sugar", "bake_goods")),
    ("starry_nights", "astrology", "01-20", ("lighthouse_boxes", "dig_mine", "expeditions")),
    ("letters_of_love", "valentine", "02-09", ("friend_gifts", "cook_jam", "visitor_orders")),
    ("cat_parade", "kitten", "03-04", ("collect_milk", "make_dairy", "weave_cloth")),
    ("easter_meadow", "easter", "03-26", ("collect_eggs", "cut_grass", "decorate")),
    ("spring_garden", "butterfly", "04-18", ("collect_honey", "fertilize", "cut_grass")),
    ("lantern_festival", "japan", "05-07", ("pick_fruit", "weave_cloth", "decorate")),
    ("flower_parade", "flowers", "05-26", ("fertilize", "road_orders", "collect_honey")),
    ("honey_picnic", "hp", "06-14", ("collect_honey", "cook_jam", "bake_goods")),
    ("village_games", "fitness", "07-03", ("make_dairy", "pier_orders", "sell_different_products")),
    ("summer_beach", "beach", "07-22", ("pier_orders", "press_juice", "expeditions")),
    ("palm_house", "tropical", "08-10", ("pick_fruit", "press_juice", "buy_from_players")),
    ("barn_disco", "disco", "08-29", ("make_dairy", "visitor_orders", "decorate")),
    ("garden_tea", "alice", "09-17", ("make_sugar", "bake_goods", "friend_gifts")),
    ("carpet_bazaar", "persia", "10-06", ("weave_cloth", "earn_coins", "buy_from_players")),
    ("harvest_festival", "halloween", "10-25", ("harvest_crops", "cook_jam", "pick_fruit")),
    ("big_top", "circus", "11-17", ("visitor_orders", "make_sugar", "sell_different_products")),
    ("christmas_parlour", "christmas", "12-09", ("bake_goods", "friend_gifts", "weave_cloth")),
)

STAGES = 8
FINALE = 6  # length of the last stage in days
EASY = ("harvest_crops", "collect_eggs", "earn_coins", "cut_grass")  # for every level; also replace tasks that come too early
USUAL = (
    *("pier_orders", "spend_coins", "visitor_orders", "collect_milk", "own_gift", "cut_grass", "bake_goods"),
    *("fertilize", "harvest_crops", "earn_coins", "pick_fruit", "collect_eggs", "friend_gifts"),
)
PAPERS = ("map_piece", "stake", "deed")
FERTILIZERS = ("fertilizer_crop", "fertilizer_tree")
TICKETS = ("produce_speedup_ticket", "ny_axel", "delivery_boat_ticket")
BUFFS = ("buff_season_harvest", "buff_big_barn")
# The free reward of the seventh stage: four times a year it is a season pass.
TREATS = ("season_pass_gift_ticket", "buff_quick_hands", "season_task_ticket", "buff_quick_hands", "season_task_ticket")


@functools.cache
def table(name):
    return json.loads((CONFIG / f"{name}.json").read_text("utf-8"))


def decorations(season):
    """The season's decorations: one for everybody and one for the pass, both also for sale, and one that can only be won. Rubies
    if there is none."""
    own = [kind for kind in table("buildDatas") if kind.get("seasonId") == season and kind["group"] == "decor"]
    sold = [kind["id"] for kind in own if kind["salable"]] or ["ruby"]
    won = [kind["id"] for kind in own if not kind["salable"]] or ["ruby"]
    return sold[0], sold[-1], won[0]


def opens(days):
    """The day on which each stage opens: two on the first day, then one every few days."""
    return [0, *(round(stage * (days - FINALE) / (STAGES - 2)) for stage in range(STAGES - 1))]


def rewards(number, season):
    """Returns for each stage the free reward and the one of the pass: (type, the amount for each range of levels)."""
    small, other, large = decorations(season)
    return (
        (("coins", 130, 800, 1800), ("ruby", 40, 50, 80)),
        ((FERTILIZERS[number % 2], 5, 18, 31), (TICKETS[number % 3], 8, 24, 40)),
        (("golden_key", 1, 4, 7), (BUFFS[number % 2], 1, 1, 1)),
        ((small, 1, 1, 1), (other, 2, 2, 2)),
        ((PAPERS[number % 3], 1, 4, 7), (PAPERS[(number + 1) % 3], 6, 28, 48)),
        (("ruby", 7, 18, 36), ("ruby", 160, 170, 200)),
        ((TREATS[number % 5], 1, 1, 1), ("golden_key", 3, 10, 16)),
        ((large, 1, 1, 1), (large, 1, 1, 1)),
    )


def tasks(season, fond):
    """Three tasks for each stage: two usual ones, easy in the first stage, and one of the season's favourites."""
    usual = [task for task in USUAL if task not in fond]
    random.Random(season).shuffle(usual)
    usual = [task for task in EASY if task not in fond][:2] + usual + usual
    return [[*usual[2 * stage : 2 * stage + 2], fond[stage % len(fond)]] for stage in range(STAGES)]


def reward(window, type, *amounts):
    if type == "ny_axel" and window < 2:
        type = "produce_speedup_ticket"  # at this level there is no catalyst yet
    amount = {"type": type, "min": amounts[window], "max": amounts[window], "prob": 1}
    return [amount | {"decor": True} if any(kind["id"] == type for kind in table("buildDatas")) else amount]


def seasons():
    begins = [datetime.strptime(f"{EVERY}-{day}", "%Y-%m-%d").replace(tzinfo=UTC) for _, _, day, _ in SEASONS]
    ends = [begin - timedelta(days=1) for begin in (*begins[1:], begins[0].replace(year=EVERY + 1))]
    for number, (id, look, _, fond) in enumerate(SEASONS):
        for window, (first, last) in enumerate(WINDOWS):
            stages = zip(opens((ends[number] - begins[number]).days), rewards(number, id), tasks(id, fond), strict=True)
            yield {
                "id": id,
                "designId": look,
                "startTime": int(begins[number].timestamp()),
                "endTime": int(ends[number].timestamp()),
                "fromLevel": first,
                "toLevel": last,
                "stages": [
                    {
                        "level": level,
                        "startDay": day,
                        "taskSkipPrice": 4 + 2 * level,
                        "rewards": reward(window, *free),
                        "xrewards": reward(window, *more),
                        "tasks": asked,
                        "backupTasks": list(EASY),
                    }
                    for level, (day, (free, more), asked) in enumerate(stages, 1)
                ],
                "topRewardStage": [4, 6, 7, 8],
                "showBigRewardStage": [4, 8],
            }


def comes_every_year(row):
    return datetime.fromtimestamp(row["startTime"], UTC).year == EVERY


def moved(row, time):
    """Moves a season that comes every year to the year of the given time."""
    year = datetime.fromtimestamp(time, UTC).year
    return row | {
        key: int(datetime.fromtimestamp(row[key], UTC).replace(year=year).timestamp()) for key in ("startTime", "endTime")
    }


if __name__ == "__main__":
    argparse.ArgumentParser(description=__doc__).parse_args()  # knows only --help
    rows = [row for row in table("seasonDatas") if not comes_every_year(row)] + list(seasons())
    (CONFIG / "seasonDatas.json").write_text("[\n" + ",\n".join(" " + json.dumps(row) for row in rows) + "\n]\n", "utf-8")
