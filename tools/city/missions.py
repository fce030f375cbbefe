#!/usr/bin/env python3
"""Makes the tables of the missions: python3 tools/city/missions.py

How they carry a player through the cities is told by build/play/benchmarks/pace.
"""
import csv
import re

from tables import CARDS_OF_A_PERSON, CITIES, key
from table import TABLES, done, table

# What each of a city's three cards asks for, one mission after the other, and what it pays: the first card is about the
# city, the second about the family, the third about deeds.
#     3 opens house 3, 3+ raises it to the city's level, 3+80 to level 80; cash120 earns 120 minutes of income
#     2x3 are two people of level 3; gun3 has a gun of level 3
#     work1 puts somebody to work at the first house, work3 three people anywhere; all150 are levels of all houses
#     case opens one; pack10 has ten guns out of cases
# r are roses, g gold, s silver coins. Saves know a mission by its number in the city: new ones go to the end of the
# last card, and none is taken out.
LISTS = [
    """1 r12, 2 g5, 1+ Poppy, 3 r8, 2+ Milo, 4 g5, 3+ Otis, 5 r8, 4+ Gus, 6 g5, 5+ Dot, 7 r8, 6+ Silver, 7+ r8, 8 Gold, 5+40 g5, 4+60 g5, 3+80 g5, 2+100 g5;
    1x2 Long-Distance Call, 2x3 Regenerate, 3x4 The Typewriter, 5x4 r12;
    work1 g5, all60 r8, work3 Silver, all150 Rage, all250 r8, all330 g5, all390 r8, all430 g5, all470 r8""",
    """1 r30, 2 g5, 1+ Rocco, 3 r20, 2+ r20, 4 g5, 3+ Sal, 5 r20, 4+ r20, cash120 g5, 6 r20, 5+ Etta, cash120 g5, 7 r20, 6+ r20, cash120 g5, cash240 r20, 8 g5,
    7+ Dex, cash240 g5, cash240 r20, 9 g5, 8+ r20, 9+ r20, 10 Gold, 4+100 g5, 3+100 g5, 2+120 g5, 1+120 g5;
    4x5 Applause, 4x6 Taunt, 8x6 r30, 5x8 Recovery;
    work4 Silver, case r20, all100 Rampage, work6 Silver, case r20, all250 Silver, case r20, all450 g5, all550 Silver, case r20, all650 g5, all740 Silver, case r20, all800 g10""",
    """1 r30, 2 g5, 1+ Nick, 3 r20, 2+ r20, 4 g5, 3+ Vera, 5 r20, 4+ r20, 6 g5, 5+ Dino, cash240 s20, 7 r20, 6+ r20, cash240 s20, 8 r20, 7+ Lena, cash240 s20, 9 r20,
    8+ r20, cash240 s20, cash240 r20, 10 g5, 9+ r20, cash240 s20, cash240 r20, 11 g5, 10+ r20, 11+ r20, 12 Gold, 4+120 g5, 3+120 g5, 2+140 g5, 1+140 g5;
    4x6 Unstoppable, gun3 Vendetta, 8x8 r30, 4x10 r30;
    work7 Silver, case r20, all100 s40, work11 Silver, case r20, all250 Silver, case r20, all400 s40, all550 Silver, case r20, all700 g5, all850 Silver, case r20,
    all930 g5, all1000 Silver, case r20, all1080 g5, all1200 g10, pack10 r20"""]

# Nobody has to finish them all. The last ones of the first card stand behind the last block, so that nobody leaves
# without it; who leaves the family's card alone does them instead.
SPARE = 4

# The kinds of missions that each card shows. Where money is earned, its currency decides.
CARDS = [["Unlock_Building_X", "Upgrade_Building_X_To_Level_Y", "Collect_X_Currency_Y"],
         ["Total_X_Level_Y_Capo", "Total_X_Level_Y_Weapon"],
         ["Assign_X_Capos_To_Building_Y", "Assign_X_Capos_To_Buildings", "Total_Level_Of_Buildings", "Open_Briefcase", "Own_X_Items", "Win_Shootout",
          "Spend_X_Currency_Y", "Total_X_Level_Y_Perk", "Unlock_Room_X"]]


def rows_of(name):
    with open(TABLES / f"{name}.csv") as file:
        lines = list(csv.reader(file))
    return [dict(zip(lines[2], line)) for line in lines[3:]]


PEOPLE = {row["name"].split()[0]: row["id"] for row in rows_of("Capo_List")}
GUNS = {row["name"]: row["id"] for row in rows_of("Weapon_List")}
PERKS = {row["name"]: row["id"] for row in rows_of("Perk_List")}
GRADES = ["Common", "Silver", "Gold", "Diamond"]
MONEY = {"r": "Capo", "g": "Hard", "s": "Mansion"}


def condition(sign, city, houses):
    """Type, parameters, text and picture."""
    word, number = re.fullmatch(r"([a-z]*)(.*)", sign).groups()
    if word == "cash":
        return "Collect_X_Currency_Y", f"[Soft|{number}]", "Mission_Earn", "S_Icn_Currency_Soft"
    if word == "gun":
        return "Total_X_Level_Y_Weapon", f"[1|{number}]", "Mission_Guns", "icon_gun"
    if sign == "work1":
        return "Assign_X_Capos_To_Building_Y", "[1|0]", "Mission_PutToWork", "icon_capos"
    if word == "work":
        return "Assign_X_Capos_To_Buildings", number, "Mission_AtWork", "icon_capos"
    if word == "all":
        return "Total_Level_Of_Buildings", number, "Mission_AllLevels", "icon_city"
    if word == "case":
        return "Open_Briefcase", "[1]", "Mission_OpenCase", "S_Icn_Briefcase_02"
    if word == "pack":
        return "Own_X_Items", f"[Weapon|{number}]", "Mission_CaseGuns", "icon_gun"
    if "x" in sign:
        return "Total_X_Level_Y_Capo", f"[{sign.replace('x', '|')}]", "Mission_People", "icon_star"
    house, plus, level = re.fullmatch(r"(\d+)(\+?)(\d*)", sign).groups()
    row = houses[int(house) - 1]
    if plus:
        return "Upgrade_Building_X_To_Level_Y", f"[{int(house) - 1}|{level or city.level}]", "Mission_Upgrade", row["buildingtypeicon"]
    return "Unlock_Building_X", int(house) - 1, "Mission_Open" if row["shootoutid"] == "N/A" else "Mission_TakeOver", row["buildingtypeicon"]


def reward(pay):
    """Type, parameters and text."""
    if pay in PEOPLE:
        return "CapoCard", f"[{PEOPLE[pay]}|{CARDS_OF_A_PERSON}]", "Mission_Reward_Joins"
    if pay in GRADES:
        return "Briefcase", f"[{pay}|1]", "Mission_Reward_Case"
    if pay in GUNS:
        return "WeaponCard", f"[{GUNS[pay]}|1]", "Mission_Reward_Thing"
    if pay in PERKS:
        return "PerkCard", f"[{PERKS[pay]}|1]", "Mission_Reward_Thing"
    return "Currency", f"[{MONEY[pay[0]]}|{int(pay[1:])}]", "Mission_Reward_Money"


COLUMNS = {"id": "integer", "conditiontype": "member of MissionCondition", "conditionparams": "text", "descriptionlocid": "key of a text",
           "descriptionicon": "picture", "rewardtype": "member of MissionReward", "rewardparams": "text", "rewardlocid": "key of a text", "ftueevent": "text"}
master = []
for number, (city, cards) in enumerate(zip(CITIES, LISTS), 1):
    houses = rows_of("City_" + key(city.name))
    missions = [mission.strip().split(None, 1) for card in cards.split(";") for mission in card.split(",")]
    table(f"Mission_City_{number:02}", COLUMNS,
          [(100 * number + i, *condition(sign, city, houses), *reward(pay), None) for i, (sign, pay) in enumerate(missions, 1)])
    master.append((f"Mission_City_{number:02}", len(CARDS), len(missions) - SPARE))

    # What keeps the promise of the spare ones
    first, family = (card.split(",") for card in cards.split(";")[:2])
    last_house = [mission.split()[0] for mission in first].index(str(len(houses) - 1))  # the gunsmith's can't be bought
    assert len(first) - 1 - last_house >= SPARE, f"{city.name} can be left without its last block"
    assert len(family) <= SPARE, f"whoever trains nobody can't leave {city.name}"

table("Mission_Master", {"id": "table", "maxconcurrentmissions": "integer", "missions_required": "integer"}, master)

longest_first = sorted(enumerate(CARDS, 1), key=lambda card: -len(card[1]))  # the first cells of rows are their names
table("Mission_Pools", {f"pool{number}_mission_conditions": "member of MissionCondition" for number, _ in longest_first},
      [[kinds[i] if i < len(kinds) else None for _, kinds in longest_first] for i in range(len(longest_first[0][1]))])
done("tools/city/missions.py")
