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
    CURL* easyHandle = nullptr;
    curl_slist* headers = nullptr;
    char curlError[CURL_ERROR_SIZE] = "";
    WebAnswer answer;
    bool isAnswerTooLong = false;

    // Only for downloads. The file is opened after the response's headers,
    // because they tell which part of the file follows.
    int64_t bytesOnDisk = 0;
    std::string contentRange; // the header of the answer
    std::FILE* file = nullptr;
    std::string fileError;
    bool isFileDamaged = false; // the received file doesn't have the expected size or hash

    explicit Transfer(WebTask newTask) : task(std::move(newTask)), easyHandle(curl_easy_init()) {
        SetUpConnection();
        SetUpRequest();
        SetUpCallbacks();
    }
    Transfer(const Transfer&) = delete;
    ~Transfer() {
        if (file) std::fclose(file);
        if (easyHandle) curl_easy_cleanup(easyHandle);
        curl_slist_free_all(headers);
    }

    template <class Value>
    void SetOption(CURLoption option, Value value) {
        curl_easy_setopt(easyHandle, option, value);
    }
    void AddHeader(const std::string& line) { headers = curl_slist_append(headers, line.c_str()); }

    void SetUpConnection();
    void SetUpRequest();
    void SetUpCallbacks();

    int Status() const {
        long status = 0;
        curl_easy_getinfo(easyHandle, CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }

    // Returns the length of the server's file, or -1 if the answer to a request for a part doesn't tell it.
    int64_t ServerFileLength() const {
        int64_t length = -1;
        if (const size_t slash = contentRange.find('/'); slash != std::string::npos)
            std::from_chars(contentRange.data() + slash + 1, contentRange.data() + contentRange.size(),
                            length);
        return length;
    }

    // Appends if the server continues right after the bytes on disk, and overwrites the file if the server
    // sends all of it. Any other part is an error.
    bool OpenFile() {
        bool continuesFile =
            Status() == 206 && contentRange.starts_with("bytes " + std::to_string(bytesOnDisk) + "-");
        if (Status() == 206 && !continuesFile) {
            fileError = "the server sent a different part of the file than requested";
            return false;
        }
        // Most servers refuse to continue a file that is longer than theirs, but some answer "bytes 19-9/10".
        if (continuesFile && ServerFileLength() >= 0 && ServerFileLength() < bytesOnDisk) {
            fileError = "the server's file is shorter than the part on disk";
            isFileDamaged = true;
            return false;
        }
        if (!continuesFile) bytesOnDisk = 0;
        file = std::fopen(task.file.c_str(), continuesFile ? "ab" : "wb");
        if (!file) fileError = task.file + " can't be written: " + std::strerror(errno);
        return file != nullptr;
    }

    bool CheckSizeLimit(size_t byteCount) {
        isAnswerTooLong |= byteCount > task.options.bytes;
        return !isAnswerTooLong;
    }

    // Returns false if the file would get longer than expected.
    bool CheckExpectedLength(size_t newByteCount) {
        const int64_t newLength = bytesOnDisk + task.call->BytesDone() + static_cast<int64_t>(newByteCount);
        if (task.options.length < 0 || newLength <= task.options.length) return true;
        fileError = "the server sends more than " + std::to_string(task.options.length) + " bytes";
        isFileDamaged = true;
        return false;
    }

    size_t ReceiveBytes(const char* bytes, size_t byteCount) {
        if (task.file.empty() || Status() >= 400) {
            if (!CheckSizeLimit(answer.body.size() + byteCount)) return 0;
            answer.body.append(bytes, byteCount);
        } else {
            if (!file && !OpenFile()) return 0;
            if (!CheckExpectedLength(byteCount)) return 0;
            if (std::fwrite(bytes, 1, byteCount, file) != byteCount) {
                fileError = task.file + " can't be written: " + std::strerror(errno);
                return 0;
            }
        }
        task.call->receivedBytes_ = task.call->receivedBytes_ + static_cast<int64_t>(byteCount);
        return byteCount;
    }

    void ReceiveHeader(std::string_view line) {
        while (!line.empty() && (line.back() == '\r' || line.back() == '\n')) line.remove_suffix(1);
        if (line.starts_with("HTTP/")) {
            answer.error = ForLog(line); // used if the request fails
            contentRange.clear();
        }
        constexpr std::string_view kContentRangeHeader = "content-range:";
        if (line.size() < kContentRangeHeader.size() ||
            strncasecmp(line.data(), kContentRangeHeader.data(), kContentRangeHeader.size()) != 0)
            return;
        line.remove_prefix(kContentRangeHeader.size());
        while (line.starts_with(' ') || line.starts_with('\t')) line.remove_prefix(1); // spaces are optional
        contentRange = line;
    }
};

namespace {

// Removes line breaks, which would start another header.
std::string RemoveLineBreaks(std::string text) {
    std::erase_if(text, [](char letter) { return letter == '\r' || letter == '\n'; });
    return text;
}

int64_t FileSize(const std::string& path) {
    std::FILE* file = std::fopen(path.c_str(), "rb");
    if (!file) return 0;
    std::fseek(file, 0, SEEK_END);
    int64_t size = std::ftell(file);
    std::fclose(file);
    return std::max<int64_t>(size, 0);
}

// Returns how the file differs from the expected size and hash, or an empty string.
std::string DescribeMismatch(const WebTask& task) {
    const int64_t size = FileSize(task.file), expectedSize = task.options.length;
    if (expectedSize >= 0 && size != expectedSize)
        return "the file has " + std::to_string(size) + " bytes instead of " + std::to_string(expectedSize);
    const std::string& expectedDigest = task.options.digest;
    const size_t space = expectedDigest.find(' ');
    if (expectedDigest.empty() ||
        FileDigest(expectedDigest.substr(0, space), task.file) == expectedDigest.substr(space + 1))
        return "";
    return "the file has the wrong hash";
}

// Returns whether the whole file was downloaded before, for example by a run that crashed right afterwards.
// Deletes a damaged file. A file that is only too short stays, because the download continues it.
bool CheckForCompleteFile(const WebTask& task) {
    if (task.file.empty() || task.options.length < 0 || task.options.digest.empty()) return false;
    if (FileSize(task.file) < task.options.length) return false;
    if (DescribeMismatch(task).empty()) return true;
    std::remove(task.file.c_str());
    return false;
}

} // namespace

void WebThread::Transfer::SetUpConnection() {
    SetOption(CURLOPT_URL, task.url.c_str());
    if (Web::IsHere(task.url)) SetOption(CURLOPT_PROXY, ""); // a proxy can't reach this machine's own servers
    SetOption(CURLOPT_PROTOCOLS_STR, "http,https");
    SetOption(CURLOPT_REDIR_PROTOCOLS_STR, task.options.safely ? "https" : "http,https");
    SetOption(CURLOPT_FOLLOWLOCATION, 1L);
    SetOption(CURLOPT_MAXREDIRS, 10L);
    SetOption(CURLOPT_NOSIGNAL, 1L);
    // Ends a request without waiting for its DNS lookup, which would delay all other requests and the exit.
    SetOption(CURLOPT_QUICK_EXIT, 1L);
    SetOption(CURLOPT_ERRORBUFFER, curlError);
    static const std::string userAgent = "PelloryVale/" + Application::Version();
    SetOption(CURLOPT_USERAGENT, userAgent.c_str());
    if (task.options.timeout > 0) {
        SetOption(CURLOPT_TIMEOUT_MS, std::max(1L, static_cast<long>(task.options.timeout * 1000)));
    } else {
        SetOption(CURLOPT_CONNECTTIMEOUT, task.timeoutSeconds);
        SetOption(CURLOPT_LOW_SPEED_LIMIT, 1L);
        SetOption(CURLOPT_LOW_SPEED_TIME, task.timeoutSeconds);
    }
}

void WebThread::Transfer::SetUpRequest() {
    if (task.isPost) {
        SetOption(CURLOPT_POST, 1L);
        SetOption(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(task.body.size()));
        SetOption(CURLOPT_POSTFIELDS, task.body.c_str());
        AddHeader("Expect:"); // saves a round trip before long bodies
    }
    for (const auto& [name, value] : task.options.headers) AddHeader(RemoveLineBreaks(name + ": " + value));
    if (task.file.empty())
        SetOption(CURLOPT_ACCEPT_ENCODING, "");
    else if ((bytesOnDisk = FileSize(task.file)) > 0)
        AddHeader("Range: bytes=" + std::to_string(bytesOnDisk) + "-");
    SetOption(CURLOPT_HTTPHEADER, headers);
}

void WebThread::Transfer::SetUpCallbacks() {
    SetOption(CURLOPT_WRITEDATA, this);
    SetOption(
        CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t itemSize, size_t itemCount, void* userData) -> size_t {
            return static_cast<Transfer*>(userData)->ReceiveBytes(bytes, itemSize * itemCount);
        });
    SetOption(CURLOPT_HEADERDATA, this);
    SetOption(
        CURLOPT_HEADERFUNCTION, +[](char* line, size_t itemSize, size_t itemCount, void* userData) -> size_t {
            static_cast<Transfer*>(userData)->ReceiveHeader({line, itemSize * itemCount});
            return itemSize * itemCount;
        });
    SetOption(CURLOPT_NOPROGRESS, 0L);
    SetOption(CURLOPT_XFERINFODATA, this);
    SetOption(
        CURLOPT_XFERINFOFUNCTION,
        +[](void* userData, curl_off_t totalBytes, curl_off_t receivedBytes, curl_off_t, curl_off_t) -> int {
            auto& transfer = *static_cast<Transfer*>(userData);
            WebCall& call = *transfer.task.call;
            call.totalBytes_ = totalBytes;
            // Also limits the compressed size, because endless data could unpack to nothing.
            return call.isCancelled_ || (transfer.task.file.empty() &&
                                         !transfer.CheckSizeLimit(static_cast<size_t>(receivedBytes)));
        });
}

WebThread::WebThread(Runtime& runtime) : runtime_(runtime) {
    static const CURLcode initResult = curl_global_init(CURL_GLOBAL_DEFAULT);
    (void)initResult;
    curlMultiHandle_ = curl_multi_init();
    thread_ = std::thread([this] { RunTransfers(); });
}

WebThread::~WebThread() {
    {
        std::lock_guard lock(mutex_);
        isEnding_ = true;
    }
    curl_multi_wakeup(static_cast<CURLM*>(curlMultiHandle_));
    thread_.join();
    curl_multi_cleanup(static_cast<CURLM*>(curlMultiHandle_));
}

void WebThread::Add(WebTask task) {
    {
        std::lock_guard lock(mutex_);
        newTasks_.push_back(std::move(task));
    }
    curl_multi_wakeup(static_cast<CURLM*>(curlMultiHandle_));
}

void WebThread::Answer(const std::shared_ptr<WebCall>& call, WebAnswer answer) {
    runtime_.Post([call, answer = std::move(answer)]() mutable {
        if (call->isCancelled_) return;
        call->answer_ = std::move(answer);
        call->isDone_ = true;
        if (call->handler_) std::exchange(call->handler_, nullptr)(call->answer_);
    });
}

void WebThread::RunTransfers() {
    auto* multiHandle = static_cast<CURLM*>(curlMultiHandle_);
    std::map<CURL*, std::unique_ptr<Transfer>> transfers;

    for (;;) {
        std::vector<WebTask> tasksToStart;
        {
            std::lock_guard lock(mutex_);
            if (isEnding_) break;
            tasksToStart.swap(newTasks_);
        }
        for (WebTask& task : tasksToStart) {
            if (CheckForCompleteFile(task)) {
                Answer(task.call, {.ok = true, .status = 200});
                continue;
            }
            auto transfer = std::make_unique<Transfer>(std::move(task));
            curl_multi_add_handle(multiHandle, transfer->easyHandle);
            transfers[transfer->easyHandle] = std::move(transfer);
        }

        int runningTransferCount = 0, messagesLeft = 0;
        curl_multi_perform(multiHandle, &runningTransferCount);
        while (CURLMsg* message = curl_multi_info_read(multiHandle, &messagesLeft)) {
            if (message->msg != CURLMSG_DONE) continue;
            auto endedTransfer = transfers.find(message->easy_handle);
            int curlResult = message->data.result;
            curl_multi_remove_handle(multiHandle, endedTransfer->first); // invalidates `message`
            FinishTransfer(*endedTransfer->second, curlResult);
            transfers.erase(endedTransfer);
        }
        curl_multi_poll(multiHandle, nullptr, 0, 1000, nullptr);
    }
    for (const auto& [easyHandle, transfer] : transfers) curl_multi_remove_handle(multiHandle, easyHandle);
}

void WebThread::FinishTransfer(Transfer& transfer, int curlResult) {
    WebAnswer& answer = transfer.answer;
    answer.status = transfer.Status();
    bool isDownload = !transfer.task.file.empty();
    // `ReceiveBytes` opens the file with the first bytes, so an empty file hasn't been opened yet.
    if (isDownload && curlResult == CURLE_OK && answer.status < 400 && !transfer.file) transfer.OpenFile();
    if (transfer.file && !transfer.task.options.digest.empty() && std::fflush(transfer.file) == 0)
        fdatasync(fileno(transfer.file)); // the data must be on disk before the file gets its final name
    if (transfer.file && std::fclose(std::exchange(transfer.file, nullptr)) != 0)
        transfer.fileError = transfer.task.file + " can't be written: " + std::strerror(errno);

    // If the file was complete already, the server refuses to continue it and sends its length.
    bool wasFileComplete = isDownload && answer.status == 416 && transfer.bytesOnDisk > 0 &&
                           transfer.contentRange == "bytes */" + std::to_string(transfer.bytesOnDisk);
    // Any other 416 means that the server's file is shorter than the one on disk, which must be from another
    // version. The one on disk is deleted, so that the next download starts over.
    if (isDownload && answer.status == 416 && !wasFileComplete) transfer.isFileDamaged = true;
    if (wasFileComplete ||
        (isDownload && curlResult == CURLE_OK && answer.status < 400 && transfer.fileError.empty())) {
        transfer.fileError = DescribeMismatch(transfer.task);
        transfer.isFileDamaged = !transfer.fileError.empty();
        wasFileComplete = wasFileComplete && !transfer.isFileDamaged;
    }
    if (transfer.isFileDamaged) std::remove(transfer.task.file.c_str());
    answer.ok =
        wasFileComplete || (curlResult == CURLE_OK && answer.status < 400 && transfer.fileError.empty());
    if (wasFileComplete) answer.body.clear();
    if (answer.ok)
        answer.error.clear();
    else if (!transfer.fileError.empty())
        answer.error = transfer.fileError;
    else if (curlResult != CURLE_OK)
        answer.error =
            *transfer.curlError ? transfer.curlError : curl_easy_strerror(static_cast<CURLcode>(curlResult));
    if (transfer.isAnswerTooLong) answer = WebAnswer::TooLong(transfer.task.options.bytes);
    Answer(transfer.task.call, std::move(answer));
}

} // namespace engine
