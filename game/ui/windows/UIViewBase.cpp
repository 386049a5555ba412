#include "game/ui/windows/UIViewBase.h"

#include <algorithm>

#include "engine/ui/CanvasGroup.h"
#include "game/core/GameDebug.h"
#include "game/core/WinName.h"
#include "game/ui/widgets/UIAnimationBase.h"
#include "game/ui/windows/LoadCameraCtrl.h"
#include "game/ui/windows/UIController.h"

namespace game {

const std::vector<Ref<UIViewPartBase>>& UIViewBase::uiViewParts() {
    if (!arePartsCollected_) {
        arePartsCollected_ = true;
        m_uiViewParts = object->AllBelow<UIViewPartBase>(true);
    }
    return m_uiViewParts;
}

void UIViewBase::RegistPart(Ref<UIViewPartBase> part) {
    const auto& parts = uiViewParts();
    if (std::ranges::find(parts, part) == parts.end()) m_uiViewParts.push_back(part);
}

void UIViewBase::UnRegistPart(Ref<UIViewPartBase> part) {
    std::erase(m_uiViewParts, part);
}

// Works on a copy of the list, because parts may be added or removed meanwhile. If one part fails, the others
// are still called.
template <class F>
void UIViewBase::ForEachPart(F&& action) {
    std::vector<Ref<UIViewPartBase>> parts = uiViewParts();
    for (const Ref<UIViewPartBase>& part : parts)
        if (part) Guarded("a window part", part.Get(), [&] { action(*part); });
}

void UIViewBase::OnChildStart() {
    ForEachPart([](UIViewPartBase& part) { part.OnChildStart(); });
}
void UIViewBase::OnOpenStart() {
    ForEachPart([](UIViewPartBase& part) { part.OnOpenStart(); });
}
void UIViewBase::OnShowStart() {
    ForEachPart([](UIViewPartBase& part) { part.OnShowStart(); });
}
void UIViewBase::OnCloseStart() {
    ForEachPart([](UIViewPartBase& part) { part.OnCloseStart(); });
}
void UIViewBase::OnCloseComplete() {
    ForEachPart([](UIViewPartBase& part) { part.OnCloseComplete(); });
}
void UIViewBase::Refresh(const WinArgs& args) {
    ForEachPart([&](UIViewPartBase& part) { part.Refresh(args); });
}

void UIViewBase::OnOpenComplete() {
    // These windows cover the menu's background scene, so its camera is hidden.
    static const WinName kCoveringWindows[] = {
        WinName::WeaponTypeUI,        WinName::LevelSelectUI,    WinName::GiftBagUI,
        WinName::CommandExhibitionUI, WinName::PVPmainUI,        WinName::BuyingEquipmentsUI,
        WinName::BuyEquipmentsTypeUI, WinName::MailUI,           WinName::PVPSeasonAwardUI,
        WinName::PVPActivityUI,       WinName::PVPLevelRewardUI, WinName::LevelMainSelectUI};
    if (std::ranges::find(kCoveringWindows, winName) != std::end(kCoveringWindows))
        LoadCameraCtrl::Instance().HideCamera();
    ForEachPart([](UIViewPartBase& part) { part.OnOpenComplete(); });
}

void UIViewBase::Init(WinName name) {
    winName = name;
    Guarded("OnChildStart", this, [&] { OnChildStart(); });
    OnWinInitComplete.Raise();
}

void UIViewBase::OnHide() {
    object->GetOrAdd<CanvasGroup>()->alpha = 0;
}
void UIViewBase::OnDisplay() {
    object->GetOrAdd<CanvasGroup>()->alpha = 1;
}

std::shared_ptr<UIPlayCallBack> UIViewBase::CloseSelf() {
    return UIController::Instance().CloseWin(winName);
}

std::vector<Ref<TweenComponent>>& UIViewBase::PartTweens() {
    if (m_partTweens.empty()) m_partTweens = object->AllBelow<TweenComponent>(true);
    return m_partTweens;
}

Routine UIViewBase::EnterAnimator() {
    for (const Ref<TweenComponent>& tween : PartTweens())
        if (tween && tween->loops != -1 && tween->autoPlay) tween->Restart();
    UIAnimationBase::OpenAll(*object);
    GameDebug::Log("等待时间" + ToText(openAnimationTime));
    co_await RealSeconds(openAnimationTime);
}

Routine UIViewBase::ExitAnimator() {
    for (const Ref<TweenComponent>& tween : PartTweens())
        if (tween && tween->loops != -1 && tween->closeAutoPlay) {
            if (tween->closeReverse)
                tween->PlayBackwards();
            else
                tween->Restart();
        }
    co_await RealSeconds(closeAnimationTime);
}

} // namespace game
