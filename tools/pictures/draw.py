#!/usr/bin/env python3
"""Draws all pictures (SVG) into a folder of PNG files, each one only when it, or this script, has changed: draw.py FOLDER

A picture is drawn at the size it has on the 1920x1080 canvas. One that cannot be read stops the build with its name.
"""
import os
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
from content import MADE, WRITTEN

folder = Path(sys.argv[1])
folder.mkdir(parents=True, exist_ok=True)


def draw(drawing):
    """A picture has the time of what it was drawn from: that may change meanwhile."""
    picture = folder / f"{drawing.stem}.png"
    time = max(drawing.stat().st_mtime_ns, Path(__file__).stat().st_mtime_ns)
    if picture.exists() and picture.stat().st_mtime_ns == time:
        return True
    part = picture.with_suffix(".part")  # half a file is no picture yet
    if subprocess.run(["rsvg-convert", "--output", part, drawing]).returncode != 0:
        return print("This can't be drawn:", drawing)
    os.utime(part, ns=(time, time))
    return part.replace(picture)


drawings = [drawing for place in (WRITTEN, MADE) for drawing in (place / "pictures").glob("*.svg")]
with ThreadPoolExecutor() as painters:
    if not all(list(painters.map(draw, drawings))):
        sys.exit(1)
for picture in folder.glob("*.png"):  # of a drawing that was renamed or deleted
    if picture.stem not in {drawing.stem for drawing in drawings}:
        picture.unlink()
