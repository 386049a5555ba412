#include <cerrno>
#include <fstream>

#include <sys/mman.h>

#include <gtest/gtest.h>

#define SQLITE_HAS_CODEC // declares sqlite3_key
#include <sqlcipher/sqlite3.h>

#include "engine/base/Log.h"
#include "game/data/config/WorldTables.h"
#include "game/data/generated/Tables.h"
#include "game/spare/data/SpareRows.h"
#include "tests/data/FullDisk.h"
#include "tests/data/Profile.h"

using namespace game;

namespace {

const std::map<std::string, int> kDefaultRowCounts = {{"PlayerData", 1},
                                                      {"PlayerSettingData", 1},
                                                      {"PlayerProgressData", 1},
                                                      {"PlayerGuideData", 1},
                                                      {"PlayerWeaponPartData", 7},
                                                      {"PlayerCheckPassActivity", 1},
                                                      {"HunterPlayerData", 1},
                                                      {"HunterPlayerWeaponData", 1},
                                                      {"HunterPlayerWeaponDebrisData", 2},
                                                      {"HunterPlayerChestData", 4},
                                                      {"HunterPlayerLevelScoreData", 1},
                                                      {"HunterPlayerBulletData", 1},
                                                      {"HunterShopRefresh", 6},
                                                      {"HunterShopGiftShelf", 1},
                                                      {"FirstPurchaseStatus", 1},
                                                      {"UnLockHunterGroundRecord", 1}};

void ExpectDefaultRows(const char* stage) {
    int tableCount = 0;
    PlayerTables::ForEach([&]<class T>() {
        auto& table = Table<T>();
        auto expectedCount = kDefaultRowCounts.find(table.tableName());
        EXPECT_EQ(table.GetTableLength(),
                  expectedCount == kDefaultRowCounts.end() ? 0 : expectedCount->second)
            << stage << table.tableName();
        ++tableCount;
    });
    EXPECT_EQ(tableCount, 35);
}

// The table as another version of the game defines it.
namespace later {
struct ModePassData : SqlData {
    int32_t chapterID = 7;
    SqlText medal = "gold";
    REFLECT(ModePassData, SqlData, chapterID, medal)
};
} // namespace later

} // namespace

TEST(Store, NewPlayerHasTheFirstRowsAndKeepsThem) {
    Profile profile;
    for (const char* startName : {"first start: ", "second start: "}) {
        ASSERT_TRUE(profile.Start());
        ExpectDefaultRows(startName);
        auto hunter = Table<HunterPlayerData>().Where();
        EXPECT_EQ(hunter->HunterCurrency, 500);
        EXPECT_EQ(hunter->EquipWeapon, 619901);
        EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Player");
        EXPECT_EQ(Table<PlayerSettingData>().Where()->sensitivity, 0.5);
        EXPECT_EQ(Table<HunterPlayerChestData>().tableList()[3]->Index, 3);
        EXPECT_EQ(Table<PlayerWeaponPartData>().tableList()[6]->levelUpTime, DateTime());
    }
    EXPECT_TRUE(Table<HuntingGround>().Where()->ConnectLevel.starts_with("10101|"));
    EXPECT_EQ(DataMgr::Instance().LevelTables->TbCarAndSpecialData.Get(128).CarAndSpecialModel, "Wolf");
}

TEST(Store, ChangesSurviveARestart) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    auto& countdowns = Table<PlayerTimeData>();
    DateTime startTime(2026, 12, 31, 23, 59, 58.7);
    PlayerTimeData adCountdown;
    adCountdown.timeID = "ads";
    auto row = countdowns.Insert(adCountdown);
    EXPECT_EQ(row->ID, 1);
    countdowns.Update([](const PlayerTimeData& countdown) { return countdown.timeID == "ads"; }, "time",
                      startTime);
    countdowns.Update(nullptr, "totalSeconds", 60); // an int for a double column
    Table<PlayerData>().Update(nullptr, "diamond", int64_t{1} << 40);

    auto& chests = Table<HunterPlayerChestData>();
    chests.UpdateAll(nullptr, {"ChestID", "CurState"}, {120101, 1});
    chests.Update(nullptr, "ChestID", 5);
    chests.Delete([](const HunterPlayerChestData& chest) { return chest.Index == 2; });

    auto& tasks = Table<HunterPlayerTaskData>();
    auto task = std::make_shared<HunterPlayerTaskData>();
    tasks.WhereList().push_back(task); // callers may already have added new rows to the list
    tasks.InsertAll({task, std::make_shared<HunterPlayerTaskData>()});
    EXPECT_EQ(tasks.GetTableLength(), 2);
    tasks.DeleteList(tasks.WhereList());
    EXPECT_EQ(tasks.Insert(HunterPlayerTaskData())->ID, 3) << "IDs are never reused";

    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerTimeData>().Where()->time, DateTime(2026, 12, 31, 23, 59, 58));
    EXPECT_EQ(Table<PlayerTimeData>().Where()->totalSeconds, 60);
    EXPECT_EQ(Table<PlayerData>().Where()->diamond, int64_t{1} << 40);
    std::string chestList;
    for (const auto& chest : Table<HunterPlayerChestData>().tableList())
        chestList += std::to_string(chest->Index) + ":" + std::to_string(chest->ChestID) + " ";
    EXPECT_EQ(chestList, "0:5 1:120101 3:120101 ");
    EXPECT_EQ(Table<HunterPlayerTaskData>().GetTableLength(), 1);
}

TEST(Store, AListStartsAtTheFirstMatchingRow) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    auto indicesFrom = [](int firstIndex, int count) {
        std::string text;
        auto isFirst = [firstIndex](const HunterPlayerChestData& chest) { return chest.Index == firstIndex; };
        for (const auto& chest : Table<HunterPlayerChestData>().WhereList(isFirst, count))
            text += std::to_string(chest->Index);
        return text;
    };
    EXPECT_EQ(indicesFrom(1, 2), "12");
    EXPECT_EQ(indicesFrom(2, 5), "23");
    EXPECT_EQ(indicesFrom(7, 1), "");
}

template <class T>
T StoreAndReadBack(const std::string& path, T row) {
    Database database(path, "", Database::Mode::Write);
    EXPECT_TRUE(database.CreateTable(TypeOf<T>()));
    void* const rows[] = {&row};
    database.Insert(TypeOf<T>(), rows);
    T storedRow;
    database.ReadAll(TypeOf<T>(), [&storedRow] { return &storedRow; });
    EXPECT_EQ(storedRow.ID, 1);
    return storedRow;
}

TEST(Store, OtherRecordsCanBeStoredToo) {
    Profile profile;
    const std::string path = profile.File("other.db");
    Token token;
    token.token = "reed";
    EXPECT_EQ(StoreAndReadBack(path, token).token, "reed");
    SpeacialData offer;
    offer.GiftID = 7;
    offer.discount = 0.25;
    offer.isbuy = true;
    offer = StoreAndReadBack(path, offer);
    EXPECT_EQ(offer.GiftID, 7);
    EXPECT_EQ(offer.discount, 0.25);
    EXPECT_TRUE(offer.isbuy);
    HunterPurchaseItemData item;
    item.chest = "2_3_1";
    item.hunterShopGetWayType = HunterShopGetWayType::video;
    item = StoreAndReadBack(path, item);
    EXPECT_EQ(item.chest, "2_3_1");
    EXPECT_EQ(item.hunterShopGetWayType, HunterShopGetWayType::video);
    TestTable testRow;
    testRow.test = 5;
    EXPECT_EQ(StoreAndReadBack(path, testRow).test, 5);
}

TEST(Store, APackagedProfileIsOnlyUsedAtTheFirstStart) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    Table<PlayerData>().Update(nullptr, "nickName", "Packaged");
    profile.runtime.reset();
    std::filesystem::rename(profile.File("Data_lock146.db"), profile.folder + "/packaged/Data_lock146.db");
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Packaged");
    Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Ida");
}

TEST(Store, WrongColumnsAndValuesChangeNothing) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    auto& hunters = Table<HunterPlayerData>();
    const std::pair<std::string, SqlValue> cases[] = {{"Gold", 1},
                                                      {"HunterScore\" = 9, \"Guide", 1},
                                                      {"HunterScore", 1.5f},
                                                      {"HunterScore", int64_t{1}},
                                                      {"BattleWinRate", 0.5},
                                                      {"HunterCurrency", "1"},
                                                      {"HunterCurrency", true}};
    for (const auto& [column, value] : cases)
        EXPECT_THROW(hunters.UpdateAll(nullptr, {"Guide", column}, {1, value}), std::invalid_argument)
            << column;
    EXPECT_EQ(hunters.Where()->Guide, 0);
    EXPECT_THROW(Table<HuntingGround>().Update(nullptr, "Award", 1), DatabaseError)
        << "configuration is read-only";
    EXPECT_EQ(DataMgr::Instance().GetSqlConnection("Data_lock.db"), nullptr) << "this file isn't open";
}

TEST(Store, TheLibraryAloneCanReadAFileWithItsPassword) {
    Profile profile;
    for (const std::string& password : {std::string("short"), std::string(100, 'l')}) {
        const std::string path = profile.File(std::to_string(password.size()) + ".db");
        Database(path, password, Database::Mode::Write).Run("create table seen (it int)");
        sqlite3* connection = nullptr;
        ASSERT_EQ(sqlite3_open(path.c_str(), &connection), SQLITE_OK);
        sqlite3_key(connection, password.data(), static_cast<int>(password.size()));
        // All files have the format of SQLCipher 3, so that another version of Debian can open them, too.
        sqlite3_exec(connection, "pragma cipher_compatibility = 3", nullptr, nullptr, nullptr);
        EXPECT_EQ(sqlite3_exec(connection, "select it from seen", nullptr, nullptr, nullptr), SQLITE_OK)
            << sqlite3_errmsg(connection);
        sqlite3_close(connection);
    }
}

TEST(Store, AWrongPasswordLeavesTheFileAlone) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    profile.runtime.reset();
    std::string bytesBefore = ReadFile(profile.File("Data_lock146.db")).value();
    EXPECT_THROW(Database(profile.File("Data_lock146.db"), "another", Database::Mode::Write), DatabaseError);
    EXPECT_EQ(ReadFile(profile.File("Data_lock146.db")).value(), bytesBefore);
}

TEST(Store, DamagedFilesNeitherStopTheGameNorGetLost) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    profile.runtime.reset();
    std::string playerFile = profile.File("Data_lock146.db"),
                configurationFile = profile.File("Config_lock202.db");
    std::filesystem::resize_file(playerFile, 5000);
    std::fstream(configurationFile).seekp(70000) << "a scratch in the middle";
    std::string damagedBytes = ReadFile(playerFile).value();
    std::ofstream(profile.File("Config.db")) << "of an old version";
    std::filesystem::create_directories(profile.File("Configurations/mine"));

    LogCapture log;
    ASSERT_TRUE(profile.Start());
    ExpectDefaultRows("after the damage: ");
    EXPECT_EQ(ReadFile(playerFile + ".unreadable1"), damagedBytes);
    EXPECT_TRUE(log.Has(playerFile)) << log.Text();
    EXPECT_TRUE(log.Has(configurationFile)) << log.Text();
    EXPECT_FALSE(std::filesystem::exists(profile.File("Config.db")));

    profile.runtime.reset();
    std::filesystem::resize_file(configurationFile, 0);
    EXPECT_TRUE(profile.Start()) << "an empty configuration must be replaced";
}

TEST(Store, AFileOfAnotherVersionKeepsItsColumnsAndGetsOurs) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    profile.runtime.reset();
    const Type& laterType = TypeOf<later::ModePassData>();
    std::string password = Settings::Text("database.password");
    {
        Database database(profile.File("Data_lock146.db"), password, Database::Mode::Write);
        database.Run("drop table ModePassData");
        later::ModePassData row;
        void* rows[] = {&row};
        database.CreateTable(laterType);
        database.Insert(laterType, rows);
    }
    ASSERT_TRUE(profile.Start());
    Table<ModePassData>().Update(nullptr, "passTimes", 3);
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<ModePassData>().Where()->chapterID, 7);
    EXPECT_EQ(Table<ModePassData>().Where()->passTimes, 3);
    profile.runtime.reset();
    later::ModePassData row;
    row.medal = "";
    Database(profile.File("Data_lock146.db"), password, Database::Mode::Read).ReadAll(laterType, [&] {
        return &row;
    });
    EXPECT_EQ(row.medal, "gold");
}

// For example a network folder.
TEST(Store, AFolderWithoutSharedMemoryStoresAProfile) {
    sqlite3_vfs* fileSystem = sqlite3_vfs_find(nullptr);
    auto refuseMapping = [](void*, size_t, int, int, int, off_t) { return errno = ENODEV, MAP_FAILED; };
    fileSystem->xSetSystemCall(fileSystem, "mmap", reinterpret_cast<sqlite3_syscall_ptr>(+refuseMapping));
    Profile profile;
    ASSERT_TRUE(profile.Start());
    for (const char* name : {"Ida", "Eva"}) {
        Table<PlayerData>().Update(nullptr, "nickName", name);
        ASSERT_TRUE(profile.Start());
        EXPECT_EQ(Table<PlayerData>().Where()->nickName, name);
        EXPECT_NE(DataMgr::PlayerSql2JsonTask("17")().find(name), std::string::npos);
    }
    fileSystem->xSetSystemCall(fileSystem, "mmap", nullptr);
}

TEST(Store, ADeletedProfileStartsOverButKeepsOneTimeEvents) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    Table<FirstPurchaseStatus>().Update(nullptr, "goodsID", 1001);
    DataMgr::Instance().DeleteAllData();
    EXPECT_EQ(Table<PlayerData>().Where(), nullptr);
    ASSERT_TRUE(profile.Start());
    ExpectDefaultRows("after deletion: ");
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Player");
    EXPECT_EQ(Table<FirstPurchaseStatus>().Where()->goodsID, 1001);

    Table<PlayerData>().Update(nullptr, "nickName", "Eva");
    {
        FullDisk fullDisk;
        DataMgr::Instance().DeleteAllData();
    }
    ASSERT_TRUE(profile.Start());
    ExpectDefaultRows("after deletion on a full disk: ");

    LogCapture log;
    DataMgr::Instance().DisposeDB();
    DataMgr::Instance().DisposeDB();
    Table<PlayerData>().Update(nullptr, "nickName", "too late");
    EXPECT_TRUE(log.Has("PlayerData"));
}
