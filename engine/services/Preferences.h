// Small things kept from one run to the next, each under a key: choices, marks, counters.
//
//     Preferences().SetInt("Quality", 2);
//     ProtectedPreferences().SetText("PlayerServerToken", token);
//
// Changes are written a second later, on a thread of their own, with `Flush` and at the end of the run,
// always beside the old file and then in its place. A key holds one value; reading it as another kind gives
// the fallback.
#pragma once

#include <future>
#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "engine/frame/Routine.h"
#include "engine/frame/Timers.h"

namespace engine {

class PreferenceStore {
  public:
    // `ownerOnly`: no other user of the machine can read the file. `secrets` are deleted together with this
    // store.
    PreferenceStore(std::string file, bool ownerOnly, PreferenceStore* secrets = nullptr);
    ~PreferenceStore();
    PreferenceStore(const PreferenceStore&) = delete;

    bool Has(std::string_view key) const;
    std::string Text(std::string_view key, std::string_view fallback = {}) const;
    int Int(std::string_view key, int fallback = 0) const;
    float Float(std::string_view key, float fallback = 0) const;

    void SetText(std::string_view key, std::string_view value);
    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);

    void Delete(std::string_view key);
    void DeleteAll(); // on the common store: the protected one too
    bool Flush();     // false, with a log line, when the file can't be written; the old one stays
    // The same beside the game; it ends when the disk has all that was changed until now.
    RoutineHandle Keep();

  private:
    using Value = std::variant<std::string, int, float>;
    void Read();
    void Put(std::string_view key, Value value);
    void Changed();
    void Save(std::launch how);
    bool IsSaved(); // waits for what is being written
    bool IsWriting() const;
    Routine Keeping();

    std::string file_;
    bool ownerOnly_;
    PreferenceStore* secrets_;
    bool changed_ = false;
    Cancellable saving_;
    std::future<bool> writing_;
    std::map<std::string, Value, std::less<>> values_;
};

// Both lie in the data folder and are read when the run first asks for them.
PreferenceStore& Preferences();
// For secrets such as session tokens.
PreferenceStore& ProtectedPreferences();

} // namespace engine
