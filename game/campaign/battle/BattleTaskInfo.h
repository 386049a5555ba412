// What is asked of the hunter in one node, and how far he is.
#pragma once

#include "game/campaign/levels/GameTaskItem.h"

namespace game {

class BattleTaskInfo {
  public:
    explicit BattleTaskInfo(const NodeInfo& node);
    ~BattleTaskInfo();

    using List = std::vector<std::shared_ptr<GameTaskItem>>;
    List taskSuccessList; // the first one that is done wins the node,
    List taskFaildList;   // the first one that fails loses it,
    List taskBranchList;  // and these only pay

    void Begain();
    void OnGameUpdate(); // in each frame, until `IsEnd`
    bool IsEnd() const { return IsSuccess || IsFail; }
    bool IsSuccess = false, IsFail = false;

  private:
    const bool asksNothing_; // such a node is won as soon as it is set up
};

} // namespace game
