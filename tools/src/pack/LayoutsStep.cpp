// Packs the window layouts as templates.

#include <filesystem>
#include <set>

#include <fmt/format.h>

#include "engine/scene/Component.h"
#include "game/data/GameEncryption.h"
#include "tools/src/authoring/Layouts.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

// Returns a hash of all component classes with their fields and methods. Layouts are checked against them, so
// they have to be packed again when a class changes.
std::string ClassesHash() {
    std::string classDescriptions;
    for (const engine::ComponentType* type : engine::ComponentType::All()) {
        classDescriptions += type->name + "(";
        for (const engine::Field& field : type->record().fields)
            classDescriptions += field.name + ":" + field.type->name + ",";
        for (const engine::Method& method : type->record().methods) classDescriptions += method.name + ",";
    }
    return game::GameEncryption::GetSHA256(classDescriptions);
}

void PackLayouts(Packer& packer) {
    const std::vector<std::string> layoutFiles = packer.Files("interface/layouts", ".json");
    std::vector<std::string> inputs = packer.AllFiles("interface/layouts", ".json");
    inputs.push_back("content/builtin/Config/Colors.json");
    std::set<std::string> pictureLocations; // without extension
    std::string picturePaths;
    for (const std::string& path : packer.AllFiles("package/UI")) {
        const size_t start = path.find("/package/UI/") + 9;
        pictureLocations.insert(std::string(kPackagePrefix) + path.substr(start, path.rfind('.') - start));
        picturePaths += path;
    }
    PackJob job("layouts", inputs,
                [pictureLocations, layoutFiles, contentFolders = packer.contentFolders](PackJob& self) {
                    // Returns the path in the last folder that has the file.
                    auto pathOf = [&](const std::string& file) {
                        for (size_t i = contentFolders.size(); i-- > 1;)
                            if (std::filesystem::exists(contentFolders[i] + "/" + file))
                                return contentFolders[i] + "/" + file;
                        return contentFolders[0] + "/" + file;
                    };
                    tools::Layouts layouts(
                        [&](const std::string& file) { return self.Read(pathOf(file)); },
                        [&](const std::string& location) { return pictureLocations.contains(location); });
                    for (const std::string& path : layoutFiles) {
                        std::string windowName = path.substr(path.rfind('/') + 1);
                        windowName.resize(windowName.size() - 5);
                        if (windowName == "shared") continue;
                        try {
                            // The game needs these two before it opens the package.
                            bool isBuiltIn = windowName == "UIRoot" || windowName == "StartLoading";
                            self.Add((isBuiltIn ? "UI/" : std::string(kPackagePrefix) + "UI/") + windowName +
                                         ".json",
                                     layouts.Template(windowName).dump(), "template");
                        } catch (const std::exception& error) {
                            self.AddFault(path, 0, error.what());
                        }
                    }
                    for (const auto& [file, line, message] : layouts.faults)
                        self.AddFault(pathOf(file), line, message);
                    if (!layouts.views.empty())
                        self.note = fmt::format("{} view classes and {} of their handlers aren't written yet",
                                                layouts.views.size(), layouts.handlers.size());
                });
    job.extraInput = ClassesHash() + picturePaths;
    packer.PlanJob(std::move(job));
}
REGISTER_PACK_STEP(PackLayouts)

} // namespace

} // namespace pack
