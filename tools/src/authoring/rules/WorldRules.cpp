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

constexpr int kChapters = 6; // with missions; the seventh row of ChapterData only announces a chapter
constexpr int kReach = 300;  // metres that a bullet flies

void ReviewMission(TableReview& review, const MissionData& mission) {
    auto mode = static_cast<ModeType>(mission.playMode);
    if ((mode != ModeType::Main && mode != ModeType::HunterMode) || mission.previousMission != "0")
        review.Fault(mission, "playMode must be 1 or 15, or the game never finds the mission; "
                              "previousMission must be 0, or it stays locked");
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
                review.Fault(
                    animal,
                    "the route is used twice in this node, is for another animal, or is out of reach");
        }
    }
}

void ReviewRoute(TableReview& review, const HuntingPath& route) {
    if (route.fovMin <= 0 || route.fovMin > route.fovDefault || route.fovDefault > route.fovMax ||
        route.PathTime < 1)
        review.Fault(route, "fovMin, fovDefault and fovMax must rise, and PathTime must be above 0");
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
        review.Fault(
            first == review.Plan().end() ? PlannedAnimal() : *first,
            fmt::format("mission {}, the first hunt, must begin with route {}", kFirstHunt, kFirstRoute));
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
    if (chance != 100)
        review.Fault(ground, "the chances in chestDrop must be whole percents that add up to 1");
}

void ReviewNumbers(TableReview& review, const HuntingGround& ground) {
    if (ground.LoseScore > 0 || ground.Award < ground.EntranceCost ||
        std::min({ground.MaxScore, ground.GetScore, ground.winRateN, ground.groundFOV}) <= 0)
        review.Fault(ground, "LoseScore must not be above 0, nor Award below EntranceCost; MaxScore, "
                             "GetScore, winRateN and groundFOV must be above 0");
    int weakest = INT_MAX;
    for (const auto& level : review.All<HunterWeaponUpgrade>()) weakest = std::min(weakest, level.damage);
    if (ground.power - weakest >= 1000)
        review.Fault(ground, "power must be less than 1000 above the damage of the weakest rifle, whose "
                             "owner could never win otherwise");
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
            review.Fault(grounds[i], "UnlockScore plus MaxScore must be the next ground's UnlockScore");
    for (const auto& ground : grounds) {
        if (ground.ID != ++number || ground.UnlockScore > reachable || ground.UnlockScore <= before)
            review.Fault(
                ground,
                "IDs must count up from 1; UnlockScore must rise and be reachable on earlier grounds");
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
            review.Fault(prey, "HP, the scores, k1 to k3 and KillProp must be above 0");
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
            review.Fault(skill, "Weight1 to Weight10 must add up to at least 2");
}

} // namespace game
