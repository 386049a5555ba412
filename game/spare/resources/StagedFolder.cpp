#include "game/spare/resources/StagedFolder.h"

#include <filesystem>

#include <fcntl.h>
#include <stdio.h>

namespace fs = std::filesystem;

namespace game {

StagedFolder::StagedFolder(const std::string& folder)
    : folder_(folder.ends_with('/') ? folder.substr(0, folder.size() - 1) : folder),
      stage_(folder_ + ".new/") {
    std::error_code error;
    fs::create_directories(stage_, error);
}

void StagedFolder::Empty() {
    std::error_code error;
    fs::remove_all(stage_, error);
    fs::create_directories(stage_, error);
}

bool StagedFolder::Keep(const std::string& file) const {
    const fs::path from = fs::path(folder_) / file, to = fs::path(stage_) / file;
    std::error_code error;
    fs::create_directories(to.parent_path(), error);
    fs::remove(to, error);
    fs::create_hard_link(from, to, error); // needs no disk space
    if (error) fs::copy_file(from, to, error);
    return !error;
}

bool StagedFolder::KeepAll() const {
    std::error_code error;
    if (!fs::exists(folder_, error)) return true;
    bool all = true;
    for (fs::recursive_directory_iterator each(folder_, error), end; !error && each != end;
         each.increment(error)) {
        const std::string file = each->path().lexically_relative(folder_).string();
        if (each->is_regular_file() && !fs::exists(stage_ + file)) all = Keep(file) && all;
    }
    return all && !error;
}

bool StagedFolder::Swap() {
    const std::string fresh = stage_.substr(0, stage_.size() - 1);
    std::error_code error;
    fs::create_directories(folder_, error);
    if (renameat2(AT_FDCWD, fresh.c_str(), AT_FDCWD, folder_.c_str(), RENAME_EXCHANGE) != 0) return false;
    fs::remove_all(fresh, error);
    return true;
}

} // namespace game
