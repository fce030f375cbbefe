#!/usr/bin/env python3
"""Includes run downwards only: names each that reaches up to a higher room, or into another room's panels.
The tools for developers may look at all panels: the automated player presses their buttons.
It also names classes that a file declares and doesn't use."""
import pathlib
import re
import sys

# From the lowest to the highest: docs/architecture.md tells what lives in each.
ROOMS = ["engine/core", "engine/text", "engine/loop", "engine/device", "engine/scene", "engine/ui", "engine/draw",
         "engine/sound", "engine/outside",
         "game/server", "game/records", "game/framework", "game/ui", "game/backend", "game/state", "game/ads", "game/family", "game/city",
         "game/shootout", "game/missions", "game/debts", "game/mansion", "game/store", "game/hud", "game/narrative", "game/tutorial",
         "game/reports", "game/devtools", "game/program"]


def room_of(path):
    return "/".join(path.split("/")[:2])


problems = 0
for file in sorted(pathlib.Path(".").glob("*/**/*")):
    own = file.as_posix()
    if file.suffix not in (".h", ".cpp") or not own.startswith(("engine/", "game/")) or own == "game/main.cpp":
        continue
    room = room_of(own)
    if room not in ROOMS:
        sys.exit(f"{own}: add {room} to the order of rooms in tools/check_includes.py")
    text = file.read_text()
    code = re.sub("//.*", "", text)
    for declared in re.findall(r"^(?:class|struct) (\w+);$", text, re.MULTILINE):
        if len(re.findall(rf"\b{declared}\b", code)) == 1:
            print(f"{own}: {declared} is declared, and not used")
            problems += 1
    for number, line in enumerate(text.splitlines(), 1):
        included = re.match(r'#include "((?:engine|game)/.+)"', line)
        if not included:
            continue
        other = room_of(included[1])
        reaches_up = ROOMS.index(other) > ROOMS.index(room)
        foreign_panel = room not in (other, "game/devtools") and other != "game/ui" and "/panels/" in included[1]
        if reaches_up or foreign_panel:
            print(f"{own}:{number}: {included[1]} is {'above' if reaches_up else 'a panel of'} another room")
            problems += 1
sys.exit(problems > 0)
