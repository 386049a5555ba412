// A picture at another size, as sharp as that size allows.
#pragma once

#include "engine/render/pictures/Picture.h"

namespace engine {

// Colours are multiplied by their opacity, or what is hardly seen would tint its neighbours.
Picture Resized(const Picture& picture, int width, int height);

// Half as large, much faster; of an odd size, the last row or column is left out.
Picture Halved(const Picture& picture);

} // namespace engine
