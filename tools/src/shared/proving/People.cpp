// The people of the proving mission: what is asked of the hunter among them, and what they do at a point or a
// death.
#include <algorithm>

#include "game/battle/BattleAICtrl.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/levels/GameTaskItem.h"
#include "game/campaign/levels/NPCPointEvent.h"
#include "game/campaign/people/AIPerception.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/Villager.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/world/animals/AITransform.h"
#include "tools/src/shared/proving/Steps.h"

using namespace game;

namespace proving {

namespace {

std::vector<Ref<AIBase>> Here() {
    const auto* roster = MissionBattle::Instance().GetCtrl<BattleAICtrl>();
    return roster ? roster->CurrentNodeAIs : std::vector<Ref<AIBase>>();
}

// ---- What is asked ----

class KeyAIFleeSuccess : public GameTaskItem { // whom it is about is in safety
  public:
    using GameTaskItem::GameTaskItem;
    bool IsSuccess() override {
        return std::ranges::any_of(Here(), [](const Ref<AIBase>& each) {
            return each && each->AiInfo.isKey && each->state() == AIState::Hide;
        });
    }
};

class DontKillAnyone : public GameTaskItem {
  public:
    using GameTaskItem::GameTaskItem;
    bool IsFail() override {
        return std::ranges::any_of(Here(), [](const Ref<AIBase>& each) { return each && each->isDead(); });
    }
};

// ---- What happens ----

class PlayAnim : public NPCPointEvent {
  public:
    void Invoke(const Texts&) override {
        const Ref<Villager> who = AI.As<Villager>();
        AnimController* clips = who && who->Ctrl() ? who->Ctrl()->AnimCtrl.get() : nullptr;
        const AnimController::State state =
            clips ? clips->PlayAnim(AIAnimType::Special, pointEvent.AnimName) : nullptr;
        if (!state) return Done();
        end_ = Timer::Create(state->Length());
        end_->OnComplete.Add([this] { Done(); });
        end_->Start();
    }
    ~PlayAnim() override {
        if (end_) end_->Dispose();
    }

  private:
    std::shared_ptr<Timer> end_;
};

class SendEvent : public NPCPointEvent { // a cry that others hear
  public:
    void Invoke(const Texts&) override {
        if (AI && AI->view())
            AIPerception::Instance().Add({.soundName = "Wail",
                                          .from = AI->view()->transform->Position(),
                                          .soundRadius = 40,
                                          .soundLength = 2});
        Done();
    }
};

// ---- A hand that shoots at them ----

Routine Fire(Program&, const Script::Step& step) {
    Ref<Transform> target;
    for (const Ref<AIBase>& each : Here())
        if (each && each->AiInfo.UID == static_cast<int>(step.numbers[0]) && each->view())
            target = each->view()->ChestPoint ? Ref<Transform>(each->view()->ChestPoint)
                                              : Ref(each->view()->transform);
    co_await FireAt(step, target);
}

[[maybe_unused]] const bool known =
    TaskKinds::Add<KeyAIFleeSuccess>("KeyAIFleeSuccess") &&
    TaskKinds::Add<DontKillAnyone>("DontKillAnyone") && PointEvents::Add<PlayAnim>("PlayAnim") &&
    PointEvents::Add<SendEvent>("SendEvent") && Script::Register("fire-at", 1, Fire);

} // namespace

} // namespace proving
