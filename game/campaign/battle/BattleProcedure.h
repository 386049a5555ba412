// Keeps track of a level's current node. Unused: `MissionBattle` does so itself.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "game/campaign/CampaignEvents.h"
#include "game/core/EventCenter.h"
#include "game/data/levels/LevelInfo.h"

namespace game {

class EventReader {
  public:
    using Node = std::shared_ptr<const NodeInfo>;
    std::vector<Node> allEvent;

    void OnRestart(const std::shared_ptr<const LevelInfo>& level) {
        allEvent.clear();
        for (const NodeInfo& node : level->nodeInfos) allEvent.emplace_back(level, &node);
        if (!allEvent.empty()) SetCurrEvent(allEvent.front());
    }
    const Node& currEvent() const { return currentNode_; }
    void SetCurrEvent(Node node) {
        currentNode_ = std::move(node);
        EventCenter::Dispatch(ConstKey::Event_ChangeCurrentEvent, currentNode_);
    }
    void Skip(Node nextNode) {
        if (currentNode_) SetCurrEvent(std::move(nextNode));
    }
    void Next() {}

  private:
    Node currentNode_; // the current node
};

class BattleProcedure {
  public:
    EventReader eventCtrl;
    void OnRestart(const std::shared_ptr<const LevelInfo>& level) { eventCtrl.OnRestart(level); }
    void OnComplete(std::function<void()> onComplete) {
        completionCallbacks_.push_back(std::move(onComplete));
    }
    void End() { // calls the functions that were passed to `OnComplete`, and removes them
        for (const auto& onComplete : std::exchange(completionCallbacks_, {})) onComplete();
    }

  private:
    std::vector<std::function<void()>> completionCallbacks_;
};

} // namespace game
