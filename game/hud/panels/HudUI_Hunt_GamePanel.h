// The top bar of a hunt, with both hunters, their scores, the round and the clock. Also shows the bullets of
// the hunter whose turn it is, and notices below the bar.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"
#include "game/ui/widgets/TextFlash.h"

namespace game {

class Timer;

class HudUI_Hunt_GamePanel : public Component {
  public:
    Ref<Image> Icon1, Icon2;
    // Name, and total score before the match.
    Ref<Text> TextName1, TextName2, TextHuntScore3, TextHuntScore4;
    Ref<TextFlash> TextHuntScore1, TextHuntScore2; // scores of this match
    Ref<SceneObject> Rival;                        // the rival's half; hidden in the campaign
    int scorePlayer = 0, scoreRobot = 0;           // over all turns
    int curScorePlayer = 0, curScoreRobot = 0;     // the same without the hunter's latest turn
    Ref<Text> TextRound, Seconds;
    Ref<SceneObject> Clock, PlayerClock, RivalClock, RoundObj;
    Ref<Slider> Slider1, Slider2;

    Ref<SceneObject> PlayerBullet, AIBullet;  // the cards about each hunter's bullets
    std::vector<Ref<Image>> Bullet, BulletAI; // `BulletCard::slots` of these cards
    Ref<Text> BattleName, BulletCount, BulletPenetrate, BulletDamageAdd, BulletScoreAdd;
    Ref<Text> BattleNameAI, BulletCountAI, BulletPenetrateAI, BulletDamageAddAI, BulletScoreAddAI;
    Ref<Text> BulletLeftAI; // the player's number is in `GunInputUIPartBase`

    Ref<SceneObject> TimeEndTips, BlackFlyTip; // notices: the time is up; the rival is aiming
    Ref<Text> TimeEndTipsText, BlackFlyTipRText;
    Color BlackFlyTipColor, RedColor;
    Color CalmColor, LateColor; // of the clock; `LateColor` in the last seconds

    void InitData(); // call it once per match
    void RefreshRound(bool isRobotTurn, int roundNumber);
    void AddScore(int addedScore, bool isPlayer);
    void ShowBlackFlyTipEffect(); // for players who tap in the rival's turn
    void ShowTimeEndTips(const std::string& text);
    void HideNotices(); // call it after a turn, or the next one still shows them

    void OnCreated() override;
    REFLECT(HudUI_Hunt_GamePanel, Component, Icon1, Icon2, TextName1, TextName2, TextHuntScore3,
            TextHuntScore4, TextHuntScore1, TextHuntScore2, Rival, TextRound, Seconds, Clock, PlayerClock,
            RivalClock, RoundObj, Slider1, Slider2, PlayerBullet, AIBullet, Bullet, BulletAI, BattleName,
            BulletCount, BulletPenetrate, BulletDamageAdd, BulletScoreAdd, BattleNameAI, BulletCountAI,
            BulletPenetrateAI, BulletDamageAddAI, BulletScoreAddAI, BulletLeftAI, TimeEndTips, BlackFlyTip,
            TimeEndTipsText, BlackFlyTipRText, BlackFlyTipColor, RedColor, CalmColor, LateColor)

  private:
    void FillBulletCard();
    void ShowBullets(bool isPlayerTurn);
    void OnGunChanged();
    void OnBulletFired(bool isFired);
    void UpdateClock();
    void OnTimeOut();
    Routine ShowClock(bool isRobotTurn);

    std::shared_ptr<Timer> turnTimer_;
    int shownSeconds_ = 0;     // on the clock
    bool hasOtherGun_ = false; // the hunter holds another gun, which shows its own bullets
    RoutineHandle clockRoutine_;
    Tween noticePulse_; // runs while the notice is red
};

} // namespace game
