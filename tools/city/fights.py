#!/usr/bin/env python3
"""Makes the tables of the fights for the cities' blocks: python3 tools/city/fights.py

Rivals are as strong as the player is at the minute when his city's plan expects him to win. After a change run the
benchmark win_table: it tells whether even fights are even.
"""
import csv
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1] / "tables"))
from table import TABLES, done, table

PLACES, ROOMS = 4, 3  # for rivals in a room, and rooms in a fight
HEALTH = .83          # rivals have so much of what the player's people have at the same power: then even is even

# The family as the plan of the cities lets it grow: minutes of play at which somebody joins, and minutes for each level
JOINED = [2, 6, 10, 15, 20, 26, 33, 40, 48, 57, 67, 78, 90, 103, 117, 132, 148, 165, 183, 202, 222, 243, 265, 288]
MINUTES_A_LEVEL, FIRST_LEVEL = 2.5, 5
COMMON, RARE = 6, 7   # who joins first; everybody else is epic

GUNS = [1, 2, 3, 4]   # rivals carry common ones: numbers of weapons
PERSON, GUN, BOSS = "CapoData_{:03}", "Weapon_{:03}", "boss"
STAGES = [("warehouse", "crates"), ("alley", "bins"), ("trattoria", "tables"), ("cellar", "barrels"), ("courtyard", "workshop"), ("diner", "lounge")]

# By city: the minute at which it is entered, and for each block the minute there, who may be sent, who waits in each
# room, and whether one of each room has a perk. New things come one at a time.
FIGHTS = [
    (0, [(6, 1, [1], False), (14.5, 2, [2], False), (34, 3, [3, 3], False)]),
    (41, [(9, 3, [2, 3], False), (25, 3, [2, 3], True), (55, 4, [3, 3], True), (105, 4, [3, BOSS], True)]),
    (147, [(12, 4, [3, 4], True), (40, 4, [2, 3, 3], True), (80, 4, [4, 4], True), (130, 4, [4, 4, 4], True), (210, 4, [3, 4, BOSS], True)]),
]
PERKS = ["Perk_Common_Rage", "Perk_Common_Regenerate", "Perk_Rare_Taunt", "Perk_Rare_SpraynPray", "Perk_Epic_Adrenaline", "Perk_Rare_GoldenEye"]
BOSSES = {2: ("CapoData_Boss_002", 2), 3: ("CapoData_Boss_003", 0)}  # and how many stand beside him
# Health and damage where they don't follow from HEALTH: the first two fights are easy, the others were tried out.
EXCEPTIONS = {(1, 0): (.7, .4), (1, 1): (1, 1), (3, 1): (.88, 1), (3, 4): (.88, 1)}


def read(name):
    with open(TABLES / f"{name}.csv") as file:
        lines = list(csv.reader(file))
    return [dict(zip(lines[2], line)) for line in lines[3:]]


tables = {}


def figure(column, thing, level):
    if thing not in tables:
        tables[thing] = read(thing)
    return int(tables[thing][level - 1][column])


def power(person, gun, level, gun_level=None):
    return figure("attack", person, level) + figure("attack", gun, gun_level or level)


def family_power(minute, people):
    """Of the strongest that many, each with the plain gun, which gains a level with every second one of his."""
    joined = sum(at <= minute for at in JOINED)
    levels, rest = divmod(max(0, int((minute - FIRST_LEVEL) / MINUTES_A_LEVEL)), joined)
    powers = []
    for i in range(joined):
        level = 1 + levels + (i < rest)
        person = i + 1 if i < COMMON else i + 3 if i < COMMON + RARE else min(24, i + 4)
        powers.append(power(PERSON.format(person), GUN.format(1), level, (level + 1) // 2))
    return sum(sorted(powers)[-people:])


def health(rivals, strength, people):
    """A family's guns lag behind its people, so it has more health than rivals of the same power: the more, the stronger."""
    plain = PERSON.format(6), GUN.format(1)  # in the middle of all classes
    level = 1
    while people * power(*plain, level, (level + 1) // 2) < strength:
        level += 1
    ours = figure("hp", plain[0], level) / power(*plain, level, (level + 1) // 2)
    theirs = sum(figure("hp", person, level) for person, _, level in rivals) / sum(power(*rival) for rival in rivals)
    return round(HEALTH * ours / theirs, 3)


def boss(city):
    """He counts twice, as on the screen."""
    row = next(row for row in read("Capo_Boss_List") if row["id"] == BOSSES[city][0])
    gun = next(row_["id"] for row_ in read("Weapon_List") if row_["name"] == row["weapon"])
    return 2 * (int(row["attack"]) + int(next(r for r in read(gun) if r["level"] == row["weaponlevel"])["attack"]))


def fight(city, number, entered, minute, people, amounts, with_perks):
    """Everybody starts at level 1; then one after the other gains a level until they are as strong as they should be."""
    wanted = family_power(entered + minute, people)
    has_boss = BOSS in amounts
    rooms, someone = [], city * 5 + number * 3
    for amount in amounts:
        room = []
        for _ in range(BOSSES[city][1] if amount == BOSS else amount):
            someone += 1
            room.append([PERSON.format(1 + someone % (8 * city)), GUN.format(GUNS[someone * 3 % len(GUNS)]), 1])
        rooms.append(room)
    alone = boss(city) if has_boss else 0

    def strength():
        powers = [sum(power(*rival) for rival in room) for room in rooms]
        powers[-1] += alone
        return .75 * max(powers) + .25 * sum(powers)

    everybody = [rival for room in rooms for rival in room]
    step = 0
    while strength() < wanted:
        everybody[step % len(everybody)][2] += 1
        step += 1

    row = [f"Shootout_{city:02}_{number + 1:02}", *EXCEPTIONS.get((city, number), (health(everybody, strength(), people), 1)),
           "[" + "|".join(str(len(room) + (has_boss and room is rooms[-1])) for room in rooms) + "]"]
    for i in range(ROOMS):
        room, layout = STAGES[(2 * city + number + i) % len(STAGES)]
        row += (f"rooms/{room}", f"rooms/layouts/{layout}") if i < len(rooms) else (None, None)
    names = {weapon["id"]: weapon["name"] for weapon in read("Weapon_List")}
    for i in range(ROOMS):
        room = rooms[i] if i < len(rooms) else []
        perk = (PERKS[(city + number + i) % len(PERKS)], 1) if with_perks else (None, None)
        cells = [[person, level, names[gun], level, *(perk if place == 1 else (None, None))] for place, (person, gun, level) in enumerate(room)]
        if has_boss and i == len(rooms) - 1:
            cells.insert(1, [BOSSES[city][0]] + [None] * 5)
        for place in range(PLACES):
            row += cells[place] if place < len(cells) else [None] * 6
    return row


def columns():
    names = {"id": "text", "healthmult": "number", "attackmult": "number", "capoamount": "text"}
    for room in range(1, ROOMS + 1):
        names |= {f"room_prefab_{room}": "template", f"layout_prefab_{room}": "template"}
    for i in range(1, ROOMS * PLACES + 1):
        names |= {f"capo{i}_id": "text", f"capo{i}_level": "integer", f"weapon{i}_id": "text", f"weapon{i}_level": "integer",
                  f"perk{i}_id": "member of PerkId", f"perk{i}_level": "integer"}
    return names


for city, (entered, fights) in enumerate(FIGHTS, 1):
    table(f"Shootout_City{city:02}", columns(), [fight(city, i, entered, *plan) for i, plan in enumerate(fights)])
done("tools/city/fights.py")
