// Functions of the hunter's `Role` that only campaign battles use.
#include "game/gun/Role.h"

#include <algorithm>

#include "engine/navigation/NavAgent.h"
#include "game/core/GameDebug.h"
#include "game/world/animals/AIBase.h"

namespace game {

void Role::ChangeHp(float damage) {
    const float previousHp = hp;
    hp = std::max(hp - damage, 0.f);
    onHpChanged.Raise(hp, previousHp);
    if (hp == 0 && previousHp > 0) SetDead(true);
}

void Role::InitBirthProperty() {
    hp = 100;
    _AIowner = nullptr;
    SetDead(false);
    buffs_.RemoveAllBuff();
}

void Role::LogBuff() const {
    for (const auto& buff : buffs_.buff()) GameDebug::Log(ToText(buff->buffID));
}

void Role::SetGuideMask(bool isShown) {
    if (guideMask) guideMask->SetActive(isShown);
}

Vector3 Role::shotPoint() const {
    return camera->transform->Position() + camera->transform->Forward();
}

Ref<NavAgent> Role::MoveAgent() const {
    return object->Get<NavAgent>();
}

} // namespace game
