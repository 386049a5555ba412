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
    Handle AddListener(F call, Bound... bound) {
        clicks_.push_back(std::make_shared<const Action>([=] { call(bound...); }));
        return clicks_.back();
    }
    void RemoveListener(const Handle& handler) { std::erase(clicks_, handler); }
    template <class F, class... Bound>
    void AddPointDown(F call, Bound... bound) {
        presses_.push_back(std::make_shared<const Action>([=] { call(bound...); }));
    }
    template <class F, class... Bound>
    void AddPointUp(F call, Bound... bound) {
        releases_.push_back(std::make_shared<const Action>([=] { call(bound...); }));
    }
    // Calls `call` in each frame while the button is held, with the seconds since the press.
    template <class F, class... Bound>
    void AddPointing(F call, Bound... bound) {
        holds_.push_back([=](float held) { call(held, bound...); });
    }
    template <class F>
    void AddPointEnter(F call) {
        enters_.push_back(std::make_shared<const Action>(call));
    }
    template <class F>
    void AddPointExit(F call) {
        exits_.push_back(std::make_shared<const Action>(call));
    }

    Ref<UIViewBase> window; // the window that contains the button
    bool isPointed() const { return isPointed_; }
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
    using Calls = std::vector<Handle>;
    void OnClicked();
    void StartWithWindow() { OnChildStart(); }
    void Release();
    bool IsHeld() const { return IsPressed() || isDetective; }
    void Run(const Calls& calls);

    Calls clicks_, presses_, releases_, enters_, exits_;
    std::vector<std::function<void(float)>> holds_;
    float m_pointTime = 0;
    bool isPointed_ = false;
};

} // namespace game
