#!/usr/bin/env python3
"""Makes the houses of all trades: templates/houses

A house is 8 wide and deep, with a shop on the ground floor; its front looks along -z. Each trade is known by its outline,
so the same shapes are folded of card as well, for whoever doesn't own it: "Cafe" and "Cafe_card". Both grow by "floors";
what stands on the roof, and moves, is below "Top". Who lives in a house that is the player's is seen in the streets.
"""
import json
import math
import sys
from dataclasses import dataclass, field
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
from content import write_file
from shapes import ball, box, cylinder, wall

SHOP = 3.8    # how high the shop is,
FLOOR = 2.5   # and each floor above it
INK, IRON, STONE, CREAM = "#171B28", "#1B2030", "#8A8494", "cream"
WALL, TRIM, ACCENT = 1, 2, 3  # the paints that a city's page chooses


def round_(at, size, color, sides=12, **more):
    """As deep as it is wide."""
    width, height = size
    return cylinder(at, (width, height, width), color, sides=sides, **more)


def panes(at, size, **more):
    """Windows with light behind them."""
    return wall(at, size, "window", second="#2A3348", glow=1, **more)


def on_top(parts):
    return [part | {"on": "Top"} for part in parts]


# --- What houses have in common ---------------------------------------------------------------------------------------


def shop(door=True):
    """Large windows, a door, an awning, a board for the name."""
    parts = [box((0, 0, 0), (8, SHOP, 8), WALL), box((0, 0, 0), (8.16, .3, 8.16), "#6A6474"),
             wall((-.75, .5, -4.03), (6.3, 1.8), INK, columns=3, gap=.1),
             panes((-.75, .6, -4.05), (6.3, 1.6), columns=3, gap=.16),
             {"kind": "Awning", "at": [0, 2.78, -4.06], "size": [8, .24, 1.3], "color": "white", "second": "white",
              "paint": ACCENT},
             {"kind": "Awning", "at": [-3, 2.8, -4.06], "size": [1, .24, 1.32], "color": CREAM, "second": CREAM,
              "copies": 4, "step": [2, 0, 0]},
             box((0, 3, -4.08), (6.6, .78, .16), INK)]
    if door:
        parts += [wall((3.1, .3, -4.03), (1.2, 2.1), INK), wall((3.1, .9, -4.05), (.8, 1.3), "#FFB868", glow=1),
                  box((3.1, 0, -4.3), (1.5, .16, .7), "#6B7085")]
    for side in (-1, 1):
        turn = {"turn": [0, -90 * side, 0], "columns": 2}
        parts += [wall((4.03 * side, .6, 0), (6, 1.7), INK, gap=.16, **turn),
                  panes((4.05 * side, .7, 0), (6, 1.5), gap=.24, **turn)]
    return parts


def floors(columns=4, lit=.6):
    around = {"on": "Floors", "copies": 4, "stepTurn": 90, "columns": columns}
    return [box((0, SHOP, 0), (8, FLOOR, 8), WALL, on="Floors"),
            wall((0, SHOP + .58, -4.02), (7.4, 1.49), TRIM, gap=.36, **around),
            panes((0, SHOP + .7, -4.04), (7.4, 1.25), gap=.5, lit=lit, **around)]


def pillars(height):
    """Four before the front: whoever comes out of the door passes between them, and there is room to stand before them."""
    return round_((-3.9, 0, -4.25), (.6, height), TRIM, 10, copies=4, step=[2.6, 0, 0])


def cornice(color=TRIM, y=SHOP):
    """An edge around a flat roof."""
    return on_top([box((0, y - .02, 0), (8.5, .3, 8.5), color),
                   {"kind": "Plane", "at": [0, y + .29, 0], "size": [7.7, 1, 7.7], "paint": WALL}])


ROOF = SHOP + .3  # what stands on a flat one

# What is left out on card, whose shapes must be clear.
ATTIC = {"Top/Attic": {"use": "buildings/attic", "position": [0, ROOF, 0]}}


def sign(text="", y=3.4, z=-4.24, size=.62, color="lamplight"):
    return {"position": [0, y, z],
            "Sign": {"font": "heading", "text": text, "size": size, "color": color,
                     "style": {"outline": .5, "outlineColor": "#7A3A2A"}}}


def lamp(y=1, z=-5.6, radius=5.6, strength=.8, **more):
    return {"position": [0, y, z], "Lamp": {"radius": radius, "strength": strength} | more}


def moving(controller, at, parts, **more):
    return {"position": at, "Animator": {"controller": controller}, "Model": {"parts": parts}} | more


def at_work(controller, at, turn=180, **figure):
    """Somebody who belongs to the house."""
    return {"position": at, "Animator": {"controller": controller},
            "children": {"He": {"use": "people/townsman", "rotation": [0, turn, 0]} | figure}}


# --- Trades: the shapes of the house, and what moves: "Top/…" stands on its roof -----------------------------------------


def cafe():
    roof = []
    for x, z in ((-2.3, -2.2), (2, -2.3), (2.3, 2.2)):
        roof += [box((x, ROOF, z), (.1, 1.7, .1), "#6A5A50"),
                 round_((x, ROOF + 1.5, z), (2.3, .6), ACCENT, 8, taper=.95),
                 round_((x, ROOF + .6, z), (1.1, .1), CREAM, 8)]
    stairs = [box((0, ROOF, 0), (1.3, .12, 1.3), CREAM),
              {"kind": "Plane", "at": [0, ROOF + .13, 0], "size": [1, 1, 1], "color": INK}]
    cup = [round_((-1.7, ROOF, 1.7), (2.1, .3), CREAM, 16), round_((-1.7, ROOF + .25, 1.7), (2.8, 1.9), CREAM, 16),
           round_((-1.7, ROOF + 2.12, 1.7), (2.4, .06), "#5A3424", 16),
           box((-.05, ROOF + .6, 1.7), (.9, .28, .34), CREAM), box((-.05, ROOF + 1.5, 1.7), (.9, .28, .34), CREAM),
           box((.28, ROOF + .6, 1.7), (.28, 1.18, .34), CREAM)]
    guests = {"Guest1": {"use": "people/guest", "position": [-2.3, ROOF, -3.35], "rotation": [0, 34.5, 0],
                         "faces": [0, -34.5, 0], "coat": "rose", "hat": "cream"},
              "Guest2": {"use": "people/guest", "position": [2, ROOF, -3.45], "rotation": [0, -30, 0],
                         "faces": [0, 30, 0], "coat": "#C9A052", "hat": "#4A3A3A"}}
    return (shop() + floors() + cornice() + on_top(roof + cup + stairs),
            {"Top/Steam": {"use": "effects/steam", "position": [-1.7, ROOF + 2.3, 1.7]}}
            | {f"Top/{name}": guest for name, guest in guests.items()})


def pasta():
    tiles = "#B4603E"
    roof = [box((0, SHOP, 0), (8.8, .25, 8.8), TRIM), box((0, SHOP + .25, 0), (8.9, 2.2, 8.9), tiles, taper=.62)]
    roof += [box((0, SHOP + .25 + .55 * k, 0), (8.98 - 1.38 * k, .12, 8.98 - 1.38 * k), "#8E4630") for k in range(4)]
    roof += [box((2.3, SHOP + .6, 1.8), (1, 2.9, 1), TRIM), box((2.3, SHOP + 3.4, 1.8), (1.3, .25, 1.3), "#8E4630")]
    return shop() + floors(lit=.7) + on_top(roof), {
        "Top/Smoke": {"use": "effects/smoke", "position": [2.3, SHOP + 3.9, 1.8]},
        "Waiter": at_work("waiter", [2.4, 0, -5.75], coat="cream", hat="white",
                          holds={"Tray": {"use": "people/tray", "position": [0, -.66, 0]}})}


def pharmacy():
    green = {"color": "#6CE08A", "glow": .9}
    cross = [{"at": [0, .4, 0], "size": [1.1, 3.3, .55]} | green, {"at": [0, 1.5, 0], "size": [3.3, 1.1, .55]} | green]
    return (shop() + floors() + cornice() + on_top([round_((0, ROOF, 0), (1.4, .5), INK)]),
            ATTIC | {"Top/Cross": moving("cross", [0, ROOF, 0], cross)})


def garage():
    parts = [box((0, 0, 0), (8, SHOP, 8), WALL), box((0, 0, 0), (8.16, .3, 8.16), "#6A6474"),
             wall((0, .1, -4.03), (7, 2.8), "#3A4258", columns=2, gap=.06),
             wall((-1.73, .2, -4.05), (3.3, 2.6), "#8A93A8", rows=8, gap=.12), box((0, 3, -4.1), (7, .78, .16), INK)]
    shutter = {"position": [1.73, 2.86, -4.08], "Animator": {"controller": "shutter"},
               "Model": {"parts": [wall((0, -2.74, 0), (3.36, 2.74), "#5A6278"),
                                   wall((0, -2.66, -.02), (3.3, 2.6), "#8A93A8", rows=8, gap=.12)]}}
    parts += [wall((4.03, 1.2, 0), (6, 1.2), INK, turn=[0, -90, 0], columns=3, gap=.16),
              panes((4.05, 1.3, 0), (6, 1), turn=[0, -90, 0], columns=3, gap=.24),
              wall((-4.03, 1.2, 0), (6, 1.2), INK, turn=[0, 90, 0], columns=3, gap=.16),
              panes((-4.05, 1.3, 0), (6, 1), turn=[0, 90, 0], columns=3, gap=.24)]
    tyres = []
    for x, z, high in ((-2.2, 1.4, 5), (.3, 2.1, 4), (-1.6, -1.4, 2)):
        for i in range(high):
            tyres += [round_((x, ROOF + .58 * i, z), (2.1, .5), "#23252E"),
                      round_((x, ROOF + .58 * i + .45, z), (1.1, .14), "#0E1016")]
    return (parts + floors() + cornice() + on_top(tyres + [box((2.4, ROOF, -1.4), (1.5, 1.4, 1.5), TRIM)]),
            {"Shutter": shutter, "Workshop": {"use": "buildings/workshop", "position": [1.73, .12, -4.05]}})


def inn():
    slate = "#5A4A6A"
    roof = [box((0, SHOP, 0), (8.7, .25, 8.7), TRIM), box((0, SHOP + .25, 0), (8.5, 2.3, 8.5), slate, taper=.24),
            box((0, SHOP + 2.55, 0), (6.6, .2, 6.6), TRIM), box((0, SHOP + 2.75, 0), (6.2, .7, 6.2), slate, taper=.8)]
    around = {"copies": 4, "stepTurn": 90}
    for x in (-2.1, 2.1):
        roof += [box((x, SHOP + .35, -3.65), (1.4, 1.35, 1.1), TRIM, **around),
                 box((x, SHOP + 1.7, -3.65), (1.7, .6, 1.3), slate, taper=.8, **around),
                 panes((x, SHOP + .6, -4.22), (.8, .85), **around)]
    curtains = {name: {"position": [x - .4, 0, 0], "Model": {"parts": [wall((.4, 0, 0), (.8, .85), "rose")]}}
                for name, x in (("Left", -2.1), ("Right", 2.1))}
    return shop() + floors(lit=.7) + on_top(roof + [box((1.2, SHOP + 3, 1.2), (.9, 1.4, .9), "#9A5A48")]), {
        "Lantern": {"use": "buildings/lantern", "position": [-3.4, SHOP + .35, -4.1]},
        "Top/Curtains": {"position": [0, SHOP + .6, -4.24], "Animator": {"controller": "curtains"},
                         "children": curtains}}


def vinyl_store():
    stand = [box((0, ROOF, 0), (1.6, .5, 1.2), "#3A3444"), box((0, ROOF, 0), (.5, 1, .5), "#3A3444")]
    flat_ = {"turn": [90, 0, 0]}
    record = [round_((0, 0, .2), (4.8, .3), "#17181F", 24, **flat_),
              round_((0, 0, .13), (3.9, .32), "#2A2C38", 24, **flat_),
              round_((0, 0, .12), (3.6, .32), "#17181F", 24, **flat_),
              {"kind": "Cylinder", "at": [0, 0, .05], "size": [1.8, .4, 1.8], "color": "#E2703A", "sides": 16, **flat_},
              box((.5, -.1, 0), (.5, .2, .1), CREAM), round_((0, 0, -.1), (.3, .3), CREAM, 8, **flat_)]
    return (shop() + floors() + cornice() + on_top(stand),
            ATTIC | {"Top/Record": moving("record", [0, ROOF + 2.9, 0], record)})


def theatre():
    hall = ([box((0, 3.55, 0), (8.6, .25, 8.6), TRIM), box((0, SHOP, 0), (8, FLOOR, 8), WALL, on="Floors")]
            + [box((x, SHOP, -4), (.55, FLOOR, .3), TRIM, on="Floors", copies=4, stepTurn=90)
               for x in (-3.6, -1.8, 0, 1.8, 3.6)])
    marquee = [box((0, 3.1, -5.1), (8, 1.5, 2.2), INK), wall((0, 3.4, -6.22), (7.4, .95), CREAM, glow=1)]
    tower = [box((0, 4.6, -4.5), (1.9, 4.6, .9), ACCENT), panes((0, 4.9, -4.97), (.9, 3.9), rows=7, gap=.35),
             box((0, 9.2, -4.5), (2.3, .45, 1.1), "brass"), box((0, 9.65, -4.5), (1.3, .45, .8), "brass", taper=.6)]
    bulbs = [(x, z) for x in (-4.02, 4.02) for z in (-4.7, -5.2, -5.7)]
    bulbs[3:3] = [(-3.75 + .5 * i, -6.22) for i in range(16)]

    def lights(third):
        return {"Model": {"castsShadow": False,
                          "parts": [box((round(x, 2), y, z), (.2, .2, .2), "lamplight", glow=1)
                                    for x, z in bulbs[third::3] for y in (3.12, 4.38)]}}
    running = {"Animator": {"controller": "marquee"},
               "children": {name: lights(third) for third, name in enumerate(("First", "Second", "Third"))}}
    stage = on_top([box((0, ROOF, 1.3), (6.4, 1.5, 4.2), WALL), box((0, ROOF + 1.5, 1.3), (6.8, .25, 4.6), TRIM),
                    box((-2, ROOF, -2.4), (1.6, .4, 1.1), STONE)])
    return shop() + hall + cornice() + stage + marquee + tower, {"Lights": running}


def nightclub():
    hall = [box((0, SHOP, 0), (8, FLOOR, 8), WALL, on="Floors")]
    bands = {name: {"Model": {"parts": [box((0, SHOP + .35 + .75 * i, 0), (8.14, .24, 8.14), color, glow=1)]}}
             for i, (name, color) in enumerate((("Low", "#FF5AA8"), ("Middle", "#5AE0F0"), ("High", "#FFC85A")))}
    mirror = ([ball((0, 0, 0), (3.2, 3.2, 3.2), "#B8C4D8", 10)]
              + [wall((0, y, -z), (.5, .34), "white", glow=.9, copies=6, stepTurn=60, turn=[tilt, 0, 0])
                 for y, z, tilt in ((1, 1.5, 0), (1.9, 1.56, 10), (2.6, 1.1, 40))])
    return (shop() + hall + cornice()
            + on_top([round_((0, ROOF, 0), (3.4, .5), TRIM), round_((0, ROOF + .5, 0), (.8, .5), IRON)]),
            {"Top/Bands": {"position": [0, -FLOOR, 0], "Animator": {"controller": "beat"}, "children": bands},
             "Top/Ball": moving("mirror_ball", [0, ROOF + .8, 0], mirror)})


def motel():
    gallery = {"on": "Floors"}
    parts = [box((0, SHOP - .05, -4.6), (8.4, .15, 1.2), TRIM, **gallery),
             box((0, SHOP + .9, -5.15), (8.4, .1, .1), TRIM, **gallery),
             box((-4.15, SHOP + .1, -5.15), (.1, .8, .1), TRIM, copies=17, step=[.51875, 0, 0], **gallery)]
    pole = [box((3.2, ROOF, -2.8), (.3, 4.2, .3), INK)]
    arrow = [{"at": [0, 0, 0], "size": [4.4, 1.2, .35], "color": "#E2503A", "glow": .8},
             {"at": [-1.53, -.07, 0], "size": [1.9, 1.9, .3], "turn": [0, 0, 45], "color": "#E2503A", "glow": .8}]
    return (shop() + floors(lit=.7) + parts + cornice() + on_top(pole),
            ATTIC | {"Top/Arrow": moving("arrow", [1.4, ROOF + 2.9, -2.8], arrow,
                                         children={"Text": sign("ROOMS", .6, -.2, .78, CREAM)})})


def gas_station():
    parts = [box((-1.4, 0, 1.6), (5, 3, 4.6), WALL), wall((-1.4, .4, -.73), (4.2, 1.8), INK, columns=2, gap=.06),
             panes((-1.4, .5, -.75), (4.2, 1.6), columns=2, gap=.12),
             wall((1.13, .4, 1.6), (3.6, 1.8), INK, turn=[0, -90, 0], columns=2, gap=.06),
             panes((1.15, .5, 1.6), (3.6, 1.6), turn=[0, -90, 0], columns=2, gap=.12),
             box((-1.4, 3, 1.6), (5.4, .3, 5), TRIM), box((0, 3.5, -1.8), (8.6, .6, 5), ACCENT),
             box((0, 3.68, -1.8), (8.7, .2, 5.1), CREAM), box((0, 3.38, -4.36), (5, .9, .14), INK)]
    parts += [box((x, 0, z), (.28, 3.6, .28), TRIM) for x, z in ((-3.7, -3.8), (3.7, -3.8), (3.7, .3))]
    parts += [box((0, 0, -1.8), (5.6, .14, 1.2), "#6A6474")]
    for x in (-1.7, 0, 1.7):
        parts += [box((x, .1, -1.8), (.8, 1.5, .55), ACCENT), wall((x, .9, -2.09), (.5, .4), CREAM, glow=.6),
                  ball((x, 1.6, -1.8), (.7, .7, .7), "lamplight", 8, glow=1)]
    parts += [box((2.9, 0, 2.9), (.3, 5.4, .3), TRIM), round_((2.9, 6.3, 3.1), (3, .4), ACCENT, 20, turn=[90, 0, 0]),
              round_((2.9, 6.3, 3.02), (2.2, .45), CREAM, 20, turn=[90, 0, 0], glow=.7)]
    hose = {"Line": {"points": [[-1.9, 1, -2.1], [-2.15, .35, -2.6], [-1.75, .85, -3.35]], "width": .08,
                     "colors": [[0, INK], [1, INK]]}}
    return parts, {"Car": {"use": "street/car", "position": [.75, 0, -3.4], "rotation": [0, 90, 0], "body": "#C9A052",
                           "roof": "#6A3A2A", "children": {"Headlights": {"active": False}}},
                   "Hose": hose,
                   "Attendant": {"use": "people/townsman", "position": [-2, 0, -3.7], "rotation": [0, 75, 0],
                                 "Animator": {"controller": "refuel"}, "coat": "cream", "hat": "rose"}}


def gentlemans_club():
    front = [pillars(5.7),
             box((0, 0, -5.1), (7.6, .08, 2.2), TRIM), box((0, 5.7, -4.9), (7.6, .5, 1.9), TRIM),
             box((0, 6.2, -4.9), (7.6, 1.3, 1.7), TRIM, taper=.8)]
    dome = [round_((0, ROOF, 0), (4.6, .9), TRIM, 16), ball((0, ROOF - .9, 0), (4.2, 4.2, 4.2), "brass", 16, glow=.25),
            round_((0, ROOF + 3.2, 0), (.5, .8), "brass", 8, taper=.8)]
    front.append(box((3.1, .08, -5.1), (1.3, .03, 2.2), "#8E2A3C"))
    return (shop() + floors(lit=.8) + cornice() + front + on_top(dome),
            {"Doorman": {"use": "people/townsman", "position": [2, .08, -5.8], "rotation": [0, 180, 0],
                         "Animator": {"controller": "doorman"}, "coat": "#8E2A3C", "hat": INK}})


def casino():
    dome = ([round_((0, ROOF, 0), (7, 1.5), WALL, 16), ball((0, ROOF - 1.4, 0), (6.4, 6.4, 6.4), "brass", 18, glow=.25)]
            + [wall((0, ROOF + .25 + .42 * k, -3.5), (1.05, .22), "lamplight", glow=1, copies=16, stepTurn=22.5)
               for k in range(3)])
    pips = [wall((x, y - .22, -1.11), (.44, .44), "rose") for x, y in ((-.6, -.6), (.6, .6), (0, 0))]
    die = ([box((0, -1.1, 0), (2.2, 2.2, 2.2), "white", cut=.1, glow=.2)]
           + [pip | {"copies": 4, "stepTurn": 90} for pip in pips]
           + [{"kind": "Plane", "at": [0, 1.11, 0], "size": [.5, 1, .5], "color": "rose"}])
    return shop() + floors(lit=.9) + cornice() + on_top(dome), {"Top/Die": moving("die", [0, ROOF + 6, 0], die)}


# --- Houses that there is one of -----------------------------------------------------------------------------------------


def courthouse():
    steps = [box((0, 0, -4.6 - .5 * k), (8.4 - .2 * k, high, 1), STONE) for k, high in enumerate((.1, .08, .05))]
    front = [box((0, 0, 0), (8.4, .6, 8.4), STONE),
             pillars(5.6), box((0, 5.6, -4.5), (8.4, .6, 1.8), TRIM), box((0, 6.2, -4.5), (8.4, 1.5, 1.6), TRIM, taper=.9)]
    body = [box((0, .5, 0), (8, SHOP - .5, 8), WALL),
            panes((0, 1.2, -4.03), (7, 1.9), columns=3, gap=.5, copies=4, stepTurn=90)]
    scales = [box((0, ROOF, 0), (.3, 3, .3), "brass"), box((0, ROOF + 2.8, 0), (4, .2, .2), "brass"),
              round_((-1.9, ROOF + 1.2, 0), (1.5, .3), "brass"), round_((1.9, ROOF + 1.2, 0), (1.5, .3), "brass"),
              box((-1.9, ROOF + 1.4, 0), (.08, 1.5, .08), "brass"), box((1.9, ROOF + 1.4, 0), (.08, 1.5, .08), "brass"),
              round_((0, ROOF, 0), (2, .6), TRIM)]
    return steps + front + body + floors(3, .5) + cornice() + on_top(scales), {}


def hotel():
    wings = [box((0, SHOP - .05, -4.4), (8.2, .15, .8), TRIM, on="Floors"),
             box((0, SHOP + .7, -4.75), (8.2, .1, .1), TRIM, on="Floors"),
             box((-4.05, SHOP + .1, -4.75), (.1, .6, .1), TRIM, copies=17, step=[.50625, 0, 0], on="Floors")]
    crown = [box((0, ROOF, 0), (5, 1.6, 5), WALL), box((0, ROOF + 1.6, 0), (5.4, .25, 5.4), TRIM),
             box((0, ROOF + 1.85, 0), (3, .9, 3), TRIM, taper=.4)]
    crown += ([round_((x, ROOF, z), (.2, 3.6), IRON, 6) for x, z in ((-3.5, -3.5), (3.5, -3.5))]
              + [wall((x + .6, ROOF + 2.8, -3.5), (1.1, .7), ACCENT) for x in (-3.5, 3.5)])
    return (shop() + floors(5, .8) + wings + cornice() + on_top(crown),
            {"Top/Star": moving("neon", [0, ROOF + 2.9, 0],
                                [{"at": [.6, .6, 0], "size": [1.7, 1.7, .4], "turn": [0, 0, 45], "color": "#FFC85A",
                                  "glow": 1},
                                 {"at": [0, .35, 0], "size": [1.7, 1.7, .42], "color": "#FFC85A", "glow": 1}])})


def wheel():
    """At the fair, behind its ticket office."""
    arms = []
    for i in range(12):
        x, y = math.sin(math.radians(30 * i)), math.cos(math.radians(30 * i))
        arms += [box((0, 0, 0), (.16, 5.7, .16), TRIM, turn=[0, 0, -30 * i]),
                 box((round(x * 5.6, 2), round(y * 5.6 - .12, 2), 0), (3, .24, .4), TRIM, turn=[0, 0, -30 * i]),
                 ball((round(x * 5.9, 2), round(y * 5.9 - .75, 2), 0), (1.5, 1.5, 1.5),
                      ("#E8707A", "#FFD45A", "#5FB8C4")[i % 3], 8, glow=.35)]
    legs = ([box((2.1 * side, 0, z), (.4, 8.6, .4), TRIM, turn=[0, 0, 14 * side]) for side in (-1, 1)
             for z in (-1.1, 1.1)]
            + [round_((0, 7.9, -1.4), (1.3, 2.8), "brass", 12, turn=[90, 0, 0])])
    office = [box((0, 0, 0), (8, .5, 8), "#D8C8A8"), box((0, .5, -2.9), (4.4, 2.1, 1.8), WALL),
              {"kind": "Awning", "at": [0, 1.9, -3.8], "size": [4.6, .8, .7], "color": "white", "second": "white",
               "paint": ACCENT}]
    return office + legs, {"Wheel": moving("big_wheel", [0, 7.9, 0], arms)}


def furnace():
    """It glows, smokes, and pours iron into a ladle."""
    iron, ring, x, z = "#6A5048", "#8A6A54", .5, .7
    shaft = [box((0, 0, 0), (8.4, .6, 8.4), "#4A4040"), round_((x, .6, z), (6.2, 5.4), iron, 14, taper=.22),
             round_((x, 6, z), (5.1, .5), ring, 14), round_((x, 6.5, z), (4.2, 3.4), iron, 14, taper=.3),
             round_((x, 9.9, z), (3.4, .4), ring, 14)]
    shaft += ([round_((x, 2.2 + 1.6 * k, z), (6.1 - .5 * k, .22), ring, 14) for k in range(3)]
              + [round_((x, 10.2, z), (2.4, .16), "#FF7A2E", 12, glow=1)])
    spout = [box((x, 1.5, -2.2), (1.7, 1.5, 1), "#4A4040"), wall((x, 1.75, -2.72), (1.1, .9), "#FF8A2E", glow=1),
             box((x, 1.55, -2.95), (.9, .2, 1.2), ring), box((x, 1.76, -2.95), (.5, .04, 1.1), "#FFB03A", glow=1)]
    chimneys = [round_((cx, .6, cz), (1.2, high), "#8E4A38", 10, taper=.25)
                for cx, cz, high in ((-3, 2.9, 9.5), (-3, .8, 8), (3.4, 3.3, 7))]
    shed = [box((-2.9, .6, -2.4), (2.2, 2.6, 2.6), WALL), box((-2.9, 3.2, -2.4), (2.5, .25, 2.9), TRIM),
            panes((-2.9, 1.1, -3.73), (1.5, 1.1), columns=2, gap=.2)]
    return shaft + spout + chimneys + shed, {"Top/Smoke1": {"use": "effects/smoke", "position": [-3, 10.2, 2.9]},
                                             "Top/Smoke2": {"use": "effects/smoke", "position": [-3, 8.7, .8]},
                                             "Top/Smoke3": {"use": "effects/smoke", "position": [3.4, 7.7, 3.3]},
                                             "Iron": {"use": "buildings/molten_iron", "position": [x, .6, -3.55]}}


def gate():
    """Two towers, and a clock between them that goes."""
    roof, snow = "#5E6A7A", "#F4F8FC"
    parts = [box((0, 0, 0), (8.4, .2, 6.4), "#C4CCD4")]
    for x in (-2.9, 2.9):
        parts += [round_((x, .1, 0), (3.2, 7.5), WALL, 10), round_((x, .1, 0), (3.5, .7), TRIM, 10),
                  round_((x, 7.6, 0), (3.7, .4), TRIM, 10), round_((x, 8, 0), (3.6, 3.2), roof, 10, taper=1),
                  round_((x, 9.4, 0), (2.02, 1.85), snow, 10, taper=1), ball((x, 11.1, 0), (.4, .4, .4), "brass", 8)]
        parts += [wall(at, (.5, 1.1), "window", glow=1, turn=[0, turn, 0]) for y in (2.6, 5.2)
                  for at, turn in (((x, y, -1.62), 0), ((x * 1.56, y, 0), 90 if x < 0 else -90))]
    parts += [box((0, 4, 0), (3.6, 3, 2.6), WALL), box((0, 7, 0), (3.8, .35, 2.9), TRIM),
              box((0, 0, .9), (3.2, 4, .3), "#3A3038"),
              box((-1.05, 2.9, .4), (.14, 1.1, .14), IRON, copies=5, step=[.52, 0, 0]),
              box((0, 3.3, .4), (2.8, .12, .12), IRON)]
    parts += ([round_((0, 5.5, -1.36), (2.4, .2), "brass", 20, turn=[90, 0, 0]),
               round_((0, 5.5, -1.46), (2, .2), CREAM, 20, turn=[90, 0, 0], glow=.5)]
              + [box((0, 6.26, -1.48), (.09, .16, .04), INK)])
    hands = {"Hours": {"Model": {"parts": [box((0, -.08, 0), (.15, .62, .05), INK)]}},
             "Minutes": {"Model": {"parts": [box((0, -.12, -.04), (.09, .94, .05), INK)]}}}
    return parts, {"Clock": {"position": [0, 5.5, -1.5], "Animator": {"controller": "clock"}, "children": hands}}


def station():
    """A hall of glass over the platforms, and a clock that everybody obeys."""
    hall = [box((0, 0, 0), (8.4, .5, 8.4), "#9A9088"), box((-3.6, .5, 1.2), (.8, 3.4, 6), WALL),
            box((3.6, .5, 1.2), (.8, 3.4, 6), WALL), round_((0, 3.6, 4.2), (7.8, 6), TRIM, 18, turn=[90, 180, 0])]
    hall += [round_((0, 3.62, 4 - 1.9 * k), (8, .25), "#4A5A60", 18, turn=[90, 180, 0]) for k in range(4)]
    front = [box((0, .5, -2.4), (8, 3.4, 1.8), WALL), box((.4, 3.9, -2.4), (7.5, .35, 2.1), TRIM),
             wall((0, .7, -3.33), (6.8, 2.4), "window", second="#2A3348", glow=1, columns=5, gap=.25)]
    tower = [box((-3.1, .5, -2.6), (2, 8.6, 2), WALL), box((-3.1, 9.1, -2.6), (2.4, .3, 2.4), TRIM),
             box((-3.1, 9.4, -2.6), (2.2, 1.6, 2.2), "#3E5A54", taper=.9)]
    tower += [round_((-3.1, 7.7, -3.62), (1.5, .14), CREAM, 18, turn=[90, 0, 0], glow=.8)]
    hands = {"Hours": {"Model": {"parts": [box((0, -.05, 0), (.12, .4, .04), INK)]}},
             "Minutes": {"Model": {"parts": [box((0, -.07, -.03), (.07, .62, .04), INK)]}}}
    steam = {f"Steam{k}": {"use": "effects/steam", "rate": 9, "position": at}
             for k, at in enumerate(([1.2, 7.4, .4], [1.2, 7.2, 3.4], [3.2, .9, -4.2]), 1)}
    return (hall + front + tower,
            steam | {"Clock": {"position": [-3.1, 7.7, -3.66], "Animator": {"controller": "clock"}, "children": hands}})


def mint():
    """It makes what others only earn."""
    def pile(x, z, high, width=2):
        return [round_((x, ROOF + .34 * i, z), (width - .12 * (i % 2), .3), ("#E8B84A", "brass")[i % 2], 12, glow=.15)
                for i in range(high)]
    front = [pillars(6),
             box((0, 0, -4.6), (7.6, .08, 1.6), TRIM), box((0, 6, -4.5), (7.8, .5, 1.5), TRIM)]
    upright = {"turn": [90, 0, 0]}
    coin = [round_((0, 2.6, -.3), (5.2, .6), "brass", 24, glow=.25, **upright),
            round_((0, 2.6, -.36), (4.3, .72), "#F0C458", 24, glow=.35, **upright)]
    coin += ([box((x, 1.5, 0), (.5, 2.2, .9), "#B8842E") for x in (-.95, .95)]
             + [box((-.08 * side, 2.28, 0), (.45, 1.6, .9), "#B8842E", turn=[0, 0, -37 * side]) for side in (-1, 1)])
    return (shop() + floors(lit=.8) + cornice() + front
            + on_top(pile(-2.5, -2.3, 4) + pile(2.6, -2.2, 6) + pile(2.7, 2.7, 9) + pile(-2.6, 2.4, 5)
                     + [round_((0, ROOF, 0), (2.2, .5), TRIM)]),
            {"Top/Coin": moving("mirror_ball", [0, ROOF + .4, 0], coin)})


def tower():
    """The highest house of all, and lit on every floor."""
    parts = [box((0, 0, 0), (8, 3.8, 8), WALL), box((0, 3.8, 0), (8.3, .3, 8.3), "brass")]
    for y, width, height in ((4.1, 6.6, 4.2), (8.3, 4.9, 3.6), (11.9, 3.3, 2.5)):
        parts += [box((0, y, 0), (width, height, width), WALL),
                  box((0, y + height, 0), (width + .3, .26, width + .3), "brass"),
                  panes((0, y + .35, round(-width / 2 - .03, 2)), (round(width - .7, 2), round(height - .7, 2)),
                        columns=round(width * .9), rows=round(height * .8), gap=.4, lit=.85, copies=4, stepTurn=90)]
    parts += [box((0, 14.5, 0), (2, 1.3, 2), "brass", taper=.6), round_((0, 15.7, 0), (.3, 1.8), "brass", 6, taper=.9),
              wall((0, .6, -4.03), (6.6, 2.4), "window", glow=1, columns=3, gap=.2)]
    star = [{"at": [.35, .3, 0], "size": [1, 1, .3], "turn": [0, 0, 45], "color": "#FFC85A", "glow": 1},
            {"at": [0, .15, 0], "size": [1, 1, .32], "color": "#FFC85A", "glow": 1}]
    return parts, {"Star": moving("neon", [0, 17.3, 0], star)}


def gunsmith():
    gun = [box((-.3, 1.3, 0), (5.2, .8, .6), "#4A5064"), box((-.3, 2.05, 0), (4.8, .2, .4), "#7A8298"),
           box((1.7, 0, 0), (1.1, 1.9, .55), "#8A5A3C", turn=[0, 0, -14]), box((.6, .6, 0), (.9, .7, .2), "#4A5064"),
           box((-2.5, 2.1, 0), (.2, .3, .2), "#4A5064")]
    return (shop() + floors() + cornice()
            + on_top([part | {"at": [part["at"][0], part["at"][1] + ROOF + .5, 0]} for part in gun]
                     + [box((0, ROOF, 0), (.3, 1.8, .3), INK), box((0, ROOF, 0), (2, .3, 1), INK)]),
            {})


@dataclass
class House:
    shape: callable
    trade: str             # what people are good at,
    category: str          # and what it belongs to
    sign: dict = field(default_factory=sign)
    height: float = 4.4    # of the roof, without floors: so far up it can be tapped
    widget: float = 2.8    # floats so high above the roof, where it covers neither what the house is known by nor the one behind
    icon: str = None       # floats over it; else its trade's

    def __post_init__(self):
        self.icon = self.icon or "S_Icn_Building_" + self.trade


HOUSES = {
    "Cafe": House(cafe, "Cafe", "Hospitality"),
    "Pasta": House(pasta, "Pasta", "Hospitality"),
    "Pharmacy": House(pharmacy, "Pharmacy", "Retail", widget=3.5),
    "Garage": House(garage, "Garage", "Utility"),
    "Inn": House(inn, "Inn", "Lodgings"),
    "Vinyl_Store": House(vinyl_store, "Vinyl_Store", "Retail", widget=4),
    "Theatre": House(theatre, "Theatre", "Entertainment", sign("", 3.88, -6.3, .72, "rose")),
    "Nightclub": House(nightclub, "Nightclub", "Nightlife", widget=3.8),
    "Motel": House(motel, "Motel", "Lodgings", sign("", 4.25, -5.25, .6), widget=3.4),
    "Gas_Station": House(gas_station, "Gas_Station", "Utility", sign("", 3.8, -4.5, .7)),
    "Gentlemans_Club": House(gentlemans_club, "Gentlemans_Club", "Nightlife", sign("", 6.2, -5.9, .5), widget=4),
    "Casino": House(casino, "Casino", "Nightlife", widget=7.4),
    "Courthouse": House(courthouse, "Inn", "Utility", sign("", 5.9, -5.45, .5), icon="S_Icn_Building_Courthouse"),
    "Hotel": House(hotel, "Motel", "Lodgings", sign("", 4.2, -4.9, .7), widget=5, icon="S_Icn_Building_Hotel"),
    "Wheel": House(wheel, "Theatre", "Entertainment", sign("", 2.9, -3.95, .5), widget=10,
                   icon="S_Icn_Building_Wheel"),
    "Furnace": House(furnace, "Garage", "Utility", sign("", 2.7, -3.76, .42) | {"position": [-2.9, 2.7, -3.76]},
                     widget=8, icon="S_Icn_Building_Furnace"),
    "Gate": House(gate, "Inn", "Lodgings", sign("", 3.6, -1.75, .5), widget=8, icon="S_Icn_Building_Gate"),
    "Station": House(station, "Gas_Station", "Utility", sign("", 3.35, -3.5, .5), height=7.5, widget=5,
                     icon="S_Icn_Building_Station"),
    "Mint": House(mint, "Casino", "Nightlife", sign(size=.56), widget=7),
    "Tower": House(tower, "Nightclub", "Nightlife", height=14, widget=-9),
    "Gunsmith": House(gunsmith, "Garage", "Utility"),
}


# --- The town that goes on: nothing to buy --------------------------------------------------------------------------------


def town(roof):
    """Seen from two sides only, so the others have no windows."""
    return [box((0, 0, 0), (8.6, SHOP, 8.6), WALL), box((0, SHOP, 0), (8.6, FLOOR, 8.6), WALL, on="Floors"),
            panes((0, .8, -4.31), (7.6, 2), columns=3, copies=2, stepTurn=90),
            panes((0, SHOP + .5, -4.31), (7.6, 1.5), columns=4, on="Floors", copies=2, stepTurn=90)] + on_top(roof)


TOWN = {
    "Town_1": town([box((0, SHOP, 0), (9, .35, 9), TRIM), box((-1.6, SHOP + .3, 1.4), (3, 1.6, 3), WALL)]),
    "Town_2": town([box((0, SHOP, 0), (9.2, 2.6, 9.2), INK, taper=.7), box((2, SHOP + .6, 2), (1, 2.6, 1), WALL)]),
    "Town_3": town([box((0, SHOP, 0), (9, .35, 9), TRIM), round_((1.6, SHOP + 1.3, 1.6), (2.8, 2), WALL, 10),
                    round_((1.6, SHOP + 3.3, 1.6), (3.1, .9), INK, 10, taper=.9),
                    box((1.6, SHOP + .3, 1.6), (1.6, 1.1, 1.6), INK)]),
    "Town_4": town([box((0, SHOP, 0), (9, .3, 9), TRIM), box((0, SHOP + .3, 0), (6.4, 1.6, 6.4), WALL),
                    box((0, SHOP + 1.9, 0), (6.8, .3, 6.8), TRIM)]),
}


# --- Folded of card -------------------------------------------------------------------------------------------------------


GREYS = {INK: .74, IRON: .74, CREAM: 1.08, "white": 1.08, "brass": 1, "#B4603E": .9, "#8E4630": .78, "#5A4A6A": .86,
         "#23252E": .8, "#0E1016": .62, "#17181F": .84, "#2A2C38": .76, "#6A6474": .84, "#3A4258": .74, "#8A93A8": .95,
         "rose": .7, "#8A5A3C": .8}


def card(part):
    """The same shape in the paint 1: windows are pencilled, other colours are shades of it. None for what is too fine."""
    part = dict(part)
    glows = part.pop("glow", 0)
    if part.get("kind") == "Wall":
        if part.get("second") and "lit" not in part and part["size"][1] < .5 or part.get("color") in (INK, "lamplight"):
            return None
        if part.get("second") or glows:
            for name in ("second", "lit"):
                part.pop(name, None)
            return part | {"kind": "Pencil", "color": "#8C8C8C", "paint": 1, "line": .07, "dash": .26}
    if glows and part["color"] == "lamplight" and "kind" not in part:  # a bulb
        return None
    shade = {WALL: .98, TRIM: 1.08, ACCENT: .88}.get(part.get("paint")) or GREYS.get(part.get("color"), .92)
    grey = "#" + f"{round(min(1, shade / 1.08) * 255):02X}" * 3
    part |= {"color": grey, "paint": 1}
    if "second" in part:
        part["second"] = grey
    return part


def write(name, tree):
    def line(value, depth):
        pad = "    " * depth
        if isinstance(value, dict) and depth < 4 and len(json.dumps(value)) > 150:
            return ("{\n" + ",\n".join(f'{pad}    "{key}": {line(item, depth + 1)}' for key, item in value.items())
                    + f"\n{pad}}}")
        if isinstance(value, list) and len(value) > 3 and isinstance(value[0], dict):
            return "[\n" + ",\n".join(f"{pad}    {json.dumps(item)}" for item in value) + f"\n{pad}]"
        return json.dumps(value, ensure_ascii=False)
    write_file(f"templates/houses/{name}.json", "// Made by tools/city/houses.py\n" + line(tree, 0) + "\n")


def lamplight(part):
    """Some windows of the town, which shine at night and are card by day."""
    x, y, z = part["at"]
    return (part | {"at": [x, round(y + .15, 2), round(z - .01, 2)], "size": [7.2, round(part["size"][1] - .3, 2), 0],
                    "color": "#E7E7E7", "second": "#E7E7E7", "paint": 1, "lit": .25, "glow": 1.6})


def fold(name, parts, lights=()):
    offers = {"card": "Model.paint1", "floors": "Model.floors"} | ({"seed": "Model.seed"} if lights else {})
    write(name,
          {"offers": offers,
           "Model": {"floors": 0, "floorHeight": FLOOR, "paint1": "card",
                     "parts": [part for part in map(card, parts) if part] + list(lights)}})


def standing_still(name, thing, at=(0, 0, 0)):
    """What moves, as shapes of the house."""
    at = [a + b for a, b in zip(at, thing.get("position", at))]
    for part in thing.get("Model", {}).get("parts", []):
        yield (part | {"at": [round(a + b, 3) for a, b in zip(part["at"], at)]}
               | ({"on": "Top"} if name.startswith("Top/") else {}))
    if "use" not in thing:
        for child in thing.get("children", {}).values():
            yield from standing_still(name, child, at)


def main():
    for name, house in HOUSES.items():
        parts, things = house.shape()
        model = {"floors": 0, "floorHeight": FLOOR, "paint1": "brick", "paint2": "#E0D0B8", "paint3": "teal",
                 "parts": parts}
        children = {name: thing for name, thing in things.items() if not name.startswith("Top/")}
        children["Top"] = {"children": {name[4:]: thing for name, thing in things.items() if name.startswith("Top/")}}
        offers = {"wall": "Model.paint1", "trim": "Model.paint2", "accent": "Model.paint3", "floors": "Model.floors",
                  "seed": "Model.seed", "sign": "Sign/Sign.text"}
        write(name, {"offers": offers, "Model": model, "children": {"Sign": house.sign, "Light": lamp()} | children})
        fold(name + "_card",
             parts + [part for thing_name, thing in things.items() for part in standing_still(thing_name, thing)])
    for name, parts in TOWN.items():
        fold(name, parts, [lamplight(part) for part in parts if "glow" in part])


if __name__ == "__main__":
    main()
