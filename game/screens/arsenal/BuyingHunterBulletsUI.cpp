// The list of bullets: those that the player owns, then those that are sold for diamonds or in a pack.

#include <algorithm>

#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Percent.h"
#include "game/core/WinName.h"
#include "game/player/CultivateSystem.h"
#include "game/player/PlayerEvents.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/RiflePages.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/screens/arsenal/SortHead.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/ListRows.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

bool IsOwned(const HunterBulletInfo* bullet) {
    return bullet->IsOwner || bullet->hunterPlayerBulletData;
}

class HunterBulletCell : public Component {
  public:
    Ref<ClassTag> WeaponClassColor;
    Ref<Image> bulletIcon, bulletBlockIcon;
    Ref<Text> Name, ReleaseCount, bulletNum, DamageBonus, killBonus, Penetration;
    Ref<SceneObject> Equip;

    void Show(HunterBulletInfo& bulletInfo) {
        curInfo = &bulletInfo;
        const HunterBullet& bullet = *bulletInfo.hunterBullet;
        Name->text = Words(bullet.BulletName);
        WeaponClassColor->Show(bullet.bulletClass);
        ShowPicture(bulletIcon, kBulletPictures.Of(bullet.icon));
        ShowPicture(bulletBlockIcon, kBulletBoxes.Of(bullet.bulletBox));
        ReleaseCount->text = bulletInfo.CountText();
        bulletNum->text = Grouped(bullet.bulletNum);
        DamageBonus->text = Percent(bullet.DamageBonus);
        killBonus->text = Percent(bullet.killBonus);
        Penetration->text = ToText(bullet.Penetration) + "m";
        HunterBulletEquip(Bullets().currentBullet);
    }
    void Refresh() { Show(*curInfo); }
    void Click() {
        UIController::Instance().OpenWin(WinName::HunterBulletInfoView, OpenFlag::Ignore,
                                         BulletPage{.bullet = curInfo});
    }

    void OnCreated() override {
        EventCenter::GetEvent(ConstKey::Event_HunterBulletEquip)
            ->Register(this, &HunterBulletCell::HunterBulletEquip);
    }
    // Called when bullets were equipped: shows the mark on their row only.
    void HunterBulletEquip(Ref<HunterBulletInfo> equippedBullet) {
        Equip->SetActive(equippedBullet.Get() == curInfo);
    }

    REFLECT(HunterBulletCell, Component, WeaponClassColor, bulletIcon, bulletBlockIcon, Name, ReleaseCount,
            bulletNum, DamageBonus, killBonus, Penetration, Equip, Click)

  private:
    HunterBulletInfo* curInfo = nullptr; // the bullets in this row
};

class BuyingHunterBulletsUI : public SortedListUI {
  public:
    Ref<HunterBulletCell> HunterWeaponCell;
    Ref<SceneObject> CellParent;
    void OnPlayerChanged() override {
        cells.EachShown([](HunterBulletCell& cell) { cell.Refresh(); });
    }
    REFLECT(BuyingHunterBulletsUI, SortedListUI, HunterWeaponCell, CellParent)

  private:
    void ShowSorted(const Sorting& sorting) override;
    StoredOrder StoredSortOrder() const override { return {kBulletSortOrder, kRestoreBulletSortOrder}; }

    ListRows<HunterBulletCell> cells{HunterWeaponCell, CellParent};
};

REGISTER_COMPONENT(HunterBulletCell)
REGISTER_COMPONENT(BuyingHunterBulletsUI)

using BulletInfos = std::vector<HunterBulletInfo*>;
using SortKey = float (*)(const HunterBulletInfo*); // bullets with a larger key come first

float EquippedKey(const HunterBulletInfo* bullet) {
    return bullet->IsEquip;
}
float ClassKey(const HunterBulletInfo* bullet) {
    return static_cast<float>(bullet->hunterBullet->bulletClass);
}
// The sort keys of the two drop-down lists, in the order of their entries.
const SortKey kFirstSortKeys[] = {
    ClassKey, [](const HunterBulletInfo* bullet) { return static_cast<float>(bullet->Count()); }};
const SortKey kSecondSortKeys[] = {
    [](const HunterBulletInfo* bullet) { return static_cast<float>(bullet->hunterBullet->bulletNum); },
    [](const HunterBulletInfo* bullet) { return bullet->hunterBullet->DamageBonus; },
    [](const HunterBulletInfo* bullet) { return bullet->hunterBullet->killBonus; },
    [](const HunterBulletInfo* bullet) { return bullet->hunterBullet->Penetration; }};

void SortBullets(BulletInfos& bullets, std::vector<SortKey> keys) {
    std::ranges::stable_sort(bullets, [&](HunterBulletInfo* a, HunterBulletInfo* b) {
        for (SortKey key : keys)
            if (key(a) != key(b)) return key(a) > key(b);
        return false;
    });
}

// Returns the kinds of bullets that the player doesn't own but can buy, without duplicates.
BulletInfos BulletsForSale() {
    std::vector<int> bulletIdsInPacks;
    for (const PurchaseItem* package : PurchaseSystem::Instance().OnShelf())
        for (const auto& [id, count] :
             HunterBulletSystem::SplitPurchaseItemDataBullet(package->m_data->bullet))
            bulletIdsInPacks.push_back(id);
    constexpr int kSoldForDiamonds = 2;
    BulletInfos bullets;
    for (const auto& bullet : Bullets().bulletList)
        if (!IsOwned(bullet.get()) && (bullet->hunterBullet->GainType == kSoldForDiamonds ||
                                       std::ranges::count(bulletIdsInPacks, bullet->BulletId)))
            bullets.push_back(bullet.get());
    return bullets;
}

void BuyingHunterBulletsUI::ShowSorted(const Sorting& sorting) {
    BulletInfos listedBullets, bulletsForSale = BulletsForSale();
    for (const auto& bullet : Bullets().bulletList)
        if (IsOwned(bullet.get())) listedBullets.push_back(bullet.get());

    if (sorting.IsDefault()) {
        SortBullets(listedBullets, {EquippedKey, ClassKey});
        SortBullets(bulletsForSale, {ClassKey});
    } else {
        std::vector<SortKey> ownedKeys, saleKeys;
        if (sorting.lastStep != Sorting::None) ownedKeys.push_back(EquippedKey);
        if (sorting.firstKey >= 0) ownedKeys.push_back(kFirstSortKeys[sorting.firstKey]);
        if (sorting.secondKey >= 0) ownedKeys.push_back(kSecondSortKeys[sorting.secondKey]);
        if (sorting.lastStep == Sorting::KeyOn) {
            const bool isSortedByBonus =
                sorting.firstKey < 0 && (sorting.secondKey == 1 || sorting.secondKey == 2);
            if (isSortedByBonus) ownedKeys.push_back(ClassKey); // for bullets with equal bonuses
            if (sorting.wasSecondKeyChanged) saleKeys.push_back(kSecondSortKeys[sorting.secondKey]);
            saleKeys.push_back(ClassKey);
        }
        SortBullets(listedBullets, ownedKeys);
        SortBullets(bulletsForSale, saleKeys);
    }
    listedBullets.insert(listedBullets.end(), bulletsForSale.begin(), bulletsForSale.end());
    for (size_t i = 0; i < listedBullets.size(); ++i) cells.At(i).Show(*listedBullets[i]);
    cells.HideFrom(listedBullets.size());
}

} // namespace
} // namespace game
