#include "game/campaign/arms/RifleGun.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Random.h"
#include "game/campaign/arms/RandomInDisc.h"
#include "game/core/GameDebug.h"
#include "game/core/Singleton.h"
#include "game/gun/Role.h"

namespace game {

[[maybe_unused]] static const bool areRifleGunsRegistered =
    Guns::Add<RifleGun>("Rifle") && Guns::Add<PistolGun>("HandArch") && Guns::Add<ShutGun>("Hidden");

// ---- Fire ----

void RifleGun::Fire(Vector2 screenPoint) {
    if (currentBulletCount <= 0 || role->ContainBuff(BuffID::GunOpenAim)) return;
    GameDebug::Log("开枪射击 Fire");
    if (triggerPause_.Pending() || fireRoutine_) return;
    triggerPause_ = After(GetShotInterval(), engine::Clock::Scaled, [] {});
    fireRoutine_ = StartOnRoot(AutoFire(screenPoint));
}

// Doesn't stop `AutoFire`, which waits for the end of the shot's interval, and then reloads an empty gun.
void RifleGun::StopFire() {
    if (!role) return;
    role->RemoveBuff(BuffID::GunHoldFire);
    role->RemoveBuff(BuffID::GunFire);
}

Routine RifleGun::AutoFire(Vector2 screenPoint) {
    role->AddBuff(BuffID::GunHoldFire);
    for (float spread = 0; role->ContainBuff(BuffID::GunHoldFire);
         spread = std::min(spread + _FireDiffuse, _FireDiffuseMax)) {
        currentBulletCount = currentBulletCount - 1;
        if (JudgeAttackFriend(screenPoint) || !role->AddBuff(BuffID::GunFire)) break;
        FireBullet(screenPoint + RandomInDisc() * spread * 0.5f);
        co_await Seconds(GetShotInterval());
        role->RemoveBuff(BuffID::GunFire);
        if (currentBulletCount > 0) continue;
        role->RemoveBuff(BuffID::GunHoldFire);
        Reload(true);
        co_return;
    }
    role->RemoveBuff(BuffID::GunHoldFire);
}

void RifleGun::FireBullet(Vector2 screenPoint) {
    FireBullets({DirectionThrough(screenPoint)});
    PlayRecoil();
}

void RifleGun::PlayRecoil() {
    const auto& clip = gunView->firstGunAnim.FP_IdleFire;
    if (!clip || GetShotInterval() <= 0 || role->ContainBuff(BuffID::GunAim)) return;
    PlayFire(clip->length / GetShotInterval());
    roleClipPlayer->Current()->OnEnd([this, self = Ref<RifleGun>(this)] {
        if (self) Play(&FirstGunAnim::FP_Idle);
    });
}

// ---- Pellets ----

Vector3 ShutGun::GetVerticalDir(Vector3 dir) {
    if (dir.z == 0) return {0, 0, -1};
    if (dir.x == 0) return {1, 0, 0};
    return Normalized(Vector3(-dir.z / dir.x, 0, 1));
}

std::vector<Vector3> ShutGun::GetShrapnelDirs(int count, Vector3 aim) {
    const float maxSpread = std::tan(glm::radians(4.f)), sectorDegrees = 360 / static_cast<float>(count - 1);
    const Vector3 perpendicular = GetVerticalDir(aim), aimDirection = Normalized(aim);
    std::vector<Vector3> directions{aim};
    for (int i = 1; i < count; ++i) {
        const float angle = sectorDegrees * (static_cast<float>(i) + Random::Float(0.f, 1.f));
        const Vector3 radialDirection = glm::angleAxis(glm::radians(angle), aimDirection) * perpendicular;
        directions.push_back(aimDirection + radialDirection * (Random::Float(0.f, 1.f) * maxSpread));
    }
    return directions;
}

void ShutGun::FireBullet(Vector2 screenPoint) {
    constexpr int kPellets = 21;
    FireBullets(GetShrapnelDirs(kPellets, DirectionThrough(screenPoint)));
    PlayRecoil();
}

} // namespace game
