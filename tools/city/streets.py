#!/usr/bin/env python3
"""Makes the cities of their pages: content/cities/NAME.city becomes content/templates/cities/NAME.json.

After a change to a page: python3 tools/city/streets.py. Mistakes are told with their line; with the name of a file it looks for
nothing else. Businesses find their saves by
their names, so they may move wherever they like.
"""
import csv
import json
import random
import shlex
import sys
from dataclasses import dataclass, field
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1] / "tables"))
from table import CONTENT, TABLES, done, remove_others, write_file

STREET = 70           # from the middle of a street to the next
BLOCK = 18            # the same in the units of the models,
SCALE = STREET / BLOCK  # which are so much smaller
SIDES = {"right": 180, "down": -90}  # where a front looks: along the map's rows, or down its columns
FAR = 400             # beyond what anybody sees


class Mistake(Exception):
    def __init__(self, line, text):
        super().__init__(text)
        self.line = line


@dataclass
class Business:
    line: int
    letter: str
    name: str
    sign: str
    floors: int
    side: str
    colors: list
    face: str = ""
    is_for_sale: bool = True
    politician: str = None
    place: tuple = None


@dataclass
class Page:
    """What a city's file says."""
    settings: dict = field(default_factory=dict)  # name: (line, words)
    rows: list = field(default_factory=list)      # of the map: (line, letters)
    businesses: dict = field(default_factory=dict)

    def words(self, name):
        if name not in self.settings:
            raise Mistake(1, f'"{name}" is missing')
        return self.settings[name][1]

    def word(self, name):
        return self.words(name)[0]

    def letter(self, x, z):
        return self.rows[x][1][z] if 0 <= x < len(self.rows) and 0 <= z < len(self.rows[0][1]) else None


SETTINGS = ("table", "hour", "traffic", "pavement", "kerb", "road", "line", "leaves", "lawn", "town", "water", "corner", "washing", "passes", "heard")


def read_page(text):
    page, in_map = Page(), False
    for number, line in enumerate(text.splitlines(), 1):
        if in_map and line.startswith(" "):
            page.rows.append((number, line.split()))
            if len(page.rows[-1][1]) != len(page.rows[0][1]):
                raise Mistake(number, f"{len(page.rows[-1][1])} blocks, but the first row of the map has {len(page.rows[0][1])}")
            continue
        in_map = line.split() == ["map"]
        if in_map or not line.strip() or line.startswith("# ") or line == "#":
            continue
        try:
            name, *words = shlex.split(line)
        except ValueError:
            raise Mistake(number, "a quotation mark is missing")
        if name == "business":
            read_business(page, number, words)
        elif name == "politician":
            read_politician(page, number, words)
        elif name not in SETTINGS:
            raise Mistake(number, f'nobody knows "{name}": there are {", ".join(SETTINGS)}, map, business and politician')
        elif not words:
            raise Mistake(number, f'"{name}" needs a value')
        else:
            page.settings[name] = number, words
    return page


def read_business(page, number, words):
    if len(words) != 8:
        raise Mistake(number, "a business has a letter, a name, a sign, floors, a side and three colours")
    letter, name, sign, floors, side, *colors = words
    if not (len(letter) == 1 and letter.isupper()) or letter in page.businesses:
        raise Mistake(number, f'"{letter}" is no free capital letter')
    if floors not in ("0", "1", "2"):
        raise Mistake(number, "a house has 0, 1 or 2 floors above the shop: higher ones hide others")
    if side not in SIDES:
        raise Mistake(number, f'a door is at the side {" or ".join(SIDES)}, where the player sees it')
    page.businesses[letter] = Business(number, letter, name, sign, int(floors), side, colors)


def read_politician(page, number, words):
    if len(words) != 2:
        raise Mistake(number, "a politician has the letter of his business and a name")
    letter, name = words
    if letter not in page.businesses:
        raise Mistake(number, f'no business above has the letter "{letter}"')
    if not (CONTENT / f"templates/politicians/{name}.json").exists():
        raise Mistake(number, f'there is no politician "{name}" in content/templates/politicians')
    page.businesses[letter].politician = name


def place_businesses(page):
    """Finds each on the map and its face in the table, whose order is the one in which they are bought."""
    for x, (number, letters) in enumerate(page.rows):
        for z, letter in enumerate(letters):
            if letter.isupper():
                business = page.businesses.get(letter)
                if not business:
                    raise Mistake(number, f'no business has the letter "{letter}"')
                if business.place:
                    raise Mistake(number, f"{business.name} stands here a second time")
                business.place = x, z
            elif letter not in BLOCKS:
                raise Mistake(number, f'nobody knows the block "{letter}": there are {" ".join(BLOCKS)}')
    line, (table, *_) = page.settings.get("table", (1, [""]))
    file = TABLES / f"{table}.csv"
    if not file.exists():
        raise Mistake(line, f"there is no table {table}")
    rows = list(csv.reader(file.open()))[2:]
    columns = rows[0]
    table_rows = [dict(zip(columns, row)) for row in rows[1:]]
    by_name = {business.name: business for business in page.businesses.values()}
    for business in page.businesses.values():
        if not business.place:
            raise Mistake(business.line, f"{business.name} is not on the map")
        if business.name not in [row["buildingnum"] for row in table_rows]:
            raise Mistake(business.line, f"{table} has no {business.name}")
    ordered = []
    for row in table_rows:
        if row["buildingnum"] not in by_name:
            raise Mistake(line, f"{row['buildingnum']} is in the table, but not on this page")
        ordered.append(by_name[row["buildingnum"]])
        ordered[-1].face = row["prefabid"]
        ordered[-1].is_for_sale = float(row["cashrate"]) > 0
    return ordered


# --- What stands on a block ---------------------------------------------------------------------------------------------


def plane(low_x, high_x, low_z, high_z, y, color):
    return {"kind": "Plane", "at": [(low_x + high_x) / 2, y, (low_z + high_z) / 2], "size": [high_x - low_x, 1, high_z - low_z], "color": color}


def use(name, x, z, y=.17, turn=0, **more):
    return {"use": name, "position": [round(v, 2) for v in (x, y, z)]} | ({"rotation": [0, turn, 0]} if turn else {}) | more


RIVALS = "#9C3C4E"  # their crimson
COATS = ["#B98A55", "#8E3A52", "navy", "sage", "#6A4A7A", "#3A3A4A", "#C8685A", "teal"]
HATS = ["#4A3A3A", "plum", "ink", "#7A5A3A"]
UMBRELLAS = ["#C8485A", "#3A4A7A", "#E0B050", "#2A2A3A", "#4AA0A0", "#7A4A8A"]
PASSES = ("gulls", "pigeons", "searchlights", "umbrellas")


CROWDS = {"houses/Gas_Station": (-4.7, 4.4), "houses/Gentlemans_Club": (-2, 0)}  # who stands before a house, along its front

# How high above a roof the player's widget floats, so that it covers neither what the house is known by nor the one behind.
SYMBOLS = {"houses/Pharmacy": 3.5, "houses/Vinyl_Store": 4, "houses/Motel": 3.4, "houses/Nightclub": 3.8, "houses/Casino": 7.4, "houses/Gentlemans_Club": 4, "houses/Hotel": 5}


class City:
    def __init__(self, page, ordered):
        self.page, self.ordered = page, ordered
        self.random = random.Random(page.word("table"))
        self.first = [min(b.place[i] for b in ordered) for i in (0, 1)]
        self.last = [max(b.place[i] for b in ordered) for i in (0, 1)]
        self.things = []  # all that stands in its streets
        self.background = []  # the town around them

    def color(self, name):
        return self.page.word(name)

    def middle(self, x, z):
        """Of a block, in the units of the models."""
        return (x - self.first[0]) * BLOCK, (z - self.first[1]) * BLOCK

    def passes(self, name):
        return name in self.page.settings.get("passes", (0, []))[1]

    def clothes(self):
        return {"coat": self.random.choice(COATS), "hat": self.random.choice(HATS)}

    def umbrella(self, below):
        """For somebody who has one: each second who stands about, and all who walk."""
        return {"children": {below: use("people/umbrella", 0, 0, 0, color=self.random.choice(UMBRELLAS))}} if self.passes("umbrellas") else {}

    def person(self, x, z, y=.17):
        umbrella = self.umbrella("Body/Umbrella") if self.random.random() < .5 else {}
        return use("people/passerby", x, z, y, self.random.randrange(360), **self.clothes(), **umbrella)

    def walker(self, points, y=.17, **walk):
        way = {"points": [[round(x, 2), y, round(z, 2)] for x, z in points], "speed": round(self.random.uniform(.8, 1.1), 2)} | walk
        return {"use": "people/townsman", "Animator": {"controller": "townsman"}, "PathWalk": way} | self.clothes() | self.umbrella("Umbrella")

    def people(self, x, z, count):
        for _ in range(count):
            along = self.random.uniform(-5, 5)
            self.things.append(self.person(*((x + along, z + 5.3) if self.random.random() < .5 else (x + 5.3, z + along))))

    def lay_streets(self):
        colors = {name: self.color(name) for name in ("pavement", "kerb", "road", "line")}
        for x, (_, letters) in enumerate(self.page.rows):
            for z, letter in enumerate(letters):
                place = self.middle(x, z)
                if letter not in WATER:
                    self.things.append(use("city/block", *place, 0, **colors))
                    self.build_quay(x, z)
                around = {self.page.letter(x + dx, z + dz) for dx in (0, 1) for dz in (0, 1)}
                if self.first[0] - 1 <= x <= self.last[0] and self.first[1] - 1 <= z <= self.last[1] and not around & set(WATER):
                    self.things.append(use("city/stripes", place[0] + BLOCK / 2, place[1] + BLOCK / 2, 0, color=self.color("kerb")))
                if letter in BLOCKS:
                    BLOCKS[letter](self, *place)
        self.hang_washing()
        self.dress_water()
        self.let_pass()

    def build_quay(self, x, z):
        """Wherever land ends, behind a whole street."""
        for (dx, dz), turn in {(0, 1): 180, (1, 0): -90, (0, -1): 0, (-1, 0): 90}.items():
            if self.page.letter(x + dx, z + dz) in WATER:
                self.things.append(use("city/quay", *self.middle(x, z), 0, turn, road=self.color("road")))

    def hang_washing(self):
        """Across the street between two houses, which the page names by their letters."""
        number, pairs = self.page.settings.get("washing", (0, []))
        for pair in pairs:
            places = [self.page.businesses[letter].place for letter in pair if letter in self.page.businesses]
            if len(places) != 2 or sum(abs(a - b) for a, b in zip(*places)) != 1:
                raise Mistake(number, f'"{pair}" are no two houses at the same street')
            (ax, az), (bx, bz) = (self.middle(*place) for place in places)
            self.things.append(use("street/washing", (ax + bx) / 2, (az + bz) / 2, 6, 0 if ax != bx else 90))

    def dress_water(self):
        """Glints and mist on all water of the map and a block around it, along its longer side."""
        water = [self.middle(x, z) for x, (_, letters) in enumerate(self.page.rows) for z, letter in enumerate(letters) if letter in WATER]
        if not water:
            return
        (low_x, high_x), (low_z, high_z) = ((min(line) - BLOCK, max(line) + BLOCK) for line in zip(*water))
        width, depth = high_x - low_x, high_z - low_z
        for effect, y, room in (("glints", -.98, 90), ("mist", -.7, 3000)):  # room: for one more a second
            self.things.append(use(f"effects/{effect}", (low_x + high_x) / 2, (low_z + high_z) / 2, y, 90 if width > depth else 0,
                                   area=[min(width, depth), 0, max(width, depth)], rate=round(width * depth / room, 1)))

    def let_pass(self):
        """Who is in the streets whatever happens there."""
        number, names = self.page.settings.get("passes", (0, []))
        for name in names:
            if name not in PASSES:
                raise Mistake(number, f'nobody knows "{name}": there are {", ".join(PASSES)}')
        for x, (_, letters) in enumerate(self.page.rows):
            for z, letter in enumerate(letters):
                place = self.middle(x, z)
                if letter == "b" and self.passes("gulls"):
                    is_water = {(dx, dz): (self.page.letter(x + dx, z + dz) or "~") in WATER for dx in (-1, 0, 1) for dz in (-1, 0, 1)}
                    self.gulls(place[0] + 6 * (is_water[1, 0] - is_water[-1, 0]), place[1] + 6 * (is_water[0, 1] - is_water[0, -1]))
                if letter in "fgm" and self.passes("pigeons"):
                    self.pigeons(x, z)
                if letter == "s" and self.passes("searchlights"):
                    self.things.append(use("street/searchlight", place[0] - 4.6, place[1] + 4.4, turn=self.random.randrange(360), speed=round(self.random.uniform(.7, 1.2), 2)))
                is_near = any((self.page.letter(x + dx, z + dz) or "-").isupper() for dx in (-1, 0, 1) for dz in (-1, 0, 1))
                if letter in "ts" and is_near and self.random.random() < .5:  # round the block
                    self.things.append(self.walker([(place[0] + dx, place[1] + dz) for dx, dz in ((-5.2, -5.2), (5.2, -5.2), (5.2, 5.2), (-5.2, 5.2))], corner=.5, start=self.random.randrange(40)))

    def pigeons(self, x, z):
        """In a street beside the block, if one has cars."""
        for dx, dz in ((1, 0), (0, 1), (-1, 0), (0, -1)):
            street = x + dx / 2, z + dz / 2
            if all(first - abs(d) / 2 <= at <= last + abs(d) / 2 for first, at, d, last in zip(self.first, street, (dx, dz), self.last)):
                px, pz = self.middle(x, z)
                self.things.append(use("street/pigeons", px + 9 * dx, pz + 9 * dz, .02, self.random.randrange(360)))
                return

    def gulls(self, x, z):
        """Round and round, each on its own way, and seldom over land."""
        for i in range(4):
            wide, high, way = self.random.uniform(7, 13), self.random.uniform(9, 13), []
            for dx, dz, dy in ((-1, -.4, 0), (-.4, -1, .8), (.4, -1, 1.6), (1, -.4, 1), (1, .4, 0), (.4, 1, -.8), (-.4, 1, -1), (-1, .4, -.6)):
                way.append([round(v, 1) for v in (x + wide * dx, high + dy, z + wide * dz)])
            walk = {"points": way, "speed": round(self.random.uniform(4, 5.5), 1), "corner": 3, "turnSpeed": 120, "start": 12 * i}
            self.things.append({"use": "street/gull", "Animator": {"speed": round(self.random.uniform(.85, 1.2), 2)}, "PathWalk": walk})

    def ground(self):
        """Beyond the map the streets' colour goes on, below the blocks; water goes on below all."""
        parts, height, width = [], len(self.page.rows), len(self.page.rows[0][1])
        for x, (_, letters) in enumerate(self.page.rows):
            land = [z for z, letter in enumerate(letters) if letter not in WATER]
            (low_x, low_z), (high_x, high_z) = self.middle(x, land[0]), self.middle(x, land[-1])
            low_x, high_x = low_x - (FAR if x == 0 else 9), high_x + (FAR if x == height - 1 else 9)
            low_z, high_z = low_z - (FAR if land[0] == 0 else 9), high_z + (FAR if land[-1] == width - 1 else 9)
            parts.append(plane(low_x, high_x, low_z, high_z, -.05, self.color("road")))
        if any(letter in WATER for _, letters in self.page.rows for letter in letters):
            parts.append(plane(-FAR, FAR, -FAR, FAR, -1, self.color("water")))
        return {"Model": {"castsShadow": False, "parts": parts}}

    # Blocks

    def town(self, x, z):
        self.background.append(use(f"houses/Town_{self.random.randint(1, 4)}", x, z, turn=180, floors=self.random.randint(0, 2), card=self.color("town"), seed=len(self.background)))

    def nothing(self, x, z):
        pass

    def park(self, x, z):
        self.things.append(use("street/lawn", x, z, grass=self.color("lawn")))
        for dx, dz in ((-3.4, -3.2), (3.2, -3.6), (-3.6, 3), (2.2, 3.6), (4.2, 1.9), (-1.8, 4.4)):
            self.things.append(use("street/tree", x + dx, z + dz, .2, leaves=self.random.choice(self.page.words("leaves"))))
        self.things += [use("street/bench", x + 1.6, z + 1.4, .27, 180), use("street/bench", x - 1.6, z - 1.4, .27), use("street/lamp", x, z, .2)]
        self.people(x, z, 2)

    def garden(self, x, z):
        self.things.append(use("street/lawn", x, z, grass=self.color("lawn"), path=self.color("lawn")))
        self.things += [use("street/cypress", x + dx, z + dz, .2) for dx, dz in ((-4, -4), (4, -4), (-4, 4))]
        for dx, dz in ((-1, -3), (2.6, -.6), (-3.4, 1), (.4, 1.8), (3.6, 3.8)):
            self.things.append(use("street/tree", x + dx, z + dz, .2, leaves=self.random.choice(self.page.words("leaves"))))
        self.things.append(use("street/bench", x + .6, z + 4.4, .27, 180))
        self.people(x, z, 2)

    def fountain(self, x, z):
        self.things += [use("street/fountain", x, z - .6)] + [use("street/cypress", x + dx, z + dz) for dx, dz in ((-4.8, -4.8), (4.8, -4.8), (-4.8, 4.8))]
        self.things += [use("street/stall", x + 4.6, z + .4, turn=-90, awning="rose"), use("street/stall", x + 4.6, z + 4, turn=-90, awning="leaf"), use("street/stall", x, z + 4.8, turn=180, awning="accent")]
        self.people(x, z, 5)

    def parked_cars(self, x, z):
        self.things.append(use("street/parking", x, z - 1.6))
        for k, body in enumerate(("#15161E", "#8E2A6C", "#C9A052", "#1F4A5E", "#E8E0F0")):
            if self.random.random() < .8:
                self.things.append(use("street/car", x - 3.4 + 1.7 * k, z - 1.6, turn=180, body=body, roof="#2A2030", children={"Headlights": {"active": False}}))
        self.things += [use("street/lamp", x - 3, z + 4), use("street/lamp", x + 5, z - 5), use("street/palm", x + 5, z + 5)]
        self.people(x, z, 1)

    def market(self, x, z):
        for k, color in enumerate(("navy", "rose", "leaf")):
            self.things.append(use("street/stall", x + 3.4 * (k - 1), z + 3.4, turn=180, awning=color))
        self.things.append(use("street/stall", x + 3.6, z - 2, turn=-90, awning="accent"))
        self.things.append(use("street/crates", x - 3, z - 2, turn=self.random.choice((0, 90, 180))))
        self.things.append(use("street/lamp", x + 5.2, z + 5.2))
        self.people(x, z, 5)

    def yard(self, x, z):
        self.things.append(use("street/crane", x + 1, z + 3.4, turn=-90))
        self.things.append(use("street/crates", x - 3, z + 2, turn=self.random.choice((0, 90, 180))))
        self.things.append(use("street/crates", x + 3.6, z - 2.4, turn=self.random.choice((0, 90, 180))))
        self.people(x, z, 2)

    def newsstand(self, x, z):
        """On a small square."""
        self.things += [use("street/newsstand", x + 2, z + 3, turn=-90), use("street/lamp", x + 5.2, z + 5.2), use("street/bench", x - 2, z + 4, turn=180), use("street/bench", x + 4, z - 2, turn=-90)]
        self.things += [use(f"street/{self.page.word('corner')}", x + dx, z + dz) for dx, dz in ((-4.6, 4.6), (-4.6, -.2), (-4.6, -4.6), (0, -4.6), (4.6, -4.6))]
        self.things.append(use("street/poster_column", x - .6, z - .6))
        self.people(x, z, 3)

    def boat(self, x, z):
        way = [[x - 16, -1, z + 1], [x + 20, -1, z + 1], [x + 20, -1, z + 13], [x - 16, -1, z + 13]]
        self.things.append(use("street/tug", x, z, -1, PathWalk={"points": way, "speed": .7, "corner": 5, "turnSpeed": 20, "start": 10}))

    # The template

    def business(self, b):
        x, z = b.place[0] - self.first[0], b.place[1] - self.first[1]
        wall, trim, accent = b.colors
        near = -1 if b.side == "right" else 1  # where the player sees the other side of the house
        crowd = {f"Person{i}": self.person(at + self.random.uniform(-.3, .3), -5.1 - self.random.random() * .3, 0) for i, at in enumerate(CROWDS.get(b.face, (-3, -.8)))}
        crowd["Walker"] = self.walker([(2.4, -5.8), (5.65 * near, -5.8), (5.65 * near, 3.6), (5.65 * near, -5.8)], 0, rest=3)
        crowd["Lamp"] = use("street/lamp", -5.2, -5.2, 0)
        crowd["Corner"] = use(f"street/{self.page.word('corner')}", 5.1, -5.1 if b.side == "right" else 5.1, 0)  # at the player's right
        alive = use(b.face, 0, 0, 0, wall=wall, trim=trim, accent=accent, floors=b.floors, seed=self.random.randrange(100), sign=b.sign, children={"Top": {"position": [0, 2.5 * b.floors, 0]}})
        if b.face == "houses/Motel":
            crowd["Car"] = use("street/car", 5.1 * near, 2.2, 0, body=accent, roof="#2A2030", children={"Headlights": {"active": False}})
        if self.page.word("hour") == "Night":  # neon
            alive["children"]["Light"] = {"Lamp": {"color": accent, "radius": 7.5, "strength": 1}}
        house = {"position": [STREET * x + STREET / 2, 0, STREET * z + STREET / 2], "row": f"{self.page.word('table')}/{b.name}", "side": [0, SIDES[b.side], 0]}
        height = round((4.4 + 2.5 * b.floors) * SCALE, 1)
        house["BoxCollider"] = {"center": [0, height / 2, 0], "size": [32, height, 32]}
        parts = {"Roof": {"position": [0, round(height + SCALE * SYMBOLS.get(b.face, 2.8), 1), 0]}}
        if b.politician:
            parts["Politician"] = {"use": f"politicians/{b.politician}"}
        if not b.is_for_sale:
            return {"use": "city/gunsmith"} | house | {"children": parts | {"Stand/Face": alive, "Stand/Crowd": {"children": crowd}}}
        for owner, color in (("Card", "card"), ("Rival", RIVALS)):
            parts[f"Stand/Blank/{owner}/Face"] = use(b.face + "_card", 0, 0, 0, floors=b.floors, card=color)
        return {"use": "city/business"} | house | {"children": parts | {"Stand/House/Face": alive, "Stand/House/Crowd": {"children": crowd}}}

    def roads(self):
        """A tile for each crossing, and one for each street that leads out of the city."""
        tiles, (width, length) = {}, self.size()
        for x in range(-1, width + 1):
            for z in range(-1, length + 1):
                is_edge = x in (-1, width), z in (-1, length)
                if all(is_edge) or any(is_edge) and not self.is_street(x, z):
                    continue
                kind = "edge_x" if is_edge[0] else "edge_z" if is_edge[1] else "crossing"
                tiles[f"Tile {x} {z}"] = {"use": f"roads/{kind}", "position": [STREET * x, 0, STREET * z]}
        return {"RoadGrid": {"maxTrafficCars": int(self.page.word("traffic"))}, "children": tiles}

    def is_street(self, x, z):
        """Whether there is land at a crossing's place."""
        around = [self.page.letter(self.first[0] + x + dx, self.first[1] + z + dz) for dx in (-1, 0) for dz in (-1, 0)]
        return any(letter not in WATER for letter in around)

    def size(self):
        """In crossings."""
        return [last - first + 2 for first, last in zip(self.first, self.last)]

    def ambience(self):
        """What is heard in this city alone, besides what all have."""
        number, (name, *_) = self.page.settings.get("heard", (0, [""]))
        if not name:
            return {}
        if f'"AMB_City_{name}"' not in (CONTENT / "sounds/city.json").read_text():
            raise Mistake(number, f"content/sounds/city.json has no AMB_City_{name}")
        return {"SoundSource": {"item": f"AMB_City_{name}", "playOnStart": True, "fade": 3}}

    def template(self):
        self.lay_streets()
        houses = {b.name: self.business(b) for b in self.ordered}
        streets = {"position": [STREET / 2, 0, STREET / 2], "scale": round(SCALE, 4), "children": {"Ground": self.ground()} | {f"{thing['use'].split('/')[-1]}{i}": thing for i, thing in enumerate(self.things)}}
        town = {name: streets[name] for name in ("position", "scale")} | {"GroupedBackgroundBuildings": {}, "children": {f"House{i}": house for i, house in enumerate(self.background)}}
        width, length = self.size()
        return {"position": [-STREET / 2 * (width - 1), 0, -STREET / 2 * (length - 1)]} | self.ambience() | {
            "CityOverviewScene": {"cityWidth": width, "cityLength": length, "introCameraAnimatorController": "camera_flight", "buildings": list(houses)},
            "children": houses | {"Streets": streets, "Town": town, "Roads": self.roads()}}


WATER = ("~", "b")
BLOCKS = {"t": City.town, "p": City.park, "g": City.garden, "f": City.fountain, "s": City.parked_cars, "m": City.market, "y": City.yard, "k": City.newsstand, "-": City.nothing, "~": City.nothing, "b": City.boat}


def layout(value, depth=0):
    """A line for each thing."""
    pad = "    " * depth
    if isinstance(value, dict) and (depth < 2 or "children" in value or "parts" in value) and len(json.dumps(value)) > 160:
        return "{\n" + ",\n".join(f'{pad}    {json.dumps(key, ensure_ascii=False)}: {layout(item, depth + 1)}' for key, item in value.items()) + f"\n{pad}}}"
    if isinstance(value, list) and value and isinstance(value[0], dict):
        return "[\n" + ",\n".join(f"{pad}    {json.dumps(item)}" for item in value) + f"\n{pad}]"
    return json.dumps(value, ensure_ascii=False)


def make(file):
    try:
        page = read_page(file.read_text())
        return City(page, place_businesses(page)).template()
    except Mistake as mistake:
        sys.exit(f"{file}:{mistake.line}: {mistake}")


def main():
    others = [Path(name) for name in sys.argv[1:] if not name.startswith("-")]
    for file in others:  # only looks for mistakes
        make(file)
    if others:
        return
    names = []
    for file in sorted((CONTENT / "cities").glob("*.city")):
        names.append(f"{file.stem}.json")
        write_file(CONTENT / "templates/cities" / names[-1], f"// Made by tools/city/streets.py of content/cities/{file.name}\n{layout(make(file))}\n")
    remove_others("templates/cities", "*.json", names)
    done("tools/city/streets.py")


if __name__ == "__main__":
    main()
