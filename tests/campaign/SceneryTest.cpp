// Cut scenes and props, in the proving mission.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/scenery/CutScene.h"
#include "game/campaign/scenery/CutSceneParts.h"
#include "game/campaign/scenery/MapMarkers.h"
#include "game/campaign/scenery/Props.h"
#include "game/campaign/scenery/SceneProp.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/gun/GunView.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/presentation/effects/EffectPlay.h"
#include "game/presentation/sound/AudioController.h"
#include "game/presentation/sound/SoundEvents.h"
#include "game/time/TimerMgr.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

struct Scenery : testing::Test {
    RealGame game{{.proving = true}};
    MissionBattle& battle = MissionBattle::Instance();
    int finishedScenes = 0;

    Scenery() {
        EventCenter::GetEvent(ConstKey::Event_NodeAnimatorFinish)->Register([this](const std::string&) {
            ++finishedScenes;
        });
    }
    Ref<SceneProp> Prop(int ID) const {
        Ref<PropsModel> prop = battle.GetCtrl<Props>()->Get(ID);
        return prop ? prop->view().As<SceneProp>() : nullptr;
    }
};

TEST_F(Scenery, SkippingTheFirstSceneEndsItOnceAndPlacesTheHunter) {
    int soundCount = 0;
    AudioController::Instance().onPlayAudio.Add([&](Ref<AudioSource>) { ++soundCount; });
    game.Play("cut-scene 3");
    EXPECT_FALSE(battle.CurBattleTaskInfo());
    EXPECT_TRUE(FindFirst<TimelineWeaponLoader>()->object->FirstBelow<GunView>()) << "the player's own rifle";
    EXPECT_EQ(soundCount, 1);
    TimerMgr::Instance().SetTimeScale(0.5f, 0);
    game.Play("tap skipBtn\nwait 0.5");
    EXPECT_EQ(finishedScenes, 1);
    EXPECT_EQ(Time::scale, 1);
    EXPECT_FALSE(FindFirst<AnimatorObject>(true));
    ASSERT_TRUE(game.Until([this] { return battle.Node() && battle.Node()->nodeTitle == "range"; }, 20));
    EXPECT_FALSE(UIController::Instance().Get(WinName::UISkip)->isVisiable());
    EXPECT_EQ(finishedScenes, 1);
}

TEST_F(Scenery, ASceneThatStartsRightAfterAnotherCanAlsoBeSkipped) {
    game.Play("battle 1");
    const Ref<SceneObject> hiddenObject = Create("hidden during cut scenes");
    hiddenObject->Add<NodeEvent>();
    Ref<AnimatorObject> nextScene;
    CutScene::Play("JX_Enter_0000", [&nextScene] { nextScene = CutScene::Play("JX_Enter_0000"); });
    game.Play("wait 0.5\ntap skipBtn\nwait 0.5");
    ASSERT_TRUE(nextScene);
    EXPECT_FALSE(hiddenObject->ActiveSelf());
    game.Play("tap skipBtn\nwait 0.5");
    EXPECT_FALSE(nextScene);
    EXPECT_TRUE(hiddenObject->ActiveSelf());
    EXPECT_FALSE(UIController::Instance().Get(WinName::UISkip)->isVisiable());
}

TEST_F(Scenery, AJumpInTimeUpdatesTheNodesAndTheSceneStillEnds) {
    const Ref<SceneObject> sceneObject = Create("scene"), lamp = Create("lamp", sceneObject);
    lamp->SetActive(false);
    const Ref<TimelinePlayer> timelinePlayer = sceneObject->Add<TimelinePlayer>();
    timelinePlayer->timeline = std::make_shared<Timeline>();
    timelinePlayer->timeline->length = 6;
    timelinePlayer->timeline->switches = {{.time = 1, .node = "lamp"}};
    const Ref<AnimatorObject> scene = sceneObject->Add<AnimatorObject>();
    scene->Play();
    scene->Pause();
    scene->Jump(5);
    game.program.runtime.Run(0.5);
    ASSERT_TRUE(scene);
    EXPECT_TRUE(lamp->ActiveSelf());
    game.program.runtime.Run(1);
    EXPECT_FALSE(scene);
}

TEST_F(Scenery, ABladeFollowsItsOwnTrackOfTheScene) {
    const CultivateSystem& cultivateSystem = CultivateSystem::Instance();
    // The rifle stands in for a blade.
    cultivateSystem.weaponSystem->currentEquipKnife =
        &cultivateSystem.hunterWeaponSystem->currentWeapon->weaponInfo;
    const Ref<SceneObject> sceneObject = Create("scene");
    sceneObject->SetActive(false);
    const Ref<TimelinePlayer> timelinePlayer = sceneObject->Add<TimelinePlayer>();
    timelinePlayer->timeline = std::make_shared<Timeline>();
    timelinePlayer->timeline->paths = {
        {.node = "Katana Animation Track (1)", .places = {{0, {0, 0, 0}}, {9, {0, 9, 0}}}}};
    const Ref<AnimatorObject> scene = sceneObject->Add<AnimatorObject>();
    sceneObject->Add<SetKatana>();
    sceneObject->SetActive(true);
    ASSERT_TRUE(game.Until([&] { return sceneObject->ChildCount() == 1; }, 5));
    scene->Play();
    game.program.runtime.Run(3);
    EXPECT_NEAR(sceneObject->Child(0)->transform->LocalPosition().y, 3, 0.1f);
}

// A restart during the scene brings back the sounds that the scene had muted.
TEST_F(Scenery, ASceneThatIsInterruptedRestoresTheSounds) {
    std::vector<bool> muteEvents;
    EventCenter::GetEvent(ConstKey::Event_BGMuteAudio)->Register([&](bool isMuted) {
        muteEvents.push_back(isMuted);
    });
    game.Play("cut-scene 1");
    Ref<AnimatorObject> scene = FindFirst<AnimatorObject>();
    scene->animatorKey = "Timeline_Boss6"; // has sounds of its own
    scene->Play();
    int completions = 0;
    scene->OnComplete([&] { ++completions; });
    battle.Restart();
    ASSERT_TRUE(game.Until([&] { return !scene; }, 1));
    EXPECT_EQ(muteEvents, (std::vector{true, false}));
    EXPECT_EQ(completions, 0);
    EXPECT_EQ(finishedScenes, 1);
}

TEST_F(Scenery, AFallingLanternBreaksTheCrateBelowIt) {
    game.Play("cut-scene 2\ntap skipBtn");
    ASSERT_TRUE(game.Until([this] { return Prop(1) && Prop(2); }, 5));
    EXPECT_FALSE(Prop(2)->isBroken);
    Prop(1)->Break();
    EXPECT_TRUE(Prop(2)->isBroken);
    EXPECT_FALSE(Prop(2)->whole->ActiveSelf());
    EXPECT_TRUE(Prop(2)->broken->ActiveSelf());
}

TEST_F(Scenery, EffectsFlyAndReturnToTheirPoolOnARestart) {
    game.Play("battle 1");
    auto& effects = *battle.effects;
    const Ref<SceneObject> hand = Create("hand");
    hand->transform->SetPosition({1, 2, 3});
    auto flash = effects.Play(EffectName::Muzzle_qiang, hand);
    auto bullet = effects.Fly(EffectName::Zidan_Player_02, {0, 0, 0}, {2, 0, 0}, 10, 1);
    EXPECT_EQ(flash->effect->transform->Position(), Vector3(1, 2, 3));
    game.program.runtime.Run(0.5);
    EXPECT_NEAR(bullet->effect->transform->Position().x, 5, 0.5f);
    game.program.runtime.Run(0.6);
    EXPECT_FALSE(bullet->effect->object->ActiveSelf());
    EXPECT_TRUE(flash->effect->object->ActiveSelf());

    effects.Fly(EffectName::Zidan_Player_02, {0, 0, 0}, {2, 0, 0}, 10, 1)->Recover();
    auto stillBullet = effects.Play(EffectName::Zidan_Player_02, Vector3(0));
    game.program.runtime.Run(0.5);
    EXPECT_EQ(stillBullet->effect->transform->Position(), Vector3(0))
        << "it must not fly on like the last one";
    const auto largeFlash = effects.Play(EffectName::Muzzle_qiang, {1, 0, 0}, 2.5f);
    EXPECT_EQ(largeFlash->effect->transform->LocalScale(), Vector3(2.5f));
    battle.Restart();
    ASSERT_TRUE(game.Until([&] { return !flash->effect; }, 1));
}

TEST_F(Scenery, TheGroundDefinesWherePropsHangAndWhichExist) {
    const Ref<SceneObject> wall = Create("wall"), lamp = Create("lamp"), sign = Create("sign");
    wall->transform->SetPosition({4, 2, 0});
    wall->Add<MapParent>()->ID = 70;
    lamp->transform->SetPosition({9, 9, 9});
    MapParent::CreatModel(70, lamp);
    EXPECT_EQ(lamp->transform->Position(), Vector3(4, 2, 0));
    const Ref<PropsView> boardView = sign->Add<PropsView>();
    sign->Add<MapSceneProps>()->ID = 71;
    PropsModel prop(71);
    const Older::GamePropsData_1 propData{.ID = 71, .creatState = Older::PropsCreatState::CurrentExit};
    prop.ChangeInfo(Older::PropsInfoItem(propData), wall);
    EXPECT_EQ(prop.view(), boardView);
    EXPECT_FALSE(MapSceneProps::Find(71)) << "only one prop can take the object";

    LogCapture log;
    MapParent::CreatModel(72, sign);
    EXPECT_TRUE(log.Has("ID:72Scene Parent is null")) << log.Text();
    DestroyNow(wall);
    EXPECT_FALSE(MapParent::Find(70));
}

TEST_F(Scenery, APropTakesTheLatestPlaceIfItMovesWhileItsViewLoads) {
    Older::GamePropsData_1 propData{.ID = 9, .propName = "CargoBox", .pos = "1_0_0", .inheritState = "New"};
    const Ref<SceneObject> parent = Create("place");
    PropsModel prop(9);
    prop.ChangeInfo(Older::PropsInfoItem(propData), parent);
    propData.pos = "2_0_0";
    propData.inheritState = "Modify";
    prop.ChangeInfo(Older::PropsInfoItem(propData), parent);
    ASSERT_TRUE(game.Until([&] { return prop.isVisiable(); }));
    EXPECT_EQ(prop.view()->transform->Position(), Vector3(2, 0, 0));
}

TEST_F(Scenery, APropThatIsDeletedWhileItsViewLoadsDoesntAppear) {
    Older::GamePropsData_1 propData{.ID = 9, .propName = "CargoBox", .inheritState = "New"};
    const Ref<SceneObject> parent = Create("place");
    auto prop = std::make_unique<PropsModel>(9), destroyedProp = std::make_unique<PropsModel>(10);
    prop->ChangeInfo(Older::PropsInfoItem(propData), parent);
    destroyedProp->ChangeInfo(Older::PropsInfoItem(propData), parent);
    propData.inheritState = "Delete";
    prop->ChangeInfo(Older::PropsInfoItem(propData), parent);
    destroyedProp = nullptr;
    PropsModel laterProp(11);
    propData.inheritState = "New";
    laterProp.ChangeInfo(Older::PropsInfoItem(propData), Create("elsewhere"));
    ASSERT_TRUE(game.Until([&] { return laterProp.isVisiable(); }));
    EXPECT_EQ(parent->ChildCount(), 0);

    propData.pos = "1_2_3";
    prop->ChangeInfo(Older::PropsInfoItem(propData), parent);
    ASSERT_TRUE(game.Until([&] { return prop->isVisiable(); }, 1));
    EXPECT_EQ(prop->view()->transform->Position(), Vector3(1, 2, 3));
    propData.inheritState = "Stay";
    propData.propName = "Lamp";
    prop->ChangeInfo(Older::PropsInfoItem(propData), parent);
    EXPECT_EQ(prop->info()->name, "CargoBox");
}

} // namespace
