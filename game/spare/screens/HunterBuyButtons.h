// What can be done with one rifle: take it, buy it, or look for it in the shop; and a value of it as a bar.
// No window has them: rifles are earned by their pieces.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/ui/widgets/UIBtnBase.h"

namespace game {

class HunterBuyButtons : public Component {
  public:
    Ref<SceneObject> EquipObj, EquippedObj;
    Ref<UIBtnBase> EquipButton, BtnBuyGift, BtnBuyCurrency;
    Ref<Text> Price;

    void RefreshBuyButton(int rifle);
    void OnClickEquipButton();
    void BuyWeaponCurrency();
    void BuyWeaponGift();
    void GetWeaponTest(); // for developers: from the next start on it is the player's

    REFLECT(HunterBuyButtons, Component, EquipObj, EquippedObj, EquipButton, BtnBuyGift, BtnBuyCurrency,
            Price, RefreshBuyButton, OnClickEquipButton, BuyWeaponCurrency, BuyWeaponGift, GetWeaponTest)

  private:
    int weaponIDTest = 0;
};

class HunterWeaponPro_Buying : public Component {
  public:
    Ref<Text> ValueText;
    std::string FormatStr; // a text with places for the value and the most there is
    Ref<Image> CurrentSliderImage;
    float minPercent = 0;    // of the bar that is left at 0
    bool RevertShow = false; // the most is shown as nothing

    void SetTitleImage(std::shared_ptr<Sprite> picture);
    void SetTitleName(const std::string& key);
    void SetValue(float value, float maximum);
    void setProgress(RectTransform& bar, float shown, float maximum) const;

    REFLECT(HunterWeaponPro_Buying, Component, ValueText, FormatStr, CurrentSliderImage, minPercent,
            RevertShow)
};

} // namespace game
