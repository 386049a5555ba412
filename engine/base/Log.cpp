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
    std::shared_ptr<std::function<void(const Log::Line&)>> call;
};

struct Feed {
    std::recursive_mutex mutex; // a listener may log, too
    std::vector<Listener> listeners;
    int nextId = 1;
    std::atomic<bool> writing{true}, onlyErrors{false};
};

Feed& TheFeed() {
    static Feed* feed = new Feed; // never freed, because static objects may log in their destructors
    return *feed;
}

} // namespace

void Log::Write(LogLevel level, std::string_view text, std::string_view trace) {
    Feed& feed = TheFeed();
    std::lock_guard lock(feed.mutex); // makes `Unlisten` wait until no listener is being called
    if (feed.writing && (level == LogLevel::Error || !feed.onlyErrors)) {
        std::FILE* out = level == LogLevel::Error ? stderr : stdout;
        std::fprintf(out, "%s%.*s\n", level == LogLevel::Error ? "error: " : "",
                     static_cast<int>(text.size()), text.data());
        if (!trace.empty()) std::fprintf(out, "  %.*s\n", static_cast<int>(trace.size()), trace.data());
    }
    const std::vector<Listener> listeners = feed.listeners;
    if (listeners.empty()) return;
    Line line{level, std::string(text), std::string(trace)};
    for (const Listener& listener : listeners) try {
            // An earlier listener may have removed this one.
            if (std::ranges::count(feed.listeners, listener.id, &Listener::id)) (*listener.call)(line);
        } catch (...) { // logging must not throw
        }
}

void Log::SetWriting(bool on) {
    TheFeed().writing = on;
}
void Log::SetOnlyErrors(bool only) {
    TheFeed().onlyErrors = only;
}
bool Log::Writing() {
    return TheFeed().writing;
}

int Log::Listen(std::function<void(const Line&)> listener) {
    Feed& feed = TheFeed();
    std::lock_guard lock(feed.mutex);
    feed.listeners.push_back(
        {feed.nextId, std::make_shared<std::function<void(const Line&)>>(std::move(listener))});
    return feed.nextId++;
}

void Log::Unlisten(int id) {
    Feed& feed = TheFeed();
    std::lock_guard lock(feed.mutex);
    std::erase_if(feed.listeners, [id](const Listener& listener) { return listener.id == id; });
}

struct LogCapture::Lines {
    std::mutex mutex;
    std::vector<Log::Line> all;
};

LogCapture::LogCapture() : lines_(new Lines) {
    id_ = Log::Listen([lines = lines_](const Log::Line& line) {
        std::lock_guard lock(lines->mutex);
        lines->all.push_back(line);
    });
}

LogCapture::~LogCapture() {
    Log::Unlisten(id_);
    delete lines_;
}

std::string LogCapture::Text() const {
    std::lock_guard lock(lines_->mutex);
    std::string text;
    for (const Log::Line& line : lines_->all) text += line.text + "\n";
    return text;
}

bool LogCapture::Has(std::string_view part) const {
    return Text().find(part) != std::string::npos;
}

int LogCapture::Errors() const {
    std::lock_guard lock(lines_->mutex);
    int count = 0;
    for (const Log::Line& line : lines_->all) count += line.level == LogLevel::Error;
    return count;
}

void LogCapture::Clear() {
    std::lock_guard lock(lines_->mutex);
    lines_->all.clear();
}

} // namespace engine
