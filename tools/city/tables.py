"""Makes the tables of the cities and their businesses, and the sounds that these are known by.

How these figures play is told by build/play/benchmarks/pace; `./check` looks at it too.
"""
import json

from content import exists, read_file, table, write_file
from houses import HOUSES
from page import Mistake, key

MILESTONE = 20  # levels from one doubling of the payout to the next
CARDS_OF_A_PERSON = 20
LOADING = ("Default", "CityBrooklyn", "LittleItaly", "CityVegas")  # pictures of ScreenType


def cities(pages):
    rows = []
    for page in pages:
        weather = page.template("weather", "templates/effects/{}.json") if page.has("weather") else None
        loading = page.word("loading") if page.has("loading") else "Default"
        if loading not in LOADING:
            raise Mistake(page.line("loading"), f'there is no picture "{loading}": there are {", ".join(LOADING)}')
        camera = page.word("camera") if page.has("camera") else None
        if camera and not exists(f"settings/{camera}.json"):
            raise Mistake(page.line("camera"), f"there is no content/settings/{camera}.json")
        page.template("hour", "templates/city/City_{}_World.json")
        boss, reward = page.boss, page.reward
        story = f"{page.number:02}_{page.file.stem}"
        has_story = exists(f"stories/{story}.json")
        rows.append((page.name, f"City_{page.number:02}", f"CityName_{page.number:02}", loading,
                     f"cities/{page.file.stem}", camera, story if has_story else None, page.table, f"Mission_City_{page.number:02}",
                     page.value("cash"), page.value("multiplier"), boss and boss.id, weather, page.word("hour"),
                     reward and f"[FixedBriefcase| {reward.id}|{CARDS_OF_A_PERSON} |2]", None, None))
    table("City_List",
          {"name": "text", "id": "text", "locid": "key of a text", "loadingscreenid": "member of ScreenType",
           "prefabid": "template", "camerasettingsid": "text", "narrativeassetid": "text", "csvdataid": "table",
           "csvmissionid": "table", "startingcash": "number", "cashmultiplier": "number", "bosscapo": "row of Capo_Boss_List",
           "raintype": "text", "timeofday": "member of TimeOfDay", "cityreward_1": "text", "cityreward_2": "text",
           "cityreward_3": "text"},
          rows)


def places(pages):
    """Where the cities lie on the don's maps."""
    rows = []
    for page in pages:
        name, x, z, _ = page.place
        rows.append((f"City_{page.number:02}", name, x, z, f"places/{page.file.stem}"))
    table("City_Places", {"id": "text", "map": "text", "x": "number", "z": "number", "prefabid": "template"}, rows)


def plan(pages):
    """What benchmarks/pace expects."""
    table("City_Plan",
          {"id": "text", "unit": "text", "shortest": "number", "longest": "number", "people": "integer",
           "weakest": "number", "strongest": "number"},
          [(f"City_{page.number:02}", page.pace.unit, *page.pace.stay, page.pace.people, *page.pace.power)
           for page in pages])


COLUMNS = {"buildingnum": "text", "locid": "key of a text", "prefabid": "template", "buildingtypeicon": "text", "buildingcategoryicon": "text",
           "capotype": "member of Stats", "buildingtype": "member of BuildingType", "buildingcategory": "member of BuildingCategory",
           "automationlevel": "fixed integer", "cashrate": "number from 1", "rewardbase": "number", "rewardmilestonerate": "integer from 5",
           "rewardmilestonemultiplier": "number from 1", "costpurchase": "number", "costbase": "number", "costcoeffecient": "number from 1 to 2",
           "costoffset": "number", "costmultiplier": "number", "costdropoffvalue": "number", "slotdata": "text", "shootoutid": "text",
           "shootoutcapoamt": "integer from 1 to 4", "shootoutrosereward": "number"}


TEXTS = {line.split("\t")[0] for line in read_file("texts/Loc_Strings.tsv").splitlines()}


def businesses(page):
    rows, growth = [], page.value("growth")
    for b in page.ordered:
        kind, text = HOUSES[b.house], "Building_" + key(b.name)
        if text not in TEXTS:
            raise Mistake(b.line, f"content/texts/Loc_Strings.tsv has no {text}")
        fight = (f"Shootout_{key(b.name)}", b.fight.people, b.fight.roses) if b.fight else (None, None, None)
        money = (b.automation, b.interval, b.pays, MILESTONE, 2, b.price or 0, b.upgrade, growth, 0,
                 round(1 / growth, 6), 0) if b.is_for_sale else [0] * 11
        rows.append((b.name, text, f"houses/{b.house}", kind.icon,
                     "S_Icn_Category_" + kind.category, b.capos, kind.trade, kind.category, *money, None, *fight))
    table(page.table, COLUMNS, rows)


SOUNDS = {"Cafe": "cafe", "Pasta": "kitchen", "Pharmacy": "pharmacy", "Garage": "garage", "Inn": "inn",
          "Vinyl_Store": "records", "Theatre": "theatre", "Nightclub": "club", "Motel": "motel", "Gas_Station": "pumps",
          "Gentlemans_Club": "lounge", "Casino": "casino"}


def sounds(pages):
    """Each business greets whoever chooses it, and is heard while he looks at it. The game finds both by its name."""
    items = {}
    for business in (business for page in pages for business in page.trades):
        name, clip = business.name.replace(" ", "").replace("'", ""), SOUNDS[HOUSES[business.house].trade]
        items[f"SEL_{name}"] = {"clips": [clip]}
        items[f"AMB_{name}"] = {"clips": [f"{clip}_loop"], "loop": True}
    lines = ",\n".join(f"        {json.dumps(name)}: {json.dumps(item)}" for name, item in items.items())
    write_file("sounds/businesses.json", f'// Made by tools/city/cities.py\n{{\n    "Buildings": {{\n{lines}\n    }}\n}}\n')


def make(pages):
    cities(pages)
    places(pages)
    plan(pages)
    for page in pages:
        businesses(page)
    sounds(pages)
