#!/usr/bin/env python3
"""Takes a picture of each finished city around its landmark, as the list of cities shows it. The game takes it itself:

    python3 tools/pictures/cities.py build/play/dunmarrow

Commit what it makes: the build has no game yet that could. "./check content" tells when a landmark has changed since, but
not of the streets around it.
"""
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1] / "city"))
import page
from content import files, read_json
from photographs import photograph, publish

SIZE = (484, 480)  # of the card's picture
HEIGHT = 96        # half of what is seen, in the city's measure


def open_house(business):
    """As it stands when it is the player's, without what makes it earn."""
    parts = {path.removeprefix("Stand/"): part for path, part in business["children"].items() if path.startswith("Stand/") and "/Blank/" not in path}
    stand = {"position": [0, 0.66, 0], "scale": 3.8889, "rotation": business["side"], "children": {"House": {"children": {"Crowd": {}}}, "Crowd": {}} | parts}
    return {"position": business["position"], "children": {"Stand": stand}}


def still_life(city):
    """A scene of its streets, without the game behind them."""
    template = read_json(f"templates/cities/{city.file.stem}.json")
    parts = {name: open_house(part) if part.get("use") in ("city/business", "city/gunsmith") else part for name, part in template["children"].items()}
    x, _, z = (a + b for a, b in zip(template["position"], parts[city.trades[-1].name]["position"]))
    objects = {
        "Eye": {"tag": "MainCamera", "position": [x + 402, 400, z + 402], "rotation": [35.26, -135, 0],
                "Camera": {"orthographic": True, "size": HEIGHT, "near": 10, "far": 1400, "background": "ink"}},
        "Hour": {"use": f"city/City_{city.word('hour')}_World", "Atmosphere": {"vignette": 0}},
        "City": {"position": template["position"], "children": parts}}
    if city.has("weather"):
        objects["Weather"] = {"use": f"effects/{city.word('weather')}"}
    return {"children": objects}


for file in files("cities", "*.city"):
    city = page.read(file)
    scene = still_life(city)
    landmark = scene["children"]["City"]["children"][city.trades[-1].name]["children"]["Stand"]["children"]["House/Face"]
    image = photograph(scene, SIZE, landmark)
    publish(f"City_{city.number:02}", f'<svg xmlns="http://www.w3.org/2000/svg" width="{SIZE[0]}" height="{SIZE[1]}">\n{image}\n</svg>\n')
