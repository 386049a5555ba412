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
    static constexpr Vector2 kCloseButton{1075, -535}, kFireButton{-885, -142};
    Ref<Role> role;
    Ref<SniperGunInputPart> aimInput;
    BattlePlayerCtrl* playerCtrl = nullptr;

    AimingTest() {
        Start([] { ASSERT_TRUE(Assets::OpenAll("build/package")) << "run tools/pack first"; });
        AudioManager::Instance().Init({});
        CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = true;
        Screen::Resized(2160, 1080);
        EventSystem::Current().dragThreshold = 1;

        auto& battle = BattleController::Instance();
        battle.CurrentController = battle.battleHuntController.get();
        auto player = std::make_unique<BattlePlayerCtrl>();
        playerCtrl = player.get();
        Hunt().Append(std::move(player));
        Hunt().Append(std::make_unique<BattleTimerCtrl>());
        playerCtrl->canBeControl = true;
        Hunt().CurPlayPreyAnim = Create("SignalReceiver", Create("1230001"))->Add<PlayPreyAnim>();
        Hunt().CurPlayPreyAnim->ReadPath();
        role = LoadRole(Create("stand"));

        auto uiScene = Assets::LoadBuiltIn<Template>("UI/UIScene")->Original();
        auto canvas = Instantiate(uiScene->Child("UIRoot"))->Child("Canvas");
        while (canvas->ChildCount()) DestroyNow(canvas->Child(0));
        auto hud = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/HudUI_Hunt")->Original();
        aimInput =
            Instantiate(hud->FirstBelow<SniperGunInputPart>(true)->object, canvas)->Get<SniperGunInputPart>();
        aimInput->OnChildStart();
        Wait(0.1f);
    }

    void Wait(double seconds) { device.runtime->Run(seconds); }
    void SendTouch(TouchPhase phase, Vector2 position, int finger = 0) {
        Input::Touch(finger, phase, position);
        device.runtime->Step();
    }
    // Performs one step of the short scripts in these tests. "down open up" presses, waits until the scope is
    // open, and releases. "tired" waits until the aim time is over, "clock" ends the turn's time.
    void Perform(const std::string& step) {
        using enum TouchPhase;
        const int finger = step.ends_with('2'); // steps that end with 2 use a second finger
        if (step.starts_with("down")) return SendTouch(Began, fingerPosition, finger);
        if (step.starts_with("up")) return SendTouch(Ended, fingerPosition, finger);
        if (step == "lost") return SendTouch(Cancelled, fingerPosition);
        // Presses or releases the fire button with the other hand.
        if (step == "fire" || step == "let-go")
            return SendTouch(step == "fire" ? Began : Ended, kFireButton, 1);
        if (step == "space" || step == "held-on") {
            SDL_Event key{.type = SDL_KEYDOWN};
            key.key.keysym.sym = SDLK_SPACE;
            key.key.repeat = step == "held-on";
            Input::Handle(key);
            return;
        }
        if (step == "open") return Wait(0.6);
        // The match hides the HUD while it shows a hit, and then lets the player aim again ("seen").
        if (step == "hit") return aimInput->object->SetActive(false);
        if (step == "seen") {
            aimInput->object->SetActive(true);
            Wait(4);
            role->HuntRifle()->CloseAim();
            Wait(1);
            return playerCtrl->SwitchCanBeControl(true);
        }
        if (step == "tired") return Wait(role->HuntRifle()->HunterWeaponInfo.hunterWeaponData->openTime + 1);
        if (step == "clock") {
            const bool isBulletFlying = role->HuntRifle()->IsBulletFly;
            EventCenter::Dispatch(ConstKey::Event_HunterBattleTimeOut);
            // After a shot, the scope stays open until the hit has been shown.
            EXPECT_EQ(IsScopeOpen(), isBulletFlying);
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
        fingerPosition = step == "leave"     ? kCloseButton
                         : step == "past-it" ? Vector2(1130, -600)
                                             : Vector2(100, 50);
        SendTouch(Moved, fingerPosition);
    }
    Vector2 fingerPosition{100, 50};
    int ShotCount() const { return role->gun->maxCount - role->gun->currentBulletCount; }
    bool IsScopeOpen() const {
        return role->ContainBuff(BuffID::GunAim) || role->ContainBuff(BuffID::GunOpenAim);
    }
};

TEST_F(AimingTest, TheCrosshairMovesFurtherThanTheFinger) {
    std::vector<std::string> recordedTouches;
    auto recordAs = [&](const char* touchName) {
        return [&recordedTouches, touchName](Vector2 position) {
            recordedTouches.push_back(FormatText("{0} {1} {2}", touchName, position.x, position.y));
        };
    };
    aimInput->OnRecordDragDown.Add(recordAs("down"));
    aimInput->OnRecordDrag.Add(recordAs("drag"));
    aimInput->OnRecordDragFire.Add(recordAs("fire"));
    aimInput->OnRecordDragCancle.Add(recordAs("cancel"));
    using enum TouchPhase;
    SendTouch(Began, {-300, -200});
    Wait(0.6);
    EXPECT_FLOAT_EQ(PlayerCameraCtrl::Instance()->environCamera->camera->fieldOfView, 3.8f);
    SendTouch(Moved, {-200, -200}); // takes effect in the same frame
    EXPECT_EQ(aimInput->aimContent->transform->LocalPosition(), Vector3(150, 0, 0));
    EXPECT_EQ(aimInput->AimLines->transform->LocalPosition(), Vector3(150, 0, 0));
    SendTouch(Ended, {-200, -100});
    EXPECT_EQ(Hunt().BulletStartPos, Vector2(1080 + 150, 540 + 150));

    role->gun->OnRestart();
    Wait(4);
    role->HuntRifle()->CloseAim();
    Wait(1);
    Hunt().IsPlayerRound = false;
    aimInput->OnDragDown({20, 30}, true); // a replayed touch of the rival, which isn't recorded
    Wait(0.6);
    EXPECT_FALSE(aimInput->CloseScope->ActiveSelf());
    aimInput->OnDragCb({40, -50}, true);
    EXPECT_EQ(aimInput->aimContent->transform->LocalPosition(), Vector3(40, -50, 0));
    aimInput->AICancleFire();
    aimInput->OnDragUp({40, -50}, true);
    EXPECT_EQ(ShotCount(), 0);

    Hunt().IsPlayerRound = true;
    SendTouch(Began, {5, 0});
    SendTouch(Ended, {5, 0});
    EXPECT_EQ(recordedTouches, (std::vector<std::string>{"down 0 0", "drag 150 0", "drag 150 150",
                                                         "fire 150 150", "down 0 0", "cancel 1085 540"}));
}

TEST_F(AimingTest, ABetterScopeShowsAnimalsLarger) {
    role->HuntRifle()->HunterWeaponInfo.HunterWeaponUpgrade->weaponFOV *= 2;
    Perform("down");
    Perform("open");
    EXPECT_FLOAT_EQ(PlayerCameraCtrl::Instance()->environCamera->camera->fieldOfView, 3.8f / 2);
}

TEST_F(AimingTest, OnlyAFingerThatLiftsFromTheAimFires) {
    const struct {
        const char* steps;
        int shotCount;
    } cases[] = {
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
    for (const auto& [steps, shotCount] : cases) {
        SCOPED_TRACE(steps);
        fingerPosition = {100, 50};
        for (std::string_view step : Util::Split(steps, ' ')) Perform(std::string(step));
        EXPECT_EQ(ShotCount(), shotCount);
        if (!shotCount) {
            EXPECT_FALSE(IsScopeOpen());
            EXPECT_LE(role->gun->sliderFovValue, 0);
        }
        // Closes the scope, as the match does after a shot.
        Wait(4);
        role->HuntRifle()->CloseAim();
        Wait(1);
        EXPECT_TRUE(aimInput->FireAnimClose->object->ActiveSelf());
        EXPECT_FALSE(aimInput->aimContent->ActiveSelf() || aimInput->CloseScope->ActiveSelf());
        role->gun->OnRestart();
        Perform("begins");
    }
}

TEST_F(AimingTest, TheFireButtonFindsRoomForEitherHand) {
    auto bulletCard = Create("bullets", aimInput->object->Parent())->Add<RectTransform>();
    bulletCard->SetSizeDelta({560, 226});
    aimInput->AroundFire.push_back(bulletCard);
    for (float side : {-1.0f, 1.0f})
        // The player can move the card with the bullets. The first height is that of the layout.
        for (float cardY : {-367.0f, -250.0f, -109.0f, 0.0f, 120.0f}) {
            SCOPED_TRACE(FormatText("{0} {1}", side, cardY));
            aimInput->CloseScope->transform->SetPosition({-898 * side, -460, 0});
            bulletCard->transform->SetPosition({740 * side, cardY, 0});
            Perform("down");
            Perform("open");
            const Rect fireButton = OnCanvas(*RectOf(aimInput->Hud_fireBtn->object));
            EXPECT_EQ(fireButton.Common({-1080, -540, 2160, 1080}), fireButton);
            EXPECT_GT(fireButton.Centre().x * side, 500) << "within the thumb's reach";
            for (const Ref<RectTransform>& obstacle : aimInput->AroundFire) {
                const Vector2 overlap = fireButton.Common(OnCanvas(*obstacle)).Size();
                EXPECT_TRUE(!obstacle->object->ActiveInScene() || overlap.x <= 0 || overlap.y <= 0)
                    << obstacle->object->name;
            }
            Perform("lost");
            Wait(1);
        }
}

TEST_F(AimingTest, TheCrosshairIsResizedWithTheWindowWhileAiming) {
    Perform("down");
    Perform("open");
    EXPECT_EQ(aimInput->aimContent->transform->LocalScale().x, 1);
    Screen::Resized(1280, 960);
    Wait(0.1);
    EXPECT_EQ(aimInput->aimContent->transform->LocalScale().x, 1.5f);
}

TEST_F(AimingTest, APortraitWindowShowsTheSameInTheScopeAndNothingAroundIt) {
    std::vector<float> degreesPerUnit; // of the canvas
    std::vector<float> closeUpDegrees; // along the window's shorter side, while a hit is shown
    for (Vector2 windowSize : {Vector2(1280, 720), Vector2(720, 1280)}) {
        Screen::Resized(windowSize.x, windowSize.y);
        Perform("down");
        Perform("open");
        const Vector2 corner = UICommpont::Instance()->m_UICanvas->Size() / 2.0f;
        degreesPerUnit.push_back(PlayerCameraCtrl::Instance()->environCamera->camera->fieldOfView / corner.y);
        EXPECT_TRUE(std::ranges::any_of(aimInput->OpenAimAnim->AllBelow<Image>(), [&](const auto& image) {
            return image->color.a == 1 && OnCanvas(*image->Rectangle()).Contains(corner - Vector2(1));
        })) << windowSize.x;
        role->gun->LookCloser(6);
        closeUpDegrees.push_back(PlayerCameraCtrl::Instance()->environCamera->camera->fieldOfView *
                                 std::min(windowSize.x / windowSize.y, 1.0f));
        Perform("lost");
        Wait(1);
    }
    EXPECT_FLOAT_EQ(degreesPerUnit[0], degreesPerUnit[1]);
    EXPECT_FLOAT_EQ(closeUpDegrees[0], closeUpDegrees[1]);
}

TEST_F(AimingTest, TheScoresTurnTransparentNearTheCrosshair) {
    auto scoreLabel = Create("scores", aimInput->object->Parent())->Add<RectTransform>();
    scoreLabel->transform->SetPosition({0, 450, 0});
    aimInput->OverPicture = {scoreLabel};
    auto scoreAlpha = [&] { return scoreLabel->Get<CanvasGroup>()->alpha; };
    Perform("down");
    Perform("open");
    EXPECT_EQ(scoreAlpha(), 1);
    SendTouch(TouchPhase::Moved, fingerPosition + Vector2(0, 280)); // the crosshair moves 1.5 times as far
    EXPECT_LT(scoreAlpha(), 0.3f);
    Perform("tired");
    EXPECT_EQ(scoreAlpha(), 1);
}

TEST_F(AimingTest, TheMousePointerIsHiddenOnTheScopesPicture) {
    auto isPointerHidden = [&] {
        Input::hidesPointer = false;
        Wait(0.02);
        return Input::hidesPointer;
    };
    EXPECT_FALSE(isPointerHidden());
    Perform("down");
    Perform("open");
    EXPECT_TRUE(isPointerHidden());
    Perform("leave"); // the player needs the pointer to find the button
    EXPECT_FALSE(isPointerHidden());
    Perform("back");
    EXPECT_TRUE(isPointerHidden());
    Perform("lost");
    Wait(1);
    EXPECT_FALSE(isPointerHidden());
}

TEST_F(AimingTest, AFingerThatIsDownWhenTheTurnBeginsStartsToAim) {
    // Catches all touches, like the HUD's masks.
    auto mask = Create("Banner", aimInput->object->Parent())->Add<Image>();
    mask->Rectangle()->SetSizeDelta({2160, 1080});
    for (const char* pressTime : {"below the banner", "before it"}) {
        SCOPED_TRACE(pressTime);
        playerCtrl->SwitchCanBeControl(false);
        mask->object->SetActive(pressTime == std::string("before it"));
        Perform("down");
        Perform("open");
        EXPECT_FALSE(IsScopeOpen());
        mask->object->SetActive(false);
        playerCtrl->SwitchCanBeControl(true);
        Perform("open");
        EXPECT_TRUE(IsScopeOpen());
        EXPECT_EQ(aimInput->aimContent->transform->LocalPosition(), Vector3(0));
        Perform("up");
        EXPECT_EQ(ShotCount(), 1);
        Wait(4);
        role->HuntRifle()->CloseAim();
        Wait(1);
        role->gun->OnRestart();
        Perform("begins");
    }
}

TEST_F(AimingTest, TheAimTimeIsShownAtTheEdgeOfTheScreenWhereverThePlayerAims) {
    Perform("down");
    Perform("open");
    SendTouch(TouchPhase::Moved, fingerPosition + Vector2(300, 0));
    for (const Ref<Image>& bar : aimInput->AimTimeSlider) {
        EXPECT_GT(std::abs(OnCanvas(*bar->Rectangle()).Centre().x), 800);
        EXPECT_TRUE(bar->object->ActiveInScene());
    }
    Perform("lost");
    Wait(1);
    for (const Ref<Image>& bar : aimInput->AimTimeSlider) EXPECT_FALSE(bar->object->ActiveInScene());
}

TEST_F(AimingTest, ClosingTheScopePlaysItsSoundEvenWithoutAShot) {
    for (const char* steps : {"down open leave up", "down open lost", "down open clock up"}) {
        fingerPosition = {100, 50};
        for (std::string_view step : Util::Split(steps, ' ')) Perform(std::string(step));
        Wait(0.03);
        const auto heardSounds = Sounds::Current().Heard();
        EXPECT_TRUE(std::ranges::any_of(heardSounds, [](const auto& each) {
            return each.clip->name == "guanjing";
        })) << steps;
        Wait(4);
        Perform("begins");
    }
}

TEST_F(AimingTest, ZoomingPlaysOneTickForEachStep) {
    PlayerSetting::playerSetting->SetOpenVibrate(false);
    ZoomTick zoomTick;
    std::set<int> tickIds;
    for (float zoom : {0.f, 0.5f, 0.51f, 0.53f, 0.56f, 0.57f}) {
        zoomTick.SliderChangeGenerateVibration(zoom);
        Wait(0.03);
        for (const HeardSound& sound : Sounds::Current().Heard())
            if (sound.clip->name == "beijingtiaozheng") tickIds.insert(sound.id);
    }
    EXPECT_EQ(tickIds.size(), 2u);
}

TEST_F(AimingTest, TheNoticeThatTheAimTimeEndsStaysUntilTheFingerLifts) {
    std::string breathLog;
    aimInput->OnBreath.Add([&](bool isOutOfBreath) { breathLog += isOutOfBreath ? "out " : "- "; });
    Perform("down");
    Perform("open");
    EXPECT_FALSE(aimInput->BreathEnds->ActiveSelf());
    const double aimSeconds = role->HuntRifle()->HunterWeaponInfo.hunterWeaponData->openTime;
    Wait(aimSeconds - 1.5);
    EXPECT_TRUE(aimInput->BreathEnds->ActiveSelf());
    EXPECT_EQ(breathLog, "");
    Wait(2);
    EXPECT_FALSE(aimInput->BreathEnds->ActiveSelf());
    EXPECT_EQ(breathLog, "out ");
    Perform("up");
    EXPECT_EQ(breathLog, "out - ");
}

} // namespace
