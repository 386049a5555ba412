// The folder for the player's data in a benchmark. It is on disk, empty at first, and deleted afterwards.
#pragma once

#include <filesystem>

#include "engine/services/Application.h"

class DataFolder {
  public:
    DataFolder() {
        std::filesystem::remove_all(path); // may be left over from an interrupted run
        std::filesystem::create_directories(path);
        engine::Application::SetDataFolder(path);
    }
    ~DataFolder() { std::filesystem::remove_all(path); }
    DataFolder(const DataFolder&) = delete;

    const std::string path = "build/bench-profile";
};
