// Before the first shot: which animals live on this ground, then the dice that decide who begins. They were
// thrown when the rivals met; this window only shows it, and lets the match go on when it closes.
#include "engine/base/Log.h"
#include "engine/frame/Routine.h"
#include "game/battle/BattleHuntController.h"
#include "game/data/config/WorldTables.h"
#include "game/hud/Owed.h"
#include "game/hud/panels/HudUI_Hunt_AnimalsCell.h"
#include "game/hud/panels/HudUI_Hunt_DicePanel.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {
namespace {

class HudUI_Hunt_AnimTipsPanel : public UIViewBase {
  public:
    std::vector<Ref<HudUI_Hunt_AnimalsCell>> FewCells, Cells, CrowdCells; // the fewer, the larger
    Ref<SceneObject> Few, Many, Crowd;
    Ref<SceneObject> TipsPanel;
    Ref<game::HudUI_Hunt_DicePanel> HudUI_Hunt_DicePanel;

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        AudioManager::Instance().StopLayer(EAudioLayer::Environment); // now the land is there to be heard
        begin_ = Owed([] { Hunt().SetIsPlayerRound(Hunt().IsPlayerRound); });
        TipsPanel->SetActive(true);
        HudUI_Hunt_DicePanel->object->SetActive(false);
        running_.Stop();
        running_ = StartRoutine(this, Play());
        ShowPrey();
        StartRoutine(this, MeetPictures(object)); // the dice's, too
    }
    void OnPhysicalBack() override {}
    void OnDisabled() override { begin_.Give(); } // whatever has closed it

    REFLECT(HudUI_Hunt_AnimTipsPanel, UIViewBase, FewCells, Cells, CrowdCells, Few, Many, Crowd, TipsPanel,
            HudUI_Hunt_DicePanel)

  private:
    void ShowPrey() {
        for (const Ref<SceneObject>& page : {Few, Many, Crowd}) page->SetActive(false);
        const auto& ground = Hunt().HuntingGround;
        if (!ground) return Log::Error("HudUI_Hunt_AnimTipsPanel: no ground to hunt on");
        const size_t kinds = HudUI_Hunt_AnimalsCell::PreyOf(*ground).size();
        const bool isFew = kinds <= FewCells.size(), isCrowd = kinds > Cells.size();
        (isFew ? Few : isCrowd ? Crowd : Many)->SetActive(true);
        HudUI_Hunt_AnimalsCell::ShowPrey(*ground, isFew ? FewCells : isCrowd ? CrowdCells : Cells);
    }

    Routine Play() {
        co_await Seconds(2);
        Appear(TipsPanel, false);
        co_await Seconds(0.5f);
        Appear(HudUI_Hunt_DicePanel, true);
        co_await HudUI_Hunt_DicePanel->Throw();
        CloseSelf();
        begin_.Give();
    }

    Owed begin_;
    RoutineHandle running_;
};

REGISTER_COMPONENT(HudUI_Hunt_AnimTipsPanel)

} // namespace
} // namespace game
