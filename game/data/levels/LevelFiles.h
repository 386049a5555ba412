// Reads level files from their former folders: those of chapter 1 are built in, those of other chapters are
// in the folder for downloads. Nothing in the game uses this class. `ChapterController::GetLevelData` reads
// the present level files.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>

namespace game {

class LevelInfo;

class LevelFiles {
  public:
    std::shared_ptr<const LevelInfo> Get(uint32_t levelID); // null if there is no such level
    void ReadAll(); // reads the levels in the built-in text "LevelData/LevelData"

  private:
    void LoadFromResource(uint32_t levelID);
    void LoadFromBundle(uint32_t chapter, uint32_t levelID);
    // Parses the text and stores the level under `levelID`, or under the ID in the text.
    void StoreLevel(const std::string& path, const std::string& text, std::optional<uint32_t> levelID = {});

    std::unordered_map<uint32_t, std::shared_ptr<const LevelInfo>> levels_;
};

} // namespace game
