#include "engine/ui/controls/Control.h"

#include "engine/base/Ease.h"
#include "engine/frame/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/CanvasGroup.h"

namespace engine {

bool Control::IsInteractable() const {
    if (!interactable || !Enabled()) return false;
    for (const SceneObject* node = object; node; node = node->Parent()) {
        auto group = node->Get<CanvasGroup>();
        if (!group || !group->Enabled()) continue;
        if (!group->interactable) return false;
        if (group->ignoresParents) break;
    }
    return true;
}

void Control::SetPressed(bool isPressed) {
    if (isPressed_ == isPressed) return;
    sinkAtPressChange_ = CurrentSink();
    isPressed_ = isPressed;
    pressChangeTime_ = Time::realTime;
}

float Control::CurrentSink() const {
    if (sink == 0 || pressChangeTime_ < 0) return 0;
    double sinkProgress = (Time::realTime - pressChangeTime_) / (isPressed_ ? 0.06 : 0.1);
    float goalSink = isPressed_ ? sink : 0;
    return sinkProgress >= 1
               ? goalSink
               : Lerp(sinkAtPressChange_, goalSink, static_cast<float>(Eased(Ease::OutQuad, sinkProgress)));
}

void Control::OnPointerDown(PointerEvent&) {
    SetPressed(IsInteractable());
}
void Control::OnPointerUp(PointerEvent&) {
    SetPressed(false);
}
void Control::OnCancel() {
    SetPressed(false);
}
void Control::OnDisabled() {
    SetPressed(false);
}

} // namespace engine
