#!/usr/bin/env python3
"""Draws what the player collects, one picture a grade: cases, tokens, cards, cash, unit classes."""
from paper import *

GRADES = {"01": "#A4693C", "02": "#A9B7C6", "03": "#E5AE3A", "04": "#6FB7D6"}


def case(grade, c):
    """A case as an icon, and the back and front layers between which its contents rise while it opens."""
    dark, light = mix(c, INK, .45), mix(c, CREAM, .4)
    metal = BRASS if grade == "01" else mix(c, "#FFFFFF", .45)
    handle = (f'<path d="M92 84V60Q92 46 106 46H150Q164 46 164 60V84" fill="none" stroke="{INK}" stroke-width="20"/>\n'
              '<path d="M92 82V60Q92 46 106 46H150Q164 46 164 60V82"'
              f' fill="none" stroke="{mix(c, INK, .25)}" stroke-width="12"/>')
    ribs = {
        "01": f'<path d="M76 78V226M180 78V226" stroke="{mix(c, INK, .35)}" stroke-width="14"/>',
        "02": f'<path d="M24 112H232M24 176H232M24 196H232M24 216H232" stroke="{mix(c, INK, .22)}" stroke-width="5"/>',
        "03": '<path d="M38 160L68 136H188L218 160L188 184H68Z"'
              f' fill="none" stroke="{mix(c, INK, .35)}" stroke-width="5"/>',
        "04": f'<path d="M16 152L76 78L104 152L56 226ZM240 152L180 78L152 152L200 226Z" fill="#FFFFFF" opacity=".22"/>',
    }[grade]
    corners = "".join(f'<path d="M{x} {y}h{34 * sx}l{-34 * sx} {34 * sy}Z" fill="{metal}"/>'
                      for x, y, sx, sy in ((16, 76, 1, 1), (240, 76, -1, 1), (16, 228, 1, -1), (240, 228, -1, -1)))
    latches = "".join(f'<rect x="{x}" y="124" width="28" height="38" rx="4" fill="{INK}" opacity=".4"/>'
                      f'<rect x="{x}" y="120" width="28" height="36" rx="4" fill="{metal}"/>'
                      f'<rect x="{x + 10}" y="136" width="8" height="12" rx="4" fill="{dark}"/>'
                      for x in (46, 182))
    diamond = ('<path d="M108 172H148L160 188L128 222L96 188Z" fill="#EAF7FC"/>'
               '<path d="M96 188H160L128 222Z" fill="#B5DDEE"/><path d="M116 188H140L128 222Z" fill="#FFFFFF"/>')
    emblem = {"01": "", "04": diamond}.get(grade, f'<path d="{star(128, 194, 24)}" fill="{mix(c, INK, .5)}"/>')
    box = f'<clipPath id="box"><rect x="16" y="76" width="224" height="152" rx="16"/></clipPath>'
    save(f"S_Icn_Briefcase_{grade}", 256, 256, f'''
<defs>{box}</defs>
{handle}
<rect x="16" y="86" width="224" height="152" rx="16" fill="{dark}"/>
<g clip-path="url(#box)"><rect x="16" y="76" width="224" height="152" fill="{c}"/><path d="M16 76H240V140H16Z" fill="{light}"/>
{ribs}
{corners}
<path d="M16 140H240" stroke="{dark}" stroke-width="6"/></g>
{latches}
{emblem}''')
    lower = '<clipPath id="lower"><path d="M16 140H240V222A16 16 0 0 1 224 238H32A16 16 0 0 1 16 222Z"/></clipPath>'
    save(f"S_Icn_Briefcase_{grade}_Front", 256, 256, f'''
<defs>{box}{lower}</defs>
<g clip-path="url(#lower)"><rect x="16" y="86" width="224" height="152" rx="16" fill="{dark}"/>
<g clip-path="url(#box)"><rect x="16" y="76" width="224" height="152" fill="{c}"/>
{ribs}
{corners}</g></g>
<path d="M16 142H240" stroke="{light}" stroke-width="5"/>
{emblem}''')
    save(f"S_Icn_Briefcase_{grade}_FullOpen_Back", 256, 256, f'''
<path d="M16 144L8 22H248L240 144Z" fill="{c}" stroke="{dark}" stroke-width="4" stroke-linejoin="round"/>
<path d="M28 144L20 32H236L228 144Z" fill="#5B2036"/>
<path d="M28 144L20 32H128L88 144Z" fill="#74304A"/>''')


def lined(outline, c, above):
    """A lid seen from inside, or a box seen from above: cloth within a rim."""
    return (f'<g transform="{above}">'
            f'<path d="{outline}" fill="{c}" stroke="{mix(c, INK, .45)}" stroke-width="5" stroke-linejoin="round"/>'
            f'<path d="{outline}" transform="translate(12.8 15) scale(.9)" fill="#5B2036"/></g>')


def luggage(name, c, outline, closed, opened, lid=-6):
    """What things are sold in, closed and open. An open one stands lower, with its lid behind it."""
    dark = mix(c, INK, .45)
    body = f'<path d="{outline}" transform="translate(0 12)" fill="{dark}"/><path d="{outline}" fill="{c}"/>'
    save(f"S_Icn_Case_{name}", 256, 256, body + closed)
    save(f"S_Icn_Case_{name}_Open", 256, 256, lined(outline, c, f"translate(0 {lid}) scale(1 .62)") + opened)


def luggages():
    def latch(x, y, w=26, h=30):
        return (f'<rect x="{x}" y="{y + 4}" width="{w}" height="{h}" rx="4" fill="{INK}" opacity=".4"/>'
                f'<rect x="{x}" y="{y}" width="{w}" height="{h}" rx="4" fill="{BRASS}"/>'
                f'<rect x="{x + w / 2 - 3}" y="{y + h / 2 - 5}" width="6" height="10" rx="3" fill="{INK}"/>')

    def box(c, top, bottom, inset=0):
        dark, light = mix(c, INK, .45), mix(c, CREAM, .3)
        return (f'<path d="M{14 + inset} {top}H{242 - inset}V{bottom - 14}'
                f'Q{242 - inset} {bottom} {228 - inset} {bottom}'
                f'H{28 + inset}Q{14 + inset} {bottom} {14 + inset} {bottom - 14}Z"'
                f' fill="{c}" stroke="{dark}" stroke-width="4"/>'
                f'<path d="M{14 + inset} {top + 3}H{242 - inset}" stroke="{light}" stroke-width="6"/>')

    # A violin case. There is no violin in it.
    c = "#5F8060"
    dark, light = mix(c, INK, .45), mix(c, CREAM, .3)
    violin = (
        "M12 150C12 110 34 92 64 92C88 92 98 109 116 109C132 109 140 99 158 99"
        "C182 99 190 123 208 125H230Q244 125 244 139V161Q244 175 230 175H208"
        "C190 177 182 201 158 201C140 201 132 191 116 191C98 191 88 208 64 208C34 208 12 190 12 150Z"
    )
    handle = (f'<path d="M88 118V86Q88 72 102 72H130Q144 72 144 86V118" fill="none" stroke="{BRASS}" stroke-width="10"/>'
              '<path d="M100 72H132" stroke="#A9653A" stroke-width="18" stroke-linecap="round"/>')
    piping = (f'<path d="{violin}" transform="translate(11.6 13.5) scale(.91)"'
              f' fill="none" stroke="{light}" stroke-width="4"/>')
    save("S_Icn_Case_Weapon", 256, 256, f'''
{handle}
<path d="{violin}" transform="translate(0 14)" fill="{dark}"/><path d="{violin}" fill="{c}"/>
{piping}<path d="M12 150H244" stroke="{dark}" stroke-width="6"/>
{latch(52, 136)}{latch(146, 136)}''')
    # Open it lies flat, with a bed in the velvet for what isn't a violin.
    gun = "M52 176H148L152 170H214V182H160L154 190H116L108 206H92L96 190H72L60 200H46Z"
    save("S_Icn_Case_Weapon_Open", 256, 256, f'''
{lined(violin, mix(c, INK, .15), "translate(0 -18) scale(1 .74)")}
<path d="M50 130V142M166 130V142" stroke="{BRASS}" stroke-width="12"/>
<path d="{violin}" transform="translate(0 94) scale(1 .64)" fill="{dark}"/>
<path d="{violin}" transform="translate(0 72) scale(1 .74)" fill="{c}"/>
<path d="{violin}" transform="translate(12.8 83) scale(.9 .666)" fill="#74304A"/>
<path d="{gun}" fill="{mix("#74304A", INK, .5)}"/>''')

    # A magician's trunk, with stars on it and a lid that bulges
    c = "#6B4A9A"
    trunk = "M14 96Q14 60 50 60H206Q242 60 242 96V214Q242 228 228 228H28Q14 228 14 214Z"
    bands = "".join(f'<path d="M{x} 62V228" stroke="{BRASS}" stroke-width="12"/>' for x in (58, 198))
    stars = "".join(f'<path d="{star(x, y, r)}" fill="{BRASS}"/>'
                    for x, y, r in ((128, 186, 24), (94, 164, 9), (166, 206, 9), (30, 190, 9), (226, 170, 9)))
    luggage("Perk", c, trunk,
            f'{bands}<path d="M14 122H242"'
            f' stroke="{mix(c, INK, .45)}" stroke-width="6"/>{latch(114, 108, 28, 34)}{stars}',
            box(c, 136, 238)
            + "".join(f'<path d="M{x} 140V236" stroke="{BRASS}" stroke-width="12"/>' for x in (58, 198))
            + f'<g transform="translate(0 8)">{stars}</g>')

    # A tailor's bag, soft, with a brass mouth
    c = "#9A5B3A"
    bag = "M52 92Q128 70 204 92L240 204Q244 228 220 228H36Q12 228 16 204Z"
    stitches = ('<path d="M34 210H222M62 110L40 192M194 110L216 192" fill="none"'
                f' stroke="{mix(c, CREAM, .5)}" stroke-width="4" stroke-dasharray="10 8"/>')
    scissors = (f'<g fill="none" stroke="{CREAM}" stroke-width="7" stroke-linecap="round">'
                '<path d="M112 190L146 132M144 190L110 132"/>'
                '<circle cx="106" cy="200" r="10"/><circle cx="150" cy="200" r="10"/></g>')
    luggage("Gear", c, bag,
            f'<path d="M94 86V66Q94 50 110 50H146Q162 50 162 66V86" fill="none" stroke="{INK}" stroke-width="13"/>'
            '<path d="M50 96Q128 72 206 96" fill="none"'
            f' stroke="{BRASS}" stroke-width="13" stroke-linecap="round"/>{stitches}{scissors}',
            '<path d="M22 136H234L242 214Q244 238 220 238H36Q12 238 14 214Z"'
            f' fill="{c}" stroke="{mix(c, INK, .45)}" stroke-width="4"/>'
            f'<path d="M20 138H236" stroke="{BRASS}" stroke-width="11" stroke-linecap="round"/>'
            f'<g transform="translate(0 14)">{scissors}</g>'
            f'<path d="M34 222H222" stroke="{mix(c, CREAM, .5)}" stroke-width="4" stroke-dasharray="10 8"/>')

    # A hamper, woven, with a ribbon
    c = "#C99A55"
    hamper = "M20 96Q20 84 32 84H224Q236 84 236 96L226 216Q224 228 212 228H44Q32 228 30 216Z"
    def weave(top):
        return "".join(f'<path d="M{x} {y}h22" stroke="{mix(c, INK, .32)}" stroke-width="6" stroke-linecap="round"/>'
                       for row, y in enumerate(range(top, 224, 17)) for x in range(40 + row % 2 * 17, 200, 34))
    bow = (f'<path d="M128 118Q92 84 78 108Q72 132 128 124Q184 132 178 108Q164 84 128 118Z" fill="{ROSE}"/>'
           f'<path d="M120 122L102 158L118 152L128 126L138 152L154 158L136 122Z" fill="{mix(ROSE, INK, .25)}"/>'
           f'<circle cx="128" cy="120" r="11" fill="{mix(ROSE, CREAM, .3)}"/>')
    luggage("Gift", c, hamper,
            f'{weave(142)}<path d="M20 118H236" stroke="{mix(c, INK, .4)}" stroke-width="5"/>'
            f'<path d="M116 84H140V228H116Z" fill="{ROSE}"/>{bow}',
            f'<path d="M22 136H234L226 226Q224 238 212 238H44Q32 238 30 226Z" fill="{c}"'
            f' stroke="{mix(c, INK, .45)}" stroke-width="4"/>{weave(158)}'
            f'<path d="M20 140H236" stroke="{mix(c, CREAM, .4)}" stroke-width="7"/>'
            f'<path d="M116 146H140V236H116Z" fill="{ROSE}"/>'
            f'<g transform="translate(0 48) scale(1)">{bow}</g>')


def case_level(number, c):
    """The sign of a case that has got better: one more chevron a grade."""
    chevrons = "".join(f'<path d="M36 {92 - 14 * i}L64 {76 - 14 * i}L92 {92 - 14 * i}" fill="none"'
                       f' stroke="{CREAM}" stroke-width="8" stroke-linecap="round" stroke-linejoin="round"/>'
                       for i in range(number))
    save(f"S_Icn_CaseLevel_{number:02}", 128, 128, f'''
<path d="M64 4L118 24V70Q118 104 64 126Q10 104 10 70V24Z" fill="{mix(c, INK, .5)}"/>
<path d="M64 12L110 30V70Q110 98 64 117Q18 98 18 70V30Z" fill="{c}"/>
<path d="M64 12L110 30V70Q110 98 64 117Z" fill="{INK}" opacity=".12"/>
<g transform="translate(0 {3 * number - 10})">{chevrons}</g>''')


def token(name, c):
    """A gaming chip with a hat on it; bundles are heaps of them."""
    dark = mix(c, INK, .5)
    marks = "".join(f'<path d="M116 12H140V44H116Z" transform="rotate({a} 128 120)"/>' for a in range(0, 360, 60))
    chip = f'''
<circle cx="128" cy="136" r="108" fill="{dark}"/>
<circle cx="128" cy="120" r="108" fill="{c}"/>
<g fill="{CREAM}">{marks}</g>
<circle cx="128" cy="120" r="76" fill="{mix(c, INK, .3)}"/>
<circle cx="128" cy="123" r="72" fill="{mix(c, INK, .62)}"/>
{glyph("capos", 128, 118, 112)}'''
    index = list(RARITY).index(name) + 1
    save(f"S_Icn_Token_{index:02}", 256, 256, chip)
    heaps = {"Small": [(28, 76, .52), (100, 92, .56)],
             "Medium": [(66, 24, .46), (18, 84, .52), (106, 76, .54), (62, 118, .52)],
             "Large": [(70, 4, .4), (14, 42, .44), (128, 40, .44), (70, 60, .46), (4, 104, .48), (130, 102, .48),
                       (66, 130, .48)]}
    for size, chips in heaps.items():
        copies = "\n".join(f'<use href="#chip" transform="translate({x} {y}) scale({k})"/>' for x, y, k in chips)
        save(f"S_Icn_Token_{name.capitalize()}_{size}", 256, 256, f'<defs><g id="chip">{chip}\n</g></defs>\n{copies}')


def card(kind, sign, rarity, c):
    """The back of a card whose face is still unknown."""
    dark = mix(c, INK, .5)
    index = list(RARITY).index(rarity) + 1
    save(f"S_Icn_Card_{kind}_{index:02}_{rarity.capitalize()}", 256, 256, f'''
<rect x="44" y="16" width="176" height="236" rx="16" fill="{INK}" opacity=".4"/>
<rect x="40" y="8" width="176" height="236" rx="16" fill="{CREAM}"/>
<path d="{cut_corners(50, 18, 156, 216, 20)}" fill="{c}"/>
<path d="M206 60V214L186 234H70Z" fill="{mix(c, INK, .22)}"/>
<path d="{cut_corners(58, 26, 140, 200, 18)}" fill="none" stroke="{CREAM}" stroke-width="2.5" opacity=".7"/>
<path d="M128 44L190 126L128 208L66 126Z" fill="{dark}"/>
<path d="M128 53L183 126L128 199L73 126Z" fill="none" stroke="{mix(c, CREAM, .5)}" stroke-width="3"/>
{glyph(sign, 128, 126, 74)}
<path d="M128 32l6 6l-6 6l-6 -6ZM128 208l6 6l-6 6l-6 -6Z" fill="{CREAM}"/>''')


def cash():
    """Bundles of banknotes, laid in rows; each row of heights is one further to the front."""
    bundle = f'''<g id="bundle">
<path d="M0 34L70 0L140 34V56L70 90L0 56Z" fill="#2F5A3C"/>
<path d="M0 34L70 68V90L0 56Z" fill="#4C7F55"/>
<path d="M0 41L70 75L140 41M0 48L70 82L140 48" fill="none" stroke="#2A4F36" stroke-width="1.5"/>
<path d="M0 34L70 0L140 34L70 68Z" fill="#8DBE82"/>
<path d="M14 34L70 7L126 34L70 61Z" fill="none" stroke="#4C7F55" stroke-width="3"/>
<ellipse cx="70" cy="34" rx="19" ry="10" fill="#4C7F55"/>
<path d="M28 20L98 54V76L112 69V47L42 13Z" fill="{CREAM}"/>
<path d="M98 54L112 47V69L98 76Z" fill="#CDBF9C"/>
</g>'''
    heaps = {"Small": (1.5, [[1]]), "Medium": (.85, [[2, 2], [1, 1]]), "Large": (.6, [[5, 4, 3], [4, 3, 2], [2, 2, 1]])}
    for size, (scale, rows) in heaps.items():
        places = [((column - row) * 70 - 70, (column + row) * 34 - level * 22) for row, heights in enumerate(rows)
                  for column, height in enumerate(heights) for level in range(height)]
        middle = (min(y for _, y in places) + max(y for _, y in places) + 90) / 2
        copies = "\n".join(f'<use href="#bundle" x="{x}" y="{y}"/>' for x, y in places)
        save(f"S_Icn_Cash_{size}", 256, 256,
             f'<defs>{bundle}</defs>\n'
             f'<g transform="translate(128 {128 - middle * scale:g}) scale({scale})">\n{copies}\n</g>')


def gold():
    """Five heaps of bars: the more, the higher. Those behind are drawn first, and the lowest stand on the ground."""
    bar = f'<g id="bar">{drawing("S_Icn_Currency_Hard")}</g>'
    heaps = [[(0, 0, 1.1)],
             [(-30, 3, .86), (34, 0, .9)],
             [(0, 44, .84), (-46, 0, .86), (46, 0, .86)],
             [(0, 52, .78), (-34, 12, .78), (34, 12, .78), (-62, -4, .76), (62, -4, .76)],
             [(0, 88, .68), (-30, 48, .72), (30, 48, .72), (0, 14, .76), (-54, 8, .76), (54, 8, .76), (-70, -6, .7), (70, -6, .7), (0, -8, .78)]]
    for number, bars in enumerate(heaps, 1):
        copies = "\n".join(f'<use href="#bar" transform="translate({128 + x - 64 * k:g} {246 - y - 106 * k:g}) scale({k})"/>' for x, y, k in bars)
        save(f"S_Icn_Gold_{number:02}", 256, 256, f"<defs>{bar}</defs>\n{copies}")


def banknote():
    """What the family prints itself. Nobody could take it for real money. Its edge is clear, and so smooth when it lies askew."""
    dark, paper = "#8E3F55", "#E9A9B4"
    save("S_Icn_Banknote", 248, 152, f'''
<g transform="translate(4 4)"><rect width="240" height="144" rx="12" fill="{dark}"/>
<rect x="7" y="7" width="226" height="130" rx="7" fill="{paper}"/>
<rect x="18" y="18" width="204" height="108" rx="4" fill="none" stroke="{mix(paper, dark, .35)}" stroke-width="3"/>
<circle cx="120" cy="72" r="56" fill="#F7D5DB"/>
{glyph("capos", 120, 70, 92, dark)}</g>''')


def favours():
    """Better terms for a while: a sign on a coloured disc."""
    for name, sign, c in (("Income", "income", LEAF), ("Nights", "night", "#3C5580"), ("Commercials", "ad", "#8C5A2A")):
        save(f"S_Icn_Favour_{name}", 128, 128, f'<circle cx="64" cy="64" r="56" fill="{c}"/>\n{glyph(sign, 64, 64, 72)}')


def unit_class(name, sign, c):
    """The sign of a class alone, its diamond frame, and both together."""
    frame = (f'<path d="M48 0L96 48L48 96L0 48Z" fill="{mix(c, INK, .5)}"/>\n'
             f'<path d="M48 5L91 48L48 91L5 48Z" fill="{c}"/>\n'
             f'<path d="M48 5L91 48H5Z" fill="{mix(c, CREAM, .22)}"/>')
    save(f"class_{name}", 96, 96, glyph(sign, 48, 48, 92, mix(c, CREAM, .25)))
    save(f"class_frame_{name}", 96, 96, frame)
    save(f"class_diamond_{name}", 96, 96, f"{frame}\n{glyph(sign, 48, 48, 48)}")


def loyalty():
    """Five hearts from torn to crowned."""
    hearts = [("#8A3A4C", 4, -9), ("#C8503F", 2, -4), ("#8FA3B0", 0, 0), ("#5FA35C", 0, 0), ("#E0A030", 0, 0)]
    for level, (c, gap, tilt) in enumerate(hearts, 1):
        tear = "L41 42L53 52L43 64" if gap else ""
        left = f"M48 84Q16 58 15 37Q16 20 32 20Q43 20 48 30{tear}Z"
        right = f"M48 30Q53 20 64 20Q80 20 81 37Q80 58 48 84{'L43 64L53 52L41 42' if gap else ''}Z"
        crown = f'\n<path d="M28 6L39 14L48 0L57 14L68 6L64 26H32Z" fill="#FFE690"/>' if level == 5 else ""
        save(f"loyalty_{level}", 96, 96, f'''
<path d="{left}" fill="{mix(c, CREAM, .2)}" transform="translate({-gap} 0) rotate({tilt} 48 84)"/>
<path d="{right}" fill="{c}" transform="translate({gap} 0) rotate({-tilt} 48 84)"/>{crown}''')


for grade, colour in GRADES.items():
    case(grade, colour)
for rarity, colour in RARITY.items():
    token(rarity, colour)
    for kind, sign in {"Capo": "capos", "Weapon": "gun", "Perk": "perk", "Gear": "gear", "Gift": "gift"}.items():
        card(kind, sign, rarity, colour)
cash()
gold()
banknote()
favours()
luggages()
for number, colour in enumerate(RARITY.values(), 1):
    case_level(number, colour)
save("card_back", 244, 340, f'''
<rect width="244" height="340" rx="16" fill="{BRASS}"/><rect x="5" y="5" width="234" height="330" rx="12" fill="{NIGHT}"/>
<rect x="17" y="17" width="210" height="306" rx="8" fill="none" stroke="{BRASS_DARK}" stroke-width="3"/>
<path d="M122 50L206 170L122 290L38 170Z" fill="{DUSK}" stroke="{BRASS}" stroke-width="3"/>
{glyph("capos", 122, 170, 96, BRASS)}''')
loyalty()
unit_class("enforcer", "power", "#C8503F")
unit_class("hustler", "dice", "#3A8F7E")
unit_class("negotiator", "chat", "#5C74B4")
for name, colour, light in (("star_on", "#F6C945", .25), ("star_off", "#3A4560", .06)):
    save(name, 48, 48,
         f'<path d="{star(24, 28, 23)}" fill="{mix(colour, INK, .45)}"/>\n'
         f'<path d="{star(24, 25, 23)}" fill="{colour}"/>\n'
         f'<path d="M24 2V25L45.9 17.9H29.6Z" fill="#FFFFFF" opacity="{light}"/>')
