#include "game/resources/ResMgr.h"

#include <algorithm>

#include "engine/assets/Fetching.h"
#include "engine/base/Guard.h"
#include "engine/frame/Timers.h"
#include "engine/services/Settings.h"
#include "engine/ui/painting/SpriteAtlas.h"
#include "game/core/GameDebug.h"
#include "game/resources/updates/ResHotUpdate.h"

namespace game::AssetKit {

namespace {

constexpr const char* kAssetRoot = "Assets/HotRes/";
constexpr const char* kCommonAtlas = "UI/NewHuntUI/SpriteAtlas-Common";
constexpr float kDownloadRetrySeconds = 3;

} // namespace

AsyncProcess ResMgr::Init(AsyncProcess process) {
    process.Reset();
    StartCoroutine(PrepareAssets(process));
    return process;
}

// If the server doesn't answer, or sends invalid data, the package stays as it is.
Routine ResMgr::UpdatePackage() {
    GameDebug::Log("初始化资源成功1");
    ResHotUpdate::OpenLastUpdate();
    GameDebug::Log("初始化资源成功2");
    co_await ResHotUpdate::UpdatePackageManifest();
}

Routine ResMgr::PrepareAssets(AsyncProcess process) {
    Fetching::SetServerAddress(RemoteServices().GetRemoteMainURL(""));
    if (Settings::Text("assets.mode") == "host") try {
            co_await UpdatePackage();
        } catch (...) {
            LogCaught("an update of the package", nullptr);
        }
    auto atlas = Assets::LoadAsync<SpriteAtlas>(FullPath(kCommonAtlas));
    co_await atlas;
    if (atlas->Result()) permanentAssets_.insert(atlas->Result());
    process.SetComplete();
}

std::shared_ptr<SceneLoad> ResMgr::AsyncLoadScene(const std::string& path) {
    return Assets::LoadScene(FullPath(path), true);
}

std::shared_ptr<AssetDownload> ResMgr::DownloaderByTags(const std::vector<std::string>& tags) {
    auto download = Assets::DownloadByTags(tags);
    download->onDone.Add([weakDownload = std::weak_ptr(download)](AssetDownload& endedDownload) {
        if (endedDownload.State() == AssetDownload::Status::Succeeded) return;
        After(kDownloadRetrySeconds, engine::Clock::Real, [weakDownload] {
            if (auto activeDownload = weakDownload.lock()) activeDownload->Begin();
        });
    });
    return download;
}

bool ResMgr::NeedsDownload(std::shared_ptr<AssetDownload>& download, const std::vector<std::string>& tags) {
    if (!download) {
        download = DownloaderByTags(tags);
        if (download->FileCount() > 0) download->Begin();
    }
    return download->FileCount() > 0 && download->State() != AssetDownload::Status::Succeeded;
}

std::string ResMgr::FullPath(const std::string& path) {
    std::string fullPath = kAssetRoot + path;
    std::ranges::replace(fullPath, '\\', '/');
    return fullPath;
}
void ResMgr::LogPath(const std::string& path) {
    GameDebug::Log("Resource Load path=" + FullPath(path));
}

} // namespace game::AssetKit
