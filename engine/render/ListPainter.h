// Draws the items of a `DrawList`. For each, selects a shader, sets its uniforms and the blending.
#pragma once

#include <set>
#include <vector>

#include "engine/render/DrawList.h"
#include "engine/render/Painter.h"

namespace engine {

struct LightMap;

class ListPainter {
  public:
    struct Light {
        const Environment& environment;
        ShadowMap* shadows; // null: no shadows
        bool softShadows;
    };
    // `samples`: per pixel of the target.
    ListPainter(DrawList& list, const Light& light, int samples, Painter::Counts& counts);
    void Paint();

  private:
    using Item = DrawList::Item;

    // ---- Which shader ----
    unsigned VariantOf(const Item& item) const;
    const LightMap* BakedOn(const Item& item) const; // its light map, or null
    void Take(ShaderProgram& program);

    // ---- Uniforms ----
    void TellScene(); // once per shader
    void TellLight();
    void TellAir();
    void TellPlace(const Item& item);
    void TellPose(const std::vector<Matrix4>& pose);
    void TellLook(const Item& item, unsigned variant);

    // ---- Blending, depth and stencil ----
    void Cover(const Item& item);
    void MarkBodies();

    void Draw(const Item& item);
    void HandOver(const Item& item);

    const Sight& sight_;
    const std::vector<Item>& items_;
    const Light light_;
    const int samples_;
    Painter::Counts& counts_;

    ShaderProgram* program_ = nullptr; // in use
    std::set<ShaderProgram*> ready_;   // shaders that have the uniforms of the scene
    std::vector<Vector4> rows_;        // of the joints' matrices
    bool isMarked_ = false;            // whether `MarkBodies` has been called
    int waiting_ = 0;                  // triangles since the last flush
};

} // namespace engine
