// What goes on in a person, a controller for each thing. They come with his looks and go with them.
#pragma once

#include <memory>

#include "game/campaign/people/AnimController.h"
#include "game/campaign/people/BehaviorController.h"
#include "game/campaign/people/FightingController.h"
#include "game/campaign/people/InteractController.h"
#include "game/campaign/people/MoveController.h"
#include "game/world/animals/AIBase.h"

namespace game {

class AiController : public IAiCtrl, public Object {
  public:
    explicit AiController(HumanBase& owner);
    ~AiController() override { ClearCtrls(); }

    std::unique_ptr<MoveController> MoveCtrl;
    std::unique_ptr<InteractController> InteractCtrl;
    std::unique_ptr<BehaviorController> BehavCtrl;
    std::unique_ptr<AnimController> AnimCtrl;         // none until his kind makes one
    std::unique_ptr<FightingController> FightingCtrl; // as above
    bool IsAvoid = false;

    void OnHurt(Ref<IHitObject> hit) override;
    void OnHurt(HitMaterial part);
    void OnDie(HitMaterial by) override;
    void Freeze(bool freeze) override;
    void ClearCtrls();

    void Avoid(); // stands aside for a second
    Routine Resume();
    void OnRebirth();
    void OnHurtEnd(); // he goes on with what he did

  private:
    HumanBase& owner_;
};

} // namespace game
