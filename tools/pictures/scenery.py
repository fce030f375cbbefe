"""The stage props of the full-screen artworks: paper houses with people in their windows, lamps, cars, passers-by."""
import random
from paper import *

WIDTH, HEIGHT = 2400, 1080
GLOW = "#FF9E4A"
WALLS = {"brick": "#8E4636", "teal": "#2B6B69", "mustard": "#9C7030", "plum": "#5E3C5A", "sage": "#566E4C", "navy": "#34496E", "stone": "#7E766C"}

DEFINITIONS = f'''<defs>
<radialGradient id="pool"><stop stop-color="{WINDOW}" stop-opacity=".8"/><stop offset=".45" stop-color="{GLOW}" stop-opacity=".28"/><stop offset="1" stop-color="{GLOW}" stop-opacity="0"/></radialGradient>
<linearGradient id="beam" x2="0" y2="1"><stop stop-color="{WINDOW}" stop-opacity=".4"/><stop offset="1" stop-color="{WINDOW}" stop-opacity="0"/></linearGradient>
<linearGradient id="ray"><stop stop-color="{WINDOW}" stop-opacity=".75"/><stop offset="1" stop-color="{WINDOW}" stop-opacity="0"/></linearGradient>
<radialGradient id="corners" r=".72"><stop offset=".55" stop-color="{INK}" stop-opacity="0"/><stop offset="1" stop-color="{INK}" stop-opacity=".72"/></radialGradient>
<linearGradient id="foot" x2="0" y2="1"><stop stop-color="{INK}" stop-opacity="0"/><stop offset="1" stop-color="{INK}" stop-opacity=".85"/></linearGradient>
'''

# What can be seen in a window of 40 by 60.
ROOMS = {
    "curtains": '<path d="M0 0H15Q13 32 3 60H0ZM40 0H25Q27 32 37 60H40Z" fill="#A8402E" opacity=".75"/>',
    "blind": '<path d="M0 0H40V26H0Z" fill="#B9803C"/><path d="M0 6H40M0 12H40M0 18H40M0 25H40" stroke="#7A4E22" stroke-width="1.5"/>',
    "boss": f'<path d="M4 60Q4 40 15 38H25Q36 40 36 60Z" fill="{INK}"/><circle cx="20" cy="31" r="7" fill="{INK}"/><ellipse cx="20" cy="26" rx="12" ry="2.5" fill="{INK}"/><path d="M13 26Q13 15 20 17Q27 15 27 26Z" fill="{INK}"/>',
    "lady": f'<path d="M9 60Q8 44 16 42H24Q32 44 31 60Z" fill="{INK}"/><path d="M11 38Q9 22 20 22Q31 22 29 38Z" fill="{INK}"/><path d="M31 50L37 41" stroke="{INK}" stroke-width="3"/>',
    "cat": f'<path d="M12 60Q10 46 19 44L17 36L21 39H25L29 36L28 45Q31 52 29 60Z" fill="{INK}"/><path d="M12 58Q3 56 6 46" fill="none" stroke="{INK}" stroke-width="3"/>',
    "plant": '<path d="M13 48H27L25 60H15Z" fill="#8E4636"/><path d="M20 48Q6 44 8 30Q18 34 20 44Q20 30 28 26Q34 38 20 48Z" fill="#2E4A34"/>',
    "lamp": f'<path d="M20 0V14" stroke="{INK}" stroke-width="1.5"/><path d="M12 22L17 13H23L28 22Z" fill="{INK}"/><circle cx="20" cy="24" r="11" fill="#FFF3CC" opacity=".6"/>',
    "couple": f'<path d="M7 60L10 38Q16 34 20 38Q25 34 30 38L34 60Z" fill="{INK}"/><circle cx="15" cy="29" r="6" fill="{INK}"/><circle cx="25" cy="31" r="5.5" fill="{INK}"/><path d="M6 25H23L20 19H10Z" fill="{INK}"/>',
    "cards": f'<path d="M0 60V52H40V60Z" fill="{INK}"/><path d="M2 52Q2 40 9 39Q16 40 15 52ZM26 52Q26 40 33 39Q39 40 39 52Z" fill="{INK}"/><circle cx="9" cy="33" r="5" fill="{INK}"/><circle cx="32" cy="33" r="5" fill="{INK}"/><path d="M2 30H16L13 24H5Z" fill="{INK}"/><path d="M17 50L19 45L22 46V50Z" fill="{CREAM}"/>',
}
FLOWERS = "".join(f'<circle cx="{-2 + i * 8.8:g}" cy="{53 - i % 2 * 4}" r="6" fill="{("#5D8A4A", ROSE, "#F08A6A")[i % 3]}"/>' for i in range(6)) + '<path d="M-8 56H48L45 69H-5Z" fill="#8E4636"/>'
for name, sight in (ROOMS | {"flowers": FLOWERS}).items():
    DEFINITIONS += f'<g id="{name}">{sight}</g>\n'


def rect(x, y, w, h, fill, more=""):
    return f'<rect x="{x:g}" y="{y:g}" width="{w:g}" height="{h:g}" fill="{fill}"{more}/>'


def glow(x, y, rx, ry=None, opacity=1):
    return f'<ellipse cx="{x:g}" cy="{y:g}" rx="{rx:g}" ry="{ry or rx:g}" fill="url(#pool)" opacity="{opacity:g}"/>'


def rose(x, y, size, stem=False):
    """The flower of the family, cut from the currency's icon."""
    view, h = ("16 2 96 126", 1.31) if stem else ("16 2 96 84", .875)
    return f'<svg x="{x - size / 2:g}" y="{y - size / 2:g}" width="{size:g}" height="{size * h:g}" viewBox="{view}">{drawing("S_Icn_Currency_Capo")}</svg>'


def sky(*colours):
    stops = "".join(f'<stop offset="{i / (len(colours) - 1):.2f}" stop-color="{c}"/>' for i, c in enumerate(colours))
    return f'<linearGradient id="sky" x2="0" y2="1">{stops}</linearGradient></defs>\n{rect(0, 0, WIDTH, HEIGHT, "url(#sky)")}'


def stars(rnd, count, floor=420):
    dots = "".join(f"M{rnd.randrange(WIDTH)} {int(rnd.random() ** 1.5 * floor)}h{rnd.choice((2, 2, 3))}" for _ in range(count))
    return f'<path d="{dots}" stroke="{CREAM}" stroke-width="2" opacity=".55"/>'


def moon(x, y, r, colour="#F7DDA8"):
    """A disc of paper with rings of light around it."""
    return "".join(f'<circle cx="{x}" cy="{y}" r="{r * k:g}" fill="{colour}" opacity="{o}"/>' for k, o in ((2.9, .05), (2.2, .06), (1.6, .09), (1, .95)))


def haze(y, h, colour, opacity=.6):
    """Mist that gathers at the foot of a layer."""
    key = f"haze{y:g}"
    return f'<linearGradient id="{key}" x2="0" y2="1"><stop stop-color="{colour}" stop-opacity="0"/><stop offset="1" stop-color="{colour}" stop-opacity="{opacity}"/></linearGradient>{rect(0, y, WIDTH, h, f"url(#{key})")}'


def skyline(rnd, ground, low, high, width, colour, light=.2, gaps=None):
    """A row of distant houses, each folded down the middle, with a few lights on. gaps(x) lowers the row at x."""
    out, lit, x = "", "", -20
    while x < WIDTH:
        w = rnd.randrange(int(width * .6), int(width * 1.4))
        h = rnd.randrange(low, high) * (gaps(x + w / 2) if gaps else 1)
        top, tone = ground - h, mix(colour, "#FFFFFF", rnd.random() * .05)
        roof = rnd.choice(("flat", "flat", "step", "tank", "spire", "gable"))
        shape = f"M{x} {ground}V{top:.0f}"
        if roof == "step":
            shape += f"H{x + w * .2:.0f}v{-h * .08:.0f}H{x + w * .35:.0f}v{-h * .08:.0f}H{x + w * .65:.0f}v{h * .08:.0f}H{x + w * .8:.0f}v{h * .08:.0f}"
        if roof == "spire":
            shape += f"H{x + w * .3:.0f}v{-h * .1:.0f}L{x + w * .5:.0f} {top - h * .32:.0f}L{x + w * .7:.0f} {top - h * .1:.0f}v{h * .1:.0f}"
        if roof == "gable":
            shape += f"L{x + w * .5:.0f} {top - w * .3:.0f}L{x + w} {top:.0f}"
        if roof == "tank":
            t = w * .16
            shape += f"H{x + w * .3:.0f}v{-t:.0f}h{-t * .3:.0f}v{-t * 1.6:.0f}l{t * 1.1:.0f} {-t:.0f}l{t * 1.1:.0f} {t:.0f}v{t * 1.6:.0f}h{-t * .3:.0f}v{t:.0f}"
        out += f'<path d="{shape}H{x + w}V{ground}Z" fill="{tone}"/>'
        out += f'<path d="M{x + w * .62:.0f} {ground}V{top:.0f}H{x + w}V{ground}Z" fill="{INK}" opacity=".13"/>'
        cell = max(11, width // 7)
        for column in range(int(w // cell) - 1):
            for row in range(int(h // (cell * 1.5)) - 1):
                if rnd.random() < light:
                    lit += f"M{x + cell * (column + .85):.0f} {top + cell * (row * 1.5 + .9):.0f}h{cell * .45:.0f}v{cell * .7:.0f}h{-cell * .45:.0f}Z"
        x += w + rnd.choice((0, 0, 0, width // 5))
    return out + f'<path d="{lit}" fill="{WINDOW}" opacity=".8"/>'


def window(rnd, x, y, scale, wall, lit, story=None, flowers=False):
    """A window with its stone frame; a lit one shows a room, sometimes somebody in it."""
    stone = mix(wall, CREAM, .3)
    pane = mix(WINDOW, GLOW, rnd.random() * .55) if lit else mix(INK, "#51607A", .3 + rnd.random() * .2)
    sight = story or rnd.choice(("", "", "curtains", "curtains", "blind", "lamp", "plant")) if lit else rnd.choice(("", "", "", "curtains"))
    room = f'<use href="#{sight}" opacity="{1 if lit else .3}"/>' if sight else ""
    halo = f'<ellipse cx="20" cy="30" rx="62" ry="74" fill="url(#pool)" opacity=".35"/>' if lit else ""
    box = '<use href="#flowers"/>' if flowers else ""
    return (f'<g transform="translate({x:.0f} {y:.0f}) scale({scale:.3g})">{halo}<path d="M-5 -7H45V64H-5Z" fill="{stone}"/><path d="M0 0H40V60H0Z" fill="{pane}"/>{room}'
            f'<path d="M20 0V60M0 25H40" stroke="{mix(wall, INK, .35)}" stroke-width="2.5"/><path d="M-8 60H48V67H-8Z" fill="{mix(wall, CREAM, .45)}"/>{box}</g>')


def house(rnd, x, ground, w, floors, bays, colour, light=.55, stories=(), shop=None, storey=116, flowers=0):
    """A house across the street. shop is (sign, colour of the awning); stories are seen in its windows, top left first."""
    h = floors * storey + 186
    top, stone, dark = ground - h, mix(colour, CREAM, .32), mix(colour, INK, .4)
    out = f'<path d="M{x + w} {top + 20}h26V{ground}h-26Z" fill="{INK}" opacity=".35"/>' + rect(x, top, w, h, colour)
    out += f'<path d="M{x + w * .55:.0f} {top}H{x + w}V{ground}H{x + w * .8:.0f}Z" fill="{INK}" opacity=".12"/>'
    out += rect(x - 12, top - 14, w + 24, 16, stone) + rect(x - 6, top + 2, w + 12, 8, dark) + "".join(rect(x + 6 + i * w / 12, top + 10, 10, 9, stone) for i in range(12))
    bay, scale = w / bays, storey / 116 * 1.05
    told = iter(stories)
    for floor in range(floors):
        for i in range(bays):
            story = next(told, None)
            out += window(rnd, x + bay * (i + .5) - 20 * scale, top + 42 + floor * storey, scale, colour, story not in (None, "-") or (story is None and rnd.random() < light), None if story == "-" else story, rnd.random() < flowers)
    y = ground - 128
    out += rect(x, y - 56, w, 10, stone) + rect(x, y - 46, w, 174, dark)
    if shop:
        sign, awning = shop
        out += rect(x + 18, y + 30, w * .62, 84, mix(WINDOW, GLOW, .2)) + f'<use href="#cards" transform="translate({x + 40} {y + 36}) scale(1.25)"/><use href="#lady" transform="translate({x + w * .42:.0f} {y + 36}) scale(1.25)"/>'
        out += rect(x + w * .72, y + 26, w * .2, 102, mix(colour, INK, .6)) + rect(x + w * .75, y + 34, w * .14, 54, mix(WINDOW, GLOW, .35))
        n = 12
        for i in range(n):
            a, b = x + 6 + (w - 12) * i / n, x + 6 + (w - 12) * (i + 1) / n
            out += f'<path d="M{a:.1f} {y + 2}H{b:.1f}L{b + (i + 1 - n / 2) * 1.6:.1f} {y + 34}Q{(a + b) / 2:.1f} {y + 46} {a + (i - n / 2) * 1.6:.1f} {y + 34}Z" fill="{awning if i % 2 else CREAM}"/>'
        out += f'<text x="{x + w / 2:.0f}" y="{y - 8}" text-anchor="middle" font-family="League Spartan" font-weight="700" font-size="38" letter-spacing="4" fill="#FFE9B0" stroke="{ACCENT}" stroke-width="6" paint-order="stroke">{sign}</text>' + glow(x + w / 2, y - 20, w * .45, 60, .45)
        out += glow(x + w * .4, ground + 8, w * .6, 46, .8)
    else:
        middle = x + w / 2
        out += f'<path d="M{middle - 34:.0f} {ground}V{y + 40}A34 34 0 0 1 {middle + 34:.0f} {y + 40}V{ground}Z" fill="{stone}"/><path d="M{middle - 25:.0f} {ground}V{y + 42}A25 25 0 0 1 {middle + 25:.0f} {y + 42}V{ground}Z" fill="{mix(colour, INK, .62)}"/><path d="M{middle - 20:.0f} {y + 42}A20 20 0 0 1 {middle + 20:.0f} {y + 42}Z" fill="{WINDOW}"/>'
    return out


def lamp(x, ground, h=300, side=1):
    """A street lamp, the light around it and the pool under it."""
    head = x + 34 * side
    return (glow(head, ground + 14, 230, 48, .85) + f'<path d="M{head - 20} {ground - h + 22}H{head + 20}L{head + 130} {ground + 10}H{head - 130}Z" fill="url(#beam)" opacity=".55"/>'
            f'<path d="M{x} {ground + 8}V{ground - h + 12}Q{x} {ground - h - 22} {head} {ground - h - 18}V{ground - h}" fill="none" stroke="{INK}" stroke-width="9"/><path d="M{x - 13} {ground + 10}L{x - 8} {ground - 46}H{x + 8}L{x + 13} {ground + 10}Z" fill="{INK}"/>'
            f'<path d="M{head - 22} {ground - h + 8}L{head - 10} {ground - h - 10}H{head + 10}L{head + 22} {ground - h + 8}Z" fill="{INK}"/><ellipse cx="{head}" cy="{ground - h + 14}" rx="17" ry="13" fill="#FFF0C0"/>' + glow(head, ground - h + 14, 120, 120, .9))


MAN = ('<path d="M-11 -151Q-29 -148 -32 -126L-38 -92Q-39 -82 -29 -77L-27 -28L-20 -27L-20 -5L-25 0H-5L-3 -26H3L5 0H25L20 -5L20 -27L27 -28L29 -77Q39 -82 38 -92L32 -126Q29 -148 11 -151Z"/><path d="M-10 -170H10L9 -148H-9Z"/>'
       '<path d="M-28 -173Q0 -166 28 -173Q16 -160 0 -160Q-16 -160 -28 -173Z"/><path d="M-15 -168Q-17 -191 -7 -192Q0 -188 7 -192Q17 -191 15 -168Z"/>')
WOMAN = ('<path d="M-10 -138Q-23 -136 -24 -116L-28 -82Q-27 -75 -20 -77L-26 -46H26L20 -77Q27 -75 28 -82L24 -116Q23 -136 10 -138Z"/><path d="M-14 -48H-4L-4 -4L-8 0H-14L-10 -6ZM14 -48H4L4 -4L8 0H14L10 -6Z"/>'
         '<path d="M-13 -152H13Q15 -142 11 -138H-11Q-15 -142 -13 -152Z"/><path d="M-16 -150Q-17 -174 0 -174Q17 -174 16 -150Q0 -157 -16 -150Z"/>')


def figure(shape, x, ground, scale, colour, rim, side, things="", details=""):
    """Somebody seen from behind, with a rim of light on one side."""
    return (f'<g transform="translate({x} {ground}) scale({scale:.3f})"><ellipse cy="2" rx="42" ry="7" fill="{INK}" opacity=".5"/>{things}<g fill="{rim}" transform="translate({2.6 * side} -1)" opacity=".85">{shape}</g>'
            f'<g fill="{colour}">{shape}</g>{details}</g>')


def man(x, ground, h=190, coat=INK, band=BRASS, rim=GLOW, side=-1, thing=""):
    """A man in hat and coat; side says where the light comes from. thing: "case", "cane", "bat" or "smoke"."""
    things = {
        "case": f'<path d="M-44 -78H-34V-70H-14L-20 -38H-62L-56 -70H-44Z" fill="{mix(coat, "#7A5030", .7)}"/>',
        "cane": f'<path d="M34 -84L46 0" stroke="{mix(coat, BRASS, .6)}" stroke-width="4"/>',
        "bat": f'<path d="M31 -84L37 -82L54 -4Q50 0 44 -1Z" fill="{mix(coat, "#B07A48", .65)}"/>',
        "smoke": f'<path d="M8 -156L21 -153" stroke="{CREAM}" stroke-width="2.5"/><circle cx="22" cy="-153" r="2.5" fill="{GLOW}"/><path d="M24 -158Q35 -174 27 -188Q21 -202 33 -216" fill="none" stroke="{CREAM}" stroke-width="3" opacity=".3"/>',
    }
    line = mix(coat, CREAM, .2)
    return figure(MAN, x, ground, h / 192, coat, rim, side, things.get(thing, ""), f'<path d="M-15 -176Q0 -170 15 -176L15 -170Q0 -164 -15 -170Z" fill="{band}"/><path d="M-22 -128L-25 -88L-28 -78M22 -128L25 -88L28 -78M0 -70V-28M-11 -150L0 -143L11 -150" fill="none" stroke="{line}" stroke-width="2"/>')


def woman(x, ground, h=176, coat="#7A2440", rim=GLOW, side=-1):
    fur = mix(coat, CREAM, .45)
    return figure(WOMAN, x, ground, h / 176, coat, rim, side, "", f'<path d="M-20 -132Q-16 -142 0 -141Q16 -142 20 -132Q14 -124 0 -126Q-14 -124 -20 -132ZM-27 -52H27L28 -44H-28ZM-28 -86L-18 -84L-18 -76L-28 -77ZM28 -86L18 -84L18 -76L28 -77Z" fill="{fur}"/><path d="M-16 -156Q0 -163 16 -156L16 -151Q0 -158 -16 -151Z" fill="{fur}"/>')


def car(x, ground, colour="#5B1F33", scale=1, flip=False, lights=True):
    """A sedan; its headlight shines to the right, or to the left when flipped."""
    light = f'<path d="M296 -68L660 -100V12L296 -54Z" fill="url(#ray)" opacity=".6"/>' + glow(500, 8, 190, 22, .7) + '<circle cx="292" cy="-62" r="10" fill="#FFF3CC"/>' + glow(294, -62, 56, 56, .9) if lights else ""
    shine = mix(colour, CREAM, .28)
    return (f'<g transform="translate({x} {ground}) scale({-scale if flip else scale} {scale})"><ellipse cx="150" cy="2" rx="172" ry="11" fill="{INK}" opacity=".6"/>'
            f'<path d="M18 -24Q8 -66 36 -84Q56 -114 104 -114H146Q170 -114 182 -88L190 -74L264 -70Q276 -68 276 -54V-24Z" fill="{colour}"/><path d="M50 -76Q62 -102 104 -103V-76ZM112 -76V-103H144Q160 -103 170 -84L174 -76Z" fill="{mix(WINDOW, INK, .45)}"/>'
            f'<path d="M122 -76V-86Q124 -91 130 -91Q136 -91 138 -86V-76Z" fill="{INK}"/><path d="M119 -92H141L136 -101H124Z" fill="{INK}"/><path d="M28 -72H186L264 -70Q272 -69 275 -62H24Z" fill="{shine}"/><path d="M108 -72V-26M202 -64H262M202 -56H262M202 -48H262" stroke="{mix(colour, INK, .4)}" stroke-width="2.5"/>'
            f'<path d="M0 -12Q2 -60 52 -60Q92 -60 104 -12ZM192 -12Q202 -60 246 -60Q292 -60 304 -18L300 -12Z" fill="{mix(colour, INK, .32)}"/><path d="M6 -30Q16 -56 52 -56Q80 -56 94 -36Q78 -50 52 -50Q20 -50 6 -30ZM204 -34Q216 -56 246 -56Q276 -56 292 -38Q272 -50 246 -50Q218 -50 204 -34Z" fill="{shine}"/><path d="M92 -20H206V-11H92Z" fill="{mix(colour, INK, .55)}"/>'
            + "".join(f'<circle cx="{c}" cy="-18" r="24" fill="{INK}"/><circle cx="{c}" cy="-18" r="13" fill="{CREAM}"/><circle cx="{c}" cy="-18" r="6" fill="{BRASS}"/>' for c in (52, 246)) + light + "</g>")


def street(ground, colour="#232A3E"):
    """A pavement with its kerb and the wet road before it."""
    kerb = mix(colour, CREAM, .2)
    slabs = "".join(f"M{x} {ground}L{x + (x - WIDTH / 2) * .05:.0f} {ground + 34}" for x in range(0, WIDTH + 1, 96))
    return rect(0, ground, WIDTH, 34, kerb) + f'<path d="{slabs}" stroke="{colour}" stroke-width="2" opacity=".6"/>' + rect(0, ground + 34, WIDTH, 10, mix(colour, INK, .5)) + rect(0, ground + 44, WIDTH, HEIGHT - ground - 44, colour)


def gleam(x, y, w, h, opacity=.4):
    """Light that a wet road throws back."""
    return f'<ellipse cx="{x}" cy="{y + h / 2:g}" rx="{w}" ry="{h / 2:g}" fill="url(#pool)" opacity="{opacity}"/>' + "".join(rect(x - w * k, y + h * t, w * 2 * k, 4, WINDOW, f' opacity="{opacity * .35:.2f}" rx="2"') for t, k in ((.2, .3), (.4, .22), (.62, .16)))


def frame_darkness():
    """The corners and the foot are dark, so that a text can stand there."""
    return rect(0, HEIGHT - 260, WIDTH, 260, "url(#foot)") + rect(0, 0, WIDTH, HEIGHT, "url(#corners)")
