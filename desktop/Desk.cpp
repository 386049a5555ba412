#include "desktop/Desk.h"

#include "desktop/DeskAccount.h"
#include "desktop/phone/DesktopPhone.h"
#include "desktop/server/GameServer.h"
#include "desktop/server/LoopbackPort.h"
#include "engine/frame/Time.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "engine/services/Web.h"

namespace desktop {

using engine::Settings;

namespace {

constexpr const char* kDeskFilesAddress = "http://127.0.0.1:0/files/";

void SetServerAddress(const std::string& address) {
    Settings::Set("server.address", address + "/tamber_fold/");
    Settings::Set("time.address", address);
}

// Downloads always use a real port, even in simulated time.
bool NeedsPort() {
    return !engine::Time::simulated || Settings::Text("assets.mode") == "host";
}

} // namespace

Desk::Desk(std::shared_ptr<GameServer> sharedServer) : phone(std::make_shared<DesktopPhone>()) {
    engine::PhoneSdk::Use(phone);
    // Port 0 in the settings means that the desk provides the server.
    if (Settings::Text("server.address").find(":0/") == std::string::npos) return;
    const std::string serverFolder = engine::Application::DataFolder() + "/server";
    DeskAccount::KeyFile(serverFolder); // creates the key at the first start
    server = sharedServer ? std::move(sharedServer) : std::make_shared<GameServer>(serverFolder);
    // Otherwise, the game wouldn't call the server while the machine is offline.
    if (Settings::Text("network") == "auto") Settings::Set("network", "local");
    if (NeedsPort()) {
        port_ = std::make_unique<LoopbackPort>(*server);
        port_->Serve(Settings::Text("updates.folder"));
        if (Settings::Text("updates.address") == kDeskFilesAddress)
            Settings::Set("updates.address", port_->Address() + "/files/");
    }
    if (!engine::Time::simulated) {
        SetServerAddress(port_->Address());
        return;
    }
    auto answerRequest = [server = server](const engine::WebRequest& request) {
        return server->Answer(request);
    };
    engine::Web::AnswerFrom(Settings::Text("server.address"), answerRequest);
    engine::Web::AnswerFrom(Settings::Text("time.address") + "/ServerTime",
                            [answerRequest](engine::WebRequest request) {
                                request.path = "ServerTime/";
                                return answerRequest(request);
                            });
}
Desk::~Desk() {
    if (!port_) return;
    // Restores port 0, so that the next `Desk` provides the server, too.
    SetServerAddress("http://127.0.0.1:0");
    if (Settings::Text("updates.address").starts_with(port_->Address()))
        Settings::Set("updates.address", kDeskFilesAddress);
}

} // namespace desktop
