"""Makes the tables of the fights for the cities' blocks: rivals who are as strong as the page says. After a change run the
benchmark win_table: it tells whether even fights are even.
"""
from page import PLACES, ROOMS
from people import PEOPLE
from content import rows_of, table

HEALTH = .83          # rivals have so much of what the player's people have at the same power: then even is even
LATER_HEALTH = .96    # and so much of that from city 5 on: there some families have much better guns than others
GUNS = [1, 2, 3, 4]   # rivals carry common ones: numbers of weapons
PERSON, GUN = "CapoData_{:03}", "Weapon_{:03}"
STAGES = [("warehouse", "crates"), ("alley", "bins"), ("trattoria", "tables"), ("cellar", "barrels"),
          ("courtyard", "workshop"), ("diner", "lounge")]
PERKS = ["Perk_Common_Rage", "Perk_Common_Regenerate", "Perk_Rare_Taunt", "Perk_Rare_SpraynPray",
         "Perk_Epic_Adrenaline", "Perk_Rare_GoldenEye"]

tables = {}  # that were read


def figure(column, thing, level):
    if thing not in tables:
        tables[thing] = rows_of(thing)
    return int(tables[thing][level - 1][column])


def power(person, gun, level, gun_level=None):
    return figure("attack", person, level) + figure("attack", gun, gun_level or level)


def gun_level(level):
    """Of somebody of this level, as whole games tell it: guns lag behind at first and overtake their owners in the last cities."""
    return max((level + 1) // 2, level - 11, 5 * level // 2 - 62)


def health(rivals, strength, people):
    """Whoever has the better gun has less health than others of the same power."""
    plain = PERSON.format(6), GUN.format(1)  # in the middle of all classes
    level = 1
    while people * power(*plain, level, gun_level(level)) < strength:
        level += 1
    ours = figure("hp", plain[0], level) / power(*plain, level, gun_level(level))
    theirs = sum(figure("hp", person, level) for person, _, level in rivals) / sum(power(*rival) for rival in rivals)
    return round(HEALTH * ours / theirs, 3)


def strength_of(boss):
    """He counts twice, as on the screen."""
    row = next(row for row in rows_of("Capo_Boss_List") if row["id"] == boss.id)
    gun = next(gun["id"] for gun in rows_of("Weapon_List") if gun["name"] == row["weapon"])
    return 2 * (int(row["attack"]) + figure("attack", gun, int(row["weaponlevel"])))


def fight(page, number, plan):
    """Everybody starts at level 1; then one after the other gains a level until they are as strong as they should be."""
    city = page.number
    rooms, someone = [], city * 5 + number * 3
    for amount in plan.rooms:
        room = []
        for _ in range(amount):
            someone += 1
            room.append([PERSON.format(1 + someone % min(8 * city, len(PEOPLE))), GUN.format(GUNS[someone * 3 % len(GUNS)]), 1])
        rooms.append(room)
    alone = strength_of(page.boss) if plan.has_boss else 0

    def strength():
        powers = [sum(power(*rival) for rival in room) for room in rooms]
        powers[-1] += alone
        return .75 * max(powers) + .25 * sum(powers)

    everybody = [rival for room in rooms for rival in room]
    step = 0
    while strength() < plan.power:
        everybody[step % len(everybody)][2] += 1
        step += 1

    usual = health(everybody, strength(), plan.people) * (LATER_HEALTH if city > 4 else 1)
    row = [f"Shootout_{city:02}_{number + 1:02}", round(usual, 3) if plan.health is None else plan.health, plan.damage,
           "[" + "|".join(str(len(room) + (plan.has_boss and room is rooms[-1])) for room in rooms) + "]"]
    for i in range(ROOMS):
        room, layout = STAGES[(2 * city + number + i) % len(STAGES)]
        row += (f"rooms/{room}", f"rooms/layouts/{layout}") if i < len(rooms) else (None, None)
    names = {weapon["id"]: weapon["name"] for weapon in rows_of("Weapon_List")}
    for i in range(ROOMS):
        room = rooms[i] if i < len(rooms) else []
        perk = (PERKS[(city + number + i) % len(PERKS)], 1) if plan.perks else (None, None)
        cells = [[person, level, names[gun], level, *(perk if place == 1 else (None, None))]
                 for place, (person, gun, level) in enumerate(room)]
        if plan.has_boss and i == len(rooms) - 1:
            cells.insert(1, [page.boss.id] + [None] * 5)
        for place in range(PLACES):
            row += cells[place] if place < len(cells) else [None] * 6
    return row


def columns(rooms=ROOMS):
    names = {"id": "text", "healthmult": "number", "attackmult": "number", "capoamount": "text"}
    for room in range(1, rooms + 1):
        names |= {f"room_prefab_{room}": "template", f"layout_prefab_{room}": "template"}
    for i in range(1, rooms * PLACES + 1):
        names |= {f"capo{i}_id": "row of Capo_List or Capo_Boss_List or Capo_Debtor_List", f"capo{i}_level": "integer",
                  f"weapon{i}_id": "row of Weapon_List", f"weapon{i}_level": "integer",
                  f"perk{i}_id": "member of PerkId", f"perk{i}_level": "integer"}
    return names


def make(pages):
    for page in pages:
        table(f"Shootout_City{page.number:02}", columns(), [fight(page, i, plan) for i, plan in enumerate(page.fights)])
