#!/usr/bin/env python3
"""Reads the stories of the cities as the player will: names each line that is too long, lacks a language or has an unknown
speaker. content/stories/01_little_harbour.json explains what a chapter is."""
import re
import sys
import unicodedata
from pathlib import Path

sys.path += ["tools", "tools/family"]
from content import read_json
from people import BOSSES, PEOPLE, POLITICIANS

MOMENTS = re.findall(r'\{"(\w+)", \{\.in(?:City|Fight)', Path("game/narrative/narrative_service.cpp").read_text())
MOODS = re.search(r"ENUM\(ActorMoods, ([^)]*)", Path("game/narrative/narrative_actors.h").read_text())[1].replace(",", "").split()
CAST = "content/settings/NarrativeActorDatabase.json"
BUBBLES = read_json("templates/narrative/spoken.json")["NarrativeDialogueBox"]["speechBubbles"]
WORDS = 14    # of a line in English
LETTERS = 75  # of a line in any language: two rows of the speech box
EFFECTS = read_json("templates/texts/effects.json")["children"]
MARKED = re.compile(rf"{{({'|'.join(EFFECTS)})}}(.+?){{/\1}}")  # words that are drawn in a way of their own

problems = 0


def complain(file, place, problem):
    """The place is a word of the line that is meant."""
    global problems
    problems += 1
    lines = Path(file).read_text().splitlines()
    number = next((i for i, line in enumerate(lines, 1) if re.search(rf"\b{place}\b", line)), 1)
    print(f"{file}:{number}: {place} {problem}")


def letters(text):
    """As wide as so many Latin ones: Chinese, Japanese and Korean letters count twice, marks above others don't."""
    return sum(2 if unicodedata.east_asian_width(c) in "WF" else unicodedata.category(c) != "Mn" for c in text)


languages, *rows = [line.split("\t") for line in Path("content/texts/Loc_Strings.tsv").read_text().splitlines()]
texts = {key: dict(zip(languages[1:], translations)) for key, *translations in rows}


def check_text(file, key):
    missing = [language for language in languages[1:] if not texts.get(key, {}).get(language)]
    if missing:
        complain(file, key, "has no text in " + ", ".join(missing))
    return not missing


cast = {person["characterId"]: person for person in read_json("settings/NarrativeActorDatabase.json")["narrativeCharacters"]}
portraits = {person.picture for person in PEOPLE + BOSSES + POLITICIANS}
for name, person in cast.items():
    if person.get("type", "Default") == "Default":
        check_text(CAST, person.get("characterName"))
    if "portraitAddress" in person and person["portraitAddress"] not in portraits:
        complain(CAST, name, "has a portrait that tools/family/people.py doesn't know")
for boss in BOSSES:
    check_text("tools/family/people.py", "Name_" + "".join(boss.name.split()))

told = set()
for file in sorted(Path("content/stories").glob("*.json")):
    for moment, dialogue in read_json(f"stories/{file.name}")["moments"].items():
        lines = [{"text": line} if isinstance(line, str) else line for line in dialogue]
        if moment not in MOMENTS:
            complain(file, moment, "is no moment of a story")
        if len(lines) > (4 if moment.endswith("Fight") else 6):
            complain(file, moment, f"has {len(lines)} lines")
        for line in lines:
            key = line["text"]
            for name in {line.get("speaker"), *line.get("leave", [])} - {None, *cast}:
                complain(file, key, f"has {name}, who isn't in {CAST}")
            if line.get("mood", "Happy") not in MOODS:
                complain(file, key, f"has the unknown mood {line['mood']}")
            if line.get("speechBubbleType", "TalkBubble") not in BUBBLES:
                complain(file, key, f"has a {line['speechBubbleType']}, which nobody has drawn")
            if key in told:
                complain(file, key, "was said before")
            told.add(key)
            if not check_text(file, key):
                continue
            if len(texts[key]["English"].split()) > WORDS:
                complain(file, key, f"has more than {WORDS} words")
            marks = [mark for mark, _ in MARKED.findall(texts[key]["English"])]
            for language, text in texts[key].items():
                if [mark for mark, _ in MARKED.findall(text)] != marks:
                    complain(file, key, f"marks other words in {language} than in English")
                text = MARKED.sub(r"\2", text)
                for mark in re.findall("{[^}]*}?", text):
                    complain(file, key, f"has {mark} in {language}, which makes no pair of {', '.join(EFFECTS)}")
                if letters(text) > LETTERS:
                    complain(file, key, f"has {letters(text)} letters in {language}, and {LETTERS} fit")

for key in texts:
    if key.startswith("Story_") and key not in told:
        complain("content/texts/Loc_Strings.tsv", key, "is told nowhere")
sys.exit(problems > 0)
