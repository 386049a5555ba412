// What people need of the ground they live on: ways to walk, and ears for what is shot there. It comes with
// the first of them and goes with the ground.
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
    // The land round that place. Takes a few dozen milliseconds the first time: for the loading screen.
    static void Meet(Vector3 place);

    void OnDestroyed() override;

    REFLECT(Surroundings, Component)

  private:
    void Listen();
    void OnShot();
    void OnHuntShot(bool begins);
    void OnAiDead(Ref<AIBase> ai, Ref<IHitObject>, const std::vector<KillWayInfo>&);
};

} // namespace game
