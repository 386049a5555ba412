// People on a floor with a wall in its middle, without a running battle:
//
//     auto person = AddPerson(Entry("0_0_-5", "0_180_0"));
//     Shoot(*person, HitMaterial::Head);
#pragma once

#include <fstream>

#include <nlohmann/json.hpp>

#include "engine/assets/AddPackage.h"
#include "engine/scene/Layers.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanParticalBase.h"
#include "game/campaign/people/HumanView.h"
#include "game/campaign/people/Villager.h"
#include "game/data/generated/Tables.h"
#include "tests/player/PlayerTest.h"

using namespace game;

struct WithProvingTables : PlayerTest {
    WithProvingTables() {
        std::filesystem::copy_file("build/proving/Config_lock202.db", device.File("Config_lock202.db"),
                                   std::filesystem::copy_options::overwrite_existing);
        Start();
    }
};

struct PeopleTest : WithProvingTables {
    MissionBattle& battle = MissionBattle::Instance();
    int lastUID = 0;

    PeopleTest() {
        EXPECT_TRUE(Assets::OpenAll("build/package") && AddPackage("build/proving"))
            << "run tools/pack first";
        DataMgr::Instance().LevelTables = std::make_unique<Config::Tables>([](const std::string& file) {
            std::ifstream provingTable("build/proving/GenerateDatas/json/" + file + ".json");
            std::ifstream shippedTable("build/package/GenerateDatas/json/" + file + ".json");
            return nlohmann::ordered_json::parse(provingTable ? provingTable : shippedTable);
        });
        auto battleController = Create("BattleController");
        for (const char* childName : {"AICreator", "EffectPool"}) Create(childName, battleController);
        AddBlock({0, -0.5f, 0}, {60, 1, 60});
        AddBlock({0, 1.5f, 5}, {20, 3, 0.6f}); // a wall
        BattleController::Instance().CurrentController = &battle;
        battle.Append(std::make_unique<BattleAICtrl>());
        battle.Append(std::make_unique<BattleEffectCtrl>());
    }
    ~PeopleTest() override { battle.animals->OnRestart({}); }

    static void AddBlock(Vector3 middle, Vector3 size) {
        auto block = Create("block")->Add<BoxCollider>();
        block->object->layer = Layers::Index("Ground");
        block->transform->SetPosition(middle);
        block->size = size;
    }
    static GameData::AIItem Entry(const std::string& position, const std::string& angles = "0_0_0") {
        GameData::AIItem entry;
        entry.ID = 201;
        entry.ordinaryModel = "1";
        entry.createPoint = position;
        entry.createDir = angles;
        return entry;
    }
    std::shared_ptr<Villager> AddPerson(GameData::AIItem entry) {
        AIInfo info;
        entry.UID = ++lastUID;
        EXPECT_TRUE(info.ChangeData(entry));
        auto person =
            std::dynamic_pointer_cast<Villager>(info.CreatAI(BattleController::Instance().aiTransform()));
        EXPECT_TRUE(person && person->LoadView());
        battle.animals->AddAI(0, entry.UID, person);
        return person;
    }
    static Vector3 PositionOf(const Villager& person) { return person.humanView()->transform->Position(); }
    static std::string PlayingClipOf(const Villager& person) {
        return person.Ctrl()->AnimCtrl->IsPlayingAnimFullName();
    }
    static Ref<HumanParticalBase> PartOf(const Villager& person, HitMaterial hitMaterial) {
        for (const auto& each : person.humanView()->object->AllBelow<HumanParticalBase>())
            if (each->Part == hitMaterial) return each;
        return nullptr;
    }
    static void Shoot(const Villager& person, HitMaterial hitMaterial) {
        const Ref<HumanParticalBase> hitPart = PartOf(person, hitMaterial);
        Bullet bullet(nullptr, kForward);
        hitPart->OnHit(bullet, {.point = hitPart->transform->Position(),
                                .normal = -kForward,
                                .collider = hitPart->hitCollider()});
    }
    void Run(double seconds) { device.runtime->Run(seconds); }
};
