// Plays the hunter's arrival in a node: running, jumping, climbing, crawling, or sliding down a rope.
//
//     auto enter = PlayerEnter::Create(node.playerInfo.playerEnterAnim); // plays its first sound
//     enter->Run([] { … });                                              // called on arrival
#pragma once

#include <functional>
#include <string>

#include "engine/scene/SceneObject.h"
#include "game/campaign/levels/PlayerEnter.h"
#include "game/core/Common.h"
#include "game/data/levels/LevelEnums.h"

namespace game {

class PlayerEnter : public PlayerEnterKind {
  public:
    struct Arrival {
        const char* name;                       // of the clip for the arms
        const char *startSound, *movementSound; // may be null
        const char* propName;  // shown until the hunter has arrived, such as the rope; may be null
        bool isWeaponAnimated; // also animates the weapon, which must be a bow
    };
    static std::shared_ptr<PlayerEnter> Create(PlayerEnterAnim kind); // null for `None`
    explicit PlayerEnter(const Arrival& arrival);
    ~PlayerEnter() override; // removes the prop, and never calls `onEnd`

    // Starts once the hunter holds a gun. Without a clip for the arms, the hunter arrives at once.
    void Run(std::function<void()> onEnd);
    Routine Enter(Role& role, std::shared_ptr<PlayerEnterKind> self) override;
    bool IsDone = false;

  private:
    Routine ArriveAndNotify(std::function<void()> onEnd);
    Routine Arrive(Ref<Role> hunter);
    void PlayArmsClip(Role& hunter, std::function<void()> onEnd);
    void PlayArmsAndWeaponClips(std::function<void()> onEnd);

    const Arrival arrival_;
    Ref<SceneObject> prop_;
    RoutineHandle arrivalRoutine_;
};

} // namespace game
