// Writes information and errors to the terminal. Listeners get all lines, even if the terminal doesn't.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogLevel { Info, Error };

class Log {
  public:
    struct Line {
        LogLevel level;
        std::string text;
        std::string trace; // where it came from, if known
    };

    static void Info(std::string_view text) { Write(LogLevel::Info, text); }
    static void Error(std::string_view text, std::string_view trace = {}) {
        Write(LogLevel::Error, text, trace);
    }
    static void Write(LogLevel level, std::string_view text, std::string_view trace = {});

    // Switches the output to the terminal on or off.
    static void SetWriting(bool isOn);
    static void SetOnlyErrors(bool isOn); // other lines go only to the listeners
    static bool Writing();

    // The listener is called on the thread that logs; keep it short. Returns the id for `Unlisten`.
    static int Listen(std::function<void(const Line&)> listener);
    static void Unlisten(int id);
};

// Collects what is logged during its lifetime. For tests, and for tools that report at their end.
class LogCapture {
  public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;

    bool Has(std::string_view text) const;
    std::string Text() const;
    int Errors() const;
    void Clear();

  private:
    struct Capture;
    Capture* capture_;
    int listenerId_;
};

} // namespace engine
