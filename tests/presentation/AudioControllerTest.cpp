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
    AudioController& audioController = AudioController::Instance();
    const Ref<SoundSource> effectSource = audioController.GetAudioSourceByType(AudioType::Effect);
    audioController.MuteAudio();
    EXPECT_EQ(effectSource->volume, 0);
    audioController.RevertAudio();
    EXPECT_EQ(effectSource->volume, 1);
    AudioManager::Instance().Switch(true, false);
    audioController.RevertAudio();
    EXPECT_EQ(effectSource->volume, 0);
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
    const Ref<SoundSource> voiceSource = AudioController::Instance().GetAudioSourceByType(AudioType::AI);
    EXPECT_EQ(voiceSource->volume, 0);
    AudioManager::Instance().Switch(true, true);
    EXPECT_EQ(voiceSource->volume, 1);
}

TEST_F(AudioControllerTest, AListPlaysUntilItsTypeIsStopped) {
    AudioController& audioController = AudioController::Instance();
    const Ref<AudioSource> musicSource = audioController.GetAudioSourceByType(AudioType::Music);
    // Neither of these clips exists.
    audioController.PlayList({AudioName::Break, AudioName::none}, AudioType::Music, true);
    device.runtime->Run(0.1);
    int startedSounds = 0;
    audioController.onPlayAudio.Add([&](Ref<AudioSource>) { ++startedSounds; });
    audioController.PlayList({AudioName::Car_move, AudioName::Break, AudioName::UI_PanelOpen},
                             AudioType::Music, true);
    const double clipSeconds = audioController.GetAudioClip(AudioName::Car_move)->length;
    device.runtime->Run(2.5 * clipSeconds);
    EXPECT_EQ(startedSounds, 3);
    audioController.Stop(AudioType::Music);
    device.runtime->Run(2 * clipSeconds);
    EXPECT_EQ(startedSounds, 3);
    EXPECT_FALSE(musicSource->IsPlaying());
}

TEST_F(AudioControllerTest, ASeparateSoundRemovesItsObjectWhenItEnds) {
    AudioController& audioController = AudioController::Instance();
    const float length = audioController.GetAudioClip(AudioName::Car_move)->length;
    audioController.PlayOneShotChangeSpeed(AudioName::Car_move, 2 * length);
    audioController.PlayOneShot(AudioName::Car_move, {0, 0, 30});
    Ref<SoundSource> loopSource = audioController.PlayReturnAudiosource(AudioName::Car_move, true);
    Time::scale = 0.1f; // sounds play in real time
    device.runtime->Run(1.5 * length);
    Ref<SceneObject> slowSound = Find("audio");
    ASSERT_TRUE(slowSound);
    EXPECT_EQ(slowSound->Get<SoundSource>()->pitch, 0.5f);
    EXPECT_TRUE(slowSound->Get<SoundSource>()->IsPlaying());
    device.runtime->Run(length);
    EXPECT_FALSE(Find("audio"));
    EXPECT_TRUE(loopSource->IsPlaying());
}

TEST_F(AudioControllerTest, ALoopStartsWithADelayAndIsMutedDuringCutscenes) {
    const Ref<SceneObject> bird = Create("bird");
    bird->SetActive(false);
    const Ref<LoopAudioWaitCtrl> birdsong = bird->Add<LoopAudioWaitCtrl>();
    birdsong->audioName = AudioName::Car_move;
    birdsong->waitForSeconds = 1;
    auto findSongSource = [] {
        Ref<SceneObject> object = Find("AudioSourceCar_move");
        return object ? object->Get<SoundSource>() : nullptr;
    };
    auto setMuted = [](bool isMuted) { EventCenter::Dispatch(ConstKey::Event_BGMuteAudio, isMuted); };
    bird->SetActive(true);
    setMuted(true), setMuted(false); // the song hasn't begun yet
    device.runtime->Run(0.5);
    bird->SetActive(false);
    device.runtime->Run(1);
    EXPECT_FALSE(findSongSource());
    bird->SetActive(true);
    device.runtime->Run(1.1);
    ASSERT_TRUE(findSongSource());
    setMuted(true);
    EXPECT_EQ(findSongSource()->volume, 0);
    setMuted(false);
    EXPECT_EQ(findSongSource()->volume, 1);
    bird->SetActive(false);
    setMuted(true), setMuted(false);
    EXPECT_FALSE(findSongSource()->IsPlaying());
}

TEST_F(AudioControllerTest, TheListenerWithTheHighestPriorityIsActive) {
    Ref<SceneObject> hunterListener = Create("hunter"), sceneListener = Create("scene");
    hunterListener->SetActive(false), sceneListener->SetActive(false);
    hunterListener->Add<AudioLinsenerMgr>();
    sceneListener->Add<AudioLinsenerMgr>()->sortIndex = 1;
    auto isListening = [](const Ref<SceneObject>& object) { return object->Get<SoundListener>()->Enabled(); };
    sceneListener->SetActive(true), hunterListener->SetActive(true);
    EXPECT_TRUE(isListening(sceneListener) && !isListening(hunterListener));
    sceneListener->SetActive(false);
    EXPECT_TRUE(isListening(hunterListener) && !isListening(sceneListener));
    sceneListener->SetActive(true);
    EXPECT_TRUE(isListening(sceneListener) && !isListening(hunterListener));
    sceneListener->SetActive(false), hunterListener->SetActive(false);
    hunterListener->SetActive(true);
    EXPECT_TRUE(isListening(hunterListener));
}

TEST_F(AudioControllerTest, TheEngineSoundEndsWithTheLastEngine) {
    AudioController& audioController = AudioController::Instance();
    audioController.Stop(AudioType::CAR); // one call too many changes nothing
    const Ref<SoundSource> engineSource = audioController.GetAudioSourceByType(AudioType::CAR);
    audioController.Play(AudioName::Car_move, AudioType::CAR, true);
    audioController.Play(AudioName::Car_move, AudioType::CAR, true);
    audioController.Stop(AudioType::CAR);
    EXPECT_TRUE(engineSource->clip);
    audioController.Stop(AudioType::CAR);
    EXPECT_FALSE(engineSource->clip);
}

} // namespace
