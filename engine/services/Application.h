// The running program and its device: folders, focus, frame rate, language, browser and clipboard.
#pragma once

#include <initializer_list>
#include <string>

namespace engine {

class Application {
  public:
    static std::string Version();

    // Changes the working directory to the project's root, from which the program finds its files. First
    // makes the given paths absolute, and the one in PELLORY_SETTINGS, because the player meant them relative
    // to the old directory.
    static void EnterProjectRoot(std::initializer_list<std::string*> paths);
    // Makes a path absolute that the player has typed. Call it before `EnterProjectRoot`. Leave default paths
    // as they are: they are relative to the project's root.
    static std::string AbsolutePath(const std::string& path);

    // Returns the folder of the player's files, which always exists. Tests and tools that set none get a
    // temporary one, which is deleted when the process ends.
    static std::string DataFolder();
    static void SetDataFolder(const std::string& folder);
    // The folder of the files that are shipped with the program, such as the asset package.
    static std::string PackagedFolder();
    static void SetPackagedFolder(const std::string& folder);

    // Ends the program after this frame. Components get `OnApplicationQuit`.
    static void Quit();
    // Called by the window when it gains or loses the focus. Components get `OnApplicationFocus`.
    static void TellFocus(bool hasFocus);

    static void SetFrameRate(int framesPerSecond); // 0 = the display's refresh rate
    static int FrameRate();

    static std::string Language(); // of the device: "zh", "en" …; empty if unknown

    // Opens an http or https address in the browser. Refuses anything else and logs an error.
    static bool OpenAddress(const std::string& url);
    static void SetClipboard(const std::string& text);
    static std::string Clipboard();
    static void Vibrate(int milliseconds); // does nothing on devices that can't
};

} // namespace engine
