// What differs from one installation to another: service hosts, keys, the databases' password. Never a
// literal in code.
//
// The development values lie in app/settings.json, which has all names and is read on first use; the
// environment variable PELLORY_SETTINGS names a further file whose values go before them.
#pragma once

#include <string>
#include <string_view>

namespace engine {

class Settings {
  public:
    // Empty, or 0, with a log line when the file doesn't have it.
    static std::string Text(std::string_view name); // "server.address"
    static int Int(std::string_view name);
    static bool Has(std::string_view name);

    // Until the program ends: for launch options and tests.
    static void Set(std::string_view name, std::string_view value);
    static void Reset(); // to what the files say
};

} // namespace engine
