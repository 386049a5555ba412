#include "game/spare/progression/PurchaseItemInfo.h"

#include "game/player/CultivateSystem.h"
#include "game/player/Player.h"
#include "game/player/PlayerOtherModes.h"
#include "game/player/weapons/WeaponSystem.h"

namespace game {

std::vector<PurchaseItemInfo> GetPurchaseItemInfoList(int diamonds, int gold, int PVPgold,
                                                      const std::vector<int>& rifleIDs,
                                                      const std::vector<int>& headFrameIDs) {
    std::vector<PurchaseItemInfo> itemInfos;
    auto addItem = [&](IGoodObject& item, int64_t count) {
        if (count > 0)
            itemInfos.push_back({std::shared_ptr<IGoodObject>(std::shared_ptr<void>(), &item), count});
    };
    addItem(Player::player->diamond, diamonds);
    addItem(PlayerOtherModes::Instance().gold, gold);
    addItem(PlayerOtherModes::Instance().pvpGold, PVPgold);
    for (int id : rifleIDs)
        if (WeaponInfo* rifle = CultivateSystem::Instance().weaponSystem->GetWeapon(id)) addItem(*rifle, 1);
    for (int id : headFrameIDs) itemInfos.push_back({std::make_shared<HeadFrame>(id), 1});
    return itemInfos;
}

} // namespace game
