// A test with a player whose profile and arsenal are loaded, as after the game's start, but without scene and
// windows. Each `Start` runs the game again on the same device.
#pragma once

#include <csignal>
#include <functional>

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/Log.h"
#include "game/core/EventCenter.h"
#include "game/data/DataEvents.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterMissionController.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/player/PlayerSetting.h"
#include "game/time/TimerMgr.h"
#include "tests/core/Root.h"
#include "tests/data/Profile.h"

struct PlayerTest : testing::Test {
    Profile device;

    PlayerTest() { Start(); }

    // `editTables` changes the tables first, as another version of the game or a damaged file would leave
    // them.
    void Start(const std::function<void()>& editTables = {}) {
        ASSERT_TRUE(device.Start());
        if (editTables) editTables();
        Root::AddToScene();
        game::PlayerSetting::Init({});
        game::TimerMgr::Instance().Init({});
        game::Player::Init({});
        game::CultivateSystem::Instance().Init({});
        game::HunterMissionController::Instance().Init({});
        game::HunterPlayer::Init({});
    }

    static game::HunterPlayer& Hunter() { return *game::HunterPlayer::hunterPlayer; }

    // Runs `action` in a child process that is killed before its n-th change of the database (`change`).
    // Returns false if it makes fewer changes. Ends the run in this process, so call `Start` afterwards.
    bool IsKilledBefore(int change, const std::function<void()>& action) {
        device.runtime.reset();
        pid_t child = fork();
        if (child == 0) {
            Start();
            engine::Log::SetWriting(false);
            game::EventCenter::GetEvent(game::ConstKey::Event_RowsChanged)->Register([&change] {
                if (--change == 0) kill(getpid(), SIGKILL); // before the change is written
            });
            action();
            _exit(0);
        }
        int status = 0;
        waitpid(child, &status, 0);
        return WIFSIGNALED(status);
    }
};

// Counts how often an event is raised.
template <class... T>
class EventCounter {
  public:
    explicit EventCounter(game::EventName<T...> name) {
        game::EventCenter::GetEvent(name)->Register([count = count_](const auto&...) { ++*count; });
    }
    operator int() const { return *count_; }

  private:
    std::shared_ptr<int> count_ = std::make_shared<int>(0);
};
