// The result of a turn, animal by animal. When all kill replays have ended, or the player taps, the panel
// closes and the match goes on.
#pragma once

#include <map>

#include "engine/ui/controls/ScrollArea.h"
#include "game/hud/GuaranteedCallback.h"
#include "game/hud/panels/HudUI_Hunt_GamePanel.h"
#include "game/hud/results/BattleRoundEndCell.h"
#include "game/ui/widgets/ListRows.h"

namespace game {

class HudUI_Hunt_BattleEndPanel;

class HudUI_Hunt_BattleRoundEndPanel : public Component {
  public:
    Ref<HudUI_Hunt_GamePanel> GamePanel; // the HUD's top bar, which gets the new scores, too
    Ref<HudUI_Hunt_BattleEndPanel> BattleEndPanel;
    Ref<game::BattleRoundEndCell> BattleRoundEndCell;
    Ref<SceneObject> CellParent;
    Ref<ScrollArea> ScrollRect;
    Ref<Image> Icon1, Icon2;
    Ref<Text> TextName1, TextName2, TextHuntScore3, TextHuntScore4, TextRound, TurnOver;
    Ref<TextFlash> TextHuntScore1, TextHuntScore2, AllScore; // scores of the match; score of this turn
    Ref<SceneObject> GuideAIScore, GuideLead;    // the rival's score and the lead; hidden in the tutorial
    Ref<Image> TurnIcon, TurnEdge, TurnIconEdge; // portrait of the hunter who shot, and its frames
    Ref<Text> Plus, BeforeNum, OtherLabel, OtherNum, LeadLabel, LeadNum;
    Ref<SceneObject> TapHint; // tells the player that a tap closes the panel
    Color PlayerColor, RivalColor, GainColor;

    void InitData(const std::vector<AiHitShootInfo>& animalRecords, std::function<void()> onClose);
    // Shows the result of the tutorial's turn, and opens `BattleEndPanel` afterwards. Takes no callback,
    // because the tutorial has only this turn.
    void GuideInitData(const std::vector<AiHitShootInfo>& animalRecords);

    void OnCreated() override;
    void OnDisabled() override { onClose_.Call(); } // also if other code hides the panel

    REFLECT(HudUI_Hunt_BattleRoundEndPanel, Component, GamePanel, BattleEndPanel, BattleRoundEndCell,
            CellParent, ScrollRect, Icon1, Icon2, TextName1, TextName2, TextHuntScore3, TextHuntScore4,
            TextRound, TurnOver, TextHuntScore1, TextHuntScore2, AllScore, GuideAIScore, GuideLead, TurnIcon,
            TurnEdge, TurnIconEdge, Plus, BeforeNum, OtherLabel, OtherNum, LeadLabel, LeadNum, PlayerColor,
            RivalColor, GainColor, TapHint)

  private:
    void ShowTurnResult(const std::vector<AiHitShootInfo>& animalRecords);
    void ShowHunters();
    void ShowAnimals(const std::vector<AiHitShootInfo>& animalRecords);
    void AddTurnScore(int turnScore);
    void CloseForm(); // called after each kill replay; closes the panel after the last one
    Routine Close(float delay);
    Routine CloseAfterTimeout();
    Routine CloseOnTap();
    void ReportTutorialSteps() const;

    ListRows<game::BattleRoundEndCell> animalCells_{BattleRoundEndCell, CellParent};
    GuaranteedCallback onClose_;
    RoutineHandle closeRoutine_, closeOnTapRoutine_;
    int pendingReplayCount_ = 0; // number of kill replays to wait for
    struct TutorialResult {      // the tutorial's result, for `BattleEndPanel`
        int score = 0, precision = 0;
        E_ShootEvaluate verdict{};
    };
    std::optional<TutorialResult> tutorialResult_;
};

} // namespace game
