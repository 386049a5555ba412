// Loads the pictures of a window while it is open.
#pragma once

#include <string>

#include "engine/frame/Routine.h"
#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

// A folder below "UI/" with pictures of one kind, and the picture to use if a table row names none.
struct PictureFolder {
    const char *path, *defaultName;
    std::string Of(const std::string& name) const { return path + (name.empty() ? defaultName : name); }
};
inline constexpr PictureFolder kPortraits{"Jibie/", "touxiang_001"},
    kRiflePictures{"NewHuntUI/HunterWeaponImage/", "Hunter_Gun_01_01"},
    kBulletPictures{"NewHuntUI/HunterBullet/", "Bullet_01"},
    kBulletBoxes{"NewHuntUI/HunterBulletBox/", "BulletBox_01"},
    kChestPictures{"NewHuntUI/HunterChestIcon/", "chest1"},
    kGroundPictures{"NewHuntUI/HunterGround/", "hunt_beer"},
    kPreyPictures{"NewHuntUI/PreyIcon/", "hunt_beer"}, kTierPictures{"NewHuntUI/HunterRank/", "rank_bear"},
    kTaskPictures{"NewHuntUI/HunterTaskUI/", "task_hunt"};

// Shows the picture "UI/<path>" in `image` once it is loaded. If another one is requested meanwhile, only
// that is shown. An empty path hides `image`.
void ShowPicture(Ref<Image> image, const std::string& path);

// Prepares a window's large pictures for drawing, one per frame, including hidden ones. Otherwise the game
// would stutter when they appear.
Routine PreparePictures(Ref<SceneObject> window);

} // namespace game
