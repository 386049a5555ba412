#include "game/screens/parts/RewardLook.h"

#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

static std::string PieceIconPath(int grade, int count) {
    // Of the classes 2 to 5. The others have no picture.
    const char* const colourNames[] = {"lv", "lan", "zi", "cheng"};
    if (grade < 2 || grade > 5) return {};
    return std::string("NewHuntUI/Common/paiicon_") + (count < 2 ? "dan_" : "") + colourNames[grade - 2];
}

// If the tables no longer contain the reward, returns its amount without a name and a picture.
RewardLook RewardLook::Of(const HunterChestInfo& reward) {
    if (reward.AwardType == ChestAwardType::WeaponDebris) {
        RewardLook rewardLook{Rifle, "", "X" + Grouped(reward.WeaponDebrisCount)};
        auto weaponRow = Row<WeaponData>(reward.WeaponDebrisID);
        auto rifleRow = Row<HunterWeaponData>(reward.WeaponDebrisID);
        if (!weaponRow || !rifleRow) return rewardLook;
        rewardLook.name = Words(weaponRow->name);
        rewardLook.picture = kRiflePictures.Of(weaponRow->icon);
        rewardLook.grade = rifleRow->weaponClass;
        rewardLook.pieceIcon = PieceIconPath(rewardLook.grade, reward.WeaponDebrisCount);
        return rewardLook;
    }
    if (reward.AwardType == ChestAwardType::Bullet) {
        RewardLook rewardLook{Bullet, "", "X" + Grouped(reward.BulletCount)};
        auto bullet = Row<HunterBullet>(reward.BulletID);
        if (!bullet) return rewardLook;
        rewardLook.name = Words(bullet->BulletName);
        rewardLook.picture = kBulletPictures.Of(bullet->icon);
        rewardLook.bulletBoxPicture = kBulletBoxes.Of(bullet->bulletBox);
        rewardLook.grade = bullet->bulletClass;
        return rewardLook;
    }
    const std::string amount = "+" + Grouped(reward.CurrencyCount);
    if (reward.CurrencyID == "diamond")
        return {Diamonds, Words("hunt_142"), amount, "NewHuntUI/Common/SHOP/goldcard_HBicon"};
    if (reward.CurrencyID == "pvpGold") return {Tokens, Words("tokens_name"), amount, ""};
    return {Gold, Words("hunt_141"), amount, "NewHuntUI/Common/SHOP/chouma_HBicon"};
}

} // namespace game
