// Stored preferences, with types that the plain store lacks: booleans, dates and lists of texts. Reading a
// missing key returns an empty value and logs an error.
#pragma once

#include <string>
#include <vector>

#include "game/core/DateTime.h"

namespace game {

class LocalFileMgr {
  public:
    static bool ContainKey(const std::string& key);
    static bool RemoveKey(const std::string& key); // false if it was missing
    static void RemoveAllKey();                    // including session tokens
    static void Record(const std::string& key);    // stores only the key, as a flag

    static void SetString(const std::string& key, const std::string& value);
    static std::string GetString(const std::string& key);
    static void SetInt(const std::string& key, int value);
    static int GetInt(const std::string& key);
    static int GetInt(const std::string& key, int fallback); // logs no error
    static void SetFLoat(const std::string& key, float value);
    static float GetFloat(const std::string& key);
    static void SetBool(const std::string& key, bool value);
    static bool GetBool(const std::string& key);
    static void SetDateTime(const std::string& key, DateTime value);
    static DateTime GetDateTime(const std::string& key); // year 1 if missing; logs no error

    // Lists. Their items must not contain commas.
    static std::vector<std::string> GetStringArray(const std::string& key);
    static void AddStringArray(const std::string& key, const std::string& value);
    // Does nothing if there is no such item.
    static void RemoveStringArrayAtIndex(const std::string& key, int index);

    // Return whole files. Throw if a file can't be read.
    static std::string GetBuffer(const std::string& path);
    static std::string PicToBase64(const std::string& path);
};

} // namespace game
