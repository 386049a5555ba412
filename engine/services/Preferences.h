// Stores small values under a key from one session to the next: options, flags, counters.
//
//     Preferences().SetInt("Quality", 2);
//     ProtectedPreferences().SetText("PlayerServerToken", token);
//
// Changes are saved after a second on a background thread, by `Flush`, and at the end of the session. Each
// save writes a new file and then replaces the old one. Reading a value as another type returns the fallback.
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
    // `isReadableByOwnerOnly`: other users of the machine can't read the file. `secretStore`: a store that
    // `DeleteAll` clears, too.
    PreferenceStore(std::string file, bool isReadableByOwnerOnly, PreferenceStore* secretStore = nullptr);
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
    void DeleteAll(); // also clears `secretStore`, if given
    bool Flush();     // returns false and logs an error if the file can't be written; the old file stays
    // Like `Flush`, but in the background. The routine ends when all changes made until now are on disk, or
    // when writing them has failed.
    RoutineHandle FlushInBackground();

  private:
    using Value = std::variant<std::string, int, float>;
    void LoadValues();
    void SetValue(std::string_view key, Value value);
    void MarkChanged();
    void ScheduleSave(float seconds); // in the background; tries again after a failure
    void StartWrite(std::launch launchPolicy);
    bool WaitUntilSaved(); // waits for a running save; returns false if it has failed
    bool IsWriting() const;
    Routine RunBackgroundFlush();

    std::string filePath_;
    bool isReadableByOwnerOnly_;
    PreferenceStore* alsoClearedStore_;
    bool hasUnsavedChanges_ = false;
    Cancellable saveTimer_;
    std::future<bool> runningWrite_;
    std::map<std::string, Value, std::less<>> values_;
};

// Both stores are files in the data folder. They are read on first use.
PreferenceStore& Preferences();
// For secrets such as session tokens. `Preferences().DeleteAll()` clears them, too.
PreferenceStore& ProtectedPreferences();

} // namespace engine
