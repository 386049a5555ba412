// Settings that differ between installations: service hosts, keys, the databases' password. Never hard-code
// them.
//
// app/settings.json contains all names, with the values for development. The environment variable
// PELLORY_SETTINGS can name another file, whose values take precedence. Both are read on first use.
#pragma once

#include <string>
#include <string_view>

namespace engine {

class Settings {
  public:
    // Returns an empty string or 0 and logs an error if the setting is missing.
    static std::string Text(std::string_view name); // "server.address"
    static int Int(std::string_view name);
    static bool Has(std::string_view name);

    // Overrides a value until the program ends. For launch options and tests.
    static void Set(std::string_view name, std::string_view value);
    static void Reset(); // reads the files again
};

} // namespace engine
