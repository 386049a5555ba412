#include "game/campaign/people/HumanParticalBase.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "game/battle/BattleController.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/HumanView.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/player/PlayerSetting.h"
#include "game/presentation/effects/EffectPlay.h"
#include "game/spare/core/GameUtil.h"

namespace game {

REGISTER_COMPONENT(HumanParticalBase)

void HumanParticalBase::OnEnabled() {
    hitMaterial = Part;
    if (!ForceRigidbody) ForceRigidbody = Get<Rigidbody>();
    const Ref<HumanView> view = Util::FindParent<HumanView>(object);
    if (!view) return Log::Error(Label() + ": isn't below a person's HumanView");
    aiBase = view->parent;
    if (!aiBase) return; // the view calls this again as soon as it has its person
    const std::shared_ptr<AiHurtData> partRow = Table<AiHurtData>().Where(
        [this](const AiHurtData& hurtRow) { return Util::ToEnum<HitMaterial>(hurtRow.partical) == Part; });
    hitPercent = partRow ? partRow->percent : 1;
}

// ---- Blood ----

static bool IsBloodOn() {
    return !PlayerSetting::playerSetting || PlayerSetting::playerSetting->OpenBlood;
}

static void PlaySplash(EffectName name, Ref<SceneObject> parent, const RayHit& hit,
                       Vector3 size = Vector3(1)) {
    auto* effects = Battle().effects;
    auto splash = effects ? effects->Play(name, hit.point, Vector3(0), parent, size) : nullptr;
    if (!splash) return;
    splash->effect->transform->SetForward(-hit.normal);
    splash->SetDispear(true);
}

static void ShowBlood(HumanParticalBase& hitPart, HumanBase& person, const RayHit& hit,
                      Vector3 shotDirection) {
    PlaySplash(EffectName::ClothBlood, hitPart.object, hit);
    person.PlayHurtBloodEffect(hit.collider, hit.point, shotDirection);
    static constexpr EffectName kWallStains[] = {EffectName::BuildBlood1, EffectName::BuildBlood2,
                                                 EffectName::BuildBlood3, EffectName::BuildBlood4};
    if (auto wallHit = Physics::Ray(hit.point, Normalized(shotDirection), 10, Util::BuildLayer()))
        PlaySplash(kWallStains[Random::Int(0, 4)], wallHit->collider->object, *wallHit, {1, 1, 0.5f});
}

void HumanParticalBase::OnHit(Bullet& bullet, const RayHit& hit) {
    const Ref<HumanBase> person = aiBase.As<HumanBase>();
    if (!person || person->isDead()) return;
    if (person->AiInfo.isInvincible || person->Info.isDriverGod || person->Info.isPassengerGod) return;
    const AiController* ctrl = person->Ctrl();
    if (!ctrl || !ctrl->FightingCtrl || !ctrl->FightingCtrl->IsDefined) {
        if (IsBloodOn() && !ignoreBlood()) ShowBlood(*this, *person, hit, bullet.velocity);
        bullet.OnAttack(hit, {this});
    }
    person->Hurt(this, &bullet, bullet.velocity);
}

// ---- Arrows, and the last bullet ----

void HumanParticalBase::OnLastArrowHit(Collider& arrowCollider, const IAttackObject& attacker) {
    const Vector3 arrowDirection = Normalized(attacker.velocity),
                  rayStart = arrowCollider.transform->Position() - attacker.velocity * (Time::dt * 2);
    const std::vector<RayHit> hits = Physics::RayAll(rayStart, arrowDirection, 10);
    const auto partHit = std::ranges::find(hits, hitCollider(), &RayHit::collider);
    Bullet bullet(nullptr, arrowDirection);
    // The arrow may have touched the part although its path misses it. The hit is then in the middle of the
    // part.
    const RayHit middleHit{
        .point = transform->Position(), .normal = -arrowDirection, .collider = hitCollider()};
    OnHit(bullet, partHit == hits.end() ? middleHit : *partHit);
}

void HumanParticalBase::LastBulletPlayClothBlood(Vector3 point, Vector3 velocity) {
    if (!IsBloodOn() || ignoreBlood()) return;
    const Vector3 direction = Normalized(velocity);
    if (auto exitHit = Physics::Ray(point + direction, -direction, 1, Util::HitLayer()))
        PlaySplash(EffectName::ClothBlood, object, *exitHit);
}

} // namespace game
