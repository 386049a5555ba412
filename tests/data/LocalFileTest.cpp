#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "game/core/GameDebug.h"
#include "game/data/GameEncryption.h"
#include "game/data/LocalFileMgr.h"

using namespace game;

TEST(LocalFile, StoresEachTypeUnderItsKey) {
    Runtime runtime;
    LogCapture log;
    GameDebug::ActiveLog(true);
    LocalFileMgr::SetBool("flag", true);
    EXPECT_EQ(LocalFileMgr::GetString("flag"), "True");
    EXPECT_TRUE(LocalFileMgr::GetBool("flag"));
    DateTime time(2026, 12, 31, 15, 4, 5);
    LocalFileMgr::SetDateTime("day", time);
    EXPECT_EQ(LocalFileMgr::GetDateTime("day"), time);
    for (const char* item : {"a", "b", "c"}) LocalFileMgr::AddStringArray("list", item);
    LocalFileMgr::RemoveStringArrayAtIndex("list", 1);
    LocalFileMgr::RemoveStringArrayAtIndex("list", 2);
    EXPECT_EQ(LocalFileMgr::GetString("list"), "a,c");
    EXPECT_EQ(LocalFileMgr::GetInt("none", 7), 7);
    EXPECT_EQ(log.Errors(), 0);
    EXPECT_EQ(LocalFileMgr::GetInt("none"), 0);
    EXPECT_TRUE(log.Has("本地不存在none的值"));

    ProtectedPreferences().SetText("PlayerServerToken", "secret");
    LocalFileMgr::RemoveAllKey();
    EXPECT_FALSE(LocalFileMgr::ContainKey("flag"));
    EXPECT_FALSE(ProtectedPreferences().Has("PlayerServerToken"));
}

TEST(Encryption, GivesTheResultsOfThePublishedExamples) {
    EXPECT_EQ(GameEncryption::GetMD5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(GameEncryption::GetSHA1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(GameEncryption::GetHMACMD5("what do ya want for nothing?", "Jefe"),
              "750c783e6ab0b503eaa86e310a5db738");
    EXPECT_TRUE(
        GameEncryption::GetHMACSHA256("what do ya want for nothing?", "Jefe").starts_with("5B-DC-C1-46-BF"));
    // From FIPS 81: the beginning of "Now is the time for all " in CBC mode, with the key 0123456789abcdef
    // and this initial vector.
    std::string key = GameEncryption::ToBase64("\x01\x23\x45\x67\x89\xab\xcd\xef");
    std::string iv = GameEncryption::ToBase64("\x12\x34\x56\x78\x90\xab\xcd\xef");
    std::string hex = GameEncryption::DESEncrypt("Now is the time for all ", key, iv);
    EXPECT_TRUE(hex.starts_with("E5C7CDDE872BF27C43E934008C389C0F683788499A7C05F6")) << hex;
    EXPECT_EQ(GameEncryption::DESDecrypt(hex, key, iv), "Now is the time for all ");

    // 31 letters, which are padded with a 0.
    Settings::Set("socket.key", "0123456789abcdef0123456789abcde");
    std::string text = GameEncryption::AESEncryptionString("");
    EXPECT_EQ(text.size(), 24u);
    EXPECT_EQ(GameEncryption::AESDecryptionString(text), "");
    Settings::Set("socket.key", "0123456789abcdef0123456789abcde0");
    EXPECT_EQ(GameEncryption::AESDecryptionString(text), "");
    Settings::Set("socket.key", "another");
    EXPECT_ANY_THROW(GameEncryption::AESDecryptionString(text));
}
