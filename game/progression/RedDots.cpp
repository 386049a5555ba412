#include "game/progression/RedDots.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "game/data/Rows.h"
#include "game/data/player/ArsenalTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/ui/windows/UICommpont.h"

namespace game {

REGISTER_COMPONENT(RedDotItem)

namespace {

constexpr int kSecondRifle = 629901; // never marked as new, like the first rifle

template <class Key>
int SumCounts(const std::map<Key, int>& counts) {
    int sum = 0;
    for (const auto& [key, count] : counts) sum += count;
    return sum;
}

template <class F>
int CountRifles(F isCounted) {
    const auto& rifles = Table<HunterPlayerWeaponData>().tableList();
    return static_cast<int>(std::ranges::count_if(rifles, [&](const auto& rifle) {
        return rifle->WeaponID != HunterWeaponSystem::kBaseRifle && isCounted(rifle->WeaponID);
    }));
}

int CountUpgradeableRifles() {
    const HunterWeaponSystem& system = Rifles();
    return static_cast<int>(std::ranges::count_if(system.weaponList, [&](const auto& rifle) {
        auto ground = Row<HuntingGround>(rifle->weaponInfo.weaponData->unlock_chapter);
        return ground && HunterPlayer::hunterPlayer->IsGroundOpen(*ground) &&
               system.CanLevelUp(rifle->WeaponId);
    }));
}

} // namespace

int RedDotItem::CountOf(RedDotType type) {
    CultivateSystem& systems = CultivateSystem::Instance();
    switch (type) {
    case RedDotType::Shop: return SumCounts(systems.hunterShopSystem->GetFreeGotGift());
    case RedDotType::Task: return SumCounts(systems.hunterTaskSystem->GetTaskRedPoint());
    case RedDotType::NewWeapons:
        return CountRifles([](int id) { return id != kSecondRifle && HunterWeaponSystem::WeaponIsNew(id); });
    case RedDotType::LevelupWeapons:
        return CountRifles([&](int id) { return systems.hunterWeaponSystem->WeaponIsLevelUp(id); });
    case RedDotType::BetterWeapons: return CountUpgradeableRifles();
    case RedDotType::Talent: break;
    }
    return 0;
}

void RedDotItem::OnStarted() {
    // Null in tools that draw a window without a profile.
    if (HunterPlayer::hunterPlayer) RefreshRedDotNum();
}

void RedDotItem::RefreshRedDotNum() {
    int badgeNumber = 0;
    for (RedDotType type : types) {
        badgeNumber = CountOf(type);
        if (type != RedDotType::Talent && RedDotNum) RedDotNum->text = std::to_string(badgeNumber);
    }
    SetData(RedPointManager::Check(types, badgeNumber));
}

void RedDotItem::SetData(bool isShown) {
    if (redPoint) redPoint->SetActive(isShown);
}

// Counts finished tasks itself, because `badgeNumber` may be the count of another kind on the same badge.
bool RedPointManager::Check(const std::vector<RedDotType>& types, int badgeNumber) {
    return std::ranges::any_of(types, [badgeNumber](RedDotType type) {
        if (type == RedDotType::Task) return RedDotItem::CountOf(type) > 0;
        return type != RedDotType::Talent && badgeNumber > 0;
    });
}

void RedPointManager::NotifyAll(RedDotType type, int badgeNumber) {
    Ref<UICommpont> uiRoot = UICommpont::Instance();
    if (!uiRoot) return;
    for (const Ref<RedDotItem>& badge : uiRoot->object->AllBelow<RedDotItem>(true))
        if (std::ranges::find(badge->types, type) != badge->types.end())
            badge->SetData(Check(badge->types, badgeNumber));
}

} // namespace game
