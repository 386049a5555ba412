#include "engine/render/shaders/Shaders.h"

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

namespace engine {

namespace {

// The names of the kinds, in the order of `Shaders::Kind`, and then other names for them.
constexpr std::pair<const char*, Shaders::Kind> kNames[] = {
    {"Lit", Shaders::Lit},          {"Grass", Shaders::Grass},       {"Unlit", Shaders::Unlit},
    {"Water", Shaders::Water},      {"Mirrored", Shaders::Mirrored}, {"Sky", Shaders::Sky},
    {"Ghost", Shaders::Ghost},      {"Additive", Shaders::Additive}, {"Shadow", Shaders::Shadow},
    {"Basic/Pbr", Shaders::Glossy}, {"Basic/Diffuse", Shaders::Lit}, // for rifles
};

} // namespace

bool Shaders::Exists(std::string_view name) {
    return std::ranges::any_of(kNames, [name](const auto& known) { return name == known.first; });
}

Shaders::Kind Shaders::Find(std::string_view name) {
    for (const auto& [known, kind] : kNames)
        if (name == known) return kind;
    return Lit;
}

ShaderProgram& Shaders::Program(Kind kind, unsigned variant) {
    static std::unique_ptr<ShaderProgram> programs[Count][1024];
    std::unique_ptr<ShaderProgram>& program = programs[kind][variant];
    if (program) return *program;

    static const char* const kKindDefines[] = {"LIT", "LIT",   "UNLIT",    "WATER", "LIT",
                                               "SKY", "GHOST", "ADDITIVE", "DEPTH", "LIT"};
    std::string head = std::string("#define ") + kKindDefines[kind] + "\n#define MOST_JOINTS " +
                       std::to_string(kMostJoints) + "\n";
    if (kind == Mirrored) head += "#define WAVERING\n";
    if (kind == Glossy) head += "#define GLOSSY\n";
    if (variant & Bones) head += "#define BONES\n";
    if (variant & Textured) head += "#define TEXTURED\n";
    if (variant & Dissolving) head += "#define DISSOLVING\n";
    if (variant & Shadowed) head += "#define SHADOWED\n";
    if (variant & Soft) head += "#define SOFT\n";
    if (variant & Rough) head += "#define ROUGH\n";
    if (variant & Wading) head += "#define WADING\n";
    if (variant & Plain) head += "#define PLAIN\n";
    if (variant & Glinting) head += "#define GLINTING\n";
    if (variant & Baked) head += "#define BAKED\n";
    const std::string file = kind == Shadow ? "shadow" : "scene";
    program =
        std::make_unique<ShaderProgram>(kNames[kind].first, head + "#include \"" + file + ".vert.glsl\"\n",
                                        head + "#include \"" + file + ".frag.glsl\"\n");
    return *program;
}

} // namespace engine
