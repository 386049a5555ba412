// One window as the controller knows it: its template, its view once it was opened, whether it is visible.
#pragma once

#include <memory>
#include <string>

#include "engine/assets/ObjectTree.h"
#include "engine/base/Event.h"
#include "engine/base/Guard.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

REFLECT_ENUM(UITweenType, None, Fade, Left, Right, Up, Down, Scale) // how a window comes and goes

class UIModel {
  public:
    UIModel(WinName name, bool loadView);
    UIModel(const UIModel&) = delete;

    WinName winName() const { return m_winName; }
    bool isVisiable() const { return m_IsVisiable; }
    bool isActive() const { return static_cast<bool>(_mViewBase); }
    Ref<UIViewBase> viewBase() const { return _mViewBase; }
    // The view as the window's own class; none when there is no view or it is another one.
    template <class T>
    Ref<T> GetEntityBase() const {
        return _mViewBase.As<T>();
    }

    // Shows the template of that name instead of its own, from the next view on.
    void ChangeView(const std::string& viewName);
    void Destroy(); // the view goes; the next open makes a new one
    void Show(bool value);
    // For who moves a window by himself: the controller raises neither, it tells all by "Envnt_UI_Open".
    engine::Event<UITweenType> OnOpenComplete, OnCloseComplete;

    // ---- Steps of the controller ----
    // Calls a hook of the view, if there is one; an error there is logged and stops nothing.
    template <class... P, class... A>
    void Hook(const char* name, void (UIViewBase::*hook)(P...), const A&... arguments) const {
        if (_mViewBase) Guarded(name, _mViewBase.Get(), [&] { (_mViewBase.Get()->*hook)(arguments...); });
    }
    bool HasView(); // or a template to make it from, which is loaded when it isn't there yet
    Routine PreOpen(WinArgs args);
    Routine Open();
    void PreClose();
    Routine PlayCloseAnimation();
    void AfterCloseAnim();
    void UnLoad(); // hides the view
    void PlayerChanged() const;
    int closing = 0; // close steps under way: an open waits for them

  private:
    void OnLoadPrefab(std::shared_ptr<ObjectTree> prefab);
    void Load();
    Routine Play(Routine (UIViewBase::*animation)());
    Ref<SceneObject> GetViewParent() const;

    std::shared_ptr<ObjectTree> m_Prefab;
    WinName m_winName;
    Ref<UIViewBase> _mViewBase;
    bool m_IsVisiable = false, isFilled_ = false; // the latter from `Refresh` on
    std::string changedViewName;
};

} // namespace game
