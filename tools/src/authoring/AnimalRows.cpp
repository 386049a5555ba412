#include "tools/src/authoring/AnimalRows.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include <fmt/format.h>
#include <glm/trigonometric.hpp>
#include <nlohmann/json.hpp>

#include "engine/base/Files.h"
#include "engine/reflect/Json.h"
#include "tools/src/authoring/Levels.h"

namespace game {

namespace {

// Values of `timePercent`: an animal that is killed before this share of a clip dies in the pose with which
// the clip begins, otherwise in the one with which it ends.
constexpr float kPoseChangeAtStart = 0, kPoseChangeHalfWay = 0.5f;

} // namespace

AnimalModel AnimalModel::Of(const std::string& contentFolder, const HuntingPrey& prey) {
    AnimalModel model;
    const auto fileBytes = ReadFile(contentFolder + "/package/Models/" + prey.Mode + ".glb");
    if (!fileBytes || fileBytes->size() < 20) return model;
    uint32_t jsonLength; // of the file's JSON part, which comes first
    std::memcpy(&jsonLength, fileBytes->data() + 12, sizeof jsonLength);
    const auto json = ParseJson(std::string_view(*fileBytes).substr(20, jsonLength));
    model.canTrot = false;
    for (const auto& clip : json.at("animations")) model.canTrot |= clip.at("name") == "Trot";
    for (const auto& node : json.at("nodes"))
        if (node.value("name", "") == "Body")
            // `seen_up_to` is 24 times the animal's height: the distance at which it is 40 pixels high.
            model.height = node.at("extras").at("seen_up_to").get<float>() / 24;
    return model;
}

std::vector<HunterAnimation> ReactionsOf(const HuntingPrey& prey, const AnimalModel& model) {
    std::vector<HunterAnimation> rows;
    auto addRow = [&](const std::string& animation, float poseChangeFraction,
                      float blendFrame) -> HunterAnimation& {
        HunterAnimation& row = rows.emplace_back();
        row.ID = 100 * prey.ID + static_cast<int>(rows.size());
        row.prey = prey.ID;
        row.currentAnim = animation;
        row.timePercent = poseChangeFraction;
        row.blendFrame = blendFrame;
        return row;
    };
    auto setHitAndDeathClips = [](HunterAnimation& row, const std::string& firstPose,
                                  const std::string& lastPose) {
        row.hitHeadAnim1 = row.hitTailAnim1 = "Hit_" + firstPose;
        row.deathHeadAnim1 = row.deathTailAnim1 = "Death_" + firstPose;
        row.hitHeadAnim2 = row.hitTailAnim2 = "Hit_" + lastPose;
        row.deathHeadAnim2 = row.deathTailAnim2 = "Death_" + lastPose;
    };

    for (const auto& [gait, blendFrame] :
         {std::pair("Run", 0.15f), {"Trot", 0.25f}, {"Walk", 0.4f}, {"WalkSlow", 0.5f}}) {
        HunterAnimation& row = addRow(gait, kPoseChangeAtStart, blendFrame);
        // A wounded animal limps on if it was walking, and stumbles if it was faster. A wounded bird flies
        // on.
        const bool isFlying = !model.canTrot && row.currentAnim == "Run",
                   isWalking = row.currentAnim.starts_with("Walk");
        row.hitHeadAnim1 = isFlying ? "Run" : isWalking ? "Hit_Move_Head" : "Hit_Move_Tail";
        row.hitHeadAnim2 = row.hitTailAnim1 = row.hitTailAnim2 = row.hitHeadAnim1;
        row.deathHeadAnim1 = row.deathHeadAnim2 = "Death_Move_Head";
        row.deathTailAnim1 = row.deathTailAnim2 = "Death_Move_Tail";
    }
    const std::string poses[] = {"Stand", "Sitting", "Lying"};
    for (const std::string& pose : poses)
        for (const char* suffix : {"_Breathing", "_Idle"})
            setHitAndDeathClips(addRow(pose + suffix, kPoseChangeAtStart, 0.4f), pose, pose);
    for (const std::string& from : poses)
        for (const std::string& to : poses)
            if (from != to)
                setHitAndDeathClips(addRow("Trans_" + from + "_to_" + to, kPoseChangeHalfWay, 0.3f), from,
                                    to);
    return rows;
}

BotProperty BotPropertyOf(const HuntingPrey& prey) {
    BotProperty botProperty;
    botProperty.ID = prey.ID;
    botProperty.turnSpeed = 180;
    botProperty.DataID = 1;
    botProperty.WalkSpeed = 1.2f;
    botProperty.RunSpeed = 6;
    botProperty.hp = static_cast<float>(prey.HP);
    return botProperty;
}

HuntingPath ZoomRangeOf(const PlannedAnimal& animal, const AnimalModel& model) {
    constexpr float kHeightInPicture = 0.28f; // the animal's height; 1 = the whole picture
    const float heightDegrees =
        glm::degrees(2 * std::atan(model.height / 2 / static_cast<float>(std::max(1, animal.metres))));
    auto roundToTenths = [](float degrees) { return std::round(degrees * 10) / 10; };
    HuntingPath routeRow;
    routeRow.ID = animal.route;
    routeRow.fovDefault = std::max(1.4f, roundToTenths(heightDegrees / kHeightInPicture));
    routeRow.fovMin = std::max(0.8f, roundToTenths(routeRow.fovDefault * 0.45f));
    routeRow.fovMax = roundToTenths(routeRow.fovDefault * 1.6f);
    routeRow.PathTime = 45;
    return routeRow;
}

std::string GeneratedTable(const std::string& name, const std::string& authoredText,
                           const std::vector<HuntingPrey>& animals) {
    if (name != "tbcarandspecialdata") return authoredText;
    auto rows = authoredText.empty() ? nlohmann::ordered_json::array() : Config::ParseTable(authoredText);
    for (const HuntingPrey& prey : animals)
        rows.push_back({{"ID", prey.ID},
                        {"CarAndSpecialModel", prey.Mode},
                        {"CarAndSpecialModelName", prey.Mode},
                        {"CarAndSpecialModelRoute", "Animal"},
                        {"CarAndSpecialModelColor", nlohmann::ordered_json::array()}});
    return rows.dump(1);
}

Config::Tables GeneratedTables(const std::string& contentFolder, const std::vector<HuntingPrey>& animals) {
    return Config::Tables([&](const std::string& name) {
        const std::string file = contentFolder + "/package/GenerateDatas/json/" + name + ".json";
        return Config::ParseTable(GeneratedTable(name, ReadFile(file).value_or(""), animals));
    });
}

} // namespace game
