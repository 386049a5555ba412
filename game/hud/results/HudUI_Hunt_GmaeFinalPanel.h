// The last picture of a match: what it changed for both hunters, how far the player is on this ground, and
// the chest that was won. All of it was settled before; this is for the eye.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"
#include "game/battle/Settlement.h"
#include "game/hud/Owed.h"
#include "game/ui/widgets/TextFlash.h"

namespace game {

class HuntChat;
class UIBtnBase;

class HudUI_Hunt_GmaeFinalPanel : public engine::Component {
  public:
    Ref<Text> PlayerName, PlayerAddScoer, PlayerAddMoney, AIName, AIAddScoer, AIAddMoney;
    Ref<SceneObject> PlayerAddScoerObj, PlayerAddMoneyObj, AIAddScoerObj, AIAddMoneyObj;
    Ref<TextFlash> PlayerAllScoer, AIAllScoer;
    Ref<Image> PlayerIcon, AIIcon;
    Ref<SceneObject> PlayerAddAwardBox; // the chest,
    Ref<SceneObject> NoRoom;            // or why none was won
    Ref<Image> AwardBoxIcon, AIAwardBoxIcon;
    Ref<Text> AwardBoxName;
    std::vector<Ref<SceneObject>> PlayerWinEffect, AIWinEffect;
    Ref<Text> RivalWins;
    Ref<Image> PlayerStar, AIStar; // before the change of a score
    Color GainColor, LossColor;
    Ref<SceneObject> Draw;
    Ref<SceneObject> CloseClick; // a little later
    std::vector<Ref<SceneObject>> ClosePanels;
    Ref<Text> Word; // of the rival
    Ref<Text> CurChapter, CurChapterName, WinAdd, LoseDif, SliderNum;
    Ref<engine::Slider> Slider;
    Ref<SceneObject> Next, AllOpen; // the ground that opens next, or that there is none
    Ref<Text> NextName, NextScore;
    Ref<SceneObject> Opened; // in their place: the ground that this hunt has opened
    Ref<Text> OpenedName, OpenedPrize;
    Ref<UIBtnBase> AgainBtn;
    Ref<SceneObject> Qipao; // the answer to "again"
    Ref<Text> QipaoText;
    Ref<HuntChat> Chat;

    void InitData(std::function<void()> onClose);
    void Close();
    void AgainClick();

    void OnDisabled() override;

    REFLECT(HudUI_Hunt_GmaeFinalPanel, engine::Component, PlayerName, PlayerAddScoer, PlayerAddMoney, AIName,
            AIAddScoer, AIAddMoney, PlayerAddScoerObj, PlayerAddMoneyObj, AIAddScoerObj, AIAddMoneyObj,
            PlayerAllScoer, AIAllScoer, PlayerIcon, AIIcon, PlayerAddAwardBox, NoRoom, AwardBoxIcon,
            AIAwardBoxIcon, AwardBoxName, PlayerWinEffect, AIWinEffect, RivalWins, PlayerStar, AIStar,
            GainColor, LossColor, Draw, CloseClick, ClosePanels, Word, CurChapter, CurChapterName, WinAdd,
            LoseDif, SliderNum, Slider, Next, AllOpen, NextName, NextScore, Opened, OpenedName, OpenedPrize,
            AgainBtn, Qipao, QipaoText, Chat, Close, AgainClick)

  private:
    Color ColorOf(const std::string& change) const;
    void ShowGround(const HuntingGround& ground, int before); // the score that the bar grows from
    void ShowChest(MatchResult result);
    Routine CountScores(Settlement settled);
    Routine ShowClose();

    Owed close_;
};

} // namespace game
