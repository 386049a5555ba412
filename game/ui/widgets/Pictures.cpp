#include "game/ui/widgets/Pictures.h"

#include <map>
#include <set>

#include "engine/render/Display.h"
#include "engine/render/pictures/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/painting/UiAtlas.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {

std::map<std::string, std::weak_ptr<Sprite>> known; // by path: what is still loaded comes at once
std::map<const Image*, std::string> awaited;        // what each place is to show when it is loaded

// With or without the file's extension.
bool IsAt(const Sprite& sprite, const std::string& location) {
    return sprite.location.starts_with(location) &&
           (sprite.location.size() == location.size() || sprite.location[location.size()] == '.');
}

void Put(Image& place, std::shared_ptr<Sprite> sprite) {
    place.SetEnabled(sprite != nullptr);
    place.sprite = std::move(sprite);
}

} // namespace

void ShowPicture(Ref<Image> place, const std::string& path) {
    place->object->SetActive(!path.empty());
    awaited.erase(place.Get());
    if (path.empty()) return;
    if (place->Enabled() && place->sprite && IsAt(*place->sprite, "Assets/HotRes/UI/" + path)) return;
    if (std::shared_ptr<Sprite> sprite = known[path].lock()) return Put(*place, sprite);
    place->SetEnabled(false); // what it showed last belongs to something else
    awaited[place.Get()] = path;
    AssetKit::ResMgr::Instance().PreloadPrefabWithRelease<Sprite>(
        "UI/" + path, [place, path](std::shared_ptr<Sprite> sprite) {
            known[path] = sprite;
            if (!place) return;
            auto waits = awaited.find(place.Get());
            if (waits == awaited.end() || waits->second != path) return; // it has become another one's
            awaited.erase(waits);
            Put(*place, sprite);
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
        if (!engine::Display::Draws()) co_return;
        const std::shared_ptr<engine::Texture> texture = engine::UiAtlas::Current().TextureOf(picture);
        do co_await NextFrame();
        while (texture->SendBand());
    }
}

} // namespace game
