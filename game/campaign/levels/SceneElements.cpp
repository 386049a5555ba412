#include "game/campaign/levels/SceneElements.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "game/campaign/CampaignEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/AITransform.h"

namespace game {

REGISTER_COMPONENT(TestRoleInLevel)
REGISTER_COMPONENT(PVPMarkers)

bool AIEventBase::IsConditionTrue() {
    Ref<AITransform> selfView = self ? self->view() : nullptr;
    if (!selfView) return false;
    for (const Ref<AIBase>& receiver : reciverList) {
        Ref<AITransform> receiverView = receiver ? receiver->view() : nullptr;
        if (!receiverView || std::ranges::find(ignoreList, receiver) != ignoreList.end()) continue;
        if (glm::length(receiverView->transform->Position() - selfView->transform->Position()) >
            triggerDistance)
            continue;
        targetAI = receiver;
        ignoreList.push_back(receiver);
        return true;
    }
    return false;
}

void AIEventBase::SendEvent() {
    GameDebug::Log(FormatText("{0} {1} {2}", self ? self->ID() : 0, targetAI ? targetAI->ID() : 0,
                              static_cast<int>(aiEventName)));
    EventCenter::Dispatch(ConstKey::Event_AI_Interaction, self, targetAI, aiEventName);
    DoActionAfterSendEvent();
}

void TestRoleInLevel::OnUpdate() {
    if (!Target) return;
    const Vector3 toTarget = Target->Position() - transform->Position();
    if (glm::length(toTarget) > 0)
        transform->SetRotation(glm::slerp(transform->Rotation(), LookRotation(toTarget),
                                          std::clamp(Time::dt * AngleSpeed, 0.0f, 1.0f)));
    AngleSpeed += Time::dt;
}

} // namespace game
