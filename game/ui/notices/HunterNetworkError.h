// The panel that says a server can't be reached, with a button that tries the same call again.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class HunterNetworkError : public engine::Component {
  public:
    void Show(const WinArgs& args); // [0]: what to try again
    void Click();                   // without anything to try the panel stays

    REFLECT(HunterNetworkError, engine::Component, Click)

  private:
    Action cb;
};

} // namespace game
