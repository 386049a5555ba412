// Requests to servers. Any number may be under way; each answers once, on the game's thread, in a later
// frame.
//
//     Web::PostForm(url, {{"id", id}}, [](const WebAnswer& answer) { … }, {.headers = {{"Authorization",
//     bearer}}});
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
    bool ok = false;   // answered, with a status below 400
    int status = 0;    // 0 when no answer came
    std::string body;  // also of a refusal
    std::string error; // why it isn't ok: "HTTP/1.1 404 Not Found", "Could not resolve host: …"

    static WebAnswer TooLong(size_t bytes) {
        return {.error = "the answer is longer than " + std::to_string(bytes) + " bytes"};
    }
};

struct WebOptions {
    WebFields headers;
    float timeout = 0;      // seconds; 0 and less: as many without progress as the setting "web.patience" has
    size_t bytes = 1 << 20; // the longest answer, on its way and unpacked; a longer one fails. Not for files
    bool safely = false;    // only over HTTPS or from this very machine, wherever the server leads

    // What a downloaded file has in the end. Another one fails and is deleted; one that is there already
    // isn't asked for.
    int64_t length = -1; // in bytes; below 0: any
    std::string digest;  // "SHA256 ab01…" or "MD5 …", in lower-case letters; empty: any
};

// What a server in this very program hears and says; see `Web::AnswerFrom`.
struct WebRequest {
    std::string path; // behind the address, with its query
    bool posts = false;
    std::string body;
    WebFields headers;
};
struct WebReply {
    int status = 200;
    std::string body;
    float seconds = 0; // until it comes
    bool silent = false;
};

struct WebTask;

class WebCall {
  public:
    using Handler = std::function<void(const WebAnswer&)>;

    bool IsBusy() const { return !done_; }
    const WebAnswer& Answer() const { return answer_; } // complete once it isn't busy
    void Cancel();                                      // nobody gets an answer

    // Of the answer's body. The whole is 0 until the server has told it.
    int64_t BytesDone() const { return bytesDone_; }
    int64_t BytesWhole() const { return bytesWhole_; }

  private:
    friend class Web;
    friend class WebThread;
    bool done_ = false;
    WebAnswer answer_;
    Handler handler_;
    std::atomic<bool> cancelled_{false};
    std::atomic<int64_t> bytesDone_{0}, bytesWhole_{0};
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
    // Into a file, going on behind what it holds already. The answer's body stays empty. A refused or broken
    // transfer leaves what has come; a server that can't continue starts the file anew.
    static Call Download(const std::string& url, const std::string& file, Handler handler = {},
                         WebOptions options = {});

    static bool IsSafe(std::string_view url); // HTTPS, or this very machine:
    static bool IsHere(std::string_view url);

    // "a b&c" gives "a%20b%26c".
    static std::string Escape(std::string_view text);

    // For tests and runs faster than real time: from now on `server` answers what is asked of this address,
    // downloads aside. Its delays and the requests' time-outs count the run's seconds.
    using Server = std::function<WebReply(const WebRequest&)>;
    static void AnswerFrom(const std::string& address, Server server);

  private:
    static Call Begin(WebTask task, Handler handler);
    static void AnswerHere(const Server& server, const WebTask& task, size_t address);
};

// How the device is connected; the setting "network" (auto, none, mobile, local) can force it. Without a
// network every request fails.
enum class Network { None, Mobile, Local };
Network NetworkNow();

} // namespace engine
