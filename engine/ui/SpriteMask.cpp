#include "engine/ui/SpriteMask.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"

namespace engine {

REGISTER_COMPONENT(SpriteMask)

std::shared_ptr<Sprite> SpriteMask::Shape() const {
    if (sprite) return sprite;
    auto image = Get<Image>();
    return image ? image->sprite : nullptr;
}

} // namespace engine
