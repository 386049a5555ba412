#include "game/campaign/battle/ClosingScene.h"

#include <map>

#include "engine/animation/TimelinePlayer.h"
#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/scene/World.h"
#include "game/campaign/levels/ScenePlaces.h"
#include "game/resources/ResMgr.h"

#include <nlohmann/json.hpp>

namespace game {

std::string GetKOTimelineName(int levelID) {
    constexpr const char* kUsual = "BOSS_execute_timeline";
    if (!engine::Assets::Exists("Assets/HotRes/KOTimelineConfig.json")) return kUsual;
    auto file = AssetKit::ResMgr::Instance().LoadAssets<engine::TextAsset>("KOTimelineConfig.json");
    std::string name = kUsual;
    if (file)
        engine::Guarded("reading KOTimelineConfig", nullptr, [&] {
            name = engine::ParseJson(file->text).value(std::to_string(levelID), std::string(kUsual));
        });
    return name;
}

engine::Routine PlayTimeline(std::string name) {
    const std::string path = "KOTimeline/" + name;
    Ref<SceneObject> stage = ScenePlaces::animatorTransform();
    if (!stage || !engine::Assets::Exists("Assets/HotRes/" + path)) {
        engine::Log::Error("there is no closing scene " + path);
        co_return;
    }
    Ref<engine::TimelinePlayer> player = stage->GetOrAdd<engine::TimelinePlayer>();
    player->timeline = AssetKit::ResMgr::Instance().LoadAssets<engine::Timeline>(path);
    player->Play();
    co_await engine::Until([player] { return !player || !player->Playing(); });
}

} // namespace game
