#!/usr/bin/python3
"""Makes the game's models with Blender and writes them into package/Models.

    make_models.py [NAME ...]      only the named ones, such as Wolf, Ridgeline7 or Hunt; by default, all of them
"""
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

HERE = Path(__file__).resolve().parent
SHIPPED_FOLDER = HERE.parent / "package" / "Models"
PROVING_FOLDER = HERE.parent / "proving" / "package" / "Models"  # models that aren't shipped
sys.path.insert(0, str(HERE))
MAX_PARALLEL = 3
UNSHIPPED = """People Puddle Yard
    CargoBox Lamp Cart Ore Can
    Automatic Pistol LongRifle PoliceBat Grenade FlyingDevice Paraglider Harness Camera Cigarette Helicopter HelicopterWreck
    FieldSniper FieldRifle FieldShotgun FieldPistol Muffler SlideRope FieldHands Phone Entries
""".split()
SPECIAL_PATHS = {"Entries": PROVING_FOLDER.parent / "PlayerEnterAnim" / "Hands.glb"}  # models whose files have another name


def makers():
    """Returns the function that makes each model, by name. Runs inside Blender."""
    from animals import make_animal
    from arms import ITEMS as ARMS, make_arms
    from belongings import ITEMS as BELONGINGS, make_belonging
    from gear import ITEMS, make_gear
    from ground import make_ground
    from grounds import GROUNDS
    from people import make_people, make_puddle
    from props import PROPS, make_prop
    from species import SPECIES
    from yard import make_yard
    return {
        "People": make_people, "Puddle": make_puddle, "Yard": make_yard,
        **dict.fromkeys(PROPS, make_prop),
        **dict.fromkeys(ARMS, make_arms),
        **dict.fromkeys(BELONGINGS, make_belonging),
        **dict.fromkeys(SPECIES, make_animal), **dict.fromkeys(ITEMS, make_gear), **dict.fromkeys(GROUNDS, make_ground),
    }


def run_blender(name):
    """Runs this script in Blender to make one model. Returns the exit code and the output."""
    command = ["blender", "-b", "--factory-startup", "--python-exit-code", "1", "-P", __file__, "--", name]
    result = subprocess.run(command, capture_output=True, text=True)
    output_lines = [line for line in result.stdout.splitlines() if not line.startswith(("Blender ", "Read "))]
    return result.returncode, "\n".join(output_lines + result.stderr.splitlines() if result.returncode else output_lines)


if __name__ == "__main__":
    if "--" in sys.argv:
        name = sys.argv[-1]
        path = SPECIAL_PATHS.get(name, (PROVING_FOLDER if name in UNSHIPPED else SHIPPED_FOLDER) / f"{name}.glb")
        print(f"{name}: {makers()[name](name, str(path))}")
    else:
        for folder in (SHIPPED_FOLDER, PROVING_FOLDER, *(path.parent for path in SPECIAL_PATHS.values())):
            folder.mkdir(parents=True, exist_ok=True)
        with ThreadPoolExecutor(MAX_PARALLEL) as pool:
            results = list(pool.map(run_blender, sys.argv[1:] or [path.stem for path in sorted(SHIPPED_FOLDER.glob("*.glb"))] + UNSHIPPED))
        print("\n".join(text for _, text in results))
        sys.exit(any(code for code, _ in results))
