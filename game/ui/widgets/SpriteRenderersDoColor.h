// Fades the decorative pictures of a popup in behind its opening, and out with its close. The popup's layout
// names them: "view": "SpriteRenderersDoColor", "refs": {"spriteRenderers": ["Glyph"]}
#pragma once

#include <vector>

#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

class SpriteRenderersDoColor : public engine::Component {
  public:
    std::vector<Ref<Image>> spriteRenderers;

    void OnCreated() override; // they begin transparent
    void Show() { Fade(1); }
    void Hide() { Fade(0); }
    void ShowSprite(); // the whole node, once the menu's background scene is there
    REFLECT(SpriteRenderersDoColor, engine::Component, spriteRenderers, Show, Hide, ShowSprite)

  private:
    void Fade(float alpha);
};

} // namespace game
