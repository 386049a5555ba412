// Another way to light a scene with light that was baked: a folder "lightmaps/…" with pictures and the text
// "mapconfig", which says how they are used.
//
//     light->LoadByName("NewYork", E_LightMapType::Night); // of "lightmaps/newyork_night"
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/presentation/light/SceneInfoConfig.h"
#include "game/spare/presentation/LightMapType.h"
#include "game/spare/presentation/LightingScenarioData.h"

namespace game {

class ChangeLightmap : public Component {
  public:
    // Gives the asset of that folder and name, or none.
    enum class Kind { Text, Picture };
    using LightMapLoadAction =
        std::function<std::shared_ptr<Asset>(const std::string& folder, const std::string& name, Kind)>;
    static std::shared_ptr<Asset> LoadFromRes(const std::string& folder, const std::string& name, Kind kind);

    std::string m_resourceFolder = "LightMapData_1";
    std::shared_ptr<LightingScenarioData> lightingScenariosData; // what was loaded last
    bool loadOnAwake = false, verbose = false;

    static inline Ref<ChangeLightmap> instance; // a second one goes at once
    static inline const std::string jsonFileName = "mapconfig.txt";

    // Load and apply. A missing folder changes nothing.
    std::shared_ptr<LightingScenarioData> LoadByFolder(const std::string& folder,
                                                       const LightMapLoadAction& load = LoadFromRes) const;
    void LoadByName(const std::string& folder); // empty: the one that is set
    std::shared_ptr<LightingScenarioData> LoadByName(const std::string& scene, E_LightMapType type,
                                                     const LightMapLoadAction& load = LoadFromRes) const;

    static std::shared_ptr<LightingScenarioData> LoadJsonData(const std::string& folder,
                                                              const LightMapLoadAction& load);
    static void ApplyNodeInfo(const LightingScenarioData& scenario);
    static void LoadLightProbes(const LightingScenarioData& scenario);
    static void ApplyRendererInfo(const std::vector<LightObjInfo>& infos);
    static void ApplyFogInfo(const LightingScenarioData::FogInfo& fog);

    // Where an author keeps the folder, and reads its text.
    std::string GetResourcesDirectory() const;
    bool CheckResourcesDirectoryExists() const;
    static std::string GetJsonFile(const std::string& path); // empty when there is none

    void OnCreated() override;

    REFLECT(ChangeLightmap, Component, m_resourceFolder, loadOnAwake, verbose)
};

// What an author keeps of a scene's lights.
class SceneLightConfig : public engine::DataObject {
  public:
    std::vector<SceneInfo> sceneInfo;
    SceneName ReplaceSceneName{};
    SceneAtmosphere ReplaceSceneAtmosphere{};

    // Where the light of all that stands below the scene's object "model" lies now.
    static SceneInfo GetSceneLightData(const SceneInfo& of);

    REFLECT(SceneLightConfig, void, sceneInfo, ReplaceSceneName, ReplaceSceneAtmosphere)
};

} // namespace game
