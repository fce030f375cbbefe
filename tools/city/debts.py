#!/usr/bin/env python3
"""Makes the ladder of debts, its tables and its films: python3 tools/city/debts.py

A stage belongs to one debtor: nine times his people stand in the way, the tenth time he does. After a change run the
benchmark win_table: it tells whether even debts are even.
"""
from page import PLACES
from content import rows_of, table, write_file
from fights import GUN, GUNS, PERKS, PERSON, columns, health, power
from people import DEBTORS

DEBTS = 10  # in a stage
# On top of what the cities' rivals have at the same power, by stage: all four fight at once.
HEALTH = [1, 1.04, 1.04, 1.1, 1.2, 1.12, 1.26, 1.17]

# A stage, its room and the furniture there, and the power of its first debt. It grows evenly up to the next stage.
STAGES = [
    ("Alleyway", "alley", "bins", 535),
    ("Restaurant", "trattoria", "tables", 1000),
    ("Warehouse", "warehouse", "crates", 1560),
    ("AlleywayV2", "alley", "bins", 2300),
    ("Casino", "diner", "lounge", 3100),
    ("Backstreets", "courtyard", "workshop", 4200),
    ("VegasStrip", "diner", "lounge", 5400),
    ("BackstreetsV2", "cellar", "barrels", 6600),
]
ENDLESS = 7900             # the first debt after all stages: from there on only the guns grow
ENDLESS_GUNS = 20          # their level there
ENDLESS_HEALTH = .56       # people of such levels live too long for their power, less so once their guns have grown
ENDLESS_PATTERN = [10, 5]  # every tenth is a Thug, every fifth else a Hard_Thug

EXCEPTIONS = {  # whose perks and classes go well together, or don't: these were tried out
    "Debt_Alleyway_10": .95, "Debt_Restaurant_01": .95, "Debt_Restaurant_10": 1.08, "Debt_Warehouse_05": 1.07, "Debt_Warehouse_10": .92,
    "Debt_AlleywayV2_05": 1.03, "Debt_AlleywayV2_10": 1.03, "Debt_Casino_01": 1.06, "Debt_Casino_05": .92, "Debt_Backstreets_05": 1.09,
    "Debt_Backstreets_10": .97, "Debt_VegasStrip_01": .95, "Debt_VegasStrip_05": 1.06}

REGULAR, THUG, HARD_THUG = "Regular", "Thug", "Hard_Thug"
PERKS_OF = {REGULAR: 1, THUG: 2, HARD_THUG: 2}  # how many of the four have one


def team(debtor, kind, someone):
    """Who waits: the debtor's people, or he himself among them. Each with a gun and a level, which is still to come."""
    people = [PERSON.format(1 + (someone + i) % 24) for i in range(PLACES)]
    if kind == HARD_THUG:
        people[1] = debtor.id
    return [[person, GUN.format(GUNS[(someone + i) % len(GUNS)]), 1] for i, person in enumerate(people)]


def fight(name, debtor, stage, kind, someone, wanted, place=0, guns=None):
    """One after the other gains a level until they are as strong as they should be. "place" is what the place on the
    ladder adds to the level of each gun."""
    rivals = team(debtor, kind, someone)

    def strength():
        return sum(power(person, gun, level, guns or level) for person, gun, level in rivals)

    step = 0
    while strength() < wanted:
        rivals[step % PLACES][2] += 1
        step += 1
    _, room, layout, _ = stage
    much = HEALTH[STAGES.index(stage)] * (ENDLESS_HEALTH if guns else EXCEPTIONS.get(name, 1))
    row = [name, round(much * health(rivals, strength(), PLACES), 3), 1, f"[{PLACES}]", f"rooms/{room}", f"rooms/layouts/{layout}"]
    names = {weapon["id"]: weapon["name"] for weapon in rows_of("Weapon_List")}
    for i, (person, gun, level) in enumerate(rivals):
        has_perk = i in (1, 2)[:PERKS_OF[kind]]
        perk = (PERKS[(someone + i) % len(PERKS)], 1 + STAGES.index(stage)) if has_perk else (None, None)
        row += [person, level, names[gun], (guns or level) - place, *perk]
    return row + [kind]


def stage_table(number, stage):
    """The powers of its ten debts lie evenly between its own and that of the next stage."""
    first = stage[-1]
    last = STAGES[number + 1][-1] if number + 1 < len(STAGES) else ENDLESS
    kinds = {4: THUG, 9: HARD_THUG}
    return [fight(f"Debt_{stage[0]}_{place + 1:02}", DEBTORS[number], stage, kinds.get(place, REGULAR), 7 * number + 3 * place,
                  first + (last - first) * place / DEBTS, place) for place in range(DEBTS)]


def endless_table():
    return [fight(f"Debt_Endless_{stage[0]}_{kind}", DEBTORS[number], stage, kind, 5 * number + 3 * i, ENDLESS, guns=ENDLESS_GUNS)
            for i, kind in enumerate((REGULAR, THUG, HARD_THUG)) for number, stage in enumerate(STAGES)]


FIGHTS = {**columns(1), "shootouttype": "text"}
for number, stage in enumerate(STAGES):
    table(f"Shootout_{stage[0]}", FIGHTS, stage_table(number, stage))
table("Shootout_Repeating", FIGHTS, endless_table())


def name_of(debtor):
    return "".join(letter for letter in debtor.name if letter.isalpha())


def film(name, room, people, size=1.55):
    """Whoever stands there, at his place in the room. "size" is half of what the camera sees of the height."""
    parts = {"Room": f'"use": "rooms/{room}"', "Eye": f'"Camera": {{ "size": {size} }}'}
    for person, (x, z) in people:
        parts[name_of(person)] = f'"use": "{person.template}", "position": [{x:.2f}, 0, {z:.2f}], "rotation": [0, 160, 0]'
    children = ",\n        ".join(f'"{part}": {{ {what} }}' for part, what in parts.items())
    write_file(f"templates/debts/films/{name}.json",
               f'{{\n    // Made by tools/city/debts.py.\n    "use": "debts/film",\n    "children": {{\n        {children}\n    }}\n}}\n')
    return f"debts/films/{name}"


def in_two_rows(people):
    """The second row looks through the gaps of the first."""
    for i, person in enumerate(people):
        right, back = i % 4 - 1.4 - i // 4 * .45, i // 4 * .75
        yield person, (-.4 + .88 * right - .47 * back, 5.3 + .47 * right + .88 * back)


# The rate of roses stands in the first row, and holds for all: n + 1 a minute after n debts.
ROSES = {"roseminutes": 10, "rosecoefficient": 0, "rosemultiplier": 0, "roseincreaseperstage": 0, "levelincrease": 1}
def master_row(table_name, name, film_of_it, order):
    return table_name, film_of_it, f"Name_{name}", f"Debtor_{name}_Book", "[" + "|".join(map(str, order)) + "]"


HIS_PLACE = (-.4, 5.6)
rows = [master_row(f"Shootout_{name}", name_of(debtor), film(name, room, [(debtor, HIS_PLACE)]), range(1, DEBTS + 1))
        for (name, room, _, _), debtor in zip(STAGES, DEBTORS)]
rows.append(master_row("Shootout_Repeating", "Everybody", film("Everybody", "courtyard", in_two_rows(DEBTORS), 1.75), ENDLESS_PATTERN))
table("DebtCollector_Master",
      {"id": "table", "video": "template", "namelocid": "key of a text", "booklocid": "key of a text",
       "shootoutorder": "fixed integer", **dict.fromkeys(ROSES, "number")},
      [(*row, *(ROSES.values() if i == 0 else [None] * len(ROSES))) for i, row in enumerate(rows)])
