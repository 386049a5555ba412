// What people need from the ground: a navigation mesh to walk on, and the sounds of shots and deaths. Created
// with the first person, and destroyed with the ground.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class AIBase;
class IHitObject;
struct KillWayInfo;

class Surroundings : public Component {
  public:
    // Builds the navigation mesh around that place, if there is none yet. This takes a few dozen
    // milliseconds, so call it behind the loading screen.
    static void Prepare(Vector3 meshCenter);

    void OnDestroyed() override;

    REFLECT(Surroundings, Component)

  private:
    void RegisterEvents();
    void OnShot();
    void OnHuntShot(bool isFired);
    void OnAiDead(Ref<AIBase> ai, Ref<IHitObject>, const std::vector<KillWayInfo>&);
};

} // namespace game
