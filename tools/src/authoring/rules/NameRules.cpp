// Checks that every text and picture that a row names exists.
#include "tools/src/authoring/rules/TableReview.h"

namespace game {

namespace {

template <class T>
void ReviewTextColumn(TableReview& review, const char* column, SqlText T::* field) {
    for (const T& row : review.Rows<T>()) review.CheckText(row, column, row.*field);
}

template <class T>
void ReviewPictureColumn(TableReview& review, const char* column, SqlText T::* field,
                         const std::string& folder) {
    for (const T& row : review.Rows<T>()) review.CheckPicture(row, column, folder, row.*field);
}

} // namespace

void ReviewTexts(TableReview& review) {
    ReviewTextColumn(review, "name", &WeaponData::name);
    ReviewTextColumn(review, "Name", &HuntingPrey::Name);
    ReviewTextColumn(review, "missionName", &MissionData::missionName);
    ReviewTextColumn(review, "Name", &HuntingGround::Name);
    ReviewTextColumn(review, "GroundName", &HuntingGround::GroundName);
    ReviewTextColumn(review, "name", &ChapterData::name);
    ReviewTextColumn(review, "BulletName", &HunterBullet::BulletName);
    ReviewTextColumn(review, "name", &HuntingChest::name);
    ReviewTextColumn(review, "name", &HunterRank::name);
    ReviewTextColumn(review, "TaskName", &HunterTask::TaskName);
    ReviewTextColumn(review, "TaskDes", &HunterTask::TaskDes);
    ReviewTextColumn(review, "nameIndex", &PurchaseItemData::nameIndex);
    ReviewTextColumn(review, "nameIndex", &HunterShop::nameIndex);
    ReviewTextColumn(review, "name", &KillWayData::name);
    for (const auto& weapon : review.Rows<WeaponData>())
        if (!weapon.des.empty()) review.CheckText(weapon, "des", weapon.des);
}

void ReviewPictures(TableReview& review) {
    const std::string huntFolder = "UI/NewHuntUI/";
    ReviewPictureColumn(review, "Pic", &HuntingGround::Pic, huntFolder + "HunterGround");
    ReviewPictureColumn(review, "Pic", &HuntingGround::Pic, "UI/Pictures/scenes");
    ReviewPictureColumn(review, "PreyPic", &HuntingGround::PreyPic, huntFolder + "HunterGround");
    ReviewPictureColumn(review, "Pic", &HuntingPrey::Pic, huntFolder + "PreyIcon");
    ReviewPictureColumn(review, "EscapePic", &HuntingPrey::EscapePic, huntFolder + "PreyIcon");
    ReviewPictureColumn(review, "icon", &HunterBullet::icon, huntFolder + "HunterBullet");
    ReviewPictureColumn(review, "bulletBox", &HunterBullet::bulletBox, huntFolder + "HunterBulletBox");
    ReviewPictureColumn(review, "icon", &HuntingChest::icon, huntFolder + "HunterChestIcon");
    ReviewPictureColumn(review, "icon", &HunterRank::icon, huntFolder + "HunterRank");
    ReviewPictureColumn(review, "logo", &HunterRank::logo, huntFolder + "HunterRank");
    ReviewPictureColumn(review, "icon", &HunterTask::icon, huntFolder + "HunterTaskUI");
    ReviewPictureColumn(review, "icon", &PurchaseItemData::icon, "UI/Gift");
    ReviewPictureColumn(review, "icon", &PortraitData::icon, "UI/Jibie");
    for (const auto& item : review.Rows<PurchaseItemData>())
        if (!item.pic.empty()) review.CheckPicture(item, "pic", huntFolder + "HunterShop", item.pic);
    for (const auto& rifle : review.Rows<HunterWeaponData>())
        if (const WeaponData* weapon = review.Find<WeaponData>(rifle.ID))
            review.CheckPicture(*weapon, "icon", huntFolder + "HunterWeaponImage", weapon->icon);
}

} // namespace game
