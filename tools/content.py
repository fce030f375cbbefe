"""What people write lies below content/, what scripts make of it below build/content: the game looks in both places."""
import csv
import json
import re
import sys
from pathlib import Path

HOME = Path(__file__).resolve().parents[1]
WRITTEN, MADE = HOME / "content", HOME / "build/content"

made = {}     # by this run: the text of each file
read = set()  # whatever it looked at: when one of these files or folders changes, all is made anew
keep = True   # False: only look for mistakes


def find(path):
    """What isn't there may come: then the folder changes where it would lie."""
    file = WRITTEN / path
    seen = next(place for place in (file, *file.parents) if place.exists())
    read.add(seen)
    return file if seen == file else MADE / path


def exists(path):
    return find(path) in made or find(path).exists()


def read_file(path):
    file = find(path)
    return made[file] if file in made else file.read_text()


def read_json(path):
    """As designers write it: with comments."""
    text = re.sub(r'("(?:[^"\\\n]|\\.)*")|//[^\n]*', lambda found: found[1] or "", read_file(path))
    return json.loads(re.sub(r",(\s*[}\]])", r"\1", text))


def files(folder, pattern):
    """Of those that people write; a new one counts as a change, too."""
    found = sorted((WRITTEN / folder).glob(pattern))
    read.update(found, [WRITTEN / folder])
    return found


def write_file(path, text):
    file = find(path)
    if file.is_relative_to(WRITTEN):
        sys.exit(f"content/{path} lies in the way of what the scripts below tools make: delete it")
    made[file] = text
    if keep and not (file.exists() and file.read_text() == text):
        file.parent.mkdir(parents=True, exist_ok=True)
        replace(file, text)


def replace(file, text):
    """In one step: a game that runs, or another build, reads the old text or the new one, but never half of it."""
    part = file.with_name(file.name + ".part")
    part.write_text(text)
    part.replace(file)


def cell(value):
    if value is None:
        return "N/A"
    if isinstance(value, bool):
        return str(value).lower()
    text = f"{value:.10g}" if isinstance(value, float) else str(value)
    assert text and "," not in text, text
    return text


def table(name, columns, rows):
    """Columns are ids with the tags that say what their cells hold (game/state/table_check.h)."""
    lines = [[name] + [""] * (len(columns) - 1), columns.values(), columns.keys()] + [map(cell, row) for row in rows]
    lines = [list(line) for line in lines]
    assert all(len(line) == len(columns) for line in lines), name
    write_file(f"tables/{name}.csv", "".join(",".join(line) + "\n" for line in lines))


def rows_of(name):
    """What a table says, by its columns."""
    lines = list(csv.reader(read_file(f"tables/{name}.csv").splitlines()))
    return [dict(zip(lines[2], line)) for line in lines[3:]]
