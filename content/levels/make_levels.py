#!/usr/bin/env python3
"""Writes one level file a mission from levels.csv: package/Hunt/leveldata/{mission}.json.

levels.csv says which animal takes which route in which round (node) of a mission, and `or` which one it may take
instead, so that no two matches are alike; `metres` and `what` are for whoever draws the routes (models/valley.py,
lake.py, snow.py).
"""
import csv
import json
from itertools import groupby
from pathlib import Path

HERE = Path(__file__).parent
TARGET = HERE.parent / "package" / "Hunt" / "leveldata"

# Where the hunter's eye is and how far the view turns (degrees; positive pitch looks down).
HUNTER = {"createPoint": "0_1.7_0", "createDir": "0_0_0", "verLimit": "-20_25", "horLimit": "-40_40"}


def level(mission, rows):
    nodes, uid = [], 0
    for node, animals in groupby(rows, lambda row: int(row["node"])):
        assert node == len(nodes), f"mission {mission}: nodes must count from 0"
        items = []
        for row in animals:
            uid += 1
            items.append({"UID": uid, "ID": int(row["prey"]), "type": 0, "isSpecialModel": True,
                          "specialModel": row["model"], "PathName": [route for route in (row["route"], row["or"]) if route]})
        nodes.append({"nodeID": node, "playerInfo": HUNTER, "aiInfo": {"aiItems": items}})
    # The file is found by the mission's number, the recorded plays by ID: both are the same.
    return {"ID": mission, "sceneName": int(rows[0]["scene"]), "sceneAtmosphere": int(rows[0]["light"]), "nodeInfos": nodes}


def main():
    with open(HERE / "levels.csv", encoding="utf-8", newline="") as file:
        rows = list(csv.DictReader(file))
    TARGET.mkdir(parents=True, exist_ok=True)
    for mission, group in groupby(rows, lambda row: int(row["mission"])):
        text = json.dumps(level(mission, list(group)), indent=1, ensure_ascii=False)
        (TARGET / f"{mission}.json").write_text(text + "\n", encoding="utf-8")
        print(f"level {mission}")


if __name__ == "__main__":
    main()
