#include "game/campaign/scenery/SceneVariants.h"

#include "engine/render/Renderer.h"
#include "game/core/FormatText.h"
#include "game/world/SceneController.h"

namespace game {

REGISTER_COMPONENT(ScenesMaterialModifier)
REGISTER_COMPONENT(ScenesModelModifier)

void ScenesMaterialModifier::OnStarted() {
    const GameScene* currentScene = SceneController::Instance().CurrentScene;
    Ref<Renderer> renderer = Get<Renderer>();
    if (!currentScene || !renderer) return;
    for (const Look& variant : config)
        if (variant.scene == currentScene->name && variant.material) renderer->SetMaterial(variant.material);
}

void ScenesModelModifier::OnStarted() {
    const GameScene* currentScene = SceneController::Instance().CurrentScene;
    for (const Ref<SceneObject>& model : config)
        if (currentScene && model && model->name == ToText(currentScene->name)) model->SetActive(true);
}

} // namespace game
