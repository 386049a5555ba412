// Somebody who lives in a level. By his entry there he stands, walks from point to point, greets whom he
// meets, flees from a shot, or fights from the places that he is given.
#pragma once

#include "game/campaign/people/AIPerception.h"
#include "game/campaign/people/HumanBase.h"

namespace game {

class NPCPointEvent;

class Villager : public HumanBase {
  public:
    using HumanBase::HumanBase;

    bool IsArmed() const { return !Info.attackPoints.empty(); }
    bool LoadView() override;

    bool LooksRound() const override { return !IsArmed(); }
    Ref<AIBase> IsSeeSpecialAI() override; // the next one who stands before him
    std::string GetHurtAnim(HitMaterial part) const override;

  private:
    Routine Live(); // ends with his looks
    Routine Patrol();
    Routine Flee(Vector3 from);
    Routine Fight();
    Routine WalkTo(Vector3 place, const std::string& clip, float speed);
    bool IsDisturbed() const; // hurt, greeting, or he has heard something
    bool Hears() const;
    void Rest();
    void OnAnimComplete(const std::string& name);

    std::shared_ptr<SoundInfo> heard_; // and has already answered to
    size_t next_ = 0;                  // point of his round
};

} // namespace game
