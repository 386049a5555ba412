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

Transform* CameraTransform() {
    auto cameras = PlayerCameraCtrl::Instance();
    return cameras && cameras->environCamera ? cameras->environCamera->transform : nullptr;
}

void LookAtWound() {
    if (Hunt().HitLockPoint) CameraTransform()->LookAt(Hunt().HitLockPoint->Position());
}

Ref<Transform> AimPoint(const Ref<AIBase>& animal) {
    return animal->aiView ? Ref<Transform>(animal->aiView->AimPointTrans) : nullptr;
}

} // namespace

bool LockOn::FindTarget(bool isAnimalHit) {
    const auto& animals = Battle().animals->CurrentNodeAIs;
    auto isAlive = [](const Ref<AIBase>& each) { return each && each->hp > 0; };
    if (animals.size() > 1) {
        if (isAnimalHit) {
            LookAtWound();
            return false;
        }
        auto firstAlive = std::ranges::find_if(animals, isAlive);
        if (firstAlive != animals.end()) {
            LockTarget = AimPoint(*firstAlive);
            isAllDead = false;
        } else if (isAllDead) {
            LookAtWound();
        }
    } else if (animals.size() == 1 && animals[0] && animals[0]->aiView &&
               animals[0]->aiView->object->ActiveInScene()) {
        if (isAnimalHit || !isAlive(animals[0])) {
            LookAtWound();
            return false;
        }
        LockTarget = AimPoint(animals[0]);
    }
    return true;
}

bool LockOn::Step(bool isAnimalHit) {
    if (!IsLockAim || !Battle().animals) {
        Slow();
        return false;
    }
    Transform* cameraTransform = CameraTransform();
    if (!cameraTransform || !FindTarget(isAnimalHit) || !LockTarget) return false;
    const Quaternion targetRotation = LookRotation(LockTarget->Position() - cameraTransform->Position());
    cameraTransform->SetRotation(
        Nlerp(cameraTransform->Rotation(), targetRotation, std::clamp(Time::dt * AngleSpeed, 0.0f, 1.0f)));
    AngleSpeed += Time::dt;
    return true;
}

} // namespace game
