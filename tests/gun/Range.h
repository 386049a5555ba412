// A shooting range for tests: the valley, a hunter with the player's rifle, and a wolf on its route. There is
// no match; `result` receives the hits.
//
//     role->gun->OpenScope(12);
//     Frames(0.5); // the scope is open now
//     role->HuntRifle()->Fire(Hunt().BulletStartPos);
//     ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }));
#pragma once

#include <optional>

#include "engine/assets/Template.h"
#include "engine/frame/Time.h"
#include "engine/services/Screen.h"
#include "engine/ui/EventSystem.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/hud/aim/SniperGunInputPart.h"
#include "game/player/HunterGuideSystam.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "game/world/animals/SendOnRoute.h"
#include "tests/player/PlayerTest.h"

class Range : public PlayerTest {
  public:
    Range() {
        Start([] { ASSERT_TRUE(engine::Assets::OpenAll("build/package")) << "run tools/pack first"; });
        engine::Screen::Resized(1280, 720);
        auto scene = engine::Assets::LoadScene("Assets/HotRes/Scene/Hunt/Hunt", true);
        while (scene->IsBusy()) device.runtime->Step();
        game::CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = true;
        game::BattleController::Instance().CurrentController = &game::Hunt();
        game::Hunt().Append(std::make_unique<game::BattleAICtrl>());
        game::Hunt().Append(std::make_unique<game::BattlePlayerCtrl>());
        game::Hunt().Append(std::make_unique<game::BattleTimerCtrl>());
        game::Hunt().OnBulletResult = [this](const game::HuntShootMath& newTrajectory,
                                             const game::HuntShootScore& score,
                                             std::function<void()> callback) {
            trajectory = newTrajectory;
            result = score;
            onResolved = std::move(callback);
        };
        rig = game::BattleController::Instance().BattleStartTimelineMove();
        rig->transform->SetLocalPosition({0, 1.7f, 0});
        role = game::LoadRole(rig);
        wolf = Send(128, "1280001");
    }

    std::shared_ptr<game::AIBase> Send(int prey, const std::string& route) {
        game::GameData::AIItem item;
        item.ID = prey;
        item.isSpecialModel = true;
        item.specialModel = std::to_string(prey);
        auto animal = game::SendOnRoute(item, route);
        if (animal) game::Hunt().GetCtrl<game::BattleAICtrl>()->AddAI(0, item.UID, animal);
        return animal;
    }
    game::Ref<game::HuntAnimalPart> Part(game::E_BodyPort type) const {
        for (const auto& part : wolf->aiView->AnimalParts)
            if (part->PartType == type) return part;
        return nullptr;
    }

    // Creates the HUD's controls for aiming.
    game::Ref<game::SniperGunInputPart> TakeAim() {
        game::AudioManager::Instance().Init({});
        game::Hunt().CurPlayPreyAnim = game::RouteNamed(wolf->CurPath);
        game::Hunt().GetCtrl<game::BattlePlayerCtrl>()->canBeControl = true;
        engine::EventSystem::Current().dragThreshold = 1;
        auto scene = engine::Assets::LoadBuiltIn<engine::Template>("UI/UIScene")->Original();
        auto canvas = Instantiate(scene->Child("UIRoot"))->Child("Canvas");
        while (canvas->ChildCount()) DestroyNow(canvas->Child(0));
        auto hud = game::AssetKit::ResMgr::Instance().LoadAssets<engine::ObjectTree>("UI/HudUI_Hunt");
        auto inputPart = hud->Original()->FirstBelow<game::SniperGunInputPart>(true);
        auto aimInput = Instantiate(inputPart->object, canvas)->Get<game::SniperGunInputPart>();
        aimInput->OnChildStart();
        Frames(0.1);
        return aimInput;
    }

    void Frames(double realSeconds) { device.runtime->Run(realSeconds); }
    template <class F>
    bool FramesUntil(F&& isOver, double maxSeconds = 10) { // in real time
        for (int i = 0; i < maxSeconds * 60 && !isOver(); ++i) device.runtime->Step();
        return isOver();
    }

    game::Ref<game::SceneObject> rig;
    game::Ref<game::Role> role;
    std::shared_ptr<game::AIBase> wolf;
    game::HuntShootMath trajectory;
    std::optional<game::HuntShootScore> result; // of the last shot
    std::function<void()> onResolved;           // call it to end the last shot, as the match does
};
