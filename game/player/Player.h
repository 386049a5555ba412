// The player's profile, as far as the start asks for it.
#pragma once

#include <memory>
#include <string>

#include "game/core/AsyncLoadProcess.h"

namespace game {

class Player {
  public:
    static inline std::unique_ptr<Player> player; // none before `Init`
    static AsyncLoadProcess Init(AsyncLoadProcess process);

    std::string HeadImage() const;
    void ReplaceHeadImage(const std::string& icon);
    bool IsVip() const { return false; }
    bool CheckHavePVPPremium(int) const { return false; }
    bool PVPLock() const { return true; }
    void SetPlayerUnlockPVPgold() {}

    int totalLoginDay = 0, allBuyPrice = 0;
    double eCPMCount = 0; // what ads have earned
};

} // namespace game
