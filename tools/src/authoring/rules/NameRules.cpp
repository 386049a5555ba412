// Every text and picture that a row names is there.
#include "tools/src/authoring/rules/TableReview.h"

namespace game {

namespace {

template <class T>
void Texts(TableReview& review, const char* column, SqlText T::* text) {
    for (const T& row : review.All<T>()) review.Text(row, column, row.*text);
}

template <class T>
void Pictures(TableReview& review, const char* column, SqlText T::* name, const std::string& folder) {
    for (const T& row : review.All<T>()) review.Picture(row, column, folder, row.*name);
}

} // namespace

void ReviewTexts(TableReview& review) {
    Texts(review, "name", &WeaponData::name);
    Texts(review, "Name", &HuntingPrey::Name);
    Texts(review, "missionName", &MissionData::missionName);
    Texts(review, "Name", &HuntingGround::Name);
    Texts(review, "GroundName", &HuntingGround::GroundName);
    Texts(review, "name", &ChapterData::name);
    Texts(review, "BulletName", &HunterBullet::BulletName);
    Texts(review, "name", &HuntingChest::name);
    Texts(review, "name", &HunterRank::name);
    Texts(review, "TaskName", &HunterTask::TaskName);
    Texts(review, "TaskDes", &HunterTask::TaskDes);
    Texts(review, "nameIndex", &PurchaseItemData::nameIndex);
    Texts(review, "nameIndex", &HunterShop::nameIndex);
    Texts(review, "name", &KillWayData::name);
    for (const auto& weapon : review.All<WeaponData>())
        if (!weapon.des.empty()) review.Text(weapon, "des", weapon.des);
}

void ReviewPictures(TableReview& review) {
    const std::string hunt = "UI/NewHuntUI/";
    Pictures(review, "Pic", &HuntingGround::Pic, hunt + "HunterGround");
    Pictures(review, "PreyPic", &HuntingGround::PreyPic, hunt + "HunterGround");
    Pictures(review, "Pic", &HuntingPrey::Pic, hunt + "PreyIcon");
    Pictures(review, "EscapePic", &HuntingPrey::EscapePic, hunt + "PreyIcon");
    Pictures(review, "icon", &HunterBullet::icon, hunt + "HunterBullet");
    Pictures(review, "bulletBox", &HunterBullet::bulletBox, hunt + "HunterBulletBox");
    Pictures(review, "icon", &HuntingChest::icon, hunt + "HunterChestIcon");
    Pictures(review, "icon", &HunterRank::icon, hunt + "HunterRank");
    Pictures(review, "logo", &HunterRank::logo, hunt + "HunterRank");
    Pictures(review, "icon", &HunterTask::icon, hunt + "HunterTaskUI");
    Pictures(review, "icon", &PurchaseItemData::icon, "UI/Gift");
    Pictures(review, "icon", &PortraitData::icon, "UI/Jibie");
    for (const auto& good : review.All<PurchaseItemData>())
        if (!good.pic.empty()) review.Picture(good, "pic", hunt + "HunterShop", good.pic);
    for (const auto& rifle : review.All<HunterWeaponData>())
        if (const WeaponData* weapon = review.Find<WeaponData>(rifle.ID))
            review.Picture(*weapon, "icon", hunt + "HunterWeaponImage", weapon->icon);
}

} // namespace game
