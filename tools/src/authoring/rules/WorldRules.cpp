// Checks the missions and grounds, the animals on them, and the rivals that hunt there.
#include <algorithm>
#include <climits>

#include <fmt/format.h>

#include "game/core/Util.h"
#include "game/player/weapons/WeaponProperty.h"
#include "game/world/levels/Mission.h"
#include "tools/src/authoring/rules/TableReview.h"

namespace game {

// ---- Missions ----

namespace {

constexpr int kChapters = 6; // the seventh row is only announced in the game
constexpr int kReach = 300;  // metres that a bullet flies

void ReviewMission(TableReview& review, const MissionData& mission) {
    auto mode = static_cast<ModeType>(mission.playMode);
    if ((mode != ModeType::Main && mode != ModeType::HunterMode) || mission.previousMission != "0")
        review.Fault(mission, "would never be found, or starts locked");
    if (mission.chapterID < kFirstChapter || mission.chapterID >= kFirstChapter + kChapters)
        review.Fault(mission, fmt::format("chapterID: no chapter {}", mission.chapterID));
    review.Refer(mission, "RecommandWeapon", mission.RecommandWeapon, review.Keys<WeaponData>(), "weapon");
    long long type;
    for (std::string_view name : Util::Split(mission.weaponType, '_'))
        if (!DescribeEnum(WeaponType{}).Find(name, type))
            review.Fault(mission, fmt::format("weaponType: no type \"{}\"", name));
}

void ReviewPlan(TableReview& review) {
    Ids missions;
    for (const auto& mission : review.All<MissionData>()) missions.insert(mission.missionID);
    const Ids prey = review.Keys<HuntingPrey>(), routes = review.Keys<HuntingPath>();

    std::set<std::tuple<int, int, int>> taken;
    for (const PlannedAnimal& animal : review.Plan()) {
        review.Refer(animal, "mission", animal.mission, missions, "mission");
        review.Refer(animal, "prey", animal.prey, prey, "animal");
        for (int route : {animal.route, animal.other}) {
            if (!route) continue;
            review.Refer(animal, "route", route, routes, "path");
            if (!taken.emplace(animal.mission, animal.node, route).second || route / 10000 != animal.prey ||
                animal.metres > kReach)
                review.Fault(animal,
                             "route taken twice in one node, made for another animal, or out of reach");
        }
    }
}

void ReviewRoute(TableReview& review, const HuntingPath& route) {
    if (route.fovMin <= 0 || route.fovMin > route.fovDefault || route.fovDefault > route.fovMax ||
        route.PathTime < 1)
        review.Fault(route, "fovMin, fovDefault, fovMax must rise, PathTime be above 0");
    if (std::ranges::none_of(review.Plan(), [&](const PlannedAnimal& animal) {
            return animal.route == route.ID || animal.other == route.ID;
        }))
        review.Fault(route, "no level uses this route");
}

} // namespace

void ReviewMissions(TableReview& review) {
    const auto& chapters = review.All<ChapterData>();
    for (int i = 0; i <= kChapters; ++i)
        if (static_cast<int>(chapters.size()) <= i ||
            chapters[static_cast<size_t>(i)].ID != kFirstChapter + i)
            return review.Missing<ChapterData>("must begin with chapters 101 to 107");

    for (const auto& mission : review.All<MissionData>()) ReviewMission(review, mission);
    if (std::ranges::none_of(review.All<MissionData>(), [](const MissionData& mission) {
            return mission.missionID == kFirstMission && mission.chapterID == kFirstChapter &&
                   mission.playMode == static_cast<int>(ModeType::Main);
        }))
        review.Missing<MissionData>(fmt::format("no mission {} of mode 1 in chapter {}, where profiles begin",
                                                kFirstMission, kFirstChapter));

    ReviewPlan(review);
    for (const auto& route : review.All<HuntingPath>()) ReviewRoute(review, route);
    auto first = std::ranges::find_if(
        review.Plan(), [](const PlannedAnimal& animal) { return animal.mission == kFirstHunt; });
    if (first == review.Plan().end() || first->route != kFirstRoute)
        review.Fault(first == review.Plan().end() ? PlannedAnimal() : *first,
                     fmt::format("the first hunt {} starts on route {}", kFirstHunt, kFirstRoute));
}

// ---- Grounds ----

namespace {

void ReviewLevels(TableReview& review, const HuntingGround& ground) {
    Ids planned;
    for (const PlannedAnimal& animal : review.Plan()) planned.insert(animal.mission);
    const Ids missions = review.List(ground, "ConnectLevel", ground.ConnectLevel, '|');
    for (int mission : missions)
        review.Refer(ground, "ConnectLevel", mission, planned, "level in levels.csv for mission");
}

void ReviewDrops(TableReview& review, const HuntingGround& ground) {
    const Ids chests = review.Keys<HuntingChest>();
    int chance = 0;
    for (const auto& drop : review.Entries(ground, "chestDrop", ground.chestDrop, 2)) {
        review.Refer(ground, "chestDrop", static_cast<int>(drop[0]), chests, "chest");
        chance += Percent(static_cast<float>(drop[1]));
    }
    if (chance != 100) review.Fault(ground, "chestDrop does not add up to 100 %");
}

void ReviewNumbers(TableReview& review, const HuntingGround& ground) {
    if (ground.LoseScore > 0 || ground.Award < ground.EntranceCost ||
        std::min({ground.MaxScore, ground.GetScore, ground.winRateN, ground.groundFOV}) <= 0)
        review.Fault(ground, "LoseScore above 0, Award below the fee, or a 0 where none may be");
    int weakest = INT_MAX;
    for (const auto& level : review.All<HunterWeaponUpgrade>()) weakest = std::min(weakest, level.damage);
    if (ground.power - weakest >= 1000)
        review.Fault(ground, "power is 1000 above the weakest rifle: its owner could never win");
}

void ReviewRivals(TableReview& review, const HuntingGround& ground) {
    const Field* column = RecordOf<HuntingAi>().FindField(fmt::format("Ground{}", ground.ID));
    auto hunts = [column](const HuntingAi& rival) {
        return column && *static_cast<const int32_t*>(column->In(&rival)) == 1;
    };
    const auto& rivals = review.All<HuntingAi>();
    if (std::ranges::none_of(rivals, hunts)) review.Fault(ground, "no rival hunts here");
    for (const auto& rival : rivals)
        if (hunts(rival) && rival.AiScore < ground.UnlockScore)
            review.Fault(rival, fmt::format("hunts on ground {}, which its AiScore doesn't open", ground.ID));
}

} // namespace

void ReviewGrounds(TableReview& review) {
    const auto& grounds = review.All<HuntingGround>();
    if (grounds.empty()) return review.Missing<HuntingGround>("no ground");
    if (grounds[0].EntranceCost != 0)
        review.Fault(grounds[0], "the first ground must be free, or a hunter without gold is locked out");
    int number = 0, reachable = 0, before = -1;
    for (size_t i = 0; i + 1 < grounds.size(); ++i)
        if (grounds[i].UnlockScore + grounds[i].MaxScore != grounds[i + 1].UnlockScore)
            review.Fault(grounds[i], "its bar is full at another score than the next ground opens at");
    for (const auto& ground : grounds) {
        if (ground.ID != ++number || ground.UnlockScore > reachable || ground.UnlockScore <= before)
            review.Fault(ground,
                         "IDs count from 1; UnlockScore rises and can be reached on the grounds before");
        reachable += ground.MaxScore;
        before = ground.UnlockScore;
        ReviewLevels(review, ground);
        ReviewDrops(review, ground);
        ReviewNumbers(review, ground);
        ReviewRivals(review, ground);
        review.Made(ground, "Scene/Menu/" + ground.Pic + ".json", "content/models/make_templates.py");
    }
}

// ---- Animals ----

void ReviewAnimals(TableReview& review) {
    for (const auto& prey : review.All<HuntingPrey>()) {
        if (std::min({prey.HP, prey.UnitScore, prey.UnitScoreBrain}) <= 0 ||
            std::min({prey.BrainScore, prey.HeartScore, prey.k1, prey.k2, prey.k3, prey.KillProp}) <= 0)
            review.Fault(prey, "a 0 here breaks the scoring");
        review.Made(prey, "Models/" + prey.Mode + ".glb",
                    "name the model as Mode, and make it with content/models/make_models.py");
        review.Made(prey, "Animal/" + prey.Mode + ".json", "content/models/make_templates.py");
        review.Made(prey, "Audio/" + prey.Mode + "_01.ogg", "its last sound, content/sounds/make_sounds.py");
    }
    const Ids tempers = review.Keys<AIData>();
    for (const auto& body : review.All<BotProperty>())
        if (!tempers.contains(body.DataID))
            return review.Missing<AIData>(fmt::format("no row {}, which all animals have", body.DataID));
}

// ---- Rivals ----

void ReviewRivals(TableReview& review) {
    std::set<std::string> heads;
    for (const auto& portrait : review.All<PortraitData>()) heads.insert(portrait.icon);
    auto head = [&](const auto& rival) {
        if (!heads.contains(rival.AiPic)) review.Fault(rival, "AiPic: no portrait " + rival.AiPic);
    };
    const Ids skills = review.Keys<HuntingAiLevel>(), rifles = review.Keys<HunterWeaponData>();
    for (const auto& rival : review.All<HuntingAi>()) {
        head(rival);
        review.Refer(rival, "AiLevel", rival.AiLevel, skills, "HuntingAiLevel row");
        review.Refer(rival, "WeaponId", rival.WeaponId, rifles, "rifle");
    }
    for (const auto& rival : review.All<HunterAiRank>()) head(rival);
    for (const auto& skill : review.All<HuntingAiLevel>())
        if (skill.Weight1 + skill.Weight2 + skill.Weight3 + skill.Weight4 + skill.Weight5 + skill.Weight6 +
                skill.Weight7 + skill.Weight8 + skill.Weight9 + skill.Weight10 <
            2)
            review.Fault(skill, "no ring can be drawn from such weights");
}

} // namespace game
