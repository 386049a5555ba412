#include "game/campaign/scenery/SmallTools.h"

#include "engine/frame/Time.h"
#include "engine/frame/Timers.h"
#include "engine/scene/World.h"

namespace game {

REGISTER_COMPONENT(LongClick)
REGISTER_COMPONENT(HideTool)
REGISTER_COMPONENT(MoveForward)
REGISTER_COMPONENT(TestMoveChangeFov)

// ---- A long press ----

void LongClick::LongPress(bool isStart) {
    pressStartTime_ = isStart ? Time::time : -1;
}

void LongClick::OnUpdate() {
    if (Ping <= 0 || pressStartTime_ < 0 || Time::time - pressStartTime_ <= Ping) return;
    pressStartTime_ = -1;
    (IsAI ? AiInfo : Info)->SetActive(true);
}

void LongClick::UPClick() {
    for (const Ref<SceneObject>& panel : {AiInfo, Info})
        if (panel) panel->SetActive(false);
}

// If the window closes during the press, no event reports its end.
void LongClick::OnDisabled() {
    LongPress(false);
    UPClick();
}

// ---- Any node by its path ----

void HideTool::OnStarted() {
    buttonText->text = "";
    inputFiled->onEndEdit.Add(this, &HideTool::OnEndEdit);
    button->AddListener([this] { OnClick(); });
}

void HideTool::OnEndEdit(std::string path) {
    chosenObject_ = root ? root->object->Child(path) : Find(path);
    if (chosenObject_) UpdateButtonText();
}

void HideTool::OnClick() {
    if (!chosenObject_) {
        buttonText->text = "错误";
        return;
    }
    chosenObject_->SetActive(!chosenObject_->ActiveSelf());
    UpdateButtonText();
}

void HideTool::UpdateButtonText() {
    buttonText->text = chosenObject_->ActiveSelf() ? "隐藏" : "显示";
}

// ---- Flying past the target ----

void MoveForward::OnStarted() {
    constexpr float kAimOffset = 1.8f, kLifeSeconds = 1;
    transform->SetParent(nullptr);
    if (target) transform->LookAt(target->Position() + Vector3(kAimOffset));
    if (startPos) transform->SetPosition(startPos->Position());
    After(kLifeSeconds, engine::Clock::Scaled, [self = Ref(object)] {
        if (self) Destroy(self);
    });
}

void MoveForward::OnPhysicsStep() {
    transform->SetPosition(transform->Position() +
                           transform->Forward() * (static_cast<float>(MoveSpeed) * Time::fixedStep));
}

} // namespace game
