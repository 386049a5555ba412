// The look of a surface: the name of a shader, and the values that the shader reads.
//
// Shaders:
//     Lit              vertex colours and texture in the light of the scene
//     Grass            like "Lit", but visible from both sides and without a shadow
//     Unlit            vertex colours and texture as they are
//     Water            the surface of water
//     Mirrored         like "Lit", but wavering: a reflection in rippling water
//     Sky              unlit, around the camera and behind everything
//     Ghost            a transparent overlay, such as an animal's organs
//     Additive         adds its colour to what is behind it
//     Basic/Pbr        like "Lit", but reflects the sun and the sky, as a rifle's steel does
//     Basic/Diffuse    the same as "Lit"
// Values for all shaders:
//     _Color           tint; an alpha below 1 makes the surface transparent
//     _MainTex         texture
//     _Power           white flash, 0 to 1
//     _alpha_amount    how much of the surface is dissolved, 0 to 1
//     _Hole            x, y, z, radius: dissolves only what is within the radius around this point of the
//                      world, or around the line of sight to it; radius 0: dissolves everything
//     _Alpha           opacity of a "Ghost"
//     _EmissionColor   light of its own, added
//     _Emmision_Toggle factor for _EmissionColor: 0 turns that light off
// Only for "Water":
//     _Waves           0: smooth; 1 (default): ripples; 2: also glitters below the sun
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/render/pictures/Texture.h"

namespace engine {

class Material : public Asset {
  public:
    explicit Material(std::string shaderName = "Lit");

    std::string name;
    bool blended = false; // drawn after the opaque surfaces, back to front
    bool doubleSided = false;
    bool throwsShadow = true;
    bool onSurface = false; // lies on another surface, like a decal
    int order = 0;          // blended surfaces are sorted by it first, then by distance

    const std::string& Shader() const { return shaderName_; }
    void SetShader(std::string_view name); // an unknown one is logged and changes nothing

    void SetFloat(std::string_view name, float value);
    void SetColor(std::string_view name, Color value);
    void SetVector(std::string_view name, Vector4 value);
    void SetTexture(std::string_view name, std::shared_ptr<Texture> texture);
    void SetTextureScale(std::string_view name, Vector2 scale); // 1, 1 shows it once
    void SetTextureOffset(std::string_view name, Vector2 offset);

    // Values that were never set read as 0, white, zeros and null.
    float Float(std::string_view name) const;
    Color ColorOf(std::string_view name) const;
    Vector4 Vector(std::string_view name) const;
    std::shared_ptr<Texture> TextureOf(std::string_view name) const;
    bool Has(std::string_view name) const;

    Color Tint() const { return ColorOf("_Color"); }
    void SetTint(Color tint) { SetColor("_Color", tint); }

    struct TextureValue {
        std::shared_ptr<Texture> texture;
        Vector4 placement{1, 1, 0, 0}; // scale, offset
    };
    // The values above, in the form in which the painter reads them.
    struct Look {
        Color tint, glow{0, 0, 0, 1};
        float flash = 0, dissolved = 0, alpha = 0, waves = 1;
        Vector4 hole{0};
        TextureValue texture;
    };
    const Look& CurrentLook() const;

  private:
    std::string shaderName_;
    std::map<std::string, Vector4, std::less<>> vectorsByName_;
    std::map<std::string, TextureValue, std::less<>> texturesByName_;
    mutable Look currentLook_;
    mutable bool isLookStale_ = true;
};

} // namespace engine
