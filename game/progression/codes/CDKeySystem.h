// Redeems codes for gifts ("redeem codes").
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

REFLECT_ENUM(CDKAwardType, Currency = 1, Weapon, Bullet, Chest, Gift)

struct CDKAward {
    CDKAwardType Type{};
    int Id = 0, Count = 0;
};

class CDKeySystem : public Singleton<CDKeySystem> {
  public:
    // Redeems a code at the server, grants the awards and passes them to `onGranted`. If the code isn't
    // accepted, tells the player why.
    void ExchangeCDKey(std::string code, std::function<void(const std::vector<CDKAward>&)> onGranted);
    bool IsAsking() const { return pendingRequestCount_ > 0; } // waiting for the server's answer

    // ---- Not used ----
    AsyncLoadProcess Init(AsyncLoadProcess process) {
        process.SetComplete();
        return process;
    }
    void GetConfig() { openCDKey = true; }
    bool openCDKey = false;

  private:
    int pendingRequestCount_ = 0; // number of codes that the server hasn't answered yet
};

} // namespace game
