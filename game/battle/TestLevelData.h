// What a developer asks of the next hunt, instead of chance.
#pragma once

#include <cstdint>
#include <memory>

namespace game {

struct HuntingGround;

struct TestLevelData {
    bool IsTest = false;
    bool IsLockLevel = false; // also on a ground that is still locked
    bool IsWin = false;       // the rival's
    int32_t LevelID = 0;
    int32_t Score = -1; // that he aims for; -1: as the player's record has it
};

// What the search for a rival is opened with.
struct RivalSearch {
    std::shared_ptr<HuntingGround> ground;
    std::shared_ptr<const TestLevelData> test = nullptr;
};

} // namespace game
