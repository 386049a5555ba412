// Sounds of a timeline: what is played, and when.
#include <gtest/gtest.h>

#include "engine/animation/SoundTrack.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/audio/SoundSource.h"
#include "engine/frame/Runtime.h"

using namespace engine;

namespace {

struct SoundTracks : testing::Test {
    Runtime runtime;
    Ref<TimelinePlayer> timelinePlayer = Create("scene")->Add<TimelinePlayer>();
    Ref<SoundSource> cart = Create("cart", timelinePlayer->object)->Add<SoundSource>();
    Ref<SoundTrack> track = timelinePlayer->object->Add<SoundTrack>();
    SoundTracks() {
        timelinePlayer->timeline = std::make_shared<Timeline>();
        timelinePlayer->timeline->length = 10;
        track->sounds = {{.time = 2,
                          .node = "cart",
                          .sound = SoundClip::Silence("creak", 6),
                          .volume = 0.8f,
                          .length = 4,
                          .fadeIn = 1,
                          .fadeOut = 2}};
    }
    Ref<SoundSource> PlayingSound() { // null while it is silent
        Ref<SceneObject> soundObject = cart->object->Child("creak");
        return soundObject ? soundObject->Get<SoundSource>() : nullptr;
    }
};

TEST_F(SoundTracks, FadePauseAndStopWithTheTimeline) {
    timelinePlayer->Play();
    runtime.Run(1.9);
    EXPECT_FALSE(PlayingSound());
    runtime.Run(0.6);
    ASSERT_TRUE(PlayingSound());
    EXPECT_NEAR(PlayingSound()->volume, 0.4f, 0.04f);
    timelinePlayer->Pause();
    runtime.Run(1);
    EXPECT_FALSE(PlayingSound()->IsPlaying());
    EXPECT_NEAR(PlayingSound()->Seconds(), 0.5f, 0.06f);
    timelinePlayer->Resume();
    runtime.Run(2.5); // one second before the end of the sound
    EXPECT_TRUE(PlayingSound()->IsPlaying());
    EXPECT_NEAR(PlayingSound()->volume, 0.4f, 0.04f);
    runtime.Run(1.1);
    EXPECT_FALSE(PlayingSound());
    timelinePlayer->SetTime(3); // back into a sound that has already played
    runtime.Run(0.1);
    EXPECT_FALSE(PlayingSound());
    timelinePlayer->Stop();
    timelinePlayer->Play();
    runtime.Run(3);
    EXPECT_TRUE(PlayingSound());
    timelinePlayer->Stop();
    runtime.Step();
    EXPECT_FALSE(PlayingSound());
}

TEST_F(SoundTracks, DontRestartAfterAPauseOnceTheirClipHasEnded) {
    track->sounds[0].sound = SoundClip::Silence("creak", 1);
    timelinePlayer->Play();
    runtime.Run(3.5);
    timelinePlayer->Pause();
    runtime.Run(0.5);
    timelinePlayer->Resume();
    runtime.Run(0.1);
    EXPECT_FALSE(PlayingSound());
}

TEST_F(SoundTracks, ContinueAtTheRightPlaceAfterAJump) {
    track->sounds[0].pitch = 2;
    track->sounds[0].startTime = 1;
    track->sounds[0].fadeIn = 0;
    cart->volume = 0.5f;
    cart->placed = true;
    timelinePlayer->SetTime(4);
    timelinePlayer->Play();
    runtime.Run(0.1);
    ASSERT_TRUE(PlayingSound());
    EXPECT_NEAR(PlayingSound()->Seconds(), 5.1f, 0.15f);
    EXPECT_NEAR(PlayingSound()->volume, 0.4f, 0.04f);
    EXPECT_TRUE(PlayingSound()->placed);
    timelinePlayer->SetTime(2.5);
    runtime.Step();
    EXPECT_NEAR(PlayingSound()->Seconds(), 2, 0.1f);
}

} // namespace
