// What can be done with one rifle: take it, buy it, or look for it in the shop; and a value of it as a bar.
// No window has them: rifles are earned by their pieces.
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/widgets/Label.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterBuyButtons : public Component {
  public:
    Ref<SceneObject> EquipObj, EquippedObj;
    Ref<UIBtnBase> EquipButton, BtnBuyGift, BtnBuyCurrency;
    Ref<Text> Price;

    void OnCreated() override {
        EquipButton->AddListener([this] { OnClickEquipButton(); });
        BtnBuyCurrency->AddListener([this] { BuyWeaponCurrency(); });
        BtnBuyGift->AddListener([this] { BuyWeaponGift(); });
    }

    void RefreshBuyButton(int rifle) {
        weaponIDTest = rifle;
        EquipObj->SetActive(false);
        EquippedObj->SetActive(false);
        BtnBuyCurrency->object->SetActive(false);
        BtnBuyGift->object->SetActive(false);
        HunterWeaponSystem& rifles = Rifles();
        const HunterWeaponInfo* info = rifles.GetWeapon(rifle);
        if (!info) return GameDebug::LogError("当前狩猎武器不存在->" + ToText(rifle));
        rifles.SelectWeapon(rifle); // what is bought is what is seen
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
    void OnClickEquipButton() {
        PlayUISound("zhaungbeiwuqi");
        Rifles().EquipWeapon();
    }
    void BuyWeaponCurrency() {
        HunterWeaponSystem& rifles = Rifles();
        if (!rifles.currShowWeapon || rifles.IsHaveWeapon(rifles.currShowWeapon->WeaponId)) return;
        if (rifles.IsEnoughHunterGold() >= 0)
            rifles.currShowWeapon->BuyWeapon();
        else
            UIController::Instance().OpenWin(WinName::HunterGiftBagUI, OpenFlag::Popup, {1});
    }
    void BuyWeaponGift() { UIController::Instance().OpenWin(WinName::HunterGiftBagUI, OpenFlag::Popup); }
    void GetWeaponTest() { // for developers
        if (!Rifles().IsHaveWeapon(weaponIDTest)) Rifles().HunterUnlockWeapon(weaponIDTest);
    }

    REFLECT(HunterBuyButtons, Component, EquipObj, EquippedObj, EquipButton, BtnBuyGift, BtnBuyCurrency,
            Price, RefreshBuyButton, GetWeaponTest)

  private:
    int weaponIDTest = 0;
};
REGISTER_COMPONENT(HunterBuyButtons)

class HunterWeaponPro_Buying : public Component {
  public:
    Ref<Text> ValueText;
    std::string FormatStr; // a text with places for the value and the most there is
    Ref<Image> CurrentSliderImage;
    float minPercent = 0;    // of the bar that is left at 0
    bool RevertShow = false; // the most is shown as nothing

    void SetTitleImage(std::shared_ptr<Sprite> picture) {
        object->Child("Image")->Get<Image>()->sprite = std::move(picture);
    }
    void SetTitleName(const std::string& key) { object->Child("NameText")->Get<game::Label>()->SetKey(key); }
    void SetValue(float value, float maximum) {
        const bool isFull = Util::UtilEquals(maximum, value);
        setProgress(*RectOf(CurrentSliderImage->object), RevertShow && isFull ? 0 : value, maximum);
        ValueText->text = FormatText(Words(FormatStr), value, maximum);
    }
    static void setProgress(RectTransform& bar, float shown, float maximum, float least) {
        const float share = maximum > 0 ? shown / maximum : 0;
        bar.SetWidth(360 * (least + (1 - least) * share));
    }
    void setProgress(RectTransform& bar, float shown, float maximum) const {
        setProgress(bar, shown, maximum, minPercent);
    }
    REFLECT(HunterWeaponPro_Buying, Component, ValueText, FormatStr, CurrentSliderImage, minPercent,
            RevertShow)
};
REGISTER_COMPONENT(HunterWeaponPro_Buying)

} // namespace
} // namespace game
