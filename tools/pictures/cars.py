#!/usr/bin/env python3
"""Cuts the cars of the player's garage out of paper: pictures/S_Icn_Car_*.svg.

They look to the right and stand on y 0.
"""
from paper import *

STEEL, TYRE, GLASS = "#B8C0CC", "#15161E", "#9FC4D8"


def wheel(x, r=25, rim=STEEL):
    return (f'<g transform="translate({x} {-r})"><circle r="{r}" fill="{TYRE}"/>'
            f'<circle r="{r * .58:g}" fill="{rim}"/>'
            f'<circle r="{r * .2:g}" fill="{mix(rim, INK, .5)}"/></g>')


def car(name, colour, roof, front, back, cabin, tall=54, wheels=(-62, 66), trim=STEEL, open_top=False, extra=""):
    """From back to front along x; the cabin is from x to x, with its windows."""
    shade, (left, right) = mix(colour, "#2A1830", .3), cabin
    top = -68 - tall
    body = (f'<path d="M{back} -24V-58Q{back + 4} -72 {back + 20} -72H{front - 34}Q{front - 4} -70 {front} -48V-24Z"'
            f' fill="{colour}"/>'
            f'<path d="M{back} -40H{front}V-24H{back}Z" fill="{shade}"/>')
    house = f'<path d="M{left} -68L{left + 8} {top}H{right - 20}L{right} -68Z" fill="{roof}"/>'
    panes = "".join(
        f'<path d="M{a} -72L{a + 3} {top + 12}H{b - (12 if b == right - 8 else 3)}L{b} -72Z" fill="{GLASS}"/>'
        for a, b in ((left + 12, (left + right) // 2 - 3), ((left + right) // 2 + 3, right - 8))
    )
    if open_top:
        house = (f'<path d="M{right - 16} -70L{right - 30} -108H{right - 24}L{right - 6} -70Z" fill="{STEEL}"/>'
                 f'<path d="M{left} -70Q{left + 4} -92 {left + 30} -86L{left + 40} -70Z" fill="{roof}"/>')
        panes = ""
    fenders = "".join(f'<path d="M{x - 36} -24Q{x - 34} -62 {x} -62Q{x + 34} -62 {x + 38} -24Z"'
                      f' fill="{mix(colour, CREAM, .14)}"/>'
                      for x in wheels)
    lamp = (f'<circle cx="{front - 4}" cy="-54" r="9" fill="{WINDOW}"/>'
            f'<path d="M{front - 2} -32H{front + 8}V-24H{front - 2}Z" fill="{trim}"/>'
            f'<path d="M{back - 7} -32H{back + 3}V-24H{back - 7}Z" fill="{trim}"/>')
    line = f'<path d="M{back + 6} -66H{front - 26}" stroke="{trim}" stroke-width="4"/>'
    save(f"S_Icn_Car_{name}", 256, 256, f'''
<defs>{CUTOUT}</defs>
<g filter="url(#cutout)" transform="translate(126 190) scale(.96)">
{house}{panes}{body}{line}{fenders}{extra}{lamp}{"".join(wheel(x, rim=trim) for x in wheels)}
</g>''')


car("Runabout", "#9A6A48", "#5A4030", 104, -92, (-58, 40), 46,
    extra='<path d="M-30 -62L-4 -58L-10 -40L-34 -44Z" fill="#7A4A30"/>')
car("Van", "#4F8F7E", "#4F8F7E", 106, -112, (-112, 44), 62,
    extra=f'<path d="M-100 -118H-30V-70H-100Z" fill="{CREAM}"/>'
    f'<circle cx="-65" cy="-94" r="15" fill="{ROSE}"/>'
    f'<path d="M-65 -108Q-58 -116 -52 -112" stroke="{LEAF}" stroke-width="5" fill="none"/>')
car("Saloon", "#5B7FB0", "#36507A", 112, -104, (-78, 46), 50)
car("Roadster", "#C8435A", "#7A2436", 118, -108, (-66, 28), 40, open_top=True)
car("Coupe", "#2F8F7B", "#1E5A50", 116, -110, (-64, 36), 46, trim=BRASS)
car("Limousine", "#2A2C40", "#171826", 120, -120, (-104, 46), 52, wheels=(-76, 78), trim="#F0BE45")
