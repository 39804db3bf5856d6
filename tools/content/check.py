#!/usr/bin/env python3
"""Checks the game's data: every ID that is used exists, every limit is kept, and every text exists in all six languages.

Prints each fault with its table and row. Exits with status 1 if there is any.
--group NAME checks only the tables for the players of this group. Without it, all groups are checked.
--curve also prints the experience that each level needs, and what it unlocks.
"""
import re
import subprocess
import sys
from collections import Counter, defaultdict

import usedpictures
import usedtexts
import year
from tables import (
    CONTENT,
    GROUPS,
    amounts,
    cap,
    config,
    constants,
    expect,
    fault,
    faults,
    group,
    in_code,
    kinds,
    levels,
    load,
    products,
    regions,
    starts,
    table,
    tasks,
    text,
    texts,
)

LANGUAGES = ("English", "Russian", "French", "Japanese", "German", "Spanish")

# Constants whose names the code reads from tables or composes; {a,b} is a or b. Complete names are found in the code.
CONSTANTS = """
    adv{,Vip}{Build,OpenChest,Produce,RefillEnergy,Theater,UseBooster}{Count,Interval} adv{,Vip}OneProduceCount advVipCount
    advMineAttempts{Count,Interval} advPierOrder{Count,Interval} advSubAxelCount advInterstitialInterval{Start,Trigger}
    {Interstitial,Reward}AdBufferSize {batteries,fire}DayLimit balloon_day_limit friendsRequestCount friendsPanelMinLevel
    {build,chest,field,honey,produce,tree}AxelFactor {crop,tree}FertCount {min,max}{Produce,Storage}BuffFactor
    {auto,sprinkle}GrassDuration sprinkleGrassLimit {axe,dynamite,hammer}MineCount cave{Coins,Valute}Reward
    delivery{Count,Price,Time}{1,2,3} durationSale{,Friend}Factor notForSale{,Friend}Interval{,Special} maxMarketPriceFactor
    {dialog,panel}AnimationTime droppedItemSpeed{Min,Max} toTargetDelay{Min,Max} notificationInterval{1,2}{From,To}Hour
    vegetables{Corruption,Upgrade,Worker}MinPlanting vegetablesWorkerHire{Duration,Price}{1,2,3}
    vegetablesBooster{Effect,Energy}_{corruption_remover,growPercentOffline,growPercentOnline,weight}_booster
    submarineRewardPerClick_{bolt,brick,coins,deed,golden_key,hammer,lighthouse_box_ticket,map_piece,nail,ny_axel,paint,plank}
    submarineRewardPerClick_{ruby,stake,xp} show{LuckyCoin,NewSale,PiggyBank,Sale}OnStartMinLevel
    vegetablesEnergyRefillItem_{water,bucket_water,barrel_water} vegetablesSecPerUnit{Corruption,Energy,Offline,Online}DimensionType
    vegetables{Temp,Cloudiness}{Online,Offline}C{1,2,3} vegetablesHumidity{Online,Offline}C{1,2}
    vegetables{Online,Offline}GrowDecimalPlace{,Limit,BelowLimit} vegetablesWeather{Online,Offline}IntervalPoint{1,2}
""".split()
MAY_BE_ZERO = re.compile("saleStartShowConditionType|vegetablesHumidityOnlineC2|IsInterstitial|.*Enable|adv.*Count")
DRAWN = {"my_gift", "friend_gift", "expedition", "lighthouse", "mine", "bot_store", "order", "worker_food", "greenhouse_help"}
PLACES = {
    "chest",
    "tree",
    "stone",
    "mine",
    "pier",
    "tunnel",
    "market",
    "lighthouse",
    "submarine",
    "lucas",
    "irma",
}  # words for several kinds
LANDING = ((56, 8), (57, 8), (58, 8), (59, 8), (56, 12), (57, 12), (58, 12))  # kSubmarineDropTiles in rules/Placing.h


def variants(name):
    """All names that a name with {a,b} stands for."""
    choice = re.search(r"{(.*?)}", name)
    return [v for one in choice[1].split(",") for v in variants(name.replace(choice[0], one, 1))] if choice else [name]


def check_members():
    """Each row must have the members that nearly all rows have, with names that the records know and values of the usual type."""
    before = len(faults)
    known = {name for folder in ("records", "server") for name in in_code(r'\("(\w+)", \w', f"{folder}/**/*.*")}
    bounds = {
        name: (float(least), float(most)) for name, least, most in in_code(r'\{"(\w+)", (\S+), (\S+)\}', "records/Bounds.cpp")
    }
    free = {"consums", "custom", "procBy", "rewardsByTaskType"}  # the names of their members come from other tables
    sorts = {int: "a number", float: "a number", str: "a text", bool: "true or false", type(None): "null"}
    held = defaultdict(lambda: defaultdict(list))  # member: sort: rows

    def look(name, row, value):
        if isinstance(value, dict):
            for key, inner in value.items():
                expect(key in known or name.split(".")[-1] in free, row, f"{key} is never used")
                look(f"{name}.{key}", row, inner)
        elif isinstance(value, list):
            for inner in value:
                look(f"{name}.", row, inner)
        elif name != "constDatas.value":
            least, most = bounds.get(name.split(".")[-1], (-1e11, 1e11))
            expect(
                not isinstance(value, (int, float)) or least <= value <= most,
                row,
                f"{name.split('.', 1)[1]} is {value}, not from {least:g} to {most:g}",
            )
            held[name][sorts[type(value)]].append(row)

    for name, start in starts.items():
        look("newPlayer", name, start)
    for name, rows in config.items():
        if not isinstance(rows, list):
            look(name, name, rows)
            continue
        counts = Counter(key for row in rows for key in row)
        for row in rows:
            where = f"{name} {next(iter(row.values()))}"
            for key in counts.keys() - row.keys():
                expect(counts[key] < 0.96 * len(rows), where, f"lacks {key}")
            look(name, where, row)
    for name, found in held.items():
        usual = max(found, key=lambda sort: len(found[sort]))
        for sort, rows in found.items():
            for row in rows if sort != usual else ():
                fault(row, f"{name.split('.', 1)[1]} is {sort}, and {usual} in other rows")
    if len(faults) > before:
        sys.exit("\n".join(faults))  # the other checks rely on these


def fixed(where, rows):
    for row in rows:
        expect(
            row["min"] == row.get("max", row["min"]), where, f"{row['type']}: its amount isn't random, so max has to equal min"
        )


def drawn(where, rows):
    for row in rows:
        expect(row.get("prob", 0) > 0, where, f"{row['type']} has no prob, so it is never drawn")


def check_products():
    for id, p in products.items():
        where = f"product {id}"
        amounts(where, p.get("prices"))
        amounts(where, p.get("rewards"))
        fixed(where, p.get("rewards", []))
        if p["storage"] != "none":
            text(where, f"products.{id}.name", f"products.{id}.hint")
        if p["storage"] == "tickets":
            text(where, id)
        if p.get("group") == "buffs":
            expect(p.get("buffId") in {b["id"] for b in config["buffDatas"]}, where, "starts no buff")
        if p.get("rewards") and p.get("duration"):
            lacks = [key for key in ("needLevel", "coinsPrice", "xpPrice", "rubyPrice") if p.get(key, 0) <= 0]
            expect(not lacks, where, f"lacks {', '.join(lacks)}")
            expect(
                p.get("collectLimit") == (3 if p.get("group") == "fruits" else 1),
                where,
                "collectLimit: fruit grows three times, all else once",
            )
        for place in p.get("camRule", []):
            expect(place in kinds or place in PLACES, where, f"leads to {place}, which is no kind")
    made = {m for b in kinds.values() for m in b.get("produce", [])}
    for id in made & products.keys():
        expect(
            not products[id].get("camRule"), f"product {id}", "has a camRule, so players aren't led to the building that makes it"
        )
    for id, p in products.items():
        if p.get("duration") and id not in made:
            fault(f"product {id}", "is made nowhere")
        parts = sum(products.get(part["type"], {}).get("coinsPrice", 0) * part["amount"] for part in p.get("prices", []))
        yields = sum(row["min"] for row in p.get("rewards", []) if row["type"] == id)
        expect(yields or id not in made or not p.get("prices"), f"product {id}", "has none of itself among its rewards")
        expect(yields * p.get("coinsPrice", 0) > parts or not yields * parts, f"product {id}", "is worth no more than its parts")


def check_buffs():
    does = {name.lower() for name in in_code(r"\bEBuffType::(\w+)")}
    ends = in_code(r'\bExpirationType == "(\w+)"', "rules/Buffs.cpp")
    helps = {"barn", "silo", *kinds, *products, *(p.get(key) for p in products.values() for key in ("group", "resType"))}
    for b in config["buffDatas"]:
        where = f"buff {b['id']}"
        expect(b["type"].lower() in does, where, f"{b['type']} is nothing that a buff does")
        expect(b["expirationType"] in ends, where, f"{b['expirationType']} is no way to end")
        for payload in b["acceptablePayloads"]:
            expect(payload in helps, where, f"helps {payload}, which is unknown")


def goods(value, member=""):
    """All goods in a row, each with the name of the member that lists it."""
    if isinstance(value, dict) and value.get("type") in products:
        yield member, value["type"]
    for key, inner in value.items() if isinstance(value, dict) else ((member, inner) for inner in value):
        if isinstance(inner, (dict, list)):
            yield from goods(inner, key)


def seasonal_buffs():
    """The goods whose buffs last until the end of the season."""
    seasonal = {b["id"] for b in config["buffDatas"] if b["expirationType"] == "endOfSeason"}
    return {id for id, p in products.items() if p.get("buffId") in seasonal}


def check_buff_goods():
    """Buffs can't be stored: they begin when the player gets them."""
    seasonal = seasonal_buffs()
    for name, rows in config.items():
        for row in rows if name not in ("newPlayer", "neighbours") else ():
            where = f"{name} {next(iter(row.values()))}"
            for member, good in goods(row):
                if products[good].get("group") != "buffs":
                    continue
                if "rice" in member or name in ("orderDatas", "lighthouseDatas"):
                    fault(where, f"asks for {good}, but nobody can have a buff in storage")
                elif good in seasonal and name != "seasonDatas":
                    fault(where, f"gives {good}, which is lost if no season is running")


def check_kinds():
    shelves = in_code(r'\.Group = "(\w+)"[^{}]*\.ShopTab', "rules/Kinds.cpp")
    removable = {"decor_bush", "decor_tree", "decor_fence", "stone", "fruit_tree", "flower"}
    for id, b in kinds.items():
        where = f"kind {id}"
        text(where, f"builds.{id}")
        if b.get("salable"):
            text(where, f"builds.{id}.hint")
            expect(b["group"] in shelves, where, f"is for sale, but the shop has no shelf for the group {b['group']}")
            if b["group"] in ("decor", "fence", "flag"):
                expect(id in tasks["decorate"]["acceptablePayloads"], where, "does not count for the task decorate in taskDatas")
        for key in ("removePrices", "removeRewards", "slotPrices", "friendSlotPrices"):
            amounts(where, b.get(key))
        for row in b.get("removeRewards", []):
            expect(row.get("prob", 1) > 0, where, f"{row['type']}: a prob of 0 means always")
        expect(b["prices"], where, "has no price row")
        opens = [price["level"] for price in b["prices"]]
        expect(opens == sorted(opens), where, "its price rows are not in the order of their levels")
        for price in b["prices"]:
            amounts(where, [price["price"]] + price["sitePrices"])
            expect(price["limit"] != 0, where, "a limit of 0 means different things in different places; unlimited is -1")
            if price["duration"] > 0:
                expect(
                    b["width"] == b["height"] and f"buildsite_{b['width']}" in kinds,
                    where,
                    "is built on a site, which must be as large",
                )
        for product in b.get("produce", []):
            expect(product in products, where, f"makes {product}, which is no product")
        expect(b.get("removeReplacer", "") in {"", *kinds}, where, "becomes something unknown")
        if b["group"] in removable:
            expect(b.get("removePrices"), where, "can be removed, but by no tool")
            tools = [products[r["type"]] for r in b.get("removePrices", [])]
            expect(
                all(t["needLevel"] <= b["prices"][0]["level"] for t in tools), where, "can be removed while its tool looks locked"
            )
        if b["group"] == "site":
            expect(b["startSlots"] == 1, where, "a site has one slot")
        if b["group"] == "yard":
            expect(b["startSlots"] + len(b["slotPrices"]) == 5, where, "its picture has five animals")
        if b["group"] == "chest" and id != "box_chest":
            expect(
                len(b["removeRewards"]) > 1 and b["produce"] and products[b["produce"][0]]["duration"] > 0,
                where,
                "needs a lock and two things inside",
            )
            expect(any(r.get("prob", 1) == 1 for r in b["removeRewards"]), where, "may be empty")
        for customer in b.get("customers", []):
            expect(any(o["customer"] == customer for o in config["orderDatas"]), where, f"{customer} never orders anything")
        expect(b.get("seasonId") in {None, *seasons}, where, "belongs to no season")


def covers(area):
    return {(x, y) for x in range(area["x"], area["x"] + area["width"]) for y in range(area["y"], area["y"] + area["height"])}


def check_land():
    owner = dict.fromkeys(LANDING, "the submarine's landing")
    for id, r in regions.items():
        where = f"region {id}"
        text(where, f"region.name.{id}")
        amounts(where, [r["price"]] + r["priceProduct"])
        expect(r["needRid"] in {"", *regions} and r["needBid"] in {"", *kinds}, where, "needs something unknown")
        inside = set().union(*map(covers, r["areas"]))
        for cell in inside:
            expect(cell not in owner, where, f"{cell} belongs to {owner.get(cell)} too")
            owner[cell] = id
        stands = set()
        for b in r["builds"]:
            expect(b["type"] in kinds, where, f"{b['type']} is no kind")
            cells = covers({**kinds[b["type"]], **b})
            expect(
                cells <= inside and not cells & stands, where, f"{b['type']} at {b['x']}, {b['y']} stands outside or on something"
            )
            stands |= cells
            for product in kinds[b["type"]].get("produce", []):
                expect(
                    products[product]["needLevel"] <= r["needLevel"],
                    where,
                    f"{b['type']} bears {product} long before the player may have it",
                )
        if r["needLevel"]:
            expect(any(b["type"] == "sell_plate" for b in r["builds"]), where, "has no sign to buy it by")
            both = r["price"]["type"] == "coins" and r["price"]["amount"] > 0 and r["priceProduct"]
            expect(both, where, "its window asks for coins and for papers")


def check_levels():
    for level in range(1, max(cap, constants["storageCapLevel"]) + 1):
        row = levels.get(level, {})
        expect(
            row.get("xpForUp", 0) > 0 and row.get("barnPrice") and row.get("siloPrice"),
            f"level {level}",
            "is missing or lacks a price",
        )
        expect(len(row.get("rewards", [])) <= 3, f"level {level}", "its window shows three rewards")
        for key in ("rewards", "barnPrice", "siloPrice"):
            amounts(f"level {level}", row.get(key))
        expect(row.get("ordersCount", 0) <= 6, f"level {level}", "the pier has places for six orders")
    # A missing constant reads as 0, and 0 often means free, at once or never.
    asked = in_code(r'\bGetConst\w+\((?:[^"(),;]*(?:\(\))?,\s*)?"(\w+)"\s*\)')
    read = {*asked, *(key for name in CONSTANTS for key in variants(name))}
    for key in sorted(constants.keys() - read):
        fault("constDatas", f"{key} is never used")
    for key in sorted(read):
        value = constants.get(key, next((r["amount"] for r in config["advCounterDatas"] if r["id"] == key), None))
        expect(value is not None, "constDatas", f"{key} is missing")
        expect(value != 0 or MAY_BE_ZERO.fullmatch(key) or isinstance(value, bool), "constDatas", f"{key} is 0")
        negative = isinstance(value, (int, float)) and value < 0
        expect(not negative or re.fullmatch(r"vegetables\w+C[123]", key), "constDatas", f"{key} is negative")


def check_progress():
    reported = in_code(r"\bTaskType::(\w+)")
    for id, t in tasks.items():
        where = f"task {id}"
        text(where, f"task.{id}")
        expect(t["type"] in reported, where, f"{t['type']} is nothing that the code reports")
        expect(t["type"] != "MARKETS_SELL" or id == "sell_different_products", where, "the game never reports it")
        once = t["type"] in ("BUILDS_BUY_MAX", "MINE_OPEN_CELLS_ONCE")  # reported as a total, not step by step
        expect(t["isSetMode"] == once, where, f"isSetMode has to be {once}")
        expect(all(c in kinds or c in PLACES for c in t["camRule"]), where, "leads to an unknown kind")
        expect(all(p in products or p in kinds for p in t["acceptablePayloads"]), where, "counts something unknown")
        again = any(
            kinds[p].get("salable") or kinds[p]["group"] in ("grass", "chest") for p in t["acceptablePayloads"] if p in kinds
        )
        expect(t["type"] != "BUILDS_REMOVE" or again, where, "cannot be done any more once all land is cleared")
        if t["type"] == "SLOTS_COLLECT":
            groups = {products[p]["group"] for p in t["acceptablePayloads"] if p in products}
            for product in {p for place in t["camRule"] for p in kinds.get(place, {}).get("produce", [])}:
                counts = product in t["acceptablePayloads"] or products[product]["group"] not in groups
                expect(counts, f"product {product}", f"does not count for the task {id} in taskDatas")
        if t["procBy"].get("rating"):
            text(where, f"achievs.competition.{id}")
    seen = set()
    for a in config["achievDatas"]:
        where = f"achievement {a['id']}"
        text(where, f"achiev.name.{a['id']}", f"achiev.task.{a['id']}")
        same = texts.get(f"achiev.task.{a['id']}") == texts.get(f"task.{a['taskId']}")
        expect(same, where, f"asks in other words than its task {a['taskId']}")
        needs = [level["need"] for level in a["levels"]]
        expect(len(needs) == 3 and needs == sorted(set(needs)) and a["order"] <= 100, where, "has three levels, each asking more")
        expect(
            tasks.get(a["taskId"], {}).get("procBy", {}).get("achievs") and a["taskId"] not in seen,
            where,
            "needs a task of its own",
        )
        seen.add(a["taskId"])
        for level in a["levels"]:
            amounts(where, level["rewards"])
            expect({r["type"] for r in level["rewards"]} <= {"xp", "ruby"}, where, "its card shows experience and rubies")
    for c in config["chainTasksDatas"]:
        expect(
            tasks.get(c["taskId"], {}).get("procBy", {}).get("chainTasks"),
            f"chain task {c['id']}",
            "its task does not count for the chain",
        )
        amounts(f"chain task {c['id']}", c["rewards"], also=kinds)


def check_seasons():
    once = [s for s in config["seasonDatas"] if not year.comes_every_year(s)]  # the first of two that begin together counts
    expect(once + list(year.seasons()) == config["seasonDatas"], "seasonDatas", "is not what tools/content/year.py writes")
    for s in config["seasonDatas"]:
        where = f"season {s['id']}"
        expect("ruby" not in year.decorations(s["id"]), where, "needs a decoration that is for sale and one that can only be won")
        text(
            where,
            f"season.{s['id']}.title",
            f"season.{s['id']}.title.first",
            f"season.{s['id']}.title.second",
            f"season.info.{s['id']}.nextSeason",
        )
        expect([st["level"] for st in s["stages"]] == list(range(1, len(s["stages"]) + 1)), where, "its stages are out of order")
        expect(s["startTime"] < s["endTime"], where, "ends before it begins")
        same = [r for r in config["seasonDatas"] if (r["id"], r["startTime"]) == (s["id"], s["startTime"])]
        for level in range(constants["seasonMinLevel"], cap + 1):
            if not any(r["fromLevel"] <= level < r["toLevel"] for r in same):
                fault(where, f"has no row for level {level}")
                break
        expect(s["endTime"] - s["startTime"] >= needed(s), where, f"is too short for {len(s['stages'])} stages")
        given = [good for _, good in goods(s)]
        for buff in seasonal_buffs():
            expect(given.count(buff) < 2, where, f"gives {buff} again, though it lasts until the season ends")
        for stage in s["stages"]:
            expect(
                len(stage["rewards"]) == len(stage["xrewards"]) == 1, where, "a stage gives one free reward and one with the pass"
            )
            expect(len(stage["tasks"]) <= 3, where, "a stage has room for three tasks")
            amounts(where, stage["rewards"] + stage["xrewards"])
            for task in stage["tasks"] + stage["backupTasks"]:
                expect(tasks.get(task, {}).get("procBy", {}).get("season"), where, f"{task} does not count for seasons")
            late = [task for task in stage["tasks"] if not always(task, s["fromLevel"])]
            spare = [task for task in stage["backupTasks"] if task not in stage["tasks"] and always(task, s["fromLevel"])]
            expect(
                len(spare) >= len(late),
                where,
                f"stage {stage['level']} has too few backup tasks for players without {', '.join(late)}",
            )


def needed(season):
    """The shortest length of the season in seconds: five days after the last stage opens."""
    return (season["stages"][-1]["startDay"] + 5) * 86400


def check_seasons_apart():
    """Seasons may overlap: players get the one that began first, then the next. Checks that each has enough time left."""
    yearly = [s for s in config["seasonDatas"] if year.comes_every_year(s)]
    once = [s for s in config["seasonDatas"] if s not in yearly]
    rows = once + [year.moved(s, time) for time in {s[end] for s in once for end in ("startTime", "endTime")} for s in yearly]
    for level in {s["fromLevel"] for s in rows}:
        running, over = None, 0
        for s in sorted((s for s in rows if s["fromLevel"] <= level < s["toLevel"]), key=lambda s: s["startTime"]):
            left = s["endTime"] - max(s["startTime"], over)
            if s["startTime"] < over and (left > 0 or s in once):
                expect(left >= needed(s), f"season {s['id']}", f"has too little time left when {running} is over")
            if s["endTime"] > over:
                running, over = s["id"], s["endTime"]


def always(task, first):
    """Whether the task has an amount for every level from `first` on."""
    rows = [r for r in config["seasonTasksDatas"] if r["taskId"] == task]
    return all(
        any(r["fromLevel"] <= level < r["toLevel"] for r in rows)
        for level in range(max(first, constants["seasonMinLevel"]), cap + 1)
    )


def check_trade():
    served = {customer for b in kinds.values() for customer in b.get("customers", [])}
    for o in config["orderDatas"]:
        amounts(f"order {o['id']}", o["products"])
        drawn(f"order {o['id']}", o["products"])
        if o["customer"] not in served:
            fault(f"order {o['id']}", f"no building serves {o['customer']}")
            continue
        most = min({"pier": 6, "tunnel_road": 4}.get(id, 1) for id, b in kinds.items() if o["customer"] in b.get("customers", []))
        size = max(o["minOrderSize"], o["maxOrderSize"])
        expect(size <= most, f"order {o['id']}", f"may take {size} different products, but its window shows only {most}")
        expect(
            o["products"] and any(products[r["type"]]["needLevel"] <= o["level"] for r in o["products"]),
            f"order {o['id']}",
            "asks for nothing that can be made at its level",
        )
    for customer in {o["customer"] for o in config["orderDatas"]} & served:
        text(f"customer {customer}", f"customer.replic.{customer}", f"dialogs.{customer}")
        expect(
            min(o["level"] for o in config["orderDatas"] if o["customer"] == customer) <= first_level_of(customer),
            f"customer {customer}",
            "has no order for players who have just got the building",
        )
        for file in (f"animations/talk_{customer}.json", f"sprites/people/back_{customer}.png"):
            expect((CONTENT / file).exists(), f"customer {customer}", f"no {file}")
    boats = load(CONTENT / "animations/pier.json")["skins"]
    for customer in kinds["pier"]["customers"]:
        where, boat = f"customer {customer}", "" if customer == "gustav" else f"{customer}_"
        expect((CONTENT / f"sprites/people/icon_{customer}.png").exists(), where, f"no picture people/icon_{customer}")
        expect(any(g["id"] == f"{customer}_order" for g in config["giftDatas"]), where, f"no gift {customer}_order")
        for look in ("box_open", "box_closed", "gold", "gold_gift"):
            expect(boat + look in boats, where, f"the boat lacks the skin {boat}{look}")
    for g in config["giftDatas"]:
        amounts(f"gift {g['id']}", g["gifts"], also=("bomb", "empty"))
        (drawn if g["id"] in DRAWN else fixed)(f"gift {g['id']}", g["gifts"])
        pays = not g["id"].endswith("_order") or len(g["gifts"]) <= 3
        expect(pays, f"gift {g['id']}", "is more than the pier's window shows beside coins, experience and an extra")
        single = g["id"].startswith(("adv_theater_", "rating_", "daily_"))
        expect(not single or len(g["gifts"]) == 1, f"gift {g['id']}", "its window shows one present")
    for name, goods in (("boxDatas", "prices"), ("lighthouseDatas", "products")):
        for b in config[name]:
            where = f"{name}, level {b['level']}, order {b['order']}"
            amounts(where, b[goods])
            drawn(where, b[goods])
    expect(len({b["order"] for b in config["boxDatas"]}) <= 6, "boxDatas", "the submarine has room for six boxes")
    first = kinds["lighthouse_repair"]["prices"][0]["level"]
    tracks = {(row["level"], row["order"]) for row in config["lighthouseDatas"]}
    expect(
        all((level, order) in tracks for level in range(first, cap + 1) for order in range(4)),
        "lighthouseDatas",
        "a level or a carriage is missing",
    )
    for id in DRAWN - {g["id"] for g in config["giftDatas"]}:
        fault("giftDatas", f"{id} is missing")
    for r in next((g["gifts"] for g in config["giftDatas"] if g["id"] == "expedition"), ()):
        if r.get("decor"):
            expect(kinds[r["type"]]["prices"][0]["duration"] == 0, f"kind {r['type']}", "would arrive as a building site")
        else:
            expect("chest" not in r["type"], f"product {r['type']}", "the submarine takes it for a chest by its name")
            expect(
                constants.get("submarineRewardPerClick_" + r["type"]),
                "constDatas",
                f"submarineRewardPerClick_{r['type']} is missing: its crate never empties",
            )


def check_shop():
    bank = table("bankDatas")
    for id in (
        "season",
        "season_pass_levels",
        "season_levels",
        "season_to_friend",
        "cave",
        *(p["bankId"] for p in config["piggyBankDatas"]),
    ):
        expect(id in bank, "bankDatas", f"{id} is missing")
    for type in ("ruby", "coins"):
        small = [not p["products"][0]["rewards"] for p in bank.values() if p["type"] == type and p["products"]]
        expect(
            small.count(True) >= 4 and small.count(False) >= 3,
            "bankDatas",
            f"{type}: four small packs and three with extras are needed",
        )
    platforms = {name for key, name in load(CONTENT / "ProjectData.json").items() if key.startswith("_releasePlatform_")}
    for p in [*bank.values(), *config["saleDatas"]]:
        for platform in {row["platform"] for row in p["prices"] + p.get("products", [])} - platforms:
            fault(f"pack {p['id']}", f"{platform} is no platform of ProjectData.json")
    for p in bank.values():
        expect(p["prices"], f"pack {p['id']}", "has no price")
        for store in {price["storeId"] or p["productId"] for price in p["prices"]}:
            expect(
                store == ("piggybank_" if p["type"] == "piggybank" else "") + p["id"],
                f"pack {p['id']}",
                f"cannot be found again by {store}",
            )
        expect(
            bool(p["products"]) != (p["type"] in ("season", "cave", "piggybank")),
            f"pack {p['id']}",
            "gives what is bought by its products or by a rule, not both",
        )
        for content in p["products"]:
            amounts(f"pack {p['id']}", [content] + content["rewards"])
        if p["type"] in ("ruby", "coins", "season", "piggybank"):
            text(f"pack {p['id']}", f"payments.{p['type']}.{p['id']}", f"bank.title.{p['type']}")
        if p["type"] in ("ruby", "coins"):
            text(f"pack {p['id']}", f"{p['type']}.{p['id']}")
        if p["type"] == "noads":
            text(f"pack {p['id']}", f"{p['id']}.caption")
            expect(p["id"].startswith("noads"), f"pack {p['id']}", "its id has to begin with noads")
        if any(price.get("showLimit", -1) >= 0 for price in p["prices"]):
            expect(p["id"].startswith("pack"), f"pack {p['id']}", "its id has to begin with pack, or its limit does not count")
    for coin in config["luckyCoinDatas"]:
        for id in set(coin["productId"]) - bank.keys():
            fault(f"lucky coin {coin['id']}", f"{id} is no pack")
    sold = Counter(id for s in config["saleDatas"] for id in {price["storeId"] or s["storeId"] for price in s["prices"]})
    for id, count in sold.items():
        expect(count == 1, "saleDatas", f"{count} offers have the store id {id}: whoever buys one gets the first")
    kept = in_code(r'\.Group = "(\w+)"[^{}]*\.CanBeStored', "rules/Kinds.cpp")
    for s in config["saleDatas"]:
        text(f"sale {s['id']}", f"sales.{s['id']}")
        for item in s["items"]:
            group = kinds.get(item["type"], {}).get("group")
            expect(group in {None, *kept}, f"sale {s['id']}", f"{item['type']} cannot be kept until there is a place for it")
        expect(all(i["type"] in products or i["type"] in kinds for i in s["items"]), f"sale {s['id']}", "sells something unknown")
        expect(s["prices"], f"sale {s['id']}", "has no price")
        for price in s["prices"]:
            expect(
                (price["storeId"] or s["storeId"]).startswith("sale"), f"sale {s['id']}", "its store id has to begin with sale"
            )
        expect(s["type"] != "launching" or s["startTime"] < s["endTime"], f"sale {s['id']}", "ends before it begins")
        for season in {kinds[i["type"]].get("seasonId") for i in s["items"] if i["type"] in kinds} - {None}:
            runs = any(r["id"] == season and r["startTime"] <= s["startTime"] < r["endTime"] for r in config["seasonDatas"])
            expect(runs, f"sale {s['id']}", f"begins outside of {season}")
        large = s["showBigValutes"] and sum(i["type"] in ("ruby", "coins") for i in s["items"])
        expect(len(s["items"]) <= (5 + large if large else 6), f"sale {s['id']}", "has more goods than its window shows")
    sales = Counter(s["type"] for s in config["saleDatas"])
    expect(
        sales.keys() == {"constant", "situational", "launching"} and min(sales.values()) > 1,
        "saleDatas",
        "each type, constant, situational and launching, needs two, or one comes again and again",
    )
    expect(any(s["id"] == "5salegoldentree50off" for s in config["saleDatas"]), "saleDatas", "5salegoldentree50off is missing")
    for p in config["piggyBankDatas"]:
        expect(p["capacityMin"] <= p["capacityMax"], f"piggy bank {p['id']}", "is full before it can be bought")
        expect(
            all(tasks.get(t, {}).get("procBy", {}).get("piggyBank") for t in p["rewardsByTaskType"]),
            f"piggy bank {p['id']}",
            "fills by a task that does not count for it",
        )


def check_value():
    """Checks that nobody who pays for a bundle gets less than from a plain pack of rubies. Rubies buy the same goods, too."""
    bank = table("bankDatas")
    packs = {p["id"]: (p["prices"][0]["amount"], p["products"][0]) for p in bank.values() if p["type"] in ("ruby", "coins")}
    rubies = [(price, pack["amount"]) for price, pack in packs.values() if pack["type"] == "ruby" and not pack["rewards"]]

    def worth(goods):
        """In rubies."""

        def price(type):
            if type not in kinds:
                return products[type]["rubyPrice"]
            cost = kinds[type]["prices"][0]["price"]
            return cost["amount"] * products[cost["type"]]["rubyPrice"]

        return sum(item["amount"] * price(item["type"]) for item in goods)

    for s in config["saleDatas"]:
        usual = worth(s["items"]) / max(amount / price for price, amount in rubies if amount <= worth(s["items"]))
        full = s["prices"][0]["amount"] / (1 - s["benefit"])
        expect(full <= usual, f"sale {s['id']}", f"its price before the discount is {full:.1f}, but its goods cost {usual:.1f}")
    bundles = {f"pack {id}": (price, worth([pack] + pack["rewards"])) for id, (price, pack) in packs.items()}
    for pig in config["piggyBankDatas"]:
        bundles[f"piggy bank {pig['id']}"] = (bank[pig["bankId"]]["prices"][0]["amount"], pig["capacityMin"])
    for where, (price, inside) in bundles.items():
        plain = price * max(amount / cost for cost, amount in rubies if cost <= price)
        expect(inside >= plain, where, f"may bring only the worth of {inside:.0f} rubies, but {plain:.0f} rubies cost the same")


def check_earned():
    """Checks that players can get everything useful without buying it. Rewards of the season pass count if a pass can be won."""
    free = config["giftDatas"] + list(kinds.values()) + config["levelDatas"] + config["chainTasksDatas"]
    rows = [row for source in free for key in ("gifts", "removeRewards", "rewards") for row in source.get(key, [])]
    rows += [row for a in config["achievDatas"] for level in a["levels"] for row in level["rewards"]]
    rows += [
        row
        for v in config["vegetablesDatas"]
        for stage in v["stages"]
        for row in stage["rewards"]
        if row["type"] != "seed_" + v["id"]
    ]
    stages = [stage for season in config["seasonDatas"] for stage in season["stages"]]
    earned = {row["type"] for row in rows + [row for stage in stages for row in stage["rewards"]]}
    if "season_pass_gift_ticket" in earned:
        earned |= {row["type"] for stage in stages for row in stage["xrewards"]}
    for id, p in products.items():
        if (
            p["group"] in ("tools", "materials", "land", "fertilizer", "moonstone", "tickets", "seeds", "greenhouse", "buffs")
            and id != "noads_offer_30"
        ):
            expect(id in earned, f"product {id}", "can only be bought")


def first_level_of(customer):
    """The first level at which a player can have this customer's building."""
    home = next(b["id"] for b in kinds.values() if customer in b.get("customers", []))
    broken = [b for b in kinds.values() if b.get("removeReplacer") == home]
    return max(1, broken[0]["prices"][0]["level"] if broken else 1)


def check_greenhouse():
    houses = config["vegHouseDatas"]
    expect([row["level"] for row in houses] == list(range(1, len(houses) + 1)), "vegHouseDatas", "a level is missing")
    for a, b in zip(houses, houses[1:]):
        expect(
            b["prices"] and any(b[key] > a[key] for key in a if key not in ("level", "prices")),
            f"greenhouse level {b['level']}",
            "costs nothing or brings nothing",
        )
    for v in config["vegetablesDatas"]:
        where = f"vegetable {v['id']}"
        text(where, v["id"], v["vegType"], f"greenhouse.decorRating.{v['id']}.description", *(s["name"] for s in v["stages"]))
        expect(
            f"decor_{v['id']}" in kinds
            and any(r["type"] == v["id"] for p in products.values() if p["resType"] == "seeds" for r in p["rewards"]),
            where,
            "needs a seed and a decoration",
        )
        if not v["stages"]:
            fault(where, "has no stages")
            continue
        expect(v["stages"][0]["weightFrom"] == 0 and v["stages"][-1]["weightTo"] >= 1e9, where, "its stages begin above 0 or end")
        for a, b in zip(v["stages"], v["stages"][1:]):
            expect(a["weightTo"] == b["weightFrom"], where, "its stages leave a gap")
        for s in v["stages"]:
            amounts(where, s["rewards"], also=kinds)
    for mode in ("Online", "Offline"):

        def best(name, values):
            c = [constants.get(f"vegetables{name}{mode}C{i}", 0) for i in (1, 2, 3)]
            return max(c[0] * x * x + c[1] * x + c[2] if name != "Humidity" else c[0] * x + c[1] for x in values)

        good = best("Temp", range(-10, 41)) + best("Cloudiness", range(101)) + best("Humidity", range(101))
        expect(0 < good < 0.201, "constDatas", f"the best weather speeds growth up by {good:.2f} {mode.lower()}")
    events = table("vegEventsDatas")
    expect(any(e["type"] == "interactive" and e["insectType"] for e in events.values()), "vegEventsDatas", "no event has insects")
    happens = {r["parameter"] for e in events.values() for a in e["answers"] for r in a["results"]}
    for parameter in in_code(r'^ *{"([a-z]+\.\w+)"', "rules/GreenhouseEvents.cpp"):
        expect(parameter in happens, "vegEventsDatas", f"{parameter} never happens")
    known = {"", *products, *events, *(e[key] for e in events.values() for key in ("group", "type"))}
    for id, e in events.items():
        where = f"greenhouse event {id}"
        text(
            where,
            f"greenhouse.event.{id}",
            f"greenhouse.eventText.{id}",
            f"greenhouse.eventParameter.{id}",
            f"greenhouse.eventParameter.group.{e['group']}",
            f"greenhouse.eventParameter.type.{e['type']}",
        )
        expect(1 <= len(e["answers"]) <= 3, where, "its window shows three answers")
        for a in e["answers"]:
            amounts(where, a["prices"])
            expect(len(a["prices"]) <= 1 and len(a["results"]) <= 3, where, "an answer shows one price and three results")
            if e["type"] != "interactive":
                text(where, a["name"], a["text"])
            good = all((r["rating"] >= 0) != r["ratingInvertColor"] for r in a["results"])
            expect(not a["chooseWorker"] or (good and not a["prices"]), where, f"{a['name']}: the helper would do harm")
            for r in a["results"]:
                hint = f"greenhouse.eventParameter.{r['parameter']}.hint"
                text(where, hint, f"greenhouse.{r['parameter']}.name")
                for language, words, name in zip(LANGUAGES, texts.get(hint, ()), texts["dialogs.irma"]):
                    small = language not in ("Japanese", "German") and (words or "").startswith(name[:3])
                    expect(
                        not small, f"text {hint}", f"{language}: within the log's sentence {name} would lose her capital letter"
                    )
                expect(r["context"] in known, where, f"{r['parameter']} concerns {r['context']}, which is unknown")


def check_farms():
    """Checks the farms of new players, those for trying things out (starts/), and the neighbours'."""
    farms = {"newPlayer": config["newPlayer"], **starts, **{f"neighbour {n['name']}": n for n in config["neighbours"]}}
    land = {cell: id for id, r in regions.items() for cell in set().union(*map(covers, r["areas"]))}
    values = {name[0].lower() + name[1:] for name in in_code(r"^    (\w+),", "records/Custom.h")}
    for where, farm in farms.items():
        goods = [{"type": t, "amount": n} for t, n in farm.get("consums", {}).items()]
        amounts(where, goods + farm.get("market", []))
        for id in set(farm["regions"]) - regions.keys():
            fault(where, f"{id} is no region")
        stands = set(LANDING)
        for b in farm["builds"]:
            here = f"{b['type']} at {b['x']}, {b['y']}"
            if b["type"] not in kinds:
                fault(where, f"{here} is no kind")
                continue
            cells = covers({**kinds[b["type"]], **b})
            expect(not cells & stands, where, f"{here} stands on something")
            expect({land.get(cell) for cell in cells} <= {None, *farm["regions"]}, where, f"{here} stands on closed land")
            expect(b.get("produce") in {None, *kinds[b["type"]].get("produce", [])}, where, f"{here} makes no {b.get('produce')}")
            stands |= cells
        custom = farm.get("custom", {})
        for key in [*custom, *farm.get("customNow", [])]:
            expect(key in values, where, f"{key} is no custom value")
        for storage in ("barn", "silo") if custom else ():
            held = sum(row["amount"] for row in goods if products.get(row["type"], {}).get("storage") == storage)
            expect(held == custom.get(storage + "Filled"), where, f"{storage}Filled should be {held}")


def check_words():
    voyage = sum({box["order"]: box["time"] for box in config["boxDatas"]}.values())
    lasts = {"exped_drift": voyage, "exped_return": voyage / 2}
    for n in config["notificationDatas"]:
        where = f"notification {n['id']}"
        text(where, f"notif.{n['id']}")
        if n["type"] in lasts:
            expect(n["minTimeLimit"] * 2 <= lasts[n["type"]], where, "is only for longer voyages than there are")
    talks = table("dialogDatas", "dialogId")
    served = {None} | {order["customer"] for order in config["orderDatas"]}
    for d in talks.values():
        where = f"dialog {d['dialogId']}"
        people = {(line["character"]["position"] == "right", line["character"]["name"]) for line in d["dialogPhrase"]}
        expect(len(people) == len(dict(people)), where, "its window shows one person on each side")
        for event, value in ((d[key]["event"], d[key].get("value")) for key in ("oppendByEvent", "dialogTrigger")):
            known = {
                "BuildingBuilt": kinds,
                "BuildingRepaired": kinds,
                "GetItem": products,
                "DialogPlayed": talks,
                "CompleteOrderPier": served,
                "CompleteOrderBoat": served,
            }.get(event, {value})
            expect(value in known, where, f"{event} {value} cannot happen")
        for line in d["dialogPhrase"]:
            speaker = line["character"]
            text(where, line["phrase"], f"dialogs.{speaker['name']}")
            faces = load(CONTENT / f"animations/talk_{speaker['name']}.json").get("skins", ())
            expect(speaker.get("face") in {None, *faces}, where, f"{speaker['name']} has no face {speaker.get('face')}")
    slot = re.compile(r"[rn,]\[([^\]]*)\]")
    for key, row in texts.items():
        if len(row) != len(LANGUAGES):
            fault(f"text {key}", f"stands in {len(row)} of {len(LANGUAGES)} languages: {', '.join(LANGUAGES)}")
            continue
        names = None
        bare = re.sub(r"[rn]\[.*?\]|<.*?>|\S+(://|@)\S+", "", row[0] or "")
        wanted = re.search("[a-z]", bare) and not key.startswith("option.language.")
        for language, words in zip(LANGUAGES, row):
            if words is None:
                fault(f"text {key}", f"no {language}")
                continue
            left = wanted and words == row[0] and language in ("Russian", "Japanese")
            expect(not left, f"text {key}", f"{language} is still English")
            expect(
                "'" not in re.sub(r"<[^>]*>", "", words), f"text {key}", f"{language} has a typewriter's apostrophe instead of ’"
            )
            loose = language == "French" and re.search(r" [!?:;»](?!\()|« ", words)
            expect(not loose, f"text {key}", "French: a line could break before its ! or ? or :, which wants a no-break space")
            slots = [s.split(",") for s in slot.findall(words)]
            for s in slots:
                expect(len(s) in (1, 4), f"text {key}", f"{language}: a number has no form or three")
            mine = {s[0] for s in slots}
            names = mine if names is None else names
            expect(mine == names or not words, f"text {key}", f"{language} fills in {sorted(mine)} instead of {sorted(names)}")


def check_numbers_in_texts():
    """Checks that numbers in texts agree with the tables."""
    peace = table("buffDatas")["noads_offer_30"]["duration"]
    packs = table("bankDatas").get("noads_2", {}).get("products", [])
    rubies = next((row["amount"] for pack in packs for row in pack["rewards"] if row["type"] == "ruby"), None)
    for key, number, written in (
        ("builds.catalyst.hint", constants["produceAxelDuration"], 8 * 3600),
        ("builds.catalyst.hint", constants["produceDurAxelFactor"], 0.5),
        ("cave.month", constants["caveMineDays"], 30),
        ("noads_1.caption", peace, 30 * 86400),
        ("noads_2.caption", rubies, 200),
        ("products.fertilizer_tree.hint", constants["treeFertCount"], 3),
        ("products.honey.hint", products["honey"]["prices"][0]["amount"], 6),
        ("products.noads_offer_30.hint", peace, 30 * 86400),
        ("products.produce_speedup_ticket.hint", constants["advProduceTimeLimit"], 600),
        ("products.produce_speedup_ticket.hint", constants["advSpeedupTimer"], 1800),
        ("tutor.mill.4", constants["freeAxelLevel"], 3),
        ("window.DialogGreenhousePlantVegetable.hint", constants["vegetablesGrowDuration"], 3 * 86400),
    ):
        expect(number in (written, None), f"text {key}", f"says {written}, but the tables have {number}")


def check_used_texts():
    starts = {key[: dot.end()] for key in texts for dot in re.finditer(r"\.", key)}
    for where, key in usedtexts.in_templates():
        text(where, key)
    for where, key in usedtexts.in_code({start.split(".")[0] for start in starts}):
        expect(key in texts or key.rstrip(".") + "." in starts, where, f"no text {key}")
    for key in usedtexts.unread(texts.keys() - load(CONTENT / "texts/internal.json").keys()):
        fault(f"text {key}", "is never used")
    for tool in in_code(r'^ *{\.Name = "(\w+)"', "game/production/APElements.cpp"):
        text("APElements.cpp", f"tools.{tool}")


def check_used_pictures():
    for path in (CONTENT / "animations").glob("*.json"):
        load(path)
    for where, id in usedpictures.missing():
        fault(where, f"no picture {id}")
    for where, id in usedpictures.mistaken():
        fault(where, f"{id} is a part and has the name of a skin")


def check_own_pictures():
    sprites = CONTENT / "sprites"
    for path in sprites.rglob("*.json"):
        if path.with_suffix(".png").exists():
            for key in load(path).keys() - {"front", "border", "outline", "at", "pivot"}:
                fault(path.relative_to(sprites), f"{key} is never used")
    for id, p in products.items():
        icon = f"icons/{p.get('icon', id)}"
        expect(p["storage"] == "none" or (sprites / f"{icon}.png").exists(), f"product {id}", f"no picture {icon}")
    for id in kinds:
        looks = (sprites / f"map/{id}.png", sprites / f"map/{id}.1.png", CONTENT / f"animations/{id}.json")
        expect(any(look.exists() for look in looks), f"kind {id}", f"no picture map/{id}")
    for look in (f"map/field.{crop}{age}" for crop in kinds["field"]["produce"] for age in (1, 2, 3)):
        expect((sprites / f"{look}.png").exists(), "kind field", f"no picture {look}")
    for s in config["saleDatas"]:
        icon = f"icons/sale_{s['iconId'] or 'basic'}"
        expect((sprites / f"{icon}.png").exists(), f"sale {s['id']}", f"no picture {icon}")
    for p in config["bankDatas"]:
        banners = (sprites / folder / f"{p['bannerId']}.png" for folder in ("custom", "story", "icons"))
        shown = p["type"] in ("ruby", "coins", "noads")
        expect(not shown or any(banner.exists() for banner in banners), f"pack {p['id']}", f"no picture custom/{p['bannerId']}")
    # Each season's look needs the same pictures and colours as the winter's.
    worn = {path.stem for path in (sprites / "seasons").glob("*.png")}
    worn |= set(re.findall(r'<Colors name="seasons/(\w+)"', (CONTENT / "templates/themes.xml").read_text("utf-8")))
    for id, design in sorted({(s["id"], s["designId"]) for s in config["seasonDatas"]}):
        wanted = sorted(name.replace("winter", design, 1) for name in worn if name.startswith("winter"))
        lacking = [name for name in wanted if name not in worn]
        expect(not lacking, f"season {id}", f"its look lacks {', '.join(lacking)}")


def curve():
    for level in range(1, cap + 1):
        goods = [p["id"] for p in products.values() if p.get("duration") and p["needLevel"] == level]
        opens = [
            b["id"] if row == b["prices"][0] else f"{b['id']} {row['limit']}"
            for b in kinds.values()
            for row in b["prices"]
            if row["level"] == level and (b.get("salable") or b["group"] == "repair")
        ]
        land = [r["id"] for r in regions.values() if r["needLevel"] == level]
        print(f"{level:3} {levels[level]['xpForUp']:7} xp  {', '.join(goods + opens + ['land ' + r for r in land])}")


seasons = {s["id"] for s in config["seasonDatas"]}
for check in (
    check_members,
    check_products,
    check_buffs,
    check_buff_goods,
    check_kinds,
    check_land,
    check_levels,
    check_progress,
    check_seasons,
    check_seasons_apart,
    check_trade,
    check_shop,
    check_value,
    check_earned,
    check_greenhouse,
    check_farms,
    check_words,
    check_numbers_in_texts,
    check_used_texts,
    check_used_pictures,
    check_own_pictures,
):
    try:
        check()
    except (LookupError, StopIteration):
        if not faults:
            raise
        break  # one of the faults found so far is the reason
if "--curve" in sys.argv:
    curve()
for folder in () if group else GROUPS.glob("*/"):
    command = [sys.executable, __file__, "--group", folder.name]
    found = subprocess.run(command, stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True).stdout.splitlines()
    for line in [line for line in found if line not in faults]:
        fault(f"group {folder.name}", line)
for line in faults:
    print(line)
if not group:
    print(
        f"{len(products)} products, {len(kinds)} kinds, {len(regions)} regions, {len(constants)} constants, {len(texts)} texts:"
        f" {len(faults) or 'no'} fault{'s' * (len(faults) != 1)}"
    )
sys.exit(bool(faults))
