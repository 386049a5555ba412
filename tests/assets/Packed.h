// A temporary package made of a few texts.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <thread>

#include "engine/assets/AddPackage.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Package.h"
#include "engine/frame/Runtime.h"
#include "engine/reflect/Json.h"

class Packed {
  public:
    engine::Runtime runtime;

    // `defaultKind`: the asset kind of the files whose extension doesn't tell it.
    explicit Packed(const std::map<std::string, std::string>& files, const char* defaultKind = "template") {
        Write(files, folder_, defaultKind);
        engine::Assets::Open(folder_);
    }
    ~Packed() { std::filesystem::remove_all(folder_); }

    // Puts another package on top and returns its folder.
    std::string Add(const std::map<std::string, std::string>& files) {
        const std::string folder = folder_ + "/above";
        std::filesystem::create_directory(folder);
        Write(files, folder, "template");
        engine::AddPackage(folder);
        return folder;
    }

    // Runs frames until `isOver` returns true, 1000 at most. Returns whether it did.
    template <class F>
    bool Frames(F&& isOver) {
        for (int i = 0; i < 1000 && !isOver(); ++i) {
            runtime.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isOver();
    }
    const std::string& Folder() const { return folder_; }

  private:
    static void Write(const std::map<std::string, std::string>& files, const std::string& folder,
                      const char* defaultKind) {
        engine::Manifest manifest;
        for (const auto& [location, text] : files) {
            std::string fileName = std::to_string(manifest.files.size());
            std::ofstream(folder + "/" + fileName) << text;
            std::string type = location.ends_with(".txt")   ? "text"
                               : location.ends_with(".png") ? "sprite"
                                                            : defaultKind;
            manifest.files.push_back(
                {location, type, fileName, "", "", static_cast<int64_t>(text.size()), {"Hunt"}});
        }
        std::ofstream(folder + "/manifest.json") << ToJsonText(manifest);
    }
    static std::string MakeFolder() {
        std::string path = (std::filesystem::temp_directory_path() / "package-XXXXXX").string();
        return mkdtemp(path.data()) ? path : "";
    }
    std::string folder_ = MakeFolder();
};
