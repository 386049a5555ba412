// Where a figure's player keeps their data: on the disk of this machine, fresh each time.
#pragma once

#include <filesystem>

#include "engine/services/Application.h"

class DataFolder {
  public:
    DataFolder() {
        std::filesystem::remove_all(path); // a run that was broken off leaves its own
        std::filesystem::create_directories(path);
        engine::Application::SetDataFolder(path);
    }
    ~DataFolder() { std::filesystem::remove_all(path); }
    DataFolder(const DataFolder&) = delete;

    const std::string path = "build/bench-profile";
};
