// Scales pictures.
#pragma once

#include "engine/render/pictures/Picture.h"

namespace engine {

// The colours should be premultiplied by alpha. Otherwise almost invisible pixels tint their neighbours.
Picture Resized(const Picture& picture, int width, int height);

// Halves the width and height. Much faster than `Resized`. Drops the last row or column of an odd size.
Picture Halved(const Picture& picture);

} // namespace engine
