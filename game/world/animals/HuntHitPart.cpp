#include "game/world/animals/HuntHitPart.h"

#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"

namespace game {

REGISTER_COMPONENT(HuntHitPart)

HitPart HuntHitPart::Nearest(const Component& animal, Ref<Transform> wound) {
    HitPart nearest{};
    float least = Physics::kFar;
    if (!wound) return nearest;
    for (const Ref<HuntHitPart>& mark : animal.object->AllBelow<HuntHitPart>()) {
        const float away = glm::distance(mark->transform->Position(), wound->Position());
        if (away >= least) continue;
        least = away;
        nearest = mark->Part;
    }
    return nearest;
}

} // namespace game
