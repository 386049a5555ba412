// The last panel of a match: what both hunters won or lost, the player's progress on the ground, and the
// chest. It only shows the changes; they were saved before.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"
#include "game/battle/Settlement.h"
#include "game/hud/GuaranteedCallback.h"
#include "game/ui/widgets/TextFlash.h"

namespace game {

class HuntChat;
class UIBtnBase;

class HudUI_Hunt_GmaeFinalPanel : public Component {
  public:
    Ref<Text> PlayerName, PlayerAddScoer, PlayerAddMoney, AIName, AIAddScoer, AIAddMoney;
    Ref<SceneObject> PlayerAddScoerObj, PlayerAddMoneyObj, AIAddScoerObj, AIAddMoneyObj;
    Ref<TextFlash> PlayerAllScoer, AIAllScoer;
    Ref<Image> PlayerIcon, AIIcon;
    Ref<SceneObject> PlayerAddAwardBox; // the chest that was won
    Ref<SceneObject> NoRoom;            // says that there was no free slot for a chest
    Ref<Image> AwardBoxIcon, AIAwardBoxIcon;
    Ref<Text> AwardBoxName;
    std::vector<Ref<SceneObject>> PlayerWinEffect, AIWinEffect;
    Ref<Text> RivalWins;
    Ref<Image> PlayerStar, AIStar; // in front of the change of the score
    Color GainColor, LossColor;
    Ref<SceneObject> Draw;
    Ref<SceneObject> CloseClick; // closes the panel; appears a little later
    std::vector<Ref<SceneObject>> ClosePanels;
    Ref<Text> Word; // the rival's last comment
    Ref<Text> CurChapter, CurChapterName, WinAdd, LoseDif, SliderNum;
    Ref<Slider> Slider;
    Ref<SceneObject> Next, AllOpen; // the next ground to unlock; shown if all are unlocked
    Ref<Text> NextName, NextScore;
    Ref<SceneObject> Opened; // shown instead if this match has unlocked a ground
    Ref<Text> OpenedName, OpenedPrize;
    Ref<UIBtnBase> AgainBtn;
    Ref<SceneObject> Qipao; // the rival's answer to `AgainBtn`
    Ref<Text> QipaoText;
    Ref<HuntChat> Chat;

    void InitData(std::function<void()> onClose);
    void Close();
    void AgainClick();

    void OnDisabled() override;

    REFLECT(HudUI_Hunt_GmaeFinalPanel, Component, PlayerName, PlayerAddScoer, PlayerAddMoney, AIName,
            AIAddScoer, AIAddMoney, PlayerAddScoerObj, PlayerAddMoneyObj, AIAddScoerObj, AIAddMoneyObj,
            PlayerAllScoer, AIAllScoer, PlayerIcon, AIIcon, PlayerAddAwardBox, NoRoom, AwardBoxIcon,
            AIAwardBoxIcon, AwardBoxName, PlayerWinEffect, AIWinEffect, RivalWins, PlayerStar, AIStar,
            GainColor, LossColor, Draw, CloseClick, ClosePanels, Word, CurChapter, CurChapterName, WinAdd,
            LoseDif, SliderNum, Slider, Next, AllOpen, NextName, NextScore, Opened, OpenedName, OpenedPrize,
            AgainBtn, Qipao, QipaoText, Chat, Close, AgainClick)

  private:
    Color GainOrLossColor(const std::string& changeText) const;
    void ShowGround(const HuntingGround& ground, int oldScore); // the bar grows from `oldScore`
    void ShowChest(MatchResult result);
    Routine AnimateScores(Settlement settlement);
    Routine ShowCloseButton();

    GuaranteedCallback onClose_;
};

} // namespace game
