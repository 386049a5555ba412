#include "game/ui/widgets/Pictures.h"

#include <map>

#include "engine/render/Display.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/painting/Prepare.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {

std::map<std::string, std::weak_ptr<Sprite>> known; // by path; shown at once if still in memory
std::map<const Image*, std::string> awaited;        // path of the picture that each image waits for

// Whether the sprite was loaded from `location`, which may lack the file's extension.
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
    place->SetEnabled(false); // hides the old picture until the new one is loaded
    awaited[place.Get()] = path;
    AssetKit::ResMgr::Instance().PreloadPrefabWithRelease<Sprite>(
        "UI/" + path, [place, path](std::shared_ptr<Sprite> sprite) {
            known[path] = sprite;
            if (!place) return;
            auto waits = awaited.find(place.Get());
            if (waits == awaited.end() || waits->second != path) return; // another one was requested
            awaited.erase(waits);
            Put(*place, sprite);
        });
}

Routine PreparePictures(Ref<SceneObject> window) {
    for (const Ref<Image>& image : window->AllBelow<Image>(true))
        while (image && Display::Draws() && Prepare(*image)) co_await NextFrame();
}

} // namespace game
