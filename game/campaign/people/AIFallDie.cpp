// The person falls over the railing in front of them, and kills those they land on.
#include "engine/frame/Tween.h"
#include "engine/physics/Physics.h"
#include "game/battle/BattleAICtrl.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/people/AIDieWay.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/HumanView.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/spare/core/GameUtil.h"

namespace game {

namespace {

class AIFallDie : public AIDieWayBase {
  public:
    Routine OnDie() override;

  private:
    bool FallDown() const; // kills everybody nearby; returns whether there was anybody
    AnimController::State Play(const char* clip, bool replace, float blend) const;
};

[[maybe_unused]] const bool knowsAIFallDie = DieWays::Add<AIFallDie>("AIFallDie");

AnimController::State AIFallDie::Play(const char* clip, bool replace, float blend) const {
    const Ref<HumanBase> person = owner.As<HumanBase>();
    AnimController* clips = person && person->Ctrl() ? person->Ctrl()->AnimCtrl.get() : nullptr;
    return clips ? clips->PlayAnim(AIAnimType::Die, clip, replace, blend) : nullptr;
}

Routine AIFallDie::OnDie() {
    // `body` stays valid after the pauses, because this routine ends when the view is destroyed.
    const Ref<Transform> body = owner->view()->transform;
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, "shuaisi");
    Play("Fulangan_Siwang_1", false, 0.2f);
    co_await Seconds(0.3f);

    // How far the first clip carries the body out and down, in metres.
    constexpr float kOut = 1.41862f, kDown = 2.060986f;
    const Vector3 before = body->Position(), ahead(body->Forward().x, 0, body->Forward().z);
    const Vector3 after = before + kOut * Normalized(ahead) - kDown * kUp;
    GameDebug::Log("变换前", before.x, " ", before.y, " ", before.z);
    body->SetPosition(after);
    GameDebug::Log("变换后", after.x, " ", after.y, " ", after.z);
    Play("Fulangan_Siwang_2", true, 0);
    if (const Ref<ClipPlayer> clips = body->object->FirstBelow<ClipPlayer>()) clips->Apply();
    EventCenter::Dispatch(ConstKey::Event_AI_HideKill);
    const auto ground = Physics::Ray(after, -kUp, Physics::kFar, Util::BuildLayer());
    if (!ground) co_return;
    TweenPosition(body, ground->point, 1).Eased(Ease::Linear);
    co_await Seconds(1);

    if (FallDown()) EventCenter::Dispatch(ConstKey::Event_AI_ChainKill);
    Play("Fulangan_Siwang_3", false, 0.2f);
}

bool AIFallDie::FallDown() const {
    constexpr float kNear = 2;
    const Vector3 here = owner->view()->transform->Position();
    const auto* roster = Battle().animals;
    bool hasMet = false;
    for (const Ref<AIBase>& each :
         roster ? std::vector(roster->CurrentNodeAIs) : std::vector<Ref<AIBase>>()) {
        const Ref<AITransform> view = each && !each->isDead() ? each->view() : nullptr;
        if (!view || glm::distance(view->transform->Position(), here) > kNear) continue;
        each->Hurt(each->hp, nullptr, Vector3(0));
        hasMet = true;
    }
    return hasMet;
}

} // namespace

} // namespace game
