#!/usr/bin/env python3
"""Makes the figures of the family and the models of their guns: templates/people/family and guns.

Each figure wears what its portrait does, cut for somebody 1.8 high who looks along z (content/templates/people/person.json).
"""
import json
import math
import re
import sys
from pathlib import Path

TOOLS = Path(__file__).resolve().parents[1]
sys.path += [str(TOOLS), str(TOOLS / "pictures")]
from content import write_file
from guns import GUNS
from paper import mix
from people import BOSSES, BRASS, CREAM, CRIMSON, DEBTORS, HAIR, INK, PEOPLE, ROSE, SKIN
from shapes import ball, box, cylinder, wall
from things import GEAR, GIFTS, IDLE_SKILLS, PERKS, WEAPONS


def round_(y, width, height, color, taper=0, depth=None, z=0, sides=12, **more):
    return cylinder((0, y, z), (width, height, depth or width), color, sides=sides,
                **({"taper": taper} if taper else {}), **more)


def flat(at, size, color, turn=(0, 180, 0), **more):
    """A piece of paper, seen from the front."""
    return wall(at, size, color, turn=[*turn], **more)


HEAD_SIZE = 1.25  # a little large, so that people are known from afar
NECK = .08


# --- The head: its lowest point is a little below 0, the face at z 0.18 ----------------------------------------------

WIDTHS = {"oval": .35, "square": .38, "round": .39, "long": .33, "heart": .34, "heavy": .42}


def hair(kind, c, under_hat):
    dark = mix(c, "#2A1830", .3)
    cap = [ball((0, .1, -.03), (.4, .3, .37), c)] if not under_hat else []
    back = [ball((0, .03, -.045), (.39, .32, .34), c)]
    if kind == "bald":
        return [ball((0, .02, -.05), (.42, .2, .34), c)]
    if kind == "slick":
        return (back + [ball((0, .12, -.04), (.41, .32, .4), c),
                        box((0, .36, -.02), (.2, .04, .3), mix(c, CREAM, .25), cut=.06)])
    if kind == "parted":
        return back + cap + [box((-.06, .31, .08), (.26, .08, .16), dark, turn=[0, 0, 10], cut=.05)]
    if kind == "curly":
        return (back + [ball((.17 * math.cos(a), .22 + .05 * math.sin(3 * a), -.03 + .16 * math.sin(a)), (.2, .2, .2),
                             c if i % 2 else dark, 8)
                        for i, a in enumerate(i * math.pi / 4 for i in range(8))]
                + [ball((0, .26, -.02), (.28, .2, .28), c)])
    if kind == "plait":  # over the shoulder
        return (back + [ball((0, .1, -.03), (.4, .3, .37), c)]
                + [ball((.19, .02 - .1 * i, .02 + .045 * i), (.12, .13, .12), c if i % 2 else dark, 6)
                   for i in range(6)]
                + [ball((.19, -.56, .25), (.09, .07, .08), CRIMSON, 6)])
    if kind == "afro":
        return [ball((0, -.03, -.15), (.66, .64, .6), c, 12), ball((0, .2, -.02), (.46, .3, .36), c, 12)]
    if kind == "updo":
        return back + cap + [ball((0, .33, -.08), (.24, .22, .24), dark)]
    if kind == "fringe":
        return (cap + [box((0, -.04, -.07), (.5, .36, .3), c, cut=.1),
                       box((0, .21, .1), (.38, .08, .16), dark, cut=.05)])
    if kind == "bob":
        return cap + [box((0, -.04, -.07), (.5, .36, .3), c, cut=.1, taper=.15)]
    curls = [ball((s * (.21 + .03 * (i % 2)), .12 - .13 * i, -.06), (.18, .2, .24), c if s > 0 else dark, 8)
             for s in (-1, 1) for i in range(4)]
    if kind == "waves":
        return back + cap + curls + [box((0, -.28, -.16), (.4, .5, .12), dark, cut=.04)]
    if kind == "long":
        return (cap + [box((0, -.5, -.17), (.46, .8, .12), dark, cut=.05)]
                + [box((s * .2, -.46, -.03), (.1, .72, .24), c, cut=.04) for s in (-1, 1)])
    return back + cap  # short


def hat(kind, c, band=BRASS, feather=None):
    light = mix(c, CREAM, .1)
    dark = mix(c, "#2A1830", .3)

    def brimmed(brim, height, y=.23):
        return [round_(y, brim, .035, light, depth=brim * 1.05, sides=14), round_(y + .03, .42, .075, band, depth=.44),
                round_(y + .1, .41, height, c, .2, .43)]
    if kind == "fedora":
        return brimmed(.7, .17) + [box((0, .48, 0), (.09, .03, .3), dark)]
    if kind == "trilby":
        return (brimmed(.56, .2)
                + ([box((.2, .3, .04), (.03, .32, .08), feather, turn=[0, 0, -14])] if feather else []))
    if kind == "homburg":
        return (brimmed(.62, .16)
                + [box((s * .3, .235, 0), (.04, .07, .4), light, cut=.01) for s in (-1, 1)])
    if kind == "bowler":
        return [round_(.22, .56, .04, light, sides=14), ball((0, .1, 0), (.44, .44, .44), c, 12),
                round_(.25, .445, .06, band)]
    if kind == "boater":
        return [round_(.23, .72, .03, mix(c, "#FFFFFF", .25), sides=14), round_(.26, .43, .16, c),
                round_(.26, .44, .09, band)]
    if kind == "top":
        return [round_(.23, .6, .035, light, sides=14), round_(.26, .41, .4, c), round_(.26, .42, .08, band)]
    if kind == "flat":
        return [ball((0, .14, -.02), (.47, .27, .46), c),
                box((0, .22, .18), (.34, .035, .18), dark, cut=.06, turn=[14, 0, 0]),
                ball((0, .39, -.02), (.05, .04, .05), dark, 6)]
    if kind == "driver":
        return [round_(.2, .42, .08, band), round_(.27, .52, .13, c, sides=14),
                box((0, .2, .2), (.34, .03, .16), INK, cut=.06, turn=[16, 0, 0]),
                box((0, .26, .235), (.06, .07, .03), BRASS)]
    if kind == "cloche":
        return [ball((0, .07, -.02), (.45, .44, .45), c, 12), round_(.17, .5, .05, mix(c, CREAM, .15), .1, sides=14),
                round_(.22, .46, .06, band), ball((-.2, .2, .12), (.1, .1, .08), mix(band, CREAM, .3), 6)]
    if kind == "wide":
        return [round_(.22, .98, .03, light, depth=.86, sides=16), round_(.25, .42, .07, band),
                round_(.31, .41, .12, c, .25)]
    if kind == "beret":
        return [ball((.05, .19, -.03), (.56, .22, .5), c, 12), round_(.19, .41, .05, dark),
                box((.05, .4, -.03), (.03, .05, .03), dark)]
    if kind == "fur":
        return ([ball((0, .2, -.02), (.44, .3, .44), band, 10), round_(.17, .56, .17, c, sides=9),
                 round_(.19, .5, .17, light, sides=7)]
                + [box((s * .22, -.1, -.03), (.08, .34, .22), c, cut=.03) for s in (-1, 1)])
    if kind == "turban":
        return [ball((0, .12, -.02), (.48, .42, .46), c, 12),
                box((-.08, .23, .12), (.34, .07, .16), dark, turn=[0, 0, 24], cut=.05),
                box((.08, .2, .12), (.34, .07, .16), mix(c, CREAM, .15), turn=[0, 0, -24], cut=.05),
                box((0, .26, .2), (.08, .1, .04), band, cut=.02)]
    raise KeyError(kind)


def beard(kind, c):
    if kind == "stubble":
        return []
    if kind == "pencil":
        return [flat((0, .055, .194), (.15, .022), c)]
    if kind == "chevron":
        return [box((0, .05, .17), (.16, .04, .04), c, taper=.3)]
    if kind == "handlebar":
        return ([box((0, .05, .17), (.17, .035, .04), c)]
                + [box((s * .1, .05, .16), (.035, .08, .035), c, turn=[0, 0, -20 * s]) for s in (-1, 1)])
    if kind == "walrus":
        return [box((0, .015, .16), (.2, .075, .06), c, taper=.3)]
    if kind == "goatee":
        return [box((0, -.05, .13), (.11, .12, .08), c),
                box((0, .055, .17), (.15, .03, .03), c)]
    if kind == "full":
        return [box((0, -.12, .03), (.3, .17, .3), c, cut=.09),
                box((0, .05, .17), (.17, .035, .04), c)]
    if kind == "icicles":
        return (beard("full", c) + [box((0, -.22, .07), (.24, .2, .2), c, cut=.06)]
                + [cylinder((x, y, .15), (.05, high, .05), "#CFE8F4", turn=[180, 0, 0], taper=.9, sides=5)
                   for x, y, high in ((-.1, -.14, .14), (-.035, -.18, .2), (.035, -.18, .16), (.1, -.14, .18))])
    if kind == "whiskers":
        return [ball((s * .18, y, .05), (.13, .17, .2), c, 7) for s in (-1, 1) for y in (.03, -.07)]
    if kind == "chops":
        return [box((s * .165, -.01, .05), (.06, .17, .16), c, cut=.02) for s in (-1, 1)]
    raise KeyError(kind)


def glasses(c, glass):
    return ([flat((s * .07, .1, .205), (.1, .09), c) for s in (-1, 1)]
            + [flat((s * .07, .115, .208), (.07, .06), glass) for s in (-1, 1)]
            + [flat((0, .145, .205), (.06, .015), c)])


def on_the_face(thing):
    def stick(length, width, color, tip=None):
        """In the corner of the mouth."""
        return ([cylinder((-.03, .035, .2), (width, length, width), color, turn=[0, 0, 78], sides=6)]
                + ([ball((-.03 - length, .035 + length * .18, .2), (.045, .045, .045), tip, 6)] if tip else []))
    return {
        "glasses": glasses(INK, "#DDE6EA"),
        "gold_glasses": glasses(BRASS, "#EDE6D0"),
        "dark_glasses": [flat((s * .075, .1, .205), (.13, .075), INK) for s in (-1, 1)]
                        + [flat((0, .15, .204), (.3, .02), INK)],
        "monocle": [flat((-.07, .09, .205), (.11, .11), BRASS), flat((-.07, .107, .208), (.075, .075), "#DDE6EA")],
        "patch": [flat((-.07, .09, .205), (.12, .1), INK), flat((0, .19, .2), (.36, .02), INK, (0, 180, 12))],
        "eye_scar": [flat((-.07, .05, .204), (.02, .18), "#8E3A34")],
        "scar": [flat((.09, .03, .19), (.09, .02), "#8E3A34", (0, 180, 40))],
        "plaster": [flat((0, .07, .206), (.14, .04), CREAM, (0, 180, -8))],
        "cigar": stick(.17, .045, "#6B3F22", "#F08A3C"),
        "holder": stick(.2, .02, INK, CREAM),
        "toothpick": stick(.11, .016, "#E9D3A0"),
        "earrings": [ball((s * .19, -.02, .03), (.05, .09, .05), "#F6C945", 6) for s in (-1, 1)],
        "hoops": [cylinder((s * .23, .01, .03), (.09, .02, .09), "#F6C945", turn=[0, 0, 90], sides=10)
                  for s in (-1, 1)],
        "goggles": [round_(.23, .415, .05, "#3A2A22", depth=.39)]
                   + [cylinder((s * .08, .26, .125), (size, high, size), color, turn=[75, 0, 0], sides=10)
                      for s in (-1, 1) for size, high, color in ((.14, .055, BRASS), (.1, .065, "#5E8E9C"))],
        "blush": [flat((s * .12, .055, .17), (.055, .035), "#D98078", (0, 180 - 30 * s, 0)) for s in (-1, 1)],
    }.get(thing, [])


def head(person, skin):
    eyes, brows, _, mouth = person.look
    width = WIDTHS[person.face]
    hair_colour = HAIR[person.hair[1]]
    brow_colour = mix(hair_colour, INK, .3)
    tilt = {"angry": 16, "sad": -14}.get(brows, 0)
    lips = {"red": "#C22E44", "pout": "#A83850"}.get(mouth, mix(skin, "#7A2A30", .5))
    jaw = {"stubble": mix(skin, INK, .28), "full": hair_colour}.get(person.beard[0] if person.beard else None)
    shapes = [ball((0, -.04, 0), (width, .42, .37), skin)]
    if person.face in ("heavy", "square"):
        shapes.append(box((0, -.03, .01), (width * .86, .16, .31), jaw or skin, cut=.07))
    if jaw:
        shapes.append(ball((0, -.06, .008), (width + .008, .21, .37), jaw))
    shapes += [flat((s * .07, .115, .192), (.055, .055 if eyes != "wide" else .075), INK) for s in (-1, 1)]
    shapes += [flat((s * .075, .19, .19), (.09, .034 if brows == "thick" else .02), brow_colour, (0, 180, -tilt * s))
               for s in (-1, 1)]
    shapes.append(box((0, .065, .17), (.05, .07, .06), mix(skin, "#2A1830", .16), taper=.5))
    shapes.append(flat((0, .022, .188), ({"grin": .14, "gold": .14, "smile": .12}.get(mouth, .09),
                       .035 if mouth in ("grin", "gold") else .026), CREAM if mouth in ("grin", "gold") else lips))
    shapes += hair(*person.hair[:1], hair_colour, bool(person.hat))
    if person.beard:
        shapes += beard(person.beard[0], HAIR.get(person.beard[1], INK))
    for thing in person.things:
        shapes += on_the_face(thing)
    return shapes


# --- Clothes: the chest is 0.76 high, its front at z 0.2 -------------------------------------------------------------

LEAN = (2.5, 180, 0)


def body(c, width, depth=.4):
    return [box((0, 0, 0), (width, .76, depth), c, cut=.1, taper=.16)]


def shirt(linen, neckwear=None):
    return ([flat((0, .42, .2), (.2, .33), linen, LEAN)]
            + ([flat((0, .4, .209), (.08, .33), neckwear, LEAN)] if neckwear else []))


def lapels(c):
    return [flat((s * .11, .4, .206), (.05, .34), c, (2.5, 180, 14 * s)) for s in (-1, 1)]


def skirt(c, length=.4, width=.74):
    return [cylinder((0, .36 - length * 1.8, 0), (width, length * 1.8, width * .78), c, taper=.42, sides=10)]


def clothes(person, skin):
    """What covers the chest, and the colours of sleeves and legs."""
    cut, c, *others = person.clothes
    others += [None] * (3 - len(others))
    wide = person.width or {"dress": 76, "blouse": 80}.get(cut, 94)
    width = .5 if wide <= 84 else .72 if wide >= 104 else .6
    dark, light = mix(c, "#2A1830", .35), mix(c, CREAM, .14)
    if cut in ("suit", "pinstripe", "tuxedo"):
        linen = others[1] or CREAM
        stripes = ([flat((-.195, .03, .2), (.012, .7), mix(c, CREAM, .45), LEAN, copies=7, step=[.065, 0, 0])]
                   if cut == "pinstripe"
                   else [])
        tie = others[0] or (INK if cut == "tuxedo" else ROSE)
        knot = [box((s * .045, .66, .185), (.08, .07, .03), tie, turn=[0, 0, 12 * s])
                for s in (-1, 1)] if cut == "tuxedo" else []
        front = shirt(linen, None if knot else tie) + lapels(light if cut == "tuxedo" else dark)
        return body(c, width) + stripes + front + knot, c, dark
    if cut == "waistcoat":
        return body(c, width) + shirt(CREAM, others[0] or ROSE), CREAM, dark
    if cut == "braces":
        return (body(c, width) + [flat((s * .14, .02, .211), (.05, .7), others[0], LEAN) for s in (-1, 1)]
                + [flat((0, .5, .2), (.14, .24), light, LEAN)],
                c, "#4A4238")
    if cut == "trench_coat":
        tails = box((0, -.4, 0), (width * 1.12, .5, .46), c, cut=.1, taper=.1)
        belt = box((0, .08, 0), (width * 1.02, .07, .43), dark, cut=.1)
        collar = box((0, .68, -.02), (.44, .12, .32), light, cut=.08)
        return body(c, width) + [tails] + shirt(CREAM, others[0]) + lapels(light) + [belt, collar], c, dark
    if cut == "turtleneck":
        jacket = others[0]
        front = [flat((0, .06, .2), (.22, .69), c, LEAN)] + lapels(mix(jacket, CREAM, .15)) if jacket else []
        return body(jacket or c, width) + front + [round_(.7, .28, .12, light)], jacket or c, mix(jacket or c, INK, .55)
    if cut == "leather":
        collar = box((0, .67, -.03), (.42, .1, .3), light, cut=.06)
        return body(c, width) + shirt(others[0]) + lapels(light) + [collar], c, "#2E3242"
    if cut == "apron":  # the sleeves are rolled up
        bib = [flat((0, .02, .212), (.4, .52), c, LEAN),
               box((0, -.42, .02), (width * .9, .46, .4), c, cut=.08),
               box((0, .02, 0), (width * 1.02, .05, .42), dark, cut=.1)]
        straps = [flat((s * .15, .5, .206), (.05, .24), dark, (2.5, 180, -8 * s)) for s in (-1, 1)]
        rolls = [box((s * width * .5, .42, 0), (.2, .27, .24), others[0], cut=.05) for s in (-1, 1)]
        return body(others[0], width) + bib + straps + rolls, skin, "#3A3430"
    if cut == "uniform":
        buttons = [ball((s * .05, .16 + .15 * i, .2), (.04, .04, .03), others[0], 6) for s in (-1, 1) for i in range(4)]
        boards = [box((s * width * .42, .69, 0), (.17, .05, .26), others[0], turn=[0, 0, -10 * s],
                       cut=.02)
                  for s in (-1, 1)]
        return body(c, width) + buttons + boards + [round_(.68, .3, .11, light), round_(.68, .31, .03, others[0])], c, c
    if cut == "blouse":
        jacket = others[0]
        front = [flat((0, .4, .183), (.17, .35), c, LEAN)]
        front += [flat((s * .09, .4, .188), (.04, .34), mix(jacket, CREAM, .2), (2.5, 180, 12 * s)) for s in (-1, 1)]
        return body(jacket, width, .36) + skirt(mix(jacket, "#2A1830", .3), .34) + front, jacket, skin
    if cut == "dress":
        trim = [box((0, .5, 0), (width * .95, .04, .37), others[0], cut=.1)] if others[0] else []
        chest = [box((0, 0, 0), (width * .92, .76, .34), skin, cut=.1, taper=.16),
                 box((0, 0, 0), (width, .53, .36), c, cut=.1, taper=.06)]
        return chest + trim + skirt(c, .42, .8), skin, skin
    if cut == "fur_coat":
        coat = body(c, width) + skirt(c, .44, .9 if width > .7 else .82)
        tufts = [ball((s * .15, .5 - i * .13, .12), (.17, .17, .17), mix(c, CREAM, .3 if s > 0 else .14), 7)
                 for s in (-1, 1) for i in range(4)]
        collar = round_(.62, .48, .13, mix(c, CREAM, .22), .1)
        return coat + [flat((0, .1, .21), (.14, .5), others[0], LEAN)] + tufts + [collar], c, dark
    raise KeyError(cut)


def on_the_chest(thing):
    return {
        "pearls": [round_(.715, .36, .04, "#FFF4DC")],
        "rose": [ball((.17, .46, .19), (.08, .08, .06), ROSE, 7)],
        "kerchief": [flat((.17, .47, .215), (.09, .05), CREAM, LEAN)],
        "medals": [shape for s in (-1, 1) for i in range(3) for j in range(2)
                   for x, y in [(s * (.1 + .055 * i), .5 - .13 * j)]
                   for shape in (flat((x, y, .217), (.035, .05), (ROSE, "#2F7F7B", "#3A4A7A")[i], LEAN),
                                 ball((x, y - .03, .205), (.05, .05, .03), "#F6C945", 6))],
        "keys": [round_(.3, .64, .03, "#5A4A3A", depth=.46)]
                + [shape for i in range(7) for x in [-.24 + .08 * i]
                   for shape in (ball((x, .24, .22), (.07, .07, .03), ("#B8C0C8", BRASS, BRASS)[i % 3], 6),
                                 flat((x, .1, .225), (.025, .15), ("#B8C0C8", BRASS, BRASS)[i % 3],
                                      (2.5, 180, 9 * (i % 3 - 1))))],
        "medal": [flat((.17, .45, .215), (.04, .08), ROSE, LEAN), ball((.17, .39, .2), (.07, .07, .04), "#F6C945", 7)],
        "scarf": scarf(ROSE),
    }.get(thing, [])


def scarf(c, width=.38):
    return [round_(.7, width, .11, c), box((.06, .3, .2), (.09, .42, .03), mix(c, "#2A1830", .25))]


IN_HAND = {  # the left one
    "watch": [cylinder((0, -.05, .1), (.19, .05, .19), BRASS, sides=12),
              cylinder((0, .002, .1), (.15, .006, .15), CREAM, sides=12),
              box((0, -.03, .21), (.04, .03, .04), BRASS)],
}


# --- Files ------------------------------------------------------------------------------------------------------------

def rounded(shape):
    return shape | {name: [round(value, 3) for value in shape[name]] for name in ("at", "size")}


def shapes(name, parts):
    lines = ["        " + json.dumps(rounded(part)).replace("{", "{ ").replace("}", " }") for part in parts]
    return f'    "{name}": [' + ("\n" + ",\n".join(lines) + "\n    " if lines else "") + "]"


def raise_(parts):
    """Heads sit on a neck."""
    return [part | {"at": [part["at"][0], part["at"][1] + NECK, part["at"][2]]} for part in parts]


def figure(person):
    skin = SKIN[person.skin]
    chest, sleeves, legs = clothes(person, skin)
    for thing in person.things:
        chest += on_the_chest(thing)
    if person.is_rival:
        chest += (scarf(CRIMSON, .46)
                  + [round_(.73, .48, .05, "#FFF4DC") for thing in person.things if thing == "pearls"])
    chest.append(round_(.66, .17, .16, mix(skin, "#2A1830", .14), sides=8))
    lines = [f'    // {person.name}, {person.trade}: made by tools/family/figures.py.', '    "use": "people/person",',
             f'    "skin": "{skin}",', f'    "coat": "{sleeves}",', f'    "trousers": "{legs}",',
             f'    "headSize": {HEAD_SIZE},', shapes("chest", chest) + ",",
             shapes("head", raise_(head(person, skin))) + ",",
             shapes("hatParts", raise_(hat(*person.hat) if person.hat else []))]
    held = [json.dumps({thing.title(): {"Model": {"parts": IN_HAND[thing]}}})
            for thing in person.things if thing in IN_HAND]
    if held:
        lines[-1] += ","
        lines.append(f'    "children": {{ "Body/Chest/LeftArm/Forearm/Hand": {{ "children": {held[0]} }} }}')
    write_file(f"templates/{person.template}.json", "{\n" + "\n".join(lines) + "\n}\n")


GUN_SIZE = .014  # of a centimetre: large, like heads, so that one sees from afar whom a gun means


def gun_shape(kind, x, y, length, height, colour, depth, turn):
    """The muzzle points along z."""
    x, y, length, height, depth = (v * GUN_SIZE for v in (x, y, length, height, depth))
    if kind == "disc":
        return cylinder((depth / 2, y + height / 2, x + length / 2), (length, depth, height), colour,
                    turn=[0, 0, 90], sides=12)
    if kind == "tube":
        return cylinder((0, y + height / 2, x), (depth, length, height), colour, turn=[90, 0, 0], sides=8)
    if kind == "bell":
        return cylinder((0, y + height / 2, x + length), (depth, length, height), colour, turn=[-90, 0, 0],
                    taper=.65, sides=10)
    angle = math.radians(turn)  # a box turns around the middle of its lower side, its drawing around its own middle
    return box((0, y + height / 2 - math.cos(angle) * height / 2, x + length / 2 + math.sin(angle) * height / 2),
                (depth, height, length), colour, **({"turn": [-turn, 0, 0]} if turn else {}))


def muzzle(parts):
    """Where shots leave the gun: the middle of its foremost end."""
    _, x, y, length, height, *_ = max(parts, key=lambda p: p[1] + p[3])
    return [0, round((y + height / 2) * GUN_SIZE, 3), round((x + length) * GUN_SIZE, 3)]


def scene(file, remark, somebodies, things=()):
    """Eight people a row, each beside the own portrait, and icons: to look for two that could be confused."""
    guns, pixels = list(GUNS), 104  # of the 1080 high window to a metre
    people, pictures = [], []

    def picture(name, x, y, size, icon):
        pictures.append(
            f'"{name}": {{ "rect": {{ "at": "top left", "offset": [{x}, {-y}], "size": [{size}, {size}] }}, "Image": {{ "picture": "{icon}" }} }}'
        )

    for i, somebody in enumerate(somebodies):
        name = re.sub(r"\W", "", somebody.name)
        x, y = i % 8 * 172 + 8, i // 8 * 264 + 8
        picture(name, x, y, 88, somebody.picture)
        at = f"{(x + 112 - 960) / pixels:.2f}, {(540 - y - 246) / pixels:.2f}, 0"
        gun = f'"holds": {{ "Gun": {{ "use": "guns/{guns[i % len(guns)]}", "rotation": [0, 0, -90] }} }}'
        people.append(
            f'"{name}": {{ "use": "{somebody.template}", "position": [{at}], "rotation": [0, 160, 0], {gun} }}'
        )
    for i, thing in enumerate(things):
        picture(thing, 1396 + i % 7 * 74, 12 + i // 7 * 76, 68, "S_Icn_" + thing)
    write_file(f"scenes/{file}.json",
               f"""{{
    // {remark}, made by tools/family/figures.py: no two may be confused, and each figure is the
    // person on the portrait beside it.
    "children": {{
        "Eye": {{ "tag": "MainCamera", "position": [0, 0, -20], "Camera": {{ "orthographic": true, "size": {540 / pixels:.3f}, "background": "slate" }} }},
        "Light": {{ "Atmosphere": {{ "sun": [0.5, -0.5, 0.75] }} }},
        {{people}},
        "Pictures": {{
            "Canvas": {{}},
            "children": {{
                {{pictures}}
            }}
        }}
    }}
}}
""".replace("{people}", ",\n        ".join(people)).replace("{pictures}", ",\n                ".join(pictures)))


for somebody in PEOPLE + BOSSES + DEBTORS:
    figure(somebody)
for gun, parts in GUNS.items():
    write_file(f"templates/guns/{gun}.json",
               '{\n    // Made by tools/family/figures.py.\n    "Weapon_Base": { "MuzzleFlashLocator": "Muzzle" },\n    "Model": {\n    '
               + shapes("parts", [gun_shape(*p) for p in parts]).replace("\n", "\n    ")
               + f'\n    }},\n    "children": {{ "Muzzle": {{ "position": {muzzle(parts)} }} }}\n}}\n')
scene("family", "The family with its belongings", PEOPLE,
      [w.key for w in WEAPONS] + ["Perk_" + p.key for p in PERKS] + [t.key for t in GEAR + GIFTS]
      + [s.id for s in IDLE_SKILLS])
scene("rivals", "Bosses and debtors", BOSSES + DEBTORS)
