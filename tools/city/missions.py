"""Makes the tables of the missions. How they carry a player through the cities is told by build/play/benchmarks/pace."""
import re

from houses import HOUSES
from page import CARDS, Mistake
from people import PEOPLE
from content import rows_of, table
from tables import CARDS_OF_A_PERSON

# Nobody has to finish them all. The last ones of the first card stand behind the last block, so that nobody leaves
# without it; who leaves the family's card alone does them instead.
SPARE = 4

# What missions can ask for: the condition, the card that shows it (where money is earned, its currency decides), and its
# sign in the pages of cities with parameters, text and picture; "{}" is what follows the sign. Those without a sign here
# are numbers, which condition() reads, or wait for a city that wants them.
CONDITIONS = [
    ("Unlock_Building_X", "city"),
    ("Upgrade_Building_X_To_Level_Y", "city"),
    ("Collect_X_Currency_Y", "city", "cash", "[Soft|{}]", "Mission_Earn", "S_Icn_Currency_Soft"),
    ("Total_X_Level_Y_Capo", "family"),
    ("Total_X_Level_Y_Weapon", "family", "gun", "[1|{}]", "Mission_Guns", "icon_gun"),
    ("Hire_X_Capos", "family"),
    ("Total_X_Star_Y_Capo", "family"),
    ("Equip_X_Weapons", "family"),
    ("Equip_X_Perks", "family"),
    ("Assign_X_Capos_To_Building_Y", "deeds", "work1", "[1|0]", "Mission_PutToWork", "icon_capos"),
    ("Assign_X_Capos_To_Buildings", "deeds", "work", "{}", "Mission_AtWork", "icon_capos"),
    ("Total_Level_Of_Buildings", "deeds", "all", "{}", "Mission_AllLevels", "icon_city"),
    ("Open_Briefcase", "deeds", "case", "[1]", "Mission_OpenCase", "S_Icn_Briefcase_02"),
    ("Own_X_Items", "deeds", "pack", "[Weapon|{}]", "Mission_CaseGuns", "icon_gun"),
    ("Win_Shootout", "deeds", "win", "{}", "Mission_WinFights", "icon_power"),
    ("Spend_X_Currency_Y", "deeds"),
    ("Total_X_Level_Y_Perk", "deeds", "perk", "[1|{}]", "Mission_Perks", "icon_perk"),
    ("Unlock_Room_X", "deeds", "room", "{}", "Mission_OpenRoom", "icon_mansion"),
    ("Collect_X_From_Building_Y", "deeds"),
    ("Own_X_Buildings", "deeds"),
    ("Own_X_Weapons", "deeds"),
    ("Own_X_Perks", "deeds"),
    ("Upgrade_Garage_To_Level_X", "deeds"),
]
SIGNS = {row[2]: row for row in CONDITIONS if len(row) > 2}

PERSONS = {person.name.split()[0]: person.id for person in PEOPLE}
GUNS = {row["name"]: row["id"] for row in rows_of("Weapon_List")}
PERKS = {row["name"]: row["id"] for row in rows_of("Perk_List")}
GRADES = ["Common", "Silver", "Gold", "Diamond"]
MONEY = {"r": "Capo", "g": "Hard", "s": "Mansion", "c": "Soft"}


def condition(page, mission):
    """Type, parameters, text and picture."""
    sign = mission.sign
    word, number = re.fullmatch(r"([a-z]*)(.*)", sign).groups()
    if row := SIGNS.get(sign) or SIGNS.get(word):
        kind, _, _, parameters, text, picture = row
        return kind, parameters.format(number), text, picture
    if re.fullmatch(r"\d+x\d+", sign):
        text = "Mission_Person" if sign.startswith("1x") else "Mission_People"
        return "Total_X_Level_Y_Capo", f"[{sign.replace('x', '|')}]", text, "icon_arrow_up"
    match = re.fullmatch(r"(\d+)(\+?)(\d*)", sign)
    if not match or not 1 <= int(match[1]) <= len(page.trades):
        raise Mistake(mission.line, f'nobody knows the mission "{sign}"')
    house, plus, level = match.groups()
    business = page.trades[int(house) - 1]
    icon = HOUSES[business.house].icon
    if plus:
        return "Upgrade_Building_X_To_Level_Y", f"[{int(house) - 1}|{level or int(page.value('level'))}]", "Mission_Upgrade", icon
    return "Unlock_Building_X", int(house) - 1, "Mission_TakeOver" if business.fight else "Mission_Open", icon


def reward(mission):
    """Type, parameters and text."""
    pay = mission.pay
    if pay in PERSONS:
        return "CapoCard", f"[{PERSONS[pay]}|{CARDS_OF_A_PERSON}]", "Mission_Reward_Joins"
    if pay in GRADES:
        return "Briefcase", f"[{pay}|1]", "Mission_Reward_Case"
    if pay in GUNS:
        return "WeaponCard", f"[{GUNS[pay]}|1]", "Mission_Reward_Thing"
    if pay in PERKS:
        return "PerkCard", f"[{PERKS[pay]}|1]", "Mission_Reward_Thing"
    if not re.fullmatch(r"[rgsc]\d+", pay):
        raise Mistake(mission.line, f'nobody knows the pay "{pay}"')
    return "Currency", f"[{MONEY[pay[0]]}|{int(pay[1:])}]", "Mission_Reward_Money"


COLUMNS = {"id": "integer", "conditiontype": "member of MissionCondition", "conditionparams": "text",
           "descriptionlocid": "key of a text", "descriptionicon": "picture", "rewardtype": "member of MissionReward",
           "rewardparams": "text", "rewardlocid": "key of a text", "ftueevent": "text"}


def check_spare(page):
    """What keeps their promise."""
    city, family = page.missions["city"], page.missions["family"]
    last_house = next((i for i, mission in enumerate(city) if mission.sign == str(len(page.trades))), None)
    if last_house is None or len(city) - 1 - last_house < SPARE:
        raise Mistake(city[-1].line, f"{page.name} can be left without its last block: {SPARE} missions stand behind it")
    if len(family) > SPARE:
        raise Mistake(family[-1].line, f"whoever trains nobody can't leave {page.name}: {SPARE} missions at most")


def make(pages):
    master = []
    for page in pages:
        check_spare(page)
        missions = [mission for card in page.missions.values() for mission in card]
        name = f"Mission_City_{page.number:02}"
        table(name, COLUMNS, [(100 * page.number + m.number, *condition(page, m), *reward(m), None) for m in missions])
        master.append((name, len(CARDS), len(missions) - SPARE))
    table("Mission_Master", {"id": "table", "maxconcurrentmissions": "fixed integer", "missions_required": "fixed integer"}, master)

    cards = [[row[0] for row in CONDITIONS if row[1] == card] for card in CARDS]
    longest_first = sorted(enumerate(cards, 1), key=lambda card: -len(card[1]))  # the first cells of rows are their names
    table("Mission_Pools", {f"pool{number}_mission_conditions": "member of MissionCondition" for number, _ in longest_first},
          [[kinds[i] if i < len(kinds) else None for _, kinds in longest_first] for i in range(len(longest_first[0][1]))])
