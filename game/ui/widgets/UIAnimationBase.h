// Base class of components that animate the opening and closing of their panel. Subclasses build the tweens.
#pragma once

#include <optional>

#include "engine/frame/Tween.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class IUIPanelAnimation {
  public:
    virtual ~IUIPanelAnimation() = default;
    virtual std::optional<Sequence> PlayOpenAnimation() = 0; // empty = no animation
    virtual std::optional<Sequence> PlayCloseAnimation() = 0;
};

class UIAnimationBase : public Component, public IUIPanelAnimation {
  public:
    static constexpr float WhiteMaskAlpha = 0.6f;
    bool ActiveOpen = true, ActiveClose = true;
    float OpenPreDelay = 0, ClosePreDelay = 0; // seconds

    void OnCreated() override { hasInstances_ = true; }
    std::optional<Sequence> PlayOpenAnimation() override;
    std::optional<Sequence> PlayCloseAnimation() override;

    // Plays the opening animations of all active panels of a window at the same time, in real time.
    static void OpenAll(const SceneObject& window);

    REFLECT(UIAnimationBase, Component, ActiveOpen, ActiveClose, OpenPreDelay, ClosePreDelay)

  protected:
    virtual void Init() {} // called once, before the first animation
    virtual std::optional<Sequence> GetOpenAnimation() { return {}; }
    virtual std::optional<Sequence> GetCloseAnimation() { return {}; }
    void InitOnce();

  private:
    static inline bool hasInstances_ = false; // `OpenAll` doesn't search for panels before one exists
    bool inited = false;
};

} // namespace game
