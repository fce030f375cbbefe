"""Builds the streets of the cities: content/templates/cities/NAME.json, and what the map shows of them: places/NAME.json"""
import json
import math
import random

from content import read_file, write_file
from houses import HOUSES
from page import SIDES, Mistake, number

STREET = 70           # from the middle of a street to the next
BLOCK = 18            # the same in the units of the models,
SCALE = STREET / BLOCK  # which are so much smaller
FAR = 400             # beyond what anybody sees


# --- What stands on a block ---------------------------------------------------------------------------------------------


def plane(low_x, high_x, low_z, high_z, y, color):
    return {"kind": "Plane", "at": [(low_x + high_x) / 2, y, (low_z + high_z) / 2],
            "size": [high_x - low_x, 1, high_z - low_z], "color": color}


def use(name, x, z, y=.17, turn=0, **more):
    return ({"use": name, "position": [round(v, 2) for v in (x, y, z)]} | ({"rotation": [0, turn, 0]} if turn else {})
            | more)


RIVALS = "#9C3C4E"  # their crimson
COATS = ["#B98A55", "#8E3A52", "navy", "sage", "#6A4A7A", "#3A3A4A", "#C8685A", "teal"]
HATS = ["#4A3A3A", "plum", "ink", "#7A5A3A"]
UMBRELLAS = ["#C8485A", "#3A4A7A", "#E0B050", "#2A2A3A", "#4AA0A0", "#7A4A8A"]
CAMERA_POINTS = {"Mamma's Pasta": "City_Level_1_SecondBuilding",  # for lessons
                 "Garden Pharmacy": "City_Level_2_FirstShootout"}
PASSES = ("gulls", "pigeons", "searchlights", "umbrellas")


def alive_house(b, x, z, y=.17, turn=0, seed=0, **more):
    """In the colours of its business."""
    wall, trim, accent = b.colors
    return use(f"houses/{b.house}", x, z, y, turn, wall=wall, trim=trim, accent=accent, floors=b.floors, seed=seed,
               sign=b.sign, children={"Top": {"position": [0, 2.5 * b.floors, 0]}}, **more)


def card_house(b, x, z, y=.17, turn=0, **more):
    return use(f"houses/{b.house}_card", x, z, y, turn, floors=b.floors, **more)


def square(half):
    return -half, -half, half, half


# Who stands about keeps away from these: low x and z, high x and z, before they are turned.
ROOM_OF = {"street/tree": square(1), "street/cypress": square(.85), "street/fir": square(1.1), "street/palm": square(.25),
           "street/lamp": square(.25), "street/hydrant": square(.25), "street/brazier": square(.45),
           "street/poster_column": square(.75), "street/parasol": square(1.45), "street/fountain": square(2.6),
           "street/crane": square(1.5), "street/heap": square(4.6), "people/passerby": square(.4),
           "street/bench": (-.95, -.3, .95, .4), "street/stall": (-1.5, -1.5, 1.5, .7), "street/crates": (-.8, -.8, 2.4, 2.6),
           "street/newsstand": (-1.6, -1.5, 1.6, 1.1), "street/viaduct": (-1.7, -9, 1.7, 9)}


class City:
    def __init__(self, page):
        self.page = page
        self.random = random.Random(page.table)
        places = [b.place for b in page.businesses.values()]
        self.first, self.last = ([edge(place[i] for place in places) for i in (0, 1)] for edge in (min, max))
        self.things = []  # all that stands in its streets
        self.background = []  # the town around them

    def color(self, name):
        return self.page.word(name)

    def middle(self, x, z):
        """Of a block, in the units of the models."""
        return (x - self.first[0]) * BLOCK, (z - self.first[1]) * BLOCK

    def passes(self, name):
        return self.page.has("passes") and name in self.page.words("passes")

    def clothes(self):
        return {"coat": self.random.choice(COATS), "hat": self.random.choice(HATS)}

    def umbrella(self, below):
        """For somebody who has one: each second who stands about, and all who walk."""
        return ({"children": {below: use("people/umbrella", 0, 0, 0, color=self.random.choice(UMBRELLAS))}}
                if self.passes("umbrellas")
                else {})

    def person(self, x, z, y=.17):
        umbrella = self.umbrella("Body/Umbrella") if self.random.random() < .5 else {}
        return use("people/passerby", x, z, y, self.random.randrange(360), **self.clothes(), **umbrella)

    def walker(self, points, y=.17, **walk):
        way = {"points": [[round(x, 2), y, round(z, 2)] for x, z in points],
               "speed": round(self.random.uniform(.8, 1.1), 2)} | walk
        return ({"use": "people/townsman", "Animator": {"controller": "townsman"}, "PathWalk": way} | self.clothes()
                | self.umbrella("Umbrella"))

    def people(self, x, z, count):
        """At the edges that are near to the player, or where else there is room."""
        for _ in range(count):
            for attempt in range(200):
                along, across = self.random.uniform(-5, 5), 5.3 if attempt < 50 else self.random.uniform(-5, 5)
                place = (x + along, z + across) if self.random.random() < .5 else (x + across, z + along)
                if self.is_free(*place):
                    self.things.append(self.person(*place))
                    break

    def is_free(self, x, z, breadth=.4):
        """Whether somebody can stand there."""
        for thing in self.things:
            if thing["use"] in ROOM_OF:
                dx, dz = x - thing["position"][0], z - thing["position"][2]
                turn = math.radians(thing.get("rotation", (0, 0, 0))[1])
                along, ahead = dx * math.cos(turn) - dz * math.sin(turn), dx * math.sin(turn) + dz * math.cos(turn)
                low_x, low_z, high_x, high_z = ROOM_OF[thing["use"]]
                if low_x - breadth < along < high_x + breadth and low_z - breadth < ahead < high_z + breadth:
                    return False
        return True

    def lay_streets(self):
        colors = {name: self.color(name) for name in ("pavement", "kerb", "road", "line")}
        for x, (number, letters) in enumerate(self.page.rows):
            for z, letter in enumerate(letters):
                place = self.middle(x, z)
                if letter not in WATER:
                    sand = dict.fromkeys(("pavement", "kerb"), self.color("beach")) if letter == "d" else {}
                    self.things.append(use("city/block", *place, 0, **colors | sand))
                    self.build_coast(x, z)
                around = {self.page.letter(x + dx, z + dz) for dx in (0, 1) for dz in (0, 1)}
                if self.first[0] - 1 <= x <= self.last[0] and self.first[1] - 1 <= z <= self.last[1] and not around & set(WATER):
                    self.things.append(use("city/stripes", place[0] + BLOCK / 2, place[1] + BLOCK / 2, 0,
                                           color=self.color("kerb")))
                if letter in BLOCKS:
                    BLOCKS[letter](self, *place)
                elif letter not in self.page.businesses:
                    raise Mistake(number, f'nobody knows the block "{letter}": there are {" ".join(BLOCKS)}')
        self.hang_washing()
        self.dress_water()
        self.let_pass()

    def build_coast(self, x, z):
        """Wherever land ends: sand in a city with a beach, and elsewhere a quay.

        Before it lies a whole street, unless nobody drives there.
        """
        for (dx, dz), turn in {(0, 1): 180, (1, 0): -90, (0, -1): 0, (-1, 0): 90}.items():
            if self.page.letter(x + dx, z + dz) not in WATER:
                continue
            if self.page.has("beach"):
                ground, y = ("beach", .14) if self.page.letter(x, z) == "d" else ("road", 0)
                self.things.append(use("city/shore", *self.middle(x, z), y, turn, ground=self.color(ground),
                                       sand=self.color("beach")))
            else:
                self.things.append(use("city/quay", *self.middle(x, z), 0, turn, road=self.color("road")))

    def hang_washing(self):
        """Across the street between two houses, which the page names by their letters."""
        for pair in self.page.words("washing") if self.page.has("washing") else []:
            places = [self.page.businesses[letter].place for letter in pair if letter in self.page.businesses]
            if len(places) != 2 or sum(abs(a - b) for a, b in zip(*places)) != 1:
                raise Mistake(self.page.line("washing"), f'"{pair}" are no two houses at the same street')
            if not all(self.page.businesses[letter].floors for letter in pair):
                raise Mistake(self.page.line("washing"), f'one of "{pair}" is too low: it has no floor above the shop')
            (ax, az), (bx, bz) = (self.middle(*place) for place in places)
            self.things.append(use("street/washing", (ax + bx) / 2, (az + bz) / 2, 6, 0 if ax != bx else 90))

    def dress_water(self):
        """Glints and mist on all water of the map and a block around it, along its longer side."""
        water = [self.middle(x, z) for x, (_, letters) in enumerate(self.page.rows)
                 for z, letter in enumerate(letters) if letter in WATER]
        if not water:
            return
        (low_x, high_x), (low_z, high_z) = ((min(line) - BLOCK, max(line) + BLOCK) for line in zip(*water))
        width, depth = high_x - low_x, high_z - low_z
        for effect, y, room in (("glints", -.98, 90), ("mist", -.7, 3000)):  # room: for one more a second
            self.things.append(use(f"effects/{effect}", (low_x + high_x) / 2, (low_z + high_z) / 2, y,
                                   90 if width > depth else 0, area=[min(width, depth), 0, max(width, depth)],
                                   rate=round(width * depth / room, 1)))

    def let_pass(self):
        """Who is in the streets whatever happens there."""
        for name in self.page.words("passes") if self.page.has("passes") else []:
            if name not in PASSES:
                raise Mistake(self.page.line("passes"), f'nobody knows "{name}": there are {", ".join(PASSES)}')
        for x, (_, letters) in enumerate(self.page.rows):
            for z, letter in enumerate(letters):
                place = self.middle(x, z)
                if letter == "b" and self.passes("gulls"):
                    is_water = {(dx, dz): (self.page.letter(x + dx, z + dz) or "~") in WATER for dx in (-1, 0, 1)
                                for dz in (-1, 0, 1)}
                    self.gulls(place[0] + 6 * (is_water[1, 0] - is_water[-1, 0]),
                               place[1] + 6 * (is_water[0, 1] - is_water[0, -1]))
                if letter in "fgm" and self.passes("pigeons"):
                    self.pigeons(x, z)
                if letter == "s" and self.passes("searchlights"):
                    self.things.append(use("street/searchlight", place[0] - 4.3, place[1] + 4.1,
                                           turn=self.random.randrange(360),
                                           speed=round(self.random.uniform(.7, 1.2), 2)))
                is_near = any((self.page.letter(x + dx, z + dz) or "-").isupper() for dx in (-1, 0, 1)
                              for dz in (-1, 0, 1))
                if letter in "ts" and is_near and self.random.random() < .5:  # round the block
                    far = 5.65 if letter == "s" else 5.2
                    self.things.append(self.walker([(place[0] + dx * far, place[1] + dz * far)
                                                    for dx, dz in ((-1, -1), (1, -1), (1, 1), (-1, 1))],
                                                   corner=.5, start=self.random.randrange(40)))

    def pigeons(self, x, z):
        """In a street beside the block, if one has cars."""
        for dx, dz in ((1, 0), (0, 1), (-1, 0), (0, -1)):
            street = x + dx / 2, z + dz / 2
            if all(first - abs(d) / 2 <= at <= last + abs(d) / 2
                   for first, at, d, last in zip(self.first, street, (dx, dz), self.last)):
                px, pz = self.middle(x, z)
                self.things.append(use("street/pigeons", px + 9 * dx, pz + 9 * dz, .02, self.random.randrange(360)))
                return

    def gulls(self, x, z):
        """Round and round, each on its own way, and seldom over land."""
        for i in range(4):
            wide, high, way = self.random.uniform(7, 13), self.random.uniform(9, 13), []
            for dx, dz, dy in ((-1, -.4, 0), (-.4, -1, .8), (.4, -1, 1.6), (1, -.4, 1), (1, .4, 0), (.4, 1, -.8),
                               (-.4, 1, -1), (-1, .4, -.6)):
                way.append([round(v, 1) for v in (x + wide * dx, high + dy, z + wide * dz)])
            walk = {"points": way, "speed": round(self.random.uniform(4, 5.5), 1), "corner": 3, "turnSpeed": 120,
                    "start": 12 * i}
            self.things.append({"use": "street/gull", "Animator": {"speed": round(self.random.uniform(.85, 1.2), 2)},
                                "PathWalk": walk})

    def ground(self):
        """Beyond the map the streets' colour goes on, below the blocks; water goes on below all."""
        parts, height, width = [], len(self.page.rows), len(self.page.rows[0][1])
        for x, (_, letters) in enumerate(self.page.rows):
            land = [z for z, letter in enumerate(letters) if letter not in WATER]
            if not land:
                continue
            (low_x, low_z), (high_x, high_z) = self.middle(x, land[0]), self.middle(x, land[-1])
            low_x, high_x = low_x - (FAR if x == 0 else 9), high_x + (FAR if x == height - 1 else 9)
            low_z, high_z = low_z - (FAR if land[0] == 0 else 9), high_z + (FAR if land[-1] == width - 1 else 9)
            parts.append(plane(low_x, high_x, low_z, high_z, -.05, self.color("road")))
        if any(letter in WATER for _, letters in self.page.rows for letter in letters):
            parts.append(plane(-FAR, FAR, -FAR, FAR, -1, self.color("water")))
        return {"Model": {"castsShadow": False, "parts": parts}}

    # Blocks

    def town(self, x, z):
        self.background.append(use(f"houses/Town_{self.random.randint(1, 4)}", x, z, turn=180,
                                   floors=self.random.randint(0, 2), card=self.color("town"),
                                   seed=len(self.background)))

    def nothing(self, x, z):
        pass

    def park(self, x, z):
        self.things.append(use("street/lawn", x, z, grass=self.color("lawn")))
        for dx, dz in ((-3.4, -3.2), (3.2, -3.6), (-3.6, 3), (2.2, 3.6), (4.2, 1.9), (-1.8, 4.4)):
            self.things.append(use("street/tree", x + dx, z + dz, .2,
                                   leaves=self.random.choice(self.page.words("leaves"))))
        self.things += [use("street/bench", x + 1.6, z + 1.4, .27, 180), use("street/bench", x - 1.6, z - 1.4, .27),
                        use("street/lamp", x, z, .2)]
        self.people(x, z, 2)

    def garden(self, x, z):
        self.things.append(use("street/lawn", x, z, grass=self.color("lawn"), path=self.color("lawn")))
        self.things += [use("street/cypress", x + dx, z + dz, .2) for dx, dz in ((-4, -4), (4, -4), (-4, 4))]
        for dx, dz in ((-1, -3), (2.6, -.6), (-3.4, 1), (.4, 1.8), (3.6, 3.8)):
            self.things.append(use("street/tree", x + dx, z + dz, .2,
                                   leaves=self.random.choice(self.page.words("leaves"))))
        self.things.append(use("street/bench", x + .6, z + 4.4, .27, 180))
        self.people(x, z, 2)

    def fountain(self, x, z):
        self.things += [use("street/fountain", x, z - .6)] + [use("street/cypress", x + dx, z + dz)
                                                              for dx, dz in ((-4.8, -4.8), (4.8, -4.8), (-4.8, 4.8))]
        self.things += [use("street/stall", x + 4.6, z + .4, turn=-90, awning="rose"),
                        use("street/stall", x + 4.6, z + 4, turn=-90, awning="leaf"),
                        use("street/stall", x, z + 4.8, turn=180, awning="accent")]
        self.people(x, z, 5)

    def parked_cars(self, x, z):
        self.things.append(use("street/parking", x, z - 1.6))
        for k, body in enumerate(("#15161E", "#8E2A6C", "#C9A052", "#1F4A5E", "#E8E0F0")):
            if self.random.random() < .8:
                self.things.append(use("street/car", x - 3.4 + 1.7 * k, z - 1.6, turn=180, body=body, roof="#2A2030",
                                       children={"Headlights": {"active": False}}))
        self.things += [use("street/lamp", x - 3, z + 4), use("street/lamp", x + 5, z - 5),
                        use("street/palm", x + 5, z + 5)]
        self.things.append(self.person(x + self.random.uniform(-2, 4), z + 2.2))  # others walk round the block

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
        self.things += [use("street/newsstand", x + 2, z + 3, turn=-90), use("street/lamp", x + 5.2, z + 5.2),
                        use("street/bench", x - 2, z + 4, turn=180), use("street/bench", x + 4, z - 2, turn=-90)]
        self.things += [use(self.page.template("corner", "templates/street/{}.json"), x + dx, z + dz)
                        for dx, dz in ((-4.6, 4.6), (-4.6, -.2), (-4.6, -4.6), (0, -4.6), (4.6, -4.6))]
        self.things.append(use("street/poster_column", x - .6, z - .6))
        self.people(x, z, 3)

    def beach(self, x, z):
        """Sand, parasols, and who has found a place below them."""
        self.things.append(use("street/beach", x, z, 0, self.random.choice((0, 90, 180, 270)),
                               sand=self.color("beach")))
        colors = self.random.sample(("rose", "teal", "#F0B040", "#FF8A6A", "#5FB8C4", "white"),
                                    self.random.randint(3, 5))
        places = self.random.sample([(dx, dz) for dx in (-3.8, 0, 3.8) for dz in (-3.8, 0, 3.8) if dx or dz],
                                    len(colors))
        for (dx, dz), color, towel in zip(places, colors, reversed(colors)):
            self.things.append(use("street/parasol", x + dx + self.random.uniform(-.6, .6),
                                   z + dz + self.random.uniform(-.6, .6), turn=self.random.randrange(360), color=color,
                                   towel=towel))
        self.people(x, z, 2)
        row, column = (round(at / BLOCK) + first for at, first in zip((x, z), self.first))
        for (dx, dz), turn in {(0, 1): 0, (1, 0): 90}.items():
            if self.page.letter(row + dx, column + dz) == "d" and not self.is_driven(row + dx / 2, column + dz / 2):
                self.things.append(use("street/sand", x, z, 0, turn, sand=self.color("beach")))

    def heap(self, x, z):
        """Coal, and the wagon that brought it."""
        self.things.append(use("street/heap", x, z, turn=self.random.choice((0, 90, 180, 270))))
        self.people(x, z, 1)

    def ice(self, x, z):
        """A frozen pond. All glide the same way round, but one: he is learning it."""
        self.things.append(use("street/ice", x, z))
        for i in range(5):
            wide = 1 + .84 * i
            way = [[round(x + wide * dx, 2), .26, round(z + .86 * wide * dz, 2)]
                   for dx, dz in ((1, 0), (.7, .7), (0, 1), (-.7, .7), (-1, 0), (-.7, -.7), (0, -1), (.7, -.7))]
            walk = {"points": way[::-1] if i == 2 else way,
                    "speed": .5 if i == 2 else round(self.random.uniform(1.5, 2.4), 2), "corner": .5 * wide,
                    "start": round(2.4 * i % 6 * wide, 1)}
            self.things.append({"use": "people/townsman", "PathWalk": walk} | self.clothes())

    def viaduct(self, x, z):
        """The railway, above all streets. One train goes from end to end, and back."""
        self.things.append(use("street/viaduct", x, z, 0))
        self.people(x, z, 1)
        row = self.page.rows[round(x / BLOCK) + self.first[0]][1]
        if round(z / BLOCK) + self.first[1] == row.index("v"):
            for i in range(5):
                way = [[x, 5.2, z - 90], [x, 5.2, z + BLOCK * len(row) + 60]]
                self.things.append({"use": "street/wagon" if i else "street/engine",
                                    "PathWalk": {"points": way, "speed": 6, "start": round(120 - 6.6 * i, 1)}})

    def avenue(self, x, z):
        """Lawn, lamps and cypresses in two rows."""
        self.things.append(use("street/lawn", x, z, grass=self.color("lawn")))
        self.things += [use("street/cypress", x + dx, z + dz, .2) for dx in (-3.6, 3.6) for dz in (-4.4, 0, 4.4)]
        self.things += [use("street/lamp", x, z - 3, .2), use("street/lamp", x, z + 3, .2),
                        use("street/bench", x + 1.2, z, .27, 90)]
        self.people(x, z, 2)

    def boat(self, x, z):
        row, column = (round(at / BLOCK) + first for at, first in zip((x, z), self.first))
        if all(self.page.letter(row + dx, column) not in WATER for dx in (-1, 1)):  # a canal
            self.things.append(use("street/barge", x, z, -1,
                                   PathWalk={"points": [[x, -1, z - 90], [x, -1, z + 90]], "speed": 1.2,
                                             "turnSpeed": 40, "start": 80}))
            return
        out = 1 if self.page.letter(row, column + 1) in WATER else -1  # to the open sea
        way = [[x + dx, -1, z + dz * out] for dx, dz in ((-16, 1), (20, 1), (20, 13), (-16, 13))]
        self.things.append(use("street/tug", x, z, -1,
                               PathWalk={"points": way, "speed": .7, "corner": 5, "turnSpeed": 20, "start": 10}))

    # The template

    def business(self, b):
        x, z = b.place[0] - self.first[0], b.place[1] - self.first[1]
        kind = HOUSES[b.house]
        near = -1 if b.side == "right" else 1  # where the player sees the other side of the house
        crowd = {f"Person{i}": self.person(at + self.random.uniform(-.3, .3), -4.95 - self.random.random() * .1, 0)
                 for i, at in enumerate((-2.6, -.8))}
        # Past those who stand there, but not before the door, where the takings are carried out.
        begin, end = 1 if near < 0 else 4.4, -.6 if b.house == "Motel" else 3.6
        crowd["Walker"] = self.walker([(begin, -5.8), (5.65 * near, -5.8), (5.65 * near, end), (5.65 * near, -5.8)], 0,
                                      rest=3)
        crowd["Lamp"] = use("street/lamp", -5.15, -5.2, 0)
        at_the_players_right = 5.1, -5.1 if b.side == "right" else 5.1
        crowd["Corner"] = use(self.page.template("corner", "templates/street/{}.json"), *at_the_players_right, 0)
        alive = alive_house(b, 0, 0, 0, seed=self.random.randrange(100))
        accent = b.colors[-1]
        if b.house == "Motel":
            crowd["Car"] = use("street/car", 5.1 * near, 2.2, 0, body=accent, roof="#2A2030",
                               children={"Headlights": {"active": False}})
        if self.page.word("hour") == "Night":  # neon
            alive["children"]["Light"] = {"Lamp": {"color": accent, "radius": 7.5, "strength": 1}}
        house = {"position": [STREET * x + STREET / 2, 0, STREET * z + STREET / 2],
                 "row": f"{self.page.table}/{b.name}", "side": [0, SIDES[b.side], 0]}
        height = round((kind.height + 2.5 * b.floors) * SCALE, 1)
        house["BoxCollider"] = {"center": [0, height / 2, 0], "size": [32, height, 32]}
        if b.name in CAMERA_POINTS:
            house["FTUE_Step_CameraControllerFocusPoint"] = {"CameraFocusPoint": CAMERA_POINTS[b.name]}
        parts = {"Roof": {"position": [0, round(height + SCALE * kind.widget, 1), 0]}}
        if b.politician:
            parts["Politician"] = {"use": f"politicians/{b.politician}"}
        if not b.is_for_sale:
            return ({"use": "city/gunsmith"} | house
                    | {"children": parts | {"Stand/Face": alive, "Stand/Crowd": {"children": crowd}}})
        parts["Scraps"] = {"position": [0, height, 0]}
        for owner, color in (("Card", "card"), ("Rival", RIVALS)):
            parts[f"Stand/Blank/{owner}/Face"] = card_house(b, 0, 0, 0, card=color)
        return ({"use": "city/business"} | house
                | {"children": parts | {"Stand/House/Face": alive, "Stand/House/Crowd": {"children": crowd}}})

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
        return {"RoadGrid": {"maxTrafficCars": number(self.page.line("traffic"), self.page.word("traffic"), int)},
                "children": tiles}

    def is_street(self, x, z):
        """Whether a street leads on at a crossing's place: into no water and over no beach."""
        near = [(0,) if at < 0 else (-1,) if at == last else (-1, 0) for at, last in zip((x, z), self.size())]  # none beyond a canal
        around = [self.page.letter(self.first[0] + x + dx, self.first[1] + z + dz) for dx in near[0] for dz in near[1]]
        return any(letter not in (*WATER, "d") for letter in around)

    def is_driven(self, x, z):
        """Whether cars pass between two blocks: around businesses they do."""
        return all(first - .5 <= at <= last + .5 for first, at, last in zip(self.first, (x, z), self.last))

    def size(self):
        """In crossings."""
        return [last - first + 2 for first, last in zip(self.first, self.last)]

    def ambience(self):
        """What is heard in this city alone, besides what all have."""
        if not self.page.has("heard"):
            return {}
        name = self.page.word("heard")
        if f'"AMB_City_{name}"' not in read_file("sounds/city.json"):
            raise Mistake(self.page.line("heard"), f"content/sounds/city.json has no AMB_City_{name}")
        return {"SoundSource": {"item": f"AMB_City_{name}", "playOnStart": True, "fade": 3}}

    def template(self):
        self.lay_streets()
        houses = {b.name: self.business(b) for b in self.page.ordered}
        streets = {"position": [STREET / 2, 0, STREET / 2], "scale": round(SCALE, 4),
                   "children": {"Ground": self.ground()}
                   | {f"{thing['use'].split('/')[-1]}{i}": thing for i, thing in enumerate(self.things)}}
        town = ({name: streets[name] for name in ("position", "scale")}
                | {"GroupedBackgroundBuildings": {},
                   "children": {f"House{i}": house for i, house in enumerate(self.background)}})
        width, length = self.size()
        return {"position": [-STREET / 2 * (width - 1), 0, -STREET / 2 * (length - 1)]} | self.ambience() | {
            "CityOverviewScene": {"cityWidth": width, "cityLength": length,
                                  "introCameraAnimatorController": "camera_flight", "buildings": list(houses)},
            "children": houses | {"Streets": streets, "Town": town, "Roads": self.roads()}}


WATER = ("~", "b")
BLOCKS = {"t": City.town, "p": City.park, "g": City.garden, "f": City.fountain, "s": City.parked_cars, "m": City.market,
          "y": City.yard, "k": City.newsstand, "d": City.beach, "h": City.heap, "i": City.ice, "-": City.nothing,
          "~": City.nothing, "b": City.boat, "v": City.viaduct, "o": City.avenue}


def layout(value, depth=0):
    """A line for each thing."""
    pad = "    " * depth
    if isinstance(value, dict) and (depth < 2 or "children" in value or "parts" in value) and len(json.dumps(value)) > 160:
        return "{\n" + ",\n".join(f'{pad}    {json.dumps(key, ensure_ascii=False)}: {layout(item, depth + 1)}'
                                  for key, item in value.items()) + f"\n{pad}}}"
    if isinstance(value, list) and value and isinstance(value[0], dict):
        return "[\n" + ",\n".join(f"{pad}    {json.dumps(item)}" for item in value) + f"\n{pad}]"
    return json.dumps(value, ensure_ascii=False)


ON_MAP = ((-.2, 3), (-4.7, -.9), (4.4, -.9))  # around the place


def place_on_map(page):
    """Three houses of the city, as they stand on the don's map: alive where he has been, of card before that."""
    *_, businesses = page.place
    houses = {"Alive": {}, "Card": {}}
    for business, (x, z) in zip(businesses, ON_MAP):
        houses["Alive"][business.name] = alive_house(business, x, z, 0, 38, scale=.54)
        houses["Card"][business.name] = card_house(business, x, z, 0, 38, scale=.54)
    return {"children": {name: {"children": children} for name, children in houses.items()}}


def make(pages):
    for folder, template in (("cities", lambda page: City(page).template()), ("places", place_on_map)):
        for page in pages:
            write_file(
                f"templates/{folder}/{page.file.stem}.json",
                f"// Made by tools/city/cities.py of content/cities/{page.file.name}\n{layout(template(page))}\n"
            )
