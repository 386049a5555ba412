// tools/server: runs the game server as a separate program, for several games on one computer or for a phone.
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include <CLI/CLI.hpp>
#include <nlohmann/json.hpp>

#include "desktop/DeskAccount.h"
#include "desktop/server/GameServer.h"
#include "desktop/server/LoopbackPort.h"
#include "desktop/server/SocketPort.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"

namespace {

// Parses "late=12", "error=500", "code=4002", "text={" or "silent". Throws for anything else.
desktop::Fault ParseFault(const std::string& faultText) {
    const size_t equalsSign = faultText.find('=');
    const std::string kind = faultText.substr(0, equalsSign),
                      value = equalsSign < faultText.size() ? faultText.substr(equalsSign + 1) : "";
    if (faultText == "silent") return {.silent = true};
    if (kind == "late" && std::atof(value.c_str()) > 0) return {.seconds = std::stof(value)};
    if (kind == "error" && std::atoi(value.c_str()) >= 400) return {.status = std::stoi(value)};
    if (kind == "code" && !value.empty()) return {.code = value};
    if (kind == "text" && !value.empty()) return {.body = value};
    throw std::runtime_error("--fault can't be \"" + faultText + "\": see tools/server --help");
}

} // namespace

int main(int count, char** arguments) {
    CLI::App app("Runs the desktop's game server as a separate program", "tools/server");
    app.set_help_flag("--help", "Show this help and exit");
    std::string downloadFolder;
    std::string dataFolder = "build/server", host = "127.0.0.1";
    int port = 8443;
    std::vector<std::pair<std::string, std::string>> simulatedFaults;
    desktop::ServerSettings settings;
    app.add_option("--data", dataFolder, "Folder of the server's data")
        ->transform(engine::Application::AbsolutePath)
        ->capture_default_str();
    app.add_option("--host", host, "Address to listen on; for a phone, one that it can reach")
        ->capture_default_str();
    app.add_option("--port", port, "Port to listen on; 0 = any free one")
        ->check(CLI::Range(0, 65535))
        ->capture_default_str();
    app.add_option("--files", downloadFolder, "Folder whose files the games can download")
        ->type_name("DIR")
        ->transform(engine::Application::AbsolutePath)
        ->check(CLI::ExistingDirectory);
    app.add_option("--season", settings.seasonSeconds, "Seconds that a season lasts")
        ->check(CLI::Range(700, 1 << 30))
        ->capture_default_str();
    app.add_option("--rivals", settings.rivals, "Number of rivals in each tier")
        ->check(CLI::Range(0, 500))
        ->capture_default_str();
    app.add_option("--session", settings.sessionSeconds, "Seconds until a game must sign in again")
        ->check(CLI::Range(1, 1 << 30))
        ->capture_default_str();
    app.add_option(
           "--fault", simulatedFaults,
           "Make a call fail. CALL is its path, such as api/v1/user/login, or \"all\". HOW is "
           "late=SECONDS, error=HTTP-STATUS, code=CODE or text=TEXT (in the answer), or silent. May be "
           "repeated")
        ->type_name("CALL HOW");
    CLI11_PARSE(app, count, arguments);
    engine::Application::EnterProjectRoot({});

    sigset_t endSignals;
    sigemptyset(&endSignals);
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&endSignals, signal);
    // Before the server starts its threads, which inherit this.
    pthread_sigmask(SIG_BLOCK, &endSignals, nullptr);
    try {
        const std::string keyFile = desktop::DeskAccount::KeyFile(dataFolder);
        engine::Settings::Set("desk.keyFile", keyFile);
        desktop::GameServer server(dataFolder, settings);
        for (const auto& [callPath, faultText] : simulatedFaults)
            server.faults[callPath == "all" ? "" : callPath] = ParseFault(faultText);
        desktop::LoopbackPort httpPort(server, port, host);
        if (!downloadFolder.empty()) httpPort.Serve(downloadFolder);
        const desktop::SocketPort socket(0, host);
        const std::string httpAddress = httpPort.Address();
        const nlohmann::ordered_json gameSettings = {{"server.address", httpAddress + "/tamber_fold/"},
                                                     {"time.address", httpAddress},
                                                     {"updates.address", httpAddress + "/files/"},
                                                     {"socket.address", host},
                                                     {"socket.port", std::to_string(socket.Port())},
                                                     {"network", "local"},
                                                     {"desk.keyFile", keyFile}};
        std::printf("Write this into a file, set PELLORY_SETTINGS to its path, and start the games:\n%s\n",
                    gameSettings.dump().c_str());
        std::fflush(stdout);
        int signal = 0;
        sigwait(&endSignals, &signal);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
