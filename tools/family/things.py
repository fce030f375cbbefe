"""Everything that can be collected beside people. tables.py makes the balance tables of it.

The key of a thing is the key of its text in content/texts/Loc_Strings.tsv, with "Description" for its sentence, and the
end of its picture's name. "Amounts" are counted in health or damage and grow like everybody's strength; "shares" are
fractions and grow slowly.
"""
from dataclasses import dataclass

RARITIES = ["Common", "Rare", "Epic", "Legendary"]


# --- Weapons: all hit alike, each kind in its own rhythm ------------------------------------------------------------

@dataclass
class Weapon:
    number: int  # never give it to another weapon: saves and tables know it by "Weapon_001"
    name: str    # saves know it by this, too
    kind: str
    rarity: str

    @property
    def id(self):
        return f"Weapon_{self.number:03}"

    @property
    def key(self):
        return "Weapon_" + "".join(c for c in self.name if c.isalnum())


RHYTHMS = {  # bullets a burst, bursts a second, seconds between two bullets
    "Handgun": (2, 1.2, 0.16),
    "SMG": (6, 0.8, 0.07),
    "Shotgun": (1, 0.7, 0.1),
    "Rifle": (1, 1.0, 0.1),
    "Sniper Rifle": (1, 0.5, 0.1),
    "Assault Rifle": (4, 0.9, 0.09),
}

WEAPONS = [
    Weapon(1, "Old Faithful", "Handgun", "Common"),  # the first one is what everybody has who has nothing else
    Weapon(2, "The Typewriter", "SMG", "Common"),
    Weapon(3, "Door Opener", "Shotgun", "Common"),
    Weapon(4, "Second Opinion", "Rifle", "Common"),
    Weapon(5, "Ladyfinger", "Handgun", "Rare"),
    Weapon(6, "Long-Distance Call", "Sniper Rifle", "Rare"),
    Weapon(7, "Sewing Machine", "Assault Rifle", "Rare"),
    Weapon(8, "Castanets", "SMG", "Epic"),
    Weapon(9, "Applause", "Shotgun", "Epic"),
    Weapon(10, "The Auditor", "Rifle", "Epic"),
    Weapon(11, "Last Word", "Handgun", "Legendary"),
    Weapon(12, "Brass Band", "Assault Rifle", "Legendary"),
    Weapon(13, "Quiet Neighbour", "Sniper Rifle", "Legendary"),
]
stored = [weapon.name.replace(" ", "").lower() for weapon in WEAPONS]
assert not any(name in stored[0] for name in stored[1:]), "part of the default weapon's name, so taken for it"


# --- What fills an effect's parameters at a level -------------------------------------------------------------------

@dataclass
class Amount:
    base: float


@dataclass
class Share:
    base: float


# --- Perks: one a PerkType. Texts and icons go by the type -----------------------------------------------------------

@dataclass
class Perk:
    id: str
    fill: int       # seconds until it is charged
    effect: str
    target: str
    values: tuple
    stacks: bool = False

    @property
    def rarity(self):
        return self.id.split("_")[1]

    @property
    def key(self):
        return self.id.split("_")[2].replace("SpraynPray", "SprayNPray")


ME, TEAM = "Self", "SelfTeam_Inclusive"
PERKS = [
    Perk("Perk_Common_Regenerate", 15, "Heal_X_Per_Second_For_Y_Seconds", ME, (Amount(11), 8)),
    Perk("Perk_Common_Rage", 15, "Raise_Damage_X_Percent_For_Y_Seconds", ME, (Share(.6), 6)),
    Perk("Perk_Common_Overdrive", 12, "Raise_Energy_Rate_X_Percent_For_Y_Seconds", TEAM, (Share(1), 10)),
    Perk("Perk_Rare_Recovery", 18, "Heal_X_Percent", ME, (Share(.25),)),
    Perk("Perk_Rare_EagleEye", 12, "Raise_Accuracy_X_Value_For_Y_Seconds", TEAM, (Share(40), 10)),
    Perk("Perk_Rare_GoldenEye", 15, "Raise_Crit_Chance_X_Percent_For_Y_Seconds", ME, (Share(.25), 8)),
    Perk("Perk_Rare_Unstoppable", 15, "Raise_Max_HP_X_Percent_For_Y_Seconds", ME, (Share(.5), 10)),
    Perk("Perk_Rare_SpraynPray", 15, "Raise_Fire_Rate_X_Percent_For_Y_Seconds", ME, (Share(.8), 6)),
    Perk("Perk_Rare_Taunt", 15, "Change_Defense_X_Percent_For_Y_Seconds", ME, (Share(.4), 8)),
    Perk("Perk_Epic_SecondChance", 30, "Revive_With_X_Health", "SelfTeam_Random_Dead", (Amount(180),)),
    Perk("Perk_Epic_Headshot", 28, "Fire_X_Percent_Crit_At_Effect_Target", "EnemyTeam_Random", (Share(.5),)),
    Perk("Perk_Epic_Vendetta", 15, "Raise_Damage_X_Percent_Heal_Y_Percent_Per_Bullet_Z_Seconds", ME, (Share(.4), Share(.3), 6)),
    Perk("Perk_Epic_Adrenaline", 15, "Raise_Dodge_X_Value_For_Y_Seconds", ME, (Share(50), 6)),
    Perk("Perk_Legendary_Execute", 20, "Reduce_Enemy_Health", "EnemyTeam_Random", (Share(.2),)),
    Perk("Perk_Legendary_WarCry", 15, "Raise_Crit_Damage_X_Percent_For_Y_Seconds", TEAM, (Share(4), 8)),
    Perk("Perk_Legendary_Energize", 15, "Grant_Capo_Energy", "SelfTeam_Random_Exclusive", (Share(.5),)),
    Perk("Perk_Legendary_Leadership", 18, "Raise_Damage_X_Percent_For_Y_Seconds", TEAM, (Share(.25), 6)),
    Perk("Perk_Rare_Rampage", 15, "Add_X_Damage_Per_Bullet_For_Y_Bullets", ME, (Amount(16), 15)),
    Perk("Perk_Epic_Momentum", 10, "Stack_Damage", ME, (Share(.2),), True),
    Perk("Perk_Legendary_AllForOne", 18, "Heal_X_Value", TEAM, (Amount(35),)),
]


# --- Gear changes its bearer, gifts his business --------------------------------------------------------------------

@dataclass
class Item:
    key: str
    rarity: str
    effects: tuple  # of an effect and its values; one or two

    @property
    def id(self):
        return self.key


FOREVER = 0  # seconds
GEAR = [
    Item("Gear_HipFlask", "Common", (("Raise_Max_HP_X_Percent_For_Y_Seconds", Share(.05), FOREVER),)),
    Item("Gear_Matchbook", "Common", (("Raise_Crit_Chance_X_Percent_For_Y_Seconds", Share(.02), FOREVER),)),
    Item("Gear_RubberSoles", "Common", (("Raise_Dodge_X_Value_For_Y_Seconds", Share(3), FOREVER),)),
    Item("Gear_ReadingGlasses", "Rare", (("Raise_Accuracy_X_Value_For_Y_Seconds", Share(8), FOREVER),)),
    Item("Gear_BrassKnuckles", "Rare", (("Raise_Damage_X_Percent_For_Y_Seconds", Share(.06), FOREVER),)),
    Item("Gear_PaddedVest", "Rare", (("Change_Defense_X_Percent_For_Y_Seconds", Share(.04), FOREVER),)),
    Item("Gear_SilkGloves", "Epic", (("Raise_Fire_Rate_X_Percent_For_Y_Seconds", Share(.08), FOREVER),)),
    Item("Gear_Cookbook", "Epic", (("Raise_Max_HP_X_Percent_For_Y_Seconds", Share(.12), FOREVER),)),
    Item("Gear_LoadedDice", "Epic", (("Raise_Crit_Damage_X_Percent_For_Y_Seconds", Share(.5), FOREVER),)),
    Item("Gear_PocketEspresso", "Legendary", (("Raise_Energy_Rate_X_Percent_For_Y_Seconds", Share(.15), FOREVER),)),
    Item("Gear_SmokingJacket", "Legendary", (("Raise_Max_HP_X_Percent_For_Y_Seconds", Share(.1), FOREVER), ("Raise_Dodge_X_Value_For_Y_Seconds", Share(5), FOREVER))),
    Item("Gear_FamilyRing", "Legendary", (("Raise_Damage_X_Percent_For_Y_Seconds", Share(.1), FOREVER), ("Raise_Crit_Chance_X_Percent_For_Y_Seconds", Share(.03), FOREVER))),
]

PROFIT, SPEED, PRICE = "Raise_Profit_By_X", "Raise_Profit_Speed_By_X", "Reduce_Building_Upgrade_Cost_By_X"
GIFTS = [
    Item("Gift_TiePin", "Common", ((PROFIT, Share(.1)),)),
    Item("Gift_PocketWatch", "Common", ((SPEED, Share(.02)),)),
    Item("Gift_FountainPen", "Common", ((PRICE, Share(.02)),)),
    Item("Gift_BoxOfPralines", "Rare", ((PROFIT, Share(.15)),)),
    Item("Gift_CuckooClock", "Rare", ((SPEED, Share(.03)),)),
    Item("Gift_CigarBox", "Rare", ((PRICE, Share(.03)),)),
    Item("Gift_SilkScarf", "Epic", ((PROFIT, Share(.2)),)),
    Item("Gift_Parrot", "Epic", ((SPEED, Share(.04)),)),
    Item("Gift_ChampagneBucket", "Epic", ((PRICE, Share(.04)),)),
    Item("Gift_GoldenGoose", "Legendary", ((PROFIT, Share(.3)),)),
    Item("Gift_RaceHorse", "Legendary", ((SPEED, Share(.05)),)),
    Item("Gift_MayorsPortrait", "Legendary", ((PROFIT, Share(.15)), (PRICE, Share(.05)))),
]


# --- Idle skills: what somebody's trade does for the business that he stands in -------------------------------------

@dataclass
class IdleSkill:
    target: str  # a kind of business, or a whole branch
    effect: str
    rarity: str

    @property
    def id(self):
        return "IdleSkill_" + self.target.replace("_", "")


INCOME, TIME, COST = "Increased_Income", "Reduced_Production_Time", "Reduced_Upgrade_Cost"
IDLE_SKILLS = [
    IdleSkill("Cafe", INCOME, "Common"),
    IdleSkill("Pasta", INCOME, "Common"),
    IdleSkill("Garage", COST, "Common"),
    IdleSkill("Pharmacy", TIME, "Rare"),
    IdleSkill("Theatre", INCOME, "Rare"),
    IdleSkill("Vinyl_Store", TIME, "Rare"),
    IdleSkill("Hospitality", TIME, "Epic"),
    IdleSkill("Lodgings", COST, "Epic"),
    IdleSkill("Utility", TIME, "Epic"),
    IdleSkill("Retail", COST, "Legendary"),
    IdleSkill("Nightlife", INCOME, "Legendary"),
    IdleSkill("Casino", INCOME, "Legendary"),
]
