#include "game/world/animals/HuntHitPart.h"

#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"

namespace game {

REGISTER_COMPONENT(HuntHitPart)

HitPart HuntHitPart::Nearest(const Component& animal, Ref<Transform> wound) {
    HitPart nearestPart{};
    float nearestDistance = Physics::kMaxDistance;
    if (!wound) return nearestPart;
    for (const Ref<HuntHitPart>& mark : animal.object->AllBelow<HuntHitPart>()) {
        const float distance = glm::distance(mark->transform->Position(), wound->Position());
        if (distance >= nearestDistance) continue;
        nearestDistance = distance;
        nearestPart = mark->Part;
    }
    return nearestPart;
}

} // namespace game
