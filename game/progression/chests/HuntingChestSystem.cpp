#include "game/progression/chests/HuntingChestSystem.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/frame/Timers.h"
#include "engine/services/Settings.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/config/RankTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/HunterPlayer.h"
#include "game/player/PlayerOtherModes.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/Kept.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/chests/ChestPages.h"
#include "game/progression/chests/ChestRolls.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/time/Deadline.h"
#include "game/ui/windows/UIController.h"

namespace game {

using Rewards = HuntingChestSystem::Rewards;

namespace {

constexpr int kFirstChest = 120101; // also the chest of the tutorial

int64_t DeviceNow() {
    return Deadline::Now(Deadline::By::Device);
}

std::shared_ptr<HunterPlayerChestData> FindSlot(int slotIndex) {
    return Table<HunterPlayerChestData>().Where([=](const auto& row) { return row.Index == slotIndex; });
}

// Returns the chest, or the first one if the tables no longer contain it.
std::shared_ptr<HuntingChest> FindChest(int id) {
    if (auto chest = Row<HuntingChest>(id)) return chest;
    Log::Error("chest " + std::to_string(id) + " is unknown; the first one takes its place");
    return Row<HuntingChest>(kFirstChest);
}

// Counts how often each ID was drawn. Iterates in the order in which they were drawn first.
class Tally {
  public:
    void Add(int id) {
        for (auto& [drawnId, count] : idsAndCounts_)
            if (drawnId == id) return void(++count);
        idsAndCounts_.emplace_back(id, 1);
    }
    auto begin() const { return idsAndCounts_.begin(); }
    auto end() const { return idsAndCounts_.end(); }

  private:
    std::vector<std::pair<int, int>> idsAndCounts_;
};

// ---- Rifle pieces ----

struct RiflePool {
    std::vector<int> rifleIds;
    std::vector<float> weights; // in percent
};

RiflePool MakeRiflePool(const HuntingChest& chest, ChestRolls::Pool poolKind) {
    RiflePool pool;
    float totalWeight = 0;
    for (const auto& rifle : Table<HunterWeaponData>().tableList()) {
        auto rifleKind = rifle->weaponClass == 2   ? ChestRolls::Pool::Green
                         : rifle->weaponClass == 3 ? ChestRolls::Pool::Blue
                                                   : ChestRolls::Pool::Other;
        bool isInGroundRange =
            rifle->unlock_chapter >= chest.tourMin && rifle->unlock_chapter <= chest.tourMax;
        if (rifleKind != poolKind || !isInGroundRange || rifle->chestWeight == 0) continue;
        pool.rifleIds.push_back(rifle->ID);
        pool.weights.push_back(static_cast<float>(rifle->chestWeight));
        totalWeight += pool.weights.back();
    }
    for (float& weight : pool.weights) weight = weight / totalWeight * 100;
    return pool;
}

// Returns the share of additional rifle pieces for the player's tier; 0.1 = 10 %.
float TierBonus() {
    auto tier = Row<HunterRank>(HunterPlayer::hunterPlayer->PlayerRank);
    return tier ? tier->buff : 0;
}

Tally PickRandomPieces(const HuntingChest& chest) {
    using enum ChestRolls::Pool;
    const RiflePool greenPool = MakeRiflePool(chest, Green), bluePool = MakeRiflePool(chest, Blue),
                    otherPool = MakeRiflePool(chest, Other);
    // With fewer than three rifles to draw from, the chest only contains green and blue pieces.
    const bool isOtherAllowed =
        greenPool.rifleIds.size() + bluePool.rifleIds.size() + otherPool.rifleIds.size() >= 3;
    const ChestRolls::Cards cards = ChestRolls::CardsOf(chest, TierBonus());
    int greenCards = 0, blueCards = std::max(0, cards.blue), otherCards = std::max(0, cards.other);
    for (int i = 0; i < cards.drawn; ++i) {
        ChestRolls::Pool poolKind = ChestRolls::PoolOf(chest, Random::IntInclusive(1, 100));
        ++(poolKind == Blue ? blueCards : poolKind == Other && isOtherAllowed ? otherCards : greenCards);
    }
    Tally tally;
    auto drawCards = [&tally](const RiflePool& pool, int count) {
        for (int i = 0; i < count && !pool.rifleIds.empty(); ++i)
            tally.Add(pool.rifleIds[ChestRolls::Pick(pool.weights, Random::Float(1, 101))]);
    };
    drawCards(greenPool, greenCards);
    drawCards(bluePool, blueCards);
    if (isOtherAllowed) drawCards(otherPool, otherCards);
    return tally;
}

// ---- Bullets ----

Tally PickRandomBullets(const HuntingChest& chest) {
    Tally tally;
    for (int i = 0; i < chest.pondBullets; ++i) {
        const auto& bulletKinds =
            Bullets().GetBuleltsByQuality(ChestRolls::BulletClass(chest, Random::Float()));
        if (bulletKinds.empty()) continue;
        const HunterBulletInfo& bullet = *Random::Pick(bulletKinds);
        GameDebug::Log(
            FormatText("HC\t----OpenChestBullet {0} {1}", bullet.BulletId, bullet.hunterBullet->BulletName));
        tally.Add(bullet.BulletId);
    }
    return tally;
}

// ---- All contents ----

Rewards RollContents(const HuntingChest& chest) {
    Rewards rewards;
    for (auto [rifleId, count] : PickRandomPieces(chest))
        rewards.push_back({.AwardType = ChestAwardType::WeaponDebris,
                           .WeaponDebrisID = rifleId,
                           .WeaponDebrisCount = count});
    for (auto [bulletId, count] : PickRandomBullets(chest))
        rewards.push_back({.AwardType = ChestAwardType::Bullet, .BulletID = bulletId, .BulletCount = count});
    auto randomFactor = [&] { return Random::Float(1 - chest.awardFloat, 1 + chest.awardFloat); };
    auto addMoney = [&](const char* currencyId, int amount) {
        rewards.push_back(
            {.AwardType = ChestAwardType::Currency, .CurrencyID = currencyId, .CurrencyCount = amount});
    };
    if (chest.gold != 0) addMoney("gold", ChestRolls::Gold(chest, randomFactor()));
    if (chest.diamond != 0) addMoney("diamond", ChestRolls::Diamonds(chest, randomFactor()));
    return rewards;
}

void ReportOpening(const HuntingChest& chest) {
    using Reports = AnalyticsSDKManager;
    auto reportToAttribution = [](const char* settingName) {
        Reports::AnalyticsEvent(Settings::Text(std::string("attribution.") + settingName),
                                E_AnalyticsType::Adjust);
    };
    Reports::AnalyticsEvent("chest_open", E_AnalyticsType::QarnData,
                            {{"huntingground_name", "tour" + std::to_string(chest.tour)},
                             {"chest_quality", HuntingChestSystem::SwtichChestGrade(chest.grade)}});
    Reports::AnalyticsEvent("chest_opened", E_AnalyticsType::Firebase);
    reportToAttribution("chestOpened");
    const int openedCount = kChestsOpened + 1;
    kChestsOpened = openedCount;
    switch (openedCount) {
    case 3: reportToAttribution("thirdChest"); break;
    case 5: reportToAttribution("fifthChest"); break;
    case 7: reportToAttribution("seventhChest"); break;
    case 10: reportToAttribution("tenthChest"); break;
    }
}

// Waits until no other chest is shown, because the store may deliver an item while the player opens a chest.
Routine WaitAndShowOpening(ChestOpening opening) {
    UIController& windows = UIController::Instance();
    auto isNoChestShown = [&windows] {
        const WinName openWindow = windows.GetCurrentBGWin();
        return !windows.IsSwitching() && openWindow != WinName::HunterChestUI_OpenChest &&
               openWindow != WinName::HunterChestUI_ShowChest;
    };
    if (!isNoChestShown()) co_await Until(isNoChestShown);
    if (!windows.IsHunting()) windows.OpenWin(WinName::HunterChestUI_OpenChest, OpenFlag::Ignore, opening);
}

} // namespace

// ---- Slots ----

std::shared_ptr<HunterPlayerChestData> HuntingChestSystem::GetChestEmptyField() const {
    return Table<HunterPlayerChestData>().Where([](const auto& row) { return row.ChestID == 0; });
}

int HuntingChestSystem::BattleGetChest(int groundId) {
    HunterGuideSystam& guide = *CultivateSystem::Instance().hunterGuideSystam;
    guide.ChangeChestGuide(ChestGuide::OneEnterMainUI);
    auto slot = GetChestEmptyField();
    if (!slot) return -1;
    auto groundRow = Row<HuntingGround>(groundId);
    int chestId = groundRow ? ChestRolls::Drop(groundRow->chestDrop, Random::IntInclusive(1, 100)) : 0;
    if (!guide.IsChestGuideEnd || chestId == 0) chestId = kFirstChest;
    slot->ChestID = chestId;
    slot->CurState = Closed;
    slot->LastTime = 0;
    Table<HunterPlayerChestData>().Update(slot);
    kNewChestSlot = slot->Index; // the main screen shows the chest's arrival
    return chestId;
}

void HuntingChestSystem::StartOpenChest(int chestID, int slotIndex) {
    auto slot = FindSlot(slotIndex);
    if (!slot || slot->ChestID != chestID || slot->CurState != Closed) return; // a second tap does nothing
    slot->LastTime = DeviceNow() + FindChest(chestID)->openTime;
    slot->CurState = Opening;
    Table<HunterPlayerChestData>().Update(slot);
}

void HuntingChestSystem::ShortenOpening(int chestID, int slotIndex, int64_t seconds) {
    auto slot = FindSlot(slotIndex);
    if (!slot || slot->ChestID != chestID || slot->CurState != Opening) return;
    slot->LastTime -= seconds;
    Table<HunterPlayerChestData>().Update(slot);
}

void HuntingChestSystem::CheckReady() {
    for (const auto& slot : Table<HunterPlayerChestData>().tableList()) {
        if (slot->ChestID != 0 && !Row<HuntingChest>(slot->ChestID)) {
            // The tables no longer contain this chest. Replaces it by the first chest, because the slot would
            // look empty, but stay occupied.
            slot->ChestID = FindChest(slot->ChestID)->ID;
            Table<HunterPlayerChestData>().Update(slot);
        }
        if (slot->ChestID == 0 && slot->CurState != Empty) { // would block other chests
            slot->CurState = Empty;
            slot->LastTime = 0;
            Table<HunterPlayerChestData>().Update(slot);
        }
        if (slot->CurState != Opening) continue;
        // If more than the full opening time is left, the device's clock was wrong when the opening began.
        const int64_t now = DeviceNow(), latestReadyTime = now + FindChest(slot->ChestID)->openTime;
        if (slot->LastTime > now && slot->LastTime <= latestReadyTime) continue;
        if (slot->LastTime <= now) slot->CurState = Ready;
        slot->LastTime = slot->CurState == Ready ? 0 : latestReadyTime;
        Table<HunterPlayerChestData>().Update(slot);
    }
}

int HuntingChestSystem::DiamondsToOpen(int64_t secondsLeft) {
    constexpr double kDiamondsPerSecond = 0.003f; // about ten for an hour
    return static_cast<int>(
        std::floor(static_cast<double>(std::max<int64_t>(0, secondsLeft)) * kDiamondsPerSecond));
}

Rewards HuntingChestSystem::OpenSlot(int chestID, int slotIndex, int diamonds) {
    auto slot = FindSlot(slotIndex);
    HunterPlayer& career = *HunterPlayer::hunterPlayer;
    if (!slot || chestID == 0 || slot->ChestID != chestID || career.HunterDiamond < diamonds) return {};
    Rewards rewards;
    InTransaction([&] {
        if (diamonds > 0) career.UpdateHunterDiamond(-diamonds);
        slot->ChestID = slot->CurState = 0;
        slot->LastTime = 0;
        Table<HunterPlayerChestData>().Update(slot);
        rewards = OpenChest(chestID);
    });
    return rewards;
}

// ---- Contents ----

Rewards HuntingChestSystem::OpenChest(int chestID, bool operateData) {
    return OpenChest(*FindChest(chestID), operateData);
}

Rewards HuntingChestSystem::OpenChest(const HuntingChest& chest, bool operateData) {
    GameDebug::Log(FormatText("HC-------------OpenChest {0}------------------------", chest.ID));
    const Rewards rewards = RollContents(chest);
    InTransaction([&] {
        if (operateData)
            for (const HunterChestInfo& reward : rewards) Grant(reward);
        Tasks().OpenChestRecord(chest.grade);
    });
    for (const HunterChestInfo& reward : rewards)
        if (reward.AwardType == ChestAwardType::Bullet)
            EventCenter::Dispatch(ConstKey::Event_HunterBulletGetNewBullet);
    ReportOpening(chest);
    // Uploads the profile one frame later, because the caller's transaction may not be committed yet.
    GameDebug::Log("开宝箱：上传本地数据到云存储");
    AfterFrames(1, [] { GoogleCloudSave::UploadData2Cloud(true); });
    return rewards;
}

void HuntingChestSystem::Grant(const HunterChestInfo& reward) {
    CultivateSystem& systems = CultivateSystem::Instance();
    HunterPlayer& career = *HunterPlayer::hunterPlayer;
    switch (reward.AwardType) {
    case ChestAwardType::WeaponDebris:
        systems.hunterWeaponSystem->UpdateHunterWeaponDebris(reward.WeaponDebrisID, reward.WeaponDebrisCount);
        break;
    case ChestAwardType::Bullet:
        systems.hunterBulletSystem->ChangeBulletNum(reward.BulletID, reward.BulletCount);
        break;
    case ChestAwardType::Currency:
        if (reward.CurrencyID == "pvpGold")
            PlayerOtherModes::Instance().pvpGold.SetData(reward.CurrencyCount);
        else if (reward.CurrencyID == "gold")
            career.UpdateHunterCurrency(reward.CurrencyCount);
        else
            career.UpdateHunterDiamond(reward.CurrencyCount);
        break;
    }
}

void HuntingChestSystem::ShowOpened(int chestID, const Rewards& contents, const std::string& openedBy) {
    Routines::Current().StartFree(
        WaitAndShowOpening({.chest = chestID, .rewards = contents, .openedBy = openedBy}));
}

Rewards HuntingChestSystem::MergeChestData(Rewards rewards, const Rewards& addedRewards) {
    auto rewardKey = [](const HunterChestInfo& reward) {
        return std::tie(reward.AwardType, reward.CurrencyID, reward.WeaponDebrisID, reward.BulletID);
    };
    for (const HunterChestInfo& addedReward : addedRewards) {
        auto sameReward = std::ranges::find_if(rewards, [&](const HunterChestInfo& reward) {
            return rewardKey(reward) == rewardKey(addedReward);
        });
        if (sameReward == rewards.end()) {
            rewards.push_back(addedReward);
            continue;
        }
        sameReward->CurrencyCount += addedReward.CurrencyCount;
        sameReward->WeaponDebrisCount += addedReward.WeaponDebrisCount;
        sameReward->BulletCount += addedReward.BulletCount;
    }
    return rewards;
}

Rewards HuntingChestSystem::ChestRewardSort(Rewards rewards) {
    // Gold, diamonds, then rifles and bullets, the best first.
    std::ranges::stable_sort(rewards, [](const HunterChestInfo& a, const HunterChestInfo& b) {
        if (a.AwardType != b.AwardType) return a.AwardType < b.AwardType;
        return std::tie(a.CurrencyID, a.WeaponDebrisID, a.BulletID) >
               std::tie(b.CurrencyID, b.WeaponDebrisID, b.BulletID);
    });
    return rewards;
}

std::vector<std::pair<int, int>> HuntingChestSystem::SplitPurchaseItemDataChest(const std::string& chests) {
    std::vector<std::pair<int, int>> idsAndCounts;
    if (chests.empty()) return idsAndCounts;
    const int newestGroundId = HunterPlayer::hunterPlayer->CurLockChapter;
    for (std::string_view chestText : Util::Split(chests, '|')) {
        std::vector<std::string_view> numbers = Util::Split(chestText, '_');
        numbers.resize(3);
        const int type = Util::ToInt(numbers[0]), grade = Util::ToInt(numbers[1]),
                  count = Util::ToInt(numbers[2]);
        auto chest = Table<HuntingChest>().Where([=](const HuntingChest& row) {
            return row.type == type && row.grade == grade && row.tour == newestGroundId;
        });
        if (!chest) {
            Log::Error("ground " + std::to_string(newestGroundId) + " has no chest " +
                       std::string(chestText));
            continue;
        }
        if (std::ranges::none_of(idsAndCounts, [&](const auto& each) { return each.first == chest->ID; }))
            idsAndCounts.emplace_back(chest->ID, count);
    }
    return idsAndCounts;
}

const char* HuntingChestSystem::SwtichChestGrade(int grade) {
    constexpr const char* kGradeNames[] = {"Normal Chest", "Common Chest", "Rare Chest", "Epic Chest",
                                           "Legendary Chest"};
    return grade >= 1 && grade <= 5 ? kGradeNames[grade - 1] : "";
}

} // namespace game
