// The shaders that materials can name, each in variants for different meshes and effects.
#pragma once

#include <string_view>

#include "engine/render/shaders/ShaderProgram.h"

namespace engine {

class Shaders {
  public:
    enum Kind { Lit, Grass, Unlit, Water, Mirrored, Sky, Ghost, Additive, Shadow, Glossy, Count };
    enum Variant : unsigned {
        Bones = 1, // the mesh is skinned
        Textured = 2,
        Dissolving = 4,
        Shadowed = 8,   // the sun has a shadow map
        Soft = 16,      // shadows have soft edges
        Rough = 32,     // with the surface details that a scope shows
        Wading = 256,   // cut off at the surface of the water that it stands in
        Plain = 64,     // water without waves
        Glinting = 128, // water that glitters below the sun; a sky that glows around the sun
        Baked = 512,    // with a light map
    };

    static bool Exists(std::string_view name);
    static Kind Find(std::string_view name); // returns Lit for an unknown name
    static ShaderProgram& Program(Kind kind, unsigned variant);
};

constexpr int kMostJoints = 64; // per skinned mesh; every phone supports this many

} // namespace engine
