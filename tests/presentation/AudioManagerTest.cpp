#include "game/presentation/sound/AudioManager.h"

#include <gtest/gtest.h>

#include "tests/start/FreshDevice.h"

using namespace game;

namespace {

constexpr EAudioChannel kMusic = EAudioChannel::Music, kEffect = EAudioChannel::Effect;
constexpr EAudioLayer kBGM = EAudioLayer::BGM, kUI = EAudioLayer::UI_Effect;

struct AudioManagerTest : testing::Test {
    FreshDevice device;

    AudioManagerTest() {
        for (const char* clip : {"howl", "huodechaopiao"})
            device.Pack(std::string("Audio/") + clip + ".ogg", "sound", "silence");
        StartGame();
    }
    void StartGame() {
        ASSERT_TRUE(device.Start());
        AudioManager::Instance().Init({});
    }
};

TEST_F(AudioManagerTest, TheSwitchForMusicAlsoActsOnPlayingSoundsAndTheNextRun) {
    AudioManager* audioManager = &AudioManager::Instance();
    Ref<AudioPlayer> musicPlayer = audioManager->Play(kMusic, kBGM, "howl", true),
                     clickPlayer = audioManager->Play(kEffect, kUI, "howl");
    audioManager->Switch(false, true);
    EXPECT_EQ(musicPlayer->audioSource->volume, 0);
    EXPECT_EQ(clickPlayer->audioSource->volume, 1);
    audioManager->MuteChannel(kEffect, true);
    EXPECT_TRUE(clickPlayer->audioSource->mute);

    StartGame();
    audioManager = &AudioManager::Instance();
    musicPlayer = audioManager->Play(kMusic, kBGM, "howl", true);
    EXPECT_EQ(musicPlayer->audioSource->volume, 0);
    EXPECT_TRUE(audioManager->Play(kEffect, kUI, "howl")->audioSource->mute);
    audioManager->Switch(true, true);
    EXPECT_EQ(musicPlayer->audioSource->volume, 1);
}

TEST_F(AudioManagerTest, APlayerIsReusedOnceItsSoundHasEnded) {
    AudioManager& audioManager = AudioManager::Instance();
    Ref<AudioPlayer> loopPlayer = audioManager.Play(kEffect, kUI, "howl", true),
                     singlePlayer = audioManager.Play(kEffect, kUI, "howl");
    singlePlayer->Play(SoundClip::Silence("howl", 2), false, 2);
    device.runtime->Run(1.9);
    EXPECT_NE(audioManager.Play(kEffect, kUI, "howl"), singlePlayer);
    device.runtime->Run(0.2);
    EXPECT_EQ(audioManager.Play(kEffect, kUI, "howl"), singlePlayer);
    EXPECT_TRUE(loopPlayer->audioSource->IsPlaying());

    audioManager.StopChannel(kEffect);
    EXPECT_FALSE(loopPlayer->audioSource->IsPlaying());
    EXPECT_FALSE(singlePlayer->audioSource->IsPlaying());
    EXPECT_FALSE(audioManager.Play(kEffect, kUI, "gone"));
}

TEST_F(AudioManagerTest, ASoundsOwnVolumeLastsUntilItEnds) {
    AudioManager& audioManager = AudioManager::Instance();
    Ref<AudioPlayer> echoPlayer = audioManager.Play(kEffect, kUI, "howl");
    echoPlayer->mule = 0.5f;
    echoPlayer->ApplyVolume();
    EXPECT_EQ(echoPlayer->audioSource->volume, 0.5f);
    audioManager.SetLayerVolume(kUI, 0.8f);
    EXPECT_FLOAT_EQ(echoPlayer->audioSource->volume, 0.4f);
    echoPlayer->Stop();
    EXPECT_EQ(audioManager.Play(kEffect, kUI, "howl"), echoPlayer);
    EXPECT_FLOAT_EQ(echoPlayer->audioSource->volume, 0.8f);
}

TEST_F(AudioManagerTest, APausedSoundContinuesWhereItStopped) {
    AudioManager& audioManager = AudioManager::Instance();
    Ref<AudioPlayer> howlPlayer = audioManager.Play(kEffect, kUI, "howl");
    howlPlayer->Play(SoundClip::Silence("howl", 2), false, 1);
    const auto playHandle = howlPlayer->auidoPlayDisoiseHandle;
    device.runtime->Run(1);
    audioManager.PauseChannel(kEffect);
    device.runtime->Run(5);
    EXPECT_FALSE(howlPlayer->audioSource->IsPlaying());
    audioManager.ContinueChannel(kMusic);
    audioManager.ContinueChannel(kEffect);
    device.runtime->Run(0.5);
    EXPECT_TRUE(howlPlayer->audioSource->IsPlaying());
    EXPECT_NEAR(howlPlayer->audioSource->Seconds(), 1.5f, 0.1f);
    device.runtime->Run(1.6);
    EXPECT_FALSE(howlPlayer->object->ActiveSelf());
    EXPECT_FALSE(playHandle->passed);
    EXPECT_EQ(audioManager.Play(kEffect, kUI, "howl"), howlPlayer);
    EXPECT_TRUE(playHandle->passed);
}

TEST_F(AudioManagerTest, ASoundThatFollowsAnObjectEndsWithIt) {
    AudioManager& audioManager = AudioManager::Instance();
    const Ref<SceneObject> deer = Create("deer");
    Ref<AudioPlayer> firstPlayer = audioManager.PlayFollow(kEffect, kUI, deer, "howl", true),
                     secondPlayer = audioManager.PlayFollow(kEffect, kUI, deer, "howl", true);
    deer->transform->SetPosition({0, 0, 30});
    EXPECT_EQ(firstPlayer->transform->Position(), Vector3(0, 0, 30));
    EXPECT_TRUE(firstPlayer->audioSource->placed);
    firstPlayer->Stop();
    // It is reused, and no longer follows the deer.
    EXPECT_EQ(audioManager.Play(kEffect, kUI, "howl", true), firstPlayer);
    Destroy(deer);
    device.runtime->Step();
    EXPECT_FALSE(secondPlayer);
    EXPECT_TRUE(firstPlayer->audioSource->IsPlaying());
    audioManager.StopChannel(kEffect);
    EXPECT_EQ(audioManager.Play(kEffect, kUI, "howl"), firstPlayer);
}

TEST_F(AudioManagerTest, SeveralGainsAtOncePlayOneSound) {
    auto playsMoneySound = [](double delay) {
        Runtime::Current().Step(delay);
        return bool(AudioManager::Instance().Play(kEffect, kUI, "huodechaopiao"));
    };
    EXPECT_TRUE(playsMoneySound(0));
    EXPECT_FALSE(playsMoneySound(0.3));
    EXPECT_TRUE(playsMoneySound(0.3)); // the skipped sound doesn't prolong the pause
    EXPECT_FALSE(playsMoneySound(0.3));
}

} // namespace
