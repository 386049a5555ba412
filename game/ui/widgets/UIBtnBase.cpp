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
    clicks_.insert(clicks_.begin(), std::make_shared<const Action>([this] { DefaultListener(); }));
    onClick.Add(this, &UIBtnBase::OnClicked);
    if (window) window->OnWinInitComplete.Add(this, &UIBtnBase::StartWithWindow);
    OnChildAwake();
    if (KeyCodeTip) KeyCodeTip->SetActive(false);
}

void UIBtnBase::OnDestroyed() {
    for (Calls* calls : {&clicks_, &presses_, &releases_, &enters_, &exits_}) calls->clear();
    holds_.clear();
    OnChildDestroy();
}

// Runs a copy of the list, because a handler may close the window or add other handlers. If one handler
// fails, the others still run.
void UIBtnBase::Run(const Calls& calls) {
    Ref<UIBtnBase> self(this);
    Calls copy = calls;
    for (const Handle& call : copy)
        if (self) Guarded("a button's handler", this, *call);
}

void UIBtnBase::OnClicked() {
    for (const Ref<UIBtnBase>& other : rejectBtn)
        if (other && other->isPointed()) return;
    const std::string& name = object->name;
    if (name != "weaponPartButton" && name != "BGButton" && name.find("MissionItem") == std::string::npos)
        PlayUISound("tongyonganniu");
    Run(clicks_);
}

void UIBtnBase::Release() {
    isPointed_ = false;
    m_pointTime = 0;
    Run(releases_);
}

void UIBtnBase::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    if (!IsHeld()) return;
    isPointed_ = true;
    m_pointTime = 0;
    Run(presses_);
}

void UIBtnBase::OnPointerUp(PointerEvent& event) {
    Button::OnPointerUp(event);
    if (!IsPressed() || isDetective) Release();
}

void UIBtnBase::OnDisabled() {
    Button::OnDisabled();
    if (isPointed_ && (!IsPressed() || isDetective)) Release();
}

void UIBtnBase::OnCancel() {
    Button::OnCancel();
    GameDebug::Log("OnCancel调用");
    Release();
}

void UIBtnBase::OnUpdate() {
    Button::OnUpdate();
    if (isPointed_ || isDetective) {
        m_pointTime += pointTimeIgnoreTimeScale ? Time::realDt : Time::dt;
        auto copy = holds_;
        for (const auto& call : copy) Guarded("a button's handler", this, [&] { call(m_pointTime); });
    }
    OnChildUpdate();
}

void UIBtnBase::OnPointerEnter(PointerEvent& event) {
    Button::OnPointerEnter(event);
    Run(enters_);
}

void UIBtnBase::OnPointerExit(PointerEvent& event) {
    Button::OnPointerExit(event);
    GameDebug::Log("OnPointerExit");
    Run(exits_);
}

} // namespace game
