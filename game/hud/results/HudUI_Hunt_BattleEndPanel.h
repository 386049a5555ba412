// The result of a match, round by round. `HudUI_Hunt_GmaeFinalPanel` follows, and shows what was won.
#pragma once

#include "engine/frame/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/hud/GuaranteedCallback.h"
#include "game/hud/results/HudUI_Hunt_GmaeFinalPanel.h"
#include "game/hud/results/RoundScores.h"
#include "game/ui/widgets/ListRows.h"

namespace game {

// A picture of an animal with its name.
class HudUI_Hunt_MonsterIcon : public Component {
  public:
    Ref<Image> MonsterIcon;
    Ref<Text> MonsterName;
    REFLECT(HudUI_Hunt_MonsterIcon, Component, MonsterIcon, MonsterName)
};

// An animal of a round, with the result of each hunter.
class HudUI_Hunt_ruondCell : public Component {
  public:
    std::shared_ptr<Sprite> PerfectKill, OneShootKill, Kill, NotKill;
    Ref<Text> PlayerScoer, AIScoer, PrayName;
    Ref<Image> PlayerKillImage, PlayerIcon, AIKillImage, AIIcon, PrayIcon;
    std::vector<Ref<SceneObject>> GuideAIInfo; // the rival's half; hidden in the tutorial

    void Show(const RoundLine& line);

    REFLECT(HudUI_Hunt_ruondCell, Component, PerfectKill, OneShootKill, Kill, NotKill, PlayerScoer, AIScoer,
            PrayName, PlayerKillImage, PlayerIcon, AIKillImage, AIIcon, PrayIcon, GuideAIInfo)

  private:
    const std::shared_ptr<Sprite>& VerdictIcon(E_ShootEvaluate verdict) const;
};

class RoundCellParent : public Component {
  public:
    Ref<HudUI_Hunt_ruondCell> Cell;
    Ref<SceneObject> CellParent;

    void Show(const std::vector<RoundLine>& lines, float lineHeight);

    REFLECT(RoundCellParent, Component, Cell, CellParent)

  private:
    ListRows<HudUI_Hunt_ruondCell> Cells{Cell, CellParent}; // a line for each animal
};

// A round. Its list of animals can be unfolded.
class HudUI_Hunt_BattleEndCell : public Component {
  public:
    Ref<Text> PlayerScoer, AIScoer, Round;
    Ref<Image> PlayerIcon, AIIcon;
    std::vector<Ref<SceneObject>> GuideAIInfo;
    Ref<SceneObject> MonsterIconContent;
    Ref<HudUI_Hunt_MonsterIcon> MonsterIconCell;
    Ref<game::RoundCellParent> RoundCellParent;
    Ref<RectTransform> CellRect; // the list of animals
    Ref<Transform> ZhedieArror;
    float CellParentHeight = 200; // height of a line
    float BattleEndCellRectHeight = 330;
    float ZhedieSpeed = 1000; // canvas units a second

    void Show(const RoundScores& round, int roundIndex);
    void ShowRuondCellList();

    REFLECT(HudUI_Hunt_BattleEndCell, Component, PlayerScoer, AIScoer, Round, PlayerIcon, AIIcon, GuideAIInfo,
            MonsterIconContent, MonsterIconCell, RoundCellParent, CellRect, ZhedieArror, CellParentHeight,
            BattleEndCellRectHeight, ZhedieSpeed, ShowRuondCellList)

  private:
    ListRows<HudUI_Hunt_MonsterIcon> animalIcons_{MonsterIconCell, MonsterIconContent}; // one for each animal
    Tween foldTween_;
    float unfoldedHeight_ = 0;
    bool roundCellParentIsShow = false; // the list is unfolded
};

class HudUI_Hunt_BattleEndPanel : public Component {
  public:
    Ref<Text> PlayerName, PlayerScoer, PlayerAllScoer, AIName, AIScoer, AIAllScoer;
    Ref<Image> PlayerIcon, AIIcon;
    Ref<Text> Title;                                // who has won
    std::vector<Ref<SceneObject>> PlayerWin, AIWin; // marks of the winner
    Ref<SceneObject> GuideAIInfo, ChatBtn2;         // the rival's half; the button that opens the chat
    Ref<HudUI_Hunt_BattleEndCell> BattleEndCell;
    Ref<SceneObject> CellParent;
    Ref<HudUI_Hunt_GmaeFinalPanel> GmaeFinalPanel;

    void InitData(const std::vector<HuntRoundInfo>& rounds, std::function<void()> onClose);
    // The result of the tutorial: one animal, no rival, and nothing to win.
    void GuideInitData(int killScore, int precisionScore, E_ShootEvaluate verdict);
    void Close();

    // Does nothing after `Close`, which passes the callback on to the next panel.
    void OnDisabled() override { onClose_.Call(); }

    REFLECT(HudUI_Hunt_BattleEndPanel, Component, PlayerName, PlayerScoer, PlayerAllScoer, AIName, AIScoer,
            AIAllScoer, PlayerIcon, AIIcon, Title, PlayerWin, AIWin, GuideAIInfo, ChatBtn2, BattleEndCell,
            CellParent, GmaeFinalPanel, Close)

  private:
    void ShowResult(MatchResult result);

    ListRows<HudUI_Hunt_BattleEndCell> battleEndCells{BattleEndCell, CellParent}; // one for each round
    GuaranteedCallback onClose_;
};

} // namespace game
