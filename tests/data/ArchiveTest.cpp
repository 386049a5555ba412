#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/services/Preferences.h"
#include "game/data/CloudArchive.h"
#include "tests/data/Profile.h"

using namespace game;

TEST(Archive, CarriesTheProfileToAnotherDevice) {
    std::string archive;
    {
        Profile firstDevice;
        ASSERT_TRUE(firstDevice.Start());
        Table<PlayerData>().Update(nullptr, "nickName", "山猫*#*\"Ida\"\n😀");
        Table<PlayerData>().Update(nullptr, "diamond", int64_t{1} << 40);
        Table<PlayerData>().Update(nullptr, "UpDateDataVersion", "1798761600");
        Table<PlayerSettingData>().Update(nullptr, "sensitivity", 1.0);
        Table<HunterPlayerData>().Update(nullptr, "BattleWinRate", 1.0f);
        Table<HunterPlayerBulletData>().Delete(nullptr);
        Table<HunterPlayerBulletData>().Insert(HunterPlayerBulletData());
        Table<PlayerTimeData>().Insert(PlayerTimeData()); // not part of the archive
        archive = DataMgr::PlayerSql2Json();
    }
    EXPECT_TRUE(archive.starts_with(
        R"({"PlayerData":"{\"PlayerData\":[{\"ID\":1,\"nickName\":\"\\u5C71\\u732B\u002A#*\\\"Ida\\\"\\n\\uD83D\\uDE00\",)"))
        << archive.substr(0, 200);
    for (const char* fragment :
         {R"(\"sensitivity\":1.0,)", R"(\"BattleWinRate\":1,)", R"(\"Scores\":null,)", R"(\"UID\":\"\")"})
        EXPECT_NE(archive.find(fragment), std::string::npos) << fragment;
    EXPECT_EQ(archive.find("*#*"), std::string::npos) << "readers would cut the archive there";

    Profile secondDevice;
    secondDevice.Begin(); // the player signs in before the data is opened
    ASSERT_TRUE(DataMgr::Json2PlayerSql(archive, true));
    EXPECT_EQ(Preferences().Text("UpDateDataVersion"), "1798761600");
    for (int run = 0; run < 2; ++run) {
        ASSERT_TRUE(DataMgr::Instance().Init({}).IsDone());
        EXPECT_EQ(Table<PlayerData>().Where()->nickName, "山猫*#*\"Ida\"\n😀");
        EXPECT_EQ(Table<PlayerData>().Where()->diamond, int64_t{1} << 40);
        EXPECT_EQ(Table<HunterPlayerData>().Where()->BattleWinRate, 1);
        EXPECT_TRUE(Table<HunterPlayerLevelScoreData>().Where()->Scores.IsNull());
        EXPECT_EQ(Table<HunterPlayerBulletData>().Where()->ID, 1);
        EXPECT_EQ(Table<PlayerWeaponPartData>().GetTableLength(), 7)
            << "tables that aren't in the archive get their default rows";
        EXPECT_EQ(DataMgr::PlayerSql2Json().size(), archive.size());
        secondDevice.Begin();
    }
}

TEST(Archive, ASingleTableCanBeRead) {
    const std::vector<std::string> tableTexts{R"({"HunterPlayerData":[{"HunterCurrency":5}]})",
                                              R"({"PlayerData":[{"nickName":"Ida"},{"nickName":"Bo"}]})"};
    const auto players = CloudArchive::GetValueFromStr<PlayerData>(tableTexts);
    ASSERT_TRUE(players);
    ASSERT_EQ(players->at("PlayerData").size(), 2u);
    EXPECT_EQ(players->at("PlayerData")[1].nickName, "Bo");
    EXPECT_FALSE(CloudArchive::GetValueFromStr<PlayerTimeData>(tableTexts));
}

TEST(Archive, ADamagedArchiveChangesNothing) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    std::string archive = DataMgr::PlayerSql2Json(), incompleteArchive = archive, mistypedArchive = archive,
                infiniteArchive = archive, overflowingArchive = archive;
    incompleteArchive.replace(incompleteArchive.find("PlayerUsedCDKeyData"), 6, "Flayer");
    mistypedArchive.replace(mistypedArchive.find(R"(\"diamond\":0)"), 13, R"(\"diamond\":"")");
    overflowingArchive.replace(overflowingArchive.find(R"(\"diamond\":0)"), 13,
                               R"(\"diamond\":18446744073709551615)"); // not -1
    const std::string rateKey = R"(\"BattleWinRate\":)";               // 1e39 is too large for this column
    infiniteArchive.insert(infiniteArchive.find(rateKey) + rateKey.size(), "1e39, \\\"\\\":");
    for (const std::string& damagedArchive :
         {std::string(), std::string("[]"), std::string(1'000'000, '['), archive.substr(0, 900),
          incompleteArchive, mistypedArchive, infiniteArchive, overflowingArchive}) {
        LogCapture log;
        EXPECT_FALSE(DataMgr::Json2PlayerSql(damagedArchive, true));
        EXPECT_EQ(log.Errors(), 1) << log.Text();
        Table<PlayerData>().Update(nullptr, "adsAllNum", Table<PlayerData>().Where()->adsAllNum + 1);
    }
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Ida");
    EXPECT_EQ(Table<PlayerData>().Where()->adsAllNum, 8);

    profile.Begin();
    std::filesystem::remove(profile.File("Data_lock146.db"));
    EXPECT_FALSE(DataMgr::Json2PlayerSql("{}", true));
    EXPECT_FALSE(DataMgr::HasPlayerFile()) << "a failed restore must not look like a local profile";
}

TEST(Archive, OldRowsDontOverwriteARestoredProfile) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    Table<PlayerData>().Update(nullptr, "nickName", "Cloud");
    std::string archive = DataMgr::PlayerSql2Json();
    Table<PlayerData>().Update(nullptr, "nickName", "Local");

    std::string restoredJson;
    DataMgr::Instance().onRestored = [&](const std::string& json) { return restoredJson = json, true; };
    ASSERT_TRUE(DataMgr::Json2PlayerSql(archive, false));
    EXPECT_EQ(restoredJson, archive);
    EXPECT_FALSE(Preferences().Has("UpDateDataVersion")) << "the upload sets the stamp";
    Table<PlayerData>().Update(nullptr, "adsAllNum", 9); // must not overwrite the new row with the old one
    // Must not fail, although the restored file lacks this table.
    Table<PlayerTimeData>().Insert(PlayerTimeData());
    EXPECT_ANY_THROW(DataMgr::Instance().FlushToDisk()) << "the game would confirm a lost purchase";
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Cloud");
    EXPECT_EQ(Table<PlayerData>().Where()->adsAllNum, 0);

    ASSERT_TRUE(DataMgr::Json2PlayerSql(archive, false));
    DataMgr::Instance().DeleteAllData();
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Player")
        << "deleting the profile also deletes the restored one";
}

TEST(Archive, APlayerOfTheFirstVersionsKeepsTheUnencryptedFile) {
    Profile profile;
    std::string archive;
    ASSERT_TRUE(profile.Start());
    Table<PlayerData>().Update(nullptr, "nickName", "Cloud");
    archive = DataMgr::PlayerSql2Json();
    profile.runtime.reset();
    {
        Database legacyFile(profile.File("Data_lock.db"), "", Database::Mode::Write);
    }
    profile.Begin();
    ASSERT_TRUE(DataMgr::Json2PlayerSql(archive, true));
    ASSERT_TRUE(DataMgr::Instance().Init({}).IsDone());
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Cloud");
    profile.runtime.reset();
    EXPECT_NO_THROW(Database(profile.File("Data_lock.db"), "", Database::Mode::Read));
}
