// Any texture on the canvas: pictures that the game draws itself, such as 3D things inside a window.
#pragma once

#include "engine/render/pictures/Texture.h"
#include "engine/ui/Graphic.h"

namespace engine {

class RawImage : public Graphic {
  public:
    std::shared_ptr<Texture> texture; // none: nothing to see yet
    Vector4 part{0, 0, 1, 1};         // x, y, width, height of what is shown, from the lower left corner
    bool covers = false; // keeps its shape and fills the rectangle: of `part` the middle is shown

    void Build(UiMesh& mesh) override;
    bool LooksDifferent() override { return texture != shown_ || part != shownPart_; }
    bool IsOpaque() const override;

    REFLECT(RawImage, Graphic, texture, part, covers)

  private:
    std::shared_ptr<Texture> shown_;
    Vector4 shownPart_{0};
};

} // namespace engine
