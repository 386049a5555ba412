#include "tools/src/authoring/LevelCheck.h"

#include <algorithm>
#include <charconv>
#include <set>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "engine/animation/TimelinePlayer.h"
#include "engine/assets/Template.h"
#include "engine/reflect/Json.h"
#include "game/campaign/levels/NPCPointEvent.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"
#include "game/data/generated/Tables.h"
#include "game/data/levels/LevelInfo.h"
#include "game/gun/show/HuntHitShow3D.h"
#include "tools/src/authoring/AuthoredTables.h"

namespace game {

namespace {

const std::string kAssetRoot = "Assets/HotRes/";

// A value of the level file, and its path there. If the value is absent, `json` is the object that lacks it.
struct JsonLocation {
    const Json* json;
    std::string path;

    JsonLocation At(const std::string& key) const {
        auto found = json->find(key);
        return {found == json->end() ? json : &*found, path.empty() ? key : path + "." + key};
    }
    JsonLocation At(size_t index) const { return {&json->at(index), fmt::format("{}[{}]", path, index)}; }
};

// Returns the numbers of a text such as "0_1.7_0". Empty if a part isn't a number.
std::vector<float> ParseNumbers(const std::string& text) {
    std::vector<float> numbers;
    for (std::string_view numberText : Util::Split(text, '_')) {
        auto [end, error] =
            std::from_chars(numberText.data(), numberText.data() + numberText.size(), numbers.emplace_back());
        if (error != std::errc() || end != numberText.data() + numberText.size()) return {};
    }
    return numbers;
}

class LevelChecker {
  public:
    LevelChecker(const std::string& levelText, const AuthoredTables& tables,
                 const Config::Tables& generatedTables)
        : levelText_(levelText), levelJson_(ParseJson(levelText)), tables_(tables),
          generatedTables_(generatedTables) {}

    void CheckLevelInfo(int mission, const LevelInfo& level) {
        JsonLocation root{&levelJson_, ""};
        if (static_cast<int>(level.ID) != mission)
            AddFault(root.At("ID"), "not the number in the file's name");
        const auto& missions = tables_.Of<MissionData>();
        if (std::ranges::none_of(missions, [&](const auto& row) { return row.missionID == mission; }))
            AddFault(root.At("ID"), "MissionData has no such mission");

        std::string sceneName = ToText(level.sceneName);
        sceneTemplate_ = Assets::Load<Template>(kAssetRoot + "Scene/" + sceneName + "/" + sceneName);
        if (!sceneTemplate_) AddFault(root.At("sceneName"), "there is no scene " + sceneName);
        if (level.nodeInfos.empty()) AddFault(root.At("nodeInfos"), "a hunt needs a round");
        for (size_t i = 0; i < level.nodeInfos.size(); ++i)
            CheckNode(i, level.nodeInfos[i], root.At("nodeInfos").At(i));
    }

    std::vector<std::string> faults;

  private:
    void CheckNode(size_t index, const NodeInfo& node, const JsonLocation& location) {
        if (node.nodeID != static_cast<int>(index))
            AddFault(location.At("nodeID"), fmt::format("{}, but it is node {}", node.nodeID, index));
        CheckHunter(node.playerInfo, location.At("playerInfo"));
        JsonLocation animalsLocation = location.At("aiInfo").At("aiItems");
        if (node.aiInfo.aiItems.empty()) AddFault(animalsLocation, "a round needs an animal");
        for (size_t i = 0; i < node.aiInfo.aiItems.size(); ++i)
            CheckAnimal(node.aiInfo.aiItems[i], animalsLocation.At(i));
        CheckRouteEnds(node, animalsLocation);
    }

    // The route of the first animal sets the length of the turn. An animal whose own route ends earlier has
    // to rest at its end, or else it would keep walking on the spot.
    void CheckRouteEnds(const NodeInfo& node, const JsonLocation& animalsLocation) {
        int turnSeconds = 0;
        for (const HuntingPath& row : tables_.Of<HuntingPath>())
            for (const std::string& route :
                 node.aiInfo.aiItems.empty() ? Texts() : node.aiInfo.aiItems[0].PathName)
                if (row.ID == Util::ToInt(route))
                    turnSeconds = std::max(turnSeconds, static_cast<int>(row.PathTime));
        for (size_t i = 0; i < node.aiInfo.aiItems.size(); ++i)
            for (const std::string& route : node.aiInfo.aiItems[i].PathName) {
                auto timeline = TimelineOf(route);
                if (!timeline || timeline->signals.empty() ||
                    timeline->Length() >= static_cast<float>(turnSeconds))
                    continue;
                const std::string lastAnimation(Util::Split(timeline->signals.back().text, '|').back());
                if (lastAnimation == "Run" || lastAnimation == "Trot" || lastAnimation.starts_with("Walk"))
                    AddFault(
                        animalsLocation.At(i).At("PathName"),
                        fmt::format("\"{}\" ends at a {} after {:.1f} s of a turn of {}: the animal would "
                                    "run on the spot",
                                    route, lastAnimation, timeline->Length(), turnSeconds));
            }
    }
    std::shared_ptr<Timeline> TimelineOf(const std::string& route) const {
        Ref<SceneObject> routeObject =
            sceneTemplate_ ? sceneTemplate_->Original()->Child("BattleController/HuntPreyTime/" + route)
                           : nullptr;
        auto timelinePlayer = routeObject ? routeObject->Get<TimelinePlayer>() : nullptr;
        return timelinePlayer ? timelinePlayer->timeline : nullptr;
    }

    void CheckHunter(const PlayerInfo& hunter, const JsonLocation& location) {
        for (const auto& [key, text] :
             {std::pair("createPoint", hunter.createPoint), {"createDir", hunter.createDir}})
            if (!hunter.useLastNode && ParseNumbers(text).size() != 3)
                AddFault(location.At(key), "needs three numbers: \"0_90_0\"");
        for (const auto& [key, text] :
             {std::pair("horLimit", hunter.horLimit), {"verLimit", hunter.verLimit}})
            if (std::vector<float> limits = ParseNumbers(text); limits.size() != 2 || limits[0] >= limits[1])
                AddFault(location.At(key), "needs two numbers that rise: \"-40_40\"");
    }

    void CheckAnimal(const GameData::AIItem& animal, const JsonLocation& location) {
        if (!usedUIDs_.insert(animal.UID).second)
            AddFault(location.At("UID"), "another animal of this level has the same");
        if (!HasRow<HuntingPrey>(animal.ID))
            AddFault(location.At("ID"), fmt::format("no prey {}", animal.ID));
        if (animal.type != AISubType::NoneAI) AddFault(location.At("type"), "must be 0 for animals");
        if (!animal.isSpecialModel)
            AddFault(location.At("isSpecialModel"), "must be true, or the animal looks like a man");
        for (std::string_view modelID : Util::Split(animal.specialModel, '_'))
            CheckModel(modelID, location.At("specialModel"));
        for (size_t i = 0; animal.isDieSendEvent && i < animal.dieSendEventItems.size(); ++i)
            if (const std::string event = ToText(animal.dieSendEventItems[i].evenType);
                !PointEvents::Knows(event))
                AddFault(location.At("dieSendEventItems").At(i).At("evenType"),
                         fmt::format("the game has no event {}", event));
        if (animal.PathName.empty()) AddFault(location.At("PathName"), "needs a route");
        for (const std::string& route : animal.PathName) CheckRoute(route, location.At("PathName"));
    }

    void CheckModel(std::string_view modelID, const JsonLocation& location) {
        const auto* modelRow = generatedTables_.TbCarAndSpecialData.GetOrDefault(Util::ToInt(modelID));
        if (!modelRow) return AddFault(location, fmt::format("tbcarandspecialdata has no \"{}\"", modelID));
        std::string templateLocation = modelRow->CarAndSpecialModelRoute + "/" + modelRow->CarAndSpecialModel;
        if (!Assets::Exists(kAssetRoot + templateLocation))
            AddFault(location, "there is no " + templateLocation);
        const Ref<HuntHitShow3D> killReplay =
            sceneTemplate_ ? sceneTemplate_->Original()->FirstBelow<HuntHitShow3D>(true) : nullptr;
        if (killReplay && !killReplay->ConfigOf(modelRow->CarAndSpecialModel))
            AddFault(location,
                     fmt::format("the scene has no kill camera for {}: content/models/make_templates.py",
                                 modelRow->CarAndSpecialModel));
    }

    void CheckRoute(const std::string& route, const JsonLocation& location) {
        if (!HasRow<HuntingPath>(Util::ToInt(route)))
            AddFault(location, fmt::format("HuntingPath has no \"{}\"", route));
        if (sceneTemplate_ &&
            !sceneTemplate_->Original()->Child("BattleController/HuntPreyTime/" + route + "/Move"))
            AddFault(
                location,
                fmt::format(
                    "the scene has no route \"{}\": content/models/make_routes.py, then make_templates.py",
                    route));
    }

    template <class T>
    bool HasRow(int id) const {
        const auto& rows = tables_.Of<T>();
        return std::ranges::any_of(rows, [id](const T& row) { return row.ID == id; });
    }
    void AddFault(const JsonLocation& location, const std::string& message) {
        faults.push_back(fmt::format("{}: {}: {}", LineOf(levelText_, levelJson_, *location.json),
                                     location.path, message));
    }

    const std::string& levelText_;
    const Json levelJson_;
    const AuthoredTables& tables_;
    const Config::Tables& generatedTables_;
    std::shared_ptr<Template> sceneTemplate_;
    std::set<int> usedUIDs_;
};

} // namespace

std::vector<std::string> CheckLevel(int mission, const std::string& levelText, const AuthoredTables& tables,
                                    const Config::Tables& generatedTables) {
    std::string fault;
    auto level = LevelInfo::Read(levelText, fault);
    if (!level) return {fault};
    LevelChecker checker(levelText, tables, generatedTables);
    checker.CheckLevelInfo(mission, *level);
    return checker.faults;
}

} // namespace game
