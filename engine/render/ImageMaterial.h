// A full-screen effect: a shader that reads one picture and draws another, with its parameters.
//
//     auto material = ImageMaterial::Load("Assets/HotRes/Shader/Bloom"); // null if there is no such file
//     if (material) material->Draw(picture);                             // fills the bound framebuffer
//
// The file holds a fragment shader (GLSL ES 3.00 without its version line), or several passes, each after a
// line "#pass". The shader reads `picture` at the point `at` (0 to 1, with the origin at the lower left) and
// writes the colour to `seen`. `pixel` is the size of one pixel, `time` the game's time in seconds.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/render/shaders/ShaderProgram.h"

namespace engine {

class RenderTexture;
class Texture;

class ImageMaterial {
  public:
    static std::shared_ptr<ImageMaterial> Load(const std::string& location);
    ImageMaterial(const std::string& nameInLog, std::string_view shaderCode);

    void SetFloat(const std::string& name, float value) { parameters_[name] = {Kind::Float, Vector4(value)}; }
    void SetVector(const std::string& name, Vector4 value) { parameters_[name] = {Kind::Vector, value}; }
    void SetColor(const std::string& name, Color value) {
        SetVector(name, {value.r, value.g, value.b, value.a});
    }
    void SetTexture(const std::string& name, std::shared_ptr<Texture> texture) { textures_[name] = texture; }

    // `Draw` fills the bound framebuffer. `DrawInto` fills `target`, and binds the previous framebuffer
    // again. Both return false, and draw nothing, if the shader doesn't compile.
    bool Draw(Texture& picture, int pass = 0);
    bool DrawInto(RenderTexture& target, Texture& picture, int pass = 0);

  private:
    enum class Kind { Float, Vector };
    struct Number {
        Kind kind;
        Vector4 value;
    };
    std::vector<std::unique_ptr<ShaderProgram>> passes_;
    std::map<std::string, Number> parameters_;
    std::map<std::string, std::shared_ptr<Texture>> textures_;
};

} // namespace engine
