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
    const std::shared_ptr<AiHurtData> row = Table<AiHurtData>().Where(
        [this](const AiHurtData& each) { return Util::ToEnum<HitMaterial>(each.partical) == Part; });
    hitPercent = row ? row->percent : 1;
}

// ---- Blood ----

static bool IsBloodOn() {
    return !PlayerSetting::playerSetting || PlayerSetting::playerSetting->OpenBlood;
}

static void Splash(EffectName name, Ref<SceneObject> on, const RayHit& hit, Vector3 size = Vector3(1)) {
    auto* effects = Battle().effects;
    auto play = effects ? effects->Play(name, hit.point, Vector3(0), on, size) : nullptr;
    if (!play) return;
    play->effect->transform->SetForward(-hit.normal);
    play->SetDispear(true);
}

static void Bleed(HumanParticalBase& part, HumanBase& person, const RayHit& hit, Vector3 direction) {
    Splash(EffectName::ClothBlood, part.object, hit);
    person.PlayHurtBloodEffect(hit.collider, hit.point, direction);
    static constexpr EffectName kOnWalls[] = {EffectName::BuildBlood1, EffectName::BuildBlood2,
                                              EffectName::BuildBlood3, EffectName::BuildBlood4};
    if (auto wall = Physics::Ray(hit.point, Normalized(direction), 10, Util::BuildLayer()))
        Splash(kOnWalls[Random::Int(0, 4)], wall->collider->object, *wall, {1, 1, 0.5f});
}

void HumanParticalBase::OnHit(Bullet& attack, const RayHit& hit) {
    const Ref<HumanBase> person = aiBase.As<HumanBase>();
    if (!person || person->isDead()) return;
    if (person->AiInfo.isInvincible || person->Info.isDriverGod || person->Info.isPassengerGod) return;
    const AiController* ctrl = person->Ctrl();
    if (!ctrl || !ctrl->FightingCtrl || !ctrl->FightingCtrl->IsDefined) {
        if (IsBloodOn() && !ignoreBlood()) Bleed(*this, *person, hit, attack.velocity);
        attack.OnAttack(hit, {this});
    }
    person->Hurt(this, &attack, attack.velocity);
}

// ---- Arrows, and the last bullet ----

void HumanParticalBase::OnLastArrowHit(Collider& arrow, const IAttackObject& attack) {
    const Vector3 direction = Normalized(attack.velocity),
                  from = arrow.transform->Position() - attack.velocity * (Time::dt * 2);
    const std::vector<RayHit> hits = Physics::RayAll(from, direction, 10);
    const auto partHit = std::ranges::find(hits, hitCollider(), &RayHit::collider);
    Bullet as(nullptr, direction);
    // The arrow may have touched the part although its path misses it. The hit is then in the middle of the
    // part.
    const RayHit middle{.point = transform->Position(), .normal = -direction, .collider = hitCollider()};
    OnHit(as, partHit == hits.end() ? middle : *partHit);
}

void HumanParticalBase::LastBulletPlayClothBlood(Vector3 point, Vector3 velocity) {
    if (!IsBloodOn() || ignoreBlood()) return;
    const Vector3 direction = Normalized(velocity);
    if (auto exit = Physics::Ray(point + direction, -direction, 1, Util::HitLayer()))
        Splash(EffectName::ClothBlood, object, *exit);
}

} // namespace game
