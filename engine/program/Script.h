// Plays the game from a text file, with one step per line:
//
//     wait SECONDS                    not affected by slow motion
//     wait-window NAME                until an object with that name is shown
//     tap X Y                         canvas units, from the centre
//     tap NODE                        a name or the end of a path; waits until a touch can reach it
//     drag X1 Y1 X2 Y2 SECONDS
//     press X Y                       a drag in single steps, e.g. to take pictures in between
//     move X Y SECONDS
//     lift
//     key back
//     shot NAME
//     quit
//
// Empty lines and lines that begin with # are skipped. A step that can't be done within 30 seconds ends the
// run. The game adds its own steps in .cpp files:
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
    // Throws ScriptError with file and line if there is an unknown step.
    static Script Parse(std::string_view text, std::string name);
    static Script Read(const std::string& file);

    // Throws ScriptError if a step fails.
    Routine Play(Program& program) const;

    // ---- Steps ----
    struct Step;
    using Act = Routine (*)(Program& program, const Step& step);
    struct Step {
        Act act = nullptr;
        std::vector<double> numbers;
        std::string name;
        std::string where; // "hunt.txt:12: tap StartButton"
    };
    static constexpr size_t kNoArguments = 1000;
    // Adds a kind of step. `numbers`: how many numbers follow the verb. 0 = the rest of the line is a name,
    // `kNoArguments` = nothing follows. Always returns true.
    static bool Register(std::string verb, size_t numbers, Act act);
    // Calls `attempt` once per frame until it returns an empty string. Otherwise it returns what is in the
    // way, which ends up in the ScriptError after 30 seconds.
    static Routine KeepTrying(const Step& step, std::function<std::string()> attempt);

  private:
    struct Steps; // the engine's own steps
    std::vector<Step> steps_;
};

} // namespace engine
