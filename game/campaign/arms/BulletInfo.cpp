#include "game/campaign/arms/BulletInfo.h"

#include <algorithm>

#include "engine/scene/Layers.h"
#include "game/core/Util.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/AITransform.h"

namespace game {

constexpr float kMaxBulletDistance = 1000;

BulletInfo TraceBullet(Vector3 origin, Vector3 direction, std::shared_ptr<FieldBullet> bullet) {
    static const uint32_t stoppingLayers = Layers::Mask({"Building", "Shield", "Ground"});
    std::vector<RayHit> hits = Physics::RayAll(origin, direction, kMaxBulletDistance, Util::HitLayer());
    std::ranges::stable_sort(hits, {}, &RayHit::distance);
    BulletInfo shot{.bullet = std::move(bullet), .endPoint = origin + kMaxBulletDistance * direction};
    for (const RayHit& hit : hits) {
        if (Ref<IHitObject> target = hit.collider->object->Get<IHitObject>()) {
            shot.targets.push_back(target);
            shot.raycastHits.push_back(hit);
        }
        if (hit.collider->object->IsOnOneOf(stoppingLayers)) {
            shot.endPoint = hit.point;
            break;
        }
    }
    return shot;
}

void RemoveRepetHit(BulletInfo& shot) {
    std::vector<Ref<AIBase>> hitCreatures;
    for (size_t i = 0; i < shot.targets.size();) {
        const Ref<AIBase> creature = CreatureOf(shot.raycastHits[i]);
        if (creature && std::ranges::find(hitCreatures, creature) != hitCreatures.end()) {
            shot.targets.erase(shot.targets.begin() + static_cast<long>(i));
            shot.raycastHits.erase(shot.raycastHits.begin() + static_cast<long>(i));
            continue;
        }
        if (creature) hitCreatures.push_back(creature);
        ++i;
    }
}

Ref<AIBase> CreatureOf(const RayHit& hit) {
    const Ref<AITransform> view = hit.collider ? hit.collider->object->NearestAbove<AITransform>() : nullptr;
    return view ? view->parent : nullptr;
}

} // namespace game
