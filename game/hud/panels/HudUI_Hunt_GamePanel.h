// The top bar of a hunt and what belongs to a turn: both hunters with their scores, the round, the clock, the
// bullets of whoever shoots, and the notices below it.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"
#include "game/ui/widgets/TextFlash.h"

namespace game {

class Timer;

class HudUI_Hunt_GamePanel : public engine::Component {
  public:
    Ref<Image> Icon1, Icon2;
    // Who it is, and the score before the match.
    Ref<Text> TextName1, TextName2, TextHuntScore3, TextHuntScore4;
    Ref<TextFlash> TextHuntScore1, TextHuntScore2; // the match's
    Ref<SceneObject> Rival;                        // his half: not in the tutorial
    int scorePlayer = 0, scoreRobot = 0;           // over all turns
    int curScorePlayer = 0, curScoreRobot = 0;     // before the last one
    Ref<Text> TextRound, Seconds;
    Ref<SceneObject> Clock, PlayerClock, RivalClock, RoundObj;
    Ref<Slider> Slider1, Slider2;

    Ref<SceneObject> PlayerBullet, AIBullet; // the rows; a slot lies in its frame
    std::vector<Ref<Image>> Bullet, BulletAI;
    Ref<Text> BattleName, BulletCount, BulletPenetrate, BulletDamageAdd, BulletScoreAdd;
    Ref<Text> BattleNameAI, BulletCountAI, BulletPenetrateAI, BulletDamageAddAI, BulletScoreAddAI;
    Ref<Text> BulletLeftAI; // the player's own is his rifle's

    Ref<SceneObject> TimeEndTips, BlackFlyTip; // the time is up; the rival aims
    Ref<Text> TimeEndTipsText, BlackFlyTipRText;
    Color BlackFlyTipColor, RedColor;
    Color CalmColor, LateColor; // of the clock; the second one in its last seconds

    void InitData(); // once a match
    void RefreshRound(bool isRobot, int roundValue);
    void AddScore(int score, bool isPlayer);
    void ShowBlackFlyTipEffect(); // for an impatient finger
    void ShowTimeEndTips(const std::string& text);
    void HideNotices(); // or the next turn would begin with them

    void OnCreated() override;
    REFLECT(HudUI_Hunt_GamePanel, engine::Component, Icon1, Icon2, TextName1, TextName2, TextHuntScore3,
            TextHuntScore4, TextHuntScore1, TextHuntScore2, Rival, TextRound, Seconds, Clock, PlayerClock,
            RivalClock, RoundObj, Slider1, Slider2, PlayerBullet, AIBullet, Bullet, BulletAI, BattleName,
            BulletCount, BulletPenetrate, BulletDamageAdd, BulletScoreAdd, BattleNameAI, BulletCountAI,
            BulletPenetrateAI, BulletDamageAddAI, BulletScoreAddAI, BulletLeftAI, TimeEndTips, BlackFlyTip,
            TimeEndTipsText, BlackFlyTipRText, BlackFlyTipColor, RedColor, CalmColor, LateColor)

  private:
    void FillBullets();
    void ShowBullets(bool isPlayer);
    void OnGunChanged();
    void OnBulletFired(bool isFired);
    void OnClock();
    void OnTimeOut();
    Routine ShowClock(bool isRobot);

    std::shared_ptr<Timer> clock_;
    int shown_ = 0;           // seconds on it
    bool holdsOther_ = false; // a gun that counts for itself, and has bullets of its own
    RoutineHandle showsClock_;
    Tween notice_; // in its red phase
};

} // namespace game
