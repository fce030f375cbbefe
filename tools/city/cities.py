#!/usr/bin/env python3
"""Makes everything of the pages of the cities (content/cities): tables, fights, missions, streets and sounds.

The build does it after a change to a page. Mistakes are told with their line; python3 tools/city/cities.py PAGE looks for
nothing else.
"""
import sys
from pathlib import Path

import page
import content
import fights
import missions
import streets
import tables

files = [Path(name) for name in sys.argv[1:]]
if files:
    content.keep = False
cities = [page.read(file) for file in files or content.files("cities", "*.city")]
for script in (tables, fights, missions, streets):
    script.make(cities if files else page.in_their_order(cities))
