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
    _manifestBundle = AssetBundle::Open(path);
    if (!_manifestBundle) co_return GameDebug::LogError("ERROR:初始化AB资源信息出错！！！");
    _manifest = nullptr;
    if (auto text = std::dynamic_pointer_cast<TextAsset>(_manifestBundle->Load("BundleManifest"))) try {
            auto manifest = std::make_unique<BundleManifest>();
            manifest->bundles = ParseJson(text->text).get<decltype(manifest->bundles)>();
            _manifest = std::move(manifest);
        } catch (const std::exception& error) {
            GameDebug::LogError(path + ": " + error.what());
        }
    _isLoaded = true;
    _manifestBundle->Unload(false);
    _manifestBundle = nullptr;
    for (const auto& action : std::exchange(finishCallbacks, {})) action();
}

ABManifestLoader& ABManifestLoader::SetFinish(std::function<void()> action) {
    finishCallbacks.push_back(std::move(action));
    return *this;
}

const BundleManifest* ABManifestLoader::GetABManifestObj() const {
    if (_isLoaded && !_manifest) GameDebug::LogError("ERROR：null");
    return _manifest.get();
}

std::vector<std::string> ABManifestLoader::RetrivaAllAssetName(const std::string& bundle) const {
    if (!_manifest || bundle.empty()) return {};
    return _manifest->GetAllDependencies(bundle);
}

void ABManifestLoader::Dispose() {
    if (_manifestBundle) _manifestBundle->Unload(true);
    _manifestBundle = nullptr;
}

} // namespace game
