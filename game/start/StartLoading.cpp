#include "game/start/StartLoading.h"

#include "game/core/FormatText.h"

namespace game {

REGISTER_COMPONENT(StartLoading)

constexpr float kPointsPerFrame = 5;

void StartLoading::ShowProgress(float percent) {
    onProgress_ = percent;
    running_.Stop();
    running_ = StartRoutine(this, StartLoad());
}

void StartLoading::Tell(const std::string& why) {
    running_.Stop();
    textSli->text = why;
}

Routine StartLoading::StartLoad() {
    while (displayProgress_ < onProgress_) {
        displayProgress_ += kPointsPerFrame;
        Show();
        co_await EndOfFrame();
    }
    displayProgress_ = onProgress_;
    Show();
}

void StartLoading::Show() {
    slider->SetValue(displayProgress_ / 100);
    textSli->text = ToText(displayProgress_) + "%";
}

} // namespace game
