"""Writes balance tables into content/tables; with --check it only tells which of them are not what a script makes."""
import csv
import sys
from pathlib import Path

CONTENT = Path(__file__).resolve().parents[2] / "content"
TABLES = CONTENT / "tables"
CHECK = "--check" in sys.argv

different = []


def write_file(file, text):
    if file.exists() and file.read_text() == text:
        return
    if CHECK:
        different.append(str(file.relative_to(CONTENT.parent)))
    else:
        file.parent.mkdir(exist_ok=True)
        file.write_text(text)


def remove_others(folder, pattern, names):
    """What a script made once and makes no more."""
    for file in (CONTENT / folder).glob(pattern):
        if file.name not in names:
            different.append(str(file.relative_to(CONTENT.parent))) if CHECK else file.unlink()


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
    write_file(TABLES / f"{name}.csv", "".join(",".join(line) + "\n" for line in lines))


def rows_of(name):
    """What a table says, by its columns."""
    with open(TABLES / f"{name}.csv") as file:
        lines = list(csv.reader(file))
    return [dict(zip(lines[2], line)) for line in lines[3:]]


def done(script):
    """Ends the script: in a check with an error, if anything differs."""
    if different:
        sys.exit("\n".join(different) + f"\nnot what {script} makes of its figures: run python3 {script}")
