// Fades the decorative pictures of a popup in behind its opening, and out with its close.
#pragma once

#include <vector>

#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

class SpriteRenderersDoColor : public engine::Component {
  public:
    void OnCreated() override { Collect(); }
    void Show();
    void Hide();
    REFLECT(SpriteRenderersDoColor, engine::Component, Show, Hide)

  private:
    void Collect(); // and makes them transparent
    void Fade(float alpha);
    std::vector<Ref<Image>> spriteRenderers;
};

} // namespace game
