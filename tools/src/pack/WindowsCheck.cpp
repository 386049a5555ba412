// Checks that each window has a line in UIConfigData. A window without one is never shown.
#include <algorithm>

#include "game/core/WinName.h"
#include "game/ui/windows/UIConfigData.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

std::vector<std::string> CheckWindows(const Packer&) {
    const std::string folder = std::string(kPackaged) + "UI/";
    const std::string list = folder + "UIConfigData";
    const auto settings = engine::Assets::Load<game::UIConfigData>(list);
    if (!settings && engine::Assets::Exists(list)) return {}; // `CheckPackage` reports a broken file
    std::vector<std::string> faults;
    for (const auto& [name, number] : DescribeEnum(game::WinName{}).Members())
        if (engine::Assets::Exists(folder + name) &&
            (!settings || std::ranges::none_of(settings->configData, [&](const auto& each) {
                return static_cast<int64_t>(each.winName) == number;
            })))
            faults.push_back(
                "content/package/UI/UIConfigData.json: needs a line for " + name +
                ", which says whether it fills the screen (BG) or lies above other windows (Popup)");
    if (!settings && !faults.empty()) return {"content/package/UI/UIConfigData.json: is missing"};
    return faults;
}
REGISTER_CONTENT_CHECK(CheckWindows)

} // namespace

} // namespace pack
