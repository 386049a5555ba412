// Light that was worked out beforehand, for things that never move. Renderers of meshes name their picture by
// its number, and find their place there by the mesh's texture points.
//
// Half of full brightness shows a thing in its own colour, so that a lamp can make it brighter. The sun isn't
// in there. Only the colour is drawn; the others go with it for who asks.
#pragma once

#include <memory>
#include <vector>

namespace engine {

class Texture;

struct LightMap {
    std::shared_ptr<Texture> color, direction, shadowMask;
};

std::vector<LightMap>& LightMaps(); // of the scene

} // namespace engine
