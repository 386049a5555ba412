// Panels that bring themselves in and out: a component on the panel builds the movement, which then runs as
// every tween does.
#pragma once

#include <optional>

#include "engine/frame/Tween.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class IUIPanelAnimation {
  public:
    virtual ~IUIPanelAnimation() = default;
    virtual std::optional<Sequence> PlayOpenAnimation() = 0; // none: nothing moves
    virtual std::optional<Sequence> PlayCloseAnimation() = 0;
};

class UIAnimationBase : public Component, public IUIPanelAnimation {
  public:
    static constexpr float WhiteMaskAlpha = 0.6f;
    bool ActiveOpen = true, ActiveClose = true;
    float OpenPreDelay = 0, ClosePreDelay = 0; // seconds

    void OnCreated() override { exist_ = true; }
    std::optional<Sequence> PlayOpenAnimation() override;
    std::optional<Sequence> PlayCloseAnimation() override;

    // Of all panels below a window that are active, side by side and in real time.
    static void OpenAll(const SceneObject& window);

    REFLECT(UIAnimationBase, Component, ActiveOpen, ActiveClose, OpenPreDelay, ClosePreDelay)

  protected:
    virtual void Init() {} // once, before the first movement
    virtual std::optional<Sequence> GetOpenAnimation() { return {}; }
    virtual std::optional<Sequence> GetCloseAnimation() { return {}; }
    void InitOnce();

  private:
    static inline bool exist_ = false; // no window is searched before there is one
    bool inited = false;
};

} // namespace game
