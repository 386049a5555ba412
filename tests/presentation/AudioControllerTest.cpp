#include "game/presentation/sound/AudioController.h"

#include <gtest/gtest.h>

#include "game/player/PlayerSetting.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/presentation/sound/EffectevoCtrl.h"
#include "tests/start/FreshDevice.h"

using namespace game;

namespace {

struct AudioControllerTest : testing::Test {
    FreshDevice device;
    AudioControllerTest() {
        for (const char* clip : {"Car_move", "UI_PanelOpen"})
            device.Pack(std::string("Audio/") + clip + ".ogg", "sound", "silence");
        EXPECT_TRUE(device.Start());
        PlayerSetting::Init({});
        AudioManager::Instance().Init({});
        AudioController::Instance().Init();
    }
};

TEST_F(AudioControllerTest, IsSilentWhileAnAdSounds) {
    AudioController& sounds = AudioController::Instance();
    const Ref<SoundSource> effects = sounds.GetAudioSourceByType(AudioType::Effect);
    sounds.MuteAudio();
    EXPECT_EQ(effects->volume, 0);
    sounds.RevertAudio();
    EXPECT_EQ(effects->volume, 1);
    PlayerSetting::playerSetting->SetOpenEffect(false);
    sounds.RevertAudio();
    EXPECT_EQ(effects->volume, 0);
}

TEST_F(AudioControllerTest, TheWindIsAsLoudAsThePlayerWantsEffects) {
    PlayerSetting::playerSetting->SetOpenEffect(false);
    const Ref<SceneObject> meadow = engine::Create("meadow");
    const Ref<SoundSource> wind = meadow->Add<SoundSource>();
    meadow->Add<EffectevoCtrl>();
    EXPECT_EQ(wind->volume, 0);
    PlayerSetting::playerSetting->SetOpenEffect(true);
    EXPECT_EQ(wind->volume, 1);
}

TEST_F(AudioControllerTest, TheLastEngineThatStopsEndsTheirSound) {
    AudioController& sounds = AudioController::Instance();
    sounds.Stop(AudioType::CAR); // one stop too many changes nothing
    const Ref<SoundSource> engines = sounds.GetAudioSourceByType(AudioType::CAR);
    sounds.Play(AudioName::Car_move, AudioType::CAR, true);
    sounds.Play(AudioName::Car_move, AudioType::CAR, true);
    sounds.Stop(AudioType::CAR);
    EXPECT_TRUE(engines->clip);
    sounds.Stop(AudioType::CAR);
    EXPECT_FALSE(engines->clip);
}

} // namespace
