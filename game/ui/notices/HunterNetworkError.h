// Tells the player that a server can't be reached, and offers to retry the call.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class HunterNetworkError : public Component {
  public:
    void Show(const WinArgs& args); // `args[0]` is the callback that retries the call
    void Click();                   // retries the call; does nothing if there is no callback

    REFLECT(HunterNetworkError, Component, Click)

  private:
    Action cb; // retries the call
};

} // namespace game
