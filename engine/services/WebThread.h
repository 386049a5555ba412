// Runs all HTTP transfers on one background thread. Used through `Web`.
#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "engine/services/Web.h"

namespace engine {

class Runtime;

struct WebTask {
    std::shared_ptr<WebCall> call;
    std::string url;
    bool isPost = false;
    std::string body;
    std::string file; // target of a download; empty for other requests
    WebOptions options;
    long timeoutSeconds = 30; // without progress until the request fails
};

class WebThread {
  public:
    explicit WebThread(Runtime& runtime);
    ~WebThread(); // aborts running transfers

    void Add(WebTask task);
    // Completes the call in a later frame. Callable from any thread.
    void Answer(const std::shared_ptr<WebCall>& call, WebAnswer answer);

  private:
    struct Transfer;
    void RunTransfers();
    void FinishTransfer(Transfer& transfer, int curlResult);

    Runtime& runtime_;
    void* curlMultiHandle_;
    std::mutex mutex_; // for `newTasks_` and `isEnding_`
    std::vector<WebTask> newTasks_;
    bool isEnding_ = false;
    std::thread thread_;
};

} // namespace engine
