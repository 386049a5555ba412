#include "engine/render/shaders/Shaders.h"

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

namespace engine {

namespace {

// The names of the kinds, in the order of `Shaders::Kind`, and then other names for them.
constexpr std::pair<const char*, Shaders::Kind> kShaderNames[] = {
    {"Lit", Shaders::Lit},          {"Grass", Shaders::Grass},       {"Unlit", Shaders::Unlit},
    {"Water", Shaders::Water},      {"Mirrored", Shaders::Mirrored}, {"Sky", Shaders::Sky},
    {"Ghost", Shaders::Ghost},      {"Additive", Shaders::Additive}, {"Shadow", Shaders::Shadow},
    {"Basic/Pbr", Shaders::Glossy}, {"Basic/Diffuse", Shaders::Lit}, // for rifles
};

} // namespace

bool Shaders::Exists(std::string_view name) {
    return std::ranges::any_of(kShaderNames,
                               [name](const auto& namedKind) { return name == namedKind.first; });
}

Shaders::Kind Shaders::Find(std::string_view name) {
    for (const auto& [shaderName, kind] : kShaderNames)
        if (name == shaderName) return kind;
    return Lit;
}

ShaderProgram& Shaders::Program(Kind kind, unsigned variant) {
    static std::unique_ptr<ShaderProgram> programs[Count][1024];
    std::unique_ptr<ShaderProgram>& program = programs[kind][variant];
    if (program) return *program;

    static const char* const kKindDefines[] = {"LIT", "LIT",   "UNLIT",    "WATER", "LIT",
                                               "SKY", "GHOST", "ADDITIVE", "DEPTH", "LIT"};
    std::string defines = std::string("#define ") + kKindDefines[kind] + "\n#define MOST_JOINTS " +
                          std::to_string(kMostJoints) + "\n";
    if (kind == Mirrored) defines += "#define WAVERING\n";
    if (kind == Glossy) defines += "#define GLOSSY\n";
    if (variant & Bones) defines += "#define BONES\n";
    if (variant & Textured) defines += "#define TEXTURED\n";
    if (variant & Dissolving) defines += "#define DISSOLVING\n";
    if (variant & Shadowed) defines += "#define SHADOWED\n";
    if (variant & Soft) defines += "#define SOFT\n";
    if (variant & Rough) defines += "#define ROUGH\n";
    if (variant & Wading) defines += "#define WADING\n";
    if (variant & Plain) defines += "#define PLAIN\n";
    if (variant & Glinting) defines += "#define GLINTING\n";
    if (variant & Baked) defines += "#define BAKED\n";
    const std::string baseName = kind == Shadow ? "shadow" : "scene";
    program = std::make_unique<ShaderProgram>(kShaderNames[kind].first,
                                              defines + "#include \"" + baseName + ".vert.glsl\"\n",
                                              defines + "#include \"" + baseName + ".frag.glsl\"\n");
    return *program;
}

} // namespace engine
