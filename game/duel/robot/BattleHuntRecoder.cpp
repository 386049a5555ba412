#include "game/duel/robot/BattleHuntRecoder.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/services/Screen.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/HuntHud.h"
#include "game/core/GameDebug.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/data/levels/LevelInfo.h"
#include "game/duel/robot/RobotAim.h"
#include "game/duel/robot/TouchReplay.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/gun/hit/ShotScore.h"
#include "game/player/Player.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/ui/windows/UIController.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/PlayPreyAnim.h"

namespace game {

namespace {

constexpr float kMinMove = 4; // canvas units; shorter moves aren't recorded
// Seconds without a shot after which the rival opens the scope early, so that the player doesn't wait long.
constexpr float kMaxIdleSeconds = 1.5f;

Ref<AimInput> HudInput() {
    auto hud = UIController::Instance().GetView<HuntHud>(WinName::HudUI);
    return hud ? hud->Input() : nullptr;
}

std::vector<Ref<AIBase>> CurrentAnimals() {
    auto* roster = Battle().animals;
    return roster ? roster->CurrentNodeAIs : std::vector<Ref<AIBase>>();
}

// Rounds to three decimals, which is precise enough for the files.
double RoundForFile(double value) {
    return std::round(value * 1000) / 1000;
}
Vector3 RoundForFile(Vector3 vector) {
    return glm::round(vector * 1000.0f) / 1000.0f;
}

// Returns null if the animal has no model or no route.
Ref<TimelinePlayer> RouteTimeline(const Ref<AIBase>& animal) {
    return animal && animal->aiView ? animal->aiView->Timeline : nullptr;
}

} // namespace

void BattleHuntRecoder::OnRestart(const LevelInfo& level) {
    levelID_ = static_cast<int>(level.ID);
}

void BattleHuntRecoder::StopTurn() {
    rivalTurnRoutine_.Stop();
    recordedScore_.reset();
    if (input_) {
        input_->OnRecordDragDown.Remove(this, &BattleHuntRecoder::OnRecordDragDown);
        input_->OnRecordDrag.Remove(this, &BattleHuntRecoder::OnRecordDrag);
        input_->OnRecordDragFire.Remove(this, &BattleHuntRecoder::OnRecordDragFire);
        input_->OnRecordDragCancle.Remove(this, &BattleHuntRecoder::OnRecordDragCancle);
    }
    input_ = nullptr;
    recording_.reset();
    touchSamplesByAnimal_.clear();
}

void BattleHuntRecoder::OnBattleStart(bool isPlayersTurn, const NodeInfo& node) {
    StopTurn();
    if (isPlayersTurn && SaveData) BeginRecording(node);
    if (isPlayersTurn) return;
    // Without a recorded turn, the rival aims by itself if `AimsWithoutRecording`, or lets its time run out.
    auto recordedTurn = Hunt().AiDatas.find(node.nodeID);
    if (recordedTurn == Hunt().AiDatas.end()) {
        const auto& rival = Hunt().HunterRobot;
        const auto aiLevel =
            rival && rival->AimsWithoutRecording ? Row<HuntingAiLevel>(rival->Level) : nullptr;
        if (aiLevel) rivalTurnRoutine_ = StartOnRoot(AimWithoutRecording(*aiLevel));
        return;
    }
    GameDebug::Log(
        FormatText("BR----OnBattleStart Level={0} nodeID={1}", recordedTurn->second.LevelID, node.nodeID));
    recordedScore_ = recordedTurn->second.Score;
    recordedShotsLeft_ = std::ranges::count_if(recordedTurn->second.ShootInfos, &BRShootInfo::IsShoot);
    rivalTurnRoutine_ = StartOnRoot(ReplayTurn(recordedTurn->second));
}

// ---- The rival's turn ----

Routine BattleHuntRecoder::ReplayTurn(BattleRecoderInfo recordedTurn) {
    if (recordedTurn.ShootInfos.empty()) GameDebug::LogError("BR---- No Other Player Data");
    co_await Until([] { return !CurrentAnimals().empty(); });
    for (size_t i = 0; i < std::min(recordedTurn.ShootInfos.size(), recordedTurn.CalcInfos.size()); ++i) {
        const BRShootInfo& shot = recordedTurn.ShootInfos[i];
        const std::vector<Ref<AIBase>> animals = CurrentAnimals();
        auto animal = std::ranges::find_if(animals, [&](const Ref<AIBase>& candidate) {
            return candidate && candidate->ID() == shot.AIID && candidate->CurPath == shot.PathName;
        });
        if (animal == animals.end()) {
            GameDebug::LogError("BR---- No Animal Find");
            co_return;
        }
        float idleSeconds = 0;
        for (TouchReplay touch(shot); !touch.IsDone(); co_await NextFrame()) {
            // Scales with the height alone. A wider screen only shows more of the land on both sides; the
            // animal stays as far from the centre.
            touch.scale = RootCanvas::Height /
                          RootCanvas::SizeFor(recordedTurn.ScreenWidth, recordedTurn.ScreenHeight).y;
            Ref<TimelinePlayer> route = RouteTimeline(*animal);
            Ref<AimInput> input = HudInput();
            if (!route || !input) continue;
            const Role& hunter = *Player::player->role;
            SniperGunHunt& rifle = *hunter.HuntRifle();
            const bool isShooting = hunter.ContainBuff(BuffID::HuntGunFire);
            idleSeconds = isShooting ? 0 : idleSeconds + Time::realDt;
            if (idleSeconds > kMaxIdleSeconds) touch.PressNow(*input);
            // After a long frame, the shot may be due before the scope is open, and would be lost.
            if (!hunter.ContainBuff(BuffID::GunOpenAim))
                touch.Follow(route->Time(), *input, [&] { rifle.AiFire(recordedTurn.CalcInfos[i], shot); });
            // Restores the recorded zoom, for which the recorded positions are right. Waits while a hit is
            // shown, which needs a zoom of its own.
            if (!isShooting && rifle.sliderFovValue > 0 && shot.FOV > 0 && rifle.sliderFovValue != shot.FOV)
                rifle.OpenScope(shot.FOV);
        }
    }
}

// Aims at the first living animal, which the view follows, too.
Routine BattleHuntRecoder::AimWithoutRecording(HuntingAiLevel aiLevel) {
    co_await Until([] { return !CurrentAnimals().empty(); });
    RobotAim aim(aiLevel);
    while (true) {
        const std::vector<Ref<AIBase>> animals = CurrentAnimals();
        const auto prey =
            std::ranges::find_if(animals, [](const Ref<AIBase>& each) { return each && !each->isDead(); });
        if (prey == animals.end()) co_return;
        aim.StartShot(*prey);
        co_await Until([&aim] {
            const Ref<Role>& hunter = Player::player->role;
            return !aim.IsAiming() && hunter && !hunter->ContainBuff(BuffID::HuntGunFire);
        });
    }
}

// ---- Recording the player's turn ----

void BattleHuntRecoder::BeginRecording(const NodeInfo& node) {
    input_ = HudInput();
    if (!input_) return;
    input_->OnRecordDragDown.Add(this, &BattleHuntRecoder::OnRecordDragDown);
    input_->OnRecordDrag.Add(this, &BattleHuntRecoder::OnRecordDrag);
    input_->OnRecordDragFire.Add(this, &BattleHuntRecoder::OnRecordDragFire);
    input_->OnRecordDragCancle.Add(this, &BattleHuntRecoder::OnRecordDragCancle);

    recording_ = BattleRecoderInfo{.LevelID = levelID_, .NodeID = node.nodeID};
    recording_->ScreenWidth = Screen::Width();
    recording_->ScreenHeight = Screen::Height();
}

void BattleHuntRecoder::OnRecordDragDown(Vector2 position) {
    touchSamplesByAnimal_.clear();
    isBulletFlying_ = false;
    const Ref<Role>& hunter = Player::player->role;
    scopeFov_ = hunter && hunter->gun ? hunter->gun->sliderFovValue : 0;
    for (const Ref<AIBase>& animal : CurrentAnimals()) touchSamplesByAnimal_.push_back({animal, {}});
    RecordSample(position, true);
}

void BattleHuntRecoder::RecordSample(Vector2 position, bool isRequired) {
    position = glm::round(position);
    if (!isRequired && glm::distance(position, lastCrosshairPosition_) < kMinMove) return;
    lastCrosshairPosition_ = position;
    for (auto& [animal, samples] : touchSamplesByAnimal_)
        if (Ref<TimelinePlayer> route = RouteTimeline(animal); route && !animal->isDead())
            samples.push_back({RoundForFile(route->Time()), position.x, position.y});
}

// Ends the current touch and returns it, with the times of this animal's route.
BRShootInfo BattleHuntRecoder::EndTouch(const Ref<AIBase>& animal) {
    BRShootInfo shot{.FOV = scopeFov_};
    for (auto& [candidate, samples] : touchSamplesByAnimal_)
        if (candidate == animal && !samples.empty()) {
            shot.AIID = animal->ID();
            shot.PathName = animal->CurPath;
            shot.AnimTimeFire = static_cast<float>(samples.back()[0]);
            shot.Operate = std::move(samples);
        }
    touchSamplesByAnimal_.clear();
    return shot;
}

void BattleHuntRecoder::OnRecordDragFire(Vector2 position) {
    RecordSample(position, true);
    isBulletFlying_ = true;
}

void BattleHuntRecoder::OnRecordDragCancle(Vector2) {
    // While a bullet flies, the touch is kept for `OnPlayerShoot`.
    if (!recording_ || touchSamplesByAnimal_.empty() || isBulletFlying_) return;
    RecordSample(lastCrosshairPosition_, true);
    auto livingAnimalTouch = std::ranges::find_if(touchSamplesByAnimal_, [](const auto& animalTouch) {
        return animalTouch.first && !animalTouch.first->isDead();
    });
    if (livingAnimalTouch == touchSamplesByAnimal_.end()) return touchSamplesByAnimal_.clear();
    recording_->ShootInfos.push_back(EndTouch(livingAnimalTouch->first));
    recording_->CalcInfos.emplace_back();
}

void BattleHuntRecoder::OnPlayerShoot(const HuntShootMath& trajectory, const HuntShootScore& shotResult) {
    if (recordedScore_) --recordedShotsLeft_;
    if (!recording_ || touchSamplesByAnimal_.empty()) return;
    Ref<AIBase> animal = shotResult.Ai;
    for (const auto& [candidate, samples] :
         touchSamplesByAnimal_) // a miss is assigned to the first living animal
        if (!animal && candidate && !candidate->isDead()) animal = candidate;
    BRShootInfo shot = EndTouch(animal);
    if (shot.Operate.empty()) return;
    shot.IsShoot = true;
    shot.AnimTimeHit = RoundForFile(trajectory.AiAnimTimeHit);
    shot.HitPoint = RoundForFile(trajectory.HitPoint);
    shot.FirePoint = RoundForFile(trajectory.FirePoint);
    shot.AiPointFire = RoundForFile(trajectory.TransAnimalFire);
    shot.AiPointHit = RoundForFile(trajectory.AiPoint);
    recording_->ShootInfos.push_back(std::move(shot));
    recording_->CalcInfos.push_back({.AIID = shotResult.PreyId,
                                     .Dis = shotResult.MinDis,
                                     .Ring = static_cast<float>(RoundForFile(shotResult.Ring)),
                                     .Score = shotResult.Score + shotResult.ScorePrecision,
                                     .ScoreKill = shotResult.Score,
                                     .ScoreP = shotResult.ScorePrecision,
                                     .Damage = shotResult.Damage,
                                     .HuntPartType = shotResult.BodyPart,
                                     .IsKill = shotResult.IsKilled});
}

void BattleHuntRecoder::OnPlayerEnd(const std::vector<AiHitShootInfo>& animalRecords) {
    int turnScore = 0;
    for (const AiHitShootInfo& animalRecord : animalRecords)
        if (animalRecord.AIID != 0 && !animalRecord.AiPath.empty())
            turnScore += animalRecord.ScoreKill + animalRecord.ScorePrecision;
    // Drops the touches after the last shot, because all of them were cancelled.
    while (recording_ && !recording_->ShootInfos.empty() && !recording_->ShootInfos.back().IsShoot) {
        recording_->ShootInfos.pop_back();
        recording_->CalcInfos.pop_back();
    }
    if (recording_ && SaveData && !recording_->ShootInfos.empty()) {
        if (const HunterWeaponInfo* rifle = Hunt().GetCurrentWeapon()) recording_->WeaponID = rifle->WeaponId;
        if (const HunterBulletInfo* bullet = Hunt().GetCurrentBullet()) {
            recording_->BulletID = bullet->hunterBullet->ID;
            recording_->BulletPierce = bullet->hunterBullet->Penetration;
        }
        if (const Ref<Role>& role = Player::player->role;
            role && role->HuntRifle() && role->HuntRifle()->HuntBullet)
            recording_->BulletSpeed = role->HuntRifle()->HuntBullet->Speed;
        if (Hunt().CurPlayPreyAnim) recording_->NodeTime = Hunt().CurPlayPreyAnim->RoundTime;
        std::vector<HuntingPrey> preyRows;
        for (const Ref<AIBase>& animal : CurrentAnimals()) {
            if (!animal) continue;
            recording_->AIPathInfos.push_back({animal->ID(), animal->CurPath});
            if (auto row = Row<HuntingPrey>(animal->ID())) preyRows.push_back(*row);
        }
        recording_->VersionID = ScoreVersion(preyRows);
        recording_->Score = turnScore;
        SaveData(*recording_);
    }
    if (recordedScore_ && *recordedScore_ != turnScore)
        Log::Error(
            FormatText("The robot's turn made {0} points in place of {1}", turnScore, *recordedScore_));
    StopTurn();
}

} // namespace game
