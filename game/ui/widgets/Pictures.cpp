#include "game/ui/widgets/Pictures.h"

#include <map>

#include "engine/render/Display.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/painting/Prepare.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {

std::map<std::string, std::weak_ptr<Sprite>> spritesByPath; // those still in memory are shown at once
std::map<const Image*, std::string> awaitedPaths;           // path of the picture that each image waits for

// Whether the sprite was loaded from `location`, which may lack the file's extension.
bool IsLoadedFrom(const Sprite& sprite, const std::string& location) {
    return sprite.location.starts_with(location) &&
           (sprite.location.size() == location.size() || sprite.location[location.size()] == '.');
}

void SetSprite(Image& image, std::shared_ptr<Sprite> sprite) {
    image.SetEnabled(sprite != nullptr);
    image.sprite = std::move(sprite);
}

} // namespace

void ShowPicture(Ref<Image> image, const std::string& path) {
    image->object->SetActive(!path.empty());
    awaitedPaths.erase(image.Get());
    if (path.empty()) return;
    if (image->Enabled() && image->sprite && IsLoadedFrom(*image->sprite, "Assets/HotRes/UI/" + path)) return;
    if (std::shared_ptr<Sprite> sprite = spritesByPath[path].lock()) return SetSprite(*image, sprite);
    image->SetEnabled(false); // hides the old picture until the new one is loaded
    awaitedPaths[image.Get()] = path;
    AssetKit::ResMgr::Instance().PreloadPrefabWithRelease<Sprite>(
        "UI/" + path, [image, path](std::shared_ptr<Sprite> sprite) {
            spritesByPath[path] = sprite;
            if (!image) return;
            auto awaitedPath = awaitedPaths.find(image.Get());
            if (awaitedPath == awaitedPaths.end() || awaitedPath->second != path)
                return; // another one was requested
            awaitedPaths.erase(awaitedPath);
            SetSprite(*image, sprite);
        });
}

Routine PreparePictures(Ref<SceneObject> window) {
    for (const Ref<Image>& image : window->AllBelow<Image>(true))
        while (image && Display::Draws() && Prepare(*image)) co_await NextFrame();
}

} // namespace game
