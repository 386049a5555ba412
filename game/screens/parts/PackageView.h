// A package as it is sold: the rifle or bullet in front, and up to four things that come with it.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/progression/shop/PurchaseItem.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/UIBtnBase.h"

namespace game {

class HunterShopExtraGiftCell : public UIBtnBase {
  public:
    Ref<ClassTag> giftbg;
    Ref<Image> weaponIcon, bulletIcon, chestIcon, currIcon;
    Ref<Text> giftName, giftNum;
    void Show(const HunterChestInfo& reward);
    void ShowChest(int chestID, int count); // a press tells what is in it
    REFLECT(HunterShopExtraGiftCell, UIBtnBase, giftbg, weaponIcon, bulletIcon, chestIcon, currIcon, giftName,
            giftNum)
};

class PackageView : public engine::Component {
  public:
    // The bullet's window has none of these.
    MaybeRef<SceneObject> gun, bullet;
    MaybeRef<Image> gunbgImage, gunImage, bulletbgImage, bulletImage;
    MaybeRef<Text> giftTitleName, gunName, gunPowerText, gunDebris, bulletName;
    MaybeRef<Text> gunDamageText, gunMuzzleSpeedText, gunScoreAddText, gunAimText, gunBulletTimeText,
        gunAimTimeText;
    MaybeRef<Text> bulletCountText, bulletDamageText, bulletLengthText, bulletScoreText;

    std::vector<Ref<HunterShopExtraGiftCell>> hunterShopExtraGift;

    void Show(const PurchaseItem& package); // a fifth thing is left out, with a log line

    REFLECT(PackageView, engine::Component, gun, bullet, gunbgImage, gunImage, bulletbgImage, bulletImage,
            giftTitleName, gunName, gunPowerText, gunDebris, bulletName, gunDamageText, gunMuzzleSpeedText,
            gunScoreAddText, gunAimText, gunBulletTimeText, gunAimTimeText, bulletCountText, bulletDamageText,
            bulletLengthText, bulletScoreText, hunterShopExtraGift)
};

} // namespace game
