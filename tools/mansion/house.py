#!/usr/bin/env python3
"""Makes the don's house, cut open: templates/mansion

The house stands on a ground plan of rooms 7 by 7. Columns go to the lower right of the picture, rows to the upper right:
so each room has its walls at +z and -x, and whoever looks at it stands in front of its other two sides. Outer walls are
whole, inner ones are cut at the height of a table. A room has a template for each look: "Locked_Library" under dust
sheets, "Stage_01_Library" as it opens, and two richer ones. Spots are places where somebody of the family has something
to do; what he does there is a movement of content/animations/person.json.
"""
import json
import sys
from dataclasses import dataclass, field
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
from content import write_file
from furniture import *

SIZE, LOW, HIGH, THICK, DOOR = 7, 1.0, 3.3, .22, 1.4
GREY = "#5C5A66", "#52505C", "#4A4854", "#44424E"  # of closed rooms
BACK, LEFT = "z", "x"  # a room's own walls
FRONT = 135  # looks into the player's eyes


@dataclass
class Room:
    type: str
    column: int
    row: int
    colors: tuple  # wallpaper, panels, floor, boards
    furniture: callable  # of a stage
    spots: list = field(default_factory=list)
    doors: dict = field(default_factory=dict)  # in which wall, and how far from its middle
    swing_door: str = ""  # in this wall's door
    stages: tuple = (3,)  # 0 is under dust sheets
    sheets: list = field(default_factory=list)
    things: callable = lambda stage: {}  # what isn't only shapes
    light: dict = field(default_factory=dict)
    tiles: bool = False
    bubble: tuple = (.9, 2.1, 2.6)

    def place(self):
        return [(self.column - 1.5) * SIZE, 0, (self.row - 1) * SIZE]


def spot(does, x, z, turn, y=0, partner=None, **more):
    """With a partner's number he doesn't like to be there alone."""
    if partner:
        more["partner"] = f"Spots/Spot{partner}"
    if does in ("Watches", "Waits"):  # his hands are free
        more |= {"randomiseBlend": True, "blendParameterName": "Pose", "numBlendStates": 3}
    return {"position": [x, y, z], "rotation": [0, turn, 0], "MansionIdleActivity": {"parameterName": does} | more}


# --- Shells -----------------------------------------------------------------------------------------------------------


def floor(room, colors):
    boards = [box((0, -.08, 0), (SIZE, .06, SIZE - .01), colors[2])]  # ends behind what lies on it
    if room.tiles:
        for row in range(SIZE):
            boards.append(box((.5 + row % 2 - SIZE / 2, -.05, row + .5 - SIZE / 2), (1, .05, 1), colors[3],
                              copies=(SIZE + 1 - row % 2) // 2, step=[2, 0, 0]))
        return boards
    return (boards + [box((.5 + i - SIZE / 2, -.05, 0), (.96, .05, SIZE), colors[3 - i], copies=(SIZE + 1 - i) // 2,
                          step=[2, 0, 0])
                      for i in range(2)])


def wall_pieces(side, room):
    """Between the corners and the door: where their middles are, and how wide they are."""
    if side not in room.doors:
        return [(0, SIZE)]
    left, right = SIZE / 2 + room.doors[side] - DOOR / 2, SIZE / 2 - room.doors[side] - DOOR / 2
    return [((left - SIZE) / 2, left), ((SIZE - right) / 2, right)]


def walls(room, colors, locked):
    parts = []
    for side, tall in ((BACK, room.row == 2), (LEFT, room.column == 0)):
        height = HIGH if tall else LOW
        for middle, width in wall_pieces(side, room):
            piece = [box((middle, 0, 0), (width, height, THICK), colors[0]),
                     box((middle, 0, -THICK / 2 - .02), (width, 1.05 if tall else .5, .05), colors[1]),
                     box((middle, height, 0), (width + (.1 if tall else 0), .07, THICK + .1), EDGE)]
            if tall:
                piece.append(box((middle, 1.05, -THICK / 2 - .04), (width, .06, .08), "#6A6874" if locked else BRASS))
            parts += put(piece, (0, 0, SIZE / 2)) if side == BACK else put(piece, (-SIZE / 2, 0, 0), -90)
    if room.row == 0 and room.type != "Foyer":  # the front of the house is cut near the ground
        parts.append(box((0, -.04, -SIZE / 2), (SIZE, .34, .16), EDGE))
    return parts


def swing_door(room):
    side, along = room.swing_door, room.doors[room.swing_door]
    at, turn = ([along, 0, SIZE / 2], 0) if side == BACK else ([-SIZE / 2, 0, along], -90)
    return {"Door": {"use": "mansion/swing_door", "position": at, "rotation": [0, turn, 0]}}


def model(parts, **more):
    return {"Model": more | {"parts": parts}}


def art(room, stage):
    """A room as it looks at this stage."""
    locked = stage == 0
    if room.type == "Garden":
        return garden(locked)
    if room.type == "Garage":
        shell, ground = garage_walls(), garage_floor(stage)
    else:
        colors = GREY if locked else room.colors
        shell, ground = walls(room, colors, locked), floor(room, colors)
    if locked:  # nobody walks there
        return {"Floor": model(ground, castsShadow=False, solid=False), "Walls": model(shell),
                "Sheets": model([part for at, size in room.sheets for part in put(sheet(size), at)], solid=False)}
    children = {"Floor": model(ground, castsShadow=False), "Furniture": model(shell + room.furniture(stage)),
                "Light": {"position": [0, 2.5, -.4], "Lamp": {"radius": 5.2, "strength": 1.1} | room.light}}
    if room.swing_door:
        children |= swing_door(room)
    return children | room.things(stage) | spots(room.spots)


def spots(places):
    return {"Spots": {"children": {f"Spot{i + 1}": place for i, place in enumerate(places)}}}


# --- Rooms that are open from the start -------------------------------------------------------------------------------


def kitchen(stage):
    stove = [box((0, 0, 0), (1.7, .95, .8), "#3A4054"), box((0, .95, 0), (1.74, .06, .84), "#232838"),
             wall((0, .2, -.41), (1.1, .5), "#FF9A4A", glow=.9), rod((-.45, 1.01, 0), (.5, .34, .5), "#B87A4A"),
             rod((.45, 1.01, .05), (.44, .26, .44), STEEL)]
    sink = [box((0, 0, 0), (2.2, .9, .7), "#5E7A6A"), box((0, .9, -.02), (2.3, .07, .76), CREAM),
            rod((.4, .97, 0), (.3, .22, .3), "#C8435A"), rod((.8, .97, .05), (.22, .4, .22), "#4F8F57"),
            ball((-.5, .97, 0), (.3, .26, .3), "#F0C04A")]
    dinner = [ball((-.5, .82, 0), (.6, .24, .5), "#F0DDB4"), ball((.1, .82, .2), (.3, .2, .3), "#C8402F"),
              ball((.4, .82, .1), (.3, .2, .3), "#C8402F"), rod((.75, .82, -.1), (.24, .34, .24), "#2F5A44")]
    return put(stove, (-1.7, 0, 2.95)) + put(sink, (2.1, 0, 3)) + put(table(2.4, 1.3) + dinner, (.5, 0, -1))


def foyer(stage):
    flowers = (round_table(1.1, .8, DARKWOOD, CREAM)
               + [rod((0, .84, 0), (.3, .35, .3), "#5C8AA0"), ball((0, 1.1, 0), (.7, .5, .7), "#C8435A"),
                  ball((.15, 1.25, .1), (.4, .4, .4), "#E46A7E")])
    clock = [box((0, 0, 0), (.7, 2.3, .45), DARKWOOD), rod((0, 1.75, -.24), (.46, .02, .46), CREAM, turn=[-90, 0, 0]),
             box((0, .5, -.23), (.3, .9, .03), BRASS)]
    coats = [rod((0, 0, 0), (.5, .06, .5), DARKWOOD), rod((0, 0, 0), (.07, 1.9, .07), DARKWOOD),
             box((.12, .8, 0), (.34, .9, .24), "#3C5580", taper=.3),
             box((-.14, .85, .05), (.3, .8, .22), "#6E5A3A", taper=.3), rod((0, 1.9, 0), (.5, .05, .5), INK),
             rod((0, 1.93, 0), (.3, .16, .3), INK)]
    return (put(rug(1.9, 6.6, "#8A2E3E")) + put(flowers, (-2.2, 0, 2)) + put(clock, (2.6, 0, 3))
            + put(coats, (2.8, 0, 1.7)))


def office(stage):
    coins = [rod((x * .26 - .6, .9, z * .26 - .2), (.22, round(.08 + .07 * ((x * 3 + z * 5) % 5), 2), .22), "#D4DBE6",
                 sides=8)
             for x in range(4) for z in range(3)]
    counting = desk() + [box((0, .9, 0), (1.4, .02, .8), "#2F5A44"), *coins, *put(lamp(), (1.1, .9, .2))]
    throne = [box((0, 0, 0), (.9, .5, .8), "#6E2C38", cut=.08), box((0, .4, .34), (.92, 1.1, .2), "#8A3A44", cut=.08)]
    safe = [box((0, 0, 0), (1.2, 1.5, 1), "#4A5468", cut=.06),
            rod((0, .8, -.52), (.4, .06, .4), BRASS, turn=[-90, 0, 0]),
            box((0, 1.5, 0), (.9, .3, .6), "#D4DBE6", taper=.2)]
    chairs = [part for x in (-.7, 1.1) for part in put(chair(seat="#2F5A44"), (x, 0, -1.2), 180)]
    return (put(rug(4.4, 4, "#8A3A44"), (.2, 0, -.4)) + put(counting, (.2, 0, .5)) + put(throne, (.2, 0, 1.9))
            + put(safe, (-2.6, 0, 2.6)) + put(shelf(1.8, 1.7, 3), (2.3, 0, 3)) + chairs)


def lounge(stage):
    fire = [box((0, 0, 0), (1, 1.5, 2.4), "#9A8E84"), box((.36, .1, 0), (.4, .9, 1.3), "#1E1824"),
            ball((.5, .1, 0), (.3, .6, .9), "#FF8A3C", glow=1), ball((.55, .1, 0), (.2, .4, .5), "#FFD27A", glow=1),
            box((.05, 1.5, 0), (1.2, .12, 2.7), EDGE)]
    records = [box((0, 0, 0), (.8, .7, .6), DARKWOOD), rod((0, .7, 0), (.5, .05, .5), INK),
               rod((.25, .75, .2), (.5, .5, .5), BRASS, taper=-.7, turn=[-50, 0, 0])]
    low = round_table(1.2, .42, DARKWOOD, PALE) + [rod((.2, .46, 0), (.12, .3, .12), "#C48B2C")]
    return (put(rug(4.6, 4, "#3C5580"), (0, 0, -.2)) + put(fire, (-2.9, 0, 0)) + put(sofa(2.6), (.6, 0, 2.4))
            + put(sofa(1.2, "#2F7F7B", "#24605E"), (2.5, 0, .3), 90) + put(low, (.3, 0, .5))
            + put(records, (2.8, 0, 2.8)))


def gaming_room(stage):
    cards = [wall((x, .83, z), (.16, .24), color, turn=[90, turn, 0])
             for x, z, color, turn in ((-.5, .3, CREAM, 10), (-.3, .35, "#E8A0A0", 30), (.4, -.4, CREAM, -20),
                                       (.2, .1, CREAM, 70))]
    game = (round_table(2.3) + cards
            + [rod((.1, .82, .5), (.2, .12, .2), "#C8435A"), rod((-.2, .82, -.3), (.2, .18, .2), "#3C5580")])
    chairs = [part for x, z, turn in ((0, 1, 0), (-1, 0, -90), (0, -1, 180), (1, 0, 90))
              for part in put(chair(), (.1 + 1.65 * x, 0, -.2 + 1.65 * z), turn)]
    pictures = (put(picture(1.6, 1.1, "#5C8AA0", "#4F7F57"), (-1.6, 1.7, 3.3))
                + put(picture(1, 1.2, "#C48B2C"), (.6, 1.6, 3.3)))
    return (put(rug(4.8, 4.8, "#6E2C48"), (.1, 0, -.2)) + put(game, (.1, 0, -.2)) + chairs + pictures
            + put(cupboard(1.9, 1) + put(bottles(6), (0, 1.07, 0)), (2.3, 0, 2.95)))


def wine_cellar(stage):
    rack = ([box((0, 0, 0), (2.5, 1.6, .5), DARKWOOD)]
            + [rod((-1.08 + i * .31, .2 + row * .36, -.3), (.2, .2, .2), ("#4A7A54", "#7A2E3E")[(i + row) % 2],
                   turn=[-90, 0, 0], sides=8, copies=4, step=[.62, 0, 0])
               for row in range(4) for i in range(2)])
    barrels = [part for at in ((-2.5, 0, -.2), (-2.4, 0, -1.5), (2.5, 0, 2.5)) for part in put(barrel(), at)]
    return put(rack, (-2.05, 0, 2.95)) + barrels + put(table(1.3, .9) + put(bottles(2, .4), (0, .82, 0)), (.6, 0, -.9))


# --- Rooms that open later, and what better furniture does for them -------------------------------------------------------


def war_room(stage):
    houses = [box((x, .94, z), (.3, round(.16 + .1 * ((i * 3) % 4), 2), .3), color)
              for i, (x, z, color) in enumerate([(-.9, .4, "#A9503C"), (-.4, .4, "#2F7F7B"), (.2, .4, CREAM),
                                                 (.8, .4, "#C48B2C"), (-.9, -.3, CREAM), (-.3, -.3, "#6E4468"),
                                                 (.3, -.3, CREAM), (.9, -.3, "#3C5580")])]
    city = [box((0, 0, 0), (2.9, .82, 1.7), DARKWOOD), box((0, .82, 0), (3.2, .09, 2), WOOD),
            box((0, .9, 0), (2.9, .03, 1.7), "#7A8A78"), box((0, .92, .05), (2.9, .02, .16), "#4A5C8C"),
            box((.55, .925, 0), (.1, .02, 1.7), EDGE), *houses, rod((.2, .9, .4), (.04, .5, .04), "#C8435A"),
            ball((.2, 1.36, .4), (.12, .12, .12), "#C8435A")]
    parts = put(city, (0, 0, .1)) + put(board(), (-1.9, 0, 3.1)) + put(radio(), (2.6, 0, 2.9))
    if stage > 1:
        parts += put(rug(4.6, 3.4, "#3C4A6E")) + put(cupboard(.8, 1.5, .6, "#4A5468", STEEL), (2.9, 0, -2.7), 90)
    if stage > 2:
        parts += put(globe(), (-2.7, 0, .6)) + put(floor_lamp(), (2.9, 0, 1.6))
    return parts


def armory(stage):
    tools = [box((-.9, .88, 0), (.5, .3, .4), "#C8435A"), rod((.1, .88, .1), (.34, .1, .34), STEEL),
             rod((.45, .88, -.15), (.24, .12, .24), BRASS), box((.95, .88, .1), (.4, .36, .4), "#4A5468")]
    parts = (put(table(2.9, 1.1, .86, "#4A5468", WOOD) + tools[:1 + stage], (-.3, 0, 1.1))
             + put(crate(1), (2.6, 0, 2.6), 8))
    parts += put([box((0, .8, 0), (3.4 if stage > 1 else 1.7, 1.6, .12), DARKWOOD)],
                 (-.6 if stage > 1 else -1.3, 0, 3.2))
    if stage > 1:
        parts += (put(crate(.8), (2.55, 1, 2.6), 30) + put(crate(.9), (2.7, 0, 1.55), -12)
                  + put(crate(.9) + [ball((0, .75, 0), (.8, .4, .8), STEEL)], (-2.7, 0, -2.4), 10))
    if stage > 2:
        case = [box((0, 0, 0), (1.5, .8, .7), DARKWOOD), box((0, .8, 0), (1.56, .06, .76), BRASS),
                box((0, .86, 0), (1.4, .4, .6), "#7FA6B8", glow=.15), box((0, 1.26, 0), (1.56, .06, .76), BRASS)]
        target = [rod((0, 0, 0), (.5, .06, .5), DARKWOOD), rod((0, 0, 0), (.07, 1.2, .07), DARKWOOD),
                  box((0, .8, 0), (.6, 1, .1), CREAM, cut=.04),
                  rod((0, 1.35, -.07), (.36, .03, .36), "#C8435A", turn=[-90, 0, 0])]
        parts += (put(rug(3.6, 2.2, "#8A2E3E"), (-.2, 0, -1.4)) + put(case, (.6, 0, -2.8), 180)
                  + put(target, (-2.9, 0, 1.7), -60) + put(lamp("#C8435A"), (1, .9, 1.1)))
    return parts


def guns(stage):
    rack = ("TheTypewriter", "DoorOpener", "SewingMachine", "SecondOpinion")[:1 if stage == 1 else 4]
    return {f"Gun{i + 1}": {"use": "guns/" + gun, "position": [-1.35 + i % 2 * 1.5, 1.15 + i // 2 * .55, 3.02],
                            "rotation": [0, 90, 0], "scale": 1.5}
            for i, gun in enumerate(rack)}


def library(stage):
    machine = [box((0, 0, 0), (1.5, .9, .6), DARKWOOD), box((0, .9, 0), (1.6, .06, .7), EDGE),
               rod((-.2, .96, 0), (.5, .7, .5), "#C87A4A"), ball((-.2, 1.6, 0), (.5, .3, .5), BRASS),
               rod((.4, .96, 0), (.14, .12, .14), CREAM, copies=2, step=[.2, 0, .1])]
    velvet = "#6E4468", "#553450"
    parts = (put(shelf(), (-2.2, 0, 3.15))
             + put(rug(3.6, 3.2, "#2F5A54" if stage > 1 else "#5A5A4E", BRASS if stage > 1 else "#7A7460"),
                   (.2, 0, -.2))
             + put(sofa(1.25, *velvet), (-1.3, 0, .6), -40) + put(machine, (2.85, 0, 1.3), 90)
             + put(window(), (2.5, 1.2, 3.3)))
    if stage > 1:
        parts += (put(shelf(), (.15, 0, 3.15)) + put(sofa(1.25, *velvet), (1, 0, .7), 35)
                  + put(floor_lamp(), (-.2, 0, 1.3)))
    if stage > 2:
        parts += (put(globe(), (-2.6, 0, -1.8)) + put(plant(1.1), (2.8, 0, 2.8))
                  + put(shelf(1.8, 1.5, 3), (-3.1, 0, -.6), -90)
                  + put(round_table(.8, .5, DARKWOOD, BRASS)
                        + [box((0, .54, 0), (.3, .08, .4), "#A9503C"), box((0, .62, 0), (.28, .07, .36), "#C48B2C")],
                        (.1, 0, -.6)))
    return parts


def dining_room(stage):
    seats = [(x, z) for z in (1.25, -1.25) for x in (-1, 1)]
    plates = [rod((x * (1.5 if stage > 1 else 1), .82, z * .35), (.34, .03, .34), CREAM, sides=10) for x in (-.6, .6)
              for z in (-1, 1)]
    laid = (table(3.4 if stage > 1 else 2.2, 1.4) + ([box((0, .82, 0), (3.4, .02, .6), "#8A2E3E")] if stage > 1 else [])
            + plates)
    parts = (put(laid) + [part for x, z in seats[:4 if stage > 1 else 2]
                          for part in put(chair(seat="#8A2E3E"), (x, 0, z), 0 if z > 0 else 180)])
    parts += put(cupboard(1.8, 1), (2, 0, 2.98)) + [rod((1.6, 1.07, 2.98), (.3, .4, .3), "#5C8AA0")]
    if stage > 1:
        parts += (put(rug(5.4, 4.6, "#3E5A4C"))
                  + put([rod((0, 0, 0), (.3, .05, .3), BRASS), rod((0, 0, 0), (.06, .4, .06), BRASS),
                         ball((0, .4, 0), (.16, .22, .16), "#FFD27A", glow=1)],
                        (-.1, .84, 0))
                  + put(picture(1.8, 1.2, "#8A5A3A", "#C48B2C"), (-3.3, 1.6, 0), -90))
    if stage > 2:
        parts += (put(plant(1.2), (-2.7, 0, 2.8)) + put(floor_lamp(), (-2.8, 0, -2.6))
                  + put(picture(1.1, 1.3, "#5C8AA0", "#4F7F57"), (-3.3, 1.6, 2), -90)
                  + put([rod((0, 0, 0), (.3, .05, .3), BRASS), rod((0, 0, 0), (.06, .5, .06), BRASS),
                         ball((0, .5, 0), (.16, .22, .16), "#FFD27A", glow=1)],
                        (.8, .84, 0))
                  + put(bottles(4), (2.3, 1.07, 2.98)))
    return parts


def art_room(stage):
    easel = [box((0, 0, .1), (.08, 1.8, .08), WOOD), box((-.3, 0, 0), (.08, 1.3, .08), WOOD, copies=2, step=[.6, 0, 0]),
             box((0, .7, -.08), (1.1, .9, .06), CREAM), ball((.1, .95, -.1), (.5, .4, .06), "#C8435A"),
             ball((-.2, .85, -.1), (.4, .3, .06), "#2F7F7B")]
    figure = [box((0, 0, 0), (.7, .9, .7), "#9A8E84"), rod((0, .9, 0), (.4, .6, .4), CREAM, taper=.3),
              ball((0, 1.45, 0), (.34, .4, .34), CREAM)]
    return (put(easel, (-1.4, 0, .8), -20) + put(figure, (1.6, 0, 1.8)) + put(figure, (2.6, 0, -1.6))
            + put(picture(1.8, 1.3, "#5C8AA0", "#C48B2C"), (-1.4, 1.5, 3.3))
            + put(picture(1.2, 1.4, "#6E4468", "#E46A7E"), (1.2, 1.5, 3.3))
            + put(picture(1.5, 1.2, "#4F7F57", "#C48B2C"), (-3.3, 1.6, -.8), -90)
            + put(rug(3, 3, "#5C8AA0"), (-.2, 0, -.4)))


def gym(stage):
    bench = [box((0, .35, 0), (.5, .12, 1.6), "#8A2E3E", cut=.06),
             box((0, 0, -.6), (.4, .35, .1), INK, copies=2, step=[0, 0, 1.2]),
             box((-.42, 0, .5), (.08, .87, .12), INK, copies=2, step=[.84, 0, 0])]  # the bar lies on these
    weights = ([rod((0, 0, 0), (.08, 2, .08), STEEL, turn=[0, 0, 90])]
               + [rod((-x, 0, 0), (.6, .14, .6), INK, turn=[0, 0, 90]) for x in (.25, 1.75)])
    sack = [rod((0, 0, 0), (.5, .06, .5), INK), rod((0, 0, 0), (.08, .5, .08), STEEL),
            rod((0, .5, 0), (.5, 1.2, .5), "#8A5A3A")]
    ring = ([box((0, 0, 0), (2.4, .12, 2.4), "#3C5580"), box((0, .12, 0), (2.1, .02, 2.1), CREAM)]
            + [rod((x * 1.1, 0, z * 1.1), (.1, .9, .1), "#C8435A") for x in (-1, 1) for z in (-1, 1)])
    return (put(bench, (-1.6, 0, 1.8)) + put(weights, (-.6, .85, 2.3)) + put(sack, (2.4, 0, 2.4))
            + put(ring, (1.4, 0, -1.2)) + put(picture(1.4, 1.1, "#C48B2C", "#A9503C"), (.4, 1.7, 3.3)))


# --- The garage leans against the house; the garden lies before it ----------------------------------------------------------


def garage_walls():
    back = [box((0, 0, 0), (7, 2.3, .22), "#8A8478"), box((0, 2.3, 0), (7.1, .07, .32), EDGE)]
    side = ([box((-3.5, 0, z), (.22, LOW, 2.8), "#8A8478") for z in (-2.1, 2.1)]
            + [box((-3.5, LOW, z), (.32, .07, 2.8), EDGE) for z in (-2.1, 2.1)])
    return put(back, (0, 0, 3.5)) + side


def garage_floor(stage):
    marks = [box((0, -.05, 0), (6.4, .04, .2), "#C9A052", copies=2, step=[0, 0, 2.6])] if stage else []
    return [box((0, -.08, 0), (7, .06, 7), "#5E5C66" if stage else GREY[2])] + marks


def garage(stage):
    tyres = [rod((0, 0, 0), (.8, .22, .8), "#23283A", copies=4 if stage > 1 else 2, step=[0, .24, 0])]
    parts = put(tyres, (-2.6, 0, 2.6))
    if stage > 1:
        parts += put([box((0, 0, 0), (1.6, .9, .5), "#B5383E"), box((0, .9, 0), (1.7, .05, .6), STEEL),
                      box((-.3, .95, 0), (.4, .2, .3), "#3A4054")],
                     (1.8, 0, 3))
    if stage > 2:
        pump = [box((0, 0, 0), (.6, 1.5, .5), "#2F7F7B", cut=.06),
                ball((0, 1.5, 0), (.5, .5, .5), "lamplight", glow=.9), wall((0, .9, -.26), (.36, .3), CREAM)]
        parts += put(pump, (-.6, 0, 3)) + put([box((0, 0, 0), (2.4, .8, .06), INK),
                                               wall((0, .15, -.04), (2, .5), "#FF8A6A", columns=6, gap=.3, glow=1)],
                                              (.4, 1.35, 3.34)) + put(tyres, (-1.7, 0, 2.8))
    return parts


def cars(stage):
    return {"Car": {"use": "street/car", "position": [.2, 0, -.2], "rotation": [0, 90, 0]}
            | ({"body": "#B5383E", "roof": "#7A2A34"} if stage > 1 else {"body": "#5A6478", "roof": "#3A4054"})}


FOUNTAIN = 8, .5


def garden(locked):
    beds = ((-9.6, 2.6, 8), (-9.6, .9, 8), (-9.6, -.8, 8), (-9.6, -2.5, 8), (-2.4, 2.6, 8), (-2.4, .9, 8),
            (-2.4, -.8, 8), (-2.4, -2.5, 8), (12.6, 2.6, 4), (12.6, -2.6, 4))
    lawn = [box((-5.8, -.1, 0), (16.4, .06, 9), "#34463E" if locked else "#3A5A48"),
            box((9.3, -.1, 0), (9.4, .06, 9), "#34463E" if locked else "#3A5A48"),
            rod((FOUNTAIN[0], -.045, FOUNTAIN[1]), (5.6, .03, 5.6), "#8A7E78", sides=20),
            box((5, -.05, FOUNTAIN[1]), (1.6, .03, 1.2), "#8A7E78")]
    children = {"Lawn": model(lawn, castsShadow=False, solid=not locked),
                "Roses": model([part for x, z, count in beds for part in put(roses(count, not locked), (x, 0, z))],
                               solid=not locked)}
    fountain = {"use": "street/fountain", "position": [FOUNTAIN[0], 0, FOUNTAIN[1]], "scale": .62}
    if locked:  # and dry
        basin = [rod((0, 0, 0), (5.2, .6, 5.2), "#9A94A4", sides=20),
                 rod((0, .5, 0), (4.6, .14, 4.6), "#4A4854", sides=20),
                 rod((0, .4, 0), (.5, 1.5, .5), "#9A94A4", taper=.2),
                 rod((0, 1.8, 0), (1.8, .22, 1.8), "#B4AEBC", sides=16)]
        return children | {"Fountain": {"position": fountain["position"], "scale": .62} | model(basin, solid=False)}
    lights = {f"Light{i + 1}": {"position": [x, 2, z], "Lamp": {"radius": radius, "strength": .9}}
              for i, (x, z, radius) in enumerate(((-9, 0, 4.5), (-2.5, 0, 4.5), (8.4, -.2, 5)))}
    return children | {"Fountain": fountain} | lights | spots(ROOMS["Garden"].spots)


# --- The ground plan ----------------------------------------------------------------------------------------------------

SEATED = {"minActivityDuration": 40, "maxActivityDuration": 120}
CANDIDATE = {"isHiredActivity": False, "canFidget": True}
LATER = 0, 1, 2, 3

# In the order in which they can be looked through.
ROOMS = {room.type: room for room in [
    Room("Foyer", 2, 0, ("#7A3E48", "#4E2A36", "#C9BCA4", "#3A3444"), foyer, tiles=True, doors={BACK: 0, LEFT: 0},
         swing_door=LEFT,
         spots=[
             spot("Watches", -1.9, -2.6, 90),
             spot("SmellsRoses", -1.25, 2.45, 245),
             spot("Drinks", 1.7, 2.3, 200),
             spot("Watches", 2.5, -2.5, 300),
             # Side by side in the picture, so that nobody's bubble hides another's time.
             spot("Waits", -1.2, -2, FRONT, **CANDIDATE),
             spot("Waits", .6, -1.4, FRONT, **CANDIDATE),
             spot("Waits", 1.9, -.2, FRONT, **CANDIDATE),
         ]),
    Room("Office", 3, 0, ("#3E5A4C", "#5A3A2C", "#6E4A34", "#7A543C"), office, doors={LEFT: 0},
         light={"color": "#FFE0A8", "strength": 1.2}, bubble=(-2.6, 2.1, 2.6),
         spots=[
             spot("Counts", .2, 1.65, 180, **SEATED),
             spot("Sits", -.7, -1.1, 0, **SEATED),
             spot("Sits", 1.1, -1.1, 0, **SEATED),
             spot("Watches", -2.4, 1.35, FRONT),
             spot("Drinks", 2.6, -.3, 245),
         ]),
    Room("Kitchen", 1, 0, ("#B9C4A0", "#E6DCC0", "#8C8478", "#B8AC98"), kitchen, tiles=True, doors={BACK: 0, LEFT: 0},
         swing_door=LEFT, light={"color": "#FFD9A0"},
         spots=[
             spot("Cooks", -1.6, 2.05, 0),
             spot("Works", .4, .05, 180),
             spot("Works", 2, 2.2, 0),
             spot("Drinks", 1, -2.15, 0),
             spot("Drinks", -2.4, -2.2, 60),
         ]),
    Room("Lounge", 1, 1, ("#8A4A52", "#5A3440", "#6E4A38", "#7A5440"), lounge, doors={BACK: -2.1},
         light={"strength": .9},
         things=lambda stage: {"FireLight": {"position": [-2, .8, 0],
                                             "Lamp": {"radius": 3.4, "strength": 1.3, "color": "#FF9A4A"}}},
         spots=[
             spot("Argues", -.8, -1.4, 90, partner=2),
             spot("Refuses", .7, -1.4, 270, partner=1),
             spot("Sits", 0, 2.2, 180, **SEATED),
             spot("Sits", 1.2, 2.2, 180, **SEATED),
             spot("Reads", 2.3, .3, 270, **SEATED),
             spot("Watches", -1.7, .4, 260),
         ]),
    Room("GamingRoom", 1, 2, ("#2F6A62", "#5A3A2C", "#6A4638", "#744E3E"), gaming_room, doors={LEFT: -2.3},
         light={"radius": 4.4, "strength": 1.25},
         spots=[
             *[spot("PlaysCards", round(.1 + 1.55 * x, 2), round(-.2 + 1.55 * z, 2), turn, partner=partner, **SEATED)
               for x, z, turn, partner in ((0, 1, 180, 4), (-1, 0, 90, 1), (0, -1, 0, 2), (1, 0, 270, 3))],
             spot("Drinks", 2.3, 2.1, 0),
             spot("Watches", -1.7, 2.5, 0),
         ]),
    Room("WineCellar", 0, 0, ("#7A6E78", "#5E5460", "#6A6068", "#746A70"), wine_cellar, doors={BACK: 0},
         light={"radius": 4.2, "strength": .9},
         spots=[
             spot("Drinks", .6, .05, 180),
             spot("Drinks", .6, -1.85, 0),
             spot("Watches", -1.9, 2.2, 0),
             spot("Works", -1.55, -1.3, 270),
         ]),
    Room("Garden", 0, 0, (), garden, stages=(0, 1), bubble=(FOUNTAIN[0] - .2, 1.9, FOUNTAIN[1]),
         spots=[spot("SmellsRoses", -2.4, .05, 180), spot("Watches", 6.2, -1.6, 60)]),
    Room("Armory", 3, 1, ("#7A6A58", "#4E4438", "#5A5650", "#66625A"), armory, stages=LATER, things=guns,
         doors={LEFT: 0}, bubble=(-2.6, 2.1, 2.6), spots=[spot("Works", -.5, 2.1, 180)],
         sheets=[((-.3, 0, 1), (2.6, .9, 1.1)), ((2.3, 0, 2.2), (1.1, 1.3, 1)), ((-2.2, 0, -2), (.9, .8, .9))]),
    Room("WarRoom", 2, 1, ("#39445E", "#2A3148", "#4E4A58", "#585462"), war_room, stages=LATER,
         doors={BACK: 0, LEFT: -2.2}, swing_door=BACK, light={"color": "#FFE7B8", "radius": 4.6, "strength": 1.25},
         spots=[spot("Plans", -.9, 1.65, 180), spot("Watches", 1.1, 1.65, 180)],
         sheets=[((0, 0, .1), (3, .9, 1.8)), ((-2, 0, 3), (2.2, 1.6, .5)), ((2.6, 0, 2.8), (.9, 1.2, .6))]),
    Room("Library", 2, 2, ("#4E4A6E", "#5A3A2C", "#6E4A38", "#7A5440"), library, stages=LATER, bubble=(-2.6, 2.1, 2.6),
         spots=[spot("Reads", -1.2, .5, 140, **SEATED)],
         sheets=[((-2, 0, 3), (2.2, 2.4, .6)), ((-1.2, 0, .6), (1.3, 1, 1.1)), ((2.7, 0, 1.3), (.7, 1.5, 1.5))]),
    Room("Garage", 4, 1, (), garage, stages=LATER, things=cars, light={"strength": 1.1}, bubble=(-2.6, 2.1, 2.6),
         spots=[spot("Works", 1.2, -1.75, 0)],
         sheets=[((.2, 0, -.2), (3.2, 1.2, 1.5)), ((-2.6, 0, 2.6), (.9, .9, .9))]),
    Room("DiningRoom", 0, 1, ("#6E3A44", "#5A3A2C", "#6E4A34", "#7A543C"), dining_room, stages=LATER, doors={BACK: 0},
         bubble=(1, 1.9, -1), spots=[spot("Dines", -1, 1.15, 180, **SEATED)],
         sheets=[((0, 0, 0), (3.2, .9, 1.6)), ((-.9, 0, 1.6), (.8, 1.2, .7)), ((.9, 0, 1.6), (.8, 1.2, .7)),
                 ((2.4, 0, -1.6), (1, 1.5, .8))]),
    Room("ArtRoom", 0, 2, ("#A89A8A", "#7A6A5C", "#7A6450", "#86705A"), art_room, stages=(0, 1), bubble=(2, .6, -2),
         spots=[spot("Paints", -1.2, -.1, 340)],
         sheets=[((-1.6, 0, 1.8), (.9, 1.9, .5)), ((.4, 0, 2.2), (.9, 1.9, .5)), ((1, 0, -.8), (1.2, 1, 1.2))]),
    Room("Gym", 3, 2, ("#5E6E7A", "#3A4054", "#8A7458", "#967F62"), gym, stages=(0, 1), doors={LEFT: -2.2},
         bubble=(0, 1, 0), spots=[spot("Lifts", -1.6, -.8, FRONT)],
         sheets=[((-1, 0, 1), (2.2, .9, 1)), ((1.8, 0, 2), (.8, 1.8, .8)), ((1, 0, -1.4), (1.6, .7, 1))]),
]}


def in_house(room):
    """The room's object, which carries one of its looks."""
    place, tap = room.place(), {"center": [0, .5, 0], "size": [SIZE, 1, SIZE]}
    if room.type == "Garden":
        place, tap = [0, 0, -15], {"center": [FOUNTAIN[0], .5, 0], "size": [SIZE, 1, SIZE]}
    is_static = room.stages == (3,)
    effects = {} if is_static else {"upgradeLoopingPfxTemplate": "template:mansion/work",
                                    "upgradeCompletePfxTemplate": "template:mansion/new_furniture"}
    thing = {"position": place, "layer": "Building", "BoxCollider": tap,
             "FTUE_Step_CameraControllerFocusPoint": {"CameraFocusPoint": "Mansion_" + room.type},
             "MansionRoomArt": {"type": room.type, "staticArt": is_static, "bubblePlace": room.type + "/Bubble"}
             | effects,
             "children": {"Bubble": {"position": list(room.bubble)}}}
    if is_static:
        thing["children"]["Art"] = {"use": f"mansion/rooms/Stage_03_{room.type}"}
    if room.type == "Garden":
        thing["children"]["Beds"] = {"BoxCollider": {"center": [-5.8, .5, 0], "size": [16.4, 1, 9]}}
    return thing


def write(name, tree, comment):
    def line(value, depth):
        pad = "    " * depth
        if isinstance(value, dict) and len(json.dumps(value)) > 130:
            return ("{\n" + ",\n".join(f'{pad}    "{key}": {line(item, depth + 1)}' for key, item in value.items())
                    + f"\n{pad}}}")
        if isinstance(value, list) and len(value) > 3 and isinstance(value[0], (dict, str)):
            return "[\n" + ",\n".join(f"{pad}    {json.dumps(item)}" for item in value) + f"\n{pad}]"
        return json.dumps(value, ensure_ascii=False)
    write_file(f"templates/mansion/{name}.json",
               f"// {comment} Made by tools/mansion/house.py\n" + line(tree, 0) + "\n")


def main():
    looks = []
    for room in ROOMS.values():
        for stage in room.stages:
            looks.append(f"Stage_{stage:02}_{room.type}" if stage else "Locked_" + room.type)
            write("rooms/" + looks[-1], {"children": art(room, stage)}, "A room of the mansion.")
    static = [room.type for room in ROOMS.values() if room.stages == (3,)]
    path = {"Path": model([box((3.5, -.1, -15), (2.2, .08, 9), "#8A7E78"),
                           box((3.5, -.06, -10.62), (3.2, .06, .2), EDGE)],
                          castsShadow=False)}
    rooms = {room.type: in_house(room) for room in ROOMS.values()}
    write("house",
          {"NavigationSurface": {}, "FTUE_Step_CameraControllerFocusPoint": {"CameraFocusPoint": "Mansion_Intro"},
           "MansionArt": {"rooms": list(rooms), "otherRoomsWithIdleActivities": static},
           "children": rooms | path},
          "The family's house, cut open.")


if __name__ == "__main__":
    main()
