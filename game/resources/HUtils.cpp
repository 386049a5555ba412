#include "game/resources/HUtils.h"

#include <filesystem>
#include <stdexcept>

#include "engine/base/Files.h"
#include "engine/base/FromOutside.h"
#include "engine/services/Application.h"
#include "engine/services/Web.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/resources/HConstant.h"
#include "game/resources/Kept.h"
#include "game/resources/updates/MyWWWDownloader.h"

namespace game {

bool HUtils::isNetworking() {
    return NetworkNow() != Network::None;
}
bool HUtils::IsWifi() {
    return NetworkNow() == Network::Local;
}
bool HUtils::IsMobileData() {
    return NetworkNow() == Network::Mobile;
}

bool HUtils::IsSimulationLoadAssets() {
    return Util::ToBool(kIgnoresDownloadedLevels.Get());
}
void HUtils::SetSimulationLoadAssets(bool areDownloadsIgnored) {
    kIgnoresDownloadedLevels = ToText(areDownloadsIgnored);
}
bool HUtils::SkipServer() {
    return kSkipsServer == 1;
}
void HUtils::SetSkipServer(int skip) {
    kSkipsServer = skip;
}

std::string HUtils::DataPathWithOutPlatform() {
    return Application::DataFolder() + "/" + HConstant::GAME_NAME + "/";
}
std::string HUtils::DataPathWithPlatform() {
    return DataPathWithOutPlatform() + GetPlatform() + "/";
}
std::string HUtils::AppContentPath() {
    return Application::PackagedFolder() + "/";
}
std::string HUtils::GetPlatform() {
    return "Android";
}

// ---- Files ----

std::string HUtils::md5file(const std::string& path) {
    const std::string digest = FileDigest("MD5", path);
    if (digest.empty()) throw std::runtime_error("md5file() fail, error:" + path + " can't be read");
    return digest;
}

bool HUtils::IsExit(const std::string& path) {
    std::error_code error;
    return std::filesystem::is_regular_file(path, error);
}

void HUtils::CreateDirectory(const std::string& file) {
    const std::filesystem::path folder = std::filesystem::path(file).parent_path();
    std::error_code error; // not checked: without the folder, writing the file fails, too
    if (!folder.empty()) std::filesystem::create_directories(folder, error);
}

bool HUtils::CreatFile(const std::string& path, std::string_view bytes) {
    return WriteFile(path, bytes);
}

bool HUtils::ReadJson(const std::string& path, const Type& type, void* object) {
    const std::optional<std::string> text = engine::ReadFile(path);
    std::string errors;
    if (text) try {
            for (const std::string& message : FromJson(*text, type, object, false)) errors += message + " ";
        } catch (const std::exception& error) {
            errors = error.what();
        }
    if (!errors.empty()) GameDebug::LogError("JSON转：" + type.name + "异常：" + errors);
    if (text && errors.empty()) return true;
    GameDebug::LogError("武器折扣信息不存在，请检查！！！ " + path);
    return false;
}

// ---- Versions ----

bool HUtils::IsFirstRunGame() {
    return !kGameVersion.IsThere();
}
std::string HUtils::GetLocalGameVersion() {
    if (IsFirstRunGame()) GameDebug::LogError(FormatText("本地不存在{0}的值", HConstant::Game_Version));
    return kGameVersion;
}
void HUtils::SetLocalGameVersion(const std::string& version) {
    kGameVersion = version;
}

std::string HUtils::GetCurrentGameVersion() {
    return engine::ReadFile(DataPathWithPlatform() + HConstant::VERSION_TXT).value_or("");
}

bool HUtils::isVersionChanged() {
    const std::string file = DataPathWithPlatform() + HConstant::VERSION_TXT;
    return !IsExit(file) || GetCurrentGameVersion() != HConstant::SERVIER_GAME_VERSION;
}

bool HUtils::IsVersionChangeBig(const std::string& serverVersion, const std::string& localVersion) {
    auto firstTwoNumbers = [](const std::string& version) {
        const size_t firstDot = version.find('.');
        return firstDot == std::string::npos ? "" : version.substr(0, version.find('.', firstDot + 1));
    };
    return firstTwoNumbers(serverVersion).empty() ||
           firstTwoNumbers(serverVersion) != firstTwoNumbers(localVersion);
}

Routine HUtils::GetServiceGameVersion() {
    GameDebug::Log("开始获取游戏服务器最新版本...");
    co_await MyWWWDownloader::Instance().StartDownLoad(HConstant::SERVICE_GAME_VERSION_URL());
}

} // namespace game
