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

constexpr double kPatience = 30; // seconds that a step may wait
constexpr float kTapLength = 0.05f;
constexpr int kFinger = Input::kFirstScriptFinger;

std::string_view Word(std::string_view& text) {
    text.remove_prefix(std::min(text.find_first_not_of(" \t\r"), text.size()));
    size_t end = std::min(text.find_first_of(" \t\r"), text.size());
    std::string_view word = text.substr(0, end);
    text.remove_prefix(end);
    return word;
}

bool Numbers(std::string_view text, size_t count, std::vector<double>& numbers) {
    numbers.clear();
    for (std::string_view word = Word(text); !word.empty(); word = Word(text)) {
        double number = 0;
        auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        if (error != std::errc() || end != word.data() + word.size()) return false;
        numbers.push_back(number);
    }
    return numbers.size() == count;
}

Vector2 Point(const std::vector<double>& numbers, size_t at) {
    return {static_cast<float>(numbers[at]), static_cast<float>(numbers[at + 1])};
}

} // namespace

Routine Script::KeepTrying(const Step& step, std::function<std::string()> attempt) {
    double end = Time::realTime + kPatience;
    for (std::string reason = attempt(); !reason.empty(); reason = attempt()) {
        if (Time::realTime >= end) throw ScriptError(step.where + ": " + reason);
        co_await NextFrame();
    }
}

struct Script::Steps {
    static Routine Wait(Program&, const Step& step) {
        co_await RealSeconds(static_cast<float>(step.numbers[0]));
    }

    static Routine WaitWindow(Program&, const Step& step) {
        co_await KeepTrying(step,
                            [&] { return Shown(step.name).empty() ? "nothing of that name is shown" : ""; });
    }

    static Routine TapAt(Vector2 point) {
        Input::Touch(kFinger, TouchPhase::Began, point);
        co_await RealSeconds(kTapLength);
        Input::Touch(kFinger, TouchPhase::Ended, point);
        co_await NextFrame();
    }
    static Routine TapPoint(Program&, const Step& step) { co_await TapAt(Point(step.numbers, 0)); }
    static Routine TapNode(Program&, const Step& step) {
        Vector2 point{0};
        co_await KeepTrying(step, [&] { return Reach(step.name, point); });
        co_await TapAt(point);
    }

    static inline Vector2 finger{0}; // its last position
    static void Touch(TouchPhase phase, Vector2 at) { Input::Touch(kFinger, phase, finger = at); }
    static Routine MoveTo(Vector2 to, double length) {
        const Vector2 from = finger;
        double start = Time::realTime;
        for (double share = 0; share < 1;) {
            co_await NextFrame();
            share = length > 0 ? std::min(1.0, (Time::realTime - start) / length) : 1;
            Touch(TouchPhase::Moved, Lerp(from, to, static_cast<float>(share)));
        }
        co_await NextFrame();
    }
    static Routine Drag(Program&, const Step& step) {
        Touch(TouchPhase::Began, Point(step.numbers, 0));
        co_await MoveTo(Point(step.numbers, 2), step.numbers[4]);
        Touch(TouchPhase::Ended, finger);
        co_await NextFrame();
    }
    static Routine Press(Program&, const Step& step) {
        Touch(TouchPhase::Began, Point(step.numbers, 0));
        co_await NextFrame();
    }
    static Routine Move(Program&, const Step& step) {
        co_await MoveTo(Point(step.numbers, 0), step.numbers[2]);
    }
    static Routine Lift(Program&, const Step&) {
        Touch(TouchPhase::Ended, finger);
        co_await NextFrame();
    }

    static Routine Key(Program&, const Step& step) {
        Input::Press(step.name);
        co_await NextFrame();
    }

    static Routine Shot(Program& program, const Step& step) { co_await program.TakePicture(step.name); }

    static Routine Quit(Program& program, const Step&) {
        program.runtime.Quit();
        co_await Until([] { return false; });
    }

    struct Form {
        std::string verb;
        size_t numbers;
        Act act;
    };
    static std::vector<Form>& Forms() {
        static std::vector<Form> forms = {
            {"wait", 1, &Wait},
            {"wait-window", 0, &WaitWindow},
            {"tap", 2, &TapPoint},
            {"tap", 0, &TapNode},
            {"drag", 5, &Drag},
            {"press", 2, &Press},
            {"move", 3, &Move},
            {"lift", kNoArguments, &Lift},
            {"key", 0, &Key},
            {"shot", 0, &Shot},
            {"quit", kNoArguments, &Quit},
        };
        return forms;
    }
};

bool Script::Register(std::string verb, size_t numbers, Act act) {
    Steps::Forms().push_back({std::move(verb), numbers, act});
    return true;
}

Script Script::Parse(std::string_view text, std::string name) {
    Script script;
    for (int line = 1; !text.empty(); ++line) {
        size_t end = std::min(text.find('\n'), text.size());
        std::string_view whole = text.substr(0, end), rest = whole;
        text.remove_prefix(std::min(end + 1, text.size()));
        std::string_view verb = Word(rest);
        if (verb.empty() || verb[0] == '#') continue;

        Step step;
        step.where = fmt::format("{}:{}: {}", name, line, whole);
        size_t first = std::min(rest.find_first_not_of(" \t\r"), rest.size());
        step.name = rest.substr(first, rest.find_last_not_of(" \t\r") + 1 - first);
        for (const Steps::Form& form : Steps::Forms()) {
            bool fits = form.numbers == kNoArguments ? step.name.empty()
                        : form.numbers               ? Numbers(rest, form.numbers, step.numbers)
                                                     : !step.name.empty();
            if (step.act || verb != form.verb || !fits) continue;
            step.act = form.act;
        }
        if (!step.act)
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
    for (const Step& step : steps_) co_await step.act(program, step);
}

} // namespace engine
