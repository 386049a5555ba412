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
std::string KnownClasses() {
    std::string all;
    for (const engine::ComponentType* type : engine::ComponentType::All()) {
        all += type->name + "(";
        for (const engine::Field& field : type->record().fields)
            all += field.name + ":" + field.type->name + ",";
        for (const engine::Method& method : type->record().methods) all += method.name + ",";
    }
    return game::GameEncryption::GetSHA256(all);
}

void PackLayouts(Packer& packer) {
    const std::vector<std::string> layoutFiles = packer.Files("interface/layouts", ".json");
    std::vector<std::string> inputs = packer.AllFiles("interface/layouts", ".json");
    inputs.push_back("content/builtin/Config/Colors.json");
    std::set<std::string> drawn; // locations of the pictures, without extension
    std::string names;
    for (const std::string& path : packer.AllFiles("package/UI")) {
        const size_t start = path.find("/package/UI/") + 9;
        drawn.insert(std::string(kPackaged) + path.substr(start, path.rfind('.') - start));
        names += path;
    }
    PackJob job("layouts", inputs, [drawn, layoutFiles, contents = packer.contents](PackJob& self) {
        auto find = [&](const std::string& file) { // returns the path in the last folder that has the file
            for (size_t i = contents.size(); i-- > 1;)
                if (std::filesystem::exists(contents[i] + "/" + file)) return contents[i] + "/" + file;
            return contents[0] + "/" + file;
        };
        tools::Layouts layouts([&](const std::string& file) { return self.Read(find(file)); },
                               [&](const std::string& location) { return drawn.contains(location); });
        for (const std::string& path : layoutFiles) {
            std::string name = path.substr(path.rfind('/') + 1);
            name.resize(name.size() - 5);
            if (name == "shared") continue;
            try {
                // The game needs these two before it opens the package.
                bool builtIn = name == "UIRoot" || name == "StartLoading";
                self.Add((builtIn ? "UI/" : std::string(kPackaged) + "UI/") + name + ".json",
                         layouts.Template(name).dump(), "template");
            } catch (const std::exception& error) {
                self.Fault(path, 0, error.what());
            }
        }
        for (const auto& [file, line, what] : layouts.faults) self.Fault(find(file), line, what);
        if (!layouts.views.empty())
            self.note = fmt::format("{} view classes and {} of their handlers aren't written yet",
                                    layouts.views.size(), layouts.handlers.size());
    });
    job.also = KnownClasses() + names;
    packer.Plan(std::move(job));
}
REGISTER_PACK_STEP(PackLayouts)

} // namespace

} // namespace pack
