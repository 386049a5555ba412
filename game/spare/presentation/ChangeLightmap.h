// Loads the baked light of a scene from a folder below "lightmaps/". The folder contains pictures, and the
// text "mapconfig", which describes how they are used:
//
//     light->LoadByName("NewYork", E_LightMapType::Night); // loads "lightmaps/newyork_night"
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
    enum class Kind { Text, Picture };
    // Returns the asset of that name in that folder, or null.
    using LightMapLoadAction =
        std::function<std::shared_ptr<Asset>(const std::string& folder, const std::string& name, Kind)>;
    static std::shared_ptr<Asset> LoadFromRes(const std::string& folder, const std::string& name, Kind kind);

    std::string m_resourceFolder = "LightMapData_1";
    std::shared_ptr<LightingScenarioData> lightingScenariosData; // what `LoadByName(folder)` loaded last
    bool loadOnAwake = false, verbose = false; // without effect: the light is always loaded at the start

    static inline Ref<ChangeLightmap> instance; // any further one destroys itself
    static inline const std::string jsonFileName = "mapconfig.txt";

    // Loads the light and applies it. If the folder doesn't exist, returns null and changes nothing.
    std::shared_ptr<LightingScenarioData>
    LoadByFolder(const std::string& folder, const LightMapLoadAction& loadAsset = LoadFromRes) const;
    void LoadByName(const std::string& folder); // empty = `m_resourceFolder`
    std::shared_ptr<LightingScenarioData> LoadByName(const std::string& scene, E_LightMapType type,
                                                     const LightMapLoadAction& loadAsset = LoadFromRes) const;

    static std::shared_ptr<LightingScenarioData> LoadJsonData(const std::string& folder,
                                                              const LightMapLoadAction& loadAsset);
    static void ApplyNodeInfo(const LightingScenarioData& scenario);
    static void LoadLightProbes(const LightingScenarioData& scenario);
    static void ApplyRendererInfo(const std::vector<LightObjInfo>& infos);
    static void ApplyFogInfo(const LightingScenarioData::FogInfo& fog);

    // For authors: where the folder is on the disk, and the text of a file.
    std::string GetResourcesDirectory() const;
    bool CheckResourcesDirectoryExists() const;
    static std::string GetJsonFile(const std::string& path); // empty if it doesn't exist

    void OnCreated() override;

    REFLECT(ChangeLightmap, Component, m_resourceFolder, loadOnAwake, verbose)
};

// Light map data of scenes, for authors.
class SceneLightConfig : public DataObject {
  public:
    std::vector<SceneInfo> sceneInfo;
    SceneName ReplaceSceneName{};
    SceneAtmosphere ReplaceSceneAtmosphere{};

    // Returns the current light map areas of all objects below the scene's object "model".
    static SceneInfo GetSceneLightData(const SceneInfo& scene);

    REFLECT(SceneLightConfig, void, sceneInfo, ReplaceSceneName, ReplaceSceneAtmosphere)
};

} // namespace game
