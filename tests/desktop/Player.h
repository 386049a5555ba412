// A player at a desk, from the game's start on. Each `Start` is a new run on the same device; `At` gives
// another device the same server.
#pragma once

#include <gtest/gtest.h>

#include "desktop/Desk.h"
#include "desktop/phone/DesktopPhone.h"
#include "desktop/server/GameServer.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/services/Preferences.h"
#include "game/core/ConstKey.h"
#include "game/core/GamePlay.h"
#include "game/start/StartUp.h"
#include "tests/start/FreshDevice.h"

struct DeskPlayer : FreshDevice {
    std::unique_ptr<desktop::Desk> desk;
    std::function<void(desktop::Desk&)> before; // what is odd about the next start

    // The seconds that it took; 0 when it hangs.
    double Start() {
        desk.reset();
        Begin();
        desk = std::make_unique<desktop::Desk>();
        if (before) before(*desk);
        if (!game::StartGame()) return 0;
        for (int frame = 0; frame < 3600; ++frame) {
            runtime->Step();
            if (game::GamePlay::Instance()->AllInitComplete) return engine::Time::realTime;
        }
        return 0;
    }
    ~DeskPlayer() { desk.reset(); }
};
