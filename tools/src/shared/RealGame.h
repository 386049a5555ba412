// Runs the whole game in a test or a tool:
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
#include "tools/src/shared/TemporaryFolder.h"

class RealGame {
  public:
    struct Options {
        std::string folder;   // the player's data; empty = a new player in a temporary folder
        bool desk = false;    // with the desktop's stand-ins for phone and server
        bool proving = false; // with content/proving/, which isn't shipped
        std::string package = "build/package"; // the installed package
        bool waits = true;                     // the constructor returns once the first window is open
        engine::Program::Options run{.offscreen = true, .speed = 0, .seed = 1};
    };
    // Throws if the game doesn't start.
    explicit RealGame(const Options& options);
    RealGame() : RealGame(Options()) {}
    ~RealGame();

    // Runs frames until `condition` returns true. Returns false if that takes longer than `seconds` of the
    // game's clock, plus a few real seconds for loading files. To check that something doesn't happen, play
    // "wait 3" and look afterwards.
    bool Until(const std::function<bool()>& condition, double seconds = 30);
    // Plays the steps of a script (see engine/program/Script.h). Throws ScriptError if one can't be done.
    void Play(const std::string& steps);
    static bool IsAtRest(); // whether a window is open, and none is opening or closing

  private:
    std::optional<TemporaryFolder> temporaryFolder_;

  public:
    engine::Program program;
    std::unique_ptr<desktop::Desk> desk;
};
