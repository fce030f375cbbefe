#!/usr/bin/env python3
"""Makes everything of the pages of the cities (content/cities): tables, fights, missions, streets and sounds.

After a change to a page: python3 tools/city/cities.py. Mistakes are told with their line; with the name of a file it looks
for nothing else.
"""
import sys
from pathlib import Path

import fights
import missions
import page
import streets
import table
import tables


def make(pages):
    for script in (tables, fights, missions, streets):
        script.make(pages)


def forget_others(pages):
    """Tables of cities that are no more."""
    for pattern, names in (("City_*", ["City_List", "City_Places", "City_Plan", *(city.table for city in pages)]),
                           ("Mission_City_*", [f"Mission_City_{city.number:02}" for city in pages]), ("Shootout_City*", [f"Shootout_City{city.number:02}" for city in pages])):
        table.remove_others("tables", f"{pattern}.csv", [f"{name}.csv" for name in names])


files = [Path(name) for name in sys.argv[1:] if not name.startswith("-")]
if files:
    table.CHECK = True
    make([page.read(file) for file in files])
else:
    cities = page.in_their_order([page.read(file) for file in sorted((table.CONTENT / "cities").glob("*.city"))])
    make(cities)
    forget_others(cities)
    table.done("tools/city/cities.py")
