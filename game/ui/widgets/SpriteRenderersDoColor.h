// Fades in the decorative pictures of a popup shortly after it opens, and fades them out when it closes. The
// popup's layout names them:
//
//     "view": "SpriteRenderersDoColor", "refs": {"spriteRenderers": ["Glyph"]}
#pragma once

#include <vector>

#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

class SpriteRenderersDoColor : public Component {
  public:
    std::vector<Ref<Image>> spriteRenderers;

    void OnCreated() override; // makes the pictures transparent
    void Show() { FadePictures(1); }
    void Hide() { FadePictures(0); }
    void ShowSprite(); // waits for the menu's background scene, then shows the whole node
    REFLECT(SpriteRenderersDoColor, Component, spriteRenderers, Show, Hide, ShowSprite)

  private:
    void FadePictures(float alpha);
};

} // namespace game
