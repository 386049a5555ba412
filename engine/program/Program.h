// A run of the game, from frame to frame until the player, a script or the game itself ends it:
//
//     Program program({.offscreen = true, .speed = 0, .seed = 7});
//     program.Play(Script::Parse("wait-window HunterMainUI\nshot main", "tour"));
//     program.Run();
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Runtime.h"
#include "engine/program/Script.h"

union SDL_Event;

namespace engine {

class Program {
  public:
    struct Options {
        int width = 1280, height = 720;
        bool grows = false;      // the window, with a large screen
        std::string title, icon; // of the window; a picture file
        bool offscreen = false;  // draws only the frames of which a picture is taken
        double speed = 1; // 0: as fast as it goes. Other speeds than 1 simulate time: each frame is 1/60 s
        std::optional<uint64_t> seed;      // the same one gives the same chances; none: others in each run
        std::string pictures = "pictures"; // folder
    };

    // Throws std::runtime_error when there is no display for a window.
    explicit Program(const Options& options);
    ~Program();

    // Its steps are taken while the run goes on. An off-screen run ends with its script.
    void Play(Script script);
    // Until somebody quits; components hear of it at the end. False when a step of the script could not be
    // done.
    bool Run();
    const std::string& Fault() const { return fault_; } // which one, and why
    void Frame();                                       // one frame, with its pause

    // A picture of the next frame, written to the folder as NAME.png. Wait for it in a routine.
    Routine TakePicture(std::string name);
    const std::vector<std::string>& Pictures() const { return written_; }

    // Ctrl-C and its like end the run in order from now on; a second one ends it at once.
    static void EndOnSignals();

    Runtime runtime;

  private:
    void Take(const SDL_Event& event);
    void FindPress();
    double PassTime(); // waits for the next frame's turn and gives its length
    Routine Follow(Script script);

    Options options_;
    double started_, last_; // by the machine's clock
    bool letGo_ = false;    // the mouse's button, unheard
    std::string fault_;
    std::vector<std::string> written_;
};

} // namespace engine
