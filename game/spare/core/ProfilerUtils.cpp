#include "game/spare/core/ProfilerUtils.h"

#include <chrono>
#include <fstream>

#include <fmt/format.h>

#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/scene/World.h"
#include "engine/services/Application.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"
#include "game/core/GameDebug.h"

namespace game {

namespace {

constexpr int kCountdownSeconds = 5;
constexpr const char* kObjectName = "#Profiler#";

std::string NewLogFilePath() {
    const DateTime now = DateTime::Now();
    const int hour = (now.Hour() + 11) % 12 + 1;
    return fmt::format("{}/profiler_{:04}{:02}{:02}{:02}{:02}{:02}.log", Application::DataFolder(),
                       now.Year(), now.Month(), now.Day(), hour, now.Minute(), now.Second());
}

class InternalBehaviour : public Component {
  public:
    void OnStarted() override { StartRoutine(this, RecordFrameTimes(this)); }
    void OnUpdate() override {
        if (logFile_.is_open()) logFile_ << Time::frame << ' ' << Time::realDt * 1000 << " ms\n";
    }

  private:
    void ShowText(const std::string& text) { object->Get<Text>()->text = "<size=50>" + text + "</size>"; }

    static Routine RecordFrameTimes(InternalBehaviour* self) {
        for (int secondsLeft = kCountdownSeconds; secondsLeft > 0; --secondsLeft) {
            self->ShowText(FormatText("<color=blue>{0}s后开始保存Profiler日志</color>", secondsLeft));
            co_await Seconds(1);
        }
        const std::string path = NewLogFilePath();
        self->logFile_.open(path);
        for (int secondsLeft = kCountdownSeconds; secondsLeft > 0; --secondsLeft) {
            self->ShowText(FormatText("<color=red>{0}s后结束保存Profiler日志</color>", secondsLeft));
            co_await Seconds(1);
        }
        self->logFile_.close();
        self->ShowText(FormatText(self->logFile_ ? "保存完毕:{0}" : "{0}", path));
        co_await Seconds(10);
        self->ShowText("");
        Destroy(self);
    }

    std::ofstream logFile_;
};

} // namespace

void ProfilerUtils::BeginRecord() {
    Ref<SceneObject> profiler = Find(kObjectName);
    if (!profiler) {
        profiler = Create(kObjectName);
        profiler->Add<Canvas>();
        profiler->Add<Text>();
        KeepAcrossScenes(profiler);
    }
    profiler->GetOrAdd<InternalBehaviour>();
}

void ProfilerUtils::ProfilerTest(int num, const std::function<void()>& e) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < num; ++i) e();
    GameDebug::Log(std::chrono::duration<float>(std::chrono::steady_clock::now() - start).count());
}

} // namespace game
