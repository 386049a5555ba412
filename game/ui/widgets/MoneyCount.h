// Shows prices, and how much money the player has.
#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

void ShowPrice(const Ref<Text>& text, int64_t price, int64_t ownedMoney); // red if the player can't afford it

// The player's money at the top of a window. When the amount changes, the number counts up or down to it.
class MoneyCount {
  public:
    void Show(const Ref<Text>& text, int64_t amount);
    void Forget() { shownAmount_ = -1; }          // the next `Show` sets the number at once
    static std::string AmountText(int64_t money); // like 1,234,567; shortened from ten million

  private:
    int64_t shownAmount_ = -1;
};

} // namespace game
