#include "game/start/StartLoading.h"

#include "game/core/FormatText.h"

namespace game {

REGISTER_COMPONENT(StartLoading)

constexpr float kPercentPerFrame = 5;

void StartLoading::ShowProgress(float percent) {
    targetPercent_ = percent;
    barAnimation_.Stop();
    barAnimation_ = StartRoutine(this, StartLoad());
}

void StartLoading::ShowMessage(const std::string& message) {
    barAnimation_.Stop();
    textSli->text = message;
}

Routine StartLoading::StartLoad() {
    while (shownPercent_ < targetPercent_) {
        shownPercent_ += kPercentPerFrame;
        UpdateBar();
        co_await EndOfFrame();
    }
    shownPercent_ = targetPercent_;
    UpdateBar();
}

void StartLoading::UpdateBar() {
    slider->SetValue(shownPercent_ / 100);
    textSli->text = ToText(shownPercent_) + "%";
}

} // namespace game
