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

PreferenceStore::PreferenceStore(std::string file, bool ownerOnly, PreferenceStore* secrets)
    : file_(std::move(file)), ownerOnly_(ownerOnly), secrets_(secrets) {
    Read();
}

PreferenceStore::~PreferenceStore() {
    saving_.Cancel();
    Flush();
}

void PreferenceStore::Read() {
    std::optional<std::string> text = ReadFile(file_);
    std::error_code none;
    if (!text && !std::filesystem::exists(file_, none)) return; // first start
    Json stored = Json::parse(text.value_or(""), nullptr, false);
    if (!stored.is_object()) {
        // Kept so that it can be repaired; the next save would overwrite it.
        std::string aside = file_ + ".damaged";
        for (int n = 2; std::filesystem::exists(aside); ++n) aside = file_ + ".damaged" + std::to_string(n);
        std::rename(file_.c_str(), aside.c_str());
        return Log::Error(file_ + (text ? " is damaged" : " can't be read") +
                          ": all values are reset. Renamed to " + aside);
    }
    for (const auto& [key, value] : stored.items()) {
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
const T* Stored(const Values& values, std::string_view key) {
    auto found = values.find(key);
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}
} // namespace

std::string PreferenceStore::Text(std::string_view key, std::string_view fallback) const {
    const auto* value = Stored<std::string>(values_, key);
    return value ? *value : std::string(fallback);
}

int PreferenceStore::Int(std::string_view key, int fallback) const {
    const int* value = Stored<int>(values_, key);
    return value ? *value : fallback;
}

float PreferenceStore::Float(std::string_view key, float fallback) const {
    const float* value = Stored<float>(values_, key);
    return value ? *value : fallback;
}

void PreferenceStore::SetText(std::string_view key, std::string_view value) {
    Put(key, std::string(value));
}
void PreferenceStore::SetInt(std::string_view key, int value) {
    Put(key, value);
}
void PreferenceStore::SetFloat(std::string_view key, float value) {
    Put(key, value);
}

void PreferenceStore::Put(std::string_view key, Value value) {
    auto found = values_.find(key);
    if (found != values_.end() && found->second == value) return;
    values_[std::string(key)] = std::move(value);
    Changed();
}

void PreferenceStore::Delete(std::string_view key) {
    auto found = values_.find(key);
    if (found == values_.end()) return;
    values_.erase(found);
    Changed();
}

void PreferenceStore::DeleteAll() {
    values_.clear();
    Changed();
    Flush(); // at once, so that deleted data doesn't come back after a crash
    if (secrets_) secrets_->DeleteAll();
}

void PreferenceStore::Changed() {
    changed_ = true;
    SaveAfter(1);
}

void PreferenceStore::SaveAfter(float seconds) {
    constexpr float kRetry = 10; // seconds after a failure, such as a full disk; each failure logs an error
    if (saving_.Pending() || !Runtime::Exists()) return;
    saving_ = After(seconds, Clock::Real, [this] {
        if (Time::simulated) {
            Flush(); // a simulated run must not depend on the machine's speed
        } else if (IsWriting()) {
            SaveAfter(1);
        } else if (!WaitUntilSaved()) {
            SaveAfter(kRetry);
        } else if (changed_) {
            Save(std::launch::async);
            SaveAfter(1); // in a second, checks whether this save has succeeded
        }
    });
}

bool PreferenceStore::IsWriting() const {
    return writing_.valid() && writing_.wait_for(std::chrono::seconds(0)) == std::future_status::timeout;
}

RoutineHandle PreferenceStore::FlushInBackground() {
    return Routines::Current().StartFree(BackgroundFlush());
}

Routine PreferenceStore::BackgroundFlush() {
    if (Time::simulated) {
        Flush();
        co_return;
    }
    const Until isFree([this] { return !IsWriting(); });
    if (IsWriting()) co_await isFree;
    Save(std::launch::async);
    co_await isFree;
}

bool PreferenceStore::WaitUntilSaved() {
    if (!writing_.valid() || writing_.get()) return true;
    changed_ = true;
    return false;
}

bool PreferenceStore::Flush() {
    Save(std::launch::deferred);
    return WaitUntilSaved();
}

void PreferenceStore::Save(std::launch how) {
    WaitUntilSaved();
    if (!changed_) return;
    Json all = Json::object();
    for (const auto& [key, value] : values_) std::visit([&](const auto& plain) { all[key] = plain; }, value);
    // Replaces invalid UTF-8, which texts from servers may contain. Without this, nothing could be saved.
    std::string text = all.dump(1, ' ', false, Json::error_handler_t::replace);
    writing_ = std::async(how, WriteFile, file_, text + "\n", ownerOnly_);
    changed_ = false;
}

namespace {

struct Stores {
    PreferenceStore secrets{Application::DataFolder() + "/protected.json", true};
    PreferenceStore common{Application::DataFolder() + "/preferences.json", false, &secrets};
};

} // namespace

PreferenceStore& Preferences() {
    return Runtime::Current().Part<Stores>().common;
}
PreferenceStore& ProtectedPreferences() {
    return Runtime::Current().Part<Stores>().secrets;
}

} // namespace engine
