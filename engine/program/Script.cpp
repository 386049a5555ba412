#include "engine/program/Script.h"

#include <charconv>

#include <fmt/format.h>

#include "engine/base/Files.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/program/Program.h"
#include "engine/program/Reach.h"

namespace engine {

namespace {

constexpr double kStepTimeout = 30; // seconds
constexpr float kTapSeconds = 0.05f;
constexpr int kFingerId = Input::kFirstScriptFinger;

std::string_view TakeNextWord(std::string_view& text) {
    text.remove_prefix(std::min(text.find_first_not_of(" \t\r"), text.size()));
    size_t wordEnd = std::min(text.find_first_of(" \t\r"), text.size());
    std::string_view word = text.substr(0, wordEnd);
    text.remove_prefix(wordEnd);
    return word;
}

bool ParseNumbers(std::string_view text, size_t expectedCount, std::vector<double>& numbers) {
    numbers.clear();
    for (std::string_view word = TakeNextWord(text); !word.empty(); word = TakeNextWord(text)) {
        double number = 0;
        auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        if (error != std::errc() || end != word.data() + word.size()) return false;
        numbers.push_back(number);
    }
    return numbers.size() == expectedCount;
}

Vector2 PointFromNumbers(const std::vector<double>& numbers, size_t xIndex) {
    return {static_cast<float>(numbers[xIndex]), static_cast<float>(numbers[xIndex + 1])};
}

} // namespace

Routine Script::KeepTrying(const Step& step, std::function<std::string()> attempt) {
    double deadline = Time::realTime + kStepTimeout;
    for (std::string failureReason = attempt(); !failureReason.empty(); failureReason = attempt()) {
        if (Time::realTime >= deadline) throw ScriptError(step.where + ": " + failureReason);
        co_await NextFrame();
    }
}

struct Script::Steps {
    static Routine WaitSeconds(Program&, const Step& step) {
        co_await RealSeconds(static_cast<float>(step.numbers[0]));
    }

    static Routine WaitForWindow(Program&, const Step& step) {
        co_await KeepTrying(
            step, [&] { return VisibleObjects(step.name).empty() ? "nothing of that name is shown" : ""; });
    }

    static Routine TapAt(Vector2 point) {
        Input::Touch(kFingerId, TouchPhase::Began, point);
        co_await RealSeconds(kTapSeconds);
        Input::Touch(kFingerId, TouchPhase::Ended, point);
        co_await NextFrame();
    }
    static Routine TapPoint(Program&, const Step& step) { co_await TapAt(PointFromNumbers(step.numbers, 0)); }
    static Routine TapNode(Program&, const Step& step) {
        Vector2 point{0};
        co_await KeepTrying(step, [&] { return Reach(step.name, point); });
        co_await TapAt(point);
    }

    static inline Vector2 fingerPosition{0};
    static void TouchScreen(TouchPhase phase, Vector2 point) {
        Input::Touch(kFingerId, phase, fingerPosition = point);
    }
    static Routine MoveFingerTo(Vector2 target, double seconds) {
        const Vector2 startPosition = fingerPosition;
        double startTime = Time::realTime;
        for (double fraction = 0; fraction < 1;) {
            co_await NextFrame();
            fraction = seconds > 0 ? std::min(1.0, (Time::realTime - startTime) / seconds) : 1;
            TouchScreen(TouchPhase::Moved, Lerp(startPosition, target, static_cast<float>(fraction)));
        }
        co_await NextFrame();
    }
    static Routine DragFinger(Program&, const Step& step) {
        TouchScreen(TouchPhase::Began, PointFromNumbers(step.numbers, 0));
        co_await MoveFingerTo(PointFromNumbers(step.numbers, 2), step.numbers[4]);
        TouchScreen(TouchPhase::Ended, fingerPosition);
        co_await NextFrame();
    }
    static Routine PressFinger(Program&, const Step& step) {
        TouchScreen(TouchPhase::Began, PointFromNumbers(step.numbers, 0));
        co_await NextFrame();
    }
    static Routine MoveFinger(Program&, const Step& step) {
        co_await MoveFingerTo(PointFromNumbers(step.numbers, 0), step.numbers[2]);
    }
    static Routine LiftFinger(Program&, const Step&) {
        TouchScreen(TouchPhase::Ended, fingerPosition);
        co_await NextFrame();
    }

    static Routine PressKey(Program&, const Step& step) {
        Input::Press(step.name);
        co_await NextFrame();
    }

    static Routine TakePicture(Program& program, const Step& step) {
        co_await program.TakePicture(step.name);
    }

    static Routine QuitGame(Program& program, const Step&) {
        program.runtime.Quit();
        co_await Until([] { return false; });
    }

    struct StepKind {
        std::string verb;
        size_t numberCount;
        StepFunction playStep;
    };
    static std::vector<StepKind>& StepKinds() {
        static std::vector<StepKind> stepKinds = {
            {"wait", 1, &WaitSeconds},
            {"wait-window", 0, &WaitForWindow},
            {"tap", 2, &TapPoint},
            {"tap", 0, &TapNode},
            {"drag", 5, &DragFinger},
            {"press", 2, &PressFinger},
            {"move", 3, &MoveFinger},
            {"lift", kNoArguments, &LiftFinger},
            {"key", 0, &PressKey},
            {"shot", 0, &TakePicture},
            {"quit", kNoArguments, &QuitGame},
        };
        return stepKinds;
    }
};

bool Script::Register(std::string verb, size_t numberCount, StepFunction playStep) {
    Steps::StepKinds().push_back({std::move(verb), numberCount, playStep});
    return true;
}

Script Script::Parse(std::string_view text, std::string name) {
    Script script;
    for (int lineNumber = 1; !text.empty(); ++lineNumber) {
        size_t lineEnd = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, lineEnd), arguments = line;
        text.remove_prefix(std::min(lineEnd + 1, text.size()));
        std::string_view verb = TakeNextWord(arguments);
        if (verb.empty() || verb[0] == '#') continue;

        Step step;
        step.where = fmt::format("{}:{}: {}", name, lineNumber, line);
        size_t nameStart = std::min(arguments.find_first_not_of(" \t\r"), arguments.size());
        step.name = arguments.substr(nameStart, arguments.find_last_not_of(" \t\r") + 1 - nameStart);
        for (const Steps::StepKind& stepKind : Steps::StepKinds()) {
            bool hasValidArguments = stepKind.numberCount == kNoArguments ? step.name.empty()
                                     : stepKind.numberCount
                                         ? ParseNumbers(arguments, stepKind.numberCount, step.numbers)
                                         : !step.name.empty();
            if (step.playStep || verb != stepKind.verb || !hasValidArguments) continue;
            step.playStep = stepKind.playStep;
        }
        if (!step.playStep)
            throw ScriptError(step.where + ": isn't a valid step; engine/program/Script.h lists them");
        script.steps_.push_back(std::move(step));
    }
    return script;
}

Script Script::Read(const std::string& file) {
    std::optional<std::string> text = ReadFile(file);
    if (!text) throw ScriptError(file + ": can't be read");
    return Parse(*text, file);
}

Routine Script::Play(Program& program) const {
    for (const Step& step : steps_) co_await step.playStep(program, step);
}

} // namespace engine
