#!/usr/bin/env python3
"""Makes the balance tables of people and things: python3 tools/family/tables.py

The rule: strength doubles every 12 levels, and a rarity is worth 4 levels. All figures below are those of level 1.
"""
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
import cases
from content import read_json, table
from people import BOSSES, DEBTORS, PEOPLE
from things import *

STRENGTH_DOUBLES = 12  # levels
INCOME_DOUBLES = 24
PRICE_DOUBLES = 8
LATE_PRICE_DOUBLES = 5, 10  # from this level on
LEVELS_A_RARITY = 4

LEVELS = 100         # rivals go further than players
TOP_LEVEL = 50       # where players stop
ITEM_LEVELS = 10     # of perks, gear and gifts: each is worth five levels of a person

# Health, attack, chance of a critical hit, income
CLASSES = {"Enforcer": (500, 27, .06, 1), "Hustler": (375, 36, .10, 1), "Negotiator": (440, 30, .08, 1.3)}
CRITICAL_DAMAGE = 4
CHANCE_A_RARITY = .01
WEAPON_ATTACK = 30
LEVEL_PRICE = 10     # roses
BOSS_HEALTH = 3.5    # he counts twice
GRENADE = (.08, 12)  # a share of a man's health, and seconds from one to the next

HIRE_CARDS = 20
STAR_CARDS = [10, 20, 40, 80]  # for stars 2 to 5, with half as many tokens
ITEM_CARDS = [1, 2, 4, 6, 10, 15, 20, 30, 40, 60]

# What a level adds to a share. Four people with four gifts must not bring a time or price below one half.
PERK_STEP, ITEM_STEP = .05, .1
SKILL_RANKS = {INCOME: [1.1, 1.2, 1.3, 1.4, 1.5], TIME: [.02, .03, .04, .05, .06], COST: [.02, .03, .04, .05, .06]}
EFFECT_ICONS = {INCOME: "icon_income", TIME: "icon_clock", COST: "icon_store"}


def grown(base, level, rarity="Common", doubles=STRENGTH_DOUBLES):
    return base * 2 ** ((level - 1 + LEVELS_A_RARITY * RARITIES.index(rarity)) / doubles)


def strength(unit_class, rarity, level):
    """Health, attack, chance and damage of critical hits, and power: the attack together with a plain gun's."""
    health, attack, chance, _ = CLASSES[unit_class]
    return (round(grown(health, level, rarity)), round(grown(attack, level, rarity)),
            round(chance + CHANCE_A_RARITY * RARITIES.index(rarity), 2), CRITICAL_DAMAGE,
            round(grown(attack, level, rarity)) + round(grown(WEAPON_ATTACK, level)))


def level_price(rarity, level):
    """In roses. The mansion's garden brings more of them than the cities."""
    doubles, late = LATE_PRICE_DOUBLES
    return round(grown(LEVEL_PRICE, min(level, late), rarity, PRICE_DOUBLES) * 2 ** (max(0, level - late) / doubles))


STRENGTH = {"hp": "number", "attack": "number", "criticalhitchance": "number", "criticalhitdamage": "number", "powerlevel": "integer"}
def fight_skills(person):
    """One, or two for whoever is special."""
    skills = [s.id for s in FIGHT_SKILLS if person.name in s.people]
    assert len(skills) == (2 if person.rarity in ("Epic", "Legendary") else 1), person.name
    return (skills + [None])[:2]


FIGHTS = {"skill1": "row of skill_config", "skill2": "row of skill_config"}
WHO = {"iswoman": "text", "type": "member of Stats", "rarity": "member of Rarity", "icon": "picture", "prefab": "template"}


def who(person):
    return str(person.woman).lower(), person.unit_class, person.rarity, person.picture, person.template


def people():
    table("Capo_List", {"id": "text", "name": "text", **WHO, **FIGHTS, "idleskill1": "row of Idle_Skill_List"},
          [(p.id, p.name, *who(p), *fight_skills(p), "IdleSkill_" + p.skill.replace("_", "")) for p in PEOPLE])
    stars = [f"[{HIRE_CARDS}|0]"] + [f"[{cards}|{cards // 2}]" for cards in STAR_CARDS]
    for p in PEOPLE:
        income = CLASSES[p.unit_class][3]
        table(p.id, {"level": "integer", **STRENGTH, "cashmultiplier": "number", "upgradecost": "number", "upgradematerial": "integer"},
              [(level, *strength(p.unit_class, p.rarity, level), round(grown(income, level, p.rarity, INCOME_DOUBLES), 2),
                level_price(p.rarity, level), stars[level - 1] if level <= len(stars) else None)
               for level in range(1, LEVELS + 1)])


def debtors():
    table("Capo_Debtor_List", {"id": "text", "name": "text", **WHO, "skill1": FIGHTS["skill1"]},
          [(p.id, p.name, *who(p), p.skill) for p in DEBTORS])
    for p in DEBTORS:
        table(p.id, {"level": "integer", **STRENGTH}, [(level, *strength(p.unit_class, p.rarity, level)) for level in range(1, LEVELS + 1)])


def bosses():
    rows = []
    for b in BOSSES:
        health, *others = strength(b.unit_class, b.rarity, b.level)
        rows.append((b.name, b.id, *who(b), *fight_skills(b), b.level, BOSS_HEALTH * health, *others,
                     b.weapon, b.level, round(GRENADE[0] * health), GRENADE[1], "FX_Dynamite_AOE", None, None))
    table("Capo_Boss_List",
          {"name": "text", "id": "text", **WHO, **FIGHTS, "capolevel": "integer", **STRENGTH, "weapon": "row of Weapon_List",
           "weaponlevel": "integer", "grenadedamage": "number", "grenadefirerate": "number", "grenadepfx": "template",
           "perk": "member of PerkId", "perklevel": "integer"},
          rows)


def text_id(key):
    """The number that texts go by, as game/records/loc_id.h counts it."""
    halves = [5381, 5381]
    for i, letter in enumerate(key):
        halves[i % 2] = (halves[i % 2] * 33 ^ ord(letter)) % 2 ** 32
    number = (halves[0] + halves[1] * 1566083941) % 2 ** 32
    return number - 2 ** 32 if number >= 2 ** 31 else number


def weapons():
    table("Weapon_List",
          {"name": "text", "id": "text", "isdefault": "text", "type": "text", "rarity": "member of Rarity",
           "icon": "picture", "prefab": "template", "locid": "fixed integer", "descriptionlocid": "key of a text",
           "burstfirerate": "number"},
          [(w.name, w.id, w is WEAPONS[0], w.kind, w.rarity, "S_Icn_" + w.key, "guns/" + w.key[len("Weapon_"):],
            text_id(w.key), w.key + "Description", RHYTHMS[w.kind][2])
           for w in WEAPONS])
    for w in WEAPONS:
        bullets, bursts, _ = RHYTHMS[w.kind]
        attacks = [round(grown(WEAPON_ATTACK, level, w.rarity)) for level in range(1, LEVELS + 1)]
        table(w.id, {"level": "integer", "attack": "integer", "bulletsperburst": "integer", "burstspersecond": "number",
                     "powerlevel": "integer", "upgradematerial": "integer"},
              [(i + 1, attack, bullets, bursts, attack, 1 + i // 5 if i < TOP_LEVEL else None) for i, attack in enumerate(attacks)])


def value(parameter, level, step):
    if isinstance(parameter, Share):
        return round(parameter.base * (1 + step * (level - 1)), 4)
    if isinstance(parameter, Amount):
        return round(grown(parameter.base, 1 + (level - 1) * TOP_LEVEL // ITEM_LEVELS))
    return parameter


LEVELS_FOR_SALE = list(enumerate(ITEM_CARDS, 1))
# Fights ask for the level above a thing's own: behind the last one that can be bought stands another.
LEVELS_IN_FIGHTS = LEVELS_FOR_SALE + [(ITEM_LEVELS + 1, None)]


def perks():
    table("Perk_List", {"id": "member of PerkId", "name": "text", "rarity": "member of Rarity", "available": "text", "icon": "picture",
                        "pfxtemplate": "template", "looppfx": "text", "audiostring": "text", "namelocid": "key of a text",
                        "desclocid": "key of a text", "effect": "text", "effecttarget": "text", "canstack": "text"},
          [(p.id, p.key, p.rarity, True, "S_Icn_Perk_" + p.key, nature(p.effect).effect, p.lasts, nature(p.effect).sound,
            p.key, p.key + "Description", p.effect, p.target, p.stacks)
           for p in PERKS])
    for p in PERKS:
        # The effect's parameters are all columns from the sixth on. There are no half bullets.
        whole = p.effect.endswith("For_Y_Bullets")
        table(p.id,
              {"level": "integer", "fill": "number", "powerlevel": "integer", "upgradematerial": "integer",
               "effect": "text",
               **{f"parameter{i + 1}": "integer" if whole and i == 1 else "number" for i in range(len(p.values))}},
              [(level, p.fill, value(Amount(10), level, 0), cards, p.effect, *(value(v, level, PERK_STEP) for v in p.values))
               for level, cards in LEVELS_IN_FIGHTS])


def items(name, things, with_target):
    """Gear or gifts, which differ by a target: only gear is for fights."""
    levels = LEVELS_IN_FIGHTS if with_target else LEVELS_FOR_SALE
    effect_columns = {}
    for n in "12":
        effect_columns |= ({f"effecttype{n}": "text"} | ({f"effecttarget{n}": "text"} if with_target else {})
                           | {f"effect{n}canstack": "text"})
    rows = []
    for t in things:
        effects = [cell for effect, *_ in t.effects for cell in ((effect, ME, True) if with_target else (effect, True))]
        effects += [None] * (len(effect_columns) - len(effects))
        rows.append((t.id, t.id, t.rarity, "S_Icn_" + t.key, t.key, t.key + "Description", *effects))
        table(t.id, {"level": "integer", "upgradematerial": "integer", "effectparams1": "number", "effectparams2": "number"},
              [(level, cards, *parameters(t, level)) for level, cards in levels])
    table(name, {"id": "text", "csvid": "table", "rarity": "member of Rarity", "iconaddress": "picture", "namelocid": "key of a text",
                 "descriptionlocid": "key of a text", **effect_columns}, rows)


def parameters(thing, level):
    cells = ["[" + "|".join(f"{value(v, level, ITEM_STEP):g}" for v in values) + "]" for _, *values in thing.effects]
    return cells + [None] * (2 - len(cells))


def skills():
    """Those of fights. A rank is worth half a perk to a whole one."""
    def ranks(values):
        return "/".join("[" + "|".join(f"{at_rank(v, rank):g}" for v in values) + "]" for rank in range(5))

    def at_rank(parameter, rank):
        if not isinstance(parameter, Share):
            return parameter
        share = parameter.base * (4 + rank) / 8
        return round(share) if share > 1 and parameter.base > 1 else round(share, 2)

    rarities = {p.name: RARITIES.index(p.rarity) for p in PEOPLE + BOSSES}
    rows = []
    for s in FIGHT_SKILLS:
        trigger, whose, *share = s.trigger
        kind = nature(s.effect)
        rows.append((s.id, RARITIES[min(rarities[name] for name in s.people)], trigger, share[0] if share else None, whose, s.effect,
                     ranks(s.values), s.target, False, s.id, s.id + "Description", "S_Icn_" + s.id, "SkillMessage_" + kind.name,
                     kind.sign, kind.colour, "Buff", kind.sound, kind.effect))
    table("skill_config",
          {"id": "text", "rarity": "member of Rarity", "triggertype": "text", "triggerparams": "number",
           "triggertarget": "text", "effecttype": "text", "effectparams": "number", "effecttarget": "text",
           "effectcanstack": "text", "namelocid": "key of a text", "descriptionlocid": "key of a text",
           "iconaddress": "picture", "messagelocid": "key of a text", "messageiconaddress": "picture",
           "messageiconcolor": "text", "bufftype": "text", "audiostring": "text", "pfxtemplate": "template"},
          rows)


def idle_skills():
    table("Idle_Skill_List",
          {"id": "text", "rarity": "member of Rarity", "effecttype": "text", "effectparams": "number",
           "effecttarget": "text", "effectcanstack": "text", "namelocid": "key of a text",
           "descriptionlocid": "key of a text", "iconaddress": "picture", "messageiconaddress": "picture"},
          [(s.id, s.rarity, s.effect, "/".join(f"[{rank}]" for rank in SKILL_RANKS[s.effect]), s.target, True, s.id,
            s.id + "Description", "S_Icn_" + s.id, EFFECT_ICONS[s.effect])
           for s in IDLE_SKILLS])
    for effect, skill in ((SPEED, TIME), (PRICE, COST)):
        gifts = sorted((value(share, ITEM_LEVELS, ITEM_STEP) for g in GIFTS for kind, share in g.effects if kind == effect), reverse=True)
        assert (1 - 4 * SKILL_RANKS[skill][-1]) * (1 - sum(gifts[:4])) > .5, effect


def power():
    what = ["survival", "offense", "health", "attack", "defense", "accuracy", "dodge", "bulletsperburst",
            "damageperbullet", "burstspersecond"]
    multipliers = [w + "mult" for w in what + ["criticalhitchance", "criticalhitdamage"]]
    offsets = [w + "offset" for w in ["overall"] + what + ["criticalhitchance", "criticalhitdamage"]]
    columns = multipliers + offsets
    table("PowerLevel_Multipliers", dict.fromkeys(columns, "number"), [[int(c == "attackmult") for c in columns]])
    penalties = [(.5, 2), (.35, 1.5), (.24, 1.2)]  # a rival who is so much stronger hits so much harder
    table("capo_stat_multipliers", {f"powr_lvl_penalty_{what}{n}": "number" for what in ("threshold", "multiplier") for n in (1, 2, 3)},
          [[threshold for threshold, _ in penalties] + [multiplier for _, multiplier in penalties]])


def check_settings():
    """The price of a capo stands in his table and in the settings, and so do the odds of a case: both must be the same."""
    settings = read_json("settings/CapoSettings.json")
    stars = [{"Tokens": cards // 2, "Cards": cards} for cards in STAR_CARDS]
    for rarity in settings["capoRarities"]:
        assert (rarity["craftingCost"], rarity["starUpgradeCosts"]) == (HIRE_CARDS, stars), "CapoSettings.json: " + rarity["rarity"]
    settings = read_json("settings/RewardSettings.json")
    for case in settings["BriefcaseSettings"][1:]:
        odds = cases.settings(case["BriefcaseType"])
        assert {key: case.get(key) for key in odds} == odds, "RewardSettings.json: " + case["BriefcaseType"]


check_settings()
people()
debtors()
bosses()
weapons()
perks()
items("Gear_List", GEAR, True)
items("Gift_List", GIFTS, False)
skills()
idle_skills()
power()
cases.make(table)
