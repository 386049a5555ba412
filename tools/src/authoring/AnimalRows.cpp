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
constexpr float kAtOnce = 0, kHalfWay = 0.5f;

} // namespace

AnimalModel AnimalModel::Of(const std::string& content, const HuntingPrey& prey) {
    AnimalModel model;
    const auto file = ReadFile(content + "/package/Models/" + prey.Mode + ".glb");
    if (!file || file->size() < 20) return model;
    uint32_t length; // of the file's JSON part, which comes first
    std::memcpy(&length, file->data() + 12, sizeof length);
    const auto json = ParseJson(std::string_view(*file).substr(20, length));
    model.trots = false;
    for (const auto& clip : json.at("animations")) model.trots |= clip.at("name") == "Trot";
    for (const auto& node : json.at("nodes"))
        if (node.value("name", "") == "Body")
            // `seen_up_to` is 24 times the animal's height: the distance at which it is 40 pixels high.
            model.height = node.at("extras").at("seen_up_to").get<float>() / 24;
    return model;
}

std::vector<HunterAnimation> ReactionsOf(const HuntingPrey& prey, const AnimalModel& model) {
    std::vector<HunterAnimation> rows;
    auto add = [&](const std::string& doing, float changesAt, float blend) -> HunterAnimation& {
        HunterAnimation& row = rows.emplace_back();
        row.ID = 100 * prey.ID + static_cast<int>(rows.size());
        row.prey = prey.ID;
        row.currentAnim = doing;
        row.timePercent = changesAt;
        row.blendFrame = blend;
        return row;
    };
    auto still = [](HunterAnimation& row, const std::string& before, const std::string& after) {
        row.hitHeadAnim1 = row.hitTailAnim1 = "Hit_" + before;
        row.deathHeadAnim1 = row.deathTailAnim1 = "Death_" + before;
        row.hitHeadAnim2 = row.hitTailAnim2 = "Hit_" + after;
        row.deathHeadAnim2 = row.deathTailAnim2 = "Death_" + after;
    };

    for (const auto& [gait, blend] :
         {std::pair("Run", 0.15f), {"Trot", 0.25f}, {"Walk", 0.4f}, {"WalkSlow", 0.5f}}) {
        HunterAnimation& row = add(gait, kAtOnce, blend);
        // A wounded animal limps on if it was walking, and stumbles if it was faster. A wounded bird flies
        // on.
        const bool isFlight = !model.trots && row.currentAnim == "Run",
                   walks = row.currentAnim.starts_with("Walk");
        row.hitHeadAnim1 = isFlight ? "Run" : walks ? "Hit_Move_Head" : "Hit_Move_Tail";
        row.hitHeadAnim2 = row.hitTailAnim1 = row.hitTailAnim2 = row.hitHeadAnim1;
        row.deathHeadAnim1 = row.deathHeadAnim2 = "Death_Move_Head";
        row.deathTailAnim1 = row.deathTailAnim2 = "Death_Move_Tail";
    }
    const std::string poses[] = {"Stand", "Sitting", "Lying"};
    for (const std::string& pose : poses)
        for (const char* rest : {"_Breathing", "_Idle"}) still(add(pose + rest, kAtOnce, 0.4f), pose, pose);
    for (const std::string& from : poses)
        for (const std::string& to : poses)
            if (from != to) still(add("Trans_" + from + "_to_" + to, kHalfWay, 0.3f), from, to);
    return rows;
}

BotProperty BodyOf(const HuntingPrey& prey) {
    BotProperty body;
    body.ID = prey.ID;
    body.turnSpeed = 180;
    body.DataID = 1;
    body.WalkSpeed = 1.2f;
    body.RunSpeed = 6;
    body.hp = static_cast<float>(prey.HP);
    return body;
}

HuntingPath ViewOf(const PlannedAnimal& animal, const AnimalModel& model) {
    constexpr float kShare = 0.28f; // the animal's height in the picture; 1 = the whole picture
    const float seen =
        glm::degrees(2 * std::atan(model.height / 2 / static_cast<float>(std::max(1, animal.metres))));
    auto tenths = [](float degrees) { return std::round(degrees * 10) / 10; };
    HuntingPath view;
    view.ID = animal.route;
    view.fovDefault = std::max(1.4f, tenths(seen / kShare));
    view.fovMin = std::max(0.8f, tenths(view.fovDefault * 0.45f));
    view.fovMax = tenths(view.fovDefault * 1.6f);
    view.PathTime = 45;
    return view;
}

std::string GeneratedTable(const std::string& name, const std::string& written,
                           const std::vector<HuntingPrey>& animals) {
    if (name != "tbcarandspecialdata") return written;
    auto rows = written.empty() ? nlohmann::ordered_json::array() : Config::ParseTable(written);
    for (const HuntingPrey& prey : animals)
        rows.push_back({{"ID", prey.ID},
                        {"CarAndSpecialModel", prey.Mode},
                        {"CarAndSpecialModelName", prey.Mode},
                        {"CarAndSpecialModelRoute", "Animal"},
                        {"CarAndSpecialModelColor", nlohmann::ordered_json::array()}});
    return rows.dump(1);
}

Config::Tables GeneratedTables(const std::string& content, const std::vector<HuntingPrey>& animals) {
    return Config::Tables([&](const std::string& name) {
        const std::string file = content + "/package/GenerateDatas/json/" + name + ".json";
        return Config::ParseTable(GeneratedTable(name, ReadFile(file).value_or(""), animals));
    });
}

} // namespace game
