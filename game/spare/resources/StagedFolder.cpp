#include "game/spare/resources/StagedFolder.h"

#include <filesystem>

#include <fcntl.h>
#include <stdio.h>

namespace fs = std::filesystem;

namespace game {

StagedFolder::StagedFolder(const std::string& folder)
    : replacedFolder_(folder.ends_with('/') ? folder.substr(0, folder.size() - 1) : folder),
      stagingFolder_(replacedFolder_ + ".new/") {
    std::error_code error;
    fs::create_directories(stagingFolder_, error);
}

void StagedFolder::Clear() {
    std::error_code error;
    fs::remove_all(stagingFolder_, error);
    fs::create_directories(stagingFolder_, error);
}

bool StagedFolder::Keep(const std::string& file) const {
    const fs::path from = fs::path(replacedFolder_) / file, to = fs::path(stagingFolder_) / file;
    std::error_code error;
    fs::create_directories(to.parent_path(), error);
    fs::remove(to, error);
    fs::create_hard_link(from, to, error); // needs no disk space
    if (error) fs::copy_file(from, to, error);
    return !error;
}

bool StagedFolder::KeepAll() const {
    std::error_code error;
    if (!fs::exists(replacedFolder_, error)) return true;
    bool areAllKept = true;
    for (fs::recursive_directory_iterator entry(replacedFolder_, error), end; !error && entry != end;
         entry.increment(error)) {
        const std::string file = entry->path().lexically_relative(replacedFolder_).string();
        if (entry->is_regular_file() && !fs::exists(stagingFolder_ + file))
            areAllKept = Keep(file) && areAllKept;
    }
    return areAllKept && !error;
}

bool StagedFolder::Swap() {
    const std::string stagingPath = stagingFolder_.substr(0, stagingFolder_.size() - 1);
    std::error_code error;
    fs::create_directories(replacedFolder_, error);
    if (renameat2(AT_FDCWD, stagingPath.c_str(), AT_FDCWD, replacedFolder_.c_str(), RENAME_EXCHANGE) != 0)
        return false;
    fs::remove_all(stagingPath, error);
    return true;
}

} // namespace game
