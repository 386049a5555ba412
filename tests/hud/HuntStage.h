// Fixture that runs the real game with made-up data of a match, so that a hunt's windows can be tested
// without a hunt.
#pragma once

#include "engine/render/Camera.h"
#include "game/battle/BattleHuntController.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/HunterMissionController.h"
#include "game/player/HunterPlayer.h"
#include "tests/data/KnownRows.h"
#include "tests/hud/GameStage.h"
#include "tools/src/shared/NoOffers.h"

class HuntStage : public GameStage {
  protected:
    HuntStage() {
        KeepKnownRows();
        game::CultivateSystem::Instance().Init({});
        game::HunterMissionController::Instance().Init({});
        game::CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = true;
        NoOffers();

        // In place of the ground's scene.
        auto backgroundCamera = engine::Create("Valley")->Add<engine::Camera>();
        backgroundCamera->clear = engine::Clear::Solid;
        backgroundCamera->background = {0.45f, 0.42f, 0.5f, 1};
        backgroundCamera->depth = -10;

        game::Hunt().InitHuntingGround(game::HunterMissionController::Instance().HunterMission.at(1));
        game::Hunt().HunterRobot = std::make_shared<game::HunterRobot>(
            game::HunterRobot{"touxiang_002", "Old Bracken", 1310, 0, 3, game::E_AIFriendly::Friendly});
        Hunter().UpdateHunterScore(1284, true);
        Hunter().UpdateHunterChapterScore(2, 64, true);
        Hunter().UpdateHunterCurrency(1000);
        Hunter().HunterScore_InBattleShow = Hunter().HunterScore;
    }

    static game::HunterPlayer& Hunter() { return *game::HunterPlayer::hunterPlayer; }
};
