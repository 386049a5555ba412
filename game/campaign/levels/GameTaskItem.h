// A task of a node, such as "finish within 30 seconds". Each kind of task derives from this class and
// registers itself by its `TaskID`:
//
//     [[maybe_unused]] const bool isRegistered = TaskKinds::Add<KillNumberEnemy>("KillNumberEnemy");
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
struct BulletInfo;

class ITask {
  public:
    virtual ~ITask() = default;
    virtual bool IsSuccess() = 0; // called every frame
    virtual bool IsFail() = 0;
};

// A side task with a counter, such as "3 of 5".
class INumberBranchTask {
  public:
    virtual ~INumberBranchTask() = default;
    virtual int nowCount() const = 0;
    virtual int setCount() const = 0;
    std::function<void(int)> OnChanged;
};

class GameTaskItem : public Object, public ITask {
  public:
    explicit GameTaskItem(const TaskItem& taskItem);
    ~GameTaskItem() override { GameTaskItem::Dispose(); }
    // Returns null and logs an error if the kind is unknown.
    static std::shared_ptr<GameTaskItem> Create(const TaskItem& taskItem);

    const TaskItem item;
    bool IsFail() override { return false; }
    // Returns whether these shots, which are about to hit, complete the task.
    virtual bool JudgeLastArrow(const std::vector<BulletInfo>&) { return false; }
    virtual bool JudgeLose(const std::vector<BulletInfo>&) { return false; } // never called
    bool IsSuccess() override { return false; }
    virtual void Dispose(); // also stops listening for deaths
    // Returns the text for the player. Sets `showNmuber` to whether the progress may be shown beside it.
    virtual std::string GetDescription(bool& showNmuber) const;

    // Called by the battle: when the node's tasks start, in every frame, and, for side tasks only, when the
    // battle is over. Nothing calls `OnComplete`.
    std::function<void()> OnBattleStart, OnBattleRunning, OnBattleResult, OnComplete;
    bool IsStart = false;
    bool IsDone = false, IsResultRun = false; // `IsResultRun`: can only be judged when the battle ends
    bool HasSuccess = false;                  // set for a completed side task, which doesn't end the node

    std::string Label() const override { return "task " + ToText(item.taskName); }

  protected:
    virtual void OnAiDead(Ref<AIBase>, Ref<IHitObject>, const std::vector<KillWayInfo>&) {}

  private:
    void ForwardDeathIfStarted(Ref<AIBase> ai, Ref<IHitObject> hitPart,
                               const std::vector<KillWayInfo>& killWays);
};

using TaskKinds = Registry<GameTaskItem, const TaskItem&>; // by TaskID

// For a task that hasn't started. Sets `showNmuber` to whether the progress may be shown beside the text.
std::string GetDescription(const TaskItem& taskItem, bool& showNmuber);

} // namespace game
