// Checks that every text and picture that a row names exists.
#include "tools/src/authoring/rules/TableReview.h"

namespace game {

namespace {

template <class T>
void NamedTexts(TableReview& review, const char* column, SqlText T::* text) {
    for (const T& row : review.All<T>()) review.Text(row, column, row.*text);
}

template <class T>
void NamedPictures(TableReview& review, const char* column, SqlText T::* name, const std::string& folder) {
    for (const T& row : review.All<T>()) review.Picture(row, column, folder, row.*name);
}

} // namespace

void ReviewTexts(TableReview& review) {
    NamedTexts(review, "name", &WeaponData::name);
    NamedTexts(review, "Name", &HuntingPrey::Name);
    NamedTexts(review, "missionName", &MissionData::missionName);
    NamedTexts(review, "Name", &HuntingGround::Name);
    NamedTexts(review, "GroundName", &HuntingGround::GroundName);
    NamedTexts(review, "name", &ChapterData::name);
    NamedTexts(review, "BulletName", &HunterBullet::BulletName);
    NamedTexts(review, "name", &HuntingChest::name);
    NamedTexts(review, "name", &HunterRank::name);
    NamedTexts(review, "TaskName", &HunterTask::TaskName);
    NamedTexts(review, "TaskDes", &HunterTask::TaskDes);
    NamedTexts(review, "nameIndex", &PurchaseItemData::nameIndex);
    NamedTexts(review, "nameIndex", &HunterShop::nameIndex);
    NamedTexts(review, "name", &KillWayData::name);
    for (const auto& weapon : review.All<WeaponData>())
        if (!weapon.des.empty()) review.Text(weapon, "des", weapon.des);
}

void ReviewPictures(TableReview& review) {
    const std::string hunt = "UI/NewHuntUI/";
    NamedPictures(review, "Pic", &HuntingGround::Pic, hunt + "HunterGround");
    NamedPictures(review, "Pic", &HuntingGround::Pic, "UI/Pictures/scenes");
    NamedPictures(review, "PreyPic", &HuntingGround::PreyPic, hunt + "HunterGround");
    NamedPictures(review, "Pic", &HuntingPrey::Pic, hunt + "PreyIcon");
    NamedPictures(review, "EscapePic", &HuntingPrey::EscapePic, hunt + "PreyIcon");
    NamedPictures(review, "icon", &HunterBullet::icon, hunt + "HunterBullet");
    NamedPictures(review, "bulletBox", &HunterBullet::bulletBox, hunt + "HunterBulletBox");
    NamedPictures(review, "icon", &HuntingChest::icon, hunt + "HunterChestIcon");
    NamedPictures(review, "icon", &HunterRank::icon, hunt + "HunterRank");
    NamedPictures(review, "logo", &HunterRank::logo, hunt + "HunterRank");
    NamedPictures(review, "icon", &HunterTask::icon, hunt + "HunterTaskUI");
    NamedPictures(review, "icon", &PurchaseItemData::icon, "UI/Gift");
    NamedPictures(review, "icon", &PortraitData::icon, "UI/Jibie");
    for (const auto& item : review.All<PurchaseItemData>())
        if (!item.pic.empty()) review.Picture(item, "pic", hunt + "HunterShop", item.pic);
    for (const auto& rifle : review.All<HunterWeaponData>())
        if (const WeaponData* weapon = review.Find<WeaponData>(rifle.ID))
            review.Picture(*weapon, "icon", hunt + "HunterWeaponImage", weapon->icon);
}

} // namespace game
