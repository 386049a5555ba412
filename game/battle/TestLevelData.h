// Settings for developers, which replace the random choices of the next hunt.
#pragma once

#include <cstdint>
#include <memory>

namespace game {

struct HuntingGround;

struct TestLevelData {
    bool IsTest = false;
    bool IsLockLevel = false; // set on the test panel, but without effect
    bool IsWin = false;       // whether the rival should win
    int32_t LevelID = 0;
    // The rival's target score. -1 = planned as in any other hunt; `IsWin` has no effect then.
    int32_t Score = -1;
};

// Arguments of the window that searches for a rival.
struct RivalSearch {
    std::shared_ptr<HuntingGround> ground;
    std::shared_ptr<const TestLevelData> test = nullptr;
};

} // namespace game
