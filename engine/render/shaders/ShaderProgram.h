// A pair of vertex and fragment shader, ready to draw with.
//
//     static ShaderProgram program("window", kVertex, kFragment); // R"(#include "window.vert.glsl")", …
//     program.Use();
//     program.Set("canvas", matrix);
//     program.Set("picture", *texture, 0);
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/render/GraphicsName.h"

namespace engine {

class Texture;

class ShaderProgram {
  public:
    // The shaders are GLSL ES 3.00 without the version line, and may include files of this folder. They are
    // compiled on first use. Errors are logged with `name`.
    ShaderProgram(std::string name, std::string vertexSource, std::string fragmentSource);
    ~ShaderProgram();
    ShaderProgram(const ShaderProgram&) = delete;

    void Use();

    // These set uniforms. The program must be in use. Names that it doesn't have are ignored.
    void Set(std::string_view name, float value);
    void Set(std::string_view name, int value);
    void Set(std::string_view name, Vector2 value);
    void Set(std::string_view name, Vector3 value);
    void Set(std::string_view name, Vector4 value);
    void Set(std::string_view name, Color value);
    void Set(std::string_view name, const Matrix4& value);
    void Set(std::string_view name, const glm::mat3& value);
    void Set(std::string_view name, const Vector4* values, int count);
    void Set(std::string_view name, Texture& texture, int textureUnit);

  private:
    int UniformLocation(std::string_view name);
    void Compile();

    std::string name_, vertexSource_, fragmentSource_;
    GraphicsName program_;
    int sourceEdition_ = 0; // of the files that it was compiled from
    bool isBroken_ = false;
    std::vector<std::pair<std::string, int>> uniformLocations_;
};

} // namespace engine
