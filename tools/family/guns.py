"""What each gun is built from, seen from its right side: its icon and its model are made of the same parts.

A part is (kind, x, y, length, height, colour, depth, turn): its lower left corner in centimetres, its thickness, and the
degrees that it is turned around its middle. The hand is at 0 0, the muzzle points to +x. "tube" is round along the
barrel, "bell" opens to the muzzle, "disc" is round as seen from the side.
"""

STEEL, DARK, SILVER = "#6E7A92", "#3A4358", "#B9C4D4"
WOOD, WALNUT, IVORY = "#A5693A", "#7A4428", "#F3E6C8"
BRASS, GOLD, RED, PINK, TEAL, PLUM, GREEN = "#C9A052", "#F0C04A", "#B5383E", "#E59AA0", "#2F9F8B", "#7A4E94", "#4F7F57"


def plate(x, y, length, height, colour, depth=5, turn=0):
    return "box", x, y, length, height, colour, depth, turn


def tube(x, y, length, height, colour, depth=None, turn=0):
    return "tube", x, y, length, height, colour, depth or height, turn


def bell(x, y, length, height, colour):
    return "bell", x, y, length, height, colour, height, 0


def disc(x, y, size, colour, depth=5):
    return "disc", x, y, size, size, colour, depth, 0


def grip(colour, height=13, x=-4):
    return plate(x, -height + 2, 6, height, colour, 5, -14)


def trigger(x=3):
    return plate(x, -4, 6, 1.4, DARK, 2), plate(x + 5, -4, 1.4, 5, DARK, 2)


GUNS = {
    "OldFaithful": [grip(WOOD), *trigger(), plate(-5, 0, 15, 7, STEEL, 5), tube(9, 2.5, 15, 4.5, STEEL),
                    disc(2, -.5, 8, SILVER, 7), plate(21, 7, 2, 2, DARK, 2), plate(-7, 5, 4, 3, DARK, 2, 30)],
    "TheTypewriter": [plate(-31, -8, 24, 8, WALNUT, 5, 12), grip(WALNUT), *trigger(), tube(24, 2, 20, 4, DARK),
                      plate(-9, 0, 34, 7, STEEL, 6), disc(7, -16, 18, DARK, 7),
                      *[disc(x, y, 3, IVORY, 8)
                        for x, y in ((9.5, -6), (14.5, -6), (19.5, -6), (12, -10.5), (17, -10.5))],
                      plate(27, -9, 5, 11, WALNUT, 5, -8), plate(-4, 7, 22, 2, IVORY, 5)],
    "DoorOpener": [plate(-24, -9, 24, 9, WOOD, 5, 18), *trigger(4), plate(-3, -1, 14, 9, BRASS, 6),
                   tube(11, 4, 27, 5, DARK, 9), tube(11, -1, 27, 5, STEEL, 9), plate(14, -5, 14, 5, WOOD, 7),
                   disc(0, 1, 5, IVORY, 7)],
    "SecondOpinion": [plate(-34, -9, 30, 9, WOOD, 5, 13), *trigger(1), plate(-7, -2, 42, 6, WOOD, 5),
                      tube(30, 2.5, 34, 3, DARK), plate(-5, 3, 26, 3.5, STEEL, 4), tube(-2, 9, 16, 4, RED),
                      tube(10, 14, 16, 4, TEAL), plate(2, 6, 2, 4, DARK, 2), plate(17, 6, 2, 9, DARK, 2),
                      plate(-8, 4, 6, 2, SILVER, 2, -30)],
    "Ladyfinger": [grip(PINK, 11, -3.5), *trigger(2), plate(-5, 0, 17, 5.5, SILVER, 4), tube(11, 2, 4, 3, DARK),
                   disc(-2.6, -5.5, 3.4, GOLD, 6), plate(-3, 5, 10, 1.2, PINK, 4)],
    "LongDistanceCall": [plate(-36, -10, 30, 10, DARK, 5, 12), grip(DARK), *trigger(), plate(-9, -1, 36, 7, DARK, 5),
                         tube(26, 1.5, 44, 3, STEEL), plate(40, -11, 2, 12, STEEL, 2, 18), tube(-6, 12, 36, 5, RED),
                         disc(-11, 8, 11, RED, 8), disc(24, 8, 11, RED, 8), disc(3, -3, 11, IVORY, 7),
                         disc(6.4, .4, 4.2, DARK, 8)],
    "SewingMachine": [plate(-30, -6, 22, 9, DARK, 6), grip(DARK), *trigger(), plate(-10, -1, 42, 10, DARK, 7),
                      disc(-36, -8, 15, GOLD, 4), disc(-32.5, -4.5, 8, DARK, 5), plate(-6, 3, 34, 1.6, GOLD, 8),
                      plate(8, -15, 6, 15, STEEL, 4, 12), tube(32, 3, 22, 2, SILVER), plate(26, -5, 5, 14, DARK, 6),
                      disc(14, 9, 6, RED, 5)],
    "Castanets": [grip(RED), *trigger(), plate(-10, 0, 28, 8, WALNUT, 6), tube(18, 2.5, 9, 4, DARK),
                  disc(5, -15, 14, RED, 4), disc(13, -13, 14, "#D8605A", 4), disc(10, -8.5, 4, GOLD, 6),
                  plate(-16, 3, 6, 2, DARK, 3), plate(-18, -8, 2.5, 13, DARK, 3), plate(-12, -9, 2, 9, GOLD, 3, 14)],
    "Applause": [plate(-32, -9, 28, 9, PLUM, 5, 12), grip(PLUM), *trigger(), plate(-8, -1, 26, 9, GOLD, 6),
                 tube(17, 3.5, 36, 5, DARK), tube(17, -1.5, 30, 4, STEEL), plate(24, -5, 15, 9, IVORY, 8),
                 *[plate(25 + 3.8 * i, -8, 2.8, 5, IVORY, 8) for i in range(4)], disc(1, 1, 6, RED, 7)],
    "TheAuditor": [plate(-34, -10, 30, 10, GREEN, 5, 14), *trigger(2), plate(-7, -2, 34, 8, GREEN, 5),
                   tube(26, 1, 36, 4, STEEL), plate(26, 5, 34, 2.4, IVORY, 3),
                   *[plate(29 + 5 * i, 5, .9, 2.4, DARK, 4) for i in range(6)], disc(-4, 8, 10, GOLD, 3),
                   disc(-2.2, 9.8, 6.4, IVORY, 4), disc(10, 8, 10, GOLD, 3), disc(11.8, 9.8, 6.4, IVORY, 4),
                   plate(5, 12, 6, 1.6, GOLD, 3)],
    "LastWord": [grip(IVORY, 15, -4.5), *trigger(4), plate(-6, 0, 17, 9, GOLD, 6), tube(10, 3, 30, 6, GOLD),
                 plate(10, 1, 26, 2.4, BRASS, 4), disc(1, -1, 10, BRASS, 8), disc(4, 2, 4, IVORY, 9),
                 plate(35, 9, 3, 3, RED, 2), plate(-9, 6, 6, 3, BRASS, 2, 35), disc(-4.4, -8, 4, RED, 6)],
    "BrassBand": [tube(-34, -2, 30, 4, GOLD), disc(-38, -10, 14, GOLD, 4), disc(-34.5, -6.5, 7, WALNUT, 5),
                  grip(WALNUT), *trigger(), plate(-9, -1, 36, 8, BRASS, 6), tube(26, 1, 18, 5, GOLD),
                  bell(44, -5, 14, 17, GOLD), *[tube(x, 7, 4, 9, IVORY, 4) for x in (1, 8, 15)],
                  *[disc(x - .5, 14, 5, RED, 5) for x in (1, 8, 15)], disc(8, -15, 14, GOLD, 7),
                  disc(12, -11, 6, WALNUT, 8)],
    "QuietNeighbour": [plate(-36, -10, 32, 10, PLUM, 5, 12), grip(PLUM), *trigger(), plate(-9, -1, 38, 7, DARK, 5),
                       tube(28, 1.5, 26, 3, STEEL), tube(-4, 9, 26, 5, DARK), plate(2, 6, 2, 4, DARK, 2),
                       plate(14, 6, 2, 4, DARK, 2), plate(44, -7, 26, 19, IVORY, 14, 4),
                       plate(46, -5, 22, 3, PINK, 15, 4), plate(46, 7, 22, 3, PINK, 15, 4), disc(55, .5, 4, PINK, 15)],
}
