"""What cases hold, how likely it is, and what they cost. tables.py makes the tables of it.

A case of people holds cards of one person and tokens. Both are drawn by the same odds, each for itself.
"""
from people import PEOPLE
from things import GEAR, GIFTS, PERKS, RARITIES, WEAPONS

# The grade, the make that its tables go by, and a row a rarity: percent, cards, tokens. Then the gold for one and for ten.
PEOPLES_CASES = [
    ("Silver", "Leather", {"Common": (45, 20, 10), "Rare": (40, 20, 10), "Epic": (15, 10, 5)}, (0, 0)),
    ("Gold", "Gold", {"Rare": (50, 20, 10), "Epic": (40, 20, 10), "Legendary": (10, 5, 5)}, (80, 720)),
    ("Diamond", "Platinum", {"Epic": (60, 20, 10), "Legendary": (40, 10, 10)}, (240, 2160)),
]
SOMEBODY_NEW = (.3, .91)  # counts on nine items a rarity: eight people and the tokens

# The kind, what it can hold, and the first city that sells it
THINGS_CASES = [("Weapon", WEAPONS[1:], 3), ("Perk", PERKS, 5), ("Gear", GEAR, 6), ("Gift", GIFTS, 8)]
SOMETHING_NEW = (.2, .8)
PACKS = {"adcase": ("Ads", 0, 1), "smallcase": ("SilverCoins", 40, 3), "largecase": ("SilverCoins", 120, 10)}

# Things that lead to the next level, then percent of each rarity
LEVELS = [(10, 70, 25, 5, 0), (20, 65, 28, 7, 0), (30, 60, 30, 9, 1), (40, 50, 36, 12, 2), (50, 45, 38, 14, 3),
          (60, 40, 40, 16, 4), (80, 32, 40, 22, 6), (100, 27, 40, 25, 8), (120, 22, 40, 28, 10), (120, 15, 35, 35, 15)]

CHANCES = {f"{rarity.lower()}{what}": "number" for what in ("chance", "_unlock_min", "_unlock_max") for rarity in RARITIES}
WEIGHTS = {"unlockitemweighting": "number", "upgradeitemweighting": "number"}


def chances(percents, new):
    assert sum(percents) == 100
    return [percent / 100 for percent in percents] + [new[0]] * len(RARITIES) + [new[1]] * len(RARITIES)


def make(table):
    columns = {"id": "text", "namelocid": "key of a text", "descriptionlocid": "key of a text", "iconaddress": "picture"}
    for pack in PACKS:
        columns |= {pack + "cost": "text", pack + "amount": "integer"}
    rows = [(kind, f"Case_{kind}", "Case_Description", f"S_Icn_Case_{kind}",
             *(cell for method, cost, amount in PACKS.values() for cell in (f"[{method}|{cost}]", amount)))
            for kind, *_ in THINGS_CASES]
    for number, (grade, make_, _, (one, ten)) in enumerate(PEOPLES_CASES, 2):
        text = {"Silver": "Case_Silver_Lo5SL", "Gold": "Case_Gold_1U9a19O", "Diamond": "Case_Diamond_0RJLIyw"}[grade]
        rows.append((make_, text, "Case_Description", f"S_Icn_Briefcase_{number:02}", "[Ads|0]", 0,
                     f"[Gold|{one}]", int(one > 0), f"[Gold|{ten}]", 10 * (ten > 0)))
    table("Case_List", columns, rows)

    for kind, things, city in THINGS_CASES:
        table(f"{kind}_Case_Items",
              {"itemid": f"row of {kind}_List", "rarity": "member of Rarity", **WEIGHTS, "citylevelunlock": "integer"},
              [(thing.name if kind == "Weapon" else thing.id, thing.rarity, 1, 1, city - 1) for thing in things])
        table(f"{kind}_Case_Levels", {"level": "integer", "unlockamount": "integer", **CHANCES},
              [(level, amount, *chances(percents, SOMETHING_NEW)) for level, (amount, *percents) in enumerate(LEVELS, 1)])

    for _, make_, odds, _ in PEOPLES_CASES:
        items = [(p.id, p.rarity, "Capos", 1, 1, odds[p.rarity][1], 0) for p in PEOPLE if p.rarity in odds]
        items += [("Tokens" + rarity, rarity, "Tokens", 1, 1, tokens, 0) for rarity, (_, _, tokens) in odds.items()]
        table(f"{make_}_Briefcase_Items", {"itemid": "text", "rarity": "member of Rarity", "poolid": "text", **WEIGHTS,
                                           "unlockamount": "integer", "citylevelunlock": "integer"}, items)
        percents = [odds.get(rarity, (0,))[0] for rarity in RARITIES]
        table(f"{make_}_Briefcase_Pools", {"poolid": "text", **CHANCES},
              [(pool, *chances(percents, SOMEBODY_NEW)) for pool in ("Capos", "Tokens")])


def settings(grade):
    """The same odds, as RewardSettings.json tells them to the player."""
    odds = next(odds for name, _, odds, _ in PEOPLES_CASES if name == grade)
    return {"cardRewards": [{"probability": percent, "type": "Capo", "rarity": rarity, "quantity": cards}
                            for rarity, (percent, cards, _) in odds.items()],
            "tokenRewards": [{"probability": percent, "rarity": rarity, "quantity": tokens}
                             for rarity, (percent, _, tokens) in odds.items()]}
