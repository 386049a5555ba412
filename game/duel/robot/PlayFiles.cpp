#include "game/duel/robot/PlayFiles.h"

#include <algorithm>
#include <chrono>
#include <future>
#include <tuple>

#include <nlohmann/json.hpp>

#include "engine/base/Random.h"
#include "engine/frame/Time.h"
#include "engine/reflect/Json.h"
#include "game/core/GameDebug.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {

constexpr const char *kDataFolder = "AIData/", *kMappingFolder = "Mapping/", *kOperateFolder = "Operate/";

std::string MappingFileName(int levelID, const std::string& name) {
    return kMappingFolder + std::to_string(levelID) + "/" + name;
}

// Leaves `text` empty if there is no such file.
Routine LoadText(std::string name, std::string& text) {
    const std::string path = kDataFolder + name;
    GameDebug::Log("BR---- BattleHuntRecorder IELoadFile====" + path);
    text.clear();
    if (!Assets::Exists("Assets/HotRes/" + path)) co_return;
    auto request = AssetKit::ResMgr::Instance().AsyncLoadAssets<TextAsset>(path);
    co_await request;
    if (auto file = request->ResultAs<TextAsset>()) text = file->text;
}

Json ParseObject(const std::string& text) {
    try {
        Json json = ParseJson(text);
        if (json.is_object()) return json;
    } catch (const std::runtime_error&) {
    }
    return Json::object();
}

Routine LoadMapping(int levelID, std::string name, Json& mapping) {
    std::string text;
    co_await LoadText(MappingFileName(levelID, name), text);
    mapping = ParseObject(text);
}

template <class T>
T MappedValue(const Json& mapping, int key, T defaultValue) {
    try {
        return mapping.value(std::to_string(key), std::move(defaultValue));
    } catch (const Json::exception&) { // the value has another type
        return T();
    }
}

// Returns all plays of a level by the key of their routes, or null.
Json ParsePlaysOfLevel(const std::string& text, int levelID) {
    Json playsByLevel = ParseObject(text);
    auto found = playsByLevel.find(std::to_string(levelID));
    return found != playsByLevel.end() && found->is_object() ? std::move(*found) : Json();
}

void LogMissingPlays(int levelID) {
    GameDebug::LogError(FormatText("Hunt AI：No AI Data for level={0}", levelID));
}

std::vector<ScoreFileInfo> PlaysOnRoutes(const Json& playsByRoutes, const Json& routeNumbers,
                                         const AIPaths& paths, int levelID) {
    std::string routesKey;
    for (size_t roundIndex = 0; roundIndex < paths.size(); ++roundIndex) {
        Json routeNumber = routeNumbers.value(GetMappingKey(paths[roundIndex]), Json(0));
        routesKey += (roundIndex ? "#" : "") +
                     std::to_string(routeNumber.is_number_integer() ? routeNumber.get<int>() : 0);
    }
    std::vector<ScoreFileInfo> plays;
    if (auto found = playsByRoutes.find(routesKey); found != playsByRoutes.end()) {
        JsonReader reader;
        reader.unknownFieldsAreFaults = false;
        reader.Read(*found, TypeOf<std::vector<ScoreFileInfo>>(), &plays);
    } else {
        GameDebug::LogError(
            FormatText("Hunt AI：No AI Data for Level={0} PathKey={1} AIs", levelID, routesKey));
    }
    return plays;
}

std::optional<BattleRecoderInfo> ParseTurn(const std::string& text) {
    BattleRecoderInfo turn;
    if (text.empty() || !FromJson(text, turn, false).empty()) return {};
    return turn;
}

} // namespace

std::string ToText(const ScoreFileInfo& play) {
    std::string text = FormatText("Score={0} Weapon={1} Bullet={2} File={", play.S, play.W, play.B);
    for (int32_t turnListID : play.FM) text += std::to_string(turnListID) + ",";
    return text + "}";
}

std::string GetMappingKey(std::vector<AIPathInfo> animals) {
    std::ranges::sort(animals, {}, [](const AIPathInfo& a) { return std::tie(a.ID, a.Path); });
    std::string key;
    for (const AIPathInfo& animal : animals)
        key += (key.empty() ? "" : ";") + std::to_string(animal.ID) + "_" + animal.Path;
    return key;
}

Routine FindPlays(int levelID, AIPaths paths, std::vector<ScoreFileInfo>& plays) {
    plays.clear();
    std::string playsText;
    co_await LoadText(MappingFileName(levelID, "score.json"), playsText);
    if (playsText.empty()) co_return;

    // This file is large. It is parsed in another thread, so that the start panel keeps moving.
    std::future<Json> pendingPlays =
        std::async(std::launch::async, ParsePlaysOfLevel, std::move(playsText), levelID);
    if (Time::simulated) pendingPlays.wait();
    do co_await NextFrame();
    while (pendingPlays.wait_for(std::chrono::seconds(0)) != std::future_status::ready);
    Json playsByRoutes = pendingPlays.get();
    if (playsByRoutes.is_null()) co_return LogMissingPlays(levelID);

    Json routeNumbers;
    co_await LoadMapping(levelID, "ai_path_mapping.json", routeNumbers);
    plays = PlaysOnRoutes(playsByRoutes, routeNumbers, paths, levelID);
}

Routine LoadTurns(int levelID, std::vector<int32_t> turnListIDs,
                  std::map<int, BattleRecoderInfo>& turnsByNode) {
    Json fileNamesByTurn, turnIDsByList;
    co_await LoadMapping(levelID, "file_mapping_to_name.json", fileNamesByTurn);
    co_await LoadMapping(levelID, "ai_score_list_mapping.json", turnIDsByList);
    for (int32_t turnListID : turnListIDs) {
        auto turnIDs =
            turnListID < 0 ? std::vector<int>() : MappedValue(turnIDsByList, turnListID, std::vector<int>());
        int turnID = turnIDs.empty() ? -1 : Random::Pick(turnIDs);
        std::string fileName = turnID < 0 ? "" : MappedValue(fileNamesByTurn, turnID, std::string()), text;
        if (fileName.empty()) continue;
        co_await LoadText(kOperateFolder + std::to_string(levelID) + "/" + fileName, text);
        if (std::optional<BattleRecoderInfo> turn = ParseTurn(text))
            turnsByNode[turn->NodeID] = std::move(*turn);
    }
}

// ---- Synchronous versions ----

std::string LoadFile(const std::string& name) {
    const std::string path = kDataFolder + name;
    if (!Assets::Exists("Assets/HotRes/" + path)) return "";
    auto file = AssetKit::ResMgr::Instance().LoadAssets<TextAsset>(path);
    return file ? file->text : "";
}

std::optional<BattleRecoderInfo> LoadBRInfo(const std::string& name) {
    return ParseTurn(LoadFile(kOperateFolder + name));
}

std::vector<ScoreFileInfo> LoadScoreMapping(int levelID, const AIPaths& paths) {
    const Json playsByRoutes = ParsePlaysOfLevel(LoadFile(MappingFileName(levelID, "score.json")), levelID);
    if (!playsByRoutes.is_null())
        return PlaysOnRoutes(playsByRoutes,
                             ParseObject(LoadFile(MappingFileName(levelID, "ai_path_mapping.json"))), paths,
                             levelID);
    LogMissingPlays(levelID);
    return {};
}

} // namespace game
