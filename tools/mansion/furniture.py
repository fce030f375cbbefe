"""Furniture as lists of shapes. Each thing stands with its back at +z; put() moves it to its place in a room."""
from math import cos, radians, sin

from shapes import ball, box, cylinder, wall

CREAM, INK, BRASS, EDGE = "#F3E6C8", "#131826", "#C9A052", "#E9DCC0"
WOOD, DARKWOOD, PALE, STEEL = "#8A5A3A", "#5A3A2C", "#B98A5C", "#9AA4AC"


def rod(at, size, color, sides=12, **more):
    return cylinder(at, size, color, sides=sides, **more)


def turned(vector, degrees):
    x, y, z = vector
    c, s = cos(radians(degrees)), sin(radians(degrees))
    return [round(x * c + z * s, 3), round(y, 3), round(z * c - x * s, 3)]


def put(parts, at=(0, 0, 0), turn=0):
    moved = []
    for part in parts:
        part = part | {"at": [round(a + b, 3) for a, b in zip(turned(part["at"], turn), at)]}
        if turn:
            x, y, z = part.get("turn", (0, 0, 0))
            part["turn"] = [x, round(y + turn, 1), z]
            if "step" in part:
                part["step"] = turned(part["step"], turn)
        moved.append(part)
    return moved


# --- To sit and to lay things on --------------------------------------------------------------------------------------


def table(w=2.2, d=1.2, h=.8, color=WOOD, top=PALE):
    legs = [box((x * (w / 2 - .12), 0, .12 - d / 2), (.12, h, .12), color, copies=2, step=[0, 0, d - .24])
            for x in (-1, 1)]
    return [*legs, box((0, h - .08, 0), (w, .1, d), top)]


def round_table(r=1.5, h=.78, color=DARKWOOD, top="#2F7F5B"):
    return [rod((0, 0, 0), (.5, .1, .5), color), rod((0, 0, 0), (.16, h, .16), color),
            rod((0, h - .06, 0), (r, .1, r), color, sides=18),
            rod((0, h + .02, 0), (r - .2, .04, r - .2), top, sides=18)]


def chair(color=DARKWOOD, seat="#8A3A44"):
    legs = [box((x * .2, 0, -.2), (.07, .42, .07), color, copies=2, step=[0, 0, .4]) for x in (-1, 1)]
    return [*legs, box((0, .4, 0), (.52, .08, .52), seat), box((0, .46, .23), (.5, .58, .07), color)]


def sofa(w=2.2, color="#8A3A44", dark="#6E2C38"):
    return [box((0, 0, 0), (w, .42, .95), color, cut=.08), box((0, .3, .38), (w, .62, .24), dark, cut=.08),
            box((.11 - w / 2, .2, 0), (.24, .46, .97), dark, cut=.06, copies=2, step=[w - .22, 0, 0])]


def desk(w=2.7, color=DARKWOOD, top=WOOD):
    return [box((0, 0, 0), (w, .82, 1.2), color), box((0, .82, 0), (w + .2, .08, 1.4), top)]


def cupboard(w, h, d=.6, color=DARKWOOD, top=PALE):
    return [box((0, 0, 0), (w, h, d), color), box((0, h, 0), (w + .1, .07, d + .1), top)]


def crate(s=.8, color="#A5693A"):
    return [box((0, 0, 0), (s, s, s), color),
            box((0, 0, 0), (s + .04, .08, s + .04), "#7A4A2A", copies=2, step=[0, s - .07, 0])]


def barrel():
    return [rod((0, 0, 0), (.9, 1.1, .9), "#8A5A3A"),
            rod((0, .2, 0), (.96, .09, .96), "#3A4054", copies=2, step=[0, .6, 0])]


BOOKS = "#A9503C", "#2F7F7B", "#C48B2C", "#6E4468", "#3C5580"


def shelf(w=2.2, h=2.6, rows=5, color=DARKWOOD):
    """Full of books: each colour stands at every fifth place."""
    parts = [box((0, 0, 0), (w, h, .42), color), box((0, .08, -.16), (w - .16, h - .2, .2), "#2E2028")]
    places = int((w - .3) / .13)
    for row in range(rows):
        y = round(.12 + row * (h - .2) / rows, 2)
        parts.append(box((0, y - .04, -.18), (w - .14, .05, .3), color))
        for i, book in enumerate(BOOKS):
            start = (i * 2 + row * 3) % 5
            parts.append(box((.2 - w / 2 + start * .13, y, -.2), (.1, .26 + .05 * ((i + row) % 4), .18), book,
                             copies=(places - start + 4) // 5, step=[.65, 0, 0]))
    return parts


# --- On floors and walls ------------------------------------------------------------------------------------------------


def rug(w, d, color, edge=BRASS):
    return [box((0, 0, 0), (w, .02, d), edge), box((0, .012, 0), (w - .35, .02, d - .35), color)]


def picture(w, h, color, second=None):
    parts = [box((0, 0, 0), (w, h, .07), BRASS), box((0, .08, -.04), (w - .16, h - .16, .04), color)]
    return parts + ([box((0, .08, -.065), (w - .16, (h - .16) * .4, .02), second)] if second else [])


def window():
    return [box((0, 0, 0), (1.5, 1.5, .08), EDGE),
            wall((0, .1, -.05), (1.3, 1.3), "#4A5C8C", second="#4A5C8C", columns=2, rows=2, gap=.08, glow=.45)]


def board(w=2.4):
    """Of cork, with notes."""
    notes = [wall((x * w, y, -.09), (.4, .5), color)
             for x, y, color in ((-.29, .96, CREAM), (0, .6, CREAM), (.27, 1, CREAM), (-.25, .45, "#E8A0A0"))]
    return [box((0, .3, 0), (w, 1.5, .1), DARKWOOD), box((0, .4, -.06), (w - .2, 1.3, .04), "#C9A878"), *notes]


# --- Smaller things -------------------------------------------------------------------------------------------------------


def plant(s=1.0):
    return [rod((0, 0, 0), (.5 * s, .45 * s, .5 * s), "#A9603C", taper=-.2),
            ball((0, .35 * s, 0), (.9 * s, .9 * s, .9 * s), "#4F7F57", sides=8),
            ball((.14 * s, .8 * s, .1), (.6 * s, .7 * s, .6 * s), "#6E9A62", sides=7)]


def bottles(count, step=.28, colors=("#4A7A54", "#A8453C", "#C48B2C")):
    return [rod((i * step - (count - 1) * step / 2, 0, 0), (.13, .4, .13), colors[i % len(colors)], taper=.4, sides=8)
            for i in range(count)]


def lamp(color="#3A8F5E"):
    return [rod((0, 0, 0), (.1, .4, .1), BRASS, sides=8), box((0, .36, 0), (.6, .16, .26), color, taper=.3, glow=.5)]


def floor_lamp():
    return [rod((0, 0, 0), (.46, .06, .46), BRASS), rod((0, 0, 0), (.07, 1.6, .07), BRASS, sides=8),
            rod((0, 1.45, 0), (.56, .42, .56), "lamplight", taper=.35, glow=.8)]


def radio():
    return [*cupboard(.9, .8, .5), box((0, .87, 0), (.8, .5, .4), WOOD, cut=.05),
            wall((0, .97, -.21), (.5, .2), "#FFD27A", glow=.9)]


def globe():
    return [rod((0, 0, 0), (.5, .08, .5), DARKWOOD), rod((0, 0, 0), (.08, .5, .08), BRASS, sides=8),
            ball((0, .45, 0), (.8, .8, .8), "#5C8AA0"), ball((.12, .6, -.1), (.62, .5, .64), "#6E8A5C", sides=8)]


def roses(count, blooms=True):
    """A hedge; its flowers stand in two rows."""
    step = .62
    parts = [box((0, 0, 0), (count * step, .5, .7), "#3E6A4A" if blooms else "#4A5A50", cut=.12)]
    if blooms:
        for row in range(2):
            for i, color in enumerate(("#C8435A", "#E46A7E", "#D8546A")):
                parts.append(ball(((i - count / 2 + .5) * step + .1 * (row - .5), .42, .18 * (2 * row - 1)),
                                  (.26, .24, .26), color, sides=7, copies=(count - i + 2) // 3, step=[3 * step, 0, 0]))
    return parts


def sheet(size):
    """Over something that nobody has used for years."""
    return [box((0, 0, 0), size, "#8C8A94", cut=.12, taper=.12),
            box((0, 0, 0), (size[0] + .2, .12, size[2] + .2), "#7C7A86", cut=.1)]
