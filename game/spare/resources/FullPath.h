#pragma once

#include <memory>
#include <string>

#include "game/resources/ResMgr.h"

namespace game::AssetKit {

// Same as `ResMgr::LoadAssetsAutoRelease`. Despite the name, `path` is relative to "Assets/HotRes/".
template <class T>
std::shared_ptr<T> LoadAssetsAutoReleaseFullPath(const std::string& path) {
    return ResMgr::Instance().LoadAssetsAutoRelease<T>(path);
}

} // namespace game::AssetKit
