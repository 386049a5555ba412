// The level descriptions of the older campaign, each read when it is first asked for. Those of chapter 1 came
// with the game; the others lie where downloads go, in a folder for each chapter.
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
    std::shared_ptr<const LevelInfo> Get(uint32_t levelID); // none when there is no such level
    void ReadAll(); // those that lie together in the built-in text "LevelData/LevelData"

  private:
    void LoadFromResource(uint32_t levelID);
    void LoadFromBundle(uint32_t chapter, uint32_t levelID);
    // By the number of the level, unless another one is given.
    void Keep(const std::string& place, const std::string& text, std::optional<uint32_t> levelID = {});

    std::unordered_map<uint32_t, std::shared_ptr<const LevelInfo>> levels_;
};

} // namespace game
