#!/usr/bin/env python3
"""Draws the parts of the widget set that can be stretched or tinted: frames, buttons, bars, cards and what lies behind them.

White pictures are meant to be tinted.
"""
from paper import *

WHITE = "#FFFFFF"
TRACK = "#2C3650"


def frame(name, cut, fill=INK, edge=BRASS, opacity=1, inset=8, rivets=False):
    """Cut corners, a brass line and a thin inner one."""
    size, middle = cut * 2 + 40, cut / 2 + inset
    body = f'''
<path d="{cut_corners(0, 0, size, size, cut)}" fill="{fill}" fill-opacity="{opacity}"/>
<path d="{cut_corners(1.5, 1.5, size - 3, size - 3, cut)}" fill="none" stroke="{edge}" stroke-width="3"/>
<path d="{cut_corners(inset, inset, size - 2 * inset, size - 2 * inset, cut)}" fill="none" stroke="{edge}" stroke-opacity=".55"/>'''
    if rivets:
        corners = [(x, y) for x in (middle, size - middle) for y in (middle, size - middle)]
        body += '\n<path d="' + "".join(f"M{x:g} {y - 5:g}l5 5l-5 5l-5 -5Z" for x, y in corners) + f'" fill="{edge}"/>'
    save(name, size, size, body, [cut + inset + 1] * 4)


def button(name, colour):
    """A thick piece of card: light falls on its upper half, its lower edge is dark."""
    save(name, 64, 72, f'''
<rect y="5" width="64" height="67" rx="10" fill="{mix(colour, INK, .55)}"/>
<rect width="64" height="67" rx="10" fill="{colour}"/>
<path d="M3 30V11a8 8 0 0 1 8-8H53a8 8 0 0 1 8 8V30Z" fill="{WHITE}" opacity=".08"/>''', [14, 14, 14, 20])


def small_button(name, size, colour, sign, ink=CREAM):
    """A square button with its sign cut into it; the sign is a path around 0 0."""
    save(name, size, size + 4, f'''
<rect y="4" width="{size}" height="{size}" rx="8" fill="{mix(colour, INK, .55)}"/>
<rect width="{size}" height="{size}" rx="8" fill="{colour}"/>
<path d="M3 {size * .42:g}V9a6 6 0 0 1 6-6H{size - 9}a6 6 0 0 1 6 6V{size * .42:g}Z" fill="{WHITE}" opacity=".13"/>
<path transform="translate({size / 2:g} {size / 2:g})" d="{sign}" stroke="{ink}" stroke-width="{size / 8:g}" stroke-linecap="round"/>''')


def plate(name, radius, fill="none", edge=None, width=3):
    """A rounded plate, or only its edge."""
    size, inset = radius * 2 + 16, width / 2 if edge else 0
    line = f' stroke="{edge}" stroke-width="{width}"' if edge else ""
    save(name, size, size,
         f'<rect x="{inset:g}" y="{inset:g}" width="{size - 2 * inset:g}" height="{size - 2 * inset:g}" rx="{radius - inset:g}"'
         f' fill="{fill}"{line}/>',
         [radius + 2] * 4)


def bar(name, height):
    """A track with round ends and the white fill that runs in it, for one height."""
    r = height // 2
    save(f"bar_track{name}", height + 8, height, f'''
<rect width="{height + 8}" height="{height}" rx="{r}" fill="{mix(TRACK, INK, .45)}"/>
<rect y="2" width="{height + 8}" height="{height - 2}" rx="{r - 1}" fill="{TRACK}"/>''', [r + 1, 0, r + 1, 0])
    save(f"bar_fill{name}", height + 8, height, f'''
<rect width="{height + 8}" height="{height}" rx="{r}" fill="#DEDEDE"/>
<rect x="{r * .4:g}" y="1.5" width="{height + 8 - r * .8:g}" height="{height * .45:g}" rx="{height * .22:g}" fill="{WHITE}"/>''', [r + 1, 0, r + 1, 0])


def toggle(name, track, knob, x):
    save(name, 84, 44, f'''
<rect width="84" height="44" rx="22" fill="{mix(track, INK, .45)}"/>
<rect y="3" width="84" height="41" rx="20.5" fill="{track}"/>
<circle cx="{x}" cy="24" r="17" fill="{INK}" opacity=".45"/>
<circle cx="{x}" cy="21" r="17" fill="{knob}"/>
<circle cx="{x}" cy="21" r="11" fill="none" stroke="{mix(knob, INK, .25)}" stroke-width="2"/>''')


def ribbon(name, colour):
    """A folded band for headlines; the tails hang behind it."""
    tail, fold = mix(colour, INK, .32), mix(colour, INK, .62)
    save(name, 240, 72, f'''
<path d="M0 14H58V72H0L18 43ZM240 14H182V72H240L222 43Z" fill="{tail}"/>
<path d="M34 58H58V72ZM206 58H182V72Z" fill="{fold}"/>
<path d="M34 0H206V58H34Z" fill="{colour}"/>
<path d="M34 5.5H206M34 52.5H206" stroke="{CREAM}" stroke-width="1.5" opacity=".55"/>''', [62, 0, 62, 0])


def stops(colour, *places):
    """Of a gradient: how far out, and how much of the colour is left there."""
    short = lambda number: f"{number:g}".removeprefix("0") or "0"
    return "".join("<stop" + (f' offset="{short(at)}"' if at else "") + f' stop-color="{colour}"'
                   + (f' stop-opacity="{short(opacity)}"' if opacity < 1 else "") + "/>" for at, opacity in places)


def rays(colour, x, y, reach, opacity=.42, steps=range(-5, 6)):
    """Paper sunbeams that fade outwards, and the gradient they use."""
    beams = ""
    for i in steps:
        a, b = math.radians(i * 18 - 4.5), math.radians(i * 18 + 4.5)
        beams += (f"M{x:g} {y:g}L{x + reach * math.sin(a):.0f} {y - reach * math.cos(a):.0f}"
                  f"L{x + reach * math.sin(b):.0f} {y - reach * math.cos(b):.0f}Z")
    return (f'<radialGradient id="beam" gradientUnits="userSpaceOnUse" cx="{x:g}" cy="{y:g}" r="{reach:g}">'
            f'<stop offset=".2" stop-color="{colour}" stop-opacity="{opacity}"/>'
            f'<stop offset="1" stop-color="{colour}" stop-opacity="0"/></radialGradient>',
            f'<path d="{beams}" fill="url(#beam)"/>')


def rarity(name, c):
    """Everything that wears the colour of a rarity."""
    shade = lambda t: mix(c, INK, t)
    gradient, beams = rays(mix(c, CREAM, .15), 122, 217, 235)
    save(f"card_{name}", 244, 340, f'''
<defs><clipPath id="art"><path d="M5 217V16A11 11 0 0 1 16 5H228A11 11 0 0 1 239 16V217Z"/></clipPath>{gradient}</defs>
<rect width="244" height="340" rx="14" fill="{shade(.3)}"/>
<rect x="5" y="5" width="234" height="330" rx="11" fill="{shade(.68)}"/>
<g clip-path="url(#art)"><rect width="244" height="217" fill="{shade(.45)}"/>{beams}</g>
<path d="M5 217H239" stroke="{shade(.2)}" stroke-width="2"/>''', [18, 18, 18, 18])
    gradient, beams = rays(mix(c, CREAM, .15), 80, 150, 170)
    for kind, shape in (("", '<rect width="160" height="160" rx="12"/>'),
                        ("_round", '<circle cx="80" cy="80" r="80"/>')):
        save(f"background{kind}_{name}", 160, 160, f'''
<defs><clipPath id="art">{shape}</clipPath>{gradient}</defs>
<g clip-path="url(#art)"><rect width="160" height="160" fill="{shade(.45)}"/>{beams}</g>''',
             None if kind else [14, 14, 14, 14])
    plate(f"border_{name}", 12, edge=c, width=4)
    plate(f"card_border_{name}", 14, edge=mix(c, CREAM, .1), width=5)
    save(f"border_round_{name}", 160, 160,
         f'<circle cx="80" cy="80" r="77" fill="none" stroke="{c}" stroke-width="6"/>')
    save(f"pip_{name}", 32, 32, f'''
<path d="M16 0L32 16L16 32L0 16Z" fill="{shade(.55)}"/>
<path d="M16 4L28 16L16 28L4 16Z" fill="{c}"/>
<path d="M16 4L28 16H4Z" fill="{mix(c, CREAM, .45)}"/>''')
    save(f"divider_{name}", 360, 16, f'''
<defs><linearGradient id="fade">{stops(c, (0, 0), (.5, 1), (1, 0))}</linearGradient></defs>
<path d="M0 7H360V9H0Z" fill="url(#fade)"/>
<path d="M180 0L188 8L180 16L172 8Z" fill="{mix(c, CREAM, .3)}"/>''')
    save(f"skill_{name}", 96, 96, f'''
<path d="M48 0L90 24V72L48 96L6 72V24Z" fill="{c}"/>
<path d="M48 6L85 27V69L48 90L11 69V27Z" fill="{shade(.62)}"/>
<path d="M48 6L85 27L48 48L11 27Z" fill="{shade(.48)}"/>''')
    save(f"city_skill_{name}", 96, 96, f'''
<path d="M48 0L92 30V96H4V30Z" fill="{c}"/>
<path d="M48 6L87 33V91H9V33Z" fill="{shade(.62)}"/>
<path d="M48 6L87 33H9Z" fill="{shade(.48)}"/>''')


frame("frame", 34, rivets=True)
frame("frame_inner", 18, fill=NIGHT)
frame("frame_hud", 16, opacity=.94)
frame("frame_counter", 12, opacity=.94)
frame("frame_label", 8, inset=6)
frame("frame_rival", 10, fill=ROSE, edge=CREAM, inset=7)

save("title_tab", 180, 46, f'''
<path d="M0 46L60 0H120L180 46Z" fill="{BRASS}"/>
<path d="M9 46L62 6H118L171 46" fill="none" stroke="{mix(BRASS, INK, .4)}" stroke-width="1.5"/>''', [64, 0, 64, 0])
save("nav_tab", 148, 108, f'''
<path d="M0 108V26L14 0H134L148 26V108Z" fill="{BRASS}"/>
<path d="M6 108V27.5L17.5 6H130.5L142 27.5V108" fill="none" stroke="{mix(BRASS, INK, .4)}" stroke-width="1.5"/>''', [24, 32, 24, 8])

# Cream words stand out on all but the brass one, which has them in ink.
for name, colour in {"orange": "#C65522", "green": "#46804E", "purple": "#8A50C0", "rose": ROSE, "blue": "#3F7DB8",
                     "brass": BRASS, "dark": "#34405E", "disabled": "#4C5468"}.items():
    button(f"button_{name}", colour)
small_button("button_close", 50, ROSE, "M-10 -10L10 10M10 -10L-10 10")
small_button("button_plus", 34, BRASS, "M-8 0H8M0 -8V8", INK)
plate("tab_on", 8, BRASS)
plate("tab_off", 8, DUSK)

bar("", 18)
bar("_thin", 12)
bar("_large", 26)
save("slider_knob", 40, 44, f'''
<circle cx="20" cy="24" r="20" fill="{BRASS_DARK}"/>
<circle cx="20" cy="20" r="20" fill="{BRASS}"/>
<circle cx="20" cy="20" r="13" fill="{mix(BRASS, CREAM, .45)}"/>''')
toggle("toggle_on", LEAF, CREAM, 62)
toggle("toggle_off", "#3A4560", "#A9AEBB", 22)
box = f'<rect x="1.5" y="1.5" width="37" height="37" rx="7" fill="{INK}" stroke="{BRASS}" stroke-width="3"/>'
tick = ('<path d="M10 20L18 28L31 12" fill="none"'
        f' stroke="{WINDOW}" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"/>')
save("checkbox_off", 40, 40, box)
save("checkbox_on", 40, 40, f"{box}\n{tick}")
save("scroll_track", 12, 28, f'<rect width="12" height="28" rx="6" fill="{INK}" opacity=".6"/>', [0, 7, 0, 7])
save("scroll_thumb", 12, 28, f'<rect width="12" height="28" rx="6" fill="{BRASS}"/>', [0, 7, 0, 7])
plate("input_field", 8, mix(INK, "#000000", .25), "#4A5674", 2)
plate("input_field_active", 8, mix(INK, "#000000", .25), BRASS, 3)
save("focus_ring", 52, 52, f'''
<rect x="3.5" y="3.5" width="45" height="45" rx="14.5" fill="none" stroke="{INK}" stroke-width="7"/>
<rect x="3.5" y="3.5" width="45" height="45" rx="14.5" fill="none" stroke="{WINDOW}" stroke-width="3.5"/>''', [18, 18, 18, 18])
save("ledger_line", 24, 24, f'<rect y="22" width="24" height="2" fill="{INK}" opacity=".45"/>', [4, 4, 4, 6])
save("ledger_line_active", 24, 24, f'''
<rect width="24" height="24" fill="{BRASS}" opacity=".22"/>
<rect y="20" width="24" height="4" fill="{ACCENT}"/>''', [4, 4, 4, 6])

save("badge", 36, 36, f'''
<rect width="36" height="36" rx="18" fill="{CREAM}"/>
<rect x="3" y="3" width="30" height="30" rx="15" fill="#D5303E"/>''', [17, 0, 17, 0])
ribbon("ribbon", ROSE)
ribbon("ribbon_brass", BRASS)

frame("tooltip", 10, fill=NIGHT, inset=7)
save("tooltip_arrow", 36, 22, f'''
<path d="M0 0H36L18 22Z" fill="{BRASS}"/>
<path d="M3 0H33L18 17.5Z" fill="{NIGHT}"/>''')
plate("speech", 18, CREAM)
# Cut out in anger: the points stand over the edge of the one above.
save("speech_shout", 1244, 262, f'''
<path d="M0 0L70 38L132 22L190 37L270 3L318 36L372 18L446 39L528 8L566 35L640 0L690 38L748 20L812 36L892 5L930 38L1000 19
L1062 36L1112 10L1166 38L1244 2L1210 62L1238 98L1214 126L1244 160L1212 196L1242 262L1170 226L1118 250L1064 227
L982 262L940 225L872 243L806 228L722 260L684 224L618 246L560 227L476 262L430 226L366 244L306 228L226 259L186 225
L128 247L72 227L2 260L33 198L3 164L30 130L8 96L34 60Z" fill="{CREAM}"/>''')
save("speech_tail", 40, 34, f'<path d="M0 0H40Q30 24 4 34Q14 18 0 0Z" fill="{CREAM}"/>')
save("bubble", 100, 116, f'''
<path d="M34 90H66L50 116Z" fill="{BRASS}"/>
<circle cx="50" cy="50" r="48.5" fill="{INK}" stroke="{BRASS}" stroke-width="3"/>
<circle cx="50" cy="50" r="41" fill="none" stroke="#3C465E" stroke-width="7"/>''')
save("ring", 90, 90, f'<circle cx="45" cy="45" r="41" fill="none" stroke="{WHITE}" stroke-width="7"/>')

for name, colour in RARITY.items():
    rarity(name, colour)
plate("selection", 18, edge=CREAM, width=5)
save("slot_empty", 96, 96,
     '<rect x="2" y="2" width="92" height="92" rx="12" fill="#26304A"'
     ' stroke="#5A6788" stroke-width="4" stroke-dasharray="9 7.06" stroke-dashoffset="4"/>',
     [16, 16, 16, 16])

save("white", 8, 8, f'<rect width="8" height="8" fill="{WHITE}"/>')
save("circle", 128, 128, f'<circle cx="64" cy="64" r="64" fill="{WHITE}"/>')
plate("rounded", 12, WHITE)
save("glow", 256, 256, f'''
<defs><radialGradient id="glow">{stops(WHITE, (0, 1), (.3, .55), (.65, .14), (1, 0))}</radialGradient></defs>
<circle cx="128" cy="128" r="128" fill="url(#glow)"/>''')
gradient, beams = rays(WHITE, 256, 256, 256, .8, range(20))
save("rays", 512, 512, f"<defs>{gradient}</defs>\n{beams}")
save("vignette", 960, 540, f'''
<defs><radialGradient id="edge" r=".75">{stops(INK, (.5, 0), (.75, .28), (1, .8))}</radialGradient></defs>
<rect width="960" height="540" fill="url(#edge)"/>''')
for name, color in ("shadow", INK), ("halo", WHITE):
    steps = "".join(f'<rect x="{i * 2}" y="{i * 2}" width="{96 - i * 4}" height="{96 - i * 4}" rx="{30 - i}"'
                    f' fill="{color}" opacity=".055"/>'
                    for i in range(14))
    save(name, 96, 96, steps, [34, 34, 34, 34])
save("spinner", 96, 96,
     "\n".join(f'<circle cx="48" cy="10" r="{9 - i * .6:.1f}" fill="{BRASS}"'
               f' opacity="{1 - i * .085:.2f}" transform="rotate({-i * 36} 48 48)"/>'
               for i in range(10)))
