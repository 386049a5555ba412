// States of the hunter, such as "the scope is open" or "reloading". Some keep others out: an `AddBuff` that answers none
// means that the state may not begin now, and whoever asked must leave it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/reflect/Type.h"
#include "engine/scene/Ref.h"
#include "game/core/Common.h"
#include "game/core/Timer.h"
#include "game/data/config/GeneralTables.h"

namespace game {

REFLECT_ENUM(BuffID, Draw, DrawShot, DrawPrepar, Shot, ShotExpend, ShakeHancrossBow, Reload, DrawFull, DrawFullHidden,
             DrawBreak, PreDrawBreak, WaitShake, EquipArrow, HoldBreath, FreezeTime, EnterShow, LastArrow, Film,
             UseEagleEyeSkill, HurtShake, HiddenShotScreenShake, DoubleDamage, Death, DrawFullHoldow, BowHoldDraw,
             BowRapidFire, FalconEye, FalconNaturalForce, HiddenHoldForce, OpticesCoating, HiddenEmitter, FalconProtection,
             NanoArmor, HandCrossbowsHoldDraw, FalconHunting, NodeMoving, InitPlayer, HeadShotReward, PVPSkill,
             PVPSkillAnim, CriticalBF, PlayerMove, GVEKnife, GunOpenAim, GunCloseAim, GunAim, GunReload, GunFire,
             GunFireEffect, GunInterval, GunHold, GunHoldFire, GunPreReload, GunTakePhone, SniperGunHold, HuntGunFire)

class BuffElement;
class IRole;

class Buff : public engine::Object {
  public:
    BuffID buffID{};
    std::string name = "0";
    BuffType type{};
    std::shared_ptr<Timer> duationTime; // in the game's time; none: it stays until it is removed
    int layCount = 1, maxLayCount = 1;
    BuffElement* AttachMent = nullptr;

    std::string Label() const override { return "buff " + DescribeEnum(buffID).NameOf(static_cast<int>(buffID)); }

  private:
    friend class BuffElement;
    void OnTimeOut();
};

// The buffs of one hunter. A row of `BuffData` goes before what the caller asks for.
class BuffElement {
  public:
    explicit BuffElement(IRole* role = nullptr) : owner(role) {}
    ~BuffElement() { Clear(); }
    BuffElement(const BuffElement&) = delete;

    IRole* const owner;
    engine::Event<Buff&> onAddBuff, onRemoveBuff; // a buff whose time runs out is only told on the event bus

    std::vector<Buff*> buff() const;
    Buff* GetBuff(BuffID id) const;
    bool ContainBuff(BuffID id) const { return GetBuff(id) != nullptr; }
    Buff* AddBuff(BuffID id, float time = 0) { return AddBuff(id, BuffType::Ignore, 1, time); }
    Buff* AddBuff(BuffID id, BuffType type, int maxLayCount, float time);
    bool RemoveBuff(BuffID id);
    void RemoveAllBuff();
    void Clear(); // without a word to anybody

  private:
    friend class Buff;
    std::unique_ptr<Buff> Take(BuffID id); // with those that rest on it, each told on the bus
    std::vector<std::unique_ptr<Buff>> buffs_;
};

} // namespace game
