#include "engine/base/Log.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <memory>
#include <mutex>
#include <vector>

namespace engine {

namespace {

struct Listener {
    int id;
    std::shared_ptr<std::function<void(const Log::Line&)>> onLine;
};

struct LogState {
    std::recursive_mutex mutex; // a listener may log, too
    std::vector<Listener> listeners;
    int nextListenerId = 1;
    std::atomic<bool> writesToTerminal{true}, writesOnlyErrors{false};
};

LogState& SharedLogState() {
    static LogState* state = new LogState; // never freed, because static objects may log in their destructors
    return *state;
}

} // namespace

void Log::Write(LogLevel level, std::string_view text, std::string_view trace) {
    LogState& state = SharedLogState();
    std::lock_guard lock(state.mutex); // makes `Unlisten` wait until no listener is being called
    if (state.writesToTerminal && (level == LogLevel::Error || !state.writesOnlyErrors)) {
        std::FILE* stream = level == LogLevel::Error ? stderr : stdout;
        std::fprintf(stream, "%s%.*s\n", level == LogLevel::Error ? "error: " : "",
                     static_cast<int>(text.size()), text.data());
        if (!trace.empty()) std::fprintf(stream, "  %.*s\n", static_cast<int>(trace.size()), trace.data());
    }
    const std::vector<Listener> listeners = state.listeners;
    if (listeners.empty()) return;
    Line line{level, std::string(text), std::string(trace)};
    for (const Listener& listener : listeners) try {
            // An earlier listener may have removed this one.
            if (std::ranges::count(state.listeners, listener.id, &Listener::id)) (*listener.onLine)(line);
        } catch (...) { // logging must not throw
        }
}

void Log::SetWriting(bool isOn) {
    SharedLogState().writesToTerminal = isOn;
}
void Log::SetOnlyErrors(bool isOn) {
    SharedLogState().writesOnlyErrors = isOn;
}
bool Log::Writing() {
    return SharedLogState().writesToTerminal;
}

int Log::Listen(std::function<void(const Line&)> listener) {
    LogState& state = SharedLogState();
    std::lock_guard lock(state.mutex);
    state.listeners.push_back(
        {state.nextListenerId, std::make_shared<std::function<void(const Line&)>>(std::move(listener))});
    return state.nextListenerId++;
}

void Log::Unlisten(int id) {
    LogState& state = SharedLogState();
    std::lock_guard lock(state.mutex);
    std::erase_if(state.listeners, [id](const Listener& listener) { return listener.id == id; });
}

struct LogCapture::Capture {
    std::mutex mutex;
    std::vector<Log::Line> lines;
};

LogCapture::LogCapture() : capture_(new Capture) {
    listenerId_ = Log::Listen([capture = capture_](const Log::Line& line) {
        std::lock_guard lock(capture->mutex);
        capture->lines.push_back(line);
    });
}

LogCapture::~LogCapture() {
    Log::Unlisten(listenerId_);
    delete capture_;
}

std::string LogCapture::Text() const {
    std::lock_guard lock(capture_->mutex);
    std::string text;
    for (const Log::Line& line : capture_->lines) text += line.text + "\n";
    return text;
}

bool LogCapture::Has(std::string_view text) const {
    return Text().find(text) != std::string::npos;
}

int LogCapture::Errors() const {
    std::lock_guard lock(capture_->mutex);
    int errorCount = 0;
    for (const Log::Line& line : capture_->lines) errorCount += line.level == LogLevel::Error;
    return errorCount;
}

void LogCapture::Clear() {
    std::lock_guard lock(capture_->mutex);
    capture_->lines.clear();
}

} // namespace engine
