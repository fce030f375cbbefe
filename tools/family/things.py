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
    "SMG": (6, 0.5, 0.07),
    "Shotgun": (1, 1.0, 0.1),
    "Rifle": (1, 1.0, 0.1),
    "Sniper Rifle": (1, 0.8, 0.1),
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

    @property
    def lasts(self):
        return "_For_Y_" in self.effect or "_Seconds" in self.effect


ME, TEAM = "Self", "SelfTeam_Inclusive"
PERKS = [
    Perk("Perk_Common_Regenerate", 15, "Heal_X_Per_Second_For_Y_Seconds", ME, (Amount(11), 8)),
    Perk("Perk_Common_Rage", 15, "Raise_Damage_X_Percent_For_Y_Seconds", ME, (Share(.6), 6)),
    Perk("Perk_Common_Overdrive", 12, "Raise_Energy_Rate_X_Percent_For_Y_Seconds", TEAM, (Share(1.7), 10)),
    Perk("Perk_Rare_Recovery", 18, "Heal_X_Percent", ME, (Share(.2),)),
    Perk("Perk_Rare_EagleEye", 12, "Raise_Crit_Chance_X_Percent_For_Y_Seconds", TEAM, (Share(.04), 8)),
    Perk("Perk_Rare_GoldenEye", 15, "Raise_Crit_Chance_X_Percent_For_Y_Seconds", ME, (Share(.22), 8)),
    Perk("Perk_Rare_Unstoppable", 15, "Raise_Max_HP_X_Percent_For_Y_Seconds", ME, (Share(.5), 10)),
    Perk("Perk_Rare_SpraynPray", 15, "Raise_Fire_Rate_X_Percent_For_Y_Seconds", ME, (Share(.8), 6)),
    Perk("Perk_Rare_Taunt", 15, "Change_Defense_X_Percent_For_Y_Seconds", ME, (Share(.4), 8)),
    Perk("Perk_Epic_SecondChance", 22, "Revive_With_X_Health", "SelfTeam_Random_Dead", (Amount(150),)),
    Perk("Perk_Epic_Headshot", 20, "Fire_X_Percent_Crit_At_Effect_Target", "EnemyTeam_Random", (Share(.35),)),
    Perk("Perk_Epic_Vendetta", 15, "Raise_Damage_X_Percent_Heal_Y_Percent_Per_Bullet_Z_Seconds", ME, (Share(.4), Share(.3), 6)),
    Perk("Perk_Epic_Adrenaline", 15, "Raise_Dodge_X_Value_For_Y_Seconds", ME, (Share(45), 6)),
    Perk("Perk_Legendary_Execute", 16, "Reduce_Enemy_Health", "EnemyTeam_Random", (Share(.25),)),
    Perk("Perk_Legendary_WarCry", 7, "Raise_Crit_Damage_X_Percent_For_Y_Seconds", TEAM, (Share(8), 12)),
    Perk("Perk_Legendary_Energize", 6, "Grant_Capo_Energy", "SelfTeam_Random_Exclusive", (Share(.65),)),
    Perk("Perk_Legendary_Leadership", 12, "Raise_Damage_X_Percent_For_Y_Seconds", TEAM, (Share(.35), 7)),
    Perk("Perk_Rare_Rampage", 15, "Add_X_Damage_Per_Bullet_For_Y_Bullets", ME, (Amount(16), 15)),
    Perk("Perk_Epic_Momentum", 10, "Stack_Damage", ME, (Share(.17),), True),
    Perk("Perk_Legendary_AllForOne", 13, "Heal_X_Value", TEAM, (Amount(42),)),
]


# --- Kinds of effects: how they look and sound -----------------------------------------------------------------------

@dataclass(frozen=True)
class Nature:
    name: str    # the end of effects/fight/NAME, SKILL_NAME and of the text SkillMessage_NAME
    sign: str    # over the head of whom it lasts on
    colour: str

    @property
    def effect(self):
        return "effects/fight/" + self.name.lower()

    @property
    def sound(self):
        return "SKILL_" + self.name


HEALING = Nature("Healing", "icon_heal", "#5FD08A")
DAMAGE = Nature("Damage", "icon_attack", "#FF8A3C")
DEFENCE = Nature("Defence", "icon_shield", "#5AA8F0")
LUCK = Nature("Luck", "icon_dice", "#F6C945")
ENERGY = Nature("Energy", "icon_perk", "#B77BEB")
HARM = Nature("Harm", "icon_defeat", "#F0527A")
NATURES = {
    HEALING: ("Heal_", "Revive_", "Raise_Max_HP"),
    DAMAGE: ("Raise_Damage", "Stack_Damage", "Add_X_Damage", "Raise_Fire_Rate", "Raise_X_Rarity"),
    DEFENCE: ("Change_Defense", "Raise_Defense", "Change_Dodge", "Raise_Dodge"),
    LUCK: ("Raise_Crit",),
    ENERGY: ("Raise_Energy", "Grant_Capo_Energy"),
    HARM: ("Reduce_Enemy_Health", "Fire_"),
}


def nature(effect):
    return next(kind for kind, beginnings in NATURES.items() if effect.startswith(beginnings))


# --- Skills of fights go off by themselves ----------------------------------------------------------------------------

@dataclass
class FightSkill:
    key: str         # of its text, after "Skill_"
    trigger: tuple   # what sets it off, to whom it has to happen, and the share that it may need
    effect: str
    target: str
    values: tuple    # with five stars: a whole perk. Shares begin with half of it
    people: tuple    # who has it. One skill each, and two for epic and legendary people and for bosses

    @property
    def id(self):
        return "Skill_" + self.key


BADLY_HURT = ("Health_Below_X_Percent", ME, .35)
FRIEND_FALLS = ("On_Death", "SelfTeam_Exclusive")
FIGHT_STARTS = ("Start_Of_Shootout", ME)
DODGES = ("On_Dodge", ME)
LANDS_CRITICAL = ("On_Crit_Hit", ME)
FRIEND_FIRES_PERK = ("On_Perk_Used", "SelfTeam_Exclusive")
TEAM_IS_HEALED = ("On_Capo_Healed", TEAM)

FIGHT_SKILLS = [
    # Enforcers take it badly.
    # No heal: whoever hits softly would bring him back above the limit for ever.
    FightSkill("WalkItOff", BADLY_HURT, "Raise_Damage_X_Percent_Heal_Y_Percent_Per_Bullet_Z_Seconds", ME,
               (Share(.4), Share(.3), 6), ("Tino Marrow", "Magnus Boone", "Don Ottavio")),
    FightSkill("PaddedEgo", BADLY_HURT, "Change_Defense_X_Percent_For_Y_Seconds", ME, (Share(.4), 8),
               ("Otis Pike", "Ivo Thorn", "Iron Greta")),
    FightSkill("NewShirt", BADLY_HURT, "Raise_Damage_X_Percent_For_Y_Seconds", ME, (Share(.6), 6),
               ("Bruno Slate", "Dino Brass", "Don Ottavio")),
    FightSkill("BigLunch", BADLY_HURT, "Raise_Max_HP_X_Percent_For_Y_Seconds", ME, (Share(.5), 10), ("Rocco Fenn", "Magnus Boone")),
    FightSkill("OwedMeMoney", FRIEND_FALLS, "Raise_Damage_X_Percent_For_Y_Seconds", ME, (Share(.6), 6),
               ("Dex Harrow", "Dino Brass", "Iron Greta")),
    FightSkill("ClosedRanks", FRIEND_FALLS, "Change_Defense_X_Percent_For_Y_Seconds", TEAM, (Share(.2), 8),
               ("Finn Kelso", "Ivo Thorn", "Aldo Graves")),
    FightSkill("NotMyFuneral", FRIEND_FALLS, "Heal_X_Percent", ME, (Share(.25),), ("Aldo Graves",)),
    # Hustlers have luck, and help it along.
    FightSkill("LightFeet", FIGHT_STARTS, "Raise_Dodge_X_Value_For_Y_Seconds", ME, (Share(50), 6),
               ("Mae Sable", "Colette Ash", "Ada Quill")),
    FightSkill("EarlyBird", FIGHT_STARTS, "Raise_Fire_Rate_X_Percent_For_Y_Seconds", ME, (Share(.8), 6),
               ("Poppy Rusk", "Gus Hollow", "Lena Voss", "The Stationmaster")),
    FightSkill("BeginnersLuck", FIGHT_STARTS, "Raise_Crit_Chance_X_Percent_For_Y_Seconds", ME, (Share(.25), 8),
               ("Percy Vane", "Nick Tallow", "Rex Solano", "Commodore Finch")),
    FightSkill("HotHand", LANDS_CRITICAL, "Raise_Fire_Rate_X_Percent_For_Y_Seconds", ME, (Share(.8), 6), ("Nick Tallow", "Rex Solano")),
    FightSkill("TakeABow", LANDS_CRITICAL, "Raise_Dodge_X_Value_For_Y_Seconds", ME, (Share(50), 6),
               ("Sal Brandt", "Lena Voss", "Sabine Onyx", "Commodore Finch")),
    FightSkill("MissedASpot", DODGES, "Raise_Crit_Chance_X_Percent_For_Y_Seconds", ME, (Share(.25), 8), ("Colette Ash", "Ada Quill")),
    FightSkill("ReturnToSender", DODGES, "Raise_Fire_Rate_X_Percent_For_Y_Seconds", ME, (Share(.8), 6),
               ("Sabine Onyx", "The Stationmaster")),
    # Negotiators turn what others do into a deal for all.
    FightSkill("FindersFee", FRIEND_FIRES_PERK, "Raise_Energy_Rate_X_Percent_For_Y_Seconds", TEAM, (Share(1), 10),
               ("Walt Grimm", "Vera Lanza", "Orson Vale", "Lady Roulette")),
    FightSkill("GroupDiscount", FRIEND_FIRES_PERK, "Heal_X_Percent", TEAM, (Share(.08),),
               ("Vera Lanza", "Cyrus Alder", "Old Frost", "Aunt Augusta")),
    FightSkill("PepTalk", FRIEND_FIRES_PERK, "Raise_Damage_X_Percent_For_Y_Seconds", TEAM, (Share(.25), 6),
               ("Etta Bloom", "Zora Night", "Cyrus Alder", "Lady Roulette", "Aunt Augusta")),
    FightSkill("SecondHelping", TEAM_IS_HEALED, "Heal_X_Percent", "TriggerTarget", (Share(.08),), ("Ines Balm", "Amos Reed", "Nonna Bice")),
    FightSkill("GoodNews", TEAM_IS_HEALED, "Raise_Damage_X_Percent_For_Y_Seconds", TEAM, (Share(.25), 6),
               ("Dot Lark", "Zora Night", "Orson Vale", "Old Frost")),
    FightSkill("GetWellCard", TEAM_IS_HEALED, "Raise_Energy_Rate_X_Percent_For_Y_Seconds", TEAM, (Share(1), 10),
               ("Milo Penn", "Amos Reed", "Nonna Bice")),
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
    Item("Gear_ReadingGlasses", "Rare", (("Raise_Crit_Chance_X_Percent_For_Y_Seconds", Share(.03), FOREVER),)),
    Item("Gear_BrassKnuckles", "Rare", (("Raise_Damage_X_Percent_For_Y_Seconds", Share(.06), FOREVER),)),
    Item("Gear_PaddedVest", "Rare", (("Change_Defense_X_Percent_For_Y_Seconds", Share(.04), FOREVER),)),
    Item("Gear_SilkGloves", "Epic", (("Raise_Fire_Rate_X_Percent_For_Y_Seconds", Share(.08), FOREVER),)),
    Item("Gear_Cookbook", "Epic", (("Raise_Max_HP_X_Percent_For_Y_Seconds", Share(.12), FOREVER),)),
    Item("Gear_LoadedDice", "Epic", (("Raise_Crit_Damage_X_Percent_For_Y_Seconds", Share(1.5), FOREVER),)),
    Item("Gear_PocketEspresso", "Legendary",
         (("Raise_Energy_Rate_X_Percent_For_Y_Seconds", Share(.2), FOREVER),
          ("Raise_Fire_Rate_X_Percent_For_Y_Seconds", Share(.15), FOREVER))),
    Item("Gear_SmokingJacket", "Legendary",
         (("Raise_Max_HP_X_Percent_For_Y_Seconds", Share(.1), FOREVER),
          ("Raise_Dodge_X_Value_For_Y_Seconds", Share(5), FOREVER))),
    Item("Gear_FamilyRing", "Legendary",
         (("Raise_Damage_X_Percent_For_Y_Seconds", Share(.1), FOREVER),
          ("Raise_Crit_Chance_X_Percent_For_Y_Seconds", Share(.03), FOREVER))),
]

PROFIT, SPEED, PRICE = "Raise_Profit_By_X", "Raise_Profit_Speed_By_X", "Reduce_Building_Upgrade_Cost_By_X"
# Time and price are worth little, so rarer gifts save them beside the profit of the rarity below.
GIFTS = [
    Item("Gift_TiePin", "Common", ((PROFIT, Share(.1)),)),
    Item("Gift_PocketWatch", "Common", ((SPEED, Share(.02)),)),
    Item("Gift_FountainPen", "Common", ((PRICE, Share(.02)),)),
    Item("Gift_BoxOfPralines", "Rare", ((PROFIT, Share(.15)),)),
    Item("Gift_CuckooClock", "Rare", ((PROFIT, Share(.1)), (SPEED, Share(.03)))),
    Item("Gift_CigarBox", "Rare", ((PROFIT, Share(.1)), (PRICE, Share(.03)))),
    Item("Gift_SilkScarf", "Epic", ((PROFIT, Share(.2)),)),
    Item("Gift_Parrot", "Epic", ((PROFIT, Share(.15)), (SPEED, Share(.04)))),
    Item("Gift_ChampagneBucket", "Epic", ((PROFIT, Share(.15)), (PRICE, Share(.04)))),
    Item("Gift_GoldenGoose", "Legendary", ((PROFIT, Share(.3)),)),
    Item("Gift_RaceHorse", "Legendary", ((PROFIT, Share(.2)), (SPEED, Share(.05)))),
    Item("Gift_MayorsPortrait", "Legendary", ((PROFIT, Share(.2)), (PRICE, Share(.05)))),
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
