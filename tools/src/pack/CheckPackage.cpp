// Loads every file of the package as the game would, and collects the errors that are logged meanwhile.

#include <algorithm>
#include <filesystem>
#include <mutex>

#include "engine/assets/AddPackage.h"
#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

// If the line begins with an asset's location, replaces that with the path of the source file.
std::string WithSourcePath(const std::string& line, const Packer& packer) {
    std::string location = line.substr(0, line.find(':')), message = line.substr(location.size());
    bool isPackaged = location.starts_with(kPackagePrefix);
    std::string sourceFile = packer.ContentPath(
        isPackaged ? "package/" + location.substr(kPackagePrefix.size()) : "builtin/" + location);
    return std::filesystem::is_regular_file(sourceFile) ? sourceFile + message : line;
}

} // namespace

std::vector<std::string> CheckPackage(const Packer& packer) {
    std::vector<std::string> faults;
    std::mutex faultsMutex;
    bool wasLogEnabled = engine::Log::Writing();
    engine::Log::SetWriting(false);
    int listenerID = engine::Log::Listen([&](const engine::Log::Line& line) {
        if (line.level != engine::LogLevel::Error) return;
        std::lock_guard lock(faultsMutex);
        std::string fault = WithSourcePath(line.text, packer);
        if (std::ranges::find(faults, fault) == faults.end()) faults.push_back(fault);
    });
    {
        engine::Runtime runtime;
        const std::string packageFolder = packer.packageFolder, builtInFolder = packageFolder + "/builtin";
        // Opens all packages before the first load, as the game does. Built-in assets may refer to packaged
        // ones.
        engine::Assets::OpenAll("build/package");
        if (!packer.IsShipped()) engine::AddPackage(packageFolder);
        for (const std::string& folder : {builtInFolder, packageFolder}) {
            auto package = engine::Package::Open(folder);
            if (!package) continue;
            for (const engine::PackedFile& file : package->Files())
                for (const engine::AssetKind& kind : engine::AssetKind::All()) {
                    if (kind.name != file.type) continue;
                    auto asset = folder == builtInFolder
                                     ? engine::Assets::LoadBuiltIn(file.location, kind.type)
                                     : engine::Assets::Load(file.location, kind.type);
                    if (!asset) engine::Log::Error(file.location + ": can't be loaded as " + kind.name);
                }
        }
        for (ContentCheck check : Checks())
            for (const std::string& fault : check(packer)) engine::Log::Error(fault);
        engine::Assets::UnloadUnused();
    }
    engine::Log::Unlisten(listenerID);
    engine::Log::SetWriting(wasLogEnabled);
    return faults;
}

} // namespace pack
