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

constexpr const char *kFolder = "AIData/", *kMapping = "Mapping/", *kOperate = "Operate/";

std::string MappingFile(int level, const std::string& name) {
    return kMapping + std::to_string(level) + "/" + name;
}

// Leaves `text` empty if there is no such file.
Routine LoadText(std::string name, std::string& text) {
    const std::string path = kFolder + name;
    GameDebug::Log("BR---- BattleHuntRecorder IELoadFile====" + path);
    text.clear();
    if (!Assets::Exists("Assets/HotRes/" + path)) co_return;
    auto load = AssetKit::ResMgr::Instance().AsyncLoadAssets<TextAsset>(path);
    co_await load;
    if (auto file = load->ResultAs<TextAsset>()) text = file->text;
}

Json ParseObject(const std::string& text) {
    try {
        Json json = ParseJson(text);
        if (json.is_object()) return json;
    } catch (const std::runtime_error&) {
    }
    return Json::object();
}

Routine LoadMapping(int level, std::string name, Json& map) {
    std::string text;
    co_await LoadText(MappingFile(level, name), text);
    map = ParseObject(text);
}

template <class T>
T Find(const Json& map, int key, T otherwise) {
    try {
        return map.value(std::to_string(key), std::move(otherwise));
    } catch (const Json::exception&) { // the value has another type
        return T();
    }
}

// Returns all plays of a level by the key of their routes, or null.
Json ParseScores(const std::string& text, int level) {
    Json levels = ParseObject(text);
    auto found = levels.find(std::to_string(level));
    return found != levels.end() && found->is_object() ? std::move(*found) : Json();
}

void LogNoLevel(int level) {
    GameDebug::LogError(FormatText("Hunt AI：No AI Data for level={0}", level));
}

std::vector<ScoreFileInfo> PlaysOn(const Json& byRoutes, const Json& routeNumbers, const AIPaths& paths,
                                   int level) {
    std::string key;
    for (size_t node = 0; node < paths.size(); ++node) {
        Json number = routeNumbers.value(GetMappingKey(paths[node]), Json(0));
        key += (node ? "#" : "") + std::to_string(number.is_number_integer() ? number.get<int>() : 0);
    }
    std::vector<ScoreFileInfo> plays;
    if (auto found = byRoutes.find(key); found != byRoutes.end()) {
        JsonReader reader;
        reader.unknownFieldsAreFaults = false;
        reader.Read(*found, TypeOf<std::vector<ScoreFileInfo>>(), &plays);
    } else {
        GameDebug::LogError(FormatText("Hunt AI：No AI Data for Level={0} PathKey={1} AIs", level, key));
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
    for (int32_t list : play.FM) text += std::to_string(list) + ",";
    return text + "}";
}

std::string GetMappingKey(std::vector<AIPathInfo> animals) {
    std::ranges::sort(animals, {}, [](const AIPathInfo& a) { return std::tie(a.ID, a.Path); });
    std::string key;
    for (const AIPathInfo& animal : animals)
        key += (key.empty() ? "" : ";") + std::to_string(animal.ID) + "_" + animal.Path;
    return key;
}

Routine FindPlays(int level, AIPaths paths, std::vector<ScoreFileInfo>& plays) {
    plays.clear();
    std::string text;
    co_await LoadText(MappingFile(level, "score.json"), text);
    if (text.empty()) co_return;

    // This file is large. It is parsed in another thread, so that the start panel keeps moving.
    std::future<Json> reading = std::async(std::launch::async, ParseScores, std::move(text), level);
    if (Time::simulated) reading.wait();
    do co_await NextFrame();
    while (reading.wait_for(std::chrono::seconds(0)) != std::future_status::ready);
    Json byRoutes = reading.get();
    if (byRoutes.is_null()) co_return LogNoLevel(level);

    Json routeNumbers;
    co_await LoadMapping(level, "ai_path_mapping.json", routeNumbers);
    plays = PlaysOn(byRoutes, routeNumbers, paths, level);
}

Routine LoadTurns(int level, std::vector<int32_t> lists, std::map<int, BattleRecoderInfo>& turns) {
    Json names, turnsOfLists;
    co_await LoadMapping(level, "file_mapping_to_name.json", names);
    co_await LoadMapping(level, "ai_score_list_mapping.json", turnsOfLists);
    for (int32_t list : lists) {
        auto numbers = list < 0 ? std::vector<int>() : Find(turnsOfLists, list, std::vector<int>());
        int number = numbers.empty() ? -1 : Random::Pick(numbers);
        std::string name = number < 0 ? "" : Find(names, number, std::string()), text;
        if (name.empty()) continue;
        co_await LoadText(kOperate + std::to_string(level) + "/" + name, text);
        if (std::optional<BattleRecoderInfo> turn = ParseTurn(text)) turns[turn->NodeID] = std::move(*turn);
    }
}

// ---- Synchronous versions ----

std::string LoadFile(const std::string& name) {
    const std::string path = kFolder + name;
    if (!Assets::Exists("Assets/HotRes/" + path)) return "";
    auto file = AssetKit::ResMgr::Instance().LoadAssets<TextAsset>(path);
    return file ? file->text : "";
}

std::optional<BattleRecoderInfo> LoadBRInfo(const std::string& name) {
    return ParseTurn(LoadFile(kOperate + name));
}

std::vector<ScoreFileInfo> LoadScoreMapping(int level, const AIPaths& paths) {
    const Json byRoutes = ParseScores(LoadFile(MappingFile(level, "score.json")), level);
    if (!byRoutes.is_null())
        return PlaysOn(byRoutes, ParseObject(LoadFile(MappingFile(level, "ai_path_mapping.json"))), paths,
                       level);
    LogNoLevel(level);
    return {};
}

} // namespace game
