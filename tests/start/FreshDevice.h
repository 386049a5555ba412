// A new player's device with everything that the start needs, including the built-in files.
#pragma once

#include <map>

#include "tests/data/Profile.h"
#include "tools/src/authoring/Layouts.h"
#include "tools/src/authoring/PackTexts.h"

class FreshDevice : public Profile {
  public:
    bool hasDamagedLanguages = false;

    // Adds the file "Assets/HotRes/" + `path` to the package.
    void Pack(const std::string& path, const std::string& kind, const std::string& text) {
        std::string manifestFile = folder + "/packaged/manifest.json";
        engine::Manifest manifest;
        FromJson(engine::ReadFile(manifestFile).value(), manifest);
        std::string name = std::to_string(manifest.files.size());
        std::ofstream(folder + "/packaged/" + name) << text;
        manifest.files.push_back({"Assets/HotRes/" + path, kind, name, "", "", 1, {}});
        std::ofstream(manifestFile) << ToJsonText(manifest);
    }

    void Begin() {
        Profile::Begin();
        OpenBuiltIn();
    }
    bool Start() {
        Begin();
        return game::DataMgr::Instance().Init({}).IsDone();
    }

  private:
    // The layouts and texts that the start needs, made from content/ once for all tests of a program.
    static const std::map<std::string, std::string>& GeneratedFiles() {
        static const auto files = [] {
            std::map<std::string, std::string> textsByName;
            tools::Layouts layouts(
                [](const std::string& file) { return engine::ReadFile("content/" + file).value(); },
                [](const std::string&) { return false; });
            for (std::string window : {"UIRoot", "StartLoading"})
                textsByName["/UI/" + window + ".json"] = layouts.Template(window).dump();
            std::vector<game::TableFault> errors;
            for (const auto& [language, text] : game::PackTexts({"content"}, errors))
                textsByName["/Language/" + language + ".json"] = text;
            return textsByName;
        }();
        return files;
    }
    void OpenBuiltIn() {
        namespace fs = std::filesystem;
        std::string builtInFolder = folder + "/builtin";
        fs::copy("content/builtin", builtInFolder,
                 fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        fs::create_directory(builtInFolder + "/Language");
        for (const auto& [name, text] : GeneratedFiles()) std::ofstream(builtInFolder + name) << text;
        if (hasDamagedLanguages)
            for (const auto& file : fs::directory_iterator(builtInFolder + "/Language"))
                fs::resize_file(file.path(), fs::file_size(file.path()) / 2);
        engine::Manifest manifest;
        for (const auto& file : fs::recursive_directory_iterator(builtInFolder)) {
            std::string name = fs::relative(file.path(), builtInFolder);
            if (name.ends_with(".json") && name != "manifest.json")
                manifest.files.push_back(
                    {name, name.starts_with("UI/") ? "template" : "text", name, "", "", 1, {}});
        }
        std::ofstream(builtInFolder + "/manifest.json") << ToJsonText(manifest);
        engine::Assets::OpenBuiltIn(builtInFolder);
    }
};
