#include "game/screens/parts/RewardLook.h"

#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

static std::string Cards(int grade, int count) {
    const char* const colours[] = {"lv", "lan", "zi", "cheng"}; // of classes 2 to 5; others have no picture
    if (grade < 2 || grade > 5) return {};
    return std::string("NewHuntUI/Common/paiicon_") + (count < 2 ? "dan_" : "") + colours[grade - 2];
}

// If the tables no longer contain the reward, returns its amount without a name and a picture.
RewardLook RewardLook::Of(const HunterChestInfo& reward) {
    if (reward.AwardType == ChestAwardType::WeaponDebris) {
        RewardLook look{Rifle, "", "X" + Grouped(reward.WeaponDebrisCount)};
        auto general = Row<WeaponData>(reward.WeaponDebrisID);
        auto rifle = Row<HunterWeaponData>(reward.WeaponDebrisID);
        if (!general || !rifle) return look;
        look.name = Words(general->name);
        look.picture = kRiflePictures.Of(general->icon);
        look.grade = rifle->weaponClass;
        look.cards = Cards(look.grade, reward.WeaponDebrisCount);
        return look;
    }
    if (reward.AwardType == ChestAwardType::Bullet) {
        RewardLook look{Bullet, "", "X" + Grouped(reward.BulletCount)};
        auto bullet = Row<HunterBullet>(reward.BulletID);
        if (!bullet) return look;
        look.name = Words(bullet->BulletName);
        look.picture = kBulletPictures.Of(bullet->icon);
        look.box = kBulletBoxes.Of(bullet->bulletBox);
        look.grade = bullet->bulletClass;
        return look;
    }
    const std::string amount = "+" + Grouped(reward.CurrencyCount);
    if (reward.CurrencyID == "diamond")
        return {Diamonds, Words("hunt_142"), amount, "NewHuntUI/Common/SHOP/goldcard_HBicon"};
    if (reward.CurrencyID == "pvpGold") return {Tokens, Words("tokens_name"), amount, ""};
    return {Gold, Words("hunt_141"), amount, "NewHuntUI/Common/SHOP/chouma_HBicon"};
}

} // namespace game
