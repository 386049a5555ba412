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
        Run();
    }
    void Run() {
        ASSERT_TRUE(device.Start());
        AudioManager::Instance().Init({});
    }
};

TEST_F(AudioManagerTest, TheSwitchForMusicAlsoActsOnPlayingSoundsAndTheNextRun) {
    AudioManager* sounds = &AudioManager::Instance();
    Ref<AudioPlayer> music = sounds->Play(kMusic, kBGM, "howl", true),
                     click = sounds->Play(kEffect, kUI, "howl");
    sounds->Switch(false, true);
    EXPECT_EQ(music->audioSource->volume, 0);
    EXPECT_EQ(click->audioSource->volume, 1);
    sounds->MuteChannel(kEffect, true);
    EXPECT_TRUE(click->audioSource->mute);

    Run();
    sounds = &AudioManager::Instance();
    music = sounds->Play(kMusic, kBGM, "howl", true);
    EXPECT_EQ(music->audioSource->volume, 0);
    EXPECT_TRUE(sounds->Play(kEffect, kUI, "howl")->audioSource->mute);
    sounds->Switch(true, true);
    EXPECT_EQ(music->audioSource->volume, 1);
}

TEST_F(AudioManagerTest, APlayerIsReusedOnceItsSoundHasEnded) {
    AudioManager& sounds = AudioManager::Instance();
    Ref<AudioPlayer> loop = sounds.Play(kEffect, kUI, "howl", true), once = sounds.Play(kEffect, kUI, "howl");
    once->Play(SoundClip::Silence("howl", 2), false, 2);
    device.runtime->Run(1.9);
    EXPECT_NE(sounds.Play(kEffect, kUI, "howl"), once);
    device.runtime->Run(0.2);
    EXPECT_EQ(sounds.Play(kEffect, kUI, "howl"), once);
    EXPECT_TRUE(loop->audioSource->IsPlaying());

    sounds.StopChannel(kEffect);
    EXPECT_FALSE(loop->audioSource->IsPlaying());
    EXPECT_FALSE(once->audioSource->IsPlaying());
    EXPECT_FALSE(sounds.Play(kEffect, kUI, "gone"));
}

TEST_F(AudioManagerTest, ASoundsOwnVolumeLastsUntilItEnds) {
    AudioManager& sounds = AudioManager::Instance();
    Ref<AudioPlayer> echo = sounds.Play(kEffect, kUI, "howl");
    echo->mule = 0.5f;
    echo->ApplyVolume();
    EXPECT_EQ(echo->audioSource->volume, 0.5f);
    sounds.SetLayerVolume(kUI, 0.8f);
    EXPECT_FLOAT_EQ(echo->audioSource->volume, 0.4f);
    echo->Stop();
    EXPECT_EQ(sounds.Play(kEffect, kUI, "howl"), echo);
    EXPECT_FLOAT_EQ(echo->audioSource->volume, 0.8f);
}

TEST_F(AudioManagerTest, APausedSoundContinuesWhereItStopped) {
    AudioManager& sounds = AudioManager::Instance();
    Ref<AudioPlayer> cry = sounds.Play(kEffect, kUI, "howl");
    cry->Play(SoundClip::Silence("howl", 2), false, 1);
    const auto play = cry->auidoPlayDisoiseHandle;
    device.runtime->Run(1);
    sounds.PauseChannel(kEffect);
    device.runtime->Run(5);
    EXPECT_FALSE(cry->audioSource->IsPlaying());
    sounds.ContinueChannel(kMusic);
    sounds.ContinueChannel(kEffect);
    device.runtime->Run(0.5);
    EXPECT_TRUE(cry->audioSource->IsPlaying());
    EXPECT_NEAR(cry->audioSource->Seconds(), 1.5f, 0.1f);
    device.runtime->Run(1.6);
    EXPECT_FALSE(cry->object->ActiveSelf());
    EXPECT_FALSE(play->passed);
    EXPECT_EQ(sounds.Play(kEffect, kUI, "howl"), cry);
    EXPECT_TRUE(play->passed);
}

TEST_F(AudioManagerTest, ASoundThatFollowsAnObjectEndsWithIt) {
    AudioManager& sounds = AudioManager::Instance();
    const Ref<SceneObject> deer = Create("deer");
    Ref<AudioPlayer> first = sounds.PlayFollow(kEffect, kUI, deer, "howl", true),
                     second = sounds.PlayFollow(kEffect, kUI, deer, "howl", true);
    deer->transform->SetPosition({0, 0, 30});
    EXPECT_EQ(first->transform->Position(), Vector3(0, 0, 30));
    EXPECT_TRUE(first->audioSource->placed);
    first->Stop();
    EXPECT_EQ(sounds.Play(kEffect, kUI, "howl", true), first); // reused, and no longer follows the deer
    Destroy(deer);
    device.runtime->Step();
    EXPECT_FALSE(second);
    EXPECT_TRUE(first->audioSource->IsPlaying());
    sounds.StopChannel(kEffect);
    EXPECT_EQ(sounds.Play(kEffect, kUI, "howl"), first);
}

TEST_F(AudioManagerTest, SeveralGainsAtOncePlayOneSound) {
    auto heard = [](double after) {
        Runtime::Current().Step(after);
        return bool(AudioManager::Instance().Play(kEffect, kUI, "huodechaopiao"));
    };
    EXPECT_TRUE(heard(0));
    EXPECT_FALSE(heard(0.3));
    EXPECT_TRUE(heard(0.3)); // the skipped sound doesn't prolong the pause
    EXPECT_FALSE(heard(0.3));
}

} // namespace
