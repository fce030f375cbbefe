#!/usr/bin/env python3
"""Cuts the capos' portraits out of paper: pictures/S_Icn_Capo_*.svg and S_Icn_Politician_*.svg.
Whoever may speak in a story has a second one for that, more than twice as large: NAME_Large.svg.

Who they are stands in tools/family/people.py; here are the parts that they are put together from.
The middle of the face is at 0 0, light falls from the left.
"""
import sys

from paper import *

sys.path.append(str(Path(__file__).resolve().parents[1] / "family"))
from people import BOSSES, CRIMSON, DEBTORS, HAIR, PEOPLE, POLITICIANS, SKIN

# Half widths of cheeks and jaw, depth of the chin, and how broad it is.
FACES = {"oval": (37, 24, 52, .6), "square": (39, 33, 50, .85), "round": (42, 33, 49, .65), "long": (34, 23, 59, .65),
         "heart": (37, 20, 51, .45), "heavy": (43, 39, 54, .8)}


def shade(c, t=.16):
    return mix(c, "#2A1830", t)


def face(kind):
    w, jaw, chin, broad = FACES[kind]
    return (f"M{-w} -26C{-w} -62 {w} -62 {w} -26V4Q{w} 24 {jaw} 38"
            f"Q{jaw * broad:g} {chin} 0 {chin}Q{-jaw * broad:g} {chin} {-jaw} 38Q{-w} 24 {-w} 4Z")


# --- Clothes -------------------------------------------------------------------------------------------------------

def shoulders(width, c, neck=66):
    return (f'<path d="M{-width} 124V112Q{-width} 86 {-width + 40} 78'
            f'L-18 {neck}H18L{width - 40} 78Q{width} 86 {width} 112V124Z"'
            f' fill="{c}"/>'
            f'<path d="M18 {neck}L{width - 40} 78Q{width} 86 {width} 112V124H52Z" fill="{shade(c)}"/>')


def shirt(c=CREAM):
    return f'<path d="M-22 62L0 122L22 62Z" fill="{c}"/><path d="M0 122L22 62L4 66Z" fill="{shade(c, .1)}"/>'


def collar(c=CREAM):
    return (f'<path d="M-19 56L-25 70L-11 84L0 70Z" fill="{mix(c, "#FFFFFF", .35)}"/>'
            f'<path d="M19 56L25 70L11 84L0 70Z" fill="{c}"/>')


def tie(c):
    return (f'<path d="M-6 70H6L4 80L11 112L0 122L-11 112L-4 80Z" fill="{c}"/>'
            f'<path d="M-4 80H4L11 112L0 122Z" fill="{shade(c, .25)}"/>')


def bow_tie(c):
    return (f'<path d="M0 76L-19 67V87ZM0 76L19 67V87Z" fill="{c}"/>'
            f'<rect x="-5" y="71" width="10" height="11" rx="3" fill="{shade(c, .3)}"/>')


def lapels(c):
    return (f'<path d="M-22 60L-40 74L-30 88L-36 92L-6 124H0Z" fill="{mix(c, CREAM, .1)}"/>'
            f'<path d="M22 60L40 74L30 88L36 92L6 124H0Z" fill="{shade(c, .3)}"/>')


def suit(c, neckwear=ROSE, linen=CREAM, width=94):
    return shoulders(width, c) + shirt(linen) + tie(neckwear) + collar(linen) + lapels(c)


def pinstripe(c, neckwear=ROSE, linen=CREAM, width=98):
    stripes = "".join(f"M{x} {74 + abs(x) // 7}V124" for x in range(-88, 89, 11) if abs(x) > 30)
    return (shoulders(width, c) + f'<path d="{stripes}" stroke="{CREAM}" stroke-width="1.2" opacity=".35"/>'
            + shirt(linen) + tie(neckwear) + collar(linen) + lapels(c))


def tuxedo(c, neckwear=INK, linen="#FBF4E2", width=94):
    return (shoulders(width, c) + shirt(linen)
            + f'<circle cy="96" r="2.4" fill="{INK}"/>'
              f'<circle cy="110" r="2.4" fill="{INK}"/>'
            + collar(linen) + bow_tie(neckwear)
            + f'<path d="M-22 60Q-44 76 -34 96L-4 124H0ZM22 60Q44 76 34 96L4 124H0Z" fill="{mix(c, CREAM, .14)}"/>')


def waistcoat(c, neckwear=ROSE, linen=CREAM, width=92):
    return (shoulders(width, linen) + tie(neckwear) + collar(linen)
            + f'<path d="M-30 72L-46 76L-52 124H-8ZM30 72L46 76L52 124H8Z" fill="{c}"/>'
              f'<path d="M30 72L46 76L52 124H8Z" fill="{shade(c)}"/>')


def trench_coat(c, neckwear=ROSE, linen=CREAM, width=100):
    return (shoulders(width, c) + shirt(linen) + tie(neckwear)
            + f'<path d="M-20 50L-44 58L-50 84L-10 124H0L-22 74Z" fill="{mix(c, CREAM, .18)}"/>'
              f'<path d="M20 50L44 58L50 84L10 124H0L22 74Z" fill="{shade(c, .22)}"/>')


def turtleneck(c, jacket=None, width=92):
    coat = (f'<path d="M-24 64L-44 76L-34 124H-8ZM24 64L44 76L34 124H8Z" fill="{mix(jacket, CREAM, .12)}"/>' if jacket
            else "")
    base = (shoulders(width, jacket) + f'<path d="M-26 66H26L16 124H-16Z" fill="{c}"/>' if jacket
            else shoulders(width, c))
    return (base + coat
            + f'<path d="M-19 46Q0 56 19 46L22 70Q0 82 -22 70Z" fill="{mix(c, CREAM, .14)}"/>'
              f'<path d="M6 52Q14 50 19 46L22 70Q14 76 6 77Z" fill="{shade(c, .1)}"/>')


def braces(c, strap, width=94):
    return (shoulders(width, c)
            + f'<path d="M-24 62L0 96L24 62L16 60L0 84L-16 60Z" fill="{mix(c, CREAM, .25)}"/>'
              f'<path d="M-50 74H-38L-32 124H-44ZM50 74H38L32 124H44Z" fill="{strap}"/>')


def leather(c, shirt_colour, width=96):
    return (shoulders(width, c)
            + f'<path d="M-24 60L0 124L24 60Z" fill="{shirt_colour}"/>'
              f'<path d="M-22 52L-44 66L-46 90L-16 80L-4 124H0Z" fill="{mix(c, CREAM, .16)}"/>'
              f'<path d="M22 52L44 66L46 90L16 80L4 124H0Z" fill="{shade(c, .3)}"/>'
              f'<path d="M-62 80L-78 84M62 80L78 84" stroke="{BRASS}" stroke-width="2.5"/>')


def apron(c, shirt_colour, width=96):
    """Leather that has seen sparks, over a shirt with an open collar."""
    burns = "".join(f'<circle cx="{x}" cy="{y}" r="{r}"/>'
                    for x, y, r in ((-18, 104, 2.4), (12, 97, 1.8), (20, 112, 2.6), (-4, 115, 1.6)))
    return (shoulders(width, shirt_colour)
            + f'<path d="M-20 58L-34 70L-10 88L0 76ZM20 58L34 70L10 88L0 76Z" fill="{mix(shirt_colour, CREAM, .2)}"/>'
              f'<path d="M-56 74L-44 70L-30 92L-38 96ZM56 74L44 70L30 92L38 96Z" fill="{shade(c, .25)}"/>'
              f'<path d="M-40 90Q0 98 40 90L48 124H-48Z" fill="{c}"/>'
              f'<path d="M14 95Q30 93 40 90L48 124H20Z" fill="{shade(c)}"/>'
              '<path d="M-36 95Q0 103 36 95" fill="none"'
              f' stroke="{mix(c, CREAM, .4)}" stroke-width="1.6" stroke-dasharray="5 4"/>'
              f'<g fill="{shade(c, .6)}">{burns}</g>'
              f'<g fill="{BRASS}"><circle cx="-35" cy="93" r="3.6"/><circle cx="35" cy="93" r="3.6"/></g>')


def uniform(c, trim, width=94):
    """High collar, two rows of buttons, and more on the shoulders than below them."""
    buttons = "".join(f'<circle cx="{x}" cy="{y}" r="3.4" fill="{trim}"/>' for x in (-11, 11) for y in (88, 101, 114))
    boards = "".join(f'<g transform="translate({s * (width - 26)} 86) rotate({s * 16})">'
                     f'<rect x="-20" y="-6" width="40" height="11" rx="5" fill="{trim}"/>'
                     '<path d="M-17 5V13M-10 5V14M-3 5V14M4 5V14M11 5V14M17 5V13"'
                     f' stroke="{shade(trim, .2)}" stroke-width="3"/></g>'
                     for s in (-1, 1))
    return (shoulders(width, c)
            + f'<path d="M0 76V124" stroke="{shade(c, .25)}" stroke-width="2"/>'
              f'<path d="M-22 56Q0 72 22 56L25 74Q0 88 -25 74Z" fill="{mix(c, "#FFFFFF", .4)}"/>'
              f'<path d="M-25 74Q0 88 25 74" fill="none" stroke="{trim}" stroke-width="3.5"/>'
            + buttons + boards)


def dress(c, skin, trim=None, width=76):
    straps = (f'<path d="M{40 - width} 78L-26 104Q0 118 26 104L{width - 40} 78"'
              f' fill="none" stroke="{trim}" stroke-width="4"/>'
              if trim
              else "")
    return (shoulders(width, skin, 68)
            + f'<path d="M-{width} 124V112Q-{width} 86 {40 - width} 78L-26 104'
              f'Q0 118 26 104L{width - 40} 78Q{width} 86 {width} 112V124Z"'
              f' fill="{c}"/>'
              f'<path d="M12 111Q22 109 26 104L{width - 40} 78Q{width} 86 {width} 112V124H12Z" fill="{shade(c)}"/>'
            + straps)


def blouse(c, jacket, width=80):
    return (
        shoulders(width, jacket)
        + f'<path d="M-20 62L0 124L20 62Z" fill="{c}"/>'
          f'<path d="M-20 58L-30 68L-6 84ZM20 58L30 68L6 84Z" fill="{mix(c, "#FFFFFF", .3)}"/>'
          f'<path d="M-24 62L-38 76L-28 88L-4 124H0ZM24 62L38 76L28 88L4 124H0Z" fill="{mix(jacket, CREAM, .13)}"/>'
    )


def fur_coat(c, dress_colour, skin, width=92):
    tufts = lambda side: "M{0} 58".format(18 * side) + "".join(
        f"Q{side * (26 + i * 7)} {58 + i * 13} {side * (42 + i * 3 - i % 2 * 5)} {68 + i * 12}" for i in range(5)
    ) + f"L{4 * side} 124L{16 * side} 84Z"
    return (dress(dress_colour, skin)
            + f'<path d="M-{width} 124V112Q-{width} 84 -52 74L-20 62L-22 84L-6 124Z'
              f'M{width} 124V112Q{width} 84 52 74L20 62L22 84L6 124Z" fill="{c}"/>'
              f'<path d="{tufts(-1)}" fill="{mix(c, CREAM, .3)}"/>'
              f'<path d="{tufts(1)}" fill="{mix(c, CREAM, .12)}"/>')


# --- Hair: the part behind the head and the part in front of it ----------------------------------------------------

def hair(kind, c):
    dark = shade(c, .35)
    pair = lambda d: f'<path d="{d}" fill="{c}"/>' + f'<path d="{d}" fill="{dark}" transform="scale(-1 1)"/>'
    sides = pair("M-41 -24Q-42 -4 -37 7Q-33 2 -33 -10Q-33 -24 -29 -32Z")
    back, front = "", ""
    if kind == "short":
        front = (sides
                 + f'<path d="M-41 -22Q-42 -64 0 -66Q42 -64 41 -22L33 -30Q26 -46 0 -46Q-26 -46 -33 -30Z" fill="{c}"/>')
    elif kind == "slick":
        front = (sides
                 + f'<path d="M-41 -22Q-46 -74 4 -74Q46 -72 41 -22L34 -32Q24 -52 -6 -50Q-26 -48 -34 -30Z" fill="{c}"/>'
                   '<path d="M-28 -50Q-8 -68 28 -58M-32 -42Q-10 -58 20 -54" fill="none"'
                   f' stroke="{mix(c, CREAM, .3)}" stroke-width="2.5" opacity=".7"/>')
    elif kind == "parted":
        front = (
            sides
            + '<path d="M-41 -22Q-44 -70 -10 -72Q44 -76 41 -22L34 -32Q30 -46 14 -46Q-10 -44 -19 -49Q-22 -42 -34 -30Z"'
              f' fill="{c}"/>'
              f'<path d="M-19 -50Q-18 -64 -6 -71" fill="none" stroke="{dark}" stroke-width="2.5"/>'
        )
    elif kind == "curly":
        curls = [(-36, -30, 11), (-40, -44, 12), (-32, -58, 13), (-16, -68, 14), (2, -71, 14), (20, -67, 14),
                 (34, -56, 13), (40, -42, 12), (37, -28, 10), (-10, -54, 12), (8, -56, 13), (24, -50, 11),
                 (-24, -48, 10)]
        front = "".join(f'<circle cx="{x}" cy="{y}" r="{r}" fill="{c if x < 12 else dark}"/>' for x, y, r in curls)
    elif kind == "bald":
        front = (pair("M-44 -18Q-42 -30 -36 -26Q-34 -10 -37 6L-41 4Q-45 -8 -44 -18Z")
                 + '<path d="M-24 -38Q-16 -46 -4 -47" fill="none"'
                   f' stroke="{CREAM}" stroke-width="4" stroke-linecap="round" opacity=".4"/>')
    elif kind == "bob":
        back = f'<path d="M-48 -20Q-52 -70 0 -72Q52 -70 48 -20L52 26Q46 40 28 40H-28Q-46 40 -52 26Z" fill="{dark}"/>'
        front = pair("M-8 -62Q-30 -52 -34 -20Q-36 8 -26 30Q-44 40 -53 26Q-46 10 -48 -20Q-48 -66 -8 -68Z")
    elif kind == "fringe":
        back = f'<path d="M-48 -20Q-52 -70 0 -72Q52 -70 48 -20L50 30Q46 40 34 38H-34Q-46 40 -50 30Z" fill="{dark}"/>'
        front = ('<path d="M-50 30Q-46 10 -48 -20Q-50 -70 0 -72Q50 -70 48 -20Q46 10 50 30'
                 'Q40 38 33 32Q38 0 34 -19Q0 -27 -34 -19Q-38 0 -33 32Q-40 38 -50 30Z"'
                 f' fill="{c}"/>'
                 '<path d="M12 -70Q50 -66 48 -20Q46 10 50 30Q40 38 33 32Q38 0 34 -19Q24 -22 12 -23Z"'
                 f' fill="{dark}" opacity=".55"/>')
    elif kind == "waves":
        back = ('<path d="M-46 -24Q-50 -72 0 -72Q50 -72 46 -24Q58 -6 48 10Q62 28 50 44'
                'Q60 62 40 72H-40Q-60 62 -50 44Q-62 28 -48 10Q-58 -6 -46 -24Z"'
                f' fill="{dark}"/>')
        front = ('<path d="M-10 -70Q-48 -64 -46 -24Q-58 -6 -48 10Q-62 28 -50 44Q-60 62 -40 72Q-26 60 -34 44'
                 'Q-26 28 -36 12Q-28 -14 -20 -34Q0 -40 10 -58Q18 -38 34 -26L40 -20Q48 -68 -10 -70Z"'
                 f' fill="{c}"/>')
    elif kind == "updo":
        back = (f'<circle cx="6" cy="-78" r="22" fill="{dark}"/>'
                f'<path d="M-16 -82Q-4 -100 18 -94" fill="none" stroke="{c}" stroke-width="5"/>')
        front = (f'<path d="M-40 -12Q-48 -72 2 -74Q48 -70 40 -12L35 -26Q28 -48 -4 -54Q-28 -44 -35 -26Z" fill="{c}"/>'
                 f'<path d="M2 -74Q48 -70 40 -12L35 -26Q30 -46 2 -53Z" fill="{dark}" opacity=".6"/>')
    elif kind == "plait":
        front = (sides + f'<path d="M-41 -20Q-44 -66 0 -67Q44 -66 41 -20Q30 -42 0 -56Q-30 -42 -41 -20Z" fill="{c}"/>'
                         f'<path d="M0 -67Q44 -66 41 -20Q30 -42 0 -56Z" fill="{dark}" opacity=".5"/>')
        front += "".join(
            f'<path d="M{x - 10} {y - 7}Q{x - 2} {y - 11} {x + 10} {y + 4}'
            f'Q{x + 3} {y + 13} {x - 3} {y + 9}Q{x - 12} {y + 3} {x - 10} {y - 7}Z"'
            f' fill="{c if i % 2 else dark}"/>'
            for i, (x, y) in enumerate((43 + 3 * (i % 2), 14 + 11 * i) for i in range(7))
        )
        front += (f'<path d="M34 88H56L52 96H38Z" fill="{CRIMSON}"/>'
                  f'<path d="M38 96H52L50 112L45 106L39 112Z" fill="{c}"/>')
    elif kind == "afro":
        back = f'<circle cy="-34" r="62" fill="{dark}"/><circle cx="-6" cy="-38" r="57" fill="{c}"/>'
        front = ('<path d="M-39 -14Q-40 -60 0 -60Q40 -60 39 -14Q32 -36 14 -42Q-8 -46 -24 -38Q-34 -30 -39 -14Z"'
                 f' fill="{c}"/>')
    elif kind == "long":
        back = f'<path d="M-46 -20Q-50 -72 0 -72Q50 -72 46 -20Q50 30 56 124H-56Q-50 30 -46 -20Z" fill="{dark}"/>'
        front = pair("M0 -62Q-26 -52 -33 -16Q-39 30 -36 70Q-38 100 -32 124H-56Q-50 30 -46 -20Q-46 -70 0 -70Z")
    return back, front


# --- Faces ---------------------------------------------------------------------------------------------------------

def eyes(kind, c):
    one = {
        "calm": lambda s: '<path d="M-7 0Q0 -7 7 0Q0 5 -7 0Z" fill="#FBF1DC"/>'
                f'<circle cy="-1" r="3.6" fill="{c}"/>'
                f'<path d="M-8 0Q0 -8 8 0" fill="none" stroke="{INK}" stroke-width="3"/>',
        "hard": lambda s: '<path d="M-8 -1H8Q4 6 0 6Q-4 6 -8 -1Z" fill="#FBF1DC"/>'
                f'<circle cy="1.5" r="3.4" fill="{c}"/>'
                f'<path d="M-9 {2 * s - 2}L9 {-2 * s - 2}" stroke="{INK}" stroke-width="3.6"/>',
        "sly": lambda s: '<path d="M-8 1H8Q0 7 -8 1Z" fill="#FBF1DC"/>'
               f'<circle cx="2" cy="2" r="3" fill="{c}"/>'
               f'<path d="M-9 1Q0 -4 9 1" fill="none" stroke="{INK}" stroke-width="3.4"/>',
        "wide": lambda s: '<ellipse rx="7" ry="6.5" fill="#FBF1DC"/>'
                f'<circle cy="0" r="3.8" fill="{c}"/>'
                f'<path d="M-8 -2Q0 -10 8 -2" fill="none" stroke="{INK}" stroke-width="2.6"/>',
        "lashes": lambda s: '<path d="M-7 0Q0 -8 7 0Q0 5 -7 0Z" fill="#FBF1DC"/>'
                  f'<circle cy="-1" r="3.7" fill="{c}"/>'
                  f'<path d="M-8 0Q0 -9 8 0L{12 * s} -5" fill="none"'
                  f' stroke="{INK}" stroke-width="3" stroke-linejoin="round"/>'.replace("M-8 0Q0 -9 8 0L-12 -5",
                                                                                        "M8 0Q0 -9 -8 0L-12 -5"),
        "closed": lambda s: f'<path d="M-8 -1Q0 5 8 -1" fill="none" stroke="{INK}" stroke-width="3"/>',
    }[kind]
    return f'<g transform="translate(-16 -3)">{one(-1)}</g><g transform="translate(16 -3)">{one(1)}</g>'


def brows(kind, c):
    left = {"flat": "M-27 -16L-8 -15", "angry": "M-27 -20L-8 -13", "arched": "M-27 -15Q-18 -23 -8 -17",
            "sad": "M-27 -13L-9 -19", "thick": "M-28 -17L-7 -16"}[kind]
    width = 6.5 if kind == "thick" else 2.8 if kind == "arched" else 4.5
    return (f'<path d="{left}" fill="none" stroke="{c}" stroke-width="{width}"/>'
            f'<path d="{left}" transform="scale(-1 1)" fill="none" stroke="{c}" stroke-width="{width}"/>')


def nose(kind, skin):
    d = {"straight": "M1 -10L-7 15Q0 20 8 15Z", "broad": "M1 -8L-11 14Q0 23 12 14Z",
         "hooked": "M0 -12Q10 -2 7 18L-7 16Z", "button": "M0 6Q-7 12 -5 16Q0 20 6 16Q8 10 0 6Z",
         "long": "M1 -12L-7 20Q0 26 8 20Z"}[kind]
    return f'<path d="{d}" fill="{shade(skin, .2)}"/>'


def mouth(kind, skin):
    lip = mix(skin, "#9A2F38", .55)
    return {
        "flat": f'<path d="M-10 32H10" stroke="{lip}" stroke-width="3.6" stroke-linecap="round"/>',
        "smirk": f'<path d="M-9 33Q4 35 12 28" fill="none" stroke="{lip}" stroke-width="3.6" stroke-linecap="round"/>',
        "frown": f'<path d="M-11 35Q0 28 11 35" fill="none" stroke="{lip}" stroke-width="3.6" stroke-linecap="round"/>',
        "smile": f'<path d="M-12 29Q0 39 12 29" fill="none" stroke="{lip}" stroke-width="3.6" stroke-linecap="round"/>',
        "grin": '<path d="M-14 28Q0 31 14 28Q10 41 0 41Q-10 41 -14 28Z" fill="#FBF1DC"/>'
                f'<path d="M-14 28Q0 31 14 28" fill="none" stroke="{lip}" stroke-width="2.6"/>',
        "gold": '<path d="M-14 28Q0 31 14 28Q10 41 0 41Q-10 41 -14 28Z" fill="#FBF1DC"/>'
                '<path d="M3 30H9V39L3 40.5Z" fill="#F2B83A"/>'
                f'<path d="M-14 28Q0 31 14 28" fill="none" stroke="{lip}" stroke-width="2.6"/>',
        "red": '<path d="M-11 32Q-5 26 0 29Q5 26 11 32Q0 35 -11 32Z" fill="#B3273C"/>'
               '<path d="M-11 32Q0 35 11 32Q4 40 0 40Q-4 40 -11 32Z" fill="#D8455A"/>',
        "pout": '<path d="M-8 32Q-4 27 0 29.5Q4 27 8 32Q0 34 -8 32Z" fill="#8E2438"/>'
                '<path d="M-8 32Q0 34 8 32Q3 39 0 39Q-3 39 -8 32Z" fill="#B8405A"/>',
    }[kind]


def beard(kind, c, kind_of_face):
    w, jaw, chin, broad = FACES[kind_of_face]
    dark = shade(c, .3)
    whole = (f"M{-w} 0Q-30 14 -22 20Q-10 18 0 22Q10 18 22 20Q30 14 {w} 0V8Q{w} 28 {jaw} 42"
             f"Q{jaw * broad:g} {chin + 5} 0 {chin + 5}Q{-jaw * broad:g} {chin + 5} {-jaw} 42Q{-w} 28 {-w} 8Z")
    return {
        "pencil": '<path d="M-1 24Q-12 23 -17 28M1 24Q12 23 17 28" fill="none"'
                  f' stroke="{c}" stroke-width="3" stroke-linecap="round"/>',
        "chevron": f'<path d="M0 19Q-14 18 -18 29Q-8 26 0 27Q8 26 18 29Q14 18 0 19Z" fill="{c}"/>',
        "handlebar": '<path d="M0 20Q-10 18 -16 25Q-22 30 -27 21Q-28 34 -17 33'
                     'Q-7 32 0 26Q7 32 17 33Q28 34 27 21Q22 30 16 25Q10 18 0 20Z"'
                     f' fill="{c}"/>',
        "walrus": f'<path d="M0 17Q-18 17 -23 38Q-12 34 0 36Q12 34 23 38Q18 17 0 17Z" fill="{c}"/>'
                  f'<path d="M0 17Q18 17 23 38Q12 34 0 36Z" fill="{dark}"/>',
        "goatee": f'<path d="M0 20Q-13 19 -15 30Q-15 42 -9 {chin + 2}'
                  f'Q0 {chin + 10} 9 {chin + 2}Q15 42 15 30Q13 19 0 20Z'
                  f'M-9 29Q0 25 9 29Q8 38 0 38Q-8 38 -9 29Z" fill="{c}" fill-rule="evenodd"/>',
        "full": f'<path fill-rule="evenodd" d="{whole}M-11 31Q0 26 11 31Q6 38 0 38Q-6 38 -11 31Z" fill="{c}"/>',
        "stubble": f'<path d="{whole}" fill="{c}" opacity=".28"/>',
        "icicles": "".join(
            f'<path d="M{x - 5} {y}H{x + 5}L{x + 1} {y + high}Z" fill="{"#DDF0F8" if x < 4 else "#A8CCDE"}"/>'
            for x, y, high in ((-27, 50, 24), (-17, 60, 30), (-6, 64, 40), (6, 65, 28), (16, 61, 34), (26, 52, 22))
        ) + f'<path fill-rule="evenodd" d="M{-w} 0Q-30 14 -22 20Q-10 16 0 20Q10 16 22 20Q30 14 {w} 0'
            f'Q{w + 6} 34 30 54Q16 70 0 70Q-16 70 -30 54Q{-w - 6} 34 {-w} 0Z'
            f'M-11 31Q0 26 11 31Q6 38 0 38Q-6 38 -11 31Z" fill="{c}"/>'
            f'<path d="M{w} 0Q{w + 6} 34 30 54Q16 70 4 70Q12 50 11 31L22 20Q30 14 {w} 0Z" fill="{dark}" opacity=".4"/>',
        "whiskers": f'<path d="M{-w} -14Q{-w - 12} -2 {-w - 7} 10Q{-w - 18} 20 {-w - 8} 30'
                    f'Q{-w - 12} 44 {-w + 3} 44Q{-w + 8} 56 -20 47Q-14 40 -21 32Q-15 24 -24 17Q-22 6 {-w + 8} 4Z"'
                    f' fill="{c}"/>'
                    f'<path d="M{w} -14Q{w + 12} -2 {w + 7} 10Q{w + 18} 20 {w + 8} 30'
                    f'Q{w + 12} 44 {w - 3} 44Q{w - 8} 56 20 47Q14 40 21 32Q15 24 24 17Q22 6 {w - 8} 4Z"'
                    f' fill="{mix(c, dark, .45)}"/>',
        "chops": f'<path d="M{-w} -8L-26 8Q-20 24 -17 26L-25 40Q{-w} 28 {-w} 8Z" fill="{c}"/>'
                 f'<path d="M{w} -8L26 8Q20 24 17 26L25 40Q{w} 28 {w} 8Z" fill="{dark}"/>',
    }[kind]


# --- Hats, worn at a slant; the shadow falls on the face -----------------------------------------------------------

def brimmed(crown, brim, band, c, feather=None):
    dark = shade(c, .35)
    plume = (f'<path d="M28 -46Q34 -82 52 -92Q52 -66 36 -42Z" fill="{feather}"/>'
             f'<path d="M32 -44Q38 -70 50 -88" fill="none" stroke="{CREAM}" stroke-width="1.5" opacity=".6"/>'
             if feather
             else "")
    return (f'<path d="{crown}" fill="{c}"/>' + crease(dark)
            + f'<path d="M-39 -52Q0 -41 39 -52L41 -36Q0 -25 -41 -36Z" fill="{band}"/>' + plume
            + f'<path d="{brim}" fill="{mix(c, CREAM, .08)}"/>')


def crease(dark):
    return f'<path d="M0 -84Q14 -92 24 -86Q40 -80 39 -40Q20 -36 12 -35Q22 -62 0 -84Z" fill="{dark}" opacity=".75"/>'


FEDORA_CROWN = "M-38 -36Q-42 -84 -22 -90Q-10 -92 0 -82Q10 -92 22 -90Q42 -84 38 -36Z"
FEDORA_BRIM = "M-66 -40Q-40 -44 -39 -40Q0 -28 39 -40Q40 -44 66 -40Q52 -18 0 -17Q-52 -18 -66 -40Z"


def hat(kind, c, band=BRASS, feather=None):
    dark, light = shade(c, .35), mix(c, CREAM, .12)
    if kind == "fedora":
        return brimmed(FEDORA_CROWN, FEDORA_BRIM, band, c, feather)
    if kind == "trilby":
        return brimmed("M-37 -36Q-40 -78 -26 -90Q-10 -98 0 -88Q10 -98 26 -90Q40 -78 37 -36Z",
                       "M-54 -44Q-40 -42 -38 -38Q0 -28 38 -38Q40 -42 54 -44Q46 -20 0 -19Q-46 -20 -54 -44Z", band, c,
                       feather)
    if kind == "homburg":
        return brimmed(FEDORA_CROWN,
                       "M-60 -50Q-54 -36 -39 -38Q0 -28 39 -38Q54 -36 60 -50Q62 -22 0 -19Q-62 -22 -60 -50Z", band, c,
                       feather)
    if kind == "bowler":
        return (f'<path d="M-39 -36Q-44 -92 0 -92Q44 -92 39 -36Z" fill="{c}"/>'
                f'<path d="M12 -91Q44 -86 39 -36L16 -34Q28 -66 12 -91Z" fill="{dark}" opacity=".75"/>'
                f'<path d="M-40 -50Q0 -40 40 -50L41 -36Q0 -25 -41 -36Z" fill="{band}"/>'
                '<path d="M-56 -46Q-50 -34 -39 -37Q0 -28 39 -37Q50 -34 56 -46Q56 -21 0 -20Q-56 -21 -56 -46Z"'
                f' fill="{light}"/>')
    if kind == "boater":
        return (f'<path d="M-40 -38L-38 -76Q0 -82 38 -76L40 -38Z" fill="{c}"/>'
                f'<path d="M14 -79Q28 -78 38 -76L40 -38H16Z" fill="{shade(c, .15)}"/>'
                f'<path d="M-40 -58Q0 -50 40 -58V-38Q0 -28 -40 -38Z" fill="{band}"/>'
                f'<path d="M-64 -38Q0 -30 64 -38L60 -26Q0 -16 -60 -26Z" fill="{mix(c, "#FFFFFF", .25)}"/>')
    if kind == "top":
        return (f'<path d="M-36 -36L-41 -90Q0 -97 41 -90L36 -36Z" fill="{c}"/>'
                f'<path d="M14 -94L41 -90L36 -36H14Z" fill="{dark}"/>'
                f'<path d="M-37 -54Q0 -46 37 -54L37 -38Q0 -28 -37 -38Z" fill="{band}"/>'
                '<path d="M-58 -44Q-48 -34 -38 -38Q0 -28 38 -38Q48 -34 58 -44Q56 -22 0 -20Q-56 -22 -58 -44Z"'
                f' fill="{light}"/>')
    if kind == "flat":
        return (f'<path d="M-44 -34Q-58 -66 -20 -78Q14 -88 42 -68Q58 -52 42 -34Q0 -46 -44 -34Z" fill="{c}"/>'
                f'<path d="M8 -82Q30 -80 42 -68Q58 -52 42 -34Q30 -38 16 -40Q26 -62 8 -82Z" fill="{dark}" opacity=".7"/>'
                f'<path d="M-14 -80Q-30 -58 -26 -38M2 -82Q-2 -60 2 -41" fill="none" stroke="{dark}" stroke-width="2"/>'
                f'<circle cx="2" cy="-82" r="5" fill="{dark}"/>'
                f'<path d="M-43 -35Q0 -50 43 -35Q36 -18 0 -19Q-36 -18 -43 -35Z" fill="{light}"/>')
    if kind == "driver":
        return (f'<path d="M-46 -52Q-58 -78 0 -84Q58 -78 46 -52L40 -36Q0 -46 -40 -36Z" fill="{c}"/>'
                f'<path d="M10 -84Q58 -78 46 -52L40 -36Q28 -39 14 -41Q22 -60 10 -84Z" fill="{dark}" opacity=".7"/>'
                f'<path d="M-41 -48Q0 -58 41 -48L41 -34Q0 -44 -41 -34Z" fill="{band}"/>'
                f'<path d="M-41 -34Q0 -44 41 -34Q34 -16 0 -20Q-34 -16 -41 -34Z" fill="{INK}"/>'
                f'<path d="M0 -68L8 -58L0 -48L-8 -58Z" fill="{BRASS}"/>')
    if kind == "cloche":
        return (f'<path d="M-45 -8Q-52 -78 0 -80Q52 -78 45 -8Q40 -22 0 -24Q-40 -22 -45 -8Z" fill="{c}"/>'
                f'<path d="M14 -78Q52 -72 45 -8Q42 -17 22 -22Q30 -52 14 -78Z" fill="{dark}" opacity=".65"/>'
                f'<path d="M-47 -34Q0 -50 47 -34L46 -22Q0 -38 -46 -22Z" fill="{band}"/>'
                f'<path d="M-32 -48L-18 -34L-34 -22L-50 -32Z" fill="{mix(band, CREAM, .3)}"/>'
                f'<circle cx="-33" cy="-34" r="5" fill="{shade(band, .4)}"/>')
    if kind == "wide":
        return (f'<path d="M-38 -34Q-42 -74 0 -76Q42 -74 38 -34Z" fill="{c}"/>'
                f'<path d="M12 -75Q42 -70 38 -34H16Q26 -54 12 -75Z" fill="{dark}" opacity=".7"/>'
                f'<path d="M-40 -50Q0 -40 40 -50L41 -34Q0 -24 -41 -34Z" fill="{band}"/>'
                '<path d="M-88 -22Q-70 -44 -40 -38Q0 -28 40 -38Q70 -44 88 -22Q60 -14 0 -17Q-60 -14 -88 -22Z"'
                f' fill="{light}"/>')
    if kind == "beret":
        return (f'<path d="M-42 -30Q-72 -40 -56 -64Q-36 -88 14 -82Q52 -74 42 -32Q0 -50 -42 -30Z" fill="{c}"/>'
                f'<path d="M10 -82Q52 -74 42 -32Q32 -37 20 -39Q30 -62 10 -82Z" fill="{dark}" opacity=".6"/>'
                f'<path d="M-43 -30Q0 -50 43 -32L41 -24Q0 -40 -41 -22Z" fill="{dark}"/>'
                f'<path d="M-10 -84L-6 -94" stroke="{dark}" stroke-width="5"/>')
    if kind == "turban":
        return (f'<path d="M-43 -20Q-56 -84 0 -88Q56 -84 43 -20Q30 -34 0 -34Q-30 -34 -43 -20Z" fill="{c}"/>'
                '<path d="M-42 -26Q-20 -66 30 -82M-46 -44Q-24 -76 10 -87M42 -26Q30 -56 0 -66"'
                f' fill="none" stroke="{dark}" stroke-width="4"/>'
                f'<path d="M0 -66L11 -54L0 -40L-11 -54Z" fill="{band}"/>'
                f'<path d="M0 -66L11 -54H-11Z" fill="{mix(band, "#FFFFFF", .5)}"/>')
    if kind == "fur":
        tufts = "".join(f'<circle cx="{x}" cy="{-38 + .0055 * x * x:.1f}" r="{14 + i % 2 * 2}"'
                        f' fill="{light if x < 12 else mix(c, dark, .5)}"/>'
                        for i, x in enumerate(range(-44, 45, 11)))
        flaps = "".join(
            f'<path d="M{44 * s} -34Q{62 * s} -8 {50 * s} 20Q{42 * s} 28 {36 * s} 18Q{38 * s} -4 {32 * s} -26Z"'
            f' fill="{c if s < 0 else dark}"/>'
            for s in (-1, 1)
        )
        return (f'<path d="M-42 -40Q-52 -88 0 -92Q52 -88 42 -40Z" fill="{band}"/>'
                f'<path d="M12 -91Q52 -86 42 -40H18Q30 -66 12 -91Z" fill="{shade(band, .35)}"/>'
                f'<path d="M-14 -90Q-22 -66 -20 -44" fill="none" stroke="{shade(band, .35)}" stroke-width="2"/>'
                + flaps + tufts)
    raise KeyError(kind)


def scarf(c):
    return (f'<path d="M-26 56Q0 70 26 56L30 72Q0 90 -30 72Z" fill="{c}"/>'
            f'<path d="M8 78L22 122H4L-4 82Z" fill="{shade(c, .25)}"/>')


# --- Small things that tell a story --------------------------------------------------------------------------------

THINGS = {
    "glasses": f'<g fill="#FFFFFF" fill-opacity=".18" stroke="{INK}" stroke-width="3">'
               '<circle cx="-16" cy="-2" r="12"/><circle cx="16" cy="-2" r="12"/></g>'
               f'<path d="M-4 -4Q0 -7 4 -4M-28 -4L-38 -8M28 -4L38 -8" fill="none" stroke="{INK}" stroke-width="3"/>',
    "gold_glasses": f'<g fill="#FFFFFF" fill-opacity=".22" stroke="{BRASS}" stroke-width="2.6">'
                    '<circle cx="-16" cy="0" r="12"/><circle cx="16" cy="0" r="12"/></g>'
                    f'<path d="M-4 -2Q0 -5 4 -2" fill="none" stroke="{BRASS}" stroke-width="2.6"/>',
    "dark_glasses": '<path d="M-31 -10H-3L-5 4Q-8 10 -16 10Q-26 10 -28 2Z'
                    f'M31 -10H3L5 4Q8 10 16 10Q26 10 28 2Z" fill="{INK}"/>'
                    f'<path d="M-38 -10H38" stroke="{INK}" stroke-width="4"/>'
                    '<path d="M-25 -6L-15 -6L-21 4ZM9 -6H19L13 4Z" fill="#FFFFFF" opacity=".25"/>',
    "monocle": f'<circle cx="16" cy="-2" r="12.5" fill="#FFFFFF" fill-opacity=".25" stroke="{BRASS}" stroke-width="3"/>'
               f'<path d="M28 2Q36 40 30 84" fill="none" stroke="{BRASS}" stroke-width="1.6"/>',
    "patch": f'<path d="M-40 -22L38 -10" stroke="{INK}" stroke-width="3"/>'
             f'<path d="M4 -14Q18 -18 29 -10Q29 10 16 11Q4 8 4 -14Z" fill="{INK}"/>',
    "scar": '<path d="M-26 4L-12 26M-25 14L-17 10M-20 22L-12 18"'
            ' stroke="#8E3A34" stroke-width="2.4" stroke-linecap="round" opacity=".8"/>',
    "eye_scar": '<path d="M19 -24L13 20M11 -13L20 -12M10 13L18 14"'
                ' stroke="#8E3A34" stroke-width="2.6" stroke-linecap="round" opacity=".8"/>',
    "plaster": f'<path d="M-12 4L12 8L11 15L-13 11Z" fill="{CREAM}"/><path d="M-5 5L5 7L4 14L-6 12Z" fill="#D8C49A"/>',
    "mole": f'<circle cx="-15" cy="25" r="2.4" fill="{INK}"/>',
    "freckles": "".join(f'<circle cx="{x}" cy="{y}" r="1.6" fill="#9A5030" opacity=".55"/>'
                        for x, y in ((-24, 9), (-19, 13), (-14, 9), (-26, 15), (14, 9), (19, 13), (24, 9), (26, 15))),
    "wrinkles": '<path d="M-22 12Q-17 16 -10 13M22 12Q17 16 10 13M-17 22Q-20 28 -17 34M17 22Q20 28 17 34"'
                ' fill="none" stroke="#5A2A20" stroke-width="1.8" opacity=".45"/>',
    "blush": '<g fill="#D8455A" opacity=".28"><ellipse cx="-24" cy="15" rx="9" ry="6"/>'
             '<ellipse cx="24" cy="15" rx="9" ry="6"/></g>',
    "cigar": '<path d="M6 32L42 42L40 49L5 38Z" fill="#6B3F22"/>'
             '<path d="M34 40L42 42L40 49L33 47Z" fill="#C9BDAA"/>'
             '<path d="M40 42L44 43L42 49L39 48Z" fill="#F08A3C"/>'
             '<path d="M46 40Q54 30 47 22Q40 12 50 2" fill="none"'
             ' stroke="#F3E6C8" stroke-width="3.4" stroke-linecap="round" opacity=".4"/>',
    "toothpick": '<path d="M4 33L26 38" stroke="#E9D3A0" stroke-width="2.6" stroke-linecap="round"/>',
    "holder": f'<path d="M6 33L40 24" stroke="{INK}" stroke-width="3"/>'
              '<path d="M40 24L54 20" stroke="#FBF1DC" stroke-width="3.6"/>'
              '<path d="M56 18Q62 8 55 0Q50 -8 58 -16" fill="none"'
              ' stroke="#F3E6C8" stroke-width="3" stroke-linecap="round" opacity=".4"/>',
    "earrings": f'<path d="M-38 14L-34 22L-38 34L-42 22ZM38 14L42 22L38 34L34 22Z" fill="#F6C945"/>',
    "hoops": '<g fill="none" stroke="#F6C945" stroke-width="3"><circle cx="-39" cy="24" r="9"/>'
             '<circle cx="39" cy="24" r="9"/></g>',
    "pearls": "".join(f'<circle cx="{24 * math.sin(a / 6):.1f}" cy="{66 + 20 * math.cos(a / 6):.1f}" r="4"'
                      f' fill="{"#FFF8E8" if a < 3 else "#DCCFB4"}"/>'
                      for a in range(-9, 10, 2)),
    "rose": f'<circle cx="-48" cy="98" r="8" fill="{ROSE}"/>'
            '<path d="M-53 96Q-48 88 -43 96Q-48 102 -53 96Z" fill="#F08A9A"/>'
            '<path d="M-50 106Q-42 108 -40 102" fill="none" stroke="#5D8A4A" stroke-width="3.4"/>',
    "kerchief": f'<path d="M-62 98L-56 88L-50 96L-45 89L-42 100L-58 104Z" fill="{CREAM}"/>',
    "medal": f'<path d="M-56 84H-46L-48 98H-54Z" fill="{ROSE}"/><circle cx="-51" cy="102" r="7" fill="#F6C945"/>',
    "medals": "".join(
        f'<path d="M{x - 4} {y}H{x + 4}L{x + 3} {y + 9}H{x - 3}Z" fill="{(ROSE, "#2F7F7B", "#3A4A7A")[i % 3]}"/>'
        f'<circle cx="{x}" cy="{y + 12}" r="4.6" fill="#F6C945"/>'
        for i, (x, y) in enumerate((x, y) for y in (84, 103) for x in (-58, -46, -34, -22, 26, 38, 50, 62))
    ),
    "goggles": '<path d="M-42 -33Q0 -50 42 -33" fill="none" stroke="#3A2A22" stroke-width="9"/>'
               + "".join(f'<circle cx="{x}" cy="-42" r="13" fill="#5E8E9C" stroke="{BRASS}" stroke-width="4.5"/>'
                         f'<path d="M{x - 7} -44Q{x - 4} -51 {x + 3} -51" fill="none"'
                         ' stroke="#FFFFFF" stroke-width="3" opacity=".6"/>'
                         for x in (-16, 16))
               + f'<path d="M-4 -43H4" stroke="{BRASS}" stroke-width="4"/>',
    "keys": '<path d="M-78 80Q-40 100 0 98Q40 100 78 80" fill="none" stroke="#5A4A3A" stroke-width="3"/>'
            + "".join(
                f'<g transform="translate({x} {98 - .0029 * x * x:.1f}) rotate({a})"'
                f' fill="none" stroke="{BRASS if i % 3 else "#B8C0C8"}" stroke-width="3.4">'
                '<circle cy="4" r="4.6"/>'
                '<path d="M0 9V27M0 20H6M0 26H7"/></g>'
                for i, (x, a) in enumerate(((-72, 12), (-60, -8), (-49, 10), (-38, -6), (-27, 8), (27, -8), (38, 9),
                                            (49, -10), (60, 6), (72, -12)))
            ),
    "watch": '<path d="M24 108Q20 88 30 84L52 82Q62 86 60 108Z" fill="#FBF4E2"/>'
             f'<path d="M30 84Q10 84 -2 100" fill="none" stroke="{BRASS}" stroke-width="2.6"/>'
             f'<rect x="37" y="54" width="8" height="9" rx="3" fill="{BRASS}"/>'
             f'<circle cx="41" cy="76" r="16" fill="{BRASS}"/>'
             '<circle cx="41" cy="76" r="12.4" fill="#FFF8E8"/>'
             f'<path d="M41 67V76L48 79" fill="none" stroke="{INK}" stroke-width="2.8" stroke-linecap="round"/>'
             '<path d="M22 90Q26 84 32 87L30 97Q24 98 22 90ZM60 90Q56 84 50 87L52 97Q58 98 60 90Z" fill="#FFFFFF"/>',
    "scarf": scarf(ROSE),
}


CUTS = {cut.__name__: cut
        for cut in (suit, pinstripe, tuxedo, waistcoat, trench_coat, turtleneck, braces, leather, apron, uniform, dress,
                    blouse, fur_coat)}


def clothes(person, tone):
    cut, *colours = person.clothes
    if cut == "dress":
        colours.insert(1, tone)
    if cut == "fur_coat":
        colours.append(tone)
    return CUTS[cut](*colours, **({"width": person.width} if person.width else {}))


SHADOW = ('<filter id="cutout"><feOffset in="SourceAlpha" dx="5" dy="3"/>'
          '<feComponentTransfer><feFuncA type="linear" slope=".3"/></feComponentTransfer>'
          '<feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter>')


def portrait(person, size=1.13, is_large=False):
    tone, (style, hair_name) = SKIN[person.skin], person.hair
    hair_colour = HAIR[hair_name]
    back, front = hair(style, hair_colour)
    outline = face(person.face)
    w, jaw = FACES[person.face][:2]
    neck = min(19, jaw * .62)
    eye_kind, brow_kind, nose_kind, mouth_kind = person.look
    beard_kind, beard_colour = person.beard or (None, None)
    low = [t for t in person.things if t in ("pearls", "rose", "kerchief", "medal", "medals", "scarf", "keys", "watch")]
    high = [t for t in person.things if t not in low]
    headwear, shadow = "", ""
    if person.hat:
        headwear = f'<g transform="rotate({person.slant} 0 -30)">{hat(*person.hat)}</g>'
        shadow = ('<path d="M-60 -60H60V-14Q0 0 -60 -14Z"'
                  f' transform="rotate({person.slant} 0 -30)" fill="#2A1830" opacity=".32"/>')
    stubble = beard("stubble", beard_colour, person.face) if beard_kind == "stubble" else ""
    name, pixels = (person.picture + "_Large", 640) if is_large else (person.picture, 256)
    save(name, pixels, pixels, f'''
<defs><clipPath id="face"><path d="{outline}"/></clipPath>{SHADOW}</defs>
<g transform="scale({pixels / 256:g}) translate(128 124) scale({size:g})" filter="url(#cutout)">
<g transform="rotate(0 0 60)">{back}</g>
<path d="M{-neck} 30H{neck}V72L0 84L{-neck} 72Z" fill="{shade(tone, .24)}"/>
{clothes(person, tone)}
{scarf(CRIMSON) if person.is_rival else ""}{"".join(THINGS[t] for t in low)}
<g transform="rotate(0 0 60)">
<ellipse cx="{-w - 1}" cy="2" rx="7" ry="11" fill="{tone}"/><ellipse cx="{w + 1}" cy="2" rx="7" ry="11" fill="{shade(tone, .24)}"/>
<path d="{outline}" fill="{tone}"/>
<g clip-path="url(#face)"><path d="M8 -60L14 10L10 22L16 60H60V-60Z" fill="{shade(tone, .12)}"/>{stubble}</g>
{nose(nose_kind, tone)}
{eyes(eye_kind, "#3A2418")}
{brows(brow_kind, mix(hair_colour, INK, .25))}
{mouth(mouth_kind, tone)}
{beard(beard_kind, HAIR[beard_colour], person.face) if beard_kind and beard_kind != "stubble" else ""}
{front}
<g clip-path="url(#face)">{shadow}</g>
{"".join(THINGS[t] for t in high)}
{headwear}
</g>
</g>''')


for person in PEOPLE + DEBTORS + POLITICIANS:
    portrait(person)
for boss in BOSSES:
    portrait(boss, 1.28 if {"medals", "goggles", "keys", "watch"} & {*boss.things} else 1.45)  # larger than the frame

# A speaker has no frame: hat and shoulders are all there.
for person in PEOPLE + POLITICIANS:
    portrait(person, is_large=True)
for boss in BOSSES:
    portrait(boss, min(1.28, 128 / (boss.width or 100)), is_large=True)

# Somebody not met yet.
save("capo_unknown", 256, 256, f'''
<g transform="translate(128 124) scale(1.13)" fill="{INK}" opacity="0.6">
<path d="M-94 124V112Q-94 86 -54 78L-16 66V40H16V66L54 78Q94 86 94 112V124Z"/>
<path d="{face("square")}"/>
<path d="{FEDORA_CROWN}"/>
<ellipse cy="-32" rx="70" ry="11"/>
</g>''')
