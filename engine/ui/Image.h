// Shows a sprite, or a plain rectangle without one.
#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/layout/LayoutElement.h"

namespace engine {

// The side from which a partly filled image grows.
REFLECT_ENUM(FillFrom, Left, Right, Bottom, Top)

class Image : public Graphic, public LayoutSource {
  public:
    std::shared_ptr<Sprite> sprite;
    float fill = 1; // visible share of the rectangle, 0..1
    FillFrom fillFrom = FillFrom::Left;
    bool keepsShape = false;  // fits the sprite into the rectangle without distorting it
    bool covers = false;      // covers the whole rectangle undistorted; what sticks out depends on the pivot
    bool tiled = false;       // repeated at its own size instead of stretched
    bool needsSprite = false; // invisible without a sprite; for pictures that the game sets later

    void Build(UiMesh& mesh) override;
    bool LooksDifferent() override;
    bool IsOpaque() const override { return !sprite || sprite->IsOpaque(); }
    LayoutSizes Sizes(int axis) override;

    REFLECT(Image, Graphic, sprite, fill, fillFrom, keepsShape, covers, tiled, needsSprite)

  private:
    // The sprite, the fill and the other settings at the last `Build`.
    std::shared_ptr<Sprite> shownSprite_;
    float shownFill_ = -1;
    int shownSettings_ = 0;
};

} // namespace engine
