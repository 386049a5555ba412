// Words that stand in the scene, on a sign or over a door. They face backwards, to who looks ahead at them.
#pragma once

#include <memory>
#include <string>

#include "engine/render/Renderer.h"
#include "engine/render/models/Mesh.h"

namespace engine {

class TextMesh : public Renderer {
  public:
    TextMesh() { throwsShadow = false; }

    std::string text; // lines stand in the middle, one below the other
    std::string font = "strong";
    float size = 0.3f; // metres that a line is high
    Color color;

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(TextMesh, Renderer, text, font, size, color)

  private:
    void Build();

    std::string drawn_; // what the picture shows
    std::shared_ptr<Material> look_ = std::make_shared<Material>("Unlit");
    Mesh board_;
};

} // namespace engine
