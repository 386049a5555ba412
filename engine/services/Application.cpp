#include "engine/services/Application.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include <SDL.h>
#include <stdlib.h>

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"

namespace engine {

namespace {

struct TemporaryFolder {
    std::string path;
    TemporaryFolder() {
        path = (std::filesystem::temp_directory_path() / "pellory-XXXXXX").string();
        if (!mkdtemp(path.data())) throw std::runtime_error("can't create the temporary folder " + path);
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
};

std::string dataFolder, packagedFolder = "build/package", simulatedClipboard;
bool isFocused = true;
int frameRate = 60;

bool HasWindow() {
    return SDL_WasInit(SDL_INIT_VIDEO) != 0;
}

} // namespace

std::string Application::Version() {
    return "1.2.0";
}

std::string Application::AbsolutePath(const std::string& path) {
    return std::filesystem::absolute(path).lexically_normal().string();
}

void Application::EnterProjectRoot(std::initializer_list<std::string*> paths) {
    namespace fs = std::filesystem;
    for (std::string* path : paths)
        if (!path->empty()) *path = AbsolutePath(*path);
    if (const char* settingsFile = getenv("PELLORY_SETTINGS"); settingsFile && *settingsFile)
        setenv("PELLORY_SETTINGS", AbsolutePath(settingsFile).c_str(), 1);
    fs::current_path(fs::read_symlink("/proc/self/exe").parent_path() / "../..");
}

std::string Application::DataFolder() {
    if (!dataFolder.empty()) return dataFolder;
    static TemporaryFolder temporaryFolder;
    return temporaryFolder.path;
}

void Application::SetDataFolder(const std::string& folder) {
    std::filesystem::create_directories(folder);
    dataFolder = std::filesystem::absolute(folder).lexically_normal().string();
    if (dataFolder.size() > 1 && dataFolder.back() == '/') dataFolder.pop_back();
}

std::string Application::PackagedFolder() {
    return packagedFolder;
}
void Application::SetPackagedFolder(const std::string& folder) {
    packagedFolder = folder;
}

void Application::Quit() {
    Runtime::Current().Quit();
}

void Application::TellFocus(bool hasFocus) {
    if (isFocused == hasFocus) return;
    isFocused = hasFocus;
    World::Current().TellFocus(hasFocus);
}

void Application::SetFrameRate(int framesPerSecond) {
    frameRate = std::max(0, framesPerSecond);
}
int Application::FrameRate() {
    return frameRate;
}

bool Application::OpenAddress(const std::string& url) {
    bool isPrintable = std::ranges::all_of(url, [](char letter) { return letter > ' ' && letter != 127; });
    bool isWebAddress = url.starts_with("https://") || url.starts_with("http://");
    if (!isWebAddress || !isPrintable) {
        Log::Error("only http and https addresses can be opened, not " + url);
        return false;
    }
    if (!HasWindow()) {
        Log::Info("would open " + url);
        return true;
    }
    return SDL_OpenURL(url.c_str()) == 0;
}

std::string Application::Language() {
    SDL_Locale* locales = SDL_GetPreferredLocales(); // the preferred one comes first
    const std::string language = locales && locales->language ? locales->language : "";
    SDL_free(locales);
    return language;
}

void Application::SetClipboard(const std::string& text) {
    simulatedClipboard = text;
    if (HasWindow()) SDL_SetClipboardText(text.c_str());
}

std::string Application::Clipboard() {
    if (!HasWindow()) return simulatedClipboard;
    char* text = SDL_GetClipboardText();
    std::string clipboardText = text ? text : "";
    SDL_free(text);
    return clipboardText;
}

void Application::Vibrate(int milliseconds) { // not possible on a desktop
    Log::Info("would vibrate for " + std::to_string(milliseconds) + " ms");
}

} // namespace engine
