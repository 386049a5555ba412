// Describes the death of a person.
#pragma once

#include <vector>

#include "game/campaign/levels/KillWay.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/AITransform.h"

namespace game {

struct AiDeathData {
    Ref<IHitObject> hitPartcal;
    bool killedByPlayer = false;
    float killDistance = 0;
    Ref<AIBase> AI;

    std::vector<KillWay> GetKillName() const {
        constexpr float kRemoteKillDistance = 35;
        const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
        const Ref<AITransform> view = AI ? AI->view() : nullptr;
        const bool isRemoteKill =
            hunter && view &&
            glm::distance(hunter->transform->Position(), view->transform->Position()) > kRemoteKillDistance;
        return isRemoteKill ? std::vector{KillWay::Remotekill} : std::vector<KillWay>();
    }
};

} // namespace game
