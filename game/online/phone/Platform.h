// What servers are told about the device and the game, and the servers' addresses.
#pragma once

#include <string>

#include "engine/reflect/Type.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "game/core/Common.h"

namespace game {

struct Platform {
    std::string model = "huawei p30", osVersion = "10", region = "CN"; // until the phone sends its own
    REFLECT(Platform, void, model, osVersion, region)

    static constexpr int GameID = 101, ChannelID = 3;
    static constexpr const char *Os = "android", *Imei = "Imei", *Manufacturer = "Iphone";
    static constexpr const char* CurrentPlateform() { return "HUAWEI"; }
    std::string UserID; // the player's ID; empty until there is one

    static std::string Version() { return Application::Version(); }
    static std::string Server_Address() { return Settings::Text("server.address"); }
    // Address and port for `NetWorkSocket`, which the game doesn't use.
    static std::string Server_Ip() { return Settings::Text("socket.address"); }
    static std::string Server_Port() { return Settings::Text("socket.port"); }
    static std::string CDN_Url() { return Settings::Text("updates.address"); }
};

} // namespace game
