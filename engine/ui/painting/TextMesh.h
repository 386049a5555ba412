// A text in the 3D scene, e.g. on a sign or over a door. It faces backwards, so a camera that looks forwards
// can read it.
#pragma once

#include <memory>
#include <string>

#include "engine/render/Renderer.h"
#include "engine/render/models/Mesh.h"

namespace engine {

class TextMesh : public Renderer {
  public:
    TextMesh() { throwsShadow = false; }

    std::string text; // lines are centred
    std::string font = "strong";
    float size = 0.3f; // height of a line in metres
    Color color;

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(TextMesh, Renderer, text, font, size, color)

  private:
    void BuildMesh();

    std::string drawnText_; // the text that the picture shows
    std::shared_ptr<Material> material_ = std::make_shared<Material>("Unlit");
    Mesh mesh_;
};

} // namespace engine
