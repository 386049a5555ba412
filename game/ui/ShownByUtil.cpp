// What Util shows: its header lies in core, but pictures, texts and notices stand above.
#include "engine/ui/Image.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/data/config/ShopTables.h"
#include "game/resources/ResMgr.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"

namespace game {

void Util::LoadSprite(Ref<Image> image, const std::string& path) {
    GameDebug::Log("加载图片" + path);
    AssetKit::ResMgr::Instance().PreloadPrefab<Sprite>(path, [image](std::shared_ptr<Sprite> sprite) {
        if (image && sprite) image->sprite = sprite;
    });
}

void Util::ShowNetLoginErrorTip(const std::string& error) {
    bool known = error.find("3002") != std::string::npos || error.find("2002") != std::string::npos;
    BlackFlyTipSpawner::Instance()->SpawnBlackTip(Vector3(0), known ? Words("download15")
                                                                    : FormatText(Words("hunt_230"), error));
}

Color Util::GetSilkColor(const ChestData& chest) {
    const struct {
        float flag;
        int r, g, b;
    } qualities[] = {{chest.white, 255, 255, 255},  {chest.green, 19, 215, 144},  {chest.blue, 93, 150, 248},
                     {chest.purple, 212, 121, 255}, {chest.orange, 255, 199, 66}, {chest.red, 255, 32, 32}};
    for (const auto& [flag, r, g, b] : qualities)
        if (flag == 1) return {r / 255.0f, g / 255.0f, b / 255.0f, 1};
    return {};
}

} // namespace game
