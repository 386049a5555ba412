#include "game/presentation/sound/AudioManager.h"

#include <gtest/gtest.h>

#include "game/player/PlayerSetting.h"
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
        PlayerSetting::Init({});
        AudioManager::Instance().Init({});
    }
};

TEST_F(AudioManagerTest, TheSwitchForMusicReachesWhatPlaysAndTheNextRun) {
    AudioManager* sounds = &AudioManager::Instance();
    Ref<AudioPlayer> music = sounds->Play(kMusic, kBGM, "howl", true),
                     click = sounds->Play(kEffect, kUI, "howl");
    PlayerSetting::playerSetting->SetOpenAudio(false);
    EXPECT_EQ(music->audioSource->volume, 0);
    EXPECT_EQ(click->audioSource->volume, 1);
    sounds->MuteChannel(kEffect, true);
    EXPECT_TRUE(click->audioSource->mute);

    Run();
    sounds = &AudioManager::Instance();
    music = sounds->Play(kMusic, kBGM, "howl", true);
    EXPECT_EQ(music->audioSource->volume, 0);
    EXPECT_TRUE(sounds->Play(kEffect, kUI, "howl")->audioSource->mute);
    PlayerSetting::playerSetting->SetOpenAudio(true);
    EXPECT_EQ(music->audioSource->volume, 1);
}

TEST_F(AudioManagerTest, APlayerIsTakenAgainOnceItsSoundIsOver) {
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

TEST_F(AudioManagerTest, ASoundsOwnLoudnessOutlivesAChangeOfVolumeAndEndsWithIt) {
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

TEST_F(AudioManagerTest, ManyGainsAtOnceSoundLikeOne) {
    auto heard = [](double after) {
        engine::Runtime::Current().Step(after);
        return bool(AudioManager::Instance().Play(kEffect, kUI, "huodechaopiao"));
    };
    EXPECT_TRUE(heard(0));
    EXPECT_FALSE(heard(0.3));
    EXPECT_TRUE(heard(0.3)); // since the first one, which was heard
    EXPECT_FALSE(heard(0.3));
}

} // namespace
