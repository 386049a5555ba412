// Light maps: light that was baked into textures, for meshes that never move. A `MeshRenderer` refers to its
// light map by index; the mesh's texture coordinates give the position in it.
#pragma once

#include <memory>
#include <vector>

namespace engine {

class Texture;

struct LightMap {
    // The last two may be null:
    //     color       the baked light, without the sun's. Half brightness shows a surface in its own
    //                 colour, so that a lamp can make it brighter.
    //     direction   from where most of the light comes: 0.5 + direction / 2. Its alpha is
    //                 0.5 + dot(normal, direction) / 2 for the surface's normal during the baking.
    //     shadowMask  red is 0 where the sun doesn't reach
    std::shared_ptr<Texture> color, direction, shadowMask;
};

std::vector<LightMap>& LightMaps(); // of the scene

} // namespace engine
