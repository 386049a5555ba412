// Light that was worked out beforehand, for things that never move. Renderers of meshes name their picture by
// its number, and find their place there by the mesh's texture points.
//
// Half of full brightness shows a thing in its own colour, so that a lamp can make it brighter. The sun isn't
// in there, but a mask may say where it doesn't reach: 0 in its red. Directions tell from which side most of
// the light comes: 0.5 + half of the way there in the world, and in their alpha how bright that makes a thing
// as it stood when it was baked.
#pragma once

#include <memory>
#include <vector>

namespace engine {

class Texture;

struct LightMap {
    std::shared_ptr<Texture> color, direction, shadowMask; // the last two are seldom there
};

std::vector<LightMap>& LightMaps(); // of the scene

} // namespace engine
