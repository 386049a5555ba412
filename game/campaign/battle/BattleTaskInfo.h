// What is asked of the hunter in one node, and how far he is.
#pragma once

#include "game/campaign/levels/GameTaskItem.h"

namespace game {

class BattleTaskInfo : public engine::Object {
  public:
    explicit BattleTaskInfo(const NodeInfo& node);

    const NodeInfo& nodeInfo; // of the level, which outlives this
    using List = std::vector<std::shared_ptr<GameTaskItem>>;
    List taskSuccessList; // the first one that is done wins the node,
    List taskFaildList;   // what loses it: the battle looks at them,
    List taskBranchList;  // and these only pay
    bool IsSuccess = false, IsFail = false, IsEnd = false;
    std::shared_ptr<GameTaskItem> faildTaskItem; // that lost it

    void ResetTask();    // begins each task that hasn't begun
    void Begain();       // these, and the node's sounds
    void OnGameUpdate(); // in each frame; nothing before `Begain`, and after the node's end
    void OnNodeEnd();    // tasks of the whole battle go on
    void End();          // of the battle
    void TransmitGlobalTask(const BattleTaskInfo& previous);

  private:
    void PlaySounds() const;
    bool isRunning_ = false;
};

} // namespace game
