// What the index of downloads tells of a file, and how one is asked for.
#pragma once

#include <map>
#include <string>

#include "engine/reflect/Type.h"

namespace game {

struct DownloadInfo {
    std::string assetName; // its name in the folder
    std::string url, path;
    std::string length; // bytes, in digits
    std::string groupAssetName;
    std::string md5;      // upper-case hex
    std::string savePath; // its folder below that of all downloads
    REFLECT(DownloadInfo, void, assetName, url, path, length, groupAssetName, md5, savePath)
};

// By platform, category, sub-category and name.
using DownloadCategory = std::map<std::string, std::map<std::string, DownloadInfo>>;
using DownloadIndex = std::map<std::string, std::map<std::string, DownloadCategory>>;

struct DownloadParam {
    std::string category, subCategory, assetName;
};

enum class DownloadPriorty { Queue, High }; // behind those that wait, or before them

} // namespace game
