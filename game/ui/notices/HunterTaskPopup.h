// Shows the progress of a task on top of the current window, and closes by itself.
#pragma once

#include "engine/frame/Timers.h"
#include "engine/scene/Component.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"
#include "game/core/Common.h"

namespace game {

struct TaskProgress {
    std::string name;                    // key of the task's name
    int now = 0, target = 0, before = 0; // counts of what the task asks for
    int task = 0;                        // its ID
};

class HunterTaskPopup : public Component {
  public:
    Ref<Text> TaskPopupName, TaskPopupDes, TaskPopupSliderNum;
    Ref<Slider> TaskPopupSlider;
    Ref<Image> TaskPopupIcon;

    void Show(const TaskProgress& progress);
    void ClosePopup();

    REFLECT(HunterTaskPopup, Component, TaskPopupName, TaskPopupDes, TaskPopupSliderNum, TaskPopupSlider,
            TaskPopupIcon, ClosePopup)

  private:
    Cancellable closeTimer_;
};

} // namespace game
