// Shown before the first turn: the animals of the ground, then the dice that decide who begins. Their numbers
// were chosen when the search for a rival began; this window only shows them. When it closes, the match goes
// on.
#include "engine/base/Log.h"
#include "engine/frame/Routine.h"
#include "game/battle/BattleHuntController.h"
#include "game/data/config/WorldTables.h"
#include "game/hud/GuaranteedCallback.h"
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
    // The fewer animals, the larger the cells.
    std::vector<Ref<HudUI_Hunt_AnimalsCell>> FewCells, Cells, CrowdCells;
    Ref<SceneObject> Few, Many, Crowd;
    Ref<SceneObject> TipsPanel;
    Ref<game::HudUI_Hunt_DicePanel> HudUI_Hunt_DicePanel;

    void Refresh(const WinArgs& args) override { // the window opens
        UIViewBase::Refresh(args);
        // The ground's scene plays its own sounds from now on.
        AudioManager::Instance().StopLayer(EAudioLayer::Environment);
        onClose_ = GuaranteedCallback([] { Hunt().SetIsPlayerRound(Hunt().IsPlayerRound); });
        TipsPanel->SetActive(true);
        HudUI_Hunt_DicePanel->object->SetActive(false);
        introRoutine_.Stop();
        introRoutine_ = StartRoutine(this, PlayIntro());
        ShowPrey();
        StartRoutine(this, PreparePictures(object)); // including those of the dice
    }
    void OnPhysicalBack() override {}               // the back key does nothing
    void OnDisabled() override { onClose_.Call(); } // also if other code closes the window

    REFLECT(HudUI_Hunt_AnimTipsPanel, UIViewBase, FewCells, Cells, CrowdCells, Few, Many, Crowd, TipsPanel,
            HudUI_Hunt_DicePanel)

  private:
    void ShowPrey() { // the ground's species, in cells that fit their number
        for (const Ref<SceneObject>& page : {Few, Many, Crowd}) page->SetActive(false);
        const auto& ground = Hunt().HuntingGround;
        if (!ground) return Log::Error("HudUI_Hunt_AnimTipsPanel: no ground to hunt on");
        const size_t speciesCount = HudUI_Hunt_AnimalsCell::PreyOf(*ground).size();
        const bool fitsFewCells = speciesCount <= FewCells.size(),
                   needsCrowdCells = speciesCount > Cells.size();
        (fitsFewCells ? Few : needsCrowdCells ? Crowd : Many)->SetActive(true);
        HudUI_Hunt_AnimalsCell::ShowPrey(*ground, fitsFewCells      ? FewCells
                                                  : needsCrowdCells ? CrowdCells
                                                                    : Cells);
    }

    Routine PlayIntro() {
        co_await Seconds(2);
        Appear(TipsPanel, false);
        co_await Seconds(0.5f);
        Appear(HudUI_Hunt_DicePanel, true);
        co_await HudUI_Hunt_DicePanel->Throw();
        CloseSelf();
        onClose_.Call();
    }

    GuaranteedCallback onClose_;
    RoutineHandle introRoutine_;
};

REGISTER_COMPONENT(HudUI_Hunt_AnimTipsPanel)

} // namespace
} // namespace game
