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
    explicit SmallDisk(const std::string& place) : place_(place) {
        const std::string user = "0 " + std::to_string(getuid()) + " 1",
                          group = "0 " + std::to_string(getgid()) + " 1";
        if (unshare(CLONE_NEWUSER | CLONE_NEWNS) != 0) return;
        std::ofstream("/proc/self/setgroups") << "deny";
        std::ofstream("/proc/self/uid_map") << user;
        std::ofstream("/proc/self/gid_map") << group;
        mounted = mount("none", place.c_str(), "tmpfs", 0, "size=8m") == 0;
    }
    ~SmallDisk() {
        if (mounted) umount2(place_.c_str(), MNT_DETACH);
    }
    void LeaveRoom(uintmax_t bytes) const {
        const uintmax_t free = fs::space(place_).available;
        std::ofstream(place_ + "/filler") << std::string(free - std::min(free, bytes), 'x');
    }
    void MakeRoom() const { fs::remove(place_ + "/filler"); }

    bool mounted = false; // false if the machine doesn't allow it

  private:
    const std::string place_;
};

// Runs `play` in a new process, which is killed afterwards.
void PlayAndDie(Profile& profile, const std::function<void()>& play) {
    profile.runtime.reset();
    const pid_t child = fork();
    if (child == 0) {
        if (!profile.Start()) _exit(1);
        play();
        kill(getpid(), SIGKILL);
    }
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
}

std::string Codes() {
    std::string all;
    for (const auto& code : Table<PlayerUsedCDKeyData>().tableList()) all += code->Key + " ";
    return all;
}

void Use(const std::string& key) {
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
    for (const auto& [name, stays] : files)
        if (name != std::string(DataFiles::kConfiguration)) std::ofstream(profile.File(name)) << "somebody's";
    ASSERT_TRUE(profile.Start());
    for (const auto& [name, stays] : files) EXPECT_EQ(fs::exists(profile.File(name)), stays) << name;
}

// The configuration is missing, as after an update, and can't be copied.
TEST(Loss, NewTablesAreReadEvenOnAFullDisk) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    profile.runtime.reset();
    fs::remove(profile.File(DataFiles::kConfiguration));
    const FullDisk full;
    ASSERT_TRUE(profile.Start());
    EXPECT_GT(Table<HuntingGround>().GetTableLength(), 0);
}

// If the game can't start with an update, it removes the update, but only if its tables are damaged.
TEST(Loss, OnlyDamagedTablesRemoveAnUpdate) {
    const std::string kTables = "/packaged/Config_lock202.db", kTable = "/packaged/tbcardata.json";
    const struct {
        const char* what;
        std::string damaged; // path in the profile's folder; if empty, the disk is full instead
    } failures[] = {{"configuration", kTables}, {"a generated table", kTable}, {"no room", ""}};
    for (const auto& [what, damaged] : failures) {
        SCOPED_TRACE(what);
        Profile profile;
        const std::string list = profile.folder + "/packaged/manifest.json",
                          update = profile.File("fetched/lists/") + FileDigest("SHA256", list) +
                                   "/now/manifest.json";
        fs::create_directories(fs::path(update).parent_path());
        fs::copy_file(list, update);
        if (!damaged.empty()) std::ofstream(profile.folder + damaged) << "noise";
        std::optional<FullDisk> full;
        if (damaged.empty()) full.emplace();
        EXPECT_FALSE(profile.Start());
        EXPECT_EQ(fs::exists(update), damaged.empty());
    }
}

// Whenever the game is killed meanwhile, the next start finds either no file or the restored one.
TEST(Loss, ADamagedFileIsRemovedBeforeAnArchiveReplacesIt) {
    for (const std::string left : {"noise", ""}) { // a first start that was killed leaves an empty file
        Profile profile;
        ASSERT_TRUE(profile.Start());
        Table<PlayerData>().Update(nullptr, "nickName", "Cloud");
        const std::string archive = DataMgr::PlayerSql2Json();
        profile.Begin();
        std::ofstream(profile.File(DataFiles::kPlayer)) << left;
        int told = 0;
        DataMgr::Instance().onPlayerFileMissing = [&](bool wasDamaged) {
            ++told;
            EXPECT_EQ(wasDamaged, !left.empty());
            EXPECT_FALSE(DataMgr::HasPlayerFile());
            EXPECT_TRUE(DataMgr::Json2PlayerSql(archive, true));
        };
        ASSERT_TRUE(DataMgr::Instance().Init({}).IsDone());
        EXPECT_EQ(told, 1);
        EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Cloud");
        Table<PlayerData>().Update(nullptr, "nickName", "Ida");
        ASSERT_TRUE(profile.Start());
        EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Ida");
    }
}

TEST(Loss, ASecondProcessCantUseTheFolder) {
    Profile profile;
    int ready[2], end[2];
    ASSERT_EQ(pipe(ready) + pipe(end), 0);
    const pid_t first = fork();
    char sign = 0;
    if (first == 0) {
        close(end[1]);
        DataFiles::ClaimFolder(profile.folder + "/data");
        _exit(write(ready[1], "r", 1) == 1 && read(end[0], &sign, 1) == 0 ? 0 : 1);
    }
    ASSERT_EQ(read(ready[0], &sign, 1), 1);
    EXPECT_EQ(DataFiles::ClaimFolder(profile.folder + "/data"), "folder_taken");
    close(end[1]);
    waitpid(first, nullptr, 0);
    EXPECT_EQ(DataFiles::ClaimFolder(profile.folder + "/data"), "");
}

TEST(Loss, AFailedChangeIsWrittenWithTheNextOne) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    for (const char* key : {"a", "b", "c"}) Use(key);
    Table<PlayerTimeData>().Insert(PlayerTimeData());
    auto is = [](const char* key) {
        return [=](const PlayerUsedCDKeyData& code) { return code.Key == key; };
    };
    auto& codes = Table<PlayerUsedCDKeyData>();
    {
        FullDisk full;
        Use("d");
        codes.Update(is("d"), "Key", "D");
        codes.Update(is("b"), "Key", "B");
        codes.Delete(is("a"));
        Use("e");
        codes.Delete(is("e"));
        Table<PlayerTimeData>().DeleteAll();
        InTransaction([] { // its changes stay in memory until the disk has space
            Use("f");
            Table<HunterPlayerData>().Update(nullptr, "HunterCurrency", int64_t{7});
        });
    }
    EXPECT_EQ(Codes(), "B c D f ");
    Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Codes(), "B c D f ");
    EXPECT_EQ(Table<HunterPlayerData>().Where()->HunterCurrency, 7);
    EXPECT_EQ(Table<PlayerTimeData>().GetTableLength(), 0);
}

TEST(Loss, TheGameContinuesWhileTheFileIsLocked) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    {
        Database other(profile.File(DataFiles::kPlayer), Settings::Text("database.password"),
                       Database::Mode::Build);
        other.Run("begin immediate");
        InTransaction([] { Use("a"); });
        const auto begun = std::chrono::steady_clock::now();
        Use("b");
        EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(1))
            << "the change waited for the lock";
        EXPECT_EQ(Codes(), "a b ");
    }
    Use("c");
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Codes(), "a b c ");
}

TEST(Loss, APlayerIsToldThatTheirFileWasReplaced) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    int told = 0;
    EventCenter::GetEvent(ConstKey::Event_NotSaved)->Register([&] { ++told; });
    Use("a");
    EXPECT_EQ(told, 0);
    const std::string player = profile.File(DataFiles::kPlayer);
    fs::copy_file(player, player + ".other");
    fs::rename(player + ".other", player);
    Use("b");
    EXPECT_EQ(told, 1);
}

// A killed game leaves a log with changes that aren't in the file yet.
TEST(Loss, ADamagedLogOnlyLosesTheLatestChanges) {
    const std::pair<const char*, std::function<void(std::string&)>> damages[] = {
        {"its head", [](std::string& log) { log[20] ^= 4; }},
        {"its middle", [](std::string& log) { log[log.size() / 2] ^= 4; }},
        {"its end is cut off", [](std::string& log) { log.resize(log.size() - 1000); }},
        {"nothing but zeros", [](std::string& log) { log.assign(log.size(), 0); }},
    };
    for (const auto& [what, damage] : damages) {
        SCOPED_TRACE(what);
        Profile profile;
        const std::string player = profile.File(DataFiles::kPlayer);
        PlayAndDie(profile, [&] {
            Use("a");
            // After a checkpoint, the log contains only one page: the dummy change of `Checkpointer`.
            while (fs::file_size(player + "-wal") != 1080) usleep(9000);
            const int waits = diskWaits;
            for (const char* key : {"b", "c", "d"}) Use(key);
            if (diskWaits != waits) _exit(2); // changes must not wait for the disk, or the game would freeze
        });
        std::string log = ReadFile(player + "-wal").value();
        damage(log);
        std::ofstream(player + "-wal", std::ios::binary) << log;
        ASSERT_TRUE(profile.Start());
        EXPECT_TRUE(Codes().starts_with("a ")) << Codes();
        EXPECT_FALSE(fs::exists(player + ".unreadable1"));
    }
}

TEST(Loss, FlushToDiskWaitsForTheDiskOrThrows) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    Use("a");
    const int before = diskWaits;
    DataMgr::Instance().FlushToDisk();
    EXPECT_GT(diskWaits, before);
    const FullDisk full;
    EXPECT_THROW(DataMgr::Instance().FlushToDisk(), DatabaseError);
}

// The log takes the change, but the checkpoint into the file fails at first.
TEST(Loss, AFailedCheckpointIsRetriedWithoutANewChange) {
    Profile profile;
    const std::string player = profile.File(DataFiles::kPlayer);
    ASSERT_TRUE(profile.Start());
    usleep(1'200'000); // until the changes of the start are on the disk
    const int before = Disk::Syncs(player);
    {
        const FullDisk full(32768); // too small for the file, but not for its log
        Use("a");
        usleep(1'200'000);
        ASSERT_EQ(Disk::Syncs(player), before);
    }
    for (int i = 0; i < 500 && Disk::Syncs(player) == before; ++i) usleep(10'000);
    EXPECT_GT(Disk::Syncs(player), before);
}

// Changes don't wait, even right after a purchase has waited for the disk.
TEST(Loss, OtherChangesDontWaitForASlowDisk) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    usleep(700'000); // until the changes of the start are on the disk
    diskTakes = 1000;
    Use("a");
    usleep(1'800'000);
    DataMgr::Instance().FlushToDisk();
    double longest = 0;
    for (int i = 0; i < 100; ++i) {
        const auto before = std::chrono::steady_clock::now();
        Use("b");
        const std::chrono::duration<double> took = std::chrono::steady_clock::now() - before;
        longest = std::max(longest, took.count());
        usleep(10'000);
    }
    diskTakes = 0;
    EXPECT_LT(longest, 0.7);
}

// The exception keeps the game from confirming a purchase that isn't on the disk.
TEST(Loss, AStartReportsWhatItCantFlush) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    Create("game")->Add<GamePlay>(); // so that the game counts as starting
    const FullDisk almost(GameUtil::GetFileLength(profile.File(DataFiles::kPlayer) + "-wal") + 4096);
    Use(std::string(20'000, 'a'));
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
    if (!disk.mounted) GTEST_SKIP() << "this machine does not allow mounting a small disk";
    ASSERT_TRUE(profile.Start());
    InTransaction([] {
        for (int i = 0; i < 500; ++i) Use("a code of some length");
    });
    Table<PlayerData>().Update(nullptr, "nickName", "Cloud");
    const std::string archive = DataMgr::PlayerSql2Json();
    int restored = 0;
    for (uintmax_t room = 0; room <= 320; room += 16) {
        Table<PlayerData>().Update(nullptr, "nickName", "Local");
        disk.LeaveRoom(room << 10);
        const bool done = DataMgr::Json2PlayerSql(archive, true);
        restored += done;
        disk.MakeRoom();
        ASSERT_TRUE(profile.Start()) << room;
        EXPECT_EQ(Table<PlayerData>().Where()->nickName, done ? "Cloud" : "Local") << room << " KB free";
        EXPECT_EQ(Table<PlayerUsedCDKeyData>().GetTableLength(), 500) << room << " KB free";
    }
    EXPECT_GT(restored, 0);
    EXPECT_LT(restored, 21);

    profile.runtime.reset();
    disk.LeaveRoom(0);
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerUsedCDKeyData>().GetTableLength(), 500);
    Use("another one");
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
        const FullDisk almost(400'000);
        Use(std::string(500'000, 'a'));
        const Database backup(profile.File(DataFiles::kPlayer), Settings::Text("database.password"),
                              Database::Mode::Read);
        EXPECT_FALSE(DataMgr::Json2PlayerSql(archive, true));
    }
    Use("b");
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerUsedCDKeyData>().GetTableLength(), 2);
}

TEST(Loss, ARestoreReplacesAFileThatWasDamagedMeanwhile) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    const std::string archive = DataMgr::PlayerSql2Json(), player = profile.File(DataFiles::kPlayer);
    usleep(700'000); // until the changes of the start are on the disk
    std::fstream(player, std::ios::in | std::ios::out | std::ios::binary)
        << std::string(fs::file_size(player), 'x');
    for (int i = 0; i < 50; ++i) Use(std::string(5000, 'a'));
    EXPECT_TRUE(DataMgr::Json2PlayerSql(archive, true));
}

// The player reads that nothing is saved, makes room and closes the game.
TEST(Loss, ChangesThatHadNoSpaceAreSavedWhenTheGameEnds) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    {
        const FullDisk full;
        Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    }
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Ida");
    const FullDisk full;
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
    const int codes = Table<PlayerUsedCDKeyData>().GetTableLength();
    Table<PlayerUsedCDKeyData>().Insert(PlayerUsedCDKeyData());
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Ida");
    EXPECT_EQ(Table<PlayerUsedCDKeyData>().GetTableLength(), codes + 1);
}
