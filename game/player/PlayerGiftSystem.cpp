#include "game/player/PlayerGiftSystem.h"

#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/shop/PurchaseSystem.h"

namespace game {

std::shared_ptr<PlayerGiftNumData> PlayerGiftSystem::GetData(int Id) const {
    return Table<PlayerGiftNumData>().Where([=](const PlayerGiftNumData& row) { return row.giftID == Id; });
}

void PlayerGiftSystem::SaveData(int Id, std::shared_ptr<PlayerGiftNumData> playerGiftNumData) {
    auto existingRow = GetData(Id);
    playerGiftNumData->giftID = Id;
    if (!existingRow) {
        Table<PlayerGiftNumData>().Insert(std::move(playerGiftNumData));
        return;
    }
    existingRow->buyNum = playerGiftNumData->buyNum;
    existingRow->countDownTime = playerGiftNumData->countDownTime;
    Table<PlayerGiftNumData>().Update(existingRow);
}

bool PlayerGiftSystem::Rule(const PurchaseItem& item) const {
    const PurchaseItemData& itemRow = *item.m_data;
    auto giftRow = GetData(itemRow.ID);
    if (itemRow.isPush == 1 && (!giftRow || giftRow->countDownTime < DateTime::Now())) return false;
    if (itemRow.quota != 0 && giftRow && giftRow->buyNum >= itemRow.quota) return false;
    if (itemRow.weapon.empty()) return true;
    for (std::string_view rifleId : Util::Split(itemRow.weapon, '_'))
        if (Rifles().IsHaveWeapon(Util::ToInt(rifleId))) return false;
    return true;
}

std::shared_ptr<PlayerGiftNumData> PlayerGiftSystem::GetPushGift() const {
    return Table<PlayerGiftNumData>().Where([](const PlayerGiftNumData& row) {
        if (row.countDownTime <= DateTime::Now()) return false;
        PurchaseItem* item = PurchaseSystem::Instance().GetPurchaseItems(row.giftID);
        return item && row.buyNum < item->m_data->quota;
    });
}

} // namespace game
