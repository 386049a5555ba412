#include "engine/services/WebThread.h"

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <map>

#include <curl/curl.h>
#include <strings.h>
#include <unistd.h>

#include "engine/base/FromOutside.h"
#include "engine/base/Utf8.h"
#include "engine/frame/Runtime.h"
#include "engine/services/Application.h"

namespace engine {

struct WebThread::Transfer {
    WebTask task;
    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    char error[CURL_ERROR_SIZE] = "";
    WebAnswer answer;
    bool tooLong = false;

    // Only for downloads. `held` bytes are on disk already. The file is opened after the response's headers,
    // because they tell which part of the file follows.
    int64_t held = 0;
    std::string range; // the answer's "Content-Range"
    std::FILE* file = nullptr;
    std::string fileError;
    bool isDamaged = false; // the received file doesn't have the expected size or hash

    explicit Transfer(WebTask asked) : task(std::move(asked)), easy(curl_easy_init()) {
        SetUpConnection();
        SetUpRequest();
        SetUpListeners();
    }
    Transfer(const Transfer&) = delete;
    ~Transfer() {
        if (file) std::fclose(file);
        if (easy) curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
    }

    template <class Value>
    void Set(CURLoption option, Value value) {
        curl_easy_setopt(easy, option, value);
    }
    void AddHeader(const std::string& line) { headers = curl_slist_append(headers, line.c_str()); }

    void SetUpConnection();
    void SetUpRequest();
    void SetUpListeners();

    int Status() const {
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }

    // Returns the length of the server's file, or -1 if the answer to a request for a part doesn't tell it.
    int64_t WholeLength() const {
        int64_t length = -1;
        if (const size_t slash = range.find('/'); slash != std::string::npos)
            std::from_chars(range.data() + slash + 1, range.data() + range.size(), length);
        return length;
    }

    // Appends if the server continues right after the bytes on disk, and overwrites the file if the server
    // sends all of it. Any other part is an error.
    bool OpenFile() {
        bool goesOn = Status() == 206 && range.starts_with("bytes " + std::to_string(held) + "-");
        if (Status() == 206 && !goesOn) {
            fileError = "the server sent a different part of the file than requested";
            return false;
        }
        // Most servers refuse to continue a file that is longer than theirs, but some answer "bytes 19-9/10".
        if (goesOn && WholeLength() >= 0 && WholeLength() < held) {
            fileError = "the server's file is shorter than the part on disk";
            isDamaged = true;
            return false;
        }
        if (!goesOn) held = 0;
        file = std::fopen(task.file.c_str(), goesOn ? "ab" : "wb");
        if (!file) fileError = task.file + " can't be written: " + std::strerror(errno);
        return file != nullptr;
    }

    bool Fits(size_t bytes) {
        tooLong |= bytes > task.options.bytes;
        return !tooLong;
    }

    // Returns false if the file would get longer than expected.
    bool HasRoom(size_t size) {
        const int64_t end = held + task.call->BytesDone() + static_cast<int64_t>(size);
        if (task.options.length < 0 || end <= task.options.length) return true;
        fileError = "the server sends more than " + std::to_string(task.options.length) + " bytes";
        isDamaged = true;
        return false;
    }

    size_t Take(const char* bytes, size_t size) {
        if (task.file.empty() || Status() >= 400) {
            if (!Fits(answer.body.size() + size)) return 0;
            answer.body.append(bytes, size);
        } else {
            if (!file && !OpenFile()) return 0;
            if (!HasRoom(size)) return 0;
            if (std::fwrite(bytes, 1, size, file) != size) {
                fileError = task.file + " can't be written: " + std::strerror(errno);
                return 0;
            }
        }
        task.call->bytesDone_ = task.call->bytesDone_ + static_cast<int64_t>(size);
        return size;
    }

    void TakeHeader(std::string_view line) {
        while (!line.empty() && (line.back() == '\r' || line.back() == '\n')) line.remove_suffix(1);
        if (line.starts_with("HTTP/")) {
            answer.error = ForLog(line); // used if the request fails
            range.clear();
        }
        constexpr std::string_view kRange = "content-range:";
        if (line.size() < kRange.size() || strncasecmp(line.data(), kRange.data(), kRange.size()) != 0)
            return;
        line.remove_prefix(kRange.size());
        while (line.starts_with(' ') || line.starts_with('\t')) line.remove_prefix(1); // spaces are optional
        range = line;
    }
};

namespace {

// Removes line breaks, which would start another header.
std::string OneLine(std::string text) {
    std::erase_if(text, [](char letter) { return letter == '\r' || letter == '\n'; });
    return text;
}

int64_t SizeOf(const std::string& path) {
    std::FILE* file = std::fopen(path.c_str(), "rb");
    if (!file) return 0;
    std::fseek(file, 0, SEEK_END);
    int64_t size = std::ftell(file);
    std::fclose(file);
    return std::max<int64_t>(size, 0);
}

// Returns how the file differs from the expected size and hash, or an empty string.
std::string Mismatch(const WebTask& task) {
    const int64_t size = SizeOf(task.file), length = task.options.length;
    if (length >= 0 && size != length)
        return "the file has " + std::to_string(size) + " bytes instead of " + std::to_string(length);
    const std::string& digest = task.options.digest;
    const size_t space = digest.find(' ');
    if (digest.empty() || FileDigest(digest.substr(0, space), task.file) == digest.substr(space + 1))
        return "";
    return "the file has the wrong hash";
}

// Returns whether the whole file was downloaded before, for example by a run that crashed right afterwards.
// Deletes a damaged file. A file that is only too short stays, because the download continues it.
bool IsComplete(const WebTask& task) {
    if (task.file.empty() || task.options.length < 0 || task.options.digest.empty()) return false;
    if (SizeOf(task.file) < task.options.length) return false;
    if (Mismatch(task).empty()) return true;
    std::remove(task.file.c_str());
    return false;
}

} // namespace

void WebThread::Transfer::SetUpConnection() {
    Set(CURLOPT_URL, task.url.c_str());
    if (Web::IsHere(task.url)) Set(CURLOPT_PROXY, ""); // a proxy can't reach this machine's own servers
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_REDIR_PROTOCOLS_STR, task.options.safely ? "https" : "http,https");
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, 10L);
    Set(CURLOPT_NOSIGNAL, 1L);
    // Ends a request without waiting for its DNS lookup, which would delay all other requests and the exit.
    Set(CURLOPT_QUICK_EXIT, 1L);
    Set(CURLOPT_ERRORBUFFER, error);
    static const std::string agent = "PelloryVale/" + Application::Version();
    Set(CURLOPT_USERAGENT, agent.c_str());
    if (task.options.timeout > 0) {
        Set(CURLOPT_TIMEOUT_MS, std::max(1L, static_cast<long>(task.options.timeout * 1000)));
    } else {
        Set(CURLOPT_CONNECTTIMEOUT, task.patience);
        Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        Set(CURLOPT_LOW_SPEED_TIME, task.patience);
    }
}

void WebThread::Transfer::SetUpRequest() {
    if (task.posts) {
        Set(CURLOPT_POST, 1L);
        Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(task.body.size()));
        Set(CURLOPT_POSTFIELDS, task.body.c_str());
        AddHeader("Expect:"); // saves a round trip before long bodies
    }
    for (const auto& [name, value] : task.options.headers) AddHeader(OneLine(name + ": " + value));
    if (task.file.empty())
        Set(CURLOPT_ACCEPT_ENCODING, "");
    else if ((held = SizeOf(task.file)) > 0)
        AddHeader("Range: bytes=" + std::to_string(held) + "-");
    Set(CURLOPT_HTTPHEADER, headers);
}

void WebThread::Transfer::SetUpListeners() {
    Set(CURLOPT_WRITEDATA, this);
    Set(
        CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t one, size_t count, void* to) -> size_t {
            return static_cast<Transfer*>(to)->Take(bytes, one * count);
        });
    Set(CURLOPT_HEADERDATA, this);
    Set(
        CURLOPT_HEADERFUNCTION, +[](char* line, size_t one, size_t count, void* to) -> size_t {
            static_cast<Transfer*>(to)->TakeHeader({line, one * count});
            return one * count;
        });
    Set(CURLOPT_NOPROGRESS, 0L);
    Set(CURLOPT_XFERINFODATA, this);
    Set(
        CURLOPT_XFERINFOFUNCTION,
        +[](void* of, curl_off_t whole, curl_off_t come, curl_off_t, curl_off_t) -> int {
            auto& transfer = *static_cast<Transfer*>(of);
            WebCall& call = *transfer.task.call;
            call.bytesWhole_ = whole;
            // Also limits the compressed size, because endless data could unpack to nothing.
            return call.cancelled_ ||
                   (transfer.task.file.empty() && !transfer.Fits(static_cast<size_t>(come)));
        });
}

WebThread::WebThread(Runtime& runtime) : runtime_(runtime) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    (void)ready;
    multi_ = curl_multi_init();
    thread_ = std::thread([this] { Work(); });
}

WebThread::~WebThread() {
    {
        std::lock_guard lock(mutex_);
        ending_ = true;
    }
    curl_multi_wakeup(static_cast<CURLM*>(multi_));
    thread_.join();
    curl_multi_cleanup(static_cast<CURLM*>(multi_));
}

void WebThread::Add(WebTask task) {
    {
        std::lock_guard lock(mutex_);
        waiting_.push_back(std::move(task));
    }
    curl_multi_wakeup(static_cast<CURLM*>(multi_));
}

void WebThread::Answer(const std::shared_ptr<WebCall>& call, WebAnswer answer) {
    runtime_.Post([call, answer = std::move(answer)]() mutable {
        if (call->cancelled_) return;
        call->answer_ = std::move(answer);
        call->done_ = true;
        if (call->handler_) std::exchange(call->handler_, nullptr)(call->answer_);
    });
}

void WebThread::Work() {
    auto* multi = static_cast<CURLM*>(multi_);
    std::map<CURL*, std::unique_ptr<Transfer>> running;

    for (;;) {
        std::vector<WebTask> arrived;
        {
            std::lock_guard lock(mutex_);
            if (ending_) break;
            arrived.swap(waiting_);
        }
        for (WebTask& task : arrived) {
            if (IsComplete(task)) {
                Answer(task.call, {.ok = true, .status = 200});
                continue;
            }
            auto transfer = std::make_unique<Transfer>(std::move(task));
            curl_multi_add_handle(multi, transfer->easy);
            running[transfer->easy] = std::move(transfer);
        }

        int busy = 0, left = 0;
        curl_multi_perform(multi, &busy);
        while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            auto ended = running.find(message->easy_handle);
            int result = message->data.result;
            curl_multi_remove_handle(multi, ended->first); // invalidates `message`
            Finish(*ended->second, result);
            running.erase(ended);
        }
        curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
    for (const auto& [easy, transfer] : running) curl_multi_remove_handle(multi, easy);
}

void WebThread::Finish(Transfer& transfer, int result) {
    WebAnswer& answer = transfer.answer;
    answer.status = transfer.Status();
    bool download = !transfer.task.file.empty();
    // `Take` opens the file with the first bytes, so an empty file hasn't been opened yet.
    if (download && result == CURLE_OK && answer.status < 400 && !transfer.file) transfer.OpenFile();
    if (transfer.file && !transfer.task.options.digest.empty() && std::fflush(transfer.file) == 0)
        fdatasync(fileno(transfer.file)); // the data must be on disk before the file gets its final name
    if (transfer.file && std::fclose(std::exchange(transfer.file, nullptr)) != 0)
        transfer.fileError = transfer.task.file + " can't be written: " + std::strerror(errno);

    // If the file was complete already, the server refuses to continue it and sends its length.
    bool complete = download && answer.status == 416 && transfer.held > 0 &&
                    transfer.range == "bytes */" + std::to_string(transfer.held);
    // Any other 416 means that the server's file is shorter than the one on disk, which must be from another
    // version. The one on disk is deleted, so that the next download starts over.
    if (download && answer.status == 416 && !complete) transfer.isDamaged = true;
    if (complete || (download && result == CURLE_OK && answer.status < 400 && transfer.fileError.empty())) {
        transfer.fileError = Mismatch(transfer.task);
        transfer.isDamaged = !transfer.fileError.empty();
        complete = complete && !transfer.isDamaged;
    }
    if (transfer.isDamaged) std::remove(transfer.task.file.c_str());
    answer.ok = complete || (result == CURLE_OK && answer.status < 400 && transfer.fileError.empty());
    if (complete) answer.body.clear();
    if (answer.ok)
        answer.error.clear();
    else if (!transfer.fileError.empty())
        answer.error = transfer.fileError;
    else if (result != CURLE_OK)
        answer.error = *transfer.error ? transfer.error : curl_easy_strerror(static_cast<CURLcode>(result));
    if (transfer.tooLong) answer = WebAnswer::TooLong(transfer.task.options.bytes);
    Answer(transfer.task.call, std::move(answer));
}

} // namespace engine
