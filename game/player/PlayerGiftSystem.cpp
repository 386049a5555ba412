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
    auto kept = GetData(Id);
    playerGiftNumData->giftID = Id;
    if (!kept) {
        Table<PlayerGiftNumData>().Insert(std::move(playerGiftNumData));
        return;
    }
    kept->buyNum = playerGiftNumData->buyNum;
    kept->countDownTime = playerGiftNumData->countDownTime;
    Table<PlayerGiftNumData>().Update(kept);
}

bool PlayerGiftSystem::Rule(const PurchaseItem& item) const {
    const PurchaseItemData& row = *item.m_data;
    auto bought = GetData(row.ID);
    if (row.isPush == 1 && (!bought || bought->countDownTime < DateTime::Now())) return false;
    if (row.quota != 0 && bought && bought->buyNum >= row.quota) return false;
    if (row.weapon.empty()) return true;
    for (std::string_view rifle : Util::Split(row.weapon, '_'))
        if (Rifles().IsHaveWeapon(Util::ToInt(rifle))) return false;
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
