// Tells how far a task has come, over whatever window is open, and leaves by itself.
#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"
#include "game/core/Common.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class HunterTaskPopup : public engine::Component {
  public:
    Ref<Text> TaskPopupName, TaskPopupDes, TaskPopupSliderNum;
    Ref<Slider> TaskPopupSlider;
    Ref<Image> TaskPopupIcon;

    // [0] the key of the task's name, [1] progress, [2] target, [3] progress before, [4] the task's number
    void Show(const WinArgs& args);
    void ClosePopup();

    REFLECT(HunterTaskPopup, engine::Component, TaskPopupName, TaskPopupDes, TaskPopupSliderNum,
            TaskPopupSlider, TaskPopupIcon, ClosePopup)
};

} // namespace game
