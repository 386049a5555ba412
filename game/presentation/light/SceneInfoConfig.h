// How a scene looks at one time of day. Each has a template of its own at "SceneLightConfig/" + scene + "/" +
// scene + "_" + atmosphere, "SceneLightConfig/Hunt/Hunt_Dusk".
#pragma once

#include <string>
#include <vector>

#include "engine/render/Environment.h"
#include "engine/render/models/Mesh.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/core/SceneName.h"
#include "game/data/levels/LevelEnums.h"

namespace game {

// Where the light that was baked for one thing lies.
struct MeshRendererLightmap {
    int lightmapIndex = -1;
    Vector4 lightmapScaleOffset{1, 1, 0, 0};
    float scaleInLightmap = 1; // how finely it was baked
    std::string path;          // of its object, from the scene's root
    REFLECT(MeshRendererLightmap, void, lightmapIndex, lightmapScaleOffset, scaleInLightmap, path)
};

struct SceneInfo {
    SceneName sceneName{};
    SceneAtmosphere Atmosphere{};
    std::vector<std::shared_ptr<engine::Texture>> Lightmaps;
    std::shared_ptr<Material> Sky; // none: the place brings a sky of its own
    Color fogColor;
    Fog fogMode = Fog::Valley;
    float fogStartDistance = 0, fogEndDistance = 0, fogDensity = 0;
    std::shared_ptr<engine::LightProbes> LightProbes;
    std::vector<MeshRendererLightmap> MeshRendererLightmaps;
    REFLECT(SceneInfo, void, sceneName, Atmosphere, Lightmaps, Sky, fogColor, fogMode, fogStartDistance,
            fogEndDistance, fogDensity, LightProbes, MeshRendererLightmaps)
};

class SceneInfoConfig : public Component {
  public:
    SceneInfo sceneInfo;
    void TestChangLight() const; // at once, for who authors it
    REFLECT(SceneInfoConfig, Component, sceneInfo)
};

// On an object and its parent: the object was baked with this mesh, and wears it from then on.
class RecordGridInformation : public Component {
  public:
    std::shared_ptr<engine::Mesh> mesh;
    REFLECT(RecordGridInformation, Component, mesh)
};

} // namespace game
