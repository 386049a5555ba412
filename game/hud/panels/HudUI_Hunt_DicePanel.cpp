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
    static const std::string_view kShown[] = {"3", "06", "036", "0246", "02346", "012456"};
    if (number < 1 || number > 6) return;
    for (size_t i = 0; i < dots.size(); ++i)
        dots[i]->SetActive(kShown[number - 1].find(static_cast<char>('0' + i)) != std::string_view::npos);
}

} // namespace

Routine HudUI_Hunt_DicePanel::Throw() {
    const int player = Hunt().PlayerThrowNum, robot = Hunt().RobotThrowNum;
    const bool robotFirst = robot >= player;
    RawImage->object->SetActive(false);
    for (const Ref<SceneObject>& part : {PImageDice, AiImageDice, Ref<SceneObject>(TextDice1->object),
                                         Ref<SceneObject>(TextDice2->object), FristEffect, AiFristEffect})
        part->SetActive(false);
    Chat->ChatObj->SetActive(false); // the player may have left it open in the last hunt
    HunterFace::Player().Show(Icon1, TextName1, TextHuntScore3);
    HunterFace::Rival().Show(Icon2, TextName2, TextHuntScore4);
    StartRoutine(this, Roll());
    co_await Seconds(2);

    Appear(RawImage, false);
    ShowDots(PlayerDot, player);
    ShowDots(AIDot, robot);
    TextDice1->text = std::to_string(player);
    TextDice2->text = std::to_string(robot);
    Appear(PImageDice, true);
    Appear(AiImageDice, true);
    Appear(TextDice1, true);
    Appear(TextDice2, true);
    if (const auto& rival = Hunt().HunterRobot)
        if (auto mood = RobotChat::DiceMood(rival->FriendlyNum, robotFirst))
            Chat->RivalSays(RobotChat::Says(*mood, true));

    const Ref<SceneObject>& first = robotFirst ? AiFristEffect : FristEffect;
    Appear(first, true);
    (robotFirst ? AiTouziEffect : PlayerTouziEffect)->Restart();
    (robotFirst ? AiNumEffect : PlayerNumEffect)->Restart();
    Ref<Transform> portrait = (robotFirst ? AIInfo : PlayerInfo)->transform;
    TweenScale(portrait, 1.5f, 0.3f).OnComplete([=] { TweenScale(portrait, 1, 0.2f); });
    co_await Seconds(1);
    Appear(first, false);
    co_await Seconds(1);
    Chat->HideBubbles();
    if (auto stage = FindFirst<HuntGameShow3D>()) stage->HideShaizi();
}

// Rolls the player's die in its 3D scene.
Routine HudUI_Hunt_DicePanel::Roll() {
    co_await RealSeconds(0.3f);
    auto stage = FindFirst<HuntGameShow3D>();
    if (!stage) co_return;
    RawImage->texture = stage->ShowShaizi(Hunt().PlayerThrowNum);
    Appear(RawImage, true);
    PlayUISound("touzi");
}

} // namespace game
