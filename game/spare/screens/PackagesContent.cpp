#include "game/spare/screens/PackagesContent.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "game/progression/shop/PurchaseSystem.h"

namespace game {

REGISTER_COMPONENT(PackagesContent)
REGISTER_COMPONENT(PackageTitle)

void PackagesContent::Refresh() {
    std::vector<PurchaseItem*> items =
        PurchaseSystem::Instance().GetPurchaseItems(PurchaseItemType::GiftPackage);
    std::erase_if(items, [](const PurchaseItem* item) {
        return item->m_data->isShow != 1 ||
               (!item->m_data->holidayName.empty() && item->m_data->holidayName != "0");
    });
    ShowItems(items);
}

void PackageTitle::OnUpdate() {
    constexpr float kMargin = 5;
    title->SetWidth(content->Width() - kMargin);
}

} // namespace game
