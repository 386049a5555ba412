// What only a battle that isn't a duel does to the hunter.
#include "game/gun/Role.h"

#include <algorithm>

#include "game/world/animals/AIBase.h"

namespace game {

void Role::ChangeHp(float value) {
    const float before = hp;
    hp = std::max(hp - value, 0.f);
    onHpChanged.Raise(hp, before);
    if (hp == 0 && before > 0) SetDead(true);
}

void Role::InitBirthProperty() {
    hp = 100;
    _AIowner = nullptr;
    SetDead(false);
    buffs_.RemoveAllBuff();
}

} // namespace game
