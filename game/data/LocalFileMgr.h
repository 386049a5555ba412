// Stored preferences with the kinds that the plain store lacks: yes or no, moments, lists of texts. Reading a
// key that isn't there gives an empty value and an error line.
#pragma once

#include <string>
#include <vector>

#include "game/core/DateTime.h"

namespace game {

class LocalFileMgr {
  public:
    static bool ContainKey(const std::string& key);
    static bool RemoveKey(const std::string& key); // false when it wasn't there
    static void RemoveAllKey();                    // session tokens too
    static void Record(const std::string& key);    // the key alone matters

    static void SetString(const std::string& key, const std::string& value);
    static std::string GetString(const std::string& key);
    static void SetInt(const std::string& key, int value);
    static int GetInt(const std::string& key);
    static int GetInt(const std::string& key, int fallback); // without an error line
    static void SetFLoat(const std::string& key, float value);
    static float GetFloat(const std::string& key);
    static void SetBool(const std::string& key, bool value);
    static bool GetBool(const std::string& key);
    static void SetDateTime(const std::string& key, DateTime value);
    static DateTime GetDateTime(const std::string& key); // year 1, without an error line

    // Lists, whose items hold no comma.
    static std::vector<std::string> GetStringArray(const std::string& key);
    static void AddStringArray(const std::string& key, const std::string& value);
    // Does nothing when there is no such item.
    static void RemoveStringArrayAtIndex(const std::string& key, int index);

    // Whole files; throw when they can't be read.
    static std::string GetBuffer(const std::string& path);
    static std::string PicToBase64(const std::string& path);
};

} // namespace game
