#!/usr/bin/env python3
"""Includes run downwards only: names each that reaches up to a higher room, or into another subsystem's panels."""
import pathlib
import re
import sys

# From the lowest to the highest. The game's subsystems share a row: they know one another's services.
ROWS = ["engine/core", "engine/text", "engine/loop", "engine/device", "engine/scene", "engine/ui", "engine/draw",
        "engine/sound", "engine/outside", "game/records", "game/framework", "game/*", "game/program"]


def row_of(room):
    return ROWS.index(room if room in ROWS else "game/*")


def room_of(path):
    return "/".join(path.split("/")[:2])


problems = 0
for file in sorted(pathlib.Path(".").glob("*/**/*")):
    own = file.as_posix()
    if file.suffix not in (".h", ".cpp") or not own.startswith(("engine/", "game/")) or own == "game/main.cpp":
        continue
    for number, line in enumerate(file.read_text().splitlines(), 1):
        included = re.match(r'#include "((?:engine|game)/.+)"', line)
        if not included:
            continue
        room, other = room_of(own), room_of(included[1])
        reaches_up = row_of(other) > row_of(room)
        foreign_panel = room != other and other != "game/ui" and "/panels/" in included[1]
        if reaches_up or foreign_panel:
            print(f"{own}:{number}: {included[1]} is {'above' if reaches_up else 'a panel of'} another room")
            problems += 1
sys.exit(problems > 0)
