"""Finds the text keys that templates and code use, and those that are unused."""

import re
import sys
import xml.etree.ElementTree as xml
from pathlib import Path

SOURCE = Path(__file__).resolve().parents[2]
KEY = re.compile(r"[A-Za-z]+(\.\w+)+\.?")


def _parse(path):
    try:
        return xml.fromstring(re.sub(r"<\?xml.*?\?>", "", f"<All>{path.read_text('utf-8')}</All>"))
    except xml.ParseError as error:
        sys.exit(f"{path.name}: {error}")


def in_templates():
    """Yields (where, key). An attribute of a part is a key if the part passes it on to an attribute `key`."""
    roots = {path: _parse(path) for path in sorted((SOURCE / "content/templates").rglob("*.xml"))}
    parts = [part for root in roots.values() for part in root.iter("Part")]
    passed = {}  # part -> its attributes that are keys
    is_key = lambda element, name: name == "key" or name in passed.get(element.tag, ())
    for _ in range(4):  # parts may contain parts
        for part in parts:
            passed.setdefault(part.get("name"), set()).update(
                value[1:-1]
                for element in part.iter()
                for name, value in element.items()
                if is_key(element, name) and value[:1] == "{"
            )
    for path, root in roots.items():
        for element in root.iter():
            for name, value in element.items():
                if (
                    value
                    and "{" not in value
                    and (is_key(element, name) or element.tag == "Part" and name in passed[element.get("name")])
                ):
                    yield path.name, value


def in_code(areas):
    """Yields (where, key): strings that look like a key of these areas, and arguments of the functions that look up texts. If a
    string ends in a dot or is only the beginning of other keys, the code adds the rest."""
    for path in sorted((SOURCE / "src/game").rglob("*.*")):
        code = re.sub(r"^\s*//.*$", "", path.read_text("utf-8"), flags=re.M)
        words = {word for word in re.findall(r'"([^"\\\n]*)"', code) if KEY.fullmatch(word) and word.split(".")[0] in areas}
        for call in re.findall(r"\b(?:LocalizeManager::Get|SetKey|TellError)\(([^;{]*)", code):
            words.update(word for word in re.findall(r'"([^"\\\n]*)"', call) if KEY.fullmatch(word))
        words.update(re.findall(r'LocalizeManager::Get\("([^"]*)"[,)]', code))
        yield from ((path.name, word) for word in sorted(words))


def unread(keys):
    """The unused keys. Code may also use only the beginning or the end of a key: "builds." + id, pack.Id + ".caption"."""
    words = lambda room: {
        re.sub(r"\\u(\w{4})", lambda letter: chr(int(letter[1], 16)), word)
        for path in (SOURCE / room).rglob("*.*")
        for word in re.findall(r'"([^"{\n]*)', path.read_text("utf-8"))
    }
    named = words("content/config") | {word for room in ("src", "content/templates") for word in words(room) if "." in word}
    whole = {key for key in keys if "." in key}  # a string that is a complete key uses only that key
    for key in sorted(keys):
        starts = {key[:end] for dot in re.finditer(r"\.", key) for end in dot.span()}
        if not named & {key, *(starts - whole)}:
            yield key
