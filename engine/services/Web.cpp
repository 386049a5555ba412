#include "engine/services/Web.h"

#include <algorithm>
#include <map>

#include <ifaddrs.h>
#include <net/if.h>
#include <strings.h>

#include "engine/frame/Runtime.h"
#include "engine/services/Settings.h"
#include "engine/services/WebThread.h"

namespace engine {

namespace {
struct LocalServers {
    std::map<std::string, Web::Server> serversByAddress;
};
} // namespace

Web::Call Web::StartCall(WebTask task, Handler handler) {
    auto call = task.call = std::make_shared<WebCall>();
    call->handler_ = std::move(handler);
    auto& webThread = Runtime::Current().Part<WebThread>();
    // Checks only the setting, not the connection, because a server on this machine needs no network.
    if (Settings::Text("network") == "none") return webThread.Answer(call, {.error = "no network"}), call;
    if (task.options.safely && !IsSafe(task.url))
        return webThread.Answer(call, {.error = "only HTTPS is safe: " + task.url}), call;
    for (const auto& [address, server] : Runtime::Current().Part<LocalServers>().serversByAddress)
        if (task.url.starts_with(address) && task.file.empty())
            return AnswerLocally(server, task, address.size()), call;
    task.timeoutSeconds = std::max(1, Settings::Int("web.patience"));
    webThread.Add(std::move(task));
    return call;
}

void Web::AnswerFrom(const std::string& address, Server server) {
    Runtime::Current().Part<LocalServers>().serversByAddress[address] = std::move(server);
}

void Web::AnswerLocally(const Server& server, const WebTask& task, size_t addressLength) {
    WebReply reply = server({task.url.substr(addressLength), task.isPost, task.body, task.options.headers});
    const float timeoutSeconds =
        task.options.timeout > 0 ? task.options.timeout : static_cast<float>(Settings::Int("web.patience"));
    WebAnswer answer{reply.status < 400, reply.status, std::move(reply.body), {}};
    if (!answer.ok) answer.error = "HTTP/1.1 " + std::to_string(reply.status);
    if (answer.body.size() > task.options.bytes) answer = WebAnswer::TooLong(task.options.bytes);
    if (reply.silent || reply.seconds > timeoutSeconds) answer = {.error = "Timeout was reached"};
    After(std::min(reply.silent ? timeoutSeconds : reply.seconds, timeoutSeconds), Clock::Real,
          [call = task.call, answer] { Runtime::Current().Part<WebThread>().Answer(call, answer); });
}

Web::Call Web::Get(const std::string& url, Handler handler, WebOptions options) {
    return StartCall({.url = url, .options = std::move(options)}, std::move(handler));
}

Web::Call Web::PostForm(const std::string& url, const WebFields& fields, Handler handler,
                        WebOptions options) {
    std::string body;
    for (const auto& [name, value] : fields)
        body += (body.empty() ? "" : "&") + Escape(name) + "=" + Escape(value);
    return StartCall({.url = url, .isPost = true, .body = std::move(body), .options = std::move(options)},
                     std::move(handler));
}

Web::Call Web::Post(const std::string& url, std::string body, const std::string& contentType, Handler handler,
                    WebOptions options) {
    std::erase_if(options.headers,
                  [](const auto& header) { return strcasecmp(header.first.c_str(), "Content-Type") == 0; });
    options.headers.emplace_back("Content-Type", contentType);
    return StartCall({.url = url, .isPost = true, .body = std::move(body), .options = std::move(options)},
                     std::move(handler));
}

Web::Call Web::Download(const std::string& url, const std::string& file, Handler handler,
                        WebOptions options) {
    return StartCall({.url = url, .file = file, .options = std::move(options)}, std::move(handler));
}

bool Web::IsSafe(std::string_view url) {
    return url.starts_with("https://") || IsHere(url);
}

bool Web::IsHere(std::string_view url) {
    for (std::string_view localAddress : {"http://127.0.0.1", "http://localhost", "http://[::1]"}) {
        if (!url.starts_with(localAddress)) continue;
        std::string_view textAfterHost = url.substr(localAddress.size());
        textAfterHost = textAfterHost.substr(0, textAfterHost.find('/'));
        // Only a port may follow the host, not ".example.com" or "@example.com".
        return textAfterHost.empty() ||
               (textAfterHost[0] == ':' &&
                textAfterHost.find_first_not_of("0123456789", 1) == textAfterHost.npos);
    }
    return false;
}

std::string Web::Escape(std::string_view text) {
    std::string escapedText;
    for (unsigned char letter : text) {
        // Not std::isalnum, which may accept letters of other alphabets.
        bool isUnreserved = (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
                            (letter >= '0' && letter <= '9') || letter == '-' || letter == '_' ||
                            letter == '.' || letter == '~';
        if (isUnreserved) {
            escapedText += static_cast<char>(letter);
        } else {
            constexpr char kHexDigits[] = "0123456789ABCDEF";
            escapedText += {'%', kHexDigits[letter >> 4], kHexDigits[letter & 15]};
        }
    }
    return escapedText;
}

void WebCall::Cancel() {
    if (isDone_) return;
    isCancelled_ = true;
    isDone_ = true;
    handler_ = nullptr;
}

Network NetworkNow() {
    std::string networkSetting = Settings::Text("network");
    if (networkSetting == "none") return Network::None;
    if (networkSetting == "mobile") return Network::Mobile;
    if (networkSetting == "local") return Network::Local;

    Network network = Network::None;
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0) return Network::None;
    for (ifaddrs* interface = interfaces; interface; interface = interface->ifa_next) {
        bool isUsable =
            interface->ifa_addr && (interface->ifa_flags & IFF_RUNNING) &&
            !(interface->ifa_flags & IFF_LOOPBACK) &&
            (interface->ifa_addr->sa_family == AF_INET || interface->ifa_addr->sa_family == AF_INET6);
        if (isUsable) network = Network::Local;
    }
    freeifaddrs(interfaces);
    return network;
}

} // namespace engine
