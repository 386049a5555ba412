#include "engine/physics/Puppet.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(Puppet)

void Puppet::Fall(Ref<Rigidbody> hitMuscle, Vector3 push) {
    if (!hasFallen_) {
        hasFallen_ = true;
        for (const Ref<ClipPlayer>& clipPlayer : object->AllBelow<ClipPlayer>())
            clipPlayer->SetEnabled(false);
        for (const Ref<Rigidbody>& muscle : muscles)
            if (muscle) muscle->SetEnabled(true);
    }
    // Pushes the whole body, because a single part would be torn off. The push is three times as strong on
    // the part that was hit.
    float totalMass = 0;
    for (const Ref<Rigidbody>& muscle : muscles) totalMass += muscle ? muscle->mass : 0;
    for (const Ref<Rigidbody>& muscle : muscles)
        if (muscle) muscle->AddForce(push * (muscle->mass / totalMass * (muscle == hitMuscle ? 3.0f : 1.0f)));
}

void Puppet::Freeze() {
    for (const Ref<Rigidbody>& muscle : muscles)
        if (muscle) muscle->SetEnabled(false);
}

bool Puppet::AtRest() const {
    return hasFallen_ &&
           (muscles.empty() || !muscles.front() || glm::length(muscles.front()->Velocity()) < 2);
}

} // namespace engine
