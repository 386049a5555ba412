#include "engine/services/Preferences.h"

#include <chrono>
#include <cstdio>
#include <filesystem>

#include <nlohmann/json.hpp>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/services/Application.h"

namespace engine {

using Json = nlohmann::json;

PreferenceStore::PreferenceStore(std::string file, bool isReadableByOwnerOnly, PreferenceStore* secretStore)
    : filePath_(std::move(file)), isReadableByOwnerOnly_(isReadableByOwnerOnly),
      alsoClearedStore_(secretStore) {
    LoadValues();
}

PreferenceStore::~PreferenceStore() {
    saveTimer_.Cancel();
    Flush();
}

void PreferenceStore::LoadValues() {
    std::optional<std::string> fileText = ReadFile(filePath_);
    std::error_code ignored;
    if (!fileText && !std::filesystem::exists(filePath_, ignored)) return; // first start
    Json json = Json::parse(fileText.value_or(""), nullptr, false);
    if (!json.is_object()) {
        // Kept so that it can be repaired; the next save would overwrite it.
        std::string damagedFile = filePath_ + ".damaged";
        for (int n = 2; std::filesystem::exists(damagedFile); ++n)
            damagedFile = filePath_ + ".damaged" + std::to_string(n);
        std::rename(filePath_.c_str(), damagedFile.c_str());
        return Log::Error(filePath_ + (fileText ? " is damaged" : " can't be read") +
                          ": all values are reset. Renamed to " + damagedFile);
    }
    for (const auto& [key, value] : json.items()) {
        if (value.is_string()) values_[key] = value.get<std::string>();
        if (value.is_number_integer()) values_[key] = value.get<int>();
        if (value.is_number_float()) values_[key] = value.get<float>();
    }
}

bool PreferenceStore::Has(std::string_view key) const {
    return values_.contains(key);
}

namespace {
template <class T, class Values>
const T* StoredValue(const Values& values, std::string_view key) {
    auto found = values.find(key);
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}
} // namespace

std::string PreferenceStore::Text(std::string_view key, std::string_view fallback) const {
    const auto* value = StoredValue<std::string>(values_, key);
    return value ? *value : std::string(fallback);
}

int PreferenceStore::Int(std::string_view key, int fallback) const {
    const int* value = StoredValue<int>(values_, key);
    return value ? *value : fallback;
}

float PreferenceStore::Float(std::string_view key, float fallback) const {
    const float* value = StoredValue<float>(values_, key);
    return value ? *value : fallback;
}

void PreferenceStore::SetText(std::string_view key, std::string_view value) {
    SetValue(key, std::string(value));
}
void PreferenceStore::SetInt(std::string_view key, int value) {
    SetValue(key, value);
}
void PreferenceStore::SetFloat(std::string_view key, float value) {
    SetValue(key, value);
}

void PreferenceStore::SetValue(std::string_view key, Value value) {
    auto found = values_.find(key);
    if (found != values_.end() && found->second == value) return;
    values_[std::string(key)] = std::move(value);
    MarkChanged();
}

void PreferenceStore::Delete(std::string_view key) {
    auto found = values_.find(key);
    if (found == values_.end()) return;
    values_.erase(found);
    MarkChanged();
}

void PreferenceStore::DeleteAll() {
    values_.clear();
    MarkChanged();
    Flush(); // at once, so that deleted data doesn't come back after a crash
    if (alsoClearedStore_) alsoClearedStore_->DeleteAll();
}

void PreferenceStore::MarkChanged() {
    hasUnsavedChanges_ = true;
    ScheduleSave(1);
}

void PreferenceStore::ScheduleSave(float seconds) {
    constexpr float kRetrySeconds = 10; // after a failure, such as a full disk; each failure logs an error
    if (saveTimer_.Pending() || !Runtime::Exists()) return;
    saveTimer_ = After(seconds, Clock::Real, [this] {
        if (Time::simulated) {
            Flush(); // a simulated run must not depend on the machine's speed
        } else if (IsWriting()) {
            ScheduleSave(1);
        } else if (!WaitUntilSaved()) {
            ScheduleSave(kRetrySeconds);
        } else if (hasUnsavedChanges_) {
            StartWrite(std::launch::async);
            ScheduleSave(1); // in a second, checks whether this save has succeeded
        }
    });
}

bool PreferenceStore::IsWriting() const {
    return runningWrite_.valid() &&
           runningWrite_.wait_for(std::chrono::seconds(0)) == std::future_status::timeout;
}

RoutineHandle PreferenceStore::FlushInBackground() {
    return Routines::Current().StartFree(RunBackgroundFlush());
}

Routine PreferenceStore::RunBackgroundFlush() {
    if (Time::simulated) {
        Flush();
        co_return;
    }
    const Until writeFinished([this] { return !IsWriting(); });
    if (IsWriting()) co_await writeFinished;
    StartWrite(std::launch::async);
    co_await writeFinished;
}

bool PreferenceStore::WaitUntilSaved() {
    if (!runningWrite_.valid() || runningWrite_.get()) return true;
    hasUnsavedChanges_ = true;
    return false;
}

bool PreferenceStore::Flush() {
    StartWrite(std::launch::deferred);
    return WaitUntilSaved();
}

void PreferenceStore::StartWrite(std::launch launchPolicy) {
    WaitUntilSaved();
    if (!hasUnsavedChanges_) return;
    Json json = Json::object();
    for (const auto& [key, value] : values_)
        std::visit([&](const auto& typedValue) { json[key] = typedValue; }, value);
    // Replaces invalid UTF-8, which texts from servers may contain. Without this, nothing could be saved.
    std::string jsonText = json.dump(1, ' ', false, Json::error_handler_t::replace);
    runningWrite_ = std::async(launchPolicy, WriteFile, filePath_, jsonText + "\n", isReadableByOwnerOnly_);
    hasUnsavedChanges_ = false;
}

namespace {

struct Stores {
    PreferenceStore secrets{Application::DataFolder() + "/protected.json", true};
    PreferenceStore preferences{Application::DataFolder() + "/preferences.json", false, &secrets};
};

} // namespace

PreferenceStore& Preferences() {
    return Runtime::Current().Part<Stores>().preferences;
}
PreferenceStore& ProtectedPreferences() {
    return Runtime::Current().Part<Stores>().secrets;
}

} // namespace engine
