"""Everybody who can join the family, the bosses of the cities, the debtors, and the politicians.

From this list the build makes the portraits (tools/pictures/portraits.py), the figures (figures.py) and the rows of
"Capo_List" (tables.py).
"""
from dataclasses import dataclass

CREAM, BRASS, ROSE, INK = "#F3E6C8", "#C9A052", "#C8435A", "#131826"
CRIMSON = "#A3283C"  # of rivals
SKIN = {"pale": "#F0C8A4", "fair": "#E4B48C", "olive": "#CF9A6C", "tan": "#B67E52", "brown": "#8E5B3A", "dark": "#6A4229"}
HAIR = {"black": "#241C20", "brown": "#4A2E1E", "chestnut": "#74421F", "ginger": "#B5552A", "blond": "#D9A95A",
        "grey": "#8E8C8C", "white": "#D8D3C8"}


@dataclass
class Person:
    number: int         # saves know people by it: never give it to somebody else
    name: str
    trade: str
    unit_class: str     # an enforcer could carry the piano, a hustler would sell it, a negotiator owns the house
    rarity: str
    skill: str          # what the trade is good for: one of IDLE_SKILLS in things.py
    skin: str
    face: str
    clothes: tuple      # the cut, then its colours
    hair: tuple = ("short", "brown")
    hat: tuple = None   # the shape, then colours of felt, band and feather
    slant: int = 0      # of the hat
    look: tuple = ("calm", "flat", "straight", "flat")  # eyes, brows, nose, mouth
    beard: tuple = None
    things: tuple = ()
    width: int = None   # of the shoulders, where the clothes aren't worn as they were cut
    woman: bool = False
    id_format = "CapoData_{:03}"
    is_rival = False    # and wears a crimson scarf

    @property
    def id(self):
        return self.id_format.format(self.number)

    @property
    def picture(self):
        number = (self.number - 1) % 8 + 1 if self.number <= 32 else self.number  # the first were eight a rarity
        return f"S_Icn_Capo_{self.rarity}_{number:03}"

    @property
    def template(self):
        return "people/family/" + self.name.replace(" ", "")


@dataclass
class Boss(Person):
    level: int = 1
    weapon: str = "Old Faithful"
    id_format = "CapoData_Boss_{:03}"  # the number of the city
    is_rival = True

    @property
    def picture(self):
        return f"S_Icn_Capo_Boss_{self.number:03}"


@dataclass
class Debtor(Person):
    """Comes back stronger each time, so his level stands in the row of the fight. His skill is one of fights."""
    id_format = "CapoData_Debtor_{:03}"  # the stage of the ladder
    is_rival = True

    @property
    def picture(self):
        return f"S_Icn_Capo_Debtor_{self.number:03}"


@dataclass
class Politician(Person):
    """Works for the city, and a little for whoever pays."""
    @property
    def picture(self):
        return f"S_Icn_Politician_{self.name}"


E, H, N = "Enforcer", "Hustler", "Negotiator"

PEOPLE = [
    Person(1, "Tino Marrow", "docker", E, "Common", "Cafe", "olive", "round", ("braces", "#D8CBB0", "#7A4A2A"),
           ("short", "brown"), ("flat", "#6E6250"), -6, ("calm", "thick", "broad", "smile"), ("stubble", "#000000")),
    Person(2, "Otis Pike", "mechanic", E, "Common", "Garage", "brown", "heavy", ("leather", "#4A3428", "#C8B890"),
           ("bald", "black"), look=("hard", "angry", "broad", "frown"), beard=("goatee", "black"), things=("eye_scar",)),
    Person(3, "Poppy Rusk", "baker", H, "Common", "Pasta", "pale", "oval", ("blouse", CREAM, "#5E7A52"),
           ("waves", "ginger"), look=("wide", "arched", "button", "smile"), things=("freckles",), woman=True),
    Person(4, "Gus Hollow", "hotel porter", H, "Common", "Lodgings", "fair", "square", ("waistcoat", "#5B4A3A", "#2F7F7B"),
           ("short", "white"), ("driver", "#39424F", "#232A36"), 3, ("calm", "thick", "long", "flat"), ("walrus", "white"), ("wrinkles",)),
    Person(5, "Bruno Slate", "butcher", E, "Common", "Hospitality", "tan", "heavy", ("turtleneck", "#8C3B32"),
           ("short", "black"), look=("hard", "thick", "broad", "flat"), beard=("stubble", "#000000"), things=("plaster",)),
    Person(6, "Dot Lark", "record seller", N, "Common", "Vinyl_Store", "fair", "heart", ("dress", "#2F7F7B", CREAM),
           ("bob", "blond"), look=("lashes", "arched", "button", "red"), things=("blush",), woman=True),
    Person(7, "Finn Kelso", "sailor and stage hand", E, "Common", "Theatre", "pale", "square", ("turtleneck", "#2E4058"),
           ("short", "ginger"), ("beret", "#2A3142"), 4, ("sly", "thick", "broad", "flat"), ("full", "ginger")),
    Person(8, "Milo Penn", "pharmacist's clerk", N, "Common", "Pharmacy", "olive", "long", ("waistcoat", "#6E6A48", "#8C3B32"),
           ("parted", "chestnut"), look=("wide", "sad", "long", "frown"), things=("glasses",)),

    Person(9, "Sal Brandt", "head waiter", H, "Rare", "Pasta", "fair", "square", ("suit", "#4A3A46"),
           ("short", "black"), ("fedora", "#5C4654", BRASS), 4, beard=("pencil", "black"), things=("rose",)),
    Person(10, "Etta Bloom", "singer", N, "Rare", "Vinyl_Store", "dark", "oval", ("dress", "#C48B2C", CREAM),
           ("afro", "black"), look=("lashes", "arched", "broad", "red"), things=("hoops",), woman=True),
    Person(11, "Walt Grimm", "store detective", N, "Rare", "Retail", "olive", "long", ("trench_coat", "#A88A5C", "#3A2E2A"),
           ("short", "grey"), ("homburg", "#6B5638", "#2E2620"), -3, ("sly", "flat", "hooked", "flat"), ("chevron", "grey"), ("wrinkles",)),
    Person(12, "Percy Vane", "travelling salesman", H, "Rare", "Lodgings", "pale", "oval", ("suit", "#D9C9A4", "#2F7F7B", "#F8F0DC"),
           ("short", "blond"), ("boater", "#E8CF94", ROSE), 7, ("calm", "arched", "straight", "grin"), things=("rose",)),
    Person(13, "Ines Balm", "pharmacist", N, "Rare", "Pharmacy", "tan", "heart", ("blouse", "#F1E2C4", "#7E2E3E"),
           ("updo", "brown"), look=("calm", "flat", "straight", "pout"), things=("glasses", "earrings"), woman=True),
    Person(14, "Rocco Fenn", "barman", E, "Rare", "Hospitality", "fair", "heavy", ("waistcoat", "#7A3E2E", "#C9A052"),
           ("short", "chestnut"), ("bowler", "#33302E", "#8C3B32"), -4, ("calm", "thick", "broad", "smile"), ("chops", "chestnut")),
    Person(15, "Mae Sable", "dancer", H, "Rare", "Nightlife", "pale", "heart", ("dress", "#8E2C48"),
           ("waves", "brown"), ("wide", "#3A2A34", ROSE), -5, ("lashes", "arched", "straight", "red"), things=("pearls",),
           woman=True),
    Person(16, "Dex Harrow", "getaway driver", E, "Rare", "Utility", "brown", "oval", ("turtleneck", "#1E2232", "#9A5A32"),
           ("curly", "black"), look=("calm", "flat", "broad", "smirk"), things=("dark_glasses",)),

    Person(17, "Vera Lanza", "furrier", N, "Epic", "Retail", "pale", "heart", ("fur_coat", "#8A6A54", ROSE),
           ("bob", "black"), ("cloche", "#9C2A48", "#E9B0A8"), 0, ("lashes", "arched", "button", "red"), things=("mole", "pearls"),
           woman=True),
    Person(18, "Nick Tallow", "card sharp", H, "Epic", "Nightlife", "tan", "oval", ("pinstripe", "#2E3A4E", "#2F9F8B"),
           ("short", "black"), ("trilby", "#2E3A4E", CREAM, ROSE), -7, ("sly", "flat", "long", "gold"), things=("toothpick",)),
    Person(19, "Zora Night", "fortune teller", N, "Epic", "Theatre", "olive", "oval", ("dress", "#1F6E6A", "#F6C945"),
           ("long", "black"), ("turban", "#C48B2C", "#C8435A"), 0, ("lashes", "arched", "hooked", "pout"), things=("earrings",),
           woman=True),
    Person(20, "Ivo Thorn", "night watchman", E, "Epic", "Lodgings", "fair", "square",
           ("trench_coat", "#3E4A44", "#A9503C"), ("short", "brown"), ("fedora", "#2E3834", "#8E7A4A"), 6,
           ("hard", "flat", "straight", "frown"), ("stubble", "#000000"), ("patch", "scar")),
    Person(21, "Lena Voss", "bandleader", H, "Epic", "Nightlife", "pale", "oval", ("tuxedo", "#1B1E2C", ROSE),
           ("fringe", "black"), look=("sly", "arched", "straight", "red"), things=("holder",), width=80, woman=True),
    Person(22, "Dino Brass", "pit boss", E, "Epic", "Casino", "olive", "heavy", ("pinstripe", "#7A2A34", "#E0A030"),
           ("short", "black"), ("homburg", "#4A1C26", "#E0A030"), 3, ("sly", "thick", "broad", "flat"),
           ("pencil", "black"), ("cigar", "kerchief"), 106),
    Person(23, "Colette Ash", "art forger", H, "Epic", "Cafe", "fair", "heart", ("turtleneck", "#2A2E3E", "#C48B2C"),
           ("long", "blond"), ("beret", "#B5383E"), -2, ("lashes", "arched", "button", "red"), things=("blush",), width=80,
           woman=True),
    Person(24, "Amos Reed", "doctor", N, "Epic", "Pharmacy", "dark", "long", ("suit", "#EADFC4", "#2F7F7B", "#26303F"),
           ("short", "black"), look=("calm", "flat", "broad", "smirk"), beard=("goatee", "black"), things=("gold_glasses", "rose")),

    Person(25, "Cyrus Alder", "retired judge", N, "Legendary", "Utility", "fair", "long", ("tuxedo", "#1E2232"),
           ("slick", "white"), look=("hard", "thick", "hooked", "flat"), beard=("handlebar", "white"), things=("monocle", "rose")),
    Person(26, "Ada Quill", "gossip columnist", H, "Legendary", "Nightlife", "pale", "oval",
           ("dress", "#27203A", "#C9A052"), ("waves", "white"), ("wide", "#27203A", "#9A5BD0"), 6,
           ("sly", "arched", "straight", "red"), things=("pearls", "holder", "wrinkles"), woman=True),
    Person(27, "Aldo Graves", "undertaker", E, "Legendary", "Garage", "olive", "heavy",
           ("pinstripe", "#1C202C", "#9C2A40"), ("short", "grey"), ("fedora", "#1F2330", "#8E8C8C"), -4,
           ("hard", "thick", "hooked", "flat"), ("chevron", "grey"), ("wrinkles", "cigar", "rose"), 106),
    Person(28, "Orson Vale", "magician", N, "Legendary", "Theatre", "pale", "long", ("tuxedo", "#3A1E3E", "#F6C945"),
           ("short", "black"), ("top", "#2A1A30", "#C8435A"), -6, ("sly", "arched", "long", "smirk"), ("goatee", "black"), ("monocle",)),
    Person(29, "Sabine Onyx", "hotelier", H, "Legendary", "Lodgings", "brown", "heart", ("dress", "#E8DCC0", "#2F7F7B"),
           ("short", "black"), ("turban", "#1F6E6A", "#F6C945"), 0, ("lashes", "arched", "broad", "red"), things=("hoops", "pearls"),
           woman=True),
    Person(30, "Rex Solano", "record producer", H, "Legendary", "Vinyl_Store", "tan", "square",
           ("suit", "#F1E6CC", "#1E2232", "#9C2A40"), ("short", "black"), ("fedora", "#EFE2C2", "#1E2232"), 5,
           ("calm", "flat", "straight", "smirk"), ("pencil", "black"), ("dark_glasses", "rose")),
    Person(31, "Nonna Bice", "everybody's grandmother", N, "Legendary", "Pasta", "fair", "round", ("turtleneck", "#3A3F55", "#6E2E48"),
           ("updo", "grey"), look=("calm", "sad", "button", "smile"), things=("gold_glasses", "wrinkles", "scarf", "blush"), width=84,
           woman=True),
    Person(32, "Magnus Boone", "casino director and strongman", E, "Legendary", "Casino", "dark", "heavy", ("tuxedo", "#7E1F30"),
           ("bald", "grey"), look=("hard", "thick", "broad", "gold"), beard=("full", "grey"), things=("medal",), width=104),
]

# One for each city from the second on; the first city is still nobody's. The order is the cities'.
BOSSES = [
    Boss(2, "Don Ottavio", "king of the market", E, "Epic", None, "tan", "heavy", ("fur_coat", "#4A3A34", "#8E2C36"),
         ("slick", "black"), look=("hard", "angry", "hooked", "frown"), beard=("walrus", "black"),
         things=("eye_scar", "cigar", "medal"), width=108, level=7, weapon="Door Opener"),
    Boss(3, "Lady Roulette", "owner of the night", N, "Legendary", None, "pale", "heart",
         ("fur_coat", "#E9E2D4", "#6A2A7E"), ("waves", "ginger"), ("top", "#F1E6D2", "#9A5BD0"), 7,
         ("sly", "arched", "straight", "pout"), things=("monocle", "earrings", "pearls"), woman=True,
         level=11, weapon="Ladyfinger"),
    Boss(4, "Commodore Finch", "commodore of the promenade, who has never been at sea", H, "Epic", None, "fair",
         "round", ("uniform", "#F4EFE2", "#E0B050"), ("short", "white"), ("driver", "#F8F3E6", "#26304A"), -4,
         ("wide", "thick", "broad", "frown"), ("whiskers", "white"), ("medals", "blush"), width=100, level=7,
         weapon="Applause"),
    Boss(5, "Iron Greta", "forewoman of the furnaces, who tests iron with her teeth", E, "Epic", None, "fair", "oval",
         ("apron", "#7A4E32", "#8696A2"), ("plait", "grey"), look=("hard", "arched", "straight", "smirk"),
         things=("goggles", "wrinkles", "hoops"), width=100, woman=True, level=13, weapon="Brass Band"),
    Boss(6, "Old Frost", "keeper of the gate and of all its keys", N, "Epic", None, "pale", "long",
         ("fur_coat", "#7E6A5E", "#4A3A3E"), ("short", "white"), ("fur", "#8E7A6C", "#9C2A3C"), 3,
         ("sly", "thick", "hooked", "flat"), ("icicles", "white"), ("keys", "wrinkles"), width=108, level=22,
         weapon="Quiet Neighbour"),
    Boss(7, "The Stationmaster", "stationmaster, by whom clocks are set", H, "Legendary", None, "brown", "long",
         ("uniform", "#2E6A50", "#E0B050"), ("short", "black"), ("driver", "#C8353E", "#7A1E28"), 3,
         ("hard", "flat", "long", "flat"), ("handlebar", "black"), ("watch",), width=96, level=27,
         weapon="The Auditor"),
    Boss(8, "Aunt Augusta", "aunt of everybody who counts", N, "Legendary", None, "olive", "square",
         ("blouse", "#3A3444", "#1E1A26"), ("waves", "grey"), ("flat", "#6E6250"), -6,
         ("hard", "arched", "hooked", "red"), None, ("pearls", "earrings", "wrinkles"), width=88, woman=True,
         level=34, weapon="Last Word"),
]

# One for each stage of the ladder of debts (tools/city/debts.py), in its order.
DEBTORS = [
    Debtor(1, "Lefty Crumb", "borrower of umbrellas", H, "Rare", "Skill_LightFeet", "pale", "long", ("trench_coat", "#5C6A4A", "#C48B2C"),
           ("short", "ginger"), ("flat", "#7A6A4A"), 9, ("wide", "sad", "hooked", "frown"), ("stubble", "#000000"), ("toothpick",)),
    Debtor(2, "Chef Bonbon", "cook", E, "Rare", "Skill_BigLunch", "fair", "heavy", ("waistcoat", "#EFE6D2", "#C8435A"),
           ("short", "black"), ("top", "#F8F2E2", "#DCCFB4"), -5, ("sly", "thick", "broad", "smile"),
           ("handlebar", "black"), ("blush",), 108),
    Debtor(3, "Big Parcel", "keeper of the warehouse", E, "Rare", "Skill_PaddedEgo", "brown", "square",
           ("braces", "#8FA3B0", "#7A4A2A"), ("short", "black"), ("driver", "#7A5232", "#3A2A20"), 4,
           ("calm", "thick", "broad", "flat"), ("full", "black"), ("plaster",), 108),
    Debtor(4, "Half-Price Harvey", "salesman", H, "Rare", "Skill_BeginnersLuck", "tan", "oval", ("pinstripe", "#C48B2C", "#2F7F7B"),
           ("slick", "brown"), ("boater", "#E8CF94", "#2F7F7B"), -8, ("sly", "arched", "long", "gold"), ("pencil", "black"), ("kerchief",)),
    Debtor(5, "Lucky Lou", "gambler", H, "Rare", "Skill_HotHand", "olive", "round", ("suit", "#3F7050", "#F6C945"),
           ("curly", "black"), ("trilby", "#2E5A40", "#F6C945", "#C8435A"), 6, ("calm", "thick", "broad", "gold"), None,
           ("dark_glasses", "medal")),
    Debtor(6, "Professor Nod", "professor of something", N, "Rare", "Skill_GetWellCard", "pale", "long", ("suit", "#7A5A42", "#6E8A5C"),
           ("curly", "white"), None, 0, ("calm", "sad", "long", "flat"), ("chevron", "white"), ("glasses", "wrinkles"), 84),
    Debtor(7, "The Great Marvello", "illusionist", N, "Rare", "Skill_FindersFee", "brown", "heart",
           ("tuxedo", "#4A2A6E", "#F6C945"), ("short", "black"), ("turban", "#F1E6D2", "#9A5BD0"), 0,
           ("wide", "angry", "straight", "smirk"), ("handlebar", "black"), ("rose",)),
    Debtor(8, "Granny Ledger", "lender to the lenders", N, "Rare", "Skill_GroupDiscount", "fair", "heart",
           ("fur_coat", "#5A4A6A", "#2F7F7B"), ("bob", "white"), ("cloche", "#7E2E3E", "#C9A052"), 0,
           ("hard", "thick", "hooked", "frown"), None, ("gold_glasses", "pearls", "wrinkles"), woman=True),
]

POLITICIANS = [
    Politician(1, "Judge", "judge", E, "Common", None, "fair", "long", ("suit", "#1E1A26", "#F1E6D2", "#F1E6D2"),
               ("waves", "white"), look=("sly", "thick", "long", "smirk"), things=("gold_glasses", "wrinkles"), width=100),
    Politician(2, "Councillor", "councillor", N, "Common", None, "olive", "heavy", ("pinstripe", "#3A2A5A", "#C9A052"),
               ("slick", "grey"), ("homburg", "#4A3A6E", "#C9A052"), 6, ("sly", "arched", "broad", "gold"),
               ("handlebar", "grey"), ("cigar", "rose", "medal")),
]

names = [p.name for p in PEOPLE + BOSSES + DEBTORS]
assert len(set(names)) == len(names) and len({p.id for p in PEOPLE}) == len(PEOPLE)
