// A sprite, or a plain rectangle when it has none.
#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/layout/LayoutElement.h"

namespace engine {

// From where a partly filled image grows.
REFLECT_ENUM(FillFrom, Left, Right, Bottom, Top)

class Image : public Graphic, public LayoutSource {
  public:
    std::shared_ptr<Sprite> sprite;
    float fill = 1; // 0..1 of the rectangle is shown
    FillFrom fillFrom = FillFrom::Left;
    bool keepsShape = false;  // the largest size within the rectangle that doesn't distort the sprite
    bool covers = false;      // keeps its shape, but fills the rectangle: the pivot says which part is seen
    bool tiled = false;       // repeated at its own size instead of stretched
    bool needsSprite = false; // shows nothing without one: a picture that the game is still to bring

    void Build(UiMesh& mesh) override;
    bool LooksDifferent() override;
    bool IsOpaque() const override { return !sprite || sprite->IsOpaque(); }
    LayoutSizes Sizes(int axis) override;

    REFLECT(Image, Graphic, sprite, fill, fillFrom, keepsShape, covers, tiled, needsSprite)

  private:
    std::shared_ptr<Sprite> shownSprite_;
    float shownFill_ = -1;
    int shownFlags_ = 0;
};

} // namespace engine
