// Starts the game: initialises one manager after the other, then opens the first window.
#pragma once

#include <string>

#include "engine/frame/Routine.h"
#include "engine/ui/Text.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Common.h"

namespace game {

class GamePlay;

// Makes this the data folder. Throws an error in the player's language if the folder can't be written to or
// another instance of the game uses it.
void ClaimDataFolder(const std::string& folder);

// Loads the permanent scene "UIScene", whose root object then starts the game. Call it once the assets are
// open. If the scene is missing, logs that and returns false.
bool StartGame();

class StartUp {
  public:
    static Routine Run(GamePlay& gamePlay);

    // The setting "log": "off" as in a released game, "errors", or "all".
    static std::string LogLevel();

  private:
    static Routine RunSteps(GamePlay& gamePlay); // runs the next four, one after the other
    static Routine SignIn(GamePlay& gamePlay);
    static Routine InitData(GamePlay& gamePlay);
    static Routine InitPlayer(GamePlay& gamePlay);
    static Routine InitGameSystems(GamePlay& gamePlay);

    static void OnInitStart(); // shows the loading screen
    static void FitLoadingPicture(SceneObject& loadingScreen);
    static void TranslateTitle(Text& title);
    static void RequestForumState(GamePlay& gamePlay);
    static void OnInitComplete(GamePlay& gamePlay); // opens the first window
};

} // namespace game
