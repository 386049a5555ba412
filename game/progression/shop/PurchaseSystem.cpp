#include "game/progression/shop/PurchaseSystem.h"

#include "game/core/StillToCome.h"

namespace game {

AsyncLoadProcess PurchaseSystem::Init(AsyncLoadProcess process) {
    process.SetComplete();
    return process;
}

std::vector<PurchaseItem*> PurchaseSystem::GetPurchaseItems(PurchaseItemType) const {
    return StillToCome(), std::vector<PurchaseItem*>();
}
PurchaseItem* PurchaseSystem::GetPurchaseItems(int) const { return StillToCome(), nullptr; }
PurchaseItem* PurchaseSystem::GetPurchaseItems(const std::string&) const { return StillToCome(), nullptr; }
std::vector<PurchaseItem*> PurchaseSystem::OnShelf() const {
    return StillToCome(), std::vector<PurchaseItem*>();
}
void PurchaseSystem::ConsumeOrder() { StillToCome(); }

} // namespace game
