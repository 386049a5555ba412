// Carries all transfers of a run on one thread of its own. `Web` is the way in.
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
    bool posts = false;
    std::string body;
    std::string file; // where a download goes
    WebOptions options;
    long patience = 30; // seconds without progress
};

class WebThread {
  public:
    explicit WebThread(Runtime& runtime);
    ~WebThread(); // breaks off what is under way

    void Add(WebTask task);
    // From any thread, heard in a later frame.
    void Answer(const std::shared_ptr<WebCall>& call, WebAnswer answer);

  private:
    struct Transfer;
    void Work();
    void Finish(Transfer& transfer, int result);

    Runtime& runtime_;
    void* multi_;
    std::mutex mutex_;
    std::vector<WebTask> waiting_;
    bool ending_ = false;
    std::thread thread_;
};

} // namespace engine
