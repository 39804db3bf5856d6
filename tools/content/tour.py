#!/usr/bin/env python3
"""Walks through the game's windows and keeps a picture of each: tour.py LANGUAGE FOLDER [WIDTHxHEIGHT] [PART OF A NAME...]

With parts of names it keeps only those pictures, and those on the way to them.

The way is tour.txt: a name, then what a played text may say ("./play --help") and two words more: `find NAME` moves the map until
that thing can be tapped, `close` closes what is open. A stop that fails is told, and the tour goes on behind it."""
import json
import re
import subprocess
import sys
import tempfile
from pathlib import Path

SOURCE = Path(__file__).resolve().parents[2]
WIDEST = 1440  # a larger screen gets an enlarged picture
MANY = "field", "hive", "honey_bush", "bronze_chest"
LINE = re.compile(r"(?P<name>\S.*?)  (?:\"(?P<text>.*)\"  )?at (?P<x>-?\d+) (?P<y>-?\d+)  size \S+(?P<state>.*)")


class Game:
    def __init__(self, language, size=(1280, 720), options=()):
        shrunk = min(1, WIDEST / size[0])
        self.size = [side * shrunk for side in size]  # of the picture, in which all places count
        self.scale = min(self.size[0] / 1280, self.size[1] / 720)
        self.data = tempfile.TemporaryDirectory()
        self.run = subprocess.Popen(
            [
                SOURCE / "build/plowmere",
                "--offscreen",
                "--skip-intro",
                "--start",
                "whole",
                "--size",
                "%dx%d" % size,
                "--language",
                language,
                "--data",
                self.data.name,
                "--timeout",
                "900",
                *options,
                "--play",
                "-",
            ],
            stdin=subprocess.PIPE,
            stdout=subprocess.PIPE,
            text=True,
        )
        self.do("until farm")
        self.do("wait 2")

    def do(self, line):
        print(line, file=self.run.stdin, flush=True)

    def things(self):
        """What can be seen: (name, x, y, whether it can be touched)."""
        self.do("list")
        self.do("frames")
        found = []
        for line in self.run.stdout:
            if match := LINE.match(line):
                found.append(
                    (
                        match["name"],
                        int(match["x"]),
                        int(match["y"]),
                        "reach" not in match["state"] and "text" not in match["state"],
                    )
                )
            elif "frames" in line:
                return found
        raise EOFError("the game has ended")

    def close(self):
        """Whatever lies over the farm, from the top."""
        quiet = 0
        for _ in range(40):
            things = self.things()
            quiet = quiet + 1 if any(name == "GameUI/ButtonShop" and free for name, _, _, free in things) else 0
            if quiet == 3:
                return
            if quiet:
                self.do("wait 0.7")
                continue
            buttons = [
                (x, y)
                for name, x, y, free in things
                if free and name.split("/")[-1] in ("ButtonClose", "ButtonOk", "ButtonTake", "ButtonNo", "ButtonCancel")
            ]
            self.do("tap %d %d" % buttons[0] if buttons else "tap %d %d" % self.at(0.5, 0.97))
            self.do("wait 0.7")

    def at(self, right, down):
        """A place on the screen, as shares of its size."""
        return round(self.size[0] * right), round(self.size[1] * down)

    def find(self, wanted):
        middle = self.at(0.5, 0.5)
        near = [340 * self.scale, 160 * self.scale]
        for _ in range(14):
            seen = {name: (x, y) for name, x, y, _ in self.things()}
            place = seen.get(wanted) or self.place(wanted, seen)
            away = [m - p for m, p in zip(middle, place)]
            if all(abs(a) <= n for a, n in zip(away, near)):
                return place
            self.do("press %d %d" % middle)
            self.do("move %d %d 0.3" % tuple(m + max(-n, min(n, a)) for m, a, n in zip(middle, away, near)))
            self.do("wait 0.2")
            self.do("release")
            self.do("wait 0.3")
        raise LookupError(f"{wanted} stays out of sight")

    def place(self, wanted, seen):
        """Where on the screen a building out of sight is, judged by one that can be seen."""
        cells = {
            build["type"]: (build["x"], build["y"])
            for build in json.loads((SOURCE / "content/starts/whole.json").read_text())["builds"]
        }
        other = next((name for name in seen if name in cells and name not in MANY), None)
        if wanted not in cells or not other:
            raise LookupError(f"there is no {wanted}")
        x, y = (a - b for a, b in zip(cells[wanted], cells[other]))
        return seen[other][0] + 30 * self.scale * (x + y), seen[other][1] + 15 * self.scale * (x - y)

    def tap(self, wanted, way="tap"):
        for name, x, y, free in self.things():
            if free and (name == wanted or name.endswith("/" + wanted)):
                self.do(f"{way} {x} {y}")
                return
        raise LookupError(f"{wanted} can't be tapped")


def stops():
    """(name, actions) of each."""
    name, actions = None, []
    for line in (SOURCE / "tools/content/tour.txt").read_text("utf-8").splitlines():
        if not line.strip() or line.startswith("#"):
            continue
        if line[0] != " ":
            if name:
                yield name, actions
            name, actions = line.strip(), []
        else:
            actions.append(line.strip())
    yield name, actions


def way(wanted):
    """The stops with one of these words in their names, each behind those that lead there from the farm."""
    lead = []
    for name, actions in stops():
        lead = [*([] if actions[:1] == ["close"] else lead), (name, actions)]
        if not wanted or any(word in name for word in wanted):
            yield from lead
            lead = []


def main(language, folder, *wanted):
    Path(folder).mkdir(parents=True, exist_ok=True)
    size = re.fullmatch(r"(\d+)x(\d+)", wanted[0]) if wanted else None
    game = Game(language, *([tuple(map(int, size.groups()))] if size else []))
    for name, actions in way(wanted[1:] if size else wanted):
        try:
            for action in actions:
                word, _, rest = action.partition(" ")
                if word == "find":
                    game.do("tap %d %d" % game.find(rest))
                elif word == "close":
                    game.close()
                elif word in ("tap", "hold") and not re.fullmatch(r"\d+ \d+", rest):
                    game.tap(rest, word)
                else:
                    game.do(action)
            game.do("wait 1")
            game.do(f"shot {Path(folder).resolve() / name}.png")
        except LookupError as error:
            print(f"{name}: {error}", file=sys.stderr)
            game.do(f"shot {Path(folder).resolve() / name}-failed.png")
    game.things()
    game.run.stdin.close()
    game.run.wait()


if __name__ == "__main__":
    main(*sys.argv[1:])
