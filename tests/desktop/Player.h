// A device with the whole game and the desktop's stand-ins. Each `Start` is a new run on the same device.
#pragma once

#include <optional>
#include <set>
#include <utility>

#include <gtest/gtest.h>

#include "desktop/Desk.h"
#include "desktop/phone/DesktopPhone.h"
#include "desktop/server/GameServer.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/services/Preferences.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/account/signin/SignInNodes.h"
#include "game/core/GamePlay.h"
#include "game/data/player/HuntingTables.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/start/StartUp.h"
#include "tests/data/FullDisk.h"
#include "tests/start/FreshDevice.h"

struct DeskPlayer : FreshDevice {
    std::unique_ptr<desktop::Desk> desk;
    std::set<std::string> silentPhone; // SDK methods whose first call gets no answer during the next start
    bool isDiskFull = false;           // during the next start
    std::shared_ptr<desktop::GameServer> server = std::make_shared<desktop::GameServer>(folder + "/server");

    // Returns how many seconds the start took; 0 if it hangs.
    double Start() {
        desk.reset();
        engine::Application::SetDataFolder(folder + "/data");
        const double startTime = engine::Time::UnixNow() + 60; // a minute after the last run
        Begin();
        engine::Time::SetUnixClock([startTime] { return startTime + engine::Time::realTime; });
        desk = std::make_unique<desktop::Desk>(server);
        desk->phone->silent = std::exchange(silentPhone, {});
        std::optional<FullDisk> fullDisk;
        if (std::exchange(isDiskFull, false)) fullDisk.emplace();
        if (!game::StartGame()) return 0;
        for (int frame = 0; frame < 6000; ++frame) {
            runtime->Step();
            if (game::GamePlay::Instance()->AllInitComplete) return engine::Time::realTime;
        }
        return 0;
    }
    void End() { // closes the game
        desk.reset();
        runtime.reset();
    }
    ~DeskPlayer() { End(); }

    static game::HunterPlayerData& Hunter() { return *Table<game::HunterPlayerData>().Where(); }

    // Runs steps of signing in, binding or saving until they have ended, as the game's windows do.
    void Run(const game::FSMTreeNode::Node& firstNode,
             std::initializer_list<game::FSMTreeNode::Node> nextNodes = {}) {
        auto tree = std::make_shared<game::FSMTree>(firstNode);
        auto lastNode = firstNode;
        for (const auto& node : nextNodes) lastNode = lastNode->AddYesNode(node);
        auto isOver = std::make_shared<bool>(false);
        tree->onRunComplete = [isOver] { *isOver = true; };
        tree->Run();
        for (int i = 0; i < 60 && !*isOver; ++i) runtime->Run(1);
        EXPECT_TRUE(*isOver);
    }
    void SignInWithGoogle() {
        using namespace game;
        Run(std::make_shared<GoogleSignInNode>(true),
            {std::make_shared<ServerSignInNode>(LoginType::googlepc), std::make_shared<DownLoadCloudNode>()});
        EXPECT_TRUE(GamePlay::Instance()->bindGoogle);
    }
    void Buy(int itemId) {
        desk->phone->skipsDialogs = true;
        game::PurchaseSystem::Instance().GetPurchaseItems(itemId)->BuyIap("", {});
        runtime->Run(1);
    }
    void Recover() { // delivers open purchases, as the main screen does
        game::PurchaseSystem::Instance().ConsumeOrder();
        runtime->Run(1);
    }
    void Save(double seconds = 1) {
        game::GoogleCloudSave::UploadData2Cloud(true);
        runtime->Run(seconds);
    }
};
