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
SESSIONS = ((7.5, 10 * 60), (12.5, 15 * 60), (20, 45 * 60))
TUTORIAL_SECONDS = 110                                  # seconds from the first picture to the main screen
RESULT_SECONDS, CHEST_SECONDS, RIFLE_SECONDS = 12, 9, 12  # seconds in windows that measured hunts skip


def parse_value(text):
    for number_type in (int, float) if "_" not in text else ():  # Python would read 0_2 as a number
        try:
            return number_type(text)
        except ValueError:
            pass
    return text


def load_table(name):
    with open(os.path.join(HERE, name + ".csv"), encoding="utf-8", newline="") as file:
        return [{k: parse_value(v) for k, v in row.items()} for row in csv.DictReader(file)]


def pairs(text):
    return [tuple(parse_value(x) for x in part.split("_")) for part in str(text).split("|") if part]


GROUNDS = load_table("HuntingGround")
RIFLES = load_table("HunterWeaponData")
RIFLE_LEVELS = {(row["weaponId"], row["level"]): row for row in load_table("HunterWeaponUpgrade")}
BULLETS = load_table("HunterBullet")
CHESTS = {row["ID"]: row for row in load_table("HuntingChest")}
TIERS = {row["ID"]: row for row in load_table("HunterRank")}
TASKS = {row["ID"]: row for row in load_table("HunterTask")}
GOODS = load_table("PurchaseItemData")
RIVAL_SCORES = {}
for row in load_table("HunterAiRank"):
    RIVAL_SCORES.setdefault(row["Rank"], []).append(row["AloneScore"])
PREY_BY_MISSION = {}                                    # mission -> its prey
for row in load_table("../levels/levels"):
    PREY_BY_MISSION.setdefault(row["mission"], []).append(row["prey"])
DIAMONDS_PER_SECOND = 0.003000000026077032
FIRST_RIFLE, PLAIN_BULLET, GUIDE_CHEST = 619901, 220101, 120101
BATTLE, OPEN_CHEST, KILL, SCORE, STREAK, SPECIAL_KILL = range(1, 7)     # TaskType


def run_real_hunts(option_sets):
    """Runs tools/hunts once for each set of options, in parallel, and returns the outputs."""
    run = lambda options: subprocess.check_output([os.path.join(HERE, "../../tools/hunts"), *options], text=True)
    run(["--count", "1"])                               # builds the program once, before the parallel runs
    with ThreadPool() as pool:
        return pool.map(run, option_sets, chunksize=1)


def measure_hunts(hunts_per_line):
    # Every third mission is enough; the others use their results.
    missions = [mission for ground in GROUNDS for mission in str(ground["ConnectLevel"]).split("|")[::3]]
    lines = run_real_hunts([["--measure", "--count", str(hunts_per_line), "--mission", mission] for mission in missions])
    with open(os.path.join(HERE, "measured.csv"), "w", encoding="utf-8") as file:
        file.write("hunter,hours,mission,rifle,level,seconds,kills,hearts,brains,scores\n" + "".join(lines))


def play_evenings(evening_count):
    print(f"{evening_count} evenings of four hours each; gold is what hunts paid, less their fees")
    print(f"{'':22}{'won of ten':>11}{'won of all':>11}{'gold':>7}   minutes until ground 2; ground 3")
    skills = list(dict.fromkeys(row["hunter"] for row in load_table("measured") if row["hunter"] != "robot"))
    plans = [(skill, rifle_options) for skill in skills for rifle_options in ([], ["--keep-rifle"])]
    outputs = run_real_hunts([["--evening", skill, "--seed", str(seed + 1), *rifle_options]
                              for skill, rifle_options in plans for seed in range(evening_count)])
    for i, (skill, rifle_options) in enumerate(plans):
        first_results, all_results, gold, minutes_by_ground = [], [], 0, {2: [], 3: []}
        for output in outputs[i * evening_count:(i + 1) * evening_count]:
            hunts = re.findall(r"hunt +\d+  ground (\d)  (\w+)", output)
            first_results += [result == "won" for _, result in hunts[:10]]
            all_results += [result == "won" for _, result in hunts]
            for ground, result in hunts:
                ground_row = GROUNDS[int(ground) - 1]
                gold += (result == "won") * ground_row["Award"] - (result != "drawn") * ground_row["EntranceCost"]
            for ground, minutes in minutes_by_ground.items():
                minutes += re.findall(rf"(\d+) min  opens ground {ground}", output) or ["-"]
        print(f"{skill + (', first rifle' if rifle_options else ''):22}{st.mean(first_results):11.0%}{st.mean(all_results):11.0%}{gold / evening_count:7.0f}   "
              + "; ".join(" ".join(minutes) for minutes in minutes_by_ground.values()))


class MeasuredHunts:
    """Results of measured hunts by skill, mission, hours of practice and power of the rifle."""

    def __init__(self):
        self.results, self.rival_plays = {}, {}
        for row in load_table("measured"):
            # A "robot" row lists the rival's plays as pairs: the score by which the game finds the play, and the
            # play's real score.
            if row["hunter"] == "robot":
                self.rival_plays[row["mission"]] = pairs(row["scores"])
            else:
                row["scores"] = [int(x) for x in str(row["scores"]).split("|")]
                results_by_hours = self.results.setdefault((row["hunter"], row["mission"]), {})
                results_by_hours.setdefault(row["hours"], {})[RIFLE_LEVELS[row["rifle"], row["level"]]["power"]] = row

    def pick_hunt(self, rng, skill, mission, hours, power):
        return pick_nearby(rng, pick_nearby(rng, self.results[skill, mission], hours), power)


def pick_nearby(rng, values, key):
    """Returns the value of one of the two neighbouring keys, more often that of the nearer one."""
    keys = sorted(values)
    upper = min(max(bisect.bisect(keys, key), 1), len(keys) - 1)
    return values[keys[upper - (rng.random() > (key - keys[upper - 1]) / (keys[upper] - keys[upper - 1]))]]


def round_randomly(rng, mean):
    return int(mean + rng.random())


def pick_rival_score(rng, recorded_plays, target_score, rival_wins):
    """Chooses a recorded play for the rival, as the game does once it has decided who wins.
    Returns the play's score."""
    scores = [search_score for search_score, _ in recorded_plays]
    i = bisect.bisect_left(scores, target_score)
    if i == len(scores) or scores[i] != target_score:
        i = max(i - 1, 0)
    if rival_wins:
        while i < len(scores) - 1 and scores[i] < target_score:
            i += 1
    chosen_score, steps_left, low, high = scores[i], 10, i, i
    j = i
    while j >= 0 and (scores[j] == chosen_score or (steps_left > 0 and not rival_wins)):
        low, steps_left, j = j, steps_left - 1, j - 1
    j = i
    while j < len(scores):
        steps_left -= 1
        if not (scores[j] == chosen_score or (rival_wins and steps_left >= 0)):
            break
        high, j = j, j + 1
    return recorded_plays[low if low == high else rng.randrange(low, high)][1]


class Hunter:
    def __init__(self, rng, skill, measured_hunts):
        self.rng, self.skill, self.measured_hunts = rng, skill, measured_hunts
        self.gold, self.diamonds, self.score, self.tier, self.tier_score, self.leaderboard_place = 500, 0, 0, 101, 0, 0
        self.rifles, self.pieces, self.bullets = {FIRST_RIFLE: 1}, {FIRST_RIFLE: 1, 629901: 1}, {}
        self.ground_score = {ground["ID"]: 0 for ground in GROUNDS}
        self.open_grounds, self.top_ground = {1}, 1
        # Slot: [chest, time at which it opens, or None while its timer isn't running].
        self.chest_slots, self.results_by_mission, self.win_streak = [], {}, 0
        self.tasks, self.day, self.week = [], -1, -1
        self.hunts = self.wins = self.early_wins = self.cheaper_hunts = self.impossible_hunts = self.opened_chests = \
            self.losing_streak = self.longest_losing_streak = self.earned_diamonds = 0
        self.played_seconds, self.milestones = 0.0, {}   # seconds of play, first time of each milestone
        self.next_offer_times, self.results_by_ground, self.tier_period_end = {}, {}, 20 * 3600 + 172800

    def record_milestone(self, name):
        self.milestones.setdefault(name, self.played_seconds / 60)

    def spend_time(self, seconds):
        self.played_seconds += seconds
        self.now += seconds

    def give_diamonds(self, amount):
        self.diamonds += amount
        self.earned_diamonds += amount

    # --- tasks -------------------------------------------------------------------------------------------------
    def restart_tasks(self):
        self.tasks = [dict(t=task_row, state=0, n=0, filter=pairs(task_row["TaskArg"])[0][0]) for task_row in TASKS.values()
                      if task_row["DefaultShow"] == 1 or task_row["TaskTour"] == self.top_ground]

    def refresh_tasks(self):
        day = int(self.now // 86400)
        if day == self.day:
            return
        week = (day + 1) // 7
        if not self.tasks or self.tasks[0]["t"]["TaskTour"] < self.top_ground:
            self.restart_tasks()
        else:
            for task in self.tasks:
                if task["t"]["TaskTab"] == 1 or (task["t"]["TaskTab"] == 2 and week != self.week):
                    task["state"] = task["n"] = 0
        self.day, self.week = day, week

    def count_for_tasks(self, kind, subject, amount=1):
        for task in self.tasks:
            task_row = task["t"]
            if task_row["TaskType"] != kind or task["state"] == -1:
                continue
            goal = pairs(task_row["TaskArg"])[0]
            if kind == BATTLE and not subject and task["filter"] != 1:
                continue
            if kind == OPEN_CHEST and task["filter"] not in (0, subject) or kind == KILL and task["filter"] not in (1, subject):
                continue
            if kind == SCORE and goal[0] != subject or kind == SPECIAL_KILL and task["filter"] != subject:
                continue
            if kind == STREAK:
                task["state"] = int(task["state"] or amount >= goal[0])
                continue
            task["n"] = amount if kind == SCORE else task["n"] + 1
            if task["n"] >= goal[1]:
                task["state"] = 1

    def claim_tasks(self):
        for task in self.tasks:
            while task["state"] == 1:
                kind, amount = pairs(task["t"]["TaskAward"])[0]
                if kind == 999999:
                    self.give_diamonds(amount)
                else:
                    self.gold += amount
                next_row = TASKS.get(task["t"]["NextTask"])
                if not next_row:
                    task["state"] = -1
                    break
                task["t"] = next_row
                task["state"] = int(task["n"] >= pairs(next_row["TaskArg"])[0][1])

    # --- chests ------------------------------------------------------------------------------------------------
    def open_chest(self, chest_id):
        chest, rng = CHESTS[chest_id], self.rng
        rifle_pools = {2: [], 3: [], 0: []}
        for rifle in RIFLES:
            if chest["tourMin"] <= rifle["unlock_chapter"] <= chest["tourMax"] and rifle["chestWeight"]:
                rifle_pools[rifle["weaponClass"] if rifle["weaponClass"] in (2, 3) else 0].append(rifle)
        has_all_pools = sum(map(len, rifle_pools.values())) >= 3
        card_factor = 1 + TIERS[self.tier]["buff"]
        draws_by_pool = {2: 0, 3: round(card_factor * chest["pondCards2"]), 0: round(card_factor * chest["pondCards3"])}
        first_threshold, second_threshold = int(chest["cardProp1"] * 100 + 1e-4), int((chest["cardProp1"] + chest["cardProp2"]) * 100 + 1e-4)
        for _ in range(round(card_factor * chest["pondCards1"])):
            roll = rng.randint(1, 100)
            draws_by_pool[2 if roll <= first_threshold else 3 if roll <= second_threshold else 0 if has_all_pools else 2] += 1
        for pool, count in draws_by_pool.items():
            if rifle_pools[pool] and (pool or has_all_pools):
                for won_rifle in rng.choices(rifle_pools[pool], [rifle["chestWeight"] for rifle in rifle_pools[pool]], k=count):
                    self.pieces[won_rifle["ID"]] = self.pieces.get(won_rifle["ID"], 0) + 1
        for _ in range(chest["pondBullets"]):
            roll, bullet_class = rng.random(), 2
            for candidate_class in (2, 3, 4):
                if chest[f"bulletProp{candidate_class - 1}"] >= roll:
                    bullet_class = candidate_class
                    break
                roll -= chest[f"bulletProp{candidate_class - 1}"]
            bullet_ids = [bullet["ID"] for bullet in BULLETS if bullet["bulletClass"] == bullet_class]
            if bullet_ids:
                bullet_id = rng.choice(bullet_ids)
                self.bullets[bullet_id] = self.bullets.get(bullet_id, 0) + 1
        random_factor = lambda: rng.uniform(1 - chest["awardFloat"], 1 + chest["awardFloat"])
        self.gold += round(chest["gold"] * random_factor()) if chest["gold"] else 0
        self.give_diamonds(math.ceil(chest["diamond"] * random_factor()) if chest["diamond"] else 0)
        self.opened_chests += 1
        self.count_for_tasks(OPEN_CHEST, chest["grade"])
        self.spend_time(CHEST_SECONDS)
        self.record_milestone("first chest")

    def tend_chests(self, is_leaving=False):
        for slot in list(self.chest_slots):
            chest_id, opening_time = slot
            wait_seconds = CHESTS[chest_id]["openTime"] if opening_time is None else opening_time - self.now
            price = int(max(wait_seconds, 0) * DIAMONDS_PER_SECOND)
            if price == 0 or (len(self.chest_slots) == 4 and self.diamonds >= price + 30):
                self.diamonds -= price
                self.chest_slots.remove(slot)
                self.open_chest(chest_id)
        waiting_slots = [slot for slot in self.chest_slots if slot[1] is None]
        # Only one timer runs at a time. Players start the shortest, and the longest before they stop playing.
        if waiting_slots and len(waiting_slots) == len(self.chest_slots):
            started_slot = (max if is_leaving else min)(waiting_slots, key=lambda slot: CHESTS[slot[0]]["openTime"])
            started_slot[1] = self.now + CHESTS[started_slot[0]]["openTime"]

    # --- rifles ------------------------------------------------------------------------------------------------
    def tend_rifles(self):
        gold_reserve = next(g for g in GROUNDS if g["ID"] == max(self.open_grounds))["EntranceCost"]
        for rifle in reversed(RIFLES):
            rifle_id = rifle["ID"]
            owned_pieces = self.pieces.get(rifle_id, 0)
            if rifle_id not in self.rifles:
                if owned_pieces >= RIFLE_LEVELS[rifle_id, 1]["debris"]:
                    self.pieces[rifle_id] -= RIFLE_LEVELS[rifle_id, 1]["debris"]
                    self.rifles[rifle_id] = 1
                    self.spend_time(RIFLE_SECONDS)
                    self.record_milestone("second rifle" if len(self.rifles) == 2 else f"rifle {len(self.rifles)}")
                continue
            while (next_level := RIFLE_LEVELS.get((rifle_id, self.rifles[rifle_id] + 1))) and \
                    self.pieces.get(rifle_id, 0) >= next_level["debris"] and self.gold - next_level["gold"] >= gold_reserve:
                self.pieces[rifle_id] -= next_level["debris"]
                self.gold -= next_level["gold"]
                self.rifles[rifle_id] += 1
                self.spend_time(RIFLE_SECONDS)
                self.record_milestone("first level-up")

    def best_rifle(self):
        return max((RIFLE_LEVELS[rifle_id, level] for rifle_id, level in self.rifles.items()), key=lambda level_row: level_row["power"])

    # --- a hunt ------------------------------------------------------------------------------------------------
    def hunt(self):
        rng = self.rng
        ground = next((ground for ground in reversed(GROUNDS) if ground["ID"] in self.open_grounds and self.gold >= ground["EntranceCost"]), None)
        if not ground:
            self.impossible_hunts += 1
            return self.spend_time(60)
        self.cheaper_hunts += ground["ID"] != max(self.open_grounds)
        missions = [int(mission) for mission in str(ground["ConnectLevel"]).split("|")]
        mission, measured_missions = rng.choice(missions), [mission for mission in missions if mission in self.measured_hunts.rival_plays]
        measured_mission = mission if mission in measured_missions else measured_missions[missions.index(mission) % len(measured_missions)]
        rifle = self.best_rifle()
        bullet = max((candidate for candidate in BULLETS if candidate["ID"] == PLAIN_BULLET
                      or self.bullets.get(candidate["ID"], 0)), key=lambda candidate: candidate["bulletClass"])
        if bullet["NumType"] == 2:
            self.bullets[bullet["ID"]] -= 1
        self.gold -= ground["EntranceCost"]
        self.hunts += 1

        scores, results = self.results_by_mission.setdefault(mission, ([], []))
        rival_wins = self.rival_shall_win(ground, rifle, bullet, results)
        target_score = round(sum(scores) / len(scores)) if scores else 0
        rival_score = pick_rival_score(rng, self.measured_hunts.rival_plays[measured_mission], target_score, rival_wins)

        measured_hunt = self.measured_hunts.pick_hunt(rng, self.skill, measured_mission, self.played_seconds / 3600, rifle["power"])
        player_score = rng.choice(measured_hunt["scores"])
        prey_list = PREY_BY_MISSION[mission]
        for prey in rng.sample(prey_list, min(len(prey_list), round_randomly(rng, measured_hunt["kills"]))):
            self.count_for_tasks(KILL, prey)
        for organ, mean in ((1, measured_hunt["hearts"]), (2, measured_hunt["brains"])):
            for _ in range(round_randomly(rng, mean)):
                self.count_for_tasks(SPECIAL_KILL, organ)
        self.spend_time(measured_hunt["seconds"] + RESULT_SECONDS)
        result = (player_score > rival_score) - (player_score < rival_score)

        scores.append(player_score)
        results.append(int(result >= 0))
        del scores[:-11], results[:-11]
        hunts, wins = self.results_by_ground.get(ground["ID"], (0, 0))
        self.results_by_ground[ground["ID"]] = hunts + 1, wins + (result > 0)
        if result >= 0:
            self.win_streak += 1
            self.count_for_tasks(STREAK, 0, self.win_streak)
            self.losing_streak = 0
            if len(self.chest_slots) < 4:
                chest_id = self.find_chest(ground)
                self.chest_slots.append([chest_id if self.opened_chests else GUIDE_CHEST, None])
        else:
            self.win_streak = 0
            self.losing_streak += 1
            self.longest_losing_streak = max(self.longest_losing_streak, self.losing_streak)
        self.count_for_tasks(BATTLE, result >= 0)
        self.settle(ground, result)
        self.check_tier()

    def rival_shall_win(self, ground, rifle, bullet, latest_results):
        """Returns whether the rival wins. The game decides this before a hunt, from the
        latest results on the mission."""
        dice = self.rng.randint(1, 100)
        if not latest_results:
            return dice > 80
        streak = (latest_results[::-1] + [0]).index(0)
        win_fraction = sum(latest_results) / len(latest_results)
        win_chance = max(1 - ground["winRateM"], ground["winRateM"] - win_fraction * streak / ground["winRateN"])
        power_factor = int((rifle["damage"] - ground["power"]) / 1000) + 1
        return 100 * (1 + bullet["playerWin"]) * win_chance * power_factor < dice

    def find_chest(self, ground):
        dice, total_odds, chests = self.rng.randint(1, 100), 0, pairs(ground["chestDrop"])
        for chest_id, odds in chests:
            total_odds += int(odds * 100 + 1e-4)
            if total_odds > dice:
                return chest_id
        return chests[0][0]

    def settle(self, ground, result):
        ground_id = ground["ID"]
        if result > 0:
            self.wins += 1
            self.early_wins += self.hunts <= 10
            self.gold += ground["Award"]
            self.tier_score += ground["Award"]
            gain = min(ground["GetScore"], ground["MaxScore"] - self.ground_score[ground_id])
            self.ground_score[ground_id] += gain
            self.score += gain
            self.record_milestone("first duel won")
        elif result < 0:
            loss = min(-ground["LoseScore"], self.ground_score[ground_id])
            self.ground_score[ground_id] -= loss
            self.score -= loss
        else:
            self.gold += ground["EntranceCost"]
        if self.ground_score[ground_id]:
            self.count_for_tasks(SCORE, ground_id, self.ground_score[ground_id])
        self.top_ground = max(ground["ID"] for ground in GROUNDS if self.score >= ground["UnlockScore"])
        if self.top_ground not in self.open_grounds:
            self.open_grounds.add(self.top_ground)
            self.record_milestone(f"ground {self.top_ground}")

    def check_tier(self):
        tier = TIERS[self.tier]
        if tier["isAlone"] != 1:
            return
        if self.now > self.tier_period_end:  # every two days, a good place is enough for the next tier
            if self.leaderboard_place <= tier["areaA"]:
                self.tier += 1
                self.record_milestone(f"tier {self.tier}")
            self.tier_period_end, self.leaderboard_place = self.now + 172800, len(RIVAL_SCORES[tier["ID"]]) + 1
            return
        self.leaderboard_place = 1 + sum(score >= self.tier_score for score in RIVAL_SCORES[self.tier])
        if self.leaderboard_place == 1:
            self.tier, self.tier_score = self.tier + 1, 0
            self.record_milestone(f"tier {self.tier}")
            self.open_chest(int(str(tier["award"]).split("|")[0]))

    # --- days --------------------------------------------------------------------------------------------------
    def take_offers(self):
        for goods in GOODS:
            if goods["Stype"] != 4 or self.now < self.next_offer_times.get(goods["ID"], 0):
                continue
            kind, hours = pairs(goods["RefreshType"])[0]
            self.next_offer_times[goods["ID"]] = self.now + hours * 3600 if kind == 1 else (self.now // 86400 + 1) * 86400 + hours * 3600
            self.gold += goods["gold"]
            self.give_diamonds(goods["diamond"])
            for kind, grade, _ in pairs(goods["chest"]):
                self.open_chest(next(chest["ID"] for chest in CHESTS.values()
                                     if (chest["type"], chest["grade"], chest["tour"]) == (kind, grade, self.top_ground)))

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
        self.tend_chests(is_leaving=True)

    def live(self, days, evening_minutes):
        daily_records = []
        self.played_seconds = TUTORIAL_SECONDS
        for day in range(days):
            for hour, seconds in ((20, evening_minutes * 60),) if day == 0 else SESSIONS:
                self.play(day * 86400 + hour * 3600, seconds)
            best_rifle = self.best_rifle()
            daily_records.append(dict(hours=self.played_seconds / 3600, hunts=self.hunts,
                                      won=self.wins / self.hunts, gold=self.gold, score=self.score,
                                      ground=max(self.open_grounds), power=best_rifle["power"],
                                      level=best_rifle["level"], rifles=len(self.rifles), tier=self.tier,
                                      diamonds=self.earned_diamonds, chests=self.opened_chests, lostrow=self.longest_losing_streak))
        return self.milestones, daily_records, self.results_by_ground, self.cheaper_hunts, self.impossible_hunts, self.early_wins


def simulate_players(job):
    skill, count, days, evening_minutes, seed, measured_hunts = job
    return [Hunter(random.Random(seed * 100003 + number), skill, measured_hunts).live(days, evening_minutes) for number in range(count)]


def main():
    parser = argparse.ArgumentParser(description=__doc__.splitlines()[0])
    parser.add_argument("--players", type=int, default=1000, help="players per skill")
    parser.add_argument("--days", type=int, default=14)
    parser.add_argument("--seed", type=int, default=1)
    parser.add_argument("--evening", type=float, default=100, help="minutes played on the first day")
    parser.add_argument("--measure", type=int, metavar="HUNTS", help="first measure real hunts again, this many per line")
    parser.add_argument("--play", type=int, metavar="EVENINGS", help="only play this many real evenings per skill")
    options = parser.parse_args()
    if options.play:
        return play_evenings(options.play)
    if options.measure:
        measure_hunts(options.measure)
    measured_hunts, job_count = MeasuredHunts(), max(1, os.cpu_count() or 1)
    for ground in GROUNDS:
        if not any(int(mission) in measured_hunts.rival_plays for mission in str(ground["ConnectLevel"]).split("|")):
            raise SystemExit(f"measured.csv has no hunts on ground {ground['ID']}: run simulate.py --measure 8")
    people = list(dict.fromkeys(skill for skill, _ in measured_hunts.results))
    jobs = [(skill, -(-options.players // job_count), options.days, options.evening, options.seed + 31 * group, measured_hunts)
            for skill in people for group in range(job_count)]
    with multiprocessing.Pool(job_count) as pool:
        player_groups = pool.map(simulate_players, jobs)
    players_by_skill = {skill: [player for group in player_groups[index * job_count:(index + 1) * job_count] for player in group]
                        for index, skill in enumerate(people)}

    print(f"{len(next(iter(players_by_skill.values())))} hunters of each skill, {options.days} days, no money, no videos")
    print("\nMinutes of play until (median; nine of ten players)")
    names = ["first duel won", "first chest", "second rifle", "first level-up", *(f"ground {g['ID']}" for g in GROUNDS[1:]), "tier 102", "tier 104", "tier 107"]
    print(f"{'':16}" + "".join(f"{skill:>20}" for skill in players_by_skill))
    for name in names:
        row = []
        for people in players_by_skill.values():
            minutes = sorted(milestones[name] for milestones, *_ in people if name in milestones)
            minutes_at = lambda fraction: f"{minutes[int(fraction * len(people))]:.0f}" if len(minutes) > fraction * len(people) else "-"
            row.append(f"{minutes_at(.5):>13} {minutes_at(.9):>6}")
        print(f"{name:16}" + "".join(row))
    for skill, people in players_by_skill.items():
        print(f"\n{skill}: medians at the end of the day")
        keys = list(people[0][1][0])
        print("day " + "".join(f"{key:>9}" for key in keys))
        for day in sorted({0, 1, 2, 4, 6, 9, options.days - 1} & set(range(options.days))):
            print(f"{day + 1:3} " + "".join(f"{st.median(daily_records[day][key] for _, daily_records, *_ in people):9.2f}" if key in ("hours", "won")
                                            else f"{st.median(daily_records[day][key] for _, daily_records, *_ in people):9.0f}" for key in keys))
    print("\nShare of hunts won" + "".join(f"{skill:>12}" for skill in players_by_skill))
    print("of the first ten  " + "".join(f"{st.mean(player[5] for player in people) / 10:12.2f}" for people in players_by_skill.values()))
    for ground in (row["ID"] for row in GROUNDS):
        results_per_skill = [[results_by_ground[ground] for _, _, results_by_ground, *_ in people if ground in results_by_ground]
                             for people in players_by_skill.values()]
        print(f"on ground {ground}       " + "".join(f"{sum(wins for _, wins in ground_results) / max(1, sum(hunts for hunts, _ in ground_results)):12.2f}"
                                                     for ground_results in results_per_skill))
    everyone = [player for people in players_by_skill.values() for player in people]
    print("\nLacked gold and went back to a cheaper ground at least once: "
          f"{sum(player[3] > 0 for player in everyone) / len(everyone):.0%}; "
          f"could not hunt at all: {sum(player[4] > 0 for player in everyone) / len(everyone):.0%}")


if __name__ == "__main__":
    main()
