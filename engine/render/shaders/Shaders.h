// The shaders that materials name, each in the variants that meshes and effects ask for.
#pragma once

#include <string_view>

#include "engine/render/shaders/ShaderProgram.h"

namespace engine {

class Shaders {
  public:
    enum Kind { Lit, Grass, Unlit, Water, Mirrored, Sky, Ghost, Additive, Shadow, Glossy, Count };
    enum Variant : unsigned {
        Bones = 1, // the mesh follows joints
        Textured = 2,
        Dissolving = 4,
        Shadowed = 8,   // the sun has a shadow map
        Soft = 16,      // whose edges are soft
        Rough = 32,     // with the small forms that a scope shows
        Wading = 256,   // ends at the surface of the water that it stands in
        Plain = 64,     // water without waves
        Glinting = 128, // water that glitters below the sun, and the sky around it
        Baked = 512,    // with a light map
    };

    static bool Exists(std::string_view name);
    static Kind Find(std::string_view name); // Lit when there is none of that name
    static ShaderProgram& Program(Kind kind, unsigned variant);
};

constexpr int kMostJoints = 64; // of a skinned mesh, as every phone can take

} // namespace engine
