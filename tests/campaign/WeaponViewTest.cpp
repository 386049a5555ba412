// Bows and crossbows: how hands and weapon move together, which parts they show, and how pictures of them are
// taken.
#include "engine/assets/AddPackage.h"
#include "game/campaign/aim/EyeStates.h"
#include "game/campaign/arms/PlayerEnter.h"
#include "game/campaign/arms/view/CameraRenderingPhotos.h"
#include "game/campaign/arms/view/GetWeaponConfig.h"
#include "game/campaign/arms/view/StateCallbacks.h"
#include "game/campaign/arms/view/Weapon.h"
#include "game/campaign/arms/view/WeaponPieces.h"
#include "game/player/weapons/WeaponSystem.h"
#include "tests/gun/Range.h"

using namespace game;

namespace {

TEST(AnimStates, LastAsLongAsTheFileSays) {
    AnimStateSets sets = ReadAnimStates(R"({
        "reload": { "totalTime": 2,
                    "animStateList": { "Base.Reload": { "totalTime": 1.5 }, "Base.Reload.Long": { "totalTime": 3 } },
                    "animStateMachineList": { "more": { "totalTime": 1, "animStateList": { "Base.Reload.Sub": { "totalTime": 9 } } } } },
        "RELOAD": { "totalTime": 50 }, "Dance": {} })");
    ASSERT_EQ(sets.size(), 2u);
    EXPECT_EQ(sets[0].first, RoleAnimType::Reload);
    EXPECT_EQ(sets[1].first, RoleAnimType::None);
    const std::pair<const char*, double> states[] = {
        {"Base.Reload", 2}, {"Base.Reload.Long", 3}, {"Base.Reload.Sub", 1}};
    for (const auto& [name, seconds] : states) {
        const AnimStateBase* state = sets[0].second.GetStateInfo(name);
        ASSERT_TRUE(state) << name;
        EXPECT_EQ(state->totalTime, seconds) << name;
        EXPECT_EQ(state->fullName, name);
    }
    EXPECT_FALSE(sets[0].second.GetStateInfo("Base.Idle"));
}

struct Body : AnimCtrlBase { // each clip is one second long
    using AnimCtrlBase::AnimCtrlBase;
    void InitAnimsData(WeaponType) override {
        SetStates(ReadAnimStates(
            R"({ "Hit": { "animStateList": { "Base.Hit": { "totalTime": 1 }, "Base.Hit.Hard": { "totalTime": 1 } } },
                                "Idle": { "animStateList": { "Base.Idle": { "totalTime": 5 } } } })"));
    }
};

struct BodyTest : PlayerTest {
    Ref<StateMachine> stateMachine = Create("body")->Add<StateMachine>();
    std::unique_ptr<Body> body;
    std::string callLog;

    BodyTest() {
        auto clipPlayer = stateMachine->object->Add<ClipPlayer>();
        for (const char* name : {"Base.Hit", "Base.Hit.Hard", "Base.Idle"}) {
            clipPlayer->clips.push_back(std::make_shared<AnimationClip>());
            clipPlayer->clips.back()->name = name;
            clipPlayer->clips.back()->length = 1;
        }
        body = std::make_unique<Body>(stateMachine);
        body->InitAnimsData(WeaponType::Rifle);
    }
    ~BodyTest() override { Time::scale = 1; }
    std::shared_ptr<AnimPlay> PlayHit(const std::string& hitName, bool force) {
        auto play = body->Play(RoleAnimType::Hit, hitName, force);
        play->OnStart([this, hitName] { callLog += "+" + hitName; }).OnComplete([this, hitName] {
            callLog += "-" + hitName;
        });
        return play;
    }
    void Run(double seconds) { device.runtime->Run(seconds); }
};

TEST_F(BodyTest, OneStateOfEachKindPlaysAndReportsItsEnd) {
    auto firstHit = PlayHit("", false);
    EXPECT_EQ(callLog, "") << "it begins at the frame's end";
    Run(0.1);
    EXPECT_EQ(stateMachine->State(), "Base.Hit");
    EXPECT_EQ(body->Play(RoleAnimType::Hit), firstHit);
    PlayHit("Hard", true);
    EXPECT_EQ(callLog, "+-") << "the one that runs ends first";
    EXPECT_TRUE(firstHit->Disposed);
    Run(1.2);
    EXPECT_EQ(callLog, "+-+Hard-Hard");
    EXPECT_FALSE(body->Play(RoleAnimType::Hit, "Soft"));
    EXPECT_FALSE(body->Play(RoleAnimType::Jump_Enter));

    PlayHit("", false);
    Run(0.5);
    // Starts while the first hit still plays, and ends together with it.
    auto lateHit = PlayHit("Hard", false);
    Run(0.7);
    EXPECT_TRUE(lateHit->Disposed);
}

TEST_F(BodyTest, TheLatestPlayWithADurationSetsTheSpeed) {
    body->Play(RoleAnimType::Hit)->SetPlayTime(0.5f);
    EXPECT_EQ(stateMachine->Speed(), 2);
    body->Play(RoleAnimType::Idle)->SetSpeed(7);
    EXPECT_EQ(stateMachine->Speed(), 2);
    Run(0.6);
    EXPECT_EQ(stateMachine->Speed(), 1) << "it is over";

    auto idle = body->Play(RoleAnimType::Idle, "", true);
    idle->SetTimeScale(false).SetPlayTime(0.5f);
    Time::scale = 0.1f;
    Run(0.6);
    EXPECT_TRUE(idle->Disposed) << "it must last half a second of real time";
    body->Play(RoleAnimType::Hit)->SetBlendTime(0.25f).SetPlayTime(0.5f);
    EXPECT_EQ(stateMachine->Speed(), 2.5f) << "the blend time counts, too";
}

TEST_F(BodyTest, EachEntryIntoIdleChoosesARandomPose) {
    const StateCallback idleCallback{
        .state = "Base.Idle", .callback = "UiOnEnterIdleController", .weaponType = WeaponType::CompositeArch};
    Ref<StateCallbacks> callbacks = stateMachine->object->Add<StateCallbacks>();
    callbacks->Register(*stateMachine,
                        {idleCallback, {.state = "Base.Hit", .callback = "OnPlayerAnimatorComplete"}});
    for (int i = 0; i < 6; ++i) {
        const bool isLowPose = stateMachine->Get("idleRandom") <= 2;
        stateMachine->Play("Base.Idle");
        EXPECT_EQ(stateMachine->Get("idleRandom") > 2, isLowPose);
    }
    LogCapture log;
    stateMachine->Play("Base.Hit");
    EXPECT_TRUE(log.Has("needs an animName")) << log.Text();
}

struct Bow : Range {
    WeaponInfo& info = *CultivateSystem::Instance().weaponSystem->GetWeapon(130101);
    Ref<Weapon> weapon;

    Bow() {
        EXPECT_TRUE(AddPackage("build/proving")) << "run tools/pack first";
        LoadWeapon(info, *role, [this](Ref<Weapon> loadedWeapon) { weapon = loadedWeapon; });
        EXPECT_TRUE(FramesUntil([this] { return bool(weapon); }));
    }
    ~Bow() override {
        if (weapon) DestroyNow(weapon->object);
    }
};

TEST_F(Bow, MovesWithItsHands) {
    ASSERT_TRUE(weapon);
    EXPECT_EQ(Weapon::InHand(), weapon);
    Frames(0.1); // the hands come to rest
    bool isLoaded = false;
    auto play = weapon->animatorCtrl->Play(RoleAnimType::Reload);
    ASSERT_TRUE(play);
    ASSERT_TRUE(play->BoundPlay);
    play->SetPlayTime(0.5f).OnComplete([&isLoaded] { isLoaded = true; });
    Frames(0.2);
    EXPECT_EQ(weapon->animatorCtrl->isPlayingType, RoleAnimType::Reload);
    EXPECT_EQ(weapon->animatorCtrl->RoleCtrl->animator->State(), "Base.Reload");
    EXPECT_EQ(weapon->animatorCtrl->WeaponCtrl->animator->State(), "Base.Reload");
    EXPECT_FALSE(isLoaded);
    Frames(0.4);
    EXPECT_TRUE(isLoaded);
    EyeStates(*role).FullShake();
    Frames(0.2);
    EXPECT_EQ(weapon->animatorCtrl->RoleCtrl->animator->State(), "Base.DrawWait.0");
    weapon->animatorCtrl->SetEffectByTimeScale(false);
    EXPECT_TRUE(weapon->animatorCtrl->RoleCtrl->animator->RealTime());
    weapon->animatorCtrl->EnableAnim(false);
    EXPECT_FALSE(role->viewMode->Get<ClipPlayer>()->Enabled());
    LogCapture log;
    EXPECT_FALSE(weapon->animatorCtrl->Play(RoleAnimType::Skill));
    EXPECT_TRUE(log.Has("Base.Skill")) << log.Text();
}

TEST_F(Bow, ShowsOnlyPartsThatHaveAModel) {
    weapon->LoadWeaponPart();
    ASSERT_EQ(weapon->weaponPart.size(), 1u);
    EXPECT_EQ(weapon->weaponPart[0]->partName, WeaponPartName::Muffler);
    weapon->ActiveWeapon(false);
    EXPECT_FALSE(weapon->weaponPart[0]->object->ActiveSelf());
    role->ChangeToWeapon(info);
    Frames(0.1);
    EXPECT_FALSE(Weapon::InHand()) << "the hunter has taken a gun";

    GetWeaponConfig& config = GetWeaponConfig::Instance();
    EXPECT_TRUE(config.IsLoadArt(info.name, WeaponPartName::Muffler));
    for (bool isLogged : {true, false}) { // only the first request is logged
        LogCapture log;
        EXPECT_FALSE(config.IsLoadArt(info.name, WeaponPartName::Quiver));
        EXPECT_EQ(log.Has("Quiver"), isLogged) << log.Text();
    }
}

TEST_F(Bow, ShowsOnlyTheLastArrow) {
    std::vector<Ref<SceneObject>> arrows;
    for (int i = 0; i < 4; ++i)
        arrows.push_back(Create("hiddenParentPoints[" + std::to_string(i) + "]", role->viewMode));
    Ref<SceneObject> belt = Create("leftHookPoint", role->viewMode), horn = Create("Horn", belt),
                     eagle = Create("Eagle", belt);
    auto visibleArrows = [&] {
        std::string digits;
        for (const auto& each : arrows) digits += each->ActiveSelf() ? '1' : '0';
        return digits;
    };
    weapon->SetHiddenArrowVisibal(false);
    EXPECT_EQ(visibleArrows(), "0001");
    weapon->SetWeaponVisibal(false);
    EXPECT_EQ(visibleArrows(), "0000");
    EXPECT_FALSE(horn->ActiveSelf());
    EXPECT_TRUE(eagle->ActiveSelf());
}

// No node uses these ways to arrive, and there are no clips for them.
TEST_F(Bow, ArrivesAtOnceIfThereIsNoClipForTheWay) {
    for (const char* arrivalName : {"JX_Player_Enter", "Buttress", "Enter1", "Enter2"}) {
        const auto arrival = std::dynamic_pointer_cast<PlayerEnter>(EnterKinds::Make(arrivalName));
        ASSERT_TRUE(arrival) << arrivalName;
        bool hasArrived = false;
        arrival->Run([&hasArrived] { hasArrived = true; });
        EXPECT_TRUE(FramesUntil([&hasArrived] { return hasArrived; }, 1)) << arrivalName;
    }
}

TEST_F(Bow, AllPhotosOfABowShareOnePicture) {
    Ref<CameraRenderingPhotos> photographer = Create("camera")->Add<CameraRenderingPhotos>();
    photographer->camera = photographer->object->Add<Camera>();
    photographer->camera->SetEnabled(false);
    photographer->cameraPos = {0, 1, 0};
    photographer->InitPhotosCamera(weapon->object, nullptr);
    const auto picture = GunPicture::GetRT();
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Height(), 960);
    EXPECT_EQ(photographer->camera->target, picture);
    for (int i = 0; i < 3; ++i) device.runtime->Step();
    photographer->RenderingPhotos(nullptr); // while the last picture is still being taken
    for (int i = 0; i < 3; ++i) device.runtime->Step();
    EXPECT_TRUE(photographer->camera->Enabled());
    for (int i = 0; i < 3; ++i) device.runtime->Step();
    EXPECT_FALSE(photographer->camera->Enabled());
    GunPicture::ReleaseRT();
    EXPECT_NE(GunPicture::CreateRT(), picture);
}

} // namespace
