// States of the hunter, called buffs, such as "the scope is open" or "reloading". Some exclude others: if
// `AddBuff` returns null, the state can't begin now and the caller must not go on.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"
#include "game/core/FormatText.h"
#include "game/data/config/GeneralTables.h"
#include "game/time/Timer.h"

namespace game {

REFLECT_ENUM(BuffID, Draw, DrawShot, DrawPrepar, Shot, ShotExpend, ShakeHancrossBow, Reload, DrawFull,
             DrawFullHidden, DrawBreak, PreDrawBreak, WaitShake, EquipArrow, HoldBreath, FreezeTime,
             EnterShow, LastArrow, Film, UseEagleEyeSkill, HurtShake, HiddenShotScreenShake, DoubleDamage,
             Death, DrawFullHoldow, BowHoldDraw, BowRapidFire, FalconEye, FalconNaturalForce, HiddenHoldForce,
             OpticesCoating, HiddenEmitter, FalconProtection, NanoArmor, HandCrossbowsHoldDraw, FalconHunting,
             NodeMoving, InitPlayer, HeadShotReward, PVPSkill, PVPSkillAnim, CriticalBF, PlayerMove, GVEKnife,
             GunOpenAim, GunCloseAim, GunAim, GunReload, GunFire, GunFireEffect, GunInterval, GunHold,
             GunHoldFire, GunPreReload, GunTakePhone, SniperGunHold, HuntGunFire)

class BuffElement;
class IRole;

class Buff : public Object {
  public:
    Buff(BuffID id, const BuffData& row, BuffElement& holder);

    const BuffID buffID;
    const std::string name; // a number from the table
    const BuffType type;
    const int maxLayCount;
    int layCount = 1;
    const std::shared_ptr<Timer> duationTime; // in game time; null if the buff stays until it is removed
    BuffElement& AttachMent;

    std::string Label() const override { return "buff " + ToText(buffID); }
};

// The buffs of one hunter. If the table `BuffData` has a row for a buff, it overrides the caller's values.
class BuffElement {
  public:
    explicit BuffElement(IRole* role = nullptr) : owner(role) {}
    ~BuffElement() { Clear(); }
    BuffElement(const BuffElement&) = delete;

    IRole* const owner;
    // Raised after the global events. When a buff's time runs out, only the global event is sent.
    Event<Buff&> onAddBuff, onRemoveBuff;

    const std::vector<std::shared_ptr<Buff>>& buff() const { return buffs_; } // oldest first
    std::shared_ptr<Buff> GetBuff(BuffID id) const;
    bool ContainBuff(BuffID id) const { return GetBuff(id) != nullptr; }

    std::shared_ptr<Buff> AddBuff(BuffID id, float seconds = 0) {
        return AddBuff(id, BuffType::Ignore, 1, seconds);
    }
    std::shared_ptr<Buff> AddBuff(BuffID id, BuffType type, int maxLayCount, float seconds);
    bool RemoveBuff(BuffID id);
    void RemoveAllBuff();
    void Clear(); // removes all without any event

  private:
    bool IsRefused(BuffID id) const;
    std::shared_ptr<Buff> AddOrStack(BuffID id, const BuffData& row);
    // Removes a buff and those that depend on it. Sends the global events, but doesn't raise `onRemoveBuff`.
    std::shared_ptr<Buff> RemoveWithDependents(BuffID id);

    std::vector<std::shared_ptr<Buff>> buffs_;
};

} // namespace game
