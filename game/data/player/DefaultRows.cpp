// The default rows: what a new player starts with.
#include "engine/services/Application.h"
#include "game/core/Common.h"
#include "game/data/player/PlayerTables.h"

namespace game {

namespace {
template <class T, class Fill>
std::vector<T> MakeRows(int count, Fill fillRow) {
    std::vector<T> rows(count);
    for (int i = 0; i < count; ++i) fillRow(rows[i], i);
    return rows;
}
template <class T, class Fill>
std::vector<T> MakeOneRow(Fill fillRow) {
    return MakeRows<T>(1, [&](T& row, int) { fillRow(row); });
}
} // namespace

std::vector<PlayerData> PlayerData::DefineDefault() {
    return MakeOneRow<PlayerData>([](PlayerData& row) {
        row.nickName = "Player";
        row.HeadImage = "touxiang_001";
        row.UID = "";
        row.UpDateDataVersion = "";
    });
}

std::vector<PlayerSettingData> PlayerSettingData::DefineDefault() {
    return MakeOneRow<PlayerSettingData>([](PlayerSettingData& row) {
        row.openAudio = true;
        row.openEffect = true;
        row.sensitivity = 0.5;
        row.language = Application::Language() == "zh" ? "Chinese" : "English";
    });
}

std::vector<PlayerProgressData> PlayerProgressData::DefineDefault() {
    return MakeOneRow<PlayerProgressData>([](PlayerProgressData& row) {
        row.missionID = 100101;
        row.station = 2;
        row.chapterID = 101;
    });
}

std::vector<PlayerGuideData> PlayerGuideData::DefineDefault() {
    return MakeOneRow<PlayerGuideData>([](PlayerGuideData& row) { row.guideID = 1001; });
}

std::vector<HunterPlayerData> HunterPlayerData::DefineDefault() {
    return MakeOneRow<HunterPlayerData>([](HunterPlayerData& row) {
        row.HunterCurrency = 500;
        row.AccumulativeGold = 500;
        row.EquipWeapon = 619901;
        row.EquipBullet = 220101;
        row.PlayerRank = 101;
        row.MaxRank = 101;
        row.CurLockChapter = 1;
    });
}

std::vector<HunterPlayerLevelScoreData> HunterPlayerLevelScoreData::DefineDefault() {
    return std::vector<HunterPlayerLevelScoreData>(1);
}

std::vector<HunterPlayerWeaponData> HunterPlayerWeaponData::DefineDefault() {
    return MakeOneRow<HunterPlayerWeaponData>([](HunterPlayerWeaponData& row) {
        row.WeaponID = 619901;
        row.Level = 1;
    });
}

std::vector<HunterPlayerWeaponDebrisData> HunterPlayerWeaponDebrisData::DefineDefault() {
    return MakeRows<HunterPlayerWeaponDebrisData>(2, [](HunterPlayerWeaponDebrisData& row, int i) {
        row.DebrisID = i == 0 ? 619901 : 629901;
        row.Count = 1;
    });
}

std::vector<HunterPlayerBulletData> HunterPlayerBulletData::DefineDefault() {
    return MakeOneRow<HunterPlayerBulletData>([](HunterPlayerBulletData& row) {
        row.BulletID = 220101;
        row.ReleaseNum = 1;
        row.NumType = 1;
    });
}

std::vector<PlayerWeaponPartData> PlayerWeaponPartData::DefineDefault() {
    return MakeRows<PlayerWeaponPartData>(7, [](PlayerWeaponPartData& row, int i) {
        row.weaponID = 130101;
        row.partType = i + 1;
        row.level = 1;
    });
}

std::vector<HunterPlayerChestData> HunterPlayerChestData::DefineDefault() {
    return MakeRows<HunterPlayerChestData>(4, [](HunterPlayerChestData& row, int i) { row.Index = i; });
}

std::vector<PlayerCheckPassActivity> PlayerCheckPassActivity::DefineDefault() {
    return MakeOneRow<PlayerCheckPassActivity>([](PlayerCheckPassActivity& row) { row.taskListStr = ""; });
}

std::vector<HunterShopRefresh> HunterShopRefresh::DefineDefault() {
    return MakeRows<HunterShopRefresh>(6, [](HunterShopRefresh& row, int i) { row.Index = i; });
}

std::vector<HunterShopGiftShelf> HunterShopGiftShelf::DefineDefault() {
    return std::vector<HunterShopGiftShelf>(1);
}

std::vector<FirstPurchaseStatus> FirstPurchaseStatus::DefineDefault() {
    return MakeOneRow<FirstPurchaseStatus>([](FirstPurchaseStatus& row) { row.playerUid = ""; });
}

std::vector<UnLockHunterGroundRecord> UnLockHunterGroundRecord::DefineDefault() {
    return MakeOneRow<UnLockHunterGroundRecord>([](UnLockHunterGroundRecord& row) { row.playerUid = ""; });
}

} // namespace game
