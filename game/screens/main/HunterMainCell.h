// The card of a hunting ground: where it is, what lives there, and what a hunt there wins or costs.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

struct HuntingGround;

class HunterMainCell : public engine::Component {
  public:
    Ref<Image> BgIcon, PreyIcon;
    Ref<Text> Name, NameNum, Prize, Score, WinNum, LoseNum;
    Ref<engine::Slider> Slider; // how much of the ground's greatest score the player has

    void Show(const HuntingGround& ground);

    REFLECT(HunterMainCell, engine::Component, BgIcon, PreyIcon, Name, NameNum, Prize, Score, WinNum, LoseNum, Slider)
};

} // namespace game
