// The HUD of a hunt. The match controls it through battle/HuntHud.h. Both hunters aim through its input.
// While the HUD shows a banner, a shot or a result, masks catch all touches.
#pragma once

#include "game/battle/HuntHud.h"
#include "game/hud/GuaranteedCallback.h"
#include "game/hud/HuntChat.h"
#include "game/hud/panels/HudUI_Hunt_GamePanel.h"
#include "game/hud/panels/HudUI_Hunt_LessonPanel.h"
#include "game/hud/panels/TipPanels.h"
#include "game/hud/results/HudUI_Hunt_BattleEndPanel.h"
#include "game/hud/results/HudUI_Hunt_BattleRoundEndPanel.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

class Buff;

class UIHud_Hunt : public UIViewBase, public HuntHud {
  public:
    Ref<SceneObject> InputContent; // its first child is the aiming input
    Ref<HudUI_Hunt_GamePanel> GamePanel;
    Ref<HudUI_Hunt_RoundTipsPanel> RoundPanel;
    Ref<HudUI_Hunt_WeaponTipsPanel> WeaponTipsPanel;
    Ref<HudUI_Hunt_ShotTipsPanel> ShotTipsPanel;
    Ref<HudUI_Hunt_BattleRoundEndPanel> BattleRoundEndPanel;
    Ref<HudUI_Hunt_BattleEndPanel> BattleEndPanel;
    Ref<HudUI_Hunt_LessonPanel> LessonPanel;
    Ref<SceneObject> BattleStartObj;
    Ref<HuntChat> Chat;
    // These masks catch all touches: `Mask` while a shot flies and after the time is up, `ShootMask` while a
    // banner or a result is shown, and `AIRoundShowMask` in the rival's turn.
    Ref<SceneObject> Mask, ShootMask, AIRoundShowMask;
    Ref<SceneObject> KillPrayMask; // dims the picture around a kill

    // ---- Called by the match ----
    Ref<AimInput> Input() override;
    void OnGamePlace(E_RunPlace turnPosition, std::function<void()> onFinished) override;
    void ShowTimeEndTips(const std::string& text) override;
    void ShowInputContent(bool isShow) override;
    void ShowKillPrayMask(bool isShow) override;
    void ShowShotTips(const HuntShootMath& trajectory, const HuntShootScore& shotResult,
                      E_ShootEvaluate verdict) override;
    void ShowBattleRoundEndPanel(const HuntRoundInfo& round, E_Role role,
                                 std::function<void()> onClose) override;
    void ShowBattleEndPanel(const std::vector<HuntRoundInfo>& rounds, std::function<void()> onClose) override;

    void AIRoundShowMaskClick();
    void ChatShow() { Chat->ChatShow(); } // also called by a button of the match's result

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override { OnPause(); } // the back key doesn't leave a match
    void CloseAll(bool includeScroll);            // hides the whole HUD
    void OpenAll() { object->SetActive(true); }

    REFLECT(UIHud_Hunt, UIViewBase, InputContent, GamePanel, RoundPanel, WeaponTipsPanel, ShotTipsPanel,
            BattleRoundEndPanel, BattleEndPanel, LessonPanel, BattleStartObj, Chat, Mask, ShootMask,
            AIRoundShowMask, KillPrayMask, AIRoundShowMaskClick, ChatShow)

  private:
    void OnPause();
    Routine ShowRoundTips(bool isRobotTurn, int roundNumber, GuaranteedCallback onFinished);
    Routine ShowTutorialStart(GuaranteedCallback onFinished);
    void ShowRifleCard(bool isShow);

    void OnAddBuff(Ref<Buff> buff);
    void OnRemoveBuff(Ref<Buff> buff);
    void OnStartTimeline(bool isPlaying);
    void OnTurnBegins(bool);
    void OnTimeOut();
    void OnRoundSwitch(bool isTurnOver);
    void OnChat(E_AIChatState reason, bool isPlayerTurn, float ring, bool isPlayerBehind, bool hasPlayerLost);

    bool isTurnRunning_ = false;
};

} // namespace game
