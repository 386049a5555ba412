// The button of all windows. It plays the game's click sound, and has any number of handlers for clicks,
// presses, releases and holds. Values that are bound to a handler are passed with every call:
//
//     tab->AddListener([this](int index) { ShowTab(index); }, 3);
//
// Handlers are removed with their button. `AddListener` returns a handle that can remove a click handler.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/ui/controls/Button.h"
#include "game/core/Common.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class UIViewBase;

class UIBtnBase : public Button {
  public:
    std::vector<Ref<UIBtnBase>> rejectBtn; // clicks are ignored while one of these is held
    bool pointTimeIgnoreTimeScale = false; // measures the time held in real time
    MaybeRef<SceneObject> KeyCodeTip;      // names a keyboard key; always hidden
    bool isDetective = false;              // counts as held, even without a finger

    using Handle = std::shared_ptr<const Action>;
    template <class F, class... Bound>
    Handle AddListener(F handler, Bound... boundValues) {
        clickHandlers_.push_back(std::make_shared<const Action>([=] { handler(boundValues...); }));
        return clickHandlers_.back();
    }
    void RemoveListener(const Handle& handler) { std::erase(clickHandlers_, handler); }
    template <class F, class... Bound>
    void AddPointDown(F handler, Bound... boundValues) {
        pressHandlers_.push_back(std::make_shared<const Action>([=] { handler(boundValues...); }));
    }
    template <class F, class... Bound>
    void AddPointUp(F handler, Bound... boundValues) {
        releaseHandlers_.push_back(std::make_shared<const Action>([=] { handler(boundValues...); }));
    }
    // Calls `handler` in each frame while the button is held, with the seconds since the press.
    template <class F, class... Bound>
    void AddPointing(F handler, Bound... boundValues) {
        holdHandlers_.push_back([=](float seconds) { handler(seconds, boundValues...); });
    }
    template <class F>
    void AddPointEnter(F handler) {
        enterHandlers_.push_back(std::make_shared<const Action>(handler));
    }
    template <class F>
    void AddPointExit(F handler) {
        exitHandlers_.push_back(std::make_shared<const Action>(handler));
    }

    Ref<UIViewBase> window; // the window that contains the button
    bool isPointed() const { return isFingerHolding_; }
    float pointTime() const { return m_pointTime; }

    void OnCreated() override;
    void OnDestroyed() override;
    void OnDisabled() override;
    void OnUpdate() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnCancel() override;

    REFLECT(UIBtnBase, Button, rejectBtn, pointTimeIgnoreTimeScale, KeyCodeTip)

  protected:
    virtual void OnChildAwake() {}
    virtual void OnChildStart() {} // called when the window's view is created
    virtual void DefaultListener() {}
    virtual void OnChildUpdate() {}
    virtual void OnChildDestroy() {}

  private:
    using Handlers = std::vector<Handle>;
    void OnClicked();
    void OnWindowCreated() { OnChildStart(); }
    void ReleaseButton();
    bool IsHeld() const { return IsPressed() || isDetective; }
    void RunHandlers(const Handlers& handlers);

    Handlers clickHandlers_, pressHandlers_, releaseHandlers_, enterHandlers_, exitHandlers_;
    std::vector<std::function<void(float)>> holdHandlers_;
    float m_pointTime = 0;         // seconds since the press
    bool isFingerHolding_ = false; // a finger holds the button
};

} // namespace game
