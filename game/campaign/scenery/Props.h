// Battle controller that keeps the props of a level. Each node of a level file can list props in
// `propsInfo`, with the events that they send and receive. The props of a node also stay in the next ones.
// `propsInfo` still uses the structs of the level format from before `LevelInfo`, in the namespace `Older`.
//
//     if (Ref<PropsModel> lamp = BattleController::Instance().GetCtrl<Props>()->Get(3)) …
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "game/battle/BattleController.h"
#include "game/campaign/scenery/PropsModel.h"

namespace game {

class Props : public IBattleCtrl {
  public:
    ~Props() override { Clear(); }

    Ref<PropsModel> Get(int ID) const; // null if neither the current node nor an earlier one lists it
    void Change(const Older::PropsInfoItem& propEntry);
    void Clear();

    void StartBattle(const LevelInfo& level) override;
    void OnRestart(const LevelInfo&) override { Clear(); }
    void OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node) override;
    void OnExit(OutGameStation) override { Clear(); }

  private:
    std::map<int, std::unique_ptr<PropsModel>> propsByID_;
    std::vector<std::vector<Older::PropsInfoItem>> propEntriesByNode_;
};

} // namespace game
