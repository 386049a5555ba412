// Pictures that come from the package while a window is open.
#pragma once

#include <string>

#include "engine/frame/Routine.h"
#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

// Pictures of one kind, below "UI/", and the one that stands in where a row of the tables names none.
struct PictureFolder {
    const char *path, *standIn;
    std::string Of(const std::string& name) const { return path + (name.empty() ? standIn : name); }
};
inline constexpr PictureFolder kPortraits{"Jibie/", "touxiang_001"},
    kRiflePictures{"NewHuntUI/HunterWeaponImage/", "Hunter_Gun_01_01"},
    kBulletPictures{"NewHuntUI/HunterBullet/", "Bullet_01"},
    kBulletBoxes{"NewHuntUI/HunterBulletBox/", "BulletBox_01"},
    kChestPictures{"NewHuntUI/HunterChestIcon/", "chest1"},
    kGroundPictures{"NewHuntUI/HunterGround/", "hunt_beer"},
    kPreyPictures{"NewHuntUI/PreyIcon/", "hunt_beer"}, kTierPictures{"NewHuntUI/HunterRank/", "rank_bear"},
    kTaskPictures{"NewHuntUI/HunterTaskUI/", "task_hunt"};

// Puts the picture "UI/…" in its place when it is loaded; of several, the one that was asked for last. An
// empty path hides the place.
void ShowPicture(Ref<Image> place, const std::string& path);

// Gets a window's large pictures ready, one a frame, also those that are still hidden: the game doesn't pause
// when they come.
Routine MeetPictures(Ref<SceneObject> window);

} // namespace game
