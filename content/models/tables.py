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
    table_rows = read(table)
    # Rows with an ID last, because they override the general ones.
    for default in sorted(read("tables/defaults"), key=lambda line: line["ID"] != ""):
        if f"tables/{default['table']}" == table:
            for row in table_rows:
                if default["ID"] in ("", row["ID"]):
                    row[default["column"]] = default["value"].format(**row)
    return table_rows


def animals():
    """Returns the model name of each animal by its ID."""
    return {int(row["ID"]): row["Mode"] for row in rows("tables/HuntingPrey")}
