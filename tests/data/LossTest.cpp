// What a player's disk, machine and other programs may do, and what it must not cost.
#include <csignal>

#include <sched.h>
#include <sys/mount.h>
#include <sys/wait.h>
#include <unistd.h>

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "game/data/DataFiles.h"
#include "game/data/SavingBeside.h"
#include "tests/data/DiskWaits.h"
#include "tests/data/FullDisk.h"
#include "tests/data/Profile.h"

using namespace game;
namespace fs = std::filesystem;

namespace {

// A disk of 8 MB that only this process sees.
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

    bool mounted = false; // some machines allow it to nobody

  private:
    const std::string place_;
};

// A game in a process of its own, which is killed once it has done this.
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

TEST(Loss, ASecondGameDoesNotGetTheFolder) {
    Profile profile;
    int ready[2], end[2];
    ASSERT_EQ(pipe(ready) + pipe(end), 0);
    const pid_t first = fork();
    char sign = 0;
    if (first == 0) {
        close(end[1]);
        DataFiles::TakeFolder(profile.folder + "/data");
        _exit(write(ready[1], "r", 1) == 1 && read(end[0], &sign, 1) == 0 ? 0 : 1);
    }
    ASSERT_EQ(read(ready[0], &sign, 1), 1);
    EXPECT_EQ(DataFiles::TakeFolder(profile.folder + "/data"), "folder_taken");
    close(end[1]);
    waitpid(first, nullptr, 0);
    EXPECT_EQ(DataFiles::TakeFolder(profile.folder + "/data"), "");
}

TEST(Loss, WhatAFullDiskRefusesComesWithTheNextChange) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    for (const char* key : {"a", "b", "c"}) Use(key);
    Table<PlayerTimeData>().Insert(PlayerTimeData());
    auto is = [](const char* key) {
        return [=](const PlayerUsedCDKeyData& code) { return code.Key == key; };
    };
    auto& codes = Table<PlayerUsedCDKeyData>();
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"a new row", [&] { Use("d"); }},
        {"a change of it", [&] { codes.Update(is("d"), "Key", "D"); }},
        {"a change of an old one", [&] { codes.Update(is("b"), "Key", "B"); }},
        {"a deletion", [&] { codes.Delete(is("a")); }},
        {"a row that comes and goes", [&] { Use("e"); }},
        {"its end", [&] { codes.Delete(is("e")); }},
        {"a table emptied", [] { Table<PlayerTimeData>().DeleteAll(); }},
        {"a deal",
         [] {
             Together([] {
                 Use("f");
                 Table<HunterPlayerData>().Update(nullptr, "HunterCurrency", int64_t{7});
             });
         }},
    };
    {
        FullDisk full;
        for (const auto& [name, change] : changes) EXPECT_THROW(change(), DatabaseError) << name;
    }
    EXPECT_EQ(Codes(), "B c D f ");
    Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Codes(), "B c D f ");
    EXPECT_EQ(Table<HunterPlayerData>().Where()->HunterCurrency, 7);
    EXPECT_EQ(Table<PlayerTimeData>().GetTableLength(), 0);
}

// One damaged byte in what a killed game has left beside the file.
TEST(Loss, ADamagedLogCostsTheLastChangesAndIsKept) {
    struct Case {
        const char* what;
        int at; // none: below 0
    };
    const Case cases[] = {{"nothing", -1}, {"the log's head", 20}, {"a page's head", 42}, {"a page", 100}};
    for (int i = 0; i < 8; ++i) {
        const Case& each = cases[i / 2];
        const bool isHunt = i % 2 == 1;
        SCOPED_TRACE(isHunt ? "in a hunt" : "elsewhere");
        Profile profile;
        PlayAndDie(profile, [isHunt] {
            Together([] {
                Use("a");
                Table<PlayerData>().Update(nullptr, "nickName", "Ida");
                Table<HunterPlayerData>().Update(nullptr, "HunterCurrency", int64_t{7});
            });
            if (isHunt) new SavingBeside; // until the end
            for (int i = 1; i <= 2; ++i) Table<PlayerData>().Update(nullptr, "adsAllNum", i);
        });
        const std::string player = profile.File(DataFiles::kPlayer);
        if (each.at >= 0) {
            std::fstream log(player + "-wal", std::ios::in | std::ios::out | std::ios::binary);
            const int byte = log.seekg(each.at).get();
            log.seekp(each.at).put(static_cast<char>(byte ^ 4));
        }
        engine::LogCapture log;
        ASSERT_TRUE(profile.Start());
        EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Ida") << each.what;
        EXPECT_EQ(Table<HunterPlayerData>().Where()->HunterCurrency, 7) << each.what;
        EXPECT_EQ(Table<PlayerData>().Where()->adsAllNum, each.at < 0 ? 2 : 0) << each.what;
        EXPECT_EQ(log.Has("is damaged"), each.at >= 0) << each.what << ": " << log.Text();
        EXPECT_EQ(fs::exists(player + ".unreadable1-wal"), each.at >= 0) << each.what;
    }
}

TEST(Loss, WhoClosesTheGameWhileItStartsLosesNothing) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    auto start = std::make_unique<SavingBeside>();
    Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    profile.runtime.reset();
    start.reset(); // what the start was about to do goes last
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerData>().Where()->nickName, "Ida");
}

TEST(Loss, AHuntsChangesAreOnTheDiskWhenTheGameIsClosedInIt) {
    Profile profile;
    ASSERT_TRUE(profile.Start());
    const SavingBeside hunt;
    const int before = diskWaits;
    Use("a");
    EXPECT_EQ(diskWaits, before);
    DataMgr::Instance().DisposeDB();
    EXPECT_GE(diskWaits, before + 2) << "of the log and of the file";
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Codes(), "a ");
}

TEST(Loss, WithoutRoomARestoreFailsAndTheGameStartsAllTheSame) {
    Profile profile;
    const SmallDisk disk(profile.folder + "/data");
    if (!disk.mounted) GTEST_SKIP() << "this machine lets nobody mount a small disk";
    ASSERT_TRUE(profile.Start());
    Together([] {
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
    EXPECT_THROW(Use("another one"), DatabaseError);
    disk.MakeRoom();
    Table<PlayerData>().Update(nullptr, "nickName", "Ida");
    ASSERT_TRUE(profile.Start());
    EXPECT_EQ(Table<PlayerUsedCDKeyData>().GetTableLength(), 501);
}
