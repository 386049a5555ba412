// Plays the game without hands, one step a line:
//
//     wait SECONDS                    of the game's clock, which slow motion doesn't touch
//     wait-window NAME                until an object of that name is shown
//     tap X Y                         canvas units, from the centre
//     tap NODE                        a name, or a path that ends in it; waits until a finger can reach it
//     drag X1 Y1 X2 Y2 SECONDS
//     press X Y                       the same in parts, to look at what is seen meanwhile
//     move X Y SECONDS
//     lift
//     key back
//     shot NAME
//     quit
//
// Empty lines and those that begin with # are skipped. A step that can't be done within 30 seconds ends the
// run. The game adds steps of its own, in a .cpp file:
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
    // Throws ScriptError, naming file and line, for a step that doesn't exist.
    static Script Parse(std::string_view text, std::string name);
    static Script Read(const std::string& file);

    // Throws ScriptError for a step that can't be done.
    Routine Play(Program& program) const;

    // ---- What a step is ----
    struct Step;
    using Act = Routine (*)(Program& program, const Step& step);
    struct Step {
        Act act = nullptr;
        std::vector<double> numbers;
        std::string name;
        std::string where; // "hunt.txt:12: tap StartButton"
    };
    // `numbers`: how many follow the verb; 0: the rest of the line is a name.
    static constexpr size_t kAlone = 1000; // nothing follows
    static bool Register(std::string verb, size_t numbers, Act act);
    // Tries once a frame, until `attempt` no longer says what is in the way.
    static Routine Patiently(const Step& step, std::function<std::string()> attempt);

  private:
    struct Steps; // what each one does
    std::vector<Step> steps_;
};

} // namespace engine
