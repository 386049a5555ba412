// Battle controller that runs the tasks of each node.
#pragma once

#include "game/battle/BattleController.h"
#include "game/campaign/battle/BattleTaskInfo.h"

namespace game {

class BattleTaskCtrl : public IBattleCtrl, public Object {
  public:
    ~BattleTaskCtrl() override { Dispose(); }

    std::vector<std::unique_ptr<BattleTaskInfo>> battleTaskInfos; // one for each node
    BattleTaskInfo* CurBattleTaskInfo = nullptr;
    BattleTaskInfo::List failedTasks, SuccessedTasks, BranchTasks;
    bool IsGameResult = false;

    void Init(const LevelInfo& level);
    std::string CurNodeTitle() const;
    std::string CurNodeDescrip() const;
    BattleTaskInfo::List GetCurNodeTaskItems() const; // the side tasks
    bool IsBranchTarget(int /*UID*/) const { return false; }
    void AddSuccessedTask(std::shared_ptr<GameTaskItem> task) { SuccessedTasks.push_back(std::move(task)); }
    void AddFailedTask(std::shared_ptr<GameTaskItem> task) { failedTasks.push_back(std::move(task)); }

    void OnStartTask();
    void ResetTask() { OnStartTask(); }
    void Begain();
    void Update();   // call it every frame; `CurBattleTaskInfo` then tells whether the node is won or lost
    void NextNode(); // wins the node, whatever its tasks are
    void FailNode(); // loses the node, because its time is up
    void EndGame() { GameEnd(); }
    void GameEnd();
    void Dispose();

    void OnRestart(const LevelInfo& level) override { Init(level); }
    void OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node) override;
    void OnTaskResult(bool isWon) override;
    void OnExit(OutGameStation) override { Dispose(); }

  private:
    void EndNodeIfTaskFailed();
};

} // namespace game
