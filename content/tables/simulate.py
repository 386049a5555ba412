#!/usr/bin/env python3
"""Simulates thousands of players with the tables in this folder and prints their progress.

    simulate.py [--players 1000] [--days 14] [--evening 100] [--seed 1]     --help explains these
    simulate.py --measure 10        first plays real hunts, ten for each line of measured.csv: takes minutes
    simulate.py --play 4            instead plays four real evenings per skill, with and without better rifles

The scores and durations of hunts come from measured.csv. They were measured in real hunts, which the game itself
plays with a simulated player. The rest comes from the game's tables: fees, prizes, who should win, chests, tasks,
levels, free offers. The constants below say when people play, and how long they spend outside of hunts. The
simulated players never pay money or watch videos, so real players progress at least as fast.
"""
import argparse, bisect, csv, math, multiprocessing, os, random, re, statistics as st, subprocess
from multiprocessing.pool import ThreadPool

HERE = os.path.dirname(os.path.abspath(__file__))

# Sessions from the second day on: hour of the day, seconds.
SITTINGS = ((7.5, 10 * 60), (12.5, 15 * 60), (20, 45 * 60))
TUTORIAL = 110                                          # seconds from the first picture to the main screen
RESULTS, CHEST, RIFLE = 12, 9, 12                       # seconds in windows that measured hunts skip


def value(text):
    for kind in (int, float) if "_" not in text else ():    # Python would read 0_2 as a number
        try:
            return kind(text)
        except ValueError:
            pass
    return text


def load(name):
    with open(os.path.join(HERE, name + ".csv"), encoding="utf-8", newline="") as f:
        return [{k: value(v) for k, v in row.items()} for row in csv.DictReader(f)]


def pairs(text):
    return [tuple(value(x) for x in part.split("_")) for part in str(text).split("|") if part]


GROUNDS = load("HuntingGround")
RIFLES = load("HunterWeaponData")
LEVELS = {(r["weaponId"], r["level"]): r for r in load("HunterWeaponUpgrade")}
BULLETS = load("HunterBullet")
CHESTS = {r["ID"]: r for r in load("HuntingChest")}
TIERS = {r["ID"]: r for r in load("HunterRank")}
TASKS = {r["ID"]: r for r in load("HunterTask")}
GOODS = load("PurchaseItemData")
RIVALS = {}
for r in load("HunterAiRank"):
    RIVALS.setdefault(r["Rank"], []).append(r["AloneScore"])
ANIMALS = {}                                            # mission -> its prey
for r in load("../levels/levels"):
    ANIMALS.setdefault(r["mission"], []).append(r["prey"])
DIAMONDS_PER_SECOND = 0.003000000026077032
FIRST_RIFLE, PLAIN, GUIDE_CHEST = 619901, 220101, 120101
BATTLE, OPEN_CHEST, KILL, SCORE, STREAK, SPECIAL_KILL = range(1, 7)     # TaskType


def real_hunts(runs):
    """Runs tools/hunts once for each set of options, in parallel, and returns the outputs."""
    run = lambda options: subprocess.check_output([os.path.join(HERE, "../../tools/hunts"), *options], text=True)
    run(["--count", "1"])                               # builds the program once, before the parallel runs
    with ThreadPool() as pool:
        return pool.map(run, runs, chunksize=1)


def measure(hunts):
    # Every third mission is enough; the others use their results.
    missions = [m for g in GROUNDS for m in str(g["ConnectLevel"]).split("|")[::3]]
    lines = real_hunts([["--measure", "--count", str(hunts), "--mission", m] for m in missions])
    with open(os.path.join(HERE, "measured.csv"), "w", encoding="utf-8") as f:
        f.write("hunter,hours,mission,rifle,level,seconds,kills,hearts,brains,scores\n" + "".join(lines))


def play(evenings):
    print(f"{evenings} evenings of four hours each; gold is what hunts paid, less their fees")
    print(f"{'':22}{'won of ten':>11}{'won of all':>11}{'gold':>7}   minutes until ground 2; ground 3")
    people = list(dict.fromkeys(r["hunter"] for r in load("measured") if r["hunter"] != "robot"))
    plans = [(who, keeps) for who in people for keeps in ([], ["--keep-rifle"])]
    told = real_hunts([["--evening", who, "--seed", str(n + 1), *keeps] for who, keeps in plans for n in range(evenings)])
    for i, (who, keeps) in enumerate(plans):
        first, every, gold, opened = [], [], 0, {2: [], 3: []}
        for evening in told[i * evenings:(i + 1) * evenings]:
            hunts = re.findall(r"hunt +\d+  ground (\d)  (\w+)", evening)
            first += [result == "won" for _, result in hunts[:10]]
            every += [result == "won" for _, result in hunts]
            for ground, result in hunts:
                g = GROUNDS[int(ground) - 1]
                gold += (result == "won") * g["Award"] - (result != "drawn") * g["EntranceCost"]
            for ground, minutes in opened.items():
                minutes += re.findall(rf"(\d+) min  opens ground {ground}", evening) or ["-"]
        print(f"{who + (', first rifle' if keeps else ''):22}{st.mean(first):11.0%}{st.mean(every):11.0%}{gold / evenings:7.0f}   "
              + "; ".join(" ".join(minutes) for minutes in opened.values()))


class Measured:
    """Results of measured hunts by skill, mission, hours of practice and power of the rifle."""

    def __init__(self):
        self.cells, self.rival = {}, {}
        for r in load("measured"):
            # A "robot" row lists the rival's plays as pairs: the score by which the game finds the play, and the
            # play's real score.
            if r["hunter"] == "robot":
                self.rival[r["mission"]] = pairs(r["scores"])
            else:
                r["scores"] = [int(x) for x in str(r["scores"]).split("|")]
                hours = self.cells.setdefault((r["hunter"], r["mission"]), {})
                hours.setdefault(r["hours"], {})[LEVELS[r["rifle"], r["level"]]["power"]] = r

    def hunt(self, rng, who, mission, hours, power):
        return pick_nearby(rng, pick_nearby(rng, self.cells[who, mission], hours), power)


def pick_nearby(rng, cells, at):
    """Returns the value of one of the two neighbouring keys, more often that of the nearer one."""
    keys = sorted(cells)
    i = min(max(bisect.bisect(keys, at), 1), len(keys) - 1)
    return cells[keys[i - (rng.random() > (at - keys[i - 1]) / (keys[i] - keys[i - 1]))]]


def round_randomly(rng, mean):
    return int(mean + rng.random())


def rival_score(rng, plays, target, rival_wins):
    """Chooses a recorded play for the rival, as the game does once it has decided who wins.
    Returns the play's score."""
    scores = [place for place, _ in plays]
    i = bisect.bisect_left(scores, target)
    if i == len(scores) or scores[i] != target:
        i = max(i - 1, 0)
    if rival_wins:
        while i < len(scores) - 1 and scores[i] < target:
            i += 1
    c, budget, low, high = scores[i], 10, i, i
    j = i
    while j >= 0 and (scores[j] == c or (budget > 0 and not rival_wins)):
        low, budget, j = j, budget - 1, j - 1
    j = i
    while j < len(scores):
        budget -= 1
        if not (scores[j] == c or (rival_wins and budget >= 0)):
            break
        high, j = j, j + 1
    return plays[low if low == high else rng.randrange(low, high)][1]


class Hunter:
    def __init__(self, rng, who, measured):
        self.rng, self.who, self.measured = rng, who, measured
        self.gold, self.diamonds, self.score, self.tier, self.tier_score, self.place = 500, 0, 0, 101, 0, 0
        self.rifles, self.pieces, self.bullets = {FIRST_RIFLE: 1}, {FIRST_RIFLE: 1, 629901: 1}, {}
        self.ground_score = {g["ID"]: 0 for g in GROUNDS}
        self.open_ground, self.chapter = {1}, 1
        # Slot: [chest, time at which it opens, or None while its timer isn't running].
        self.slots, self.record, self.streak = [], {}, 0
        self.tasks, self.day, self.week = [], -1, -1
        self.hunts = self.wins = self.early_wins = self.broke = self.stuck = self.opened = self.lost_in_row = self.worst_row = self.earned_diamonds = 0
        self.played, self.marks = 0.0, {}                # seconds of play, first time of each milestone
        self.offers, self.by_ground, self.period = {}, {}, 20 * 3600 + 172800

    def mark(self, name):
        self.marks.setdefault(name, self.played / 60)

    def spend_time(self, seconds):
        self.played += seconds
        self.now += seconds

    def give_diamonds(self, n):
        self.diamonds += n
        self.earned_diamonds += n

    # --- tasks -------------------------------------------------------------------------------------------------
    def new_tasks(self):
        self.tasks = [dict(t=t, state=0, n=0, filter=pairs(t["TaskArg"])[0][0]) for t in TASKS.values()
                      if t["DefaultShow"] == 1 or t["TaskTour"] == self.chapter]

    def refresh_tasks(self):
        day = int(self.now // 86400)
        if day == self.day:
            return
        week = (day + 1) // 7
        if not self.tasks or self.tasks[0]["t"]["TaskTour"] < self.chapter:
            self.new_tasks()
        else:
            for r in self.tasks:
                if r["t"]["TaskTab"] == 1 or (r["t"]["TaskTab"] == 2 and week != self.week):
                    r["state"] = r["n"] = 0
        self.day, self.week = day, week

    def task(self, kind, what, amount=1):
        for r in self.tasks:
            t = r["t"]
            if t["TaskType"] != kind or r["state"] == -1:
                continue
            need = pairs(t["TaskArg"])[0]
            if kind == BATTLE and not what and r["filter"] != 1:
                continue
            if kind == OPEN_CHEST and r["filter"] not in (0, what) or kind == KILL and r["filter"] not in (1, what):
                continue
            if kind == SCORE and need[0] != what or kind == SPECIAL_KILL and r["filter"] != what:
                continue
            if kind == STREAK:
                r["state"] = int(r["state"] or amount >= need[0])
                continue
            r["n"] = amount if kind == SCORE else r["n"] + 1
            if r["n"] >= need[1]:
                r["state"] = 1

    def claim_tasks(self):
        for r in self.tasks:
            while r["state"] == 1:
                kind, n = pairs(r["t"]["TaskAward"])[0]
                if kind == 999999:
                    self.give_diamonds(n)
                else:
                    self.gold += n
                nxt = TASKS.get(r["t"]["NextTask"])
                if not nxt:
                    r["state"] = -1
                    break
                r["t"] = nxt
                r["state"] = int(r["n"] >= pairs(nxt["TaskArg"])[0][1])

    # --- chests ------------------------------------------------------------------------------------------------
    def open_chest(self, chest):
        c, rng = CHESTS[chest], self.rng
        pools = {2: [], 3: [], 0: []}
        for r in RIFLES:
            if c["tourMin"] <= r["unlock_chapter"] <= c["tourMax"] and r["chestWeight"]:
                pools[r["weaponClass"] if r["weaponClass"] in (2, 3) else 0].append(r)
        full = sum(map(len, pools.values())) >= 3
        factor = 1 + TIERS[self.tier]["buff"]
        draws = {2: 0, 3: round(factor * c["pondCards2"]), 0: round(factor * c["pondCards3"])}
        first, second = int(c["cardProp1"] * 100 + 1e-4), int((c["cardProp1"] + c["cardProp2"]) * 100 + 1e-4)
        for _ in range(round(factor * c["pondCards1"])):
            r = rng.randint(1, 100)
            draws[2 if r <= first else 3 if r <= second else 0 if full else 2] += 1
        for pool, n in draws.items():
            if pools[pool] and (pool or full):
                for gun in rng.choices(pools[pool], [r["chestWeight"] for r in pools[pool]], k=n):
                    self.pieces[gun["ID"]] = self.pieces.get(gun["ID"], 0) + 1
        for _ in range(c["pondBullets"]):
            r, quality = rng.random(), 2
            for q in (2, 3, 4):
                if c[f"bulletProp{q - 1}"] >= r:
                    quality = q
                    break
                r -= c[f"bulletProp{q - 1}"]
            kinds = [b["ID"] for b in BULLETS if b["bulletClass"] == quality]
            if kinds:
                b = rng.choice(kinds)
                self.bullets[b] = self.bullets.get(b, 0) + 1
        spread = lambda: rng.uniform(1 - c["awardFloat"], 1 + c["awardFloat"])
        self.gold += round(c["gold"] * spread()) if c["gold"] else 0
        self.give_diamonds(math.ceil(c["diamond"] * spread()) if c["diamond"] else 0)
        self.opened += 1
        self.task(OPEN_CHEST, c["grade"])
        self.spend_time(CHEST)
        self.mark("first chest")

    def tend_chests(self, leaving=False):
        for slot in list(self.slots):
            chest, ready = slot
            wait = CHESTS[chest]["openTime"] if ready is None else ready - self.now
            price = int(max(wait, 0) * DIAMONDS_PER_SECOND)
            if price == 0 or (len(self.slots) == 4 and self.diamonds >= price + 30):
                self.diamonds -= price
                self.slots.remove(slot)
                self.open_chest(chest)
        closed = [s for s in self.slots if s[1] is None]
        # Only one timer runs at a time. Players start the shortest, and the longest before they stop playing.
        if closed and len(closed) == len(self.slots):
            s = (max if leaving else min)(closed, key=lambda s: CHESTS[s[0]]["openTime"])
            s[1] = self.now + CHESTS[s[0]]["openTime"]

    # --- rifles ------------------------------------------------------------------------------------------------
    def tend_rifles(self):
        reserve = next(g for g in GROUNDS if g["ID"] == max(self.open_ground))["EntranceCost"]
        for gun in reversed(RIFLES):
            i = gun["ID"]
            have = self.pieces.get(i, 0)
            if i not in self.rifles:
                if have >= LEVELS[i, 1]["debris"]:
                    self.pieces[i] -= LEVELS[i, 1]["debris"]
                    self.rifles[i] = 1
                    self.spend_time(RIFLE)
                    self.mark("second rifle" if len(self.rifles) == 2 else f"rifle {len(self.rifles)}")
                continue
            while (nxt := LEVELS.get((i, self.rifles[i] + 1))) and \
                    self.pieces.get(i, 0) >= nxt["debris"] and self.gold - nxt["gold"] >= reserve:
                self.pieces[i] -= nxt["debris"]
                self.gold -= nxt["gold"]
                self.rifles[i] += 1
                self.spend_time(RIFLE)
                self.mark("first level-up")

    def gun(self):
        return max((LEVELS[i, n] for i, n in self.rifles.items()), key=lambda r: r["power"])

    # --- a hunt ------------------------------------------------------------------------------------------------
    def hunt(self):
        rng = self.rng
        ground = next((g for g in reversed(GROUNDS) if g["ID"] in self.open_ground and self.gold >= g["EntranceCost"]), None)
        if not ground:
            self.stuck += 1
            return self.spend_time(60)
        self.broke += ground["ID"] != max(self.open_ground)
        missions = [int(m) for m in str(ground["ConnectLevel"]).split("|")]
        mission, known = rng.choice(missions), [m for m in missions if m in self.measured.rival]
        measured_mission = mission if mission in known else known[missions.index(mission) % len(known)]
        gun = self.gun()
        bullet = max((b for b in BULLETS if b["ID"] == PLAIN or self.bullets.get(b["ID"], 0)), key=lambda b: b["bulletClass"])
        if bullet["NumType"] == 2:
            self.bullets[bullet["ID"]] -= 1
        self.gold -= ground["EntranceCost"]
        self.hunts += 1

        scores, results = self.record.setdefault(mission, ([], []))
        rival_wins = self.rival_shall_win(ground, gun, bullet, results)
        target = round(sum(scores) / len(scores)) if scores else 0
        rival = rival_score(rng, self.measured.rival[measured_mission], target, rival_wins)

        done = self.measured.hunt(rng, self.who, measured_mission, self.played / 3600, gun["power"])
        mine = rng.choice(done["scores"])
        animals = ANIMALS[mission]
        for prey in rng.sample(animals, min(len(animals), round_randomly(rng, done["kills"]))):
            self.task(KILL, prey)
        for kind, mean in ((1, done["hearts"]), (2, done["brains"])):
            for _ in range(round_randomly(rng, mean)):
                self.task(SPECIAL_KILL, kind)
        self.spend_time(done["seconds"] + RESULTS)
        result = (mine > rival) - (mine < rival)

        scores.append(mine)
        results.append(int(result >= 0))
        del scores[:-11], results[:-11]
        hunts, wins = self.by_ground.get(ground["ID"], (0, 0))
        self.by_ground[ground["ID"]] = hunts + 1, wins + (result > 0)
        if result >= 0:
            self.streak += 1
            self.task(STREAK, 0, self.streak)
            self.lost_in_row = 0
            if len(self.slots) < 4:
                chest = self.find_chest(ground)
                self.slots.append([chest if self.opened else GUIDE_CHEST, None])
        else:
            self.streak = 0
            self.lost_in_row += 1
            self.worst_row = max(self.worst_row, self.lost_in_row)
        self.task(BATTLE, result >= 0)
        self.settle(ground, result)
        self.check_tier()

    def rival_shall_win(self, ground, gun, bullet, results):
        """Returns whether the rival wins. The game decides this before a hunt, from the
        latest results on the mission."""
        dice = self.rng.randint(1, 100)
        if not results:
            return dice > 80
        streak = (results[::-1] + [0]).index(0)
        share = sum(results) / len(results)
        chance = max(1 - ground["winRateM"], ground["winRateM"] - share * streak / ground["winRateN"])
        power = int((gun["damage"] - ground["power"]) / 1000) + 1
        return 100 * (1 + bullet["playerWin"]) * chance * power < dice

    def find_chest(self, ground):
        dice, total, chests = self.rng.randint(1, 100), 0, pairs(ground["chestDrop"])
        for chest, odds in chests:
            total += int(odds * 100 + 1e-4)
            if total > dice:
                return chest
        return chests[0][0]

    def settle(self, ground, result):
        g = ground["ID"]
        if result > 0:
            self.wins += 1
            self.early_wins += self.hunts <= 10
            self.gold += ground["Award"]
            self.tier_score += ground["Award"]
            gain = min(ground["GetScore"], ground["MaxScore"] - self.ground_score[g])
            self.ground_score[g] += gain
            self.score += gain
            self.mark("first duel won")
        elif result < 0:
            loss = min(-ground["LoseScore"], self.ground_score[g])
            self.ground_score[g] -= loss
            self.score -= loss
        else:
            self.gold += ground["EntranceCost"]
        if self.ground_score[g]:
            self.task(SCORE, g, self.ground_score[g])
        self.chapter = max(n["ID"] for n in GROUNDS if self.score >= n["UnlockScore"])
        if self.chapter not in self.open_ground:
            self.open_ground.add(self.chapter)
            self.mark(f"ground {self.chapter}")

    def check_tier(self):
        tier = TIERS[self.tier]
        if tier["isAlone"] != 1:
            return
        if self.now > self.period:  # every two days, a good place is enough for the next tier
            if self.place <= tier["areaA"]:
                self.tier += 1
                self.mark(f"tier {self.tier}")
            self.period, self.place = self.now + 172800, len(RIVALS[tier["ID"]]) + 1
            return
        self.place = 1 + sum(s >= self.tier_score for s in RIVALS[self.tier])
        if self.place == 1:
            self.tier, self.tier_score = self.tier + 1, 0
            self.mark(f"tier {self.tier}")
            self.open_chest(int(str(tier["award"]).split("|")[0]))

    # --- days --------------------------------------------------------------------------------------------------
    def take_offers(self):
        for g in GOODS:
            if g["Stype"] != 4 or self.now < self.offers.get(g["ID"], 0):
                continue
            kind, hours = pairs(g["RefreshType"])[0]
            self.offers[g["ID"]] = self.now + hours * 3600 if kind == 1 else (self.now // 86400 + 1) * 86400 + hours * 3600
            self.gold += g["gold"]
            self.give_diamonds(g["diamond"])
            for kind, grade, _ in pairs(g["chest"]):
                self.open_chest(next(c["ID"] for c in CHESTS.values() if (c["type"], c["grade"], c["tour"]) == (kind, grade, self.chapter)))

    def play(self, start, seconds):
        self.now = start
        while self.now < start + seconds:
            self.refresh_tasks()
            if self.hunts > 2:
                self.take_offers()
            self.hunt()
            self.tend_chests()
            self.claim_tasks()
            self.tend_rifles()
        self.tend_chests(leaving=True)

    def live(self, days, evening):
        diary = []
        self.played = TUTORIAL
        for day in range(days):
            for hour, seconds in ((20, evening * 60),) if day == 0 else SITTINGS:
                self.play(day * 86400 + hour * 3600, seconds)
            best = self.gun()
            diary.append(dict(hours=self.played / 3600, hunts=self.hunts, won=self.wins / self.hunts, gold=self.gold, score=self.score,
                              ground=max(self.open_ground), power=best["power"], level=best["level"], rifles=len(self.rifles), tier=self.tier,
                              diamonds=self.earned_diamonds, chests=self.opened, lostrow=self.worst_row))
        return self.marks, diary, self.by_ground, self.broke, self.stuck, self.early_wins


def some_players(job):
    who, count, days, evening, seed, measured = job
    return [Hunter(random.Random(seed * 100003 + n), who, measured).live(days, evening) for n in range(count)]


def main():
    a = argparse.ArgumentParser(description=__doc__.splitlines()[0])
    a.add_argument("--players", type=int, default=1000, help="players per skill")
    a.add_argument("--days", type=int, default=14)
    a.add_argument("--seed", type=int, default=1)
    a.add_argument("--evening", type=float, default=100, help="minutes played on the first day")
    a.add_argument("--measure", type=int, metavar="HUNTS", help="first measure real hunts again, this many per line")
    a.add_argument("--play", type=int, metavar="EVENINGS", help="only play this many real evenings per skill")
    o = a.parse_args()
    if o.play:
        return play(o.play)
    if o.measure:
        measure(o.measure)
    measured, parts = Measured(), max(1, os.cpu_count() or 1)
    for g in GROUNDS:
        if not any(int(m) in measured.rival for m in str(g["ConnectLevel"]).split("|")):
            raise SystemExit(f"measured.csv has no hunts on ground {g['ID']}: run simulate.py --measure 8")
    people = list(dict.fromkeys(who for who, _ in measured.cells))
    jobs = [(who, -(-o.players // parts), o.days, o.evening, o.seed + 31 * p, measured) for who in people for p in range(parts)]
    with multiprocessing.Pool(parts) as pool:
        answers = pool.map(some_players, jobs)
    lives = {skill: [x for part in answers[n * parts:(n + 1) * parts] for x in part] for n, skill in enumerate(people)}

    print(f"{len(next(iter(lives.values())))} hunters of each skill, {o.days} days, no money, no videos")
    print("\nMinutes of play until (median; nine of ten players)")
    names = ["first duel won", "first chest", "second rifle", "first level-up", *(f"ground {g['ID']}" for g in GROUNDS[1:]), "tier 102", "tier 104", "tier 107"]
    print(f"{'':16}" + "".join(f"{s:>20}" for s in lives))
    for name in names:
        row = []
        for people in lives.values():
            t = sorted(m[name] for m, *_ in people if name in m)
            reach = lambda share: f"{t[int(share * len(people))]:.0f}" if len(t) > share * len(people) else "-"
            row.append(f"{reach(.5):>13} {reach(.9):>6}")
        print(f"{name:16}" + "".join(row))
    for skill, people in lives.items():
        print(f"\n{skill}: medians at the end of the day")
        keys = list(people[0][1][0])
        print("day " + "".join(f"{k:>9}" for k in keys))
        for day in sorted({0, 1, 2, 4, 6, 9, o.days - 1} & set(range(o.days))):
            print(f"{day + 1:3} " + "".join(f"{st.median(d[day][k] for _, d, *_ in people):9.2f}" if k in ("hours", "won")
                                            else f"{st.median(d[day][k] for _, d, *_ in people):9.0f}" for k in keys))
    print("\nShare of hunts won" + "".join(f"{s:>12}" for s in lives))
    print("of the first ten  " + "".join(f"{st.mean(x[5] for x in people) / 10:12.2f}" for people in lives.values()))
    for g in (r["ID"] for r in GROUNDS):
        tries = [[b[g] for _, _, b, *_ in people if g in b] for people in lives.values()]
        print(f"on ground {g}       " + "".join(f"{sum(w for _, w in t) / max(1, sum(h for h, _ in t)):12.2f}" for t in tries))
    everyone = [x for people in lives.values() for x in people]
    print("\nLacked gold and went back to a cheaper ground at least once: "
          f"{sum(x[3] > 0 for x in everyone) / len(everyone):.0%}; "
          f"could not hunt at all: {sum(x[4] > 0 for x in everyone) / len(everyone):.0%}")


if __name__ == "__main__":
    main()
