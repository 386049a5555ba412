// Codes that bring gifts.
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
    // Tells the player why a code brings nothing; else grants the gifts and hands them over.
    void ExchangeCDKey(std::string code, std::function<void(const std::vector<CDKAward>&)> granted);
    bool IsAsking() const { return asked_ > 0; } // the server may be slow

    // ---- Called by nothing ----
    AsyncLoadProcess Init(AsyncLoadProcess process) {
        process.SetComplete();
        return process;
    }
    void GetConfig() { openCDKey = true; }
    bool openCDKey = false;

  private:
    int asked_ = 0; // codes whose answer is awaited
};

} // namespace game
