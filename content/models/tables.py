"""Reads the game's tables for the scripts."""
import csv
from functools import cache
from pathlib import Path

CONTENT = Path(__file__).resolve().parent.parent


def read(table):
    with open(CONTENT / f"{table}.csv", encoding="utf-8", newline="") as file:
        return list(csv.DictReader(file))


@cache
def rows(table):
    """Returns the rows of a table such as "tables/HuntingPrey" or "levels/levels" as dictionaries of strings.
    Includes the columns from tables/defaults.csv."""
    found = read(table)
    # Rows with an ID last, because they override the general ones.
    for line in sorted(read("tables/defaults"), key=lambda line: line["ID"] != ""):
        if f"tables/{line['table']}" == table:
            for row in found:
                if line["ID"] in ("", row["ID"]):
                    row[line["column"]] = line["value"].format(**row)
    return found


def animals():
    """Returns the model name of each animal by its ID."""
    return {int(row["ID"]): row["Mode"] for row in rows("tables/HuntingPrey")}
