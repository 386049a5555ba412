#include "desktop/server/LoopbackPort.h"

#include <condition_variable>
#include <mutex>
#include <stdexcept>
#include <thread>

#include <httplib.h>

#include "desktop/server/GameServer.h"

namespace desktop {

namespace {

constexpr const char* kFolder = "/tamber_fold/"; // where the game's calls lie; the time lies beside it
constexpr size_t kLongest = 32 << 20;            // of a request
constexpr auto kNever = std::chrono::minutes(2); // longer than any game waits

// The game takes an error that names one of these numbers for a wrong account, and errors may name the port.
bool Misleads(int port) {
    const std::string digits = std::to_string(port);
    return digits.find("3002") != std::string::npos || digits.find("2002") != std::string::npos;
}

engine::WebRequest Read(const httplib::Request& request, bool posts, std::string body) {
    engine::WebRequest read{.path = request.target, .posts = posts, .body = std::move(body)};
    if (read.path.starts_with(kFolder)) read.path.erase(0, std::string_view(kFolder).size());
    read.headers = {{"Authorization", request.get_header_value("Authorization")}};
    return read;
}

} // namespace

struct LoopbackPort::Carrier {
    explicit Carrier(GameServer& server) : server(server) {
        http.new_task_queue = [] { return new httplib::ThreadPool(4); };
        http.set_tcp_nodelay(true);
        // The library's own choice shares a taken port: two games would answer each other.
        http.set_socket_options([](socket_t socket) {
            const int yes = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
        });
        http.set_keep_alive_max_count(1); // a connection that is kept holds up the end
        http.set_payload_max_length(kLongest);
        http.Get(".*", [this](const httplib::Request& request, httplib::Response& response) {
            Answer(Read(request, false, ""), response);
        });
        // Reading the body here spares the library's own bound for forms, which is too low for an archive.
        http.Post(".*", [this](const httplib::Request& request, httplib::Response& response,
                               const httplib::ContentReader& read) {
            std::string body;
            read([&](const char* bytes, size_t count) {
                body.append(bytes, count);
                return body.size() <= kLongest;
            });
            Answer(Read(request, true, std::move(body)), response);
        });
    }

    void Answer(const engine::WebRequest& request, httplib::Response& response) {
        engine::WebReply reply = server.Answer(request);
        if (reply.silent || reply.seconds > 0) {
            std::unique_lock lock(mutex);
            const auto wait = std::chrono::milliseconds(static_cast<int64_t>(reply.seconds * 1000));
            ends.wait_for(lock, reply.silent ? kNever : wait, [this] { return isEnding; });
        }
        response.status = reply.status;
        response.set_content(std::move(reply.body), "application/json");
    }

    GameServer& server;
    httplib::Server http;
    std::thread thread;
    std::mutex mutex;
    std::condition_variable ends;
    bool isEnding = false;
};

LoopbackPort::LoopbackPort(GameServer& server, int port, const std::string& host) {
    int bound;
    do {
        carrier_ = std::make_unique<Carrier>(server);
        bound = port == 0                                 ? carrier_->http.bind_to_any_port(host)
                : carrier_->http.bind_to_port(host, port) ? port
                                                          : -1;
        if (bound <= 0) throw std::runtime_error("the game server can't have a port at " + host);
    } while (port == 0 && Misleads(bound));
    address_ = "http://" + host + ":" + std::to_string(bound);
    carrier_->thread = std::thread([&http = carrier_->http] { http.listen_after_bind(); });
}

LoopbackPort::~LoopbackPort() {
    {
        std::lock_guard lock(carrier_->mutex);
        carrier_->isEnding = true;
    }
    carrier_->ends.notify_all();
    while (!carrier_->http.is_running()) std::this_thread::yield(); // it may only just begin
    carrier_->http.stop();
    carrier_->thread.join();
}

} // namespace desktop
