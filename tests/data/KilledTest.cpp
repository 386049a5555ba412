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
// then sends it through `pipeEnd`.
[[noreturn]] void CountForever(const std::string& path, const std::string& password, int pipeEnd) {
    Database database(path, password, Database::Mode::Write);
    auto findDatabase = [&](const ISqlService&) { return &database; };
    SqlService<PlayerData> players(database, findDatabase);
    SqlService<HunterPlayerChestData> chests(database, findDatabase);
    SqlService<PlayerUsedCDKeyData> codes(database, findDatabase);
    for (int number = players.Where()->buyPrice + 1;; ++number) {
        chests.UpdateAll(nullptr, {"ChestID"}, {number});
        PlayerUsedCDKeyData code;
        code.Key = std::to_string(number);
        codes.Insert(code);
        players.Update(nullptr, "buyPrice", number);
        if (write(pipeEnd, &number, sizeof(number)) != sizeof(number)) _exit(1);
    }
}

} // namespace

TEST(Killed, NothingWrittenIsLost) {
    Profile profile;
    const std::string path = profile.File("Data_lock146.db"), password = Settings::Text("database.password");
    // Derives the file's key from the password once. The child processes inherit it.
    {
        Database database(path, password, Database::Mode::Write);
    }
    std::mt19937 random(7);
    int lastNumber = 0;
    // Kills the process 200 times, or as often as a busy machine can in the given time.
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    for (int attempt = 0; attempt < 200 && std::chrono::steady_clock::now() < deadline; ++attempt) {
        int pipeEnds[2];
        ASSERT_EQ(pipe(pipeEnds), 0);
        pid_t child = fork();
        if (child == 0) CountForever(path, password, pipeEnds[1]);
        close(pipeEnds[1]);
        ASSERT_EQ(read(pipeEnds[0], &lastNumber, sizeof(lastNumber)), sizeof(lastNumber));
        usleep(random() % 4000);
        ::kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        for (int n; read(pipeEnds[0], &n, sizeof(n)) == sizeof(n);) lastNumber = n;
        close(pipeEnds[0]);

        Database database(path, password, Database::Mode::Write);
        auto noDatabase = [](const ISqlService&) -> Database* { return nullptr; };
        SqlService<PlayerData> players(database, noDatabase);
        SqlService<HunterPlayerChestData> chests(database, noDatabase);
        SqlService<PlayerUsedCDKeyData> codes(database, noDatabase);
        ASSERT_GE(players.Where()->buyPrice, lastNumber) << "kill " << attempt;
        ASSERT_LE(players.Where()->buyPrice, lastNumber + 1) << "kill " << attempt;
        ASSERT_GE(codes.GetTableLength(), lastNumber) << "kill " << attempt;
        for (const auto& chest : chests.tableList())
            ASSERT_EQ(chest->ChestID, chests.Where()->ChestID)
                << "rows that were written together must have the same value";
    }
}
