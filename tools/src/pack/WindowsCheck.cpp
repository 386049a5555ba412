// Checks that each window has a line in UIConfigData. A window without one is never shown.
#include <algorithm>

#include "game/core/WinName.h"
#include "game/ui/windows/UIConfigData.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

std::vector<std::string> CheckWindows(const Packer&) {
    const std::string folder = std::string(kPackagePrefix) + "UI/";
    const std::string configLocation = folder + "UIConfigData";
    const auto config = engine::Assets::Load<game::UIConfigData>(configLocation);
    if (!config && engine::Assets::Exists(configLocation)) return {}; // `CheckPackage` reports a broken file
    std::vector<std::string> faults;
    for (const auto& [name, windowNumber] : DescribeEnum(game::WinName{}).Members())
        if (engine::Assets::Exists(folder + name) &&
            (!config || std::ranges::none_of(config->configData, [&](const auto& window) {
                return static_cast<int64_t>(window.winName) == windowNumber;
            })))
            faults.push_back(
                "content/package/UI/UIConfigData.json: needs a line for " + name +
                ", which says whether it fills the screen (BG) or lies above other windows (Popup)");
    if (!config && !faults.empty()) return {"content/package/UI/UIConfigData.json: is missing"};
    return faults;
}
REGISTER_CONTENT_CHECK(CheckWindows)

} // namespace

} // namespace pack
