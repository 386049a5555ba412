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
    AnimController::State PlayDieClip(const char* clipName, bool mustRestart, float blendSeconds) const;
};

[[maybe_unused]] const bool isAIFallDieRegistered = DieWays::Add<AIFallDie>("AIFallDie");

AnimController::State AIFallDie::PlayDieClip(const char* clipName, bool mustRestart,
                                             float blendSeconds) const {
    const Ref<HumanBase> person = owner.As<HumanBase>();
    AnimController* animController = person && person->Ctrl() ? person->Ctrl()->AnimCtrl.get() : nullptr;
    return animController ? animController->PlayAnim(AIAnimType::Die, clipName, mustRestart, blendSeconds)
                          : nullptr;
}

Routine AIFallDie::OnDie() {
    // `body` stays valid after the pauses, because this routine ends when the view is destroyed.
    const Ref<Transform> body = owner->view()->transform;
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, "shuaisi");
    PlayDieClip("Fulangan_Siwang_1", false, 0.2f);
    co_await Seconds(0.3f);

    // How far the first clip carries the body out and down, in metres.
    constexpr float kDistanceOut = 1.41862f, kDistanceDown = 2.060986f;
    const Vector3 startPosition = body->Position(),
                  horizontalForward(body->Forward().x, 0, body->Forward().z);
    const Vector3 endPosition =
        startPosition + kDistanceOut * Normalized(horizontalForward) - kDistanceDown * kUp;
    GameDebug::Log("变换前", startPosition.x, " ", startPosition.y, " ", startPosition.z);
    body->SetPosition(endPosition);
    GameDebug::Log("变换后", endPosition.x, " ", endPosition.y, " ", endPosition.z);
    PlayDieClip("Fulangan_Siwang_2", true, 0);
    if (const Ref<ClipPlayer> clipPlayer = body->object->FirstBelow<ClipPlayer>()) clipPlayer->Apply();
    EventCenter::Dispatch(ConstKey::Event_AI_HideKill);
    const auto groundHit = Physics::Ray(endPosition, -kUp, Physics::kMaxDistance, Util::BuildLayer());
    if (!groundHit) co_return;
    TweenPosition(body, groundHit->point, 1).Eased(Ease::Linear);
    co_await Seconds(1);

    if (FallDown()) EventCenter::Dispatch(ConstKey::Event_AI_ChainKill);
    PlayDieClip("Fulangan_Siwang_3", false, 0.2f);
}

bool AIFallDie::FallDown() const {
    constexpr float kCrushRadius = 2;
    const Vector3 landingPosition = owner->view()->transform->Position();
    const auto* roster = Battle().animals;
    bool hasKilled = false;
    for (const Ref<AIBase>& person :
         roster ? std::vector(roster->CurrentNodeAIs) : std::vector<Ref<AIBase>>()) {
        const Ref<AITransform> view = person && !person->isDead() ? person->view() : nullptr;
        if (!view || glm::distance(view->transform->Position(), landingPosition) > kCrushRadius) continue;
        person->Hurt(person->hp, nullptr, Vector3(0));
        hasKilled = true;
    }
    return hasKilled;
}

} // namespace

} // namespace game
