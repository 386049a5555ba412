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

void Write(const std::string& path, const std::string& bytes) {
    fs::create_directories(fs::path(path).parent_path());
    if (!engine::WriteFile(path, bytes)) throw std::runtime_error(path + " can't be written");
}

} // namespace

void HoldBack(const std::string& package, const std::vector<std::string>& tags, const std::string& into) {
    const auto all = engine::Package::Open(package);
    if (!all) throw std::runtime_error("there is no package in " + package);
    std::set<std::string> held;
    engine::Json index;
    std::string shipped;
    for (const engine::PackedFile& file : all->Files()) {
        const auto tag = std::find_first_of(file.tags.begin(), file.tags.end(), tags.begin(), tags.end());
        if (file.in.empty() && tag != file.tags.end()) {
            held.insert(file.file);
            const fs::path path = file.file;
            index["Android"][*tag][path.parent_path()][path.filename()] = {
                {"assetName", path.filename()},
                {"url", game::HConstant::LOCALE_ASSETS_BUNDLE_URL() + "Android/" + file.file},
                {"length", std::to_string(file.size)},
                {"md5", game::GameUtil::GetFileMD5(package + "/" + file.file)},
                {"savePath", "Android/" + path.parent_path().string()}};
        } else if (file.in.empty()) {
            shipped += file.file + "|" + file.hash + "\n";
        }
    }
    fs::remove_all(into);
    for (const auto& entry : fs::recursive_directory_iterator(package)) {
        const fs::path name = entry.path().lexically_relative(package), to = into / name;
        if (!entry.is_regular_file() || held.contains(name)) continue;
        fs::create_directories(to.parent_path());
        fs::copy_file(entry.path(), to);
    }
    Write(into + "/Config/ANDROID_ResInfo.json", index.dump(1));
    Write(into + "/" + game::HConstant::FIRST_PACKAGE_FILE_LIST, shipped);
    Write(into + "/" + game::HConstant::VERSION_TXT, game::HConstant::VERSION_TXT);
}

} // namespace pack
