// The tasks of one node, and their progress.
#pragma once

#include "game/campaign/levels/GameTaskItem.h"

namespace game {

class BattleTaskInfo : public Object {
  public:
    explicit BattleTaskInfo(const NodeInfo& node);

    const NodeInfo& nodeInfo; // belongs to the level, which outlives this object
    using List = std::vector<std::shared_ptr<GameTaskItem>>;
    List taskSuccessList; // the first completed one wins the node
    List taskFaildList;   // the first failed one loses it; `BattleTaskCtrl` checks them
    List taskBranchList;  // side tasks, which only earn rewards
    bool IsSuccess = false, IsFail = false, IsEnd = false;
    std::shared_ptr<GameTaskItem> faildTaskItem; // the failed task that ended the node

    void ResetTask();    // starts each task that hasn't started yet
    void Begain();       // starts the tasks, and the node's sounds
    void OnGameUpdate(); // call it every frame; does nothing before `Begain` and after `OnNodeEnd`
    void OnNodeEnd();    // ends the tasks, except those of the whole battle
    void End();          // ends all tasks, at the end of the battle
    // Takes over the tasks of the whole battle.
    void TransmitGlobalTask(const BattleTaskInfo& previousNodeTasks);

  private:
    void PlayNodeSounds() const;
    bool isRunning_ = false;
};

} // namespace game
