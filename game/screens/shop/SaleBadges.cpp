#include "game/screens/shop/SaleBadges.h"

#include "engine/scene/SceneObject.h"
#include "game/core/Percent.h"
#include "game/core/Util.h"

namespace game {

REGISTER_COMPONENT(SaleBadges)

void SaleBadges::Show(const PurchaseItem& good) {
    const float extra = good.m_data->OnSale.empty() ? 0 : Util::ToFloat(good.m_data->OnSale);
    doubleDiamonds->SetActive(good.IsDoubled());
    extraDiamonds->SetActive(!good.IsDoubled() && extra != 0);
    extraDiamondsText->text = "+" + Percent(extra);
}

} // namespace game
