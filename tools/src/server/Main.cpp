// The game server alone, for two games on one desk or a phone beside it.
#include <csignal>
#include <cstdio>
#include <exception>

#include <CLI/CLI.hpp>

#include "desktop/server/GameServer.h"
#include "desktop/server/LoopbackPort.h"

int main(int count, char** arguments) {
    CLI::App app("The game server that a desktop brings along, as a program of its own", "tools/server");
    app.set_help_flag("--help", "Show this and end");
    std::string folder = "build/server", host = "127.0.0.1";
    int port = 8443;
    float slow = 0;
    desktop::ServerSettings settings;
    app.add_option("--data", folder, "Where its file lies")->capture_default_str();
    app.add_option("--host", host, "The address it listens at; a phone needs one that it can reach")
        ->capture_default_str();
    app.add_option("--port", port, "0: a free one")->capture_default_str();
    app.add_option("--season", settings.seasonSeconds, "Seconds that a season lasts")
        ->check(CLI::Range(700, 1 << 30))
        ->capture_default_str();
    app.add_option("--rivals", settings.rivals, "In each tier")
        ->check(CLI::Range(0, 500))
        ->capture_default_str();
    app.add_option("--slow", slow, "Seconds until it answers");
    CLI11_PARSE(app, count, arguments);

    sigset_t ends;
    sigemptyset(&ends);
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr); // its threads too
    try {
        desktop::GameServer server(folder, settings);
        if (slow > 0) server.orders[""] = {.seconds = slow};
        desktop::LoopbackPort carrier(server, port, host);
        const std::string address = carrier.Address();
        std::printf("Write this into a file, name it in PELLORY_SETTINGS, and start the games:\n"
                    "{\"server.address\": \"%s/tamber_fold/\", \"time.address\": \"%s\"}\n",
                    address.c_str(), address.c_str());
        std::fflush(stdout);
        int signal = 0;
        sigwait(&ends, &signal);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
