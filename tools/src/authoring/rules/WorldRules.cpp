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

constexpr int kChapterCount = 6;  // with missions; the seventh row of ChapterData only announces a chapter
constexpr int kBulletRange = 300; // metres that a bullet flies

void ReviewMission(TableReview& review, const MissionData& mission) {
    auto mode = static_cast<ModeType>(mission.playMode);
    if ((mode != ModeType::Main && mode != ModeType::HunterMode) || mission.previousMission != "0")
        review.AddFault(mission, "playMode must be 1 or 15, or the game never finds the mission; "
                                 "previousMission must be 0, or it stays locked");
    if (mission.chapterID < kFirstChapter || mission.chapterID >= kFirstChapter + kChapterCount)
        review.AddFault(mission, fmt::format("chapterID: no chapter {}", mission.chapterID));
    review.CheckReference(mission, "RecommandWeapon", mission.RecommandWeapon, review.IDs<WeaponData>(),
                          "weapon");
    long long ignoredType;
    for (std::string_view name : Util::Split(mission.weaponType, '_'))
        if (!DescribeEnum(WeaponType{}).Find(name, ignoredType))
            review.AddFault(mission, fmt::format("weaponType: no type \"{}\"", name));
}

void ReviewPlannedAnimals(TableReview& review) {
    Ids missionIDs;
    for (const auto& mission : review.Rows<MissionData>()) missionIDs.insert(mission.missionID);
    const Ids preyIDs = review.IDs<HuntingPrey>(), routeIDs = review.IDs<HuntingPath>();

    std::set<std::tuple<int, int, int>> usedRoutes;
    for (const PlannedAnimal& animal : review.PlannedAnimals()) {
        review.CheckReference(animal, "mission", animal.mission, missionIDs, "mission");
        review.CheckReference(animal, "prey", animal.prey, preyIDs, "animal");
        for (int route : {animal.route, animal.otherRoute}) {
            if (!route) continue;
            review.CheckReference(animal, "route", route, routeIDs, "path");
            if (!usedRoutes.emplace(animal.mission, animal.node, route).second ||
                route / 10000 != animal.prey || animal.metres > kBulletRange)
                review.AddFault(
                    animal,
                    "the route is used twice in this node, is for another animal, or is out of reach");
        }
    }
}

void ReviewRoute(TableReview& review, const HuntingPath& route) {
    if (route.fovMin <= 0 || route.fovMin > route.fovDefault || route.fovDefault > route.fovMax ||
        route.PathTime < 1)
        review.AddFault(route, "fovMin, fovDefault and fovMax must rise, and PathTime must be above 0");
    if (std::ranges::none_of(review.PlannedAnimals(), [&](const PlannedAnimal& animal) {
            return animal.route == route.ID || animal.otherRoute == route.ID;
        }))
        review.AddFault(route, "no level uses this route");
}

} // namespace

void ReviewMissions(TableReview& review) {
    const auto& chapters = review.Rows<ChapterData>();
    for (int i = 0; i <= kChapterCount; ++i)
        if (static_cast<int>(chapters.size()) <= i ||
            chapters[static_cast<size_t>(i)].ID != kFirstChapter + i)
            return review.AddTableFault<ChapterData>("must begin with chapters 101 to 107");

    for (const auto& mission : review.Rows<MissionData>()) ReviewMission(review, mission);
    if (std::ranges::none_of(review.Rows<MissionData>(), [](const MissionData& mission) {
            return mission.missionID == kFirstMission && mission.chapterID == kFirstChapter &&
                   mission.playMode == static_cast<int>(ModeType::Main);
        }))
        review.AddTableFault<MissionData>(fmt::format(
            "no mission {} of mode 1 in chapter {}, where profiles begin", kFirstMission, kFirstChapter));

    ReviewPlannedAnimals(review);
    for (const auto& route : review.Rows<HuntingPath>()) ReviewRoute(review, route);
    auto firstAnimal = std::ranges::find_if(
        review.PlannedAnimals(), [](const PlannedAnimal& animal) { return animal.mission == kFirstHunt; });
    if (firstAnimal == review.PlannedAnimals().end() || firstAnimal->route != kFirstRoute)
        review.AddFault(
            firstAnimal == review.PlannedAnimals().end() ? PlannedAnimal() : *firstAnimal,
            fmt::format("mission {}, the first hunt, must begin with route {}", kFirstHunt, kFirstRoute));
}

// ---- Grounds ----

namespace {

void ReviewGroundMissions(TableReview& review, const HuntingGround& ground) {
    Ids plannedMissions;
    for (const PlannedAnimal& animal : review.PlannedAnimals()) plannedMissions.insert(animal.mission);
    const Ids missionIDs = review.ParseIDs(ground, "ConnectLevel", ground.ConnectLevel, '|');
    for (int mission : missionIDs)
        review.CheckReference(ground, "ConnectLevel", mission, plannedMissions,
                              "level in levels.csv for mission");
}

void ReviewChestDrops(TableReview& review, const HuntingGround& ground) {
    const Ids chestIDs = review.IDs<HuntingChest>();
    int totalPercent = 0;
    for (const auto& drop : review.ParseEntries(ground, "chestDrop", ground.chestDrop, 2)) {
        review.CheckReference(ground, "chestDrop", static_cast<int>(drop[0]), chestIDs, "chest");
        totalPercent += Percent(static_cast<float>(drop[1]));
    }
    if (totalPercent != 100)
        review.AddFault(ground, "the chances in chestDrop must be whole percents that add up to 1");
}

void ReviewGroundNumbers(TableReview& review, const HuntingGround& ground) {
    if (ground.LoseScore > 0 || ground.Award < ground.EntranceCost ||
        std::min({ground.MaxScore, ground.GetScore, ground.winRateN, ground.groundFOV}) <= 0)
        review.AddFault(ground, "LoseScore must not be above 0, nor Award below EntranceCost; MaxScore, "
                                "GetScore, winRateN and groundFOV must be above 0");
    int minDamage = INT_MAX;
    for (const auto& level : review.Rows<HunterWeaponUpgrade>())
        minDamage = std::min(minDamage, level.damage);
    if (ground.power - minDamage >= 1000)
        review.AddFault(ground, "power must be less than 1000 above the damage of the weakest rifle, whose "
                                "owner could never win otherwise");
}

void ReviewRivalsOnGround(TableReview& review, const HuntingGround& ground) {
    const Field* column = RecordOf<HuntingAi>().FindField(fmt::format("Ground{}", ground.ID));
    auto isHuntingHere = [column](const HuntingAi& rival) {
        return column && *static_cast<const int32_t*>(column->In(&rival)) == 1;
    };
    const auto& rivals = review.Rows<HuntingAi>();
    if (std::ranges::none_of(rivals, isHuntingHere)) review.AddFault(ground, "no rival hunts here");
    for (const auto& rival : rivals)
        if (isHuntingHere(rival) && rival.AiScore < ground.UnlockScore)
            review.AddFault(rival,
                            fmt::format("hunts on ground {}, which its AiScore doesn't open", ground.ID));
}

} // namespace

void ReviewGrounds(TableReview& review) {
    const auto& grounds = review.Rows<HuntingGround>();
    if (grounds.empty()) return review.AddTableFault<HuntingGround>("no ground");
    if (grounds[0].EntranceCost != 0)
        review.AddFault(grounds[0], "the first ground must be free, or a hunter without gold is locked out");
    int expectedID = 0, reachableScore = 0, previousUnlockScore = -1;
    for (size_t i = 0; i + 1 < grounds.size(); ++i)
        if (grounds[i].UnlockScore + grounds[i].MaxScore != grounds[i + 1].UnlockScore)
            review.AddFault(grounds[i], "UnlockScore plus MaxScore must be the next ground's UnlockScore");
    for (const auto& ground : grounds) {
        if (ground.ID != ++expectedID || ground.UnlockScore > reachableScore ||
            ground.UnlockScore <= previousUnlockScore)
            review.AddFault(
                ground,
                "IDs must count up from 1; UnlockScore must rise and be reachable on earlier grounds");
        reachableScore += ground.MaxScore;
        previousUnlockScore = ground.UnlockScore;
        ReviewGroundMissions(review, ground);
        ReviewChestDrops(review, ground);
        ReviewGroundNumbers(review, ground);
        ReviewRivalsOnGround(review, ground);
        review.CheckFile(ground, "Scene/Menu/" + ground.Pic + ".json", "content/models/make_templates.py");
    }
}

// ---- Animals ----

void ReviewAnimals(TableReview& review) {
    for (const auto& prey : review.Rows<HuntingPrey>()) {
        if (std::min({prey.HP, prey.UnitScore, prey.UnitScoreBrain}) <= 0 ||
            std::min({prey.BrainScore, prey.HeartScore, prey.k1, prey.k2, prey.k3, prey.KillProp}) <= 0)
            review.AddFault(prey, "HP, the scores, k1 to k3 and KillProp must be above 0");
        review.CheckFile(prey, "Models/" + prey.Mode + ".glb",
                         "name the model as Mode, and make it with content/models/make_models.py");
        review.CheckFile(prey, "Animal/" + prey.Mode + ".json", "content/models/make_templates.py");
        review.CheckFile(prey, "Audio/" + prey.Mode + "_01.ogg",
                         "its last sound, content/sounds/make_sounds.py");
    }
    const Ids behaviourIDs = review.IDs<AIData>();
    for (const auto& botProperty : review.Rows<BotProperty>())
        if (!behaviourIDs.contains(botProperty.DataID))
            return review.AddTableFault<AIData>(
                fmt::format("no row {}, which all animals have", botProperty.DataID));
}

// ---- Rivals ----

void ReviewRivals(TableReview& review) {
    std::set<std::string> portraitNames;
    for (const auto& portrait : review.Rows<PortraitData>()) portraitNames.insert(portrait.icon);
    auto checkPortrait = [&](const auto& rival) {
        if (!portraitNames.contains(rival.AiPic)) review.AddFault(rival, "AiPic: no portrait " + rival.AiPic);
    };
    const Ids skillIDs = review.IDs<HuntingAiLevel>(), rifleIDs = review.IDs<HunterWeaponData>();
    for (const auto& rival : review.Rows<HuntingAi>()) {
        checkPortrait(rival);
        review.CheckReference(rival, "AiLevel", rival.AiLevel, skillIDs, "HuntingAiLevel row");
        review.CheckReference(rival, "WeaponId", rival.WeaponId, rifleIDs, "rifle");
    }
    for (const auto& rival : review.Rows<HunterAiRank>()) checkPortrait(rival);
    for (const auto& skill : review.Rows<HuntingAiLevel>())
        if (skill.Weight1 + skill.Weight2 + skill.Weight3 + skill.Weight4 + skill.Weight5 + skill.Weight6 +
                skill.Weight7 + skill.Weight8 + skill.Weight9 + skill.Weight10 <
            2)
            review.AddFault(skill, "Weight1 to Weight10 must add up to at least 2");
}

} // namespace game
