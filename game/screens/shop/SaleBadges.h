// The badge on an item: twice the amount for the first purchase, or a bonus in percent.
#pragma once

#include "engine/ui/Text.h"
#include "game/core/Common.h"
#include "game/progression/shop/PurchaseItem.h"

namespace game {

class SaleBadges : public Component {
  public:
    Ref<SceneObject> doubleDiamonds, extraDiamonds; // at most one of them
    Ref<Text> extraDiamondsText;
    void Show(const PurchaseItem& item);
    REFLECT(SaleBadges, Component, doubleDiamonds, extraDiamonds, extraDiamondsText)
};

} // namespace game
