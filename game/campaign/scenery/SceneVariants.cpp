#include "game/campaign/scenery/SceneVariants.h"

#include "engine/render/Renderer.h"
#include "game/core/FormatText.h"
#include "game/world/SceneController.h"

namespace game {

REGISTER_COMPONENT(ScenesMaterialModifier)
REGISTER_COMPONENT(ScenesModelModifier)

void ScenesMaterialModifier::OnStarted() {
    const GameScene* here = SceneController::Instance().CurrentScene;
    Ref<Renderer> seen = Get<Renderer>();
    if (!here || !seen) return;
    for (const Look& look : config)
        if (look.scene == here->name && look.material) seen->SetMaterial(look.material);
}

void ScenesModelModifier::OnStarted() {
    const GameScene* here = SceneController::Instance().CurrentScene;
    for (const Ref<SceneObject>& model : config)
        if (here && model && model->name == ToText(here->name)) model->SetActive(true);
}

} // namespace game
