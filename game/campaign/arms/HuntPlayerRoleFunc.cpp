#include "game/campaign/arms/HuntPlayerRoleFunc.h"

#include <algorithm>
#include <cmath>

namespace game {

void PlayerRoleFuncBase::SetHp(float now) {
    const float before = std::exchange(parent->hp, std::clamp(now, 0.f, MaxHp));
    if (parent->hp <= 0 && !parent->isDead()) parent->SetDead(true);
    parent->onHpChanged.Raise(parent->hp, before);
}

void PlayerRoleFuncBase::AddHp(int value) {
    SetHp(hp() + static_cast<float>(value));
}

void PlayerRoleFuncBase::ChangeHp(float value) {
    SetHp(hp() - std::copysign(std::ceil(std::abs(value)), value));
}

} // namespace game
