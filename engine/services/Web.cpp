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
struct ServersHere {
    std::map<std::string, Web::Server> byAddress;
};
} // namespace

Web::Call Web::Begin(WebTask task, Handler handler) {
    auto call = task.call = std::make_shared<WebCall>();
    call->handler_ = std::move(handler);
    auto& thread = Runtime::Current().Part<WebThread>();
    // Checks only the setting, not the connection, because a server on this machine needs no network.
    if (Settings::Text("network") == "none") return thread.Answer(call, {.error = "no network"}), call;
    if (task.options.safely && !IsSafe(task.url))
        return thread.Answer(call, {.error = "only HTTPS is safe: " + task.url}), call;
    for (const auto& [address, server] : Runtime::Current().Part<ServersHere>().byAddress)
        if (task.url.starts_with(address) && task.file.empty())
            return AnswerHere(server, task, address.size()), call;
    task.patience = std::max(1, Settings::Int("web.patience"));
    thread.Add(std::move(task));
    return call;
}

void Web::AnswerFrom(const std::string& address, Server server) {
    Runtime::Current().Part<ServersHere>().byAddress[address] = std::move(server);
}

void Web::AnswerHere(const Server& server, const WebTask& task, size_t address) {
    WebReply reply = server({task.url.substr(address), task.posts, task.body, task.options.headers});
    const float patience =
        task.options.timeout > 0 ? task.options.timeout : static_cast<float>(Settings::Int("web.patience"));
    WebAnswer answer{reply.status < 400, reply.status, std::move(reply.body), {}};
    if (!answer.ok) answer.error = "HTTP/1.1 " + std::to_string(reply.status);
    if (answer.body.size() > task.options.bytes) answer = WebAnswer::TooLong(task.options.bytes);
    if (reply.silent || reply.seconds > patience) answer = {.error = "Timeout was reached"};
    After(std::min(reply.silent ? patience : reply.seconds, patience), Clock::Real,
          [call = task.call, answer] { Runtime::Current().Part<WebThread>().Answer(call, answer); });
}

Web::Call Web::Get(const std::string& url, Handler handler, WebOptions options) {
    return Begin({.url = url, .options = std::move(options)}, std::move(handler));
}

Web::Call Web::PostForm(const std::string& url, const WebFields& fields, Handler handler,
                        WebOptions options) {
    std::string body;
    for (const auto& [name, value] : fields)
        body += (body.empty() ? "" : "&") + Escape(name) + "=" + Escape(value);
    return Begin({.url = url, .posts = true, .body = std::move(body), .options = std::move(options)},
                 std::move(handler));
}

Web::Call Web::Post(const std::string& url, std::string body, const std::string& contentType, Handler handler,
                    WebOptions options) {
    std::erase_if(options.headers,
                  [](const auto& header) { return strcasecmp(header.first.c_str(), "Content-Type") == 0; });
    options.headers.emplace_back("Content-Type", contentType);
    return Begin({.url = url, .posts = true, .body = std::move(body), .options = std::move(options)},
                 std::move(handler));
}

Web::Call Web::Download(const std::string& url, const std::string& file, Handler handler,
                        WebOptions options) {
    return Begin({.url = url, .file = file, .options = std::move(options)}, std::move(handler));
}

bool Web::IsSafe(std::string_view url) {
    return url.starts_with("https://") || IsHere(url);
}

bool Web::IsHere(std::string_view url) {
    for (std::string_view here : {"http://127.0.0.1", "http://localhost", "http://[::1]"}) {
        if (!url.starts_with(here)) continue;
        std::string_view rest = url.substr(here.size());
        rest = rest.substr(0, rest.find('/'));
        // Only a port may follow the host, not ".example.com" or "@example.com".
        return rest.empty() || (rest[0] == ':' && rest.find_first_not_of("0123456789", 1) == rest.npos);
    }
    return false;
}

std::string Web::Escape(std::string_view text) {
    std::string escaped;
    for (unsigned char letter : text) {
        // Not std::isalnum, which may accept letters of other alphabets.
        bool plain = (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
                     (letter >= '0' && letter <= '9') || letter == '-' || letter == '_' || letter == '.' ||
                     letter == '~';
        if (plain) {
            escaped += static_cast<char>(letter);
        } else {
            constexpr char kDigits[] = "0123456789ABCDEF";
            escaped += {'%', kDigits[letter >> 4], kDigits[letter & 15]};
        }
    }
    return escaped;
}

void WebCall::Cancel() {
    if (done_) return;
    cancelled_ = true;
    done_ = true;
    handler_ = nullptr;
}

Network NetworkNow() {
    std::string forced = Settings::Text("network");
    if (forced == "none") return Network::None;
    if (forced == "mobile") return Network::Mobile;
    if (forced == "local") return Network::Local;

    Network found = Network::None;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return Network::None;
    for (ifaddrs* each = all; each; each = each->ifa_next) {
        bool usable = each->ifa_addr && (each->ifa_flags & IFF_RUNNING) &&
                      !(each->ifa_flags & IFF_LOOPBACK) &&
                      (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
        if (usable) found = Network::Local;
    }
    freeifaddrs(all);
    return found;
}

} // namespace engine
