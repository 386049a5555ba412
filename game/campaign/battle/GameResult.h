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
    int exp = 0; // counted, but not paid: a hunter has no level that takes it

    int64_t TotalReward() const { return MissionReward + HeadShotReward + (IsVIP ? VIPReward : 0); }
    void EarnGoldReward();  // once, however often it is asked for
    void EarnTotalReward(); // and then tells of it
    void Report() const;

  private:
    bool isPaid_ = false;
};

} // namespace game
