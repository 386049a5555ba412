// Players at a desk, from the game's start on. Each `Start` is a new run on the same device.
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
#include "game/data/player/HuntingTables.h"
#include "game/start/StartUp.h"
#include "tests/start/FreshDevice.h"

struct DeskPlayer : FreshDevice {
    std::unique_ptr<desktop::Desk> desk;
    std::shared_ptr<desktop::GameServer> server;      // of somebody else; none: its own
    std::function<void(desktop::GameServer&)> orders; // for the next starts

    // The seconds that it took; 0 when it hangs.
    double Start() {
        desk.reset();
        engine::Application::SetDataFolder(folder + "/data");
        const double later = engine::Time::UnixNow() + 60; // nobody changes devices within a second
        Begin();
        engine::Time::SetUnixClock([later] { return later + engine::Time::realTime; });
        desk = std::make_unique<desktop::Desk>();
        if (server)
            engine::Web::AnswerFrom(
                engine::Settings::Text("server.address"),
                [shared = server](const auto& request) { return shared->Answer(request); });
        if (orders) orders(server ? *server : *desk->server);
        if (!game::StartGame()) return 0;
        for (int frame = 0; frame < 6000; ++frame) {
            runtime->Step();
            if (game::GamePlay::Instance()->AllInitComplete) return engine::Time::realTime;
        }
        return 0;
    }
    void End() { // the device is put away
        desk.reset();
        runtime.reset();
    }
    ~DeskPlayer() { End(); }

    static game::HunterPlayerData& Hunter() { return *Table<game::HunterPlayerData>().Where(); }
};
