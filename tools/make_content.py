#!/usr/bin/env python3
"""Makes all content that scripts make, below build/content: python3 tools/make_content.py

The build calls it whenever a script has changed, or something that one of them read: these files are noted in made.d.
What was made once and is made no more goes away.
"""
import contextlib
import fcntl
import runpy
import sys
from pathlib import Path

TOOLS = Path(__file__).resolve().parent
SCRIPTS = ["family/tables.py", "family/figures.py", "city/houses.py", "city/cities.py", "city/debts.py", "mansion/house.py",
           "pictures/widgets.py", "pictures/items.py", "pictures/belongings.py", "pictures/cars.py", "pictures/portraits.py"]

sys.path.append(str(TOOLS))
import content


def make():
    for script in SCRIPTS:
        sys.path.insert(0, str(TOOLS / script.split("/")[0]))
        runpy.run_path(str(TOOLS / script), run_name="__main__")
        sys.path.pop(0)


if __name__ == "__main__":
    stamp, inputs = content.MADE / "made.txt", content.MADE / "made.d"
    content.MADE.mkdir(parents=True, exist_ok=True)
    lock = content.MADE.with_suffix(".lock").open("w")
    with contextlib.suppress(OSError):  # some drives know no locks
        fcntl.flock(lock, fcntl.LOCK_EX)  # two presets that are built at once would mix old and new files
    stamp.touch()  # what changes from now on is newer: the next build makes it
    make()
    for file in content.MADE.rglob("*"):
        if file.is_file() and file not in {*content.made, stamp, inputs}:
            file.unlink()
    files = [stamp, *sorted(content.read | {*TOOLS.rglob("*.py")})]
    made, *read = (str(file).replace(" ", "\\ ") for file in files)
    content.replace(inputs, f"{made}: " + " \\\n    ".join(read) + "\n")
