// The program on its device: where its files are, what the device is, and the few things one can ask of it.
#pragma once

#include <initializer_list>
#include <string>

namespace engine {

class Application {
  public:
    static std::string Version();

    // The program lies in build/play/ and finds its files from the folder above. What was named to it is
    // meant from where the player stands: these paths become whole ones, and that in PELLORY_SETTINGS.
    static void GoHome(std::initializer_list<std::string*> named);
    // One such path. For an option whose usual value lies at home: only what was given is meant from here.
    static std::string FromHere(const std::string& path);

    // Where the player's files lie; it exists. A test or tool that sets none gets one that goes with the
    // process.
    static std::string DataFolder();
    static void SetDataFolder(const std::string& folder);
    // Where the files lie that came with the program: the asset package and what stands beside it.
    static std::string PackagedFolder();
    static void SetPackagedFolder(const std::string& folder);

    // Ends the run after this frame. Components are told by OnApplicationQuit.
    static void Quit();
    // The window came to the front or left it: called by whoever owns it, heard by components in
    // OnApplicationFocus.
    static void TellFocus(bool focus);

    static void SetFrameRate(int framesPerSecond); // 0: as the display has it
    static int FrameRate();

    static std::string Language(); // that the device speaks: "zh", "en" …; empty when it doesn't say

    // Only https and http addresses; anything else is refused with a log line.
    static bool OpenAddress(const std::string& url);
    static void SetClipboard(const std::string& text);
    static std::string Clipboard();
    static void Vibrate(int milliseconds); // nothing on a device that can't
};

} // namespace engine
