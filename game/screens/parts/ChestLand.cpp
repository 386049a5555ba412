#include "game/screens/parts/ChestLand.h"

#include "game/data/Rows.h"
#include "game/data/config/ShopTables.h"
#include "game/data/config/WorldTables.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

void ShowLandOf(const HuntingChest& chest, Ref<Image> landImage) {
    const auto ground = Row<HuntingGround>(chest.tour);
    ShowPicture(landImage, ground ? kGroundPictures.Of(ground->Pic) : "");
}

} // namespace game
