#include "game/campaign/arms/HuntPlayerRoleFunc.h"

#include <algorithm>
#include <cmath>

namespace game {

void PlayerRoleFuncBase::SetHp(float newHp) {
    const float previousHp = std::exchange(parent->hp, std::clamp(newHp, 0.f, MaxHp));
    if (parent->hp <= 0 && !parent->isDead()) parent->SetDead(true);
    parent->onHpChanged.Raise(parent->hp, previousHp);
}

void PlayerRoleFuncBase::AddHp(int addedHp) {
    SetHp(hp() + static_cast<float>(addedHp));
}

void PlayerRoleFuncBase::ChangeHp(float damage) {
    SetHp(hp() - std::copysign(std::ceil(std::abs(damage)), damage));
}

} // namespace game
