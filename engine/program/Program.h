// Runs the game frame by frame, until the player, a script or the game itself ends it:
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
        bool grows = false;      // whether the window is larger on a large screen
        std::string title, icon; // of the window; `icon` is a picture file
        bool offscreen = false;  // without a window; draws only the frames that a picture is taken of
        // 0 = as fast as possible. With any speed but 1, time is simulated: each frame lasts 1/60 s.
        double speed = 1;
        std::optional<uint64_t> seed;      // of the random numbers; if empty, they differ in each run
        std::string pictures = "pictures"; // folder of `TakePicture`
    };

    // Throws std::runtime_error if there is no display for a window.
    explicit Program(const Options& options);
    ~Program();

    // Starts a script, which plays during `Run`. An off-screen run ends with its script.
    void Play(Script script);
    // Runs frames until the run is ended, then calls `OnApplicationQuit` on the components. Returns false if
    // a step of the script failed.
    bool Run();
    // Returns the failed step and the reason, or an empty string.
    const std::string& Fault() const { return scriptError_; }
    void Frame(); // waits until the next frame is due, and runs it

    // Saves a picture of the next frame as NAME.png in the folder for pictures. Use it with `co_await`.
    Routine TakePicture(std::string name);
    const std::vector<std::string>& Pictures() const { return pictureFiles_; }

    // Makes Ctrl-C and similar signals end the run cleanly. A second signal kills the process.
    static void EndOnSignals();

    Runtime runtime;

  private:
    void HandleEvent(const SDL_Event& event);
    void SyncMouseButton();
    double WaitForFrame(); // waits until the next frame is due and returns its length in seconds
    Routine RunScript(Script script);

    Options options_;
    double startTime_, lastFrameTime_; // in seconds of the machine's clock
    bool hasMissedRelease_ = false;    // the mouse button was released without an event
    std::string scriptError_;
    std::vector<std::string> pictureFiles_;
};

} // namespace engine
