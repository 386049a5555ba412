#include "game/presentation/light/SceneInfoConfig.h"

#include "engine/scene/World.h"
#include "game/core/FormatText.h"
#include "game/presentation/light/ChangeSceneLighting.h"

namespace game {

REGISTER_COMPONENT(SceneInfoConfig)
REGISTER_COMPONENT(RecordGridInformation)

void SceneInfoConfig::TestChangLight() const {
    ChangeSceneLighting::Apply(sceneInfo);
    ChangeSceneLighting::SetMeshRenderer(sceneInfo);
    if (const Ref<SceneObject> buildings = Find(FormatText("{0}_Building_static", sceneInfo.sceneName)))
        if (const Ref<SceneObject> lampStrings = buildings->Child("dengdai"))
            lampStrings->SetActive(BasicAtmosphere(sceneInfo.Atmosphere) != SceneAtmosphere::Morn);
}

} // namespace game
