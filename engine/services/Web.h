// HTTP requests. Any number can run at the same time. Each one is answered once, on the main thread, in a
// later frame.
//
//     Web::PostForm(url, {{"id", id}}, [](const WebAnswer& answer) { … },
//                   {.headers = {{"Authorization", bearer}}});
//
//     auto call = Web::Get(url);          // in a routine
//     co_await call;
//     if (call->Answer().ok) …
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

using WebFields = std::vector<std::pair<std::string, std::string>>; // sent in this order

struct WebAnswer {
    bool ok = false;   // a response arrived, with a status below 400
    int status = 0;    // 0 = no response
    std::string body;  // also set if the status is an error
    std::string error; // why `ok` is false: "HTTP/1.1 404 Not Found", "Could not resolve host: …"

    static WebAnswer TooLong(size_t maxBytes) {
        return {.error = "the answer is longer than " + std::to_string(maxBytes) + " bytes"};
    }
};

struct WebOptions {
    WebFields headers;
    float timeout = 0;      // seconds; 0 = fails after "web.patience" seconds without progress
    size_t bytes = 1 << 20; // longest allowed response, both compressed and unpacked; ignored for downloads
    bool safely = false;    // only HTTPS or this machine; redirects only to HTTPS

    // Expected size and hash of a download. A file that doesn't match is deleted, and the download fails. A
    // file that is already complete isn't requested again.
    int64_t length = -1; // bytes; -1 = unknown
    std::string digest;  // "SHA256 ab01…" or "MD5 …", in lower-case hex; empty = unknown
};

// Request and response of a server inside this program; see `Web::AnswerFrom`.
struct WebRequest {
    std::string path; // the rest of the URL after the server's address, including the query
    bool isPost = false;
    std::string body;
    WebFields headers;
};
struct WebReply {
    int status = 200;
    std::string body;
    float seconds = 0;   // delay of the response
    bool silent = false; // never responds
};

struct WebTask;

class WebCall {
  public:
    using Handler = std::function<void(const WebAnswer&)>;

    bool IsBusy() const { return !isDone_; }
    const WebAnswer& Answer() const { return answer_; } // valid once `IsBusy()` is false
    void Cancel();                                      // the handler won't be called

    // Received and total bytes of the response's body. The total is 0 until the server has sent it.
    int64_t BytesDone() const { return receivedBytes_; }
    int64_t BytesWhole() const { return totalBytes_; }

  private:
    friend class Web;
    friend class WebThread;
    bool isDone_ = false;
    WebAnswer answer_;
    Handler handler_;
    std::atomic<bool> isCancelled_{false};
    std::atomic<int64_t> receivedBytes_{0}, totalBytes_{0};
};

class Web {
  public:
    using Handler = WebCall::Handler;
    using Call = std::shared_ptr<WebCall>;

    static Call Get(const std::string& url, Handler handler = {}, WebOptions options = {});
    static Call PostForm(const std::string& url, const WebFields& fields, Handler handler = {},
                         WebOptions options = {});
    static Call PostJson(const std::string& url, std::string json, Handler handler = {},
                         WebOptions options = {}) {
        return Post(url, std::move(json), "application/json", std::move(handler), std::move(options));
    }
    static Call Post(const std::string& url, std::string body, const std::string& contentType,
                     Handler handler = {}, WebOptions options = {});
    // Downloads to a file. If the file exists, resumes after its last byte, or starts over if the server
    // can't do that. A failed transfer keeps the bytes received so far. The answer's body stays empty.
    static Call Download(const std::string& url, const std::string& file, Handler handler = {},
                         WebOptions options = {});

    static bool IsSafe(std::string_view url); // HTTPS or this machine
    static bool IsHere(std::string_view url); // this machine

    // "a b&c" gives "a%20b%26c".
    static std::string Escape(std::string_view text);

    // Lets `server` answer all requests to this address from now on, except downloads. For tests and for runs
    // that are faster than real time: delays and timeouts follow the game's clock.
    using Server = std::function<WebReply(const WebRequest&)>;
    static void AnswerFrom(const std::string& address, Server server);

  private:
    static Call StartCall(WebTask task, Handler handler);
    static void AnswerLocally(const Server& server, const WebTask& task, size_t addressLength);
};

// The device's network connection. The setting "network" (auto, none, mobile, local) can override it. With
// "none", all requests fail.
enum class Network { None, Mobile, Local };
Network NetworkNow();

} // namespace engine
