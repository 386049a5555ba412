// Shows the dice of both hunters, and who shoots first.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/frame/TweenComponent.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "game/hud/HuntChat.h"

namespace game {

class HudUI_Hunt_DicePanel : public Component {
  public:
    Ref<Image> Icon1, Icon2;
    Ref<Text> TextName1, TextName2, TextHuntScore3, TextHuntScore4; // total scores
    Ref<RawImage> RawImage;                   // the player's die, which rolls in a 3D scene
    Ref<SceneObject> PImageDice, AiImageDice; // both dice, after they have rolled
    std::vector<Ref<SceneObject>> PlayerDot, AIDot;
    Ref<Text> TextDice1, TextDice2;
    Ref<SceneObject> PlayerInfo, AIInfo;         // portraits
    Ref<SceneObject> FristEffect, AiFristEffect; // shown for the hunter who begins
    // These highlight the die and the number of the hunter who begins.
    Ref<TweenComponent> PlayerTouziEffect, AiTouziEffect, PlayerNumEffect, AiNumEffect;
    Ref<HuntChat> Chat;

    Routine Throw(); // ends when the panel has shown everything

    REFLECT(HudUI_Hunt_DicePanel, Component, Icon1, Icon2, TextName1, TextName2, TextHuntScore3,
            TextHuntScore4, RawImage, PImageDice, AiImageDice, PlayerDot, AIDot, TextDice1, TextDice2,
            PlayerInfo, AIInfo, FristEffect, AiFristEffect, PlayerTouziEffect, AiTouziEffect, PlayerNumEffect,
            AiNumEffect, Chat)

  private:
    Routine RollDie();
};

} // namespace game
