#include "tools/src/hunts/Evening.h"

#include <algorithm>
#include <cstdio>
#include <ranges>
#include <string>

#include "engine/frame/Time.h"
#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/config/WorldTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/HunterPlayer.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/time/Deadline.h"
#include "tools/src/hunts/HuntRunner.h"

using namespace game;

namespace {

// How long a player spends in windows that this simulation doesn't open, in seconds.
constexpr double kTutorialSeconds = 110, kResultsSeconds = 12, kChestSeconds = 9, kUpgradeSeconds = 12;

class Evening {
  public:
    Evening(const Person& person, uint64_t seed) : person_(person), runner_(seed) {
        runner_.Wait(kTutorialSeconds);
    }

    void Play(double hours, bool isUpgrading) {
        while (HoursPlayed() < hours) {
            PlayHunt();
            OpenChests();
            TakeFreeOffers();
            CollectTaskAwards();
            if (isUpgrading) ImproveRifles();
        }
    }

  private:
    double HoursPlayed() const { return (Time::realTime - startTime_) / 3600; }
    template <class... Values>
    void PrintEvent(const char* format, Values... values) const {
        std::printf("%5.0f min  ", HoursPlayed() * 60);
        std::printf(format, values...);
        std::printf("\n");
    }

    // Returns the newest open ground whose fee the player can pay.
    std::shared_ptr<HuntingGround> NewestAffordableGround() const {
        for (const auto& ground : Table<HuntingGround>().tableList() | std::views::reverse)
            if (player_.IsGroundOpen(*ground) && player_.HunterGold.OwnCount() >= ground->EntranceCost)
                return ground;
        return Row<HuntingGround>(1);
    }

    void PlayHunt() {
        auto ground = NewestAffordableGround();
        HunterBulletSystem& bullets = *systems_.hunterBulletSystem;
        for (const auto& bullet : bullets.bulletList) // the last one is the best
            if (bullet->IsUnlimited() || bullet->Count() > 0) bullets.EquipBullet(bullet->BulletId);
        auto bestRifle = std::ranges::max_element(
            arsenal_.weaponList, {}, [](const auto& rifle) { return rifle->IsOwner ? rifle->Power : 0; });
        HunterGuideSystam& guide = *systems_.hunterGuideSystam;
        guide.IsChestGuideEnd = huntCount_ > 0; // the first hunt gives the tutorial's chest
        const int previousNewestGround = player_.CurLockChapter;
        const HuntResult hunt = runner_.Hunt({.ground = ground->ID,
                                              .hunter = person_.kind,
                                              .skill = person_.SkillAfter(HoursPlayed()),
                                              .rifle = (*bestRifle)->WeaponId,
                                              .paysFee = true});
        guide.IsChestGuideEnd = true;
        runner_.Wait(kResultsSeconds);
        PrintEvent("hunt %3d  ground %d  %-5s %4d : %-4d  score %4d  gold %6d  diamonds %4d  power %d",
                   ++huntCount_, ground->ID,
                   hunt.result > 0 ? "won"
                   : hunt.result   ? "lost"
                                   : "drawn",
                   hunt.score, hunt.rivalScore, player_.HunterScore,
                   static_cast<int>(player_.HunterGold.OwnCount()), player_.HunterDiamond,
                   (*bestRifle)->Power);
        if (player_.CurLockChapter != previousNewestGround)
            PrintEvent("opens ground %d", player_.CurLockChapter);
    }

    // Opens the chests that are ready. While all slots are taken, also pays diamonds to open others. Then
    // starts the waiting time of the next chest, unless another one is running.
    void OpenChests() {
        HuntingChestSystem& chests = *systems_.huntingChestSystem;
        chests.CheckReady();
        std::shared_ptr<HunterPlayerChestData> nextChest;
        bool isChestOpening = false;
        for (const auto& slot : std::vector(Table<HunterPlayerChestData>().tableList())) {
            if (slot->ChestID == 0) continue;
            const int64_t secondsLeft = slot->CurState == HuntingChestSystem::Ready ? 0
                                        : slot->CurState == HuntingChestSystem::Closed
                                            ? Row<HuntingChest>(slot->ChestID)->openTime
                                            : slot->LastTime - Deadline::Now(Deadline::By::Device);
            const int price = HuntingChestSystem::DiamondsToOpen(secondsLeft);
            const bool areSlotsFull = !chests.GetChestEmptyField();
            if (price == 0 || (areSlotsFull && player_.HunterDiamond >= price + 30)) {
                const int chestID = slot->ChestID;
                chests.OpenSlot(chestID, slot->Index, price);
                runner_.Wait(kChestSeconds);
                if (price) PrintEvent("opens chest %d for %d diamonds", chestID, price);
            } else if (slot->CurState == HuntingChestSystem::Opening) {
                isChestOpening = true;
            } else if (!nextChest || secondsLeft < Row<HuntingChest>(nextChest->ChestID)->openTime) {
                nextChest = slot;
            }
        }
        if (nextChest && !isChestOpening) chests.StartOpenChest(nextChest->ChestID, nextChest->Index);
    }

    void TakeFreeOffers() {
        constexpr int kCoolDownSlot = 0; // the shop lists the free offer before those for a video
        if (huntCount_ < 3) return;      // new players haven't found the shop yet
        for (const auto& item : PurchaseSystem::Instance().itemList) {
            const auto itemType = static_cast<PurchaseItemType>(item->m_data->type);
            if (item->m_data->Stype == static_cast<int>(HunterShopGetWayType::free) &&
                HunterShopSystem::OfferReturnTime(itemType, kCoolDownSlot) == 0)
                systems_.hunterShopSystem->TakeOffer(*item, kCoolDownSlot);
        }
    }

    void CollectTaskAwards() {
        HunterTaskSystem& tasks = *systems_.hunterTaskSystem;
        for (const auto& task : std::vector(tasks.HunterPlayerTaskDatas))
            while (task->State == TaskRules::Reached && tasks.GetTaskAward(task->TaskID)) {
            }
    }

    // Unlocks and upgrades rifles, the rarest first. Keeps enough gold for the next fee.
    void ImproveRifles() {
        for (const auto& rifle : arsenal_.weaponList | std::views::reverse) {
            if (!rifle->IsOwner && arsenal_.WeaponDebirsDic[rifle->WeaponId] > 0) {
                arsenal_.HunterUnlockWeapon(rifle->WeaponId);
                if (rifle->IsOwner) WaitAndReportUpgrade(*rifle);
            }
            while (rifle->IsOwner && arsenal_.WeaponIsLevelUp(rifle->WeaponId)) {
                const auto nextLevel = arsenal_.UpgradeRow(rifle->WeaponId, rifle->Level + 1);
                const int fee = Row<HuntingGround>(player_.CurLockChapter)->EntranceCost;
                if (player_.HunterGold.OwnCount() - nextLevel->gold < fee) break;
                arsenal_.HunterWeaponLevelUp(rifle->WeaponId, nextLevel->debris, nextLevel->gold);
                WaitAndReportUpgrade(*rifle);
            }
        }
    }
    void WaitAndReportUpgrade(const HunterWeaponInfo& rifle) {
        runner_.Wait(kUpgradeSeconds);
        PrintEvent("rifle %d reaches level %d, power %d", rifle.WeaponId, rifle.Level, rifle.Power);
    }

    const Person& person_;
    HuntRunner runner_;
    const double startTime_ = Time::realTime;
    HunterPlayer& player_ = *HunterPlayer::hunterPlayer;
    CultivateSystem& systems_ = CultivateSystem::Instance();
    HunterWeaponSystem& arsenal_ = *systems_.hunterWeaponSystem;
    int huntCount_ = 0;
};

} // namespace

void PlayEvening(const Person& person, double hours, uint64_t seed, bool isUpgrading) {
    Evening(person, seed).Play(hours, isUpgrading);
}
