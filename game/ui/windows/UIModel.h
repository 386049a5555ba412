// A window as `UIController` sees it: its template, its view (created when it is first opened), and whether
// it is visible.
#pragma once

#include <memory>
#include <string>

#include "engine/assets/ObjectTree.h"
#include "engine/base/Event.h"
#include "engine/base/Guard.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

REFLECT_ENUM(UITweenType, None, Fade, Left, Right, Up, Down, Scale) // how a window enters and leaves

class UIModel {
  public:
    UIModel(WinName name, bool mustPreload);
    UIModel(const UIModel&) = delete;

    WinName winName() const { return m_winName; }
    bool isVisiable() const { return m_IsVisiable; }
    bool isActive() const { return static_cast<bool>(_mViewBase); }
    Ref<UIViewBase> viewBase() const { return _mViewBase; }
    // Returns the view as a `T`, or null if there is no view or it has another class.
    template <class T>
    Ref<T> GetEntityBase() const {
        return _mViewBase.As<T>();
    }

    // Uses another template from the next view on.
    void ChangeView(const std::string& viewName);
    void Destroy(); // destroys the view; the next open creates a new one
    void Show(bool isShown);
    // Nothing raises these events. `UIController` sends `Envnt_UI_Open` instead.
    Event<UITweenType> OnOpenComplete, OnCloseComplete;

    // ---- Called by `UIController` ----
    // Calls a hook of the view, if there is a view. Exceptions are logged and don't stop the caller.
    template <class... P, class... A>
    void Hook(const char* name, void (UIViewBase::*hook)(P...), const A&... arguments) const {
        if (_mViewBase) Guarded(name, _mViewBase.Get(), [&] { (_mViewBase.Get()->*hook)(arguments...); });
    }
    // Returns whether there is a view, or a template from which it can be created. Loads the template if
    // needed.
    bool HasView();
    Routine PreOpen(WinArgs args);
    Routine Open();
    void PreClose();
    Routine PlayCloseAnimation();
    void AfterCloseAnim();
    void UnLoad(); // hides the view
    void PlayerChanged() const;
    int closeAnimationCount = 0; // number of running close animations; the next open waits for them

  private:
    void OnLoadPrefab(std::shared_ptr<ObjectTree> prefab);
    void Load(); // creates the view if there is none
    Routine PlayAnimation(Routine (UIViewBase::*animation)());
    Ref<SceneObject> GetViewParent() const;

    std::shared_ptr<ObjectTree> m_Prefab;
    WinName m_winName;
    Ref<UIViewBase> _mViewBase;
    bool m_IsVisiable = false, isRefreshedSinceOpen_ = false;
    std::string changedViewName; // name of another template; empty = its own
};

} // namespace game
