// Names of events for the older analytics service `E_AnalyticsType::GA`. The game reports to the others.
#pragma once

namespace game {

struct GA {
    static constexpr const char *AnimationStart = "AnimationStart", *LevelCount = "Level{0}Count",
                                *RewardVideoClick = "RewardVideo{0}Click",
                                *tutorial_step = "tutorial_step_{0}_{1}",
                                *AdvancedBounty = "AdvancedBounty : Lv{0}";

    static const char* DifToGVEDifName(int difficulty) {
        constexpr const char* kNames[] = {"Biaozhun", "Kunnan", "Emeng", "Diyu"};
        return difficulty >= 1 && difficulty <= 4 ? kNames[difficulty - 1] : "None";
    }
    static const char* RankEnumToGAName(int rank) {
        constexpr const char* kNames[] = {"Rumen",    "Rumen",   "Xiaren", "Zhongren",
                                          "Shangren", "Chaoren", "Jiren",  "Zongshi"};
        return rank >= 0 && rank <= 7 ? kNames[rank] : "";
    }
};

} // namespace game
