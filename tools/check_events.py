#!/usr/bin/env python3
"""How the game uses events: a listener's error must not hurt whoever fires, and no listener outlives its object.
Names each EventManager::Fire, each lambda that captures this without having it as its owner,
and each sender that its listener doesn't read."""
import pathlib
import re
import sys

LISTENER = re.compile(r"""EventManager::Listen(?:<[^;()]*>)?\(\s*+(?:(?:"[^"]*"|\w+),\s*+)?+  # up to the callback
                          (?!\{|&\w|\[(?![&=]|[^]]*\bthis\b))""", re.VERBOSE)
RULES = [(re.compile(r"(?<!void )EventManager::Fire\("), "FireGuarded, so that a listener's error stops nobody"),
         (LISTENER, "{this, lambda} or {this, &Class::Method}, which end with him"),
         (re.compile(r"(?<!void)(?<=[\w\]])\(const AnyValue&[,)]"), "leave out the sender: listeners needn't take it")]

problems = 0
for file in sorted(pathlib.Path("game").rglob("*")):
    if file.suffix not in (".h", ".cpp"):
        continue
    text = file.read_text()
    # The framework's own machines remove what they have added.
    for pattern, better in RULES[:1] if file.parts[1] == "framework" else RULES:
        for found in pattern.finditer(text):
            print(f"{file}:{text.count(chr(10), 0, found.start()) + 1}: {better}")
            problems += 1
sys.exit(problems > 0)
