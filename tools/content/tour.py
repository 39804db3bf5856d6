#!/usr/bin/env python3
"""Walks through the game's windows and keeps a picture of each: tour.py LANGUAGE FOLDER [WIDTHxHEIGHT] [PART OF A NAME...]

With parts of names it keeps only those pictures, and those on the way to them.

The way is tour.txt: a name, then what a played text may say ("./play --help"). What cannot be tapped is told, and the tour goes on
behind it."""
import re
import subprocess
import sys
import tempfile
from fnmatch import fnmatchcase
from pathlib import Path

SOURCE = Path(__file__).resolve().parents[2]
LINE = re.compile(r"(?P<name>\S.*?)  (?:\"(?P<text>.*)\"  )?at (?P<x>-?\d+) (?P<y>-?\d+)  size \S+(?P<state>.*)")


class Game:
    def __init__(self, language, size=(1280, 720), options=()):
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

    def tap(self, wanted, way="tap"):
        for name, x, y, free in self.things():
            if free and fnmatchcase("/" + name, "*/" + wanted):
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
                if word in ("tap", "hold") and not re.fullmatch(r"\d+ \d+", rest):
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
