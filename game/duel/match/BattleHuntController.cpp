#include "game/battle/BattleHuntController.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/scene/World.h"
#include "game/battle/HuntEvents.h"
#include "game/core/ConstKey.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/duel/match/BattleHuntTaskCtrl.h"
#include "game/duel/match/HuntMatch.h"
#include "game/gun/Role.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/ui/windows/UIController.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "game/world/levels/Mission.h"

namespace game {

// Counts a kill by the player for tasks and statistics.
static void CountKill(Ref<AIBase> animal, Ref<IHitObject> hitPart) {
    HunterPlayer* career = HunterPlayer::hunterPlayer.get();
    Ref<HuntAnimalPart> animalPart = hitPart.As<HuntAnimalPart>();
    if (!career || !animalPart) return;
    HunterTaskSystem& tasks = Tasks();
    InTransaction([&] {
        if (animalPart->IsRed()) {
            const bool isHeart = animalPart->PartType == E_BodyPort::Heart;
            tasks.SpecialKillRecord(isHeart ? 1 : 2);
            career->UpdatePlayerShowData(
                isHeart ? E_PlayerShowData::HeartKillCount : E_PlayerShowData::HeadKillCount, 1);
            career->UpdatePlayerShowData(E_PlayerShowData::PerfectKillCount, 1);
        }
        tasks.KillPreyRecord(animal->ID());
        career->UpdatePlayerShowData(E_PlayerShowData::KillPreyCount, 1);
    });
}

BattleHuntController::BattleHuntController() {
    EventCenter::GetEvent(ConstKey::Event_AiDead)
        ->Register([this](Ref<AIBase> animal, Ref<IHitObject> hitPart, const auto&) {
            if (BattleController::Instance().CurrentBattleType() == BattleType::Hunt && IsPlayerRound)
                CountKill(animal, hitPart);
        });
    OnBulletResult = [this](const HuntShootMath& trajectory, const HuntShootScore& shotResult,
                            std::function<void()> onResolved) {
        if (match_ && match_->TaskCtrl)
            match_->TaskCtrl->OnBulletResult(trajectory, shotResult, std::move(onResolved));
        else if (onResolved)
            onResolved(); // without a match, as in tests, the rifle may fire again at once
    };
}
BattleHuntController::~BattleHuntController() = default;

// ---- The way in ----

// Returns whether the rival hunts on the ground with this ID. IDs without a column use the column `Ground1`.
static bool HuntsOnGround(const HuntingAi& robot, int groundID) {
    static constexpr int32_t HuntingAi::* kGroundColumns[] = {
        &HuntingAi::Ground1, &HuntingAi::Ground2, &HuntingAi::Ground3,
        &HuntingAi::Ground4, &HuntingAi::Ground5, &HuntingAi::Ground6,
        &HuntingAi::Ground7, &HuntingAi::Ground8, &HuntingAi::Ground9};
    return robot.*kGroundColumns[groundID >= 1 && groundID <= 9 ? groundID - 1 : 0] == 1;
}

void BattleHuntController::SetHunterRobot() {
    const int groundID = HuntingGround ? HuntingGround->ID : 0;
    const auto rivalsOnGround =
        Table<HuntingAi>().WhereList([&](const HuntingAi& each) { return HuntsOnGround(each, groundID); });
    if (rivalsOnGround.empty()) return Log::Error(FormatText("没有找到AI=>GoundId={0}", groundID));
    const HuntingAi& rival = *Random::Pick(rivalsOnGround);
    HunterRobot = std::make_shared<game::HunterRobot>();
    HunterRobot->HeadImage = rival.AiPic;
    HunterRobot->NickName = rival.AiName;
    HunterRobot->HunterScore = rival.AiScore;
    HunterRobot->WeaponId = rival.WeaponId;
    HunterRobot->Level = rival.AiLevel;
    HunterRobot->RandomFriendlyNum();
}

void BattleHuntController::ThrowNum() {
    PlayerThrowNum = Random::IntInclusive(1, 6);
    // Picks one of the five numbers that the player hasn't rolled, so that the dice always decide.
    RobotThrowNum = Random::IntInclusive(1, 5);
    if (RobotThrowNum >= PlayerThrowNum) ++RobotThrowNum;
    SetIsPlayerRound(RobotThrowNum < PlayerThrowNum);
}

void BattleHuntController::EnterBattle(Mission& mission) {
    if (!CanEnterBattle(mission)) return;
    m_mission = &mission;
    std::shared_ptr<const LevelInfo> level = mission.levelData();
    EnterGround(level->sceneName, [this, level] { BeginMatch(level); });
}

void BattleHuntController::BeginMatch(std::shared_ptr<const LevelInfo> level) {
    match_ = std::make_unique<HuntMatch>(*this, std::move(level));
    match_->RestartGame();
    EventCenter::Dispatch(ConstKey::Event_BattleStart, static_cast<int>(match_->CurLevelInfo->ID));
}

void BattleHuntController::Restart() {
    if (!match_ || match_->IsLeaving()) return;
    const std::shared_ptr<const LevelInfo> level = match_->CurLevelInfo;
    const bool isPlayerFirst = match_->IsPlayerFirst;
    UIController::Instance().OpenLoading(true); // closed by the first step, `InitHuntPlayer`
    UIController::Instance().CloseCurrentWin();
    AudioManager::Instance().StopChannel(EAudioChannel::Effect);
    AudioManager::Instance().StopChannel(EAudioChannel::Music);
    const Ref<Role> hunter = Player::player->role;
    TellAll(&IBattleCtrl::OnExit, OutGameStation::Next);
    Clear();
    if (hunter) DestroyNow(hunter->object); // or there would be two hunters for a frame
    IsPlayerRound = isPlayerFirst;
    BeginMatch(level);
}

// ---- The turn ----

void BattleHuntController::SetIsPlayerRound(bool isPlayersTurn) {
    IsPlayerRound = isPlayersTurn;
    GameDebug::Log(FormatText("Hunt SetIsPlayerRound {0} Round={1}", isPlayersTurn, CurNodeIndex));
    if (match_) match_->TurnOrderDecision.SetComplete();
}
HunterWeaponInfo* BattleHuntController::GetRoleWeapon(E_Role role) const {
    return role == E_Role::Player || !match_ ? Rifles().currentWeapon : match_->AIWeapon;
}
HunterBulletInfo* BattleHuntController::GetRoleBullet(E_Role role) const {
    return role == E_Role::Player || !match_ ? Bullets().currentBullet : match_->AiBullet;
}

// ---- The way out ----

void BattleHuntController::EndGame() {
    if (match_ && match_->TaskCtrl) match_->TaskCtrl->EndGame();
}

void BattleHuntController::Clear() {
    match_.reset();
}

} // namespace game
