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
    void Tell(const std::string& why); // shows this text instead of the progress
    void OnStarted() override { slider->SetValue(0); }

    REFLECT(StartLoading, Component, textSli, slider)

  private:
    Routine StartLoad();
    void Show();

    float displayProgress_ = 0, onProgress_ = 0;
    RoutineHandle running_;
};

} // namespace game
