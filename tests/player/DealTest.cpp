// A phone that dies in the middle of a deal: what was paid and what was had for it belong together.
#include <csignal>

#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/Log.h"
#include "game/core/GameDebug.h"
#include "game/data/player/ArsenalTables.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

struct DealTest : PlayerTest {
    // As the file has it.
    std::string Belongings() {
        Start();
        std::string all = "gold " + ToText(Table<HunterPlayerData>().Where()->HunterCurrency);
        for (const auto& rifle : Table<HunterPlayerWeaponData>().tableList())
            all += ", rifle " + ToText(rifle->WeaponID) + " of level " + ToText(rifle->Level);
        for (const auto& debris : Table<HunterPlayerWeaponDebrisData>().tableList())
            all += ", " + ToText(debris->Count) + " fragments of " + ToText(debris->DebrisID);
        return all;
    }

    // Strikes the deal in a process that is killed before the deal's n-th change. False when it has fewer.
    bool DiesBefore(int change, void (*strike)()) {
        device.runtime.reset();
        pid_t child = fork();
        if (child == 0) {
            Start();
            GameDebug::ActiveLog(true); // the tables tell of each change before they write it
            engine::Log::SetWriting(false);
            engine::Log::Listen([&change](const engine::Log::Line& line) {
                bool writes = line.text == "写入数据库" || line.text.starts_with("DbName");
                if (writes && --change == 0) kill(getpid(), SIGKILL);
            });
            strike();
            _exit(0);
        }
        int status = 0;
        waitpid(child, &status, 0);
        return WIFSIGNALED(status);
    }
};

TEST_F(DealTest, IsKeptAsAWholeOrNotAtAll) {
    constexpr int kUnlocked = 629901, kBought = 639901;
    Hunter().UpdateHunterCurrency(1'000'000);
    Rifles().UpdateHunterWeaponDebris(kUnlocked, 1000);
    const std::pair<const char*, void (*)()> deals[] = {
        {"unlocking", [] { Rifles().HunterUnlockWeapon(kUnlocked); }},
        {"level-up", [] { Rifles().HunterWeaponLevelUp(kUnlocked, 30, 200); }},
        {"buying", [] { Rifles().GetWeapon(kBought)->BuyWeapon(); }},
    };
    for (const auto& [name, strike] : deals) {
        const std::string before = Belongings();
        int change = 1;
        for (; DiesBefore(change, strike); ++change)
            EXPECT_EQ(Belongings(), before) << name << ", killed before change " << change;
        EXPECT_GT(change, 2) << name;
        EXPECT_NE(Belongings(), before) << name;
    }
}

} // namespace
