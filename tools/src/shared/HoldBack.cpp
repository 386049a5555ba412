#include "tools/src/shared/HoldBack.h"

#include <algorithm>
#include <filesystem>
#include <set>
#include <stdexcept>

#include <nlohmann/json.hpp>

#include "engine/assets/Package.h"
#include "engine/base/Files.h"
#include "engine/reflect/Json.h"
#include "game/core/FileTools.h"
#include "game/resources/HConstant.h"

namespace fs = std::filesystem;

namespace pack {

namespace {

void WriteFileOrThrow(const std::string& path, const std::string& bytes) {
    fs::create_directories(fs::path(path).parent_path());
    if (!engine::WriteFile(path, bytes)) throw std::runtime_error(path + " can't be written");
}

} // namespace

void HoldBack(const std::string& packageFolder, const std::vector<std::string>& heldBackTags,
              const std::string& targetFolder) {
    const auto package = engine::Package::Open(packageFolder);
    if (!package) throw std::runtime_error("there is no package in " + packageFolder);
    std::set<std::string> heldBackFiles;
    engine::Json downloadIndex;
    std::string shippedFileList;
    for (const engine::PackedFile& file : package->Files()) {
        const auto matchingTag =
            std::find_first_of(file.tags.begin(), file.tags.end(), heldBackTags.begin(), heldBackTags.end());
        if (file.in.empty() && matchingTag != file.tags.end()) {
            heldBackFiles.insert(file.file);
            const fs::path path = file.file;
            downloadIndex["Android"][*matchingTag][path.parent_path()][path.filename()] = {
                {"assetName", path.filename()},
                {"url", game::HConstant::LOCALE_ASSETS_BUNDLE_URL() + "Android/" + file.file},
                {"length", std::to_string(file.size)},
                {"md5", game::GameUtil::GetFileMD5(packageFolder + "/" + file.file)},
                {"savePath", "Android/" + path.parent_path().string()}};
        } else if (file.in.empty()) {
            shippedFileList += file.file + "|" + file.hash + "\n";
        }
    }
    fs::remove_all(targetFolder);
    for (const auto& entry : fs::recursive_directory_iterator(packageFolder)) {
        const fs::path relativePath = entry.path().lexically_relative(packageFolder),
                       targetPath = targetFolder / relativePath;
        if (!entry.is_regular_file() || heldBackFiles.contains(relativePath)) continue;
        fs::create_directories(targetPath.parent_path());
        fs::copy_file(entry.path(), targetPath);
    }
    WriteFileOrThrow(targetFolder + "/Config/ANDROID_ResInfo.json", downloadIndex.dump(1));
    WriteFileOrThrow(targetFolder + "/" + game::HConstant::FIRST_PACKAGE_FILE_LIST, shippedFileList);
    WriteFileOrThrow(targetFolder + "/" + game::HConstant::VERSION_TXT, game::HConstant::VERSION_TXT);
}

} // namespace pack
