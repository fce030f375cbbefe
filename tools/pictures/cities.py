#!/usr/bin/env python3
"""Takes a picture of each finished city around its landmark, as the list of cities shows it. The game takes it itself:

    python3 tools/pictures/cities.py build/play/dunmarrow

Run it after a change of how a city looks, and commit what it makes: the build has no game yet that could.
"""
import json
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1] / "city"))
import page
from paper import photograph
from content import WRITTEN, files, read_file

SIZE = (484, 480)  # of the card's picture
HEIGHT = 96        # half of what is seen, in the city's measure


def open_house(business):
    """As it stands when it is the player's, without what makes it earn."""
    parts = {path.removeprefix("Stand/"): part for path, part in business["children"].items() if path.startswith("Stand/") and "/Blank/" not in path}
    stand = {"position": [0, 0.66, 0], "scale": 3.8889, "rotation": business["side"], "children": {"House": {"children": {"Crowd": {}}}, "Crowd": {}} | parts}
    return {"position": business["position"], "children": {"Stand": stand}}


def still_life(city):
    """A scene of its streets, without the game behind them."""
    template = json.loads("\n".join(line for line in read_file(f"templates/cities/{city.file.stem}.json").splitlines() if not line.startswith("//")))
    parts = {name: open_house(part) if part.get("use") in ("city/business", "city/gunsmith") else part for name, part in template["children"].items()}
    x, _, z = (a + b for a, b in zip(template["position"], parts[city.trades[-1].name]["position"]))
    objects = {
        "Eye": {"tag": "MainCamera", "position": [x + 402, 400, z + 402], "rotation": [35.26, -135, 0],
                "Camera": {"orthographic": True, "size": HEIGHT, "near": 10, "far": 1400, "background": "ink"}},
        "Hour": {"use": f"city/City_{city.word('hour')}_World"},
        "City": {"position": template["position"], "children": parts}}
    if city.has("weather"):
        objects["Weather"] = {"use": f"effects/{city.word('weather')}"}
    return {"children": objects}


for file in files("cities", "*.city"):
    city = page.read(file)
    image = photograph(Path(sys.argv[1]).resolve(), still_life(city), SIZE)
    (WRITTEN / f"pictures/City_{city.number:02}.svg").write_text(f'<svg xmlns="http://www.w3.org/2000/svg" width="{SIZE[0]}" height="{SIZE[1]}">\n{image}\n</svg>\n')
