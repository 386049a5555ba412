// The functions of `WeaponInfo` for the older play modes: those other than the hunt, which players can't
// reach.
#include "game/data/config/ArsenalTables.h"
#include "game/player/PlayerOtherModes.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/resources/ResMgr.h"

namespace game {

static std::shared_ptr<WeaponData> MakeWeaponRow(int weaponID, const std::string& name, WeaponType type,
                                                 const WeaponProperties& properties) {
    auto row = std::make_shared<WeaponData>();
    row->ID = weaponID;
    row->name = name;
    row->type = static_cast<int>(type);
    row->damage = properties.damage;
    row->range = properties.range;
    row->stability = properties.stability;
    row->reloadTime = properties.reloadTime;
    row->fullBowTime = properties.fullBowTime;
    row->zoom = properties.zoom;
    row->maxArrow = properties.maxArrow;
    row->shotInterval = properties.shotInterval;
    return row;
}

WeaponInfo::WeaponInfo(WeaponSystem& theSystem, int weaponID, const std::string& name, WeaponType type,
                       const WeaponProperties& properties)
    : WeaponInfo(theSystem, MakeWeaponRow(weaponID, name, type, properties)) {
    SelfPartData.clear();
}

float WeaponInfo::GetBullteTime() const {
    float speedFactor = bullteTime;
    for (const auto& [buff, slowdown] : bulletTimerBuff) speedFactor *= 1 - slowdown;
    return speedFactor;
}

bool WeaponInfo::CheckNeedDownload() {
    return AssetKit::ResMgr::Instance().NeedsDownload(resourceDownloaderOperation, {name});
}

void WeaponInfo::OnVipChanged() {
    if (owenState == OwnState::Owend)
        for (const auto& [slot, part] : partInfo) part->OnVipChanged();
}

// ---- Price ----

// The price in event points is in the column `score`, not in `purchases`.
bool WeaponInfo::PayWithPoints() {
    if (!PlayerOtherModes::Instance().ThanksgivingDayIntegral.Spend(weaponData->score)) return false;
    GetObjDirect(1);
    return true;
}

void WeaponInfo::GetObjDirect() {
    if (owenState == OwnState::Owend) return;
    owenState = OwnState::Owend;
    StoreOwnership(true);
}

void WeaponInfo::BuyCallBack(bool isSuccess) {
    if (isSuccess) GetObjDirect(1);
}

} // namespace game
