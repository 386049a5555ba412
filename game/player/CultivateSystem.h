// Holds every system in which the player makes progress. They are made in one step of the start, in a fixed
// order; a later one may use an earlier one, and none may use the hunting profile yet. Include the header of
// the one that you ask.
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
    AsyncLoadProcess Init(AsyncLoadProcess process); // the rank system completes the step

    std::unique_ptr<RoleSystem> roleSystem;
    std::unique_ptr<WeaponSystem> weaponSystem;
    std::unique_ptr<HunterWeaponSystem> hunterWeaponSystem;
    std::unique_ptr<HuntingChestSystem> huntingChestSystem;
    std::unique_ptr<HunterGuideSystam> hunterGuideSystam;
    std::unique_ptr<HunterTaskSystem> hunterTaskSystem;
    std::unique_ptr<HunterShopSystem> hunterShopSystem;
    std::unique_ptr<HunterBulletSystem> hunterBulletSystem;
    std::unique_ptr<HunterRankSystem> hunterRankSystem;

    // ---- The general weapon that is shown, and what it can be brought to (weapons/WeaponQueries.cpp) ----
    float GetDamage(float* max = nullptr) const;
    float GetDamage(bool) const { return GetDamage(); } // in a duel, too
    float GetUiRange(float* max = nullptr) const;
    float GetStability(float* max = nullptr) const;
    float GetReloadTime(float* max = nullptr) const;
    float GetFullBowTime(float* max = nullptr) const;
    float GetUiZoom(float* max = nullptr) const;
    int GetMaxArrow(float* max = nullptr) const;
    float GetShotInterval(float* max = nullptr) const;
    float GetUiAmplifierStability(float* max = nullptr) const;
    static std::string ConvertInt(int64_t src); // -1,234
};

// The short way to those that are asked most, once they are made.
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
