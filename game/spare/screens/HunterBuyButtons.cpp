#include "game/spare/screens/HunterBuyButtons.h"

#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/player/ArsenalTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/widgets/Label.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(HunterBuyButtons)
REGISTER_COMPONENT(HunterWeaponPro_Buying)

void HunterBuyButtons::RefreshBuyButton(int rifle) {
    weaponIDTest = rifle;
    EquipObj->SetActive(false);
    EquippedObj->SetActive(false);
    BtnBuyCurrency->object->SetActive(false);
    BtnBuyGift->object->SetActive(false);
    HunterWeaponSystem& rifles = Rifles();
    const HunterWeaponInfo* info = rifles.GetWeapon(rifle);
    if (!info) return GameDebug::LogError("当前狩猎武器不存在->" + ToText(rifle));
    rifles.SelectWeapon(rifle); // so that the player buys the rifle they see
    if (rifles.IsHaveWeapon(rifle)) {
        (rifles.currentWeapon == info ? EquippedObj : EquipObj)->SetActive(true);
        return;
    }
    const auto& row = *info->weaponInfo.weaponData;
    const std::string type = ToText(row.costType);
    const bool isForGold = type == "1" || type == ToText(static_cast<int>(PurchaseType::HunterGold));
    (isForGold ? BtnBuyCurrency : BtnBuyGift)->object->SetActive(true);
    if (isForGold) Price->text = ToText(row.cost);
}

void HunterBuyButtons::OnClickEquipButton() {
    PlayUISound("zhaungbeiwuqi");
    Rifles().EquipWeapon();
    RefreshBuyButton(weaponIDTest);
}

void HunterBuyButtons::BuyWeaponCurrency() {
    HunterWeaponSystem& rifles = Rifles();
    if (!rifles.currShowWeapon || rifles.IsHaveWeapon(rifles.currShowWeapon->WeaponId)) return;
    if (rifles.IsEnoughHunterGold() < 0) {
        UIController::Instance().OpenWin(WinName::HunterGiftBagUI, OpenFlag::Popup, {1});
        return;
    }
    rifles.currShowWeapon->BuyWeapon();
    RefreshBuyButton(weaponIDTest);
}

void HunterBuyButtons::BuyWeaponGift() {
    UIController::Instance().OpenWin(WinName::HunterGiftBagUI, OpenFlag::Popup);
}

void HunterBuyButtons::GetWeaponTest() {
    if (Rifles().IsHaveWeapon(weaponIDTest)) return;
    HunterPlayerWeaponData owned;
    owned.WeaponID = weaponIDTest;
    owned.Level = 1;
    Table<HunterPlayerWeaponData>().Insert(owned);
}

// ---- HunterWeaponPro_Buying ----

void HunterWeaponPro_Buying::SetTitleImage(std::shared_ptr<Sprite> picture) {
    object->Child("Image")->Get<Image>()->sprite = std::move(picture);
}

void HunterWeaponPro_Buying::SetTitleName(const std::string& key) {
    object->Child("NameText")->Get<game::Label>()->SetKey(key);
}

void HunterWeaponPro_Buying::SetValue(float value, float maximum) {
    const bool isFull = Util::UtilEquals(maximum, value);
    setProgress(*RectOf(CurrentSliderImage->object), RevertShow && isFull ? 0 : value, maximum);
    ValueText->text = FormatText(Words(FormatStr), value, maximum);
}

// Changes the width of the bar. Its left end stays in place.
void HunterWeaponPro_Buying::setProgress(RectTransform& bar, float shown, float maximum) const {
    const float share = maximum > 0 ? shown / maximum : 0, before = bar.Width();
    bar.SetWidth(360 * (minPercent + (1 - minPercent) * share));
    bar.SetAnchoredX(bar.AnchoredPosition().x + (bar.Width() - before) * bar.Pivot().x);
}

} // namespace game
