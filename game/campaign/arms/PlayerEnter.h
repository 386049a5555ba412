// How the hunter arrives in a node: he runs, jumps, climbs, crawls, or slides down a rope.
//
//     auto enter = PlayerEnter::Create(node.playerInfo.playerEnterAnim); // it is heard from now on
//     enter->Run([] { … });                                              // he has arrived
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
    struct Way {
        const char* name;              // of the clip of his arms
        const char *atOnce, *onTheWay; // sounds; may be none
        const char* prop;              // in his hands until he is there
        bool withWeapon;               // a bow moves with him, too
    };
    static std::shared_ptr<PlayerEnter> Create(PlayerEnterAnim kind); // none for `None`
    explicit PlayerEnter(const Way& way);
    ~PlayerEnter() override; // its rope goes, and nobody is called back any more

    // Waits until he holds a gun. Without a clip for his arms he is there at once.
    void Run(std::function<void()> onEnd);
    engine::Routine Enter(Role& role, std::shared_ptr<PlayerEnterKind> self) override;
    bool IsDone = false;

  private:
    engine::Routine Play(std::function<void()> onEnd);
    engine::Routine Arrive(Ref<Role> hunter);
    void MoveArms(Role& hunter, std::function<void()> onEnd);
    void MoveWithWeapon(std::function<void()> onEnd);

    const Way way_;
    Ref<SceneObject> prop_;
    engine::RoutineHandle running_;
};

} // namespace game
