// Tests the way from a touch to a shot with the real window, hunter and rifle, but without drawing.
#include <set>

#include <SDL_events.h>
#include <gtest/gtest.h>

#include "engine/assets/Template.h"
#include "engine/audio/Sounds.h"
#include "engine/input/Input.h"
#include "engine/services/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/EventSystem.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/core/Util.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/hud/aim/FreePlace.h"
#include "game/hud/aim/SniperGunInputPart.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"
#include "game/spare/hud/ZoomTick.h"
#include "game/ui/windows/UICommpont.h"
#include "game/world/animals/PlayPreyAnim.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

struct AimingTest : PlayerTest {
    // Positions of the button that closes the scope (in the corner of the screen) and of the fire button.
    static constexpr Vector2 kLeave{1075, -535}, kFire{-885, -142};
    Ref<Role> role;
    Ref<SniperGunInputPart> aim;
    BattlePlayerCtrl* control = nullptr;

    AimingTest() {
        Start([] { ASSERT_TRUE(Assets::OpenAll("build/package")) << "run tools/pack first"; });
        AudioManager::Instance().Init({});
        CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = true;
        Screen::Resized(2160, 1080);
        EventSystem::Current().dragThreshold = 1;

        auto& battle = BattleController::Instance();
        battle.CurrentController = battle.battleHuntController.get();
        auto player = std::make_unique<BattlePlayerCtrl>();
        control = player.get();
        Hunt().Append(std::move(player));
        Hunt().Append(std::make_unique<BattleTimerCtrl>());
        control->canBeControl = true;
        Hunt().CurPlayPreyAnim = Create("SignalReceiver", Create("1230001"))->Add<PlayPreyAnim>();
        Hunt().CurPlayPreyAnim->ReadPath();
        role = LoadRole(Create("stand"));

        auto scene = Assets::LoadBuiltIn<Template>("UI/UIScene")->Original();
        auto canvas = Instantiate(scene->Child("UIRoot"))->Child("Canvas");
        while (canvas->ChildCount()) DestroyNow(canvas->Child(0));
        auto hud = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/HudUI_Hunt")->Original();
        aim =
            Instantiate(hud->FirstBelow<SniperGunInputPart>(true)->object, canvas)->Get<SniperGunInputPart>();
        aim->OnChildStart();
        Wait(0.1f);
    }

    void Wait(double seconds) { device.runtime->Run(seconds); }
    void Finger(TouchPhase phase, Vector2 at, int id = 0) {
        Input::Touch(id, phase, at);
        device.runtime->Step();
    }
    // Performs one step of the short scripts in these tests. "down open up" presses, waits until the scope is
    // open, and releases. "tired" waits until the aim time is over, "clock" ends the turn's time.
    void Do(const std::string& step) {
        using enum TouchPhase;
        const int id = step.ends_with('2'); // steps that end with 2 use a second finger
        if (step.starts_with("down")) return Finger(Began, at, id);
        if (step.starts_with("up")) return Finger(Ended, at, id);
        if (step == "lost") return Finger(Cancelled, at);
        // Presses or releases the fire button with the other hand.
        if (step == "fire" || step == "let-go") return Finger(step == "fire" ? Began : Ended, kFire, 1);
        if (step == "space" || step == "held-on") {
            SDL_Event key{.type = SDL_KEYDOWN};
            key.key.keysym.sym = SDLK_SPACE;
            key.key.repeat = step == "held-on";
            Input::Handle(key);
            return;
        }
        if (step == "open") return Wait(0.6);
        // The match hides the HUD while it shows a hit, and then lets the player aim again ("seen").
        if (step == "hit") return aim->object->SetActive(false);
        if (step == "seen") {
            aim->object->SetActive(true);
            Wait(4);
            role->HuntRifle()->CloseAim();
            Wait(1);
            return control->SwitchCanBeControl(true);
        }
        if (step == "tired") return Wait(role->HuntRifle()->HunterWeaponInfo.hunterWeaponData->openTime + 1);
        if (step == "clock") {
            const bool flies = role->HuntRifle()->IsBulletFly;
            EventCenter::Dispatch(ConstKey::Event_HunterBattleTimeOut);
            EXPECT_EQ(IsOpen(), flies); // after a shot, the scope stays open until the hit has been shown
            return;
        }
        if (step == "rival" || step == "mine") {
            Hunt().IsPlayerRound = step == "mine";
            return;
        }
        if (step == "over") return EventCenter::Dispatch(ConstKey::Event_HunterBattleRoundSwitch, true);
        if (step == "begins") {
            EventCenter::Dispatch(ConstKey::Event_HunterBattleRoundSwitch, false);
            return EventCenter::Dispatch(ConstKey::Event_HunterBattleStartEvent, false);
        }
        at = step == "leave" ? kLeave : step == "past-it" ? Vector2(1130, -600) : Vector2(100, 50);
        Finger(Moved, at);
    }
    Vector2 at{100, 50};
    int Shots() const { return role->gun->maxCount - role->gun->currentBulletCount; }
    bool IsOpen() const { return role->ContainBuff(BuffID::GunAim) || role->ContainBuff(BuffID::GunOpenAim); }
};

TEST_F(AimingTest, TheCrosshairMovesFurtherThanTheFinger) {
    std::vector<std::string> recorded;
    auto note = [&](const char* what) {
        return [&recorded, what](Vector2 at) {
            recorded.push_back(FormatText("{0} {1} {2}", what, at.x, at.y));
        };
    };
    aim->OnRecordDragDown.Add(note("down"));
    aim->OnRecordDrag.Add(note("drag"));
    aim->OnRecordDragFire.Add(note("fire"));
    aim->OnRecordDragCancle.Add(note("cancel"));
    using enum TouchPhase;
    Finger(Began, {-300, -200});
    Wait(0.6);
    EXPECT_FLOAT_EQ(PlayerCameraCtrl::Instance()->environCamera->camera->fieldOfView, 3.8f);
    Finger(Moved, {-200, -200}); // takes effect in the same frame
    EXPECT_EQ(aim->aimContent->transform->LocalPosition(), Vector3(150, 0, 0));
    EXPECT_EQ(aim->AimLines->transform->LocalPosition(), Vector3(150, 0, 0));
    Finger(Ended, {-200, -100});
    EXPECT_EQ(Hunt().BulletStartPos, Vector2(1080 + 150, 540 + 150));

    role->gun->OnRestart();
    Wait(4);
    role->HuntRifle()->CloseAim();
    Wait(1);
    Hunt().IsPlayerRound = false;
    aim->OnDragDown({20, 30}, true); // a replayed touch of the rival, which isn't recorded
    Wait(0.6);
    EXPECT_FALSE(aim->CloseScope->ActiveSelf());
    aim->OnDragCb({40, -50}, true);
    EXPECT_EQ(aim->aimContent->transform->LocalPosition(), Vector3(40, -50, 0));
    aim->AICancleFire();
    aim->OnDragUp({40, -50}, true);
    EXPECT_EQ(Shots(), 0);

    Hunt().IsPlayerRound = true;
    Finger(Began, {5, 0});
    Finger(Ended, {5, 0});
    EXPECT_EQ(recorded, (std::vector<std::string>{"down 0 0", "drag 150 0", "drag 150 150", "fire 150 150",
                                                  "down 0 0", "cancel 1085 540"}));
}

TEST_F(AimingTest, ABetterScopeShowsAnimalsLarger) {
    role->HuntRifle()->HunterWeaponInfo.HunterWeaponUpgrade->weaponFOV *= 2;
    Do("down");
    Do("open");
    EXPECT_FLOAT_EQ(PlayerCameraCtrl::Instance()->environCamera->camera->fieldOfView, 3.8f / 2);
}

TEST_F(AimingTest, OnlyAFingerThatLiftsFromTheAimFires) {
    const struct {
        const char* steps;
        int shots;
    } hunts[] = {
        {"down open up", 1},
        {"down up", 0}, // too soon, so it may have been a mistake
        {"down open leave up", 0},
        {"down open leave past-it up", 0}, // a mouse can go past the window's edge
        {"down open leave back up", 1},
        {"down open tired up", 0},
        {"down open leave tired back up", 0},
        {"down open down2 up2 up", 1}, // the second finger misses the fire button
        {"down open down2 up up2", 1},
        {"down down2 open up up2", 1}, // both fingers at once
        {"down open down2 lost up2", 0},
        {"down open lost", 0},
        {"down open fire let-go up", 1},
        {"down open fire up let-go", 1},
        {"down open fire let-go seen open up", 1}, // the aiming finger stays down
        {"down open fire let-go seen up down open up", 2},
        {"down open fire let-go hit up down seen open up", 2}, // pressed before the player may aim again
        {"down open fire up hit seen open let-go", 1},
        {"down open down2 up hit seen open up2", 1},
        {"down open space hit seen open up", 1},
        {"down open space up hit seen down open held-on open leave up", 1}, // a held key doesn't fire again
        {"down fire open up let-go", 1},                                    // too soon for the fire button
        {"fire let-go down open leave up", 0},
        {"down open clock up", 0},
        {"clock down open up", 0},
        {"down open up clock", 1},
        {"clock begins down open up", 1},
        {"rival down open mine up", 0},
        {"down open over begins up clock", 0}, // held until the next turn
        {"over down open up begins", 0},
    };
    for (const auto& [steps, shots] : hunts) {
        SCOPED_TRACE(steps);
        at = {100, 50};
        for (std::string_view step : Util::Split(steps, ' ')) Do(std::string(step));
        EXPECT_EQ(Shots(), shots);
        if (!shots) {
            EXPECT_FALSE(IsOpen());
            EXPECT_LE(role->gun->sliderFovValue, 0);
        }
        // Closes the scope, as the match does after a shot.
        Wait(4);
        role->HuntRifle()->CloseAim();
        Wait(1);
        EXPECT_TRUE(aim->FireAnimClose->object->ActiveSelf());
        EXPECT_FALSE(aim->aimContent->ActiveSelf() || aim->CloseScope->ActiveSelf());
        role->gun->OnRestart();
        Do("begins");
    }
}

TEST_F(AimingTest, TheFireButtonFindsRoomForEitherHand) {
    auto card = Create("bullets", aim->object->Parent())->Add<RectTransform>();
    card->SetSizeDelta({560, 226});
    aim->AroundFire.push_back(card);
    for (float side : {-1.0f, 1.0f})
        // The player can move the card with the bullets. The first height is that of the layout.
        for (float up : {-367.0f, -250.0f, -109.0f, 0.0f, 120.0f}) {
            SCOPED_TRACE(FormatText("{0} {1}", side, up));
            aim->CloseScope->transform->SetPosition({-898 * side, -460, 0});
            card->transform->SetPosition({740 * side, up, 0});
            Do("down");
            Do("open");
            const Rect button = OnCanvas(*RectOf(aim->Hud_fireBtn->object));
            EXPECT_EQ(button.Common({-1080, -540, 2160, 1080}), button);
            EXPECT_GT(button.Centre().x * side, 500) << "within the thumb's reach";
            for (const Ref<RectTransform>& each : aim->AroundFire) {
                const Vector2 covered = button.Common(OnCanvas(*each)).Size();
                EXPECT_TRUE(!each->object->ActiveInScene() || covered.x <= 0 || covered.y <= 0)
                    << each->object->name;
            }
            Do("lost");
            Wait(1);
        }
}

TEST_F(AimingTest, TheCrosshairIsResizedWithTheWindowWhileAiming) {
    Do("down");
    Do("open");
    EXPECT_EQ(aim->aimContent->transform->LocalScale().x, 1);
    Screen::Resized(1280, 960);
    Wait(0.1);
    EXPECT_EQ(aim->aimContent->transform->LocalScale().x, 1.5f);
}

TEST_F(AimingTest, APortraitWindowShowsTheSameInTheScopeAndNothingAroundIt) {
    std::vector<float> zooms;      // degrees per canvas unit
    std::vector<float> closeLooks; // degrees along the window's shorter side, while a hit is shown
    for (Vector2 window : {Vector2(1280, 720), Vector2(720, 1280)}) {
        Screen::Resized(window.x, window.y);
        Do("down");
        Do("open");
        const Vector2 corner = UICommpont::Instance()->m_UICanvas->Size() / 2.0f;
        zooms.push_back(PlayerCameraCtrl::Instance()->environCamera->camera->fieldOfView / corner.y);
        EXPECT_TRUE(std::ranges::any_of(aim->OpenAimAnim->AllBelow<Image>(), [&](const Ref<Image>& black) {
            return black->color.a == 1 && OnCanvas(*black->Rectangle()).Contains(corner - Vector2(1));
        })) << window.x;
        role->gun->LookCloser(6);
        closeLooks.push_back(PlayerCameraCtrl::Instance()->environCamera->camera->fieldOfView *
                             std::min(window.x / window.y, 1.0f));
        Do("lost");
        Wait(1);
    }
    EXPECT_FLOAT_EQ(zooms[0], zooms[1]);
    EXPECT_FLOAT_EQ(closeLooks[0], closeLooks[1]);
}

TEST_F(AimingTest, TheScoresTurnTransparentNearTheCrosshair) {
    auto scores = Create("scores", aim->object->Parent())->Add<RectTransform>();
    scores->transform->SetPosition({0, 450, 0});
    aim->OverPicture = {scores};
    auto seen = [&] { return scores->Get<CanvasGroup>()->alpha; };
    Do("down");
    Do("open");
    EXPECT_EQ(seen(), 1);
    Finger(TouchPhase::Moved, at + Vector2(0, 280)); // the crosshair moves 1.5 times as far
    EXPECT_LT(seen(), 0.3f);
    Do("tired");
    EXPECT_EQ(seen(), 1);
}

TEST_F(AimingTest, TheMousePointerIsHiddenOnTheScopesPicture) {
    auto hides = [&] {
        Input::hidesPointer = false;
        Wait(0.02);
        return Input::hidesPointer;
    };
    EXPECT_FALSE(hides());
    Do("down");
    Do("open");
    EXPECT_TRUE(hides());
    Do("leave"); // the player needs the pointer to find the button
    EXPECT_FALSE(hides());
    Do("back");
    EXPECT_TRUE(hides());
    Do("lost");
    Wait(1);
    EXPECT_FALSE(hides());
}

TEST_F(AimingTest, AFingerThatIsDownWhenTheTurnBeginsStartsToAim) {
    // Catches all touches, like the HUD's masks.
    auto mask = Create("Banner", aim->object->Parent())->Add<Image>();
    mask->Rectangle()->SetSizeDelta({2160, 1080});
    for (const char* press : {"below the banner", "before it"}) {
        SCOPED_TRACE(press);
        control->SwitchCanBeControl(false);
        mask->object->SetActive(press == std::string("before it"));
        Do("down");
        Do("open");
        EXPECT_FALSE(IsOpen());
        mask->object->SetActive(false);
        control->SwitchCanBeControl(true);
        Do("open");
        EXPECT_TRUE(IsOpen());
        EXPECT_EQ(aim->aimContent->transform->LocalPosition(), Vector3(0));
        Do("up");
        EXPECT_EQ(Shots(), 1);
        Wait(4);
        role->HuntRifle()->CloseAim();
        Wait(1);
        role->gun->OnRestart();
        Do("begins");
    }
}

TEST_F(AimingTest, TheAimTimeIsShownAtTheEdgeOfTheScreenWhereverThePlayerAims) {
    Do("down");
    Do("open");
    Finger(TouchPhase::Moved, at + Vector2(300, 0));
    for (const Ref<Image>& bar : aim->AimTimeSlider) {
        EXPECT_GT(std::abs(OnCanvas(*bar->Rectangle()).Centre().x), 800);
        EXPECT_TRUE(bar->object->ActiveInScene());
    }
    Do("lost");
    Wait(1);
    for (const Ref<Image>& bar : aim->AimTimeSlider) EXPECT_FALSE(bar->object->ActiveInScene());
}

TEST_F(AimingTest, ClosingTheScopePlaysItsSoundEvenWithoutAShot) {
    for (const char* steps : {"down open leave up", "down open lost", "down open clock up"}) {
        at = {100, 50};
        for (std::string_view step : Util::Split(steps, ' ')) Do(std::string(step));
        Wait(0.03);
        const auto heard = Sounds::Current().Heard();
        EXPECT_TRUE(std::ranges::any_of(heard, [](const auto& each) {
            return each.clip->name == "guanjing";
        })) << steps;
        Wait(4);
        Do("begins");
    }
}

TEST_F(AimingTest, ZoomingPlaysOneTickForEachStep) {
    PlayerSetting::playerSetting->SetOpenVibrate(false);
    ZoomTick tick;
    std::set<int> heard;
    for (float zoom : {0.f, 0.5f, 0.51f, 0.53f, 0.56f, 0.57f}) {
        tick.SliderChangeGenerateVibration(zoom);
        Wait(0.03);
        for (const HeardSound& sound : Sounds::Current().Heard())
            if (sound.clip->name == "beijingtiaozheng") heard.insert(sound.id);
    }
    EXPECT_EQ(heard.size(), 2u);
}

TEST_F(AimingTest, TheNoticeThatTheAimTimeEndsStaysUntilTheFingerLifts) {
    std::string told;
    aim->OnBreath.Add([&](bool isOut) { told += isOut ? "out " : "- "; });
    Do("down");
    Do("open");
    EXPECT_FALSE(aim->BreathEnds->ActiveSelf());
    const double seconds = role->HuntRifle()->HunterWeaponInfo.hunterWeaponData->openTime;
    Wait(seconds - 1.5);
    EXPECT_TRUE(aim->BreathEnds->ActiveSelf());
    EXPECT_EQ(told, "");
    Wait(2);
    EXPECT_FALSE(aim->BreathEnds->ActiveSelf());
    EXPECT_EQ(told, "out ");
    Do("up");
    EXPECT_EQ(told, "out - ");
}

} // namespace
