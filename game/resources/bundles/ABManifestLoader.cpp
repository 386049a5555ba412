#include "game/resources/bundles/ABManifestLoader.h"

#include <algorithm>

#include <nlohmann/json.hpp>

#include "engine/reflect/Json.h"
#include "game/core/GameDebug.h"
#include "game/resources/HUtils.h"

namespace game {

std::vector<std::string> BundleManifest::GetAllDependencies(const std::string& bundle) const {
    std::vector<std::string> bundleNames{bundle};
    for (size_t i = 0; i < bundleNames.size(); ++i)
        if (const auto found = bundles.find(bundleNames[i]); found != bundles.end())
            for (const std::string& dependency : found->second)
                if (std::ranges::find(bundleNames, dependency) == bundleNames.end())
                    bundleNames.push_back(dependency);
    bundleNames.erase(bundleNames.begin());
    return bundleNames;
}

Routine ABManifestLoader::LoadManifestFile() {
    const std::string path = HUtils::DataPathWithPlatform() + HUtils::GetPlatform();
    GameDebug::Log(path);
    co_await NextFrame();
    _abReadManifest = AssetBundle::Open(path);
    if (!_abReadManifest) co_return GameDebug::LogError("ERROR:初始化AB资源信息出错！！！");
    _manifestObj = nullptr;
    if (auto text = std::dynamic_pointer_cast<TextAsset>(_abReadManifest->Load("BundleManifest"))) try {
            auto manifest = std::make_unique<BundleManifest>();
            manifest->bundles = ParseJson(text->text).get<decltype(manifest->bundles)>();
            _manifestObj = std::move(manifest);
        } catch (const std::exception& error) {
            GameDebug::LogError(path + ": " + error.what());
        }
    _isLoadFinish = true;
    _abReadManifest->Unload(false);
    _abReadManifest = nullptr;
    for (const auto& onLoaded : std::exchange(OnFinish, {})) onLoaded();
}

ABManifestLoader& ABManifestLoader::SetFinish(std::function<void()> onLoaded) {
    OnFinish.push_back(std::move(onLoaded));
    return *this;
}

const BundleManifest* ABManifestLoader::GetABManifestObj() const {
    if (_isLoadFinish && !_manifestObj) GameDebug::LogError("ERROR：null");
    return _manifestObj.get();
}

std::vector<std::string> ABManifestLoader::RetrivaAllAssetName(const std::string& bundle) const {
    if (!_manifestObj || bundle.empty()) return {};
    return _manifestObj->GetAllDependencies(bundle);
}

void ABManifestLoader::Dispose() {
    if (_abReadManifest) _abReadManifest->Unload(true);
    _abReadManifest = nullptr;
}

} // namespace game
