// Where a figure's player keeps their data: on the disk of this machine, fresh each time.
#pragma once

#include <filesystem>

#include "engine/services/Application.h"

class DataFolder {
  public:
    DataFolder() {
        std::filesystem::remove_all(path_); // a run that was broken off leaves its own
        std::filesystem::create_directories(path_);
        engine::Application::SetDataFolder(path_);
    }
    ~DataFolder() { std::filesystem::remove_all(path_); }
    DataFolder(const DataFolder&) = delete;

  private:
    const std::string path_ = "build/bench-profile";
};
