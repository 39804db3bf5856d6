#!/usr/bin/env python3
"""Opens the game's windows one after another and saves a screenshot of each.

tour.txt has the name of each screenshot and the script actions that lead to it (see "./play --help"). If something can't be tapped,
the tour prints an error and continues with the next screenshot."""
import argparse
import re
import subprocess
import sys
import tempfile
from datetime import date, timedelta
from fnmatch import fnmatchcase
from pathlib import Path

from year import SEASONS

SOURCE = Path(__file__).resolve().parents[2]
LINE = re.compile(r"(?P<name>\S.*?)  (?:\"(?P<text>.*)\"  )?at (?P<x>-?\d+) (?P<y>-?\d+)  size \S+(?P<state>.*)")


class Game:
    def __init__(self, language, size="1280x720", options=()):
        self.data = tempfile.TemporaryDirectory()
        self.run = subprocess.Popen(
            [
                SOURCE / "build/plowmere",
                "--offscreen",
                "--skip-intro",
                "--start",
                "whole",
                "--size",
                size,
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
        """Everything on the screen: (name, x, y, whether it can be touched)."""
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

    def tap(self, wanted, way="tap"):
        for name, x, y, free in self.things():
            if free and fnmatchcase("/" + name, "*/" + wanted):
                self.do(f"{way} {x} {y}")
                return
        raise LookupError(f"{wanted} can't be tapped")


def stops():
    """Yields (name, actions) for each screenshot in tour.txt."""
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
    """Yields the stops whose names contain one of these words, each after the stops that lead there from the farm."""
    lead = []
    for name, actions in stops():
        lead = [*([] if actions[:1] == ["close"] else lead), (name, actions)]
        if not wanted or any(word in name for word in wanted):
            yield from lead
            lead = []


def go(game, actions):
    for action in actions:
        word, _, rest = action.partition(" ")
        if word in ("tap", "hold"):
            game.tap(rest, word)
        else:
            game.do(action)
    game.do("wait 1")


def walk(game, parts, folder):
    folder.mkdir(parents=True, exist_ok=True)
    for name, actions in way(parts):
        try:
            try:
                go(game, actions)
            except LookupError:
                if actions[0] != "close":
                    raise
                go(game, actions)  # a window may have opened by itself; the `close` has now closed it
            game.do(f"shot {folder / name}.png")
        except LookupError as error:
            print(f"{folder.name}/{name}: {error}", file=sys.stderr)
            game.do(f"shot {folder / name}-failed.png")
    game.things()
    game.run.stdin.close()
    game.run.wait()


def year(wanted):
    """Yields a name and a date for each season, at which some of its stages are open and others aren't."""
    for number, (id, _, first, _) in enumerate(SEASONS, 1):
        if any(part in id for part in wanted or [""]):
            yield f"{number:02}_{id}", date.fromisoformat(f"2028-{first}") + timedelta(days=5)


if __name__ == "__main__":
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("language", help="en, ru, fr, ja, de or es")
    parser.add_argument("folder", type=Path, help="where to save the screenshots")
    parser.add_argument(
        "parts", nargs="*", help="only screenshots whose names contain one of these words, and those on the way to them"
    )
    parser.add_argument("--size", default="1280x720")
    parser.add_argument("--date", help="the date in the game, YYYY-MM-DD")
    parser.add_argument(
        "--seasons",
        nargs="*",
        metavar="ID",
        help="repeat the tour in every season, or in those whose IDs contain one of these words",
    )
    asked = parser.parse_args()
    folder = asked.folder.resolve()
    if asked.seasons is None:
        walk(Game(asked.language, asked.size, ["--date", asked.date] if asked.date else []), asked.parts, folder)
    else:
        for name, day in year(asked.seasons):
            walk(Game(asked.language, asked.size, ["--date", str(day)]), asked.parts, folder / name)
