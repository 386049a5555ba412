#include "game/ui/widgets/Pictures.h"

#include <map>

#include "engine/render/Display.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/painting/Prepare.h"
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
    for (const Ref<Image>& image : window->AllBelow<Image>(true))
        while (image && engine::Display::Draws() && Prepare(*image)) co_await NextFrame();
}

} // namespace game
