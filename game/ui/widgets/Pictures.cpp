#include "game/ui/widgets/Pictures.h"

#include <set>

#include "engine/render/Display.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiAtlas.h"
#include "game/resources/ResMgr.h"

namespace game {

// With or without the file's extension.
static bool IsAt(const Sprite& sprite, const std::string& location) {
    return sprite.location.starts_with(location) &&
           (sprite.location.size() == location.size() || sprite.location[location.size()] == '.');
}

void ShowPicture(Ref<Image> place, const std::string& path) {
    place->object->SetActive(!path.empty());
    if (path.empty()) return;
    if (place->Enabled() && place->sprite && IsAt(*place->sprite, "Assets/HotRes/UI/" + path)) return;
    place->SetEnabled(false); // what it showed last belongs to something else
    AssetKit::ResMgr::Instance().PreloadPrefabWithRelease<Sprite>("UI/" + path,
                                                                  [place](std::shared_ptr<Sprite> sprite) {
                                                                      if (!place) return;
                                                                      place->sprite = sprite;
                                                                      place->SetEnabled(sprite != nullptr);
                                                                  });
}

Routine MeetPictures(Ref<SceneObject> window) {
    constexpr int kLarge =
        640 * 420; // pixels: smaller ones lie together, at the size in which they are shown
    std::set<std::shared_ptr<Sprite>> large;
    for (const Ref<Image>& image : window->AllBelow<Image>(true))
        if (image->sprite && image->sprite->width * image->sprite->height > kLarge)
            large.insert(image->sprite);
    for (const std::shared_ptr<Sprite>& picture : large) {
        const engine::Display* display = engine::Display::Current();
        if (!display || display->resting) co_return;
        engine::UiAtlas::Current().TextureOf(picture)->Handle();
        co_await NextFrame();
    }
}

} // namespace game
