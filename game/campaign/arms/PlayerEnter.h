// How the hunter arrives in a node: he runs, jumps, climbs, crawls, or slides down a rope.
//
//     auto enter = PlayerEnter::Create(node.playerInfo.playerEnterAnim); // it is heard from now on
//     enter->Run([] { … });                                              // he has arrived
#pragma once

#include <functional>
#include <memory>

#include "engine/frame/Routine.h"
#include "game/core/Common.h"
#include "game/data/levels/LevelEnums.h"

namespace game {

class PlayerEnter {
  public:
    static std::shared_ptr<PlayerEnter> Create(PlayerEnterAnim kind); // none for `None`
    explicit PlayerEnter(PlayerEnterAnim kind);
    ~PlayerEnter(); // its rope goes, and nobody is called back any more

    // Waits until he holds a gun. Without a clip for his arms he is there at once.
    void Run(std::function<void()> onEnd);
    bool IsDone = false;

  private:
    engine::Routine Play(std::function<void()> onEnd);

    const PlayerEnterAnim kind_;
    Ref<SceneObject> rope_;
    engine::RoutineHandle running_;
};

} // namespace game
