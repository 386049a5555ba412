// Sniper rifles: single shots with a pause between them.
#pragma once

#include "game/campaign/arms/FieldGun.h"

namespace game {

class SniperGun : public FieldGun {
  public:
    SniperGun(Role& role, game::WeaponInfo& info) : FieldGun(role, info, E_GunType::Sniper) {}
    void Fire(Vector2 screenPoint) override;

  private:
    void OnPlayerRemoveBuff(Ref<Buff> buff) override;
};

} // namespace game
