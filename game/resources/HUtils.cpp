#include "game/resources/HUtils.h"

#include "engine/services/Application.h"
#include "engine/services/Preferences.h"
#include "engine/services/Web.h"
#include "game/core/Util.h"

namespace game {

bool HUtils::isNetworking() {
    return engine::NetworkNow() != engine::Network::None;
}
bool HUtils::IsWifi() {
    return engine::NetworkNow() == engine::Network::Local;
}
bool HUtils::IsMobileData() {
    return engine::NetworkNow() == engine::Network::Mobile;
}

bool HUtils::IsSimulationLoadAssets() {
    return Util::ToBool(engine::Preferences().Text("IsSimulationLoadAssets"));
}

std::string HUtils::DataPathWithOutPlatform() {
    return engine::Application::DataFolder() + "/QOX/";
}
std::string HUtils::DataPathWithPlatform() {
    return DataPathWithOutPlatform() + "Android/";
}
std::string HUtils::AppContentPath() {
    return engine::Application::PackagedFolder() + "/";
}

} // namespace game
