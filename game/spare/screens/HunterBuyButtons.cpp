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

void HunterBuyButtons::RefreshBuyButton(int rifleID) {
    weaponIDTest = rifleID;
    EquipObj->SetActive(false);
    EquippedObj->SetActive(false);
    BtnBuyCurrency->object->SetActive(false);
    BtnBuyGift->object->SetActive(false);
    HunterWeaponSystem& rifleSystem = Rifles();
    const HunterWeaponInfo* rifleInfo = rifleSystem.GetWeapon(rifleID);
    if (!rifleInfo) return GameDebug::LogError("当前狩猎武器不存在->" + ToText(rifleID));
    rifleSystem.SelectWeapon(rifleID); // so that the player buys the rifle they see
    if (rifleSystem.IsHaveWeapon(rifleID)) {
        (rifleSystem.currentWeapon == rifleInfo ? EquippedObj : EquipObj)->SetActive(true);
        return;
    }
    const auto& weaponRow = *rifleInfo->weaponInfo.weaponData;
    const std::string costType = ToText(weaponRow.costType);
    const bool isForGold = costType == "1" || costType == ToText(static_cast<int>(PurchaseType::HunterGold));
    (isForGold ? BtnBuyCurrency : BtnBuyGift)->object->SetActive(true);
    if (isForGold) Price->text = ToText(weaponRow.cost);
}

void HunterBuyButtons::OnClickEquipButton() {
    PlayUISound("zhaungbeiwuqi");
    Rifles().EquipWeapon();
    RefreshBuyButton(weaponIDTest);
}

void HunterBuyButtons::BuyWeaponCurrency() {
    HunterWeaponSystem& rifleSystem = Rifles();
    if (!rifleSystem.currShowWeapon || rifleSystem.IsHaveWeapon(rifleSystem.currShowWeapon->WeaponId)) return;
    if (rifleSystem.IsEnoughHunterGold() < 0) {
        UIController::Instance().OpenWin(WinName::HunterGiftBagUI, OpenFlag::Popup, {1});
        return;
    }
    rifleSystem.currShowWeapon->BuyWeapon();
    RefreshBuyButton(weaponIDTest);
}

void HunterBuyButtons::BuyWeaponGift() {
    UIController::Instance().OpenWin(WinName::HunterGiftBagUI, OpenFlag::Popup);
}

void HunterBuyButtons::GetWeaponTest() {
    if (Rifles().IsHaveWeapon(weaponIDTest)) return;
    HunterPlayerWeaponData newRifle;
    newRifle.WeaponID = weaponIDTest;
    newRifle.Level = 1;
    Table<HunterPlayerWeaponData>().Insert(newRifle);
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
void HunterWeaponPro_Buying::setProgress(RectTransform& bar, float value, float maximum) const {
    const float fraction = maximum > 0 ? value / maximum : 0, oldWidth = bar.Width();
    bar.SetWidth(360 * (minPercent + (1 - minPercent) * fraction));
    bar.SetAnchoredX(bar.AnchoredPosition().x + (bar.Width() - oldWidth) * bar.Pivot().x);
}

} // namespace game
