#!/usr/bin/env python3
"""Cuts out of paper what people carry and what they can, and the signs of the trades: S_Icn_Weapon_*, Perk_*, Gear_*,
Gift_*, Skill_*, IdleSkill_*, Building_* and Category_*.svg.

The guns are made of the parts in tools/family/guns.py; the others are drawn here, on 64 by 64.
"""
import sys

from paper import *

sys.path.append(str(Path(__file__).resolve().parents[1] / "family"))
from guns import GUNS


def gun_part(kind, x, y, length, height, colour, depth, turn):
    """Light falls from above: the lower part of everything lies in the shade."""
    shade = mix(colour, "#2A1830", .28)
    middle = f"{x + length / 2:g} {-y - height / 2:g}"
    if kind == "disc":
        r = length / 2
        return (f'<g transform="translate({middle})"><circle r="{r:g}" fill="{colour}"/>'
                f'<path d="M{-r:g} 0A{r:g} {r:g} 0 0 0 {r:g} 0Z" fill="{shade}"/></g>')
    l, t, r, b = -length / 2, -height / 2, length / 2, height / 2
    small = t * .35 if kind == "bell" else t
    corner = min(length, height) * .16
    outline = f"M{l:g} {small:g}L{r:g} {t:g}V{b:g}L{l:g} {-small:g}Z"
    shape = (f'<path d="{outline}"/>' if kind == "bell"
             else f'<rect x="{l:g}" y="{t:g}" width="{length:g}" height="{height:g}" rx="{corner:g}"/>')
    lower = (f'<path d="M{l:g} 0H{r:g}V{b:g}L{l:g} {-small:g}Z" fill="{shade}"/>' if kind == "bell"
             else f'<path d="M{l:g} {b * .2:g}H{r:g}V{b - corner:g}Q{r:g} {b:g} {r - corner:g} {b:g}'
                  f'H{l + corner:g}Q{l:g} {b:g} {l:g} {b - corner:g}Z"'
                  f' fill="{shade}"/>')
    return f'<g transform="translate({middle}) rotate({-turn})"><g fill="{colour}">{shape}</g>{lower}</g>'


def gun(name, parts):
    left, right = min(p[1] for p in parts), max(p[1] + p[3] for p in parts)
    low, high = min(p[2] for p in parts), max(p[2] + p[4] for p in parts)
    long = right - left > 50
    degrees, tall = (40, 1.3) if long else (24, 1)  # a long gun points up, so that it fits a square, and is drawn stouter
    lean, low, high = math.radians(degrees), low * tall, high * tall
    width = (right - left) * math.cos(lean) + (high - low) * math.sin(lean)
    height = (right - left) * math.sin(lean) + (high - low) * math.cos(lean)
    size = 228 / max(width, height)
    body = "\n".join(gun_part(*p) for p in parts)
    middle = f"{-(left + right) / 2:g} {(low + high) / 2:g}"
    save("S_Icn_Weapon_" + name, 256, 256, f'''
<defs>{CUTOUT}</defs>
<g filter="url(#cutout)"><g transform="translate(128 128) rotate(-{degrees}) scale({size:.3f}) translate({middle}) scale(1 {tall})">
{body}
</g></g>''')


for name, parts in GUNS.items():
    gun(name, parts)


# --- Everything else ------------------------------------------------------------------------------------------------

RED, GREEN, TEAL, PLUM, SKY = "#C2433E", "#5E9A5A", "#2F9F8B", "#7A4E94", "#5B8FC7"
GOLD, ORANGE, WOOD, WALNUT, STEEL, IRON, PINK = ("#F0BE45", "#E8803A", "#A5693A", "#74432A", "#AEBACB", "#36405A",
                                                 "#E59AA0")


def p(d, fill):
    return f'<path d="{d}" fill="{fill}"/>'


def l(d, stroke, width=3):
    return (f'<path d="{d}" fill="none"'
            f' stroke="{stroke}" stroke-width="{width}" stroke-linecap="round" stroke-linejoin="round"/>')


def r(x, y, w, h, fill, round=2):
    return f'<rect x="{x}" y="{y}" width="{w}" height="{h}" rx="{round}" fill="{fill}"/>'


def c(x, y, radius, fill, flat=1):
    return f'<ellipse cx="{x}" cy="{y}" rx="{radius}" ry="{radius * flat:g}" fill="{fill}"/>'


def ring(x, y, radius, width, colour, dashes=""):
    return (f'<circle cx="{x}" cy="{y}" r="{radius}" fill="none"'
            f' stroke="{colour}" stroke-width="{width}" stroke-dasharray="{dashes}"/>')


def turned(degrees, *shapes):
    return f'<g transform="rotate({degrees} 32 32)">' + "".join(shapes) + "</g>"


def moved(x, y, size, *shapes):
    return f'<g transform="translate({x} {y}) scale({size})">' + "".join(shapes) + "</g>"


HEART = "M32 56Q6 36 6 21Q6 8 19 8Q28 8 32 17Q36 8 45 8Q58 8 58 21Q58 36 32 56Z"
BULLET = p("M26 28Q26 12 32 6Q38 12 38 28Z", ORANGE) + r(26, 28, 12, 24, GOLD, 1) + r(24, 50, 16, 5, WOOD, 1)
FEDORA = (p("M14 40Q12 14 24 12Q32 18 40 12Q52 14 50 40Z", "#C08A52") + p("M13 34Q32 42 51 34V42Q32 50 13 42Z", RED)
          + p("M3 42Q14 38 32 46Q50 38 61 42Q54 54 32 54Q10 54 3 42Z", "#D3A069"))
CUP = (p("M10 24H46V38Q46 54 32 54H24Q10 54 10 38Z", CREAM) + l("M46 28H50Q57 28 57 35Q57 42 46 43", CREAM, 5)
       + c(28, 25, 17, WALNUT, .25))
STEAM = l("M20 16Q16 11 20 6M29 16Q25 11 29 6M38 16Q34 11 38 6", CREAM)
BOLT = "M36 2L12 36H27L22 62L52 24H35Z"

PERKS = {
    "Regenerate": p(HEART, RED) + r(27, 17, 10, 26, CREAM) + r(19, 25, 26, 10, CREAM),
    "Rage": p("M32 3Q38 14 48 20Q58 30 54 44Q48 61 32 61"
              "Q16 61 10 44Q7 30 16 20Q18 28 23 28Q22 14 32 3Z",
              ORANGE)
            + p("M32 28Q44 36 44 46Q43 57 32 57Q21 57 20 46Q21 36 32 28Z", GOLD)
            + l("M22 39L29 43M42 39L35 43", WALNUT, 4) + l("M26 52Q32 47 38 52", WALNUT),
    "Overdrive": c(32, 34, 28, IRON) + c(32, 34, 23, CREAM) + p("M32 34L48 17L55 30Z", RED)
                 + l("M14 34H18M19 21L22 24M32 15V19", IRON, 3) + l("M32 34L46 23", WALNUT, 4) + c(32, 34, 5, WALNUT)
                 + r(22, 44, 20, 6, IRON),
    "Recovery": turned(45, r(4, 22, 56, 20, "#D99A6C", 10), r(22, 22, 20, 20, "#F0C8A4", 0), c(28, 28, 1.8, WOOD),
                       c(36, 28, 1.8, WOOD), c(28, 36, 1.8, WOOD), c(36, 36, 1.8, WOOD))
                + turned(-45, r(4, 22, 56, 20, "#E8B080", 10), r(22, 22, 20, 20, "#F6D8BC", 0), c(28, 28, 1.8, WOOD),
                         c(36, 28, 1.8, WOOD), c(28, 36, 1.8, WOOD), c(36, 36, 1.8, WOOD)),
    "EagleEye": p("M2 32Q32 2 62 32Q32 62 2 32Z", CREAM) + c(32, 32, 14, TEAL) + c(32, 32, 7, INK) + c(28, 27, 3, CREAM)
                + l("M8 18Q32 -4 58 20", WALNUT, 6),
    "GoldenEye": c(32, 32, 25, GOLD) + c(32, 32, 18, IRON) + l("M32 2V20M32 44V62M2 32H20M44 32H62", GOLD, 5)
                 + p(star(32, 32, 12), RED),
    "Unstoppable": r(24, 2, 16, 12, IRON) + c(32, 30, 24, IRON) + c(32, 30, 18, "#5F6D8A") + c(32, 22, 7, GOLD)
                   + p("M8 48H56L62 62H2Z", RED) + l("M20 50L16 60M32 50V60M44 50L48 60", CREAM, 3),
    "SprayNPray": "".join(f'<g transform="translate(32 66) rotate({a}) translate(-32 -66)">{BULLET}</g>'
                          for a in (-27, 27, 0))
                  + r(14, 57, 36, 6, IRON, 3),
    "Taunt": p("M4 20Q18 8 32 16Q46 8 60 20Q56 48 32 48Q8 48 4 20Z", RED)
             + p("M11 22Q32 28 53 22Q48 41 32 41Q16 41 11 22Z", WALNUT)
             + p("M14 23Q32 28 50 23L48 29Q32 33 16 29Z", CREAM)
             + p("M22 36Q32 28 42 36V50Q42 61 32 61Q22 61 22 50Z", PINK) + l("M32 40V52", "#C2606C", 2.5),
    "SecondChance": ring(32, 32, 20, 16, RED) + ring(32, 32, 20, 16, CREAM, "15.7 15.7"),
    "Headshot": FEDORA + c(32, 25, 6, CREAM) + c(32, 25, 4, INK)
                + l("M40 19L47 15M39 30L46 32M25 18L20 13", CREAM, 2.4),
    "Vendetta": turned(35, p("M27 24H37V48L32 62L27 48Z", STEEL), r(17, 19, 30, 6, GOLD), r(28, 4, 8, 16, WALNUT),
                       c(32, 4, 4, GOLD))
                + p("M12 44Q20 54 12 60Q4 54 12 44Z", RED),
    "Adrenaline": p("M6 26H22L30 36L52 40Q60 42 60 52H6Z", RED) + r(4, 50, 57, 7, CREAM)
                  + p("M20 26Q24 8 46 6Q42 14 36 16H44Q40 23 32 23H37Q32 30 22 30Z", SKY)
                  + l("M28 40L34 36M34 43L40 38", CREAM, 3),
    "Execute": p("M22 3H42L54 20L44 61H20L10 20Z", WALNUT) + p("M24 8H40L48 21L40 56H24L16 21Z", WOOD)
               + c(32, 24, 8, RED) + c(32, 24, 4, PINK) + l("M32 32V48M32 42L38 37", GREEN),
    "WarCry": p("M8 28V50Q32 64 56 50V28Z", RED) + l("M8 30L20 56L32 33L44 56L56 30", CREAM, 3)
              + c(32, 28, 24, GOLD, .36) + c(32, 27, 20, CREAM, .32) + l("M4 6L28 24M60 6L38 24", WOOD, 4)
              + c(28, 24, 4, WALNUT) + c(38, 24, 4, WALNUT),
    "Energize": CUP + p("M31 4L16 32H26L22 48L40 22H29Z", ORANGE),
    "Leadership": p("M6 48L2 16L18 28L32 6L46 28L62 16L58 48Z", GOLD) + r(6, 46, 52, 11, ORANGE) + c(32, 51.5, 4, RED)
                  + c(18, 51.5, 3, TEAL) + c(46, 51.5, 3, TEAL) + c(2, 16, 3, GOLD) + c(62, 16, 3, GOLD)
                  + c(32, 6, 4, GOLD),
    "Rampage": "".join(r(x, 18, 13, 40, RED, 3) + r(x, 26, 13, 4, "#8E2C2C", 0) + r(x, 46, 13, 4, "#8E2C2C", 0)
                       for x in (10, 25.5, 41))
               + r(8, 34, 48, 7, INK, 1) + l("M32 18Q32 8 42 9Q50 10 50 4", CREAM, 3) + p(star(52, 6, 9), GOLD),
    "Momentum": p("M32 4L58 26V40L32 18L6 40V26Z", GOLD) + p("M32 24L54 43V54L32 36L10 54V43Z", ORANGE)
                + p("M32 43L50 58V63H44L32 53L20 63H14V58Z", RED),
    "AllForOne": "".join(turned(a, moved(17.5, 2, .45, p(HEART, colour)))
                         for a, colour in ((0, RED), (90, GOLD), (180, TEAL), (270, SKY)))
                 + c(32, 32, 5, CREAM),
}

GEAR = {
    "HipFlask": p("M12 18Q32 10 52 18L54 54Q32 64 10 54Z", STEEL) + r(26, 3, 12, 12, IRON, 3) + c(34, 36, 9, "#7D8AA0")
                + c(34, 36, 4, GOLD) + l("M18 24L16 46", CREAM, 3),
    "Matchbook": p("M10 24H54V60H10Z", RED) + r(10, 50, 44, 7, IRON, 0)
                 + "".join(l(f"M{x} 26V12", "#E9D3A0", 4) + c(x, 10, 4.4, RED if x != 32 else ORANGE)
                           for x in (19, 32, 45))
                 + r(10, 26, 44, 16, CREAM, 0) + p(star(32, 34.5, 8), GOLD),
    "RubberSoles": p("M8 10H28V26Q42 32 56 36Q62 39 61 48H8Z", WALNUT) + r(5, 46, 57, 11, CREAM, 4)
                   + l("M12 52V56M20 52V56M28 52V56M36 52V56M44 52V56M52 52V56", IRON, 2.4)
                   + l("M30 30L36 25M37 33L43 28", CREAM, 3),
    "ReadingGlasses": c(17, 36, 15, GOLD) + c(47, 36, 15, GOLD) + c(17, 36, 11, "#BFE0E8") + c(47, 36, 11, "#BFE0E8")
                      + l("M29 33Q32 29 35 33M4 30L10 12M60 30L54 12", GOLD, 4)
                      + l("M12 38L20 29M42 38L50 29", CREAM, 3),
    "BrassKnuckles": p("M4 20Q4 8 16 10Q24 4 32 10Q40 4 48 10Q60 8 60 20"
                       "V32Q56 40 46 38Q46 52 32 52Q18 52 18 38Q8 40 4 32Z",
                       GOLD)
                     + "".join(c(x, 22, 5.4, INK) for x in (12, 25.4, 38.6, 52)) + c(32, 42, 4, ORANGE),
    "PaddedVest": p("M14 4H24L32 20L40 4H50L58 22V60H6V22Z", PLUM)
                  + "".join(l(f"M8 {y}L14 {y - 5}L20 {y}L26 {y - 5}L32 {y}L38 {y - 5}L44 {y}L50 {y - 5}L56 {y}", colour,
                              3)
                            for y, colour in ((34, CREAM), (43, GOLD), (52, CREAM)))
                  + l("M24 4L32 20L40 4", PINK, 4),
    "SilkGloves": p("M18 60L16 40L6 28Q4 22 10 22L18 28L16 10Q17 4 22 8L26 22L28 6"
                    "Q32 1 35 6L36 22L42 8Q47 4 48 10L45 26L52 16Q58 14 57 21L48 40L46 60Z",
                    CREAM)
                  + r(15, 50, 34, 11, PLUM) + c(32, 55.5, 2.6, GOLD) + l("M25 30V40M32 29V40M39 30V40", "#CDBF9C", 2.4),
    "Cookbook": p("M10 8H50V52H16Q10 52 10 58Z", RED) + p("M10 58Q10 52 16 52H54V60H16Q10 62 10 58Z", CREAM)
                + r(10, 6, 7, 50, "#8E2C2C", 2) + c(33, 22, 8, CREAM) + c(27, 24, 5, CREAM) + c(39, 24, 5, CREAM)
                + r(27, 26, 12, 10, CREAM, 1) + r(24, 42, 18, 4, GOLD, 1),
    "LoadedDice": turned(-14, r(4, 22, 32, 32, CREAM, 6), c(12, 30, 3.2, RED), c(20, 38, 3.2, RED), c(28, 46, 3.2, RED),
                         c(28, 30, 3.2, RED), c(12, 46, 3.2, RED))
                  + turned(16, r(32, 8, 28, 28, RED, 6), c(39, 15, 3, CREAM), c(53, 15, 3, CREAM), c(39, 29, 3, CREAM),
                           c(53, 29, 3, CREAM), c(39, 22, 3, CREAM), c(53, 22, 3, CREAM)),
    "PocketEspresso": p("M20 30H44L50 60H14Z", STEEL) + p("M22 30L16 10H46L42 30Z", "#8C99AE") + r(14, 7, 36, 5, IRON)
                      + c(32, 5, 4, IRON) + l("M46 14H56V32", WALNUT, 5) + r(18, 28, 28, 5, IRON)
                      + p("M16 12L8 9L19 20Z", "#8C99AE") + c(32, 46, 4, RED),
    "SmokingJacket": p("M20 14L4 24L8 60H56L60 24L44 14L32 34Z", RED)
                     + p("M20 14L14 28L30 56L32 34ZM44 14L50 28L34 56L32 34Z", INK) + c(32, 58, 0, INK)
                     + r(28, 50, 8, 10, GOLD, 2) + l("M14 12Q8 6 14 1M50 12Q56 6 50 1M32 10Q28 5 32 1", CREAM, 3),
    "FamilyRing": ring(32, 42, 16, 7.5, GOLD) + p("M18 10H46L52 20L32 36L12 20Z", RED) + p("M18 10H46L40 20H24Z", PINK)
                  + l("M24 20L32 35L40 20", "#8E2C2C", 2),
}

GIFTS = {
    "TiePin": p("M24 4H40L38 16H26Z", RED) + p("M26 16H38L46 50L32 62L18 50Z", RED) + r(8, 30, 48, 6, GOLD, 3)
              + p("M8 25L15 33L8 41L1 33Z", SKY) + l("M24 44L40 50M26 52L36 57", PINK, 3),
    "PocketWatch": r(28, 6, 8, 10, GOLD) + l("M24 8Q24 1 32 1Q40 1 40 8", GOLD, 3) + c(32, 38, 24, GOLD)
                   + c(32, 38, 19, CREAM) + l("M32 38V25M32 38L42 43", IRON, 4) + c(32, 22, 1.8, IRON)
                   + c(48, 38, 1.8, IRON) + c(32, 54, 1.8, IRON) + c(16, 38, 1.8, IRON),
    "FountainPen": turned(40, r(25, 2, 14, 34, TEAL, 5), r(25, 32, 14, 5, GOLD, 0), p("M25 38H39L32 60Z", GOLD),
                          l("M32 44V58", WALNUT, 2), r(37, 5, 4, 20, GOLD))
                   + l("M4 58Q10 52 14 58Q18 62 24 57", CREAM, 3),
    "BoxOfPralines": p("M4 30H60L54 58H10Z", PINK)
                     + "".join(c(x, 27, 8, colour, .9) + l(f"M{x - 4} 25Q{x} 21 {x + 4} 25", CREAM, 2.4)
                               for x, colour in ((15, WALNUT), (32, WOOD), (49, WALNUT)))
                     + p("M4 32H60L58 40H6Z", RED) + p("M32 38L22 32V46ZM32 38L42 32V46Z", GOLD),
    "CuckooClock": p("M32 2L60 26L54 30H10L4 26Z", WALNUT) + r(12, 24, 40, 26, WOOD) + c(32, 38, 9.5, CREAM)
                   + l("M32 38V32M32 38L37 40", INK, 2.4) + c(32, 17, 6, INK) + c(32, 17, 4, SKY)
                   + p("M35 16L43 18L35 20Z", GOLD) + l("M22 50V58M42 50V56", GOLD, 2.4)
                   + p("M22 52L26 63H18ZM42 50L46 61H38Z", GREEN),
    "CigarBox": p("M6 8H58L60 28H4Z", WALNUT) + r(4, 28, 56, 30, WOOD) + r(26, 40, 12, 9, GOLD)
                + "".join(r(x, 22, 10, 14, "#6B3F22", 4) + r(x, 28, 10, 4, RED if i % 2 else GOLD, 0)
                          for i, x in enumerate((7, 20, 34, 47)))
                + r(4, 34, 56, 24, WOOD) + r(25, 38, 14, 10, GOLD) + r(14, 12, 36, 10, CREAM),
    "SilkScarf": p("M10 8Q32 22 54 8L58 20Q32 38 6 20Z", PINK) + p("M34 24L54 56L40 62L26 28Z", RED)
                 + p("M30 24L22 60L8 54L20 24Z", PINK) + c(30, 25, 7, RED) + l("M12 50L23 54M43 54L50 50", CREAM, 3)
                 + l("M14 14Q32 25 50 14", CREAM, 2.4),
    "Parrot": p("M26 6Q46 2 48 22Q50 42 34 50L22 62L20 44Q12 24 26 6Z", GREEN)
              + p("M28 24Q44 24 42 40Q38 48 28 50Q20 36 28 24Z", SKY) + p("M46 12Q58 14 55 27Q50 25 46 23Z", GOLD)
              + c(40, 14, 5.4, CREAM) + c(41, 14, 2.6, INK) + p("M22 50L14 63H24L30 51Z", RED) + l("M8 54H58", WOOD, 5)
              + p("M24 8Q20 0 30 1L34 6Z", RED),
    "ChampagneBucket": turned(18, r(27, -2, 11, 14, GOLD), p("M27 12H38L43 26V44H22V26Z", GREEN))
                       + p("M8 28H56L50 60H14Z", STEEL) + r(5, 25, 54, 6, IRON, 3)
                       + p("M14 25L18 16L28 18L28 25ZM46 25L48 17L54 20V25Z", "#CFE9F2") + l("M18 36L21 54", CREAM, 3)
                       + c(32, 44, 6, GOLD),
    "GoldenGoose": p("M16 8Q28 2 30 14Q30 24 28 30Q44 26 60 32Q58 54 36 54Q14 54 14 38Q20 26 18 18Z", GOLD)
                   + p("M18 9L4 14L17 18Z", ORANGE) + c(21, 11, 2.2, INK)
                   + p("M30 36Q44 32 54 36Q48 47 34 46Z", "#FFDF8A") + l("M30 54V60H24M42 54V60H36", ORANGE, 3)
                   + c(53, 56, 7, CREAM, 1.1),
    "RaceHorse": p("M34 4L40 12Q54 18 60 34L54 42L42 34Q38 36 40 44L46 62H12Q10 36 22 18Z", WALNUT)
                 + p("M34 4L22 14Q8 32 8 56L16 58Q14 34 30 16Z", INK) + c(43, 21, 2.6, CREAM)
                 + l("M36 34L48 22M44 34L52 26", RED, 3) + c(54, 36, 1.8, INK) + r(16, 48, 16, 11, CREAM)
                 + l("M22 51L24 50V57", RED, 3),
    "MayorsPortrait": r(6, 3, 52, 58, GOLD, 3) + r(12, 9, 40, 46, TEAL, 0) + p("M16 55Q18 41 32 41Q46 41 48 55Z", INK)
                      + c(32, 29, 10, "#E4B48C") + p("M22 20H42L40 8H24Z", INK) + r(18, 18, 28, 4, INK)
                      + l("M27 34Q32 31 37 34", CREAM, 4) + p("M20 44L42 55H34L18 48Z", RED) + c(40, 48, 3, GOLD),
}

SKILLS = {
    "WalkItOff": "".join(turned(a,
                                moved(x, y, 1, p("M8 4Q18 0 20 12Q21 20 17 27H7Q1 16 8 4Z", WALNUT),
                                      p("M7 31H17V37Q12 42 7 37Z", WALNUT), l("M7 11H17M6 17H18", WOOD, 2.4)))
                         for a, x, y in ((-8, 6, 16), (8, 34, 2)))
                 + moved(34, 42, .34, p(HEART, RED)),
    "PaddedEgo": p("M32 3L57 12V32Q54 52 32 62Q10 52 7 32V12Z", SKY)
                 + l("M10 18L54 44M10 34L40 52M26 7L55 25M54 18L10 44M54 34L24 52M38 7L9 25", "#3F6FA6", 2.6)
                 + "".join(c(x, y, 2.6, GOLD)
                           for x, y in ((32, 31), (20, 24), (44, 24), (20, 38), (44, 38), (32, 17), (32, 45))),
    "NewShirt": p("M20 6L32 14L44 6L60 18L53 31L47 27V61H17V27L11 31L4 18Z", CREAM)
                + p("M28 14H36L34 21L38 46L32 52L26 46L30 21Z", RED) + c(41, 33, 4.4, INK)
                + p("M41 36Q47 45 42 50Q36 46 41 36Z", ORANGE) + l("M20 6L26 18L32 14L38 18L44 6", "#CDBF9C", 2.4),
    "BigLunch": c(32, 46, 30, CREAM, .42) + c(32, 44, 21, SKY, .36)
                + p("M12 38Q10 18 30 16Q50 14 52 34Q50 46 32 46Q14 48 12 38Z", ORANGE)
                + p("M44 22L55 10L59 14L50 28Z", CREAM) + c(58, 9, 4, CREAM) + c(61, 13, 3, CREAM)
                + l("M20 26Q26 20 34 21", GOLD, 4) + p("M8 42Q16 38 18 46Q10 50 8 42Z", GREEN),
    "OwedMeMoney": turned(-14, p("M3 20H34L28 28L36 35L30 44H3Z", GREEN), p("M39 20H61V44H35L41 35L33 28Z", GREEN),
                          c(17, 32, 7, "#CFE0B4"), l("M8 25V39M56 25V39", "#CFE0B4", 3))
                   + c(47, 13, 8, GOLD) + c(47, 13, 5, ORANGE) + c(14, 54, 7, GOLD) + c(14, 54, 4, ORANGE),
    "ClosedRanks": "".join(moved(x, y, .62, FEDORA) for x, y in ((0, 0), (24, 0), (12, 22))),
    "NotMyFuneral": ring(32, 27, 18, 12, GREEN) + ring(32, 27, 18, 3, "#3F7340", "5 6")
                    + "".join(c(x, y, 5, colour) + c(x, y, 2, GOLD)
                              for x, y, colour in ((32, 9, RED), (14, 27, PINK), (50, 27, PINK), (20, 14, CREAM),
                                                   (44, 14, CREAM)))
                    + p("M24 42L32 46L40 42L50 62L40 58L32 50L24 58L14 62Z", RED) + c(32, 45, 5, "#8E2C2C"),
    "LightFeet": p("M58 4Q60 30 40 46Q28 54 14 50Q10 34 22 20Q36 4 58 4Z", CREAM)
                 + p("M58 4Q60 30 40 46Q28 54 14 50Z", SKY) + l("M58 4L6 61", WALNUT, 3)
                 + l("M30 22L34 30M20 32L26 38M46 30L38 27", INK, 2),
    "EarlyBird": c(30, 34, 20, GOLD) + c(42, 20, 13, GOLD) + p("M54 18L63 22L53 26Z", ORANGE) + c(45, 17, 3, INK)
                 + p("M14 28Q26 24 32 36Q26 48 10 46Z", ORANGE) + p("M12 30L1 22L6 38Z", WOOD)
                 + l("M26 53V61H20M36 53V61H30", ORANGE, 3) + l("M59 25Q54 32 60 36Q64 41 57 45", PINK, 4),
    "BeginnersLuck": l("M32 32Q38 48 28 62", "#3F7340", 4)
                     + "".join(turned(a, moved(17.5, 0, .46, p(HEART, colour)))
                               for a, colour in ((45, GREEN), (135, "#74B56C"), (225, GREEN), (315, "#74B56C")))
                     + c(32, 30, 3, GOLD),
    "HotHand": turned(-20, r(8, 16, 26, 38, CREAM, 4), moved(12, 24, .28, p(HEART, RED)))
               + turned(14, r(28, 18, 26, 38, CREAM, 4),
                        moved(32.5, 27, .28,
                              p("M32 6L58 36Q58 50 44 48Q38 47 36 42L40 58H24L28 42Q26 47 20 48Q6 50 6 36Z", INK)))
               + p("M32 1Q36 8 42 12Q48 19 45 27Q40 34 32 34"
                   "Q24 34 19 27Q16 19 22 12Q23 16 26 16Q26 8 32 1Z",
                   ORANGE)
               + p("M32 15Q39 20 38 26Q36 31 32 31Q28 31 26 26Q26 20 32 15Z", GOLD),
    "TakeABow": p("M32 32L5 14Q1 32 5 50Z", RED) + p("M32 32L59 14Q63 32 59 50Z", RED)
                + l("M10 24L24 31M10 40L24 33M54 24L40 31M54 40L40 33", "#8E2C2C", 2.6)
                + r(25, 23, 14, 18, "#A5343A", 4) + c(32, 32, 3, GOLD),
    "MissedASpot": c(32, 32, 22, CREAM) + c(32, 32, 16.5, RED) + c(32, 32, 11, CREAM) + c(32, 32, 5.5, RED)
                   + "".join(c(x, y, 4, INK) + c(x - 1, y - 1, 2, IRON)
                             for x, y in ((8, 12), (30, 4), (55, 14), (60, 40), (6, 44), (22, 60), (46, 59))),
    "ReturnToSender": r(3, 14, 58, 40, CREAM, 3) + p("M4 15H60L32 38Z", "#E0CFA6")
                      + l("M4 53L24 33M60 53L40 33", "#CDBF9C", 2.4) + c(32, 36, 8, RED) + p(star(32, 36, 5), "#8E2C2C")
                      + l("M44 8H24M30 2L23 8L30 14", ORANGE, 4),
    "FindersFee": l("M42 42L58 58", WALNUT, 9) + c(26, 26, 24, STEEL) + c(26, 26, 18.5, "#BFE0E8") + c(26, 27, 12, GOLD)
                  + c(26, 27, 8.5, ORANGE) + p(star(26, 27, 6), GOLD) + l("M13 19Q17 12 25 11", CREAM, 3),
    "GroupDiscount": turned(-8, p("M6 22L24 4H58V40L40 58Z", ORANGE), c(48, 14, 5, INK), l("M26 38L44 26", CREAM, 4),
                            c(28, 26, 5, CREAM), c(28, 26, 2, ORANGE), c(42, 39, 5, CREAM), c(42, 39, 2, ORANGE))
                     + l("M48 13Q58 2 62 10", WOOD, 3),
    "PepTalk": p("M6 26H20L50 8V52L20 38H6Z", RED) + p("M20 26L50 8V20L20 31Z", PINK) + c(50, 30, 6, "#8E2C2C", 3.6)
               + p("M12 38H24L28 58H17Z", WALNUT) + l("M58 20L63 16M60 30H64M58 40L63 44", GOLD, 3),
    "SecondHelping": p("M5 30H59Q58 56 40 58H24Q6 56 5 30Z", TEAL) + c(32, 30, 27, CREAM, .26)
                     + c(32, 31, 22, ORANGE, .22) + l("M44 29L58 4", STEEL, 4) + c(38, 32, 8, STEEL, .5)
                     + l("M18 20Q14 14 18 8M28 18Q24 12 28 6", CREAM) + l("M14 44H50", "#BFE0D8", 3),
    "GoodNews": turned(-9, r(8, 6, 46, 54, CREAM, 2), r(13, 11, 36, 7, INK, 1), r(13, 23, 17, 15, TEAL, 1),
                       l("M34 25H48M34 30H48M34 35H45M14 43H48M14 48H48M14 53H38", "#9C927C", 2.2),
                       p(star(21.5, 30.5, 6), GOLD)),
    "GetWellCard": p("M8 8L32 13V60L8 54Z", PINK) + p("M32 13L56 8V54L32 60Z", CREAM)
                   + moved(12, 22, .27, p(HEART, RED)) + l("M44 50V32", GREEN, 3)
                   + "".join(c(x, y, 4.6, RED) for x, y in ((44, 22), (50, 27), (48, 34), (40, 34), (38, 27)))
                   + c(44, 29, 4, GOLD) + p("M44 46Q50 40 54 42Q52 48 44 48Z", GREEN),
}

IDLE_SKILLS = {
    "Cafe": moved(16, 18, .74, CUP) + moved(-3, 6, .74, CUP) + moved(-3, 1, .74, STEAM),
    "Pasta": c(32, 44, 30, CREAM, .5) + c(32, 41, 21, SKY, .42) + p("M14 40Q14 20 32 20Q50 20 50 40Q32 50 14 40Z", GOLD)
             + l("M19 38Q22 26 32 27Q42 27 44 38M25 41Q28 33 34 34Q39 35 39 41", ORANGE, 2.6) + c(32, 21, 6, RED)
             + p("M36 18Q42 10 46 15Q42 21 36 18Z", GREEN) + l("M56 4L40 34M51 2L49 10M60 7L55 13", STEEL, 3),
    "Garage": "".join(turned(a, r(26, 3, 12, 14, IRON)) for a in range(0, 360, 45)) + c(32, 32, 22, IRON)
              + c(32, 32, 10, GOLD)
              + turned(45, p("M26 8V18L32 22L38 18V8Q46 14 42 24L37 28V58Q32 63 27 58V28L22 24Q18 14 26 8Z", STEEL)),
    "Pharmacy": l("M56 4L36 32", WOOD, 7) + p("M6 28H58Q57 50 42 54H22Q7 50 6 28Z", CREAM) + r(3, 24, 58, 7, STEEL, 3)
                + r(18, 54, 28, 7, STEEL) + r(29, 34, 6, 17, GREEN, 1) + r(23.5, 39.5, 17, 6, GREEN, 1),
    "Theatre": turned(-12, p("M2 8Q18 14 34 8Q36 40 18 46Q0 40 2 8Z", GOLD),
                      l("M8 20Q11 16 14 20M22 20Q25 16 28 20", INK, 3),
                      p("M8 28Q18 33 28 28Q26 40 18 40Q10 40 8 28Z", INK))
               + turned(10, p("M30 18Q46 24 62 18Q64 50 46 56Q28 50 30 18Z", SKY),
                        l("M36 31Q39 35 42 31M50 31Q53 35 56 31", INK, 3), l("M39 47Q46 39 53 47", INK, 4)),
    "VinylStore": r(4, 6, 44, 52, ORANGE) + c(38, 32, 25, INK)
                  + l("M22 32A16 16 0 0 1 38 16M27 32A11 11 0 0 1 38 21", IRON, 2) + c(38, 32, 9, RED)
                  + c(38, 32, 2.6, CREAM) + r(8, 11, 12, 4, CREAM) + r(8, 18, 8, 3, CREAM),
    "Hospitality": c(32, 12, 5, GOLD) + p("M8 44Q8 16 32 16Q56 16 56 44Z", STEEL) + l("M17 36Q18 26 27 23", CREAM, 4)
                   + r(2, 43, 60, 7, GOLD, 3) + p("M20 50H44L38 61H26Z", CREAM),
    "Lodgings": turned(-38, ring(16, 32, 10.5, 7, GOLD), r(28, 28, 34, 8, GOLD), r(46, 34, 6, 10, GOLD),
                       r(55, 34, 6, 8, GOLD))
                + turned(12, r(28, 36, 32, 19, RED, 4), c(33, 45, 2.6, CREAM), r(39, 41, 16, 3, CREAM, 1),
                         r(39, 47, 12, 3, CREAM, 1)),
    "Utility": r(8, 8, 32, 52, RED, 4) + r(13, 14, 22, 15, CREAM) + l("M19 25L29 18", IRON, 3) + r(4, 56, 40, 6, IRON)
               + l("M40 32H46V48Q50 54 54 48V22L46 12", IRON, 4) + r(48, 18, 11, 12, GOLD)
               + p("M24 34Q32 44 28 50Q24 54 20 50Q16 44 24 34Z", GOLD),
    "Retail": l("M20 24V14Q20 4 32 4Q44 4 44 14V24", WOOD, 4) + p("M8 20H56L60 61H4Z", TEAL)
              + p("M56 34L62 42L50 58L38 50L46 34Z", GOLD) + c(52, 39, 2.6, INK) + r(14, 28, 22, 5, CREAM)
              + r(14, 37, 14, 5, CREAM),
    "Nightlife": p("M4 8H60L35 38V54H29V38Z", "#CFE9F2") + p("M13 16H51L32 38Z", PINK) + r(16, 53, 32, 7, "#CFE9F2", 3)
                 + l("M54 2L30 28", WOOD, 3) + c(38, 19, 6, GREEN) + c(36, 17, 2, RED),
    "Casino": c(32, 32, 30, WALNUT) + c(32, 32, 26, GOLD)
              + "".join(turned(a, p("M32 32L25 9A24 24 0 0 1 39 9Z", RED if a % 72 else INK))
                        for a in range(0, 360, 36))
              + c(32, 32, 13, WOOD) + l("M32 22V42M22 32H42", GOLD, 4) + c(32, 32, 4, GOLD) + c(47, 16, 4.4, CREAM),
}

# The trades of businesses, and what several trades are together. A skill shows the sign of the trade that it helps.
CATEGORIES = {name: IDLE_SKILLS[name] for name in ("Hospitality", "Lodgings", "Nightlife", "Retail", "Utility")} | {
    "Entertainment": turned(-14, p("M4 14H60V26Q54 28 54 32Q54 36 60 38V50H4V38Q10 36 10 32Q10 28 4 26Z", RED),
                            l("M44 17V47", CREAM, 2.4), p(star(27, 32, 11), GOLD)),
}
TRADES = {name: IDLE_SKILLS[name.replace("_", "")]
          for name in ("Cafe", "Pasta", "Garage", "Pharmacy", "Theatre", "Vinyl_Store", "Casino")} | {
    "Gas_Station": p("M10 16H36L56 24V60H10Z", RED) + r(16, 6, 20, 12, IRON, 3) + l("M44 18L56 8", STEEL, 6)
                   + l("M16 24L50 54M50 30L16 54", CREAM, 4) + c(33, 40, 10, GOLD)
                   + p("M33 32Q40 40 37 45Q33 49 29 45Q26 40 33 32Z", INK),
    "Courthouse": r(14, 56, 36, 6, WALNUT, 3) + l("M32 12V56", GOLD, 6) + l("M10 22L54 12", GOLD, 5) + c(32, 11, 6, GOLD)
                  + l("M10 23L2 42M10 23L18 42M54 13L46 32M54 13L62 32", CREAM, 2.4) + c(10, 38, 6, ORANGE)
                  + p("M0 42H20Q18 52 10 52Q2 52 0 42Z", STEEL) + p("M44 32H64Q62 42 54 42Q46 42 44 32Z", STEEL),
    "Station": r(36, 10, 22, 34, RED, 3) + r(32, 6, 30, 6, IRON, 2) + r(42, 17, 11, 11, CREAM, 2) + r(8, 22, 32, 22, STEEL, 6)
               + r(13, 8, 9, 16, IRON, 2) + r(10, 5, 15, 5, IRON, 2) + r(25, 15, 8, 8, GOLD, 3) + r(4, 42, 56, 5, GOLD, 2)
               + c(16, 51, 8, WALNUT) + c(33, 51, 8, WALNUT) + c(50, 51, 8, WALNUT) + c(16, 51, 3, CREAM) + c(33, 51, 3, CREAM)
               + c(50, 51, 3, CREAM),
    "Hotel": r(12, 18, 40, 43, PLUM, 2) + r(8, 56, 48, 6, WALNUT, 2) + r(8, 16, 48, 6, PINK, 2)
             + "".join(r(x, y, 7, 7, GOLD, 1) for x in (17, 28.5, 40) for y in (25, 35)) + r(26, 48, 12, 10, CREAM, 1)
             + r(21, 45, 22, 5, RED, 1) + p(star(32, 9, 9), GOLD),
    "Wheel": l("M32 30L17 58M32 30L47 58", STEEL, 5) + r(8, 56, 48, 6, WALNUT) + ring(32, 29, 21, 4, CREAM)
             + l("M32 8V50M11 29H53M17 14L47 44M47 14L17 44", CREAM, 2.4) + c(32, 29, 5, GOLD)
             + "".join(c(x, y, 6, colour) for x, y, colour in
                       ((32, 8, RED), (47, 14, GOLD), (53, 29, TEAL), (47, 44, ORANGE), (32, 50, RED), (17, 44, GOLD),
                        (11, 29, TEAL), (17, 14, ORANGE))),
    "Furnace": p("M24 16Q20 8 28 2Q28 8 33 6Q38 2 36 0Q46 8 40 16Z", ORANGE) + p("M20 16H44L54 56H10Z", STEEL)
               + r(17, 14, 30, 6, IRON, 2) + l("M18 30H46", IRON, 4) + r(6, 55, 52, 7, WALNUT, 2)
               + p("M20 56V48Q20 36 32 36Q44 36 44 48V56Z", RED) + p("M25 56V49Q25 42 32 42Q39 42 39 49V56Z", GOLD),
    "Gate": r(18, 22, 28, 38, STEEL, 0) + r(4, 20, 17, 41, SKY, 1) + r(43, 20, 17, 41, SKY, 1)
            + p("M2 21L12.5 3L23 21Z", RED) + p("M41 21L51.5 3L62 21Z", RED) + p("M22 61V46Q22 36 32 36Q42 36 42 46V61Z", INK)
            + l("M27 40V60M32 38V60M37 40V60", WOOD, 2) + c(32, 28, 6, CREAM) + l("M32 24V28H35", INK, 2)
            + r(10, 28, 5, 9, GOLD) + r(49, 28, 5, 9, GOLD),
    "Gentlemans_Club": r(16, 8, 32, 34, IRON, 3) + r(16, 31, 32, 7, RED, 0) + r(4, 40, 56, 8, IRON, 4)
                       + l("M8 60H50", WOOD, 5) + c(54, 60, 4, GOLD),
    "Inn": r(12, 16, 32, 44, GOLD, 4) + l("M44 26H52Q56 26 56 30V42Q56 46 52 46H44", STEEL, 6) + c(18, 15, 8, CREAM)
           + c(29, 12, 9, CREAM) + c(40, 15, 8, CREAM) + r(12, 15, 32, 7, CREAM, 2)
           + l("M21 30V52M28 30V52M35 30V52", ORANGE, 3),
    "Motel": r(29, 36, 7, 26, STEEL) + p("M4 6H44L60 21L44 36H4Z", TEAL)
             + l("M13 14V28M13 24H31M31 28V22Q31 18 26 18H19V24", CREAM, 4) + c(47, 21, 3.4, GOLD),
    "Nightclub": l("M32 0V10", STEEL, 3) + c(32, 34, 25, "#8FC8E8")
                 + l("M32 9V59M8 34H56M12 21H52M12 47H52M32 9Q14 34 32 59M32 9Q50 34 32 59", IRON, 2)
                 + c(24, 26, 4, CREAM) + c(41, 41, 3, PINK) + c(40, 22, 2.6, GOLD),
}


# The right half of everything lies in the shade, and throws a shadow.
PAPER = ('<filter id="paper" x="0" y="0" width="64" height="64" filterUnits="userSpaceOnUse">'
         '<feFlood x="32" y="0" width="32" height="64" flood-color="#2A1830" flood-opacity=".18"/>'
         '<feComposite in2="SourceGraphic" operator="atop" result="lit"/>'
         '<feOffset in="SourceAlpha" dx="1" dy="1.3"/>'
         '<feComponentTransfer><feFuncA type="linear" slope=".35"/></feComponentTransfer>'
         '<feMerge><feMergeNode/><feMergeNode in="lit"/></feMerge></filter>')


def icon(name, body):
    save("S_Icn_" + name, 256, 256, f'''
<defs>{PAPER}</defs>
<g transform="translate(12 12) scale(3.6)" filter="url(#paper)">
{body}
</g>''')


for kind, drawings in (("Perk", PERKS), ("Gear", GEAR), ("Gift", GIFTS), ("Skill", SKILLS), ("IdleSkill", IDLE_SKILLS),
                       ("Building", TRADES), ("Category", CATEGORIES)):
    for name, drawn in drawings.items():
        icon(f"{kind}_{name}", drawn)
