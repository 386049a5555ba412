// The whole game on a player's device, as tests and tools start it:
//
//     RealGame game({.proving = true});
//     game.Play("battle 2\nwait-window HudUI");
//     EXPECT_TRUE(game.Until([] { return Hunt().IsPlayerRound; }));
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "desktop/Desk.h"
#include "engine/program/Program.h"
#include "tools/src/shared/PassingFolder.h"

class RealGame {
  public:
    struct Options {
        std::string folder;                    // of the player; none: a new one that goes with the game
        bool desk = false;                     // with phone and server
        bool proving = false;                  // with content/proving/, which no player has
        std::string package = "build/package"; // that it was installed with
        bool waits = true;                     // until the first window has come to rest
        engine::Program::Options run{.offscreen = true, .speed = 0, .seed = 1};
    };
    // Throws when the game doesn't start.
    explicit RealGame(const Options& options);
    RealGame() : RealGame(Options()) {}
    ~RealGame();

    // Lets frames pass until then. False when it takes longer: seconds of the game, and a few real ones for
    // what comes from files. For what isn't to happen, play "wait 3" and look.
    bool Until(const std::function<bool()>& met, double seconds = 30);
    // Steps as a script has them (engine/program/Script.h). Throws ScriptError for one that can't be done.
    void Play(const std::string& steps);
    static bool IsAtRest(); // a window is open, and none comes or goes

  private:
    std::optional<PassingFolder> passing_;

  public:
    engine::Program program;
    std::unique_ptr<desktop::Desk> desk;
};
