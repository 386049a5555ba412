// The side of a battle that keeps the props of its nodes. Each node of a level file may say in `propsInfo`
// what stands there, what it tells and what it hears; what one node brought is there in the next ones, too.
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

    Ref<PropsModel> Get(int ID) const; // none when no node has named it
    void Change(const Older::PropsInfoItem& info);
    void Clear();

    void StartBattle(const LevelInfo& level) override;
    void OnRestart(const LevelInfo&) override { Clear(); }
    void OnNextEvent(const NodeInfo* last, const NodeInfo& node) override;
    void OnExit(OutGameStation) override { Clear(); }

  private:
    std::map<int, std::unique_ptr<PropsModel>> props_;
    std::vector<std::vector<Older::PropsInfoItem>> nodes_; // what each node says
};

} // namespace game
