// Plays the proving mission in the real game without drawing, with the commands that developers use.
#pragma once

#include <vector>

#include <gtest/gtest.h>

#include "game/battle/HuntEvents.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/core/EventCenter.h"
#include "tools/src/shared/RealGame.h"

struct InMission : testing::Test {
    RealGame game{{.proving = true}};
    game::MissionBattle& battle = game::MissionBattle::Instance();
    std::vector<bool> battleResults;

    InMission() {
        game::EventCenter::GetEvent(game::ConstKey::Event_BattleResult)->Register([this](bool isWon, int) {
            battleResults.push_back(isWon);
        });
    }
    bool ReachesNode(const std::string& nodeTitle) {
        return game.Until([&] { return battle.Node() && battle.Node()->nodeTitle == nodeTitle; }, 60);
    }
};
