// Two dice, a number each, and who shoots first.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/frame/TweenComponent.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "game/hud/HuntChat.h"

namespace game {

class HudUI_Hunt_DicePanel : public engine::Component {
  public:
    Ref<Image> Icon1, Icon2;
    Ref<Text> TextName1, TextName2, TextHuntScore3, TextHuntScore4; // whole scores
    Ref<RawImage> RawImage;                                         // the player's die rolls in the scene
    Ref<SceneObject> PImageDice, AiImageDice;                       // then both lie here
    std::vector<Ref<SceneObject>> PlayerDot, AIDot;
    Ref<Text> TextDice1, TextDice2;
    Ref<SceneObject> PlayerInfo, AIInfo;                                                // portraits
    Ref<SceneObject> FristEffect, AiFristEffect;                                        // who begins
    Ref<TweenComponent> PlayerTouziEffect, AiTouziEffect, PlayerNumEffect, AiNumEffect; // his die and number
    Ref<HuntChat> Chat;

    Routine Throw(); // until everybody has seen it

    REFLECT(HudUI_Hunt_DicePanel, engine::Component, Icon1, Icon2, TextName1, TextName2, TextHuntScore3,
            TextHuntScore4, RawImage, PImageDice, AiImageDice, PlayerDot, AIDot, TextDice1, TextDice2,
            PlayerInfo, AIInfo, FristEffect, AiFristEffect, PlayerTouziEffect, AiTouziEffect, PlayerNumEffect,
            AiNumEffect, Chat)

  private:
    Routine Roll();
};

} // namespace game
