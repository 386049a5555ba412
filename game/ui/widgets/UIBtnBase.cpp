#include "game/ui/widgets/UIBtnBase.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameDebug.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

REGISTER_COMPONENT(UIBtnBase)

void UIBtnBase::OnCreated() {
    Button::OnCreated();
    if (SceneObject* parent = object->Parent()) window = parent->NearestAbove<UIViewBase>();
    clickHandlers_.insert(clickHandlers_.begin(),
                          std::make_shared<const Action>([this] { DefaultListener(); }));
    onClick.Add(this, &UIBtnBase::OnClicked);
    if (window) window->OnWinInitComplete.Add(this, &UIBtnBase::OnWindowCreated);
    OnChildAwake();
    if (KeyCodeTip) KeyCodeTip->SetActive(false);
}

void UIBtnBase::OnDestroyed() {
    for (Handlers* handlers :
         {&clickHandlers_, &pressHandlers_, &releaseHandlers_, &enterHandlers_, &exitHandlers_})
        handlers->clear();
    holdHandlers_.clear();
    OnChildDestroy();
}

// Runs a copy of the list, because a handler may close the window or add other handlers. If one handler
// fails, the others still run.
void UIBtnBase::RunHandlers(const Handlers& handlers) {
    Ref<UIBtnBase> self(this);
    Handlers copy = handlers;
    for (const Handle& handler : copy)
        if (self) Guarded("a button's handler", this, *handler);
}

void UIBtnBase::OnClicked() {
    for (const Ref<UIBtnBase>& other : rejectBtn)
        if (other && other->isPointed()) return;
    const std::string& name = object->name;
    if (name != "weaponPartButton" && name != "BGButton" && name.find("MissionItem") == std::string::npos)
        PlayUISound("tongyonganniu");
    RunHandlers(clickHandlers_);
}

void UIBtnBase::ReleaseButton() {
    isFingerHolding_ = false;
    m_pointTime = 0;
    RunHandlers(releaseHandlers_);
}

void UIBtnBase::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    if (!IsHeld()) return;
    isFingerHolding_ = true;
    m_pointTime = 0;
    RunHandlers(pressHandlers_);
}

void UIBtnBase::OnPointerUp(PointerEvent& event) {
    Button::OnPointerUp(event);
    if (!IsPressed() || isDetective) ReleaseButton();
}

void UIBtnBase::OnDisabled() {
    Button::OnDisabled();
    if (isFingerHolding_ && (!IsPressed() || isDetective)) ReleaseButton();
}

void UIBtnBase::OnCancel() {
    Button::OnCancel();
    GameDebug::Log("OnCancel调用");
    ReleaseButton();
}

void UIBtnBase::OnUpdate() {
    Button::OnUpdate();
    if (isFingerHolding_ || isDetective) {
        m_pointTime += pointTimeIgnoreTimeScale ? Time::realDt : Time::dt;
        auto copy = holdHandlers_;
        for (const auto& handler : copy) Guarded("a button's handler", this, [&] { handler(m_pointTime); });
    }
    OnChildUpdate();
}

void UIBtnBase::OnPointerEnter(PointerEvent& event) {
    Button::OnPointerEnter(event);
    RunHandlers(enterHandlers_);
}

void UIBtnBase::OnPointerExit(PointerEvent& event) {
    Button::OnPointerExit(event);
    GameDebug::Log("OnPointerExit");
    RunHandlers(exitHandlers_);
}

} // namespace game
