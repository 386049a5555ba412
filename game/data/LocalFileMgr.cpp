#include "game/data/LocalFileMgr.h"

#include <stdexcept>

#include <fmt/format.h>

#include "engine/base/Files.h"
#include "engine/services/Preferences.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/data/GameEncryption.h"

namespace game {

namespace {
// Logs an error if the key is missing.
bool CheckKey(const std::string& key) {
    if (Preferences().Has(key)) return true;
    GameDebug::LogError(fmt::format("本地不存在{0}的值", key));
    return false;
}
} // namespace

bool LocalFileMgr::ContainKey(const std::string& key) {
    return Preferences().Has(key);
}

bool LocalFileMgr::RemoveKey(const std::string& key) {
    bool hadKey = Preferences().Has(key);
    Preferences().Delete(key);
    return hadKey;
}

void LocalFileMgr::RemoveAllKey() {
    Preferences().DeleteAll();
    ProtectedPreferences().DeleteAll();
}

void LocalFileMgr::Record(const std::string& key) {
    Preferences().SetText(key, "");
}

void LocalFileMgr::SetString(const std::string& key, const std::string& value) {
    Preferences().SetText(key, value);
}
std::string LocalFileMgr::GetString(const std::string& key) {
    return CheckKey(key) ? Preferences().Text(key) : std::string();
}

void LocalFileMgr::SetInt(const std::string& key, int value) {
    Preferences().SetInt(key, value);
}
int LocalFileMgr::GetInt(const std::string& key) {
    return CheckKey(key) ? Preferences().Int(key) : 0;
}
int LocalFileMgr::GetInt(const std::string& key, int fallback) {
    return Preferences().Int(key, fallback);
}

void LocalFileMgr::SetFLoat(const std::string& key, float value) {
    Preferences().SetFloat(key, value);
}
float LocalFileMgr::GetFloat(const std::string& key) {
    return CheckKey(key) ? Preferences().Float(key) : 0;
}

void LocalFileMgr::SetBool(const std::string& key, bool value) {
    Preferences().SetText(key, value ? "True" : "False");
}
bool LocalFileMgr::GetBool(const std::string& key) {
    return Util::ToBool(GetString(key));
}

void LocalFileMgr::SetDateTime(const std::string& key, DateTime value) {
    Preferences().SetText(key, value.ToGeneralText());
}
DateTime LocalFileMgr::GetDateTime(const std::string& key) {
    return Util::ToDateTime(Preferences().Text(key));
}

std::vector<std::string> LocalFileMgr::GetStringArray(const std::string& key) {
    std::vector<std::string> items;
    if (!CheckKey(key)) return items;
    std::string text = Preferences().Text(key);
    for (std::string_view item : Util::Split(text, ',')) items.emplace_back(item);
    return items;
}

void LocalFileMgr::AddStringArray(const std::string& key, const std::string& value) {
    Preferences().SetText(key, Preferences().Has(key) ? Preferences().Text(key) + "," + value : value);
}

void LocalFileMgr::RemoveStringArrayAtIndex(const std::string& key, int index) {
    if (!Preferences().Has(key)) return;
    std::vector<std::string> items = GetStringArray(key);
    if (index < 0 || index >= static_cast<int>(items.size())) return;
    items.erase(items.begin() + index);
    Preferences().SetText(key, fmt::format("{}", fmt::join(items, ",")));
}

std::string LocalFileMgr::GetBuffer(const std::string& path) {
    if (auto bytes = ReadFile(path)) return *bytes;
    throw std::runtime_error(path + " can't be read");
}

std::string LocalFileMgr::PicToBase64(const std::string& path) {
    return GameEncryption::ToBase64(GetBuffer(path));
}

} // namespace game
