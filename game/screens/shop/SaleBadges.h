// The badge on something that is sold: twice as much at the first purchase, or more than usual.
#pragma once

#include "engine/ui/Text.h"
#include "game/core/Common.h"
#include "game/progression/shop/PurchaseItem.h"

namespace game {

class SaleBadges : public engine::Component {
  public:
    Ref<SceneObject> doubleDiamonds, extraDiamonds; // at most one of them
    Ref<Text> extraDiamondsText;
    void Show(const PurchaseItem& good);
    REFLECT(SaleBadges, engine::Component, doubleDiamonds, extraDiamonds, extraDiamondsText)
};

} // namespace game
