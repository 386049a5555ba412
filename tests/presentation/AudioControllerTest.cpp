#include "game/presentation/sound/AudioController.h"

#include <gtest/gtest.h>

#include "engine/audio/SoundListener.h"
#include "engine/base/Files.h"
#include "engine/frame/Time.h"
#include "game/core/EventCenter.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/presentation/sound/EffectevoCtrl.h"
#include "game/presentation/sound/SoundEvents.h"
#include "game/spare/presentation/AudioLinsenerMgr.h"
#include "game/spare/presentation/LoopAudioCtrl.h"
#include "tests/start/FreshDevice.h"

using namespace game;

namespace {

struct AudioControllerTest : testing::Test {
    FreshDevice device;
    AudioControllerTest() {
        for (const char* clip : {"Car_move", "UI_PanelOpen"})
            device.Pack(std::string("Audio/") + clip + ".ogg", "sound",
                        ReadFile("content/package/Audio/UI_PanelOpen.ogg").value());
        EXPECT_TRUE(device.Start());
        AudioManager::Instance().Init({});
        AudioController::Instance().Init();
    }
};

TEST_F(AudioControllerTest, IsMutedWhileAnAdPlays) {
    AudioController& sounds = AudioController::Instance();
    const Ref<SoundSource> effects = sounds.GetAudioSourceByType(AudioType::Effect);
    sounds.MuteAudio();
    EXPECT_EQ(effects->volume, 0);
    sounds.RevertAudio();
    EXPECT_EQ(effects->volume, 1);
    AudioManager::Instance().Switch(true, false);
    sounds.RevertAudio();
    EXPECT_EQ(effects->volume, 0);
}

TEST_F(AudioControllerTest, TheWindFollowsTheVolumeOfEffects) {
    AudioManager::Instance().Switch(true, false);
    const Ref<SceneObject> meadow = Create("meadow");
    const Ref<SoundSource> wind = meadow->Add<SoundSource>();
    meadow->Add<EffectevoCtrl>();
    EXPECT_EQ(wind->volume, 0);
    AudioManager::Instance().Switch(true, true);
    EXPECT_EQ(wind->volume, 1);
}

TEST_F(AudioControllerTest, ATypeCreatedWhileMutedIsHeardOnceEffectsAreOn) {
    AudioManager::Instance().Switch(true, false);
    const Ref<SoundSource> voices = AudioController::Instance().GetAudioSourceByType(AudioType::AI);
    EXPECT_EQ(voices->volume, 0);
    AudioManager::Instance().Switch(true, true);
    EXPECT_EQ(voices->volume, 1);
}

TEST_F(AudioControllerTest, AListPlaysUntilItsTypeIsStopped) {
    AudioController& sounds = AudioController::Instance();
    const Ref<AudioSource> music = sounds.GetAudioSourceByType(AudioType::Music);
    sounds.PlayList({AudioName::Break, AudioName::none}, AudioType::Music, true); // neither clip exists
    device.runtime->Run(0.1);
    int begun = 0;
    sounds.onPlayAudio.Add([&](Ref<AudioSource>) { ++begun; });
    sounds.PlayList({AudioName::Car_move, AudioName::Break, AudioName::UI_PanelOpen}, AudioType::Music, true);
    const double seconds = sounds.GetAudioClip(AudioName::Car_move)->length;
    device.runtime->Run(2.5 * seconds);
    EXPECT_EQ(begun, 3);
    sounds.Stop(AudioType::Music);
    device.runtime->Run(2 * seconds);
    EXPECT_EQ(begun, 3);
    EXPECT_FALSE(music->IsPlaying());
}

TEST_F(AudioControllerTest, ASeparateSoundRemovesItsObjectWhenItEnds) {
    AudioController& sounds = AudioController::Instance();
    const float length = sounds.GetAudioClip(AudioName::Car_move)->length;
    sounds.PlayOneShotChangeSpeed(AudioName::Car_move, 2 * length);
    sounds.PlayOneShot(AudioName::Car_move, {0, 0, 30});
    Ref<SoundSource> loop = sounds.PlayReturnAudiosource(AudioName::Car_move, true);
    Time::scale = 0.1f; // sounds play in real time
    device.runtime->Run(1.5 * length);
    Ref<SceneObject> slow = Find("audio");
    ASSERT_TRUE(slow);
    EXPECT_EQ(slow->Get<SoundSource>()->pitch, 0.5f);
    EXPECT_TRUE(slow->Get<SoundSource>()->IsPlaying());
    device.runtime->Run(length);
    EXPECT_FALSE(Find("audio"));
    EXPECT_TRUE(loop->IsPlaying());
}

TEST_F(AudioControllerTest, ALoopStartsWithADelayAndIsMutedDuringCutscenes) {
    const Ref<SceneObject> bird = Create("bird");
    bird->SetActive(false);
    const Ref<LoopAudioWaitCtrl> song = bird->Add<LoopAudioWaitCtrl>();
    song->audioName = AudioName::Car_move;
    song->waitForSeconds = 1;
    auto sung = [] {
        Ref<SceneObject> object = Find("AudioSourceCar_move");
        return object ? object->Get<SoundSource>() : nullptr;
    };
    auto mute = [](bool on) { EventCenter::Dispatch(ConstKey::Event_BGMuteAudio, on); };
    bird->SetActive(true);
    mute(true), mute(false); // the song hasn't begun yet
    device.runtime->Run(0.5);
    bird->SetActive(false);
    device.runtime->Run(1);
    EXPECT_FALSE(sung());
    bird->SetActive(true);
    device.runtime->Run(1.1);
    ASSERT_TRUE(sung());
    mute(true);
    EXPECT_EQ(sung()->volume, 0);
    mute(false);
    EXPECT_EQ(sung()->volume, 1);
    bird->SetActive(false);
    mute(true), mute(false);
    EXPECT_FALSE(sung()->IsPlaying());
}

TEST_F(AudioControllerTest, TheListenerWithTheHighestPriorityIsActive) {
    Ref<SceneObject> hunter = Create("hunter"), scene = Create("scene");
    hunter->SetActive(false), scene->SetActive(false);
    hunter->Add<AudioLinsenerMgr>();
    scene->Add<AudioLinsenerMgr>()->sortIndex = 1;
    auto hears = [](const Ref<SceneObject>& who) { return who->Get<SoundListener>()->Enabled(); };
    scene->SetActive(true), hunter->SetActive(true);
    EXPECT_TRUE(hears(scene) && !hears(hunter));
    scene->SetActive(false);
    EXPECT_TRUE(hears(hunter) && !hears(scene));
    scene->SetActive(true);
    EXPECT_TRUE(hears(scene) && !hears(hunter));
    scene->SetActive(false), hunter->SetActive(false);
    hunter->SetActive(true);
    EXPECT_TRUE(hears(hunter));
}

TEST_F(AudioControllerTest, TheEngineSoundEndsWithTheLastEngine) {
    AudioController& sounds = AudioController::Instance();
    sounds.Stop(AudioType::CAR); // one call too many changes nothing
    const Ref<SoundSource> engines = sounds.GetAudioSourceByType(AudioType::CAR);
    sounds.Play(AudioName::Car_move, AudioType::CAR, true);
    sounds.Play(AudioName::Car_move, AudioType::CAR, true);
    sounds.Stop(AudioType::CAR);
    EXPECT_TRUE(engines->clip);
    sounds.Stop(AudioType::CAR);
    EXPECT_FALSE(engines->clip);
}

} // namespace
