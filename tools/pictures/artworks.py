#!/usr/bin/env python3
"""Paints the full-screen artworks into content/pictures: one for each loading theme, the splash, the login.

They are wider than 16:9 to fill wide screens; what matters stands between x 240 and 2160. python3 tools/pictures/artworks.py.
"""
from scenery import *


def paint(name, *layers):
    save(name, WIDTH, HEIGHT, DEFINITIONS + "\n".join(layers))


def harbour_street():
    """The family's own street: three men wait under the lamps while the town goes to bed."""
    rnd = random.Random(4)
    valley = lambda x: .45 + abs(x - 1200) / 1200 * .75
    ground = 850
    return (sky("#161C33", "#2C2B49", "#5B3E58", "#A35F58", "#E09A62"), stars(rnd, 90), moon(1200, 470, 120),
            skyline(rnd, 780, 260, 420, 80, "#6B4A60", .1, valley), haze(500, 300, "#C07A5E", .55),
            skyline(rnd, 820, 230, 430, 110, "#46395A", .16, valley), haze(560, 280, "#8A566A", .5),
            skyline(rnd, 850, 170, 400, 150, "#2C2E4C", .22, valley), haze(640, 210, "#5B4560", .55),
            house(rnd, 60, ground, 330, 5, 4, WALLS["navy"], stories=("-", "boss", "-", "curtains")),
            house(rnd, 410, ground, 360, 3, 4, WALLS["brick"], stories=("-", "couple", "cat", "-", "lamp"), shop=("LAUNDRY", "#2F7F7B")),
            house(rnd, 1640, ground, 380, 3, 4, WALLS["teal"], stories=("lady", "-", "cards", "boss"), shop=("PASTA", ROSE)),
            house(rnd, 2040, ground, 320, 4, 3, WALLS["plum"]),
            street(ground), lamp(860, ground), lamp(1540, ground, side=-1),
            car(300, 930, "#5B1F33"), gleam(894, 900, 130, 150), gleam(1506, 900, 130, 150), gleam(1200, 890, 260, 150, .3),
            man(1120, 884, 220, thing="smoke"), man(1200, 900, 246, coat="#1B2136", thing="cane"), man(1290, 886, 214, side=1, thing="case"),
            frame_darkness())


def cypress(x, ground, h, colour="#1D2C38"):
    return f'<path d="M{x} {ground - h}Q{x + h * .15:g} {ground - h * .45:g} {x + h * .07:g} {ground}H{x - h * .07:g}Q{x - h * .15:g} {ground - h * .45:g} {x} {ground - h}Z" fill="{colour}"/><path d="M{x} {ground - h}Q{x + h * .15:g} {ground - h * .45:g} {x + h * .07:g} {ground}H{x + h * .02:g}Q{x + h * .05:g} {ground - h * .5:g} {x} {ground - h}Z" fill="{INK}" opacity=".4"/>'


def gate_post(x, ground):
    return (rect(x - 34, ground - 300, 68, 300, "#6E6577") + rect(x + 8, ground - 300, 26, 300, "#4A4459") + rect(x - 44, ground - 316, 88, 18, "#8B8090") + rect(x - 44, ground - 30, 88, 30, "#5B5468")
            + f'<path d="M{x - 16} {ground - 318}L{x - 22} {ground - 366}H{x + 22}L{x + 16} {ground - 318}Z" fill="#FFE7A8"/><path d="M{x - 28} {ground - 364}L{x} {ground - 392}L{x + 28} {ground - 364}Z" fill="{INK}"/>' + glow(x, ground - 342, 150, 150, .9))


def iron_gate(x, ground, w, side):
    """One wing of the gate, standing open."""
    rails = "".join(f"M{x + side * i * w / 9:.0f} {ground - 8}V{ground - 190 - 60 * math.sin(i / 9 * 1.5):.0f}" for i in range(10))
    curls = "".join(f"M{x + side * (i + .5) * w / 9:.0f} {ground - 92}a8 8 0 1 1 .1 0" for i in range(9))
    return f'<path d="{rails}M{x} {ground - 130}h{side * w}M{x} {ground - 64}h{side * w}M{x} {ground - 20}h{side * w}{curls}" fill="none" stroke="{INK}" stroke-width="5"/>'


def villa(rnd, x, ground):
    """The family's house: a middle with columns and two wings."""
    wall, stone, roof = "#B79A78", "#E2CDA6", "#4A3346"
    out = ""
    for side in (-1, 1):
        a = x + (-560 if side < 0 else 180)
        out += rect(a, ground - 250, 380, 250, mix(wall, INK, .12 if side < 0 else .26)) + f'<path d="M{a - 16} {ground - 250}L{a + 50} {ground - 330}H{a + 330}L{a + 396} {ground - 250}Z" fill="{roof}"/>' + rect(a - 12, ground - 256, 404, 12, stone)
        out += rect(a + (90 if side < 0 else 250), ground - 374, 38, 70, mix(wall, INK, .45))
        for i in range(4):
            out += window(rnd, a + 36 + i * 88, ground - 226, 1, wall, rnd.random() < .7, ("boss", None, "lady", None, None, "couple", None, "plant")[i + (4 if side > 0 else 0)])
            out += window(rnd, a + 34 + i * 88, ground - 112, 1.1, wall, rnd.random() < .85, "curtains")
    out += rect(x - 190, ground - 330, 380, 330, wall) + f'<path d="M{x + 70} {ground - 330}H{x + 190}V{ground}H{x + 120}Z" fill="{INK}" opacity=".15"/>'
    for i in range(3):
        out += window(rnd, x - 136 + i * 112, ground - 300, 1.15, wall, True, ("lamp", "cards", "curtains")[i])
    out += f'<path d="M{x - 38} {ground}V{ground - 130}A38 38 0 0 1 {x + 38} {ground - 130}V{ground}Z" fill="{WINDOW}"/><path d="M{x} {ground}V{ground - 168}M{x - 38} {ground - 130}H{x + 38}" stroke="#6B4630" stroke-width="6"/>' + glow(x, ground - 80, 190, 190, .9)
    for i in (-170, -100, 76, 146):
        out += rect(x + i, ground - 218, 24, 218, stone) + rect(x + i + 16, ground - 218, 8, 218, "#A88F6E") + rect(x + i - 6, ground - 226, 36, 12, "#F2E3C0") + rect(x + i - 6, ground - 12, 36, 12, "#F2E3C0")
    out += rect(x - 206, ground - 244, 412, 20, stone) + rect(x - 206, ground - 342, 412, 16, stone)
    out += f'<path d="M{x - 214} {ground - 342}L{x} {ground - 436}L{x + 214} {ground - 342}Z" fill="{stone}"/><path d="M{x - 170} {ground - 350}L{x} {ground - 424}L{x + 170} {ground - 350}Z" fill="{wall}"/><path d="M{x} {ground - 406}l20 26l-20 26l-20 -26Z" fill="{ROSE}"/>'
    return out + "".join(rect(x - 120 - i * 26, ground + i * 10, 240 + i * 52, 10, mix(stone, INK, .12 + i * .14)) for i in range(3))


def mansion():
    """The house on the hill, seen through its open gate."""
    rnd = random.Random(11)
    ground, front = 720, 900
    drive = f'<path d="M1110 {ground + 28}H1290L1640 1080H760Z" fill="#6A5A62"/><path d="M1110 {ground + 28}H1290L1300 {ground + 60}H1098Z" fill="{WINDOW}" opacity=".35"/>'
    fountain = "".join(f'<ellipse cx="1200" cy="{ground + y}" rx="{r}" ry="{r * .2:g}" fill="{c}"/>' for y, r, c in ((92, 104, "#4A4459"), (84, 104, "#8B8090"), (84, 92, "#3F6C86"))) + rect(1190, ground + 26, 20, 56, "#8B8090") + f'<ellipse cx="1200" cy="{ground + 28}" rx="40" ry="8" fill="#A79AA8"/><path d="M1200 {ground + 26}V{ground - 16}M1200 {ground - 12}Q1160 {ground - 26} 1146 {ground + 78}M1200 {ground - 12}Q1240 {ground - 26} 1254 {ground + 78}M1200 {ground - 4}Q1180 {ground - 10} 1172 {ground + 78}M1200 {ground - 4}Q1220 {ground - 10} 1228 {ground + 78}" fill="none" stroke="#BFE0E6" stroke-width="3.5" opacity=".7"/>'
    hedges = "".join(f'<path d="M{x} {ground + 60}V{ground + 20}Q{x} {ground} {x + 20} {ground}H{x + w - 20}Q{x + w} {ground} {x + w} {ground + 20}V{ground + 60}Z" fill="#25382F"/>' + rect(x + 12, ground + 2, w - 24, 6, "#3F5A44", ' rx="3"') for x, w in ((500, 500), (1400, 500)))
    return (sky("#141A30", "#25284A", "#4A3A5E", "#7E5064"), stars(rnd, 140, 520), moon(1560, 250, 84),
            skyline(rnd, 700, 60, 190, 60, "#4C3F62", .25), haze(560, 180, "#7E5064", .6),
            f'<path d="M0 {ground - 20}Q600 {ground - 110} 1200 {ground}Q1800 {ground - 110} 2400 {ground - 20}V1080H0Z" fill="#22303A"/>',
            "".join(cypress(x, ground + 20, h, "#22343E") for x, h in ((240, 330), (330, 400), (430, 350), (560, 300), (1840, 310), (1960, 390), (2060, 340), (2160, 400))),
            villa(rnd, 1200, ground), hedges, rect(0, ground + 56, WIDTH, 400, "#1B2731"), drive, fountain,
            man(1010, 822, 150, thing="smoke"), man(1388, 826, 148, side=-1), car(1270, 946, "#5B1F33", .95, flip=True),
            "".join(cypress(x, front, h, "#141F2B") for x, h in ((90, 640), (250, 560), (2160, 580), (2330, 660))),
            f'<path d="M0 {front - 120}H560V{front + 20}H0ZM1840 {front - 120}H2400V{front + 20}H1840Z" fill="#37334A"/><path d="M0 {front - 134}H560V{front - 116}H0ZM1840 {front - 134}H2400V{front - 116}H1840Z" fill="#5B5468"/>',
            iron_gate(632, front + 14, 240, 1), iron_gate(1768, front + 14, 240, -1), gate_post(596, front + 30), gate_post(1804, front + 30),
            glow(596, front + 40, 260, 46, .6), glow(1804, front + 40, 260, 46, .6), man(700, front + 44, 232, side=-1, thing="smoke"), man(1700, front + 44, 226, side=1, thing="case"),
            frame_darkness())


def bridge(x, top, deck, foot):
    """A stone tower with two pointed arches."""
    stone, dark = "#6E5468", "#463650"
    arch = lambda a: f"M{a} {foot}V{top + 190}Q{a + 2} {top + 130} {a + 27} {top + 104}Q{a + 52} {top + 130} {a + 54} {top + 190}V{foot}Z"
    return (f'<path fill-rule="evenodd" d="M{x - 100} {foot}V{top}H{x + 100}V{foot}Z{arch(x - 66)}{arch(x + 12)}" fill="{stone}"/><path fill-rule="evenodd" d="M{x + 50} {foot}V{top}H{x + 100}V{foot}ZM{x + 50} {foot}V{top + 150}Q{x + 64} {top + 160} {x + 66} {top + 190}V{foot}Z" fill="{dark}"/>'
            + rect(x - 112, top - 14, 224, 18, "#8E7080") + rect(x - 106, top + 44, 212, 10, "#8E7080") + rect(x - 116, deck + 20, 232, 16, dark) + rect(x - 124, foot - 60, 248, 60, dark))


def river(rnd, top, colour, shine):
    glints = "".join(f"M{rnd.randrange(WIDTH)} {top + int(rnd.random() ** 1.6 * (HEIGHT - top))}h{rnd.randrange(20, 90)}" for _ in range(150))
    return rect(0, top, WIDTH, HEIGHT - top, colour) + f'<path d="{glints}" stroke="{shine}" stroke-width="3" stroke-linecap="round" opacity=".35"/>'


def tugboat(x, y):
    return (f'<path d="M{x} {y - 40}H{x + 300}L{x + 270} {y + 14}H{x + 34}Z" fill="#5B1F33"/><path d="M{x} {y - 40}H{x + 300}L{x + 296} {y - 30}H{x + 5}Z" fill="{CREAM}"/>' + rect(x + 70, y - 104, 130, 64, "#C9B48A") + rect(x + 62, y - 112, 146, 10, "#7A3A34")
            + "".join(f'<circle cx="{x + i}" cy="{y - 72}" r="11" fill="{WINDOW}"/>' for i in (96, 134, 172)) + rect(x + 116, y - 172, 34, 60, "#2A2F42") + rect(x + 116, y - 160, 34, 12, ROSE) + f'<g fill="{CREAM}" opacity=".16"><circle cx="{x + 124}" cy="{y - 196}" r="22"/><circle cx="{x + 100}" cy="{y - 232}" r="30"/><circle cx="{x + 62}" cy="{y - 274}" r="38"/></g>'
            + glow(x + 134, y - 70, 130, 90, .6) + gleam(x + 134, y + 16, 120, 110, .45) + man(x + 254, y - 38, 66))


def bridge_city():
    """Two men on the pier watch a boat come in under the great bridge."""
    rnd = random.Random(21)
    deck, water = 560, 800
    cable = f"M-60 470Q240 470 560 190M560 190Q1200 {deck * 2 - 230} 1840 190M1840 190Q2160 470 2460 470"
    height = lambda x: 190 + (1 - ((x - 1200) / 640) ** 2) * (deck - 30 - 190)
    ropes = "".join(f"M{x} {height(x):.0f}V{deck}" for x in range(600, 1840, 40)) + "".join(f"M{1200 + s * (640 + i)} {190 + i * .9 - i * i * .00072:.0f}V{deck}" for i in range(40, 620, 40) for s in (-1, 1) if 190 + i * .9 - i * i * .00072 < deck)
    lights = "".join(glow(x, deck - 34, 46, 46, .8) + f'<path d="M{x} {deck}V{deck - 30}" stroke="{INK}" stroke-width="4"/><circle cx="{x}" cy="{deck - 34}" r="6" fill="#FFF0C0"/>' for x in range(80, 2400, 160))
    traffic = "".join(f'<path d="M{x} {deck - 2}v-12h9l6 -10h22l7 10h10v12Z" fill="{c}"/><circle cx="{x + 56}" cy="{deck - 8}" r="4" fill="#FFF3CC"/>' + glow(x + 76, deck - 6, 46, 12, .9) for x, c in ((250, "#7E2436"), (760, "#2F7F7B"), (930, INK), (1320, "#9C7030"), (1500, "#34496E"), (2050, "#7E2436")))
    crates = "".join(rect(x, y, w, w, "#7A5636") + f'<path d="M{x + 5} {y + 5}h{w - 10}v{w - 10}h{10 - w}ZM{x + 5} {y + 5}l{w - 10} {w - 10}" fill="none" stroke="#4E341F" stroke-width="6"/>' for x, y, w in ((300, 836, 90), (396, 836, 90), (346, 750, 86), (2080, 846, 80)))
    planks = rect(0, 924, WIDTH, 160, "#3B2C34") + f'<path d="M0 924H{WIDTH}" stroke="#7A5A50" stroke-width="8"/><path d="' + "".join(f"M{x} 928L{x + (x - 1200) * .16:.0f} 1080" for x in range(-200, 2600, 90)) + f'" stroke="{INK}" stroke-width="4" opacity=".5"/>' + "".join(rect(x, 886, 30, 60, "#241C28") + rect(x - 4, 880, 38, 10, "#7A5A50") for x in (120, 640, 1780, 2240))
    return (sky("#1A1F3A", "#3A3058", "#7A4A62", "#CC7A5E", "#F0B072"), stars(rnd, 70, 300), moon(1200, 430, 96),
            skyline(rnd, water, 240, 470, 90, "#85566A", .14, lambda x: .5 + abs(x - 1200) / 1500), haze(500, 300, "#E09A6A", .5),
            skyline(rnd, water, 160, 360, 120, "#54405F", .26, lambda x: .45 + abs(x - 1200) / 1200), haze(620, 180, "#A8645F", .6),
            river(rnd, water, "#3A3A5C", "#F0B072"), gleam(1200, water, 240, 190, .5),
            f'<path d="{ropes}" stroke="#2A2440" stroke-width="2.5"/>', bridge(560, 180, deck, 850), bridge(1840, 180, deck, 850),
            f'<path d="{cable}" fill="none" stroke="#2A2440" stroke-width="11"/>', rect(0, deck, WIDTH, 22, "#2A2440") + rect(0, deck, WIDTH, 5, "#8E7080") + f'<path d="' + "".join(f"M{x} {deck + 22}l20 22l20 -22" for x in range(0, WIDTH, 40)) + '" fill="none" stroke="#2A2440" stroke-width="4"/>',
            lights, traffic, tugboat(1290, 868), planks, crates, lamp(700, 930, 290), gleam(734, 950, 120, 110, .4),
            man(900, 946, 240, thing="smoke"), man(1010, 950, 226, coat="#1B2136", thing="case"), woman(1940, 944, 204), man(2018, 946, 222),
            frame_darkness())


def neon(path, colour, width=7):
    """A glass tube that shines."""
    tube = lambda w, c, o: f'<path d="{path}" fill="none" stroke="{c}" stroke-width="{w}" stroke-linecap="round" stroke-linejoin="round" opacity="{o}"/>'
    return tube(width * 5, colour, .1) + tube(width * 3, colour, .18) + tube(width * 1.5, colour, .8) + tube(width * .6, mix(colour, "#FFFFFF", .75), 1)


def neon_sign(text, x, y, size, colour, spacing=4):
    tube = lambda w, o: f'<text x="{x}" y="{y}" text-anchor="middle" font-family="League Spartan" font-weight="700" font-size="{size}" letter-spacing="{spacing}" fill="none" stroke="{colour}" stroke-width="{w}" stroke-linejoin="round" opacity="{o}">{text}</text>'
    return tube(size * .34, .1) + tube(size * .2, .18) + f'<text x="{x}" y="{y}" text-anchor="middle" font-family="League Spartan" font-weight="700" font-size="{size}" letter-spacing="{spacing}" fill="{mix(colour, "#FFFFFF", .72)}" stroke="{colour}" stroke-width="{size * .07:g}" paint-order="stroke">{text}</text>'


def bulbs(points, colour="#FFE7A8"):
    return "".join(f'<circle cx="{x:.0f}" cy="{y:.0f}" r="6" fill="{colour if i % 2 else "#FFFFFF"}"/>' for i, (x, y) in enumerate(points))


def palm(x, ground, h, lean=20, colour="#1C1B30"):
    top = x + lean
    leaves = "".join(f'<path d="M{top} {ground - h}Q{top + dx * .5:.0f} {ground - h - lift} {top + dx} {ground - h + drop}Q{top + dx * .45:.0f} {ground - h - lift + 34} {top} {ground - h}Z"/>' for dx, lift, drop in ((-120, 60, 50), (-100, 96, -18), (-46, 110, -76), (40, 112, -80), (104, 92, -10), (124, 56, 56), (-78, 20, 96), (80, 18, 98)))
    return f'<path d="M{x - 11} {ground}Q{x + lean * .2:g} {ground - h * .5:g} {top - 6} {ground - h}H{top + 6}Q{x + lean * .4 + 12:g} {ground - h * .5:g} {x + 13} {ground}Z" fill="{colour}"/><g fill="{colour}">{leaves}</g>'


def casino(rnd, x, ground, w, h, colour, light):
    """A tower of rooms over a gaming hall."""
    cells = [(a, b) for a in range(int(w // 40)) for b in range(int((h - 210) // 46))]
    panes = lambda keep: "".join(f"M{x + 14 + a * 40} {ground - h + 34 + b * 46}h24v28h-24Z" for a, b in keep)
    lit = [c for c in cells if rnd.random() < .45]
    return (rect(x, ground - h, w, h, colour) + f'<path d="M{x + w * .7:.0f} {ground}V{ground - h}H{x + w}V{ground}Z" fill="{INK}" opacity=".22"/><path d="{panes(cells)}" fill="{INK}" opacity=".35"/><path d="{panes(lit)}" fill="{WINDOW}"/>'
            + rect(x - 14, ground - h - 12, w + 28, 14, mix(colour, CREAM, .3)) + neon(f"M{x - 6} {ground - h - 22}H{x + w + 6}", light, 5))


def desert_city():
    """A night of neon between the mountains and the road."""
    rnd = random.Random(8)
    ground, pink, blue, gold = 850, "#FF5A8A", "#4AD0D8", "#FFC24A"
    mesas = '<path d="M0 700L120 560H330L420 650L560 640L640 520H860L960 690L1300 720L1500 600H1640L1700 540H1960L2060 660L2200 630L2300 560H2400V860H0Z" fill="#6E3C5E"/><path d="M330 560L420 650L470 860H300ZM860 520L960 690L980 860H800ZM1960 540L2060 660L2080 860H1900Z" fill="#4E2C50"/>'
    beams = "".join(f'<path d="M{x} {ground}L{x + a} 0H{x + a + 130}Z" fill="{CREAM}" opacity=".07"/>' for x, a in ((760, -520), (820, 120), (1620, 260), (1580, -240)))
    arrow = [(1010 + i * 27.5, 232) for i in range(15)] + [(1395, 232 + i * 27) for i in range(1, 9)] + [(1395 - i * 27.5, 448) for i in range(1, 15)] + [(1010, 448 - i * 27) for i in range(1, 9)]
    pylon = (rect(1170, 470, 24, 400, "#3A2A44") + rect(1206, 470, 24, 400, "#3A2A44") + f'<path d="{cut_corners(990, 210, 424, 260, 24)}" fill="#7A1F3A"/><path d="{cut_corners(1026, 250, 352, 180, 16)}" fill="{INK}"/>' + bulbs(arrow)
             + neon_sign("DESERT", 1202, 322, 74, gold) + neon_sign("ROSE", 1202, 404, 84, pink, 10)
             + neon("M1202 206Q1206 160 1198 126", "#5FC46A", 6) + neon("M1204 176Q1240 168 1246 144Q1216 142 1204 176", "#5FC46A", 5) + neon("M1198 126Q1140 116 1150 62Q1172 52 1198 70Q1226 52 1248 62Q1256 116 1198 126ZM1176 62Q1182 30 1200 32Q1220 30 1222 62M1198 70Q1176 88 1198 104Q1220 88 1198 70", pink, 6))
    brackets = f'<path d="M488 296H520M488 340H520M1932 240H1910M1932 300H1912" stroke="{INK}" stroke-width="7"/>'
    dice = f'<g transform="translate(560 318) rotate(-12)">{neon("M-46 -46H46V46H-46Z", blue, 6)}' + "".join(f'<circle cx="{a}" cy="{b}" r="8" fill="#DFFBFD"/>' for a in (-22, 22) for b in (-22, 0, 22)) + "</g>"
    card = f'<g transform="translate(1870 268) rotate(10)">{neon("M-50 -72H50V72H-50Z", gold, 6)}{neon("M0 -34Q-38 -4 -30 16Q-18 28 -4 14L-10 36H10L4 14Q18 28 30 16Q38 -4 0 -34Z", pink, 5)}</g>'
    hall = lambda x, w, sign, colour, light: (rect(x, ground - 190, w, 190, colour) + rect(x + 20, ground - 96, w - 40, 96, mix(WINDOW, GLOW, .25)) + "".join(rect(x + 20 + i * (w - 40) / 6, ground - 96, 7, 96, mix(colour, INK, .3)) for i in range(7))
                  + f'<path d="M{x - 26} {ground - 112}H{x + w + 26}L{x + w + 6} {ground - 92}H{x - 6}Z" fill="{mix(colour, CREAM, .3)}"/>' + bulbs([(x - 14 + i * (w + 28) / 20, ground - 102) for i in range(21)]) + neon_sign(sign, x + w / 2, ground - 130, 54, light, 8) + glow(x + w / 2, ground + 6, w * .7, 50, .9)
                  + "".join(f'<use href="#{k}" transform="translate({x + w * t:.0f} {ground - 84}) scale(1.4)"/>' for k, t in (("cards", .14), ("lady", .42), ("couple", .7))))
    return (sky("#1B1838", "#44265A", "#94406A", "#E8705E", "#FFC07A"), stars(rnd, 120, 420), moon(1200, 640, 130, "#FFD9A0"), mesas, haze(640, 210, "#F08A6A", .55), beams,
            casino(rnd, 250, ground, 240, 620, "#4A3566", blue), casino(rnd, 640, ground, 200, 430, "#6E3456", pink), casino(rnd, 1580, ground, 200, 460, "#3A4470", gold), casino(rnd, 1930, ground, 250, 640, "#5A2E52", pink),
            brackets, dice, card, hall(340, 460, "CASINO", "#5B2A4E", pink), hall(1600, 460, "CARDS", "#2F4468", blue),
            "".join(palm(x, ground + 10, h, lean) for x, h, lean in ((150, 380, 30), (930, 300, -24), (1470, 320, 26), (2250, 400, -36))), pylon,
            street(ground, "#2A2440"), gleam(570, 890, 230, 150, .5), gleam(1830, 890, 230, 150, .5), gleam(1200, 890, 170, 160, .5),
            car(1000, 948, "#C23A5A", 1.15), man(880, 900, 214, rim=pink, thing="case"), woman(968, 900, 200, "#2F6F78", rim=pink), man(1500, 902, 218, rim=blue, side=1, thing="smoke"),
            frame_darkness())


def bricks(rnd, x, y, w, h, colour):
    """A wall on which some bricks stand out."""
    tones = {mix(colour, CREAM, .08): "", mix(colour, INK, .16): "", mix(colour, INK, .3): ""}
    for row in range(int(h // 26)):
        for column in range(int(w // 64) + 1):
            if rnd.random() < .42:
                a, tone = x + column * 64 - row % 2 * 32, rnd.choice(list(tones))
                tones[tone] += f"M{a} {y + row * 26}h60v22h-60Z"
    return rect(x, y, w, h, colour) + "".join(f'<path d="{d}" fill="{tone}"/>' for tone, d in tones.items())


def back_alley():
    """A shopkeeper opens late, and three long shadows fall on his wall."""
    rnd = random.Random(5)
    ground, wall = 850, "#5A3340"
    casters = ((560, 900, 250, "bat"), (700, 916, 272, "cane"), (840, 902, 246, "case"))
    shadows = "".join(f'<g transform="translate({x} {ground}) skewX({lean}) scale({k} {k * 1.04:.2f})" fill="{INK}" opacity=".5">{MAN}{extra}</g>' for x, k, lean, extra in
                      ((330, 3.0, 7, '<path d="M32 -84L38 -82L56 -10L46 -6Z"/>'), (640, 3.6, 2, ""), (930, 2.9, -5, '<path d="M-44 -78H-34V-70H-14L-20 -38H-62L-56 -70H-44Z"/>')))
    door = (rect(1530, 470, 250, ground - 470, "#2A1E2C") + rect(1548, 488, 214, ground - 488, mix(WINDOW, GLOW, .15)) + f'<path d="M1548 488L1600 506V{ground}H1548Z" fill="#3F6C5E"/><path d="M1560 520L1590 528V650L1560 652Z" fill="{WINDOW}"/>'
            + f'<path d="M1640 488h90v70h-90ZM1640 580h90v70h-90Z" fill="#B9803C" opacity=".55"/>' + "".join(rect(1644 + i * 21, 530 if j == 0 else 620, 13, 28 if j == 0 else 30, c) for j in (0, 1) for i, c in enumerate(("#7E2436", "#2F7F7B", "#34496E", "#6E8A5C")))
            + f'<g transform="translate(1680 {ground})"><path d="M-40 0L-34 -128Q-30 -156 0 -158Q30 -156 34 -128L40 0Z" fill="#2B2333"/><path d="M-22 0L-20 -116H20L22 0Z" fill="{CREAM}"/><path d="M-24 -148L-60 -196L-50 -202L-10 -156ZM24 -148L60 -196L50 -202L10 -156Z" fill="#2B2333"/><circle cx="-56" cy="-204" r="9" fill="#D9A37C"/><circle cx="56" cy="-204" r="9" fill="#D9A37C"/><circle cy="-180" r="22" fill="#D9A37C"/><path d="M-22 -184Q-20 -206 0 -206Q20 -206 22 -184Q0 -198 -22 -184Z" fill="#4A2E1E"/><circle cx="-8" cy="-180" r="3" fill="{INK}"/><circle cx="8" cy="-180" r="3" fill="{INK}"/><ellipse cy="-168" rx="4" ry="5" fill="{INK}"/></g>')
    shop = (rect(1806, 500, 330, 270, "#2A1E2C") + rect(1822, 516, 298, 238, mix(WINDOW, GLOW, .5)) + '<use href="#plant" transform="translate(1846 640) scale(1.9)"/><use href="#cat" transform="translate(2006 640) scale(1.9)"/>' + f'<path d="M1971 516V754M1822 600H2120" stroke="#2A1E2C" stroke-width="8"/>'
            + f'<path d="M1484 396H2136V456H1484Z" fill="#2F5F5A"/><path d="M1484 396H2136V404H1484Z" fill="#6FA398"/><text x="1810" y="441" text-anchor="middle" font-family="League Spartan" font-weight="700" font-size="41" letter-spacing="6" fill="{CREAM}">PIKE &amp; SONS, TAILORS</text>')
    cone = f'<path d="M1548 {ground}H1762L1500 1080H700Z" fill="url(#beam)"/>' + glow(1640, 690, 420, 420, .75) + glow(1500, ground + 90, 620, 90, .8)
    stairs = f'<g fill="none" stroke="{INK}" stroke-width="8"><path d="M1130 0V250M1430 0V250M1110 250H1450M1110 180H1450M1150 250L1390 40"/><path d="' + "".join(f"M{x} 180V250" for x in range(1130, 1440, 30)) + '" stroke-width="4"/></g>'
    high = "".join(window(rnd, x, 90, 2, wall, lit, sight) for x, lit, sight in ((160, False, None), (470, True, "boss"), (780, False, None), (1230, True, "blind"), (1620, False, None), (1930, True, "lady"), (2220, False, None)))
    bins = "".join(f'<path d="M{x} {ground + 16}L{x - 6} {ground - 104}H{x + 96}L{x + 90} {ground + 16}Z" fill="#4A5468"/><path d="M{x + 56} {ground + 16}L{x + 60} {ground - 104}H{x + 96}L{x + 90} {ground + 16}Z" fill="#30384C"/><path d="M{x + 16} {ground - 90}V{ground}M{x + 42} {ground - 90}V{ground}M{x + 68} {ground - 90}V{ground}" stroke="#30384C" stroke-width="5"/>' + rect(x - 14, ground - 118, 118, 16, "#6B7890", ' rx="6"') for x in (1180, 1300))
    cat = f'<use href="#cat" transform="translate(1180 {ground - 238}) scale(2)"/>'
    rain = '<path d="' + "".join(f"M{x} {y}l-6 46" for x, y in ((rnd.randrange(WIDTH), rnd.randrange(HEIGHT)) for _ in range(170))) + f'" stroke="{CREAM}" stroke-width="2" opacity=".13"/>'
    posters = rect(1010, 560, 110, 150, "#C9B48A") + f'<path d="M1010 560h110v34h-110Z" fill="#8C3B32"/><path d="M1065 604a26 26 0 0 1 26 26q0 20 -12 26l16 40h-60l16 -40q-12 -6 -12 -26a26 26 0 0 1 26 -26Z" fill="{INK}"/>'
    return ('<linearGradient id="dim"><stop stop-color="#131826" stop-opacity=".7"/><stop offset=".6" stop-color="#131826" stop-opacity="0"/><stop offset="1" stop-color="#131826" stop-opacity=".45"/></linearGradient></defs>', bricks(rnd, 0, 0, WIDTH, ground, wall), high, posters, rect(0, ground - 22, WIDTH, 22, "#2E2030"), glow(1100, 560, 1150, 700, .4), shadows, stairs, shop, door,
            street(ground, "#231F30"), cone, rect(0, 0, WIDTH, HEIGHT, "url(#dim)"), bins, cat, gleam(1640, 900, 200, 170, .6), gleam(1990, 890, 180, 130, .35),
            "".join(man(x, y, h, side=1, thing=thing) for x, y, h, thing in casters), rain, frame_darkness())


def festoon(x1, y1, x2, y2, sag, count):
    """A string of lamps from house to house."""
    at = lambda t: (x1 + (x2 - x1) * t, y1 + (y2 - y1) * t + sag * 4 * t * (1 - t))
    wire = "M" + "L".join(f"{x:.0f} {y:.0f}" for x, y in (at(i / 24) for i in range(25)))
    return f'<path d="{wire}" fill="none" stroke="{INK}" stroke-width="3"/>' + "".join(glow(x, y + 12, 40, 40, .8) + f'<circle cx="{x:.0f}" cy="{y + 12:.0f}" r="8" fill="{("#FFF0C0", "#FFC27A", "#FF9A7A")[i % 3]}"/>' for i, (x, y) in enumerate(at((i + .5) / count) for i in range(count)))


def washing(x1, x2, y):
    """Somebody's Monday."""
    shirt = lambda x, c: f'<path d="M{x} {y + 12}h16q10 8 20 0h16l18 24l-14 12l-8 -8v52h-40v-52l-8 8l-14 -12Z" fill="{c}"/>'
    sheet = lambda x, c: f'<path d="M{x} {y + 12}h84v70q-22 10 -42 0t-42 0Z" fill="{c}"/>'
    trousers = lambda x, c: f'<path d="M{x} {y + 12}h44l6 86h-20l-8 -56l-8 56h-20Z" fill="{c}"/>'
    things, x = "", x1 + 50
    for i, (thing, w) in enumerate(((shirt, 100), (sheet, 112), (trousers, 80), (shirt, 100), (sheet, 112), (shirt, 100))):
        if x + w > x2 - 20:
            break
        things += thing(x, (CREAM, "#C98A7A", "#6F86A8", "#D9C08A", "#8FA58A", "#B9C6D4")[i])
        x += w
    return f'<path d="M{x1} {y}Q{(x1 + x2) / 2} {y + 26} {x2} {y}" fill="none" stroke="{INK}" stroke-width="3"/>{things}'


def table(x, ground, guests=True):
    """A small table with a chequered cloth, wine and a candle."""
    cloth = f'<path d="M{x - 80} {ground - 92}H{x + 80}L{x + 70} {ground - 46}H{x - 70}Z" fill="{CREAM}"/><path d="' + "".join(f"M{x - 78 + i * 26} {ground - 92}h13l{(3 - i) * -1.2:.0f} 15h-13ZM{x - 64 + i * 26} {ground - 77}h13l0 15h-13ZM{x - 75 + i * 25} {ground - 62}h12v15h-12Z" for i in range(6)) + f'" fill="{ROSE}"/>'
    people = "" if not guests else "".join(f'<g transform="translate({x + s * 128} {ground}) scale({s} 1)"><path d="M-30 -62L-24 -140Q-20 -160 2 -160Q24 -158 26 -130L30 -62Z" fill="{c}"/><path d="M-20 -128L-64 -98L-58 -88L-14 -104Z" fill="{mix(c, CREAM, .12)}"/><path d="M-28 -62H40V-50H-16L-20 0H-34Z" fill="{c}"/><circle cx="-2" cy="-178" r="19" fill="#D9A37C"/>{h}<path d="M34 -130V0M-2 -50V0M34 -56H-4" stroke="#4A2E1E" stroke-width="6" fill="none"/></g>'
                                                for s, c, h in ((1, INK, f'<ellipse cx="-2" cy="-188" rx="32" ry="5" fill="{INK}"/><path d="M-20 -188Q-20 -214 -2 -210Q16 -214 16 -188Z" fill="{INK}"/><path d="M-20 -194H16V-188H-20Z" fill="{BRASS}"/>'), (-1, "#8E2C48", '<path d="M-18 -176Q-24 -202 0 -202Q24 -200 20 -160Q14 -156 8 -160L8 -182Q-6 -190 -18 -176Z" fill="#2A1A1C"/>')))
    return (people + f'<path d="M{x} {ground - 60}V{ground}M{x - 28} {ground}H{x + 28}" stroke="{INK}" stroke-width="8"/>{cloth}<path d="M{x - 40} {ground - 92}v-30l4 -6v-12h8v12l4 6v30Z" fill="#2F5A3C"/><path d="M{x + 20} {ground - 92}h14M{x + 27} {ground - 92}v-14q-10 -4 -8 -18h16q2 14 -8 18" fill="#9C2A40" stroke="{CREAM}" stroke-width="2"/>'
            + rect(x - 6, ground - 114, 8, 22, CREAM) + f'<path d="M{x - 2} {ground - 128}q8 8 0 14q-8 -6 0 -14Z" fill="#FFE7A8"/>' + glow(x - 2, ground - 120, 120, 90, .7))


def feast_street():
    """Supper in the street, under lamps and washing."""
    rnd = random.Random(15)
    ground = 850
    tower = (rect(1270, 330, 96, 520, "#7A4A58") + rect(1330, 330, 36, 520, "#5B3650") + f'<path d="M1258 330H1378L1318 220Z" fill="#3F2C4A"/><path d="M1296 420V380A22 22 0 0 1 1340 380V420Z" fill="{INK}"/><path d="M1318 388a14 14 0 0 1 14 18l4 8h-36l4 -8a14 14 0 0 1 14 -18Z" fill="{BRASS}"/>' + rect(1260, 436, 116, 12, "#9C6A70")
             + f'<path d="M960 600Q960 470 1080 460Q1200 470 1200 600Z" fill="#6A4460"/><path d="M1100 461Q1200 474 1200 600H1140Q1150 500 1100 461Z" fill="#4E3350"/>' + rect(944, 600, 272, 250, "#7A4A58") + rect(1072, 410, 16, 54, "#6A4460") + f'<path d="M1080 380V420M1068 394H1092" stroke="{BRASS}" stroke-width="5"/>' + "".join(f'<path d="M{x} 700V650A16 16 0 0 1 {x + 32} 650V700Z" fill="{WINDOW}" opacity=".85"/>' for x in (980, 1064, 1148)))
    fiddler = f'<g transform="translate(1420 906)"><ellipse cy="2" rx="40" ry="7" fill="{INK}" opacity=".5"/><path d="M-24 0V-90L-28 -136Q-26 -160 0 -160Q26 -160 28 -136L24 -90V0H4V-70H-4V0Z" fill="#34496E"/><path d="M-24 -140L-52 -118L-20 -104L-16 -114L-34 -120L-18 -132Z" fill="#4A628C"/><path d="M26 -140L58 -136L14 -118L10 -128Z" fill="#4A628C"/><circle cx="-2" cy="-180" r="19" fill="#D9A37C"/><path d="M-24 -190H20L14 -206Q-4 -214 -20 -202Z" fill="#6E6250"/><path d="M-12 -172q10 -6 18 0" stroke="{INK}" stroke-width="5" fill="none"/><path d="M-4 -156Q-16 -150 -22 -140Q-36 -146 -40 -132Q-38 -118 -26 -124Q-16 -120 -12 -134Q-4 -140 -2 -150Z" fill="#8E4636"/><path d="M-60 -160L8 -118" stroke="{CREAM}" stroke-width="3"/></g>'
    return (sky("#1A1C38", "#3E2F55", "#854C60", "#D47C5C", "#F2B071"), stars(rnd, 70, 300), moon(1120, 300, 78),
            skyline(rnd, 840, 240, 420, 130, "#6B4560", .2, lambda x: .6 + abs(x - 1200) / 1500), haze(540, 310, "#D98A62", .55), tower, haze(700, 160, "#A85F58", .5),
            house(rnd, 20, ground, 220, 5, 2, WALLS["plum"]), house(rnd, 250, ground, 330, 4, 3, WALLS["mustard"], stories=("couple", "-", "plant", "-", "lady"), shop=("TRATTORIA", "#4F7A4A"), flowers=.4), house(rnd, 596, ground, 300, 3, 3, WALLS["brick"], stories=("-", "cat", "lamp", "boss"), shop=("BARBER", "#34496E"), flowers=.2),
            house(rnd, 1500, ground, 310, 3, 3, WALLS["sage"], stories=("lady", "-", "cards"), shop=("BAKERY", "#B5603A"), flowers=.4), house(rnd, 1826, ground, 320, 5, 3, WALLS["brick"], stories=("-", "lamp", "-", "couple", None, "boss"), shop=("CAFFE", ROSE), flowers=.3), house(rnd, 2160, ground, 240, 4, 2, WALLS["navy"]),
            washing(890, 1506, 392), festoon(896, 470, 1502, 440, 90, 13), festoon(580, 240, 1826, 200, 60, 20), festoon(896, 620, 1502, 600, 50, 11),
            street(ground, "#2E2638"), glow(1200, ground + 60, 700, 70, .8), table(1000, 912), table(1230, 940, False), fiddler, table(620, 936), gleam(1000, 910, 160, 130, .4),
            man(1806, 906, 216, thing="smoke"), woman(1886, 904, 198, "#2F6F78"), frame_darkness())


def study():
    """The Don's study at night, calm in the middle: a form will stand there."""
    rnd = random.Random(31)
    floor, wood = 860, "#3A2632"
    bay = lambda x, w: f"M{x} 760V{180 + w / 2:g}A{w / 2:g} {w / 2:g} 0 0 1 {x + w} {180 + w / 2:g}V760Z"
    panes = bay(560, 380) + bay(1010, 380) + bay(1460, 380)
    view = (f'<clipPath id="panes"><path d="{panes}"/></clipPath><g clip-path="url(#panes)">' + rect(500, 100, 1400, 680, "url(#sky)") + moon(1296, 330, 58)
            + skyline(rnd, 780, 170, 380, 90, "#5A4264", .2) + haze(600, 180, "#A8645F", .5) + skyline(rnd, 780, 80, 250, 120, "#2F2C4C", .3) + "</g>")
    bars = "".join(f'<path d="{bay(x, 380)}M{x + 190} 180V760M{x} 470H{x + 380}M{x} 620H{x + 380}" fill="none" stroke="#5E4048" stroke-width="14"/><path d="{bay(x - 12, 404).replace("760", "766")}" fill="none" stroke="#7A5A50" stroke-width="9"/>' for x in (560, 1010, 1460))
    drapes = "".join(f'<g transform="translate({x} 0) scale({s} 1)"><path d="M0 110H130Q120 420 60 540Q50 700 70 {floor}H0Z" fill="#7A2438"/><path d="M34 110Q40 420 20 540L24 {floor}H0V110ZM92 110Q90 400 46 530L50 560Q100 420 112 110Z" fill="#551728"/><path d="M0 530Q40 556 66 534L64 554Q40 576 0 550Z" fill="{BRASS}"/></g>' for x, s in ((510, 1), (1890, -1)))
    shelves = "".join(rect(x, 210, 330, 650, "#2A1B27") + "".join(rect(x + 14, y, 302, 108, "#1C1420") + "".join(rect(x + 20 + i * 21, y + 108 - h, 17, h, rnd.choice(("#7E2436", "#2F5F5A", "#34496E", "#8C6A34", "#5E3C5A", "#6E6458"))) for i, h in enumerate(rnd.randrange(64, 98) for _ in range(14)) if rnd.random() < .86) for y in range(226, 720, 122)) for x in (130, 1940))
    lamp_light = glow(290, 380, 430, 430, .6) + glow(1964, 660, 400, 330, .6)
    chair = (f'<g transform="translate(430 {floor + 60})"><ellipse cy="4" rx="190" ry="16" fill="{INK}" opacity=".5"/><path d="M-130 -60V-300Q-130 -370 -60 -372H60Q130 -370 130 -300V-60Z" fill="#6E2A34"/><path d="M40 -371Q130 -370 130 -300V-60H60Z" fill="#4E1C28"/><path d="M-172 0V-170Q-170 -206 -136 -206Q-104 -206 -104 -170V-110H104V-170Q104 -206 136 -206Q170 -206 172 -170V0Z" fill="#8A3A42"/><path d="M104 -110V-170Q104 -206 136 -206Q170 -206 172 -170V0H104Z" fill="#64242F"/>'
             + "".join(f'<circle cx="{x}" cy="{y}" r="5" fill="{BRASS}"/>' for x, y in ((-60, -320), (0, -320), (60, -320), (-90, -270), (-30, -270), (30, -270), (90, -270), (-60, -220), (0, -220), (60, -220))) + '<use href="#cat" transform="translate(-66 -234) scale(2.2)"/></g>')
    standing = f'<path d="M290 {floor + 40}V330" stroke="{BRASS_DARK}" stroke-width="10"/><path d="M230 {floor + 44}H350L330 {floor + 30}H250Z" fill="{BRASS_DARK}"/><path d="M220 350L256 250H324L360 350Z" fill="#FFDFA0"/>'
    desk = (f'<g transform="translate(1620 {floor + 60}) scale(.86)"><ellipse cx="310" cy="4" rx="370" ry="16" fill="{INK}" opacity=".5"/><path d="M-20 -250H640V-222H-20Z" fill="#9C5E3C"/><path d="M0 -222H620V0H0Z" fill="#6A3A2C"/><path d="M380 -222H620V0H380Z" fill="#4E2A24"/><path d="M24 -200H190V-120H24ZM24 -104H190V-20H24ZM430 -200H596V-120H430ZM430 -104H596V-20H430Z" fill="#55302A" stroke="{BRASS_DARK}" stroke-width="3"/><g fill="{BRASS}"><circle cx="107" cy="-160" r="7"/><circle cx="107" cy="-62" r="7"/><circle cx="513" cy="-160" r="7"/><circle cx="513" cy="-62" r="7"/></g>'
            f'<path d="M360 -250H450M405 -252V-350" stroke="{BRASS}" stroke-width="10"/><path d="M320 -346Q330 -400 405 -402Q480 -400 490 -346Z" fill="#3F7A5A"/><path d="M330 -346H480L470 -338H340Z" fill="#FFF0C0"/><path d="M340 -338H470L560 -250H250Z" fill="url(#beam)"/>'
            f'{rose(82, -380, 92, stem=True)}' f'<path d="M62 -250Q44 -290 70 -316H92Q118 -290 100 -250Z" fill="#6F9FB0"/>'
            f'<path d="M520 -252L600 -262L612 -250H520Z" fill="{CREAM}"/><path d="M500 -262Q520 -258 540 -262Q580 -258 620 -262Q606 -282 596 -280Q596 -318 572 -316Q560 -310 548 -316Q526 -318 526 -280Q512 -282 500 -262Z" fill="#23283A"/><path d="M526 -292Q560 -284 596 -292V-280Q560 -272 526 -280Z" fill="{ROSE}"/></g>')
    carpet = f'<path d="M520 {floor + 70}H1880L2040 1080H360Z" fill="#6E2438"/><path d="M560 {floor + 84}H1840L1976 1066H424Z" fill="none" stroke="{BRASS}" stroke-width="5" opacity=".6"/>'
    panelling = "".join(f'<path d="M{x} 776H{x + 150}V{floor - 16}H{x}Z" fill="none" stroke="#5A3C42" stroke-width="5"/>' for x in range(516, 1850, 174))
    return (sky("#1A1F3A", "#3A3058", "#7A4A62", "#C8785C"), rect(0, 0, WIDTH, floor, wood), view, bars, rect(0, 84, WIDTH, 26, "#5A3C42"), rect(500, 92, 1400, 16, BRASS_DARK), shelves, panelling, drapes, rect(0, floor, WIDTH, 300, "#2A1C26"), rect(0, floor - 6, WIDTH, 14, "#5A3C42"), carpet, standing, chair, desk, lamp_light, frame_darkness())


def telephone():
    """Stands on the desk of the study, and may tremble there."""
    return (f'<g transform="translate(-112 285) scale(.86)"><path d="M150 -250Q150 -292 176 -296H244Q270 -292 270 -250Z" fill="{INK}"/><path d="M132 -300Q130 -330 160 -330H260Q290 -330 288 -300L262 -302Q260 -314 244 -314H176Q160 -314 158 -302Z" fill="{INK}"/>'
            f'<circle cx="210" cy="-272" r="17" fill="{CREAM}"/><circle cx="210" cy="-272" r="7" fill="{INK}"/></g>')


def fedora(x, y, k):
    """The hat of the title, a rose in its band."""
    return (f'<g transform="translate({x} {y:g}) scale({k:g})"><path d="M-42 -8Q-46 -62 -24 -68Q-10 -70 0 -60Q10 -70 24 -68Q46 -62 42 -8Z" fill="{CREAM}"/><path d="M0 -62Q14 -70 24 -68Q46 -62 42 -8H14Q26 -40 0 -62Z" fill="#CDB98C"/><path d="M-43 -26Q0 -14 43 -26L44 -8Q0 4 -44 -8Z" fill="{BRASS}"/>'
            f'<path d="M-76 -12Q-44 -16 -43 -10Q0 2 43 -10Q44 -16 76 -12Q58 14 0 15Q-58 14 -76 -12Z" fill="#FBF1DC"/>{rose(27, -18, 30)}</g>')


def logo(x, y, size):
    """DUNMARROW, cut from thick card under a hat."""
    k, wing = size / 200, size * 3.05
    letters = lambda more, dy=0: f'<text x="{x}" y="{y + dy:g}" text-anchor="middle" font-family="League Spartan" font-weight="800" font-size="{size}" letter-spacing="{size * .03:g}" {more}>DUNMARROW</text>'
    lines = "".join(f"M{x + s * 105 * k:g} {y - size * up:g}H{x + s * wing * reach:g}" for s in (-1, 1) for up, reach in ((.93, 1), (.985, .86), (1.04, .68))) + f"M{x - wing:g} {y + size * .24:g}H{x + wing:g}"
    return (f'<linearGradient id="card" gradientUnits="userSpaceOnUse" x1="0" y1="{y - size * .7:g}" x2="0" y2="{y}"><stop offset=".5" stop-color="#FBF1DC"/><stop offset=".5" stop-color="#EAD7AC"/></linearGradient><path d="{lines}" stroke="{BRASS}" stroke-width="{5 * k:g}"/>'
            + letters(f'fill="{INK}" stroke="{INK}" stroke-width="{size * .12:g}" stroke-linejoin="round"', size * .035) + letters(f'fill="{BRASS}"', size * .045) + letters(f'fill="{BRASS}"', size * .025) + letters('fill="url(#card)"')
            + f'<path d="M{x} {y + size * .18:g}l{12 * k:g} {12 * k:g}l{-12 * k:g} {12 * k:g}l{-12 * k:g} {-12 * k:g}Z" fill="{ROSE}" stroke="{BRASS}" stroke-width="{3 * k:g}"/>' + fedora(x, y - size * .9, k * 1.5))


def splash():
    """The town from the hill, and the name of the game."""
    rnd = random.Random(2)
    bowl = lambda x: .5 + abs(x - 1200) / 1200 * .8
    roofs = rect(0, 960, WIDTH, 120, INK) + f'<path d="M0 960V900H180V930H420V880H470V840H560V880H640V960ZM1760 960V900H1850V860H1930V900H2080V930H2240V880H2400V960Z" fill="{INK}"/><path d="M250 930V850M290 930V850M240 850H300V800L270 780L240 800ZM2120 930V850M2160 930V850M2110 850H2170V800L2140 780L2110 800Z" fill="{INK}" stroke="{INK}" stroke-width="7"/>'
    return (sky("#12172B", "#241F42", "#56385A", "#A85C58", "#EBA869"), stars(rnd, 150, 480), moon(1200, 640, 180),
            skyline(rnd, 900, 250, 430, 80, "#8A5264", .12, bowl), haze(600, 300, "#E0925F", .55), skyline(rnd, 940, 200, 420, 110, "#563A5A", .2, bowl), haze(680, 260, "#A8605A", .5),
            skyline(rnd, 980, 150, 360, 150, "#2B2745", .28, bowl), haze(760, 220, "#4A3350", .6), roofs, man(520, 842, 190, side=1, thing="smoke"), man(1890, 862, 176, thing="cane"),
            rect(0, 0, WIDTH, HEIGHT, "url(#corners)"), logo(1200, 470, 200))


paint("loading_default", *harbour_street())
paint("loading_mansion", *mansion())
paint("loading_city_brooklyn", *bridge_city())
paint("loading_city_vegas", *desert_city())
paint("loading_debt_collection", *back_alley())
paint("loading_little_italy", *feast_street())
paint("login", *study())
save("telephone", 138, 72, telephone())
paint("splash", *splash())
save("logo", 1400, 400, logo(700, 320, 200))
save("game_icon", 256, 256, f'''
<path d="{cut_corners(0, 0, 256, 256, 44)}" fill="{BRASS}"/>
<path d="{cut_corners(8, 8, 240, 240, 41)}" fill="{INK}"/>
<path d="{cut_corners(18, 18, 220, 220, 36)}" fill="#7A2438"/>
<circle cx="128" cy="140" r="82" fill="#A83A4C"/>
{fedora(128, 162, 1.22)}''')
