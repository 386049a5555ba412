// A hunter as all panels show them: portrait, name, and total score before the match.
#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

struct HunterFace {
    std::string head, name;
    int score = 0;

    static HunterFace Player(); // with the score from before the stake was deducted
    static HunterFace Rival();  // empty in the tutorial

    void Show(const Ref<Image>& portrait, const Ref<Text>& nickname, const Ref<Text>& totalScore) const;
    void ShowName(const Ref<Text>& nickname) const;
    void ShowHead(const Ref<Image>& portrait) const;
};

} // namespace game
