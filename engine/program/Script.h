// Plays the game from a text file, such as app/hunt.txt. Each line is a step:
//
//     wait SECONDS                 slow motion doesn't make it longer
//     wait-window NODE             waits until the node is shown
//     tap NODE                     waits until a touch can reach the node, then taps it
//     tap X Y
//     drag X1 Y1 X2 Y2 SECONDS
//     press X Y                    `press`, `move` and `lift` are a drag in single steps,
//     move X Y SECONDS             for example to take pictures in between
//     lift
//     key NAME                     presses a key: back, return, left, a …
//     shot NAME                    saves a picture as NAME.png
//     quit                         ends the run; without a window, it also ends after the last step
//
// NODE is the name of a node, such as StartBtn, or the end of its path, such as HunterMainUI/StartBtn. The
// names are in content/interface/layouts/. X and Y are canvas units, to the right and upwards from the centre
// of the screen. At least 2160 x 1080 units are visible.
//
// Empty lines and lines that begin with # are skipped. If a step can't be done within 30 seconds of game
// time, the run ends with an error.
//
// More steps, such as `hunt`, are registered where they are implemented:
//
//     Routine Aim(Program&, const Script::Step& step) { … step.name is "Wolf heart" … }
//     [[maybe_unused]] const bool aims = Script::Register("aim", 0, Aim);
#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/frame/Routine.h"

namespace engine {

class Program;

class ScriptError : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

class Script {
  public:
    // Throws ScriptError with file and line if a step is unknown or has the wrong arguments.
    static Script Parse(std::string_view text, std::string name);
    static Script Read(const std::string& file);

    // Throws ScriptError if a step fails.
    Routine Play(Program& program) const;

    // ---- Steps ----
    struct Step;
    using StepFunction = Routine (*)(Program& program, const Step& step);
    struct Step {
        StepFunction playStep = nullptr;
        std::vector<double> numbers;
        std::string name;  // the rest of the line
        std::string where; // "hunt.txt:12: tap StartBtn"
    };
    static constexpr size_t kNoArguments = 1000;
    // Adds a kind of step. `numberCount`: how many numbers follow the verb. 0 = the rest of the line is a
    // name, `kNoArguments` = nothing follows. Always returns true.
    static bool Register(std::string verb, size_t numberCount, StepFunction playStep);
    // Calls `attempt` once per frame until it succeeds. `attempt` returns an empty string if it has
    // succeeded, otherwise the reason why not. After 30 seconds, throws ScriptError with the last reason.
    static Routine KeepTrying(const Step& step, std::function<std::string()> attempt);

  private:
    struct Steps; // the engine's own steps
    std::vector<Step> steps_;
};

} // namespace engine
