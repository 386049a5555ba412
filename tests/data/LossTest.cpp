// Tests that full disks, damaged files, power cuts and other programs cost the player as little as possible.
#include <chrono>
#include <csignal>

#include <sched.h>
#include <sys/mount.h>
#include <sys/wait.h>
#include <unistd.h>

#include <gtest/gtest.h>

#include "engine/base/FromOutside.h"
#include "engine/base/Log.h"
#include "game/core/EventCenter.h"
#include "game/core/FileTools.h"
#include "game/core/GamePlay.h"
#include "game/data/DataEvents.h"
#include "game/data/DataFiles.h"
#include "game/data/config/WorldTables.h"
#include "tests/data/DiskWaits.h"
#include "tests/data/FullDisk.h"
#include "tests/data/Profile.h"

using namespace game;
namespace fs = std::filesystem;

namespace {

// A disk of 8 MB that is only visible to this process.
class SmallDisk {
  public:
    explicit SmallDisk(const std::string& folder) : folder_(folder) {
        const std::string userMap = "0 " + std::to_string(getuid()) + " 1",
                          groupMap = "0 " + std::to_string(getgid()) + " 1";
        if (unshare(CLONE_NEWUSER | CLONE_NEWNS) != 0) return;
        std::ofstream("/proc/self/setgroups") << "deny";
        std::ofstream("/proc/self/uid_map") << userMap;
        std::ofstream("/proc/self/gid_map") << groupMap;
        isMounted = mount("none", folder.c_str(), "tmpfs", 0, "size=8m") == 0;
    }
    ~SmallDisk() {
        if (isMounted) umount2(folder_.c_str(), MNT_DETACH);
    }
    void LeaveRoom(uintmax_t bytes) const {
        const uintmax_t freeBytes = fs::space(folder_).available;
        std::ofstream(folder_ + "/filler") << std::string(freeBytes - std::min(freeBytes, bytes), 'x');
    }
    void MakeRoom() const { fs::remove(folder_ + "/filler"); }

    bool isMounted = false; // false if the machine doesn't allow it

  private:
    const std::string folder_;
};

// Runs `playGame` in a new process, which is killed afterwards.
void PlayAndDie(Profile& profile, const std::function<void()>& playGame) {
    profile.runtime.reset();
    const pid_t child = fork();
    if (child == 0) {
        if (!profile.Start()) _exit(1);
        playGame();
        kill(getpid(), SIGKILL);
    }
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
}

std::string UsedCodes() {
    std::string keys;
    for (const auto& code : Table<PlayerUsedCDKeyData>().tableList()) keys += code->Key + " ";
    return keys;
}

void UseCode(const std::string& key) {
    PlayerUsedCDKeyData code;
    code.Key = key;
    Table<PlayerUsedCDKeyData>().Insert(code);
}

} // namespace

TEST(Loss, OnlyOldConfigurationsOfTheGameAreRemoved) {
    Profile profile;
    const std::pair<const char*, bool> files[] = {{"Config.db", false},
                                                  {"Config_lock201.db", false},
                                                  {"Config_lock202.db", true},
                                                  {"Config", true},
                                                  {"Config.dbx", true},
                                                  {"Configuration.txt", true},
                                                  {"Config_lock201.db.bak", true},
                                                  {"Config.json", true},
                                                  {"Config_lock.db", true},
                                                  {"MyConfig.db", true}};
    for (const auto& [name, isKept] : files)
        if (name != std::string(DataFiles::kConfiguration)) std::ofstream(profile.File(name)) << "somebody's";
    ASSERT_TRUE(profile.Start());
    for (const auto& [name, isKept] : files) EXPECT_EQ(fs::exists(profile.File(name)), isKept) << name;
}

// The configuration is missing, as after an update, and can't be copied.
TEST(Loss, NewTablesAreReadEvenOnAFullDisk) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    profile.runtime.reset();
    fs::remove(profile.File(DataFiles::kConfiguration));
    const FullDisk fullDisk;
    ASSERT_TRUE(profile.Start());
    EXPECT_GT(Table<HuntingGround>().GetTableLength(), 0);
}

// If the game can't start with an update, it removes the update, but only if its tables are damaged.
TEST(Loss, OnlyDamagedTablesRemoveAnUpdate) {
    const std::string kConfigurationFile = "/packaged/Config_lock202.db",
                      kTableFile = "/packaged/tbcardata.json";
    const struct {
        const char* failureName;
        std::string damagedFile; // path in the profile's folder; if empty, the disk is full instead
    } failures[] = {
        {"configuration", kConfigurationFile}, {"a generated table", kTableFile}, {"no room", ""}};
    for (const auto& [failureName, damagedFile] : failures) {
        SCOPED_TRACE(failureName);
        Profile profile;
        const std::string manifest = profile.folder + "/packaged/manifest.json",
                          updatedManifest = profile.File("fetched/lists/") + FileDigest("SHA256", manifest) +
                                            "/now/manifest.json";
        fs::create_directories(fs::path(updatedManifest).parent_path());
        fs::copy_file(manifest, updatedManifest);
        if (!damagedFile.empty()) std::ofstream(profile.folder + damagedFile) << "noise";
        std::optional<FullDisk> fullDisk;
        if (damagedFile.empty()) fullDisk.emplace();
        EXPECT_FALSE(profile.Start());
        EXPECT_EQ(fs::exists(updatedManifest), damagedFile.empty());
    }
}

// Whenever the game is killed meanwhile, the next start finds either no file or the restored one.
TEST(Loss, ADamagedFileIsRemovedBeforeAnArchiveReplacesIt) {
    // A first start that was killed leaves an empty file.
    for (const std::string fileContent : {"noise", ""}) {
        Profile profile;
        ASSERT_TRUE(profile.Start());
        Table<PlayerData>().Update(nullptr, "nickName", "Cloud");
        const std::string archive = DataMgr::PlayerSql2Json();
        profile.Begin();
        std::ofstream(profile.File(DataFiles::kPlayer)) << fileContent;
        int callCount = 0;
        DataMgr::Instance().onPlayerFileMissing = [&](bool wasDamaged) {
            ++callCount;
            EXPECT_EQ(wasDamaged, !fileContent.empty());
            EXPECT_FALSE(DataMgr::HasPlayerFile());
            EXPECT_TRUE(DataMgr::Json2PlayerSql(archive, true));
        };
        ASSERT_TRUE(DataMgr::Instance().Init({}).IsDone());
        EXPECT_EQ(callCount, 1);
        EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Cloud");
        Table<PlayerData>().Update(nullptr, "nickName", "Ida");
        ASSERT_TRUE(profile.Start());
        EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Ida");
    }
}

TEST(Loss, ASecondProcessCantUseTheFolder) {
    Profile profile;
    int readyPipe[2], endPipe[2];
    ASSERT_EQ(pipe(readyPipe) + pipe(endPipe), 0);
    const pid_t firstProcess = fork();
    char message = 0;
    if (firstProcess == 0) {
        close(endPipe[1]);
        DataFiles::ClaimFolder(profile.folder + "/data");
        _exit(write(readyPipe[1], "r", 1) == 1 && read(endPipe[0], &message, 1) == 0 ? 0 : 1);
    }
    ASSERT_EQ(read(readyPipe[0], &message, 1), 1);
    EXPECT_EQ(DataFiles::ClaimFolder(profile.folder + "/data"), "folder_taken");
    close(endPipe[1]);
    waitpid(firstProcess, nullptr, 0);
    EXPECT_EQ(DataFiles::ClaimFolder(profile.folder + "/data"), "");
}

TEST(Loss, AFailedChangeIsWrittenWithTheNextOne) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    for (const char* key : {"a", "b", "c"}) UseCode(key);
    Table<PlayerTimeData>().Insert(PlayerTimeData());
    auto withKey = [](const char* key) {
        return [=](const PlayerUsedCDKeyData& code) { return code.Key == key; };
    };
    auto& codes = Table<PlayerUsedCDKeyData>();
    {
        FullDisk fullDisk;
        UseCode("d");
        codes.Update(withKey("d"), "Key", "D");
        codes.Update(withKey("b"), "Key", "B");
        codes.Delete(withKey("a"));
        UseCode("e");
        codes.Delete(withKey("e"));
        Table<PlayerTimeData>().DeleteAll();
        InTransaction([] { // its changes stay in memory until the disk has space
            UseCode("f");
            Table<HunterPlayerData>().Update(nullptr, "HunterCurrency", int64_t{7});
        });
    }
    EXPECT_EQ(UsedCodes(), "B c D f ");
    Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(UsedCodes(), "B c D f ");
    EXPECT_EQ(Table<HunterPlayerData>().Where()->HunterCurrency, 7);
    EXPECT_EQ(Table<PlayerTimeData>().GetTableLength(), 0);
}

TEST(Loss, TheGameContinuesWhileTheFileIsLocked) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    {
        Database otherProgram(profile.File(DataFiles::kPlayer), Settings::Text("database.password"),
                              Database::Mode::Build);
        otherProgram.Run("begin immediate");
        InTransaction([] { UseCode("a"); });
        const auto startTime = std::chrono::steady_clock::now();
        UseCode("b");
        EXPECT_LT(std::chrono::steady_clock::now() - startTime, std::chrono::seconds(1))
            << "the change waited for the lock";
        EXPECT_EQ(UsedCodes(), "a b ");
    }
    UseCode("c");
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(UsedCodes(), "a b c ");
}

TEST(Loss, APlayerIsToldThatTheirFileWasReplaced) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    int eventCount = 0;
    EventCenter::GetEvent(ConstKey::Event_NotSaved)->Register([&] { ++eventCount; });
    UseCode("a");
    EXPECT_EQ(eventCount, 0);
    const std::string playerFile = profile.File(DataFiles::kPlayer);
    fs::copy_file(playerFile, playerFile + ".other");
    fs::rename(playerFile + ".other", playerFile);
    UseCode("b");
    EXPECT_EQ(eventCount, 1);
}

// A killed game leaves a log with changes that aren't in the file yet.
TEST(Loss, ADamagedLogOnlyLosesTheLatestChanges) {
    const std::pair<const char*, std::function<void(std::string&)>> damages[] = {
        {"its head", [](std::string& log) { log[20] ^= 4; }},
        {"its middle", [](std::string& log) { log[log.size() / 2] ^= 4; }},
        {"its end is cut off", [](std::string& log) { log.resize(log.size() - 1000); }},
        {"nothing but zeros", [](std::string& log) { log.assign(log.size(), 0); }},
    };
    for (const auto& [damageName, damageLog] : damages) {
        SCOPED_TRACE(damageName);
        Profile profile;
        const std::string playerFile = profile.File(DataFiles::kPlayer);
        PlayAndDie(profile, [&] {
            UseCode("a");
            // After a checkpoint, the log contains only one page: the dummy change of `Checkpointer`.
            while (fs::file_size(playerFile + "-wal") != 1080) usleep(9000);
            const int waitsBefore = diskWaits;
            for (const char* key : {"b", "c", "d"}) UseCode(key);
            if (diskWaits != waitsBefore)
                _exit(2); // changes must not wait for the disk, or the game would freeze
        });
        std::string logBytes = ReadFile(playerFile + "-wal").value();
        damageLog(logBytes);
        std::ofstream(playerFile + "-wal", std::ios::binary) << logBytes;
        ASSERT_TRUE(profile.Start());
        EXPECT_TRUE(UsedCodes().starts_with("a ")) << UsedCodes();
        EXPECT_FALSE(fs::exists(playerFile + ".unreadable1"));
    }
}

TEST(Loss, FlushToDiskWaitsForTheDiskOrThrows) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    UseCode("a");
    const int waitsBefore = diskWaits;
    DataMgr::Instance().FlushToDisk();
    EXPECT_GT(diskWaits, waitsBefore);
    const FullDisk fullDisk;
    EXPECT_THROW(DataMgr::Instance().FlushToDisk(), DatabaseError);
}

// The log takes the change, but the checkpoint into the file fails at first.
TEST(Loss, AFailedCheckpointIsRetriedWithoutANewChange) {
    Profile profile;
    const std::string playerFile = profile.File(DataFiles::kPlayer);
    ASSERT_TRUE(profile.Start());
    usleep(1'200'000); // until the changes of the start are on the disk
    const int syncsBefore = Disk::Syncs(playerFile);
    {
        const FullDisk fullDisk(32768); // too small for the file, but not for its log
        UseCode("a");
        usleep(1'200'000);
        ASSERT_EQ(Disk::Syncs(playerFile), syncsBefore);
    }
    for (int i = 0; i < 500 && Disk::Syncs(playerFile) == syncsBefore; ++i) usleep(10'000);
    EXPECT_GT(Disk::Syncs(playerFile), syncsBefore);
}

// Changes don't wait, even right after a purchase has waited for the disk.
TEST(Loss, OtherChangesDontWaitForASlowDisk) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    usleep(700'000); // until the changes of the start are on the disk
    diskDelayMilliseconds = 1000;
    UseCode("a");
    usleep(1'800'000);
    DataMgr::Instance().FlushToDisk();
    double longestSeconds = 0;
    for (int i = 0; i < 100; ++i) {
        const auto startTime = std::chrono::steady_clock::now();
        UseCode("b");
        const std::chrono::duration<double> duration = std::chrono::steady_clock::now() - startTime;
        longestSeconds = std::max(longestSeconds, duration.count());
        usleep(10'000);
    }
    diskDelayMilliseconds = 0;
    EXPECT_LT(longestSeconds, 0.7);
}

// The exception keeps the game from confirming a purchase that isn't on the disk.
TEST(Loss, AStartReportsWhatItCantFlush) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    Create("game")->Add<GamePlay>(); // so that the game counts as starting
    const FullDisk almostFullDisk(GameUtil::GetFileLength(profile.File(DataFiles::kPlayer) + "-wal") + 4096);
    UseCode(std::string(20'000, 'a'));
    EXPECT_THROW(DataMgr::Instance().FlushToDisk(), DatabaseError);
}

TEST(Loss, AFolderWithTheNameOfAFileIsRenamed) {
    for (const char* name : {"Data_lock146.db", "Data_lock.db", "Data_lock146.db-wal", "Config_lock202.db"}) {
        Profile profile;
        fs::create_directories(profile.File(name) + "/mine");
        ASSERT_TRUE(profile.Start()) << name;
        EXPECT_EQ(Table<PlayerData>().GetTableLength(), 1) << name;
        EXPECT_TRUE(fs::exists(profile.File(name) + ".unreadable1/mine")) << name;
    }
}

TEST(Loss, TheGameStartsDespiteALinkToItself) {
    for (const char* name : {"Data_lock146.db", "Data_lock146.db-wal", "Config_lock201.db", "mine"}) {
        Profile profile;
        fs::create_symlink(name, profile.File(name));
        ASSERT_TRUE(profile.Start()) << name;
        EXPECT_EQ(Table<PlayerData>().GetTableLength(), 1) << name;
    }
}

TEST(Loss, OnAFullDiskARestoreFailsButTheGameStarts) {
    Profile profile;
    const SmallDisk disk(profile.folder + "/data");
    if (!disk.isMounted) GTEST_SKIP() << "this machine does not allow mounting a small disk";
    ASSERT_TRUE(profile.Start());
    InTransaction([] {
        for (int i = 0; i < 500; ++i) UseCode("a code of some length");
    });
    Table<PlayerData>().Update(nullptr, "nickName", "Cloud");
    const std::string archive = DataMgr::PlayerSql2Json();
    int restoreCount = 0;
    for (uintmax_t freeKilobytes = 0; freeKilobytes <= 320; freeKilobytes += 16) {
        Table<PlayerData>().Update(nullptr, "nickName", "Local");
        disk.LeaveRoom(freeKilobytes << 10);
        const bool isRestored = DataMgr::Json2PlayerSql(archive, true);
        restoreCount += isRestored;
        disk.MakeRoom();
        ASSERT_TRUE(profile.Start()) << freeKilobytes;
        EXPECT_EQ(Table<PlayerData>().Where()->nickName, isRestored ? "Cloud" : "Local")
            << freeKilobytes << " KB free";
        EXPECT_EQ(Table<PlayerUsedCDKeyData>().GetTableLength(), 500) << freeKilobytes << " KB free";
    }
    EXPECT_GT(restoreCount, 0);
    EXPECT_LT(restoreCount, 21);

    profile.runtime.reset();
    disk.LeaveRoom(0);
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerUsedCDKeyData>().GetTableLength(), 500);
    UseCode("another one");
    disk.MakeRoom();
    Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerUsedCDKeyData>().GetTableLength(), 501);
}

TEST(Loss, PendingChangesSurviveAFailedRestore) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    const std::string archive = DataMgr::PlayerSql2Json();
    {
        const FullDisk almostFullDisk(400'000);
        UseCode(std::string(500'000, 'a'));
        const Database backupProgram(profile.File(DataFiles::kPlayer), Settings::Text("database.password"),
                                     Database::Mode::Read);
        EXPECT_FALSE(DataMgr::Json2PlayerSql(archive, true));
    }
    UseCode("b");
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerUsedCDKeyData>().GetTableLength(), 2);
}

TEST(Loss, ARestoreReplacesAFileThatWasDamagedMeanwhile) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    const std::string archive = DataMgr::PlayerSql2Json(), playerFile = profile.File(DataFiles::kPlayer);
    usleep(700'000); // until the changes of the start are on the disk
    std::fstream(playerFile, std::ios::in | std::ios::out | std::ios::binary)
        << std::string(fs::file_size(playerFile), 'x');
    for (int i = 0; i < 50; ++i) UseCode(std::string(5000, 'a'));
    EXPECT_TRUE(DataMgr::Json2PlayerSql(archive, true));
}

// The player reads that nothing is saved, makes room and closes the game.
TEST(Loss, ChangesThatHadNoSpaceAreSavedWhenTheGameEnds) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    {
        const FullDisk fullDisk;
        Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    }
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Ida");
    const FullDisk fullDisk;
    Table<PlayerData>().Update(nullptr, "nickName", "Eva");
    profile.runtime.reset(); // must end without an error
}

// Damages the third page, which has the IDs for new rows. The game doesn't read it when it starts.
TEST(Loss, AFileThatRefusesNewRowsIsRebuilt) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    profile.runtime.reset();
    std::fstream(profile.File(DataFiles::kPlayer), std::ios::in | std::ios::out | std::ios::binary)
            .seekp(2 * 1024 + 500)
        << "noise";
    ASSERT_TRUE(profile.Start());
    const int codeCount = Table<PlayerUsedCDKeyData>().GetTableLength();
    Table<PlayerUsedCDKeyData>().Insert(PlayerUsedCDKeyData());
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Ida");
    EXPECT_EQ(Table<PlayerUsedCDKeyData>().GetTableLength(), codeCount + 1);
}
