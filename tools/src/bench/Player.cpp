#include "game/player/Player.h"
#include "engine/assets/Assets.h"
#include "engine/frame/Runtime.h"
#include "game/core/GamePlay.h"
#include "game/data/Rows.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterMissionController.h"
#include "game/player/HunterPlayer.h"
#include "game/player/PlayerSetting.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/time/TimerMgr.h"
#include "game/world/ChapterController.h"
#include "tools/src/bench/DataFolder.h"
#include "tools/src/bench/Figure.h"

using namespace game;

namespace {

constexpr int kFirstRifleID = 700'000, kFirstBulletID = 800'000;

class Root : public GamePlay {
  public:
    void OnStarted() override {}
};

// A player of a game with 60 rifles, 40 of them owned, 50 kinds of bullets and 100 portraits.
class Collector {
  public:
    Collector() {
        Assets::Open("build/package");
        DataMgr::Instance().Init({});
        Create("GamePlay")->Add<Root>();
        TimerMgr::Instance().Init({});
        for (int i = 0; i < 60; ++i) AddRifle(kFirstRifleID + i, i < 40);
        AddRows<HunterBullet>(50, [](HunterBullet& row, int i) { row.ID = kFirstBulletID + i; });
        AddRows<PortraitData>(100, [](PortraitData& row, int i) { row.ID = 1000 + i; });
        StartManagers();
    }

    static void StartManagers() {
        PlayerSetting::Init({});
        Player::Init({});
        CultivateSystem::Instance().Init({});
        ChapterController::Instance().Init({});
        HunterMissionController::Instance().Init({});
        HunterPlayer::Init({});
    }

  private:
    template <class T, class F>
    static void AddRows(int count, F&& fillRow) {
        for (int i = 0; i < count; ++i)
            fillRow(*Table<T>().tableList().emplace_back(std::make_shared<T>()), i);
    }
    // Adds a rifle with 15 levels, and with 7 parts of 6 levels each.
    static void AddRifle(int id, bool isOwned) {
        AddRows<HunterWeaponData>(1, [&](HunterWeaponData& row, int) { row.ID = id; });
        AddRows<WeaponData>(1, [&](WeaponData& row, int) { row.ID = id, row.type = 1; });
        AddRows<HunterWeaponUpgrade>(
            16, [&](HunterWeaponUpgrade& row, int i) { row.weaponId = id, row.level = i; });
        AddRows<WeaponPartData>(42, [&](WeaponPartData& row, int i) {
            row.weaponID = id, row.weaponType = 1, row.partID = i / 6 + 1, row.level = i % 6 + 1;
        });
        if (!isOwned) return;
        AddRows<HunterPlayerWeaponData>(
            1, [&](HunterPlayerWeaponData& row, int) { row.WeaponID = id, row.Level = 7; });
        AddRows<PlayerWeaponData>(1, [&](PlayerWeaponData& row, int) { row.weaponID = id; });
        AddRows<PlayerWeaponPartData>(7, [&](PlayerWeaponPartData& row, int i) {
            row.weaponID = id, row.partType = i + 1, row.level = 1;
        });
    }

    const DataFolder folder_;
    std::unique_ptr<Runtime> runtime_ = std::make_unique<Runtime>();
};

} // namespace

FIGURE("starting the managers of the player and the chapters", 60) {
    Collector collector;
    for (auto _ : state) Collector::StartManagers();
}

FIGURE("granting and saving a pack of ten items", 6) {
    Collector collector;
    CultivateSystem& systems = CultivateSystem::Instance();
    for (auto _ : state) {
        HunterPlayer::hunterPlayer->HunterGold.GetObjDirect(100);
        Player::player->diamond.GetObjDirect(5);
        for (int i = 0; i < 4; ++i)
            systems.hunterWeaponSystem->UpdateHunterWeaponDebris(kFirstRifleID + i, 10);
        for (int i = 0; i < 4; ++i) systems.hunterBulletSystem->ChangeBulletNum(kFirstBulletID + i, 3);
    }
}
