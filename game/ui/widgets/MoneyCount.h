// What the player has, and what things cost.
#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

void ShowPrice(const Ref<Text>& text, int64_t price, int64_t owned); // red where that isn't enough

// Money at the top of a window. When it changes there, it counts to what the player has now.
class MoneyCount {
  public:
    void Show(const Ref<Text>& text, int64_t now);
    void Forget() { shown_ = -1; }             // the next one stands there at once
    static std::string Written(int64_t money); // 1,234,567; shortened from ten millions on

  private:
    int64_t shown_ = -1;
};

} // namespace game
