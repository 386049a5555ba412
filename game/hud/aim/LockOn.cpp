#include "game/hud/aim/LockOn.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

namespace {

Transform* Eye() {
    auto cameras = PlayerCameraCtrl::Instance();
    return cameras && cameras->environCamera ? cameras->environCamera->transform : nullptr;
}

void LookAtTheWound() {
    if (Hunt().HitLockPoint) Eye()->LookAt(Hunt().HitLockPoint->Position());
}

Ref<Transform> AimPoint(const Ref<AIBase>& animal) {
    return animal->aiView ? Ref<Transform>(animal->aiView->AimPointTrans) : nullptr;
}

} // namespace

bool LockOn::FindTarget(bool onHit) {
    const auto& animals = Battle().animals->CurrentNodeAIs;
    auto lives = [](const Ref<AIBase>& each) { return each && each->hp > 0; };
    if (animals.size() > 1) {
        if (onHit) {
            LookAtTheWound();
            return false;
        }
        auto first = std::ranges::find_if(animals, lives);
        if (first != animals.end()) {
            LockTarget = AimPoint(*first);
            isAllDead = false;
        } else if (isAllDead) {
            LookAtTheWound();
        }
    } else if (animals.size() == 1 && animals[0] && animals[0]->aiView &&
               animals[0]->aiView->object->ActiveInScene()) {
        if (onHit || !lives(animals[0])) {
            LookAtTheWound();
            return false;
        }
        LockTarget = AimPoint(animals[0]);
    }
    return true;
}

bool LockOn::Step(bool onHit) {
    if (!IsLockAim || !Battle().animals) {
        Slow();
        return false;
    }
    Transform* eye = Eye();
    if (!eye || !FindTarget(onHit) || !LockTarget) return false;
    const Quaternion there = LookRotation(LockTarget->Position() - eye->Position());
    eye->SetRotation(Nlerp(eye->Rotation(), there, std::clamp(Time::dt * AngleSpeed, 0.0f, 1.0f)));
    AngleSpeed += Time::dt;
    return true;
}

} // namespace game
