#include "game/data/levels/LevelFiles.h"

#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "game/core/Util.h"
#include "game/data/levels/LevelInfo.h"
#include "game/resources/HUtils.h"

namespace game {

// The last four digits of a level's ID are its chapter and its number in the chapter.
std::shared_ptr<const LevelInfo> LevelFiles::Get(uint32_t levelID) {
    if (!levels_.contains(levelID)) {
        uint32_t chapter = levelID % 10000 / 100;
        if (chapter == 1)
            LoadFromResource(levelID);
        else if (!HUtils::IsSimulationLoadAssets())
            LoadFromBundle(chapter, levelID);
    }
    auto found = levels_.find(levelID);
    return found == levels_.end() ? nullptr : found->second;
}

void LevelFiles::LoadFromResource(uint32_t levelID) {
    std::string path = fmt::format("Chapter1/leveldata/leveldata1/{}", levelID);
    if (auto asset = Assets::LoadBuiltIn<TextAsset>(path)) StoreLevel(path, asset->text, levelID);
}

void LevelFiles::LoadFromBundle(uint32_t chapter, uint32_t levelID) {
    std::string path =
        fmt::format("{}leveldata/leveldata{}/{}.json", HUtils::DataPathWithPlatform(), chapter, levelID);
    if (auto text = ReadFile(path)) StoreLevel(path, *text);
}

void LevelFiles::ReadAll() {
    const std::string path = "LevelData/LevelData";
    auto asset = Assets::LoadBuiltIn<TextAsset>(path);
    if (!asset) return;
    for (std::string_view text : Util::Split(asset->text, '#')) StoreLevel(path, std::string(text));
}

void LevelFiles::StoreLevel(const std::string& path, const std::string& text,
                            std::optional<uint32_t> levelID) {
    std::string errorText;
    if (auto level = LevelInfo::Read(text, errorText))
        levels_.try_emplace(levelID.value_or(level->ID), level);
    else
        Log::Error(path + ": " + errorText);
}

} // namespace game
