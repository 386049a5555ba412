#include "game/ui/widgets/Pictures.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Sprite.h"
#include "game/resources/ResMgr.h"

namespace game {

void ShowPicture(Ref<Image> place, const std::string& path) {
    place->object->SetActive(!path.empty());
    if (path.empty()) return;
    place->SetEnabled(false); // what it showed last belongs to something else
    AssetKit::ResMgr::Instance().PreloadPrefabWithRelease<Sprite>("UI/" + path,
                                                                  [place](std::shared_ptr<Sprite> sprite) {
                                                                      if (!place) return;
                                                                      place->sprite = sprite;
                                                                      place->SetEnabled(sprite != nullptr);
                                                                  });
}

} // namespace game
