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
        std::error_code none;
        std::filesystem::remove_all(path, none);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;

    const std::string path = Make();

  private:
    static std::string Make() {
        namespace fs = std::filesystem;
        const fs::path memory = "/dev/shm";
        std::string name =
            ((fs::is_directory(memory) ? memory : fs::temp_directory_path()) / "pellory-XXXXXX").string();
        if (!mkdtemp(name.data())) throw std::runtime_error(name + " can't be made");
        return name;
    }
};
