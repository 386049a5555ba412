#include "game/player/weapons/HunterBulletSystem.h"

#include <algorithm>
#include <limits>

#include "engine/base/Log.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/player/HuntingTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/PlayerEvents.h"
#include "game/player/weapons/RiflePages.h"
#include "game/ui/windows/UIController.h"

namespace game {

namespace {

constexpr int kLimitedNumType = 2; // the `NumType` of bullets that hunts use up
constexpr int kMaxBulletCount = std::numeric_limits<int>::max();

void ReportBullets(const char* eventName, int bulletId, int count) {
    AnalyticsSDKManager::AnalyticsEvent(eventName, E_AnalyticsType::QarnData,
                                        {{"bulletname", HunterBulletSystem::AnalyticsBulletName(bulletId)},
                                         {"bulletquantity", std::to_string(count)}});
}

} // namespace

HunterBulletSystem::HunterBulletSystem() : ownerBulletList(Table<HunterPlayerBulletData>().tableList()) {
    for (const auto& row : Table<HunterBullet>().tableList()) {
        auto& bullet = *bulletList.emplace_back(std::make_unique<HunterBulletInfo>(row));
        for (const auto& stock : ownerBulletList)
            if (stock->BulletID == row->ID) bullet.hunterPlayerBulletData = stock;
        bullet.IsOwner = bullet.hunterPlayerBulletData != nullptr;
    }
    int equippedId = Table<HunterPlayerData>().Where()->EquipBullet;
    currentBullet = GetBullet(equippedId);
    if (!currentBullet) {
        Log::Error("bullet " + std::to_string(equippedId) + " is unknown; the base one takes its place");
        currentBullet = GetBullet(kBaseBullet);
    }
    if (currentBullet) currentBullet->IsEquip = true;
    currShowBullet = currentBullet;
}

HunterBulletInfo* HunterBulletSystem::GetBullet(int id) const {
    for (const auto& bullet : bulletList)
        if (bullet->BulletId == id) return bullet.get();
    return nullptr;
}

bool HunterBulletSystem::IsHaveBullet(int id) const {
    return std::ranges::any_of(ownerBulletList, [id](const auto& row) { return row->BulletID == id; });
}

const std::vector<HunterBulletInfo*>& HunterBulletSystem::GetBuleltsByQuality(int quality) {
    auto [bulletsEntry, isNew] = _BulletListQuality.try_emplace(quality);
    if (isNew)
        for (const auto& bullet : bulletList)
            if (bullet->hunterBullet->bulletClass == quality) bulletsEntry->second.push_back(bullet.get());
    return bulletsEntry->second;
}

// ---- Stock ----

bool HunterBulletSystem::ChangeBulletNum(int bulletId, int countChange) {
    HunterBulletInfo* bullet = GetBullet(bulletId);
    return bullet && ChangeBulletNum(*bullet->hunterBullet, countChange);
}

bool HunterBulletSystem::ChangeBulletNum(const HunterBullet& bullet, int countChange) {
    if (countChange == 0) return false;
    auto isSameKind = [&](const HunterPlayerBulletData& row) { return row.BulletID == bullet.ID; };
    if (auto stock = Table<HunterPlayerBulletData>().Where(isSameKind)) {
        if (countChange > 0)
            GrantBullets(*stock, countChange);
        else if (!UseBullets(*stock, countChange))
            return false;
        Table<HunterPlayerBulletData>().Update(stock);
        GameDebug::Log("bullet, change and number", bullet.ID, countChange, stock->ReleaseNum);
        return true;
    }
    if (countChange < 0) return false;
    InsertStock(bullet, countChange);
    return true;
}

void HunterBulletSystem::InsertStock(const HunterBullet& bullet, int count) {
    HunterPlayerBulletData row;
    row.BulletID = bullet.ID;
    row.ReleaseNum = count;
    row.NumType = bullet.NumType;
    auto stock = Table<HunterPlayerBulletData>().Insert(row);
    if (HunterBulletInfo* info = GetBullet(bullet.ID)) info->hunterPlayerBulletData = stock;
    ReportBullets("bullet_get", bullet.ID, count);
    GameDebug::Log("first bullets of a kind", bullet.ID, count);
}

bool HunterBulletSystem::UseBullets(HunterPlayerBulletData& stock, int negativeCount) {
    if (stock.ReleaseNum < -int64_t{negativeCount}) return false;
    if (stock.NumType != kLimitedNumType) return true;
    stock.ReleaseNum += negativeCount;
    if (stock.ReleaseNum == 0) EventCenter::Dispatch(ConstKey::Event_HunterBulletNotEnough);
    ReportBullets("bullet_consume", stock.BulletID, -negativeCount);
    return true;
}

void HunterBulletSystem::GrantBullets(HunterPlayerBulletData& stock, int count) {
    if (stock.ReleaseNum < kMaxBulletCount - count) {
        stock.ReleaseNum += count;
        ReportBullets("bullet_get", stock.BulletID, count);
    } else {
        stock.ReleaseNum = kMaxBulletCount - 1;
    }
}

// ---- The equipped bullet ----

void HunterBulletSystem::SelectBullet(int bulletId) {
    if (currShowBullet && currShowBullet->BulletId == bulletId) return;
    HunterBulletInfo* previousBullet = std::exchange(currShowBullet, GetBullet(bulletId));
    onSelectBullet.Raise(previousBullet, currShowBullet);
}

void HunterBulletSystem::EquipBullet(int bulletId) {
    SelectBullet(bulletId);
    EquipBullet();
}

void HunterBulletSystem::EquipBullet() {
    if (!currShowBullet) {
        Log::Error("no bullet is chosen that could be equipped");
        return;
    }
    Table<HunterPlayerData>().Update(nullptr, "EquipBullet", currShowBullet->BulletId);
    if (currentBullet) currentBullet->IsEquip = false;
    currShowBullet->IsEquip = true;
    currentBullet = currShowBullet;
    onEquipBullet.Raise(currentBullet);
    EventCenter::Dispatch(ConstKey::Event_HunterBulletEquip, currentBullet);
}

void HunterBulletSystem::ChangeBaseBullet(HunterBulletInfo& curBullet) {
    if (curBullet.hunterPlayerBulletData && curBullet.hunterPlayerBulletData->ReleaseNum == 0) {
        // In one transaction, because a kind without a stock must not stay equipped: hunts would cost no
        // bullets.
        InTransaction([&] {
            Table<HunterPlayerBulletData>().Delete(
                [&](const HunterPlayerBulletData& row) { return row.BulletID == curBullet.BulletId; });
            curBullet.hunterPlayerBulletData = nullptr;
            curBullet.IsOwner = false;
            EquipBullet(kBaseBullet);
        });
        usedUpBullet_ = &curBullet;
    }
    // Nothing to tell if the player has meanwhile received new bullets of that kind, for example from a
    // chest.
    if (usedUpBullet_ && usedUpBullet_->hunterPlayerBulletData) usedUpBullet_ = nullptr;
    if (usedUpBullet_)
        UIController::Instance().OpenWin(WinName::HunterBulletInfoView, OpenFlag::Ignore,
                                         BulletPage{.bullet = usedUpBullet_, .isUsedUp = true});
}

void HunterBulletSystem::SwitchCurrentBulletInfoView(HunterBulletInfo* bullet) {
    currentBulletInfoView = bullet;
    if (usedUpBullet_ == bullet) usedUpBullet_ = nullptr;
}

// ---- Names and lists ----

std::string HunterBulletSystem::AnalyticsBulletName(int bulletID) {
    static const std::map<int, const char*> names = {
        {220101, "Base"},    {220201, "high_quality"}, {220202, "Excellent"},
        {220301, "falcon"},  {220302, "Phoenix"},      {220401, "implode"},
        {220402, "torpedo"}, {220403, "airplane"},     {220404, "Armor_piercing"},
        {220501, "kunai"},   {220502, "skeleton"},     {220503, "flashing_star"},
        {220504, "spider"},  {220601, "shark"}};
    auto found = names.find(bulletID);
    return found == names.end() ? "" : found->second;
}

std::map<int, int> HunterBulletSystem::SplitPurchaseItemDataBullet(const std::string& bulletsText) {
    std::map<int, int> countsById;
    if (bulletsText.empty()) return countsById;
    for (std::string_view idAndCountText : Util::Split(bulletsText, '|')) {
        std::vector<std::string_view> idAndCount = Util::Split(idAndCountText, '_');
        int id = Util::ToInt(idAndCount[0]), count = idAndCount.size() > 1 ? Util::ToInt(idAndCount[1]) : 0;
        if (Row<HunterBullet>(id)) countsById.emplace(id, count);
    }
    return countsById;
}

} // namespace game
