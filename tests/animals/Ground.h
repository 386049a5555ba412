// The valley with its routes, and a player. There is no match and no rifle.
#pragma once

#include "engine/assets/Assets.h"
#include "engine/assets/ObjectTree.h"
#include "game/battle/BattleHuntController.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "game/world/animals/SendOnRoute.h"
#include "tests/player/PlayerTest.h"

struct GroundTest : PlayerTest {
    GroundTest() {
        engine::Assets::Open("build/package"); // made by tools/pack
        auto scene = engine::Assets::Load<engine::ObjectTree>("Assets/HotRes/Scene/Hunt/Hunt");
        engine::World::Current().InstantiateChildren(scene->Original(),
                                                     engine::World::Current().ActiveScene());
    }

    static game::GameData::AIItem AnimalItem(int preyID, const char* model) {
        game::GameData::AIItem item;
        item.UID = 1;
        item.ID = preyID;
        item.isSpecialModel = true;
        item.specialModel = model;
        return item;
    }
    static std::shared_ptr<game::AIBase> SendWolf() {
        return game::SendOnRoute(AnimalItem(128, "128"), "1280001");
    }

    static game::Ref<game::HuntAnimalPart> FindPart(game::AIBase& animal, game::E_BodyPort type) {
        for (const auto& part : animal.aiView->AnimalParts)
            if (part->PartType == type) return part;
        return nullptr;
    }
    void Run(double seconds) { device.runtime->Run(seconds); }
};
