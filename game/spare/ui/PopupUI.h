// An older system for popups, which `UIController` has replaced.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "game/spare/core/PopupAction.h"
#include "game/spare/core/RunTimeSequence.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIController.h"

namespace game {

struct UISequence {};

// How to open a window, and what to call afterwards.
class UIPlay {
  public:
    UIPlay(UITweenType type, std::shared_ptr<RunTimeSequence> steps, OpenFlag flag, WinArgs arguments);
    ~UIPlay() { Dispose(); }
    UIPlay(const UIPlay&) = delete;

    const OpenFlag openFlag;
    const WinArgs args;
    const UITweenType tweenType;
    const std::shared_ptr<RunTimeSequence>& sequence() const { return sequence_; }
    UIPlay& OnComplete(Action callBack) {
        onComplete = std::move(callBack);
        return *this;
    }
    void Complete(); // calls the callback, but only once
    void Dispose();

  private:
    Action onComplete;
    std::shared_ptr<RunTimeSequence> sequence_;
};

class PopupUI : public IPopupObject {
  public:
    std::string ID;
    PredicateList& predicate() override { return m_predicate; }
    bool isShow() const override { return m_isShow; }
    const std::unique_ptr<UISequence>& sequence() const { return m_uiSequence; }

    std::unique_ptr<PopupAction> Popup() override {
        return IsReachPredicate() ? std::make_unique<PopupAction>(*this) : nullptr;
    }
    bool IsReachPredicate() override { return m_predicate.IsReachAnd(); }
    void AddPredicate(const Predicate& condition) override { m_predicate.Add(condition); }
    void RemovePredicate(const Predicate& condition) override { m_predicate.Remove(condition); }
    bool ContainPredicate(const Predicate& condition) override { return m_predicate.Contain(condition); }
    void AddWinName(WinName, const WinArgs&) {
        if (!m_uiSequence) m_uiSequence = std::make_unique<UISequence>();
    }

  private:
    PredicateList m_predicate;                // conditions for the popup
    std::unique_ptr<UISequence> m_uiSequence; // null until `AddWinName`
    bool m_isShow = false;                    // nothing sets it
};

class PopupWin : public Component {
  public:
    struct PopupState {
        std::string Name;
        bool isFocus = false;
        Action callBack;
    };
    MaybeRef<Text> m_title, m_content;
    std::vector<Ref<UIBtnBase>> m_btnList;
    MaybeRef<CanvasGroup> m_backGround;
    std::vector<Color> m_fontColor;
    std::vector<PopupState> statList;

    const MaybeRef<Text>& Title() const { return m_title; }
    const MaybeRef<Text>& Content() const { return m_content; }
    void AddListener(const std::string& name, bool isFourse, Action Fun) {
        statList.push_back({name, isFourse, std::move(Fun)});
    }
    void Open() {}
    void Close() {}
    REFLECT(PopupWin, Component, m_title, m_content, m_btnList, m_backGround, m_fontColor)
};

// Plays the opening animation of a window, then calls `NextAction` on the sequence. The second function only
// waits `timer` seconds before this call.
void EnterAnimator(UIViewBase& window, std::shared_ptr<RunTimeSequence> sequence);
Routine EnterAnimatorCoroutine(std::shared_ptr<RunTimeSequence> sequence, float timer);

} // namespace game
