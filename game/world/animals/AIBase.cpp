#include "game/world/animals/AIBase.h"

#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/Common.h"
#include "game/core/ConstKey.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/generated/Tables.h"
#include "game/online/reports/ReportOnce.h"
#include "game/resources/ResMgr.h"
#include "game/resources/bundles/ResMgr.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/BattleHuntPreyAnimCtrl.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "game/world/animals/HuntHitPart.h"

namespace game {

[[maybe_unused]] static const bool isNoneAIRegistered = AIKinds::Add<NoneAI>("NoneAI");

std::string AIBase::Label() const {
    return "animal " + std::to_string(ID()) + " on " + CurPath;
}

// ---- Model ----

// Returns a random one of the models that `specialModel` lists: "1_4" means the rows 1 and 4 of the table
// CarAndSpecialData.
static std::shared_ptr<Template> LoadRandomModel(const std::string& specialModel) {
    const auto& rows = DataMgr::Instance().LevelTables->TbCarAndSpecialData;
    const int rowID = Util::ToInt(Util::Random(Util::Split(specialModel, '_')));
    const Config::CarAndSpecialData* modelRow = rows.GetOrDefault(rowID);
    if (!modelRow) {
        Log::Error("tbcarandspecialdata has no row " + std::to_string(rowID));
        return nullptr;
    }
    return AssetKit::ResMgr::Instance().LoadAssets<Template>(modelRow->CarAndSpecialModelRoute + "/" +
                                                             modelRow->CarAndSpecialModel);
}

bool AIBase::LoadView() {
    std::shared_ptr<Template> model = LoadRandomModel(AiInfo.specialModel);
    if (!model) return false; // already logged
    Ref<SceneObject> object = Instantiate(model->Original(), modelParent_);
    aiView = object->Get<HuntAITransform>();
    if (!aiView) {
        Log::Error(object->Label() + ": is no animal's model");
        engine::Destroy(object);
        return false;
    }
    MaxHp = hp;
    aiView->Init(*this);
    ResMgr::Instance().aiTransformCache.try_emplace(AiInfo.specialModel, aiView);
    if (LoadViewComplete) LoadViewComplete();
    return true;
}

Ref<AITransform> AIBase::view() const {
    return aiView;
}

void AIBase::UnloadView() {
    AiCtrl = nullptr;
    if (Ref<HuntAITransform> view = std::exchange(aiView, nullptr)) DestroyNow(view->object);
}

void AIBase::Destroy() {
    EventCenter::Dispatch(ConstKey::Event_Ai_Remove_Icon, this);
    if (auto* animals = Battle().animals) animals->RemoveAI(*this);
}

// ---- Hit points and death ----

void AIBase::ChangeHp(float damage) {
    hp -= damage;
    if (hp > 0) return;
    hp = 0;
    isDead_ = true;
}

void AIBase::ChangeStation(AIState state) {
    const AIState oldState = std::exchange(state_, state);
    EventCenter::Dispatch(ConstKey::Event_Ai_Change_Station, this, state, oldState);
}

void AIBase::Hurt(float damage, Ref<IHitObject> hitPart, Vector3 shotVelocity) {
    if (Ref<AITransform> animalView = view()) animalView->SplashWhite(1, 0.2f, 0.05f);
    if (isDead_) return;
    ChangeHp(damage);
    if (AiCtrl) AiCtrl->OnHurt(hitPart);
    const std::string currentAnim = aiView ? aiView->CurPlayAnimName : "";
    auto reaction = BattleHuntPreyAnimCtrl::GetHunterAnimationList(ID(), currentAnim);
    const bool isHeadHit = !aiView || HuntHitPart::Nearest(*aiView, Hunt().HitLockPoint) == HitPart::Head;
    if (isDead_) {
        const bool isEarlyInClip =
            reaction && reaction->timePercent != 0 && !aiView->IsPast(reaction->timePercent);
        BeDead(hitPart, shotVelocity);
        if (!aiView) {
        } else if (!reaction) {
            aiView->Fall("Death_Stand", shotVelocity);
        } else if (isEarlyInClip) {
            aiView->Fall(isHeadHit ? reaction->deathHeadAnim1 : reaction->deathTailAnim1, shotVelocity);
        } else {
            aiView->Fall(isHeadHit ? reaction->deathHeadAnim2 : reaction->deathTailAnim2, shotVelocity);
        }
    } else {
        if (reaction && reaction->timePercent != 0) return;
        if (aiView)
            aiView->React(!reaction   ? "Hit_Stand"
                          : isHeadHit ? reaction->hitHeadAnim2
                                      : reaction->hitTailAnim2);
    }
    ReportOnce("tutorial_step_2_7");
}

HitMaterial AIBase::RandomBodyPart() {
    static const std::vector parts = {HitMaterial::Arm, HitMaterial::Body, HitMaterial::Leg,
                                      HitMaterial::Head};
    return Random::Pick(parts);
}

void AIBase::BeDead(Ref<IHitObject> hitPart, Vector3 shotVelocity) {
    if (Ref<AITransform> animalView = view()) {
        Ref<SceneObject> deadAnimalParent = BattleController::Instance().aiTransform();
        if (deadAnimalParent && !AiInfo.ignorePuppet && !AiInfo.isUnFreeParent)
            animalView->object->SetParent(deadAnimalParent);
        Util::SetTag(animalView->object, ConstKey::Tag_Ai_Dead, true);
    }
    const auto* animals = Battle().animals;
    const auto killWays = animals ? animals->GetKillWay(this, hitPart, nullptr) : std::vector<KillWayInfo>();
    EventCenter::Dispatch(ConstKey::Event_AiDead, this, hitPart, killWays);
    EventCenter::Dispatch(ConstKey::Event_Ai_Remove_Icon, this);
    ChangeStation(AIState::Die);
    if (OnDie) OnDie(shotVelocity);
    if (AiCtrl) AiCtrl->OnDie(hitPart ? hitPart->hitMaterial : RandomBodyPart());
}

} // namespace game
