// A phone may turn off at any moment. If a call has reported a change as written, it must be there at the
// next start.
#include <chrono>
#include <csignal>
#include <random>

#include <sys/wait.h>
#include <unistd.h>

#include <gtest/gtest.h>

#include "engine/services/Settings.h"
#include "game/data/SqlService.h"
#include "game/data/player/PlayerTables.h"
#include "tests/data/Profile.h"

using namespace game;

namespace {

// Counts up forever. Writes each number to several rows at once, to a new row and to a single column, and
// then sends it through the pipe `tell`.
[[noreturn]] void Write(const std::string& path, const std::string& password, int tell) {
    Database database(path, password, Database::Mode::Write);
    auto writer = [&](const ISqlService&) { return &database; };
    SqlService<PlayerData> players(database, writer);
    SqlService<HunterPlayerChestData> chests(database, writer);
    SqlService<PlayerUsedCDKeyData> codes(database, writer);
    for (int n = players.Where()->buyPrice + 1;; ++n) {
        chests.UpdateAll(nullptr, {"ChestID"}, {n});
        PlayerUsedCDKeyData code;
        code.Key = std::to_string(n);
        codes.Insert(code);
        players.Update(nullptr, "buyPrice", n);
        if (write(tell, &n, sizeof(n)) != sizeof(n)) _exit(1);
    }
}

} // namespace

TEST(Killed, NothingWrittenIsLost) {
    Profile profile;
    const std::string path = profile.File("Data_lock146.db"), password = Settings::Text("database.password");
    // Derives the file's key from the password once. The child processes inherit it.
    {
        Database first(path, password, Database::Mode::Write);
    }
    std::mt19937 random(7);
    int written = 0;
    // Kills the process 200 times, or as often as a busy machine can in the given time.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    for (int kill = 0; kill < 200 && std::chrono::steady_clock::now() < end; ++kill) {
        int tell[2];
        ASSERT_EQ(pipe(tell), 0);
        pid_t writer = fork();
        if (writer == 0) Write(path, password, tell[1]);
        close(tell[1]);
        ASSERT_EQ(read(tell[0], &written, sizeof(written)), sizeof(written));
        usleep(random() % 4000);
        ::kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        for (int n; read(tell[0], &n, sizeof(n)) == sizeof(n);) written = n;
        close(tell[0]);

        Database database(path, password, Database::Mode::Write);
        auto none = [](const ISqlService&) -> Database* { return nullptr; };
        SqlService<PlayerData> players(database, none);
        SqlService<HunterPlayerChestData> chests(database, none);
        SqlService<PlayerUsedCDKeyData> codes(database, none);
        ASSERT_GE(players.Where()->buyPrice, written) << "kill " << kill;
        ASSERT_LE(players.Where()->buyPrice, written + 1) << "kill " << kill;
        ASSERT_GE(codes.GetTableLength(), written) << "kill " << kill;
        for (const auto& chest : chests.tableList())
            ASSERT_EQ(chest->ChestID, chests.Where()->ChestID)
                << "rows that were written together must have the same value";
    }
}
