#include "game/duel/match/BattleHuntTaskCtrl.h"

#include <algorithm>

#include "engine/animation/ClipPlayer.h"
#include "engine/frame/Time.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/battle/HuntHud.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/duel/match/HuntMatch.h"
#include "game/duel/robot/BattleHuntRecoder.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/gun/show/HuntGameShow3D.h"
#include "game/player/Player.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/time/Timer.h"
#include "game/ui/windows/UIController.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

namespace {

Ref<Role> CurrentHunter() {
    return Player::player->role;
}
std::shared_ptr<SniperGunHunt> CurrentRifle() {
    return CurrentHunter() ? CurrentHunter()->HuntRifle() : nullptr;
}
Ref<HuntHud> Hud() {
    return UIController::Instance().GetView<HuntHud>(WinName::HudUI);
}
BattleTimerCtrl& Clock() {
    return *Hunt().clock;
}
BattleAICtrl& AnimalRoster() {
    return *Hunt().animals;
}

std::vector<HuntShootScore>& ShotsOf(HuntRoundInfo& round, E_Role hunter) {
    return hunter == E_Role::Player ? round.Player : round.AI;
}

// Returns this turn's record of an animal. For a miss, pass null: all misses share one record.
AiHitShootInfo& GetHitAiShootInfo(const AIBase* animal) {
    const std::string routeName = animal ? animal->CurPath : "";
    AiHitShootInfo& animalRecord = Hunt().RoleAiScores[routeName];
    animalRecord.AiPath = routeName;
    animalRecord.AIID = animal ? animal->ID() : 0;
    return animalRecord;
}

} // namespace

BattleHuntTaskCtrl::BattleHuntTaskCtrl(HuntMatch& match, bool isPlayerFirst)
    : match_(match),
      _RoleOrder{isPlayerFirst ? E_Role::Player : E_Role::AI, isPlayerFirst ? E_Role::AI : E_Role::Player},
      _HitShow3D(FindFirst<HuntGameShow3D>()) {
    for (const NodeInfo& node : match.CurLevelInfo->nodeInfos)
        _HuntRountInfo.push_back({.nodeInfo = std::shared_ptr<const NodeInfo>(match.CurLevelInfo, &node)});
}

BattleHuntTaskCtrl::~BattleHuntTaskCtrl() {
    Destroy(_ObjShow);
    if (_HitShow3D) _HitShow3D->ClearHitShow3D();
}

void BattleHuntTaskCtrl::Begain() {
    match_.Run(RunNode());
}

// ---- The rounds ----

Routine BattleHuntTaskCtrl::RunNode() {
    Clock().timeClock->OnComplete.Add(this, &BattleHuntTaskCtrl::OnTimerClock);
    for (size_t i = 0; i < _HuntRountInfo.size(); ++i) {
        CurBattleTaskInfo = &_HuntRountInfo[i];
        const NodeInfo& node = *CurBattleTaskInfo->nodeInfo;
        const bool isLastRound = i + 1 == _HuntRountInfo.size();
        GameDebug::Log(FormatText("Hunt RunNode info={0} total={1}", i, _HuntRountInfo.size()));

        _RoleOrderIndex = 0;
        co_await RunTurn();
        match_.OnNextEvent(&node, node);
        CurrentHunter()->camera->Reset();

        _RoleOrderIndex = 1;
        co_await RunTurn();
        if (isLastRound) AudioManager::Instance().StopLayer(EAudioLayer::BGM);
        if (isLastRound) co_await RealSeconds(0.3f);
        if (node.playerInfo.EndDelay > 0) co_await RealSeconds(static_cast<float>(node.playerInfo.EndDelay));
        if (!isLastRound) match_.OnNextEvent(&node, *_HuntRountInfo[i + 1].nodeInfo);
    }
    EndGame();
}

// Waits until the turn ends, shows its result, and gives the hunter's figure to the other side. The turn
// itself is set up by `HuntMatch::OnNextEvent`, and its shots come in through `OnBulletResult`.
Routine BattleHuntTaskCtrl::RunTurn() {
    _LasShootInfo.reset();
    IsRoleEnd = _IsTimeUp = false;
    const bool isLastRound = CurBattleTaskInfo == &_HuntRountInfo.back();
    Hunt().PlayerShootsAgain = !isLastRound || (_RoleOrderIndex == 0 && _RoleOrder[1] == E_Role::Player);
    co_await Until([this] { return IsRoleEnd; });
    GameDebug::Log(FormatText("Hunt RunNode Role End info={0} order={1} total={2} ", Hunt().CurNodeIndex,
                              _RoleOrderIndex, _HuntRountInfo.size()));
    Hunt().player->SwitchCanBeControl(false);
    if (_LasShootInfo && _LasShootInfo->IsKilled) co_await Seconds(2);
    co_await IEShowHitResult();
    AnimalRoster().HideAllAI();
    EventCenter::Dispatch(ConstKey::Event_HunterRestLockSpeed, true, true);
    co_await SwitchRole(_RoleOrder[1 - _RoleOrderIndex]);
}

void BattleHuntTaskCtrl::EndGame() {
    match_.OnTaskResult(_HuntRountInfo);
}

// ---- A shot ----

void BattleHuntTaskCtrl::OnBulletResult(const HuntShootMath& trajectory, const HuntShootScore& shotResult,
                                        std::function<void()> onResolved) {
    _LastFire = trajectory;
    _LasShootInfo = shotResult;
    if (!shotResult.IsKilled) _LasShootInfo->Score = 0;
    GameDebug::Log(FormatText("Hunt OnBulletResult part={0} score={1} kill={2}", shotResult.BodyPart,
                              shotResult.Score, shotResult.IsKilled));
    if (shotResult.Ai && shotResult.IsKilled) {
        if (auto hud = Hud()) hud->ShowKillPrayMask(true);
        CopyKilledAnimal();
    }
    ShotsOf(*CurBattleTaskInfo, CurrentRole()).push_back(*_LasShootInfo);
    match_.Run(ResolveShot(std::move(onResolved)));
}

// Copies the killed animal below a hidden object, so that the copy's components don't start.
void BattleHuntTaskCtrl::CopyKilledAnimal() {
    Destroy(std::exchange(_ObjShow, nullptr));
    Ref<HuntAITransform> animalView = _LasShootInfo->Ai->aiView;
    Ref<SceneObject> animalParent = BattleController::Instance().aiTransform();
    if (!animalView || !animalParent || !_HitShow3D) return;
    Ref<SceneObject> hiddenParent = animalParent->Child("Killed");
    if (!hiddenParent) {
        hiddenParent = Create("Killed", animalParent);
        hiddenParent->SetActive(false);
    }
    _ObjShow = Instantiate(animalView->object, hiddenParent);
    _ObjShow->SetActive(false);
    // Sets the place in the world, because the copy isn't a child of the route that moved the animal.
    _ObjShow->transform->SetPosition(animalView->transform->Position());
    _ObjShow->transform->SetRotation(animalView->transform->Rotation());
    if (auto copiedView = _ObjShow->Get<HuntAITransform>()) {
        copiedView->SetEnabled(false);
        if (copiedView->Anim) copiedView->Anim->SetEnabled(false); // keeps the copy's pose
    }
}

Routine BattleHuntTaskCtrl::ResolveShot(std::function<void()> onResolved) {
    if (_LasShootInfo->Ai) co_await IEHitFocus();
    CloseAim();
    FinishShot(onResolved);
}

// Shows the hit in close-up and almost frozen in time, with its score.
Routine BattleHuntTaskCtrl::IEHitFocus() {
    const HuntShootScore shot = *_LasShootInfo;
    match_.Run(IEHitShowTips(GetShootEvaluate(ShotsOf(*CurBattleTaskInfo, CurrentRole())), 0));
    Ref<HuntHud> hud = Hud();
    const float distance = glm::length(_LastFire.HitPoint - _LastFire.FirePoint);
    if (auto rifle = CurrentRifle(); rifle && shot.Ai->aiView) {
        const float magnification = shot.Ai->aiView->HitFocusCurve.At(distance);
        GameDebug::Log(FormatText("Hunt IEHitFocus dis={0} fov={1} timeScale={2}", distance, magnification,
                                  Time::scale));
        rifle->LookCloser(magnification);
    }
    if (hud) hud->Input()->IsHitLockAim = true;
    Clock().FreezeEnvironment(0.03f);
    if (hud) hud->ShowInputContent(false);
    if (shot.IsKilled) {
        if (auto prey = Row<HuntingPrey>(shot.Ai->ID()))
            AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Death, prey->Mode + "_01");
        co_await Seconds(0.03f); // about one real second, because the game is slowed down
        co_await RealSeconds(1);
    } else {
        co_await RealSeconds(1.6f);
    }
    if (hud) hud->Input()->IsHitLockAim = false;
    Clock().UnFreezeEnvironment();
    if (auto rifle = CurrentRifle()) rifle->LookWide(0.1f);
    co_await RealSeconds(shot.IsKilled ? 0.5f : 0.1f);
}

Routine BattleHuntTaskCtrl::IEHitShowTips(E_ShootEvaluate verdict, float delay) {
    if (delay > 0) co_await RealSeconds(delay);
    if (Ref<HuntHud> hud = Hud()) hud->ShowShotTips(_LastFire, *_LasShootInfo, verdict);
}

void BattleHuntTaskCtrl::CloseAim() {
    if (auto rifle = CurrentRifle()) rifle->CloseScope();
    if (auto hud = Hud()) hud->ShowInputContent(true);
    Clock().UnFreezeEnvironment();
}

// Records the shot once it has been shown, and decides whether the turn goes on.
void BattleHuntTaskCtrl::FinishShot(std::function<void()>& onResolved) {
    BattleHuntRecoder& recorder = *Hunt().GetCtrl<BattleHuntRecoder>();
    recorder.OnPlayerShoot(_LastFire, *_LasShootInfo);
    const bool isKill = _LasShootInfo->IsKilled;
    AiHitShootInfo& animalRecord = GetHitAiShootInfo(_LasShootInfo->Ai.Get());
    animalRecord.Scores.push_back(*_LasShootInfo);
    if (isKill) PrepareKillReplay(animalRecord);

    auto rifle = CurrentRifle();
    const bool isMagazineEmpty = rifle && rifle->currentBulletCount < 1;
    if (isKill && CheckAllAiDead()) {
        OnRoleEnd();
    } else {
        auto hud = Hud();
        if (isMagazineEmpty && hud) hud->ShowTimeEndTips(Words("hunt_063"));
        if (isMagazineEmpty || _IsTimeUp || recorder.HasShotAll()) EndTurnSoon();
        if (hud) hud->ShowKillPrayMask(false);
    }
    if (onResolved) onResolved();
}

void BattleHuntTaskCtrl::PrepareKillReplay(AiHitShootInfo& animalRecord) {
    if (!_HitShow3D || !_ObjShow) return;
    auto prey = Row<HuntingPrey>(animalRecord.AIID);
    const bool isHeadHit =
        _LasShootInfo->BodyPart == E_BodyPort::Head || _LasShootInfo->BodyPart == E_BodyPort::Brain;
    const float featureDistance = !prey ? 0 : isHeadHit ? prey->FeatureDisHead : prey->FeatureDisBody;
    auto rifle = CurrentRifle();
    animalRecord.RT = _HitShow3D->InitShow(animalRecord.AiPath, _LastFire, std::exchange(_ObjShow, nullptr),
                                           rifle ? rifle->HuntBullet : nullptr, featureDistance);
}

bool BattleHuntTaskCtrl::CheckAllAiDead() const {
    const auto& animals = AnimalRoster().CurrentNodeAIs;
    return std::ranges::all_of(animals, [this](const Ref<AIBase>& each) {
        return !each || each == _LasShootInfo->Ai || each->isDead();
    });
}

E_ShootEvaluate BattleHuntTaskCtrl::GetShootEvaluate(const std::vector<HuntShootScore>& shotResults,
                                                     bool hasEmptyShoot) {
    if (shotResults.empty()) return E_ShootEvaluate::Miss;
    if (!shotResults.back().IsKilled) return E_ShootEvaluate::Hurt;
    if (shotResults.size() > 1 || hasEmptyShoot) return E_ShootEvaluate::Kill;
    switch (shotResults.back().BodyPart) {
    case E_BodyPort::Head:
    case E_BodyPort::Brain:
    case E_BodyPort::Heart: return E_ShootEvaluate::OnRedKill;
    case E_BodyPort::Lung: return E_ShootEvaluate::OnYellowKill;
    default: return E_ShootEvaluate::Kill;
    }
}

// ---- The end of a turn ----

void BattleHuntTaskCtrl::OnTimerClock() {
    auto rifle = CurrentRifle();
    if (rifle && rifle->IsBulletFly)
        _IsTimeUp = true;
    else
        EndTurnSoon();
}

// Ends the turn after a delay of one second. An empty magazine and the end of the time may both call this.
// Each call restarts the delay, and the turn ends only once.
void BattleHuntTaskCtrl::EndTurnSoon() {
    turnEndRoutine_.Stop();
    turnEndRoutine_ = match_.Run(WaitRoleEnd());
}

Routine BattleHuntTaskCtrl::WaitRoleEnd() {
    co_await RealSeconds(1);
    CloseAim();
    OnRoleEnd();
}

void BattleHuntTaskCtrl::OnRoleEnd() {
    if (IsRoleEnd) return;
    EventCenter::Dispatch(ConstKey::Event_HunterBattleRoundSwitch, true);
    Clock().timeClock->Pause();
    GameDebug::Log(FormatText("Hunt OnRoleEnd  role={0}", CurrentRole()));
    for (const Ref<AIBase>& animal : AnimalRoster().CurrentNodeAIs) {
        if (!animal) continue;
        AiHitShootInfo& animalRecord = GetHitAiShootInfo(animal.Get());
        animalRecord.Evaluate = GetShootEvaluate(animalRecord.Scores);
        if (animalRecord.Scores.empty()) continue;
        int precisionSum = 0;
        for (const HuntShootScore& shot : animalRecord.Scores) precisionSum += shot.ScorePrecision;
        animalRecord.ScoreKill = animalRecord.Scores.back().Score;
        animalRecord.ScorePrecision = precisionSum / static_cast<int>(animalRecord.Scores.size());
    }
    std::vector<AiHitShootInfo> animalRecords;
    for (const auto& [routeName, animalRecord] : Hunt().RoleAiScores) animalRecords.push_back(animalRecord);
    Hunt().GetCtrl<BattleHuntRecoder>()->OnPlayerEnd(animalRecords);
    (CurrentRole() == E_Role::Player ? CurBattleTaskInfo->Player_AiHitShootInfos
                                     : CurBattleTaskInfo->AI_AiHitShootInfos) = std::move(animalRecords);
    IsRoleEnd = true;
}

// Replays the kills of the turn beside their scores, until the result panel closes.
Routine BattleHuntTaskCtrl::IEShowHitResult() {
    EventCenter::Dispatch(ConstKey::Event_HunterRestLockSpeed, false, false);
    const Vector3 viewAngles = Util::ToVector(CurBattleTaskInfo->nodeInfo->playerInfo.createDir, '_');
    if (CurrentHunter()) CurrentHunter()->camera->environCamera->transform->SetEulerAngles(viewAngles);
    if (_HitShow3D) _HitShow3D->Show();
    auto isPanelClosed = std::make_shared<bool>(false);
    if (auto hud = Hud()) {
        hud->ShowBattleRoundEndPanel(*CurBattleTaskInfo, CurrentRole(),
                                     [isPanelClosed] { *isPanelClosed = true; });
        if (!*isPanelClosed) co_await Until([isPanelClosed] { return *isPanelClosed; });
    }
    if (_HitShow3D) _HitShow3D->HitHit3D();
    Hunt().BattleRoundEndAnimPlayEndCount = 0; // the player may have skipped some replays
}

// Gives the hunter's figure the rifle of the other side.
Routine BattleHuntTaskCtrl::SwitchRole(E_Role nextRole) {
    EventCenter::Dispatch(ConstKey::Event_HunterBattleRoundSwitch, false);
    GameDebug::Log(FormatText("Hunt RunNode SwitchRole {0}", nextRole));
    UIController::Instance().OpenLoading(false);
    Hunt().RoleAiScores.clear();
    Hunt().SetIsPlayerRound(nextRole == E_Role::Player);

    Role& hunter = *CurrentHunter();
    _RoleGuns[CurrentRole()] = hunter.gun;
    if (hunter.gun) {
        hunter.gun->ActiveWeapon(false);
        hunter.gun->IsActive = false;
    }
    if (auto& nextGun = _RoleGuns[nextRole]) {
        hunter.gun = nextGun;
        nextGun->ActiveWeapon(true);
        nextGun->IsActive = true;
        if (auto rifle = hunter.HuntRifle()) rifle->ResetView();
    } else {
        HunterWeaponInfo* rifleInfo = Hunt().GetCurrentWeapon();
        hunter.ChangeToWeapon(rifleInfo->weaponInfo);
        hunter.ChangeBullet(Hunt().GetCurrentBullet(),
                            static_cast<float>(rifleInfo->HunterWeaponUpgrade->speed));
        nextGun = hunter.gun;
    }
    if (hunter.gun) hunter.gun->OnRestart();
    UIController::Instance().CloseLoading(0.5f, nullptr);
    if (auto hud = Hud()) hud->ShowKillPrayMask(false);
    co_await EndOfFrame();
}

} // namespace game
