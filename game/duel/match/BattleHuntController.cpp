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
    HunterPlayer* hunter = HunterPlayer::hunterPlayer.get();
    Ref<HuntAnimalPart> part = hitPart.As<HuntAnimalPart>();
    if (!hunter || !part) return;
    HunterTaskSystem& tasks = Tasks();
    InTransaction([&] {
        if (part->IsRed()) {
            const bool heart = part->PartType == E_BodyPort::Heart;
            tasks.SpecialKillRecord(heart ? 1 : 2);
            hunter->UpdatePlayerShowData(
                heart ? E_PlayerShowData::HeartKillCount : E_PlayerShowData::HeadKillCount, 1);
            hunter->UpdatePlayerShowData(E_PlayerShowData::PerfectKillCount, 1);
        }
        tasks.KillPreyRecord(animal->ID());
        hunter->UpdatePlayerShowData(E_PlayerShowData::KillPreyCount, 1);
    });
}

BattleHuntController::BattleHuntController() {
    EventCenter::GetEvent(ConstKey::Event_AiDead)
        ->Register([this](Ref<AIBase> animal, Ref<IHitObject> hitPart, const auto&) {
            if (BattleController::Instance().CurrentBattleType() == BattleType::Hunt && IsPlayerRound)
                CountKill(animal, hitPart);
        });
    OnBulletResult = [this](const HuntShootMath& math, const HuntShootScore& score,
                            std::function<void()> taken) {
        if (match_ && match_->TaskCtrl)
            match_->TaskCtrl->OnBulletResult(math, score, std::move(taken));
        else if (taken)
            taken(); // without a match, as in tests, the rifle may fire again at once
    };
}
BattleHuntController::~BattleHuntController() = default;

// ---- The way in ----

// Returns whether the rival hunts on the ground with this ID. IDs without a column use the column `Ground1`.
static bool HuntsOn(const HuntingAi& robot, int ground) {
    static constexpr int32_t HuntingAi::* kGrounds[] = {
        &HuntingAi::Ground1, &HuntingAi::Ground2, &HuntingAi::Ground3,
        &HuntingAi::Ground4, &HuntingAi::Ground5, &HuntingAi::Ground6,
        &HuntingAi::Ground7, &HuntingAi::Ground8, &HuntingAi::Ground9};
    return robot.*kGrounds[ground >= 1 && ground <= 9 ? ground - 1 : 0] == 1;
}

void BattleHuntController::SetHunterRobot() {
    const int ground = HuntingGround ? HuntingGround->ID : 0;
    const auto robots =
        Table<HuntingAi>().WhereList([&](const HuntingAi& each) { return HuntsOn(each, ground); });
    if (robots.empty()) return Log::Error(FormatText("没有找到AI=>GoundId={0}", ground));
    const HuntingAi& row = *Random::Pick(robots);
    HunterRobot = std::make_shared<game::HunterRobot>();
    HunterRobot->HeadImage = row.AiPic;
    HunterRobot->NickName = row.AiName;
    HunterRobot->HunterScore = row.AiScore;
    HunterRobot->WeaponId = row.WeaponId;
    HunterRobot->Level = row.AiLevel;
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
    GoTo(level->sceneName, [this, level] { Begin(level); });
}

void BattleHuntController::Begin(std::shared_ptr<const LevelInfo> level) {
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
    Begin(level);
}

// ---- The turn ----

void BattleHuntController::SetIsPlayerRound(bool isPlayer) {
    IsPlayerRound = isPlayer;
    GameDebug::Log(FormatText("Hunt SetIsPlayerRound {0} Round={1}", isPlayer, CurNodeIndex));
    if (match_) match_->OrderKnown.SetComplete();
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
