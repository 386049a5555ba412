// An animal's animation clips by the names of its states.
#pragma once

#include <memory>
#include <string_view>

#include "engine/animation/AnimationClip.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class HuntPreyAnim : public Component {
  public:
    std::shared_ptr<AnimationClip> Run, Trot, Walk, WalkSlow, Trans_Stand_to_Sitting, Trans_Stand_to_Lying,
        Trans_Sitting_to_Stand, Trans_Sitting_to_Lying, Trans_Lying_to_Stand, Trans_Lying_to_Sitting,
        Stand_Breathing, Stand_Idle, Sitting_Breathing, Sitting_Idle, Lying_Breathing, Lying_Idle,
        Death_Move_Head, Death_Move_Tail, Death_Stand, Death_Sitting, Death_Lying, Hit_Move_Head,
        Hit_Move_Tail, Hit_Stand, Hit_Sitting, Hit_Lying;

    // Returns the clip of the field `state`, or `Run` if there is no such field.
    std::shared_ptr<AnimationClip> GetAnimClip(std::string_view state) const;

    REFLECT(HuntPreyAnim, Component, Run, Trot, Walk, WalkSlow, Trans_Stand_to_Sitting, Trans_Stand_to_Lying,
            Trans_Sitting_to_Stand, Trans_Sitting_to_Lying, Trans_Lying_to_Stand, Trans_Lying_to_Sitting,
            Stand_Breathing, Stand_Idle, Sitting_Breathing, Sitting_Idle, Lying_Breathing, Lying_Idle,
            Death_Move_Head, Death_Move_Tail, Death_Stand, Death_Sitting, Death_Lying, Hit_Move_Head,
            Hit_Move_Tail, Hit_Stand, Hit_Sitting, Hit_Lying)
};

} // namespace game
