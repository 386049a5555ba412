// Paints what is in one view, item after item: with which shader, what that is told, how it covers what is
// there already.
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
        ShadowMap* shadows; // may be missing
        bool softShadows;
    };
    // `samples`: a pixel of what it is painted on.
    ListPainter(DrawList& list, const Light& light, int samples, Painter::Counts& counts);
    void Paint();

  private:
    using Item = DrawList::Item;

    // ---- Which shader ----
    unsigned VariantOf(const Item& item) const;
    const LightMap* BakedOn(const Item& item) const; // none for most
    void Take(ShaderProgram& program);

    // ---- What it is told ----
    void TellScene(); // once each
    void TellLight();
    void TellAir();
    void TellPlace(const Item& item);
    void TellPose(const std::vector<Matrix4>& pose);
    void TellLook(const Item& item, unsigned variant);

    // ---- How it covers what is there ----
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
    std::set<ShaderProgram*> ready_;   // know the scene's light and air
    std::vector<Vector4> rows_;        // of a pose
    bool isMarked_ = false;            // where bodies are in sight
    int waiting_ = 0;                  // triangles that the graphics library still holds
};

} // namespace engine
