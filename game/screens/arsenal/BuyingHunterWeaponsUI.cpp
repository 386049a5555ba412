// The list of rifles. By default, the player's own rifles come first, then those that can be unlocked, then
// those of locked grounds. The player can also sort them.

#include <algorithm>

#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Kept.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/screens/ScreenEvents.h"
#include "game/screens/arsenal/SortHead.h"
#include "game/screens/parts/RiflePanel.h"
#include "game/ui/widgets/ListRows.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

REFLECT_ENUM(E_WeaponSort, None, Damage, MuzzleSpeed, ScoreAdd, Aim, BulletTime, AimTime, Power, Quality)

namespace {

int UnlockingGroundId(const HunterWeaponInfo& rifle) {
    return rifle.weaponInfo.weaponData->unlock_chapter;
}

class HunterWeaponCell : public Component {
  public:
    Ref<ClassTag> WeaponClassColor;
    Ref<Image> WeaponIcon, NotFindWeaponIcon;
    Ref<Text> Name, Power, LevelText, LockText, NotFindText;
    Ref<PiecesBar> DebrisSlider;
    std::vector<Ref<RifleValueRow>> Values;
    std::vector<Ref<SceneObject>> Infos; // hidden unless `IsDiscovered`
    Ref<SceneObject> NotFind, New, Level;
    // Marks for the rifle's state and for what the player can do with it.
    Ref<SceneObject> Max, Equip, EquipAbove, Lock, LevelUp, ClickUnlock;
    Ref<SceneObject> FireNumEffect, FireEffect; // shown while the list is sorted by power

    void Show(HunterWeaponInfo& rifle);
    void Refresh() {
        if (rifle_) Show(*rifle_);
    }
    void Click(); // opens the rifle's window

    void OnCreated() override;
    REFLECT(HunterWeaponCell, Component, WeaponClassColor, WeaponIcon, NotFindWeaponIcon, Name, Power,
            LevelText, LockText, NotFindText, DebrisSlider, Values, Infos, NotFind, New, Level, Max, Equip,
            EquipAbove, Lock, LevelUp, ClickUnlock, FireNumEffect, FireEffect, Click)

  private:
    bool IsDiscovered() const;
    void OnLevelUp(int rifleId) {
        if (rifle_ && rifle_->WeaponId == rifleId) Show(*rifle_);
    }
    void OnUnlock(Ref<HunterWeaponInfo> rifle) { OnLevelUp(rifle->WeaponId); }
    void OnEquip(Ref<HunterWeaponInfo>) { Refresh(); }
    void OnSortedByValue(E_WeaponSort key);
    void OnSortedByPower(E_WeaponSort key);

    HunterWeaponInfo* rifle_ = nullptr;
    int highlightedRow_ = -1; // index of the highlighted value, -1 = none
};

class BuyingHunterWeaponsUI : public SortedListUI {
  public:
    Ref<game::HunterWeaponCell> HunterWeaponCell;
    Ref<SceneObject> CellParent;
    Ref<Text> GoldNum, DiamondNum, Owned;

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    void OnPlayerChanged() override;
    void OpenShopUIGolds() { HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Coins, false); }
    void OpenShopUI() { HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Diamonds, false); }
    REFLECT(BuyingHunterWeaponsUI, SortedListUI, HunterWeaponCell, CellParent, GoldNum, DiamondNum, Owned,
            OpenShopUIGolds, OpenShopUI)

  private:
    void ShowSorted(const Sorting& sorting) override;
    StoredOrder StoredSortOrder() const override { return {kRifleSortOrder, kRestoreRifleSortOrder}; }
    void ShowMoneyAndRifleCount();
    Routine ShowRifles(std::vector<HunterWeaponInfo*> rifles);

    ListRows<game::HunterWeaponCell> cells{HunterWeaponCell, CellParent};
    RoutineHandle showRowsRoutine_;
    size_t createdRowCount_ = 0;
};

REGISTER_COMPONENT(HunterWeaponCell)
REGISTER_COMPONENT(BuyingHunterWeaponsUI)

// ---- A rifle ----

void HunterWeaponCell::OnCreated() {
    EventCenter::GetEvent(ConstKey::Event_HunterWeaponLevelUp)->Register(this, &HunterWeaponCell::OnLevelUp);
    EventCenter::GetEvent(ConstKey::Event_HunterWeaponEquip)->Register(this, &HunterWeaponCell::OnEquip);
    EventCenter::GetEvent(ConstKey::Event_HunterWeaponUnlockRefreshUI)
        ->Register(this, &HunterWeaponCell::OnUnlock);
    EventCenter::GetEvent(ConstKey::Event_WeaponSort)->Register(this, &HunterWeaponCell::OnSortedByValue);
    EventCenter::GetEvent(ConstKey::Event_WeaponSortPower)
        ->Register(this, &HunterWeaponCell::OnSortedByPower);
}

// Whether the player owns the rifle or has ever unlocked its ground.
bool HunterWeaponCell::IsDiscovered() const {
    const int groundId = UnlockingGroundId(*rifle_);
    return rifle_->IsOwner || groundId <= 1 || KeptOpenGround(Player::player->UID, groundId);
}

void HunterWeaponCell::Show(HunterWeaponInfo& rifle) {
    rifle_ = &rifle;
    const RifleLevel level(rifle);
    const bool isDiscovered = IsDiscovered(), isOwned = rifle.IsOwner;
    const bool isHighestLevel = !level.next || rifle.WeaponId == HunterWeaponSystem::kBaseRifle,
               hasEnoughPieces = !isHighestLevel && level.IsReady();
    const bool isEquipped = &rifle == Rifles().currentWeapon;

    Name->text = Words(rifle.weaponInfo.name);
    Power->text = Grouped(level.current->power);
    WeaponClassColor->Show(rifle.hunterWeaponData->weaponClass);
    if (isDiscovered)
        ShowRiflePicture(WeaponIcon, rifle);
    else
        ShowRiflePicture(NotFindWeaponIcon, rifle);
    WeaponIcon->object->SetActive(isDiscovered);
    for (const Ref<SceneObject>& info : Infos) info->SetActive(isDiscovered);
    NotFind->SetActive(!isDiscovered);
    NotFindText->text = FormatText(Words("hunt_084"), UnlockingGroundId(rifle));

    Level->SetActive(isOwned && !isHighestLevel);
    LevelText->text = std::to_string(rifle.Level);
    isHighestLevel ? DebrisSlider->ShowFull() : DebrisSlider->Show(level);
    for (size_t i = 0; i < Values.size(); ++i) {
        Values[i]->Show(kRifleValues[i], rifle, *level.current);
        if (isDiscovered && hasEnoughPieces) Values[i]->ShowNextLevel(kRifleValues[i], rifle, level);
        Values[i]->Effect->SetActive(static_cast<int>(i) == highlightedRow_);
    }

    New->SetActive(isDiscovered && isOwned && !KeptSeenRifle(rifle_->WeaponId));
    ClickUnlock->SetActive(isDiscovered && !isOwned && hasEnoughPieces);
    Lock->SetActive(isDiscovered && !isOwned && !hasEnoughPieces);
    LockText->text = Words("hunt_001") + " " + std::to_string(UnlockingGroundId(rifle));
    LevelUp->SetActive(isOwned && hasEnoughPieces);
    for (const char* childName : {"Icon", "Label"}) // greyed if the player can't afford the level
        LevelUp->Child(childName)->Get<Graphic>()->greyed = !Rifles().CanLevelUp(rifle.WeaponId);
    Max->SetActive(isOwned && isHighestLevel);
    Equip->SetActive(isEquipped && !hasEnoughPieces && !isHighestLevel);
    EquipAbove->SetActive(isEquipped && !Equip->ActiveSelf());
}

void HunterWeaponCell::Click() {
    OpenRifle(*rifle_);
    New->SetActive(false);
}

void HunterWeaponCell::OnSortedByValue(E_WeaponSort key) {
    highlightedRow_ = static_cast<int>(key) - static_cast<int>(E_WeaponSort::Damage);
    for (size_t i = 0; i < Values.size(); ++i)
        Values[i]->Effect->SetActive(static_cast<int>(i) == highlightedRow_);
}

void HunterWeaponCell::OnSortedByPower(E_WeaponSort key) {
    FireNumEffect->SetActive(key == E_WeaponSort::Power);
    FireEffect->SetActive(key == E_WeaponSort::Power);
}

// ---- The list ----

void BuyingHunterWeaponsUI::OnChildStart() {
    SortedListUI::OnChildStart();
    // The first two rifles are never marked as new.
    for (int rifleId : {HunterWeaponSystem::kBaseRifle, 629901}) KeptSeenRifle(rifleId) = true;
}

void BuyingHunterWeaponsUI::Refresh(const WinArgs& args) {
    ShowMoneyAndRifleCount();
    SortedListUI::Refresh(args);
}

void BuyingHunterWeaponsUI::OnPlayerChanged() {
    ShowMoneyAndRifleCount();
    cells.EachShown([](game::HunterWeaponCell& cell) { cell.Refresh(); }); // keeps the order
}

void BuyingHunterWeaponsUI::ShowMoneyAndRifleCount() {
    GoldNum->text = MoneyCount::AmountText(HunterPlayer::hunterPlayer->HunterGold.ownCount);
    DiamondNum->text = MoneyCount::AmountText(HunterPlayer::hunterPlayer->HunterDiamond);
    Owned->text =
        FormatText(Words("rifles_owned"), Rifles().ownerWeaponList.size(), Rifles().weaponList.size());
}

void BuyingHunterWeaponsUI::ShowSorted(const Sorting& sorting) {
    const int newestGroundId = HunterPlayer::hunterPlayer->CurLockChapter;
    std::vector<HunterWeaponInfo*> rifles;
    for (const auto& rifle : Rifles().weaponList) rifles.push_back(rifle.get());
    auto isLocked = [=](HunterWeaponInfo* rifle) {
        return !rifle->IsOwner && UnlockingGroundId(*rifle) > newestGroundId;
    };
    auto firstLocked = std::stable_partition(rifles.begin(), rifles.end(), std::not_fn(isLocked));
    auto sortDescending = [](auto from, auto to, auto keyOf) {
        std::stable_sort(from, to,
                         [&](HunterWeaponInfo* a, HunterWeaponInfo* b) { return keyOf(a) > keyOf(b); });
    };

    using SortKey = std::tuple<bool, bool, int, int>;
    if (sorting.IsDefault()) {
        sortDescending(rifles.begin(), rifles.end(), [&](HunterWeaponInfo* rifle) {
            return SortKey(!isLocked(rifle), rifle->IsOwner,
                           rifle->IsOwner ? rifle->IsEquip : -UnlockingGroundId(*rifle), rifle->Power);
        });
    } else {
        // A quirk: after the player has switched off the key in "Then by", sorting by power uses the rifles'
        // base power, without their levels.
        const bool usesBasePower = sorting.wasSecondKeyChanged && sorting.secondKey < 0;
        sortDescending(rifles.begin(), firstLocked, [&](HunterWeaponInfo* rifle) {
            const HunterWeaponData& data = *rifle->hunterWeaponData;
            const int firstKeyValue = sorting.firstKey == 0 ? data.weaponClass
                                      : usesBasePower       ? data.power
                                                            : rifle->Power;
            return std::pair(sorting.firstKey < 0 ? 0 : firstKeyValue,
                             sorting.secondKey < 0
                                 ? 0
                                 : kRifleValues[static_cast<size_t>(sorting.secondKey)].valueAt(
                                       *rifle->HunterWeaponUpgrade));
        });
    }

    // Sticky events: cells that are created later receive them, too.
    EventCenter::WaitDispatch(ConstKey::Event_WeaponSortPower, sorting.firstKey < 0    ? E_WeaponSort::None
                                                               : sorting.firstKey == 0 ? E_WeaponSort::Quality
                                                                                       : E_WeaponSort::Power);
    EventCenter::WaitDispatch(ConstKey::Event_WeaponSort, static_cast<E_WeaponSort>(sorting.secondKey + 1));
    showRowsRoutine_.Stop();
    showRowsRoutine_ = StartRoutine(this, ShowRifles(std::move(rifles)));
}

// Updates existing rows at once. Creates the first six rows at once, too, and two per frame after that.
Routine BuyingHunterWeaponsUI::ShowRifles(std::vector<HunterWeaponInfo*> rifles) {
    for (size_t i = 0; i < rifles.size(); ++i) {
        if (i >= createdRowCount_ && i >= 6 && i % 2 == 0) co_await NextFrame();
        cells.At(i).Show(*rifles[i]);
        createdRowCount_ = std::max(createdRowCount_, i + 1);
    }
}

} // namespace
} // namespace game
