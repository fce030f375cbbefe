"""Reads the pages of the cities. How they are written is told by content/cities/README.md."""
import re
import shlex
import sys
from dataclasses import dataclass, field
from pathlib import Path

TOOLS = Path(__file__).resolve().parents[1]
sys.path += [str(TOOLS), str(TOOLS / "family")]
from content import exists, read_file
from houses import HOUSES
from people import BOSSES, PEOPLE

SIDES = {"right": 180, "down": -90}  # where a front looks: along the map's rows, or down its columns
CLASSES = ("Enforcer", "Hustler", "Negotiator")
CARDS = ("city", "family", "deeds")  # of missions
COLORS = re.findall(r'"(\w+)": "#', read_file("theme.json"))
PLACES, ROOMS = 4, 3                 # for rivals in a room, and rooms in a fight


class Mistake(SystemExit):
    """Ends the script, and tells where something is wrong. All lines below are "FILE:LINE"."""
    def __init__(self, line, text):
        super().__init__(f"{line}: {text}")


@dataclass
class Business:
    line: str
    letter: str
    name: str
    sign: str
    floors: int
    side: str
    colors: list
    politician: str = None
    place: tuple = None   # on the map
    house: str = "Gunsmith"  # all others get theirs, and the rest, with their trade
    capos: str = "Enforcer"
    automation: int = 0
    interval: float = 0
    pays: float = 0
    upgrade: float = 0
    price: float = None   # none: it is won
    fight: "Fight" = None

    @property
    def is_for_sale(self):
        return self.house != "Gunsmith"


@dataclass
class Fight:
    line: str
    people: int
    roses: int
    power: float
    rooms: list           # how many rivals wait in each, besides the boss,
    has_boss: bool        # who stands in the last one
    perks: bool = True
    health: float = None  # none: as the rule in fights.py has it
    damage: float = 1


@dataclass
class Mission:
    line: str
    number: int           # saves know it by this one
    sign: str
    pay: str


@dataclass
class Pace:
    """What benchmarks/pace expects."""
    stay: tuple
    unit: str
    people: int
    power: tuple          # against the rivals'


@dataclass
class Page:
    file: Path
    settings: dict = field(default_factory=dict)    # name: (line, words)
    rows: list = field(default_factory=list)        # of the map: (line, letters)
    businesses: dict = field(default_factory=dict)  # by letter
    trades: list = field(default_factory=list)      # those that can be had, in their order
    missions: dict = field(default_factory=dict)    # by card

    @property
    def number(self):
        return int(self.words("city")[0])

    @property
    def name(self):
        return self.words("city")[1]

    @property
    def table(self):
        return "City_" + key(self.name)

    @property
    def fights(self):
        return [b.fight for b in self.trades if b.fight]

    @property
    def ordered(self):
        """All businesses as the tables have them."""
        return self.trades + [b for b in self.businesses.values() if not b.is_for_sale]

    def line(self, name):
        return self.settings.get(name, (f"{self.file}:1",))[0]

    def has(self, name):
        return name in self.settings

    def words(self, name):
        if not self.has(name):
            raise Mistake(self.line(name), f'"{name}" is missing')
        return self.settings[name][1]

    def word(self, name):
        return self.words(name)[0]

    def value(self, name):
        return number(self.line(name), self.word(name))

    def person(self, name, people):
        """Whom the page names."""
        wanted = self.word(name)
        person = next((p for p in people if p.name == wanted), None)
        if not person:
            raise Mistake(self.line(name), f'tools/family/people.py has no "{wanted}" among {", ".join(p.name for p in people)}')
        return person

    @property
    def boss(self):
        """None where nobody rules."""
        if not self.has("boss"):
            return None
        boss = self.person("boss", BOSSES)
        if boss.number != self.number:
            raise Mistake(self.line("boss"), f"{boss.name} rules city {boss.number}")
        return boss

    @property
    def reward(self):
        """Who comes along when the city is finished; none in the last one."""
        return self.person("reward", PEOPLE) if self.has("reward") else None

    @property
    def pace(self):
        text = " ".join(self.words("pace"))
        match = re.fullmatch(r"([\d.]+)-([\d.]+) (minutes|days), (\d+) people, power ([\d.]+)-([\d.]+)", text)
        if not match:
            raise Mistake(self.line("pace"), '"pace" reads like: 1.5-2.6 days, 16 people, power 0.9-1.15')
        low, high, unit, people, weak, strong = match.groups()
        return Pace((float(low), float(high)), unit, int(people), (float(weak), float(strong)))

    @property
    def place(self):
        """On the don's maps: which one, where, and three businesses that stand there."""
        name, *at = self.words("place")
        self.template("place", "templates/map/{}.json")
        if len(at) != 5:
            raise Mistake(self.line("place"), "a place is a map, how far it lies to the right and up, and the letters of three businesses")
        return (name, *(number(self.line("place"), word) for word in at[:2]),
                [self.business(self.line("place"), letter) for letter in at[2:]])

    def template(self, name, address):
        """Of what the page names by a word: "templates/street/{}.json"."""
        file = address.format(self.word(name))
        if not exists(file):
            raise Mistake(self.line(name), f"there is no content/{file}")
        return file.removeprefix("templates/").removesuffix(".json")

    def letter(self, x, z):
        return self.rows[x][1][z] if 0 <= x < len(self.rows) and 0 <= z < len(self.rows[0][1]) else None

    def business(self, line, letter):
        if letter not in self.businesses:
            raise Mistake(line, f'no business above has the letter "{letter}"')
        return self.businesses[letter]


def key(name):
    """As ids have it: TheAnchorClub."""
    return "".join(letter for letter in name.replace("'", "").title() if letter.isalnum())


def number(line, word, kind=float):
    try:
        return kind(word)
    except ValueError:
        raise Mistake(line, f'"{word}" is no {"whole " if kind is int else ""}number')


def check_colors(line, words):
    for word in words:
        if word not in COLORS and not re.fullmatch("#[0-9A-Fa-f]{6}", word):
            raise Mistake(line, f'"{word}" is neither a colour like #F4DFA8 nor one of content/theme.json')


# --- Lines --------------------------------------------------------------------------------------------------------------


def read_business(page, line, words):
    if len(words) != 8:
        raise Mistake(line, "a business has a letter, a name, a sign, floors, a side and three colours")
    letter, name, sign, floors, side, *colors = words
    if not (len(letter) == 1 and letter.isupper()) or letter in page.businesses:
        raise Mistake(line, f'"{letter}" is no free capital letter')
    if floors not in ("0", "1", "2"):
        raise Mistake(line, "a house has 0, 1 or 2 floors above the shop: higher ones hide others")
    if side not in SIDES:
        raise Mistake(line, f'a door is at the side {" or ".join(SIDES)}, where the player sees it')
    check_colors(line, colors)
    page.businesses[letter] = Business(line, letter, name, sign, int(floors), side, colors)


def read_trade(page, line, words):
    if len(words) not in (7, 8):
        raise Mistake(line, "a trade has a letter, a house, a class of people, their levels, seconds, pay, "
                            "the price of a level, and its own unless it is won")
    letter, house, capos, automation, interval, pays, upgrade, *price = words
    business = page.business(line, letter)
    if house not in HOUSES:
        raise Mistake(line, f'there is no house "{house}": there are {", ".join(HOUSES)}')
    if capos not in CLASSES:
        raise Mistake(line, f'nobody is a "{capos}": there are {", ".join(CLASSES)}')
    if business in page.trades:
        raise Mistake(line, f"{business.name} has a trade")
    business.house, business.capos, business.automation = house, capos, number(line, automation, int)
    business.interval, business.pays, business.upgrade = (number(line, word) for word in (interval, pays, upgrade))
    business.price = number(line, price[0]) if price else None
    page.trades.append(business)


def read_fight(page, line, words):
    if len(words) < 5:
        raise Mistake(line, "a fight has a letter, people who may go, roses, the rivals' power, and how many wait in each room")
    letter, people, roses, power, rooms, *more = words
    business = page.business(line, letter)
    if business.price is not None or business not in page.trades:
        raise Mistake(line, f"{business.name} is not won, but bought")
    is_list = re.fullmatch(r"([1-9]/)*([1-9]|boss(\+\d)?)", rooms)
    amounts = [int(amount.removeprefix("boss") or 0) for amount in rooms.split("/")] if is_list else []
    has_boss = "boss" in rooms
    if not amounts or len(amounts) > ROOMS or max(amounts) > PLACES or has_boss and amounts[-1] == PLACES:
        raise Mistake(line, f'rooms read like 4/4/boss+2: {ROOMS} at most, with {PLACES} rivals')
    fight = Fight(line, number(line, people, int), number(line, roses, int), number(line, power), amounts, has_boss)
    while more:
        name = more.pop(0)
        if name == "plain":
            fight.perks = False
        elif name in ("health", "damage") and more:
            setattr(fight, name, number(line, more.pop(0)))
        else:
            raise Mistake(line, f'a fight may be "plain", or have "health" or "damage" with a number, but not "{name}"')
    business.fight = fight


def read_politician(page, line, words):
    if len(words) != 2:
        raise Mistake(line, "a politician has the letter of his business and a name")
    letter, name = words
    if not exists(f"templates/politicians/{name}.json"):
        raise Mistake(line, f'there is no politician "{name}" in content/templates/politicians')
    page.business(line, letter).politician = name


LINES = {"business": read_business, "trade": read_trade, "fight": read_fight, "politician": read_politician}
COLORED = ("pavement", "kerb", "road", "line", "leaves", "lawn", "town", "water", "beach")
SETTINGS = ("city", "cash", "multiplier", "growth", "level", "boss", "reward", "pace", "place", "loading", "camera",
            "hour", "weather", "heard", "traffic", "passes", "corner", "washing", *COLORED)


def read_map_row(page, line, text):
    page.rows.append((line, text.split()))
    if len(page.rows[-1][1]) != len(page.rows[0][1]):
        raise Mistake(line, f"{len(page.rows[-1][1])} blocks, but the first row of the map has {len(page.rows[0][1])}")


def read_missions(page, line, text, card):
    """"3+ r20", or "49: Garden g5" for one that came later and stands between the others."""
    for mission in filter(None, text.split(",")):
        match = re.fullmatch(r"\s*(?:(\d+): )?(\S+) (\S.*?)\s*", mission)
        if not match:
            raise Mistake(line, f'"{mission.strip()}" has no pay')
        own, sign, pay = match.groups()
        page.missions[card].append(Mission(line, own and int(own), sign, pay))


def read_line(page, line, text):
    """Gives back who reads the lines below that begin with a space."""
    try:
        name, *words = shlex.split(text)
    except ValueError:
        raise Mistake(line, "a quotation mark is missing")
    if name == "map" and not words:
        return read_map_row
    if name == "missions":
        if len(words) != 1 or words[0] not in CARDS or words[0] in page.missions:
            raise Mistake(line, f'missions stand on the cards {", ".join(CARDS)}, each of them once')
        page.missions[words[0]] = []
        return lambda page, line, text: read_missions(page, line, text, words[0])
    if name in LINES:
        LINES[name](page, line, words)
    elif name not in SETTINGS:
        raise Mistake(line, f'nobody knows "{name}": there are {", ".join([*SETTINGS, "map", "missions", *LINES])}')
    elif not words:
        raise Mistake(line, f'"{name}" needs a value')
    else:
        if name in COLORED:
            check_colors(line, words)
        page.settings[name] = line, words
    return None


def read(file):
    page, read_below = Page(file), None
    for line, text in enumerate(file.read_text().splitlines(), 1):
        line = f"{file}:{line}"
        if not text.strip() or text.startswith("#"):
            continue
        if not text.startswith(" "):
            read_below = read_line(page, line, text)
        elif read_below:
            read_below(page, line, text)
        else:
            raise Mistake(line, "only what belongs to a map or to missions begins with a space")
    check(page)
    return page


def check(page):
    """What no line can say alone."""
    if len(page.words("city")) != 2 or not page.word("city").isdigit():
        raise Mistake(page.line("city"), "a city has a number and a name")
    for line, letters in page.rows:
        for letter in filter(str.isupper, letters):
            if letter not in page.businesses:
                raise Mistake(line, f'no business has the letter "{letter}"')
    for business in page.businesses.values():
        places = [(x, z) for x, (_, letters) in enumerate(page.rows) for z, letter in enumerate(letters) if letter == business.letter]
        if len(places) != 1:
            raise Mistake(business.line,
                          f"{business.name} is not on the map" if not places
                          else f"{business.name} stands in {len(places)} places")
        business.place = places[0]
        if business.is_for_sale and business.price is None and not business.fight:
            raise Mistake(business.line, f"{business.name} has neither a price nor a fight")
    others = [b for b in page.businesses.values() if b not in page.trades]
    if len(others) != 1:
        raise Mistake(others[-1].line if others else page.line("city"), "each business has a trade, and only the gunsmith has none")
    for fight in page.fights:
        if fight.has_boss and not page.boss:
            raise Mistake(fight.line, "this city has no boss")
    for card in CARDS:
        if card not in page.missions:
            raise Mistake(page.line("city"), f'"missions {card}" are missing')
    count_missions(page)


def count_missions(page):
    """One after the other; who has a number keeps it."""
    everybody = [mission for card in CARDS for mission in page.missions[card]]
    for i, mission in enumerate((m for m in everybody if not m.number), 1):
        mission.number = i
    taken = set()
    for mission in everybody:
        if mission.number in taken:
            raise Mistake(mission.line, f'"{mission.sign}" and another mission have the number {mission.number}')
        taken.add(mission.number)


def in_their_order(pages):
    pages = sorted(pages, key=lambda page: page.number)
    for i, page in enumerate(pages, 1):
        if page.number != i:
            raise Mistake(page.line("city"), f"{page.name} has the number {page.number}, but is city {i}")
    return pages
