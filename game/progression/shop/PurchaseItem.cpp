#include "game/progression/shop/PurchaseItem.h"

#include "game/core/StillToCome.h"

namespace game {

PurchaseItem::PurchaseItem(std::shared_ptr<PurchaseItemData> row) : m_data(std::move(row)) {}

std::string PurchaseItem::IapPrice() const { return StillToCome(), ""; }
int PurchaseItem::DiamondPrice() const { return StillToCome(), 0; }
std::vector<HunterChestInfo> PurchaseItem::Contents() const { return StillToCome(), Rewards(); }
bool PurchaseItem::IsDoubled() const { return StillToCome(), false; }
void PurchaseItem::BuyIap(const std::string&, Done, std::function<void()>) { StillToCome(); }
void PurchaseItem::BuyItemUseDiamond(const std::string&, Done, std::function<void()>) { StillToCome(); }
PurchaseItem::Rewards PurchaseItem::GetObjDirect() { return StillToCome(), Rewards(); }

} // namespace game
