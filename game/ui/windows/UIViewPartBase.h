// Base class of window parts that get the hooks of their window, such as a row of items or the aiming input.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class UIViewPartBase : public Component {
  public:
    void OnCreated() override;
    void OnDestroyed() override;

    virtual void OnChildStart() {}
    virtual void OnOpenStart() {}
    virtual void OnShowStart() {}
    virtual void OnOpenComplete() {}
    virtual void OnCloseStart() {}
    virtual void OnCloseComplete() {}
    virtual void Refresh(const WinArgs&) {}

    REFLECT(UIViewPartBase, Component)
};

} // namespace game
