// The device, as the phone describes it, and what servers know this game by.
#pragma once

#include <string>

#include "engine/reflect/Type.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"

namespace game {

struct Platform {
    std::string model = "huawei p30", osVersion = "10", region = "CN"; // until the phone says better
    REFLECT(Platform, void, model, osVersion, region)

    static constexpr int GameID = 101, ChannelID = 3;
    static constexpr const char *Os = "android", *Imei = "Imei", *Manufacturer = "Iphone";
    static constexpr const char* CurrentPlateform() { return "HUAWEI"; }
    std::string UserID; // the player's, once there is one

    static std::string Version() { return engine::Application::Version(); }
    static std::string Server_Address() { return engine::Settings::Text("server.address"); }
    // Of the line that stays open.
    static std::string Server_Ip() { return engine::Settings::Text("socket.address"); }
    static std::string Server_Port() { return engine::Settings::Text("socket.port"); }
    static std::string CDN_Url() { return engine::Settings::Text("updates.address"); }
};

} // namespace game
