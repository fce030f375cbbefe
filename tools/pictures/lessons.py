#!/usr/bin/env python3
"""Makes the pictures that explain a fight: two moments each, with a hand that taps. The game takes the moments itself:

    python3 tools/pictures/lessons.py build/play/dunmarrow

Commit what it makes: the build has no game yet that could. "./check content" tells when people look or move otherwise.
"""
import math
import re

from paper import ACCENT, BRASS, CREAM, INK, glyph, mix, star
from content import read_json
from photographs import photograph, publish

WIDTH, HEIGHT = 448, 518      # of a moment
GAP = 24                      # between two, where one sees the window behind them
SIGHT = 2.45                  # half of the height that is seen, in the room's measure
MIDDLE = (0.35, 1.05, 1.3)    # of what is seen
# Where somebody stands, and how he is turned
OURS, RIVAL, OTHER = ((0, 0, 0), 0), ((-1.25, 0, 2.35), 145), ((0.35, 0, 3.05), 180)

CLIPS = read_json("animations/person.json")["clips"]


def posed(who, place, clips, **clothes):
    """Somebody who holds still in the first moment of these movements."""
    parts = {}
    for clip in clips:
        for key, frames in CLIPS[clip]["keys"].items():
            part, what = re.fullmatch(r"(.*)/Object\.(\w+)", key).groups()
            parts.setdefault(part, {})[what] = frames[0][1]
    return {"use": f"people/family/{who}", "position": place[0], "rotation": [0, place[1], 0], "Animator": {"enabled": False},
            "holds": {"Gun": {"use": "guns/OldFaithful"}}, "children": parts} | clothes


def ours(clips, turn=0):
    return posed("TinoMarrow", (OURS[0], turn), clips)


def rival(place):
    figure = posed("NickTallow", place, AIMING, coat="crimson", trousers="ink", chest=[])
    figure["children"] |= {"Body/Chest/Coat": {"use": "people/strangers_coat"}, "Body/Chest/Head/Scarf": {"use": "people/strangers_scarf"}}
    return figure


DUCKED, AIMING = ("Duck", "CoverLow"), ("Ready", "AimAtArmsLength")


def moment(*people):
    """A moment in a warehouse."""
    back = 30
    pitch, yaw = math.radians(35.26), math.radians(-45)
    eye = [MIDDLE[0] - back * math.sin(yaw) * math.cos(pitch), MIDDLE[1] + back * math.sin(pitch), MIDDLE[2] - back * math.cos(yaw) * math.cos(pitch)]
    objects = {
        "Eye": {"tag": "MainCamera", "position": eye, "rotation": [35.26, -45, 0],
                "Camera": {"orthographic": True, "size": SIGHT, "near": 1, "far": 160, "background": "ink"}},
        "Night": {"Atmosphere": {"lit": "#E6D2CC", "litStrength": 0.35, "darkness": 0.2}},
        "Room": {"use": "rooms/warehouse"},
        "Lamp": {"position": [0.5, 3.4, 1], "Lamp": {"radius": 5.5, "strength": 0.9}},
        "Crate": {"use": "rooms/cover/crate", "position": [0, 0, -0.1]}}
    return photograph({"children": objects | {f"Person{i}": person for i, person in enumerate(people)}}, (WIDTH, HEIGHT))


def at(place, height, ahead=0.0, aside=0.0):
    """Where somebody is seen, or what he holds before him."""
    (x, y, z), turn = place[0], math.radians(place[1])
    x += ahead * math.sin(turn) + aside * math.cos(turn) - MIDDLE[0]
    z += ahead * math.cos(turn) - aside * math.sin(turn) - MIDDLE[2]
    y += height - MIDDLE[1]
    scale, tilt = HEIGHT / 2 / SIGHT, math.radians(35.26)
    return WIDTH / 2 + (x + z) * math.sqrt(.5) * scale, HEIGHT / 2 - (y * math.cos(tilt) + (z - x) * math.sqrt(.5) * math.sin(tilt)) * scale


# What is drawn over a moment

GOLD = "#FFD060"


def hand(place, height):
    """A finger on somebody."""
    x, y = at(place, height)
    shapes = ('<rect x="-12" y="0" width="24" height="74" rx="12"/><rect x="8" y="38" width="22" height="40" rx="11"/><rect x="26" y="43" width="21" height="36" rx="10"/>'
              '<rect x="43" y="49" width="19" height="32" rx="9"/><path d="M-12 58H62V92Q62 112 40 112H16Q2 112 -8 98L-32 66Q-38 56 -30 51Q-22 47 -14 56Z"/>')
    rings = "".join(f'<circle r="{r}" fill="none" stroke="{GOLD}" stroke-width="{w}" opacity="{o}"/>' for r, w, o in ((20, 6, 1), (37, 4, .65)))
    return (f'<g transform="translate({x:.0f} {y:.0f})">{rings}<g transform="rotate(-24)"><g fill="{INK}" stroke="{INK}" stroke-width="9" stroke-linejoin="round">{shapes}</g>'
            f'<g fill="{CREAM}">{shapes}</g><path d="M19 52V78M37 56V80" stroke="{INK}" stroke-width="3" opacity=".35"/><path d="M2 108H56V128H2Z" fill="{ACCENT}" stroke="{INK}" stroke-width="5"/></g></g>')


def shot(shooter, target, height, beyond=1.0):
    """Fire leaps out of a gun, and a streak of light goes where it is aimed at, or past it."""
    (x, y), (u, v) = at(shooter, 1.36, .8, .2), at(target, height)
    length, angle = math.hypot(u - x, v - y) * beyond, math.degrees(math.atan2(v - y, u - x))
    streaks = "".join(f'<path d="M{length * start:.0f} -2L{length * end:.0f} -5V5L{length * start:.0f} 2Z" fill="white" opacity="{o}"/>' for start, end, o in ((.15, .45, .8), (.6, 1, 1)))
    return (f'<g transform="translate({x:.0f} {y:.0f}) rotate({angle:.1f})">{streaks}'
            f'<path d="{star(0, 0, 26, .4, 8)}" fill="{GOLD}"/><path d="{star(0, 0, 14, .5, 8)}" fill="white"/></g>')


def sign(name, place, height, colour):
    x, y = at(place, height)
    return f'<circle cx="{x:.0f}" cy="{y:.0f}" r="33" fill="{INK}" stroke="{colour}" stroke-width="5"/>{glyph(name, x, y, 38, colour)}'


def aim(place, height=1.0):
    """He is the one."""
    x, y = at(place, height)
    return (f'<g transform="translate({x:.0f} {y:.0f})" fill="none" stroke="{ACCENT}" stroke-width="7"><circle r="62"/>'
            '<path d="M0 -78V-46M0 46V78M-78 0H-46M46 0H78"/></g>')


def clock(place, height, share):
    """Four seconds, and how many of them have passed."""
    x, y = at(place, height)
    angle = 2 * math.pi * share
    return (f'<g transform="translate({x:.0f} {y:.0f})" fill="none" stroke-width="8"><circle r="42" fill="{INK}" stroke="{mix(INK, BRASS, .4)}"/>'
            f'<path d="M0 -42A42 42 0 {int(share > .5)} 1 {42 * math.sin(angle):.1f} {-42 * math.cos(angle):.1f}" stroke="{GOLD}"/>'
            f'<path d="M7 22V-20L-16 9H17" stroke="{CREAM}"/></g>')


def strip(name, moments):
    """Two moments side by side, and which comes first."""
    full = WIDTH * 2 + GAP
    frames = "".join(f'<g transform="translate({i * (WIDTH + GAP)} 0)" clip-path="url(#frame)">{seen}</g>' for i, seen in enumerate(moments))
    x, y = full / 2, HEIGHT / 2
    arrow = f'<circle cx="{x:g}" cy="{y:g}" r="34" fill="{INK}" stroke="{BRASS}" stroke-width="5"/>{glyph("chevron_right", x + 2, y, 38, BRASS)}'
    publish(name,
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{full}" height="{HEIGHT}">\n<clipPath id="frame"><rect width="{WIDTH}" height="{HEIGHT}" rx="10"/></clipPath>\n{frames}\n{arrow}\n</svg>\n')


stands, ducks = moment(ours(AIMING, 20), rival(OTHER)), moment(ours(DUCKED), rival(OTHER))
strip("S_Tutorial_Shootout01_CapoCover", [
    stands + hand(OURS, 1.0),
    ducks + shot(OTHER, OURS, 1.5, 1.3) + sign("shield", OURS, 0.1, BRASS)])
strip("S_Tutorial_Shootout02_EnemyTarget", [
    moment(ours(DUCKED), rival(RIVAL), rival(OTHER)) + aim(OTHER) + hand(OTHER, 1.0),
    moment(ours(AIMING, 10), rival(RIVAL), rival(OTHER)) + aim(OTHER) + shot((OURS[0], 10), OTHER, 1.0)])
strip("S_Tutorial_Shootout03_CoverCooldown", [
    stands + clock(OURS, 2.45, .7),
    ducks + sign("check", OURS, 2.0, BRASS) + hand(OURS, .8)])
