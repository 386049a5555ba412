// A temporary folder, deleted together with this object. It is in memory where possible, because the game
// writes each change of the player's data at once, and a disk would slow that down.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

class TemporaryFolder {
  public:
    TemporaryFolder() = default;
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;

    const std::string path = CreateFolder();

  private:
    static std::string CreateFolder() {
        namespace fs = std::filesystem;
        const fs::path memoryFolder = "/dev/shm";
        std::string folder =
            ((fs::is_directory(memoryFolder) ? memoryFolder : fs::temp_directory_path()) / "pellory-XXXXXX")
                .string();
        if (!mkdtemp(folder.data())) throw std::runtime_error(folder + " can't be made");
        return folder;
    }
};
