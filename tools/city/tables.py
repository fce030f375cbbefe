#!/usr/bin/env python3
"""Makes the tables of the cities and their businesses: python3 tools/city/tables.py

How these figures play is told by build/play/benchmarks/pace; `./check` looks at it too.
"""
import json
import sys
from dataclasses import dataclass
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1] / "tables"))
from table import CONTENT, done, table, write_file

MILESTONE = 20  # levels from one doubling of the payout to the next


@dataclass
class Row:
    name: str
    kind: str
    category: str
    capos: str         # their class
    automation: int    # levels of capos that let it run by itself
    interval: float    # seconds
    pays: float        # an interval, at level 1
    upgrade: float     # at level 1
    price: float = 0
    rival: float = 0   # minutes after which the fight for it should be won; 0: it is bought
    fighters: int = 0
    roses: int = 0


@dataclass
class City:
    name: str
    cash: float
    multiplier: float  # what its first business pays a second against the last one of the city before
    growth: float      # of the price of a level
    level: int         # that its missions ask of every business
    rows: list


E, H, N = "Enforcer", "Hustler", "Negotiator"
CITIES = [
    City("Little Harbour", 120, 1, 1.12, 20, [
        Row("Dockside Cafe", "Cafe", "Hospitality", E, 1, 4, 5, 60, 50),
        Row("Mamma's Pasta", "Pasta", "Hospitality", H, 1, 6, 25, 400, 250),
        Row("Pier Pharmacy", "Pharmacy", "Retail", N, 2, 10, 150, 2000, 2500),
        Row("Harbour Garage", "Garage", "Utility", E, 2, 15, 1200, 15e3, rival=6, fighters=1, roses=30),
        Row("Sailors' Inn", "Inn", "Lodgings", H, 3, 20, 8e3, 100e3, 150e3),
        Row("The Record Cellar", "Vinyl_Store", "Retail", N, 3, 30, 60e3, 1e6, rival=14.5, fighters=2, roses=35),
        Row("Lighthouse Theatre", "Theatre", "Entertainment", E, 4, 45, 600e3, 8e6, 15e6),
        Row("The Anchor Club", "Nightclub", "Nightlife", H, 5, 60, 6e6, 100e6, rival=34, fighters=3, roses=45),
    ]),
    City("Saint Rocco", 700e6, 10, 1.15, 40, [
        Row("Caffe Aurora", "Cafe", "Hospitality", H, 2, 5, 5e6, 50e6, 500e6),
        Row("Nonna's Kitchen", "Pasta", "Hospitality", E, 3, 8, 30e6, 400e6, 8e9),
        Row("Garden Pharmacy", "Pharmacy", "Retail", N, 4, 12, 150e6, 3e9, rival=9, fighters=3, roses=50),
        Row("Piazza Motel", "Motel", "Lodgings", H, 5, 20, 1e9, 20e9, 2.5e12),
        Row("Scooter Garage", "Garage", "Utility", E, 5, 30, 5e9, 120e9, rival=25, fighters=3, roses=60),
        Row("Puppet Theatre", "Theatre", "Entertainment", N, 6, 45, 20e9, 800e9, 800e12),
        Row("Corner Pumps", "Gas_Station", "Utility", H, 7, 60, 80e9, 5e12, rival=55, fighters=4, roses=75),
        Row("Opera Records", "Vinyl_Store", "Retail", E, 8, 90, 400e9, 30e12, 150e15),
        Row("The Courthouse", "Inn", "Utility", N, 9, 120, 1.5e12, 150e12, 2.5e18),
        Row("The Blue Lantern", "Nightclub", "Nightlife", H, 10, 180, 6e12, 1e15, rival=105, fighters=4, roses=90),
    ]),
    City("Velvet Street", 30e15, 1000, 1.15, 60, [
        Row("Neon Diner", "Cafe", "Hospitality", N, 4, 6, 200e12, 3e15, 20e15),
        Row("All-Night Pharmacy", "Pharmacy", "Retail", H, 5, 10, 5e15, 80e15, 1.2e18),
        Row("Velvet Motel", "Motel", "Lodgings", E, 6, 15, 120e15, 2e18, rival=12, fighters=4, roses=100),
        Row("Star Pumps", "Gas_Station", "Utility", N, 7, 25, 2.5e18, 30e18, 2.5e21),
        Row("The Spinning Disc", "Vinyl_Store", "Retail", H, 8, 40, 40e18, 600e18, rival=40, fighters=4, roses=120),
        Row("Moonlight Inn", "Inn", "Lodgings", E, 9, 60, 500e18, 8e21, 4e24),
        Row("Ravioli Palace", "Pasta", "Hospitality", N, 10, 90, 6e21, 100e21, rival=80, fighters=4, roses=150),
        Row("Limousine Garage", "Garage", "Utility", H, 11, 120, 60e21, 1e24, 2.5e27),
        Row("Paradise Theatre", "Theatre", "Entertainment", E, 12, 180, 600e21, 10e24, rival=130, fighters=4, roses=200),
        Row("The Silk Room", "Gentlemans_Club", "Nightlife", N, 13, 240, 4e24, 80e24, 1.2e30),
        Row("Hotel Mirage", "Motel", "Lodgings", H, 15, 360, 25e24, 600e24, 20e30),
        Row("The Grand Casino", "Casino", "Nightlife", E, 17, 600, 200e24, 4e27, rival=210, fighters=4, roses=300),
    ]),
]

# Name of the text, loading screen, hour, rain, boss, and who is in the case for its completion
LOOKS = [("CityName_01", "CityBrooklyn", "Dusk", "N/A", "N/A", "CapoData_012"),
         ("CityName_02", "LittleItaly", "Afternoon", "N/A", "CapoData_Boss_002", "CapoData_020"),
         ("CityName_03", "CityVegas", "Night", "effects/rain", "CapoData_Boss_003", "CapoData_028")]
FACES = {"The Courthouse": "Courthouse", "Hotel Mirage": "Hotel"}  # that no other house has
CARDS_OF_A_PERSON = 20


def key(name):
    return "".join(letter for letter in name.replace("'", "").title() if letter.isalnum())


def cities():
    rows = []
    for number, (city, (text, loading, hour, rain, boss, person)) in enumerate(zip(CITIES, LOOKS), 1):
        rows.append((city.name, f"City_{number:02}", text, loading, "cities/" + city.name.lower().replace(" ", "_"), "N/A", "N/A", f"City_{key(city.name)}", f"Mission_City_{number:02}",
                     city.cash, city.multiplier, boss, rain, hour, f"[FixedBriefcase| {person}|{CARDS_OF_A_PERSON} |2]", "N/A", "N/A"))
    table("City_List", {"name": "text", "id": "text", "locid": "key of a text", "loadingscreenid": "member of ScreenType", "prefabid": "text",
                        "camerasettingsid": "text", "narrativeassetid": "text", "csvdataid": "table", "csvmissionid": "table",
                        "startingcash": "number", "cashmultiplier": "number", "bosscapo": "text", "raintype": "text",
                        "timeofday": "member of TimeOfDay", "cityreward_1": "text", "cityreward_2": "text", "cityreward_3": "text"}, rows)


COLUMNS = {"buildingnum": "text", "locid": "key of a text", "prefabid": "text", "buildingtypeicon": "text", "buildingcategoryicon": "text",
           "capotype": "member of Stats", "buildingtype": "member of BuildingType", "buildingcategory": "member of BuildingCategory",
           "automationlevel": "integer", "cashrate": "number", "rewardbase": "number", "rewardmilestonerate": "integer",
           "rewardmilestonemultiplier": "number", "costpurchase": "number", "costbase": "number", "costcoeffecient": "number",
           "costoffset": "number", "costmultiplier": "number", "costdropoffvalue": "number", "slotdata": "text", "shootoutid": "text",
           "shootoutcapoamt": "integer", "shootoutrosereward": "number"}


def businesses(city):
    rows = []
    for r in city.rows:
        fight = (f"Shootout_{key(r.name)}", r.fighters, r.roses) if r.rival else (None, None, None)
        rows.append((r.name, "Building_" + key(r.name), "houses/" + FACES.get(r.name, r.kind), "S_Icn_Building_" + r.kind, "S_Icn_Category_" + r.category, r.capos,
                     r.kind, r.category, r.automation, r.interval, float(r.pays), MILESTONE, 2, float(r.price), float(r.upgrade), city.growth, 0,
                     round(1 / city.growth, 6), 0, None, *fight))
    rows.append(("The Gunsmith", "Building_TheGunsmith", "houses/Gunsmith", "S_Icn_Building_Garage", "S_Icn_Category_Utility", "Enforcer",
                 "Garage", "Utility", *[0] * 11, None, None, None, None))
    table("City_" + key(city.name), COLUMNS, rows)


SOUNDS = {"Cafe": "cafe", "Pasta": "kitchen", "Pharmacy": "pharmacy", "Garage": "garage", "Inn": "inn", "Vinyl_Store": "records", "Theatre": "theatre",
          "Nightclub": "club", "Motel": "motel", "Gas_Station": "pumps", "Gentlemans_Club": "lounge", "Casino": "casino"}


def sounds():
    """Each business greets whoever chooses it, and is heard while he looks at it. The game finds both by its name."""
    items = {}
    for r in (r for city in CITIES for r in city.rows):
        name, clip = r.name.replace(" ", "").replace("'", ""), SOUNDS[r.kind]
        items[f"SEL_{name}"] = {"clips": [clip]}
        items[f"AMB_{name}"] = {"clips": [f"{clip}_loop"], "loop": True}
    lines = ",\n".join(f"        {json.dumps(name)}: {json.dumps(item)}" for name, item in items.items())
    write_file(CONTENT / "sounds/businesses.json", f'// Made by tools/city/tables.py\n{{\n    "Buildings": {{\n{lines}\n    }}\n}}\n')


if __name__ == "__main__":
    cities()
    for each in CITIES:
        businesses(each)
    sounds()
    done("tools/city/tables.py")
