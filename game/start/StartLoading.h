// The loading bar at the game's start. Moves to the last reported progress, by five percent per frame.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"
#include "game/core/SceneSingleton.h"

namespace game {

class StartLoading : public SceneSingleton<StartLoading> {
  public:
    Ref<Text> textSli;
    Ref<Slider> slider;

    void ShowProgress(float percent);
    void ShowMessage(const std::string& message); // shows this text instead of the progress
    void OnStarted() override { slider->SetValue(0); }

    REFLECT(StartLoading, Component, textSli, slider)

  private:
    Routine StartLoad(); // moves the bar to `targetPercent_`
    void UpdateBar();

    float shownPercent_ = 0, targetPercent_ = 0;
    RoutineHandle barAnimation_;
};

} // namespace game
