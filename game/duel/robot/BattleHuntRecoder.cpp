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

constexpr float kLeastMove = 4; // canvas units; shorter moves aren't recorded
// Seconds without a shot after which the rival opens the scope early, so that the player doesn't wait long.
constexpr float kLongestIdle = 1.5f;

Ref<AimInput> Input() {
    auto hud = UIController::Instance().GetView<HuntHud>(WinName::HudUI);
    return hud ? hud->Input() : nullptr;
}

std::vector<Ref<AIBase>> Animals() {
    auto* roster = Battle().animals;
    return roster ? roster->CurrentNodeAIs : std::vector<Ref<AIBase>>();
}

// Rounds to three decimals, which is precise enough for the files.
double Rounded(double value) {
    return std::round(value * 1000) / 1000;
}
Vector3 Rounded(Vector3 place) {
    return glm::round(place * 1000.0f) / 1000.0f;
}

// Returns null if the animal has no model or no route.
Ref<TimelinePlayer> RouteOf(const Ref<AIBase>& animal) {
    return animal && animal->aiView ? animal->aiView->Timeline : nullptr;
}

} // namespace

void BattleHuntRecoder::OnRestart(const LevelInfo& level) {
    level_ = static_cast<int>(level.ID);
}

void BattleHuntRecoder::Stop() {
    playing_.Stop();
    recordedScore_.reset();
    if (input_) {
        input_->OnRecordDragDown.Remove(this, &BattleHuntRecoder::OnRecordDragDown);
        input_->OnRecordDrag.Remove(this, &BattleHuntRecoder::OnRecordDrag);
        input_->OnRecordDragFire.Remove(this, &BattleHuntRecoder::OnRecordDragFire);
        input_->OnRecordDragCancle.Remove(this, &BattleHuntRecoder::OnRecordDragCancle);
    }
    input_ = nullptr;
    record_.reset();
    touch_.clear();
}

void BattleHuntRecoder::OnBattleStart(bool isPlayer, const NodeInfo& node) {
    Stop();
    if (isPlayer && SaveData) BeginRecord(node);
    if (isPlayer) return;
    // Without a recorded turn, the rival aims by itself if `AimsWithoutRecording`, or lets its time run out.
    auto turn = Hunt().AiDatas.find(node.nodeID);
    if (turn == Hunt().AiDatas.end()) {
        const auto& rival = Hunt().HunterRobot;
        const auto level = rival && rival->AimsWithoutRecording ? Row<HuntingAiLevel>(rival->Level) : nullptr;
        if (level) playing_ = StartOnRoot(AimWithoutRecording(*level));
        return;
    }
    GameDebug::Log(FormatText("BR----OnBattleStart Level={0} nodeID={1}", turn->second.LevelID, node.nodeID));
    recordedScore_ = turn->second.Score;
    shotsLeft_ = std::ranges::count_if(turn->second.ShootInfos, &BRShootInfo::IsShoot);
    playing_ = StartOnRoot(Play(turn->second));
}

// ---- The rival's turn ----

Routine BattleHuntRecoder::Play(BattleRecoderInfo turn) {
    if (turn.ShootInfos.empty()) GameDebug::LogError("BR---- No Other Player Data");
    co_await Until([] { return !Animals().empty(); });
    for (size_t i = 0; i < std::min(turn.ShootInfos.size(), turn.CalcInfos.size()); ++i) {
        const BRShootInfo& shot = turn.ShootInfos[i];
        const std::vector<Ref<AIBase>> animals = Animals();
        auto animal = std::ranges::find_if(animals, [&](const Ref<AIBase>& other) {
            return other && other->ID() == shot.AIID && other->CurPath == shot.PathName;
        });
        if (animal == animals.end()) {
            GameDebug::LogError("BR---- No Animal Find");
            co_return;
        }
        float idle = 0;
        for (TouchReplay touch(shot); !touch.Done(); co_await NextFrame()) {
            // Scales with the height alone. A wider screen only shows more of the land on both sides; the
            // animal stays as far from the centre.
            touch.scale = RootCanvas::Height / RootCanvas::SizeFor(turn.ScreenWidth, turn.ScreenHeight).y;
            Ref<TimelinePlayer> route = RouteOf(*animal);
            Ref<AimInput> input = Input();
            if (!route || !input) continue;
            const Role& hunter = *Player::player->role;
            SniperGunHunt& rifle = *hunter.HuntRifle();
            const bool isShooting = hunter.ContainBuff(BuffID::HuntGunFire);
            idle = isShooting ? 0 : idle + Time::realDt;
            if (idle > kLongestIdle) touch.PressNow(*input);
            // After a long frame, the shot may be due before the scope is open, and would be lost.
            if (!hunter.ContainBuff(BuffID::GunOpenAim))
                touch.Follow(route->Time(), *input, [&] { rifle.AiFire(turn.CalcInfos[i], shot); });
            // Restores the recorded zoom, for which the recorded positions are right. Waits while a hit is
            // shown, which needs a zoom of its own.
            if (!isShooting && rifle.sliderFovValue > 0 && shot.FOV > 0 && rifle.sliderFovValue != shot.FOV)
                rifle.OpenScope(shot.FOV);
        }
    }
}

// Aims at the first living animal, which the view follows, too.
Routine BattleHuntRecoder::AimWithoutRecording(HuntingAiLevel level) {
    co_await Until([] { return !Animals().empty(); });
    RobotAim aim(level);
    while (true) {
        const std::vector<Ref<AIBase>> animals = Animals();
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

void BattleHuntRecoder::BeginRecord(const NodeInfo& node) {
    input_ = Input();
    if (!input_) return;
    input_->OnRecordDragDown.Add(this, &BattleHuntRecoder::OnRecordDragDown);
    input_->OnRecordDrag.Add(this, &BattleHuntRecoder::OnRecordDrag);
    input_->OnRecordDragFire.Add(this, &BattleHuntRecoder::OnRecordDragFire);
    input_->OnRecordDragCancle.Add(this, &BattleHuntRecoder::OnRecordDragCancle);

    record_ = BattleRecoderInfo{.LevelID = level_, .NodeID = node.nodeID};
    record_->ScreenWidth = Screen::Width();
    record_->ScreenHeight = Screen::Height();
}

void BattleHuntRecoder::OnRecordDragDown(Vector2 at) {
    touch_.clear();
    flies_ = false;
    const Ref<Role>& hunter = Player::player->role;
    zoom_ = hunter && hunter->gun ? hunter->gun->sliderFovValue : 0;
    for (const Ref<AIBase>& animal : Animals()) touch_.push_back({animal, {}});
    Note(at, true);
}

void BattleHuntRecoder::Note(Vector2 at, bool always) {
    at = glm::round(at);
    if (!always && glm::distance(at, last_) < kLeastMove) return;
    last_ = at;
    for (auto& [animal, samples] : touch_)
        if (Ref<TimelinePlayer> route = RouteOf(animal); route && !animal->isDead())
            samples.push_back({Rounded(route->Time()), at.x, at.y});
}

// Ends the current touch and returns it, with the times of this animal's route.
BRShootInfo BattleHuntRecoder::TakeShot(const Ref<AIBase>& animal) {
    BRShootInfo shot{.FOV = zoom_};
    for (auto& [other, samples] : touch_)
        if (other == animal && !samples.empty()) {
            shot.AIID = animal->ID();
            shot.PathName = animal->CurPath;
            shot.AnimTimeFire = static_cast<float>(samples.back()[0]);
            shot.Operate = std::move(samples);
        }
    touch_.clear();
    return shot;
}

void BattleHuntRecoder::OnRecordDragFire(Vector2 at) {
    Note(at, true);
    flies_ = true;
}

void BattleHuntRecoder::OnRecordDragCancle(Vector2) {
    // While a bullet flies, the touch is kept for `OnPlayerShoot`.
    if (!record_ || touch_.empty() || flies_) return;
    Note(last_, true);
    auto living =
        std::ranges::find_if(touch_, [](const auto& one) { return one.first && !one.first->isDead(); });
    if (living == touch_.end()) return touch_.clear();
    record_->ShootInfos.push_back(TakeShot(living->first));
    record_->CalcInfos.emplace_back();
}

void BattleHuntRecoder::OnPlayerShoot(const HuntShootMath& math, const HuntShootScore& score) {
    if (recordedScore_) --shotsLeft_;
    if (!record_ || touch_.empty()) return;
    Ref<AIBase> animal = score.Ai;
    for (const auto& [other, samples] : touch_) // a miss is assigned to the first living animal
        if (!animal && other && !other->isDead()) animal = other;
    BRShootInfo shot = TakeShot(animal);
    if (shot.Operate.empty()) return;
    shot.IsShoot = true;
    shot.AnimTimeHit = Rounded(math.AiAnimTimeHit);
    shot.HitPoint = Rounded(math.HitPoint);
    shot.FirePoint = Rounded(math.FirePoint);
    shot.AiPointFire = Rounded(math.TransAnimalFire);
    shot.AiPointHit = Rounded(math.AiPoint);
    record_->ShootInfos.push_back(std::move(shot));
    record_->CalcInfos.push_back({.AIID = score.PreyId,
                                  .Dis = score.MinDis,
                                  .Ring = static_cast<float>(Rounded(score.Ring)),
                                  .Score = score.Score + score.ScorePrecision,
                                  .ScoreKill = score.Score,
                                  .ScoreP = score.ScorePrecision,
                                  .Damage = score.Damage,
                                  .HuntPartType = score.BodyPart,
                                  .IsKill = score.IsKilled});
}

void BattleHuntRecoder::OnPlayerEnd(const std::vector<AiHitShootInfo>& animals) {
    int score = 0;
    for (const AiHitShootInfo& animal : animals)
        if (animal.AIID != 0 && !animal.AiPath.empty()) score += animal.ScoreKill + animal.ScorePrecision;
    // Drops the touches after the last shot, because all of them were cancelled.
    while (record_ && !record_->ShootInfos.empty() && !record_->ShootInfos.back().IsShoot) {
        record_->ShootInfos.pop_back();
        record_->CalcInfos.pop_back();
    }
    if (record_ && SaveData && !record_->ShootInfos.empty()) {
        if (const HunterWeaponInfo* rifle = Hunt().GetCurrentWeapon()) record_->WeaponID = rifle->WeaponId;
        if (const HunterBulletInfo* bullet = Hunt().GetCurrentBullet()) {
            record_->BulletID = bullet->hunterBullet->ID;
            record_->BulletPierce = bullet->hunterBullet->Penetration;
        }
        if (const Ref<Role>& role = Player::player->role;
            role && role->HuntRifle() && role->HuntRifle()->HuntBullet)
            record_->BulletSpeed = role->HuntRifle()->HuntBullet->Speed;
        if (Hunt().CurPlayPreyAnim) record_->NodeTime = Hunt().CurPlayPreyAnim->RoundTime;
        std::vector<HuntingPrey> prey;
        for (const Ref<AIBase>& animal : Animals()) {
            if (!animal) continue;
            record_->AIPathInfos.push_back({animal->ID(), animal->CurPath});
            if (auto row = Row<HuntingPrey>(animal->ID())) prey.push_back(*row);
        }
        record_->VersionID = ScoreVersion(prey);
        record_->Score = score;
        SaveData(*record_);
    }
    if (recordedScore_ && *recordedScore_ != score)
        Log::Error(FormatText("The robot's turn made {0} points in place of {1}", score, *recordedScore_));
    Stop();
}

} // namespace game
