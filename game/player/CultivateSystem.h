// Holds the systems in which the player makes progress. `Init` creates them in a fixed order: a later one may
// use an earlier one, but none may use `HunterPlayer`, which doesn't exist yet. Each has its own header.
// `start/CultivateSystem.cpp` creates them, because some belong to later modules.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class HunterBulletSystem;
class HunterGuideSystam;
class HunterRankSystem;
class HunterShopSystem;
class HunterTaskSystem;
class HunterWeaponSystem;
class HuntingChestSystem;
class RoleSystem;
class WeaponSystem;

class CultivateSystem : public Singleton<CultivateSystem> {
  public:
    CultivateSystem();
    ~CultivateSystem();
    AsyncLoadProcess Init(AsyncLoadProcess process); // the rank system completes `process`

    std::unique_ptr<RoleSystem> roleSystem;
    std::unique_ptr<WeaponSystem> weaponSystem;
    std::unique_ptr<HunterWeaponSystem> hunterWeaponSystem;
    std::unique_ptr<HuntingChestSystem> huntingChestSystem;
    std::unique_ptr<HunterGuideSystam> hunterGuideSystam;
    std::unique_ptr<HunterTaskSystem> hunterTaskSystem;
    std::unique_ptr<HunterShopSystem> hunterShopSystem;
    std::unique_ptr<HunterBulletSystem> hunterBulletSystem;
    std::unique_ptr<HunterRankSystem> hunterRankSystem;

    // ---- The shown `WeaponInfo`: current and highest value (game/spare/player/WeaponQueries.cpp) ----
    float GetDamage(float* max = nullptr) const;
    float GetDamage(bool) const { return GetDamage(); } // true = in a duel, which makes no difference
    float GetUiRange(float* max = nullptr) const;
    float GetStability(float* max = nullptr) const;
    float GetReloadTime(float* max = nullptr) const;
    float GetFullBowTime(float* max = nullptr) const;
    float GetUiZoom(float* max = nullptr) const;
    int GetMaxArrow(float* max = nullptr) const;
    float GetShotInterval(float* max = nullptr) const;
    float GetUiAmplifierStability(float* max = nullptr) const;
    static std::string ConvertInt(int64_t number); // -1,234
};

// Shortcuts to the systems that are used most. Call them only after `Init`.
inline HunterWeaponSystem& Rifles() {
    return *CultivateSystem::Instance().hunterWeaponSystem;
}
inline HunterBulletSystem& Bullets() {
    return *CultivateSystem::Instance().hunterBulletSystem;
}
inline HuntingChestSystem& Chests() {
    return *CultivateSystem::Instance().huntingChestSystem;
}
inline HunterTaskSystem& Tasks() {
    return *CultivateSystem::Instance().hunterTaskSystem;
}
inline HunterShopSystem& Shop() {
    return *CultivateSystem::Instance().hunterShopSystem;
}
inline HunterRankSystem& Ranks() {
    return *CultivateSystem::Instance().hunterRankSystem;
}

} // namespace game
