// Buttons to equip a rifle, buy it, or open the shop for it, and a bar that shows one of its properties. No
// window uses them, because the player earns rifles by collecting their pieces.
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

    void RefreshBuyButton(int rifleID);
    void OnClickEquipButton();
    void BuyWeaponCurrency();
    void BuyWeaponGift();
    void GetWeaponTest(); // for developers: the player owns the rifle from the next start on

    REFLECT(HunterBuyButtons, Component, EquipObj, EquippedObj, EquipButton, BtnBuyGift, BtnBuyCurrency,
            Price, RefreshBuyButton, OnClickEquipButton, BuyWeaponCurrency, BuyWeaponGift, GetWeaponTest)

  private:
    int weaponIDTest = 0; // the rifle that the buttons are for
};

class HunterWeaponPro_Buying : public Component {
  public:
    Ref<Text> ValueText;
    std::string FormatStr; // text key; {0} = value, {1} = maximum
    Ref<Image> CurrentSliderImage;
    float minPercent = 0;    // width of the bar at value 0, from 0 to 1
    bool RevertShow = false; // shows the maximum as an empty bar

    void SetTitleImage(std::shared_ptr<Sprite> picture);
    void SetTitleName(const std::string& key);
    void SetValue(float value, float maximum);
    void setProgress(RectTransform& bar, float value, float maximum) const;

    REFLECT(HunterWeaponPro_Buying, Component, ValueText, FormatStr, CurrentSliderImage, minPercent,
            RevertShow)
};

} // namespace game
