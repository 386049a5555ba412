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
    // GLSL ES 3.00 without its version line; it may include files of this folder. It is compiled at first
    // use; an error is logged with the name.
    ShaderProgram(std::string name, std::string vertex, std::string fragment);
    ~ShaderProgram();
    ShaderProgram(const ShaderProgram&) = delete;

    void Use();

    // For the program in use. Names that the program doesn't have are ignored.
    void Set(std::string_view name, float value);
    void Set(std::string_view name, int value);
    void Set(std::string_view name, Vector2 value);
    void Set(std::string_view name, Vector3 value);
    void Set(std::string_view name, Vector4 value);
    void Set(std::string_view name, Color value);
    void Set(std::string_view name, const Matrix4& value);
    void Set(std::string_view name, const glm::mat3& value);
    void Set(std::string_view name, const Vector4* values, int count);
    void Set(std::string_view name, Texture& texture, int unit);

  private:
    int Location(std::string_view name);
    void Build();

    std::string name_, vertex_, fragment_;
    GraphicsName program_;
    int edition_ = 0; // of the files
    bool broken_ = false;
    std::vector<std::pair<std::string, int>> locations_;
};

} // namespace engine
