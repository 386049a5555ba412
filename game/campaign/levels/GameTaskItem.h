// What a node asks of the hunter, while it is asked: "be done within 30 seconds". A kind derives from this
// and makes itself known by its `TaskID`:
//
//     [[maybe_unused]] const bool known = TaskKinds::Add<KillNumberEnemy>("KillNumberEnemy");
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/FormatText.h"
#include "game/core/Registry.h"
#include "game/data/levels/LevelInfo.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class AIBase;

class GameTaskItem : public engine::Object {
  public:
    explicit GameTaskItem(const TaskItem& asked);
    ~GameTaskItem() override;

    const TaskItem item;
    virtual bool IsSuccess() { return false; } // asked in each frame
    virtual bool IsFail() { return false; }

    // Told by the battle: once when the node begins, in each frame, and when the battle is over.
    std::function<void()> OnBattleStart, OnBattleRunning, OnBattleResult;
    bool IsStart = false;
    bool HasSuccess = false; // a side task, which ends nothing

    std::string Label() const override { return "task " + ToText(item.taskName); }

  protected:
    virtual void OnAiDead(Ref<AIBase>, Ref<IHitObject>, const std::vector<KillWayInfo>&) {}
};

using TaskKinds = Registry<GameTaskItem, const TaskItem&>; // by TaskID

} // namespace game
