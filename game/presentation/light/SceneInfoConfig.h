// The look of a scene at one time of day. Each is a template of its own, such as
// "SceneLightConfig/Hunt/Hunt_Dusk" for the scene "Hunt" and the atmosphere "Dusk".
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

// Where an object's baked light is in the light maps.
struct MeshRendererLightmap {
    int lightmapIndex = -1;
    Vector4 lightmapScaleOffset{1, 1, 0, 0};
    float scaleInLightmap = 1; // resolution factor of the baking
    std::string path;          // path of the object from the scene's root
    REFLECT(MeshRendererLightmap, void, lightmapIndex, lightmapScaleOffset, scaleInLightmap, path)
};

struct SceneInfo {
    SceneName sceneName{};
    SceneAtmosphere Atmosphere{};
    std::vector<std::shared_ptr<Texture>> Lightmaps;
    std::shared_ptr<Material> Sky; // null: the scene has its own sky
    Color fogColor;
    Fog fogMode = Fog::Valley;
    float fogStartDistance = 0, fogEndDistance = 0, fogDensity = 0;
    std::shared_ptr<LightProbes> LightProbes;
    std::vector<MeshRendererLightmap> MeshRendererLightmaps;
    REFLECT(SceneInfo, void, sceneName, Atmosphere, Lightmaps, Sky, fogColor, fogMode, fogStartDistance,
            fogEndDistance, fogDensity, LightProbes, MeshRendererLightmaps)
};

class SceneInfoConfig : public Component {
  public:
    SceneInfo sceneInfo;
    void TestChangLight() const; // applies it at once, for previews
    REFLECT(SceneInfoConfig, Component, sceneInfo)
};

// The mesh for which an object's light was baked. It replaces the object's own mesh when the light maps are
// assigned, but only if the object's parent has this component, too.
class RecordGridInformation : public Component {
  public:
    std::shared_ptr<Mesh> mesh;
    REFLECT(RecordGridInformation, Component, mesh)
};

} // namespace game
