// Shows any texture on the canvas, such as a 3D object that a camera draws for a window.
#pragma once

#include "engine/render/pictures/Texture.h"
#include "engine/ui/Graphic.h"

namespace engine {

class RawImage : public Graphic {
  public:
    std::shared_ptr<Texture> texture; // null = invisible
    Vector4 part{0, 0, 1, 1};         // visible part as x, y, width, height, 0..1 from the lower left corner
    // Fills the rectangle without distorting the texture, by cropping `part` to its middle.
    bool covers = false;

    void Build(UiMesh& mesh) override;
    bool LooksDifferent() override { return texture != shownTexture_ || part != shownPart_; }
    bool IsOpaque() const override;

    REFLECT(RawImage, Graphic, texture, part, covers)

  private:
    // `texture` and `part` at the last `Build`.
    std::shared_ptr<Texture> shownTexture_;
    Vector4 shownPart_{0};
};

} // namespace engine
