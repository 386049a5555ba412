// How the game comes up: manager after manager, each waiting for the one before, until the first window
// opens.
#pragma once

#include <string>

#include "engine/frame/Routine.h"
#include "engine/ui/Text.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Common.h"

namespace game {

class GamePlay;

// Makes this the data folder. Throws, in the player's language, when another game has it or nothing can be
// written there.
void TakeDataFolder(const std::string& folder);

// What the program calls once the assets are open: loads the resident scene "UIScene", whose root object then
// boots the game. False, with a log line, when there is no such scene.
bool StartGame();

class StartUp {
  public:
    static Routine Run(GamePlay& root);

    // The setting "log": "off" as in a released game, "errors", or "all".
    static std::string LogLevel();

  private:
    static Routine Steps(GamePlay& root); // which are these:
    static Routine SignIn(GamePlay& root);
    static Routine OpenData(GamePlay& root);
    static Routine MakePlayer(GamePlay& root);
    static Routine OpenGame(GamePlay& root);

    static void OnInitStart(); // shows the loading screen
    static void SetStartLoading(SceneObject& screen);
    static void SetLOGOImage(engine::Text& title);
    static void AskForForum(GamePlay& root);
    static void OnInitComplete(GamePlay& root); // opens the first window
};

} // namespace game
