#!/usr/bin/env python3
"""What a lesson names must exist: its targets, missions, texts and other lessons, and the text events that somebody
fires or answers. In the game such a lesson only ends."""
import pathlib
import re
import sys

sys.path += ["tools", "tools/city"]
import page
import streets
from content import read_json

GAME = "\n".join(file.read_text() for file in sorted(pathlib.Path("game").rglob("*.cpp")))
CONTENT = "\n".join(file.read_text() for file in sorted(pathlib.Path("content/templates").rglob("*.json")))
TEXTS = {line.split("\t")[0] for line in pathlib.Path("content/texts/Loc_Strings.tsv").read_text().splitlines()}
MISSIONS = {str(100 * city.number + mission.number)
            for city in map(page.read, sorted(pathlib.Path("content/cities").glob("*.city")))
            for card in city.missions.values() for mission in card}
ROOMS = re.search(r"ENUM\(MansionRoomType,(.*?)\)", pathlib.Path("game/records/mansion_records.h").read_text(), re.DOTALL)
TARGETS = set(re.findall(r'"LookupString": "([^"]+)"', CONTENT)) | {f"Mansion/{room}" for room in re.findall(r"\w+", ROOMS[1])}
POINTS = {f"Mansion_{room}" for room in ["Intro", *re.findall(r"\w+", ROOMS[1])]} | set(streets.CAMERA_POINTS.values())
HEARD = set(re.findall(r'Listen\(\s*"([^"]+)"', GAME))
FIRED = set(re.findall(r'(?:Fire|FireGuarded)\(\s*"([^"]+)"', GAME))


def texts_of(value):
    return value if isinstance(value, list) else [value]


lessons = {file.stem: read_json(f"tutorials/{file.name}") for file in sorted(pathlib.Path("content/tutorials").glob("*.json"))}

# Where a lesson names something, and what there is.
KNOWN = {
    "points": ("target", TARGETS), "Darkenator_TargetObjectName": ("target", TARGETS),
    "asks": ("answer to", HEARD), "FireEventID_EventID": ("answer to", HEARD),
    "until": ("event", FIRED), "WaitForEventIDs": ("event", FIRED), "EventName": ("event", FIRED),
    "missionGuid": ("mission", MISSIONS), "MissionID": ("mission", MISSIONS),
    "ftue": ("lesson", lessons), "line": ("text", TEXTS), "CameraFocusPoint": ("point of the camera", POINTS)}

problems = []
guids = set()
for name, lesson in lessons.items():
    requirements = lesson.get("StartRequirements", []) + lesson.get("SkipRequirements", [])
    for part in [lesson, *requirements, *lesson.get("Steps", [])]:
        for word, value in part.items():
            kind, known = KNOWN.get(word, ("", ()))
            problems += [f"{name}: there is no {kind} {named}" for named in texts_of(value) if kind and named not in known]
    for guid in [lesson.get("guid"), lesson.get("again", name)]:
        if not guid or guid in guids:
            problems.append(f"{name} needs a guid of its own")
        guids.add(guid)
print("\n".join(f"content/tutorials/{problem}" for problem in problems), end="\n" if problems else "")
sys.exit(bool(problems))
