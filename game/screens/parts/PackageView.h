// Shows a pack that is on sale: the main rifle or bullet, and up to four items.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/progression/shop/PurchaseItem.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/UIBtnBase.h"

namespace game {

// An item of the pack. A tap opens the item's own window, unless the layout has disabled the slot.
class HunterShopExtraGiftCell : public UIBtnBase {
  public:
    Ref<ClassTag> giftbg;
    Ref<Image> weaponIcon, bulletIcon, chestIcon, currIcon;
    Ref<SceneObject> Light; // behind rifles, which are dark
    Ref<Text> giftName, giftNum;
    void Show(const HunterChestInfo& reward);
    void ShowChest(int chestID, int count);
    // Opens the window that shows what a chest may contain.
    static void OnClickObj(int chestID, bool isOpen, int chestIndex, bool otherIsOpening,
                           bool openButtonHide);
    REFLECT(HunterShopExtraGiftCell, UIBtnBase, giftbg, weaponIcon, bulletIcon, chestIcon, currIcon, Light,
            giftName, giftNum)

  protected:
    void OnChildAwake() override;

  private:
    void ShowItem(const Ref<Image>& usedImage, const std::string& picture, int grade, const std::string& name,
                  int count);
    Action openDetails_;
};

class PackageView : public Component {
  public:
    // `HunterBulletInfoView` has none of these.
    MaybeRef<ClassTag> Head;
    MaybeRef<SceneObject> gun, bullet;
    MaybeRef<Image> gunbgImage, gunImage, bulletbgImage, bulletImage;
    MaybeRef<Text> giftTitleName, gunName, gunPowerText, gunDebris, bulletName;
    MaybeRef<Text> gunDamageText, gunMuzzleSpeedText, gunScoreAddText, gunAimText, gunBulletTimeText,
        gunAimTimeText;
    MaybeRef<Text> bulletCountText, bulletDamageText, bulletLengthText, bulletScoreText;
    MaybeRef<SceneObject> onSaleDiscount, countTime; // the discount; the time left to buy the pack
    MaybeRef<Text> onSaleDiscountText, countTimeText;

    std::vector<Ref<HunterShopExtraGiftCell>> hunterShopExtraGift;

    void Show(const PurchaseItem& package); // logs an error if there are more items than slots

    REFLECT(PackageView, Component, Head, gun, bullet, gunbgImage, gunImage, bulletbgImage, bulletImage,
            giftTitleName, gunName, gunPowerText, gunDebris, bulletName, gunDamageText, gunMuzzleSpeedText,
            gunScoreAddText, gunAimText, gunBulletTimeText, gunAimTimeText, bulletCountText, bulletDamageText,
            bulletLengthText, bulletScoreText, onSaleDiscount, countTime, onSaleDiscountText, countTimeText,
            hunterShopExtraGift)

  private:
    void ShowRifle(int rifleID, const std::string& backgroundPath);
    void ShowBullet(int bulletID, const std::string& backgroundPath);
};

} // namespace game
