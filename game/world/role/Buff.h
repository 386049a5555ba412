// States of the hunter, such as "the scope is open" or "reloading". Some keep others out: an `AddBuff` that
// answers none means that the state may not begin now, and whoever asked must leave it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/reflect/Type.h"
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

class Buff : public engine::Object {
  public:
    Buff(BuffID id, const BuffData& row, BuffElement& holder);

    const BuffID buffID;
    const std::string name; // a number
    const BuffType type;
    const int maxLayCount;
    int layCount = 1;
    const std::shared_ptr<Timer> duationTime; // in the game's time; none: it stays until it is removed
    BuffElement& AttachMent;

    std::string Label() const override { return "buff " + ToText(buffID); }
};

// The buffs of one hunter. A row of `BuffData` goes before what the caller asks for.
class BuffElement {
  public:
    explicit BuffElement(IRole* role = nullptr) : owner(role) {}
    ~BuffElement() { Clear(); }
    BuffElement(const BuffElement&) = delete;

    IRole* const owner;
    // Behind the events on the bus. Of a buff whose time runs out only the bus tells.
    engine::Event<Buff&> onAddBuff, onRemoveBuff;

    const std::vector<std::shared_ptr<Buff>>& buff() const { return buffs_; } // the oldest first
    std::shared_ptr<Buff> GetBuff(BuffID id) const;
    bool ContainBuff(BuffID id) const { return GetBuff(id) != nullptr; }

    std::shared_ptr<Buff> AddBuff(BuffID id, float time = 0) {
        return AddBuff(id, BuffType::Ignore, 1, time);
    }
    std::shared_ptr<Buff> AddBuff(BuffID id, BuffType type, int maxLayCount, float time);
    bool RemoveBuff(BuffID id);
    void RemoveAllBuff();
    void Clear(); // without a word to anybody

  private:
    bool IsRefused(BuffID id) const;
    std::shared_ptr<Buff> Hold(BuffID id, const BuffData& row);
    std::shared_ptr<Buff> Take(BuffID id); // with those that rest on it, each told on the bus

    std::vector<std::shared_ptr<Buff>> buffs_;
};

} // namespace game
