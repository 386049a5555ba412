#include "game/hud/panels/HudUI_Hunt_DicePanel.h"

#include "engine/render/pictures/RenderTexture.h"
#include "engine/scene/World.h"
#include "game/battle/BattleHuntController.h"
#include "game/gun/show/HuntGameShow3D.h"
#include "game/hud/HunterFace.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/widgets/Appear.h"

namespace game {

REGISTER_COMPONENT(HudUI_Hunt_DicePanel)

namespace {

// The nodes of a die are ordered by columns, from the upper left corner. The middle column has only one.
void ShowDots(const std::vector<Ref<SceneObject>>& dots, int number) {
    static const std::string_view kVisibleDots[] = {"3", "06", "036", "0246", "02346", "012456"};
    if (number < 1 || number > 6) return;
    for (size_t i = 0; i < dots.size(); ++i)
        dots[i]->SetActive(kVisibleDots[number - 1].find(static_cast<char>('0' + i)) !=
                           std::string_view::npos);
}

} // namespace

Routine HudUI_Hunt_DicePanel::Throw() {
    const int playerNumber = Hunt().PlayerThrowNum, robotNumber = Hunt().RobotThrowNum;
    const bool isRobotFirst = robotNumber >= playerNumber;
    RawImage->object->SetActive(false);
    for (const Ref<SceneObject>& each : {PImageDice, AiImageDice, Ref<SceneObject>(TextDice1->object),
                                         Ref<SceneObject>(TextDice2->object), FristEffect, AiFristEffect})
        each->SetActive(false);
    Chat->ChatObj->SetActive(false); // the player may have left it open in the last hunt
    HunterFace::Player().Show(Icon1, TextName1, TextHuntScore3);
    HunterFace::Rival().Show(Icon2, TextName2, TextHuntScore4);
    StartRoutine(this, RollDie());
    co_await Seconds(2);

    Appear(RawImage, false);
    ShowDots(PlayerDot, playerNumber);
    ShowDots(AIDot, robotNumber);
    TextDice1->text = std::to_string(playerNumber);
    TextDice2->text = std::to_string(robotNumber);
    Appear(PImageDice, true);
    Appear(AiImageDice, true);
    Appear(TextDice1, true);
    Appear(TextDice2, true);
    if (const auto& rival = Hunt().HunterRobot)
        if (auto mood = RobotChat::DiceMood(rival->FriendlyNum, isRobotFirst))
            Chat->RivalSays(RobotChat::Says(*mood, true));

    const Ref<SceneObject>& firstShooterEffect = isRobotFirst ? AiFristEffect : FristEffect;
    Appear(firstShooterEffect, true);
    (isRobotFirst ? AiTouziEffect : PlayerTouziEffect)->Restart();
    (isRobotFirst ? AiNumEffect : PlayerNumEffect)->Restart();
    Ref<Transform> portrait = (isRobotFirst ? AIInfo : PlayerInfo)->transform;
    TweenScale(portrait, 1.5f, 0.3f).OnComplete([=] { TweenScale(portrait, 1, 0.2f); });
    co_await Seconds(1);
    Appear(firstShooterEffect, false);
    co_await Seconds(1);
    Chat->HideBubbles();
    if (auto diceStage = FindFirst<HuntGameShow3D>()) diceStage->HideShaizi();
}

// Rolls the player's die in its 3D scene.
Routine HudUI_Hunt_DicePanel::RollDie() {
    co_await RealSeconds(0.3f);
    auto diceStage = FindFirst<HuntGameShow3D>();
    if (!diceStage) co_return;
    RawImage->texture = diceStage->ShowShaizi(Hunt().PlayerThrowNum);
    Appear(RawImage, true);
    PlayUISound("touzi");
}

} // namespace game
