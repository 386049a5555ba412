// Makes the hunter, or only the hands, nearly transparent, and later restores the original materials.
#pragma once

#include <vector>

#include "engine/render/Renderer.h"
#include "game/core/Common.h"

namespace game {

class SeeThrough {
  public:
    void SetPlayerMaterial(const SceneObject& branch, bool isInvisible);

  private:
    struct OriginalLook {
        Ref<Renderer> renderer;
        std::vector<std::shared_ptr<Material>> materials;
    };
    std::vector<OriginalLook> originalLooks_;
};

} // namespace game
