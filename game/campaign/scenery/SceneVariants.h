// Makes props that several lands share look different on some of them.
#pragma once

#include <memory>
#include <vector>

#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"
#include "game/core/SceneName.h"

namespace game {

class ScenesMaterialModifier : public Component {
  public:
    struct Look {
        SceneName scene{};
        std::shared_ptr<Material> material;
        REFLECT(Look, void, scene, material)
    };
    std::vector<Look> config;
    void OnStarted() override;
    REFLECT(ScenesMaterialModifier, Component, config)
};

class ScenesModelModifier : public Component {
  public:
    std::vector<Ref<SceneObject>> config; // named after lands; shows the one for the current land
    void OnStarted() override;
    REFLECT(ScenesModelModifier, Component, config)
};

} // namespace game
