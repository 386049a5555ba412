// Controls what a person does, with one controller for each aspect. Exists as long as the person has a view.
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
    std::unique_ptr<AnimController> AnimCtrl;         // null until the person's class creates it
    std::unique_ptr<FightingController> FightingCtrl; // null until the person's class creates it
    bool IsAvoid = false;

    void OnHurt(Ref<IHitObject> hitPart) override;
    void OnHurt(HitMaterial hitMaterial);
    void OnDie(HitMaterial hitMaterial) override;
    void Freeze(bool isFrozen) override;
    void ClearCtrls();

    void Avoid();     // stops the person for a second
    Routine Resume(); // lets the person walk on after a second
    void OnRebirth();
    void OnHurtEnd(); // resumes what the person did before

  private:
    HumanBase& owner_;
};

} // namespace game
