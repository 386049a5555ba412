// An entry of the download index, and the parameters of a download.
#pragma once

#include <map>
#include <string>

#include "engine/reflect/Type.h"

namespace game {

struct DownloadInfo {
    std::string assetName; // the file's name on the device
    std::string url, path;
    std::string length; // in bytes
    std::string groupAssetName;
    std::string md5;      // upper-case hex
    std::string savePath; // relative to the folder for downloads
    REFLECT(DownloadInfo, void, assetName, url, path, length, groupAssetName, md5, savePath)
};

// By subcategory and name.
using DownloadCategory = std::map<std::string, std::map<std::string, DownloadInfo>>;
// By platform and category.
using DownloadIndex = std::map<std::string, std::map<std::string, DownloadCategory>>;

struct DownloadParam {
    std::string category, subCategory, assetName;
};

enum class DownloadPriorty { Queue, High }; // at the end or at the front of the queue

} // namespace game
