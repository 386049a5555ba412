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

void LongClick::LongPress(bool bStart) {
    pressedAt_ = bStart ? Time::time : -1;
}

void LongClick::OnUpdate() {
    if (Ping <= 0 || pressedAt_ < 0 || Time::time - pressedAt_ <= Ping) return;
    pressedAt_ = -1;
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
    obj_ = root ? root->object->Child(path) : Find(path);
    if (obj_) Tell();
}

void HideTool::OnClick() {
    if (!obj_) {
        buttonText->text = "错误";
        return;
    }
    obj_->SetActive(!obj_->ActiveSelf());
    Tell();
}

void HideTool::Tell() {
    buttonText->text = obj_->ActiveSelf() ? "隐藏" : "显示";
}

// ---- Flying past the target ----

void MoveForward::OnStarted() {
    constexpr float kBeside = 1.8f, kSeconds = 1;
    transform->SetParent(nullptr);
    if (target) transform->LookAt(target->Position() + Vector3(kBeside));
    if (startPos) transform->SetPosition(startPos->Position());
    After(kSeconds, engine::Clock::Scaled, [self = Ref(object)] {
        if (self) Destroy(self);
    });
}

void MoveForward::OnPhysicsStep() {
    transform->SetPosition(transform->Position() +
                           transform->Forward() * (static_cast<float>(MoveSpeed) * Time::fixedStep));
}

} // namespace game
