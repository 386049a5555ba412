"""What the scripts need of the game's tables."""
import csv
from functools import cache
from pathlib import Path

CONTENT = Path(__file__).resolve().parent.parent


def read(table):
    with open(CONTENT / f"{table}.csv", encoding="utf-8", newline="") as file:
        return list(csv.DictReader(file))


@cache
def rows(table):
    """Of "tables/HuntingPrey" or "levels/levels": dictionaries of texts, with what tables/defaults.csv adds."""
    found = read(table)
    for line in sorted(read("tables/defaults"), key=lambda line: line["ID"] != ""):       # exceptions last
        if f"tables/{line['table']}" == table:
            for row in found:
                if line["ID"] in ("", row["ID"]):
                    row[line["column"]] = line["value"].format(**row)
    return found


def animals():
    """The model of each animal by its ID."""
    return {int(row["ID"]): row["Mode"] for row in rows("tables/HuntingPrey")}
