#include "game/spare/screens/PackagesContent.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "game/progression/shop/PurchaseSystem.h"

namespace game {

REGISTER_COMPONENT(PackagesContent)
REGISTER_COMPONENT(PackageTitle)

void PackagesContent::Refresh() {
    std::vector<PurchaseItem*> goods =
        PurchaseSystem::Instance().GetPurchaseItems(PurchaseItemType::GiftPackage);
    std::erase_if(goods, [](const PurchaseItem* good) {
        return good->m_data->isShow != 1 ||
               (!good->m_data->holidayName.empty() && good->m_data->holidayName != "0");
    });
    Show(goods);
}

void PackageTitle::OnUpdate() {
    constexpr float kLess = 5;
    title->SetWidth(content->Width() - kLess);
}

} // namespace game
