#!/usr/bin/env python3
"""Names the texts that the game never shows. A text is shown if its key, or the key's number, stands in code, in content or
in what scripts make of it, or if code puts the key together of a word and something else that the game knows: "Jail_" and
a member of an enumeration, a person's id and "_File", "SagaMapName_0{0}" and a number."""
import pathlib
import re
import sys

import content
import make_content

TABLE = "content/texts/Loc_Strings.tsv"

# Words of the game that no screen needs at present. They stay for the next one that does.
SPARE = {
    "Loading Audio...", "Account_Apple", "Purchased", "UpgradeDescription", "Details", "From", "Location", "Credits",
    "Rarity_None", "Main_Header", "Gold_Header", "Collections_Header", "Vehicles", "Popup_CityReward", "Popup_UpgradeItem",
    "Settings_On", "Settings_Off", "Capos_Desc", "VeryDisloyal", "Disloyal", "Loyal", "VeryLoyal", "MaxHealth", "Range",
    "City_Level", "Mansion_DebtCollectors", "DebtCollectors_NewRuns_JcwMan", "Shootout_Header", "Reward_GoldCase_H1ycg9",
    "Reward_DiamondCase_ej8USx", "Case_Items_RaUAjW"}


def number_of(key):
    """As LocKeyHash (game/records/loc_id.cpp)."""
    halves = [5381, 5381]
    for place, letter in enumerate(key):
        halves[place % 2] = halves[place % 2] * 33 & 0xFFFFFFFF ^ ord(letter)
    number = (halves[0] + halves[1] * 1566083941) & 0xFFFFFFFF
    return str(number - (number >> 31 << 32))


def without_comments(text):
    return re.sub(r'("(?:[^"\\\n]|\\.)*")|//[^\n]*', lambda found: found[1] or "", text)


def read(folder, *suffixes):
    return "\n".join(file.read_text() for file in pathlib.Path(folder).rglob("*") if file.suffix in suffixes)


content.keep = False
make_content.make()
code = without_comments(read("game", ".h", ".cpp"))
scripts = "\n".join(file.read_text() for file in pathlib.Path("tools").glob("*/*.py"))
tables = [text for file, text in content.made.items() if file.suffix == ".csv"] + [read("content", ".csv")]
trees = [text for file, text in content.made.items() if file.suffix == ".json"] + [read("content", ".json")]

strings = [string for text in [code, scripts, *map(without_comments, trees)]
           for string in re.findall(r'"((?:[^"\\\n]|\\.)*)"', text)]
named = {*strings, *(cell for table in tables for cell in re.split("[,\n]", table))}
numbers = set(re.findall(r"-?\b\d{6,}\b", code))
members = re.findall(r"\w+", " ".join(re.findall(r"ENUM\(\w+,([^)]*)\)", code)))
added = {*members, *(re.sub(r"\W", "", name) for name in named)}

# How code puts keys together: a word of three letters or more, and what is added to it.
forms = {start + "{0}" for start in re.findall(r'"(\w{3,})"\s+\+\s', code)}
forms |= {"{0}" + end for end in re.findall(r'\s\+\s+"(\w{3,})"', code)}
forms |= {form for form in re.findall(r'"((?:\w|\{\d\})+)"', code) if re.search(r"\w{3}", re.sub(r"\{\d\}", " ", form))}
patterns = [re.compile(re.sub(r"\{\d\}", r"(\\w+)", form)) for form in forms if "{" in form]


def is_shown(key):
    if key in named or number_of(key) in numbers or re.sub(r"_\d+$", "", key) in named:
        return True
    return any(all(part.isdigit() or part in added for part in found.groups())
               for found in (pattern.fullmatch(key) for pattern in patterns) if found)


keys = [line.split("\t")[0] for line in pathlib.Path(TABLE).read_text().splitlines()[1:]]
problems = [f"{TABLE}:{line}: nobody shows {key}" for line, key in enumerate(keys, 2) if not is_shown(key) and key not in SPARE]
problems += [f"{pathlib.Path(__file__).name}: {key} is not spare" for key in sorted(SPARE) if key not in keys or is_shown(key)]
print("\n".join(problems), end="\n" if problems else "")
sys.exit(bool(problems))
