#!/usr/bin/env python3
"""Plays the game in a window several times and prints the medians next to their goals. The column "CPU time" has the processor
time of the same frames, which depends less on other programs."""
import argparse, json, os, re, statistics, subprocess, tempfile, time
from contextlib import contextmanager
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
BUILD = ROOT / "build"

# Played one after another on a farm with three hundred ripe fields. Each row has a name, what is played before, what is measured,
# and the goals in milliseconds for half of the frames, for 99 of 100 and for all. Nothing that is measured has been played
# before, because the first time is the slowest one and players notice it most.
PLAYED = [
    (
        "a sickle sweeps over the fields",
        "tap cell 50,-18\nwait 1\npress sickle",
        "".join(f"move {x} {y} 0.6\n" for y in range(250, 550, 60) for x in (200, 1240)),
        (None, None, 20),
    ),
    ("the shop opens", "release\nwait 1", "tap ButtonShop\nwait 1", (None, None, 20)),
    ("one step of zooming", "tap ButtonClose\nwait 1", "wheel -1\nwait 0.6\nwheel 1\nwait 0.6", (None, None, 20)),
    (
        "the map is dragged",
        "",
        "drag 1100 600 300 300 0.8\ndrag 300 300 1100 600 0.8\ndrag 300 600 1100 300 0.8\ndrag 1100 300 300 600 0.8\n" * 2,
        (5, 12, None),
    ),
]
SHARES = ("half of the frames", "99 of 100 frames", "the slowest frame")


@contextmanager
def running(*words, **options):
    process = subprocess.Popen([str(word) for word in words], stdout=subprocess.PIPE, text=True, **options)
    try:
        yield process
    finally:
        process.terminate()
        process.wait()


@contextmanager
def display():
    """The screen of this machine if there is one, otherwise a virtual one."""
    if os.environ.get("DISPLAY"):
        yield
        return
    read, write = os.pipe()
    # Without -noreset Xvfb restarts whenever its last client ends, and the next game might find no display.
    with running(
        "Xvfb", "-displayfd", write, "-noreset", "-screen", "0", "3840x2160x24", pass_fds=[write], stderr=subprocess.DEVNULL
    ):
        os.environ["DISPLAY"] = ":" + os.read(read, 16).decode().strip()
        os.environ.setdefault("SDL_AUDIODRIVER", "dummy")  # no sound device either
        os.environ.setdefault("XDG_RUNTIME_DIR", tempfile.gettempdir())
        yield


class Game:
    """A running game that reads what to play from its standard input."""

    def __init__(self, process):
        self.process = process

    def play(self, text):
        """Plays the text and returns the milliseconds of its frames: for each of the SHARES by the clock, then the CPU time."""
        self.process.stdin.write(f"frames\n{text}\nframes\n")
        self.process.stdin.flush()
        self.process.stdout.readline()
        costs = re.findall(r"within ([\d.]+)", self.process.stdout.readline())
        if not costs:
            raise SystemExit("the game cannot be played: " + text)
        return [float(cost) for cost in costs]

    def megabytes(self):
        return int(re.search(r"VmHWM:\s+(\d+)", Path(f"/proc/{self.process.pid}/status").read_text())[1]) / 1024

    def share_of_a_core(self, seconds=8):
        def used():
            fields = Path(f"/proc/{self.process.pid}/stat").read_text().rpartition(")")[2].split()
            return (int(fields[11]) + int(fields[12])) / os.sysconf("SC_CLK_TCK")

        before = used()
        time.sleep(seconds)
        return (used() - before) / seconds * 100

    def hide(self):
        subprocess.run(
            ["xdotool", "search", "--onlyvisible", "--name", "Plowmere", "windowunmap"], check=True, stdout=subprocess.DEVNULL
        )


@contextmanager
def game(folder, size, *options):
    with running(
        BUILD / "plowmere",
        "--data",
        folder,
        "--size",
        size,
        "--play",
        "-",
        *options,
        stdin=subprocess.PIPE,
        stderr=subprocess.DEVNULL,
    ) as process:
        yield Game(process)


@contextmanager
def farm_server(folder):
    """A server whose new players have 300 ripe fields. Yields its address."""
    fields = [{"type": "field", "x": 42 + i % 20, "y": -24 + i // 20, "produce": "wheat", "secondsLeft": 0} for i in range(300)]
    player = {
        "name": "Ann",
        "level": 12,
        "regions": ["_0"],
        "custom": {"barnCapacity": 9000, "siloCapacity": 9000},
        "consums": {"wheat": 20, "coins": 5000, "ruby": 50},
        "builds": fields,
    }
    content = folder / "content"
    (content / "config").mkdir(parents=True)
    for part in ("", "config"):
        for entry in (ROOT / "content" / part).iterdir():
            if entry.name not in ("config", "newPlayer.json", "groups", "constDatas.json", "saleDatas.json"):
                (content / part / entry.name).symlink_to(entry)
    (content / "config/newPlayer.json").write_text(json.dumps(player))
    # No window opens by itself when the farm opens.
    quiet = {"dailyBonusEnable": False, "seasonMinLevel": 1000}
    constants = json.loads((ROOT / "content/config/constDatas.json").read_text())
    for row in constants:
        row["value"] = quiet.get(row["key"], row["value"])
    (content / "config/constDatas.json").write_text(json.dumps(constants))
    (content / "config/saleDatas.json").write_text("[]")
    with running(BUILD / "plowmere-server", "--content", content, "--data", folder / "server", "--port", "0") as server:
        yield server.stdout.readline().split()[-1]


def measure(folder, size):
    """Yields the figures of one game: name, unit, goal, value, and its CPU time or None."""
    with farm_server(folder) as address, game(folder / "Ann", size, "--skip-intro", "--server", address) as ann:
        ann.play("until farm\nwait 3")
        for name, before, measured, goals in PLAYED:
            ann.play(before)
            costs = ann.play(measured)
            for share, goal in enumerate(goals):
                if goal:
                    yield f"{name}: {SHARES[share]}", "ms", goal, costs[share], costs[share + 3]
        yield "memory at most", "MB", 200, ann.megabytes(), None

    with game(folder / "Bob", size, "--skip-intro") as bob:  # the first start would begin with the story
        bob.play("until farm\nwait 1")
    began = time.time()
    with game(folder / "Bob", size) as bob:
        bob.play("until logo\ntap 700 400\nuntil farm")
        yield "from the start to the farm, with the logo skipped", "s", 2.5, time.time() - began, None
    with game(folder / "Bob", size, "--skip-intro") as bob:  # without the tutorial, whose figure moves
        bob.play("until farm\nwait 5")
        yield "the farm rests, share of a core", "%", 1.5, bob.share_of_a_core(), None
        bob.hide()
        time.sleep(2)
        yield "the same while the window is hidden", "%", 0.2, bob.share_of_a_core(), None


def measure_server():
    """Yields the same for the server, which has no window."""
    for line in subprocess.run([BUILD / "serverbenchmark"], check=True, stdout=subprocess.PIPE, text=True).stdout.splitlines():
        name, unit, goal, value = line.split("\t")
        yield name, unit, int(goal), float(value), None


def installed_megabytes():
    with tempfile.TemporaryDirectory(prefix="plowmere-") as folder:
        subprocess.run(["cmake", "--install", BUILD, "--prefix", folder], check=True, stdout=subprocess.DEVNULL)
        return sum(file.lstat().st_size for file in Path(folder).rglob("*")) / 1e6


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("--games", type=int, default=5, help="how many times to play (5)")
    parser.add_argument("--size", default="1920x1080", help="size of the window (1920x1080)")
    options = parser.parse_args()
    if "PLOWMERE_QUICK:BOOL=ON" in (BUILD / "CMakeCache.txt").read_text():
        print("This is the quick build, slower than players have it. For theirs: cmake --preset dev -DPLOWMERE_QUICK=OFF")

    figures = {}
    with display():
        for _ in range(options.games):
            with tempfile.TemporaryDirectory(prefix="plowmere-") as folder:
                for name, unit, goal, value, cpu in (*measure(Path(folder), options.size), *measure_server()):
                    figures.setdefault(name, (unit, goal, []))[2].append((value, cpu))
    # Most of it is pictures: each of the eighteen seasons has its own.
    figures["the installed game"] = "MB", 140, [(installed_megabytes(), None)]

    print(f"{'':52}{'median':>10}{'goal':>10}{'CPU time':>13}")
    for name, (unit, goal, values) in figures.items():
        value, cpu = (statistics.median(of) if None not in of else None for of in zip(*values))
        print(f"{name:52}{value:>7.1f} {unit:2}{goal:>7} {unit:2}" + (f"{cpu:>10.1f} {unit}" if cpu is not None else ""))


if __name__ == "__main__":
    main()
