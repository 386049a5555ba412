// Draws a picture anew: a shader for whole pictures, with the values that it reads.
//
//     auto material = ImageMaterial::Load("Assets/HotRes/Shader/Bloom"); // none: missing, or refused
//     if (material) material->Draw(picture);                             // over all that is bound
//
// Its file holds a fragment shader (GLSL ES 3.00 without head), or several, each below a line "#pass". They
// read `picture` at the place `at` (0 to 1, from the lower left corner), and give `seen`. `pixel` is the size
// of one, `time` the seconds of the game.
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
    ImageMaterial(const std::string& name, std::string_view text);

    void SetFloat(const std::string& name, float value) { numbers_[name] = {Kind::One, Vector4(value)}; }
    void SetVector(const std::string& name, Vector4 value) { numbers_[name] = {Kind::Four, value}; }
    void SetColor(const std::string& name, Color value) {
        SetVector(name, {value.r, value.g, value.b, value.a});
    }
    void SetTexture(const std::string& name, std::shared_ptr<Texture> texture) { textures_[name] = texture; }

    // False when the graphics card refuses the shader: then what is bound stays as it is.
    bool Draw(Texture& picture, int pass = 0);
    bool DrawInto(RenderTexture& target, Texture& picture, int pass = 0); // what is bound stays bound

  private:
    enum class Kind { One, Four };
    struct Number {
        Kind kind;
        Vector4 value;
    };
    std::vector<std::unique_ptr<ShaderProgram>> passes_;
    std::map<std::string, Number> numbers_;
    std::map<std::string, std::shared_ptr<Texture>> textures_;
};

} // namespace engine
