// Base class of all window views: the component on the root of a window's template. The order of its hooks:
//
//     opened for the first time    OnChildStart of the window, then of its buttons
//     opened again                 WillSwitchToFrom
//     if it was hidden             OnOpenStart (then transparent for a frame)
//     always                       Refresh (then visible after a frame), the caller's start callback
//     if it was hidden             OnShowStart, "Start", enter animation, OnOpenComplete, "Complete"
//     always                       the caller's complete callback, AfterSwitchToFrom
//
//     closed                       OnCloseStart, exit animation (then hidden after a frame), OnCloseComplete
//     closed for another window    the same between WillSwitchTo and AfterSwitchTo
//     a window above was closed    OnRefocus, "Start", "Complete"
//     the player's data changed    OnPlayerChanged, at most once per frame
//
// "Start" and "Complete" are sent to all listeners of the event `Envnt_UI_Open`.
#pragma once

#include <vector>

#include "engine/frame/Routine.h"
#include "engine/frame/TweenComponent.h"
#include "game/ui/windows/UIViewPartBase.h"

namespace game {

enum class WinName : int32_t;
class UIPlayCallBack;

class UIViewBase : public Component {
  public:
    WinName winName{};
    float openAnimationTime = 0.4f, closeAnimationTime = 0.4f; // real seconds
    Event<> OnWinInitComplete;

    // ---- Hooks. Overrides must call the base class, which passes the call on to the parts ----
    virtual void OnChildStart();              // once, when the view is created
    virtual void OnOpenStart();               // the hidden window starts to open
    virtual void OnShowStart();               // before the enter animation
    virtual void OnRefocus() {}               // on top again, because the window above was closed
    virtual void OnPlayerChanged() {}         // the player's data has changed; may be called at any time
    virtual void WillSwitchTo(WinName) {}     // this window is being left for that one
    virtual void WillSwitchToFrom(WinName) {} // this window opens again, coming from that one
    virtual void AfterSwitchTo(WinName) {}
    virtual void AfterSwitchToFrom(WinName) {}
    virtual void OnOpenComplete(); // after the enter animation
    virtual void OnPhysicalBack() = 0;
    virtual void OnCloseStart();
    virtual void OnCloseComplete();
    virtual void Refresh(const WinArgs& args); // on every open, with the caller's arguments
    virtual void OnHide();                     // makes it fully transparent
    virtual Routine EnterAnimator();
    virtual Routine ExitAnimator();

    void Init(WinName name);
    void OnDisplay(); // makes it fully opaque
    std::shared_ptr<UIPlayCallBack> CloseSelf();

    const std::vector<Ref<UIViewPartBase>>& uiViewParts();
    void RegistPart(Ref<UIViewPartBase> part);
    void UnRegistPart(Ref<UIViewPartBase> part);

    REFLECT(UIViewBase, Component, openAnimationTime, closeAnimationTime, OnPhysicalBack)

  private:
    template <class F>
    void ForEachPart(F&& action);
    std::vector<Ref<TweenComponent>>& PartTweens();

    std::vector<Ref<TweenComponent>> m_partTweens;
    std::vector<Ref<UIViewPartBase>> m_uiViewParts;
    bool arePartsCollected_ = false;
};

} // namespace game
