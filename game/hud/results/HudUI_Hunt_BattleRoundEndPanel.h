// What a turn was worth, animal by animal. It stays until the kills have been seen again or somebody taps on
// it, then lets the match go on.
#pragma once

#include <map>

#include "engine/ui/controls/ScrollArea.h"
#include "game/hud/Owed.h"
#include "game/hud/panels/HudUI_Hunt_GamePanel.h"
#include "game/hud/results/BattleRoundEndCell.h"
#include "game/ui/widgets/ListRows.h"

namespace game {

class HudUI_Hunt_BattleEndPanel;

class HudUI_Hunt_BattleRoundEndPanel : public engine::Component {
  public:
    Ref<HudUI_Hunt_GamePanel> GamePanel; // the HUD's own bar counts along
    Ref<HudUI_Hunt_BattleEndPanel> BattleEndPanel;
    Ref<game::BattleRoundEndCell> BattleRoundEndCell;
    Ref<SceneObject> CellParent;
    Ref<ScrollArea> ScrollRect;
    Ref<Image> Icon1, Icon2;
    Ref<Text> TextName1, TextName2, TextHuntScore3, TextHuntScore4, TextRound, TurnOver;
    Ref<TextFlash> TextHuntScore1, TextHuntScore2, AllScore; // the match's scores; this turn's
    Ref<SceneObject> GuideAIScore, GuideLead;                // the rival's half, and how far he is behind
    Ref<Image> TurnIcon, TurnEdge, TurnIconEdge;             // who shot
    Ref<Text> Plus, BeforeNum, OtherLabel, OtherNum, LeadLabel, LeadNum;
    Ref<SceneObject> TapHint; // who has read enough needn't wait
    Color PlayerColor, RivalColor, GainColor;

    void InitData(const std::vector<AiHitShootInfo>& animals, std::function<void()> onClose);
    // The tutorial's turn leads on to the match's result, and the match never hears of it.
    void GuideInitData(const std::vector<AiHitShootInfo>& animals);

    void OnCreated() override;
    void OnDisabled() override { close_.Give(); } // whoever has hidden it

    REFLECT(HudUI_Hunt_BattleRoundEndPanel, engine::Component, GamePanel, BattleEndPanel, BattleRoundEndCell,
            CellParent, ScrollRect, Icon1, Icon2, TextName1, TextName2, TextHuntScore3, TextHuntScore4,
            TextRound, TurnOver, TextHuntScore1, TextHuntScore2, AllScore, GuideAIScore, GuideLead, TurnIcon,
            TurnEdge, TurnIconEdge, Plus, BeforeNum, OtherLabel, OtherNum, LeadLabel, LeadNum, PlayerColor,
            RivalColor, GainColor, TapHint)

  private:
    void Open(const std::vector<AiHitShootInfo>& animals);
    void ShowHunters();
    void ShowAnimals(const std::vector<AiHitShootInfo>& animals);
    void CountScore(int score);
    void CloseForm(); // one kill has been seen
    Routine Close(float seconds);
    Routine GiveUpWaiting();
    Routine EndAtATap();
    void ReportTurn() const;

    ListRows<game::BattleRoundEndCell> cells_{BattleRoundEndCell, CellParent};
    Owed close_;
    RoutineHandle closing_, tap_;
    int kills_ = 0; // to be seen again
    struct Lesson { // the tutorial's shot, for the match's result
        int score = 0, precision = 0;
        E_ShootEvaluate evaluate{};
    };
    std::optional<Lesson> lesson_;
};

} // namespace game
