#include "desktop/server/LoopbackPort.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <thread>

#include <httplib.h>

#include "desktop/server/GameServer.h"
#include "engine/base/Files.h"
#include "engine/base/FromOutside.h"
#include "engine/services/Application.h"

namespace desktop {

namespace {

constexpr const char* kCallsPrefix = "/tamber_fold/"; // paths of all calls but "/ServerTime/" begin with it
constexpr size_t kMaxRequestSize = 32 << 20;          // bytes
constexpr auto kSilenceLength = std::chrono::minutes(2); // longer than any game waits for an answer

// If an error text contains "3002" or "2002", the game reports an account error. Texts of network errors may
// contain the port, so ports with these digits are avoided.
bool LooksLikeAccountError(int port) {
    const std::string digits = std::to_string(port);
    return digits.find("3002") != std::string::npos || digits.find("2002") != std::string::npos;
}

// Returns the content of a file that the server generates, such as the list of all files in the folder, or
// nothing if `name` is another file. Generated for each request, so it is always up to date.
std::optional<std::string> GenerateFileContent(const std::string& folder, const std::string& name) {
    if (name == "manifest.sha256") return engine::FileDigest("SHA256", folder + "/manifest.json");
    if (name == "PackageVersion") return "1.0";
    if (name == "Main") return engine::Application::Version();
    if (name != "hotFiles.txt") return std::nullopt;
    std::string fileList;
    std::error_code ignored;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, ignored))
        if (entry.is_regular_file())
            fileList += std::filesystem::relative(entry.path(), folder).string() + "|" +
                        engine::FileDigest("MD5", entry.path()) + "\n";
    return fileList;
}

// Detects requests from web pages in the player's browser, which can reach this port, too. They have an
// "Origin" header or, after DNS rebinding, a host name. Games send no origin and use an IP address.
bool IsFromWebPage(const httplib::Request& request) {
    const std::string host = request.get_header_value("Host"), hostName = host.substr(0, host.rfind(':'));
    const bool isIpOrLocalhost =
        hostName == "localhost" || hostName.find_first_not_of("0123456789.") == std::string::npos;
    return !isIpOrLocalhost || request.has_header("Origin");
}

engine::WebRequest ToWebRequest(const httplib::Request& request, bool isPost, std::string body) {
    engine::WebRequest webRequest{.path = request.target, .isPost = isPost, .body = std::move(body)};
    if (webRequest.path.starts_with(kCallsPrefix))
        webRequest.path.erase(0, std::string_view(kCallsPrefix).size());
    webRequest.headers = {{"Authorization", request.get_header_value("Authorization")}};
    return webRequest;
}

} // namespace

struct LoopbackPort::HttpServer {
    HttpServer(GameServer& server, LoopbackPort& loopbackPort) : server(server), loopbackPort(loopbackPort) {
        http.new_task_queue = [] { return new httplib::ThreadPool(16); }; // a game fetches ten files at once
        http.set_tcp_nodelay(true);
        // The library would set SO_REUSEPORT, with which two games could share a port and get each other's
        // requests.
        http.set_socket_options([](socket_t socket) {
            const int yes = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
        });
        http.set_keep_alive_max_count(1); // open connections would delay the shutdown
        http.set_payload_max_length(kMaxRequestSize);
        http.set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
            if (!IsFromWebPage(request)) return httplib::Server::HandlerResponse::Unhandled;
            response.status = 403;
            return httplib::Server::HandlerResponse::Handled;
        });
        http.Get("/files/(.+)", [this](const httplib::Request& request, httplib::Response& response) {
            SendFile(request.matches[1], response);
        });
        http.Get(".*", [this](const httplib::Request& request, httplib::Response& response) {
            Answer(ToWebRequest(request, false, ""), response);
        });
        // Reads the body here, because the library's limit for forms is too low for a saved game.
        http.Post(".*", [this](const httplib::Request& request, httplib::Response& response,
                               const httplib::ContentReader& readContent) {
            std::string body;
            const bool isComplete = readContent([&](const char* bytes, size_t count) {
                body.append(bytes, count);
                return body.size() <= kMaxRequestSize;
            });
            // If the connection breaks off, half a saved game must not replace the last one.
            if (isComplete) Answer(ToWebRequest(request, true, std::move(body)), response);
        });
    }

    void Answer(const engine::WebRequest& request, httplib::Response& response) {
        engine::WebReply reply = server.Answer(request);
        DelayAnswer(reply.seconds, reply.silent);
        response.status = reply.status;
        response.set_content(std::move(reply.body), "application/json");
    }

    void DelayAnswer(float seconds, bool isSilent) {
        if (!isSilent && seconds <= 0) return;
        std::unique_lock lock(mutex);
        const auto delay = std::chrono::milliseconds(static_cast<int64_t>(seconds * 1000));
        endCondition.wait_for(lock, isSilent ? kSilenceLength : delay, [this] { return isEnding; });
    }

    Fault ConsumeFault(const std::string& name) {
        std::lock_guard lock(mutex);
        auto faultEntry = loopbackPort.fileFaults.find(name);
        if (faultEntry == loopbackPort.fileFaults.end()) faultEntry = loopbackPort.fileFaults.find("");
        if (faultEntry == loopbackPort.fileFaults.end() || faultEntry->second.times == 0) return {};
        if (faultEntry->second.times > 0) --faultEntry->second.times;
        return faultEntry->second;
    }

    void SendFile(std::string name, httplib::Response& response) {
        for (std::string_view prefix : {"Android/Assets/1.0/", "server/Android/"})
            if (name.starts_with(prefix)) name.erase(0, prefix.size());
        const Fault fault = ConsumeFault(name);
        DelayAnswer(fault.seconds, fault.silent);
        std::optional<std::string> content;
        if (!servedFolder.empty() && engine::StaysInside(name))
            content = engine::ReadFile(servedFolder + "/" + name);
        if (!content && !servedFolder.empty()) content = GenerateFileContent(servedFolder, name);
        if (!content) {
            response.status = 404;
            return;
        }
        if (fault.damaged)
            for (char& each : *content) each ^= 1;
        const auto sharedContent = std::make_shared<std::string>(std::move(*content));
        const size_t breakOffset =
            fault.breaksAt < 0 ? sharedContent->size() : static_cast<size_t>(fault.breaksAt);
        response.set_content_provider(sharedContent->size(), "application/octet-stream",
                                      [sharedContent, breakOffset, isFirstPiece = true](
                                          size_t offset, size_t length, httplib::DataSink& sink) mutable {
                                          if (offset == breakOffset && !isFirstPiece) return false;
                                          isFirstPiece = false;
                                          if (offset < breakOffset)
                                              length = std::min(length, breakOffset - offset);
                                          return sink.write(sharedContent->data() + offset, length);
                                      });
    }

    GameServer& server;
    LoopbackPort& loopbackPort;
    std::string servedFolder; // the folder whose files are served; empty = none
    httplib::Server http;
    std::thread thread;
    std::mutex mutex;
    std::condition_variable endCondition;
    bool isEnding = false;
    std::atomic<bool> hasEnded = false; // the server has stopped, for example after an error
};

LoopbackPort::LoopbackPort(GameServer& server, int port, const std::string& host) {
    int boundPort;
    do {
        httpServer_ = std::make_unique<HttpServer>(server, *this);
        boundPort = port == 0                                    ? httpServer_->http.bind_to_any_port(host)
                    : httpServer_->http.bind_to_port(host, port) ? port
                                                                 : -1;
        const std::string portText = port == 0 ? "a port" : "port " + std::to_string(port);
        if (boundPort <= 0)
            throw std::runtime_error("the game server can't open " + portText + " at " + host);
    } while (port == 0 && LooksLikeAccountError(boundPort));
    address_ = "http://" + host + ":" + std::to_string(boundPort);
    httpServer_->thread = std::thread([&httpServer = *httpServer_] {
        httpServer.http.listen_after_bind();
        httpServer.hasEnded = true;
    });
}

void LoopbackPort::Serve(const std::string& folder) {
    httpServer_->servedFolder = folder;
}

LoopbackPort::~LoopbackPort() {
    {
        std::lock_guard lock(httpServer_->mutex);
        httpServer_->isEnding = true;
    }
    httpServer_->endCondition.notify_all();
    // The server may not be running yet, and `stop` would have no effect.
    while (!httpServer_->http.is_running() && !httpServer_->hasEnded) std::this_thread::yield();
    httpServer_->http.stop();
    httpServer_->thread.join();
}

} // namespace desktop
