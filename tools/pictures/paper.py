"""The palette and the few shapes that all drawn pictures share, and how a picture is saved."""
import math
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
from content import read_file, write_file

INK, NIGHT, DUSK = "#131826", "#1C2438", "#2A3450"
CREAM, BRASS, BRASS_DARK = "#F3E6C8", "#C9A052", "#7A5A26"
WINDOW, ACCENT, ROSE, LEAF = "#FFD27A", "#E2703A", "#C8435A", "#4F8F57"
RARITY = {"common": "#8FA3B0", "rare": "#4C8FD0", "epic": "#9A5BD0", "legendary": "#E0A030"}

# The shadow of whatever is cut out of paper.
CUTOUT = ('<filter id="cutout" x="-20%" y="-20%" width="140%" height="140%"><feOffset in="SourceAlpha" dx="4" dy="5"/>'
          '<feComponentTransfer><feFuncA type="linear" slope=".35"/></feComponentTransfer>'
          '<feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter>')

borders = {}  # of the pictures that can be stretched


def mix(a, b, t):
    """The colour at t between a (0) and b (1)."""
    channels = lambda c: [int(c[i:i + 2], 16) for i in (1, 3, 5)]
    return "#" + "".join(f"{round(x + (y - x) * t):02X}" for x, y in zip(channels(a), channels(b)))


def cut_corners(x, y, w, h, cut):
    """The outline of a panel with cut corners."""
    r, b = x + w, y + h
    return (f"M{x + cut:g} {y:g}L{r - cut:g} {y:g}L{r:g} {y + cut:g}L{r:g} {b - cut:g}"
            f"L{r - cut:g} {b:g}L{x + cut:g} {b:g}L{x:g} {b - cut:g}L{x:g} {y + cut:g}Z")


def star(x, y, r, inner=.45, points=5):
    corners = [(r if i % 2 == 0 else r * inner, i * math.pi / points) for i in range(points * 2)]
    return "M" + "L".join(f"{x + k * math.sin(a):.1f} {y - k * math.cos(a):.1f}" for k, a in corners) + "Z"


def drawing(name):
    """What stands inside a picture that was drawn before."""
    return read_file(f"pictures/{name}.svg").split("\n", 1)[1].replace("</svg>", "").strip()


def glyph(name, x, y, size, colour=CREAM):
    """The sign of an icon, somewhere inside another picture."""
    return (f'<g transform="translate({x - size / 2:g} {y - size / 2:g}) scale({size / 64:g})"'
            f' fill="{colour}">\n{drawing("icon_" + name).replace(CREAM, colour)}\n</g>')


def save(name, width, height, body, slice=None):
    """Writes the drawing; slice is the nine-slice border: left, top, right, bottom."""
    size = f'width="{width}" height="{height}" viewBox="0 0 {width} {height}"'
    write_file(f"pictures/{name}.svg", f'<svg xmlns="http://www.w3.org/2000/svg" {size}>\n{body.strip()}\n</svg>\n')
    if slice:
        borders[name] = f'    "{name}": {{"slice": {slice}}}'
        write_file("pictures/pictures.json", "{\n" + ",\n".join(sorted(borders.values())) + "\n}\n")
