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

int GroundOf(const HunterWeaponInfo& rifle) {
    return rifle.weaponInfo.weaponData->unlock_chapter;
}

class HunterWeaponCell : public Component {
  public:
    Ref<ClassTag> WeaponClassColor;
    Ref<Image> WeaponIcon, NotFindWeaponIcon;
    Ref<Text> Name, Power, LevelText, LockText, NotFindText;
    Ref<PiecesBar> DebrisSlider;
    std::vector<Ref<RifleValueRow>> Values;
    std::vector<Ref<SceneObject>> Infos; // hidden unless `IsKnown`
    Ref<SceneObject> NotFind, New, Level;
    // Marks for the rifle's state and for what the player can do with it.
    Ref<SceneObject> Max, Equip, EquipAbove, Lock, LevelUp, ClickUnlock;
    Ref<SceneObject> FireNumEffect, FireEffect; // shown while the list is sorted by power

    void Show(HunterWeaponInfo& rifle);
    void ShowAgain() {
        if (rifle_) Show(*rifle_);
    }
    void Click();

    void OnCreated() override;
    REFLECT(HunterWeaponCell, Component, WeaponClassColor, WeaponIcon, NotFindWeaponIcon, Name, Power,
            LevelText, LockText, NotFindText, DebrisSlider, Values, Infos, NotFind, New, Level, Max, Equip,
            EquipAbove, Lock, LevelUp, ClickUnlock, FireNumEffect, FireEffect, Click)

  private:
    bool IsKnown() const;
    void OnLevelUp(int id) {
        if (rifle_ && rifle_->WeaponId == id) Show(*rifle_);
    }
    void OnUnlock(Ref<HunterWeaponInfo> rifle) { OnLevelUp(rifle->WeaponId); }
    void OnEquip(Ref<HunterWeaponInfo>) { ShowAgain(); }
    void OnSort(E_WeaponSort key);
    void OnSortPower(E_WeaponSort key);

    HunterWeaponInfo* rifle_ = nullptr;
    int sortedBy_ = -1; // index of the highlighted value, -1 = none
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
    void Arrange(const Sorting& sorting) override;
    StoredOrder Stored() const override { return {kRifleOrder, kRestoreRifleOrder}; }
    void ShowOwned();
    Routine ShowRifles(std::vector<HunterWeaponInfo*> rifles);

    ListRows<game::HunterWeaponCell> cells{HunterWeaponCell, CellParent};
    RoutineHandle showing_;
    size_t made_ = 0;
};

REGISTER_COMPONENT(HunterWeaponCell)
REGISTER_COMPONENT(BuyingHunterWeaponsUI)

// ---- A rifle ----

void HunterWeaponCell::OnCreated() {
    EventCenter::GetEvent(ConstKey::Event_HunterWeaponLevelUp)->Register(this, &HunterWeaponCell::OnLevelUp);
    EventCenter::GetEvent(ConstKey::Event_HunterWeaponEquip)->Register(this, &HunterWeaponCell::OnEquip);
    EventCenter::GetEvent(ConstKey::Event_HunterWeaponUnlockRefreshUI)
        ->Register(this, &HunterWeaponCell::OnUnlock);
    EventCenter::GetEvent(ConstKey::Event_WeaponSort)->Register(this, &HunterWeaponCell::OnSort);
    EventCenter::GetEvent(ConstKey::Event_WeaponSortPower)->Register(this, &HunterWeaponCell::OnSortPower);
}

// Whether the player owns the rifle or has ever unlocked its ground.
bool HunterWeaponCell::IsKnown() const {
    const int ground = GroundOf(*rifle_);
    return rifle_->IsOwner || ground <= 1 || KeptOpenGround(Player::player->UID, ground);
}

void HunterWeaponCell::Show(HunterWeaponInfo& rifle) {
    rifle_ = &rifle;
    const RifleLevel level(rifle);
    const bool isKnown = IsKnown(), isOwned = rifle.IsOwner;
    const bool isTop = !level.next || rifle.WeaponId == HunterWeaponSystem::kBaseRifle,
               isReady = !isTop && level.IsReady();
    const bool isEquipped = &rifle == Rifles().currentWeapon;

    Name->text = Words(rifle.weaponInfo.name);
    Power->text = Grouped(level.now->power);
    WeaponClassColor->Show(rifle.hunterWeaponData->weaponClass);
    if (isKnown)
        ShowRiflePicture(WeaponIcon, rifle);
    else
        ShowRiflePicture(NotFindWeaponIcon, rifle);
    WeaponIcon->object->SetActive(isKnown);
    for (const Ref<SceneObject>& info : Infos) info->SetActive(isKnown);
    NotFind->SetActive(!isKnown);
    NotFindText->text = FormatText(Words("hunt_084"), GroundOf(rifle));

    Level->SetActive(isOwned && !isTop);
    LevelText->text = std::to_string(rifle.Level);
    isTop ? DebrisSlider->ShowFull() : DebrisSlider->Show(level);
    for (size_t i = 0; i < Values.size(); ++i) {
        Values[i]->Show(kRifleValues[i], rifle, *level.now);
        if (isKnown && isReady) Values[i]->ShowNext(kRifleValues[i], rifle, level);
        Values[i]->Effect->SetActive(static_cast<int>(i) == sortedBy_);
    }

    New->SetActive(isKnown && isOwned && !KeptSeenRifle(rifle_->WeaponId));
    ClickUnlock->SetActive(isKnown && !isOwned && isReady);
    Lock->SetActive(isKnown && !isOwned && !isReady);
    LockText->text = Words("hunt_001") + " " + std::to_string(GroundOf(rifle));
    LevelUp->SetActive(isOwned && isReady);
    for (const char* part : {"Icon", "Label"}) // greyed if the player can't afford the level
        LevelUp->Child(part)->Get<Graphic>()->greyed = !Rifles().CanLevelUp(rifle.WeaponId);
    Max->SetActive(isOwned && isTop);
    Equip->SetActive(isEquipped && !isReady && !isTop);
    EquipAbove->SetActive(isEquipped && !Equip->ActiveSelf());
}

void HunterWeaponCell::Click() {
    OpenRifle(*rifle_);
    New->SetActive(false);
}

void HunterWeaponCell::OnSort(E_WeaponSort key) {
    sortedBy_ = static_cast<int>(key) - static_cast<int>(E_WeaponSort::Damage);
    for (size_t i = 0; i < Values.size(); ++i) Values[i]->Effect->SetActive(static_cast<int>(i) == sortedBy_);
}

void HunterWeaponCell::OnSortPower(E_WeaponSort key) {
    FireNumEffect->SetActive(key == E_WeaponSort::Power);
    FireEffect->SetActive(key == E_WeaponSort::Power);
}

// ---- The list ----

void BuyingHunterWeaponsUI::OnChildStart() {
    SortedListUI::OnChildStart();
    // The first two rifles are never marked as new.
    for (int first : {HunterWeaponSystem::kBaseRifle, 629901}) KeptSeenRifle(first) = true;
}

void BuyingHunterWeaponsUI::Refresh(const WinArgs& args) {
    ShowOwned();
    SortedListUI::Refresh(args);
}

void BuyingHunterWeaponsUI::OnPlayerChanged() {
    ShowOwned();
    cells.EachShown([](game::HunterWeaponCell& rifle) { rifle.ShowAgain(); }); // keeps the order
}

void BuyingHunterWeaponsUI::ShowOwned() {
    GoldNum->text = MoneyCount::Written(HunterPlayer::hunterPlayer->HunterGold.ownCount);
    DiamondNum->text = MoneyCount::Written(HunterPlayer::hunterPlayer->HunterDiamond);
    Owned->text =
        FormatText(Words("rifles_owned"), Rifles().ownerWeaponList.size(), Rifles().weaponList.size());
}

void BuyingHunterWeaponsUI::Arrange(const Sorting& sorting) {
    const int reached = HunterPlayer::hunterPlayer->CurLockChapter;
    std::vector<HunterWeaponInfo*> order;
    for (const auto& rifle : Rifles().weaponList) order.push_back(rifle.get());
    auto isLocked = [=](HunterWeaponInfo* rifle) { return !rifle->IsOwner && GroundOf(*rifle) > reached; };
    auto locked = std::stable_partition(order.begin(), order.end(), std::not_fn(isLocked));
    auto sortBy = [](auto from, auto to, auto value) {
        std::stable_sort(from, to,
                         [&](HunterWeaponInfo* a, HunterWeaponInfo* b) { return value(a) > value(b); });
    };

    using Key = std::tuple<bool, bool, int, int>;
    if (sorting.IsDefault()) {
        sortBy(order.begin(), order.end(), [&](HunterWeaponInfo* rifle) {
            return Key(!isLocked(rifle), rifle->IsOwner, rifle->IsOwner ? rifle->IsEquip : -GroundOf(*rifle),
                       rifle->Power);
        });
    } else {
        // A quirk: after the player has switched off the key in "Then by", sorting by power uses the rifles'
        // base power, without their levels.
        const bool asNew = sorting.wasThen && sorting.then < 0;
        sortBy(order.begin(), locked, [&](HunterWeaponInfo* rifle) {
            const HunterWeaponData& data = *rifle->hunterWeaponData;
            const int first = sorting.first == 0 ? data.weaponClass : asNew ? data.power : rifle->Power;
            return std::pair(sorting.first < 0 ? 0 : first,
                             sorting.then < 0 ? 0
                                              : kRifleValues[static_cast<size_t>(sorting.then)].of(
                                                    *rifle->HunterWeaponUpgrade));
        });
    }

    // Sticky events: cells that are created later receive them, too.
    EventCenter::WaitDispatch(ConstKey::Event_WeaponSortPower, sorting.first < 0    ? E_WeaponSort::None
                                                               : sorting.first == 0 ? E_WeaponSort::Quality
                                                                                    : E_WeaponSort::Power);
    EventCenter::WaitDispatch(ConstKey::Event_WeaponSort, static_cast<E_WeaponSort>(sorting.then + 1));
    showing_.Stop();
    showing_ = StartRoutine(this, ShowRifles(std::move(order)));
}

// Updates existing rows at once. Creates the first six rows at once, too, and two per frame after that.
Routine BuyingHunterWeaponsUI::ShowRifles(std::vector<HunterWeaponInfo*> rifles) {
    for (size_t i = 0; i < rifles.size(); ++i) {
        if (i >= made_ && i >= 6 && i % 2 == 0) co_await NextFrame();
        cells.At(i).Show(*rifles[i]);
        made_ = std::max(made_, i + 1);
    }
}

} // namespace
} // namespace game
