#!/usr/bin/env python3
"""Checks texts.csv and writes the game's languages from it: builtin/Language/English.json and Chinese.json.

    make_texts.py            exit status 1 and one line a fault; nothing is written then
"""
import csv
import json
import re
import sys
from pathlib import Path

HERE = Path(__file__).parent
TARGET = HERE.parent / "builtin" / "Language"
LANGUAGES = ("English", "Chinese")
COUNTED = r"\{\d:(.*?)\|(.*?)\}"  # "{0:piece|pieces}"
CHINESE_WIDTH = 2.3  # of an average Latin letter in the game's condensed font


def width(text):
    text = re.sub(COUNTED, lambda word: max(word.groups(), key=len), text)
    return sum(CHINESE_WIDTH if ord(c) >= 0x2E80 else 1 for c in text)


def faults_of(row, language):
    text = row[language]
    places = {each: re.findall(r"\{.*?\}", re.sub(COUNTED, "", row[each])) for each in LANGUAGES}
    used = places[language]
    if not text.strip():
        yield "empty"
    if text != text.strip() and "keep the blank" not in row["note"]:
        yield "blank at an end"
    if width(text) > int(row["longest"]):
        yield f"{width(text):.0f} wide, longest is {row['longest']}"
    for placeholder in used:
        if placeholder not in row["arguments"]:
            yield f"the game gives no {placeholder}"
    if sorted(used) != sorted(places["English"]):
        yield "other placeholders than in English"
    if language == "Chinese" and re.search(r"[a-z]{3,}|[一-鿿][,.!?:;]", text.replace("Facebook", "")):
        yield "English word or half-width punctuation"


def main():
    with open(HERE / "texts.csv", encoding="utf-8", newline="") as file:
        rows = list(csv.DictReader(file))
    faults, seen = [], set()
    for line, row in enumerate(rows, 2):
        if row["key"] in seen:
            faults.append(f"texts.csv:{line}: {row['key']} twice")
        seen.add(row["key"])
        faults += [f"texts.csv:{line}: {row['key']} {language}: {fault}" for language in LANGUAGES for fault in faults_of(row, language)]
    if faults:
        print("\n".join(faults))
        return 1
    TARGET.mkdir(parents=True, exist_ok=True)
    for language in LANGUAGES:
        entries = (json.dumps({"ID": row["key"], "text": row[language]}, ensure_ascii=False) for row in rows)
        (TARGET / f"{language}.json").write_text("[\n" + ",\n".join(entries) + "\n]\n", encoding="utf-8")
    print(f"{len(rows)} texts in {len(LANGUAGES)} languages")
    return 0


if __name__ == "__main__":
    sys.exit(main())
