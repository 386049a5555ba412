// What a won battle pays.
#pragma once

#include <cstdint>
#include <string>

namespace game {

class GameResult {
  public:
    bool FirstCompleteMission = false;
    int64_t MissionReward = 0, HeadShotReward = 0, VIPReward = 0; // gold; the last for members only
    bool getHeadShotGold = false, VIPGold = false;
    bool IsVIP = false;
    std::string FaildTips;
    int exp = 0;

    int64_t TotalReward() const { return MissionReward + HeadShotReward + (IsVIP ? VIPReward : 0); }
    void EarnGoldReward();  // once, however often it is asked for,
    void EarnTotalReward(); // with the experience, and everybody is told

  private:
    void Report() const;
    bool isPaid_ = false;
};

} // namespace game
