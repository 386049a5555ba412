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
struct BulletInfo;

class ITask {
  public:
    virtual ~ITask() = default;
    virtual bool IsSuccess() = 0; // asked in each frame
    virtual bool IsFail() = 0;
};

// A side task that counts: "3 of 5".
class INumberBranchTask {
  public:
    virtual ~INumberBranchTask() = default;
    virtual int nowCount() const = 0;
    virtual int setCount() const = 0;
    std::function<void(int)> OnChanged;
};

class GameTaskItem : public engine::Object, public ITask {
  public:
    explicit GameTaskItem(const TaskItem& asked);
    ~GameTaskItem() override { GameTaskItem::Dispose(); }
    static std::shared_ptr<GameTaskItem> Create(const TaskItem& asked); // none, with a log line, if unknown

    const TaskItem item;
    bool IsFail() override { return false; }
    virtual bool JudgeLastArrow(const std::vector<BulletInfo>&) { return false; } // would these end it?
    virtual bool JudgeLose(const std::vector<BulletInfo>&) { return false; }
    bool IsSuccess() override { return false; }
    virtual void Dispose(); // it hears of no more deaths
    // In the player's words. `showNmuber`: how far he is may stand beside it.
    virtual std::string GetDescription(bool& showNmuber) const;

    // Told by the battle: once when the node begins, in each frame, and when the battle is over.
    std::function<void()> OnBattleStart, OnBattleRunning, OnBattleResult, OnComplete;
    bool IsStart = false;
    bool IsDone = false, IsResultRun = false; // the latter: only the end of the battle tells
    bool HasSuccess = false;                  // a side task, which ends nothing

    std::string Label() const override { return "task " + ToText(item.taskName); }

  protected:
    virtual void OnAiDead(Ref<AIBase>, Ref<IHitObject>, const std::vector<KillWayInfo>&) {}

  private:
    void HearDeath(Ref<AIBase> ai, Ref<IHitObject> part, const std::vector<KillWayInfo>& ways);
};

using TaskKinds = Registry<GameTaskItem, const TaskItem&>; // by TaskID

std::string GetDescription(const TaskItem& item, bool& showNmuber); // before it runs

} // namespace game
