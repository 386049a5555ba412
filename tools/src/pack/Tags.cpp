#include "tools/src/pack/Tags.h"

#include <utility>

#include "tools/src/pack/Packer.h"

namespace pack {

std::vector<std::string> TagsOf(std::string_view location) {
    if (!location.starts_with(kPackagePrefix)) return {}; // built-in files are never downloaded
    location.remove_prefix(kPackagePrefix.size());
    // The animals on the main screen follow routes, too.
    if (location.find("/Routes/") != location.npos) return {"General"};
    const std::pair<std::string_view, std::vector<std::string>> kTagsByFolder[] = {
        {"Scene/Hunt/", {"Chapter1", "Hunt"}},
        {"Scene/Hunt", {"Chapter2", "Hunt"}}, // all other lands
        {"SceneLightConfig/", {"Hunt"}},
        {"Hunt/", {"Hunt"}},
        {"AIData/", {"Hunt"}},
        {"Bullet/", {"Hunt"}},
        {"Animal/", {"General"}}, // also on the main screen
        {"Models/", {"General"}},
        {"Materials/", {"General"}},
    };
    for (const auto& [folder, tags] : kTagsByFolder)
        if (location.starts_with(folder)) return tags;
    for (const std::string_view folder : {"Gun/", "Weapon/"})
        if (location.starts_with(folder))
            if (const size_t end = location.find('/', folder.size()); end != location.npos)
                return {std::string(location.substr(folder.size(), end - folder.size()))};
    return {"Default Group"};
}

} // namespace pack
