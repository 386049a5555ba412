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

bool IsOwned(const HunterBulletInfo* kind) {
    return kind->IsOwner || kind->hunterPlayerBulletData;
}

class HunterBulletCell : public Component {
  public:
    Ref<ClassTag> WeaponClassColor;
    Ref<Image> bulletIcon, bulletBlockIcon;
    Ref<Text> Name, ReleaseCount, bulletNum, DamageBonus, killBonus, Penetration;
    Ref<SceneObject> Equip;

    void Show(HunterBulletInfo& kind) {
        curInfo = &kind;
        const HunterBullet& bullet = *kind.hunterBullet;
        Name->text = Words(bullet.BulletName);
        WeaponClassColor->Show(bullet.bulletClass);
        ShowPicture(bulletIcon, kBulletPictures.Of(bullet.icon));
        ShowPicture(bulletBlockIcon, kBulletBoxes.Of(bullet.bulletBox));
        ReleaseCount->text = kind.CountText();
        bulletNum->text = Grouped(bullet.bulletNum);
        DamageBonus->text = Percent(bullet.DamageBonus);
        killBonus->text = Percent(bullet.killBonus);
        Penetration->text = ToText(bullet.Penetration) + "m";
        HunterBulletEquip(Bullets().currentBullet);
    }
    void ShowAgain() { Show(*curInfo); }
    void Click() {
        UIController::Instance().OpenWin(WinName::HunterBulletInfoView, OpenFlag::Ignore,
                                         BulletPage{.bullet = curInfo});
    }

    void OnCreated() override {
        EventCenter::GetEvent(ConstKey::Event_HunterBulletEquip)
            ->Register(this, &HunterBulletCell::HunterBulletEquip);
    }
    void HunterBulletEquip(Ref<HunterBulletInfo> equipped) { Equip->SetActive(equipped.Get() == curInfo); }

    REFLECT(HunterBulletCell, Component, WeaponClassColor, bulletIcon, bulletBlockIcon, Name, ReleaseCount,
            bulletNum, DamageBonus, killBonus, Penetration, Equip, Click)

  private:
    HunterBulletInfo* curInfo = nullptr;
};

class BuyingHunterBulletsUI : public SortedListUI {
  public:
    Ref<HunterBulletCell> HunterWeaponCell;
    Ref<SceneObject> CellParent;
    void OnPlayerChanged() override {
        cells.EachShown([](HunterBulletCell& kind) { kind.ShowAgain(); });
    }
    REFLECT(BuyingHunterBulletsUI, SortedListUI, HunterWeaponCell, CellParent)

  private:
    void Arrange(const Sorting& sorting) override;
    StoredOrder Stored() const override { return {kBulletOrder, kRestoreBulletOrder}; }

    ListRows<HunterBulletCell> cells{HunterWeaponCell, CellParent};
};

REGISTER_COMPONENT(HunterBulletCell)
REGISTER_COMPONENT(BuyingHunterBulletsUI)

using Kinds = std::vector<HunterBulletInfo*>;
using Key = float (*)(const HunterBulletInfo*); // bullets with a larger key come first

float ByEquipped(const HunterBulletInfo* kind) {
    return kind->IsEquip;
}
float ByClass(const HunterBulletInfo* kind) {
    return static_cast<float>(kind->hunterBullet->bulletClass);
}
// The sort keys of the two drop-down lists, in the order of their entries.
const Key kFirstKeys[] = {ByClass,
                          [](const HunterBulletInfo* kind) { return static_cast<float>(kind->Count()); }};
const Key kThenKeys[] = {
    [](const HunterBulletInfo* kind) { return static_cast<float>(kind->hunterBullet->bulletNum); },
    [](const HunterBulletInfo* kind) { return kind->hunterBullet->DamageBonus; },
    [](const HunterBulletInfo* kind) { return kind->hunterBullet->killBonus; },
    [](const HunterBulletInfo* kind) { return kind->hunterBullet->Penetration; }};

void SortBy(Kinds& kinds, std::vector<Key> keys) {
    std::ranges::stable_sort(kinds, [&](HunterBulletInfo* a, HunterBulletInfo* b) {
        for (Key key : keys)
            if (key(a) != key(b)) return key(a) > key(b);
        return false;
    });
}

// Returns the kinds of bullets that the player doesn't own but can buy, without duplicates.
Kinds ForSale() {
    std::vector<int> inPackages;
    for (const PurchaseItem* package : PurchaseSystem::Instance().OnShelf())
        for (const auto& [id, count] :
             HunterBulletSystem::SplitPurchaseItemDataBullet(package->m_data->bullet))
            inPackages.push_back(id);
    constexpr int kForDiamonds = 2;
    Kinds kinds;
    for (const auto& kind : Bullets().bulletList)
        if (!IsOwned(kind.get()) &&
            (kind->hunterBullet->GainType == kForDiamonds || std::ranges::count(inPackages, kind->BulletId)))
            kinds.push_back(kind.get());
    return kinds;
}

void BuyingHunterBulletsUI::Arrange(const Sorting& sorting) {
    Kinds order, forSale = ForSale();
    for (const auto& kind : Bullets().bulletList)
        if (IsOwned(kind.get())) order.push_back(kind.get());

    if (sorting.IsDefault()) {
        SortBy(order, {ByEquipped, ByClass});
        SortBy(forSale, {ByClass});
    } else {
        std::vector<Key> keys, others;
        if (sorting.last != Sorting::None) keys.push_back(ByEquipped);
        if (sorting.first >= 0) keys.push_back(kFirstKeys[sorting.first]);
        if (sorting.then >= 0) keys.push_back(kThenKeys[sorting.then]);
        if (sorting.last == Sorting::KeyOn) {
            const bool byBonus = sorting.first < 0 && (sorting.then == 1 || sorting.then == 2);
            if (byBonus) keys.push_back(ByClass); // for bullets with equal bonuses
            if (sorting.wasThen) others.push_back(kThenKeys[sorting.then]);
            others.push_back(ByClass);
        }
        SortBy(order, keys);
        SortBy(forSale, others);
    }
    order.insert(order.end(), forSale.begin(), forSale.end());
    for (size_t i = 0; i < order.size(); ++i) cells.At(i).Show(*order[i]);
    cells.HideFrom(order.size());
}

} // namespace
} // namespace game
