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
static Routine TurnTo(Ref<HumanBase> who, Quaternion goal) {
    while (who && who->view() && !who->isDead()) {
        const Ref<Transform> body = who->view()->transform;
        const float angle = Angle(body->Rotation(), goal);
        if (angle <= 0.2f && !who->IsImmobile()) break;
        co_await NextFrame();
        if (!who || !who->view()) break;
        if (!who->IsImmobile()) body->SetRotation(Slerp(body->Rotation(), goal, std::min(1.0f, 15 / angle)));
    }
}

static Quaternion Towards(const AITransform& from, Ref<AIBase> other) {
    const Ref<AITransform> view = other ? other->view() : nullptr;
    Vector3 toOther = view ? view->transform->Position() - from.transform->Position() : Vector3(0);
    toOther.y = 0;
    return glm::length(toOther) > 0.01f ? LookRotation(toOther) : from.transform->Rotation();
}

void HumanBase::DoSendInteract(Ref<AIBase> target) {
    if (view_) greeting_ = StartRoutine(view_.Get(), DoSendInteractCor(target));
}
void HumanBase::DoResponseInteract(Ref<AIBase> sender, AIEventName eventName) {
    if (view_ && IsAtEase()) greeting_ = StartRoutine(view_.Get(), DoResponseInteractCor(sender, eventName));
}

Routine HumanBase::DoSendInteractCor(Ref<AIBase> target) {
    if (Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->PauseMove();
    const Quaternion home = LookRotation(view_->transform->Forward());
    co_await TurnTo(this, Towards(*view_, target));
    if (isDead()) co_return;
    const std::string greeting = GetSenderEventName(target);
    EventCenter::Dispatch(ConstKey::Event_AI_Interaction, this, target, Util::ToEnum<AIEventName>(greeting));
    if (Ctrl()->AnimCtrl) co_await OwnSeconds(Ctrl()->AnimCtrl->On("Interact", greeting));
    co_await TurnTo(this, home);
    if (isDead() || !Ctrl()) co_return;
    if (Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->ResumeMove();
    if (Ctrl()->InteractCtrl) Ctrl()->InteractCtrl->pauseInteract = false;
}

Routine HumanBase::DoResponseInteractCor(Ref<AIBase> sender, AIEventName eventName) {
    if (Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->PauseMove();
    const Quaternion home = LookRotation(view_->transform->Forward());
    co_await TurnTo(this, Towards(*view_, sender));
    if (isDead()) co_return;
    if (Ctrl()->AnimCtrl)
        co_await OwnSeconds(
            Ctrl()->AnimCtrl->On("Interact", GetReciverEventName(sender, eventName), false, 0.1f));
    co_await TurnTo(this, home);
    if (!isDead() && Ctrl() && Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->ResumeMove();
}

bool HumanBase::IsTargetInView(Ref<AIBase> target) const {
    const Ref<AITransform> other = target ? target->view() : nullptr;
    if (!view_ || !other) return false;
    const Vector3 toOther = other->transform->Position() - view_->transform->Position();
    if (glm::length(toOther) >= 1 || Angle(view_->transform->Forward(), {toOther.x, 0, toOther.z}) >= 45)
        return false;
    // Only buildings and ground hide the other person. Objects with the tag "FireArrow" don't.
    const std::optional<RayHit> barrier = Physics::Line(
        view_->transform->Position() + kUp, other->transform->Position() + kUp, Util::BuildLayer());
    return !barrier || barrier->collider->object->tag == "FireArrow";
}

} // namespace game
