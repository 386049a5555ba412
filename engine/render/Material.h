// How a surface looks: a shader by name, and the values that it reads.
//
// Shaders: "Lit" (vertex colours and texture in the light of the scene), "Grass" (lit, both sides, no shadow
// thrown), "Unlit", "Water", "Mirrored" (lit, as rippling water shows it), "Sky" (as it is, behind
// everything), "Ghost" (see-through overlay), "Additive" (light of its own). Values that all of them know:
//     _Color           tint; its alpha lets things behind shine through when `blended`
//     _MainTex         texture
//     _Power           white flash, 0 to 1
//     _alpha_amount    dissolved share, 0 to 1
//     _Hole            where alone it dissolves: a place in the world, what hides that from the eye, and a
//                      radius; none: everywhere
//     _Alpha           how much is seen of a "Ghost"
//     _EmissionColor   light of its own, added
// and "Water" alone:
//     _Waves           0: none; 1, as without it: ripples; 2: it glitters below the sun, too
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/render/pictures/Texture.h"

namespace engine {

class Material : public Asset {
  public:
    explicit Material(std::string shader = "Lit");

    std::string name;
    bool blended = false; // drawn after what is solid, far to near
    bool doubleSided = false;
    bool throwsShadow = true;
    bool onSurface = false; // lies on another surface, as a mark does
    int order = 0;          // among blended ones, before distance

    const std::string& Shader() const { return shader_; }
    void SetShader(std::string_view name); // an unknown one is logged and changes nothing

    void SetFloat(std::string_view name, float value);
    void SetColor(std::string_view name, Color value);
    void SetVector(std::string_view name, Vector4 value);
    void SetTexture(std::string_view name, std::shared_ptr<Texture> texture);
    void SetTextureScale(std::string_view name, Vector2 scale); // 1, 1 shows it once
    void SetTextureOffset(std::string_view name, Vector2 offset);

    // What was never set: 0, white, zeros, none.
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
    // The values above, as the drawing reads them.
    struct Look {
        Color tint, glow{0, 0, 0, 1};
        float flash = 0, dissolved = 0, alpha = 0, waves = 1;
        Vector4 hole{0};
        TextureValue texture;
    };
    const Look& CurrentLook() const;

  private:
    std::string shader_;
    std::map<std::string, Vector4, std::less<>> numbers_;
    std::map<std::string, TextureValue, std::less<>> textures_;
    mutable Look look_;
    mutable bool lookStale_ = true;
};

} // namespace engine
