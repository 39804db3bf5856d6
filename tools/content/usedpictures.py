"""Finds pictures and figures that are used in figures, templates and code but don't exist."""

import json
import re
from pathlib import Path

SOURCE = Path(__file__).resolve().parents[2]
SPRITES = SOURCE / "content/sprites"
FOLDERS = "|".join(sorted(folder.name for folder in SPRITES.iterdir() if folder.is_dir()))
ID = re.compile(rf"(?:{FOLDERS})/[\w./]*")


def _strings(value):
    if isinstance(value, str):
        yield value
    elif isinstance(value, (dict, list)):
        for inner in value.values() if isinstance(value, dict) else value:
            yield from _strings(inner)


def _named():
    for path in sorted((SOURCE / "content/animations").glob("*.json")):
        yield from ((path.name, text) for text in _strings(json.loads(path.read_text("utf-8"))))
    for path in sorted((SOURCE / "content/templates").rglob("*.xml")):
        words = re.sub(r'<Colors[^>]*>|colors="[^"]*"', "", path.read_text("utf-8"))  # sets of colours have names like pictures
        yield from ((path.name, text) for text in re.findall(r'="([^"]*)"', words) + re.findall(r"sprite=([\w/.]+)&gt;", words))
        yield from ((path.name, "../animations/" + figure) for figure in re.findall(r'animation="([^"{]+)"', words))
    for path in sorted((SOURCE / "src/game").rglob("*.*")):
        yield from ((path.name, text) for text in re.findall(r'"([^"\\\n]*)"', path.read_text("utf-8")))


def missing():
    """Yields (where, id). Code may add the end of a name, so there the beginning of a picture's name is enough."""
    have = {path.relative_to(SPRITES).as_posix()[:-4] for path in SPRITES.rglob("*.png")}
    have |= {"../animations/" + path.stem for path in (SOURCE / "content/animations").glob("*.json")}
    for where, id in _named():
        if (ID.fullmatch(id) or id.startswith("../animations/")) and id not in have and not id.endswith((".", ".json")):
            if not where.endswith((".cpp", ".h")) or not any(other.startswith(id) for other in have):
                yield where, id


def mistaken():
    """Yields (figure, picture) for parts whose picture is called map/FIGURE.SKIN: that skin would replace the whole building by it."""
    for path in sorted((SOURCE / "content/animations").glob("*.json")):
        figure = json.loads(path.read_text("utf-8"))
        parts = {part.get("sprite") for part in figure["parts"].values()}
        yield from ((path.name, id) for id in (f"map/{path.stem}.{skin}" for skin in figure.get("skins", {})) if id in parts)
