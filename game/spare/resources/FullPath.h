#pragma once

#include <memory>
#include <string>

#include "game/resources/ResMgr.h"

namespace game::AssetKit {

// As `ResMgr::LoadAssetsAutoRelease`: for all its name, the path begins below "Assets/HotRes/".
template <class T>
std::shared_ptr<T> LoadAssetsAutoReleaseFullPath(const std::string& path) {
    return ResMgr::Instance().LoadAssetsAutoRelease<T>(path);
}

} // namespace game::AssetKit
