// How two people greet each other. If one of them dies or is removed, the other one can go on.
#include <algorithm>

#include "engine/physics/Physics.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/HumanView.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/spare/core/GameUtil.h"

namespace game {

// Turns by at most 15 degrees per frame, and waits while the person is frozen. Run it on the view, so that it
// ends with the view.
static Routine TurnTo(Ref<HumanBase> person, Quaternion goalRotation) {
    while (person && person->view() && !person->isDead()) {
        const Ref<Transform> body = person->view()->transform;
        const float remainingAngle = Angle(body->Rotation(), goalRotation);
        if (remainingAngle <= 0.2f && !person->IsImmobile()) break;
        co_await NextFrame();
        if (!person || !person->view()) break;
        if (!person->IsImmobile())
            body->SetRotation(Slerp(body->Rotation(), goalRotation, std::min(1.0f, 15 / remainingAngle)));
    }
}

static Quaternion RotationTowards(const AITransform& fromView, Ref<AIBase> other) {
    const Ref<AITransform> otherView = other ? other->view() : nullptr;
    Vector3 toOther =
        otherView ? otherView->transform->Position() - fromView.transform->Position() : Vector3(0);
    toOther.y = 0;
    return glm::length(toOther) > 0.01f ? LookRotation(toOther) : fromView.transform->Rotation();
}

void HumanBase::DoSendInteract(Ref<AIBase> target) {
    if (view_) greetingRoutine_ = StartRoutine(view_.Get(), DoSendInteractCor(target));
}
void HumanBase::DoResponseInteract(Ref<AIBase> sender, AIEventName eventName) {
    if (view_ && IsAtEase())
        greetingRoutine_ = StartRoutine(view_.Get(), DoResponseInteractCor(sender, eventName));
}

Routine HumanBase::DoSendInteractCor(Ref<AIBase> target) {
    if (Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->PauseMove();
    const Quaternion initialRotation = LookRotation(view_->transform->Forward());
    co_await TurnTo(this, RotationTowards(*view_, target));
    if (isDead()) co_return;
    const std::string greetingName = GetSenderEventName(target);
    EventCenter::Dispatch(ConstKey::Event_AI_Interaction, this, target,
                          Util::ToEnum<AIEventName>(greetingName));
    if (Ctrl()->AnimCtrl) co_await OwnSeconds(Ctrl()->AnimCtrl->On("Interact", greetingName));
    co_await TurnTo(this, initialRotation);
    if (isDead() || !Ctrl()) co_return;
    if (Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->ResumeMove();
    if (Ctrl()->InteractCtrl) Ctrl()->InteractCtrl->pauseInteract = false;
}

Routine HumanBase::DoResponseInteractCor(Ref<AIBase> sender, AIEventName eventName) {
    if (Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->PauseMove();
    const Quaternion initialRotation = LookRotation(view_->transform->Forward());
    co_await TurnTo(this, RotationTowards(*view_, sender));
    if (isDead()) co_return;
    if (Ctrl()->AnimCtrl)
        co_await OwnSeconds(
            Ctrl()->AnimCtrl->On("Interact", GetReciverEventName(sender, eventName), false, 0.1f));
    co_await TurnTo(this, initialRotation);
    if (!isDead() && Ctrl() && Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->ResumeMove();
}

bool HumanBase::IsTargetInView(Ref<AIBase> target) const {
    const Ref<AITransform> targetView = target ? target->view() : nullptr;
    if (!view_ || !targetView) return false;
    const Vector3 toTarget = targetView->transform->Position() - view_->transform->Position();
    if (glm::length(toTarget) >= 1 || Angle(view_->transform->Forward(), {toTarget.x, 0, toTarget.z}) >= 45)
        return false;
    // Only buildings and ground hide the other person. Objects with the tag "FireArrow" don't.
    const std::optional<RayHit> barrier = Physics::Line(
        view_->transform->Position() + kUp, targetView->transform->Position() + kUp, Util::BuildLayer());
    return !barrier || barrier->collider->object->tag == "FireArrow";
}

} // namespace game
