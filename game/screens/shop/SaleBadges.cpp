#include "game/screens/shop/SaleBadges.h"

#include "engine/scene/SceneObject.h"
#include "game/core/Percent.h"
#include "game/core/Util.h"

namespace game {

REGISTER_COMPONENT(SaleBadges)

void SaleBadges::Show(const PurchaseItem& item) {
    const float bonusFraction = item.m_data->OnSale.empty() ? 0 : Util::ToFloat(item.m_data->OnSale);
    doubleDiamonds->SetActive(item.IsDoubled());
    extraDiamonds->SetActive(!item.IsDoubled() && bonusFraction != 0);
    extraDiamondsText->text = "+" + Percent(bonusFraction);
}

} // namespace game
