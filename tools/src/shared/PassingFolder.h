// A folder that goes with its owner. It lies in memory where there is such a place: each change of a player's
// data is written at once, and nobody has to wait for a disk.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

class PassingFolder {
  public:
    PassingFolder() = default;
    ~PassingFolder() {
        std::error_code none;
        std::filesystem::remove_all(path, none);
    }
    PassingFolder(const PassingFolder&) = delete;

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
