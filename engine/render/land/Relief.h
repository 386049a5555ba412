// Surface details for land, rocks and trees. Seen through a scope, a single triangle of their mesh can fill
// the picture.
#pragma once

#include <memory>

#include "engine/render/pictures/Texture.h"

namespace engine {

// Returns a texture of small facets that are lit from the side. It can be tiled. Medium grey (0.5) leaves a
// surface as it is; other values make it brighter or darker.
std::shared_ptr<Texture> Relief();

} // namespace engine
