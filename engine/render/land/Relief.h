// Small forms for land, rocks and trees that are seen through a scope, where one of their facets fills the
// picture.
#pragma once

#include <memory>

#include "engine/render/pictures/Texture.h"

namespace engine {

// A field of little facets, lit from the side; it continues at each edge. Half bright is neither light nor
// shade.
std::shared_ptr<Texture> Relief();

} // namespace engine
