#include "game/campaign/people/HumanBase.h"

#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "game/battle/BattleController.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanView.h"
#include "game/campaign/people/Surroundings.h"
#include "game/core/Common.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/generated/Tables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/resources/ResMgr.h"
#include "game/spare/core/Conversions.h"
#include "game/spare/core/GameUtil.h"
#include "game/world/WorldEvents.h"

namespace game {

HumanBase::HumanBase(const AIInfo& aiInfo, Ref<SceneObject> parent) : AIBase(aiInfo, parent), Info(aiInfo) {
    EventCenter::GetEvent(ConstKey::Event_PropsEvent)->Register(this, &HumanBase::OnEventGet);
}

HumanBase::~HumanBase() {
    HumanBase::UnloadView();
}

std::string HumanBase::Label() const {
    return (LevelFile.empty() ? "" : LevelFile + ": ") + "person " + std::to_string(AiInfo.UID);
}

// ---- Model ----

Ref<AITransform> HumanBase::view() const {
    return view_;
}

AiController* HumanBase::Ctrl() const {
    return static_cast<AiController*>(AiCtrl.get());
}

// Returns a random one of several rows: "1_4" means row 1 or row 4.
template <class Table>
static auto* RandomRow(const Table& table, const std::string& rowIDs, const char* tableName) {
    const int rowID = Util::ToInt(Util::Random(Util::Split(rowIDs, '_')));
    const auto* row = table.GetOrDefault(rowID);
    if (!row) Log::Error(std::string(tableName) + " has no row " + std::to_string(rowID));
    return row;
}

Ref<SceneObject> HumanBase::LoadAIView() {
    const Config::Tables& tables = *DataMgr::Instance().LevelTables;
    const auto* modelRow = RandomRow(tables.TbAIModelData, AiInfo.ordinaryModel, "tbaimodeldata");
    const auto* outfitRow =
        modelRow ? RandomRow(tables.TbCombinationData, modelRow->Model, "tbcombinationdata") : nullptr;
    if (!outfitRow) return nullptr;
    Gender = outfitRow->Sexuality == "男" ? AIGender::Male : AIGender::Female;
    auto bodyTemplate = AssetKit::ResMgr::Instance().LoadAssets<Template>(
        Gender == AIGender::Male ? "Chapter1/Ai_Man" : "Chapter1/Ai_Woman");
    return bodyTemplate ? Instantiate(bodyTemplate->Original(), modelParent_) : nullptr;
}

bool HumanBase::LoadView() {
    Ref<SceneObject> viewObject = LoadAIView();
    if (!viewObject) {
        Log::Error(Label() + " has no looks");
        return false;
    }
    view_ = viewObject->Get<HumanView>();
    if (!view_) {
        Log::Error(viewObject->Label() + ": is no person's model");
        engine::Destroy(viewObject);
        return false;
    }
    MaxHp = hp;
    Surroundings::Prepare(Info.createPoint);
    view_->Init(*this);
    PutOnGoods();
    AiCtrl = std::make_shared<AiController>(*this);
    if (LoadViewComplete) LoadViewComplete();
    OnLoadViewComplete.Raise();
    OnLoadTransComplete.Raise(view_);
    return true;
}

void HumanBase::UnloadView() {
    if (m_state) std::exchange(m_state, nullptr)->StateEnd();
    AiCtrl = nullptr;
    if (Ref<HumanView> view = std::exchange(view_, nullptr)) DestroyNow(view->object);
}

// ---- State ----

void HumanBase::ChangeStation(AIState state) {
    AIBase::ChangeStation(state);
    if (greetingRoutine_ && state > AIState::Patrol) {
        greetingRoutine_.Stop();
        if (Ctrl() && Ctrl()->InteractCtrl) Ctrl()->InteractCtrl->pauseInteract = false;
    }
    switch (state) {
    case AIState::Relax:
    case AIState::Idle:
    case AIState::Patrol:
    case AIState::RouteMove:
    case AIState::Sleep: aICurrentState = AICurrentState::Idle; break;
    case AIState::Warning: aICurrentState = AICurrentState::Warning; break;
    case AIState::Vigilance: aICurrentState = AICurrentState::Vigilance; break;
    default: break; // keeps `aICurrentState`
    }
}

void HumanBase::SetState(std::unique_ptr<IAIState> state) {
    if (m_state) m_state->StateEnd();
    m_state = std::move(state);
    if (m_state) m_state->StateBegin();
}

void HumanBase::OnEventGet(const std::string& eventID, Ref<PropsModel>) {
    if (!view_ || Info.registerEvent.empty()) return;
    GameDebug::Log("AI:OnEventGet--->>>" + eventID);
    for (const Older::PropsEvent& event : Info.registerEvent)
        if (event.ID == eventID)
            for (const Older::PropsEventArgs& action : event.eventArgs)
                if (Tools::RandomValue(action.rate)) DoAction(action.ID, {action.arg1, action.arg2});
}

// ---- Life ----

float HumanBase::GetHurtDamage(HitMaterial part, const IArrow* arrow) const {
    float damage = 1;
    if (AiInfo.isKey || AiInfo.camp == AIType::Enemy) {
        const WeaponInfo* weapon = CultivateSystem::Instance().weaponSystem->currentWeapon;
        const float remainingHp = 1 - (weapon ? weapon->GetDamage() : 0);
        damage = remainingHp <= (part == HitMaterial::Head ? 0.1f : 0) ? 1 : 0.65f;
    }
    return arrow && arrow->isDouble ? damage * 2 : damage;
}

bool HumanBase::PreChangeHp(int damage) {
    if (!CanBeAttackedByPlayer()) return false;
    preHP -= static_cast<float>(damage);
    return preHP <= 0;
}

bool HumanBase::PreChangeHp(HitMaterial part, const IArrow* arrow) {
    if (!CanBeAttackedByPlayer()) return false;
    const float previousPreHP = preHP;
    preHP -= GetHurtDamage(part, arrow);
    if (preHP > 0) return false;
    if (previousPreHP > 0) killMaterial = part;
    preHP = 0;
    EventCenter::Dispatch(ConstKey::Event_FireAI);
    return true;
}

void HumanBase::AddHp(int addedHp) {
    hp = preHP =
        std::min(hp + static_cast<float>(addedHp), battleRoleInfo ? battleRoleInfo->GetMaxHp() : MaxHp);
}

void HumanBase::InitBirthProperty() {
    isDead_ = false;
    hp = preHP = 1;
}

// ---- Freezing ----

void HumanBase::SetAnimAndGreetingPaused(bool isPaused) {
    AiController* ctrl = Ctrl();
    if (!ctrl) return;
    if (ctrl->AnimCtrl) isPaused ? ctrl->AnimCtrl->Pause() : ctrl->AnimCtrl->Resume();
    if (ctrl->InteractCtrl) ctrl->InteractCtrl->pauseInteract = isPaused;
}

void HumanBase::Freeze() {
    if (std::exchange(isFreeze, true)) return;
    SetAnimAndGreetingPaused(true);
    if (!Ctrl()) return;
    if (Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->FreezePauseMove();
    if (Ctrl()->FightingCtrl) Ctrl()->FightingCtrl->Pause();
}

void HumanBase::FreezePVP() {
    if (isFreeze) return;
    Freeze();
    if (Ctrl() && Ctrl()->AnimCtrl) Ctrl()->AnimCtrl->DisableAnimCtrl();
}

void HumanBase::UnFreeze() {
    if (!std::exchange(isFreeze, false)) return;
    SetAnimAndGreetingPaused(false);
    if (!Ctrl()) return;
    if (Ctrl()->AnimCtrl && !isDead()) Ctrl()->AnimCtrl->EnableAnimCtrl();
    if (Ctrl()->MoveCtrl && !Info.isInVehicle) Ctrl()->MoveCtrl->FreezeResumeMove();
    if (Ctrl()->FightingCtrl) Ctrl()->FightingCtrl->UnPause();
    if (std::exchange(isFreezeOnLastArrow, false)) FreezeOnLastArrow(); // the last shot is still flying
}

void HumanBase::FreezeOnLastArrow() {
    if (std::exchange(isFreezeOnLastArrow, true)) return;
    SetAnimAndGreetingPaused(true);
    if (!Ctrl()) return;
    if (Ctrl()->MoveCtrl)
        !isDead() && preHP > 0 ? Ctrl()->MoveCtrl->PauseMove() : Ctrl()->MoveCtrl->DisableNavMesh();
    if (Ctrl()->FightingCtrl) Ctrl()->FightingCtrl->Pause();
}

void HumanBase::UnFreezeOnAfterLastArrow() {
    if (!std::exchange(isFreezeOnLastArrow, false)) return;
    SetAnimAndGreetingPaused(false);
    if (Ctrl() && Ctrl()->MoveCtrl && !isDead()) Ctrl()->MoveCtrl->ResumeMove();
    if (std::exchange(isFreeze, false)) Freeze(); // the lines above have undone it
}

Routine HumanBase::OwnSeconds(float seconds) {
    for (float secondsLeft = seconds; !isDead() && (secondsLeft > 0 || IsImmobile()); co_await NextFrame())
        if (state() == AIState::Hurt)
            secondsLeft = seconds;
        else if (!IsImmobile())
            secondsLeft -= Time::dt;
}

// ---- Removal ----

void HumanBase::Destroy() {
    isDestroyed_ = true;
    AiCtrl = nullptr;
    if (view_) view_->object->SetActive(false);
    AIBase::Destroy();
    if (isEnvironmentAI) UnloadView(); // outside battles, no controller unloads it
}

static Routine DestroyLater(Ref<HumanBase> person, float seconds, bool withDeathObjects) {
    co_await Seconds(seconds);
    if (!person || !person->view()) co_return;
    if (withDeathObjects)
        for (const Ref<SceneObject>& deathObject : std::exchange(person->deathObjs, {}))
            if (deathObject) Destroy(deathObject);
    person->Destroy();
}

void HumanBase::DisappearDelay(float seconds) {
    StartOnRoot(DestroyLater(this, seconds, false));
}
void HumanBase::DestroyDelay(float seconds) {
    StartOnRoot(DestroyLater(this, seconds, true));
}

void HumanBase::UnLoadSelf() {
    if (!view_) return;
    Util::SetParentZero(view_->object, BattleController::Instance().aiTransform());
    const Matrix4 exitMatrix = Util::ToMatrix4x4(Info.unloadPoint, '*', '_');
    view_->transform->SetLocalPosition(Util::ToPostion(exitMatrix));
    view_->transform->SetEulerAngles(Util::ToRotation(exitMatrix));
    Info.isInVehicle = Info.isDriverGod = Info.isPassengerGod = false;
    if (Ctrl() && Ctrl()->AnimCtrl) Ctrl()->AnimCtrl->On("Move", "Man_xiache");
}

} // namespace game
